"""The one key that all fields are made of: 40 triangles, a base of 1 x 1 m, tapered, with a soft rim and no underside."""
import math
import pathlib

from glb import Node, write

out = pathlib.Path(__file__).resolve().parents[2] / "content" / "models" / "keycap.glb"

height = 0.55
# Height, half width and how much the corners are cut, from the base to the top face.
rings = ((0.0, 0.5, 0.11), (height - 0.09, 0.42, 0.13), (height, 0.37, 0.12))
dish = 0.015  # the top's middle lies this much lower


class Exact:
    """Corners with chosen normals: straight sides shade flat, cut corners and the rim shade round."""

    def __init__(self):
        self.parts = {"Top": ([], [], []), "Side": ([], [], [])}

    def corners(self, crease):
        return self.parts

    def face(self, material, *corners):
        positions, normals, indices = self.parts[material]
        first = len(positions)
        for position, normal in corners:
            size = math.sqrt(sum(v * v for v in normal))
            positions.append(position)
            normals.append(tuple(v / size for v in normal))
        for i in range(1, len(corners) - 1):
            indices.extend((first, first + i, first + i + 1))


def outline(ring):
    """Eight points, counter-clockwise from above, each with the straight side it ends or begins."""
    y, half, cut = ring
    short = half - cut
    points = []
    for x, z in ((0, 1), (1, 0), (0, -1), (-1, 0)):  # the side's way out
        along = (z, -x)
        for way in (-1, 1):
            points.append(((x * half + along[0] * short * way, y, z * half + along[1] * short * way), (x, 0.12, z)))
    return points


mesh = Exact()
up = (0, 1, 0)
base, rim, top = (outline(ring) for ring in rings)
for i in range(8):
    j = (i + 1) % 8
    mesh.face("Side", base[i], base[j], rim[j], rim[i])
    mesh.face("Side", rim[i], rim[j], (top[j][0], up), (top[i][0], up))
    mesh.face("Top", (top[i][0], up), (top[j][0], up), ((0, height - dish, 0), up))

if __name__ == "__main__":
    write(out, Node("Keycap", mesh), {"Top": "#bfeee0", "Side": "#93d6c4"})
    print(out.name, out.stat().st_size, "bytes")
