#!/usr/bin/python3
"""Draws who else lives in the fens, and puts them on their bones: content/Actor/Skelda/*/. They look to the left; a unit has 100
pixels."""

import math

import bones
import parts
import spider
from bones import move, turn
from shapes import NOTHING, OUTLINE, box, over, shape, taper

EYE, HURTS = (214, 236, 210), (190, 150, 255)


def squash(*keys):
    """Wider as it gets lower: (time, height)."""
    return {**move('scaleX', *((time, round(2 - high if high > 0.5 else 1.5, 3)) for time, high in keys)), **move('scaleY', *keys)}


def swell(*keys):
    """To all sides: (time, size)."""
    return {**move('scaleX', *keys), **move('scaleY', *keys)}


def eyes(x, y, *places, size=4.5):
    """Each with a pupil that looks to the left."""
    away = min(math.hypot(x - left, y - top) for left, top in places)
    pupil = min(math.hypot(x - left + size * 0.35, y - top) for left, top in places)
    return shape(size - away, OUTLINE if pupil < size * 0.42 else EYE, 0.9)


class Puffball:
    """A fungus on two feet, full to bursting."""
    SKIN, SHADE, WART, FOOT = (176, 178, 146), (126, 136, 116), (210, 206, 176), (92, 84, 76)

    @classmethod
    def ball(cls, x, y, wart=WART):
        dx, dy = x - 50, y - 48
        warts = max((4.5 if i % 2 else 6.5) - math.hypot(dx - 30 * math.cos(i * 1.1) * (0.5 + i % 3 * 0.3), dy + 6 + 26 * math.sin(i * 1.1)) for i in range(9))
        cracked = wart == HURTS and abs(math.sin(math.atan2(dy, dx) * 4 + dy / 15)) < 0.16 and math.hypot(dx, dy) > 16
        inside = 43 + 1.4 * math.sin(math.atan2(dy, dx) * 17) - math.hypot(dx, dy)
        face = over(eyes(x, y, (24, 50), (42, 50), size=5), shape(min(2 - abs(y - 64 - (x - 32) ** 2 / 60), 9 - abs(x - 32)), OUTLINE, 0))
        return over(face, shape(inside, wart if warts > 0 or cracked else cls.SHADE if math.hypot(dx + 12, dy + 13) > 44 else cls.SKIN))

    @classmethod
    def swollen(cls, x, y):
        return cls.ball(x, y, HURTS)

    @classmethod
    def foot(cls, x, y):
        return shape(min(box(x, y, 2, 2, 34, 30, 11), 22 - y), cls.FOOT, 2.5)

    sizes = {'ball': (100, 96), 'swollen': (100, 96), 'foot': (36, 24)}
    bones = [('root', None, 0, 0), ('footBack', 'root', 0.15, 0.1), ('footFront', 'root', -0.17, 0.09), ('body', 'root', 0, 0.16)]
    slots = [('footBack', 'foot', 0, 0), ('body', 'ball swollen', 0, 0.4), ('footFront', 'foot', 0, 0)]
    motions = {
        'stand': (1.4, {'body': squash((0, 1), (0.7, 0.94), (1.4, 1))}),
        'run': (0.4, {'body': {**turn((0, 6), (0.2, -6), (0.4, 6)), **move('y', (0, 0), (0.1, 0.06), (0.2, 0), (0.3, 0.06), (0.4, 0))},
                      'footFront': move('y', (0, 0), (0.1, 0.12), (0.2, 0), (0.4, 0)), 'footBack': move('y', (0, 0), (0.2, 0), (0.3, 0.12), (0.4, 0))}),
        # It grows in beats that come quicker and quicker.
        'swell': (1.3, {'body': {axis: {'keys': [[0, 1], [0.2, 1.16], [0.35, 1.06], [0.55, 1.26], [0.68, 1.14], [0.85, 1.36], [0.95, 1.24], [1.08, 1.46],
                                                 [1.16, 1.36], [1.3, 1.62]]} for axis in ('scaleX', 'scaleY')}},
                  {'body': [(0, 'ball'), (0.2, 'swollen'), (0.35, 'ball'), (0.55, 'swollen'), (0.68, 'ball'), (0.85, 'swollen')]}),
        'burst': (0.3, {'body': {axis: {'keys': [[0, 1.7], [0.06, 0.05]]} for axis in ('scaleX', 'scaleY')},
                        'footFront': {**move('x', (0, 0), (0.3, -0.7)), **move('y', (0, 0), (0.15, 0.6), (0.3, 0))},
                        'footBack': {**move('x', (0, 0), (0.3, 0.7)), **move('y', (0, 0), (0.15, 0.5), (0.3, 0))}}),
        'drop': (0.8, {'body': squash((0, 1.08))}), 'dropend': (0.25, {'body': squash((0, 0.7), (0.25, 1))}),
        'hurt': (0.25, {'body': {**turn((0, -16), (0.25, 0)), **squash((0, 0.85), (0.25, 1))}}),
    }


class Toad:
    """Wide, wet, and with a throat full of it."""
    BACK, SHADE, BELLY, WART = (92, 122, 88), (62, 92, 78), (186, 190, 142), (128, 150, 96)

    @classmethod
    def body(cls, x, y):
        lump = max(38 - math.hypot((x - 74) / 1.55, (y - 52)), 30 - math.hypot((x - 42) / 1.3, y - 46))
        brow = 13 - math.hypot(x - 36, y - 17)
        mouth = shape(min(1.8 - abs(y - 47 + ((x - 26) / 16) ** 2), x - 8, 56 - x), OUTLINE, 0)
        wart = any(math.hypot(x - a, y - b) < r for a, b, r in ((70, 26, 5), (88, 34, 6), (104, 46, 4.5), (84, 50, 3.5), (62, 38, 3)))
        skin = cls.WART if wart else cls.BELLY if y > 66 - (x - 30) * 0.06 or (x < 30 and y > 50) else cls.SHADE if x > 100 or y > 58 else cls.BACK
        return over(eyes(x, y, (33, 17), size=8), mouth, shape(max(lump, brow), skin))

    @classmethod
    def throat(cls, x, y):
        return shape(22 - math.hypot((x - 30) / 1.25, y - 25), cls.BELLY if y < 32 else (152, 158, 120), 2.5)

    @classmethod
    def hind(cls, x, y):
        thigh, shin = 19 - math.hypot((x - 38) / 1.15, y - 22), box(x, y, 4, 36, 52, 46, 5)
        return shape(max(thigh, shin), cls.SHADE if y > 28 else cls.BACK, 2.5)

    @classmethod
    def fore(cls, x, y):
        return shape(max(box(x, y, 10, 0, 22, 32, 5), box(x, y, 1, 27, 24, 36, 4)), cls.SHADE, 2.5)

    sizes = {'body': (136, 94), 'throat': (60, 50), 'hind': (62, 46), 'fore': (26, 38)}
    bones = [('root', None, 0, 0), ('hindBack', 'root', 0.34, 0.24), ('foreBack', 'root', -0.08, 0.2), ('body', 'root', 0, 0.2), ('throat', 'body', -0.34, 0.2),
             ('foreFront', 'root', -0.24, 0.18), ('hindFront', 'root', 0.26, 0.22)]
    slots = [('foreBack', 'fore', 0, 0), ('hindBack', 'hind', 0, 0), ('throat', 'throat', 0, 0), ('body', 'body', 0.04, 0.3), ('foreFront', 'fore', 0, 0),
             ('hindFront', 'hind', 0, 0)]
    motions = {
        'stand': (2, {'throat': {'scaleX': {'keys': [[0, 0.8], [0.5, 1], [1, 0.8], [1.5, 1], [2, 0.8]]}, 'scaleY': {'keys': [[0, 0.8], [0.5, 1.05], [1, 0.8], [1.5, 1.05], [2, 0.8]]}},
                      'body': move('y', (0, 0), (1, 0.02), (2, 0))}),
        'run': (0.6, {'root': move('y', (0, 0), (0.26, 0.36), (0.52, 0), (0.6, 0)), 'body': {**turn((0, 0), (0.12, -18), (0.36, 12), (0.52, 4), (0.6, 0)), **squash((0, 0.88), (0.12, 1.08), (0.4, 1), (0.54, 0.82), (0.6, 0.88))},
                      'hindFront': turn((0, 0), (0.12, 66), (0.42, -14), (0.52, 0)), 'hindBack': turn((0, 0), (0.14, 60), (0.42, -14), (0.52, 0)),
                      'foreFront': turn((0, 0), (0.16, 34), (0.4, -46), (0.52, 0)), 'foreBack': turn((0, 0), (0.16, 28), (0.4, -40), (0.52, 0))}),
        'spit': (1.3, {'throat': {axis: {'keys': [[0, 0.8], [0.6, 1.7], [0.72, 1.75], [0.8, 0.5], [1.3, 0.8]]} for axis in ('scaleX', 'scaleY')},
                       'body': {**turn((0, 0), (0.6, -20), (0.72, -22), (0.8, 12), (1.3, 0)), **move('x', (0, 0), (0.7, 0.1), (0.8, -0.12), (1.3, 0))}}),
        'drop': (0.8, {'body': turn((0, -10)), 'hindFront': turn((0, 40)), 'hindBack': turn((0, 40))}),
        'dropend': (0.25, {'body': squash((0, 0.75), (0.25, 1))}),
        'hurt': (0.25, {'body': {**turn((0, -12), (0.25, 0)), **squash((0, 0.85), (0.25, 1))}}),
        'dead': (0.7, {'root': {**turn((0, 0), (0.3, 180)), **move('y', (0, 0), (0.15, 0.8), (0.35, 0.78))}}),
    }


class Shellback:
    """A snail that wears the lid of a lamp before it."""
    SLUG, SOLE, SHADE, BRASS, RIM, DARK = (142, 128, 142), (190, 178, 172), (104, 94, 118), (132, 146, 132), (190, 196, 168), (78, 94, 98)

    @classmethod
    def slug(cls, x, y):
        high = 46 * min(1, max(0, (168 - x) / 110)) ** 0.7 * min(1, max(0, (x - 1) / 26)) ** 0.5
        wet = abs(math.sin(x / 13 + 0.5)) * 3
        return shape(min(y - 54 + high + wet, 54 - y, x - 1, 168 - x), cls.SOLE if y > 45 else cls.SHADE if math.hypot((x - 60) % 34 - 17, y - 26) < 6 else cls.SLUG)

    @classmethod
    def lid(cls, x, y):
        dx, dy = (x - 52) / 0.8, y - 62
        far, angle = math.hypot(dx, dy), math.atan2(dy, dx)
        rivet = math.hypot((x - 52) / 0.8 - 49 * math.cos(round(angle * 5 / math.pi) * math.pi / 5), dy - 49 * math.sin(round(angle * 5 / math.pi) * math.pi / 5)) < 3
        coil = abs((far / 11 - angle / math.tau) % 1 - 0.5) < 0.13
        return shape(60 - far, cls.DARK if rivet or (coil and far < 41) or 41 < far < 44 else cls.RIM if far > 44 or math.hypot(dx + 14, dy + 16) < 12 else cls.BRASS, 4)

    @classmethod
    def stalk(cls, x, y):
        return over(eyes(x, y, (11, 10), size=7.5), shape(min(4 - abs(x - 12), y - 8, 50 - y), cls.SLUG, 1.8))

    sizes = {'lid': (104, 124), 'slug': (170, 56), 'stalk': (24, 50)}
    bones = [('root', None, 0, 0), ('slug', 'root', 0.3, 0.02), ('stalkBack', 'slug', -0.56, 0.42), ('stalkFront', 'slug', -0.7, 0.4), ('lid', 'root', -0.42, 0.04)]
    slots = [('stalkBack', 'stalk', 0, 0.2), ('slug', 'slug', 0, 0.26), ('stalkFront', 'stalk', 0, 0.2), ('lid', 'lid', 0, 0.6)]
    motions = {
        'stand': (2, {'slug': move('scaleX', (0, 1), (1, 0.96), (2, 1)), 'stalkFront': turn((0, 6), (1, -6), (2, 6)), 'stalkBack': turn((0, -6), (1, 6), (2, -6)),
                      'lid': turn((0, 0), (1, 2), (2, 0))}),
        'run': (0.8, {'slug': {**move('scaleX', (0, 1.06), (0.4, 0.88), (0.8, 1.06)), **move('scaleY', (0, 0.96), (0.4, 1.1), (0.8, 0.96))},
                      'lid': {**move('x', (0, -0.05), (0.4, 0.06), (0.8, -0.05)), **turn((0, -2), (0.4, 3), (0.8, -2))}}),
        # The lid goes up, which leaves the rest open, and comes down before it.
        'bash': (2.2, {'lid': {**turn((0, 0), (0.35, -64), (0.62, -70), (0.72, 16), (1.6, 14), (2.2, 0)), **move('y', (0, 0), (0.35, 0.75), (0.62, 0.8), (0.72, -0.02), (2.2, 0)),
                               **move('x', (0, 0), (0.35, 0.2), (0.62, 0.25), (0.72, -0.75), (1.6, -0.7), (2.2, 0))},
                       'slug': {**move('scaleX', (0, 1), (0.5, 0.8), (0.72, 1.2), (1.6, 1.16), (2.2, 1)), **move('scaleY', (0, 1), (0.5, 1.25), (0.72, 0.85), (2.2, 1))},
                       'stalkFront': turn((0, 0), (0.5, 20), (0.72, -50), (1.6, -46), (2.2, 0)), 'stalkBack': turn((0, 0), (0.5, 26), (0.72, -40), (1.6, -40), (2.2, 0))}),
        'hurt': (0.25, {'slug': squash((0, 0.8), (0.25, 1)), 'lid': turn((0, 12), (0.25, 0)), 'stalkFront': move('scaleY', (0, 0.4), (0.25, 1)),
                        'stalkBack': move('scaleY', (0, 0.4), (0.25, 1))}),
        'drop': (0.8, {'lid': turn((0, -12))}), 'dropend': (0.25, {'slug': squash((0, 0.75), (0.25, 1))}),
        'dead': (0.9, {'slug': {**move('scaleY', (0, 1), (0.4, 0.25)), **move('scaleX', (0, 1), (0.4, 1.15))}, 'stalkFront': move('scaleY', (0, 1), (0.3, 0)),
                       'stalkBack': move('scaleY', (0, 1), (0.3, 0)), 'lid': {**turn((0, 0), (0.3, 10), (0.7, 84)), **move('y', (0, 0), (0.7, -0.04)), **move('x', (0, 0), (0.7, -0.5))}}),
    }


class Mender:
    """A beetle whose light closes wounds, though not yours."""
    WING, VEIN, SHELL, SHADE, GLOW, PALE = (150, 172, 182), (110, 134, 150), (70, 88, 104), (48, 62, 80), (130, 214, 176), (214, 250, 226)

    @classmethod
    def body(cls, x, y):
        head, trunk = 15 - math.hypot(x - 20, (y - 26) * 1.1), 18 - math.hypot((x - 44) / 1.35, y - 24)
        feelers = max(1.8 - abs(x - 14 + (16 - y) * 0.6) if 1 < y < 18 else 0, 1.8 - abs(x - 22 + (16 - y) * 0.2) if 1 < y < 18 else 0)
        return over(eyes(x, y, (14, 25), size=5.5), shape(max(head, trunk), cls.SHADE if y > 30 else cls.SHELL, 2.5), shape(feelers, OUTLINE, 0))

    @classmethod
    def glow(cls, x, y):
        far = math.hypot((x - 34) / 1.25, y - 28)
        return shape(25 - far, cls.PALE if math.hypot(x - 28, y - 24) < 9 else cls.VEIN if abs((x - 34) % 14 - 7) < 1.2 else cls.GLOW, 2.5)

    @classmethod
    def wing(cls, x, y):
        """It hangs on its lower left corner."""
        dx, dy = x - 4, 56 - y
        angle, far = math.atan2(dy, dx), math.hypot(dx, dy)
        if not 0.1 < angle < 1.4:
            return NOTHING
        inside = shape(70 * math.sin((angle - 0.1) / 1.3 * math.pi) ** 0.6 - far, cls.VEIN if abs(math.sin(angle * 9)) < 0.16 else cls.WING, 2)
        return (*inside[:3], inside[3] * 3 // 4)

    sizes = {'body': (70, 46), 'glow': (68, 56), 'wing': (76, 62)}
    bones = [('root', None, 0, 0), ('body', 'root', 0, 0.5), ('glow', 'body', 0.32, -0.04), ('wingBack', 'body', 0.06, 0.12), ('wingFront', 'body', 0.1, 0.08)]
    slots = [('wingBack', 'wing', 0.34, 0.25), ('glow', 'glow', 0.1, 0), ('body', 'body', 0, 0), ('wingFront', 'wing', 0.34, 0.25)]
    FLAP = {'wingFront': move('scaleY', (0, 1), (0.08, -0.3), (0.16, 1)), 'wingBack': move('scaleY', (0, 0.8), (0.08, -0.2), (0.16, 0.8))}
    motions = {
        'stand': (0.16, {**FLAP, 'body': turn((0, -8))}),
        'mend': (1.6, {'glow': {axis: {'keys': [[0, 1], [0.5, 1.6], [0.8, 1.3], [1.1, 1.6], [1.6, 1]]} for axis in ('scaleX', 'scaleY')},
                       'body': turn((0, -8), (0.4, 34), (1.2, 34), (1.6, -8)),
                       'wingFront': move('scaleY', *((i * 0.1, 1 if i % 2 else -0.3) for i in range(17))),
                       'wingBack': move('scaleY', *((i * 0.1, 0.8 if i % 2 else -0.2) for i in range(17)))}),
        'hurt': (0.2, {**FLAP, 'body': turn((0, 40), (0.2, -8))}),
        'dead': (0.6, {'body': {**turn((0, 0), (0.4, 170)), **move('y', (0, 0), (0.5, -0.4))}, 'glow': {axis: {'keys': [[0, 1], [0.5, 0.4]]} for axis in ('scaleX', 'scaleY')},
                       'wingFront': move('scaleY', (0, 1), (0.3, 0.1)), 'wingBack': move('scaleY', (0, 1), (0.3, 0.1))}),
    }


class Snatcher:
    """A hand of mud. One sees two lights on the floor, and then it is too late."""
    MUD, WET, SHADE, REED = (96, 86, 78), (136, 122, 102), (66, 60, 64), (92, 118, 84)

    @classmethod
    def mound(cls, x, y):
        hill = min(34 * math.exp(-((x - 64) / 34) ** 2) + 3 * math.sin(x / 5) - (44 - y), 42 - y)
        return over(eyes(x, y, (48, 30), (70, 29), size=5), shape(hill, cls.REED if y < 20 + 3 * math.sin(x / 3) else cls.MUD if (x + y) % 23 < 16 else cls.SHADE, 2.5))

    @classmethod
    def palm(cls, x, y):
        """With its arm below."""
        hand, arm = 34 - math.hypot(x - 44, (y - 38) * 0.95), taper(x - 46 - 4 * math.sin(y / 16), y - 40, 34, 58, 110)
        drip = abs((x * 0.8 + 7 * math.sin(y / 13)) % 19 - 9) < 2
        return shape(max(hand, arm), cls.WET if math.hypot(x - 36, y - 32) < 19 else cls.SHADE if drip or x > 62 else cls.MUD, 3)

    @classmethod
    def finger(cls, x, y):
        """It grows from below and bends to the left."""
        inside = max(11 - 0.6 * i - math.hypot(x - 26 + 13 * (i / 9) ** 2, y - 60 + 5.4 * i) for i in range(10))
        nail = 6 - math.hypot(x - 10, y - 10)
        return shape(inside, cls.SHADE if nail > 0 else cls.WET if x < 22 - (60 - y) * 0.2 else cls.MUD, 2.5)

    sizes = {'palm': (94, 150), 'finger': (40, 70), 'mound': (128, 44)}
    bones = [('root', None, 0, 0), ('mound', 'root', 0, -0.04), ('hand', 'root', 0, -0.05), ('thumb', 'hand', -0.3, 1.1), ('finger1', 'hand', -0.2, 1.36),
             ('finger2', 'hand', 0, 1.44), ('finger3', 'hand', 0.2, 1.38)]
    slots = [('finger3', 'finger', 0, 0.28), ('finger2', 'finger', 0, 0.3), ('hand', 'palm', 0, 0.75), ('finger1', 'finger', 0, 0.28), ('thumb', 'finger', 0, 0.24),
             ('mound', 'mound', 0, 0.22)]

    @staticmethod
    def fingers(*keys):
        """How far they are bent."""
        return {name: turn(*((time, round(bend * factor)) for time, bend in keys)) for name, factor in (('thumb', -0.9), ('finger1', 0.7), ('finger2', 1), ('finger3', 1.2))}

    HIDDEN = {slot: [(0, '')] for slot in ('hand', 'thumb', 'finger1', 'finger2', 'finger3')}
    motions = {
        'stand': (1.6, {'mound': squash((0, 1), (0.8, 0.9), (1.6, 1))}, HIDDEN),
        'run': (0.5, {'mound': {**squash((0, 0.9), (0.25, 1.05), (0.5, 0.9)), **turn((0, 3), (0.25, -3), (0.5, 3))}}, HIDDEN),
        'snatch': (2.2, {'mound': squash((0, 1), (0.2, 0.6), (0.5, 1.15), (0.6, 0.5), (1.9, 0.5), (2.2, 1)),
                         'hand': {**move('scaleY', (0, 0.02), (0.5, 0.02), (0.62, 1.12), (0.9, 1), (1.7, 1), (2.1, 0.02)), **turn((0.6, 0), (0.9, 5), (1.3, -5), (1.7, 0))},
                         **fingers((0, -20), (0.6, -34), (0.72, 46), (1.5, 50), (1.6, -30), (2.1, -20))}),
        'missed': (1.8, {'mound': squash((0, 0.5)), 'hand': {**move('scaleY', (0, 1.06), (0.4, 0.95), (1.3, 0.95), (1.75, 0.02)), **turn((0, 0), (0.3, 14), (0.7, -12), (1.1, 10), (1.4, 0))},
                         **fingers((0, 50), (0.4, 20), (0.7, 46), (1.1, 20), (1.5, 46))}),
        'hurt': (0.3, {'mound': squash((0, 0.5)), 'hand': turn((0, -22), (0.3, 0)), **fingers((0, -40), (0.3, 0))}),
        'dead': (0.8, {'mound': squash((0, 0.5), (0.7, 0.1)), 'hand': {**move('scaleY', (0, 1), (0.2, 1.1), (0.8, 0.05)), **turn((0, 0), (0.3, -18), (0.8, 20))},
                       **fingers((0, -40), (0.4, 70))}),
    }


class Gloom:
    """What is behind you when a lamp flickers."""
    VEIL, DEEP, EDGE = (52, 48, 86), (28, 26, 54), (98, 92, 146)

    @classmethod
    def veil(cls, x, y):
        ragged = 138 - 16 * abs(math.sin(x / 9 + 0.4)) - abs(x - 56) * 0.2
        half = 40 * min(1, ((y + 2) / 42) ** 0.6) + 6 * math.sin(y / 17)
        inside = min(half - abs(x - 54 - 6 * math.sin(y / 25)), y - 3, ragged - y)
        lights = max(5 - math.hypot((x - 34) * 0.9, (y - 40 - (x - 34) * 0.4) * 1.5), 5 - math.hypot((x - 52) * 0.9, (y - 42 + (x - 52) * 0.4) * 1.5))
        maw = min(11 - abs(x - 42), 5 - abs(y - 58 + 3 * abs((x % 7) - 3.5) / 3.5))
        return over(shape(lights, HURTS, 0), shape(maw, (14, 12, 28), 0),
                    shape(inside, cls.EDGE if inside < 7 and x < 50 else cls.DEEP if math.sin(x / 7 + y / 19) > 0.5 or 22 < y < 66 and x < 62 else cls.VEIL, 2.5))

    @classmethod
    def claw(cls, x, y):
        """An arm to the left with three nails."""
        arm = min((5 + x * 0.09) - abs(y - 22 - 4 * math.sin(x / 14)), x - 20, 74 - x)
        nails = max(min(3.4 * min(1, x / 18) - abs(y - 22 - (28 - x) * lean), 30 - x) for lean in (-0.5, 0, 0.5))
        return over(shape(nails, (206, 214, 226), 1), shape(arm, cls.VEIL, 2.5))

    sizes = {'veil': (110, 142), 'claw': (78, 46)}
    bones = [('root', None, 0, 0), ('body', 'root', 0, 0.2), ('clawBack', 'body', 0.02, 0.72), ('clawFront', 'body', 0.06, 0.66)]
    slots = [('clawBack', 'claw', -0.32, 0), ('body', 'veil', 0, 0.7), ('clawFront', 'claw', -0.32, 0)]
    motions = {
        'stand': (1.8, {'body': {**move('y', (0, 0), (0.9, 0.12), (1.8, 0)), **turn((0, -3), (0.9, 3), (1.8, -3))}, 'clawFront': turn((0, 50), (0.9, 62), (1.8, 50)),
                        'clawBack': turn((0, 60), (0.9, 50), (1.8, 60))}),
        'sink': (0.5, {'body': {**move('scaleX', (0, 1), (0.5, 0.1)), **move('scaleY', (0, 1), (0.5, 1.5))}}),
        'maul': (1.6, {'body': {**move('scaleX', (0, 0.1), (0.25, 1)), **move('scaleY', (0, 1.5), (0.25, 1)), **turn((0.25, -14), (0.55, -18), (0.65, 20), (0.9, 12), (1.6, 0)),
                                **move('x', (0.55, 0.1), (0.65, -0.35), (1.6, 0))},
                       'clawFront': turn((0.2, -60), (0.55, -80), (0.65, 50), (1.2, 50), (1.6, 50)), 'clawBack': turn((0.2, -50), (0.55, -70), (0.65, 60), (1.6, 60))}),
        'hurt': (0.25, {'body': {**turn((0, -20), (0.25, 0)), **move('scaleX', (0, 1.2), (0.25, 1))}, 'clawFront': turn((0, -30), (0.25, 50))}),
        'dead': (0.8, {'body': {**move('scaleX', (0, 1), (0.2, 1.3), (0.8, 0.05)), **move('scaleY', (0, 1), (0.2, 0.8), (0.8, 1.6))}, 'clawFront': turn((0, -90), (0.6, 60)),
                       'clawBack': turn((0, -110), (0.6, 60))}),
    }


class Watcher:
    """A lantern that went out, and looks for who has light."""
    IRON, SHADE, GLASS, DARK, RUST = (118, 130, 138), (80, 92, 106), (44, 52, 78), (24, 26, 46), (138, 98, 80)

    @classmethod
    def cage(cls, x, y):
        dx = x - 50
        roof, ring = taper(dx, y - 16, 18, 84, 24), 4 - abs(math.hypot(dx, y - 11) - 8)
        foot, glass = taper(dx, y - 98, 70, 46, 14), min(taper(dx, y - 38, 70, 56, 62), 99)
        bar = min(abs(abs(dx) - 24 + (y - 38) * 0.08), abs(abs(dx) - 33 + (y - 38) * 0.12)) < 2.4 and glass > 0
        iron = shape(max(roof, ring, foot), cls.RUST if (x // 8 + y // 6) % 7 == 0 else cls.SHADE if dx > 16 else cls.IRON)
        return over(iron, shape(1, cls.SHADE, 0) if bar else NOTHING, shape(glass, cls.DARK if math.hypot(dx, y - 68) < 26 else cls.GLASS, 2))

    @classmethod
    def eye(cls, x, y):
        away = math.hypot(x - 22, y - 22)
        pupil = abs(x - 17) < 3.4 and abs(y - 22) < 11 - abs(x - 17)
        return shape(19 - away, OUTLINE if pupil else HURTS if math.hypot(x - 17, y - 22) < 11 else EYE, 2.5)

    @classmethod
    def chain(cls, x, y):
        link = y % 18
        ring = 2.6 - abs(math.hypot((x - 10) / 0.62, link - 9) - 8) if int(y / 18) % 2 else min(2 - abs(x - 10), 9 - abs(link - 9))
        return shape(ring, cls.IRON, 0.9)

    sizes = {'cage': (100, 114), 'eye': (44, 44), 'chain': (20, 90)}
    bones = [('root', None, 0, 0), ('body', 'root', 0, 0.6), ('eye', 'body', -0.02, -0.1), ('chain', 'body', 0, -0.52)]
    slots = [('chain', 'chain', 0, -0.42), ('body', 'cage', 0, 0), ('eye', 'eye', 0, 0)]
    motions = {
        'stand': (2.4, {'body': {**move('y', (0, 0), (1.2, 0.14), (2.4, 0)), **turn((0, -4), (1.2, 4), (2.4, -4))}, 'chain': turn((0, 10), (1.2, -10), (2.4, 10)),
                        'eye': {**move('x', (0, 0), (0.5, -0.08), (1.3, -0.08), (1.6, 0.08), (2.4, 0)), **move('scaleY', (1.3, 1), (1.4, 0.1), (1.5, 1))}}),
        'gaze': (3.2, {'body': {**turn((0, 0), (0.4, 6), (2.4, 6), (3.2, 0)), **move('x', (0, 0), (0.9, 0), (0.95, 0.1), (2.2, 0.06), (2.6, 0))},
                       'eye': {axis: {'keys': [[0, 1], [0.5, 0.6], [0.85, 0.5], [0.95, 1.4], [2.2, 1.3], [2.5, 0.5], [3.2, 1]]} for axis in ('scaleX', 'scaleY')},
                       'chain': turn((0, 0), (0.9, 0), (1, 40), (2.2, 26), (3.2, 0))}),
        'blink': (2.2, {'body': turn((0, 0), (0.5, -14), (1, -8), (1.5, -13), (2.2, 0)), 'eye': move('scaleY', (0, 0.5), (0.3, 0.06), (1, 0.3), (1.2, 0.06), (1.8, 0.06), (2.2, 1)),
                        'chain': turn((0, 26), (0.6, -30), (1.2, 16), (2.2, 0))}),
        'hurt': (0.25, {'body': turn((0, 24), (0.25, 0)), 'eye': move('scaleY', (0, 0.2), (0.25, 1)), 'chain': turn((0, -40), (0.25, 0))}),
        'dead': (0.8, {'body': {**turn((0, 0), (0.6, 96)), **move('y', (0, 0), (0.5, -0.35))}, 'eye': move('scaleY', (0, 1), (0.3, 0)), 'chain': turn((0, 0), (0.5, -80))}),
    }


class Heron:
    """It stands in the water and waits for something to move."""
    PLUME, SHADE, PALE, DARK, BILL, SHANK = (116, 138, 156), (80, 100, 122), (194, 206, 206), (44, 54, 78), (182, 172, 126), (142, 134, 106)

    @classmethod
    def body(cls, x, y):
        """An egg with its tail to the right."""
        dx, dy = x - 48, y - 32 - (x - 48) * 0.16
        half = 25 * max(0, 1 - (dx / (47 if dx < 0 else 76)) ** 2) ** (0.5 if dx < 0 else 1.1)
        return shape(min(half - abs(dy), dx + 47), cls.PALE if dy > 11 and dx < 24 else cls.SHADE if dy > 6 or dx > 34 else cls.PLUME)

    @classmethod
    def wing(cls, x, y):
        """It hangs on its upper left corner, and ends in dark feathers."""
        middle, half = 24 + x * 0.2, 22 * min(1, x / 16) ** 0.6 * max(0, 1 - max(0, x - 40) / 70) ** 0.7
        inside = min(half + (3 * abs(math.sin(x / 8.5)) if y > middle and x > 22 else 0) - abs(y - middle), 107 - x)
        return shape(inside, cls.DARK if y > middle + 9 - x * 0.05 or x > 78 else cls.SHADE if y > middle + 2 * math.sin(x / 6) else cls.PLUME, 2.5)

    @classmethod
    def neck(cls, x, y):
        """Wider below, where it begins."""
        inside = min(8.5 + y * 0.045 - abs(x - 14), box(x, y, 1, 0, 27, 64, 10))
        return shape(inside, cls.DARK if x < 10 and y % 13 < 5 else cls.SHADE if x > 18 else cls.PALE, 2.5)

    @classmethod
    def head(cls, x, y, eye=(226, 196, 110)):
        bill = min((x - 1) * 0.125, 7.5) - abs(y - 23 - (x - 60) * 0.02) if x < 76 else 0
        crest = min(3.6 * (1 - (x - 88) / 46) - abs(y - 15 - (x - 88) * 0.2 - ((x - 88) / 15) ** 2 * 0.8), x - 86) if x > 86 else 0
        away = math.hypot(x - 75, y - 19)
        return over(shape(4.4 - away, OUTLINE if away < 1.5 else eye, 1), shape(crest, cls.DARK, 0.8),
                    shape(14 - math.hypot((x - 82) / 1.25, y - 22), cls.DARK if y < 16.5 + (x - 82) * 0.14 else cls.PALE, 2.5), shape(bill, cls.BILL if y < 24 else cls.SHANK, 2))

    @classmethod
    def glare(cls, x, y):
        """While it looks."""
        away = math.hypot(x - 75, y - 19)
        return over((*HURTS, round(210 * max(0, 1 - away / 15) ** 1.5)) if away > 4 else NOTHING, cls.head(x, y, HURTS))

    @classmethod
    def thigh(cls, x, y):
        return over(shape(5 - math.hypot(x - 11, y - 52), cls.SHANK, 1.8), shape(min(11 - y * 0.19 - abs(x - 11), y + 4, 50 - y), cls.SHADE if y < 24 else cls.SHANK, 1.8))

    @classmethod
    def shin(cls, x, y):
        return shape(max(min(4.4 - abs(x - 22), y, 58 - y), min(4 - abs(y - 57 + abs(x - 22) * 0.04), x - 1, 34 - x)), cls.SHANK, 1.6)

    @classmethod
    def tucked(cls, x, y):
        """With its toes folded."""
        return shape(max(min(3.6 - abs(x - 22), y, 58 - y), min(3.2 - abs(x - 22 - (y - 52) * 0.5), y - 46, 60 - y)), cls.SHANK, 1.6)

    sizes = {'head': (136, 46), 'glare': (136, 46), 'body': (126, 74), 'wing': (108, 72), 'neck': (28, 64), 'thigh': (22, 58), 'shin': (36, 62), 'tucked': (36, 62)}
    bones = [('root', None, 0, -0.08), ('hips', 'root', 0, 1.26), ('thighBack', 'hips', 0.1, -0.14), ('shinBack', 'thighBack', 0, -0.5), ('thighFront', 'hips', 0, -0.14),
             ('shinFront', 'thighFront', 0, -0.5), ('body', 'hips', 0, 0), ('neck', 'body', -0.34, 0), ('throat', 'neck', 0, 0.5), ('head', 'throat', 0, 0.5), ('wing', 'body', -0.3, 0.16)]
    slots = [('shinBack', 'shin tucked', -0.04, -0.28), ('thighBack', 'thigh', 0, -0.24), ('throat', 'neck', 0, 0.25), ('neck', 'neck', 0, 0.25), ('head', 'head glare', -0.14, 0),
             ('body', 'body', 0.12, 0), ('shinFront', 'shin', -0.04, -0.28), ('thighFront', 'thigh', 0, -0.24), ('wing', 'wing', 0.48, -0.22)]

    @staticmethod
    def crane(*keys, loops=False):
        """The neck's lower and upper half and the bill, each by how it leans, seen from the ground: (time, low, high, bill)."""
        return {'neck': turn(*((time, low) for time, low, _, _ in keys), loops=loops), 'throat': turn(*((time, high - low) for time, low, high, _ in keys), loops=loops),
                'head': turn(*((time, bill - high) for time, _, high, bill in keys), loops=loops)}

    @staticmethod
    def leg(side, *keys, loops=False):
        """How the upper and the lower half lean: (time, high, low)."""
        return {f'thigh{side}': turn(*((time, high) for time, high, _ in keys), loops=loops), f'shin{side}': turn(*((time, low - high) for time, high, low in keys), loops=loops)}

    ON_ONE = {**leg('Back', (0, -40, 66)), **leg('Front', (0, 9, -7))}
    TUCKED, GLARES = {'shinBack': [(0, 'tucked')]}, {'head': [(0, 'glare')]}
    motions = {
        'stand': (3, {**crane((0, 40, -24, 4), (1.5, 44, -28, 0), (3, 40, -24, 4)), **ON_ONE, 'hips': move('y', (0, 0), (1.5, -0.02), (3, 0)), 'wing': turn((0, 0), (1.5, 2), (3, 0))}, TUCKED),
        # Step by step: each foot stays where it is until the other one has arrived.
        'run': (1.1, {**crane((0, 40, -24, 4), (0.28, 52, -10, 2), (0.55, 40, -24, 4), (0.83, 52, -10, 2), (1.1, 40, -24, 4)),
                      **leg('Front', (0, -22, -26), (0.55, 22, 14), (0.7, 6, 70), (0.9, -46, 20), (1.1, -22, -26)), **leg('Back', (0, 22, 14), (0.15, 6, 70), (0.35, -46, 20), (0.55, -22, -26), (1.1, 22, 14)),
                      'hips': move('y', (0, -0.06), (0.28, 0.02), (0.55, -0.06), (0.83, 0.02), (1.1, -0.06))}),
        # Higher and higher, and then it only looks.
        'watch': (2.6, {**crane((0, 40, -24, 4), (0.2, 46, -30, 6), (0.5, 8, -6, 2), (2.3, 6, -4, 4), (2.6, 40, -24, 4)), **ON_ONE, 'wing': turn((0, 0), (0.5, 14), (0.7, 8), (2.3, 8), (2.6, 0)),
                        'body': turn((0, 0), (0.5, -12), (2.3, -12), (2.6, 0))}, TUCKED | {'head': [(0, 'head'), (0.45, 'glare'), (2.35, 'head')]}),
        'stab': (1.3, {**crane((0, 6, -4, 4), (0.26, 30, -62, 8, ), (0.34, 84, 88, 6), (0.4, 80, 84, 8), (0.85, 80, 84, 8), (1.3, 40, -24, 4)),
                       'neck': {**turn((0, 6), (0.26, 30), (0.34, 84), (0.4, 80), (0.85, 80), (1.3, 40)), **move('scaleY', (0.26, 1), (0.34, 1.3), (0.85, 1.25), (1.3, 1))},
                       'body': {**turn((0, -12), (0.26, -20), (0.34, 16), (0.85, 14), (1.3, 0)), **move('x', (0, 0), (0.26, 0.16), (0.34, -0.3), (0.85, -0.26), (1.3, 0))},
                       'wing': turn((0, 8), (0.26, 6), (0.36, 46), (0.85, 30), (1.3, 0)), **leg('Back', (0, -40, 66), (0.26, -20, 40), (0.34, 48, 34), (0.85, 44, 30), (1.3, 8, -6)),
                       **leg('Front', (0, 9, -7), (0.34, -20, -34), (0.85, -18, -30), (1.3, 9, -7))}, {'head': [(0, 'glare'), (0.5, 'head')]}),
        # Down to the water, where something small is quicker than it is.
        'fish': (2.6, {**crane((0, 40, -24, 4), (0.4, 70, 104, 50), (0.9, 72, 106, 52), (1, 82, 124, 64), (1.12, 70, 104, 50), (1.6, 72, 106, 52), (1.7, 82, 124, 66), (1.82, 70, 104, 50), (2.2, 66, 100, 46), (2.6, 40, -24, 4)),
                       **leg('Back', (0, -40, 66), (0.35, 24, -4), (2.3, 24, -4), (2.6, -40, 66)), **leg('Front', (0, 9, -7), (0.35, -14, -24), (2.3, -14, -24), (2.6, 9, -7)),
                       'hips': move('y', (0, 0), (0.4, -0.05), (2.2, -0.05), (2.6, 0)), 'body': turn((0, 0), (0.4, 22), (2.2, 22), (2.6, 0)), 'wing': turn((0, 0), (0.4, -8), (2.2, -8), (2.6, 0))}),
        'drop': (0.8, {**crane((0, 30, -10, 10)), **leg('Back', (0, 30, 10)), **leg('Front', (0, -10, -40)), 'wing': turn((0, 50), (0.2, 74), (0.4, 50), (0.6, 74), (0.8, 50))}),
        'dropend': (0.25, {**crane((0, 60, -40, 10), (0.25, 40, -24, 4)), 'hips': move('y', (0, -0.12), (0.25, 0)), **leg('Back', (0, 30, -24), (0.25, 8, -6)), **leg('Front', (0, 30, -30), (0.25, 9, -7)), 'wing': turn((0, 40), (0.25, 0))}),
        'hurt': (0.3, {**crane((0, -6, -70, -40), (0.3, 40, -24, 4)), 'body': {**turn((0, -18), (0.3, 0)), **move('x', (0, 0.08), (0.3, 0))}, 'wing': turn((0, 60), (0.3, 0)), **leg('Back', (0, 26, -6), (0.3, 8, -6)), **leg('Front', (0, -24, -10), (0.3, 9, -7))}),
        # Its legs give way, and its neck comes down last.
        'dead': (1, {**crane((0, -6, -70, -40), (0.3, 10, -40, -30), (0.6, 74, 92, 14), (0.68, 68, 80, 0), (0.78, 76, 92, 10)), 'wing': turn((0, 60), (0.3, 74), (0.6, -6)), 'body': turn((0, -18), (0.4, 8), (0.5, 2)),
                     'hips': move('y', (0, 0), (0.15, 0.04), (0.45, -0.95)), **leg('Back', (0, 26, -6), (0.45, 82, 86)), **leg('Front', (0, -24, -10), (0.45, -80, -84))}),
    }


class Leech:
    """It drinks light, and grows on it. Three rings on a string."""
    SKIN, SHADE, SPOT, FULL = (104, 86, 116), (66, 56, 88), (168, 170, 118), (136, 106, 184)

    @classmethod
    def ring(cls, x, y, wide, high, colour, spots=2):
        """Soft, with folds that follow its round, and spots along its side."""
        dx, dy = (x - wide / 2) / (wide / 2 - 1), (y - high / 2) / (high / 2 - 1)
        fold = abs(math.sin(dx / math.sqrt(max(0.05, 1.05 - dy * dy)) * 4.4 + 0.8)) < 0.13 and dy > -0.5
        spot = any(math.hypot((dx - (i - (spots - 1) / 2) * 0.72) * wide, (dy + 0.22) * high * 1.3) < 7 for i in range(spots))
        wet = math.hypot((dx + 0.16) * 0.7, dy + 0.68) < 0.14
        return shape((1 - math.hypot(dx, dy)) * high / 2, (206, 202, 222) if wet else cls.SPOT if spot else cls.SHADE if fold or dy > 0.5 - 0.3 * dx * dx else colour)

    @classmethod
    def middle(cls, x, y):
        return cls.ring(x, y, 78, 62, cls.SKIN)

    @classmethod
    def sated(cls, x, y):
        """With light inside."""
        return over((*EYE, round(150 * max(0, 1 - math.hypot((x - 39) / 33, (y - 34) / 25)))), cls.ring(x, y, 78, 62, cls.FULL))

    @classmethod
    def tail(cls, x, y):
        """It ends in a foot that holds on."""
        return over(cls.ring(x, y, 60, 44, cls.SKIN, 1), shape(min(13 - math.hypot((x - 58) * 1.5, y - 33), 43 - y), cls.SHADE, 2.5))

    @classmethod
    def head(cls, x, y):
        """Its mouth is a ring of teeth at the left."""
        away, angle = math.hypot((x - 13) / 0.5, y - 30), math.atan2(y - 30, (x - 13) / 0.5)
        tooth = away > 4 + 9 * abs((angle * 6 / math.tau) % 1 - 0.5)
        mouth = shape(16 - away, (128, 88, 140) if away > 10.5 else (222, 218, 206) if tooth and away > 5 else (22, 16, 36), 2)
        return over(eyes(x, y, (30, 14), (43, 13), size=6), mouth, cls.ring(x - 4, y - 2, 62, 50, cls.SKIN, 0))

    sizes = {'middle': (78, 62), 'sated': (78, 62), 'tail': (72, 46), 'head': (68, 54)}
    bones = [('root', None, 0, -0.08, 0, 1.5), ('tail', 'root', 0.5, 0.24), ('middle', 'root', 0.04, 0.3), ('head', 'root', -0.42, 0.28)]
    slots = [('tail', 'tail', 0, 0), ('middle', 'middle sated', 0, 0), ('head', 'head', 0, 0)]

    motions = {
        'stand': (1.6, {'head': {**move('y', (0, 0.1), (0.8, 0.18), (1.6, 0.1)), **turn((0, -10), (0.5, 8), (1.1, -16), (1.6, -10))}, 'middle': squash((0, 1), (0.8, 0.94), (1.6, 1))}),
        # One end stays where it is while the other one moves.
        'run': (0.56, {'head': {**move('x', (0, -0.14), (0.28, 0.14), (0.42, -0.06), (0.56, -0.14)), **move('y', (0, 0), (0.28, 0), (0.42, 0.12), (0.56, 0))},
                       'middle': {**move('y', (0, 0), (0.28, 0.3), (0.56, 0)), **move('scaleX', (0, 1.1), (0.28, 0.72), (0.56, 1.1))},
                       'tail': {**move('x', (0, 0.14), (0.14, 0.02), (0.28, -0.2), (0.56, 0.14)), **move('y', (0, 0), (0.14, 0.1), (0.28, 0), (0.56, 0)), **turn((0, 0), (0.28, 26), (0.56, 0))}}),
        # Drawn together like a spring, and off.
        'leap': (0.9, {'head': {**move('x', (0, 0), (0.4, 0.3), (0.48, 0.32), (0.54, -0.24), (0.9, -0.1)), **move('y', (0, 0.1), (0.4, 0.34), (0.54, 0.1), (0.9, 0)), **turn((0, 0), (0.4, -34), (0.54, 10), (0.9, 0))},
                       'middle': {**move('scaleX', (0, 1), (0.4, 0.66), (0.54, 1.4), (0.9, 1)), **move('scaleY', (0, 1), (0.4, 1.34), (0.54, 0.74), (0.9, 1))},
                       'tail': {**move('x', (0, 0), (0.4, -0.28), (0.54, 0.3), (0.9, 0)), **turn((0, 0), (0.4, 30), (0.54, -8), (0.9, 0))}}),
        # What it swallows goes through it from one end to the other.
        'drink': (0.5, {'head': swell((0, 1), (0.08, 1.3), (0.2, 1), (0.5, 1)), 'middle': swell((0, 1), (0.12, 1), (0.2, 1.3), (0.32, 1), (0.5, 1)),
                        'tail': swell((0, 1), (0.24, 1), (0.32, 1.35), (0.44, 1), (0.5, 1)), 'root': turn((0, -16), (0.25, -10), (0.5, -16))}, {'middle': [(0, 'sated')]}),
        'grow': (1.2, {'middle': swell((0, 1), (0.2, 1.3), (0.35, 1.1), (0.55, 1.5), (0.7, 1.25), (0.9, 1.6), (1.2, 1)),
                       'head': {**move('x', (0, 0), (0.9, -0.2), (1.2, 0)), **turn((0, -20), (0.3, -46), (0.9, -46), (1.2, 0))}, 'tail': move('x', (0, 0), (0.9, 0.2), (1.2, 0))}, {'middle': [(0, 'sated')]}),
        # Up on its tail, and down with all that it has drunk.
        'flop': (1.9, {'middle': {**move('y', (0, 0), (0.6, 0.46), (0.72, 0.5), (0.8, -0.04), (1.9, 0)), **squash((0, 1), (0.6, 1.2), (0.8, 0.66), (0.95, 0.9), (1.9, 1))},
                       'head': {**move('x', (0, 0), (0.6, 0.42), (0.72, 0.46), (0.8, -0.3), (1.5, -0.2), (1.9, 0)), **move('y', (0, 0), (0.6, 1), (0.72, 1.06), (0.8, -0.08), (1.9, 0)), **turn((0, 0), (0.6, -60), (0.8, 20), (1.5, 14), (1.9, 0))},
                       'tail': {**move('x', (0, 0), (0.6, -0.24), (0.8, 0.1), (1.9, 0)), **turn((0, 0), (0.6, 24), (0.8, 0))}}, {'middle': [(0, 'sated')]}),
        'hurt': (0.25, {'middle': squash((0, 1.3), (0.25, 1)), 'head': {**move('x', (0, 0.24), (0.25, 0)), **turn((0, -40), (0.25, 0))}, 'tail': {**move('x', (0, -0.2), (0.25, 0)), **turn((0, 30), (0.25, 0))}}),
        'drop': (0.8, {'head': turn((0, -20), (0.4, 20), (0.8, -20)), 'tail': turn((0, 20), (0.4, -20), (0.8, 20))}), 'dropend': (0.25, {'middle': squash((0, 0.7), (0.25, 1))}),
        'dead': (0.8, {'head': {**move('x', (0, 0.2), (0.2, -0.1), (0.6, 0.05)), **turn((0, -40), (0.3, 30), (0.6, 10)), **squash((0.2, 1), (0.6, 0.5))}, 'middle': squash((0, 1.2), (0.2, 1.1), (0.6, 0.34)),
                       'tail': {**turn((0, 30), (0.3, -20), (0.6, 0)), **squash((0.2, 1), (0.6, 0.4))}, 'root': move('y', (0.2, 0), (0.6, -0.16))}),
    }


def of_night(draw):
    """The weaver: a spider that lives further up."""
    def pixel(x, y):
        red, green, blue, alpha = draw(x, y)
        return (red, green, blue, alpha) if max(red, green, blue) < 50 or green > 200 else (red * 2 // 5 + 12, green * 3 // 5 + 24, blue * 3 // 5 + 44, alpha)
    return pixel


def write(foe, width=256):
    """A slot bears the name of its bone, and shows its first part until a motion says otherwise: {slot: [(time, part)]}."""
    slots = [(bone, bone, {part: place for part in shown.split()}) for bone, shown, *place in foe.slots]
    motions = {}
    for name, (seconds, moved, *changes) in foe.motions.items():
        shown = [{slot: {'attachments': [{'time': time, 'attachment': part} for time, part in times]} for slot, times in change.items()} for change in changes]
        motions[name] = seconds, moved, *shown
    bones.write(foe.__name__, {part: getattr(foe, part) for part in foe.sizes}, foe.sizes, foe.bones, slots, motions, width)


def main():
    for foe in (Puffball, Toad, Shellback, Mender, Snatcher, Gloom, Watcher, Heron, Leech):
        write(foe)
    parts.write('Weaver', spider.WIDTH, spider.HEIGHT, {part: (of_night(draw), *place) for part, (draw, *place) in spider.PARTS.items()})


if __name__ == '__main__':
    main()
