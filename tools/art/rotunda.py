"""Octagonal rings for round places. Side 0 is north, the others follow clockwise. A ring is given by the distance of
its sides from the centre of the map."""
import numpy as np

from kit import *
from level import BORDER, SLAB, Solid

SIDES = range(8)
TURN = 45.0  # degrees between adjacent sides
HALF = np.tan(np.radians(TURN / 2))  # half the length of a side, per metre of distance


def place(side, ring, along=0.0):
    """Returns a point (x, z) on a side. `along` is the clockwise offset from its middle."""
    angle = np.radians(TURN * side)
    x, z = ring * np.sin(angle) + along * np.cos(angle), ring * np.cos(angle) - along * np.sin(angle)
    return round(float(x), 4), round(float(z), 4)


def corner(side, ring):
    """Returns the corner at the clockwise end of a side."""
    return place(side, ring, ring * HALF)


# Quads that fill an octagon. Wedges around the centre would have visible seams in the lightmap.
WHOLE = ((0, 1, 2, 3), (0, 3, 4, 7), (4, 5, 6, 7))


def _pieces(inner, outer, sides):
    """Returns the quads of a flat ring, clockwise seen from above."""
    if not inner:
        return [[corner(side, outer) for side in piece] for piece in WHOLE]
    return [[corner(side - 1, inner), corner(side - 1, outer), corner(side, outer), corner(side, inner)] for side in sides]


def floor(level, area, inner, outer, height, paint, material=PLAIN, sides=SIDES, texels=1.0, is_ceiling=False):
    """Adds a flat ring."""
    with level.pens(area, (0, height, 0), material=material, texels=texels) as models:
        for model in models:
            for points in _pieces(inner, outer, sides):
                points = [(x, 0, z) for x, z in (points[::-1] if is_ceiling else points)]
                model.surface(points, [(0, 1, 2, 3)], paint, closed=False)


def carry(level, inner, outer, height, surface, sides=SIDES):
    """Adds the colliders of a walkable ring."""
    for side in sides:
        x, z = place(side, (inner + outer) / 2)
        level.solids.append(Solid((x, height - SLAB / 2, z), (2 * outer * HALF, SLAB, outer - inner), (0, TURN * side, 0), surface, True))


def inside(level, area, ring, height, finish, floor=0.0, sides=SIDES):
    """Adds walls that face the centre."""
    for side in sides:
        level.wall(area, corner(side - 1, ring), corner(side, ring), height, finish, floor)


def outside(level, area, ring, height, finish, sides=SIDES):
    """Adds walls that face outwards."""
    for side in sides:
        level.wall(area, corner(side, ring), corner(side - 1, ring), height, finish, bend=TURN)


def border(level, side, ring):
    """Adds the invisible boundary of the map."""
    x, z = place(side, ring + 0.5)
    level.solids.append(Solid((x, 5, z), (2 * ring * HALF + 1, 10, 1), (0, TURN * side, 0), BORDER))
