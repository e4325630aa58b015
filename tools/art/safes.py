"""The five kinds of safes that players win, for the menu's images and the opening scene.

They stand on the floor and face -z. The door's origin is its centre.
"""
import numpy as np

from interiors import BAND, BANKNOTE
from kit import *

DEPTH = 0.8
WALL = 0.09
DOOR = 0.84  # fraction of the safe's width
LINING = paint("#5b1f2a", 0.1)


class Kind:
    def __init__(self, size, body, door, fittings, spokes, guards=False, crown=False):
        self.size, self.body, self.door, self.fittings = size, body, door, fittings
        self.spokes, self.guards, self.crown = spokes, guards, crown

    @property
    def middle(self):
        """Centre of the door."""
        return np.array((0, 0.07 + self.size / 2, -DEPTH / 2 - 0.01))


# Indexed by the safe's ID.
KINDS = (
    Kind(0.86, paint("#5d6b58", 0.3), paint("#74856d", 0.3), CHROME, 0),
    Kind(0.86, paint("#555d69", 0.35), paint("#6d7787", 0.35), CHROME, 3),
    Kind(0.92, paint("#27496f", 0.4), paint("#33608f", 0.4), CHROME, 5),
    Kind(0.97, paint("#4b2f63", 0.4), paint("#653f85", 0.4), GOLD, 6, guards=True),
    Kind(1.04, paint("#2a2e36", 0.5), paint("#1f6353", 0.5), GOLD, 8, guards=True, crown=True),
)


def body(model, kind):
    """The open body with a shelf."""
    size, half = kind.size, kind.size / 2
    with model.pen(at=(0, 0.07, 0)):
        model.box((0, half, DEPTH / 2 - 0.04), (size, size, 0.08), kind.body, bevel=0.02)
        for side in (-1, 1):
            model.box((side * (half - WALL / 2), half, 0), (WALL, size, DEPTH), kind.body, bevel=0.025)
            model.box((0, half + side * (half - WALL / 2), 0), (size - 0.02, WALL, DEPTH), kind.body, bevel=0.025)
        model.box((0, half, DEPTH / 2 - 0.085), (size - 2 * WALL, size - 2 * WALL, 0.01), LINING)
        for side in (-1, 1):
            model.box((side * (half - WALL - 0.005), half, 0.02), (0.01, size - 2 * WALL, DEPTH - 0.1), LINING)
        model.box((0, WALL + 0.005, 0.02), (size - 2 * WALL, 0.01, DEPTH - 0.1), LINING)
        model.box((0, half, 0.04), (size - 2 * WALL, 0.025, DEPTH - 0.16), kind.fittings)
        if kind.guards:
            for x in (-1, 1):
                for y in (0, 1):
                    with model.pen(at=(x * (half - 0.05), size * y + (0.05 if y == 0 else -0.05), -DEPTH / 2 + 0.05)):
                        model.box((0, 0, 0), (0.13, 0.13, 0.12), kind.fittings, bevel=0.018)
        for x in (-0.36, 0.36):
            for z in (-0.28, 0.28):
                model.box((x * size, -0.035, z), (0.12, 0.07, 0.12), INK, bevel=0.01)


def door(model, kind):
    half, metal = kind.size * DOOR / 2, kind.fittings
    model.box((0, 0, 0), (half * 2, half * 2, 0.09), kind.door, bevel=0.02)
    model.box((0, 0, -0.05), (half * 2 - 0.12, half * 2 - 0.12, 0.03), kind.door.shade(1.18), bevel=0.012)
    model.box((0, 0, -0.058), (half * 2 - 0.18, half * 2 - 0.18, 0.03), kind.door.shade(0.86), bevel=0.01)
    for y in (-0.55, 0.55):
        model.lathe((-half - 0.015, half * y, -0.045), [(0.034, -0.09), (0.034, 0.09)], metal, sides=14)
    # The bolts protrude from the edge opposite the hinges.
    for y in (-0.5, 0, 0.5):
        model.lathe((half, half * y, 0.01), [(0.024, -0.03), (0.024, 0.03)], CHROME, sides=10, axis="x")
    if kind.spokes:
        _wheel(model, (half * 0.12, 0, -0.07), 0.2 if kind.spokes < 5 else 0.23, kind.spokes, metal)
    else:
        model.lathe((half * 0.3, 0, -0.07), [(0.07, 0), (0.07, -0.02), (0.03, -0.03), (0.03, -0.06)], metal, sides=16, axis="z")
        model.box((half * 0.12, 0, -0.12), (0.22, 0.045, 0.03), metal, bevel=0.01)
        model.lathe((-half * 0.35, 0, -0.07), [(0.09, 0), (0.085, -0.03), (0.05, -0.035), (0.045, -0.06)], [CHROME, CHROME, INK, INK], sides=20, axis="z")
    plate = half * 0.74
    if kind.crown:
        points = [(-0.5, -0.3), (-0.6, 0.3), (-0.28, 0.0), (0, 0.45), (0.28, 0.0), (0.6, 0.3), (0.5, -0.3)]
        with model.pen(at=(half * 0.12, plate, -0.085), turned=turn(y=90)):
            model.slab([(-x * 0.17, y * 0.17) for x, y in points], 0.03, metal, bevel=0.006, edge=metal.shade(1.2))
    else:
        model.box((half * 0.12, plate, -0.078), (0.2, 0.055, 0.014), metal, bevel=0.004)
    if kind.guards:
        for x in (-1, 1):
            for y in (-1, 1):
                model.lathe((x * (half - 0.05), y * (half - 0.05), -0.06), [(0.03, 0), (0.03, -0.015), (0.012, -0.025)], metal, sides=10, axis="z")


def _wheel(model, at, radius, spokes, metal):
    """A wheel that faces -z."""
    with model.pen(at=at):
        model.lathe((0, 0, 0), [(radius, 0), (radius, -0.02), (radius * 0.85, -0.035), (0.06, -0.035), (0.06, -0.09), (0.03, -0.105)], metal, sides=28, axis="z")
        for number in range(spokes):
            with model.pen(turned=turn(z=360 / spokes * number)):
                model.tube([(0, 0, -0.08), (0, radius * 1.1, -0.08)], [0.018, 0.014], metal)
                model.lathe((0, radius * 1.12, -0.08), [(0.012, -0.03), (0.03, 0), (0.012, 0.03)], metal, sides=10)


def seam(model, kind, light):
    """Light that shines through the gap around the door while it is being drilled."""
    half = kind.size * DOOR / 2 + 0.012
    for side in (-1, 1):
        model.box((side * half, 0, 0.01), (0.02, half * 2 + 0.02, 0.05), light)
        model.box((0, side * half, 0.01), (half * 2 + 0.02, 0.02, 0.05), light)


def loot(model, kind, level):
    """Bundles of banknotes, and gold bars in all but the simplest kind. Better kinds have more."""
    width, floor, shelf = kind.size - 2 * WALL, 0.07 + WALL + 0.01, 0.07 + kind.size / 2 + 0.013
    draw = np.random.default_rng(level + 3)
    for number in range(3 + level * 2):
        column, row = number % 4, number // 4
        with model.pen(at=((column - 1.5) * width * 0.22, floor + 0.03 + row * 0.062, -0.12 + draw.uniform(-0.02, 0.02)), turned=turn(y=draw.uniform(-8, 8))):
            model.box((0, 0, 0), (0.14, 0.058, 0.3), BANKNOTE, bevel=0.004)
            model.box((0, 0, 0), (0.145, 0.062, 0.05), BAND)
    for number in range(1 + level * 3 if level else 0):
        column, row = number % 4, number // 4
        with model.pen(at=((column - 1.5) * width * 0.23 + (row % 2) * 0.02, shelf + 0.028 + row * 0.056, -0.08), turned=turn(y=90)):
            model.slab([(-0.06, -0.028), (0.06, -0.028), (0.045, 0.028), (-0.045, 0.028)], 0.24, GOLD, bevel=0.006) if row < 4 else None


def whole(kind):
    """Returns a model of the closed safe."""
    model = Model(detail=CLOSE)
    body(model, kind)
    with model.pen(at=kind.middle):
        door(model, kind)
    return model
