"""A strip mall at dusk: four shops and a bank branch under a gallery, a jeweller across the lot."""
from kit import *
from level import Finish, Level
from mapping import MapScene

STUCCO = paint("#dcc09a"); MINT = paint("#7fbfa6"); ASPHALT = paint("#45434d")
ROOM = Finish(STUCCO, paint("#c6bdae", 0.8), STUCCO)
FRONT = Finish(STUCCO)
UP = 4.0

SAFES = {"Vault": (10, 10.6), "Pawn": (-13, 13.4), "Jeweller": (27.6, -2.6)}
HEISTERS = tuple((x, z, 60) for x in (-29, -26) for z in (-27, -24.5, -22))
POLICE = tuple((x, 28, 200) for x in (12, 15, 18, 21, 24, 27))

def box(model, size):
    model.box((0, size[1]/2, 0), size, MINT)

def build():
    level = Level("StripMall")
    o = lambda x, z, y=0, w=1.8, top=2.5, kind="Open", bottom=0.0: level.opening((x, y, z), w, top, kind, bottom)
    # fronts to the lot (z = 4) and backs to the alley (z = 16)
    for x in (-23, -13, -2, 10): o(x, 4, w=3.2, top=2.8, kind="Glass")
    for x in (-26.4, -19.6, -16.4, -9.6, -5.8, 1.8, 6.2, 13.8): o(x, 4, w=2.6, top=2.9, kind="Pane", bottom=.6)
    for x in (-25, -9.7, 1): o(x, 16, kind="Steel")
    o(14.5, 16, kind="Steel")
    o(-18, 9); o(-8, 8); o(4, 8); o(10, 12, w=2.8, top=2.8); o(14.5, 12); o(16, 9, kind="Steel")
    # the east building
    o(18, -5, w=3.2, top=2.8, kind="Glass"); o(18, -15, w=3.2, top=2.8, kind="Glass")
    for z in (-8.4, -1.6, -18.4, -11.6): o(18, z, w=2.4, top=2.9, kind="Pane", bottom=.6)
    o(23, -10); o(21.5, 0, kind="Steel"); o(30, -13, kind="Steel")
    # the upper floor
    o(-5, 4, y=UP); o(1, 16, y=UP); o(-1, 4, y=UP, w=2.6, top=2.6, kind="Pane", bottom=.8)
    level.room("Laundromat", (-28, 4), (-18, 16), 3.7, ROOM)
    level.room("PawnShop", (-18, 4), (-8, 16), 3.7, ROOM)
    level.room("Diner", (-8, 4), (4, 16), 3.7, ROOM)
    level.room("Bank", (4, 4), (16, 12), 3.7, ROOM)
    level.room("Vault", (4, 12), (13, 16), 3.7, ROOM)
    level.room("BankBack", (13, 12), (16, 16), 3.7, ROOM)
    level.room("Jeweller", (18, -10), (30, 0), 3.7, ROOM)
    level.room("Arcade", (18, -20), (30, -10), 3.7, ROOM)
    level.room("UpperOffice", (-8, 4), (4, 16), 3.4, ROOM, UP)
    level.area("Lot", (-34, 0, -30), (18, 8, 4)); level.area("Alley", (-34, 0, 16), (34, 8, 30)); level.area("Alley", (-34, 0, 4), (-28, 8, 16))
    level.area("EastLane", (16, 0, 0), (34, 8, 16)); level.area("EastLane", (30, 0, -30), (34, 8, 0)); level.area("Lot", (18, 0, -30), (30, 8, -20))
    level.front({"S": "Lot", "N": "Alley", "W": "Alley", "E": "EastLane"}, (-28, 4), (16, 16), 7.8, FRONT)
    level.front({"S": "Lot", "N": "EastLane", "W": "Lot", "E": "EastLane"}, (18, -20), (30, 0), 5, FRONT)
    level.ground("Lot", (-34, -30), (34, 4), ASPHALT); level.ground("Alley", (-34, 4), (34, 30), ASPHALT)
    level.solid((0, -0.5, 0), (72, 1, 64))
    for x, z, w, d in ((-34.5, 0, 1, 62), (34.5, 0, 1, 62), (0, 30.5, 70, 1), (0, -30.5, 70, 1)): level.solid((x, 5, z), (w, 10, d))
    # the gallery
    level.ground("Lot", (-30.4, 1), (16, 4), STUCCO, floor=UP); level.slab((-30.4, 1), (16, 4), UP)
    level.stairs("Lot", (-29.2, 0, -6.2), 0, 2.2, UP, 7.2, STUCCO)
    for a, b in ((-28, -14), (-12, 6), (7.8, 16)):
        level.put("Lot", box, ((a+b)/2, UP, 1.1), solid=(b-a, 1.05, .1), size=(b-a, 1.05, .1), surface="Metal")
    for x in range(-28, 17, 4): level.put("Lot", box, (x if x<16 else 15.8, 0, 1.3), solid=(.3, UP, .3), size=(.3, UP, .3), surface="Concrete")
    # stairs at the back of the upper office
    level.ground("Alley", (-1, 16), (5, 18.4), STUCCO, floor=UP); level.slab((-1, 16), (5, 18.4), UP)
    level.stairs("Alley", (12.2, 0, 17.3), -90, 2.0, UP, 7.2, STUCCO)

    def b(area, x, z, w, h, d, turned=0, y=0):
        level.put(area, box, (x, y, z), turned, solid=(w, h, d), size=(w, h, d))
    b("Laundromat", -24.5, 8, 4, 1.1, 1.2); b("Laundromat", -24.5, 12, 4, 1.1, 1.2); b("Laundromat", -18.6, 13, .9, 1.8, 4)
    b("PawnShop", -13, 7.6, 4, 1.1, .8); b("PawnShop", -12.6, 11, 5.6, 2.3, .7); b("PawnShop", -16.9, 6, .8, 1.8, 2.4)
    b("Diner", -3, 12.4, 7, 1.1, .8); b("Diner", -6.6, 6.2, 1.6, 1.2, 1.2); b("Diner", 2.4, 6.2, 1.6, 1.2, 1.2); b("Diner", -2, 8.6, 1.6, .8, 1)
    b("Bank", 7, 7.4, 3, 1.1, .8); b("Bank", 13, 7.4, 3, 1.1, .8); b("Bank", 15, 10.4, .8, 1.8, 1.6)
    b("Jeweller", 22, -5, .8, 1.1, 3.5); b("Jeweller", 24.8, -3.4, .7, 2.3, 4.2); b("Jeweller", 26, -8.8, 3, 1.1, .8)
    for z in (-12.4, -17.6): b("Arcade", 23, z, 3.5, 1.9, 1)
    b("Arcade", 27, -15, 1, 1.9, 3); b("UpperOffice", -4, 9, 2, 1, 1, y=UP); b("UpperOffice", 1.5, 11, 1, 1.6, 3, y=UP)
    for x,z,w,h,d,t in ((-20,-4,1.8,1.5,4.4,4),(-14,-5,1.8,1.5,4.4,-3),(-4,-4.5,1.8,1.5,4.4,2),(8,-5,1.8,1.5,4.4,0),(2,-13,1.8,1.5,4.4,3),(-10,-14,1.8,1.5,4.4,183),(11,-15,1.8,1.5,4.4,0),(-2,-19,4,.6,1.6,0),(-18,-14,4,.6,1.6,0),(6,-24,1.8,1.5,4.4,90),(-12,-25,1.8,1.5,4.4,90),(24,-25,1.8,1.5,4.4,85),(14,-9,2,1,.6,30)): b("Lot", x,z,w,h,d,t)
    for x,z,w,h,d,t in ((-15,17.6,1.2,1.3,2,90),(-5,17.4,1.2,1.3,2,90),(-20,24,1.8,1.5,4.4,80),(-4,25,2.4,2.6,6,90),(8,22.5,2,1,.5,0),(-12,21.5,2,1,.5,0),(-31,10,1.6,1.2,1.6,0)): b("Alley", x,z,w,h,d,t)
    for x,z,w,h,d,t in ((24,6,1.8,1.5,4.4,40),(20,12,1.2,1.3,2,0),(32.6,-6,1.6,1.2,1.6,0),(31.6,6,2.4,2.6,6,0)): b("EastLane", x,z,w,h,d,t)
    return level

def scene(level):
    s = MapScene(level, 'SkyTop="#3b3f86" SkyHorizon="#ff9a6b" SkyBottom="#5b4a70" AmbientTop="#7a78a8" AmbientBottom="#7a5a66" FogColor="#c98a8a" FogStart="60" FogEnd="260"',
      'Color="#ffb080" Intensity="0.9" CastsShadow="true"', (14, 62))
    s.camera("Spectator", "Environment", (-25, 7.5, -27), (12, 42, 0), 62)
    s.camera("Objective", "CutScene", (6, 2.4, 5), (7, 34, 0), 58)
    s.add("Heist", "Vault", "Heist/PremiumVault", (10, 0, 12), 180)
    s.add("Heist", "PawnShopSafe", "Heist/StandardSafe", (-13, 0, 15.3), 180, '<Object name="Drill"><Drill m_Index="1"/></Object>')
    s.add("Heist", "JewellerSafe", "Heist/StandardSafe", (29.3, 0, -2.6), 270, '<Object name="Drill"><Drill m_Index="2"/></Object>')
    s.add("Heist", "Van", "Entities/car_van_player", (-21, 0, -23), 270)
    s.hints(((12, 8, 180), (-11, 13.4, 180), (26.5, -4, 270)), ((8, 10), (-15, 13), (27, -6)))
    s.respawn(First=(HEISTERS, POLICE),
        Second=(((-30, -27, 60), (-31, -10, 90), (-31, 0, 90), (-8, -28.5, 20), (8, -28.5, 0), (16, -28, 320)),
                ((28, 28, 225), (14, 28.5, 190), (0, 28.5, 180), (-12, 28.5, 170), (-30, 28, 150), (32, 12, 260))))
    s.fence("StreetFence", (-34, -19.5), (-17, -19.5)); s.fence("StreetFence", (-17, -19.5), (-17, -30))
    s.fence("YardFence", (10, 24), (30, 24)); s.fence("YardFence", (10, 30), (10, 24)); s.fence("YardFence", (30, 24), (30, 30))
    s.drop(-13, 1, 180, UP); s.drop(6.9, 1, 180, UP)
    return s
