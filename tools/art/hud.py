#!/usr/bin/python3
"""Draws what the fight's display is made of: icons of skills and touch controls, and the digits of damage numbers. They are
white: the display colours them."""

import json
import math
from pathlib import Path

import letters
import png

CELL, COLUMNS = 128, 4


def length(x, y):
    return math.hypot(x, y)


def segment(x, y, ax, ay, bx, by, width):
    along = max(0, min(1, ((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2)))
    return length(x - ax - along * (bx - ax), y - ay - along * (by - ay)) - width / 2


def path(points, width):
    return lambda x, y: min(segment(x, y, *a, *b, width) for a, b in zip(points, points[1:]))


# Distances from the edge, negative inside; the middle is 0, 0 and y points down.
def slash(x, y):
    return max(length(x + 2, y - 4) - 54, 46 - length(x + 17, y - 19))


def flame(x, y):
    body = max(length(x, y - 14) - 34 + max(0, -y - 2) * 0.15, -100)
    tip = max(abs(x + y * 0.12) - (y + 52) * 0.42, y - 8, -52 - y)
    core = length(x, y - 24) - 13
    return max(min(body, tip), -core)


def dash(x, y):
    return min(path([(-36 + i * 30, -30), (-8 + i * 30, 0), (-36 + i * 30, 30)], 13)(x, y) for i in range(2))


def jump(x, y):
    return min(path([(-34, 6), (0, -34), (34, 6)], 14)(x, y), path([(0, -26), (0, 44)], 14)(x, y))


def drop(x, y):
    return jump(x, -y)


def ring(x, y):
    return abs(length(x, y) - 57) - 4


def disc(x, y):
    return length(x, y) - 60


def arrow(x, y):
    return max(abs(y) - (58 - x) * 0.7, 34 - x)


def stick(x, y):
    return min(max(abs(y) - (60 - abs(x)) * 0.9, 42 - abs(x)), length(x, y) - 27)


def pointer(x, y):
    return max(abs(y) * 0.88 - (44 - x) * 0.48, -38 - x)


def pause(x, y):
    return min(max(abs(x - 18 * side) - 9, abs(y) - 32) for side in (-1, 1))


def cross(x, y):
    return min(max(abs(x) - 20, abs(y) - 58), max(abs(y) - 20, abs(x) - 58))


def arch(x, y, width):
    return (max(abs(x) - width, y - 50) if y > -10 else length(x, y + 10) - width)


def door(x, y):
    return min(max(arch(x, y, 40), -arch(x, y, 26)), arch(x, y, 15))


def gem(x, y):
    return abs(x) * 0.8 + abs(y) * 0.6 - 34


def bolt(x, y):
    return path([(14, -46), (-14, 4), (12, 0), (-12, 46)], 13)(x, y)


def snow(x, y):
    return min(segment(x, y, -math.cos(a) * 42, -math.sin(a) * 42, math.cos(a) * 42, math.sin(a) * 42, 11) for a in (0.52, 1.57, 2.62))


def moon(x, y):
    return max(length(x, y) - 42, 36 - length(x - 22, y + 6))


def sun(x, y):
    angle = math.atan2(y, x)
    return min(length(x, y) - 22, max(abs(length(x, y) - 38) - 8, math.sin(angle * 4) ** 2 * 26 - 7))


def bubbles(x, y):
    return min(length(x + 14, y - 14) - 25, length(x - 20, y + 4) - 16, length(x + 4, y + 32) - 11)


def hook(x, y):
    bend = max(abs(length(x, y - 16) - 26) - 6, -x - 8 if y < 16 else -99)
    return min(bend, path([(26, -50), (26, 14)], 12)(x, y), path([(-26, 16), (-34, 2)], 10)(x, y))


def knives(x, y):
    return min(max(abs(turned) - 7 * min(1, (50 - along) / 18), abs(along - 20) - 30)
               for a in (0.4, 1.57, 2.74) for along, turned in [(x * math.cos(a) - y * math.sin(a), x * math.sin(a) + y * math.cos(a))])


def guard(x, y):
    shield = max(abs(x) - 38 * min(1, math.sqrt(max(0, 50 - y) / 52)), -44 - y, y - 50)
    return max(shield, -max(abs(x) - 26 * min(1, math.sqrt(max(0, 34 - y) / 40)), -32 - y))


def burst(x, y):
    angle = math.atan2(y, x)
    return min(abs(length(x, y) - 30) - 6, max(abs(length(x, y) - 46) - 8, math.sin(angle * 5) ** 2 * 30 - 6))


def pool(x, y):
    return min(length(x, (y - 30) * 2.6) - 46, length(x + 8, y + 12) - 11, length(x - 14, y + 32) - 7)


def balls(x, y):
    return min(abs(length(x, y) - 34) - 3, length(x, y) - 11, length(x + 30, y - 16) - 13, length(x - 30, y + 16) - 13)


def strike(x, y):
    return min(bolt(x * 1.3, (y - 12) * 1.3) / 1.3, max(length(x / 1.8, y + 32) - 20, y + 32))


def thorn(x, y):
    return min(max((abs(x - at) - (y - top) * 0.2) * 0.98, y - 46) for at, top in ((-26, -4), (0, -50), (26, -18)))


def hole(x, y):
    turn = math.atan2(y, x) / math.pi
    return min(length(x, y) - 10, *(abs(length(x, y) - 10 - 20 * (turn + 1) / 2 - ring * 20) - 4 for ring in (0, 1)))


def spears(x, y):
    """They fall, heads first."""
    def spear(left, tip):
        aside, above = abs(x - left), tip - y
        return min(max(aside - 4, above - 62, 18 - above), max(aside - above * 0.5, above - 26))
    return min(spear(left, tip) for left, tip in ((-32, 26), (0, 50), (32, 26)))


def sword(x, y):
    along, turned = (x + y) * 0.71, (x - y) * 0.71
    return min(max(abs(turned) - 7 * min(1, (54 - along) / 16), abs(along - 12) - 42), max(abs(turned) - 22, abs(along + 28) - 5),
               max(abs(turned) - 5, abs(along + 44) - 12))


def motes(x, y):
    return min(length(x, y - 14) - 18, length(x + 28, y + 14) - 11, length(x - 24, y + 22) - 13, length(x, y + 42) - 7)


def medley(x, y):
    return min(length(x - 30 * math.cos(a), y - 30 * math.sin(a)) - 13 for a in (-1.57, -0.31, 0.94, 2.2, 3.46))


# ---- Pictures put together from others. They are placed, sized and united; what is taken out of one stays dark.
def at(shape, left, top, size=1.0):
    return lambda x, y: shape((x - left) / size, (y - top) / size) * size


def both(*shapes):
    return lambda x, y: min(shape(x, y) for shape in shapes)


def without(shape, *gaps):
    return lambda x, y: max(shape(x, y), *(-gap(x, y) for gap in gaps))


def dot(left, top, radius):
    return lambda x, y: length(x - left, y - top) - radius


def box(left, top, right, bottom):
    return lambda x, y: max(left - x, x - right, top - y, y - bottom)


def dots(*places, radius=9):
    return both(*(dot(*place, radius) for place in places))


def rays(x, y):
    return max(abs(length(x, y) - 46) - 8, math.sin(math.atan2(y, x) * 5) ** 2 * 30 - 6)


def around(count, radius, turn=0.0):
    return [(radius * math.cos(turn + math.tau * i / count), radius * math.sin(turn + math.tau * i / count)) for i in range(count)]


def loop(left, top, radius, width=6):
    return lambda x, y: abs(length(x - left, y - top) - radius) - width


def cloud(x, y):
    return max(min(length(x + 24, y + 14) - 18, length(x - 2, y + 24) - 24, length(x - 28, y + 12) - 17), y + 2)


def cap(x, y):
    return max(length(x, (y + 2) * 1.2) - 44, y + 2)


def hourglass(x, y):
    return min(max(abs(x) - 5 - abs(y) * 0.72, abs(y) - 38), max(abs(x) - 38, abs(abs(y) - 42) - 5))


def ghost(x, y):
    return max(arch(x, y, 32), 9 * math.cos(x / 5) + y - 38)


def scythe(x, y):
    blade = max(length(x + 2, y + 2) - 46, 44 - length(x + 8, y - 16), y + 6)
    return min(blade, path([(34, -40), (-10, 48)], 9)(x, y))


def horns(x, y):
    return min(max(length(abs(x) - 10, y + 18) - 36, 27 - length(abs(x) - 6, y + 26), -y - 46), length(x, (y - 18) * 0.8) - 18)


def triangle(x, y):
    return max(abs(x) * 0.87 - y * 0.5 - 18, y - 32)


def flask(x, y):
    body = max(abs(x) - 10, -46 - y) if y < -8 else abs(x) - 10 - (y + 8) * 0.62
    return max(body, y - 44)


# Of lamp oils, by what they do
OILS = {'burn': flame, 'poison': bubbles, 'shock': bolt, 'slow': snow, 'dark': moon, 'light': sun, 'ring': burst, 'pool': pool, 'balls': balls,
        'bolt': strike, 'thorn': thorn, 'hole': hole, 'spears': spears, 'sword': sword, 'motes': motes, 'medley': medley,
        'tinder': both(rays, at(flame, 0, 2, 0.55)),
        'wildfire': both(at(flame, -30, 14, 0.55), at(flame, 30, 14, 0.55), at(flame, 0, -6, 0.8)),
        'powder': both(dot(-6, 14, 30), path([(14, -8), (24, -22), (16, -34)], 8), at(rays, 16, -38, 0.28)),
        'coals': both(at(flame, -26, 2, 0.5), at(flame, 26, 2, 0.5), path([(-46, 36), (-8, 36)], 12), path([(8, 36), (46, 36)], 12)),
        'plague': both(dot(0, 0, 18), *(path([(0, 0), end], 6) for end in around(6, 40)), dots(*around(6, 40), radius=9)),
        'hemlock': hourglass,
        'puffball': both(without(cap, dot(-18, -18, 7), dot(10, -26, 7)), box(-12, 4, 12, 44), dots((-36, 20), (36, 24), (30, 42), radius=5)),
        'leap': both(path([(-42, 20), (-14, -24), (14, 20), (42, -24)], 8), dots((-42, 20), (-14, -24), (14, 20), (42, -24), radius=12)),
        'rod': both(path([(0, -6), (0, 48)], 9), dot(0, -4, 10), at(bolt, 20, -26, 0.5), at(bolt, -20, -26, 0.5)),
        'petrel': both(path([(-48, -12), (-22, -34), (0, -14), (22, -34), (48, -12)], 10), at(bolt, 0, 24, 0.55)),
        'shoal': both(dot(0, 0, 9), dots(*around(7, 38), radius=12)),
        'glacier': without(box(-40, -40, 40, 40), at(snow, 0, 0, 0.75)),
        'pick': both(without(dot(0, 4, 50), dot(0, 16, 46), box(-60, -6, 60, 60)), path([(0, -42), (0, 48)], 10)),
        'hail': both(cloud, dots((-24, 16), (2, 24), (26, 14), (-10, 42), (18, 42), radius=7)),
        'hoarfrost': both(at(thorn, -32, 8, 0.6), at(thorn, 32, 8, 0.6), box(-9, -30, 9, 36)),
        'shackle': both(loop(-20, -10, 22), loop(20, 10, 22), path([(-6, -4), (6, 4)], 8)),
        'maelstrom': both(at(hole, 0, 0, 0.6), rays),
        'dusk': both(at(moon, -18, -4, 0.8), at(moon, 24, 10, 0.62)),
        'shadow': both(at(without(ghost, dot(-10, -12, 6), dot(12, -12, 6)), 14, 0, 0.95), path([(-48, -20), (-28, -20)], 6),
                       path([(-50, 4), (-28, 4)], 6), path([(-46, 28), (-28, 28)], 6)),
        'prism': both(without(triangle, at(triangle, 0, 5, 0.6)), path([(-54, 16), (-28, 4)], 6), path([(26, 0), (54, -14)], 5),
                      path([(28, 8), (56, 8)], 5), path([(30, 16), (54, 28)], 5)),
        'dazzle': both(without(lambda x, y: length(x, abs(y) + 26) - 50, dot(0, 0, 16), path([(-44, 40), (44, -40)], 20)), path([(-40, 36), (40, -36)], 8)),
        'beacon': both(at(sun, 0, -20, 0.62), lambda x, y: max(abs(x) - 9 - (y - 8) * 0.35, 8 - y, y - 48)),
        'halo': both(lambda x, y: abs(length(x, (y + 34) * 2.4) - 34) - 8, without(dot(0, 14, 30), dot(0, 14, 18)), dot(0, 14, 8)),
        'razor': both(*(path([(at_x + 16, -42), (at_x - 16, 42)], 9) for at_x in (-26, 0, 26))),
        'rust': without(sword, dots((6, -2), (20, 14), (-4, -14), radius=5)),
        'limp': both(at(dot(0, 0, 14), -20, -14), dots((-34, -32), (-22, -36), (-9, -32), radius=5), dot(20, 24, 14), dots((7, 5), (20, 1), (33, 5), radius=5)),
        'reaper': scythe,
        'footpad': both(without(lambda x, y: max(length(x, y + 4) - 46, abs(y) - 20), dot(-18, 0, 9), dot(18, 0, 9)), path([(-40, 34), (40, 34)], 7)),
        'anvil': both(box(-44, -28, 30, -8), lambda x, y: max(abs(y + 22) - (46 - x) * 0.4, 28 - x), box(-14, -10, 14, 18), box(-30, 16, 30, 34)),
        'vigil': both(box(-40, 14, -22, 44), box(-10, -6, 8, 44), box(20, -28, 38, 44), at(flame, 29, -42, 0.22)),
        'ward': both(guard, at(burst, 0, -2, 0.36)),
        'matador': horns,
        'wake': both(*(both(box(left - 8, -2, left + 8, 44), at(flame, left, -20, 0.3)) for left in (-32, 0, 32))),
        'steam': both(at(flame, -24, 4, 0.66), at(snow, 28, 0, 0.6)),
        'rime': both(at(bolt, -24, 0, 0.85), at(snow, 24, 8, 0.62)),
        'swamp': both(at(flame, 0, -14, 0.66), at(pool, 0, 8, 0.95)),
        'galvanic': both(loop(0, 0, 42, 5), at(bolt, 0, 0, 0.62)),
        'eclipse': without(sun, dot(14, -8, 24)),
        'alembic': both(without(flask, lambda x, y: max(abs(x) - 4 - (y + 8) * 0.5, y - 10, -y - 40)), box(-18, -52, 18, -42)),
        'tempered': both(at(sword, -8, 0, 0.9), at(flame, 28, 20, 0.5))}


def heart(x, y):
    return min(length(abs(x) - 17, y + 14) - 22, max(abs(x) * 0.72 + y * 0.69 - 27, -y - 12))


def wave(x, y):
    return min(abs(y - at - 9 * math.sin(x / 9)) - 5 if abs(x) < 46 else 99 for at in (-22, 0, 22))


def eye(x, y):
    return min(max(abs(length(x, abs(y) + 26) - 50) - 4, abs(x) - 42), length(x, y) - 13)


def glow(x, y):
    return min(length(x, y) - 15, *(abs(length(x, y) - radius) - 3 for radius in (28, 42)))


def scar(x, y):
    return min(path([(-30, 34), (30, -34)], 9)(x, y), *(path([(at - 9, -at - 11), (at + 11, 9 - at)], 6)(x, y) for at in (-16, 0, 16)))


# What each hero has of his own
GIFTS = {'Talent_103501': heart, 'Talent_101401': wave, 'Talent_102901': eye, 'Talent_103801': scar}

ICONS = {'Attack': slash, 'Flare': flame, 'Dash': dash, 'Jump': jump, 'JumpDown': drop, 'Ring': ring, 'Disc': disc, 'Arrow': arrow,
         'Pause': pause, 'Cross': cross, 'Gem': gem, 'Hook': hook, 'Knives': knives, 'Guard': guard, 'Pointer': pointer, 'Door': door,
         'Stick': stick}


def bubble(x, y):
    return min(length(max(abs(x) - 20, 0), max(abs(y + 8) - 6, 0)) - 34, path([(-14, 20), (-26, 50)], 11)(x, y))


def said(*signs):
    """What somebody calls out: in a bubble, so that nobody takes it for what his hero does."""
    return without(bubble, *signs)


SHOUTS = {'IconRoulette1': said(path([(-20, 14), (20, -30)], 8), path([(20, 14), (-20, -30)], 8)),
          'IconRoulette2': said(path([(0, -30), (0, -6)], 9), dot(0, 12, 6)),
          'IconRoulette3': said(path([(-26, -8), (24, -8)], 8), path([(6, -28), (26, -8), (6, 12)], 8)),
          'IconRoulette4': said(path([(0, -32), (0, 8)], 8), path([(-18, -8), (0, 12), (18, -8)], 8))}


def draw_icons(content, icons, name, *atlases):
    """A picture with all of them, and atlases that tell where each is."""
    rows = -(-len(icons) // COLUMNS)
    shapes = list(icons.values())

    def pixel(x, y):
        place = y // CELL * COLUMNS + x // CELL
        if place >= len(shapes):
            return 255, 255, 255, 0
        distance = shapes[place](x % CELL - CELL / 2 + 0.5, y % CELL - CELL / 2 + 0.5)
        return 255, 255, 255, round(255 * min(max(0.5 - distance, 0), 1))

    png.write(content / f'UI/Art/{name}Picture.png', CELL * COLUMNS, CELL * rows, pixel)
    sprites = []
    for place, icon in enumerate(icons):
        rect = [place % COLUMNS * CELL, (rows - 1 - place // COLUMNS) * CELL, CELL, CELL]
        sprites.append(f'  "{icon}": ' + json.dumps({'texture': f'UI/Art/{name}Picture', 'rect': rect}))
    for atlas in atlases:
        path = content / f'UI/Atlas/{atlas}/{atlas}.json'
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text('{"$type": "SpriteAtlas", "sprites": {\n' + ',\n'.join(sprites) + '\n}}\n')


def draw_digits(content):
    """With a dark edge, so that they are read before anything."""
    cell, size, edge = 64, 62, 4
    digits = [[letters.cover(digit, size, cell, cell, cell / 2, cell / 2, stroke) for stroke in (0, edge)] for digit in '0123456789!']

    def pixel(x, y):
        place = y // cell * 4 + x // cell
        if place >= len(digits):
            return 0, 0, 0, 0
        inside, around = (cover[x % cell, y % cell] / 255 for cover in digits[place])
        ink = (round(255 * inside + dark * (1 - inside)) for dark in (24, 18, 44))
        return *ink, round(max(255 * inside, 230 * around))

    png.write(content / 'UI/Art/DigitsPicture.png', cell * 4, cell * 4, pixel)


def draw_fade(content):
    """What lists are seen through while more follows below."""
    height = 64
    png.write(content / 'UI/Art/FadePicture.png', 4, height, lambda x, y: (255, 255, 255, min(255, (height - 1 - y) * 28)))


def draw_map_frame(content):
    """What the small map is seen through. Only its corners are soft: elsewhere what the fog hides would show through."""
    width, height, corner = 280, 180, 28

    def pixel(x, y):
        aside = max(0, corner - min(x, width - 1 - x)), max(0, corner - min(y, height - 1 - y))
        return 255, 255, 255, round(255 * max(0, min(1, corner + 1 - math.hypot(*aside))))

    png.write(content / 'UI/Art/MapFramePicture.png', width, height, pixel)


def draw_edge(content):
    """What closes in from all sides of the screen."""
    width, height, depth = 96, 54, 15

    def pixel(x, y):
        clear = min(1, min(x, width - 1 - x) / depth), min(1, min(y, height - 1 - y) / depth)
        return 255, 255, 255, round(255 * (1 - math.prod(1 - (1 - side) ** 2 for side in clear)))

    png.write(content / 'UI/Art/EdgePicture.png', width, height, pixel)


def main():
    content = Path(__file__).resolve().parents[2] / 'content'
    draw_icons(content, ICONS, 'Hud', 'Hud')
    draw_icons(content, SHOUTS, 'Shouts', 'TeamPVE')
    draw_icons(content, OILS, 'Oils', 'IconBless_M')
    draw_icons(content, GIFTS, 'Gifts', 'IconTalent')
    draw_icons(content, {'Potential': glow}, 'Glow', *(gift.replace('Talent_', 'IconPotential') for gift in GIFTS))
    draw_digits(content)
    draw_fade(content)
    draw_map_frame(content)
    draw_edge(content)


if __name__ == '__main__':
    main()
