"""Writes a map's scene: level.py has its rooms, this file what a match needs in them.

    scene = MapScene(level, air=..., sun=...)
    scene.add("Heist", "Vault", "Heist/PremiumVault", (0, 0, 10), 180)
    scene.save(mode)
"""
import os

import numpy as np

from kit import *
from level import MIDDLE

# What stands in an opening of each kind: its template, and how large that is when it is to be stretched.
IN_OPENINGS = {
    "Steel": ("Entities/g_door_anim", False),
    "Glass": ("Entities/g_door_glass", False),
    "Pane": ("Level/Window", True),
}

FENCE = 4.0  # metres that one covers

SCENE = """<!-- Written by tools/art/make-map. -->
<Scene>
	<Object name="Match" template="Level/Match"><Object name="Regular"><GameModeBase m_Gropu1="/Respawn/First" m_Gropu2="/Respawn/Second"/></Object></Object>
	<Object name="HUD" template="HUD/Match"/>
	<Object name="Air" position="{middle}"><RenderSettings {air}/></Object>
	<Object name="Sun" position="{middle}" rotation="{sun_turn}"><Light Kind="Directional" {sun}/></Object>
{groups}
</Scene>
"""


class MapScene:
    def __init__(self, level, air, sun, sun_turn):
        self.level = level
        self.air, self.sun, self.sun_turn = air, sun, sun_turn
        self.groups = {}  # name of each with its lines
        self._names = {}

    def add(self, group, name, template=None, at=(0, 0, 0), turned=0.0, inside="", attributes=""):
        """An object in the group; those of equal names are numbered."""
        number = self._names[group, name] = self._names.get((group, name), 0) + 1
        name = name if number == 1 else f"{name}{number}"
        turned = turned if isinstance(turned, tuple) else (0, turned, 0)
        spin = f' rotation="{numbers(turned, 2)}"' if any(turned) else ""
        using = f' template="{template}"' if template else ""
        head = f'<Object name="{name}"{using} position="{numbers(at, 3)}"{spin}{attributes}'
        self.groups.setdefault(group, []).append(f"{head}>{inside}</Object>" if inside else head + "/>")

    def camera(self, name, kind, at, turned, field_of_view=60):
        inside = (
            f'<Camera FieldOfView="{field_of_view}" FarPlane="300"/><AudioListener/>'
            f'<PostProcessing Profile="{self.profile}"/><CameraIdentification m_CameraType="{kind}"/>'
        )
        self.add("Cameras", name, at=at, turned=turned, inside=inside)

    @property
    def profile(self):
        return "Postprocess/Post-ProcessingProfile-" + self.level.name

    def hints(self, guns, mines):
        """(x, z, looking) of guns, (x, z) of mines."""
        for x, z, yaw in guns:
            self.add("Hints", "Gun", at=(x, 0.05, z), turned=yaw, inside='<SentryGunHint radius="1.5"/>')
        for x, z in mines:
            self.add("Hints", "Mine", at=(x, 0.05, z), inside='<TripMineHint radius="1.5"/>')

    def respawn(self, **points):
        """First and Second, each with the points of the heisters and of the police: (x, z, looking)."""
        for group, sides in points.items():
            names = []
            for side, places in zip(("Red", "Blue"), sides):
                for number, (x, z, yaw) in enumerate(places, 1):
                    names.append(f"{group}{side}{number}")
                    inside = f'<PlayerRespawnPoint m_RespawnerType="Team{side}"/>'
                    self.add("Respawn", names[-1], at=(x, 0.05, z), turned=yaw, inside=inside)
            items = "".join(f"<Item>../{name}</Item>" for name in names)
            first = ' m_PrimaryRespawner="true"' if group == "First" else ""
            self.add("Respawn", group, inside=f"<PlayerRespawnTrigger{first}><m_Respawners>{items}</m_Respawners></PlayerRespawnTrigger>")

    def fence(self, name, begin, end):
        """Between two corners (x, z), closed until a round begins."""
        begin, end = vec(begin[0], 0, begin[1]), vec(end[0], 0, end[1])
        length = np.linalg.norm(end - begin)
        along = (end - begin) / length
        count = int(np.ceil(length / FENCE - 0.01))
        for number in range(count):
            middle = min(FENCE * (number + 0.5), length - FENCE / 2)
            self.add("SceneBlockers", name, "Level/StartFence", begin + along * middle, np.degrees(np.arctan2(-along[2], along[0])))

    def vault(self, x, z, turned, floor=0.0):
        """Bots leap over a railing there, both ways."""
        at = vec(x, floor + 0.05, z) - turn(y=turned) @ vec(0, 0, 0.85)
        self.add("Links", "Vault", "Level/VaultLink", at, turned)

    def drop(self, x, z, turned, floor):
        """Bots drop from an edge there."""
        self.add("Links", "Drop", "Level/FallLink", vec(x, floor + 0.05, z) - turn(y=turned) @ vec(0, 0, 0.6), turned)

    def _fill_openings(self):
        for opening in self.level.openings:
            if opening.kind not in IN_OPENINGS:
                continue
            template, is_stretched = IN_OPENINGS[opening.kind]
            turned = 0 if self._is_across(opening) else 90
            size, at = "", vec(opening.at)
            if is_stretched:
                size = f' scale="{numbers((opening.width, opening.top - opening.bottom, 1), 3)}"'
                at = at + vec(0, (opening.top + opening.bottom) / 2, 0)
            self.add("Doors" if not is_stretched else "Windows", opening.kind, template, at, turned, attributes=size)

    def _is_across(self, opening):
        """Whether its wall runs from west to east."""
        x, _, z = opening.at
        for area in opening.areas:
            for low, high in self.level.areas[area].boxes:
                if min(abs(z - low[2]), abs(z - high[2])) < 0.05 and low[0] < x < high[0]:
                    return True
        return False

    def _solids(self):
        by_surface = {}
        for solid in self.level.solids:
            by_surface.setdefault(solid.surface, []).append(solid)
        for surface, solids in by_surface.items():
            kind = f'<SoundParticleMaterial m_Material="{surface}"/>'
            for at, size, turned, _ in solids:
                self.add("Solids", surface, at=at, turned=turned, inside=f'<BoxCollider Size="{numbers(size, 3)}"/>{kind}')

    def save(self, lightmaps=None):
        """`lightmaps`: the number of each area's lightmap, or none for a draft without light."""
        self._fill_openings()
        self._solids()
        baked = f'Baked="Lightmaps/{self.level.name}" ' if lightmaps else ""
        heads = {
            "Cameras": "<CameraProfileManager/>",
            "SceneBlockers": '<NetEntity State="B_SceneBlocker"/><SceneBlockersManager/><NetSceneBlocker/>',
        }
        lines = []
        for group, objects in self.groups.items():
            lines.append(f'\t<Object name="{group}" position="{numbers(MIDDLE)}">{heads.get(group, "")}')
            lines += ["\t\t" + text for text in objects] + ["\t</Object>"]
        lines.append('\t<Object name="Areas">')
        for area in self.level.areas:
            light = f' Lightmap="{lightmaps[area]}" CastsShadow="false"' if lightmaps else ""
            lines.append(f'\t\t<Object name="{area}"><MeshRenderer Mesh="{self.level.model_path(area)}"{light}/></Object>')
        lines.append("\t</Object>")
        text = SCENE.format(
            middle=numbers(MIDDLE), air=baked + self.air, sun=self.sun, sun_turn=numbers((*self.sun_turn, 0)), groups="\n".join(lines)
        )
        with open(os.path.join(DATA, "scenes", self.level.name + ".xml"), "w") as file:
            file.write(text)
