"""Checks the text tables: every key in every language, in one order, with the placeholders of the English text."""
import json
import pathlib
import re
import sys

folder = pathlib.Path(__file__).resolve().parents[2] / "content" / "text"


def load(name):
    def unique(pairs):
        seen = dict(pairs)
        if len(seen) != len(pairs):
            sys.exit(f"{name}: a key stands twice")
        return seen

    return json.loads((folder / f"{name}.json").read_text(encoding="utf-8"), object_pairs_hook=unique)


def placeholders(text):
    return sorted(re.findall(r"\{[^}]*\}", text))


english = load("en")
faults = 0
for locale in load("locales"):
    table = load(locale["code"])
    partial = locale["fallback"] not in ("", "en")
    missing = [] if partial else [key for key in english if key not in table]
    unknown = [key for key in table if key not in english]
    uneven = [key for key in table if key in english and placeholders(table[key]) != placeholders(english[key])]
    empty = [key for key in table if not table[key].strip()]
    order = not partial and list(table) != list(english)
    for what, found in (("missing", missing), ("unknown", unknown), ("placeholders", uneven), ("empty", empty), ("order", order)):
        if found:
            faults += 1
            print(locale["code"], what, found)
print(f"{len(english)} texts, {faults} faults")
sys.exit(1 if faults else 0)
