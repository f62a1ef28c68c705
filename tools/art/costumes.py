"""The skins with heads of their own: on the runner's body in other colours, and their pictures. Needs python3-numpy.

    costumes.py [NAME ...]    only these, else all
"""
import math
import pathlib
import sys

import figure
from figure import patch
from glb import Node, write
from shapes import ball, block, lathe, slab, tube
from stage import Stage, placed

content = pathlib.Path(__file__).resolve().parents[2] / "content"
ink, white, gold = "#2c2f57", "#ffffff", "#ffc83d"


def painted(mesh, colours):
    """Colours go into the corners: one material for the whole figure."""
    def tone(material):
        name, _, own = material.partition(":")
        return f"Face:{own or colours.get(name, white)}"

    mesh.faces = [(a, b, c, tone(material)) for a, b, c, material in mesh.faces]
    return mesh


def face(mesh, eyes=ink, cheeks="#ff9d94", smile=True, up=-0.05):
    """A face for a ball that is as large as the runner's head."""
    for side in (-1, 1):
        mesh.add(patch(side * 0.15, up, 0.054, 0.076, 0.014, f"Face:{eyes}", 14))
        mesh.add(patch(side * 0.15 + 0.018, up + 0.03, 0.019, 0.024, 0.022, f"Face:{white}", 8))
        if cheeks:
            mesh.add(patch(side * 0.235, up - 0.09, 0.05, 0.032, 0.008, f"Face:{cheeks}", 10))
    if smile:
        mesh.add(tube([figure.on_head(x, up - 0.114 + 0.034 * (x / 0.055) ** 2, 0.002)[0] for x in (0.055 * (i / 4 - 1) for i in range(9))],
                      0.0105, f"Face:{eyes}", 5))
    return mesh


def round_head(colour):
    return ball(1, 1, 1, f"Face:{colour}", 22, 13).scale(*figure.head_size)


def bunny():
    head = face(round_head("#fffaf2"), cheeks="#ffb0c4")
    for side in (-1, 1):
        ear = [(side * 0.13, 0.27, -0.02), (side * 0.16, 0.5, -0.03), (side * 0.2, 0.72, -0.06), (side * 0.3, 0.86, -0.04)]
        head.add(tube(ear, lambda t: 0.062 + 0.04 * math.sin(math.pi * t), "Face:#fffaf2", 12, flat=0.6))
        inner = [(x, y, z + 0.035) for x, y, z in ear[1:3]]
        head.add(tube(inner, 0.045, "Face:#ffb0c4", 8, flat=0.6))
    return head.add(ball(0.035, 0.026, 0.03, "Face:#ff8fa8", 10, 6).move(0, -0.1, 0.345))


def robot():
    head = block(0.78, 0.62, 0.62, 0.15, "Face:#cfd9ee")
    head.add(block(0.62, 0.42, 0.08, 0.035, "Face:#27355f", 3).move(0, -0.01, 0.3))
    for side in (-1, 1):
        head.add(block(0.1, 0.15, 0.03, 0.014, "Face:#7df3e4", 2).move(side * 0.14, 0.03, 0.345))
        head.add(lathe([(0, 0), (0.12, 0), (0.12, 0.05), (0.07, 0.09), (0, 0.09)], "Face:#ff8a7c", 16).turn(z=-side * 90).move(side * 0.385, 0, 0))
    head.add(tube([(-0.08, -0.1, 0.345), (0, -0.125, 0.345), (0.08, -0.1, 0.345)], 0.015, "Face:#7df3e4", 6))
    head.add(tube([(0, 0.3, 0), (0, 0.4, 0), (0, 0.48, 0)], 0.022, "Face:#8d9ac0", 8))
    return head.add(ball(0.07, 0.07, 0.07, f"Face:{gold}", 12, 8).move(0, 0.53, 0))


def astronaut():
    head = face(round_head("#ffd3b3")).scale(0.86)
    # The helmet is open in front of the face, and lined from its rim to the cheeks.
    opening = math.radians(52)
    shell = [(math.sin(t), -math.cos(t)) for t in ((math.pi - opening) * i / 14 for i in range(15))]
    lip = [(math.sin(opening) * r, math.cos(opening) + z) for r, z in ((0.99, -0.02), (1.03, 0.05), (0.96, 0.09), (0.87, 0.05), (0.82, -0.12))]
    lining = [lip[-1], (0.78, 0.3), (0.68, 0.0)]
    helmet = lathe(shell, "Face:#ffffff", 30).add(lathe(lip, "Face:#ff9f4a", 30)).add(lathe(lining, "Face:#b9cdec", 30))
    head.add(helmet.turn(x=90).scale(0.45, 0.43, 0.44).move(y=0.01))
    for side in (-1, 1):
        head.add(lathe([(0, 0), (0.1, 0), (0.1, 0.05), (0, 0.07)], "Face:#5a7be8", 16).turn(z=-side * 90).move(side * 0.42, 0, 0))
    return head


def frog():
    head = round_head("#7bd36c")
    for side in (-1, 1):
        head.add(ball(0.125, 0.125, 0.12, "Face:#7bd36c", 16, 10).move(side * 0.19, 0.27, 0.12))
        head.add(ball(0.088, 0.09, 0.05, f"Face:{white}", 14, 8).move(side * 0.19, 0.285, 0.205))
        head.add(ball(0.045, 0.055, 0.03, f"Face:{ink}", 12, 8).move(side * 0.18, 0.285, 0.24))
        head.add(patch(side * 0.24, -0.07, 0.055, 0.035, 0.008, "Face:#ffb08a", 10))
    mouth = [figure.on_head(x, -0.1 + 0.05 * (x / 0.17) ** 2, 0.003)[0] for x in (0.17 * (i / 6 - 1) for i in range(13))]
    head.add(tube(mouth, 0.013, "Face:#2f6b3b", 6))
    # The hood of a raincoat, open towards the face.
    edge = math.radians(85)
    hood = [(math.sin(t), -math.cos(t)) for t in (edge * i / 10 for i in range(11))]
    hood += [(1.0, -0.05), (0.96, -0.02), (0.84, -0.04)]  # its rim, rolled in to the head
    return head.add(lathe(hood, "Face:#ffd650", 28).turn(x=90).scale(0.43, 0.4, 0.4).move(0, -0.01, 0))


def ninja():
    head = round_head("#3a3f6b").scale(1.05)
    head.add(ball(0.37, 0.135, 0.31, "Face:#ffd3b3", 24, 12).move(0, -0.03, 0.085))
    for side in (-1, 1):
        head.add(ball(0.052, 0.074, 0.02, f"Face:{ink}", 14, 8).turn(y=side * 22).move(side * 0.15, -0.03, 0.37))
        head.add(ball(0.018, 0.023, 0.012, f"Face:{white}", 8, 6).move(side * 0.15 + 0.016, -0.002, 0.39))
        head.add(tube([(0.02 * side, 0.15, -0.35), (0.1 * side, 0.08, -0.47), (0.2 * side, -0.06, -0.54)], lambda t: 0.05 - 0.02 * t, "Face:#ff5f5f", 8, flat=0.5))
    band = [(0.378 * math.sin(t), 0.15, 0.34 * math.cos(t)) for t in (2 * math.pi * i / 26 for i in range(26))]
    return head.add(tube(band, 0.042, "Face:#ff5f5f", 8, closed=True))


def wizard():
    head = face(round_head("#ffd3b3"))
    brim = lathe([(0.2, 0.0), (0.56, -0.03), (0.58, 0.0), (0.56, 0.03), (0.2, 0.05)], "Face:#7a5be0", 28)
    cone = tube([(0, 0.0, 0), (0, 0.22, -0.01), (0.02, 0.42, -0.05), (0.08, 0.6, -0.14), (0.16, 0.68, -0.26)], lambda t: 0.335 * (1 - t) ** 0.9 + 0.025, "Face:#7a5be0", 20)
    band = lathe([(0.325, 0.03), (0.35, 0.05), (0.335, 0.13), (0.3, 0.14)], f"Face:{gold}", 28)
    hat = brim.add(cone).add(band)
    for turn, y in ((-25, 0.24), (40, 0.3), (150, 0.26)):
        outline = []
        for i in range(10):
            t, r = math.pi * i / 5, 0.055 if i % 2 == 0 else 0.028
            outline.append((-r * math.sin(t), r * math.cos(t)))
        reach = 0.335 * (1 - y / 0.9) + 0.04
        hat.add(slab(outline, 0.05, "Face:#ffe58a", 0.01).turn(x=-25).move(0, y, reach + 0.015).turn(y=turn))
    head.add(hat.turn(x=-8).move(0, 0.2, -0.01))
    beard = ball(0.2, 0.2, 0.1, "Face:#f4f4fb", 16, 10).warp(lambda x, y, z: (x * (1 - 0.5 * max(0, -y) / 0.2), y * 1.15, z))
    return head.add(beard.move(0, -0.3, 0.24))


def keycap():
    """Its head is a key."""
    head = block(0.86, 0.66, 0.8, 0.13, "Face:#4fb79b")
    head.warp(lambda x, y, z: (x * (1.04 - 0.26 * (y + 0.33)), y, z * (1.04 - 0.26 * (y + 0.33))))
    head.add(block(0.66, 0.09, 0.62, 0.042, "Face:#a4f0d8", 3).move(0, 0.31, 0))
    for side in (-1, 1):
        head.add(ball(0.058, 0.082, 0.03, f"Face:{ink}", 14, 8).move(side * 0.15, 0.0, 0.405))
        head.add(ball(0.02, 0.026, 0.014, f"Face:{white}", 8, 6).move(side * 0.15 + 0.018, 0.03, 0.432))
        head.add(ball(0.055, 0.035, 0.014, "Face:#ff9d94", 10, 6).move(side * 0.26, -0.1, 0.41))
    head.add(tube([(-0.06, -0.09, 0.415), (0, -0.125, 0.418), (0.06, -0.09, 0.415)], 0.014, f"Face:{ink}", 6))
    # A heart where other keys have their letter.
    heart = [(0.13 * math.sin(t) ** 3, (0.13 * math.cos(t) - 0.05 * math.cos(2 * t) - 0.02 * math.cos(3 * t) - 0.01 * math.cos(4 * t)) * 0.85)
             for t in (2 * math.pi * i / 30 for i in range(30))][::-1]
    return head.add(slab(heart, 0.04, "Face:#ff8a7c", 0.01, (0, 0.01)).turn(x=-90).move(0, 0.355, 0.02))


def party(head, up):
    """The head with a paper hat."""
    def dressed_up():
        hat = lathe([(0, 0), (0.2, 0), (0.2, 0.02), (0.1, 0.24), (0.015, 0.44), (0, 0.44)], "Face:#ff6fa8", 20)
        for height, radius, colour in ((0.08, 0.175, "#ffe14d"), (0.2, 0.12, "#5fd6f0"), (0.31, 0.075, "#ffe14d")):
            hat.add(lathe([(radius - 0.02, height), (radius + 0.012, height), (radius - 0.008, height + 0.045), (radius - 0.03, height + 0.045)], f"Face:{colour}", 20))
        hat.add(ball(0.07, 0.07, 0.07, "Face:#5fd6f0", 12, 8).move(y=0.46))
        return head().add(hat.turn(x=-6).move(0, up, 0))
    return dressed_up


def snake_robot():
    head = block(0.74, 0.52, 0.72, 0.2, "Face:#4fc27a")
    for side in (-1, 1):
        head.add(ball(0.1, 0.12, 0.05, "Face:#ffe14d", 14, 8).move(side * 0.17, 0.06, 0.34))
        head.add(ball(0.025, 0.09, 0.03, f"Face:{ink}", 10, 6).move(side * 0.17, 0.06, 0.375))
        head.add(lathe([(0, 0), (0.1, 0), (0.1, 0.05), (0.06, 0.08), (0, 0.08)], "Face:#2d7d55", 16).turn(z=-side * 90).move(side * 0.365, 0, 0))
        head.add(tube([(0, -0.16, 0.46), (side * 0.05, -0.18, 0.55)], 0.014, "Face:#ff5f6d", 6))
    head.add(tube([(0, -0.14, 0.34), (0, -0.15, 0.41), (0, -0.16, 0.47)], 0.018, "Face:#ff5f6d", 6))
    for z in (-0.2, 0, 0.2):
        head.add(block(0.3, 0.06, 0.12, 0.02, "Face:#c6f07a", 2).move(0, 0.26, z))
    neck = [(0.1, -0.4), (0.15, -0.36), (0.17, -0.31), (0.15, -0.26), (0.1, -0.23)]
    return head.add(lathe(neck, "Face:#c6f07a", 20))


def gold_robot():
    tones = {"#cfd9ee": gold, "#ff8a7c": "#fff0b0", "#8d9ac0": "#d99a1c"}
    head = robot()
    head.faces = [(a, b, c, "Face:" + tones.get(tone[5:], tone[5:])) for a, b, c, tone in head.faces]
    return head


# name: head, then the colours of the body
skins = {
    "bunny": (bunny, {"Skin": "#fffaf2", "Shirt": "#ffb3cf", "Trousers": "#fffaf2", "Shoes": "#fff4df"}),
    "frog": (frog, {"Skin": "#7bd36c", "Shirt": "#ffd650", "Trousers": "#ffd650", "Shoes": "#ff7d6b"}),
    "robot": (robot, {"Skin": "#aab8da", "Shirt": "#cfd9ee", "Trousers": "#8d9ac0", "Shoes": "#ff8a7c"}),
    "ninja": (ninja, {"Skin": "#ffd3b3", "Shirt": "#3a3f6b", "Trousers": "#3a3f6b", "Shoes": "#ff5f5f"}),
    "astronaut": (astronaut, {"Skin": "#ffffff", "Shirt": "#ffffff", "Trousers": "#ffffff", "Shoes": "#ff9f4a"}),
    "wizard": (wizard, {"Skin": "#ffd3b3", "Shirt": "#7a5be0", "Trousers": "#5c41b8", "Shoes": "#ffc83d"}),
    "party_bunny": (party(bunny, 0.3), {"Skin": "#fffaf2", "Shirt": "#5fd6f0", "Trousers": "#ffe14d", "Shoes": "#ff6fa8"}),
    "party_frog": (party(frog, 0.34), {"Skin": "#7bd36c", "Shirt": "#b48cf2", "Trousers": "#ff9f4a", "Shoes": "#5fd6f0"}),
    "snake_robot": (snake_robot, {"Skin": "#c6f07a", "Shirt": "#4fc27a", "Trousers": "#2d7d55", "Shoes": "#ffe14d"}),
    "gold_robot": (gold_robot, {"Skin": "#ffe58a", "Shirt": gold, "Trousers": "#d99a1c", "Shoes": "#fff0b0"}),
    "keycap": (keycap, {"Skin": "#a4f0d8", "Shirt": "#4fb79b", "Trousers": "#36506e", "Shoes": "#fff4df"}),
}


def dressed(node, head, colours):
    mesh = head().move(y=figure.head_up) if node.name == "Head" else node.mesh
    mesh = painted(mesh.copy(), colours) if mesh else None
    return Node(node.name, mesh, node.at, node.turn, [dressed(child, head, colours) for child in node.children])


# Those whose model has a name of its own.
others = {"runner": "figure", "tiny_runner": "figure", "yeti": "yeti", "ogre": "ogre", "cyclops": "cyclops"}

tall = {"bunny", "party_bunny", "party_frog", "wizard"}


def portrait(name, file, eye, target, lens, size):
    stage = Stage(eye, target, lens, sun=(0.35, 0.75, 0.7), haze=(50, 60))
    stage.model(others.get(name, f"skin_{name}"), placed(scale=0.6 if name == "tiny_runner" else 1))
    stage.render(content / "images" / f"{file}.png", size, size, clear=True)


if __name__ == "__main__":
    chosen = sys.argv[1:]
    for name, (head, colours) in skins.items():
        if not chosen or name in chosen:
            write(content / "models" / f"skin_{name}.glb", dressed(figure.root, head, colours), {"Face": "#ffffff"}, crease=80)
    for name in (*others, *skins):
        if not chosen or name in chosen:
            up = 0.2 if name in tall else 0  # the camera looks higher and sees more
            portrait(name, f"skin_{name}", (0.9, 1.5, 4.2), (0, 0.98 + 0.6 * up, 0), 30 + 20 * up, 320)
            portrait(name, f"face_{name}", (0.5, 1.5, 3.2), (0, 1.32 + up, 0), 25 + 40 * up, 160)
