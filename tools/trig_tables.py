#!/usr/bin/python3
"""Writes src/fixed/trig_tables.cpp: the sine and tangent tables of the fixed-point numbers.

Devices that play together must agree in every bit, so the tables are data and not computed by each
device's own mathematical library.
"""

import math
import pathlib

SIZE = 4096
INF = 2**63 - 2


def angle(i):
    return i * (math.pi / 2) / (SIZE - 1)


def table(name, values):
    lines = []
    for start in range(0, SIZE, 8):
        lines.append("    " + ", ".join(str(v) for v in values[start : start + 8]) + ",")
    return f"const int64_t Fp::{name}[{SIZE}] = {{\n" + "\n".join(lines) + "\n};\n"


sines = [int(math.sin(angle(i)) * 2**32) for i in range(SIZE)]
tangents = [int(math.tan(angle(i)) * 2**32) for i in range(SIZE - 1)] + [INF]
assert sines[1365] == 2147483647 and sines[-3:] == [4294966032, 4294966980, 4294967296]
assert tangents[:4] == [0, 1647501, 3295003, 4942506] and tangents[-3:-1] == [5598398508637, 11196798664772]

text = '''// Written by tools/trig_tables.py.
#include "fixed/fp.h"

namespace zarn::Detmath::FixedPoint {

// clang-format off
''' + table("SinLUT", sines) + "\n" + table("TanLUT", tangents) + '''// clang-format on

}  // namespace zarn::Detmath::FixedPoint
'''
(pathlib.Path(__file__).parent.parent / "src/fixed/trig_tables.cpp").write_text(text)
