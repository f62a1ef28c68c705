"""Builds meshes out of round, toy-like pieces: metres, y up, the front towards +z, faces counter-clockwise."""
import math


class Mesh:
    """Points shared by triangles, each triangle with the name of its material."""

    def __init__(self, points=(), faces=()):
        self.points = list(points)
        self.faces = list(faces)  # (a, b, c, material)

    def add(self, other):
        first = len(self.points)
        self.points += other.points
        self.faces += [(a + first, b + first, c + first, m) for a, b, c, m in other.faces]
        return self

    def warp(self, change):
        self.points = [change(*p) for p in self.points]
        return self

    def scale(self, x, y=None, z=None):
        y, z = (x if y is None else y), (x if z is None else z)
        self.warp(lambda a, b, c: (a * x, b * y, c * z))
        if x * y * z < 0:
            self.faces = [(a, c, b, m) for a, b, c, m in self.faces]
        return self

    def move(self, x=0.0, y=0.0, z=0.0):
        return self.warp(lambda a, b, c: (a + x, b + y, c + z))

    def turn(self, x=0.0, y=0.0, z=0.0):
        """Degrees, about z first, then x, then y."""
        for degrees, i, j in ((z, 0, 1), (x, 1, 2), (y, 2, 0)):
            if degrees:
                c, s = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))

                def spin(*p, i=i, j=j, c=c, s=s):
                    q = list(p)
                    q[i], q[j] = p[i] * c - p[j] * s, p[i] * s + p[j] * c
                    return tuple(q)

                self.warp(spin)
        return self

    def copy(self):
        return Mesh(self.points, self.faces)

    def paint(self, material):
        self.faces = [(a, b, c, material) for a, b, c, _ in self.faces]
        return self

    def corners(self, crease=50.0):
        """Per material: positions, normals and indices, smooth where faces meet at less than the crease."""
        weld, same = {}, []
        for p in self.points:
            key = tuple(round(v, 5) for v in p)
            same.append(weld.setdefault(key, len(weld)))
        faces = []
        around = {}
        for a, b, c, material in self.faces:
            pa, pb, pc = self.points[a], self.points[b], self.points[c]
            normal = cross(minus(pb, pa), minus(pc, pa))
            size = length(normal)
            if size < 1e-12:
                continue
            unit = times(normal, 1 / size)
            index = len(faces)
            faces.append(((a, b, c), unit, material))
            for i, (p, q, r) in zip((a, b, c), ((pa, pb, pc), (pb, pc, pa), (pc, pa, pb))):
                u, v = minus(q, p), minus(r, p)
                angle = math.acos(max(-1, min(1, dot(u, v) / (length(u) * length(v)))))
                around.setdefault(same[i], []).append((index, angle))
        limit = math.cos(math.radians(crease))
        parts = {}
        for corner, unit, material in faces:
            positions, normals, indices, known = parts.setdefault(material, ([], [], [], {}))
            for i in corner:
                total = (0.0, 0.0, 0.0)
                for other, angle in around[same[i]]:
                    if dot(faces[other][1], unit) >= limit:
                        total = plus(total, times(faces[other][1], angle))
                normal = times(total, 1 / length(total))
                key = (same[i], *(round(v, 3) for v in normal))
                if key not in known:
                    known[key] = len(positions)
                    positions.append(self.points[i])
                    normals.append(normal)
                indices.append(known[key])
        return {material: part[:3] for material, part in parts.items()}


def minus(a, b):
    return a[0] - b[0], a[1] - b[1], a[2] - b[2]


def plus(a, b):
    return a[0] + b[0], a[1] + b[1], a[2] + b[2]


def times(a, f):
    return a[0] * f, a[1] * f, a[2] * f


def dot(a, b):
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]


def cross(a, b):
    return a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]


def length(a):
    return math.sqrt(dot(a, a))


def loft(rings, material, closed=False):
    """Skin over rings of equal point counts, each counter-clockwise seen from the side it goes to. A ring of one
    point is a tip; closed joins the last ring to the first."""
    mesh = Mesh()
    starts = []
    for ring in rings:
        starts.append(len(mesh.points))
        mesh.points += ring
    pairs = list(zip(range(len(rings)), range(1, len(rings))))
    if closed:
        pairs.append((len(rings) - 1, 0))
    for lower, upper in pairs:
        n, m = len(rings[lower]), len(rings[upper])
        a, b = starts[lower], starts[upper]
        for i in range(max(n, m)):
            j = (i + 1) % max(n, m)
            if n > 1:
                mesh.faces.append((a + i, a + j, b + (j if m > 1 else 0), material))
            if m > 1:
                mesh.faces.append((a + (i if n > 1 else 0), b + j, b + i, material))
    return mesh


def lathe(profile, material, segments=20):
    """Turns (radius, height) points, from the bottom up, about the y axis."""
    rings = []
    for radius, y in profile:
        if radius < 1e-6:
            rings.append([(0.0, y, 0.0)])
        else:
            steps = (2 * math.pi * i / segments for i in range(segments))
            rings.append([(radius * math.sin(t), y, radius * math.cos(t)) for t in steps])
    return loft(rings, material)


def ball(rx, ry, rz, material, segments=20, rings=12):
    profile = [(math.sin(math.pi * i / rings), -math.cos(math.pi * i / rings)) for i in range(rings + 1)]
    return lathe(profile, material, segments).scale(rx, ry, rz)


def limb(top, bottom, reach, material, segments=14, rings=4):
    """A soft stick from the origin down to -reach, with round ends of the given radii about both points."""
    profile = []
    for i in range(rings + 1):
        t = math.pi / 2 * i / rings
        profile.append((bottom * math.sin(t), -reach - bottom * math.cos(t)))
    for i in range(rings + 1):
        t = math.pi / 2 * i / rings
        profile.append((top * math.cos(t), top * math.sin(t)))
    return lathe(profile, material, segments)


def tube(path, radius, material, segments=10, closed=False, flat=1.0):
    """A round bar along points; its ends are round too. flat squeezes it along z."""
    rings = []
    n = len(path)
    side = None
    for i, p in enumerate(path):
        before = path[(i - 1) % n] if closed or i else p
        after = path[(i + 1) % n] if closed or i < n - 1 else p
        along = minus(after, before)
        along = times(along, 1 / length(along))
        if side is None:
            side = cross((0, 0, 1) if abs(along[2]) < 0.9 else (0, 1, 0), along)
        side = minus(side, times(along, dot(side, along)))  # carried on, so that the bar is not wrung
        side = times(side, 1 / length(side))
        up = cross(along, side)
        r = radius(i / (n - 1)) if callable(radius) else radius
        ring = []
        for k in range(segments):
            t = 2 * math.pi * k / segments
            ring.append(plus(p, plus(times(side, r * math.cos(t)), times(up, r * flat * math.sin(t)))))
        if not closed and i == 0:
            for k in (0, 1):
                c, s = (1, 0) if k == 0 else (0.7, 0.7)
                middle = minus(p, times(along, r * c))
                rings.append([middle] if k == 0 else [plus(middle, times(minus(q, p), s)) for q in ring])
        rings.append(ring)
        if not closed and i == n - 1:
            for c, s in ((0.7, 0.7), (1, 0)):
                middle = plus(p, times(along, r * c))
                rings.append([plus(middle, times(minus(q, p), s)) for q in ring] if s else [middle])
    return loft(rings, material, closed)


def block(width, height, depth, radius, material, steps=3):
    """A box about the origin with rounded edges."""
    mesh = Mesh()
    half = (width / 2, height / 2, depth / 2)
    inner = [h - radius for h in half]
    # Each side is a grid whose outer steps bend around the edges.
    bend = [math.tan(math.pi / 4 * i / steps) for i in range(steps + 1)]

    def lines(axis):
        far = [(inner[axis], b) for b in bend]
        return [(-place, -b) for place, b in reversed(far)] + far

    for axis in range(3):
        u, v = (axis + 1) % 3, (axis + 2) % 3
        for sign in (1, -1):
            first = len(mesh.points)
            us, vs = lines(u), lines(v)
            for pv, bv in vs:
                for pu, bu in us:
                    out = [0.0] * 3
                    out[axis], out[u], out[v] = sign, bu, bv
                    size = length(out)
                    p = [0.0] * 3
                    p[axis] = sign * inner[axis] + radius * out[axis] / size
                    p[u] = pu + radius * out[u] / size
                    p[v] = pv + radius * out[v] / size
                    mesh.points.append(tuple(p))
            n = len(us)
            for j in range(len(vs) - 1):
                for i in range(n - 1):
                    a = first + j * n + i
                    quad = (a, a + 1, a + n + 1, a + n)
                    if sign < 0:
                        quad = quad[::-1]
                    mesh.faces.append((quad[0], quad[1], quad[2], material))
                    mesh.faces.append((quad[0], quad[2], quad[3], material))
    return mesh


def slab(outline, depth, material, bevel=0.0, centre=(0.0, 0.0)):
    """A flat piece in the xy plane from a counter-clockwise outline that its centre sees whole."""
    cx, cy = centre

    def ring(shrink, z):
        return [(x - (x - cx) * shrink, y - (y - cy) * shrink, z) for x, y in outline]

    size = max(math.hypot(x - cx, y - cy) for x, y in outline)
    s = bevel / size if size else 0
    half = depth / 2
    rings = [[(cx, cy, -half)], ring(s, -half)]
    if bevel:
        rings += [ring(s * 0.3, -half + bevel * 0.3), ring(0, -half + bevel), ring(0, half - bevel),
                  ring(s * 0.3, half - bevel * 0.3)]
    rings += [ring(s, half), [(cx, cy, half)]]
    return loft(rings, material)
