"""Clothes: functions that draw one garment each, as shells around the body of figure.py."""
import numpy as np

from extremities import boot
from figure import LIMB_SIDES, TRUNK_SIDES, TRUNK_SQUARE, trunk, trunk_bind, trunk_row
from figure import beside_arm, beside_leg, beside_trunk, limb, limb_bind, limb_face, limb_point, soften_seam
from kit import *
from skeleton import SIDES


NECK = 1.56  # metres; height of its thinnest part
BOOT_SIZE = 1.08


def front(build, x, height, thickness=0.0):
    """Returns a point on the front of the torso."""
    _, wide, deep, ahead = trunk_row(build, height, thickness)
    return x, height, ahead + deep * (max(0.0, 1 - abs(x / wide) ** 2.6)) ** (1 / 2.6)


def back(build, x, height, thickness=0.0):
    _, wide, deep, ahead = trunk_row(build, height, thickness)
    return x, height, ahead - deep * (max(0.0, 1 - abs(x / wide) ** 2.6)) ** (1 / 2.6)


def ribbon(model, points, width, paint, thick=0.004):
    """A flat band on the torso, for straps, stripes and zips."""
    if model.is_far:
        points = [*points[:-1:2], points[-1]]
    binds = [trunk_bind(model, point[1]) for point in points]
    if not model.is_far:
        return model.tube(points, [(width / 2, thick)] * len(points), paint, 4, binds, square=0.1)
    # For FAR models only the outer side
    aside = vec(width / 2 if points[1][1] > points[0][1] else -width / 2, 0, 0)
    edges = np.concatenate([vec(points) - aside, vec(points) + aside])
    count = len(points)
    faces = [(i, count + i, count + i + 1, i + 1) for i in range(count - 1)]
    model.surface(edges, faces, paint, binds=binds * 2, closed=False)


def panel(model, build, outline, paint, thickness, at=0.0, columns=5):
    """A patch on the front of the torso. outline: (height, half width) from bottom to top."""
    rings, binds = [], []
    for height, half in outline:
        across = np.linspace(half, -half, columns)
        rings.append(
            [
                front(build, at - half, height, 0),
                front(build, at + half, height, 0),
                *[front(build, at + x, height, thickness) for x in across],
            ]
        )
        binds.append(trunk_bind(model, height))
    model.loft(rings, paint, 35, binds)


FOLD_TONE = 0.86  # brightness of the cloth in folds
INNER_TONE, INNER_COLUMNS = 0.8, (2, 3)  # the trousers' inner panels


def trousers(model, build, cloth, knee=None, end=1.74, cuff=0.0, loose=0.0, under_coat=0.0, bloused=0.014, stripe=None):
    """Trousers down to `end` on the leg. `knee` paints knee patches; `under_coat` makes the thighs thinner under a
    coat; `bloused` is how many metres they bulge over the boots; `stripe` paints their outer seams."""
    # Wider than the thighs at their start; otherwise both would intersect in a jagged line
    trunk(model, build, [(0.825, -0.066), (0.865, -0.03), (0.94, 0.008 + loose), (1.02, 0.002)], cloth, sides=10)
    soften_seam(model, build, loose - under_coat, beside_leg)
    for side, sign in SIDES:
        rows = [
            (-0.14, -under_coat),
            (0.1, loose / 2 - under_coat),
            (0.46, loose - under_coat),
            (0.86, loose + 0.003, 0.016),
            (0.99, loose - 0.003, 0.0),
            (1.13, loose + 0.004, -0.016),
            *([(1.45, loose * 1.2 + bloused / 3)] if end > 1.65 else []),
            (end - 0.13, loose + cuff / 2 + bloused, bloused),  # above the boot, which hides the end
            (end, loose + cuff),
            (end + 0.01, -0.01),
        ]
        paints = [cloth] * (len(rows) - 1)
        paints[-2] = cloth.shade(FOLD_TONE)
        if knee:
            paints[4] = knee.shade(0.8)  # the strap of the knee pad
        looks = lambda band, column: paints[band].shade(INNER_TONE if column in INNER_COLUMNS else 1)
        limb(model, "Leg", side, build, rows, paints if model.is_far else looks, smooth=68)
        soften_seam(model, build, 0, beside_trunk)
        if stripe:
            _side_stripe(model, build, side, sign, [rows[1], rows[4], rows[-3]] if model.is_far else rows[1:-2], stripe)
        if knee:
            x, y, z = limb_point("Leg", side, 1.0)
            with model.pen(bone=side + "LowerLeg"):
                model.box((x, y - 0.015, z + 0.062 + loose), (0.1, 0.13, 0.045), knee, bevel=0.02)


def _side_stripe(model, build, side, sign, rows, paint):
    """A stripe along the outer seam, visible from the front, too."""
    points, binds = [], []
    for place, thickness, *_ in rows:
        points += [limb_face("Leg", side, build, place, thickness + 0.003, ahead) for ahead in (1.48, 1.04)[::sign]]
        binds += [limb_bind(model, "Leg", side, place)] * 2
    faces = [(i, i + 2, i + 3, i + 1) for i in range(0, len(points) - 2, 2)]
    model.surface(points, faces, paint, binds=binds, closed=False)


def thigh_pockets(model, build, cloth):
    """Cargo pockets with flaps."""
    if model.is_far:
        return
    for side, sign in SIDES:
        at = limb_face("Leg", side, build, 0.56, ahead=1.1)
        with model.pen(at=at, turned=turn(y=-sign * 30, z=-sign * 2), bone=side + "UpperLeg"):
            model.box((0, 0, 0), (0.026, 0.150, 0.098), cloth)
            model.box((sign * 0.002, 0.062, 0), (0.032, 0.046, 0.104), cloth.shade(0.75))


def holster(model, build, leather=BLACK):
    """A pistol in a holster on the right thigh, with a strap."""
    if model.is_far:
        return
    limb(model, "Leg", "Right", build, [(0.505, 0.007), (0.575, 0.006)], leather)
    with model.pen(at=limb_face("Leg", "Right", build, 0.44), turned=turn(x=-6), bone="RightUpperLeg"):
        model.box((0.012, -0.01, 0.004), (0.040, 0.170, 0.078), leather.shade(1.9))
        model.box((0.012, 0.095, -0.012), (0.026, 0.070, 0.040), leather)


def boots(model, build, leather, size=1.08, top=1.68, sole=BLACK):
    for side, sign in SIDES:
        rows = [(top, -0.002), (top + 0.015, 0.014), (top + 0.09, 0.012), (1.97, 0.008), (2.1, -0.012)]
        paints = [leather.shade(0.72), leather.shade(0.72), leather, leather]
        limb(model, "Leg", side, build, rows, paints, is_glove=True)
        boot(model, side, sign, leather, sole, size=size * BOOT_SIZE)


def belt(model, build, paint=BLACK, height=1.0, thickness=0.019):
    rows = [(height - 0.024, 0), (height - 0.022, thickness), (height + 0.022, thickness), (height + 0.024, 0)]
    trunk(model, build, rows, paint, sides=12)
    x, y, z = front(build, 0, height, thickness)
    with model.pen(bone="Hips"):
        model.box((x, y, z + 0.002), (0.056, 0.04, 0.012), GOLD)


def belt_bag(model, build, x, paint, height=0.97, size=(0.07, 0.1, 0.05)):
    with model.pen(at=front(build, x, height, 0.018), turned=turn(y=x * 250), bone="Hips"):
        model.box((0, 0, size[2] * 0.3), size, paint)
        model.box((0, size[1] * 0.33, size[2] * 0.34), (size[0] + 0.005, size[1] * 0.36, size[2] + 0.004), paint.shade(0.8))


HEM = 0.012  # metres that cloth protrudes above the hem
SIDE_COLUMNS = (12, 13, 0, 5, 6, 7)  # of the torso, under the arms
SIDE_TONE = 0.74


def upper(model, build, cloth, low=0.99, thickness=0.012, hem=None, yoke=None):
    """A shirt or jacket from `low` to the collar. `hem` and `yoke` are paints of these parts."""
    rows = [
        (low, -0.008),
        (low + 0.004, thickness),
        (low + 0.045, thickness),
        (low + 0.06, thickness + (HEM if hem else 0)),
        (1.15, thickness + 0.004),
        (1.27, thickness),
        (1.37, thickness),
        (1.44, thickness),
        (1.482, thickness),
        (1.525, 0.008),
    ]
    paints = [hem or cloth] * 3 + [cloth] * 3 + [yoke or cloth] * 3
    is_side = lambda band, column: paints[band] == cloth and column in SIDE_COLUMNS
    looks = lambda band, column: paints[band].shade(SIDE_TONE if is_side(band, column) else 1)
    trunk(model, build, rows, paints if model.is_far else looks)
    soften_seam(model, build, 0.006, beside_arm)


def collar(model, build, cloth, height=0.05, spread=0.020, opened=0.030):
    """A collar around the neck, open inside. Its front is `opened` metres lower than its back."""
    _, wide, deep, ahead = trunk_row(build, NECK)
    out = 0.012 + spread * 0.7
    top = 1.505 + height
    # The inside reaches down into the torso, so that there is no gap between collar and neck.
    rows = [(1.48, out - 0.004), (min(1.525, top - 0.024), out + 0.008), (top, out), (1.515, 0.004)]
    # Has the same columns as the torso, for a smooth transition.
    angle = (np.arange(TRUNK_SIDES) + 0.5) * 2 * np.pi / TRUNK_SIDES
    x, z = (np.sign(part) * np.abs(part) ** TRUNK_SQUARE for part in (np.cos(angle), np.sin(angle)))
    lower = np.clip(np.sin(angle), 0, 1) ** 3
    rings = []
    for number, (y, more) in enumerate(rows):
        share = lower * (number > 1)  # only the upper edge
        rings.append(np.c_[x * (wide + more), y - share * opened, ahead + z * (deep + more + share * opened * 0.3)])
    paints = [cloth, cloth, cloth.shade(0.6)]
    model.loft(rings, paints, 55, [trunk_bind(model, y) for y, _ in rows], is_open=True)


# Folds at the elbow: (position along the arm, thickness, how much lower the front is).
ELBOW_FOLDS = ((0.78, 0.005, 0.014), (0.90, -0.004, 0.006), (1.02, 0.005, 0.0), (1.13, -0.004, -0.006), (1.30, 0.006, -0.010))


SLEEVE_END = 1.76  # gloves reach under it


def sleeves(model, build, cloth, end=SLEEVE_END, cuff=None, band=None, loose=0.0, yoke=None, patch=None):
    """Sleeves down to `end` on the arm, with a cuff. `band` paints a stripe around the upper arm, `yoke` the
    shoulder, `patch` the elbow."""
    shoulder = [(-0.30, -0.016), (-0.17, -0.009), (-0.02, 0.002 + loose / 2), (0.14, 0.006 + loose)]
    stripe = [(0.37, 0.005 + loose), (0.55, 0.003 + loose)] if band else [(0.5, 0.002 + loose)]
    is_short = end < 1.5
    folds = ELBOW_FOLDS if model.is_close else ELBOW_FOLDS[2:3] if model.is_far else ELBOW_FOLDS[1 : 3 if is_short else 4]
    folds = [(place, out + loose, lower) for place, out, lower in folds if place < end - 0.14]
    rows = [
        *shoulder,
        *stripe,
        *folds,
        (end - 0.11, loose),
        (end - 0.1, 0.006 + loose / 2),
        (end, 0.006 + loose / 2),
        (end + 0.01, -0.012),
    ]
    cuff = cuff or cloth
    # Dark inside, which is visible when the hand is bent.
    paints = [cloth] * (len(rows) - 4) + [cuff, cuff, cuff.shade(0.45)]
    for number in range(len(shoulder + stripe), len(shoulder + stripe + folds), 2):
        paints[number] = cloth.shade(FOLD_TONE)
    if band:
        paints[4] = band
    if yoke:
        paints[:3] = [yoke] * 3
    elbow = range(len(shoulder + stripe), len(shoulder + stripe + folds) - 1)
    sides = LIMB_SIDES["Arm"] * (6 if model.is_close else 4.5) // 5
    is_patch = lambda place, column: place in elbow and 215 < (column + 1) * 360 / sides < 325  # degrees; behind the arm
    looks = lambda place, column: patch if is_patch(place, column) else paints[place]
    for side, _ in SIDES:
        limb(model, "Arm", side, build, rows, looks if patch and not model.is_far else paints, smooth=62)
        soften_seam(model, build, 0.012, beside_trunk)


def sleeve_emblem(model, build, ground, sign_paint, thickness):
    """A patch with a diamond on each upper arm, below the shoulder plates."""
    if model.is_far:
        return
    for side, sign in SIDES:
        spot = lambda place, ahead, out: limb_face("Arm", side, build, place, thickness + out, ahead * sign)
        with model.pen(bone=side + "UpperArm"):
            square = [spot(place, ahead, 0.0025) for place, ahead in ((0.35, 1), (0.55, 1), (0.55, -1), (0.35, -1))]
            diamond = [spot(place, ahead, 0.0045) for place, ahead in ((0.38, 0), (0.45, 0.75), (0.52, 0), (0.45, -0.75))]
            model.surface(square, [(0, 1, 2, 3)], ground, closed=False)
            model.surface(diamond, [(0, 1, 2, 3)], sign_paint, closed=False)


def gauntlets(model, build, leather, strap):
    """The long cuffs of work gloves, from under the sleeve to the wrist, with a strap."""
    rows = [(1.70, -0.008), (1.86, 0.004), (1.94, 0.004), (2.0, -0.002), (2.1, 0.0)]
    paints = [leather, strap, leather, leather]
    if model.is_close:  # with visible edges
        rows[1:3] = [(1.855, 0.000), (1.86, 0.005), (1.94, 0.005), (1.945, 0.001)]
        paints[1:2] = [strap] * 3
    for side, _ in SIDES:
        limb(model, "Arm", side, build, rows, paints, sides=8, is_glove=True)


def forearms(model, build, skin, glove, start=1.0):
    """Bare forearms down to the glove's cuff."""
    rows = [(start, -0.012), (1.5, -0.010), (1.8, -0.008), (1.81, -0.001), (2.0, 0.001), (2.1, 0.0)]
    paints = [skin, skin, glove, glove, glove]
    if model.is_close:
        rows[1:1] = [(start + 0.12, -0.009)]
        paints[:0] = [skin]
    for side, _ in SIDES:
        limb(model, "Arm", side, build, rows, paints, sides=8, is_glove=True)


def zip_line(model, build, paint, low=1.0, thickness=0.013, x=0.0, width=0.014):
    # Follows the jacket, which is widest above its hem
    rows = ((low, 0), (low + 0.05, HEM), (1.15, 0.004), (1.27, 0), (1.39, 0), (1.49, 0))
    ribbon(model, [front(build, x, height, thickness + 0.001 + out) for height, out in rows], width, paint)


def chest_pocket(model, build, x, cloth, height=1.33, thickness=0.012):
    with model.pen(at=front(build, x, height, thickness), turned=turn(y=x * 130), bone="Chest"):
        model.box((0, 0, 0), (0.085, 0.085, 0.014), cloth)
        model.box((0, 0.03, 0.003), (0.092, 0.03, 0.016), cloth.shade(0.85))


def braces(model, build, paint, thickness=0.014, x=0.075, width=0.034):
    """Two straps from the bib over the shoulders to the back of the belt."""
    for sign in (-1, 1):
        path = [front(build, sign * x, height, thickness) for height in (1.27, 1.35)]
        path += [front(build, sign * (x + 0.006), height, thickness + out) for height, out in ((1.43, 0.01), (1.482, 0.02))]
        top = trunk_row(build, 1.47, thickness)
        path += [(sign * (x + 0.024), 1.519 + thickness, top[3] + 0.03), (sign * (x + 0.024), 1.519 + thickness, top[3] - 0.03)]
        path.append(back(build, sign * (x + 0.006), 1.455, thickness + 0.012))
        path += [back(build, sign * x, height, thickness) for height in (1.3, 1.15, 1.0)]
        ribbon(model, path, width, paint)


def bib(model, build, cloth, thickness=0.02):
    """The front of dungarees, with a pocket."""
    panel(model, build, [(0.99, 0.15), (1.1, 0.12), (1.2, 0.1), (1.3, 0.095)], cloth, thickness)
    if not model.is_far:
        panel(model, build, [(1.17, 0.05), (1.25, 0.055)], cloth.shade(1.25), thickness + 0.006, columns=3)
        for x in (-0.075, 0.075):
            with model.pen(at=front(build, x, 1.28, thickness + 0.004), turned=turn(y=x * 130), bone="Chest"):
                model.box((0, 0, 0), (0.034, 0.028, 0.008), GOLD)


def coat_tails(model, build, cloth, trim, lining, low=0.52, top=1.03):
    """The lower part of a coat, open at the front. Follows the thighs."""
    rings, binds = [], []
    # (height, thickness, skin weight of the thighs, half width of the opening in degrees)
    hem = ((low, 0.07, 0.95, 27),) if model.is_far else ((low + 0.035, 0.0684, 0.93, 26), (low, 0.07, 0.95, 27))
    for height, thickness, swing, gap in ((top, 0.014, 0, 2), (0.93, 0.046, 0.35, 9), (0.78, 0.058, 0.8, 19), *hem):
        _, wide, deep, ahead = trunk_row(build, max(height, 0.92), thickness)
        square = lambda v: np.sign(v) * np.abs(v) ** 0.8
        outer, inner = (np.radians(np.linspace(90 + gap, 450 - gap, count)) for count in (13, 7))
        around = np.concatenate([outer, inner[::-1]])
        inside = np.repeat([0.0, 0.009], [13, 7])
        x, z = square(np.cos(around)) * (wide - inside), ahead + square(np.sin(around)) * (deep - inside)
        rings.append(np.c_[x, np.full(len(around), height), z])
        # The front follows a raised knee; the back follows less.
        share = lambda a: swing * (1.0 if np.sin(a) > 0 else 0.6)
        binds += [model.bind(("Right" if np.cos(a) > 0 else "Left") + "UpperLeg", "Hips", share(a)) for a in around]
    looks = lambda band, column: lining if 12 < column < 19 else trim if band == 3 or column in (0, 11) else cloth
    model.loft(rings, cloth if model.is_far else looks, 50, binds)


def hood_down(model, build, cloth):
    """A lowered hood in folds around neck and back."""
    arc = np.radians(np.linspace(-125, 125, 9))
    path = [(0.105 * np.sin(a), 1.505 + 0.012 * np.cos(a), -0.02 - 0.085 * np.cos(a)) for a in arc]
    size = [0.012, 0.026, 0.034, 0.042, 0.048, 0.042, 0.034, 0.026, 0.012]
    with model.pen(bone="Chest"):
        model.tube(path, size, cloth, 7, side=(0, 1, 0))
        model.tube(
            [(0, 1.5, -0.13), (0, 1.44, -0.155), (0, 1.37, -0.14)], [(0.09, 0.03), (0.075, 0.028), (0.02, 0.008)], cloth, 8
        )


def shoulder_boards(model, paint, stripe):
    for side, sign in SIDES:
        with model.pen(at=(sign * 0.15, 1.493, -0.004), turned=turn(z=-sign * 29), bone=side + "Shoulder"):
            model.box((0, 0, 0), (0.1, 0.016, 0.055), paint)
            model.box((sign * 0.028, 0.004, 0), (0.012, 0.014, 0.057), stripe)


def hoop(model, build, height, width, paint, thickness=0.0145):
    """A stripe around the torso."""
    trunk(model, build, [(height, thickness), (height + width, thickness)], paint)


def necktie(model, build, cloth, thickness=0.016):
    path = [front(build, 0, height, thickness) for height in (1.49, 1.46, 1.36, 1.2, 1.14)]
    model.tube(
        path,
        [(0.014, 0.010), (0.012, 0.006), (0.02, 0.004), (0.027, 0.004), (0.004, 0.003)],
        cloth,
        4,
        [trunk_bind(model, point[1]) for point in path],
        square=0.5,
    )


def badge(model, build, x=-0.085, height=1.37, thickness=0.013, paint=GOLD):
    """A simple shield-shaped badge on the chest."""
    with model.pen(at=front(build, x, height, thickness), turned=turn(y=x * 130), bone="Chest"):
        model.loft(
            [
                [(px, py, z) for px, py in ((-0.018, 0.02), (0.018, 0.02), (0.018, -0.004), (0, -0.024), (-0.018, -0.004))]
                for z in (-0.004, 0.006)
            ],
            paint,
        )
