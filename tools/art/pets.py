"""The pets: small animals on four legs that share their movements. Their colours are in their corners."""
import math
import pathlib

from glb import Node, quaternion, write
from shapes import ball, limb, lathe, tube

models = pathlib.Path(__file__).resolve().parents[2] / "content" / "models"


def paint(colour):
    return f"Painted:{colour}"


ink, white, coral, pink = paint("#2c2f57"), paint("#ffffff"), paint("#ff8a7c"), paint("#ffb0c4")


def head(fur, muzzle):
    mesh = ball(0.2, 0.175, 0.18, fur, 20, 12)
    mesh.add(ball(0.095, 0.065, 0.07, muzzle, 14, 8).move(0, -0.045, 0.145))
    mesh.add(ball(0.028, 0.02, 0.02, ink, 8, 6).move(0, -0.012, 0.208))
    for side in (-1, 1):
        mesh.add(ball(0.031, 0.042, 0.016, ink, 12, 8).turn(y=side * 24).move(side * 0.085, 0.03, 0.157))
        mesh.add(ball(0.011, 0.014, 0.008, white, 8, 6).move(side * 0.085 + 0.008, 0.046, 0.172))
        mesh.add(ball(0.03, 0.018, 0.01, pink, 8, 6).turn(y=side * 42).move(side * 0.135, -0.03, 0.122))
    return mesh


def pointed_ears(fur):
    ears = ball(0.01, 0.01, 0.01, fur, 6, 4)
    for side in (-1, 1):
        ears.add(tube([(side * 0.1, 0.1, 0), (side * 0.135, 0.2, 0), (side * 0.155, 0.27, 0)], lambda t: 0.07 * (1 - t) + 0.012, fur, 10, flat=0.5))
        ears.add(tube([(side * 0.108, 0.12, 0.025), (side * 0.14, 0.215, 0.018)], lambda t: 0.038 * (1 - t) + 0.01, pink, 8, flat=0.5))
    return ears


def hanging_ears(fur):
    ears = ball(0.01, 0.01, 0.01, fur, 6, 4)
    for side in (-1, 1):
        ears.add(tube([(side * 0.11, 0.14, 0), (side * 0.21, 0.1, 0), (side * 0.235, -0.05, 0.01)], lambda t: 0.035 + 0.03 * t, fur, 10, flat=0.6))
    return ears


def spikes(path, colour):
    mesh = ball(0.01, 0.01, 0.01, colour, 6, 4).move(*path[0][:3])
    for x, y, z, size, lean in path:
        mesh.add(lathe([(size * 0.62, 0), (size * 0.45, size * 0.6), (0, size)], colour, 8).scale(0.6, 1, 1).turn(x=lean).move(x, y, z))
    return mesh


def pet(fur, belly, feet, ears, tail, back=None):
    body = ball(0.155, 0.145, 0.23, fur, 20, 12).add(ball(0.11, 0.09, 0.17, belly, 14, 8).move(0, -0.07, 0.02))
    if back:
        body.add(back)
    legs = [Node(f"Leg{name}", limb(0.058, 0.052, 0.1, fur, 12).add(ball(0.06, 0.036, 0.07, feet, 12, 6).move(0, -0.125, 0.015)),
                 (x, -0.075, z)) for name, x, z in (("FL", 0.085, 0.13), ("FR", -0.085, 0.13), ("BL", 0.085, -0.13), ("BR", -0.085, -0.13))]
    return Node("Root", None, (0, 0, 0), (0, 0, 0), [
        Node("Body", body, (0, body_up, 0), (0, 0, 0), [
            Node("Head", head(fur, belly).add(ears), (0, 0.155, 0.2)), Node("Tail", tail, (0, 0.05, -0.2)), *legs])])


body_up = 0.236


def wave(t, times=1, shift=0.0):
    return math.sin(2 * math.pi * (t * times + shift))


def idle(t):
    return {"Body": (1.5 * wave(t, 2), 0, 0), "Head": (-3 * wave(t, 2), 14 * wave(t), 5 * wave(t, 1, 0.2)), "Tail": (0, 28 * wave(t, 3), 0)}, 0.0


def run(t):
    """A gallop: the front legs, then the hind legs."""
    front, hind = 48 * wave(t), 48 * wave(t, 1, 0.55)
    return {"Body": (9 * wave(t, 1, 0.3), 0, 0), "Head": (-9 * wave(t, 1, 0.3), 0, 0), "Tail": (-30, 22 * wave(t, 2), 0),
            "LegFL": (front, 0, 0), "LegFR": (front + 10, 0, 0), "LegBL": (hind, 0, 0), "LegBR": (hind - 10, 0, 0)}, 0.06 * abs(wave(t, 1, 0.1))


def clip(name, seconds, steps, pose):
    poses = [pose(i / steps) for i in range(steps + 1)]
    moves = {part: {"rotation": [tuple(round(v, 5) for v in quaternion(*turns.get(part, (0, 0, 0)))) for turns, _ in poses]}
             for part in ("Body", "Head", "Tail", "LegFL", "LegFR", "LegBL", "LegBR")}
    moves["Body"]["translation"] = [(0, round(body_up + up, 5), 0) for _, up in poses]
    return name, [round(seconds * i / steps, 5) for i in range(steps + 1)], moves


def upright_tail(colour, tip):
    return tube([(0, 0, 0), (0, 0.1, -0.07), (0, 0.21, -0.05), (0, 0.28, -0.09)], 0.034, colour, 10).add(ball(0.04, 0.04, 0.04, tip, 10, 6).move(0, 0.285, -0.095))


peach, cream, brown, mint, green, lemon = (paint(c) for c in ("#ffc29a", "#fff4df", "#b77f55", "#8fe3c8", "#5fc49c", "#ffe58a"))
back_spikes = spikes([(0, 0.13, 0.08, 0.085, 0), (0, 0.137, -0.02, 0.095, 0), (0, 0.12, -0.12, 0.085, -18)], coral)
pets = {
    "kitten": pet(peach, cream, cream, pointed_ears(peach), upright_tail(peach, cream)),
    "puppy": pet(cream, white, brown, hanging_ears(brown), upright_tail(brown, cream).scale(1, 0.7, 1)),
    "dino": pet(mint, lemon, green, spikes([(0, 0.15, 0.06, 0.07, 10), (0, 0.165, -0.03, 0.08, -12)], coral),
                ball(0.085, 0.08, 0.1, mint, 14, 8).move(0, -0.01, 0), back_spikes),  # the game hangs a chain of balls on this stump
}
for name, root in pets.items():
    write(models / f"{name}.glb", root, {"Painted": "#ffffff"}, [clip("Idle", 2.4, 24, idle), clip("Run", 0.4, 16, run)], crease=80)
