"""Materials as vertex data (colour, gloss, metal, glow), and the game's palette."""
from typing import NamedTuple


class Paint(NamedTuple):
    red: float
    green: float
    blue: float
    gloss: float = 0.0
    metal: float = 0.0
    glow: float = 0.0
    dye: int = 0  # quadrant of the skin texture, or fabric (see fabrics.py); 0: not tinted

    def but(self, **changes):
        return self._replace(**changes)

    def shade(self, factor):
        """Scales the colour: below 1 is darker, above 1 lighter."""
        return self._replace(**{name: min(1.0, getattr(self, name) * factor) for name in ("red", "green", "blue")})


def paint(color, gloss=0.0, metal=0.0, glow=0.0, dye=0):
    """paint("#4a515c", gloss=0.5)"""
    return Paint(*(int(color[i : i + 2], 16) / 255 for i in (1, 3, 5)), gloss, metal, glow, dye)


# The bank of the 1930s, in the late afternoon.
STONE = paint("#d6cab2", 0.15)
PLASTER = paint("#e8dfcc")
MARBLE = paint("#1f5148", 0.75)
WALNUT = paint("#6b4128", 0.45)
BRASS = paint("#c9a05a", 0.7, 1)
GOLD = paint("#d9a648", 0.7, 1)
SAGE = paint("#7fa08e")

# Shared by all places.
INK = paint("#22262e", 0.4)
CHROME = paint("#9aa4ad", 0.65, 1)
LAMPLIGHT = paint("#ffdca0", glow=0.8)
LEAF = paint("#4c7f3f", 0.2)
LIGHT_LEAF = paint("#6c9a45", 0.2)
AMBER = paint("#ffae1f")  # marks interactive objects

# The two teams.
HEISTER_JACKET = paint("#b02f36", 0.12)
HEISTER_TROUSERS = paint("#3d3b40", 0.12)
POLICE_SHIRT = paint("#2f6fb8", 0.12)
POLICE_TROUSERS = paint("#24344f", 0.12)
POLICE_STRIPE = paint("#5fd0f5", 0.2)

# Weapons.
STEEL = paint("#4a515c", 0.6, 0.4)
STEEL_EDGE = paint("#8b94a1", 0.6, 0.4)
DARK = paint("#2a2e36", 0.45)
DARK_EDGE = paint("#4d5460", 0.45)
SAND = paint("#b58a52", 0.35)
SAND_EDGE = paint("#d9b47c", 0.35)
BARREL = paint("#8b94a1", 0.7, 1)
GUN_BARREL = paint("#5c6470", 0.6, 0.4)  # darker, to be visible before pale walls
BLACK = paint("#14161b", 0.3)
