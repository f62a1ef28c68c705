"""Draws the cards of the daily gifts and the symbols of the jackpot machine. Needs what pictures.py needs."""
from pictures import (amber, circle, coral, cream, gold, icon, ink, lemon, lilac, line, mint, path, peach, rect, render, shine, sky, star, white)


def cards():
    """A title on the coloured band, a picture in the middle, a price below."""
    looks = {"normal": ("#74b8fa", "#4a90dd", "#f3f8ff"), "today": ("#5fd3a0", "#37a877", "#f0fcf5"),
             "premium": ("#b78df2", "#8f62d4", "#f7f1ff"), "special": ("#ffc83d", "#e39a1f", "#fffae9")}
    for name, (main, dark, light) in looks.items():
        body = rect(3, 3, 306, 438, 44, dark) + rect(3, 3, 306, 426, 44, main) + rect(15, 84, 282, 332, 32, light)
        if name != "normal":
            rays = "".join(path("M156 232L136 20H176Z", main, f'opacity=".16" transform="rotate({i * 30 + 15} 156 232)"') for i in range(12))
            body += f'<clipPath id="inside">{rect(15, 84, 282, 332, 32, white)}</clipPath><g clip-path="url(#inside)">{rays}</g>'
        if name == "special":
            body += "".join(path(star(x, 44, 13), white, 'opacity=".85"') for x in (44, 268))
        render(f"gift_{name}", body + line("M40 18H120", white, 7, 'opacity=".45"'), 312, 444)


def icons():
    squares = "".join(rect(30 + x * 24, 62 + y * 21, 17, 14, 4, sky if (x, y) != (2, 1) else gold) for x in range(3) for y in range(2))
    icon("calendar", rect(18, 26, 92, 86, 14, white) + rect(40, 12, 10, 26, 5, white) + rect(78, 12, 10, 26, 5, white),
         path("M18 50V40A14 14 0 0 1 32 26H96A14 14 0 0 1 110 40V50Z", coral) + squares
         + rect(40, 12, 10, 26, 5, cream, f'stroke="{ink}" stroke-width="5"') + rect(78, 12, 10, 26, 5, cream, f'stroke="{ink}" stroke-width="5"'))
    lever = line("M104 84H114V46", ink, 20) + line("M104 84H114V46", "#c9cede", 7)
    body = rect(12, 34, 92, 78, 14, coral) + path("M26 34A32 22 0 0 1 90 34Z", gold)
    reels = "".join(rect(22 + i * 25, 52, 21, 30, 5, white) for i in range(3))
    render("jackpot", lever + f'<g stroke="{ink}" stroke-width="13" stroke-linejoin="round">{body}{circle(114, 40, 7, coral)}</g>' + body
           + circle(114, 40, 9, coral) + rect(17, 47, 80, 40, 8, ink) + reels
           + "".join(path(star(32.5 + i * 25, 67, 9.5), colour, f'stroke="{colour}" stroke-width="2" stroke-linejoin="round"')
                     for i, colour in enumerate((gold, coral, gold)))
           + rect(34, 96, 46, 8, 4, amber) + shine("M38 24C42 21 47 19 52 18", 5))
    icon("cups_3", "".join(path(f"M{x - 17} {y}H{x + 17}V{y + 16}C{x + 17} {y + 30} {x - 17} {y + 30} {x - 17} {y + 16}ZM{x - 5} {y + 26}H{x + 5}V{y + 38}H{x + 12}V{y + 44}H{x - 12}V{y + 38}H{x - 5}Z", gold)
                           for x, y in ((64, 16), (36, 62), (92, 62))),
         "".join(path(f"M{x} {y}H{x + 17}V{y + 16}C{x + 17} {y + 24} {x + 8} {y + 28} {x} {y + 27}Z", amber) + shine(f"M{x - 9} {y + 7}V{y + 15}", 5)
                 for x, y in ((64, 16), (36, 62), (92, 62))))


def gem(x, y, size, part):
    shapes = (path("M38 26H90L112 54L64 108L16 54Z", lilac),
              path("M38 26L46 54H16Z", "#dccdfb") + path("M90 26L82 54H112Z", "#a98bea") + path("M38 26H90L82 54H46Z", "#eee4ff")
              + path("M46 54H82L64 108Z", "#c3abf5") + path("M82 54H112L64 108Z", "#9877df"))
    return f'<g transform="translate({x} {y}) scale({size}) translate(-64 -66)">{shapes[part]}</g>'


def gems():
    def pile(places):
        edge = f'<g stroke="{ink}" stroke-width="24" stroke-linejoin="round">' + "{0}</g>{0}{1}"
        return "".join(edge.format(gem(*place, 0), gem(*place, 1)) for place in places)

    render("gems_few", pile([(42, 50, 0.55), (88, 54, 0.5), (64, 88, 0.55)]))
    render("gems_many", pile([(36, 40, 0.46), (90, 36, 0.46), (63, 30, 0.5), (32, 78, 0.5), (96, 78, 0.5), (64, 82, 0.62)]))
    chest = rect(14, 62, 100, 50, 10, "#c98a54")
    lid = path("M14 40A26 26 0 0 1 40 14H88A26 26 0 0 1 114 40V48H14Z", "#dfa267")
    render("gems_chest", f'<g stroke="{ink}" stroke-width="13" stroke-linejoin="round">{chest}{lid}</g>' + lid + pile([(38, 58, 0.42), (90, 58, 0.42), (64, 52, 0.5)])
           + chest + rect(14, 62, 100, 12, 4, gold) + rect(52, 64, 24, 26, 6, gold, f'stroke="{ink}" stroke-width="5"') + circle(64, 76, 4, ink)
           + shine("M24 32C27 26 32 22 38 21", 5))


def machine():
    """The jackpot machine without its reels, and its bulbs in two turns."""
    width, height = 1100, 900
    navy, edge = "#26315c", "#d95f55"
    dome = "M240 170C250 70 380 22 550 22S850 70 860 170Z"
    body = (path(dome, "#e39a1f", 'transform="translate(0 12)"') + path(dome, gold) + path("M300 150C320 86 420 52 550 52S780 86 800 150Z", "#ffd968")
            + rect(30, 150, 1040, 735, 76, edge) + rect(30, 150, 1040, 715, 76, coral) + rect(52, 172, 996, 520, 58, "#ffa196")
            + rect(90, 234, 920, 432, 46, gold) + rect(98, 242, 904, 416, 40, navy)
            + "".join(rect(115 + i * 295, 255, 280, 390, 26, "#eef3ff") for i in range(3)))
    slot = rect(330, 704, 440, 142, 64, edge) + line("M90 190H420", white, 9, 'opacity=".4"')
    render("jackpot_machine", body + slot, width, height)
    places = [(104 + i * 81.1, y) for i in range(12) for y in (205, 679)] + [(x, 290 + i * 80) for i in range(5) for x in (70, 1030)]
    for turn in (0, 1):
        lit = [(x, y) for i, (x, y) in enumerate(sorted(places, key=lambda p: (p[1], p[0]))) if (round(x / 81) + round(y / 80)) % 2 == turn]
        render(f"jackpot_bulbs_{turn + 1}", "".join(circle(x, y, 19, lemon, 'opacity=".35"') + circle(x, y, 12, "#fff6c9") for x, y in lit), width, height)
    render("jackpot_reel_shade", f'<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{navy}" stop-opacity=".75"/>'
           f'<stop offset=".28" stop-color="{navy}" stop-opacity="0"/><stop offset=".72" stop-color="{navy}" stop-opacity="0"/>'
           f'<stop offset="1" stop-color="{navy}" stop-opacity=".75"/></linearGradient>' + '<rect width="70" height="98" fill="url(#g)"/>', 70, 98, False)
    render("jackpot_line", f'<g stroke="{ink}" stroke-width="10" stroke-linejoin="round">{path("M14 12L54 40L14 68Z", gold)}</g>' + path("M14 12L54 40L14 68Z", gold), 64, 80)
    fading = ('<radialGradient id="r" gradientUnits="userSpaceOnUse" cx="256" cy="256" r="250"><stop offset=".2" stop-color="#fff" stop-opacity=".9"/>'
              '<stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>')
    render("rays", fading + "".join(path("M256 256L222 6H290Z", "url(#r)", f'transform="rotate({i * 30} 256 256)"') for i in range(12)), 512)


if __name__ == "__main__":
    cards()
    machine()
    icons()
    gems()
