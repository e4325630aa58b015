"""The kit of all scripts that make models: shapes, paints, poses, light, and the files of the game.

    from kit import *

| module | |
|---|---|
| `space` | points and turns |
| `paints` | colours with gloss, metal and glow; the game's palette |
| `model` | `Model`: bevelled box, extruded outline, lathe, loft, tube, folds |
| `pose` | `Pose`: limbs follow hips, feet and hands |
| `gltf` | `save`: a model becomes data/PATH.glb |
| `clips` | `Clip`, `save_clips`: poses become data/PATH.clips |
| `light` | `bake`: the light of a whole scene |
| `preview` | `view`: a quick picture without the game |

`example` shows all of it in thirty lines. What the scripts need:

    tools/install-packages tools/art/packages.txt
"""
from .clips import Clip, save_clips
from .light import Lamp, Probes, Region, Room, bake, save_picture
from .gltf import DATA, keep_light, save
from .model import CLOSE, FAR, LAID, NORMAL, PLAIN, Model
from .paints import *
from .pose import Pose
from .space import angles, frame, numbers, turn, unit, vec
