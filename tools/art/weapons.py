"""Drawing weapons: side views in centimetres, (forward, up) from the pistol grip.

The barrel points along +z, the sights are on top. The grips match the hand positions of the animations.
"""
import numpy as np

from kit import *

STEEL_PART, DARK_PART, SAND_PART = (STEEL, STEEL_EDGE), (DARK, DARK_EDGE), (SAND, SAND_EDGE)
HOLE = paint("#1b1d22", 0.45)
MARKER = (AMBER, paint("#ffd27a"))


class Gunsmith:
    """Draws on a model in centimetres."""

    def __init__(self, model):
        self.model = model

    def part(self, outline, width, paints, bevel=0.25, at=0.0):
        """Extrudes a side view. paints: (sides, bevel)."""
        self.model.slab(vec(outline) / 100, width / 100, paints[0], bevel / 100, at / 100, edge=paints[1])

    def box(self, at, size, paint):
        self.model.box(vec(at) / 100, vec(size) / 100, paint)

    def turned(self, at, profile, paints, sides=10, axis="z"):
        """Adds a barrel or a screw: (radius, position along the axis)."""
        self.model.lathe(vec(at) / 100, vec(profile) / 100, paints, sides, axis, 42)


def rifle(model):
    gun = Gunsmith(model)
    _receiver(gun)
    _magazine(gun)
    _fore_end(gun)
    _sight(gun)
    _stock(gun)


def _receiver(gun):
    gun.part([(-6, 5.5), (-6, 8.2), (-4, 9.8), (17, 9.8), (17, 5.5)], 4.4, STEEL_PART, 0.5)
    gun.part([(-5, 5.6), (15.5, 5.6), (15.5, -0.5), (8, -1.6), (7.4, 2), (-3, 2), (-5, 3.6)], 3.8, STEEL_PART, 0.3)
    gun.part([(-2.6, 2.4), (2.4, 2.4), (1.6, -1.5), (0.4, -3), (-0.8, -8.6), (-5.4, -7.6), (-2.8, -0.6)], 3.2, SAND_PART, 0.7)
    gun.part([(1.6, -1.2), (7, -1.2), (7.6, 0.5), (7.9, -1.9), (1.4, -1.9)], 1.4, DARK_PART, 0.12)  # trigger guard
    gun.part([(3.6, 2), (4.4, 2), (4.2, 0.6), (4.9, -0.5), (3.7, 0.2)], 0.6, STEEL_PART, 0.1)  # trigger
    gun.part([(1, 6.6), (11, 6.6), (11, 8.4), (1, 8.4)], 4.5, (HOLE, HOLE), 0.05)  # ejection port
    gun.turned((-4.2, 7.5, 9.5), [(0.5, 0), (0.7, 0.3), (0.7, 1), (0.4, 1.1), (0.4, 2.2)], GUN_BARREL, 8, "x")
    gun.part([(-2.4, 3.5), (0.6, 3.9), (0.6, 4.7), (-2.4, 4.7)], 4.4, MARKER, 0.15)
    for ahead, up in ((-3.6, 4.6), (6.4, 3.4), (14, 4.4)):
        gun.turned((-2.1, up, ahead), [(0.3, 0), (0.45, 0.15), (0.45, 4.05), (0.3, 4.2)], GUN_BARREL, 6, "x")


def _magazine(gun):
    gun.part([(8.6, 0), (15, 0), (15.6, -7), (18, -14), (11.8, -16), (9.4, -8.4)], 2.6, DARK_PART, 0.3)
    gun.part([(11.2, -15.4), (18.2, -13.2), (18.7, -14.6), (11.7, -16.9)], 3.1, SAND_PART)
    for groove in (0, 2.2):
        line = vec([(10.2, -2.5), (11.2, -2.5), (11.8, -8), (13.5, -13.4), (12.5, -13.6), (10.8, -8.2)])
        gun.part(line + (groove, 0), 2.9, DARK_PART, 0.12)


def _fore_end(gun):
    gun.part([(17, 9.6), (41, 9.6), (43, 7.6), (41.5, 4), (20, 4), (17, 2.8)], 5, SAND_PART, 0.9)
    for ahead in range(21, 39, 4):
        gun.part([(ahead, 6.2), (ahead + 0.6, 7.6), (ahead + 3, 7.6), (ahead + 2.4, 6.2)], 5.06, (HOLE, HOLE), 0.05)
    gun.part([(-4, 9.6), (40, 9.6), (40, 10.4), (-4, 10.4)], 1.8, DARK_PART, 0.1)  # rail
    for ahead in np.arange(-3.5, 39, 1.7):
        if not 3 < ahead < 11:
            gun.box((0, 10.65, ahead), (2.3, 0.5, 0.9), STEEL)
    gun.turned((0, 7, 42), [(1, 0), (1, 9), (1.5, 9), (1.5, 14), (1.2, 14.6), (0.7, 14.6)], [GUN_BARREL] + [DARK] * 4)


def _sight(gun):
    gun.part([(37.5, 10.4), (40, 10.4), (39.6, 14), (38.9, 14)], 0.8, DARK_PART, 0.12)
    gun.part([(3, 10.4), (11, 10.4), (11, 11.6), (9, 12.4), (3, 12.2)], 3, DARK_PART, 0.3)
    for side in (-1.75, 1.75):
        gun.part([(6.5, 12), (11, 11.6), (10.6, 15.6), (8.6, 15.6)], 0.45, DARK_PART, 0.12, side)
    gun.part([(8.4, 15.3), (10.7, 15.3), (10.5, 15.9), (8.8, 15.9)], 3.7, DARK_PART, 0.15)
    gun.box((0, 13.8, 10), (0.25, 0.25, 0.1), AMBER.but(glow=1))


def _stock(gun):
    gun.turned((0, 7, -20), [(1.5, 0), (1.5, 12), (2, 12), (2, 14.2)], DARK)
    gun.part([(-12, 9.2), (-26, 9.2), (-26, -2.5), (-23, -2.5), (-19, 3.4), (-12, 4.8)], 4.2, SAND_PART, 0.8)
    gun.part([(-26, 9.4), (-27.6, 9), (-27.6, -2.4), (-26, -2.8)], 4.4, DARK_PART, 0.4)
