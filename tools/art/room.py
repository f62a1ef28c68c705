"""The child's room round the painting game: what stands on the desk and along the walls, and its wooden boards.
Needs python3-numpy. A metre here is as large as a metre for the runner, so the desk is 88 m wide.
"""
import math
import pathlib

import numpy as np

from glb import Node, write
from png import save
from shapes import Mesh, ball, block, lathe, slab, tube

paint = pathlib.Path(__file__).resolve().parents[2] / "content" / "paint"
mint, sky, lilac, peach, lemon, coral, cream = (f"Painted:{c}" for c in ("#8fe3c8", "#8ccbf7", "#c3abf5", "#ffc29a", "#ffe58a", "#ff8a7c", "#fff4df"))
navy, gold, white, grey, wood, brown, leaf, green = (f"Painted:{c}" for c in ("#2c2f57", "#ffc83d", "#ffffff", "#c9cede", "#e9b77f", "#9a6a45", "#5fbf7f", "#3f9a68"))


def box(width, height, depth, colour, x=0.0, y=0.0, z=0.0, soft=0.3):
    """Stands on y."""
    return block(width, height, depth, min(soft, width / 2.1, height / 2.1, depth / 2.1), colour, 1).move(x, y + height / 2, z)


def round_plate(radius, depth, colour, segments=28):
    """Looks along -z."""
    return lathe([(0, 0), (radius, 0), (radius, depth), (0, depth)], colour, segments).turn(x=-90)


def pencil():
    """Lies along z."""
    mesh = lathe([(1.4, -17), (1.4, 14)], lemon, 6)
    mesh.add(lathe([(1.4, 14), (0.45, 18)], cream, 6)).add(lathe([(0.45, 18), (0, 19.6)], navy, 6))
    mesh.add(lathe([(0, -20.5), (1.2, -20.3), (1.45, -19.6), (1.45, -18.6)], coral, 16)).add(lathe([(1.5, -18.6), (1.5, -17)], grey, 16))
    return mesh.turn(x=90)


def mug():
    mesh = lathe([(0, 0), (5.0, 0), (5.5, 0.5), (5.5, 10), (5.2, 10.2), (4.9, 10), (4.9, 8.8)], mint, 32).add(lathe([(4.9, 8.8), (0, 8.8)], brown, 32))
    for i in range(3):
        mesh.add(block(1.9, 0.9, 1.9, 0.35, white, 2).turn(y=25 * i, x=10).move(-1.5 + 1.7 * i, 8.9, 1.2 - i % 2 * 2))
    mesh.add(tube([(5.2 + 3 * math.sin(math.pi * t / 8), 7.8 - 0.7 * t, 0) for t in range(9)], 0.75, mint, 10))
    for i in range(7):
        mesh.add(ball(0.55, 0.55, 0.2, white, 10, 6).move(0, 3 + i % 2 * 2.8, -5.5).turn(y=i * 51))
    return mesh


def lamp():
    mesh = lathe([(0, 0), (5.5, 0), (5.5, 0.8), (4.6, 1.6), (0, 1.8)], coral, 28)
    mesh.add(tube([(0, 1.5, 0), (3.2, 12, 0), (2.4, 21, 0)], 0.45, cream, 10)).add(ball(0.9, 0.9, 0.9, gold, 12, 8).move(3.2, 12, 0))
    mesh.add(tube([(2.4, 21, 0), (-2, 24.5, 0), (-6, 25, 0)], 0.45, cream, 10))
    shade = lathe([(0, 5.2), (1.5, 5.1), (2.2, 4.2), (4.6, 0), (4.2, 0.1), (1.9, 4)], coral, 28).add(ball(1.9, 1.9, 1.9, lemon, 16, 10).move(0, 1.7, 0))
    return mesh.add(shade.turn(z=-24).move(-8, 20.6, 0))


def plant():
    mesh = lathe([(0, 0), (4, 0), (5.2, 7), (5.6, 7), (5.6, 8.4), (5, 8.4), (4.9, 7.6), (0, 7.6)], peach, 24)
    for i in range(11):
        reach, height = (7.5, 10) if i % 2 else (4.2, 15)
        path = [(0, 7, 0), (reach * 0.35, 7 + height * 0.75, 0), (reach, 7 + height, 0), (reach * 1.5, 6.5 + height * 0.8, 0)]
        mesh.add(tube(path, lambda t: 0.3 + 1.5 * math.sin(math.pi * min(1, t * 0.9 + 0.1)), leaf if i % 3 else green, 8, flat=0.25).turn(y=i * 137))
    return mesh


def mouse():
    """With a cable that runs away along +z."""
    mesh = ball(3.2, 2.6, 5.2, white, 24, 14).warp(lambda x, y, z: (x, max(y, 0), z))
    mesh.add(block(0.12, 0.5, 4, 0.05, grey, 1).turn(x=12).move(0, 2.35, 2.4)).add(ball(0.4, 0.5, 0.9, coral, 10, 8).move(0, 2.35, 2.6))
    return mesh.add(tube([(0, 0.6, 5), (2, 0.4, 10), (-1.5, 0.4, 17), (1, 0.4, 24), (-4, 0.4, 32), (-12, 0.4, 38)], 0.35, grey, 6))


def monitor():
    """Its picture, 36 x 20.25 m, hangs 0.1 m before the frame with its middle at y 16.5."""
    mesh = box(38, 23, 1.6, navy, y=4.6, z=0.8, soft=0.7).add(ball(0.35, 0.35, 0.15, mint, 10, 8).move(16.5, 5.4, 0))
    mesh.add(box(5, 6, 1.2, grey, z=2)).add(box(17, 0.7, 8, grey, z=2))
    for i, tone in enumerate((lemon, coral, sky, mint)):  # notes stuck to its edge
        mesh.add(block(2.6, 2.6, 0.08, 0.03, tone, 1).turn(z=6 - 5 * i).move(-15.5 + 3.1 * i if i < 2 else 9 + 3.1 * i, 28.1 + 0.3 * (i % 2), 0.1))
    return mesh


def small_things():
    """What lies about: an eraser, notes, crayons, sharpener, building bricks."""
    mesh = box(7, 2.9, 12, white, soft=0.6).add(box(7.2, 3.1, 8, sky, z=-1.6, soft=0.4)).turn(y=-24).move(33, 0, -4)
    for i, tone in enumerate((peach, lemon, mint, sky)):
        mesh.add(box(8, 0.3, 8, tone, soft=0.1).turn(y=7 * i).move(-31, 0.3 * i, 36))
    for i, tone in enumerate((coral, sky, leaf, lilac, gold)):
        mesh.add(lathe([(0.8, -5), (0.8, 4.2), (0.35, 5.4), (0, 5.5)], tone, 10).turn(x=90, y=20 + 31 * i).move(-37 + 2.6 * i, 0.8, -24 + 2 * (i % 3)))
    for i, (x, y, z) in enumerate(((0, 0, 0), (5, 0, 1), (2.4, 2.6, 0.4), (10, 0, -3), (24, 0, -1), (24, 2.6, -1))):
        tone = (coral, lemon, sky, mint, lilac, gold)[i]
        brick = box(4.6, 2.6, 4.6, tone, soft=0.15)
        for k in range(4):
            brick.add(lathe([(0.75, 0), (0.75, 0.55), (0, 0.55)], tone, 10).move(-1.15 + 2.3 * (k % 2), 2.6, -1.15 + 2.3 * (k // 2)))
        mesh.add(brick.turn(y=12 * i).move(-14 + x, y, -25 + z))
    return mesh


def mat():
    """Low rims round the nine fields."""
    mesh = Mesh()
    for i in range(4):
        at = -21.9 + 14.6 * i
        mesh.add(box(0.34, 0.16, 44.1, white, at, 0, 21.8, soft=0.05)).add(box(44.1, 0.16, 0.34, white, 0, 0, 21.8 + at, soft=0.05))
    return mesh


def ghost_keys():
    """A field before it is bought: pale keys, lower than real ones."""
    mesh = Mesh()
    for i in range(256):
        x, z = (i % 16 - 7.5) * 0.9, (i // 16 - 7.5) * 0.9
        first = len(mesh.points)
        for half, y in ((0.37, 0.0), (0.3, 0.1)):
            mesh.points += [(x - half, y, z - half), (x + half, y, z - half), (x + half, y, z + half), (x - half, y, z + half)]
        tone = "Painted:#dcebf2"
        for a in range(4):
            b = (a + 1) % 4
            mesh.faces += [(first + a, first + 4 + a, first + b, tone), (first + b, first + 4 + a, first + 4 + b, tone)]
        mesh.faces += [(first + 4, first + 6, first + 5, tone), (first + 4, first + 7, first + 6, tone)]
    return mesh


def shelf():
    """Two boards on the wall for toys; looks along -z."""
    mesh = Mesh()
    for y in (0, 17):
        mesh.add(box(44, 1.2, 9, wood, y=y))
        for x in (-18, 18):
            mesh.add(box(1.2, 3.4, 6, brown, x, y - 3.2, 1))
    tones = (coral, sky, lemon, mint, lilac, peach, navy)
    x = -20.5
    for i in range(9):  # books
        width, height = 1.4 + 0.5 * (i * 7 % 4), 9 + 1.3 * (i * 5 % 4)
        mesh.add(box(width, height, 7, tones[i % 7], x + width / 2, 18.2, 0.5, soft=0.15))
        mesh.add(box(width * 1.02, 0.7, 7.04, cream, x + width / 2, 18.2 + height * 0.72, 0.49, soft=0.05))
        x += width + 0.08
    return mesh


def window():
    """60 x 42 m round the opening, with curtains; looks along -z."""
    mesh = Mesh()
    for x in (-29, 0, 29):
        mesh.add(box(2, 42, 2.4, white, x))
    for y in (-1.5, 20, 40.5):
        mesh.add(box(60, 2, 2.4, white, y=y))
    mesh.add(box(66, 1.4, 7, white, y=-2.6, z=-2)).add(tube([(-38, 45.5, -3), (38, 45.5, -3)], 0.6, gold, 8))
    for side in (-1, 1):
        for i in range(6):
            mesh.add(tube([(side * (36 - 2.3 * i), 45, -3), (side * (36 - 1.9 * i), 20, -3), (side * (36 - 2.2 * i), -8, -3)], 1.5, coral if i % 2 else peach, 8))
    return mesh


def poster(back, *shapes):
    """24 x 32 m; looks along -z."""
    mesh = block(25.4, 33.4, 0.4, 0.1, white, 1).add(block(24, 32, 0.4, 0.1, back, 1).move(0, 0, -0.1))
    for i, shape in enumerate(shapes):
        mesh.add(shape.move(0, 0, -0.3 - 0.12 * i))
    return mesh


def disc(x, y, radius, tone):
    return round_plate(radius, 0.1, tone).move(x, y, 0)


def star(x, y, radius, tone):
    outline = [((radius if i % 2 == 0 else radius * 0.5) * math.sin(-math.pi * i / 5), (radius if i % 2 == 0 else radius * 0.5) * math.cos(math.pi * i / 5)) for i in range(10)]
    return slab(outline, 0.1, tone).move(x, y, 0)


def walls_things():
    """Posters, a clock, a door, a bookcase. Everything is turned to the desk."""
    rainbow = [disc(0, -6, 11 - 1.5 * i, tone) for i, tone in enumerate((coral, peach, lemon, mint, sky, lilac))]
    rainbow += [disc(0, -6, 2.2, navy), box(24, 11, 0.1, navy, 0, -16, soft=0.02), *(disc(x, -5.4, 2.6, white) for x in (-9.5, -6.5, 6.5, 9.5)), star(-7, 11, 2, gold), star(6, 12.5, 1.4, gold), star(0, 10.2, 1.2, lemon)]
    mesh = poster(navy, *rainbow).turn(y=-90).move(-78, 22, 28)
    planet = [disc(1, 2, 7.5, peach), disc(-1.4, 4, 1.6, coral), disc(3.5, 0, 2.2, coral), block(23, 1.5, 0.1, 0.04, lemon, 1).turn(z=22).move(1, 2, 0),
              star(-8, 11, 1.6, white), star(8, -10, 2, white), star(-6, -11, 1.2, gold), disc(8, 12, 1.8, mint)]
    mesh.add(poster(lilac, *planet).turn(y=90).move(78, 22, 20))
    clock = round_plate(6.6, 1, coral, 36).add(round_plate(5.7, 0.4, white, 36).move(0, 0, -0.8))
    for i in range(12):
        clock.add(block(0.45, 1.4 if i % 3 == 0 else 0.8, 0.1, 0.04, navy, 1).move(0, 4.7, -1.3).turn(z=30 * i))
    mesh.add(clock.add(round_plate(0.6, 0.2, gold, 12).move(0, 0, -1.6)).move(12, 42, 72.5))
    door = box(34, 66, 2, white, soft=0.5).add(box(30, 63, 1, peach, z=-0.9)).add(ball(1.6, 1.6, 1.6, gold, 16, 10).move(-11.5, 30, -2.4))
    for y in (6, 35):
        for x in (-7, 7):
            door.add(box(11, 23, 0.6, cream, x, y, -1.4))
    mesh.add(door.turn(y=180).move(24, -42, -98))
    case = box(44, 66, 10, wood, soft=0.4)
    tones = (coral, sky, lemon, mint, lilac, peach, navy, cream)
    for row in range(4):
        case.add(box(40, 13, 0.4, brown, y=3 + 15.5 * row, z=-5, soft=0.1))
        x = -19
        for i in range(14):
            width, height = 1.9 + 0.6 * ((i * 5 + row) % 3), 8.5 + 1.2 * ((i * 7 + row * 3) % 4)
            if x + width < 19.5 and (i + row * 2) % 6:
                case.add(box(width, height, 3, tones[(i + row * 3) % 8], x + width / 2, 3 + 15.5 * row, -5.4, soft=0.12))
            x += width + 0.1
    return mesh.add(case.turn(y=180).move(-32, -42, -95))


def clock_hand():
    """Turns about the origin; the scene makes a short and a thin one of it, too."""
    return block(0.5, 5, 0.06, 0.02, navy, 1).move(0, 2.1, 0)


def boards():
    """A repeating pattern of 4 x 2 planks, nearly white: materials give it its colour."""
    size, rng = 512, np.random.default_rng(5)
    y, x = np.mgrid[0:size, 0:size]
    plank = x * 4 // size
    along = (y + plank % 2 * size // 2 + plank // 2 * 90) % size
    piece = plank * 2 + along * 2 // size
    tone = np.array([1.0, 0.86, 0.94, 0.79, 0.9, 0.99, 0.83, 0.95])[piece]
    waves = sum(np.sin(2 * np.pi * (k * x * 4 / size + 0.35 * np.sin(2 * np.pi * y / size * n + piece * 1.7) + piece * 0.37)) / k for k, n in ((3, 1), (5, 2), (9, 1)))
    tone = tone * (1 + 0.012 * waves) + rng.normal(0, 0.004, (size, size))
    edge = np.minimum(np.minimum(x % (size // 4), size // 4 - 1 - x % (size // 4)), np.minimum(along % (size // 2), size // 2 - 1 - along % (size // 2)))
    tone = tone * np.where(edge < 2, 0.72, np.where(edge < 4, 0.93, 1))
    colour = np.stack([np.clip(tone, 0, 1) ** p for p in (0.85, 1.0, 1.15)], -1)
    save(paint / "images" / "boards.png", np.round(colour * 255).astype(np.uint8))


def grid():
    """The mat's printed lines: a fine one each metre, a strong one every fourth."""
    size = 512
    line = np.zeros((size, size))
    for i in range(4):
        at, half, ink = i * size // 4, 5 if i == 0 else 2, 1.0 if i == 0 else 0.55
        for k in range(-half, half + 1):
            line[(at + k) % size] = np.maximum(line[(at + k) % size], ink)
            line[:, (at + k) % size] = np.maximum(line[:, (at + k) % size], ink)
    y, x = np.mgrid[0:size, 0:size]
    tone = np.where((x * 2 // size + y * 2 // size) % 2, 0.8, 0.7)[..., None] * np.array([0.62, 0.9, 0.95])
    save(paint / "images" / "grid.png", np.round((tone + (1 - tone) * line[..., None] * 0.8) * 255).astype(np.uint8))


def keep(name, mesh, crease=40.0):
    """Laid out as the game sees it: x to the right while looking along +z."""
    write(paint / "models" / f"{name}.glb", Node(name, mesh.scale(-1, 1, 1)), {"Painted": "#ffffff"}, crease=crease)


if __name__ == "__main__":
    boards()
    grid()
    on_desk = monitor().move(0, 0, 50).add(pencil().turn(y=-6).move(-31, 1.3, 10)).add(mug().move(33, 0, 28)).add(mouse().move(32, 0, 10)).add(plant().move(-40, 0, 44)).add(mat())
    keep("desk_things", on_desk)
    keep("small_things", small_things())
    keep("lamp", lamp())
    keep("shelf", shelf())
    keep("window", window())
    keep("wall_things", walls_things())
    keep("clock_hand", clock_hand())
    keep("ghost_keys", ghost_keys(), 20)
