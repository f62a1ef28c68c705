"""The runner: a round wind-up toy of rigid parts, and its movements."""
import json
import math
import pathlib

from glb import Node, quaternion, write
from shapes import ball, lathe, limb, loft, tube

out = pathlib.Path(__file__).resolve().parents[2] / "content" / "models" / "figure.glb"

colours = {
    "Skin": "#ffd3b3",
    "Shirt": "#ff8272",
    "Trousers": "#5a7be8",
    "Shoes": "#fff4df",
    "Face": "#ffffff",
    "Hair": "#8a5a44",
}
eyes, glint, cheeks = "Face:#2c2f57", "Face:#ffffff", "Face:#ff9d94"


def on_head(x, y, lift=0.0):
    """A point of the head's front at this place across and up, with the way it faces."""
    rx, ry, rz = head_size
    z = rz * math.sqrt(max(0, 1 - (x / rx) ** 2 - (y / ry) ** 2))
    n = (x / rx**2, y / ry**2, z / rz**2)
    size = math.sqrt(sum(v * v for v in n))
    n = tuple(v / size for v in n)
    return (x + n[0] * lift, y + n[1] * lift, z + n[2] * lift), n


def patch(x, y, rx, ry, thick, material, segments=14):
    """A small cushion that lies on the face."""
    (px, py, pz), n = on_head(x, y)
    piece = lathe([(0.97, -0.5), (1, 0), (0.82, 0.57), (0.45, 0.89), (0, 1)], material, segments)
    piece.scale(1, 1, -1).turn(x=90).scale(rx, ry, thick)
    yaw = math.degrees(math.atan2(n[0], n[2]))
    pitch = -math.degrees(math.asin(n[1]))
    return piece.turn(x=pitch, y=yaw).move(px, py, pz)


head_size = (0.39, 0.345, 0.35)
head_up = 0.335  # middle of the head above the neck


def hairline(a):
    """How far up (radians) the hair begins, around the head from the brow."""
    front = 0.5 + 0.5 * math.cos(a)
    return -0.1 + 0.52 * math.cos(a) + 0.13 * math.sin(2 * a - 0.5) * front - 0.08 * math.cos(2 * a)


def hair():
    """A cap that is low at the back and sweeps up over the brow, and a tuft."""

    def ring(rise, grow):
        points = []
        for i in range(26):
            a = 2 * math.pi * i / 26  # 0 at the brow
            edge = hairline(a)
            up = edge + (math.pi / 2 - edge) * rise if rise >= 0 else edge + rise
            wave = 0.07 * math.exp(-((a if a < math.pi else a - 2 * math.pi) + 0.25) ** 2 / 0.7)
            size = grow + wave * math.sin(math.pi * min(1, max(0, rise) * 1.6)) if grow > 1 else grow
            points.append((head_size[0] * size * math.sin(a) * math.cos(up), head_size[1] * size * math.sin(up),
                           head_size[2] * size * math.cos(a) * math.cos(up)))
        return points

    rings = [ring(0.0, 0.97), ring(-0.035, 1.03), ring(-0.01, 1.07), ring(0.05, 1.085)]
    rings += [ring(rise, 1.085) for rise in (0.2, 0.38, 0.56, 0.74, 0.89)] + [[(0, head_size[1] * 1.085, 0)]]
    mesh = loft(rings, "Hair")
    for path, thick in (([(0, 0.34, -0.01), (0.03, 0.415, 0.0), (0.075, 0.455, 0.0), (0.13, 0.45, -0.01)], 0.05),
                        ([(0, 0.34, -0.04), (-0.03, 0.4, -0.05), (-0.07, 0.43, -0.055)], 0.042)):
        mesh.add(tube(path, lambda t, thick=thick: thick * (1 - 0.72 * t), "Hair", 8))
    return mesh


def head():
    mesh = ball(1, 1, 1, "Skin", 22, 13)
    covered = [math.asin(max(-1, min(1, y))) > hairline(math.atan2(x, z)) + 0.05 for x, y, z in mesh.points]
    mesh.faces = [f for f in mesh.faces if not all(covered[i] for i in f[:3])]
    mesh.scale(*head_size)
    for side in (-1, 1):
        mesh.add(patch(side * 0.15, -0.05, 0.054, 0.076, 0.014, eyes, 14))
        mesh.add(patch(side * 0.15 + 0.018, -0.02, 0.019, 0.024, 0.022, glint, 8))
        mesh.add(patch(side * 0.235, -0.14, 0.05, 0.032, 0.008, cheeks, 10))
        mesh.add(ball(0.045, 0.062, 0.04, "Skin", 8, 6).move(side * 0.39, -0.05, -0.01))
    smile = [on_head(x, -0.164 + 0.034 * (x / 0.055) ** 2, 0.002)[0]
             for x in (0.055 * (i / 4 - 1) for i in range(9))]
    mesh.add(tube(smile, 0.0105, eyes, 5))
    return mesh.add(hair()).move(y=head_up)


def belly(y):
    """How wide the shirt is at this height."""
    points = ((-0.085, 0.205), (-0.07, 0.226), (-0.02, 0.236), (0.05, 0.236), (0.13, 0.224), (0.21, 0.2), (0.29, 0.166),
              (0.35, 0.126), (0.395, 0.07))
    for (a, ra), (b, rb) in zip(points, points[1:]):
        if y <= b:
            return ra + (rb - ra) * (y - a) / (b - a)
    return 0.0


def torso():
    rings = (-0.085, -0.07, -0.02, 0.05, 0.13, 0.21, 0.29, 0.35, 0.395)
    mesh = lathe([(0.0, -0.08)] + [(belly(y), y) for y in rings] + [(0.0, 0.41)], "Shirt", 22)
    stripe = [(belly(y) - 0.004 + out, y) for y, out in ((0.045, 0), (0.052, 0.008), (0.098, 0.009), (0.105, 0))]
    return mesh.add(lathe(stripe, "Shoes", 22)).scale(1, 1, 0.88)


def windup():
    loop = [(0.083 + 0.064 * math.cos(t), 0.064 * math.sin(t), 0.0) for t in (2 * math.pi * i / 12 for i in range(12))]
    mesh = tube(loop, 0.025, "Shoes", 6, closed=True)
    mesh.add(mesh.copy().scale(-1, 1, 1)).move(z=-0.1)
    return mesh.add(tube([(0, 0, 0.03), (0, 0, -0.1)], 0.028, "Shoes", 8))


def shoe():
    top = ball(0.1, 0.085, 0.15, "Shoes", 16, 10).warp(lambda x, y, z: (x, max(y, -0.03) - 0.035 * max(0, z) / 0.15, z))
    sole = lathe([(0, -0.075), (0.094, -0.075), (0.104, -0.062), (0.104, -0.045), (0.09, -0.03), (0, -0.028)], "Shirt", 16)
    return top.add(sole.scale(1, 1, 1.5)).move(0, -0.025, 0.045)


thigh_length, shin_length, ankle, hip = 0.165, 0.125, 0.1, 0.03  # ankle: above the ground; hip: below the hips
hips = lathe([(0.0, -0.1), (0.1, -0.095), (0.17, -0.06), (0.2, 0.0), (0.2, 0.05), (0.0, 0.06)],
             "Trousers", 18).scale(1, 1, 0.88)
upper_arm = limb(0.082, 0.072, 0.13, "Shirt", 12, 3)
lower_arm = limb(0.06, 0.052, 0.12, "Skin", 10, 3)
hand = ball(0.078, 0.082, 0.075, "Skin", 10, 8).move(0, -0.035, 0)
thigh = limb(0.1, 0.088, thigh_length, "Trousers", 12, 3)
shin = limb(0.088, 0.084, shin_length, "Trousers", 12, 3)


def arm(side, letter):
    return Node(f"Arm{letter}", upper_arm, (side * 0.178, 0.285, 0), (0, 0, side * 30), [
        Node(f"Forearm{letter}", lower_arm, (0, -0.13, 0), (0, 0, 0), [
            Node(f"Hand{letter}", hand, (0, -0.125, 0))])])


def leg(side, letter):
    return Node(f"Leg{letter}", thigh, (side * 0.108, -0.03, 0), (0, 0, 0), [
        Node(f"Shin{letter}", shin, (0, -thigh_length, 0), (0, 0, 0), [
            Node(f"Foot{letter}", shoe(), (0, -shin_length, 0))])])


hips_height = hip + thigh_length + shin_length + ankle
root = Node("Root", None, (0, 0, 0), (0, 0, 0), [
    Node("Hips", hips, (0, hips_height, 0), (0, 0, 0), [
        Node("Torso", torso(), (0, 0.09, 0), (0, 0, 0), [
            Node("Head", head(), (0, 0.385, 0)),
            Node("Windup", windup(), (0, 0.17, -0.17)),
            # Facing +z with y up, the left hand is on the side of +x.
            arm(1, "L"), arm(-1, "R")]),
        leg(1, "L"), leg(-1, "R")])])


# ---- Movements. A pose is {part: (x, y, z) degrees}, "at": where the hips are moved to, "squash": flatter and
# wider. -x swings a limb forwards, +x bends a knee, -x an elbow; z lifts an arm sideways on its own side.

parts = ("Hips", "Torso", "Head", "Windup", "ArmL", "ForearmL", "ArmR", "ForearmR", "HandR",
         "LegL", "ShinL", "FootL", "LegR", "ShinR", "FootR")


def arms(swing, splay, elbow):
    """Each as one value or (left, right)."""
    both = [v if isinstance(v, tuple) else (v, v) for v in (swing, splay, elbow)]
    return {"ArmL": (both[0][0], 0, both[1][0]), "ArmR": (both[0][1], 0, -both[1][1]),
            "ForearmL": (both[2][0], 0, 0), "ForearmR": (both[2][1], 0, 0)}


def legs(swing, knee, apart=0.0, flat=True):
    both = [v if isinstance(v, tuple) else (v, v) for v in (swing, knee)]
    result = {}
    for i, (letter, side) in enumerate((("L", 1), ("R", -1))):
        a, b = both[0][i], both[1][i]
        result |= {f"Leg{letter}": (a, 0, side * apart), f"Shin{letter}": (b, 0, 0),
                   f"Foot{letter}": (-(a + b) if flat is True else flat, 0, 0)}
    return result


def standing(pose):
    """The same with the hips at the height where the lower foot touches the ground."""
    reach = 0.0
    for letter in "LR":
        a, b = pose[f"Leg{letter}"][0], pose[f"Shin{letter}"][0]
        lift = math.cos(math.radians(pose[f"Leg{letter}"][2]))
        reach = max(reach, hip + lift * (thigh_length * math.cos(math.radians(a)) + shin_length * math.cos(math.radians(a + b))))
    x, y, z = pose.get("at", (0, 0, 0))
    grown = (reach + ankle) * (1 - pose.get("squash", 0))
    return pose | {"at": (x, y + grown - hips_height, z)}


def wave(t, times=1, shift=0.0):
    return math.sin(2 * math.pi * (t * times + shift))


def idle(t):
    breath = wave(t, 2)
    return standing({"Torso": (1.5 * breath, 0, 2 * wave(t)), "Head": (-2 * breath, 5 * wave(t, 1, 0.1), -3 * wave(t)),
                     "Windup": (0, 0, 180 * t), "squash": 0.012 * breath, "at": (0.008 * wave(t), 0, 0)}
                    | arms(3 * wave(t, 1, 0.2), 27 + 3 * breath, -14) | legs(0, 0, 2))


def run(t):
    s, c = wave(t), wave(t, 1, 0.25)
    bounce = abs(c)

    def knee(side):  # folds while the leg swings forwards
        return 18 + 74 * max(0.0, wave(t, 1, 0.25 + side)) ** 1.3

    return {"Hips": (8, 9 * s, 4 * c), "Torso": (10, -18 * s, -5 * c), "Head": (-13 + 3 * bounce, 10 * s, 2 * c),
            "Windup": (0, 0, 360 * t), "at": (0, 0.05 * bounce - 0.03, 0), "squash": 0.035 * (1 - 2 * bounce)} \
        | arms((58 * s, -58 * s), 22, (-78 + 14 * s, -78 - 14 * s)) \
        | legs((-14 - 56 * s, -14 + 56 * s), (knee(0.0), knee(0.5)), 0, 8)


def jump_rise(t):
    return {"Hips": (-4, 0, 0), "Torso": (-4, 0, 0), "Head": (-14, 0, 0), "HandR": (130, 0, 0)} | arms((-150, -150), 46, -8) \
        | legs((-58, 16), (82, 26), 2, 25)


def fall(t):
    a, b = wave(t), wave(t, 1, 0.25)
    return {"Hips": (6, 0, 4 * a), "Torso": (4, 0, -5 * a), "Head": (12, 0, 3 * a), "Windup": (0, 0, 360 * t), "HandR": (30, 60, 180)} \
        | arms((-24 * b, 24 * b), (128 + 20 * a, 128 - 20 * a), -18) | legs((-24 - 18 * b, -24 + 18 * b), (48 + 14 * a, 48 - 14 * a), 8, 20)


def climb(t):
    a = wave(t)
    return {"Hips": (4, 0, 5 * a), "Torso": (0, 4 * a, -4 * a), "Head": (-18, -4 * a, 0), "Windup": (0, 0, 180 * t),
            "at": (0, 0.02 * wave(t, 2), 0)} | arms((-135 - 28 * a, -135 + 28 * a), 8, (-22 + 18 * a, -22 - 18 * a)) \
        | legs((-48 + 28 * a, -48 - 28 * a), (72 - 26 * a, 72 + 26 * a), 6, -12)


def fly(t):
    a, b = wave(t), wave(t, 1, 0.25)
    return {"Hips": (24 + 3 * a, 0, 3 * b), "Torso": (6, 0, -2 * b), "Head": (-26 - 3 * a, 0, 0), "Windup": (0, 0, 360 * t),
            "at": (0, 0.03 * a, 0)} | arms((34 + 5 * a, 34 + 5 * a), 52 + 7 * b, -10) \
        | legs((14 + 9 * b, 14 - 9 * b), (22 - 6 * b, 22 + 6 * b), 4, 28)


def sit(t):
    a = wave(t)
    return standing({"Torso": (-3 + 1.5 * wave(t, 2), 0, 2 * a), "Head": (2, 7 * wave(t, 1, 0.15), -3 * a), "Windup": (0, 0, 180 * t)}
                    | arms(-34, 16, -30) | legs((-84, -84), (84, 84), 7))


def greet(t):
    a = wave(t, 2)
    return standing({"Hips": (0, 0, 0), "Torso": (0, 0, 5 + 1.5 * a), "Head": (-4, 0, 7 + 2 * a), "Windup": (0, 0, 180 * t),
                     "squash": 0.015 * wave(t, 4)} | arms(4, 26, -14) | legs(0, 0, 3)
                    | {"ArmR": (0, 40, -100 - 5 * a), "ForearmR": (0, 0, -30 - 22 * a)})


def dance(t):
    step = math.copysign(abs(wave(t)) ** 0.7, wave(t))  # from side to side, with a short rest there
    beat = abs(wave(t, 2))
    up = 0.5 + 0.5 * step
    return standing({"Hips": (0, 14 * step, -7 * step), "Torso": (4, -10 * step, 13 * step), "Head": (-4 + 8 * beat, 0, -12 * step),
                     "Windup": (0, 0, 360 * t), "squash": 0.07 * beat, "at": (0.07 * step, 0, 0)}
                    | arms((-10, -10), (38 + 74 * up, 112 - 74 * up), (-46, -46))
                    | legs((-20 * beat, -20 * beat), (40 * beat, 40 * beat), 7))


def mix(a, b, f):
    def blend(u, v):
        return tuple(x + (y - x) * f for x, y in zip(u, v)) if isinstance(u, tuple) else u + (v - u) * f

    zero = {"squash": 0.0}
    return {k: blend(a.get(k, zero.get(k, (0, 0, 0))), b.get(k, zero.get(k, (0, 0, 0)))) for k in a.keys() | b.keys()}


def through(*keys):
    """Eases from pose to pose at the given shares of the time."""

    def pose(t):
        for (at, a), (to, b) in zip(keys, keys[1:]):
            if t <= to:
                f = (t - at) / (to - at)
                return mix(a, b, f * f * (3 - 2 * f))
        return keys[-1][1]

    return pose


rest = idle(0)
crouch = standing({"Torso": (26, 0, 0), "Head": (-14, 0, 0), "squash": 0.1} | arms(50, 24, -20) | legs(-52, 92, 4))
jump = through((0, crouch), (0.3, jump_rise(0) | {"squash": -0.1}), (1, jump_rise(0)))
kneel = standing({"Hips": (0, -10, 0), "Torso": (50, 0, 12), "Head": (-30, 14, -8), "squash": 0.06}
                 | arms((70, -52), (58, 6), (-10, -4)) | legs((-98, -42), (118, 128), 12))
proud = standing({"Torso": (-8, 0, 0), "Head": (-6, 0, 0), "squash": -0.03} | arms(8, 44, -60) | legs(0, 0, 5))
landing = through((0, jump_rise(0) | arms(-60, 110, -10)), (0.12, kneel | {"squash": 0.16}), (0.24, kneel), (0.55, kneel), (0.8, proud), (1, rest | {"Windup": (0, 0, 0)}))
hit = {"Hips": (-18, 0, 0), "Torso": (-10, 0, 0), "Head": (-16, 0, 0), "at": (0, 0.1, -0.05)} | arms(-50, 100, -10) | legs((-30, -10), (30, 20), 8)
flat = {"Hips": (-88, 0, 0), "Torso": (0, 0, 0), "Head": (6, 0, 0), "at": (0, 0.235 - hips_height, -0.1)} | arms(0, 105, -8) | legs((-8, 4), (10, 4), 16, 0)
legs_up = flat | legs((-72, -58), (20, 34), 14, 0) | {"at": (0, 0.25 - hips_height, -0.1)}
death = through((0, rest), (0.16, hit), (0.45, legs_up), (0.62, flat | {"at": (0, 0.27 - hips_height, -0.1)}), (0.76, flat), (1, flat))

# What the hands do. Only the parts from the torso upwards are taken from these, so legs may run on meanwhile. HandR turns
# what is held: a blade leads with its edge, from over the shoulder down to the front, where it is when the blow hits.
raised = {"Torso": (-8, 24, 0), "Head": (0, -26, 0), "HandR": (12, 117, 95)} | arms((-20, -150), (34, 62), (-40, -50))
struck = {"Torso": (16, -26, 0), "Head": (-10, 24, 0), "HandR": (0, 107, 86)} | arms((35, -75), (40, 6), (-50, -12))
lowered = {"Torso": (20, -34, 0), "Head": (-13, 30, 0), "HandR": (-6, 129, 77)} | arms((40, -58), (40, 2), (-50, -10))
attack = through((0, rest), (0.24, raised), (0.32, raised), (0.6, struck), (0.74, lowered), (1, rest))

# The shot leaves a tenth of a second after the start.
aiming = {"Torso": (0, -14, 0), "Head": (0, 13, 0), "HandR": (76, 0, 0)} | arms(10, 34, -30) | {"ArmR": (-90, 14, 0), "ForearmR": (0, 0, 0)}
recoiling = aiming | {"Torso": (-7, -10, 0), "Head": (4, 9, 0), "ArmR": (-108, 10, 0), "ForearmR": (-16, 0, 0), "HandR": (97, 0, 0)}
shoot = through((0, rest), (0.14, aiming), (0.22, aiming), (0.34, recoiling), (0.58, aiming), (0.78, aiming), (1, rest))


def push(t):
    """Both hands before the belly, on the bar of the paint roller."""
    a = wave(t)
    return {"Torso": (12 + a, 0, 0), "Head": (-9 - a, 0, 0), "Windup": (0, 0, 180 * t)} | arms(-48 - 2 * a, 8, -45)


movements = (("Idle", 2.4, 16, idle), ("Run", 0.46, 16, run), ("Jump", 0.4, 10, jump), ("Fall", 0.6, 12, fall),
             ("HeroLanding", 0.9, 22, landing), ("Death", 1.0, 22, death), ("Climb", 0.8, 12, climb), ("Fly", 1.6, 12, fly),
             ("Attack", 0.5, 20, attack), ("Shoot", 0.5, 25, shoot), ("Push", 1.2, 8, push), ("Sit", 3.0, 12, sit), ("Wave", 1.6, 16, greet),
             ("Dance", 1.0, 20, dance))


def clip(name, seconds, steps, pose):
    poses = [pose(i / steps) for i in range(steps + 1)]
    moves = {}
    for part in parts:
        turns, last = [], None
        for p in poses:
            q = quaternion(*p.get(part, (0, 0, 0)))
            if last and sum(a * b for a, b in zip(q, last)) < 0:
                q = tuple(-v for v in q)
            turns.append(tuple(round(v, 5) for v in q))
            last = q
        moves[part] = {"rotation": turns}
    at = [p.get("at", (0, 0, 0)) for p in poses]
    moves["Hips"]["translation"] = [(round(x, 5), round(hips_height + y, 5), round(z, 5)) for x, y, z in at]
    flatter = [p.get("squash", 0.0) for p in poses]
    moves["Hips"]["scale"] = [(round(1 + s / 2, 5), round(1 - s, 5), round(1 + s / 2, 5)) for s in flatter]
    return name, [round(seconds * i / steps, 5) for i in range(steps + 1)], moves


if __name__ == "__main__":
    write(out, root, colours, [clip(*m) for m in movements], crease=80)
    for name, colour in colours.items():
        material = {"shader": "Toon/Lit", "values": {"_BaseColor": colour.upper(), "_Gloss": 0.15 if name in ("Skin", "Hair") else 0.3}}
        (out.parent / "materials" / f"{name.lower()}.material.json").write_text(json.dumps(material) + "\n")
    print(out.name, out.stat().st_size // 1024, "KB")
