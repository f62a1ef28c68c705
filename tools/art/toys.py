"""Toys that stand on the keys of the painting game: about 0.6 m high, their feet at the origin."""
import math
import pathlib

from glb import Node, write
from shapes import ball, lathe, slab, tube

models = pathlib.Path(__file__).resolve().parents[2] / "content" / "paint" / "models"
models.mkdir(exist_ok=True)
yellow, orange, brown, pink = "Painted:#ffdc55", "Painted:#ff9a3d", "Painted:#8a6a4a", "Painted:#ff5a7d"
blue, gold, ink, white = "Painted:#8ccbf7", "Painted:#ffc83d", "Painted:#2c2f57", "Painted:#ffffff"


def star():
    corners = [(math.pi * i / 5, 0.34 if i % 2 == 0 else 0.18) for i in range(10)]
    return slab([(-r * math.sin(t), r * math.cos(t)) for t, r in corners], 0.16, gold, 0.05).move(0, 0.275, 0)


def heart():
    outline = []
    for i in range(40):
        t = 2 * math.pi * i / 40
        outline.append((0.019 * 16 * math.sin(t) ** 3, 0.019 * (13 * math.cos(t) - 5 * math.cos(2 * t) - 2 * math.cos(3 * t) - math.cos(4 * t))))
    return slab(outline[::-1], 0.2, pink, 0.05).move(0, 0.33, 0)


def lightning():
    outline = [(0.08, 0.34), (-0.24, -0.04), (-0.03, -0.04), (-0.1, -0.34), (0.24, 0.1), (0.03, 0.1)]
    return slab(outline, 0.16, yellow, 0.03).move(0, 0.36, 0)


def banana():
    path = [(0.28 * math.sin(t) - 0.1, 0.32 - 0.26 * math.cos(t), 0) for t in (-1.3 + 2.9 * i / 14 for i in range(15))]
    mesh = tube(path, lambda t: 0.02 + 0.075 * math.sin(math.pi * min(1, max(0, t))) ** 0.6, yellow, 10)
    return mesh.add(ball(0.035, 0.035, 0.035, brown, 8, 6).move(*path[0])).add(ball(0.035, 0.035, 0.035, brown, 8, 6).move(*path[-1]))


def duck():
    mesh = ball(0.25, 0.17, 0.3, yellow, 18, 12).move(0, 0.17, 0)
    mesh.add(ball(0.17, 0.17, 0.17, yellow, 16, 10).move(0, 0.42, 0.12))
    mesh.add(ball(0.075, 0.035, 0.1, orange, 12, 8).move(0, 0.4, 0.3))
    mesh.add(ball(0.08, 0.09, 0.1, yellow, 10, 8).move(0, 0.27, -0.28))
    for side in (-1, 1):
        mesh.add(ball(0.028, 0.034, 0.02, ink, 8, 6).move(side * 0.075, 0.46, 0.265))
        mesh.add(ball(0.05, 0.1, 0.17, "Painted:#f7c93a", 12, 8).move(side * 0.23, 0.2, -0.03))
    return mesh


def crown():
    mesh = lathe([(0.2, 0), (0.27, 0), (0.29, 0.03), (0.29, 0.13), (0.27, 0.16), (0.2, 0.16)], gold, 24)
    for i in range(6):
        t = 2 * math.pi * i / 6
        x, z = 0.25 * math.sin(t), 0.25 * math.cos(t)
        mesh.add(tube([(x, 0.1, z), (x * 1.1, 0.4, z * 1.1)], lambda s: 0.085 * (1 - s) + 0.015, gold, 8))
        mesh.add(ball(0.05, 0.05, 0.05, (pink, blue)[i % 2], 10, 7).move(x * 1.12, 0.43, z * 1.12))
    return mesh.add(ball(0.19, 0.14, 0.19, white, 14, 8).move(0, 0.12, 0))


for make in (star, heart, lightning, banana, duck, crown):
    write(models / f"{make.__name__}.glb", Node(make.__name__.capitalize(), make()), {"Painted": "#ffffff"}, crease=42)
