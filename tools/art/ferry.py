#!/usr/bin/python3
"""Draws the ferrywoman's boat, content/Plot/Art/FerryPicture.png. Whoever sits in it is drawn by figures.py and lamplighter.py."""

import math
from pathlib import Path

import png
from shapes import box, light, oval, over, shape, tones

WIDTH, HEIGHT = 520, 330
HULL, RIM, PLANK, IRON, GLASS, FLAME = (44, 62, 70), (92, 116, 112), (30, 44, 54), (66, 58, 62), (236, 150, 62), (255, 214, 112)


def hull(x, y):
    """Curved up at both ends, of planks."""
    along = (x - 260) / 238
    if abs(along) >= 1:
        return shape(0, HULL)
    rim, keel = 242 - 36 * along ** 4, 300 - 62 * along ** 4
    plank = 1 - abs((y - rim) % 17 - 14)
    return shape(min(y - rim, keel - y, (1 - abs(along)) * 120), tones(HULL, (plank, PLANK), (rim + 10 - y, RIM)))


def lamp(x, y):
    """On its pole at the bow, and the light around it."""
    x -= 92
    ends = shape(max(box(x, y, -13, 128, 13, 136, 3), box(x, y, -12, 164, 12, 171, 2), 2.4 - abs(math.hypot(x, y - 126) - 5)), IRON, 2)
    glass = over(shape(oval(x, y, 0, 152, 4, 8), (255, 246, 208), 0), shape(box(x, y, -11, 133, 11, 167, 4), tones(GLASS, (oval(x, y, 0, 150, 8, 12), FLAME)), 2.5))
    pole = shape(min(5 - abs(x), y - 168, 250 - y), IRON, 2)
    return over(ends, glass, pole, light(math.hypot(x, y - 150), 78, GLASS, 120))


def main():
    path = Path(__file__).resolve().parents[2] / 'content/Plot/Art/FerryPicture.png'
    png.write(path, WIDTH, HEIGHT, lambda x, y: over(hull(x + 0.5, y + 0.5), lamp(x + 0.5, y + 0.5)))


if __name__ == '__main__':
    main()
