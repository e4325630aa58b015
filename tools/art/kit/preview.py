"""Renders models without the game, by ray tracing with Embree: previews and portraits.

    view([(model, None), (body, pose)], "/tmp/look.png", eye=(2, 1.5, -3), at=(0, 1, 0))
"""
import os

import numpy as np
from PIL import Image

from .gltf import DATA, FABRICS, FIRST_FABRIC, dye_places
from .paints import paint
from .rays import Rays
from .space import unit, vec

SUN, SUN_COLOR = unit(vec(-0.5, 0.9, -0.7)), vec(1.25, 1.1, 0.9)
SKY_COLOR = vec(0.62, 0.68, 0.78)
RIM_COLOR = vec(0.75, 0.9, 1.1)
DYES = tuple(paint(color) for color in ("#ffffff", "#5a5650", "#8a6a45", "#4b4741"))
GROUND = vec(0.34, 0.33, 0.32)
GROUND_SIZE = 60


def view(things, path, eye, at, lens=30, size=(1280, 720), ground=True, dyes=DYES):
    """Saves an image of models, each given as (model, pose or None) or (model, pose, position, rotation). `lens` is the
    vertical field of view in degrees."""
    color, _ = render(things, eye, at, lens, size, ground=ground, dyes=dyes)
    Image.fromarray((np.sqrt(color) * 255).astype("B")).save(path)


def render(things, eye, at, lens, size, rays=24, ground=False, dyes=DYES, finer=1):
    """Returns the linear colour and the coverage of each pixel, top row first. Supersamples with `finer` x `finer` rays
    per pixel.

    `dyes` is a skin's texture, or the colours of its four quadrants. The first one must be white, because it multiplies
    undyed faces.
    """
    corners, normals, paints = (np.concatenate(part) for part in zip(*(_placed(*thing) for thing in things)))
    places = np.concatenate([dye_places(thing[0]) for thing in things])
    if ground:
        half = GROUND_SIZE
        floor = vec([[(-half, 0, -half), (-half, 0, half), (half, 0, half), (half, 0, -half)]])
        corners, normals = np.concatenate([corners, floor]), np.concatenate([normals, floor * 0 + vec(0, 1, 0)])
        paints = np.concatenate([paints, [[*np.sqrt(GROUND), 0, 0, 0, 0]]])
        places = np.concatenate([places, np.zeros((1, 4, 2))])
    width, height = size[0] * finer, size[1] * finer
    dyes = dyes if isinstance(dyes, np.ndarray) else vec([dye[:3] for dye in dyes]).reshape(2, 2, 3)
    tint = lambda faces, places: _tints(paints[faces, 6], places, dyes)
    color, is_met = _shade(Rays(corners), normals, paints, places, tint, _ways(eye, at, lens, (width, height)), vec(eye), rays)
    halve = lambda values: values.reshape(size[1], finer, size[0], finer, -1).mean((1, 3))
    return halve(np.clip(color, 0, 1)), halve(is_met.astype(float))


def _placed(model, pose, place=(0, 0, 0), turned=None):
    corners, normals, paints, binds, *_ = model.faces()
    if pose is not None:
        corners, normals = pose.apply(corners, normals, binds)
    turned = np.eye(3) if turned is None else turned
    return corners @ turned.T + vec(place), normals @ turned.T, paints.copy()


def _ways(eye, at, lens, size):
    ahead = unit(vec(at) - vec(eye))
    right = unit(np.cross((0, 1, 0), ahead))
    x, y = np.meshgrid(np.arange(size[0]) + 0.5 - size[0] / 2, size[1] / 2 - np.arange(size[1]) - 0.5)
    x, y = (part.reshape(-1, 1) * np.tan(np.radians(lens / 2)) * 2 / size[1] for part in (x, y))
    return unit(ahead + right * x + np.cross(ahead, right) * y)


def _tints(dyes, places, skin):
    """Returns the colours of the skin or of the fabrics' texture at these texture coordinates."""
    with Image.open(os.path.join(DATA, FABRICS + ".png")) as picture:
        fabrics = np.asarray(picture.convert("RGB")) / 255
    return np.where((dyes >= FIRST_FABRIC)[:, None], _pixels(fabrics, places), _pixels(skin, places))


def _pixels(texture, places):
    height, width, _ = texture.shape
    x, y = (np.clip(places, 0, 0.9999) * (width, height)).astype(int).T
    return texture[y, x]


def _shade(rays, normals, paints, texture_places, tint, ways, eye, count):
    faces, places, far = rays.hit(eye, ways)
    picture = np.broadcast_to(SKY_COLOR, ways.shape).copy()
    seen = faces >= 0
    face, way, (u, v) = faces[seen], ways[seen], places[seen].T[..., None]
    between = lambda value: (value[:, 0] * (1 - u) + value[:, 1] * u) * (1 - v) + (value[:, 3] * (1 - u) + value[:, 2] * u) * v
    normal = unit(between(normals[face]))
    normal = np.where((normal * way).sum(1, keepdims=True) > 0, -normal, normal)  # folds have two coplanar faces
    point = eye + way * far[seen, None] + normal * 0.002
    color = (paints[face, :3] * tint(face, between(texture_places[face]))) ** 2
    gloss, metal, glow = paints[face, 3:6].T[..., None]
    sun = rays.is_free(point, SUN)[:, None] * np.maximum(normal @ SUN, 0)[:, None]
    sky = rays.gather(point, normal, count)[0]
    mirror = unit(way - 2 * (way * normal).sum(1, keepdims=True) * normal)
    shine = np.maximum(mirror @ SUN, 0)[:, None] ** 30 * gloss + (mirror[:, 1:2] * 0.5 + 0.5) * gloss * 0.15
    edge = (1 + (way * normal).sum(1, keepdims=True)) ** 3 * np.maximum(normal[:, 1:2] * 0.6 + 0.5, 0)
    picture[seen] = (
        color * (SUN_COLOR * sun + SKY_COLOR * sky * (1 - 0.5 * metal) + glow * 5)
        + shine * (0.2 + metal * color)
        + RIM_COLOR * edge * (color * 0.8 + 0.05)
    )
    return picture / (picture * 0.35 + 0.75), seen
