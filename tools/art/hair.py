"""Hair: locks that run from a parting or a whorl down to the hairline."""
from typing import NamedTuple

import numpy as np

from figure import CROWN, all_round, head_points, shrunk
from kit import *

MIDDLE = vec(0, 1.70, -0.005)  # centre of the skull, for projecting locks onto it
DEEPEST = 0.5  # thickness between two locks, relative to that on a lock

# Hairlines: eight heights from the forehead to the neck.
SHORT = (1.768, 1.772, 1.766, 1.750, 1.654, 1.645, 1.626, 1.620)
SWEPT = (1.772, 1.782, 1.772, 1.752, 1.654, 1.642, 1.616, 1.608)
RECEDING = (1.779, 1.788, 1.776, 1.746, 1.652, 1.644, 1.622, 1.615)
FULL = (1.760, 1.757, 1.748, 1.728, 1.648, 1.624, 1.600, 1.592)

WHORL = ((0.0, -0.030), (0.0, -0.050))


class Cut(NamedTuple):
    """A hairstyle. Eight values run from the forehead to the neck, fourteen around the head."""

    hairline: tuple
    parting: tuple = WHORL  # front and back end (x, z); a whorl is a short parting
    edge: tuple = 0.004  # thickness at the hairline
    volume: tuple = 0.012  # thickness halfway up
    ragged: float = 0.008  # metres that the locks reach below the hairline
    locks: int = 10
    root: float = 0.9  # thickness at the parting, relative to the volume

    def line(self, around):
        """Returns the height of the hairline."""
        return _value(self.hairline, around)


def _on_skull():
    """Samples the skull: directions from its centre, and distances."""
    around, heights = np.meshgrid(np.arange(0, 14, 0.25), np.linspace(1.58, CROWN - 0.001, 60))
    points = head_points(around.ravel(), heights.ravel()) - MIDDLE
    return unit(points), np.linalg.norm(points, axis=1)


SKULL_WAYS, SKULL_RADII = _on_skull()


def _over_skull(begin, end, share, thickness):
    """Returns points between `begin` and `end`, at this height above the skull."""
    begin, end = unit(begin - MIDDLE), unit(end - MIDDLE)
    angle = np.arccos(np.clip((begin * end).sum(1, keepdims=True), -1, 1))
    ways = unit(begin * np.sin(angle * (1 - share)) + end * np.sin(angle * share))
    cosines = ways @ SKULL_WAYS.T
    nearest = np.argsort(-cosines, axis=1, kind="stable")[:, :4]
    weights = 1 / (1.0001 - np.take_along_axis(cosines, nearest, 1))
    radii = (SKULL_RADII[nearest] * weights).sum(1) / weights.sum(1)
    return MIDDLE + ways * (radii + thickness)[:, None]


def hair(model, color, cut, scale=1.0):
    count = cut.locks * 2
    around = np.arange(count) * 14 / count
    is_lock = np.arange(count) % 2 == 0
    deep = np.where(is_lock, 1, DEEPEST)
    low = cut.line(around) - np.where(is_lock, cut.ragged, 0)
    edge, volume = _value(cut.edge, around) * deep, _value(cut.volume, around) * deep
    tips = head_points(around, low)
    roots = _roots(cut.parting, tips)
    rings = [
        head_points(around, low + 0.008, -0.014),
        head_points(around, low, edge),
        _over_skull(tips, roots, 0.24, edge * 0.3 + volume * 0.7),
        _over_skull(tips, roots, 0.5, volume),
        _over_skull(tips, roots, 0.76, (volume + volume.max()) / 2),
        _over_skull(tips, roots, 1.0, volume.max() * cut.root),
    ]
    tones = (1.0, 1.1, 0.92)
    locks = lambda band, column: color.shade(tones[(column + 1) // 2 % cut.locks % 3] * (0.75 if band == 4 else 1))
    with model.pen(bone="Head"):
        model.loft([shrunk(ring, scale) for ring in rings], locks, 22, is_open=True)


def _value(values, around):
    values = np.atleast_1d(vec(values))
    values = values if len(values) == 14 else all_round(values)
    return np.interp(around, np.arange(15), np.append(values, values[0]))


def _roots(parting, tips):
    """Returns the root of each lock on the parting, opposite its tip."""
    (front_x, front), (back_x, back) = parting
    share = np.clip((tips[:, 2] - back) / (front - back), 0, 1)
    return np.c_[back_x + (front_x - back_x) * share, np.full(len(tips), CROWN), back + (front - back) * share]
