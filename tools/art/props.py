"""The things that stand and lie about in the worlds. Each model has one white material, "Painted"; its colours are in its corners."""
import math
import pathlib
import sys

import figure
from glb import Node, quaternion, write
from shapes import Mesh, ball, block, lathe, loft, slab, tube

models = pathlib.Path(__file__).resolve().parents[2] / "content" / "models"


def paint(colour):
    return f"Painted:{colour}"


ink, white, grey = paint("#2c2f57"), paint("#ffffff"), paint("#aab0c6")
mint, sky, lilac, peach = paint("#8fe3c8"), paint("#8ccbf7"), paint("#c3abf5"), paint("#ffc29a")
lemon, coral, cream = paint("#ffe58a"), paint("#ff8a7c"), paint("#fff4df")
gold, amber = paint("#ffc83d"), paint("#f5a52e")  # only for what can be earned
wood, green = paint("#d9a273"), paint("#5fc49c")


def circle(radius, count, start=0.0):
    return [(radius * math.sin(start + 2 * math.pi * i / count), radius * math.cos(start + 2 * math.pi * i / count))
            for i in range(count)][::-1]


def star(radius, depth, material, bevel=0.0, inner=0.5, points=5):
    outline = []
    for i in range(points * 2):
        t, r = math.pi * i / points, radius if i % 2 == 0 else radius * inner
        outline.append((-r * math.sin(t), r * math.cos(t)))
    return slab(outline, depth, material, bevel)


def arch():
    """The end of a stage: 8 m high, 6.6 m to walk through."""
    mesh = Mesh()
    reach, tall, thick = 3.9, 3.1, 0.6
    path = [(-reach, y, 0) for y in (0.7, 1.3, 1.9, 2.5)] + [
        (-reach * math.cos(t), tall + reach * math.sin(t), 0) for t in (math.pi * i / 24 for i in range(25))
    ] + [(reach, y, 0) for y in (2.5, 1.9, 1.3, 0.7)]
    mesh.add(tube(path, thick, gold, 14))
    # Rings of a warmer gold, as on a toy bracelet.
    for i in range(1, 8):
        t = math.pi * i / 8
        if i == 4:
            continue
        ring = lathe([(thick, -0.16), (thick + 0.07, -0.1), (thick + 0.07, 0.1), (thick, 0.16)], amber, 14)
        mesh.add(ring.turn(z=-math.degrees(t)).move(-reach * math.cos(t), tall + reach * math.sin(t), 0))
    for side in (-1, 1):
        mesh.add(block(2.0, 0.9, 2.0, 0.22, cream).move(side * reach, 0.45, 0))
        mesh.add(lathe([(thick, 0.88), (thick + 0.16, 0.92), (thick + 0.16, 1.1), (thick, 1.2)], amber, 14).move(side * reach, 0, 0))
    big = slab([(x * 1.18, y * 1.18) for x, y in circle(1, 24)], 1.5, cream, 0.16).move(0, tall + reach, 0)
    mesh.add(big).add(star(0.86, 1.72, gold, 0.1, 0.54).move(0, tall + reach, 0))
    return mesh


def step_tile():
    """Let into the ground; its picture is one of images/step_tiles.png."""
    return block(3.2, 0.22, 2.6, 0.08, white)


def trophy():
    mesh = lathe([(0, 0), (0.24, 0), (0.26, 0.03), (0.25, 0.13), (0.21, 0.16), (0, 0.16)], lilac, 20)
    mesh.add(lathe([(0.15, 0.15), (0.13, 0.2), (0.06, 0.25), (0.05, 0.33), (0.1, 0.38)], amber, 18))
    mesh.add(lathe([(0.06, 0.355), (0.17, 0.39), (0.245, 0.47), (0.285, 0.58), (0.3, 0.74), (0.325, 0.77), (0.325, 0.81),
                    (0.3, 0.83), (0.275, 0.81), (0.25, 0.6), (0.0, 0.5)], gold, 22))
    for side in (-1, 1):
        ear = [(side * (0.25 + 0.05 * math.cos(t) + 0.17 * math.sin(t)), 0.585 + 0.14 * math.cos(t), 0) for t in (math.pi * i / 9 for i in range(10))]
        mesh.add(tube(ear, 0.032, amber, 8))
    return mesh.add(star(0.12, 0.05, cream, 0.015).turn(x=6).move(0, 0.63, 0.292))


def gem():
    mesh = loft([[(0, 0, 0)], [(0.3 * math.sin(t), 0.34, 0.3 * math.cos(t)) for t in (2 * math.pi * i / 8 for i in range(8))],
                 [(0.19 * math.sin(t), 0.47, 0.19 * math.cos(t)) for t in (2 * math.pi * i / 8 for i in range(8))], [(0, 0.47, 0)]], lilac)
    shades = (paint("#c3abf5"), paint("#a98bea"), paint("#d6c5fa"), paint("#b498ee"))
    mesh.faces = [(a, b, c, paint("#eee4ff") if mesh.points[a][1] > 0.46 and mesh.points[c][1] > 0.46 and mesh.points[b][1] > 0.46
                   else shades[(i // 2) % 4 if i >= 8 else i % 4]) for i, (a, b, c, _) in enumerate(mesh.faces)]
    return mesh


def coin():
    rim = lathe([(0.22, -0.045), (0.27, -0.05), (0.3, -0.03), (0.3, 0.03), (0.27, 0.05), (0.22, 0.045)], gold, 26)
    face = lathe([(0, -0.032), (0.225, -0.032), (0.225, 0.032), (0, 0.032)], amber, 26)
    mesh = rim.add(face).turn(x=90)
    return mesh.add(star(0.15, 0.09, gold, 0.012, 0.52)).move(y=0.3)


def money():
    mesh = Mesh()
    for i, (turn, tone) in enumerate(((4, green), (-5, mint), (2, green), (-2, mint))):
        mesh.add(block(0.62, 0.055, 0.32, 0.025, tone, 2).turn(y=turn).move(0, 0.0275 + 0.055 * i, 0))
    mesh.add(block(0.13, 0.25, 0.345, 0.02, cream, 2).move(0, 0.118, 0))
    return mesh.add(slab(circle(0.075, 16), 0.02, green, 0.005).turn(x=-90).move(0.18, 0.222, 0))\
        .add(slab(circle(0.075, 16), 0.02, green, 0.005).turn(x=-90).move(-0.18, 0.222, 0))


def shoe():
    """A running shoe, 0.6 m long: the sign of more speed."""
    # From heel to toe: where, half the width, how high.
    stations = ((-0.29, 0.05, 0.2), (-0.27, 0.085, 0.27), (-0.22, 0.108, 0.305), (-0.14, 0.112, 0.31), (-0.06, 0.108, 0.3), (0.0, 0.108, 0.262),
                (0.07, 0.116, 0.215), (0.14, 0.126, 0.182), (0.2, 0.122, 0.165), (0.25, 0.1, 0.148), (0.28, 0.066, 0.125), (0.295, 0.03, 0.1))

    def ring(z, half, top, grow=0.0):
        points = []
        for i in range(16):
            t = 2 * math.pi * i / 16
            x, y = math.cos(t), math.sin(t)
            points.append(((half + grow) * math.copysign(abs(x) ** 0.8, x), 0.06 + (top - 0.06 + grow) * (max(0.0, y) ** 0.85), z))
        return points

    rings = [ring(*station) for station in stations]
    mesh = loft([[(0, 0.1, -0.3)]] + rings + [[(0, 0.08, 0.3)]], coral)
    outline = [(half + 0.016, z) for z, half, _ in stations] + [(-half - 0.016, z) for z, half, _ in stations[::-1]]
    outline = [(x, z * 1.05) for x, z in outline]
    mesh.add(slab([(x, -z) for x, z in outline[::-1]], 0.085, cream, 0.02).turn(x=-90).move(0, 0.0425, 0))
    opening = [(0.078 * math.sin(t), 0.305 - 0.008 * math.cos(t), -0.145 + 0.1 * math.cos(t)) for t in (2 * math.pi * i / 16 for i in range(16))]
    mesh.add(tube(opening, 0.026, cream, 8, closed=True))
    mesh.add(ball(0.075, 0.022, 0.098, ink, 16, 6).move(0, 0.303, -0.145))
    for z, top in ((-0.012, 0.272), (0.036, 0.24), (0.084, 0.209)):
        lace = [(x, top + 0.004 - 2.6 * x * x, z + 0.1 * x * x) for x in (-0.07, -0.035, 0, 0.035, 0.07)]
        mesh.add(tube(lace, 0.0115, white, 6))
    for side in (-1, 1):
        for lift in (0.0, 0.05):
            mark = [(side * 0.107, 0.125, 0.03 - lift), (side * 0.109, 0.165, -0.015 - lift), (side * 0.102, 0.205, -0.06 - lift)]
            mesh.add(tube(mark, 0.012, cream, 6))
    return mesh


def treadmill():
    """One place to run on: the belt's top is 0.3 m high, the runner looks towards +z."""
    mesh = block(1.2, 0.24, 2.3, 0.09, lilac, 2).move(0, 0.14, 0)
    mesh.add(block(0.86, 0.06, 2.12, 0.03, ink, 1).move(0, 0.27, 0))
    for side in (-1, 1):
        mesh.add(block(0.15, 0.13, 2.2, 0.055, cream, 1).move(side * 0.51, 0.27, 0))
        mesh.add(tube([(side * 0.51, 0.3, 0.95), (side * 0.51, 0.8, 1.0), (side * 0.5, 1.2, 1.0), (side * 0.5, 1.28, 0.9), (side * 0.5, 1.28, 0.45)],
                      0.05, coral, 10))
    mesh.add(block(0.94, 0.34, 0.13, 0.06, cream, 1).turn(x=-24).move(0, 1.32, 1.02))
    return mesh.add(block(0.72, 0.2, 0.04, 0.018, sky, 1).turn(x=-24).move(0, 1.345, 0.955))


def gift_box():
    mesh = block(0.84, 0.66, 0.84, 0.07, lilac, 1).move(0, 0.33, 0)
    for w, d in ((0.2, 0.97), (0.97, 0.2)):
        mesh.add(block(w, 0.62, d - 0.1 if d > w else 0.2, 0.03, coral, 1).scale(1 if d > w else 0.9, 1, 1).move(0, 0.315, 0))
    return mesh


def gift_lid():
    """The origin is its hinge, at the back of the lower edge."""
    mesh = block(0.94, 0.2, 0.94, 0.07, paint("#d6c5fa"), 1).move(0, 0.72, 0)
    for w, d in ((0.2, 0.97), (0.97, 0.2)):
        mesh.add(block(w, 0.225, d, 0.035, coral, 1).move(0, 0.72, 0))
    for side in (-1, 1):
        bow = [(side * (0.02 + 0.17 * (1 - math.cos(t))), 0.86 + 0.12 * math.sin(t) + 0.05 * (1 - math.cos(t)), 0) for t in (2 * math.pi * i / 12 for i in range(12))]
        mesh.add(tube(bow if side > 0 else bow[::-1], 0.045, coral, 8, closed=True).scale(1, 1, 1.5))
    return mesh.add(ball(0.08, 0.075, 0.1, paint("#e96a62"), 12, 8).move(0, 0.87, 0)).move(0, -0.62, -0.47)


def gift():
    return gift_box().add(gift_lid().move(0, 0.62, 0.47))


def cloud():
    mesh = Mesh()
    balls = ((0, 0.62, 0, 0.95), (-1.0, 0.38, 0.1, 0.68), (1.05, 0.42, -0.05, 0.72), (0.45, 0.4, 0.45, 0.62), (-0.45, 0.4, -0.4, 0.66),
             (-1.65, 0.22, 0, 0.4), (1.75, 0.24, 0.05, 0.42))
    for x, y, z, r in balls:
        mesh.add(ball(r, r * 0.82, r * 0.9, white, *((12, 7) if r > 0.9 else (10, 6))).move(x, y, z))

    def inside(x, y, z):
        return any(((x - a) / r) ** 2 + ((y - b) / r / 0.82) ** 2 + ((z - c) / r / 0.9) ** 2 < 0.86 for a, b, c, r in balls)

    # Nobody sees faces that lie inside another ball.
    mesh.faces = [face for face in mesh.faces if not all(inside(*mesh.points[i]) for i in face[:3])]
    return mesh.warp(lambda x, y, z: (x, y if y > 0.1 else 0.1 + (y - 0.1) * 0.25, z)).move(y=0.05)


def blowing_cloud():
    """A wind with a face: it blows towards +z."""
    mesh = ball(1.0, 0.86, 0.9, white, 22, 14)
    pale = paint("#e3eefb")
    for x, y, z, r in ((-1.0, -0.32, -0.3, 0.62), (1.0, -0.32, -0.3, 0.62), (-0.7, 0.36, -0.45, 0.6), (0.7, 0.36, -0.45, 0.6), (0, 0.68, -0.5, 0.6), (0, -0.1, -0.9, 0.75)):
        mesh.add(ball(r, r * 0.86, r, pale, 16, 10).move(x, y, z))
    for side in (-1, 1):
        mesh.add(ball(0.1, 0.16, 0.06, ink, 12, 8).move(side * 0.3, 0.25, 0.82))
        mesh.add(tube([(side * 0.18, 0.5, 0.74), (side * 0.32, 0.58, 0.68), (side * 0.47, 0.55, 0.62)], 0.04, ink, 8))
        mesh.add(ball(0.27, 0.24, 0.2, paint("#ffb3ac"), 14, 8).move(side * 0.5, -0.14, 0.72))
    mesh.add(lathe([(0.2, -0.2), (0.22, 0), (0.2, 0.12), (0.14, 0.12), (0.12, 0.04)], coral, 20).turn(x=90).move(0, -0.22, 0.9))
    return mesh.add(lathe([(0.13, 0.03), (0, 0.03)], ink, 14).turn(x=90).move(0, -0.22, 0.9))


def ladder():
    """One metre; sections stand on top of each other without a seam."""
    mesh = Mesh()
    for side in (-1, 1):
        ring = [(side * 0.33 + 0.055 * math.sin(t), 0.055 * math.cos(t)) for t in (2 * math.pi * i / 10 for i in range(10))]
        mesh.add(loft([[(x, y, z) for x, z in ring] for y in (0.0, 1.0)], coral))
    for y in (1 / 6, 0.5, 5 / 6):
        mesh.add(lathe([(0.042, -0.32), (0.042, 0.32)], cream, 10).turn(z=90).move(0, y, 0))
    return mesh


def flag():
    mesh = tube([(0, 0.1, 0), (0, 1.2, 0), (0, 2.3, 0)], 0.05, cream, 10)
    mesh.add(lathe([(0, 0), (0.32, 0), (0.34, 0.05), (0.3, 0.12), (0.12, 0.17), (0, 0.17)], sky, 20))
    mesh.add(ball(0.1, 0.1, 0.1, coral, 12, 8).move(0, 2.38, 0))
    rings = []
    for i in range(9):
        s = i / 8
        x, sway = 0.04 + 0.95 * s, 0.075 * math.sin(s * 6.0) * (0.3 + s)
        half = 0.3 - 0.05 * s + 0.02 * math.sin(s * 9)
        y = 1.93 - 0.05 * s
        rings.append([(x, y + half, sway + 0.02), (x, y + half, sway - 0.02), (x, y - half, sway - 0.02), (x, y - half, sway + 0.02)])
    first, last = rings[0], rings[-1]
    cloth = loft([[tuple(sum(p[k] for p in first) / 4 for k in range(3))]] + rings + [[tuple(sum(p[k] for p in last) / 4 for k in range(3))]], mint)
    return mesh.add(cloth)


def snake_head(skin=green, brow=paint("#3f9a76")):
    """Its nose looks along +z, the neck is behind the origin."""
    mesh = ball(0.56, 0.4, 0.66, skin, 22, 14)
    mesh.add(ball(0.44, 0.28, 0.42, skin, 20, 12).move(0, -0.06, 0.42))
    mesh.add(ball(0.46, 0.2, 0.6, cream, 20, 10).move(0, -0.2, 0.2))
    for side in (-1, 1):
        mesh.add(ball(0.2, 0.22, 0.2, white, 16, 10).move(side * 0.3, 0.3, 0.22))
        mesh.add(ball(0.1, 0.14, 0.08, ink, 14, 8).move(side * 0.32, 0.32, 0.37))
        mesh.add(block(0.26, 0.07, 0.2, 0.03, brow, 2).turn(z=side * 20).move(side * 0.29, 0.49, 0.28))
        mesh.add(ball(0.035, 0.03, 0.03, ink, 8, 6).move(side * 0.12, 0.06, 0.82))
        mesh.add(tube([(0, -0.1, 0.8), (0, -0.09, 1.02), (side * 0.07, -0.05, 1.16)], 0.028, coral, 8))
    return mesh


def snake_head_violet():
    return snake_head(paint("#a187ea"), paint("#6f55b8"))


def snake_head_orange():
    return snake_head(paint("#ff9f5e"), paint("#cf6a33"))


def snake_body():
    """White, so that a snake can have any colour; the belly is below."""
    mesh = ball(0.5, 0.42, 0.5, white, 18, 10)
    mesh.add(ball(0.36, 0.16, 0.44, lemon, 16, 8).move(0, -0.29, 0))
    return mesh.add(ball(0.17, 0.08, 0.2, paint("#d5dbe8"), 12, 6).move(0, 0.37, 0))


def shelter():
    """A mushroom house to hide in, open on all sides: 3.4 m wide. Its cap is a model of its own, so that it can fade."""
    mesh = lathe([(0, 0), (1.62, 0), (1.7, 0.04), (1.66, 0.1), (0, 0.1)], mint, 30)
    for i in range(4):
        t = math.pi / 4 + math.pi / 2 * i
        x, z = 1.4 * math.sin(t), 1.4 * math.cos(t)
        mesh.add(tube([(x, 0.1, z), (x, 1.2, z), (x * 0.96, 2.3, z * 0.96)], 0.13, cream, 10))
    return mesh


def shelter_cap():
    mesh = lathe([(0, 2.22), (1.2, 2.2), (1.86, 2.14), (1.98, 2.26), (1.9, 2.5), (1.5, 2.92), (0.9, 3.2), (0, 3.3)], coral, 30)
    for i, (reach, lift, size) in enumerate(((1.62, 2.76, 0.26), (1.1, 3.1, 0.2), (1.66, 2.72, 0.2), (1.0, 3.13, 0.24), (1.6, 2.78, 0.24))):
        t = 2 * math.pi * i / 5
        mesh.add(ball(size, size * 0.45, size, white, 14, 8).move(reach * math.sin(t), lift, reach * math.cos(t)))
    return mesh


def burrow():
    """Where something comes out of the ground."""
    mesh = lathe([(0, 0), (0.95, 0), (0.95, 0.014), (0, 0.014)], ink, 26)
    for i in range(11):
        t = 2 * math.pi * i / 11
        mesh.add(ball(0.3, 0.17 + 0.05 * (i % 3), 0.26, (lilac, wood, grey)[i % 3], 12, 8).turn(y=math.degrees(t)).move(1.05 * math.sin(t), 0.08, 1.05 * math.cos(t)))
    return mesh


def plate_frame():
    """The edges of a plate that carries nobody, 4 by 0.5 by 4 m."""
    mesh, thick = Mesh(), 0.13
    x, y, z = (4 - thick) / 2, (0.5 - thick) / 2, (4 - thick) / 2
    for a in (-1, 1):
        for b in (-1, 1):
            mesh.add(block(4, thick, thick, 0.02, white, 1).move(0, a * y, b * z))
            mesh.add(block(thick, thick, 4, 0.02, white, 1).move(a * x, b * y, 0))
            mesh.add(block(thick, 0.5, thick, 0.02, white, 1).move(a * x, 0, b * z))
    return mesh


def ring_gate(tone, trim, studs):
    """A ring to run through, on a step. A shader fills it: a disc of 3.2 m, 2.2 m up."""
    middle, reach, thick = 2.2, 1.85, 0.28
    ring = [(reach * math.cos(t), middle + reach * math.sin(t), 0) for t in (2 * math.pi * i / 36 for i in range(36))]
    mesh = tube(ring, thick, tone, 12, closed=True)
    for i in range(studs):
        t = 2 * math.pi * (i + 0.5) / studs
        key = block(0.5, 0.5, 0.78, 0.11, trim[i % len(trim)], 1)
        mesh.add(key.turn(z=math.degrees(t)).move((reach + 0.12) * math.cos(t), middle + (reach + 0.12) * math.sin(t), 0))
    mesh.add(block(3.6, 0.3, 1.7, 0.12, cream, 2).move(0, 0.15, 0))
    return mesh.add(block(2.7, 0.22, 1.2, 0.1, tone, 2).move(0, 0.36, 0))


def world_gate():
    return ring_gate(lilac, (lemon, coral, sky, mint), 12)


def stage_gate():
    return ring_gate(mint, (cream, sky), 10)


def event_gate():
    return ring_gate(coral, (lemon, cream, lilac), 12)


def throne():
    """For somebody three times as tall as a runner: the seat is 1.1 m up."""
    mesh = block(3.0, 0.5, 2.8, 0.16, cream).move(0, 0.25, 0.1)
    mesh.add(block(2.3, 0.6, 2.0, 0.18, lilac).move(0, 0.8, 0.1))
    mesh.add(block(2.5, 3.4, 0.55, 0.22, lilac).move(0, 2.3, 1.05))
    mesh.add(block(1.8, 2.4, 0.3, 0.14, coral).move(0, 2.35, 0.75))
    for side in (-1, 1):
        mesh.add(block(0.5, 0.45, 2.1, 0.16, lemon).move(side * 1.25, 1.75, 0.05))
        mesh.add(block(0.4, 0.9, 0.4, 0.12, lilac).move(side * 1.25, 1.2, -0.7))
        mesh.add(ball(0.34, 0.34, 0.34, lemon, 18, 10).move(side * 1.1, 4.15, 1.05))
    for x, lift in ((-0.62, 4.15), (0, 4.45), (0.62, 4.15)):
        mesh.add(block(0.62, 0.7, 0.5, 0.13, (mint, sky, peach)[round(x / 0.62) + 1]).move(x, lift, 1.05))
    return mesh


def pointer():
    """Points down at the way to go; its tip is at the origin."""
    arrow = [(0, 0), (0.95, 0.95), (0.42, 0.95), (0.42, 2.0), (-0.42, 2.0), (-0.42, 0.95), (-0.95, 0.95)]
    return slab(arrow, 0.5, coral, 0.12, (0, 1.1))


def studded_ball():
    """Dangerous to touch; 1 m across."""
    mesh = ball(0.5, 0.5, 0.5, coral, 26, 18)
    for x, y, z in ((1, 0, 0), (-1, 0, 0), (0, 1, 0), (0, -1, 0), (0, 0, 1), (0, 0, -1)):
        mesh.add(ball(0.14, 0.14, 0.14, cream, 14, 10).move(x * 0.45, y * 0.45, z * 0.45))
    return mesh


def stall():
    """A market stall, 3.4 m wide; customers stand in front of it, at +z."""
    mesh = block(3.0, 0.92, 0.8, 0.1, mint, 2).move(0, 0.46, 0)
    for i in range(5):
        mesh.add(block(0.4, 0.6, 0.06, 0.03, cream, 1).move(-1.16 + 0.58 * i, 0.46, 0.4))
    mesh.add(block(3.3, 0.13, 1.02, 0.06, wood, 2).move(0, 0.98, 0.03))
    for x in (-1.5, 1.5):
        mesh.add(tube([(x, 0.05, -0.55), (x, 1.5, -0.55), (x, 2.95, -0.55)], 0.07, cream, 10))
        mesh.add(tube([(x, 0.05, 0.62), (x, 1.4, 0.62), (x, 2.42, 0.62)], 0.07, cream, 10))
    for i in range(8):
        tone = white if i % 2 else coral
        x = -1.54 + 0.44 * i
        mesh.add(block(0.442, 0.09, 1.75, 0.03, tone, 1).turn(x=21).move(x, 2.72, 0.1))
        mesh.add(ball(0.221, 0.2, 0.05, tone, 12, 8).move(x, 2.36, 0.92))
    return mesh


def pedestal():
    """Round and 0.4 m high, for things to win or buy."""
    mesh = lathe([(0, 0), (1.02, 0), (1.06, 0.04), (1.06, 0.12), (1.0, 0.16), (0, 0.16)], lilac, 32)
    return mesh.add(lathe([(0.9, 0.15), (0.86, 0.2), (0.84, 0.34), (0.8, 0.4), (0, 0.4)], cream, 32)).add(lathe([(0.845, 0.22), (0.885, 0.24), (0.875, 0.3), (0.835, 0.32)], gold, 32))


def mystery_box(tone, trim):
    """A metre wide, about the origin, with a question on each side."""
    mesh = block(0.9, 0.9, 0.9, 0.12, tone, 2)
    for x in (-1, 1):
        for y in (-1, 1):
            for turn in ((0, 0), (90, 0), (0, 90)):
                mesh.add(block(0.15, 0.15, 0.98, 0.055, trim, 1).move(x * 0.415, y * 0.415, 0).turn(x=turn[0], y=turn[1]))
    hook = [(-0.13, 0.1), (-0.1, 0.19), (0, 0.23), (0.1, 0.19), (0.13, 0.1), (0.08, 0.02), (0.01, -0.04), (0, -0.11)]
    for turn in (0, 90, 180, 270):
        sign = tube([(x, y, 0.46) for x, y in hook], 0.045, white, 8).add(ball(0.055, 0.055, 0.045, white, 12, 8).move(0, -0.22, 0.46))
        mesh.add(sign.turn(y=turn))
    return mesh


def lucky_box():
    return mystery_box(sky, gold)


def royal_box():
    return mystery_box(paint("#9a6fe6"), gold)


def shaking(part):
    """Before it bursts a box swells and shakes, more and more."""
    steps = [i / 24 for i in range(25)]
    return "Explosion", [round(0.6 * t, 5) for t in steps], {part: {
        "rotation": [quaternion(0, 0, 16 * t * math.sin(t * 26)) for t in steps],
        "scale": [(1 + 0.3 * t * t - 0.07 * math.sin(t * 26) * t,) * 3 for t in steps]}}


def opening(part):
    """The lid rattles and then swings up."""
    steps = [i / 24 for i in range(25)]
    angle = [3 * math.sin(t * 40) if t < 0.5 else 115 * math.sin((t - 0.5) * math.pi) for t in steps]
    return "Open", [round(0.7 * t, 5) for t in steps], {part: {"rotation": [quaternion(a, 0, 0) for a in angle]}}


def stone_snake():
    """Sleeps round the snake tower's column, from its foot to the highest floor, and leaves the numbers there readable."""
    path = []
    for i in range(101):
        t = i / 100
        y = -8 + 35 * t
        around = math.radians((y - 2.3) / 19.2 * 360 + 180 + max(0, y - 20) * 18)
        path.append((5.1 * math.sin(around), y, -5.1 * math.cos(around)))
    body = tube(path, lambda t: 0.95 * min(1, 0.15 + 5 * t), paint("#b5dfc8"), 12)
    for i, (a, b, c, _) in enumerate(body.faces):  # rings
        if i // 24 % 6 < 2:
            body.faces[i] = (a, b, c, paint("#f6eab8"))
    x, y, z = path[-1]
    head = ball(1.7, 1.2, 2.1, paint("#b5dfc8"), 24, 14)
    for side in (-1, 1):  # its eyes are closed
        lid = [(side * (0.7 + 0.4 * k), 0.85 - 0.14 * k, 1.35 - 0.16 * k) for k in range(3)]
        head.add(tube(lid, 0.07, paint("#5a6d72"), 6))
    return body.add(head.turn(y=-120).move(x, y + 0.1, z))


def tuft():
    """Grass. This and the next five lie about at the rims of the towers' floors."""
    mesh = Mesh()
    for i in range(5):
        t = i * 2 * math.pi / 5
        tip = (0.3 * math.sin(t), 0.42 + 0.08 * (i % 2), 0.3 * math.cos(t))
        mesh.add(tube([(0.05 * math.sin(t), 0, 0.05 * math.cos(t)), tuple(v * 0.6 for v in tip), tip], lambda u: 0.075 * (1 - u) + 0.01, green, 6))
    return mesh


def flower():
    mesh = tube([(0, 0, 0), (0.03, 0.3, 0), (0, 0.55, 0.04)], 0.035, green, 6)
    for i in range(5):
        t = i * 2 * math.pi / 5
        mesh.add(ball(0.13, 0.04, 0.1, coral, 8, 6).move(0.17, 0, 0).turn(y=math.degrees(t)).move(0, 0.58, 0.05))
    return mesh.add(ball(0.1, 0.07, 0.1, lemon, 10, 6).move(0, 0.61, 0.05))


def stone():
    return ball(0.42, 0.26, 0.34, grey, 12, 8).move(0, 0.16, 0).add(ball(0.2, 0.14, 0.18, paint("#c3c8da"), 10, 6).move(0.42, 0.08, 0.12))


def egg():
    mesh = lathe([(0, 0), (0.2, 0.06), (0.29, 0.24), (0.24, 0.46), (0.12, 0.62), (0, 0.67)], cream, 14)
    return mesh.add(ball(0.06, 0.08, 0.02, mint, 8, 6).move(0.08, 0.3, 0.27)).add(ball(0.05, 0.06, 0.02, mint, 8, 6).move(-0.1, 0.42, 0.22))


def bone():
    mesh = tube([(-0.36, 0.1, 0), (0.36, 0.1, 0)], 0.075, cream, 8)
    for x in (-0.4, 0.4):
        for z in (-0.09, 0.09):
            mesh.add(ball(0.12, 0.1, 0.12, cream, 10, 6).move(x, 0.1, z))
    return mesh


def paint_pot():
    pot = lathe([(0, 0), (0.3, 0), (0.32, 0.04), (0.32, 0.55), (0.3, 0.58), (0.26, 0.52), (0, 0.52)], cream, 16)
    pot.add(lathe([(0.325, 0.14), (0.33, 0.16), (0.33, 0.42), (0.325, 0.44)], coral, 16)).add(lathe([(0.27, 0.5), (0.27, 0.54), (0, 0.55)], coral, 14))
    return pot.add(ball(0.36, 0.03, 0.26, coral, 14, 6).move(0.3, 0.02, 0.2))


def key_wall():
    """Nine keycaps beside each other, one unit wide and high."""
    wall = Mesh()
    for i in range(9):
        cap = block(0.32, 0.32, 1, 0.05, white, 1)
        wall.add(cap.move((i % 3 - 1) / 3, (i // 3 - 1) / 3, 0))
    return wall


def splash():
    """Spilt paint, in the colour of its material."""
    puddle = ball(0.62, 0.035, 0.5, white, 18, 4)
    for angle, away, size in ((10, 0.62, 0.24), (75, 0.6, 0.2), (150, 0.7, 0.27), (215, 0.58, 0.2), (290, 0.72, 0.23), (110, 1.02, 0.1), (265, 1.1, 0.12), (340, 1.0, 0.09)):
        t = math.radians(angle)
        puddle.add(ball(size, 0.03, size, white, 8, 4).move(away * math.sin(t), 0, away * math.cos(t)))
    return puddle.move(0, 0.01, 0)


def standing(tone):
    """The runner as one thing that doesn't move; tone gives each of its materials a colour."""

    def placed(node):
        mesh = node.mesh.copy() if node.mesh else Mesh()
        mesh.faces = [(*f[:3], tone(f[3])) for f in mesh.faces]
        for child in node.children:
            mesh.add(placed(child))
        return mesh.turn(*figure.rest.get(node.name, node.turn)).move(*node.at)

    return placed(figure.root)


def painted_figure():
    """In the colour of its material, with fewer corners, since many stand about."""
    mesh = standing(lambda part: ink if part == figure.eyes else white)
    drawn = {i for f in mesh.faces if f[3] == ink for i in f[:3]}
    cells = {}
    for i, point in enumerate(mesh.points):
        cells.setdefault(i if i in drawn else tuple(round(v / 0.05) for v in point), []).append(i)
    new = {i: n for n, group in enumerate(cells.values()) for i in group}
    points = [tuple(sum(v) / len(group) for v in zip(*(mesh.points[i] for i in group))) for group in cells.values()]
    faces = [(*(new[i] for i in f[:3]), f[3]) for f in mesh.faces]
    return Mesh(points, [f for f in faces if len(set(f[:3])) == 3])


def statue():
    return standing(lambda part: paint(part.split(":")[1] if ":" in part else figure.colours[part]))


def sector():
    """A sixth of a disc, for a field of keys to lie on. The marks on its edge give all six the same bounds and rows."""
    turn = lambda degrees, radius: (radius * math.sin(math.radians(degrees)), 0.5, radius * math.cos(math.radians(degrees)))
    mesh = Mesh()
    for i in range(-30, 30, 5):
        mesh.add(Mesh([(0, 0.5, 0), turn(i, 0.5), turn(i + 5, 0.5)], [(0, 1, 2, white)]))
    for i in range(0, 360, 30):
        mesh.add(Mesh([turn(i, 0.4995), turn(i, 0.5), turn(i + 0.05, 0.4995)], [(0, 1, 2, white)]))
    return mesh


creases = {"gem": 5, "painted_figure": 80, "statue": 80}
makers = (
    arch,
    trophy,
    gem,
    coin,
    money,
    shoe,
    treadmill,
    gift,
    gift_box,
    gift_lid,
    cloud,
    blowing_cloud,
    ladder,
    flag,
    snake_head,
    snake_head_violet,
    snake_head_orange,
    snake_body,
    shelter,
    shelter_cap,
    burrow,
    pointer,
    studded_ball,
    plate_frame,
    world_gate,
    stage_gate,
    event_gate,
    throne,
    stall,
    step_tile,
    pedestal,
    lucky_box,
    royal_box,
    stone_snake,
    tuft,
    flower,
    stone,
    egg,
    bone,
    paint_pot,
    key_wall,
    splash,
    painted_figure,
    statue,
    sector,
)
for make in makers:
    if len(sys.argv) == 1 or make.__name__ in sys.argv[1:]:
        name = make.__name__.capitalize()
        clips = {"Lucky_box": [shaking(name)], "Royal_box": [shaking(name)], "Gift_lid": [opening(name)]}.get(name, [])
        write(models / f"{make.__name__}.glb", Node(name, make()), {"Painted": "#ffffff"}, clips, crease=creases.get(make.__name__, 42),
              picture=2.6 if make is step_tile else 0)
