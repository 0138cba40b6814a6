"""What figures are drawn with: colours with an outline, by how far inside a point is, in pixels."""

import math

OUTLINE = 14, 20, 34
NOTHING = 0, 0, 0, 0


def limit(value):
    return max(0, min(1, value))


def mix(one, other, part):
    return tuple(a + (b - a) * part for a, b in zip(one, other))


def tones(colour, *others):
    """A colour with others on top of it: each with how far inside of it the point is."""
    for inside, other in others:
        colour = mix(colour, other, limit(inside + 0.5))
    return colour


def shape(inside, colour, edge=3):
    """With soft edges, also between the outline and the colour."""
    if inside <= 0:
        return NOTHING
    paint = mix(OUTLINE, colour, limit(inside - edge + 0.5)) if edge else colour
    return (*map(round, paint), round(255 * limit(inside)))


def over(*layers):
    """The first of them lies on top."""
    colour, seen = (0, 0, 0), 0
    for *paint, alpha in layers:
        part = (1 - seen) * alpha / 255
        colour, seen = tuple(a + b * part for a, b in zip(colour, paint)), seen + part
        if seen > 0.998:
            break
    return (*(min(255, round(a / seen)) for a in colour), round(255 * seen)) if seen else NOTHING


def light(distance, reach, colour, strength=110):
    """Shines around a point, and ends softly."""
    return (*colour, round(strength * limit(1 - distance / reach) ** 2))


def box(x, y, left, top, right, bottom, corner=0):
    """How far inside a rounded box."""
    dx, dy = abs(x - (left + right) / 2) - (right - left) / 2 + corner, abs(y - (top + bottom) / 2) - (bottom - top) / 2 + corner
    return corner - math.hypot(max(dx, 0), max(dy, 0)) - min(max(dx, dy), 0)


def taper(x, y, top, bottom, height):
    """How far inside something that is so wide above and below; x = 0 is its middle."""
    half = (top + (bottom - top) * y / height) / 2
    return min(half - abs(x), y, height - y)


def oval(x, y, left, top, wide, high):
    """How far inside, by its middle and its halves."""
    x, y = x - left, y - top
    away, steep = math.hypot(x / wide, y / high), math.hypot(x / wide ** 2, y / high ** 2)
    return away * (1 - away) / steep if steep else min(wide, high)


def shut(x, y):
    """A closed eye."""
    return shape(min(1.5 - abs(y + (x / 4) ** 2 - 1), 6 - abs(x)), OUTLINE, 0)
