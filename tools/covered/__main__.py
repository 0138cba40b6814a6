"""Which lines of src/app and src/net do plays enter? With the daily build, and the package llvm:

    python3 tools/covered build/dev/zarn_by_hand FOLDER             makes FOLDER/play, which plays as the program does and keeps count
    python3 tools/covered build/dev/zarn_by_hand FOLDER PATTERN     tells of each file whose path fits how many of its lines were
                                                                    entered, and of which functions none
"""
import bisect
import re
import struct
import subprocess
import sys
from collections import defaultdict
from pathlib import Path

SOURCE = re.compile(r".*\bsrc/((?:app|net)/(?!.*(?:joined|types)/).*)")


def output(*command, given=""):
    return subprocess.run(command, input=given, capture_output=True, text=True, check=True).stdout.splitlines()


def lines_of(program):
    """Files and numbers of lines by their places in the program."""
    lines, folders, files, entry = {}, {}, {}, None
    dump = subprocess.Popen(["llvm-dwarfdump", "--debug-line", program], stdout=subprocess.PIPE, text=True).stdout
    for text in dump:
        if text.startswith("include_directories["):
            number, path = re.match(r"\w+\[\s*(\d+)\] = \"(.*)\"", text).groups()
            if number == "0":
                folders, files = {}, {}
            folders[number] = path
        elif text.startswith("file_names["):
            entry = re.search(r"\d+", text)[0]
        elif text.lstrip().startswith("name:"):
            name = text.split('"')[1]
        elif text.lstrip().startswith("dir_index:"):
            found = SOURCE.match(folders[text.split()[1]] + "/" + name)
            files[entry] = found and found[1]
        elif text.startswith("0x") and "end_sequence" not in text:
            place, line, _, file = text.split()[:4]
            if int(place, 16) > 0xFFFF and line != "0" and files[file]:  # what was dropped when linking stands at 0
                lines[int(place, 16)] = files[file], int(line)
    return dict(sorted(lines.items()))


def functions_of(program):
    """Names by the first lines, for each file."""
    found = defaultdict(dict)
    symbols = [text.split(" ", 2) for text in output("nm", "-C", "--defined-only", program) if text[17:18] in "tTW"]
    places = output("llvm-symbolizer", "--obj=" + program, "--no-inlines", "--output-style=GNU", "--functions=none",
                    given="\n".join("0x" + place for place, _, _ in symbols) + "\n")
    for (_, _, name), place in zip(symbols, places):
        if source := SOURCE.match(place):
            path, line = source[1].split(" ")[0].rsplit(":", 1)
            found[path][int(line)] = name
    return found


def prepare(program, folder):
    folder.mkdir(parents=True, exist_ok=True)
    (folder / "lines").write_bytes(b"".join(struct.pack("<Q", place) for place in lines_of(program)))
    subprocess.run(["cc", "-O2", "-w", "-shared", "-fPIC", "-o", folder / "entered.so", Path(__file__).with_name("entered.c")], check=True)
    play = folder / "play"
    play.write_text(f'#!/bin/sh\nLD_PRELOAD={folder}/entered.so LINES={folder}/lines MARKS={folder}/marks exec {program} "$@"\n')
    play.chmod(0o755)


def report(program, folder, pattern):
    entered = defaultdict(dict)
    for (path, line), mark in zip(lines_of(program).values(), (folder / "marks").read_bytes()):
        entered[path][line] = entered[path].get(line, 0) or mark
    functions = functions_of(program)
    for path, lines in sorted(entered.items()):
        if not re.search(pattern, path):
            continue
        print(f"{path}: {sum(lines.values())} of {len(lines)} lines")
        starts = sorted(functions[path])
        alive = {bisect.bisect_right(starts, line) for line, mark in lines.items() if mark}
        for number, start in enumerate(starts, 1):
            if number not in alive:
                print(f"  {start}: {functions[path][start]}")


if __name__ == "__main__":
    chosen, where = str(Path(sys.argv[1]).resolve()), Path(sys.argv[2]).resolve()
    report(chosen, where, sys.argv[3]) if len(sys.argv) > 3 else prepare(chosen, where)
