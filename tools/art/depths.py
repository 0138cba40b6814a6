#!/usr/bin/python3
"""Draws the lower floors of the tower, in content/GamePlay/Map/Art: their wall with its open windows, the one that the guard
has hung its arms on, with the gratings and their winch, the drowned town that lies behind the lowest windows, and the doors to
the stairs. 64 pixels are a unit of the world."""

import math
from pathlib import Path

import png
from fens import HEIGHT, WIDTH, cloud, grain, inside, mix
from fens_scenery import NOTHING, soft, solid
from stairwell import FLAME, GRAIN, IRON, JOINT, MOSS, OIL, RUST, SHINE, STONE, WOOD

SURFACE, WATER, GROUND, FAR, NEAR = (92, 158, 146), (28, 80, 84), (5, 20, 27), (16, 50, 57), (6, 24, 31)


def bricks(x, y):
    row = y // 40
    u, v = (x + row % 2 * 40) % 640, y % 40
    if u % 80 < 3 or v < 3:
        return JOINT
    shade = mix(STONE, JOINT, 0.55 + 0.35 * grain(u // 80, row) + 0.1 * grain(x, y))
    return mix(shade, MOSS, 0.5 * max(0, cloud(x / 100, y / 80) - 0.6))


def opening(side, y, wide, spring):
    """How far something lies outside of an arch that stands on the ground."""
    return math.hypot(side, min(0, y - spring)) - wide


def hall(x, y):
    """640 by 640, and goes on at its other side: a window without glass, between two columns."""
    side, sill = x - 319.5, 452
    away = opening(side, y, 196, 300)
    if sill <= y < sill + 16 and abs(side) < 228:
        return solid(mix(STONE, SHINE, 0.45 if y < sill + 4 else 0.16))
    if away > 24 or y >= sill:
        return solid(bricks(x, y))
    if away > 0:
        turn = math.atan2(min(0, y - 300), side) * 9 if y < 300 else y / 38
        return solid(JOINT if turn % 1 < 0.08 else mix(STONE, SHINE, 0.1 + 0.14 * grain(math.floor(turn), 4)))
    column = abs(abs(side) - 70)
    if column < (15 if y > sill - 16 or 286 < y < 300 else 8):
        return solid(mix(STONE, SHINE, 0.3 - column * 0.03))
    return NOTHING


def halberd(side, y):
    """A shaft, with a blade and a hook on top."""
    if 0 <= y < 52:
        blade = 26 - abs(y - 26) * 0.55
        if -9 < side < blade or -14 + abs(y - 30) * 0.7 < side <= -9:
            return mix(SHINE, IRON, 0.5 if side > blade - 4 else 0.85)
    if -32 <= y < 0 and abs(side) < (y + 32) * 0.2:
        return mix(SHINE, IRON, 0.4)
    return mix(WOOD, GRAIN, 0.5 if side > 0 else 0) if abs(side) < 4 and -10 <= y < 226 else None


def shield(side, y):
    """Round, with a lamp on it."""
    away = math.hypot(side, y)
    if away > 56:
        return None
    if away > 48 or away < 9:
        return mix(SHINE, IRON, 0.5 + side / 130)
    lamp = abs(side) < 14 - abs(y) * 0.2 and abs(y) < 26
    return mix(OIL, JOINT, 0.72) if lamp else mix(mix(WOOD, MOSS, 0.45), JOINT, 0.25 + (side + y) / 260)


def armoury(x, y):
    """640 by 640, and goes on at its other side: arms on a rack, a shield, and a beam above them."""
    if 206 <= y < 232:
        return solid(mix(WOOD, GRAIN, 1 if y > 227 or x % 213 < 3 else 0.8 * grain(x // 40, y // 5)))
    if x % 320 < 26 and 232 <= y:
        return solid(mix(WOOD, GRAIN, 0.9 if x % 320 > 21 else 0.7 * grain(x % 320 // 6, y // 60)))
    for place in (96, 160, 224):
        arm = halberd(x - place, y - 388)
        if arm:
            return solid(arm)
    if 60 <= x < 292 and (466 <= y < 480 or 576 <= y < 592):
        return solid(mix(WOOD, GRAIN, 0.9 if y % 110 > 38 else 0.2))
    arm = shield(x - 484, y - 400)
    return solid(arm or bricks(x, y))


def grating(x, y):
    """What falls, 128 by 288, with points below."""
    bar, cross = (x - 4) % 30, (y - 20) % 56
    if y > 252:
        return solid(mix(SHINE, IRON, (y - 252) / 40)) if abs(bar - 6) < (288 - y) / 6 else NOTHING
    if bar < 12 or cross < 10:
        return solid(SHINE if bar in (0, 1) or (bar >= 12 and cross < 2) else mix(IRON, RUST, cloud(x / 9, y / 20)))
    return NOTHING


def winch(x, y):
    """A drum with spokes on two posts, 128 by 128. It has a lamp, since one can use it."""
    side, away = x - 63.5, math.hypot(x - 63.5, y - 56)
    if away < 9:
        return solid(mix(FLAME, OIL, away / 9))
    turn = math.atan2(y - 56, side) * 3 / math.pi
    if 30 < away < 40 or (away < 52 and abs(turn - round(turn)) * away < 4):
        return solid(mix(WOOD, SHINE if away < 32 else GRAIN, 0.35))
    if away < 30:
        return solid(mix(RUST, JOINT, 0.4 + 0.4 * (y % 8 < 3)))
    return solid(mix(IRON, SHINE, 0.2 if x % 64 < 32 else 0)) if y > 60 and abs(abs(side) - 30 - (y - 60) * 0.2) < 6 else NOTHING


def house(x, y, left, width, ridge):
    """Half fallen in, with dark windows."""
    roof = ridge + abs(x - left - width / 2) * 0.7 + 0.02 * cloud(x * 40, ridge)
    shape = inside(x, left, left + width) * min(1, max(0, (y - roof) * 200))
    for place in (0.3, 0.7):
        if abs(x - left - width * place) < 0.012 and 0.07 < y - ridge < 0.11:
            shape *= 0.55
    return shape


def town(px, py):
    """What the water has taken: light from above, roofs, and weeds before them."""
    x, y = px / HEIGHT, py / HEIGHT
    color = mix(SURFACE, WATER, y * 2.5) if y < 0.4 else mix(WATER, GROUND, (y - 0.4) * 1.6)
    beam = cloud((x - y * 0.35) * 5, 7)
    color = mix(color, SURFACE, 0.5 * max(0, beam - 0.5) * max(0, 1 - y * 1.3))
    far = max(house(x, y, *one) for one in ((0.1, 0.17, 0.5), (0.52, 0.13, 0.55), (0.83, 0.2, 0.47), (1.3, 0.15, 0.53), (1.58, 0.12, 0.56)))
    near = max(house(x, y, *one) for one in ((0.3, 0.24, 0.62), (1.02, 0.22, 0.66), (1.44, 0.2, 0.64)))
    color = mix(mix(color, FAR, 0.9 * far), NEAR, 0.95 * near)
    for weed in range(math.floor(x / 0.021) - 1, math.floor(x / 0.021) + 3):
        tall = 0.94 - 0.32 * grain(weed, 2) * cloud(weed / 9, 3)
        way = abs(x - weed * 0.021 - 0.01 * math.sin(y * 19 + weed))
        color = mix(color, GROUND, 0.8 * min(1, max(0, (0.0035 - way) * 500))) if y > tall else color
    return solid(mix(color, GROUND, (y - 0.88 - 0.04 * cloud(x * 5, 2)) * 30))


def stairs(x, y):
    """The way down, 256 by 320: each arch of the passage lies lower than the one before, and light comes up from the last."""
    side = x - 127.5
    away = opening(side, y, 84, 128)
    if away > 26:
        return NOTHING
    if away > 0:
        turn = math.atan2(min(0, y - 128), side) * 5 if y < 128 else y / 34
        return solid(JOINT if turn % 1 < 0.1 else mix(STONE, SHINE, 0.25 + 0.25 * grain(math.floor(turn), 3)), soft(away - 25))
    depth = max(step for step in range(5) if opening(side, y, 84 * 0.8 ** step, 128 + 39 * step) <= 0)
    if depth == 4:
        return solid(mix(FLAME, OIL, 0.3 + (320 - y) / 90))
    edge = opening(side, y, 84 * 0.8 ** depth, 128 + 39 * depth) > -4
    return solid(mix(mix(JOINT, OIL, 0.07 + 0.13 * depth), SHINE if depth < 2 else FLAME, 0.2 if edge else 0))


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/GamePlay/Map/Art'
    for name, width, height, pixel in (('Hall', 640, 640, hall), ('Armoury', 640, 640, armoury), ('Stairs', 256, 320, stairs),
                                       ('Grating', 128, 288, grating), ('Winch', 128, 128, winch)):
        png.write_sprite(folder, name, width, height, pixel)
    png.write(folder / 'DepthsPicture.png', WIDTH, HEIGHT, town)


if __name__ == '__main__':
    main()
