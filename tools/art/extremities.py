"""Hands with fingers that grip, and boots that roll over their toes."""
import numpy as np

from kit import *
from skeleton import PLACES

# Across the knuckles: how far along z, the bones that bend the finger, its length and thickness.
FINGERS = (
    (0.031, "Index", 0.082, 0.0108),
    (0.010, "Middle", 0.088, 0.0110),
    (-0.012, "Middle", 0.083, 0.0106),
    (-0.033, "Middle", 0.068, 0.0098),
)
FINGER_SHARES = (0.0, 0.3, 0.54, 1.0)
FINGER_TAPER = (1.0, 1.1, 1.05, 0.62)


def hand(model, side, sign, paint, fingertips=None, scale=1.0, sides=4):
    """The palm faces the thigh. `fingertips` is another paint for gloves that end before them."""
    wrist, knuckles = PLACES[side + "Hand"], PLACES[side + "IndexProximal"] * (1, 1, 0)
    along = unit(knuckles - wrist)
    inwards = vec(-sign * along[1], sign * along[0], 0) * -sign  # out of the palm
    inwards = inwards if inwards[0] * sign < 0 else -inwards
    path = [wrist - along * 0.03, wrist, wrist + along * 0.04, knuckles + along * 0.002]
    radii = [(0.031, 0.026), (0.032, 0.024), (0.045, 0.021), (0.047, 0.014)]
    bind = model.bind(side + "Hand")
    model.tube(
        path,
        [vec(radius) * scale for radius in radii],
        paint,
        6,
        [model.bind(side + "Hand", side + "LowerArm", 0.5), bind, bind, bind],
        side=(0, 0, 1),
        square=0.75,
    )
    for z, finger, length, thick in FINGERS:
        root = vec(*knuckles[:2], 0) + vec(0, 0, z) * scale - along * 0.008 + inwards * 0.002
        points = [root + (along + inwards * 0.12 * share) * length * scale * share for share in FINGER_SHARES]
        binds = [
            bind,
            model.bind(side + finger + "Proximal"),
            model.bind(side + finger + "Proximal", side + finger + "Distal", 0.5),
            model.bind(side + finger + "Distal"),
        ]
        model.tube(
            points,
            [thick * taper * scale for taper in FINGER_TAPER],
            [paint, paint, fingertips or paint],
            sides,
            binds,
            side=(0, 0, 1),
            square=0.9,
        )
    first, second = PLACES[side + "ThumbProximal"], PLACES[side + "ThumbDistal"]
    tip = second + (second - first) * 0.95
    model.tube(
        [first - (second - first) * 0.5, first, second, tip],
        [size * scale for size in (0.013, 0.017, 0.0135, 0.008)],
        [paint, paint, fingertips or paint],
        sides,
        [bind, bind, model.bind(side + "ThumbProximal", side + "ThumbDistal", 0.5), model.bind(side + "ThumbDistal")],
    )


# Along the foot: z, half width, height.
BOOT = (
    (-0.080, 0.034, 0.076),
    (-0.055, 0.045, 0.112),
    (0.01, 0.046, 0.118),
    (0.095, 0.053, 0.072),
    (0.165, 0.050, 0.056),
    (0.203, 0.032, 0.042),
)
TOES_FROM = 0.1
SOLE = 0.026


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
    model.loft(rings, leather, 50, binds)
    _sole(model, middle, sole, size, bind)


def _sole(model, middle, paint, size, bind):
    outline = [(half + 0.004, z + 0.004 * np.sign(z)) for z, half, _ in BOOT]
    outline += [(-half, z) for half, z in outline[::-1]]
    ring = lambda y, spread: [(middle + x * size * spread, y, z * size * (1 + (spread - 1) * 0.4)) for x, z in outline]
    binds = [bind(z) for _, z in outline]
    model.loft([ring(0, 0.97), ring(SOLE, 1)], paint, 35, binds * 2)
