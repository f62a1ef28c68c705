"""Draws models into a picture, to look at them without the game. Needs python3-numpy.

    preview.py OUT.png [yaw=30] [pitch=12] [size=360] [height=1.9] MODEL.glb[@Clip:seconds] ...

Each model gets a tile; height fixes the scale (metres a tile shows), otherwise each fills its tile.
"""
import json
import math
import struct
import sys

import numpy as np

from png import save


def load(path):
    raw = open(path, "rb").read()
    magic, version, size = struct.unpack_from("<III", raw)
    assert magic == 0x46546C67 and version == 2 and size == len(raw), "not a glTF 2.0 binary"
    length = struct.unpack_from("<I", raw, 12)[0]
    document = json.loads(raw[20 : 20 + length])
    return document, raw[28 + length :]


def read(document, data, index):
    accessor = document["accessors"][index]
    view = document["bufferViews"][accessor["bufferView"]]
    kind = {5126: np.float32, 5123: np.uint16}[accessor["componentType"]]
    width = {"SCALAR": 1, "VEC3": 3, "VEC4": 4}[accessor["type"]]
    values = np.frombuffer(data, kind, accessor["count"] * width, view.get("byteOffset", 0))
    return values.reshape(-1, width) if width > 1 else values


def matrix(translation, rotation, scale):
    x, y, z, w = np.array(rotation, float) / np.linalg.norm(rotation)
    m = np.eye(4)
    m[:3, :3] = np.array([[1 - 2 * (y * y + z * z), 2 * (x * y - z * w), 2 * (x * z + y * w)],
                          [2 * (x * y + z * w), 1 - 2 * (x * x + z * z), 2 * (y * z - x * w)],
                          [2 * (x * z - y * w), 2 * (y * z + x * w), 1 - 2 * (x * x + y * y)]]) * np.array(scale)
    m[:3, 3] = translation
    return m


def pose(document, data, clip, time):
    values = [{"translation": n.get("translation", [0, 0, 0]), "rotation": n.get("rotation", [0, 0, 0, 1]),
               "scale": n.get("scale", [1, 1, 1])} for n in document["nodes"]]
    for animation in document.get("animations", []):
        if animation["name"] != clip:
            continue
        for channel in animation["channels"]:
            sampler = animation["samplers"][channel["sampler"]]
            times, track = read(document, data, sampler["input"]), read(document, data, sampler["output"])
            i = int(np.clip(np.searchsorted(times, time, "right") - 1, 0, max(0, len(times) - 2)))
            value = track[i].astype(float)
            if len(times) > 1:
                part = float(np.clip((time - times[i]) / (times[i + 1] - times[i]), 0, 1))
                other = track[i + 1] if channel["target"]["path"] != "rotation" or value @ track[i + 1] >= 0 else -track[i + 1]
                value = value * (1 - part) + other * part
            values[channel["target"]["node"]][channel["target"]["path"]] = value
    return values


def triangles(document, data, clip, time):
    values, out = pose(document, data, clip, time), []

    def visit(index, parent):
        node, v = document["nodes"][index], values[index]
        world = parent @ matrix(v["translation"], v["rotation"], v["scale"])
        if "mesh" in node:
            normal = np.linalg.inv(world[:3, :3]).T
            for part in document["meshes"][node["mesh"]]["primitives"]:
                points = read(document, data, part["attributes"]["POSITION"]) @ world[:3, :3].T + world[:3, 3]
                normals = read(document, data, part["attributes"]["NORMAL"]) @ normal.T
                normals /= np.linalg.norm(normals, axis=1, keepdims=True)
                base = document["materials"][part["material"]]["pbrMetallicRoughness"]["baseColorFactor"][:3]
                colour = np.tile(base, (len(points), 1))
                if "COLOR_0" in part["attributes"]:
                    colour = colour * read(document, data, part["attributes"]["COLOR_0"])[:, :3] / 65535
                index3 = read(document, data, part["indices"]).reshape(-1, 3)
                out.append((points[index3], normals[index3], colour[index3]))
        for child in node.get("children", []):
            visit(child, world)

    visit(document["scenes"][0]["nodes"][0], np.eye(4))
    return out


def draw(parts, size, yaw, pitch, height, clear=False):
    """With clear it is a picture for the game: a fourth channel says where the model is, and the sun stays with the
    lens, above its left, so that no side of a model is dark. Otherwise the sun turns with the model."""
    a, b = math.radians(yaw), math.radians(pitch)
    turn = np.array([[math.cos(a), 0, -math.sin(a)], [0, 1, 0], [math.sin(a), 0, math.cos(a)]])
    turn = np.array([[1, 0, 0], [0, math.cos(b), -math.sin(b)], [0, math.sin(b), math.cos(b)]]) @ turn
    every = np.concatenate([p.reshape(-1, 3) for p, _, _ in parts])
    seen = every @ turn.T
    if height:
        middle, scale = turn @ np.array([0, height * 0.46, 0]), size / height
    else:
        low, high = seen.min(0), seen.max(0)
        middle, scale = (low + high) / 2, size * 0.9 / max(high[0] - low[0], high[1] - low[1])
    picture = np.ones((size, size, 3)) * np.array([0.70, 0.86, 0.97]) ** 2.2
    depth = np.full((size, size), -1e9)
    sun = np.array([-0.35, 0.5, 0.8]) if clear else turn @ np.array([0.55, 0.75, 0.5])
    sun /= np.linalg.norm(sun)
    up = turn @ np.array([0, 1, 0])
    for points, normals, colour in parts:
        screen = (points @ turn.T - middle) * np.array([scale, -scale, scale]) + np.array([size / 2, size / 2, 0])
        for p, n, c in zip(screen, normals @ turn.T, colour):
            area = (p[1, 0] - p[0, 0]) * (p[2, 1] - p[0, 1]) - (p[2, 0] - p[0, 0]) * (p[1, 1] - p[0, 1])
            if area >= 0:  # seen from behind
                continue
            x0, y0 = np.maximum(np.floor(p[:, :2].min(0)).astype(int), 0)
            x1, y1 = np.minimum(np.ceil(p[:, :2].max(0)).astype(int) + 1, size)
            if x0 >= x1 or y0 >= y1:
                continue
            x, y = np.meshgrid(np.arange(x0, x1) + 0.5, np.arange(y0, y1) + 0.5)
            w1 = ((x - p[0, 0]) * (p[2, 1] - p[0, 1]) - (p[2, 0] - p[0, 0]) * (y - p[0, 1])) / area
            w2 = ((p[1, 0] - p[0, 0]) * (y - p[0, 1]) - (x - p[0, 0]) * (p[1, 1] - p[0, 1])) / area
            w0 = 1 - w1 - w2
            z = w0 * p[0, 2] + w1 * p[1, 2] + w2 * p[2, 2]
            hit = (w0 >= -1e-6) & (w1 >= -1e-6) & (w2 >= -1e-6) & (z > depth[y0:y1, x0:x1])
            if not hit.any():
                continue
            normal = w0[..., None] * n[0] + w1[..., None] * n[1] + w2[..., None] * n[2]
            normal /= np.linalg.norm(normal, axis=2, keepdims=True)
            light = np.clip(normal @ sun, 0, 1)[..., None] * np.array([1.0, 0.93, 0.82]) * 0.75
            light = light + (normal @ up * 0.5 + 0.5)[..., None] * np.array([0.36, 0.42, 0.5]) + 0.1
            edge = (1 - np.clip(normal[..., 2], 0, 1))[..., None] ** 4 * 0.12
            depth[y0:y1, x0:x1][hit] = z[hit]
            picture[y0:y1, x0:x1][hit] = (c.mean(0) * light + edge)[hit]
    return np.dstack([picture, depth > -1e9]) if clear else picture


def main(out, *words):
    options = {"yaw": 30.0, "pitch": 12.0, "size": 360.0, "height": 0.0}
    models = []
    for word in words:
        name, _, value = word.partition("=")
        if name in options and value:
            options[name] = float(value)
        else:
            models.append((word, dict(options)))
    tiles = []
    for word, o in models:
        path, _, moment = word.partition("@")
        clip, _, time = moment.partition(":")
        document, data = load(path)
        size = int(o["size"])
        big = draw(triangles(document, data, clip, float(time or 0)), size * 2, o["yaw"], o["pitch"], o["height"])
        small = big.reshape(size, 2, size, 2, 3).mean((1, 3))
        tiles.append((np.clip(small, 0, 1) ** (1 / 2.2) * 255).astype(np.uint8))
    columns = min(len(tiles), max(1, 1500 // int(options["size"])))
    while len(tiles) % columns:
        tiles.append(np.full_like(tiles[0], 255))
    save(out, np.concatenate([np.concatenate(tiles[i : i + columns], 1) for i in range(0, len(tiles), columns)]))


if __name__ == "__main__":
    main(*sys.argv[1:])
