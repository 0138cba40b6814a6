#!/usr/bin/python3
"""Draws the ground of the fens into content/GamePlay/Map/Art: MossPicture.png, the light over it, whose left half repeats and
whose right one ends to the right; TurfPicture.png, its edge, which repeats; PlatformPicture.png, what floats over it; and
SedgePicture.png, grass that one wades through."""

import math
import random
from pathlib import Path

import png

SIZE = 64
TEAL = 70, 150, 130


def pixel(x, y):
    """Colour and alpha, from the upper left. The ground is at 5/6 of the height."""
    height = 1 - y / SIZE
    strength = max(0, 1 - abs(height - 1 / 6) / (1 / 6 if height < 1 / 6 else 5 / 6)) ** 2
    fade = 1 if x < SIZE / 2 else 2 - 2 * x / SIZE
    return (*TEAL, int(150 * strength * fade))


TURF = 256, 32  # the ground is in the middle
GRASS, SOIL = ((74, 122, 92), (52, 96, 88), (96, 138, 100)), (38, 74, 70)
EDGE = 132, 184, 132  # where one stands


def turf():
    """Blades of grass on a line of moss that hangs unevenly over the earth."""
    dice = random.Random(7)
    width, height = TURF
    picture = {}
    for x in range(width):
        depth = 4 + 2 * math.sin(x * math.tau / 64) + dice.random() * 2
        for y in range(height // 2, height):
            below = y - height // 2
            if below < depth:
                picture[x, y] = (*(EDGE if below < 2 else GRASS[1] if below < 3 else SOIL), 255 if below < depth - 1 else 140)
    for _ in range(70):
        x, tall, lean, colour = dice.randrange(width), dice.randint(3, 12), dice.uniform(-0.4, 0.4), dice.choice(GRASS)
        for i in range(tall):
            picture[int(x + lean * i) % width, height // 2 - 1 - i] = (*colour, 255 - 12 * i)
    return lambda x, y: picture.get((x, y), (*SOIL, 0))


PLATFORM = 208, 48  # one stands a third below its top
EARTH, STONE = (58, 50, 84), (74, 66, 100)


def platform():
    """A piece of the fens that floats: turf on earth, round at its sides, with roots below."""
    dice = random.Random(5)
    width, height = PLATFORM
    top = height // 3
    stones = [(dice.uniform(20, width - 20), top + dice.uniform(9, 17), dice.uniform(3, 7)) for _ in range(6)]
    roots = {dice.randrange(24, width - 24): dice.randint(3, 7) for _ in range(9)}
    blades = {}
    for _ in range(64):
        x, tall, lean, colour = dice.randint(10, width - 11), dice.randint(3, 11), dice.uniform(-0.4, 0.4), dice.choice(GRASS)
        blades |= {(round(x + lean * i), top - 1 - i): (*colour, 255 - 12 * i) for i in range(tall)}

    def ground(x, y):
        side, below = abs(x + 0.5 - width / 2) / (width / 2 - 6), y - top
        deep = (24 + 2 * math.sin(x / 9) + roots.get(round(x), 0)) * max(0, 1 - side ** 5) ** 0.5
        if not 0 <= below < deep:
            return 0, 0, 0, 0
        hangs = 4 + 1.6 * math.sin(x / 7) + 1.2 * math.sin(x / 3.1)
        if below < hangs:
            return (*(EDGE if below < 2 else GRASS[1]), 255)
        is_stone = any(math.hypot((x - left) / size, (y - under) / size * 1.7) < 1 for left, under, size in stones)
        return (*(round(part * (1.05 - 0.5 * below / 24)) for part in (STONE if is_stone else EARTH)), 255)

    smooth = png.smooth(width, height, ground)
    return lambda x, y: blades.get((x, y)) or smooth(x, y)


SEDGE = 256, 88  # the ground is at the bottom, and nothing at the sides, where it bends


def sedge():
    dice = random.Random(3)
    width, height = SEDGE
    picture = {}
    for _ in range(110):
        root = dice.triangular(28, width - 28)
        tall = dice.uniform(0.35, 1) * (height - 6) * math.sin(math.pi * root / width) ** 0.5
        lean, thick, colour = dice.uniform(-14, 14), dice.uniform(1.2, 2.6), dice.choice(GRASS)
        shade = dice.uniform(0.7, 1.1)
        for y in range(int(tall)):
            part = y / tall
            middle, half = root + lean * part * part, thick * (1 - part ** 2) / 2 + 0.3
            for x in range(int(middle - half), int(middle + half) + 2):
                cover = min(1, max(0, half + 0.5 - abs(x - middle)))
                if cover > 0.2:
                    paint = tuple(int(c * shade * (0.6 + 0.4 * part)) for c in colour)
                    picture[x, height - 1 - y] = (*paint, max(int(255 * cover), picture.get((x, height - 1 - y), (0,) * 4)[3]))
    return lambda x, y: picture.get((x, y), (*SOIL, 0))


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/GamePlay/Map/Art'
    png.write(folder / 'TurfPicture.png', *TURF, turf())
    png.write(folder / 'PlatformPicture.png', *PLATFORM, platform())
    png.write(folder / 'SedgePicture.png', *SEDGE, sedge())
    png.write(folder / 'MossPicture.png', SIZE, SIZE, pixel)


if __name__ == '__main__':
    main()
