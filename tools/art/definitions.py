"""Reads weapon definitions, stats and texts from the game's own files, so that scripts need no copies. Also
has tables that several scripts share."""
import csv
import json
import os
import re
import sys
from typing import NamedTuple

ROOT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..")
DATA = os.path.join(ROOT, "data")
DEFINITIONS = os.path.join(ROOT, "game", "defs")


class Weapon(NamedTuple):
    slot: str  # Small, Big, Explosive...
    kind: str  # Pistol, Rifle, SMG, Shotgun, SniperRifle, Explosive, Ability, or empty


def ids(header, enumeration):
    with open(os.path.join(DEFINITIONS, header), encoding="utf-8") as file:
        body = re.search(rf"enum class {enumeration} .*?\n}};", file.read(), re.S)[0]
    return re.findall(r"^\t(\w+) = \d+", body, re.M)


def weapons():
    """Returns {name: Weapon} from WeaponDefs.cpp."""
    with open(os.path.join(DEFINITIONS, "weapons", "WeaponDefs.cpp"), encoding="utf-8") as file:
        rows = re.findall(r"\{WeaponID::(\w+), WeaponSlot::(\w+), WeaponTypeCategory::\w+(?:, WeaponClass::(\w+))?", file.read())
    return {name: Weapon(slot, kind) for name, slot, kind in rows}


def catalogue(kind="Weapons"):
    """Returns {name: stats} of all items that have stats."""
    stats, item = {}, ""
    try:
        with open(os.path.join(DATA, "Inventory", kind + ".json"), encoding="utf-8") as file:
            for entry in json.load(file)["Catalog"]:
                item = f"{entry['ItemId']}: "
                stats[entry["ItemId"]] = json.loads(entry["CustomData"])
    except json.JSONDecodeError as error:
        sys.exit(f"{item}{error} (data/Inventory/{kind}.json)")
    return stats


def languages():
    """Returns the IDs of the game's languages, English first."""
    return [language["m_LanguageId"] for language in text_settings()["m_AvailableLanguages"]]


def text_settings():
    with open(os.path.join(DATA, "TextBaseSettings.json"), encoding="utf-8") as file:
        return json.load(file)["TextBase"]


def read_texts():
    """Returns {key: [text in each language]} from all localization tables. Missing texts are empty."""
    found, torn, columns = {}, [], ["KEYID", *languages()]
    for table in text_settings()["m_StandardTextFiles"]:
        with open(os.path.join(DATA, table + ".csv"), encoding="utf-8", newline="") as file:
            header, *rows = csv.reader(file)
        if header != columns:
            sys.exit(f"data/{table}.csv begins with '{','.join(header)}' instead of '{','.join(columns)}', the languages of data/TextBaseSettings.json")
        torn += [f"data/{table}.csv: '{row[0]}' has a comma in its text, so that needs quotes" for row in rows if len(row) > len(header)]
        found.update({row[0]: row[1:] + [""] * (len(header) - len(row)) for row in rows if row})
    if torn:
        sys.exit("\n".join(torn))
    return found


def gaps(texts):
    """Returns the languages in which a text is missing, such as "Russian"."""
    return " and ".join(language for language, text in zip(languages(), texts or [""] * len(languages())) if not text)


def asked(names):
    """Filters weapons by the names on the command line, if there are any."""
    unknown = set(sys.argv[1:]) - set(WEAPONS)
    if unknown:
        sys.exit(f"{os.path.basename(sys.argv[0])} does not know {', '.join(sorted(unknown))}")
    return [name for name in names if name in sys.argv[1:] or not sys.argv[1:]]


def handling(name):
    """Returns how characters handle a weapon, by its class and ammunition: an entry of KINDS in hand_moves.py, which
    selects animations and poses."""
    if name in HANDLED:
        return HANDLED[name]
    weapon, figures = WEAPONS[name], FIGURES[name]
    if figures["AmmoType"].startswith("Revolver"):
        return "Revolver"
    if figures["AmmoType"] == "Shotgun12":
        return "Breech" if figures["Magazine"] == 2 else "Heavy"
    if weapon.slot == "Big":
        return "Sniper" if weapon.kind == "SniperRifle" else "Rifle"
    return "Machine pistol" if weapon.kind == "SMG" else "Pistol"


def third_person_shooter(name):
    """Returns the component that fires the weapon for bots and other players."""
    return "QuickShotShooter3PV" if handling(name) in AUTOMATIC else "OneShotShooter3PV"


AUTOMATIC = ("Rifle", "Machine pistol")  # kinds of `handling`; the others fire once when the trigger is pulled
HANDLED = {"SPAS12": "Shotgun"}  # where class and ammunition don't determine it
ABILITY_SIGNS = {  # icons in signs/
    "Heal": "heal",
    "HealSelf": "heal_self",
    "Bulldozer": "bulldozer",
    "Gravebreaker": "gravebreaker",
    "SentryGun": "sentry_gun",
    "TripMine": "trip_mine",
    "AmmoDrop": "ammo",
    "Jammer": "jammer",
}
FIGURES = catalogue()
WEAPONS = weapons()
CARRIED = [name for name, weapon in WEAPONS.items() if weapon.slot in ("Small", "Big") and weapon.kind != "Ability"]
THROWN = [name for name, weapon in WEAPONS.items() if weapon.slot == "Explosive"]


def misspelt_stats():
    """Returns the errors in the names and kinds of weapon stats. The game ignores unknown stats, and missing ones have
    defaults."""
    with open(os.path.join(DEFINITIONS, "weapons", "WeaponItemDescription.cpp"), encoding="utf-8") as file:
        known = {"Name", "Description", *re.findall(r'"(\w+)"', file.read())}
    ammunition, problems = ids("weapons/WeaponUpgradeTypes.h", "AmmoBaseType"), []
    for name, weapon in WEAPONS.items():
        if weapon.slot not in ("Small", "Big", "Explosive") or name not in FIGURES:
            continue
        figures = FIGURES[name]
        usual = set.intersection(*(set(FIGURES[other]) for other in CARRIED if other in FIGURES and other != name))
        problems += [f"{name}: the game has no stat '{key}'" for key in sorted(figures.keys() - known)]
        problems += [f"{name}: it has no '{key}'" for key in sorted(usual - figures.keys())]
        problems += [f"{name}: its '{key}' of '{value}' is not a number" for key, value in figures.items()
                     if not isinstance(value, (int, float)) and key in known - {"Name", "Description", "AmmoType"}]
        if figures.get("AmmoType", "None") not in ammunition:
            problems.append(f"{name}: the game has no ammunition '{figures['AmmoType']}'")
    return [problem + " (data/Inventory/Weapons.json)" for problem in problems]
