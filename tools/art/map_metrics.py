"""Metrics of a map plan: how long both teams walk to the safes, and how many spots overlook two safes at once."""
import heapq

import numpy as np

from kit import *
from kit.rays import Rays

CELL = 0.25
EXTENT = 36.0  # metres from the centre
BODY = 0.5  # half the width of the narrowest passage for bots; the navmesh rounds their radius up
KNEE, HEAD = 0.4, 1.8
EYE = 1.6
RUN = 4.6  # metres per second


def _box_corners(solid):
    half = vec(solid.size) / 2
    corner = lambda x, y, z: vec(x, y, z) * half
    sides = [
        [(-1, -1, -1), (-1, 1, -1), (1, 1, -1), (1, -1, -1)],
        [(-1, -1, 1), (1, -1, 1), (1, 1, 1), (-1, 1, 1)],
        [(-1, -1, -1), (-1, -1, 1), (-1, 1, 1), (-1, 1, -1)],
        [(1, -1, -1), (1, 1, -1), (1, 1, 1), (1, -1, 1)],
        [(-1, 1, -1), (-1, 1, 1), (1, 1, 1), (1, 1, -1)],
        [(-1, -1, -1), (1, -1, -1), (1, -1, 1), (-1, -1, 1)],
    ]
    spin = turn(*solid.turned)
    return vec([[spin @ corner(*point) + vec(solid.at) for point in side] for side in sides])


class Plan:
    """Navigation grid of the ground floor."""

    def __init__(self, solids):
        count = int(2 * EXTENT / CELL)
        place = (np.arange(count) + 0.5) * CELL - EXTENT
        self.x, self.z = np.meshgrid(place, place, indexing="ij")
        self.is_free = np.zeros((count, count), bool)
        self.is_free[1:-1, 1:-1] = True
        for solid in solids:
            spin = turn(*solid.turned)
            reach = np.abs(spin) @ (vec(solid.size) / 2)
            if not solid.stops_people or solid.at[1] + reach[1] < KNEE or solid.at[1] - reach[1] > HEAD:
                continue
            x, z = self.x - solid.at[0], self.z - solid.at[2]
            right, ahead = spin[:, 0], spin[:, 2]
            self.is_free &= (np.abs(x * right[0] + z * right[2]) > solid.size[0] / 2 + BODY) | (
                np.abs(x * ahead[0] + z * ahead[2]) > solid.size[2] / 2 + BODY
            )

    def cell(self, x, z):
        return int((x + EXTENT) / CELL), int((z + EXTENT) / CELL)

    def walk_from(self, x, z):
        """Returns the walking distance to each cell (Dijkstra)."""
        far = np.full(self.is_free.shape, np.inf)
        start = self.cell(x, z)
        far[start] = 0
        waiting = [(0.0, start)]
        steps = [(a, b, CELL * np.hypot(a, b)) for a in (-1, 0, 1) for b in (-1, 0, 1) if a or b]
        while waiting:
            length, (i, j) = heapq.heappop(waiting)
            if length > far[i, j]:
                continue
            for a, b, step in steps:
                other = i + a, j + b
                if self.is_free[other] and length + step < far[other] - 1e-6:
                    far[other] = length + step
                    heapq.heappush(waiting, (far[other], other))
        return far


def judge(level, safes, heisters, police):
    """Prints the metrics. safes: {name: (x, z) of the drill position}; heisters, police: spawn points."""
    plan = Plan(level.solids)
    rays = Rays(np.concatenate([_box_corners(solid) for solid in level.solids]))
    is_reached = np.isfinite(plan.walk_from(*heisters[0][:2]))
    x, z = plan.x[is_reached][::6], plan.z[is_reached][::6]
    eyes = np.c_[x, x * 0 + EYE, z]

    def sees(place):
        way = vec(place) - eyes
        far = np.linalg.norm(way, axis=1)
        return rays.is_free(eyes, way / far[:, None], far - 0.3) > 0

    seen = 0
    for name, (safe_x, safe_z) in safes.items():
        far = plan.walk_from(safe_x, safe_z)
        seconds = [np.mean([far[plan.cell(*point[:2])] for point in side]) / RUN for side in (heisters, police)]
        seen = seen + sees((safe_x, 1.2, safe_z)).astype(int)
        print(f"{name}: heisters {seconds[0]:.1f} s, police {seconds[1]:.1f} s")
        if not np.all(np.isfinite(seconds)):
            print(f"{level.name}: bots find no way to {name} from some starts; passages must be at least {2 * BODY + CELL:g} m wide")
    both = eyes[seen > 1]
    print(f"{len(both)} of {len(eyes)} spots overlook two safes" + (f", such as {both[len(both) // 2].round(1)}" if len(both) else ""))
