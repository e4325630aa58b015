"""First-person animations of hands and weapons: clips of each kind of weapon, and the animator states that play them.

Hands and weapon are separate objects that play the same clips in sync. The origin is the camera. A clip defines the
weapon's motion and the left hand's position on it; the arms follow by inverse kinematics.
"""
import numpy as np

import armoury
from definitions import AUTOMATIC
from kit import Pose, angles, numbers, turn, unit, vec
from skeleton import BONES, PLACES, SIDES
from stances import GRIP, hand_frame, rest_hand

EYES = vec(0, 1.68, 0.1)
ARMS = ("Shoulder", "UpperArm", "LowerArm", "Hand", "ThumbProximal", "ThumbDistal", "IndexProximal", "IndexDistal", "MiddleProximal", "MiddleDistal")
STEP = 1 / 15  # seconds between two samples of a moving bone, before keyframe reduction
TOLERANCE = 0.4  # degrees; 1 degree counts as much as 2 mm


# Hands on a weapon: (wrist, direction along the fingers, direction out of the palm)
RIGHT_GRIP = ((0.036, -0.03, -0.092), (-0.02, -0.10, 1), (-1, 0.1, 0))
# On a pistol, the palm comes from behind; otherwise the bare back of the grip would be visible
PISTOL_GRIP = ((0.01, -0.026, -0.108), (0.26, -0.05, 0.96), (-0.95, 0.12, 0.28))
# Diagonally below the fore-end, with the fingers on one side and the thumb on the other
FORE_GRIP = ((-0.037, 0.028, 0.209), (0.58, -0.34, 0.74), (0.50, 0.865, 0))
CUPPED = ((-0.031, -0.056, -0.070), (0.07, 0.08, 0.98), (0.98, 0.05, -0.07))
TRIGGER = {"Index": (30, 78), "Middle": (95, 88)}  # around a grip, which is thinner than a fore-end
ROUND_FINGERS = {"Index": (4, 92), "Middle": (4, 92)}  # around the fingers of the other hand
ON_MASK = {"Index": (20, 26), "Middle": (20, 26)}
ROUND_FORE_END = {"Index": (74, 58), "Middle": (84, 66)}
# Directions of both thumb joints. The right thumb wraps around the back of the grip, the left one lies along the
# weapon. On a pistol, held at eye level, both point forward.
RIGHT_THUMB = ((-1, 0.25, 0.25), (-0.45, 0.1, 1))
PISTOL_THUMB = ((-0.45, 0.12, 0.9), (0.05, 0.05, 1))
FORE_THUMB = ((0.2, 0.9, 0.45), (0.22, 0.42, 1))
CUPPED_THUMB = ((0.25, 0.05, 1), (0.15, 0, 1))
OPEN_LEFT = ((-0.12, -0.28, -0.1), (0.3, 0.5, 0.8), (0.8, -0.5, 0.1))
OTHER_SIDE = ((-0.326, -0.03, -0.092), (0.02, -0.10, 1), (1, 0.1, 0))  # of a mask
def other_side(ways):
    return tuple((-x, y, z) for x, y, z in ways)


# Empty hands: a clenched fist and a thumb that points up, and open palms
FIST_RIGHT = ((0.17, 0, 0), (-0.2, 0.9, 0.35), (-0.75, -0.1, -0.6))
THUMB_UP = ((-0.17, -0.02, 0.02), (0.6, 0.1, 0.8), (0.8, 0, -0.6))
FIST = {"Index": (85, 95), "Middle": (85, 95)}
FIST_THUMB = ((-0.6, 0.6, -0.5), (-1, 0.1, 0.2))
UPWARDS = ((-0.1, 1, 0.1), (0.1, 1, -0.15))
PALM_RIGHT = ((0.17, 0, 0), (0.15, 0.25, 0.95), (-0.25, 0.95, -0.2))
PALM_LEFT = other_side(PALM_RIGHT)
PALM = {"Index": (8, 12), "Middle": (14, 18)}
PALM_THUMB = ((0.7, 0.3, 0.6), (0.6, 0.3, 0.75))
LEFT_FINGERS = {FORE_GRIP: ROUND_FORE_END, CUPPED: ROUND_FINGERS, OTHER_SIDE: ON_MASK, THUMB_UP: FIST, PALM_LEFT: PALM}
LEFT_THUMBS = {FORE_GRIP: FORE_THUMB, CUPPED: CUPPED_THUMB, OTHER_SIDE: other_side(RIGHT_THUMB), THUMB_UP: UPWARDS,
               PALM_LEFT: other_side(PALM_THUMB)}
# The right hand's pose for each pose of the left one, if it doesn't hold a weapon by its grip
RIGHT_HANDS = {CUPPED: (PISTOL_GRIP, TRIGGER, PISTOL_THUMB), OTHER_SIDE: (RIGHT_GRIP, ON_MASK, RIGHT_THUMB), THUMB_UP: (FIST_RIGHT, FIST, FIST_THUMB),
               PALM_LEFT: (PALM_RIGHT, PALM, PALM_THUMB)}

# Ready to fire: (position, rotation) of the weapon
RIFLE_READY = ((0.155, -0.205, 0.34), (-1, -3, 2))
PISTOL_READY = ((0.1, -0.115, 0.44), (-2, -15, -5))  # rotated, so that its side and the arms are visible
MACHINE_PISTOL_READY = ((0.11, -0.122, 0.46), (-2, -13, -5))
HAND_READY = ((0.17, -0.25, 0.36), (-25, -10, 0))
EMPTY_READY = ((0, -0.24, 0.42), (0, 0, 0))
MASK_READY = ((0.145, -0.17, 0.4), (0, 0, 0))


class Clip:
    """An animation with channels of keyframes (time, values...). `gun` moves the weapon relative to its ready position,
    `left` the left hand relative to its grip, `magazine` and `bolt` these parts of the weapon. `open` is how far the
    left hand is opened, 0 to 1."""

    def __init__(self, name, length, loop=False, events=(), curves=(), **channels):
        self.name, self.length, self.loop, self.events, self.curves, self.channels = name, length, loop, events, curves, channels

    def at(self, channel, time):
        keys = vec([(*key, *[0] * (7 - len(key))) for key in self.channels.get(channel, [(0,)])])
        after = min(np.searchsorted(keys[:, 0], time, "right"), len(keys) - 1)
        before = max(after - 1, 0)
        span = keys[after, 0] - keys[before, 0]
        share = np.clip((time - keys[before, 0]) / span, 0, 1) if span > 0 else 0
        share = share * share * (3 - 2 * share)
        value = keys[before, 1:] * (1 - share) + keys[after, 1:] * share
        return value[:3], value[3:]

    def times(self):
        named = {round(key[0], 4) for keys in self.channels.values() for key in keys}
        step = STEP / 4 if self.name == "Throw" else STEP  # the hand turns quickly, and the grenade must stay in it
        return sorted(named | set(np.round(np.arange(0, self.length, step), 4)) | {self.length}) if self.channels else [0]


def aimed(turned, at_rest, wanted, share):
    """Returns the smallest rotation from `turned` that aligns the direction `at_rest` with the wanted one. `share`
    applies only part of it."""
    now = turned @ unit(at_rest)
    aim = unit(now * (1 - share) + unit(wanted) * share)
    axis, cosine = np.cross(now, aim), now @ aim
    x, y, z = axis
    cross = vec((0, -z, y), (z, 0, -x), (-y, x, 0))
    return (np.eye(3) + cross + cross @ cross / (1 + cosine)) @ turned


def close_thumb(pose, side, hand, wanted, share):
    at_rest = PLACES[side + "ThumbDistal"] - PLACES[side + "ThumbProximal"]
    for joint, way in zip(("Proximal", "Distal"), wanted):
        pose.place(f"{side}Thumb{joint}", turned=aimed(hand, at_rest, way, share))


def posed_arms(gun, gun_turn, left, left_off, left_twist=(0, 0, 0), left_open=0):
    pose = Pose(BONES)
    for side, sign in SIDES:  # Moves the shoulders forward; they are out of view. Stretched arms need less.
        ahead = 0.26 if left is not CUPPED else 0.17 if sign < 0 else 0.14
        pose.place(side + "Shoulder", at=PLACES[side + "Shoulder"] + (0, -0.05, ahead))
    right, right_fingers, right_thumb = RIGHT_HANDS.get(left, (RIGHT_GRIP, TRIGGER, RIGHT_THUMB))
    for side, sign in SIDES:
        wrist, along, palm = left if sign < 0 else right
        free = sign < 0
        hand = gun_turn @ turn(*left_twist * free) @ hand_frame(along, palm) @ rest_hand(side, sign).T
        place = EYES + gun + gun_turn @ (vec(wrist) + (left_off if sign < 0 else 0))
        # Outwards; otherwise both arms would look like parallel posts, and a pistol's sleeves would be out of view.
        elbow = {CUPPED: 2.4 if sign < 0 else 2.2, THUMB_UP: 2 if sign < 0 else 0.6, PALM_LEFT: 2}.get(left, 0.6)
        pose.reach(side + "UpperArm", side + "LowerArm", side + "Hand", place, vec(sign * elbow, -1, -0.25), hand)
        closer = LEFT_FINGERS.get(left, {}) if free else right_fingers
        for finger, (first, second) in (GRIP[side] | closer).items():
            closed = 1 - left_open * free
            pose.place(f"{side}{finger}Proximal", turned=hand @ turn(z=-sign * first * closed))
            pose.place(f"{side}{finger}Distal", turned=hand @ turn(z=-sign * (first + second) * closed))
        thumb = LEFT_THUMBS.get(left) if free else right_thumb
        if thumb:
            close_thumb(pose, side, hand, [gun_turn @ vec(way) for way in thumb], np.clip(1 - left_open * free, 0, 1))
    return pose


def tracks(clip, ready, left):
    """Returns {bone: [(time, position, rotation)]}, relative to the rest pose."""
    found = {}
    ready_turn = turn(*ready[1])
    for time in clip.times():
        off, twist = clip.at("gun", time)
        gun, gun_turn = vec(ready[0]) + off, turn(*twist) @ ready_turn
        note = lambda bone, at, turned: found.setdefault(bone, []).append((time, np.round(at, 4) + 0.0, np.round(turned, 1) + 0.0))
        # Keyframes are applied before the bone's rest rotation.
        note("Weapon", off, angles(ready_turn.T @ gun_turn))
        for part in ("Magazine", "Bolt"):
            if part.lower() in clip.channels:
                note(part, *clip.at(part.lower(), time))
        pose = posed_arms(gun, gun_turn, left, *clip.at("left", time), clip.at("open", time)[0][0])
        for side, _ in SIDES:
            for bone in ARMS:
                at, turned = pose.local(side + bone)
                rest = PLACES[side + bone] - PLACES[BONES[side + bone][0]]
                note(side + bone, at - rest if bone == "Shoulder" else np.zeros(3), angles(turned))
    return found


def thinned(keys):
    """Keyframe reduction (Douglas-Peucker): drops keys that linear interpolation reproduces within the tolerance."""
    if len(keys) < 3:
        return keys
    values = vec([(time, *at * 500, *turned) for time, at, turned in keys])
    shares = (values[:, :1] - values[0, 0]) / (values[-1, 0] - values[0, 0])
    off = np.abs(values[0] * (1 - shares) + values[-1] * shares - values)[:, 1:].max(1)
    worst = int(off.argmax())
    if off[worst] < TOLERANCE:
        return [keys[0], keys[-1]]
    return thinned(keys[: worst + 1])[:-1] + thinned(keys[worst:])


def key(time, at, turned):
    position = f' Position="{numbers(at)}"' if np.any(at) else ""
    rotation = f' Rotation="{numbers(turned, 1)}"' if np.any(turned) else ""
    return f'<Key Time="{numbers(time)}"{rotation}{position}/>'


def write_clip(clip, ready, left):
    lines = [f'\t<Clip Name="{clip.name}" Length="{numbers(clip.length)}"{" Loop=" + chr(34) + "true" + chr(34) if clip.loop else ""}>']
    lines += [f'\t\t<Event Time="{numbers(time)}" Call="{call}"/>' for time, call in clip.events]
    lines += [f'\t\t<Curve Name="{name}" Values="{values}"/>' for name, values in clip.curves]
    for bone, keys in (tracks(clip, ready, left) if clip.channels else {}).items():
        first = keys[0]
        if all(np.array_equal(first[1], at) and np.array_equal(first[2], turned) for _, at, turned in keys):
            keys = keys[:1]
        keys = thinned(keys)
        if len(keys) > 1 or np.any(first[1]) or np.any(first[2]) or clip.name == "Idle":
            lines.append(f'\t\t<Bone Name="{bone}">{"".join(key(*each) for each in keys)}</Bone>')
    if clip.name == "Sighted":
        # Hides the scope's tube and the muzzle flash, which would cover the target.
        lines += [f'\t\t<Bone Name="{name}"><Key Time="0" Scale="0.001 0.001 0.001"/></Bone>' for name in ("Scope", "Muzzle")]
    if left is OTHER_SIDE and clip.channels:  # Hides the mask after it was put on, and in the other clips.
        until = f'<Key Time="0" Rotation="0 {MASK_TURN} 0"/><Key Time="0.75" Rotation="0 {MASK_TURN} 0"/><Key Time="1.05"/><Key Time="1.1199"/>' if clip.name == "Show" else ""
        # The mask disappears before the camera passes through it. Otherwise players would see its face from within.
        lines.append(f'\t\t<Bone Name="Mask">{until}<Key Time="{1.12 if until else 0}" Scale="0.001 0.001 0.001"/></Bone>')
    return "\n".join([*lines, "\t</Clip>"])


# Additive sway of hands and weapon together, around the weapon's position: (time, right, up, forward, pitch, yaw,
# roll).
SWAYS = {
    "Tilt_Up": [(0, 0, -0.012, 0, 3.2, 0, 0)],
    "Tilt_Down": [(0, 0, 0.012, 0, -3.2, 0, 0)],
    "Tilt_Left": [(0, 0.016, 0, 0, 0, 4, 3.5)],
    "Tilt_Right": [(0, -0.016, 0, 0, 0, -4, -3.5)],
    "Turn_Left": [(0,), (0.12, 0.05, -0.035, -0.02, 6, 13, 12), (0.26, 0.02, -0.02, -0.01, 3, 5, 6), (0.36, -0.012, 0, 0, 0, -3, -3), (0.5,)],
    "Turn_Right": [(0,), (0.12, -0.05, -0.035, -0.02, 6, -13, -12), (0.26, -0.02, -0.02, -0.01, 3, -5, -6), (0.36, 0.012, 0, 0, 0, 3, 3), (0.5,)],
    "Slack": [(0,), (0.15, 0.01, -0.03, 0.02, 8, -6, 10), (0.45, 0.03, -0.14, 0.03, 28, -14, 34)],
}


def swayed(moves, ready, at):
    """Returns a position that moves with the weapon, and its rotation."""
    moves = [*moves, *[0] * 6]
    turned = turn(*moves[3:6])
    return vec(ready[0]) + turned @ (at - vec(ready[0])) + vec(moves[:3]), turned


def write_sway(name, ready):
    rest, chest = turn(*ready[1]), PLACES["Chest"] - EYES
    hands, weapon = "", ""
    for time, *moves in SWAYS[name]:
        at, turned = swayed(moves, ready, chest)
        hands += key(time, np.round(at - chest, 4) + 0.0, np.round(angles(turned), 2) + 0.0)
        weapon += key(time, np.round(swayed(moves, ready, vec(ready[0]))[0] - ready[0], 4) + 0.0, np.round(angles(rest.T @ turned @ rest), 2) + 0.0)
    return "\n".join([f'\t<Clip Name="{name}" Length="{numbers(max(SWAYS[name][-1][0], 0.1))}">', f'\t\t<Bone Name="Chest">{hands}</Bone>', f'\t\t<Bone Name="Weapon">{weapon}</Bone>', "\t</Clip>"])


# --- Clips of each kind of weapon ---

DOWN = (0.05, -0.32, -0.1, 40, -15, 0)  # out of view


def lowered(depth):
    """Just out of view, so that a change of weapons looks quick."""
    return tuple(depth * value for value in DOWN)


def common(sway=0.003, depth=0.55):
    return [
        Clip("None", 1, True),
        Clip("Idle", 3.2, True, gun=[(0,), (1.6, 0, -sway, 0, 0.4), (3.2,)]),
        # Held high in front of the chest, where its side is visible
        Clip("Run", 0.62, True, gun=[(0, 0, 0.015, -0.03, -9, -31, 16), (0.155, 0.03, -0.005, -0.03, -7, -29, 20),
                                     (0.31, 0.05, 0.015, -0.03, -9, -25, 16), (0.465, 0.03, -0.005, -0.03, -7, -27, 12), (0.62, 0, 0.015, -0.03, -9, -31, 16)]),
        Clip("Walk", 0.76, True, gun=[(0, -0.004, -0.002, 0, 0, -0.5, 0.5), (0.19, 0, -0.007, 0, 0.5), (0.38, 0.004, -0.002, 0, 0, 0.5, -0.5), (0.57, 0, -0.007, 0, 0.5),
                                      (0.76, -0.004, -0.002, 0, 0, -0.5, 0.5)]),
        Clip("Draw", 0.35, gun=[(0, *lowered(depth)), (0.35,)]),
        Clip("Holster", 1, gun=[(0,), (1, *lowered(depth))]),  # the game scales its speed
    ]


# The left hand leaves the weapon for gestures that reach across the view.
AWAY = [(0,), (0.18, 0.02, -0.03, -0.03, 5, 6, -6), (0.66, 0.02, -0.03, -0.03, 5, 6, -6), (0.9,)]
GESTURES_OF_LEFT_HAND = [
    Clip("Open", 0.9, gun=AWAY, left=[(0,), (0.2, -0.10, 0.13, 0.02, -30, -10, 20), (0.4, -0.10, 0.15, 0.04, -34, -10, 24), (0.52, -0.10, 0.17, 0.08, -40, -10, 30),
                                      (0.68, -0.10, 0.16, 0.08, -38, -10, 30), (0.9,)], open=[(0,), (0.2, -0.2), (0.4, -0.2), (0.5, 0.9), (0.68, 0.9), (0.85,)]),
    Clip("Push", 0.9, gun=AWAY, left=[(0,), (0.06, -0.08, 0.10, -0.08, -50, 0, 20), (0.16, -0.07, 0.15, 0.20, -64, 0, 30), (0.4, -0.07, 0.14, 0.19, -62, 0, 30), (0.8,), (0.9,)],
         open=[(0,), (0.06, 0.5), (0.14, 0.9), (0.45, 0.9), (0.8,)]),
    Clip("Pull", 0.9, gun=AWAY, left=[(0,), (0.24, -0.08, 0.14, 0.20, -40, 0, 20), (0.36, -0.08, 0.14, 0.20, -40, 0, 20), (0.56, -0.09, 0.10, -0.06, -10, 0, 20), (0.9,)],
         open=[(0,), (0.2, 0.9), (0.34, 0.9), (0.44, -0.1), (0.8,)]),
]
# (state, value of the animator parameter "Ability", clip)
ABILITY_STATES = (("SlowTime", 1, "Open"), ("Devastation", 2, "Open"), ("Push", 3, "Push"), ("Pull", 4, "Pull"), ("Teleport", 5, "Pull"), ("CloseHand", 6, "Open"))


def magazine_reload(length, reach, pulled, handle=None):
    """Replaces the magazine. `reach` leads from the left hand's grip to the magazine, `handle` to the bolt, which this
    hand pulls back. Without a handle, the bolt or slide stays open until the magazine is in."""
    t = lambda share: round(share * length, 3)
    away = tuple(vec(reach) + (-0.08, -0.34, -0.1))
    out = (-0.06, -0.34, -0.06, 10, 0, 25)
    opened, back = 0.76 if handle else 0, (0, 0, -pulled)
    pull = [(t(0.76), *handle), (t(0.86), *(vec(handle[:3]) + back), *handle[3:]), (t(0.97),)] if handle else [(t(0.85),)]
    return Clip(
        "Reload", length, events=[(t(0.68), "OnReloadAnimationFinished")],
        gun=[(0,), (t(0.14), -0.03, 0.07, 0.02, -16, -10, -30), (t(0.3), -0.035, 0.075, 0.02, -17, -11, -34),
             (t(0.56), -0.03, 0.075, 0.02, -18, -11, -33), (t(0.6), -0.03, 0.09, 0.02, -20, -10, -30), (t(0.72), -0.02, 0.05, 0, -10, -6, -14),
             (t(0.86), -0.01, 0.03, -0.015, -6, -4, 8), (t(1),)],
        left=[(0,), (t(0.14), *reach), (t(0.2), *reach), (t(0.34), *away), (t(0.42), *away), (t(0.58), *reach), (t(0.66), *reach), *pull],
        magazine=[(0,), (t(0.2),), (t(0.34), *out), (t(0.42), *out), (t(0.58), 0, -0.01, 0), (t(0.62),), (t(1),)],
        bolt=[(0,), (t(opened),), (t(opened + 0.1), *back), (t(0.86), *back), (t(0.89),), (t(1),)])


def shot(length, back, kick=0.0, loop=False):
    """The bolt or slide moves back and forth. The recoil of the weapon itself is a spring in the game."""
    return Clip("Shoot", length, loop, gun=[(0,), (length * 0.2, 0, kick * 0.004, 0, -kick), (length,)],
                bolt=[(0,), (length * 0.25, 0, 0, -back), (length * 0.6,), (length,)])


def pumped_shot(length, back, turned=0.0):
    """The left hand works the pump, or the right one the bolt, which is hardly visible."""
    return Clip("Shoot", length, gun=[(0,), (length * 0.08, 0, 0.02, -0.02, -6), (length * 0.3, 0, 0, 0, -1), (length * 0.5, 0, 0, -0.01, 1, 0, 3), (length,)],
                left=[(0,)] if turned else [(0,), (length * 0.35,), (length * 0.55, 0, 0, -back), (length * 0.75,), (length,)],
                bolt=[(0,), (length * 0.35, 0, 0, 0, 0, 0, turned), (length * 0.55, 0, 0, -back, 0, 0, turned), (length * 0.75, 0, 0, 0, 0, 0, turned), (length * 0.8,), (length,)])


HINGE = vec(0, 0.02, 0.12)  # pivot of the barrels


def swung(place, angle, pulled=0.0):
    """Returns the offset of a part that swings with the barrels, optionally pulled out to the rear."""
    return *(HINGE + turn(x=angle) @ (vec(place) - HINGE - (0, 0, pulled)) - place), angle


def breech_reload(length):
    """The barrels swing down with the left hand on them, two spent shells are replaced by new ones, and the barrels
    snap shut."""
    t = lambda share: round(share * length, 3)
    tilted, angle = (-0.03, 0.05, -0.02, -8, -14, -24), 34
    lowered, belt, breech, pushed = swung(FORE_GRIP[0], angle), (-0.08, -0.32, -0.2), (-0.05, -0.055, -0.15, -50), (-0.05, -0.06, -0.12, -40)
    shells, shells_out = (swung(armoury.JOINTS["Magazine"], angle, pulled) for pulled in (0, 0.07))
    away = *(vec(shells_out[:3]) + belt - breech[:3]), angle
    barrels = swung(armoury.JOINTS["Bolt"], angle)
    return Clip(
        "Reload", length, events=[(t(0.68), "OnReloadAnimationFinished")],
        gun=[(0,), (t(0.12), *tilted), (t(0.2), -0.03, 0.035, -0.02, -5, -14, -24), (t(0.26), *tilted), (t(0.64), *tilted), (t(0.7), -0.03, 0.075, -0.02, -14, -13, -20), (t(0.8), *tilted), (t(1),)],
        left=[(0,), (t(0.12),), (t(0.2), *lowered), (t(0.24), *lowered), (t(0.34), *belt), (t(0.44), *breech), (t(0.52), *pushed), (t(0.62), *lowered), (t(0.64), *lowered), (t(0.7),), (t(1),)],
        magazine=[(0,), (t(0.12),), (t(0.2), *shells), (t(0.25), *shells_out), (t(0.33), *away), (t(0.35), *away), (t(0.44), *shells_out), (t(0.52), *shells), (t(0.64), *shells), (t(0.7),), (t(1),)],
        open=[(0,), (t(0.26),), (t(0.34), 0.45), (t(0.53), 0.45), (t(0.6),)],
        bolt=[(0,), (t(0.12),), (t(0.2), *barrels), (t(0.64), *barrels), (t(0.7),), (t(1),)])


# A shell between the fingers of the left hand, which moves as if it held a fore-end: (offset from its place in the gun,
# rotation)
SHELL_IN_HAND = ((0, 0.03, 0.13), (-10, -30, 0))


def shell_reload():
    """The left hand takes one shell after the other from the belt and pushes it into the gun from below."""
    tilted = (-0.03, 0.06, 0.0, -16, -10, -36)
    belt, port, pushed = (-0.02, -0.32, -0.25), (0.0, -0.1, -0.15), (0.0, -0.075, -0.15)
    held = lambda hand: (*(vec(hand) + SHELL_IN_HAND[0]), *SHELL_IN_HAND[1])
    return [
        Clip("ReloadIn", 0.4, gun=[(0,), (0.4, *tilted)], left=[(0,), (0.4, *belt)]),
        Clip("ReloadLoop", 0.55, events=[(0.02, "OnReloadLoopBegin"), (0.4, "OnReloadLoopEnded")],
             gun=[(0, *tilted), (0.3, -0.03, 0.068, 0.0, -17, -10, -37), (0.55, *tilted)], left=[(0, *belt), (0.26, *port), (0.34, *pushed), (0.55, *belt)],
             magazine=[(0, *held(belt)), (0.26, *held(port)), (0.34,), (0.55,)]),
        Clip("ReloadOut", 0.5, events=[(0.12, "OnReloadOut")], gun=[(0, *tilted), (0.5,)], left=[(0, *belt), (0.25,), (0.34, 0, 0, -0.09), (0.43,), (0.5,)],
             bolt=[(0,), (0.25,), (0.34, 0, 0, -0.09), (0.43,), (0.5,)]),
    ]


def free_hand(gun, at, twist=(0, 0, 0)):
    """Returns the left hand's keyframe for a place in the view, while the pistol is moved by the keyframe `gun`. `twist`
    rotates the hand as it is on the pistol."""
    ready = turn(*PISTOL_READY[1])
    gun_turn = turn(*gun[3:]) @ ready
    return *(gun_turn.T @ (vec(at) - PISTOL_READY[0] - gun[:3]) - CUPPED[0]), *angles(gun_turn.T @ turn(*twist) @ ready)


def revolver_reload():
    """The drum swings out beside the gun, the cases slide out, and the left hand brings six new cartridges."""
    drum = vec(-0.036, -0.004, 0)
    raised, higher, lowered = (-0.06, 0.02, -0.08, -34, -4, -30), (-0.06, 0.035, -0.08, -42, -4, -34), (-0.07, 0.01, -0.13, 14, -6, -44)
    at_drum, aslant = vec(-0.066, -0.132, 0.215), (-25, 38, 0)
    empty, belt = free_hand(raised, (-0.17, -0.24, 0.3)), free_hand(lowered, (-0.2, -0.4, 0.1), aslant)
    behind, inserted, beside = (free_hand(lowered, at_drum + way, aslant) for way in ((0, 0.005, -0.05), (0, 0, 0), (-0.04, -0.01, 0.01)))
    held = lambda hand: tuple(drum + hand[:3] - inserted[:3])
    return Clip(
        "Reload", 2.2, events=[(1.5, "OnReloadAnimationFinished")],
        gun=[(0,), (0.26, *raised), (0.5, *higher), (0.85, *lowered), (1.5, *lowered), (1.68, -0.03, 0.03, 0, 2, -4, 10), (1.8, -0.02, 0.02, 0, -4), (2.2,)],
        left=[(0,), (0.26, *empty), (0.8, *belt), (1.05, *behind), (1.21, *inserted), (1.36, *inserted), (1.5, *beside), (1.68, -0.02, 0, 0), (2,)],
        open=[(0,), (0.26, 0.5), (0.8, 0.3), (1.36, 0.3), (1.5, 0.6), (1.7,)],
        magazine=[(0,), (0.2,), (0.3, *drum), (0.44, *drum), (0.56, *(drum - (0, 0, 0.07))), (0.8, *(drum - (0, 0, 0.6))), (0.81, *held(belt)),
                  (1.05, *held(behind)), (1.21, *drum), (1.5, *drum), (1.66,), (2.2,)],
        bolt=[(0,), (0.2,), (0.3, *drum), (1.5, *drum), (1.66,), (2.2,)])


def throw(length=0.95):
    """Plays without input: a shout when the arm swings back; the projectile leaves the hand at the second event. That
    is in front of the centre of the view, so that it flies in the direction of the camera."""
    return Clip("Throw", length, events=[(0.05, "DoSpeech"), (0.42, "OnExplosiveActionBegin"), (length - 0.05, "OnExplosiveActionEnd")],
                gun=[(0, *DOWN), (0.16, 0.05, 0.1, -0.12, -30, 10, 0), (0.32, 0, 0.16, -0.2, -50, 10, 0), (0.42, -0.15, 0.12, 0.16, 40, -10, 0),
                     (0.6, -0.18, -0.1, 0.1, 70, -20, 0), (length, *DOWN)],
                left=[(0, 0, -0.2, 0), (0.16, 0.06, 0.1, 0.1), (0.3, -0.05, -0.1, 0), (length, 0, -0.3, 0)])


# An injection into the outstretched left arm; placing a mine on the ground in front of the player. The item is in the
# hands for one second.
INJECTING = [(0, *DOWN), (0.2, -0.1, 0.19, 0.02, -8, -40), (0.3, -0.19, 0.13, 0.03, 6, -62), (0.62, -0.2, 0.125, 0.03, 8, -64), (0.78, -0.1, 0.15, 0, -15, -30), (1, *DOWN)]
PLANTING = [(0, *DOWN), (0.2, -0.07, 0.02, 0.04, 20, 5), (0.42, -0.13, -0.15, 0.17, 38, 8), (0.55, -0.13, -0.19, 0.18, 42, 8), (0.8, *DOWN)]

# From the left hand's grip to the end of the magazine, which it holds like a fore-end
MAGAZINE_OF_RIFLE, SHORT_MAGAZINE, WIDE_MAGAZINE, MAGAZINE_OF_PISTOL = (-0.005, -0.2, -0.129), (-0.005, -0.137, -0.139), (-0.025, -0.142, -0.114), (0.039, -0.046, 0.02)
BOLT_HANDLE = (-0.055, 0.04, -0.13, 0, 20, -40)  # from the left hand's grip: (offset, rotation)
# The fist is pulled down twice. Meanwhile, the other hand stays where it is.
CHEERING = [(0, *DOWN[:3]), (0.3, 0.03, 0.1, 0.05), (0.42, 0.03, 0.13, 0.06), (0.56, 0, 0.05), (0.76, 0.03, 0.13, 0.06), (0.92, 0, 0.05), (1.1, 0, 0.07), (1.4, *DOWN[:3]), (2.2, *DOWN[:3])]
THUMBS_UP = [(0,), *((time, *(vec(0.02, 0.115, 0.04) - (*way, 0, 0)[:3])) for time, *way in CHEERING[1:-1]), (1.75, *(vec(0.02, 0.105, 0.04) - DOWN[:3])), (2.2,)]
HANGING = [(0, *DOWN), (0.4, 0, 0.1, 0.02), (1.1, 0, 0.09, 0.02), (1.5, 0, 0.02), (2.2, *DOWN)]

MASK_ON = 1.3  # seconds until the mask is on the face. The gun comes up after two.
MASK_TURN = 179  # degrees; at first its front faces the player

# The scope is right in front of the camera, and the left hand is out of view
AIM = Clip("Aim", 2, True, gun=[(0, *(vec(0, -armoury.SCOPE_HEIGHT / 100, 0.11) - RIFLE_READY[0]), 1, 3, -2)], left=[(0, 0, -0.15, -0.05)])

# name: (ready position, left hand, clips, duration of the firing clip for the shooter component, duration of the
# reload)
KINDS = {
    "Rifle": (RIFLE_READY, FORE_GRIP, [shot(0.09, 0.04, 0.4, loop=True), magazine_reload(2.4, MAGAZINE_OF_RIFLE, 0.06, BOLT_HANDLE)], 0.09, 2.4),
    "Sniper": (RIFLE_READY, FORE_GRIP, [pumped_shot(1.2, 0.08, 60), magazine_reload(3, SHORT_MAGAZINE, 0.06, BOLT_HANDLE), AIM, Clip("Sighted", 1)], 1.2, 3),
    "Shotgun": (RIFLE_READY, FORE_GRIP, [pumped_shot(0.6, 0.09), *shell_reload()], 0.6, 0.55),
    "Breech": (RIFLE_READY, FORE_GRIP, [shot(0.6, 0, 5), breech_reload(2.6)], 0.6, 2.6),
    "Heavy": (RIFLE_READY, FORE_GRIP, [shot(0.6, 0.05, 5), magazine_reload(2.6, WIDE_MAGAZINE, 0.06, BOLT_HANDLE)], 0.6, 2.6),
    "Machine pistol": (MACHINE_PISTOL_READY, CUPPED, [shot(0.07, 0, 0.5, loop=True), magazine_reload(1.8, MAGAZINE_OF_PISTOL, 0.04)], 0.07, 1.8),
    "Pistol": (PISTOL_READY, CUPPED, [shot(0.2, 0.035, 3), magazine_reload(1.6, MAGAZINE_OF_PISTOL, 0.035)], 0.2, 1.6),
    "Revolver": (PISTOL_READY, CUPPED, [shot(0.5, 0, 8), revolver_reload()], 0.5, 2.2),
    "Thrown": (HAND_READY, OPEN_LEFT, [throw()], 1, 1),
    "Mask": (MASK_READY, OTHER_SIDE, [Clip("Show", 2.3, gun=[(0, 0, -0.4, -0.05, 25), (0.4, 0, 0.12, 0.12, 22), (0.75, 0, 0.13, 0.12, 20), (MASK_ON, 0, 0.17, -0.3),
                                                              (1.5, 0, 0.17, -0.3), (2.3, 0, -0.4, -0.1, 25)])], 1, 1),
    "Inject": (HAND_READY, OPEN_LEFT, [Clip("Show", 1, gun=INJECTING, left=[(0, 0, -0.25, 0), (0.2, 0.0, 0.14, 0.1), (0.68, 0.02, 0.14, 0.1), (1, 0, -0.3, 0)])], 1, 1),
    "Plant": (HAND_READY, OPEN_LEFT, [Clip("Show", 0.8, gun=PLANTING, left=[(0, 0, -0.25, 0), (0.2, 0, 0.06, 0.12), (0.55, 0.03, 0.1, 0.14), (0.8, 0, -0.3, 0)])], 1, 1),
    "Cheer": (EMPTY_READY, THUMB_UP, [Clip("Show", 2.2, gun=CHEERING, left=THUMBS_UP)], 1, 1),
    "Despair": (EMPTY_READY, PALM_LEFT, [Clip("Show", 2.2, gun=HANGING)], 1, 1),
}

PARAMETERS = """	<Integer Name="Ability"/>
	<Bool Name="Shoot"/>
	<Bool Name="Aim"/>
	<Bool Name="Run"/>
	<Bool Name="Reload"/>
	<Bool Name="Full"/>
	<Bool Name="Holster"/>
	<Bool Name="Locomotion"/>
	<Bool Name="Death"/>
	<Integer Name="Turn"/>
	<Float Name="Speed"/>
	<Float Name="Direction"/>
	<Float Name="Shoot_Handling" Value="1"/>
	<Float Name="Holster_Speed" Value="2"/>
"""
# Weapon sway: the weapon lags behind the camera's rotation. Speed is the rotation downwards, Direction to the left. A
# stick reaches 1.25, a mouse rarely more than 0.1.
SWAY = """	<Layer Name="Sway" Additive="true">
		<State Name="Tilt" BlendBy="Direction Speed">
			<Blend Clip="None" At="0 0"/><Blend Clip="Tilt_Up" At="0 -0.15"/><Blend Clip="Tilt_Down" At="0 0.15"/><Blend Clip="Tilt_Left" At="0.15 0"/><Blend Clip="Tilt_Right" At="-0.15 0"/>
			<To State="Still" When="Aim" Duration="0.15"/>
			<To State="Turn_Left" When="Turn = -1" Duration="0.05"/>
			<To State="Turn_Right" When="Turn = 1" Duration="0.05"/>
		</State>
		<State Name="Still" Clip="None"><To State="Tilt" When="!Aim" Duration="0.15"/></State>
		<State Name="Turn_Left" Clip="Turn_Left"><To State="Tilt" Exit="1" Duration="0.05"/></State>
		<State Name="Turn_Right" Clip="Turn_Right"><To State="Tilt" Exit="1" Duration="0.05"/></State>
		<State Name="Slack" Clip="Slack"><To State="Tilt" When="!Death"/></State>
		<To State="Slack" When="Death" Duration="0.05"/>
	</Layer>
"""
RELOAD = """			<State Name="Reload_empty" Clip="Reload">
				<To State="Holster" When="Holster" Duration="0.1"/>
				<To State="Idle" Exit="1" Duration="0.05"/>
			</State>
"""
# The player can fire after the first shell.
RELOAD_BY_SHELLS = """			<State Name="ReloadIn" Clip="ReloadIn"><To State="Holster" When="Holster" Duration="0.1"/><To State="ReloadLoop" Exit="1"/></State>
			<State Name="ReloadLoop" Clip="ReloadLoop">
				<To State="Holster" When="Holster" Duration="0.1"/>
				<To State="ReloadOut" When="Full" Exit="1"/>
				<To State="ReloadLoop" Exit="1" Reenter="true"/>
			</State>
			<State Name="ReloadOut" Clip="ReloadOut"><To State="Holster" When="Holster" Duration="0.1"/><To State="Idle" Exit="1" Duration="0.05"/></State>
"""


def gun_controller(kind):
    aims = kind == "Sniper"
    automatic = kind in AUTOMATIC
    reload = RELOAD_BY_SHELLS if kind == "Shotgun" else RELOAD
    # Other weapons fire when the state begins, and the transition doesn't delay the next shot. Weapons can't fire while
    # they are holstered.
    put_away = '<To State="Holster" When="Holster" Duration="0.1"/>'
    fire = (f'\t\t\t<State Name="Shoot" Clip="Shoot">{put_away}<To State="Idle" When="!Shoot" Duration="0.05"/></State>\n' if automatic else
            f'\t\t\t<State Name="Shoot" Clip="Shoot" SpeedBy="Shoot_Handling">{put_away}<To State="Idle" Exit="1" Ahead="true"/></State>\n')
    # Must be the last layers, because the scope stays in front of the camera while the player fires. Its tube disappears
    # from one frame to the next. If it shrank with the transition, players would see a tiny one through the eyepiece.
    sight = """	<Layer Name="Sight">
		<State Name="Idle" Clip="None"><To State="Aim" When="Aim" Duration="0.2" Interruptible="true"/></State>
		<State Name="Aim" Clip="Aim"><To State="Idle" When="!Aim" Duration="0.05"/></State>
	</Layer>
	<Layer Name="Tube">
		<State Name="Idle" Clip="None"><To State="Raise" When="Aim"/></State>
		<State Name="Raise" Clip="None"><To State="Idle" When="!Aim"/><To State="Aim" Exit="0.15"/></State>
		<State Name="Aim" Clip="Sighted"><To State="Idle" When="!Aim" Duration="0.05"/></State>
	</Layer>
""" if aims else ""
    first = "ReloadIn" if kind == "Shotgun" else "Reload_empty"
    to_gestures = "".join(f'\t\t\t<To State="Ability_{state}" When="Ability = {number}" Duration="0.05"/>\n' for state, number, _ in ABILITY_STATES)
    gestures = "".join(f'\t\t<State Name="Ability_{state}" Clip="{clip}"><To State="Holster" When="Holster" Duration="0.1"/><To State="Idle" Exit="1" Duration="0.05"/></State>\n'
                       for state, _, clip in ABILITY_STATES)
    return f"""<Controller>
{PARAMETERS}	<Clips File="Animations/Hands/{file_name(kind)}"/>
	<Layer Name="Base Layer">
		<State Name="Idle" Clip="Idle"><To State="Run" When="Run" Duration="0.2"/><To State="Walk" When="Locomotion" Duration="0.2"/></State>
		<State Name="Walk" Clip="Walk"><To State="Run" When="Run" Duration="0.2"/><To State="Idle" When="!Locomotion" Duration="0.2"/></State>
		<State Name="Run" Clip="Run"><To State="Idle" When="!Run" Duration="0.15"/></State>
	</Layer>
	<Layer Name="Actions">
		<State Name="Draw" Clip="Draw">{put_away}<To State="Idle" Exit="0.6" Duration="0.14"/></State>
		<State Name="Idle" Clip="None">
			<To State="Holster" When="Holster" Duration="0.05"/>
			<To State="Reload Tree" When="Reload" Duration="0.1"/>
{to_gestures}			<To State="Shoot Tree" When="Shoot" Duration="0.05" Interruptible="true"/>
		</State>
{gestures}		<Tree Name="Shoot Tree">
{fire}		</Tree>
		<Tree Name="Reload Tree" Start="{first}">
{reload}		</Tree>
		<State Name="Holster" Clip="Holster" SpeedBy="Holster_Speed"><To State="Draw" When="!Holster"/></State>
	</Layer>
{SWAY}{sight}</Controller>
"""


def shown_controller(kind, clip):
    """Plays one clip as soon as the item is in the hands."""
    # The next weapon may be selected before the clip ends. Throws stop at once; otherwise the grenade would still fly.
    put_away = f'<To State="Holster" When="Holster" Duration="{0.1 if clip == "Throw" else 0.5}"/>'
    return f"""<Controller>
{PARAMETERS}	<Clips File="Animations/Hands/{file_name(kind)}"/>
	<Layer Name="Actions">
		<State Name="{clip}" Clip="{clip}"><To State="Away" Exit="1"/>{put_away}</State>
		<State Name="Away" Clip="Away">{put_away}</State>
		<State Name="Holster" Clip="Away"><To State="{clip}" When="!Holster"/></State>
	</Layer>
{SWAY}</Controller>
"""


def file_name(kind):
    return kind.title().replace(" ", "")

def written(kind):
    """Returns the content of the .clips and the .animator file."""
    ready, left, own, *_ = KINDS[kind]
    clips = common(depth=0.72 if left is CUPPED else 0.55) + own
    shown = next((clip.name for clip in own if clip.name in ("Throw", "Show")), None)
    if shown:
        clips = [clip for clip in clips if clip.name in (shown, "None")] + [Clip("Away", 1, True, gun=[(0, *lowered(0.6))])]
    else:
        clips += GESTURES_OF_LEFT_HAND
    lines = ["<Clips>", *(write_clip(clip, ready, left) for clip in clips), *(write_sway(name, ready) for name in SWAYS), "</Clips>", ""]
    return "\n".join(lines), shown_controller(kind, shown) if shown else gun_controller(kind)
