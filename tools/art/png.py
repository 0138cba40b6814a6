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


def write_sprite(folder, name, width, height, pixel):
    """A picture of a stage, 64 pixels a unit, and the sprite that stands on the ground with it."""
    write(folder / f'{name}Picture.png', width, height, pixel)
    sprite = {'$type': 'Sprite', 'texture': f'GamePlay/Map/Art/{name}Picture', 'pixelsPerUnit': 64, 'pivot': [0.5, 0]}
    (folder / f'{name}.json').write_text(json.dumps(sprite) + '\n')
