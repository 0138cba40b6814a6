"""Puts figures on their bones, and moves them. They look to the left; a unit has 100 pixels."""

import cmath
import itertools
import json
import math

import parts
from shapes import over


# ---- Lines over time

def slope(before, key, after):
    """Through what lies between two others without a stop; where a line turns back, it rests."""
    if not before or not after:
        return 0
    came, goes = ((b[1] - a[1]) / (b[0] - a[0]) for a, b in ((before, key), (key, after)))
    return 2 * came * goes / (came + goes) if came * goes > 0 else 0


def curve(*keys, loops=False):
    """Keys are (time, value), or with slopes of their own (time, value, before, after). What loops goes on behind its end."""
    before = after = None
    if loops:
        length = keys[-1][0] - keys[0][0]
        before, after = (keys[-2][0] - length, keys[-2][1]), (keys[1][0] + length, keys[1][1])
    result = []
    for last, key, coming in zip((before, *keys), keys, (*keys[1:], after)):
        slopes = key[2:] or (slope(last, key, coming),)
        result.append([round(number, 3) for number in (*key[:2], *(slopes if any(slopes) else ()))])
    return {'keys': result}


def turn(*keys, loops=False):
    return {'rotation': curve(*keys, loops=loops)}


def move(axis, *keys, loops=False):
    return {axis: curve(*keys, loops=loops)}


def strike(start, back, hit, end, dur, hold=0.3):
    """Drawn back, through at full speed, a little too far, held, and home again."""
    drawn = hit * 0.6
    speed = (end - back) / (hit - drawn)
    return turn((0, start), (drawn, back, 0, 0), (hit, end, speed * 1.5, speed * 0.3), (hit + 0.04, end + (end - back) * 0.08, 0, 0),
                (hit + 0.1, end, 0, 0), (max(hold, hit + 0.12), end, 0, 0), (dur, start))


# ---- Files

def motion(name, how):
    duration, bones, *slots = how
    result = {'name': name, 'duration': duration, 'bones': [{'bone': bone, **lines} for bone, lines in bones.items()]}
    if slots:
        result['slots'] = [{'slot': slot, **keys} for slot, keys in slots[0].items()]
    return result


def rows(name, items):
    return f'  "{name}": [\n' + ',\n'.join('    ' + json.dumps(item) for item in items) + '\n  ]'


def place(x, y, rotation=0, region=''):
    """A part may be a picture that has another's name."""
    return {'x': x, 'y': y, **({'rotation': rotation} if rotation else {}), **({'region': region} if region else {})}


def joint(name, parent, x, y, rotation=0, size=1):
    return {'name': name, **({'parent': parent} if parent else {}), **place(x, y, rotation), **({'scaleX': size, 'scaleY': size} if size != 1 else {})}


def pack(sizes, width):
    """Parts side by side, the highest first: their places, and how high the picture is."""
    places, left, top, line = {}, 0, 0, 0
    for name, (wide, high) in sorted(sizes.items(), key=lambda item: -item[1][1]):
        if left + wide > width:
            left, top, line = 0, top + line + 2, 0
        places[name] = left, top, wide, high
        left, line = left + wide + 2, max(line, high)
    return places, 1 << (top + line - 1).bit_length()


def write(name, draw, sizes, bones, slots, motions, width=256):
    """Draws the parts, `draw` by their names, and joins them. `bones` are (name, parent, x, y, rotation, size); `slots`, from
    the back, (name, bone, {part: place}), and show their first part."""
    places, height = pack(sizes, width)
    folder = parts.write(name, width, height, {part: (draw[part], *where) for part, where in places.items()})
    joints = [joint(*bone) for bone in bones]
    shown = [{'name': slot, 'bone': bone, 'attachment': next(iter(looks), '')} for slot, bone, looks in slots]
    skin = {'name': 'default', 'attachments': {slot: {part: place(*where) for part, where in looks.items()} for slot, _, looks in slots if looks}}
    text = ',\n'.join([rows('bones', joints), rows('slots', shown), rows('skins', [skin]),
                       rows('animations', itertools.starmap(motion, motions.items()))])
    (folder / f'{name}_SkeletonData.json').write_text(
        f'{{\n  "$type": "SkeletonData", "atlases": ["Actor/Skelda/{name}/Atlas"], "defaultMix": 0.06,\n{text}\n}}\n')


# ---- Pictures that don't move

def portrait(draw, sizes, bones, slots, motion, size, scale, left, low):
    """One pose as a picture of so many pixels a side; `left` and `low` are where it begins, in units. It turns to the left."""
    lines, places, layers = motion[1], {}, []
    for bone, parent, x, y, *rotation in bones:
        line = lines.get(bone, {})
        now = {what: line[what]['keys'][0][1] if what in line else 0 for what in ('rotation', 'x', 'y')}
        at, turned = places.get(parent, (0, 0))
        way = cmath.rect(1, math.radians(turned))
        places[bone] = at + way * complex(x + now['x'], y + now['y']), turned + now['rotation'] + sum(rotation)
    for slot, bone, looks in reversed(slots):
        part, (x, y, *rotation) = next(iter(looks.items()))
        at, turned = places[bone]
        middle = at + cmath.rect(1, math.radians(turned)) * complex(x, y)
        layers.append((draw[part], *sizes[part], middle, cmath.rect(100, -math.radians(turned + sum(rotation)))))

    def pixel(x, y):
        point = complex(left + (x + 0.5) / scale, low + (size - y - 0.5) / scale)
        found = []
        for paint, wide, high, middle, way in layers:
            place = (point - middle) * way
            x, y = place.real + wide / 2, high / 2 - place.imag
            if 0 <= x < wide and 0 <= y < high:
                found.append(paint(x, y))
        return over(*found)
    return pixel
