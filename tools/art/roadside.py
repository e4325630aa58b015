"""Signs on roofs, planted beds, and what hangs on the backs of StripMall's shops. They are placed like the props of
shops.py."""
import numpy as np

import streets
from kit import *
from shops import CREAM, NEON, NEON_LIGHT, neon_sign, sign_board

GRAVEL = paint("#b79a80", 0.05)
GRASS = paint("#8a9a58", 0.05), paint("#a3a566", 0.05), paint("#7f8f62", 0.05)
BULB, BULB_COLOR = paint("#ff9a45", glow=0.5), vec(0.5, 0.38, 0.26)
DUCT = paint("#9aa19f", 0.45, 0.3)


def roof_sign(model, kind, width=5.0, neon=NEON, light=NEON_LIGHT, back=paint("#3b3550", 0.3)):
    """A sign on a roof with a neon picture in a disc above its board. The pen is at the middle of the board."""
    radius, up = 1.15, 1.35
    model.lathe((0, up, -0.02), [(radius - 0.04, -0.14), (radius, -0.1), (radius, 0.1), (radius - 0.04, 0.14)], back, sides=16, axis="z")
    rim = [(np.cos(a) * (radius - 0.1), up + np.sin(a) * (radius - 0.1), -0.19) for a in np.linspace(-0.35, np.pi + 0.35, 12)]
    model.tube(rim, [0.035] * len(rim), neon, sides=4, side=(0, 0, 1))
    with model.pen(at=(0, up + 0.16, -0.14)):
        neon_sign(model, kind, size=1.0)
    for side in (-1, 1):
        model.box((side * width * 0.36, -0.4, 0.05), (0.08, 0.7, 0.08), INK)
        model.tube([(side * 0.8, 1.1, 0.1), (side * 1.3, -0.7, 1.3)], [0.04, 0.04], INK, sides=4)
    return sign_board(model, width, 1.1, back, neon, light) + [((0, up, -1.6), light * 1.6, 0.4)]


def bed(model, width, depth, seed=0):
    """A bed with ornamental grass, as high as a kerb, so that players don't stumble."""
    draw = np.random.default_rng(seed)
    model.box((0, 0.03, 0), (width, 0.06, depth), streets.KERB)
    half_x, half_z = width / 2 - 0.14, depth / 2 - 0.14
    streets.rectangle(model, (-half_x, -half_z), (half_x, half_z), GRAVEL, 0.065)
    inner_x, inner_z = half_x - 0.22, half_z - 0.22
    with model.pen(material=streets.LEAVES):
        streets.rectangle(model, (-inner_x, -inner_z), (inner_x, inner_z), GRASS[0], 0.071)
    long, wide = max(inner_x, inner_z), min(inner_x, inner_z)
    count = int(long * 2 / 0.75)
    for number in range(count):
        along, across = ((number + draw.uniform(0.2, 0.8)) / count * 2 - 1) * (long - 0.2), draw.uniform(-0.8, 0.8) * wide
        at = (along, across) if inner_x > inner_z else (across, along)
        _tuft(model, draw, (at[0], 0.07, at[1]))


def _tuft(model, draw, at):
    """A tuft of grass: folded blades that lean outwards."""
    color, tall, first = GRASS[draw.integers(3)].shade(1.15), draw.uniform(0.2, 0.34), draw.uniform(0, 360)
    for number in range(6):
        with model.pen(at=at, turned=turn(y=first + number * 60) @ turn(x=(34, 14)[number % 2])):
            blade = [(-0.05, 0, 0), (0, tall, 0), (0.05, 0, 0)]
            model.surface(blade, [(0, 1, 2, 2), (2, 1, 0, 0)], color.shade((0.86, 1.1)[number % 2]), 1, closed=False)


def festoon(model, begin, end, gap=1.15):
    """Light bulbs on a cable. They are dim enough to leave the dusk its colours."""
    return [(at, color * BULB_COLOR, size) for at, color, size in streets.festoon(model, begin, end, BULB, gap=gap)]


def duct(model, height):
    """A kitchen's air duct from a fan above head height up to the roof."""
    model.box((0, 0, -0.24), (0.8, 0.66, 0.46), DUCT, bevel=0.02)
    for number in range(4):
        model.pane((0, 0.2 - number * 0.13, -0.475), (0.62, 0.06), INK)
    model.box((0, height / 2, -0.2), (0.46, height, 0.34), DUCT.shade(0.92))
    for y in np.arange(1.0, height, 1.1):
        model.box((0, y, -0.2), (0.54, 0.06, 0.4), DUCT.shade(1.15))
    model.box((0, height + 0.1, -0.2), (0.74, 0.12, 0.6), DUCT.shade(0.8), taper=0.6)


def meters(model, count=3):
    """Electricity meters with their pipes. The pen is on the wall between them and the ground."""
    for number in range(count):
        x = (number - (count - 1) / 2) * 0.42
        model.box((x, 0, -0.06), (0.32, 0.46, 0.12), DUCT.shade(0.85), bevel=0.012)
        model.lathe((x, 0.06, -0.12), [(0.11, 0), (0.1, -0.05)], [CHROME], sides=10, axis="z")
        model.pane((x, 0.06, -0.176), (0.11, 0.05), CREAM)
        model.box((x, 1.3, -0.03), (0.05, 2.2, 0.05), DUCT)
    model.box((0, 0.5, -0.05), (count * 0.42, 0.08, 0.09), DUCT.shade(0.7))
