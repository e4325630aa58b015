"""Seating furniture in the style of each place (see interiors.Taste). The functions draw at the pen: origin at the
centre on the floor, back towards +z."""
import numpy as np

from kit import *

CHANNELS = 4  # vertical pads of a backrest, per seat


def _legs(model, paint, x, z, height, thick=0.05):
    """Four tapered legs."""
    for side in (-x, x):
        for end in (-z, z):
            model.box((side, height / 2, end), (thick * 0.6, height, thick * 0.6), paint, taper=1.7)


def chair(model, taste):
    """A chair with a padded seat and a slatted back."""
    model.box((0, 0.41, 0), (0.44, 0.06, 0.43), taste.wood)
    model.box((0, 0.46, -0.01), (0.46, 0.07, 0.46), taste.cushion, bevel=0.028)
    for side in (-1, 1):
        model.box((side * 0.19, 0.2, -0.18), (0.032, 0.4, 0.032), taste.wood, taper=1.5)
        model.tube([(side * 0.2, 0, 0.25), (side * 0.195, 0.45, 0.2), (side * 0.19, 0.97, 0.3)], [0.022, 0.03, 0.024], taste.wood, sides=4, square=1)
    with model.pen(at=(0, 0.46, 0.205), turned=turn(x=11)):
        model.box((0, 0.46, 0), (0.46, 0.11, 0.034), taste.wood, bevel=0.012)
        model.box((0, 0.17, 0), (0.36, 0.04, 0.024), taste.wood)
        for x in (-0.11, 0, 0.11):
            model.box((x, 0.3, 0), (0.055, 0.24, 0.014), taste.panel)


def office_chair(model, taste):
    """A swivel chair with five castors and armrests."""
    for angle in range(0, 360, 72):
        with model.pen(turned=turn(y=angle)):
            model.box((0, 0.085, 0.16), (0.045, 0.04, 0.28), INK)
            model.box((0, 0.03, 0.28), (0.05, 0.06, 0.06), DARK)
    model.lathe((0, 0, 0), [(0.035, 0.08), (0.035, 0.26), (0.02, 0.26), (0.02, 0.42)], [INK, CHROME, CHROME], sides=6)
    model.box((0, 0.425, 0), (0.36, 0.03, 0.34), INK)
    model.box((0, 0.485, 0), (0.52, 0.1, 0.5), taste.cushion, bevel=0.04)
    for side in (-1, 1):
        model.box((side * 0.29, 0.685, 0), (0.06, 0.03, 0.28), INK)
        model.box((side * 0.285, 0.55, 0.04), (0.025, 0.26, 0.05), INK)
    with model.pen(at=(0, 0.56, 0.25), turned=turn(x=8)):
        model.box((0, 0.02, 0.05), (0.07, 0.34, 0.025), INK)
        model.box((0, 0.32, 0.0), (0.47, 0.5, 0.08), taste.cushion, bevel=0.036, taper=0.9)
        model.box((0, 0.13, -0.03), (0.38, 0.16, 0.06), taste.cushion.shade(0.9), bevel=0.026)


def armchair(model, taste, width=0.9):
    """An armchair, or a sofa if it is wide."""
    (_club_chair if taste.is_club else _lounge_chair)(model, taste, width)


def _seats(width, arms):
    """Returns (centre, width) of each seat."""
    count, inner = max(int(width / 0.8 + 0.5), 1), width - 2 * arms
    return [((seat + 0.5) * inner / count - inner / 2, inner / count) for seat in range(count)]


def _club_chair(model, taste, width):
    """A leather club chair with rolled arms and a channelled back."""
    dark, seats = taste.cushion.shade(0.72), _seats(width, 0.17)
    model.box((0, 0.05, 0.01), (width - 0.08, 0.1, 0.68), taste.wood)
    model.box((0, 0.22, 0), (width - 0.12, 0.26, 0.7), dark, bevel=0.02)
    for x, wide in seats:
        model.box((x, 0.41, -0.07), (wide - 0.012, 0.17, 0.64), taste.cushion, bevel=0.05)
    _channels(model, taste.cushion, width - 0.2, CHANNELS * len(seats))
    arm = [(-0.08, 0.1), (-0.08, 0.43), (-0.11, 0.49), (-0.09, 0.57), (0, 0.6), (0.09, 0.57), (0.11, 0.49), (0.08, 0.43), (0.08, 0.1)]
    for side in (-1, 1):
        with model.pen(at=(side * (width / 2 - 0.1), 0, -0.01), turned=turn(y=90)):
            model.slab(arm, 0.76, taste.cushion, bevel=0.025)
        with model.pen(at=(side * (width / 2 - 0.1), 0, -0.394)):
            model.flat([(x * 0.62, 0.1 + (y - 0.1) * 0.9) for x, y in arm], taste.wood)


def _channels(model, paint, width, count):
    """A slightly reclined backrest with vertical padding and a rounded upper edge."""
    seams = np.linspace(-width / 2, width / 2, count + 1)
    x = np.concatenate([[seam, seam + 0.3 * width / count, seam + 0.7 * width / count] for seam in seams[:-1]] + [[seams[-1]]])
    front = np.where(np.arange(len(x)) % 3, -0.045, 0.0)
    rings = []
    for y, z, deep in ((0.3, 0.2, 0.17), (0.78, 0.25, 0.15), (0.88, 0.29, 0.09), (0.9, 0.33, 0.03)):
        ring = np.c_[x, np.full(len(x), y), z + front * min(deep * 8, 1)]
        rings.append(np.concatenate([ring, [(width / 2, y, z + deep), (-width / 2, y, z + deep)]]))
    model.loft(rings, paint, smooth=50)


def _lounge_chair(model, taste, width):
    """Loose cushions in a low frame on thin legs. Sofas have a pillow."""
    seats = _seats(width, 0.11)
    _legs(model, taste.trim, width / 2 - 0.08, 0.3, 0.17)
    model.box((0, 0.2, 0.01), (width - 0.02, 0.06, 0.74), taste.wood)
    for side in (-1, 1):
        outline = [(-0.37, 0.23), (0.38, 0.23), (0.4, 0.7), (0.34, 0.72), (-0.37, 0.56)]
        model.slab(outline, 0.1, taste.cushion.shade(0.88), bevel=0.03, at=side * (width / 2 - 0.05))
    with model.pen(at=(0, 0.5, 0.35), turned=turn(x=7)):
        model.box((0, -0.02, 0), (width - 0.18, 0.5, 0.07), taste.cushion.shade(0.82), bevel=0.02)
        for x, wide in seats:
            model.box((x, 0.13, -0.12), (wide - 0.016, 0.42, 0.17), taste.cushion, bevel=0.055)
    for x, wide in seats:
        model.box((x, 0.32, -0.08), (wide - 0.012, 0.19, 0.62), taste.cushion, bevel=0.05)
    if len(seats) > 1:
        with model.pen(at=(seats[0][0] - 0.06, 0.58, 0.07), turned=turn(x=24) @ turn(z=10)):
            model.box((0, 0, 0), (0.4, 0.36, 0.15), taste.pillow, bevel=0.065)
