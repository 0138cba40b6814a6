#!/usr/bin/python3
"""Draws the keeper of the stairwell, and puts him on his bones: content/Actor/Skelda/Keeper/. He is a gate that has learned to
walk. He looks to the left; a unit has 100 pixels."""

import math

import parts
from bones import motion, move, rows, turn
from shapes import NOTHING, box, over, shape

SIZE = 512
STONE, SHADE, JOINT, MOSS, DEEP, IRON, RUST, EYE = (
    (104, 122, 128), (72, 88, 98), (40, 54, 64), (70, 122, 84), (16, 14, 32), (136, 146, 152), (112, 84, 70), (206, 190, 255))


def arch(x, y, half, top):
    """How far inside a gate that is so wide; x = 0 is its middle, and its foot is at 224."""
    return min(half - abs(x), 224 - y) if y > top + half else half - math.hypot(x, y - top - half)


def body(x, y):
    """An arch of stones with moss on top; 220 wide and 226 high."""
    x -= 110
    outside, opening = arch(x, y, 106, 4), arch(x + 10, y, 58, 62)
    if opening > 3:
        return NOTHING
    ring = math.atan2(y - 110, x) * 5.2 if y < 110 else y / 27
    joint = abs(ring - round(ring)) < 0.05
    mossy = y < 34 + 9 * abs(math.sin(x / 9)) and outside < 40
    return shape(outside, MOSS if mossy else JOINT if joint else SHADE if x > 62 or opening > -7 else STONE, 5)


def hollow(x, y):
    """What is behind the grate; 124 wide and 168 high."""
    return shape(arch(x - 62, y + 56, 61, 60), DEEP)


def grate(x, y):
    """112 wide and 160 high, with points below."""
    x -= 56
    bar = 5 - abs((x + 60) % 24 - 12)
    point = 160 - y - 1.4 * abs((x + 60) % 24 - 12)
    cross = 4 - abs((y + 10) % 44 - 22)
    inside = min(max(min(bar, point), min(cross, 142 - y)), arch(x, y + 62, 57, 62) + 2)
    return shape(inside, RUST if (int(y) // 9 + int(x) // 7) % 9 == 0 else IRON, 1.5)


def eye(x, y):
    """40 wide and high: a lamp that has gone out, and looks."""
    distance = math.hypot(x - 20, y - 20)
    return over(shape(11 - distance, EYE if distance < 7 else (130, 104, 214), 0), shape(17 - distance, IRON, 3))


def foot(x, y):
    """84 wide and 52 high."""
    return shape(min(box(x, y, 2, 4, 82, 74, 26), 50 - y), SHADE if y > 30 else STONE, 4)


def fist(x, y):
    """84 wide and high: a boulder with an iron ring."""
    ring = 5 - abs(math.hypot(x - 42, y - 44) - 17)
    stone = 39 - max(abs(x - 42), abs(y - 42), (abs(x - 42) + abs(y - 42)) * 0.74)
    return over(shape(ring, IRON, 1), shape(stone, MOSS if y < 16 + 5 * abs(math.sin(x / 7)) else SHADE if x > 56 or y > 62 else STONE, 4))


PARTS = {'body': (body, 0, 0, 220, 226), 'grate': (grate, 222, 0, 112, 160), 'eye': (eye, 336, 0, 40, 40), 'foot': (foot, 336, 42, 84, 52),
         'fist': (fist, 422, 0, 84, 84),
         'hollow': (hollow, 336, 86, 124, 168)}

BONES = [('root', None, 0, 0), ('footBack', 'root', 0.6, 0.26), ('footFront', 'root', -0.5, 0.24), ('body', 'root', 0, 0.34),
         ('hollow', 'body', -0.1, 0.57), ('grate', 'body', -0.1, 0.58), ('eyeBack', 'body', 0.16, 1.67), ('eyeFront', 'body', -0.36, 1.67),
         ('fistBack', 'body', 1.1, 0.8), ('fistFront', 'body', -1.2, 0.7)]
SLOTS = [('fistBack', 'fist'), ('footBack', 'foot'), ('hollow', 'hollow'), ('grate', 'grate'), ('body', 'body'), ('eyeBack', 'eye'), ('eyeFront', 'eye'),
         ('footFront', 'foot'), ('fistFront', 'fist')]


def blows(duration, *times):
    """Both fists go up and come down on the floor, once or several times."""
    front, back, lean = [(0, 0)], [(0, 0)], [(0, 0)]
    for time in times:
        front += [(time - 0.28, 1.7), (time - 0.08, 1.75), (time, -0.72), (time + 0.14, -0.72)]
        back += [(time - 0.28, 1.5), (time - 0.08, 1.55), (time, -0.8), (time + 0.14, -0.8)]
        lean += [(time - 0.1, -12), (time, 11), (time + 0.14, 9)]
    end = [(times[-1] + 0.7, -0.7), (duration, 0)]
    return duration, {'fistFront': move('y', *front, *end), 'fistBack': move('y', *back, *end),
                      'body': turn(*lean, (times[-1] + 0.7, 7), (duration, 0)), 'grate': move('y', (0, 0), (times[0] - 0.1, 0.5), (times[0], 0))}


STEP = {'footFront': move('y', (0, 0), (0.2, 0.16), (0.4, 0), (0.8, 0)), 'footBack': move('y', (0, 0), (0.4, 0), (0.6, 0.16), (0.8, 0))}
MOTIONS = {
    'sleep': (2.4, {'body': move('y', (0, -0.16), (1.2, -0.12), (2.4, -0.16)), 'fistFront': move('y', (0, -0.4)), 'fistBack': move('y', (0, -0.5)),
                    'eyeFront': move('scaleY', (0, 0.1)), 'eyeBack': move('scaleY', (0, 0.1))}),
    'stand': (2, {'body': move('y', (0, 0), (1, 0.04), (2, 0)), 'fistFront': move('y', (0, 0), (1.1, -0.07), (2, 0)),
                  'fistBack': move('y', (0, 0), (0.9, -0.06), (2, 0)), 'eyeFront': move('scaleY', (1.4, 1), (1.48, 0.1), (1.56, 1)),
                  'eyeBack': move('scaleY', (1.4, 1), (1.48, 0.1), (1.56, 1))}),
    'run': (0.8, {**STEP, 'body': {**turn((0, -3), (0.4, 3), (0.8, -3)), **move('y', (0, 0), (0.2, 0.06), (0.4, 0), (0.6, 0.06), (0.8, 0))},
                  'fistFront': move('x', (0, 0.12), (0.4, -0.12), (0.8, 0.12)), 'fistBack': move('x', (0, -0.12), (0.4, 0.12), (0.8, -0.12))}),
    'wake': (1.6, {'body': {**move('y', (0, -0.16), (0.5, -0.16), (0.8, 0.1), (1.1, 0)), **turn((0.5, 0), (0.8, -8), (1.4, -8), (1.6, 0))},
                   'fistFront': move('y', (0, -0.4), (0.8, 0.5), (1.4, 0.4), (1.6, 0)), 'fistBack': move('y', (0, -0.5), (0.8, 0.5), (1.4, 0.4), (1.6, 0)),
                   'eyeFront': move('scaleY', (0, 0.1), (0.3, 0.1), (0.45, 1.2), (0.7, 1)), 'eyeBack': move('scaleY', (0, 0.1), (0.3, 0.1), (0.45, 1.2), (0.7, 1)),
                   'grate': move('y', (0.7, 0), (0.85, 0.5), (1.35, 0.5), (1.45, 0))}),
    'slam': blows(2.2, 1),
    'drum': blows(3.8, 1, 1.9, 2.8),
    'charge': (1.8, {'body': {**turn((0, 0), (0.4, 14), (0.65, 16), (0.75, -12), (1.2, -10), (1.5, 0)), **move('x', (0, 0), (0.6, 0.3), (0.75, -0.2), (1.4, 0))},
                     'grate': move('y', (0, 0), (0.3, 0.5), (1.15, 0.5), (1.25, 0)),
                     'fistFront': move('x', (0, 0), (0.6, 0.4), (0.75, -0.3), (1.4, 0)), 'fistBack': move('x', (0, 0), (0.6, 0.3), (0.75, -0.4), (1.4, 0)),
                     'footFront': move('y', (0.65, 0), (0.75, 0.2), (0.85, 0), (0.95, 0.2), (1.05, 0)),
                     'footBack': move('y', (0.65, 0.2), (0.75, 0), (0.85, 0.2), (0.95, 0), (1.05, 0.2), (1.15, 0))}),
    'dazed': (2.2, {'body': {**turn((0, 14), (0.3, -7), (0.8, 7), (1.3, -6), (1.8, 4), (2.2, 0)), **move('y', (0, -0.1), (1.8, -0.14), (2.2, 0))},
                    'fistFront': move('y', (0, 0.3), (0.3, -0.7), (1.8, -0.7), (2.2, 0)), 'fistBack': move('y', (0, 0.3), (0.3, -0.8), (1.8, -0.8), (2.2, 0)),
                    'eyeFront': move('scaleY', (0, 0.3), (1.8, 0.3), (2, 1)), 'eyeBack': move('scaleY', (0, 0.7), (1.8, 0.5), (2, 1)),
                    'grate': {**turn((0, 8), (1.8, 8), (2, 0)), **move('y', (0, 0.3), (0.4, 0))}}),
    'hurt': (0.25, {'body': turn((0, 7), (0.25, 0))}),
    'drop': (0.8, {'footFront': turn((0, 14)), 'footBack': turn((0, 14)), 'fistFront': move('y', (0, 0.4)), 'fistBack': move('y', (0, 0.4))}),
    'dead': (1.6, {'body': {**turn((0, 0), (0.3, 7), (0.7, -5), (1, 0)), **move('y', (0, 0), (0.7, 0), (1, -0.3))},
                   'fistFront': {**move('y', (0, 0), (0.3, 0.3), (0.6, -0.75)), **move('x', (0, 0), (0.6, -0.5))},
                   'fistBack': {**move('y', (0, 0), (0.3, 0.3), (0.6, -0.85)), **move('x', (0, 0), (0.6, 0.5))},
                   'grate': move('y', (0, 0), (0.8, 0), (1.3, 0.5)), 'eyeFront': move('scaleY', (0, 1), (0.7, 0.1)), 'eyeBack': move('scaleY', (0, 1), (0.5, 0.1))}),
}


def skeleton():
    bones = [{'name': bone, **({'parent': parent, 'x': x, 'y': y} if parent else {})} for bone, parent, x, y in BONES]
    slots = [{'name': slot, 'bone': slot, 'attachment': attachment} for slot, attachment in SLOTS]
    looks = {slot: {attachment: {'y': 0.86} if attachment == 'body' else {}} for slot, attachment in SLOTS}
    return '{\n  "$type": "SkeletonData", "atlases": ["Actor/Skelda/Keeper/Atlas"], "defaultMix": 0.08,\n' + ',\n'.join(
        [rows('bones', bones), rows('slots', slots), rows('skins', [{'name': 'default', 'attachments': looks}]),
         rows('animations', [motion(*each) for each in MOTIONS.items()])]) + '\n}\n'


if __name__ == '__main__':
    (parts.write('Keeper', SIZE, SIZE // 2, PARTS) / 'Keeper_SkeletonData.json').write_text(skeleton())
