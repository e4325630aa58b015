"""Writes models as binary glTF (.glb), with colour, finish and bone weights per vertex.

glTF is right-handed, so x is negated and the triangles' winding order is reversed.
"""
import json
import os
import struct

import numpy as np

from .model import LAID
from .rays import Rays

DATA = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "..", "data")
MIRROR = np.array((-1, 1, 1), float)

COMPONENTS = {"f": 5126, "b": 5120, "B": 5121, "H": 5123, "I": 5125}
SIZES = {"SCALAR": 1, "VEC2": 2, "VEC3": 3, "VEC4": 4, "MAT4": 16}
JSON_CHUNK, BINARY_CHUNK = b"JSON", b"BIN\0"

DECIMALS = 5
ALIKE = 0.015  # metres; maximum change of an edge of the same face
BESIDE = 1.0, 0.25  # search radius for resized faces: metres, and fraction of length
SAME_WAY = 0.5  # minimum cosine between the normals of matching faces
HALVES = [0, 3, 1], [2, 1, 3]  # the two triangles of a quad
SHORTEST_EDGE = 1e-11
SEEN_FROM = (2, 1), (0, 2), (0, 1)  # the axes of a planar projection along each axis
DYE_SPAN = 1.0  # metres that a skin quadrant covers
DYE_MARGIN = 0.02
FABRICS = "Materials/People/Fabrics"  # texture with tiling patterns
FIRST_FABRIC = 4  # dyes from here on are its cells
FABRIC_CELLS = 3, 3  # columns and rows
FABRIC_PERIOD = 0.256  # metres; half of a cell, so that faces almost this large fit
FABRIC_MARGIN = 0.06  # of a period, against colours of the next cell
BURIED = 0.2  # fraction of rays that hit back faces
ROUNDED = 2e-5  # tolerance of lightmap coordinates
LYING_FLAT = 0.03  # metres; decals and panes this close to a wall don't occlude it
SMALLEST_FLOOR = 4.0  # square metres


def save(model, path, near=0.0, light_uv=None, is_dressed=False):
    """Writes data/PATH.glb.

    near: radius of the ambient occlusion in metres, for models without a lightmap. is_dressed: for clothed characters,
    whose parts begin inside each other; ignores occlusion at such hidden corners.
    """
    corners, normals, paints, binds, _, materials = model.faces()
    openness = _openness(corners, normals, near, is_dressed) if near else np.ones(corners.shape[:2])
    parts = [corners, normals, np.repeat(paints[:, None, :6], 4, 1), openness[..., None], binds]
    parts.append(dye_places(model))
    parts.append(np.zeros((*corners.shape[:2], 2)) if light_uv is None else light_uv)
    vertices = np.concatenate(parts, 2).round(DECIMALS)

    file = _File(os.path.basename(path))
    used = sorted({int(bone) for bone in binds[..., :2].ravel()}) if model.skeleton else []
    triangles = 0
    for material in dict.fromkeys(materials):
        chosen = vertices[np.array([name == material for name in materials])]
        triangles += file.add_part(chosen, material, used, paints[:, 6].any(), light_uv is not None)
    if used:
        names = list(model.skeleton)
        file.add_skin({names[bone]: model.skeleton[names[bone]] for bone in used})
    size = file.write(os.path.join(DATA, path + ".glb"))
    print(f"{path}: {triangles} triangles, {size // 1024} KB")


def keep_light(model, path):
    """Updates colours and materials of data/PATH.glb without baking its light again.

    Matches the model's faces with those in the file: moved and resized faces keep their lightmap coordinates. New faces
    are left out unless they lie flat on a floor, and so are faces that the light baker dropped as invisible.
    """
    with open(os.path.join(DATA, path + ".glb"), "rb") as file:
        before = file.read()
    looks, light, materials = _triangles(before)
    corners, _, paints, _, texels, _ = model.faces()
    colors = np.repeat(_shares(paints[:, None, :3]), 4, 1)
    own = np.concatenate([_stored(corners), colors], 2)[:, HALVES]
    there = looks[..., :6]
    found, is_gone = _find(own.reshape(-1, 3, 6), there)
    _find_moved(own.reshape(-1, 3, 6), there, found, is_gone, BESIDE[0])
    changed = _find_changed(own, there, found.reshape(-1, 2), is_gone)
    is_changed = changed >= 0
    found[np.repeat(is_changed, 2)] = 0  # excludes them from the next search
    _find_moved(own.reshape(-1, 3, 6), there, found, is_gone, np.inf)
    found = found.reshape(-1, 2)
    places = np.zeros((*corners.shape[:2], 2))
    for half, numbers in enumerate(HALVES):
        is_there = found[:, half] >= 0
        places[np.ix_(is_there, numbers)] = light[found[is_there, half]]
    for half, corner, other in ((0, 0, 1), (1, 2, 3)):  # degenerate triangles are not in the file
        places[:, corner] = np.where(found[:, half, None] < 0, places[:, other], places[:, corner])
    places[is_changed] = _whole_faces(own[is_changed], there[changed[is_changed]], light[changed[is_changed]])
    is_there = (found >= 0).any(1)
    places, is_laid = light_of_floors(corners, texels, places, is_there)
    is_there |= is_laid
    model.keep(is_there)
    save(model, path, light_uv=places[is_there])
    with open(os.path.join(DATA, path + ".glb"), "rb+") as file:
        looks_now, light_now, materials_now = _triangles(file.read())
        if materials_now == materials and np.array_equal(looks_now, looks) and np.allclose(light_now, light, atol=ROUNDED):
            file.seek(0)
            file.truncate()
            file.write(before)  # keep the old file if only the order differs


def _triangles(content):
    """Reads a .glb file. Returns (position, colour, finish, normal) and lightmap coordinates of each triangle's
    corners, and the material of each triangle."""
    (size,) = struct.unpack_from("<I", content, 12)
    root = json.loads(content[20 : 20 + size])

    def read(number):
        accessor = root["accessors"][number]
        view = root["bufferViews"][accessor["bufferView"]]
        kind = np.dtype(next(kind for kind, code in COMPONENTS.items() if code == accessor["componentType"]))
        columns = view.get("byteStride", 0) // kind.itemsize or SIZES[accessor["type"]]
        return np.frombuffer(content, kind, accessor["count"] * columns, 28 + size + view["byteOffset"]).reshape(-1, columns)

    looks, light, materials = [], [], []
    for part in root["meshes"][0]["primitives"]:
        index = read(part["indices"]).reshape(-1, 3)
        values = [read(part["attributes"][name]) for name in ("POSITION", "COLOR_0", "_FINISH", "NORMAL")]
        looks.append(np.concatenate(values, 1)[index])
        light.append(read(part["attributes"]["TEXCOORD_1"])[index] / 65535)
        materials += [root["materials"][part["material"]]["name"]] * len(index)
    return np.concatenate(looks), np.concatenate(light), materials


def _find(own, there):
    """Matches triangles exactly. Returns the index in `there` of each of the model's own triangles, or -1, and which of
    `there` are left over."""
    place = lambda triangle: (triangle[:, :3] + 0.0).tobytes()
    found, is_gone, left = np.full(len(own), -1), np.ones(len(there), bool), {}
    for number, triangle in enumerate(there):
        left.setdefault(place(triangle), []).append(number)
    for number, triangle in enumerate(own):
        same = left.get(place(triangle))
        if same:
            found[number] = same.pop(0)
    is_gone[found[found >= 0]] = False
    return found, is_gone


def _find_moved(own, there, found, is_gone, reach):
    """Matches the remaining triangles with the nearest left over one of the same size and colour, for faces that were
    moved."""
    moved = np.flatnonzero(found < 0)
    sizes = _sides(own[moved])
    for number in np.flatnonzero(is_gone):
        is_alike = (np.abs(sizes - _sides(there[number])) < ALIKE).all(1) & (own[moved, 0, 3:] == there[number, 0, 3:]).all(1)
        alike = moved[is_alike & (found[moved] < 0)]
        if len(alike):
            far = np.linalg.norm(own[alike, :, :3].mean(1) - there[number, :, :3].mean(0), axis=1)
            if far.min() < reach:
                found[alike[far.argmin()]] = number
                is_gone[number] = False


def _find_changed(own, there, found, is_gone):
    """Matches resized faces: returns the index of the nearest old triangle with the same colour and a similar normal,
    or -1."""
    changed = np.full(len(own), -1)
    middles, ways = there[..., :3].mean(1), _ways(there)
    for number in np.flatnonzero((found < 0).all(1)):
        halves = own[number, ..., :3]
        way = _ways(halves).sum(0)
        far = np.linalg.norm(middles - halves.mean((0, 1)), axis=1)
        reach = max(BESIDE[0], np.ptp(halves, (0, 1)).max() * BESIDE[1])
        is_alike = is_gone & (far < reach) & (there[:, 0, 3:] == own[number, 0, 0, 3:]).all(1) & (ways @ way > SAME_WAY * np.linalg.norm(way))
        if is_alike.any():
            nearest = changed[number] = np.flatnonzero(is_alike)[far[is_alike].argmin()]
            # The other triangle of the same quad must not match another face.
            beside = [other for other in (nearest - 1, nearest + 1) if 0 <= other < len(there) and len(np.unique([*there[nearest, :, :3], *there[other, :, :3]], axis=0)) == 4]
            is_gone[[nearest, *beside[:1]]] = False
    return changed


def _whole_faces(own, there, light):
    """Extends the lightmap coordinates of one triangle to the whole quad."""
    places = np.zeros((len(own), 4, 2))
    begins = np.linalg.norm(own[:, :, 0, :3] - there[:, None, 0, :3], axis=2)
    for number, (first, second, third) in enumerate(light):
        half = int(begins[number, 1] < begins[number, 0])
        places[number, HALVES[half]] = first, second, third
        places[number, HALVES[1 - half][0]] = second + third - first
    return places


def _ways(triangles):
    a, b, c = np.moveaxis(triangles[..., :3].astype(float), -2, 0)
    ways = np.cross(b - a, c - a)
    return ways / np.maximum(np.linalg.norm(ways, axis=-1, keepdims=True), 1e-12)


def light_of_floors(corners, texels, places, is_there=True):
    """Lets faces with texels <= LAID, which lie flat on a floor, use the lightmap of the large face below. Returns the
    new lightmap coordinates of all faces and which faces changed."""
    places, is_laid = places.copy(), np.zeros(len(corners), bool)
    along, across = corners[:, 1] - corners[:, 0], corners[:, 3] - corners[:, 0]
    ways = np.cross(along, across)
    areas = np.linalg.norm(ways, axis=1)
    floors = np.flatnonzero((areas > SMALLEST_FLOOR) & (texels > LAID) & is_there)
    ways = ways[floors] / areas[floors, None]
    for number in np.flatnonzero(texels <= LAID):
        offsets = corners[number] - corners[floors, 0][:, None]
        height = np.abs((offsets * ways[:, None]).sum(2)).max(1)
        shares = [(offsets * side[floors][:, None]).sum(2) / (side[floors] ** 2).sum(1)[:, None] for side in (along, across)]
        is_below = (height < LYING_FLAT) & np.all([(share > -0.01) & (share < 1.01) for share in shares], (0, 2))
        if is_below.any():
            below = np.flatnonzero(is_below)[areas[floors[is_below]].argmax()]
            u, v = (np.clip(share[below], 0, 1)[:, None] for share in shares)
            begin, right, _, up = places[floors[below]]
            places[number] = begin + u * (right - begin) + v * (up - begin)
            is_laid[number] = True
    return places, is_laid


def _sides(triangles):
    return np.linalg.norm(triangles[..., :3] - triangles[..., [1, 2, 0], :3], axis=-1)


def _stored(places):
    """Converts positions to the file's coordinates and precision."""
    return (places.round(DECIMALS) * MIRROR).astype("f")


def _shares(values):
    return np.round(values * 255).astype("B")


def _openness(corners, normals, near, is_dressed):
    """Returns the baked ambient occlusion of each corner, averaged over all faces that share it."""
    rays = Rays(corners)
    middle = corners.mean(1, keepdims=True)

    def look(share):
        points = corners * (1 - share) + middle * share + normals * near * 0.012
        free, backs = rays.gather(points.reshape(-1, 3), normals.reshape(-1, 3), 96, near)
        return 0.3 + 0.7 * free[:, 0], backs > BURIED

    free, is_buried = look(0.2)  # moved inwards, because corners often lie inside a neighbour
    if is_dressed:
        free = np.where(is_buried, look(0.7)[0], free)
    places = np.concatenate([corners.reshape(-1, 3), normals.reshape(-1, 3)], 1).round(4)
    _, shared = np.unique(places, axis=0, return_inverse=True)
    return (np.bincount(shared, free) / np.bincount(shared))[shared].reshape(corners.shape[:2])


def _skin_places(corners, normals, dyes):
    """Texture coordinates for skins: planar projection along the dominant axis into the quadrant of the face's dye.
    Quadrant 0 is white."""
    places = np.full((*corners.shape[:2], 2), DYE_MARGIN)
    middle = (corners.reshape(-1, 3).min(0) + corners.reshape(-1, 3).max(0)) / 2
    from_side = np.abs(normals.mean(1)).argmax(1)
    for axis, seen in enumerate(SEEN_FROM):
        chosen = (from_side == axis) & (dyes > 0)
        spread = np.clip((corners[chosen] - middle)[..., seen] / DYE_SPAN + 0.5, DYE_MARGIN, 1 - DYE_MARGIN)
        dye = dyes[chosen].astype(int)
        places[chosen] = (spread + np.stack([dye % 2, dye // 2], 1)[:, None]) / 2
    return places


def dye_places(model):
    """Returns the texture coordinates of all faces, for a skin or for FABRICS."""
    corners, normals, paints, binds, *_ = model.faces()
    dyes = paints[:, 6]
    places = _skin_places(corners, normals, dyes)
    if model.upright:
        corners, normals = model.upright.apply(corners, normals, binds)
    is_fabric = dyes >= FIRST_FABRIC
    places[is_fabric] = _fabric_places(corners[is_fabric], normals[is_fabric], dyes[is_fabric])
    return places


def _fabric_places(corners, normals, dyes):
    """Texture coordinates for fabrics. Each face is moved by whole periods into the cell of its dye."""
    places = np.zeros((*corners.shape[:2], 2))
    from_side = np.abs(normals.mean(1)).argmax(1)
    columns, rows = FABRIC_CELLS
    for axis, seen in enumerate(SEEN_FROM):
        chosen = from_side == axis
        spread = corners[chosen][..., seen] * (1, -1)
        spread = spread / FABRIC_PERIOD - np.floor(spread.min(1, keepdims=True) / FABRIC_PERIOD)
        cell = dyes[chosen].astype(int) - FIRST_FABRIC
        cell = np.stack([cell % columns, cell // columns], 1)[:, None]
        places[chosen] = (cell + np.clip((spread + FABRIC_MARGIN) / 2, 0, 1)) / (columns, rows)
    return places


class _File:
    def __init__(self, name):
        self._binary = bytearray()
        self._root = {
            "asset": {"version": "2.0"},
            "scene": 0,
            "scenes": [{"nodes": [0]}],
            "nodes": [{"mesh": 0, "name": name}],
            "meshes": [{"primitives": []}],
            "materials": [],
            "accessors": [],
            "bufferViews": [],
        }

    def _put(self, values, kind, is_share=False):
        """Adds an accessor and returns its index. Extra columns are padding."""
        values = np.ascontiguousarray(values)
        view = {"buffer": 0, "byteOffset": len(self._binary), "byteLength": values.nbytes}
        if values.ndim > 1 and values.shape[1] > SIZES[kind]:
            view["byteStride"] = values.strides[0]
        self._binary += values.tobytes() + bytes(-values.nbytes % 4)
        accessor = {
            "bufferView": len(self._root["bufferViews"]),
            "componentType": COMPONENTS[values.dtype.char],
            "count": len(values),
            "type": kind,
        }
        if is_share:
            accessor["normalized"] = True
        if kind == "VEC3" and not is_share:
            accessor.update(min=values.min(0).tolist(), max=values.max(0).tolist())
        self._root["bufferViews"].append(view)
        self._root["accessors"].append(accessor)
        return len(self._root["accessors"]) - 1

    def _put_shares(self, values):
        return self._put(_shares(values), "VEC4", is_share=True)

    def _put_normals(self, normals, is_coarse):
        """Maps store normals as bytes to save space; the difference isn't visible on walls and furniture."""
        if not is_coarse:
            return self._put(normals.astype("f"), "VEC3")
        self._root["extensionsUsed"] = self._root["extensionsRequired"] = ["KHR_mesh_quantization"]
        return self._put(np.c_[np.round(normals * 127), np.zeros(len(normals))].astype("b"), "VEC3", is_share=True)

    def add_part(self, faces, material, bones, has_dyes, has_light):
        """Adds the faces of one material. Returns the number of triangles."""
        vertices, index = np.unique(faces.reshape(-1, faces.shape[2]), axis=0, return_inverse=True)
        index = index.reshape(-1, 4)[:, HALVES].reshape(-1, 3)
        a, b, c = vertices[index, :3].transpose(1, 0, 2)
        index = index[np.linalg.norm(np.cross(b - a, c - a), axis=1) > SHORTEST_EDGE]
        places, normals, colors, finish, binds, dyes, light = np.split(vertices, [3, 6, 9, 13, 16, 18], 1)
        attributes = {
            "POSITION": self._put(_stored(places), "VEC3"),
            "NORMAL": self._put_normals(normals * MIRROR, has_light),
            "COLOR_0": self._put_shares(np.c_[colors, np.ones(len(colors))]),
            "_FINISH": self._put_shares(finish),
        }
        if has_dyes:
            attributes["TEXCOORD_0"] = self._put(dyes.astype("f"), "VEC2")
        if has_light:
            attributes["TEXCOORD_1"] = self._put(np.round(light * 65535).astype("H"), "VEC2", is_share=True)
        if bones:
            joints = np.searchsorted(bones, binds[:, :2])
            none = np.zeros((len(binds), 2))
            share = np.round(binds[:, 2:] * 255) / 255
            attributes["JOINTS_0"] = self._put(np.c_[joints, none].astype("B"), "VEC4")
            attributes["WEIGHTS_0"] = self._put_shares(np.c_[share, 1 - share, none])
        size = "H" if len(vertices) < 65536 else "I"
        indices = self._put(index.ravel().astype(size), "SCALAR")
        self._root["materials"].append({"name": material})
        self._root["meshes"][0]["primitives"].append(
            {"attributes": attributes, "indices": indices, "material": len(self._root["materials"]) - 1}
        )
        return len(index)

    def add_skin(self, skeleton):
        """Adds the bones as a flat list: the game looks them up by name in the rendered object."""
        places = np.array(list(skeleton.values()), float) * MIRROR
        to_bone = np.tile(np.eye(4), (len(places), 1, 1))
        to_bone[:, 3, :3] = -places  # column-major
        nodes = self._root["nodes"]
        joints = list(range(len(nodes), len(nodes) + len(places)))
        nodes += [{"name": name, "translation": place.tolist()} for name, place in zip(skeleton, places)]
        nodes.append({"name": "Skeleton", "children": joints})
        self._root["scenes"][0]["nodes"].append(len(nodes) - 1)
        self._root["skins"] = [{"joints": joints, "inverseBindMatrices": self._put(to_bone.reshape(-1, 16).astype("f"), "MAT4")}]
        nodes[0]["skin"] = 0

    def write(self, path):
        self._root["buffers"] = [{"byteLength": len(self._binary)}]
        text = json.dumps(self._root, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        size = 28 + len(text) + len(self._binary)
        os.makedirs(os.path.dirname(path), exist_ok=True)
        with open(path, "wb") as file:
            file.write(struct.pack("<4sIII4s", b"glTF", 2, size, len(text), JSON_CHUNK) + text)
            file.write(struct.pack("<I4s", len(self._binary), BINARY_CHUNK) + self._binary)
        return size
