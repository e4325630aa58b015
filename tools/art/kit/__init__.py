"""Modelling kit that all model scripts share: meshes, materials, poses, light baking and the game's file formats.

    from kit import *

| module | |
|---|---|
| `space` | vectors and rotations |
| `paints` | vertex colours with gloss, metal and glow; the game's palette |
| `model` | `Model`: bevelled box, extruded outline, lathe, loft, tube, folds |
| `pose` | `Pose`: inverse kinematics for limbs |
| `gltf` | `save` writes a model to data/PATH.glb |
| `clips` | `Clip`, `save_clips` write animations to data/PATH.clips |
| `light` | `bake` computes a scene's lightmaps and probes, `bake_some` the lightmap of some models |
| `preview` | `view` renders a preview without the game |

`example` uses most of it. To install what the scripts need:

    tools/install-packages tools/art/packages.txt
"""
from .clips import Clip, save_clips
from .light import Lamp, Probes, Region, Room, bake, bake_some, save_picture
from .gltf import DATA, keep_light, save
from .model import CLOSE, FAR, LAID, MIDDLE, NORMAL, PLAIN, Model
from .paints import *
from .pose import Pose
from .space import angles, frame, numbers, turn, unit, vec
