"""Generates the textures of floors, roads and walls (data/textures/Ground), and a material for each.

The patterns are light grey and tinted by the vertex colour, so that several places can share them.
"""
import os

import numpy as np

from kit import *
from kit.gltf import DATA

SIZE = 512


def _tones(seed, spread, *shape):
    return 1 - np.random.default_rng(seed).uniform(0, spread, shape)


def _grid(x, y, columns, rows, shift=0.0):
    """A grid of stones; odd rows are shifted by `shift`. Returns column, row and the distance to the stone's edge."""
    row = np.floor(y * rows).astype(int)
    along = x * columns + (row % 2) * shift
    column = np.floor(along).astype(int) % columns
    to_side = np.minimum(along % 1, 1 - along % 1) / columns
    to_top = np.minimum(y * rows % 1, 1 - y * rows % 1) / rows
    return column, row, np.minimum(to_side, to_top)


def _laid(columns, rows, shift, seam, spread, dark, seed, edge=0.0):
    """Returns a function that draws stones with joints; `edge` rounds them off."""

    def draw(x, y):
        column, row, inside = _grid(x, y, columns, rows, shift)
        tone = _tones(seed, spread, rows, columns)[row, column]
        if edge:
            tone = tone * np.clip(0.78 + 0.22 * inside / edge, 0, 1)
        return np.where(inside < seam, dark, tone)

    return draw


def _arched(draw, bands, rise):
    """Bends the rows of a pattern into arches, side by side."""
    return lambda x, y: draw(x, (y + rise * (2 * (x * bands % 1) - 1) ** 2) % 1)


def _parquet(x, y):
    """Basketweave parquet."""
    squares, staves = 4, 5
    column, row = (x * squares).astype(int), (y * squares).astype(int)
    is_turned = (column + row) % 2 == 1
    along = np.where(is_turned, y, x) * squares % 1
    stave = (along * staves).astype(int)
    tone = _tones(4, 0.2, squares, squares, staves)[row, column, stave]
    to_seam = np.minimum(along * staves % 1, 1 - along * staves % 1) / staves
    across = np.where(is_turned, x, y) * squares % 1
    return np.where((to_seam < 0.016) | (np.minimum(across, 1 - across) < 0.01), 0.66, tone)


def _terrazzo(x, y):
    """Stone chips in a light ground."""
    draw = np.random.default_rng(13)
    tone = np.full(x.shape, 0.95)
    for _ in range(200):
        middle, angle, size = draw.uniform(0, 1, 2), draw.uniform(0, np.pi), draw.uniform(0.005, 0.014)
        a, b = ((x - middle[0] + 0.5) % 1 - 0.5), ((y - middle[1] + 0.5) % 1 - 0.5)
        far = np.abs(a * np.cos(angle) + b * np.sin(angle)) + 1.6 * np.abs(b * np.cos(angle) - a * np.sin(angle))
        tone = np.where(far < size, (0.8, 0.86, 0.9)[draw.integers(3)], tone)
    return np.where(np.minimum(x, y) < 0.004, 0.72, tone)


def _checks(x, y):
    return np.where(((x * 4).astype(int) + (y * 4).astype(int)) % 2, 0.3, 1.0)


def _carpet(x, y):
    return 1 - 0.07 * (((x * 4).astype(int) + (y * 4).astype(int)) % 2) - 0.03 * ((x * 64).astype(int) % 2)


def _tin(x, y):
    """Pressed tin ceiling: nested frames around a flower."""
    a, b = np.abs(x * 2 - 1), np.abs(y * 2 - 1)
    out, far = np.maximum(a, b), np.hypot(a, b)
    tone = np.where(out > 0.93, 0.84, 0.97)
    tone = np.where((out < 0.88) & (out > 0.82), 1.0, tone)
    tone = np.where((out < 0.82) & (out > 0.77), 0.88, tone)
    petal = 0.36 + 0.16 * np.cos(4 * np.arctan2(y - 0.5, x - 0.5))
    tone = np.where(far < petal, 1.0, tone)
    tone = np.where((far < petal + 0.05) & (far >= petal), 0.88, tone)
    return np.where(far < 0.12, 0.9, tone)


def _panels(x, y):
    """Suspended ceiling panels."""
    column, row, inside = _grid(x, y, 2, 2)
    return np.where(inside < 0.009, 0.74, _tones(11, 0.05, 2, 2)[row, column])


def _wallpaper(x, y):
    """Wallpaper with faint stripes, and a small diamond on every second one."""
    stripe = x * 4 % 1
    tone = np.where(stripe < 0.5, 0.935, 1.0)
    tone = np.where((np.abs(stripe - 0.5) < 0.025) | (stripe < 0.025) | (stripe > 0.975), 0.89, tone)
    shift = (x * 4).astype(int) % 2 * 0.5
    along = np.abs((y * 2 + shift) % 1 - 0.5)
    diamond = np.abs(stripe - 0.75) * 1.0 + along * 1.1
    return np.where(diamond < 0.11, 0.9, tone)


def _petals(x, y):
    """Wallpaper of overlapping circles, which form petals."""
    a, b = x * 4 % 1, y * 4 % 1
    over = sum((np.hypot(a - column, b - row) < np.sqrt(0.5)).astype(int) for column in (0, 1) for row in (0, 1))
    bud = np.maximum(np.abs(a - 0.5), np.abs(b - 0.5)) + np.minimum(np.abs(a - 0.5), np.abs(b - 0.5)) < 0.07
    return np.where(bud, 0.86, np.where(over > 1, 0.92, 1.0))


def _facets(x, y):
    """Carpet of diamonds that look like cut gems."""
    a, b = (x * 4 + y * 4) % 1, (x * 4 - y * 4) % 1
    to_edge = np.minimum(np.minimum(a, 1 - a), np.minimum(b, 1 - b))
    side = np.where(np.abs(a - 0.5) > np.abs(b - 0.5), np.where(a < 0.5, 0.94, 0.82), np.where(b < 0.5, 0.88, 1.0))
    return np.where(to_edge < 0.04, 0.7, np.where(to_edge > 0.3, 0.96, side))


def _leaves(x, y):
    """A tree's foliage: broad, overlapping leaves with a midrib."""
    rows, columns = 12, 8
    tone = np.full(x.shape, 0.72)
    for row in range(rows):
        draw = np.random.default_rng(14 + row)
        for column in range(columns):
            turned, light, long = draw.uniform(-0.6, 0.6), draw.choice((0.78, 0.82, 0.86, 0.9)), draw.uniform(0.085, 0.11)
            shift = draw.uniform(-0.02, 0.02, 2)
            a = (x - (column + 0.5 * (row % 2)) / columns - shift[0] + 0.5) % 1 - 0.5
            b = (y - row / rows - shift[1] + 0.5) % 1 - 0.5
            along, across = a * np.sin(turned) + b * np.cos(turned), a * np.cos(turned) - b * np.sin(turned)
            wide = np.minimum((along + long) * 0.9, (long - along) * 0.62)
            tone = np.where(np.abs(across) < wide, light * np.where(across < 0, 0.97, 1.0), tone)
    return tone


def _asphalt(x, y):
    """Fine-grained asphalt with seams between its lanes."""
    grit = np.random.default_rng(12).integers(0, 4, (SIZE // 2, SIZE // 2)) * 0.02
    tone = 1 - np.kron(grit, np.ones((2, 2)))
    lane = (x * 2).astype(int)
    seam = np.minimum(x * 2 % 1, 1 - x * 2 % 1) / 2
    joint = np.abs((y + lane * 0.4) % 1 - 0.5)
    tone = tone - 0.05 * lane
    return np.where((seam < 0.003) | (joint < 0.003), 0.72, tone)


# {name: (metres covered by the texture, function that draws it)}
GROUNDS = {
    "Paving": (2.0, _laid(2, 4, 0.5, 0.004, 0.13, 0.7, 1)),
    "Setts": (3.2, _arched(_laid(24, 24, 0.5, 0.0022, 0.13, 0.72, 2, 0.012), 2, 0.11)),
    "Slabs": (4.0, _laid(4, 4, 0.0, 0.0016, 0.06, 0.74, 3)),
    "Planks": (2.0, _laid(1, 9, 0.37, 0.005, 0.22, 0.5, 5)),
    "Bricks": (1.5, _laid(6, 18, 0.5, 0.004, 0.2, 1.0, 6)),
    "Tiles": (1.6, _laid(8, 8, 0.0, 0.004, 0.05, 0.72, 7)),
    "Parquet": (2.0, _parquet),
    "Boards": (2.4, _laid(1, 14, 0.37, 0.002, 0.12, 0.72, 8)),
    "Terrazzo": (2.0, _terrazzo),
    "Checks": (1.6, _checks),
    "Carpet": (2.0, _carpet),
    "Tin": (0.8, _tin),
    "Panels": (1.2, _panels),
    "Wallpaper": (1.6, _wallpaper),
    "Petals": (1.2, _petals),
    "Facets": (2.0, _facets),
    "Asphalt": (7.0, _asphalt),
    "Leaves": (2.0, _leaves),
}


def draw_grounds():
    x, y = np.meshgrid(*[(np.arange(SIZE) + 0.5) / SIZE] * 2)
    os.makedirs(os.path.join(DATA, "Materials", "Ground"), exist_ok=True)
    for name, (metres, draw) in GROUNDS.items():
        save_picture("textures/Ground/" + name, np.repeat(np.round(draw(x, y), 2)[..., None], 3, 2))
        scale = numbers((1 / metres, 1 / metres))
        with open(os.path.join(DATA, "Materials", "Ground", name + ".material"), "w") as file:
            file.write(
                f'<Material Shader="Lit" Texture="textures/Ground/{name}" TextureScale="{scale}"><Keywords><Item>WORLD_UV</Item></Keywords></Material>\n'
            )
