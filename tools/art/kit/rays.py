"""Rays through a model, on Embree. The small library behind it is compiled when it is first needed."""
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
        draft = f"{path}.{os.getpid()}"  # another script may build it at the same moment
        subprocess.run([*COMPILE, "-o", draft, source, "-lembree3"], check=True)
        os.replace(draft, path)
    os.environ.setdefault("OMP_WAIT_POLICY", "PASSIVE")  # idle threads would take the processor from everybody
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
        """Of all faces: four corners each. Rays pass through the backs of what is nearer than `near` metres."""
        Rays._code = Rays._code or _library()
        self._room = ctypes.c_void_p(self._code.MakeRoom(_pointer(_floats(corners)), len(corners), ctypes.c_float(near)))
        self._kept = None

    def __del__(self):
        self._code.FreeRoom(self._room)

    def set_light(self, patches, light):
        """What the faces give back. A patch is the number of its first sample in `light`, its columns and its rows."""
        self._kept = np.ascontiguousarray(patches, np.int32), _floats(light)
        self._code.SetLight(self._room, *map(_pointer, self._kept))

    def set_sky(self, above, horizon, below):
        self._code.SetSky(self._room, _pointer(_floats([above, horizon, below])))

    def gather(self, points, normals, rays, far=1e9):
        """The light on each point, and how much of its view is backs of faces."""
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
        """What each point sees in its direction."""
        points, ways = (_floats(part) for part in np.broadcast_arrays(points, ways))
        seen = np.zeros((len(points), 3), np.float32)
        self._code.Look(self._room, _pointer(points), _pointer(ways), len(points), _pointer(seen))
        return seen

    def is_free(self, points, ways, far=1e9):
        """1 where nothing stands in the way up to that distance."""
        points, ways = (_floats(part) for part in np.broadcast_arrays(points, ways))
        free = np.zeros(len(points), np.float32)
        far = _floats(np.broadcast_to(far, len(points)))
        self._code.IsFree(self._room, _pointer(points), _pointer(ways), _pointer(far), len(points), _pointer(free))
        return free

    def hit(self, points, ways):
        """The number of the face that each ray meets or -1, the place on it, and the distance."""
        points, ways = (_floats(part) for part in np.broadcast_arrays(points, ways))
        faces, places = np.zeros(len(points), np.int32), np.zeros((len(points), 3), np.float32)
        self._code.Hit(self._room, _pointer(points), _pointer(ways), len(points), _pointer(faces), _pointer(places))
        return faces, places[:, :2], places[:, 2]
