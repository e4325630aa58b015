"""Props of the jewellers' exchange: its dome, its giant emerald, and its goods. They are placed like those of
interiors.py. The map must stay small, so all parts have few faces."""
import numpy as np

from kit import *
from level import STEPS, WALL
from streets import SOIL, clear_pane, cloud, on_sides

IVORY = paint("#e8dcc8", 0.2)
PLUM = paint("#6d4f66", 0.5)
ROSE = paint("#c9a592", 0.65, 1)  # dull, because metal doubles its colour, and amber marks interactive objects
JADE = paint("#6fa794", 0.25)
SAGE = paint("#b4c4b2", 0.15)
VELVET = paint("#54405a", 0.05)
DAYLIGHT = paint("#dfe8ee", glow=0.1)  # behind a curtain, seen from inside
LAMPLIT = paint("#6d766f", 0.6)  # the same, seen from the street at noon
ROOFS = paint("#b9c3c0", glow=0.06), paint("#c9b9b0", glow=0.07)  # distant houses in the haze
PANE = paint("#5f6054", 0.6)
BLIND = paint("#d9cdb6", 0.1)
SHOP_LIGHT = paint("#f0d2a4", 0.4, glow=0.16)  # behind a neighbour's window
SHINE = paint("#fff0d6", glow=0.8)
GILT = paint("#b08468", 0.2)  # in pictures
EMERALD = paint("#1f9a5c", 0.95, glow=0.07)
GEMS = (paint("#4fc894", 0.9, glow=0.1), paint("#e4def2", 0.9, glow=0.08), paint("#a26ad8", 0.9, glow=0.12))
SHINE_LIGHT, EMERALD_LIGHT = vec(1.0, 0.86, 0.66), vec(0.62, 1.0, 0.82)

FACETS = 8


def frame(model, opening):
    """The rose gold frame of a doorway or a window."""
    half, low, high = opening.width / 2, opening.bottom, opening.top
    for side in (-1, 1):
        model.box((side * (half + 0.06), (low + high) / 2, WALL / 4 - 0.02), (0.14, high - low, WALL / 2 + 0.04), ROSE)
    model.box((0, high + 0.09, WALL / 4 - 0.06), (2 * half + 0.36, 0.2, WALL / 2 + 0.12), ROSE)
    if low:
        model.box((0, low - 0.04, WALL / 4 - 0.09), (2 * half + 0.36, 0.1, WALL / 2 + 0.18), IVORY)


def curtains(model, width, height, behind):
    """A window hidden by curtains with a little light `behind` them. The pen is on the wall, at the sill."""
    half, knot = width / 2, height * 0.36
    model.box((0, height + 0.09, -0.06), (width + 0.36, 0.2, 0.12), ROSE)
    model.box((0, -0.04, -0.09), (width + 0.36, 0.1, 0.18), IVORY)
    model.pane((0, height / 2, -0.012), (width, height), behind)
    if behind is DAYLIGHT:
        model.pane((-width * 0.12, height * 0.2, -0.014), (width * 0.4, height * 0.4), ROOFS[0])
        model.flat([(width * 0.02, 0), (width * 0.02, height * 0.5), (width * 0.14, height * 0.62), (width * 0.3, height * 0.5), (width * 0.3, 0)], ROOFS[1], -0.016)
    else:
        for x, wide in ((-0.1, 0.1), (0.06, 0.04)):  # reflection of the sky
            model.flat([(width * (x - 0.1), 0), (width * (x + 0.12), height), (width * (x + 0.12 + wide), height), (width * (x - 0.1 + wide), 0)], behind.shade(1.35), -0.014)
    for side in (-1, 1):
        model.box((side * (half + 0.07), height / 2, -0.04), (0.14, height, 0.08), ROSE)
        # Tied above the sill, with a shaded fold
        for inner, outer, cloth in ((0.04, 1.0, BLIND), (0.36, 0.52, BLIND.shade(0.84)), (0.76, 0.88, BLIND.shade(0.84))):
            tied, foot = (0.6 + 0.4 * inner, 0.6 + 0.4 * outer), (0.5 + 0.5 * inner, 0.5 + 0.5 * outer)
            z = -0.018 if outer == 1 else -0.024
            for (low, (near, far)), (high, (left, right)) in (((0, foot), (knot, tied)), ((knot, tied), (height, (inner, outer)))):
                model.flat([(side * half * x, y) for x, y in ((near, low), (left, high), (right, high), (far, low))], cloth, z)
        model.pane((side * half * 0.81, knot, -0.03), (half * 0.4, 0.07), JADE)
    model.pane((0, height - 0.13, -0.034), (width, 0.26), JADE)
    for x in (-half / 3, half / 3):
        model.pane((x, height / 2, -0.04), (0.05, height), PLUM)


def brilliant(model, size, paint):
    """A cut gem standing on its point. Adjacent facets differ in brightness."""
    profile = [(0.02, 0), (0.3, 0.35), (0.52, 0.62), (0.55, 0.7), (0.36, 0.93), (0.02, 0.94)]
    light = ((0.7, 1.2), (1.25, 0.8), (1.5, 1.5), (0.95, 1.45), (1.6, 1.6))
    model.lathe((0, 0, 0), [(radius * size, height * size) for radius, height in profile], lambda band, column: paint.shade(light[band][column % 2]), FACETS, smooth=1)


def stone(model, half, paint, z):
    """A flat drawing of a cut gem, 2 * `half` wide."""
    model.flat([(-half, half * 0.25), (-half * 0.5, half * 0.8), (half * 0.5, half * 0.8), (half, half * 0.25)], paint.shade(1.1), z)
    for left, right, light in ((-half, -half * 0.4, 0.75), (-half * 0.4, half * 0.4, 1.0), (half * 0.4, half, 0.6)):
        model.flat([(left, half * 0.25), (right, half * 0.25), (0, -half)], paint.shade(light), z)


def emerald(model):
    """The landmark: a man-sized emerald in rose gold claws above the vault."""
    model.lathe((0, 0, 0), [(1.9, 0), (1.9, 0.25), (1.2, 0.25), (1.0, 0.7), (0.5, 0.7)], [PLUM, ROSE, IVORY, ROSE], FACETS, smooth=1)
    with model.pen(at=(0, 0.75, 0)):
        brilliant(model, 2.5, EMERALD)
    for angle in range(0, 360, 90):
        with model.pen(turned=turn(y=angle)):
            model.tube([(0.6, 0.7, 0), (1.2, 1.4, 0), (1.62, 2.3, 0), (1.42, 2.75, 0)], [0.09, 0.09, 0.07, 0.04], ROSE, sides=4)
    return [((0, 3.9, 0), EMERALD_LIGHT * 3.0, 0.5), ((2.4, 1.6, 0), EMERALD_LIGHT * 1.2, 0.4), ((-2.4, 1.6, 0), EMERALD_LIGHT * 1.2, 0.4)]


def dome(model, radius, rise, ribs=16):
    """Ribs and hoops of a glass dome. The glass itself isn't drawn."""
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
    """A column that carries the gallery."""
    profile = [(0.3, 0), (0.3, 0.24), (0.2, 0.3), (0.17, height - 0.5), (0.2, height - 0.46), (0.36, height - 0.1), (0.36, height)]
    model.lathe((0, 0, 0), profile, [PLUM, ROSE, IVORY, ROSE, ROSE, IVORY], 6)


def pier(model, height):
    """Encloses a column in a corner between walls, through which it would poke."""
    model.box((0, 0.15, 0), (0.64, 0.3, 0.64), PLUM)
    model.box((0, 0.33, 0), (0.54, 0.06, 0.54), ROSE)
    model.box((0, height / 2, 0), (0.46, height - 0.02, 0.46), IVORY)
    model.box((0, height - 0.24, 0), (0.48, 0.46, 0.48), ROSE, taper=1.6)


def railing(model, length, height=1.05):
    """Glass panes between posts, along x."""
    count = max(round(length / 2.1), 1)
    wide = length / count
    model.box((0, height, 0), (length, 0.07, 0.1), ROSE)
    model.box((0, 0.07, 0), (length, 0.14, 0.08), PLUM)
    for number in range(count):
        with model.pen(at=((number + 0.5) * wide - length / 2, height / 2 + 0.04, 0)):
            clear_pane(model, wide - 0.14, height - 0.26)
    for number in range(count + 1):
        model.box((number * wide - length / 2, height / 2, 0), (0.05, height, 0.07), ROSE)


def case(model, seed, width=2.2):
    """A waist-high case with gems on velvet. Only the frame of its glass is drawn."""
    draw = np.random.default_rng(seed)
    model.box((0, 0.06, 0), (width - 0.12, 0.12, 0.66), INK)
    model.box((0, 0.42, 0), (width, 0.6, 0.78), PLUM)
    for turned in (0, 180):
        with model.pen(turned=turn(y=turned)):
            model.pane((0, 0.42, -0.394), (width - 0.16, 0.44), ROSE)
            model.pane((0, 0.42, -0.398), (width - 0.2, 0.4), PLUM.shade(1.2))
    model.box((0, 0.74, 0), (width + 0.04, 0.05, 0.82), ROSE)
    model.box((0, 0.79, 0), (width - 0.06, 0.05, 0.72), VELVET)
    for side in (-1, 1):
        x, z = width / 2, side * 0.39
        model.tube([(-x, 1.12, z), (x, 1.12, z)], [0.025] * 2, ROSE, sides=3, side=(0, 0, 1), is_open=True)
        model.tube([(side * x, 1.12, -0.39), (side * x, 1.12, 0.39)], [0.025] * 2, ROSE, sides=3, is_open=True)
        for x in (-x, x):
            model.tube([(x, 0.76, z), (x, 1.12, z)], [0.02] * 2, ROSE, sides=3, is_open=True)
    count = int(width / 0.5)
    for number in range(count):
        with model.pen(at=((number + 0.5) * (width - 0.2) / count - width / 2 + 0.1, 0.82, draw.uniform(-0.1, 0.1))):
            model.box((0, 0.02, 0), (0.26, 0.04, 0.3), IVORY)
            model.lathe((0, 0.04, 0), [(0.02, 0), (0.09, 0.1), (0.03, 0.15)], GEMS[draw.integers(3)], 5, smooth=1)
    return [((0, 1.5, 0), SHINE_LIGHT * 0.6, 0.25)]


def necklaces(model, width, height=2.3, seed=0):
    """Necklaces on small easels in a lit niche. The pen is at the middle of its base, on the wall."""
    draw = np.random.default_rng(seed)
    model.box((0, 0.4, -0.2), (width, 0.8, 0.4), PLUM)
    model.box((0, 0.83, -0.21), (width + 0.06, 0.06, 0.44), ROSE)
    model.box((0, height - 0.05, -0.16), (width, 0.1, 0.32), ROSE)
    model.pane((0, (height + 0.8) / 2, -0.012), (width, height - 0.8), VELVET)
    model.pane((0, height - 0.16, -0.02), (width - 0.1, 0.08), SHINE)
    count = int(width / 0.55)
    for number in range(count):
        with model.pen(at=((number + 0.5) * width / count - width / 2, 0.86, -0.2)):
            model.slab([(-0.06, 0), (0.08, 0), (0.05, 0.52), (0.0, 0.52)], 0.4, IVORY, bevel=0.012)
            with model.pen(turned=turn(x=6.6)):
                model.pane((0, 0.27, -0.064), (0.34, 0.44), JADE.shade(0.6))
                for side in (-1, 1):
                    model.flat([(side * 0.13, 0.45), (side * 0.09, 0.45), (0, 0.2), (0, 0.14)][::-side], ROSE, -0.068)
                with model.pen(at=(0, 0.14, 0)):
                    stone(model, 0.065, GEMS[draw.integers(3)], -0.072)
    return [((x * width, 1.9, -0.8), SHINE_LIGHT * 1.0, 0.3) for x in (-0.25, 0.25)]


def lamp(model, ceiling, drop=0.5, strength=2.0):
    """A flat bowl-shaped ceiling lamp."""
    model.lathe((0, ceiling - drop, 0), [(0.05, -0.1), (0.3, 0), (0.34, 0.08), (0.02, 0.14), (0.02, drop)], [SHINE, ROSE, ROSE, ROSE], 8)
    return [((0, ceiling - drop - 0.35, 0), SHINE_LIGHT * strength, 0.3)]


def sconce(model, height=2.6, strength=0.9):
    """A fan-shaped wall lamp."""
    model.flat([(-0.05, height - 0.3), (-0.22, height + 0.25), (0.22, height + 0.25), (0.05, height - 0.3)], SHINE, -0.07)
    model.box((0, height - 0.2, -0.03), (0.14, 0.3, 0.06), ROSE)
    return [((0, height + 0.2, -0.5), SHINE_LIGHT * strength, 0.2)]


def bush(model, height=1.3, pot=PLUM):
    """A ball-shaped bush in a pot. Players see over a low one and below a high one."""
    draw = np.random.default_rng(int(height * 10))
    model.box((0, 0.28, 0), (0.66, 0.56, 0.66), pot, taper=1.14)
    model.lathe((0, 0.5, 0), [(0.05, 0), (0.04, height - 1.0)], paint("#6f553c"), 4)
    cloud(model, draw, (0, height - 0.36, 0), 0.48, LEAF.shade(1.1))


def hedge(model, seed, width, depth=0.9, height=1.0):
    """A clipped hedge in a low wall: cover that players can see over."""
    draw = np.random.default_rng(seed)
    wall, count = 0.5, round(width / 0.8)
    model.box((0, wall / 2, 0), (width, wall, depth), IVORY, bevel=0.03)
    model.box((0, wall - 0.1, 0), (width + 0.03, 0.07, depth + 0.03), ROSE)
    with model.pen(at=(0, wall + 0.004, 0), turned=turn(x=90)):
        model.pane((0, 0, 0), (width - 0.14, depth - 0.14), SOIL)
    for number in range(count):
        x, high = ((number + 0.5) / count - 0.5) * (width - 0.5), height - 0.1 * (number % 2)
        green = (LEAF.shade(0.96), LEAF.shade(1.12))[number % 2].but(gloss=0)
        cloud(model, draw, (x, wall + 0.06, 0), (0.52, (high - wall) / 0.9, 0.44), green)
        for side in (-1, 1):
            with model.pen(at=(x, wall + 0.24, side * 0.4), turned=turn(y=90 - 90 * side)):
                size = draw.uniform(0.04, 0.07)
                model.flat([(-size, 0), (0, size), (size, 0), (0, -size)], (IVORY, GEMS[2].but(glow=0))[draw.integers(2)])


def awning(model, width, cloth=PLUM.but(gloss=0.05), stripes=1):
    """A striped awning over a window. The pen is on the wall, at its upper edge."""
    half, drop, deep, hem = width / 2, 0.5, 1.0, 0.2
    # The two sides are slightly apart. If they touched, the light baker would see back faces, take the wall for hidden
    # and leave it dark.
    thick = 0.01
    outside, inside = [(0, 1, 2, 3)], [(3, 2, 1, 0)]
    sheet = lambda left, right, y=0.0: [(left, y, -0.02), (right, y, -0.02), (right, y - drop, -deep), (left, y - drop, -deep)]
    border = lambda left, right, z=0.0: [(left, -drop, z - deep), (right, -drop, z - deep), (right, -drop - hem, z - deep), (left, -drop - hem, z - deep)]
    side = lambda x: [(x, 0, -0.02), (x, -drop, -deep), (x, -drop, -0.02)]
    for number in range(stripes):
        left, right = (half * (2 * (number + more) / stripes - 1) for more in (0, 1))
        color = (cloth, IVORY)[number % 2]
        model.surface(sheet(left, right), outside, color, 1, closed=False)
        model.surface(border(left, right), outside, color.shade(0.86), 1, closed=False)
    dim = cloth.shade(0.8)
    model.surface(sheet(-half, half, -thick), inside, dim, 1, closed=False)
    model.surface(border(-half, half, thick), inside, dim, 1, closed=False)
    for x, shift, out, back in ((-half, thick, (0, 1, 2, 2), (1, 0, 2, 2)), (half, -thick, (1, 0, 2, 2), (0, 1, 2, 2))):
        model.surface(side(x), [out], dim, 1, closed=False)
        model.surface(side(x + shift), [back], dim, 1, closed=False)


def show_window(model, width=3.4, seed=0):
    """A shop window with jewellery. The pen is at the foot of the wall."""
    draw = np.random.default_rng(seed)
    model.pane((0, 1.75, -0.02), (width + 0.3, 2.5), ROSE)
    model.pane((0, 1.75, -0.03), (width, 2.2), VELVET.shade(0.8))
    model.pane((0, 2.76, -0.04), (width - 0.1, 0.1), SHINE)
    for number in range(4):
        x = (number - 1.5) * width / 4
        high, wide = 0.7 + 0.24 * (number % 2), width / 4 - 0.2
        model.pane((x, 0.65 + high / 2, -0.04), (wide, high), IVORY.shade(0.72))
        model.pane((x, 0.65 + high, -0.05), (wide + 0.1, 0.07), ROSE)
        with model.pen(at=(x, 0.93 + high, -0.05)):
            stone(model, 0.2, GEMS[draw.integers(3)], 0)


def _step_cut(model, half, paint, z):
    """An octagonal step-cut gem."""
    for step, light in enumerate((0.62, 1.1, 0.84)):
        x, y = half * (0.72 - step * 0.17), half * (1 - step * 0.19)
        cut = half * (0.28 - step * 0.05)
        outline = [(cut - x, -y), (-x, cut - y), (-x, y - cut), (cut - x, y), (x - cut, y), (x, y - cut), (x, cut - y), (x - cut, -y)]
        model.flat(outline, paint.shade(light), z - step * 0.003)


def _arc(model, middle, radius, thick, ends, paint, z, count=10):
    angles = np.radians(np.linspace(*ends, count + 1))
    place = lambda angle, out: (middle[0] + np.cos(angle) * out, middle[1] + np.sin(angle) * out)
    for one, other in zip(angles, angles[1:]):
        model.flat([place(one, radius), place(other, radius), place(other, radius - thick), place(one, radius - thick)], paint, z)


def _ring(model, half, paint, z):
    _arc(model, (0, -half * 0.35), half * 0.66, half * 0.14, (0, 360), GILT, z, 14)
    with model.pen(at=(0, half * 0.55, 0)):
        stone(model, half * 0.46, paint, z - 0.003)


def _drop(model, half, paint, z):
    """A pendant on a chain."""
    _arc(model, (0, half), half * 0.85, half * 0.07, (180, 360), GILT, z)
    with model.pen(at=(0, -half * 0.42, 0)):
        model.flat([(0, half * 0.62), (-half * 0.42, -half * 0.1), (-half * 0.26, -half * 0.46), (half * 0.26, -half * 0.46), (half * 0.42, -half * 0.1)], paint.shade(0.7), z - 0.003)
        model.flat([(0, half * 0.4), (-half * 0.22, -half * 0.1), (0, -half * 0.3), (half * 0.22, -half * 0.1)], paint.shade(1.15), z - 0.006)


def _tiara(model, half, paint, z):
    _arc(model, (0, -half * 1.5), half * 1.5, half * 0.24, (48, 132), GILT, z)
    for x, high in ((-0.76, 0.3), (-0.4, 0.5), (0, 0.8), (0.4, 0.5), (0.76, 0.3)):
        foot = np.sqrt(1.5**2 - x * x) - 1.6
        model.flat([(half * (x - 0.2), half * foot), (half * x, half * (foot + high)), (half * (x + 0.2), half * foot)], GILT, z - 0.003)
        with model.pen(at=(half * x, half * (foot + high), 0)):
            model.flat([(-half * 0.13, 0), (0, half * 0.17), (half * 0.13, 0), (0, -half * 0.17)], paint, z - 0.006)


JEWELS = stone, _ring, _step_cut, _tiara, _drop


def poster(model, width=1.5, height=1.15, color=GEMS[0], number=0):
    """A framed picture of jewellery; origin at its centre on the wall."""
    model.pane((0, 0, -0.02), (width, height), ROSE)
    model.pane((0, 0, -0.03), (width - 0.12, height - 0.12), (IVORY, SAGE)[number % 2])
    JEWELS[number % len(JEWELS)](model, min(width, height) * 0.34, color, -0.04)


def relief(model, width, height):
    """A rose gold relief of a gem on a wall. The pen is at its base."""
    model.pane((0, height / 2, -0.02), (width, height), ROSE)
    model.pane((0, height / 2, -0.025), (width - 0.1, height - 0.1), PLUM.shade(1.12))
    with model.pen(at=(0, height / 2, 0)):
        stone(model, height * 0.26, ROSE, -0.03)
        for side in (-1, 1):
            for number in range(3):
                model.pane((side * width * (0.27 + number * 0.07), 0, -0.03), (0.04, height * (0.5 - number * 0.13)), ROSE)


def stair_sides(model, width, height, length):
    """Continues the hall's wainscot along the stairs of Level.stairs(), with carpet on the steps and a picture on the
    back."""
    rail, deep, rise = 1.04, length / STEPS, height / STEPS
    at = lambda y: y * length / height  # z where the stairs have this height
    out = width / 2 + 0.03
    on_sides(model, out, [(0, 0), (at(rail), rail), (length, rail), (length, 0)], PLUM)
    on_sides(model, out, [(at(rail), rail), (length, height), (length, rail)], IVORY)
    inner = [(at(rail) + 0.9, rail + 0.2), (length - 0.25, height - 0.45), (length - 0.25, rail + 0.2)]
    on_sides(model, out + 0.005, inner, ROSE)
    on_sides(model, out + 0.01, [(at(rail) + 1.12, rail + 0.25), (length - 0.3, height - 0.55), (length - 0.3, rail + 0.25)], SAGE)
    on_sides(model, out + 0.01, [(at(rail - 0.06), rail - 0.06), (at(rail), rail), (length, rail), (length, rail - 0.06)], ROSE)
    on_sides(model, out + 0.01, [(0, 0), (length, height), (length, height - 0.14), (at(0.14), 0)], ROSE)
    for step in range(STEPS):
        near, top = step * deep - 0.045, (step + 1) * rise + 0.006
        model.pane((0, top - rise / 2, near), (width * 0.62, rise), VELVET)
        with model.pen(at=(0, top, near + deep / 2), turned=turn(x=90)):
            model.pane((0, 0, 0), (width * 0.62, deep), VELVET.shade(1.2))
    with model.pen(at=(0, 0, length + 0.01), turned=turn(y=180)):
        model.pane((0, rail / 2, 0), (width, rail), PLUM)
        model.pane((0, rail, -0.01), (width, 0.06), ROSE)
        with model.pen(at=(0, 2.2, 0)):
            poster(model, 1.3, 1.5, GEMS[2].but(glow=0), 4)


def bench(model, width=2.0):
    model.box((0, 0.42, 0), (width, 0.14, 0.6), JADE, bevel=0.03)
    model.box((0, 0.18, 0), (width - 0.3, 0.36, 0.4), ROSE)


def _sill(model, at, width, paint):
    """A window sill without its hidden faces."""
    half, low, high, out = width / 2, -0.05, 0.05, -0.16
    points = [(-half, high, out), (half, high, out), (half, low, out), (-half, low, out), (-half, high, 0), (half, high, 0), (half, low, 0), (-half, low, 0)]
    with model.pen(at=at):
        model.surface(points, [(0, 1, 2, 3), (4, 5, 1, 0), (3, 2, 6, 7)], paint, 1, closed=False)


# Symbols on the neighbours' shop signs: a cup, a boot, a hat, a key.
GOODS = (
    ([(-0.13, 0.1), (0.09, 0.1), (0.05, -0.12), (-0.09, -0.12)], [(0.09, 0.07), (0.17, 0.07), (0.15, -0.05), (0.07, -0.05)], [(-0.18, -0.14), (-0.18, -0.17), (0.14, -0.17), (0.14, -0.14)]),
    ([(-0.12, 0.15), (0.03, 0.15), (0.05, 0.0), (0.2, -0.05), (0.23, -0.14), (-0.13, -0.14)],),
    ([(-0.12, -0.06), (-0.11, 0.14), (0.11, 0.14), (0.12, -0.06)], [(-0.26, -0.07), (-0.2, -0.12), (0.2, -0.12), (0.26, -0.07)]),
    ([(-0.24, 0), (-0.17, 0.1), (-0.08, 0.1), (-0.03, 0), (-0.08, -0.1), (-0.17, -0.1)], [(-0.03, 0.03), (0.24, 0.03), (0.24, -0.03), (-0.03, -0.03)], [(0.15, -0.03), (0.2, -0.03), (0.2, -0.11), (0.15, -0.11)]),
)


# Half profiles of bottles, vases and tins from bottom to top, scaled to 1.
WARES = (
    ((0.7, 0), (0.7, 0.55), (0.25, 0.72), (0.25, 1)),
    ((0.5, 0), (1, 0.45), (0.45, 0.8), (0.7, 1)),
    ((1, 0), (1, 0.6)),
)


def _shop_board(model, at, width, cloth, number):
    """A shop sign over a door, with a symbol."""
    with model.pen(at=at):
        model.pane((0, 0, -0.06), (width, 0.5), IVORY)
        model.pane((0, 0, -0.065), (width - 0.08, 0.42), cloth.shade(0.85))
        for outline in GOODS[number % len(GOODS)]:
            model.flat(outline, IVORY, -0.07)


def _on_show(model, at, width, cloth, seed):
    """Goods in a lit window, above its curtain."""
    draw = np.random.default_rng(seed)
    count = 4
    with model.pen(at=at):
        for number in range(count):
            high, wide = draw.uniform(0.22, 0.44), width / count * draw.uniform(0.22, 0.34)
            color = (PLUM, JADE, cloth, BLIND)[draw.integers(4)].but(gloss=0).shade(draw.uniform(0.65, 0.95))
            outline = WARES[draw.integers(len(WARES))]
            with model.pen(at=((number + 0.5) * width / count - width / 2, 0, 0)):
                model.flat([(side * x * wide, y * high) for side, half in ((-1, outline), (1, outline[::-1])) for x, y in half], color)


def facade(model, width, height, depth, wall, seed=0, floors=3, trim=IVORY):
    """The front of a neighbouring house with shops on the ground floor."""
    draw = np.random.default_rng(seed)
    story = height / floors
    with model.pen(material="Materials/HarborBank/Wall"):
        model.box((0, height / 2, depth / 2), (width, height, depth), wall)
    for y, out in ((story, 0.2), (height - 0.2, 0.35)):
        model.box((0, y, -out / 2), (width, 0.26, out), trim)
    columns = max(round(width / 2.5), 1)
    gap = width / columns
    cloth = (JADE, PLUM.but(gloss=0.05), paint("#8f9a74", 0.05))[seed % 3]
    for column in range(columns):
        x = (column + 0.5) * gap - width / 2
        is_door = column % 3 == seed % 3
        tall = story * (0.72 if is_door else 0.5)
        low = 0.05 if is_door else 0.75
        model.pane((x, low + tall / 2, -0.02), (gap * 0.74, tall + 0.2), trim)
        shade = draw.uniform(0.8, 1.5)
        glass = SHOP_LIGHT if (column + seed) % 2 else PANE.shade(shade)
        model.pane((x, low + tall / 2, -0.04), (gap * 0.62, tall), cloth if is_door else glass)
        if is_door:
            model.pane((x, low + tall / 2, -0.05), (0.03, tall), INK)
            for side in (-1, 1):
                for y, part in ((0.25, 0.34), (0.7, 0.44)):  # two panels per leaf
                    model.pane((x + side * gap * 0.155, low + tall * y, -0.05), (gap * 0.22, tall * part), cloth.shade(0.8))
                model.pane((x + side * 0.09, low + tall * 0.46, -0.06), (0.04, 0.16), IVORY)
            _shop_board(model, (x, (low + tall + story) / 2 - 0.02, 0), gap * 0.76, cloth, column + seed)
        else:
            model.pane((x, 0.24, -0.015), (gap, 0.48), trim.shade(0.72))  # a stone plinth between the doors
            model.pane((x, low - 0.09, -0.06), (gap * 0.8, 0.1), trim.shade(0.85))
            for side in (-1, 1):
                model.pane((x + side * gap * 0.155, low + tall / 2, -0.05), (0.05, tall), trim)
            model.pane((x, low + tall * 0.76, -0.05), (gap * 0.62, 0.05), trim)
            # A curtain in the lower part.
            model.pane((x, low + tall * 0.2, -0.045), (gap * 0.62, tall * 0.4), cloth.shade(0.9))
            if glass is SHOP_LIGHT:
                _on_show(model, (x, low + tall * 0.4, -0.042), gap * 0.56, cloth, seed * 31 + column)
            with model.pen(at=(x, low + tall + 0.3, 0)):
                awning(model, gap * 0.84, cloth)
        for floor in range(1, floors):
            y = (floor + 0.52) * story
            model.pane((x, y + 0.03, -0.015), (gap * 0.84, story * 0.62), cloth)  # shutters
            model.pane((x, y, -0.025), (gap * 0.5, story * 0.66), trim)
            model.pane((x, y + 0.03, -0.04), (gap * 0.38, story * 0.56), PANE.shade(draw.uniform(0.8, 1.6)))
            if (column * 5 + floor * 3 + seed) % 4 == 0:
                model.pane((x, y + 0.03 + story * 0.17, -0.045), (gap * 0.38, story * 0.22), BLIND)
            model.pane((x, y + 0.03, -0.05), (0.05, story * 0.56), trim)
            model.pane((x, y + story * 0.1, -0.05), (gap * 0.38, 0.05), trim)
            _sill(model, (x, y - story * 0.34, 0), gap * 0.56, trim)
