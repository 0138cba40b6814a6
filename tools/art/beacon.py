#!/usr/bin/python3
"""Draws the top of the tower, in content/GamePlay/Map/Art: the great lamp that went out last, and the parapet around it.
64 pixels are a unit of the world."""

import math
from pathlib import Path

import png
from fens import cloud, grain, mix
from fens_scenery import HAZE, INK, NOTHING, SHADE, soft, solid

IRON, SHINE, GLASS, OIL = (26, 36, 48), (84, 112, 124), (58, 100, 112), (255, 190, 96)


def lamp(x, y):
    """768 by 768: panes of broken glass in an iron cage, below a roof, on a foot of stone."""
    side = x - 384
    roof = soft(abs(side) - 40 - max(0, y - 70) * 1.9 + 26 * math.sin(min(1, y / 200) * math.pi)) if 70 < y < 196 else 0
    if y <= 70 and y > 18:
        return solid(IRON, soft(math.hypot(side, y - 44) - 16 if y < 62 else abs(side) - 6))
    if roof:
        rib = abs((side / (40 + max(1, y - 70) * 1.9)) * 6 % 1 - 0.5) < 0.05
        return solid(mix(IRON, SHINE, 0.5 if rib else 0.12 + 0.3 * (0.5 - side / 560)), roof)
    if 196 <= y < 216 or 600 <= y < 622:
        return solid(SHINE if (y - 196) % 404 < 4 else IRON, soft(abs(side) - 268))
    if 216 <= y < 600:
        pane, rest = divmod(side + 250, 100)
        if abs(side) > 254:
            return NOTHING
        if min(rest, 100 - rest) < 5 or (y - 213) % 128 < 6:
            return solid(mix(IRON, SHINE, 0.35 if rest < 50 else 0))
        u, v, row = rest - 50, (y - 216) % 128 - 64, (y - 216) // 128
        turn = math.atan2(v, u) * 1.6 + pane
        hole = (26 + 24 * grain(pane, row + 3)) * (0.55 + 0.6 * abs(turn % 1 - 0.5) + 0.3 * grain(pane, math.floor(turn)))
        wick = math.hypot(side / 16, (y - 520) / 34)
        if wick < 1:
            return solid(mix(INK, OIL, 0.35 * (1 - wick)))
        if abs(side) < 34 and y > 540:
            return solid(mix(IRON, SHINE, 0.25 - side / 150))
        if grain(pane + 7, row) > 0.45 and math.hypot(u, v) < hole:  # a hole in the glass
            return NOTHING
        gleam = 0.5 if abs((x + y + 31 * pane) % 260 - 40) < 12 else 0
        return solid(mix(GLASS, HAZE, gleam), 0.34 + 0.3 * gleam)
    if y >= 622:
        stone = (x + (y // 38 % 2) * 34) // 68, y // 38
        joint = (x + (y // 38 % 2) * 34) % 68 < 3 or y % 38 < 3
        return solid(INK if joint else mix(SHADE, INK, 0.5 * grain(*stone)), soft(abs(side) - 190 - (y - 622) * 0.5))
    return NOTHING


def parapet(x, y):
    """640 by 192, and goes on at its other side: merlons, one of them broken, with moss on top."""
    merlon, rest = divmod(x, 160)
    top = 8 if rest < 100 else 84
    if merlon == 2 and rest < 100:
        top = 30 + 46 * cloud(x / 22, 5)
    if y < top:
        return NOTHING
    row = y // 32
    joint = (x + row % 2 * 40) % 80 < 3 or y % 32 < 3
    color = INK if joint else mix(SHADE, INK, 0.2 + 0.4 * grain((x + row % 2 * 40) // 80 % 8, row))
    return solid(mix(color, HAZE, 0.35 if y - top < 5 else 0.4 * max(0, cloud(x / 40, y / 25) - 0.62)))


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/GamePlay/Map/Art'
    for name, width, height, pixel in (('Beacon', 768, 768, lamp), ('Parapet', 640, 192, parapet)):
        png.write_sprite(folder, name, width, height, pixel)


main()
