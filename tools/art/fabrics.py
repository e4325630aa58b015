"""Fabrics of the clothes: patterns in one texture, which tints the vertex colours.

A paint's `dye` names the fabric. The patterns tile, so that each face can use the cell of its fabric, wherever it is on
the body.
"""
import os

import numpy as np

from kit import *
from kit.gltf import FABRIC_CELLS, FABRICS, FIRST_FABRIC
from skeleton import BONES, SIDES
from skins import HELD_VALUES

MATERIAL, HELD = "Materials/People/Clothes", "Materials/People/HeldClothes"  # HELD is for the player's own arms
SIZE = 128  # pixels of a pattern; it covers FABRIC_PERIOD metres
Y, X = np.mgrid[:SIZE, :SIZE]


def _wave(place, period):
    """Returns the distance from the nearest seam, in pixels."""
    return np.minimum(place % period, -place % period)


def knit():
    """Vertical ribs, for cuffs and hems."""
    return 0.72 + 0.28 * np.clip(_wave(X + 0.5, 8) / 2.5, 0, 1)


def quilt():
    """Padded diamonds."""
    return 0.74 + 0.26 * np.clip(np.minimum(_wave(X + Y, 32), _wave(X - Y, 32)) / 5, 0, 1) ** 0.7


def baffles():
    """Padded horizontal tubes, lit from above."""
    share = (Y % 32) / 32
    return np.where(share < 0.06, 0.62, 1.0 - 0.24 * share**1.5)


def plaid():
    """A checked shirt."""
    bands = lambda place: np.where(place % 32 < 12, 0.80, 1.0) * np.where((place + 10) % 32 < 2, 0.85, 1.0)
    return bands(X) * bands(Y)


def herringbone():
    """Wool with rows of slanted lines."""
    slanted = np.where(X % 32 < 16, X + Y, Y - X)
    return np.where(slanted % 8 < 3, 0.87, 1.0) * np.where(X % 16 == 0, 0.92, 1.0)


def ripstop():
    """Fine squares, for uniforms."""
    return np.where((X % 16 == 0) | (Y % 16 == 0), 0.94, 1.0)


def twill():
    """Denim: steep, fine lines."""
    return np.where((X * 2 + Y) % 8 < 3, 0.88, 1.0)


def hair():
    """Strands of varying brightness."""
    strands = np.repeat(np.random.default_rng(3).uniform(0.72, 1.0, SIZE // 2), 2)
    return np.tile(strands, (SIZE, 1)) * (0.94 + 0.06 * np.sin(2 * np.pi * (Y * 2 + X * 3) / SIZE))


PATTERNS = (knit, quilt, baffles, plaid, herringbone, ripstop, twill, hair)
# The first cell is white, for everything else.
KNIT, QUILT, BAFFLES, PLAID, HERRINGBONE, RIPSTOP, TWILL, HAIR = range(FIRST_FABRIC + 1, FIRST_FABRIC + 1 + len(PATTERNS))


def save_fabrics():
    columns, rows = FABRIC_CELLS
    cells = [np.ones((SIZE * 2, SIZE * 2)), *(np.tile(pattern(), (2, 2)) for pattern in PATTERNS)]
    tones = np.concatenate([np.concatenate(cells[row * columns : (row + 1) * columns], 1) for row in range(rows)])
    save_picture(FABRICS, np.repeat(tones[..., None], 3, 2))
    for material, inside in ((MATERIAL, ""), (HELD, HELD_VALUES)):
        with open(os.path.join(DATA, material + ".material"), "w") as file:
            file.write(f'<Material Shader="Lit" Texture="{FABRICS}">{inside}</Material>\n')


def hanging():
    """Returns the pose in which fabrics are upright: with the arms down."""
    pose = Pose(BONES)
    for side, sign in SIDES:
        pose.place(side + "UpperArm", turned=turn(z=-sign * 45))
    return pose
