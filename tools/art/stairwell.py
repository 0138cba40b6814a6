#!/usr/bin/python3
"""Draws the inside of the tower, in content/GamePlay/Map/Art: its wall, and what stands in its stairwell. 64 pixels are
a unit of the world."""

import math
from pathlib import Path

import png
from fens import cloud, grain, mix
from fens_scenery import NOTHING, solid

STONE, JOINT, MOSS = (17, 45, 50), (9, 26, 31), (34, 92, 74)
IRON, RUST, SHINE = (38, 52, 58), (58, 56, 52), (92, 122, 118)
WOOD, GRAIN = (58, 52, 46), (40, 36, 34)
OIL, FLAME, GLASS = (255, 190, 96), (255, 244, 200), (96, 150, 140)
HARM = (196, 160, 255)


def wall(x, y):
    """Bricks that repeat after 640 pixels, and a narrow window in the middle."""
    row = y // 40
    u, v = (x + (row % 2) * 40) % 640, y % 40
    brick = u // 80
    away = math.hypot((x - 320) / 62, min(0, y - 250) / 62)
    if away < 1 and y < 430:
        glow = 1 - max(0, y - 200) / 260
        bars = min(abs(x - 320), abs((y - 190) % 80 - 40)) < 4
        return solid(JOINT if bars else mix((14, 48, 56), (96, 150, 142), 0.8 * glow * (1 - away * 0.5)))
    if away < 1.18 and y < 446:
        return solid(mix(STONE, SHINE, 0.18))
    if u % 80 < 3 or v < 3:
        return solid(JOINT)
    shade = mix(STONE, JOINT, 0.75 * grain(brick, row) + 0.1 * grain(x, y))
    if u % 80 < 6 or v < 6:
        shade = mix(shade, SHINE, 0.08)
    return solid(mix(shade, MOSS, 0.55 * max(0, cloud(x / 110, y / 70) - 0.6)))


def gate(x, y):
    """A grating, 96 by 256, with a lamp that shows where its lock is."""
    lamp = math.hypot(x - 48, y - 128)
    if lamp < 13:
        return solid(mix(FLAME, OIL, lamp / 9) if lamp < 9 else IRON)
    bar, cross = (x - 6) % 28, y % 62
    if y > 236:
        return solid(IRON) if bar < (256 - y) * 0.6 else NOTHING
    if bar < 11 or cross < 9:
        edge = bar in (0, 1) or cross in (0, 1)
        return solid(SHINE if edge else mix(IRON, RUST, cloud(x / 9, y / 20)))
    return NOTHING


def lift(x, y):
    """A floor of planks, 256 by 48, on an iron frame."""
    if y < 22:
        return solid(GRAIN if x % 43 < 3 or y > 18 else mix(WOOD, GRAIN, grain(x // 43, y // 5) * 0.6))
    if y < 32:
        return solid(SHINE if y < 24 else IRON)
    return solid(RUST) if abs((x % 128) - 64) < (48 - y) * 1.4 else NOTHING


def flask(x, y):
    """Oil, 48 by 64."""
    side = abs(x - 23.5)
    if y < 12:
        return solid(WOOD) if side < 6 else NOTHING
    if y < 22:
        return solid(GLASS) if side < 7 else NOTHING
    away = math.hypot(side / 20, (y - 42) / 20)
    if away > 1:
        return NOTHING
    if away > 0.82:
        return solid(GLASS)
    return solid(mix(OIL, FLAME, 0.8 - math.hypot(x - 18, y - 36) / 16) if y > 33 else mix(GLASS, JOINT, 0.5))


def key(x, y):
    """48 by 64, with a ring on top and a beard to the right."""
    side, ring = x - 19.5, math.hypot(x - 19.5, y - 15)
    is_iron = 7 < ring < 13 or (abs(side) < 3 and 26 <= y < 60) or (0 < side < 14 and (42 <= y < 47 or 52 <= y < 57))
    return solid(mix(OIL, IRON, 0.35 if side < 0 else 0.6)) if is_iron else NOTHING


def chest(is_open):
    def pixel(x, y):
        """128 by 112; the lid leans back when it is open."""
        lid = 12 if is_open else 36
        if 8 <= x < 120 and 60 <= y:
            edge = x < 16 or x >= 112 or y < 66 or y > 105 or abs(x - 63.5) < 6
            return solid(IRON if edge else mix(WOOD, GRAIN, grain(3, y // 9) * 0.8))
        if is_open and 16 <= x < 112 and 46 <= y < 60:
            return solid(mix(OIL, FLAME, (y - 46) / 14)) if abs(x - 63.5) < 44 - (60 - y) * 1.2 else NOTHING
        if lid <= y < lid + (20 if is_open else 24) and 8 + max(0, lid + 8 - y) <= x < 120 - max(0, lid + 8 - y):
            edge = x < 16 or x >= 112 or y < lid + 4 or abs(x - 63.5) < 6
            return solid(SHINE if edge and y < lid + 3 else IRON if edge else WOOD)
        return NOTHING
    return pixel


def floor(x, y):
    """640 by 96, with moss on its edge."""
    if y < 5 + 4 * cloud(x / 23, 3):
        return solid(mix(MOSS, SHINE, 0.25 + 0.3 * grain(x // 3, 1)))
    if y < 16:
        return solid(mix(STONE, SHINE, 0.3 - y * 0.015))
    edge = x % 128 < 3 or (y - 16) % 40 < 3
    return solid(mix(JOINT if edge else mix(STONE, JOINT, 0.4 + 0.4 * grain(x // 128, y // 40)), (4, 14, 17), y / 110))


def ledge(x, y):
    """208 by 48, with room above it as a platform of the fens has: a worn slab on two stones of the wall."""
    y -= 16
    if y < 0 or not 4 <= x < 204:
        return NOTHING
    if y < 15:
        worn = 1.5 * cloud(x / 11, 7)
        return solid(mix(STONE, SHINE, 0.75 if y < 2 + worn else 0.3 - y * 0.012) if x % 67 > 2 or y < 2 else JOINT)
    side = abs(abs(x - 103.5) - 62)
    return solid(mix(STONE, JOINT, 0.2 + y / 40)) if side < 17 - (y - 15) * 0.7 else NOTHING


def spring(x, y):
    """Clear water in a stone, 128 by 96, with a little light of its own."""
    side = abs(x - 63.5)
    if 40 <= y < 54 and side < 50 - abs(y - 47) * 1.5:
        return solid(mix(GLASS, FLAME, 0.75 * cloud(x / 9, y / 4) + 0.1))
    if y >= 46:
        edge = 60 - (y - 46) * 0.25
        return solid(mix(STONE, SHINE, 0.35 if y < 58 else 0.1 + 0.2 * grain(x // 21, y // 14))) if side < edge else NOTHING
    drop = math.hypot((x - 63.5) / 5, (y - 22) / 9)
    return solid(mix(FLAME, GLASS, drop)) if drop < 1 else NOTHING


def is_path(x, y):
    """In the world."""
    floors = 20 <= y < 28 or 10 <= y < 18.5 or 0 <= y < 8.5
    return 0 <= x < 50 and (floors or (x >= 40 and 18.5 <= y < 20) or (x < 10 and 8.5 <= y < 10))


def plan(x, y):
    """The map, 2 pixels a unit: what is no path stays transparent, and nothing is seen through it. The fog wants some room around it."""
    return (88, 176, 150, 224) if is_path(x / 2 - 10, 40 - (y + 1) / 2) else NOTHING


def outline(x, y):
    """Its walls and floors, 8 pixels a unit, which are known from the beginning."""
    x, y, line = x / 8 - 10, 40 - (y + 1) / 8, 0.4
    beside = [is_path(x + dx, y + dy) for dx in (-line, 0, line) for dy in (-line, 0, line)]
    return (168, 226, 206, 190) if any(beside) and not is_path(x, y) else NOTHING


def post(x, y):
    """48 by 160, with a ball on top that gathers what harms."""
    side = abs(x - 23.5)
    ball = math.hypot(side, y - 20)
    if ball < 17:
        return solid(mix((240, 228, 255), HARM, ball / 9) if ball < 9 else mix(HARM, JOINT, 0.45))
    if y < 30:
        return NOTHING
    if y > 142:
        return solid(IRON) if side < 20 else NOTHING
    if side < (9 if y % 28 < 8 else 6):
        return solid(SHINE if side > 4 and x < 24 else IRON)
    return NOTHING


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/GamePlay/Map/Art'
    for name, width, height, pixel in (('Wall', 640, 640, wall), ('Gate', 96, 256, gate), ('Floor', 640, 96, floor), ('Lift', 256, 48, lift),
                                       ('Flask', 48, 64, flask), ('Key', 48, 64, key), ('Chest', 128, 112, chest(False)),
                                       ('ChestOpen', 128, 112, chest(True)), ('Post', 48, 160, post), ('Ledge', 208, 48, ledge), ('Spring', 128, 96, spring),
                                       ('StairwellMap', 140, 100, plan), ('StairwellOutline', 560, 400, outline)):
        png.write(folder / f'{name}Picture.png', width, height, pixel)


if __name__ == '__main__':
    main()
