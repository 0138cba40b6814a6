#!/usr/bin/python3
"""Draws the willow, the beacon and the captain, and puts them on their bones: content/Actor/Skelda/*/. They look to the left; a
unit has 100 pixels."""

import math

import bones
import foes
from bones import move, turn
from figures import ARM, CAPE, HEAD, LEG
from moves import BONES, moves
from shapes import NOTHING, OUTLINE, box, over, shape, taper

HURTS, PALE = (190, 150, 255), (226, 236, 214)


class Willow:
    """A tree that has drunk from the fens for too long."""
    BARK, DARK, LIGHT, LEAF, DUSK, MOSS = (92, 84, 82), (60, 56, 64), (126, 116, 102), (92, 134, 92), (58, 96, 84), (104, 146, 96)

    @classmethod
    def trunk(cls, x, y):
        """With a face, and roots below; 230 wide and 270 high."""
        dx = x - 112
        half = 46 + 30 * max(0, (60 - y) / 60) ** 2 + 66 * max(0, (y - 196) / 70) ** 2.2 + 3 * math.sin(y / 13)
        root = 12 * abs(math.sin(dx / 15)) if y > 238 else 0
        hollow = max(17 - math.hypot((dx + 30 - side * 44) * 1.15, (y - 112 - side * 3) * 0.8 + abs(dx + 30 - side * 44) * 0.3) for side in (0, 1))
        glow = max(6 - math.hypot(dx + 33 - side * 44, y - 115) for side in (0, 1))
        maw = 21 - math.hypot((dx + 10) / 1.7, (y - 172) + 6 * math.sin(dx / 5)) * 1.1
        groove = abs(math.sin((dx + 9 * math.sin(y / 31)) / 9)) < 0.2
        return over(shape(glow, HURTS, 0), shape(max(hollow, maw), (18, 16, 30), 1.5),
                    shape(min(half - abs(dx), y - 2, 268 - y - root), cls.MOSS if y < 40 + 9 * math.sin(x / 6) or y > 232 + 8 * math.sin(x / 9) and dx < 30
                          else cls.DARK if groove or dx > 26 else cls.LIGHT if dx < -32 else cls.BARK, 4))

    @classmethod
    def crown(cls, x, y):
        """Hanging leaves, 330 wide and 230 high."""
        dx = x - 165
        dome = 104 - math.hypot(dx / 1.5, (y - 104))
        length = 120 + 84 * abs(math.sin(x / 21 + 0.8)) + 22 * math.sin(x / 6)
        strand = min(length - y, y - 60, 142 - abs(dx)) if abs((x + 5 * math.sin(y / 17)) % 15 - 7.5) < 5.6 and abs(dx) > 46 else 0
        return shape(max(dome if y < 122 + 16 * abs(math.sin(x / 16)) else 0, strand), cls.DUSK if math.sin(x / 4.6 + 1.6 * math.sin(y / 24)) + y / 150 > 0.95 else cls.LEAF, 3)

    @classmethod
    def arm(cls, x, y):
        """A branch that hangs down from its upper end, with fingers; 80 wide and 190 high."""
        middle = 44 + 12 * math.sin(y / 34)
        branch = min(13 - y * 0.04 - abs(x - middle), y - 1, 150 - y)
        fingers = max(min(5 - (y - 140) * 0.08 - abs(x - middle - (y - 138) * lean), y - 138, 188 - y) for lean in (-0.62, -0.1, 0.42))
        return shape(max(branch, fingers), cls.DARK if x > middle + 4 else cls.BARK, 3)

    sizes = {'trunk': (230, 270), 'crown': (330, 230), 'arm': (80, 190)}
    bones = [('root', None, 0, -0.1), ('trunk', 'root', 0, 0), ('crown', 'trunk', 0, 2.42), ('armBack', 'trunk', 0.6, 2.05), ('armFront', 'trunk', -0.55, 2)]
    slots = [('armBack', 'arm', 0, -0.85), ('trunk', 'trunk', 0, 1.32), ('crown', 'crown', 0, 0.05), ('armFront', 'arm', 0, -0.85)]

    @staticmethod
    def reach(*keys):
        """Both arms, away from the trunk."""
        return {'armFront': turn(*((time, -angle) for time, angle in keys)), 'armBack': turn(*keys)}

    motions = {
        'stand': (3, {'trunk': turn((0, -1), (1.5, 1), (3, -1)), 'crown': {**turn((0, 2), (1.5, -2), (3, 2)), **move('scaleY', (0, 1), (1.5, 1.03), (3, 1))},
                      **reach((0, 14), (1.5, 20), (3, 14))}),
        'lash': (2, {'trunk': turn((0, 0), (0.7, 9), (0.82, -12), (1.3, -9), (2, 0)), 'crown': turn((0, 0), (0.7, -12), (0.85, 16), (2, 0)),
                     'armFront': turn((0, -14), (0.6, -150), (0.72, -160), (0.84, -40), (1.4, -36), (2, -14)), 'armBack': turn((0, 14), (0.6, -100), (0.72, -120), (0.84, -50), (1.4, -40), (2, 14))}),
        'raise': (2.4, {'trunk': {**move('scaleY', (0, 1), (0.6, 1.07), (1.9, 1.07), (2.4, 1))}, 'crown': turn((0, 0), (0.6, 4), (0.9, -4), (1.2, 4), (1.5, -4), (1.9, 3), (2.4, 0)),
                        **reach((0, 14), (0.6, 150), (1.2, 160), (1.9, 150), (2.4, 14))}),
        'hurt': (0.25, {'trunk': turn((0, 4), (0.25, 0)), 'crown': turn((0, -7), (0.25, 0))}),
        'dead': (2, {'trunk': {**turn((0, 0), (0.5, -3), (1, 4), (1.8, 0)), **move('scaleY', (0, 1), (0.8, 0.97), (1.8, 0.5))}, 'crown': {**move('scaleY', (0, 1), (1.4, 0.4)), **move('y', (0, 0), (1.6, -0.5))},
                     **reach((0, 14), (0.4, 60), (1.2, 4))}),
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

    sizes = {'head': (92, 80), 'faint': (92, 80), 'body': (72, 98), 'arm': (28, 60), 'leg': (28, 60), 'cape': (70, 88), 'weapon': (40, 40), 'strike': (176, 32)}
    bones = {'glow': ('head', 0, 0.3)}
    slots = [('armBack', 'armBack', {'arm': ARM}), ('cape', 'cape', {'cape': CAPE}), ('legBack', 'legBack', {'leg': LEG}), ('legFront', 'legFront', {'leg': LEG}),
             ('body', 'body', {'body': (0, 0.42)}), ('head', 'head', {'head': HEAD, 'faint': HEAD}),
             ('weapon', 'weapon', {'weapon': (-0.1, 0), 'strike': (-0.9, 0)}), ('armFront', 'armFront', {'arm': ARM})]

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
        """The hilt, and the blade as far as it goes."""
        return over(shape(min(2.8 - abs(x - 28), 12 - abs(y - 20)), self.GOLD, 0.8), shape(min(5 - abs(y - 20), x - 1, 28 - x), self.LIGHT, 1.4), shape(min(2.6 - abs(y - 20), x - 28, 39 - x), self.SHADE, 0.8))

    def strike(self, x, y):
        trail = 11 * (1 - x / 160) - abs(y - 10 + 5 * math.sin(x / 50)) if x > 20 else 0
        blade, hilt = min(5.5 * min(1, (x - 1) / 22) - abs(y - 18), 150 - x), max(min(2.6 - abs(x - 150), 10 - abs(y - 18)), min(2.6 - abs(y - 18), x - 150, 170 - x))
        if max(blade, hilt) > 0:
            return over(shape(hilt, self.GOLD, 0.8), shape(blade, self.LIGHT if y < 18 else self.STEEL, 1.4))
        return (*HURTS, round(130 * min(1, trail / 3))) if trail > 0 else NOTHING


def main():
    for boss in (Willow, Beacon):
        foes.write(boss, 512)
    captain = Captain()
    bones.write('Captain', {part: getattr(captain, part) for part in captain.sizes}, captain.sizes,
                [(name, *where) for name, where in (BONES | captain.bones).items()], captain.slots, moves())


if __name__ == '__main__':
    main()
