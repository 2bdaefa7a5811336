#!/usr/bin/env python3
"""Makes the tables of all hotels, content/tables/Map11Config and so on, out of hotels.py.

    tools/levels/make.py            after a change there
    tools/levels/make.py --check    tells which of them would change

What holds for the whole game stands in content/tables itself: items and prices in CommonConfig/game.json.
"""
import json
import sys

import facilities
import levels
from hotel import TABLES, Hotel
from hotels import HOTELS


def tables_of(hotel):
    numbers = range(1, hotel.levels + 1)
    return {
        **{table: [levels.level(hotel, n, difficulty) for n in numbers] for difficulty, table in levels.TABLE_OF.items()},
        "looplevel": levels.loop_levels(hotel),
        "hoteltimeline": levels.lessons(hotel),
        "dynamicdifficulty": levels.help_for_losers(),
        "upgrade": facilities.upgrades(hotel),
        "formula": [],
        "toolsareaconfigs": facilities.tools(hotel),
        "itemsconfigs": facilities.items(hotel),
        "responsearea": facilities.areas(hotel),
        "guestgroup": levels.guest_groups(hotel),
        "specialguest": [row for n in numbers for row in levels.special_guests(hotel, n)],
    }


def as_text(tables):
    """A row a line."""
    def rows_of(rows):
        return "[\n  " + ",\n  ".join(json.dumps(row, ensure_ascii=False) for row in rows) + "\n ]" if rows else "[]"
    return "{\n" + ",\n".join(f' "{name}": {rows_of(rows)}' for name, rows in tables.items()) + "\n}\n"


def main():
    changed = []
    for map_id in HOTELS:
        path = TABLES / f"Map{map_id}Config" / "mapconfigs.json"
        text = as_text(tables_of(Hotel(map_id)))
        if path.exists() and path.read_text(encoding="utf-8") == text:
            continue
        changed.append(path.relative_to(TABLES.parents[1]))
        if "--check" not in sys.argv:
            path.parent.mkdir(exist_ok=True)
            path.write_text(text, encoding="utf-8")
    for path in changed:
        print(path, "isn't what tools/levels/make.py makes" if "--check" in sys.argv else "is new")
    return int("--check" in sys.argv and bool(changed))


if __name__ == "__main__":
    sys.exit(main())
