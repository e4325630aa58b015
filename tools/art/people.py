"""The playable characters: body, face and clothes of each. Corwyn belongs to neither team.

Characters are recognizable by their silhouettes: a work jacket, dungarees, a long coat and a hood; a uniform, a short
jacket, rolled-up sleeves and a heavy coat; two massive heavy units. Teams differ by colour: heisters are red from
shoulder to wrist, the police are blue.
"""
from typing import Callable, NamedTuple

import numpy as np

import clothes
import hair
import heads
from extremities import DARK_GLOVE, hand
from figure import MAN, WOMAN, WOMAN_HEAD, Build, trunk
from hair import Cut
from heads import Look
from fabrics import BAFFLES, HAIR, HERRINGBONE, KNIT, MATERIAL, PLAID, QUILT, RIPSTOP, TWILL, hanging
from heavies import bulldozer, gravebreaker
from kit import *
from skeleton import PLACES, SIDES
from hidden_faces import leave_out_unseen

RED, DARK_RED, BRIGHT_RED = HEISTER_JACKET, paint("#84262d", 0.12), paint("#cf3d40", 0.12)
BLUE, NAVY, STRIPE = POLICE_SHIRT, POLICE_TROUSERS, POLICE_STRIPE
CANVAS = paint("#66503b", 0.12, dye=TWILL)  # not blue, which is the other team's colour
CHARCOAL = HEISTER_TROUSERS.but(dye=TWILL)
UNIFORM = NAVY.but(dye=RIPSTOP)
GLOVE = paint("#4a433f", 0.3)
RUBBER = paint("#cdbf9f", 0.2)
SOLE = paint("#39332d", 0.2)
TAN, BROWN = paint("#8a6440", 0.3), paint("#6b4a30", 0.3)

HAND_SIZE = 1.12
TAIL_SHOWN = -0.08  # metres along z
ARM_BONES = ("Arm", "Hand", "Thumb", "Index", "Middle")


class Person(NamedTuple):
    build: Build
    skin: Paint
    hair: Paint
    iris: Paint
    cut: Cut
    wear: Callable  # function that draws the clothes
    look: Look
    jaw: heads.Jaw = heads.Jaw()
    nose: float = 1.0  # scale
    beard: Callable = None  # function that draws a beard or a moustache
    is_man: bool = True


def _gloves(model, build, paint, strap=BROWN, **how):
    """Long gloves that reach under the sleeves."""
    clothes.gauntlets(model, build, paint, strap)
    _hands(model, paint, **how)


def _hands(model, paint, **how):
    for side, sign in SIDES:
        hand(model, side, sign, paint, scale=HAND_SIZE, **how)


def marlow(model, person):
    """A work jacket with a dark yoke and a turned-up collar."""
    build = person.build
    clothes.trousers(model, build, CHARCOAL, knee=paint("#5c5145", 0.2), cuff=0.006, loose=0.004, under_coat=0.012)
    clothes.thigh_pockets(model, build, CHARCOAL.shade(1.12))
    clothes.boots(model, build, TAN, sole=SOLE)
    clothes.upper(model, build, RED, low=0.95, thickness=0.016, hem=DARK_RED.but(dye=KNIT), yoke=DARK_RED.but(dye=QUILT))
    clothes.collar(model, build, DARK_RED.but(dye=KNIT), height=0.062, spread=0.026)
    clothes.zip_line(model, build, GOLD, low=0.96, thickness=0.018, width=0.012)
    clothes.chest_pocket(model, build, 0.09, DARK_RED)
    clothes.chest_pocket(model, build, -0.09, DARK_RED)
    clothes.sleeves(model, build, RED, cuff=DARK_RED.but(dye=KNIT), loose=0.006, yoke=DARK_RED.but(dye=QUILT), patch=BROWN)
    clothes.sleeve_emblem(model, build, RUBBER, DARK_RED, 0.010)
    _gloves(model, build, GLOVE, TAN)


def rigby(model, person):
    """Dungarees over a shirt with rolled-up sleeves."""
    build = person.build
    clothes.trousers(model, build, CANVAS, knee=BRIGHT_RED.but(dye=PLAID), cuff=0.016, loose=0.012)
    clothes.boots(model, build, paint("#3d3029", 0.3), size=1.14, sole=SOLE)
    shirt = BRIGHT_RED.but(dye=PLAID)
    clothes.upper(model, build, shirt, low=1.0)
    clothes.collar(model, build, BRIGHT_RED.shade(0.8), height=0.05, spread=0.014)
    clothes.bib(model, build, CANVAS)
    clothes.braces(model, build, CANVAS, thickness=0.016, width=0.042)
    clothes.sleeves(model, build, shirt, end=1.49, cuff=BRIGHT_RED.shade(0.8), loose=0.008)
    clothes.forearms(model, build, person.skin, GLOVE, start=1.42)
    _hands(model, GLOVE, fingertips=person.skin)


def kessel(model, person):
    """A long coat that swings around the knees."""
    build = person.build
    wool, trim = DARK_RED.shade(1.25).but(dye=HERRINGBONE), paint("#4b1a20", 0.12)
    clothes.trousers(model, build, paint("#35333a", 0.12), end=1.56, under_coat=0.024)
    clothes.boots(model, build, BLACK, size=1.05, top=1.5)
    clothes.upper(model, build, wool, low=1.0, thickness=0.015)
    clothes.coat_tails(model, build, wool, trim, TAN)
    clothes.belt(model, build, BROWN, height=1.06, thickness=0.024)
    clothes.collar(model, build, trim, height=0.075, spread=0.032)
    clothes.zip_line(model, build, trim, low=1.09, thickness=0.016, x=0.03, width=0.03)
    clothes.sleeves(model, build, wool, cuff=trim, loose=0.004)
    clothes.sleeve_emblem(model, build, RUBBER, DARK_RED, 0.008)
    _gloves(model, build, DARK_GLOVE)


def penrose(model, person):
    """An oversized hooded sweater and light trousers."""
    build = person.build
    khaki = paint("#857b66", 0.12, dye=TWILL)
    clothes.trousers(model, build, khaki, loose=0.008, cuff=0.006, end=1.88, under_coat=0.016)
    clothes.thigh_pockets(model, build, khaki)
    clothes.boots(model, build, paint("#d9d4c8", 0.25), size=1.06, top=1.84, sole=DARK_RED)
    clothes.upper(model, build, RED.shade(1.06), low=0.96, thickness=0.022, hem=RED.shade(0.8).but(dye=KNIT))
    clothes.hood_down(model, build, RED.shade(0.9))
    clothes.panel(model, build, [(1.03, 0.11), (1.08, 0.11), (1.15, 0.07)], RED.shade(0.82), 0.041)
    for x in (-0.03, 0.03):
        clothes.ribbon(model, [clothes.front(build, x, height, 0.026) for height in (1.47, 1.42, 1.36)], 0.007, paint("#efe6d6"))
    clothes.sleeves(model, build, RED.shade(1.06), cuff=RED.shade(0.8).but(dye=KNIT), loose=0.012, patch=DARK_RED)
    clothes.sleeve_emblem(model, build, RUBBER, DARK_RED, 0.016)
    _gloves(model, build, GLOVE, TAN, fingertips=person.skin)


def corwyn(model, person):
    """A waistcoat over a light shirt, in neutral colours."""
    build = person.build
    moss, shirt = paint("#5d684e", 0.12, dye=HERRINGBONE), paint("#d8cfba", 0.12)
    clothes.trousers(model, build, paint("#54493d", 0.12, dye=TWILL), loose=0.004, end=1.82, under_coat=0.012)
    clothes.boots(model, build, BROWN, top=1.8)
    clothes.upper(model, build, moss, low=0.965, thickness=0.016, hem=moss.shade(0.75), yoke=shirt)
    clothes.collar(model, build, shirt, height=0.045, spread=0.022)
    clothes.necktie(model, build, paint("#2f3a35", 0.12), thickness=0.022)
    clothes.chest_pocket(model, build, 0.095, moss.shade(0.85))
    clothes.sleeves(model, build, shirt, end=1.3, cuff=shirt.shade(0.85), loose=0.006)
    clothes.forearms(model, build, person.skin, DARK_GLOVE, start=1.22)
    _hands(model, DARK_GLOVE, fingertips=person.skin)


def owen(model, person):
    """The standard uniform."""
    build = person.build
    clothes.trousers(model, build, UNIFORM, loose=0.003, end=1.82, stripe=STRIPE)
    clothes.holster(model, build)
    clothes.boots(model, build, BLACK, top=1.78)
    clothes.upper(model, build, BLUE, yoke=BLUE.shade(0.85))
    clothes.belt(model, build)
    for x in (-0.12, 0.12):
        clothes.belt_bag(model, build, x, BLACK)
    clothes.collar(model, build, BLUE.shade(0.8), height=0.04, spread=0.02)
    clothes.necktie(model, build, NAVY)
    clothes.chest_pocket(model, build, 0.095, BLUE.shade(0.92))
    clothes.badge(model, build)
    clothes.shoulder_boards(model, NAVY, STRIPE)
    clothes.sleeves(model, build, BLUE, cuff=NAVY, band=STRIPE, patch=NAVY)
    _gloves(model, build, GLOVE, NAVY)


def nora(model, person):
    """A short jacket with a high collar, and a ponytail."""
    build = person.build
    clothes.trousers(model, build, UNIFORM, end=1.51, stripe=STRIPE)
    clothes.holster(model, build)
    clothes.boots(model, build, BLACK, size=0.98, top=1.45)
    clothes.belt(model, build, height=0.99, thickness=0.03)
    trunk(model, build, [(0.98, 0.012), (1.07, 0.004)], paint("#dfe6ee", 0.1))
    clothes.upper(model, build, BLUE, low=1.05, thickness=0.014, hem=NAVY.but(dye=KNIT), yoke=NAVY.but(dye=QUILT))
    clothes.hoop(model, build, 1.355, 0.03, STRIPE, thickness=0.016)
    clothes.collar(model, build, NAVY.but(dye=KNIT), height=0.055, spread=0.022)
    clothes.zip_line(model, build, STRIPE, low=1.08, thickness=0.018, width=0.01)
    clothes.sleeves(model, build, BLUE, cuff=NAVY.but(dye=KNIT), band=STRIPE, loose=0.002, yoke=NAVY.but(dye=QUILT), patch=NAVY)
    _gloves(model, build, DARK_GLOVE, STRIPE.shade(0.6))


def lucia(model, person):
    """Overalls with rolled-up sleeves, and a thigh bag."""
    build = person.build
    blue = BLUE.shade(0.95).but(dye=RIPSTOP)
    clothes.trousers(model, build, blue, knee=NAVY, loose=0.006, cuff=0.012, end=1.6)
    clothes.boots(model, build, BROWN, size=1.0, top=1.56)
    clothes.upper(model, build, blue, thickness=0.012, yoke=STRIPE)
    clothes.belt(model, build, NAVY, height=1.03, thickness=0.016)
    clothes.collar(model, build, NAVY, height=0.035, spread=0.026)
    clothes.zip_line(model, build, NAVY, low=1.05, thickness=0.014, width=0.016)
    clothes.chest_pocket(model, build, 0.08, NAVY, height=1.37, thickness=0.019)
    clothes.sleeves(model, build, blue, end=1.2, cuff=STRIPE, loose=0.004, yoke=STRIPE)
    clothes.forearms(model, build, person.skin, DARK_GLOVE, start=1.12)
    with model.pen(at=(0.19, 0.74, 0.0), bone="RightUpperLeg"):
        model.box((0, 0, 0), (0.05, 0.16, 0.11), NAVY, bevel=0.014)
        model.box((0, 0.05, 0), (0.056, 0.05, 0.116), NAVY.shade(0.75))
    _hands(model, DARK_GLOVE, fingertips=person.skin)


def victor(model, person):
    """A heavy coat with wide stripes."""
    build = person.build
    coat, yoke = BLUE.shade(0.88).but(dye=BAFFLES), NAVY.but(dye=BAFFLES)
    clothes.trousers(model, build, UNIFORM.shade(0.9), loose=0.008, end=1.8, under_coat=0.012, stripe=STRIPE)
    clothes.boots(model, build, BLACK, size=1.12, top=1.75)
    clothes.upper(model, build, coat, low=0.955, thickness=0.016, hem=NAVY, yoke=yoke)
    clothes.hoop(model, build, 1.005, 0.05, STRIPE, thickness=0.030)
    clothes.collar(model, build, paint("#4d525c", 0.05), height=0.06, spread=0.036)
    clothes.zip_line(model, build, NAVY, low=0.97, thickness=0.020, width=0.03)
    clothes.sleeves(model, build, coat, cuff=NAVY, band=STRIPE, loose=0.012, yoke=yoke, patch=NAVY)
    clothes.badge(model, build, thickness=0.016)
    _gloves(model, build, GLOVE)


CUTS = {
    "Marlow": Cut(
        hair.SWEPT,
        ((0.0, -0.045), (0.0, -0.060)),
        edge=(0.010, 0.009, 0.006, 0.003, 0.003, 0.003, 0.003, 0.003),
        volume=(0.019, 0.019, 0.014, 0.007, 0.005, 0.006, 0.008, 0.008),
        ragged=0.004,
    ),
    "Rigby": Cut(hair.RECEDING, edge=0.008, volume=(0.006, 0.007, 0.009, 0.010, 0.010, 0.009, 0.009, 0.009), ragged=0.012, locks=8),
    "Kessel": Cut(
        hair.SWEPT,
        ((0.0, -0.050), (0.0, -0.070)),
        edge=(0.004, 0.006, 0.007, 0.006, 0.006, 0.007, 0.010, 0.012),
        volume=(0.010, 0.011, 0.011, 0.010, 0.009, 0.010, 0.012, 0.012),
        ragged=0.003,
    ),
    "Penrose": Cut(
        hair.FULL,
        edge=(0.015, 0.015, 0.012, 0.008, 0.007, 0.007, 0.007, 0.006),
        volume=0.0165,
        ragged=0.014,
        locks=11,
    ),
    "Corwyn": Cut(
        hair.SHORT,
        ((0.040, 0.060), (0.030, -0.050)),
        edge=(0.010, 0.010, 0.008, 0.005, 0.005, 0.006, 0.008, 0.008),
        volume=0.014,
        ragged=0.006,
        root=0.2,
    ),
    "NoraVance": Cut(hair.SWEPT, ((0.035, 0.070), (0.020, -0.060)), edge=0.006, volume=0.009, root=0.3, locks=8),
    "OwenTrask": Cut(hair.SHORT, edge=0.003, volume=(0.008, 0.008, 0.008, 0.005, 0.004, 0.004, 0.004, 0.004), ragged=0.0, locks=8),
    "LuciaMarr": Cut(
        hair.FULL,
        ((-0.030, 0.070), (-0.010, -0.050)),
        edge=0.012,
        volume=(0.005, 0.005, 0.008, 0.012, 0.013, 0.013, 0.012, 0.011),
        ragged=0.012,
        root=0.4,
    ),
    "VictorHale": Cut(
        hair.RECEDING, edge=0.005, volume=(0.003, 0.004, 0.006, 0.011, 0.012, 0.011, 0.010, 0.010), ragged=0.006
    ),
}


def _human(person, model):
    person.wear(model, person)
    scale = 1.0 if person.is_man else WOMAN_HEAD
    brows = person.hair.shade(0.8)
    heads.face(model, person.skin, person.iris, brows, person.cut.line, scale, person.look, person.jaw, person.nose)
    hair.hair(model, person.hair, person.cut, scale)
    if person.beard:
        person.beard(model, person.hair, person.jaw)


LIGHT_SKIN, WARM_SKIN, BROWN_SKIN, DARK_SKIN = (paint(color, 0.3) for color in ("#dba888", "#c68a62", "#9c6644", "#7c523a"))
BLACK_HAIR, BROWN_HAIR, RED_HAIR, GREY_HAIR, FAIR_HAIR = (
    paint(color, 0.2, dye=HAIR) for color in ("#2b2421", "#563724", "#a35628", "#a3a19c", "#c99c60")
)
BLUE_EYES, BROWN_EYES, GREEN_EYES = (paint(color, 0.6) for color in ("#4a7a9a", "#4a3020", "#4a7a5a"))

PEOPLE = {
    "Marlow": Person(
        Build(MAN, wide=1.03), WARM_SKIN, BLACK_HAIR, BROWN_EYES, CUTS["Marlow"], marlow,
        Look((-1, 0, 0), raised=5, smirk=5, smile=1.5), jaw=heads.SQUARE, nose=1.1,
    ),
    "Rigby": Person(
        Build(MAN, 1.08, 1.08, belly=0.032, arms=1.14, legs=1.08),
        LIGHT_SKIN, RED_HAIR, GREEN_EYES, CUTS["Rigby"], rigby,
        Look((5, 5, 1), thick=1.25, lids=(21, -26), smile=5.5, mouth=1.15), jaw=heads.ROUND, nose=1.2, beard=heads.beard,
    ),
    "Kessel": Person(
        Build(MAN, 0.96, 0.94, arms=0.94, legs=0.94), LIGHT_SKIN, GREY_HAIR, BLUE_EYES, CUTS["Kessel"], kessel,
        Look((-5, 0, 1), lids=(15, -30), smile=-2.5, lips=0.7), jaw=heads.NARROW, nose=1.25,
    ),
    "Penrose": Person(
        Build(MAN, 0.92, 0.92, arms=0.9, legs=0.94), DARK_SKIN, BLACK_HAIR, BROWN_EYES, CUTS["Penrose"], penrose,
        Look((8, 6, 0), thick=0.85, lids=(28, -30), smile=1, mouth=0.85, lips=1.25), jaw=heads.FINE, nose=0.95,
    ),
    "Corwyn": Person(
        Build(MAN, 0.97, 0.96, arms=0.96, legs=0.96), WARM_SKIN, FAIR_HAIR, GREEN_EYES, CUTS["Corwyn"], corwyn,
        Look((2, 2, 0), raised=-5, lids=(18, -30), smile=1.5), jaw=heads.NARROW, beard=heads.moustache,
    ),
    "NoraVance": Person(
        Build(WOMAN, arms=0.78, legs=0.93), LIGHT_SKIN, RED_HAIR, GREEN_EYES, CUTS["NoraVance"], nora,
        Look((2, 3, 2), thick=0.65, lids=(24, -29), smile=1, smirk=-3, mouth=0.9, lips=1.2), jaw=heads.FINE, nose=0.85,
        is_man=False,
    ),
    "OwenTrask": Person(
        Build(MAN, 1.0), BROWN_SKIN, BLACK_HAIR, BROWN_EYES, CUTS["OwenTrask"], owen,
        Look((4, 1, -2), smile=4, mouth=1.05, lips=1.1), jaw=heads.SQUARE, nose=1.1,
    ),
    "LuciaMarr": Person(
        Build(WOMAN, 1.04, arms=0.86, legs=1.0), DARK_SKIN, BLACK_HAIR, BROWN_EYES, CUTS["LuciaMarr"], lucia,
        Look((7, 8, 2), raised=2, thick=0.7, lids=(24, -26), smile=5, mouth=1.1, lips=1.35), nose=0.95, is_man=False,
    ),
    "VictorHale": Person(
        Build(MAN, 1.07, 1.06, belly=0.02, arms=1.1, legs=1.06), LIGHT_SKIN, GREY_HAIR, BLUE_EYES, CUTS["VictorHale"], victor,
        Look((-4, -2, -4), thick=1.4, lids=(12, -26), smile=-3), jaw=heads.ROUND, nose=1.2, beard=heads.moustache,
    ),
}
WITH_TAIL = ("NoraVance", "LuciaMarr")
HEISTERS = ("Marlow", "Rigby", "Kessel", "Penrose")
POLICE = ("NoraVance", "OwenTrask", "LuciaMarr", "VictorHale")
HEAVY = {"Bulldozer": bulldozer, "Gravebreaker": gravebreaker}


def draw(name, detail=NORMAL):
    model = Model(PLACES, detail)
    model.upright = hanging()
    with model.pen(material=MATERIAL):
        if name in HEAVY:
            HEAVY[name](model)
        else:
            _human(PEOPLE[name], model)
    if not model.is_close:
        leave_out_unseen(model)
    return model


def draw_tail(name):
    """The ponytail, which is hidden under masks. Its origin is TAIL_SHOWN behind the head bone."""
    person = PEOPLE[name]
    model = Model()
    with model.pen(at=-PLACES["Head"] - (0, 0, TAIL_SHOWN)):
        knot = [(0, 1.722, -0.094), (0, 1.726, -0.112), (0, 1.716, -0.133), (0, 1.702, -0.141)]
        model.tube(knot, [0.020, 0.033, 0.029, 0.010], person.hair, 6, smooth=18)
        model.tube(knot[:2], [0.021, 0.023], STRIPE, 6)
    return model


def draw_arms(name):
    """The arms for the first-person view: hands, and sleeves up to the shoulder."""
    body = draw(name, CLOSE)
    arms = Model(PLACES)
    arms.upright = body.upright
    names = list(PLACES)
    for corners, normals, paints, binds, texels, materials in body.pieces:
        if all(any(part in names[int(bone)] for part in ARM_BONES) for bone in binds[..., 0].ravel()):
            arms.pieces.append((corners, normals, paints, binds, texels, materials))
    arms.keep(np.abs(arms.faces()[0][..., 0]).max(1) > PLACES["RightUpperArm"][0])
    leave_out_unseen(arms)
    return arms


def draw_bag(detail=NORMAL):
    """A full loot bag lying on the floor along x."""
    model = Model(detail=detail)
    canvas, strap = paint("#5d6b45", 0.1), BLACK
    length = vec(-0.37, -0.34, -0.18, -0.13, 0.13, 0.18, 0.34, 0.37)
    radii = [0.09, 0.15, 0.172, 0.168, 0.168, 0.172, 0.15, 0.09]
    paints = [canvas.shade(0.8), canvas, strap, canvas, strap, canvas, canvas.shade(0.8)]
    model.tube([(x, 0.17, 0) for x in length], radii, paints, 10, side=(0, 1, 0), smooth=40)
    model.box((0, 0.336, 0), (0.42, 0.012, 0.02), GOLD)
    for side in (-1, 1):
        model.tube(
            [(-0.155, 0.325, side * 0.05), (-0.1, 0.385, side * 0.06), (0.1, 0.385, side * 0.06), (0.155, 0.325, side * 0.05)],
            [(0.012, 0.018)] * 4,
            strap,
            4,
            side=(0, 1, 0),
            square=0.3,
        )
    return model
