"""Hands with gripping fingers, and boots with bending toes."""
import numpy as np

from kit import *
from skeleton import PLACES

DARK_GLOVE = paint("#3d4350", 0.3)

# (z across the knuckles, bone, length, thickness)
FINGERS = (
    (0.033, "Index", 0.080, 0.0105),
    (0.011, "Middle", 0.086, 0.0108),
    (-0.011, "Middle", 0.081, 0.0104),
    (-0.033, "Middle", 0.068, 0.0096),
)
THUMB = 0.0112  # half of its thickness
THUMB_OUT = 0.008  # offset from its bones, so that it isn't inside the hand when it points forward
BEVEL, EDGE = 0.0065, 1.12  # metres, and factor of brightness
FINGER_TONE, PAD_TONE, BALL_TONE = 1.35, 1.7, 1.5  # brightness, relative to the back of the glove


def hand(model, side, sign, paint, fingertips=None, scale=1.0):
    """A hand made of rigid blocks. The palm faces the thigh. `fingertips` is the paint for fingerless gloves. The wrist
    is part of the glove's cuff or the arm."""
    wrist, knuckles = PLACES[side + "Hand"], PLACES[side + "IndexProximal"] * (1, 1, 0)
    along = unit(knuckles - wrist)
    fingers = paint.shade(FINGER_TONE)
    fingertips = fingertips or fingers
    _palm(model, side, wrist, knuckles, paint, scale)
    for z, finger, length, thick in FINGERS:
        root = knuckles + vec(0, 0, z) * scale
        joint = root + along * np.linalg.norm(PLACES[side + finger + "Distal"] - PLACES[side + finger + "Proximal"])
        tip = root + along * length * scale
        size = vec(thick, thick) * scale
        _block(model, side + finger + "Proximal", root - along * 0.014, joint + along * 0.005, size * 1.1, fingers, 0.96)
        _block(model, side + finger + "Distal", joint - along * 0.005, tip, size * 1.02, fingertips, 0.84)
    first, second = (PLACES[side + joint] + (0, 0, THUMB_OUT) for joint in ("ThumbProximal", "ThumbDistal"))
    if model.is_close:
        _knuckles(model, side, sign, knuckles, along, paint.shade(PAD_TONE), scale)
        with model.pen(bone=side + "Hand"):  # the ball of the thumb
            ball = [wrist + (knuckles - wrist) * 0.02 + vec(0, 0, 0.012), (wrist + first) / 2 + vec(0, 0, 0.004), first - unit(second - first) * 0.006]
            model.tube(ball, vec(0.016, 0.0215, 0.0145) * scale, paint.shade(BALL_TONE), 4, side=(0, 0, 1), smooth=70, is_open=True)
    along = unit(second - first)
    size = vec(THUMB, THUMB) * scale
    _block(model, side + "ThumbProximal", first - along * 0.014, second + along * 0.005, size * 1.28, fingers, 0.84)
    _block(model, side + "ThumbDistal", second - along * 0.005, second + along * 0.029 * scale, size, fingertips, 0.88)


# From the wrist to the knuckles: (position, half width, half thickness)
PALM = (
    (-0.06, 0.029, 0.024),
    (0.22, 0.034, 0.0225),
    (0.55, 0.041, 0.0215),
    (0.88, 0.0445, 0.0195),
    (1.08, 0.041, 0.015),
)
HEEL = ((-0.32, 0.014, 0.012),)  # rounds it off, where a bent wrist would show its end


def _palm(model, side, wrist, knuckles, paint, scale):
    """The back of the hand: starts in the wrist, then becomes wider and flatter."""
    rows = HEEL + PALM if model.is_close else PALM[::3]
    path = [wrist + (knuckles - wrist) * share for share, *_ in rows]
    with model.pen(bone=side + "Hand"):
        model.tube(path, [vec(size) * scale for _, *size in rows], paint, 6, side=(0, 0, 1), square=0.5, smooth=60 if model.is_close else 35)


def _knuckles(model, side, sign, knuckles, along, paint, scale):
    """Knuckle pads on the back of the glove."""
    back = vec(sign * abs(along[1]), abs(along[0]), 0)
    for z, *_ in FINGERS:
        at = knuckles - along * 0.010 + (back * 0.0195 + vec(0, 0, z)) * scale
        with model.pen(at=at, turned=np.c_[along, back, np.cross(along, back)], bone=side + "Hand"):
            model.box((0, 0, 0), vec(0.026, 0.008, 0.017) * scale, paint, taper=0.7)


def _block(model, bone, start, end, half, paint, taper):
    """A tapered block from start to end. half: (half thickness, half width)."""
    along = unit(end - start)
    across = unit(vec(0, 0, 1) - along * along[2])
    thick, wide = vec(half) * 2
    with model.pen(at=(start + end) / 2, turned=np.c_[np.cross(along, across), along, across], bone=bone):
        size = (thick, np.linalg.norm(end - start), wide)
        model.box((0, 0, 0), size, paint, bevel=BEVEL if model.is_close else 0, taper=taper, edge=paint.shade(EDGE))


# Along the foot: (z, half width, height)
BOOT = (
    (-0.080, 0.034, 0.076),
    (-0.055, 0.045, 0.112),
    (0.01, 0.046, 0.118),
    (0.095, 0.053, 0.072),
    (0.165, 0.050, 0.056),
    (0.203, 0.032, 0.042),
)
TOES_FROM = 0.1
SOLE = 0.030
CAP_FROM = 0.095  # metres along z; in front of it, the toe cap
CAP_TONE, LACE_TONE = 0.72, 2.1  # brightness of toe cap, heel and laces, relative to the leather


def boot(model, side, sign, leather, sole=BLACK, size=1.0):
    middle = PLACES[side + "Foot"][0] + sign * 0.004

    def bind(z):
        return model.bind(side + "Toes", side + "Foot", float(np.clip((z - TOES_FROM) / 0.05 + 0.5, 0, 1)))

    rings, binds = [], []
    for z, half, high in BOOT:
        half, high = half * size, high * (1 + (size - 1) / 2)
        outline = (
            (-half, SOLE * 0.6),
            (-half, high * 0.55),
            (-half * 0.62, high),
            (half * 0.62, high),
            (half, high * 0.55),
            (half, SOLE * 0.6),
        )
        rings.append([(middle + x, y, z * size) for x, y in outline])
        binds.append(bind(z))
    paints = [leather.shade(CAP_TONE) if row[0] >= CAP_FROM or not number else leather for number, row in enumerate(BOOT[:-1])]
    model.loft(rings, paints, 50, binds)
    _sole(model, middle, sole, size, bind)
    _laces(model, middle, leather.shade(LACE_TONE if leather.green < 0.5 else 0.5), size, bind)


def _laces(model, middle, paint, size, bind):
    """Laces across the instep."""
    if model.is_far:
        return
    along, wide, high = vec(BOOT).T
    for z in (0.028, 0.050, 0.072):
        half, ends = np.interp(z, along, wide) * size * 0.5, vec(z - 0.005, z + 0.005)
        y = np.interp(ends, along, high) * (1 + (size - 1) / 2) + 0.0025
        corners = [(middle + x, y[end], ends[end] * size) for x, end in ((-half, 0), (-half, 1), (half, 1), (half, 0))]
        model.surface(corners, [(0, 1, 2, 3)], paint, binds=[bind(z)] * 4, closed=False)


def _sole(model, middle, paint, size, bind):
    outline = [(half + 0.004, z + 0.004 * np.sign(z)) for z, half, _ in BOOT]
    outline += [(-half, z) for half, z in outline[::-1]]
    ring = lambda y, spread: [(middle + x * size * spread, y, z * size * (1 + (spread - 1) * 0.4)) for x, z in outline]
    binds = [bind(z) for _, z in outline]
    model.loft([ring(0, 0.97), ring(SOLE, 1)], paint, 35, binds * 2, is_open=True)
