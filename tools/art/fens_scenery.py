#!/usr/bin/python3
"""Draws what tells the rooms of the fens apart, in content/GamePlay/Map/Art: a hut, a willow, a wreck, an arch of the
drowned town, standing stones and mushrooms; and the earth between the rooms. 64 pixels are a unit of the world."""

import math
from pathlib import Path

import png
from fens import cloud, grain, mix

HAZE, SHADE, INK = (44, 92, 88), (20, 50, 52), (10, 30, 34)
SOIL, CLAY, STONE, ROOT = (20, 21, 37), (27, 29, 49), (46, 50, 74), (48, 42, 56)
GLOW, CAP, WATER = (150, 226, 196), (70, 136, 124), (48, 112, 118)
NOTHING = 0, 0, 0, 0


def solid(color, alpha=1.0):
    return *(round(part) for part in color), round(255 * min(1, max(0, alpha)))


def soft(distance):
    """1 inside of a shape, whose edge is a pixel wide."""
    return min(1, max(0, 0.5 - distance))


def round_noise(x, y, size, cells):
    """Soft noise that repeats after `cells` pieces of `size`."""
    u, v = x / size, y / size
    i, j = math.floor(u), math.floor(v)
    s, t = (a * a * (3 - 2 * a) for a in (u - i, v - j))
    at = lambda a, b: grain(a % cells, b % cells)
    return (at(i, j) * (1 - s) + at(i + 1, j) * s) * (1 - t) + (at(i, j + 1) * (1 - s) + at(i + 1, j + 1) * s) * t


def earth(x, y):
    """640 by 640, and goes on at its other side: layers of clay with stones and roots in them."""
    wave = y + 26 * round_noise(x, 0, 80, 8)
    layer = round_noise(x, wave * 4, 160, 4) * 0.6 + round_noise(x + 50, wave, 20, 32) * 0.4
    color = mix(SOIL, CLAY, (layer - 0.35) * 2.2)
    for column in range(x // 80 - 1, x // 80 + 2):  # a stone in some fields
        for row in range(y // 64 - 1, y // 64 + 2):
            field = column % 8, row % 10
            if grain(*field) < 0.62:
                continue
            wide, high = 14 + 20 * grain(field[0] + 9, field[1]), 9 + 9 * grain(field[0], field[1] + 11)
            u = (x - column * 80 - 20 - 40 * grain(field[0] + 3, field[1])) / wide
            v = (y - row * 64 - 16 - 30 * grain(field[0], field[1] + 5)) / high
            away = (abs(u) ** 2.6 + abs(v) ** 2.6) ** (1 / 2.6)
            color = mix(color, mix(STONE, SOIL, 0.45 + 0.5 * v + 0.1 * u), soft((away - 1) * high))
    for root in range(5):
        middle = root * 128 + 40 + 22 * math.sin((y + root * 90) / 640 * math.tau * 2) + 9 * math.sin(y / 640 * math.tau * 7)
        end = 300 + 200 * grain(root, 4)
        if y < end:
            color = mix(color, ROOT, 0.7 * soft(abs(x - middle) - 3.5 * (1 - y / end)))
    return solid(color)


def hut(x, y):
    """512 by 448, on stilts, its lamp out."""
    side = x - 250 + 5 * math.sin(y / 70)
    eaves = 150 + 0.05 * side
    roof = soft(abs(side) - 36 - (y - 40) * 1.35) * soft(y - eaves - 18) * soft(40 - y)
    if roof:
        thatch = grain(x // 4, (y + 3 * math.floor(4 * grain(x // 4, 1))) // 22)
        return solid(mix(SHADE, HAZE, 0.25 * thatch + 0.35 * (1 - y / 180)), roof)
    wall = soft(abs(side) - 140) * soft(y - 318)
    if y > eaves and wall:
        frame = max(abs(side - 40) - 34, abs(y - 232) - 30)
        if frame < 0:
            return solid(INK if min(abs(side - 40), abs(y - 232)) > 3 else SHADE)
        door = max(abs(side + 66) - 30, 212 - y)
        if door < 0:
            return solid(INK if door < -5 else SHADE)
        return solid(mix(SHADE, HAZE, 0.12 + 0.2 * grain(3, x // 26) - 0.2 * (x % 26 < 2)), wall)
    if 318 < y < 334:
        return solid(SHADE, soft(abs(side) - 190))
    stilts = min(abs(side - stilt - (y - 334) * lean) for stilt, lean in ((-165, -0.08), (-60, 0.03), (60, -0.03), (165, 0.1)))
    ladder = max(min(abs(side + 92), abs(side + 40)) - 3, 0) if y % 30 > 5 else max(abs(side + 66) - 28, 0)
    return solid(INK, max(soft(stilts - 6), soft(ladder))) if y >= 334 else NOTHING


def willow(x, y):
    """448 by 512."""
    middle = 215 + 26 * math.sin(y / 120) - 14 * math.sin(y / 47)
    wide = 15 + 24 * max(0, (y - 380) / 130) ** 2 + 7 * math.sin(y / 33) ** 2
    trunk = soft(abs(x - middle) - wide) * soft(130 - y)
    crown = cloud(x / 60, 7) * 70 + ((x - 224) / 200) ** 2 * 120
    along = (x + 7 * math.sin(y / 42) - 224) / 9
    for strand in (math.floor(along) - 1, math.floor(along), math.floor(along) + 1):  # of leaves, each 26 long
        tip = 250 + 190 * grain(strand, 2) - abs(strand) * 2
        row, rest = divmod(y + 26 * grain(strand, 5), 26)
        leaf = 6.5 * math.sin(math.pi * rest / 26) - abs((along - strand - 0.5) * 9 - 4 * grain(strand, row) + 2 - rest / 9)
        if leaf > 0 and crown + 14 < y < tip and abs(strand) < 23 and grain(strand, row + 40) > 0.5 * max(0, (y - 190) / 240):
            return solid(mix(mix(HAZE, SHADE, 0.3 + 0.5 * grain(strand, row)), INK, y / 700), leaf)
    return solid(mix(INK, SHADE, 0.5 + 0.5 * (middle - x) / wide), trunk) if trunk else NOTHING


def wreck(x, y):
    """448 by 256: a boat that leans, half in the ground, with a broken mast."""
    u, v = (x - 220) * 0.97 + (y - 170) * 0.24, (y - 170) * 0.97 - (x - 220) * 0.24
    mast = soft(abs(u - 20) - 5 + (v < -120) * 2) * (v > -150 + 9 * grain(x // 3, 1)) * (v < 0)
    yard = soft(abs(v + 96 + 0.2 * (u - 20)) - 3) * soft(abs(u - 10) - 62)
    rail = -20 - 34 * (abs(u) / 190) ** 2.4
    if abs(u) < 198 and v > rail and v < 90 - 70 * (abs(u) / 198) ** 2:
        plank = (v - rail) % 19
        hole = math.hypot((u + 84) / 34, (v - 22) / 19) + 0.25 * grain(x // 7, y // 7)
        if hole < 1:
            return solid(INK)
        color = mix(SHADE, HAZE, 0.45 if v - rail < 7 else 0.1 + 0.16 * grain(5, (v - rail) // 19))
        return solid(INK if plank < 2 else color)
    return solid(mix(INK, SHADE, 0.6), max(mast, yard)) if max(mast, yard) else NOTHING


def arch(x, y):
    """448 by 512: what is left of a gate."""
    away = math.hypot(x - 224, y - 214) if y < 214 else abs(x - 224)
    broken = 196 - 46 * cloud(x / 40, y / 40) - (90 * max(0, (x - 250) / 180) if y < 214 else 0)
    if not (104 < away < broken + 18) or (y < 120 and x > 330):
        return NOTHING
    turn = math.atan2(y - 214, x - 224) * 12 if y < 214 else y / 34
    stone = math.floor(turn), math.floor((away - 104) / 46)
    joint = turn % 1 < 0.07 or (away - 104) % 46 < 3
    if y > 214 and 128 < away < 150 and 290 < y < 330:  # a lamp's niche
        return solid(INK)
    moss = 0.5 * max(0, cloud(x / 50, y / 30) - 0.55)
    return solid(mix(mix(SHADE, INK, 0.75 if joint else 0.35 * grain(*stone)), HAZE, (0.22 if away < 112 else 0.08) + moss))


def stones(x, y):
    """448 by 256: five, with a lamp's sign on the middle one."""
    for middle, wide, high, lean in ((224, 42, 214, 0.03), (120, 30, 150, -0.1), (330, 34, 162, 0.08), (44, 22, 92, 0.12),
                                     (408, 20, 80, -0.1)):
        side, up = x - middle - (256 - y) * lean, 256 - y
        top = high - 16 * (side / wide) ** 2 - 9 * cloud(x / 14, middle)
        if abs(side) < wide * (1.08 - 0.2 * up / high) + 3 * cloud(y / 18, middle) and up < top:
            sign = math.hypot(side / 13, (up - 150) / 20)
            if wide > 40 and (abs(sign - 1) < 0.13 or sign < 0.3 or (abs(side) < 2.5 and 96 < up < 130)):
                return solid(mix(GLOW, HAZE, 0.35))
            light = 0.5 - 0.5 * side / wide
            return solid(mix(mix(INK, SHADE, light + 0.3), HAZE, 0.5 * max(0, cloud(x / 30, y / 24) - 0.5) + (0.3 if top - up < 5 else 0)))
    return NOTHING


def mushrooms(x, y):
    """320 by 256; they shine a little."""
    for middle, wide, high in ((150, 74, 196), (72, 46, 118), (236, 52, 140), (284, 26, 66), (26, 20, 48)):
        side, up = x - middle, 256 - y
        brim = high - wide * 0.55
        if abs(side) < wide and up >= brim + 5 * math.cos(side / wide * 3):
            dome = (side / wide) ** 2 + ((up - brim) / (wide * 0.62)) ** 2
            if dome < 1:
                spots = (-0.5, 0.25, 0.1), (0.05, 0.42, 0.12), (0.5, 0.2, 0.08)
                spot = any(math.hypot(side / wide - u, ((up - brim) / wide - v) * 1.5) < size for u, v, size in spots)
                return solid(mix(mix(SHADE, CAP, 0.25 + 0.7 * (up - brim) / wide), GLOW, 0.45 if spot else 0), (1 - dome) * 20)
        if up < brim + 5 and abs(side) < 5 + wide * 0.07 + 4 * (1 - up / high) ** 3:
            return solid(mix(SHADE, GLOW, 0.5 * (up / brim) ** 3))
        if brim - 9 < up < brim + 6 and abs(side) < wide * 0.92:  # gills
            return solid(mix(CAP, GLOW, 0.6 if x % 7 < 4 else 0.2), 1 - abs(side) / wide * 0.6)
    return NOTHING


def rushes(x, y):
    """384 by 192: high enough to hide in."""
    best = 0, INK
    for row, spacing in enumerate((13, 17, 23)):  # the nearest ones last
        for stem in (x // spacing + i for i in (-2, -1, 0, 1, 2)):
            tall = 192 - (120 + 66 * grain(stem, row)) * (1 - ((stem * spacing - 190) / 250) ** 4)
            up = (192 - y) / 192
            middle = (stem + grain(stem, row + 5)) * spacing + 26 * (grain(stem, row + 9) - 0.5) * up ** 2
            wide = 5 if grain(stem, 3) > 0.6 and 8 < y - tall < 40 else 2.6 * (1.2 - up)
            there = soft(abs(x - middle) - wide) if y > tall else 0
            if there > 0.2:
                best = max(best[0], there), mix(INK, HAZE, 0.18 + 0.2 * row + 0.25 * grain(stem, 7) * up)
    return solid(best[1], best[0])


def pool(x, y):
    """256 by 64, and seen a third as high: shallow water that ends softly at its sides, with the moon on top."""
    wave = 9 + 3 * math.sin(x / 256 * math.tau * 3) + 2 * math.sin(x / 256 * math.tau * 7 + 1)
    side = abs(x - 127.5) / 128
    bed = wave + (62 - wave) * (1 - side ** 5) ** 0.6
    if not wave <= y < bed:
        return NOTHING
    shine = 0.85 * soft((y - wave - 8) / 2) + 0.4 * soft((abs(y - wave - 24 - 5 * math.sin(x / 256 * math.tau * 4)) - 3) / 2) * (1 - side)
    return solid(mix(mix(WATER, INK, 0.7 * (y - wave) / 50), GLOW, shine), 0.92 * soft((y - bed) / 3 + 1))


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/GamePlay/Map/Art'
    png.write(folder / 'EarthPicture.png', 640, 640, earth)
    for name, width, height, pixel in (('Hut', 512, 448, hut), ('Willow', 448, 512, willow), ('Wreck', 448, 256, wreck),
                                       ('Arch', 448, 512, arch), ('Stones', 448, 256, stones), ('Mushrooms', 320, 256, mushrooms),
                                       ('Rushes', 384, 192, rushes), ('Pool', 256, 64, pool)):
        png.write_sprite(folder, name, width, height, pixel)


if __name__ == '__main__':
    main()
