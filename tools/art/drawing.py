"""Shared by the texture scripts: PNG files and signed distance functions."""
import struct
import zlib

import numpy as np


def write_png(path, pixels):
    """Writes RGBA pixels, 8 bits per channel, top row first."""
    height, width, _ = pixels.shape
    rows = np.concatenate([np.zeros((height, 1), np.uint8), pixels.reshape(height, width * 4)], axis=1)
    chunk = lambda kind, data: struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    with open(path, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n")
        file.write(chunk(b"IHDR", struct.pack(">IIBBBBB", width, height, 8, 6, 0, 0, 0)))
        file.write(chunk(b"IDAT", zlib.compress(rows.tobytes(), 9)))
        file.write(chunk(b"IEND", b""))


def grid(width, height):
    """Returns the coordinates of the pixels' centres; y points up."""
    y, x = np.mgrid[0:height, 0:width]
    return x + 0.5, height - y - 0.5


def inside(distance):
    """Returns the coverage of each pixel from its signed distance to a shape (negative inside)."""
    return np.clip(0.5 - distance, 0.0, 1.0)


def polygon(x, y, points):
    """Signed distance to a convex polygon. Points are in clockwise order."""
    distance = np.full(x.shape, -1e9)
    for (ax, ay), (bx, by) in zip(points, points[1:] + points[:1]):
        length = np.hypot(bx - ax, by - ay)
        distance = np.maximum(distance, ((y - ay) * (bx - ax) - (x - ax) * (by - ay)) / length)
    return distance


def segment(x, y, a, b):
    """Distance to the line segment from a to b."""
    ax, ay = a
    dx, dy = b[0] - ax, b[1] - ay
    along = np.clip(((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy), 0.0, 1.0)
    return np.hypot(x - ax - dx * along, y - ay - dy * along)


def round_box(x, y, width, height, radius):
    dx = np.abs(x - width / 2) - width / 2 + radius
    dy = np.abs(y - height / 2) - height / 2 + radius
    return np.hypot(np.maximum(dx, 0), np.maximum(dy, 0)) + np.minimum(np.maximum(dx, dy), 0) - radius


def cut_corners(x, y, width, height, cut):
    """Signed distance to a rectangle with cut corners at the upper left and the lower right."""
    return polygon(x, y, [(0, 0), (0, height - cut), (cut, height), (width, height), (width, cut), (width - cut, 0)])


def outline(distance, thickness):
    return np.abs(distance + thickness / 2) - thickness / 2
