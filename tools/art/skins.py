"""The skins of the shop: the runner's body with other heads, colours and things to wear, and their pictures.

    skins.py [NAME ...]    only these, else all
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


def dressed(node, head, colours):
    mesh = head().move(y=figure.head_up) if node.name == "Head" else node.mesh
    mesh = painted(mesh.copy(), colours) if mesh else None
    return Node(node.name, mesh, node.at, node.turn, [dressed(child, head, colours) for child in node.children])
def dressed(look):
    """Swaps the figure's colours for those of the skin."""

    def tint(colours):
        result = colours.copy()
        for part, tone in look.items():
            result[np.abs(colours - colour(own[part])).max(-1) < 0.004] = colour(tone)
        return result

    return tint
