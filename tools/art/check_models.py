"""Checks the models: unit normals that agree with the faces, sound indices, clips that loop. Needs python3-numpy."""
import pathlib
import sys

import numpy as np

from preview import load, read, triangles

loops = {"Idle", "Run", "Fall", "Climb", "Fly", "Sit", "Wave", "Dance"}
faults = 0
for path in sorted((pathlib.Path(__file__).resolve().parents[2] / "content" / "models").glob("*.glb")):
    document, data = load(path)
    said = []
    for mesh in document["meshes"]:
        for part in mesh["primitives"]:
            points = read(document, data, part["attributes"]["POSITION"]).astype(float)
            normals = read(document, data, part["attributes"]["NORMAL"]).astype(float)
            faces = read(document, data, part["indices"]).reshape(-1, 3)
            if faces.max() >= len(points) or len(points) != len(normals):
                said.append(f"{mesh['name']}: index past the end")
                continue
            if np.abs(np.linalg.norm(normals, axis=1) - 1).max() > 1e-3:
                said.append(f"{mesh['name']}: normals not of length 1")
            p = points[faces]
            flat = np.cross(p[:, 1] - p[:, 0], p[:, 2] - p[:, 0])
            away = (flat * normals[faces].sum(1)).sum(1) < 0
            if away.sum() > len(faces) * 0.01:
                said.append(f"{mesh['name']}: {away.sum()} of {len(faces)} faces turned inwards")
    for clip in document.get("animations", []):
        for channel in clip["channels"]:
            track = read(document, data, clip["samplers"][channel["sampler"]]["output"])
            first, last = track[0], track[-1]
            gap = min(np.abs(first - last).max(), np.abs(first + last).max() if track.shape[1] == 4 else 9)
            node = document["nodes"][channel["target"]["node"]]["name"]
            if clip["name"] in loops and gap > 2e-3 and node != "Windup":
                said.append(f"{clip['name']}: {node} jumps by {gap:.3f} where the loop closes")
    every = np.concatenate([p.reshape(-1, 3) for p, _, _ in triangles(document, data, "", 0)])
    count = sum(len(p) for p, _, _ in triangles(document, data, "", 0))
    size = every.max(0) - every.min(0)
    print(f"{path.name:18} {path.stat().st_size / 1000:6.1f} KB {count:5} triangles  {size[0]:.2f} x {size[1]:.2f} x {size[2]:.2f} m"
          f"  from y {every[:, 1].min():+.3f}  {', '.join(m['name'] for m in document['materials'])}")
    for line in said:
        print("   fault:", line)
    faults += len(said)
sys.exit(1 if faults else 0)
