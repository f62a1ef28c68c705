"""Dresses the figure anew: materials, template and picture of each skin. Needs python3-numpy.

    skins.py [NAME ...]    only these, else all
"""
import json
import sys

import numpy as np

from figure import colours as own
from stage import Stage, colour, content, placed

skins = {
    "nova": {"Shirt": "#3fc7c0", "Trousers": "#4a4f8f", "Shoes": "#ffe58a", "Hair": "#b78df2"},
    "sunny": {"Shirt": "#ffc83d", "Trousers": "#ff8fc8", "Shoes": "#ffffff", "Hair": "#ff9d5c"},
}
gloss = {"Hair": 0.15}


def dressed(look):
    """Swaps the figure's colours for those of the skin."""

    def tint(colours):
        result = colours.copy()
        for part, tone in look.items():
            result[np.abs(colours - colour(own[part])).max(-1) < 0.004] = colour(tone)
        return result

    return tint


def make(name, look):
    for part, tone in look.items():
        material = {"shader": "Toon/Lit", "values": {"_BaseColor": tone.upper(), "_Gloss": gloss.get(part, 0.3)}}
        (content / "characters" / "skins" / f"{name}_{part.lower()}.material.json").write_text(json.dumps(material) + "\n")
    stage = Stage((0.5, 1.15, 2.5), (0.0, 1.02, 0), 32, sun=(-0.35, 0.6, 0.9))
    stage.model("figure", placed((0, 0, 0), 8), "Idle", 0.3, dressed(look))
    stage.render(content / "images" / f"skin_{name}.png", 256, 256, 3, clear=True)


if __name__ == "__main__":
    for chosen in sys.argv[1:] or skins:
        make(chosen, skins[chosen])
