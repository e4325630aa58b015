"""The harbour bank, on a late afternoon in the 1930s.

    North   back yard, where the police start
            corridor with the two back doors
            manager's office | cloakroom, vault, staff | counting room
            archive          | hall                    | security, with the side door
            lounge           | hall                    | loans
    South   street with the heisters' van, quay, sea
"""
import furnishing
import harbor_streets
import harbor_walls
import interiors
import seats
import streets
from furnishing import GREEN_GLASS
from harbor_streets import BUILDING, CREAM, EDGE, GRAIN, HOUSES, PAVING, PLANKS, ROOF, SAND_STONE, SETTS, laid, marble_column
from interiors import Taste
from kit import *
from level import ALARM_LIGHT, BARS, WALL, WOVEN, Finish, Level
from map_scene import MapScene, facing

PANEL, LEATHER = paint("#7f5638", 0.45), paint("#7f5038", 0.4)
HALL_TASTE = Taste(WALNUT, PANEL, MARBLE, BRASS, LEATHER, glow=(1.42, 1.24, 1.0), shade=GREEN_GLASS, is_club=True)
# Whiter lamps for rooms without windows, whose walls would turn yellow otherwise.
TASTE = HALL_TASTE._replace(light=paint("#ffeccc", glow=0.8), glow=(1.3, 1.24, 1.14))
BOXES = TASTE._replace(trim=paint("#7d8f84", 0.45))  # neutral colours, because nothing there is interactive
STEEL_TASTE = Taste(paint("#5d6b66", 0.3), paint("#6f8078", 0.35), WALNUT, CHROME, paint("#4d5a55"), shade=GREEN_GLASS, is_club=True)

STONE_FLOOR = "Materials/HarborBank/Floor"
PARQUET, TILES, BRICKS = "Materials/Ground/Parquet", "Materials/Ground/Tiles", "Materials/Ground/Bricks"
TIN, WALLPAPER = "Materials/Ground/Tin", "Materials/Ground/Wallpaper"

HALL_HEIGHT, ROOM_HEIGHT = 6.4, 3.6
WATER, SEA_BED = 8, -4  # metres: width of the water that players can fall into, and its depth
FLOORS = 2  # of the building, for the light probes

BRICK = paint("#ae937d", 0.05)  # paler than the heisters' clothes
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
FRONT_TOP = ((-3.25, -3.05, 0.12, STONE), (-0.75, -0.5, 0.3, STONE), (-0.5, -0.4, 0.42, STONE), (-0.4, -0.06, 0.02, SAND_STONE), (-0.06, 0.06, 0.1, STONE))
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


IRON_BEAM = paint("#66766e", 0.3)
# Beams below the ceilings of the rooms: (paint, strip along their lower side, positions across x, positions across z).
BEAMS = {
    "Lounge": (WALNUT, BRASS, (), (-12, -8)),
    "Office": (WALNUT, BRASS, (), (4.6, 7.8, 11)),
    "Loans": (PLASTER, BRASS, (), (-10.2,)),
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


def build():
    level = Level("HarborBank")
    openings(level)
    rooms(level)
    ceilings(level)
    tiled_borders(level)
    level.detail_distances = {"Hall": 24} | dict.fromkeys(("Lounge", "Archive", "Office", "Loans", "Security", "Counting", "Cloakroom", "Staff"), 19)
    grounds(level)
    outdoors = harbor_streets.furnish_street, harbor_streets.furnish_alleys, harbor_streets.surroundings
    for furnish in (furnish_hall, furnish_west, furnish_east, furnish_back, *outdoors):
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
