"""Furniture for the rooms of all maps. A Taste sets the materials: the same desk is walnut and brass in one bank, oak
and copper in another.

The functions draw at the pen: origin at the centre on the floor, front towards -z. Those that give light return their
lamps.
"""
from typing import NamedTuple

import numpy as np

import furnishing
from kit import *
from level import WOVEN


class Taste(NamedTuple):
    wood: Paint
    panel: Paint  # lighter parts of the same wood
    top: Paint  # of tables
    trim: Paint  # metal
    cushion: Paint
    light: Paint = LAMPLIGHT  # surface of lamps
    glow: tuple = (1.0, 0.8, 0.55)  # colour of their light
    shade: Paint = LAMPLIGHT.but(glow=0.25)  # of desk lamps
    pillow: Paint = LEAF  # on sofas
    is_club: bool = False  # heavy leather and panelled wood instead of loose cushions and thin legs


PAPER = paint("#ece4d0")
CARDBOARD = paint("#b98f5e")
BANKNOTE = paint("#7fae7a")
BAND = paint("#efe6c8")
FOLDERS = (paint("#8c4a3c"), paint("#3f6b5c"), paint("#c2a25c"), paint("#66705e"), paint("#d9cfb8"))
LEATHERS = (paint("#6f4c39"), paint("#3f6b5c"), paint("#a68c5c"), paint("#5a5248"), paint("#d9cfb8"))  # book covers
SCREEN = paint("#274650", 0.6, glow=0.12)
RUBBER = paint("#1d1f24", 0.1)
PORCELAIN = paint("#eef0ee", 0.6)


def _lamp(taste, at, strength, size=0.15):
    return (at, vec(taste.glow) * strength, size)


def field(model, at, size, paint):
    """A recessed panel, seen from -z."""
    x, y, z = at
    model.pane((x, y, z - 0.003), size, paint.shade(0.62))
    model.pane((x, y - 0.006, z - 0.006), vec(size) - 0.036, paint)


def _side_fields(model, half, size, paint, y, count=1):
    """Panels on both ends of a piece of furniture, stacked `count` times."""
    wide, tall = size
    for side in (-1, 1):
        with model.pen(at=(side * half, y, 0), turned=turn(y=-90 * side)):
            for number in range(count):
                field(model, (0, (number - (count - 1) / 2) * tall, 0), (wide, tall - 0.06), paint)


def _table_top(model, taste, width, depth, top):
    """A table top: of one piece, or of wood with a leather inlay."""
    model.box((0, top - 0.03, 0), (width, 0.06, depth), taste.wood if taste.is_club else taste.top, bevel=0.018)
    if taste.is_club:
        with model.pen(at=(0, top, 0), turned=turn(x=90)):
            model.pane((0, 0, -0.002), (width - 0.16, depth - 0.16), taste.trim.but(metal=0, gloss=0.2))
            model.pane((0, 0, -0.004), (width - 0.19, depth - 0.19), taste.top.but(gloss=0.25))


def table(model, taste, width=1.8, depth=0.9, height=0.76):
    _table_top(model, taste, width, depth, height)
    model.box((0, height - 0.11, 0), (width - 0.16, 0.1, depth - 0.16), taste.wood)
    for x in (-1, 1):
        for z in (-1, 1):
            model.box((x * (width / 2 - 0.1), (height - 0.06) / 2, z * (depth / 2 - 0.1)), (0.05, height - 0.06, 0.05), taste.wood, taper=1.6)


def _drawers(model, taste, x, depth, width=0.5):
    model.box((x, 0.37, 0), (width, 0.74, depth - 0.12), taste.wood)
    model.box((x, 0.04, 0), (width + 0.04, 0.08, depth - 0.08), INK)
    for y in (0.2, 0.43, 0.64):
        model.box((x, y, depth / 2 - 0.05), (width - 0.08, 0.19, 0.03), taste.panel)
        model.box((x, y, depth / 2 - 0.025), (0.14, 0.025, 0.03), taste.trim)


def desk(model, taste, width=1.9, depth=0.85, seed=0, has_lamp=True):
    """A desk with papers and a lamp. Its user sits at +z, where the drawers are."""
    draw = np.random.default_rng(seed)
    _table_top(model, taste, width, depth, 0.8)
    _drawers(model, taste, width / 2 - 0.3, depth)
    front = 0.06 - depth / 2
    if taste.is_club:
        _drawers(model, taste, 0.3 - width / 2, depth)
        for x in (-1, 1):
            field(model, (x * (width / 2 - 0.3), 0.41, front), (0.4, 0.58), taste.panel)
        _side_fields(model, width / 2 - 0.05, (depth - 0.24, 0.64), taste.panel, 0.41)
    else:  # the other end has a steel frame
        for z in (-1, 1):
            model.box((0.12 - width / 2, 0.37, z * (depth / 2 - 0.1)), (0.05, 0.74, 0.05), taste.trim)
        model.box((0.12 - width / 2, 0.025, 0), (0.05, 0.05, depth - 0.06), taste.trim)
    left, right = (0.55 if taste.is_club else 0.15) - width / 2, width / 2 - 0.55
    model.box(((left + right) / 2, 0.46, front + 0.03), (right - left, 0.56, 0.03), taste.panel)
    if taste.is_club:
        field(model, (0, 0.46, front + 0.015), (right - left - 0.08, 0.46), taste.panel)
    else:
        model.pane((0, 0.62, front - 0.004), (width - 0.2, 0.025), taste.trim)
    for _ in range(3):
        with model.pen(at=(draw.uniform(-0.5, 0.4), 0.8, draw.uniform(-0.2, 0.25)), turned=turn(y=draw.uniform(-25, 25))):
            model.box((0, 0.01, 0), (0.21, 0.02 + draw.uniform(0, 0.05), 0.3), PAPER)
    if not has_lamp:
        return []
    with model.pen(at=(width / 2 - 0.3, 0, 0.08)):
        furnishing.desk_lamp(model, 0.8, taste.trim, taste.shade)
    return [_lamp(taste, (width / 2 - 0.3, 1.0, 0), 0.22, 0.05)]


def shelf(model, taste, width=2.0, height=2.2, depth=0.45, seed=0, full="books"):
    """Shelves with books, boxes or files, open towards the front."""
    draw = np.random.default_rng(seed)
    model.box((0, height / 2, depth / 2 - 0.015), (width - 0.02, height, 0.03), taste.wood.shade(0.8))
    for side in (-1, 1):
        model.box((side * (width / 2 - 0.025), height / 2, 0), (0.05, height, depth), taste.wood)
    boards = max(int(height / 0.44), 2)
    space = (height - 0.1) / boards
    for board in range(boards + 1):
        model.box((0, 0.05 + board * space, -0.005), (width - 0.1, 0.04, depth - 0.03), taste.wood)
    if taste.is_club:
        model.box((0, height + 0.03, -0.01), (width + 0.06, 0.06, depth + 0.02), taste.wood)
        _side_fields(model, width / 2, (depth - 0.12, (height - 0.16) / 2), taste.panel, height / 2, 2)
    else:  # a panel, and above it a label for the content
        _side_fields(model, width / 2, (depth - 0.1, height * 0.54), taste.wood.shade(1.16), height * 0.32)
        for side in (-1, 1):
            with model.pen(at=(side * width / 2, height * 0.72, 0), turned=turn(y=-90 * side)):
                model.pane((0, 0, -0.003), (0.15, 0.2), taste.trim)
                model.pane((0, 0, -0.006), (0.12, 0.17), PAPER)
                for y in (0.035, 0, -0.035):
                    model.pane((0, y, -0.009), (0.08, 0.014), INK)
    for board in range(boards):
        x, end = -width / 2 + 0.08, width / 2 - 0.08
        while x < end - 0.12:
            if full == "boxes":
                wide, tall, colors = draw.uniform(0.3, 0.42), draw.uniform(0.2, 0.3), (CARDBOARD, CARDBOARD.shade(0.9), PAPER.shade(0.9))
            elif full == "files":
                wide, tall, colors = 0.42, 0.31, (PORCELAIN, PORCELAIN.shade(0.86), taste.cushion, taste.panel)
            else:
                wide, tall, colors = draw.uniform(0.2, 0.5), draw.uniform(0.24, 0.33), LEATHERS
            wide, tall = min(wide, end - x), min(tall, space - 0.07)
            if draw.uniform() < 0.86:
                place = (x + wide / 2, 0.07 + board * space + tall / 2, -0.03)
                color = colors[draw.integers(len(colors))]
                _row(model, place, (wide - 0.012, tall, depth * 0.66), color)
                with model.pen(at=place - vec(0, 0, depth * 0.33)):
                    _spines(model, wide - 0.012, tall, color, full)
            x += wide


def _row(model, at, size, color):
    """A box without its lower side and back, which a shelf hides."""
    x, y, z = vec(size) / 2
    points = vec([(-x, -y, -z), (-x, y, -z), (x, y, -z), (x, -y, -z), (-x, -y, z), (-x, y, z), (x, y, z), (x, -y, z)]) + at
    model.surface(points, [(0, 1, 2, 3), (1, 5, 6, 2), (4, 5, 1, 0), (3, 2, 6, 7)], color, 1, closed=False)


def _spines(model, width, height, color, full):
    """The spines of books or files; boxes have a label."""
    if full == "boxes":
        return model.pane((0, height * 0.1, -0.003), (0.12, 0.07), PAPER)
    count = max(int(width / (0.065 if full == "books" else 0.1) + 0.5), 1)
    model.pane((0, height * 0.22, -0.002), (width, height * (0.07 if full == "books" else 0.24)), BAND)
    for number in range(1, count):
        model.pane((number * width / count - width / 2, 0, -0.004), (0.012, height), color.shade(0.62))


def cabinet(model, taste, width=0.5, height=1.32, depth=0.6, drawers=4, count=1):
    """A cabinet with drawers, of steel or wood; `count` of them side by side."""
    for number in range(count):
        x = (number - (count - 1) / 2) * (width + 0.015)
        model.box((x, height / 2, 0), (width, height - 0.05, depth - 0.02), taste.panel)
        model.box((x, height - 0.02, -0.005), (width + 0.012, 0.04, depth + 0.03), taste.wood, bevel=0.012)
        model.box((x, 0.03, 0), (width - 0.01, 0.06, depth - 0.05), INK)
        for drawer in range(drawers):
            tall = (height - 0.1) / drawers
            y = 0.05 + tall * (drawer + 0.5)
            model.box((x, y, -depth / 2 - 0.005), (width - 0.06, tall - 0.03, 0.03), taste.panel.shade(1.12))
            model.box((x, y + tall * 0.12, -depth / 2 - 0.03), (0.14, 0.025, 0.03), taste.trim)
            model.pane((x, y + tall * 0.32, -depth / 2 - 0.023), (0.12, 0.05), PAPER)


def lockers(model, paint, width=0.42, count=4, height=1.9):
    for number in range(count):
        x = (number - (count - 1) / 2) * width
        model.box((x, height / 2 + 0.06, 0), (width - 0.012, height, 0.5), paint, bevel=0.012)
        model.box((x, height * 0.55, -0.252), (0.03, 0.12, 0.02), CHROME)
        for slot in range(3):
            model.box((x, height - 0.12 - slot * 0.07, -0.252), (width * 0.5, 0.02, 0.01), INK)
    model.box((0, 0.03, 0), (width * count, 0.06, 0.46), INK)


def deposit_boxes(model, taste, width=2.0, height=2.4):
    """A wall of safe deposit boxes."""
    model.box((0, height / 2, 0), (width, height, 0.36), STEEL)
    columns, row, y = int(width / 0.55), 0, 0.14
    while y < height - 0.16:
        tall = (0.16, 0.16, 0.24, 0.34)[row % 4]
        tall = min(tall, height - 0.08 - y)
        for column in range(columns):
            x = (column + 0.5) * width / columns - width / 2
            color = CHROME if (row + column) % 5 else taste.trim
            model.pane((x, y + tall / 2, -0.184), (width / columns - 0.022, tall - 0.02), color.shade(1.25))
            model.pane((x + 0.004, y + tall / 2 - 0.004, -0.188), (width / columns - 0.036, tall - 0.034), color)
            model.pane((x, y + tall / 2, -0.192), (0.05, 0.035), INK)
        y += tall
        row += 1


BALL_SHADE, BALL_GLOW = 0.76, 0.35  # darker glass, because its own lamp is so close that it would be overexposed
GLOBE = ((0.1, 0), (0.6, 0.14), (0.91, 0.48), (1, 0.88), (0.86, 1.28), (0.52, 1.56))


def pendant(model, taste, ceiling, drop=0.75, wide=0.24, strength=2.7, sides=12):
    """A glass globe on a rod."""
    bottom = ceiling - drop
    model.lathe(
        (0, bottom, 0),
        [(wide * radius, wide * y) for radius, y in GLOBE] + [(0.07, wide * 1.66), (0.07, wide * 1.9), (0.014, wide * 2), (0.014, drop)],
        [taste.light.shade(BALL_SHADE).but(glow=BALL_GLOW)] * len(GLOBE) + [taste.trim] * 3,
        sides=sides,
    )
    return [_lamp(taste, (0, bottom - 0.3, 0), strength, 0.3)]


def panel_lamp(model, taste, ceiling, width=1.2, depth=0.3, strength=2.2):
    """A flat lamp, recessed into the ceiling."""
    model.box((0, ceiling - 0.03, 0), (width + 0.08, 0.06, depth + 0.08), taste.trim)
    model.box((0, ceiling - 0.05, 0), (width, 0.06, depth), taste.light)
    return [_lamp(taste, (0, ceiling - 0.5, 0), strength, 0.35)]


def rug(model, width, depth, paint, edge, line=None, weave=PLAIN):
    """A rug with a border, and a line along it in another colour if `line` is given."""
    model.box((0, 0.008, 0), (width, 0.016, depth), edge)
    model.box((0, 0.011, 0), (width - 0.24, 0.016, depth - 0.24), paint)
    model.box((0, 0.013, 0), (width - 0.5, 0.016, depth - 0.5), line or edge)
    with model.pen(material=weave):
        model.box((0, 0.015, 0), (width - 0.58, 0.016, depth - 0.58), paint)


rug.underfoot = WOVEN, 1.0


def clock(model, taste, radius=0.26, hands=((35, 0.5), (-70, 0.72))):
    """A wall clock; origin at its centre. hands: (angle in degrees, length) of each."""
    model.lathe((0, 0, 0), [(radius, 0.02), (radius, -0.05), (radius * 0.88, -0.06), (radius * 0.86, -0.04)], [taste.trim, taste.trim, taste.trim], sides=20, axis="z")
    model.lathe((0, 0, 0), [(radius * 0.87, -0.02), (radius * 0.86, -0.042)], PORCELAIN, sides=20, axis="z")
    for angle, long in hands:
        with model.pen(turned=turn(z=angle)):
            model.box((0, radius * long / 2, -0.05), (0.018, radius * long, 0.008), INK)
    for angle in range(0, 360, 30):
        with model.pen(turned=turn(z=angle)):
            model.pane((0, radius * 0.76, -0.046), (0.012, radius * 0.12), INK)


def notice_board(model, taste, width=1.6, height=1.0, seed=0):
    """A notice board; origin at its centre on the wall."""
    draw = np.random.default_rng(seed)
    model.box((0, 0, 0), (width, height, 0.05), taste.wood)
    model.box((0, 0, -0.02), (width - 0.1, height - 0.1, 0.03), CARDBOARD)
    for column in range(int(width / 0.28)):
        for row in range(int(height / 0.34)):
            if draw.uniform() < 0.8:
                x, y = (column + 0.5) * 0.28 - width / 2 + 0.05, (row + 0.5) * 0.34 - height / 2 + 0.02
                with model.pen(at=(x, y, -0.04), turned=turn(z=draw.uniform(-6, 6))):
                    model.box((0, 0, 0), (0.2, draw.uniform(0.2, 0.28), 0.008), (PAPER, PAPER, *FOLDERS)[draw.integers(7)])


# Paintings as flat shapes, (colour, outline), in a square from -1 to 1. "round" is a disc: (colour, "round", centre,
# radius).
PICTURES = {
    "sea": (
        ("#f0cf98", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#f7e6bd", "round", (0.34, 0.18), 0.34),
        ("#d9a878", [(-1, 0.12), (-0.5, 0.34), (-0.1, 0.1), (-0.1, -0.1), (-1, -0.1)]),
        ("#3f7a80", [(-1, -1), (-1, -0.06), (1, -0.06), (1, -1)]),
        ("#2f5f6b", [(-1, -1), (-1, -0.52), (-0.3, -0.44), (0.4, -0.58), (1, -0.48), (1, -1)]),
        ("#f4efe0", [(-0.34, -0.2), (-0.08, 0.66), (-0.04, -0.2)]),
        ("#d9cdb4", [(0.0, -0.2), (0.0, 0.5), (0.24, -0.2)]),
        ("#6b4128", [(-0.4, -0.24), (0.3, -0.24), (0.2, -0.4), (-0.3, -0.4)]),
    ),
    "hills": (
        ("#a9cbd2", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#f3dca6", "round", (-0.4, 0.4), 0.26),
        ("#8fb0a8", [(-1, 0.0), (-0.62, 0.5), (-0.2, 0.12), (0.3, 0.66), (1, 0.06), (1, -1), (-1, -1)]),
        ("#7fa06a", [(-1, -0.12), (-0.3, 0.12), (0.4, -0.16), (1, 0.02), (1, -1), (-1, -1)]),
        ("#5f8550", [(-1, -0.6), (0.0, -0.3), (1, -0.44), (1, -1), (-1, -1)]),
        ("#e3cf9a", [(-0.2, -1), (0.1, -0.5), (-0.06, -0.3), (0.04, -0.3), (0.24, -0.52), (0.14, -1)]),
        ("#3f6645", [(0.52, -0.5), (0.66, 0.26), (0.8, -0.5)]),
        ("#4c7650", [(0.68, -0.56), (0.8, 0.08), (0.93, -0.56)]),
    ),
    "shapes": (
        ("#e9e2d2", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#c77f52", [(-1, -1), (-1, 0.1), (0.16, -1)]),
        ("#33566b", "round", (0.24, 0.2), 0.5),
        ("#d9b06a", [(0.24, -0.72), (0.24, 0.2), (0.84, 0.2), (0.84, -0.72)]),
        ("#e9e2d2", "round", (0.54, -0.26), 0.18),
        ("#7f9a8c", [(-0.7, 0.3), (-0.7, 0.8), (-0.2, 0.8), (-0.2, 0.3)]),
    ),
    "tower": (  # a harbour's lighthouse
        ("#cfdcd2", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#f6e7b4", [(0.06, 0.42), (1, 0.86), (1, 0.2)]),
        ("#e9d9b8", [(-1, 0.0), (-0.3, 0.16), (0.5, -0.02), (1, 0.1), (1, -0.2), (-1, -0.2)]),
        ("#4f8a8c", [(-1, -1), (-1, -0.14), (1, -0.14), (1, -1)]),
        ("#7d6a55", [(-0.8, -1), (-0.4, -0.34), (0.34, -0.3), (0.8, -1)]),
        ("#f2ead8", [(-0.22, -0.34), (-0.13, 0.4), (0.13, 0.4), (0.22, -0.34)]),
        ("#c2703f", [(-0.19, -0.1), (-0.165, 0.12), (0.165, 0.12), (0.19, -0.1)]),
        ("#3a4a50", [(-0.17, 0.4), (-0.12, 0.62), (0.0, 0.78), (0.12, 0.62), (0.17, 0.4)]),
    ),
    "palms": (  # dusk on the coast
        ("#6a4f8c", [(-1, 0.4), (-1, 1), (1, 1), (1, 0.4)]),
        ("#b8628c", [(-1, 0.0), (-1, 0.42), (1, 0.42), (1, 0.0)]),
        ("#ee9a72", [(-1, -0.4), (-1, 0.02), (1, 0.02), (1, -0.4)]),
        ("#ffd98a", "round", (0.1, 0.02), 0.62),
        ("#ee9a72", [(-0.6, -0.14), (-0.6, -0.08), (0.8, -0.08), (0.8, -0.14)]),
        ("#ee9a72", [(-0.6, -0.3), (-0.6, -0.2), (0.8, -0.2), (0.8, -0.3)]),
        ("#3f5f86", [(-1, -1), (-1, -0.38), (1, -0.38), (1, -1)]),
        ("#ffd98a", [(-0.2, -0.52), (-0.16, -0.46), (0.36, -0.46), (0.4, -0.52)]),
        ("#ffd98a", [(-0.08, -0.7), (-0.04, -0.64), (0.24, -0.64), (0.28, -0.7)]),
        ("#2f2a4a", [(-0.74, -1), (-0.62, 0.3), (-0.58, 0.3), (-0.64, -1)]),
        ("#2f2a4a", [(-0.6, 0.3), (-0.98, 0.42), (-0.92, 0.12), (-0.8, 0.34)]),
        ("#2f2a4a", [(-0.6, 0.3), (-0.8, 0.74), (-0.56, 0.56)]),
        ("#2f2a4a", [(-0.6, 0.3), (-0.36, 0.7), (-0.3, 0.44)]),
        ("#2f2a4a", [(-0.6, 0.3), (-0.4, 0.34), (-0.24, 0.06), (-0.44, 0.2)]),
        ("#2f2a4a", [(0.72, -1), (0.68, 0.04), (0.72, 0.04), (0.8, -1)]),
        ("#2f2a4a", [(0.7, 0.04), (0.42, 0.14), (0.48, -0.12)]),
        ("#2f2a4a", [(0.7, 0.04), (0.58, 0.42), (0.76, 0.3)]),
        ("#2f2a4a", [(0.7, 0.04), (0.96, 0.32), (0.94, 0.08)]),
    ),
    "desert": (  # a road into the desert
        ("#f0b088", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#ffe0a0", "round", (0.3, 0.24), 0.36),
        ("#b5744c", [(-1, -0.1), (-1, 0.44), (-0.5, 0.44), (-0.36, 0.1), (0.5, 0.06), (0.64, 0.3), (1, 0.3), (1, -0.1)]),
        ("#e0ae70", [(-1, -1), (-1, -0.08), (1, -0.08), (1, -1)]),
        ("#6a5a62", [(-0.3, -1), (0.14, -0.08), (0.2, -0.08), (0.5, -1)]),
        ("#4f7d5a", [(-0.74, -0.7), (-0.74, 0.3), (-0.6, 0.3), (-0.6, -0.7)]),
        ("#4f7d5a", [(-0.94, -0.2), (-0.94, 0.06), (-0.86, 0.06), (-0.86, -0.2)]),
        ("#4f7d5a", [(-0.94, -0.3), (-0.94, -0.18), (-0.44, -0.18), (-0.44, -0.3)]),
        ("#4f7d5a", [(-0.5, -0.2), (-0.5, 0.14), (-0.42, 0.14), (-0.42, -0.2)]),
    ),
    "surf": (  # a wave in front of a low sun
        ("#e9b9a0", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#f6dcc0", [(-1, 0.0), (-1, 0.24), (1, 0.44), (1, 0.2)]),
        ("#f6ecd8", "round", (0.5, 0.36), 0.4),
        ("#5f9b95", [(-1, -1), (-1, -0.1), (1, -0.1), (1, -1)]),
        ("#3f7a78", [(-1, -1), (-1, 0.5), (-0.62, 0.74), (-0.2, 0.62), (0.04, 0.3), (-0.2, 0.36), (-0.34, 0.1), (-0.2, -0.3), (0.4, -0.6), (1, -0.66), (1, -1)]),
        ("#f4efe0", [(-1, 0.5), (-0.62, 0.74), (-0.62, 0.56), (-1, 0.34)]),
        ("#f4efe0", [(-0.62, 0.74), (-0.2, 0.62), (-0.26, 0.46), (-0.62, 0.56)]),
        ("#f4efe0", [(-0.2, 0.62), (0.1, 0.26), (-0.04, 0.3), (-0.26, 0.46)]),
        ("#f4efe0", [(-0.2, -0.42), (0.4, -0.7), (1, -0.76), (1, -0.82), (0.4, -0.78), (-0.24, -0.52)]),
        ("#6f5470", [(-0.1, -0.16), (0.06, -0.06), (0.5, -0.2), (0.56, -0.28), (0.3, -0.3)]),
        ("#3a3550", [(0.1, -0.1), (0.12, 0.16), (0.02, 0.34), (0.16, 0.34), (0.36, 0.12), (0.26, -0.16)]),
        ("#3a3550", "round", (0.1, 0.46), 0.1),
    ),
    "sundae": (  # for the diner
        ("#f0e4cc", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#7fbfa6", "round", (0.0, 0.0), 0.86),
        ("#f4efe0", "round", (-0.16, 0.26), 0.3),
        ("#d9a0a8", "round", (0.16, 0.26), 0.3),
        ("#8f5f4a", "round", (0.0, 0.46), 0.26),
        ("#c9dcd8", [(-0.4, 0.22), (0.4, 0.22), (0.1, -0.44), (-0.1, -0.44)]),
        ("#f4efe0", [(-0.26, 0.08), (0.26, 0.08), (0.06, -0.36), (-0.06, -0.36)]),
        ("#c9dcd8", [(-0.24, -0.64), (-0.06, -0.44), (0.06, -0.44), (0.24, -0.64)]),
    ),
    "rocket": (  # for the arcade
        ("#4a3f66", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#7a5f9a", "round", (-0.62, 0.3), 0.5),
        ("#a98fc4", [(-0.98, 0.16), (-0.98, 0.3), (-0.26, 0.44), (-0.26, 0.3)]),
        ("#7fbfa6", [(0.2, -1), (0.36, -0.3), (0.62, -0.3), (0.86, -1)]),
        ("#f0e4cc", [(0.3, -0.4), (0.24, 0.2), (0.48, 0.84), (0.72, 0.2), (0.66, -0.4)]),
        ("#6f5470", [(0.36, 0.5), (0.48, 0.84), (0.6, 0.5)]),
        ("#6f5470", [(0.3, -0.4), (0.1, -0.62), (0.25, 0.04)]),
        ("#6f5470", [(0.66, -0.4), (0.86, -0.62), (0.71, 0.04)]),
        ("#7fbfa6", "round", (0.48, 0.2), 0.13),
        *(("#f0e4cc", [(x, y - 0.05), (x - 0.02, y), (x, y + 0.05), (x + 0.02, y)]) for x, y in ((-0.1, 0.7), (0.9, 0.6), (-0.3, -0.3), (-0.84, -0.5), (0.0, 0.1), (-0.5, -0.76), (0.14, -0.1))),
    ),
    "arcs": (
        ("#ece5d6", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#b0714a", "round", (-0.28, 0.1), 0.74),
        ("#ece5d6", "round", (-0.28, 0.1), 0.5),
        ("#7f9a8c", "round", (0.34, -0.22), 0.62),
        ("#d9c08c", "round", (0.34, -0.22), 0.34),
        ("#4a4a46", [(-0.9, -0.78), (-0.9, -0.7), (0.1, -0.7), (0.1, -0.78)]),
    ),
    "steamer": (
        ("#e3b98a", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#f2d9a8", [(-1, 0.5), (-1, 0.72), (1, 0.9), (1, 0.62)]),
        ("#8c8f8a", [(-0.16, 0.42), (-0.5, 0.86), (-0.9, 0.8), (-0.7, 0.62), (0.0, 0.42)]),
        ("#386a70", [(-1, -1), (-1, -0.36), (1, -0.36), (1, -1)]),
        ("#efe6d2", [(-0.44, -0.08), (-0.4, 0.16), (0.36, 0.16), (0.4, -0.08)]),
        ("#b5673c", [(-0.2, 0.16), (-0.18, 0.46), (0.0, 0.46), (0.02, 0.16)]),
        ("#2c3f46", [(-0.78, -0.42), (-0.86, -0.04), (0.9, -0.08), (0.7, -0.42)]),
        ("#f6ead0", [(-1, -0.62), (-0.4, -0.58), (0.4, -0.6), (0.4, -0.64), (-0.4, -0.64)]),
    ),
}


def painting(model, taste, width=1.5, height=1.1, kind="sea", pictures=PICTURES):
    """A framed painting from `pictures`; origin at its centre on the wall."""
    model.box((0, 0, 0), (width, height, 0.07), taste.trim, bevel=0.015)
    model.pane((0, 0, -0.037), (width - 0.12, height - 0.12), PAPER)
    scale = vec(width - 0.24, height - 0.24) / 2
    apart = 0.0025 if width < 4 else 0.01  # metres between layers: large pictures are seen from afar, where less causes z-fighting
    for layer, (color, *shape) in enumerate(pictures[kind]):
        if shape[0] == "round":
            _, middle, radius = shape
            outline = [vec(middle) * scale + vec(np.cos(a), np.sin(a)) * radius * scale[1] for a in np.arange(12) * np.pi / 6]
        else:
            outline = vec(shape[0]) * scale
        model.flat(outline, paint(color), -0.0375 - (layer + 1) * apart)


FOLDS = 6


def drapes(model, width, low, high, cloth, rod):
    """Curtains on both sides of a window, hanging from a rod."""
    top = high + 0.16
    model.box((0, top, -0.1), (width + 0.9, 0.04, 0.04), rod)
    for side in (-1, 1):
        model.box((side * (width / 2 + 0.47), top, -0.1), (0.08, 0.08, 0.08), rod, bevel=0.015)
        folds = np.arange(FOLDS + 1)
        x = side * (width / 2 - 0.04 + folds * 0.43 / FOLDS)
        z = -0.07 - 0.05 * (folds % 2)
        points = np.concatenate([np.c_[x, folds * 0 + top - 0.02, z], np.c_[x, folds * 0 + low, z]])
        for fold in range(FOLDS):
            corners = points[[fold, fold + 1, fold + FOLDS + 2, fold + FOLDS + 1]]
            model.surface(corners, [(0, 1, 2, 3), (3, 2, 1, 0)], cloth.shade(1.0 if fold % 2 else 0.84), 1, closed=False)


def crate(model, size=0.8, paint=paint("#96806e", 0.1)):
    """A wooden crate with a diagonal board on each side."""
    model.box((0, size / 2, 0), (size, size, size), paint.shade(0.84))
    half, bar = size / 2, size * 0.12
    inner = half - bar
    for side in range(5):
        spin = turn(x=90) if side == 4 else turn(y=side * 90)
        with model.pen(at=(0, half, 0), turned=spin):
            out = -half - 0.008
            for edge in (-1, 1):
                model.pane((0, edge * (half - bar / 2), out), (size, bar), paint)
                model.pane((edge * (half - bar / 2), 0, out), (bar, 2 * inner), paint)
            for x in (-inner / 3, inner / 3):
                model.pane((x, 0, -half - 0.004), (0.012, 2 * inner), paint.shade(0.6))
            if side < 4:
                wide = bar * 0.7
                model.flat([(-inner, -inner), (-inner, wide - inner), (inner - wide, inner), (inner, inner), (inner, inner - wide), (wide - inner, -inner)], paint.shade(0.95), out)


def boxes(model, seed, count=5, spread=0.6):
    """A pile of cardboard boxes."""
    draw = np.random.default_rng(seed)
    tops = [0.0] * ((count + 1) // 2)  # height of each stack
    for number in range(count):
        size = draw.uniform(0.36, 0.56, 3) * (1, 0.8, 1)
        pile = number % len(tops)
        x = (pile - (count - 1) / 4) * spread
        with model.pen(at=(x, tops[pile], draw.uniform(-0.1, 0.1)), turned=turn(y=draw.uniform(-14, 14))):
            model.box((0, size[1] / 2, 0), size, CARDBOARD.shade(draw.uniform(0.85, 1.08)))
            model.box((0, size[1] + 0.002, 0), (size[0] * 0.16, 0.006, size[2]), PAPER)
        tops[pile] += size[1]


def money(model, seed, width=0.9, depth=0.5, layers=4):
    """Bundles of banknotes in rows."""
    draw = np.random.default_rng(seed)
    for column in range(int(width / 0.21)):
        for row in range(int(depth / 0.13)):
            high = 0.045 * draw.integers(1, layers + 1)
            x, z = (column + 0.5) * 0.21 - width / 2, (row + 0.5) * 0.13 - depth / 2
            model.box((x, high / 2, z), (0.18, high, 0.09), BANKNOTE.shade(draw.uniform(0.9, 1.1)))
            for side, at in ((0, z - 0.047), (180, z + 0.047)):
                with model.pen(at=(x, high / 2, at), turned=turn(y=side)):
                    model.pane((0, 0, 0), (0.035, high), BAND)
            with model.pen(at=(x, high + 0.002, z), turned=turn(x=90)):
                model.pane((0, 0, 0), (0.035, 0.09), BAND)


def gold(model, columns=4, layers=3):
    """Gold bars, stacked like bricks."""
    bar = [(-0.045, 0), (0.045, 0), (0.034, 0.055), (-0.034, 0.055)]
    for layer in range(layers):
        for number in range(columns - layer % 2):
            with model.pen(at=((number - (columns - 1 - layer % 2) / 2) * 0.1, layer * 0.056, 0), turned=turn(y=90)):
                model.loft([vec([(x, y, z) for z, y in bar]) for x in (-0.105, 0.105)], GOLD, 1)


def trolley(model, seed):
    """A steel trolley with gold on the upper board and money below."""
    for y in (0.2, 0.6):
        model.box((0, y, 0), (1.2, 0.04, 0.62), STEEL_EDGE)
    for x in (-0.56, 0.56):
        for z in (-0.27, 0.27):
            model.box((x, 0.36, z), (0.04, 0.56, 0.04), CHROME)
            model.box((x, 0.04, z), (0.05, 0.08, 0.1), RUBBER)
    for x in (-0.28, 0.28):
        with model.pen(at=(x, 0.62, 0)):
            gold(model, columns=5, layers=4)
    with model.pen(at=(0, 0.22, 0)):
        money(model, seed % 7, width=1.1, depth=0.4, layers=5)


def computer(model):
    """A computer; origin on the desk top."""
    model.box((0, 0.3, 0), (0.56, 0.34, 0.03), INK)
    model.box((0, 0.3, -0.017), (0.53, 0.31, 0.006), SCREEN)
    model.box((0, 0.08, 0.03), (0.05, 0.16, 0.04), STEEL_EDGE)
    model.box((0, 0.01, 0.02), (0.24, 0.02, 0.18), STEEL_EDGE)
    model.box((0, 0.012, -0.26), (0.42, 0.02, 0.14), INK)


def typewriter(model):
    """A typewriter; origin on the desk top."""
    model.slab([(-0.17, 0), (0.17, 0), (0.17, 0.15), (0.03, 0.16), (-0.17, 0.05)], 0.34, INK, bevel=0.012, edge=DARK_EDGE)
    model.lathe((-0.21, 0.19, 0.09), [(0.028, 0), (0.028, 0.42)], RUBBER, sides=8, axis="x")
    model.box((0, 0.29, 0.1), (0.21, 0.2, 0.006), PAPER)


def telephone(model, paint=INK):
    model.slab([(-0.1, 0), (0.1, 0), (0.06, 0.09), (-0.05, 0.09)], 0.2, paint, bevel=0.012)
    model.tube([(-0.12, 0.12, 0.01), (-0.09, 0.14, 0.01), (0.09, 0.14, 0.01), (0.12, 0.12, 0.01)], [0.03, 0.02, 0.02, 0.03], paint, sides=6)


def extinguisher(model):
    """A fire extinguisher for a wall behind it."""
    red = paint("#c2392f", 0.4)
    model.lathe((0, 0.75, -0.06), [(0.07, 0), (0.075, 0.03), (0.075, 0.4), (0.03, 0.48), (0.03, 0.53)], [red] * 3 + [INK], sides=10)
    model.box((0, 1.27, -0.09), (0.03, 0.04, 0.14), INK)


def water_cooler(model):
    model.box((0, 0.5, 0), (0.32, 1.0, 0.32), PORCELAIN, bevel=0.02)
    model.lathe((0, 1, 0), [(0.06, 0), (0.14, 0.06), (0.14, 0.36), (0.12, 0.4)], paint("#8fc7de", 0.6, glow=0.05), sides=10)
    model.box((0, 0.86, -0.18), (0.2, 0.12, 0.05), INK)


def coat_rack(model, taste, width=2.4, seed=0):
    """Hooks on a wall, some with coats and hats."""
    draw = np.random.default_rng(seed)
    model.box((0, 1.75, -0.02), (width, 0.14, 0.05), taste.wood)
    for number in range(int(width / 0.3)):
        x = (number + 0.5) * 0.3 - width / 2
        model.box((x, 1.75, -0.09), (0.025, 0.025, 0.1), taste.trim)
        if draw.uniform() < 0.65:
            color = (FOLDERS[3].shade(0.7), INK, CARDBOARD.shade(0.6), paint("#5d5347"))[draw.integers(4)]
            coat = [(1.74, 0.05, 0.04, -0.12), (1.62, 0.17, 0.06, -0.12), (1.2, 0.16, 0.07, -0.12), (0.78, 0.21, 0.08, -0.12)]
            with model.pen(at=(x, 0, 0)):
                model.rings(coat[::-1], color, sides=8)
        elif draw.uniform() < 0.6:
            model.lathe((x, 1.8, -0.14), [(0.16, 0), (0.16, 0.012), (0.09, 0.02), (0.08, 0.13)], CARDBOARD.shade(0.55), sides=10)
