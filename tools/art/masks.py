"""The heisters' masks, which look like folded paper, and the helmets of the police.

They are drawn on the head of the shared skeleton, then moved so that the head bone is their origin.
"""
import numpy as np

from figure import head_ring, head_shell
from kit import *
from skeleton import PLACES
from hidden_faces import leave_out_buried

INSIDE = paint("#26262c", 0.1)  # the hood behind the mask
FOLD_ORIGIN = vec(0, 1.685, 0.012)

# Points on the right half of a face, in centimetres. Each animal moves some of them.
FACE = {
    "top": (0, 14.8, 6.0),
    "temple": (4.8, 13.8, 6.4),
    "corner": (10.4, 8.4, 4.6),
    "side": (10.8, 1.5, 4.5),
    "cheek": (14, -4.5, 3),
    "jaw": (6.6, -9.6, 6),
    "chin": (0, -12, 11),
    "brow": (0, 6.8, 13.2),
    "arch": (5.7, 6.0, 12.2),
    "bridge": (0, 1.5, 13.6),
    "eye in": (2.4, 1.2, 12.9),
    "eye up": (3.6, 3, 12.9),
    "eye out": (7.4, 3.8, 10.2),
    "eye low": (5.8, 0.5, 11.6),
    "muzzle": (7.4, -3.4, 11),
    "snout": (1.7, -4.2, 20),
    "nose": (0, -3.4, 21.5),
    "tip": (0, -5.6, 20.6),
    "mouth": (4, -6.6, 13),
    "ear": (11, 21.5, 4),
    "ear in": (7.8, 10.4, 4.8),
    "ear back": (7, 10, 0),
}
# Triangles and quads between these points, grouped by colour.
FOLDS = {
    "fur": "top/temple/brow, temple/arch/brow, temple/corner/arch, corner/eye out/arch, corner/side/eye out, brow/eye up/bridge, "
    "bridge/eye up/eye in, bridge/eye in/snout, bridge/snout/nose, eye in/muzzle/snout, eye in/eye low/muzzle, "
    "eye low/eye out/side, eye low/side/muzzle",
    "brow": "brow/arch/eye up, arch/eye out/eye up",
    "cheek": "side/cheek/muzzle, muzzle/cheek/jaw, muzzle/jaw/mouth, muzzle/mouth/snout, mouth/jaw/chin, mouth/chin/tip, snout/mouth/tip",
    "eye": "eye in/eye up/eye low, eye up/eye out/eye low",
    "nose": "nose/snout/tip",
    "ear": "temple/ear/ear in, temple/ear back/ear, corner/ear/ear back",
    "inner ear": "temple/ear in/corner, ear in/ear/corner",
}


def _animal(model, points, colors, hood=INSIDE):
    points = {name: FOLD_ORIGIN + vec(point) / 100 for name, point in {**FACE, **points}.items()}
    colors = {
        "eye": BLACK.but(gloss=0.2),
        "nose": BLACK,
        "inner ear": colors["cheek"],
        "brow": colors["fur"].shade(0.85),
        "ear": colors["fur"],
        **colors,
    }
    for part, folds in FOLDS.items():
        for fold in folds.split(", "):
            model.fold(points, fold.split("/"), colors[part], mirrored=True)
    deep = vec(-0.012, -0.012, -0.006, 0.012, 0.031, 0.032, 0.022, 0.020)  # covers the ears
    neck = [(1.534, -0.004), (1.536, 0.006), (1.572, 0.004)]
    rows = [*neck, (1.600, np.maximum(deep, 0.002)), *[(height, deep) for height in (1.605, 1.690, 1.722, 1.785, 1.812)]]
    strap = paint("#8a6440", 0.3)
    head_shell(model, rows, hood if model.is_far else [hood] * 5 + [strap] + [hood] * 2, smooth=60)


def fox(model):
    _animal(model, {}, {"fur": paint("#f08a24", 0.5), "cheek": paint("#f6efe0", 0.5), "inner ear": BLACK})


def bear(model):
    _animal(
        model,
        {
            "snout": (3.2, -2.6, 17.0),
            "nose": (0, -1.8, 18.2),
            "tip": (0, -5.0, 17.6),
            "mouth": (4.6, -7.2, 13.4),
            "cheek": (13.4, -3.5, 2.6),
            "jaw": (8.4, -10.2, 6),
            "ear": (10.2, 10.4, 3),
            "ear in": (7.6, 10.6, 4.6),
            "ear back": (7.6, 10, 0),
            "corner": (11, 7.4, 3.6),
            "eye up": (3.8, 2.6, 12.8),
            "eye out": (6.4, 2.8, 11.0),
        },
        {"fur": paint("#7a4e30", 0.4), "cheek": paint("#c79a6a", 0.4), "inner ear": paint("#7a4e30", 0.4)},
    )
    for side in (-1, 1):  # round ears
        with model.pen(at=FOLD_ORIGIN + (side * 0.094, 0.122, 0.030), turned=turn(y=side * 24, x=-8)):
            model.lathe(
                (0, 0, 0),
                [(0.043, -0.014), (0.043, 0.008), (0.028, 0.004)],
                [paint("#7a4e30", 0.4), paint("#4f3220", 0.4)],
                sides=9,
                axis="z",
                smooth=20,
            )


def owl(model):
    _animal(
        model,
        {
            "snout": (1.9, -1.6, 14.6),
            "nose": (0, 0.4, 16.2),
            "tip": (0, -6.4, 15.2),
            "mouth": (3.6, -6.6, 12.2),
            "bridge": (0, 3.0, 14.0),
            "eye in": (2.2, -0.6, 13.2),
            "eye up": (4.6, 4.4, 12.6),
            "eye out": (8.2, 1.4, 10.4),
            "eye low": (5.0, -3.2, 12.2),
            "muzzle": (6.6, -5.6, 10.8),
            "brow": (0, 7.4, 13.2),
            "arch": (6.4, 7.0, 11.6),
            "ear": (13.2, 17.5, 4.5),
            "ear in": (8.6, 11.6, 5.6),
            "cheek": (13.0, -5.5, 3),
            "chin": (0, -12, 10),
        },
        {
            "fur": paint("#8a7f74", 0.35),
            "cheek": paint("#efe4cf", 0.4),
            "brow": paint("#efe4cf", 0.4),
            "nose": paint("#e0a23a", 0.5),
            "inner ear": paint("#5c534b", 0.35),
        },
    )
    for side in (-1, 1):  # round eyes
        with model.pen(at=FOLD_ORIGIN + (side * 0.050, 0.004, 0.1175), turned=turn(y=side * 22)):
            model.lathe(
                (0, 0, 0),
                [(0.033, 0), (0.031, 0.008), (0.021, 0.009), (0.012, 0.010)],
                [paint("#d8b04a", 0.5), paint("#d8b04a", 0.5), BLACK],
                sides=8,
                axis="z",
            )


def ram(model):
    _animal(
        model,
        {
            "snout": (2.4, -5.2, 17.2),
            "nose": (0, -4.4, 18.4),
            "tip": (0, -7.6, 17.4),
            "mouth": (3.8, -8.2, 12.6),
            "cheek": (10.8, -4, 3.4),
            "jaw": (6.2, -10.6, 6),
            "bridge": (0, 1.8, 14.4),
            "ear": (16.5, 1.0, 1.0),
            "ear in": (11.0, 4.6, 3.4),
            "ear back": (10.4, 2.6, 0),
            "eye up": (3.6, 2.4, 12.9),
            "eye out": (7.6, 2.2, 10.4),
        },
        {
            "fur": paint("#e3dccb", 0.35),
            "cheek": paint("#4a423d", 0.35),
            "nose": paint("#2a2422", 0.5),
            "brow": paint("#c9bfa8", 0.35),
            "ear": paint("#4a423d", 0.35),
        },
    )
    horn = paint("#a98b5e", 0.4)
    for side in (-1, 1):
        count = 5 if model.is_far else 8
        turns = np.linspace(-0.35, 1.55, count) * np.pi
        path = [
            FOLD_ORIGIN + (side * x, 0.048 + 0.058 * np.cos(a), -0.002 - 0.062 * np.sin(a))
            for x, a in zip(np.linspace(0.085, 0.213, count), turns)
        ]
        radii = np.linspace(0.034, 0.008, count)
        model.tube(path, radii, [horn if i % 2 else horn.shade(0.82) for i in range(count - 1)], 3 if model.is_far else 5, side=(1, 0, 0), square=0.9, smooth=30)


def hare(model):
    _animal(
        model,
        {
            "snout": (2.2, -3.8, 16.0),
            "nose": (0, -2.9, 17.0),
            "tip": (0, -5.0, 16.2),
            "mouth": (4.6, -6.4, 12.8),
            "cheek": (11.6, -4.2, 3.4),
            "ear": (9.4, 33.0, -1.5),
            "ear in": (3.4, 20.5, 3.4),
            "ear back": (5.4, 12.6, -1),
            "corner": (9.8, 9.5, 4.0),
            "temple": (4.2, 13.8, 6.6),
            "eye up": (4.0, 3.4, 12.6),
            "eye out": (7.8, 2.6, 10.2),
        },
        {
            "fur": paint("#cfc6bb", 0.35),
            "cheek": paint("#f4efe6", 0.4),
            "nose": paint("#d98a86", 0.5),
            "inner ear": paint("#dba09a", 0.35),
        },
    )
    for side in (-1, 1):
        model.box(FOLD_ORIGIN + (side * 0.0085, -0.074, 0.150), (0.015, 0.032, 0.008), paint("#fbf8f0", 0.5), bevel=0.002)


def boar(model):
    _animal(
        model,
        {
            "snout": (3.4, -2.4, 20.4),
            "nose": (0, -1.6, 20.8),
            "tip": (0, -6.8, 20.2),
            "mouth": (4.8, -7.4, 14.0),
            "cheek": (12.6, -4, 3),
            "muzzle": (7.6, -3.0, 11.6),
            "ear": (16.0, 14.2, 3.5),
            "ear in": (9.6, 10.4, 5.2),
            "ear back": (9.6, 8.0, 0),
            "top": (0, 15.6, 3.5),
        },
        {
            "fur": paint("#57484a", 0.3),
            "cheek": paint("#6d5a58", 0.3),
            "nose": paint("#c98f86", 0.5),
            "inner ear": paint("#8d6a66", 0.3),
        },
    )
    for side in (-1, 1):
        path = [
            FOLD_ORIGIN + vec(side * x, y, z) / 100
            for x, y, z in ((4.0, -7.4, 14.0), (6.0, -7.0, 16.4), (6.9, -4.2, 17.6), (6.6, -1.6, 17.8))
        ]
        model.tube(path, [0.012, 0.011, 0.008, 0.002], paint("#f0e8d4", 0.5), 5, square=1)


# --- Helmets ---

UNDER_VISOR = dict(rim=-0.004, thick=0.0225)  # a thin dome, for helmets with a visor up to the top
VISOR_TOP = 1.762
# Heights of the lower edge, from the forehead to the neck.
SHELL = (1.742, 1.740, 1.730, 1.700, 1.668, 1.640, 1.622, 1.618)
GLASS = paint("#1b2a38", 0.95, 0.3)
WHITE, GREY = paint("#e9ecef", 0.45), paint("#7f8892", 0.45)


def _dome(model, color, band=None, edge=BLACK, thick=0.029, low=SHELL, rim=0.004):
    """A helmet's dome, with a protruding rim and a band above it."""
    low = vec(low)
    rows = [
        (low, 0.008),
        (low - 0.002, thick + rim),
        (low + 0.012, thick + rim),
        (low + 0.018, thick),
        (np.maximum(1.748, low + 0.02), thick),
        (np.maximum(1.772, low + 0.022), thick),
        (1.798, thick),
        (1.818, thick + 0.004),
    ]
    head_shell(model, rows, [edge, edge, edge, color, band or color, color, color], smooth=50)


def _visor(model, color, low=1.645, high=1.742, thick=0.032, wide=5):
    """A curved visor in front of the face. `wide` is the number of columns of the head's ring on both sides."""
    _pane(model, color, ((low, thick), ((low + high) / 2, thick + 0.004), (high, thick)), wide)


def _pane(model, color, rows, wide=5):
    """A visor from rows of (height, thickness)."""
    columns = [*range(15 - wide, 14), *range(wide)]
    bend = lambda height, depth: head_ring(height, depth)[columns]
    model.loft([np.concatenate([bend(height, depth), bend(height, depth - 0.01)[::-1]]) for height, depth in rows], color, 40)


def _ear_cups(model, color, edge=BLACK):
    for side in (-1, 1):
        with model.pen(at=(side * 0.106, 1.684, -0.004), turned=turn(y=side * 90)):
            model.lathe((0, 0, 0), [(0.042, -0.012), (0.042, 0.008), (0.03, 0.016)], [edge, color], sides=8, axis="z")


def _strap(model, color=BLACK):
    path = [
        (x, y, z)
        for x, y, z in (
            (-0.089, 1.67, 0.012),
            (-0.07, 1.598, 0.05),
            (-0.03, 1.574, 0.092),
            (0.03, 1.574, 0.092),
            (0.07, 1.598, 0.05),
            (0.089, 1.67, 0.012),
        )
    ]
    model.tube(path, [(0.006, 0.012)] * 6, color, 4, square=0.2)


def _brim(model, color, out=0.034):
    ring = lambda thick, height: head_ring(height, thick)[[11, 12, 13, 0, 1, 2, 3]]
    inner, outer = ring(0.02, 1.752), ring(0.028 + out, 1.738)
    model.loft([np.concatenate([inner + (0, up, 0), outer[::-1] + (0, up, 0)]) for up in (-0.005, 0.005)], color, 40)


def order(model):
    """Blue and white with a golden star; the face is visible."""
    _dome(model, POLICE_TROUSERS.but(gloss=0.5), band=WHITE)
    _brim(model, BLACK.but(gloss=0.6))
    _ear_cups(model, POLICE_STRIPE)
    _strap(model)
    with model.pen(at=(0, 1.776, 0.128), turned=turn(x=24)):
        angle = np.arange(12) * np.pi / 6
        radius = np.where(np.arange(12) % 2, 0.012, 0.024)
        star = np.c_[radius * np.sin(angle), radius * np.cos(angle)]
        model.loft([np.c_[star * size, np.full(12, z)] for size, z in ((1, -0.006), (1, 0.003), (0.5, 0.008))], GOLD, 5)


def crime(model):
    """White, with barrier tape and goggles on top."""
    tape = [paint("#ecd94a", 0.4), BLACK]
    low = vec(SHELL)
    _dome(model, WHITE)
    for row, bottom in enumerate((low + 0.022,)):
        rings = [head_ring(bottom + up, thick) for up, thick in ((0, 0.02), (0.001, 0.0305), (0.021, 0.0305), (0.022, 0.02))]
        model.loft(rings, lambda band, column: tape[column % 2], 20)
    _ear_cups(model, GREY)
    _strap(model)
    for side in (-1, 1):
        with model.pen(at=(side * 0.034, 1.794, 0.112), turned=turn(x=-38, y=side * 16)):
            model.lathe((0, 0, 0), [(0.033, -0.014), (0.033, 0.010), (0.026, 0.014)], [BLACK, BLACK], sides=8, axis="z")
            model.lathe((0, 0, 0.012), [(0.026, 0), (0.016, 0.006)], POLICE_STRIPE.but(gloss=0.9), sides=8, axis="z")


def gravebreaker(model):
    """A closed grey helmet with a neck guard and a vision slit."""
    plate = paint("#4b5260", 0.5, 0.3)
    _dome(model, plate, band=POLICE_STRIPE, **UNDER_VISOR)
    _visor(model, plate.shade(0.8), 1.60, VISOR_TOP, 0.034)
    _visor(model, paint("#2f9dc4", 0.9, glow=0.12), 1.680, 1.706, 0.040)
    guard = (1.61, 1.60, 1.60, 1.60, 1.585, 1.57, 1.56, 1.56)
    head_shell(
        model,
        [(guard, 0.012), (vec(guard) - 0.002, 0.040), (vec(guard) + 0.05, 0.032), (vec(guard) + 0.055, 0.01)],
        plate.shade(0.7),
    )
    for x in (-0.024, -0.008, 0.008, 0.024):
        model.box((x, 1.63, 0.142), (0.007, 0.034, 0.006), BLACK)


def calaveritas(model):
    """Blue, with a wide visor, a white band and a small painted skull."""
    blue = POLICE_SHIRT.but(gloss=0.5)
    _dome(model, blue, band=WHITE, **UNDER_VISOR)
    rows = ((1.592, 0.030), (1.643, 0.031), (1.653, 0.036), (1.707, 0.038), (VISOR_TOP, 0.034), (1.775, 0.0315))
    bands = (blue, POLICE_STRIPE, GLASS, GLASS, WHITE)
    _pane(model, lambda band, column: bands[band], rows)
    _ear_cups(model, POLICE_STRIPE)
    bone, petal = paint("#f3ead8", 0.45), paint("#e46a8c", 0.4)
    with model.pen(at=(0, 1.796, 0.126), turned=turn(x=-34)):
        angle = np.arange(12) * np.pi / 6
        radius = np.where(np.arange(12) % 2, 0.020, 0.026)
        flower = np.c_[radius * np.sin(angle), radius * np.cos(angle)]
        model.loft([np.c_[flower, np.full(12, z)] for z in (-0.01, 0.001)], petal, 5)
        model.lathe((0, 0.002, 0), [(0.016, 0), (0.013, 0.005)], bone, sides=8, axis="z")
        model.box((0, -0.013, 0.002), (0.015, 0.010, 0.006), bone)
        for side in (-1, 1):
            model.lathe((side * 0.006, 0.002, 0.005), [(0.0042, 0), (0.003, 0.002)], BLACK, sides=6, axis="z")


def samurai(model):
    """A three-part flared neck guard and a golden crest."""
    lacquer = paint("#22304a", 0.7)
    _dome(model, lacquer, band=GOLD, thick=0.028)
    _brim(model, lacquer, out=0.028)
    flare = vec(0, 0, 0, 0.55, 1, 1, 1, 1)
    hidden = vec(-0.02, -0.02, -0.02, 0, 0, 0, 0, 0)
    steps = 1 if model.is_far else 3
    for step in range(steps):
        top = vec(SHELL) + 0.012 - step * 0.024
        outside = hidden + flare * (0.030 + step * 0.014)
        rows = [(top, outside), (top - 0.024 * 3 / steps - 0.002, outside + flare * 0.014 * 3 / steps)]
        if step == 0:  # the other parts start below the previous one
            rows = [(top, hidden + flare * 0.02), *rows]
        head_shell(model, rows, lacquer.shade(1.7) if step % 2 else lacquer, smooth=20)
    _visor(model, paint("#8c2f39", 0.5).but(red=0.16, green=0.2, blue=0.3), 1.592, 1.656, 0.028)
    for side in (-1, 1):
        path = [
            vec(side * x, y, z)
            for x, y, z in ((0.008, 1.765, 0.142), (0.05, 1.80, 0.142), (0.082, 1.86, 0.13), (0.088, 1.93, 0.118))
        ]
        model.tube(path, [(0.015, 0.006), (0.014, 0.006), (0.011, 0.005), (0.002, 0.002)], GOLD, 4, square=0.6)


def vantor_security(model):
    """Smooth and white, with a wide, faintly glowing visor."""
    _dome(model, WHITE.but(gloss=0.7), band=GREY, edge=GREY, **UNDER_VISOR)
    _visor(model, paint("#1f6d8f", 0.95, 0.2, 0.08), 1.652, VISOR_TOP, 0.034)
    _visor(model, WHITE.but(gloss=0.7), 1.592, 1.653, 0.030)
    _ear_cups(model, POLICE_STRIPE, GREY)


def vantor_aet(model):
    """Black, with four lenses."""
    _dome(model, BLACK.but(gloss=0.5), band=GREY, **UNDER_VISOR)
    _visor(model, DARK, 1.592, VISOR_TOP, 0.028)
    for x, y in ((0.022, 1.702), (0.060, 1.698)):
        for side in (-1, 1):
            with model.pen(at=(side * x, y, 0.135 - x * 0.42), turned=turn(y=side * x * 420)):
                model.lathe((0, 0, 0), [(0.021, -0.012), (0.019, 0.044), (0.015, 0.046)], [BLACK, GREY], sides=6, axis="z")
                model.lathe((0, 0, 0.045), [(0.015, 0), (0.009, 0.004)], paint("#7cf0b8", 0.8, glow=0.5), sides=6, axis="z")
    for side in (-1, 1):
        model.lathe((side * 0.034, 1.612, 0.118), [(0.022, 0), (0.022, 0.03), (0.014, 0.036)], [GREY, BLACK], sides=8, axis="z")


def night_beast(model):
    """Teeth, two short horns, and glowing blue eyes."""
    hide = paint("#31364a", 0.45)
    _dome(model, hide, band=hide.shade(0.7), **UNDER_VISOR)
    _visor(model, hide.shade(0.75), 1.592, VISOR_TOP, 0.028)
    for side in (-1, 1):
        eye = [vec(side * x, y, z) for x, y, z in ((0.016, 1.690, 0.139), (0.058, 1.712, 0.122), (0.046, 1.686, 0.130))]
        model.loft([[point + (0, 0, z) for point in eye] for z in (-0.006, 0.005)], paint("#9be8ff", 0.6, glow=0.6))
        path = [vec(side * x, y, z) for x, y, z in ((0.070, 1.80, 0.05), (0.098, 1.836, 0.056), (0.106, 1.885, 0.074))]
        model.tube(path, [0.022, 0.015, 0.002], paint("#d8d2c2", 0.4), 6)
        for x, high in ((0.010, 0.030), (0.028, 0.036), (0.046, 0.026)):
            z = 0.139 - x * 0.28
            model.loft(
                [
                    [(side * x - half, y, z - 0.004), (side * x + half, y, z - 0.004), (side * x, y, z + 0.008)]
                    for half, y in ((0.008, 1.604), (0.001, 1.604 + high))
                ],
                paint("#efe8d6", 0.5),
            )
    model.box((0, 1.604, 0.128), (0.11, 0.012, 0.02), hide.shade(0.5), bevel=0.004)


MASKS = {
    "Marlow": fox,
    "Rigby": bear,
    "Linnet": hare,
    "Tovar": boar,
    "Penrose": owl,
    "Kessel": ram,
    "SwatGraveBreaker": gravebreaker,
    "SwatCrime": crime,
    "SwatCalaveritas": calaveritas,
    "SwatOrder": order,
    "SwatSamurai": samurai,
    "SwatVantorSecurity": vantor_security,
    "SwatVantorAET": vantor_aet,
    "SwatNightBeast": night_beast,
}


def draw(name, detail=NORMAL):
    model = Model(detail=detail)
    with model.pen(at=-PLACES["Head"]):
        MASKS[name](model)
    leave_out_buried(model)
    return model
