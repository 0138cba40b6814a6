#!/usr/bin/python3
"""Draws the storm of the lantern room, and puts it on its bones: content/Actor/Skelda/Storm/. It looks to the left."""

import math

import parts
from bones import move, rows, turn
from shapes import NOTHING, shape

WIDTH, HEIGHT = 512, 256
CLOUD, DEEP, EDGE, SPARK, PALE = (58, 62, 104), (36, 36, 70), (96, 108, 156), (214, 190, 255), (236, 250, 255)


def cloud(x, y):
    """Billows, 260 wide and 170 high, with a hollow where the lamps went."""
    puffs = ((130, 96, 66), (70, 108, 48), (196, 104, 52), (104, 58, 46), (164, 56, 44), (36, 122, 30), (232, 122, 26))
    inside = max(radius - math.hypot(x - left, (y - top) * 1.1) for left, top, radius in puffs)
    swirl = math.sin(math.hypot(x - 120, y - 90) / 9 - math.atan2(y - 90, x - 120) * 2)
    return shape(inside, EDGE if inside < 12 and y < 100 else DEEP if swirl > 0.35 else CLOUD, 3.5)


def eye(x, y):
    """A cold light, 64 wide and high."""
    away = math.hypot((x - 32) * 0.8, y - 32)
    slit = max(abs(x - 28) / 3.4, abs(y - 32) / 15)
    if slit < 1:
        return (*DEEP, 255)
    return (*(PALE if away < 15 else SPARK), 255) if away < 21 else (*SPARK, round(max(0, 1 - (away - 21) / 9) * 130))


def claw(x, y):
    """Lightning that holds its shape; 44 wide and 120 high, from above."""
    bends = ((22, 0), (10, 30), (27, 44), (12, 78), (24, 88), (14, 118))
    for (ax, ay), (bx, by) in zip(bends, bends[1:]):
        along = max(0, min(1, ((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2)))
        inside = 7 - 4.5 * (ay + along * (by - ay)) / 118 - math.hypot(x - ax - along * (bx - ax), y - ay - along * (by - ay))
        if inside > 0:
            return (*(PALE if inside > 2 else SPARK), round(255 * min(1, inside)))
    return NOTHING


def tail(x, y):
    """What it trails over the floor; 150 wide and 110 high."""
    half = (66 - y * 0.5) * (1 + 0.12 * math.sin(y / 7))
    return shape(min(half - abs(x - 75 - 9 * math.sin(y / 15)), y + 4, 108 - y), DEEP if int(y / 13 + x / 40) % 2 else CLOUD, 3)


PARTS = {'cloud': (cloud, 0, 0, 262, 172), 'eye': (eye, 264, 0, 64, 64), 'claw': (claw, 330, 0, 44, 120), 'tail': (tail, 264, 122, 150, 110)}
BONES = [('root', None, 0, 0), ('body', 'root', 0, 1.9), ('tail', 'body', 0.05, -0.5), ('eye', 'body', -0.35, 0.05),
         ('clawBack', 'body', 0.6, -0.1), ('clawFront', 'body', -0.75, -0.1)]
SLOTS = [('clawBack', 'claw', 0, -0.55), ('tail', 'tail', 0, -0.45), ('body', 'cloud', 0, 0), ('eye', 'eye', 0, 0), ('clawFront', 'claw', 0, -0.55)]
MOTIONS = {
    'stand': (2, {'body': move('y', (0, 0), (1, 0.16), (2, 0)), 'tail': turn((0, -5), (1, 6), (2, -5)), 'clawFront': turn((0, 6), (1, -6), (2, 6)),
                  'clawBack': turn((0, -6), (1, 6), (2, -6)), 'eye': move('scaleY', (1.5, 1), (1.58, 0.1), (1.66, 1))}),
    'gather': (0.6, {'body': {**move('x', (0, 0), (0.5, 0.5)), **move('scaleX', (0, 1), (0.5, 0.86)), **move('scaleY', (0, 1), (0.5, 1.12))},
                     'clawFront': turn((0, 0), (0.5, 70)), 'clawBack': turn((0, 0), (0.5, 60)), 'tail': turn((0, 0), (0.5, -20))}),
    'sweep': (0.6, {'body': {**turn((0, 14)), **move('scaleX', (0, 1.3)), **move('scaleY', (0, 0.8))}, 'tail': turn((0, 60), (0.3, 76), (0.6, 30)),
                    'clawFront': turn((0, -80)), 'clawBack': turn((0, -50))}),
    'call': (1.6, {'body': move('y', (0, 0), (0.3, 0.4), (1.4, 0.4), (1.6, 0)), 'clawFront': turn((0, 0), (0.3, -170), (1.4, -160), (1.6, 0)),
                   'clawBack': turn((0, 0), (0.3, 170), (1.4, 160), (1.6, 0)), 'eye': {**move('scaleX', (0.3, 1.4), (1.4, 1.4)), **move('scaleY', (0.3, 1.4), (1.4, 1.4))}}),
    'hurt': (0.2, {'body': turn((0, -9), (0.2, 0)), 'eye': move('scaleY', (0, 0.3), (0.2, 1))}),
    'dead': (1.4, {'body': {**move('y', (0, 0), (1.2, -0.9)), **move('scaleX', (0, 1), (0.2, 1.3), (1.2, 0.1)), **move('scaleY', (0, 1), (0.2, 0.8), (1.2, 0.1))},
                   'clawFront': turn((0, 0), (1, 300)), 'clawBack': turn((0, 0), (1, -300))}),
}


def as_shadow(draw):
    """What it splits into: one sees through it, and it has the colour of what hurts."""
    def pixel(x, y):
        red, green, blue, alpha = draw(x, y)
        return red * 5 // 9 + 90, green * 5 // 9 + 60, blue * 4 // 9 + 130, alpha * 5 // 9
    return pixel


def main():
    folder = parts.write('Storm', WIDTH, HEIGHT, PARTS)
    shadows = [(as_shadow(draw), *place) for draw, *place in PARTS.values()]
    parts.write_picture('leiji_caogao', WIDTH, HEIGHT, shadows, 'leiji_caogao_shadow')
    bones = [{'name': bone, **({'parent': parent, 'x': x, 'y': y} if parent else {})} for bone, parent, x, y in BONES]
    slots = [{'name': slot, 'bone': slot, 'attachment': part} for slot, part, _, _ in SLOTS]
    skin = {'name': 'default', 'attachments': {slot: {part: {'x': x, 'y': y}} for slot, part, x, y in SLOTS}}
    motions = [{'name': name, 'duration': duration, 'bones': [{'bone': bone, **lines} for bone, lines in bones.items()]}
               for name, (duration, bones) in MOTIONS.items()]
    text = ',\n'.join([rows('bones', bones), rows('slots', slots), rows('skins', [skin]), rows('animations', motions)])
    (folder / 'Storm_SkeletonData.json').write_text(
        '{\n  "$type": "SkeletonData", "atlases": ["Actor/Skelda/Storm/Atlas"], "defaultMix": 0.1,\n' + text + '\n}\n')


main()
