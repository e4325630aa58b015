"""A modern bank in the morning: a tall lobby with a balcony, and offices on two floors."""
from kit import *
from level import Finish, Level
from mapping import MapScene

PALE = paint("#e4e4df"); OAK = paint("#b8935f"); SLATE = paint("#3a3f47")
ROOM = Finish(PALE, paint("#c6bdae", 0.8), PALE)
FRONT = Finish(SLATE)
UP = 4.0

SAFES = {"Vault": (0, 10.6), "Deposits": (-20, 4.5), "Servers": (20, 4.5)}
HEISTERS = ((-28, -27, 60), (-28, -24.5, 75), (-28, -22, 75), (-25.5, -27, 60), (-25.5, -24.5, 45), (-25.5, -22, 0))
POLICE = tuple((x, 28, 200) for x in (8, 11, 14, 17, 20, 23))

def box(model, size):
    model.box((0, size[1]/2, 0), size, OAK)

def build():
    level = Level("MeridianBank")
    o = lambda x, z, y=0, w=1.8, top=2.5, kind="Open", bottom=0.0: level.opening((x, y, z), w, top, kind, bottom)
    for x in (-2, 2): o(x, -12, w=3.2, top=2.8, kind="Glass")
    for x in (-7, 7): o(x, -12, w=4, top=3, kind="Pane", bottom=.5)
    for x in (-7, 0, 7): o(x, -12, y=4, w=4, top=3, kind="Pane", bottom=.2)
    for x in (-19, -16, -13, 13, 16, 19): o(x, -12, w=2.4, top=2.9, kind="Pane", bottom=.9)
    for s in (-1, 1):
        o(s*20, 16, kind="Steel")
        o(s*10, -9.5); o(s*10, -6, w=3.6, top=2.9, kind="Pane", bottom=.9)
        o(s*16, -2); o(s*10, 5); o(s*13, 8); o(s*10, 10.5); o(s*7, 12)
        o(s*20.2, 8, y=UP); o(s*10, 6, y=UP); o(s*10, 1, y=UP, w=3.6, top=2.6, kind="Pane", bottom=.9)
        o(s*10, 14)
    o(-22, 11, kind="Steel"); o(22, -7, kind="Steel"); o(-7, 16, kind="Steel")
    for x in (-4.5, 0, 4.5): o(x, 4, w=3.4, top=3)
    o(0, 12, w=2.8, top=2.8)
    level.room("Lobby", (-10, -12), (10, 4), 7.6, ROOM, sides="ESW")
    level.wall("Lobby", (-10, 4), (10, 4), UP, ROOM)
    level.room("VaultHall", (-10, 4), (10, 12), 3.8, ROOM)
    level.room("Vault", (-4, 12), (4, 16), 3.8, ROOM)
    level.room("PrintRoom", (-10, 12), (-4, 16), 3.8, ROOM)
    level.room("Pantry", (4, 12), (10, 16), 3.8, ROOM)
    level.room("Lounge", (-22, -12), (-10, -2), 3.8, ROOM)
    level.room("Office", (10, -12), (22, -2), 3.8, ROOM)
    level.room("Deposits", (-22, -2), (-10, 8), 3.8, ROOM)
    level.room("Servers", (10, -2), (22, 8), 3.8, ROOM)
    level.room("Balcony", (-10, 4), (10, 12), 3.6, ROOM, UP, sides="NEW")
    level.room("Conference", (-22, -2), (-10, 8), 3.6, ROOM, UP)
    level.room("Boardroom", (10, -2), (22, 8), 3.6, ROOM, UP)
    for name, s in (("WestStairs", -1), ("EastStairs", 1)):
        a, b = sorted((s*22, s*10))
        level.room(name, (a, 8), (b, 16), 7.6, ROOM)
        level.stairs(name, (s*11.3, 0, 14.5), s*90, 2.4, UP, 7.2, OAK)
        a, b = sorted((s*22, s*18.5))
        level.ground(name, (a, 8), (b, 16), OAK, floor=UP); level.slab((a, 8), (b, 16), UP)
        level.solid((s*18.5, UP+.5, 10.6), (.1, 1, 5.2), "Metal")
        level.solid((s*15, 1.5+1.5, 13.2), (7, .1, .1), "Metal")
    level.stairs("Lobby", (-8.5, 0, -3.6), 0, 2.2, UP, 7.6, OAK)
    # the balcony's railing, with a gap to drop from
    for a, b in ((-7.3, 5.5), (7.3, 10)):
        level.put("Balcony", box, ((a+b)/2, UP, 4.1), solid=(b-a, 1.05, .1), surface="Glass", size=(b-a, 1.05, .1))
    level.area("Plaza", (-32, 0, -30), (32, 8, -12)); level.area("Yard", (-32, 0, 16), (32, 8, 30))
    level.area("WestLane", (-32, 0, -12), (-22, 8, 16)); level.area("EastLane", (22, 0, -12), (32, 8, 16))
    level.front({"S": "Plaza", "N": "Yard", "W": "WestLane", "E": "EastLane"}, (-22, -12), (22, 16), 8.4, FRONT)
    for area, lo, hi in (("Plaza", (-32, -30), (32, -12)), ("Yard", (-32, 16), (32, 30)), ("WestLane", (-32, -12), (-22, 16)), ("EastLane", (22, -12), (32, 16))):
        level.ground(area, lo, hi, paint("#8b8d92"))
    level.solid((0, -0.5, 0), (68, 1, 64))
    for x, z, w, d in ((-32.5, 0, 1, 62), (32.5, 0, 1, 62), (0, 30.5, 66, 1), (0, -30.5, 66, 1)): level.solid((x, 5, z), (w, 10, d))

    def b(area, x, z, w, h, d, turned=0, y=0):
        level.put(area, box, (x, y, z), turned, solid=(w, h, d), size=(w, h, d))
    b("Lobby", 1.5, -3.5, 5, 1.1, 1.2); b("Lobby", 6.5, 0, 2.4, .8, .9); b("Lobby", -4.5, -8, 2.4, .6, .9); b("Lobby", 6.5, -9, .8, .6, 2.4)
    for x in (-2.25, 2.25): b("VaultHall", x, 7.2, .7, 3.8, .7)
    b("VaultHall", -7, 7.5, .9, 1, 2); b("VaultHall", 7, 7.5, .9, 1, 2)
    b("Lounge", -18, -6, 2.4, .8, 1); b("Lounge", -13.5, -5, 1, .8, 2.4); b("Lounge", -20, -10.5, 2, 1.1, .8)
    b("Office", 14, -8, 1.6, 1.2, 3); b("Office", 18, -8, 1.6, 1.2, 3); b("Office", 18.5, -3.4, 2, 1.6, .7)
    b("Deposits", -15, 4.4, .7, 2.4, 4); b("Deposits", -12.2, 1.6, 2, 1, .9); b("Deposits", -19.5, .5, 1.6, 1, .8)
    b("Servers", 15, 4.4, .7, 2.4, 4); b("Servers", 12, 1, .9, 2.3, 2.4); b("Servers", 19.5, .5, 1.6, 1, .8)
    b("Conference", -16, 3, 4.5, .8, 1.6, y=UP); b("Boardroom", 16, 3, 1.6, .8, 4, y=UP); b("Balcony", 0, 9.5, 3, .9, 1, y=UP); b("Balcony", -6, 10.5, 1, 1.2, 1, y=UP); b("Balcony", 6, 8, 1, 1.2, 1, y=UP)
    b("WestStairs", -14, 10, 1.6, 1.1, .8); b("EastStairs", 14, 10, 1.6, 1.1, .8)
    for x,z,w,h,d,t in ((-12,-18,4,.6,4,0),(12,-18,4,.6,4,0),(0,-22,5,.8,5,0),(-20,-17,.8,1,3,0),(20,-22,1.8,1.5,4.4,80),(-8,-26,1.8,1.5,4.4,90),(12,-27,1.8,1.5,4.4,90),(22,-16,3,1,.8,0)): b("Plaza", x,z,w,h,d,t)
    for x,z,w,h,d,t in ((-9,26,1.8,1.5,4.4,10),(-16,25,1.8,1.5,4.4,90),(12,20.4,2.4,2.6,6,90),(-4,20,2,1,.5,0),(5,21,2,1,.5,0),(-24,20,1.6,1.2,1.6,0)): b("Yard", x,z,w,h,d,t)
    for s, n in ((-1, "WestLane"), (1, "EastLane")):
        for x,z,w,h,d in ((29,-4,2.4,2.6,6),(24,3,1.2,1.3,2),(28,10,1.8,1.5,4.4)): b(n, s*x, z, w, h, d)
    return level

def scene(level):
    s = MapScene(level, 'SkyTop="#4a80d8" SkyHorizon="#e8eef6" SkyBottom="#5b7c90" AmbientTop="#98a6c0" AmbientBottom="#7a6e66" FogColor="#dfd6cc" FogStart="60" FogEnd="260"',
      'Color="#fff0d8" Intensity="1.35" CastsShadow="true"', (34, 62))
    s.camera("Spectator", "Environment", (-17, 7.5, -29), (12, 38, 0), 62)
    s.camera("Objective", "CutScene", (-5.5, 2.6, 5), (7, 44, 0), 58)
    s.add("Heist", "Vault", "Heist/PremiumVault", (0, 0, 12), 180)
    s.add("Heist", "DepositsSafe", "Heist/StandardSafe", (-21.3, 0, 4.5), 90, '<Object name="Drill"><Drill m_Index="1"/></Object>')
    s.add("Heist", "ServersSafe", "Heist/StandardSafe", (21.3, 0, 4.5), 270, '<Object name="Drill"><Drill m_Index="2"/></Object>')
    s.add("Heist", "Van", "Entities/car_van_player", (-20, 0, -25), 270)
    s.hints(((2.5, 8, 180), (-18, 4.5, 90), (18, 4.5, 270)), ((-2.5, 10), (-14, 6), (14, 6)))
    s.respawn(First=(HEISTERS, POLICE),
        Second=(((-28, -27, 60), (-28, -16, 90), (-30, 0, 90), (-8, -28.5, 20), (8, -28.5, 0), (26, -28, 320)),
                ((28, 28, 225), (14, 28.5, 190), (0, 28.5, 180), (-12, 28.5, 170), (-28, 28, 150), (30, 12, 260))))
    s.fence("StreetFence", (-32, -19.5), (-16, -19.5)); s.fence("StreetFence", (-16, -19.5), (-16, -30))
    s.fence("YardFence", (6, 24), (26, 24)); s.fence("YardFence", (6, 30), (6, 24)); s.fence("YardFence", (26, 24), (26, 30))
    s.drop(6.4, 4, 180, UP)
    return s
