#!/usr/bin/python3
"""Writes data/results.txt: 10,000 results of the fixed-point numbers, computed with integers of any size.

Each line holds an operation, its raw operands and the raw result that every build must give.
"""

import math
import pathlib
import random

ONE = 1 << 32
PI, HALF_PI, TWO_PI, LN_2 = 13493037704, 6746518852, 26986075409, 2977044471
INF = 2**63 - 2
LIMIT = 1 << 62
SCALE = 11196799214375


def cut(a, b):  # a / b toward zero
    return abs(a) // abs(b) * (1 if (a < 0) == (b < 0) else -1)


def remainder(a, b):
    return a - cut(a, b) * b


def divide(a, b):
    if b % ONE == 0:
        return cut(a, b >> 32)
    size = (abs(a) * ONE * 2 // abs(b) + 1) >> 1
    return size if (a < 0) == (b < 0) else -size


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
    total = term = ONE
    n = 1
    while term:
        term = ((size % ONE) * term >> 32) * LN_2 >> 32
        term //= n
        total += term
        n += 1
    result = total << (size >> 32)
    return divide(ONE, result) if x < 0 else result


def main():
    source = random.Random(20)

    def draw(bits):
        raw = source.getrandbits(source.randint(1, bits)) * source.choice((1, -1))
        return raw & ~(ONE - 1) if source.random() < 0.1 else raw

    binary = {"+": lambda a, b: a + b, "-": lambda a, b: a - b, "*": lambda a, b: a * b >> 32,
              "/": divide, "%": remainder}
    unary = {"sqrt": root, "sin": sine, "cos": cosine, "tan": tangent, "log2": log2, "pow2": pow2}
    lines = []
    while len(lines) < 10_000:
        name = source.choice([*binary, *unary])
        a, b = draw(61), draw(61)
        if name in ("/", "%") and b == 0:
            continue
        if name in ("sqrt", "log2"):
            a = abs(a) or 1
        if name == "pow2":
            a = source.randint(-29 * ONE, 29 * ONE)
        result = binary[name](a, b) if name in binary else unary[name](a)
        if abs(result) < LIMIT:  # beyond it numbers saturate, which other tests cover
            lines.append(f"{name} {a} {b if name in binary else 0} {result}\n")
    path = pathlib.Path(__file__).parent / "data/results.txt"
    path.parent.mkdir(exist_ok=True)
    path.write_text("".join(lines))


main()
