#!/usr/bin/python3
"""Draws the lantern of the first stage: content/GamePlay/Map/Art/LanternPicture.png."""

import struct
import zlib
from pathlib import Path

WIDTH, HEIGHT = 48, 96
IRON, GLASS, FLAME = (44, 40, 54), (255, 190, 96), (255, 244, 200)


def pixel(x, y):
    """Colour and alpha, from the upper left."""
    side = abs(x - (WIDTH - 1) / 2)
    if y < 22:  # the chain
        return (*IRON, 255) if side < (3 if y % 8 < 5 else 1.5) else (0, 0, 0, 0)
    if y < 34:  # the roof
        return (*IRON, 255) if side < 4 + (y - 22) * 1.5 else (0, 0, 0, 0)
    if y < 82:
        if side > 16:
            return 0, 0, 0, 0
        if side > 13 or 4 < side < 6 or y > 78:  # the frame
            return (*IRON, 255)
        flame = (side / 5) ** 2 + ((y - 62) / 11) ** 2
        return (*(FLAME if flame < 1 else GLASS), 255)
    return (*IRON, 255) if side < 19 - (y - 82) * 0.9 and y < 90 else (0, 0, 0, 0)


def chunk(kind, data):
    return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))


def main():
    rows = b''.join(b'\0' + bytes(part for x in range(WIDTH) for part in pixel(x, y)) for y in range(HEIGHT))
    picture = (b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', struct.pack('>IIBBBBB', WIDTH, HEIGHT, 8, 6, 0, 0, 0)) +
               chunk(b'IDAT', zlib.compress(rows, 9)) + chunk(b'IEND', b''))
    folder = Path(__file__).resolve().parents[2] / 'content/GamePlay/Map/Art'
    (folder / 'LanternPicture.png').write_bytes(picture)


main()
