#!/usr/bin/python3
"""Writes data/results.txt: 10,000 results of the fixed-point numbers, computed with integers of any size.

Each line holds an operation, its raw operands and the raw result that every build must give. Here nothing
overflows: what happens then is the matter of other tests.
"""

import math
import pathlib
import random

ONE = 1 << 32
PI, HALF_PI, TWO_PI, LN_2, THIRD = 13493037704, 6746518852, 26986075409, 2977044471, 1431655765
ATAN = 1202590842
INF = 2**63 - 2
SCALE = 11196799214375


class TooLarge(Exception):
    pass


def checked(raw):
    if abs(raw) >= 1 << 62:
        raise TooLarge
    return raw


def cut(a, b):  # a / b toward zero
    return abs(a) // abs(b) * (1 if (a < 0) == (b < 0) else -1)


def remainder(a, b):
    return a - cut(a, b) * b


def divide(a, b):
    if b == 0:
        raise TooLarge
    if b % ONE == 0:
        return cut(a, b >> 32)
    size = (abs(a) * ONE * 2 // abs(b) + 1) >> 1
    return checked(size if (a < 0) == (b < 0) else -size)


def multiply(*factors):
    product = factors[0]
    for factor in factors[1:]:
        product = checked(product * factor >> 32)
    return product


def table(function, last=None):
    values = [int(function(i * (math.pi / 2) / 4095) * 2**32) for i in range(4096)]
    if last is not None:
        values[-1] = last
    return values


SIN, TAN = table(math.sin), table(math.tan, INF)


def round_even(raw):
    whole, rest = raw >> 32, raw % ONE
    return (whole + (rest > ONE // 2 or (rest == ONE // 2 and whole % 2 == 1))) << 32


def interpolate(values, angle, flip):
    index = angle * SCALE >> 32
    rounded = round_even(index)
    rest = index - rounded
    step = (rest > 0) - (rest < 0)
    i = rounded >> 32
    near = values[4095 - i if flip else i]
    j = 4095 - i - step if flip else i + step
    if not 0 <= j < 4096:
        return near
    delta = rest * abs(near - values[j]) >> 32
    return near - delta if flip else near + delta


def sine(x):
    angle = x
    for i in range(29):
        angle = remainder(angle, 7244019458077122842 >> i)
    if x < 0:
        angle += TWO_PI
    negative = False
    while angle >= PI:
        negative, angle = True, angle - PI
    flip = angle >= HALF_PI
    value = interpolate(SIN, angle - HALF_PI if flip else angle, flip)
    return -value if negative else value


def cosine(x):
    return sine(x - PI - HALF_PI if x > 0 else x + HALF_PI)


def tangent(x):
    angle = remainder(x, PI)
    flip, angle = angle < 0, abs(angle)
    if angle > HALF_PI:
        flip, angle = not flip, 2 * HALF_PI - angle
    value = interpolate(TAN, angle, False)
    return -value if flip else value


def arc_tangent(y, x):
    if x == 0:
        return HALF_PI * ((y > 0) - (y < 0))
    z = divide(y, x)
    square = multiply(z, z)
    if abs(z) < ONE:
        angle = divide(z, multiply(ATAN, square) + ONE)
        return angle if x >= 0 else angle - PI if y < 0 else angle + PI
    angle = HALF_PI - divide(z, square + ATAN)
    return angle - PI if y < 0 else angle


def root(x):
    wide = x << 32
    r = math.isqrt(wide)
    return r + (wide - r * r > r)


def log2(x):
    y = 0
    while x < ONE:
        x, y = x << 1, y - ONE
    while x >= 2 * ONE:
        x, y = x >> 1, y + ONE
    bit = ONE >> 1
    for _ in range(32):
        x = x * x >> 32
        if x >= 2 * ONE:
            x, y = x >> 1, y + bit
        bit >>= 1
    return y


def pow2(x):
    if x == 0:
        return ONE
    size = abs(x)
    if size == ONE:
        return ONE // 2 if x < 0 else 2 * ONE
    if size >= 30 * ONE:
        raise TooLarge
    total = term = ONE
    n = 1
    while term:
        term = multiply(size % ONE, term, LN_2) // n
        total += term
        n += 1
    result = total << (size >> 32)
    return divide(ONE, result) if x < 0 else result


def power(base, exponent):
    return ONE if base == ONE or exponent == 0 else pow2(multiply(exponent, log2(base)))


def length(x, y):
    return root(multiply(x, x) + multiply(y, y))


def normal_x(x, y):
    return multiply(divide(ONE, length(x, y)), x)


def repeat(t, length):
    rest = t - multiply(divide(t, length) >> 32 << 32, length)
    return max(0, min(length, rest))


def ping_pong(t, length):
    return length - abs(repeat(t, length * 2) - length)


def delta_angle(current, target):
    delta = repeat(target - current, 360 * ONE)
    return delta - 360 * ONE if delta > 180 * ONE else delta


PERMUTATION = [
    151, 160, 137, 91, 90, 15, 131, 13, 201, 95, 96, 53, 194, 233, 7, 225, 140, 36, 103, 30, 69, 142, 8, 99, 37,
    240, 21, 10, 23, 190, 6, 148, 247, 120, 234, 75, 0, 26, 197, 62, 94, 252, 219, 203, 117, 35, 11, 32, 57, 177,
    33, 88, 237, 149, 56, 87, 174, 20, 125, 136, 171, 168, 68, 175, 74, 165, 71, 134, 139, 48, 27, 166, 77, 146,
    158, 231, 83, 111, 229, 122, 60, 211, 133, 230, 220, 105, 92, 41, 55, 46, 245, 40, 244, 102, 143, 54, 65, 25,
    63, 161, 1, 216, 80, 73, 209, 76, 132, 187, 208, 89, 18, 169, 200, 196, 135, 130, 116, 188, 159, 86, 164, 100,
    109, 198, 173, 186, 3, 64, 52, 217, 226, 250, 124, 123, 5, 202, 38, 147, 118, 126, 255, 82, 85, 212, 207, 206,
    59, 227, 47, 16, 58, 17, 182, 189, 28, 42, 223, 183, 170, 213, 119, 248, 152, 2, 44, 154, 163, 70, 221, 153,
    101, 155, 167, 43, 172, 9, 129, 22, 39, 253, 19, 98, 108, 110, 79, 113, 224, 232, 178, 185, 112, 104, 218, 246,
    97, 228, 251, 34, 242, 193, 238, 210, 144, 12, 191, 179, 162, 241, 81, 51, 145, 235, 249, 14, 239, 107, 49, 192,
    214, 31, 181, 199, 106, 157, 184, 84, 204, 176, 115, 121, 50, 45, 127, 4, 150, 254, 138, 236, 205, 93, 222, 114,
    67, 29, 24, 72, 243, 141, 128, 195, 78, 66, 215, 61, 156, 180, 151]


def gradient(key, *place):
    if len(place) == 1:
        return -place[0] if key & 1 else place[0]
    if len(place) == 3:
        x, y, z = place
        key &= 15
        place = (y if key & 8 else x, y if key < 4 else x if key in (12, 14) else z)
    return (-place[0] if key & 1 else place[0]) + (-place[1] if key & 2 else place[1])


def noise(*coordinates):
    """A hash of each corner of the cell, blended along the first axis, then the second, then the third."""
    cells = [c >> 32 & 255 for c in coordinates]
    place = [c % ONE for c in coordinates]
    fade = [multiply(multiply(t, t, t), multiply(t, t * 6 - 15 * ONE) + 10 * ONE) for t in place]

    def corner(steps):
        key = PERMUTATION[cells[0] + steps[0]]
        for cell, step in zip(cells[1:], steps[1:]):
            key = PERMUTATION[(key + cell & 255) + step]
        return gradient(key, *(p - s * ONE for p, s in zip(place, steps)))

    def blend(axis, steps):
        if axis < 0:
            return corner(steps)
        a, b = blend(axis - 1, [0, *steps]), blend(axis - 1, [1, *steps])
        return a + multiply(fade[axis], b - a)

    value = blend(len(cells) - 1, [])
    return value * 2 if len(cells) == 1 else value


def fractal_noise(x, y):
    total, weight = 0, ONE // 2
    for _ in range(4):
        total += multiply(weight, noise(x, y))
        x, y, weight = x * 2, y * 2, weight // 2
    return total


def damp(current, target, velocity, smooth_time, max_speed, dt):
    time = max(smooth_time, 429496)
    omega = divide(2 * ONE, time)
    x = multiply(omega, dt)
    decay = divide(ONE, ONE + x + multiply(2061584256, x, x) + multiply(1009317312, x, x, x))
    limit = multiply(max_speed, time)
    change = max(-limit, min(limit, current - target))
    pull = multiply(velocity + multiply(omega, change), dt)
    new_velocity = multiply(velocity - multiply(omega, pull), decay)
    place = current - change + multiply(change + pull, decay)
    return (target, 0) if (target > current) == (place > target) else (place, new_velocity)


def segment(a, y1, slope1, weight1, b, y2, slope2, weight2, time):
    if y1 == y2:
        return y1
    width, height = b - a, y2 - y1
    t = divide(time - a, width)
    s1, s2 = (divide(multiply(slope, width), height) for slope in (slope1, slope2))
    w, d = weight1, ONE - weight2
    u = t
    if (weight1, weight2) != (THIRD, THIRD):
        u = ONE // 2
        for _ in range(8):
            v = ONE - u
            x = multiply(3 * v, v, u, w) + multiply(3 * v, u, u, d) + multiply(u, u, u) - t
            if abs(x) < 2 * 4294:
                break
            x1 = multiply(3 * v, v, w) + multiply(6 * v, u, d - w) + multiply(3 * u, u, ONE - d)
            x2 = multiply(6 * v, d - 2 * w) + multiply(6 * u, ONE - 2 * d + w)
            x3 = 18 * w - 18 * d + 6 * ONE
            u -= divide(multiply(6 * x, x1, x1) - multiply(3 * x, x, x2),
                        multiply(6 * x1, x1, x1) - multiply(6 * x, x1, x2) + multiply(x, x, x3))
    v = ONE - u
    curve = multiply(3 * v, v, u, w, s1) + multiply(3 * v, u, u, ONE - multiply(weight2, s2)) + multiply(u, u, u)
    return multiply(curve, height) + y1


def draw_between(seed, low, high):
    s = seed >> 32
    for shift in (13, -17, 5):
        s ^= (s << shift if shift > 0 else s >> -shift) & 0xFFFFFFFF
    return multiply(s, high - low) + low


source = random.Random(20)


def any_number(bits=61):
    raw = source.getrandbits(source.randint(1, bits)) * source.choice((1, -1))
    return raw & ~(ONE - 1) if source.random() < 0.1 else raw


def positive():
    return abs(any_number()) or 1


def moderate():
    return source.randint(-1000 * ONE, 1000 * ONE)


def fraction():
    return source.randint(1, ONE)


def exponent():
    return source.randint(-29 * ONE, 29 * ONE)


def weight():
    return source.choice((THIRD, source.randint(ONE // 10, ONE // 2)))


def key_time():
    return source.randint(2 * ONE, 3 * ONE)


OPERATIONS = {
    "+": (lambda a, b: a + b, any_number, any_number),
    "-": (lambda a, b: a - b, any_number, any_number),
    "*": (multiply, any_number, any_number),
    "/": (divide, any_number, any_number),
    "%": (remainder, any_number, positive),
    "sqrt": (root, positive),
    "sin": (sine, any_number),
    "cos": (cosine, any_number),
    "tan": (tangent, any_number),
    "atan2": (arc_tangent, moderate, moderate),
    "log2": (log2, positive),
    "pow2": (pow2, exponent),
    "pow": (power, lambda: source.randint(ONE // 4, 8 * ONE), lambda: source.randint(-8 * ONE, 8 * ONE)),
    "length": (length, moderate, moderate),
    "normalize": (normal_x, moderate, moderate),
    "repeat": (repeat, moderate, fraction),
    "pingpong": (ping_pong, moderate, fraction),
    "deltaangle": (delta_angle, moderate, moderate),
    "noise1": (noise, moderate),
    "noise2": (noise, moderate, moderate),
    "noise3": (noise, moderate, moderate, moderate),
    "fbm": (fractal_noise, moderate, moderate),
    "damp": (lambda *a: damp(*a)[0], moderate, moderate, moderate, fraction, positive, fraction),
    "dampspeed": (lambda *a: damp(*a)[1], moderate, moderate, moderate, fraction, positive, fraction),
    "segment": (segment, fraction, moderate, moderate, weight, key_time, moderate, moderate, weight,
                lambda: source.randint(ONE, 2 * ONE)),
    "random": (draw_between, lambda: source.randint(1, 2**31 - 1) << 32, moderate, moderate),
}


def main():
    lines = []
    while len(lines) < 10_000:
        name = source.choice(list(OPERATIONS))
        function, *draws = OPERATIONS[name]
        operands = [draw() for draw in draws]
        try:
            result = checked(function(*operands))
        except TooLarge:
            continue
        lines.append(" ".join(map(str, (name, *operands, result))) + "\n")
    path = pathlib.Path(__file__).parent / "data/results.txt"
    path.parent.mkdir(exist_ok=True)
    path.write_text("".join(lines))


main()
