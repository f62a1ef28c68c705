"""Makes the game's fonts: the Latin face whole, of the other scripts the characters that the texts use.

Run it again after new words came into the Japanese, Korean or Arabic texts. Needs the packages
python3-fonttools, fonts-nanum, fonts-motoya-l-maruberi, fonts-noto-core and, for the Latin face only,
texlive-fonts-extra; a face whose source is not installed stays as it is.
"""
import json
import math
import pathlib
import sys

from fontTools import subset
from fontTools.pens.cu2quPen import Cu2QuPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont, newTable

content = pathlib.Path(__file__).resolve().parents[2] / "content"
fonts = content / "fonts"
share = pathlib.Path(sys.argv[1] if len(sys.argv) > 1 else "/usr/share")  # or where packages were unpacked

# All faces share the Latin one's lines, so that a change of language moves no label.
ascent, descent = 1.011, -0.353


def used(*codes):
    """The characters of these tables and of the language names, without those the Latin face has."""
    texts = [language["native"] for language in json.loads((content / "text/locales.json").read_text("utf-8"))]
    for code in codes:
        texts += json.loads((content / f"text/{code}.json").read_text("utf-8")).values()
    latin_face = TTFont(fonts / "latin.ttf").getBestCmap()
    return {character for text in texts for character in text if character.isprintable() and ord(character) not in latin_face} | {" "}


def shift_outline(points, ends, strength):
    """Moves every point of a glyph outwards along the corner's bisector; strokes grow by 2 x strength."""
    result = list(points)
    start = 0
    for end in ends:
        ring = points[start : end + 1]
        n = len(ring)
        for i, (x, y) in enumerate(ring):
            before = next((ring[(i - k) % n] for k in range(1, n) if ring[(i - k) % n] != (x, y)), None)
            after = next((ring[(i + k) % n] for k in range(1, n) if ring[(i + k) % n] != (x, y)), None)
            if before is None or after is None:
                continue
            ax, ay = x - before[0], y - before[1]
            bx, by = after[0] - x, after[1] - y
            la, lb = math.hypot(ax, ay), math.hypot(bx, by)
            ax, ay, bx, by = ax / la, ay / la, bx / lb, by / lb
            d = 1 + ax * bx + ay * by
            if d < 0.25:  # a needle's tip: no further than a rounded one would go
                d = 0.25
            # Outer contours run clockwise: outside lies to the left.
            result[start + i] = (x - (ay + by) / d * strength, y + (ax + bx) / d * strength)
        start = end + 1
    return result


def embolden(font, strength):
    glyf = font["glyf"]
    for name in font.getGlyphOrder():
        glyph = glyf[name]
        if glyph.numberOfContours <= 0:
            continue
        coordinates = glyph.coordinates
        for i, point in enumerate(shift_outline([tuple(p) for p in coordinates], glyph.endPtsOfContours, strength)):
            coordinates[i] = (round(point[0]), round(point[1]))
        glyph.recalcBounds(glyf)


def set_lines(font):
    em = font["head"].unitsPerEm
    up, down = round(ascent * em), round(descent * em)
    font["hhea"].ascent, font["hhea"].descent, font["hhea"].lineGap = up, down, 0
    os2 = font["OS/2"]
    os2.sTypoAscender, os2.sTypoDescender, os2.sTypoLineGap = up, down, 0
    os2.usWinAscent, os2.usWinDescent = up, -down


def rename(font, family):
    names = font["name"]
    kept = [record for record in names.names if record.nameID in (0, 13, 14)]
    names.names = kept
    for identity, text in ((1, family), (2, "Regular"), (3, family), (4, family), (6, family.replace(" ", ""))):
        names.setName(text, identity, 3, 1, 0x409)


def cut(source, characters, target, family, strength=0):
    path = share / "fonts" / source
    if not path.exists():
        print(f"{target}: source not installed, left as it is")
        return
    options = subset.Options()
    options.hinting = False
    options.layout_features = ["ccmp", "init", "medi", "fina", "isol", "rlig", "liga", "calt", "mark", "mkmk", "kern"]
    options.name_IDs = ["*"]
    options.notdef_outline = True
    options.drop_tables += ["mort", "morx", "vhea", "vmtx", "BASE", "DSIG", "gasp", "kern", "FFTM"]
    font = TTFont(path, recalcTimestamp=False)
    missing = sorted(c for c in characters if ord(c) not in font.getBestCmap())
    cutter = subset.Subsetter(options)
    cutter.populate(text="".join(characters))
    cutter.subset(font)
    if strength:
        embolden(font, strength)
    set_lines(font)
    rename(font, family)
    font.save(fonts / target)
    print(f"{target}: {len(characters)} characters, {(fonts / target).stat().st_size // 1024} KB, missing {missing}")


def latin():
    path = share / "texlive/texmf-dist/fonts/opentype/public/nunito/Nunito-ExtraBold.otf"
    if not path.exists():
        print("latin.ttf: source not installed, left as it is")
        return
    font = TTFont(path, recalcTimestamp=False)
    glyphs = font.getGlyphSet()
    outlines = {}
    for name in font.getGlyphOrder():
        pen = TTGlyphPen(glyphs)
        glyphs[name].draw(Cu2QuPen(pen, 1.0, reverse_direction=True))
        outlines[name] = pen.glyph()
    for table in ("CFF ", "FFTM"):
        del font[table]
    font["loca"] = newTable("loca")
    font["glyf"] = newTable("glyf")
    font["glyf"].glyphOrder = font.getGlyphOrder()
    font["glyf"].glyphs = outlines
    maxp = font["maxp"]
    maxp.tableVersion = 0x00010000
    for field in ("maxZones", "maxTwilightPoints", "maxStorage", "maxFunctionDefs", "maxInstructionDefs",
                  "maxStackElements", "maxSizeOfInstructions", "maxComponentElements"):
        setattr(maxp, field, 1 if field == "maxZones" else 0)
    font["post"].formatType = 3.0
    font.sfntVersion = "\000\001\000\000"
    font.save(fonts / "latin.ttf")
    print(f"latin.ttf: {(fonts / 'latin.ttf').stat().st_size // 1024} KB")


kana = {chr(c) for c in (*range(0x3041, 0x3094), *range(0x30A1, 0x30F7))} | set("、。「」・ー！？：（）～")
arabic = {chr(c) for c in (*range(0x621, 0x63B), *range(0x640, 0x653), *range(0x660, 0x66B))} | set("،؛؟")
latin()
japanese = {c for c in used("ja-JP") if not 0xAC00 <= ord(c) < 0xD7A4 and not 0x600 <= ord(c) < 0x700} | kana
japanese -= {" "}  # half a letter wide; that of the Latin face fits better
korean = {c for c in used("ko-KR") if 0xAC00 <= ord(c) < 0xD7A4 or c == " "}
eastern = {c for c in used("ar-SA", "ar-EG") if 0x600 <= ord(c) < 0x700 or c == " "} | arabic
cut("truetype/motoya-l-maruberi/MTLmr3m.ttf", japanese, "japanese.ttf", "Keyfield Japanese", 22)
cut("truetype/nanum/NanumSquareRoundB.ttf", korean, "korean.ttf", "Keyfield Korean", 13)
cut("truetype/noto/NotoKufiArabic-Bold.ttf", eastern, "arabic.ttf", "Keyfield Arabic")
