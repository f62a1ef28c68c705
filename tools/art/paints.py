"""Draws the inks of the painting game, their patterns, and the frames of its keycaps."""
import pathlib

import pictures
from pictures import circle, coral, cream, icon, ink, line, path, rect, render, shine, star, white

pictures.images = pathlib.Path(__file__).resolve().parents[2] / "content" / "paint" / "images"
pictures.images.mkdir(exist_ok=True)

plain = {"mint": "#7fe3c0", "sky": "#5fb8ff", "coral": "#ff7a6b", "lemon": "#ffd84d", "lilac": "#b58cff", "lime": "#a4e05a"}
heart = "M0 30C-24 12 -32 2 -32 -10C-32 -22 -24 -27 -16 -27C-9 -27 -3 -22 0 -16C3 -22 9 -27 16 -27C24 -27 32 -22 32 -10C32 2 24 12 0 30Z"


def tiles(body):
    """The same motif in the middle and, cut, in the corners."""
    return "".join(f'<g transform="translate({x} {y})">{body}</g>' for x, y in ((64, 64), (0, 0), (128, 0), (0, 128), (128, 128)))


def bands(colours):
    width = 128 / len(colours)
    return "".join(rect(0, i * width, 128, width + 1, 0, colour) for i, colour in enumerate(colours))


patterned = {
    "bubble": ("#ff9fd0", tiles(circle(0, 0, 22, "#ffe3f2"))),
    "candy": ("#ff5f7d", "".join(path(f"M{x} 0H{x + 32}L{x - 96} 128H{x - 128}Z", white) for x in range(0, 320, 64))),
    "love": ("#ffd0dc", tiles(path(heart, "#ff5a7d"))),
    "night": ("#4a4fb8", tiles(path(star(0, 0, 30), "#ffe16b"))),
    "waffle": ("#ffbe55", line("M32 0V128M96 0V128M0 32H128M0 96H128", "#fff0c2", 18)),
    "rainbow": ("#ff8a5c", bands(("#ff6b6b", "#ffb04d", "#ffe45c", "#7be08a", "#5fb8ff", "#b58cff"))),
}


def pattern_of(name):
    colour, motif = patterned[name]
    return rect(0, 0, 128, 128, 0, colour) + motif


def bucket(name, paint):
    """The paint runs over the rim."""
    run = "M24 42C24 30 104 30 104 42V58C104 66 94 66 94 58V54C94 48 86 48 86 54V74C86 84 74 84 74 74V58C74 51 64 51 64 58V64C64 71 54 71 54 64V56C54 50 46 50 46 56V60C46 68 24 68 24 58Z"
    body = path("M24 42H104L96 104C95 112 33 112 32 104Z", cream)
    clip = f'<defs><clipPath id="run"><path d="{run}"/></clipPath></defs><g clip-path="url(#run)">{paint}</g>'
    handle = "M26 44C26 4 102 4 102 44"
    icon(name, line(handle, ink, 20) + line(handle, "#aab0c6", 8) + body, clip + f'<ellipse cx="64" cy="41" rx="33" ry="6" fill="{ink}" opacity=".12"/>' + shine("M40 78L42 94"))


for name, colour in plain.items():
    bucket(f"ink_{name}", rect(0, 0, 128, 128, 0, colour))
for name in patterned:
    bucket(f"ink_{name}", pattern_of(name))
    render(f"pattern_{name}", pattern_of(name), spread=False)

ranks = {"common": "#cfd6ea", "uncommon": "#9be3b4", "rare": "#7fbcff", "epic": "#b893ff", "legend": "#ffc94d", "mythic": "#ff7f8f",
         "exotic": "#ff9df0", "divine": "#8ff4ff"}
for name, colour in ranks.items():
    render(f"rank_{name}", rect(3, 3, 154, 154, 30, ink) + rect(10, 10, 140, 140, 24, colour) + rect(20, 20, 120, 120, 17, white, 'opacity=".45"'), 160)

banana = "M30 22C24 60 44 104 96 104C108 104 112 96 102 92C70 82 52 58 46 20C44 12 32 12 30 22Z"
icon("banana", path(banana, "#ffdf5a"), path("M30 22C29 14 44 11 46 20L47 27L30 30Z", "#8a6a4a") + line("M42 44C50 70 68 88 90 96", "#f0b93a", 5))
icon("lightning", path("M74 12L26 74H58L48 116L102 50H68Z", "#ffd84d"), path("M74 12L26 74H58L64 50Z", "#fff0a6", 'opacity=".8"'))
icon("duck", path("M20 72C30 84 44 80 50 70C60 60 96 60 112 54C116 92 96 110 64 110C34 110 20 94 20 72Z", "#ffdc55") + circle(48, 44, 28, "#ffdc55")
     + path("M22 44L6 52L22 60Z", "#ff9a3d"), circle(40, 38, 5, ink) + path("M62 82C72 92 90 88 96 76", "none", 'stroke="#f0b93a" stroke-width="6" stroke-linecap="round"'))
icon("crown", path("M18 36L42 58L64 22L86 58L110 36L100 102H28Z", "#ffc83d"), rect(28, 88, 72, 14, 4, "#f59e2e") + circle(64, 72, 9, "#ff7f8f")
     + circle(42, 76, 6, "#8ccbf7") + circle(86, 76, 6, "#8ccbf7"))

icon("worker", path("M24 116C24 92 44 84 64 84S104 92 104 116Z", "#5fb8ff") + circle(64, 58, 30, "#ffd0a8") + path("M30 50C30 10 98 10 98 50L112 56C114 62 108 64 102 62H30Z", coral),
     circle(54, 66, 4, ink) + circle(76, 66, 4, ink) + line("M56 76C60 80 70 80 74 76", ink, 4))
bow = "M98 35H114V64H64V84"
icon("roller", line(bow, ink, 20) + line(bow, "#aab0c6", 8) + rect(14, 18, 84, 34, 10, "#7fe3c0") + rect(54, 80, 20, 40, 9, coral), rect(14, 38, 84, 14, 7, "#3fc79a", 'opacity=".5"') + shine("M28 28H70", 5))
icon("keycap", path("M34 22H94L112 96C112 108 104 112 96 112H32C24 112 16 108 16 96Z", "#e4e8f6") + rect(32, 18, 64, 62, 14, white),
     path("M52 64L64 32L76 64M57 54H71", "none", f'stroke="{ink}" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"'))

# A button like the others, but lit: its tab is open.
render("tab_selected", rect(2, 2, 92, 92, 28, "#e0a52c") + rect(2, 2, 92, 80, 28, "#ffe9a8") + rect(7, 6, 82, 71, 23, "#ffd766"), 96)
