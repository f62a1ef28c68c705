"""Checks the text tables: every key in every language, in one order, with the placeholders of the English text.

Names in content and texts in code are their own keys: what the game shows of them has to stand in the tables.
Every letter has to be in a font; fonts.py puts it in. Needs python3-fonttools.
"""
import json
import pathlib
import re
import sys

from fontTools.ttLib import TTFont

root = pathlib.Path(__file__).resolve().parents[2]
content = root / "content"
name_fields = ("_name", "_display", "_displayName", "_title", "_boxName", "_modeName", "_skinName")
key_caps = {"DEL", "ENTER", "ESC", "OK", "SHIFT", "SPACE"}  # the same on every keyboard


def load(name):
    def unique(pairs):
        seen = dict(pairs)
        if len(seen) != len(pairs):
            sys.exit(f"{name}: a key stands twice")
        return seen

    return json.loads((content / "text" / f"{name}.json").read_text(encoding="utf-8"), object_pairs_hook=unique)


def placeholders(text):
    return sorted(re.findall(r"\{[^}]*\}", text))


def shown_in(node):
    """The names and keys in a content file."""
    if isinstance(node, list):
        return {text for entry in node for text in shown_in(entry)}
    if not isinstance(node, dict):
        return set()
    fields = name_fields + (("_key",) if "Localize" in node.get("type", "") else ())
    own = {node[field] for field in fields if isinstance(node.get(field), str)}
    return own.union(*map(shown_in, node.values()))


def left_in(node, filled, code, place=""):
    """The words in a template that are never translated: no component does it, and no field refers to them."""
    components = node.get("components", [])
    if not any(place.endswith(known) for known in filled) and not any("Localize" in c["type"] for c in components):
        for text in (component.get("text") for component in components):
            if isinstance(text, str) and re.search("[A-Za-z]{2}", text) and f'"{text}"' not in code:
                yield text
    for child in node.get("children", []):
        yield from left_in(child, filled, code, f"{place}/{child.get('name')}")


def left_untranslated():
    code = "".join(path.read_text(encoding="utf-8") for path in (root / "game").rglob("*.cpp"))
    for path in content.rglob("*.template.json"):
        if path.parent.name != "dev" and path.name != "debug.template.json":
            text = path.read_text(encoding="utf-8")
            yield from left_in(json.loads(text), re.findall(r'"\.+(/[^"]+)"', text), code)


def shown():
    for path in content.rglob("*.json"):
        if path.parent.name != "text" and not path.name.startswith("dev_"):
            yield from shown_in(json.loads(path.read_text(encoding="utf-8")))
    for path in (root / "game").rglob("*.h"):  # defaults of what content may set
        code = path.read_text(encoding="utf-8")
        yield from re.findall(r'_\w*(?:Key|Label|Message) = "([^"]+)"', code)
    for path in (root / "game").rglob("*.cpp"):
        is_ours = "CMakeFiles" not in path.parts
        if is_ours and not path.name.endswith("_test.cpp") and not path.name.startswith("bench_"):
            code = path.read_text(encoding="utf-8")
            for text in re.findall(r'Localize::Get\(\s*("(?:[^"\\]|\\.)*")[,)]', code):
                yield json.loads(text)
            yield from re.findall(r'"([A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)"', code)  # keys that are passed on


def keys():
    """The constants of LocalizeKey with their keys, and the names in its list of them all."""
    code = (root / "game/presentation/localize/localize_key.h").read_text(encoding="utf-8")
    constants, _, listed = code.partition(" All = ")
    return dict(re.findall(r'char (\w+)\[\] = "([^"]+)"', constants)), re.findall(r"^\s+(\w+),$", listed, re.MULTILINE)


def letters():
    """The characters that the fonts have."""
    return {chr(code) for path in (content / "fonts").glob("*.ttf") for code in TTFont(path).getBestCmap()}


english = load("en")
key_of, listed_keys = keys()
known = letters()
faults = 0


def report(where, **kinds):
    global faults
    for kind, found in kinds.items():
        if found:
            faults += 1
            print(where, kind, found)


report(
    "en",
    unlisted=sorted({text for text in (*shown(), *key_of.values()) if text} - english.keys()),
    untranslated=sorted(set(left_untranslated()) - key_caps),
)
report("LocalizeKey::All", missing=[name for name in key_of if name not in listed_keys])
for locale in load("locales"):
    table = load(locale["code"])
    partial = locale["fallback"] not in ("", "en")
    report(
        locale["code"],
        missing=[] if partial else [key for key in english if key not in table],
        unknown=[key for key in table if key not in english],
        placeholders=[key for key in table if key in english and placeholders(table[key]) != placeholders(english[key])],
        letters=sorted({c for text in table.values() for c in text if c.isprintable()} - known),
        empty=[key for key in table if not table[key].strip()],
        order=not partial and list(table) != list(english),
    )
print(f"{len(english)} texts, {faults} faults")
sys.exit(1 if faults else 0)
