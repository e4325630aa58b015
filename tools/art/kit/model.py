"""Procedural meshes with bevels.

    model = Model()
    with model.pen(at=(0, 0, 2), turned=turn(y=30), material="Materials/Yardstick/Floor"):
        model.box((0, 0.4, 0), (2, 0.8, 0.6), WALNUT, bevel=0.02)
        model.lathe((0, 0.8, 0), [(0.1, 0), (0.02, 0.05), (0.02, 0.4)], [BRASS, BRASS])

All faces are quads, so that the light baker can give each a rectangular patch of the lightmap. A triangle repeats its
last corner.
"""
from contextlib import contextmanager

import numpy as np

from .space import unit, vec

PLAIN = "Materials/Plain"
FAR, MIDDLE, NORMAL, CLOSE = range(4)
SMALLEST_FAR = 0.085  # metres; FAR models leave out smaller shapes
# What MIDDLE models, which are seen from 4 m or more, leave out, in metres:
NARROWEST = 0.018  # shapes smaller than this in two directions
SMALLEST_BEVEL = 0.003  # smaller ones
FLATTEST_BEVEL = 0.001  # the edges of slabs with no larger one: they are lines and holes on other shapes
SMALLEST_STEP = 0.0038  # smaller ones in the profile of a lathed shape
THINNEST = 1e-11  # square metres; smaller faces are dropped
# `texels` for decals on a floor. They share the floor's lightmap, because seams between patches of their own would show.
LAID = 1e-4


class Model:
    def __init__(self, skeleton=None, detail=NORMAL, smallest=SMALLEST_FAR):
        """skeleton: {bone: rest position}.

        The level of detail changes what the same calls create: FAR models have about a quarter of the faces and no
        shapes smaller than `smallest`; MIDDLE models have about a third, with the large bevels and all colours; CLOSE
        models have rounder tubes.
        """
        self._detail = detail
        self._smallest = smallest
        self.skeleton = skeleton or {}
        self._bone_numbers = {name: number for number, name in enumerate(self.skeleton)}
        self.upright = None  # the Pose in which fabrics run vertically; None: the rest pose
        self.pieces = []  # one tuple of arrays per shape: see surface()
        self._at = np.zeros(3)
        self._turned = np.eye(3)
        self._bind = (0, 0, 1)
        self._material = PLAIN
        self._texels = 1.0

    # The pen: the current transform, bone and material

    @contextmanager
    def pen(self, at=(0, 0, 0), turned=None, bone=None, material=None, texels=None):
        """Context manager that sets position, rotation, bone and material of the shapes created in it. Can be nested.

        `texels` scales the lightmap resolution: above 1 is finer.
        """
        before = self._at, self._turned, self._bind, self._material, self._texels
        self._at = self._at + self._turned @ vec(at)
        self._turned = self._turned if turned is None else self._turned @ turned
        self._bind = self._bind if bone is None else self.bind(bone)
        self._material = material or self._material
        self._texels = texels or self._texels
        try:
            yield self
        finally:
            self._at, self._turned, self._bind, self._material, self._texels = before

    def bind(self, bone, other=None, share=1.0):
        """Returns a skin weight: `share` for `bone`, the rest for `other`."""
        return self._bone_numbers[bone], self._bone_numbers[other or bone], share

    @property
    def is_close(self):
        return self._detail == CLOSE

    @property
    def is_far(self):
        return self._detail == FAR

    @property
    def is_coarse(self):
        return self._detail in (FAR, MIDDLE)

    # The result

    def faces(self):
        """Returns corners, normals, paints, bone weights and texels of all faces as arrays, and their materials as a
        list."""
        if not self.pieces:
            reason = f": a FAR model leaves out shapes smaller than {self._smallest} m" if self.is_far else ""
            raise ValueError(f"the model has no shapes{reason}")
        corners, normals, paints, binds, texels, materials = zip(*self.pieces)
        return (*(np.concatenate(part) for part in (corners, normals, paints, binds, texels)), sum(materials, []))

    def coarsen_outside(self, low, high):
        """Minimizes the lightmap resolution of faces whose centre is outside this box."""
        for corners, _, _, _, texels, _ in self.pieces:
            middle = corners.mean(1)
            texels[((middle < vec(low)) | (middle > vec(high))).any(1)] = 0.01

    def keep(self, is_kept):
        """Removes all other faces. is_kept is in the order of faces()."""
        corners, normals, paints, binds, texels, materials = self.faces()
        materials = [material for material, kept in zip(materials, is_kept) if kept]
        self.pieces = [(*(part[is_kept] for part in (corners, normals, paints, binds, texels)), materials)]

    def add(self, other):
        """Adds another model at the pen. If it has a skeleton, which must be the same, its bone weights are kept."""
        for corners, normals, paints, binds, texels, materials in other.pieces:
            place = corners @ self._turned.T + self._at, normals @ self._turned.T
            bound = binds if other.skeleton else np.broadcast_to(vec(self._bind), binds.shape)
            self.pieces.append((*place, paints, bound, texels, materials))

    # Shapes

    def surface(self, points, faces, paints, smooth=40, binds=None, closed=True):
        """Adds a mesh; all other shapes call this. Faces that meet at less than `smooth` degrees get smooth normals.

        The faces of a closed surface are flipped to point outwards if necessary; an open one shows its
        counter-clockwise side.
        """
        if self._detail == FAR:
            if np.ptp(points, 0).max() < (self._smallest if closed else self._smallest / 4):
                return
            smooth = max(smooth, 60) if smooth > 5 else smooth
        if self._detail == MIDDLE and np.sort(np.ptp(points, 0))[1] < NARROWEST:
            return
        points, faces = vec(points) @ self._turned.T + self._at, np.array(faces)
        paints = np.broadcast_to(vec(paints), (len(faces), 7))
        areas = _areas(points, faces)
        if closed and ((points[faces].mean(1) - points.mean(0)) * areas).sum() < 0:
            faces, areas = faces[:, [1, 0, 3, 2]], -areas
        kept = np.linalg.norm(areas, axis=1) > THINNEST
        faces, areas, paints = faces[kept], areas[kept], paints[kept]
        binds = vec(binds) if binds is not None else np.tile(vec(self._bind), (len(points), 1))
        normals = _corner_normals(len(points), faces, areas, smooth)
        texels = np.full(len(faces), self._texels)
        self.pieces.append((points[faces], normals, paints, binds[faces], texels, [self._material] * len(faces)))

    def flat(self, outline, paint, z=0.0):
        """Adds a one-sided flat polygon (x, y) on a wall or a board, visible from -z. Casts no shadow."""
        if self._detail == FAR:
            return
        x, y = vec(outline).T
        if (x * np.roll(y, -1) - np.roll(x, -1) * y).sum() > 0:
            x, y = x[::-1], y[::-1]
        points = np.c_[x, y, np.full(len(x), z)]
        self.surface(points, _fill(points), paint, 1, closed=False)

    def pane(self, at, size, paint):
        """Adds a rectangle like flat(). `at` is its centre."""
        (x, y, z), (half_x, half_y) = at, vec(size) / 2
        self.flat([(x - half_x, y - half_y), (x - half_x, y + half_y), (x + half_x, y + half_y), (x + half_x, y - half_y)], paint, z)

    def loft(self, rings, paints, smooth=40, binds=None, caps=(None, None), is_open=False):
        """Connects rings with equal numbers of points. paints: one for all, a list with one per band, or a function of
        band and column.

        binds: bone weights, one per ring or one per point. caps: paints of the end faces, by default those of the
        adjacent bands. is_open omits the end faces, for ends hidden inside something.
        """
        count, columns = len(rings), len(rings[0])
        if binds is not None and len(binds) == count:
            binds = np.repeat(vec(binds), columns, 0)
        if self._detail == FAR and columns > 5:
            rings, paints, binds = _thin_out(rings, paints, binds)
            count, columns = len(rings), len(rings[0])
        faces, colors = [], []
        for band in range(count - 1):
            for i in range(columns):
                j = (i + 1) % columns
                faces.append([band * columns + i, band * columns + j, (band + 1) * columns + j, (band + 1) * columns + i])
                colors.append(_paint_of(paints, band, i))
        for ring, cap, is_last in () if is_open else ((0, caps[0], False), (count - 1, caps[1], True)):
            for face in _fill(rings[ring]):
                faces.append([ring * columns + i for i in (face if is_last else [face[1], face[0], face[3], face[2]])])
                colors.append(cap or _paint_of(paints, count - 2 if is_last else 0, 0))
        self.surface(np.concatenate(rings), faces, colors, smooth, binds)

    def box(self, at, size, paint, bevel=0.0, taper=1.0, edge=None):
        """Adds a box centred at `at`. `taper` scales the upper end; `edge` is the paint of the bevels."""
        at, half = vec(at), vec(size) / 2
        if not bevel or self._detail == FAR:
            x, y, z = half
            ring = vec([(-x, 0, -z), (x, 0, -z), (x, 0, z), (-x, 0, z)])
            return self.loft([at + ring * share + (0, h, 0) for h, share in ((-y, 1), (y, taper))], paint, 1)
        signs = vec([(x, y, z) for x in (-1, 1) for y in (-1, 1) for z in (-1, 1)])
        # Each of the eight corners is cut into a triangle: one point on each adjacent side.
        points = np.concatenate([at + signs * (half - bevel * (np.arange(3) != axis)) for axis in range(3)])
        if taper != 1:
            points = np.where(points[:, 1:2] > at[1], at + (points - at) * (taper, 1, taper), points)
        faces = vec(_BEVELLED_BOX).astype(int)
        outward = (_areas(points, faces) * (points[faces].mean(1) - at)).sum(1) > 0
        paints = [edge if edge and number not in _SIDES_OF_BOX else paint for number in range(len(faces))]
        self.surface(points, np.where(outward[:, None], faces, faces[:, [1, 0, 3, 2]]), paints, 60)

    def slab(self, outline, width, paint, bevel=0.003, at=0.0, edge=None):
        """Extrudes a side view (z, y) to the given width, centred on x = `at`. `edge` is the paint of the bevel."""
        outline = vec(outline)
        half, edge = width / 2, edge or paint
        if self._detail == FAR or self._detail == MIDDLE and bevel < SMALLEST_BEVEL:
            ring = lambda x: np.c_[np.full(len(outline), at + x), outline[:, 1], outline[:, 0]]
            points, faces = _prism(ring(-half), ring(half))
            is_line = self._detail == MIDDLE and bevel <= FLATTEST_BEVEL
            return self.surface(points, faces[len(outline) :] if is_line else faces, paint, 1)
        inner = _inset(outline, bevel)
        levels = ((inner, -half), (outline, bevel - half), (outline, half - bevel), (inner, half))
        rings = [np.c_[np.full(len(line), at + x), line[:, 1], line[:, 0]] for line, x in levels]
        self.loft(rings, [edge, paint, edge], 1 if edge != paint else 50, caps=(paint, paint))

    def lathe(self, at, profile, paints, sides=12, axis="y", smooth=35):
        """Adds a solid of revolution. profile: (radius, height) along the axis; paints as in loft()."""
        if self._detail == MIDDLE:
            sides = max(sides // 2, 6)
            profile, paints = _without_small_steps(profile, paints)
        angle = (np.arange(sides) + 0.5) * 2 * np.pi / sides
        order = {"y": [0, 1, 2], "z": [0, 2, 1], "x": [1, 0, 2]}[axis]
        rings = [np.c_[r * np.cos(angle), np.full(sides, height), r * np.sin(angle)][:, order] for r, height in profile]
        self.loft([vec(at) + ring for ring in rings], paints, smooth)

    def tube(self, path, radii, paints, sides=8, binds=None, side=(1, 0, 0), square=0.8, smooth=55, is_open=False):
        """Adds a tube along a path: a limb, a strap, a leaf. Each radius is a number or a pair (along `side`, across
        it). square: 1 gives a round cross-section, 0.1 an almost rectangular one."""
        path = vec(path)
        sides = sides * 3 // 2 if self._detail == CLOSE else sides
        angle = (np.arange(sides) + 0.5) * 2 * np.pi / sides
        rings = []
        for point, along, radius in zip(path, unit(np.gradient(path, axis=0)), radii):
            side = unit(vec(side) - along * (along @ vec(side)))
            wide, deep = np.broadcast_to(radius, 2)
            rings.append(
                point
                + np.outer(_squared(np.cos(angle), square) * wide, side)
                + np.outer(_squared(np.sin(angle), square) * deep, np.cross(along, side))
            )
        self.loft(rings, paints, smooth, binds, is_open=is_open)

    def rings(self, rows, paints, sides=12, binds=None, square=0.75, smooth=55, is_open=False):
        """Adds a vertical body such as a trunk or a head. rows: (height, half width, half depth, z of the centre)."""
        angle = (np.arange(sides) + 0.5) * 2 * np.pi / sides
        x, z = _squared(np.cos(angle), square), _squared(np.sin(angle), square)
        self.loft(
            [np.c_[x * wide, np.full(sides, y), ahead + z * deep] for y, wide, deep, ahead in rows],
            paints,
            smooth,
            binds,
            is_open=is_open,
        )

    def fold(self, points, names, paint, mirrored=False):
        """Adds a two-sided flat face between three or four named points.

        `mirrored` adds its mirror image, too.
        """
        for mirror in (1, -1) if mirrored else (1,):
            corners = vec([points[name] for name in names]) * (mirror, 1, 1)
            order = [0, 1, 2, len(corners) - 1]
            self.surface(corners, [order, order[::-1] if len(corners) == 4 else [1, 0, 2, 2]], paint, 1, closed=False)


def _thin_out(rings, paints, binds):
    """Reduces a loft for FAR models: keeps every second column, and rings only where the paint changes or after
    skipping one."""
    count, columns = len(rings), len(rings[0])
    kept = [0]
    for ring in range(1, count - 1):
        if ring - kept[-1] > 1 or _paint_of(paints, ring, 0) != _paint_of(paints, ring - 1, 0):
            kept.append(ring)
    kept.append(count - 1)
    if binds is not None:
        binds = np.concatenate([binds[ring * columns : (ring + 1) * columns : 2] for ring in kept])
    return [vec(rings[ring])[::2] for ring in kept], [_paint_of(paints, ring, 0) for ring in kept[:-1]], binds


def _without_small_steps(profile, paints):
    """Reduces the outline of a lathed shape for MIDDLE models. A merged band has the last one's paint."""
    kept = [0]
    for ring in range(1, len(profile)):
        if ring == len(profile) - 1 or np.linalg.norm(vec(profile[ring]) - profile[kept[-1]]) >= SMALLEST_STEP:
            kept.append(ring)
    return [profile[ring] for ring in kept], [_paint_of(paints, ring - 1, 0) for ring in kept[1:]]


def _prism(one, other):
    """Connects two equal rings and closes both ends."""
    count = len(one)
    walls = [[i, (i + 1) % count, count + (i + 1) % count, count + i] for i in range(count)]
    fill = _fill(one)
    return np.concatenate([one, other]), walls + [[b, a, d, c] for a, b, c, d in fill] + [
        [count + i for i in face] for face in fill
    ]


def _squared(value, power):
    return np.sign(value) * np.abs(value) ** power


def _paint_of(paints, band, column):
    if callable(paints):
        return paints(band, column)
    return paints[band] if isinstance(paints, list) else paints


def _areas(points, faces):
    """Returns face normals with a length of twice the area."""
    return np.cross(points[faces[:, 2]] - points[faces[:, 0]], points[faces[:, 3]] - points[faces[:, 1]])


def _corner_normals(count, faces, areas, smooth):
    """Vertex normals, weighted by area: large faces stay flat and the bevels between them bend, so that edges catch
    highlights."""
    touches = np.zeros((count, len(faces)))
    touches[faces, np.arange(len(faces))[:, None]] = 1
    directions = unit(areas)
    is_smooth = np.einsum("ik,jk->ij", directions, directions) > np.cos(np.radians(smooth))
    return unit(np.einsum("fcg,gk->fck", touches[faces] * is_smooth[:, None, :], areas))


def _inset(outline, distance):
    """Returns the outline with all edges moved inwards."""
    along = unit(np.roll(outline, -1, 0) - outline)
    x, y = outline.T
    clockwise = np.sign((x * np.roll(y, -1) - y * np.roll(x, -1)).sum())
    inward = along[:, ::-1] * (-clockwise, clockwise)
    middle = inward + np.roll(inward, 1, 0)
    return outline + distance * middle / np.maximum((middle * inward).sum(1), 0.5)[:, None]


def _fill(ring):
    """Triangulates a flat, possibly concave polygon by ear clipping."""
    if len(ring) == 4:
        return [[0, 1, 2, 3]]
    ring = vec(ring)
    normal = np.cross(ring, np.roll(ring, -1, 0)).sum(0) - np.cross(ring[0], ring[0])
    points = np.delete(ring, np.argmax(np.abs(normal)), 1).tolist()

    def side(a, b, c):
        (ax, ay), (bx, by), (cx, cy) = points[a], points[b], points[c]
        return (bx - ax) * (cy - ay) - (by - ay) * (cx - ax)

    left = list(range(len(points)))
    way = 1 if sum(side(0, i, i + 1) for i in left[1:-1]) > 0 else -1
    faces = []
    while len(left) > 3:
        for i in range(len(left)):
            a, b, c = left[i - 2], left[i - 1], left[i]
            is_ear = way * side(a, b, c) > 1e-12 and not any(
                min(way * side(a, b, other), way * side(b, c, other), way * side(c, a, other)) >= 0
                for other in left
                if other not in (a, b, c)
            )
            if is_ear:
                break
        faces.append([a, b, c, c])
        left.remove(b)
    return faces + [[left[0], left[1], left[2], left[2]]]


def _bevelled_box():
    """Returns the faces of a box with cut corners. Point 8 * axis + corner is that corner's point on the side facing
    that axis."""
    corner = lambda axis, a, b, c: int(np.dot(np.roll((a, b, c), axis), (4, 2, 1)))
    faces = []
    for axis in range(3):
        point = lambda a, b, c, shift: 8 * ((axis + shift) % 3) + corner(axis, a, b, c)
        for a in (0, 1):
            faces.append([point(a, b, c, 0) for b, c in ((0, 0), (1, 0), (1, 1), (0, 1))])
            for b in (0, 1):
                faces.append([point(a, b, 0, 0), point(a, b, 1, 0), point(a, b, 1, 1), point(a, b, 0, 1)])
    return faces + [[corner, 8 + corner, 16 + corner, 16 + corner] for corner in range(8)]


_BEVELLED_BOX = _bevelled_box()
_SIDES_OF_BOX = range(0, 18, 3)
