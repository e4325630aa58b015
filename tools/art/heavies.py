"""The two heavy units of the police, on the shared skeleton. They have no separate masks or armours.

The Bulldozer has a dozer blade in front of the chest and a square helmet. The Gravebreaker has tombstones on the
shoulders, a round steel hood and an ammunition drum on the back.
"""
import numpy as np

import clothes
from extremities import DARK_GLOVE, hand
from figure import MAN, Build, head_shell, limb, limb_point, trunk, trunk_row
from fabrics import QUILT, RIPSTOP
from kit import *
from skeleton import SIDES

BUILD = Build(MAN, wide=1.22, deep=1.28, belly=0.03, arms=1.3, legs=1.2)

SUIT = POLICE_TROUSERS.but(dye=RIPSTOP)
PADDING = paint("#2b3a55", 0.1, dye=QUILT)
SLEEVE = POLICE_SHIRT.but(dye=QUILT)
ARMOUR = paint("#2c66a8", 0.45, 0.2)
PALE = paint("#dfe6ee", 0.45)
GRAVE = paint("#4a6490", 0.4, 0.2)
GLASS = paint("#1b2a38", 0.95, 0.3)
LANTERN = paint("#8ff0ff", glow=0.7)
STRAP = POLICE_TROUSERS.but(gloss=0.3)
RIM_TONE = 0.62  # brightness of a plate's rims


def _suit(model, plate):
    """Shared by both: a padded suit with plates on arms and legs."""
    trunk(
        model,
        BUILD,
        [(0.80, 0.0), (0.84, 0.01), (0.95, 0.014), (1.05, 0.01), (1.2, 0.016), (1.36, 0.018), (1.46, 0.016), (1.52, 0.02)],
        PADDING,
    )
    for side, sign in SIDES:
        leg = [(-0.12, 0.004), (0.1, 0.012), (0.5, 0.012), (0.95, 0.006), (1.1, 0.006), (1.5, 0.010), (1.84, 0.010), (1.86, -0.01)]
        arm = [(-0.16, 0), (0.0, 0.008), (0.4, 0.008), (0.9, 0), (1.1, 0), (1.5, 0.004), (1.84, 0.004), (1.86, -0.01)]
        limb(model, "Leg", side, BUILD, leg, SUIT)
        limb(model, "Arm", side, BUILD, arm, SLEEVE)
        _shell(model, "Arm", side, (1.2, 1.74), 0.020, plate)
        _shell(model, "Leg", side, (0.2, 0.78), 0.026, plate)
        _shell(model, "Leg", side, (1.2, 1.78), 0.024, plate)
        x, y, z = limb_point("Leg", side, 1.0)
        with model.pen(bone=side + "LowerLeg"):
            model.box((x, y, z + 0.085), (0.13, 0.17, 0.06), plate.shade(0.75), bevel=0.025)
            if not model.is_far:
                model.box((x, y, z + 0.112), (0.075, 0.10, 0.02), plate.shade(1.1), bevel=0.008)
        hand(model, side, sign, DARK_GLOVE, scale=1.3)
    clothes.gauntlets(model, BUILD, DARK_GLOVE, plate.shade(0.6))
    clothes.boots(model, BUILD, BLACK, size=1.16, top=1.74)
    clothes.belt(model, BUILD, BLACK, height=1.0, thickness=0.03)
    for x in (-0.17, -0.10, 0.10, 0.17):
        clothes.belt_bag(model, BUILD, x, STRAP.shade(1.3), height=0.975, size=(0.062, 0.10, 0.05))


def _shell(model, kind, side, span, thick, plate):
    """A plate around a limb, with dark rims."""
    begin, end = span
    rows = [
        (begin, 0.008),
        (begin + 0.01, thick),
        (begin + 0.06, thick + 0.003),
        ((begin + end) / 2, thick + 0.008),
        (end - 0.06, thick + 0.003),
        (end - 0.01, thick),
        (end, 0.006),
    ]
    rim = plate.shade(RIM_TONE)
    paints = [rim, rim, plate, plate.shade(0.92), rim, rim]
    limb(model, kind, side, BUILD, rows, paints, sides=9, smooth=30)


# (height, how far it protrudes from the plate). Lames overlap from top to bottom.
CHEST = (
    (1.05, -0.035),
    (1.06, 0.0),
    (1.125, 0.002),
    (1.127, 0.010),
    (1.20, 0.012),
    (1.202, 0.020),
    (1.38, 0.012),
    (1.44, -0.008),
    (1.455, -0.035),
)
CHEST_GAPS = (2, 4)


def _chest(model, plate, thick=0.055):
    paints = [plate.shade(RIM_TONE if band in CHEST_GAPS or not band else 1) for band in range(len(CHEST) - 1)]
    trunk(model, BUILD, [(height, thick + out) for height, out in CHEST], paints, sides=14, square=0.58, smooth=35)
    if not model.is_far:
        for x in (-0.17, 0.17):  # bolts
            for height in (1.245, 1.365):
                with model.pen(at=clothes.front(BUILD, x, height, thick + 0.006), turned=turn(y=x * 90), bone="Chest"):
                    model.lathe((0, 0, 0), [(0.013, 0), (0.010, 0.012)], CHROME, sides=6, axis="z")


def _collar(model, plate, high=1.60):
    rows = [(1.43, 0.03), (1.45, 0.085), (1.52, 0.105), (high, 0.112), (high, 0.09), (1.50, 0.02)]
    rim = plate.shade(RIM_TONE)
    trunk(model, BUILD, rows, [rim, plate, plate, rim, rim], sides=12, square=0.75, smooth=35)


def bulldozer(model):
    _suit(model, ARMOUR)
    _chest(model, ARMOUR)
    _collar(model, ARMOUR.shade(0.75), high=1.585)
    _blade(model)
    _engine(model)
    for side, sign in SIDES:  # square shoulders
        with model.pen(at=(sign * 0.275, 1.468, 0), turned=turn(z=-sign * 20), bone=side + "Shoulder"):
            model.box((0, 0, 0), (0.2, 0.11, 0.25), ARMOUR, bevel=0.03, edge=ARMOUR.shade(1.25))
            model.box((sign * 0.06, 0.004, 0), (0.035, 0.112, 0.256), POLICE_STRIPE, bevel=0.01)
    with model.pen(bone="Head"):
        _square_helmet(model)


def _blade(model):
    """A dozer blade with diagonal stripes, held by two pistons; its lower edge bends forward."""
    _, _, deep, ahead = trunk_row(BUILD, 1.2, 0.085)
    profile = ((1.40, 0.03), (1.30, 0.0), (1.16, 0.005), (1.06, 0.05))
    slant = 0.05
    with model.pen(bone="Spine"):
        for number, x in enumerate(np.arange(-3, 4) * 0.062):
            half = 0.031
            rings = []
            for y, z in profile[::-1]:
                # Stripes are slanted, except at the blade's ends.
                lean = (y - 1.23) / 0.17 * slant
                left = x - half + (lean if number > 0 else 0)
                right = x + half + (lean if number < 6 else 0)
                front, back = ahead + deep + z + 0.02, ahead + deep + z - 0.03
                rings.append([(left, y, back), (right, y, back), (right, y, front), (left, y, front)])
            model.loft(rings, PALE if number % 2 else POLICE_TROUSERS.but(gloss=0.4), 20)
        model.box((0, 1.06, ahead + deep + 0.058), (0.46, 0.025, 0.07), CHROME, bevel=0.006)
        model.box((0, 1.405, ahead + deep + 0.030), (0.46, 0.022, 0.06), ARMOUR.shade(0.6), bevel=0.006)
        for x in () if model.is_far else (-0.235, 0.235):
            model.box((x, 1.23, ahead + deep + 0.012), (0.022, 0.34, 0.075), ARMOUR.shade(0.6), bevel=0.006)
            path = [(x, 1.15, ahead + deep), (x * 1.03, 1.17, 0.09), (x * 1.03, 1.18, 0.0)]
            model.tube(path, [0.014, 0.014, 0.022], [CHROME, BLACK], 6)


def _engine(model):
    """An engine on the back, with a grille and two exhaust pipes."""
    _, _, deep, ahead = trunk_row(BUILD, 1.25, 0.07)
    with model.pen(at=(0, 1.27, ahead - deep - 0.03), bone="Chest"):
        model.box((0, 0, 0), (0.30, 0.25, 0.11), ARMOUR.shade(0.7), bevel=0.025, edge=ARMOUR)
        for height in () if model.is_far else (-0.07, -0.035, 0, 0.035, 0.07):
            model.box((0, height, -0.055), (0.19, 0.018, 0.02), CHROME.shade(0.7), bevel=0.004)
        for x in (-0.115, 0.115):
            profile = [(0.022, -0.05), (0.022, 0.22), (0.028, 0.225), (0.028, 0.30), (0.020, 0.305), (0.014, 0.27)]
            model.lathe((x, 0, -0.035), profile, [BLACK, CHROME, CHROME, CHROME, BLACK], sides=8)


def _square_helmet(model):
    """A box with a vision slit, a grille for the mouth and two lamps."""
    rows = [
        (1.585, 0.115, 0.120),
        (1.60, 0.128, 0.136),
        (1.665, 0.131, 0.140),
        (1.745, 0.131, 0.140),
        (1.80, 0.126, 0.134),
        (1.86, 0.100, 0.108),
        (1.868, 0.08, 0.09),
    ]
    model.rings(
        [(y, wide, deep, 0.012) for y, wide, deep in rows],
        [ARMOUR.shade(RIM_TONE), ARMOUR, ARMOUR, ARMOUR, ARMOUR.shade(0.8), ARMOUR],
        12,
        square=0.45,
        smooth=35,
    )
    model.box((0, 1.705, 0.140), (0.21, 0.056, 0.05), BLACK, bevel=0.012)
    model.box((0, 1.705, 0.160), (0.17, 0.03, 0.02), GLASS, bevel=0.004)
    model.box((0, 1.633, 0.146), (0.11, 0.05, 0.03), ARMOUR.shade(RIM_TONE), bevel=0.008)
    for x in (-0.024, 0, 0.024):
        model.box((x, 1.633, 0.161), (0.012, 0.034, 0.008), BLACK)
    model.box((0, 1.835, 0.01), (0.045, 0.075, 0.26), POLICE_STRIPE, bevel=0.012)
    for side in (-1, 1):
        model.lathe((side * 0.082, 1.795, 0.12), [(0.030, -0.03), (0.032, 0.034), (0.024, 0.036)], [BLACK, CHROME], sides=8, axis="z")
        model.lathe((side * 0.082, 1.795, 0.154), [(0.024, 0), (0.012, 0.006)], LANTERN, sides=8, axis="z")


def gravebreaker(model):
    _suit(model, GRAVE)
    _chest(model, GRAVE, thick=0.060)
    _collar(model, GRAVE.shade(0.7), high=1.64)
    for side, sign in SIDES:
        with model.pen(at=(sign * 0.24, 1.475, 0), turned=turn(z=-sign * 8), bone=side + "Shoulder"):
            _tombstone(model, sign)
    _lantern(model)
    _cartridges(model)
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
    with model.pen(at=clothes.front(BUILD, -0.13, 1.30, 0.095), bone="Chest"):
        model.lathe(
            (0, -0.05, 0),
            [(0.034, 0), (0.034, 0.016), (0.026, 0.018), (0.026, 0.07), (0.036, 0.072), (0.012, 0.10)],
            [BLACK, BLACK, LANTERN, BLACK, BLACK],
            sides=8,
        )


def _cartridges(model):
    """A belt of cartridges from the shoulder to the hip."""
    thick = 0.086
    line = [(0.19 - 0.34 * share, 1.415 - 0.32 * share) for share in np.linspace(0, 1, 13)]
    clothes.ribbon(model, [clothes.front(BUILD, x, height, thick) for x, height in line[::3]], 0.05, STRAP)
    if model.is_far:
        return
    for x, height in line[1:-1]:
        with model.pen(at=clothes.front(BUILD, x, height, thick + 0.012), turned=turn(y=x * 110, z=47), bone="Chest"):
            model.lathe((0, -0.036, 0), [(0.0105, 0), (0.0105, 0.05), (0.004, 0.074)], [GOLD, GOLD.shade(0.7)], sides=6)


def _hood(model):
    """A deep, round hood that shows only two slits."""
    low = vec(1.592, 1.592, 1.594, 1.60, 1.60, 1.59, 1.585, 1.585)
    band = GRAVE.shade(RIM_TONE)
    with model.pen(bone="Head"):
        head_shell(
            model,
            [(low, 0.01), (low, 0.034), (1.66, 0.036), (1.72, 0.036), (1.745, 0.037), (1.78, 0.036), (1.81, 0.040), (1.82, 0.040)],
            [BLACK, GRAVE, GRAVE.shade(0.9), band, GRAVE, GRAVE, GRAVE],
        )
        for side in (-1, 1):
            with model.pen(at=(side * 0.042, 1.70, 0.140), turned=turn(y=side * 24)):
                model.box((0, -0.004, -0.003), (0.078, 0.034, 0.012), BLACK, bevel=0.004)
                model.box((0, 0, 0), (0.055, 0.013, 0.012), LANTERN)
        _brim(model)


def _brim(model):
    """A steel rim all around, wider at the front."""
    wide = vec(0.078, 0.076, 0.070, 0.064, 0.060, 0.060, 0.060, 0.060)
    drop = vec(0.014, 0.013, 0.010, 0.008, 0.008, 0.010, 0.012, 0.012)
    rows = [(1.752, 0.030), (1.748 - drop, wide), (1.741 - drop, wide), (1.738, 0.030)]
    head_shell(model, rows, [GRAVE.shade(1.15), PALE, GRAVE.shade(RIM_TONE)], smooth=20)
