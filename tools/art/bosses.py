#!/usr/bin/python3
"""Draws the willow, the beacon and the captain, and puts them on their bones: content/Actor/Skelda/*/. They look to the left; a
unit has 100 pixels."""

import math

import bones
import foes
from bones import move, turn
from figures import ARM, CAPE, HEAD, LEG
from foes import swell
from moves import BONES, moves
from shapes import NOTHING, OUTLINE, box, limit, over, shape, taper

HURTS, PALE = (190, 150, 255), (226, 236, 214)


class Willow:
    """A tree that has drunk from every lamp of the fens but one. What it drank still glows in its hollow."""
    BARK, DARK, LIGHT, MOSS = (96, 86, 86), (62, 56, 68), (132, 122, 110), (98, 138, 96)
    LEAF, DUSK, YOUNG = (84, 128, 94), (52, 90, 86), (128, 164, 112)
    EMBER, HEART = (240, 150, 62), (255, 226, 150)

    @classmethod
    def bark(cls, x, y, lit, dark):
        """Twisted grooves, lighter at the left."""
        groove = abs(math.sin((x + 13 * math.sin(y / 37)) / 8.6)) < 0.2
        return cls.DARK if groove or dark else cls.LIGHT if lit and abs(math.sin((x + 13 * math.sin(y / 37)) / 8.6)) > 0.5 else cls.BARK

    @classmethod
    def trunk(cls, x, y):
        """It parts into branches above; 200 wide and 290 high."""
        dx = x - 100 - 9 * math.sin(y / 46)
        half = 43 + 34 * max(0, (74 - y) / 74) ** 1.6 + 22 * max(0, (y - 220) / 70) ** 2 + 3 * math.sin(y / 13)
        fork = 20 - math.hypot(dx * 0.8, (y + 2) * 0.62) if y < 40 else 0
        hole = 22 - math.hypot((dx - 1) * 1.25, (y - 216) * 0.72 + 2 * math.sin(dx / 4))
        inside = min(half - abs(dx), y, 289 - y, -fork + 99 if fork <= 0 else -fork)
        return over(shape(hole, (26, 18, 30), 2), shape(inside, cls.MOSS if y < 30 + 8 * math.sin(x / 6) and dx < 20 else cls.bark(dx, y, dx < -16, dx > 27), 4))

    @classmethod
    def face(cls, x, y, awake=True):
        """Two hollow eyes under heavy brows, and a maw; 120 wide and 116 high."""
        eyes = max(15 - math.hypot((x - 30 - side * 52) * 0.95, (y - 34) * 1.05) for side in (0, 1))
        slant = min(y - 26 - (x - 30) * 0.34, 99) if x < 56 else y - 26 + (x - 82) * 0.34
        maw = min(16 - abs(y - 84 + 0.012 * (x - 56) ** 2) * 1.1 - 0.012 * (x - 56) ** 2 - abs((x + (5 if y < 80 else 0)) % 12 - 6) * 1.1, 40 - abs(x - 56)) + 2
        if not awake:
            lids = max(min(2.4 - abs(y - 34 - side * 2 + 0.02 * (x - 30 - side * 52) ** 2 - 4), 15 - abs(x - 30 - side * 52)) for side in (0, 1))
            return shape(max(lids, min(2.2 - abs(y - 84 + 0.01 * (x - 54) ** 2), 24 - abs(x - 54))), (24, 18, 32), 0)
        glow = max(min(5.5 - math.hypot(x - 27 - side * 50, (y - 38) * 1.1), slant) for side in (0, 1))
        return over(shape(glow, HURTS, 0), shape(min(max(eyes, 0), slant + 2) if eyes > 0 else 0, (18, 14, 28), 1), shape(maw, (18, 14, 28), 1.5))

    @classmethod
    def asleep(cls, x, y):
        return cls.face(x, y, False)

    @classmethod
    def ember(cls, x, y):
        """What is left of many flames, 90 wide and high."""
        flames = max(8 - i % 2 * 2 - math.hypot((x - 45 - 9 * math.sin(i * 2.4)) * 1.3, y - 52 + 7 * math.cos(i * 1.7) + max(0, 45 - y) * 0.3) for i in range(6))
        away = math.hypot(x - 45, (y - 47) * 0.86)
        return over(shape(flames, cls.HEART if flames > 4 else cls.EMBER, 0), (*cls.EMBER, round(150 * max(0, 1 - away / 44) ** 1.6)))

    @classmethod
    def roots(cls, x, y):
        """They hold on to the ground, and don't move with the rest; 360 wide and 120 high."""
        layers, up = [], 112 - y
        for start, reach, high in ((22, 62, 34), (-30, -80, 40), (44, 96, 52), (-52, -112, 60), (66, 96, 76), (-72, -92, 84)):
            along = (x - 180 - start) / reach
            far = min(1, max(0, along))
            middle = high * (1 - far) ** 2.2 + 5 * math.sin(far * 9 + high) * far
            inside = (19 - 13 * far) - math.hypot((up - middle) * (0.72 + 0.28 * far), (along - far) * reach)
            layers.append(shape(min(inside, 118 - y), cls.MOSS if up - middle > 6 - 5 * far and high > 45 else cls.DARK if up < middle - 3 or reach > 0 and far > 0.5 else cls.LIGHT if reach < 0 else cls.BARK, 3))
        mound = 26 * max(0, 1 - (abs(x - 180) / 120) ** 2) + 2 * math.sin(x / 5)
        return over(*layers, shape(min(mound - up + 2, 118 - y), cls.MOSS if up > mound - 7 else cls.DARK, 3))

    @classmethod
    def leaf(cls, x, y, top, tip, strand):
        """How far inside one of those that hang one below the other, and its colour. Upper ones lie on lower ones."""
        for row in (math.floor((y - top) / 15) - 1, math.floor((y - top) / 15)):
            down = (y - top - row * 15) / 29
            inside = 9.5 * math.sin(math.pi * min(1, down) ** 0.75) - abs(x - 3 * math.sin(row * 2.3 + strand)) if row >= 0 and 0 <= down <= 1 and top + row * 15 < tip else 0
            if inside > 0:
                number = (strand * 5 + row * 3 + strand * row) % 7
                return inside, cls.YOUNG if number == 0 and row < 5 else cls.DUSK if number > 4 or y > tip - 12 or inside < 1.4 else cls.LEAF
        return 0, cls.DUSK

    @classmethod
    def crown(cls, x, y):
        """A roof of hanging leaves, 370 wide and 230 high; it leaves the face free."""
        best = (0, cls.DUSK)
        for strand in range(round((x - 14) / 12) - 1, round((x - 14) / 12) + 2):
            side = abs(strand * 12 + 14 - 185) / 172
            top, tip = 14 + 66 * side ** 2.4 + 7 * math.sin(strand * 1.9), 104 + 92 * side ** 1.2 + 22 * math.sin(strand * 2.7)
            best = max(best, cls.leaf(x - strand * 12 - 14, y, top, tip, strand)) if side <= 1 else best
        return shape(best[0] + 1.5 if best[0] > 0 else 0, best[1], 2.6)

    @classmethod
    def strands(cls, x, y):
        """What hangs from it, 84 wide and 180 high."""
        best = (0, cls.DUSK)
        for strand in range(5):
            best = max(best, cls.leaf(x - 12 - strand * 15, y, -8, 96 + 60 * math.sin(strand * 2.1 + 1), strand))
        return shape(best[0] + 1 if best[0] > 0 else 0, best[1], 2.2)

    @classmethod
    def arm(cls, x, y):
        """A branch from its shoulder, 60 wide and 130 high."""
        along = min(112, max(16, y))
        inside = 15 - along * 0.045 - math.hypot(x - 30 - 5 * math.sin(y / 26), y - along)
        return shape(inside, cls.MOSS if y < 30 + 5 * math.sin(x / 3) and x < 34 else cls.bark(x - 30, y, x < 27, x > 36), 3)

    @classmethod
    def hand(cls, x, y):
        """The rest of the branch, with long fingers; 90 wide and 136 high."""
        middle, along = 45 - 4 * math.sin(y / 22), min(76, max(12, y))
        inside = 11.5 - along * 0.05 - math.hypot(x - middle, y - along)
        for lean in (-0.5, -0.12, 0.36):
            away = x - middle - (y - 68) * lean - math.copysign(0.004, lean) * (y - 68) ** 2
            inside = max(inside, min(5.6 - (y - 68) * 0.07 - abs(away), y - 64, 122 + abs(lean) * 22 - y))
        return shape(inside, cls.DARK if x > middle + 4 else cls.BARK, 3)

    sizes = {'crown': (370, 232), 'trunk': (200, 290), 'strands': (84, 182), 'face': (120, 116), 'asleep': (120, 116), 'hand': (90, 136), 'arm': (60, 130), 'ember': (90, 90), 'roots': (360, 120)}
    bones = [('root', None, 0, -0.1, 0, 1.15), ('trunk', 'root', 0, 0.2), ('armBack', 'trunk', 0.56, 2.12), ('handBack', 'armBack', 0, -0.96), ('hollow', 'trunk', -0.01, 0.66), ('face', 'trunk', -0.03, 1.46),
             ('crown', 'trunk', 0, 2.56), ('veilBack', 'crown', 1.2, -0.28), ('veilFront', 'crown', -1.3, -0.26), ('armFront', 'trunk', -0.5, 2.08), ('handFront', 'armFront', 0, -0.96), ('roots', 'root', 0, 0)]
    slots = [('veilBack', 'strands', 0, -0.78), ('handBack', 'hand', 0, -0.52), ('armBack', 'arm', 0, -0.48), ('trunk', 'trunk', 0, 1.36), ('hollow', 'ember', 0, 0), ('face', 'face asleep', 0, 0),
             ('handFront', 'hand', 0, -0.52), ('armFront', 'arm', 0, -0.48), ('veilFront', 'strands', 0, -0.78), ('crown', 'crown', 0, 0.1), ('roots', 'roots', 0, 0.52)]

    @staticmethod
    def reach(*keys, late=0.08):
        """Both arms, away from the trunk; their hands come a little later: (time, angle, bend)."""
        hands = [(time + late if time else 0, bend) for time, _, bend in keys]
        return {'armFront': turn(*((time, -angle) for time, angle, _ in keys)), 'armBack': turn(*((time, angle) for time, angle, _ in keys)),
                'handFront': turn(*((time, -bend) for time, bend in hands)), 'handBack': turn(*hands)}

    @staticmethod
    def sway(*keys, late=0.25):
        """The roof of leaves, and what hangs from it after that."""
        veils = [(time + late if time else 0, -1.6 * angle) for time, angle in keys]
        return {'crown': turn(*keys), 'veilFront': turn(*veils), 'veilBack': turn(*veils)}

    ASLEEP = {'face': [(0, 'asleep')]}
    motions = {
        'stand': (3, {'trunk': turn((0, -1), (1.5, 1), (3, -1)), **sway((0, 1.5), (1.5, -1.5), (2.75, 1.5), late=0.25), **reach((0, 18, -14), (1.4, 23, -20), (2.9, 18, -14)),
                      'hollow': swell((0, 1), (0.5, 1.12), (0.9, 0.96), (1.6, 1.1), (2.2, 0.94), (3, 1))}),
        'sleep': (4, {'trunk': move('scaleY', (0, 1), (2, 1.012), (4, 1)), **sway((0, 0.6), (2, -0.6), (3.7, 0.6), late=0.3), **reach((0, 7, -5), (2, 9, -6), (3.9, 7, -5)), 'hollow': swell((0, 0.5), (2, 0.62), (4, 0.5))}, ASLEEP),
        # First the light in it, then its eyes, then all of it.
        'wake': (2.6, {'trunk': {**turn((0, 0), (0.9, 0), (1.05, -3), (1.2, 3), (1.35, -3), (1.5, 2), (1.8, 5), (2.6, -1)), **move('scaleY', (0, 1), (0.9, 0.98), (1.5, 1.06), (2.6, 1))},
                       **sway((0, 0), (0.9, 1), (1.1, -6), (1.3, 6), (1.5, -5), (1.8, 3), (2.3, 1.5)), **reach((0, 7, -5), (0.9, 10, -10), (1.6, 138, 22), (2, 128, 34), (2.5, 18, -14)),
                       'hollow': swell((0, 0.5), (0.5, 1.5), (0.7, 1.2), (1.5, 1.9), (2.6, 1))}, {'face': [(0, 'asleep'), (0.9, 'face')]}),
        'lash': (2, {'trunk': turn((0, 0), (0.62, 7), (0.74, 8), (0.86, -9), (1.3, -7), (2, 0)), **sway((0, 0), (0.62, -7), (0.9, 10), (1.4, 5), (1.7, 0)),
                     'armFront': turn((0, -18), (0.6, -146), (0.74, -152), (0.84, -52), (0.9, -44), (1.4, -46), (2, -18)), 'handFront': turn((0, 14), (0.62, -50), (0.76, -58), (0.9, -26), (1.4, -18), (2, 14)),
                     'armBack': turn((0, 18), (0.62, 118), (0.74, 122), (0.86, -34), (1.4, -30), (2, 18)), 'handBack': turn((0, -14), (0.62, 40), (0.76, 44), (0.9, -30), (1.4, -22), (2, -14)),
                     'face': {**move('scaleY', (0, 1), (0.74, 0.9), (0.84, 1.15), (1.4, 1))}}),
        'raise': (2.4, {'trunk': {**move('scaleY', (0, 1), (0.6, 1.05), (1.9, 1.05), (2.4, 1)), **turn((0, 0), (0.6, 2), (0.9, -2), (1.2, 2), (1.5, -2), (1.9, 1), (2.4, 0))}, **sway((0, 0), (0.6, 4), (0.9, -4), (1.2, 4), (1.5, -4), (1.9, 2), (2.1, 0)),
                        **reach((0, 18, -14), (0.55, 132, 24), (1.2, 142, 34), (1.9, 134, 26), (2.3, 18, -14)), 'hollow': swell((0, 1), (0.6, 1.6), (1.9, 1.5), (2.4, 1))}),
        'hurt': (0.25, {'trunk': turn((0, 3), (0.25, 0)), **sway((0, -5), (0.25, 0), late=0), **reach((0, 34, 10), (0.2, 18, -14), late=0.05), 'hollow': swell((0, 1.5), (0.25, 1))}),
        # What it drank goes where it belongs, and it sleeps again.
        'dead': (4, {'trunk': turn((0, 4), (0.3, -4), (0.5, 4), (0.7, -3), (1.2, 3), (3, 0)), **sway((0, -6), (0.3, 6), (0.5, -6), (0.8, 4), (1.4, -3), (3, 0)),
                        **reach((0, 34, 10), (0.7, 120, 30), (1.5, 132, 40), (2.6, 20, -10), (3.4, 7, -5)), 'hollow': swell((0, 1.5), (0.7, 1.9), (1.5, 2.4), (1.9, 0))}, {'face': [(0, 'face'), (2, 'asleep')]}),
        'rest': (4, {'trunk': move('scaleY', (0, 1), (2, 1.012), (4, 1)), **sway((0, 0), (1, 0.6), (2.6, -0.6), (3.7, 0), late=0.3), **reach((0, 7, -5), (2, 9, -6), (3.9, 7, -5))}, ASLEEP | {'hollow': [(0, '')]}),
    }


class Beacon:
    """The head of a lighthouse. It has seen nothing for a long time, and looks everywhere."""
    IRON, SHADE, COPPER, GREEN, GLASS, DEEP = (110, 122, 134), (74, 86, 104), (112, 148, 128), (82, 118, 108), (60, 66, 104), (24, 24, 48)

    @classmethod
    def lamp(cls, x, y):
        """Roof, glass and gallery, 230 wide and 250 high."""
        dx = x - 115
        roof = max(min(96 * math.sin(min(1, max(0, (y - 16) / 66)) * math.pi / 2) - abs(dx), 82 - y, y - 12), 8 - math.hypot(dx, y - 10))
        rim, gallery = box(x, y, 12, 76, 218, 92, 4), max(box(x, y, 8, 186, 222, 200, 4), taper(dx, y - 198, 150, 60, 50))
        rail = min(3 - abs(abs(dx) % 22 - 11), 99) if 162 < y < 188 and 78 < abs(dx) < 108 else 2.4 - abs(y - 164) if 76 < abs(dx) < 108 else 0
        glass, bar = min(76 - abs(dx), y - 90, 188 - y), 3.2 - min(abs(dx + 50), abs(dx - 50))
        iron = shape(max(rim, gallery, rail), cls.SHADE if dx > 40 or y > 204 else cls.IRON, 3)
        hood = shape(roof, cls.GREEN if abs(dx) % 32 < 3 or dx > 44 else cls.COPPER, 4)
        return over(iron, hood, shape(bar, cls.IRON, 0.8) if glass > 0 else NOTHING, shape(glass, cls.DEEP if math.hypot(dx, y - 138) < 40 else cls.GLASS, 2))

    @classmethod
    def lens(cls, x, y):
        """Rings of glass around a pupil, 90 wide and high."""
        dx, dy = x - 45, y - 45
        away = math.hypot(dx, dy)
        slit = max(abs(dx + 5) / 5, abs(dy) / 20) < 1
        return shape(42 - away, OUTLINE if slit else PALE if away < 15 else HURTS if away < 25 else (150, 160, 190) if abs(away - 33) < 3 else (104, 112, 160), 3)

    @classmethod
    def claw(cls, x, y):
        """An iron bracket that held it on its tower, 50 wide and 110 high."""
        arm, hook = min(7 - abs(x - 26 - 9 * math.sin(y / 28)), y - 1, 84 - y), 5.5 - abs(math.hypot(x - 20, y - 84) - 15) if y > 80 else 0
        return shape(max(arm, hook), cls.SHADE if (x + y) % 29 < 6 else cls.IRON, 2.5)

    sizes = {'lamp': (230, 250), 'lens': (90, 90), 'claw': (50, 110)}
    bones = [('root', None, 0, 0), ('body', 'root', 0, 1.3), ('lens', 'body', 0, -0.12), ('clawBack', 'body', 0.45, -0.95), ('clawFront', 'body', -0.45, -0.95)]
    slots = [('clawBack', 'claw', 0, -0.45), ('body', 'lamp', 0, 0), ('lens', 'lens', 0, 0), ('clawFront', 'claw', 0, -0.45)]
    LOOK = {axis: {'keys': [[0, 1], [0.8, 0.6], [1, 1.3], [4.6, 1.25], [5, 1]]} for axis in ('scaleX', 'scaleY')}
    motions = {
        'stand': (2.4, {'body': {**move('y', (0, 0), (1.2, 0.16), (2.4, 0)), **turn((0, -3), (1.2, 3), (2.4, -3))}, 'clawFront': turn((0, 8), (1.2, -8), (2.4, 8)),
                        'clawBack': turn((0, -8), (1.2, 8), (2.4, -8)), 'lens': {**move('x', (0, 0), (0.6, -0.2), (1.4, -0.2), (1.8, 0.2), (2.4, 0)), **move('scaleY', (1.4, 1), (1.5, 0.1), (1.6, 1))}}),
        'turn': (5, {'lens': {**LOOK, **turn((0, 0), (1, 0), (4.6, 270), (5, 360))}, 'body': move('y', (0, 0), (0.8, 0.2), (4.6, 0.2), (5, 0)),
                     'clawFront': turn((0, 0), (0.8, -60), (4.6, -60), (5, 0)), 'clawBack': turn((0, 0), (0.8, 60), (4.6, 60), (5, 0))}),
        'drop': (0.7, {'body': turn((0, 0), (0.4, 8), (0.7, 0)), 'clawFront': turn((0, 0), (0.4, -80)), 'clawBack': turn((0, 0), (0.4, 80)), 'lens': move('y', (0, 0), (0.3, -0.2))}),
        'fallen': (3, {'body': {**turn((0, -16), (0.2, -11), (0.5, -14), (2.3, -13), (2.7, 6), (3, 0)), **move('y', (0, -0.25), (2.4, -0.25), (3, 0))}, 'lens': move('scaleY', (0, 0.3), (0.4, 0.15), (2.3, 0.25), (2.6, 1)),
                       'clawFront': turn((0, -70), (2.4, -70), (3, 0)), 'clawBack': turn((0, 70), (2.4, 70), (3, 0))}),
        'hurt': (0.25, {'body': turn((0, 7), (0.25, 0)), 'lens': move('scaleY', (0, 0.2), (0.25, 1))}),
        'dead': (1.8, {'body': {**turn((0, 0), (0.8, -12), (1.4, -34)), **move('y', (0, 0), (0.8, 0.1), (1.3, -0.35))}, 'lens': {axis: {'keys': [[0, 1], [0.3, 1.6], [1, 0]]} for axis in ('scaleX', 'scaleY')},
                       'clawFront': turn((0, 0), (1, -90)), 'clawBack': turn((0, 0), (1, 90))}),
    }


class Captain:
    """Of the guard that stayed below when the water came. He moves as heroes do."""
    STEEL, SHADE, LIGHT, TABARD, GOLD, WEED = (120, 138, 144), (82, 98, 112), (176, 192, 190), (66, 104, 108), (168, 156, 104), (78, 120, 82)

    sizes = {'head': (92, 80), 'faint': (92, 80), 'body': (72, 98), 'arm': (28, 60), 'leg': (28, 60), 'cape': (70, 88), 'weapon': (176, 32), 'strike': (176, 32)}
    bones = {'glow': ('head', 0, 0.3)}
    slots = [('armBack', 'armBack', {'arm': ARM}), ('cape', 'cape', {'cape': CAPE}), ('legBack', 'legBack', {'leg': LEG}), ('legFront', 'legFront', {'leg': LEG}),
             ('body', 'body', {'body': (0, 0.42)}), ('head', 'head', {'head': HEAD, 'faint': HEAD}),
             ('weapon', 'weapon', {'weapon': (-0.74, 0), 'strike': (-0.74, 0)}), ('armFront', 'armFront', {'arm': ARM})]

    def head(self, x, y, is_awake=True):
        helmet = max(27 - math.hypot((x - 46) * 1.02, (y - 46) * 0.96), box(x, y, 22, 44, 66, 74, 7))
        visor = max(min(2.6 - abs(y - 48), 30 - abs(x - 40), 48 - x), min(2 - abs(x - 32), y - 52, 70 - y))
        plume = min(9 - abs(y - 20 - (x - 46) ** 2 / 60), x - 34, 88 - x)
        light = 3 - math.hypot(x - 30, (y - 48) * 1.6)
        return over(shape(light, HURTS, 0) if is_awake else NOTHING, shape(visor, (16, 18, 32), 0), shape(helmet, self.WEED if y > 66 + 3 * math.sin(x / 3) else self.LIGHT if x < 36 and y < 44 else self.SHADE if x > 54 else self.STEEL),
                    shape(plume, self.WEED))

    def faint(self, x, y):
        return self.head(x, y, False)

    def body(self, x, y):
        inside = taper(x - 36, y, 46, 58, 96)
        tabard = abs(x - 30 + y * 0.05) < 12 and y > 8
        return shape(inside, self.GOLD if 44 < y < 50 or tabard and math.hypot(x - 28, y - 28) < 7 else self.TABARD if tabard else self.SHADE if x > 44 or y % 17 < 2 else self.STEEL)

    def arm(self, x, y):
        return over(shape(13 - math.hypot(x - 13, (y - 10) * 1.1), self.LIGHT if x < 11 else self.STEEL, 2.5), shape(8 - math.hypot(x - 13, y - 51), self.SHADE), shape(box(x, y, 5, 4, 21, 48, 5), self.STEEL))

    def leg(self, x, y):
        return over(shape(box(x, y, 1, 46, 24, 58, 5), self.SHADE), shape(box(x, y, 5, 0, 22, 52, 5), self.LIGHT if 22 < y < 29 else self.STEEL))

    def cape(self, x, y):
        ragged = 84 - 9 * abs(math.sin(x / 6))
        return shape(min(taper(x - 30 - y * 0.1, y, 28, 56, 86), ragged - y), self.WEED if y > 60 + 6 * math.sin(x / 4) else (50, 76, 88))

    def weapon(self, x, y):
        blade, hilt = min(5.5 * min(1, (x - 1) / 22) - abs(y - 18), 150 - x), max(min(2.6 - abs(x - 150), 10 - abs(y - 18)), min(2.6 - abs(y - 18), x - 150, 170 - x))
        return over(shape(hilt, self.GOLD, 0.8), shape(blade, self.LIGHT if y < 18 else self.STEEL, 1.4))

    def strike(self, x, y):
        trail = 11 * (1 - x / 160) - abs(y - 10 + 5 * math.sin(x / 50)) if x > 20 else 0
        return over(self.weapon(x, y), (*HURTS, round(130 * limit(trail / 3))))

    def moves(self):
        """The blade points at whom he means, and leaves a trail when it strikes."""
        result = moves(hold=-24, free=0.4, tilt=10, over=True, pace=0.6, guard=1.8)
        result['dash'][1].update(armFront=turn((0, -60)), weapon=turn((0, 24)))
        for blow, hit in (('attack1', 0.12), ('attack2', 0.18), ('attack3', 0.12)):
            result[blow] = *result[blow][:2], {'weapon': {'attachments': [{'time': 0, 'attachment': 'weapon'}, {'time': hit - 0.03, 'attachment': 'strike'}, {'time': hit + 0.12, 'attachment': 'weapon'}]}}
        return result


def main():
    for boss in (Willow, Beacon):
        foes.write(boss, 512)
    captain = Captain()
    bones.write('Captain', {part: getattr(captain, part) for part in captain.sizes}, captain.sizes,
                [(name, *where) for name, where in (BONES | captain.bones).items()], captain.slots, captain.moves())


if __name__ == '__main__':
    main()
