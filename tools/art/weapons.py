"""What characters hold, throw, wear and ride, and its pictures for lists. The grip is at the origin and a blade points up,
its edges towards z; wings sit with the origin in the middle of a back. Painted like the props. Needs python3-numpy."""
import math
import pathlib
import sys

import numpy as np

from glb import Node, write
from png import bleed, save
from preview import draw, load, triangles
from shapes import Mesh, ball, block, lathe, limb, loft, slab, tube

content = pathlib.Path(__file__).resolve().parents[2] / "content"


def paint(colour):
    return f"Painted:{colour}"


ink, white, cream = paint("#2c2f57"), paint("#ffffff"), paint("#fff4df")
mint, sky, lilac, peach = paint("#8fe3c8"), paint("#8ccbf7"), paint("#c3abf5"), paint("#ffc29a")
lemon, coral = paint("#ffe58a"), paint("#ff8a7c")


def blade(width, tall, thick, material, bevel, tip=0.8):
    """Widest just below its round tip, as a toy's."""
    side = [(width * 0.42, 0.0), (width * 0.47, tall * 0.4), (width * 0.5, tall * tip)]
    for i in range(1, 7):
        t = math.pi / 2 * i / 6
        side.append((width * 0.5 * math.cos(t) ** 0.8, tall * (tip + (1 - tip) * math.sin(t))))
    outline = side + [(-x, y) for x, y in side[-2::-1]]
    return slab(outline, thick, material, bevel, (0, tall * 0.5))


def sword(edge, heart, guard, pommel, size=1.0):
    """Its guard is a key of the keyboard."""
    mesh = lathe([(0, -0.085), (0.026, -0.08), (0.03, 0), (0.026, 0.09), (0, 0.095)], ink, 12)
    for y in (-0.045, 0.0, 0.045):
        mesh.add(lathe([(0.028, y - 0.009), (0.036, y), (0.028, y + 0.009)], pommel, 12))
    mesh.add(ball(0.05, 0.045, 0.05, pommel, 14, 8).move(y=-0.115))
    mesh.add(block(0.25, 0.075, 0.12, 0.028, guard).move(y=0.125))
    mesh.add(block(0.17, 0.03, 0.085, 0.013, white, 2).move(y=0.165))
    mesh.add(blade(0.15 * size, 0.66 * size, 0.05, edge, 0.018).move(y=0.165))
    mesh.add(blade(0.062 * size, 0.5 * size, 0.064, heart, 0.008).move(y=0.17))
    return mesh.turn(y=90)


def sword_plain():
    return sword(paint("#eaf4ff"), sky, coral, lemon)


def sword_ice():
    mesh = sword(paint("#bfe9ff"), white, sky, white)
    for y, side, size in ((0.3, 1, 0.05), (0.42, -1, 0.055), (0.55, 1, 0.045)):
        mesh.add(lathe([(0, -size), (size * 0.55, 0), (0, size * 1.5)], paint("#dff5ff"), 5).turn(x=side * 60).move(0, y, side * 0.075))
    return mesh


def sword_fire():
    mesh = sword(coral, lemon, paint("#e96a62"), peach)
    for y, side, size in ((0.3, 1, 0.05), (0.44, -1, 0.06), (0.58, 1, 0.052)):
        mesh.add(lathe([(0, -size), (size * 0.7, -size * 0.3), (size * 0.45, size * 0.6), (0, size * 1.7)], paint("#ffa64d"), 8)
                 .turn(x=side * 38).move(0, y, side * 0.075))
    return mesh


def sword_poison():
    mesh = sword(paint("#7fd6a4"), lilac, paint("#9877df"), mint)
    for y, z, r in ((0.36, 0.03, 0.034), (0.5, -0.028, 0.042), (0.64, 0.022, 0.03)):
        mesh.add(ball(0.05, r, r, paint("#b6f2c8"), 10, 6).move(0, y, z))
    return mesh


def sword_storm():
    """Larger than the others."""
    mesh = sword(lilac, white, paint("#6a6fc4"), sky, 1.3)
    for i in range(3):
        y, r = 0.42 + i * 0.17, 0.1 - i * 0.012
        curl = [(r * 0.75 * math.cos(t), y + 0.016 * t, r * math.sin(t)) for t in (math.pi * k / 8 for k in range(14))]
        mesh.add(tube(curl, lambda s: 0.017 * (1 - 0.65 * s), white, 7))
    return mesh


def sword_deadly():
    """Black and red: whom it touches is gone."""
    mesh = sword(paint("#3a3f6b"), paint("#ff5f6d"), ink, paint("#ff5f6d"), 1.15)
    for y, side in ((0.34, 1), (0.5, -1), (0.66, 1)):
        mesh.add(lathe([(0, -0.05), (0.03, -0.02), (0, 0.11)], paint("#ff5f6d"), 6).turn(x=side * 55).move(0, y, side * 0.08))
    return mesh


def sword_frost():
    """Deep blue, with a snowflake through its guard."""
    snow, flake = paint("#f2fbff"), Mesh()
    for i in range(6):
        arm = block(0.15, 0.17, 0.036, 0.012, snow, 2).move(y=0.085)
        for side in (-1, 1):
            arm.add(block(0.15, 0.06, 0.028, 0.01, snow, 2).move(y=0.025).turn(x=side * 55).move(y=0.1))
        flake.add(arm.turn(x=60 * i + 30))
    flake.warp(lambda x, y, z: (x * (1 - (4.6 * math.hypot(y, z)) ** 3), y, z))  # thin at its points
    return sword(paint("#4a9df2"), paint("#c4ecff"), paint("#2f6fd6"), snow, 1.15).add(flake.move(y=0.135))


def cape():
    """It hangs from the shoulders."""
    rows = [(0.0, 0.17), (-0.16, 0.23), (-0.34, 0.29), (-0.52, 0.34), (-0.68, 0.38)]
    rings = []
    for y, half in rows:
        front = [(half * (i / 4 - 1), y, -0.17 + 0.2 * y - 0.035 * math.cos(1.6 * math.pi * (i / 4 - 1)) * (0.3 - y)) for i in range(9)]
        rings.append(front + [(x, y, z - 0.025) for x, y, z in front[::-1]])
    mesh = loft(rings, paint("#7a5be0"))
    return mesh.add(tube([(-0.17, 0.0, -0.16), (-0.12, 0.03, -0.1), (0.12, 0.03, -0.1), (0.17, 0.0, -0.16)], 0.03, lemon, 8))


def coil_spring():
    """Worn round a wrist."""
    coil = [(0.085 * math.cos(t), 0.024 * t / 2 - 0.1, 0.085 * math.sin(t)) for t in (math.pi * k / 8 for k in range(49))]
    return tube(coil, 0.016, coral, 8)


def worn_shoe():
    """The running shoe of props.py, wide and low enough to hide the figure's own: its foot has the same origin."""
    # From heel to toe: where, half the width, how high.
    stations = ((-0.128, 0.052, 0.0), (-0.118, 0.078, 0.04), (-0.09, 0.1, 0.062), (-0.04, 0.108, 0.07), (0.02, 0.11, 0.07), (0.07, 0.11, 0.066),
                (0.11, 0.11, 0.052), (0.15, 0.107, 0.03), (0.185, 0.097, 0.005), (0.21, 0.078, -0.018), (0.226, 0.048, -0.038))
    low = -0.07

    def upper(t, place, half, top):
        x, y = math.cos(t), math.sin(t)
        return half * math.copysign(abs(x) ** 0.8, x), low + (top - low) * max(0.0, y) ** 0.85, place

    rings = [[upper(2 * math.pi * i / 18, *station) for i in range(18)] for station in stations]
    mesh = loft([[(0, -0.05, -0.132)]] + rings + [[(0, -0.06, 0.232)]], coral)
    side = [(half + 0.006, z * 1.04) for z, half, _ in stations]
    outline = side + [(-x, z) for x, z in side[::-1]]
    mesh.add(slab([(x, -z) for x, z in outline[::-1]], 0.048, cream, 0.014, (0, -0.045)).turn(x=-90).move(y=-0.08))
    collar = [(0.087 * math.sin(t), 0.05 + 0.02 * math.cos(t) ** 2, 0.1 * math.cos(t) - 0.004) for t in (2 * math.pi * i / 18 for i in range(18))]
    mesh.add(tube(collar, 0.021, cream, 8, closed=True))
    for z, top in ((0.122, 0.05), (0.15, 0.034)):
        mesh.add(tube([(x, top - 3.2 * x * x, z + 1.2 * x * x) for x in (-0.06, -0.03, 0, 0.03, 0.06)], 0.009, white, 6))
    return mesh


def banana():
    path = []
    for i in range(13):
        t = math.radians(-62 + 124 * i / 12)
        path.append((0, 0.24 * math.sin(t), 0.24 * math.cos(t) - 0.19))
    mesh = tube(path, lambda s: 0.022 + 0.052 * math.sin(math.pi * min(1, max(0, 0.06 + 0.9 * s))) ** 0.7, lemon, 10)
    mesh.add(tube([path[-1], (0, path[-1][1] + 0.05, path[-1][2] - 0.035)], 0.02, paint("#b77f55"), 8))
    return mesh.add(ball(0.024, 0.022, 0.024, paint("#8a5a44"), 8, 6).move(*path[0]))


def round_shield():
    mesh = lathe([(0, 0.075), (0.1, 0.07), (0.2, 0.045), (0.275, 0.0), (0.29, -0.02), (0.275, -0.035), (0.2, 0.015), (0, 0.04)][::-1], mint, 28)
    mesh.add(lathe([(0.2, 0.04), (0.21, 0.058), (0.135, 0.078), (0.13, 0.062)], cream, 28))
    mesh.add(lathe([(0.0, 0.06), (0.09, 0.075), (0.07, 0.1), (0, 0.115)], lilac, 20))
    return mesh.turn(z=-90)


def throwing_star():
    outline = []
    for i in range(8):
        t, r = math.pi * i / 4, 0.21 if i % 2 == 0 else 0.085
        outline.append((-r * math.sin(t), r * math.cos(t)))
    mesh = slab(outline, 0.05, sky, 0.02)
    mesh.add(lathe([(0.03, -0.034), (0.062, -0.034), (0.062, 0.034), (0.03, 0.034)], ink, 16).turn(x=90))
    return mesh.add(ball(0.034, 0.034, 0.038, lemon, 12, 8)).turn(y=90)


def hammer():
    mesh = lathe([(0, -0.1), (0.026, -0.095), (0.024, 0.42), (0, 0.43)], paint("#b77f55"), 12)
    for y in (-0.05, 0.0, 0.05):
        mesh.add(lathe([(0.026, y - 0.012), (0.036, y), (0.026, y + 0.012)], cream, 12))
    mesh.add(block(0.19, 0.2, 0.34, 0.04, paint("#9fa8cf")).move(y=0.47))
    for side in (-1, 1):
        mesh.add(block(0.225, 0.235, 0.075, 0.03, lilac).move(0, 0.47, side * 0.16))
    return mesh.add(ball(0.045, 0.045, 0.045, lemon, 12, 8).move(0.09, 0.47, 0)).add(ball(0.045, 0.045, 0.045, lemon, 12, 8).move(-0.09, 0.47, 0))


def blaster():
    """It shoots towards z."""
    mesh = block(0.062, 0.16, 0.075, 0.025, ink).turn(x=-12).move(0, -0.01, -0.01)
    mesh.add(block(0.1, 0.115, 0.27, 0.042, sky).move(0, 0.1, 0.06))
    mesh.add(block(0.106, 0.04, 0.17, 0.015, white, 2).move(0, 0.1, 0.03))
    for z, r in ((0.2, 0.05), (0.245, 0.044), (0.29, 0.038)):
        mesh.add(lathe([(0, -0.016), (r, -0.012), (r, 0.012), (0, 0.016)], lemon, 16).turn(x=90).move(0, 0.1, z))
    mesh.add(ball(0.03, 0.03, 0.03, coral, 12, 8).move(0, 0.1, 0.325))
    return mesh.add(tube([(0, 0.15, -0.04), (0, 0.2, -0.01), (0, 0.2, 0.07), (0, 0.15, 0.1)], 0.014, coral, 8))


def wings(feathers):
    """Both sides; each feather as (length, width, degrees from upright, its colour), the front one first."""
    mesh = Mesh()
    for i, (long, wide, lean, colour) in enumerate(feathers):
        mesh.add(blade(wide, long, 0.045, colour, 0.016, 0.62).turn(z=-lean).move(0.05, -0.02 * i, -0.03 * i))
    mesh.turn(y=16)
    return mesh.add(mesh.copy().scale(-1, 1, 1)).move(z=-0.03)


def wings_feather():
    return wings([(0.62, 0.2, 38, white), (0.56, 0.19, 62, paint("#d9f0ff")), (0.46, 0.17, 86, sky), (0.34, 0.15, 112, lilac)])


def wings_cocoa():
    mesh = wings([(0.6, 0.22, 44, paint("#c9946c")), (0.5, 0.2, 72, paint("#ab7553")), (0.38, 0.18, 102, paint("#8f5e45"))])
    for side in (-1, 1):
        for x, y in ((0.2, 0.2), (0.29, 0.32), (0.38, 0.42)):
            mesh.add(ball(0.034, 0.034, 0.042, cream, 10, 6).move(side * x, y, -0.03 - x * 0.29))
    return mesh


def jetpack():
    mesh = Mesh()
    for side in (-1, 1):
        tank = lathe([(0, -0.13), (0.085, -0.12), (0.095, -0.06), (0.095, 0.1), (0.07, 0.17), (0, 0.2)], lemon, 16)
        tank.add(lathe([(0.097, -0.02), (0.103, -0.015), (0.103, 0.05), (0.097, 0.055)], lilac, 16))
        tank.add(lathe([(0, -0.21), (0.075, -0.2), (0.045, -0.12), (0, -0.11)], ink, 14))
        mesh.add(tank.move(side * 0.11, 0, -0.09))
    return mesh.add(block(0.2, 0.12, 0.08, 0.025, ink).move(0, 0.03, -0.05))


def carpet():
    """A keyboard woven into a rug, its long side towards z."""
    half = (0.25, 0.74, 0.9, 0.98)
    across = [-x for x in half[::-1]] + list(half)
    along = (-1.26, -1.18, -1.02, -0.75, -0.45, -0.15, 0.15, 0.45, 0.75, 1.02, 1.18, 1.26)
    mesh = loft([[(x, 0.025, z) for x in across] + [(x, -0.025, z) for x in across[::-1]] for z in along], cream)

    def woven(face):
        x, z = (sum(abs(mesh.points[i][axis]) for i in face[:3]) / 3 for axis in (0, 2))
        return cream if x > 0.9 or z > 1.18 else coral if x > 0.74 or z > 1.02 else lilac

    mesh.faces = [(*face[:3], woven(face)) for face in mesh.faces]
    for i, key in enumerate((mint, sky, lemon, peach, mint, sky)):
        mesh.add(block(0.4, 0.07, 0.4, 0.05, key, 2).move((i % 2 - 0.5) * 0.56, 0.025, (i // 2 - 1) * 0.6))
    for i in range(7):
        for side in (-1, 1):
            mesh.add(limb(0.03, 0.045, 0.14, lemon, 8, 2).turn(x=-side * 70).move((i - 3) * 0.27, 0, side * 1.25))
    return mesh.warp(lambda x, y, z: (x, y + 0.035 * math.sin(z * 3.2) - 0.05 * x * x, z))


def thumbnail(name, size=320, edge=20):
    """With the thick outline of the icons."""
    document, data = load(str(content / "models" / f"{name}.glb"))
    yaw, lean = turns.get(name, (72, 38))
    parts = triangles(document, data, "", 0)
    c, s = math.cos(math.radians(lean)), math.sin(math.radians(lean))
    roll = np.array([[1, 0, 0], [0, c, -s], [0, s, c]])
    parts = [(points @ roll.T, normals @ roll.T, colour) for points, normals, colour in parts]
    big = draw(parts, 2 * size, yaw, 12, 0, True)
    colour, model = np.clip(big[..., :3], 0, 1) ** (1 / 2.2), big[..., 3]
    shrink = 2 * size - 4 * edge
    at = (np.arange(2 * size) - 2 * edge) * (2 * size) // shrink
    inside = (at >= 0) & (at < 2 * size)
    at = np.clip(at, 0, 2 * size - 1)
    colour, model = colour[at][:, at], model[at][:, at] * inside[:, None] * inside[None]
    around = np.zeros_like(model)
    for dy in range(-edge, edge + 1):
        for dx in range(-edge, edge + 1):
            if dx * dx + dy * dy <= edge * edge:
                around = np.maximum(around, np.roll(model, (dy, dx), (0, 1)))
    ink_colour = np.array([0x2C, 0x2F, 0x57]) / 255
    colour = np.where(model[..., None] > 0, colour, ink_colour)
    alpha = around.reshape(size, 2, size, 2).mean((1, 3))
    weighted = (colour * around[..., None]).reshape(size, 2, size, 2, 3).mean((1, 3))
    colour = weighted / np.maximum(alpha, 1e-6)[..., None]
    save(content / "images" / f"item_{name}.png", bleed((np.dstack([colour, alpha]) * 255).round().astype(np.uint8)))


turns = {"round_shield": (62, 0), "throwing_star": (72, 12), "banana": (82, 0), "blaster": (-62, 0), "hammer": (52, 30),
         "wings_feather": (14, 0), "wings_cocoa": (14, 0), "jetpack": (150, 0), "carpet": (32, 24), "cape": (200, 0), "coil_spring": (20, 14),
         "shoe": (60, 8)}
makers = (sword_plain, sword_ice, sword_fire, sword_poison, sword_storm, banana, round_shield, throwing_star, hammer, blaster,
          wings_feather, wings_cocoa, jetpack, carpet, sword_deadly, sword_frost, cape, coil_spring, worn_shoe)
for make in makers:
    if len(sys.argv) == 1 or make.__name__ in sys.argv[1:]:
        model = content / "models" / f"{make.__name__}.glb"
        write(model, Node(make.__name__.capitalize(), make()), {"Painted": "#ffffff"}, crease=42)
        if make is not worn_shoe:  # lists show the one on the stand
            thumbnail(make.__name__)
if len(sys.argv) == 1 or "shoe" in sys.argv[1:]:
    thumbnail("shoe")
