#!/usr/bin/python3 -B
"""Keeps the ids of traced calls apart: FSP_TRACK(778, origin, size).

  trace_ids.py check                 prints each fault with file and line
  trace_ids.py number                gives the calls with the id 0 free ones, in the sources
  trace_ids.py table FILE [VERSION]  writes the table by which traces are printed

Ids in trace_ids.tsv belong to the function that stands beside them, or to any function of the class.
"""

import re
import sys
from dataclasses import dataclass
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
LIST = Path(__file__).with_suffix(".tsv")
MAX_ID = 4095
CALL = re.compile(r"\bFSP_TRACK\(\s*(\d+)\s*([,)])")
NOISE = re.compile(r'//[^\n]*|/\*.*?\*/|"(?:\\.|[^"\\\n])*"|\'(?:\\.|[^\'\\\n])+\'|^\s*#(?:\\\n|[^\n])*', re.S | re.M)
TYPE = re.compile(r"\b(?:class|struct|union)\s+(?:HIDDEN\s+)?([\w:]+)[^()]*$")
TURN = re.compile(r"\.(map|born|ready|dead|gone)\s*=\s*(\d+)")
TURNS = {"map": "initSpecFuncMap", "born": "OnBorn", "ready": "OnCreateByBattleOK", "dead": "OnHPZero",
         "gone": "OnDestroy"}
FUNCTION = re.compile(r"(operator\s*[^\s(]+(?:\s*\(\))?|[\w:~]+)\s*\(")


@dataclass
class Call:
    path: Path
    line: int
    start: int        # of the id in the file's text
    id: int
    value_count: int  # vectors count once
    function: str     # "PhysicsUtility.BoxCast"

    def __str__(self):
        return f"{self.path}:{self.line}"


def blank(noise):
    return re.sub(r"[^\n]", " ", noise[0])


def scopes(code):
    """Where each function begins and ends, and its name with those of the classes around it."""
    stack, head, last = [], 0, ""
    for brace in re.finditer(r"[{};]", code):
        at = brace.start()
        if brace[0] == "{":
            text = code[head:at]
            inside = next((name for kind, name, _ in stack if kind == "function"), None)
            if inside is None and (found := TYPE.search(text)):
                stack.append(("class", found[1], at))
            elif inside is None and text.strip()[:1] in ("", ",") and last:  # goes on behind an initializer
                stack.append(("function", last, at))
            elif inside is None and (found := FUNCTION.search(text)):
                stack.append(("function", found[1], at))
            else:
                stack.append(("block", "", at))
        elif brace[0] == "}" and stack:
            kind, name, start = stack.pop()
            last = name if kind == "function" else ""
            if kind == "function":
                classes = [outer for outer_kind, outer, _ in stack if outer_kind == "class"]
                yield start, at, ".".join(classes + [name]).replace("::", ".")
        else:
            last = ""
        head = at + 1


def count_values(code, at):
    """Of the arguments that begin behind the id."""
    depth, count = 0, 1
    for sign in code[at:]:
        if sign in "([{":
            depth += 1
        elif sign in ")]}":
            depth -= 1
            if depth < 0:
                return count
        elif sign == "," and depth == 0:
            count += 1
    return count


def read_rows(text):
    """Classes of script objects are rows: k["gss"] = {.trace = {.map = 3109, .gone = 3108}};"""
    text = re.sub(r"//.*", blank, text)
    for turn in TURN.finditer(text):
        statement = text[text.rfind(";", 0, turn.start()) + 1:turn.start()]
        if (".trace" in statement or "Twin(" in statement) and (name := re.search(r'\["(\w+)"\]', statement)):
            yield turn, f"ActorJs_{name[1]}.{TURNS[turn[1]]}"


def read_calls(root):
    for path in sorted((root / "src").rglob("*")):
        if path.suffix not in (".h", ".cpp"):
            continue
        text = path.read_text()
        for turn, function in read_rows(text):
            yield Call(path.relative_to(root), text.count("\n", 0, turn.start()) + 1, turn.start(2), int(turn[2]), 0, function)
        if "FSP_TRACK(" not in text:
            continue
        code = NOISE.sub(blank, text)
        functions = sorted(scopes(code))
        for call in CALL.finditer(code):
            around = [name for start, end, name in functions if start < call.start() < end]
            yield Call(path.relative_to(root), code.count("\n", 0, call.start()) + 1, call.start(1), int(call[1]),
                       count_values(code, call.end()) if call[2] == "," else 0, around[0] if around else "")


def read_list(path=LIST):
    owners = {}
    for number, line in enumerate(path.read_text().splitlines(), 1):
        if line and not line.startswith("#"):
            id, owner = line.split("\t")
            if int(id) in owners:
                raise ValueError(f"{path.name}:{number}: {id} stands there twice")
            owners[int(id)] = owner
    return owners


def find_faults(calls, owners):
    first = {}
    for call in calls:
        if call.id == 0:
            yield f"{call}: has no id yet: run tools/trace_ids.py number"
        elif call.id > MAX_ID:
            yield f"{call}: {call.id} is too large, ids go up to {MAX_ID}"
        elif call.id in first:
            yield f"{call}: {call.id} is the id of {first[call.id]}"
        elif not all(part in call.function for part in owners.get(call.id, "").split(".")):
            yield f"{call}: {call.id} belongs to {owners[call.id]}, and this is {call.function}"
        first.setdefault(call.id, call)


def number(root, calls, owners):
    """From the last call of a file to the first, so that no place moves before its turn."""
    taken = owners.keys() | {call.id for call in calls}
    free = (id for id in range(1, MAX_ID + 1) if id not in taken)
    ids = {id(call): next(free) for call in calls if call.id == 0}
    for call in sorted(calls, key=lambda call: call.start, reverse=True):
        if call.id == 0:
            path = root / call.path
            text = path.read_text()
            path.write_text(text[:call.start] + str(ids[id(call)]) + text[call.start + 1:])
    return len(ids)


def varint(value):
    out = bytearray()
    while value > 127:
        out.append(value & 127 | 128)
        value >>= 7
    return bytes(out + bytes([value]))


def field(number, value):
    """One of a protocol-buffers message. Numbers that are 0 are left out."""
    if isinstance(value, int):
        return varint(number << 3) + varint(value) if value else b""
    data = value.encode() if isinstance(value, str) else value
    return varint(number << 3 | 2) + varint(len(data)) + data


def make_table(calls, version):
    table = b""
    for call in sorted(calls, key=lambda call: call.id):
        values = (call.id, call.value_count, str(call.path), call.line, call.function)
        table += field(1, b"".join(field(i, value) for i, value in enumerate(values, 1)))
    return table + field(2, version)


def main(arguments):
    command, *rest = arguments or [""]
    calls, owners = list(read_calls(ROOT)), read_list()
    if command == "number":
        print(f"{number(ROOT, calls, owners)} calls have got an id")
    elif command == "check" or command == "table" and rest:
        if faults := list(find_faults(calls, owners)):
            sys.exit("\n".join(faults))
        if command == "table":
            Path(rest[0]).write_bytes(make_table(calls, (rest[1:] or ["unknown"])[0]))
    else:
        sys.exit(__doc__)


if __name__ == "__main__":
    main(sys.argv[1:])
