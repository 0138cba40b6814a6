#!/usr/bin/python3
"""Draws the marks on the map of a world: content/UI/Art/MapPicture.png, and their atlas."""

import json
from pathlib import Path

import hud
import png

CELL = 64
WARM, PALE, CLEAR, USED = (255, 189, 107), (184, 140, 242), (140, 222, 240), (104, 122, 126)
MARKS = {  # by the names that the map asks for; without colour where nothing is left
    'ImgMapIcon3': (hud.cross, PALE), 'ImgMapIcon4': (hud.slash, PALE), 'ImgMapIcon4_Null': (hud.slash, USED),
    'ImgMapIcon5': (hud.gem, WARM), 'ImgMapIcon6': (hud.flame, WARM), 'ImgMapIcon6_Null': (hud.flame, USED),
    'ImgMapDoor': (hud.door, WARM), 'ImgMapSpring': (hud.wave, CLEAR),
}


def pixel(x, y):
    """Colour and alpha, from the upper left."""
    shape, color = list(MARKS.values())[x // CELL]
    scale = hud.CELL / CELL
    distance = shape((x % CELL - CELL / 2 + 0.5) * scale, (y - CELL / 2 + 0.5) * scale) / scale
    return (*color, round(255 * min(max(0.5 - distance, 0), 1)))


def main():
    content = Path(__file__).resolve().parents[2] / 'content'
    png.write(content / 'UI/Art/MapPicture.png', CELL * len(MARKS), CELL, pixel)
    sprites = [f'  "{name}": ' + json.dumps({'texture': 'UI/Art/MapPicture', 'rect': [place * CELL, 0, CELL, CELL]})
               for place, name in enumerate(MARKS)]
    atlas = content / 'UI/Atlas/Fight/Fight.json'
    atlas.parent.mkdir(parents=True, exist_ok=True)
    atlas.write_text('{"$type": "SpriteAtlas", "sprites": {\n' + ',\n'.join(sprites) + '\n}}\n')


if __name__ == '__main__':
    main()
