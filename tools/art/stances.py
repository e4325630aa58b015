"""Poses of characters with a weapon in both hands, by inverse kinematics from the positions of feet, hips and
weapon."""
from typing import NamedTuple

import numpy as np

from kit import *
from skeleton import BONES, PLACES, SIDES, hand_frame, rest_hand

# Positions of the wrists relative to a weapon, and the hands' directions: (along the fingers, out of the palm).
WRISTS = {"Right": vec(0.026, -0.045, -0.075), "Left": vec(-0.064, 0.02, 0.21)}
HAND_ON_WEAPON = {"Right": ((-0.02, -0.10, 1), (-1, 0.1, 0)), "Left": ((0.85, 0, 0.5), (0, 1, -0.1))}
# Rotation of both finger joints in degrees.
GRIP = {"Right": {"Index": (28, 34), "Middle": (62, 82)}, "Left": {"Index": (72, 25), "Middle": (72, 25)}}


def hold(pose, at, turned):
    """Places both hands on a weapon with this transform."""
    for side, sign in SIDES:
        hand = turned @ hand_frame(*HAND_ON_WEAPON[side]) @ rest_hand(side, sign).T
        elbow = pose["Chest"][1] @ vec(sign * 0.6, -1, -0.25)
        pose.reach(side + "UpperArm", side + "LowerArm", side + "Hand", at + turned @ WRISTS[side], elbow, hand)
        for finger, (first, second) in GRIP[side].items():
            pose.place(f"{side}{finger}Proximal", turned=hand @ turn(z=-sign * first))
            pose.place(f"{side}{finger}Distal", turned=hand @ turn(z=-sign * (first + second)))
        if side == "Left":
            pose.place("LeftThumbProximal", turned=hand @ turn(z=15))
            pose.place("LeftThumbDistal", turned=hand @ turn(10, 0, 30))


def relaxed(turned=0.0):
    """A relaxed pose without a weapon: arms hanging down, weight on both feet."""
    pose = Pose(BONES)
    pose.place("Hips", PLACES["Hips"] - (0, 0.012, 0), turn(1, turned))
    for name, lean in (("Spine", 2), ("Chest", 3), ("Neck", 2), ("Head", 0)):
        pose.place(name, turned=turn(lean, turned))
    for side, sign in SIDES:
        body = turn(y=turned)
        pose.reach(
            side + "UpperLeg",
            side + "LowerLeg",
            side + "Foot",
            body @ vec(sign * 0.13, 0.1, -0.01),
            body @ vec(sign * 0.1, 0, 1),
            turn(y=turned + sign * 8),
        )
        wrist = body @ vec(sign * 0.268, 0.905, 0.05)
        hand = body @ hand_frame((-sign * 0.05, -1, 0.12), (-sign, -0.05, 0)) @ rest_hand(side, sign).T
        pose.reach(side + "UpperArm", side + "LowerArm", side + "Hand", wrist, body @ vec(sign * 0.25, 0, -1), hand)
        for finger in ("Index", "Middle"):
            pose.place(f"{side}{finger}Proximal", turned=hand @ turn(z=-sign * 18))
            pose.place(f"{side}{finger}Distal", turned=hand @ turn(z=-sign * 42))
    return pose, None


class Stance(NamedTuple):
    low: float = 0.05  # metres that the hips are lowered
    turned: float = 30.0  # degrees that the body is turned sideways
    lean: float = 7.0
    gun_pitch: float = 0.0
    gun_yaw: float = 0.0
    step: float = -1.0  # phase of the run cycle, 0 to 1; negative: standing


# A foot's run cycle: (phase, height, z, pitch).
STEP = vec(
    [
        (0, 0.10, 0.28, -5),
        (0.3, 0.12, -0.34, 15),
        (0.38, 0.22, -0.50, 55),
        (0.55, 0.42, -0.45, 80),
        (0.75, 0.34, 0.08, 30),
        (0.9, 0.20, 0.42, -15),
        (1, 0.10, 0.28, -5),
    ]
).T
SHOULDER = vec(0.12, 0.145, 0.13)  # position of the stock relative to the chest
GRIP_FROM_SHOULDER = vec(0, -0.06, 0.265)


def armed(stance):
    """Returns the pose and the weapon's transform (position, rotation)."""
    pose = Pose(BONES)
    running = stance.step >= 0
    sway = 9 * np.cos(stance.step * 2 * np.pi) if running else 0
    bounce = 0.035 * np.sin(stance.step * 4 * np.pi - 3.4) if running else 0
    lean = stance.lean + stance.low * 30
    pose.place("Hips", PLACES["Hips"] + (0, bounce - stance.low, 0), turn(3 + running * 6, stance.turned + sway))
    pose.place("Spine", turned=turn(lean, stance.turned + 2))
    pose.place("Chest", turned=turn(lean + 2, stance.turned + 4))
    gun_turn = turn(stance.gun_pitch, stance.gun_yaw)
    chest, chest_turn = pose["Chest"]
    gun = chest + chest_turn @ SHOULDER + gun_turn @ GRIP_FROM_SHOULDER
    pose.place("Neck", turned=turn(lean / 2, stance.turned * 0.5))
    pose.place("Head", turned=turn(3, stance.turned * 0.1, -4))
    for side, sign in SIDES:
        _leg(pose, stance, side, sign)
    hold(pose, gun, gun_turn)
    return pose, (gun, gun_turn)


def _leg(pose, stance, side, sign):
    foot, tip, yaw = turn(y=stance.turned * 0.6) @ vec(sign * 0.2, 0.1, -sign * 0.14), 0, stance.turned + sign * 22
    if stance.step >= 0:
        when, *path = STEP
        height, ahead, tip = (np.interp((stance.step + (sign > 0) * 0.5) % 1, when, values) for values in path)
        foot, yaw = vec(sign * 0.1, height, ahead), sign * 4
    ankle = turn(tip, yaw)
    pose.reach(side + "UpperLeg", side + "LowerLeg", side + "Foot", foot, turn(y=yaw) @ vec(0, 0, 1), ankle)
    pose.place(side + "Toes", turned=turn(min(tip, 0) if tip < 0 else tip * 0.5, yaw))
