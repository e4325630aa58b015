"""What stands around MeridianBank, where nobody gets to: offices, roads that lead on, clouds."""
import modern
import streets
from kit import *

EDGE = 32  # metres from the map's middle to its ends
ROAD, SLABS, PAVING = "Materials/Ground/Asphalt", "Materials/Ground/Slabs", "Materials/Ground/Paving"
CLOUDS = ((98, 40, 110), (140, 34, 80), (172, 44, 100), (240, 36, 90), (274, 30, 104))


def surroundings(level):
    put = lambda *what, **how: level.put("Horizon", *what, **how)
    walls = [paint(color, 0.15) for color in ("#e4e0d6", "#b9b4aa", "#8b6f5c", "#d4d0c6", "#aca79c")]
    number = 0
    for side in (-1, 1):
        for z, wide in ((-7, 11), (5, 12), (17, 11), (29, 12)):
            put(modern.tower, (side * 32.3, 0, z), side * 90, width=wide, height=13 + (number * 7) % 9, wall=walls[number % 5], seed=number, texels=4, is_near=True)
            number += 1
        for x in (40, 54, 69):
            put(modern.tower, (side * x, 0, -12), width=12, height=16 + (number * 5) % 12, wall=walls[number % 5], seed=number)
            number += 1
        for z in (-25.2, -27, -28.8):
            put(streets.barrier, (side * 32.6, 0, z), 90, texels=6)
        ends = sorted((side * EDGE, side * 90))
        level.ground("Horizon", (ends[0], -30), (ends[1], -24), paint("#6a665f", 0.15), ROAD)
        level.ground("Horizon", (ends[0], -24), (ends[1], -12), paint("#a5a198", 0.3), SLABS)
    for x in range(-64, 65, 16):
        put(modern.tower, (x, 0, -34), 180, width=13.5, height=6.4 + (number * 3) % 4, floors=2, wall=walls[number % 5], seed=number, texels=4 if abs(x) < 40 else 1)
        number += 1
    for x in (-25, -8.4, 8.4, 25):
        put(modern.tower, (x, 0, 30.3), width=16, height=12 + (number * 5) % 8, wall=walls[number % 5], seed=number, texels=4, is_near=True)
        number += 1
    streets.clouds(level, paint("#ffffff", glow=0.18), paint("#e2e2de", glow=0.15), CLOUDS)
    level.ground("Horizon", (-90, -34), (90, -30), paint("#b8b3a9", 0.2), PAVING)
