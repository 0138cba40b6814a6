"""Draws the parts of skeletons side by side, and says where each of them lies."""

import json
from pathlib import Path

import png

NOTHING = 0, 0, 0, 0


def write_picture(name, width, height, parts, picture='PartsPicture'):
    """Of a skeleton below content/Actor/Skelda, whose folder it gives. A part is (draw, left, top, width, height)."""
    def pixel(x, y):
        for draw, left, top, wide, high in parts:
            if left <= x < left + wide and top <= y < top + high:
                return draw(x - left + 0.5, y - top + 0.5)
        return NOTHING

    folder = Path(__file__).resolve().parents[2] / 'content/Actor/Skelda' / name
    folder.mkdir(parents=True, exist_ok=True)
    png.write(folder / f'{picture}.png', width, height, pixel)
    return folder


def write(name, width, height, parts):
    """The atlas and material as well; parts by their names."""
    folder = write_picture(name, width, height, parts.values())
    regions = {part: {'rect': [left, height - top - high, wide, high]} for part, (_, left, top, wide, high) in parts.items()}
    (folder / 'Atlas.json').write_text(json.dumps({'$type': 'SkeletonAtlas', 'materials': [f'Actor/Skelda/{name}/Parts'], 'regions': regions}) + '\n')
    (folder / 'Parts.material.json').write_text(
        json.dumps({'shader': 'Shader/Actor', 'properties': {'_MainTex': f'Actor/Skelda/{name}/PartsPicture'}}) + '\n')
    return folder
