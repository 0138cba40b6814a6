#!/usr/bin/python3
"""Draws the wall of the stranger's cellar, in content/GamePlay/Map/Art: a vault with barrels below shelves. 64 pixels
are a unit of the world."""

import math
from pathlib import Path

import png
from fens import cloud, grain, mix
from fens_scenery import soft, solid

STONE, JOINT, RIM, DARK = (38, 34, 50), (20, 18, 30), (70, 62, 84), (14, 13, 22)
WOOD, HOOP, GLASS, WAX = (66, 50, 48), (34, 34, 46), (58, 84, 92), (122, 96, 72)


def bricks(x, y):
    row = y // 32
    u, v = (x + row % 2 * 32) % 640, y % 32
    if u % 64 < 3 or v < 3:
        return JOINT
    return mix(STONE, JOINT, 0.7 * grain(u // 64, row) + 0.08 * grain(x, y) + 0.4 * max(0, cloud(x / 90, y / 60) - 0.6))


def barrel(x, y, size):
    """Its end, around the origin."""
    away = math.hypot(x, y) / size
    if away > 1:
        return None
    if away > 0.86 or 0.6 < away < 0.64:
        return mix(HOOP, RIM, 0.4 * (0.5 - (x + y) / size / 2))
    if math.hypot(x, y - size * 0.45) < 4:
        return DARK
    return mix(WOOD, DARK, 0.25 + 0.3 * grain(math.floor(x / 11), 2) + 0.25 * y / size + (0.4 if x % 11 < 1.5 else 0))


def bottle(x, y, number):
    """Upright, 0 at its foot."""
    tall = 26 + 14 * grain(number, 1)
    wide = 8 if y < tall * 0.62 else 3
    if not 0 <= y < tall or abs(x) > wide:
        return None
    return WAX if y > tall - 5 else mix(GLASS, DARK, 0.35 + 0.4 * grain(number, 2) + 0.3 * (x > 0) - 0.5 * (abs(x + 4) < 1.2))


def wall(x, y):
    """640 by 640, and goes on at its other side."""
    side = x - 320
    away = math.hypot(side / 1.0, min(0, y - 300)) if y < 300 else abs(side)
    if away > 262:
        return solid(bricks(x, y))
    if away > 232:
        turn = math.atan2(min(0, y - 300), side) * 11 if y < 300 else y / 34
        return solid(JOINT if turn % 1 < 0.08 else mix(STONE, RIM, 0.25 + 0.35 * grain(math.floor(turn), 4)))
    color = mix(bricks(x + 20, y + 9), DARK, 0.72 - 0.2 * max(0, (y - 300) / 340))
    for place, size in ((-140, 62), (0, 62), (140, 62), (-70, 58), (70, 58)):
        top = 640 - size if size == 62 else 640 - 62 * 2 - 44
        color = barrel(side - place, y - top, size) or color
    for number, shelf in enumerate((236, 338)):
        wide = 150 if number == 0 else 205
        if abs(side) < wide and shelf <= y < shelf + 9:
            color = mix(WOOD, RIM, 0.4 if y < shelf + 2 else 0)
        for place in range(-wide + 22, wide - 10, 31):
            if grain(place, number) > 0.3:
                color = bottle(side - place, shelf - y, place * 3 + number) or color
    return solid(mix(color, DARK, 0.5 * soft(232 - away - 6)))


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/GamePlay/Map/Art'
    png.write_sprite(folder, 'Vault', 640, 640, wall)


main()
