#!/usr/bin/python3
"""Draws the ferrywoman, content/Plot/Art/FerrywomanPicture.png, her in her boat, FerryPicture.png, and the stranger, who comes
along on the way home, StrangerPicture.png."""

from pathlib import Path

import png

WIDTH, HEIGHT = 520, 330
HULL, RIM, INSIDE = (26, 38, 46), (52, 74, 78), (14, 22, 28)
BLUE, FOLD, SKIN, STRAW, BAND, HAIR = (46, 74, 118), (32, 54, 92), (214, 188, 164), (180, 162, 110), (194, 100, 76), (48, 40, 58)
FACE = 196, 204, 178
COAT, COLLAR, FELT, BRASS = (84, 90, 98), (58, 64, 74), (22, 26, 36), (150, 132, 92)
POLE, GLASS, FLAME = (70, 62, 56), (255, 190, 96), (255, 244, 200)
NOTHING = 0, 0, 0, 0


def glow(x, y):
    """The lamp at the bow, and the light around it."""
    distance = ((x - 92) ** 2 + (y - 150) ** 2) ** 0.5
    if distance < 7:
        return (*FLAME, 255)
    if distance < 14:
        return (*GLASS, 255)
    if 84 <= x < 100 and 132 <= y < 138 or abs(x - 92) < 2 and 164 <= y < 236:
        return (*POLE, 255)
    light = max(0, 1 - distance / 78)
    return (*GLASS, round(110 * light * light)) if light else NOTHING


def hull(x, y):
    """Curved up at both ends."""
    along = (x - 260) / 235
    if abs(along) > 1:
        return NOTHING
    rim, keel = 244 - 34 * along ** 4, 296 - 60 * along ** 4
    if not rim <= y < keel:
        return NOTHING
    return (*(RIM if y < rim + 7 else INSIDE if y < rim + 10 else HULL), 255)


def woman(x, y):
    """Stands and leans on her pole, in the hat and coat that she also fights in."""
    if abs(x - 326) < 37 and abs(y - 77 - ((x - 326) / 20) ** 2) < 4:
        return (*STRAW, 255)
    if 54 <= y < 77 and abs(x - 327) < 8 + (y - 54) * 0.7:
        return (*(BAND if y >= 68 else STRAW), 255)
    if (x - 319) ** 2 + ((y - 92) * 1.6) ** 2 < 9 and x < 319:
        return (*HAIR, 255)  # an eye
    if 326 <= x < 343 and 78 <= y < 116:
        return (*HAIR, 255)
    if (x - 324) ** 2 + (y - 92) ** 2 < 15 ** 2:
        return (*SKIN, 255)
    side = (x - 318 - (244 - y) * 0.06) / (16 + max(0, y - 96) * 0.21)
    if 104 <= y < 250 and abs(side) < 1:
        return (*(BAND if 154 <= y < 161 else FOLD if side > 0.35 or abs(side + 0.25) < 0.08 else BLUE), 255)
    return NOTHING


def stranger(x, y):
    """Sits before the lamp in his tall hat, with the bell that has put out the others. The boat hides his feet."""
    if hull(x, y)[3]:
        return NOTHING
    if 100 <= y < 132 and abs(x - 191) < 14 or 130 <= y < 135 and abs(x - 189) < 25:
        return (*(BRASS if 124 <= y < 129 else FELT), 255)
    if ((x - 183) / 12) ** 2 + ((y - 147) / 15) ** 2 < 1:
        return (*FACE, 255)
    if 142 <= y < 172 and abs(x - 196) < 10 + (y - 142) * 0.3:
        return (*COLLAR, 255)
    if 166 <= y < 256 and abs(x - 194 + (y - 166) * 0.12) < 18 + (y - 166) * 0.3:
        return (*(COLLAR if x > 204 else COAT), 255)
    if 108 <= y < 124 and abs(x - 236) < 5 + (y - 108) * 0.5:
        return (*BRASS, 255)
    return (*POLE, 255) if 124 <= y < 256 and abs(x - 236) < 2 else NOTHING


def pole(x, y):
    return (*POLE, 255) if abs(x - 376 - (y - 150) * 0.22) < 2.6 else NOTHING


def arm(x, y):
    return (*FOLD, 255) if 330 <= x < 378 and abs(y - 150 + (x - 354) * 0.2) < 6 else NOTHING


def picture(*parts, left=0):
    """Colour and alpha of what lies foremost, from the upper left."""
    def pixel(x, y):
        return next((colour for colour in (part(x + left, y) for part in parts) if colour[3]), NOTHING)
    return pixel


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/Plot/Art'
    png.write(folder / 'FerryPicture.png', WIDTH, HEIGHT, picture(hull, arm, woman, pole, glow))
    png.write(folder / 'StrangerPicture.png', WIDTH, HEIGHT, stranger)
    png.write(folder / 'FerrywomanPicture.png', 180, 250, picture(arm, woman, pole, left=240))


main()
