"""Builds a map's geometry: rooms and facades with their openings, the props in them, and the colliders.

    level = Level("HarborBank")
    level.opening((-2, 0, -14), 3.2, 2.8, "Glass")
    level.room("Hall", (-12, -14), (12, 10), 6.4, HALL)
    level.put("Hall", furnishing.column, (6, 0, 2), solid=(0.8, 6, 0.8))

Metres from the centre of the map; x is east, z is north. Walls are centred on the lines between rooms, and each room
draws its own half. Add openings before the rooms that they connect.

A rotation of 0 faces north, 90 east: this holds for players, cameras, safes and the vault door. Props drawn by `put`
have their front at -z, so a desk, a shelf or the gate around the vault door faces south at 0 and west at 90.

map_scene.py writes the scene itself.
"""
import os
from typing import NamedTuple

import numpy as np

from kit import *
from kit.model import LAID as ON_FLOOR
from kit.rays import Rays

MIDDLE = vec(60, 0, 60)  # the map's centre in world space; keeps it away from the world's origin
WALL = 0.3
HORIZON = "Horizon"
SLAB = 0.2  # metres between a ceiling and the floor above it
HIGHEST_FLOOR = 0.6  # metres; maximum distance of a floor from the ceiling below it

STEPS = 12  # per flight of stairs
TREAD = 0.06  # metres; thickness of the boards
MOST_SLENDER = 25  # length of a raised floor's collider by its width; grenades pass through needles, or hang below them
ABOVE_RAMP = 0.25  # metres; height of the walls along stairs above their ramp
BELOW_RAMP = 0.1  # metres between the ramp of stairs and the boxes below it; too low for a grenade
OUTSIDE_TEXELS = 0.45
ALARM_LIGHT = vec(1, 0.1, 0.06) * 3.2
DIM = 0.3  # fraction of a room's lamps that is left during an alarm
# Metres. Protruding parts of a facade are left out of its shadow caster, because they would put all of it in the shade.
CORNICES = (0.36, 0.3, 1.0)
LARGE_PART = 0.1  # fraction of a house's largest face; smaller parts are left out, too
SMALLEST_SHADE = 1.05  # metres; smaller shapes cast no shadow
LEAST_SCREEN = 0.8  # metres; minimum width of an occluder
LOWEST_SCREEN = 3.9  # metres; minimum height of an occluder, that of the rooms beside a hall
LOW_SILL = 1.0  # metres; wall panels continue below higher windows
LEAST_RELIEF, LOWEST_RELIEF = 0.3, 0.05  # metres; smaller or thinner trim doesn't stop bullets
CASING = 0.16  # metres on both sides of an opening
SEAM = 0.004  # metres; offset between coplanar surfaces, against z-fighting
FLAT = 0.08  # metres; lower props have no collider
ONE_BOX = 1.3  # metres; lower props get a single box collider, because characters slide around it more smoothly
MOST_BOXES = 4  # maximum number of colliders of a taller prop
SLICE = 0.2  # metres; vertical resolution for finding colliders
LEAST_FACE = 0.02  # square metres; smaller parts such as a car's mirror or a handle are ignored
MOST_AIR = 0.15  # maximum empty fraction of a collider; otherwise bullet holes would float in the air
HOLE_STEPS = np.linspace(0.06, 0.94, 7)  # sample positions across a collider's side, to find floating bullet holes
HOLE_DEPTH = 0.08  # metres; larger gaps in front of a round column or a sloping bonnet make a bullet hole float
MOST_HANGING = 0.3  # maximum fraction of floating holes; above it the collider gets no bullet holes
BARS = "MetalNoDecal"  # surface of grilles and railings
PAVING_STONE, WOVEN = "Default", "Paper"  # physical surfaces of floors
# The physical surface of each ground material, for footsteps and bullet impacts. Materials that aren't listed have that
# of the floor below.
UNDERFOOT = dict.fromkeys(("Paving", "Setts", "Slabs"), PAVING_STONE) | dict.fromkeys(("Terrazzo", "Tiles", "Checks", "Floor"), "Marble")
UNDERFOOT |= dict.fromkeys(("Planks", "Boards", "Parquet"), "Wood") | dict.fromkeys(("Carpet", "Facets"), WOVEN) | {"Asphalt": "Concrete"}
LAID = 0.03  # metres; maximum height of rugs and decals above their floor
SIDES = "East", "West", "North", "South"
FRONT = "Front"
FRONT_DEPTH, FRONT_HEIGHT = 8.0, 4.2  # metres beyond the boundary and above the ground: see Level.fronts
DETAILS = "Details"
SMALL_PART = 0.6  # metres
CORE_TOP = 6.0  # metres; lower than the walls that hide an area's core
FARTHEST_SHADE = 45.0  # metres from the centre; maximum distance of shadow casters
SHADE_STEPS = np.linspace(0.02, 0.98, 9)  # sample positions on a face for testing whether the sun reaches it


class Finish(NamedTuple):
    """The materials and trim of a room or a facade."""

    wall: Paint
    floor: Paint = None
    ceiling: Paint = None
    wall_material: str = PLAIN
    floor_material: str = PLAIN
    rows: tuple = ()  # trim along the walls: (from height, to height, depth, paint)
    top_rows: tuple = ()  # the same, with heights relative to the ceiling
    frame: object = None  # callback that draws an opening's frame: frame(model, opening)
    pillar: object = None  # callback that draws a pillar between openings: pillar(model, height)
    pillars_every: float = 4.0
    surface: str = "Concrete"  # physical surface for bullets, unless the walls are of brick
    ceiling_material: str = PLAIN
    panel: object = None  # callback that draws a wall panel between openings: panel(model, width)
    panels_every: float = 1.1


class Opening(NamedTuple):
    at: tuple  # centre, on the floor
    width: float
    top: float  # metres above the floor, like bottom
    bottom: float
    kind: str  # see IN_OPENINGS in map_scene.py
    areas: list  # names of the areas that it connects


AIR = "Air"  # an opening without a wall, between outdoor areas
HIGHEST_VIEW = 7.2  # metres; slightly below the roofs, so that houses occlude what is behind them
BORDER = "Border"  # pseudo-surface of the map's invisible boundary


class Solid(NamedTuple):
    at: tuple
    size: tuple
    turned: tuple
    surface: str
    is_floor: bool = False  # bullets can't penetrate it, however thin it is
    takes_holes: bool = True
    stops_people: bool = True  # otherwise only bullets


class Floor(NamedTuple):
    """A walkable floor, or a covering on one."""

    low: tuple  # opposite corners (x, z)
    high: tuple
    height: float
    surface: str
    thick: float = 0.0


class Area:
    """A part of the map that is shown or hidden as a whole (a sector)."""

    def __init__(self, low, high, is_outside):
        self.model = Model()
        self.low, self.high = vec(low), vec(high)
        self.is_outside = is_outside
        self.texels = OUTSIDE_TEXELS if is_outside else 1.0  # relative lightmap resolution
        self.open_to = set()  # adjacent areas without a wall between them
        self.core = 0.0  # see Level.area()


class Level:
    def __init__(self, name):
        self.name = name
        self.areas = {}
        # Unreachable scenery, visible from all outdoor areas.
        self.horizon = Area((0, 0, 0), (0, 0, 0), True)
        self.horizon.texels = 0.05
        # Outdoor areas at each side of the map, such as {"North": ("Yard",)}. The ground floors of the houses there get a
        # model of their own, which is hidden together with these areas.
        self.fronts = {}
        # Where such a model is cut into several, in metres along its side, so that walls can hide more of it.
        self.front_cuts = {}
        # Distance in metres beyond which a room's small parts aren't drawn, such as handles and papers. It is 20 % shorter at
        # Low quality, and must still be longer than the room.
        self.detail_distances = {}
        # The same for the small parts of the houses in `fronts`, such as the goods in their windows. 0 always draws them.
        self.front_detail_distance = 0.0
        self.openings = []
        self.solids = []
        self.floors = []  # walkable
        self.ceilings = []  # `height` is that of the lower side
        self.covers = []  # floor coverings; later ones are on top
        self.screens = {}  # occluders by position, for occlusion culling
        self.lamps = []
        self.regions = {}  # areas with several versions of their lightmap
        self.is_lit = True  # False: the scene has no lightmaps
        # Simplified copy of the map that casts the sun's shadows on dynamic objects.
        self.shade = Model(detail=FAR, smallest=SMALLEST_SHADE)

    def horizon_parts(self):
        """Yields (name, model) for each side of the map, so that sides outside the view can be culled."""
        corners, *_ = self.horizon.model.faces()
        east, _, north = (corners.mean(1) - MIDDLE).T
        is_across = np.abs(east) > np.abs(north)
        parts = dict(zip(SIDES, (is_across & (east > 0), is_across & (east <= 0), ~is_across & (north > 0), ~is_across & (north <= 0))))
        for side, areas in self.fronts.items():
            low = np.min([self.areas[area].low for area in areas], 0) - FRONT_DEPTH
            high = np.max([self.areas[area].high for area in areas], 0) + FRONT_DEPTH
            is_near = (east > low[0]) & (east < high[0]) & (north > low[2]) & (north < high[2]) & (corners[..., 1].max(1) < FRONT_HEIGHT)
            piece = np.searchsorted(self.front_cuts.get(side, ()), north if side in ("East", "West") else east)
            parts |= {name: parts[side] & is_near & (piece == number) for number, name in enumerate(self._front_names(side))}
            parts[side] = parts[side] & ~is_near
        if self.front_detail_distance:
            is_small = _find_details(self.horizon.model)
            for name in [name for name in parts if FRONT in name]:
                parts |= {name: parts[name] & ~is_small, name + DETAILS: parts[name] & is_small}
        for name, is_there in parts.items():
            yield HORIZON + name, _part_of(self.horizon.model, is_there)

    def _front_names(self, side):
        return [f"{side}{FRONT}{number or ''}" for number in range(len(self.front_cuts.get(side, ())) + 1)]

    def _front_details(self, fronts):
        return [name + DETAILS for name in fronts] if self.front_detail_distance else []

    def horizon_names(self, area=None):
        """Returns the names of the horizon's models: all of them, or those that an outdoor area can see."""
        fronts = [
            name
            for side, areas in self.fronts.items()
            for number, name in enumerate(self._front_names(side))
            if area is None or area in areas and self._adjoins(area, side, number)
        ]
        return [HORIZON + name for name in (*SIDES, *fronts, *self._front_details(fronts))]

    def _adjoins(self, area, side, number):
        """Returns whether an area adjoins a section between two of `front_cuts`. Others see it only through that area."""
        axis = 2 if side in ("East", "West") else 0
        ends = (-np.inf, *self.front_cuts.get(side, ()), np.inf)
        return self.areas[area].low[axis] < ends[number + 1] and self.areas[area].high[axis] > ends[number]

    def models(self):
        """Yields (name, model). Areas with blended lightmaps have one model per material, because the game can only
        replace the material of a whole model."""
        for area, part in self.areas.items():
            names = self.model_names(area)
            if len(names) == 1:
                yield area, part.model
                continue
            corners, *_, materials = part.model.faces()
            if part.core:
                across = np.abs(corners[..., 0] - MIDDLE[0] - (part.low + part.high)[0] / 2)
                is_core = (across.max(1) < part.core) & (corners[..., 1].max(1) < CORE_TOP)
                chosen = ~is_core, is_core
            elif area in self.detail_distances:
                is_small = _find_details(part.model)
                chosen = ~is_small, is_small
            else:
                chosen = [np.array([each == material for each in materials]) for material in sorted(set(materials))]
            for name, is_there in zip(names, chosen):
                yield name, _part_of(part.model, is_there)
        yield from self.horizon_parts()

    def details(self):
        """Yields the name of each model of small parts, the distance beyond which it isn't drawn, and its middle."""
        middle = lambda corners: corners.mean((0, 1)) - MIDDLE
        for area, distance in self.detail_distances.items():
            model = self.areas[area].model
            yield area + DETAILS, distance, middle(model.faces()[0][_find_details(model)])
        fronts = dict(self.horizon_parts()) if self.front_detail_distance else {}
        for name in self._front_details(name for side in self.fronts for name in self._front_names(side)):
            yield HORIZON + name, self.front_detail_distance, middle(fronts[HORIZON + name].faces()[0])

    def model_names(self, area):
        if self.areas[area].core:
            return [area, area + "Core"]
        if area in self.detail_distances:
            return [area, area + DETAILS]
        if area not in self.regions or not self.regions[area].is_blended:
            return [area]
        return [f"{area}{number}" for number in range(len(set(self.areas[area].model.faces()[5])))]

    def add_alarm(self, area, *lamps):
        """Gives the area an alternative lightmap for alarms: with these lamps, and its own ones dimmed. Call it after
        adding all other lamps."""
        own = self._lamps_of(area)
        dim = [lamp._replace(color=tuple(vec(lamp.color) * DIM)) for lamp in own]
        others = [lamp for lamp in self.lamps if lamp not in own]
        alarm = [Lamp(tuple(MIDDLE + vec(at)), tuple(color), size) for at, color, size in lamps]
        self._add_region(area, [self.lamps, [*others, *dim, *alarm]], False)

    def add_play_of_light(self, area, *colors):
        """Bakes the area's lamps of each colour separately, so that the game can animate their brightness. Call it
        after adding all lamps."""
        groups = [[lamp for lamp in self._lamps_of(area) if np.allclose(unit(vec(lamp.color)), unit(vec(color)))] for color in colors]
        steady = [lamp for lamp in self.lamps if not any(lamp in group for group in groups)]
        self._add_region(area, [steady, *([*steady, *group] for group in groups)], True)

    def _add_region(self, area, versions, is_blended):
        self.regions[area] = Region([], versions, is_blended)
        models = [self.model_path(name) for name in self.model_names(area)]
        self.regions[area] = self.regions[area]._replace(models=models)

    def _lamps_of(self, area):
        part = self.areas[area]
        return [lamp for lamp in self.lamps if (vec(lamp.at) > part.low + MIDDLE).all() and (vec(lamp.at) < part.high + MIDDLE).all()]

    def part(self, area):
        return self.horizon if area == HORIZON else self.areas[area]

    def model_path(self, area):
        return f"Models/{self.name}/{area}"

    def throw_shade(self, to_sun):
        """Reduces the shadow casters to the faces that the sun reaches first."""
        corners = self.shade.faces()[0]
        rays, way = Rays(corners), unit(to_sun)
        is_lit = np.zeros(len(corners), bool)
        for u in SHADE_STEPS:
            for v in SHADE_STEPS:
                a, b, c, d = corners.transpose(1, 0, 2)
                place = (a * (1 - u) + b * u) * (1 - v) + (d * (1 - u) + c * u) * v
                is_lit |= rays.is_free(place + way * 0.01, way) > 0
        is_lit &= np.abs(corners.mean(1) - MIDDLE).max(1) < FARTHEST_SHADE
        self.shade.keep(is_lit)
        # Shadow casters are invisible. Equal normals and colours let their faces share vertices, which halves the file.
        alike = lambda values, value: np.broadcast_to(vec(value), values.shape)
        self.shade.pieces = [
            (corners, alike(normals, (0, 1, 0)), alike(paints, INK), binds, texels, [PLAIN] * len(corners))
            for corners, normals, paints, binds, texels, _ in self.shade.pieces
        ]

    # Rooms

    def opening(self, at, width, top, kind="Open", bottom=0.0):
        self.openings.append(Opening(at, width, top, bottom, kind, []))

    def area(self, name, low, high, is_outside=True, core=0.0):
        """Adds a box-shaped area. Outdoor areas are visible from adjacent ones through an opening without a wall.
        core: what is this close to the centre, along x, gets a model of its own, so that a building can hide it."""
        part = self.areas[name] = Area(low, high, is_outside)
        part.core = core
        for other, there in self.areas.items():
            if is_outside and there.is_outside and there is not part:
                low, high = np.maximum(part.low, there.low), np.minimum(part.high, there.high)
                (width, _, depth), (x, _, z) = high - low, (low + high) / 2
                if min(width, depth) > 0.01:  # they overlap
                    self.join(name, other)
                elif min(width, depth) > -0.01 and max(width, depth) > 0.01:
                    self.openings.append(Opening((x, 0, z), max(width, depth), HIGHEST_VIEW, 0, AIR, [name, other]))

    def join(self, one, other):
        self.areas[one].open_to.add(other)
        self.areas[other].open_to.add(one)

    def room(self, area, low, high, height, finish, floor=0.0, sides="NESW", has_ceiling=True, has_floor=True):
        """low, high: opposite corners (x, z), on the centre lines of the walls."""
        (west, south), (east, north) = low, high
        self.area(area, (west, floor - 0.3, south), (east, floor + height, north), is_outside=False)
        corners = {"N": ((west, north), (east, north)), "E": ((east, north), (east, south))}
        corners |= {"S": ((east, south), (west, south)), "W": ((west, south), (west, north))}
        for side in sides:
            self.wall(area, *corners[side], height, finish, floor)
        if floor > 0 and has_floor:
            self.slab(low, high, floor)
        if has_floor:
            self.ground(area, low, high, finish.floor, finish.floor_material, floor)
        if has_ceiling:
            self.ceilings.append(Floor(low, high, floor + height, finish.surface))
            self._flat_screen(low, high, floor + height + SLAB / 2)
            with self.pens(area, (0, floor + height, 0), material=finish.ceiling_material) as models:
                for model in models:
                    corners = [(west, 0, south), (east, 0, south), (east, 0, north), (west, 0, north)]
                    model.surface(corners, [(0, 1, 2, 3)], finish.ceiling, closed=False)

    def slab(self, low, high, floor):
        """Adds the walkable floor of an upper storey."""
        self.carry(low, high, floor)
        self._flat_screen(low, high, floor - SLAB / 2)

    def carry(self, low, high, floor=0.0, surface="Concrete", thick=SLAB):
        """Adds a walkable floor. `surface` applies where nothing covers it."""
        self.floors.append(Floor(low, high, floor, surface, thick))

    def all_solids(self):
        """Yields all colliders. Floors are split where their surface changes; the pieces stay coplanar, so that players
        don't stumble."""
        yield from self.solids
        yield from self._roofs()
        for floor in self.floors:
            covers = [cover for cover in self.covers if abs(cover.height - floor.height) < LAID]
            for low, high, surface in _cut(floor, covers):
                for (west, south), (east, north) in _shorten(low, high) if floor.thick <= SLAB else ((low, high),):
                    at = (west + east) / 2, floor.height - floor.thick / 2, (south + north) / 2
                    # Pieces overlap a little; otherwise a ray could pass between them.
                    yield Solid(at, (east - west + SEAM, floor.thick, north - south + SEAM), (0, 0, 0), surface, True)

    def _roofs(self):
        """Colliders above ceilings without an upper floor. Otherwise grenades could fly over the walls into closed
        rooms."""
        for (west, south), (east, north), height, surface, _ in self.ceilings:
            middle = (west + east) / 2, (south + north) / 2
            if not any(height < floor.height < height + HIGHEST_FLOOR and _is_within(middle, floor) for floor in self.floors):
                at = middle[0], height + SLAB / 2, middle[1]
                yield Solid(at, (east - west + SEAM, SLAB, north - south + SEAM), (0, 0, 0), surface, True)

    def _flat_screen(self, low, high, height):
        """Adds a horizontal occluder for a floor or a ceiling."""
        at = (low[0] + high[0]) / 2, height, (low[1] + high[1]) / 2
        self.screens[at] = Solid(at, (high[0] - low[0], SLAB, high[1] - low[1]), (0, 0, 0), "")

    def all_screens(self):
        """Yields all occluders. Walls in line are joined, because an occluder hides only what is entirely behind it."""
        walls = {}  # sections (begin, end, height) by axis, position across it, and lower edge
        for screen in self.screens.values():
            (long, tall, _), turned = screen.size, screen.turned[1]
            if tall <= SLAB or turned % 90:
                yield screen
                continue
            axis = 2 if turned % 180 else 0
            line = axis, round(float(screen.at[2 - axis]), 2), round(float(screen.at[1] - tall / 2), 2)
            walls.setdefault(line, []).append((screen.at[axis] - long / 2, screen.at[axis] + long / 2, round(float(tall), 2)))
        for (axis, across, low), sections in walls.items():
            joined = []
            for tall in sorted({section[2] for section in sections}, reverse=True):
                for begin, end in _joined((begin, end) for begin, end, height in sections if height >= tall):
                    if not any(left < begin + SEAM and right > end - SEAM for left, right in joined):
                        joined.append((begin, end))
                        at = ((begin + end) / 2, low + tall / 2, across)
                        yield Solid(at[::-1] if axis else at, (end - begin, tall, WALL / 2), (0, 90 if axis else 0, 0), "")

    def platform(self, area, low, high, floor, paint):
        """Adds a floor that is also visible from below."""
        (west, south), (east, north) = low, high
        self.slab(low, high, floor)
        with self.pens(area, ((west + east) / 2, floor - SLAB / 2, (south + north) / 2)) as models:
            for model in models:
                model.box((0, 0, 0), (east - west, SLAB, north - south), paint)

    def ground(self, area, low, high, paint, material=PLAIN, floor=0.0, texels=1.0):
        """Adds a flat ground surface, with the physical surface of its material."""
        (west, south), (east, north) = low, high
        surface = UNDERFOOT.get(os.path.basename(material))
        if surface and area != HORIZON:
            self.covers.append(Floor(low, high, floor, surface))
        with self.pens(area, (0, floor, 0), material=material, texels=texels) as models:
            for model in models:
                corners = [(west, 0, south), (west, 0, north), (east, 0, north), (east, 0, south)]
                model.surface(corners, [(0, 1, 2, 3)], paint, closed=False)

    def front(self, area_of_side, low, high, height, finish):
        """Adds the facades of a building. area_of_side: {side: the area that sees it}."""
        (west, south), (east, north) = low, high
        corners = {"N": ((east, north), (west, north)), "E": ((east, south), (east, north))}
        corners |= {"S": ((west, south), (east, south)), "W": ((west, north), (west, south))}
        for side, area in area_of_side.items():
            self.wall(area, *corners[side], height, finish, bend=90)

    def wall(self, area, begin, end, height, finish, floor=0.0, bend=0):
        """Adds the half of a wall that is visible from `area`, from left to right. bend: angle to the next facade in
        degrees, for outer corners."""
        begin, end = vec(begin[0], floor, begin[1]), vec(end[0], floor, end[1])
        along = end - begin
        length = np.linalg.norm(along)
        turned = np.degrees(np.arctan2(-along[2], along[0]))
        around = np.tan(np.radians(bend / 2))  # length of the mitre for each metre of thickness
        corner = max(WALL / 2 * around - (SEAM if bend == 90 else 0), 0)  # avoids z-fighting at right angles
        holes = self._holes(area, begin, turn(y=turned), length, height)
        pieces = list(_around(holes, -corner, length + corner, height))
        surface = "Bricks" if finish.wall_material.endswith("/Bricks") else finish.surface
        for left, right, low, high in pieces:
            place, size = vec((left + right) / 2, (low + high) / 2, -WALL / 4), (right - left, high - low, WALL / 2)
            self.solids.append(Solid(tuple(begin + turn(y=turned) @ place), size, (0, turned, 0), surface))
            if low == 0 and high >= (height if bend else min(height, LOWEST_SCREEN)) and right - left > LEAST_SCREEN:
                # Reaches into the floor, because it hides slightly less than its size.
                middle = begin + turn(y=turned) @ vec((left + right) / 2, (high - SLAB) / 2, 0)
                self.screens[tuple(middle.round(2))] = Solid(tuple(middle), (right - left, high + SLAB, WALL / 2), (0, turned, 0), "")
        with self.pens(area, begin, turned, finish.wall_material) as models:
            for model in models:
                for left, right, low, high in pieces:
                    model.box(((left + right) / 2, (low + high) / 2, -WALL / 4), (right - left, high - low, WALL / 2), finish.wall)
        strips = list(_strips(holes, (-corner, length + corner), height, finish, around))
        self._relief(begin, turned, strips, list(_pillar_places(holes, length, finish.pillars_every)), height, finish, surface)
        with self.pens(area, begin, turned) as models:
            for model in models:
                for place, size, color in strips:
                    model.box(place, size, color)
                for left, opening in holes:
                    if finish.frame and opening.kind != "Vault":
                        with model.pen(at=(left + opening.width / 2, 0, -WALL / 2)):
                            finish.frame(model, opening)
                if finish.panel:
                    for x, width in _panel_places(holes, length, finish.panels_every):
                        with model.pen(at=(x, 0, -WALL / 2)):
                            finish.panel(model, width)
                if finish.pillar:
                    for x in _pillar_places(holes, length, finish.pillars_every):
                        with model.pen(at=(x, 0, -WALL / 2)):
                            finish.pillar(model, height)

    def _relief(self, begin, turned, strips, pillars, height, finish, surface):
        """Lets a wall's pillars and thick strips stop bullets. Otherwise they would hide the bullet holes behind them."""
        boxes = [(vec(place), vec(size)) for place, size, _ in strips if min(size[:2]) > LEAST_RELIEF and size[2] > LOWEST_RELIEF]
        if finish.pillar:
            pillar = Model()
            finish.pillar(pillar, height)
            for low, high in _boxes_around(pillar.faces()[0], height):
                boxes += [((low + high) / 2 + (x, 0, -WALL / 2), high - low) for x in pillars]
        for place, size in boxes:
            self.solids.append(Solid(tuple(begin + turn(y=turned) @ place), tuple(size), (0, turned, 0), surface, stops_people=False))

    def _holes(self, area, begin, turned, length, height):
        """Returns the openings in a wall, each with its start along the wall."""
        holes = []
        for opening in self.openings:
            x, y, z = turned.T @ (vec(opening.at) - begin)
            if abs(z) < 0.05 and 0 < x < length and -0.05 < y < height:
                if area not in opening.areas:
                    opening.areas.append(area)
                holes.append((x - opening.width / 2, opening._replace(bottom=y + opening.bottom, top=y + opening.top)))
        return sorted(holes, key=lambda hole: hole[0])

    # Props

    def pens(self, area, at, turned=0.0, material=None, texels=1.0):
        part = self.part(area)
        models = (part.model,) if area == HORIZON else (part.model, self.shade)
        return _Pens(models, MIDDLE + vec(at), turn(y=turned), material, part.texels * texels)

    def put(self, area, draw, at=(0, 0, 0), turned=0.0, solid=0.0, shield=0.0, surface="Wood", material=None, texels=1.0, **how):
        """Adds a prop: calls draw(model, **how), which may return lamps. It blocks people and bullets up to the height
        `solid`, and only bullets from there up to `shield`. Functions that draw a rug have an attribute `underfoot`:
        the surface, and the fraction of the width that it covers. Those with an attribute `shape` return their
        colliders with it; those of all others follow the model."""
        spin = turn(y=turned)
        before = len(self.part(area).model.pieces)
        with self.pens(area, at, turned, material, texels) as models:
            lamps = [draw(model, **how) for model in models][0]
        for place, color, size in lamps or ():
            self.lamps.append(Lamp(tuple(MIDDLE + vec(at) + spin @ vec(place)), tuple(color), size))
        corners = np.concatenate([piece[0] for piece in self.part(area).model.pieces[before:]])
        corners = (corners - MIDDLE - vec(at)) @ spin
        if area == HORIZON:  # distant scenery casts the shadow of a box
            areas = _areas(corners)
            large = corners[areas > areas.max() * LARGE_PART]
            low, high = large.min((0, 1)), large.max((0, 1))
            with self.shade.pen(at=MIDDLE + vec(at), turned=spin):
                self.shade.box((low + high) / 2, np.maximum(high - low - CORNICES, 0.1), INK)
        if hasattr(draw, "underfoot"):
            surface_of_rug, share = draw.underfoot
            places = (corners @ spin.T + at).reshape(-1, 3)
            middle, half = (places.min(0) + places.max(0)) / 2, np.ptp(places, 0) / 2 * share
            west, height, south = middle - half
            self.covers.append(Floor((west, south), tuple((middle + half)[[0, 2]]), height, surface_of_rug))
        shape = draw.shape(**how) if hasattr(draw, "shape") else ()
        for bottom, top in ((-np.inf, solid), (solid, shield)):
            if top <= max(bottom, 0):
                continue
            faces = corners[(corners[..., 1].max(1) > max(bottom, FLAT)) & (corners[..., 1].min(1) < top)]
            rays = Rays(faces)
            boxes = [box for box in shape if bottom < (box[0] + box[1])[1] / 2 < top]
            for low, high in boxes or (_boxes_around(faces, top) if top == solid else [_shield(faces, bottom, top)]):
                place = tuple(vec(at) + spin @ ((low + high) / 2))
                takes_holes = _hanging(rays, low, high) < MOST_HANGING
                self.solids.append(Solid(place, high - low, (0, turned, 0), surface, takes_holes=takes_holes, stops_people=top == solid))

    def solid(self, at, size, surface="Concrete", turned=(0, 0, 0), **how):
        """Adds an invisible box collider."""
        self.solids.append(Solid(at, size, turned, surface, **how))

    def border(self, at, size):
        """Adds an invisible boundary of the map. Blocks people, but not bullets."""
        self.solids.append(Solid(at, size, (0, 0, 0), BORDER))

    def house(self, draw, at, turned=0.0, out=0.1, **how):
        """Adds a house beyond the boundary that stops bullets. out: metres by which its front protrudes."""
        self.put(HORIZON, draw, at, turned, **how)
        middle = vec(at) + turn(y=turned) @ vec(0, how["height"] / 2, 0.5 - out)
        self.solid(tuple(middle), (how["width"], how["height"], 1), turned=(0, turned, 0), takes_holes=False, stops_people=False)

    def stairs(self, area, at, turned, width, height, length, paint, surface="Marble", sides=0.0):
        """Adds stairs that lead up along their z axis. `at` is the middle of their lowest edge; `sides` is the thickness
        of the walls along them."""
        spin = turn(y=turned)
        with self.pens(area, at, turned) as models:
            for model in models:
                for step in range(STEPS):
                    top, deep = height * (step + 1) / STEPS - SEAM, length / STEPS
                    low = top - TREAD
                    model.box((0, low / 2, deep * (step + 0.5)), (width, low, deep), paint.shade(0.72))
                    model.box((0, low + TREAD / 2, deep * (step + 0.5) - 0.02), (width + 0.05, TREAD, deep + 0.04), paint)
        # The colliders are a ramp over the steps, and boxes below it.
        slope = np.degrees(np.arctan2(height, length))
        long, thick = np.hypot(height, length), 0.3
        middle = vec(0, height / 2, (length - length / STEPS) / 2) - turn(x=-slope) @ vec(0, thick / 2, 0)
        self.solids.append(Solid(tuple(vec(at) + spin @ middle), (width, thick, long), (-slope, turned, 0), surface, True))
        # The ramp ends in the middle of the last step; the rest is flat. Otherwise navigation would find a gap before
        # the floor.
        last = length / STEPS / 2
        place = vec(0, height - SLAB / 2, length - last / 2)
        self.solids.append(Solid(tuple(vec(at) + spin @ place), (width, SLAB, last), (0, turned, 0), surface, True))
        # The boxes that stop people and grenades leave a gap below the ramp. Otherwise players would get caught on their
        # edges. The others close it for bullets.
        for step in range(1, STEPS):
            top = height * (step + 0.5) / STEPS
            for gap, wide, stops_people in ((BELOW_RAMP, width, True), (SEAM, width + 2 * sides, False)):
                place, size = vec(0, (top - gap) / 2, length * (step + 0.5) / STEPS), (wide, top - gap, length / STEPS)
                self.solids.append(Solid(tuple(vec(at) + spin @ place), size, (0, turned, 0), surface, stops_people=stops_people))
        # The upper part of the walls, above the ramp, in pieces that aren't too slender for grenades
        piece = vec(0, height, length) * (1 - 1 / STEPS) / 3
        tall = 2 * ABOVE_RAMP * np.cos(np.radians(slope))
        for side in (-1, 1) if sides else ():
            for part in (-1, 0, 1):
                place = vec(side * (width + sides) / 2, height / 2, (length - length / STEPS) / 2) + part * piece
                size = (sides, tall, np.linalg.norm(piece))
                self.solids.append(Solid(tuple(vec(at) + spin @ place), size, (-slope, turned, 0), surface, stops_people=False))


class _Pens:
    """Applies the same pen to several models."""

    def __init__(self, models, at, turned, material, texels):
        self._pens = [model.pen(at=at, turned=turned, material=material, texels=texels) for model in models]

    def __enter__(self):
        return [pen.__enter__() for pen in self._pens]

    def __exit__(self, *error):
        for pen in self._pens:
            pen.__exit__(*error)


def _find_details(model):
    """Returns which faces belong to small parts. Decals don't, because they need the lightmap of the floor below them."""
    is_detail = lambda places, texels: np.ptp(places, (0, 1)).max() < SMALL_PART and texels[0] > ON_FLOOR
    return np.concatenate([np.full(len(piece[0]), is_detail(piece[0], piece[4])) for piece in model.pieces if len(piece[0])])


def _part_of(model, is_there):
    part = Model()
    part.pieces = list(model.pieces)
    part.keep(is_there)
    return part


def _joined(sections):
    """Joins sections (begin, end) that touch each other."""
    joined = []
    for begin, end in sorted(sections):
        if joined and begin < joined[-1][1] + SEAM:
            joined[-1] = joined[-1][0], max(joined[-1][1], end)
        else:
            joined.append((begin, end))
    return joined


def _is_within(place, floor):
    return (vec(place) > floor.low).all() and (vec(place) < floor.high).all()


def _shorten(low, high):
    """Splits a slender floor. Yields (low corner, high corner)."""
    size = np.subtract(high, low)
    count = int(np.ceil(size.max() / max(size.min(), SLAB) / MOST_SLENDER))
    way = size / count * (size == size.max())  # from one piece to the next
    for part in range(count):
        yield low + way * part, high - way * (count - 1 - part)


def _cut(floor, covers):
    """Splits a floor by its topmost surface. Yields (low corner, high corner, surface)."""
    inside = lambda cover: np.clip((cover.low, cover.high), floor.low, floor.high)
    corners = np.concatenate([(floor.low, floor.high), *(inside(cover) for cover in covers)]).round(3)
    columns, rows = (sorted(set(places.tolist())) for places in corners.T)
    middles = lambda places: (vec(places[1:]) + places[:-1]) / 2
    x, z = np.meshgrid(middles(columns), middles(rows))
    surfaces = np.full(x.shape, floor.surface, object)
    for (west, south), (east, north), surface in ((cover.low, cover.high, cover.surface) for cover in covers):
        surfaces[(x > west) & (x < east) & (z > south) & (z < north)] = surface
    begun = {}  # start row of the pieces that reach the last row, by columns and surface
    for row, line in enumerate([*surfaces, []]):
        ends = [0, *(column for column in range(1, len(line)) if line[column] != line[column - 1]), len(line)]
        stretches = {(begin, end, line[begin]) for begin, end in zip(ends, ends[1:]) if end > begin}
        for begin, end, surface in [piece for piece in begun if piece not in stretches]:
            yield (columns[begin], rows[begun.pop((begin, end, surface))]), (columns[end], rows[row]), surface
        for piece in sorted(stretches - begun.keys()):
            begun[piece] = row


def _areas(faces):
    return np.linalg.norm(np.cross(faces[:, 2] - faces[:, 0], faces[:, 3] - faces[:, 1]), axis=1) / 2


def _shield(faces, bottom, top):
    """Returns the bounding box between two heights, with the width at half its height. A wider one would stop shots in
    the air beside a car's round roof."""
    top = min(top, faces[..., 1].max())
    low, high = _slice(faces, (bottom + top) / 2, top)
    return np.array((low[0], bottom, low[2])), high


def _boxes_around(faces, top):
    """Approximates the faces up to a height by a few stacked boxes. Returns their (low, high) corners."""
    low, high = faces.min((0, 1)), np.minimum(faces.max((0, 1)), (np.inf, top, np.inf))
    if high[1] <= ONE_BOX:
        return [(low, high)]
    large = faces[_areas(faces) > LEAST_FACE]
    levels = np.linspace(low[1], high[1], int((high[1] - low[1]) / SLICE) + 1)
    boxes = [_slice(large, *ends) or _slice(faces, *ends) for ends in zip(levels, levels[1:])]
    boxes = [box for box in boxes if box]
    volume = lambda box: np.prod(box[1] - box[0])
    while len(boxes) > 1:
        joined = [(np.minimum(one[0], other[0]), np.maximum(one[1], other[1])) for one, other in zip(boxes, boxes[1:])]
        air = [volume(both) - volume(one) - volume(other) for both, one, other in zip(joined, boxes, boxes[1:])]
        place = int(np.argmin(air))
        if len(boxes) <= MOST_BOXES and air[place] > volume(joined[place]) * MOST_AIR:
            break
        boxes[place : place + 2] = [joined[place]]
    return boxes


def _hanging(rays, low, high):
    """Returns the fraction of bullet holes on a box's sides that would float in front of the mesh."""
    across, up = (part.ravel() for part in np.meshgrid(HOLE_STEPS, HOLE_STEPS))
    free = []
    for axis, other in ((0, 2), (2, 0)):
        for begin, way in ((low, 1), (high, -1)):
            points, ways = np.zeros((len(up), 3)), np.zeros(3)
            ways[axis] = way
            points[:, axis] = begin[axis] - way * SEAM
            points[:, other] = low[other] + across * (high - low)[other]
            points[:, 1] = low[1] + up * (high - low)[1]
            free.append(rays.is_free(points, ways, HOLE_DEPTH + SEAM).mean())
    return np.mean(free)


def _slice(faces, bottom, top):
    """Returns the bounding box of what lies between two heights, or None."""
    begin, end = faces.reshape(-1, 3), np.roll(faces, -1, 1).reshape(-1, 3)
    is_there = (np.maximum(begin, end)[:, 1] >= bottom) & (np.minimum(begin, end)[:, 1] <= top)
    begin, way = begin[is_there], (end - begin)[is_there]
    rise = np.where(np.abs(way[:, 1]) < 1e-6, np.inf, way[:, 1])
    points = [begin + way * np.clip((height - begin[:, 1]) / rise, 0, 1)[:, None] for height in (bottom, top)]
    points = np.concatenate(points)
    points = points[(points[:, 1] > bottom - 1e-6) & (points[:, 1] < top + 1e-6)]
    if len(points) == 0:
        return None
    low, high = points.min(0), points.max(0)
    low[1], high[1] = bottom, top
    return low, high


def _around(holes, left, right, height):
    """Yields the pieces of a wall around its openings: left, right, low, high. Openings may be above each other."""
    ends = {x for begin, opening in holes for x in (begin, begin + opening.width)} | {left, right}
    ends = sorted(x for x in ends if left <= x <= right)
    for begin, end in zip(ends, ends[1:]):
        low = 0.0
        over = [opening for x, opening in holes if x < (begin + end) / 2 < x + opening.width]
        for opening in sorted(over, key=lambda each: each.bottom):
            if opening.bottom > low:
                yield begin, end, low, opening.bottom
            low = opening.top
        if low < height:
            yield begin, end, low, height


def _strips(holes, ends, height, finish, around):
    """Yields (centre, size, paint) of the trim along a wall."""
    rows = [*finish.rows, *((height + low, height + high, out, paint) for low, high, out, paint in finish.top_rows)]
    for low, high, out, paint in rows:
        more = out * around
        left = ends[0] - more
        breaks = [(begin, begin + opening.width) for begin, opening in holes if opening.bottom < high and opening.top > low]
        for begin, end in (*breaks, (ends[1] + more, ends[1] + more)):
            if begin - left > 0.02:
                yield ((left + begin) / 2, (low + high) / 2, -(WALL + out) / 2), (begin - left, high - low, out), paint
            left = max(left, end)


def _panel_places(holes, length, every):
    """Yields (centre, width) of equal panels on each section between doorways and low windows."""
    ends = [WALL / 2]
    for begin, opening in holes:
        if opening.bottom < LOW_SILL:
            ends += [begin - CASING, begin + opening.width + CASING]
    ends.append(length - WALL / 2)
    for begin, end in zip(ends[::2], ends[1::2]):
        count = max(int((end - begin) / every + 0.5), 1)
        for number in range(count if end - begin > every / 3 else 0):
            yield begin + (number + 0.5) * (end - begin) / count, (end - begin) / count


def _pillar_places(holes, length, every):
    """Yields evenly spaced positions, without those in an opening."""
    count = max(int(length / every + 0.5), 1)
    for number in range(1, count):
        x = length * number / count
        if all(x < begin - 0.45 or x > begin + opening.width + 0.45 for begin, opening in holes):
            yield x
