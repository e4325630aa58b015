"""The harbour bank, on a late afternoon in the 1930s.

    North   back yard, where the police start
            corridor with the two back doors
            manager's office | cloakroom, vault, staff | counting room
            archive          | hall                    | security, with the side door
            lounge           | hall                    | loans
    South   street with the heisters' van, quay, sea
"""
import numpy as np

import furnishing
import harbor_walls
import interiors
import seats
import shopfronts
import streets
import vehicles
from furnishing import GREEN_GLASS
from interiors import Taste
from kit import *
from level import ALARM_LIGHT, BARS, WALL, WOVEN, Finish, Level
from map_scene import MapScene, facing
from shopfronts import Shop

PANEL, LEATHER = paint("#7f5638", 0.45), paint("#7f5038", 0.4)
HALL_TASTE = Taste(WALNUT, PANEL, MARBLE, BRASS, LEATHER, glow=(1.42, 1.24, 1.0), shade=GREEN_GLASS, is_club=True)
# Whiter lamps for rooms without windows, whose walls would turn yellow otherwise.
TASTE = HALL_TASTE._replace(light=paint("#ffeccc", glow=0.8), glow=(1.3, 1.24, 1.14))
BOXES = TASTE._replace(trim=paint("#7d8f84", 0.45))  # neutral colours, because nothing there is interactive
STEEL_TASTE = Taste(paint("#5d6b66", 0.3), paint("#6f8078", 0.35), WALNUT, CHROME, paint("#4d5a55"), shade=GREEN_GLASS, is_club=True)

GRAIN, STONE_FLOOR = "Materials/HarborBank/Wall", "Materials/HarborBank/Floor"
PARQUET, TILES, SETTS = "Materials/Ground/Parquet", "Materials/Ground/Tiles", "Materials/Ground/Setts"
PAVING, PLANKS, BRICKS = "Materials/Ground/Paving", "Materials/Ground/Planks", "Materials/Ground/Bricks"
TIN, WALLPAPER = "Materials/Ground/Tin", "Materials/Ground/Wallpaper"

HALL_HEIGHT, ROOM_HEIGHT, ROOF = 6.4, 3.6, 7.4
BUILDING = (-20, -14), (20, 18)
EDGE = 30  # metres from the centre to the boundary
WATER, SEA_BED = 8, -4  # metres: width of the water that players can fall into, and its depth
HOUSES = EDGE + 0.3  # fronts of the neighbouring houses; the ground ends there
FLOORS = 2  # of the building, for the light probes

SAND_STONE = paint("#cdb592", 0.1)
SUN_STONE = paint("#c9a567", 0.4)
BRICK = paint("#ae937d", 0.05)  # paler than the heisters' clothes
GLASS = paint("#4b5149", 0.8)  # the neighbours' windows; darker than the police uniforms
CREAM = paint("#e9dcc0")
CLOTH = paint("#57796a", 0.1)
GREEN_WALL, BLUE_WALL, ROSE_WALL = paint("#a9c0b0"), paint("#b4c3c4"), paint("#dcbfa4")
CEILING, GREEN_CEILING, WARM_CEILING = paint("#e8e8e4"), paint("#a3b9ab"), paint("#e9dcc2")

# Above the roofs of the side rooms: the sun shines through them onto the counters.
HIGH_WINDOWS, HIGH_SILL, HIGH_TOP = (-12, -8, -4, 0, 4, 8), 3.95, 5.66

# In seconds. After a respawn, heisters are back at the safes sooner than on other maps. Drilling the small ones is fast
# but repairs there are slow, so that controlling the room counts more than arriving first.
VAULT_DRILL, SAFE_DRILL = 'm_TimeToUnjamDrill="7"', 'm_TimeToDrill="34" m_TimeToUnjamDrill="7"'

SAFES = {"Vault": (0, 7.2), "Archive": (-18, -2), "Counting": (18, 4.4)}
FRONT_DOORS, BACK_DOORS = ((0, -14),), ((-14, 18), (14, 18))
# In front of the van, where no tree hides the portico.
HEISTERS = facing(FRONT_DOORS, *((x, z) for x in (-18.9, -16) for z in (-28.8, -27, -25.2)))
# Enough for a horde that spawns at once, together with players.
POLICE = facing(BACK_DOORS, *((1.6 * i - 17.9, z) for z in (28.2, 26) for i in range(12)))


# --- Materials ---


def frame(model, opening):
    """Walnut around a doorway, stone around a window."""
    if opening.kind == "High":
        return high_frame(model, opening)
    half, low, high = opening.width / 2, opening.bottom, opening.top
    if low > 0.3:
        model.box((0, low - 0.035, -0.08), (2 * half + 0.3, 0.08, 0.24), STONE)
        if high - low > 1.5:
            interiors.drapes(model, 2 * half, 0.3, high, CLOTH, WALNUT)
        return
    for side in (-1, 1):
        model.box((side * (half + 0.07), high / 2 + 0.04, -0.02), (0.18, high + 0.08, 0.1), WALNUT)
        model.box((side * (half - 0.01), high / 2, 0.07), (0.03, high, 0.16), WALNUT)
    model.box((0, high + 0.1, -0.03), (2 * half + 0.4, 0.2, 0.14), WALNUT)
    model.box((0, high + 0.22, -0.05), (2 * half + 0.5, 0.05, 0.2), BRASS)
    model.box((0, high - 0.01, 0.07), (2 * half, 0.03, 0.16), WALNUT)


def high_frame(model, opening):
    """A window below the ceiling: a stone frame, and bars that cast shadows into the hall."""
    half, low, high = opening.width / 2, opening.bottom, opening.top
    for x in (-half / 3, half / 3):
        model.box((x, (low + high) / 2, 0.1), (0.06, high - low, 0.06), INK)
    model.box((0, (low + high) / 2, 0.1), (2 * half, 0.06, 0.06), INK)
    for side in (-1, 1):
        # Up to the next pillar.
        model.box((side * (half + 0.17), (low + high) / 2, -0.035), (0.34, high - low + 0.2, 0.07), STONE)
    model.box((0, low - 0.06, -0.07), (2 * half + 0.6, 0.12, 0.2), STONE)


def window_frame(model, opening):
    """Iron bars in the middle of the wall, with a stone frame."""
    half, low, high = opening.width / 2, opening.bottom, opening.top
    if opening.kind != "Pane":
        return frame(model, opening)
    middle = WALL / 2
    columns, rows = max(int(2 * half / 0.72 + 0.5), 2), max(int((high - low) / 0.9 + 0.5), 2)
    for number in range(1, columns):
        model.box((number * 2 * half / columns - half, (low + high) / 2, middle), (0.05, high - low, 0.07), INK)
    for number in range(1, rows):
        model.box((0, low + number * (high - low) / rows, middle), (2 * half, 0.05, 0.06), INK)
    for side in (-1, 1):
        model.box((side * (half + 0.12), (low + high) / 2, -0.05), (0.24, high - low, 0.1), STONE)
    model.box((0, high + 0.14, -0.075), (2 * half + 0.6, 0.28, 0.15), STONE)
    model.box((0, low - 0.055, -0.1), (2 * half + 0.5, 0.12, 0.28), STONE)


def hall_pillar(model, height):
    model.box((0, height / 2 - 0.35, -0.08), (0.8, height - 0.7, 0.16), STONE)
    model.box((0, 0.62, -0.12), (0.92, 1.24, 0.2), MARBLE)
    model.box((0, height - 0.9, -0.12), (0.94, 0.14, 0.2), BRASS)


def front_pillar(model, height):
    model.box((0, height / 2 - 0.3, -0.1), (0.9, height - 0.6, 0.2), SAND_STONE)
    model.box((0, 0.5, -0.14), (1.02, 1.0, 0.28), STONE)
    model.box((0, height - 0.95, -0.14), (1.02, 0.24, 0.28), STONE)


def back_pillar(model, height):
    with model.pen(material=BRICKS):
        model.box((0, height / 2 - 0.4, -0.12), (0.7, height - 0.8, 0.24), BRICK.shade(0.92))
    model.box((0, 0.45, -0.16), (0.86, 0.9, 0.32), STONE)


BASE = ((0, 0.16, 0.05, INK), (0.16, 1.2, 0.04, MARBLE), (1.2, 1.26, 0.06, BRASS))
PANELLING = ((0, 0.14, 0.04, INK), (0.14, 1.0, 0.03, WALNUT), (1.0, 1.06, 0.06, PANEL))
CORNICE = ((-0.7, -0.6, 0.1, BRASS), (-0.6, -0.4, 0.16, STONE), (-0.4, 0, 0.22, STONE))
SMALL_CORNICE = ((-0.34, -0.3, 0.04, BRASS), (-0.14, 0, 0.1, STONE))
FRIEZE = ((-0.85, -0.8, 0.035, WALNUT), (-0.8, -0.34, 0.012, CREAM), *SMALL_CORNICE)

HALL = Finish(PLASTER.shade(1.06), paint("#d8cfbf", 0.8), SAGE, GRAIN, STONE_FLOOR, BASE, CORNICE, frame, hall_pillar, 4.0, ceiling_material=TIN)


def wood_panel(model, width):
    interiors.field(model, (0, 0.57, -0.03), (width - 0.13, 0.66), PANEL)


def marble_panel(model, width):
    model.pane((0, 0.68, -0.043), (width - 0.12, 0.78), BRASS.but(metal=0, gloss=0.3))
    model.pane((0, 0.68, -0.046), (width - 0.16, 0.74), MARBLE.shade(1.25))


def room_finish(wall, floor=paint("#96745a", 0.5), material=PARQUET, rows=PANELLING, ceiling=CEILING):
    """Wallpaper, except in rooms with tiles."""
    panel = wood_panel if rows is PANELLING else marble_panel
    paper, top = (GRAIN, FRIEZE) if material == TILES else (WALLPAPER, SMALL_CORNICE)
    return Finish(wall, floor, ceiling, paper, material, rows, top, frame, ceiling_material=TIN, panel=panel)


PLINTH = ((0, 0.7, 0.14, STONE), (0.7, 0.76, 0.2, STONE))
FRONT_TOP = ((-3.25, -3.05, 0.12, STONE), (-0.75, -0.5, 0.3, STONE), (-0.5, -0.4, 0.42, STONE), (-0.06, 0.06, 0.1, STONE))
FRONT = Finish(SAND_STONE, wall_material=GRAIN, rows=PLINTH, top_rows=FRONT_TOP, frame=window_frame, pillar=front_pillar)
BACK = FRONT._replace(wall=BRICK, wall_material=BRICKS, pillar=back_pillar)


# --- The plan ---


def openings(level):
    for x in (-2, 2):
        level.opening((x, 0, -14), 3.2, 2.8, "Glass")
    for x in (-14, 14):
        level.opening((x, 0, 18), 1.8, 2.5, "Steel")
    level.opening((20, 0, -4), 1.8, 2.5, "Steel")
    for x in (-9.2, -6, 6, 9.2):
        level.opening((x, 0, -14), 2.4, 5.6, "Pane", 1.4)
    for side in (-1, 1):
        for z in HIGH_WINDOWS:
            level.opening((side * 12, HIGH_SILL, z), 2.6, HIGH_TOP - HIGH_SILL, "High")
            level.solid((side * 12.05, (HIGH_SILL + HIGH_TOP) / 2, z), (0.06, HIGH_TOP - HIGH_SILL, 2.6), "Glass")
    level.opening((0, 0, -14), 5.0, 5.4, "Pane", 4.36)  # the portico hides its sill
    for side in (-1, 1):
        for x in (14.4, 17.6):
            level.opening((side * x, 0, -14), 1.9, 2.9, "Pane", 1.1)
        for z in (-8, -4, 4):
            level.opening((side * 12, 0, z), 1.8, 2.5)
        level.opening((side * 12, 0, -12), 2.8, 2.5, "Pane")  # down to the floor: players can break it and enter
        for x, z in ((14, -6), (18, 2), (14, 14), (10, 10), (8, 14)):
            level.opening((side * x, 0, z), 1.8, 2.5)
    for x, z in ((-20, -11.5), (-20, -8.5), (20, -11.5), (20, -8.5)):
        level.opening((x, 0, z), 1.9, 2.9, "Pane", 1.1)
    level.opening((0, 0, 10), 3.2, 2.9, "Vault")


def rooms(level):
    level.room("Hall", (-12, -14), (12, 10), HALL_HEIGHT, HALL)
    level.room("Lounge", (-20, -14), (-12, -6), ROOM_HEIGHT, room_finish(ROSE_WALL, ceiling=GREEN_CEILING))
    level.room("Archive", (-20, -6), (-12, 2), ROOM_HEIGHT, room_finish(BLUE_WALL, paint("#9a9c92", 0.35), TILES))
    level.room("Office", (-20, 2), (-12, 14), ROOM_HEIGHT, room_finish(GREEN_WALL, ceiling=WARM_CEILING))
    level.room("Loans", (12, -14), (20, -6), ROOM_HEIGHT, room_finish(CREAM, paint("#8f7358", 0.5), PLANKS, ceiling=GREEN_CEILING))
    level.room("Security", (12, -6), (20, 2), ROOM_HEIGHT, room_finish(BLUE_WALL, paint("#8b938c", 0.35), TILES))
    level.room("Counting", (12, 2), (20, 14), ROOM_HEIGHT, room_finish(GREEN_WALL, paint("#a7a59c", 0.4), TILES))
    steel = ((0, 0.1, 0.04, INK), (1.2, 1.26, 0.03, BRASS))
    level.room("Vault", (-4, 10), (4, 14), ROOM_HEIGHT, Finish(STEEL_EDGE, paint("#8d9290", 0.6), STEEL, PLAIN, TILES, steel, SMALL_CORNICE, surface="Metal"))
    level.room("Cloakroom", (-12, 10), (-4, 14), ROOM_HEIGHT, room_finish(ROSE_WALL, paint("#c6bdae", 0.7), STONE_FLOOR, ceiling=GREEN_CEILING))
    level.room("Staff", (4, 10), (12, 14), ROOM_HEIGHT, room_finish(CREAM, paint("#b6a890", 0.4), "Materials/Ground/Checks"))
    level.room("Corridor", (-20, 14), (20, 18), ROOM_HEIGHT, room_finish(CREAM, paint("#c6bdae", 0.7), STONE_FLOOR, BASE, GREEN_CEILING))


def laid(level, area, low, high, color, material=None, height=0.004):
    """Adds a strip of other stones to the ground, between two corners (x, z)."""
    with level.pens(area, (0, 0, 0), material=material, texels=LAID) as models:
        for model in models:
            streets.rectangle(model, low, high, color, height)


IRON_BEAM = paint("#66766e", 0.3)
# Beams below the ceilings of the rooms: (paint, strip along their lower side, positions across x, positions across z).
BEAMS = {
    "Lounge": (WALNUT, BRASS, (), (-12, -8)),
    "Office": (WALNUT, BRASS, (), (4.6, 7.8, 11)),
    "Loans": (PLASTER, BRASS, (), (-12.1, -10.2, -8)),
    "Archive": (IRON_BEAM, None, (), (-4, 0)),
    "Security": (IRON_BEAM, None, (14.1, 16, 17.9), ()),
    "Counting": (IRON_BEAM, None, (), (4.8, 7.4, 11.2)),
    "Cloakroom": (WALNUT, BRASS, (-10, -6), ()),
    "Staff": (IRON_BEAM, None, (6, 10), ()),
    "Corridor": (PLASTER, BRASS, (-13, -5, 5, 13), ()),
}


def tiled_borders(level):
    """A dark band in the tiles around the rooms where the bank works."""
    for area, color in (("Archive", "#66786f"), ("Security", "#66786f"), ("Counting", "#55766a")):
        (west, _, south), (east, _, north) = level.areas[area].low, level.areas[area].high
        for inset, width in ((0.55, 0.4), (1.05, 0.1)):
            w, s, e, n = west + inset, south + inset, east - inset, north - inset
            for low, high in (((w, s), (e, s + width)), ((w, n - width), (e, n)), ((w, s + width), (w + width, n - width)), ((e - width, s + width), (e, n - width))):
                laid(level, area, low, high, paint(color, 0.45), TILES)


def ceilings(level):
    """Beams, and a brass frame between each two of them."""
    for area, (wood, strip, columns, rows) in BEAMS.items():
        (west, _, south), (east, _, north) = level.areas[area].low, level.areas[area].high
        middle, size = ((west + east) / 2, (south + north) / 2), (east - west - WALL, north - south - WALL)
        beams = [(x, middle[1], 0.26, size[1]) for x in columns] + [(middle[0], z, size[0], 0.26) for z in rows]
        with level.pens(area, (0, ROOM_HEIGHT, 0)) as models:
            for model in models:
                for x, z, wide, deep in beams:
                    model.box((x, -0.11, z), (wide, 0.22, deep), wood)
                    if strip:
                        model.box((x, -0.225, z), (wide - 0.17, 0.02, deep - 0.17), strip)
                for left, right in zip((west, *columns), (*columns, east)) if strip else ():
                    for near, far in zip((south, *rows), (*rows, north)):
                        _field(model, (left + right) / 2, (near + far) / 2, right - left - 1.0, far - near - 1.0)


def grounds(level):
    west, south, north = -EDGE, -EDGE, EDGE
    # Includes the water, for players who fall into it.
    level.area("Street", (-EDGE, SEA_BED, south - WATER), (EDGE, 9, -14))
    level.area("Yard", (-EDGE, -0.3, 18), (EDGE, 9, north), core=9)
    level.area("WestAlley", (-EDGE, -0.3, -14), (-20, 9, 18))
    level.area("EastAlley", (20, -0.3, -14), (EDGE, 9, 18))
    level.front({"S": "Street"}, *BUILDING, ROOF, FRONT)
    level.front({"N": "Yard", "W": "WestAlley", "E": "EastAlley"}, *BUILDING, ROOF, BACK)
    stone, slab, dark = paint("#8d8880", 0.25), paint("#b8ae9e", 0.2), paint("#85807a", 0.2)
    level.ground("Street", (west, -28), (EDGE, -18), stone, SETTS)
    level.ground("Street", (west, -18), (EDGE, -14), slab, PAVING)
    level.ground("Street", (west, south), (EDGE, -28), paint("#a07c58", 0.15), PLANKS)
    level.ground("WestAlley", (-HOUSES, -14), (-20, 18), dark, SETTS)
    level.ground("EastAlley", (20, -14), (HOUSES, 18), dark, SETTS)
    level.ground("Yard", (-HOUSES, 18), (HOUSES, 20.6), slab, PAVING)
    level.ground("Yard", (-HOUSES, 20.6), (HOUSES, HOUSES), stone, SETTS)
    level.carry((-EDGE - 2, -EDGE), (EDGE + 2, EDGE), thick=1.0)
    for side in (-1, 1):  # extends over the water; otherwise players could jump around it from the quay's railing
        level.border((side * (EDGE + 0.5), 4, -WATER / 2), (1, 8, 2 * EDGE + WATER))
    level.border((0, 4, EDGE + 0.5), (2 * EDGE, 8, 1))


# --- Props ---


def marble_column(level, area, at, height):
    """A round column. Its collider is an octagon of four overlapping boxes, since the corners of a square would stop bullets
    beside it."""
    level.put(area, furnishing.column, at, solid=0.4, surface="Marble", height=height)
    for turned in (0, 45, 90, 135):
        level.solid((at[0], height / 2, at[2]), (0.72, height, 0.72 * np.tan(np.pi / 8)), "Marble", turned=(0, turned, 0))


def furnish_hall(level):
    put = lambda *what, **how: level.put("Hall", *what, **how)
    for side in (-1, 1):
        for z in (-10, -5, 0, 5):
            marble_column(level, "Hall", (side * 6.5, 0, z), HALL_HEIGHT)
        put(furnishing.counter, (side * 3.45, 0, 0), solid=1.16, surface="Marble", width=4.3)
        put(tellers_side, (side * 3.45, 0, 0), 180, width=4.3)
        for x in (-4.3 / 3, 0, 4.3 / 3):  # the tills
            level.solid((side * 3.45 + x, 1.37, 0.18), (0.36, 0.42, 0.34), "Metal", stops_people=False)
        put(furnishing.bench, (side * 9.2, 0, -13.4), 180, solid=0.8)
        put(streets.railing, (side * 9.5, 0, 0), length=4.9, color=BRASS, solid=1.05, surface=BARS)
        for number, (x, z) in enumerate(((10.9, -6), (4.6, 8.6), (4.4, -13.1)), 1):
            put(furnishing.plant, (side * x, 0, z), solid=1.0, seed=number * 3 + side, leaves=8)
        put(furnishing.rope_posts, (side * 1.9, 0, -4.2), count=3, gap=1.25)
        put(interiors.desk, (side * 3.6, 0, 4.2), solid=0.8, taste=HALL_TASTE, seed=2 + side)
        put(seats.chair, (side * 3.6, 0, 5.1), taste=HALL_TASTE)
        put(interiors.desk, (side * 9.3, 0, 7.2), side * 90, solid=0.8, taste=HALL_TASTE, seed=5 + side)
        put(seats.chair, (side * 10.2, 0, 7.2), side * 90, taste=HALL_TASTE)
        for z in (-10, -2, 6.2):
            put(furnishing.wall_lamp, (side * 11.8, 0, z), side * 90)
        put(interiors.cabinet, (side * 7.6, 0, 9.4), 0, solid=1.3, taste=HALL_TASTE, count=3)
        put(furnishing.bench, (side * 11.2, 0, 1.6), side * 90, solid=0.8)
    for side in (-1, 1):
        put(furnishing.desk, (side * 3.9, 0, -7.4), side * 90, solid=1.0)
    put(furnishing.sun_vault, (0, 0, 9.85))
    for side in (-1, 1):
        for edge, depth in ((3.7, 0.2), (3.2, 0.32), (2.6, 0.44)):
            level.solid((side * (1.3 + edge) / 2, 2.2, 9.85 - depth / 2), (edge - 1.3, 4.4, depth), "Marble")
    put(interiors.rug, (0, 0, -8.2), width=2.2, depth=9.4, paint=paint("#2f5f58"), edge=paint("#c9a05a"))
    put(furnishing.banknotes, (0.6, 0, 2.4), count=30, spread=1.6, seed=1)
    # The ceiling: beams above the columns, and brass frames between them.
    with level.pens("Hall", (0, HALL_HEIGHT, -2), material=GRAIN) as models:
        for model in models:
            for z in (-8, -3, 2, 7):
                model.box((0, -0.24, z), (24, 0.48, 0.6), PLASTER)
                model.box((0, -0.5, z), (24, 0.05, 0.3), BRASS)
            for side in (-1, 1):
                model.box((side * 6.5, -0.26, 0), (0.7, 0.52, 24), PLASTER)
                for z in (-10, -5.5, -0.5, 4.5, 9.5):
                    deep = 3.2 if abs(z) > 9 else 4.0
                    _field(model, side * 9.2, z, 4.0, deep)
                    if side > 0:
                        _field(model, 0, z, 11.4, deep)
    for z in (-12, -7.5, -2.5, 2.5, 7.5):
        put(furnishing.chandelier, (0, 0, z), ceiling=HALL_HEIGHT, strength=0.55)
    for side in (-1, 1):
        for z in (-7.5, -2.5, 2.5, 7.5):
            put(interiors.pendant, (side * 9.2, 0, z), taste=HALL_TASTE, ceiling=HALL_HEIGHT, drop=2.0, wide=0.3, strength=1.1, sides=8)


def tellers_side(model, width):
    """The staff's side of a counter: drawers under each till, and a flap between them."""
    place = width / 3
    with model.pen(at=(0, 0, -0.35)):
        for x in (-place, 0, place):
            interiors.field(model, (x + place * 0.24, 0.62, 0), (place * 0.42, 0.78), PANEL)
            for y, tall in ((0.33, 0.3), (0.62, 0.22), (0.86, 0.2)):
                interiors.field(model, (x - place * 0.22, y, 0), (place * 0.44, tall), PANEL)
                model.pane((x - place * 0.22, y + 0.02, -0.01), (0.16, 0.03), BRASS)


def _field(model, x, z, wide, deep):
    """A frame of brass strips, seen from below."""
    with model.pen(at=(x, -0.02, z), turned=turn(x=-90)):
        for side in (-1, 1):
            model.pane((0, side * deep / 2, 0), (wide + 0.09, 0.09), BRASS)
            model.pane((side * wide / 2, 0, 0), (0.09, deep - 0.09), BRASS)


def woven_rug(model, width, depth, paint, edge):
    """A rug with a wide border and nested diamonds."""
    model.box((0, 0.008, 0), (width, 0.016, depth), edge.shade(0.72))
    model.box((0, 0.011, 0), (width - 0.5, 0.016, depth - 0.5), paint)
    for number, (size, color) in enumerate(((0.8, edge), (0.7, paint.shade(0.7)), (0.36, edge), (0.26, paint))):
        x, z = (width - 0.5) / 2 * size, (depth - 0.5) / 2 * size
        streets.painted(model, [(-x, 0), (0, z), (x, 0), (0, -z)], color, 0.0215 + number * 0.0025)


woven_rug.underfoot = WOVEN, 1.0


def furnish_west(level):
    put = level.put
    # Lounge, for important customers
    put("Lounge", woven_rug, (-16.2, 0, -10.2), width=5, depth=4, paint=paint("#665f47"), edge=paint("#c9b898"))
    put("Lounge", seats.armchair, (-16.2, 0, -12.2), 180, solid=0.7, taste=TASTE, width=2.4)
    put("Lounge", seats.armchair, (-18.6, 0, -10.2), -90, solid=0.7, taste=TASTE)
    put("Lounge", seats.armchair, (-13.9, 0, -10.2), 90, solid=0.7, taste=TASTE)
    put("Lounge", interiors.table, (-16.2, 0, -10.2), solid=0.45, taste=TASTE, width=1.3, depth=0.7, height=0.42)
    put("Lounge", interiors.shelf, (-17.6, 0, -6.5), solid=2.2, taste=TASTE, width=2.6, seed=3)
    put("Lounge", furnishing.plant, (-12.75, 0, -9.75), solid=0.8, seed=12)
    put("Lounge", furnishing.plant, (-19.2, 0, -13.2), solid=0.8, seed=13)
    for x in (-18, -14.2):
        put("Lounge", interiors.pendant, (x, 0, -10), taste=TASTE, ceiling=ROOM_HEIGHT, drop=1.0)
    # Archive
    for x, z, spin, seed in ((-16.375, -3.1, 90, 4), (-16.375, -0.9, 90, 5), (-15.925, -3.1, -90, 6), (-15.925, -0.9, -90, 7)):
        put("Archive", interiors.shelf, (x, 0, z), spin, solid=2.2, taste=STEEL_TASTE, width=2.2, seed=seed, full="boxes")
    put("Archive", interiors.notice_board, (-19.8, 1.9, 0.6), -90, taste=TASTE, width=1.4, seed=12)
    put("Archive", interiors.cabinet, (-13.2, 0, -0.1), 90, solid=1.3, taste=STEEL_TASTE, count=2)
    put("Archive", interiors.boxes, (-19.2, 0, -5.3), 10, solid=0.8, surface="Paper", seed=2)
    for x in (-18, -14):
        put("Archive", interiors.pendant, (x, 0, -2), taste=TASTE, ceiling=ROOM_HEIGHT, drop=0.9)
    # The manager's office
    put("Office", woven_rug, (-16.8, 0, 8), width=4.6, depth=6, paint=paint("#3f5f50"), edge=paint("#c2ab7c"))
    put("Office", interiors.desk, (-17.2, 0, 5.4), 180, solid=0.8, taste=TASTE, width=2.2, seed=9)
    put("Office", seats.armchair, (-17.2, 0, 4.2), 180, solid=0.7, taste=TASTE)
    put("Office", interiors.shelf, (-14.575, 0, 7.6), 90, solid=2.3, taste=TASTE, width=3.2, height=2.4, seed=10)
    put("Office", interiors.shelf, (-14.125, 0, 7.6), -90, solid=2.3, taste=TASTE, width=3.2, height=2.4, seed=11)
    put("Office", interiors.shelf, (-18.4, 0, 13.5), solid=2.3, taste=TASTE, width=2.6, height=2.4, seed=12)
    put("Office", seats.armchair, (-16.4, 0, 12.7), 0, solid=0.7, taste=TASTE)
    put("Office", furnishing.plant, (-12.9, 0, 13.1), solid=0.8, seed=14)
    for z in (5, 10.6):
        put("Office", interiors.pendant, (-16.8, 0, z), taste=TASTE, ceiling=ROOM_HEIGHT, drop=1.0)


# For the floor plan in the security room.
WALLS = [((-20, z), (20, z)) for z in (-14, 14, 18)] + [((-12, 10), (12, 10))]
WALLS += [((side * x, south), (side * x, north)) for side in (-1, 1) for x, south, north in ((20, -14, 18), (12, -14, 14), (4, 10, 14))]
WALLS += [((side * 12, z), (side * 20, z)) for side in (-1, 1) for z in (-6, 2)]


def furnish_east(level):
    put = level.put
    # Loans
    for z, seed in ((-12, 1), (-8.9, 2)):
        put("Loans", interiors.desk, (16.2, 0, z), 90, solid=0.8, taste=TASTE, seed=seed)
        put("Loans", seats.chair, (17.3, 0, z), 90, taste=TASTE)
        put("Loans", seats.chair, (15, 0, z), -90, taste=TASTE)
        put("Loans", interiors.typewriter, (16.2, 0.8, z - 0.3), 90)
    put("Loans", interiors.cabinet, (19.4, 0, -6.9), 90, solid=1.3, taste=TASTE, count=2)
    put("Loans", interiors.notice_board, (17.4, 1.8, -6.2), taste=TASTE, width=2.0, height=1.1, seed=4)
    put("Loans", furnishing.plant, (12.75, 0, -9.75), solid=0.8, seed=15)
    put("Loans", interiors.coat_rack, (19.8, 0, -13), 90, taste=TASTE, width=1.2, seed=2)
    for z in (-12, -8.4):
        put("Loans", interiors.pendant, (16.2, 0, z), taste=TASTE, ceiling=ROOM_HEIGHT, drop=1.0)
    # Security, with the side door
    put("Security", interiors.rug, (16.1, 0, -4), width=6.6, depth=1.3, paint=paint("#2f5f58"), edge=BRASS.but(metal=0, gloss=0.1))
    put("Security", interiors.desk, (15.2, 0, 0.9), 180, solid=0.8, taste=STEEL_TASTE, seed=6)
    put("Security", interiors.telephone, (14.9, 0.8, 0.9))
    put("Security", seats.chair, (15.2, 0, -0.1), 180, taste=TASTE)
    put("Security", furnishing.switchboard, (12.5, 0, -0.9), -90, solid=1.9, surface="Wood")
    put("Security", seats.chair, (13.35, 0, -0.9), 90, taste=TASTE)
    put("Security", interiors.lockers, (19.5, 0, -0.6), 90, solid=1.9, surface="Metal", paint=paint("#55685f", 0.35), count=4)
    put("Security", interiors.notice_board, (15.2, 1.9, 1.8), taste=TASTE, seed=7)
    put("Security", interiors.cabinet, (17, 0, -5.5), 180, solid=1.3, surface="Metal", taste=STEEL_TASTE, count=4)
    put("Security", furnishing.house_plan, (17, 2.2, -5.82), 180, walls=WALLS)
    put("Security", interiors.clock, (12.17, 2.5, -0.9), -90, taste=TASTE)
    put("Security", interiors.extinguisher, (19.8, 0, -2.6), 90)
    for x in (14.2, 17.8):
        put("Security", interiors.pendant, (x, 0, -2), taste=TASTE, ceiling=ROOM_HEIGHT, drop=1.0, strength=2.0)
    # Counting room
    for z, seed in ((8.6, 3), (11.6, 4)):
        put("Counting", interiors.table, (17.4, 0, z), solid=0.78, taste=TASTE, width=2.4, depth=1.0)
        put("Counting", interiors.money, (17.2, 0.76, z), width=1.5, depth=0.6, seed=seed)
    put("Counting", interiors.shelf, (14.6, 0, 4.4), -90, solid=2.3, taste=STEEL_TASTE, width=3.2, height=2.4, seed=20, full="boxes")
    put("Counting", interiors.deposit_boxes, (14.195, 0, 4.4), 90, solid=2.4, surface="Metal", taste=BOXES, width=3.2, height=2.4)
    put("Counting", interiors.deposit_boxes, (17.8, 0, 13.7), solid=2.4, surface="Metal", taste=BOXES, width=3.6, height=2.4)
    put("Counting", interiors.crate, (12.9, 0, 11.9), 8, solid=0.8, size=0.8)
    put("Counting", interiors.crate, (12.95, 0.8, 11.9), -12, solid=0.6, size=0.6)
    put("Counting", interiors.cabinet, (19.4, 0, 12), 90, solid=1.3, taste=TASTE, count=3)
    level.solid((19.4, 0.65, 13.1), (0.95, 1.3, 0.75), "Metal")  # closes a gap in which players would get stuck
    put("Counting", interiors.notice_board, (19.8, 1.9, 7.4), 90, taste=TASTE, width=1.6, seed=12)
    put("Counting", harbor_walls.rates, (12.17, 2.1, 8.4), -90, taste=TASTE, width=2.4, height=1.5, seed=3)
    put("Counting", interiors.clock, (19.83, 2.4, 9.4), 90, taste=TASTE)
    for z in (7.6, 10.1):  # rubber mats
        with level.pens("Counting", (17.4, 0.01, z)) as models:
            for model in models:
                model.box((0, 0, 0), (3.2, 0.02, 0.8), paint("#4d4f48", 0.1))
                model.box((0, 0.004, 0), (3.0, 0.02, 0.6), paint("#5d6058", 0.1))
    for x, z in ((17, 4.8), (15.4, 9.8), (18.4, 9.8)):
        put("Counting", interiors.pendant, (x, 0, z), taste=TASTE, ceiling=ROOM_HEIGHT, drop=1.0)


def furnish_back(level):
    put = level.put
    for side in (-1, 1):
        put("Vault", interiors.deposit_boxes, (side * 3.66, 0, 12.2), side * 90, solid=2.4, surface="Metal", taste=BOXES, width=2.8)
    put("Vault", interiors.deposit_boxes, (0, 0, 13.66), solid=2.4, surface="Metal", taste=BOXES, width=6.4)
    for x in (-2.2, 2.2):
        put("Vault", interiors.trolley, (x, 0, 13.1), solid=0.85, surface="Metal", seed=int(x))
        put("Vault", interiors.panel_lamp, (x / 1.3, 0, 12), taste=TASTE, ceiling=ROOM_HEIGHT, width=1.6, strength=2.4)
    put("Cloakroom", woven_rug, (-8.4, 0, 12), width=4.2, depth=2.2, paint=paint("#3f5f50"), edge=paint("#c2ab7c"))
    put("Cloakroom", interiors.coat_rack, (-5.6, 0, 13.8), taste=TASTE, width=2.4, seed=3)
    put("Cloakroom", interiors.coat_rack, (-6.4, 0, 10.2), 180, taste=TASTE, width=3.6, seed=4)
    put("Cloakroom", furnishing.bench, (-4.6, 0, 12), 90, solid=0.8, width=1.8)
    put("Cloakroom", interiors.cabinet, (-11.4, 0, 13), -90, solid=1.3, taste=TASTE, count=2)
    put("Cloakroom", interiors.pendant, (-8, 0, 12), taste=TASTE, ceiling=ROOM_HEIGHT, drop=1.0)
    put("Staff", furnishing.kitchenette, (6.3, 0, 10.5), 180, solid=0.95, surface="Wood", width=3)
    put("Staff", interiors.table, (5.8, 0, 12.7), solid=0.78, taste=TASTE, width=1.6)
    for x, z, spin in ((5.5, 13.4, 0), (6.2, 12.0, 180)):
        put("Staff", seats.chair, (x, 0, z), spin, taste=TASTE)
    put("Staff", interiors.lockers, (11.5, 0, 12.4), 90, solid=1.9, surface="Metal", paint=paint("#8a6a55", 0.35), count=4)
    put("Staff", interiors.coat_rack, (10, 0, 13.8), taste=TASTE, width=1.5, seed=5)
    put("Staff", interiors.notice_board, (5.6, 1.8, 13.8), taste=TASTE, seed=9)
    put("Staff", interiors.clock, (8.1, 2.5, 10.17), 180, taste=TASTE)
    put("Staff", interiors.pendant, (8, 0, 12), taste=TASTE, ceiling=ROOM_HEIGHT, drop=1.0)
    # Corridor
    put("Corridor", interiors.rug, (0, 0, 16), width=36, depth=1.7, paint=paint("#2f5f58"), edge=BRASS.but(metal=0, gloss=0.1))
    for x in (-17, -9, 0, 9, 17):
        put("Corridor", interiors.pendant, (x, 0, 16), taste=TASTE, ceiling=ROOM_HEIGHT, drop=0.9)
    put("Corridor", interiors.cabinet, (-5, 0, 14.6), 180, solid=1.3, taste=TASTE, count=4)
    put("Corridor", interiors.crate, (-0.6, 0, 17.2), 12, solid=0.9, size=0.9)
    put("Corridor", interiors.crate, (0.5, 0, 17.3), -8, solid=0.8, size=0.8)
    put("Corridor", interiors.boxes, (4, 0, 14.7), 5, solid=0.8, surface="Paper", seed=8)
    put("Corridor", furnishing.bench, (8.6, 0, 17.45), solid=0.8)
    put("Corridor", interiors.shelf, (-8.6, 0, 17.5), solid=2.2, taste=TASTE, width=2.4, seed=21, full="boxes")
    for x in (-19.2, 19.2):
        put("Corridor", furnishing.plant, (x, 0, 17.2), solid=0.8, seed=int(30 + x))
    for x in (-11, -4, 4, 11):
        put("Corridor", furnishing.wall_lamp, (x, -0.3, 17.8), strength=0.4)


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


def build():
    level = Level("HarborBank")
    openings(level)
    rooms(level)
    ceilings(level)
    tiled_borders(level)
    level.detail_distances = {"Hall": 24} | dict.fromkeys(("Lounge", "Archive", "Office", "Loans", "Security", "Counting", "Cloakroom", "Staff"), 19)
    grounds(level)
    for furnish in (furnish_hall, furnish_west, furnish_east, furnish_back, furnish_street, furnish_alleys, surroundings):
        furnish(level)
    harbor_walls.hang(level, TASTE)
    level.add_alarm("Vault", ((-2.6, 3.1, 12), ALARM_LIGHT, 0.2), ((2.6, 3.1, 12), ALARM_LIGHT, 0.2))
    return level


# --- The match ---

SUN_TURN, SUN_COLOR, SUN_INTENSITY = (27, 52), "#ffd09a", 2.1
SKY = (vec(0.6, 0.84, 1.3), vec(1.2, 1.12, 1.02), vec(0.5, 0.45, 0.4))  # zenith, horizon, nadir
# Reflection probe positions.
EYES = {"Hall": (0, 1.8, -3), "Archive": (-18, 1.6, -2), "Corridor": (-12, 1.6, 16), "Street": (0, 1.8, -21)}

SPOTS = {  # see spots.py
    "Entrance": ((0, -12.6), 0, (-2.4, -6, 160), (2.6, -3, 190)),
    "Hall": ((-10, -4), 52, (-5, 0.8, 200), (2, 5.5, 215)),
    "Vault": ((3.2, 3), -20, (-1.6, 6.4, 150), (2.4, 7.4, 190)),
    "Lounge": ((-13, -7), 222, (-15, -8.5, 60), (-18.4, -7.8, 80)),
    "Archive": ((-17, 1.5), 200, (-18.2, -1.6, 20), (-13.6, -4.6, 300)),
    "Office": ((-12.7, 3), -48, (-15, 5.5, 130), (-16.4, 9.6, 160)),
    "Counting": ((13.2, 13.3), 142, (15.2, 10, 330), (18.2, 6.4, 320)),
    "Loans": ((19.2, -6.9), 218, (18.2, -9, 40), (14, -8.4, 50)),
    "Corridor": ((-18.5, 15.4), 88, (-14.4, 16.4, 270), (-8, 16, 265)),
    "Street": ((12, -25), -38, (4, -21.5, 140), (-1, -17.5, 150)),
    "Alley": ((-26, -13), 8, (-24.6, -8.5, 190), (-25.5, -2, 185)),
    "Yard": ((27.4, 22.2), 272, (21.6, 21, 90), (14.6, 20.6, 90)),
}


def scene(level):
    air = (
        'SkyTop="#5f97e0" SkyHorizon="#ffe6c0" SkyBottom="#8fa4a8" AmbientTop="#a8aec0" AmbientBottom="#80746a" '
        'FogColor="#ffe3c0" FogStart="50" FogEnd="330"'
    )
    match = MapScene(level, air, f'Color="{SUN_COLOR}" Intensity="{SUN_INTENSITY}" CastsShadow="true"', SUN_TURN)
    for side, glass in ((-1, "SunnyGlass"), (1, "ShadyGlass")):
        match.backlight((side * 12.03, (HIGH_SILL + HIGH_TOP) / 2, -2), (0.02, HIGH_TOP - HIGH_SILL + 0.1, 23), f"Materials/HarborBank/{glass}")
    match.camera("Spectator", "Environment", (-17, 7.5, -29), (12, 38, 0), 62)
    match.camera("Objective", "CutScene", (-5.2, 2.6, -4.5), (5, 22, 0), 58)
    match.sign("HARBOR BANK", (0, 4.5, -16.92), 0, 0.4, "#5a4636")
    match.sign("HARBOR  BANK", (0, 3.5, 18 + WALL / 2 + 0.34), 180, 0.34, "#5a4636")
    match.main_vault((0, 0, 10), 180, (0, 2.6, 12), siren=(2.2, 3.05, 0.6), drill=f"<Drill {VAULT_DRILL}/>")
    for number, (name, x, z, yaw) in enumerate((("ArchiveSafe", -19.3, -2, 90), ("CountingRoomSafe", 19.3, 4.4, 270)), 1):
        match.add("Heist", name, "Heist/StandardSafe", (x, 0, z), yaw, f'<Object name="Drill"><Drill m_Index="{number}" {SAFE_DRILL}/></Object>')
    match.add("Heist", "Van", "Entities/car_van_player", (-24, 0, -26.4), 270)
    match.hints(((2.5, 6.5, 180), (-17.6, -4.4, 40), (17.2, 6.6, 240)), ((-9.5, 10), (-16, 8), (14, 10)))
    match.dead_zone((0, -4, -34), (90, 4, 12), "splash")
    for side in (-1, 1):
        match.vault(side * 9.5, 0, 0)
    # The tutorial leads through the main entrance: one bot waits in the hall, another one in front of the vault.
    match.tutorial((0, -4, 7, (-2.2, -7), (2.2, -7)), (0, 2, 6, (-4, 3), (4, 3)))
    match.add("Lessons", "Lesson", "Level/HarborLesson")
    match.ambience("harbour", bank_hall=(0, -2, 10), office=(16, -8, 5))
    later = (
        facing(FRONT_DOORS, (-10, -24.5), (-6.6, -23.2), (1, -24.5), (6, -22.4), (11, -24.5), (16, -24.5)),
        facing(
            BACK_DOORS,
            *((20.4, 20.9), (-1.6, 24.4), (15, 28.3), (11.6, 28.6), (10.6, 25.6), (-2, 27.4)),
            *((-5.6, 26), (-9.6, 28.6), (-13, 28), (-16.4, 26.6), (-20.4, 28.6), (-20.2, 20.9)),
        ),
    )
    match.respawn(First=(HEISTERS, POLICE), Second=later)
    match.fence("StreetFence", (-30, -18.6), (-14, -18.6))
    match.fence("StreetFence", (-14, -18.6), (-14, -30))
    # Otherwise players could jump around the end of the fence, over the water.
    match.add("SceneBlockers", "WaterFence", at=(-14, 4, -EDGE - WATER / 2), inside=f'<BoxCollider Size="0.2 8 {WATER}"/>', attributes=' layer="20"')
    for begin, end in (((-19.6, 24.4), (1.4, 24.4)), ((-19.6, 30), (-19.6, 24.4)), ((1.4, 24.4), (1.4, 30))):
        match.fence("YardFence", begin, end)
    return match
