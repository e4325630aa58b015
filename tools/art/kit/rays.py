"""Ray casts against a model with Embree, through a small C++ library that is compiled on first use."""
import ctypes
import hashlib
import os
import subprocess

import numpy as np

HERE = os.path.dirname(os.path.abspath(__file__))
BUILD = os.path.join(HERE, "..", "..", "..", "build", "art")
COMPILE = ["c++", "-std=c++20", "-O3", "-fopenmp", "-shared", "-fPIC"]


def _library():
    source = os.path.join(HERE, "rays.cpp")
    with open(source, "rb") as file:
        name = f"rays-{hashlib.sha1(file.read()).hexdigest()[:12]}.so"
    path = os.path.join(BUILD, name)
    if not os.path.exists(path):
        os.makedirs(BUILD, exist_ok=True)
        draft = f"{path}.{os.getpid()}"  # another process may compile it at the same time
        subprocess.run([*COMPILE, "-o", draft, source, "-lembree3"], check=True)
        os.replace(draft, path)
    os.environ.setdefault("OMP_WAIT_POLICY", "PASSIVE")  # otherwise idle OpenMP threads would spin
    library = ctypes.CDLL(path)
    library.MakeRoom.restype = ctypes.c_void_p
    return library


def _floats(values):
    return np.ascontiguousarray(values, np.float32)


def _pointer(values):
    return None if values is None else values.ctypes.data_as(ctypes.c_void_p)


class Rays:
    _code = None

    def __init__(self, corners, near=0.0):
        """corners: four per face. Back faces within `near` metres are ignored."""
        Rays._code = Rays._code or _library()
        self._room = ctypes.c_void_p(self._code.MakeRoom(_pointer(_floats(corners)), len(corners), ctypes.c_float(near)))
        self._kept = None

    def __del__(self):
        self._code.FreeRoom(self._room)

    def set_light(self, patches, light):
        """Sets the light that faces reflect. Each row of patches is the index of the face's first sample in `light`,
        its columns and its rows."""
        self._kept = np.ascontiguousarray(patches, np.int32), _floats(light)
        self._code.SetLight(self._room, *map(_pointer, self._kept))

    def set_sky(self, above, horizon, below):
        self._code.SetSky(self._room, _pointer(_floats([above, horizon, below])))

    def gather(self, points, normals, rays, far=1e9):
        """Returns the irradiance at each point, and the fraction of its rays that hit back faces."""
        light, backs = np.zeros((len(points), 3), np.float32), np.zeros(len(points), np.float32)
        self._code.Gather(
            self._room,
            _pointer(_floats(points)),
            _pointer(_floats(normals)),
            len(points),
            rays,
            ctypes.c_float(far),
            _pointer(light),
            _pointer(backs),
        )
        return light, backs

    def look(self, points, ways):
        """Returns the radiance that arrives at each point from the given direction."""
        points, ways = (_floats(part) for part in np.broadcast_arrays(points, ways))
        seen = np.zeros((len(points), 3), np.float32)
        self._code.Look(self._room, _pointer(points), _pointer(ways), len(points), _pointer(seen))
        return seen

    def is_free(self, points, ways, far=1e9):
        """Returns 1 for each ray that hits nothing within `far`, else 0."""
        points, ways = (_floats(part) for part in np.broadcast_arrays(points, ways))
        free = np.zeros(len(points), np.float32)
        far = _floats(np.broadcast_to(far, len(points)))
        self._code.IsFree(self._room, _pointer(points), _pointer(ways), _pointer(far), len(points), _pointer(free))
        return free

    def hit(self, points, ways):
        """Returns the index of the first face on each ray or -1, the position on the face (u, v), and the distance."""
        points, ways = (_floats(part) for part in np.broadcast_arrays(points, ways))
        faces, places = np.zeros(len(points), np.int32), np.zeros((len(points), 3), np.float32)
        self._code.Hit(self._room, _pointer(points), _pointer(ways), len(points), _pointer(faces), _pointer(places))
        return faces, places[:, :2], places[:, 2]
