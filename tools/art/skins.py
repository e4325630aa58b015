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
FINE = 256  # of a quadrant that is seen from close up
# Materials of what the player holds are drawn with their own field of view.
HELD_VALUES = '<Floats><Item Name="_FOVMultiplier" Value="1.1"/><Item Name="_ZCompress" Value="0.85"/></Floats>'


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


def webbing(cloth):
    """Adds rows of sewn-on straps to a pattern of size FINE."""
    y, x = np.mgrid[:FINE, :FINE]
    row = y % 13
    tone = np.where(row < 8, 1.12, np.where(row == 8, 0.72, 0.94))
    tone = np.where((row < 8) & (x % 20 == 0), 0.90, tone)
    return np.clip(cloth * tone[..., None], 0, 1)


def canvas(cloth):
    """Adds the seams of pouches to a pattern of size FINE."""
    y, x = np.mgrid[:FINE, :FINE]
    return cloth * np.where((x % 4 == 0) ^ (y % 4 == 0), 0.92, 1.0)[..., None]


def save_material(name, picture, inside=""):
    text = f'<Material Shader="Lit" Texture="{FOLDER}/{picture}"'
    with open(os.path.join(DATA, FOLDER, name + ".material"), "w") as file:
        file.write(text + (f">{inside}</Material>\n" if inside else "/>\n"))


def texture(first, second, third):
    """Returns a skin's texture."""
    white = plain("#ffffff", len(first))
    return np.concatenate([np.concatenate([white, first], 1), np.concatenate([second, third], 1)])


def save_skin(name, *dyes):
    """Writes the texture and the material that the game loads by name."""
    save_picture(f"{FOLDER}/{name}", texture(*dyes))
    save_material(name, name)


def save_weapon_skin(number, *dyes):
    """Writes the skin for all weapons, and a version for the first-person view."""
    name, dyed = f"Weapon_{number}", "<Keywords><Item>DYED</Item></Keywords>"
    save_picture(f"{FOLDER}/{name}", texture(*dyes))
    save_material(name, name, dyed)
    save_material("Held" + name, name, dyed + HELD_VALUES)


def armour(cloth, pouches, plates):
    """Returns the dyes of an armour: webbing, canvas and smooth plates."""
    return webbing(cloth), canvas(pouches), plates


def _fine(pattern, *colors, **how):
    return pattern(*colors, size=FINE, **how)


ARMOUR_SKINS = {
    "ArmorHeister_0": armour(_fine(plain, "#3f3f44"), _fine(plain, "#8f6b44"), _fine(plain, "#94866c")),
    "ArmorHeister_1": armour(
        _fine(camouflage, "#9a8560", "#7a6546", "#b8a47c"), _fine(plain, "#6b573c"), _fine(camouflage, "#8c7752", "#a08c66", seed=4)
    ),
    "ArmorHeister_11": armour(
        _fine(checks, "#4a2a2c", "#5c3234", period=32), _fine(plain, "#3a373d"), _fine(stripes, "#5c3234", "#8a6a45", period=40, width=6)
    ),
    "ArmorHeister_12": armour(
        _fine(plain, "#2b2b32"), _fine(plain, "#45444c"), _fine(stripes, "#25252b", "#c9a05a", period=48, width=6, slant=0)
    ),
    "ArmorCop_0": armour(_fine(plain, "#26344d"), _fine(plain, "#4d7396"), _fine(plain, "#6f93b5")),
    "ArmorCop_2": armour(
        _fine(camouflage, "#c9d2da", "#9fadb9", "#eef2f5", seed=2), _fine(plain, "#7d8c99"), _fine(plain, "#b4c0ca")
    ),
    "ArmorCop_21": armour(
        _fine(checks, "#262b33", "#2f3640"), _fine(plain, "#3c4654"), _fine(stripes, "#2f3640", "#5fd0f5", period=48, width=6)
    ),
    "ArmorCop_22": armour(
        _fine(plain, "#1d2f4f"), _fine(plain, "#5fd0f5"), _fine(stripes, "#dfe6ee", "#2f6fb8", period=48, width=20)
    ),
}

# Colours of metal, furniture and magazine.
WEAPON_SKINS = {
    1: (camouflage("#b79a68", "#8d7349", "#d6bf90", seed=3, size=FINE, softness=1.5), plain("#7d6541", FINE), plain("#a38757", FINE)),
    2: (checks("#25272c", "#34373e", 8, FINE), stripes("#2b2d33", "#6d747f", 24, 3, size=FINE), plain("#4b5059", FINE)),
    3: (plain("#d9a648", FINE), plain("#2a2320", FINE), stripes("#d9a648", "#f0d38c", 12, 3, 0, FINE)),
    4: (camouflage("#e3e7ea", "#b4bfc8", "#8d99a4", seed=5, size=FINE, softness=1.5), plain("#d3dade", FINE), plain("#77838e", FINE)),
}
