#!/usr/bin/python3
"""Draws the spider and puts it on its bones: content/Actor/Skelda/Spider/. It looks to the left."""

import math

import parts
from bones import move, rows, turn
from shapes import OUTLINE, over, shape

WIDTH, HEIGHT = 256, 128
HIDE, DUSK, MOSS, JOINT, EYE, FANG = (92, 84, 112), (58, 54, 80), (96, 142, 112), (142, 132, 160), (214, 236, 210), (206, 214, 196)


def abdomen(x, y):
    """Hairy, with moss on its back; 84 wide and 74 high."""
    x, y = x - 43, y - 38
    angle = math.atan2(y, x)
    inside = 32 + 1.3 * math.sin(angle * 31) - math.hypot(x / 1.22, y)
    moss = y < -13 + 4 * math.sin(x / 4.5)
    stripe = abs(math.hypot(x + 30, y * 1.2) - 38) < 4 or abs(math.hypot(x + 30, y * 1.2) - 54) < 4
    return shape(inside, MOSS if moss else DUSK if stripe else HIDE)


def head(x, y):
    """Four eyes and two fangs; 50 wide and 52 high."""
    eyes = max(size - math.hypot(x - ex, y - ey) for ex, ey, size in ((12, 20, 5), (23, 17, 4.2), (17, 9.5, 2.8), (27, 9, 2.4)))
    fangs = max(4.5 * (1 - (y - 32) / 18) - abs(x - at + (y - 32) ** 2 / 90) if 30 < y < 50 else 0 for at in (12, 23))
    return over(shape(eyes, EYE, 0.8), shape(18 - math.hypot((x - 25) / 1.25, y - 20), JOINT if y < 7 else HIDE if y < 25 else DUSK), shape(fangs, FANG, 1))


def leg(x, y, hide=HIDE):
    """From the hip on the right over the knee to the ground; 70 wide and 100 high."""
    def part(ax, ay, bx, by, thick, thin):
        along = max(0, min(1, ((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2)))
        return thick + (thin - thick) * along - math.hypot(x - ax - (bx - ax) * along, y - ay - (by - ay) * along)

    knee = 8 - math.hypot(x - 27, y - 12)
    return shape(max(part(61, 50, 27, 12, 8, 6.5), part(27, 12, 7, 96, 7, 2.4), knee), JOINT if knee > 0 and hide == HIDE else hide, 1.8)


def far_leg(x, y):
    return leg(x, y, DUSK)


# Place in the picture and size
PARTS = {'abdomen': (abdomen, 0, 0, 84, 74), 'head': (head, 0, 74, 50, 52), 'leg': (leg, 88, 0, 70, 100), 'farLeg': (far_leg, 162, 0, 70, 100)}

# The hip, how far the leg reaches to the left, and which legs step together
LEGS = {'near1': (-0.2, 1.25, 0), 'near2': (-0.08, 0.6, 1), 'near3': (0.06, -0.8, 0), 'near4': (0.14, -1.5, 1),
        'far1': (-0.2, 1, 1), 'far2': (-0.1, 0.35, 0), 'far3': (0.08, -0.55, 1), 'far4': (0.16, -1.2, 0)}
HIP, LOW = 0.48, -0.1  # it lurks


def legs(motion):
    """All of them, by the side they reach to and the step."""
    return {name: motion(1 if reach > 0 else -1, step) for name, (_, reach, step) in LEGS.items()}


def folded(start, end):
    return legs(lambda side, _: turn((0, 0), (start, 0), (end, side * 55)))


def step(time):
    def one(side, second):
        lift, ahead = ((0, 0.05), (time / 4, 0.2), (time / 2, 0.05), (time * 3 / 4, 0), (time, 0.05)), ((0, 9), (time / 2, -9), (time, 9))
        if second:
            lift, ahead = ((0, 0.05), (time / 4, 0), (time / 2, 0.05), (time * 3 / 4, 0.2), (time, 0.05)), ((0, -9), (time / 2, 9), (time, -9))
        return {**move('y', *lift), **turn(*ahead)}
    return legs(one)


RAISED = {'near1': turn((0, 0), (0.35, -62), (0.5, -70), (0.58, 8), (0.9, 0)), 'far1': turn((0, 0), (0.35, -50), (0.5, -58), (0.58, 12), (0.9, 0))}
REELING = {'near1': turn((0, -48), (0.15, 0), (0.3, -48)), 'far1': turn((0, 0), (0.15, -48), (0.3, 0))}
MOTIONS = {
    'stand': (1.6, {'body': move('y', (0, LOW), (0.8, LOW + 0.05), (1.6, LOW)), 'abdomen': turn((0, 0), (0.8, 5), (1.6, 0))}),
    'run': (0.4, {'body': move('y', (0, 0), (0.1, 0.04), (0.2, 0), (0.3, 0.04), (0.4, 0)), **step(0.4)}),
    # It rears, and the thread comes from below it.
    'throw': (0.9, {'body': {**turn((0, 0), (0.35, -24), (0.5, -28), (0.58, 10), (0.9, 0)), **move('y', (0, LOW), (0.4, 0.14), (0.58, -0.06), (0.9, LOW))},
                    'abdomen': turn((0, 0), (0.45, 34), (0.58, -14), (0.9, 0)), **RAISED}),
    'drag': (0.3, {'body': {**turn((0, -8), (0.15, -13), (0.3, -8)), **move('x', (0, 0.04), (0.15, 0.1), (0.3, 0.04))}, **REELING}),
    'bite': (0.9, {'body': {**turn((0, -8), (0.42, -26), (0.52, 16), (0.9, 0)), **move('x', (0, 0), (0.42, 0.16), (0.52, -0.34), (0.66, -0.3), (0.9, 0))},
                   'head': turn((0, 0), (0.42, -16), (0.52, 14), (0.9, 0)), **RAISED}),
    'torn': (0.9, {'body': {**turn((0, -30), (0.2, 10), (0.45, -5), (0.9, 0)), **move('y', (0, 0.1), (0.2, -0.2), (0.7, -0.2), (0.9, LOW))},
                   'head': turn((0, 0), (0.3, 18), (0.45, -12), (0.6, 14), (0.9, 0))}),
    'hurt': (0.25, {'body': {**turn((0, -16), (0.25, 0)), **move('x', (0, 0.1), (0.25, 0))}, 'head': turn((0, -20), (0.25, 0))}),
    'drop': (0.8, legs(lambda side, _: turn((0, -side * 24)))),
    # On its back, with its legs in the air
    'dead': (0.8, {'root': {**turn((0, 0), (0.3, 180)), **move('y', (0, 0), (0.15, 0.8), (0.35, 0.75))}, **folded(0.25, 0.5)}),
}


def skeleton():
    bones = [{'name': 'root'}, {'name': 'body', 'parent': 'root', 'y': HIP}, {'name': 'abdomen', 'parent': 'body', 'x': 0.06, 'y': 0.06},
             {'name': 'head', 'parent': 'body', 'x': -0.33, 'y': 0.03}]
    bones += [{'name': name, 'parent': 'root', 'x': x, 'y': HIP} for name, (x, _, _) in LEGS.items()]
    near, far = ([name for name in LEGS if name.startswith(side)] for side in ('near', 'far'))
    looks = {'abdomen': {'abdomen': {'x': 0.22, 'y': 0.1}}, 'head': {'head': {'x': -0.04}}}
    slots = []
    for name in (*far, 'abdomen', *near, 'head'):
        part = 'leg' if name in near else 'farLeg' if name in far else name
        slots.append({'name': name, 'bone': name, 'attachment': part})
        if name in LEGS:
            reach = LEGS[name][1]
            looks[name] = {part: {'x': round(-0.27 * reach, 3), 'scaleX': reach}}
    animations = [{'name': name, 'duration': duration, 'bones': [{'bone': bone, **lines} for bone, lines in moved.items()]}
                  for name, (duration, moved) in MOTIONS.items()]
    head = '{\n  "$type": "SkeletonData", "atlases": ["Actor/Skelda/Spider/Atlas"], "defaultMix": 0.06,\n'
    return head + ',\n'.join([rows('bones', bones), rows('slots', slots), rows('skins', [{'name': 'default', 'attachments': looks}]),
                              rows('animations', animations)]) + '\n}\n'


def main():
    folder = parts.write('Spider', WIDTH, HEIGHT, PARTS)
    (folder / 'Spider_SkeletonData.json').write_text(skeleton())


if __name__ == '__main__':
    main()
