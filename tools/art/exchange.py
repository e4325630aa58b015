"""The parts of the jewellers' exchange: its dome, its gem, and what is shown and sold there. Each draws at its pen, as those of
interiors.py. The place is small, and so are its files: every part says what it is in few faces."""
import numpy as np

from kit import *
from level import WALL

IVORY = paint("#e8dcc8", 0.2)
PLUM = paint("#6d4f66", 0.5)
ROSE = paint("#c98f70", 0.65, 1)
JADE = paint("#6fa794", 0.25)
VELVET = paint("#54405a", 0.05)
GLASS = paint("#a9c6bd", 0.85)
PANE = paint("#43545c", 0.8)
SHINE = paint("#fff0d6", glow=0.8)
EMERALD = paint("#1f9a5c", 0.95, glow=0.07)
GEMS = (paint("#4fc894", 0.9, glow=0.1), paint("#e4def2", 0.9, glow=0.08), paint("#a26ad8", 0.9, glow=0.12))
SHINE_LIGHT, EMERALD_LIGHT = vec(1.0, 0.86, 0.66), vec(0.62, 1.0, 0.82)

FACETS = 8


def frame(model, opening):
    """Rose gold around a way or a window."""
    half, low, high = opening.width / 2, opening.bottom, opening.top
    for side in (-1, 1):
        model.pane((side * (half + 0.07), (low + high) / 2, -0.04), (0.14, high - low), ROSE)
        edge = [(side * half, y, z) for y, z in ((low, -0.04), (high, -0.04), (high, WALL / 2), (low, WALL / 2))]
        model.surface(edge, [(0, 1, 2, 3)[::side]], ROSE, 1, closed=False)
    model.box((0, high + 0.09, WALL / 4 - 0.06), (2 * half + 0.36, 0.2, WALL / 2 + 0.12), ROSE)
    if low:
        model.box((0, low - 0.04, WALL / 4 - 0.09), (2 * half + 0.36, 0.1, WALL / 2 + 0.18), IVORY)


def brilliant(model, size, paint):
    """A cut stone on its point; no facet is as bright as its neighbours."""
    profile = [(0.02, 0), (0.3, 0.35), (0.52, 0.62), (0.55, 0.7), (0.36, 0.93), (0.02, 0.94)]
    light = ((0.7, 1.2), (1.25, 0.8), (1.5, 1.5), (0.95, 1.45), (1.6, 1.6))
    model.lathe((0, 0, 0), [(radius * size, height * size) for radius, height in profile], lambda band, column: paint.shade(light[band][column % 2]), FACETS, smooth=1)


def emerald(model):
    """The landmark: as large as a man, in claws of rose gold over the vault."""
    model.lathe((0, 0, 0), [(1.9, 0), (1.9, 0.25), (1.2, 0.25), (1.0, 0.7), (0.5, 0.7)], [PLUM, ROSE, IVORY, ROSE], FACETS, smooth=1)
    with model.pen(at=(0, 0.75, 0)):
        brilliant(model, 2.5, EMERALD)
    for angle in range(0, 360, 90):
        with model.pen(turned=turn(y=angle)):
            model.tube([(0.6, 0.7, 0), (1.2, 1.4, 0), (1.62, 2.3, 0), (1.42, 2.75, 0)], [0.09, 0.09, 0.07, 0.04], ROSE, sides=4)
    return [((0, 3.9, 0), EMERALD_LIGHT * 3.0, 0.5), ((2.4, 1.6, 0), EMERALD_LIGHT * 1.2, 0.4), ((-2.4, 1.6, 0), EMERALD_LIGHT * 1.2, 0.4)]


def dome(model, radius, rise, ribs=16):
    """Ribs and hoops; its glass is too clean to be seen."""
    share = np.linspace(0, 0.94, 6) * np.pi / 2
    for number in range(ribs):
        with model.pen(turned=turn(y=(number + 0.5) * 360 / ribs)):
            wide = 0.11 if number % 2 else 0.07
            model.tube([(0, np.sin(a) * rise, np.cos(a) * radius) for a in share], [wide] * 6, (PLUM, ROSE)[number % 2], sides=4, square=0.1, is_open=True)
    for angle, thick in ((0.34, 0.07), (0.68, 0.07), (1.02, 0.07)):
        out, up = np.cos(angle) * radius, np.sin(angle) * rise
        ring = [(out - thick, up - thick), (out + thick, up - thick), (out + thick, up + thick), (out - thick, up + thick)]
        _hoop(model, ring, ribs, PLUM)
    model.lathe((0, rise - 0.25, 0), [(1.3, 0), (1.3, 0.3), (0.3, 0.9), (0.05, 2.2)], ROSE, 8)


def _hoop(model, ring, sides, paint):
    angle = (np.arange(sides) + 0.5) * 2 * np.pi / sides
    points = np.concatenate([np.c_[out * np.sin(angle), np.full(sides, up), out * np.cos(angle)] for out, up in ring])
    faces = [[row * sides + i, row * sides + (i + 1) % sides, (row + 1) % 4 * sides + (i + 1) % sides, (row + 1) % 4 * sides + i] for row in range(4) for i in range(sides)]
    model.surface(points, faces, paint, 30)


def post(model, height):
    """Carries the gallery."""
    profile = [(0.3, 0), (0.3, 0.24), (0.2, 0.3), (0.17, height - 0.5), (0.2, height - 0.46), (0.36, height - 0.1), (0.36, height)]
    model.lathe((0, 0, 0), profile, [PLUM, ROSE, IVORY, ROSE, ROSE, IVORY], 6)


def railing(model, length, height=1.05):
    """Panes between posts, along x."""
    count = max(round(length / 2.1), 1)
    wide = length / count
    model.box((0, height, 0), (length, 0.07, 0.1), ROSE)
    model.box((0, 0.07, 0), (length, 0.14, 0.08), PLUM)
    for number in range(count):
        for turned in (0, 180):
            with model.pen(at=((number + 0.5) * wide - length / 2, height / 2 + 0.04, 0), turned=turn(y=turned)):
                model.pane((0, 0, -0.01), (wide - 0.14, height - 0.26), GLASS)
    for number in range(count + 1):
        model.box((number * wide - length / 2, height / 2, 0), (0.05, height, 0.07), ROSE)


def case(model, seed, width=2.2):
    """Stones under glass, to the hip."""
    draw = np.random.default_rng(seed)
    model.box((0, 0.06, 0), (width - 0.12, 0.12, 0.66), INK)
    model.box((0, 0.42, 0), (width, 0.6, 0.78), PLUM)
    model.box((0, 0.74, 0), (width + 0.04, 0.05, 0.82), ROSE)
    model.box((0, 0.79, 0), (width - 0.06, 0.05, 0.72), VELVET)
    for side in (-1, 1):
        model.box((side * (width / 2 - 0.02), 0.95, 0), (0.04, 0.36, 0.78), GLASS)
    model.box((0, 1.13, 0), (width + 0.02, 0.03, 0.8), GLASS)
    count = int(width / 0.5)
    for number in range(count):
        with model.pen(at=((number + 0.5) * (width - 0.2) / count - width / 2 + 0.1, 0.82, draw.uniform(-0.1, 0.1))):
            model.lathe((0, 0, 0), [(0.02, 0), (0.09, 0.1), (0.03, 0.15)], GEMS[draw.integers(3)], 5, smooth=1)
    return [((0, 1.5, 0), SHINE_LIGHT * 0.6, 0.25)]


def necklaces(model, width, height=2.3, seed=0):
    """Busts in a lit niche on a wall; the pen is in the middle of its foot."""
    draw = np.random.default_rng(seed)
    model.box((0, 0.4, -0.2), (width, 0.8, 0.4), PLUM)
    model.box((0, 0.83, -0.21), (width + 0.06, 0.06, 0.44), ROSE)
    model.box((0, height - 0.05, -0.16), (width, 0.1, 0.32), ROSE)
    model.pane((0, (height + 0.8) / 2, -0.012), (width, height - 0.8), VELVET)
    model.pane((0, height - 0.16, -0.02), (width - 0.1, 0.08), SHINE)
    count = int(width / 0.55)
    for number in range(count):
        with model.pen(at=((number + 0.5) * width / count - width / 2, 0.86, -0.2)):
            model.lathe((0, 0, 0), [(0.1, 0), (0.06, 0.1), (0.17, 0.34), (0.06, 0.48), (0.05, 0.62)], IVORY.shade(0.9), 6)
            for side in (-1, 1):
                model.flat([(side * 0.1, 0.42), (side * 0.07, 0.42), (0, 0.2), (0, 0.15)][::-side], ROSE, -0.18)
            model.flat([(-0.05, 0.15), (0, 0.2), (0.05, 0.15), (0, 0.07)], GEMS[draw.integers(3)], -0.185)
    return [((x * width, 1.9, -0.8), SHINE_LIGHT * 1.0, 0.3) for x in (-0.25, 0.25)]


def lamp(model, ceiling, drop=0.5, strength=2.0):
    """A flat bowl of light."""
    model.lathe((0, ceiling - drop, 0), [(0.05, -0.1), (0.3, 0), (0.34, 0.08), (0.02, 0.14), (0.02, drop)], [SHINE, ROSE, ROSE, ROSE], 8)
    return [((0, ceiling - drop - 0.35, 0), SHINE_LIGHT * strength, 0.3)]


def sconce(model, height=2.6, strength=0.9):
    """A fan of light on a wall."""
    model.flat([(-0.05, height - 0.3), (-0.22, height + 0.25), (0.22, height + 0.25), (0.05, height - 0.3)], SHINE, -0.07)
    model.box((0, height - 0.2, -0.03), (0.14, 0.3, 0.06), ROSE)
    return [((0, height + 0.2, -0.5), SHINE_LIGHT * strength, 0.2)]


def bush(model, height=1.7, pot=PLUM):
    """Clipped to a ball, in a pot."""
    model.box((0, 0.28, 0), (0.66, 0.56, 0.66), pot, taper=1.14)
    model.lathe((0, 0.5, 0), [(0.05, 0), (0.04, height - 1.0)], paint("#6f553c"), 4)
    size = 0.46
    ball = [(0.45, -0.8), (1.0, -0.2), (0.85, 0.45), (0.3, 0.9)]
    model.lathe((0, height - 0.3, 0), [(r * size, h * size) for r, h in ball], [LEAF.shade(0.85), LEAF, LIGHT_LEAF], 6, smooth=60)


def awning(model, width, cloth=PLUM.but(gloss=0.05)):
    """Cloth over a window; its pen is on the wall at its upper edge."""
    half, drop, deep = width / 2, 0.5, 1.0
    model.surface([(-half, 0, -0.02), (half, 0, -0.02), (half, -drop, -deep), (-half, -drop, -deep)], [(3, 2, 1, 0), (0, 1, 2, 3)], cloth, 1, closed=False)
    model.pane((0, -drop - 0.08, -deep), (width, 0.18), IVORY)


def show_window(model, width=3.4, seed=0):
    """What the shops of the exchange show to the street, behind glass that nobody breaks; its pen is on the wall's foot."""
    draw = np.random.default_rng(seed)
    model.pane((0, 1.75, -0.02), (width + 0.3, 2.5), ROSE)
    model.pane((0, 1.75, -0.03), (width, 2.2), VELVET.shade(0.8))
    model.pane((0, 2.76, -0.04), (width - 0.1, 0.1), SHINE)
    for number in range(4):
        x = (number - 1.5) * width / 4
        model.pane((x, 1.0, -0.04), (width / 4 - 0.16, 0.7), IVORY.shade(0.9 - 0.1 * (number % 2)))
        with model.pen(at=(x, 1.55 + 0.12 * (number % 2), -0.05)):
            model.flat([(-0.2, 0.08), (-0.1, 0.2), (0.1, 0.2), (0.2, 0.08), (0, -0.18)], GEMS[draw.integers(3)])


def poster(model, width=1.5, height=1.15, stone=GEMS[0]):
    """What the exchange is proud of; its pen is in its middle, on the wall."""
    model.pane((0, 0, -0.02), (width, height), ROSE)
    model.pane((0, 0, -0.03), (width - 0.12, height - 0.12), IVORY)
    half = height * 0.34
    model.flat([(-half, half * 0.25), (-half * 0.5, half * 0.8), (half * 0.5, half * 0.8), (half, half * 0.25)], stone.shade(1.1), -0.04)
    for left, right, light in ((-half, -half * 0.4, 0.75), (-half * 0.4, half * 0.4, 1.0), (half * 0.4, half, 0.6)):
        model.flat([(left, half * 0.25), (right, half * 0.25), (0, -half)], stone.shade(light), -0.04)


def bench(model, width=2.0):
    model.box((0, 0.42, 0), (width, 0.14, 0.6), JADE, bevel=0.03)
    model.box((0, 0.18, 0), (width - 0.3, 0.36, 0.4), ROSE)


def facade(model, width, height, depth, wall, seed=0, floors=3, trim=IVORY):
    """The front of a neighbour, with shops at its foot."""
    draw = np.random.default_rng(seed)
    story = height / floors
    model.box((0, height / 2, depth / 2), (width, height, depth), wall)
    for y, out in ((story, 0.2), (height - 0.2, 0.35)):
        model.box((0, y, -out / 2), (width, 0.26, out), trim)
    columns = max(round(width / 2.5), 1)
    gap = width / columns
    cloth = (JADE, PLUM.but(gloss=0.05), paint("#b98f5e", 0.05))[seed % 3]
    for column in range(columns):
        x = (column + 0.5) * gap - width / 2
        is_door = column % 3 == seed % 3
        tall = story * (0.72 if is_door else 0.5)
        low = 0.05 if is_door else 0.75
        model.pane((x, low + tall / 2, -0.02), (gap * 0.74, tall + 0.2), trim)
        model.pane((x, low + tall / 2, -0.04), (gap * 0.62, tall), cloth if is_door else PANE.shade(draw.uniform(0.8, 1.5)))
        if is_door:
            model.pane((x, low + tall / 2, -0.05), (0.03, tall), INK)
            for side in (-1, 1):
                for y, part in ((0.25, 0.34), (0.7, 0.44)):  # each leaf has two panels
                    model.pane((x + side * gap * 0.155, low + tall * y, -0.05), (gap * 0.22, tall * part), cloth.shade(0.8))
                model.pane((x + side * 0.09, low + tall * 0.46, -0.06), (0.04, 0.16), ROSE)
        else:
            model.pane((x, low - 0.09, -0.06), (gap * 0.8, 0.1), trim.shade(0.85))
            for side in (-1, 1):
                model.pane((x + side * gap * 0.155, low + tall / 2, -0.05), (0.05, tall), trim)
            model.pane((x, low + tall * 0.76, -0.05), (gap * 0.62, 0.05), trim)
            with model.pen(at=(x, low + tall + 0.3, 0)):
                awning(model, gap * 0.84, cloth)
        for floor in range(1, floors):
            y = (floor + 0.52) * story
            model.pane((x, y, -0.02), (gap * 0.5, story * 0.66), trim)
            model.pane((x, y + 0.03, -0.04), (gap * 0.38, story * 0.56), PANE.shade(draw.uniform(0.8, 1.6)))
            model.pane((x, y + 0.03, -0.05), (0.05, story * 0.56), trim)
            model.pane((x, y + story * 0.1, -0.05), (gap * 0.38, 0.05), trim)
            model.box((x, y - story * 0.34, -0.08), (gap * 0.56, 0.09, 0.16), trim)
