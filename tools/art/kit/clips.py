"""Writes animation clips (.clips): keyframes of each bone relative to its rest pose."""
import os

import numpy as np

from .gltf import DATA
from .space import angles, numbers

TURN_TOLERANCE = 0.25  # degrees
PLACE_TOLERANCE = 0.0015  # metres


class Clip:
    """Samples poses into keyframes of the named bones. Poses are in world space."""

    def __init__(self, name, length, bones, loops=False):
        self.name, self.length, self.bones, self.loops = name, length, list(bones), loops
        self.events, self.curves, self._poses = [], [], []

    def sample(self, pose_at, steps):
        """Samples a pose at steps + 1 times. pose_at gets the time as a fraction of the clip and returns a Pose."""
        for step in range(steps + 1):
            share = step / steps
            self._poses.append((share * self.length, pose_at(0 if self.loops and step == steps else share)))
        return self

    def event(self, share, call, argument=None):
        self.events.append((share * self.length, call, argument))
        return self

    def curve(self, name, values):
        """values: [(time as a fraction of the clip, value)]"""
        self.curves.append((name, [(share * self.length, value) for share, value in values]))
        return self

    def lines(self):
        yield f'\t<Clip Name="{self.name}" Length="{numbers(self.length)}"' + (' Loop="true">' if self.loops else ">")
        for time, call, argument in self.events:
            given = "" if argument is None else f' Argument="{argument}"'
            yield f'\t\t<Event Time="{numbers(time, 3)}" Call="{call}"{given}/>'
        for name, values in self.curves:
            yield f'\t\t<Curve Name="{name}" Values="{", ".join(numbers(pair, 3) for pair in values)}"/>'
        for bone in self.bones:
            yield f'\t\t<Bone Name="{bone}">' + "".join(self._keys(bone)) + "</Bone>"
        yield "\t</Clip>"

    def _keys(self, bone):
        track = []
        for time, pose in self._poses:
            at, turned = pose.local(bone)
            parent, rest = pose.rest(bone)
            track.append((time, at - (rest - pose.rest(parent)[1] if parent else rest), angles(turned)))
        turns = np.degrees(np.unwrap(np.radians([turned for *_, turned in track]), axis=0))
        track = [(time, at, turned) for (time, at, _), turned in zip(track, turns)]
        for time, at, turned in thin_out(track):
            place = "" if np.abs(at).max() < PLACE_TOLERANCE else f' Position="{numbers(at, 3)}"'
            turned = "" if np.abs(turned).max() < 0.05 else f' Rotation="{numbers(turned, 1)}"'
            yield f'<Key Time="{numbers(time, 3)}"{turned}{place}/>'


def thin_out(track):
    """Keyframe reduction: drops keys that linear interpolation reproduces within the tolerances."""
    kept = [0]
    while kept[-1] < len(track) - 1:
        start = kept[-1]
        end = start + 1
        while end + 1 < len(track) and _is_straight(track[start:end + 2]):
            end += 1
        kept.append(end)
    if len(kept) == 2 and _is_straight([track[0], track[0][:1] + track[1 % len(track)][1:], track[-1]]) and _same(track[0], track[-1]):
        kept.pop()
    return [track[index] for index in kept]


def _same(first, second):
    return np.abs(first[1] - second[1]).max() < PLACE_TOLERANCE and np.abs(first[2] - second[2]).max() < TURN_TOLERANCE


def _is_straight(track):
    (begin, at, turned), (finish, last_at, last_turned) = track[0], track[-1]
    for time, place, angle in track[1:-1]:
        share = (time - begin) / (finish - begin)
        if np.abs(at + (last_at - at) * share - place).max() > PLACE_TOLERANCE:
            return False
        if np.abs(turned + (last_turned - turned) * share - angle).max() > TURN_TOLERANCE:
            return False
    return True


def save_clips(path, clips):
    """Writes data/PATH.clips."""
    file = os.path.join(DATA, path + ".clips")
    os.makedirs(os.path.dirname(file), exist_ok=True)
    with open(file, "w") as out:
        out.write("<Clips>\n" + "\n".join(line for clip in clips for line in clip.lines()) + "\n</Clips>\n")
    print(f"{path}: {len(clips)} clips, {os.path.getsize(file) // 1024} KB")
