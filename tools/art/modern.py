"""The parts of a bank of today: white walls, oak slats, copper rings. Each draws at its pen, as those of interiors.py."""
import numpy as np

from kit import *

WHITE = paint("#e4e4df", 0.1)
SLATE = paint("#3a3f47", 0.3)
OAK = paint("#b8935f", 0.3)
PALE_OAK = paint("#d3b384", 0.3)
COPPER = paint("#b0714a", 0.65, 1)
BLIND, SKY_PANE = paint("#d9d4c8", 0.2), paint("#c4c6b2", 0.5)
GLASS = paint("#6f7a68", 0.6), paint("#8a6f52", 0.6)  # grey-green and bronze
CLEAR = paint("#b6c4b4", 0.8)
DAYLIGHT = paint("#fff4e2", glow=0.75)
DIODES = (paint("#66ffb0", glow=0.6), paint("#62c8ff", glow=0.6), paint("#ffb054", glow=0.6))

LAMP_COLOR = vec(1.0, 0.93, 0.82)


def _ring(model, radius, thick, paint, turned=None, sides=28):
    angle = np.linspace(0, 2 * np.pi, sides + 1)
    section = ((-1, -1), (1, -1), (1, 1), (-1, 1))
    rings = [np.c_[(radius + a * thick) * np.cos(angle[:-1]), np.full(sides, b * thick * 1.6), (radius + a * thick) * np.sin(angle[:-1])] for a, b in section]
    points = np.concatenate(rings)
    faces = [[row * sides + i, row * sides + (i + 1) % sides, (row + 1) % 4 * sides + (i + 1) % sides, (row + 1) % 4 * sides + i] for row in range(4) for i in range(sides)]
    with model.pen(turned=turned):
        model.surface(points, faces, paint, 30, closed=False)


def globe(model, radius=1.7):
    """The landmark: a globe of copper meridians around a bright core, hanging on cables from its pen."""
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


def slats(model, width, height, gap=0.16, depth=0.07):
    """Upright bars of oak on a dark wall; the pen is in the middle of their foot."""
    model.box((0, height / 2, -0.01), (width, height, 0.02), SLATE)
    count = int(width / gap)
    for number in range(count):
        model.box(((number + 0.5) * width / count - width / 2, height / 2, -0.02 - depth / 2), (gap * 0.48, height, depth), OAK)


def green_wall(model, width, height, seed=0):
    """Plants in a frame on a wall; the pen is in the middle of its foot."""
    draw = np.random.default_rng(seed)
    model.box((0, height / 2, -0.04), (width, height, 0.12), SLATE, bevel=0.02)
    columns, rows = int(width / 0.42), int(height / 0.34)
    for row in range(rows):
        for column in range(columns):
            x = (column + 0.5 + (row % 2) * 0.5 - 0.25) * (width - 0.3) / columns - width / 2 + 0.15
            y = (row + 0.5) * (height - 0.3) / rows + 0.15
            wide, tall = draw.uniform(0.24, 0.32), draw.uniform(0.24, 0.34)
            leaf = [(x - wide, y + tall * 0.1), (x - wide * 0.2, y + tall), (x + wide, y + tall * 0.3), (x + wide * 0.1, y - tall)]
            model.flat(leaf, (LEAF, LIGHT_LEAF, LEAF.shade(0.75))[draw.integers(3)], -0.105 - (row + column % 2 * 0.5) * 0.004)


def rug(model, width, depth, paint, edge):
    """Plain, with a broad band across one end."""
    model.box((0, 0.008, 0), (width, 0.016, depth), paint)
    model.box((-width * 0.32, 0.011, 0), (width * 0.12, 0.016, depth), edge)
    model.box((-width * 0.42, 0.011, 0), (width * 0.03, 0.016, depth), edge)


def ring_lamp(model, ceiling, radius=0.8, drop=1.2):
    """A ring of light on three cables."""
    with model.pen(at=(0, ceiling - drop, 0)):
        _ring(model, radius, 0.045, SLATE, sides=24)
        with model.pen(at=(0, -0.055, 0)):
            _ring(model, radius, 0.036, DAYLIGHT, sides=24)
        for angle in range(0, 360, 120):
            with model.pen(turned=turn(y=angle)):
                model.tube([(0, 0.04, radius), (0, drop, 0.06)], [0.007, 0.007], SLATE, sides=3)
    return [((0, ceiling - drop - 0.5, 0), LAMP_COLOR * 5.2, radius)]


def kitchen(model, width):
    """What stands on a row of low cupboards, and hangs over it; its pen is on their top, at the wall."""
    model.pane((0, 0.26, -0.01), (width, 0.5), paint("#8fa594", 0.6))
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


def strip_lamp(model, ceiling, length=2.0):
    """A line of light under the ceiling, along x."""
    model.box((0, ceiling - 0.03, 0), (length + 0.06, 0.06, 0.14), SLATE)
    model.box((0, ceiling - 0.065, 0), (length, 0.03, 0.1), DAYLIGHT)
    return [((0, ceiling - 0.85, 0), LAMP_COLOR * 4.8, 0.3)]


def reception(model, width=5.0):
    """A long desk of oak slats under a pale top, with a screen at each place."""
    model.box((0, 0.52, 0), (width, 1.04, 0.8), WHITE, bevel=0.02)
    with model.pen(at=(0, 0.1, -0.4)):
        slats(model, width - 0.1, 0.84)
    with model.pen(at=(0, 0, 0.4), turned=turn(y=180)):  # doors where its clerks sit
        doors = max(int(width / 0.8), 1)
        for number in range(doors):
            x = (number + 0.5) * (width - 0.2) / doors - width / 2 + 0.1
            model.pane((x, 0.54, -0.003), ((width - 0.2) / doors - 0.04, 0.8), PALE_OAK)
            model.pane((x, 0.86, -0.006), (0.16, 0.03), SLATE)
    for side in (-1, 1):
        with model.pen(at=(side * width / 2, 0, 0), turned=turn(y=-90 * side)):
            model.pane((0, 0.54, -0.003), (0.64, 0.84), OAK)
    model.box((0, 1.07, -0.08), (width + 0.16, 0.06, 1.1), SLATE, bevel=0.012)
    model.box((0, 0.05, -0.42), (width - 0.04, 0.04, 0.02), DAYLIGHT)
    for x in np.linspace(-width / 3, width / 3, 3):
        model.box((x, 1.32, 0.26), (0.5, 0.3, 0.03), INK)
        model.box((x, 1.32, 0.28), (0.47, 0.27, 0.006), paint("#3c5a4c", 0.5, glow=0.15))
        model.box((x, 1.14, 0.26), (0.05, 0.1, 0.04), SLATE)
    return [((0, 0.3, -0.9), LAMP_COLOR * 0.3, 0.2)]


def glass_railing(model, length, height=1.05):
    """Panes in a rail of copper, along x."""
    count = max(int(length / 1.3 + 0.5), 1)
    wide = length / count
    model.box((0, height - 0.02, 0), (length, 0.05, 0.07), COPPER, bevel=0.01)
    model.box((0, 0.06, 0), (length, 0.12, 0.08), SLATE)
    for number in range(count):
        x = (number + 0.5) * wide - length / 2
        model.box((x, height / 2 + 0.03, 0), (wide - 0.08, height - 0.2, 0.02), CLEAR)
    for number in range(count + 1):
        model.box((number * wide - length / 2, height / 2, 0), (0.035, height, 0.05), SLATE)


def stair_rail(model, length, height):
    """Beside steps that lead up ahead from its pen."""
    place = lambda share, up: (0, height * share + up, length * share)
    model.tube([place(0.02, 0.97), place(0.99, 0.97)], [0.03, 0.03], COPPER, sides=6)
    for share in np.linspace(0.06, 0.94, 5):
        model.box(place(share, 0.48), (0.04, 0.98, 0.04), SLATE)


def rack(model, seed, count=1):
    """Of servers, with their small lights."""
    draw = np.random.default_rng(seed)
    for number in range(count):
        x = (number - (count - 1) / 2) * 0.72
        model.box((x, 1.1, 0), (0.7, 2.2, 0.8), INK, bevel=0.012)
        for slot in range(10):
            y = 0.18 + slot * 0.2
            model.box((x, y, -0.405), (0.6, 0.165, 0.02), (SLATE, DARK_EDGE)[slot % 2])
            for light in range(2):
                if draw.uniform() < 0.8:
                    model.box((x - 0.24 + light * 0.05, y, -0.418), (0.025, 0.025, 0.01), DIODES[draw.integers(3) if light else 0])


def white_board(model, width=2.0, height=1.2):
    """Its pen is in its middle, on the wall."""
    model.box((0, 0, 0), (width, height, 0.05), SLATE)
    model.box((0, 0, -0.02), (width - 0.06, height - 0.06, 0.03), paint("#f4f4ef", 0.5))
    for number, (x, tall) in enumerate(((-0.6, 0.22), (-0.4, 0.4), (-0.2, 0.3), (0, 0.55))):
        model.box((x * width / 2, tall / 2 - 0.35, -0.037), (0.1, tall, 0.006), (COPPER.but(metal=0), SLATE)[number % 2])
    for row in range(4):
        model.box((width * 0.26, 0.34 - row * 0.14, -0.037), (width * (0.36 - 0.05 * (row % 3)), 0.03, 0.006), SLATE)


def screen(model, width=2.4, height=1.3):
    """Shows how shares do; its pen is in its middle, on the wall."""
    model.box((0, 0, -0.03), (width, height, 0.06), INK, bevel=0.01)
    model.box((0, 0, -0.06), (width - 0.08, height - 0.08, 0.01), paint("#22332c", 0.5, glow=0.06))
    line = [-0.3, -0.12, -0.2, 0.05, 0.0, 0.24, 0.16, 0.36]
    for number, (low, high) in enumerate(zip(line, line[1:])):
        x, step = (number / 7 - 0.5) * (width - 0.4), (width - 0.4) / 7
        points = [(x, low * height - 0.02, -0.07), (x, low * height + 0.02, -0.07), (x + step, high * height + 0.02, -0.07), (x + step, high * height - 0.02, -0.07)]
        model.surface(points, [(0, 1, 2, 3)], paint("#7fe0c0", glow=0.5), closed=False)
    for row in range(5):
        model.box((-width * 0.28, height * (0.36 - row * 0.09), -0.068), (width * (0.3 - 0.04 * (row % 3)), 0.03, 0.004), paint("#d9e6e8", glow=0.25))


def tower(model, width, height, wall, seed=0, floors=5, depth=8.0):
    """A neighbour of glass and bands that nobody enters; its front stands at the pen."""
    draw = np.random.default_rng(seed)
    model.box((0, height / 2, depth / 2), (width, height, depth), GLASS[seed % 2])
    story = height / floors
    for floor in range(floors + 1):
        model.box((0, floor * story + 0.16, depth / 2 - 0.1), (width + 0.2, 0.56 if floor else 0.4, depth + 0.2), wall)
    columns = max(int(width / 1.7), 2)
    for column in range(columns + 1):
        x = column * width / columns - width / 2
        wide = 0.5 if column in (0, columns) else 0.14
        model.box((x, height / 2, -0.09), (wide, height, 0.2), wall if wide > 0.3 else SLATE)
    for floor in range(floors):
        for column in range(columns):
            if draw.uniform() < 0.3:  # a blind, or the sky in a pane
                x = (column + 0.5) * width / columns - width / 2
                tall = (story - 0.66) * draw.uniform(0.4, 1)
                model.box((x, (floor + 1) * story - tall / 2 - 0.1, -0.01), (width / columns - 0.2, tall, 0.04), (BLIND, SKY_PANE)[draw.integers(2)])
    model.box((0, height + 0.9, depth * 0.55), (width * 0.4, 1.4, depth * 0.4), SLATE)


def fountain(model, radius=2.4):
    """A round basin with a copper ring upright in it."""
    model.lathe((0, 0, 0), [(radius, 0), (radius, 0.5), (radius - 0.34, 0.5), (radius - 0.36, 0.36)], [WHITE.shade(0.85)] * 3, sides=28)
    model.lathe((0, 0.34, 0), [(radius - 0.34, 0), (0.02, 0.012)], paint("#5f9fae", 0.9), sides=28)
    with model.pen(at=(0, 1.65, 0)):
        _ring(model, 1.3, 0.09, COPPER, turn(x=90, y=20), 32)
        _ring(model, 0.8, 0.06, COPPER, turn(x=90, y=80), 28)


def white_square(model, height):
    """A pillar."""
    model.box((0, height / 2, 0), (0.6, height, 0.6), WHITE, bevel=0.03)
    model.box((0, 0.06, 0), (0.64, 0.12, 0.64), SLATE)


def globe_lamps(model, ceiling):
    """A bunch of balls at different heights, for a stairwell."""
    lamps = []
    for x, z, drop in ((0, 0, 3.4), (0.9, 0.4, 2.6), (-0.7, 0.7, 2.1), (0.3, -0.8, 1.7), (-1.0, -0.4, 2.9)):
        y = ceiling - drop
        model.lathe((x, y, z), [(0.05, -0.17), (0.16, -0.08), (0.18, 0), (0.16, 0.08), (0.05, 0.17)], DAYLIGHT, sides=12)
        model.tube([(x, y + 0.15, z), (x, ceiling, z)], [0.008, 0.008], SLATE, sides=3)
        lamps.append(((x, y - 0.3, z), LAMP_COLOR * 2.6, 0.2))
    return lamps


def duct(model, length):
    """A tray of cables under the ceiling, along x."""
    model.box((0, 0, 0), (length, 0.05, 0.34), STEEL_EDGE)
    for z, color in ((-0.1, "#3f7a72"), (-0.02, "#b98a4a"), (0.06, "#3a3f47")):
        model.box((0, 0.05, z), (length, 0.05, 0.05), paint(color, 0.2))
    for x in (-length / 2 + 0.2, length / 2 - 0.2):
        model.box((x, 0.25, 0.15), (0.03, 0.5, 0.03), STEEL)
