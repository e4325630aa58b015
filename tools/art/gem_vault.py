"""The jewellers' exchange at noon: a round hall under a dome around a vault. Designed for few players against many.

    lane      behind the houses, where the police start; it comes out in the west and in the east
    North     circus, a ring of houses around the hall
              two back doors
              hall with its gallery: cutters in the north-west, an archway and stairs in the north-east
    West      the vault in the middle, its door to the south                                             East
              archway and stairs in the south-west, appraisers in the south-east
              main entrance
    South     circus with the heisters' van
"""
import numpy as np

import exchange
import interiors
import rotunda
import streets
from exchange import IVORY, JADE, PLUM, ROSE, VELVET
from furnishing import vault_gate
from interiors import Taste
from kit import *
from level import ALARM_LIGHT, BARS, PAVING_STONE, SEAM, SLAB, WALL, WOVEN, Finish, Level
from map_scene import MapScene, facing
from rotunda import HALF, TURN, corner, place

TASTE = Taste(PLUM, PLUM.shade(1.2), IVORY, ROSE, JADE, exchange.SHINE, tuple(exchange.SHINE_LIGHT))

GRAIN, TERRAZZO, CARPET = "Materials/HarborBank/Wall", "Materials/Ground/Terrazzo", "Materials/Ground/Carpet"
FACETS = "Materials/Ground/Facets"
TILES, SETTS, PAVING = "Materials/Ground/Tiles", "Materials/Ground/Setts", "Materials/Ground/Paving"
COBBLES, FLAGS = paint("#9a948c", 0.25), paint("#b4a998", 0.2)
PALE, DEEP = paint("#cdc2b1", 0.65), paint("#a88f9c", 0.65)  # of the hall's floor

# Radii of the octagonal rings: the vault's walls, the gallery's edge, the building's walls, the open circus, the houses
# in the north, the lane behind them
VAULT, GALLERY, HALL, CIRCUS, TERRACE, EDGE = 4.0, 10.0, 14.0, 25.0, 29.5, 34.0
BUILDING, FLOORS, PROBE_STEPS = ((-HALL, -HALL), (HALL, HALL)), 2, (3.5, 8.5)
UP, ROOF, VAULT_HEIGHT = 4.0, 8.0, 3.8
DOME, DOME_RISE = ROOF + 0.7, 4.6  # lower edge and height
HIGH, LOW = (10.0, 3), (6.6, 2)  # houses: (height in metres, floors); the low ones let the sun reach the lane
NORTH, EAST, SOUTH, WEST = 0, 2, 4, 6  # some of the sides
CUTTERS, APPRAISERS = 7, 3  # sides with rooms under the gallery
# TERRACED: sides with houses between circus and lane; LANE: sides along the lane.
ARCHWAYS, TERRACED, LANE = (1, 5), (7, 0, 1), (6, 7, 0, 1, 2)
MOUTH, WIDE = -9.0, 6.5  # southern ends of the lane's exits, and their width

SAFES = {"Vault": (0, -6.8), "Cutters": place(CUTTERS, 12.6, -2.4), "Appraisers": place(APPRAISERS, 12.6, -2.4)}
FRONT_DOORS = ((0, -HALL),)
HEISTERS = facing(FRONT_DOORS, (-5.5, -17.4), (-3.2, -16.8), (3.2, -16.8), (5.5, -17.4), (-4.4, -19), (4.4, -19))


def down_the_lane(side, along, ring=31.7):
    """Returns a police spawn point that faces the lane's nearer exit."""
    is_eastward = side == 1 or (side == 0 and along > 0)
    return (*place(side, ring, along), (TURN * side + (90 if is_eastward else -90)) % 360)


# Enough for a horde that spawns at once.
POLICE = tuple(down_the_lane(0, 1.6 * number - 8.8, ring) for ring in (32.6, 30.8) for number in range(12))


# --- Materials ---

WAINSCOT = ((0, 1.04, 0.03, PLUM), (1.04, 1.1, 0.06, ROSE))
INSIDE = Finish(IVORY, PALE, IVORY, GRAIN, TERRAZZO, (*WAINSCOT, (3.28, 3.58, 0.02, JADE), (3.58, 3.8, 0.05, IVORY), (UP, UP + 0.9, 0.03, PLUM), (UP + 0.9, UP + 0.96, 0.05, ROSE)), ((-0.42, 0, 0.2, IVORY),), exchange.frame)
ROOM = INSIDE._replace(wall=JADE.shade(1.2), rows=WAINSCOT, top_rows=((-0.12, 0, 0.06, IVORY),))
OUTSIDE = Finish(
    paint("#dac7ac", 0.1), wall_material=GRAIN, frame=exchange.frame,
    rows=((0, 0.6, 0.14, FLAGS), (UP - 0.2, UP + 0.1, 0.16, IVORY)), top_rows=((-0.5, -0.4, 0.14, ROSE), (-0.4, 0.12, 0.3, IVORY)),
)
STRONG = Finish(PLUM, wall_material=PLAIN, surface="Metal", rows=((0, 0.3, 0.1, INK), (0.3, 0.36, 0.12, ROSE)), top_rows=((-0.36, -0.28, 0.12, ROSE), (-0.28, 0.1, 0.2, IVORY)))
STEEL_ROOM = Finish(paint("#b4b8ba", 0.5, 0.2), wall_material=PLAIN, surface="Metal", rows=((0, 0.1, 0.04, INK), (1.2, 1.25, 0.03, ROSE)))


# --- The plan ---


def openings(level):
    for x in (-3, 3):
        level.opening((x, 0, HALL), 1.8, 2.5, "Steel")
    for x, z in ((0, -HALL), (HALL, 0), (-HALL, 0)):
        level.opening((x, 0, z), 3.2, 2.8, "Glass")

    def way(side, ring, along, width, top, kind="Open", bottom=0.0):
        x, z = place(side, ring, along)
        level.opening((x, 0, z), width, top, kind, bottom)

    for side in (EAST, SOUTH, WEST):
        for along in (-3.9, 3.9):
            way(side, HALL, along, 2.2, 2.9, "Pane", 0.6)
    for side in ARCHWAYS:
        way(side, HALL, 0, 2.8, 2.9)
    level.opening((0, 0, -VAULT), 3.2, 2.9, "Vault")
    for side in (CUTTERS, APPRAISERS):
        way(side, GALLERY, 2.2, 1.9, 2.5)
        x, z = (vec(corner(side - 1, GALLERY)) + corner(side - 1, HALL)) / 2
        level.opening((x, 0, z), 1.9, 2.5)


def rooms(level):
    level.area("Vault", (-VAULT, -0.3, -VAULT), (VAULT, VAULT_HEIGHT, VAULT), is_outside=False)
    level.area("Hall", (-HALL, -0.3, -HALL), (HALL, 14, HALL), is_outside=False)
    level.area("Circus", (-EDGE, -0.3, -EDGE), (EDGE, 9, EDGE))
    rotunda.inside(level, "Vault", VAULT, VAULT_HEIGHT, STEEL_ROOM)
    rotunda.outside(level, "Hall", VAULT, VAULT_HEIGHT, STRONG)
    rotunda.inside(level, "Hall", HALL, ROOF, INSIDE)
    rotunda.outside(level, "Circus", HALL, ROOF, OUTSIDE)
    for side in (CUTTERS, APPRAISERS):  # walls visible from both sides
        ends = corner(side - 1, HALL), corner(side - 1, GALLERY), corner(side, GALLERY), corner(side, HALL)
        for begin, end in zip(ends, ends[1:]):
            level.wall("Hall", begin, end, UP - SLAB, ROOM)
            level.wall("Hall", end, begin, UP - SLAB, ROOM)


def houses():
    """Yields (low, high) corners (x, z) of the houses in the west and east, on both sides of the lane's exits."""
    for far in (-1, 1):
        for begin, end, low, high in ((CIRCUS, TERRACE, MOUTH + WIDE, TERRACE * HALF), (CIRCUS, EDGE, -CIRCUS * HALF - 4, MOUTH)):
            west, east = sorted((far * begin, far * end))
            yield (west, low), (east, high)


def grounds(level):
    rotunda.floor(level, "Vault", 0, VAULT, 0, paint("#8d9290", 0.6), TILES)
    rotunda.floor(level, "Vault", 0, VAULT, VAULT_HEIGHT, paint("#8f9496"), is_ceiling=True)
    for inner, outer, color in ((VAULT, 4.7, DEEP), (4.7, 8.7, PALE), (8.7, 9.1, DEEP), (9.1, HALL, PALE)):
        rotunda.floor(level, "Hall", inner, outer, 0, color, TERRAZZO)
    for inner, outer, color, material in ((HALL, 17.2, FLAGS, PAVING), (17.2, 22.4, COBBLES, SETTS), (22.4, CIRCUS, FLAGS, PAVING)):
        rotunda.floor(level, "Circus", inner, outer, 0, color, material)
    rotunda.floor(level, "Circus", TERRACE, EDGE, 0, COBBLES, SETTS, TERRACED)
    for low, high in ((-EDGE, -CIRCUS), (CIRCUS, EDGE)):
        level.ground("Circus", (low, MOUTH), (high, EDGE * HALF), COBBLES, SETTS)
    # The hall's marble floor is a cross, which has the rug, and four corner pieces. Everything around it is stone.
    half = HALL * HALF
    level.carry((-half, -HALL), (half, HALL), surface="Marble")
    for side in (-1, 1):
        west, east = sorted((side * half, side * HALL))
        level.carry((west, -half), (east, half), surface="Marble")
    rotunda.carry(level, half * 2**0.5, HALL, 0, "Marble", (1, 3, 5, 7))
    rotunda.carry(level, HALL, EDGE + 1, 0, PAVING_STONE)
    level.solid((0, VAULT_HEIGHT + 0.1, 0), (2 * VAULT, 0.2, 2 * VAULT), "Metal")
    for side in rotunda.SIDES:
        rotunda.border(level, side, EDGE if side in LANE else CIRCUS)
    for side in TERRACED:
        x, z = place(side, (CIRCUS + TERRACE) / 2)
        # As wide as the houses are at the lane; otherwise players could walk into their corners there.
        level.solid((x, 5, z), (2 * TERRACE * HALF, 10, TERRACE - CIRCUS), "Bricks", (0, TURN * side, 0))
    for low, high in houses():
        level.solid(((low[0] + high[0]) / 2, 5, (low[1] + high[1]) / 2), (high[0] - low[0], 10, high[1] - low[1]), "Bricks")


def upper_windows(level):
    """Curtained, because otherwise the sky would be visible from the street through the windows and the dome."""
    for side in rotunda.SIDES:
        for along in (-2.7, 2.7):
            for area, ring, turned, behind in (("Hall", HALL - WALL / 2, 0, exchange.DAYLIGHT), ("Circus", HALL + WALL / 2, 180, exchange.LAMPLIT)):
                at(level, area, side, ring, along, exchange.curtains, floor=UP + 1.3, turned=turned, width=2.4, height=1.7, behind=behind)


def gallery(level):
    for inner, outer, color in ((GALLERY, 10.7, DEEP.shade(0.7)), (10.7, 13.2, DEEP), (13.2, HALL, DEEP.shade(0.7))):
        rotunda.floor(level, "Hall", inner, outer, UP, color.but(gloss=0), CARPET)
    rotunda.floor(level, "Hall", GALLERY, HALL, UP - SLAB, IVORY, is_ceiling=True)
    rotunda.carry(level, GALLERY, HALL, UP, WOVEN)
    for height in (UP - SLAB, ROOF):
        for inner, outer, color in ((10.7, 10.78, ROSE), (10.78, 13.1, exchange.SAGE), (13.1, 13.18, ROSE)):
            rotunda.floor(level, "Hall", inner, outer, height - 0.012, color.but(metal=0, gloss=0.1), is_ceiling=True)
    for side in rotunda.SIDES:
        at(level, "Hall", side, GALLERY, 0, fascia)
        at(level, "Hall", side, GALLERY + 0.1, GALLERY * HALF, exchange.post, solid=3.6, surface="Marble", height=UP - SLAB)
        if side in (CUTTERS - 1, CUTTERS, APPRAISERS - 1, APPRAISERS):  # where the walls of a room meet
            at(level, "Hall", side, GALLERY + 0.1, GALLERY * HALF, exchange.pier, turned=TURN / 2, height=UP - SLAB)
        at(level, "Hall", side, 12, 0, exchange.lamp, ceiling=UP - SLAB, strength=2.4)
        end = GALLERY * HALF
        # Gaps for the stairs and for dropping down.
        gap = (1.7, 3.9) if side in ARCHWAYS else (-0.8, 0.8) if side in (EAST, WEST) else (end, end)
        for low, high in ((-end, gap[0]), (gap[1], end)):
            if high - low > 0.4:
                at(level, "Hall", side, GALLERY + 0.12, (low + high) / 2, exchange.railing, floor=UP, solid=1.1, surface="Glass", length=high - low)
    for side in ARCHWAYS:  # stairs along the edge, and a landing beside them
        x, z = place(side, GALLERY - 1.1, -5.4)
        level.stairs("Hall", (x, 0, z), TURN * side + 90, 2.0, UP, 7.2, IVORY, WOVEN)
        level.put("Hall", exchange.stair_sides, (x, 0, z), TURN * side + 90, width=2.0, height=UP, length=7.2)
        x, z = place(side, GALLERY - 1.1, 2.8)
        with level.pens("Hall", (x, UP - SLAB / 2, z), TURN * side) as models:
            for model in models:
                model.box((0, 0, 0), (2.2, SLAB, 2.2), IVORY)
        level.solid((x, UP - SLAB / 2, z), (2.2, SLAB, 2.2), "Marble", (0, TURN * side, 0))
        at(level, "Hall", side, GALLERY - 2.1, 2.8, exchange.railing, floor=UP, solid=1.1, surface="Glass", length=2.2)
        x, z = place(side, GALLERY - 1.1, 3.85)
        level.put("Hall", exchange.railing, (x, UP, z), TURN * side + 90, solid=1.1, surface="Glass", length=2.0)


def fascia(model):
    length = 2 * GALLERY * HALF
    model.box((0, UP - 0.14, -0.03), (length, 0.4, 0.12), IVORY)
    model.box((0, UP - 0.31, -0.06), (length, 0.08, 0.14), ROSE)


def at(level, area, side, ring, along, draw, floor=0.0, turned=0.0, **how):
    """Places a prop on a side, facing the centre."""
    x, z = place(side, ring, along)
    level.put(area, draw, (x, floor, z), TURN * side + turned, **how)


# --- Props ---


def roof(level):
    rotunda.floor(level, "Hall", GALLERY - 0.6, HALL, ROOF, IVORY, is_ceiling=True)
    for side in rotunda.SIDES:
        at(level, "Hall", side, GALLERY - 0.6, 0, drum)
        x, z = corner(side, HALL - 0.26)
        level.put("Hall", corner_pillar, (x, 0, z), TURN * (side + 0.5), height=ROOF)
        x, z = corner(side, HALL + 0.2)
        level.put("Circus", corner_pillar, (x, 0, z), TURN * (side + 0.5) + 180, height=ROOF + 0.3)
    level.put("Hall", exchange.dome, (0, DOME, 0), radius=GALLERY - 0.3, rise=DOME_RISE)
    rotunda.carry(level, GALLERY - 0.6, HALL, ROOF + SLAB, "Concrete")
    # The dome's glass is invisible, but blocks grenades.
    steps = [(np.cos(angle) * (GALLERY - 0.3), np.sin(angle) * DOME_RISE) for angle in np.linspace(0, np.pi / 2, 4)]
    for (out, low), (inner, high) in zip([(GALLERY - 0.3, ROOF - DOME), *steps], steps):
        slope, long = np.degrees(np.arctan2(high - low, out - inner)), np.hypot(high - low, out - inner)
        for side in rotunda.SIDES:
            x, z = place(side, (out + inner) / 2)
            size = 2 * out * HALF, 0.1, long + 0.1
            level.solid((x, DOME + (low + high) / 2, z), size, "Glass", (slope, TURN * side, 0), takes_holes=False)


def drum(model):
    length = 2 * (GALLERY - 0.6) * HALF
    model.box((0, ROOF + 0.4 + SEAM, 0.15), (length + 0.2, 0.8, 0.3), IVORY)  # starts above the ceiling
    model.box((0, ROOF - 0.06, -0.03), (length, 0.12, 0.1), ROSE)
    model.box((0, ROOF + 0.76, -0.03), (length, 0.1, 0.1), ROSE)


def corner_pillar(model, height):
    model.box((0, height / 2, 0), (0.7, height, 0.3), IVORY)
    for y in (0.7, height - 0.9):
        model.box((0, y, -0.04), (0.78, 0.12, 0.34), ROSE)


STONES = exchange.EMERALD, exchange.GEMS[2].but(glow=0), paint("#4f9a8c", 0.5)  # in pictures


def furnish_hall(level):
    put = lambda *what, **how: at(level, "Hall", *what, **how)
    level.put("Hall", vault_gate, (0, 0, -VAULT - WALL / 2), plate=PLUM, ring=ROSE, width=3.9, height=3.4, depth=0.44)
    for x in (-1, 1):
        level.solid((x * 1.63, 1.7, -VAULT - 0.4), (0.65, 3.4, 0.5), "Metal")
    rotunda.floor(level, "Hall", 0, VAULT + WALL / 2 + 0.02, VAULT_HEIGHT + 0.1 + SEAM, DEEP)
    level.put("Hall", exchange.emerald, (0, VAULT_HEIGHT + 0.1, 0))
    # The pedestal and the gem.
    for low, high, ring in ((0, 0.25, 1.75), (0.25, 1.0, 1.05), (1.0, 1.6, 1.4), (1.6, 3.1, 1.67)):
        for turned in (0, 45, 90, 135):  # four overlapping boxes form an octagon
            at_middle = 0, VAULT_HEIGHT + 0.1 + (low + high) / 2, 0
            level.solid(at_middle, (2 * ring, high - low, 2 * ring * HALF), "Glass", (0, turned, 0), takes_holes=False)
    level.put("Hall", interiors.rug, (0, 0, -9.6), width=2.6, depth=7.6, paint=VELVET, edge=ROSE.but(metal=0, gloss=0.1), line=VELVET.shade(0.7), weave=FACETS)
    cases = ((NORTH, 7.4, -1.9), (NORTH, 7.4, 1.9), (EAST, 7.4, -1.9), (EAST, 7.4, 1.9), (WEST, 7.4, -1.9), (WEST, 7.4, 1.9), (SOUTH, 8.4, -3.4), (SOUTH, 8.4, 3.4), (CUTTERS, 7.8, -1.6), (APPRAISERS, 7.8, -1.6))
    for number, (side, ring, along) in enumerate(cases):
        put(side, ring, along, exchange.case, solid=0.8, surface="Wood", seed=number)
        x, z = place(side, ring, along)
        level.solid((x, 0.95, z), (2.24, 0.3, 0.82), BARS, (0, TURN * side, 0))
    put(NORTH, HALL - WALL / 2, 0, exchange.necklaces, solid=1.0, width=2.8, seed=1)
    for side in ARCHWAYS:
        for number, along in enumerate((-3.6, 3.6)):
            put(side, HALL - 0.6, along, exchange.bench, solid=0.5)
            put(side, HALL - WALL / 2, along, exchange.poster, floor=2.1, color=STONES[(side + number) % 3], number=side + number * 2)
    for side in (EAST, SOUTH, WEST):
        for along in (-2.3, 2.3):
            put(side, 13.2, along, exchange.bush, solid=1.7)
    for side in rotunda.SIDES:
        put(side, HALL - WALL / 2, 0, exchange.sconce, floor=UP, strength=1.5)
        put(side, HALL - WALL / 2, 4.76, exchange.poster, floor=UP + 2.1, width=0.95, height=1.2, color=STONES[side % 3], number=side + 2)
        if side != SOUTH:
            put(side, VAULT + WALL / 2, 0, exchange.relief, floor=0.7, turned=180, width=2.5, height=2.4)
    for side in (NORTH, EAST, SOUTH, WEST):
        put(side, HALL - 0.6, 3.4, exchange.bench, floor=UP, solid=0.5)


def furnish_rooms(level):
    put = lambda *what, **how: at(level, "Hall", *what, **how)
    for side, seed in ((CUTTERS, 3), (APPRAISERS, 4)):
        put(side, HALL - WALL / 2, 2.2, exchange.necklaces, solid=1.0, width=3.2, seed=seed)
        put(side, HALL - WALL / 2, -0.4, exchange.poster, floor=2.1, width=1.2, height=1.3, color=STONES[seed % 3], number=seed)
        put(side, GALLERY - WALL / 2, -1.7, exchange.poster, floor=2.2, width=2.4, height=1.5, color=STONES[seed % 2], number=seed * 2 - 4)
        put(side, 11.9, -0.4, interiors.table, turned=180, solid=0.8, taste=TASTE)
        put(side, GALLERY + 0.45, -2.2, interiors.cabinet, turned=180, solid=1.32, taste=TASTE, count=2)
    for side in (EAST, WEST):
        at(level, "Vault", side, VAULT - 0.34, 0, interiors.deposit_boxes, solid=2.4, surface="Metal", taste=TASTE._replace(trim=JADE), width=2.4)
    for side in (7, 0, 1):
        at(level, "Vault", side, VAULT - WALL / 2 - 0.02, 0, exchange.show_window, width=2.5, seed=side)
        at(level, "Vault", side, VAULT - 0.7, 0, interiors.table, solid=0.78, taste=TASTE, width=1.5, depth=0.6)
        at(level, "Vault", side, VAULT - 0.7, 0, interiors.gold, floor=0.76, columns=6, layers=4)
    for x in (-1.3, 1.3):
        level.put("Vault", exchange.lamp, (x, 0, 0.4), ceiling=VAULT_HEIGHT, drop=0.3, strength=3.4)


def furnish_circus(level):
    put = lambda *what, **how: at(level, "Circus", *what, **how)
    for side in (1, 2, 3, 5, 6, 7):
        put(side, 19.6, 0, exchange.hedge, solid=1.0, surface="Concrete", seed=side, width=4.2)
    for along in (-4.5, 4.5):
        put(NORTH, 19.2, along, exchange.hedge, solid=1.0, surface="Concrete", seed=9, width=3.2)
    for side in (1, 3, 5, 7):
        for along in (-6.4,):
            put(side, 23.6, along, exchange.bush, solid=1.7, height=2.9)
    for side in (3, 5):
        put(side, 24.2, 0, exchange.bench, solid=0.5)
    wall = HALL + WALL / 2
    for side in (CUTTERS, APPRAISERS):
        for along in (-2.8, 2.8):
            put(side, wall, along, exchange.show_window, turned=180, seed=int(side * 9 + along))
            put(side, wall, along, exchange.awning, floor=3.3, turned=180, width=3.9, cloth=JADE, stripes=7)
    for side in ARCHWAYS:
        for along in (-3.6, 3.6):
            put(side, wall, along, exchange.show_window, turned=180, width=2.5, seed=int(side * 9 + along))
            put(side, wall, along, exchange.awning, floor=3.3, turned=180, width=3.0, cloth=JADE, stripes=5)
    for side in (EAST, SOUTH, WEST):
        for along in (-3.9, 3.9):
            put(side, wall, along, exchange.awning, floor=3.45, turned=180, width=2.7, stripes=5)
    put(NORTH, wall, 0, exchange.poster, floor=2.0, turned=180, width=2.2, height=2.0, number=1)
    for along in (-3, 3):
        put(NORTH, wall, along, exchange.awning, floor=3.4, turned=180, width=2.7, stripes=5)
    for x, z, turned in ((-31.8, -1, 12), (31.6, 3, -8)):
        level.put("Circus", streets.barrier, (x, 0, z), turned, solid=0.95, surface="Concrete")


WALLS = [paint(color, 0.05) for color in ("#e6d3b6", "#d8c6b2", "#e2c2a8", "#d2ccb6", "#e4dac6")]


def surroundings(level):
    """Adds the houses around the map, and those between circus and lane."""
    number = 0

    def house(area, x, z, turned, width, depth, size=LOW):
        nonlocal number
        texels = 4 if area == "Horizon" else 1
        height, floors = size
        level.put(area, exchange.facade, (x, 0, z), turned, texels=texels, width=width, height=height, floors=floors, wall=WALLS[number % 5], seed=number, depth=depth)
        number += 1

    for side in rotunda.SIDES:
        ring = EDGE if side in LANE else CIRCUS
        house("Horizon", *place(side, ring), TURN * side, 2 * ring * HALF, 5, HIGH)
    for side in TERRACED:
        house("Circus", *place(side, CIRCUS), TURN * side, 2 * CIRCUS * HALF, 3)
        house("Circus", *place(side, TERRACE), TURN * side + 180, 2 * TERRACE * HALF, 1.4)
    for low, high in houses():
        (west, south), (east, north) = low, high
        inner, outer, turned = (east, west, -90) if east < 0 else (west, east, 90)
        house("Circus", inner, (south + north) / 2, turned, north - south, abs(outer - inner) / 2)
        if south > MOUTH:
            house("Circus", outer, (south + north) / 2, turned + 180, north - south, abs(outer - inner) / 2)
            house("Circus", (west + east) / 2, south - 0.05, 0, east - west - 2 * SEAM, 2)
        else:
            house("Circus", (west + east) / 2, north + 0.05, 180, east - west - 2 * SEAM, 2)
    streets.clouds(level, paint("#ffffff", glow=0.2), paint("#dfe4ee", glow=0.15), ((46, 90, 120), (110, 100, 90), (200, 86, 110), (290, 104, 100)))


def build():
    level = Level("GemVault")
    openings(level)
    rooms(level)
    # Low lightmap resolution, because the map must stay small.
    for area, texels in (("Hall", 0.43), ("Vault", 0.5), ("Circus", 0.2)):
        level.areas[area].texels = texels
    for furnish in (grounds, upper_windows, gallery, roof, furnish_hall, furnish_rooms, furnish_circus, surroundings):
        furnish(level)
    level.add_alarm("Vault", ((-2, 3.1, 1), ALARM_LIGHT, 0.2), ((2, 3.1, 1), ALARM_LIGHT, 0.2))
    return level


# --- The match ---

SUN_TURN, SUN_COLOR, SUN_INTENSITY = (62, 22), "#ffe6bc", 2.2
SKY = (vec(0.56, 0.82, 1.34), vec(1.2, 1.15, 1.08), vec(0.5, 0.45, 0.4))  # zenith, horizon, nadir
EYES = {"Vault": (0, 1.6, 0), "Hall": (0, 1.8, -9), "Circus": (0, 1.8, -19)}
SPOTS = {
    "Entrance": ((0, -13.4), (0, -4), (-1.2, -8.4, 160), (3, -6.6, 200)),
    "Vault": ((4.6, -9.4), (-48, -3), (1.2, -6.6, 120), (-3.4, -8, 110)),
    "East": ((12.6, -3.4), (-40, -4), (9.4, 3.4, 150), (4.6, 6.6, 160)),
    "North": ((-4.4, 12.8), (130, -4), (-1.2, 9.4, 320), (3.8, 10.4, 290)),
    "Stairs": ((4.2, 12.4), (118, -8), (8, 9.4, 300), (11.6, 6.4, 310)),
    "Gallery": ((-12, -2.4, UP), (52, 8), (-9.6, 6.6, 200, UP), (-6.8, 10.6, 220, UP)),
    "Cutters": (place(CUTTERS, 10.8, 3.4), (262, 4), (*place(CUTTERS, 12.6, 0.8), 60), (*place(CUTTERS, 11.2, -3), 60)),
    "Safe": ((-1.2, -2.9), (16, 3), (1.5, 1.2, 190), (0.4, -9, 0)),
    "Street": ((-14.6, -18), (62, -5), (-7.2, -18.6, 220), (-2.6, -17.4, 220)),
    "West": ((-23.4, 5.4), (112, -6), (-19, 1.6, 290), (-17.4, 6.4, 270)),
    "Mouth": ((24.4, -7.4), (38, -3), (28.4, -5.6, 230), (31.6, -1, 220)),
    "Lane": ((-11, 31.6), (94, -2), (-5.4, 31, 270), (0, 32.4, 265)),
}


# In seconds. Four heisters can't defend a drill against twenty police for as long as against four, but they repair it
# faster.
DRILL = '<Drill m_TimeToDrill="{}" m_TimeToPlaceDrill="2" m_TimeToJamDrill="13" m_TimeToUnjamDrill="3" {}/>'


def scene(level):
    air = (
        'SkyTop="#4f90e6" SkyHorizon="#f4ead6" SkyBottom="#9aa6a8" AmbientTop="#aeb6c8" AmbientBottom="#86786c" '
        'FogColor="#f6ead4" FogStart="60" FogEnd="340"'
    )
    match = MapScene(level, air, f'Color="{SUN_COLOR}" Intensity="{SUN_INTENSITY}" CastsShadow="true"', SUN_TURN)
    match.camera("Spectator", "Environment", (-9.5, 6.6, -24.2), (-2, 25, 0), 66)
    match.camera("Objective", "CutScene", (-5.2, 2.6, -10.5), (5, 32, 0), 58)
    match.main_vault((0, 0, -VAULT), 180, (0, 2.6, 0), siren=(1.65, 3.05, 0.6), drill=DRILL.format(15, 'm_RandomJam="false"'))
    for number, (name, side) in enumerate((("CuttersSafe", CUTTERS), ("AppraisersSafe", APPRAISERS)), 1):
        x, z = place(side, HALL - 0.7, -2.4)
        drill = DRILL.format(14, f'm_Index="{number}"')
        match.add("Heist", name, "Heist/StandardSafe", (x, 0, z), (TURN * side + 180) % 360, f'<Object name="Drill">{drill}</Object>')
    match.add("Heist", "Van", "Entities/car_van_player", (4.6, 0, -22.6), 90)
    match.hints(((6, 0, 90), (-6, 0, 270), (0, 8.8, 0)), ((11.6, 1.4), (-11.6, -1.4), (1, 11.8)))
    match.ambience("harbour", bank_hall=(0, 0, 12))
    later = (
        facing(FRONT_DOORS, (-8, -18.4), (-6, -20.6), (-3.2, -23), (-8.8, -21.8), (2, -18), (5, -18.4), (8.4, -18.4), (9.4, -21.4), (-1, -20), (-4, -16.8)),
        tuple(down_the_lane(side, along + shift) for side, shift in zip(TERRACED, (-3, 0, 3)) for along in (-7, -5, -3, -1, 1, 3, 5, 7)),
    )
    match.respawn(First=(HEISTERS, POLICE), Second=later)
    for begin, end in (((-10, -15.4), (10, -15.4)), ((-10, -25), (-10, -15.4)), ((10, -25), (10, -15.4))):
        match.fence("StreetFence", begin, end)
    for side in (7, 0):
        match.fence("LaneFence", corner(side, TERRACE), corner(side, EDGE))
    match.drop(-GALLERY, 0, 90, UP)
    match.drop(GALLERY, 0, 270, UP)
    for side in (EAST, SOUTH, WEST):
        x, z = place(side, HALL + WALL / 2 + 0.04)
        match.sign("JEWELLERS' EXCHANGE", (x, 4.68, z), (TURN * side + 180) % 360, 0.5, "#6d4f66")
    for far in (-1, 1):  # the exchange isn't visible from the lane, so each bend has a signpost
        for side in (far, 2 * far):
            x, z = place(side % 8, EDGE - 0.3, far * -10.6)
            match.pointer("EXCHANGE", (x, 3.32, z), TURN * (side % 8), is_left=far < 0)
        match.pointer("EXCHANGE", (far * 31.4, 3.3, MOUTH + 0.36), 180, is_left=far < 0)
    for text, side in (("CUTTERS", CUTTERS), ("APPRAISERS", APPRAISERS)):
        x, z = place(side, GALLERY - WALL / 2 - 0.08, 2.2)
        match.sign(text, (x, 3.1, z), TURN * side, 0.24, "#6d4f66")
    return match
