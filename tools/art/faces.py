"""Facial poses, as offsets from the rest pose in degrees and millimetres, and the components that animate them."""
import numpy as np

from kit import numbers
from skeleton import BONES, PLACES

MOUTH = ("Jaw", "LipUpper", "Jaw/LipLower", "LeftLipCorner", "RightLipCorner")
# (jaw rotation, corners outwards, corners up, lips forward, lower lip up)
MOUTHS = {
    "Close": (0, 0, 0, 0, 0), "AI": (11, 1, 0, 0, 0), "E": (6, 4, 1, 0, 0), "O": (10, -5, 0, 4, 0), "U": (7, -2, 0, 2, 0), "BMP": (0, 0, 0, -1, 2),
    "FV": (2, 1, 0, 0, 4), "L": (7, 1, 0, 0, 0), "WQ": (4, -7, 0, 6, 0), "Other": (4, 1, 0, 0, 0), "Smile": (0, 4, 4, 0, 0), "Frown": (0, 1, -4, 0, 1),
}
LIDS = ("LeftLidUpper", "RightLidUpper", "LeftLidLower", "RightLidLower")
EYES = {"Normal": (0, 0), "Close": (38, -14), "Sleepy": (18, -6), "FullOpen": (-9, 4)} # upper and lower lid
BROWS = ("LeftBrow", "RightBrow")
# (brow height, brow rotation, eyes, mouth, minimum and maximum seconds between blinks)
FACES = {
    "Normal": (0, 0, "Normal", "Close", 2, 6), "Smiling": (2, 0, "Normal", "Smile", 2, 6), "Suspicious": (-2, 4, "Sleepy", "Close", 3, 8),
    "Angry": (-4, 12, "Normal", "Frown", 4, 9), "Suprised": (6, -4, "FullOpen", "Other", 1, 3), "Shocked": (7, -10, "FullOpen", "O", 5, 9),
}


def pose(bones, moved, turned):
    """Returns the XML of a facial pose."""
    rest = [PLACES[bone.split("/")[-1]] - PLACES[BONES[bone.split("/")[-1]][0]] for bone in bones]
    items = lambda field, values, digits: f"<{field}>" + "".join(f"<Item>{numbers(value, digits)}</Item>" for value in values) + f"</{field}>"
    return items("m_Positions", [place + np.array(way) / 1000 for place, way in zip(rest, moved)], 4) + items("m_Rotations", turned, 1)


def mouth_pose(jaw, out, up, forward, lower):
    moved = [(0, 0, 0), (0, 0, forward), (0, lower, forward - lower / 2), (-out, up, forward / 2), (out, up, forward / 2)]
    return pose(MOUTH, moved, [(jaw, 0, 0)] + [(0, 0, 0)] * 4)


def components():
    """Returns the components of the head's object: lip sync, blinking and expressions."""
    bones = lambda names: "<m_ControlledBones>" + "".join(f"<Item>{name}</Item>" for name in names) + "</m_ControlledBones>"
    still = [(0, 0, 0)] * 4
    mouths = [f'<Item m_Description="{name}"><m_States><Item>{name}</Item></m_States>{mouth_pose(*shape)}</Item>' for name, shape in MOUTHS.items()]
    eyes = [f'<Item m_Description="{name}" m_State="{name}">{pose(LIDS, still, [(upper, 0, 0)] * 2 + [(lower, 0, 0)] * 2)}</Item>' for name, (upper, lower) in EYES.items()]
    looks = [
        f'<Item m_Description="{name}" m_State="{name}" m_Eyes="{eye}" m_Mouth="{mouth}" m_MinimalBlinkTime="{least}" m_MaximalBlinkTime="{most}">'
        f"{pose(BROWS, [(0, up, 0)] * 2, [(0, 0, turn), (0, 0, -turn)])}</Item>"
        for name, (up, turn, eye, mouth, least, most) in FACES.items()
    ]
    table = lambda field, items: [f"\t<{field}>", *("\t\t" + item for item in items), f"\t</{field}>"]
    return [
        "<MouthAnimator>" + bones(MOUTH), *table("m_MouthData", mouths), "</MouthAnimator>",
        '<EyeAnimator m_LeftEyeTransform="LeftEye" m_RightEyeTransform="RightEye">' + bones(LIDS), *table("m_EyeData", eyes), "</EyeAnimator>",
        '<EyeBlinker m_Eye="." m_BlinkClosedTime="0.12"/>',
        '<FaceAnimator m_Eyes="." m_Mouth="." m_Blinker=".">' + bones(BROWS), *table("m_FaceData", looks), "</FaceAnimator>",
    ]
