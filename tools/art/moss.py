#!/usr/bin/python3
"""Draws the light over the ground of the fens: content/GamePlay/Map/Art/MossPicture.png. The left half repeats, the right
one ends to the right."""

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


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/GamePlay/Map/Art'
    png.write(folder / 'MossPicture.png', SIZE, SIZE, pixel)


if __name__ == '__main__':
    main()
