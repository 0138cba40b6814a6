"""Writes pictures."""

import json
import struct
import zlib


def chunk(kind, data):
    return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))


def write(path, width, height, pixel):
    """pixel(x, y) gives colour and alpha, from the upper left."""
    rows = b''.join(b'\0' + bytes(part for x in range(width) for part in pixel(x, y)) for y in range(height))
    path.write_bytes(b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', struct.pack('>IIBBBBB', width, height, 8, 6, 0, 0, 0)) +
                     chunk(b'IDAT', zlib.compress(rows, 9)) + chunk(b'IEND', b''))


def smooth(width, height, pixel):
    """Where a shape ends, each pixel is made of nine points."""
    rows = [[pixel(x, y) for x in range(width)] for y in range(height)]
    third = -1 / 3, 0, 1 / 3

    def soft(x, y):
        around = [rows[b][a][3] for a, b in ((x - 1, y), (x + 1, y), (x, y - 1), (x, y + 1)) if 0 <= a < width and 0 <= b < height]
        if max(around) - min(around) < 100:
            return rows[y][x]
        points = [pixel(x + right, y + down) for right in third for down in third]
        seen = sum(alpha for *_, alpha in points)
        return (*(round(sum(point[part] * point[3] for point in points) / seen) for part in range(3)), round(seen / 9)) if seen else rows[y][x]
    return soft


def write_sprite(folder, name, width, height, pixel):
    """A picture of a stage, 64 pixels a unit, and the sprite that stands on the ground with it."""
    write(folder / f'{name}Picture.png', width, height, smooth(width, height, pixel))
    sprite = {'$type': 'Sprite', 'texture': f'GamePlay/Map/Art/{name}Picture', 'pixelsPerUnit': 64, 'pivot': [0.5, 0]}
    (folder / f'{name}.json').write_text(json.dumps(sprite) + '\n')
