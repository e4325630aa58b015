"""Skins of armours and weapons: textures with four quadrants. The first one is white, the others tint the vertices with
dye 1 to 3.

A quadrant covers one metre of the model in planar projection. Armours are white and get their colour only from the
skin; weapons have colours of their own, which a skin replaces.
"""
import os

import numpy as np

from kit import *

FOLDER = "Weapons/Skins"
SIZE = 128  # of a quadrant
FINE = 256  # of a quadrant for weapons, which are seen from close up


def clouds(seed, softness=1.6, size=SIZE):
    """Returns tileable noise with a standard deviation of 1."""
    pitch = np.hypot(*np.meshgrid(*[np.fft.fftfreq(size)] * 2))
    pitch[0, 0] = 9
    noise = np.fft.ifft2(np.fft.fft2(np.random.default_rng(seed).normal(size=(size, size))) / pitch**softness).real
    return noise / noise.std()


def plain(color, size=SIZE):
    return np.broadcast_to(vec(paint(color)[:3]), (size, size, 3))


def camouflage(*colors, seed=1, size=SIZE, softness=1.9):
    """Camouflage: large spots with hard edges."""
    result = plain(colors[0], size).copy()
    for number, color in enumerate(colors[1:]):
        result[clouds(seed * 10 + number, softness, size) > 0.45] = paint(color)[:3]
    return result


def stripes(color, other, period=16, width=5, slant=1, size=SIZE):
    y, x = np.mgrid[:size, :size]
    return np.where(((x + slant * y) % period < width)[..., None], paint(other)[:3], paint(color)[:3])


def checks(color, other, period=16, size=SIZE):
    y, x = np.mgrid[:size, :size] // (period // 2)
    return np.where(((x + y) % 2 == 0)[..., None], paint(other)[:3], paint(color)[:3])


def webbing(color, size=FINE):
    """Cloth with rows of sewn-on straps."""
    y, x = np.mgrid[:size, :size]
    row = y % 13
    tone = np.where(row < 8, 1.12, np.where(row == 8, 0.72, 0.94))
    tone = np.where((row < 8) & (x % 20 == 0), 0.90, tone)
    return np.clip(plain(color, size) * tone[..., None], 0, 1)


def save_material(name, picture, inside=""):
    text = f'<Material Shader="Lit" Texture="{FOLDER}/{picture}"'
    with open(os.path.join(DATA, FOLDER, name + ".material"), "w") as file:
        file.write(text + (f">{inside}</Material>\n" if inside else "/>\n"))


def save_picture_of(name, first, second, third):
    white = plain("#ffffff", len(first))
    save_picture(f"{FOLDER}/{name}", np.concatenate([np.concatenate([white, first], 1), np.concatenate([second, third], 1)]))


def save_skin(name, *dyes):
    """Writes the texture and the material that the game loads by name."""
    save_picture_of(name, *dyes)
    save_material(name, name)


def save_weapon_skin(number, *dyes):
    """Writes the skin for all weapons, and a version for the first-person view."""
    name, dyed = f"Weapon_{number}", "<Keywords><Item>DYED</Item></Keywords>"
    save_picture_of(name, *dyes)
    save_material(name, name, dyed)
    save_material("Held" + name, name, dyed + '<Floats><Item Name="_FOVMultiplier" Value="1.1"/><Item Name="_ZCompress" Value="0.85"/></Floats>')


ARMOUR_SKINS = {
    "ArmorHeister_0": (webbing("#3f3f44"), plain("#8f6b44", FINE), plain("#94866c", FINE)),
    "ArmorHeister_1": (camouflage("#9a8560", "#7a6546", "#b8a47c"), plain("#6b573c"), plain("#8c7752")),
    "ArmorHeister_11": (checks("#4a2a2c", "#5c3234"), plain("#2c2a2e"), stripes("#5c3234", "#8a6a45", 20, 3)),
    "ArmorHeister_12": (plain("#25252b"), plain("#37363d"), stripes("#25252b", "#c9a05a", 24, 3, 0)),
    "ArmorCop_0": (webbing("#26344d"), plain("#4d7396", FINE), plain("#6f93b5", FINE)),
    "ArmorCop_2": (camouflage("#c9d2da", "#9fadb9", "#eef2f5", seed=2), plain("#7d8c99"), plain("#b4c0ca")),
    "ArmorCop_21": (checks("#262b33", "#2f3640", 8), plain("#3c4654"), stripes("#2f3640", "#5fd0f5", 24, 3)),
    "ArmorCop_22": (plain("#1d2f4f"), plain("#5fd0f5"), stripes("#dfe6ee", "#2f6fb8", 24, 10)),
}

# Colours of metal, furniture and magazine.
WEAPON_SKINS = {
    1: (camouflage("#b79a68", "#8d7349", "#d6bf90", seed=3, size=FINE, softness=1.5), plain("#7d6541", FINE), plain("#a38757", FINE)),
    2: (checks("#25272c", "#34373e", 8, FINE), stripes("#2b2d33", "#6d747f", 24, 3, size=FINE), plain("#4b5059", FINE)),
    3: (plain("#d9a648", FINE), plain("#2a2320", FINE), stripes("#d9a648", "#f0d38c", 12, 3, 0, FINE)),
    4: (camouflage("#e3e7ea", "#b4bfc8", "#8d99a4", seed=5, size=FINE, softness=1.5), plain("#d3dade", FINE), plain("#77838e", FINE)),
}
