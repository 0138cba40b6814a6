#!/usr/bin/python3
"""Draws what effects are made of: the pictures in content/Effect/Art. All are white; effects colour them."""

import math
import struct
import zlib
from pathlib import Path


def glow(x, y):
    """A soft spot."""
    return max(0, 1 - math.hypot(x, y)) ** 2


def puff(x, y):
    """A cloud of dust, thin at its edge."""
    billows = ((0, -0.1, 0.6), (-0.42, 0.02, 0.42), (0.4, -0.06, 0.46), (-0.14, 0.36, 0.42), (0.24, 0.3, 0.36), (0.06, -0.44, 0.4))
    rest = math.prod(1 - 0.75 * max(0, 1 - math.hypot(x - left, y - top) / radius) ** 0.8 for left, top, radius in billows)
    return 0.95 * (1 - rest)


def star(x, y):
    """Four points, where something is hit."""
    rays = max(0, 1 - abs(x) - 9 * abs(y) * (0.3 + abs(x))) + max(0, 1 - abs(y) - 9 * abs(x) * (0.3 + abs(y)))
    return min(1, rays + 2 * max(0, 0.4 - math.hypot(x, y)))


def arc(x, y):
    """What a swing leaves in the air, brighter where it ends."""
    radius, angle = math.hypot(x, y), math.atan2(y, x) / math.pi  # -1 to 1
    if not -0.45 < angle < 0.45:
        return 0
    along = (0.45 - angle) / 0.9
    thickness = 0.28 * math.sin(math.pi * min(along, 0.999) ** 0.6)
    return max(0, 1 - abs(radius - 0.72) / max(thickness, 0.01)) * along


def thread(x, y):
    """A piece of a spider's thread, brighter in its middle."""
    return max(0, 1 - abs(y)) ** 2 * (0.75 + 0.25 * math.cos(math.pi * x))


FLASH = (-1, 0), (-0.74, 0.07), (-0.52, -0.06), (-0.2, 0.08), (0.04, -0.07), (0.3, 0.05), (0.5, -0.08), (0.78, 0.06), (1, 0)
FORK = (-0.2, 0.08), (0.02, 0.2), (0.16, 0.17), (0.34, 0.27)


def flash(x, y):
    """Lightning from one side to the other, with a branch that ends in the air."""
    def away(line):
        for (a, b), (c, d) in zip(line, line[1:]):
            part = max(0, min(1, ((x - a) * (c - a) + (y - b) * (d - b)) / ((c - a) ** 2 + (d - b) ** 2)))
            yield math.hypot(x - a - part * (c - a), y - b - part * (d - b))
    near, fork = min(away(FLASH)), min(away(FORK)) * 1.8
    return max(0, 1.3 - near / 0.017, 1 - fork / 0.02) + 0.4 * max(0, 1 - min(near, fork) / 0.1) ** 2


def chain(x, y):
    """A link of a chain from the front, and half of each neighbour from the side."""
    ring = 1 - abs(math.hypot(x / 0.85, y / 0.62) - 0.75) / 0.24
    return max(0, ring, (1 - abs(y) / 0.22) * (abs(x) > 0.62))


def spike(x, y):
    """A crystal that stands on the ground, lighter on one side."""
    width = 0.3 * min(1, (1 - y) / 1.4)
    return max(0, min(1, (width - abs(x)) * 20)) * (0.9 if x < width * 0.2 else 0.5) if y > -0.95 else 0


def arrow(x, y):
    """To the right."""
    head = min(0.75 - abs(y) - x, x + 0.05)
    shaft = min(0.16 - abs(y), x + 0.75, 0.1 - x)
    return max(0, min(1, 24 * max(head, shaft)))


def chunk(kind, data):
    return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))


def draw(path, size, alpha):
    """`alpha` is asked for points from -1 to 1."""
    def place(i):
        return (i + 0.5) / size * 2 - 1
    rows = b''.join(b'\0' + b''.join(b'\xff\xff\xff' + bytes([round(255 * min(1, alpha(place(x), -place(y))))])
                                     for x in range(size)) for y in range(size))
    path.write_bytes(b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', struct.pack('>IIBBBBB', size, size, 8, 6, 0, 0, 0)) +
                     chunk(b'IDAT', zlib.compress(rows, 9)) + chunk(b'IEND', b''))


ENTERED = '''{
  "transform": {"$type": "RectTransform", "sizeDelta": [0, 0]},
  "components": [{
    "$type": "VFXEffectHub", "m_isRoot": true, "m_duration": -1, "m_maxParticleLifetime": %d, "m_canvasMode": true,
    "m_particles": ["@Arrow"], "m_particleRenderers": ["@Arrow"], "m_uiParticles": ["@Arrow"]
  }],
  "children": [
    {"name": "Arrow", "transform": {"$type": "RectTransform", "sizeDelta": [0, 0]}, "components": [
      {"$type": "ParticleSystem", "scalingMode": "Hierarchy", "duration": %d, "loop": false, "playOnAwake": false,
       "startLifetime": %d, "startSpeed": 0, "startSize": %d, "startRotation": %d, "startColor": {"colorMin": %s, "colorMax": %s},
       "emission": {"rateOverTime": 0, "bursts": [{"count": 1}]}, "shape": {"enabled": false}},
      {"$type": "ParticleSystemRenderer", "sharedMaterials": ["Effect/Art/Arrow"]}, {"$type": "UIParticle", "raycastTarget": false}]}
  ]
}
'''


def write_entered(folder):
    """Which ways somebody has entered for a secret move: the first digit tells whether they fit, the letter where they point."""
    seconds = 2
    for state, size, colour in ((1, 40, [0.6, 0.56, 0.78, 0.8]), (2, 50, [1, 0.95, 0.88, 1]), (3, 36, [0.5, 0.45, 0.7, 0.5]), (4, 60, [1, 0.74, 0.42, 1])):
        for letter, degrees in (('a', 0), ('b', 90), ('c', 270), ('d', 180)):
            text = ENTERED % (seconds, seconds, seconds, size, degrees, colour, colour)
            (folder / f'rc_button_00{state}{letter}.template.json').write_text(text)


ORB = '''{
  "components": [{
    "$type": "VFXEffectHub", "m_isRoot": true, "m_duration": 0.9, "m_maxParticleLifetime": 0.9,
    "m_particles": ["@Motes"], "m_particleRenderers": ["@Motes"], "m_vfxEffects": ["@Motes"]
  }, {"$type": "VFXEffectExtension"}],
  "children": [
    {"name": "Motes", "components": [
      {"$type": "ParticleSystem", "duration": 0.1, "loop": false, "playOnAwake": false, "simulationSpace": "World",
       "startLifetime": [0.6, 0.9], "startSpeed": [1, 3], "startSize": %s, "startColor": {"colorMin": %s, "colorMax": %s},
       "emission": {"rateOverTime": 0, "bursts": [{"count": %d}]}, "shape": {"shapeType": "Circle", "radius": 0.2}},
      {"$type": "ParticleSystemRenderer", "sharedMaterials": ["Effect/Art/Glow"]},
      {"$type": "ParticleTracker", "m_curve": {"keys": [[0, 0], [0.3, 0.02], [1, 0.5]]}, "m_offset": [0, 0.9]}]}
  ]
}
'''


def write_orbs(folder):
    """What streams to a hero: life, oil for his skills, and for the strongest of them. The more it brings, the more there is to see."""
    amounts = {'': ([0.34, 0.46], 8), '_2': ([0.28, 0.4], 5), '_1': ([0.22, 0.34], 3), '_3': ([0.16, 0.26], 2)}
    for name, dark, light, smallest in (('buff_641', [1, 0.8, 0.4, 1], [0.8, 1, 0.5, 1], '_1'), ('buff_643', [1, 0.6, 0.2, 1], [1, 0.8, 0.4, 1], '_3'),
                                        ('buff_657', [1, 0.85, 0.6, 1], [1, 1, 0.9, 1], '_3')):
        for amount, (size, count) in amounts.items():
            (folder / f'{name}{amount}.template.json').write_text(ORB % (size, dark, light, count))
            if amount == smallest:
                break


def main():
    folder = Path(__file__).resolve().parents[2] / 'content/Effect/Art'
    write_entered(folder.parent / 'Role/Rc')
    write_orbs(folder.parent / 'common')
    for name, size, alpha in (('Glow', 64, glow), ('Puff', 64, puff), ('Star', 128, star), ('Arc', 128, arc), ('Thread', 32, thread), ('Flash', 256, flash),
                              ('Chain', 32, chain), ('Spike', 64, spike), ('Arrow', 64, arrow)):
        draw(folder / f'{name}Picture.png', size, alpha)


main()
