"""ODD"""
from kit import *
from level import Finish, Level
from mapping import MapScene

STONE_ROOM = Finish(PLASTER, paint("#c6bdae", 0.8), SAGE)
FRONT = Finish(STONE)

def rooms(level):
    # --- Openings ---
    for x in (-2, 2): level.opening((x, 0, -14), 3.2, 2.8, "Glass")
    for x in (-14, 14): level.opening((x, 0, 18), 1.8, 2.5, "Steel")
    level.opening((20, 0, -4), 1.8, 2.5, "Steel")
    for x in (-17, -14.5, -9, -6, 6, 9, 14.5, 17): level.opening((x, 0, -14), 2.0, 2.9, "Pane", 1.0)
    for z in (-12, -3.8, 0): level.opening((-20, 0, z), 2.0, 2.9, "Pane", 1.0)
    for z in (-12, -8): level.opening((20, 0, z), 2.0, 2.9, "Pane", 1.0)
    door = lambda x, z: level.opening((x, 0, z), 1.8, 2.5)
    for side in (-1, 1):
        for z in (-8, -4, 4): door(side * 12, z)
        for z in (-12, 0): level.opening((side * 12, 0, z), 3.0, 2.9, "Pane", 1.0)
    for x in (-14, 14): door(x, -6)
    for x in (-18, 18): door(x, 2)
    for x in (-14, 14): door(x, 14)
    for x in (-10, 10): door(x, 10)
    for x in (-8, 8): door(x, 14)
    level.opening((0, 0, 10), 2.8, 2.8)

    level.room("Hall", (-12, -14), (12, 10), 6.4, STONE_ROOM)
    level.room("Lounge", (-20, -14), (-12, -6), 3.6, STONE_ROOM)
    level.room("Archive", (-20, -6), (-12, 2), 3.6, STONE_ROOM)
    level.room("Office", (-20, 2), (-12, 14), 3.6, STONE_ROOM)
    level.room("Loans", (12, -14), (20, -6), 3.6, STONE_ROOM)
    level.room("Security", (12, -6), (20, 2), 3.6, STONE_ROOM)
    level.room("Counting", (12, 2), (20, 14), 3.6, STONE_ROOM)
    level.room("Vault", (-4, 10), (4, 14), 3.6, STONE_ROOM)
    level.room("Cloakroom", (-12, 10), (-4, 14), 3.6, STONE_ROOM)
    level.room("Staff", (4, 10), (12, 14), 3.6, STONE_ROOM)
    level.room("Corridor", (-20, 14), (20, 18), 3.6, STONE_ROOM)

def box(model, size):
    model.box((0, size[1]/2, 0), size, WALNUT)

def outside(level):
    level.area("Street", (-30, 0, -30), (30, 8, -14))
    level.area("Yard", (-30, 0, 18), (30, 8, 30))
    level.area("WestAlley", (-30, 0, -14), (-20, 8, 18))
    level.area("EastAlley", (20, 0, -14), (30, 8, 18))
    level.front({"S": "Street", "N": "Yard", "W": "WestAlley", "E": "EastAlley"}, (-20, -14), (20, 18), 7.4, FRONT)
    for area, low, high in (("Street", (-30, -30), (30, -14)), ("Yard", (-30, 18), (30, 30)), ("WestAlley", (-30, -14), (-20, 18)), ("EastAlley", (20, -14), (30, 18))):
        level.ground(area, low, high, paint("#8b8d92"))
    level.solid((0, -0.5, 0), (64, 1, 64))
    for x, z, w, d in ((-30.5, 0, 1, 62), (30.5, 0, 1, 62), (0, 30.5, 62, 1), (0, -30.5, 62, 1)):
        level.solid((x, 4, z), (w, 8, d))

def things(level):
    def b(area, x, z, w, h, d, turned=0, surface="Wood"):
        level.put(area, box, (x, 0, z), turned, solid=(w, h, d), surface=surface, size=(w, h, d))
    for x in (-6, 6):
        for z in (-10, -5.5, 3.5): b("Hall", x, z, .9, 6, .9)
    for x in (-5, 0, 5): b("Hall", x, -0.5, 3.6, 1.15, .9)
    for x in (-8.5,8.5): b("Hall", x, 6, 1, 1, 2)
    for x in (-4.5, 4.5): b("Hall", x, 5.5, 2, 1, .9)
    for x in (-3.4,3.4): b("Hall", x, -7.5, .7, 1.1, 2.4)
    for x, z in ((-9.2,-12.9),(9.2,-12.9)): b("Hall", x, z, .8, 1.4, .8)
    for x in (-11.4, 11.4): b("Hall", x, -10.2, .8, 1, 2)
    b("Lounge", -16.4, -10, 1.6, .5, 1); b("Lounge", -19.2, -10, .8, 1, 2)
    b("Archive", -16.2, -2, .7, 2.2, 2.4); b("Archive", -19.4, -4, .7, 2.2, 2.4)
    b("Loans", 16.4, -12, .9, 1, 2); b("Loans", 16.4, -9, .9, 1, 2)
    b("Security", 14, .9, 2, 1, .9)
    for side in (-1, 1):
        b("Office" if side < 0 else "Counting", side * 14.6, 7.3, .6, 2.4, 3)
        b("Office" if side < 0 else "Counting", side * 17.6, 5.2, 2, 1, .9)
        b("Office" if side < 0 else "Counting", side * 18.6, 13.4, 2, 2.2, .7)
    b("Corridor", -1, 17.2, 2, 1.2, 1); b("Corridor", 8, 17.4, 2, 1, .7); b("Corridor", -7, 14.5, 1.6, 2, .6)
    for area,x,z,w,h,d,t in (("Street",9,-20,1.8,1.5,4.4,90),("Street",-6.5,-26,1.8,1.5,4.4,90),("Street",20,-26,1.8,1.5,4.4,90),
        ("Street",3.5,-24.5,2,1,.5,12),("Street",-10.5,-20.5,2,1,.5,80),("Street",15,-22.6,2,1,.5,95),
        ("WestAlley",-28.5,-6.8,2.4,2.6,6,2),("WestAlley",-22,-12,1.2,1.3,2,0),("WestAlley",-22,3,1.2,1.3,2,0),("WestAlley",-27.8,12,1.8,1.6,1,10),
        ("EastAlley",28.5,-3,2.4,2.6,6,0),("EastAlley",22,-9,1.2,1.3,2,0),("EastAlley",22,12,1.2,1.3,2,0),("EastAlley",28,-13,1.6,1.2,1.6,20),
        ("Yard",12,26.2,2.4,2.6,6,84),("Yard",-9,26,1.8,1.5,4.4,85),("Yard",8.4,22.4,1.8,1.5,4.4,104),("Yard",3,21.5,2,1,.5,5),("Yard",-1.5,21.2,2,1,.5,-12),("Yard",-18,22.5,2,1,.5,90),("Yard",-23,25.5,1.8,1.5,4.4,15)):
        b(area,x,z,w,h,d,t,"Metal")

def build():
    level = Level("HarborBank")
    rooms(level); outside(level); things(level)
    return level

SAFES = {"Vault": (0, 8.6), "Office": (-18, 9.5), "Counting": (18, 9.5)}
HEISTERS = ((-27, -20.5, 60), (-27, -23, 75), (-27, -25.5, 75), (-24, -19.8, 60), (-23.5, -26.6, 45), (-15.5, -20, 0))
POLICE = ((-14, 28, 160), (-11, 28, 170), (-8, 28, 180), (-5, 28, 180), (-2, 28, 190), (1, 28, 200))

def scene(level):
    s = MapScene(level, 'SkyTop="#4a80d8" SkyHorizon="#f2dcc0" SkyBottom="#5b7c90" AmbientTop="#98a6c0" AmbientBottom="#7a6e66" FogColor="#dfd6cc" FogStart="60" FogEnd="260"',
      'Color="#ffdfae" Intensity="1.25" CastsShadow="true"', (36, 38))
    s.camera("Spectator", "Environment", (-17, 7.5, -29), (12, 38, 0), 62)
    s.camera("Objective", "CutScene", (-5.5, 2.6, -3.5), (7, 24, 0), 58)
    s.add("Heist", "Vault", "Heist/PremiumVault", (0, 0, 10), 180)
    s.add("Heist", "OfficeSafe", "Heist/StandardSafe", (-19.3, 0, 9.5), 90, '<Object name="Drill"><Drill m_Index="1"/></Object>')
    s.add("Heist", "CountingRoomSafe", "Heist/StandardSafe", (19.3, 0, 9.5), 270, '<Object name="Drill"><Drill m_Index="2"/></Object>')
    s.add("Heist", "Van", "Entities/car_van_player", (-20, 0, -23), 270)
    s.hints(((2.5, 6, 180), (-16, 9.5, 90), (16, 9.5, 270)), ((-2.5, 6), (-14, 11), (14, 11)))
    s.respawn(
        First=(HEISTERS,
               POLICE),
        Second=(((-27, -27, 60), (-27, 4, 90), (-26, -10, 70), (-8, -27.5, 20), (6, -27.5, 0), (24, -27.5, 320)),
                ((27, 27, 225), (12, 27.5, 190), (0, 27.5, 180), (-12, 27.5, 170), (-27, 27.5, 150), (26.5, 10, 260))))
    s.fence("StreetFence", (-30, -18.2), (-14, -18.2)); s.fence("StreetFence", (-14, -18.2), (-14, -30))
    s.fence("YardFence", (-17, 24), (4, 24)); s.fence("YardFence", (-17, 30), (-17, 24)); s.fence("YardFence", (4, 24), (4, 30))
    return s
