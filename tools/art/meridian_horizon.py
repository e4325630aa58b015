"""Inaccessible surroundings of MeridianBank: offices, streets and clouds."""
import numpy as np

import streets
from kit import *
from modern import BLIND, COPPER, GLASS, LEAVES, OAK, SLATE, WHITE, planter

EDGE = 32  # metres from the map's centre to its boundary
ROAD, SLABS, PAVING = "Materials/Ground/Asphalt", "Materials/Ground/Slabs", "Materials/Ground/Paving"
CLOUDS = ((98, 40, 110), (140, 34, 80), (172, 44, 100), (240, 36, 90), (274, 30, 104))


def surroundings(level):
    put = lambda *what, **how: level.put("Horizon", *what, **how)
    walls = [paint(color, 0.15) for color in ("#e4e0d6", "#b9b4aa", "#8b6f5c", "#d4d0c6", "#aca79c")]
    number = 0
    for side in (-1, 1):
        for z, wide in ((-7, 11), (5, 12), (17, 11), (29, 12)):
            level.house(tower, (side * 32.3, 0, z), side * 90, out=0.3, width=wide, height=13 + (number * 7) % 9, wall=walls[number % 5], seed=number, texels=4, is_near=True)
            number += 1
        for x in (40, 54, 69):
            put(tower, (side * x, 0, -12), width=12, height=16 + (number * 5) % 12, wall=walls[number % 5], seed=number)
            number += 1
        # Closes the view along the street.
        put(tower, (side * 88, 0, -20), side * 90, width=34, height=15, wall=walls[number % 5], seed=number, floors=4)
        for z in (-25.2, -27, -28.8):
            put(streets.barrier, (side * 32.6, 0, z), 90, shield=0.95, surface="Concrete", texels=6)
        for z in (-22.1, -18.25, -14.4):  # close the plaza
            put(planter, (side * 32.8, 0, z), 90, shield=0.8, surface="Concrete", texels=6, seed=int(-z), width=3.5, depth=1.3, height=0.8, every=0.3, wall=WHITE.shade(0.9))
        ends = sorted((side * EDGE, side * 90))
        level.ground("Horizon", (ends[0], -30), (ends[1], -24), paint("#6a665f", 0.15), ROAD)
        level.ground("Horizon", (ends[0], -24), (ends[1], -12), paint("#a5a198", 0.3), SLABS)
    for x in range(-64, 65, 16):
        level.house(tower, (x, 0, -34), 180, out=0.3, width=13.5, height=6.4 + (number * 3) % 4, floors=2, wall=walls[number % 5], seed=number, texels=4 if abs(x) < 40 else 1)
        number += 1
    for x in (-24.75, -8.25, 8.25, 24.75):  # the pillars at their corners touch, or black gaps would be between them
        level.house(tower, (x, 0, 30.3), out=0.3, width=16, height=12 + (number * 5) % 8, wall=walls[number % 5], seed=number, texels=4, is_near=True)
        number += 1
    streets.closed_kerb(level, EDGE + 0.5, -30.2, 4, SLATE)
    streets.clouds(level, paint("#ffffff", glow=0.18), paint("#e2e2de", glow=0.15), CLOUDS)
    level.ground("Horizon", (-90, -64), (90, -30), paint("#b8b3a9", 0.2), PAVING)  # also visible between the houses


def tower(model, width, height, wall, seed=0, floors=5, depth=8.0, is_near=False):
    """An inaccessible office building of glass and bands, with its front at the pen. is_near adds details at street
    level."""
    draw = np.random.default_rng(seed)
    glass = GLASS[seed % 2]
    for side in (-1, 1):  # the front consists of panes, and the back is never visible
        with model.pen(at=(side * width / 2, height / 2, depth / 2), turned=turn(y=-90 * side)):
            model.pane((0, 0, 0), (depth, height), glass)
    with model.pen(at=(0, height, depth / 2), turned=turn(x=90)):
        model.pane((0, 0, 0), (width, depth), wall)
    story = height / floors
    for floor in range(floors + 1):
        _band(model, floor * story + 0.16, (width + 0.2, 0.56 if floor else 0.4, depth + 0.2), wall)
    columns = max(int(width / 1.7), 2)
    gap = width / columns
    for column in range(columns + 1):
        wide = 0.5 if column in (0, columns) else 0.14
        model.box((column * gap - width / 2, height / 2, -0.09), (wide, height, 0.2), wall if wide > 0.3 else SLATE)
    for floor in range(1 if is_near else 0, floors):
        for column in range(columns):
            # Each pane starts below the top of the band in front of it. Otherwise players standing below would see the
            # sky past the band's edge.
            low, high = floor * story - 0.14 if floor else 0.3, (floor + 1) * story + (-0.14 if floor + 1 < floors else 0.36)
            with model.pen(at=((column + 0.5) * gap - width / 2, low, -0.01)):
                _pane(model, draw, gap - 0.1, high - low, glass)
    if is_near:
        _street_level(model, draw, width, story, max(columns // 2, 1), wall, seed)
    model.box((0, height + 0.9, depth * 0.55), (width * 0.4, 1.4, depth * 0.4), SLATE)


def _band(model, y, size, paint):
    """A band around a building whose front is at the pen. Has no top: that would be hidden in the building and fill the
    lightmap."""
    width, height, depth = size
    ring = vec([(-width / 2, 0, -0.2), (width / 2, 0, -0.2), (width / 2, 0, depth - 0.2), (-width / 2, 0, depth - 0.2)])
    model.loft([ring + (0, y - height / 2, 0), ring + (0, y + height / 2, 0)], paint, 1, is_open=True)


def _pane(model, draw, width, height, glass):
    """A pane whose upper part has a blind or reflects the sky. The pen is at the middle of its lower edge."""
    kind = draw.uniform()
    tall = (0.3, 0.66)[int(kind * 100) % 2] * height if kind < 0.6 else 0
    model.pane((0, (height - tall) / 2, -0.01), (width, height - tall), glass)
    if tall:
        model.pane((0, height - tall / 2, -0.01), (width, tall), BLIND if kind < 0.2 else glass.shade(1.25))


POTS = (COPPER.but(metal=0, gloss=0.2), WHITE.shade(0.9), SLATE.shade(1.3))


def _pot(model, draw):
    up = draw.uniform(0.3, 0.44)
    model.flat([(-0.07, 0), (-0.1, 0.17), (0.1, 0.17), (0.07, 0)], POTS[draw.integers(3)])
    for lean in (-0.13, 0.12):
        model.flat([(0, 0.17), (lean - 0.06, 0.17 + up * 0.6), (lean * 1.2, 0.17 + up), (lean + 0.06, 0.17 + up * 0.5)], LEAVES[draw.integers(3)])


def _books(model, draw):
    for x in (-0.18, -0.06, 0.06, 0.18):
        tall = draw.uniform(0.26, 0.4)
        model.pane((x, tall / 2, 0), (0.1, tall), SPINES[draw.integers(5)])


def _loaves(model, draw):
    wide, tall, crust = draw.uniform(0.18, 0.25), draw.uniform(0.14, 0.24), CRUSTS[draw.integers(3)]
    model.flat([(-wide, 0), (-wide, tall * 0.6), (-wide * 0.6, tall), (wide * 0.6, tall), (wide, tall * 0.6), (wide, 0)], crust)
    for x in (-0.4, 0.1):
        model.flat([(x * wide, tall * 0.5), (x * wide + 0.06, tall * 0.9), (x * wide + 0.09, tall * 0.9), (x * wide + 0.03, tall * 0.5)], crust.shade(1.3), -0.004)


def _shirt(model, draw):
    cloth = CLOTHS[draw.integers(4)]
    model.flat([(-0.13, 0.02), (-0.13, 0.36), (-0.24, 0.28), (-0.28, 0.38), (-0.1, 0.5), (0.1, 0.5), (0.28, 0.38), (0.24, 0.28), (0.13, 0.36), (0.13, 0.02)], cloth)
    model.flat([(-0.06, 0.5), (0, 0.4), (0.06, 0.5)], cloth.shade(0.6), -0.004)


SPINES = tuple(paint(color, 0.1) for color in ("#b0714a", "#e4e0d2", "#6f8f7c", "#c9a86a", "#4d5258"))
CRUSTS = tuple(paint(color, 0.1) for color in ("#b98a52", "#c99c62", "#9a6c40"))
CLOTHS = tuple(paint(color, 0.05) for color in ("#e4e0d2", "#7f9a8c", "#c08a62", "#8d8577"))
# Goods of each shop, the wall behind them, and the colour of its sign.
SHOPS = (
    (_pot, paint("#a8977a", 0.5), SLATE),
    (_books, paint("#8f8472", 0.5), paint("#6f8f7c", 0.2)),
    (_loaves, paint("#c2b394", 0.5), paint("#7d5a44", 0.2)),
    (_shirt, paint("#98a08f", 0.5), paint("#d9d4c8", 0.2)),
)


def _shop_window(model, draw, width, low, high, shop):
    """Goods on two shelves, under a sign."""
    goods, back, sign = SHOPS[shop % len(SHOPS)]
    middle, tall = (low + high) / 2, high - low
    model.pane((0, middle, -0.014), (width, tall), back)
    model.pane((0, high - 0.14, -0.018), (width, 0.28), sign)
    model.pane((0, high - 0.14, -0.024), (width * 0.5, 0.08), SLATE if sign.red > 0.6 else WHITE)
    for board in (low + 0.06, low + tall * 0.45):
        model.pane((0, board, -0.018), (width, 0.05), OAK)
        count = max(int(width / 0.6), 1)
        for number in range(count):
            with model.pen(at=((number + 0.5) * width / count - width / 2, board + 0.025, -0.022)):
                goods(model, draw)
    for x in (-1, 1):
        model.pane((x * width / 6, middle, -0.026), (0.05, tall), SLATE)


def _street_level(model, draw, width, story, bays, wall, shop):
    """Gates, doors and shop windows below the lowest band."""
    gap, tall = (width - 0.5) / bays, story - 0.12
    model.box((0, tall / 2, -0.06), (width - 0.1, tall, 0.3), wall.shade(0.86))
    model.box((0, 0.2, -0.16), (width + 0.1, 0.4, 0.2), SLATE)
    for bay in range(bays):
        kind, wide, high = draw.integers(3), gap - 0.7, min(tall - 0.4, 2.7)
        with model.pen(at=((bay + 0.5) * gap - width / 2 + 0.25, 0, -0.27)):
            model.box((0, high / 2 + 0.03, 0.02), (wide + 0.2, high + 0.06, 0.06), SLATE)
            if kind == 0:  # a gate
                model.pane((0, high / 2, -0.014), (wide, high - 0.06), paint("#a39f94", 0.3))
                for y in np.arange(0.35, high - 0.1, 0.35):
                    model.pane((0, y, -0.018), (wide, 0.035), SLATE)
            elif kind == 1:
                _shop_window(model, draw, wide, 0.55, high - 0.04, shop)
                # A deeper one would count as the front of the house.
                model.box((0, high + 0.1, -0.09), (wide + 0.3, 0.09, 0.2), COPPER)
            else:  # a door beside a window
                model.pane((-wide * 0.26, high / 2, -0.014), (wide * 0.42, high - 0.06), OAK)
                model.pane((-wide * 0.26, high * 0.62, -0.018), (wide * 0.26, high * 0.56), GLASS[0])
                model.pane((-wide * 0.09, 1.05, -0.022), (0.05, 0.3), WHITE)
                model.pane((wide * 0.24, high / 2 + 0.25, -0.014), (wide * 0.46, high - 0.56), GLASS[bay % 2].shade(1.2))
                model.pane((wide * 0.24, high * 0.84, -0.018), (wide * 0.46, high * 0.18), BLIND)
