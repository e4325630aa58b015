"""Writes screenshot scenes: posed characters in the yardstick's hall, and cameras.

tools/contact-sheet takes a screenshot of each view.
"""
import os
import re

import numpy as np

import people
from figure import WOMAN_HEAD
from kit import *
from skeleton import BONES

FOLDER = "Models/Yardstick"

# Default (mask, armour) of each character.
DRESS = {
    "Marlow": ("Marlow", "CombinedTacticalVest"),
    "Rigby": ("Rigby", "HeavyBallisticVest"),
    "Kessel": ("Kessel", "BallisticVest"),
    "Penrose": ("Penrose", "LightweightBallisticVest"),
    "NoraVance": ("SwatGraveBreaker", "LightweightBallisticVest"),
    "OwenTrask": ("SwatCrime", "BallisticVest"),
    "LuciaMarr": ("SwatCalaveritas", "CombinedTacticalVest"),
    "VictorHale": ("SwatOrder", "FlakJacket"),
}
HEAVY_SIZE = 1.12

SUN_TURN = (33, 72)
SUN_COLOR, SUN_INTENSITY = "#ffdfae", 2.4
SHADOW = (
    '<Object name="ContactShadow" position="0 0.034 0" rotation="-90 0 0" scale="1.5 1.5 1">'
    '<MeshRenderer Mesh="Shapes/Quad" Material="Materials/Effects/ContactShadow" CastsShadow="false"/></Object>'
)
SCENE = """<!-- Written by tools/art/{maker}. -->
<Scene>
<Object name="Air"><RenderSettings Baked="Lightmaps/Yardstick" SkyTop="#8fbcf0" SkyHorizon="#fff3dc" SkyBottom="#f2dcc0" AmbientTop="#b8b6c0" AmbientBottom="#8a7e76" FogColor="#fff0d8" FogStart="8" FogEnd="420"/></Object>
<Object name="Sun" rotation="{turn}"><Light Kind="Directional" Color="{sun}" Intensity="{strength}" CastsShadow="true"/></Object>
<Object name="Hall"><MeshRenderer Mesh="Models/Yardstick/Hall" Lightmap="0"/></Object>
{views}
</Scene>
"""


def thing(name, at, turned, content=(), attributes=""):
    """Returns the XML of an object that contains these elements."""
    inside = "".join("\n\t" + line for element in content for line in element.split("\n"))
    place = f'position="{numbers(at)}" rotation="{numbers(angles(turned), 2)}"'
    return f'<Object name="{name}" {place}{attributes}>{inside}\n</Object>'


def _twin(part, name, level):
    """Returns a copy of the object with a version of its mesh that has less detail."""
    return re.sub(r'Mesh="([^"]+)"', rf'Mesh="\1{level}"', part.replace(f'name="{name}"', f'name="{name}{level}"', 1))


def _levels(parts):
    """Returns the objects in all levels of detail, which change by size on screen as in a match."""
    names = [part.split('"')[1] for part in parts]
    guns = [(part, name) for part, name in zip(parts, names) if name == "Rifle"]
    middle = [name + "Middle" if name == "Rifle" else name for name in names]
    items = "".join(
        f"<Item{height}><Renderers>" + "".join(f"<Item>{name}</Item>" for name in shown) + "</Renderers></Item>"
        for height, shown in ((' Height="0.4"', names), (' Height="0.12"', middle), ("", [name + "Far" for name in names]))
    )
    group = f'<LodGroup Size="1.8"><Levels>{items}</Levels></LodGroup>'
    twins = [_twin(*gun, "Middle") for gun in guns] + [_twin(part, name, "Far") for part, name in zip(parts, names)]
    return [group, *parts, *twins]


def body(who, at, yaw, stance, mask=None, armour=None, skin=0, far="", has_levels=False):
    """Returns the XML of a static character: its bones are written in the given pose.

    stance: (pose, weapon transform or None). mask, armour: "" for none, None for the character's default. far="Far"
    uses the low-detail models, has_levels switches between all by size on screen.
    """
    pose, weapon = stance
    usual = DRESS.get(who, ("", ""))
    mask, armour = (own if own is not None else common for own, common in zip((mask, armour), usual))
    is_man = who in people.HEAVY or people.PEOPLE[who].is_man
    # The body's shadow is sufficient.
    plain = 'CastsShadow="false"'
    parts = [f'<Object name="Body"><SkinnedRenderer Mesh="Models/People/{who}{far}"/></Object>']
    if armour:
        colors = f"Weapons/Skins/Armor{'Heister' if who in people.HEISTERS else 'Cop'}_{skin}"
        model = f"Models/Armours/{'Man' if is_man else 'Woman'}{armour}{far}"
        parts.append(f'<Object name="Armour"><SkinnedRenderer Mesh="{model}" Material="{colors}" {plain}/></Object>')
    if mask:
        size = "" if is_man else f' scale="{numbers([WOMAN_HEAD] * 3)}"'
        parts.append(thing("Mask", *pose["Head"], [f'<MeshRenderer Mesh="Models/Masks/{mask}{far}" {plain}/>'], size))
    if weapon:
        model = "Models/Weapons/G36" if has_levels else f"{FOLDER}/Rifle"
        parts.append(thing("Rifle", *weapon, [f'<MeshRenderer Mesh="{model}"/>']))
    if has_levels:
        parts = _levels(parts)
    bones = [
        f'<Object name="{name}" position="{numbers(place)}" rotation="{numbers(angles(turned), 2)}"/>'
        for name, (place, turned) in ((name, pose[name]) for name in BONES)
    ]
    size = f' scale="{numbers([HEAVY_SIZE] * 3)}"' if who in people.HEAVY else ""
    return thing(who, vec(at), turn(y=yaw), [*parts, SHADOW, *bones], size)


def view(name, at, turned, field_of_view, in_hand=(), around=()):
    """Returns the XML of a view: a camera with objects attached, and objects around it."""
    camera = [
        f'<Camera IsMain="true" FieldOfView="{field_of_view}" NearPlane="0.05" FarPlane="200"/>',
        '<PostProcessing Profile="Postprocess/Yardstick"/>',
    ]
    eye = thing("Eye", vec(at), turn(*turned), [*camera, *in_hand])
    return thing(name, vec(0, 0, 0), np.eye(3), [eye, *around], ' active="false"')


def write_scene(name, views, maker):
    all_views = thing("Views", vec(0, 0, 0), np.eye(3), views)
    with open(os.path.join(DATA, "scenes", name + ".xml"), "w") as file:
        file.write(
            SCENE.format(maker=maker, sun=SUN_COLOR, strength=SUN_INTENSITY, turn=numbers((*SUN_TURN, 0)), views=all_views)
        )
