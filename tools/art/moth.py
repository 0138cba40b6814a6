#!/usr/bin/python3
"""Draws the moth and puts it on its bones: content/Actor/Skelda/Moth/. It looks to the left."""

import math

import bones
from bones import move, turn
from shapes import NOTHING, OUTLINE, over, shape, tones

FUR, DUSK, PALE, SPOT, EYE = (120, 112, 108), (78, 84, 98), (168, 166, 158), (186, 146, 230), (214, 236, 210)


def body(x, y):
    """Furry, with feelers; 84 wide and 64 high."""
    fur = 15 + 2 * math.sin(math.atan2(y - 38, x - 34) * 13) - math.hypot((x - 34) / 1.25, y - 38)
    tail = 11 - math.hypot((x - 58) / 1.9, y - 42)
    eye = shape(5.5 - math.hypot(x - 22, y - 34), OUTLINE if math.hypot(x - 20, y - 34) < 2.6 else EYE, 1.2)
    feelers = max(2.6 - abs(x - 20 + (26 - y) * 0.5) if 4 < y < 26 else 0, 2.6 - abs(x - 30 + (26 - y) * 0.3) if 2 < y < 26 else 0)
    return over(eye, shape(max(fur, tail), FUR if int(x / 9) % 2 or x < 40 else DUSK), shape(feelers, PALE, 1))


def wing(x, y):
    """It hangs on its lower left corner; 100 wide and 90 high."""
    x, y = x - 6, 84 - y
    far, angle = math.hypot(x, y), math.atan2(y, x)
    if not 0.05 < angle < 1.5:
        return NOTHING
    edge = (58 + 26 * math.sin(angle * 2.1) + 3 * math.sin(angle * 24)) * min(1, angle * 5, (1.5 - angle) * 7)
    spot = math.hypot(x - 42, y - 38)
    inside = min(edge - far, far * math.sin(angle - 0.05), far * math.sin(1.5 - angle))
    return shape(inside, tones(PALE if int(far / 13) % 2 else DUSK, (10 - spot, OUTLINE), (7 - spot, SPOT)))


BONES = [('root', '', 0, 0), ('body', 'root', 0, 0.55), ('wingBack', 'body', 0.02, 0.08, 34), ('wingFront', 'body', 0.06, 0.02, 8)]
SLOTS = [('wingBack', 'wingBack', {'wing': (0.44, 0.39)}), ('body', 'body', {'body': (0, 0)}), ('wingFront', 'wingFront', {'wing': (0.44, 0.39)})]


def beat(*keys):
    """Both wings at times, from 1 (up) to 0 (down): they turn, and are seen more from the side below."""
    return {wing: {**turn(*((time, (up - 1) * far) for time, up in keys)), **move('scaleY', *((time, 0.62 + 0.38 * up) for time, up in keys))}
            for wing, far in (('wingFront', 78), ('wingBack', 64))}


MOTIONS = {
    'stand': (0.24, {'body': move('y', (0, 0), (0.12, 0.06), (0.24, 0)), **beat((0, 1), (0.12, 0), (0.24, 1))}),
    'swoop': (1, {'body': turn((0, 0), (0.35, -30), (0.5, 26), (0.8, 20), (1, 0)),
                  **beat((0, 1), (0.1, 0.1), (0.2, 1), (0.3, 0.3), (0.42, 1.1), (0.52, 0.5), (0.8, 0.6), (1, 1))}),
    'hurt': (0.2, {'body': turn((0, -30), (0.2, 0)), **beat((0, 0), (0.2, 1))}),
    'dead': (0.6, {'body': {**turn((0, 0), (0.3, 160)), **move('y', (0, 0), (0.4, -0.4))}, **beat((0, 1), (0.3, 0.4))}),
}


if __name__ == '__main__':
    bones.write('Moth', {'body': body, 'wing': wing}, {'body': (84, 64), 'wing': (100, 90)}, BONES, SLOTS, MOTIONS)
