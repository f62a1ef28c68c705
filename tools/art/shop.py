"""Draws what the shops show: boosts, frames of the tiers, tabs. Needs what pictures.py needs."""
import json

from pictures import (amber, circle, coral, cream, gold, grey, icon, images, ink, lemon, lilac, line, mint, path, peach, rect, render, shine,
                      sky, star, white)

green = "#5fc49c"


def outlined(d, colour, width):
    return line(d, ink, width + 13) + line(d, colour, width)


def boosts():
    icon("boost_soda", rect(38, 26, 52, 84, 12, coral) + rect(44, 17, 40, 14, 5, grey),
         path("M38 56C52 48 76 66 90 56V80C76 90 52 72 38 80Z", white) + circle(58, 94, 4, white) + circle(72, 98, 3, white) + shine("M48 36V48", 5))
    icon("boost_banana", path("M28 36C24 78 54 108 102 102C111 100 111 92 104 89C74 84 54 64 48 33C46 23 29 26 28 36Z", lemon),
         line("M38 42C40 68 56 88 84 95", gold, 6) + path("M28 36C29 27 45 24 48 33L47 38H29Z", "#9a6a3a") + circle(104, 95, 5, "#9a6a3a"))
    chips = "".join(circle(x, y, 6, "#7a4a2c") for x, y in ((46, 48), (76, 40), (88, 68), (62, 70), (42, 82), (74, 94)))
    icon("boost_cookie", circle(64, 66, 42, "#e2aa6a"), chips + shine("M32 58C36 44 44 36 54 32"))
    icon("boost_lollipop", rect(59, 74, 10, 46, 5, cream) + circle(64, 48, 36, coral),
         line("M64 48C64 38 80 38 80 50C80 66 50 66 50 46C50 26 88 22 92 46", white, 7) + shine("M36 44C38 34 44 28 50 24", 5))
    coil = "M38 92L90 80L38 68L90 56L38 44L90 34"
    render("boost_spring", f'<g stroke="{ink}" stroke-width="13" stroke-linejoin="round">{rect(30, 96, 68, 14, 7, coral)}{rect(30, 16, 68, 14, 7, coral)}</g>'
           + outlined(coil, sky, 11) + rect(30, 96, 68, 14, 7, coral) + rect(30, 16, 68, 14, 7, coral))
    icon("boost_battery", rect(30, 32, 68, 80, 13, mint) + rect(50, 18, 28, 18, 5, grey),
         path("M70 42L44 78H61L54 104L84 66H67Z", lemon, f'stroke="{ink}" stroke-width="5" stroke-linejoin="round"') + shine("M40 46V58"))
    deck = "M16 48C24 62 32 64 42 64H86C96 64 104 62 112 48"
    render("boost_skateboard", circle(42, 88, 17, ink) + circle(86, 88, 17, ink) + circle(42, 88, 10.5, lemon) + circle(86, 88, 10.5, lemon)
           + outlined(deck, peach, 15) + line("M44 61H84", white, 4, 'opacity=".7"'))
    blade = "M64 50V12C86 12 96 26 94 50Z"
    blades = "".join(path(blade, colour, f'transform="rotate({i * 90} 64 50)"') for i, colour in enumerate((coral, lemon, mint, sky)))
    icon("boost_pinwheel", rect(59, 50, 10, 66, 5, cream) + blades, circle(64, 50, 8, white, f'stroke="{ink}" stroke-width="5"'))
    render("boost_chili", outlined("M62 34C60 24 66 16 78 16", green, 9)
           + f'<g stroke="{ink}" stroke-width="13" stroke-linejoin="round">{path("M40 42C28 66 44 106 104 110C112 110 112 104 106 100C86 88 94 62 82 42C74 28 48 28 40 42Z", coral)}</g>'
           + path("M40 42C28 66 44 106 104 110C112 110 112 104 106 100C86 88 94 62 82 42C74 28 48 28 40 42Z", coral)
           + path("M40 42C48 28 74 28 82 42C74 50 68 42 61 48C54 42 48 50 40 42Z", green) + shine("M48 60C47 70 52 80 60 87", 7))
    body = (path("M48 62L28 86V104L52 90Z", coral) + path("M80 62L100 86V104L76 90Z", coral) + path("M52 88H76L64 120Z", gold)
            + path("M64 8C88 28 88 62 80 90H48C40 62 40 28 64 8Z", white))
    extra = path("M64 8C74 16 80 26 82 36H46C48 26 54 16 64 8Z", coral) + circle(64, 54, 11, sky, f'stroke="{ink}" stroke-width="5"')
    icon("boost_rocket", f'<g transform="rotate(38 64 64) translate(5 4) scale(.92)">{body}</g>', f'<g transform="rotate(38 64 64) translate(5 4) scale(.92)">{extra}</g>')
    wing = "M18 86C12 44 52 18 112 20C112 34 104 42 96 44C104 48 98 60 84 62C92 68 82 80 66 80C66 98 34 104 18 86Z"
    icon("boost_wing", path(wing, gold), line("M40 74C48 56 66 44 92 42M44 82C54 72 66 64 82 62", amber, 6) + shine("M32 62C38 48 50 38 64 33", 6))
    bolt = "M76 10L24 72H56L44 118L104 50H72L90 10Z"
    icon("boost_thunder", path(bolt, gold), path("M76 10L24 72H44L82 10Z", lemon))
    tail = path("M116 12L36 60L66 92Z", sky) + path("M120 52L60 66L70 96Z", lilac) + path("M76 8L34 64L56 74Z", lilac)
    icon("boost_comet", tail + path(star(48, 78, 36), coral), path(star(48, 80, 20), lemon))


def keycaps():
    """A key for each key sound, with what it sounds like on its top."""
    def drip(colour):
        return path("M30 30C30 22 38 16 46 16H82C90 16 98 22 98 30V44C98 54 88 54 88 46C88 38 78 38 78 48V58C78 68 66 68 66 58V48C66 40 56 40 56 48C56 58 44 58 44 48V42C44 36 30 56 30 40Z", colour)

    flake = "M64 24V76M42 37L86 63M86 37L42 63M56 28L64 35L72 28M56 72L64 65L72 72"
    kinds = {
        "creamy": ("#fff1d2", "#e9cfa0", circle(52, 48, 12, white) + circle(70, 46, 15, white) + circle(64, 58, 12, white)),
        "chocolate": ("#a8714a", "#7d4f31", "".join(rect(x, y, 19, 16, 4, "#c38a5e") for x in (43, 66) for y in (31, 51))),
        "candy": ("#ffb3d4", "#e884b0", circle(64, 49, 18, white) + line("M64 49C64 40 74 42 74 50C74 62 54 62 54 48C54 34 78 32 80 46", coral, 6)),
        "clacky": ("#dfe5f2", "#aab5cf", path("M70 27L48 53H62L57 72L82 44H67Z", gold, f'stroke="{ink}" stroke-width="5" stroke-linejoin="round"')),
        "premium": ("#ffd65c", "#dea028", path(star(64, 50, 23), white)),
        "water": ("#7cc6fb", "#4a97dc", path("M64 24C74 38 82 46 82 56A18 18 0 0 1 46 56C46 46 54 38 64 24Z", white) + line("M56 58C57 63 60 66 64 67", "#7cc6fb", 5)),
        "bubble": ("#b4ecf2", "#7cc5d4", "".join(circle(x, y, r, "#ffffff90") + circle(x, y, r, "none", 'stroke="#ffffff" stroke-width="4"') for x, y, r in ((54, 54, 15), (78, 40, 10), (79, 64, 6)))),
        "christmas": ("#e9605c", "#b83d42", path("M64 24L84 50H75L88 68H40L53 50H44Z", "#63c48c") + rect(59, 68, 10, 8, 2, "#9a6a3a") + path(star(64, 25, 8), lemon)),
        "lava": ("#5a4560", "#3c2c47", path("M64 22C68 36 84 42 84 58A20 18 0 0 1 44 58C44 48 52 46 53 36C58 38 60 42 61 46C64 40 65 32 64 22Z", "#ff7a3d")
                 + path("M64 44C66 52 74 54 74 62A10 10 0 0 1 54 62C54 56 62 54 64 44Z", lemon)),
        "honey": ("#ffe9a8", "#e3b650", drip("#f7a928")),
        "slime": ("#d3f7c2", "#93cf83", drip("#66cf5c") + circle(50, 30, 5, white) + circle(74, 30, 5, white)),
        "snow": ("#e6f5ff", "#a9cdea", line(flake, "#5fa9e6", 6)),
    }
    for name, (top, side, sign) in kinds.items():
        icon(f"key_{name}", rect(14, 14, 100, 102, 22, side), rect(23, 14, 82, 78, 18, top) + sign + shine("M32 40C32 32 36 26 44 24", 5))


def signs():
    stripes = "".join(path(f"M{14 + i * 20} 24H{34 + i * 20}V52A10 10 0 0 1 {14 + i * 20} 52Z", coral if i % 2 == 0 else white) for i in range(5))
    icon("shop", rect(24, 50, 80, 60, 6, cream) + stripes, rect(36, 72, 24, 38, 4, "#9a6a3a") + rect(68, 72, 26, 22, 4, sky, f'stroke="{ink}" stroke-width="4"'))
    render("backpack", outlined("M48 30C48 14 80 14 80 30", lilac, 8)
           + f'<g stroke="{ink}" stroke-width="13" stroke-linejoin="round">{rect(26, 30, 76, 80, 24, lilac)}</g>' + rect(26, 30, 76, 80, 24, lilac)
           + rect(38, 74, 52, 28, 9, "#dccdfb", f'stroke="{ink}" stroke-width="5"') + path("M68 36L52 56H63L59 70L78 50H66Z", lemon, f'stroke="{ink}" stroke-width="4" stroke-linejoin="round"'))


def nine_slice(name, body, border):
    """A frame whose borders (left, bottom, right, top) keep their size."""
    render(name, body, 96)
    (images / f"{name}.sprite.json").write_text(json.dumps({"texture": f"images/{name}.png", "border": border, "pixelsPerUnit": 100}) + "\n")


def frames():
    tiers = {"common": ("#a9b6d3", "#8794b6", "#f4f6fb"), "uncommon": ("#77d9a9", "#4fb486", "#effbf4"), "rare": ("#74b8fa", "#4a90dd", "#eef6ff"),
             "epic": ("#b78df2", "#8f62d4", "#f6f0ff"), "legendary": ("#ffc83d", "#e39a1f", "#fff9e6"), "mythical": ("#ff8a7c", "#dd5b52", "#fff1ee"),
             "unique": ("#ff8fc8", "#d95f9f", "#fff0f8"), "ascended": ("#63dbe6", "#34a9b8", "#ecfcfe")}
    for name, (main, dark, light) in tiers.items():
        edge = rect(2, 2, 92, 92, 26, dark) + rect(2, 2, 92, 87, 26, main)
        nine_slice(f"tier_{name}", edge + rect(10, 9, 76, 72, 18, light), [34, 36, 34, 34])
        nine_slice(f"tier_{name}_large", edge + rect(8, 8, 80, 75, 20, light), [34, 36, 34, 34])
    nine_slice("tier_none", rect(2, 2, 92, 92, 26, "#d5dceb") + rect(9, 9, 78, 78, 19, "#eceff7"), [34, 34, 34, 34])
    nine_slice("selected", rect(6, 6, 84, 84, 28, "none", f'stroke="{ink}" stroke-width="9"'), [36, 36, 36, 36])
    tab = "M2 96V30A28 28 0 0 1 30 2H66A28 28 0 0 1 94 30V96Z"
    nine_slice("tab_on", path(tab, "#fff9ec"), [34, 8, 34, 34])
    nine_slice("tab_off", path(tab, "#5a97e6"), [34, 8, 34, 34])


if __name__ == "__main__":
    boosts()
    keycaps()
    signs()
    frames()
