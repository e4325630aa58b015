"""The smallest complete map: a yard around a hall with a vault. Template for `tools/art/make-map NAME new`.

    North      yard, where the police start; the back door
               office with a safe | vault | store with a safe
               hall
    South      yard with the heisters' van; the front door
"""
import exchange
import furnishing
import interiors
import shops
import streets
from kit import *
from level import ALARM_LIGHT, BARS, Finish, Level
from map_scene import MapScene, facing

HEIGHT, ROOF = 3.7, 4.2
BUILDING, FLOORS, EDGE = ((-10, -6), (10, 10)), 1, 24  # EDGE: distance of the boundary from the centre
YARDS = {"South": ((-EDGE, -EDGE), (EDGE, -6)), "North": ((-EDGE, 10), (EDGE, EDGE)), "West": ((-EDGE, -6), (-10, 10)), "East": ((10, -6), (EDGE, 10))}

# Positions for drilling, and both teams' spawn points. make-map prints the walking times between them.
SAFES = {"Vault": (0, 1.2), "Office": (-7, 8), "Store": (8, 6)}
FRONT_DOORS, BACK_DOORS = ((0, -6),), ((7, 10),)
HEISTERS = facing(FRONT_DOORS, *((x, -16) for x in (-7.5, -4.5, -1.5, 1.5, 4.5, 7.5)))
POLICE = facing(BACK_DOORS, *((x, 19) for x in (-7.5, -4.5, -1.5, 1.5, 4.5, 7.5)))

TASTE = interiors.Taste(paint("#8a5f45", 0.4), paint("#a8775a", 0.4), exchange.IVORY, BRASS, paint("#5f7a6c", 0.1), shops.COLD, tuple(shops.COLD_LIGHT))
INSIDE = Finish(paint("#e8dfca"), paint("#b9a88c", 0.4), paint("#e6dccb"), floor_material="Materials/Ground/Planks", frame=exchange.frame)
OUTSIDE = Finish(paint("#a8775a", 0.1), wall_material="Materials/Ground/Bricks", frame=exchange.frame)


def build():
    level = Level("SmallMap")
    level.opening((0, 0, -6), 3.2, 2.8, "Glass")
    level.opening((7, 0, 10), 1.8, 2.5, "Steel")
    level.opening((0, 0, 4), 3.2, 2.9, "Vault")
    for x in (-7, 7):
        level.opening((x, 0, 4), 1.8, 2.5)
    level.room("Hall", (-10, -6), (10, 4), HEIGHT, INSIDE)
    level.room("Office", (-10, 4), (-4, 10), HEIGHT, INSIDE)
    level.room("Vault", (-4, 4), (4, 10), HEIGHT, INSIDE._replace(surface="Metal"))
    level.room("Store", (4, 4), (10, 10), HEIGHT, INSIDE)
    for name, ((west, south), (east, north)) in YARDS.items():
        level.area(name, (west, -0.3, south), (east, 9, north))
        level.ground(name, (west, south), (east, north), paint("#8a8172"), "Materials/Ground/Asphalt")
    level.front({side[0]: side for side in YARDS}, *BUILDING, ROOF, OUTSIDE)
    level.ground("South", *BUILDING, paint("#6f6a62"), floor=ROOF)  # visible from high cameras
    level.carry((-EDGE - 1, -EDGE - 1), (EDGE + 1, EDGE + 1), thick=1.0)
    for side in (-1, 1):
        level.border((side * (EDGE + 0.5), 5, 0), (1, 10, 2 * EDGE))
        level.border((0, 5, side * (EDGE + 0.5)), (2 * EDGE, 10, 1))
        # All four sides of the horizon need at least one face.
        near, far = sorted((side * EDGE, side * 100))
        level.ground("Horizon", (near, -100), (far, 100), paint("#7a7468"))
        level.ground("Horizon", (-EDGE, near), (EDGE, far), paint("#7a7468"))
    furnish(level)
    level.add_alarm("Vault", ((0, 3.1, 7), ALARM_LIGHT, 0.2))
    return level


def furnish(level):
    for room, x, z in (("Hall", -5, -1), ("Hall", 5, -1), ("Office", -7, 7), ("Vault", 0, 7), ("Store", 7, 7)):
        level.put(room, shops.tube_lamp, (x, 0, z), ceiling=HEIGHT, length=2.4)
    level.put("Hall", furnishing.vault_gate, (0, 0, 3.85), plate=TASTE.wood, ring=BRASS, width=5.0, height=3.5, depth=0.3)
    for x in (-2.55, 2.55):
        level.solid((x, 1.8, 3.7), (2.1, 3.6, 0.4), "Metal")
    for number, x in enumerate((-5, 5)):
        level.put("Hall", interiors.desk, (x, 0, 0), 180, solid=0.8, taste=TASTE, width=2.6, seed=number, has_lamp=False)
    level.put("Hall", streets.railing, (0, 0, -1), length=3, solid=1.05, surface=BARS, color=INK)
    for yard, x, z in (("South", -6, -10), ("South", 7, -11), ("North", -3, 13), ("North", 3, 12.5), ("West", -14, 2), ("East", 15, 1)):
        level.put(yard, interiors.crate, (x, 0, z), x * 7 % 40, solid=1.3, size=1.3)


# --- The match ---

SUN_TURN, SUN_COLOR, SUN_INTENSITY = (52, 32), "#ffe6bc", 2.0
SKY = (vec(0.56, 0.82, 1.34), vec(1.2, 1.15, 1.08), vec(0.5, 0.45, 0.4))  # zenith, horizon, nadir
EYES = {}  # reflection probe positions by area, if not at its centre
SPOTS = {  # cameras for `tools/contact-sheet maps`: position, direction, and a place for each team (see spots.py)
    "Hall": ((-9, -5), 50, (-3, 2, 200), (4, 2.4, 220)),
    "Yard": ((-14, -20), 40, (-6, -13, 200), (0, -9, 200)),
}


def scene(level):
    air = (
        'SkyTop="#4f90e6" SkyHorizon="#f4ead6" SkyBottom="#9aa6a8" AmbientTop="#aeb6c8" AmbientBottom="#86786c" '
        'FogColor="#f6ead4" FogStart="60" FogEnd="340"'
    )
    match = MapScene(level, air, f'Color="{SUN_COLOR}" Intensity="{SUN_INTENSITY}" CastsShadow="true"', SUN_TURN)
    match.camera("Spectator", "Environment", (-16, 7, -20), (14, 40, 0), 62)
    match.camera("Objective", "CutScene", (-5, 2.2, -3), (3, 38, 0), 58)
    # A match needs one vault and at least two safes. Each round uses two of them.
    match.main_vault((0, 0, 4), 180, (0, 2.6, 7))
    match.add("Heist", "OfficeSafe", "Heist/StandardSafe", (-7, 0, 9.3), 180, '<Object name="Drill"><Drill m_Index="1"/></Object>')
    match.add("Heist", "StoreSafe", "Heist/StandardSafe", (9.3, 0, 6), 270, '<Object name="Drill"><Drill m_Index="2"/></Object>')
    match.add("Heist", "Van", "Entities/car_van_player", (0, 0, -20), 270)
    match.hints(((4, 1.6, 270), (-8, 5.6, 0)), ((-7, 3), (7, 3)))
    match.ambience("harbour")
    # Twelve spawn points per team: six behind a fence for the start of a round, six for respawns.
    corners = [(x, z) for x in (-15, 15) for z in (17, 19, 21)]
    later = facing(FRONT_DOORS, *((x, -z) for x, z in corners)), facing(BACK_DOORS, *corners)
    match.respawn(First=(HEISTERS, POLICE), Second=later)
    match.fence("StreetFence", (-EDGE, -13), (EDGE, -13))
    match.fence("YardFence", (-EDGE, 15), (EDGE, 15))
    match.vault(0, -1, 0)  # navigation link over the railing
    return match
