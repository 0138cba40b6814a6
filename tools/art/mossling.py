#!/usr/bin/python3
"""Draws the mossling in each of its poses, content/Actor/Art/MosslingSheet.png, and its animations from them. It looks to the
right; a unit has 100 pixels."""

import json
import math
from pathlib import Path

import png
from shapes import NOTHING, OUTLINE, limit, oval, over, shape, tones

CELL, COLUMNS = (184, 160), 8
MIDDLE, GROUND = 84, 146  # where it stands in a cell
MOSS, LIT, SHADE, BLADE, SOIL = (88, 150, 84), (136, 188, 98), (54, 106, 80), (160, 206, 112), (62, 52, 58)
EYE, MAW, TONGUE, TOOTH = (232, 240, 210), (44, 22, 46), (206, 92, 96), (238, 240, 224)
BLADES = (-62, 22, 9), (-40, 27, 10), (-18, 31, 11), (5, 29, 11), (27, 24, 10), (48, 17, 9)  # angle, length and width


def spike(x, y, angle, length, thick, lean):
    """A blade of grass from a point, bent to one side."""
    angle = math.radians(angle)
    along, aside = x * math.sin(angle) - y * math.cos(angle), x * math.cos(angle) + y * math.sin(angle)
    return min(thick * (1 - along / length) ** 0.7 - abs(aside - lean * (along / length) ** 2), along + 6) if along < length else 0


def mossling(wide=1, high=1, lift=0, lean=0, mouth=0, eyes=1, blown=0):
    """It is stretched, lifted off the ground, leans to a side, bites, blinks, and its grass is blown back."""
    half, tall, foot = 54 * wide, 42 * high, 6

    def pixel(x, y):
        height = GROUND - y
        x -= MIDDLE + lean * height / 90
        middle = lift + foot + tall
        ball = oval(x, middle - height, 0, 0, half, tall)
        rough = 1.6 * math.sin(math.atan2((middle - height) / tall, x / half) * 17)
        grass = max(spike(x - half * 0.88 * math.sin(math.radians(side)), middle - height + tall * 0.88 * math.cos(math.radians(side)), side * 0.7, length, thick, 9 * side / 60 - blown)
                    for side, length, thick in BLADES) if height > middle else 0
        face = x - half * 0.34, middle - height + tall * 0.1
        feet = max(oval(x, height, side * half, lift * 0.5 + 6, 14, 9) for side in (-0.42, 0.36)) if lift >= 0 else 0
        inside = ball + rough
        return over(look(*face, eyes), bite(face[0] - 4, face[1] - 20, mouth) if inside > 3 else NOTHING,
                    shape(inside, tones(MOSS, (oval(x, middle - height, half * 0.2, -tall * 0.3, half * 0.6, tall * 0.5) + rough * 2, LIT),
                                        (-oval(x, middle - height, half * 0.12, -tall * 0.16, half * 0.92, tall * 0.96), SHADE))),
                    shape(grass, tones(MOSS, (x / 9 - math.floor(x / 9) - 0.6, BLADE)), 2.5), shape(feet, SOIL))
    return pixel


def look(x, y, eyes):
    """Two eyes, the further one smaller."""
    if eyes < 0.3:
        return shape(max(min(1.8 - abs(y + (x + away) ** 2 / 60), 8 - abs(x + away)) for away in (13, -14)), OUTLINE, 0)
    pupils = shape(max(oval(x, y, -9, 1, 4, 5 * eyes), oval(x, y, 17, 1, 3.6, 4.6 * eyes)), OUTLINE, 0)
    return over(pupils, shape(max(oval(x, y, -13, 0, 11, 12 * eyes), oval(x, y, 14, 0, 9.5, 11 * eyes)), EYE, 2.2))


def bite(x, y, mouth):
    """A line, or a maw with teeth."""
    if mouth < 0.1:
        return shape(min(1.9 - abs(y - 1 + x * x / 90), 11 - abs(x)), OUTLINE, 0)
    half, tall = 17 + 5 * mouth, 4 + 13 * mouth
    hollow = oval(x, y, 0, tall * 0.5, half, tall)
    point = 3.4 + 3 * mouth - 1.3 * abs((x + 40) % 9 - 4.5)
    teeth = max(point - (y + tall * 0.36), point - (tall * 1.36 - y))
    return shape(hollow, tones(MAW, (oval(x, y, 2, tall * 1.3, half * 0.6, tall * 0.6), TONGUE), (teeth, TOOTH)), 2.2)


def heap(high, eyes=0):
    """What is left of it, so many pixels high."""
    lumps = (-33, 24, 0.55), (4, 36, 1), (36, 22, 0.6)  # where, how wide to each side, how high

    def pixel(x, y):
        x, height = x - MIDDLE, GROUND - y
        rough = 1.5 * math.sin(x / 3.1) * math.cos(height / 4)
        inside = max(oval(x, height, at, 0, half, high * part) for at, half, part in lumps) + rough if height > -3 else 0
        lit = max(oval(x, height, at + 5, high * part * 0.3, half * 0.6, high * part * 0.5) for at, half, part in lumps) + rough
        blades = max(spike(x - at, up - height, turned, 17, 6, turned / 12) for at, up, turned in ((-44, 7, -64), (-22, high * 0.5, -24), (10, high * 0.8, 30), (46, 6, 66)))
        closed = look(x - 8, high * 0.5 - height, 0) if eyes and inside > 3 else NOTHING
        return over(closed, shape(inside, tones(MOSS, (lit, LIT), (6 - height, SHADE))), shape(blades, BLADE, 2.5))
    return pixel


def breathe(part):
    wave = math.sin(part * math.tau)
    return mossling(1 + 0.035 * wave, 1 - 0.05 * wave, eyes=0.15 if part == 0.75 else 1, blown=2 * math.cos(part * math.tau))


HOP = [(3, mossling(1.1, 0.86, lean=4)), (7, mossling(0.94, 1.1, 6, lean=9, blown=-5)), (12, mossling(0.97, 1.04, 13, lean=6, blown=-7)), (15, mossling(0.95, 1.08, 6, lean=2, blown=-2)),
       (18, mossling(1.05, 0.94, blown=3))]

# Poses, with the frame at which each ends; there are 60 in a second.
ANIMATIONS = {
    'stand': [(12 * place + 12, breathe(place / 8)) for place in range(8)],
    'run': [(end + 18 * times, pose) for times in range(2) for end, pose in HOP],
    'bite': [(5, mossling(1.06, 0.9)), (12, mossling(1.14, 0.78, lean=-8, mouth=0.15)), (22, mossling(1.17, 0.74, lean=-11, mouth=0.3)),
             (27, mossling(0.94, 1.12, 6, lean=4, mouth=0.9)), (31, mossling(0.92, 1.2, 12, lean=16, mouth=1.15, blown=7)),
             (39, mossling(1.12, 0.9, 2, lean=20, mouth=0.2, eyes=0.6, blown=9)), (46, mossling(1.08, 0.88, lean=8)), (54, mossling(0.98, 1.03))],
    'drop': [(24, mossling(0.92, 1.1, 10, blown=-4)), (48, mossling(0.94, 1.08, 9, blown=-7))],
    'dropend': [(5, mossling(1.2, 0.7, eyes=0.6)), (12, mossling(1.06, 0.92))],
    'hurt': [(6, mossling(0.9, 0.98, lean=-22, mouth=0.5, eyes=0.2, blown=-9)), (13, mossling(1.04, 0.94, lean=-10, mouth=0.3, eyes=0.6, blown=-4))],
    'push_back': [(10, mossling(0.88, 1.08, 8, lean=-26, mouth=0.7, eyes=0.2, blown=-10)), (30, mossling(0.94, 1.04, 8, lean=-16, mouth=0.4, eyes=0.6, blown=-6))],
    'dead': [(4, mossling(1.12, 0.74, mouth=0.3, eyes=0.2)), (8, heap(52, True)), (30, heap(35))],
}


def main():
    content = Path(__file__).resolve().parents[2] / 'content/Actor'
    poses = list(dict.fromkeys(pose for poses in ANIMATIONS.values() for _, pose in poses))
    (wide, high), lines = CELL, -(-len(poses) // COLUMNS)

    def pixel(x, y):
        place = y // high * COLUMNS + x // wide
        return poses[place](x % wide + 0.5, y % high + 0.5) if place < len(poses) else NOTHING

    png.write(content / 'Art/MosslingSheet.png', wide * COLUMNS, high * lines, pixel)
    left, low = -MIDDLE / 100, (GROUND - high) / 100
    corners = [[left, low], [left, low + high / 100], [left + wide / 100, low + high / 100], [left + wide / 100, low]]
    for name, keys in ANIMATIONS.items():
        frames = []
        for _, pose in keys:
            column, line = poses.index(pose) % COLUMNS, poses.index(pose) // COLUMNS
            u, v, right, top = column / COLUMNS, 1 - (line + 1) / lines, (column + 1) / COLUMNS, 1 - line / lines
            frames.append({'mesh': {'vertices': corners, 'uv': [[u, v], [u, top], [right, top], [right, v]], 'triangles': [0, 1, 2, 0, 2, 3]}})
        text = f'{{"$type": "PaletteAnimation", "TotalFrameCount": {keys[-1][0]}, "Indeces": {[end - 1 for end, _ in keys]},\n' \
               ' "Context": {"AnimationRoleName": "Mossling", "material": "Actor/Art/Actor"},\n "Frames": [\n  '
        (content / f'Animation/Role/Mossling_{name}.json').write_text(text + ',\n  '.join(map(json.dumps, frames)) + ']}\n')


if __name__ == '__main__':
    main()
