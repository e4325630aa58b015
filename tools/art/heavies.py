"""The two heavy units of the police, on the shared skeleton. They have no separate masks or armours.

The Bulldozer has a dozer blade in front of the chest and a square helmet. The Gravebreaker has tombstones on the
shoulders, a round steel hood and an ammunition drum on the back.
"""
import numpy as np

import clothes
from extremities import DARK_GLOVE, hand
from figure import MAN, Build, head_ring, head_shell, limb, limb_point, trunk, trunk_row
from kit import *
from skeleton import SIDES

BUILD = Build(MAN, wide=1.22, deep=1.28, belly=0.03, arms=1.3, legs=1.2)

SUIT = POLICE_TROUSERS
PADDING = paint("#2b3a55", 0.1)
ARMOUR = paint("#2f6fb8", 0.45, 0.2)
PALE = paint("#dfe6ee", 0.45)
GRAVE = paint("#4a6490", 0.4, 0.2)
GLASS = paint("#1b2a38", 0.95, 0.3)
LANTERN = paint("#8ff0ff", glow=0.7)


def _suit(model, plate):
    """Shared by both: a padded suit with plates on arms and legs."""
    trunk(
        model,
        BUILD,
        [(0.80, 0.0), (0.84, 0.01), (0.95, 0.014), (1.05, 0.01), (1.2, 0.016), (1.36, 0.018), (1.46, 0.016), (1.52, 0.02)],
        PADDING,
    )
    for side, sign in SIDES:
        limb(
            model,
            "Leg",
            side,
            BUILD,
            [(-0.12, 0.004), (0.1, 0.012), (0.5, 0.012), (0.95, 0.006), (1.1, 0.006), (1.5, 0.010), (1.84, 0.010), (1.86, -0.01)],
            SUIT,
        )
        limb(
            model,
            "Arm",
            side,
            BUILD,
            [(-0.16, 0), (0.0, 0.008), (0.4, 0.008), (0.9, 0), (1.1, 0), (1.5, 0.004), (1.84, 0.004), (1.86, -0.01)],
            POLICE_SHIRT,
        )
        shell = lambda begin, end, thick: [
            (begin, 0.008),
            (begin + 0.01, thick),
            ((begin + end) / 2, thick + 0.008),
            (end - 0.01, thick),
            (end, 0.006),
        ]
        limb(model, "Arm", side, BUILD, shell(1.2, 1.74, 0.020), plate, sides=8, smooth=30)
        limb(model, "Leg", side, BUILD, shell(0.2, 0.78, 0.026), plate, sides=8, smooth=30)
        limb(model, "Leg", side, BUILD, shell(1.2, 1.78, 0.024), plate, sides=8, smooth=30)
        x, y, z = limb_point("Leg", side, 1.0)
        with model.pen(bone=side + "LowerLeg"):
            model.box((x, y, z + 0.085), (0.13, 0.17, 0.06), plate.shade(0.75), bevel=0.025)
        hand(model, side, sign, DARK_GLOVE, scale=1.3)
    clothes.gauntlets(model, BUILD, DARK_GLOVE, plate.shade(0.6))
    clothes.boots(model, BUILD, BLACK, size=1.16, top=1.74)
    clothes.belt(model, BUILD, BLACK, height=1.0, thickness=0.03)


def _chest(model, plate, thick=0.055):
    rows = [(1.05, 0.02), (1.06, thick), (1.22, thick + 0.012), (1.38, thick + 0.006), (1.44, thick - 0.01), (1.455, 0.02)]
    trunk(model, BUILD, rows, plate, sides=14, square=0.58, smooth=35)


def _collar(model, plate, high=1.60):
    rows = [(1.43, 0.03), (1.45, 0.085), (1.52, 0.105), (high, 0.112), (high, 0.09), (1.50, 0.02)]
    trunk(model, BUILD, rows, plate, sides=12, square=0.75, smooth=35)


def bulldozer(model):
    _suit(model, ARMOUR)
    _chest(model, ARMOUR)
    _collar(model, ARMOUR.shade(0.75), high=1.585)
    _blade(model)
    for side, sign in SIDES:  # square shoulders
        with model.pen(at=(sign * 0.275, 1.468, 0), turned=turn(z=-sign * 20), bone=side + "Shoulder"):
            model.box((0, 0, 0), (0.2, 0.11, 0.25), ARMOUR, bevel=0.03)
            model.box((sign * 0.06, 0.004, 0), (0.035, 0.112, 0.256), POLICE_STRIPE, bevel=0.01)
    with model.pen(bone="Head"):
        _square_helmet(model)


def _blade(model):
    """A dozer blade with diagonal stripes; its lower edge bends forward."""
    _, _, deep, ahead = trunk_row(BUILD, 1.2, 0.07)
    profile = ((1.40, 0.03), (1.30, 0.0), (1.16, 0.005), (1.06, 0.05))
    with model.pen(bone="Spine"):
        for number, x in enumerate(np.arange(-3, 4) * 0.062):
            rings = [
                [
                    (x - 0.031, y, ahead + deep + z - 0.03),
                    (x + 0.031, y, ahead + deep + z - 0.03),
                    (x + 0.031, y, ahead + deep + z + 0.02),
                    (x - 0.031, y, ahead + deep + z + 0.02),
                ]
                for y, z in profile[::-1]
            ]
            model.loft(rings, PALE if number % 2 else POLICE_TROUSERS.but(gloss=0.4), 20)
        model.box((0, 1.06, ahead + deep + 0.058), (0.46, 0.025, 0.07), CHROME, bevel=0.006)


def _square_helmet(model):
    rows = [
        (1.585, 0.115, 0.120),
        (1.60, 0.128, 0.136),
        (1.70, 0.132, 0.142),
        (1.80, 0.126, 0.134),
        (1.86, 0.100, 0.108),
        (1.868, 0.08, 0.09),
    ]
    model.rings(
        [(y, wide, deep, 0.012) for y, wide, deep in rows],
        [ARMOUR, ARMOUR, ARMOUR, ARMOUR.shade(0.8), ARMOUR],
        12,
        square=0.45,
        smooth=35,
    )
    model.box((0, 1.705, 0.140), (0.2, 0.052, 0.05), BLACK, bevel=0.012)
    model.box((0, 1.705, 0.160), (0.17, 0.03, 0.02), GLASS, bevel=0.004)
    model.box((0, 1.80, 0.135), (0.05, 0.09, 0.05), POLICE_STRIPE, bevel=0.01)
    for x in (-0.05, 0, 0.05):
        model.box((x, 1.63, 0.152), (0.022, 0.05, 0.014), BLACK, bevel=0.003)


def gravebreaker(model):
    _suit(model, GRAVE)
    _chest(model, GRAVE, thick=0.065)
    _collar(model, GRAVE.shade(0.7), high=1.64)
    for side, sign in SIDES:
        with model.pen(at=(sign * 0.24, 1.475, 0), turned=turn(z=-sign * 8), bone=side + "Shoulder"):
            _tombstone(model, sign)
    _lantern(model)
    with model.pen(bone="Chest"):
        model.lathe(
            (0, 1.24, -0.29),
            [(0.10, -0.11), (0.125, -0.10), (0.125, 0.10), (0.10, 0.11)],
            [BLACK, GRAVE.shade(0.6), BLACK],
            sides=12,
            axis="x",
        )
        for x in (-0.05, 0.05):
            model.lathe((x - 0.008, 1.24, -0.29), [(0.13, 0), (0.13, 0.016)], POLICE_STRIPE, sides=12, axis="x")
    _hood(model)


def _tombstone(model, sign):
    """A tombstone-shaped slab on the shoulder."""
    arch = [(0.115 * np.cos(a), 0.06 + 0.10 * np.sin(a)) for a in np.radians(np.linspace(0, 180, 7))]
    outline = [(-0.125, -0.11), (0.125, -0.11), *arch]
    model.slab(outline, 0.075, GRAVE.shade(1.15), bevel=0.012, at=sign * 0.06, edge=PALE)
    with model.pen(at=(sign * 0.102, 0.035, 0)):
        for height, wide in ((0.03, 0.10), (0.0, 0.13), (-0.03, 0.08)):
            model.box((0, height, 0), (0.012, 0.012, wide), POLICE_STRIPE)


def _lantern(model):
    _, _, deep, ahead = trunk_row(BUILD, 1.3, 0.075)
    with model.pen(at=(-0.13, 1.31, ahead + deep + 0.02), bone="Chest"):
        model.lathe(
            (0, -0.05, 0),
            [(0.034, 0), (0.034, 0.016), (0.026, 0.018), (0.026, 0.07), (0.036, 0.072), (0.012, 0.10)],
            [BLACK, BLACK, LANTERN, BLACK, BLACK],
            sides=8,
        )


def _hood(model):
    """A deep, round hood that shows only two slits."""
    low = vec(1.592, 1.592, 1.594, 1.60, 1.60, 1.59, 1.585, 1.585)
    with model.pen(bone="Head"):
        head_shell(
            model,
            [(low, 0.01), (low, 0.034), (1.66, 0.036), (1.72, 0.036), (1.78, 0.036), (1.81, 0.040), (1.82, 0.040)],
            [BLACK, GRAVE, GRAVE.shade(0.9), GRAVE, GRAVE, GRAVE],
        )
        for side in (-1, 1):
            with model.pen(at=(side * 0.042, 1.70, 0.140), turned=turn(y=side * 24)):
                model.box((0, 0, 0), (0.055, 0.013, 0.012), LANTERN)
                model.box((0, 0.015, 0.002), (0.07, 0.014, 0.022), GRAVE.shade(0.6), bevel=0.004)
        rim = [head_ring(height, thick)[[10, 11, 12, 13, 0, 1, 2, 3, 4]] for height, thick in ((1.755, 0.03), (1.742, 0.072))]
        model.loft([np.concatenate([rim[0] + (0, up, 0), rim[1][::-1] + (0, up, 0)]) for up in (-0.006, 0.006)], PALE, 30)
