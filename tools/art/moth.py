#!/usr/bin/python3
"""Draws the parts of the moth, as its skeleton puts them together: content/Actor/Skelda/Moth/PartsPicture.png. It looks to
the left."""

import math

from parts import write_picture
from shapes import NOTHING, OUTLINE, over, shape

WIDTH, HEIGHT = 192, 96
FUR, DUSK, PALE, SPOT, EYE = (120, 112, 108), (78, 84, 98), (168, 166, 158), (186, 146, 230), (214, 236, 210)


def body(x, y):
    """Furry, with feelers; 84 wide and 64 high."""
    fur = 15 + 2 * math.sin(math.atan2(y - 38, x - 34) * 13) - math.hypot((x - 34) / 1.25, y - 38)
    tail = 11 - math.hypot((x - 58) / 1.9, y - 42)
    eye = shape(5.5 - math.hypot(x - 22, y - 34), OUTLINE if math.hypot(x - 20, y - 34) < 2.6 else EYE, 1.2)
    feelers = max(2 - abs(x - 20 + (26 - y) * 0.5) if 4 < y < 26 else 0, 2 - abs(x - 30 + (26 - y) * 0.3) if 2 < y < 26 else 0)
    return over(eye, shape(max(fur, tail), FUR if int(x / 9) % 2 or x < 40 else DUSK, 2), shape(feelers, DUSK, 0))


def wing(x, y):
    """It hangs on its lower left corner; 100 wide and 90 high."""
    x, y = x - 6, 84 - y
    far, angle = math.hypot(x, y), math.atan2(y, x)
    if not 0.05 < angle < 1.5:
        return NOTHING
    edge = (58 + 26 * math.sin(angle * 2.1) + 3 * math.sin(angle * 24)) * min(1, angle * 5, (1.5 - angle) * 7)
    spot = math.hypot(x - 42, y - 38)
    return shape(edge - far, SPOT if spot < 7 else OUTLINE if spot < 10 else PALE if int(far / 13) % 2 else DUSK, 2.5)


PARTS = ((body, 0, 0, 84, 64), (wing, 88, 0, 100, 90))


if __name__ == '__main__':
    write_picture('Moth', WIDTH, HEIGHT, PARTS)
