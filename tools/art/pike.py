#!/usr/bin/python3
"""Draws the parts of the pike and its atlas, as its skeleton puts them together: content/Actor/Skelda/Pike/. It looks to the
left."""

import math

import parts
from shapes import NOTHING, OUTLINE, over, shape

WIDTH, HEIGHT = 256, 72
BACK, SIDE, BELLY, FIN, EYE, TOOTH = (58, 100, 90), (104, 152, 118), (190, 208, 166), (122, 84, 76), (214, 168, 255), (226, 232, 210)


def skin(x, y, middle, half):
    """Dark above, pale below, with spots."""
    if y > middle + half * 0.35:
        return BELLY
    spot = math.hypot((x % 17) - 8, ((y + (x // 17 % 2) * 6) % 13) - 6) < 2.6
    return BELLY if spot and y > middle - half * 0.5 else BACK if y < middle - half * 0.25 else SIDE


def head(x, y):
    """Long jaws, 88 wide and 48 high."""
    upper = min(16 - abs(y - 22) - max(0, 46 - x) * 0.24, x - 3, 27 - y + max(0, x - 40) * 0.5)
    lower = min(15 - abs(y - 26) - max(0, 46 - x) * 0.22, x - 7, y - 29 + max(0, x - 40) * 0.6)
    teeth = min(2.2 - abs((x % 7) - 3.5), 4 - abs(y - 28)) if 8 < x < 38 else 0
    eye = shape(5.2 - math.hypot(x - 47, y - 15), OUTLINE if math.hypot(x - 46, y - 15) < 2 else EYE, 1.2)
    return over(eye, shape(max(upper, lower), skin(x, y, 24, 15), 2), shape(teeth, TOOTH, 0))


def trunk(x, y):
    """80 wide and 56 high, with a fin below."""
    flank = min(17 - abs(y - 26) - max(0, x - 50) * 0.12, x + 4, 84 - x)
    fin = min(10 - abs(x - 34 - (y - 40) * 0.6), 54 - y, y - 36)
    return over(shape(flank, skin(x, y, 26, 17), 2), shape(fin, FIN, 1.5))


def tail(x, y):
    """72 wide and 56 high."""
    root = min(13 - abs(y - 28) - x * 0.16, x + 4, 44 - x)
    fork = min(6 + (x - 34) * 0.62 - abs(y - 28), abs(y - 28) + 66 - x - 8, x - 30)
    back = min(12 - abs(x - 18 - (18 - y) * 0.5), y - 4, 22 - y)
    return over(shape(fork, FIN if int((x + abs(y - 28)) / 4) % 2 else BACK, 2), shape(root, skin(x, y, 28, 12), 2), shape(back, FIN, 2))


PARTS = {'head': (head, 0, 0, 88, 48), 'trunk': (trunk, 92, 0, 80, 56), 'tail': (tail, 176, 0, 72, 56)}


if __name__ == '__main__':
    parts.write('Pike', WIDTH, HEIGHT, PARTS)
