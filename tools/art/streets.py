"""Outdoor props: trees, street lamps, neighbouring houses. The functions draw at the pen: origin at the centre on the
ground, front towards -z. Those that give light return their lamps. Vehicles and ships are in vehicles.py."""
import numpy as np

import shopfronts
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

LAMP_COLOR = vec(1.0, 0.78, 0.5)


def street_lamp(model, style="old", is_lit=False, strength=42.0, has_wall=False):
    """`old` is an iron post with a lantern, `new` a thin arm over the road towards -z. has_wall moves the light down
    and forward, because it would burn a white spot into a wall behind it."""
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
    return [((0, 3.6, -2.8) if has_wall else place, LAMP_COLOR * strength, 0.2)] if is_lit else []


LEAVES = "Materials/Ground/Leaves"  # a light texture, so colours drawn with it are brightened
# The leaf clusters of a tree's crown: (height, distance from the trunk, size, brightness).
CROWN = ((0.65, 0.66, 0.86, 0.84), (0.69, 0.68, 0.82, 0.92), (0.64, 0.66, 0.86, 0.87), (0.7, 0.64, 0.82, 0.96), (0.86, 0.14, 0.98, 1.08))
# Rings of vertices of a leaf cluster: (radius, height) from its centre.
CLUSTER = ((0.3, -0.8), (0.86, -0.42), (0.96, 0.1), (0.68, 0.62), (0.2, 0.84))
CLUSTER_LEAVES = 18
# A leaf on a cluster: half its width and length, and how far its tip stands out.
LEAF_SIZE, LIFTED_TIP = (0.27, 0.42), 0.12
UNDERSIDE = 0.66  # brightness of a cluster's lower end
# Rings of vertices of a hedge's cluster. They also set its colliders.
CLOUD = ((0, -0.74), (0.84, -0.46), (1.0, 0.12), (0.72, 0.68), (0, 0.92))
CLOUD_SIDES = 6


def cloud(model, draw, at, size, color):
    """A bumpy ball of leaves for hedges. Flat-shaded, because the texture follows the faces. size: one number, or one per
    axis."""
    step, first = np.pi / CLOUD_SIDES, draw.uniform(0, 6)
    place = lambda turned, radius, height: vec(at) + vec(np.cos(turned) * radius, height, np.sin(turned) * radius) * size
    points, faces = [], []
    for number, (radius, height) in enumerate(CLOUD):
        for side in range(CLOUD_SIDES):
            bump = draw.uniform(0.9, 1.1) if radius else 1
            points.append(place(first + step * (2 * side + number % 2), radius * bump, height * bump))
            if 0 < number < len(CLOUD) - 1:
                row, after = number * CLOUD_SIDES, (side + 1) % CLOUD_SIDES
                between = after if number % 2 else side  # index on the adjacent rings
                faces.append((row - CLOUD_SIDES + between, row + after, row + CLOUD_SIDES + between, row + side))
    with model.pen(material=LEAVES):
        model.surface(points, faces, color.shade(1.3), 1)


def cluster(model, draw, at, size, color, others):
    """A part of a tree's crown: leaves that overlap like scales, brighter towards the top. others: (position, size) of the
    clusters that hide some of them."""
    light = lambda height: color.shade(UNDERSIDE + (1.12 - UNDERSIDE) * np.clip(height * 0.5 + 0.5, 0, 1))
    with model.pen(at=at, turned=turn(y=draw.uniform(0, 360)) * size):
        model.lathe((0, 0, 0), CLUSTER, [light(height) for _, height in CLUSTER[1:]], sides=7, smooth=80)
    for number in range(CLUSTER_LEAVES):  # evenly, on a spiral
        height, angle = 0.86 - 1.5 * (number + 0.5) / CLUSTER_LEAVES, number * 2.4 + draw.uniform(-0.25, 0.25)
        radius = np.sqrt(1 - height * height)
        out = vec(np.cos(angle) * radius, height, np.sin(angle) * radius)
        if any(np.linalg.norm(out * size + at - place) < 0.95 * other for place, other in others):
            continue
        across = unit(np.cross(out, (0, 1, 0)))
        down, lean = np.cross(out, across), draw.uniform(-0.6, 0.6)
        across, down = across * np.cos(lean) + down * np.sin(lean), down * np.cos(lean) - across * np.sin(lean)
        wide, long = vec(LEAF_SIZE) * draw.uniform(0.85, 1.25)
        leaf = vec([out * 0.9 - down * long, out * 0.98 + across * wide, out * (0.9 + LIFTED_TIP) + down * long, out * 0.98 - across * wide])
        model.surface(leaf * size + at, [(0, 1, 2, 3)], light(height).shade(draw.uniform(0.94, 1.14)), 1, closed=False)


def tree(model, seed, height=4.6, color=LEAF, has_grate=True):
    """A tree with a few leaf clusters, brighter towards the top."""
    draw = np.random.default_rng(seed)
    if has_grate:
        model.box((0, 0.01, 0), (1.3, 0.02, 1.3), IRON)
        model.box((0, 0.015, 0), (1.1, 0.02, 1.1), SOIL)
    lean = draw.uniform(-0.12, 0.12, 2)
    model.tube([(0, 0, 0), (lean[0], height * 0.3, lean[1]), (lean[0] * 2, height * 0.62, lean[1] * 2)], [0.14, 0.1, 0.07], BARK, sides=6, is_open=True)
    scale, first = height / 4.6, draw.uniform(0, 6)
    clusters = []
    for number, (up, reach, size, light) in enumerate(CROWN):
        angle, size = first + number * np.pi / 2, size * scale * draw.uniform(0.94, 1.08)
        place = vec(lean[0] * 2 + np.cos(angle) * reach * scale, height * up, lean[1] * 2 + np.sin(angle) * reach * scale)
        clusters.append((place, size, color.shade(light * draw.uniform(0.96, 1.04))))
    for place, size, paint in clusters:
        cluster(model, draw, place, size, paint, [other[:2] for other in clusters if other[0] is not place])


def palm(model, seed, height=5.5):
    draw = np.random.default_rng(seed)
    lean = draw.uniform(-0.5, 0.5, 2)
    path = [(lean[0] * t * t, height * t, lean[1] * t * t) for t in (0, 0.3, 0.65, 1)]
    model.tube(path, [0.2, 0.14, 0.12, 0.13], BARK.shade(1.2), sides=8)
    for number in range(11):
        droop, long = draw.uniform(0.5, 1.5), draw.uniform(1.7, 2.2)
        arc = [(0, 0, 0), (0, 0.45, long * 0.4), (0, 0.25 - droop * 0.25, long * 0.75), (0, -droop * 0.7, long)]
        with model.pen(at=path[-1], turned=turn(y=number * 360 / 11 + draw.uniform(-8, 8))):
            model.tube(arc, [(0.04, 0.02), (0.24, 0.015), (0.2, 0.015), (0.02, 0.01)], (LEAF, LIGHT_LEAF)[number % 2], sides=3)


def planter(model, seed, width=2.4, depth=0.9, height=0.55, wall=CONCRETE):
    """A hedge in a low wall: cover that players can see over."""
    draw = np.random.default_rng(seed)
    model.box((0, height / 2, 0), (width, height, depth), wall, bevel=0.03)
    model.box((0, height + 0.005, 0), (width - 0.16, 0.02, depth - 0.16), SOIL)
    count, rows = max(int((width - 0.2) / 0.36), 1), max(int((depth - 0.2) / 0.85), 1)
    deep = min((depth - 0.2) / rows, 0.9) / 2
    for number in range(count * rows):
        x = (number % count + 0.5) * (width - 0.2) / count - width / 2 + 0.1
        z = (number // count - (rows - 1) / 2) * (depth - 0.2) / rows + draw.uniform(-0.2, 0.2) * deep
        paint = (LEAF, LIGHT_LEAF.shade(0.86))[draw.integers(2)]
        _bush(model, draw, (x, height, z), (draw.uniform(0.24, 0.3), draw.uniform(0.32, 0.5), deep * draw.uniform(0.9, 1.12)), paint)


def _bush(model, draw, at, size, paint):
    """A bush like a tree's leaf clusters, slightly distorted, and dark at its base."""
    crooked = np.eye(3) + draw.uniform(-0.16, 0.16, (3, 3))
    with model.pen(at=at, turned=crooked @ np.diag(size), material=LEAVES):
        profile = [(0.84, -0.04), (1.04, 0.34), (0.86, 0.76), (0.34, 1.0)]
        model.lathe((0, 0, 0), profile, [paint.shade(0.94), paint.shade(1.2), paint.shade(1.44)], sides=7, smooth=20)


BLOSSOMS = tuple(paint(color, 0.1) for color in ("#f3e3c0", "#e8b45c", "#d9a3b4"))


def flower_basket(model, seed):
    """A basket of flowers that hangs on a lamp post or an arm above the pen."""
    draw = np.random.default_rng(seed)
    model.lathe((0, 0, 0), [(0.08, -0.28), (0.17, -0.12), (0.3, -0.04), (0.22, 0.16)], [SOIL, LEAF.shade(0.8), LEAF], sides=7)
    for number in range(16):
        high = 0.8 - number * 0.09
        out = vec(np.cos(number * 2.4) * np.sqrt(1 - high * high), high, np.sin(number * 2.4) * np.sqrt(1 - high * high))
        size = draw.uniform(0.07, 0.1)
        with model.pen(at=out * (0.3, 0.2, 0.3), turned=turn(y=np.degrees(np.arctan2(-out[0], -out[2]))) @ turn(x=40 * high)):
            model.flat([(0, -size), (-size, -size * 0.1), (-size * 0.6, size), (size * 0.6, size), (size, -size * 0.1)], BLOSSOMS[(number + seed) % 3])


def _flower_box(model, width, number):
    """Flowers on a window sill."""
    model.box((0, 0.02, 0), (width, 0.16, 0.18), BARK.shade(0.8))
    tops = [(x * width / 2, 0.2 + 0.09 * (place % 2)) for place, x in enumerate(np.linspace(-1, 1, 7))]
    model.flat([(-width / 2, 0.06), *tops, (width / 2, 0.06)], LEAF, -0.1)
    for place in range(4):
        x, y, size = (place - 1.5) * width * 0.26, 0.14 + 0.08 * (place % 2), 0.075
        model.flat([(x - size, y), (x, y + size), (x + size, y), (x, y - size)], BLOSSOMS[number % 3], -0.105)


def ivy(model, seed, width, height):
    """Ivy on a wall: a few vines of different heights, with leaves that cover each other."""
    draw = np.random.default_rng(seed)
    half = width * 0.15
    for x, share in zip(np.linspace(-0.38, 0.38, 5) * width, draw.permutation((1.0, 0.55, 0.84, 0.4, 0.68))):
        high, lean = height * share, draw.uniform(-0.12, 0.12)
        middle = lambda up: x + lean * up
        edge = [(middle(up * high) + side * half * wide, up * high) for side, rows in ((-1, ((0, 1.3), (0.5, 1.0), (0.86, 0.7))), (1, ((0.97, 0.6), (0.6, 1.0), (0, 1.3)))) for up, wide in rows]
        model.flat(edge, LEAF.shade(0.7), -0.015)
        count = int(high * 10)
        for number in range(count):
            up = high * (number + 0.7) / count
            size, out = draw.uniform(0.13, 0.2), -0.03 - 0.0015 * (number % 30)
            with model.pen(at=(middle(up) + draw.uniform(-1.2, 1.2) * half, up, out), turned=turn(x=-14, z=draw.uniform(-35, 35))):
                model.flat([(0, -size * 1.2), (-size, size * 0.2), (-size * 0.4, size * 0.8), (size * 0.4, size * 0.8), (size, size * 0.2)], LEAF.shade(draw.uniform(0.85, 1.25)))


# Outlines of washing below its line: a shirt, trousers, a towel and a sheet.
WASHING = (
    ((-0.2, 0), (-0.46, -0.3), (-0.34, -0.4), (-0.22, -0.28), (-0.22, -0.72), (0.22, -0.72), (0.22, -0.28), (0.34, -0.4), (0.46, -0.3), (0.2, 0)),
    ((-0.2, 0), (-0.24, -0.9), (-0.05, -0.9), (0, -0.3), (0.05, -0.9), (0.24, -0.9), (0.2, 0)),
    ((-0.22, 0), (-0.22, -0.6), (0.22, -0.6), (0.22, 0)),
    ((-0.6, 0), (-0.58, -0.95), (0.62, -0.9), (0.6, 0)),
)


def washing(model, begin, end, seed, cloths, sag=0.35):
    """A washing line between two points, relative to the pen."""
    draw = np.random.default_rng(seed)
    begin, end = vec(begin), vec(end)
    place = lambda share: begin + (end - begin) * share - vec(0, sag * 4 * share * (1 - share), 0)
    model.tube([place(share) for share in np.linspace(0, 1, 7)], [0.014] * 7, MARKING, sides=3, is_open=True)
    along = end - begin
    turned, length = np.degrees(np.arctan2(-along[2], along[0])), np.linalg.norm(along)
    far = draw.uniform(1.2, 1.8)
    while far < length - 1.2:
        piece = int(draw.integers(len(WASHING)))
        half = max(x for x, _ in WASHING[piece])
        cloth = cloths[int(draw.integers(len(cloths)))]
        with model.pen(at=place((far + half) / length), turned=turn(y=turned) @ turn(x=draw.uniform(-9, 9))):
            for side in (0, 180):
                with model.pen(turned=turn(y=side)):
                    model.flat([(x if side else -x, y) for x, y in WASHING[piece]], cloth, -0.004)
        far += 2 * half + draw.uniform(0.12, 0.5)


def on_sides(model, out, outline, paint):
    """Draws a flat shape (z, y) on both sides of an object, at the distance `out` from its centre."""
    for side in (-1, 1):
        with model.pen(at=(side * out, 0, 0), turned=turn(y=-90 * side)):
            model.flat([(side * z, y) for z, y in outline], paint)


def clear_pane(model, width, height):
    """A transparent pane centred on the pen. A single face serves both sides."""
    with model.pen(material="Materials/Glass"):
        model.pane((0, 0, 0), (width, height), paint("#ffffff"))


def square(low, high, bottom, top):
    return [(low, bottom), (low, top), (high, top), (high, bottom)]


def barrier(model, stripe=MARKING):
    """A concrete barrier, waist-high."""
    model.slab([(-0.3, 0), (0.3, 0), (0.3, 0.16), (0.13, 0.42), (0.1, 0.95), (-0.1, 0.95), (-0.13, 0.42), (-0.3, 0.16)], 2.0, CONCRETE, bevel=0.02)
    for x in (-0.6, 0.6):
        model.box((x, 0.72, 0), (0.5, 0.14, 0.27), stripe)


def closed_kerb(level, edge, z, crossing, color):
    """Closes the far pavement of a street along x, from -edge to edge: a railing, and barriers at the zebra crossing."""
    for begin, end in ((-edge, crossing - 2), (crossing + 2, edge)):
        with level.pens("Horizon", ((begin + end) / 2, 0, z), texels=6) as (model,):
            railing(model, end - begin, color, gap=0.4)
    for x in (crossing - 1, crossing + 1):
        level.put("Horizon", barrier, (x, 0, z), shield=0.95, surface="Concrete", texels=6)


def dumpster(model, color):
    model.slab([(-0.55, 0.16), (0.45, 0.16), (0.6, 1.1), (-0.6, 1.25)], 1.9, color, bevel=0.025, edge=color.shade(1.15))
    for x in (-0.6, 0, 0.6):
        model.box((x, 0.66, -0.59), (0.07, 0.9, 0.05), color.shade(1.1))
    for x in (-0.48, 0.48):
        with model.pen(at=(x, 1.22, -0.02), turned=turn(x=7)):
            model.box((0, 0, 0), (0.93, 0.05, 1.24), INK, bevel=0.015)
    for x in (-0.8, 0.8):
        for z in (-0.4, 0.36):
            model.box((x, 0.08, z), (0.06, 0.16, 0.14), TYRE)


def container(model, color, length=6.0, height=2.55):
    """A shipping container with ribs; its doors face -z."""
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
        model.pane((x * 1.04, 1.1, -length / 2 - 0.05), (0.2, 0.08), ZINC)
    for side in (-1, 1):
        for y, tall in ((0.72, 0.86), (1.82, 0.86)):
            model.pane((side * 0.54, y, -length / 2 + 0.04), (0.74, tall), color.shade(0.86))
    # Logo on the sides, and panels on the closed end
    for number in range(3):
        left, low, high = -length * 0.36 + number * 0.42, height * 0.54, height * 0.8
        on_sides(model, width / 2 - 0.004, [(left, low), (left + 0.2, high), (left + 0.44, high), (left + 0.24, low)], (MARKING, color.shade(1.5), MARKING)[number])
    with model.pen(at=(0, 0, length / 2 - 0.04), turned=turn(y=180)):
        for x in (-0.78, -0.26, 0.26, 0.78):
            model.pane((x, height / 2, 0), (0.3, height - 0.5), color.shade(0.88))


def barrel(model, color):
    model.lathe((0, 0, 0), [(0.28, 0), (0.285, 0.29), (0.315, 0.32), (0.285, 0.35), (0.285, 0.59), (0.315, 0.62), (0.285, 0.65), (0.28, 0.9), (0.25, 0.9), (0.25, 0.87)], color, sides=10)


def hydrant(model):
    iron = paint("#8fa39a", 0.4)  # not red, because it would look like a hiding heister
    model.lathe((0, 0, 0), [(0.16, 0), (0.16, 0.05), (0.1, 0.07), (0.1, 0.5), (0.13, 0.52), (0.12, 0.62), (0.04, 0.7)], iron, sides=10)
    model.lathe((0, 0.4, 0), [(0.05, -0.17), (0.05, 0.17)], iron, sides=8, axis="x")


def mail_box(model, color):
    model.slab([(-0.25, 0.3), (0.25, 0.3), (0.25, 1.1), (0.15, 1.27), (-0.15, 1.27), (-0.25, 1.1)], 0.5, color, bevel=0.02)
    model.box((0, 1.02, -0.26), (0.34, 0.05, 0.03), INK)
    for x in (-0.2, 0.2):
        model.box((x, 0.15, 0), (0.05, 0.3, 0.4), color.shade(0.7))


def drainpipe(model, height):
    """A pipe down a wall, from the cornice to the plinth."""
    model.lathe((0, 0.7, -0.13), [(0.05, 0), (0.05, height - 1.6)], IRON, sides=6)
    for y in (1.6, height / 2, height - 1.4):
        model.box((0, y, -0.09), (0.16, 0.06, 0.14), IRON)


def bollard(model, color=IRON):
    model.lathe((0, 0, 0), [(0.13, 0), (0.13, 0.08), (0.08, 0.14), (0.08, 0.66), (0.11, 0.7), (0.11, 0.76), (0.04, 0.84)], color, sides=8)


def railing(model, length, color=IRON, height=1.05, gap=0.16):
    """A railing along x."""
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


def house(model, width, height, wall, trim, seed=0, floors=3, is_lit=0.0, depth=6.0, roof="flat", is_near=True, colors=(), lit=LIT_WINDOW, glass=GLASS, windowed_sides=(), shops=(), light=0.5, has_flowers=False):
    """An inaccessible neighbouring house. Its front is at the pen; near ones have one of `shops` below the windows.
    `colors` are used for shutters and awnings. `windowed_sides`: -1 and 1 give these sides a front, too, for corners.
    light: strength of the lamps in the shops."""
    draw = np.random.default_rng(seed)
    story = height / floors
    shop = shops[seed % len(shops)] if is_near else None
    if shop:  # leave space for the shop windows
        west, east = (shopfronts.DEEP if side in windowed_sides else 0 for side in (-1, 1))
        model.box(((west - east) / 2, story / 2, (depth + shopfronts.DEEP) / 2), (width - west - east, story, depth - shopfronts.DEEP), wall)
        model.box((0, (story + height) / 2, depth / 2), (width, height - story, depth), wall)
    else:
        model.box((0, height / 2, depth / 2), (width, height, depth), wall)
    for y, out in ((story, 0.14), (height - 0.25, 0.28), (height, 0.4)):
        model.box((0, y, depth / 2 - out / 2 + 0.05), (width + out, 0.2, depth + out + 0.1), trim)
    shutter, awning = (colors[seed % len(colors)], colors[(seed + 1) % len(colors)]) if colors else (None, None)

    def front(width):
        if not shop:
            model.box((0, 0.35, 0), (width + 0.04, 0.7, 0.1), trim.shade(0.8))  # plinth behind the doors
        for side in (-1, 1):
            model.box((side * (width / 2 - 0.2), height / 2, -0.05), (0.4, height, 0.12), trim)
        columns = max(int((width - 0.8) / 1.9), 1)
        gap = (width - 0.8) / columns
        for floor in range(1 if shop else 0, floors):
            low = floor * story
            for column in range(columns):
                x = (column + 0.5) * gap - width / 2 + 0.4
                if floor == 0:
                    wide, tall, base = gap * 0.74, story * 0.64, 0.12 if column == int(seed) % columns else 0.75
                else:
                    wide, tall, base = gap * 0.5, story * 0.52, story * 0.24
                y = low + base + tall / 2
                pane = lit.shade(draw.uniform(0.8, 1.0)) if draw.uniform() < is_lit else glass.shade(draw.uniform(0.8, 1.3))
                model.box((x, y, -0.02), (wide + 0.2, tall + 0.2, 0.1), trim)
                model.pane((x, y, -0.08), (wide, tall), pane)
                if not is_near:
                    continue
                model.pane((x, y, -0.11), (0.05, tall), trim)
                model.box((x, low + base - 0.1, -0.12), (wide + 0.34, 0.09, 0.24), trim)
                model.pane((x, y + tall * 0.1, -0.1), (wide, 0.05), trim)
                if has_flowers and (column * 5 + floor * 3 + seed) % 3 == 0:
                    with model.pen(at=(x, low + base, -0.24)):
                        _flower_box(model, wide + 0.2, column + seed)
                if shutter and seed % 3:
                    for side in (-1, 1):
                        model.pane((x + side * (wide * 0.75 + 0.12), y, -0.03), (wide * 0.46, tall + 0.1), shutter)
        if not shop:
            return []
        return shopfronts.ground_floor(model, draw, width, story, shop, wall, trim, awning if seed % 2 else None, light)

    lamps = front(width)
    for side in windowed_sides:
        at, spin = vec(side * width / 2, 0, depth / 2), turn(y=-90 * side)
        with model.pen(at=at, turned=spin):
            lamps += [(tuple(at + spin @ vec(place)), color, size) for place, color, size in front(depth)]
    if roof == "gable":
        model.slab([(-0.3, height), (depth + 0.3, height), (depth / 2, height + 1.8)], width + 0.3, trim.shade(0.6), bevel=0.04)
    else:
        model.box((draw.uniform(-0.25, 0.25) * width, height + 0.7, depth * 0.6), (1.6, 1.4, 1.6), trim.shade(0.85))
    return lamps


# Outlines of the clouds, as overlapping ellipses: (centre along the width, half width, height).
HEAPS = (
    ((-0.66, 0.34, 0.35), (-0.24, 0.36, 0.72), (0.2, 0.4, 1.0), (0.66, 0.34, 0.42)),
    ((-0.56, 0.44, 0.56), (-0.04, 0.42, 1.0), (0.42, 0.34, 0.62), (0.76, 0.24, 0.28)),
    ((-0.7, 0.3, 0.3), (-0.3, 0.38, 0.66), (0.12, 0.3, 0.44), (0.54, 0.46, 0.86)),
)
CLOUDS_AWAY = 225.0  # metres from the centre


def clouds(level, top, foot, places):
    """Adds flat clouds at the horizon. places: (yaw, height, width)."""
    for number, (yaw, high, wide) in enumerate(places):
        way = turn(y=yaw) @ vec(0, 0, CLOUDS_AWAY)
        heaps, tall = HEAPS[number % len(HEAPS)], wide * 0.2
        with level.pens("Horizon", way + (0, high, 0), yaw) as models:
            for model in models:
                along = np.linspace(-1, 1, 25)
                heights = np.max([up * np.sqrt(np.maximum(1 - ((along - x) / reach) ** 2, 0)) for x, reach, up in heaps], 0) * tall
                outline = list(zip(along * wide / 2, heights))
                for (left, one), (right, other) in zip(outline, outline[1:]):
                    model.flat([(left, 0), (left, one * 0.45), (right, other * 0.45), (right, 0)], foot)
                    model.flat([(left, one * 0.45), (left, one), (right, other), (right, other * 0.45)], top)


def markings(model, places, width=0.14):
    """Lines on a road: (x, z, length, yaw)."""
    for x, z, length, turned in places:
        with model.pen(at=(x, 0.008, z), turned=turn(y=turned)):
            model.surface([(-width / 2, 0, -length / 2), (-width / 2, 0, length / 2), (width / 2, 0, length / 2), (width / 2, 0, -length / 2)], [(0, 1, 2, 3)], MARKING, closed=False)


def hatching(model, width, depth, color=MARKING):
    """A frame with diagonal stripes: no parking."""
    markings(model, [(side * width / 2, 0, depth, 0) for side in (-1, 1)] + [(0, side * depth / 2, width, 90) for side in (-1, 1)])
    for number in range(1, int((width + depth) / 0.8)):
        far = number * 0.8  # distance from the corner along both sides
        (x, z), (other_x, other_z) = (min(far, width), max(far - width, 0)), (max(far - depth, 0), min(far, depth))
        points = [(x - width / 2, 0.008, z - depth / 2), (other_x - width / 2, 0.008, other_z - depth / 2)]
        across = vec(0.05, 0, 0.05)
        one, other = vec(points[0]), vec(points[1])
        model.surface([one - across, other - across, other + across, one + across], [(0, 1, 2, 3)], color, closed=False)


def painted(model, outline, color=MARKING, height=0.008):
    """A flat shape (x, z) on the ground."""
    with model.pen(at=(0, height, 0), turned=turn(x=90)):
        model.flat(outline, color)


def arrow(model):
    """An arrow on a road, 3 m long, pointing forward."""
    painted(model, [(-0.09, -1.5), (-0.09, 0.4), (-0.4, 0.4), (0, 1.5), (0.4, 0.4), (0.09, 0.4), (0.09, -1.5)])


def zebra(model, width, length):
    """A zebra crossing over a road along x."""
    count = int(width / 0.9)
    for number in range(count):
        x = (number + 0.5) * width / count - width / 2
        painted(model, [(x - 0.23, -length / 2), (x - 0.23, length / 2), (x + 0.23, length / 2), (x + 0.23, -length / 2)])


def festoon(model, begin, end, light, sag=0.9, gap=1.15, thick=0.02):
    """Light bulbs on a cable between two points, relative to the pen."""
    begin, end = vec(begin), vec(end)
    count = max(int(np.linalg.norm(end - begin) / gap), 3)
    place = lambda share: begin + (end - begin) * share - vec(0, sag * 4 * share * (1 - share), 0)
    model.tube([place(share) for share in np.linspace(0, 1, 8)], [thick] * 8, INK, sides=3, is_open=True)
    size = 0.1
    for number in range(1, count):
        middle = place(number / count) - vec(0, 0.11, 0)
        ring = [middle + vec(np.cos(a), 0, np.sin(a)) * size for a in np.arange(4) * np.pi / 2]
        points = [*ring, middle + (0, size, 0), middle - (0, size * 1.4, 0)]
        model.surface(points, [(4, side, 5, (side + 1) % 4) for side in range(4)], light, 80)
    return [(place(share) - vec(0, 0.4, 0), LAMP_COLOR * 2.6, 0.4) for share in (0.2, 0.45, 0.7)]


def stain(model, seed, size, color, corners=8):
    """A stain of oil or water."""
    draw = np.random.default_rng(seed)
    shift, deep = draw.uniform(0, 6, 2), draw.uniform(0.5, 0.75)
    reach = lambda angle: size * (1 + 0.18 * np.sin(2 * angle + shift[0]) + 0.1 * np.sin(3 * angle + shift[1]))
    angles = np.arange(corners) * 2 * np.pi / corners
    painted(model, [(np.cos(a) * reach(a), np.sin(a) * reach(a) * deep) for a in angles], color, 0.006)


def puddle(model, seed, size=1.4):
    """A reflecting puddle."""
    stain(model, seed, size, paint("#4f4d5c", 0.82), 16)


def rectangle(model, low, high, color, height=0.004):
    """A rectangle on the ground, between two corners (x, z)."""
    (west, south), (east, north) = low, high
    painted(model, [(west, south), (west, north), (east, north), (east, south)], color, height)


# Stencilled digits: strokes as arguments of markings(), from top to bottom, and the strokes of each digit.
STROKES = ((0, 0.45, 0.5, 90), (-0.2, 0.23, 0.4, 0), (0.2, 0.23, 0.4, 0), (0, 0, 0.5, 90), (-0.2, -0.23, 0.4, 0), (0.2, -0.23, 0.4, 0), (0, -0.45, 0.5, 90))
DIGITS = ((0, 1, 2, 4, 5, 6), (2, 5), (0, 2, 3, 4, 6), (0, 2, 3, 5, 6), (1, 2, 3, 5), (0, 1, 3, 5, 6), (0, 1, 3, 4, 5, 6), (0, 2, 5), range(7), (0, 1, 2, 3, 5, 6))


def stall_number(model, number):
    """The number of a parking space, 1 m high, readable when looking along z."""
    digits = [int(digit) for digit in str(number)]
    for place, digit in enumerate(digits):
        x = (place - (len(digits) - 1) / 2) * 0.66
        markings(model, [(x + stroke[0], *stroke[1:]) for stroke in (STROKES[part] for part in DIGITS[digit])], 0.1)


def tyre_marks(model, radius, angle, color):
    """Skid marks of a car that drove around the pen too fast, starting on the pen's x axis."""
    for out in (radius - 0.75, radius + 0.75):
        turns = np.radians(np.linspace(0, angle, 6))
        near, far = ([(np.cos(a) * reach, np.sin(a) * reach) for a in turns] for reach in (out - 0.1, out + 0.1))
        for number in range(5):
            painted(model, [near[number], near[number + 1], far[number + 1], far[number]], color, 0.006)


def manhole(model):
    model.lathe((0, 0, 0), [(0.42, 0), (0.41, 0.012), (0.34, 0.014)], [IRON, IRON], sides=10)
    for x in (-0.16, 0, 0.16):
        model.box((x, 0.014, 0), (0.05, 0.008, 0.4), INK)


def rails(model, length):
    """Railway tracks along x, flush with the ground."""
    for z in (-0.55, 0.55):
        model.box((0, 0.008, z), (length, 0.016, 0.2), paint("#6f6a64", 0.2))
        model.box((0, 0.012, z), (length, 0.024, 0.06), STEEL_EDGE)


def kerb(model, length):
    """A kerb along x."""
    for number in range(max(int(length / 2), 1)):
        wide = length / max(int(length / 2), 1)
        model.box(((number + 0.5) * wide - length / 2, 0.05, 0), (wide - 0.015, 0.1, 0.22), KERB)


def balcony(model, width=2.4):
    """An iron balcony with a ladder that ends above head height."""
    model.box((0, 0.04, -0.5), (width, 0.08, 1.0), IRON)
    with model.pen(at=(0, 0.06, -0.96)):
        railing(model, width, gap=0.3)
    for side in (-1, 1):
        model.box((side * width / 2, 1.0, -0.5), (0.05, 0.05, 1.0), IRON)
        model.tube([(side * (width / 2 - 0.2), 0, -0.9), (side * (width / 2 - 0.2), -0.7, 0)], [0.03, 0.03], IRON, sides=4)
        model.box((width * 0.3 + side * 0.2, -0.8, -0.9), (0.04, 1.7, 0.04), IRON)
    for number in range(5):
        model.box((width * 0.3, -1.5 + number * 0.33, -0.9), (0.4, 0.03, 0.03), IRON)


def canopy(model, width, cloth, trim=IRON):
    """A canopy over a back door, on two brackets. The pen is on the wall, at its height."""
    model.slab([(0.0, 0.1), (-1.5, -0.12), (-1.5, -0.22), (0.0, -0.04)], width, cloth, bevel=0.02)
    model.box((0, -0.17, -1.52), (width + 0.06, 0.16, 0.05), trim)
    for side in (-1, 1):
        x = side * (width / 2 - 0.15)
        model.tube([(x, -0.95, -0.03), (x, -0.22, -1.25)], [0.035, 0.035], trim, sides=4)


def banner(model, width, height, cloth, mark):
    """A cloth banner with a rising sun. Its rod is at the pen."""
    model.box((0, 0, -0.22), (width + 0.3, 0.06, 0.06), mark)
    model.box((0, -height / 2, -0.22), (width, height, 0.03), cloth)
    model.flat([(-width / 2, -height), (width / 2, -height), (0, -height - width * 0.45)], cloth, -0.23)
    for x in (-1, 1):
        model.pane((x * (width / 2 - 0.07), -height / 2, -0.24), (0.05, height - 0.1), mark)
    middle = -height * 0.62
    model.flat([(np.cos(a) * width * 0.2, middle + np.sin(a) * width * 0.2) for a in np.linspace(0, np.pi, 8)], mark, -0.24)
    for angle in np.linspace(0.12, np.pi - 0.12, 7):
        way, side = vec(np.cos(angle), np.sin(angle)), vec(-np.sin(angle), np.cos(angle))
        ray = [way * near * width + side * wide * width * sign for near, wide, sign in ((0.25, 0.012, -1), (0.42, 0.03, -1), (0.42, 0.03, 1), (0.25, 0.012, 1))]
        model.flat(vec(ray) + (0, middle), mark, -0.24)


def parasol(model, cloth, other):
    """A parasol with a small round table."""
    model.lathe((0, 0, 0), [(0.26, 0), (0.24, 0.05), (0.03, 0.08), (0.03, 2.5)], IRON, sides=8)
    model.lathe((0, 0, 0), [(0.45, 0.72), (0.45, 0.76)], MARKING, sides=10)
    points = [(np.cos(a) * 1.35, 2.12, np.sin(a) * 1.35) for a in np.arange(8) * np.pi / 4] + [(0, 2.62, 0)]
    for side in range(8):
        corners = [side, (side + 1) % 8, 8, 8]
        model.surface(points, [corners, [corners[1], corners[0], 8, 8]], (cloth, other)[side % 2], 1, closed=False)


def crane(model, color=paint("#96705c")):
    """A harbour crane for the background."""
    for x in (-2.4, 2.4):
        for z in (-2, 2):
            model.tube([(x, 0, z), (x * 0.5, 9, z * 0.5)], [0.28, 0.22], color.shade(0.8), sides=4)
        model.box((x * 0.75, 4.5, 0), (0.24, 0.24, 3.2), color.shade(0.8))
    model.box((0, 10, 0), (3.4, 2.2, 3.6), color, bevel=0.06)
    model.box((0, 10.2, -1.83), (2.4, 1.0, 0.06), GLASS)
    model.tube([(0, 10.6, -1.4), (0, 19, -11)], [0.45, 0.2], color, sides=4)
    # The ropes are thick and the hook has the crane's colour: from the quay, thin ropes would be invisible and their
    # load would seem to float.
    model.tube([(0, 12, 1.2), (0, 15.5, 0.4), (0, 19, -11)], [0.12, 0.12, 0.1], INK, sides=4)
    model.tube([(0, 19, -11), (0, 9.6, -11)], [0.11, 0.11], INK, sides=4)
    model.box((0, 9.2, -11), (0.7, 0.8, 0.5), color)
    model.tube([(0, 8.8, -11), (0, 8.2, -11), (0.45, 7.8, -11), (0.75, 8.25, -11)], [0.13, 0.13, 0.13, 0.06], INK, sides=4)
