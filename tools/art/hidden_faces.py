"""Hidden face removal for character models: under hair and sleeves, and between the blocks of a hand."""
import numpy as np

from kit import *
from kit.rays import Rays
from skeleton import BONES, SIDES
from stances import Stance, armed, relaxed

RAYS = 96
SHORTEST_STEP = 0.0006  # metres; offset of ray origins from their face
FREE_AFTER = 1.0  # metres; minimum free distance of a visible face
FREE_IN_MASK = 0.05  # the inside shows while a player puts it on
INSIDE = 0.85, 0.95  # where a face is sampled, from its middle to its corners
FREE_BONES = ("Eye", "Lid", "Jaw", "Lip", "Brow", "Thumb")  # faces of these are kept, because they move


def _bent(arms=(0, 0), legs=(0, 0, 0), fingers=0, head=(0, 0), hands=(0, 0)):
    """A pose by joint angles in degrees: arms up and forward; thighs forward and apart, and knees; both finger joints;
    head down and sideways; wrists up and sideways."""
    pose = Pose(BONES)
    pose.place("Head", turned=turn(*head))
    for side, sign in SIDES:
        thigh = turn(x=-legs[0], z=sign * legs[1])
        pose.place(side + "UpperLeg", turned=thigh)
        pose.place(side + "LowerLeg", turned=thigh @ turn(x=legs[2]))
        arm = turn(x=-arms[1], z=sign * arms[0])
        pose.place(side + "UpperArm", turned=arm)
        hand = arm @ turn(x=hands[0], z=sign * hands[1])
        pose.place(side + "Hand", turned=hand)
        pose.place(side + "ThumbProximal", turned=hand @ turn(x=-fingers / 2))
        for finger in ("Index", "Middle"):
            pose.place(f"{side}{finger}Proximal", turned=hand @ turn(z=-sign * fingers))
            pose.place(f"{side}{finger}Distal", turned=hand @ turn(z=-sign * fingers * 2))
    return pose


def _poses():
    yield relaxed()[0]
    yield from (armed(stance)[0] for stance in (Stance(), Stance(low=0.35), Stance(step=0.0), Stance(step=0.5)))
    yield _bent()
    yield _bent(arms=(60, 0), legs=(90, 0, 100), fingers=25, head=(30, 50))
    yield _bent(arms=(100, 0), legs=(-30, 25, 40), fingers=50, head=(-30, -50))
    yield _bent(arms=(0, 90), legs=(40, 10, 60), fingers=80, hands=(75, 60))
    yield _bent(arms=(-40, -40), legs=(60, -5, 90), fingers=95, head=(20, 0), hands=(-75, -60))
    yield _bent(arms=(20, 20), fingers=40, hands=(60, -75))
    yield _bent(arms=(20, 20), fingers=60, hands=(-60, 75))


def _is_seen(corners, normals, free_after=FREE_AFTER):
    """Returns whether any of nine points on each face has a free ray of this length."""
    middle = corners.mean(1, keepdims=True)
    points = np.concatenate([middle, *(corners * share + middle * (1 - share) for share in INSIDE)], 1)
    facing = unit(np.cross(corners[:, 2] - corners[:, 0], corners[:, 3] - corners[:, 1]))
    facing = np.where((facing * normals.mean(1)).sum(1, keepdims=True) < 0, -facing, facing)
    # Non-planar faces bulge over their centre and would hide themselves.
    bulges = np.abs(((corners[:, :1] - middle) * facing[:, None]).sum(2, keepdims=True))
    points = points + facing[:, None] * (SHORTEST_STEP + bulges)
    free, _ = Rays(corners).gather(points.reshape(-1, 3), np.repeat(facing, points.shape[1], 0), RAYS, free_after)
    return free[:, 0].reshape(len(points), -1).max(1) > 0


def leave_out_unseen(model):
    corners, normals, _, binds, *_ = model.faces()
    free_bones = [number for number, name in enumerate(BONES) if any(part in name for part in FREE_BONES)]
    is_kept = np.isin(binds[..., :2], free_bones).any((1, 2))
    for pose in _poses():
        is_kept |= _is_seen(*pose.apply(corners, normals, binds))
    model.keep(is_kept)


def leave_out_buried(mask):
    """Removes faces between the layers of a mask."""
    corners, normals, *_ = mask.faces()
    mask.keep(_is_seen(corners, normals, FREE_IN_MASK))
