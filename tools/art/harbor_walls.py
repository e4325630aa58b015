"""Wall decorations of the harbour bank. All of them are unique, because players recognize the rooms by them.

The functions draw at the pen: origin at the centre on the wall, front towards -z.
"""
import numpy as np

import interiors
from kit import *

WHOLE = [(-1, -1), (-1, 1), (1, 1), (1, -1)]
SILVER, CREAM, NIGHT = "#d5d8d2", "#f2ead8", "#2c3f46"
CREAM_PAINT = paint(CREAM, 0.3)
# Cross-sections of a ship model: (position along its width, keel, deck, depth).
HULL = ((-0.44, -0.02, 0.12, 0.01), (-0.34, -0.13, 0.08, 0.09), (-0.12, -0.15, 0.05, 0.14), (0.16, -0.15, 0.05, 0.13), (0.34, -0.12, 0.08, 0.07), (0.45, -0.03, 0.14, 0.01))


def _oval(x, y, wide, tall, sides=14):
    """An ellipse with these half axes. Paintings reach from -1 to 1 on both axes."""
    angles = np.arange(sides) * 2 * np.pi / sides
    return [(x + wide * np.cos(angle), y + tall * np.sin(angle)) for angle in angles]


def _ribbon(points, thick):
    """A line with a constant vertical thickness."""
    return [*points, *((x, y - thick) for x, y in points[::-1])]


def _rays(x, y, color, angles, reach=3.0, half=5.0):
    """Yields the rays of a low sun."""
    for angle in angles:
        low, high = np.radians((angle - half, angle + half))
        yield color, _cut([(x, y), (x + np.cos(low) * reach, y + np.sin(low) * reach), (x + np.cos(high) * reach, y + np.sin(high) * reach)])


def _cut(outline):
    """Clips an outline to the painting (Sutherland-Hodgman)."""
    for axis, side in ((0, -1), (0, 1), (1, -1), (1, 1)):
        kept = []
        for begin, end in zip(outline, outline[1:] + outline[:1]):
            if begin[axis] * side <= 1:
                kept.append(begin)
            if (begin[axis] * side <= 1) != (end[axis] * side <= 1):
                share = (side - begin[axis]) / (end[axis] - begin[axis])
                kept.append(tuple(a + (b - a) * share for a, b in zip(begin, end)))
        outline = kept
    return outline


def _bridge():
    """A bridge over the harbour's entrance at dusk."""
    cable = lambda begin, end, low, high: [(x, low + (high - low) * ((x - begin) / (end - begin)) ** 2) for x in np.linspace(begin, end, 6)]
    yield "#e9a877", WHOLE
    yield "#f3c995", [(-1, -1), (-1, 0.4), (1, 0.4), (1, -1)]
    yield "#ffe9b8", _oval(0.06, -0.1, 0.26, 0.42)
    yield "#b98a78", [(-1, -0.4), (-1, 0.02), (-0.66, 0.16), (-0.3, -0.1), (0.4, -0.22), (0.74, 0.06), (1, -0.02), (1, -0.4)]
    yield "#2f6a70", [(-1, -1), (-1, -0.36), (1, -0.36), (1, -1)]
    for y, half in ((-0.5, 0.22), (-0.62, 0.15), (-0.74, 0.2)):
        yield "#ffe9b8", [(0.06 - half, y), (0.06 - half, y + 0.04), (0.06 + half, y + 0.04), (0.06 + half, y)]
    yield NIGHT, _ribbon([(-1, -0.12), (1, -0.12)], 0.09)
    for x in (-0.5, 0.5):
        yield NIGHT, [(x - 0.05, -0.5), (x - 0.035, 0.74), (x + 0.035, 0.74), (x + 0.05, -0.5)]
    yield NIGHT, _ribbon([*cable(0, -0.5, -0.02, 0.72)[::-1], *cable(0, 0.5, -0.02, 0.72)[1:]], 0.045)
    yield NIGHT, _ribbon([(-1, 0.0), (-0.74, 0.3), (-0.5, 0.72)], 0.05)
    yield NIGHT, _ribbon([(0.5, 0.72), (0.74, 0.3), (1, 0.0)], 0.05)


def _airship():
    """An airship over the town's roofs."""
    yield "#a9c7c8", WHOLE
    yield from _rays(-1, -1, "#c3d8d2", (20, 42, 64, 86))
    yield "#f4ead2", [(-1, -0.2), (-0.7, 0.04), (-0.3, -0.06), (0.1, 0.1), (0.6, -0.1), (1, 0.02), (1, -1), (-1, -1)]
    yield "#8c7060", [(0.52, 0.24), (0.86, 0.6), (0.92, 0.6), (0.78, 0.28), (0.92, -0.04), (0.86, -0.04)]
    yield SILVER, _oval(0.05, 0.28, 0.72, 0.27, 18)
    yield "#a8b0ad", [(-0.66, 0.22), (0.76, 0.22), (0.5, 0.07), (0.05, 0.01), (-0.4, 0.07)]
    yield "#b5673c", _ribbon([(-0.6, 0.33), (0.7, 0.33)], 0.06)
    yield NIGHT, [(-0.3, 0.02), (-0.26, -0.1), (0.02, -0.1), (0.08, 0.02)]
    yield "#6f8a80", [(-1, -1), (-1, -0.4), (-0.76, -0.4), (-0.76, -0.56), (-0.5, -0.56), (-0.5, -0.28), (-0.42, -0.16), (-0.34, -0.28), (-0.34, -0.6), (0.0, -0.6), (0.0, -0.44), (0.26, -0.44), (0.26, -0.62), (0.5, -0.62), (0.5, -0.3), (0.72, -0.3), (0.72, -0.5), (1, -0.5), (1, -1)]
    yield "#3d5f58", [(-1, -1), (-1, -0.7), (-0.6, -0.7), (-0.6, -0.8), (-0.16, -0.8), (-0.16, -0.62), (0.14, -0.62), (0.14, -0.84), (0.62, -0.84), (0.62, -0.7), (1, -0.7), (1, -1)]


def _express():
    """A train on the coast."""
    yield "#e8cfa0", WHOLE
    yield from _rays(0.8, 0.1, "#f4e3bd", (100, 124, 148, 172))
    yield "#8fb0a8", [(-1, -0.1), (-0.5, 0.2), (0, -0.02), (0.6, 0.26), (1, 0.06), (1, -0.4), (-1, -0.4)]
    yield "#6d7f58", [(-1, -1), (-1, -0.36), (1, -0.36), (1, -1)]
    yield CREAM, [(-1, 0.5), (-0.6, 0.64), (-0.2, 0.56), (0.26, 0.4), (0.3, 0.3), (-0.3, 0.38), (-1, 0.32)]
    yield "#1f5148", [(-1, -0.5), (-1, 0.18), (0.3, 0.18), (0.62, 0.1), (0.82, -0.12), (0.9, -0.5)]
    yield "#c9a05a", _ribbon([(-1, -0.12), (0.83, -0.12)], 0.07)
    yield "#c9a05a", _ribbon([(-1, -0.26), (0.86, -0.26)], 0.04)
    for x in (-0.9, -0.62, -0.34):
        yield "#f6e7b4", [(x, -0.04), (x, 0.1), (x + 0.2, 0.1), (x + 0.2, -0.04)]
    yield NIGHT, [(0.22, 0.17), (0.24, 0.3), (0.34, 0.3), (0.36, 0.17)]
    for x in (-0.8, -0.5, 0.0, 0.26, 0.52):
        yield NIGHT, _oval(x, -0.52, 0.11, 0.15, 10)
    yield "#5b4a3c", _ribbon([(-1, -0.66), (1, -0.66)], 0.06)


def _regatta():
    """Three sailing boats, one behind the other."""
    yield "#dfe6d8", WHOLE
    yield "#f0b878", _oval(0.3, 0.34, 0.4, 0.3)
    yield "#7fb0a8", [(-1, -1), (-1, -0.42), (1, -0.42), (1, -1)]
    for x, y, size, sail in ((0.5, -0.36, 0.7, "#b9c9bc"), (-0.46, -0.42, 0.95, "#c77f52"), (0.14, -0.6, 1.3, CREAM)):
        yield sail, [(x, y + 0.08), (x, y + size), (x + size * 0.42, y + 0.08)]
        yield sail, [(x - 0.05, y + 0.08), (x - 0.05, y + size * 0.82), (x - size * 0.3, y + 0.08)]
        yield "#6b4128", [(x - size * 0.34, y + 0.04), (x + size * 0.44, y + 0.04), (x + size * 0.3, y - 0.07), (x - size * 0.24, y - 0.07)]
    yield "#2f6a70", [(-1, -1), (-1, -0.74), (-0.4, -0.68), (0.3, -0.76), (1, -0.66), (1, -1)]


def _founder():
    """The bank's founder."""
    yield "#5d4434", WHOLE
    yield "#7c5c42", _oval(0, 0.1, 0.82, 0.8, 18)
    yield "#2a2c33", [(-0.86, -1), (-0.74, -0.5), (-0.3, -0.3), (0.3, -0.3), (0.74, -0.5), (0.86, -1)]
    yield CREAM, [(-0.22, -0.28), (0, -0.8), (0.22, -0.28)]
    yield "#1f5148", [(-0.06, -0.36), (-0.09, -0.7), (0, -0.82), (0.09, -0.7), (0.06, -0.36)]
    yield "#c78f6c", [(-0.17, -0.34), (-0.17, 0), (0.17, 0), (0.17, -0.34), (0, -0.44)]
    yield "#dba984", [(-0.33, 0.5), (-0.34, 0.1), (-0.24, -0.14), (0, -0.24), (0.24, -0.14), (0.34, 0.1), (0.33, 0.5)]
    yield "#d9d3c6", [(-0.37, 0.16), (-0.4, 0.52), (-0.2, 0.7), (0.2, 0.7), (0.4, 0.52), (0.37, 0.16), (0.3, 0.42), (0, 0.5), (-0.3, 0.42)]
    yield "#d9d3c6", [(0, 0.06), (-0.26, -0.08), (-0.1, -0.06), (0, -0.02), (0.1, -0.06), (0.26, -0.08)]
    for x in (-0.14, 0.14):
        yield NIGHT, _oval(x, 0.2, 0.035, 0.03, 6)
        yield "#a89c8c", [(x - 0.09, 0.28), (x - 0.07, 0.32), (x + 0.07, 0.32), (x + 0.09, 0.28)]


def _captain():
    """The captain of the bank's first ship."""
    yield "#9fb8ae", WHOLE
    yield "#4f8a8c", [(-1, -1), (-1, -0.1), (1, -0.1), (1, -1)]
    yield "#24344a", [(-0.9, -1), (-0.8, -0.52), (-0.3, -0.34), (0.3, -0.34), (0.8, -0.52), (0.9, -1)]
    for x in (-0.2, 0.2):
        for y in (-0.66, -0.86):
            yield "#d9a648", _oval(x, y, 0.05, 0.04, 8)
    yield "#c98d68", [(-0.32, 0.44), (-0.32, 0.0), (0, -0.3), (0.32, 0.0), (0.32, 0.44)]
    yield "#8c5a38", [(-0.36, 0.22), (-0.36, -0.1), (-0.2, -0.46), (0, -0.56), (0.2, -0.46), (0.36, -0.1), (0.36, 0.22), (0.2, 0.04), (-0.2, 0.04)]
    yield "#c07a62", [(-0.1, -0.1), (-0.06, -0.14), (0.06, -0.14), (0.1, -0.1)]
    for x in (-0.13, 0.13):
        yield NIGHT, _oval(x, 0.22, 0.035, 0.03, 6)
    yield CREAM, [(-0.42, 0.48), (-0.5, 0.7), (-0.3, 0.8), (0.3, 0.8), (0.5, 0.7), (0.42, 0.48)]
    yield NIGHT, [(-0.42, 0.36), (-0.4, 0.5), (0.4, 0.5), (0.42, 0.36), (0, 0.3)]
    yield "#d9a648", _oval(0, 0.58, 0.07, 0.055, 8)


def _chart():
    """A nautical chart of the bay."""
    yield "#d6c69c", WHOLE
    bay = [(-0.5, 1), (-0.42, 0.62), (-0.6, 0.3), (-0.36, 0.06), (-0.44, -0.3), (-0.2, -0.52), (0.1, -0.44), (0.3, -0.66), (0.7, -0.6), (1, -0.76)]
    for color, push in (("#a9c4b4", 0.0), ("#7fb0a8", 0.16), ("#5f9a98", 0.34)):
        yield color, _cut([(x + push, y + push * 0.9) for x, y in bay] + [(1, 1 + push)])
    yield "#c2a878", _oval(0.34, 0.3, 0.12, 0.1, 7)
    for angle in range(0, 180, 30):
        way = vec(np.cos(np.radians(angle)), np.sin(np.radians(angle)))
        side = vec(-way[1], way[0]) * 0.006
        yield "#a08058", [tuple(vec(-0.68, -0.62) + way * end * 0.24 + side * turn) for end, turn in ((-1, -1), (-1, 1), (1, 1), (1, -1))]
    for angle in (0, 90, 180, 270):
        spin = lambda x, y: (-0.68 + (x * np.cos(np.radians(angle)) - y * np.sin(np.radians(angle))), -0.62 + (x * np.sin(np.radians(angle)) + y * np.cos(np.radians(angle))))
        yield "#8c4a3c" if angle == 90 else NIGHT, [spin(0, -0.05), spin(0.28, 0), spin(0, 0.05)]
    for x, y in ((0.9, 0.74), (0.76, 0.62), (0.62, 0.5), (0.5, 0.12), (0.34, 0.0), (0.18, -0.1), (0.04, -0.22)):
        yield "#8c4a3c", [(x, y), (x + 0.07, y + 0.06), (x + 0.08, y + 0.04), (x + 0.01, y - 0.02)]


def _hatter():
    """A hat shop's advertisement."""
    yield "#a9b89c", WHOLE
    yield "#c3cdb2", _oval(0, 0.16, 0.74, 0.6, 20)
    yield "#3b3431", [(-0.4, 0.2), (-0.36, 0.5), (-0.2, 0.64), (0.2, 0.64), (0.36, 0.5), (0.4, 0.2)]
    yield "#94795a", [(-0.4, 0.2), (-0.4, 0.3), (0.4, 0.3), (0.4, 0.2)]
    yield "#3b3431", [(-0.68, 0.24), (-0.6, 0.14), (0.6, 0.14), (0.68, 0.24), (0.4, 0.2), (-0.4, 0.2)]
    yield "#1f5148", [(-0.62, -0.46), (0.5, -0.3), (0.52, -0.38), (-0.56, -0.64)]
    yield "#94795a", [(0.5, -0.32), (0.74, -0.28), (0.74, -0.34), (0.52, -0.37)]
    yield CREAM, [(-0.5, -0.8), (-0.5, -0.74), (0.5, -0.74), (0.5, -0.8)]


def _night():
    """The harbour at night, with the moon on the water."""
    yield "#2f5350", WHOLE
    yield "#4c7a70", [(-1, -0.22), (-1, 0.3), (1, 0.05), (1, -0.22)]
    yield "#f2e3b4", _oval(0.42, 0.56, 0.15, 0.24, 16)
    for x, wide, high in ((-0.86, 0.2, 0.34), (-0.6, 0.26, 0.12), (-0.3, 0.18, 0.44), (-0.04, 0.28, 0.2), (0.66, 0.2, 0.06), (0.88, 0.2, 0.24)):
        yield "#20302f", [(x - wide / 2, -0.24), (x - wide / 2, high), (x + wide / 2, high), (x + wide / 2, -0.24)]
        # Lit stairwell.
        yield "#e2bb6c", [(x - 0.05, -0.14), (x - 0.05, high - 0.08), (x - 0.01, high - 0.08), (x - 0.01, -0.14)]
    yield "#254442", [(-1, -1), (-1, -0.24), (1, -0.24), (1, -1)]
    for y, wide in ((-0.36, 0.16), (-0.5, 0.1), (-0.64, 0.2), (-0.8, 0.12)):
        yield "#d9cc9c", [(0.42 - wide, y), (0.42 + wide, y), (0.42 + wide * 0.8, y - 0.04), (0.42 - wide * 0.8, y - 0.04)]


# Rough outlines of the continents.
LAND = (
    [(-0.94, 0.62), (-0.74, 0.74), (-0.42, 0.72), (-0.28, 0.5), (-0.44, 0.3), (-0.52, 0.12), (-0.6, 0.2), (-0.57, -0.02), (-0.72, 0.14), (-0.82, 0.4)],
    [(-0.56, -0.02), (-0.42, 0.02), (-0.24, -0.16), (-0.34, -0.42), (-0.44, -0.74), (-0.5, -0.5), (-0.58, -0.2)],
    [(-0.3, 0.74), (-0.14, 0.86), (-0.06, 0.74), (-0.2, 0.58)],
    [(-0.08, 0.3), (-0.04, 0.48), (0.02, 0.66), (0.14, 0.78), (0.5, 0.82), (0.9, 0.7), (0.84, 0.54), (0.74, 0.4), (0.64, 0.2), (0.54, 0.04), (0.44, 0.2), (0.36, 0.06), (0.28, 0.24), (0.12, 0.3), (0.04, 0.38)],
    [(-0.1, 0.16), (0.02, 0.26), (0.18, 0.22), (0.28, 0.02), (0.18, -0.16), (0.12, -0.48), (0.04, -0.5), (0.0, -0.12), (-0.1, 0.0)],
    [(0.62, -0.3), (0.74, -0.2), (0.86, -0.28), (0.88, -0.5), (0.74, -0.52), (0.62, -0.46)],
)


def _routes():
    """A map of the bank's shipping routes."""
    yield "#2f6860", WHOLE
    for y in (-0.5, 0, 0.5):
        yield "#3f7a70", _ribbon([(-1, y + 0.005), (1, y + 0.005)], 0.01)
    for x in (-0.6, -0.2, 0.2, 0.6):
        yield "#3f7a70", [(x, -1), (x, 1), (x + 0.006, 1), (x + 0.006, -1)]
    for land in LAND:
        yield "#d9c796", land
    home = (-0.46, 0.36)
    for end, high in (((-0.06, 0.5), 0.12), ((-0.28, -0.28), -0.04), ((0.04, -0.48), -0.1), ((-0.98, 0.1), -0.2)):
        share = np.linspace(0, 1, 7)
        line = [(home[0] + (end[0] - home[0]) * s, home[1] + (end[1] - home[1]) * s + high * np.sin(s * np.pi)) for s in share]
        yield "#e0803c", _ribbon(line, 0.018)
        yield "#e0803c", _oval(*end, 0.018, 0.035, 6)
    yield "#f6e7b4", _oval(*home, 0.026, 0.05, 8)


PICTURES = {kind: tuple(draw()) for kind, draw in dict(
    bridge=_bridge, airship=_airship, express=_express, regatta=_regatta, founder=_founder, captain=_captain, chart=_chart, routes=_routes, hatter=_hatter, night=_night
).items()}


def picture(model, taste, kind, width, height):
    interiors.painting(model, taste, width, height, kind, PICTURES)


def _hoop(model, profile, paint, sides=16):
    """A ring. profile: (radius, distance from the wall)."""
    angles = (np.arange(sides) + 0.5) * 2 * np.pi / sides
    model.loft([np.c_[radius * np.cos(angles), radius * np.sin(angles), np.full(sides, -out)] for radius, out in profile], paint, 35, is_open=True)


def steering_wheel(model, taste, radius=0.52):
    """A ship's steering wheel."""
    _hoop(model, [(radius * size, out) for size, out in ((0.6, 0.02), (0.6, 0.09), (0.78, 0.09), (0.78, 0.02))], taste.wood)
    _hoop(model, [(radius * size, out) for size, out in ((0.67, 0.088), (0.67, 0.094), (0.71, 0.094), (0.71, 0.088))], taste.trim)
    model.lathe((0, 0, 0), [(radius * 0.19, -0.02), (radius * 0.19, -0.1), (radius * 0.06, -0.12)], taste.trim, sides=8, axis="z")
    for angle in range(0, 360, 45):
        with model.pen(turned=turn(z=angle)):
            model.box((0, radius * 0.4, -0.055), (0.035, radius * 0.46, 0.04), taste.wood)
            model.box((0, radius * 0.89, -0.055), (0.035, radius * 0.26, 0.035), taste.panel, taper=1.5)


def half_hull(model, taste, width=1.8):
    """A half model of a ship on a board."""
    model.box((0, 0, 0), (width, 0.5, 0.05), taste.wood, bevel=0.015)
    rings = []
    for x, keel, top, belly in HULL:
        sides = ((top, 0), (top, belly), (-0.02, belly * 0.95), (-0.05, belly * 0.9), (keel, belly * 0.2), (keel, 0))
        rings.append(vec([(x * width, y, -0.025 - out) for y, out in sides]))
    colors = (taste.panel, taste.shade, CREAM_PAINT, paint("#8c4a3c", 0.4), INK, INK)
    model.loft(rings, lambda band, column: colors[column], 30)
    model.box((0, -0.205, -0.03), (0.3, 0.05, 0.012), taste.trim)


def clocks(model, taste):
    """Three clocks: the local time, and that of two other cities."""
    model.box((0, 0, 0), (2.0, 0.86, 0.05), taste.wood, bevel=0.015)
    for number, hour in enumerate((-115, 35, 155)):
        x = (number - 1) * 0.62
        with model.pen(at=(x, 0.08, 0)):
            for size, color, out in ((0.27, taste.trim, 0.03), (0.235, interiors.PORCELAIN, 0.034)):
                model.flat(_oval(0, 0, size, size, 18), color, -out)
            for angle, begin, end, half in ((hour, 0, 0.12, 0.012), (-70, 0, 0.18, 0.008), *((angle, 0.17, 0.21, 0.008) for angle in range(0, 360, 45))):
                with model.pen(turned=turn(z=angle)):
                    model.pane((0, (begin + end) / 2, -0.038), (2 * half, end - begin), INK)
        model.pane((x, -0.31, -0.03), (0.4, 0.09), taste.trim)


def rates(model, taste, width=2.6, height=1.7, seed=1):
    """Today's interest rates: names and numbers on slats."""
    draw = np.random.default_rng(seed)
    model.box((0, 0, 0), (width, height, 0.07), taste.wood, bevel=0.02)
    model.pane((0, 0, -0.038), (width - 0.14, height - 0.14), taste.trim)
    model.pane((0, 0, -0.041), (width - 0.18, height - 0.18), taste.top.but(gloss=0.2))
    model.pane((0, height / 2 - 0.2, -0.044), (width * 0.5, 0.09), taste.trim)
    rows, light = 7, paint("#e9dcc0")
    for row in range(rows):
        y = height / 2 - 0.4 - row * (height - 0.54) / (rows - 1)
        long = draw.uniform(0.3, 0.62)
        model.pane((long / 2 - width / 2 + 0.2, y, -0.044), (long, 0.055), light.shade(0.9))
        for column in (0.06, 0.3):
            for digit in range(3 + row % 2):
                model.pane((width * column + digit * 0.1, y, -0.044), (0.06 if draw.uniform() < 0.8 else 0.025, 0.09), light)


def plaque(model, taste, width=1.3, height=0.8):
    """A bronze plaque for the founders: a rising sun and names."""
    model.box((0, 0, 0), (width, height, 0.05), taste.trim.shade(0.62), bevel=0.02)
    model.pane((0, 0, -0.028), (width - 0.1, height - 0.1), taste.trim.shade(0.4))
    with model.pen(at=(0, height * 0.08, -0.032)):
        for angle in range(-75, 76, 25):
            with model.pen(turned=turn(z=angle)):
                model.flat([(-0.008, 0.13), (-0.02, 0.25), (0.02, 0.25), (0.008, 0.13)], taste.trim)
        angles = np.radians(np.linspace(0, 180, 9))
        model.flat([(np.cos(angle) * 0.1, np.sin(angle) * 0.1) for angle in angles], taste.trim)
    for row, long in enumerate((0.8, 0.56, 0.68, 0.4)):
        model.pane((0, -0.03 - row * 0.08, -0.032), (width * long, 0.032), taste.trim)


def looking_glass(model, taste, width=0.9, height=1.5):
    """A mirror for the cloakroom."""
    model.box((0, 0, 0), (width, height, 0.06), taste.wood, bevel=0.015)
    model.pane((0, 0, -0.034), (width - 0.12, height - 0.12), taste.trim)
    model.pane((0, 0, -0.037), (width - 0.16, height - 0.16), paint("#c4ccc8", 1.0, 1))


def lifebuoy(model, radius=0.38):
    """A lifebuoy on a hook, with a rope."""
    # Dark, so that it stands out from the wall; only its bands are pale.
    _hoop(model, [(radius * 0.6, 0), (radius * 0.68, 0.1), (radius * 0.92, 0.1), (radius, 0)], MARBLE.but(gloss=0.3))
    for angle in range(45, 360, 90):
        with model.pen(turned=turn(z=angle)):
            model.box((0, radius * 0.81, -0.058), (0.13, radius * 0.42, 0.11), CREAM_PAINT)
    model.box((0, radius * 0.6, -0.05), (0.03, 0.04, 0.14), BRASS)


# Where the decorations hang: area, position and rotation, as arguments of Level.put().
def hang(level, taste):
    put = lambda area, what, at, turned=0, **how: level.put(area, what, at, turned, taste=taste, **how)
    # Hall
    for side, kind in ((-1, "tower"), (1, "steamer")):
        put("Hall", interiors.painting, (side * 5.75, 3.5, 9.83), kind=kind, width=2.4, height=2.0)
    put("Hall", picture, (-11.83, 2.62, 0), -90, kind="routes", width=3.0, height=1.6)
    put("Hall", rates, (11.83, 2.62, 0), 90)
    # Rooms in the west
    put("Lounge", picture, (-16, 2.1, -13.8), 180, kind="founder", width=0.8, height=1.1)
    put("Archive", interiors.painting, (-19.8, 2.1, -4.4), -90, kind="hills", width=1.3, height=0.9)
    put("Office", picture, (-19.8, 2.2, 5.2), -90, kind="bridge", width=2.2, height=1.4)
    put("Office", picture, (-12.19, 2.15, 10.6), 90, kind="night", width=2.0, height=1.3)
    # Rooms in the east and in the north
    put("Cloakroom", looking_glass, (-10.6, 1.75, 13.8))
    put("Cloakroom", picture, (-4.19, 2.1, 12), 90, kind="hatter", width=1.1, height=1.3)
    put("Staff", picture, (4.17, 1.95, 12.1), -90, kind="regatta", width=0.9, height=1.2)
    # Corridor, from the west
    put("Corridor", picture, (-17, 1.95, 17.82), kind="captain", width=0.95, height=1.25)
    put("Corridor", steering_wheel, (-5.8, 2.0, 17.87))
    put("Corridor", picture, (7.4, 1.95, 17.82), kind="airship", width=1.6, height=1.1)
    put("Corridor", plaque, (17.4, 1.95, 17.82))
    put("Corridor", interiors.painting, (-16.4, 1.95, 14.19), 180, kind="sea", width=1.3, height=0.95)
    put("Corridor", half_hull, (-11.2, 1.95, 14.19), 180)
    put("Corridor", clocks, (0, 2.0, 14.19), 180)
    put("Corridor", picture, (11.2, 1.95, 14.19), 180, kind="chart", width=1.5, height=1.05)
    level.put("Corridor", lifebuoy, (16.4, 2.0, 14.19), 180)
    # Murals on the brick walls, at bare corners
    painted = taste._replace(trim=STONE)
    for area, side, kind in (("EastAlley", 1, "express"), ("WestAlley", -1, "regatta")):
        level.put(area, picture, (side * 20.19, 2.5, 16), -side * 90, taste=painted, kind=kind, width=2.6, height=2.2)
