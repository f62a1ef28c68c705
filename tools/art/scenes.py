"""Paints the pictures of the six games for the list at home and of the course's worlds, from the game's own models. Needs python3-numpy.

    scenes.py [NAME ...]    only these, else all
"""
import math
import random
import sys

from shapes import Mesh, ball, block, lathe, tube
from stage import Stage, colour, content, placed

width, height = 1024, 640
pastels = ("#a9ecd6", "#a3d6fa", "#d0bcf8", "#ffcfae", "#ffeaa0", "#ffa79c", "#fff2dc")


def keys(stage, columns, rows, chance, tone=None, skip=lambda x, z: False, y=-0.473, press=lambda x, z: 0.0):
    """A field of keys whose tops lie at height 0."""
    for row in range(*rows):
        for column in range(*columns):
            x, z = column * 0.9, row * 0.9
            letter = chance.choice("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789")
            shade = chance.choice(pastels)
            if skip(x, z):
                continue
            special = tone(x, z) if tone else None
            glow = 0.0
            if special:
                shade, glow = special
            stage.key((x, y, z), shade, letter, press=press(x, z), glow=glow)


def speed_course(lens=42):
    chance = random.Random(4)
    s = Stage((1.9, 1.9, 4.7), (0.1, 1.28, -0.6), lens, haze=(18, 110))

    def wake(x, z):
        near = abs(x + 0.3) < 0.8 and -16 < z < 0.5
        return (chance.choice(("#ffd25e", "#ffa79c", "#a9ecd6", "#a3d6fa")), 1.1 * (1 + z / 16)) if near else None

    keys(s, (-13, 14), (-44, 5), chance, wake, press=lambda x, z: 0.28 if abs(x + 0.3) < 0.8 and -3 < z < 0.5 else 0.0)
    s.model("figure", placed((-0.35, -0.1, 0), 12), "Run", 0.115)
    s.model("arch", placed((-5.6, 0, -26), 8, 1.0))
    s.model("cloud", placed((9, 8.5, -34), 0, 1.7))
    s.model("cloud", placed((-16, 10, -40), 0, 2.1))
    s.model("coin", placed((1.35, 0.3, 0.3), 25, 0.8))
    s.model("coin", placed((1.6, 0.3, -2.9), 50, 0.8))
    return s


def tower(stage, x, z, floors, radius, tones, step=1.5, base=0.0):
    for i in range(floors):
        disc = lathe([(0, 0), (radius, 0), (radius + 0.1, 0.08), (radius + 0.1, 0.32), (radius, 0.4), (0, 0.4)], "Painted:" + tones[i % len(tones)], 36)
        stage.mesh(disc, placed((x, base + i * step, z)))
        post = lathe([(radius * 0.5, 0.4), (radius * 0.5, step)], "Painted:#ffe9c4", 24)
        stage.mesh(post, placed((x, base + i * step, z)))


def snake_tower():
    s = Stage((1.2, 4.9, 9.6), (0.1, 3.75, 0), 38, haze=(15, 60))
    tower(s, 0.2, -0.6, 7, 1.9, ("#a3d6fa", "#d0bcf8", "#ffcfae"), 1.6, -2.2)
    path = []
    for i in range(74):
        t = i / 73
        a = -1.2 + t * 2 * math.pi * 2.15
        r = 2.75 - 0.25 * t
        path.append((0.2 + r * math.sin(a), -2.3 + 6.6 * t, -0.6 + r * math.cos(a)))
    body = tube(path, lambda t: 0.44 if t > 0.25 else 0.1 + 1.36 * t, "Painted:#6fd3a4", 16)
    for i, (a, b, c, m) in enumerate(body.faces):  # stripes
        if (i // 32) % 6 < 2:
            body.faces[i] = (a, b, c, "Painted:#ffe58a")
    s.mesh(body, crease=80)
    x, y, z = path[-1]
    head = ball(0.8, 0.6, 0.86, "Painted:#6fd3a4", 24, 16)
    for side in (-1, 1):
        head.add(ball(0.25, 0.28, 0.2, "Painted:#ffffff", 16, 10).move(side * 0.36, 0.38, 0.44))
        head.add(ball(0.13, 0.17, 0.08, "Painted:#2c2f57", 12, 8).move(side * 0.34, 0.39, 0.61))
        head.add(ball(0.12, 0.07, 0.05, "Painted:#ff9d94", 12, 8).move(side * 0.55, 0.0, 0.58))
    head.add(tube([(-0.36, -0.1, 0.76), (-0.15, -0.2, 0.83), (0.15, -0.2, 0.83), (0.36, -0.1, 0.76)], 0.03, "Painted:#2c2f57", 6))
    head.add(tube([(0, -0.2, 0.8), (0, -0.25, 1.05), (0.1, -0.2, 1.25)], 0.04, "Painted:#ff6f70", 6))
    s.mesh(head, placed((x + 0.1, y + 0.25, z + 0.2), 10, 1.12, 8), 80)
    s.model("figure", placed((0.75, 4.6, 0.75), 15), "Fall", 0.1)
    s.model("cloud", placed((7, 4.5, -14), 0, 1.4))
    s.model("cloud", placed((-8, 7.2, -16), 0, 1.6))
    s.model("cloud", placed((-5.2, 0.2, -4), 0, 0.9))
    return s


def camouflage_tower():
    s = Stage((0.6, 2.0, 7.6), (0.0, 1.25, 0), 40, haze=(15, 60))
    tones = ("#ff9f92", "#ffe28a", "#8fe3c8", "#8ccbf7", "#c3abf5")
    for i, tone in enumerate(tones):
        x = (i - 2) * 1.9
        for row in range(3):
            s.mesh(block(1.82, 1.82, 0.8, 0.2, "Painted:" + tone), placed((x, 0.95 + row * 1.9, -1.2)))
        s.mesh(block(1.82, 0.5, 4.6, 0.14, "Painted:" + tone), placed((x, -0.25, 0.9)))

    def hidden(tone):
        base = colour(tone)

        def tint(colours):
            dark = colours.mean(-1, keepdims=True) < 0.06
            return colours * dark + base * (1 - dark)

        return tint

    s.model("figure", placed((-1.95, 0, 0.05), 20), "Wave", 0.3, hidden(tones[1]))
    s.model("figure", placed((1.95, 0, -0.1), -20), "Idle", 0.6, hidden(tones[3]))
    s.model("figure", placed((0.1, 0, 1.7), 150), "Idle", 0.2)
    s.model("figure", placed((3.75, 0, -0.1), -30), "Sit", 0.2, hidden(tones[4]))
    return s


def obstacle_course():
    s = Stage((4.6, 3.5, 8.6), (0.75, 1.6, -0.6), 38, haze=(16, 60))
    chance = random.Random(9)
    for x, y, z, w, d in ((-3.6, 0.0, 1.6, 3, 3), (0.1, 0.35, 0.4, 2, 2), (3.3, 0.7, -1.2, 3, 3), (4.4, 3.2, -5.2, 4, 3)):
        for i in range(w):
            for k in range(d):
                s.key((x + (i - (w - 1) / 2) * 0.9, y - 0.473, z + (k - (d - 1) / 2) * 0.9), chance.choice(pastels), chance.choice("QWERTYASDFGH"))
    s.model("figure", placed((-1.3, 1.25, 1.15), 62), "Jump", 0.2)
    crate = block(0.92, 0.92, 0.92, 0.05, "Painted:#d9a273", 1)
    for x in (-0.415, 0.415):
        for y in (-0.415, 0.415):
            crate.add(block(0.17, 1.0, 0.17, 0.05, "Painted:#ffc29a", 1).move(x, 0, y))
            crate.add(block(0.17, 0.17, 1.0, 0.05, "Painted:#ffc29a", 1).move(x, y, 0))
            crate.add(block(1.0, 0.17, 0.17, 0.05, "Painted:#ffc29a", 1).move(0, x, y))
    s.mesh(crate.move(y=0.5), placed((3.7, 0.7, -1.6), 20, 0.9), 42)
    s.model("flag", placed((-4.2, 0, 1.2), 20, 0.9))
    for i in range(3):
        s.model("ladder", placed((3.9, 0.5 + i, -2.75), 0))
    s.model("trophy", placed((4.5, 3.2, -5.0), -20, 1.7))
    # A wrecking ball on a rope over the middle step.
    swing = (1.0, 2.35, 0.2)
    s.mesh(tube([(0.0, 7.5, 0.2), (0.55, 4.6, 0.2), swing], 0.05, "Painted:#fff4df", 8))
    knob = ball(0.62, 0.62, 0.62, "Painted:#ff7f72", 24, 16)
    for i in range(12):
        a, up = i * 2.4, 1 - (i + 0.5) / 6
        r = math.sqrt(1 - up * up)
        d = (r * math.cos(a), up, r * math.sin(a))
        knob.add(tube([tuple(v * 0.55 for v in d), tuple(v * 0.74 for v in d)], lambda t: 0.12 - 0.08 * t, "Painted:#fff4df", 8))
    s.mesh(knob, placed(swing), 60)
    s.model("cloud", placed((-7.5, 4.6, -12), 0, 1.5))
    s.model("cloud", placed((-3, -2.4, -4), 0, 1.6))
    s.model("cloud", placed((5, -2.2, -1), 0, 1.3))
    return s


def monster_tower():
    s = Stage((-1.2, 2.0, 8.6), (0.1, 2.35, 0), 42, sky=("#7a6ee0", "#ffcdb8"), sun=(-0.6, 0.55, 0.6), haze=(16, 60))
    tower(s, 0, -3.8, 3, 4.0, ("#c3abf5", "#8ccbf7"), 1.1, -2.6)
    s.model("greeter", placed((0.4, 2.15, -2.6), -6, 1.12))
    s.model("figure", placed((-1.65, -0.02, 2.2), 148, 1.05), "Attack", 0.12)
    hilt = lathe([(0, 0), (0.05, 0.01), (0.05, 0.2), (0.16, 0.21), (0.16, 0.27), (0.085, 0.28), (0.085, 1.0), (0, 1.16)], "Painted:#ffe58a", 12)
    s.mesh(hilt, placed((-1.18, 1.15, 1.75), 20, 0.95, 20, -25))
    s.mesh(block(14, 0.6, 5, 0.2, "Painted:#fff4df"), placed((0, -0.32, 2.2)))
    s.model("cloud", placed((-8.5, 5.8, -12), 0, 1.4))
    s.model("cloud", placed((8.5, 4.4, -12), 0, 1.5))
    return s


def paint_keyboard():
    chance = random.Random(12)
    s = Stage((3.4, 3.9, 6.4), (0.15, 0.55, 0.1), 40, haze=(14, 46))
    bright = ("#ff7f9c", "#ffb13d", "#45cfa0", "#4aa8f5", "#9a6cf0")

    def painted(x, z):
        lane = math.floor((z + 7.2) / 1.8)
        done = x < 0.5 if lane == 4 else lane < 4
        return (bright[lane % 5], 0.1) if done else ("#fdfcf8", 0.0)

    keys(s, (-12, 13), (-16, 5), chance, painted)
    s.model("figure", placed((0.35, 0, 0.75), 70), "Run", 0.06)
    s.mesh(lathe([(0, -0.75), (0.24, -0.75), (0.27, -0.7), (0.27, 0.7), (0.24, 0.75), (0, 0.75)], "Painted:#9a6cf0", 24), placed((1.5, 0.27, 0.35), 0, 1, 90))
    s.mesh(tube([(0.7, 0.78, 0.55), (1.0, 0.72, 0.4), (1.5, 0.6, 0.35)], 0.045, "Painted:#fff4df", 8))
    s.mesh(tube([(1.5, 0.6, -0.5), (1.5, 0.6, 1.2)], 0.045, "Painted:#fff4df", 8))
    for z in (-0.5, 1.2):
        s.mesh(tube([(1.5, 0.6, z), (1.5, 0.27, z)], 0.045, "Painted:#fff4df", 8))
    for i, tone in enumerate(("#ff7f9c", "#45cfa0", "#4aa8f5")):
        can = lathe([(0, 0), (0.3, 0), (0.32, 0.03), (0.32, 0.55), (0.34, 0.58), (0.34, 0.62), (0.3, 0.62), (0.3, 0.56), (0, 0.56)], "Painted:#fff4df", 24)
        can.add(lathe([(0.33, 0.14), (0.335, 0.16), (0.335, 0.42), (0.33, 0.44)], "Painted:" + tone, 24))
        can.add(lathe([(0, 0.5), (0.3, 0.5), (0.3, 0.58), (0, 0.585)], "Painted:" + tone, 24))
        s.mesh(can, placed((-2.6 + i * 0.8, 0, 2.4 + (i % 2) * 0.35)))
    return s


def logo():
    """The game's name on its own keys."""
    s = Stage((0, 3.2, 10.5), (0, -0.03, 0), 9.6, sun=(-0.45, 0.8, 0.5), haze=(90, 100))
    for i, letter in enumerate("KEYFIELD"):
        tilt = (9, -6, 5, -8, 7, -4, 8, -7)[i]
        drop = (0.0, 0.1, 0.03, 0.12, 0.0, 0.09, 0.02, 0.1)[i]
        s.key(None, ("#ffa79c", "#ffeaa0", "#a9ecd6", "#a3d6fa", "#d0bcf8", "#ffcfae", "#a9ecd6", "#ffa79c")[i], letter,
              place=placed(((i - 3.5) * 0.97, -0.15 - drop, 0.0), 0, 0.98, 52, tilt))
    return s


def world(number, tones, sky, islands):
    """A look along a world of the speed course: islands are (columns, rows, height) of keys."""
    chance = random.Random(20 + number)
    s = Stage((3.4, 3.7, 8.5), (0.2, 0.6, -3), 44, sky=sky, haze=(16, 62))
    for columns, rows, lift in islands:
        for row in range(*rows):
            for column in range(*columns):
                letter = chance.choice("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789")
                s.key((column * 0.9, lift - 0.473, row * 0.9), chance.choice(tones), letter)
    s.model("figure", placed((-0.35, 0, 1.5), 14), "Run", 0.115)
    for x, y, z, size in ((8, 5.4, -20, 1.5), (-9, 6.6, -24, 1.9), (-6.5, -2.2, -9, 1.2)):
        s.model("cloud", placed((x, y, z), 0, size))
    return s


def worlds():
    meadow = world(1, pastels, ("#4fabf5", "#bfe6ff"), [((-5, 6), (-34, 6), 0)])
    meadow.model("arch", placed((0, 0, -17), 0, 0.8))
    meadow.render(content / "images" / "world_1.png", 320, 214)

    sunset = world(2, ("#ff9f8f", "#ffc59a", "#ffe08a", "#ffb3c1", "#d9b8f5", "#fff0dc"), ("#8f86e8", "#ffd6bd"),
                   [((-3, 4), (-1, 6), 0), ((-5, 0), (-9, -2), 0.5), ((0, 6), (-18, -10), 1.1), ((-6, 2), (-30, -20), 1.8)])
    sunset.model("gift", placed((2.2, 1.1, -11), 20, 1.4))
    sunset.render(content / "images" / "world_2.png", 320, 214)

    frost = world(3, ("#ffffff", "#d8f0ff", "#b5def8", "#c9f0e6", "#d5ccfa"), ("#5b78e0", "#dcecff"),
                  [((-3, 4), (-2, 6), 0), ((-2, 3), (-14, -3), 0.2), ((-7, -3), (-22, -8), 1.3), ((3, 8), (-22, -8), 1.3), ((-4, 5), (-34, -23), 2.2)])
    frost.model("gem", placed((0.4, 0.6, -5.5), 20, 2.4))
    frost.render(content / "images" / "world_3.png", 320, 214)


pictures = (speed_course, snake_tower, camouflage_tower, obstacle_course, monster_tower, paint_keyboard)
if len(sys.argv) == 1 or "logo" in sys.argv[1:]:
    logo().render(content / "images" / "logo.png", 1024, 224, 3, clear=True)
if len(sys.argv) == 1 or "worlds" in sys.argv[1:]:
    worlds()
if len(sys.argv) == 1 or "loading" in sys.argv[1:]:  # whole on the widest windows, too
    speed_course(54).render(content / "images" / "loading_speed_course.png", 1600, 900)
for make in pictures:
    if len(sys.argv) == 1 or make.__name__ in sys.argv[1:]:
        make().render(content / "images" / f"game_{make.__name__}.png", width, height)
