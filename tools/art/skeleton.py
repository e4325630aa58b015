"""The skeleton that all characters share, in its rest pose: no bone is rotated, all face forward.

The arms are raised by 46 degrees (A-pose). Skins and templates refer to the bones by these names.
"""
import numpy as np

from kit.space import unit, vec

# Bone: (parent, world position). The right bones are mirrored to the left.
_MIDDLE = {
    "Hips": (None, 0, 0.96, 0),
    "Spine": ("Hips", 0, 1.08, 0),
    "Chest": ("Spine", 0, 1.26, 0),
    "Neck": ("Chest", 0, 1.48, 0),
    "Head": ("Neck", 0, 1.56, 0.01),
    "Jaw": ("Head", 0, 1.635, 0.03),
    "LipUpper": ("Head", 0, 1.634, 0.12),
    "LipLower": ("Jaw", 0, 1.618, 0.118),
}
_RIGHT = {
    "Shoulder": ("Chest", 0.07, 1.44, 0),
    "UpperArm": ("Shoulder", 0.2, 1.42, 0),
    "LowerArm": ("UpperArm", 0.4, 1.215, 0),
    "Hand": ("LowerArm", 0.59, 1.02, 0),
    "ThumbProximal": ("Hand", 0.603, 0.99, 0.032),
    "ThumbDistal": ("ThumbProximal", 0.624, 0.963, 0.056),
    "IndexProximal": ("Hand", 0.653, 0.956, 0.03),
    "IndexDistal": ("IndexProximal", 0.684, 0.923, 0.03),
    "MiddleProximal": ("Hand", 0.653, 0.956, -0.012),  # moves the last three fingers
    "MiddleDistal": ("MiddleProximal", 0.684, 0.923, -0.012),
    "UpperLeg": ("Hips", 0.1, 0.93, 0),
    "LowerLeg": ("UpperLeg", 0.115, 0.51, 0.012),
    "Foot": ("LowerLeg", 0.13, 0.1, -0.01),
    "Toes": ("Foot", 0.135, 0.035, 0.13),
    "LipCorner": ("Head", 0.027, 1.626, 0.108),
    "Eye": ("Head", 0.036, 1.692, 0.088),  # centre of the eyeball, also the pivot of the lids
    "LidUpper": ("Head", 0.036, 1.692, 0.088),
    "LidLower": ("Head", 0.036, 1.692, 0.088),
    "Brow": ("Head", 0.042, 1.72, 0.112),
}
SIDES = (("Left", -1), ("Right", 1))


def _both_sides():
    bones = {name: (parent, vec(*place)) for name, (parent, *place) in _MIDDLE.items()}
    for side, sign in SIDES:
        for name, (parent, x, y, z) in _RIGHT.items():
            bones[side + name] = (parent if parent in _MIDDLE else side + parent, vec(sign * x, y, z))
    return bones


BONES = _both_sides()  # {name: (parent, position)}
PLACES = {name: place for name, (_, place) in BONES.items()}


def hand_frame(along, palm):
    along = unit(along)
    palm = unit(vec(palm) - along * (along @ vec(palm)))
    return np.c_[along, palm, np.cross(along, palm)]


def rest_hand(side, sign):
    """Returns the rest pose of a hand: the fingers continue the arm, the palm faces the thigh."""
    along = unit(PLACES[side + "IndexProximal"] * (1, 1, 0) - PLACES[side + "Hand"])
    return hand_frame(along, vec(-sign * abs(along[1]), -abs(along[0]), 0))
