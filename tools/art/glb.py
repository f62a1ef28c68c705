"""Writes models as binary glTF 2.0."""
import json
import math
import struct


class Node:
    def __init__(self, name, mesh=None, at=(0, 0, 0), turn=(0, 0, 0), children=()):
        self.name, self.mesh, self.at, self.turn, self.children = name, mesh, at, turn, list(children)


def quaternion(x, y, z):
    """Of angles in degrees, applied about z, then x, then y."""
    a, b, c = (math.radians(v) / 2 for v in (x, y, z))
    qx, qy, qz = (math.sin(a), 0, 0, math.cos(a)), (0, math.sin(b), 0, math.cos(b)), (0, 0, math.sin(c), math.cos(c))
    return product(product(qy, qx), qz)


def product(a, b):
    ax, ay, az, aw = a
    bx, by, bz, bw = b
    return (aw * bx + ax * bw + ay * bz - az * by, aw * by - ax * bz + ay * bw + az * bx,
            aw * bz + ax * by - ay * bx + az * bw, aw * bw - ax * bx - ay * by - az * bz)


def linear(colour):
    """'#rrggbb' as the linear factors that glTF wants."""
    values = (int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5))
    return [round(v / 12.92 if v <= 0.04045 else ((v + 0.055) / 1.055) ** 2.4, 4) for v in values] + [1.0]


def write(path, root, colours, clips=(), crease=50.0, roughness=0.6, picture=0):
    """colours: material name -> '#rrggbb'. Faces of "Face:#ff9d94" belong to the material Face and have a colour of
    their own, which the material's is multiplied with. clips: (name, times, {node: {"rotation" | "translation" | "scale":
    a value for each time}}). picture: how many metres a picture takes that lies on it, seen from above."""
    data = bytearray()
    views, accessors, meshes, nodes, materials, animations = [], [], [], [], [], []
    names, shared, order = {}, {}, []

    def store(values, kind, code, target=None, bounds=False):
        width = {"SCALAR": 1, "VEC2": 2, "VEC3": 3, "VEC4": 4}[kind]
        flat = [v for value in values for v in value] if width > 1 else list(values)
        packed = struct.pack(f"<{len(flat)}{code}", *flat)
        key = (kind, code, packed)
        if key in shared:
            return shared[key]
        while len(data) % 4:
            data.append(0)
        view = {"buffer": 0, "byteOffset": len(data), "byteLength": len(packed)}
        if target:
            view["target"] = target
        data.extend(packed)
        views.append(view)
        accessor = {"bufferView": len(views) - 1, "componentType": {"f": 5126, "H": 5123}[code],
                    "count": len(flat) // width, "type": kind}
        if bounds:
            columns = [struct.unpack(f"<{len(flat)}{code}", packed)[i::width] for i in range(width)]
            accessor["min"], accessor["max"] = [min(c) for c in columns], [max(c) for c in columns]
        accessors.append(accessor)
        shared[key] = len(accessors) - 1
        return shared[key]

    def material(name):
        if name not in order:
            order.append(name)
            materials.append({"name": name, "pbrMetallicRoughness": {
                "baseColorFactor": linear(colours[name]), "metallicFactor": 0.0, "roughnessFactor": roughness}})
        return order.index(name)

    for name in colours:
        material(name)

    def place(node):
        entry = {"name": node.name}
        index = len(nodes)
        nodes.append(entry)
        names[node.name] = index
        if any(node.at):
            entry["translation"] = [round(v, 5) for v in node.at]
        if any(node.turn):
            entry["rotation"] = [round(v, 6) for v in quaternion(*node.turn)]
        if node.mesh:
            primitives, parts = [], {}
            for name, (positions, normals, indices) in node.mesh.corners(crease).items():
                name, _, colour = name.partition(":")
                part = parts.setdefault(name, ([], [], [], []))
                part[3].extend(i + len(part[0]) for i in indices)
                part[0].extend(positions)
                part[1].extend(normals)
                part[2].extend([[round(v * 65535) for v in linear(colour or "#ffffff")]] * len(positions))
            for name, (positions, normals, painted, indices) in parts.items():
                attributes = {"POSITION": store(positions, "VEC3", "f", 34962, True),
                              "NORMAL": store(normals, "VEC3", "f", 34962)}
                if picture:
                    attributes["TEXCOORD_0"] = store([(0.5 - x / picture, 0.5 - z / picture) for x, _, z in positions], "VEC2", "f", 34962)
                if any(min(colour) < 65535 for colour in painted):
                    attributes["COLOR_0"] = store(painted, "VEC4", "H", 34962)
                    accessors[attributes["COLOR_0"]]["normalized"] = True
                primitives.append({"attributes": attributes, "indices": store(indices, "SCALAR", "H", 34963),
                                   "material": material(name)})
            known = [m["primitives"] for m in meshes]
            if primitives not in known:
                known.append(primitives)
                meshes.append({"name": node.name, "primitives": primitives})
            entry["mesh"] = known.index(primitives)
        children = [place(child) for child in node.children]
        if children:
            entry["children"] = children
        return index

    place(root)
    for name, times, moves in clips:
        samplers, channels = [], []
        for node, tracks in moves.items():
            for path_name, values in tracks.items():
                kind = "VEC4" if path_name == "rotation" else "VEC3"
                still = all(max(abs(a - b) for a, b in zip(value, values[0])) < 1e-4 for value in values)
                when, what = ((0.0,), values[:1]) if still else (times, values)
                samplers.append({"input": store(when, "SCALAR", "f", bounds=True), "output": store(what, kind, "f")})
                channels.append({"sampler": len(samplers) - 1, "target": {"node": names[node], "path": path_name}})
        animations.append({"name": name, "samplers": samplers, "channels": channels})
    while len(data) % 4:
        data.append(0)
    document = {"asset": {"version": "2.0", "generator": "Keyfield art tools"}, "scene": 0, "scenes": [{"nodes": [0]}],
                "nodes": nodes, "meshes": meshes, "materials": materials, "accessors": accessors,
                "bufferViews": views, "buffers": [{"byteLength": len(data)}]}
    if animations:
        document["animations"] = animations
    text = json.dumps(document, separators=(",", ":")).encode()
    text += b" " * (-len(text) % 4)
    with open(path, "wb") as file:
        file.write(struct.pack("<III", 0x46546C67, 2, 28 + len(text) + len(data)))
        file.write(struct.pack("<II", len(text), 0x4E4F534A) + text)
        file.write(struct.pack("<II", len(data), 0x004E4942) + data)
