"""Animated faces: they speak, blink and frown."""
from typing import NamedTuple

import numpy as np

from figure import head_points, head_ring, shrunk
from kit import *
from skeleton import PLACES, SIDES

EYE_RADIUS = 0.0185
EYE_WHITE, PUPIL = paint("#f2ece0", 0.6), paint("#14161b", 0.8)
MOUTH = paint("#3c1a1a")
GLINT = ((-0.36, 0.17), (-0.17, 0.17), (-0.17, 0.36), (-0.36, 0.36))  # reflection on the eye, towards (x, y, 1)
LIP_TONE = (0.87, 0.73, 0.71)  # factors for the skin's red, green and blue

# The skull's grid: heights, and columns from the nose around to the back. Denser where the face has details.
ROWS = (1.500, 1.560, 1.581, 1.592, 1.606, 1.622, 1.642, 1.662, 1.680, 1.702, 1.719, 1.748, 1.785)
COLUMNS = vec(0, 0.55, 1.1, 1.75, 2.5, 3.3, 4.7, 7)
# Facial features as bumps on the skull: (x, y, radius in x and y, depth), in metres.
FORMS = (
    (0.036, 1.691, 0.017, 0.011, -0.008),  # eye socket
    (0.034, 1.720, 0.026, 0.008, 0.004),  # brow ridge
    (0.058, 1.664, 0.017, 0.013, 0.006),  # cheekbone
    (0.056, 1.626, 0.017, 0.016, -0.005),  # cheek
    (0.000, 1.630, 0.026, 0.014, 0.003),  # lips
    (0.000, 1.593, 0.020, 0.010, 0.005),  # chin
    (0.078, 1.740, 0.016, 0.020, -0.004),  # temple
)
JAW_ROWS = (1.581, 1.592, 1.606)
JAW_SHARE = (1, 1, 1, 1, 0.85, 0.4, 0, 0)  # skin weight of the jaw in JAW_ROWS, from the chin to the back


class Jaw(NamedTuple):
    """The shape of the lower face, relative to the shared head."""

    wide: float = 1.0
    chin: float = 0.0  # metres that it is longer
    ahead: float = 0.0  # metres that it protrudes


SQUARE, ROUND, NARROW, FINE = Jaw(1.11, 0.003, 0.005), Jaw(1.1, -0.003, -0.003), Jaw(0.87, 0.009, 0.002), Jaw(0.88, -0.001)
JAW_TOP, CHIN_TOP, JAW_BOTTOM = 1.665, 1.618, 1.566


class Look(NamedTuple):
    """The neutral expression, in millimetres and degrees."""

    brows: tuple = (0, 0, 0)  # height of the brows: inner end, middle, outer end
    raised: float = 0.0  # height difference of the right brow to the left one
    thick: float = 1.0  # scale of the brows
    lids: tuple = (22, -31)  # upper and lower edge of the open eye
    smile: float = 0.0  # height of the mouth's corners
    smirk: float = 0.0  # height difference of the right corner to the left one
    mouth: float = 1.0  # scale of its width
    lips: float = 1.0  # scale of their thickness


BROW = ((0.016, 1.7195, 0.1155), (0.036, 1.7245, 0.1130), (0.060, 1.715, 0.0945))


def face(model, skin, iris, brow_color, hairline, scale=1.0, look=Look(), jaw=Jaw(), nose=1.0):
    """Draws a head. hairline: function that returns its height around the head; nose: scale."""
    _skull(model, skin, scale, jaw, hairline)
    _nose(model, skin, scale, nose)
    _mouth(model, skin, scale, look)
    for side, sign in SIDES:
        if model.is_far:
            _far_eye(model, side, scale)
        else:
            _eye(model, side, skin, iris, scale, look.lids)
        _brow(model, side, sign, brow_color, scale, look)
        _ear(model, sign, skin, scale)


def _jawed(points, jaw):
    """Applies a jaw's shape to points."""
    x, y, z = points.T
    share = np.clip((JAW_TOP - y) / 0.05, 0, 1) * np.clip((y - JAW_BOTTOM) / 0.02, 0, 1)
    chin = share * np.clip((CHIN_TOP - y) / 0.015, 0, 1) * np.clip(z / 0.08, 0, 1)
    return points + np.c_[x * (jaw.wide - 1) * share, -jaw.chin * chin, jaw.ahead * chin]


def _skull(model, skin, scale, jaw, hairline):
    """The skull is lower under the hair, so that its corners don't poke through."""
    around = np.concatenate([COLUMNS, 14 - COLUMNS[-2:0:-1]])
    rings, binds = [], []
    for height in ROWS:
        x, y, z = head_points(around, height).T
        forms = ((np.abs(x) - at_x, y - at_y, wide, high, much) for at_x, at_y, wide, high, much in FORMS)
        out = sum(much * np.exp(-((aside / wide) ** 2) - (up / high) ** 2) for aside, up, wide, high, much in forms)
        out = out * (z > 0) - 0.018 * np.clip((height - hairline(around)) / 0.025, 0, 1)
        rings.append(shrunk(_jawed(head_points(around, height, out), jaw), scale))
        shares = JAW_SHARE if height in JAW_ROWS else [0] * len(COLUMNS)
        rest = "Neck" if height < 1.57 else "Head"
        half = [model.bind("Jaw", rest, share) if share else model.bind(rest) for share in shares]
        binds += half + half[-2:0:-1]
    model.loft(rings, skin, 48, binds, is_open=True)


def _nose(model, skin, scale, size):
    # (height, half width at the face, half width of the ridge, z of the face, length)
    rows = (
        (1.653, 0.0125, 0.0060, 0.100, 0.013),
        (1.657, 0.0170, 0.0080, 0.102, 0.024),
        (1.667, 0.0155, 0.0075, 0.102, 0.030),
        (1.686, 0.0105, 0.0050, 0.102, 0.020),
        (1.704, 0.0100, 0.0055, 0.103, 0.013),
        (1.722, 0.0140, 0.0080, 0.104, 0.009),
    )
    rings = [
        [(x * size, y, back + ahead * size) for x, ahead in ((-wide, 0), (-narrow, out), (narrow, out), (wide, 0))]
        for y, wide, narrow, back, out in rows
    ]
    with model.pen(bone="Head"):
        model.loft([shrunk(ring, scale) for ring in rings], skin.shade(1.03), 65, caps=(skin.shade(0.8), None))


def _mouth(model, skin, scale, look):
    """Two lips with a dark mouth between them, visible when they part."""
    lips = skin._replace(**{name: getattr(skin, name) * tone for name, tone in zip(("red", "green", "blue"), LIP_TONE)})
    half = vec((0.026, 1.626, 0.1045), (0.014, 1.626, 0.1095), (0, 1.6255, 0.1115)) * (look.mouth, 1, 1)
    path = np.concatenate([half, half[1::-1] * (-1, 1, 1)])
    nearly = look.smile * 0.15
    path[:, 1] += vec(look.smile + look.smirk / 2, nearly, 0, nearly, look.smile - look.smirk / 2) / 1000
    shares = (("LipCorner", 1.0), ("LipCorner", 0.4))
    corner = (0.001 * look.lips, 0.0012)
    for middle, way, thick, tone in (("LipUpper", 1, 0.0040, 0.9), ("LipLower", -1, 0.0050, 1.0)):
        binds = [model.bind("Right" + bone, middle, share) for bone, share in shares] + [model.bind(middle)]
        binds += [model.bind("Left" + bone, middle, share) for bone, share in shares[::-1]]
        thick *= look.lips
        radii = [corner, *[(thick, 0.004)] * 3, corner]
        lip = path + (0, way * thick * 0.85, 0)
        model.tube(shrunk(lip, scale), radii, lips.shade(tone), 4, binds, side=(0, 1, 0), square=1, is_open=True)
    upper = [model.bind("RightLipCorner"), *[model.bind("LipUpper")] * 3, model.bind("LeftLipCorner")]
    lower = [model.bind("RightLipCorner"), *[model.bind("LipLower")] * 3, model.bind("LeftLipCorner")]
    line = path + (0, 0, 0.0032)
    points = shrunk(np.concatenate([line + (0, 0.0006, 0), line - (0, 0.0006, 0)]), scale)
    model.surface(points, [(i, i + 1, i + 6, i + 5) for i in range(4)], MOUTH, binds=upper + lower, closed=False)


def _eye(model, side, skin, iris, scale, lids):
    """An eyeball with an iris, and two lids that rotate around its centre."""
    at, radius = PLACES[side + "Eye"] * (scale, 1, 1), EYE_RADIUS * scale
    angle = (np.arange(8) + 0.5) * np.pi / 4
    ring = lambda out: radius * np.c_[np.sin(out) * np.cos(angle), np.sin(out) * np.sin(angle), np.full(8, np.cos(out))]
    with model.pen(at=at, bone=side + "Eye"):
        model.loft([ring(np.radians(out)) for out in (80, 41, 20, 0.1)], [EYE_WHITE, iris, PUPIL], 60, is_open=True)
        model.surface([radius * 1.02 * unit(vec(x, y, 1)) for x, y in GLINT], [(0, 1, 2, 3)], EYE_WHITE.but(glow=0.15), closed=False)
    upper, lower = lids
    lid, lash = skin.shade(1.12), skin.shade(0.35)  # compensates for the ambient occlusion of the eye socket
    with model.pen(bone=side + "LidUpper"):
        _lid(model, at, radius * 1.14, (upper, upper + 12, 60, 100), [lash, lid, lid])
    with model.pen(bone=side + "LidLower"):
        _lid(model, at, radius * 1.14, (lower, -65, -100), [lid, lid])


def _far_eye(model, side, scale):
    """The eye of the low-detail model: a dark face."""
    at = PLACES[side + "Eye"] * (scale, 1, 1) + (0, 0, 0.021)
    corners = [at + (0.014 * x, 0.006 * y, 0) for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
    with model.pen(bone="Head"):
        model.surface(corners, [(0, 1, 2, 3)], PUPIL, closed=False)


def _lid(model, at, radius, edges, paints):
    """A section of a sphere, from the lid's edge to its hidden end. One paint per band."""
    rings = []
    for up in np.radians(edges):
        around = np.radians(np.linspace(-75, 75, 5))
        rings.append(at + radius * np.c_[np.sin(around), np.cos(around) * np.sin(up), np.cos(around) * np.cos(up)])
    faces = [(row * 5 + i, row * 5 + i + 1, row * 5 + i + 6, row * 5 + i + 5) for row in range(len(paints)) for i in range(4)]
    if edges[0] < 0:
        faces = [face[::-1] for face in faces]
    model.surface(np.concatenate(rings), faces, [color for color in paints for _ in range(4)], 60, closed=False)


def _brow(model, side, sign, color, scale, look):
    up = vec(look.brows) + sign * look.raised / 2
    path = [(sign * x, y + more / 1000, z) for (x, y, z), more in zip(BROW, up)]
    radii = [(0.0060 * look.thick, 0.004), (0.0058 * look.thick, 0.004), (0.0026, 0.003)]
    with model.pen(bone=side + "Brow"):
        model.tube(shrunk(path, scale), radii, color, 4, side=(0, 1, 0), square=0.6)


# The rim in side view: (z, y).
EAR = vec((-0.016, 1.664), (-0.002, 1.656), (0.008, 1.672), (0.010, 1.698), (0.000, 1.716), (-0.018, 1.712))
EAR_MIDDLE = EAR.mean(0) + (0.003, 0.004)


def _ear(model, sign, skin, scale):
    ring = lambda x, size, lean: [(sign * (x - lean * (z - 0.01)), y, z) for z, y in EAR_MIDDLE + (EAR - EAR_MIDDLE) * size]
    rings = [shrunk(ring(*row), scale) for row in ((0.074, 0.80, 0), (0.089, 0.92, 0.30), (0.087, 0.52, 0.30))]
    with model.pen(bone="Head"):
        model.loft(rings, skin, 30, caps=(None, skin.shade(0.76)))


def beard(model, color, jaw=Jaw(), scale=1.0):
    """A beard around chin and cheeks. Behind the ears it is hidden in the head."""
    deep = (0.013, 0.012, 0.010, 0.008, 0.003, -0.01, -0.02, -0.02)
    hidden = (-0.006, -0.006, -0.006, -0.006, -0.006, -0.01, -0.02, -0.02)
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
    rings = [shrunk(_jawed(head_ring(heights, thickness), jaw), scale) for heights, thickness in rows]
    model.loft(rings, color, 45, binds, is_open=True)


def moustache(model, color, _, scale=1.0):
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
        model.tube(shrunk(path, scale), [0.002, 0.0075, 0.006, 0.0075, 0.002], color, 5, side=(0, 1, 0))
