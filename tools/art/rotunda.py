"""Rings of eight sides, of which a round place is built. Side 0 lies in the north and the others follow clockwise; a ring is
told by how far its sides are from the middle of the map."""
import numpy as np

from kit import *
from level import BORDER, SLAB, Solid

SIDES = range(8)
TURN = 45.0  # degrees from side to side
HALF = np.tan(np.radians(TURN / 2))  # of a side, for each metre from the middle


def place(side, ring, along=0.0):
    """(x, z) on a side; `along` goes clockwise from its middle."""
    angle = np.radians(TURN * side)
    x, z = ring * np.sin(angle) + along * np.cos(angle), ring * np.cos(angle) - along * np.sin(angle)
    return round(float(x), 4), round(float(z), 4)


def corner(side, ring):
    """Where a side ends and the next one begins."""
    return place(side, ring, ring * HALF)


# Of eight corners. Wedges that meet in the middle would show, as each has light of its own.
WHOLE = ((0, 1, 2, 3), (0, 3, 4, 7), (4, 5, 6, 7))


def _pieces(inner, outer, sides):
    """Of what lies flat between two rings, clockwise as seen from above."""
    if not inner:
        return [[corner(side, outer) for side in piece] for piece in WHOLE]
    return [[corner(side - 1, inner), corner(side - 1, outer), corner(side, outer), corner(side, inner)] for side in sides]


def floor(level, area, inner, outer, height, paint, material=PLAIN, sides=SIDES, texels=1.0, is_ceiling=False):
    """What lies flat between two rings."""
    with level.pens(area, (0, height, 0), material=material, texels=texels) as models:
        for model in models:
            for points in _pieces(inner, outer, sides):
                points = [(x, 0, z) for x, z in (points[::-1] if is_ceiling else points)]
                model.surface(points, [(0, 1, 2, 3)], paint, closed=False)


def carry(level, inner, outer, height, surface, sides=SIDES):
    """Holds people up there."""
    for side in sides:
        x, z = place(side, (inner + outer) / 2)
        level.solids.append(Solid((x, height - SLAB / 2, z), (2 * outer * HALF, SLAB, outer - inner), (0, TURN * side, 0), surface, True))


def inside(level, area, ring, height, finish, floor=0.0, sides=SIDES):
    """Walls that are seen from the middle."""
    for side in sides:
        level.wall(area, corner(side - 1, ring), corner(side, ring), height, finish, floor)


def outside(level, area, ring, height, finish, sides=SIDES):
    """Walls that are seen from without."""
    for side in sides:
        level.wall(area, corner(side, ring), corner(side - 1, ring), height, finish, bend=TURN)


def border(level, side, ring):
    """Where the map ends."""
    x, z = place(side, ring + 0.5)
    level.solids.append(Solid((x, 5, z), (2 * ring * HALF + 1, 10, 1), (0, TURN * side, 0), BORDER))
