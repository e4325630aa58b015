"""The shared body: its proportions, and functions that draw shells around torso, limbs and head.

Clothes, armour and hoods are such shells, so that they bend with the body. Heights and widths are metres in the
skeleton's A-pose. Positions along a limb are 0 at its root, 1 at the elbow or knee, 2 at the wrist or ankle.
"""
from typing import NamedTuple

import numpy as np

from kit import *
from skeleton import PLACES


class Build(NamedTuple):
    """A character's proportions: factors relative to the shared body."""

    trunk: list
    wide: float = 1.0
    deep: float = 1.0
    belly: float = 0.0  # extra metres in front of the waist
    arms: float = 1.0
    legs: float = 1.0


# Cross-sections of the torso: (height, half width, half depth, z of the centre).
MAN = [
    (0.80, 0.070, 0.070, -0.005),
    (0.84, 0.125, 0.090, -0.005),
    (0.92, 0.170, 0.112, -0.008),
    (0.99, 0.166, 0.110, -0.002),
    (1.07, 0.157, 0.107, 0.002),
    (1.15, 0.160, 0.110, 0.006),
    (1.27, 0.186, 0.125, 0.010),
    (1.37, 0.205, 0.126, 0.006),
    (1.44, 0.206, 0.108, -0.002),
    (1.475, 0.186, 0.092, -0.008),
    (1.50, 0.132, 0.078, -0.012),
    (1.53, 0.078, 0.068, -0.010),
    (1.56, 0.060, 0.062, -0.006),
]
WOMAN = [
    (0.80, 0.070, 0.070, -0.005),
    (0.84, 0.130, 0.092, -0.008),
    (0.92, 0.170, 0.113, -0.012),
    (0.99, 0.150, 0.102, -0.004),
    (1.07, 0.118, 0.086, 0.002),
    (1.15, 0.122, 0.089, 0.006),
    (1.24, 0.144, 0.112, 0.018),
    (1.31, 0.158, 0.122, 0.020),
    (1.38, 0.172, 0.102, 0.004),
    (1.44, 0.170, 0.090, -0.004),
    (1.48, 0.143, 0.078, -0.008),
    (1.51, 0.078, 0.061, -0.010),
    (1.56, 0.049, 0.053, -0.006),
]

# Where the skin weights blend from one bone of the torso to the next: (lower bone, upper bone, from height, to height).
TRUNK_JOINTS = (
    ("Hips", "Spine", 1.0, 1.15),
    ("Spine", "Chest", 1.19, 1.33),
    ("Chest", "Neck", 1.47, 1.53),
    ("Neck", "Head", 1.54, 1.59),
)

# Cross-sections of a limb in tight clothes: (position along the limb, half width, half depth, offset outwards, offset
# forwards).
ARM = [
    (-0.40, 0.020, 0.036, -0.026, 0.000),
    (-0.16, 0.046, 0.060, -0.014, 0.000),
    (-0.02, 0.057, 0.065, -0.004, 0.000),
    (0.14, 0.061, 0.064, 0.004, 0.000),
    (0.36, 0.055, 0.060, 0.003, 0.001),
    (0.62, 0.052, 0.059, 0.000, 0.003),
    (0.86, 0.048, 0.052, 0.000, 0.000),
    (1.00, 0.047, 0.050, 0.000, -0.004),
    (1.22, 0.055, 0.054, 0.004, 0.000),
    (1.50, 0.049, 0.049, 0.002, 0.000),
    (1.80, 0.040, 0.039, 0.000, 0.000),
    (2.00, 0.036, 0.036, 0.000, 0.000),
    (2.10, 0.021, 0.034, 0.000, 0.000),  # inside the hand
]
LEG = [
    (-0.14, 0.080, 0.080, 0.000, 0.000),
    (0.08, 0.102, 0.102, 0.000, 0.000),
    (0.40, 0.096, 0.100, 0.002, 0.002),
    (0.80, 0.074, 0.078, 0.000, 0.002),
    (1.00, 0.070, 0.073, 0.000, 0.002),
    (1.15, 0.070, 0.070, 0.000, -0.002),
    (1.35, 0.074, 0.077, 0.002, -0.007),
    (1.65, 0.065, 0.067, 0.000, -0.003),
    (1.90, 0.055, 0.055, 0.000, 0.000),
    (2.00, 0.052, 0.052, 0.000, 0.000),
]
LIMBS = {"Arm": ("UpperArm", "LowerArm", "Hand", "Shoulder"), "Leg": ("UpperLeg", "LowerLeg", "Foot", "Hips")}
JOINT_SOFTNESS = 0.2  # blending range of the skin weights on both sides of elbow and knee
WRIST_FROM = 1.95

TRUNK_SIDES = 14
TRUNK_SQUARE = 0.78  # exponent of the cross-section; 1 is an ellipse
LIMB_SIDES = {"Arm": 10, "Leg": 8}


def trunk_bind(model, height):
    for lower, upper, begin, end in TRUNK_JOINTS:
        if height < end:
            return model.bind(upper, lower, float(np.clip((height - begin) / (end - begin), 0, 1)))
    return model.bind("Head")


def trunk_row(build, height, thickness=0.0):
    heights, *columns = vec(build.trunk).T
    wide, deep, ahead = (np.interp(height, heights, column) for column in columns)
    belly = build.belly * np.exp(-(((height - 1.1) / 0.1) ** 2))
    is_neck = height > 1.5
    wide, deep = wide * np.where(is_neck, 1, build.wide), deep * np.where(is_neck, 1, build.deep)
    return height, wide + thickness, deep + thickness + belly / 2, ahead + belly / 2


def trunk(model, build, rows, paints, sides=TRUNK_SIDES, square=TRUNK_SQUARE, smooth=50):
    """Draws a shell around the torso. rows: (height, thickness) from bottom to top; paints: one per band. Both ends
    must be hidden in other parts."""
    rings = [trunk_row(build, height, thickness) for height, thickness in rows]
    model.rings(rings, paints, sides, [trunk_bind(model, height) for height, _ in rows], square, smooth, is_open=True)


def limb_point(kind, side, place):
    upper, lower, end, _ = (PLACES[side + bone] if side + bone in PLACES else PLACES[bone] for bone in LIMBS[kind])
    return upper + (lower - upper) * place if place <= 1 else lower + (end - lower) * (place - 1)


def limb_face(kind, side, build, place, thickness=0.0, ahead=0.0):
    """Returns a point on the outermost face of a limb's shell. `ahead`: 0 is its middle, 1 its front edge, 2 the next
    edge towards the front; negative towards the back."""
    sides = LIMB_SIDES[kind] * 9 // 10
    edges = vec([(np.cos(angle) ** 0.9, np.sin(angle) ** 0.9) for angle in vec(1, 3) * np.pi / sides])
    x, z = (np.interp(abs(ahead), (0, 1, 2), column) for column in vec((edges[0][0], 0), *edges).T)
    places, wide, deep, out, forward = zip(*(ARM if kind == "Arm" else LEG))
    factor = build.arms if kind == "Arm" else build.legs
    wide, deep, out, forward = (np.interp(place, places, column) * factor for column in (wide, deep, out, forward))
    along = unit(limb_point(kind, side, place + 0.01) - limb_point(kind, side, place - 0.01))
    outward = vec(-1 if side == "Left" else 1, 0, 0)
    outward = unit(outward - along * (along @ outward))
    front = unit(vec(0, 0, 1) - along * along[2])
    x, z = out + x * (wide + thickness), forward + z * (deep + thickness) * (1 if ahead >= 0 else -1)
    return limb_point(kind, side, place) + outward * x + front * z


def limb_bind(model, kind, side, place, is_glove=False):
    upper, lower, end, root = LIMBS[kind]
    if place < 0:  # less influence of the limb towards the torso
        return model.bind(side + upper, side + root if root == "Shoulder" else root, max(0.0, 0.7 + place * 3))
    if is_glove and place > WRIST_FROM:
        return model.bind(side + end, side + lower, min(1.0, (place - WRIST_FROM) * 10))
    share = float(np.clip(0.5 - (place - 1) / (2 * JOINT_SOFTNESS), 0, 1))
    return model.bind(side + upper, side + lower, share)


def limb(model, kind, side, build, rows, paints, sides=None, square=0.9, smooth=55, is_glove=False):
    """Draws a shell around a limb. rows: (position along the limb, thickness) from the torso outwards, and optionally
    how many metres the front is lower than the back, for folds. Both ends must be hidden in other parts. A glove
    follows the hand bone."""
    rows = [(*row, 0.0)[:3] for row in rows]
    places, shape = zip(*((row[0], row[1:]) for row in (ARM if kind == "Arm" else LEG)))
    factor = build.arms if kind == "Arm" else build.legs
    sides = sides or LIMB_SIDES[kind]
    sides = sides * 6 // 5 if model.is_close else sides if model.is_far else sides * 9 // 10
    angle = (np.arange(sides) + 0.5) * 2 * np.pi / sides
    aside, ahead = (np.sign(part) * np.abs(part) ** square for part in (np.cos(angle), np.sin(angle)))
    path = vec([limb_point(kind, side, place) for place, *_ in rows])
    rings = []
    for (place, thickness, lower), middle, along in zip(rows, path, unit(np.gradient(path, axis=0))):
        wide, deep, out, forward = (np.interp(place, places, column) * factor for column in zip(*shape))
        outward = vec(-1 if side == "Left" else 1, 0, 0)
        outward = unit(outward - along * (along @ outward))
        front = unit(vec(0, 0, 1) - along * along[2])
        rings.append(
            middle
            + np.outer(out + aside * (wide + thickness), outward)
            + np.outer(forward + ahead * (deep + thickness), front)
            + np.outer(ahead * lower, along)
        )
    binds = [limb_bind(model, kind, side, place, is_glove) for place, *_ in rows]
    model.loft(rings, paints, smooth, binds, is_open=kind == "Leg" or is_glove)


SEAM = 0.05  # metres on both sides of a seam in which the normals are blended


def beside_trunk(build, thickness, points):
    """Returns the signed distance of the points from the torso's surface, and its outward direction."""

    def out_of(points):
        x, y, z = points.T
        _, wide, deep, ahead = trunk_row(build, y, thickness)
        power = 2 / TRUNK_SQUARE
        return ((np.abs(x) / wide) ** power + (np.abs(z - ahead) / deep) ** power) ** (1 / power) - 1

    slope = np.stack([out_of(points + step) - out_of(points - step) for step in np.eye(3) * 0.002], 1) / 0.004
    return out_of(points) / np.linalg.norm(slope, axis=1), unit(slope)


def beside_arm(build, thickness, points, kind="Arm"):
    """The same for the arm or leg on the points' side."""
    begin, end = PLACES["RightUpper" + kind], PLACES["RightLower" + kind]
    mirror = np.c_[np.where(points[:, 0] < 0, -1, 1), np.ones((len(points), 2))]
    from_begin, along = points * mirror - begin, end - begin
    place = from_begin @ along / (along @ along)
    off = from_begin - place[:, None] * along
    places, wide, deep, *_ = zip(*(ARM if kind == "Arm" else LEG))
    factor = build.arms if kind == "Arm" else build.legs
    radius = np.interp(place, places, (vec(wide) + vec(deep)) / 2) * factor + thickness
    return np.linalg.norm(off, axis=1) - radius, unit(off) * mirror


def beside_leg(build, thickness, points):
    return beside_arm(build, thickness, points, "Leg")


def soften_seam(model, build, thickness, beside):
    """Blends the normals of the last shape with those of the adjacent part, to hide the seam between torso and limb."""
    corners, normals, *others = model.pieces[-1]
    distance, way = beside(build, thickness, corners.reshape(-1, 3))
    share = np.clip(0.5 - distance / SEAM / 2, 0, 0.5).reshape(*normals.shape[:2], 1)
    model.pieces[-1] = (corners, unit(normals * (1 - share) + way.reshape(normals.shape) * share), *others)


# Cross-sections of the head by height. Points (x, z) in millimetres, from the nose around to the back.
HEAD = {
    1.500: ((0, 54), (22, 52), (46, 43), (64, 22), (73, -8), (64, -42), (37, -66), (0, -72)),
    1.560: ((0, 52), (16, 50), (31, 41), (43, 20), (50, -6), (44, -36), (28, -56), (0, -62)),
    1.583: ((0, 101), (17, 98), (32, 80), (48, 40), (61, 0), (52, -36), (32, -60), (0, -66)),
    1.592: ((0, 104), (18, 101), (34, 84), (51, 44), (64, 2), (56, -38), (34, -64), (0, -70)),
    1.614: ((0, 104), (20, 101), (41, 89), (62, 55), (74, 6), (62, -42), (38, -72), (0, -78)),
    1.636: ((0, 109), (20, 107), (42, 96), (68, 62), (80, 8), (68, -48), (42, -80), (0, -86)),
    1.660: ((0, 108), (18, 107), (42, 100), (73, 70), (84, 10), (74, -52), (46, -88), (0, -94)),
    1.692: ((0, 108), (17, 103), (42, 93), (72, 73), (86, 10), (78, -54), (50, -94), (0, -100)),
    1.716: ((0, 113), (18, 113), (42, 107), (72, 80), (87, 10), (80, -55), (52, -96), (0, -102)),
    1.750: ((0, 110), (18, 109), (42, 102), (70, 74), (85, 8), (78, -55), (51, -93), (0, -99)),
    1.785: ((0, 92), (15, 91), (35, 84), (58, 58), (70, 4), (64, -48), (42, -78), (0, -84)),
    1.810: ((0, 58), (8, 56), (20, 52), (34, 35), (42, 0), (38, -32), (25, -50), (0, -54)),
    1.820: ((0, 12), (3, 12), (7, 10), (10, 6), (12, -2), (10, -10), (7, -14), (0, -16)),
}
FOREHEAD, CROWN = 1.75, 1.82
EYE_HEIGHT, EYE_DEPTH = PLACES["RightEye"][1], PLACES["RightEye"][2]
WOMAN_HEAD = 0.93


def head_points(around, heights, thickness=0.0, scale=1.0):
    """Returns points on the head. around: 0 is the nose, 7 the back, 14 the nose again. heights and thickness: one
    value for all or one per point."""
    around = vec(around)
    heights, thickness = (np.broadcast_to(vec(value), len(around)) for value in (heights, thickness))
    half = np.minimum(around, 14 - around)
    rows, table = list(HEAD), vec(list(HEAD.values())) / 1000
    begin = np.minimum(half.astype(int), 6)
    at_row = lambda column: vec([[np.interp(y, rows, table[:, i, axis]) for axis in (0, 1)] for y, i in zip(heights, column)])
    flat = at_row(begin) + (at_row(begin + 1) - at_row(begin)) * (half - begin)[:, None]
    flat = flat + unit(flat - (0, 0.005)) * thickness[:, None]
    heights = heights + thickness * np.clip((heights - FOREHEAD) / (CROWN - FOREHEAD), 0, 1)
    x, z = (flat * np.c_[np.where(around > 7, -1, 1), np.ones(len(around))]).T
    return shrunk(np.c_[x, heights, z], scale)


def shrunk(points, scale):
    """Scales a head around the eyes, whose bones don't move."""
    eyes = vec(0, EYE_HEIGHT, EYE_DEPTH)
    return (vec(points) - eyes) * scale + eyes


def all_round(half):
    """Mirrors eight values from the nose to the back into fourteen around the head."""
    half = np.broadcast_to(vec(half), 8)
    return np.concatenate([half, half[6:0:-1]])


def head_ring(heights, thickness=0.0, scale=1.0):
    """Returns a ring of 14 points around the head. heights, thickness: one value, or eight from the nose to the
    back."""
    return head_points(np.arange(14), all_round(heights), all_round(thickness), scale)


def head_shell(model, rows, paints, scale=1.0, smooth=45, binds=None):
    """Draws a shell around the head, such as a hood or a helmet. rows: (heights, thickness) from bottom to top, as in
    head_ring()."""
    model.loft([head_ring(heights, thickness, scale) for heights, thickness in rows], paints, smooth, binds)
