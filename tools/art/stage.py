"""A small renderer for pictures made of the game's own models: perspective, one sun with shadows, haze."""
import json
import math
import pathlib

import numpy as np

from glb import linear
from png import bleed, load, save
from preview import load as load_model
from preview import matrix, triangles

content = pathlib.Path(__file__).resolve().parents[2] / "content"


def colour(text):
    return np.array(linear(text)[:3])


def seen_as_bytes(light):
    light = np.clip(light, 0, 1)
    return np.round(np.where(light <= 0.0031308, light * 12.92, 1.055 * light ** (1 / 2.4) - 0.055) * 255).astype(np.uint8)


def placed(at=(0, 0, 0), yaw=0.0, scale=1.0, pitch=0.0, roll=0.0):
    y, x, z = (math.radians(v) / 2 for v in (yaw, pitch, roll))
    turn = matrix((0, 0, 0), (0, math.sin(y), 0, math.cos(y)), (1, 1, 1)) @ matrix((0, 0, 0), (math.sin(x), 0, 0, math.cos(x)), (1, 1, 1)) \
        @ matrix((0, 0, 0), (0, 0, math.sin(z), math.cos(z)), (1, 1, 1))
    size = np.array(scale if isinstance(scale, (tuple, list)) else (scale,) * 3, float)
    result = turn @ np.diag([*size, 1.0])
    result[:3, 3] = at
    return result


class Stage:
    def __init__(self, eye, target, lens=40.0, sun=(-0.5, 0.75, 0.45), sky=("#4fabf5", "#bfe6ff"), haze=(14.0, 60.0)):
        self.eye, self.target, self.lens = np.array(eye, float), np.array(target, float), lens
        self.sun = np.array(sun, float) / np.linalg.norm(sun)
        self.sky = [colour(c) for c in sky]
        self.haze = haze
        self.corners = []  # (n, 3, 12): position, normal, colour, letter u and v, own light
        self.models = {}
        self.letters = load((content / "images" / "letters.png").read_bytes())[..., 3] / 255.0
        self.signs = json.loads((content / "images" / "letters.json").read_text())["cells"]

    def add(self, points, normals, colours, place, glow=0.0, letter=None):
        turn = np.linalg.inv(place[:3, :3]).T
        normals = normals @ turn.T
        normals /= np.linalg.norm(normals, axis=-1, keepdims=True)
        uv = np.full((*points.shape[:2], 2), -1.0) if letter is None else letter
        light = np.full((*points.shape[:2], 1), glow)
        self.corners.append(np.concatenate([points @ place[:3, :3].T + place[:3, 3], normals, colours, uv, light], -1))

    def model(self, name, place, clip="", time=0.0, tint=None):
        """tint: one colour for all, or a function of the model's colours (n, 3, 3)."""
        key = (name, clip, time)
        if key not in self.models:
            self.models[key] = triangles(*load_model(content / "models" / f"{name}.glb"), clip, time)
        for points, normals, colours in self.models[key]:
            if tint is not None:
                colours = tint(colours) if callable(tint) else np.broadcast_to(colour(tint), colours.shape)
            self.add(points, normals, colours, place)

    def mesh(self, mesh, place=None, crease=50.0):
        place = np.eye(4) if place is None else place
        for name, (positions, normals, indices) in mesh.corners(crease).items():
            index = np.array(indices).reshape(-1, 3)
            painted = np.broadcast_to(colour(name.partition(":")[2]), (len(index), 3, 3))
            self.add(np.array(positions)[index], np.array(normals)[index], painted, place)

    def key(self, at, tone, letter="", size=0.86, glow=0.0, press=0.0, place=None):
        """A keycap with its top in this colour and the rim a shade darker."""
        place = placed((at[0], at[1] - press, at[2]), 0, size) if place is None else place
        if "keycap" not in self.models:
            self.models["keycap"] = triangles(*load_model(content / "models" / "keycap.glb"), "", 0)
        for i, (points, normals, _) in enumerate(self.models["keycap"]):
            top = i == 0
            uv = None
            if top and letter:
                cell = self.signs.index(letter)
                # Seen from the front (+z) the letter stands upright.
                uv = np.stack([(cell % 8 + (points[..., 0] / 0.74 + 0.5)) / 8, (cell // 8 + (points[..., 2] / 0.74 + 0.5)) / 8], -1)
            self.add(points, normals, np.broadcast_to(colour(tone) * (1 if top else 0.62), points.shape), place, glow, uv)

    def raster(self, screen, w, corners, width, height):
        depth = np.full((height, width), -np.inf)
        picture = np.zeros((height, width, corners.shape[2]))
        area = (screen[:, 1, 0] - screen[:, 0, 0]) * (screen[:, 2, 1] - screen[:, 0, 1]) \
            - (screen[:, 2, 0] - screen[:, 0, 0]) * (screen[:, 1, 1] - screen[:, 0, 1])
        low = np.maximum(np.floor(screen[..., :2].min(1)), 0).astype(int)
        high = np.minimum(np.ceil(screen[..., :2].max(1)) + 1, (width, height)).astype(int)
        for i in np.nonzero((area < 0) & (w > 0.05).all(1) & (low < high).all(1))[0]:
            p, (x0, y0), (x1, y1) = screen[i], low[i], high[i]
            x, y = np.arange(x0, x1)[None] + 0.5, np.arange(y0, y1)[:, None] + 0.5
            b1 = ((x - p[0, 0]) * (p[2, 1] - p[0, 1]) - (p[2, 0] - p[0, 0]) * (y - p[0, 1])) / area[i]
            b2 = ((p[1, 0] - p[0, 0]) * (y - p[0, 1]) - (x - p[0, 0]) * (p[1, 1] - p[0, 1])) / area[i]
            b0 = 1 - b1 - b2
            z = b0 * p[0, 2] + b1 * p[1, 2] + b2 * p[2, 2]
            hit = (b0 >= -1e-6) & (b1 >= -1e-6) & (b2 >= -1e-6) & (z > depth[y0:y1, x0:x1])
            if hit.any():
                share = np.stack([b0[hit] / w[i, 0], b1[hit] / w[i, 1], b2[hit] / w[i, 2]], -1)
                share /= share.sum(-1, keepdims=True)
                depth[y0:y1, x0:x1][hit] = z[hit]
                picture[y0:y1, x0:x1][hit] = share @ corners[i]
        return depth, picture

    def shadows(self, corners, where, size=1536):
        """Whether the sun reaches these points, softly."""
        side = np.cross((0, 1, 0), self.sun)
        side /= np.linalg.norm(side)
        basis = np.stack([side, np.cross(self.sun, side), self.sun])
        seen = corners[..., :3] @ basis.T
        shown = where @ basis.T
        low, high = shown.reshape(-1, 3).min(0), shown.reshape(-1, 3).max(0)
        scale = (size - 8) / max(high[0] - low[0], high[1] - low[1])
        screen = np.stack([(seen[..., 0] - low[0]) * scale + 4, (high[1] - seen[..., 1]) * scale + 4, seen[..., 2]], -1)
        depth, _ = self.raster(screen, np.ones(screen.shape[:2]), corners[..., :1], size, size)
        x, y = (shown[..., 0] - low[0]) * scale + 4, (high[1] - shown[..., 1]) * scale + 4
        total = np.zeros(x.shape)
        offsets = [(dx * 1.3, dy * 1.3) for dx in (-1.5, -0.5, 0.5, 1.5) for dy in (-1.5, -0.5, 0.5, 1.5)]
        for dx, dy in offsets:
            near = depth[np.clip(y + dy, 0, size - 1).astype(int), np.clip(x + dx, 0, size - 1).astype(int)]
            total += near < shown[..., 2] + 3.5 / scale + 0.02
        return total / len(offsets)

    def render(self, path, width, height, fine=2, clear=False):
        corners = np.concatenate(self.corners)
        forward = self.target - self.eye
        forward /= np.linalg.norm(forward)
        right = np.cross(forward, (0, 1, 0))
        right /= np.linalg.norm(right)
        basis = np.stack([right, np.cross(right, forward), forward])
        seen = (corners[..., :3] - self.eye) @ basis.T
        w, h = width * fine, height * fine
        zoom = h / 2 / math.tan(math.radians(self.lens) / 2)
        far = np.maximum(seen[..., 2], 1e-6)
        screen = np.stack([w / 2 + seen[..., 0] / far * zoom, h / 2 - seen[..., 1] / far * zoom, 1 / far], -1)
        depth, g = self.raster(screen, seen[..., 2], corners, w, h)
        solid = np.isfinite(depth)
        ray = (np.arange(h)[:, None] + 0.5 - h / 2) / zoom
        up = np.clip((basis[2, 1] - ray * basis[1, 1]) * 1.6 + 0.1, 0, 1)
        picture = np.broadcast_to((self.sky[1] + (self.sky[0] - self.sky[1]) * up[..., None]), (h, w, 3)).copy()

        point, normal, tone, uv, glow = (g[solid][:, a:b] for a, b in ((0, 3), (3, 6), (6, 9), (9, 11), (11, 12)))
        normal = normal / np.linalg.norm(normal, axis=1, keepdims=True)
        lettered = uv[:, 0] >= 0
        if lettered.any():
            x, y = uv[lettered, 0] * 1024 - 0.5, uv[lettered, 1] * 1024 - 0.5
            ix, iy = np.clip(x.astype(int), 0, 1022), np.clip(y.astype(int), 0, 1022)
            fx, fy = x - ix, y - iy
            a = self.letters
            ink = (a[iy, ix] * (1 - fx) + a[iy, ix + 1] * fx) * (1 - fy) + (a[iy + 1, ix] * (1 - fx) + a[iy + 1, ix + 1] * fx) * fy
            tone[lettered] += (colour("#2c2f57") - tone[lettered]) * ink[:, None] * 0.9
        sun = np.clip(normal @ self.sun, 0, 1) * self.shadows(corners, point)
        light = sun[:, None] * np.array([1.12, 1.0, 0.84]) * 0.84 + (normal[:, 1:2] * 0.5 + 0.5) * np.array([0.40, 0.46, 0.56]) + 0.2
        eye = self.eye - point
        distance = np.linalg.norm(eye, axis=1, keepdims=True)
        half = eye / distance + self.sun
        half /= np.linalg.norm(half, axis=1, keepdims=True)
        shine = np.clip((normal * half).sum(1), 0, 1) ** 40 * sun * 0.16
        lit = tone * light + shine[:, None] + tone * glow
        haze = np.clip((distance - self.haze[0]) / (self.haze[1] - self.haze[0]), 0, 1) ** 0.9
        picture[solid] = lit + (self.sky[1] - lit) * haze
        cover = solid.reshape(height, fine, width, fine).mean((1, 3))
        if clear:  # only what stands there, without the sky
            picture[~solid] = 0
            small = picture.reshape(height, fine, width, fine, 3).mean((1, 3)) / np.maximum(cover, 1e-3)[..., None]
            small = np.where(small < 0.7, small, 1 - 0.3 * np.exp((0.7 - small) / 0.3))
            save(path, bleed(np.dstack([seen_as_bytes(small), np.round(cover * 255).astype(np.uint8)])))
            return
        # Bright things glow a little into their surroundings.
        small = picture.reshape(height, fine, width, fine, 3).mean((1, 3))
        bright = np.clip(small - 0.85, 0, 2)
        for _ in range(3):
            for axis in (0, 1):
                wide = np.pad(bright, [(4, 4) if i == axis else (0, 0) for i in range(3)], mode="edge")
                size = bright.shape[axis]
                bright = sum(wide.take(range(4 + k, 4 + k + size), axis) * v for k, v in ((-4, 0.15), (-2, 0.2), (0, 0.3), (2, 0.2), (4, 0.15)))
        small = np.maximum(small + bright * 0.6, 0)
        small = np.where(small < 0.7, small, 1 - 0.3 * np.exp((0.7 - small) / 0.3))
        save(path, seen_as_bytes(small))
