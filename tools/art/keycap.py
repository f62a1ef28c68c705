"""The keys that all fields are made of: a base of 1 x 1 m, tapered, with a soft rim and no underside.

keycap.glb has 40 triangles, keycap_fine.glb is the rounder one for strong devices.
"""
import math
import pathlib

from glb import Node, write

models = pathlib.Path(__file__).resolve().parents[2] / "content" / "models"

height = 0.55
dish = 0.015  # the top's middle lies this much lower
base, rim, top = (0.0, 0.5, 0.11), (height - 0.09, 0.42, 0.13), (height, 0.37, 0.12)  # height, half width, corner


class Exact:
    """Corners with chosen normals: straight sides shade flat, corners and the rim shade round."""

    def __init__(self):
        self.parts = {"Top": ([], [], []), "Side": ([], [], [])}

    def corners(self, crease):
        return self.parts

    def face(self, material, *corners):
        positions, normals, indices = self.parts[material]
        first = len(positions)
        for position, normal in corners:
            size = math.sqrt(sum(v * v for v in normal))
            positions.append(position)
            normals.append(tuple(v / size for v in normal))
        for i in range(1, len(corners) - 1):
            indices.extend((first, first + i, first + i + 1))


def outline(ring, steps, lift):
    """Points counter-clockwise from above with their normals; lift turns these upwards (1: straight up)."""
    y, half, cut = ring
    points = []
    for quarter in range(4):
        c, s = round(math.cos(quarter * math.pi / 2)), round(math.sin(quarter * math.pi / 2))
        for i in range(steps + 1):  # one rounded corner, from the side that looks along z to the one along x
            t = math.pi / 2 * i / steps
            x, z = half - cut + cut * math.sin(t), half - cut + cut * math.cos(t)
            nx, nz = math.sin(t) * (1 - lift), math.cos(t) * (1 - lift)
            points.append(((x * c + z * s, y, z * c - x * s), (nx * c + nz * s, 0.12 + lift, nz * c - nx * s)))
    return points


def build(steps, rings):
    mesh = Exact()
    lines = [outline(ring, steps, lift) for ring, lift in rings]
    n = len(lines[0])
    for lower, upper in zip(lines, lines[1:]):
        for i in range(n):
            j = (i + 1) % n
            mesh.face("Side", lower[i], lower[j], upper[j], upper[i])
    up = (0, 1, 0)
    for i in range(n):
        mesh.face("Top", (lines[-1][i][0], up), (lines[-1][(i + 1) % n][0], up), ((0, height - dish, 0), up))
    return mesh


def between(share, curve):
    """A ring on the rounded rim."""
    return tuple(a + (b - a) * f for a, b, f in zip(rim, top, (curve, share, share)))


if __name__ == "__main__":
    tones = {"Top": "#bfeee0", "Side": "#93d6c4"}
    write(models / "keycap.glb", Node("Keycap", build(1, ((base, 0), (rim, 0), (top, 1)))), tones)
    write(models / "keycap_fine.glb", Node("Keycap", build(4, (
        (base, 0), (rim, 0), (between(0.2, 0.5), 0.25), (between(0.5, 0.82), 0.55), (top, 1)))), tones)
