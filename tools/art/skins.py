"""Skins of armours and weapons: a picture of four quarters. The first is white, the others colour the dyes 1 to 3.

A quarter covers a metre of the model, seen from the side that a face looks to.
"""
import os

import numpy as np

from kit import *

FOLDER = "Weapons/Skins"
SIZE = 128  # of a quarter


def clouds(seed, softness=1.6):
    """Noise that fits together at its edges, with a spread of 1."""
    pitch = np.hypot(*np.meshgrid(*[np.fft.fftfreq(SIZE)] * 2))
    pitch[0, 0] = 9
    noise = np.fft.ifft2(np.fft.fft2(np.random.default_rng(seed).normal(size=(SIZE, SIZE))) / pitch**softness).real
    return noise / noise.std()


def plain(color):
    return np.broadcast_to(vec(paint(color)[:3]), (SIZE, SIZE, 3))


def camouflage(*colors, seed=1):
    """Large spots with clean edges."""
    result = plain(colors[0]).copy()
    for number, color in enumerate(colors[1:]):
        result[clouds(seed * 10 + number, 1.9) > 0.45] = paint(color)[:3]
    return result


def stripes(color, other, period=16, width=5, slant=1):
    y, x = np.mgrid[:SIZE, :SIZE]
    return np.where(((x + slant * y) % period < width)[..., None], paint(other)[:3], paint(color)[:3])


def checks(color, other, period=16):
    y, x = np.mgrid[:SIZE, :SIZE] // (period // 2)
    return np.where(((x + y) % 2 == 0)[..., None], paint(other)[:3], paint(color)[:3])


def save_skin(name, *dyes):
    """Writes the picture and the material that the game looks for."""
    first, second, third = dyes
    picture = np.concatenate([np.concatenate([plain("#ffffff"), first], 1), np.concatenate([second, third], 1)])
    save_picture(f"{FOLDER}/{name}", picture)
    with open(os.path.join(DATA, FOLDER, name + ".material"), "w") as file:
        file.write(f'<Material Shader="Lit" Texture="{FOLDER}/{name}"/>\n')


ARMOUR_SKINS = {
    "ArmorHeister_0": (plain("#4f4a43"), plain("#8a6a45"), plain("#5f574c")),
    "ArmorHeister_1": (camouflage("#9a8560", "#7a6546", "#b8a47c"), plain("#6b573c"), plain("#8c7752")),
    "ArmorHeister_11": (checks("#4a2a2c", "#5c3234"), plain("#2c2a2e"), stripes("#5c3234", "#8a6a45", 20, 3)),
    "ArmorHeister_12": (plain("#25252b"), plain("#37363d"), stripes("#25252b", "#c9a05a", 24, 3, 0)),
    "ArmorCop_0": (plain("#223149"), plain("#33455f"), plain("#2d4a6e")),
    "ArmorCop_2": (camouflage("#c9d2da", "#9fadb9", "#eef2f5", seed=2), plain("#7d8c99"), plain("#b4c0ca")),
    "ArmorCop_21": (checks("#262b33", "#2f3640", 8), plain("#3c4654"), stripes("#2f3640", "#5fd0f5", 24, 3)),
    "ArmorCop_22": (plain("#1d2f4f"), plain("#5fd0f5"), stripes("#dfe6ee", "#2f6fb8", 24, 10)),
}
