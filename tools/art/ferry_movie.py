#!/usr/bin/python3
"""Draws the film before the crossing, content/Movie/ferry.usm: the lamps of the drowned town go out, and a boat comes. Needs
ffmpeg."""

import math
import random
import subprocess
from pathlib import Path

WIDTH, HEIGHT, FRAMES, RATE = 1280, 360, 150, 25  # as wide as any screen, of which most show the middle
HORIZON = 214
FLAME = 255, 186, 92
AROUND = 5, 18, 23  # what the scene shows before and after
HOUSES = (  # left, width, height
    (14, 62, 46), (98, 80, 58), (204, 56, 38), (276, 48, 44), (338, 74, 56), (432, 58, 42), (508, 84, 62), (610, 56, 40),
    (788, 68, 48), (876, 76, 60), (972, 54, 38), (1050, 82, 54), (1158, 60, 44), (1232, 40, 34))
TOWER = 706, 46, 156


def shore(x, y):
    """How high something stands over the water, 0 for the sky behind it."""
    up = HORIZON - y
    left, width, height = TOWER
    if 0 <= up < height - (x // 6 % 2) * 5 and left <= x - up * 0.06 < left + width:
        return 2
    for left, width, height in HOUSES:
        side = abs(x - left - width / 2) / (width / 2)
        if side < 1 and 0 <= up < height * (1 - 0.42 * side):
            return 1
    return 0.4 if 0 <= up < 16 + 5 * math.sin(x / 47) + 3 * math.sin(x / 19) else 0


def mix(one, other, share):
    return tuple(a + (b - a) * share for a, b in zip(one, other))


def land(x, y):
    sky = mix((9, 12, 30), (44, 98, 94), max(0, y / HORIZON) ** 2.4)
    return mix(sky, (7, 23, 29), min(1, shore(x, y) * 0.85))


def base(x, y):
    """Without any lamp."""
    if y < HORIZON:
        return land(x, y)
    depth = (y - HORIZON) / (HEIGHT - HORIZON)
    mirrored = land(x + math.sin(y * 1.3) * 3 * depth, HORIZON - (y - HORIZON) * 0.55)  # longer than what stands there
    return mix(mix(mirrored, (18, 46, 56), min(1, 0.45 + 2 * depth)), (5, 10, 22), depth ** 0.7)


def smooth(x, y):
    places = [base(x + right, y + down) for right in (0, 0.5) for down in (0, 0.5)]
    return [round(sum(parts) / len(places)) for parts in zip(*places)]


def windows():
    """Where they are, and the frame in which each goes dark."""
    places = [(left + width * part, HORIZON - height * 0.34) for left, width, height in HOUSES for part in (0.3, 0.7)]
    left, width, height = TOWER
    places += [(left + width / 2 + up * 0.06, HORIZON - up) for up in range(28, height - 16, 26)]
    order = random.Random(5).sample(range(len(places)), len(places))
    return [(x, y, 52 + 1.8 * place) for (x, y), place in zip(places, order)]


def shine(picture, left, top, level, size=2.6, reach=30):
    """A lamp with its halo, and its light on the water."""
    if level <= 0:
        return

    def add(x, y, light):
        if 0 <= x < WIDTH and 0 <= y < HEIGHT and light > 0.004:
            at = (y * WIDTH + x) * 3
            for part in range(3):
                picture[at + part] = min(255, round(picture[at + part] + FLAME[part] * light))

    for y in range(int(top) - reach, int(top) + reach):
        for x in range(int(left) - reach, int(left) + reach):
            away = math.hypot(x - left, y - top)
            core = 1 if abs(x - left) < size and abs(y - top) < size * 1.6 else 0
            add(x, y, level * max(core, 0.34 * max(0, 1 - away / reach) ** 2))
    below = int(2 * HORIZON - top) if top < HORIZON else int(top) + 24
    for y in range(max(below - 12, HORIZON), min(below + 46, HEIGHT)):
        for x in range(int(left) - 9, int(left) + 10):
            wave = left + math.sin(y * 0.4) * 2.2
            add(x, y, level * 0.3 * max(0, 1 - abs(x - wave) / 6) * max(0, 1 - abs(y - below - 16) / 30))


def sail(picture, left, top):
    """The boat: a hull, and somebody who stands in it."""
    for y in range(int(top) - 34, int(top) + 9):
        for x in range(max(0, int(left) - 44), min(WIDTH, int(left) + 45)):
            along = (x - left) / 44
            isHull = abs(along) < 1 and top - 4 * along ** 4 <= y < top + 8 - 10 * along ** 4
            isWoman = top - 32 <= y < top and abs(x - left - 14) < 3 + (y - top + 32) * 0.16
            if isHull or isWoman:
                at = (y * WIDTH + x) * 3
                picture[at:at + 3] = bytes((9, 20, 26))


def paint(frame, unlit, lamps):
    picture = bytearray(unlit)
    for x, y, end in lamps:
        shine(picture, x, y, min(1, (end - frame) / 6) * (0.9 + 0.1 * math.sin(frame * 0.7 + x)))
    left, top = 1120 - frame * 2.2, 268 + math.sin(frame / 9)
    sail(picture, left, top)
    shine(picture, left - 34, top - 12, 0.95, 2.2, 44)
    light = min(1, frame / 14, (FRAMES - 1 - frame) / 10)
    for part, around in enumerate(AROUND):
        picture[part::3] = picture[part::3].translate(bytes(round(around + (value - around) * light) for value in range(256)))
    return picture


def main():
    unlit = bytes(part for y in range(HEIGHT) for x in range(WIDTH) for part in smooth(x, y))
    lamps = windows()
    target = Path(__file__).parents[2] / 'content/Movie/ferry.usm'
    command = ['ffmpeg', '-loglevel', 'error', '-y', '-f', 'rawvideo', '-pix_fmt', 'rgb24', '-s', f'{WIDTH}x{HEIGHT}', '-r', str(RATE),
               '-i', '-', '-c:v', 'libtheora', '-pix_fmt', 'yuv420p', '-q:v', '7', '-g', '24', '-f', 'ogg', target]
    with subprocess.Popen(command, stdin=subprocess.PIPE) as encoder:
        for frame in range(FRAMES):
            encoder.stdin.write(paint(frame, unlit, lamps))


if __name__ == '__main__':
    main()
