"""Draws icons, frames, particles and the letters of the keys. Needs librsvg2-bin, python3-numpy and python3-fonttools.

Each icon is a few shapes in a field of 128 x 128; all of them together get one thick outline.
"""
import json
import math
import pathlib
import subprocess

from fontTools.pens.boundsPen import BoundsPen
from fontTools.pens.svgPathPen import SVGPathPen
from fontTools.ttLib import TTFont

from png import bleed, load, save

content = pathlib.Path(__file__).resolve().parents[2] / "content"
images = content / "images"

ink = "#2c2f57"
mint, sky, lilac, peach, lemon, coral, cream = "#8fe3c8", "#8ccbf7", "#c3abf5", "#ffc29a", "#ffe58a", "#ff8a7c", "#fff4df"
gold, amber, white, grey = "#ffc83d", "#f59e2e", "#ffffff", "#c9cede"


def render(name, body, width=128, height=None, spread=True):
    height = height or width
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}">{body}</svg>'
    raw = subprocess.run(["rsvg-convert"], input=svg.encode(), capture_output=True, check=True).stdout
    picture = load(raw)
    save(images / f"{name}.png", bleed(picture) if spread else picture)


def path(d, fill, more=""):
    return f'<path d="{d}" fill="{fill}" {more}/>'


def circle(x, y, r, fill, more=""):
    return f'<circle cx="{x}" cy="{y}" r="{r}" fill="{fill}" {more}/>'


def rect(x, y, w, h, r, fill, more=""):
    return f'<rect x="{x}" y="{y}" width="{w}" height="{h}" rx="{r}" fill="{fill}" {more}/>'


def line(d, colour, width, more=""):
    return f'<path d="{d}" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round" {more}/>'


def star(x, y, r, inner=0.52, points=5):
    corners = []
    for i in range(points * 2):
        t, s = math.pi * i / points, r if i % 2 == 0 else r * inner
        corners.append(f"{x + s * math.sin(t):.1f} {y - s * math.cos(t):.1f}")
    return "M" + "L".join(corners) + "Z"


def icon(name, shapes, details="", edge=13):
    around = f'<g stroke="{ink}" stroke-width="{edge}" stroke-linejoin="round" stroke-linecap="round">{shapes}</g>'
    # Lines already have a width, which grows by the edge.
    render(name, around + shapes + details)


def sign(name, d, width, colour=white):
    """An icon that is one thick line."""
    render(name, line(d, ink, width + 13) + line(d, colour, width))


def shine(d, width=6, opacity=0.75):
    return line(d, white, width, f'opacity="{opacity}"')


def slash():
    return line("M26 26L102 102", ink, 25) + line("M26 26L102 102", coral, 12)


def gear(x, y, r, teeth, depth):
    d = []
    for i in range(teeth):
        for share, s in ((-0.27, r - depth), (-0.17, r), (0.17, r), (0.27, r - depth)):
            t = 2 * math.pi * (i + share) / teeth
            d.append(f"{x + s * math.sin(t):.1f} {y - s * math.cos(t):.1f}")
    return "M" + "L".join(d) + "Z"


def cup_shape(top, colour, dark):
    return (path(f"M38 {top}H90V{top + 26}C90 {top + 46} 78 {top + 56} 64 {top + 56}S38 {top + 46} 38 {top + 26}Z", colour)
            + path(f"M64 {top}H90V{top + 26}C90 {top + 46} 78 {top + 56} 64 {top + 56}Z", dark))


def handles(top, colour):
    d = f"M36 {top + 8}H22C20 {top + 26} 28 {top + 34} 42 {top + 36}M92 {top + 8}H106C108 {top + 26} 100 {top + 34} 86 {top + 36}"
    return line(d, ink, 22) + line(d, colour, 9)


def icons():
    sole = "M16 84H112C114 98 108 102 98 102H26C18 102 14 96 16 84Z"
    icon("shoes", path("M18 44C18 38 24 36 29 40C38 47 46 46 52 38C55 33 60 34 62 38L70 52C78 62 104 60 110 78L112 88H16Z", coral) + path(sole, white),
         path("M18 60C30 66 44 76 46 88H16Z", "#e96a62") + line("M62 58L74 50M70 66L82 58", white, 6) + shine("M30 51C36 54 42 54 47 52", 5))
    base = path("M56 76H72V90H56Z", amber) + rect(40, 88, 48, 18, 7, gold)
    render("cup", handles(22, gold) + f'<g stroke="{ink}" stroke-width="13" stroke-linejoin="round">{cup_shape(20, gold, gold)}{base}</g>'
           + base + cup_shape(20, gold, amber) + shine("M49 30V46"))
    base = path("M56 68H72V82H56Z", amber) + rect(34, 80, 60, 30, 8, lilac)
    render("trophy", handles(14, gold) + f'<g stroke="{ink}" stroke-width="13" stroke-linejoin="round">{cup_shape(12, gold, gold)}{base}</g>'
           + base + cup_shape(12, gold, amber) + path(star(64, 38, 17), white, 'stroke="#fff" stroke-width="3" stroke-linejoin="round"')
           + rect(48, 90, 32, 9, 4, white))
    icon("money", rect(14, 42, 92, 52, 9, "#5fc49c") + rect(22, 30, 92, 52, 9, mint),
         rect(31, 39, 74, 34, 5, "none", 'stroke="#fff" stroke-width="4" opacity=".8"') + circle(68, 56, 13, "#3fa780") + path(star(68, 56, 8), white))
    icon("gem", path("M38 26H90L112 54L64 108L16 54Z", lilac),
         path("M38 26L46 54H16Z", "#dccdfb") + path("M90 26L82 54H112Z", "#a98bea") + path("M38 26H90L82 54H46Z", "#eee4ff")
         + path("M46 54H82L64 108Z", "#c3abf5") + path("M82 54H112L64 108Z", "#9877df") + shine("M34 48L42 36", 5, 0.9))
    icon("coin", circle(64, 64, 44, gold), circle(64, 64, 32, amber) + path(star(64, 65, 23), lemon, f'stroke="{lemon}" stroke-width="5" stroke-linejoin="round"')
         + shine("M32 50C35 42 40 36 47 33"))
    icon("settings", path(gear(64, 64, 48, 8, 13), sky) + circle(64, 64, 36, sky), circle(64, 64, 17, white, f'stroke="{ink}" stroke-width="7"') + shine("M38 54C41 46 46 41 53 38"))
    icon("home", path("M64 18L114 62H98V104H30V62H14Z", cream) + path("M64 18L114 62H14Z", coral),
         path("M53 104V80C53 73 58 69 64 69S75 73 75 80V104Z", sky, f'stroke="{ink}" stroke-width="6"') + shine("M42 50L60 34"))
    icon("globe", circle(64, 64, 46, sky), line("M64 18V110M18 64H110M26 40H102M26 88H102", white, 6, 'opacity=".85"')
         + path("M64 18C40 36 40 92 64 110C88 92 88 36 64 18Z", "none", f'stroke="{white}" stroke-width="6" opacity=".85"') + shine("M30 50C33 42 38 35 45 31"))
    up = "M64 18L100 54H80V84H48V54H28Z"
    icon("jump", path(up, white) + rect(30, 98, 68, 12, 6, mint))
    icon("target", path("M24 34H104L64 94Z", coral), shine("M40 46H72"), 15)  # over whom an attack would hit
    icon("bag", line("M46 34C46 12 82 12 82 34", ink, 22) + line("M46 34C46 12 82 12 82 34", peach, 9) + rect(24, 30, 80, 80, 24, coral),
         rect(36, 68, 56, 32, 10, peach) + line("M36 78H92", ink, 4) + rect(57, 72, 14, 13, 4, gold) + shine("M36 52C38 46 42 42 47 41"))
    icon("poison", path("M64 14C76 40 102 54 102 80A38 34 0 0 1 26 80C26 54 52 40 64 14Z", "#7fd6a4"),
         circle(52, 74, 9, "#b6f2c8") + circle(76, 88, 12, "#b6f2c8") + circle(74, 60, 5, "#b6f2c8"))
    icon("play", path("M42 28L100 64L42 100Z", white), "", 17)
    icon("lock", path("M42 58V44C42 30 51 20 64 20S86 30 86 44V58H74V44C74 37 70 32 64 32S54 37 54 44V58Z", grey) + rect(26, 54, 76, 54, 13, gold),
         circle(64, 76, 8, ink) + rect(60.5, 78, 7, 17, 3, ink) + shine("M38 66V80"))
    icon("video", rect(12, 30, 104, 72, 14, coral), path("M54 48L82 66L54 84Z", white, 'stroke="#fff" stroke-width="7" stroke-linejoin="round"')
         + "".join(rect(x, y, 9, 8, 2.5, cream) for x in (20, 99) for y in (41, 62, 83)))
    sign("close", "M38 38L90 90M90 38L38 90", 18)
    sign("back", "M96 64H36M58 36L30 64L58 92", 17)
    sign("arrow", "M32 64H92M70 36L98 64L70 92", 17)
    sign("check", "M30 68L54 92L100 40", 19, mint)
    sign("plus", "M64 32V96M32 64H96", 20)
    sign("minus", "M32 64H96", 20)
    sign("pause", "M46 38V90M82 38V90", 20)
    icon("star", path(star(64, 68, 50), gold), path("M64 18L76 51L111 53L64 68Z", lemon, 'opacity=".85"') + path("M64 68L111 53L84 75L94 109Z", amber, 'opacity=".6"'))
    icon("star_off", path(star(64, 68, 50), grey))
    heart = "M64 106C30 82 16 66 16 46C16 30 28 22 40 22C51 22 59 28 64 37C69 28 77 22 88 22C100 22 112 30 112 46C112 66 98 82 64 106Z"
    icon("heart", path(heart, coral), shine("M30 50C29 42 33 36 41 35", 8))
    drop = "M64 14C78 40 102 58 102 80C102 99 85 112 64 112S26 99 26 80C26 58 50 40 64 14Z"
    icon("drop", path(drop, sky), path("M64 14C78 40 102 58 102 80C102 99 85 112 64 112Z", coral) + shine("M40 82C41 91 46 97 54 99", 8))
    icon("info", circle(64, 64, 46, sky), circle(64, 42, 8, white) + line("M64 62V88", white, 14))
    icon("gift", rect(22, 56, 84, 52, 8, lilac) + rect(14, 38, 100, 24, 8, "#d6c5fa") + path("M64 38C52 16 28 16 32 30C34 38 50 40 64 38C78 40 94 38 96 30C100 16 76 16 64 38Z", coral),
         rect(54, 38, 20, 70, 0, coral) + line("M22 64H106", ink, 4, 'opacity=".25"') + circle(64, 36, 7, "#e96a62"))
    speaker = path("M16 48H36L62 26V102L36 80H16Z", white)
    waves = "M81 50C87 58 87 70 81 78M99 33C114 51 114 77 99 95"
    render("sound_on", line(waves, ink, 22) + f'<g stroke="{ink}" stroke-width="13" stroke-linejoin="round">{speaker}</g>' + speaker + line(waves, sky, 9))
    icon("sound_off", speaker.replace(white, grey), slash())
    note = "M50 88V34L98 24V78"
    heads = circle(38, 88, 14, "{0}") + circle(86, 78, 14, "{0}")

    def music(colour):
        return line(note, ink, 25) + f'<g stroke="{ink}" stroke-width="13">{heads.format(colour)}</g>' + line(note, colour, 12) + heads.format(colour)

    render("music_on", music(lilac))
    render("music_off", music(grey) + slash())
    shake = "M20 50V78M108 50V78"

    def phone(colour):
        return rect(42, 20, 44, 88, 11, colour)

    render("vibration_on", line(shake, ink, 22) + line(shake, peach, 9) + f'<g stroke="{ink}" stroke-width="13">{phone(white)}</g>' + phone(white)
           + rect(50, 32, 28, 52, 4, peach) + circle(64, 96, 5, ink))
    icon("vibration_off", phone(grey), rect(50, 32, 28, 52, 4, "#aab0c6") + slash())
    fingers = (rect(40, 12, 20, 66, 10, white) + rect(58, 46, 18, 38, 9, white) + rect(74, 50, 17, 36, 8.5, white)
               + rect(89, 57, 15, 30, 7.5, white) + rect(40, 62, 64, 42, 18, white))
    icon("hand", fingers + rect(11, 70, 46, 20, 10, white, 'transform="rotate(50 34 80)"') + rect(46, 100, 54, 17, 7, coral),
         line("M59 62V74M75 64V75M90 67V76", ink, 4) + rect(46, 100, 54, 17, 7, coral), 11)
    knuckles = "".join(rect(19 + 22 * i, 24 + 4 * (i in (0, 3)), 24, 52, 12, white) for i in range(4))
    icon("fist", knuckles + rect(21, 56, 86, 40, 16, white) + rect(34, 98, 60, 17, 7, coral),
         line("M42 38V56M64 36V56M86 38V56", ink, 4) + rect(17, 60, 66, 28, 14, ink) + rect(19, 62, 62, 24, 12, white) + rect(34, 98, 60, 17, 7, coral), 11)
    arcs = "M17 50C46 20 82 20 111 50M37 75C53 60 75 60 91 75"
    render("wifi_off", line(arcs, ink, 24) + circle(64, 101, 15, ink) + line(arcs, grey, 11) + circle(64, 101, 8.5, grey) + slash())


def frames():
    """White, so that the game can tint them. Their borders keep their size when they are stretched."""
    render("panel", rect(2, 2, 92, 92, 30, "#d9dcec") + rect(2, 2, 92, 88, 28, white), 96)
    render("button", rect(2, 2, 92, 92, 28, "#b9bdd4") + rect(2, 2, 92, 80, 28, "#f1f2f8") + rect(7, 6, 82, 71, 23, white), 96)
    for rank, colour, shade in (("normal", "#dcebff", "#a9c4ea"), ("rare", "#e6dbff", "#b9a3ee"), ("legend", "#ffe9ab", "#f0bd56")):
        render(f"rank_{rank}", rect(2, 2, 92, 92, 30, shade) + rect(2, 2, 92, 86, 28, colour), 96)
    render("disc", circle(64, 64, 63, white))
    render("pill", rect(0, 0, 64, 64, 32, white), 64)
    stripes = "".join(path(f"M{x} 0H{x + 48}L{x + 8} 40H{x - 40}Z", ink) for x in range(0, 2000, 96))
    render("stripes", rect(0, 0, 1920, 40, 0, gold) + stripes, 1920, 40, spread=False)  # across the whole screen
    render("focus", rect(6, 6, 84, 84, 26, "none", 'stroke="#fff" stroke-width="9"'), 96)
    hole = "M32 6H64A26 26 0 0 1 90 32V64A26 26 0 0 1 64 90H32A26 26 0 0 1 6 64V32A26 26 0 0 1 32 6Z"
    render("focus_shade", path("M0 0H96V96H0Z" + hole, white, 'fill-rule="evenodd"'), 96)
    render("edge_shade", glow([(0.5, white, 0), (0.78, white, 0.4), (1, white, 1)], "g") + rect(0, 0, 128, 128, 0, "url(#g)"))
    borders = {"panel": [34, 36, 34, 34], "button": [34, 44, 34, 34], "pill": [31, 31, 31, 31],
               **dict.fromkeys(("rank_normal", "rank_rare", "rank_legend"), [34, 38, 34, 34]), "focus": [40, 40, 40, 40], "focus_shade": [40, 40, 40, 40]}  # left, bottom, right, top
    for name, border in borders.items():
        sprite = {"texture": f"images/{name}.png", "border": border, "pixelsPerUnit": 100}
        (images / f"{name}.sprite.json").write_text(json.dumps(sprite) + "\n")
    render("round_button", circle(80, 84, 74, "#b9bdd4") + circle(80, 76, 74, "#f1f2f8") + circle(80, 75, 66, white), 160)


def glow(stops, name):
    shade = "".join(f'<stop offset="{at}" stop-color="{colour}" stop-opacity="{alpha}"/>' for at, colour, alpha in stops)
    return f'<defs><radialGradient id="{name}">{shade}</radialGradient></defs>'


def particles():
    soft = [(i / 10, white, round((0.5 + 0.5 * math.cos(math.pi * i / 10)) ** 1.3, 3)) for i in range(11)]
    render("dot", glow(soft, "g") + circle(32, 32, 31, "url(#g)"), 64)
    render("sparkle", glow(soft, "g") + circle(64, 64, 34, "url(#g)", 'opacity=".55"')
           + path("M64 4C67 48 80 61 124 64C80 67 67 80 64 124C61 80 48 67 4 64C48 61 61 48 64 4Z", white), 128)
    band = "M4 64A60 23 0 1 0 124 64A60 23 0 1 0 4 64ZM18 60A46 12 0 1 1 110 60A46 12 0 1 1 18 60Z"  # a turn of a tornado
    render("swirl", path(band, "#c3d3f0", 'fill-rule="evenodd"') + path(band, white, 'fill-rule="evenodd" transform="translate(0 -4) scale(1 1)"'))
    ring = [(0, white, 0), (0.62, white, 0), (0.78, white, 0.25), (0.88, white, 1), (0.95, white, 0.5), (1, white, 0)]
    render("ring", glow(ring, "g") + circle(64, 64, 63, "url(#g)"), 128)
    render("belt", rect(0, 0, 64, 64, 0, ink) + rect(0, 10, 64, 14, 0, "#4b5088"), 64, spread=False)  # of a treadmill; repeats
    render("puff", circle(32, 32, 30, "#d3d9f0") + circle(29, 28, 25.5, "#eef1fb") + circle(25, 23, 17, white), 64)
    render("slash", path("M8 92C30 22 98 22 120 92C96 50 32 50 8 92Z", white, 'opacity=".55"') + path("M14 82C36 30 92 30 114 82C92 46 36 46 14 82Z", white))
    flame = "M32 3C36 16 54 24 54 42C54 54 44 62 32 62S10 54 10 42C10 32 17 29 19 20C24 23 26 27 26 30C31 23 33 14 32 3Z"
    render("flame", path(flame, coral) + path(flame, "#ffa64d", 'transform="translate(7 14) scale(.78)"') + path(flame, lemon, 'transform="translate(14 29) scale(.55)"'), 64)
    arms = "".join(f'<g transform="rotate({turn} 32 32)"><path d="M32 32V6M24 10L32 18L40 10"/></g>' for turn in range(0, 360, 60))
    render("flake", f'<g fill="none" stroke="{white}" stroke-width="6" stroke-linecap="round" stroke-linejoin="round">{arms}</g>', 64)
    bolt = path("M38 4L12 36H29L22 60L52 25H35L45 4Z", lemon, f'stroke="{gold}" stroke-width="4" stroke-linejoin="round"')
    render("bolt", bolt, 64)
    render("bubble", circle(32, 32, 28, white, 'opacity=".45"') + circle(32, 32, 27, "none", f'stroke="{white}" stroke-width="5"') + circle(23, 22, 6, white), 64)
    render("paper", rect(14, 20, 36, 24, 6, white), 64)


def trails():
    """The trails of runners: the shop's icons, and the bands of those with several colours."""
    bands = {"mint_ribbon": (mint,), "sky_ribbon": (sky,), "sunny_ribbon": (lemon, "#ffb84d"), "peach_ribbon": (coral, "#ffc29a"),
             "rainbow": (coral, lemon, mint, sky, lilac), "frost": ("#5fb0f0", "#a9dcff", white, "#a9dcff", "#5fb0f0"),
             "stardust": ("#5b48c2", "#8f78e8", lilac, "#ffb3e6", lemon)}
    for name, tones in bands.items():
        body, wide = "", 40 / len(tones)
        for i, tone in enumerate(tones):
            drop = (i - (len(tones) - 1) / 2) * wide
            body += line(f"M33 {88 + drop}C50 {46 + drop} 66 {102 + drop} 92 {48 + drop}", tone, wide + 0.8)
        shape = line("M33 88C50 46 66 102 92 48", ink, 54) + body \
            + path(star(96, 38, 27), gold, f'stroke="{ink}" stroke-width="8" stroke-linejoin="round"')
        if name in ("frost", "stardust"):
            shape += "".join(path(star(x, y, r), white) for x, y, r in ((24, 44, 9), (76, 112, 8), (50, 26, 7)))
        render(f"trail_{name}", shape, 128)
    for name in ("rainbow", "frost", "stardust"):
        render(name, "".join(rect(0, i * 6.4, 32, 6.5, 0, tone) for i, tone in enumerate(bands[name])), 32, spread=False)


def letters():
    """8 x 8 cells; the top left one is 0, counted along the rows."""
    signs = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789;,./[]-='`\\?!+*#@&%$()<>:~^_"
    assert len(signs) == 64
    font = TTFont(content / "fonts" / "latin.ttf")
    glyphs, names = font.getGlyphSet(), font.getBestCmap()
    capital = font["OS/2"].sCapHeight
    body = []
    for i, sign_ in enumerate(signs):
        glyph = glyphs[names[ord(sign_)]]
        bounds, outline = BoundsPen(glyphs), SVGPathPen(glyphs)
        glyph.draw(bounds)
        glyph.draw(outline)
        left, low, right, high = bounds.bounds
        middle = capital / 2 if sign_.isalnum() else (low + high) / 2
        scale = min(78 / capital, 94 / (right - left))
        if not sign_.isalnum():
            scale = min(98 / capital, 84 / (right - left), 84 / (high - low))
        x, y = (i % 8 + 0.5) * 128 - (left + right) / 2 * scale, (i // 8 + 0.5) * 128 + middle * scale
        # The outline makes the strokes a little bolder, to be read from afar.
        body.append(f'<path transform="translate({x:.2f} {y:.2f}) scale({scale:.4f} {-scale:.4f})" d="{outline.getCommands()}" '
                    f'fill="#fff" stroke="#fff" stroke-width="{3 / scale:.1f}" stroke-linejoin="round"/>')
    render("letters", "".join(body), 1024)
    (images / "letters.json").write_text(json.dumps(
        {"file": "letters.png", "columns": 8, "rows": 8, "first": "top left, along the rows", "cells": signs}, indent=2) + "\n")


def word(text, x, middle, height, colour):
    """Returns a word in the game's own letters, and its width."""
    font = TTFont(content / "fonts" / "latin.ttf")
    glyphs, names = font.getGlyphSet(), font.getBestCmap()
    scale, body, start = height / font["OS/2"].sCapHeight, "", x
    for sign_ in text:
        glyph, outline = glyphs[names[ord(sign_)]], SVGPathPen(glyphs)
        glyph.draw(outline)
        body += (f'<path transform="translate({x:.2f} {middle + height / 2:.2f}) scale({scale:.4f} {-scale:.4f})" '
                 f'd="{outline.getCommands()}" fill="{colour}" stroke="{colour}" stroke-width="{height / 30 / scale:.1f}"/>')
        x += glyph.width * scale + height * 0.08
    return body, x - start


def studios():
    """The makers' marks, shown while the game starts."""
    def studio(name, text, emblem):
        body, width = word(text, 230, 110, 84, ink)
        render(f"../sdk/{name}", emblem + body, round(width) + 246, 220)

    orbit = line("M40 142C18 116 50 74 100 62S190 66 184 100", sky, 13)
    studio("studio_orvane", "Orvane", circle(110, 110, 66, coral) + circle(92, 90, 20, "#ffb0a5") + orbit + circle(184, 102, 17, gold))
    tiles = "".join(rect(42 + 48 * (i % 3), 42 + 48 * (i // 3), 42, 42, 11, colour)
                    for i, colour in enumerate((mint, sky, lilac, peach, white, mint, lemon, coral, sky)) if colour != white)
    studio("studio_tessaly", "Tessaly", tiles + path(star(111, 112, 24), gold, f'stroke="{gold}" stroke-width="6" stroke-linejoin="round"'))


def key_strip():
    """A row of keys that joins itself, for the loading screen."""
    body = ""
    for i, (letter, colour) in enumerate(zip("KEYFIELD", (mint, peach, lilac, lemon, sky, coral, mint, lemon))):
        sign_, width = word(letter, 0, 43, 34, ink)
        body += (rect(96 * i + 3, 6, 90, 88, 18, ink, 'opacity=".25"') + rect(96 * i + 3, 2, 90, 84, 18, colour)
                 + rect(96 * i + 12, 6, 72, 66, 13, white, 'opacity=".35"') + f'<g transform="translate({96 * i + 48 - width / 2:.1f} -4)">{sign_}</g>')
    render("key_strip", body, 768, 96, spread=False)


def step_tiles():
    """The signs on the tiles that make steps worth more, from the first to the best."""
    shoe = "M18 48C18 40 25 38 30 43C39 50 47 49 53 41C56 36 61 37 63 41L71 55C79 65 104 63 110 80C114 92 108 98 98 98H26C16 98 16 90 16 80Z"
    arrows = "M64 20L104 58L88 72L64 50L40 72L24 58ZM64 62L104 100L88 114L64 92L40 114L24 100Z"
    bolt = "M76 12L28 72H60L48 116L102 52H70L88 12Z"
    flame = "M64 10C71 34 104 48 104 80C104 102 86 116 64 116S24 102 24 80C24 62 36 56 40 40C50 45 54 52 54 58C62 46 66 30 64 10Z"
    rocket = "M64 8C84 24 88 48 86 70L104 90V108L82 98H46L24 108V90L42 70C40 48 44 24 64 8ZM54 104H74L64 122Z"
    body = rect(0, 0, 768, 128, 0, white)
    for i, shape in enumerate((shoe, arrows, bolt, flame, rocket, star(64, 68, 54))):
        body += path(shape, ink, f'opacity=".32" transform="translate({128 * i + 19} 19) scale(.7)"')
    render("step_tiles", body, 768, 128, spread=False)


if __name__ == "__main__":
    icons()
    frames()
    particles()
    trails()
    letters()
    studios()
    key_strip()
    step_tiles()
