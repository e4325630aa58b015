"""What hangs under the ceilings and on the walls of StripMall's shops, and lies on their tables and floors. Ceiling props
hang above players' heads, with the pen on the floor. None of them has a collider."""
import numpy as np

import shopfronts
from kit import *
from shops import CREAM, MINT_NEON, NEON, PINK_LIGHT, PINK_NEON, PLUM, WARM
from streets import painted

CLOTHS = tuple(paint(color, 0.05) for color in ("#f0e4cc", "#d98f5f", "#7fbfa6", "#e0b86a", "#8f7fa0", "#f3d9d0"))
ROPE = paint("#5d4a3c")


def tray(model, ceiling, plates):
    """Plates with cut corners below each other, with a line of neon along each edge. plates: (width, depth, paint,
    neon)."""
    edges = []
    for number, (width, depth, _, _) in enumerate(plates):
        cut = 0.9 - number * 0.2
        edges.append(vec([(sx * (width / 2 - (0 if first else cut)), 0, sz * (depth / 2 - (cut if first else 0))) for sx, sz, first in CUT]))
    for number, (edge, (_, _, color, neon)) in enumerate(zip(edges, plates)):
        y = ceiling - 0.09 - number * 0.14
        low = edge + (0, y - 0.03, 0)
        model.loft([low, edge + (0, y + 0.09, 0)], color, 1, is_open=True)
        # Only as far as the next plate, because the lightmap of larger faces would be mostly hidden
        inner = edges[number + 1] * 0.98 + (0, y - 0.03, 0) if number + 1 < len(edges) else low * (0.3, 1, 0.3)
        for i in range(8):
            model.surface([low[i], low[i - 7], inner[i - 7], inner[i]], [(0, 1, 2, 3)], color, 1, closed=False)
        if number + 1 == len(edges):
            model.surface(inner, [(0, 1, 2, 3), (0, 3, 4, 7), (4, 5, 6, 7)], color, 1, closed=False)
        tube = edge * 1.006 + (0, y + 0.03, 0)
        for one, other in zip(tube, np.roll(tube, -1, 0)):
            model.tube([one, other], [0.028, 0.028], neon, sides=4, side=(0, 1, 0))
    return [((x * width / 3, ceiling - 0.9, z * depth / 3), PINK_LIGHT * 0.8, 0.4) for x, z in ((-1, -1), (1, -1), (-1, 1), (1, 1))]


CUT = ((1, 1, True), (1, 1, False), (-1, 1, False), (-1, 1, True), (-1, -1, True), (-1, -1, False), (1, -1, False), (1, -1, True))


def neon_line(model, length, neon):
    """A neon tube along a wall. The pen is at its middle."""
    model.box((0, 0, -0.03), (length, 0.05, 0.04), CHROME)
    model.box((0, 0, -0.06), (length, 0.025, 0.025), neon)


def beams(model, ceiling, width, depth, wood, gap=1.9):
    """Wooden beams along z on two joists."""
    for x in np.linspace(-width / 2, width / 2, int(width / gap) + 1):
        model.box((x, ceiling - 0.1, 0), (0.16, 0.2, depth), wood)
    for z in (-depth / 4, depth / 4):
        model.box((0, ceiling - 0.24, z), (width, 0.12, 0.14), wood.shade(0.8))


def coffers(model, ceiling, width, depth, columns, rows, wood, ground, line):
    """A ceiling of recessed fields between beams."""
    for number in range(columns + 1):
        model.box((number * width / columns - width / 2, ceiling - 0.09, 0), (0.24, 0.18, depth), wood)
    for number in range(rows + 1):
        model.box((0, ceiling - 0.085, number * depth / rows - depth / 2), (width, 0.17, 0.24), wood)
    wide, deep = width / columns - 0.24, depth / rows - 0.24
    for column in range(columns):
        for row in range(rows):
            at = (column + 0.5) * width / columns - width / 2, ceiling, (row + 0.5) * depth / rows - depth / 2
            with model.pen(at=at, turned=turn(x=-90)):
                model.pane((0, 0, -0.01), (wide - 0.1, deep - 0.1), line)
                model.pane((0, 0, -0.016), (wide - 0.18, deep - 0.18), ground)


def sun_lamp(model, ceiling, radius, trim, light, color):
    """Half a sun in the ceiling, with rays of light. The pen is at the wall, and the rays point to -z."""
    with model.pen(at=(0, ceiling, 0), turned=turn(x=-90)):
        for number, angle in enumerate(np.radians(np.arange(18, 163, 18))):
            way, side = vec(np.cos(angle), np.sin(angle)), vec(-np.sin(angle), np.cos(angle))
            far = radius * (1 if number % 2 == 0 else 0.8)
            for near, out, wide, paint, z in ((0.94, 0.06, 0.1, trim, -0.2), (1.0, 0, 0.055, light, -0.206)):
                corners = [way * near - side * wide, way * (far + out) - side * wide * 1.7, way * (far + out) + side * wide * 1.7, way * near + side * wide]
                model.flat(corners, paint, z)
    return [((np.cos(a) * radius * 0.7, ceiling - 0.9, -np.sin(a) * radius * 0.7), color * 1.3, 0.3) for a in np.radians((30, 90, 150))]


def bicycle(model, color):
    """A bicycle that hangs from two ropes, along x. The pen is at the middle of its frame."""
    hubs = vec(-0.5, -0.1, 0), vec(0.5, -0.1, 0)
    for hub in hubs:
        angles = np.arange(11) * np.pi / 5
        model.tube([hub + (np.cos(a) * 0.32, np.sin(a) * 0.32, 0) for a in angles], [0.022] * 11, INK, sides=3, side=(0, 0, 1))
        for a in np.arange(4) * np.pi / 4:
            model.tube([hub - (np.cos(a) * 0.3, np.sin(a) * 0.3, 0), hub + (np.cos(a) * 0.3, np.sin(a) * 0.3, 0)], [0.005] * 2, CHROME, sides=3, side=(0, 0, 1))
    crank, seat, head = vec(-0.06, -0.14, 0), vec(-0.18, 0.28, 0), vec(0.36, 0.28, 0)
    for path in ((hubs[0], crank), (hubs[0], seat), (crank, seat), (crank, head), (seat, head), (head + (-0.03, 0.12, 0), hubs[1])):
        model.tube(list(path), [0.022, 0.022], color, sides=4, side=(0, 0, 1))
    model.box(tuple(seat + (-0.02, 0.07, 0)), (0.24, 0.05, 0.12), ROPE)
    model.tube([head + (0.06, 0.15, -0.24), head + (-0.03, 0.15, 0), head + (0.06, 0.15, 0.24)], [0.015] * 3, CHROME, sides=4)


def umbrella(model, color, other):
    """An open umbrella that hangs from its handle, top down."""
    angles = np.arange(9) * np.pi / 4
    rim = [vec(np.cos(a) * 0.55, 0.2, np.sin(a) * 0.55) for a in angles]
    for number, (one, right) in enumerate(zip(rim, rim[1:])):
        model.surface([(0, 0, 0), one, right], [(0, 1, 2, 2), (2, 1, 0, 0)], other if number % 2 else color, 1, closed=False)
    model.tube([(0, -0.08, 0), (0, 0.7, 0)], [0.012, 0.012], ROPE, sides=4)


def bric_a_brac(model, ceiling):
    """Pawned things on ropes: bicycles, umbrellas and lanterns."""
    draw = np.random.default_rng(3)
    for x, z, spin, color in ((-3.2, -3.4, 20, CLOTHS[1]), (2.6, 0.4, -24, CLOTHS[2]), (-2.0, 3.4, 8, CLOTHS[3])):
        with model.pen(at=(x, ceiling - 0.78, z), turned=turn(y=spin)):
            bicycle(model, color)
            for side in (-0.18, 0.36):
                model.tube([(side, 0.28, 0), (side, 0.7, 0)], [0.008, 0.008], ROPE, sides=3)
    for x, z, drop, color in ((2.2, -4.3, 0.8, 1), (3.6, -2.0, 0.72, 3), (-3.4, 0.4, 0.76, 4), (2.0, 2.2, 0.74, 2)):
        with model.pen(at=(x, ceiling - drop, z)):
            umbrella(model, CLOTHS[color], CLOTHS[0])
    for x, z in ((1.9, -1.4), (2.2, -1.1), (-1.4, 0.9), (3.6, 3.2)):
        drop = draw.uniform(0.7, 0.95)
        with model.pen(at=(x, ceiling - drop, z)):
            shopfronts.lantern(model, draw)
            model.tube([(0, 0.3, 0), (0, drop, 0)], [0.008, 0.008], ROPE, sides=3)


def washing_lines(model, ceiling, length, rows, seed=0):
    """Laundry on lines under the ceiling, along x, with pipes above."""
    draw = np.random.default_rng(seed)
    for z in (rows[0] - 0.5, rows[-1] + 0.5):
        model.tube([(-length / 2, ceiling - 0.14, z), (length / 2, ceiling - 0.14, z)], [0.11, 0.11], CHROME.but(metal=0.5), sides=8, side=(0, 1, 0))
    for z in rows:
        x, y = -length / 2 + 0.3, ceiling - 0.28
        model.tube([(-length / 2, y, z), (length / 2, y, z)], [0.01, 0.01], ROPE, sides=3, side=(0, 1, 0))
        while x < length / 2 - 0.9:
            wide, tall, cloth = draw.uniform(0.45, 0.85), draw.uniform(0.42, 0.78), CLOTHS[draw.integers(6)]
            sway = draw.uniform(-0.06, 0.06)
            points = [(x, y, z), (x + wide, y, z), (x + wide - 0.02, y - tall, z + sway), (x + 0.02, y - tall, z - sway)]
            model.surface(points, [(0, 1, 2, 3), (3, 2, 1, 0)], cloth, 1, closed=False)
            stripe = [(x, y - tall * 0.8, z), (x + wide, y - tall * 0.8, z), (x + wide, y - tall * 0.9, z), (x, y - tall * 0.9, z)]
            for side in (-0.07, 0.07) if draw.uniform() < 0.4 else ():
                model.surface(vec(stripe) + (0, 0, side), [(0, 1, 2, 3), (3, 2, 1, 0)], cloth.shade(0.6), 1, closed=False)
            x += wide + draw.uniform(0.06, 0.3)


def meal(model, seed):
    """Plates, a milkshake and a cake for a table. The pen is on it."""
    draw = np.random.default_rng(seed)
    for x, z in ((-0.34, -0.18), (0.34, 0.16)):
        model.lathe((x, 0, z), [(0.07, 0), (0.14, 0.02), (0.12, 0.021)], CREAM, sides=8)
        model.lathe((x, 0.02, z), [(0.075, 0), (0.085, 0.03), (0.08, 0.05), (0.085, 0.06), (0.07, 0.1), (0.02, 0.115)], [paint("#c98f4e"), paint("#6b4630"), paint("#6f9a4a"), paint("#c98f4e"), paint("#c98f4e")], sides=6)
    for x, z, color in ((-0.12, -0.2, "#f0b8c0"), (0.14, 0.2, "#e8d9b0")):
        model.lathe((x, 0, z), [(0.04, 0), (0.02, 0.02), (0.03, 0.05), (0.05, 0.19), (0.035, 0.235), (0.01, 0.26)], [CHROME, CHROME, paint(color, 0.5), CREAM, CREAM], sides=6)
        model.tube([(x, 0.16, z), (x + 0.04, 0.32, z)], [0.006, 0.006], PLUM, sides=3)


def cakes(model, seed, count, gap):
    """Cakes on stands in a row along x."""
    draw = np.random.default_rng(seed)
    for number in range(count):
        with model.pen(at=((number - (count - 1) / 2) * gap, 0, 0)):
            shopfronts.cake(model, draw)


def panelling(model, width, low, high, wood, line, count=1):
    """Raised fields on the upper part of a wall. The pen is at the foot of the wall."""
    for number in range(count):
        x, wide = (number + 0.5) * width / count - width / 2, width / count - 0.16
        model.pane((x, (low + high) / 2, -0.012), (wide, high - low), line)
        model.pane((x, (low + high) / 2, -0.018), (wide - 0.06, high - low - 0.06), wood)


def star(model, ceiling, radius, colors, line, points=8):
    """A faceted star in the ceiling, like a cut stone."""
    angles = np.arange(2 * points + 1) * np.pi / points
    out = vec([(np.cos(a) * radius * (1 if i % 2 == 0 else 0.62), 0, np.sin(a) * radius * (1 if i % 2 == 0 else 0.62)) for i, a in enumerate(angles)])
    with model.pen(at=(0, ceiling - 0.02, 0)):
        for number, (one, other) in enumerate(zip(out, out[1:])):
            model.surface([(0, -0.2, 0), one, other], [(0, 1, 2, 2)], colors[number % len(colors)], 1, closed=False)
            model.tube([one + (0, -0.02, 0), other + (0, -0.02, 0)], [0.03, 0.03], line, sides=4, side=(0, 1, 0))


# A cat's head of lights, seen from below.
CAT = (
    "P.........P",
    "NP.......PN",
    "NNNNNNNNNNN",
    "NNNNNNNNNNN",
    "NNMNNNNNMNN",
    "NNMNNNNNMNN",
    "NNNNNPNNNNN",
    "WWNNWNWNNWW",
    ".NNNNNNNNN.",
    "...NNNNN...",
)
LIGHTS = {"N": NEON.but(glow=0.28), "P": PINK_NEON, "M": MINT_NEON, "W": WARM.but(glow=0.4)}


def pixels(model, ceiling, rows, size, color, strength):
    """A picture of square lights on a dark board in the ceiling. Its upper edge is towards +z."""
    wide, deep = len(rows[0]) * size, len(rows) * size
    model.box((0, ceiling - 0.05, 0), (wide + 0.5, 0.1, deep + 0.5), paint("#2d2740", 0.3))
    with model.pen(at=(0, ceiling - 0.105, 0), turned=turn(x=-90)):
        for row, line in enumerate(rows):
            for column, kind in enumerate(line):
                if kind in LIGHTS:
                    model.pane(((column + 0.5) * size - wide / 2, deep / 2 - (row + 0.5) * size, 0), (size * 0.84, size * 0.84), LIGHTS[kind])
    return [((0, ceiling - 0.75, 0), color * strength, 0.3)]


def confetti(model, width, depth, seed=0):
    """The pattern of an arcade's carpet: triangles, rings and zigzags in pale neon."""
    draw = np.random.default_rng(seed)
    colors = [paint(color) for color in ("#8f6fb8", "#5fa095", "#b86f94", "#b8a06f")]
    columns, rows = int(width / 1.1), int(depth / 1.1)
    for number in range(columns * rows):
        x = (number % columns + draw.uniform(0.25, 0.75)) * width / columns - width / 2
        z = (number // columns + draw.uniform(0.25, 0.75)) * depth / rows - depth / 2
        with model.pen(at=(x, 0, z), turned=turn(y=draw.uniform(0, 360))):
            color, kind = colors[draw.integers(4)], number % 3
            if kind == 0:
                painted(model, [(-0.13, -0.09), (0, 0.15), (0.13, -0.09)], color)
            elif kind == 1:
                painted(model, [(np.cos(a) * 0.1, np.sin(a) * 0.1) for a in np.arange(6) * np.pi / 3], color)
            else:
                for step in range(3):
                    left, low = step * 0.16 - 0.24, 0.09 * (step % 2) - 0.045
                    painted(model, [(left, low - 0.025), (left, low + 0.025), (left + 0.16, 0.025 - low), (left + 0.16, -0.025 - low)], color)


EVENING = [paint(color, 0.3, glow=0.16) for color in ("#ff9a6a", "#f07f86", "#c06a9c", "#8a5fae", "#5f55a8")]  # from the horizon up


def skylight(model, ceiling, width, depth, frame, color):
    """A window in the ceiling with the evening sky in it, along z."""
    panes = len(EVENING)
    with model.pen(at=(0, ceiling - 0.012, 0), turned=turn(x=-90)):
        for number, sky in enumerate(EVENING):
            model.pane((0, (number + 0.5) * depth / panes - depth / 2, 0), (width, depth / panes), sky)
    for number in range(panes + 1):
        z = number * depth / panes - depth / 2
        model.box((0, ceiling - 0.06, z), (width, 0.12, 0.07 if 0 < number < panes else 0.18), frame)
    for side in (-1, 1):
        model.box((side * width / 2, ceiling - 0.08, 0), (0.18, 0.16, depth + 0.18), frame)
    model.box((0, ceiling - 0.05, 0), (0.06, 0.1, depth), frame)
    return [((0, ceiling - 0.6, z * depth / 3), color, 0.5) for z in (-1, 0, 1)]
