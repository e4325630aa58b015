"""Writes a map's scene. level.py creates its geometry; this file adds what a match needs.

    scene = MapScene(level, air=..., sun=...)
    scene.add("Heist", "Vault", "Heist/PremiumVault", (0, 0, 10), 180)
    scene.save(mode)
"""
import os
from xml.sax.saxutils import escape

import numpy as np

from kit import *
from level import AIR, BARS, BORDER, DETAILS, MIDDLE, WALL

# Template for each kind of opening, and whether it is scaled to fit.
IN_OPENINGS = {
    "Steel": ("Entities/g_door_anim", False),
    "Glass": ("Entities/g_door_glass", False),
    "Pane": ("Level/Window", True),
}

# Bullet penetration by surface: fraction of the damage that remains, and maximum thickness in metres.
PENETRATED = {"Glass": (0.8, 0.6), "Paper": (0.6, 0.75), "Wood": (0.5, 0.35)}

SHIELD = ' layer="25"'  # layer that blocks bullets, but not players
FENCED = ' layer="20"'  # layer that blocks players, but neither bullets nor sight
RAILING = 0.1  # metres; maximum depth of bars with gaps between them

HIGHEST_SILL = 1.5  # metres; higher openings are windows above doors
AIR_DEPTH = 0.1  # metres on both sides of the border between outdoor areas; less than the depth of a house's corner
FIELD_OF_VIEW = 62  # degrees; the players'
FENCE = 4.0  # metres; width of one fence template
ALARM = "#ff4030"

SCENE = """<!-- Written by tools/art/make-map. -->
<Scene>
	<Object name="Match" template="Level/Match"><Object name="Regular"><GameModeBase m_Gropu1="/Respawn/First" m_Gropu2="/Respawn/Second"/></Object></Object>
	<Object name="HUD" template="HUD/Match"/>
{place}
{match}
</Scene>
"""

# Components of the groups' own objects.
HEADS = {
    "Lights": (
        "<LightMapManipulator_Wrapper><m_Shaders><Item><m_SourceShaders><Item>Lit</Item></m_SourceShaders>"
        f"<m_LumoraShaders>{'<Item>LitBlended</Item>' * 5}</m_LumoraShaders></Item></m_Shaders></LightMapManipulator_Wrapper>"
    ),
    "Cameras": "<CameraProfileManager/>",
    "SceneBlockers": '<NetEntity State="B_SceneBlocker"/><SceneBlockersManager/><NetSceneBlocker/>',
}
# Clouds above the roofs: (degrees from the sun's direction, pitch, width in metres). The fog gives them their colour.
CLOUDS = ((34, 33, 70), (62, 22, 120), (98, 31, 90), (136, 24, 110), (168, 34, 80), (200, 23, 120), (236, 30, 100), (270, 22, 90), (300, 34, 110), (330, 24, 80))
CLOUDS_AWAY = 240.0  # metres from the centre
CLOUD_SHAPES = 4
VIEWER = 'm_LayerMask="-2147483648"'  # culling trigger that follows the camera, on layer 31
# Groups that a map without a match has, too.
SEEN = ("Clouds", "Details", "Lights", "Heist", "Doors", "Windows", "Aprons", "Signs", "Sectors", "Portals", "Screens")


def facing(doors, *places):
    """Returns spawn points (x, z, yaw) that face the nearest door, so that players see a way in."""
    starts = []
    for x, z in places:
        door_x, door_z = min(doors, key=lambda door: np.hypot(door[0] - x, door[1] - z))
        starts.append((x, z, round(float(np.degrees(np.arctan2(door_x - x, door_z - z))) % 360)))
    return tuple(starts)


class MapScene:
    def __init__(self, level, air, sun, sun_turn):
        self.level = level
        self.lightmaps = None  # lightmap index of each area; None for a draft without lightmaps
        self.air, self.sun, self.sun_turn = air, sun, sun_turn
        self.groups = {}  # XML lines by group name
        self._names = {}
        self._fill_openings()
        self._sectors()
        self._screens()
        self._clouds()
        self._details()

    def add(self, group, name, template=None, at=(0, 0, 0), turned=0.0, inside="", attributes=""):
        """Adds an object to a group. Equal names get a number."""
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
            f'<PostProcessing Profile="{self.profile}"/><OcclusionCullingSwitcher/><CameraIdentification m_CameraType="{kind}"/>'
        )
        self.add("Cameras", name, at=at, turned=turned, inside=inside)

    @property
    def profile(self):
        return "Postprocess/Post-ProcessingProfile-" + self.level.name

    def hints(self, guns, mines):
        """Adds positions where bots place sentry guns (x, z, yaw) and mines (x, z): on the ways to a safe, not where
        their own team stands."""
        for x, z, yaw in guns:
            self.add("Hints", "Gun", at=(x, 0.05, z), turned=yaw, inside='<SentryGunHint radius="1.5"/>')
        for x, z in mines:
            self.add("Hints", "Mine", at=(x, 0.05, z), inside='<TripMineHint radius="1.5"/>')

    def respawn(self, **points):
        """Adds spawn points. points: First and Second, each with lists of (x, z, yaw) for heisters and police."""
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
        """Adds a fence between two points (x, z) that stays closed until the round starts."""
        begin, end = vec(begin[0], 0, begin[1]), vec(end[0], 0, end[1])
        length = np.linalg.norm(end - begin)
        along = (end - begin) / length
        count = int(np.ceil(length / FENCE - 0.01))
        for number in range(count):
            middle = FENCE * (number + 0.5)
            spare = max(middle - (length - FENCE / 2), 0)
            # The last segment overlaps the previous one, so it is shifted sideways by the width of a board.
            at = begin + along * (middle - spare) + vec(-along[2], 0, along[0]) * (0.1 if spare > 0.01 else 0)
            self.add("SceneBlockers", name, "Level/StartFence", at, np.degrees(np.arctan2(-along[2], along[0])))

    def sign(self, text, at, turned, height, color):
        """Adds text with letters of the given height in metres, readable from -z."""
        size = f"{len(text) * 70 + 200} 130"
        label = f'<Label Text="{escape(text)}" Font="Play-Bold" FontSize="100" Align="Center" Color="{color}" IsPointerTarget="false"/>'
        inside = f'<Canvas Mode="World"/><UiRect Size="{size}"/><Object name="Text" layer="5"><UiRect Size="{size}"/>{label}</Object>'
        scale = numbers([height / 72] * 3, 5)
        self.add("Signs", "Sign", at=at, turned=turned, inside=inside, attributes=f' layer="5" scale="{scale}"')

    def pointer(self, text, at, turned, is_left):
        """Adds a signpost on a wall that points left or right."""
        self.add("Signs", "Board", at=at, turned=(turned + 180 * is_left) % 360, inside='<MeshRenderer Mesh="Models/Signposts/Board"/>')
        self.sign(text, vec(at) + turn(y=turned) @ vec(0.15 * (1 if is_left else -1), 0, -0.06), turned, 0.44, "#6d4f66")

    def backlight(self, at, size, material):
        """Adds a uniformly bright surface behind glass that players can't reach. The light baker ignores it."""
        inside = f'<MeshRenderer Mesh="Shapes/Box" Material="{material}" CastsShadow="false"/>'
        self.add("Windows", "Backlight", at=at, inside=inside, attributes=f' scale="{numbers(size, 3)}"')

    def tutorial(self, *stages):
        """Adds the bots' positions in the tutorial. Each stage is (x, z, radius, *waypoints)."""
        for number, (x, z, reach, *points) in enumerate(stages, 1):
            way = "".join(f'<Object name="Point{place}" position="{numbers((px - x, 0, pz - z))}"/>' for place, (px, pz) in enumerate(points, 1))
            items = "".join(f"<Item>Point{place}</Item>" for place in range(1, len(points) + 1))
            manager = f'<TutorialAIManager m_Pivot="." m_Range="{reach}"><m_MoveBetweenPoints>{items}</m_MoveBetweenPoints></TutorialAIManager>'
            self.add("Tutorial", f"Stage{number}", at=(x, 0.05, z), inside=manager + way)
        items = "".join(f"<Item>Stage{number}</Item>" for number in range(1, len(stages) + 1))
        HEADS["Tutorial"] = f"<TutorialAIManagerList><m_TutorialAIManagers>{items}</m_TutorialAIManagers></TutorialAIManagerList>"

    def ambience(self, everywhere, **rooms):
        """Adds background sounds: a global clip, and positional ones as clip=(x, z, radius in metres)."""
        head = '<AudioSource Clip="Sounds/Ambience/{}" Loop="true" OutputGroup="AudioMixer:Environment" {}/>'
        self.add("Ambience", "Everywhere", inside=head.format(everywhere, 'Volume="0.7"'))
        for clip, (x, z, near) in rooms.items():
            where = f'Volume="0.5" SpatialBlend="1" MinDistance="{near / 2}" MaxDistance="{near * 2}" Rolloff="Linear"'
            self.add("Ambience", clip, at=(x, 2, z), inside=head.format(clip, where))

    def main_vault(self, at, turned, middle, siren=(2.2, 3.05, 0.45), drill=""):
        """Adds the main vault. Its alarm light flashes while the door is open. middle: centre of the vault room; drill:
        XML that overrides the drill's times."""
        self.add("Heist", "Vault", "Heist/PremiumVault", at, turned, inside=(
            f'<Object name="Drill">{drill}<LumoraEffectSetInitialStateSwitcher new="true" m_LightMapRegion="/Lights/Vault"/></Object>'
            '<Object name="Opened"><LumoraEffectStrobeSwitcher new="true" m_LightMapRegion="/Lights/Vault" m_OnTime="0.45" '
            'm_OnRandomRange="0" m_OffTime="0.55" m_OffRandomRange="0" m_Duration="25" m_FinishOn="false"/></Object>'
            f'<Object name="Siren" position="{numbers(siren)}"/>'
        ))
        lamp = f'<Object name="Alarm" position="{numbers(middle)}"><Light Color="{ALARM}" Intensity="1.6" Range="4.5"/></Object>'
        self._region("Vault", '<Item><m_Lights><Item>Alarm</Item></m_Lights></Item>', (
            "<Item/><Item><m_LightGroupCombination><Item>0</Item></m_LightGroupCombination></Item>"
        ), lamp)

    def play_of_light(self, area, *strobes):
        """Animates the lamps from Level.add_play_of_light(). strobes: seconds on and off for each colour."""
        effects = "".join(
            f'<Object name="Play{number}"><LumoraEffectStrobeBlending m_LightMapRegion=".." m_LightMapIndex="{number}" m_OffWeight="0.3" '
            f'm_OnTime="{on}" m_OnRandomRange="{on / 2}" m_OffTime="{off}" m_OffRandomRange="{off / 2}"/></Object>'
            for number, (on, off) in enumerate(strobes, 1)
        )
        steady = '<LumoraEffectSetInitialStateBlending m_LightMapRegion="."><m_VersionsToSet><Item>0</Item></m_VersionsToSet></LumoraEffectSetInitialStateBlending>'
        self._region(area, "", '<Item m_WantBlendThis="true"/>' * (len(strobes) + 1), steady + effects)

    def _region(self, area, groups, versions, inside):
        models = "".join(f"<Item>/Areas/{name}</Item>" for name in self.level.model_names(area))
        light = lambda number: f' m_LightMapFar="Lightmaps/{self.level.name}{area}{number}"' if self.level.is_lit else ""
        versions_of_light = range(len(self.level.regions[area].versions))
        lightmaps = "".join(f'<Item m_BlendingIndex="{number}"{light(number)}/>' for number in versions_of_light)
        self.add("Lights", area, inside=(
            f"<LightMapRegion_Wrapper><m_LightGroups>{groups}</m_LightGroups><m_LightMapVersionDefinitions>{versions}</m_LightMapVersionDefinitions>"
            f"<m_BuiltLightMapVersions><Item><m_MeshRenderers>{models}</m_MeshRenderers><m_LightMapVersions>{lightmaps}</m_LightMapVersions>"
            f"</Item></m_BuiltLightMapVersions></LightMapRegion_Wrapper>{inside}"
        ))

    def music(self, clip, at, near):
        """Adds positional music that follows the music volume setting. near: range in metres."""
        where = f'Volume="0.35" SpatialBlend="1" MinDistance="{near / 8}" MaxDistance="{near}" Rolloff="Linear"'
        self.add("Ambience", "Music", at=at, inside=f'<AudioSource Clip="Sounds/Music/{clip}" Loop="true" {where}/><MusicVolume/>')

    def dead_zone(self, at, size, sound=""):
        """Adds a trigger that kills every character in it. sound: heard where a character falls in."""
        heard = f' m_Sound="Sounds/Level/{sound}"' if sound else ""
        self.add("DeadZones", "DeadZone", at=at, inside=f'<BoxCollider IsTrigger="true" Size="{numbers(size)}"/><DeadZone{heard}/>')

    def vault(self, x, z, turned, floor=0.0):
        """Adds a navigation link (off-mesh link) over a railing, in both directions."""
        at = vec(x, floor + 0.05, z) - turn(y=turned) @ vec(0, 0, 0.85)
        self.add("Links", "Vault", "Level/VaultLink", at, turned)

    def drop(self, x, z, turned, floor):
        """Adds a navigation link down from an edge."""
        self.add("Links", "Drop", "Level/FallLink", vec(x, floor + 0.05, z) - turn(y=turned) @ vec(0, 0, 0.6), turned)

    def _fill_openings(self):
        for opening in self.level.openings:
            if opening.kind not in IN_OPENINGS:
                continue
            template, is_stretched = IN_OPENINGS[opening.kind]
            turned = 0 if self._is_across(opening) else 90
            size, at, inside = "", vec(opening.at), ""
            if is_stretched:
                size = f' scale="{numbers((opening.width, opening.top - opening.bottom, 1), 3)}"'
                at = at + vec(0, (opening.top + opening.bottom) / 2, 0)
            elif opening.kind == "Steel" and len(opening.areas) == 2:
                inside = f'<MovingDoor m_Portal="/Portals/{"".join(sorted(opening.areas))}"/>'
            self.add("Doors" if not is_stretched else "Windows", opening.kind, template, at, turned, inside, size)
            if opening.kind == "Pane" and 0 < opening.bottom < HIGHEST_SILL:
                self._apron(opening, turned)

    def _apron(self, opening, turned):
        """Fills the gap in the wall between a window's sill and the plinth."""
        core = '<MeshRenderer Mesh="Shapes/Box" Material="Materials/Concrete" CastsShadow="false"/>'
        size = f' scale="{numbers((opening.width + 0.46, opening.bottom - 0.06, WALL - 0.04), 3)}"'
        self.add("Aprons", "Apron", at=vec(opening.at) + (0, opening.bottom / 2, 0), turned=turned, inside=core, attributes=size)

    def _is_across(self, opening):
        """Returns whether its wall runs from west to east."""
        x, _, z = opening.at
        parts = [self.level.areas[area] for area in opening.areas]
        return any(min(abs(z - part.low[2]), abs(z - part.high[2])) < 0.05 and part.low[0] < x < part.high[0] for part in parts)

    def _solids(self):
        by_surface = {}
        for solid in self.level.all_solids():
            by_surface.setdefault(solid.surface, []).append(solid)
        for at, size, turned, *_ in by_surface.pop(BORDER, ()):
            self.add("Solids", BORDER, at=at, turned=turned, inside=f'<BoxCollider Size="{numbers(size, 3)}"/>', attributes=FENCED)
        for surface, solids in by_surface.items():
            left, thickest = PENETRATED.get(surface, (0, 0))
            for at, size, turned, _, is_floor, takes_holes, stops_people in solids:
                thickness, width, _ = sorted(size)
                penetration = f' m_Penetration="{left}"' if thickness <= thickest < width and not is_floor else ""
                holes = ' m_DoDecal="false"' if surface == BARS or not takes_holes else ""
                kind = f'<SoundParticleMaterial m_Material="{surface}"{penetration}{holes}/>'
                layer = SHIELD if not stops_people else FENCED if surface == BARS and thickness < RAILING else ""
                self.add("Solids", surface, at=at, turned=turned, inside=f'<BoxCollider Size="{numbers(size, 3)}"/>{kind}', attributes=layer)

    def _sectors(self):
        """Portal culling: only areas visible from the camera's own area through open portals are rendered. Two areas
        share one portal around all openings between them. It is open while it is in view, or while one of its steel
        doors is open."""
        portals = {}
        for opening in self.level.openings:
            if len(opening.areas) == 2:
                portals.setdefault(tuple(sorted(opening.areas)), []).append(opening)
        neighbours = {area: [(other, None) for other in sorted(part.open_to)] for area, part in self.level.areas.items()}
        for (one, other), openings in portals.items():
            name = one + other
            neighbours[one].append((other, name))
            neighbours[other].append((one, name))
            self._portal(name, (one, other), openings)
        for area, part in self.level.areas.items():
            joined = "".join(
                f'<Item{f" m_Portal={chr(34)}/Portals/{portal}{chr(34)}" if portal else ""} m_Sector="/Sectors/{other}"/>'
                for other, portal in neighbours[area]
            )
            horizon = "".join(f"<Item>/Areas/{side}</Item>" for side in self.level.horizon_names(area))
            shared = f"<m_SharedMeshRenderers>{horizon}</m_SharedMeshRenderers>" if part.is_outside else ""
            models = "".join(f"<Item>/Areas/{name}</Item>" for name in self.level.model_names(area))
            inside = (
                f'<BoxCollider IsTrigger="true" Size="{numbers(part.high - part.low)}"/><Sector_Wrapper {VIEWER} m_UseOcclusionCulling="true">'
                f"<m_Neighbours>{joined}</m_Neighbours><m_MeshRenderers><Item><m_MeshRenderers>{models}"
                f"</m_MeshRenderers>{shared}</Item></m_MeshRenderers>{self._played(area)}</Sector_Wrapper>"
            )
            self.add("Sectors", area, at=(part.low + part.high) / 2, inside=inside, attributes=' layer="31"')

    def _played(self, area):
        """Lets the area's light effects run only while the area is visible."""
        region = self.level.regions.get(area)
        if region is None or not region.is_blended:
            return ""
        effects = "".join(f'<Item Object="/Lights/{area}/Play{number}" Component="LumoraEffectStrobeBlending"/>' for number in range(1, len(region.versions)))
        return f"<m_Scripts><Item><m_Objects>{effects}</m_Objects></Item></m_Scripts>"

    def _screens(self):
        """Adds occluders: what is behind them isn't rendered and doesn't open portals."""
        for at, size, turned, *_ in self.level.all_screens():
            self.add("Screens", "Wall", at=at, turned=turned, inside="<OcclusionPortal/>", attributes=f' scale="{numbers(size, 3)}"')

    def _details(self):
        """Hides the small parts of distant rooms and houses."""
        for name, distance, middle in self.level.details():
            share = 1 / (2 * distance * np.tan(np.radians(FIELD_OF_VIEW / 2)))
            levels = f'<Levels><Item Height="{numbers((share,))}"><Renderers><Item>/Areas/{name}</Item></Renderers></Item></Levels>'
            self.add("Details", name.removesuffix(DETAILS), at=middle, inside=f'<LodGroup Size="1">{levels}</LodGroup>')

    def _clouds(self):
        for number, (yaw, pitch, width) in enumerate(CLOUDS):
            turned = -pitch, (self.sun_turn[1] + 180 + yaw) % 360, 0
            inside = f'<MeshRenderer Mesh="Shapes/Quad" Material="Materials/Clouds/Cloud{number % CLOUD_SHAPES}" CastsShadow="false"/>'
            size = f' scale="{numbers((width, width / 4, 1))}"'
            self.add("Clouds", "Cloud", at=turn(*turned) @ vec(0, 0, CLOUDS_AWAY), turned=turned, inside=inside, attributes=size)

    def _portal(self, name, areas, openings):
        corners = []
        for opening in openings:
            half = vec(opening.width / 2, 0, 0) if self._is_across(opening) else vec(0, 0, opening.width / 2)
            thick = (vec(1, 0, 1) - half / opening.width * 2) * (AIR_DEPTH if opening.kind == AIR else WALL)
            for y, way in ((opening.bottom, -1), (opening.top, 1)):
                corners.append(vec(opening.at) + (0, y, 0) + way * (half + thick))
        low, high = np.min(corners, 0), np.max(corners, 0)
        sides = "".join(f"<Item>/Sectors/{area}</Item>" for area in areas)
        inside = f'<Portal_Wrapper {VIEWER} m_OpenNeighborSectorsWhenInside="true"><m_NeighborSectors>{sides}</m_NeighborSectors></Portal_Wrapper>'
        if any(opening.kind != "Steel" for opening in openings):
            # The box is invisible; the component only checks whether it is in view.
            inside += '<MeshRenderer Mesh="Shapes/Box" CastsShadow="false"/><PortalOpenCloseBasedOnOCC_Wrapper/>'
        attributes = f' layer="31" scale="{numbers(high - low)}"'
        self.add("Portals", name, at=(low + high) / 2, inside=inside, attributes=attributes)

    def place(self):
        """Returns the visible part of the scene, without the match, as XML."""
        baked = f'Baked="Lightmaps/{self.level.name}" ' if self.lightmaps else ""
        middle = numbers(MIDDLE)
        lines = [
            f'\t<Object name="Air" position="{middle}"><RenderSettings {baked}{self.air}/></Object>',
            f'\t<Object name="Sun" position="{middle}" rotation="{numbers((*self.sun_turn, 0))}"><Light Kind="Directional" {self.sun}/></Object>',
            '\t<Object name="Areas">',
        ]
        for name in (*(name for area in self.level.areas for name in self.level.model_names(area)), *self.level.horizon_names()):
            light = f' Lightmap="{self.lightmaps[name]}" CastsShadow="false"' if self.lightmaps else ""
            lines.append(f'\t\t<Object name="{name}"><MeshRenderer Mesh="{self.level.model_path(name)}"{light}/></Object>')
        if self.lightmaps:
            lines[2:2] = [f'\t<Object name="LightLevels"><LightMapSwitcher_Wrapper m_Path="{self.level.name}"/></Object>']
            lines.append(f'\t\t<Object name="Shade"><MeshRenderer Mesh="{self.level.model_path("Shade")}" IsOnlyShadow="true"/></Object>')
        return "\n".join([*lines, "\t</Object>", *self._groups(SEEN)])

    def _groups(self, names):
        for name in names:
            if name in self.groups:
                yield f'\t<Object name="{name}" position="{numbers(MIDDLE)}">{HEADS.get(name, "")}'
                yield from ("\t\t" + text for text in self.groups[name])
                yield "\t</Object>"

    def save(self):
        self._solids()
        self.dead_zone((0, -20, 0), (200, 4, 200))
        match = self._groups([name for name in self.groups if name not in SEEN])
        with open(os.path.join(DATA, "scenes", self.level.name + ".xml"), "w") as file:
            file.write(SCENE.format(place=self.place(), match="\n".join(match)))
