"""Writes a map's screenshot scene for tools/contact-sheet: the map without a match, from several cameras at eye height
with both teams in view, and from both teams' spawn points."""
import os

import numpy as np

import stances
from kit import *
from level import MIDDLE
from staging import body

EYE = 1.62
# Same as data/templates/Players/Own.xml, so that z-fighting looks the same.
CAMERA = 'FieldOfView="{}" NearPlane="0.12" FarPlane="300"'
START_VIEWS = 6  # per team; together they cover all directions
TEAMS = {
    "Heisters": ("Marlow", "Rigby", "Kessel", "Penrose"),
    "Police": ("OwenTrask", "NoraVance", "LuciaMarr", "VictorHale"),
}

SCENE = """<!-- Written by tools/art/make-map. -->
<Scene>
	<Object name="Cameras"><CameraProfileManager/></Object>
	<Object name="Quality"><LodManager_Wrapper/></Object>
{head}
	<Object name="Views" position="{middle}">
{views}
	</Object>
</Scene>
"""


def write_teams():
    """Writes a template for each team: four characters in two rows."""
    for team, names in TEAMS.items():
        people = []
        for place, who in enumerate(names):
            stance = stances.armed(stances.Stance(turned=15, gun_yaw=-20, low=0.06 * (place % 2)))
            people.append(body(who, (place % 2 * 1.3 - 0.65, 0, place // 2 * -1.5), place * 9 - 12, stance, has_levels=True))
        with open(os.path.join(DATA, "templates", "People", f"Crowd{team}.xml"), "w") as file:
            file.write(f'<!-- Written by tools/art/make-map. -->\n<Object name="{team}">\n' + "\n".join(people) + "\n</Object>\n")


def spot(number, name, eye, look, heisters, police, profile, field_of_view=62):
    """eye: (x, z) or (x, z, floor); look: yaw or (yaw, pitch); heisters, police: (x, z, yaw), (x, z, yaw, floor) or
    None."""
    x, z, floor = (*eye, 0)[:3]
    yaw, pitch = look if isinstance(look, tuple) else (look, 2)
    camera = (
        f'<Camera IsMain="true" {CAMERA.format(field_of_view)}/><PostProcessing Profile="{profile}"/><OcclusionCullingSwitcher/><CameraIdentification/>'
    )
    lines = [f'<Object name="Eye" position="{numbers((x, floor + EYE, z))}" rotation="{pitch} {yaw} 0">{camera}</Object>']
    for team, place in (("Heisters", heisters), ("Police", police)):
        if place is None:
            continue
        team_x, team_z, turned, team_floor = (*place, 0)[:4]
        at = numbers((team_x, team_floor, team_z))
        lines.append(f'<Object name="{team}" template="People/Crowd{team}" position="{at}" rotation="0 {turned} 0"/>')
    active = ' active="false"' if number > 1 else ""  # only the first camera is active by default
    return f'\t\t<Object name="{number:02}-{name}"{active}>' + "".join("\n\t\t\t" + line for line in lines) + "\n\t\t</Object>"


def start_spots(heisters, police):
    """Yields views from the spawn points (x, z, yaw) of both teams, as (name, arguments of spot())."""
    for team, places in (("Heisters", heisters), ("Police", police)):
        for number, index in enumerate(np.linspace(0, len(places) - 1, START_VIEWS).astype(int)):
            x, z, yaw = places[index]
            yield f"{team}Start{number + 1}", ((x, z), (yaw + number * 360 / START_VIEWS) % 360, None, None)


def write_spots(match, spots, heisters, police):
    """spots: {name: arguments of spot()}; heisters, police: spawn points."""
    spots = spots | dict(start_spots(heisters, police))
    views = [spot(number, name, *places, match.profile) for number, (name, places) in enumerate(spots.items(), 1)]
    with open(os.path.join(DATA, "scenes", match.level.name + "Spots.xml"), "w") as file:
        file.write(SCENE.format(head=match.place(), middle=numbers(MIDDLE), views="\n".join(views)))
