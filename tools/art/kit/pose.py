"""Skeleton poses with inverse kinematics: set hips, feet and hands, and the limbs follow.

A pose maps each bone to its world transform: {name: (position, rotation)}.
"""
import numpy as np

from .model import Model
from .space import frame, unit, vec


class Pose:
    def __init__(self, bones):
        """bones: {name: (parent, rest position)}, parents before their children."""
        self._bones = bones
        self._set = {}

    def place(self, name, at=None, turned=None):
        """Sets a bone's transform. What is None is inherited from the parent."""
        parent, _ = self._bones[name]
        carried_at, carried_turn = self._carried(name) if parent else (self._bones[name][1], np.eye(3))
        self._set[name] = (carried_at if at is None else vec(at), carried_turn if turned is None else turned)
        return self._set[name]

    def __getitem__(self, name):
        """Returns a bone's transform; inherited from the parent if it was never set."""
        return self._set[name] if name in self._set else self._carried(name)

    def _carried(self, name):
        parent, rest = self._bones[name]
        if parent is None:
            return rest, np.eye(3)
        at, turned = self[parent]
        return at + turned @ (rest - self._bones[parent][1]), turned

    def reach(self, upper, lower, end, target, towards, end_turned=None):
        """Two-bone IK: moves the end bone to the target and bends the joint `towards` that direction."""
        root, _ = self._carried(upper)
        rest = [self._bones[name][1] for name in (upper, lower, end)]
        first, second = np.linalg.norm(rest[1] - rest[0]), np.linalg.norm(rest[2] - rest[1])
        way = unit(vec(target) - root)
        # A fully straight limb would snap in animations, so it always stays slightly bent.
        length = np.clip(np.linalg.norm(vec(target) - root), abs(first - second) + 0.01, first + second - 0.002)
        along = (first**2 - second**2 + length**2) / (2 * length)
        hinge = unit(np.cross(way, towards))
        joint = root + way * along + np.cross(hinge, way) * np.sqrt(max(first**2 - along**2, 0))
        reached = root + way * length
        rest_bend = vec(0, 0, 1) if "Leg" in upper else vec(0, 0, -1)  # knees bend forward, elbows backward
        for name, begin, finish, rest_begin, rest_finish in (
            (upper, root, joint, rest[0], rest[1]),
            (lower, joint, reached, rest[1], rest[2]),
        ):
            at_rest = frame(rest_finish - rest_begin, np.cross(rest_finish - rest_begin, rest_bend))
            self._set[name] = (begin, frame(finish - begin, hinge) @ at_rest.T)
        self._set[end] = (reached, self._set[lower][1] if end_turned is None else end_turned)
        return reached

    def rest(self, name):
        """Returns a bone's parent and rest position."""
        return self._bones[name]

    def local(self, name):
        """Returns a bone's transform relative to its parent, as in templates and clips."""
        at, turned = self[name]
        parent, _ = self._bones[name]
        if parent is None:
            return at, turned
        parent_at, parent_turned = self[parent]
        return parent_turned.T @ (at - parent_at), parent_turned.T @ turned

    def freeze(self, model):
        """Bakes the pose into a static model without bones."""
        still = Model()
        for corners, normals, paints, binds, texels, materials in model.pieces:
            still.pieces.append((*self.apply(corners, normals, binds), paints, binds * 0, texels, materials))
        return still

    def apply(self, corners, normals, binds):
        """Returns the posed corners and normals of a skinned model's faces."""
        names = list(self._bones)
        places = vec([self[name][0] for name in names])
        turns = vec([self[name][1] for name in names])
        rest = vec([self._bones[name][1] for name in names])
        first, second = binds[..., 0].astype(int), binds[..., 1].astype(int)
        share = binds[..., 2, None]
        move = lambda bone: np.einsum("fcij,fcj->fci", turns[bone], corners - rest[bone]) + places[bone]
        spin = lambda bone: np.einsum("fcij,fcj->fci", turns[bone], normals)
        return (move(first) * share + move(second) * (1 - share), unit(spin(first) * share + spin(second) * (1 - share)))
