#!/usr/bin/python3
"""Draws the lamplighter and puts him on his bones: content/Actor/Skelda/Lamplighter/. A cap with a tail, a coat like a pear, and
his lantern on a stick. He also stands behind the title: content/UI/Art/LamplighterPicture.png."""

import math
from pathlib import Path

import bones
import png
from bones import curve, move, strike, turn
from moves import BONES, DARK, moves
from shapes import OUTLINE, box, light, limit, mix, oval, over, shape, shut, taper, tones

COAT, LIT, SHADE, DEEP, CLOAK = (86, 170, 162), (140, 212, 190), (56, 126, 126), (34, 74, 82), (44, 94, 104)
CAP, BRIM, SKIN, BLUSH, BOOT = (70, 150, 146), (230, 238, 224), (240, 208, 174), (236, 168, 136), (58, 46, 52)
WOOD, IRON, GLASS, FLAME, HEART = (124, 86, 58), (66, 58, 62), (236, 142, 52), (255, 206, 104), (255, 246, 208)


def head(x, y, is_awake=True):
    """Wrapped up to the chin; the cap leaves the face free."""
    face = shape(oval(x, y, 40, 61, 23, 23), SKIN)
    cheek = (*BLUSH, round(150 * limit((7 - math.hypot(x - 33, y - 70)) / 3)))
    eye = over(shape(1.6 - math.hypot(x - 27.5, y - 58), (255, 255, 255), 0), shape(oval(x, y, 29, 60.5, 4, 5.6), OUTLINE, 0)) if is_awake else shut(x - 29, y - 62)
    nose = shape(5.5 - math.hypot(x - 17.5, y - 66), SKIN, 2)
    scarf = shape(min(oval(x, y, 50, 80, 30, 13), 99), tones(SHADE, (y - 81, DEEP)))
    hood = shape(oval(x, y, 54, 58, 32, 32), DEEP)
    band = 38 - (x - 50) * 0.14
    brim = shape(box(x, y - band, 11, -6.5, 91, 6.5, 6), tones(BRIM, (y - band - 2, (164, 190, 186))))
    crown = min(oval(x, y, 54, 42, 35, 36), band - y + 2)
    cap = shape(crown, tones(CAP, (x - 67, SHADE), (11 - math.hypot(x - 38, y - 22), mix(CAP, LIT, 0.6))))
    return over(brim, cap, scarf, eye, nose, cheek, face, hood)


def tail(x, y):
    """Of the cap, from the left: thick, then thinner, with a knot at its end."""
    knot = 8.5 - math.hypot(x - 66, y - 15)
    inside = min(15 - x * 0.17 - abs(y - 17 + 2.5 * math.sin(x / 13)), x + 8, 66 - x)
    return over(shape(knot, BRIM), shape(inside, tones(CAP, (y - 18, SHADE))))


def body(x, y):
    """The coat: narrow shoulders, and room for supper."""
    x -= 42
    half = 15 + 23 * math.sin(limit((y + 4) / 84) * 1.75) ** 1.4
    inside = min(half - abs(x), y + 1, 105 - y)
    inside = min(inside, 14 - math.hypot(max(0, abs(x) - half + 14), max(0, y - 91)))
    paint = tones(COAT, (x - 17, SHADE), (oval(x, y, -13, 56, 17, 32), LIT), (min(1.2 - abs(y - 70), x - 4, 20 - x), DEEP), (y - 92 - 1.5 * math.sin(x / 5), DEEP))
    buttons = 2.8 - min(math.hypot(x + 22 - abs(y - 62) * 0.16, y - top) for top in (36, 54, 72))
    return shape(inside, tones(paint, (buttons, FLAME)))


def arm(x, y):
    cuff = shape(box(x, y, 3, 34, 25, 43, 3), BRIM)
    sleeve = shape(min(box(x, y, 3, 0, 25, 46, 10), 40 - y), tones(COAT, (12 - x, LIT)))
    return over(cuff, sleeve, shape(8.5 - math.hypot(x - 14, y - 47), SKIN))


def leg(x, y):
    boot = shape(max(box(x, y, 7, 22, 26, 46, 6), box(x, y, 1, 34, 26, 47, 6)), tones(BOOT, (y - 42, OUTLINE)))
    return over(boot, shape(box(x, y, 9, 0, 24, 30, 3), DEEP))


def cape(x, y):
    """Hangs from the shoulders and is round below."""
    half = 14 + 20 * limit(y / 70)
    return shape(min(half - abs(x - 34 - y * 0.05), y, 96 - y, 20 - math.hypot(max(0, abs(x - 39) - half + 20), max(0, y - 76))), tones(CLOAK, (16 - x + y * 0.1, SHADE)))


def stick(x, y):
    """From the lantern on the left to its end."""
    ring = shape(2.6 - abs(math.hypot(x - 7, y - 14) - 4), IRON, 1)
    return over(shape(min(4.6 - abs(y - 14 + math.sin(x / 17)), x - 8, 102 - x), tones(WOOD, (y - 14.5, (96, 64, 46))), 1.8), ring)


def lantern(x, y, glass=GLASS, flame=FLAME, heart=HEART):
    """Hangs on its ring."""
    x -= 22
    ring = shape(2.4 - abs(math.hypot(x, y - 6) - 4.5), IRON, 1)
    roof = shape(taper(x, y - 9, 8, 34, 11), IRON, 2)
    base = shape(box(x, y, -14, 46, 14, 53, 2), IRON, 2)
    bars = shape(min(1.6 - min(abs(x - 5.5), abs(x + 5.5)), y - 18, 48 - y), IRON, 0)
    fire = over(shape(oval(x, y, 0, 36, 4, 7), heart, 0), shape(oval(x, y, 0, 34, 7.5, 11), flame, 0))
    return over(ring, roof, base, fire, bars, shape(box(x, y, -13, 17, 13, 49, 5), glass, 2.5))


def dark(x, y):
    """The lantern without its light."""
    return lantern(x, y, (52, 70, 78), (52, 70, 78), (52, 70, 78))


def glow(x, y):
    return light(math.hypot(x - 60, y - 60), 60, (255, 176, 84), 130)


DRAWN = {'head': (head, 96, 98), 'faint': (lambda x, y: head(x, y, False), 96, 98), 'tail': (tail, 78, 34), 'body': (body, 84, 108), 'arm': (arm, 28, 58), 'leg': (leg, 30, 50), 'cape': (cape, 78, 98),
         'stick': (stick, 104, 26), 'lantern': (lantern, 44, 56), 'dark': (dark, 44, 56), 'glow': (glow, 120, 120)}
OWN_BONES = {'legBack': ('root', 0.12, 0.46), 'legFront': ('root', -0.1, 0.46), 'body': ('root', 0, 0.32), 'skirt': ('body', 0, 0.3), 'cape': ('body', 0.08, 0.98, -84),
             'head': ('body', -0.01, 0.98), 'armBack': ('body', 0.1, 0.84), 'armFront': ('body', -0.03, 0.84),
             'weaponBack': ('armBack', 0, -0.46), 'weapon': ('armFront', 0, -0.46),
             'tail': ('head', 0.22, 0.5, -32), 'tip': ('tail', 0.62, 0), 'lantern': ('weapon', -0.7, 0, -90),
             'glow': ('lantern', 0.32, 0)}
SLOTS = [('armBack', 'armBack', {'arm': (0, -0.25)}), ('cape', 'cape', {'cape': (0.45, 0.02, 84)}), ('tail', 'tail', {'tail': (0.3, 0)}),
         ('legBack', 'legBack', {'leg': (-0.02, -0.22)}), ('legFront', 'legFront', {'leg': (-0.02, -0.22)}), ('body', 'body', {'body': (0, 0.5)}),
         ('head', 'head', {'head': (-0.02, 0.3), 'faint': (-0.02, 0.3)}), ('stick', 'weapon', {'stick': (-0.26, 0)}),
         ('glow', 'glow', {'glow': (0, 0)}), ('lantern', 'lantern', {'lantern': (0.24, 0, 90), 'dark': (0.24, 0, 90)}),
         ('armFront', 'armFront', {'arm': (0, -0.25)})]
HOLD, TILT = -52, -48  # of the arm, and of the stick in the world
LAGS = {'run': 14, 'dash': 52, 'hurt': -20, 'push_back': -34}  # of the lantern


def at(line, time):
    """A line's value, straight between its keys."""
    keys = line.get('rotation', {'keys': [[0, 0]]})['keys']
    if time <= keys[0][0]:
        return keys[0][1]
    return next((a[1] + (b[1] - a[1]) * (time - a[0]) / (b[0] - a[0]) for a, b in zip(keys, keys[1:]) if a[0] <= time < b[0]), keys[-1][1])


def hang(how, lag=0):
    """The lantern hangs down however its stick is held, and stays behind when he moves."""
    duration, lines, *slots = how
    chain = [lines.get(bone, {}) for bone in ('root', 'body', 'armFront', 'weapon')]
    times = sorted({0, *(key[0] for line in chain for key in line.get('rotation', {'keys': []})['keys'])})
    return duration, {**lines, 'lantern': turn(*((time, lag - sum(at(line, time) for line in chain)) for time in times))}, *slots


def motions():
    result = moves(hold=HOLD, free=0.25, tilt=TILT, over=True, hits=(0.1, 0.16, 0.12), skirt=1, depth=0.36)
    up = {'legFront': turn((0, 0), (0.15, -18), (0.7, 0)), 'cape': turn((0, 0), (0.3, 20), (0.7, 4))}
    result['flare'] = (0.7, {**up, 'armFront': strike(HOLD, -30, 0.2, -168, 0.7, 0.55), 'weapon': turn((0, TILT - HOLD), (0.2, 74), (0.55, 74), (0.7, TILT - HOLD)),
                             'body': {**turn((0, 0), (0.12, 8), (0.22, -7), (0.55, -6), (0.7, 0)), **move('y', (0, 0), (0.12, -0.08), (0.24, 0.05), (0.7, 0))},
                             'head': turn((0, 0), (0.25, -10), (0.6, -8), (0.7, 0)), 'armBack': turn((0, 0), (0.25, 40), (0.7, 0)),
                             'glow': {side: curve((0, 1), (0.12, 0.7), (0.24, 2.6), (0.5, 2.2), (0.7, 1)) for side in ('scaleX', 'scaleY')}})
    result['lift'] = (0.35, {'armFront': strike(HOLD, -20, 0.08, -176, 0.35, 0.2), 'weapon': turn((0, 10), (0.08, 90, 0, 0), (0.22, 90), (0.35, TILT - HOLD)),
                             'body': turn((0, 8), (0.1, -12), (0.35, 0)), 'legFront': turn((0, -50)), 'legBack': turn((0, 30)), 'armBack': turn((0, 60)), 'cape': turn((0, 30))})
    for name in ('knockdown', 'dead'):
        result[name][1]['tail'] = turn((0, 100)) if name == 'knockdown' else turn((0, 0), (0.25, -20), (0.45, 100))
    result['dead'][2]['lantern'] = {'attachments': [{'time': DARK - 0.15, 'attachment': 'dark'}]}
    del result['attack3'], result['skill'], result['guard']
    return {name: hang(how, LAGS.get(name, 0)) for name, how in result.items()}


def main():
    joints = [(name, *where) for name, where in (BONES | OWN_BONES).items()]
    draw, sizes, moved = {name: paint for name, (paint, *_) in DRAWN.items()}, {name: size for name, (_, *size) in DRAWN.items()}, motions()
    bones.write('Lamplighter', draw, sizes, joints, SLOTS, moved)
    pose = bones.portrait(draw, sizes, joints, SLOTS, moved['stand'], 360, 160, -1.25, -0.22)
    png.write(Path(__file__).resolve().parents[2] / 'content/UI/Art/LamplighterPicture.png', 360, 360, pose)


if __name__ == '__main__':
    main()
