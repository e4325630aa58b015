"""What stands in the open: cars, trees, lamps, neighbours. Each part draws at its pen, its middle on the ground, its front
towards -z; what gives light returns its lamps."""
import numpy as np

from kit import *

IRON = paint("#39434a", 0.45, 0.3)
ZINC = paint("#8b969c", 0.5, 0.6)
GLASS = paint("#34505c", 0.85)
TYRE = paint("#1c1d20", 0.1)
BARK = paint("#6f553c")
SOIL = paint("#5b4433")
CONCRETE = paint("#a9a7a0")
KERB = paint("#c4bfb2", 0.1)
MARKING = paint("#e9e4d2")
LIT_WINDOW = paint("#ffd489", 0.4, glow=0.32)
HEADLIGHT = paint("#fff0c8", 0.6, glow=0.12)
TAIL_LIGHT = paint("#a8322a", 0.5, glow=0.05)

LAMP_COLOR = vec(1.0, 0.78, 0.5)


def street_lamp(model, style="old", is_lit=False):
    """`old`: a post of iron with a lantern. `new`: a thin arm over the road, towards -z."""
    light = LAMPLIGHT if is_lit else LAMPLIGHT.but(glow=0.05)
    if style == "old":
        post = [(0.2, 0), (0.2, 0.16), (0.13, 0.24), (0.11, 0.75), (0.075, 0.85), (0.05, 3.3), (0.09, 3.4), (0.05, 3.5)]
        model.lathe((0, 0, 0), post, IRON, sides=10)
        model.lathe((0, 3.5, 0), [(0.09, 0), (0.2, 0.45), (0.24, 0.47), (0.12, 0.62), (0.03, 0.72)], [light, IRON, IRON, IRON], sides=6)
        place = (0, 4.3, 0)
    else:
        model.lathe((0, 0, 0), [(0.14, 0), (0.14, 0.3), (0.07, 0.4), (0.05, 5.6)], ZINC, sides=8)
        model.tube([(0, 5.5, 0), (0, 5.9, -0.3), (0, 6.0, -1.3)], [0.045, 0.04, 0.03], ZINC, sides=6)
        model.box((0, 5.98, -1.6), (0.26, 0.09, 0.8), IRON, bevel=0.02)
        model.box((0, 5.92, -1.6), (0.24, 0.05, 0.76), light)
        place = (0, 5.6, -1.6)
    return [(place, LAMP_COLOR * 42, 0.2)] if is_lit else []


def tree(model, seed, height=4.6, color=LEAF, has_grate=True):
    """A trunk under a few clouds of leaves."""
    draw = np.random.default_rng(seed)
    if has_grate:
        model.box((0, 0.01, 0), (1.3, 0.02, 1.3), IRON)
        model.box((0, 0.015, 0), (1.1, 0.02, 1.1), SOIL)
    lean = draw.uniform(-0.12, 0.12, 2)
    model.tube([(0, 0, 0), (lean[0], height * 0.3, lean[1]), (lean[0] * 2, height * 0.62, lean[1] * 2)], [0.14, 0.1, 0.07], BARK, sides=7)
    for number in range(6):
        angle, size = number * 2.4, draw.uniform(0.75, 1.1) * height / 4.6
        reach = 0.75 * height / 4.6 if number else 0
        x, z = lean[0] * 2 + np.cos(angle) * reach, lean[1] * 2 + np.sin(angle) * reach
        y = height * (0.7 + 0.05 * (number % 3)) + (0.5 if number == 0 else 0)
        profile = [(0.3, -0.62), (0.85, -0.3), (1.0, 0.12), (0.72, 0.55), (0.2, 0.76)]
        model.lathe((x, y, z), [(r * size, h * size) for r, h in profile], color.shade(draw.uniform(0.85, 1.2)), sides=7, smooth=20)


def palm(model, seed, height=5.5):
    draw = np.random.default_rng(seed)
    lean = draw.uniform(-0.5, 0.5, 2)
    path = [(lean[0] * t * t, height * t, lean[1] * t * t) for t in (0, 0.3, 0.65, 1)]
    model.tube(path, [0.2, 0.14, 0.12, 0.13], BARK.shade(1.2), sides=8)
    for number in range(11):
        droop, long = draw.uniform(0.5, 1.5), draw.uniform(1.7, 2.2)
        arc = [(0, 0, 0), (0, 0.45, long * 0.4), (0, 0.25 - droop * 0.25, long * 0.75), (0, -droop * 0.7, long)]
        with model.pen(at=path[-1], turned=turn(y=number * 360 / 11 + draw.uniform(-8, 8))):
            model.tube(arc, [(0.04, 0.02), (0.24, 0.015), (0.2, 0.015), (0.02, 0.01)], (LEAF, LIGHT_LEAF)[number % 2], sides=4)


def planter(model, seed, width=2.4, depth=0.9, height=0.55, wall=CONCRETE):
    """A low wall around a hedge: cover that one sees over."""
    draw = np.random.default_rng(seed)
    model.box((0, height / 2, 0), (width, height, depth), wall, bevel=0.03)
    model.box((0, height + 0.005, 0), (width - 0.16, 0.02, depth - 0.16), SOIL)
    for number in range(int(width / 0.42)):
        x = (number + 0.5) * 0.42 - width / 2 + 0.08
        size = draw.uniform(0.2, 0.29)
        profile = [(0.8, 0), (1.1, 0.5), (0.9, 1.2), (0.3, 1.7)]
        place = (x, height, draw.uniform(-0.08, 0.08))
        model.lathe(place, [(r * size, h * size) for r, h in profile], (LEAF, LIGHT_LEAF)[number % 2].shade(draw.uniform(0.85, 1.1)), sides=7, smooth=20)


def wheels(model, half, axles, radius=0.33):
    """Two pairs, so far from the middle."""
    for z in axles:
        for side in (-1, 1):
            profile = [(radius * 0.62, side * 0.11), (radius, side * 0.1), (radius, -side * 0.1)]
            model.lathe((side * (half - 0.1), radius, z), profile, TYRE, sides=10, axis="x")
            model.lathe((side * (half + 0.012), radius, z), [(radius * 0.6, -0.01), (radius * 0.6, 0.01)], ZINC, sides=8, axis="x")


def car(model, paint, style="new"):
    """Its nose looks ahead (+z). `old` is of the thirties."""
    if style == "old":
        hull = [(-2.1, 0.32), (2.05, 0.32), (2.1, 0.62), (2.0, 0.98), (0.75, 1.06), (-1.5, 1.02), (-2.1, 0.72)]
        model.slab(hull, 1.34, paint, bevel=0.07)
        cabin = [(-1.62, 1.0), (0.72, 1.0), (0.46, 1.5), (0.22, 1.62), (-0.95, 1.64), (-1.35, 1.5)]
        model.slab(cabin, 1.3, paint, bevel=0.1)
        for side in (-1, 1):
            for low, high in ((-1.16, -0.36), (-0.28, 0.42)):
                model.box((side * 0.655, 1.32, (low + high) / 2), (0.02, 0.34, high - low), GLASS)
            for z in (1.42, -1.32):  # mudguards
                arch = [(z - 0.6, 0.3), (z - 0.5, 0.62), (z - 0.2, 0.8), (z + 0.2, 0.8), (z + 0.5, 0.62), (z + 0.6, 0.3)]
                model.slab(arch, 0.3, paint.shade(0.55), bevel=0.05, at=side * 0.76)
            model.box((side * 0.78, 0.3, 0.05), (0.26, 0.05, 1.7), paint.shade(0.55))
            model.lathe((side * 0.6, 0.93, 1.86), [(0.05, -0.2), (0.13, 0.05), (0.13, 0.09), (0.1, 0.1)], [ZINC, ZINC, HEADLIGHT], sides=10, axis="z")
        model.box((0, 0.72, 2.08), (0.56, 0.5, 0.06), CHROME, bevel=0.02)
        model.box((0, 1.34, 0.58), (1.08, 0.3, 0.04), GLASS)
        model.box((0, 1.36, -1.46), (0.7, 0.2, 0.05), GLASS)
        for z in (2.2, -2.2):
            model.box((0, 0.42, z), (1.6, 0.09, 0.06), CHROME, bevel=0.02)
        wheels(model, 0.86, (1.42, -1.32), 0.36)
        return
    hull = [(-2.15, 0.3), (2.1, 0.3), (2.18, 0.5), (2.1, 0.74), (1.1, 0.88), (-1.85, 0.94), (-2.18, 0.8)]
    model.slab(hull, 1.78, paint, bevel=0.06)
    cabin = [(-1.75, 0.9), (1.1, 0.86), (0.35, 1.38), (-1.2, 1.42)]
    model.slab(cabin, 1.5, GLASS, bevel=0.08)
    model.slab([(-1.25, 1.38), (0.36, 1.36), (0.3, 1.44), (-1.1, 1.47)], 1.4, paint, bevel=0.03)
    for side in (-1, 1):
        model.slab([(-0.42, 0.9), (-0.34, 0.9), (-0.4, 1.42), (-0.48, 1.42)], 0.04, paint, at=side * 0.75)
        model.box((side * 0.62, 0.66, 2.13), (0.36, 0.12, 0.06), HEADLIGHT)
        model.box((side * 0.64, 0.76, -2.15), (0.34, 0.11, 0.06), TAIL_LIGHT)
        model.box((side * 0.9, 0.72, -0.3), (0.02, 0.04, 0.2), CHROME)
        model.box((side * 0.94, 0.97, 0.74), (0.16, 0.1, 0.08), paint)
    for z in (2.14, -2.14):
        model.box((0, 0.4, z), (1.7, 0.18, 0.1), INK)
    wheels(model, 0.94, (1.35, -1.32))


def police_car(model, style="new"):
    car(model, paint("#e6e9ec", 0.6), style)
    width = 1.8 if style == "new" else 1.36
    model.box((0, 0.62, -0.2), (width + 0.012, 0.24, 2.0), POLICE_SHIRT.but(gloss=0.5))
    top = 1.5 if style == "new" else 1.68
    model.box((0, top, -0.3), (1.0, 0.05, 0.22), INK)
    for side, color in ((-1, "#ff5040"), (1, "#4a8cff")):
        model.box((side * 0.3, top + 0.07, -0.3), (0.38, 0.1, 0.2), paint(color, 0.5, glow=0.5), bevel=0.02)


CAR_SOLID = [((0, 0.6, 0), (1.8, 0.7, 4.4)), ((0, 1.2, -0.3), (1.5, 0.5, 2.3))]


def barrier(model, stripe=paint("#d8873c")):
    """Of concrete, to the hip."""
    model.slab([(-0.3, 0), (0.3, 0), (0.3, 0.16), (0.13, 0.42), (0.1, 0.95), (-0.1, 0.95), (-0.13, 0.42), (-0.3, 0.16)], 2.0, CONCRETE, bevel=0.02)
    for x in (-0.6, 0.6):
        model.box((x, 0.72, 0), (0.5, 0.14, 0.27), stripe)


def dumpster(model, color):
    model.slab([(-0.55, 0.16), (0.45, 0.16), (0.6, 1.1), (-0.6, 1.25)], 1.9, color, bevel=0.025, edge=color.shade(1.15))
    for x in (-0.6, 0, 0.6):
        model.box((x, 0.66, -0.59), (0.07, 0.9, 0.05), color.shade(1.1))
    for x in (-0.48, 0.48):
        with model.pen(at=(x, 1.22, -0.02), turned=turn(x=7)):
            model.box((0, 0, 0), (0.93, 0.05, 1.24), INK, bevel=0.015)
    for x in (-0.8, 0.8):
        for z in (-0.4, 0.36):
            model.lathe((x, 0.08, z), [(0.08, -0.03), (0.08, 0.03)], TYRE, sides=8, axis="x")


def container(model, color, length=6.0, height=2.55):
    """Steel, with ribs; its doors look towards -z."""
    width = 2.4
    model.box((0, height / 2, 0), (width - 0.1, height - 0.1, length - 0.1), color)
    for number in range(int(length / 0.32)):
        z = (number + 0.5) * 0.32 - length / 2
        for side in (-1, 1):
            model.box((side * (width / 2 - 0.035), height / 2, z), (0.05, height - 0.3, 0.16), color.shade(0.88))
    for y in (0.09, height - 0.09):
        for side in (-1, 1):
            model.box((side * (width / 2 - 0.05), y, 0), (0.12, 0.18, length), color.shade(0.75))
            model.box((0, y, side * (length / 2 - 0.05)), (width, 0.18, 0.12), color.shade(0.75))
    for x in (-1, 1):
        for z in (-1, 1):
            model.box((x * (width / 2 - 0.06), height / 2, z * (length / 2 - 0.06)), (0.14, height, 0.14), color.shade(0.75))
    for x in (-0.75, -0.25, 0.25, 0.75):
        model.lathe((x, 0.2, -length / 2 - 0.02), [(0.025, 0), (0.025, height - 0.4)], ZINC, sides=5)


def barrel(model, color):
    model.lathe((0, 0, 0), [(0.28, 0), (0.29, 0.3), (0.31, 0.31), (0.31, 0.34), (0.29, 0.35), (0.29, 0.6), (0.31, 0.61), (0.31, 0.64), (0.29, 0.65), (0.28, 0.9), (0.25, 0.9), (0.25, 0.87)], color, sides=12)


def hydrant(model):
    red = paint("#b8543c", 0.4)
    model.lathe((0, 0, 0), [(0.16, 0), (0.16, 0.05), (0.1, 0.07), (0.1, 0.5), (0.13, 0.52), (0.12, 0.62), (0.04, 0.7)], red, sides=10)
    model.lathe((0, 0.4, 0), [(0.05, -0.17), (0.05, 0.17)], red, sides=8, axis="x")


def mail_box(model, color):
    model.slab([(-0.25, 0.3), (0.25, 0.3), (0.25, 1.1), (0.15, 1.27), (-0.15, 1.27), (-0.25, 1.1)], 0.5, color, bevel=0.02)
    model.box((0, 1.02, -0.26), (0.34, 0.05, 0.03), INK)
    for x in (-0.2, 0.2):
        model.box((x, 0.15, 0), (0.05, 0.3, 0.4), color.shade(0.7))


def bollard(model, color=IRON):
    model.lathe((0, 0, 0), [(0.13, 0), (0.13, 0.08), (0.08, 0.14), (0.08, 0.66), (0.11, 0.7), (0.11, 0.76), (0.04, 0.84)], color, sides=8)


def railing(model, length, color=IRON, height=1.05, gap=0.16):
    """Along x, with a bar every few hand's breadths."""
    model.box((0, height - 0.03, 0), (length, 0.06, 0.08), color)
    model.box((0, 0.14, 0), (length, 0.04, 0.04), color)
    posts = max(int(length / 2 + 0.5), 1)
    for number in range(posts + 1):
        model.box((number * length / posts - length / 2, height / 2, 0), (0.07, height, 0.07), color)
    for number in range(int(length / gap)):
        model.box(((number + 0.5) * gap - length / 2, height / 2, 0), (0.022, height - 0.2, 0.022), color)


def air_conditioner(model):
    model.box((0, 0.45, 0), (0.95, 0.72, 0.4), ZINC, bevel=0.02)
    model.lathe((0.14, 0.45, -0.2), [(0.28, 0), (0.28, -0.02), (0.06, -0.03)], [INK, DARK_EDGE], sides=14, axis="z")
    for x in (-0.4, 0.4):
        model.box((x, 0.05, 0), (0.06, 0.1, 0.4), INK)


def bench(model, wood, iron=IRON):
    for number in range(4):
        model.box((0, 0.44, -0.19 + number * 0.12), (1.8, 0.035, 0.095), wood)
    for number in range(3):
        model.box((0, 0.6 + number * 0.13, 0.25 + number * 0.025), (1.8, 0.09, 0.03), wood)
    for x in (-0.75, 0.75):
        model.slab([(-0.22, 0), (-0.16, 0), (-0.14, 0.4), (0.2, 0.4), (0.22, 0), (0.28, 0), (0.36, 0.94), (0.31, 0.94), (0.22, 0.47), (-0.2, 0.45)], 0.05, iron, at=x)


def awning(model, width, color, depth=1.3, drop=0.55):
    """Over a shop's window; its pen is at its upper edge on the wall."""
    count = max(int(width / 0.36), 2)
    wide = width / count
    for number in range(count):
        x = (number + 0.5) * wide - width / 2
        cloth = color if number % 2 else paint("#efe8d8")
        left, right = x - wide / 2, x + wide / 2
        points = [(left, 0, 0), (right, 0, 0), (right, -drop, -depth), (left, -drop, -depth)]
        model.surface(points, [(3, 2, 1, 0), (0, 1, 2, 3)], cloth, 1, closed=False)
        model.box((x, -drop - 0.08, -depth), (wide, 0.17, 0.02), cloth)


def house(model, width, height, wall, trim, seed=0, floors=3, is_lit=0.0, depth=6.0, roof="flat", is_near=True):
    """A neighbour that nobody enters: its front stands at the pen, with a shop or doors below its windows."""
    draw = np.random.default_rng(seed)
    model.box((0, height / 2, depth / 2), (width, height, depth), wall)
    story = height / floors
    model.box((0, 0.35, -0.04), (width + 0.04, 0.7, 0.1), trim.shade(0.8))
    for y, out in ((story, 0.14), (height - 0.25, 0.28), (height, 0.4)):
        model.box((0, y, depth / 2 - out / 2), (width + out, 0.2, depth + out), trim)
    for side in (-1, 1):
        model.box((side * (width / 2 - 0.2), height / 2, -0.05), (0.4, height, 0.12), trim)
    columns = max(int((width - 0.8) / 1.9), 1)
    gap = (width - 0.8) / columns
    for floor in range(floors):
        low = floor * story
        for column in range(columns):
            x = (column + 0.5) * gap - width / 2 + 0.4
            if floor == 0:
                wide, tall, base = gap * 0.74, story * 0.64, 0.12 if column == int(seed) % columns else 0.75
            else:
                wide, tall, base = gap * 0.5, story * 0.52, story * 0.24
            glass = LIT_WINDOW if draw.uniform() < is_lit else GLASS.shade(draw.uniform(0.8, 1.3))
            model.box((x, low + base + tall / 2, -0.02), (wide + 0.2, tall + 0.2, 0.1), trim)
            model.box((x, low + base + tall / 2, -0.05), (wide, tall, 0.07), glass)
            if not is_near:
                continue
            model.box((x, low + base + tall / 2, -0.07), (0.05, tall, 0.06), trim)
            if floor:
                model.box((x, low + base - 0.1, -0.12), (wide + 0.34, 0.09, 0.24), trim)
                model.box((x, low + base + tall * 0.6, -0.07), (wide, 0.05, 0.06), trim)
    if roof == "gable":
        model.slab([(-0.3, height), (depth + 0.3, height), (depth / 2, height + 1.8)], width + 0.3, trim.shade(0.6), bevel=0.04)
    else:
        model.box((draw.uniform(-0.25, 0.25) * width, height + 0.7, depth * 0.6), (1.6, 1.4, 1.6), trim.shade(0.85))


def markings(model, places, width=0.14):
    """Lines on a road: (x, z, length, turned)."""
    for x, z, length, turned in places:
        with model.pen(at=(x, 0.008, z), turned=turn(y=turned)):
            model.surface([(-width / 2, 0, -length / 2), (-width / 2, 0, length / 2), (width / 2, 0, length / 2), (width / 2, 0, -length / 2)], [(0, 1, 2, 3)], MARKING, closed=False)


def hatching(model, width, depth, color=MARKING):
    """Slanting stripes within a frame, where nobody may park."""
    markings(model, [(side * width / 2, 0, depth, 0) for side in (-1, 1)] + [(0, side * depth / 2, width, 90) for side in (-1, 1)])
    for number in range(1, int((width + depth) / 0.8)):
        far = number * 0.8  # from the corner along both sides
        (x, z), (other_x, other_z) = (min(far, width), max(far - width, 0)), (max(far - depth, 0), min(far, depth))
        points = [(x - width / 2, 0.007, z - depth / 2), (other_x - width / 2, 0.007, other_z - depth / 2)]
        across = vec(0.05, 0, 0.05)
        one, other = vec(points[0]), vec(points[1])
        model.surface([one - across, other - across, other + across, one + across], [(0, 1, 2, 3)], color, closed=False)


def puddle(model, seed, size=1.4):
    """Mirrors what is around it."""
    _flat(model, seed, size, 0.005, paint("#3a3a44", 1.0))


def mended(model, width, depth, paint):
    """A piece of the ground that is newer than the rest."""
    model.surface([(x * width / 2, 0.004, z * depth / 2) for x, z in ((-1, -1), (-1, 1), (1, 1), (1, -1))], [(0, 1, 2, 3)], paint, closed=False)


def _flat(model, seed, size, height, paint):
    """A round thing without a shape of its own, made of strips."""
    draw = np.random.default_rng(seed)
    reach = size * draw.uniform(0.6, 1.1, 9)
    for number, (near, far) in enumerate(zip(reach, reach[1:])):
        z = (number - 4) / 4 * size * 0.7
        wide = lambda out, at: out * np.sqrt(max(1 - (at / size / 0.75) ** 2, 0.03))
        a, b = wide(near, z), wide(far, z + size * 0.175)
        corners = [(-a, height, z), (-b, height, z + size * 0.175), (b, height, z + size * 0.175), (a, height, z)]
        model.surface(corners, [(0, 1, 2, 3)], paint, closed=False)


def manhole(model):
    model.lathe((0, 0, 0), [(0.42, 0), (0.41, 0.012), (0.34, 0.014)], [IRON, IRON], sides=10)
    for x in (-0.16, 0, 0.16):
        model.box((x, 0.014, 0), (0.05, 0.008, 0.4), INK)


def rails(model, length):
    """For goods wagons, flush with the ground, along x."""
    for z in (-0.55, 0.55):
        model.box((0, 0.008, z), (length, 0.016, 0.2), paint("#6f6a64", 0.2))
        model.box((0, 0.012, z), (length, 0.024, 0.06), STEEL_EDGE)


def kerb(model, length):
    """Along x."""
    for number in range(max(int(length / 2), 1)):
        wide = length / max(int(length / 2), 1)
        model.box(((number + 0.5) * wide - length / 2, 0.05, 0), (wide - 0.015, 0.1, 0.22), KERB)


def crane(model, color=paint("#b8823f")):
    """Of the harbour, far off: legs, a cabin and a long arm."""
    for x in (-2.4, 2.4):
        for z in (-2, 2):
            model.tube([(x, 0, z), (x * 0.5, 9, z * 0.5)], [0.28, 0.22], color.shade(0.8), sides=4)
        model.box((x * 0.75, 4.5, 0), (0.24, 0.24, 3.2), color.shade(0.8))
    model.box((0, 10, 0), (3.4, 2.2, 3.6), color, bevel=0.06)
    model.box((0, 10.2, -1.83), (2.4, 1.0, 0.06), GLASS)
    model.tube([(0, 10.6, -1.4), (0, 19, -11)], [0.45, 0.2], color, sides=4)
    model.tube([(0, 12, 1.2), (0, 15.5, 0.4), (0, 19, -11)], [0.08, 0.08, 0.04], INK, sides=4)
    model.tube([(0, 19, -11), (0, 9, -11)], [0.04, 0.04], INK, sides=4)
    model.box((0, 8.7, -11), (0.8, 0.8, 0.8), INK)


def ship(model, hull=paint("#8f4a3d"), house_paint=paint("#ebe6da")):
    """A steamer at anchor, its bow ahead."""
    sections = [(-17, 2.4, 3.4), (-13, 4.0, 3.0), (8, 4.2, 3.0), (15, 2.2, 3.8), (19, 0.15, 4.6)]
    rings = [vec([(-w * 0.7, 0, z), (w * 0.7, 0, z), (w, top * 0.6, z), (w, top, z), (-w, top, z), (-w, top * 0.6, z)]) for z, w, top in sections]
    model.loft(rings, lambda band, column: paint("#d9d2c2") if column == 3 else (INK if column in (2, 4) else hull), 1)
    model.box((0, 4.6, -6), (5.6, 3.2, 9), house_paint, bevel=0.1)
    model.box((0, 7.2, -4.5), (4.4, 2, 5), house_paint, bevel=0.1)
    model.box((0, 7.4, -1.96), (3.8, 0.8, 0.06), GLASS)
    for z in (-8, -4.6):
        model.lathe((0, 7.8, z), [(0.9, 0), (0.85, 3.6), (0.95, 3.6), (0.95, 4.3)], [hull, INK, INK], sides=12)
    for z in (6, 12):
        model.tube([(0, 3, z), (0, 12, z)], [0.16, 0.08], WALNUT, sides=6)
        model.tube([(0, 4.5, z), (2.6, 9.5, z + 2)], [0.09, 0.06], WALNUT, sides=5)
    for row, y in enumerate((4.2, 5.4)):
        for z in np.arange(-9.6, -2, 1.2):
            for side in (-1, 1):
                model.box((side * 2.81, y, z), (0.04, 0.45, 0.5), GLASS)
