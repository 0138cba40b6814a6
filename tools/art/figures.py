#!/usr/bin/python3
"""Draws the ferrywoman, the shade, the stranger and the watchman, and puts them on their bones: content/Actor/Skelda/*/. Each
stands in a way of his own and has a light of his own."""

import math

import bones
from bones import move, strike, turn
from moves import BONES, in_air, moves
from shapes import OUTLINE, box, light, limit, oval, over, shape, shut, taper, tones

ARM, LEG, HEAD, TRUNK, CAPE = (0, -0.27), (0, -0.3), (-0.04, 0.3), (0, 0.62), (0.405, 0.045, 85)


class Ferrywoman:
    """A wide hat, the long robe of her boat, a lamp at the belt, and a chain with a hook."""
    COAT, SHADE, FOLD, SKIN, STRAW, DUSK, BAND, HAIR = (
        (60, 92, 146), (40, 64, 112), (84, 120, 172), (232, 202, 178), (204, 184, 128), (166, 144, 96), (214, 110, 84), (54, 44, 66))
    IRON, WOOD, FLAME = (168, 184, 196), (124, 98, 74), (255, 206, 120)

    sizes = {'head': (96, 80), 'faint': (96, 80), 'body': (64, 66), 'skirt': (96, 92), 'arm': (28, 60), 'leg': (28, 60), 'cape': (70, 86), 'weapon': (40, 40),
             'strike': (176, 32), 'pole': (240, 12), 'lamp': (24, 34), 'glow': (90, 90)}
    bones = {'lamp': ('skirt', 0.26, -0.02), 'glow': ('lamp', 0, -0.16)}
    slots = [('armBack', 'armBack', {'arm': ARM}), ('cape', 'cape', {'cape': CAPE}), ('legBack', 'legBack', {'leg': LEG}), ('legFront', 'legFront', {'leg': LEG}),
             ('skirt', 'skirt', {'skirt': (0, -0.38)}), ('glow', 'glow', {'glow': (0, 0)}), ('lamp', 'lamp', {'lamp': (0, -0.12)}),
             ('body', 'body', {'body': TRUNK}), ('head', 'head', {'head': HEAD, 'faint': HEAD}),
             ('weapon', 'weapon', {'weapon': (-0.1, 0), 'strike': (-0.9, 0), 'pole': (0.02, 0)}), ('armFront', 'armFront', {'arm': ARM})]

    def head(self, x, y, is_awake=True):
        face = shape(oval(x, y, 43, 48, 20, 20), self.SKIN)
        cheek = (236, 164, 140, round(130 * limit((6 - math.hypot(x - 37, y - 56)) / 3)))
        eye = shape(oval(x, y, 33, 47, 2.8, 4.2), OUTLINE, 0) if is_awake else shut(x - 33, y - 48)
        hair = shape(box(x, y, 45, 30, 68, 78, 10), tones(self.HAIR, (1 - abs(x - 57 - math.sin(y / 8) * 2), (78, 64, 92))))
        brim = shape(min(46 - abs(x - 47), 6.5 - abs(y - 31 - ((x - 47) / 22) ** 2)), tones(self.STRAW, (y - 32 - ((x - 47) / 22) ** 2, self.DUSK)))
        crown = shape(taper(x - 47, y - 4, 16, 58, 28), tones(self.STRAW, (x - 56, self.DUSK), (y - 22, self.BAND)))
        return over(brim, crown, eye, cheek, face, hair)

    def faint(self, x, y):
        return self.head(x, y, False)

    def body(self, x, y):
        """Down to the belt."""
        return shape(taper(x - 32, y, 32, 48, 64), tones(self.COAT, (x - 40, self.SHADE), (1.5 - abs(x - 22 + y * 0.1), self.FOLD), (y - 50, self.BAND)))

    def skirt(self, x, y):
        """Wide folds to the ground."""
        fold = 2.2 * limit((y - 8) / 40) - min(abs(x - 48 - side * y) for side in (-0.3, -0.06, 0.2))
        hem = y - 80 - 2 * math.sin(x / 6)
        return shape(min(taper(x - 48, y, 46, 88, 89), 99), tones(self.COAT, (x - 56 - y * 0.08, self.SHADE), (fold, self.SHADE), (hem, self.FOLD)))

    def arm(self, x, y):
        return over(shape(box(x, y, 4, 0, 24, 47, 8), tones(self.COAT, (10 - x, self.FOLD), (y - 39, self.BAND))), shape(8.5 - math.hypot(x - 14, y - 50), self.SKIN))

    def leg(self, x, y):
        return over(shape(box(x, y, 2, 44, 25, 59, 6), (64, 50, 60)), shape(box(x, y, 7, 0, 23, 50, 4), (70, 74, 100)))

    def cape(self, x, y):
        return shape(taper(x - 30 - y * 0.08, y, 26, 52, 84), tones((48, 64, 106), (30 - x, (62, 80, 124))))

    def weapon(self, x, y):
        """The chain, coiled."""
        ring = math.hypot(x - 20, y - 20)
        return shape(4.4 - abs(ring - 13) if int(math.atan2(y - 20, x - 20) * 5) % 2 else 3 - abs(ring - 13), self.IRON, 1.5)

    def strike(self, x, y):
        """The chain in the air, with the hook at its end on the left."""
        hook = 4 - abs(math.hypot(x - 15, y - 16) - 9) if x < 15 or y < 16 else 0
        links = (5 if x % 14 < 9 else 2.4) - abs(y - 16) if 20 < x < 174 else 0
        return shape(max(hook, links), self.IRON, 1.5)

    def pole(self, x, y):
        """Of the boat."""
        return shape(min(4.5 - abs(y - 6), x, 240 - x), self.WOOD, 1.8)

    def lamp(self, x, y):
        ends = shape(max(box(x, y, 5, 5, 19, 10, 2), box(x, y, 4, 26, 20, 32, 2), 1.6 - abs(math.hypot(x - 12, y - 5) - 3.5)), (92, 88, 96), 1.5)
        return over(ends, shape(oval(x, y, 12, 18, 3, 5), (255, 246, 208), 0), shape(box(x, y, 4, 8, 20, 28, 4), self.FLAME, 2))

    def glow(self, x, y):
        return light(math.hypot(x - 45, y - 45), 45, self.FLAME, 120)

    def moves(self):
        result = moves(skirt=0.8)
        return result | {
            'lift': in_air(result['attack2']),
            'throw': (0.62, {'armFront': strike(0, 70, 0.26, -92, 0.62, 0.6), 'armBack': turn((0, 0), (0.26, -60), (0.62, -50)),
                             'body': turn((0, -10), (0.26, 10), (0.62, 6)), 'legFront': turn((0, 0), (0.26, -26)), 'cape': turn((0, 0), (0.3, 36), (0.62, 8))}),
            'pull': (0.4, {'armFront': turn((0, -92), (0.14, 30), (0.4, 0)), 'body': turn((0, 8), (0.14, -16), (0.4, 0)), 'legFront': turn((0, -30), (0.4, 0))}),
            **{f'hz_SP_DM{way}_1': fly(lean) for way, lean in ((6, 62), (9, 32), (8, 0), (3, 95), (2, 120))},
            **{f'hz_SP_DM{way}_2': hang(*how) for way, how in ((6, (16, 34)), (9, (-16, -30)), (8, (0, -20)), (3, (10, 16)), (2, (0, 8)))},
            **{f'hz_SP_DM{way}_2_end': let_go(lean) for way, lean in ((6, 24), (9, 12), (8, 0), (3, 36), (2, 36))},
            # She leans on the pole of her boat.
            'steer': (3.6, {'body': {**turn((0, 3), (1.8, 8), (3.6, 3)), **move('y', (0, 0), (1.8, -0.04), (3.6, 0))}, 'head': turn((0, -3), (1.9, -6), (3.6, -3)),
                            'armFront': turn((0, -74), (1.8, -60), (3.6, -74)), 'armBack': turn((0, -60), (1.8, -48), (3.6, -60)),
                            'weapon': turn((0, 0), (1.8, -20), (3.6, 0)), 'cape': turn((0, 2), (1.8, 8), (3.6, 2))},
                      {'weapon': {'attachments': [{'time': 0, 'attachment': 'pole'}]}}),
        }


def fly(lean):
    """Along the chain, arm first."""
    return 0.4, {'root': {**turn((0, lean)), **move('y', (0, 0.006 * lean)), **move('x', (0, 0.008 * lean))},
                 'armFront': turn((0, -172)), 'armBack': turn((0, 50)), 'cape': turn((0, 20)),
                 'legFront': turn((0, 10), (0.2, -4), (0.4, 10)), 'legBack': turn((0, -8), (0.2, 8), (0.4, -8))}


def hang(lean, legs):
    """From the chain, by one hand."""
    return 0.6, {'root': turn((0, lean)), 'armFront': turn((0, -176 - lean)), 'armBack': turn((0, 30), (0.3, 40), (0.6, 30)), 'skirt': turn((0, legs * 0.5)),
                 'legFront': turn((0, legs), (0.3, legs * 1.2), (0.6, legs)), 'legBack': turn((0, legs * 0.5)), 'cape': turn((0, legs * 0.6))}


def let_go(lean):
    """On with the swing."""
    return 0.4, {'root': turn((0, lean), (0.4, 0)), 'armFront': turn((0, -150), (0.4, -70)), 'armBack': turn((0, 70)), 'legFront': turn((0, -56), (0.4, -18)),
                 'legBack': turn((0, 30), (0.4, 14)), 'cape': turn((0, 30), (0.4, 60))}


class Shade:
    """A hood with two lights in it, rags over nothing, and knives. It never touches the ground."""
    CLOAK, DEEP, RIM, LIGHT, STEEL = (88, 78, 142), (52, 44, 92), (140, 132, 194), (190, 240, 228), (206, 220, 232)

    sizes = {'head': (92, 80), 'faint': (92, 80), 'body': (64, 66), 'skirt': (84, 92), 'arm': (26, 60), 'cape': (72, 88), 'weapon': (40, 40), 'strike': (172, 32),
             'glow': (84, 84)}
    bones = {'root': (None, 0, 0.02), 'glow': ('head', -0.1, 0.22)}
    slots = [('armBack', 'armBack', {'arm': ARM}), ('cape', 'cape', {'cape': CAPE}), ('skirt', 'skirt', {'skirt': (0, -0.38)}), ('body', 'body', {'body': TRUNK}),
             ('head', 'head', {'head': HEAD, 'faint': HEAD}), ('glow', 'glow', {'glow': (0, 0)}),
             ('weapon', 'weapon', {'weapon': (-0.1, 0), 'strike': (-0.9, 0)}), ('armFront', 'armFront', {'arm': ARM})]

    def head(self, x, y, is_awake=True):
        hood = taper(x - 46 + (58 - y) * 0.12, y - 4, 6, 58, 70)
        hollow = shape(oval(x, y, 37, 50, 16, 19), (18, 16, 34), 1)
        eyes = max(oval(x, y, 30, 48, 4, 2.6), oval(x, y, 43, 48, 4, 2.6)) if is_awake else -1
        return over(shape(eyes, self.LIGHT, 0), hollow, shape(hood, tones(self.CLOAK, (x - 52 + (58 - y) * 0.12, self.DEEP), (5 - hood + (46 - x) * 0.2, self.RIM))))

    def faint(self, x, y):
        return self.head(x, y, False)

    def body(self, x, y):
        return shape(taper(x - 32, y, 32, 46, 64), tones(self.CLOAK, (x - 40, self.DEEP), (2.6 - abs(y - 52), self.RIM)))

    def skirt(self, x, y):
        """Rags that end in smoke."""
        ragged = 90 - 26 * abs(math.sin(x / 8 + 0.4)) - abs(x - 42) * 0.3
        *paint, alpha = shape(min(taper(x - 42 - y * 0.06, y, 44, 58, 92), ragged - y), tones(self.CLOAK, (x - 50, self.DEEP), (y - 60, self.DEEP)))
        return (*paint, round(alpha * limit(1.25 - y / 92)))

    def arm(self, x, y):
        return over(shape(taper(x - 13, y, 15, 24, 48), tones(self.CLOAK, (10 - x, self.RIM))), shape(6.5 - math.hypot(x - 13, y - 50), self.DEEP))

    def cape(self, x, y):
        ragged = 84 - 16 * abs(math.sin(x / 7 + 0.6))
        return shape(min(taper(x - 30 - y * 0.12, y, 24, 60, 86), ragged - y), self.DEEP)

    def weapon(self, x, y):
        """A knife that points to the left."""
        blade = min(6.5 * min(1, (x - 2) / 14) - abs(y - 20), 27 - x)
        return over(shape(blade, self.STEEL, 1.5), shape(min(4 - abs(y - 20), x - 25, 38 - x), (92, 80, 116), 1.2))

    def strike(self, x, y):
        """The same, with what it leaves in the air."""
        trail = 8 * (1 - x / 170) - abs(y - 16 - 6 * math.sin(x / 55)) if x > 30 else 0
        blade = min(7.5 * min(1, (x - 2) / 20) - abs(y - 16), 44 - x)
        return over(shape(blade, self.STEEL, 1.5), (*self.LIGHT, round(150 * limit(trail / 3))))

    def glow(self, x, y):
        return light(math.hypot(x - 42, y - 42), 42, self.LIGHT, 70)

    def moves(self):
        result = moves(hits=(0.08, 0.15, 0.08), skirt=0.8)
        result['stand'][1]['root'] = move('y', (0, 0), (0.8, 0.05), (1.6, 0))
        result['lift'] = in_air(result['attack1'])
        result['run'][1].update(root=move('y', (0, 0.05)), body=turn((0, 20), (0.21, 22), (0.42, 20)))  # without steps
        for how in result.values():
            for leg in ('legFront', 'legBack'):
                how[1].pop(leg, None)
        return result


class Stranger:
    """A tall hat, a pale mask, and a long coat with a high collar. He is bent over his staff, whose bell puts lamps out, and
    keeps their last glimmer."""
    COAT, SHADE, EDGE, MASK, FELT, BAND, BRASS = (118, 122, 132), (82, 86, 100), (176, 178, 178), (236, 234, 224), (54, 56, 74), (150, 60, 62), (186, 158, 98)
    LIGHT = 214, 190, 255

    sizes = {'head': (92, 80), 'faint': (92, 80), 'body': (66, 66), 'skirt': (84, 66), 'arm': (28, 60), 'leg': (26, 60), 'cape': (70, 88), 'staff': (178, 40), 'glow': (80, 80)}
    bones = {'body': ('root', 0.06, 0.56, 8), 'skirt': ('body', 0, 0.4, -6), 'head': ('body', -0.02, 0.82, 2), 'grip': ('weapon', 0, 0), 'glow': ('grip', -0.78, 0)}
    slots = [('armBack', 'armBack', {'arm': ARM}), ('cape', 'cape', {'cape': CAPE}), ('legBack', 'legBack', {'leg': LEG}), ('legFront', 'legFront', {'leg': LEG}),
             ('skirt', 'skirt', {'skirt': (0, -0.25)}), ('body', 'body', {'body': TRUNK}), ('head', 'head', {'head': HEAD, 'faint': HEAD}),
             ('glow', 'glow', {'glow': (0, 0)}), ('weapon', 'grip', {'staff': (-0.04, 0)}), ('armFront', 'armFront', {'arm': ARM})]

    def head(self, x, y, is_awake=True):
        mask = shape(min(oval(x, y, 40, 51, 18, 21), 58 - x), tones(self.MASK, (x - 46, (204, 204, 204))))
        eye = shape(min(6 - abs(x - 32), 2.8 - abs(y - 47 - (x - 32) * 0.3)), OUTLINE, 0) if is_awake else shut(x - 32, y - 48)
        brim = shape(box(x, y, 17, 29, 76, 38, 3), self.FELT, 2.5)
        hat = shape(taper(x - 48 + (33 - y) * 0.08, y - 1, 40, 32, 33), tones(self.FELT, (34 - x, (80, 82, 104)), (y - 23, self.BAND)))
        collar = shape(min(taper(x - 50, y - 50, 14, 40, 28), x - 30), self.SHADE)
        return over(brim, hat, eye, mask, collar)

    def faint(self, x, y):
        return self.head(x, y, False)

    def body(self, x, y):
        return shape(taper(x - 33, y, 38, 50, 64), tones(self.COAT, (x - 42, self.SHADE), (1.8 - abs(x - 22 + y * 0.08), self.EDGE)))

    def skirt(self, x, y):
        """Two tails of the coat."""
        slit = abs(x - 30 + y * 0.1) - 1.2 - y * 0.06
        return shape(min(taper(x - 42, y, 48, 70, 64), slit + 40 - y if y > 20 else 99), tones(self.COAT, (x - 50, self.SHADE), (2 - slit, self.SHADE), (y - 57, self.EDGE)))

    def arm(self, x, y):
        return over(shape(8.5 - math.hypot(x - 14, y - 50), self.FELT), shape(taper(x - 14, y, 17, 24, 47), tones(self.COAT, (10 - x, self.EDGE), (y - 40, self.EDGE))))

    def leg(self, x, y):
        return shape(max(box(x, y, 6, 0, 21, 54, 3), box(x, y, 1, 46, 23, 59, 5)), self.FELT)

    def cape(self, x, y):
        return shape(min(taper(x - 30 - y * 0.1, y, 28, 46, 86), abs(x - 36 - y * 0.1) * 1.2 + 60 - y), self.SHADE)

    def staff(self, x, y):
        """Its bell is on the left."""
        bell = shape(taper(y - 20, x - 2, 36, 12, 26), tones(self.BRASS, (y - 22, (140, 112, 72)), (5 - x, (226, 204, 146))))
        return over(bell, shape(min(4.6 - abs(y - 20 + math.sin(x / 22)), x - 22, 177 - x), tones((112, 92, 84), (y - 21, (78, 64, 66))), 1.8))

    def glow(self, x, y):
        return light(math.hypot(x - 40, y - 40), 40, self.LIGHT, 120)

    def moves(self):
        result = moves(hold=-66, free=0.2, tilt=-100, over=True, skirt=0.7, slide=0.7)
        return result | {'lift': in_air(result['attack1'])}


class Watchman:
    """An old man with a white beard, a woollen cap, a coat that lamps have warmed, and a lantern. He only rests."""
    COAT, SHADE, SKIN, WOOL, BEARD, IRON, FLAME = (96, 102, 92), (68, 78, 76), (206, 176, 150), (134, 90, 70), (206, 208, 198), (62, 64, 66), (255, 214, 112)

    sizes = {'head': (92, 80), 'body': (72, 98), 'arm': (28, 60), 'leg': (26, 60), 'cape': (70, 86), 'weapon': (40, 44), 'glow': (100, 100)}
    bones = {'glow': ('weapon', -0.1, 0)}
    slots = [('armBack', 'armBack', {'arm': ARM}), ('cape', 'cape', {'cape': CAPE}), ('legBack', 'legBack', {'leg': LEG}), ('legFront', 'legFront', {'leg': LEG}),
             ('body', 'body', {'body': (0, 0.42)}), ('head', 'head', {'head': HEAD}), ('glow', 'glow', {'glow': (0, 0)}), ('weapon', 'weapon', {'weapon': (-0.1, 0)}),
             ('armFront', 'armFront', {'arm': ARM})]

    def head(self, x, y):
        face = shape(oval(x, y, 42, 44, 19, 19), self.SKIN)
        eye = shape(min(5 - abs(x - 33), 1.8 - abs(y - 42 + ((x - 33) / 4) ** 2)), OUTLINE, 0)  # it smiles
        brow = shape(min(6 - abs(x - 33), 2 - abs(y - 35)), self.BEARD, 0)
        nose = shape(6.5 - math.hypot(x - 24, y - 48), self.SKIN, 2)
        beard = shape(taper(x - 40 + (y - 50) * 0.15, y - 50, 42, 14, 29), tones(self.BEARD, (1 - abs(x - 40 - math.sin(y / 4)), (168, 172, 166))))
        cuff = shape(box(x, y, 20, 21, 68, 33, 6), self.BEARD)
        cap = shape(max(taper(x - 46, y - 4, 22, 44, 24), 8 - math.hypot(x - 50, y - 8)), self.WOOL)
        return over(cuff, cap, nose, brow, eye, beard, face)

    def body(self, x, y):
        return shape(taper(x - 36, y, 40, 64, 97), tones(self.COAT, (x - 44, self.SHADE), (y - 84, self.SHADE), (min(1.8 - abs(x - 26), 2.5 - abs(y % 18 - 3)), self.BEARD)))

    def arm(self, x, y):
        return over(shape(8.5 - math.hypot(x - 14, y - 50), self.SKIN), shape(box(x, y, 3, 0, 25, 47, 8), self.COAT))

    def leg(self, x, y):
        return over(shape(box(x, y, 1, 44, 24, 59, 6), self.IRON), shape(box(x, y, 5, 0, 22, 50, 4), (94, 84, 80)))

    def cape(self, x, y):
        return shape(taper(x - 30 - y * 0.06, y, 30, 48, 84), tones(self.SHADE, (3 - abs(y % 28 - 3), self.WOOL)))

    def weapon(self, x, y):
        """The lantern."""
        rim = shape(max(box(x, y, 7, 9, 33, 15, 2), box(x, y, 7, 35, 33, 41, 2), 2 - abs(math.hypot(x - 20, y - 8) - 6) if y < 9 else 0), self.IRON, 1.5)
        return over(rim, shape(oval(x, y, 20, 26, 5, 8), (255, 246, 208), 0), shape(box(x, y, 9, 12, 31, 38, 4), tones((236, 150, 62), (oval(x, y, 20, 25, 8, 10), self.FLAME)), 2))

    def glow(self, x, y):
        return light(math.hypot(x - 50, y - 50), 50, (255, 176, 84), 120)

    def moves(self):
        return {'rest': (3.2, {
            'body': {**move('y', (0, -0.38), (1.6, -0.42), (3.2, -0.38)), **turn((0, -6), (1.6, -9), (3.2, -6))},
            'legFront': {**turn((0, -84)), **move('y', (0, -0.33))}, 'legBack': {**turn((0, -78)), **move('y', (0, -0.31))},
            'head': turn((0, 4), (1.2, 6), (1.6, -6), (2.4, -6), (3.2, 4)), 'armFront': turn((0, -76), (1.6, -82), (3.2, -76)),
            'armBack': turn((0, -30), (1.6, -26), (3.2, -30)), 'weapon': turn((0, 82), (1.6, 90), (3.2, 82)), 'cape': turn((0, 4))})}


def main():
    for figure in (Ferrywoman(), Shade(), Stranger(), Watchman()):
        joints = [(name, *where) for name, where in (BONES | figure.bones).items()]
        bones.write(type(figure).__name__, {part: getattr(figure, part) for part in figure.sizes}, figure.sizes, joints, figure.slots, figure.moves())


if __name__ == '__main__':
    main()
