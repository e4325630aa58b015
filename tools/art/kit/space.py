"""Vectors and rotations. x is right, y up, z forward; metres and degrees; Euler angles in the game's order."""
import numpy as np


def vec(*values):
    """vec(1, 2, 3) or vec([[1, 2, 3], ...])"""
    return np.array(values[0] if len(values) == 1 else values, float)


def unit(vectors):
    vectors = vec(vectors)
    return vectors / np.maximum(np.linalg.norm(vectors, axis=-1, keepdims=True), 1e-12)


def turn(x=0, y=0, z=0):
    """Returns the rotation matrix of `rotation="x y z"` in a template."""
    (cx, cy, cz), (sx, sy, sz) = np.cos(np.radians([x, y, z])), np.sin(np.radians([x, y, z]))
    around_x = vec([[1, 0, 0], [0, cx, -sx], [0, sx, cx]])
    around_y = vec([[cy, 0, sy], [0, 1, 0], [-sy, 0, cy]])
    around_z = vec([[cz, -sz, 0], [sz, cz, 0], [0, 0, 1]])
    return around_y @ around_x @ around_z


def angles(matrix):
    """Returns the Euler angles of a rotation matrix: the inverse of turn()."""
    x = np.arcsin(np.clip(-matrix[1, 2], -1, 1))
    return np.degrees([x, np.arctan2(matrix[0, 2], matrix[2, 2]), np.arctan2(matrix[1, 0], matrix[1, 1])])


def frame(along, hinge):
    """Returns a rotation whose x axis points along a limb and whose y axis is the hinge of its joint."""
    along, hinge = unit(along), unit(hinge)
    return np.c_[along, hinge, np.cross(along, hinge)]


def numbers(values, digits=4):
    """Formats numbers for an XML attribute, without trailing zeros and without "-0"."""
    return " ".join(f"{round(float(value), digits) + 0.0:.{digits}f}".rstrip("0").rstrip(".") for value in np.ravel(values))
