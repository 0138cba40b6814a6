#!/usr/bin/python3
"""Draws the parts of the stumper, as its skeleton puts them together: content/Actor/Skelda/Stumper/PartsPicture.png.
It looks to the left."""

import math

from parts import write_picture
from shapes import OUTLINE, oval, over, shape, taper

SIZE = 256
BARK, DARK, LIGHT, MOSS, FERN = (106, 94, 86), (66, 60, 66), (140, 126, 108), (78, 128, 88), (116, 160, 104)
WOOD, RING, BONE, ROOT = (190, 182, 150), (152, 142, 118), (204, 212, 188), (78, 70, 72)
EYE, PUPIL, MAW, TOOTH = (214, 236, 210), (10, 24, 30), (14, 18, 30), (206, 214, 196)


def body(x, y):
    """What is left of a tree: rings on top, bark with moss that runs down, and the beginning of roots; 150 wide and 124 high."""
    x -= 75
    groove = abs(math.sin((x + 4 * math.sin(y / 15)) / 7.4)) < 0.2
    side = min(57 + 5 * max(0, (y - 84) / 34) ** 2 + 1.6 * math.sin(y / 8) - abs(x), y - 22, 121 - 8 * abs(math.sin(x / 13)) - y)
    runs = 44 + 13 * abs(math.sin(x / 9 + 1)) + 8 * math.sin(x / 21)
    moss = y < runs and x < 22 or math.hypot((x - 34) / 1.2, y - 92) < 13 + 2 * math.sin(x / 3)
    bark = shape(side, (FERN if y < runs - 12 and math.sin(x / 5) > 0.3 else MOSS) if moss else DARK if groove or x > 34 else LIGHT if x < -38 else BARK)
    rings = math.hypot(x / 55, (y - 23) / 15)
    crack = abs(x - 14 - (y - 23) * 0.9) < 1.4 and rings > 0.25
    return over(shape(oval(x, y, 0, 23, 57, 17), RING if crack or int(rings * 5.4) % 2 else WOOD), bark)


def horn(x, y):
    """A branch that broke off and bends to the left; 34 wide and 58 high, its foot is below."""
    height = (56 - y) / 54
    middle, half = 22 - 16 * height ** 2, 11 * max(0, 1 - height) ** 0.75
    inside = min(half - abs(x - middle) + 1, 57 - y) if height <= 1 else 0
    return shape(inside, BONE if height > 0.16 + 0.04 * math.sin(x) else BARK if abs(math.sin(y / 4)) > 0.3 else DARK, 2.5)


def foot(x, y):
    """A root with toes, 40 wide and 28 high."""
    return shape(min(max(taper(x - 21, y - 1, 20, 36, 26), 8 - math.hypot(x - 10, y - 19)), 26 - y), ROOT if x > 10 and abs(x % 9 - 4) > 1 else DARK, 2.6)


def eye(x, y):
    """Below a heavy lid; 28 wide and high."""
    x, y = x - 14, y - 14
    lid = -4 - 0.34 * x - y
    return shape(12 - math.hypot(x, y), OUTLINE if abs(lid) < 1.2 else DARK if lid > 0 else PUPIL if math.hypot(x + 4, y - 2) < 4.3 else EYE, 2)


def shut(x, y):
    """44 wide and 14 high."""
    return shape(3 - abs(y - 7 - 2 * math.sin(x / 9)) if 3 < x < 41 else 0, OUTLINE)


def maw(x, y):
    """52 wide and 40 high."""
    inside = 18 - math.hypot((x - 26) / 1.35, y - 20)
    tooth = (y < 11 + 8 * abs(math.sin(x / 5.2))) or y > 33 - 6 * abs(math.sin(x / 6.4 + 1))
    return shape(inside, TOOTH if tooth else MAW, 2.5)


# From the upper left; the skeleton's atlas counts from below.
PARTS = ((body, 0, 0, 150, 124), (horn, 152, 0, 34, 58), (foot, 188, 0, 40, 28), (eye, 188, 30, 28, 28),
         (shut, 152, 60, 44, 14), (maw, 152, 76, 52, 40))


write_picture('Stumper', SIZE, SIZE // 2, PARTS)
