"""Inaccessible surroundings of StripMall: houses with lit windows, a street and hills."""
import interiors
import shopfronts
import streets
from kit import *
from shopfronts import Shop
from shops import COLD_LIGHT, CREAM, MINT, MINT_NEON, NEON, PINK_NEON, PLUM, TASTE, TEAL, WARM, WARM_LIGHT

EDGE = 34  # metres from the map's centre to its boundary
GRAIN, ROAD, PAVING = "Materials/HarborBank/Wall", "Materials/Ground/Asphalt", "Materials/Ground/Paving"
ASPHALT, PAVEMENT = paint("#6a6772", 0.35), paint("#b3a898", 0.25)
COLORS = (TEAL, PLUM, paint("#b08d88", 0.1), paint("#a8945f", 0.1))  # of the neighbours' shutters and awnings
LIT = paint("#e9bd98", 0.4, glow=0.14)  # the neighbours' windows
CURTAIN = paint("#c9b4a0", 0.05)
LIT_GLASS = paint("#f0b8a0", 0.5, glow=0.22), paint("#a8d8c8", 0.5, glow=0.2)
SHOPS = (
    Shop("disc", PLUM, paint("#b89aa8"), (shopfronts.record, shopfronts.speaker), (shopfronts.record,), PINK_NEON, LIT_GLASS),
    Shop("flower", TEAL, paint("#c9c4a0"), (shopfronts.vase, shopfronts.flowers), (shopfronts.vase,), MINT_NEON, LIT_GLASS),
    Shop("bolt", paint("#5d5870", 0.2), paint("#9a90a8"), (shopfronts.television,), (shopfronts.television, shopfronts.speaker), NEON, LIT_GLASS),
    Shop("cake", paint("#c98f8a", 0.2), paint("#e0c8a8"), (shopfronts.loaf, shopfronts.cake), (shopfronts.loaf,), WARM.but(glow=0.4), LIT_GLASS),
    Shop("hat", MINT, paint("#d8bca4"), (shopfronts.dress, shopfronts.shoes), (shopfronts.shoes, shopfronts.hat), PINK_NEON, LIT_GLASS),
)


def surroundings(level):
    level.fronts = {"East": ("Corner", "EastLane", "Passage", "Alley"), "West": ("Lot", "WestEnd", "Alley"), "North": ("Alley",), "South": ("Lot", "Corner")}
    level.front_cuts = {"East": (-9.5, 4.5, 18.5), "West": (-9.5, 4.5, 18.5), "North": (-7, 7), "South": (-6.5, 6.5)}
    level.front_detail_distance = 36
    put = lambda *what, **how: level.put("Horizon", *what, **how)
    walls = [paint(color, 0.05) for color in ("#c9a88c", "#a8a0a8", "#b9b08c", "#8f8aa0", "#c4a0a0")]
    number = 0
    for side in (-1, 1):
        for z, wide in ((-16, 13), (-2, 13), (12, 13), (26, 13)):
            level.house(streets.house, (side * 34.3, 0, z), side * 90, width=wide, height=6.5 + (number * 7) % 4, wall=walls[number % 5], trim=CREAM, seed=number, floors=2, is_lit=0.4, texels=6, colors=COLORS, lit=LIT, shops=SHOPS, light=1.0)
            number += 1
        for z in (-24.4, -26.6, -28.8):
            put(streets.barrier, (side * 34.5, 0, z), 90, shield=0.95, surface="Concrete", texels=6)
        ends = sorted((side * EDGE, side * 100))
        level.ground("Horizon", (ends[0], -30), (ends[1], -23), ASPHALT, ROAD)
        level.ground("Horizon", (ends[0], -23), (ends[1], 30), paint("#7a7468"), GRAIN)
        for x in (44, 58, 74):
            put(streets.house, (side * x, 0, -20), width=12, height=6 + (number * 5) % 4, wall=walls[number % 5], trim=CREAM, seed=number, floors=2, is_lit=0.5, roof="gable", is_near=False, lit=LIT)
            number += 1
    for x in range(-78, 79, 13):
        level.house(streets.house, (x, 0, -33), 180, width=12.4, height=6 + (number * 3) % 5, wall=walls[number % 5], trim=CREAM, seed=number, floors=2, is_lit=0.5, roof=("flat", "gable")[number % 2], texels=6 if abs(x) < 40 else 1, is_near=abs(x) < 34, colors=COLORS, lit=LIT, shops=SHOPS, light=1.0)
        number += 1
    for x in range(-28, 29, 14):
        level.house(streets.house, (x, 0, 30.3), width=14, height=7 + (number * 5) % 4, wall=walls[number % 5], trim=CREAM, seed=number, floors=2, is_lit=0.35, texels=6, colors=COLORS, lit=LIT, shops=SHOPS, light=1.0)
        number += 1
    level.ground("Horizon", (-100, -33), (100, -30), paint("#9a9084", 0.2), PAVING)
    level.ground("Horizon", (-EDGE, 30), (EDGE, 30.4), PAVEMENT, PAVING, 0.006)  # between the pavement and the houses' fronts
    streets.closed_kerb(level, EDGE + 0.5, -30.2, 10, TEAL)
    put(bus_stop, (-1, 0, -31.2), 180, texels=8)
    level.solid((-1, 1.3, -31.72), (3.34, 1.9, 0.03), "Glass", stops_people=False)
    level.solid((-2.72, 1.3, -31.2), (0.14, 1.9, 1.1), "Metal", stops_people=False)
    put(billboard, (-13, 8.6, -34.6), 180, texels=6)
    put(billboard, (41, 7.4, -9), 90, texels=6)
    for x, seed in ((-20, 21), (6, 22), (16, 23)):
        put(streets.palm, (x, 0, -31.4), seed=seed, height=6.2)
    hills = paint("#5a4a70")
    for x, z, size in ((-120, -150, 60), (-30, -190, 80), (70, -170, 64), (150, -110, 50), (-170, -40, 56), (170, 40, 60)):
        put(_hill, (x, -4, z), size=size, paint=hills)


def _hill(model, size, paint):
    model.lathe((0, 0, 0), [(size, 0), (size * 0.7, size * 0.16), (size * 0.3, size * 0.27), (size * 0.05, size * 0.3)], paint, sides=10)


def bus_stop(model):
    """A bus shelter with a lit poster on both sides of its end wall."""
    for x in (-1.7, 1.7):
        model.box((x, 1.25, 0.5), (0.08, 2.5, 0.08), TEAL)
    model.box((0, 2.54, 0.1), (3.9, 0.1, 1.5), TEAL, bevel=0.03)
    model.box((0, 1.3, 0.52), (3.34, 1.9, 0.03), streets.GLASS)
    model.box((1.72, 1.3, 0.0), (0.14, 1.9, 1.1), INK)
    model.box((0, 0.44, 0.3), (3.34, 0.06, 0.42), TASTE.panel)
    for side in (-1, 1):
        with model.pen(at=(1.72 + side * 0.08, 1.3, 0), turned=turn(y=-90 * side)):
            model.pane((0, 0, 0), (0.96, 1.7), PINK_NEON.but(glow=0.35))
            model.flat([(-0.4, -0.7), (0.05, 0.6), (0.4, -0.7)], CREAM.but(glow=0.3), -0.01)
    return [((0, 2.2, -0.4), COLD_LIGHT * 2.0, 0.3)]


def billboard(model):
    """A billboard on a roof, lit from below."""
    for x in (-3, 0, 3):
        model.box((x, 0.9, 0.1), (0.14, 1.8, 0.14), INK)
    with model.pen(at=(0, 3.0, 0)):
        interiors.painting(model, TASTE, 8.4, 3.2, "palms")
    model.box((0, 1.3, 0.1), (6.4, 0.1, 0.1), INK)
    for x in (-2.6, 0, 2.6):  # lamps on arms
        model.tube([(x, 1.3, 0.1), (x, 1.02, -0.4), (x, 1.1, -0.9)], [0.04] * 3, INK, sides=4)
        model.box((x, 1.14, -0.9), (0.6, 0.08, 0.24), INK)
        model.box((x, 1.2, -0.9), (0.5, 0.06, 0.16), WARM)
    return [((x, 1.6, -1.6), WARM_LIGHT * 7, 0.4) for x in (-2.4, 2.4)]
