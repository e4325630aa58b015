"""Poses by inverse kinematics: say where hips, feet and hands are, and the limbs follow.

A pose is where every bone stands in the world: {name: (place, turn)}.
"""
import numpy as np

from .model import Model
from .space import frame, unit, vec


class Pose:
    def __init__(self, bones):
        """bones: {name: (parent, place at rest)}, parents before their children."""
        self._bones = bones
        self._set = {}

    def place(self, name, at=None, turned=None):
        """Without a place the bone stays where its parent carries it, without a turn it looks as its parent does."""
        parent, _ = self._bones[name]
        carried_at, carried_turn = self._carried(name) if parent else (self._bones[name][1], np.eye(3))
        self._set[name] = (carried_at if at is None else vec(at), carried_turn if turned is None else turned)
        return self._set[name]

    def __getitem__(self, name):
        """Where a bone stands; one that was never placed hangs on its parent."""
        return self._set[name] if name in self._set else self._carried(name)

    def _carried(self, name):
        parent, rest = self._bones[name]
        if parent is None:
            return rest, np.eye(3)
        at, turned = self[parent]
        return at + turned @ (rest - self._bones[parent][1]), turned

    def reach(self, upper, lower, end, target, towards, end_turned=None):
        """Two bones and a joint between them: the end comes to the target, the joint bends `towards` there."""
        root, _ = self._carried(upper)
        rest = [self._bones[name][1] for name in (upper, lower, end)]
        first, second = np.linalg.norm(rest[1] - rest[0]), np.linalg.norm(rest[2] - rest[1])
        way = unit(vec(target) - root)
        # A limb that is quite straight snaps, so it always keeps a trace of a bend.
        length = np.clip(np.linalg.norm(vec(target) - root), abs(first - second) + 0.01, first + second - 0.002)
        along = (first**2 - second**2 + length**2) / (2 * length)
        hinge = unit(np.cross(way, towards))
        joint = root + way * along + np.cross(hinge, way) * np.sqrt(max(first**2 - along**2, 0))
        reached = root + way * length
        rest_bend = vec(0, 0, 1) if "Leg" in upper else vec(0, 0, -1)  # knees bend ahead, elbows back
        for name, begin, finish, rest_begin, rest_finish in (
            (upper, root, joint, rest[0], rest[1]),
            (lower, joint, reached, rest[1], rest[2]),
        ):
            at_rest = frame(rest_finish - rest_begin, np.cross(rest_finish - rest_begin, rest_bend))
            self._set[name] = (begin, frame(finish - begin, hinge) @ at_rest.T)
        self._set[end] = (reached, self._set[lower][1] if end_turned is None else end_turned)
        return reached

    def rest(self, name):
        """What a bone hangs from, and its place at rest."""
        return self._bones[name]

    def local(self, name):
        """Place and turn as the bone's object has them below its parent: for templates and clips."""
        at, turned = self[name]
        parent, _ = self._bones[name]
        if parent is None:
            return at, turned
        parent_at, parent_turned = self[parent]
        return parent_turned.T @ (at - parent_at), parent_turned.T @ turned

    def freeze(self, model):
        """A model without bones that stands like this for ever."""
        still = Model()
        for corners, normals, paints, binds, texels, materials in model.pieces:
            still.pieces.append((*self.apply(corners, normals, binds), paints, binds * 0, texels, materials))
        return still

    def apply(self, corners, normals, binds):
        """A skinned model's faces in this pose."""
        names = list(self._bones)
        places = vec([self[name][0] for name in names])
        turns = vec([self[name][1] for name in names])
        rest = vec([self._bones[name][1] for name in names])
        first, second = binds[..., 0].astype(int), binds[..., 1].astype(int)
        share = binds[..., 2, None]
        move = lambda bone: np.einsum("fcij,fcj->fci", turns[bone], corners - rest[bone]) + places[bone]
        spin = lambda bone: np.einsum("fcij,fcj->fci", turns[bone], normals)
        return (move(first) * share + move(second) * (1 - share), unit(spin(first) * share + spin(second) * (1 - share)))
