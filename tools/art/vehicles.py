"""Cars, a railway wagon and ships. The functions draw at the pen: origin at the centre on the ground, front towards
+z."""
import numpy as np

from kit import *
from streets import GLASS, IRON, MARKING, TYRE, ZINC, on_sides, square

HEADLIGHT = paint("#fff0c8", 0.6, glow=0.12)
TAIL_LIGHT = paint("#a8322a", 0.5, glow=0.05)
WHITE_WALL = paint("#e3dccb", 0.3)


SEAT, SHINE = GLASS.shade(0.5), GLASS.shade(1.4)
# Details of a car window, as fractions of its width and height: the backrest of a seat, and reflections of the sky.
SEAT_BACK = ((-0.17, 0), (0.17, 0), (0.17, 0.52), (0.1, 0.72), (-0.1, 0.72), (-0.17, 0.52))
STREAKS = ((0.46, 0.62), (0.67, 0.71))
LAYER = 0.006  # metres between layered faces; smaller distances cause z-fighting across a street

UNDERSIDE = 0.13  # metres of ground clearance
PLAIN_DISCS = ((0.018, 0.62, ZINC, 12), (0.024, 0.2, INK, 6))
SPOKED_DISCS = ((0.004, 0.68, ZINC, 10), (0.01, 0.56, INK, 5, 0.3), (0.016, 0.34, ZINC.shade(1.1), 6))


def wheels(model, half, axles, radius=0.33, discs=PLAIN_DISCS):
    """Two axles with two wheels each. discs: (distance from the tyre, fraction of its radius, paint, number of
    corners). A fifth value makes it a gear with so many teeth: the fraction of the radius between them."""
    for z in axles:
        for side in (-1, 1):
            angle, out = (np.arange(12) + 0.5) * np.pi / 6, side * half
            rings = [np.c_[np.full(12, x), radius + np.sin(angle) * reach, z + np.cos(angle) * reach] for x, reach in ((out, radius * 0.62), (out - side * 0.01, radius), (out - side * 0.2, radius))]
            model.loft(rings, TYRE, is_open=True)
        for out, size, color, sides, *inner in discs:
            reaches = [size, size, *inner, *inner] * sides if inner else [size] * sides
            angles = np.arange(len(reaches)) * 2 * np.pi / len(reaches)
            on_sides(model, half + out, [(z - np.cos(angle) * radius * reach, radius + np.sin(angle) * radius * reach) for angle, reach in zip(angles, reaches)], color)


def _window(model, corners, seats=()):
    """Seats and reflections that make a pane look like glass. corners: counter-clockwise from the lower left. seats:
    positions as fractions of the width."""
    low_left, low_right, high_right, high_left = vec(corners)
    out = np.cross(low_right - low_left, high_left - low_left)
    out = out / np.linalg.norm(out) * LAYER

    def draw(outline, paint, layer):
        points = [(low_left * (1 - x) + low_right * x) * (1 - y) + (high_left * (1 - x) + high_right * x) * y + out * layer for x, y in outline]
        for number in range(1, len(points) - 1, 2):
            last = points[min(number + 2, len(points) - 1)]
            model.surface([points[0], points[number], points[number + 1], last], [(0, 1, 2, 3)], paint, 1, closed=False)

    if model.is_far:
        return
    for middle in seats:
        draw([(middle + x, y) for x, y in SEAT_BACK], SEAT, 1)
    for left, right in STREAKS:
        draw([(left - 0.14, 0.04), (right - 0.14, 0.04), (right + 0.14, 0.96), (left + 0.14, 0.96)], SHINE, 2)


def _side_window(model, out, low, high, front_top, rear_top, bottom, top, seats):
    """The same window on both sides of a car: rear and front end, z of the upper corners, lower and upper edge."""
    for side in (-1, 1):
        corners = [(side * out, bottom, high), (side * out, bottom, low), (side * out, top, rear_top), (side * out, top, front_top)]
        if side < 0:
            corners = [corners[number] for number in (1, 0, 3, 2)]
        _window(model, corners, seats if side > 0 else [1 - seat for seat in seats])


def _underside(model, half, length, top):
    """A dark floor between the wheels. Without it, light from below would make the car seem to float."""
    model.box((0, (UNDERSIDE + top) / 2, 0), (2 * half, top - UNDERSIDE, length), INK.shade(0.6).but(gloss=0))


def _shell(model, sections, paint):
    """A body from sections along z with round shoulders: (z, half width, lower edge, upper edge)."""
    rings = []
    for z, half, low, high in sections:
        shoulder = min(0.14, (high - low) / 2)
        outline = [(-half, low), (half, low), (half, high - shoulder), (half * 0.74, high), (-half * 0.74, high), (-half, high - shoulder)]
        rings.append(vec([(x, y, z) for x, y in outline]))
    model.loft(rings, paint, 32)


# The mudguards' profile from front to rear: (z, y) of the upper edge, and the angle on the wheel arch below it.
FRONT_GUARD = ((2.1, 0.4, 0), (2.12, 0.62, 25), (1.98, 0.8, 52), (1.68, 0.92, 78), (1.34, 0.89, 105), (1.0, 0.7, 138), (0.66, 0.3, 180))
REAR_GUARD = ((-0.7, 0.3, 0), (-0.78, 0.56, 22), (-0.98, 0.78, 48), (-1.28, 0.9, 78), (-1.62, 0.88, 105), (-1.94, 0.72, 136), (-2.16, 0.38, 180))


def _mudguard(model, side, outline, axle, paint):
    """A rounded mudguard from the bonnet to behind the wheel."""
    rings = []
    for z, y, angle in outline:
        way = vec(np.cos(np.radians(angle)), np.sin(np.radians(angle)))
        below, top = vec(axle, 0.36) + way * 0.42, vec(z, y)
        across = ((0.4, 0), (0.4, 0.86), (0.6, 1), (0.78, 1), (0.9, 0.68), (0.91, 0))
        rings.append(vec([(side * x, *(below + (top - below) * share)[::-1]) for x, share in across]))
    model.loft(rings, paint, 42, is_open=True)


def _old_car(model, paint):
    """A car with a narrow bonnet between mudguards that continue as running boards."""
    _underside(model, 0.56, 3.0, 0.44)
    _shell(model, [(2.04, 0.3, 0.42, 0.98), (1.2, 0.45, 0.4, 1.07), (0.72, 0.64, 0.36, 1.1), (-1.2, 0.66, 0.34, 1.12), (-1.74, 0.57, 0.4, 1.02), (-2.1, 0.4, 0.5, 0.78)], paint)
    _shell(model, [(0.7, 0.52, 1.0, 1.1), (0.36, 0.55, 1.0, 1.56), (0.1, 0.56, 1.0, 1.66), (-0.9, 0.56, 1.0, 1.68), (-1.36, 0.5, 0.98, 1.54), (-1.8, 0.4, 0.9, 1.06)], paint.shade(0.94))
    for low, high in ((-0.36, 0.28), (-1.02, -0.46)):
        on_sides(model, 0.567, [(low, 1.16), (low, 1.46), (low + 0.05, 1.51), (high - 0.08, 1.51), (high, 1.42), (high, 1.16)], GLASS)
        _side_window(model, 0.57, low + 0.03, high - 0.03, high - 0.09, low + 0.06, 1.17, 1.49, (0.55,))
    for z in (0.34, -0.41, -1.08):
        on_sides(model, 0.653 - z * 0.0104, square(z - 0.008, z + 0.008, 0.48, 1.0), INK)
    on_sides(model, 0.668, square(-1.2, 0.5, 0.93, 0.96), CHROME)
    windscreen = [(-0.42, 1.17, 0.645), (0.42, 1.17, 0.645), (0.4, 1.46, 0.445), (-0.4, 1.46, 0.445)]
    model.surface(windscreen, [(0, 1, 2, 3), (3, 2, 1, 0)], GLASS, 1, closed=False)
    _window(model, windscreen, (0.26, 0.74))
    for side in (-1, 1):
        _mudguard(model, side, FRONT_GUARD, 1.42, paint.shade(0.7))
        _mudguard(model, side, REAR_GUARD, -1.36, paint.shade(0.7))
        model.box((side * 0.74, 0.33, -0.07), (0.3, 0.05, 1.58), INK)
        model.box((side * 0.89, 0.33, -0.07), (0.02, 0.06, 1.58), CHROME)
        lamp = [(0.04, -0.22), (0.13, -0.04), (0.14, 0.07), (0.115, 0.09), (0.05, 0.11)]
        model.lathe((side * 0.54, 0.94, 1.8), lamp, [paint.shade(0.7), CHROME, CHROME, HEADLIGHT], sides=10, axis="z")
        model.box((side * 0.54, 0.76, 1.74), (0.05, 0.2, 0.05), INK)
    model.box((0, 0.72, 2.05), (0.5, 0.62, 0.08), CHROME)
    with model.pen(at=(0, 0.7, 2.095), turned=turn(y=180)):
        model.pane((0, 0, 0), (0.38, 0.46), INK)
        for x in (-0.12, -0.04, 0.04, 0.12):
            model.pane((x, 0, -0.004), (0.025, 0.46), ZINC)
    model.lathe((0, 0.76, -2.05), [(0.34, 0.1), (0.34, -0.08), (0.2, -0.1)], [TYRE, TYRE], sides=12, axis="z")
    for end in (-1, 1):  # bent bumpers
        bar = [(-0.92, 1.98), (-0.74, 2.15), (0, 2.22), (0.74, 2.15), (0.92, 1.98)]
        model.loft([vec([(x, y, end * (z + out)) for y, out in ((0.37, -0.02), (0.37, 0.01), (0.47, 0.01), (0.47, -0.02))]) for x, z in bar], CHROME, 30)
        for x in (-0.4, 0.4):
            model.box((x, 0.42, end * 2.05), (0.05, 0.05, 0.3), INK)
    wheels(model, 0.86, (1.42, -1.36), 0.36, ((0.018, 0.7, WHITE_WALL, 14), (0.022, 0.5, paint.shade(0.7), 12), (0.026, 0.24, CHROME, 8)))


AXLES, ARCH = (1.35, -1.32), 0.4  # of the new car: z of its axles, radius of its wheel arches
BELT, EAVES = 0.9, 1.41  # heights of the lower and upper edge of its windows
# Half width and z of the rear and front end of its cabin, at both heights.
CABIN = (0.8, -1.76, 1.06), (0.63, -1.14, 0.3)
TILT = np.degrees(np.arctan2(CABIN[0][0] - CABIN[1][0], EAVES - BELT))


def _arch(axle, radius, low=0.26):
    """The upper edge of a wheel arch from rear to front: (z, y)."""
    middle = 0.33
    end = np.arcsin((low - middle) / radius)
    return [(axle - np.cos(angle) * radius, middle + np.sin(angle) * radius) for angle in np.linspace(end, np.pi - end, 7)]


def _on_cabin(model, outline, paint, layer):
    """Draws a flat shape (z, y) on both tilted sides of the cabin."""
    for side in (-1, 1):
        with model.pen(at=(side * (CABIN[0][0] + LAYER * layer), BELT, 0), turned=turn(y=-90 * side) @ turn(x=TILT)):
            model.flat([(side * z, (y - BELT) / np.cos(np.radians(TILT))) for z, y in outline], paint)


def _rounded(half_x, rear, front, y, cut):
    """A rectangle with cut corners at the height y."""
    return vec([(half_x, y, rear + cut), (half_x, y, front - cut), (half_x - cut, y, front), (cut - half_x, y, front), (-half_x, y, front - cut), (-half_x, y, rear + cut), (cut - half_x, y, rear), (half_x - cut, y, rear)])


def _cabin(model, paint):
    """Windows that lean inwards between pillars, below a curved roof."""
    (wide, rear, front), (narrow, high_rear, high_front) = CABIN
    foot = [(wide, BELT, rear), (wide, BELT, front), (-wide, BELT, front), (-wide, BELT, rear)]
    top = [(narrow, EAVES, high_rear), (narrow, EAVES, high_front), (-narrow, EAVES, high_front), (-narrow, EAVES, high_rear)]
    model.loft([vec(foot), vec(top)], GLASS, 1, is_open=True)
    roof = ((0.015, -0.02, 0.05), (0.02, 0.02, 0.07), (-0.05, 0.055, 0.1), (-0.2, 0.07, 0.1))
    model.loft([_rounded(narrow + out, high_rear - out, high_front + out, EAVES + up, cut) for out, up, cut in roof], paint, 50)
    slope = lambda y, low, high: low + (high - low) * (y - BELT) / (EAVES - BELT)
    for low, high, back, ahead in ((rear, high_rear, 0.0, 0.3), (front, high_front, -0.1, 0.0), (-0.42, -0.42, -0.045, 0.045)):
        _on_cabin(model, [(low + back, BELT), (low + ahead, BELT), (high + ahead * 0.8, EAVES), (high + back, EAVES)], paint, 1)
    _on_cabin(model, [(rear, BELT), (front, BELT), (front - 0.04, BELT + 0.03), (rear + 0.04, BELT + 0.03)], CHROME, 2)
    for end, low, high in ((1, front, high_front), (-1, rear, high_rear)):
        at = lambda x, y: (end * x * slope(y, wide, narrow), y, slope(y, low, high) + end * 0.004)
        edge, seats = 0.93, (0.27, 0.73)
        _window(model, [at(-edge, 0.94), at(edge, 0.94), at(edge, 1.38), at(-edge, 1.38)], seats)
        for side in (-1, 1):  # pillars
            corners = [at(side * x, y) for x, y in ((0.9, BELT), (1.0, BELT), (1.0, EAVES), (0.9, EAVES))]
            model.surface(vec(corners) + (0, 0, end * LAYER), [(0, 1, 2, 3) if side > 0 else (3, 2, 1, 0)], paint, 1, closed=False)
    for z, streak in ((0.03, 0.3), (-1.0, -0.72)):  # backrests of the seats, and reflections
        _on_cabin(model, [(z - 0.1, 0.94), (z + 0.12, 0.94), (z + 0.06, 1.2), (z + 0.03, 1.3), (z - 0.1, 1.3), (z - 0.13, 1.2)], SEAT, 0.3)
        _on_cabin(model, [(streak - 0.2, 0.94), (streak - 0.08, 0.94), (streak + 0.04, 1.39), (streak - 0.08, 1.39)], SHINE, 0.6)


def _new_car(model, paint):
    _underside(model, 0.64, 3.4, 0.5)
    for axle in AXLES:
        model.box((0, 0.5, axle), (1.28, 0.56, 0.86), INK.shade(0.6).but(gloss=0))
    hull = [(-2.1, 0.34), *_arch(AXLES[1], ARCH), *_arch(AXLES[0], ARCH), (2.06, 0.32), (2.15, 0.48), (2.13, 0.7), (2.02, 0.79), (1.12, 0.91), (-1.74, 0.95), (-2.1, 0.9), (-2.17, 0.72)]
    model.slab(hull, 1.8, paint, bevel=0.05)
    _cabin(model, paint)
    sill, side = paint.shade(0.62), 0.903
    for axle in AXLES:
        outer, inner = _arch(axle, ARCH + 0.045), _arch(axle, ARCH - 0.005)
        for number in range(len(outer) - 1):
            on_sides(model, side + 0.004, [outer[number], outer[number + 1], inner[number + 1], inner[number]], sill)
    on_sides(model, side, square(-0.9, 0.93, 0.27, 0.4), sill)
    for low, high in ((-2.02, -1.71), (-0.94, 0.97), (1.73, 2.0)):
        on_sides(model, side + 0.002, square(low, high, 0.58, 0.63), INK)
        on_sides(model, side + 0.004, square(low, high, 0.612, 0.63), CHROME)
    for z in (0.92, -0.42, -1.0):
        on_sides(model, side, square(z - 0.007, z + 0.007, 0.4 if z > -1 else 0.66, 0.87), INK)
    for z in (-0.26, -0.86):  # door handles
        on_sides(model, side + 0.002, square(z - 0.08, z + 0.08, 0.755, 0.79), CHROME)
    _ends(model, paint)
    for x in (-1, 1):
        model.box((x * 0.9, 0.98, 0.8), (0.18, 0.11, 0.1), paint, taper=0.8)
    wheels(model, 0.9, AXLES, discs=SPOKED_DISCS)


def _ends(model, paint):
    """Lamps, grille, bumpers and number plates of the new car."""
    for end in (-1, 1):  # bent bumpers
        bar = [(-0.93, 1.86), (-0.9, 2.1), (-0.76, 2.2), (0.76, 2.2), (0.9, 2.1), (0.93, 1.86)]
        colors = lambda band, column: CHROME if column == 1 else INK
        model.loft([vec([(x, y, end * (z + thick)) for y, thick in ((0.34, 0), (0.43, 0.004), (0.46, 0.004), (0.5, -0.01), (0.5, -0.08))]) for x, z in bar], colors, 30, is_open=True)
    with model.pen(at=(0, 0, 2.152), turned=turn(y=180)):
        model.pane((0, 0.62, 0), (1.66, 0.18), INK)
        for y in (0.575, 0.62, 0.665):
            model.pane((0, y, -0.006), (0.86, 0.014), CHROME)
        for side in (-1, 1):
            model.box((side * 0.62, 0.62, -0.005), (0.33, 0.14, 0.04), HEADLIGHT)
            model.pane((side * 0.62, 0.62, -0.03), (0.012, 0.13), CHROME)
        model.pane((0, 0.42, -0.075), (0.44, 0.11), MARKING)
    with model.pen(at=(0, 0, -2.176)):
        model.pane((0, 0.72, 0), (1.64, 0.19), INK)
        for side in (-1, 1):
            model.box((side * 0.59, 0.72, -0.005), (0.42, 0.15, 0.04), TAIL_LIGHT)
            model.pane((side * 0.46, 0.72, -0.03), (0.1, 0.13), MARKING.shade(0.9))
        model.pane((0, 0.72, -0.008), (0.44, 0.12), MARKING)


# Colliders of each style, as opposite corners. They don't follow the model, so that cover stays the same when its looks
# change.
SHAPES = {
    "new": (
        ((-0.958, 0.00827, -2.2062), (0.958, 0.93609, 2.2062)),
        ((-0.83389, 0.93609, -1.85921), (0.83389, 1.16805, 1.0292)),
        ((-0.764, 1.16805, -1.49567), (0.764, 1.4, 0.6964)),
    ),
    "old": (
        ((-0.87, 0.00903, -1.68851), (0.878, 0.22202, 1.74851)),
        ((-0.92, 0.22202, -2.23), (0.92, 1.07401, 2.23)),
        ((-0.582, 1.07401, -2.13), (0.582, 1.287, 1.13588)),
        ((-0.582, 1.287, -1.59191), (0.582, 1.5, 0.57888)),
        ((-0.508, 1.5, -1.19571), (0.508, 1.68, 0.282)),
    ),
}
SHAPES["old police"] = (*SHAPES["old"][:-1], ((-0.5, 1.5, -1.16286), (0.5, 1.7, 0.256)))


def car(model, paint, style="new"):
    """A car with its front at +z. `old` is a 1930s model."""
    (_old_car if style == "old" else _new_car)(model, paint)


car.shape = lambda style="new", **_: vec(SHAPES[style])


# The letters of "POLICE" as strokes on a grid of 2 x 4: (left, low, right, high).
LETTERS = (
    ((0, 0, 0, 4), (0, 4, 2, 4), (0, 2, 2, 2), (2, 2, 2, 4)),
    ((0, 0, 0, 4), (0, 4, 2, 4), (0, 0, 2, 0), (2, 0, 2, 4)),
    ((0, 0, 0, 4), (0, 0, 2, 0)),
    ((1, 0, 1, 4),),
    ((0, 0, 0, 4), (0, 4, 2, 4), (0, 0, 2, 0)),
    ((0, 0, 0, 4), (0, 4, 2, 4), (0, 2, 1.6, 2), (0, 0, 2, 0)),
)


def _lettering(model, height, paint):
    """The word "POLICE", centred on the pen."""
    unit = height / 4
    for number, strokes in enumerate(LETTERS):
        for left, low, right, high in strokes:
            x = (number - 2.5) * 3.3 + (left + right) / 2 - 1
            model.pane((x * unit, ((low + high) / 2 - 2) * unit, 0), ((right - left + 0.7) * unit, (high - low + 0.7) * unit), paint)


def police_car(model, style="new"):
    car(model, paint("#e6e9ec", 0.6), style)
    half, low, high, top, light = (0.909, 0.5, 0.74, 1.478, 1.2) if style == "new" else (0.669, 0.5, 0.74, 1.68, 0.9)
    blue = POLICE_SHIRT.but(gloss=0.5)
    on_sides(model, half, square(-0.88, 0.9 if style == "new" else 0.6, low, high), blue)
    on_sides(model, half, square(-0.88, 0.9 if style == "new" else 0.6, high + 0.015, high + 0.035), POLICE_STRIPE)
    for side in (-1, 1):
        with model.pen(at=(side * (half + LAYER), (low + high) / 2, -0.1), turned=turn(y=-90 * side)):
            _lettering(model, 0.13, MARKING)
    model.box((0, top + 0.02, -0.42), (light, 0.04, 0.2), INK)
    model.box((0, top + 0.08, -0.42), (0.2, 0.09, 0.16), ZINC)
    for side, color in ((-1, "#ff5040"), (1, "#4a8cff")):
        model.box((side * (light / 4 + 0.05), top + 0.085, -0.42), (light / 2 - 0.12, 0.1, 0.2), paint(color, 0.5, glow=0.5), bevel=0.02)


police_car.shape = lambda style="new": vec(SHAPES["old police" if style == "old" else style])


def undercarriage(model):
    """The underframe and wheels of a wagon."""
    model.box((0, 0.66, 0), (1.1, 0.46, 5.7), INK)  # between the wheels
    for z in (-2.0, 2.0):
        for side in (-1, 1):
            model.lathe((side * 0.66, 0.42, z), [(0.42, -side * 0.07), (0.42, side * 0.06), (0.35, side * 0.07), (0.34, side * 0.05)], [ZINC, ZINC, IRON], sides=16, axis="x")
            model.box((side * 0.86, 0.5, z), (0.16, 0.26, 0.3), IRON, bevel=0.02)
            model.box((side * 0.86, 0.72, z), (0.1, 0.08, 1.1), IRON, taper=1.2)


def wagon(model, color):
    """A goods wagon without its wheels, for rails along z."""
    model.box((0, 0.98, 0), (2.5, 0.2, 6.5), color.shade(0.55))
    model.box((0, 2.06, 0), (2.36, 2.0, 6.36), color)
    edge, board = color.shade(0.7), color.shade(0.88)
    for z in (-3.13, -1.0, 1.0, 3.13):
        on_sides(model, 1.2, square(z - 0.09, z + 0.09, 1.08, 3.02), edge)
    for y in (1.14, 2.98):
        on_sides(model, 1.21, square(-3.2, 3.2, y - 0.07, y + 0.07), edge)
    for number in range(5):
        on_sides(model, 1.19, square(-3.0, 3.0, 1.38 + number * 0.32, 1.4 + number * 0.32), board)
    for end in (-1, 1):  # diagonal braces at both ends, and the bolt of the door
        on_sides(model, 1.205, [(end * 3.05, 1.2), (end * 2.9, 1.2), (end * 1.08, 2.92), (end * 1.24, 2.92)], edge)
        with model.pen(at=(0, 0, end * 3.19), turned=turn(y=90 + end * 90)):
            for number in range(5):
                model.pane((0, 1.39 + number * 0.32, 0.004), (2.3, 0.02), board)
            for x in (-1.08, -0.4, 0.4, 1.08):
                model.pane((x, 2.05, -0.004), (0.12, 1.96), edge)
            model.pane((0, 2.42, -0.008), (0.52, 0.26), MARKING)
            for x in (0.57, 0.91):  # a ladder
                model.box((x, 2.06, -0.09), (0.04, 1.94, 0.04), IRON)
            for number in range(6):
                model.box((0.74, 1.24 + number * 0.32, -0.09), (0.34, 0.03, 0.03), IRON)
            model.box((0, 0.98, -0.14), (0.14, 0.14, 0.2), IRON)
            model.box((0, 0.86, -0.23), (0.07, 0.3, 0.07), ZINC)
        for x in (-0.8, 0.8):
            model.lathe((x, 0.98, end * 3.25), [(0.06, 0), (0.06, end * 0.3), (0.16, end * 0.3), (0.16, end * 0.34)], IRON, sides=8, axis="z")
    on_sides(model, 1.215, square(-0.34, 0.34, 2.2, 2.5), MARKING)
    on_sides(model, 1.22, square(0.7, 0.82, 1.7, 2.2), ZINC)
    roof = [(-1.3, 3.04), (-0.9, 3.26), (0, 3.36), (0.9, 3.26), (1.3, 3.04)]
    model.loft([vec([(x, y, z) for x, y in roof]) for z in (-3.3, 3.3)], IRON.shade(1.3), 30)


def boat(model, hull, sail=paint("#efe4c8")):
    """A fishing boat at the quay; its bow points forward."""
    sections = [(-3.2, 0.9, 1.1), (-1.5, 1.3, 1.0), (1.2, 1.25, 1.1), (2.8, 0.7, 1.4), (3.6, 0.06, 1.7)]
    rings = [vec([(-w * 0.6, 0, z), (w * 0.6, 0, z), (w, top, z), (-w, top, z)]) for z, w, top in sections]
    model.loft(rings, lambda band, column: WALNUT if column == 2 else hull, 1)
    model.box((0, 1.7, -1.4), (1.4, 1.5, 1.7), MARKING)
    model.box((0, 2.5, -1.4), (1.7, 0.12, 2.0), hull)
    on_sides(model, 0.71, square(-2.0, -0.8, 1.8, 2.2), GLASS)
    model.tube([(0, 1.0, 0.6), (0, 7.4, 0.5)], [0.09, 0.05], WALNUT, sides=6)
    model.tube([(0, 2.4, 0.6), (0, 2.7, 3.3)], [0.13, 0.09], sail, sides=6)
    model.tube([(0, 7.2, 0.5), (0, 1.7, 3.5)], [0.015, 0.015], INK, sides=3)


def ship(model, hull=paint("#8f4a3d"), house_paint=paint("#ebe6da")):
    """A steamer at anchor; its bow points forward."""
    sections = [(-17, 2.4, 3.4), (-13, 4.0, 3.0), (8, 4.2, 3.0), (15, 2.2, 3.8), (19, 0.15, 4.6)]
    rings = [vec([(-w * 0.7, 0, z), (w * 0.7, 0, z), (w, top * 0.6, z), (w, top, z), (-w, top, z), (-w, top * 0.6, z)]) for z, w, top in sections]
    model.loft(rings, lambda band, column: paint("#d9d2c2") if column == 3 else (INK if column in (2, 4) else hull), 1)
    model.box((0, 4.6, -6), (5.6, 3.2, 9), house_paint, bevel=0.1)
    model.box((0, 7.2, -4.5), (4.4, 2, 5), house_paint, bevel=0.1)
    model.box((0, 7.4, -1.96), (3.8, 0.8, 0.06), GLASS)
    for z in (-8, -4.6):
        model.lathe((0, 7.8, z), [(0.9, 0), (0.85, 3.6), (0.95, 3.6), (0.95, 4.3)], [hull, INK, INK], sides=12)
    for z in (6, 12):
        model.tube([(0, 3, z), (0, 12, z)], [0.16, 0.08], WALNUT, sides=6)
        model.tube([(0, 4.5, z), (2.6, 9.5, z + 2)], [0.09, 0.06], WALNUT, sides=5)
    for y in (4.2, 5.4):
        for z in np.arange(-9.6, -2, 1.2):
            on_sides(model, 2.83, square(z - 0.25, z + 0.25, y - 0.22, y + 0.22), GLASS)
