"""Reads and writes PNG files as numpy arrays of bytes (height, width, 3 or 4)."""
import struct
import zlib

import numpy as np


def save(path, picture):
    height, width, channels = picture.shape
    rows = np.ascontiguousarray(picture, np.uint8).reshape(height, -1)
    # Each row as the difference to the one above: smaller files.
    above = np.vstack([np.zeros((1, rows.shape[1]), np.uint8), rows[:-1]])
    lines = np.hstack([np.full((height, 1), 2, np.uint8), rows - above]).tobytes()

    def chunk(kind, body):
        return struct.pack(">I", len(body)) + kind + body + struct.pack(">I", zlib.crc32(kind + body))

    header = struct.pack(">IIBBBBB", width, height, 8, 6 if channels == 4 else 2, 0, 0, 0)
    with open(path, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) + chunk(b"IDAT", zlib.compress(lines, 9)) + chunk(b"IEND", b""))


def load(raw):
    """From the bytes of a file with 8 bits a channel."""
    at, packed = 8, b""
    while at < len(raw):
        size, kind = struct.unpack_from(">I4s", raw, at)
        body = raw[at + 8 : at + 8 + size]
        if kind == b"IHDR":
            width, height, depth, colour = struct.unpack_from(">IIBB", body)
            assert depth == 8 and colour in (2, 6)
            channels = 4 if colour == 6 else 3
        elif kind == b"IDAT":
            packed += body
        at += size + 12
    lines = np.frombuffer(zlib.decompress(packed), np.uint8).reshape(height, -1)
    picture = np.zeros((height, width * channels), np.uint8)
    above = np.zeros(width * channels, np.uint8)
    for y, line in enumerate(lines):
        kind, line = line[0], line[1:]
        if kind == 1:
            row = np.cumsum(line.reshape(-1, channels), 0, np.uint32).astype(np.uint8).reshape(-1)
        elif kind == 2:
            row = line + above
        elif kind in (3, 4):
            a, b, values = [0] * channels, above.tolist(), line.tolist()
            c = [0] * channels
            for i, value in enumerate(values):
                left, up, corner = a[i % channels], b[i], c[i % channels]
                if kind == 3:
                    guess = (left + up) // 2
                else:
                    p = left + up - corner
                    da, db, dc = abs(p - left), abs(p - up), abs(p - corner)
                    guess = left if da <= db and da <= dc else up if db <= dc else corner
                values[i] = a[i % channels] = (value + guess) & 255
                c[i % channels] = up
            row = np.array(values, np.uint8)
        else:
            row = line
        picture[y] = above = row
    return picture.reshape(height, width, channels)


def bleed(picture, steps=4):
    """Carries colours a little into the clear part, so that no dark edge shows where pixels are blended."""
    colour = picture[..., :3].astype(float)
    known = picture[..., 3] > 0
    for _ in range(steps):
        total, count = np.zeros_like(colour), np.zeros(known.shape)
        for dy, dx in ((0, 1), (0, -1), (1, 0), (-1, 0)):
            near = np.roll(known, (dy, dx), (0, 1))
            total += np.roll(colour, (dy, dx), (0, 1)) * near[..., None]
            count += near
        grow = ~known & (count > 0)
        colour[grow] = total[grow] / count[grow][:, None]
        known |= grow
    if known.any():
        colour[~known] = colour[known].mean(0)
    return np.dstack([np.round(colour).astype(np.uint8), picture[..., 3]])
