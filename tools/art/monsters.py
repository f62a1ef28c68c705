"""The bosses: the runner's body with a monster's head and colours. They share the runner's movements."""
import math
import pathlib

import figure
from costumes import dressed
from figure import head_size, on_head, patch
from glb import Node, write
from shapes import ball, lathe, slab, tube

models = pathlib.Path(__file__).resolve().parents[2] / "content" / "models"


def paint(colour):
    return f"Face:{colour}"


ink, white, cream, coral = (paint(c) for c in ("#2c2f57", "#ffffff", "#fff4df", "#ff8a7c"))


def horn(side, colour):
    path = [(side * 0.23, 0.2, 0.02), (side * 0.4, 0.3, 0.03), (side * 0.47, 0.46, 0.04), (side * 0.42, 0.58, 0.05)]
    return tube(path, lambda t: 0.095 * (1 - t) + 0.018, colour, 12)


def mouth(width, teeth):
    """Wide and open, with teeth that stand up from the lower lip."""
    mesh = patch(0, -0.15, width, 0.055, 0.012, ink, 20)
    for x in teeth:
        (px, py, pz), _ = on_head(x, -0.185, 0.012)
        mesh.add(lathe([(0.024, 0), (0.02, 0.035), (0, 0.07)], white, 8).move(px, py, pz))
    return mesh


def angry(side, skin):
    """An eye under a heavy brow."""
    mesh = patch(side * 0.15, 0.0, 0.075, 0.08, 0.02, white, 16).add(patch(side * 0.13, -0.005, 0.036, 0.045, 0.034, ink, 12))
    brow = [on_head(side * x, y, 0.03)[0] for x, y in ((0.045, 0.05), (0.15, 0.085), (0.25, 0.125))]
    return mesh.add(tube(brow, 0.034, skin, 10))


def ogre():
    skin = paint("#a98bea")
    head = ball(*head_size, skin, 24, 14).scale(1.06, 1, 1)
    head.add(mouth(0.19, (-0.13, 0.13)))
    for side in (-1, 1):
        head.add(horn(side, cream)).add(angry(side, paint("#8264cf")))
        head.add(ball(0.07, 0.09, 0.04, skin, 12, 8).move(side * 0.42, -0.02, 0))
    return head


def cyclops():
    skin = paint("#7fd8a0")
    head = ball(*head_size, skin, 24, 14).scale(1.04, 1.03, 1)
    head.add(patch(0, 0.05, 0.145, 0.14, 0.035, white, 24)).add(patch(0, 0.045, 0.07, 0.075, 0.062, ink, 18))
    head.add(patch(0.025, 0.075, 0.022, 0.025, 0.08, white, 10)).add(mouth(0.15, (-0.09, 0, 0.09)))
    brow = [on_head(x, 0.2 - 0.35 * abs(x) ** 1.5, 0.03)[0] for x in (-0.17, -0.085, 0, 0.085, 0.17)]
    head.add(tube(brow, 0.036, paint("#4fae78"), 10))
    for i, (x, up) in enumerate(((-0.12, 0.42), (0, 0.5), (0.12, 0.42))):
        head.add(tube([(x, 0.26, -0.02), (x * 1.3, up, -0.04)], lambda t: 0.06 * (1 - t) + 0.014, coral, 10))
    return head


def yeti():
    fur, skin = paint("#f2f7ff"), paint("#8ccbf7")
    head = ball(1, 1, 1, fur, 24, 16).scale(head_size[0] * 1.1, head_size[1] * 1.1, head_size[2] * 1.02).move(0, 0.02, -0.03)
    for i in range(9):
        t = math.radians(-80 + 20 * i)
        root = (0.36 * math.sin(t), 0.06 + 0.34 * math.cos(t), 0)
        head.add(tube([root, (root[0] * 1.28, 0.06 + (root[1] - 0.06) * 1.28, -0.03)], lambda s: 0.085 * (1 - s) + 0.015, fur, 8))
    head.add(ball(*head_size, skin, 26, 14).scale(0.88, 0.8, 0.62).move(0, -0.03, 0.16))
    for side in (-1, 1):
        head.add(angry(side, fur).scale(0.9).move(0, -0.01, 0.075))
    return head.add(mouth(0.13, (-0.08, 0.08)).scale(0.95).move(0, 0, 0.06))


def danger_post():
    """Stands at the corners of a boss's ground."""
    pole = lathe([(0, 0), (0.24, 0), (0.24, 0.08), (0.16, 0.14), (0, 0.14)], ink, 18)
    for i in range(5):
        low = 0.12 + 0.3 * i
        pole.add(lathe([(0, low), (0.09, low), (0.09, low + 0.3), (0, low + 0.3)], (coral, cream)[i % 2], 14))
    for size, depth, colour in ((0.46, 0.1, coral), (0.34, 0.13, cream)):
        corners = [(-size * math.sin(t), size * math.cos(t)) for t in (2 * math.pi * i / 3 for i in range(3))]
        pole.add(slab(corners, depth, colour, 0.025).move(0, 1.85, 0))
    pole.add(ball(0.04, 0.12, 0.085, ink, 12, 8).move(0, 1.92, 0))
    return pole.add(ball(0.036, 0.036, 0.085, ink, 12, 8).move(0, 1.755, 0))


def tower_face():
    """On a wall that is round like a column of 4.5 m; it looks along +z from there."""
    def on_wall(x, y, lift=0.0):
        t = x / 4.5
        return (4.5 + lift) * math.sin(t), y, (4.5 + lift) * math.cos(t) - 4.5

    mesh = ball(0.01, 0.01, 0.01, ink, 6, 4)
    for side in (-1, 1):
        turn = math.degrees(side * 1.25 / 4.5)
        for size, up, depth, colour in (((0.95, 1.05), 0, 0.35, white), ((0.45, 0.55), -0.1, 0.56, ink), ((0.14, 0.17), 0.12, 0.66, white)):
            shift = side * (1.25 if size[0] > 0.5 else 1.12)
            mesh.add(ball(size[0], size[1], depth, colour, 24, 14).turn(y=turn).move(*on_wall(shift, 1.5 + up)))
        brow = [on_wall(side * x, y, 0.35) for x, y in ((0.35, 2.2), (1.2, 2.6), (2.2, 3.05))]
        mesh.add(tube(brow, 0.24, coral, 12))
    mouth = [on_wall(x, -0.7 + 0.1 * x * x, 0.05) for x in (-1.7, -1.1, -0.5, 0, 0.5, 1.1, 1.7)]
    mesh.add(tube(mouth, lambda t: 0.14 + 0.4 * math.sin(math.pi * t), ink, 14, flat=0.5))
    for x in (-1.0, -0.35, 0.35, 1.0):
        px, py, pz = on_wall(x, -1.0 + 0.1 * x * x, 0.32)
        mesh.add(lathe([(0.17, 0), (0.14, 0.25), (0, 0.5)], white, 12).move(px, py - 0.06, pz))
    return mesh


def tower_monster():
    """The monster tower's column comes to life: a head on its top, and arms that hold two floors."""
    skin, dark = paint("#a98bea"), paint("#8264cf")
    body = ball(6.6, 5.6, 6.2, skin, 36, 20).move(0, 35.2, 0)
    body.add(ball(2.5, 2.6, 1.2, white, 28, 16).move(0, 36.6, -5.3)).add(ball(1.2, 1.35, 0.5, ink, 20, 12).move(0.3, 36.3, -6.3))
    body.add(ball(0.4, 0.45, 0.2, white, 12, 8).move(-0.2, 36.9, -6.75))
    for side in (-1, 1):
        horn_path = [(side * 3.6, 39.4, 0), (side * 5.2, 41.4, 0), (side * 5.3, 43.6, 0)]
        body.add(tube(horn_path, lambda t: 1.1 - 0.9 * t, cream, 14))
        body.add(ball(0.6, 0.75, 0.4, coral, 14, 8).move(side * 4.1, 34.2, -4.3))
    smile = [(3.0 * math.cos(t), 33.2 - 1.3 * math.sin(t), -5.6 + 0.9 * math.cos(t) ** 2) for t in (math.pi * i / 12 for i in range(13))]
    body.add(tube(smile, 0.26, ink, 8))
    for x in (-1.5, 1.5):
        body.add(lathe([(0.34, 0), (0.28, 0.5), (0, 1.0)], white, 10).move(x, 32.2, -5.6))
    for path in (  # x points left in a model
        [(3.2, 10.6, -2.4), (5.6, 10.4, -4.6), (7.6, 11.6, -7.4), (8.0, 14.0, -9.4)],
        [(-3.9, 7.2, -1.6), (-6.8, 6.6, -2.8), (-9.6, 7.6, -4.6), (-10.8, 10.0, -6.2)],
    ):
        body.add(tube(path, 1.15, skin, 14)).add(ball(1.9, 0.9, 1.9, dark, 18, 10).move(*path[-1]))
    return body


def greeter():
    """Stands at the foot of the monster tower, and on its picture at home."""
    skin = paint("#a98bea")
    big = ball(1.95, 1.85, 1.7, skin, 36, 24)
    big.add(ball(0.72, 0.76, 0.4, white, 28, 18).move(0, 0.55, 1.38))
    big.add(ball(0.34, 0.4, 0.14, ink, 20, 12).move(-0.1, 0.46, 1.72))
    big.add(ball(0.11, 0.13, 0.06, white, 12, 8).move(0.02, 0.62, 1.84))
    for side in (-1, 1):
        big.add(tube([(side * 1.05, 1.35, 0), (side * 1.45, 1.95, 0), (side * 1.4, 2.5, 0)], lambda t: 0.3 - 0.24 * t, cream, 14))
        big.add(tube([(side * (1.6 + 0.95 * math.sin(t)), -0.3 + 1.3 * (1 - math.cos(t)), 0.4 + 0.5 * t) for t in (i * 0.19 for i in range(9))], 0.32, skin, 14))
        big.add(ball(0.16, 0.2, 0.12, coral, 12, 8).move(side * 1.2, -0.1, 1.28))
    mouth = [(0.78 * math.cos(t), -0.52 - 0.36 * math.sin(t), 1.62 - 0.16 * abs(math.cos(t)) ** 2 - 0.13 * math.sin(t)) for t in (math.pi * i / 12 for i in range(13))]
    big.add(tube(mouth, 0.075, ink, 8))
    for x in (-0.42, 0.42):
        big.add(tube([(x, -0.68, 1.58), (x, -0.48, 1.66)], lambda t: 0.11 - 0.07 * t, white, 10))
    return big


monsters = {
    ogre: {"Skin": "#a98bea", "Shirt": "#ff8a7c", "Trousers": "#4a4f8c", "Shoes": "#4a4f8c"},
    cyclops: {"Skin": "#7fd8a0", "Shirt": "#ffd96b", "Trousers": "#8a6bd6", "Shoes": "#8a6bd6"},
    yeti: {"Skin": "#f2f7ff", "Shirt": "#f2f7ff", "Trousers": "#8ccbf7", "Shoes": "#5a8fd0"},
}
for head, colours in monsters.items():
    write(models / f"{head.__name__}.glb", dressed(figure.root, head, colours), {"Face": "#ffffff"}, crease=80)
for prop in (danger_post, tower_face, tower_monster, greeter):
    write(models / f"{prop.__name__}.glb", Node("Prop", prop()), {"Face": "#ffffff"}, crease=42)
