"""A modern bank in the morning: white walls, oak and copper, and an upper floor.

    North   garage yard, where the police start
            stairs        | print room, vault, pantry | stairs
            deposits      | vault hall                | servers        above them: conference, balcony, boardroom
            lounge        | lobby, two floors high    | office
    South   plaza with the heisters' van
"""
import numpy as np

import furnishing
import interiors
import meridian_horizon
import modern
import seats
import streets
import vehicles
from interiors import Taste
from kit import *
from level import ALARM_LIGHT, WALL, Finish, Level
from map_scene import MapScene, facing
from meridian_horizon import EDGE
from modern import COPPER, OAK, PALE_OAK, SLATE, WHITE

FABRIC, GREEN_FABRIC = paint("#a5998a", 0.08), paint("#6f8f7c", 0.08)
TASTE = Taste(OAK, PALE_OAK, WHITE, SLATE, FABRIC, modern.DAYLIGHT, (1.0, 0.93, 0.82), pillow=GREEN_FABRIC)
CABINETS = Taste(SLATE, WHITE, OAK, SLATE, GREEN_FABRIC, modern.DAYLIGHT, (1.0, 0.93, 0.82), pillow=COPPER.but(metal=0, gloss=0.1))

GRAIN = "Materials/HarborBank/Wall"
SLABS, BOARDS, CARPET = "Materials/Ground/Slabs", "Materials/Ground/Boards", "Materials/Ground/Carpet"
TILES, PAVING = "Materials/Ground/Tiles", "Materials/Ground/Paving"
ROAD, PANELS, TERRAZZO = "Materials/Ground/Asphalt", "Materials/Ground/Panels", "Materials/Ground/Terrazzo"

ROUGH = 0.5  # lightmap resolution of shelves and racks, whose many faces would fill the lightmap
ROOM_HEIGHT, UP, UPPER_HEIGHT, LOBBY_HEIGHT, ROOF = 3.8, 4.0, 3.6, 7.6, 8.6
BUILDING = (-22, -12), (22, 16)
FLOORS = 2
FRONTS = EDGE + 0.4  # the ground extends under the neighbouring houses
# Of the yard: the depth of the pavement along the building, and the width of the police's spawn area.
APRON, FORECOURT = 19.2, (-1, 19)

SAFES = {"Vault": (0, 9.2), "Deposits": (-20, 4.5), "Servers": (20, 4.5)}
FRONT_DOORS, BACK_DOORS = ((0, -12),), ((-20, 16), (-7, 16), (20, 16))
# In seconds. With the defaults, the police won three out of four rounds.
VAULT_DRILL, SAFE_DRILL = 'm_TimeToDrill="30" m_TimeToUnjamDrill="3"', 'm_TimeToDrill="26" m_TimeToUnjamDrill="3.5"'
# Where no tree hides the doors.
HEISTERS = facing(FRONT_DOORS, (-19, -29), (-19, -27), *((-17, z) for z in (-29.2, -27.5, -25.8, -24.1)))
POLICE = facing(BACK_DOORS, *((x, z) for x in (0.6, 2.8) for z in (28.6, 26)), (13, 28), (16, 28))


# --- Materials ---


def frame(model, opening):
    """Thin slate frames around doorways and windows."""
    half, low, high = opening.width / 2, opening.bottom, opening.top
    for side in (-1, 1):
        model.box((side * (half + 0.02), (low + high) / 2, 0.03), (0.09, high - low + 0.06, 0.26), SLATE)
    model.box((0, high + 0.02, 0.03), (2 * half + 0.13, 0.09, 0.26), SLATE)
    if opening.kind == "Pane":
        model.box((0, low - 0.02, 0.03), (2 * half + 0.13, 0.07, 0.28), SLATE)


def window_frame(model, opening):
    frame(model, opening)
    half, low, high = opening.width / 2, opening.bottom, opening.top
    if opening.kind == "Pane":
        for number in range(1, max(int(opening.width / 1.3 + 0.5), 1)):
            x = number * opening.width / max(int(opening.width / 1.3 + 0.5), 1) - half
            model.box((x, (low + high) / 2, WALL / 2), (0.05, high - low, 0.09), SLATE)


def fin(model, height):
    """An oak fin for white walls."""
    model.box((0, height / 2, -0.05), (0.12, height, 0.1), OAK)


def front_fin(model, height):
    model.box((0, height / 2, -0.2), (0.16, height, 0.4), WHITE)


DARK_STONE, INLAY = paint("#5d5f60", 0.6), COPPER.but(metal=0, gloss=0.4)
BASE = ((0, 0.1, 0.02, SLATE),)
TOP = ((-0.08, 0, 0.03, SLATE),)


def joint(model, width):
    """The joint between two wainscot boards."""
    model.pane((width / 2, 0.62, -0.033), (0.016, 1.02), INK)


def room_finish(wall=WHITE, floor=paint("#c7c2b8", 0.65), material=SLABS, pillar=None, every=2.0, ceiling=paint("#d6d2c8"), dado=None, over=PANELS):
    """dado: colour of a waist-high wainscot, if there is one."""
    rows = (*BASE, (0.1, 1.12, 0.03, dado), (1.12, 1.15, 0.04, COPPER)) if dado else BASE
    return Finish(wall, floor, ceiling, PLAIN, material, rows, TOP, frame, pillar, every, ceiling_material=over, panel=joint if dado else None)


LOBBY = room_finish(pillar=fin)
OAK_FLOOR = dict(floor=paint("#bd9f7a", 0.45), material=BOARDS)
MOSS = paint("#77846f", 0.2)
SAND_CARPET, GREEN_CARPET = paint("#bdb098"), paint("#7c8a72")
FRONT_ROWS = ((0, 0.4, 0.08, SLATE), (3.62, 4.25, 0.22, WHITE))
FRONT = Finish(paint("#c4c6c2", 0.2), rows=FRONT_ROWS, top_rows=((-0.9, -0.1, 0.3, WHITE), (-0.1, 0.05, 0.36, COPPER)), frame=window_frame, pillar=front_fin, pillars_every=3.0)

BACK = FRONT._replace(wall=paint("#bdab98", 0.15), wall_material=GRAIN)  # in the shade, where grey would look like concrete


# --- The plan ---


def openings(level):
    def hole(x, z, width=1.8, top=2.5, kind="Open", bottom=0.0, floor=0.0):
        level.opening((x, floor, z), width, top, kind, bottom)

    for x in (-2, 2):
        hole(x, -12, 3.2, 2.8, "Glass")
    for x in (-7, 7):
        hole(x, -12, 4.4, 3.3, "Pane", 0.6)
    for x in (-7, 0, 7):
        hole(x, -12, 4.4 if x else 7.2, 3.1, "Pane", 0.3, UP)
    for side in (-1, 1):
        for x in (13, 16, 19):
            hole(side * x, -12, 2.4, 3.0, "Pane", 0.7)
        for x, z in ((10, -9.5), (16, -2), (10, 6.4), (13, 8), (10, 10.5), (7, 12), (10, 14)):
            hole(side * x, z)
        hole(side * 10, -5.8, 3.8, 2.9, "Pane")  # down to the floor: players can break it and enter
        hole(side * 20, 16, kind="Steel")
        hole(side * 20.2, 8, floor=UP)
        hole(side * 10, 6.4, floor=UP)
        hole(side * 10, 1, 3.8, 2.7, "Pane", 0.9, UP)
        for z in (0, 4):
            hole(side * 22, z, 2.4, 2.7, "Pane", 0.8, UP)
    for x, z in ((22, -7), (-7, 16)):
        hole(x, z, kind="Steel")
    for x in (-4.5, 0, 4.5):
        hole(x, 4, 3.6, 3.1)
    hole(0, 12, 3.2, 2.9, "Vault")


def stair_rail(level, area, at, turned, length):
    """Adds a handrail to stairs to the upper floor. It blocks players."""
    level.put(area, modern.stair_rail, at, turned, length=length, height=UP)
    slope = np.degrees(np.arctan2(UP, length))
    middle = vec(at) + turn(y=turned) @ vec(0, UP / 2 + 0.9, length / 2)
    level.solid(tuple(middle), (0.08, 0.1, np.hypot(length, UP)), "Metal", (-slope, turned, 0))


def rooms(level):
    level.room("Lobby", (-10, -12), (10, 4), LOBBY_HEIGHT, LOBBY, sides="ESW")
    level.wall("Lobby", (-10, 4), (10, 4), UP, room_finish(SLATE))
    level.room("VaultHall", (-10, 4), (10, 12), ROOM_HEIGHT, room_finish(dado=SLATE, over=PLAIN))
    steel = ((0, 0.1, 0.04, INK), (1.2, 1.24, 0.03, COPPER))
    level.room("Vault", (-4, 12), (4, 16), ROOM_HEIGHT, Finish(STEEL_EDGE, paint("#8d9290", 0.6), STEEL, PLAIN, TILES, steel, TOP, surface="Metal"))
    level.room("PrintRoom", (-10, 12), (-4, 16), ROOM_HEIGHT, room_finish(floor=GREEN_CARPET, material=CARPET, dado=PALE_OAK))
    level.room("Pantry", (4, 12), (10, 16), ROOM_HEIGHT, room_finish(paint("#b4c0ac"), **OAK_FLOOR, dado=WHITE))
    level.room("Lounge", (-22, -12), (-10, -2), ROOM_HEIGHT, room_finish(paint("#d9d3c6"), **OAK_FLOOR, dado=MOSS, over=PLAIN))
    level.room("Office", (10, -12), (22, -2), ROOM_HEIGHT, room_finish(floor=SAND_CARPET, material=CARPET, dado=PALE_OAK))
    level.room("Deposits", (-22, -2), (-10, 8), ROOM_HEIGHT, room_finish(paint("#d2cdc0"), dado=PALE_OAK))
    level.room("Servers", (10, -2), (22, 8), ROOM_HEIGHT, room_finish(paint("#b3b8a8"), paint("#bdbab2", 0.5), TILES, dado=SLATE))
    level.room("Balcony", (-10, 4), (10, 12), UPPER_HEIGHT, room_finish(**OAK_FLOOR), UP, sides="NEW")
    level.room("Conference", (-22, -2), (-10, 8), UPPER_HEIGHT, room_finish(floor=GREEN_CARPET, material=CARPET, dado=PALE_OAK), UP)
    level.room("Boardroom", (10, -2), (22, 8), UPPER_HEIGHT, room_finish(paint("#d9d3c6"), **OAK_FLOOR, dado=MOSS, over=PLAIN), UP)
    level.join("Lobby", "Balcony")
    for name, side in (("WestStairs", -1), ("EastStairs", 1)):
        west, east = sorted((side * 22, side * 10))
        level.room(name, (west, 8), (east, 16), LOBBY_HEIGHT, room_finish(pillar=fin, every=4.0, dado=MOSS, over=PLAIN))
        level.stairs(name, (side * 11.3, 0, 14.5), side * 90, 2.4, UP, 7.2, PALE_OAK, "Wood")
        west, east = sorted((side * 22, side * 18.5))
        level.platform(name, (west, 8), (east, 16), UP, PALE_OAK)
        level.ground(name, (west, 8), (east, 16), OAK_FLOOR["floor"], BOARDS, UP + 0.005)
        level.put(name, modern.glass_railing, (side * 18.5, UP, 10.65), 90, solid=1.05, surface="Glass", length=5.2)
        stair_rail(level, name, (side * 11.3, 0, 13.24), side * 90, 7.2)
        level.put(name, modern.stair_side, (side * 11.3, 0, 14.5), side * 90, width=2.4, length=7.2, height=UP, side=side)
    level.stairs("Lobby", (-8.5, 0, -3.6), 0, 2.2, UP, 7.6, PALE_OAK, "Wood")
    stair_rail(level, "Lobby", (-7.44, 0, -3.6), 0, 7.6)
    level.put("Lobby", modern.stair_side, (-8.5, 0, -3.6), width=2.2, length=7.6, height=UP, side=1)
    level.put("Lobby", modern.glass_railing, (-4.5, 0, 4), solid=1.05, surface="Glass", length=3.6)
    for begin, end in ((-7.3, 5.5), (7.3, 10)):  # with a gap to drop from
        level.put("Balcony", modern.glass_railing, ((begin + end) / 2, UP, 4.1), solid=1.05, surface="Glass", length=end - begin)


def grounds(level):
    level.area("Plaza", (-EDGE, -0.3, -30), (EDGE, 10, -12))
    level.area("Yard", (-EDGE, -0.3, 16), (EDGE, 10, 30))
    level.area("WestLane", (-EDGE, -0.3, -12), (-22, 10, 16))
    level.area("EastLane", (22, -0.3, -12), (EDGE, 10, 16))
    level.front({"S": "Plaza"}, *BUILDING, ROOF, FRONT)
    level.front({"N": "Yard", "W": "WestLane", "E": "EastLane"}, *BUILDING, ROOF, BACK)
    pale, dark, road = paint("#97938a", 0.3), paint("#a09a8e", 0.2), paint("#6a665f", 0.15)
    level.ground("Plaza", (-EDGE, -24), (EDGE, -12), pale, SLABS)
    for south, north in ((-23.9, -22.2), (-14.7, -12.2)):  # along the kerb and the building
        level.ground("Plaza", (-EDGE, south), (EDGE, north), pale.shade(0.8), PAVING, 0.004)
    level.ground("Plaza", (-EDGE, -30), (EDGE, -24), road, ROAD)
    for name, west, east in (("WestLane", -FRONTS, -22), ("EastLane", 22, FRONTS)):
        level.ground(name, (west, -12), (east, 16), dark, PAVING)
    level.ground("Yard", (-FRONTS, 16), (FRONTS, APRON), dark, PAVING)
    level.ground("Yard", (-FRONTS, APRON), (FRONTS, 30.4), road.shade(1.15), ROAD)
    west, east = FORECOURT
    level.ground("Yard", (west, 24), (east, 30.4), pale, SLABS, 0.006)
    level.carry((-EDGE - 2, -32), (EDGE + 2, 32), thick=1.0)
    for x, z, width, depth in ((-EDGE - 0.5, 0, 1, 62), (EDGE + 0.5, 0, 1, 62), (0, 30.5, 68, 1), (0, -30.5, 68, 1)):
        level.border((x, 5, z), (width, 10, depth))


# --- Props ---


def picture(model, kind, width=1.5, height=1.1):
    interiors.painting(model, TASTE, width, height, kind, modern.PICTURES)


def furnish_lobby(level):
    put = lambda *what, **how: level.put("Lobby", *what, **how)
    for low, high in (((-9.85, -11.85), (9.85, -11.2)), ((-7.2, 2.9), (9.85, 3.55)), ((-9.85, -11.2), (-9.2, -4.0)), ((9.2, -11.2), (9.85, 2.9))):
        level.ground("Lobby", low, high, DARK_STONE, TERRAZZO, 0.004)  # a border around the floor
    with level.pens("Lobby", (1.5, 0.008, -5.6), material=TERRAZZO) as models:
        for model in models:
            with model.pen(turned=turn(x=90), texels=LAID):
                modern.emblem(model, 2.0, DARK_STONE, INLAY, 28)
    put(modern.reception, (1.8, 0, -2.6), solid=1.1, width=5.2)
    put(modern.rug, (1.8, 0, -0.3), width=6.6, depth=3.4, paint=MOSS.but(gloss=0), edge=paint("#c2ad88"), weave="frame")
    put(seats.office_chair, (0.4, 0, -1.4), -20, taste=CABINETS)
    put(modern.globe, (1.5, 5.5, -5.5), radius=1.4)
    with level.pens("Lobby", (1.8, 0, 3.84)) as models:
        for model in models:
            # The parts of the wall between its openings.
            for x, wide in ((-8.66, 1.0), (0.45, 0.84), (-4.05, 0.84), (6.5, 3.2)):
                with model.pen(at=(x, 0, 0)):
                    modern.slats(model, wide, 3.9)
    for side, x, z in ((-1, -4.6, -8.4), (1, 6.6, -8.4)):
        put(modern.rug, (x, 0, z), width=3.6, depth=4.2, paint=paint("#d0bd98"), edge=paint("#a58c64"), weave="lines")
        put(seats.armchair, (x, 0, z - 1.5), 180, solid=0.75, taste=TASTE, width=2.4)
        put(seats.armchair, (x, 0, z + 1.5), solid=0.75, taste=TASTE, width=2.4)
        put(interiors.table, (x, 0, z), solid=0.42, taste=TASTE, width=1.1, depth=0.7, height=0.4)
    for x, z, seed in ((9, -11, 1), (-9, -11, 2), (8.8, 2.6, 3)):
        put(modern.planter, (x, 0, z), solid=0.55, seed=seed, width=1.4, depth=1.4, height=0.55, leaves=0.4, every=0.28)
        put(streets.tree, (x - np.sign(x) * 0.35, 0.5, z), seed=seed, height=3.3, has_grate=False)
    put(modern.planter, (6.9, 0, 0.6), solid=0.9, seed=5, width=2.6)
    put(picture, (-9.82, 5.3, -7.2), -90, kind="meridians", width=4.4, height=2.2)
    put(modern.screen, (9.82, 4.9, -8.8), 90, width=3.2, height=1.8)
    put(modern.screen, (9.82, 4.9, -4.6), 90, width=3.2, height=1.8, shows="rates")
    put(modern.green_wall, (9.85, 0.5, -0.6), 90, width=4.4, height=2.8, seed=4)
    for x in (-6, 6):
        for z in (-9.5, -1.5):
            put(modern.ring_lamp, (x, 0, z), ceiling=LOBBY_HEIGHT, radius=1.1, drop=1.8)
    with level.pens("Lobby", (0, LOBBY_HEIGHT, -4)) as (model, _):
        for number in range(25):  # an oak ceiling
            model.box((number * 0.8 - 9.6, -0.1, 0), (0.3, 0.2, 16), OAK)


# The floor in front of the vault: (inner radius, outer radius, paint, material).
VAULT_RINGS = ((2.3, 2.36, INLAY, PLAIN), (3.1, 4.3, DARK_STONE, TERRAZZO), (4.3, 4.36, INLAY, PLAIN), (3.04, 3.1, INLAY, PLAIN))


def furnish_vault_hall(level):
    """Everything is centred on the vault's door: rings in the floor, light in the ceiling, oak slats on both sides."""
    put = lambda *what, **how: level.put("VaultHall", *what, **how)
    put(furnishing.vault_gate, (0, 0, 11.85), plate=SLATE, ring=COPPER, width=5.2, height=3.6, depth=0.3)
    put(modern.half_rings, (0, 0, 11.85), bands=VAULT_RINGS)
    put(modern.half_ring_lamp, (0, 0, 11.85), ceiling=ROOM_HEIGHT, radius=4.0)
    put(modern.rays, (0, ROOM_HEIGHT, 11.85), near=1.2, far=3.6, begin=-170, end=-10, count=17)
    put(modern.rays, (0, ROOM_HEIGHT, 11.85), near=4.4, far=7.3, begin=-130, end=-50, count=11)
    for side in (-1, 1):
        level.solid((side * 2.05, 1.8, 11.7), (1.1, 3.6, 0.3), "Metal")
        with level.pens("VaultHall", (side * 4.0, 0, 11.8)) as models:
            for model in models:
                modern.slats(model, 2.6, ROOM_HEIGHT)
        put(modern.white_square, (side * 2.25, 0, 7.2), solid=3.7, surface="Concrete", height=ROOM_HEIGHT)
        put(modern.round_rug, (side * 7.3, 0, 8.2), radius=1.6, paint=paint("#a9a08c"), edge=DARK_STONE.but(gloss=0))
        put(seats.armchair, (side * 7, 0, 8.2), side * 90, solid=0.75, taste=TASTE, width=2.2)
        put(modern.planter, (side * 4.6, 0, 6.0), solid=0.9, seed=8 + side, width=1.9)
        put(modern.baffles, (side * 7.4, ROOM_HEIGHT, 8), width=4.8, depth=7.6)
        put(modern.strip_lamp, (side * 7.4, 0, 8), ceiling=ROOM_HEIGHT - 0.2, length=3.4)
        put(picture, (side * 9.82, 2.0, 8.45), side * 90, kind="leaf" if side < 0 else "dunes", width=1.6, height=1.2)
        for x in (8.45, 9.3):
            put(modern.cash_machine, (side * x, 0, 11.82))


# Sound absorbers in the lounge, around its lamps.
FELT = tuple(
    (x, z, radius, drop, paint(color, 0.05))
    for x, z, radius, drop, color in (
        (-3.2, 2.9, 1.5, 0.3, "#8f9a84"),
        (-0.6, 1.5, 1.2, 0.45, "#d8ccb0"),
        (-0.5, -1.7, 1.5, 0.3, "#8f9a84"),
        (-3.6, -3.1, 1.2, 0.45, "#c08a64"),
        (2.6, 3.0, 1.4, 0.3, "#d8ccb0"),
        (4.4, 0.8, 0.9, 0.45, "#c08a64"),
        (3.6, -2.6, 1.5, 0.35, "#8f9a84"),
    )
)


def furnish_west(level):
    put = level.put
    # Lounge
    for x, z, spin in ((-18.4, -5.2, 0), (-18.4, -8.8, 180), (-20.6, -7, -90)):
        put("Lounge", seats.armchair, (x, 0, z), spin, solid=0.75, taste=CABINETS, width=1.7)
    put("Lounge", modern.round_rug, (-18.2, 0, -7), radius=2.7, paint=paint("#cbbb9c"), edge=paint("#a78f6a"))
    put("Lounge", interiors.table, (-18.2, 0, -7), solid=0.42, taste=TASTE, width=1.2, height=0.4)
    put("Lounge", modern.reception, (-13.4, 0, -10.3), 180, solid=1.1, width=3.2)
    put("Lounge", modern.planter, (-18.4, 0, -11.4), solid=0.9, seed=11, width=2.4)
    for z, spin, seed in ((-4.225, 180, 35), (-4.675, 0, 36)):  # blocks the view through to the safe
        put("Lounge", interiors.shelf, (-14.4, 0, z), spin, solid=2.2, taste=TASTE, width=3, seed=seed, full="files", texels=ROUGH)
    put("Lounge", interiors.shelf, (-19.2, 0, -2.45), solid=2.2, taste=TASTE, width=3.2, seed=31, full="files", texels=ROUGH)
    put("Lounge", picture, (-21.82, 1.9, -9.8), -90, kind="skyline", width=1.6, height=1.6)
    put("Lounge", modern.felt_discs, (-16, ROOM_HEIGHT, -7), places=FELT)
    put("Lounge", modern.ceiling_line, (-16, ROOM_HEIGHT, -7), width=11.4, depth=9.4)
    for x in (-19, -14):
        put("Lounge", modern.ring_lamp, (x, 0, -7), ceiling=ROOM_HEIGHT, radius=0.7, drop=0.7)
    # Deposits, with a safe
    put("Deposits", modern.safe_wall, (-21.85, 0, 4.5), -90)
    put("Deposits", modern.rug, (-12.2, 0, 1.2), width=3.2, depth=2.2, paint=paint("#8d8577"), edge=paint("#5d574e"))
    put("Deposits", interiors.deposit_boxes, (-15.2, 0, 4.4), 90, solid=2.4, surface="Metal", taste=CABINETS, width=4, texels=ROUGH)
    put("Deposits", interiors.deposit_boxes, (-14.8, 0, 4.4), -90, solid=2.4, surface="Metal", taste=CABINETS, width=4, texels=ROUGH)
    put("Deposits", interiors.deposit_boxes, (-18.6, 0, -1.65), 180, solid=2.4, surface="Metal", taste=CABINETS, width=3.2, texels=ROUGH)
    put("Deposits", interiors.table, (-12.4, 0, 1.4), solid=0.76, taste=TASTE, width=2)
    put("Deposits", interiors.table, (-19.2, 0, 1.4), solid=0.76, taste=TASTE, width=1.8)
    put("Deposits", interiors.money, (-19.2, 0.76, 1.4), width=0.9, depth=0.5, seed=5)
    for x, z in ((-18.6, 3), (-12.6, 3)):
        put("Deposits", modern.strip_lamp, (x, 0, z), 90, ceiling=ROOM_HEIGHT, length=5)
    put("Deposits", picture, (-21.82, 1.9, 1.2), -90, kind="weave", width=2.0, height=1.3)
    put("Deposits", modern.screen, (-18.2, 1.9, 7.84), width=2.0, height=1.1)
    put("Deposits", modern.rug, (-18.6, 0, 4.4), 90, width=5, depth=2.6, paint=paint("#b9a27c"), edge=paint("#7d6650"), weave="band")
    put("Deposits", modern.slats, (-15.25, 0, 7.84), width=2.4, height=ROOM_HEIGHT)
    put("Deposits", modern.planter, (-21.2, 0, -0.6), 90, solid=0.9, seed=23, width=1.6)
    put("Deposits", modern.baffles, (-18.6, ROOM_HEIGHT, 3), width=6.2, depth=9.6)
    put("Deposits", modern.ceiling_line, (-16, ROOM_HEIGHT, 3), width=11.4, depth=9.4)
    # Above the table where deposit boxes are emptied.
    put("Deposits", picture, (-10.18, 1.95, 1.6), 90, kind="shapes", width=2.6, height=1.5)
    put("Deposits", modern.screen, (-12.4, 2.1, -1.82), 180, width=2.6, height=1.4, shows="rates")
    put("Deposits", interiors.clock, (-11.1, 2.5, 7.82), taste=TASTE, radius=0.34)
    put("Deposits", interiors.money, (-12.9, 0.76, 1.4), width=0.7, depth=0.5, seed=6)
    put("Deposits", interiors.computer, (-11.9, 0.76, 1.4), 180)
    # Stairs
    put("WestStairs", modern.planter, (-13.6, 0, 9.7), solid=0.9, seed=12, width=2.0)
    for name, side, taste in (("WestStairs", -1, TASTE), ("EastStairs", 1, CABINETS)):  # under the steps
        put(name, interiors.shelf, (side * 17.2, 0, 13.02), solid=2.2, taste=taste, width=2.2, seed=50 + side, full="files", texels=ROUGH)
        put(name, interiors.cabinet, (side * 14.8, 0, 12.96), solid=1.32, taste=taste, count=3)
        put(name, modern.rug, (side * 14.8, 0, 10.8), width=5, depth=2.4, paint=paint("#b98f6c" if side < 0 else "#8d8f84"), edge=paint("#dccfb4"), weave="lines" if side < 0 else "fields")
        put(name, modern.slats, (side * 16.2, 0, 8.18), 180, width=3.0, height=3.6)
    for name, side in (("WestStairs", -1), ("EastStairs", 1)):  # high above the steps
        put(name, modern.slats, (side * 16, UP + 0.2, 15.85), width=3.8, height=3.1)
        put(name, modern.strip_lamp, (side * 20.2, UP, 12), 90, ceiling=LOBBY_HEIGHT - UP, length=4, strength=4.2)
        put(name, modern.emblem, (side * 16, UP + 1.75, 15.73), radius=1.15, ground=WHITE, line=INLAY, sides=16)
        put(name, picture, (side * 10.18, UP + 1.7, 14), side * -90, kind="weave" if side < 0 else "meridians", width=2.6, height=1.8)
    put("WestStairs", modern.globe_lamps, (-15, 0, 11), ceiling=LOBBY_HEIGHT)
    put("WestStairs", picture, (-21.82, 2.0, 10.0), -90, kind="dunes", width=2.4, height=1.5)
    put("WestStairs", picture, (-15.6, 5.4, 8.18), 180, kind="leaf", width=2.6, height=1.6)
    # Conference room, upstairs
    put("Conference", interiors.table, (-16, UP, 3), solid=0.76, taste=TASTE, width=4.4, depth=1.6)
    for x in (-17.5, -16, -14.5):
        for side in (-1, 1):
            put("Conference", modern.meeting_chair, (x, UP, 3 + side * 1.2), 90 - side * 90, taste=TASTE)
    put("Conference", modern.planter, (-21.2, UP, 6.4), 90, solid=0.95, seed=42, width=2.0)
    put("Conference", interiors.cabinet, (-14.6, UP, 7.5), solid=0.95, taste=TASTE, width=0.8, height=0.95, drawers=2, count=4)
    put("Conference", modern.white_board, (-14, UP + 1.7, -1.82), 180)
    put("Conference", modern.screen, (-17.6, UP + 1.8, -1.82), 180, shows="bars")
    put("Conference", modern.ring_lamp, (-16, UP, 3), ceiling=UPPER_HEIGHT, radius=1.1, drop=0.8)
    put("Conference", modern.rug, (-16, UP, 3), width=7.2, depth=4.6, paint=paint("#cdbfa0"), edge=paint("#5f6b5a"), weave="frame")
    put("Conference", modern.slats, (-21.82, UP, 2), -90, width=1.5, height=UPPER_HEIGHT)
    for x in (-19.6, -12.4):
        put("Conference", modern.strip_lamp, (x, UP, 3), 90, ceiling=UPPER_HEIGHT, length=5)


def furnish_east(level):
    put = level.put
    # Office
    for x in (13.6, 18.2):
        for z, spin in ((-9.2, 0), (-7.7, 180)):
            put("Office", interiors.desk, (x, 0, z), spin + 180, solid=0.8, taste=TASTE, width=2.4, seed=int(x + z), has_lamp=False)
            put("Office", interiors.computer, (x, 0.8, z + (0.1 if spin == 0 else -0.1)), spin)
            put("Office", seats.office_chair, (x, 0, z + (-0.9 if spin == 0 else 0.9)), spin + 180, taste=TASTE)
    put("Office", modern.rug, (15.9, 0, -8.45), width=9.4, depth=5.0, paint=MOSS.but(gloss=0), edge=paint("#c2ad88"))
    put("Office", modern.rug, (18.6, 0, -4.2), 180, width=4.6, depth=1.8, paint=paint("#958d7c"), edge=paint("#5f6b5a"), weave="fields")
    put("Office", interiors.cabinet, (18.6, 0, -2.5), solid=1.32, surface="Metal", taste=CABINETS, count=4)
    put("Office", interiors.water_cooler, (21.4, 0, -3.4), 90, solid=1.4)
    put("Office", modern.white_board, (13, 1.7, -2.18))
    put("Office", modern.baffles, (15.9, ROOM_HEIGHT, -8.4), 90, width=5.4, depth=10.4)
    put("Office", modern.planter, (21.4, 0, -10), 90, solid=0.9, seed=14, width=2.2)
    for z, spin, seed in ((-4.225, 180, 37), (-4.675, 0, 38)):
        put("Office", interiors.shelf, (14.4, 0, z), spin, solid=2.2, taste=CABINETS, width=3, seed=seed, full="boxes", texels=ROUGH)
    for x in (13.6, 18.2):
        put("Office", modern.strip_lamp, (x, 0, -8.4), ceiling=ROOM_HEIGHT, length=3, strength=3.4)
        put("Office", modern.strip_lamp, (x, 0, -4.4), ceiling=ROOM_HEIGHT, length=3, strength=3.4)
    # Servers, with a safe
    put("Servers", modern.safe_wall, (21.85, 0, 4.5), 90)
    put("Servers", modern.duct, (14.9, 3.3, 3), 90, length=9.4)
    for x, length in ((17.2, 9.4), (20.6, 9.4), (11.2, 9.4)):
        put("Servers", modern.duct, (x, 3.3, 3), 90, length=length)
    put("Servers", modern.ceiling_line, (16, ROOM_HEIGHT, 3), width=11.4, depth=9.4)
    put("Servers", modern.rack, (15.3, 0, 4.4), -90, solid=2.2, surface="Metal", seed=1, count=5, texels=ROUGH)
    put("Servers", modern.rack, (14.55, 0, 4.4), 90, solid=2.2, surface="Metal", seed=2, count=5, texels=ROUGH)
    put("Servers", modern.rack, (18.8, 0, -1.4), 180, solid=2.2, surface="Metal", seed=3, count=4, texels=ROUGH)
    put("Servers", modern.rack, (12.4, 0, -1.4), 180, solid=2.2, surface="Metal", seed=4, count=3, texels=ROUGH)
    put("Servers", interiors.desk, (19.4, 0, 1.6), 0, solid=0.8, taste=CABINETS, seed=8, has_lamp=False)
    put("Servers", interiors.computer, (19.4, 0.8, 1.5), 180)
    put("Servers", interiors.extinguisher, (21.8, 0, 7), 90)
    put("Servers", modern.rug, (18.6, 0, 4.4), 90, width=5, depth=2.2, paint=paint("#6f7a70"), edge=paint("#a9a79c"), weave="frame")
    put("Servers", modern.slats, (15.25, 0, 7.84), width=2.4, height=ROOM_HEIGHT)
    for x, z in ((18.6, 3), (12.4, 3)):
        put("Servers", modern.strip_lamp, (x, 0, z), 90, ceiling=ROOM_HEIGHT, length=5)
    put("Servers", modern.screen, (18.4, 1.9, 7.84), width=2.4, height=1.3, shows="bars")
    put("Servers", modern.screen, (10.18, 2.0, 1.6), -90, width=3.0, height=1.5, shows="rates")
    put("Servers", interiors.clock, (11.1, 2.5, 7.82), taste=TASTE, radius=0.34)
    for edge, color in ((0, paint("#d9d5c8", 0.3)), (0.1, paint("#85897f", 0.4))):  # an aisle between the racks
        level.ground("Servers", (11.1 + edge, -0.7 + edge), (13.7 - edge, 7.2 - edge), color, TILES, 0.004 + edge * 0.05)
    put("Servers", interiors.cabinet, (21.5, 0, 0.4), 90, solid=1.32, surface="Metal", taste=CABINETS, count=2)
    # Stairs
    put("EastStairs", modern.planter, (13.6, 0, 9.7), solid=0.9, seed=13, width=2.0)
    put("EastStairs", modern.globe_lamps, (15, 0, 11), ceiling=LOBBY_HEIGHT)
    put("EastStairs", picture, (21.82, 2.0, 10.0), 90, kind="shapes", width=2.4, height=1.5)
    put("EastStairs", picture, (15.6, 5.4, 8.18), 180, kind="skyline", width=2.6, height=1.6)
    # Boardroom, upstairs
    put("Boardroom", interiors.table, (16, UP, 3), 90, solid=0.76, taste=CABINETS, width=4.4, depth=1.5)
    for z in (1.5, 3, 4.5):
        for side in (-1, 1):
            put("Boardroom", modern.meeting_chair, (16 + side * 1.2, UP, z), side * 90, taste=CABINETS)
    put("Boardroom", modern.rug, (16, UP, 3), 90, width=6.2, depth=4.2, paint=paint("#86907a"), edge=paint("#d8c7a6"), weave="half")
    put("Boardroom", modern.planter, (21.2, UP, 6.4), 90, solid=0.95, seed=41, width=2.0)
    put("Boardroom", interiors.shelf, (12.6, UP, -1.5), 180, solid=2.2, taste=TASTE, width=3, seed=33, full="files", texels=ROUGH)
    put("Boardroom", picture, (17.6, UP + 1.8, -1.82), 180, kind="arcs", width=2.4, height=1.4)
    put("Boardroom", modern.ring_lamp, (16, UP, 3), ceiling=UPPER_HEIGHT, radius=1.1, drop=0.8)
    put("Boardroom", modern.baffles, (16, UP + UPPER_HEIGHT, 3), width=5.4, depth=7.0)
    put("Boardroom", modern.slats, (21.82, UP, 2), 90, width=1.5, height=UPPER_HEIGHT)
    for x in (19.6, 12.4):
        put("Boardroom", modern.strip_lamp, (x, UP, 3), 90, ceiling=UPPER_HEIGHT, length=5)


def furnish_back(level):
    put = level.put
    for side in (-1, 1):
        put("Vault", interiors.deposit_boxes, (side * 3.66, 0, 14.2), side * 90, solid=2.4, surface="Metal", taste=CABINETS, width=2.8, texels=ROUGH)
    put("Vault", interiors.deposit_boxes, (0, 0, 15.66), solid=2.4, surface="Metal", taste=CABINETS, width=6.4, texels=ROUGH)
    for x in (-2.2, 2.2):
        put("Vault", interiors.trolley, (x, 0, 15.1), solid=0.85, surface="Metal", seed=int(x))
    for z in (13.4, 14.8):
        put("Vault", modern.strip_lamp, (0, 0, z), ceiling=ROOM_HEIGHT, length=4)
    put("PrintRoom", interiors.cabinet, (-4.6, 0, 14), 90, solid=1.32, surface="Metal", taste=CABINETS, count=3)
    put("PrintRoom", interiors.boxes, (-8.9, 0, 15.2), solid=0.8, surface="Paper", seed=4)
    put("PrintRoom", interiors.notice_board, (-4.7, 1.8, 15.82), taste=TASTE, width=1.2)
    put("PrintRoom", modern.copier, (-9.45, 0, 12.7), -90, solid=1.05)
    put("PrintRoom", picture, (-9.0, 1.95, 15.82), kind="leaf", width=1.1, height=0.8)
    put("PrintRoom", modern.white_board, (-4.18, 2.1, 14), 90, width=1.8, height=1.0)
    put("PrintRoom", modern.strip_lamp, (-7, 0, 14), ceiling=ROOM_HEIGHT, length=2.4)
    put("Pantry", interiors.cabinet, (6.4, 0, 15.5), solid=0.95, taste=TASTE, width=0.8, height=0.95, drawers=2, count=4)
    put("Pantry", modern.kitchen, (6.4, 0.95, 15.82), width=3.2)
    put("Pantry", interiors.table, (5.6, 0, 13), solid=0.76, taste=TASTE, width=1.1)
    for x in (4.75, 6.45):
        put("Pantry", modern.stool, (x, 0, 13))
    put("Pantry", picture, (4.18, 1.95, 13.2), -90, kind="dunes", width=1.5, height=1.0)
    put("Pantry", picture, (5.15, 1.95, 12.18), 180, kind="arcs", width=1.3, height=0.9)
    put("Pantry", interiors.clock, (8.6, 2.75, 12.18), 180, taste=TASTE)
    put("Pantry", interiors.water_cooler, (9.4, 0, 15.4), solid=1.4)
    put("Pantry", modern.ring_lamp, (7, 0, 14), ceiling=ROOM_HEIGHT, radius=0.6, drop=0.7)
    # Balcony
    put("Balcony", modern.rug, (0, UP, 9.6), width=5.2, depth=3.0, paint=MOSS.but(gloss=0), edge=paint("#c2ad88"), weave="band")
    for x in (-6, 5.4):
        put("Balcony", modern.round_rug, (x, UP, 7.9), radius=1.9, paint=paint("#c9bda2"), edge=paint("#9c7a5c"))
    put("Balcony", interiors.desk, (0, UP, 9.4), solid=0.8, taste=TASTE, width=2.6, seed=21)
    put("Balcony", seats.office_chair, (0, UP, 10.4), taste=TASTE)
    for x, seed in ((-6, 15), (5.4, 16)):
        put("Balcony", modern.planter, (x, UP, 8), solid=0.95, seed=seed, width=2.2)
    for x in (-5.4, 3.6, 7.4):
        put("Balcony", interiors.shelf, (x, UP, 11.55), solid=2.2, taste=TASTE, width=2.4, seed=int(40 + x), full="files", texels=ROUGH)
    for x in (-6, 0, 6):
        put("Balcony", modern.strip_lamp, (x, UP, 8), ceiling=UPPER_HEIGHT, length=3)


# Of the offices behind the fake windows: walls, and things on shelves.
WALLS = tuple(paint(color, glow=0.02) for color in ("#bfae8f", "#a9ada2", "#c2ab94", "#9fa99a"))
FILES = tuple(paint(color, 0.1) for color in ("#b0714a", "#6f8f7c", "#e0d6c0", "#4d5664", "#c9a35c"))
WINDOW, BACK_WALL = vec(1.2, 0.75), vec(0.68, 0.4)  # half sizes of a fake window, and of the far wall seen through it
FAR_END = vec(0, -0.08)  # middle of the far wall


def office_window(model, seed):
    """A fake window with an office painted on it in perspective, as if it was as deep as wide."""
    draw = np.random.default_rng(seed)
    wall = WALLS[seed % 4]
    model.box((0, 0, -0.03), (2.6, 1.7, 0.12), SLATE)
    model.box((0, -0.9, -0.1), (2.8, 0.09, 0.26), WHITE)
    near = [vec(x, y) * WINDOW for x, y in ((-1, -1), (-1, 1), (1, 1), (1, -1))]
    far = [FAR_END + vec(x, y) * BACK_WALL for x, y in ((-1, -1), (-1, 1), (1, 1), (1, -1))]
    for side, color in enumerate((wall.shade(0.7), WHITE.but(glow=0.05), wall.shade(0.82), OAK.shade(0.55))):  # west, ceiling, east, floor
        other = (side + 1) % 4
        model.flat([near[side], near[other], far[other], far[side]], color, -0.094)
    model.flat(far, wall, -0.094)
    at = lambda x, y, deep: (vec(x, y) * WINDOW) * (1 - deep) + (FAR_END + vec(x, y) * BACK_WALL) * deep  # on the room's sides
    for x in (-0.5, 0.4):  # lamps along the ceiling
        model.flat([at(x, 1, 0.15), at(x + 0.12, 1, 0.15), at(x + 0.12, 1, 0.8), at(x, 1, 0.8)], modern.DAYLIGHT, -0.097)
    _far_wall(model, draw, seed % 3)
    left = draw.uniform(-0.9, 0.0)  # a desk with a screen near the window
    model.pane((left + 0.45, -0.6, -0.1), (1.0, 0.3), SLATE.shade(0.8))
    model.pane((left + 0.45, -0.44, -0.103), (1.1, 0.05), PALE_OAK)
    model.pane((left + 0.35, -0.26, -0.103), (0.36, 0.24), INK)
    slats = (0, 9, 3, 0, 5, 2)[seed % 6]
    for number in range(slats):
        model.pane((0, 0.72 - number * 0.08, -0.106), (2.4, 0.058), modern.BLIND)
    for x in (-0.4, 0.8):
        model.box((x, 0, -0.1), (0.05, 1.5, 0.05), SLATE)


def _far_wall(model, draw, kind):
    """Shelves, a painting or a door on the far wall of a fake office."""
    if kind == 0:
        for y in (-0.3, -0.06):
            model.pane((-0.12, y, -0.097), (0.86, 0.025), OAK.shade(0.7))
            for number in range(9):
                tall = draw.uniform(0.1, 0.17)
                model.pane((number * 0.09 - 0.48, y + 0.0125 + tall / 2, -0.097), (0.075, tall), FILES[draw.integers(5)].shade(0.85))
    elif kind == 1:
        model.pane((0.16, 0.02, -0.097), (0.5, 0.32), SLATE)
        model.pane((0.16, 0.02, -0.1), (0.44, 0.26), FILES[2])
        model.flat([(-0.06, -0.11), (-0.06, 0.0), (0.1, 0.07), (0.38, -0.05), (0.38, -0.11)], FILES[draw.integers(2)], -0.102)
    else:
        model.pane((-0.3, -0.2, -0.097), (0.28, 0.56), PALE_OAK.shade(0.8))
        model.pane((0.3, -0.3, -0.097), (0.14, 0.2), FILES[draw.integers(3)])
        for lean, high in ((-0.16, 0.02), (0.0, 0.12), (0.16, 0.0)):
            model.flat([(0.3, -0.22), (0.26 + lean / 2, high / 2 - 0.1), (0.3 + lean, high), (0.34 + lean / 2, high / 2 - 0.1)], modern.LEAVES[draw.integers(2)], -0.1)


def blind_windows(level):
    """Fake office windows on the long walls."""
    (west, south), (east, north) = BUILDING
    for number in range(15):
        x = (number + 0.5) * (east - west) / 15 + west
        level.put("Yard", office_window, (x, 6.0, north + WALL / 2), 180, seed=number * 7 % 16)
        if all(abs(x - door) > 2.4 for door in (-20, -7, 20)):
            if number in (3, 9, 11):
                level.put("Yard", modern.green_wall, (x, 0.6, north + WALL / 2), 180, width=2.6, height=2.7, seed=number)
            else:
                level.put("Yard", office_window, (x, 2.3, north + WALL / 2), 180, seed=number * 5 % 16 + 1)
    for x in (-19, -16, -13, 13, 16, 19):
        level.put("Plaza", office_window, (x, 5.95, south - WALL / 2), seed=x % 7)
    for number in range(9):
        z = number * 3.1 - 10.5
        for side, name in ((-1, "WestLane"), (1, "EastLane")):
            if not -2 < z < 6:
                level.put(name, office_window, (side * (22 + WALL / 2), 6.0, z), side * -90, seed=number * 3)
            if number % 2 and abs(z + 7) > 2.6:
                level.put(name, office_window, (side * (22 + WALL / 2), 2.3, z), side * -90, seed=number * 3 + 1)


BAND, FIELD = paint("#8f887b", 0.3), paint("#77756f", 0.3)  # in the pavement
# Darker, because the sun would overexpose the original white, and turn oak yellow.
OUTSIDE_WHITE, SUNLIT_OAK = WHITE.shade(0.9), paint("#8f6f4e", 0.2)


def furnish_plaza(level):
    put = lambda *what, **how: level.put("Plaza", *what, **how)
    blind_windows(level)
    with level.pens("Plaza", (0, 3.5, -13.6)) as models:  # canopy over the doors
        for model in models:
            model.box((0, 0, 0), (9.6, 0.24, 3.2), WHITE, bevel=0.03)
            for number in range(0 if model.is_far else 14):
                model.box((number * 0.68 - 4.42, -0.16, 0), (0.3, 0.08, 3.1), OAK)
            for x in (-4.5, 4.5):
                model.lathe((x, -3.5, -1.3), [(0.09, 0), (0.09, 3.4)], COPPER, sides=12)
    with level.pens("Plaza", (0, 0, 0), material=SLABS) as models:  # darker fields, and a way from the street to the doors
        for model in models:
            with model.pen(texels=LAID):
                for west, east in ((-31.9, -27), (-18, -9), (9, 18), (27, 31.9), (-3.4, 3.4)):
                    streets.rectangle(model, (west, -22), (east, -14.9), FIELD, 0.003)
    with level.pens("Plaza", (0, 0, 0)) as models:  # stripes in the pavement, and a ring around the fountain
        for model in models:
            for x in (-27, -18, -9, 9, 18, 27):
                streets.painted(model, [(x - 0.2, -23.8), (x - 0.2, -12.5), (x + 0.2, -12.5), (x + 0.2, -23.8)], BAND, 0.006)
            for z in (-14.9, -22.0):
                streets.painted(model, [(-31.9, z - 0.2), (-31.9, z + 0.2), (31.9, z + 0.2), (31.9, z - 0.2)], BAND, 0.009)
            for radius, color, height in ((4.1, COPPER.but(metal=0, gloss=0.3), 0.012), (3.9, BAND, 0.016), (3.3, modern.WHITE.shade(0.85), 0.02)):
                streets.painted(model, [(np.cos(a) * radius, np.sin(a) * radius - 19.6) for a in np.arange(24) * np.pi / 12], color, height)
    for x, z, cloth in ((-16.9, -18.7, COPPER), (-13.5, -19.1, GREEN_FABRIC), (15.8, -16.0, COPPER), (17.4, -22.0, GREEN_FABRIC)):
        put(streets.parasol, (x, 0, z), x * 9, solid=0.76, surface="Metal", cloth=cloth.but(metal=0, gloss=0.1), other=modern.WHITE)
        for shift in (-0.85, 0.85):
            put(modern.stool, (x + shift, 0, z), wood=SUNLIT_OAK)
    put(modern.fountain, (0, 0, -19.6))
    for turned in (0, 45, 90, 135):  # four overlapping boxes form an octagon
        level.solid((0, 0.25, -19.6), (4.7, 0.5, 4.7 * np.tan(np.pi / 8)), turned=(0, turned, 0))
    for radius, thick, turned in modern.FOUNTAIN_RINGS:
        for angle in np.arange(15, 360, 30):
            spin = turned @ turn(y=angle)
            size = 2 * thick, 3.2 * thick, radius * np.radians(30)
            level.solid(vec(0, 1.65, -19.6) + spin @ vec(radius, 0, 0), size, "Metal", tuple(angles(spin)), takes_holes=False, stops_people=False)
    for x, z, seed in ((-12, -15.8, 1), (12, -17.4, 2), (-19.5, -15.4, 3), (20, -19, 4)):
        put(modern.planter, (x, 0, z), solid=0.6, surface="Concrete", seed=seed, width=4, depth=2.4, height=0.55, leaves=0.62, every=0.34, wall=OUTSIDE_WHITE)
        for shift in (-1.1, 1.1):
            put(streets.tree, (x + shift, 0.5, z), solid=0, seed=seed * 10 + int(shift > 0), height=4.4, has_grate=False)
    for x, z, spin in ((-7, -16.6, 180), (7, -16.6, 180), (-6, -22.6, 0), (6.5, -22.6, 0)):
        put(streets.bench, (x, 0, z), spin, solid=0.9, wood=SUNLIT_OAK)
    for x in (-26, -9, 9, 26):
        put(streets.street_lamp, (x, 0, -23.6), 0, solid=3, surface="Metal", style="new")
    with level.pens("Plaza", (0, 0, -24)) as models:
        for model in models:
            if not model.is_far:
                streets.kerb(model, 2 * EDGE)
            streets.markings(model, [(x, -3, 2.6, 90) for x in range(-30, 31, 6)])
            streets.markings(model, [(0, -0.4, 2 * EDGE, 90), (0, -5.7, 2 * EDGE, 90)], 0.1)
    put(streets.zebra, (4, 0, -27), 90, width=5.6, length=3)
    for x, z, spin, color in ((-8, -25.4, 90, "#7f8a6c"), (12, -28.4, 270, "#c9c9c4"), (21, -25.5, 90, "#56665a"), (-1.5, -28.3, 268, "#4d5258")):
        put(vehicles.car, (x, 0, z), spin, solid=1.4, surface="Metal", paint=paint(color, 0.7))
    for x in range(-15, 16, 5):
        put(streets.bollard, (x, 0, -23.2), solid=0.8, surface="Metal", color=SLATE)


def furnish_lanes(level):
    put = level.put
    for name, side in (("WestLane", -1), ("EastLane", 1)):
        put(name, modern.planter, (side * 28.6, 0, -4), 90, solid=1.1, surface="Concrete", seed=20 + side, width=5, depth=1.4, height=0.8, every=0.25, wall=OUTSIDE_WHITE)
        put(name, vehicles.car, (side * 28.4, 0, 9.4), 4, solid=1.4, surface="Metal", paint=paint("#6b7f72" if side > 0 else "#a3a096", 0.7))
        put(name, streets.dumpster, (side * 23.2, 0, 3), side * -90, solid=1.25, surface="Metal", color=paint("#66705c", 0.3))
        put(name, streets.bench, (side * 23, 0, -9.6), side * 90, solid=0.9, wood=SUNLIT_OAK)
        put(name, streets.street_lamp, (side * 30.6, 0, 2), side * 90, solid=3, surface="Metal", style="new")
        for z in (6, 8):
            put(name, streets.air_conditioner, (side * 22.45, 0, z), side * -90, solid=0.9, surface="Metal")
    for z in (-7.33, -4.22):  # between the facade's fins
        put("WestLane", modern.green_wall, (-22 - WALL / 2, 0.6, z), 90, width=2.8, height=2.7, seed=int(-z))
    put("EastStairs", modern.green_wall, (21.85, 4.3, 13.4), 90, width=4.0, height=2.4, seed=2)
    put("Yard", vehicles.police_car, (-9, 0, 25.6), 10, solid=1.4, surface="Metal")
    put("Yard", vehicles.police_car, (0.4, 0, 20.6), 70, solid=1.4, surface="Metal")
    put("Yard", vehicles.car, (-17, 0, 24.6), 92, solid=1.4, surface="Metal", paint=paint("#4d5258", 0.7))
    put("Yard", streets.container, (27.6, 0, 20.8), 90, solid=2.5, surface="Metal", color=paint("#6b7d6c", 0.3))
    for x, z, spin in ((-4, 20.2, 0), (-13, 20.4, 12), (23.4, 21.6, 100), (-24, 20, 70)):
        put("Yard", streets.barrier, (x, 0, z), spin, solid=0.95, surface="Concrete")
    for x, z, size, spin in ((15.6, 20.6, 1.1, 8), (15.3, 21.8, 0.9, -14), (31, 17.6, 1.0, 20)):
        put("Yard", interiors.crate, (x, 0, z), spin, solid=size, size=size)
    put("Yard", streets.dumpster, (-14, 0, 17.2), 180, solid=1.25, surface="Metal", color=paint("#66705c", 0.3))
    with level.pens("Yard", (0, 0, 27)) as models:
        for model in models:
            streets.markings(model, [(x, 0, 5, 0) for x in range(-28, 30, 3) if not -2 < x < 20])
    for x in (-20, -7):
        put("Yard", streets.hatching, (x, 0, 20.6), width=3.4, depth=2.4, color=streets.MARKING)
    for x in (21.5, 24.5, 27.5, -23.5, -26.5):  # charging spaces for electric cars
        put("Yard", modern.charging_place, (x, 0, 27), width=2.7, length=4.9)
        put("Yard", modern.charger, (x, 0, 29.7), solid=1.4, surface="Metal")
    for x, spots in ((-20, (1.75,)), (-7, (-1.75, 1.75)), (20, (-1.75,))):  # beside the doors
        for side in spots:
            put("Yard", modern.slats, (x + side, 0, 16 + WALL / 2 + 0.02), 180, width=1.1, height=3.5)
    west, east = FORECOURT
    with level.pens("Yard", (0, 0, 27.2)) as models:
        for model in models:
            for x in np.linspace(west + 0.2, east - 0.2, 5):
                streets.painted(model, [(x - 0.2, -3.2), (x - 0.2, 3.1), (x + 0.2, 3.1), (x + 0.2, -3.2)], BAND, 0.01)
            streets.painted(model, [(west, -3.2), (west, -2.8), (east, -2.8), (east, -3.2)], BAND, 0.013)
    with level.pens("Yard", (0, 0, APRON)) as (model, _):
        streets.kerb(model, 2 * EDGE)
    put("EastLane", modern.green_wall, (22 + WALL / 2, 0.6, 14.44), -90, width=2.8, height=2.7, seed=6)
    for x, z, spin in ((-10, 21.4, 90), (12, 23.2, 270), (-22, 26, 0)):
        put("Yard", streets.arrow, (x, 0, z), spin)
    for x, z, spin in ((-20, 16 + WALL / 2, 180), (-7, 16 + WALL / 2, 180), (20, 16 + WALL / 2, 180)):
        put("Yard", streets.canopy, (x, 3.1, z), spin, width=3.2, cloth=COPPER.but(metal=0.5), trim=SLATE)
    for x, z, spin, kind in ((22 + WALL / 2, -7, -90, "EastLane"),):
        put(kind, streets.canopy, (x, 3.1, z), spin, width=3.2, cloth=COPPER.but(metal=0.5), trim=SLATE)
    for x, z in ((14, 18.6), (-2, 22.8), (18.4, 23)):
        put("Yard", streets.manhole, (x, 0, z))
    for x, seed in ((13.4, 51), (7, 52)):
        put("Yard", modern.planter, (x, 0, 17.2), solid=0.9, surface="Concrete", seed=seed, width=3.4, depth=1.0, every=0.22, wall=OUTSIDE_WHITE)
    for x in (-28, -10, 6, 28):
        put("Yard", streets.street_lamp, (x, 0, 29.6), 0, solid=3, surface="Metal", style="new")


def build():
    level = Level("MeridianBank")
    openings(level)
    rooms(level)
    grounds(level)
    parts = (furnish_lobby, furnish_vault_hall, furnish_west, furnish_east, furnish_back, furnish_plaza, furnish_lanes, meridian_horizon.surroundings)
    for furnish in parts:
        furnish(level)
    level.add_alarm("Vault", ((-2.6, 3.1, 14), ALARM_LIGHT, 0.2), ((2.6, 3.1, 14), ALARM_LIGHT, 0.2))
    return level


# --- The match ---

SUN_TURN, SUN_COLOR, SUN_INTENSITY = (38, 30), "#ffebc8", 1.9
SKY = (vec(0.96, 1.08, 1.28), vec(1.46, 1.45, 1.42), vec(0.6, 0.58, 0.55))
EYES = {"Lobby": (1, 1.8, -6), "Plaza": (4, 1.8, -15), "Servers": (19, 1.6, 5), "Conference": (-12.5, 5.6, 6), "Boardroom": (12.5, 5.6, 6), "Balcony": (2, 5.6, 6.4)}
SPOTS = {
    "Entrance": ((0.5, -11.2), 8, (-2.4, -5.6, 160), (5, -5.4, 200)),
    "Lobby": ((8.6, -1), 235, (3, -6, 60), (-1.4, -8, 60)),
    "VaultHall": ((7.6, 5.2), -52, (3.6, 8.6, 130), (-2.6, 9.2, 120)),
    "Balcony": ((8.8, 11, UP), 232, (4.4, 7, 60, UP), (-1, 7.2, 60, UP)),
    "Lounge": ((-11, -3), 232, (-14, -6.4, 50), (-16.4, -9.6, 40)),
    "Deposits": ((-16.4, 7.5), 212, (-18.2, 3.6, 30), (-20.6, 0.6, 30)),
    "Servers": ((16.4, 7.5), 150, (18.2, 3.6, 330), (20.6, 0.6, 330)),
    "Office": ((21.2, -2.9), 232, (16.4, -5.2, 60), (11.8, -6, 60)),
    "Stairs": ((10.8, 9), 62, (14.6, 11.2, 240), (18.4, 11.4, 240)),
    "Plaza": ((14, -22.6), -52, (6.8, -19, 130), (3.6, -15.4, 140)),
    "Lane": ((-30.4, -12), 18, (-27, -7.6, 200), (-25.4, 0, 200)),
    "Yard": ((27, 28.4), 244, (20, 24.4, 60), (8.4, 22.8, 70)),
}


def scene(level):
    air = (
        'SkyTop="#5c9be6" SkyHorizon="#e6f0f8" SkyBottom="#9fb0b8" AmbientTop="#b3b4b6" AmbientBottom="#80807e" '
        'FogColor="#e3ecf4" FogStart="50" FogEnd="330"'
    )
    match = MapScene(level, air, f'Color="{SUN_COLOR}" Intensity="{SUN_INTENSITY}" CastsShadow="true"', SUN_TURN)
    match.camera("Spectator", "Environment", (-17, 7.5, -29), (12, 38, 0), 62)
    match.camera("Objective", "CutScene", (-5.5, 2.4, 5), (4, 44, 0), 58)
    match.sign("MERIDIAN BANK", (0, 7.9, -12.5), 0, 0.62, "#8a4f30")
    # The backs of the tallest neighbouring buildings are visible above the other ones.
    for side, height, glass in ((-1, 24, "GreenOffices"), (1, 23, "BronzeOffices")):
        match.backlight((side * 40, height / 2, -4.1), (12, height, 0.04), f"Materials/MeridianBank/{glass}")
    for x, z in BACK_DOORS:
        match.sign("MERIDIAN BANK", (x, 3.93, z + WALL / 2 + 0.24), 180, 0.36, "#8a4f30")
    match.main_vault((0, 0, 12), 180, (0, 2.6, 14), drill=f"<Drill {VAULT_DRILL}/>")
    for number, (name, x, yaw) in enumerate((("DepositsSafe", -21.3, 90), ("ServersSafe", 21.3, 270)), 1):
        match.add("Heist", name, "Heist/StandardSafe", (x, 0, 4.5), yaw, f'<Object name="Drill"><Drill m_Index="{number}" {SAFE_DRILL}/></Object>')
    match.add("Heist", "Van", "Entities/car_van_player", (-23.4, 0, -26.6), 270)
    match.hints(((2.5, 8.6, 180), (-18, 4.5, 90), (18, 4.5, 270)), ((-7.5, 16), (-13.4, 6.8), (12.6, 6.8)))
    match.ambience("street", bank_hall=(0, -2, 9), office=(16, -7, 6))
    later = (
        facing(FRONT_DOORS, (-18.4, -28.4), (-16.8, -24.2), (-13, -26.6), (-5, -26.6), (8, -26.6), (17.4, -28.4)),
        facing(BACK_DOORS, (16, 28.5), (8, 26), (1, 28), (-13, 27.8), (-28, 27), (22.6, 25.4)),
    )
    match.respawn(First=(HEISTERS, POLICE), Second=later)
    for begin, end in (((-32, -19.5), (-16, -19.5)), ((-16, -19.5), (-16, -30))):
        match.fence("StreetFence", begin, end)
    for begin, end in (((-1, 24), (19, 24)), ((-1, 30), (-1, 24)), ((19, 24), (19, 30))):
        match.fence("YardFence", begin, end)
    match.drop(6.4, 4, 180, UP)
    match.vault(-4.5, 4, 0)
    return match
