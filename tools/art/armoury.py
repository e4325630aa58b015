"""Models of all weapons.

Moving parts are attached to bones: `Magazine` and `Bolt`, which is also used for slides, pumps and cylinders. `Scope`
has everything that is hidden while the player looks through the scope.

    model = draw("M16")

Lengths are in centimetres, positions are (forward, up) from the grip, as in weapons.py.
"""
import functools

import numpy as np

from kit import *
from weapons import DARK_PART, HOLE, MARKER, SAND_PART, STEEL_PART, Gunsmith

WOOD_PART = (paint("#7a4a28", 0.4), paint("#a56f42", 0.4))
OLIVE_PART = (paint("#5d6546", 0.25), paint("#838c66", 0.25))
BLUED_PART = (paint("#343a48", 0.65, 0.5), paint("#6f7a90", 0.65, 0.5))
SILVER_PART = (paint("#a9b0b8", 0.75, 0.8), paint("#dfe4ea", 0.75, 0.8))
IVORY_PART = (paint("#d8cdb4", 0.4), paint("#f0e8d4", 0.4))
BOLT_PART = (paint("#6f7782", 0.7, 0.6), paint("#b4bbc4", 0.7, 0.6))
SAFETY_MARK = SIGHT_DOT = paint("#e8ebee", 0.3)
SHELL = paint("#c83428", 0.3)  # like ejected ones
GLASS = paint("#5fd0f5", 0.8, glow=0.15)

SCOPE_HEIGHT = 14.5  # height of the eyepiece, the same for all scopes
JOINTS = {"Frame": vec(0, 0, 0), "Magazine": vec(0, 0, 0.12), "Bolt": vec(0, 0.04, 0.06), "Scope": vec(0, SCOPE_HEIGHT / 100, 0)}


def bullet(name):
    """Returns the template of the weapon's projectile."""
    return {"Kestrel77": "Weapons/SniperBullet", "Morrow55": "Weapons/SniperBullet", "Gravebreaker": "Weapons/HeavyBullet"}.get(name, "Weapons/Bullet")


# The quadrants of a skin's texture.
METAL, FURNITURE, MAGAZINE = 1, 2, 3
OWN_COLORS = [paint("#ffffff")] * 4  # dyes for images of weapons without a skin


def dyed(dye):
    """Decorator: parts drawn by the method get this dye. Dye 0 keeps its colour under all skins."""

    def wrap(draw):
        @functools.wraps(draw)
        def drawn(self, *arguments, **named):
            before, self.dye = self.dye, dye
            draw(self, *arguments, **named)
            self.dye = before

        return drawn

    return wrap


class Smith(Gunsmith):
    dye = METAL

    def part(self, outline, width, paints, bevel=0.25, at=0.0, dye=None):
        number = 0 if paints[0] in (HOLE, MARKER[0]) else self.dye if dye is None else dye
        super().part(outline, width, [paint.but(dye=number) for paint in paints], bevel, at)

    @dyed(FURNITURE)
    def grip(self, part=DARK_PART, width=3.2):
        self.part([(-2.6, 2.4), (2.4, 2.4), (1.6, -1.5), (0.4, -3), (-0.8, -8.6), (-5.4, -7.6), (-2.8, -0.6)], width, part, 0.7)
        self.part([(1.6, -1.2), (7, -1.2), (7.6, 0.5), (7.9, -1.9), (1.4, -1.9)], 1.4, DARK_PART, 0.12)
        self.part([(3.6, 2), (4.4, 2), (4.2, 0.6), (4.9, -0.5), (3.7, 0.2)], 0.6, STEEL_PART, 0.1)

    def receiver(self, part=STEEL_PART, end=17, top=9.8, belly=15, width=4.4, slides=True):
        """`slides` tells whether the bolt slides without being turned first."""
        self.part([(-6, 5.5), (-6, top - 1.6), (-4, top), (end, top), (end, 5.5)], width, part, 0.5)
        self.part([(-5, 5.6), (end - 1, 5.6), (belly, -0.5), (8, -1.2), (7.4, 2), (-3, 2), (-5, 3.6)], width - 0.6, part, 0.3)
        self._port(width, "Bolt" if slides else None)
        self._reliefs(part, end, top, belly, width)
        self._controls(top, belly, width)

    @dyed(0)
    def _port(self, width, bone):
        """The ejection port in its frame. The bolt is visible in it."""
        self.part([(0.6, 6), (10.4, 6), (10.4, 8.6), (0.6, 8.6)], width + 0.1, STEEL_PART, 0.05)
        self.part([(1, 6.4), (10, 6.4), (10, 8.2), (1, 8.2)], width + 0.2, (HOLE, HOLE), 0.05)
        with self.model.pen(bone=bone):
            self.part([(5.6, 6.6), (9.8, 6.6), (9.8, 8), (5.6, 8)], width + 0.3, BOLT_PART, 0.1)

    def _reliefs(self, part, end, top, belly, width):
        """Lines, ribs and the magazine well. The player looks at the left side and the back of a long gun."""
        wide, line = width + 0.14, (HOLE, HOLE)
        self.part([(-5.6, 5.3), (end - 0.2, 5.3), (end - 0.2, 5.6), (-5.6, 5.6)], wide, line, 0.04)  # between both halves
        # Behind the port, where it covers the open bolt
        self.part([(-4.9, 6.1), (-4.9, 7.4), (-4.1, 8.3), (0.7, 8.3), (0.7, 6.1)], width + 0.36, part, 0.16)
        for ahead in np.arange(-4, 0, 1):
            self.part([(ahead, 6.5), (ahead + 0.45, 6.5), (ahead + 0.45, 7.9), (ahead, 7.9)], width + 0.42, line, 0.04)
        self.part([(11.6, 6.4), (end - 1, 6.4), (end - 1, top - 1.6), (11.6, top - 1.6)], wide, part, 0.2)
        self.part([(7.2, -0.4), (7, -1.8), (belly + 0.6, -1.1), (belly + 0.6, 0.6)], width, part, 0.3)  # magazine well

    @dyed(0)
    def _controls(self, top, belly, width):
        """Back plate, pins, safety lever and magazine release."""
        self.part([(-6.9, 6), (-6.9, top - 2.2), (-5.8, top - 2.2), (-5.8, 6)], width - 1.2, DARK_PART, 0.25)
        for ahead, up in ((-3.4, 4.5), (6, 3.4), (belly - 1.6, 4.4)):
            self.turned((-width / 2 + 0.05, up, ahead), [(0.34, 0), (0.46, 0.16), (0.46, width - 0.26), (0.34, width - 0.1)], GUN_BARREL, 8, "x")
        self.turned((-width / 2 - 0.1, 4.3, 0.6), [(0.6, 0), (0.75, 0.2), (0.75, width), (0.6, width + 0.2)], DARK, 8, "x")
        self.part([(0.2, 4), (2.6, 4.4), (2.6, 4.9), (0.2, 4.8)], width + 0.5, DARK_PART, 0.1)
        self.part([(3.5, 4.3), (4.1, 4.3), (4.1, 4.9), (3.5, 4.9)], width - 0.4, (SAFETY_MARK, SAFETY_MARK), 0.02)

    @dyed(0)
    def bolt(self, at=(9.5, 7.5), side=-1, length=2.2, paint=None):
        with self.model.pen(bone="Bolt"):
            self.turned((side * 2 - (length if side < 0 else 0), at[1], at[0]), [(0.5, 0), (0.7, 0.2), (0.7, length)], paint or GUN_BARREL, 8, "x")

    def barrel(self, start, end, radius=0.95, muzzle="brake", height=7):
        self.turned((0, height, start), [(radius, 0), (radius, end - start)], GUN_BARREL)
        shapes = {"brake": [(1.4, 0), (1.5, 0.4), (1.5, 4.4), (1.1, 5), (0.7, 5)], "plain": [(radius + 0.2, 0), (radius + 0.2, 1), (0.6, 1)],
                  "silencer": [(1.9, 0), (2.1, 0.6), (2.1, 15), (1.7, 15.6), (0.7, 15.6)], "big": [(2, 0), (2.3, 0.6), (2.3, 5), (1.5, 5.6), (0.8, 5.6)]}
        self.turned((0, height, end - 0.6), shapes[muzzle], DARK)

    @dyed(FURNITURE)
    def handguard(self, start, end, part, low=3.4, high=9.4, width=5, slots=4):
        self.part([(start, high), (end - 1, high), (end + 1, high - 2), (end - 0.5, low + 0.6), (start + 3, low + 0.4), (start, low - 0.8)], width, part, 0.9)
        for ahead in np.linspace(start + 3, end - 5, slots) if slots else ():
            self.part([(ahead, 6.2), (ahead + 0.5, 7.5), (ahead + 2.8, 7.5), (ahead + 2.3, 6.2)], width + 0.06, (HOLE, HOLE), 0.05)

    @dyed(0)
    def rail(self, start, end, height=9.8):
        self.part([(start, height - 0.2), (end, height - 0.2), (end, height + 0.6), (start, height + 0.6)], 1.8, DARK_PART, 0.1)
        for ahead in np.arange(start + 0.6, end, 1.7):
            self.box((0, height + 0.8, ahead), (2.2, 0.45, 0.9), STEEL)

    @dyed(MAGAZINE)
    def magazine(self, kind, at=8.6, part=DARK_PART, drop=15, width=2.6):
        with self.model.pen(bone="Magazine"):
            if kind == "drum":
                self.part([(at + 1, 0), (at + 6, 0), (at + 6, -5), (at + 1, -5)], width, part, 0.3)
                self.turned((-3.4, -9, at + 3.5), [(4.6, 0), (5.4, 0.6), (5.4, 6.2), (4.6, 6.8)], part[0], 14, "x")
                self.turned((-3.6, -9, at + 3.5), [(1.6, 0), (1.6, 7.2)], STEEL, 8, "x")
                return
            bend = {"straight": 0.0, "curved": 3.2, "banana": 6.0}[kind]
            steps = np.linspace(0, 1, 5 if bend else 2)
            front = [(at + 6.2 + bend * t * t, -drop * t) for t in steps]
            back = [(at + bend * t * t, -drop * t - 0.6 * bend * t * t / 3) for t in steps[::-1]]
            self.part(front + back, width, part, 0.3)
            for groove in (1.6, 3.8):
                line = [(at + groove + bend * t * t, -1.5 - (drop - 3) * t) for t in steps]
                self.part(line + [(ahead + 0.7, up) for ahead, up in line[::-1]], width + 0.24, part, 0.1)

    def shell(self, at):
        with self.model.pen(bone="Magazine"):
            self.turned(at, [(0.3, 0), (1.15, 0), (1.15, 0.3), (0.95, 0.3), (0.95, 6)], [DARK, BRASS, BRASS, SHELL], 12)

    @dyed(FURNITURE)
    def stock(self, kind, part):
        self.turned((0, 7, -20), [(1.4, 0), (1.4, 11.6), (1.55, 11.8), (1.9, 11.8), (1.9, 13), (1.65, 13), (1.65, 13.3), (1.9, 13.3), (1.9, 14.2)], DARK, 16)
        shapes = {
            "solid": [(-6, 8.6), (-24, 8.2), (-25, -3.5), (-21, -3), (-10, 3), (-6, 4.6)],
            "open": [(-12, 9.2), (-26, 9.2), (-26, -2.5), (-23, -2.5), (-19, 3.4), (-12, 4.8)],
            "thumb": [(-5, 8.8), (-26, 8.8), (-27, -4), (-21, -4), (-18, 0), (-9, 1.2), (-5, 3)],
            "short": [(-10, 8.8), (-18, 8.8), (-18, 0), (-15.6, 0), (-13, 4.6), (-10, 5.2)],
        }
        self.part(shapes[kind], 4, part, 0.8)
        end = min(ahead for ahead, _ in shapes[kind])
        self.part([(end, 9), (end - 1.5, 8.6), (end - 1.5, -2.6), (end, -3)], 4.2, DARK_PART, 0.4)

    @dyed(0)
    def iron_sights(self, front, back=2, height=9.8, rise=4):
        self.part([(front, height), (front + 2.6, height), (front + 1.6, height + rise), (front + 0.9, height + rise)], 0.8, DARK_PART, 0.12)
        for side in (-0.9, 0.9):
            self.part([(back, height), (back + 3, height), (back + 1.6, height + rise), (back, height + rise)], 0.5, DARK_PART, 0.1, side)

    @dyed(0)
    def red_dot(self, at=3, height=10.4):
        self.part([(at, height), (at + 8, height), (at + 8, height + 1.2), (at + 6, height + 2), (at, height + 1.8)], 3, DARK_PART, 0.3)
        for side in (-1.75, 1.75):
            self.part([(at + 3.5, height + 1.6), (at + 8, height + 1.2), (at + 7.6, height + 5.2), (at + 5.6, height + 5.2)], 0.45, DARK_PART, 0.12, side)
        self.part([(at + 5.4, height + 4.9), (at + 7.7, height + 4.9), (at + 7.5, height + 5.5), (at + 5.8, height + 5.5)], 3.7, DARK_PART, 0.15)
        self.box((0, height + 3.4, at + 7), (0.25, 0.25, 0.1), AMBER.but(glow=1))

    @dyed(0)
    def scope(self, at=-2, length=26, height=SCOPE_HEIGHT, radius=1.7):
        """An eyepiece with crosshairs. The tube is attached to `Scope`, so that it can be hidden while aiming."""
        is_own = not self.model.is_coarse
        sides = 56 if is_own else 7  # fills the view while the player aims
        angle = np.arange(sides) * 2 * np.pi / sides
        row = lambda wide, far: vec([(wide * x, height + wide * y, at + far) for x, y in zip(np.cos(angle), np.sin(angle))]) / 100
        rings = [(radius * 1.2, 0), (radius * 1.35, 0.3), (radius * 1.35, 2.6), (radius * 1.25, 2.8), (radius * 1.12, 0), (radius * 1.2, 0)]
        rings = [row(*ring) for ring in (rings if is_own else rings[:3])]
        self.model.loft(rings, [DARK_EDGE, DARK, DARK_EDGE, BLACK, BLACK], 40, caps=(BLACK, BLACK), is_open=is_own)
        for size in ((2.4 * radius, 0.02, 0.02), (0.02, 2.4 * radius, 0.02)):
            self.box((0, height, at + 2.7), size, BLACK)
        self.box((0, height, at + 2.65), (0.06, 0.06, 0.03), paint("#ff4030", glow=1))
        with self.model.pen(bone="Scope"):
            tube = [(1.2, 2.4), (1.35, 2.6), (1.3, 4), (0.95, 7), (0.95, length - 9), (1.5, length - 5), (1.6, length), (1.4, length), (1.3, length - 0.4)]
            self.turned((0, height, at), [(wide * radius, far) for wide, far in tube], [DARK] * 7 + [GLASS], 14)
            self.turned((0, height + radius * 0.9, at + length / 2 - 2), [(1, 0), (1.2, 0.3), (1.2, 1.8), (0.9, 2)], STEEL, 10, "y")
            for ahead in (7, length - 11):
                self.part([(at + ahead, 9.4), (at + ahead + 2.4, 9.4), (at + ahead + 2.4, height - radius), (at + ahead, height - radius)], 1.8, DARK_PART, 0.2)


# --- Pistols: the slide is the Bolt ---

def pistol(smith, frame=DARK_PART, slide=STEEL_PART, length=15.5, height=6.6, marker=None, muzzle="plain", grip=None, rounded=0.35):
    end = length - 0.6
    smith.part([(-3.6, 3.4), (-3.8, 2.4), (-2.4, 1.6), (end, 2.2), (end, 3.5)], 2.7, frame, 0.3)
    smith.part([(-2.6, 2.4), (2.6, 2.4), (1.9, -1.2), (0.6, -8.6), (-4.6, -8), (-3.4, -2)], 3.1, grip or frame, 0.6, dye=FURNITURE)
    smith.part([(2.2, -1), (6.6, -1.2), (7.4, 1.8), (8, 1.8), (7.2, -1.9), (2.2, -1.8)], 1.1, frame, 0.12)
    smith.part([(3.6, 2), (4.3, 2), (4.6, -0.4), (3.8, -0.2)], 0.6, STEEL_PART, 0.1)
    smith.turned((0, 5, 2), [(0.75, 0), (0.75, length - 1.8), (0.45, length - 1.8)], GUN_BARREL, 10)
    with smith.model.pen(bone="Bolt"):
        smith.part([(-4, 3.5), (-4.2, height - 0.4), (-3.6, height), (end - 0.2, height), (end + 0.2, height - 0.6), (end + 0.2, 3.5)], 2.8, slide, rounded)
        smith.part([(3.2, height - 1.2), (8, height - 1.2), (8, height + 0.05), (3.2, height + 0.05)], 1.9, (HOLE, HOLE), 0.03)
        for ahead in np.arange(-3.2, -0.2, 0.6):
            smith.part([(ahead, 4), (ahead + 0.3, 4), (ahead + 0.3, height - 0.6), (ahead, height - 0.6)], 2.95, DARK_PART, 0.03)
        smith.part([(-4.4, 4.2), (-4.4, height - 1.1), (-4, height - 1.1), (-4, 4.2)], 1.7, DARK_PART, 0.12)  # back plate
        smith.part([(end - 1.4, height), (end - 0.4, height), (end - 0.6, height + 0.8), (end - 1.2, height + 0.8)], 0.5, marker or STEEL_PART, 0.08)
        smith.box((0, height + 0.5, end - 1.4), (0.3, 0.3, 0.1), SIGHT_DOT)
        for side in (-0.7, 0.7):
            smith.part([(-3.4, height), (-2.2, height), (-2.2, height + 0.8), (-3.4, height + 0.8)], 0.6, DARK_PART, 0.08, side)
            smith.box((side, height + 0.45, -3.42), (0.26, 0.26, 0.1), SIGHT_DOT)
    smith.part([(-0.6, 2.5), (4.4, 2.5), (5.4, 3.1), (-0.6, 3.1)], 3, STEEL_PART, 0.1, dye=0)  # slide catch
    for ahead in (1, 6.6):
        smith.turned((-1.42, 2.6 if ahead > 6 else 1.4, ahead), [(0.28, 0), (0.28, 2.84)], STEEL, 8, "x")
    with smith.model.pen(bone="Magazine"):
        smith.part([(1.2, -1), (0.9, -8.7), (1.2, -9.6), (-4.9, -9), (-4.4, -7.8), (-2.6, -1)], 2.3, STEEL_PART, 0.2, dye=MAGAZINE)
    if muzzle == "silencer":
        smith.turned((0, 5, length - 0.8), [(1.3, 0), (1.45, 0.4), (1.45, 11), (1.1, 11.4), (0.5, 11.4)], DARK)


def revolver(smith, barrel=11, steel=BLUED_PART, grip=WOOD_PART, size=1.0, chambers=6):
    top = 6 * size
    smith.part([(-3, 6.4 * size), (6.4, 6.4 * size), (6.4, 5.8 * size), (-1, 5.8 * size), (-1, 1.4), (6.4, 1.4), (6.4, 0.6), (-2.4, 0.4), (-4, 3)], 2 * size, steel, 0.25)
    smith.part([(-2.6, 2.6), (0.8, 1.4), (0.8, -2), (-0.4, -7.4), (-5, -8.4), (-5.6, -6.6), (-3.6, -1)], 3, grip, 0.8, dye=FURNITURE)
    smith.part([(1.6, 0.6), (2, -1.6), (6, -1.6), (6.6, 0.8), (7.2, 0.8), (6.4, -2.2), (1.4, -2.2)], 0.9, steel, 0.1)
    smith.part([(3.2, 1), (4, 1), (4.4, -0.9), (3.7, -0.9)], 0.6, steel, 0.1)
    smith.part([(-4.4, 5.2), (-5.6, 6.8 * size), (-4.8, 7.2 * size), (-2.8, 5.6)], 0.7, steel, 0.1)
    smith.part([(6.2, 2.6), (6.2, top + 0.6), (6.2 + barrel, top + 0.6), (6.2 + barrel, 3.4 * size), (7.4 + barrel / 2, 2.6)], 1.7 * size, steel, 0.3)
    smith.turned((0, 4.8 * size, 6), [(0.95 * size, 0), (0.95 * size, barrel + 0.5), (0.5, barrel + 0.5)], steel[1])
    smith.part([(4.6 + barrel, top + 0.5), (5.8 + barrel, top + 0.5), (5.6 + barrel, top + 1.5), (5.2 + barrel, top + 1.5)], 0.4, MARKER, 0.06)
    with smith.model.pen(bone="Bolt"):
        smith.turned((0, 3.6 * size, -0.8), [(1.6 * size, 0), (2.1 * size, 0.4), (2.1 * size, 5.6), (1.7 * size, 6.6)], steel[0], 12)
        for i in range(chambers):  # flutes
            angle = (i + 0.5) * 2 * np.pi / chambers
            smith.turned((1.7 * size * np.sin(angle), 3.6 * size + 1.7 * size * np.cos(angle), 1.6), [(0.1, 0), (0.5 * size, 0.5), (0.5 * size, 4.1)], HOLE, 6)
    for ahead in np.arange(7.4, 4 + barrel, 2.1):  # vents of the rib
        smith.part([(ahead, top - 0.5), (ahead + 1.3, top - 0.5), (ahead + 1.3, top + 0.1), (ahead, top + 0.1)], 1.74 * size, (HOLE, HOLE), 0.04)
    for ahead, up in ((-1.6, 4.7 * size), (-1.8, 2)):  # screws
        smith.turned((-1.06 * size, up, ahead), [(0.3, 0), (0.38, 0.1), (0.38, 2.02 * size), (0.3, 2.12 * size)], STEEL, 8, "x")
    smith.part([(-2.8, 6.3 * size), (-1, 6.3 * size), (-1.2, 6.3 * size + 0.8), (-2.6, 6.3 * size + 0.8)], 1.5, DARK_PART, 0.1, dye=0)  # back sight
    smith.box((-size, 2.8 * size, 6), (1.9 * size, 0.9, 0.5), steel[0])  # holds the open cylinder
    # The cartridges are replaced together.
    cartridge = [(0.5 * size, 0), (0.5 * size, 0.2), (0.42 * size, 0.2), (0.42 * size, 2.6), (0.3 * size, 3.3)]
    for bone, start, outline, paint in (("Bolt", -0.83, [(0.44 * size, 0), (0.44 * size, 0.1)], HOLE), ("Magazine", -0.95, cartridge, BRASS)):
        with smith.model.pen(bone=bone):
            for i in range(chambers):
                angle = i * 2 * np.pi / chambers
                smith.turned((1.25 * size * np.sin(angle), 3.6 * size + 1.25 * size * np.cos(angle), start), outline, paint, 8)


# --- Long guns ---

def m16(smith):
    smith.receiver(STEEL_PART)
    smith.grip()
    smith.bolt()
    smith.magazine("curved", part=DARK_PART)
    smith.handguard(17, 41, DARK_PART, slots=6)
    smith.barrel(41, 56)
    smith.rail(-4, 40)
    smith.red_dot()
    smith.stock("open", DARK_PART)


def g36(smith):
    smith.receiver(OLIVE_PART, top=9.4)
    smith.grip(OLIVE_PART)
    smith.bolt(at=(13, 9))
    smith.magazine("curved", part=(paint("#3d4236", 0.5), paint("#6c7361", 0.5)))
    smith.handguard(17, 38, OLIVE_PART, low=3, high=9)
    smith.barrel(38, 52, muzzle="brake")
    smith.part([(-3, 9.2), (-3, 14.6), (0, 15.6), (22, 15.6), (24, 14), (24, 13), (20, 13), (19, 9.2), (16, 9.2), (15, 12.6), (2, 12.6), (1, 9.2)], 2.2, DARK_PART, 0.3)
    for ahead in range(2, 19, 4):
        smith.part([(ahead, 13.6), (ahead + 2.8, 13.6), (ahead + 2.8, 14.7), (ahead, 14.7)], 2.26, (HOLE, HOLE), 0.04)
    smith.stock("short", OLIVE_PART)


def ak5(smith):
    smith.receiver(STEEL_PART, end=18)
    smith.grip(OLIVE_PART)
    smith.bolt(at=(10, 8), side=1)
    smith.magazine("curved", part=OLIVE_PART)
    smith.handguard(18, 37, OLIVE_PART, slots=3)
    smith.barrel(37, 54)
    smith.iron_sights(40, height=8.4, rise=5.4)
    smith.rail(-4, 16)
    smith.red_dot(1)
    smith.stock("open", OLIVE_PART)


def ak74(smith):
    smith.receiver(STEEL_PART, top=9.2, width=4)
    smith.part([(-4, 9), (-2, 10.4), (15, 10.4), (17, 9)], 3.4, STEEL_PART, 0.6)
    for ahead in (-0.6, 2.6, 5.8, 9):  # ribs of the cover
        smith.part([(ahead, 9.2), (ahead, 10.4), (ahead + 0.3, 10.65), (ahead + 1, 10.65), (ahead + 1.3, 10.4), (ahead + 1.3, 9.2)], 3.5, STEEL_PART, 0.5)
    smith.grip(WOOD_PART)
    smith.bolt(at=(11, 8), side=1, length=2.8)
    smith.magazine("banana", at=9, part=(paint("#6b3a22", 0.5), paint("#95583a", 0.5)), drop=16)
    smith.handguard(19, 35, WOOD_PART, low=4, high=8, slots=0)
    smith.turned((0, 9.4, 18), [(1.2, 0), (1.2, 18)], STEEL)
    smith.barrel(35, 53, 0.8)
    smith.part([(43.6, 6.3), (48.4, 6.3), (47.7, 9.6), (44.4, 9.6)], 1.9, STEEL_PART, 0.3)
    smith.iron_sights(45, 12, 9.4, 4.4)
    smith.stock("solid", WOOD_PART)


def drummond60(smith):
    smith.receiver(SAND_PART, end=19, top=10.4, width=4.8)
    smith.grip(DARK_PART, 3.4)
    smith.bolt()
    smith.magazine("straight", part=DARK_PART, width=3.4, drop=13)
    smith.handguard(19, 40, DARK_PART, low=2.8, high=10, width=5.6, slots=5)
    smith.barrel(40, 55, 1.2, "big")
    smith.rail(-4, 40, 10.4)
    smith.red_dot(4, 11)
    smith.stock("thumb", SAND_PART)


def selenko(smith):
    smith.receiver(BLUED_PART, end=20, top=9, width=4)
    smith.grip()
    smith.bolt(at=(14, 8))
    smith.magazine("drum", at=11, part=BLUED_PART)
    smith.handguard(20, 34, WOOD_PART, low=3.2, high=8.2, slots=0)
    smith.barrel(34, 46, 0.9, "plain")
    smith.iron_sights(41, 6, 8.2, 4)
    smith.stock("solid", WOOD_PART)


def vesper11(smith):
    smith.part([(-7, 3), (-7, 7.2), (-6.2, 8), (17, 8), (17, 3), (8, 1.6), (-3, 1.6)], 4, DARK_PART, 0.5)
    smith.part([(-7.4, 3.4), (-7.4, 7.2), (-5.8, 7.2), (-5.8, 3.4)], 3, STEEL_PART, 0.3)
    smith.part([(-5.4, 4.3), (-5.4, 4.7), (16, 4.7), (16, 4.3)], 4.2, STEEL_PART, 0.08)
    smith.part([(2.6, 5.4), (8.6, 5.4), (8.6, 7.2), (2.6, 7.2)], 4.06, (HOLE, HOLE), 0.03)
    for ahead in np.arange(-4.8, 0.4, 1.1):
        smith.part([(ahead, 5.4), (ahead + 0.5, 5.4), (ahead + 0.5, 7.2), (ahead, 7.2)], 4.16, STEEL_PART, 0.05)
    for ahead in (10.6, 12.8, 15):
        smith.turned((-2.05, 6.3, ahead), [(0.55, 0), (0.55, 4.1)], HOLE, 8, "x")
    smith.grip(DARK_PART)
    smith.turned((0, 5.6, 16), [(0.9, 0), (0.9, 6), (1.3, 6), (1.3, 8), (0.6, 8)], GUN_BARREL)
    with smith.model.pen(bone="Bolt"):
        smith.turned((0, 8, 9), [(0.7, 0), (0.9, 1.4)], STEEL, 8, "y")
    with smith.model.pen(bone="Magazine"):
        smith.part([(0.8, -6), (0.2, -17), (-4.4, -16.4), (-3.6, -6)], 2.2, STEEL_PART, 0.2, dye=MAGAZINE)
    smith.part([(9, 1.8), (14, 2.4), (13.4, -4.4), (10.4, -4.8)], 2.8, DARK_PART, 0.6)
    smith.iron_sights(14, -5, 7.9, 2)


def pump_shotgun(smith):
    smith.receiver(DARK_PART, end=19, top=9.4)
    smith.rail(6, 19, 9.4)
    smith.grip()
    smith.barrel(19, 55, 1.25, "plain", 7.6)
    smith.turned((0, 4.6, 19), [(1.3, 0), (1.3, 30), (1.6, 30), (1.6, 32), (1, 32.4)], STEEL)
    with smith.model.pen(bone="Bolt"):
        smith.part([(23, 7.4), (37, 7.4), (38, 6), (37, 2.2), (25, 1.8), (23, 3)], 5, DARK_PART, 0.9)
        for ahead in range(25, 36, 2):
            smith.part([(ahead, 2), (ahead + 0.8, 2), (ahead + 0.8, 7), (ahead, 7)], 5.1, (HOLE, HOLE), 0.05)
    smith.iron_sights(50, 2, 8.6, 2.6)
    smith.stock("open", STEEL_PART)


def spas12(smith):
    pump_shotgun(smith)
    smith.shell((0, 2.6, 8.2))  # inside the gun, except while it is loaded


def valverde10(smith):
    smith.receiver(SILVER_PART, end=16, top=9.2)
    smith.rail(-3, 16, 9.2)
    smith.grip(WOOD_PART)
    smith.barrel(16, 46, 1.3, "plain", 7.4)
    smith.turned((0, 4.5, 16), [(1.3, 0), (1.3, 26), (1, 26.6)], GUN_BARREL)
    smith.handguard(19, 35, WOOD_PART, low=2.4, high=7, width=4.8, slots=0)
    smith.bolt(at=(6, 7.4), side=1)
    smith.magazine("straight", at=9, part=SILVER_PART, drop=6, width=3.2)
    smith.stock("solid", WOOD_PART)


def volkov10g(smith):
    smith.part([(-6, 4), (-5, 8.6), (12, 8.8), (12, 2), (8, 1), (-3, 1.6)], 4.4, SILVER_PART, 0.6)
    # Side plates with brass inlays and screws, and the lever that opens the gun
    smith.part([(-4.8, 4.4), (-4.2, 7.6), (10.6, 7.8), (10.6, 3.4), (7.6, 2.2), (-2.4, 2.6)], 4.54, STEEL_PART, 0.12, dye=0)
    for ahead, up, size in ((-1.6, 5, 1.5), (3, 5.1, 2.2), (7.6, 5.2, 1.5)):
        smith.part([(ahead - size, up), (ahead, up + size * 0.8), (ahead + size, up), (ahead, up - size * 0.8)], 4.62, (BRASS, BRASS), 0.05, dye=0)
    for ahead, up in ((-3.6, 6.8), (9.6, 6.9), (9.4, 3.7)):
        smith.turned((-2.36, up, ahead), [(0.35, 0), (0.45, 0.1), (0.45, 4.62), (0.35, 4.72)], GUN_BARREL, 8, "x")
    smith.part([(-3.6, 8.4), (-2.6, 9.3), (5, 9.2), (6.4, 8.6)], 1, STEEL_PART, 0.2, dye=0)
    smith.grip(WOOD_PART, 3.4)
    with smith.model.pen(bone="Bolt"):  # break-action
        for side in (-1.35, 1.35):
            smith.turned((side, 7, 11.4), [(1.3, 0), (1.3, 28.6), (0.9, 28.6)], GUN_BARREL, 12)
            for ahead, ends in ((11.3, (0.4, 0.95)), (39.9, (0.95, 0.4))):
                smith.turned((side, 7, ahead), [(ends[0], 0), (ends[1], 0.2)], HOLE, 12)
        smith.handguard(14, 33, WOOD_PART, low=2.6, high=6.4, width=5.4, slots=0)
    for side in (-1.35, 1.35):  # visible while it is open
        smith.shell((side, 7, 11.1))
    smith.part([(-5, 8.6), (-6.6, 10.4), (-5.4, 10.6), (-3, 8.6)], 0.7, STEEL_PART, 0.1, -0.9)
    smith.part([(-5, 8.6), (-6.6, 10.4), (-5.4, 10.6), (-3, 8.6)], 0.7, STEEL_PART, 0.1, 0.9)


def kestrel77(smith):
    smith.receiver(OLIVE_PART, end=18, top=9.2, slides=False)
    smith.grip(OLIVE_PART)
    smith.bolt(at=(2, 7.6), side=1, length=4)
    smith.magazine("straight", at=9, part=DARK_PART, drop=7)
    with smith.model.pen(bone="Scope"):
        smith.handguard(18, 42, OLIVE_PART, low=3.2, high=8.4, slots=3)
        smith.barrel(42, 74, 1, "brake")
    smith.scope()
    smith.stock("thumb", OLIVE_PART)


def morrow55(smith):
    smith.grip(DARK_PART, 3.4)
    smith.bolt(at=(2, 7.8), side=1, length=4.6)
    smith.magazine("straight", at=10, part=BLUED_PART, drop=9, width=3.6)
    smith.scope(-3, 30, radius=2)
    smith.stock("thumb", SAND_PART)
    with smith.model.pen(bone="Scope"):
        smith.receiver(BLUED_PART, end=20, top=10, width=5, slides=False)
        smith.handguard(20, 40, SAND_PART, low=3, high=9, width=5.4, slots=4)
        smith.barrel(40, 82, 1.35, "big")
        for side in (-1, 1):
            smith.turned((side * 1.4, 2.6, 38), [(0.5, 0), (0.5, 12), (0.8, 12.4), (0.8, 13)], STEEL, 6, "z")


def bulldozer(smith):
    pump_shotgun(smith)
    smith.magazine("drum", at=12, part=DARK_PART)


def gravebreaker(smith):
    smith.receiver(DARK_PART, end=24, top=11, width=6)
    smith.rail(-3, 9, 11)
    smith.grip(DARK_PART, 3.6)
    smith.bolt(side=1)
    with smith.model.pen(bone="Magazine"):
        smith.part([(9, 2), (20, 2), (20, -9), (9, -9)], 9, OLIVE_PART, 0.6)
        for up in (-2, -5):
            smith.part([(9.6, up), (19.4, up), (19.4, up - 0.8), (9.6, up - 0.8)], 9.1, DARK_PART, 0.05)
    smith.handguard(24, 42, STEEL_PART, low=3, high=10, width=5.6, slots=6)
    smith.barrel(42, 70, 1.5, "big")
    smith.part([(10, 11), (12, 15.6), (26, 15.6), (28, 11), (26, 11), (25, 14.2), (13, 14.2), (12, 11)], 1.6, STEEL_PART, 0.3)
    smith.stock("short", DARK_PART)


def paralyzer(smith):
    pistol(smith, (AMBER.but(gloss=0.4), AMBER), DARK_PART, 14, 6.4)
    for side in (-0.8, 0.8):
        smith.turned((side, 4.6, 13.4), [(0.35, 0), (0.25, 1.6)], GLASS, 6)


# --- Throwables ---

def frag_grenade(smith):
    rings = [(1.2, -4), (2.9, -3), (3.4, -1), (3.4, 1), (2.8, 3), (1.4, 3.8), (1.2, 4.6)]
    smith.turned((0, 0, 0), rings, [OLIVE_PART[0], OLIVE_PART[1]] * 3, 10, "y")
    smith.part([(0.4, 5.4), (3.6, 4), (4.2, -1.6), (3.6, -1.8), (2.8, 3.4), (0, 4.2)], 1, STEEL_PART, 0.1)
    smith.turned((0, 4.4, 0), [(0.9, 0), (0.9, 1.6), (0.5, 1.8)], STEEL, 8, "y")


def flash_grenade(smith):
    smith.turned((0, 0, 0), [(2.1, -5), (2.3, -4.4), (2.3, -2), (2.3, 2), (2.3, 4.4), (2.1, 5)], [STEEL, DARK, GLASS, DARK, STEEL], 12, "y")
    smith.part([(0.4, 6.6), (2.8, 6), (3.1, -2), (2.6, -2), (2.3, 5), (0, 5.4)], 0.9, STEEL_PART, 0.1)
    smith.turned((0, 5, 0), [(0.8, 0), (0.8, 1.5), (0.4, 1.7)], STEEL, 8, "y")


def throwing_knife(smith):
    smith.part([(-9, -0.7), (-9, 0.7), (0, 0.9), (1, 1.3), (11, 0.9), (15, -0.2), (1, -1.3), (0, -0.9)], 0.45, SILVER_PART, 0.12)
    smith.part([(-8.6, -0.9), (-8.6, 0.9), (-0.6, 1), (-0.6, -1)], 0.9, DARK_PART, 0.2)


DRAWN = {
    "Glock": lambda smith: pistol(smith),
    "Beretta": lambda smith: pistol(smith, SILVER_PART, SILVER_PART, 17, 6.2, grip=DARK_PART, rounded=0.7),
    "PaleComet": lambda smith: pistol(smith, IVORY_PART, IVORY_PART, 15, 6.8, MARKER, "silencer", grip=BLUED_PART),
    "Emblem38": lambda smith: revolver(smith, 7, BLUED_PART, WOOD_PART, 0.92),
    "Sentinel44": lambda smith: revolver(smith, 13, SILVER_PART, DARK_PART, 1.05),
    "Rage": lambda smith: revolver(smith, 17, BLUED_PART, SAND_PART, 1.18, 5),
    "Vesper11": vesper11, "Drummond60": drummond60, "M16": m16, "G36": g36, "AK5": ak5, "AK74": ak74, "Selenko": selenko, "SPAS12": spas12,
    "Valverde10": valverde10, "Volkov10G": volkov10g, "Kestrel77": kestrel77, "Morrow55": morrow55, "Bulldozer": bulldozer,
    "Gravebreaker": gravebreaker, "Paralyzer": paralyzer, "FragGrenade": frag_grenade, "FlashGrenade": flash_grenade, "ThrowingKnife": throwing_knife,
}


def draw(name, detail=NORMAL):
    model = Model(JOINTS, detail)
    with model.pen(bone="Frame"):
        DRAWN[name](Smith(model))
    return model


def muzzle(weapon):
    """Returns the centre of the front face."""
    corners = draw(weapon).faces()[0].reshape(-1, 3)
    front = corners[corners[:, 2] > corners[:, 2].max() - 0.004]
    return vec(0, (front[:, 1].min() + front[:, 1].max()) / 2, front[:, 2].max())
