"""What surrounds the harbour bank: the street with the quay, the alleys, the yard and the neighbours."""
import numpy as np

import furnishing
import interiors
import shopfronts
import streets
import vehicles
from kit import *
from level import BARS, WALL
from shopfronts import Shop

GRAIN = "Materials/HarborBank/Wall"
SETTS, PAVING, PLANKS = "Materials/Ground/Setts", "Materials/Ground/Paving", "Materials/Ground/Planks"

BUILDING, ROOF = ((-20, -14), (20, 18)), 7.4
EDGE = 30  # metres from the centre to the boundary
HOUSES = EDGE + 0.3  # fronts of the neighbouring houses; the ground ends there

SAND_STONE = paint("#cdb592", 0.1)
SUN_STONE = paint("#c9a567", 0.4)
GLASS = paint("#4b5149", 0.8)  # the neighbours' windows; darker than the police uniforms
CREAM = paint("#e9dcc0")


def laid(level, area, low, high, color, material=None, height=0.004):
    """Adds a strip of other stones to the ground, between two corners (x, z)."""
    with level.pens(area, (0, 0, 0), material=material, texels=LAID) as models:
        for model in models:
            streets.rectangle(model, low, high, color, height)


def marble_column(level, area, at, height):
    """A round column. Its collider is an octagon of four overlapping boxes, since the corners of a square would stop bullets
    beside it."""
    level.put(area, furnishing.column, at, solid=0.4, surface="Marble", height=height)
    for turned in (0, 45, 90, 135):
        level.solid((at[0], height / 2, at[2]), (0.72, height, 0.72 * np.tan(np.pi / 8)), "Marble", turned=(0, turned, 0))


def plant(level, area, x, z, **how):
    """A tree. Its collider ends inside the crown, so that players can't stand on it."""
    trunk = 1.9
    level.put(area, streets.tree, (x, 0, z), solid=trunk, surface="Wood", **how)
    level.border((x, trunk + 1.3, z), (0.5, 2.6, 0.5))


def crossing(level):
    """A way of light slabs from the quay to the portico, with a rising sun."""
    slab, edge = paint("#aa9f8e", 0.3), paint("#716a62", 0.3)
    laid(level, "Street", (-3.1, -28), (3.1, -18.12), edge)
    laid(level, "Street", (-2.8, -28), (2.8, -18.12), slab, PAVING, 0.007)
    with level.pens("Street", (0, 0, -22.8), texels=LAID) as models:
        for model in models:
            half = [(np.cos(a), np.sin(a)) for a in np.linspace(0, np.pi, 12)]
            streets.painted(model, [(x * 2.3, y * 2.3) for x, y in half], MARBLE, 0.01)
            streets.painted(model, [(x * 0.7, y * 0.7 + 0.1) for x, y in half], SUN_STONE, 0.013)
            for angle in np.linspace(0.16, np.pi - 0.16, 9):
                way, side = vec(np.cos(angle), np.sin(angle)), vec(-np.sin(angle), np.cos(angle))
                ray = [way * far + side * wide for far, wide in ((0.95, -0.04), (2.1, -0.13), (2.1, 0.13), (0.95, 0.04))]
                streets.painted(model, vec(ray) + (0, 0.1), SUN_STONE, 0.013)


def furnish_street(level):
    put = lambda *what, **how: level.put("Street", *what, **how)
    blind_windows(level)
    crossing(level)
    # The portico
    for x in (-5.3, -4.1, 4.1, 5.3):
        marble_column(level, "Street", (x, 0, -16.2), 4.2)
    with level.pens("Street", (0, 4.2, -15.5), material=GRAIN) as models:
        for model in models:
            model.box((0, 0.3, 0), (12.4, 0.6, 2.7), STONE, bevel=0.03)
            model.box((0, 0.7, 0), (13, 0.2, 3.1), SAND_STONE, bevel=0.03)
            model.box((0, 0.06, -1.37), (12.44, 0.08, 0.06), BRASS)
            for x in (-5.6, 5.6):
                model.lathe((x, 0.8, -0.9), [(0.28, 0), (0.2, 0.08), (0.36, 0.5), (0.42, 0.56), (0.3, 0.6)], STONE, sides=10)
    for x in (-7.55, 7.55):
        put(streets.banner, (x, 6.3, -14.1), width=0.9, height=2.7, cloth=MARBLE, mark=BRASS)
    with level.pens("Street", (0, 0, -15.8)) as models:  # doormat
        for model in models:
            streets.painted(model, [(-3.6, -1.9), (-3.6, 1.6), (3.6, 1.6), (3.6, -1.9)], BRASS.but(metal=0, gloss=0.3), 0.006)
            streets.painted(model, [(-3.5, -1.8), (-3.5, 1.5), (3.5, 1.5), (3.5, -1.8)], MARBLE, 0.011)
    for x in (-17, -12.4, 12.4, 17):  # none in front of the hall's windows
        plant(level, "Street", x, -16.6, seed=int(40 + x))
    for x in (-16, 16):
        put(furnishing.wall_lamp, (x, 0, -14.19), height=3.0)
    for x in (-24, -13, 13, 24):
        put(streets.street_lamp, (x, 0, -18.5), solid=3, surface="Metal")
        for side in (-1, 1):
            put(streets.flower_basket, (x + side * 0.42, 3.3, -18.5), seed=int(x + side + 40))
        put(basket_arm, (x, 3.62, -18.5))
    with level.pens("Street", (0, 0, -18.0)) as models:
        for model in models:
            streets.kerb(model, 60)
    cars = ((9, -20.4, 90, "#3f6b5c"), (-6.5, -26, 270, "#3f5f66"), (20, -26, 268, "#7d8288"))
    for x, z, spin, color in cars:
        put(vehicles.car, (x, 0, z), spin, solid=1.5, shield=1.7, surface="Metal", paint=paint(color, 0.65), style="old")
    for x, z, spin in ((3.5, -24.5, 12), (-10.5, -21, 80), (15, -22.6, 95)):
        put(interiors.crate, (x, 0, z), spin, solid=1.1, size=1.1)
        put(interiors.crate, (x + 0.9, 0, z + 0.7), spin + 25, solid=0.8, size=0.8)
    for x, z, color in ((5.4, -24.2, "#3f6b5c"), (6.1, -24.5, "#75664b"), (14.4, -24.2, "#3f6b5c"), (-11, -27.3, "#75664b")):
        put(streets.barrel, (x, 0, z), solid=0.9, surface="Metal", color=paint(color, 0.35))
    put(streets.hydrant, (6.6, 0, -17.4), solid=0.7, surface="Metal")
    put(streets.mail_box, (-7, 0, -17.3), solid=1.27, surface="Metal", color=paint("#3f6b5c", 0.4))
    for x in (-13.6, 13.2):
        put(streets.bench, (x, 0, -15), 180, solid=0.9, wood=WALNUT)
    # The quay: a railing with a gap at the water
    for begin, end in ((-30, -20), (-20, -10), (-10, 0), (0, 10), (10, 14), (18, 30)):
        put(streets.railing, ((begin + end) / 2, 0, -29.9), length=end - begin, gap=1.0, solid=1.05, surface=BARS)
    put(streets.rails, (0, 0, -26.9), length=2 * EDGE)
    for x in range(-27, 30, 9):
        put(streets.bollard, (x, 0, -28.9), solid=0.8, surface="Metal")


def basket_arm(model):
    """The arm on a lamp post from which two baskets hang."""
    model.box((0, 0, 0), (0.92, 0.04, 0.04), streets.IRON)
    for side in (-1, 1):
        model.box((side * 0.42, -0.12, 0), (0.02, 0.24, 0.02), streets.IRON)


# Of shutters and awnings.
COLORS = [paint(color, 0.1) for color in ("#4f7a6c", "#94795a", "#6f8a94", "#8d9a78", "#7d5a48")]
SHOPS = (
    Shop("bread", paint("#7d5a42", 0.3), paint("#d9c6a0"), (shopfronts.loaf, shopfronts.cake), (shopfronts.loaf,)),
    Shop("anchor", paint("#3f5f58", 0.35), paint("#b8a684"), (shopfronts.lantern, shopfronts.buoy), (shopfronts.model_ship, shopfronts.lantern)),
    Shop("book", paint("#5f6b52", 0.3), paint("#a58e70"), (shopfronts.shown_book, shopfronts.books), (shopfronts.books,)),
    Shop("hat", paint("#6b5260", 0.3), paint("#cbb79c"), (shopfronts.dress, shopfronts.hat), (shopfronts.hat,)),
    Shop("vase", paint("#8a7a58", 0.3), paint("#8f9f92"), (shopfronts.vase,), (shopfronts.plate, shopfronts.vase)),
    Shop("bolt", paint("#54483f", 0.35), paint("#bfa57c"), (shopfronts.radio, shopfronts.clock), (shopfronts.clock, shopfronts.radio)),
)


def blind_windows(level):
    """Fake windows of an upper floor, to break up the long walls."""

    def blind(model, glass):
        model.box((0, 0, -0.02), (1.5, 1.7, 0.1), STONE)
        model.pane((0, 0, -0.08), (1.2, 1.4), glass)
        model.pane((0, 0, -0.1), (0.05, 1.4), INK)
        model.pane((0, 0.2, -0.1), (1.2, 0.05), INK)
        model.box((0, -0.9, -0.1), (1.7, 0.1, 0.26), STONE)

    (west, south), (east, north) = BUILDING
    for number, x in enumerate((-18, -14, 14, 18)):
        level.put("Street", blind, (x, 5.6, south - WALL / 2), glass=GLASS.shade(0.9 + 0.1 * (number % 3)))
    for number in range(9):
        level.put("Yard", blind, (number * 4 - 14, 5.6, north + WALL / 2), 180, glass=GLASS.shade(0.8 + 0.12 * (number % 4)))
    for number in range(8):
        z = number * 4 - 12
        level.put("WestAlley", blind, (west - WALL / 2, 5.6, z), 90, glass=GLASS.shade(0.8 + 0.12 * (number % 4)))
        level.put("EastAlley", blind, (east + WALL / 2, 5.6, z), -90, glass=GLASS.shade(0.8 + 0.12 * (number % 3)))


def barred_window(model):
    """A small window of the back rooms, high above the ground, with light behind it."""
    model.box((0, 0, -0.03), (1.5, 1.1, 0.1), STONE)
    model.pane((0, 0, -0.085), (1.24, 0.84), GLASS)
    model.pane((0, -0.02, -0.088), (1.12, 0.72), streets.LIT_WINDOW)
    for x in (-0.42, -0.14, 0.14, 0.42):
        model.box((x, 0, -0.11), (0.035, 0.86, 0.035), INK)
    model.box((0, -0.6, -0.1), (1.7, 0.1, 0.26), STONE)


WASHED = [paint(color, 0.05) for color in ("#f0ead8", "#e3cf9c", "#aac4b0", "#f0ead8", "#c3b3d0")]


def dress_backs(level):
    """What hangs on the walls behind the bank, and the strips of other stones on the ground."""
    put = level.put
    north, out = 18 + WALL / 2, 20 + WALL / 2
    for x in (-6, 6, -18, 18):
        put("Yard", barred_window, (x, 2.5, north), 180)
    for z in (0, 4.5, 12):
        put("WestAlley", barred_window, (-out, 2.5, z), 90)
    for z in (4, 12.5):
        put("EastAlley", barred_window, (out, 2.5, z), -90)
    put("Yard", streets.ivy, (10, 0.76, north), 180, seed=1, width=3.0, height=4.4)
    put("Yard", streets.ivy, (-10.2, 0.76, north), 180, seed=2, width=2.6, height=3.2)
    put("WestAlley", streets.ivy, (-out, 0.76, 8), 90, seed=3, width=3.0, height=4.6)
    put("EastAlley", streets.ivy, (out, 0.76, 0.5), -90, seed=4, width=3.2, height=4.8)
    for side, area in ((-1, "WestAlley"), (1, "EastAlley")):
        for number, z in enumerate((-1.5, 6.5, 11.5)):
            ends = (side * out, 5.3 + number % 2 * 0.5, z), (side * HOUSES, 5.0, z + 1.2)
            put(area, streets.washing, (0, 0, 0), begin=ends[0], end=ends[1], seed=number * 2 + side + 1, cloths=WASHED)
        edges = sorted((side * HOUSES, side * (HOUSES - 1.5)))
        laid(level, area, (edges[0], -14), (edges[1], 18), paint("#a39a8c", 0.2), PAVING)
        gutter = sorted((side * 24.3, side * 24.8))
        laid(level, area, (gutter[0], -14), (gutter[1], 18), paint("#6f6b66", 0.3), PAVING)
    laid(level, "Yard", (-HOUSES, 28.7), (HOUSES, HOUSES), paint("#b8ae9e", 0.2), PAVING)


def furnish_alleys(level):
    dress_backs(level)
    put = level.put
    put("WestAlley", streets.container, (-28.2, 0, -6.8), 2, solid=2.5, surface="Metal", color=paint("#7d8478", 0.3))
    for x, z, spin, color in ((-21.6, -9, 90, "#4f5f57"), (-21.6, 5, 92, "#5d6b66")):
        put("WestAlley", streets.dumpster, (x, 0, z), spin, solid=1.25, surface="Metal", color=paint(color, 0.3))
    for x, z, size, spin in ((-27.6, 12, 1.1, 10), (-28.8, 12.4, 0.9, -5), (-21.2, 14, 0.9, 0), (-27.9, 4, 1.2, 30)):
        put("WestAlley", interiors.crate, (x, 0, z), spin, solid=size, size=size)
    put("EastAlley", streets.container, (28.2, 0, -3), 180, solid=2.5, surface="Metal", color=paint("#46685a", 0.3))
    for x, z, spin, color in ((21.6, -9.4, 270, "#5d6b66"), (21.6, 12, 268, "#3f6b5c")):
        put("EastAlley", streets.dumpster, (x, 0, z), spin, solid=1.25, surface="Metal", color=paint(color, 0.3))
    for x, z, size, spin in ((27.6, -13, 1.1, 20), (28.6, -12, 0.9, 50), (21.3, 6, 0.9, 0), (28.2, 9, 1.2, 15)):
        put("EastAlley", interiors.crate, (x, 0, z), spin, solid=size, size=size)
    for x, z in ((27.4, 9.8), (28.7, 5), (21, 4.8)):
        put("EastAlley", streets.barrel, (x, 0, z), solid=0.9, surface="Metal", color=paint("#75664b", 0.35))
    for area, x, z in (("WestAlley", -20.19, -7), ("WestAlley", -20.19, 9), ("EastAlley", 20.19, -7), ("EastAlley", 20.19, 11)):
        put(area, furnishing.wall_lamp, (x, 0, z), -90 if x > 0 else 90)
    put("Yard", vehicles.police_car, (6.6, 0, 27), 95, solid=1.5, shield=1.7, surface="Metal", style="old")
    put("Yard", vehicles.police_car, (8.4, 0, 22.4), 104, solid=1.5, shield=1.7, surface="Metal", style="old")
    put("Yard", vehicles.car, (-23, 0, 25.5), 15, solid=1.5, shield=1.7, surface="Metal", paint=paint("#5f6f74", 0.6), style="old")
    for x, z, size, spin in ((3, 21.4, 1.1, 5), (2, 21.2, 0.8, 30), (-2, 21, 1.1, -12), (-18, 22.5, 1.2, 10), (-17.2, 23.6, 0.8, 40), (19.2, 27.4, 1.2, 8), (18.1, 27.2, 0.9, 50), (18.9, 28.5, 1.0, 30)):
        put("Yard", interiors.crate, (x, 0, z), spin, solid=size, size=size)
    for x in (-8.5, 0, 9):
        put("Yard", streets.dumpster, (x, 0, 19.1), 180, solid=1.25, surface="Metal", color=paint("#3f6b5c", 0.3))
    for x in (-14, 14):
        put("Yard", furnishing.wall_lamp, (x + 1.4, 0, 18.19), 180)
        put("Yard", furnishing.wall_lamp, (x - 1.4, 0, 18.19), 180)
    for x in (-20, 0, 20):
        put("Yard", streets.street_lamp, (x, 0, 29.2), solid=3, surface="Metal", is_lit=True, strength=4, has_wall=True)
    back = 18 + WALL / 2
    for x in (-14, 14):
        put("Yard", streets.canopy, (x, 3.12, back), 180, width=3.4, cloth=paint("#3f6b5c", 0.3))
    for area, x, z, spin in (("Yard", -10, back, 180), ("Yard", 10, back, 180), ("WestAlley", -20 - WALL / 2, -4, 90), ("EastAlley", 20 + WALL / 2, 8, -90)):
        put(area, streets.balcony, (x, 4.5, z), spin)
    put("Yard", goods_board, (0, 3.5, back), 180)
    for x in (-16.5, -7.5, 7.5, 16.5):
        put("Yard", streets.drainpipe, (x, 0, back), 180, height=ROOF)
    for z in (2.5, 13.5):
        put("WestAlley", streets.drainpipe, (-20 - WALL / 2, 0, z), 90, height=ROOF)
        put("EastAlley", streets.drainpipe, (20 + WALL / 2, 0, z), -90, height=ROOF)
    for x in (-21.6, 26.6):
        plant(level, "Yard", x, 28.8 if x < 0 else 19.4, seed=int(x + 60), height=5.2)
    for x, z, color in ((4.4, 21.7, "#75664b"), (5.1, 21.5, "#3f6b5c"), (-19.6, 19.2, "#75664b"), (-18.9, 19.0, "#3f6b5c")):
        put("Yard", streets.barrel, (x, 0, z), solid=0.9, surface="Metal", color=paint(color, 0.35))
    # Railway siding
    put("Yard", vehicles.undercarriage, (19.4, 0, 23.4), 90, solid=0.9, surface=BARS)  # players can see under it
    put("Yard", vehicles.wagon, (19.4, 0, 23.4), 90, solid=3.0, surface="Wood", color=paint("#7d6a5c", 0.15))
    with level.pens("Yard", (0, 0, 23.4)) as models:
        for model in models:
            for x in (-14, 14):  # crossings
                for z in (-1.1, -0.33, 0.0, 0.33, 1.1):
                    streets.painted(model, [(x - 1.7, z - 0.15), (x - 1.7, z + 0.15), (x + 1.7, z + 0.15), (x + 1.7, z - 0.15)], paint("#75665a", 0.1), 0.012)
    put("Yard", streets.rails, (0, 0, 23.4), length=2 * EDGE)
    for x, z in ((-9, 21.6), (14, 25.6), (25.4, 21)):
        put("Yard", streets.manhole, (x, 0, z))


def goods_board(model):
    """A board for the sign of the goods entrance."""
    model.box((0, 0, -0.16), (5.0, 0.74, 0.32), WALNUT, bevel=0.02)
    model.pane((0, 0, -0.33), (4.84, 0.58), CREAM)


def surroundings(level):
    """Beyond the boundary: neighbours, the closed street, the sea."""
    level.fronts = {"East": ("EastAlley", "Yard", "Street"), "West": ("WestAlley", "Yard", "Street"), "North": ("Yard",)}
    level.front_cuts = {"East": (-4, 16), "West": (-4, 16), "North": (-9.25, 11.75)}
    put = lambda *what, **how: level.put("Horizon", *what, **how)
    walls = [paint(color, 0.05) for color in ("#d8c6ae", "#c9a88c", "#b9c0b4", "#d9b79c", "#c4b8a0", "#b98f78")]
    number = 0
    for side in (-1, 1):
        for z, wide in ((-9, 10), (1, 10), (11, 10), (21.5, 11), (31, 8)):
            level.house(streets.house, (side * HOUSES, 0, z), side * 90, width=wide, height=9 + (number * 7) % 5, wall=walls[number % 6], trim=STONE, seed=number, floors=3, texels=6, colors=COLORS, glass=GLASS, windowed_sides=(side,) if z == -9 else (), shops=SHOPS, light=1.3, has_flowers=True)
            number += 1
        for x in (38, 48, 58, 69):
            put(streets.house, (side * x, 0, -13.8), width=10, height=10 + (number * 3) % 6, wall=walls[number % 6], trim=STONE, seed=number, is_near=False, glass=GLASS)
            number += 1
        # Barriers close the street, its pavement and the quay, which continue behind them.
        for z in (-15.1, -17.3, -19.5, -21.7, -23.9, -26.1, -28.3):
            put(streets.barrier, (side * 30.6, 0, z), 90, shield=0.95, surface="Concrete", texels=6)
        ends = sorted((side * 30, side * 75))
        level.ground("Horizon", (ends[0], -28), (ends[1], -14), paint("#8d8880", 0.25), SETTS)
        level.ground("Horizon", (ends[0], -30), (ends[1], -28), paint("#a07c58", 0.15), PLANKS)
        put(streets.crane, (side * 62 - 4, 0, -40), 180 + side * 24)
    for x in (-25, -14.5, -4, 6.5, 17, 27.5):
        level.house(streets.house, (x, 0, HOUSES), width=10.5, height=9 + (number * 5) % 6, wall=walls[number % 6], trim=STONE, seed=number, texels=6, colors=COLORS, glass=GLASS, shops=SHOPS, light=1.3, has_flowers=True)
        number += 1
    put(vehicles.boat, (-13, -2.5, -33.4), 84, hull=paint("#3f6b5c", 0.3), texels=6)
    put(vehicles.boat, (7.5, -2.5, -34), 262, hull=paint("#b5673c", 0.3), texels=6)
    put(vehicles.ship, (-30, -2.4, -85), 78)
    put(vehicles.ship, (64, -2.4, -130), 250)
    with level.pens("Horizon", (0, -1.6, -30.1)) as models:
        for model in models:
            model.box((0, 0, 0), (150, 3.2, 0.2), streets.CONCRETE)
    level.ground("Horizon", (-220, -260), (220, -30), paint("#3d6f7c", 0.85), floor=-2.2)
