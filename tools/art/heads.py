"""Faces that speak, blink and frown, and their hair."""
from typing import NamedTuple

import numpy as np

from figure import HEAD, head_ring, head_shell, hair_rows
from kit import *
from skeleton import PLACES, SIDES

EYE_RADIUS = 0.0165
EYE_WHITE, PUPIL = paint("#f2ece0", 0.6), paint("#14161b", 0.8)
MOUTH = paint("#3c1a1a")

JAW_ROWS = (1.583, 1.592, 1.614)
JAW_SHARE = (1, 1, 1, 0.8, 0.35, 0, 0, 0)  # from the chin to the back


class Jaw(NamedTuple):
    """How the lower part of a face differs from the common one."""

    wide: float = 1.0
    chin: float = 0.0  # metres that it reaches further down
    ahead: float = 0.0  # and forward


SQUARE, ROUND, NARROW, FINE = Jaw(1.11, 0.003, 0.005), Jaw(1.1, -0.003, -0.003), Jaw(0.87, 0.009, 0.002), Jaw(0.88, -0.001)
JAW_TOP, CHIN_TOP, JAW_BOTTOM = 1.665, 1.618, 1.566

# Brows: how high they are at the nose, in the middle and outside.
STERN, CALM, OPEN = (1.713, 1.722, 1.716), (1.719, 1.723, 1.714), (1.720, 1.727, 1.718)

# Hairlines: eight heights from the forehead to the neck.
SHORT = (1.768, 1.772, 1.764, 1.738, 1.694, 1.650, 1.626, 1.620)
SWEPT = (1.772, 1.782, 1.770, 1.742, 1.694, 1.648, 1.616, 1.608)
RECEDING = (1.798, 1.790, 1.765, 1.725, 1.690, 1.650, 1.622, 1.615)
FULL = (1.760, 1.757, 1.745, 1.712, 1.672, 1.630, 1.600, 1.592)


def face(model, skin, iris, brow_color, scale=1.0, brows=STERN, jaw=Jaw(), nose=1.0):
    """`nose`: how large it is."""
    _skull(model, skin, scale, jaw)
    _nose(model, skin, scale, nose)
    _mouth(model, skin.shade(0.78), scale)
    for side, sign in SIDES:
        _eye(model, side, skin, iris, scale)
        _brow(model, side, sign, brow_color, scale, brows)
        with model.pen(bone="Head"):
            ear = ((-0.018, 1.665), (0.002, 1.660), (0.010, 1.695), (0.002, 1.716), (-0.018, 1.708))
            model.loft([[(sign * x * scale, y, z) for z, y in ear] for x in (0.08, 0.097)], skin.shade(0.93))


def _jaw_ring(heights, thickness, jaw, scale):
    """As head_ring(), with this jaw."""
    points = head_ring(heights, thickness)
    x, y, z = points.T
    share = np.clip((JAW_TOP - y) / 0.05, 0, 1) * np.clip((y - JAW_BOTTOM) / 0.02, 0, 1)
    chin = share * np.clip((CHIN_TOP - y) / 0.015, 0, 1) * np.clip(z / 0.08, 0, 1)
    return _on_head(points + np.c_[x * (jaw.wide - 1) * share, -jaw.chin * chin, jaw.ahead * chin], scale)


def _skull(model, skin, scale, jaw):
    """Up to where the hair covers it."""
    heights = [height for height in HEAD if height < 1.79]
    binds = []
    for height in heights:
        shares = JAW_SHARE if height in JAW_ROWS else [0] * 8
        trunk_bone = "Neck" if height < 1.57 else "Head"
        half = [model.bind("Jaw", trunk_bone, share) for share in shares]
        binds += half + half[6:0:-1]
    model.loft([_jaw_ring(height, 0, jaw, scale) for height in heights], skin, 45, binds, is_open=True)


def _on_head(points, scale):
    eye = PLACES["RightEye"] * (0, 1, 1)
    return (vec(points) - eye) * scale + eye


def _nose(model, skin, scale, size):
    rows = (
        (1.654, 0.016, 0.009, 0.102, 0.011),
        (1.660, 0.017, 0.010, 0.104, 0.025),
        (1.668, 0.015, 0.008, 0.104, 0.028),
        (1.688, 0.010, 0.006, 0.102, 0.019),
        (1.708, 0.010, 0.006, 0.104, 0.011),
    )
    with model.pen(bone="Head"):
        model.loft(
            [
                _on_head([(x * size, y, back + ahead * size) for x, ahead in ((-wide, 0), (-narrow, out), (narrow, out), (wide, 0))], scale)
                for y, wide, narrow, back, out in rows
            ],
            skin.shade(1.03),
            30,
        )


def _mouth(model, lips, scale):
    """Two lips from corner to corner, with the dark of the mouth between them once they part."""
    corner = ((0.026, 1.626, 0.1035), (0.014, 1.626, 0.108), (0, 1.626, 0.1095))
    shares = (("LipCorner", 1.0), ("LipCorner", 0.4))
    for middle, up, thick in (("LipUpper", 1, 0.0042), ("LipLower", -1, 0.0052)):
        path = vec([*corner, *[(-x, y, z) for x, y, z in corner[1::-1]]]) + (0, up * thick * 0.8, 0)
        binds = [model.bind("Right" + bone, middle, share) for bone, share in shares] + [model.bind(middle)]
        binds += [model.bind("Left" + bone, middle, share) for bone, share in shares[::-1]]
        model.tube(_on_head(path, scale), [0.0012, thick, thick, thick, 0.0012], lips, 4, binds, side=(0, 1, 0), square=1)
    line = vec([*corner, *[(-x, y, z) for x, y, z in corner[1::-1]]]) + (0, 0, 0.0006)
    upper = [model.bind("RightLipCorner"), *[model.bind("LipUpper")] * 3, model.bind("LeftLipCorner")]
    lower = [model.bind("RightLipCorner"), *[model.bind("LipLower")] * 3, model.bind("LeftLipCorner")]
    points = _on_head(np.concatenate([line + (0, 0.0004, 0), line - (0, 0.0004, 0)]), scale)
    model.surface(points, [(i, i + 1, i + 6, i + 5) for i in range(4)], MOUTH, binds=upper + lower, closed=False)


def _eye(model, side, skin, iris, scale):
    """A ball with its iris, and two lids that turn about its middle."""
    at, radius = PLACES[side + "Eye"] * (scale, 1, 1), EYE_RADIUS * scale
    arc = lambda degrees: (radius * np.sin(np.radians(degrees)), radius * np.cos(np.radians(degrees)))
    with model.pen(bone=side + "Eye"):
        model.lathe(at, [arc(80), arc(34), arc(15)], [EYE_WHITE, iris], sides=8, axis="z", smooth=60)
        model.lathe(at, [arc(16), arc(5)], PUPIL, sides=5, axis="z")
    for lid, begin, end in (("LidUpper", 17, 100), ("LidLower", -38, -100)):
        with model.pen(bone=side + lid):
            _lid(model, at, radius * 1.16, begin, end, skin.shade(0.86))


def _lid(model, at, radius, begin, end, color):
    """Part of a ball, from its open edge to where it is hidden."""
    rings = []
    for up in np.radians(np.linspace(begin, end, 3)):
        around = np.radians(np.linspace(-75, 75, 5))
        rings.append(at + radius * np.c_[np.sin(around), np.cos(around) * np.sin(up), np.cos(around) * np.cos(up)])
    points = np.concatenate(rings)
    faces = [(row * 5 + i, row * 5 + i + 1, row * 5 + i + 6, row * 5 + i + 5) for row in range(2) for i in range(4)]
    if begin < 0:
        faces = [face[::-1] for face in faces]
    model.surface(points, faces, color, 60, closed=False)


def _brow(model, side, sign, color, scale, heights):
    path = [(sign * x, y, z) for y, (x, z) in zip(heights, ((0.016, 0.1135), (0.036, 0.1105), (0.060, 0.092)))]
    with model.pen(bone=side + "Brow"):
        model.tube(
            _on_head(path, scale), [(0.0062, 0.004), (0.0058, 0.004), (0.003, 0.003)], color, 4, side=(0, 1, 0), square=0.6
        )


def hair(model, color, hairline=SHORT, thickness=0.006, volume=0.008, scale=1.0):
    """Thickness: one number or eight, from the forehead to the neck."""
    locks = lambda band, column: color.shade(1.0 if column % 3 else 1.1)
    with model.pen(bone="Head"):
        head_shell(model, hair_rows(hairline, thickness, volume), locks, scale, smooth=18)


def beard(model, color, jaw=Jaw(), scale=1.0):
    """Around chin and cheeks; behind the ears it vanishes in the head."""
    deep = (0.007, 0.007, 0.007, 0.006, 0.003, -0.006, -0.01, -0.01)
    hidden = [-0.006] * 8
    rows = [
        ((1.585,) * 8, hidden),
        ((1.581, 1.581, 1.584, 1.592, 1.600, 1.6, 1.6, 1.6), deep),
        ((1.606, 1.606, 1.610, 1.632, 1.650, 1.65, 1.65, 1.65), deep),
        ((1.614, 1.614, 1.632, 1.654, 1.684, 1.68, 1.68, 1.68), hidden),
    ]
    binds = []
    for number in range(4):
        shares = (1, 1, 0.9, 0.6, 0.2, 0, 0, 0) if number < 3 else (1, 1, 0.4, 0, 0, 0, 0, 0)
        half = [model.bind("Jaw", "Head", share) for share in shares]
        binds += half + half[6:0:-1]
    model.loft([_jaw_ring(heights, thickness, jaw, scale) for heights, thickness in rows], color, 45, binds)


def moustache(model, color, scale=1.0):
    path = [
        (x, y, z)
        for x, y, z in (
            (-0.032, 1.632, 0.106),
            (-0.016, 1.643, 0.114),
            (0, 1.647, 0.1165),
            (0.016, 1.643, 0.114),
            (0.032, 1.632, 0.106),
        )
    ]
    with model.pen(bone="LipUpper"):
        model.tube(_on_head(path, scale), [0.002, 0.0075, 0.006, 0.0075, 0.002], color, 5, side=(0, 1, 0))
