"""Props of a 1930s bank: columns, lamps, counters, plants and its vault.

The functions draw at the pen: origin at the centre on the floor, front towards -z. Those that give light also return
their lamps, relative to the pen.
"""
import numpy as np

from kit import *

CUSHION = paint("#a8683a", 0.4)
PANEL = paint("#85552f", 0.45)
IRON = paint("#5c6670", 0.6, 1)
ROPE = paint("#7c2f3a", 0.15)
BANKNOTE = paint("#7fae7a")
PRICE = paint("#efe4c8", 0.2)
GREEN_GLASS = paint("#1d5a40", 0.7, glow=0.03)
EXIT_SIGN = paint("#8fe36b", glow=0.4)
GOLDEN_ANGLE = 137.5

LAMP_COLOR = vec(1.0, 0.8, 0.55)


FLUTES = 24  # edges; every second one is recessed


def column(model, height=6.0):
    """A fluted column with a marble base and a brass collar."""
    model.box((0, 0.11, 0), (0.96, 0.22, 0.96), INK)
    foot = [(0.43, 0.22), (0.43, 0.3), (0.38, 0.34), (0.37, 1.2), (0.4, 1.2), (0.4, 1.28), (0.35, 1.28)]
    model.lathe((0, 0, 0), foot, [BRASS, BRASS, MARBLE, BRASS, BRASS, BRASS], sides=10, smooth=38)
    low, high = 1.28, height - 0.82
    angle = np.arange(FLUTES) / FLUTES * 2 * np.pi
    groove = np.where(np.arange(FLUTES) % 2, 1.0, 0.92)
    ring = lambda radius, y: np.c_[radius * groove * np.cos(angle), np.full(FLUTES, y), radius * groove * np.sin(angle)]
    model.loft([ring(0.35, low), ring(0.315, high)], STONE, smooth=1, is_open=True)
    top = [(0.36, high), (0.36, high + 0.08), (0.33, high + 0.1), (0.38, high + 0.26), (0.5, high + 0.4), (0.5, high + 0.46)]
    model.lathe((0, 0, 0), top, [BRASS, BRASS, BRASS, BRASS, STONE], sides=10, smooth=38)
    model.box((0, height - 0.18, 0), (1.06, 0.36, 1.06), STONE)


def post(model, height, paint, foot):
    """A plain round column."""
    model.lathe((0, 0, 0), [(0.2, 0), (0.2, 0.9), (0.14, 0.96), (0.14, height - 0.2), (0.22, height)], [foot, foot, paint, paint], sides=8)


def chandelier(model, ceiling, drop=1.9, strength=1.0):
    """Three glass rings in brass on a rod."""
    bottom = ceiling - drop
    profile, paints = [(0.03, -0.14)], []
    for radius, low, high in ((0.24, 0, 0.17), (0.48, 0.17, 0.35), (0.74, 0.35, 0.52)):
        profile += [(radius - 0.05, low), (radius, low + 0.02), (radius, high)]
        paints += [BRASS, BRASS, LAMPLIGHT]
    profile += [(0.79, 0.52), (0.79, 0.58), (0.1, 0.64), (0.025, 0.7), (0.025, drop)]
    paints += [BRASS] * 5
    model.lathe((0, bottom, 0), profile, paints, sides=10)
    for angle in range(0, 360, 45):
        with model.pen(turned=turn(y=angle)):
            model.box((0, bottom + 0.44, 0.745), (0.03, 0.18, 0.03), BRASS)
    return [((0, bottom - 0.5, 0), LAMP_COLOR * 2.2 * strength, 0.5), ((0, bottom + 0.9, 0), LAMP_COLOR * 0.6, 0.4)]


def wall_lamp(model, height=2.75, strength=0.8):
    """A wall lamp with a shell-shaped shade."""
    model.box((0, height - 0.1, 0.04), (0.12, 0.34, 0.05), BRASS, bevel=0.01)
    model.lathe((0, height, -0.12), [(0.02, -0.1), (0.07, 0), (0.1, 0.06), (0.17, 0.46)], [BRASS, BRASS, LAMPLIGHT], sides=8)
    return [((0, height + 0.6, -0.45), LAMP_COLOR * strength, 0.15)]


def desk_lamp(model, height, trim=BRASS, shade=GREEN_GLASS):
    """A desk lamp with a trough-shaped glass shade."""
    model.lathe((0, height, 0), [(0.09, 0), (0.085, 0.018), (0.03, 0.03), (0.011, 0.05), (0.011, 0.33)], trim, sides=8)
    trough = [(-0.085, 0.3), (-0.08, 0.345), (-0.045, 0.385), (0.045, 0.385), (0.08, 0.345), (0.085, 0.3)]
    with model.pen(at=(0, height, -0.03)):
        model.slab(trough, 0.32, shade, bevel=0.012, edge=trim)
        model.box((0, 0.3, 0), (0.27, 0.012, 0.12), LAMPLIGHT)
        model.box((0, 0.395, 0), (0.03, 0.03, 0.03), trim)
    return [((0, height + 0.2, 0), LAMP_COLOR * 0.25, 0.05)]


def plant(model, seed, leaves=11):
    """A plant low enough to see over from close up."""
    draw = np.random.default_rng(seed)
    model.lathe(
        (0, 0, 0),
        [(0.2, 0), (0.33, 0.55), (0.36, 0.55), (0.36, 0.62), (0.29, 0.62), (0.29, 0.55)],
        [INK, BRASS, BRASS, BRASS, INK],
        sides=12,
    )
    for leaf in range(leaves):
        reach, height = draw.uniform(0.2, 0.55), draw.uniform(0.5, 0.85)
        arc = [
            (0, 0, 0),
            (0, height * 0.55, reach * 0.2),
            (0, height * 0.9, reach * 0.55),
            (0, height, reach * 0.9),
            (0, height * 0.88, reach * 1.25),
        ]
        with model.pen(at=(0, 0.55, 0), turned=turn(y=leaf * GOLDEN_ANGLE)):
            model.tube(
                arc,
                [(0.012, 0.01), (0.03, 0.01), (0.14, 0.012), (0.12, 0.012), (0.005, 0.004)],
                LEAF if leaf % 2 else LIGHT_LEAF,
                sides=3,
            )


def bench(model, width=2.0):
    model.box((0, 0.43, 0), (width, 0.13, 0.62), CUSHION, bevel=0.045)
    model.box((0, 0.73, 0.28), (width, 0.5, 0.13), CUSHION, bevel=0.045)
    model.box((0, 0.33, 0), (width - 0.1, 0.07, 0.5), WALNUT)
    for side in (-1, 1):
        model.box((side * (width / 2 - 0.14), 0.15, 0), (0.07, 0.3, 0.54), INK, bevel=0.012)


def till(model):
    """A brass cash register for a counter. Keys and drawer face the teller (-z)."""
    model.box((0, 0.05, 0), (0.4, 0.1, 0.38), WALNUT)
    model.slab([(-0.17, 0.1), (0.16, 0.1), (0.16, 0.36), (0.06, 0.4), (-0.02, 0.36), (-0.17, 0.2)], 0.36, BRASS, bevel=0.012)
    model.box((0, 0.44, 0.08), (0.3, 0.1, 0.1), BRASS)
    for side in (-1, 1):  # price display on both sides
        with model.pen(at=(0, 0.44, 0.08), turned=turn(y=90 - side * 90)):
            model.pane((0, 0, -0.054), (0.24, 0.06), PRICE)
    with model.pen(at=(0, 0.28, -0.1), turned=turn(x=43)):
        for x in (-0.1, -0.035, 0.035, 0.1):
            for y in (-0.05, 0.02):
                model.pane((x, y, -0.016), (0.035, 0.035), PRICE)


def counter(model, width=3.3):
    """Three tellers' windows behind brass bars."""
    model.box((0, 0.55, 0), (width, 1.1, 0.7), WALNUT)
    model.box((0, 1.13, 0), (width + 0.1, 0.07, 0.95), MARBLE, bevel=0.02)
    model.box((0, 0.07, 0), (width + 0.02, 0.14, 0.76), INK)
    place = width / 3
    for x in (-place, 0, place):
        model.box((x, 0.62, -0.36), (0.85, 0.7, 0.05), PANEL, bevel=0.02)
        with model.pen(at=(x, 1.165, 0.18), turned=turn(y=180)):
            till(model)
    for x in np.arange(-width / 2 + 0.05, width / 2, 0.16):
        if abs(abs(x) - place / 2 * 1.5) > 0.3:
            model.box((x, 1.75, -0.1), (0.022, 1.2, 0.022), BRASS)
    model.box((0, 2.4, -0.1), (width + 0.1, 0.14, 0.14), WALNUT, bevel=0.015)
    model.box((0, 2.31, -0.1), (width + 0.1, 0.04, 0.18), BRASS)
    return [((0, 2.3, 1.0), LAMP_COLOR * 1.2, 0.3)]


def desk(model):
    model.box((0, 0.48, 0), (1.7, 0.96, 0.6), WALNUT, bevel=0.02)
    model.box((0, 1, 0), (2, 0.08, 0.9), MARBLE, bevel=0.025)
    model.box((0, 0.06, 0), (1.78, 0.12, 0.68), INK)
    for x in (-0.42, 0.42):
        model.box((x, 0.54, -0.3), (0.68, 0.62, 0.05), PANEL, bevel=0.02)
        model.box((x, 0.54, 0.3), (0.68, 0.62, 0.05), PANEL, bevel=0.02)
    for x in (-0.85, 0.85):
        model.box((x, 0.54, 0), (0.05, 0.62, 0.42), PANEL)
    with model.pen(at=(0.6, 0, 0.1)):
        return desk_lamp(model, 1.04)


def switchboard(model, width=1.7):
    """A telephone switchboard for the building's alarms: lamps above rows of jacks, cords, and a writing surface."""
    model.box((0, 0.38, 0.06), (width, 0.76, 0.44), WALNUT)
    model.box((0, 0.05, 0.05), (width + 0.04, 0.1, 0.5), INK)
    model.box((0, 0.79, -0.06), (width + 0.08, 0.06, 0.76), WALNUT, bevel=0.015)
    model.box((0, 1.36, 0.16), (width, 1.1, 0.24), WALNUT)
    model.box((0, 1.94, 0.13), (width + 0.1, 0.08, 0.34), PANEL, bevel=0.015)
    model.pane((0, 1.37, 0.035), (width - 0.14, 0.94), BRASS)
    model.pane((0, 1.37, 0.03), (width - 0.18, 0.9), INK)
    places = np.linspace(-0.5, 0.5, 9) * (width - 0.4)
    for row, height in enumerate((1.7, 1.5, 1.3)):
        for number, x in enumerate(places):
            is_lit = (number * 5 + row * 3) % 7 == 0
            model.pane((x, height, 0.025), (0.07, 0.05), EXIT_SIGN if is_lit else PRICE.shade(0.55))
            model.pane((x, height - 0.075, 0.025), (0.03, 0.03), BRASS)
    for begin, end, height in ((1, 3, 1.425), (4, 5, 1.225), (6, 8, 1.625)):
        path = [(places[begin], height, 0.02), (places[begin] * 0.7 + places[end] * 0.3, height - 0.3, -0.08), (places[end], 0.83, -0.1)]
        model.tube(path, [0.014] * 3, ROPE, sides=4)
    for x in places:
        model.box((x, 0.86, -0.2), (0.03, 0.08, 0.03), BRASS)


def house_plan(model, walls, width=1.8, height=1.4):
    """A framed floor plan of the building; origin at its centre on the wall. walls: ((x, z), (x, z)) in metres,
    parallel to an axis."""
    model.box((0, 0, 0), (width, height, 0.06), WALNUT, bevel=0.015)
    model.pane((0, 0, -0.034), (width - 0.12, height - 0.12), PRICE)
    low, high = vec(walls).min((0, 1)), vec(walls).max((0, 1))
    scale = min((vec(width, height) - 0.3) / (high - low))
    for begin, end in walls:
        middle = ((vec(begin) + end) / 2 - (low + high) / 2) * scale
        model.pane((*middle, -0.037), np.abs(vec(end) - begin) * scale + 0.018, MARBLE.but(gloss=0.1))


def kitchenette(model, width=2.6):
    """A stove and a sink in a row of cupboards, with cups on a shelf. For a place at a wall."""
    white, tiles = paint("#ece6d6", 0.5), paint("#7f9f90", 0.6)
    stove, left = 0.8, width / 2 - 0.8
    model.pane((0, 1.2, 0.28), (width, 0.62), tiles)
    model.box((-stove / 2, 0.45, 0), (width - stove, 0.9, 0.56), WALNUT)
    model.box((-stove / 2, 0.92, -0.01), (width - stove, 0.05, 0.6), white, bevel=0.012)
    count = max(round((width - stove) / 0.6), 1)
    for number in range(count):
        x = left - (number + 0.5) * (width - stove) / count
        model.pane((x, 0.48, -0.284), ((width - stove) / count - 0.08, 0.66), PANEL)
        model.box((x + 0.16, 0.7, -0.3), (0.03, 0.1, 0.03), BRASS)
    sink = -width * 0.2
    with model.pen(at=(sink, 0.949, -0.02), turned=turn(x=90)):
        model.pane((0, 0, 0), (0.56, 0.36), CHROME)
    model.tube([(sink, 0.94, 0.2), (sink, 1.2, 0.2), (sink, 1.2, 0.04)], [0.016] * 3, BRASS, sides=5)
    middle = width / 2 - stove / 2
    model.box((middle, 0.48, 0), (stove - 0.04, 0.8, 0.56), white, bevel=0.03)
    model.box((middle, 0.91, 0), (stove, 0.06, 0.6), INK, bevel=0.012)
    model.pane((middle, 0.42, -0.284), (0.5, 0.36), INK)
    model.box((middle, 0.66, -0.31), (0.5, 0.03, 0.03), BRASS)
    model.lathe((middle - 0.16, 0.94, 0.06), [(0.1, 0), (0.12, 0.04), (0.07, 0.16), (0.02, 0.2)], tiles, sides=8)
    model.tube([(middle + 0.2, 0.94, 0.18), (middle + 0.2, 2.3, 0.18), (middle + 0.2, 2.3, 0.3)], [0.06] * 3, INK, sides=6)
    model.box((-stove / 2, 1.66, 0.225), (width - stove, 0.04, 0.25), WALNUT)
    for number in range(6):
        color = (white, tiles, BRASS)[number % 3]
        model.lathe((left - 0.2 - number * 0.24, 1.68, 0.18), [(0.035, 0), (0.045, 0.1)], color, sides=6)


def rope_posts(model, count, gap=1.8):
    """Rope barriers, starting at the pen and leading forward."""
    for number in range(count):
        z = number * gap
        model.lathe((0, 0, z), [(0.17, 0), (0.16, 0.03), (0.025, 0.06), (0.025, 0.9), (0.05, 0.94), (0.02, 1)], BRASS, sides=7)
        if number < count - 1:
            share = np.linspace(0, 1, 7)
            model.tube(np.c_[share * 0, 0.88 - 0.28 * np.sin(share * np.pi), z + gap * share], [0.022] * 7, ROPE, sides=4)


def picture(model, width=2.2, height=2.3):
    """A framed picture of a growing chart of coins."""
    model.box((0, 0, 0), (width, height, 0.08), WALNUT, bevel=0.02)
    model.box((0, 0, -0.03), (width - 0.24, height - 0.24, 0.06), SAGE)
    for bar in range(-3, 4):
        tall = height * 0.65 - abs(bar) * 0.34
        model.box((bar * 0.24, -height * 0.36 + tall / 2, -0.07), (0.14, tall, 0.05), BRASS)


def banknotes(model, count, spread, seed):
    """Banknotes scattered flat on the floor."""
    draw = np.random.default_rng(seed)
    note = [(-0.1, 0, -0.045), (-0.1, 0, 0.045), (0.1, 0, 0.045), (0.1, 0, -0.045)]
    for number in range(count):
        x, z = draw.normal(0, 1, 2) * spread
        with model.pen(at=(x, 0.004 + number * 1e-4, z), turned=turn(y=draw.uniform(0, 180))):
            model.surface(note, [(0, 1, 2, 3)], BANKNOTE, closed=False)


def vault(model):
    """The hall's landmark: a round steel door in a brass sunburst, 7.4 m wide and 5.7 m high."""
    for level, (width, height, material) in enumerate(((7.4, 4.7, STONE), (6.4, 5.2, MARBLE), (5, 5.7, MARBLE))):
        model.box((0, height / 2, -level * 0.12), (width, height, 0.4), material, bevel=0.03)
        if level:
            model.box((0, height + 0.02, -level * 0.12), (width + 0.06, 0.06, 0.46), BRASS, bevel=0.01)
    front, middle = -0.46, 2.0
    for angle in range(-105, 106, 15):
        long = 2.45 + (angle % 30 == 0) * 0.75 * max(0.0, 1 - abs(angle) / 70)
        ray = [
            vec([(-half, y, -0.02), (half, y, -0.02), (half, y, 0.02), (-half, y, 0.02)])
            for half, y in ((0.03, 1.9), (0.09, long))
        ]
        with model.pen(at=(0, middle, front), turned=turn(z=angle)):
            model.loft(ray, BRASS)
    with model.pen(at=(0, middle, front + 0.02), turned=turn(y=180)):
        _vault_door(model)
    return [((side * 2, 4.2, -2.3), LAMP_COLOR * 3, 0.4) for side in (-1, 1)]


def _vault_door(model):
    door = [
        (1.85, 0),
        (1.85, 0.14),
        (1.78, 0.2),
        (1.6, 0.2),
        (1.58, 0.1),
        (1.5, 0.1),
        (1.46, 0.36),
        (1.38, 0.42),
        (1.05, 0.42),
        (1, 0.36),
        (0.4, 0.36),
        (0.32, 0.5),
        (0.12, 0.52),
        (0.12, 0.72),
    ]
    paints = [BRASS] * 4 + [INK] + [CHROME] * 3 + [BRASS, IRON] + [BRASS] * 3
    model.lathe((0, 0, 0), door, paints, sides=32, axis="z")
    for angle in range(0, 360, 30):
        with model.pen(turned=turn(z=angle)):
            model.box((0, 1.4, 0.45), (0.15, 0.62, 0.12), CHROME, bevel=0.03)
            model.lathe((0, 1.69, 0.17), [(0.05, 0), (0.05, 0.05), (0.03, 0.07)], CHROME, sides=6, axis="z")
            if angle % 60 == 0:
                model.box((0, 0.42, 0.66), (0.05, 0.7, 0.05), BRASS)
                model.lathe((0, 0.74, 0.66), [(0.03, 0), (0.06, 0.05), (0.04, 0.16)], BRASS, sides=8)


# The round doorway of a vault, cut off by the floor. Its door is an object of the match (Models/Heist/VaultDoor).
VAULT_RADIUS, VAULT_MIDDLE = 1.6, 1.25


def vault_gate(model, plate, ring, width=4.4, height=3.3, depth=0.3):
    """A plate with a round doorway in a metal ring. Its back is at the pen."""
    low = -np.arcsin(VAULT_MIDDLE / VAULT_RADIUS)
    corner = np.arctan2((height - VAULT_MIDDLE, -VAULT_MIDDLE), width / 2)
    angles = np.sort(np.r_[np.linspace(low, np.pi - low, 25), corner, np.pi - corner])
    ways = np.c_[np.cos(angles), np.sin(angles)]
    inner = ways * VAULT_RADIUS + (0, VAULT_MIDDLE)
    room = np.where(ways > 0, (width / 2, height - VAULT_MIDDLE), (-width / 2, -VAULT_MIDDLE))
    with np.errstate(divide="ignore"):
        reach = np.min(np.where(np.abs(ways) > 1e-6, room / ways, np.inf), 1)
    outer = ways * reach[:, None] + (0, VAULT_MIDDLE)
    count = len(ways)
    points = np.concatenate([np.c_[inner, np.full(count, -depth)], np.c_[outer, np.full(count, -depth)], np.c_[inner, np.zeros(count)], np.c_[outer, np.zeros(count)]])
    faces = [[i, i + 1, count + i + 1, count + i] for i in range(count - 1)]
    # Visible from inside the vault.
    back = [[2 * count + i, 3 * count + i, 3 * count + i + 1, 2 * count + i + 1] for i in range(count - 1)]
    lining = [[2 * count + i, 2 * count + i + 1, i + 1, i] for i in range(count - 1)]
    model.surface(points, [*faces, *back], plate, 1, closed=False)
    model.surface(points, lining, ring, 30, closed=False)
    for side in (-1, 1):
        model.box((side * (width / 2 - 0.01), height / 2, -depth / 2), (0.02, height, depth), plate)
    model.box((0, height - 0.01, -depth / 2), (width, 0.02, depth), plate)
    bands = ((VAULT_RADIUS, 0.0), (VAULT_RADIUS, -0.1), (VAULT_RADIUS + 0.05, -0.13), (VAULT_RADIUS + 0.26, -0.13), (VAULT_RADIUS + 0.3, -0.08), (VAULT_RADIUS + 0.3, 0.0))
    rim = np.concatenate([np.c_[ways * radius + (0, VAULT_MIDDLE), np.full(count, z - depth)] for radius, z in bands])
    rim[:, 1] = np.maximum(rim[:, 1], 0)
    faces = [[band * count + i, band * count + i + 1, (band + 1) * count + i + 1, (band + 1) * count + i] for band in range(5) for i in range(count - 1)]
    model.surface(rim, faces, ring, 40, closed=False)
    for angle in np.linspace(low, np.pi - low, 13)[1:-1]:
        x, y = np.cos(angle) * (VAULT_RADIUS + 0.155), np.sin(angle) * (VAULT_RADIUS + 0.155) + VAULT_MIDDLE
        model.lathe((x, y, -depth - 0.13), [(0.045, 0), (0.045, -0.03), (0.02, -0.045)], CHROME, sides=6, axis="z")


def sun_vault(model):
    """The landmark of the harbour bank: the vault's gate in a brass sunburst on marble, 7.4 m wide and 5.7 m high."""
    for level, (width, height, material) in enumerate(((7.4, 4.7, MARBLE.shade(0.8)), (6.4, 5.2, MARBLE), (5.2, 5.7, MARBLE))):
        front, half = -0.2 - level * 0.12, 2.2
        for side in (-1, 1):
            model.box((side * (width / 2 + half) / 2, height / 2, front / 2), (width / 2 - half, height, -front), material, bevel=0.02)
        model.box((0, (height + 3.3) / 2, front / 2), (2 * half, height - 3.3, -front), material)
        model.box((0, height + 0.03, front / 2), (width + 0.06, 0.06, 0.06 - front), BRASS, bevel=0.01)
    vault_gate(model, MARBLE, BRASS, 4.4, 3.3, 0.44)
    for angle in range(-90, 91, 15):
        long = 2.75 + (angle % 30 == 0) * 0.6 * max(0.0, 1 - abs(angle) / 75)
        ray = [vec([(-half, y, -0.02), (half, y, -0.02), (half, y, 0.02), (-half, y, 0.02)]) for half, y in ((0.03, 2.05), (0.1, long))]
        with model.pen(at=(0, VAULT_MIDDLE, -0.47), turned=turn(z=angle)):
            model.loft(ray, BRASS)
    return [((side * 2, 4.2, -2.3), LAMP_COLOR * 2.4, 0.4) for side in (-1, 1)]


def side_door(model):
    model.box((0, 1.35, 0), (1.6, 2.7, 0.2), STONE, bevel=0.03)
    model.box((0, 1.25, -0.08), (1.25, 2.5, 0.12), WALNUT, bevel=0.02)
    model.box((0, 1.8, -0.14), (0.7, 0.8, 0.03), paint("#ffe6b8", glow=0.15))
    model.box((0, 0.7, -0.14), (0.85, 0.7, 0.03), PANEL, bevel=0.012)
    model.lathe((0.5, 1.1, -0.2), [(0.02, 0), (0.04, 0.02), (0.02, 0.06)], BRASS, sides=8, axis="z")
    model.box((0, 2.9, 0), (0.5, 0.18, 0.1), EXIT_SIGN)


def window(model, width=2.5, low=1.42, high=5.5):
    """Iron bars and a stone sill for a window in a wall."""
    for x in np.linspace(-width / 2 + 0.6, width / 2 - 0.6, 3):
        model.box((x, (low + high) / 2, 0), (0.06, high - low, 0.08), INK)
    for y in (2.4, 3.5, 4.6):
        model.box((0, y, 0), (width, 0.06, 0.07), INK)
    model.box((0, low, -0.2), (width + 0.2, 0.08, 0.5), STONE, bevel=0.015)
