"""The six armours of both teams, for men and women: shells around the torso with plates and pouches.

Parts coloured by skins are white. The sleeves stay visible, because they show the team's colour.
"""
import numpy as np

import clothes
from figure import MAN, WOMAN, Build, limb, limb_point, trunk, trunk_bind, trunk_row
from kit import *
from skeleton import PLACES, SIDES
from hidden_faces import leave_out_unseen

# The quadrants of a skin's texture.
CLOTH = Paint(1, 1, 1, 0.15, dye=1)
POUCH = Paint(1, 1, 1, 0.25, dye=2)
PLATE = Paint(0.92, 0.92, 0.92, 0.45, dye=3)
EDGE = 1.09  # brightness of a plate's edges, relative to its front
GAP, LAME_GAP = 0.5, 0.003  # brightness and height of the steps between the lames of a plate
TAPE = POUCH.shade(0.9)  # the bound edges of a vest

RADIO = DARK

THICK = 0.034  # metres; covers the thickest jacket
BUILDS = {"Man": Build(MAN, wide=1.04, deep=1.04, belly=0.022, arms=1.14), "Woman": Build(WOMAN, wide=1.03, deep=1.02)}
WIDER_FAR = 1.09


class Tailor:
    """Draws armour parts for one body."""

    def __init__(self, model, sex):
        self.model, self.build = model, BUILDS[sex]
        if model.is_far:  # with fewer vertices it would intersect the jacket
            self.build = self.build._replace(wide=self.build.wide * WIDER_FAR, deep=self.build.deep * WIDER_FAR)
        self.narrow = 1.0 if sex == "Man" else 0.88

    def vest(self, low=1.08, high=1.42, thick=THICK, paint=CLOTH, band=None):
        """A vest around the torso, up to the arms."""
        middle, out = (low + high) / 2, thick + 0.003
        rows = [
            (low, 0.004),
            (low + 0.004, thick),
            *([(middle - 0.03, out), (middle, out)] if band else [(middle, out)]),
            (high - 0.018, thick),
            (high, thick - 0.010),
            (high + 0.004, 0.004),
        ]
        paints = [TAPE, paint, *([band] if band else []), paint, TAPE, TAPE]
        trunk(self.model, self.build, rows, paints, sides=12, square=0.62)

    def straps(self, width=0.055, thick=THICK, low=1.36, paint=CLOTH, x=0.1):
        """Shoulder straps between the front and back plate."""
        x *= self.narrow
        for sign in (-1, 1):
            top = 1.492 + thick * 0.6
            path = [
                clothes.front(self.build, sign * x, low, thick),
                clothes.front(self.build, sign * x, 1.468, thick * 0.9),
                (sign * (x + 0.012), top, 0.040),
                (sign * (x + 0.012), top, -0.054),
                clothes.back(self.build, sign * x, 1.468, thick * 0.9),
                clothes.back(self.build, sign * x, low, thick),
            ]
            clothes.ribbon(self.model, path, width, paint, 0.009)

    def plate(self, outline, at_back=False, thick=THICK, paint=PLATE, columns=4):
        """A curved plate. outline: (height, half width, optionally metres that it protrudes) from bottom to top."""
        spot = clothes.back if at_back else clothes.front
        rings = []
        for height, half, *out in outline:
            half *= self.narrow
            across = np.linspace(half, -half, columns)
            inner = [spot(self.build, x, height, thick - 0.025) for x in (-half, half)]
            rings.append([*inner, *[spot(self.build, x, height, thick + sum(out)) for x in across]])
        heights = [height for height, *_ in outline]
        edge, gap = paint.shade(EDGE), paint.shade(GAP)
        bevels = (0, len(outline) - 2) if len(outline) > 2 else ()
        gaps = np.flatnonzero(np.diff(heights) <= LAME_GAP)
        looks = lambda band, column: gap if band in gaps else edge if band in bevels or column in (1, columns + 1) else paint
        self.model.loft(rings, edge if self.model.is_far else looks, 30, [trunk_bind(self.model, height) for height in heights])

    def pad(self, at, size, paint, bevel):
        """A box without a back face, bevelled only at its front."""
        (x, y, z), (wide, high, deep) = at, vec(size) / 2
        rows = ((-deep, 0), (deep, 0)) if self.model.is_far else ((-deep, 0), (deep - bevel, 0), (deep, bevel))
        rings = [
            [(x + a * (wide - cut), y + b * (high - cut), z + ahead) for a, b in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
            for ahead, cut in rows
        ]
        self.model.loft(rings, paint, 60)

    def pouch(self, x, height, size=(0.075, 0.12, 0.045), thick=THICK, at_back=False, flap=POUCH.shade(0.8)):
        x *= self.narrow
        spot = (clothes.back if at_back else clothes.front)(self.build, x, height, thick)
        bone = "Spine" if height < 1.27 else "Chest"
        facing = turn(y=(180 if at_back else 0) + x * (-170 if at_back else 170))
        with self.model.pen(at=spot, turned=facing, bone=bone):
            width, high, deep = size
            self.pad((0, 0, deep * 0.4), size, POUCH, 0.010)
            self.model.box((0, high * 0.34, deep * 0.45), (width + 0.006, high * 0.34, deep + 0.004), flap)

    def radio(self):
        """A radio with a short aerial on the left shoulder strap."""
        at = clothes.front(self.build, -0.103 * self.narrow, 1.395, THICK + 0.012)
        if not self.model.is_far:
            with self.model.pen(at=at, turned=turn(x=-8, y=-14), bone="Chest"):
                self.pad((0, 0, 0.006), (0.044, 0.082, 0.032), RADIO, 0.005)
                self.model.box((-0.012, 0.072, 0.004), (0.010, 0.066, 0.010), RADIO)

    def tape(self, x=0.06, height=1.345, thick=THICK):
        """A name tape on the chest."""
        if not self.model.is_far:
            at = clothes.front(self.build, x * self.narrow, height, thick)
            with self.model.pen(at=at, turned=turn(y=x * 150), bone="Chest"):
                self.pad((0, 0, 0), (0.085, 0.030, 0.010), POUCH, 0.002)

    def buckle(self, height, thick):
        """A buckle in the middle of the chest."""
        if not self.model.is_far:
            with self.model.pen(at=clothes.front(self.build, 0, height, thick), bone="Spine" if height < 1.27 else "Chest"):
                self.pad((0, 0, 0.002), (0.074, 0.024, 0.014), RADIO, 0.003)

    def collar(self, height=0.07, spread=0.05, paint=CLOTH):
        rows = [
            (1.455, 0.02),
            (1.462, spread),
            (1.47 + height, spread + 0.010),
            (1.47 + height - 0.004, spread - 0.006),
            (1.48, 0.01),
        ]
        trunk(self.model, self.build, rows, paint, sides=10, square=0.85)

    def shoulders(self, paint=PLATE, thick=0.034, end=0.30):
        for side, _ in SIDES:
            limb(
                self.model,
                "Arm",
                side,
                self.build,
                [(-0.12, 0.020), (0.02, thick), (end, thick), (end + 0.01, 0.004)],
                paint,
                sides=8,
                smooth=40,
            )

    def skirt(self, low=0.86, paint=PLATE):
        """A plate in front of the groin, below the belt."""
        with self.model.pen(bone="Hips"):
            _, wide, deep, ahead = trunk_row(self.build, 0.94, 0.030)
            half = 0.085 * self.narrow
            rows = ((low, half * 0.55, -0.012), (0.93, half, 0.0), (1.05, half * 1.1, 0.0))
            self.model.loft(
                [
                    [
                        (-w, y, ahead + deep + z - 0.02),
                        (w, y, ahead + deep + z - 0.02),
                        (w * 0.8, y, ahead + deep + z + 0.012),
                        (-w * 0.8, y, ahead + deep + z + 0.012),
                    ]
                    for y, w, z in rows
                ],
                paint,
                30,
            )

    def thighs(self, paint=PLATE):
        for side, sign in SIDES:
            x, y, z = limb_point("Leg", side, 0.45)
            with self.model.pen(at=(x + sign * 0.055, y, z + 0.097), turned=turn(y=sign * 22), bone=side + "UpperLeg"):
                self.pad((0, 0, 0), (0.13, 0.2, 0.04), paint, 0.016)


def lightweight(tailor):
    """Two small plates on straps."""
    tailor.plate([(1.14, 0.10), (1.18, 0.125), (1.36, 0.12), (1.41, 0.085)], paint=CLOTH)
    tailor.plate([(1.14, 0.10), (1.18, 0.125), (1.36, 0.12), (1.41, 0.085)], at_back=True, paint=CLOTH)
    tailor.straps(width=0.042)
    rows = [(1.17, 0.006), (1.173, THICK - 0.008), (1.215, THICK - 0.008), (1.218, 0.006)]
    trunk(tailor.model, tailor.build, rows, POUCH, sides=12, square=0.7)
    tailor.radio()
    tailor.tape(height=1.32)
    for x in (-0.055, 0.055):
        tailor.pouch(x, 1.23, size=(0.085, 0.11, 0.04))
    tailor.pouch(0, 1.27, size=(0.17, 0.13, 0.06), at_back=True)


def ballistic(tailor):
    """The standard vest, with three magazine pouches."""
    tailor.vest()
    tailor.straps()
    tailor.radio()
    tailor.tape()
    tailor.plate([(1.24, 0.085), (1.265, 0.105), (1.365, 0.105), (1.39, 0.085)], at_back=True, thick=THICK + 0.014)
    for x in (-0.085, 0, 0.085):
        tailor.pouch(x, 1.165)


def flak(tailor):
    """A long, quilted vest with a high collar, closed by a flap with buckles."""
    for number, low in enumerate((1.02, 1.115, 1.21, 1.305)):
        rows = [(low + 0.008, THICK + 0.008), (low + 0.084, THICK + 0.008), (low + 0.095, 0.034)]
        if not number or tailor.model.is_close:  # on a body, the others may begin behind the previous one
            rows = [(low, 0.034), *rows]
        trunk(tailor.model, tailor.build, rows, CLOTH if number % 2 else CLOTH.shade(0.86), sides=12, square=0.66)
    tailor.plate([(1.385, 0.14), (1.45, 0.10)], paint=CLOTH)
    tailor.plate([(1.385, 0.14), (1.45, 0.10)], at_back=True, paint=CLOTH)
    if not tailor.model.is_far:
        tailor.plate([(height, 0.028) for height in (1.03, 1.15, 1.27, 1.36, 1.42)], thick=THICK + 0.016, paint=POUCH, columns=2)
    for height in (1.20, 1.31):
        tailor.buckle(height, THICK + 0.018)
    for x in (-0.105, 0.105):
        tailor.pouch(x, 1.09, size=(0.095, 0.10, 0.035), thick=THICK + 0.008)
    tailor.straps(width=0.085)
    tailor.collar()


def combined(tailor):
    """Plates at the front, pouches all around."""
    tailor.vest(low=1.07, band=POUCH)
    tailor.straps()
    tailor.radio()
    tailor.plate([(1.24, 0.10), (1.27, 0.12), (1.38, 0.11), (1.41, 0.08)], thick=THICK + 0.016)
    for x in (-0.13, -0.045, 0.045, 0.13):
        tailor.pouch(x, 1.145, size=(0.07, 0.11, 0.045))
    tailor.pouch(0, 1.2, size=(0.2, 0.16, 0.07), at_back=True)


# Three overlapping lames.
LAMES = (
    (1.10, 0.115, -0.004),
    (1.115, 0.138, 0.004),
    (1.200, 0.142, -0.002),
    (1.203, 0.142, 0.010),
    (1.290, 0.142, 0.002),
    (1.293, 0.142, 0.014),
    (1.375, 0.134, 0.008),
    (1.42, 0.09, -0.004),
)


def heavy(tailor):
    """Thick plates, also on the shoulders."""
    tailor.vest(low=1.05, thick=THICK + 0.014)
    tailor.straps(width=0.08, thick=THICK + 0.012)
    tailor.plate(LAMES, thick=THICK + 0.030)
    tailor.plate([(1.10, 0.12), (1.14, 0.145), (1.37, 0.135), (1.42, 0.09)], at_back=True, thick=THICK + 0.034)
    tailor.tape(x=0.055, height=1.335, thick=THICK + 0.042)
    tailor.shoulders()
    tailor.skirt()
    tailor.collar(height=0.045, spread=0.055)


def improved(tailor):
    """The heaviest armour: all parts combined."""
    tailor.vest(low=1.05, thick=THICK + 0.012)
    tailor.straps(width=0.08, thick=THICK + 0.010)
    tailor.plate([(1.22, 0.12), (1.26, 0.14), (1.38, 0.13), (1.425, 0.09)], thick=THICK + 0.032)
    for x in (-0.09, 0, 0.09):
        tailor.pouch(x, 1.135, size=(0.075, 0.115, 0.05), thick=THICK + 0.010)
    tailor.pouch(0, 1.22, size=(0.22, 0.24, 0.08), at_back=True, thick=THICK + 0.012)
    tailor.shoulders()
    tailor.thighs()


ARMOURS = {
    "LightweightBallisticVest": lightweight,
    "BallisticVest": ballistic,
    "FlakJacket": flak,
    "CombinedTacticalVest": combined,
    "HeavyBallisticVest": heavy,
    "ImprovedCombinedTacticalVest": improved,
}


def draw(name, sex, detail=NORMAL):
    model = Model(PLACES, detail)
    ARMOURS[name](Tailor(model, sex))
    leave_out_unseen(model)
    return model
