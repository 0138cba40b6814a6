#!/usr/bin/python3
"""Draws what lies behind the first stage, in content/GamePlay/Map/Art: the night over the fens, the drowned tower and
the reeds before it. The game blurs them. Windows have all of it behind them, in content/UI/Art."""

import math
from pathlib import Path

import png

WIDTH, HEIGHT = 960, 540
WATER = 0.62  # where it begins, from the top
ZENITH, AIR, MIST = (10, 13, 33), (19, 39, 60), (58, 112, 108)
SHALLOW, DEEP = (30, 72, 80), (9, 17, 33)
MOON = (216, 234, 218)
HOUSES = (0.44, 0.06, 0.53), (0.98, 0.075, 0.5), (1.27, 0.05, 0.54), (1.5, 0.09, 0.49), (0.16, 0.07, 0.52)  # middle, half a width, ridge


def mix(a, b, share):
    share = min(1, max(0, share))
    return tuple(x + (y - x) * share for x, y in zip(a, b))


def grain(x, y):
    """The same number from 0 to 1 for the same whole numbers."""
    n = math.sin(x * 127.1 + y * 311.7) * 43758.5453
    return n - math.floor(n)


def cloud(x, y):
    """Soft noise from 0 to 1."""
    total = 0
    for octave in range(3):
        u, v = x * 2 ** octave, y * 2 ** octave
        i, j = math.floor(u), math.floor(v)
        s, t = (a * a * (3 - 2 * a) for a in (u - i, v - j))
        upper = grain(i, j) * (1 - s) + grain(i + 1, j) * s
        lower = grain(i, j + 1) * (1 - s) + grain(i + 1, j + 1) * s
        total += (upper * (1 - t) + lower * t) / 2 ** (octave + 1)
    return total / 0.875


def night(px, py):
    x, y = px / HEIGHT, py / HEIGHT
    moon_x, moon_y, radius = 1.12, 0.26, 0.052
    if y < WATER:
        height = y / WATER
        color = mix(ZENITH, AIR, height * 1.6) if height < 0.6 else mix(AIR, MIST, ((height - 0.6) / 0.4) ** 1.5)
        color = mix(color, MIST, 0.55 * max(0, cloud(x * 3, y * 9) - 0.45) * (0.3 + height))
        away = math.hypot(x - moon_x, y - moon_y)
        color = mix(color, MOON, 0.32 * math.exp(-away * 7))
        color = mix(color, MOON, (radius - away) * 300)
        if grain(px, py) > 0.9994 - 0.0004 * height and height < 0.7:
            color = mix(color, MOON, 0.6)
    else:
        depth = (y - WATER) / (1 - WATER)
        color = mix(MIST, SHALLOW, depth * 12) if depth < 0.08 else mix(SHALLOW, DEEP, depth ** 0.6)
        ripple = cloud(x * 4, y * 90)
        glitter = math.exp(-abs(x - moon_x) * (9 - 5 * depth)) * max(0, ripple - 0.42) * 2.4
        color = mix(color, MOON, glitter * (1 - depth))
        color = mix(color, MIST, 0.12 * ripple * (1 - depth))
    return (*(round(c) for c in color), 255)


def inside(x, left, right):
    """1 between two edges, which are a little soft."""
    return min(1, max(0, min(x - left, right - x) * 260))


def windows(lean, y):
    """Of the tower, which has one on each floor: how far away each is, and whether this is a point of it."""
    for row in range(4):
        way = math.hypot((lean - 0.755) * 1.2, min(0, y - 0.26 - row * 0.085))
        yield math.hypot(lean - 0.755, y - 0.268 - row * 0.085), way < 0.014 and 0.25 < y - row * 0.085 < 0.285


def house_windows(x, y):
    """The same of the houses, two to each and smaller."""
    for house, width, _ in HOUSES:
        for middle in house - 0.42 * width, house + 0.42 * width:
            yield 2.4 * math.hypot(x - middle, y - 0.58), abs(x - middle) < 0.0052 and abs(y - 0.58) < 0.0085


def tower_shape(x, y):
    """How much of the tower, its houses and the hills is there."""
    hill = 0.575 - 0.05 * cloud(x * 2.2, 3) - 0.03 * cloud(x * 7, 8)
    shape = min(1, max(0, (y - hill) * 120)) * 0.45
    lean = x - 0.06 * (y - WATER)
    top = 0.16 + 0.03 * grain(math.floor(lean * 70), 5) + 0.25 * max(0, lean - 0.79)
    body = inside(lean, 0.69 - 0.03 * (y - 0.2), 0.82 + 0.03 * (y - 0.2)) * min(1, max(0, (y - top) * 260))
    gallery = inside(lean, 0.665, 0.845) * inside(y, 0.3, 0.325)
    if any(is_window for _, is_window in windows(lean, y)):  # its lamps are out
        body *= 0.55
    for house, width, ridge in HOUSES:
        roof = ridge + abs(x - house) * 0.8
        shape = max(shape, inside(x, house - width, house + width) * min(1, max(0, (y - roof) * 260)) * 0.8)
    return max(shape, body, gallery)


def tower(px, py):
    x, y = px / HEIGHT, py / HEIGHT
    if y < WATER:
        shape, color = tower_shape(x, y), mix((8, 27, 34), MIST, 0.75 * max(0, (y - 0.42) / (WATER - 0.42)) ** 2)
    else:  # in the water
        wave = 0.006 * math.sin(y * 300) * (y - WATER) * 8
        shape = tower_shape(x + wave, WATER - 0.55 * (y - WATER)) * max(0, 0.5 - (y - WATER) * 2.8)  # longer, and gone before the roofs
        color = (7, 25, 31)
    return (*(round(c) for c in color), round(255 * shape))


def all_windows(px, py):
    x, y = px / HEIGHT, py / HEIGHT
    return [*windows(x - 0.06 * (y - WATER), y), *house_windows(x, y)]


def lamps(px, py):
    """In all windows, once they burn again. Their edges are smooth, since these lean with the tower."""
    way = min(way for way, _ in all_windows(px, py))
    glow = 110 * max(0, 1 - way / 0.06) ** 2
    if way > 0.05:
        return (255, 170, 80, round(glow))
    points = [(px + column / 4 - 0.375, py + row / 4 - 0.375) for row in range(4) for column in range(4)]
    lit = sum(any(is_window for _, is_window in all_windows(*point)) for point in points) / len(points)
    return (*(round(part) for part in mix((255, 170, 80), (255, 206, 120), lit)), round(glow + (255 - glow) * lit))


def reeds(px, py):
    """Before the water, nearly black."""
    x, y = px / HEIGHT, py / HEIGHT
    bank = 0.9 - 0.05 * cloud(x * 3, 20)
    shape = min(1, max(0, (y - bank) * 200))
    for layer in range(2):
        spacing = 0.017 + 0.008 * layer
        for stem in (math.floor(x / spacing) + i for i in (-1, 0, 1)):
            if cloud(stem * spacing * 2.5, 40 + layer) < 0.5:
                continue
            tall = bank - 0.1 - 0.22 * grain(stem, layer)
            bend = (grain(stem, 9 + layer) - 0.5) * 0.25 * max(0, bank - y)
            way = abs(x - (stem + grain(stem, 3)) * spacing - bend)
            head = 0.005 if 0.015 < y - tall < 0.055 else 0.0018
            if tall < y < bank + 0.02:
                shape = max(shape, min(1, max(0, (head - way) * 360 + 0.5)))
    return (5, 17, 20, round(255 * shape))


def everything(px, py):
    px, py = px * 0.75, py * 0.75
    color = night(round(px), round(py))
    for layer in (tower, reeds):
        *paint, alpha = layer(px, py)
        color = mix(color, paint, alpha / 255)
    return (*(round(c) for c in color), 255)


def lamps_behind_reeds(px, py):
    *paint, alpha = lamps(px, py)
    return (*paint, round(alpha * (1 - reeds(px, py)[3] / 255)))


def beam(x, y):
    """Of a lighthouse, 640 by 160: it grows wider and fades from the left to the right."""
    way, wide = x / 640, 5 + 70 * x / 640
    across = max(0, 1 - abs(y - 79.5) / wide)
    return (255, 214, 140, round(150 * (1 - way) ** 1.4 * across ** 1.5))


def main():
    content = Path(__file__).resolve().parents[2] / 'content'
    for name, pixel in (('Night', night), ('Tower', tower), ('Reeds', reeds)):
        png.write(content / f'GamePlay/Map/Art/{name}Picture.png', WIDTH, HEIGHT, pixel)
    png.write(content / 'Plot/Art/LampsPicture.png', WIDTH, HEIGHT, lamps)
    png.write(content / 'UI/Art/BackdropLampsPicture.png', WIDTH, HEIGHT, lamps_behind_reeds)
    png.write(content / 'UI/Art/BeamPicture.png', 640, 160, beam)
    png.write(content / 'UI/Art/BackdropPicture.png', WIDTH * 4 // 3, HEIGHT * 4 // 3, everything)


if __name__ == '__main__':
    main()
