"""Ground floors of the neighbouring houses: shop windows with goods in them, entrances and signs. The functions draw at
the pen: origin on the wall at ground level, with the street towards -z. What gives light returns its lamps."""
from typing import NamedTuple

import numpy as np

from interiors import field
from kit import *

DEEP = 0.6  # metres from the wall's surface to the back of a window
PIER = 0.26
SILL, TRANSOM = 0.6, 0.4  # metres; heights of the wall below a window, and of the small panes at its top
LOWEST_SIGN = 2.5  # metres above the ground; players walk below it
BAY = 2.7  # metres; approximate width of a window
TEXELS = 0.8  # relative lightmap resolution, higher than that of the walls above
AWAY = 0.8  # faces turned away from the street by more than this are left out
LOW = 1.3  # metres; lower things have no undersides
LIGHT = vec(1.0, 0.8, 0.55)
SHELF = paint("#8a6a4c", 0.3)
HANDLE = BRASS.but(metal=0.6)

# --- Goods: each function draws one piece, which stands on the pen and is at most 0.4 m wide ---

CRUSTS = tuple(paint(color, 0.15) for color in ("#c48f52", "#d3a566", "#a8733f"))
GLAZES = tuple(paint(color, 0.6) for color in ("#5f8f83", "#e4dcc8", "#b9794f", "#c9a862", "#7d6a8a"))
CLOTHS = tuple(paint(color, 0.05) for color in ("#e4dcca", "#7f9a8c", "#b98a5c", "#8a7f96", "#5f6f66"))
COVERS = tuple(paint(color, 0.2) for color in ("#b0714a", "#e4e0d2", "#5f8f7c", "#c9a86a", "#6d5a78"))
FROSTING = tuple(paint(color, 0.3) for color in ("#f3e6d6", "#e8b9c4", "#a8d0bc"))
TAN, CASE = paint("#a9805a", 0.1), paint("#6f4a33", 0.45)


def _any(draw, paints):
    return paints[draw.integers(len(paints))]


def loaf(model, draw):
    wide, thick = draw.uniform(0.14, 0.19), draw.uniform(0.08, 0.1)
    crust = _any(draw, CRUSTS)
    model.lathe((0, thick * 0.8, 0), [(thick * 0.5, -wide), (thick, -wide * 0.6), (thick, wide * 0.6), (thick * 0.5, wide)], crust, sides=6, axis="x")


def cake(model, draw):
    """A cake on a stand."""
    icing = _any(draw, FROSTING)
    model.lathe((0, 0, 0), [(0.07, 0), (0.02, 0.12), (0.19, 0.14)], GLAZES[1], sides=7)
    model.lathe((0, 0.14, 0), [(0.15, 0), (0.155, 0.09), (0.135, 0.16)], [_any(draw, CRUSTS), icing], sides=7)
    model.box((0, 0.325, 0), (0.05, 0.05, 0.05), CASE)


def vase(model, draw):
    tall, belly = draw.uniform(0.24, 0.42), draw.uniform(0.08, 0.13)
    glaze = _any(draw, GLAZES)
    profile = [(0.05, 0), (belly, tall * 0.35), (belly * 0.8, tall * 0.6), (0.035, tall * 0.82), (0.06, tall)]
    model.lathe((0, 0, 0), profile, [glaze, glaze.shade(1.2), glaze, glaze], sides=6)


def plate(model, draw):
    """A plate that leans against the back."""
    glaze = _any(draw, GLAZES)
    with model.pen(at=(0, 0.15, 0), turned=turn(x=14)):
        for number, (radius, color) in enumerate(((0.15, GLAZES[1]), (0.12, glaze), (0.08, GLAZES[1]))):
            model.flat([(np.cos(a) * radius, np.sin(a) * radius) for a in np.arange(8) * np.pi / 4], color, -0.004 * number)


def books(model, draw):
    """A few standing books, the last one leaning."""
    for number, x in enumerate((-0.14, -0.08, -0.02, 0.04)):
        tall = draw.uniform(0.2, 0.3)
        model.box((x, tall / 2, 0), (0.052, tall, 0.16), _any(draw, COVERS))
        model.pane((x, tall * 0.76, -0.083), (0.052, 0.02), COVERS[1])
    with model.pen(at=(0.1, 0, 0), turned=turn(z=14)):
        model.box((0.02, 0.13, 0.008), (0.05, 0.26, 0.16), _any(draw, COVERS))  # farther back, against z-fighting


def shown_book(model, draw):
    """A book on a stand, with its cover to the street."""
    cover = _any(draw, COVERS)
    with model.pen(at=(0, 0.02, 0), turned=turn(x=12)):
        model.box((0, 0.17, 0), (0.25, 0.34, 0.04), cover)
        model.pane((0, 0.24, -0.023), (0.17, 0.05), COVERS[1] if cover != COVERS[1] else CASE)
        model.flat([(-0.06, 0.06), (0, 0.17), (0.06, 0.06)], cover.shade(1.5 if cover != COVERS[1] else 0.6), -0.023)


def hat(model, draw):
    """A hat on a stand."""
    felt, up = _any(draw, CLOTHS), draw.uniform(0.12, 0.26)
    model.lathe((0, 0, 0), [(0.06, 0), (0.015, up)], CASE, sides=4)
    model.lathe((0, up, 0), [(0.17, 0), (0.1, 0.025), (0.1, 0.06), (0.07, 0.14)], [felt, CASE, felt], sides=8)


def dress(model, draw):
    """A tailor's dummy with a jacket."""
    cloth = _any(draw, CLOTHS)
    model.lathe((0, 0, 0), [(0.09, 0), (0.02, 0.06)], CASE, sides=4)
    with model.pen(at=(0, 0.05, 0)):
        rows = [(0, 0.125, 0.09, 0), (0.14, 0.1, 0.075, 0), (0.32, 0.155, 0.085, 0), (0.4, 0.13, 0.06, 0), (0.43, 0.04, 0.04, 0), (0.48, 0.035, 0.035, 0)]
        model.rings(rows, [cloth, cloth, cloth, cloth, TAN], sides=6)
        model.flat([(-0.05, 0.4), (0, 0.18), (0.05, 0.4)], CLOTHS[0].shade(0.94 if cloth != CLOTHS[0] else 0.5), -0.094)


def lantern(model, draw):
    iron = (paint("#a98a52", 0.5, 0.4), paint("#5f7a70", 0.4))[draw.integers(2)]
    model.lathe((0, 0, 0), [(0.09, 0), (0.09, 0.05), (0.07, 0.07), (0.06, 0.23), (0.03, 0.31)], [iron, iron, LAMPLIGHT.but(glow=0.35), iron], sides=6)
    model.box((0, 0.34, 0), (0.1, 0.02, 0.02), iron)


def model_ship(model, draw):
    """A sailing ship on a stand."""
    for x in (-0.09, 0.09):
        model.box((x, 0.03, 0), (0.02, 0.06, 0.08), CASE)
    hull = [(0.02, 0.16), (0.05, 0.07), (0.055, -0.08), (0.02, -0.2)]  # half width, position
    rings = [vec([(x, 0.05, 0), (x, 0.13 + 0.2 * x * x, -wide), (x, 0.13 + 0.2 * x * x, wide)]) for wide, x in hull]
    model.loft(rings, _any(draw, (GLAZES[0], CASE)), 1)
    for x, tall in ((-0.08, 0.38), (0.05, 0.42)):
        model.box((x, 0.1 + tall / 2, 0), (0.01, tall, 0.01), SHELF)
        for low, high, wide in ((0.18, 0.32, 0.075), (0.34, 0.46, 0.055)):
            if high < tall + 0.1:
                model.flat([(x - wide, low), (x - wide * 0.8, high), (x + wide * 0.8, high), (x + wide, low)], CLOTHS[0], -0.012)


def buoy(model, draw):
    """A lifebuoy that leans against the back."""
    corner = lambda radius, number: (np.cos(number * np.pi / 5) * radius, np.sin(number * np.pi / 5) * radius)
    with model.pen(at=(0, 0.2, 0), turned=turn(x=14)):
        for number in range(10):
            outline = [corner(radius, end) for radius, end in ((0.12, number), (0.2, number), (0.2, number + 1), (0.12, number + 1))]
            model.flat(outline, GLAZES[2] if number % 5 == 0 else CLOTHS[0])


def radio(model, draw):
    """A radio with a round top."""
    arch = [(0.15, 0), *((np.cos(a) * 0.15, 0.2 + np.sin(a) * 0.13) for a in np.linspace(0, np.pi, 6)), (-0.15, 0)]
    model.loft([vec([(x, y, z) for x, y in arch]) for z in (-0.08, 0.08)], CASE, 40)
    model.flat([(x * 0.8, 0.05 + y * 0.8) for x, y in arch[1:-1]], paint("#c9a86a"), -0.084)
    for x in (-0.08, 0, 0.08):
        model.pane((x, 0.21, -0.088), (0.016, 0.1), CASE)
        model.pane((x, 0.08, -0.084), (0.035, 0.035), HANDLE)


def clock(model, draw):
    """A mantel clock."""
    model.box((0, 0.03, 0), (0.32, 0.06, 0.14), CASE)
    model.box((0, 0.17, 0), (0.22, 0.24, 0.1), _any(draw, (CASE, SHELF, GLAZES[0])))
    ring = lambda radius: [(np.cos(a) * radius, 0.18 + np.sin(a) * radius) for a in np.arange(8) * np.pi / 4]
    model.flat(ring(0.09), HANDLE, -0.053)
    model.flat(ring(0.077), CLOTHS[0], -0.056)
    for turned, long in ((draw.uniform(0, 360), 0.06), (draw.uniform(0, 360), 0.045)):
        with model.pen(at=(0, 0.18, -0.06), turned=turn(z=turned)):
            model.pane((0, long / 2, 0), (0.012, long), INK)


def flowers(model, draw):
    """A pot with leaves and blossoms."""
    pot, petals = _any(draw, GLAZES[1:4]), _any(draw, (*FROSTING, paint("#b79ad8"), paint("#e8c46a")))
    model.lathe((0, 0, 0), [(0.07, 0), (0.1, 0.16)], pot, sides=6)
    for number in range(3):
        lean = number * 2.1 + draw.uniform(0, 1)
        top = vec(np.cos(lean) * 0.12, draw.uniform(0.3, 0.46), np.sin(lean) * 0.07)
        model.tube([(0, 0.14, 0), top * (0.7, 0.8, 0.7), top], [0.05, 0.09, 0.03], _any(draw, (LEAF, LIGHT_LEAF)).shade(1.2), sides=4, is_open=True)
        model.lathe(top, [(0.02, -0.03), (0.07, 0.02)], petals, sides=5)


def television(model, draw):
    """A television that is on."""
    shown = _any(draw, (paint("#8fd8c4", 0.6, glow=0.3), paint("#b89ae8", 0.6, glow=0.3), paint("#f0b890", 0.6, glow=0.3)))
    model.box((0, 0.17, 0.02), (0.42, 0.32, 0.2), (CASE, paint("#4a4a52", 0.4))[draw.integers(2)])
    model.pane((-0.04, 0.18, -0.084), (0.3, 0.24), INK)
    model.pane((-0.04, 0.18, -0.088), (0.27, 0.21), shown)
    model.flat([(-0.17, 0.09), (-0.08, 0.17), (-0.03, 0.13), (0.04, 0.2), (0.09, 0.14), (0.09, 0.09)], shown.shade(0.6), -0.092)
    for y in (0.12, 0.2, 0.26):
        model.pane((0.16, y, -0.084), (0.03, 0.03), CHROME)


def speaker(model, draw):
    model.box((0, 0.24, 0), (0.26, 0.48, 0.2), _any(draw, (CASE, paint("#4a4a52", 0.4))))
    for y, radius in ((0.16, 0.1), (0.36, 0.06)):
        for number, (share, color) in enumerate(((1, INK), (0.78, paint("#8d8577")), (0.3, INK))):
            model.flat([(np.cos(a) * radius * share, y + np.sin(a) * radius * share) for a in np.arange(8) * np.pi / 4], color, -0.104 - 0.004 * number)


def record(model, draw):
    """A record cover on a stand."""
    cover, other = draw.choice(5, 2, replace=False)
    with model.pen(at=(0, 0.01, 0), turned=turn(x=10)):
        model.box((0, 0.16, 0), (0.32, 0.32, 0.012), GLAZES[cover])
        model.flat([(np.cos(a) * 0.11, 0.16 + np.sin(a) * 0.11) for a in np.arange(8) * np.pi / 4], COVERS[other], -0.01)
        model.pane((0, 0.05, -0.01), (0.24, 0.03), GLAZES[1])


def shoes(model, draw):
    """A pair of shoes on their box."""
    leather = _any(draw, (*CLOTHS, *COVERS))
    model.box((0, 0.06, 0), (0.34, 0.12, 0.22), _any(draw, CLOTHS))
    for x in (-0.08, 0.08):
        outline = [(-0.12, 0.125), (0.1, 0.125), (0.11, 0.23), (0.04, 0.23), (0.0, 0.18), (-0.1, 0.165)]
        model.loft([vec([(x + out, y, z) for z, y in outline]) for out in (-0.04, 0.04)], leather, 1)


# --- Signs: outlines in a circle of radius 1 ---

ROUND = [(np.cos(a), np.sin(a)) for a in np.arange(12) * np.pi / 6]
_scaled = lambda outline, size, x=0, y=0: [(px * size + x, py * size + y) for px, py in outline]
EMBLEMS = {
    "bread": ([(-0.9, -0.35), (-0.9, 0.1), (-0.6, 0.4), (0.6, 0.4), (0.9, 0.1), (0.9, -0.35)],),
    "anchor": (
        [(-0.09, -0.6), (-0.09, 0.5), (0.09, 0.5), (0.09, -0.6)],
        [(-0.45, 0.24), (-0.45, 0.38), (0.45, 0.38), (0.45, 0.24)],
        _scaled(ROUND, 0.2, 0, 0.68),
        [(-0.8, -0.1), (-0.5, -0.2), (-0.4, -0.48), (0, -0.66), (0.4, -0.48), (0.5, -0.2), (0.8, -0.1), (0.62, -0.6), (0, -0.92), (-0.62, -0.6)],
    ),
    "book": ([(-0.06, -0.5), (-0.06, 0.4), (-0.85, 0.56), (-0.85, -0.34)], [(0.06, -0.5), (0.06, 0.4), (0.85, 0.56), (0.85, -0.34)]),
    "hat": ([(-0.95, -0.3), (-0.95, -0.14), (0.95, -0.14), (0.95, -0.3)], [(-0.5, -0.06), (-0.45, 0.5), (0.45, 0.5), (0.5, -0.06)]),
    "vase": ([(-0.28, -0.8), (-0.55, -0.1), (-0.2, 0.4), (-0.32, 0.75), (0.32, 0.75), (0.2, 0.4), (0.55, -0.1), (0.28, -0.8)],),
    "bolt": ([(0.3, 0.9), (-0.5, -0.1), (-0.08, -0.1), (-0.3, -0.9), (0.5, 0.14), (0.08, 0.14)],),
    "cake": ([(-0.75, -0.6), (-0.75, -0.05), (0.75, -0.05), (0.75, -0.6)], [(-0.5, 0.02), (-0.5, 0.4), (0.5, 0.4), (0.5, 0.02)], _scaled(ROUND, 0.16, 0, 0.6)),
    "disc": ([*_scaled(ROUND, 0.85), (0.85, 0), (0.28, 0), *_scaled(ROUND, 0.28)[:0:-1], (0.28, 0)],),
    "flower": tuple(_scaled(ROUND[::2], 0.33, 0.52 * np.cos(a), 0.52 * np.sin(a)) for a in np.arange(5) * np.pi * 0.4 + np.pi / 2),
}


class Shop(NamedTuple):
    emblem: str
    wood: Paint  # of the front
    back: Paint  # behind the goods
    low: tuple  # goods in the window
    high: tuple  # goods on the shelf above
    sign: Paint = paint("#d9b878", 0.4)
    glass: tuple = (paint("#d8c08a", 0.7, glow=0.07), paint("#9fb8a0", 0.7, glow=0.06))  # of the small panes


def _emblem(model, shop, size, at=(0, 0, 0)):
    with model.pen(at=at):
        for outline in EMBLEMS[shop.emblem]:
            model.flat(vec(outline) * size, shop.sign)


def ground_floor(model, draw, width, story, shop, wall, trim, awning=None, light=0.5):
    """The ground floor of a house, up to the height `story`. awning: colour of its cloth, or None. light: strength of the
    lamps."""
    front = Model()
    with front.pen(texels=TEXELS):
        lamps = _draw_ground_floor(front, draw, width, story, shop, wall, trim, awning, light)
    for piece in front.pieces:  # one by one, because Level finds small parts by their pieces
        corners, part = piece[0], Model()
        part.pieces = [piece]
        _, up, out = unit(np.cross(corners[:, 2] - corners[:, 0], corners[:, 3] - corners[:, 1])).T
        part.keep((out < AWAY) & ((up > -AWAY) | (corners[..., 1].max(1) > LOW)))
        model.add(part)
    return lamps


def _draw_ground_floor(model, draw, width, story, shop, wall, trim, awning, light):
    top = min(story - 0.62, 3.0)
    bays = max(int((width - 0.8) / BAY + 0.5), 1)
    gap = (width - 0.8) / bays
    entrance = int(draw.integers(bays))
    model.box((0, (top + story) / 2, DEEP / 2 - 0.01), (width, story - top, DEEP + 0.02), wall)
    for side in (-1, 1):  # behind the pilasters at the corners
        model.box((side * (width / 2 - 0.2), top / 2, DEEP / 2), (0.4, top, DEEP), wall)
    for number in range(bays + 1):
        x = number * gap - width / 2 + 0.4
        model.box((x, top / 2, DEEP / 2 - 0.05), (PIER, top, DEEP + 0.1), shop.wood)
        model.box((x, 0.16, -0.07), (PIER + 0.05, 0.32, 0.14), shop.wood.shade(0.8))
        model.pane((x, (top + 0.5) / 2, -0.104), (PIER - 0.12, top - 0.8), shop.wood.shade(1.22))
    _fascia(model, shop, width - 0.8, top, trim)
    lamps = []
    for bay in range(bays):
        x, wide = (bay + 0.5) * gap - width / 2 + 0.4, gap - PIER
        with model.pen(at=(x, 0, 0)):
            (_entrance if bay == entrance else _window)(model, draw, wide, top, shop, trim)
        lamps.append(((x, top - (0.16 if bay == entrance else TRANSOM + 0.12), 0.14), LIGHT * light, 0.06))
        if awning and bay != entrance:
            _awning(model, x, top + 0.44, wide + 0.1, awning)
    with model.pen(at=(entrance * gap - width / 2 + 0.4, max(top - 0.1, LOWEST_SIGN), 0)):
        _hanging_sign(model, shop)
    return lamps


def _fascia(model, shop, width, top, trim):
    """The board over the windows, with gilded lines and the shop's emblem."""
    middle = top + 0.24
    model.box((0, middle, -0.07), (width, 0.42, 0.12), shop.wood)
    model.box((0, top + 0.48, -0.1), (width + 0.1, 0.07, 0.22), trim)
    for side in (-1, 1):
        for y in (-0.13, 0.13):
            model.pane((side * (width / 4 + 0.2), middle + y, -0.134), (width / 2 - 0.6, 0.025), shop.sign)
    _emblem(model, shop, 0.19, (0, middle, -0.134))


def _window(model, draw, width, top, shop, trim):
    """A shop window: a panelled wall, goods on two levels, and small panes at the top."""
    model.box((0, SILL / 2, DEEP / 2 - 0.02), (width, SILL, DEEP + 0.04), shop.wood)
    for x in (-width / 4, width / 4):
        field(model, (x, SILL / 2 + 0.04, -0.04), (width / 2 - 0.14, SILL - 0.2), shop.wood.shade(1.16))
    model.box((0, SILL + 0.02, -0.06), (width, 0.05, 0.16), trim)
    high = top - TRANSOM
    model.pane((0, (SILL + top) / 2, DEEP - 0.01), (width, top - SILL), shop.back)
    model.box((0, high, 0.04), (width, 0.06, 0.08), shop.wood)
    panes = max(int(width / 0.46 + 0.5), 2)
    for number in range(panes):
        x = (number + 0.5) * width / panes - width / 2
        model.pane((x, (high + top) / 2 + 0.015, 0.06), (width / panes - 0.05, TRANSOM - 0.08), shop.glass[number % 2])
    model.pane((0, (high + top) / 2, 0.064), (width, TRANSOM), shop.wood)
    for x in (-width * 0.27, width * 0.27):
        model.box((x, (SILL + high) / 2, 0.04), (0.045, high - SILL, 0.06), shop.wood)
    shelf = SILL + 0.06 + (high - SILL) * 0.5
    model.box((0, shelf, DEEP - 0.13), (width, 0.03, 0.26), SHELF)
    for goods, y, z, space, size in ((shop.low, SILL + 0.045, 0.3, 0.62, 1.45), (shop.high, shelf + 0.015, DEEP - 0.15, 0.56, 1.3)):
        count = max(int(width / space), 1)
        for number in range(count):
            x = (number + 0.5) * width / count - width / 2 + draw.uniform(-0.03, 0.03)
            with model.pen(at=(x, y, z), turned=turn(y=draw.uniform(-12, 12)) * size):
                goods[(number + int(draw.integers(2))) % len(goods)](model, draw)


def _entrance(model, draw, width, top, shop, trim):
    """A recessed glass door between two narrow windows, on a step."""
    leaf, high = 1.0, min(top - 0.35, 2.3)
    back = DEEP - 0.06
    model.box((0, 0.06, DEEP / 2 - 0.08), (width, 0.12, DEEP + 0.16), trim.shade(0.82))
    model.box((0, top / 2, DEEP - 0.02), (width, top, 0.06), shop.wood)
    model.pane((0, (high + top) / 2 + 0.03, back), (width - 0.14, top - high - 0.18), shop.glass[0])
    side = (width - leaf) / 2
    for way in (-1, 1):
        x = way * (leaf + side) / 2
        model.pane((x, (high + 0.7) / 2 + 0.06, back), (side - 0.16, high - 0.74), shop.back)
        model.pane((x, 0.42, back), (side - 0.16, 0.42), shop.wood.shade(1.2))
        model.box((way * (leaf / 2 + 0.02), high / 2 + 0.06, back - 0.01), (0.07, high, 0.06), trim)
    model.box((0, high + 0.04, back - 0.01), (leaf + 0.1, 0.08, 0.06), trim)
    model.pane((0, high / 2 + 0.06, back - 0.004), (leaf - 0.03, high - 0.1), shop.wood.shade(1.1))
    model.pane((0, high * 0.62, back - 0.01), (leaf - 0.3, high * 0.58), shop.back.shade(0.86))
    model.pane((0, high * 0.52, back - 0.016), (0.3, 0.18), shop.sign)
    model.pane((0, 0.26, back - 0.01), (leaf - 0.2, 0.2), HANDLE)
    model.box((leaf / 2 - 0.1, 1.12, back - 0.05), (0.03, 0.34, 0.04), HANDLE)


def _awning(model, x, y, width, cloth, depth=1.0, drop=0.45):
    """A striped cloth awning over a shop window, with flaps along its edge."""
    stripes = int(width / 0.64) * 2 + 1
    for number in range(stripes):
        left, right = (x - width / 2 + width * (number + end) / stripes for end in (0, 1))
        rows = (y, -0.05), (y - drop, -depth), (y - drop - 0.16, -depth - 0.02)
        points = [(side, up, out) for up, out in rows for side in (left, right)]
        faces = [(0, 2, 3, 1), (2, 4, 5, 3)]
        model.surface(points, [*faces, *(face[::-1] for face in faces)], CLOTHS[0] if number % 2 else cloth, 1, closed=False)


def _hanging_sign(model, shop):
    """A board on an iron arm, at right angles to the wall."""
    model.box((0, 0.62, -0.46), (0.035, 0.035, 0.8), INK)
    model.box((0, 0.28, -0.52), (0.05, 0.56, 0.56), shop.wood, bevel=0.02)
    for side in (-1, 1):
        with model.pen(at=(side * 0.03, 0.28, -0.52), turned=turn(y=-90 * side)):
            _emblem(model, shop, 0.2)
