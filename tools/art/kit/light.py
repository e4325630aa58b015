"""Light baker: computes a scene's lightmaps, light probes and reflection probes by radiosity.

Each face gets a rectangular patch of samples. Sun, sky and lamps light them directly, then light bounces between them.
Values are the light that a white surface reflects (irradiance). Direct sunlight is left out, because the game adds it
with dynamic shadows; its bounces stay. For devices without dynamic shadows, the lightmaps' alpha is the fraction of the
sun that reaches each texel.
"""
import glob
import itertools
import os
from typing import NamedTuple

import numpy as np
from PIL import Image

from .gltf import DATA, LYING_FLAT, light_of_floors, save
from .rays import Rays
from .space import numbers, unit, vec

BRIGHTEST = 4.0  # light value of a texel of 1
GLOW = 5.0  # radiance of a paint with glow 1
BOUNCES = (24, 24, 24)  # rays per sample; bake() sets those of the last bounce
KEPT_COLOR = 0.6  # saturation of bounced light; avoids yellow rooms
COOLER = vec(1.05, 1.06, 1.12)
ROUGH, ROUGH_RAYS = 0.5, 24  # texels per metre and rays per texel, for models that only reflect light onto others
COVERED = 0.05  # metres; samples with geometry this close in front of them count as hidden
IN_THE_DARK = 0.08  # light of faces without a visible sample

SHORTEST_STEP = 0.004  # metres; offset of ray origins from their surface
EDGE = 0.12  # texels; inset of the samples along a face's edges
BURIED = 0.2  # fraction of rays that hit back faces
SIGHTS = 7.0, 3.0  # samples per metre when looking for hidden faces
WIDEST_WALL = 8.0  # metres; larger faces use the lower density

SUN_STEPS = (np.arange(4) + 0.5) / 4 - 0.5  # supersampling of the sun's shadows, per axis of a texel
SUN_SIZE = 0.02  # size of the sun's disc, slightly enlarged
MOST_ROUND = 0.15  # metres; maximum lift of a sample from a flat face to the curved surface that it approximates

LAMP_SOFTNESS = 0.5  # square metres; limits the brightness close to a lamp
LAMP_POINTS = 4
FAINTEST = 0.004

PAGE = 2048
PANORAMA = (512, 256)
PROBE_RAYS = 1024


class Lamp(NamedTuple):
    at: tuple
    color: tuple  # light at a distance of about 1 m
    size: float = 0.15  # radius; larger lamps cast softer shadows


class Probes(NamedTuple):
    origin: tuple
    step: tuple
    counts: tuple


class Region(NamedTuple):
    """A part of the scene with several states of its lighting, and one lightmap for each."""

    models: list  # paths of the models
    versions: list  # for each state, all lamps of the scene
    is_blended: bool = False  # later versions store only the light added to the first


class Room(NamedTuple):
    low: tuple
    high: tuple
    eye: tuple


def save_picture(path, picture):
    """Writes data/PATH.png. Values are 0 to 1, top row first."""
    image = Image.fromarray((np.clip(picture, 0, 1) * 255 + 0.5).astype("B"))
    if path.startswith("Gui/"):
        # Without a visible difference, a palette needs a third of the space.
        image = image.quantize(256, Image.Quantize.LIBIMAGEQUANT)
    path = os.path.join(DATA, path + ".png")
    os.makedirs(os.path.dirname(path), exist_ok=True)
    image.save(path, optimize=True)


def bake(name, models, sun, sky, lamps, probes, rooms, density=7, rays=256, regions=None):
    """Bakes a scene. Writes data/Lightmaps/NAME.light with its textures, and the models: {path: model}.

    sun: (direction to it, Color^2 * Intensity); sky: colours of zenith, horizon and nadir; density: texels per metre.
    Returns the lightmap index of each model. The versions of a region are saved as NAME + region's name + version
    index.
    """
    regions = regions or {}
    _drop_buried(models.values())
    faces = [model.faces() for model in models.values()]
    samples, room = _sample(faces, sky, density)
    light = _Light(samples, room, sun)
    lit = light.solve(lamps, rays)

    path = "Lightmaps/" + name
    numbers_of = {model_path: number for number, model_path in enumerate(models)}
    parts = {region: [numbers_of[model_path] for model_path in each.models] for region, each in regions.items()}
    pages = _Pages(samples, [len(face[0]) for face in faces], list(parts.values()))
    model_of_face = np.repeat(np.arange(len(faces)), [len(face[0]) for face in faces])
    for region, each in regions.items():
        is_there = np.isin(model_of_face, parts[region])[samples.face]
        for number, version in enumerate(_versions(light, each, rays, is_there)):
            _save_light(f"{path}{region}{number}", pages.draw(version)[pages.of_model[parts[region][0]]])
    light.show()
    pictures = pages.draw(lit)
    for number, picture in enumerate(pictures):
        _save_light(f"{path}{number}", picture)
    _remove_pages(path, len(pictures))
    _save_models(models, pages, pictures)
    _write_light(path, len(pictures), room, lamps, probes, rooms)
    print(f"{path}: {len(samples.face)} samples, lightmaps {[picture.shape[:2] for picture in pictures]}")
    return dict(zip(models, pages.of_model))


def bake_some(name, models, chosen, kept, sun, sky, lamps, density=7, rays=256):
    """Bakes only the `chosen` models, given by their paths, and saves their light as a lightmap of their own. The others
    keep theirs, and so do light probes and reflection probes. kept: the indices of their lightmaps. Returns the index of
    the new one."""
    ordered = {path: models[path] for path in sorted(models, key=lambda path: path not in chosen)}
    own = dict(list(ordered.items())[: len(chosen)])
    _drop_buried(own.values(), [model for path, model in ordered.items() if path not in own])
    faces = [model.faces() for model in ordered.values()]
    is_own = np.repeat([path in own for path in ordered], [len(face[0]) for face in faces])
    samples, room = _sample(faces, sky, np.where(is_own, density, ROUGH))
    light = _Light(samples, room, sun)
    light.solve(lamps, ROUGH_RAYS)
    lit = light.solve(lamps, rays, is_own[samples.face])
    pages = _Pages(samples, [len(face[0]) for face in faces], [range(len(own))])
    pictures = pages.draw(lit)
    number = next(number for number in itertools.count() if number not in kept)
    path = f"Lightmaps/{name}"
    _save_light(f"{path}{number}", pictures[pages.of_model[0]])
    _save_models(own, pages, pictures)
    item = f'<Item Color="{path}{number}" HasSun="true"/>'
    with open(os.path.join(DATA, path + ".light"), "r+") as file:
        text = file.read()
        if item not in text:
            file.seek(0)
            file.write(text.replace("</Lightmaps>", item + "</Lightmaps>", 1))
    print(f"{path}{number}: lightmap {pictures[pages.of_model[0]].shape[:2]}")
    return number


def _sample(faces, sky, density):
    """Returns the samples of all faces, and the room that they form."""
    corners, normals, paints, _, texels = (np.concatenate(part) for part in zip(*(face[:5] for face in faces)))
    room = Rays(corners, LYING_FLAT)
    room.set_sky(*sky)
    samples = _Samples(corners, normals, paints, density * texels)
    samples.find_buried(room)
    # If all samples of a face are buried, a narrow strip of it is still visible; otherwise _drop_buried() would have
    # removed it.
    is_lost = np.bincount(samples.face, samples.is_seen, len(corners)) == 0
    samples = _Samples(corners, normals, paints, np.where(is_lost, np.maximum(density * texels, SIGHTS[0]), density * texels))
    samples.find_buried(room)
    samples.find_covered(room)
    return samples, room


def _save_models(models, pages, pictures):
    """Saves the first models of the pages with their lightmap coordinates."""
    first = 0
    for (model_path, model), page in zip(models.items(), pages.of_model):
        faces_of = model.faces()
        last = first + len(faces_of[0])
        height, width, _ = pictures[page].shape
        places = light_of_floors(faces_of[0], faces_of[4], pages.places[first:last])[0]
        save(model, model_path, light_uv=places / (width, height))
        first = last


def _save_light(path, picture):
    save_picture(path, np.dstack([np.sqrt(picture[..., :3] / BRIGHTEST), picture[..., 3]]))


def _remove_pages(path, first):
    """Removes lightmaps that bakes of single models have added."""
    for file in glob.glob(os.path.join(DATA, glob.escape(path) + "*.png")):
        number = file[len(os.path.join(DATA, path)) : -len(".png")]
        if number.isdecimal() and int(number) >= first:
            os.remove(file)


def _versions(light, region, rays, is_there):
    """Yields the light of each version. Only valid for samples in `is_there`."""
    versions = [light.solve(lamps, rays, is_there) for lamps in region.versions]
    yield versions[0]
    for version in versions[1:]:
        if region.is_blended:
            version[:, :3] = np.maximum(version[:, :3] - versions[0][:, :3], 0)
        yield version


def _drop_buried(models, others=()):
    """Removes faces of the models that lie completely inside something."""
    corners, normals, paints = (np.concatenate(part) for part in zip(*(model.faces()[:3] for model in models)))
    longest = np.linalg.norm(corners - np.roll(corners, -1, 1), axis=2).max(1)
    samples = _Samples(corners, normals, paints, np.where(longest < WIDEST_WALL, *SIGHTS))
    samples.find_buried(Rays(np.concatenate([corners, *(model.faces()[0] for model in others)]), LYING_FLAT))
    is_seen = np.bincount(samples.face, samples.is_seen, len(corners)) > 0
    first = 0
    for model in models:
        last = first + len(model.faces()[0])
        model.keep(is_seen[first:last])
        first = last


class _Samples:
    """The lightmap samples of all faces: a grid for each face, one after the other."""

    def __init__(self, corners, normals, paints, density):
        length = lambda a, b: np.linalg.norm(corners[:, a] - corners[:, b], axis=1)
        count = lambda one, other: (np.maximum(length(*one), length(*other)) * density + 0.5).astype(int).clip(1) + 1
        self.columns, self.rows = count((0, 1), (3, 2)), count((0, 3), (1, 2))
        size = self.columns * self.rows
        self.first = np.r_[0, np.cumsum(size)]
        self.face = np.repeat(np.arange(len(corners)), size)
        order = np.arange(len(self.face)) - self.first[self.face]
        self.column, self.row = order % self.columns[self.face], order // self.columns[self.face]
        self.normals = unit(self._spread(normals))
        self._corners, self._corner_normals = corners, normals
        self.points = self.points_beside(0, 0)
        self.albedo = paints[self.face, :3] ** 2
        self.glow = self.albedo * paints[self.face, 5:6] * GLOW
        self.is_seen = np.ones(len(self.face), bool)

    def points_beside(self, x, y):
        """Returns the positions of the samples, shifted by a fraction of a texel and clamped to the face."""
        return self._spread(self._corners, x, y) + self.normals * SHORTEST_STEP

    def round_points_beside(self, x, y):
        """Like points_beside(), but on the curved surface that smooth-shaded faces approximate. Otherwise the flat
        faces would show as steps in the sun's shadows."""
        points = self.points_beside(x, y)
        below = [((points - self._corners[self.face, i]) * self._corner_normals[self.face, i]).sum(1).clip(None, 0) for i in range(4)]
        lifts = [-deep[:, None] * self._corner_normals[self.face, i] for i, deep in enumerate(below)]
        lift = self._mix(lifts, x, y)
        return points + lift * np.minimum(1, MOST_ROUND / np.maximum(np.linalg.norm(lift, axis=1, keepdims=True), 1e-9))

    def _spread(self, values, x=0, y=0):
        """Interpolates values at the corners of the faces to the samples."""
        return self._mix([values[self.face, corner] for corner in range(4)], x, y)

    def _mix(self, values, x, y):
        """Bilinear interpolation between four values for each sample."""

        def share(number, count):
            edge = EDGE / (count - 1)
            return np.clip(number / (count - 1), edge, 1 - edge)[:, None]

        u, v = share(self.column + x, self.columns[self.face]), share(self.row + y, self.rows[self.face])
        a, b, c, d = values
        return (a * (1 - u) + b * u) * (1 - v) + (d * (1 - u) + c * u) * v

    def patches(self):
        return np.c_[self.first[:-1], self.columns, self.rows]

    def find_buried(self, room):
        backs = room.gather(self.points, self.normals, 32, 50)[1]
        self.is_seen = backs <= BURIED

    def find_covered(self, room):
        """Marks samples behind slats and gates, 1 or 2 cm in front of a wall, as hidden. They are dark, and
        interpolation would spread that to visible parts of the wall."""
        is_open = self.is_seen & (room.is_free(self.points, self.normals, COVERED) > 0)
        has_open = np.bincount(self.face, is_open, len(self.columns)) > 0
        self.is_seen = np.where(has_open[self.face], is_open, self.is_seen)

    def fill(self, values, blur=0):
        """Expands values of the visible samples to all samples. Hidden ones get the light of their neighbours, which
        avoids dark edges."""
        result = np.zeros((len(self.face), 3))
        result[self.is_seen] = values
        weight = self.is_seen.astype(float)
        for round_number in range(3):
            total, mixed = self._mix_neighbours(result, weight)
            result = mixed if round_number < blur else np.where(weight[:, None] > 0, result, mixed)
            weight = (total > 0).astype(float)
        # Repeated, because many adjacent samples can be hidden, such as between two door frames.
        has_light = np.bincount(self.face, weight, len(self.columns)) > 0
        result[~has_light[self.face]] = IN_THE_DARK
        hidden = np.flatnonzero((weight == 0) & has_light[self.face])
        while len(hidden):
            total, mixed = self._mix_neighbours(result, weight, hidden)
            is_reached = total > 0
            if not is_reached.any():
                break
            result[hidden[is_reached]], weight[hidden[is_reached]] = mixed[is_reached], 1
            hidden = hidden[~is_reached]
        result[hidden] = IN_THE_DARK
        return result

    def _mix_neighbours(self, values, weight, of=slice(None)):
        """Returns the total weight of the nine samples around each sample in `of`, and their weighted mean."""
        total, mixed = 0, 0
        for x, x_weight in ((-1, 1), (0, 2), (1, 1)):
            for y, y_weight in ((-1, 1), (0, 2), (1, 1)):
                near = self._neighbour(x, y, of)
                share = x_weight * y_weight * weight[near]
                total, mixed = total + share, mixed + share[:, None] * values[near]
        return total, mixed / np.maximum(total, 1e-9)[:, None]

    def _neighbour(self, x, y, of):
        face = self.face[of]
        column = (self.column[of] + x).clip(0, self.columns[face] - 1)
        row = (self.row[of] + y).clip(0, self.rows[face] - 1)
        return self.first[face] + column + self.columns[face] * row


class _Light:
    """The light on each sample, without direct sunlight but with the sun's visibility. The room reflects all light,
    including the sun's."""

    def __init__(self, samples, room, sun):
        self._samples, self._room = samples, room
        self._points, self._normals = samples.points[samples.is_seen], samples.normals[samples.is_seen]
        to_sun, sun_color = unit(sun[0]), vec(sun[1])
        sun_share = _sun_share(samples, room, to_sun)
        self._from_sun = samples.fill((sun_share * np.maximum(self._normals @ to_sun, 0))[:, None] * sun_color)
        self._sun_share = samples.fill(sun_share[:, None])[:, 0]
        self._from_lamps = self._bounced = self._all = None

    def solve(self, lamps, rays, chosen=None):
        """Computes light from lamps and bounces. With `chosen`, only for these samples; the others keep the result of
        the first call, which must be for all."""
        samples = self._samples
        if chosen is None:
            self._from_lamps, self._bounced = self._points * 0, self._points * 0
        of_seen = slice(None) if chosen is None else chosen[samples.is_seen]
        points, normals = self._points[of_seen], self._normals[of_seen]
        direct, gathered = self._from_lamps.copy(), self._bounced.copy()
        direct[of_seen] = sum(_lamp_light(self._room, lamp, points, normals) for lamp in lamps) + points * 0
        from_lamps = samples.fill(direct)
        bounced = 0 if chosen is None else self._mix(gathered)
        for count in (*BOUNCES, rays):
            self.show(from_lamps + bounced)
            gathered[of_seen] = self._room.gather(points, normals, count)[0]
            bounced = self._mix(gathered)
        if chosen is None:
            self._from_lamps, self._bounced, self._all = direct, gathered, from_lamps + bounced
            self.show()
        return np.c_[from_lamps + bounced, self._sun_share]

    def _mix(self, gathered):
        bounced = self._samples.fill(gathered, blur=2)
        return (bounced * KEPT_COLOR + bounced.mean(1, keepdims=True) * (1 - KEPT_COLOR)) * COOLER

    def show(self, light=None):
        """Sets the light that the room reflects; by default the result of the first solve()."""
        light = self._all if light is None else light
        self._room.set_light(self._samples.patches(), self._samples.albedo * (self._from_sun + light) + self._samples.glow)


def _sun_share(samples, room, to_sun):
    """Returns the fraction of the sun visible from each sample, averaged over its texel for soft shadows."""
    across = unit(np.cross(to_sun, (0, 0, 1)))
    other = np.cross(to_sun, across)
    free = 0
    for x in SUN_STEPS:
        for y in SUN_STEPS:
            points = samples.round_points_beside(x, y)[samples.is_seen]
            free = free + room.is_free(points, unit(to_sun + (across * y + other * x) * SUN_SIZE))
    return free / len(SUN_STEPS) ** 2


def _lamp_light(room, lamp, points, normals=None):
    """Returns the light of a lamp at each point; without normals, on a surface facing the lamp."""
    light = np.zeros((len(points), 3))
    strength = max(lamp.color) / (((points - lamp.at) ** 2).sum(1) + LAMP_SOFTNESS)
    near = np.flatnonzero(strength > FAINTEST)
    spots = vec(lamp.at) + _sphere(LAMP_POINTS) * lamp.size
    way = spots[:, None] - points[near]
    far = np.linalg.norm(way, axis=2)
    way /= far[..., None]
    facing = 1.0 if normals is None else np.maximum((way * normals[near]).sum(2), 0)
    # The lamp's own fixture must not block its light.
    reach = np.maximum(far - lamp.size - 0.3, 0.01)
    free = room.is_free(np.tile(points[near], (LAMP_POINTS, 1)), way.reshape(-1, 3), reach.ravel()).reshape(far.shape)
    light[near] = (free * facing / (far**2 + LAMP_SOFTNESS)).mean(0)[:, None] * lamp.color
    return light


def _sphere(count):
    """Returns evenly distributed directions (Fibonacci sphere)."""
    number = np.arange(count) + 0.5
    y, angle = 1 - 2 * number / count, number * np.pi * (1 + 5**0.5)
    return np.c_[np.cos(angle) * np.sqrt(1 - y * y), y, np.sin(angle) * np.sqrt(1 - y * y)]


class _Pages:
    """Lightmap atlas: packs the patches of whole models into as few pages as possible, sorted by height into rows."""

    def __init__(self, samples, face_counts, regions=()):
        """Each region, a list of model indices, gets a page of its own."""
        self._samples = samples
        self.places = np.zeros((len(samples.columns), 4, 2))  # texel coordinates of the corners
        self.of_model = [0] * len(face_counts)
        self._corners = np.zeros((len(samples.columns), 2), int)
        self._page_of_face = np.zeros(len(samples.columns), int)
        self._heights = []
        space = ((samples.columns + 2) * (samples.rows + 2)).sum()
        self._width = PAGE if space > 0.9 * 1024 * 1024 else 1024
        last = np.cumsum(face_counts)
        faces_of = [range(end - count, end) for end, count in zip(last, face_counts)]
        waiting = []
        for model, faces in enumerate(faces_of):
            if any(model in region for region in regions):
                continue
            tried = [*waiting, *faces]
            height = self._pack(tried)
            if height > PAGE and waiting:
                self._close(waiting)
                tried = list(faces)
                height = self._pack(tried)
            if height > PAGE:
                raise ValueError(f"Model {model} alone needs a lightmap of {height} rows: lower its density")
            waiting = tried
            self.of_model[model] = len(self._heights)
        self._close(waiting)
        for region in regions:
            for model in region:
                self.of_model[model] = len(self._heights)
            self._close([face for model in region for face in faces_of[model]])

    def _pack(self, faces):
        faces = np.array(faces)
        columns, rows = self._samples.columns, self._samples.rows
        x = y = shelf = 0
        for face in faces[np.argsort(-rows[faces], kind="stable")]:
            width, height = columns[face] + 2, rows[face] + 2
            if x + width > self._width:
                x, y, shelf = 0, y + shelf, 0
            self._corners[face] = x, y
            x, shelf = x + width, max(shelf, height)
        return y + shelf

    def _close(self, faces):
        height = self._pack(faces)
        self._page_of_face[faces] = len(self._heights)
        self._heights.append(height)
        last_column, last_row = self._samples.columns[faces] - 1, self._samples.rows[faces] - 1
        zero = last_column * 0
        corners = np.stack([np.c_[zero, zero], np.c_[last_column, zero], np.c_[last_column, last_row], np.c_[zero, last_row]], 1)
        self.places[faces] = corners + self._corners[faces][:, None] + 1.5

    def draw(self, light):
        """Draws the pages. Each patch has a border of one repeated texel, for filtering."""
        pictures = [np.zeros((height, self._width, light.shape[1])) for height in self._heights]
        samples = self._samples
        for face, (x, y) in enumerate(self._corners):
            columns, rows = samples.columns[face], samples.rows[face]
            patch = light[samples.first[face] : samples.first[face + 1]].reshape(rows, columns, -1)
            picture = pictures[self._page_of_face[face]]
            picture[y : y + rows + 2, x : x + columns + 2] = np.pad(patch, ((1, 1), (1, 1), (0, 0)), "edge")
        return pictures


# Light probes and reflection probes


def _write_light(path, pages, room, lamps, probes, rooms):
    lines = ["<Light>", "\t<Lightmaps>" + "".join(f'<Item Color="{path}{number}" HasSun="true"/>' for number in range(pages)) + "</Lightmaps>"]
    lines.append("\t<Probes>")
    for grid in probes:
        places = f'Origin="{numbers(grid.origin)}" Step="{numbers(grid.step)}" Counts="{numbers(grid.counts)}"'
        values = "\n".join(numbers(probe, 3) for probe in _probe_values(grid, room, lamps))
        lines.append(f'\t\t<Item {places} Values="{values}"/>')
    lines += ["\t</Probes>", "\t<Rooms>"]
    for number, place in enumerate(rooms):
        panorama = f"{path}Room{number}"
        save_picture(panorama, np.sqrt(_panorama(room, place.eye) / BRIGHTEST))
        box = f'Min="{numbers(place.low)}" Max="{numbers(place.high)}" Eye="{numbers(place.eye)}"'
        lines.append(f'\t\t<Item {box} Panorama="{panorama}"/>')
    lines += ["\t</Rooms>", "</Light>", ""]
    with open(os.path.join(DATA, path + ".light"), "w") as file:
        file.write("\n".join(lines))


def _panorama(room, eye):
    width, height = PANORAMA
    around = (np.arange(width) + 0.5) / width * 2 * np.pi - np.pi
    up = np.pi / 2 - (np.arange(height) + 0.5) / height * np.pi
    around, up = np.meshgrid(around, up)
    ways = np.stack([np.sin(around) * np.cos(up), np.sin(up), np.cos(around) * np.cos(up)], -1).reshape(-1, 3)
    return room.look(vec(eye), ways).reshape(height, width, 3)


def _harmonics(ways):
    """Returns the spherical harmonics of bands 0 to 2, in the order and with the signs of the game's shaders."""
    x, y, z = ways.T
    return np.c_[
        np.full(len(ways), 0.282095),
        -0.488603 * y,
        0.488603 * z,
        -0.488603 * x,
        1.092548 * x * y,
        -1.092548 * y * z,
        0.315392 * (3 * z * z - 1),
        -1.092548 * x * z,
        0.546274 * (x * x - y * y),
    ]


def _probe_values(grid, room, lamps):
    """Returns 27 numbers per probe: nine coefficients for each of red, green and blue."""
    z, y, x = np.meshgrid(*(np.arange(count) for count in grid.counts[::-1]), indexing="ij")
    points = vec(grid.origin) + np.c_[x.ravel(), y.ravel(), z.ravel()] * grid.step
    ways = _sphere(PROBE_RAYS)
    patterns = _harmonics(ways) * 4 * np.pi / PROBE_RAYS
    seen = room.look(np.repeat(points, PROBE_RAYS, 0), np.tile(ways, (len(points), 1))).reshape(-1, PROBE_RAYS, 3)
    values = np.einsum("wk,pwc->pck", patterns, seen)
    for lamp in lamps:
        # Adds the lamp as a point light.
        patterns = _harmonics(unit(vec(lamp.at) - points))
        values += np.pi * _lamp_light(room, lamp, points)[:, :, None] * patterns[:, None, :]
    up = np.broadcast_to(vec(0, 1, 0), points.shape)
    backs = room.gather(points, up, 32)[1] + room.gather(points, -up, 32)[1]
    return _fill_grid(values.reshape(-1, 27), backs / 2 > BURIED, grid.counts)


def _fill_grid(values, is_buried, counts):
    """Probes inside walls get the average of their neighbours."""
    shape = tuple(counts[::-1])
    values = np.where(is_buried[:, None], 0, values).reshape(*shape, 27)
    known = (~is_buried).astype(float).reshape(*shape, 1)
    while known.any() and not known.all():
        total, weight = np.zeros_like(values), np.zeros_like(known)
        for axis in range(3):
            for step in (-1, 1):
                there = [slice(None)] * 3
                here = [slice(None)] * 3
                there[axis], here[axis] = (slice(1, None), slice(None, -1)) if step > 0 else (slice(None, -1), slice(1, None))
                total[tuple(here)] += (values * known)[tuple(there)]
                weight[tuple(here)] += known[tuple(there)]
        new = (known == 0) & (weight > 0)
        values = np.where(new, total / np.maximum(weight, 1), values)
        known = np.maximum(known, new)
    return values.reshape(-1, 27)
