#!/usr/bin/python3
"""Draws the parts of the stumper, as its skeleton puts them together: content/Actor/Skelda/Stumper/PartsPicture.png.
It looks to the left."""

import math

from parts import write_picture
from shapes import NOTHING, OUTLINE, shape

SIZE = 256
MOSS, LIGHT, BARK, BONE = (38, 84, 64), (76, 134, 88), (30, 44, 46), (198, 210, 186)
EYE, PUPIL, MAW, TOOTH = (214, 236, 210), (10, 24, 30), (14, 18, 30), (206, 214, 196)


def body(x, y):
    """A mossy boulder with a fringe on top; 150 wide and 124 high."""
    x, y = x - 75, y - 70
    angle = math.atan2(y, x)
    fringe = 7 * abs(math.sin(angle * 9)) if y < 0 else 0
    inside = 48 + fringe * max(0, -math.sin(angle)) - math.hypot(x / 1.42, y)
    lit = math.hypot((x + 18) / 1.5, y + 14) < 24 + 3 * math.sin(math.atan2(y + 14, x + 18) * 7)
    spotted = math.hypot((x - 30) / 1.3, y - 16) < 9 or math.hypot(x - 44, y + 8) < 5
    return shape(inside, LIGHT if lit or spotted else MOSS)


def horn(x, y):
    """Bends to the left; 34 wide and 58 high, its foot is below."""
    height = (56 - y) / 54
    if not 0 <= height <= 1:
        return NOTHING
    middle, half = 22 - 16 * height ** 2, 11 * (1 - height) ** 0.8
    return shape(half - abs(x - middle) + 1, BONE if int(height * 9) % 3 else (160, 176, 156), 2.5)


def foot(x, y):
    """40 wide and 28 high."""
    return shape(13 - math.hypot((x - 20) / 1.4, max(0, y - 13) * 0.4 + min(0, y - 13)) if y < 26 else 0, BARK, 3)


def eye(x, y):
    """28 wide and high."""
    x, y = x - 14, y - 14
    return shape(12 - math.hypot(x, y), PUPIL if math.hypot(x + 4, y - 1) < 4.5 else EYE, 2)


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
