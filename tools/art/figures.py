#!/usr/bin/python3
"""Draws the ferrywoman, the shade, the stranger and the watchman, and puts them on their bones: content/Actor/Skelda/*/. They
move alike, but for what they fight with, and the watchman only rests. They look to the left; a unit has 100 pixels."""

import itertools
import json
import math

import parts

SIZE = 256
OUTLINE = 14, 20, 34
NOTHING = 0, 0, 0, 0


def shape(inside, colour, edge=3):
    """A colour with an outline around it, by how far inside a point is."""
    if inside <= 0:
        return NOTHING
    return (*(OUTLINE if inside < edge else colour), round(255 * min(1, inside)))


def soft(inside, colour, edge=1):
    """With hardly an outline: for who only belongs to the place."""
    return shape(inside, colour, edge)


def over(*layers):
    """The first of them that covers the point."""
    return next((layer for layer in layers if layer[3]), NOTHING)


def box(x, y, left, top, right, bottom, corner=0):
    """How far inside a rounded box."""
    dx, dy = abs(x - (left + right) / 2) - (right - left) / 2 + corner, abs(y - (top + bottom) / 2) - (bottom - top) / 2 + corner
    return corner - math.hypot(max(dx, 0), max(dy, 0)) - min(max(dx, dy), 0)


def taper(x, y, top, bottom, height):
    """How far inside something that is so wide above and below; x = 0 is its middle."""
    half = (top + (bottom - top) * y / height) / 2
    return min(half - abs(x), y, height - y)


class Ferrywoman:
    """A wide hat, a long coat, and a chain with a hook."""
    COAT, SHADE, SKIN, STRAW, BAND, IRON = (52, 82, 132), (36, 58, 102), (232, 202, 178), (196, 176, 120), (214, 110, 84), (168, 184, 196)

    def head(self, x, y):
        face = shape(19 - math.hypot(x - 42, (y - 46) * 0.95), self.SKIN)
        eye = shape(3 - math.hypot((x - 33) * 1.5, y - 45), OUTLINE, 0)
        hair = shape(min(box(x, y, 44, 30, 66, 76, 9), 99), (54, 44, 66))
        brim = shape(min(46 - abs(x - 46), 6 - abs(y - 30 - ((x - 46) / 22) ** 2)), self.STRAW)
        crown = shape(taper(x - 46, y - 4, 14, 56, 27), self.BAND if y > 22 else self.STRAW)
        return over(brim, crown, eye, face, hair)

    def body(self, x, y):
        inside = taper(x - 36, y, 36, 66, 96)
        return shape(inside, self.BAND if 40 < y < 47 else self.SHADE if x > 44 or y > 78 + 5 * math.sin(x / 5) else self.COAT)

    def arm(self, x, y):
        return over(shape(box(x, y, 4, 0, 22, 46, 8), self.COAT), shape(8 - math.hypot(x - 13, y - 50), self.SKIN))

    def leg(self, x, y):
        return over(shape(box(x, y, 2, 44, 24, 58, 5), (44, 36, 48)), shape(box(x, y, 6, 0, 22, 50, 4), (70, 74, 100)))

    def cape(self, x, y):
        return shape(taper(x - 30 - y * 0.08, y, 26, 50, 84), (40, 52, 86))

    def weapon(self, x, y):
        """The chain, coiled."""
        ring = math.hypot(x - 20, y - 20)
        return shape(4 - abs(ring - 13) if int(math.atan2(y - 20, x - 20) * 5) % 2 else 2.6 - abs(ring - 13), self.IRON, 1)

    def strike(self, x, y):
        """The chain in the air, with the hook at its end on the left."""
        hook = 3.5 - abs(math.hypot(x - 14, y - 16) - 9) if x < 14 or y < 16 else 0
        links = (4.5 if x % 14 < 9 else 2) - abs(y - 16) if 20 < x < 170 else 0
        return shape(max(hook, links), self.IRON, 1)


class Shade:
    """A hood with two lights in it, rags, and knives."""
    CLOAK, DEEP, RIM, LIGHT, STEEL = (84, 74, 136), (46, 38, 82), (134, 126, 186), (190, 240, 228), (206, 220, 232)

    def head(self, x, y):
        hood = taper(x - 46 + (58 - y) * 0.12, y - 6, 5, 54, 66)
        hollow = 17 - math.hypot((x - 38) * 1.1, (y - 50) * 0.9)
        eyes = max(3.4 - math.hypot(x - 31, (y - 48) * 1.6), 3.4 - math.hypot(x - 43, (y - 48) * 1.6))
        return over(shape(eyes, self.LIGHT, 0), shape(hollow, (18, 16, 34), 1), shape(hood, self.RIM if hood < 7 and x > 46 else self.CLOAK))

    def body(self, x, y):
        ragged = 92 - 9 * abs(math.sin(x / 6.5))
        inside = min(taper(x - 36, y, 34, 56, 96), ragged - y)
        return shape(inside, self.DEEP if x > 42 else self.RIM if 36 < y < 41 else self.CLOAK)

    def arm(self, x, y):
        return over(shape(box(x, y, 5, 0, 21, 48, 7), self.CLOAK), shape(6.5 - math.hypot(x - 13, y - 51), self.DEEP))

    def leg(self, x, y):
        return shape(taper(x - 13, y, 18, 11, 58), self.DEEP)

    def cape(self, x, y):
        ragged = 82 - 13 * abs(math.sin(x / 7 + 0.6))
        return shape(min(taper(x - 30 - y * 0.12, y, 24, 60, 84), ragged - y), self.DEEP)

    def weapon(self, x, y):
        """A knife that points to the left."""
        blade = min(6 * min(1, (x - 2) / 14) - abs(y - 20), 27 - x)
        return over(shape(blade, self.STEEL, 1), shape(min(3.5 - abs(y - 20), x - 26, 38 - x), (70, 60, 90), 1))

    def strike(self, x, y):
        """The same, with what it leaves in the air."""
        trail = (8 * (1 - x / 170)) - abs(y - 16 - 6 * math.sin(x / 55)) if x > 30 else 0
        blade = min(7 * min(1, (x - 2) / 20) - abs(y - 16), 44 - x)
        if blade > 0:
            return shape(blade, self.STEEL, 1)
        return (*self.LIGHT, round(150 * min(1, trail / 3))) if trail > 0 else NOTHING


class Stranger:
    """A tall hat, a pale mask, a long coat with a high collar, and a staff with a bell that puts lamps out."""
    COAT, SHADE, EDGE, MASK, FELT, BRASS = (112, 116, 124), (78, 82, 94), (168, 170, 168), (236, 234, 224), (44, 46, 60), (150, 132, 92)

    def head(self, x, y):
        mask = shape(min(17 - math.hypot(x - 40, (y - 51) * 0.82), 58 - x), self.MASK)
        eye = shape(min(6 - abs(x - 32), 2.6 - abs(y - 47 - (x - 32) * 0.3)), OUTLINE, 0)
        brim = shape(min(28 - abs(x - 46), 4 - abs(y - 33)), self.FELT, 1)
        hat = shape(taper(x - 48 + (33 - y) * 0.08, y - 2, 34, 28, 32), self.BRASS if 25 < y < 30 else self.FELT)
        collar = shape(min(taper(x - 50, y - 50, 14, 40, 27), x - 30), self.SHADE)
        return over(brim, hat, eye, mask, collar)

    def body(self, x, y):
        inside = taper(x - 36, y, 40, 58, 97)
        return shape(inside, self.EDGE if abs(x - 27 + y * 0.08) < 2 else self.SHADE if x > 42 else self.COAT)

    def arm(self, x, y):
        return over(shape(8 - math.hypot(x - 13, y - 50), self.FELT), shape(taper(x - 13, y, 15, 22, 47), self.COAT if y < 40 else self.EDGE))

    def leg(self, x, y):
        return shape(max(box(x, y, 7, 0, 20, 52, 3), box(x, y, 2, 47, 22, 58, 4)), self.FELT)

    def cape(self, x, y):
        return shape(min(taper(x - 30 - y * 0.1, y, 28, 46, 86), abs(x - 36 - y * 0.1) * 1.2 + 60 - y), self.SHADE)

    def weapon(self, x, y):
        """The bell and the end of its staff."""
        bell = taper(y - 20, x - 2, 24, 7, 16)
        return over(shape(bell, self.BRASS), shape(min(2.6 - abs(y - 20), x - 15, 40 - x), self.FELT, 1))

    def strike(self, x, y):
        """The whole staff, swung."""
        bell = taper(y - 16, x - 2, 30, 8, 24)
        return over(shape(bell, self.BRASS), shape(min(3 - abs(y - 16), x - 20, 170 - x), self.SHADE, 1))


class Watchman:
    """An old man with a white beard, a woollen cap, a coat that lamps have warmed, and a lantern."""
    COAT, SHADE, SKIN, WOOL, BEARD, IRON, FLAME = (78, 84, 76), (56, 64, 62), (196, 168, 142), (118, 78, 62), (190, 194, 184), (48, 50, 50), (255, 214, 112)

    def head(self, x, y):
        face = soft(18 - math.hypot(x - 42, (y - 44) * 0.95), self.SKIN)
        eye = soft(min(5 - abs(x - 33), 1.8 - abs(y - 42 + ((x - 33) / 4) ** 2)), OUTLINE, 0)  # it smiles
        brow = soft(min(6 - abs(x - 33), 2 - abs(y - 35)), self.BEARD, 0)
        nose = soft(6 - math.hypot(x - 24, y - 48), self.SKIN, 2)
        beard = soft(min(taper(x - 40 + (y - 50) * 0.15, y - 50, 40, 12, 28), 30), self.BEARD)
        cuff = soft(box(x, y, 22, 22, 66, 32, 5), self.BEARD)
        cap = soft(max(taper(x - 46, y - 4, 20, 42, 24), 7 - math.hypot(x - 50, y - 7)), self.WOOL)
        return over(cuff, cap, nose, brow, eye, beard, face)

    def body(self, x, y):
        inside = taper(x - 36, y, 40, 62, 96)
        return soft(inside, self.BEARD if abs(x - 26) < 1.6 and y % 18 < 5 else self.SHADE if x > 44 or y > 84 else self.COAT)

    def arm(self, x, y):
        return over(soft(8 - math.hypot(x - 13, y - 50), self.SKIN), soft(box(x, y, 3, 0, 23, 46, 8), self.COAT))

    def leg(self, x, y):
        return over(soft(box(x, y, 2, 44, 24, 58, 5), self.IRON), soft(box(x, y, 5, 0, 22, 50, 4), (84, 74, 70)))

    def cape(self, x, y):
        return soft(taper(x - 30 - y * 0.06, y, 30, 48, 84), self.WOOL if y % 28 < 6 else self.SHADE)

    def weapon(self, x, y):
        """The lantern."""
        glass = soft(box(x, y, 10, 12, 30, 34, 4), self.FLAME if math.hypot(x - 20, (y - 24) * 0.7) < 7 else (236, 150, 62), 2)
        rim = soft(max(box(x, y, 7, 8, 33, 13, 1), box(x, y, 7, 33, 33, 38, 1), 1.8 - abs(math.hypot(x - 20, y - 8) - 6) if y < 8 else 0), self.IRON, 0)
        return over(rim, glass)

    def strike(self, x, y):
        return NOTHING


# Name: place in the picture and size
PARTS = {'head': (0, 0, 92, 78), 'body': (94, 0, 72, 98), 'arm': (168, 0, 26, 60), 'leg': (196, 0, 26, 60), 'cape': (0, 80, 70, 86),
         'weapon': (168, 62, 40, 40), 'strike': (72, 104, 172, 32)}


# ---- Bones and how they move

BONES = [('root', None, 0, -0.08),  # actors stand a little above the ground, their feet don't
         ('legBack', 'root', 0.09, 0.6), ('legFront', 'root', -0.08, 0.6), ('body', 'root', 0, 0.56),
         ('cape', 'body', 0.06, 0.84, -85), ('head', 'body', 0, 0.84), ('armBack', 'body', 0.1, 0.78), ('armFront', 'body', -0.05, 0.78),
         ('weaponBack', 'armBack', 0, -0.52), ('weapon', 'armFront', 0, -0.52),
         # These two swing behind the animation: NAME.json beside the skeleton. What swings points to the next bone with its x axis.
         ('hem', 'cape', 0.7, 0)]
SLOTS = [('armBack', 'arm'), ('weaponBack', ''), ('cape', 'cape'), ('legBack', 'leg'), ('legFront', 'leg'), ('body', 'body'), ('head', 'head'),
         ('weapon', 'weapon'), ('armFront', 'arm')]
# From a bone to the middle of what hangs on it, and how that is turned
PLACES = {'head': (-0.04, 0.3), 'body': (0, 0.42), 'arm': (0, -0.27), 'leg': (0, -0.3), 'cape': (0.405, 0.045, 85), 'weapon': (-0.1, 0),
          'strike': (-0.9, 0)}


def turn(*keys):
    return {'rotation': {'keys': [list(key) for key in keys]}}


def move(axis, *keys):
    return {axis: {'keys': [list(key) for key in keys]}}


def swing(dur, start, end, lean=12):
    """One blow: drawn back, through, and down again."""
    return dur, {'armFront': turn((0, start), (dur * 0.28, start * 1.25), (dur * 0.42, end), (dur * 0.7, end * 0.9), (dur, 0)),
                 'armBack': turn((0, 0), (dur * 0.42, 40), (dur, 0)), 'body': turn((0, -lean * 0.6), (dur * 0.42, lean), (dur, 0)),
                 'legFront': turn((0, 0), (dur * 0.42, -28), (dur, 0)), 'legBack': turn((0, 0), (dur * 0.42, 24), (dur, 0)),
                 'weapon': turn((0, 0), (dur * 0.42, 90), (dur * 0.7, 90), (dur, 0)), 'cape': turn((0, 0), (dur * 0.5, 26), (dur, 4))}


MOTIONS = {
    'stand': (1.6, {'body': move('y', (0, 0), (0.8, -0.025), (1.6, 0)), 'armFront': turn((0, -8), (0.8, -4), (1.6, -8)),
                    'armBack': turn((0, 8), (0.8, 4), (1.6, 8)), 'cape': turn((0, 2), (0.8, 6), (1.6, 2))}),
    'run': (0.6, {'legFront': turn((0, -42), (0.3, 40), (0.6, -42)), 'legBack': turn((0, 40), (0.3, -42), (0.6, 40)),
                  'armFront': turn((0, 38), (0.3, -40), (0.6, 38)), 'armBack': turn((0, -40), (0.3, 38), (0.6, -40)),
                  'body': {**turn((0, 12)), **move('y', (0, 0), (0.15, 0.05), (0.3, 0), (0.45, 0.05), (0.6, 0))},
                  'cape': turn((0, 34), (0.15, 42), (0.3, 34), (0.45, 42), (0.6, 34))}),
    'squat': (0.8, {'body': {**move('y', (0, -0.26)), **turn((0, 10))}, 'legFront': turn((0, -56)), 'legBack': turn((0, 50))}),
    'jump': (0.5, {'legFront': turn((0, -50)), 'legBack': turn((0, 22)), 'armFront': turn((0, -110)), 'armBack': turn((0, 60)), 'cape': turn((0, -6))}),
    'drop': (0.8, {'legFront': turn((0, -18)), 'legBack': turn((0, 14)), 'armFront': turn((0, -70)), 'armBack': turn((0, 80)),
                   'cape': turn((0, 60), (0.4, 72), (0.8, 60))}),
    'dropend': (0.12, {'body': move('y', (0, -0.2), (0.12, 0)), 'legFront': turn((0, -40), (0.12, 0)), 'legBack': turn((0, 36), (0.12, 0))}),
    'dash': (0.25, {'body': turn((0, 38)), 'legFront': turn((0, -64)), 'legBack': turn((0, 66)), 'armFront': turn((0, 70)), 'armBack': turn((0, 84)),
                    'cape': turn((0, 58))}),
    'attack1': swing(0.45, 70, -96), 'attack2': swing(0.55, -170, -62, 20), 'attack3': swing(0.6, 100, -100, 26),
    'skill': (0.7, {'armFront': turn((0, 0), (0.2, 60), (0.32, -94), (0.6, -90), (0.7, 0)), 'armBack': turn((0, 0), (0.32, -80), (0.7, 0)),
                    'body': turn((0, -10), (0.32, 8), (0.7, 0)), 'cape': turn((0, 0), (0.35, 40), (0.7, 4)),
                    'weapon': turn((0, 0), (0.26, 86), (0.6, 84), (0.7, 0))}),
    'guard': (0.8, {'armFront': turn((0, -96), (0.05, -78), (0.7, -74), (0.8, 0)), 'armBack': turn((0, -60), (0.7, -56), (0.8, 0)),
                    'body': {**turn((0, -8), (0.7, -6), (0.8, 0)), **move('y', (0, -0.08), (0.7, -0.08), (0.8, 0))},
                    'legFront': turn((0, -24), (0.7, -24), (0.8, 0)), 'legBack': turn((0, 26), (0.7, 26), (0.8, 0)),
                    'weapon': turn((0, -20), (0.7, -20), (0.8, 0)), 'cape': turn((0, 12), (0.8, 4))}),
    'hurt': (0.25, {'body': turn((0, -18), (0.25, 0)), 'head': turn((0, -16), (0.25, 0)), 'armFront': turn((0, -40), (0.25, 0))}),
    'push_back': (0.6, {'body': turn((0, -30), (0.3, -50)), 'legFront': turn((0, -50)), 'legBack': turn((0, -20)), 'armFront': turn((0, -70))}),
    'knockdown': (0.5, {'root': {**turn((0, -82)), **move('x', (0, 0.5)), **move('y', (0, 0.12))}}),
    'dead': (0.6, {'root': {**turn((0, 0), (0.25, -84)), **move('x', (0, 0), (0.25, 0.5)), **move('y', (0, 0), (0.25, 0.12))}}),
}


def fly(lean):
    """Along the chain, arm first."""
    return 0.4, {'root': {**turn((0, lean)), **move('y', (0, 0.006 * lean)), **move('x', (0, 0.008 * lean))},
                 'armFront': turn((0, -172)), 'armBack': turn((0, 50)), 'cape': turn((0, 20)),
                 'legFront': turn((0, 10), (0.2, -4), (0.4, 10)), 'legBack': turn((0, -8), (0.2, 8), (0.4, -8))}


def hang(lean, legs):
    """From the chain, by one hand."""
    return 0.6, {'root': turn((0, lean)), 'armFront': turn((0, -176 - lean)), 'armBack': turn((0, 30), (0.3, 40), (0.6, 30)),
                 'legFront': turn((0, legs), (0.3, legs * 1.2), (0.6, legs)), 'legBack': turn((0, legs * 0.5)), 'cape': turn((0, legs * 0.6))}


def let_go(lean):
    """On with the swing."""
    return 0.4, {'root': turn((0, lean), (0.4, 0)), 'armFront': turn((0, -150), (0.4, -70)), 'armBack': turn((0, 70)), 'legFront': turn((0, -56), (0.4, -18)),
                 'legBack': turn((0, 30), (0.4, 14)), 'cape': turn((0, 30), (0.4, 60))}


# What only one of them does. The digit is the way it goes, as on a number pad.
OWN_MOTIONS = {'Ferrywoman': {
    'throw': (0.62, {'armFront': turn((0, 0), (0.16, 70), (0.26, -94), (0.62, -90)), 'armBack': turn((0, 0), (0.26, -60), (0.62, -50)),
                     'body': turn((0, -10), (0.26, 10), (0.62, 6)), 'legFront': turn((0, 0), (0.26, -26)), 'cape': turn((0, 0), (0.3, 36), (0.62, 8))}),
    'pull': (0.4, {'armFront': turn((0, -92), (0.14, 30), (0.4, 0)), 'body': turn((0, 8), (0.14, -16), (0.4, 0)), 'legFront': turn((0, -30), (0.4, 0))}),
    **{f'hz_SP_DM{way}_1': fly(lean) for way, lean in ((6, 62), (9, 32), (8, 0), (3, 95), (2, 120))},
    **{f'hz_SP_DM{way}_2': hang(*how) for way, how in ((6, (16, 34)), (9, (-16, -30)), (8, (0, -20)), (3, (10, 16)), (2, (0, 8)))},
    **{f'hz_SP_DM{way}_2_end': let_go(lean) for way, lean in ((6, 24), (9, 12), (8, 0), (3, 36), (2, 36))},
}, 'Watchman': {
    'rest': (3.2, {'body': {**move('y', (0, -0.38), (1.6, -0.4), (3.2, -0.38)), **turn((0, -6), (1.6, -8), (3.2, -6))},
                   'legFront': {**turn((0, -84)), **move('y', (0, -0.33))}, 'legBack': {**turn((0, -78)), **move('y', (0, -0.31))},
                   'head': turn((0, 4), (1.2, 6), (1.6, -6), (2.4, -6), (3.2, 4)), 'armFront': turn((0, -76), (1.6, -82), (3.2, -76)),
                   'armBack': turn((0, -30), (1.6, -26), (3.2, -30)), 'weapon': turn((0, 82), (1.6, 90), (3.2, 82)), 'cape': turn((0, 4))}),
}}
# When the weapon shows itself as it strikes
STRIKES = {'attack1': (0.14, 0.3), 'attack2': (0.18, 0.36), 'attack3': (0.2, 0.4), 'skill': (0.26, 0.6)}


def motion(name, how):
    duration, bones = how
    result = {'name': name, 'duration': duration, 'bones': [{'bone': bone, **lines} for bone, lines in bones.items()]}
    if name in STRIKES:
        start, end = STRIKES[name]
        result['slots'] = [{'slot': 'weapon', 'attachments': [{'time': 0, 'attachment': 'weapon'}, {'time': start, 'attachment': 'strike'},
                                                              {'time': end, 'attachment': 'weapon'}]}]
    return result


def rows(name, items):
    return f'  "{name}": [\n' + ',\n'.join('    ' + json.dumps(item) for item in items) + '\n  ]'


def place(x, y, rotation=0):
    return {'x': x, 'y': y, **({'rotation': rotation} if rotation else {})}


def skeleton(name, motions):
    bones = [{'name': bone, **({'parent': parent, **place(*where)} if parent else {'y': where[1]})} for bone, parent, *where in BONES]
    slots = [{'name': slot, 'bone': slot, 'attachment': attachment} for slot, attachment in SLOTS]
    looks = {}
    for slot, attachment in SLOTS:
        for part in [attachment] if attachment != 'weapon' else ['weapon', 'strike']:
            if part:
                looks.setdefault(slot, {})[part] = place(*PLACES[part])
    head = f'{{\n  "$type": "SkeletonData", "atlases": ["Actor/Skelda/{name}/Atlas"], "defaultMix": 0.06,\n'
    return head + ',\n'.join([rows('bones', bones), rows('slots', slots), rows('skins', [{'name': 'default', 'attachments': looks}]),
                              rows('animations', itertools.starmap(motion, motions.items()))]) + '\n}\n'


def main():
    for figure in (Ferrywoman(), Shade(), Stranger(), Watchman()):
        name = type(figure).__name__
        motions = ({} if name == 'Watchman' else MOTIONS) | OWN_MOTIONS.get(name, {})
        drawn = {part: (getattr(figure, part), *place) for part, place in PARTS.items()}
        folder = parts.write(name, SIZE, SIZE, drawn)
        (folder / f'{name}_SkeletonData.json').write_text(skeleton(name, motions))


if __name__ == '__main__':
    main()
