"""Props of a strip mall at dusk: neon signs and the contents of its shops. They are placed like those of
interiors.py."""
import numpy as np

from interiors import PICTURES, PORCELAIN, Taste, field
from kit import *
from level import STEPS
from streets import on_sides

STUCCO = paint("#dcc09a", 0.05)
MINT = paint("#7fbfa6", 0.3)
CREAM = paint("#f0e4cc", 0.2)
NEON = paint("#9054ff", glow=0.4)
PINK_NEON = paint("#ff4f9e", glow=0.4)
MINT_NEON = paint("#30f5ae", glow=0.32)
WARM = paint("#ffdca0", glow=0.8)
COLD = paint("#e4f2ff", glow=0.75)
GLASS_TOP = paint("#9fc3c8", 0.85)
VINYL = paint("#58a08c", 0.45)
PLUM, TEAL = paint("#6f5470", 0.1), paint("#5f9b95", 0.1)
MAPLE, VELVET, CASE = paint("#bfa07c", 0.4), paint("#5d4468", 0.05), paint("#5d4660", 0.4)
GEMS = (paint("#8fe0ff", 0.9, glow=0.25), paint("#ffd27a", 0.9, glow=0.25), paint("#d9a6ff", 0.9, glow=0.25))

SCREEN_LIGHT = vec(1, 0.92, 0.86)
WARM_LIGHT, COLD_LIGHT, NEON_LIGHT, MINT_LIGHT, PINK_LIGHT = vec(1, 0.76, 0.46), vec(0.82, 0.94, 1), vec(0.62, 0.42, 1), vec(0.4, 1, 0.78), vec(1, 0.45, 0.66)
TASTE = Taste(paint("#8a5f45", 0.4), paint("#a8775a", 0.4), CREAM, CHROME, VINYL, WARM, tuple(WARM_LIGHT), pillow=paint("#d9ae6a", 0.05))


def sign_board(model, width, height=0.9, back=paint("#3b3550", 0.3), neon=NEON, light=NEON_LIGHT):
    """A sign on a wall with a neon outline. Its letters are a text object of the scene."""
    model.box((0, 0, -0.12), (width, height, 0.24), back, bevel=0.02)
    for side in (-1, 1):
        model.box((0, side * (height / 2 - 0.05), -0.26), (width - 0.06, 0.06, 0.035), neon)
        model.box((side * (width / 2 - 0.05), 0, -0.26), (0.06, height - 0.1, 0.035), neon)
    return [((x, -0.2, -0.9), light * 1.1, 0.25) for x in (-width / 4, width / 4)]


# Neon signs made of tubes: (paint, whether the line is closed, points (x, y) in metres).
CIRCLE = [(np.cos(a), np.sin(a)) for a in np.arange(12) * np.pi / 6]
NEONS = {
    "bubbles": tuple((paint, True, [(x + a * r, y + b * r) for a, b in CIRCLE]) for paint, x, y, r in ((MINT_NEON, -0.5, 0, 0.34), (COLD, 0.16, 0.26, 0.24), (PINK_NEON, 0.56, -0.14, 0.18), (COLD, 0.02, -0.3, 0.12))),
    "cup": (
        (WARM, True, [(-0.4, 0.1), (-0.3, -0.4), (0.2, -0.4), (0.3, 0.1)]),
        (WARM, False, [(0.27, 0.0), (0.48, 0.0), (0.48, -0.24), (0.24, -0.26)]),
        (PINK_NEON, False, [(-0.22, 0.2), (-0.3, 0.34), (-0.16, 0.46), (-0.24, 0.6)]),
        (MINT_NEON, False, [(0.06, 0.2), (-0.02, 0.34), (0.12, 0.46), (0.04, 0.6)]),
    ),
    "gem": (
        (NEON, True, [(-0.5, 0.12), (-0.26, 0.4), (0.26, 0.4), (0.5, 0.12), (0, -0.46)]),
        (COLD, False, [(-0.5, 0.12), (0.5, 0.12)]),
        (COLD, False, [(-0.2, 0.12), (0, -0.42), (0.2, 0.12)]),
    ),
    "palm": (
        (WARM, False, [(-0.16, -0.7), (-0.1, -0.2), (0.06, 0.2)]),
        *((MINT_NEON, False, [(0.06, 0.2), (0.06 + x * 0.55, 0.2 + y), (0.06 + x, 0.2 + y - drop)]) for x, y, drop in ((-0.66, 0.3, 0.42), (-0.42, 0.46, 0.12), (0.42, 0.46, 0.12), (0.66, 0.3, 0.42))),
        (PINK_NEON, False, [(-0.56, -0.7), (0.56, -0.7)]),
    ),
    "bolt": (
        (WARM, True, [(0.16, 0.62), (-0.34, -0.06), (-0.02, -0.06), (-0.16, -0.62), (0.34, 0.1), (0.02, 0.1)]),
        (NEON, False, [(-1.3, -0.2), (-1.0, 0.2), (-0.7, -0.2), (-0.5, 0.1)]),
        (NEON, False, [(0.5, -0.1), (0.7, 0.2), (1.0, -0.2), (1.3, 0.2)]),
    ),
}


def neon_sign(model, kind, size=1.0, light=NEON_LIGHT):
    """A neon sign; origin at its centre on the wall."""
    for paint, is_closed, line in NEONS[kind]:
        line = [(x * size, y * size, -0.07) for x, y in line]
        model.tube([*line, line[0]] if is_closed else line, [0.02] * (len(line) + is_closed), paint, sides=4, side=(0, 0, 1))
    return [((0, 0, -0.7), light * 0.7, 0.3)]


def washer(model, count=4, is_dryer=False):
    """A row of washing machines or dryers; the doors are at the front."""
    wide = 0.72
    for floor in range(2 if is_dryer else 1):
        with model.pen(at=(0, floor * 0.95, 0)):
            model.box((0, 0.48, 0), (wide * count, 0.93, 0.7), PORCELAIN, bevel=0.02)
            model.pane((0, 0.85, -0.354), (wide * count - 0.04, 0.12), MINT)
            model.pane((0, 0.06, -0.354), (wide * count - 0.04, 0.08), INK)
            for number in range(count):
                x = (number - (count - 1) / 2) * wide
                if number:
                    model.pane((x - wide / 2, 0.46, -0.356), (0.025, 0.9), CHROME.shade(0.7))
                model.pane((x + 0.2, 0.85, -0.358), (0.1, 0.06), INK)
                model.lathe((x, 0.42, -0.35), [(0.25, 0), (0.25, -0.03), (0.18, -0.04), (0.16, -0.02)], CHROME, sides=10, axis="z")
                model.flat([(x + 0.165 * a, 0.42 + 0.165 * b) for a, b in CIRCLE[::2]], paint("#3f5f70", 0.8), -0.375)
    if not is_dryer:  # pipes behind the machines
        with model.pen(turned=turn(y=180)):
            model.pane((0, 0.06, -0.354), (wide * count - 0.04, 0.08), INK)
            for number in range(count):
                x = (number - (count - 1) / 2) * wide
                model.pane((x, 0.46, -0.356), (wide - 0.14, 0.6), PORCELAIN.shade(0.84))
                model.pane((x, 0.62, -0.362), (0.3, 0.14), INK)
            for y in (0.82, 0.88):
                model.pane((0, y, -0.358), (wide * count - 0.1, 0.035), (CHROME, TEAL)[y > 0.85])


def washing(model, seed):
    """Stacks of folded laundry and a basket, for a table."""
    draw = np.random.default_rng(seed)
    for x in (-0.75, -0.3, 0.12):
        height = 0.0
        for number in range(int(draw.integers(2, 5))):
            thick = draw.uniform(0.04, 0.07)
            model.box((x + draw.uniform(-0.015, 0.015), height + thick / 2, 0), (0.34, thick - 0.006, 0.28), (CREAM, TEAL, PLUM, MAPLE, MINT)[(number + seed + int(x * 9)) % 5])
            height += thick
    model.box((0.68, 0.12, 0), (0.5, 0.24, 0.36), CREAM.shade(0.8), taper=1.12)
    model.box((0.68, 0.25, 0), (0.44, 0.08, 0.32), MINT, taper=0.7)


def rink(model, width, depth):
    """An air hockey field, for a table."""
    for side in (-1, 1):
        model.box((0, 0.03, side * (depth / 2 - 0.02)), (width, 0.06, 0.04), PLUM)
        model.box((side * (width / 2 - 0.02), 0.03, 0), (0.04, 0.06, depth), PLUM)
        model.lathe((side * width * 0.34, 0.004, side * 0.06), [(0.05, 0), (0.05, 0.02), (0.02, 0.03), (0.02, 0.07)], TEAL, sides=8)
    with model.pen(at=(0, 0.004, 0), turned=turn(x=90)):
        model.pane((0, 0, 0), (0.02, depth - 0.08), NEON)
        for side in (-1, 1):
            model.pane((side * width * 0.36, 0, 0), (0.02, depth - 0.08), PINK_NEON)
        model.flat([(0.12 + x * 0.035, 0.1 + y * 0.035) for x, y in CIRCLE[::2]], INK, -0.006)


def booth(model):
    """Two benches and a table for four."""
    for side in (-1, 1):
        model.box((0, 0.205, side * 0.78), (1.3, 0.41, 0.5), VINYL.shade(0.7))
        model.box((0, 0.45, side * 0.76), (1.3, 0.1, 0.52), VINYL, bevel=0.03)
        model.box((0, 0.78, side * 1.04), (1.3, 0.62, 0.14), VINYL, bevel=0.04)
        model.box((0, 1.1, side * 1.04), (1.34, 0.04, 0.174), CHROME)
        for turned in (0, 180):  # the padding, and the board behind it
            with model.pen(at=(0, 0, side * 1.04), turned=turn(y=turned)):
                model.pane((0, 0.99, -0.073), (1.18, 0.1), CREAM)
                for x in (-0.39, -0.13, 0.13, 0.39):
                    model.pane((x, 0.7, -0.073), (0.018, 0.42), VINYL.shade(0.6))
    model.box((0, 0.74, 0), (1.2, 0.05, 0.74), CREAM, bevel=0.015)
    model.box((0, 0.74, 0), (1.22, 0.03, 0.76), CHROME)
    model.lathe((0, 0, 0), [(0.26, 0), (0.24, 0.03), (0.04, 0.06), (0.04, 0.72)], CHROME, sides=10)
    for x, color in ((-0.08, "#d8873c"), (0.02, "#e8d9b0")):
        model.lathe((x, 0.77, 0.1), [(0.03, 0), (0.03, 0.11), (0.01, 0.17)], paint(color, 0.3), sides=7)


def bar(model, width, stools=5):
    """A bar with stools."""
    model.box((0, 0.5, 0), (width, 1.0, 0.6), MINT, bevel=0.02)
    for y in (0.3, 0.5, 0.7):
        model.box((0, y, -0.31), (width - 0.04, 0.04, 0.03), CHROME)
    model.box((0, 1.03, -0.06), (width + 0.1, 0.06, 0.84), CREAM, bevel=0.015)
    model.box((0, 0.06, -0.05), (width + 0.01, 0.12, 0.56), INK)
    with model.pen(at=(0, 0, 0.3), turned=turn(y=180)):  # the staff's side: shelves with cups, and doors below
        for number in range(stools):
            x = (number + 0.5) * width / stools - width / 2
            field(model, (x, 0.36, 0), (width / stools - 0.1, 0.42), VINYL)
            model.pane((x, 0.79, -0.004), (width / stools - 0.08, 0.28), INK)
            for side, color in ((-0.24, CREAM), (-0.08, MINT), (0.08, CREAM), (0.24, CREAM)):
                model.pane((x + side, 0.72, -0.01), (0.1, 0.13), color)
    for number in range(stools):
        x = (number + 0.5) * width / stools - width / 2
        model.lathe((x, 0, -0.8), [(0.2, 0), (0.18, 0.03), (0.03, 0.06), (0.03, 0.66), (0.19, 0.7), (0.19, 0.77)], [CHROME] * 4 + [VINYL], sides=8)


# More paintings for interiors.painting(), for the shops.
PICTURES = PICTURES | {
    "suds": (  # a washing line in the sun
        ("#9fcabb", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#f0e4cc", "round", (0.5, 0.36), 0.4),
        ("#5f9b95", [(-1, -1), (-1, -0.5), (0, -0.36), (1, -0.56), (1, -1)]),
        ("#3b3550", [(-1, 0.5), (-1, 0.55), (1, 0.45), (1, 0.4)]),
        ("#f0e4cc", [(-0.84, 0.52), (-0.9, -0.2), (-0.46, -0.2), (-0.5, 0.5)]),
        ("#6f5470", [(-0.3, 0.48), (-0.3, -0.3), (0.12, -0.3), (0.12, 0.46)]),
        ("#d9a86a", [(0.3, 0.44), (0.24, -0.1), (0.74, -0.1), (0.68, 0.42)]),
    ),
    "burger": (
        ("#f0e4cc", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#7fbfa6", "round", (0, 0), 0.86),
        ("#c98f4e", [(-0.46, 0.12), (-0.42, 0.4), (-0.22, 0.58), (0.22, 0.58), (0.42, 0.4), (0.46, 0.12)]),
        ("#5f8f4a", [(-0.52, 0.12), (-0.52, 0.0), (-0.3, -0.06), (0, 0.0), (0.3, -0.06), (0.52, 0.0), (0.52, 0.12)]),
        ("#6b4630", [(-0.46, -0.04), (-0.46, -0.24), (0.46, -0.24), (0.46, -0.04)]),
        ("#d9a45e", [(-0.46, -0.24), (-0.4, -0.5), (0.4, -0.5), (0.46, -0.24)]),
        *(("#f0e4cc", [(x - 0.03, y), (x, y + 0.05), (x + 0.03, y), (x, y - 0.05)]) for x, y in ((-0.22, 0.38), (0, 0.46), (0.2, 0.36))),
    ),
    "motel": (  # a roadside sign at night
        ("#4c4468", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#f0e4cc", "round", (-0.6, 0.5), 0.24),
        ("#2f2a44", [(-1, -1), (-1, -0.4), (-0.3, -0.2), (0.4, -0.5), (1, -0.34), (1, -1)]),
        ("#d9ae6a", [(-0.2, -1), (-0.04, -0.46), (0.04, -0.46), (0.3, -1)]),
        ("#8a7f98", [(0.36, -0.7), (0.36, 0.3), (0.44, 0.3), (0.44, -0.7)]),
        ("#7fbfa6", [(0.06, 0.24), (0.06, 0.7), (0.6, 0.7), (0.84, 0.47), (0.6, 0.24)]),
        ("#f0e4cc", [(0.16, 0.42), (0.16, 0.52), (0.56, 0.52), (0.56, 0.42)]),
    ),
    "heron": (  # a heron in shallow water
        ("#e8b992", [(-1, -1), (-1, 1), (1, 1), (1, -1)]),
        ("#5f9b95", [(-1, -1), (-1, -0.3), (1, -0.3), (1, -1)]),
        ("#4c4468", [(-0.02, -0.8), (-0.02, -0.1), (0.02, -0.1), (0.02, -0.8)]),
        ("#f0e4cc", [(-0.4, -0.24), (-0.1, 0.14), (0.1, 0.12), (0.18, -0.06), (0.02, -0.2)]),
        ("#f0e4cc", [(0.04, 0.08), (0.12, 0.5), (0.04, 0.7), (0.14, 0.76), (0.22, 0.56), (0.17, 0.0)]),
        ("#d9a45e", [(0.12, 0.76), (0.14, 0.66), (0.44, 0.64)]),
    ),
}


def price_list(model, width, height, color=TEAL, lines=3):
    """A price list; origin at its centre on the wall."""
    model.pane((0, 0, -0.02), (width, height), color.shade(0.7))
    model.pane((0, 0, -0.025), (width - 0.06, height - 0.06), CREAM)
    model.pane((0, height * 0.3, -0.03), (width - 0.12, height * 0.24), color)
    for number in range(lines):
        y = height * (0.06 - 0.44 * number / lines)
        model.pane((-width * 0.12, y, -0.03), (width * (0.5 - 0.1 * (number % 2)), height * 0.05), INK)
        model.pane((width * 0.32, y, -0.03), (width * 0.14, height * 0.07), color)


def kitchen_wall(model, width):
    """The wall behind the bar: shelves with plates, and a lit hatch."""
    model.box((0, 1.2, -0.02), (width, 2.4, 0.04), CHROME.but(metal=0.4, gloss=0.5))
    model.pane((0, 1.45, -0.045), (width * 0.5, 0.7), WARM.but(glow=0.3))
    for x, color in ((-0.3, CREAM), (-0.14, MINT), (0.02, CREAM)):  # order slips on a line, and pots
        model.pane((x * width / 2, 1.66, -0.05), (0.16, 0.22), color.shade(0.8))
    for x, wide in ((-0.2, 0.34), (0.16, 0.26), (0.36, 0.4)):
        model.pane((x * width / 2, 1.2, -0.05), (wide, 0.2), CHROME.shade(0.6))
    for x, color in ((-0.3, TEAL), (0, PLUM), (0.3, TEAL)):
        with model.pen(at=(x * width, 2.76, 0.05)):
            price_list(model, width * 0.28, 0.6, color)
    model.box((0, 1.07, -0.14), (width * 0.54, 0.05, 0.28), CHROME)
    for side in (-1, 1):
        for y in (1.2, 1.6, 2.0):
            model.box((side * width * 0.38, y, -0.14), (width * 0.2, 0.03, 0.26), CREAM)
            for number in range(3):
                model.lathe((side * width * 0.38 + (number - 1) * 0.2, y + 0.02, -0.14), [(0.05, 0), (0.07, 0.14)], (CREAM, MINT, VINYL)[number], sides=8)
    model.box((0, 0.45, -0.294), (width + 0.02, 0.9, 0.548), PORCELAIN, bevel=0.015)
    with model.pen(at=(0, 0, -0.568)):  # ovens, cupboards and a grill with burgers
        model.pane((0, 0.06, -0.004), (width, 0.1), INK)
        model.pane((0, 0.87, -0.004), (width, 0.04), CHROME)
        for number in range(6):
            x, is_oven = (number + 0.5) * width / 6 - width / 2, number in (1, 2)
            model.pane((x, 0.46, -0.004), (width / 6 - 0.05, 0.64), CHROME.shade(0.8) if is_oven else MINT)
            model.pane((x, 0.71, -0.012), (width / 6 - 0.2, 0.035), INK)
            if is_oven:
                model.pane((x, 0.42, -0.01), (width / 6 - 0.2, 0.34), paint("#5a3426", 0.6, glow=0.06))
    model.box((-width / 4, 0.92, -0.3), (width / 3, 0.04, 0.44), INK)
    for number in range(5):
        model.lathe((-width / 4 + (number - 2) * 0.3, 0.94, -0.36 + number % 2 * 0.14), [(0.075, 0), (0.075, 0.025)], paint("#6b4630", 0.3), sides=7)
    for x, tall in ((0.12, 0.2), (0.2, 0.14)):
        model.lathe((x * width, 0.9, -0.3), [(0.15, 0), (0.16, tall), (0.13, tall)], [CHROME, CHROME.shade(0.6)], sides=9)
    return [((0, 1.5, -0.8), WARM_LIGHT * 1.0, 0.3)]


def jukebox(model):
    model.slab([(-0.3, 0), (0.3, 0), (0.3, 1.1), (0.18, 1.5), (-0.3, 1.5)], 0.9, paint("#7d4a63", 0.5), bevel=0.05)
    for radius, neon in ((0.4, PINK_NEON), (0.34, WARM), (0.28, MINT_NEON)):
        arc = [(np.cos(a) * radius, 1.0 + np.sin(a) * radius, -0.33) for a in np.linspace(0, np.pi, 9)]
        model.tube([(radius, 0.2, -0.33), *arc, (-radius, 0.2, -0.33)], [0.022] * 11, neon, sides=5)
    for side in (-1, 1):
        with model.pen(at=(side * 0.452, 0, 0), turned=turn(y=-90 * side)):
            model.pane((0, 0.1, 0), (0.56, 0.12), CHROME)
            model.pane((0, 0.62, 0), (0.44, 0.78), paint("#4d2f42", 0.4))
            for number in range(6):  # a loudspeaker behind slats
                model.pane((0, 0.3 + number * 0.125, -0.006), (0.4, 0.035), BRASS)
            for number, neon in enumerate((PINK_NEON, MINT_NEON)):
                model.pane((0, 1.1 + number * 0.08, -0.006), (0.44, 0.035), neon)
    model.box((0, 0.9, -0.31), (0.46, 0.3, 0.03), INK)
    model.box((0, 0.42, -0.31), (0.5, 0.4, 0.03), CHROME)
    return [((0, 1.0, -0.8), PINK_LIGHT * 0.6, 0.2)]


def _case_fields(model, width, depth):
    """Panels along the base of a display case."""
    count = max(round(width / 0.9), 1)
    for number in range(count):
        field(model, ((number + 0.5) * width / count - width / 2, 0.4, -depth / 2), (width / count - 0.1, 0.5), CASE.shade(1.2))


def _camera(model, color):
    model.box((0, 0.05, 0), (0.17, 0.1, 0.07), INK)
    model.box((0, 0.108, 0), (0.08, 0.02, 0.06), CHROME)
    model.lathe((0, 0.05, -0.035), [(0.036, 0), (0.03, -0.05), (0.012, -0.045)], [CHROME, INK], sides=8, axis="z")


def _watch(model, color):
    """A watch on a cushion."""
    model.box((0, 0.03, 0), (0.13, 0.06, 0.13), color, taper=0.7)
    with model.pen(at=(0, 0.064, 0), turned=turn(x=90)):
        model.pane((0, 0, 0), (0.03, 0.12), INK)
        model.flat([(x * 0.036, y * 0.036) for x, y in CIRCLE[::2]], BRASS, -0.006)


def _casket(model, color):
    model.box((0, 0.035, 0), (0.18, 0.07, 0.11), color)
    model.box((0, 0.085, 0), (0.18, 0.03, 0.11), color.shade(1.15), taper=0.8)
    model.box((0, 0.065, -0.057), (0.03, 0.035, 0.01), BRASS)


TRINKETS = (_camera, _watch, _casket)


def display_case(model, seed, width=2.0, gems=True):
    """A lit glass case with jewellery or other valuables."""
    draw = np.random.default_rng(seed)
    model.box((0, 0.36, 0), (width, 0.72, 0.6), CASE)
    model.box((0, 0.05, 0), (width + 0.02, 0.1, 0.62), INK)
    model.box((0, 0.71, 0), (width + 0.03, 0.03, 0.63), BRASS)
    for turned in (0, 180):
        with model.pen(turned=turn(y=turned)):
            _case_fields(model, width, 0.6)
    for side in (-1, 1):
        with model.pen(at=(side * width / 2, 0, 0), turned=turn(y=-90 * side)):
            field(model, (0, 0.4, 0), (0.46, 0.5), CASE.shade(1.2))
    model.box((0, 0.745, 0), (width - 0.06, 0.03, 0.54), CREAM)
    for x in (-1, 1):
        for z in (-1, 1):
            model.box((x * (width / 2 - 0.015), 0.92, z * 0.285), (0.03, 0.36, 0.03), BRASS)
    model.box((0, 1.09, 0), (width, 0.03, 0.6), GLASS_TOP)
    model.box((0, 1.065, -0.26), (width - 0.08, 0.02, 0.03), WARM)
    for number in range(int(width / 0.3)):
        x = (number + 0.5) * 0.3 - width / 2
        if gems:
            model.box((x, 0.79, 0), (0.1, 0.06, 0.1), CREAM)
            model.lathe((x, 0.82, 0), [(0.012, 0), (0.045, 0.035), (0.012, 0.06)], GEMS[draw.integers(3)], sides=5)
        else:
            with model.pen(at=(x, 0.76, draw.uniform(-0.05, 0.05)), turned=turn(y=draw.uniform(-20, 20))):
                TRINKETS[draw.integers(3)](model, (TEAL, PLUM, CREAM, MAPLE)[draw.integers(4)])
    return [((0, 1.3, -0.2), WARM_LIGHT * 0.7, 0.2)]


def jewel_wall(model, width, seed=0, height=2.4, depth=0.45):
    """Rows of necklaces on velvet under lights; open towards the front."""
    draw = np.random.default_rng(seed)
    model.box((0, height / 2, depth / 2 - 0.02), (width - 0.02, height - 0.02, 0.03), CREAM)
    model.box((0, 0.36, 0), (width - 0.02, 0.72, depth - 0.01), CASE)
    _case_fields(model, width, depth)
    model.box((0, height - 0.04, 0), (width, 0.08, depth), MAPLE)
    for side in (-1, 1):
        model.box((side * (width / 2 - 0.03), height / 2, 0), (0.06, height, depth), MAPLE)
    row = (height - 0.8) / 3
    for y in (0.72, 0.72 + row, 0.72 + 2 * row):
        model.box((0, y + 0.015, 0), (width - 0.1, 0.03, depth - 0.04), BRASS)
        model.box((0, y + row - 0.03, 0.16), (width - 0.14, 0.03, 0.03), WARM)
        count = int(width / 0.42)
        for number in range(count):
            with model.pen(at=((number + 0.5) * (width - 0.2) / count - width / 2 + 0.1, y + 0.03, 0.02)):
                model.box((0, 0.17, 0), (0.25, 0.3, 0.05), VELVET)
                for side in (-1, 1):
                    model.flat([(side * 0.09, 0.29), (side * 0.065, 0.29), (0, 0.13), (0, 0.09)][::-side], BRASS, -0.03)
                model.flat([(-0.03, 0.1), (0, 0.13), (0.03, 0.1), (0, 0.05)], GEMS[draw.integers(3)], -0.034)
    return [((x * width, 1.4, -0.7), WARM_LIGHT * 1.5, 0.3) for x in (-0.3, 0.3)]


def _radio(model, width, height, color):
    model.box((0, height / 2, 0), (width, height, 0.18), color)
    model.pane((-width * 0.18, height * 0.5, -0.094), (width * 0.5, height * 0.7), INK)
    model.pane((width * 0.28, height * 0.66, -0.094), (width * 0.3, height * 0.2), CREAM)
    model.pane((width * 0.28, height * 0.28, -0.094), (width * 0.14, width * 0.14), BRASS)


def _television(model, width, height, color):
    model.box((0, height / 2, 0), (width, height, 0.24), color)
    model.pane((-width * 0.1, height * 0.52, -0.124), (width * 0.66, height * 0.74), paint("#5f7a78", 0.7, glow=0.05))
    for y in (0.3, 0.55, 0.75):
        model.pane((width * 0.36, height * y, -0.124), (width * 0.12, height * 0.1), CREAM)


def _clock(model, width, height, color):
    ring = lambda size: [(x * size, height * 0.5 + y * size) for x, y in CIRCLE[::2]]
    model.box((0, 0.03, 0), (height * 0.8, 0.06, 0.1), color)
    model.flat(ring(height * 0.5), BRASS, -0.06)
    model.flat(ring(height * 0.42), CREAM, -0.065)
    model.pane((0, height * 0.6, -0.07), (0.02, height * 0.24), INK)
    model.pane((height * 0.1, height * 0.5, -0.07), (height * 0.22, 0.02), INK)


def _suitcase(model, width, height, color):
    model.box((0, height * 0.44, 0), (width, height * 0.88, 0.2), color)
    for x in (-0.3, 0.3):
        model.pane((x * width, height * 0.44, -0.104), (0.035, height * 0.88), CREAM)
    model.box((0, height * 0.92, 0), (width * 0.3, height * 0.1, 0.04), INK)


GUITAR = [(0.0, -0.02), (0.13, 0.0), (0.17, 0.1), (0.1, 0.22), (0.13, 0.34), (0.06, 0.42), (-0.06, 0.42), (-0.13, 0.34), (-0.1, 0.22), (-0.17, 0.1), (-0.13, 0.0)]


def pawned(model, seed, width=3.0):
    """A pawnshop's wall: guitars above radios, clocks and suitcases."""
    draw = np.random.default_rng(seed)
    model.box((0, 1.2, -0.02), (width, 2.2, 0.04), paint("#b39673", 0.15))
    things, colors = (_radio, _television, _clock, _suitcase), (TEAL, CREAM, PLUM, WALNUT, MINT, paint("#8c7a6a", 0.3), paint("#5d6a62", 0.3))
    number = int(draw.integers(4))
    for y in (0.5, 1.0):
        model.box((0, y, -0.16), (width - 0.02, 0.04, 0.3), WALNUT)
        x = -width / 2 + 0.12
        while x < width / 2 - 0.4:
            wide, tall = draw.uniform((0.34, 0.26), (0.5, 0.38))
            with model.pen(at=(x + wide / 2, y + 0.02, -0.17)):
                things[number % 4](model, wide, tall, colors[draw.integers(len(colors))])
            x += wide + draw.uniform(0.06, 0.14)
            number += 1 + int(draw.integers(2))
    for number in range(int(width / 0.56)):
        color = (paint("#a8693f", 0.5), paint("#3d3530", 0.5), TEAL, CREAM)[(number + seed) % 4]
        with model.pen(at=((number + 0.5) * 0.56 - width / 2, 1.5, -0.015), turned=turn(z=draw.uniform(-5, 5))):
            model.flat(GUITAR, color.shade(0.6), -0.04)
            model.flat([(x * 0.88, 0.025 + y * 0.88) for x, y in GUITAR], color, -0.045)
            model.pane((0, 0.2, -0.05), (0.09, 0.09), INK)
            model.pane((0, 0.52, -0.05), (0.045, 0.54), WALNUT.shade(0.7))
            model.pane((0, 0.82, -0.055), (0.08, 0.12), INK)


SPACE = paint("#2a2636", 0.6, glow=0.25)
GAMES = (  # screen contents of the arcade games: (x, y, width, height, paint) in tenths of the screen
    (*((x, y, 1.3, 0.5, (PINK_NEON, WARM, MINT_NEON)[number]) for number, y in enumerate((3.4, 2.6, 1.8)) for x in (-3.2, -1.6, 0, 1.6, 3.2)), (0.8, -3.6, 2.2, 0.5, COLD), (-0.6, -1, 0.6, 0.6, COLD)),
    (*((x, y, 1, 0.9, MINT_NEON) for y in (3, 1.4) for x in (-2.6, -0.8, 1, 2.8)), (-0.8, -1, 0.2, 1.2, WARM), (-0.8, -3.4, 1.6, 0.7, COLD), (2.8, -2.4, 1.6, 0.5, NEON), (-3.2, -2.4, 1.6, 0.5, NEON)),
    ((0, 2.6, 8.6, 3, PINK_NEON.but(glow=0.15)), (1.4, 2, 1.8, 1.8, WARM), (0, -2, 5.4, 4.4, paint("#5a5468", glow=0.1)), *((0, y, 0.4, 0.8, COLD) for y in (-0.4, -1.8, -3.4)), (1.4, -3, 1.5, 0.9, MINT_NEON)),
    (*((x, y, w, h, NEON) for x, y, w, h in ((0, 4, 8, 0.4), (0, -4, 8, 0.4), (-4, 0, 0.4, 8), (4, 0, 0.4, 8), (-1.6, 1.8, 3, 0.4), (1.8, -0.4, 0.4, 4.4), (-1.4, -1.8, 3, 0.4))), (-2.6, 0, 1, 1, WARM), (0, 0, 0.5, 0.5, COLD), (3, 2.6, 1, 1, PINK_NEON)),
)


def arcade(model, seed):
    """An arcade cabinet showing a game."""
    color = (paint("#54406f", 0.4), paint("#2f6f6a", 0.4), paint("#4d4856", 0.4), paint("#b9a8a0", 0.4))[seed % 4]
    outline = [(-0.4, 0), (0.36, 0), (0.36, 1.85), (-0.34, 1.85), (-0.38, 1.62), (-0.14, 1.5), (-0.06, 1.06), (-0.44, 0.94), (-0.44, 0.82), (-0.36, 0.78)]
    for side in (-1, 1):
        model.loft([vec([(side * 0.34 + x, y, z) for z, y in outline]) for x in (-0.02, 0.02)], color.shade(1.4), 1, caps=(color, color))
        with model.pen(at=(side * 0.362, 0, 0), turned=turn(y=-90 * side)):  # painted sides
            for number, stripe in enumerate((color.shade(1.5), CREAM, color.shade(0.6))):
                low = 0.25 + number * 0.22
                model.flat([(side * z, y) for z, y in ((-0.38, low), (-0.38, low + 0.13), (0.34, low + 0.85), (0.34, low + 0.72))], stripe, -0.004)
    model.box((0, 0.42, 0), (0.64, 0.84, 0.64), INK)
    model.pane((0, 0.42, -0.325), (0.4, 0.5), color.shade(0.7))
    model.box((0, 1.7, -0.3), (0.64, 0.22, 0.06), (WARM, NEON)[seed % 2].but(glow=0.3))
    for x, wide in ((-0.2, 0.1), (-0.04, 0.16), (0.16, 0.14)):  # suggests its name from a distance
        model.pane((x, 1.7, -0.334), (wide, 0.1), color.shade(0.8))
    with model.pen(at=(0, 1.26, -0.08), turned=turn(x=-11)):
        model.pane((0, 0, -0.02), (0.62, 0.46), SPACE)
        for layer, (x, y, wide, high, light) in enumerate(GAMES[seed % 4]):
            model.pane((x * 0.058, y * 0.045, -0.024 - layer * 0.001), (wide * 0.058, high * 0.045), light)
    with model.pen(at=(0, 0.9, -0.28), turned=turn(x=-14)):
        model.box((0, 0, 0), (0.64, 0.05, 0.34), DARK)
        model.box((-0.16, 0.08, 0), (0.03, 0.12, 0.03), VINYL)
        with model.pen(turned=turn(x=90)):
            for x in (0.06, 0.15, 0.24):
                model.pane((x, 0, -0.028), (0.05, 0.05), WARM)
    return [((0, 1.25, -0.8), SCREEN_LIGHT * 0.22, 0.2)]


DRINKS = tuple(paint(color, 0.4, glow=0.1) for color in ("#e0763c", "#4fae8c", "#d9b44a", "#9a6fc0", "#cf5f7f"))


def vending(model, neon=COLD, light=COLD_LIGHT):
    model.box((0, 0.95, 0), (0.95, 1.9, 0.75), paint("#3f7a72", 0.4), bevel=0.03)
    model.box((-0.1, 1.12, -0.385), (0.66, 1.24, 0.02), neon.but(glow=0.3))
    model.pane((-0.1, 1.12, -0.398), (0.6, 1.18), paint("#37434f", 0.6))
    for row in range(5):
        model.pane((-0.1, 0.62 + row * 0.23 - 0.085, -0.402), (0.6, 0.02), neon.but(glow=0.2))
        for column in range(4):
            can = DRINKS[(row * 2 + column // 2) % len(DRINKS)]
            model.pane((column * 0.145 - 0.32, 0.62 + row * 0.23, -0.404), (0.085, 0.145), can)
            model.pane((column * 0.145 - 0.32, 0.64 + row * 0.23, -0.408), (0.085, 0.03), CREAM)
    model.box((0.34, 1.15, -0.39), (0.16, 0.5, 0.03), INK)
    on_sides(model, 0.479, [(-0.34, 0.2), (-0.34, 0.5), (0.34, 1.5), (0.34, 1.2)], CREAM)
    on_sides(model, 0.479, [(-0.34, 0.56), (-0.34, 0.68), (0.34, 1.68), (0.34, 1.56)], MINT)
    return [((0, 1.1, -0.9), light * 0.6, 0.25)]


def tube_lamp(model, ceiling, length=1.6, light=WARM, color=WARM_LIGHT, strength=2.2):
    model.box((0, ceiling - 0.05, 0), (length + 0.1, 0.08, 0.2), CREAM)
    for z in (-0.05, 0.05):
        model.box((0, ceiling - 0.1, z), (length, 0.035, 0.035), light)
    return [((0, ceiling - 0.75, 0), color * strength, 0.3)]


def pole_sign(model):
    """The mall's sign at the street, visible from everywhere."""
    for x in (-1.2, 1.2):
        model.box((x, 3.4, 0), (0.24, 6.8, 0.24), CREAM, bevel=0.02)
    for y, height, color, neon in ((7.2, 1.5, "#3b3550", NEON), (5.6, 0.9, "#2f6f6a", MINT_NEON), (4.5, 0.9, "#7d4a3a", WARM)):
        model.box((0, y, 0), (4.2, height, 0.4), paint(color, 0.3), bevel=0.04)
        for side in (-1, 1):
            for edge in (-1, 1):
                model.box((0, y + edge * (height / 2 - 0.07), side * 0.22), (4.0, 0.05, 0.04), neon)
                model.box((edge * 2.0, y, side * 0.22), (0.05, height - 0.14, 0.04), neon)
    model.lathe((0, 7.95, 0), [(0.1, 0), (0.55, 0.5), (0.1, 1.0)], WARM, sides=4)
    return [((0, 6, -1.6), NEON_LIGHT * 2.5, 0.6), ((0, 6, 1.6), NEON_LIGHT * 2.5, 0.6)]


def cart(model):
    """An abandoned shopping cart."""
    for y, size in ((0.52, (0.46, 0.8)), (0.94, (0.56, 0.92))):
        for side in (-1, 1):
            model.box((side * size[0] / 2, y, 0), (0.02, 0.02, size[1]), CHROME)
            model.box((0, y, side * size[1] / 2), (size[0], 0.02, 0.02), CHROME)
    for number in range(7):
        z = number * 0.13 - 0.39
        for side in (-1, 1):
            model.tube([(side * 0.23, 0.52, z), (side * 0.28, 0.94, z * 1.15)], [0.008, 0.008], CHROME, sides=3)
    for x in (-0.2, 0.2):
        model.tube([(x, 0.52, 0.36), (x, 0.14, 0.34), (x, 0.12, -0.34)], [0.014] * 3, CHROME, sides=4)
        for z in (-0.34, 0.34):
            model.lathe((x, 0.06, z), [(0.06, -0.015), (0.06, 0.015)], INK, sides=8, axis="x")
    model.box((0, 1.0, -0.52), (0.56, 0.04, 0.04), MINT)


def lantern(model, height=2.6, arm=0.34, strength=1.0):
    """A tin lantern on a bent arm, for a place over a door. The pen is at the foot of the wall."""
    model.pane((0, height, -0.01), (0.14, 0.22), INK)
    model.tube([(0, height, 0), (0, height + 0.16, -arm / 2), (0, height + 0.04, -arm)], [0.022] * 3, INK, sides=4, is_open=True)
    model.lathe((0, height - 0.16, -arm), [(0.2, 0), (0.17, 0.06), (0.05, 0.2)], TEAL, sides=8)
    model.lathe((0, height - 0.21, -arm), [(0.07, 0), (0.11, 0.06)], WARM, sides=6)
    return [((0, height - 0.3, -arm - 0.06), WARM_LIGHT * strength, 0.15)]


def agave(model, size=0.6, leaves=9, color=paint("#7f9f86", 0.15)):
    """Thick, pointed leaves, folded along the middle."""
    for number in range(leaves):
        lean = (66, 42, 18)[number * 3 // leaves]
        with model.pen(turned=turn(y=number * 137.5) @ turn(x=lean)):
            edge = [(0, 0, 0), (-0.14 * size, size * 0.4, 0.03), (0, size, 0), (0.14 * size, size * 0.4, 0.03), (0, size * 0.4, -0.02)]
            shade = color.shade(0.85 + 0.12 * (number % 3))
            model.surface(edge, [(0, 1, 2, 4), (0, 4, 2, 3), (4, 2, 1, 0), (3, 2, 4, 0)], shade, 1, closed=False)


def flower_box(model, seed, width=1.6):
    """Hangs on the outside of a railing. The pen is at the railing's foot; the front faces the street."""
    draw = np.random.default_rng(seed)
    model.box((0, 0.62, -0.16), (width, 0.22, 0.24), (PLUM, TEAL, CREAM)[seed % 3])
    count = int(width / 0.3)
    for number in range(count):
        x, high = ((number + 0.5) / count - 0.5) * width, draw.uniform(0.14, 0.24)
        model.box((x, 0.73 + high / 2, -0.16), (0.3, high, 0.26), (LEAF, LIGHT_LEAF)[number % 2], taper=0.6)
        for side in (0, 180):
            with model.pen(at=(x, 0.73 + high * 0.7, -0.16), turned=turn(y=side)):
                model.flat([(-0.06, 0), (0, 0.06), (0.06, 0), (0, -0.06)], (paint("#e9a6c8"), paint("#f0e4cc"), paint("#b58cff"))[(number + seed) % 3], -0.105)


def drawers(model, width, height=2.4, depth=0.06, paint=MAPLE):
    """A wall of small drawers with brass knobs; front towards -z."""
    model.box((0, height / 2, 0), (width, height, depth), paint.shade(0.8))
    columns, rows = round(width / 0.55), round(height / 0.3)
    for row in range(rows):
        for column in range(columns):
            x, y = ((column + 0.5) / columns - 0.5) * width, (row + 0.5) * height / rows
            model.pane((x, y, -depth / 2 - 0.004), (width / columns - 0.05, height / rows - 0.05), paint)
            model.pane((x, y, -depth / 2 - 0.008), (0.08, 0.04), BRASS)


def bed(model, seed, width=4.4, depth=1.5, height=0.5):
    """A raised bed with desert plants."""
    model.box((0, height / 2, 0), (width, height, depth), CREAM.shade(0.85), bevel=0.03)
    with model.pen(at=(0, height + 0.004, 0), turned=turn(x=90)):
        model.pane((0, 0, 0), (width - 0.2, depth - 0.2), paint("#b59a86"))
    draw = np.random.default_rng(seed)
    for number, x in enumerate((-0.4, -0.2, 0.18, 0.38)):
        with model.pen(at=(x * width, height - 0.04, draw.uniform(-0.2, 0.2)), turned=turn(y=draw.uniform(0, 90))):
            agave(model, (0.56, 0.42)[number % 2], color=(paint("#7f9f86", 0.15), paint("#9aa86a", 0.15))[(number + seed) % 2])


def pot(model, seed=0):
    """A potted agave, for a place under a window."""
    model.lathe((0, 0, 0), [(0.16, 0), (0.24, 0.4), (0.2, 0.4)], (PLUM, TEAL)[seed % 2], sides=8)
    with model.pen(at=(0, 0.36, 0), turned=turn(y=seed * 50)):
        agave(model, 0.42)


def fan(model, ceiling, drop=0.5):
    """A ceiling fan with four blades; not animated."""
    model.box((0, ceiling - drop / 2, 0), (0.04, drop, 0.04), CREAM)
    model.lathe((0, ceiling - drop - 0.08, 0), [(0.06, 0), (0.13, 0.04), (0.1, 0.14)], CREAM, sides=8)
    for angle in range(4):
        with model.pen(at=(0, ceiling - drop, 0), turned=turn(y=angle * 90 + 20) @ turn(z=9)):
            model.box((0, 0, 0.5), (0.16, 0.02, 0.72), MAPLE)


def stair_sides(model, width, height, length):
    """Plaster walls along the stairs of Level.stairs(), painted with stripes like a sunset, and light edges on the
    steps."""
    rise, deep, thick = height / STEPS, length / STEPS, 0.08
    foot = rise + 0.05  # height at the lowest step
    slope = lambda z: foot + (z + 0.06) * height / length
    end = length - deep
    wall = [(-0.06, 0), (-0.06, foot), (end, slope(end)), (length, slope(end)), (length, 0)]
    for side in (-1, 1):
        model.slab(wall, thick, STUCCO, at=side * (width / 2 + 0.03 + thick / 2), bevel=0.01, edge=CREAM)
    out = width / 2 + 0.03 + thick
    begin = lambda drop: (max(drop - foot, 0) * length / height - 0.06, max(foot - drop, 0))
    for number, color in enumerate((MINT, CREAM, paint("#e0a878"), PLUM.shade(1.25))):
        top, low = 0.1 + number * 0.34, 0.36 + number * 0.34  # distance below the upper edge
        ends = [(z, slope(end) - drop) for z, drop in ((end, top), (length, top), (length, low), (end, low))]
        on_sides(model, out + 0.006, [begin(top), *ends, begin(low)], color)
    on_sides(model, out + 0.014, [(-0.06, 0), (-0.06, foot), (0.6, 0.45), (length, 0.45), (length, 0)], TEAL)
    for step in range(STEPS):
        model.pane((0, (step + 1) * rise - 0.03, step * length / STEPS - 0.045), (width, 0.06), MINT)
    with model.pen(at=(0, 0, length + 0.01), turned=turn(y=180)):
        model.pane((0, height / 2, 0), (width, height), STUCCO.shade(0.92))
        model.pane((0, 0.225, -0.01), (width, 0.45), TEAL)
