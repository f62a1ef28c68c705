"""The owl that turns round to catch players who still move: its head and its body. Needs python3-numpy."""
import pathlib

from glb import Node, write
from shapes import ball, lathe, tube

models = pathlib.Path(__file__).resolve().parents[2] / "content" / "models"
lilac, deep, cream, gold, white, ink, coral = (f"Painted:{c}" for c in ("#c3abf5", "#9877df", "#fff4df", "#ffc83d", "#ffffff", "#2c2f57", "#ff8a7c"))


def owl_body():
    """3 m high; the head sits on its top."""
    mesh = lathe([(0, 0), (0.85, 0), (1.15, 0.35), (1.25, 1.1), (1.1, 2.0), (0.75, 2.8), (0.4, 3.0), (0, 3.0)], lilac, 30)
    mesh.add(ball(0.85, 1.1, 0.5, cream, 24, 16).move(0, 1.25, 0.86))
    for side in (-1, 1):
        mesh.add(ball(0.28, 0.95, 0.6, deep, 18, 14).turn(z=side * 9).move(side * 1.2, 1.45, 0))
        mesh.add(ball(0.34, 0.16, 0.45, gold, 14, 10).move(side * 0.45, 0.08, 0.95))
    for i in range(3):
        for k in range(3 - i % 2):
            mesh.add(ball(0.14, 0.1, 0.05, coral, 10, 8).move((k - (2 - i % 2) / 2) * 0.42, 1.75 - i * 0.38, 1.31 - abs(i - 1) * 0.04))
    return mesh


def owl_head():
    """Looks along +z; its neck is at the origin."""
    mesh = ball(1.15, 0.92, 1.0, lilac, 30, 20).move(0, 0.7, 0)
    for side in (-1, 1):
        mesh.add(tube([(side * 0.6, 1.25, 0), (side * 0.85, 1.6, 0), (side * 1.0, 1.95, 0)], lambda t: 0.3 * (1 - 0.85 * t), deep, 12))
        mesh.add(ball(0.46, 0.46, 0.16, white, 22, 14).move(side * 0.45, 0.8, 0.86))
        mesh.add(ball(0.24, 0.27, 0.1, ink, 16, 12).move(side * 0.42, 0.8, 1.0))
        mesh.add(ball(0.08, 0.08, 0.05, white, 10, 8).move(side * 0.42 + 0.08, 0.9, 1.08))
    return mesh.add(ball(0.13, 0.22, 0.2, gold, 12, 10).move(0, 0.5, 1.05))


for make in (owl_body, owl_head):
    write(models / f"{make.__name__}.glb", Node(make.__name__.capitalize(), make()), {"Painted": "#ffffff"}, crease=50)
