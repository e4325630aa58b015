"""Inaccessible surroundings of MeridianBank: shops, offices and streets."""
import numpy as np

import shopfronts
import streets
from kit import *
from modern import BLIND, GLASS, SLATE, WHITE, planter, plants
from shopfronts import Shop

EDGE = 32  # metres from the map's centre to its boundary
ROAD, SLABS, PAVING = "Materials/Ground/Asphalt", "Materials/Ground/Slabs", "Materials/Ground/Paving"
SKY = paint("#8fb0bd", 0.7)  # reflected by windows
GROUND_FLOOR, STORY = 3.7, 3.3  # metres; heights of the shops and of the offices above them
SHOP_LIGHT = 0.8
SHOPS = (
    Shop("flower", paint("#5b7265", 0.3), paint("#d9cfb4"), (shopfronts.flowers, shopfronts.vase), (shopfronts.vase, shopfronts.flowers)),
    Shop("book", paint("#454c56", 0.3), paint("#d6bf98"), (shopfronts.shown_book, shopfronts.books), (shopfronts.books,), paint("#e0b088", 0.3)),
    Shop("bread", paint("#c9b99c", 0.3), paint("#e6d2ac"), (shopfronts.loaf, shopfronts.cake), (shopfronts.loaf,), SLATE),
    Shop("hat", paint("#a8694c", 0.3), paint("#e4d8c2"), (shopfronts.dress, shopfronts.shoes), (shopfronts.hat, shopfronts.shoes), WHITE),
    Shop("vase", paint("#d8d5ca", 0.3), paint("#a9b8a2"), (shopfronts.plate, shopfronts.vase), (shopfronts.vase, shopfronts.plate), SLATE),
    Shop("disc", paint("#5f7f82", 0.3), paint("#dcc7a0"), (shopfronts.speaker, shopfronts.record), (shopfronts.radio, shopfronts.record), paint("#f0dcb0", 0.3)),
)
CLOTHS = tuple(paint(color, 0.05) for color in ("#6f8f7c", "#b9714a", "#d8b878"))


def surroundings(level):
    level.fronts = {"East": ("EastLane", "Yard"), "West": ("WestLane", "Yard"), "North": ("Yard",), "South": ("Plaza",)}
    level.front_cuts = {"East": (11.25, 22.75), "West": (11.25, 22.75), "North": (0,), "South": (-24, 8)}
    put = lambda *what, **how: level.put("Horizon", *what, **how)
    walls = [paint(color, 0.15) for color in ("#e4e0d6", "#b9b4aa", "#8b6f5c", "#d4d0c6", "#aca79c")]
    number = 0
    for side in (-1, 1):
        for z, wide in ((-7, 11), (5, 12), (17, 11), (29, 12)):
            level.house(tower, (side * 32.3, 0, z), side * 90, out=0.3, width=wide, height=13 + (number * 7) % 9, wall=walls[number % 5], seed=number, texels=4, is_near=True, open_sides=(side,) if z == -7 else ())
            number += 1
        for x in (40, 54, 69):
            put(tower, (side * x, 0, -12), width=12, height=16 + (number * 5) % 12, wall=walls[number % 5], seed=number, open_sides=(-side,) if x == 40 else ())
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
        level.house(tower, (x, 0, -34), 180, out=0.3, width=13.5, height=6.4 + (number * 3) % 4, floors=2, wall=walls[number % 5], seed=number, texels=4 if abs(x) < 40 else 1, is_near=abs(x) < 40)
        number += 1
    for x in (-24.75, -8.25, 8.25, 24.75):  # the pillars at their corners touch, or black gaps would be between them
        level.house(tower, (x, 0, 30.3), out=0.3, width=16, height=12 + (number * 5) % 8, wall=walls[number % 5], seed=number, texels=4, is_near=True)
        number += 1
    streets.closed_kerb(level, EDGE + 0.5, -30.2, 4, SLATE)
    level.ground("Horizon", (-90, -64), (90, -30), paint("#b8b3a9", 0.2), PAVING)  # also visible between the houses


def tower(model, width, height, wall, seed=0, floors=5, depth=8.0, is_near=False, open_sides=()):
    """An inaccessible office building of glass and bands, with its front at the pen. Near ones have a shop on the ground
    floor, and plants on their ledges. open_sides: -1 and 1 give these sides windows, too."""
    draw = np.random.default_rng(seed)
    foot = GROUND_FLOOR if is_near else 0
    floors = max(int((height - foot) / STORY + 0.5), 1) if is_near else floors
    story = (height - foot) / floors
    for side in (-1, 1):  # the back is never visible
        with model.pen(at=(side * width / 2, 0, depth / 2), turned=turn(y=-90 * side)):
            model.pane((0, height / 2, 0), (depth, height), wall.shade(0.92))
            if side in open_sides:
                _windows(model, draw, depth, height, wall, seed + 1, floors, foot)
    with model.pen(at=(0, height, depth / 2), turned=turn(x=90)):
        model.pane((0, 0, 0), (width, depth), wall)
    for floor in range(floors + 1):
        _band(model, foot + floor * story + 0.16, (width + 0.2, 0.56 if floor or is_near else 0.4, depth + 0.2), wall)
    gap = _windows(model, draw, width, height, wall, seed, floors, foot)
    model.box((0, height + 0.9, depth * 0.55), (width * 0.4, 1.4, depth * 0.4), SLATE)
    if not is_near:
        return []
    for floor in range(floors):
        column = int(draw.integers(round(width / gap) - 1))
        with model.pen(at=((column + 1) * gap - width / 2, foot + floor * story + 0.44, -0.2)):
            model.box((0, 0.1, 0), (2 * gap - 0.3, 0.3, 0.3), SLATE)
            with model.pen(at=(0, 0.22, 0)):
                plants(model, 2 * gap - 0.3, 0.4, 0.7, seed + floor, 0.5)
    with model.pen(at=(0, 0, -0.2)):
        # As wide as the upper floors with the pillars at their corners.
        lamps = shopfronts.ground_floor(model, draw, width + 0.5, foot, SHOPS[seed % len(SHOPS)], wall, wall, CLOTHS[seed % 3] if seed % 2 else None, SHOP_LIGHT)
    return [((x, y, z - 0.2), color, size) for (x, y, z), color, size in lamps]


def _windows(model, draw, width, height, wall, seed, floors, foot):
    """The windows above the height `foot`, with pillars between them. They reflect the sky, and below it the roofs on the
    other side of the street. Returns the distance between two pillars."""
    glass, story = GLASS[seed % 2], (height - foot) / floors
    columns = max(int(width / 1.7), 2)
    gap = width / columns
    for column in range(columns + 1):
        wide = 0.5 if column in (0, columns) else 0.14
        model.box((column * gap - width / 2, (foot + height) / 2, -0.09), (wide, height - foot, 0.2), wall if wide > 0.3 else SLATE)
    roofs = np.repeat(draw.uniform(0.35, 0.7, columns // 3 + 1) * height, 3)
    for floor in range(floors):
        for column in range(columns):
            # Each pane starts below the top of the band in front of it. Otherwise players standing below would see the
            # sky past the band's edge.
            low = foot + floor * story - 0.14 if floor or foot else 0.3
            high = foot + (floor + 1) * story + (-0.14 if floor + 1 < floors else 0.36)
            with model.pen(at=((column + 0.5) * gap - width / 2, low, -0.01)):
                _pane(model, draw, gap - 0.1, high - low, np.clip(roofs[column] - low, 0, high - low), glass)
    return gap


def _band(model, y, size, paint):
    """A band around a building whose front is at the pen. Has no top: that would be hidden in the building and fill the
    lightmap."""
    width, height, depth = size
    ring = vec([(-width / 2, 0, -0.2), (width / 2, 0, -0.2), (width / 2, 0, depth - 0.2), (-width / 2, 0, depth - 0.2)])
    model.loft([ring + (0, y - height / 2, 0), ring + (0, y + height / 2, 0)], paint, 1, is_open=True)


def _pane(model, draw, width, height, roof, glass):
    """A pane that reflects the sky above the height `roof`. Some have a blind. The pen is at the middle of its lower
    edge."""
    blind = height * draw.choice((0.28, 0.6)) if draw.uniform() < 0.2 else 0
    roof, top = min(roof, height - blind), height - blind
    for low, high, color in ((0, roof, glass), (roof, top, SKY), (top, height, BLIND)):
        if high - low > 0.02:
            model.pane((0, (low + high) / 2, -0.01), (width, high - low), color)
