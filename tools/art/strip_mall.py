"""A strip mall at dusk: shops under a gallery with neon signs, around a parking lot.

    North   alley, where the police start
            laundromat | pawn shop | diner | bank branch with the vault     above the diner: an office
            gallery over the pavement
            parking lot                                         jeweller
    South   street with the heisters' van                       arcade
"""
import numpy as np

import exchange
import furnishing
import hangings
import interiors
import roadside
import shops
import seats
import streets
import strip_horizon
import vehicles
from interiors import Taste
from kit import *
from level import ALARM_LIGHT, BARS, SEAM, WALL, Finish, Level
from map_scene import MapScene, facing
from shops import COLD, COLD_LIGHT, CREAM, MINT, MINT_LIGHT, MINT_NEON, PINK_LIGHT, PINK_NEON, PLUM, STUCCO, TASTE, TEAL, VINYL, WARM, WARM_LIGHT
from strip_horizon import ASPHALT, CURTAIN, EDGE, LIT, PAVEMENT

BRANCH = Taste(paint("#5f7a6c", 0.35), paint("#7c9a88", 0.35), CREAM, BRASS, paint("#5f7a6c", 0.1), COLD, tuple(COLD_LIGHT))

GRAIN = "Materials/HarborBank/Wall"
CHECKS, TILES, PLANKS, TERRAZZO = (f"Materials/Ground/{name}" for name in ("Checks", "Tiles", "Planks", "Terrazzo"))
CARPET, PAVING, BRICKS = "Materials/Ground/Carpet", "Materials/Ground/Paving", "Materials/Ground/Bricks"
TIN = "Materials/Ground/Tin"
ROAD, PANELS, WALLPAPER = "Materials/Ground/Asphalt", "Materials/Ground/Panels", "Materials/Ground/Petals"

ROOM_HEIGHT, UP, UPPER_HEIGHT, ROOF, EAST_ROOF = 3.7, 4.0, 3.4, 7.8, 5.2
EAST_GRAVEL = 4.1  # height of the roof behind the eastern shops' parapet
ROW, EAST = ((-28, 4), (16, 16)), ((18, -20), (30, 0))
BUILDING = (-28, -20), (30, 16)
FLOORS = 2
WAYS_OF_GLASS = (-9.6, 6.2, -8.4)  # windows down to the floor: players can break them and enter
GALLERY = 1.0  # z of its southern edge

# In seconds. After a respawn, the police are back at the safes sooner than in the banks, so drilling and
# repairs are faster, too.
VAULT_DRILL, SAFE_DRILL = 'm_TimeToDrill="29" m_TimeToUnjamDrill="3.5"', 'm_TimeToDrill="27" m_TimeToUnjamDrill="4"'

SAFES = {"Vault": (10, 9.2), "Pawn": (-13, 13.4), "Jeweller": (27.6, -2.6)}
FRONT_DOORS, BACK_DOORS = ((-23, 4), (-13, 4), (-2, 4), (10, 4)), ((-25, 16), (-9.7, 16), (1, 16), (14.5, 16))
HEISTERS = facing(FRONT_DOORS[2:], (-22, -22.4), (-20.4, -20.4), (-18, -20.4), (-15.6, -20.4), (-13.2, -20.4), (-11.4, -22.4))
POLICE = facing(BACK_DOORS, *((x, 28) for x in (-4, -1, 2, 5, 8, 11)))


# --- Materials ---


def frame(model, opening):
    half, low, high = opening.width / 2, opening.bottom, opening.top
    for side in (-1, 1):
        model.box((side * (half + 0.05), (low + high) / 2, 0.0), (0.12, high - low + 0.1, 0.2), CREAM)
    model.box((0, high + 0.06, 0.0), (2 * half + 0.24, 0.14, 0.22), CREAM)
    if low:
        model.box((0, low - 0.03, -0.03), (2 * half + 0.3, 0.07, 0.28), CREAM)


def shop_frame(model, opening):
    frame(model, opening)
    half, low, high = opening.width / 2, opening.bottom, opening.top
    if opening.kind == "Pane":
        if low:
            model.box((0, (low + high) / 2, WALL / 2), (0.06, high - low, 0.08), INK)
        model.box((0, high - 0.5, WALL / 2), (2 * half, 0.05, 0.08), INK)


def pier(model, height):
    model.box((0, height / 2, -0.075), (0.5, height, 0.15), STUCCO.shade(1.08))  # slightly behind the cornice


def room_finish(wall, floor, material, band=MINT, ceiling=paint("#e6dccb"), panel=CREAM, wall_material=GRAIN, top=None, over=PANELS):
    rows = ((0, 0.12, 0.03, INK), (0.12, 1.0, 0.02, panel), (1.0, 1.1, 0.03, band))
    return Finish(wall, floor, ceiling, wall_material, material, rows, ((-0.1, 0, 0.05, CREAM), (-0.38, -0.1, 0.015, top or band.but(metal=0, glow=0))), frame, ceiling_material=over)


PLINTH = ((0, 0.45, 0.06, TEAL),)
SHOP_FRONT = Finish(STUCCO, wall_material=GRAIN, rows=PLINTH, top_rows=((-0.5, -0.1, 0.16, MINT), (-0.1, 0.06, 0.26, CREAM)), frame=shop_frame, pillar=pier, pillars_every=5.0)
ROW_FRONT = SHOP_FRONT._replace(rows=(*PLINTH, (UP, UP + 0.9, 0.02, MINT.but(gloss=0.05)), (UP + 0.9, UP + 0.97, 0.04, CREAM)))
BACK = SHOP_FRONT._replace(wall=paint("#b08a72", 0.05), wall_material=BRICKS, rows=((0, 0.46, 0.06, streets.CONCRETE), (3.72, 3.95, 0.07, CREAM)), frame=frame)


# --- The plan ---


def openings(level):
    def hole(x, z, width=1.8, top=2.5, kind="Open", bottom=0.0, floor=0.0):
        level.opening((x, floor, z), width, top, kind, bottom)

    for x in (-23, -13, -2, 10):
        hole(x, 4, 3.2, 2.8, "Glass")
    for x in (-26.4, -19.6, -16.4, -9.6, -5.8, 1.8, 6.2, 13.8):
        hole(x, 4, 2.6, 2.9, "Pane", 0.0 if x in WAYS_OF_GLASS else 0.6)
    for x in (-25, -9.7, 1, 14.5):
        hole(x, 16, kind="Steel")
    for x, z in ((-18, 9), (-8, 8), (4, 8), (14.5, 12)):
        hole(x, z)
    hole(10, 12, 3.2, 2.9, "Vault")
    hole(16, 9, kind="Steel")
    for z in (-5, -15):
        hole(18, z, 3.2, 2.8, "Glass")
    for z in (-8.4, -1.6, -18.4, -11.6):
        hole(18, z, 2.4, 2.9, "Pane", 0.0 if z in WAYS_OF_GLASS else 0.6)
    hole(23, -10)
    hole(21.5, 0, kind="Steel")
    hole(30, -13, kind="Steel")
    hole(-5, 4, floor=UP)
    hole(1, 16, floor=UP)
    hole(-0.6, 4, 2.8, 2.6, "Pane", 0.8, UP)


def rooms(level):
    level.room("Laundromat", (-28, 4), (-18, 16), ROOM_HEIGHT, room_finish(paint("#b9dccb"), CREAM, CHECKS, TEAL, panel=paint("#eef0e8", 0.5)))
    level.room("PawnShop", (-18, 4), (-8, 16), ROOM_HEIGHT, room_finish(paint("#e6dac8"), paint("#bba48f", 0.4), PLANKS, TEAL, paint("#c9ab86"), paint("#a58e7c", 0.3), BRICKS, over=TIN))
    level.room("Diner", (-8, 4), (4, 16), ROOM_HEIGHT, room_finish(paint("#f2cfb2"), CREAM, CHECKS, VINYL, paint("#548a84"), MINT.but(gloss=0.5), over=PLAIN))
    level.room("Bank", (4, 4), (16, 12), ROOM_HEIGHT, room_finish(paint("#e8dfca"), paint("#c9c6ba", 0.6), TERRAZZO, BRANCH.panel, panel=paint("#b4c4b4", 0.2), wall_material=WALLPAPER, over=PLAIN))
    steel = ((0, 0.1, 0.04, INK), (1.2, 1.24, 0.03, BRASS))
    level.room("Vault", (4, 12), (13, 16), ROOM_HEIGHT, Finish(STEEL_EDGE, paint("#8d9290", 0.6), STEEL, PLAIN, TILES, steel, surface="Metal"))
    level.room("BankBack", (13, 12), (16, 16), ROOM_HEIGHT, room_finish(paint("#e8dfca"), paint("#b9bcb4", 0.6), TILES))
    level.room("Jeweller", (18, -10), (30, 0), ROOM_HEIGHT, room_finish(paint("#d6c2b6", 0.1), paint("#d8cabc", 0.6), TERRAZZO, BRASS, paint("#cdb6c0"), paint("#8d7488", 0.15), WALLPAPER, paint("#8d7488", 0.15), TIN))
    level.room("Arcade", (18, -20), (30, -10), ROOM_HEIGHT, room_finish(paint("#a48fb4", 0.1), paint("#625a70"), CARPET, shops.NEON.but(glow=0.3), paint("#6d5f84"), paint("#5d5074", 0.3), top=paint("#54406f")))
    level.room("UpperOffice", (-8, 4), (4, 16), UPPER_HEIGHT, room_finish(paint("#e6cd96"), paint("#7f9a90"), CARPET, shops.MAPLE, paint("#efe6d2"), paint("#a8805c", 0.3), WALLPAPER, TEAL, PLAIN), UP)


# Ground details: paved areas, by two corners, ...
PAVED = (
    ("Lot", (16.6, -21.9), (18 - WALL / 2, GALLERY)), ("Lot", (-8.6, -23.6), (18, -21.9)), ("Lot", (-EDGE, -23.6), (-19.4, -21.9)), ("Corner", (18, -23.6), (EDGE, -21.9)),
    ("Alley", (-28, 16 + WALL / 2), (16, 17.5)), ("Alley", (-EDGE, 28.6), (EDGE, 30)), ("Alley", (-EDGE, 22.9), (EDGE, 23.4)),
    ("Passage", (16 + WALL / 2, 0), (17.4, 16)), ("Passage", (17.4, WALL / 2), (30, 2.2)), ("EastLane", (30 + WALL / 2, -20), (31.2, 0)),
)
# ... parking spaces, ...
STALLS = (
    ("Lot", (-23, -7.1), (11.8, -1.9)), ("Lot", (-EDGE, -18.6), (-29.2, -9.9)), ("Lot", (-13.5, -18.3), (12.6, -9.3)), ("Alley", (-32, 23.4), (-5.9, 28.6)), ("Passage", (18.8, 10.7), (33.3, 15.9)),
)
# ... tyre tracks, ...
WORN = (
    *((area, (west, z), (east, z + 0.5)) for area, west, east in (("Lot", -EDGE, 18), ("Corner", 18, EDGE)) for z in (-29.2, -27.7, -25.8, -24.4)),
    *(("Alley", (-EDGE, z), (EDGE, z + 0.55)) for z in (18.7, 20.6)),
)
# ... and repaired asphalt.
PATCHES = (
    ("Lot", (-19.6, -11.6), (-15.8, -8.2), 0.84), ("Lot", (-23.6, -21.4), (-17.2, -19.6), 0.86), ("Lot", (13.9, -9.6), (16.6, -3.2), 0.88),
    ("Passage", (19.6, 5.4), (28.4, 7.2), 0.86), ("Passage", (30, 6.4), (32.4, 9.4), 1.14), ("Corner", (24.6, -21.9), (30, -20.2), 0.9),
)
STALL, OIL, RUBBER = paint("#8c7f80", 0.3), paint("#75696a", 0.6), ASPHALT.shade(0.66)
FRONT_STALLS, MIDDLE_STALLS = -21.55 + 2.9 * np.arange(12), -12.05 + 2.9 * np.arange(9)  # centres of the parking spaces
CROSSINGS = FRONT_STALLS[[4, 8]]  # kept free for pedestrians


def grounds(level):
    level.area("Lot", (-EDGE, -0.3, -30), (18, 9, 4))
    level.area("Corner", (18, -0.3, -30), (EDGE, 9, -20))
    level.area("EastLane", (30, -0.3, -20), (EDGE, 9, 0))
    level.area("Passage", (16, -0.3, 0), (EDGE, 9, 16))
    level.area("WestEnd", (-EDGE, -0.3, 4), (-28, 9, 16))
    level.area("Alley", (-EDGE, -0.3, 16), (EDGE, 9, 30))
    level.front({"S": "Lot"}, *ROW, ROOF, ROW_FRONT)
    level.front({"N": "Alley", "W": "WestEnd", "E": "Passage"}, *ROW, ROOF, BACK)
    level.front({"W": "Lot", "S": "Corner"}, *EAST, EAST_ROOF, SHOP_FRONT)
    level.front({"N": "Passage", "E": "EastLane"}, *EAST, EAST_ROOF, BACK)
    level.ground("Lot", (-EDGE, -30), (18, GALLERY), ASPHALT, ROAD)
    level.ground("Lot", (-EDGE, GALLERY), (18, 4), PAVEMENT, PAVING)
    for area in ("Corner", "EastLane", "Passage", "WestEnd", "Alley"):
        part = level.areas[area]
        low = -SEAM if area == "Passage" else 0  # the gallery's pavement ends there
        level.ground(area, (part.low[0], part.low[2]), (part.high[0], part.high[2]), ASPHALT.shade(1.08), ROAD, low)
    for area, low, high in PAVED:
        level.ground(area, low, high, PAVEMENT, PAVING, 0.006)
    for area, low, high, light in PATCHES:
        level.ground(area, low, high, ASPHALT.shade(light), ROAD, 0.004)
    for pieces, color in ((STALLS, STALL), (WORN, ASPHALT.shade(0.92))):
        for area, low, high in pieces:
            level.put(area, streets.rectangle, low=low, high=high, color=color)
    level.carry((-EDGE - 2, -32), (EDGE + 2, 32), thick=1.0)
    for x, z, width, depth in ((-EDGE - 0.5, 0, 1, 62), (EDGE + 0.5, 0, 1, 62), (0, 30.5, 72, 1), (0, -30.5, 72, 1)):
        level.border((x, 5, z), (width, 10, depth))


def gallery(level):
    """The walkway above the shops, its stairs, and the way back down behind the office."""
    put = lambda *what, **how: level.put("Lot", *what, **how)
    level.platform("Lot", (-30.4, GALLERY), (16, 4 - WALL / 2), UP, CREAM.shade(0.9))
    level.ground("Lot", (-30.2, GALLERY + 0.2), (15.8, 4 - WALL / 2), TEAL.shade(1.1), PLAIN, UP + 0.01)
    level.ground("Lot", (-30, GALLERY + 0.42), (15.6, 4 - WALL / 2 - 0.3), paint("#d9c6aa", 0.2), TILES, UP + 0.015)
    with level.pens("Lot", (-7.2, UP - 0.14, GALLERY)) as models:
        for model in models:
            model.box((0, 0, -0.04 - SEAM), (46.6, 0.34, 0.1), MINT)
            model.box((0, -0.2, -0.07), (46.6, 0.05, 0.06), PINK_NEON)
    for x in range(-28, 17, 4):
        put(furnishing.post, (min(x, 15.7), 0, GALLERY + 0.3), solid=UP, surface="Concrete", height=UP - 0.2, paint=CREAM, foot=TEAL)
        if x < 14:
            put(shops.tube_lamp, (x + 2, 0, 2.6), ceiling=UP - 0.2, length=1.2, strength=1.0)
    level.stairs("Lot", (-29.2, 0, -6.2), 0, 2.2, UP, 7.2, streets.CONCRETE, "Concrete", sides=0.126)
    put(shops.stair_sides, (-29.2, 0, -6.2), width=2.2, height=UP, length=7.2)
    for begin, end in ((-28, -14), (-12.2, 6), (7.8, 16)):  # with gaps to drop from
        put(streets.railing, ((begin + end) / 2, UP, GALLERY + 0.1), length=end - begin, color=TEAL, gap=0.4, solid=1.05, surface=BARS)
    put(streets.railing, (-30.3, UP, 2.4), 90, length=2.8, color=TEAL, gap=0.4, solid=1.05, surface=BARS)
    put(streets.railing, (15.9, UP, 2.4), 90, length=2.8, color=TEAL, gap=0.4, solid=1.05, surface=BARS)
    level.platform("Alley", (-0.6, 16 + WALL / 2), (5, 18.4), UP, streets.CONCRETE)
    level.stairs("Alley", (12.2, 0, 17.3), -90, 2.0, UP, 7.2, streets.CONCRETE, "Concrete", sides=0.126)
    level.put("Alley", shops.stair_sides, (12.2, 0, 17.3), -90, width=2.0, height=UP, length=7.2)
    level.put("Alley", streets.railing, (2.2, UP, 18.35), length=5.6, color=TEAL, gap=0.4, solid=1.05, surface=BARS)
    level.put("Alley", streets.railing, (-0.55, UP, 17.3), 90, length=2.0, color=TEAL, gap=0.4, solid=1.05, surface=BARS)

    def shut_door(model):
        model.box((0, 1.1, -0.02), (1.1, 2.2, 0.1), CREAM)
        model.box((0, 1.05, -0.05), (0.9, 2.0, 0.08), TEAL, bevel=0.01)
        model.box((0.32, 1.0, -0.11), (0.05, 0.12, 0.05), BRASS)
        model.box((1.4, 1.4, -0.02), (1.3, 1.3, 0.1), CREAM)
        model.pane((1.4, 1.4, -0.08), (1.1, 1.1), LIT)
        for x in (0.99, 1.81):
            model.pane((x, 1.4, -0.083), (0.28, 1.1), CURTAIN)
        for number in range(5):  # a half-closed blind
            model.pane((1.4, 1.88 - number * 0.1, -0.085), (1.1, 0.05), paint("#b08f7c"))
        model.pane((1.4, 1.4, -0.095), (0.04, 1.1), CREAM)

    for number, x in enumerate((-26.4, -22, -17.6, -13.2, 6.4, 11)):
        put(shut_door, (x, UP, 4 - WALL / 2))
        put(shops.lantern, (x - 0.95, UP, 4 - WALL / 2))
        put(exchange.awning, (x + 1.4, UP + 2.75, 4 - WALL / 2), width=1.7, cloth=(paint("#a98aac"), MINT)[number % 2].but(gloss=0), stripes=5)
        level.ground("Lot", (x - 0.45, 3.0), (x + 0.45, 3.6), PLUM.shade(0.8), PLAIN, UP + 0.02)  # a mat
    for number, x in enumerate((-24.2, -20.2, -15.4, -9.6, 2.6, 9.2, 13.6)):
        put(shops.flower_box, (x, UP, GALLERY + 0.06), seed=number)
    for number, x in enumerate((-19.4, -10.6, 3.4, 14.9)):
        put(shops.pot, (x, UP, 3.5), solid=0.6, surface="Concrete", seed=number)


def east_roof(level):
    """The roof of the eastern shops, visible from the gallery."""
    (west, south), (east, north) = EAST
    level.carry(*EAST, EAST_GRAVEL, thick=EAST_GRAVEL - ROOM_HEIGHT)
    level.ground("Lot", *EAST, ASPHALT.shade(1.25), ROAD, EAST_GRAVEL)
    for x in (west + 4, west + 8):  # seams
        level.put("Lot", streets.rectangle, (x, EAST_GRAVEL, -10), low=(-0.12, -9.8), high=(0.12, 9.8), color=ASPHALT.shade(0.9))
    for x, z, turned in ((21.6, -3.2, 90), (21.6, -4.6, 90), (26.4, -7.6, 0), (24.2, -14, 90)):
        level.put("Lot", streets.air_conditioner, (x, EAST_GRAVEL, z), turned, solid=0.9, surface="Metal")
    for x, z in ((20, -7.4), (28.2, -3.4), (27, -13)):
        level.put("Lot", vent_pipe, (x, EAST_GRAVEL, z))
    # Blocks jumps from the gallery's railing onto the parapet, where bots can't go. A bar at chest height is enough,
    # and lets grenades pass.
    chest = EAST_ROOF + 1.35
    level.border((west, chest, north - 3), (WALL, 0.1, 7))
    level.border((west + 4, chest, north), (8, 0.1, WALL))


def vent_pipe(model):
    model.lathe((0, 0, 0), [(0.2, 0), (0.12, 0.06), (0.12, 0.7), (0.24, 0.72), (0.2, 0.86), (0.02, 0.94)], streets.ZINC, sides=10)


# --- Props ---

ROOF_SIGNS = (
    (-23, "LAUNDRY", MINT_NEON, MINT_LIGHT, "#c8ffe8", "bubbles"),
    (-2, "DINER", PINK_NEON, PINK_LIGHT, "#ffc4de", "cup"),
    (10, "BANK", shops.NEON, shops.NEON_LIGHT, "#e6f4ff", "palm"),
)
# Cooler light would make steel as blue as the police, warmer light wood as red as heisters.
SOFT_LIGHT = vec(1, 0.87, 0.7)


def furnish_row(level):
    put = level.put
    # Laundromat
    put("Laundromat", shops.washer, (-24.6, 0, 8.1), 0, solid=0.95, surface="Metal", count=5)
    put("Laundromat", shops.washer, (-24.6, 0, 12.2), 180, solid=0.95, surface="Metal", count=5)
    put("Laundromat", shops.washer, (-18.55, 0, 13), 90, solid=1.9, surface="Metal", count=5, is_dryer=True)
    put("Laundromat", interiors.table, (-20.8, 0, 6.6), solid=0.78, taste=TASTE, width=2.2)
    put("Laundromat", shops.washing, (-20.8, 0.76, 6.6), seed=4)
    put("Laundromat", streets.bench, (-27.4, 0, 10), -90, solid=0.9, wood=MINT)
    put("Laundromat", interiors.notice_board, (-22, 1.8, 15.82), taste=TASTE, seed=3)
    put("Laundromat", shops.price_list, (-27.84, 2.2, 6.6), -90, width=1.7, height=1.2, lines=5)
    put("Laundromat", interiors.painting, (-27.82, 2.2, 13.4), -90, taste=TASTE, pictures=shops.PICTURES, kind="suds", width=1.7, height=1.1)
    put("Laundromat", shops.vending, (-18.6, 0, 6.2), 90, solid=1.9, surface="Metal")
    for x, z in ((-25, 6.4), (-21, 10), (-25, 14)):
        put("Laundromat", shops.tube_lamp, (x, 0, z), ceiling=ROOM_HEIGHT, length=2, light=COLD, color=COLD_LIGHT)
    put("Laundromat", shops.neon_sign, (-27.82, 2.3, 10), -90, kind="bubbles", size=1.1, light=COLD_LIGHT)
    put("Laundromat", hangings.washing_lines, (-23, 0, 10), ceiling=ROOM_HEIGHT, length=9.6, rows=(-2.0, 2.1), seed=4)
    # Pawn shop, with a safe behind the shelves
    put("PawnShop", hangings.beams, (-13, 0, 10), ceiling=ROOM_HEIGHT, width=9.4, depth=11.7, wood=TASTE.wood)
    put("PawnShop", hangings.bric_a_brac, (-13, 0, 10), ceiling=ROOM_HEIGHT - 0.2)
    put("PawnShop", shops.display_case, (-13, 0, 7.6), solid=1.1, surface="Glass", seed=1, width=4, gems=False)
    put("PawnShop", shops.pawned, (-12.6, 0, 10.9), solid=2.3, seed=2, width=5.6)
    put("PawnShop", interiors.shelf, (-12.6, 0, 11.1), 180, solid=2.3, taste=TASTE._replace(wood=shops.MAPLE), width=5.6, height=2.3, depth=0.4, seed=5, full="boxes")
    put("PawnShop", shops.pawned, (-17.8, 0, 6.5), -90, solid=1.0, seed=3, width=2.9)
    for x, y, width, height, kind in ((-16.9, 2.5, 0.9, 0.7, "desert"), (-15.7, 2.35, 1.2, 0.95, "sea"), (-16.8, 1.65, 0.7, 0.8, "motel"), (-14.6, 2.6, 0.7, 0.6, "heron"), (-14.6, 1.85, 0.8, 0.6, "palms")):
        put("PawnShop", interiors.painting, (x, y, 15.82), taste=TASTE._replace(trim=BRASS), pictures=shops.PICTURES, kind=kind, width=width, height=height)
    put("PawnShop", interiors.painting, (-17.82, 2.1, 12.9), -90, taste=TASTE._replace(trim=BRASS), pictures=shops.PICTURES, kind="surf", width=2.6, height=1.5)
    put("PawnShop", interiors.boxes, (-17.2, 0, 14.8), solid=0.8, surface="Paper", seed=5)
    put("PawnShop", interiors.lockers, (-8.45, 0, 12.4), 90, solid=1.9, surface="Metal", paint=paint("#7d6a52", 0.3), count=3)
    for x, z in ((-13, 6.2), (-13, 9.2), (-13, 13.6)):
        put("PawnShop", shops.tube_lamp, (x, 0, z), ceiling=ROOM_HEIGHT - 0.3, length=2.4, color=SOFT_LIGHT, strength=2.8)
    # Diner
    put("Diner", shops.bar, (-2.6, 0, 12.2), solid=1.05, width=6.4, stools=6)
    put("Diner", shops.kitchen_wall, (-2.6, 0, 15.8), solid=0.9, surface="Metal", width=5)
    put("Diner", shops.booth, (-6.8, 0, 6.4), 90, solid=1.1)
    put("Diner", shops.booth, (2.6, 0, 6.0), 90, solid=1.1)
    put("Diner", shops.booth, (-2, 0, 8.6), 90, solid=1.1)
    put("Diner", shops.jukebox, (3.3, 0, 10.4), 90, solid=1.5)
    put("Diner", interiors.clock, (-7.82, 2.5, 13), -90, taste=TASTE, radius=0.34)
    for x, z, turned, kind in ((-7.82, 10.6, -90, "burger"), (3.82, 12.8, 90, "sundae")):
        put("Diner", interiors.painting, (x, 2.2, z), turned, taste=TASTE, pictures=shops.PICTURES, kind=kind, width=1.6, height=1.0)
    for x, z in ((-6, 6.6), (2, 6.6), (-2, 9.4), (-5, 12), (0.4, 12)):
        put("Diner", interiors.pendant, (x, 0, z), taste=TASTE, sides=8, ceiling=ROOM_HEIGHT, drop=1.0, strength=1.1)
    put("Diner", shops.neon_sign, (3.82, 2.3, 5.9), 90, kind="cup", light=PINK_LIGHT)
    put("Diner", hangings.tray, (-2, 0, 10), ceiling=ROOM_HEIGHT, plates=((10.2, 10.2, CREAM, PINK_NEON), (7.4, 7.4, TEAL, MINT_NEON), (4.4, 4.4, CREAM, PINK_NEON)))
    for x, z, turned in ((-2, 16 - WALL / 2, 0), (-2, 4 + WALL / 2, 180), (-8 + WALL / 2, 10, -90), (4 - WALL / 2, 10, 90)):
        put("Diner", hangings.neon_line, (x, 3.26, z), turned, length=11.6, neon=PINK_NEON)
    for number, (x, z) in enumerate(((-6.8, 6.4), (2.6, 6.0), (-2, 8.6))):
        put("Diner", hangings.meal, (x, 0.765, z), 90, seed=number)
    put("Diner", hangings.cakes, (-2.6, 1.06, 12.3), seed=2, count=4, gap=1.3)
    # Bank branch
    put("Bank", hangings.coffers, (10, 0, 8), ceiling=ROOM_HEIGHT, width=11.6, depth=7.6, columns=6, rows=4, wood=BRANCH.wood.but(gloss=0.1), ground=paint("#e3d9bf"), line=BRASS.but(metal=0))
    put("Bank", hangings.sun_lamp, (10, 0, 11.7), ceiling=ROOM_HEIGHT, radius=3.2, trim=BRASS.but(metal=0), light=WARM, color=WARM_LIGHT)
    for x, z, turned, width, count in ((4 + WALL / 2, 5.5, -90, 2.6, 2), (4 + WALL / 2, 10.45, -90, 2.6, 2), (16 - WALL / 2, 5.95, 90, 3.4, 1), (16 - WALL / 2, 10.95, 90, 1.6, 1), (5.8, 12 - WALL / 2, 0, 3.0, 1)):
        put("Bank", hangings.panelling, (x, 0, z), turned, width=width, low=1.28, high=3.2, wood=BRANCH.panel.but(gloss=0.1), line=BRASS.but(metal=0), count=count)
    for x in (7.2, 12.8):
        put("Bank", furnishing.wall_lamp, (x, 0, 12 - WALL / 2), height=2.3, strength=0.6)
    for x in (7, 13):
        put("Bank", furnishing.desk_lamp, (x - 0.95, 0, 7.5), height=0.8)
        put("Bank", interiors.telephone, (x + 0.75, 0.8, 7.3), 180)
    for x in (7, 13):
        put("Bank", interiors.desk, (x, 0, 7.4), solid=0.8, taste=BRANCH, width=2.6, seed=x, has_lamp=False)
        put("Bank", interiors.computer, (x, 0.8, 7.3), 180)
        put("Bank", seats.office_chair, (x, 0, 8.4), taste=BRANCH)
    # Carpet from the door to the vault.
    for edge, color, material in ((0, BRANCH.wood.but(gloss=0.1).shade(0.8), PLAIN), (0.12, BRANCH.panel.but(gloss=0), CARPET)):
        level.ground("Bank", (8.75 + edge, 4.9 + edge), (11.25 - edge, 11 - edge), color, material, 0.006 + edge * 0.05)
    put("Bank", seats.armchair, (15.2, 0, 6), 90, solid=0.75, taste=BRANCH, width=1.7)
    put("Bank", furnishing.plant, (4.9, 0, 11.1), solid=0.9, seed=4)
    put("Bank", furnishing.plant, (15.3, 0, 4.7), solid=0.9, seed=5)
    put("Bank", furnishing.vault_gate, (10, 0, 11.85), plate=BRANCH.wood, ring=BRASS, width=5.0, height=3.5, depth=0.3)
    for side in (-1, 1):
        level.solid((10 + side * 2, 1.75, 11.7), (1, 3.5, 0.3), "Metal")
    for x in (10 - 11.6 / 3, 10, 10 + 11.6 / 3):  # below beams
        put("Bank", shops.tube_lamp, (x, 0, 6.6), 90, ceiling=ROOM_HEIGHT - 0.17, length=2.4, light=COLD, color=COLD_LIGHT)
    put("Vault", interiors.deposit_boxes, (4.34, 0, 14), -90, solid=2.4, surface="Metal", taste=BRANCH, width=3)
    put("Vault", interiors.deposit_boxes, (9, 0, 15.66), solid=2.4, surface="Metal", taste=BRANCH, width=6)
    for x in (6.4, 11.6):
        put("Vault", interiors.trolley, (x, 0, 15.1), solid=0.85, surface="Metal", seed=int(x))
        put("Vault", shops.tube_lamp, (x, 0, 13.9), ceiling=ROOM_HEIGHT, length=2, color=SOFT_LIGHT, strength=3.0)
    put("BankBack", interiors.cabinet, (13.6, 0, 14.6), -90, solid=1.32, surface="Metal", taste=BRANCH, count=2)
    put("BankBack", interiors.notice_board, (13.18, 1.9, 13.1), -90, taste=BRANCH, width=1.1, seed=2)
    put("BankBack", interiors.coat_rack, (15.84, 0, 13.6), 90, taste=BRANCH, width=1.8, seed=6)
    put("BankBack", interiors.clock, (15.82, 2.6, 13.6), 90, taste=BRANCH)
    put("BankBack", shops.tube_lamp, (14.5, 0, 14), 90, ceiling=ROOM_HEIGHT, light=COLD, color=COLD_LIGHT)
    for x, z, turned, kind in ((5.8, 11.82, 0, "heron"), (15.82, 5.95, 90, "palms")):
        put("Bank", interiors.painting, (x, 2.1, z), turned, taste=BRANCH, pictures=shops.PICTURES, kind=kind, width=1.3, height=1.0)
    # The office above the diner
    for x, z, spin in ((-4, 9, 0), (1.6, 10.4, 90)):
        put("UpperOffice", interiors.desk, (x, UP, z), spin, solid=0.8, taste=TASTE, seed=int(z))
        put("UpperOffice", seats.office_chair, (x + (0.9 if spin else 0), UP, z + (0 if spin else 0.9)), spin, taste=TASTE)
    put("UpperOffice", interiors.shelf, (-6, UP, 15.5), solid=2.2, taste=TASTE, width=3, seed=9, full="boxes")
    put("UpperOffice", interiors.cabinet, (-7.5, UP, 11), -90, solid=1.32, surface="Metal", taste=BRANCH, count=3)
    for x, z, turned, kind in ((-7.82, 7.6, -90, "desert"), (3.82, 12.6, 90, "motel")):
        put("UpperOffice", interiors.painting, (x, UP + 1.9, z), turned, taste=TASTE, pictures=shops.PICTURES, kind=kind)
    walls = [((x, 4), (x, 16)) for x in (-28, -18, -8, 4, 16)] + [((-28, z), (16, z)) for z in (4, 16)]
    walls += [((x, -20), (x, 0)) for x in (18, 30)] + [((18, z), (30, z)) for z in (-20, -10, 0)] + [((4, 12), (16, 12))]
    put("UpperOffice", furnishing.house_plan, (-2.2, UP + 1.9, 15.82), walls=walls, width=2.4, height=1.7)
    put("UpperOffice", interiors.coat_rack, (3.84, UP, 9.4), 90, taste=TASTE, width=1.2, seed=4)
    for x, z, spin in ((-4.3, 9, 180), (1.6, 10.1, 270)):
        put("UpperOffice", interiors.computer, (x, UP + 0.8, z), spin)
    put("UpperOffice", interiors.painting, (-7.82, UP + 2.0, 11), -90, taste=TASTE, kind="sundae", width=1.7)
    put("UpperOffice", interiors.water_cooler, (-7.5, UP, 13.3), -90, solid=1.3)
    put("UpperOffice", interiors.table, (-6.6, UP, 7.1), solid=0.42, taste=TASTE, width=1.4, depth=0.6, height=0.42)
    put("UpperOffice", seats.armchair, (-7.3, UP, 8.6), -90, solid=0.75, taste=TASTE)
    put("UpperOffice", hangings.skylight, (-2, UP, 9.8), ceiling=UPPER_HEIGHT, width=2.6, depth=8.4, frame=shops.MAPLE, color=vec(1, 0.66, 0.6) * 0.9)
    for x in (-5.6, 1.6):
        put("UpperOffice", shops.fan, (x, UP, 10), ceiling=UPPER_HEIGHT)
    for edge, color, material in ((0, paint("#d9a86a"), PLAIN), (0.12, paint("#a9b3a0"), CARPET)):
        level.ground("UpperOffice", (-6.5 + edge, 5.5 + edge), (2.5 - edge, 14.5 - edge), color, material, UP + 0.006 + edge * 0.05)
    put("UpperOffice", seats.armchair, (-6.6, UP, 5.4), 180, solid=0.75, taste=TASTE, width=1.8)
    put("UpperOffice", furnishing.plant, (3.2, UP, 15.2), solid=0.9, seed=6)
    put("UpperOffice", interiors.notice_board, (3.82, UP + 1.8, 7), 90, taste=TASTE, seed=5)
    put("UpperOffice", interiors.table, (-2.2, UP, 13.2), solid=0.78, taste=TASTE, width=2.4, depth=1.1)
    for x in (-2.9, -1.5):
        put("UpperOffice", seats.office_chair, (x, UP, 14.2), taste=TASTE)
    for x, z in ((-5, 7.4), (1, 7.4), (-5, 12.8), (1, 12.8)):
        put("UpperOffice", shops.tube_lamp, (x, UP, z), ceiling=UPPER_HEIGHT, length=2, color=SOFT_LIGHT)


def furnish_east(level):
    put = level.put
    # Jeweller, with a safe
    for x, z, spin, seed in ((21.6, -4.8, 90, 1), (26, -8.9, 180, 2), (21.8, -8.9, 180, 3)):
        put("Jeweller", shops.display_case, (x, 0, z), spin, solid=1.1, surface="Glass", seed=seed, width=3.2 if seed < 2 else 2.4)
    put("Jeweller", shops.jewel_wall, (24.8, 0, -3.2), 90, width=4.4, seed=14)
    level.solid((24.8, 1.2, -3.2), (0.45, 2.4, 4.4), "Wood", takes_holes=False)  # they would float before the open shelves
    put("Jeweller", shops.drawers, (25.06, 0, -3.2), -90, width=4.4, paint=paint("#7d6080", 0.35))
    put("Jeweller", shops.neon_sign, (25.1, 1.55, -3.2), -90, kind="gem", size=1.3)
    put("Jeweller", interiors.desk, (28.6, 0, -6.4), 90, solid=0.8, taste=TASTE, seed=4)
    put("Jeweller", shops.neon_sign, (23.8, 2.4, -0.18), kind="gem")
    put("Jeweller", exchange.poster, (26.5, 2.2, -WALL / 2), color=exchange.GEMS[2].but(glow=0))
    put("Jeweller", exchange.poster, (30 - WALL / 2, 2.2, -5.6), 90, width=2.0, height=1.3, color=exchange.JADE)
    for x, z in ((21, -3), (21, -7), (27.4, -3), (27.4, -7.4)):
        put("Jeweller", interiors.pendant, (x, 0, z), taste=TASTE, sides=8, ceiling=ROOM_HEIGHT, drop=1.3, strength=1.5)
    for edge, color, material in ((0, paint("#8d7488", 0.4), PLAIN), (0.16, paint("#cbb6ae", 0.6), TERRAZZO)):
        level.ground("Jeweller", (19 + edge, -9.2 + edge), (29 - edge, -0.9 - edge), color, material, 0.006 + edge * 0.04)
    put("Jeweller", hangings.star, (24, 0, -5), ceiling=ROOM_HEIGHT, radius=2.9, colors=(PLUM, PLUM.shade(1.25), PLUM.shade(1.5)), line=BRASS)
    put("Jeweller", furnishing.chandelier, (24, 0, -5.6), ceiling=ROOM_HEIGHT - 0.1, drop=0.95, strength=0.5)
    # Arcade
    put("Arcade", interiors.painting, (20.8, 2.0, -19.82), 180, taste=TASTE, kind="rocket", width=2.6, height=1.6)
    for z, spin in ((-12.6, 180), (-17.4, 0)):
        for number in range(4):
            put("Arcade", shops.arcade, (21.4 + number * 0.95, 0, z + (0.42 if spin else -0.42)), spin, solid=1.85, seed=number + spin // 60)
            put("Arcade", shops.arcade, (21.4 + number * 0.95, 0, z - (0.42 if spin else -0.42)), 180 - spin, solid=1.85, seed=number + 2)
    for number in range(3):
        put("Arcade", shops.arcade, (29.4, 0, -15.4 - number * 1.0), 90, solid=1.85, seed=number + 1)
    for x, z, turned, kind in ((18.18, -18.2, -90, "gem"), (24.6, -19.82, 180, "bolt"), (28.2, -10.18, 0, "bolt"), (29.82, -17, 90, "gem")):
        put("Arcade", shops.neon_sign, (x, 2.7, z), turned, kind=kind, size=1.1)
    put("Arcade", shops.vending, (29.3, 0, -11), 90, solid=1.9, surface="Metal")
    put("Arcade", interiors.table, (26.6, 0, -15), solid=0.78, taste=TASTE, width=1.2)
    put("Arcade", shops.rink, (26.6, 0.76, -15), width=1.2, depth=0.8)
    for x, z in ((20.2, -15), (27.6, -12.4), (27.6, -17.6), (22.4, -11.2)):
        put("Arcade", shops.tube_lamp, (x, 0, z), 90, ceiling=ROOM_HEIGHT, length=2.4, color=shops.SCREEN_LIGHT, strength=2.2)
    put("Arcade", hangings.pixels, (24, 0, -15), -90, ceiling=ROOM_HEIGHT, rows=hangings.CAT, size=0.42, color=shops.NEON_LIGHT, strength=0.9)
    put("Arcade", hangings.confetti, (24, 0, -15), width=11.2, depth=9.2, seed=3)
    for x, z, turned, length in ((24, -10 - WALL / 2, 0, 11.6), (24, -20 + WALL / 2, 180, 11.6), (18 + WALL / 2, -15, -90, 9.6), (30 - WALL / 2, -15, 90, 9.6)):
        put("Arcade", hangings.neon_line, (x, 3.2, z), turned, length=length, neon=PINK_NEON)


def furnish_lot(level):
    put = lambda *what, **how: level.put("Lot", *what, **how)
    signs = ((-23, MINT_NEON, MINT_LIGHT), (-13, WARM, WARM_LIGHT), (-2, PINK_NEON, PINK_LIGHT), (10, COLD, COLD_LIGHT))
    for x, neon, light in signs:
        put(shops.sign_board, (x, 3.27, GALLERY), width=4.7, height=0.72, neon=neon, light=light)
    for z, neon, light in ((-5, shops.NEON, shops.NEON_LIGHT), (-15, PINK_NEON, PINK_LIGHT)):
        put(shops.sign_board, (18 - WALL / 2, 3.7, z), 90, width=6.4, height=1.1, neon=neon, light=light)
    for x, _, neon, light, _, kind in ROOF_SIGNS:  # above the shops, visible from the whole parking lot
        put(roadside.roof_sign, (x, ROOF + 0.72, 4.1), kind=kind, neon=neon, light=light)
    for lamp in (-12, 5):  # from the street lamps to the roof
        for x in (lamp - 6, lamp + 6):
            put(roadside.festoon, (lamp, 0, -9.2), begin=(0, 5.3, 0), end=(x - lamp, ROOF - 0.3, 12.9))
    put(shops.pole_sign, (-28.6, 0, -21.4), 20)
    for side in (-1, 1):
        level.solid(tuple(vec(-28.6, 1.7, -21.4) + turn(y=20) @ vec(side * 1.2, 0, 0)), (0.24, 3.4, 0.24), "Metal", (0, 20, 0))
    cars = ((-20, -4.4, 4, "#3f8f84"), (-14.4, -5, -3, "#b9b4a8"), (-4, -4.6, 182, "#b7a7a0"), (8, -5, 0, "#55506a"), (2, -13, 3, "#d8c39a"), (-10, -13.4, 183, "#5a6b52"), (11, -14.6, 0, "#8f6f8c"), (6, -25, 90, "#4d5258"), (-9, -28, 270, "#8f9a8c"))
    for x, z, spin, color in cars:
        put(vehicles.car, (x, 0, z), spin, solid=1.4, surface="Metal", paint=paint(color, 0.7))
    for x, z, seed in ((-2, -19, 1), (-20, -13.6, 2), (14, -20.6, 3)):
        put(shops.bed, (x, 0, z), solid=0.6, surface="Concrete", seed=seed)
        put(streets.palm, (x, 0.4, z), solid=2.4, seed=seed, height=5.6)
    for x, z, spin in ((14, -9, 30), (-6, -9.6, 70)):
        put(shops.cart, (x, 0, z), spin, solid=0.95, surface="Metal")
    for x, z in ((-12, -9.2), (5, -9.2), (-24, -18.4), (12.4, -22.4), (-2, -23.2)):
        put(streets.street_lamp, (x, 0, z), solid=3, surface="Metal", style="new", is_lit=True, strength=12)
    put(shops.vending, (-7.4, 0, 3.4), solid=1.9, surface="Metal")
    put(shops.vending, (4.0, 0, 3.4), solid=1.9, surface="Metal", neon=PINK_NEON, light=PINK_LIGHT)
    for x in (-17.6, 15):
        put(streets.bench, (x, 0, 3.2), solid=0.9, wood=TASTE.panel)
    with level.pens("Lot", (0, 0, 0)) as models:
        for model in models:
            streets.markings(model, [(-31.5, -18.6 + row * 2.9, 4.6, 90) for row in range(4)])
            streets.markings(model, [(x, -4.6, 5, 0) for x in np.arange(-23, 14, 2.9)])
            streets.markings(model, [(x, -13.8, 9, 0) for x in np.arange(-13.5, 15, 2.9)])
            streets.markings(model, [(-0.4, -13.8, 26.2, 90)])
            streets.markings(model, [(x, -26.6, 2.6, 90) for x in range(-32, 18, 6) if x != 10])
            streets.markings(model, [(-8, -29.7, 52, 90)], 0.1)
            for x in FRONT_STALLS:  # wheel stops
                model.box((x, 0.05, -2.2), (1.7, 0.1, 0.16), CREAM)
    for x, z, spin in ((-8, -8.2, 90), (-20.8, -8.2, 90), (11, -8.2, 90), (-17.4, -16, 180), (-12, -25.1, 90), (0, -28.4, 270)):
        put(streets.arrow, (x, 0, z), spin)
    put(streets.zebra, (1.65, 0, -1.4), width=2.7, length=4.4)
    put(streets.zebra, (-9.95, 0, -1.4), width=2.7, length=4.4)
    put(streets.zebra, (10, 0, -26.8), 90, width=6, length=2.6)
    # Along the street, and at the ends of the rows.
    for seed, (x, z, wide, deep) in enumerate(((-4.5, -19, 6.0, 1.9), (6.0, -19, 11.0, 1.9), (-14.45, -13.8, 1.7, 9), (13.6, -13.8, 1.5, 9))):
        put(roadside.bed, (x, 0, z), width=wide, depth=deep, seed=seed)
    for number, x in enumerate(FRONT_STALLS, 1):
        if x not in CROSSINGS:
            put(stall, (x, 0, -6.2), number=number)
    for number, x in enumerate(MIDDLE_STALLS, 13):
        put(stall, (x, 0, -17.6), number=number)
        put(oil, (x, 0, -11.6), number=number + 9)
    for x, z, spin, radius, angle in ((-28.0, -13.0, 0, 4.6, -74), (-10.6, -20.4, 170, 5.6, -62), (-25.4, -15.6, 60, 4.2, 70)):
        put(streets.tyre_marks, (x, 0, z), spin, radius=radius, angle=angle, color=RUBBER)
    with level.pens("Lot", (-8, 0, GALLERY - 0.1 - SEAM)) as models:
        for model in models:
            streets.kerb(model, 52)


def stall(model, number):
    """Ground details of a parking space. The pen is at its number."""
    streets.stall_number(model, number)
    with model.pen(at=(0, 0, 2.1)):
        oil(model, number)


def oil(model, number):
    with model.pen(turned=turn(y=number * 70)):
        streets.stain(model, number, 0.36 + number % 3 * 0.12, OIL, 12)


def furnish_backs(level):
    put = level.put

    def vent(model, wide, pipe=0.0):
        """A barred window with an optional pipe. Wide ones are lit, with curtains."""
        is_lit = wide > 1.2
        model.box((0, 0, -0.02), (wide + 0.24, 1.1, 0.12), streets.CONCRETE)
        model.box((0, -0.5, -0.1), (wide + 0.36, 0.1, 0.2), CREAM.shade(0.9))
        model.box((0, 0, -0.05), (wide, 0.86, 0.1), LIT if is_lit else streets.GLASS)
        for side in (-1, 1) if is_lit else ():
            model.flat([(side * wide / 2, -0.43), (side * wide / 2, 0.43), (side * wide * 0.12, 0.43), (side * wide * 0.34, -0.43)], CURTAIN.shade(0.86), -0.106)
        for number in range(4):
            model.box((wide * (number - 1.5) / 4, 0, -0.11), (0.03, 0.9, 0.03), INK)
        if pipe:
            model.lathe((wide / 2 + 0.7, -2.4, -0.1), [(0.06, 0), (0.06, pipe)], streets.ZINC, sides=6)

    wall = WALL / 2
    for x, y, wide in ((-21.4, 2.6, 1.5), (-15.8, 2.6, 1.1), (-6, 2.6, 1.5), (-25.6, 5.6, 1.5), (-15.8, 5.6, 1.1), (-10.8, 5.6, 1.5)):
        put("Alley", vent, (x, y, 16 + wall), 180, wide=wide, pipe=7.2 * (y < 3))
    for z, y in ((6.4, 2.6), (12.6, 2.6), (7, 5.8), (12, 5.8)):
        put("Passage", vent, (16 + wall, y, z), -90, wide=1.5, pipe=7.2 * (y < 3))
        put("WestEnd", vent, (-28 - wall, y, z + 0.8), 90, wide=1.1)
    put("Passage", interiors.painting, (16 + wall + 0.03, 5.7, 9.5), -90, taste=TASTE, kind="palms", width=2.7, height=2.7)
    put("Passage", roadside.meters, (16 + wall, 1.5, 4.2), -90)
    put("Passage", interiors.painting, (27.0, 2.12, wall + 0.03), 180, taste=TASTE, kind="surf", width=5.2, height=3.0)
    put("Corner", interiors.painting, (27, 2.7, -20 - wall - 0.03), taste=TASTE, kind="rocket", width=4.8, height=2.9)
    for x, kind in ((-20.7, "suds"), (-6, "burger"), (8.7, "heron")):  # murals between the pillars
        put("Alley", interiors.painting, (x, 5.6, 16 + wall + 0.03), 180, taste=TASTE, pictures=shops.PICTURES, kind=kind, width=4.1, height=2.9)
    put("Alley", roadside.duct, (-2.2, 2.75, 16 + wall), 180, height=5.2)
    for x in (-12, 4.9):
        put("Alley", roadside.meters, (x, 1.5, 16 + wall), 180)
    for x, end in ((-17, -13), (-4, 2), (11, 7)):  # above the alley
        put("Alley", roadside.festoon, (x, 0, 16.2), begin=(0, 7.0, 0), end=(end - x, 5.6, 13.9), gap=1.5)
    for x in (-25, -9.7, 14.5):
        put("Alley", streets.canopy, (x, 3.1, 16 + wall), 180, width=2.8, cloth=TEAL)
    for z in (-3, -8.6, -15.6):
        put("EastLane", vent, (30 + wall, 2.7, z), -90, wide=1.1, pipe=4.6)
    for x, color in ((-15, "#4f6a62"), (-5, "#7d5a48")):
        put("Alley", streets.dumpster, (x, 0, 17.3), 180, solid=1.25, surface="Metal", color=paint(color, 0.3))
    for area, places in (("Alley", [(x, 26.2, 4.6, 0) for x in np.arange(-32, -6, 2.9)]), ("Passage", [(x, 13.2, 5, 0) for x in np.arange(18.8, 32, 2.9)])):
        with level.pens(area, (0, 0, 0)) as models:
            for model in models:
                streets.markings(model, places)
        for number, (x, z, *_) in enumerate(places, 1):
            put(area, stall, (x + 1.45, 0, z - 1.7), number=number)
    put("Alley", vehicles.car, (-20, 0, 24), 80, solid=1.4, surface="Metal", paint=paint("#6b6f60", 0.6))
    put("Alley", streets.container, (20, 0, 24.4), 90, solid=2.5, surface="Metal", color=paint("#6d8c7c", 0.3))
    put("Alley", vehicles.police_car, (6, 0, 21.6), 62, solid=1.4, surface="Metal")
    put("Alley", vehicles.police_car, (31.4, 0, 22.6), 12, solid=1.4, surface="Metal")
    for x, z, spin in ((-12, 21.5, 0), (-0.6, 21.6, 14)):
        put("Alley", streets.barrier, (x, 0, z), spin, solid=0.95, surface="Concrete")
    for x, z, size in ((-22, 17.2, 0.9), (-21, 17, 0.7), (-8.2, 17.1, 0.8), (-12.2, 26.6, 1.1)):
        put("Alley", interiors.crate, (x, 0, z), x * 7 % 40, solid=size, size=size)
    for x in (-25, -9.7, 14.5):
        put("Alley", shops.lantern, (x + 1.5, 0, 16 + WALL / 2), 180, strength=5)
    for x in (-27, -12, 0.8, 24):
        put("Alley", streets.street_lamp, (x, 0, 29.4), solid=3, surface="Metal", style="new", is_lit=True, strength=10, has_wall=True)
        level.border((x, 4, 29.75), (0.3, 8, 0.6))  # keeps players from getting stuck behind it
    for x in (-19.5, -2.6):
        put("Alley", streets.air_conditioner, (x, 0, 16.5), 180, solid=0.9, surface="Metal")
    put("WestEnd", interiors.crate, (-31.6, 0, 9.6), 12, solid=1.2, size=1.2)
    for z in (8.6, 14.6):
        put("WestEnd", shops.lantern, (-28 - WALL / 2, 0, z), 90, strength=5)
    put("WestEnd", streets.dumpster, (-29, 0, 13), -90, solid=1.25, surface="Metal", color=paint("#4f6a62", 0.3))
    put("WestEnd", streets.street_lamp, (-33.4, 0, 6), -90, solid=3, surface="Metal", style="new", is_lit=True, strength=10)
    put("Passage", streets.railing, (17, 0, 3.2), length=1.7, color=TEAL, solid=1.05, surface=BARS)
    put("Passage", vehicles.car, (24, 0, 6.4), 40, solid=1.4, surface="Metal", paint=paint("#b7a7a0", 0.7))
    put("Passage", streets.dumpster, (17.2, 0, 13), -90, solid=1.25, surface="Metal", color=paint("#7d5a48", 0.3))
    put("Passage", streets.container, (31.6, 0, 4.6), solid=2.5, surface="Metal", color=paint("#7f8f8a", 0.3))
    put("Passage", streets.street_lamp, (26, 0, 14.6), solid=3, surface="Metal", style="new", is_lit=True, strength=12)
    put("Passage", shops.lantern, (23.2, 0, WALL / 2), 180)
    for number, (area, x, z, size) in enumerate((("Alley", -23.4, 19.8, 1.5), ("Alley", -15.4, 21.6, 1.1), ("Alley", 1.6, 19.9, 1.3), ("Alley", 23, 19, 1.6), ("Passage", 29.2, 8.6, 1.4), ("Passage", 20.4, 9, 1.1), ("Lot", -12.4, -20.6, 1.2), ("Lot", 2.2, -9.6, 1.3), ("Lot", -25.6, -5.6, 1.5))):
        put(area, streets.puddle, (x, 0, z), number * 50, seed=number, size=size)
    for area, x, z, spin, wide, deep in (("Alley", -9.7, 18, 0, 3.2, 2.8), ("Alley", 14.5, 23, 0, 3, 2.4), ("Passage", 18, 9, 0, 2.8, 3.2), ("Passage", 21.5, 1.8, 0, 3.2, 2.6)):
        put(area, streets.hatching, (x, 0, z), spin, width=wide, depth=deep)
    for area, x, z in (("Alley", -18.6, 18.6), ("Alley", 9, 25), ("Passage", 25, 9.4), ("Lot", -9, -18.4), ("Lot", 4.4, -17.4)):
        put(area, streets.manhole, (x, 0, z))
    put("EastLane", interiors.crate, (33, 0, -6), 20, solid=1.1, size=1.1)
    put("EastLane", streets.air_conditioner, (30.5, 0, -4), -90, solid=0.9, surface="Metal")
    for z in (-1.4, -6.4):
        put("EastLane", shops.lantern, (30 + WALL / 2, 0, z), -90, strength=4)
    put("EastLane", shops.lantern, (30 + WALL / 2, 0, -11.4), -90, strength=5)
    put("EastLane", shops.lantern, (30 + WALL / 2, 0, -17), -90, strength=5)
    put("Corner", vehicles.car, (24, 0, -25), 85, solid=1.4, surface="Metal", paint=paint("#55506a", 0.7))
    put("Corner", streets.palm, (31.6, 0, -22), solid=2.4, seed=8, height=6)
    put("Corner", streets.street_lamp, (28, 0, -21.4), solid=3, surface="Metal", style="new", is_lit=True, strength=10)


def build():
    level = Level("StripMall")
    openings(level)
    rooms(level)
    grounds(level)
    for furnish in (gallery, east_roof, furnish_row, furnish_east, furnish_lot, furnish_backs, strip_horizon.surroundings):
        furnish(level)
    level.detail_distances = dict.fromkeys(("Laundromat", "PawnShop", "Diner", "Bank", "BankBack", "Jeweller", "UpperOffice"), 22)
    level.add_alarm("Vault", ((6, 3.1, 14), ALARM_LIGHT, 0.2), ((11, 3.1, 14), ALARM_LIGHT, 0.2))
    level.add_play_of_light("Arcade", shops.NEON_LIGHT)
    return level


# --- The match ---

SUN_TURN, SUN_COLOR, SUN_INTENSITY = (11, 58), "#ff9d66", 0.9
SKY = (vec(0.14, 0.15, 0.38), vec(0.34, 0.21, 0.31), vec(0.1, 0.09, 0.13))
EYES = {"Lot": (-6, 1.8, -8), "Diner": (-4, 1.6, 8.2), "UpperOffice": (-2, 5.6, 7), "Passage": (20, 1.7, 8), "Arcade": (20, 1.6, -15), "PawnShop": (-13, 1.6, 9.3)}
SPOTS = {
    "Lot": ((-16.4, -17.6), 34, (-11.6, -9.4, 200), (-1.4, -8.6, 220)),
    "Gallery": ((-26, 2.6, UP), 88, (-20.6, 2.5, 270, UP), (-13.6, 2.5, 270, UP)),
    "Diner": ((3.4, 4.8), -42, (-0.6, 6.7, 140), (-4.6, 9.8, 130)),
    "PawnShop": ((-8.6, 4.8), -48, (-10.8, 8.9, 160), (-16, 9.2, 120)),
    "Bank": ((15.4, 4.7), -48, (12.6, 9.3, 140), (8.6, 9.4, 120)),
    "Laundromat": ((-20.4, 4.8), -32, (-21.4, 9.4, 140), (-25.4, 10.2, 120)),
    "Jeweller": ((18.8, -0.8), 132, (22.9, -4.6, 300), (26.6, -7.2, 300)),
    "Arcade": ((19, -10.8), 130, (22, -14.9, 300), (26.4, -16.6, 300)),
    "Office": ((3.3, 4.8, UP), -42, (-0.6, 8, 140, UP), (-4.8, 12.4, 150, UP)),
    "Passage": ((30.6, 14.8), 222, (27.4, 10, 40), (20.6, 6.4, 50)),
    "Alley": ((-31, 19), 82, (-24.6, 20.4, 260), (-16.4, 19.6, 265)),
    "Street": ((13, -28.6), -52, (4.4, -22.4, 130), (-4.6, -20.4, 130)),
}


def scene(level):
    air = (
        'SkyTop="#3d3f86" SkyHorizon="#ffa27a" SkyBottom="#6a5070" AmbientTop="#7a78a8" AmbientBottom="#6a5260" '
        'FogColor="#d68f86" FogStart="45" FogEnd="300"'
    )
    match = MapScene(level, air, f'Color="{SUN_COLOR}" Intensity="{SUN_INTENSITY}" CastsShadow="true"', SUN_TURN)
    match.camera("Spectator", "Environment", (-25, 7.5, -27), (12, 42, 0), 62)
    match.camera("Objective", "CutScene", (5.4, 2.2, 4.8), (3, 34, 0), 58)
    match.main_vault((10, 0, 12), 180, (9, 2.6, 14), drill=f"<Drill {VAULT_DRILL}/>")
    match.play_of_light("Arcade", (1.4, 0.5))
    match.add("Heist", "PawnShopSafe", "Heist/StandardSafe", (-13, 0, 15.3), 180, f'<Object name="Drill"><Drill m_Index="1" {SAFE_DRILL}/></Object>')
    match.add("Heist", "JewellerSafe", "Heist/StandardSafe", (29.3, 0, -2.6), 270, f'<Object name="Drill"><Drill m_Index="2" {SAFE_DRILL}/></Object>')
    match.add("Heist", "Van", "Entities/car_van_player", (-19.6, 0, -26.4), 270)
    match.hints(((12, 8.8, 180), (-11, 13.4, 180), (26.6, -4.6, 270)), ((2, 11), (-19.5, 9), (23, -9)))
    match.ambience("night", mall=(-2, 9, 7))
    match.music("lobby", (3.3, 1, 10.4), 14) # from the jukebox
    later = (
        facing(FRONT_DOORS, (-22, -22), (-31, -12), (-27, -3), (-4, -22), (3, -20), (15.6, -21.8)),
        facing(BACK_DOORS, (16, 28.4), (12.6, 26.4), (-3, 28.6), (-12, 28.4), (5, 27)) + facing(((16, 9),), (32.6, 16.6)),
    )
    match.respawn(First=(HEISTERS, POLICE), Second=later)
    for begin, end in (((-25, -19), (-10, -19)), ((-25, -30), (-25, -19)), ((-10, -19), (-10, -30))):
        match.fence("StreetFence", begin, end)
    for begin, end in (((-6.5, 25), (13.5, 25)), ((-6.5, 30), (-6.5, 25)), ((13.5, 25), (13.5, 30))):
        match.fence("YardFence", begin, end)
    match.drop(-13.1, GALLERY, 180, UP)
    match.drop(6.9, GALLERY, 180, UP)
    match.vault(17, 3.2, 0)
    for text, x, color in (("WASH & GO", -23, "#c8ffe8"), ("LUCKY PAWN", -13, "#ffe6b0"), ("ROSIE'S DINER", -2, "#ffc4de"), ("PALM CREDIT", 10, "#e6f4ff")):
        match.sign(text, (x, 3.27, GALLERY - 0.27), 0, 0.42, color)
    for x, text, _, _, color, _ in ROOF_SIGNS:
        match.sign(text, (x, ROOF + 0.72, 4.1 - 0.27), 0, 0.66, color)
    for text, (x, z), high, turned in (("LAUNDRY", (-25, 16), 4.3, 180), ("PAWN SHOP", (-9.7, 16), 4.3, 180), ("DINER", (1, 16), 2.78, 180), ("BANK", (14.5, 16), 4.3, 180), ("BANK", (16, 9), 2.78, -90), ("JEWELS", (21.5, 0), 2.78, 180)):
        out = turn(y=turned) @ vec(0, 0, -WALL / 2 - 0.09)
        match.sign(text, vec(x, high, z) + out, turned, 0.3, "#f0e4cc")  # for players coming from behind
    match.sign("STARLIGHT JEWELS", (18 - WALL / 2 - 0.27, 3.7, -5), 90, 0.44, "#dcc8ff")
    match.sign("ARCADE", (21, 2.7, -20 - WALL / 2 - 0.02), 0, 0.8, "#6f5470")
    match.sign("ARCADE", (18 - WALL / 2 - 0.27, 3.7, -15), 90, 0.66, "#ffc4de")
    for side, turned in ((-1, 20), (1, 200)):
        for text, y, height, color in (("PALM PLAZA", 7.2, 0.44, "#dcc8ff"), ("OPEN LATE", 5.6, 0.46, "#c8ffe8"), ("SHOPS  DINER", 4.5, 0.38, "#ffe6b0")):
            at = vec(-28.6, y, -21.4) + turn(y=20) @ vec(0, 0, side * 0.24)
            match.sign(text, at, turned, height, color)
    return match
