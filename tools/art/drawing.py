"""What the picture makers of this folder share: PNG files, distances to shapes, and light on a relief."""
import struct
import zlib

import numpy as np


def write_png(path, pixels):
    """Rows from the top, four bytes a pixel."""
    height, width, _ = pixels.shape
    rows = np.concatenate([np.zeros((height, 1), np.uint8), pixels.reshape(height, width * 4)], axis=1)
    chunk = lambda kind, data: struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    with open(path, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n")
        file.write(chunk(b"IHDR", struct.pack(">IIBBBBB", width, height, 8, 6, 0, 0, 0)))
        file.write(chunk(b"IDAT", zlib.compress(rows.tobytes(), 9)))
        file.write(chunk(b"IEND", b""))


def grid(width, height):
    """The middles of the pixels, y up."""
    y, x = np.mgrid[0:height, 0:width]
    return x + 0.5, height - y - 0.5


def inside(distance):
    """How much of a pixel is covered, from its distance to the edge; less than 0 is inside."""
    return np.clip(0.5 - distance, 0.0, 1.0)


def polygon(x, y, points):
    """The distance to a convex polygon whose corners go clockwise."""
    distance = np.full(x.shape, -1e9)
    for (ax, ay), (bx, by) in zip(points, points[1:] + points[:1]):
        length = np.hypot(bx - ax, by - ay)
        distance = np.maximum(distance, ((y - ay) * (bx - ax) - (x - ax) * (by - ay)) / length)
    return distance


def segment(x, y, a, b):
    """The distance to a line from a to b."""
    ax, ay = a
    dx, dy = b[0] - ax, b[1] - ay
    along = np.clip(((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy), 0.0, 1.0)
    return np.hypot(x - ax - dx * along, y - ay - dy * along)


def round_box(x, y, width, height, radius):
    dx = np.abs(x - width / 2) - width / 2 + radius
    dy = np.abs(y - height / 2) - height / 2 + radius
    return np.hypot(np.maximum(dx, 0), np.maximum(dy, 0)) + np.minimum(np.maximum(dx, dy), 0) - radius


def cut_corners(x, y, width, height, cut):
    """Cut at the upper left and the lower right."""
    return polygon(x, y, [(0, 0), (0, height - cut), (cut, height), (width, height), (width, cut), (width - cut, 0)])


def outline(distance, thickness):
    return np.abs(distance + thickness / 2) - thickness / 2


def smooth(low, high, value):
    """0 below, 1 above, soft between."""
    part = np.clip((value - low) / (high - low), 0.0, 1.0)
    return part * part * (3 - 2 * part)


def blur(values, radius):
    """Three boxes in a row are nearly a bell."""
    for axis in (0, 1):
        for _ in range(3):
            padded = np.pad(values, [(radius + 1, radius) if a == axis else (0, 0) for a in (0, 1)], mode="edge")
            total = np.cumsum(padded, axis=axis)
            low, high = [slice(None)] * 2, [slice(None)] * 2
            low[axis], high[axis] = slice(0, -2 * radius - 1), slice(2 * radius + 1, None)
            values = (total[tuple(high)] - total[tuple(low)]) / (2 * radius + 1)
    return values


class Relief:
    """A height for each pixel with its colour and its gloss, which lights then fall on.

    All lengths are units of so many pixels, counted from the middle. Pictures are made at twice their size, so that
    edges and sparks come out smooth.
    """

    def __init__(self, width, height, color, unit):
        x, y = grid(width, height)
        self.x, self.y, self.unit = (x - width / 2) / unit, (y - height / 2) / unit, unit
        self.height = np.zeros((height, width))
        self.color = np.ones((height, width, 3)) * np.array(color)
        self.gloss = np.full((height, width), 0.2)

    def add(self, distance, rise, bevel, color=None, gloss=None):
        """Raises a shape, or sinks it, with a rounded edge."""
        depth = np.clip(-distance / bevel, 0.0, 1.0)
        self.height += rise * self.unit * np.sqrt(1 - (1 - depth) ** 2)
        if color is not None:
            self.paint(distance, color, gloss)

    def paint(self, distance, color, gloss=None):
        part = inside(distance * self.unit)
        self.color += part[:, :, None] * (np.array(color) - self.color)
        if gloss is not None:
            self.gloss += part * (gloss - self.gloss)

    def light(self, lights, ambient, roughness=None):
        """Each light is a direction to it and a colour."""
        slope_y, slope_x = np.gradient(self.height)
        normal = np.stack([-slope_x, slope_y, np.ones(self.height.shape)], axis=2)
        if roughness is not None:
            normal[:, :, :2] += roughness
        normal /= np.linalg.norm(normal, axis=2, keepdims=True)
        # Hollows get less of the light that comes from everywhere.
        reach = max(self.height.shape[0] // 40, 2)
        hollow = np.clip(1 + (self.height - blur(self.height, reach)) / reach * 0.5, 0.25, 1.3)
        picture = self.color * np.array(ambient) * hollow[:, :, None]
        for direction, color in lights:
            to_light = np.array(direction, float) / np.linalg.norm(direction)
            half = to_light + np.array([0, 0, 1.0])
            half /= np.linalg.norm(half)
            diffuse = np.clip(normal @ to_light, 0, 1) * hollow
            shine = np.clip(normal @ half, 0, 1) ** 40 * self.gloss * 2
            picture += (self.color * diffuse[:, :, None] + shine[:, :, None]) * np.array(color)
        return picture


def halve(picture):
    height, width, depth = picture.shape
    return picture.reshape(height // 2, 2, width // 2, 2, depth).mean(axis=(1, 3))


def to_bytes(picture, alpha=None):
    """Light beyond white fades into it instead of being cut."""
    soft = np.where(picture > 0.7, 0.7 + 0.3 * (1 - np.exp(-(picture - 0.7) / 0.3)), picture)
    alpha = np.ones(picture.shape[:2]) if alpha is None else alpha
    return np.round(np.dstack([np.clip(soft, 0, 1), np.clip(alpha, 0, 1)]) * 255).astype(np.uint8)
