#!/usr/bin/python3
"""Draws the lantern of the first stage: content/GamePlay/Map/Art/LanternPicture.png."""

from pathlib import Path

import png

WIDTH, HEIGHT = 112, 344
IRON, GLASS, FLAME = (44, 40, 54), (255, 190, 96), (255, 244, 200)
WOOD, SHADE = (70, 52, 58), (52, 40, 50)
NOTHING = 0, 0, 0, 0


def post(x, y):
    """Stands on the left, with an arm and a strut."""
    if 10 <= x < 22:
        return (*(WOOD if x < 17 else SHADE), 255)
    if 8 <= y < 16 and 22 <= x < 96:
        return (*(WOOD if y < 12 else SHADE), 255)
    return (*SHADE, 255) if 16 <= y < 52 and abs(x + y - 68) < 5 and x >= 22 else NOTHING


def lantern(x, y):
    """Hangs around x = 0, from y = 0 down."""
    side = abs(x - 0.5)
    if y < 10:  # the chain
        return (*IRON, 255) if side < (3 if y % 8 < 5 else 1.5) else NOTHING
    if y < 22:  # the roof
        return (*IRON, 255) if side < 4 + (y - 10) * 1.5 else NOTHING
    if y < 70:
        if side > 16:
            return NOTHING
        if side > 13 or 4 < side < 6 or y > 66:  # the frame
            return (*IRON, 255)
        flame = (side / 5) ** 2 + ((y - 50) / 11) ** 2
        return (*(FLAME if flame < 1 else GLASS), 255)
    return (*IRON, 255) if side < 19 - (y - 70) * 0.9 and y < 78 else NOTHING


def pixel(x, y):
    """Colour and alpha, from the upper left."""
    hanging = lantern(x - 84, y - 16) if y >= 16 else NOTHING
    return hanging if hanging[3] else post(x, y)


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/GamePlay/Map/Art'
    png.write(folder / 'LanternPicture.png', WIDTH, HEIGHT, pixel)


main()
