"""Props of a modern bank: white walls, oak slats, copper rings. They are placed like those of interiors.py."""
import numpy as np

from interiors import PICTURES
from kit import *
from level import STEPS, TREAD, WOVEN
from streets import clear_pane

WHITE = paint("#e4e4df", 0.1)
SLATE = paint("#3a3f47", 0.3)
OAK = paint("#b8935f", 0.3)
PALE_OAK = paint("#ccb48f", 0.3)
COPPER = paint("#b0714a", 0.65, 1)
BOARD = paint("#5f4a36", 0.2)  # behind slats, whose stripes would have too much contrast on slate
BLIND = paint("#d9d4c8", 0.2)
GLASS = paint("#4d6064", 0.75), paint("#5d5a55", 0.75)  # blue-green and bronze
DAYLIGHT = paint("#fff4e2", glow=0.75)
# More paintings for interiors.painting(), for a modern bank.
PICTURES = PICTURES | {
    "meridians": (  # a globe over the sea
        ("#e9e1d0", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#b0714a", "round", (0.2, 0.04), 0.88),
        ("#e9e1d0", "round", (0.2, 0.04), 0.8),
        ("#d9b878", "round", (0.2, 0.04), 0.56),
        ("#e9e1d0", "round", (0.2, 0.04), 0.48),
        ("#6f8f7c", [(-1, -1), (-1, -0.3), (1, -0.3), (1, -1)]),
        ("#3a3f47", [(-1, -1), (-1, -0.74), (1, -0.74), (1, -1)]),
    ),
    "leaf": (
        ("#6f8f7c", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#e9e1d0", [(-0.62, -0.72), (-0.56, 0.16), (0.0, 0.66), (0.66, 0.8), (0.6, 0.1), (0.1, -0.5)]),
        ("#8aa792", [(-0.62, -0.72), (0.66, 0.8), (0.6, 0.1), (0.1, -0.5)]),
        ("#3f5a4a", [(-0.78, -0.9), (-0.82, -0.84), (0.64, 0.8), (0.67, 0.76)]),
    ),
    "skyline": (  # roofs in the morning
        ("#e6d3b4", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#f3ead6", "round", (0.36, 0.3), 0.42),
        ("#b9a88e", [(-1, -1), (-1, 0.1), (-0.6, 0.1), (-0.6, 0.42), (-0.24, 0.42), (-0.24, -0.1), (0.3, -0.1), (0.3, 0.24), (0.7, 0.24), (0.7, -0.2), (1, -0.2), (1, -1)]),
        ("#6f7a6c", [(-1, -1), (-1, -0.3), (-0.44, -0.3), (-0.44, 0.0), (0.06, 0.0), (0.06, -0.5), (0.5, -0.5), (0.5, -0.16), (1, -0.16), (1, -1)]),
        ("#b0714a", [(-0.44, 0.0), (-0.44, 0.08), (0.06, 0.08), (0.06, 0.0)]),
    ),
    "dunes": (
        ("#efe7d8", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#d9b878", [(-1, -1), (-1, 0.3), (-0.5, 0.44), (0.1, 0.16), (1, 0.5), (1, -1)]),
        ("#b98a5e", [(-1, -1), (-1, -0.2), (-0.3, 0.1), (0.4, -0.24), (1, 0.02), (1, -1)]),
        ("#7d6650", [(-1, -1), (-1, -0.66), (-0.1, -0.36), (0.5, -0.7), (1, -0.5), (1, -1)]),
    ),
    "weave": (
        ("#3a3f47", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        *((color, [(x, -0.86), (x, 0.86), (x + 0.2, 0.86), (x + 0.2, -0.86)]) for x, color in ((-0.8, "#b0714a"), (-0.4, "#d9c08c"), (0.0, "#7f9a8c"), (0.4, "#e9e1d0"))),
        *(("#3a3f47", [(-0.9, y), (-0.9, y + 0.1), (0.9, y + 0.1), (0.9, y)]) for y in (-0.5, -0.05, 0.4)),
    ),
}
DIODES = (paint("#66ffb0", glow=0.6), paint("#62c8ff", glow=0.6), paint("#ffb054", glow=0.6))

LAMP_COLOR = vec(1.0, 0.93, 0.82)
COARSE = 0.4  # lightmap resolution for narrow parts, because each of their faces needs space there


def _ring(model, radius, thick, paint, turned=None, sides=24):
    angle = np.linspace(0, 2 * np.pi, sides + 1)
    section = ((-1, -1), (-1, 1), (1, 1), (1, -1))
    rings = [np.c_[(radius + a * thick) * np.cos(angle[:-1]), np.full(sides, b * thick * 1.6), (radius + a * thick) * np.sin(angle[:-1])] for a, b in section]
    points = np.concatenate(rings)
    faces = [[row * sides + i, row * sides + (i + 1) % sides, (row + 1) % 4 * sides + (i + 1) % sides, (row + 1) % 4 * sides + i] for row in range(4) for i in range(sides)]
    with model.pen(turned=turned):
        model.surface(points, faces, paint, 30, closed=False)


def globe(model, radius=1.7):
    """The landmark: a globe of copper meridians around a lamp. The cables are attached at the pen."""
    for number in range(4):
        _ring(model, radius, 0.035, COPPER, turn(z=90, y=number * 45))
    for height in (-0.5, 0, 0.5):
        with model.pen(at=(0, height * radius, 0)):
            _ring(model, radius * np.sqrt(1 - height**2), 0.028, COPPER)
    _ring(model, radius * 1.28, 0.05, COPPER, turn(x=24, z=14))
    model.lathe((0, 0, 0), [(0.05, -0.42), (0.3, -0.3), (0.42, 0), (0.3, 0.3), (0.05, 0.42)], DAYLIGHT, sides=14)
    for x in (-0.5, 0.5):
        model.tube([(x * 0.4, radius, 0), (x, radius + 2.2, 0)], [0.012, 0.012], SLATE, sides=4)
    return [((0, -0.2, 0), LAMP_COLOR * 6, 0.7)]


def _arc(model, near, far, begin, end, paint, z, sides=24):
    """A section of a flat ring between two angles in degrees, visible from -z."""
    angles = np.radians(np.linspace(begin, end, sides + 1))
    ways = np.c_[np.cos(angles), np.sin(angles)]
    for one, other in zip(ways, ways[1:]):
        model.flat([one * near, one * far, other * far, other * near], paint, z)


def emblem(model, radius, ground, line, sides=20):
    """The bank's logo, a globe of meridians, for a wall or a floor; origin at its centre."""
    angles = np.linspace(0, 2 * np.pi, sides + 1)
    thick = radius * 0.022
    _arc(model, 0, radius, 0, 360, ground, 0, sides)
    _arc(model, radius, radius * 1.06, 0, 360, line, -0.004, sides)
    for share in (0.36, 0.72):
        ring = lambda out: np.c_[np.cos(angles) * (radius * share + out), np.sin(angles) * radius]
        inner, outer = ring(-thick), ring(thick)
        for i in range(sides):
            model.flat([inner[i], outer[i], outer[i + 1], inner[i + 1]], line, -0.004)
    model.pane((0, 0, -0.004), (2 * thick, 2 * radius), line)
    for height in (-0.5, 0, 0.5):
        model.pane((0, height * radius, -0.006), (2 * radius * np.sqrt(1 - height**2), 2 * thick), line)


def half_rings(model, bands):
    """Half rings on the floor in front of a wall. bands: (inner radius, outer radius, paint, material), from the pen
    towards -z."""
    with model.pen(turned=turn(x=90), texels=LAID):
        for number, (near, far, paint, material) in enumerate(bands):
            with model.pen(material=material):
                _arc(model, near, far, 180, 360, paint, -0.004 - 0.003 * number)


def half_ring_lamp(model, ceiling, radius):
    """A half ring of light in the ceiling, concentric with half_rings()."""
    with model.pen(at=(0, ceiling, 0), turned=turn(x=-90)):
        _arc(model, radius - 0.16, radius + 0.16, 0, 180, SLATE, -0.01)
        _arc(model, radius - 0.1, radius + 0.1, 0, 180, DAYLIGHT, -0.016)
    places = [(np.cos(a) * radius, ceiling - 1.0, -np.sin(a) * radius) for a in np.radians((20, 55, 90, 125, 160))]
    return [(place, LAMP_COLOR * 1.5, 0.3) for place in places]


def rays(model, near, far, begin, end, count):
    """Oak boards under a ceiling that point to the pen, like a sun's rays, between two angles in degrees."""
    for angle in np.linspace(begin, end, count):
        with model.pen(turned=turn(y=angle), texels=COARSE):
            model.box((-(near + far) / 2, -0.1, 0), (far - near, 0.2, 0.09), OAK)


def felt_discs(model, places):
    """Round sound absorbers that hang under a ceiling: (x, z, radius, drop, paint) of each."""
    for x, z, radius, drop, paint in places:
        ring = lambda out, y: [(x + np.cos(a) * (radius - out), y - drop, z + np.sin(a) * (radius - out)) for a in np.arange(18) * np.pi / 9]
        model.loft([vec(ring(0.03, -0.03)), vec(ring(0, 0)), vec(ring(0, 0.05))], paint, is_open=True)
        with model.pen(at=(x, -drop - 0.03, z), turned=turn(x=-90)):
            model.flat([(np.cos(a) * (radius - 0.03), np.sin(a) * (radius - 0.03)) for a in np.arange(18) * np.pi / 9], paint)
        for side in (-1, 1):
            model.box((x + side * radius * 0.5, (0.05 - drop) / 2, z), (0.012, drop - 0.05, 0.012), SLATE)


def baffles(model, width, depth, gap=0.5):
    """Upright oak boards under a ceiling, along z. The pen is on the ceiling."""
    count = int(width / gap)
    with model.pen(texels=COARSE):
        for number in range(count):
            model.box(((number + 0.5) * width / count - width / 2, -0.11, 0), (0.09, 0.22, depth), OAK)


def ceiling_line(model, width, depth):
    """A line of light around a ceiling, in front of a slate band. The pen is at the ceiling's middle."""
    for side in (-1, 1):
        for long, away, turned in ((width, depth, 0), (depth, width, 90)):
            with model.pen(turned=turn(y=turned)):
                model.box((0, -0.05, side * away / 2), (long, 0.1, 0.16), SLATE)
                model.box((0, -0.11, side * away / 2), (long - 0.1, 0.02, 0.06), DAYLIGHT)


def slats(model, width, height, gap=0.16, depth=0.07):
    """Vertical oak slats on a dark board. The pen is at the middle of their base."""
    model.box((0, height / 2, -0.0175), (width, height - 0.02, 0.035), BOARD)  # slightly lower, against z-fighting
    count = int(width / gap)
    with model.pen(texels=COARSE):
        for number in range(count):
            model.box(((number + 0.5) * width / count - width / 2, height / 2, -0.02 - depth / 2), (gap * 0.48, height, depth), OAK)


def green_wall(model, width, height, seed=0):
    """A living wall in a frame. The pen is at the middle of its base."""
    draw = np.random.default_rng(seed)
    model.box((0, height / 2, -0.045), (width, height, 0.13), SLATE, bevel=0.02)  # deeper than the fins of a wall
    if model.is_far:
        return
    columns, rows = int(width / 0.28), int(height / 0.24)
    with model.pen(texels=COARSE):
        for number in range(columns * rows):
            column, row = number % columns, number // columns
            x = (column + 0.25 + row % 2 * 0.5) * (width - 0.1) / columns - width / 2 + 0.05
            y = (row + 0.7) * (height - 0.1) / rows + 0.05
            # Each leaf hangs over the one below it.
            wide, long, lean = draw.uniform(0.12, 0.17), draw.uniform(0.26, 0.36), draw.uniform(-0.08, 0.08)
            stem, tip = (x, min(y + 0.1, height - 0.03), -0.115), (x + lean, max(y - long, 0.04), -0.2)
            sides = [(np.clip(x + side * wide, -width / 2, width / 2), y - 0.06, -0.15) for side in (-1, 1)]
            _leaf(model, stem, sides, tip, LEAVES[draw.integers(4)].shade(0.8 + 0.3 * row / rows))


def _leaf(model, stem, sides, tip, paint):
    """A leaf, folded along its middle. Its right half is darker."""
    points = [stem, sides[0], tip, sides[1]]
    model.surface(points, [(0, 2, 1, 1)], paint, 1, closed=False)
    model.surface(points, [(0, 3, 2, 2)], paint.shade(0.8), 1, closed=False)


LEAVES = (LEAF.shade(0.8), LEAF, LIGHT_LEAF, LIGHT_LEAF.shade(1.12))


def plants(model, width, depth, height=0.5, seed=0, every=0.17):
    """Broad leaves within a box that starts at the pen's height."""
    if model.is_far:
        return
    draw = np.random.default_rng(seed)
    columns, rows = max(int(width / every), 2), max(int(depth / every), 2)
    for number in range(columns * rows):
        column, row = number % columns, number // columns
        foot = vec((column + draw.uniform(0.3, 0.7)) * width / columns - width / 2, 0, (row + draw.uniform(0.3, 0.7)) * depth / rows - depth / 2)
        angle, tall = draw.uniform(0, 2 * np.pi), height * draw.uniform(0.6, 1)
        out, side = vec(np.cos(angle), 0, np.sin(angle)), vec(-np.sin(angle), 0, np.cos(angle))
        tip = np.clip(foot + out * tall * 0.5, vec(-width / 2, 0, -depth / 2), vec(width / 2, 0, depth / 2)) + (0, tall, 0)
        middle = (foot + tip) / 2 + (0, tall * 0.12, 0)
        sides, color = [middle + side * tall * 0.28, middle - side * tall * 0.28], LEAVES[draw.integers(4)]
        for order in (sides, sides[::-1]):  # both sides of the leaf
            _leaf(model, foot, order, tip, color)


def planter(model, seed, width=2.0, depth=0.7, height=0.6, leaves=0.5, every=0.17, wall=WHITE):
    """A planter with a dark base and a copper rim."""
    model.box((0, 0.04, 0), (width - 0.08, 0.08, depth - 0.08), SLATE)
    model.box((0, (height + 0.06) / 2, 0), (width, height - 0.06, depth), wall, bevel=0.02)
    model.box((0, height + 0.008, 0), (width - 0.02, 0.016, depth - 0.02), COPPER)
    with model.pen(at=(0, height + 0.02, 0)):
        model.box((0, 0.03, 0), (width - 0.14, 0.1, depth - 0.14), LEAF.shade(0.62), taper=0.9)
        with model.pen(texels=COARSE):
            plants(model, width - 0.04, depth - 0.04, leaves, seed, every)


# Patterns of rugs: (x, z, width, depth) as fractions of the area inside the border.
WEAVES = {
    "plain": (),
    "band": ((-0.32, 0, 0.12, 1), (-0.42, 0, 0.03, 1)),  # across one end
    "frame": ((0, 0.4, 0.9, 0.03), (0, -0.4, 0.9, 0.03), (0.435, 0, 0.03, 0.83), (-0.435, 0, 0.03, 0.83)),
    "half": ((0.25, 0, 0.5, 1),),
    "lines": tuple((0, z, 1, 0.05) for z in (-0.36, -0.18, 0, 0.18, 0.36)),
    "fields": ((-0.25, 0.25, 0.5, 0.5), (0.25, -0.25, 0.5, 0.5)),
}


def rug(model, width, depth, paint, edge, weave="plain"):
    """A rug with a border."""
    model.box((0, 0.005, 0), (width, 0.01, depth), edge)
    with model.pen(at=(0, 0.01, 0), turned=turn(x=90), material="Materials/Ground/Carpet"):
        inside = vec(width - 0.16, depth - 0.16)
        model.pane((0, 0, -0.003), inside, paint)
        with model.pen(texels=COARSE):
            for x, z, wide, deep in WEAVES[weave]:
                model.pane((*(inside * (x, z)), -0.006), inside * (wide, deep), edge)


rug.underfoot = WOVEN, 1.0


def round_rug(model, radius, paint, edge, sides=24):
    """A round rug with three rings."""
    with model.pen(at=(0, 0.01, 0), turned=turn(x=90), material="Materials/Ground/Carpet", texels=LAID):
        _arc(model, radius * 0.92, radius, 0, 360, edge, 0, sides)
        _arc(model, radius * 0.5, radius * 0.92, 0, 360, paint, 0, sides)
        _arc(model, 0, radius * 0.5, 0, 360, paint.shade(0.88), 0, sides)


round_rug.underfoot = WOVEN, 0.886  # a square of the same area


def ring_lamp(model, ceiling, radius=0.8, drop=1.2):
    """A ring-shaped lamp on three cables."""
    with model.pen(at=(0, ceiling - drop, 0)):
        _ring(model, radius, 0.045, SLATE, sides=16)
        with model.pen(at=(0, -0.055, 0)):
            _ring(model, radius, 0.036, DAYLIGHT, sides=16)
        for angle in range(0, 360, 120):
            with model.pen(turned=turn(y=angle)):
                model.tube([(0, 0.04, radius), (0, drop, 0.06)], [0.007, 0.007], SLATE, sides=3)
    return [((0, ceiling - drop - 0.5, 0), LAMP_COLOR * 5.2, radius)]


def kitchen(model, width):
    """The wall above a row of kitchen cupboards: tiles, utensils and hanging cupboards. The pen is on their top, at the
    wall."""
    model.pane((0, 0.26, -0.015), (width, 0.5), paint("#8fa594", 0.6))
    count = max(round(width / 0.8), 1)
    for number in range(count):
        x = (number + 0.5) * width / count - width / 2
        model.box((x, 0.9, -0.17), (width / count - 0.02, 0.7, 0.34), WHITE)
        model.pane((x, 0.6, -0.345), (0.2, 0.025), SLATE)
    model.pane((0, 0.53, -0.2), (width, 0.03), DAYLIGHT)
    with model.pen(at=(width * 0.18, 0.006, -0.32), turned=turn(x=90)):
        model.pane((0, 0, 0), (0.6, 0.36), CHROME)
    model.tube([(width * 0.18, 0, -0.1), (width * 0.18, 0.26, -0.1), (width * 0.18, 0.26, -0.28)], [0.014] * 3, CHROME, sides=5)
    model.box((-width * 0.3, 0.19, -0.26), (0.3, 0.38, 0.34), SLATE, bevel=0.02)
    model.box((-width * 0.3, 0.1, -0.44), (0.22, 0.03, 0.06), CHROME)
    for number, color in enumerate((COPPER, WHITE, paint("#8fa594"))):
        model.lathe((-width * 0.08 + number * 0.12, 0, -0.3), [(0.035, 0), (0.04, 0.09)], color, sides=7)


def strip_lamp(model, ceiling, length=2.0, strength=5.2):
    """A linear ceiling lamp along x."""
    model.box((0, ceiling - 0.03, 0), (length + 0.06, 0.06, 0.14), SLATE)
    model.box((0, ceiling - 0.065, 0), (length, 0.03, 0.1), DAYLIGHT)
    # Several light sources: a single one would burn a white spot into the ceiling.
    count = max(round(length / 1.7), 1)
    return [(((number + 0.5) * length / count - length / 2, ceiling - 1.05, 0), LAMP_COLOR * strength / count, 0.3) for number in range(count)]


def reception(model, width=5.0):
    """A long reception desk of oak slats, with a screen at each seat."""
    model.box((0, 0.52, 0), (width, 1.04, 0.8), WHITE, bevel=0.02)
    with model.pen(at=(0, 0.1, -0.4)):
        slats(model, width - 0.1, 0.84)
    with model.pen(at=(0, 0, 0.4), turned=turn(y=180)):  # doors on the staff's side
        doors = max(int(width / 0.8), 1)
        for number in range(doors):
            x = (number + 0.5) * (width - 0.2) / doors - width / 2 + 0.1
            model.pane((x, 0.54, -0.003), ((width - 0.2) / doors - 0.04, 0.8), PALE_OAK)
            model.pane((x, 0.86, -0.006), (0.16, 0.03), SLATE)
    for side in (-1, 1):
        with model.pen(at=(side * width / 2, 0, 0), turned=turn(y=-90 * side), texels=COARSE):
            model.pane((0, 0.54, -0.003), (0.64, 0.84), OAK)
    model.box((0, 1.07, -0.08), (width + 0.16, 0.06, 1.1), SLATE, bevel=0.012)
    model.box((0, 0.05, -0.42), (width - 0.04, 0.04, 0.02), DAYLIGHT)
    for x in np.linspace(-width / 3, width / 3, 3):
        model.box((x, 1.32, 0.26), (0.5, 0.3, 0.03), INK)
        model.box((x, 1.32, 0.28), (0.47, 0.27, 0.006), paint("#3c5a4c", 0.5, glow=0.15))
        model.box((x, 1.14, 0.26), (0.05, 0.1, 0.04), SLATE)
    return [((0, 0.3, -0.9), LAMP_COLOR * 0.3, 0.2)]


def glass_railing(model, length, height=1.05):
    """Glass panes in a copper rail, along x."""
    count = max(int(length / 1.3 + 0.5), 1)
    wide = length / count
    model.box((0, height - 0.02, 0), (length, 0.05, 0.07), COPPER, bevel=0.01)
    model.box((0, 0.06, 0), (length, 0.12, 0.08), SLATE)
    for number in range(count):
        x = (number + 0.5) * wide - length / 2
        with model.pen(at=(x, height / 2 + 0.03, 0)):
            clear_pane(model, wide - 0.08, height - 0.2)
    for number in range(count + 1):
        model.box((number * wide - length / 2, height / 2, 0), (0.035, height, 0.05), SLATE)


def stair_rail(model, length, height):
    """A handrail beside stairs that lead up from the pen."""
    place = lambda share, up: (0, height * share + up, length * share)
    model.tube([place(0.02, 0.97), place(0.99, 0.97)], [0.03, 0.03], COPPER, sides=6)
    for share in np.linspace(0.06, 0.94, 5):
        model.box(place(share, 0.48), (0.04, 0.98, 0.04), SLATE)


def stair_side(model, width, length, height, side):
    """Oak slats that cover the visible side of a flight of stairs, 1 or -1. The pen is where Level.stairs() starts."""
    deep, bars = length / STEPS, 4
    with model.pen(at=(side * width / 2, 0, 0), turned=turn(y=-90 * side)):
        for step in range(STEPS):
            low = height * (step + 1) / STEPS - TREAD
            middle = side * deep * (step + 0.5)
            model.pane((middle, low / 2, -0.006), (deep, low), BOARD)
            for bar in range(bars):
                model.pane((middle + ((bar + 0.5) / bars - 0.5) * deep, low / 2, -0.014), (deep / bars * 0.56, low), OAK)


def rack(model, seed, count=1):
    """A server rack with status lights."""
    draw = np.random.default_rng(seed)
    for number in range(count):
        x = (number - (count - 1) / 2) * 0.72
        model.box((x, 1.1, 0), (0.7, 2.2, 0.8), INK, bevel=0.012)
        for slot in range(10):
            y = 0.18 + slot * 0.2
            model.pane((x, y, -0.415), (0.6, 0.165), (SLATE, DARK_EDGE)[slot % 2])
            for light in range(2):
                if draw.uniform() < 0.8:
                    model.pane((x - 0.24 + light * 0.05, y, -0.423), (0.025, 0.025), DIODES[draw.integers(3) if light else 0])


def white_board(model, width=2.0, height=1.2):
    """A whiteboard; origin at its centre on the wall."""
    model.box((0, 0, 0), (width, height, 0.05), SLATE)
    model.box((0, 0, -0.02), (width - 0.06, height - 0.06, 0.03), paint("#f4f4ef", 0.5))
    for number, (x, tall) in enumerate(((-0.6, 0.22), (-0.4, 0.4), (-0.2, 0.3), (0, 0.55))):
        model.box((x * width / 2, tall / 2 - 0.35, -0.037), (0.1, tall, 0.006), (COPPER.but(metal=0), SLATE)[number % 2])
    for row in range(4):
        model.box((width * 0.26, 0.34 - row * 0.14, -0.037), (width * (0.36 - 0.05 * (row % 3)), 0.03, 0.006), SLATE)


def screen(model, width=2.4, height=1.3, shows="shares"):
    """A screen with a share price chart, the branches' profits (`bars`) or interest rates (`rates`); origin at its
    centre on the wall."""
    model.box((0, 0, -0.03), (width, height, 0.06), INK, bevel=0.01)
    model.box((0, 0, -0.06), (width - 0.08, height - 0.08, 0.01), paint("#22332c", 0.5, glow=0.06))
    bright, pale, falling = paint("#7fe0c0", glow=0.4), paint("#b9cfc6", glow=0.12), paint("#e0a07f", glow=0.3)
    across = lambda x, y, wide, tall, color, z=-0.07: model.pane((x * width, y * height, z), (wide * width, tall * height), color)
    across(-0.3, 0.38, 0.3, 0.06, pale)  # heading
    across(0, 0.31, 0.9, 0.008, bright)
    if shows == "rates":
        for row in range(7):
            y, color = 0.23 - row * 0.1, falling if row % 3 == 1 else bright
            across(-0.34, y, 0.2 - 0.03 * (row % 3), 0.045, pale)
            across(0.08, y, 0.12, 0.045, pale)
            across(0.3, y, 0.14, 0.045, color)
            up = 0.03 * (1 if color == bright else -1)
            model.flat([(0.41 * width, (y - up) * height), (0.424 * width, (y + up) * height), (0.438 * width, (y - up) * height)], color, -0.07)
        return
    if shows == "bars":
        for number, share in enumerate((0.22, 0.34, 0.28, 0.46, 0.4, 0.58)):
            across((number - 2.5) * 0.14, share / 2 - 0.38, 0.09, share, bright if number % 2 else pale)
        across(0, -0.385, 0.9, 0.01, pale)
        return
    line = vec(-0.3, -0.16, -0.22, -0.03, -0.08, 0.12, 0.05, 0.22) * height
    for y in (-0.24, -0.1, 0.04, 0.18):
        across(0, y, 0.9, 0.006, pale)
    for number, (low, high) in enumerate(zip(line, line[1:])):
        x, step = (number / 7 - 0.5) * width * 0.88, width * 0.88 / 7
        model.flat([(x, -0.4 * height), (x, low), (x + step, high), (x + step, -0.4 * height)], bright.shade(0.45).but(glow=0.1), -0.072)
        model.flat([(x, low - 0.015), (x, low + 0.015), (x + step, high + 0.015), (x + step, high - 0.015)], bright, -0.076)


WATER = paint("#3f7078", 0.8)
FOUNTAIN_RINGS = (1.3, 0.09, turn(x=90, y=20)), (0.8, 0.06, turn(x=90, y=80))  # radius, half the thickness, rotation


def fountain(model, radius=2.4):
    """A round basin with upright copper rings."""
    model.lathe((0, 0, 0), [(radius, 0), (radius, 0.5), (radius - 0.34, 0.5), (radius - 0.36, 0.36)], [WHITE.shade(0.85)] * 3, sides=28)
    model.lathe((0, 0, 0), [(0.62, 0.4), (0.5, 0.54), (0.02, 0.54)], SLATE, sides=12)
    model.lathe((0, 0.4, 0), [(radius - 0.34, 0), (0.02, 0.012)], WATER, sides=28)
    with model.pen(at=(0, 0.416, 0), turned=turn(x=90), texels=LAID):  # ripples
        for near, far in ((0.8, 0.9), (1.2, 1.27), (1.62, 1.67)):
            _arc(model, near, far, 0, 360, WATER.shade(1.3), 0, 20)
    with model.pen(at=(0, 1.65, 0)):
        for (size, thick, turned), sides in zip(FOUNTAIN_RINGS, (28, 24)):
            _ring(model, size, thick, COPPER, turned, sides)


def white_square(model, height):
    """A square column: oak boards between white corners, with a copper collar."""
    model.box((0, height / 2, 0), (0.6, height, 0.6), WHITE, bevel=0.03)
    model.box((0, 0.1, 0), (0.64, 0.2, 0.64), SLATE)
    model.box((0, 2.66, 0), (0.64, 0.08, 0.64), COPPER)
    model.box((0, height - 0.05, 0), (0.66, 0.1, 0.66), SLATE)
    for angle in range(0, 360, 90):
        with model.pen(turned=turn(y=angle)):
            model.pane((0, 1.41, -0.304), (0.44, 2.42), PALE_OAK)
            for y in (0.82, 1.42, 2.02):
                model.pane((0, y, -0.307), (0.44, 0.016), SLATE)


def cash_machine(model):
    """A cash machine, almost flush with its wall. The pen is at the foot of the wall."""
    model.box((0, 1.0, -0.05), (0.78, 1.96, 0.1), SLATE, bevel=0.02)
    model.pane((0, 1.78, -0.104), (0.66, 0.2), COPPER.but(metal=0, gloss=0.3))
    model.pane((0, 1.78, -0.108), (0.4, 0.04), WHITE)
    model.pane((0, 1.42, -0.104), (0.5, 0.36), INK)
    model.pane((0, 1.42, -0.108), (0.44, 0.3), paint("#4d7a66", 0.5, glow=0.3))
    for row, wide in enumerate((0.3, 0.22, 0.26)):
        model.pane((-0.03, 1.5 - row * 0.08, -0.111), (wide, 0.03), WHITE)
    model.box((0, 1.08, -0.13), (0.56, 0.05, 0.14), STEEL_EDGE)
    for x in (-0.1, 0, 0.1):
        model.pane((x, 0.94, -0.104), (0.07, 0.07), WHITE.shade(0.85))
    model.pane((0, 0.74, -0.104), (0.4, 0.05), INK)
    model.pane((0, 0.35, -0.104), (0.62, 0.44), SLATE.shade(1.25))


def meeting_chair(model, taste):
    """A padded shell on a cross-shaped base. Has few faces, because rooms have many of these chairs."""
    for angle in (45, 135):
        with model.pen(turned=turn(y=angle)):
            model.box((0, 0.03, 0), (0.62, 0.04, 0.05), SLATE)
    model.box((0, 0.24, 0), (0.05, 0.4, 0.05), SLATE)
    model.box((0, 0.46, 0), (0.5, 0.09, 0.5), taste.cushion, bevel=0.035)
    with model.pen(at=(0, 0.5, 0.25), turned=turn(x=9)):
        model.box((0, 0.22, 0), (0.48, 0.5, 0.07), taste.cushion, bevel=0.03, taper=0.9)


def safe_wall(model, width=3.0, height=3.3):
    """A lit steel wall behind a safe, which makes the safe visible from the door. The pen is at the foot of the
    wall."""
    model.box((0, height / 2, -0.03), (width, height, 0.06), SLATE)
    for x in (-1, 1):
        model.pane((x * (width / 2 - 0.06), height / 2, -0.064), (0.05, height), COPPER.but(metal=0, gloss=0.4))
    for number in range(1, 4):
        model.pane((0, number * height / 4, -0.064), (width - 0.2, 0.016), INK)
    model.box((0, height + 0.03, -0.11), (width, 0.06, 0.2), SLATE)
    model.box((0, height - 0.01, -0.14), (width - 0.1, 0.03, 0.08), DAYLIGHT)
    return [((x, height - 0.5, -0.6), LAMP_COLOR * 1.1, 0.2) for x in (-0.8, 0.8)]


def stool(model, wood=OAK):
    """A round stool with a steel base."""
    model.lathe((0, 0, 0), [(0.18, 0), (0.03, 0.04), (0.03, 0.42)], SLATE, sides=6)
    model.lathe((0, 0.42, 0), [(0.2, 0), (0.2, 0.06)], wood, sides=8)


def copier(model):
    """A large photocopier."""
    model.box((0, 0.48, 0), (0.7, 0.8, 0.64), WHITE, bevel=0.02)
    model.box((0, 0.04, 0), (0.62, 0.08, 0.56), INK)
    model.box((0, 0.98, 0.02), (0.74, 0.12, 0.62), SLATE, bevel=0.02)
    model.box((0.2, 1.06, -0.24), (0.28, 0.04, 0.14), STEEL_EDGE)
    model.box((-0.48, 0.72, 0), (0.3, 0.03, 0.42), SLATE)
    model.box((-0.46, 0.75, 0), (0.22, 0.03, 0.3), WHITE)
    for y in (0.22, 0.4, 0.58):
        model.pane((0, y, -0.324), (0.6, 0.15), WHITE.shade(0.86))
        model.pane((0, y + 0.04, -0.328), (0.2, 0.03), SLATE)


BOLT = (0.1, 0.5), (-0.24, -0.06), (-0.02, -0.06), (-0.1, -0.5), (0.24, 0.08), (0.02, 0.08)


def charging_place(model, width, length):
    """The ground marking of a charging space for electric cars: a bolt on green."""
    with model.pen(at=(0, 0.006, 0), turned=turn(x=90)):
        with model.pen(material="Materials/Ground/Asphalt"):
            model.pane((0, 0, 0), (width, length), paint("#71806f", 0.1))
        model.flat(vec(BOLT) * 1.5 - (0, length * 0.12), WHITE, -0.004)


def charger(model):
    """A charging station for electric cars, with its cable on the front."""
    model.box((0, 0.05, 0), (0.36, 0.1, 0.28), SLATE)
    model.box((0, 0.78, 0), (0.3, 1.4, 0.2), WHITE, bevel=0.03)
    model.pane((0, 1.22, -0.104), (0.2, 0.26), INK)
    model.pane((0, 1.22, -0.107), (0.16, 0.1), paint("#7fe0a0", glow=0.5))
    model.pane((0, 0.98, -0.104), (0.3, 0.04), COPPER.but(metal=0, gloss=0.3))
    model.tube([(0.1, 0.9, -0.12), (0.14, 0.35, -0.2), (-0.04, 0.28, -0.2), (-0.1, 0.84, -0.12)], [0.018] * 4, INK, sides=4)


def globe_lamps(model, ceiling):
    """Glass globes at different heights, for a stairwell."""
    lamps = []
    for x, z, drop in ((0, 0, 3.4), (0.9, 0.4, 2.6), (-0.7, 0.7, 2.1), (0.3, -0.8, 1.7), (-1.0, -0.4, 2.9)):
        y = ceiling - drop
        model.lathe((x, y, z), [(0.05, -0.17), (0.16, -0.08), (0.18, 0), (0.16, 0.08), (0.05, 0.17)], DAYLIGHT, sides=12)
        model.tube([(x, y + 0.15, z), (x, ceiling, z)], [0.008, 0.008], SLATE, sides=3)
        lamps.append(((x, y - 0.3, z), LAMP_COLOR * 2.6, 0.2))
    return lamps


def duct(model, length):
    """A cable tray under the ceiling, along x."""
    model.box((0, 0, 0), (length, 0.05, 0.34), STEEL_EDGE)
    for z, color in ((-0.1, "#3f7a72"), (-0.02, "#b98a4a"), (0.06, "#3a3f47")):
        model.box((0, 0.05, z), (length, 0.05, 0.05), paint(color, 0.2))
    for x in (-length / 2 + 0.2, length / 2 - 0.2):
        model.box((x, 0.25, 0.15), (0.03, 0.5, 0.03), STEEL)
