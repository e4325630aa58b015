"""Procedural animation of characters: paths of feet, hips and weapons. Inverse kinematics moves the limbs.

The chest always has the same direction in clips that don't move the arms, so that a weapon keeps its aim during any leg
animation.
"""
from typing import NamedTuple

import numpy as np

from kit import *
from skeleton import BONES, PLACES, SIDES, hand_frame, rest_hand

LEGS = [side + part for side, _ in SIDES for part in ("UpperLeg", "LowerLeg", "Foot", "Toes")]
ARMS = [side + part for side, _ in SIDES for part in ("Shoulder", "UpperArm", "LowerArm", "Hand", "IndexProximal",
                                                      "IndexDistal", "MiddleProximal", "MiddleDistal", "ThumbProximal")]
BODY = ["Hips", "Spine", "Chest", "Neck", "Head"]
CHEST_YAW = 18.0  # degrees; the right shoulder is behind
ANKLE = PLACES["RightFoot"][1]


def arc(values, share):
    """Linear interpolation between keyframes (time, value...)."""
    times, *rows = np.array(values, float).T
    return [np.interp(share, times, row) for row in rows]


def wave(share, shift=0.0):
    return np.sin((share + shift) * 2 * np.pi)


class Trunk(NamedTuple):
    low: float = 0.04  # metres that the hips are lowered
    lean: float = 4.0
    ahead: float = 0.0
    aside: float = 0.0
    hips_yaw: float = CHEST_YAW * 0.7
    roll: float = 0.0
    head_pitch: float = 0.0
    chest_lean: float = 6.0


def stand(trunk):
    """Poses hips, spine and head. The chest's direction is always the same."""
    pose = Pose(BONES)
    pose.place("Hips", PLACES["Hips"] + (trunk.aside, -trunk.low, trunk.ahead), turn(trunk.lean, trunk.hips_yaw, trunk.roll))
    pose.place("Spine", turned=turn((trunk.lean + trunk.chest_lean) / 2, (trunk.hips_yaw + CHEST_YAW) / 2, trunk.roll / 2))
    pose.place("Chest", turned=turn(trunk.chest_lean, CHEST_YAW))
    pose.place("Neck", turned=turn(trunk.chest_lean / 2, CHEST_YAW / 2))
    pose.place("Head", turned=turn(trunk.head_pitch, 2))
    return pose


def put_foot(pose, side, sign, place, pitch=0.0, yaw=0.0, bend=0.0):
    ankle = turn(pitch, yaw)
    pose.reach(side + "UpperLeg", side + "LowerLeg", side + "Foot", place, turn(y=yaw) @ vec(sign * 0.12, 0, 1), ankle)
    pose.place(side + "Toes", turned=turn(min(pitch, 0) if pitch < 0 else pitch * 0.35 - bend, yaw))


def standing(trunk=Trunk(), apart=0.0):
    """Standing with the left foot forward, weight on both feet."""
    pose = stand(trunk)
    for side, sign in SIDES:
        put_foot(pose, side, sign, vec(sign * (0.16 + apart), ANKLE, -sign * 0.13), yaw=8 + sign * 16)
    return pose


class Gait(NamedTuple):
    speed: float  # metres per second
    seconds: float  # duration of two steps
    contact: float  # fraction of the time that a foot is on the ground
    lift: float  # height of the swinging foot
    bounce: float
    low: float = 0.05
    lean: float = 4.0
    aside: float = 1.0  # duration factor for sidesteps, which keeps the legs from crossing


# Speeds match those of bots (WALK, PACE, TROT) and of players (JOG, SPRINT, CREEP).
WALK = Gait(2.0, 0.98, 0.42, 0.10, 0.018, 0.055, 3, 0.7)
PACE = Gait(3.4, 0.80, 0.33, 0.15, 0.025, 0.062, 5, 0.8)  # sidesteps in a fight
TROT = Gait(5.0, 0.64, 0.24, 0.22, 0.032, 0.07, 7)
JOG = Gait(6.0, 0.62, 0.21, 0.24, 0.035, 0.075, 7)
SPRINT = Gait(11.0, 0.50, 0.13, 0.38, 0.05, 0.085, 13)
# With two keys at once, players run diagonally, and faster.
DASH = Gait(8.5, 0.56, 0.17, 0.31, 0.042, 0.08, 10)
RUSH = Gait(15.6, 0.46, 0.10, 0.42, 0.055, 0.09, 15)
CREEP = Gait(4.0, 0.56, 0.33, 0.10, 0.015, 0.30, 13, 0.85)


def step_path(gait, share, direction, sign):
    """Returns the position and pitch of a foot: on the ground it moves backwards with it, then it swings forward."""
    reach = gait.speed * gait.seconds * gait.contact
    if share < gait.contact:
        along = reach * (0.5 - share / gait.contact)
        height = arc([(0, 0.012), (0.2, 0), (0.6, 0.004), (1, 0.055)], share / gait.contact)[0]
        pitch = arc([(0, -12), (0.25, 0), (0.6, 4), (1, 32)], share / gait.contact)[0]
    else:
        swing = (share - gait.contact) / (1 - gait.contact)
        # The foot leaves and touches the ground while moving backwards; otherwise it would slide.
        back = 0.6 * (1 - gait.contact) / gait.contact
        along = reach * (-0.5 + swing**2 * (3 - 2 * swing) - back * swing * (1 - swing) * (1 - 2 * swing))
        height = 0.055 * (1 - swing) + gait.lift * np.sin(np.pi * min(swing * 1.15, 1)) ** 1.2 + 0.012 * swing
        pitch = arc([(0, 32), (0.3, 32 + gait.lift * 90), (0.75, 0), (1, -12)], swing)[0]
    ahead = direction[1]
    # In sidesteps, the feet pass in front of and behind each other.
    cross = abs(direction[0]) * -sign * 0.07
    place = vec(sign * 0.105 + direction[0] * along, ANKLE + height, ahead * along + cross - 0.01)
    return place, pitch * (ahead if ahead >= 0 else ahead * 0.5)


def stride(name, gait, degrees):
    """Returns a clip of two steps in a direction in degrees: 0 is forward, 90 right."""
    direction = vec(np.sin(np.radians(degrees)), np.cos(np.radians(degrees)))
    gait = gait._replace(seconds=round(gait.seconds * (1 - (1 - gait.aside) * abs(direction[0])), 2))

    def pose_at(share):
        bounce = gait.bounce * wave(2 * share, 0.25 - gait.contact)
        hips_yaw = CHEST_YAW * 0.4 + 7 * wave(share, 0.25) * direction[1] + 25 * direction[0] * (1 if direction[1] >= -0.1 else -1)
        pose = stand(Trunk(gait.low - bounce, gait.lean * direction[1], hips_yaw=hips_yaw, roll=3 * wave(share) - 2 * direction[0],
                           chest_lean=6 + gait.lean * 0.6 * max(direction[1], 0)))
        for side, sign in SIDES:
            place, pitch = step_path(gait, (share + (0.5 if sign > 0 else 0)) % 1, direction, sign)
            put_foot(pose, side, sign, place, pitch, hips_yaw * 0.35)
        return pose

    clip = Clip(name, gait.seconds, BODY + LEGS, loops=True).sample(pose_at, 24)
    power = numbers(min(gait.speed / 11, 1), 2)
    return clip.event(0.02, "OnStepEvent", power).event(0.52, "OnStepEvent", power)


# --- Weapons ---
WRISTS = {"Right": vec(0.026, -0.045, -0.075), "Left": vec(-0.05, -0.015, 0.235)}
PISTOL_WRIST = vec(-0.047, -0.058, -0.05)
# Hand directions on a weapon: (along the fingers, out of the palm).
HAND_ON_WEAPON = {"Right": ((-0.02, -0.10, 1), (-1, 0.1, 0)), "Left": ((0.62, 0.36, 0.70), (-0.2, 0.94, -0.3))}
HAND_ON_PISTOL = ((0.07, 0.0, 0.98), (0.98, 0.05, -0.07))
GRIP = {"Right": {"Index": (28, 34), "Middle": (62, 82)}, "Left": {"Index": (58, 72), "Middle": (62, 76)}}
ROUND_FINGERS = {"Index": (4, 92), "Middle": (4, 92)}  # on a pistol, around the other hand's fingers


def reach(pose, side, sign, wrist, along, palm, closed=1.0, elbow=(0.6, -1, -0.25), grip=None):
    hand = hand_frame(along, palm) @ rest_hand(side, sign).T
    towards = pose["Chest"][1] @ (vec(*elbow) * (sign, 1, 1))
    pose.reach(side + "UpperArm", side + "LowerArm", side + "Hand", wrist, towards, hand)
    for finger, (first, second) in (grip or GRIP[side]).items():
        pose.place(f"{side}{finger}Proximal", turned=hand @ turn(z=-sign * first * closed))
        pose.place(f"{side}{finger}Distal", turned=hand @ turn(z=-sign * (first + second) * closed))


def hold(pose, grip, turned, is_pistol=False, left=None):
    """Places both hands on a weapon. `left`: (wrist, along, palm) if that hand does something else."""
    along, palm = HAND_ON_WEAPON["Right"]
    reach(pose, "Right", 1, grip + turned @ WRISTS["Right"], turned @ vec(*along), turned @ vec(*palm))
    along, palm = HAND_ON_PISTOL if is_pistol else HAND_ON_WEAPON["Left"]
    wrist = grip + turned @ (PISTOL_WRIST if is_pistol else WRISTS["Left"])
    grip = ROUND_FINGERS if is_pistol and not left else None
    reach(pose, "Left", -1, *(left or (wrist, turned @ vec(*along), turned @ vec(*palm))), grip=grip)
    return pose


def weapon_in_hand(side):
    """Returns a weapon's transform relative to the hand: the barrel continues the forearm, the sights are on the
    thumb's side."""
    along = unit(PLACES[side + "IndexProximal"] * (1, 1, 0) - PLACES[side + "Hand"])
    up = vec(0, 0, 1)
    turned = np.c_[np.cross(up, along), up, along]
    mirrored = vec(1 if side == "Right" else -1, 1, 1)
    return -(turned @ (WRISTS["Right"] * mirrored)), turned


def weapon_place(side):
    """Returns the XML of a hand's weapon socket."""
    grip, turned = weapon_in_hand(side)
    return f'<Object name="a_weapon_{side.lower()}_front" position="{numbers(grip)}" rotation="{numbers(angles(turned), 2)}"/>'


def from_chest(pose, x, y, z):
    """Returns a point relative to the chest's position, but not to its rotation."""
    return pose["Chest"][0] + vec(x, y, z)


class Carry(NamedTuple):
    """How a kind of weapon is carried: position relative to the chest, and rotation."""
    place: tuple
    pitch: float = 0.0
    yaw: float = 0.0
    roll: float = 0.0
    is_pistol: bool = False


RIFLE = Carry((0.115, 0.09, 0.36))
RIFLE_LOW = Carry((0.13, -0.04, 0.30), 32, -38)
RIFLE_AIMED = Carry((0.065, 0.155, 0.35))
PISTOL = Carry((0.05, 0.115, 0.50), is_pistol=True)
PISTOL_LOW = Carry((0.10, -0.12, 0.36), 48, -12, is_pistol=True)
HEAVY = Carry((0.20, -0.10, 0.28), 0, -2)
HANGING = Carry((0.20, -0.22, 0.20), 58, -24)  # in the right hand alone


def carried(pose, carry, place=(0, 0, 0), pitch=0.0, yaw=0.0, roll=0.0, left=None):
    turned = turn(carry.pitch + pitch, carry.yaw + yaw, carry.roll + roll)
    return hold(pose, from_chest(pose, *(vec(*carry.place) + place)), turned, carry.is_pistol, left)


def empty_hands(pose, share=0.0, raised=0.0):
    for side, sign in SIDES:
        swing = 0.03 * wave(share) * sign
        wrist = from_chest(pose, sign * 0.30, -0.34 + raised * 0.3, 0.14 + swing + raised * 0.2)
        reach(pose, side, sign, wrist, vec(-sign * 0.15, -0.75 + raised, 0.6), vec(-sign, -0.1, 0), 0.4)
    return pose
