"""Checks how the sources hang together. Prints each fault with file and line.

- An include points down or stays on its floor, never up.
- No header holds `using namespace`.
- A heavy header is included by sources only, or by a header that never leaves its folder.
- Only `config` includes protoc's classes of the tables, which have 200,000 lines: others read rows and views.
"""

import re
import sys
from collections import defaultdict
from pathlib import Path

FLOORS = {
    "fixed": 1,
    "engine": 2,
    "framework": 3, "math": 3, "config": 3, "host": 3, "net": 3,
    "app": 4,
    "main.cpp": 5,
}
TOPS = ("src", "tests", "bench")
HEAVY = re.compile(r"\.pb\.h$|^JavaScriptCore/|^(GL|GLES\d*|EGL|SDL2?)/|^SDL\w*\.h$")
TABLES = re.compile(r"^(xlsx|xlsx_common|XlsxFixedPoint)\.pb\.h$")
INCLUDE = re.compile(r'^\s*#\s*include\s*["<]([^">]+)[">]')
USING = re.compile(r"^\s*using\s+namespace\b")


class Source:
    def __init__(self, path, top):
        self.path = path
        self.place = path.relative_to(top)  # "engine/core/json.h", for tests too
        self.includes = []                  # (line, name)
        self.usings = []                    # lines
        text = re.sub(r"/\*.*?\*/", lambda comment: "\n" * comment[0].count("\n"), path.read_text(), flags=re.S)
        for number, line in enumerate(text.splitlines(), 1):
            if found := INCLUDE.match(line):
                self.includes.append((number, found[1]))
            elif USING.match(line):
                self.usings.append(number)

    @property
    def is_header(self):
        return self.path.suffix == ".h"


def read_sources(root):
    for top in TOPS:
        for path in sorted((root / top).rglob("*")):
            if path.suffix in (".h", ".cpp", ".c"):
                yield Source(path, root / top)


def check_floors(source, root):
    own = FLOORS.get(source.place.parts[0])
    if own is None:
        if source.path.is_relative_to(root / "src"):
            yield 1, f"src/{source.place.parts[0]} has no floor yet: add it to {Path(__file__).name}"
        return  # tests of everything
    for line, name in source.includes:
        floor = FLOORS.get(name.split("/")[0], 0)
        if floor > own:
            yield line, f'"{name}" is on floor {floor}, this file on {own}: declare a hook here and fill it there'


def check_using(source):
    if source.is_header:
        for line in source.usings:
            yield line, "`using namespace` in a header reaches everybody who includes it"


def find_outsider(header, includers):
    """Somebody in another folder who includes the header, directly or through others."""
    seen, waiting = {header.place}, [header.place]
    while waiting:
        for source in includers[str(waiting.pop())]:
            if source.place.parent != header.place.parent:
                return source
            if source.is_header and source.place not in seen:
                seen.add(source.place)
                waiting.append(source.place)
    return None


def check_heavy(source, includers, root):
    heavy = [(line, name) for line, name in source.includes if HEAVY.search(name)]
    if source.is_header and heavy and (outsider := find_outsider(source, includers)):
        for line, name in heavy:
            yield line, f"<{name}> in a header that {outsider.path.relative_to(root)} includes: move it to a source"


def check_tables(source):
    if source.place.parts[0] != "config":
        for line, name in source.includes:
            if TABLES.match(name):
                yield line, f'"{name}" takes seconds to compile: include the table from config/xlsx or config/xlsx_fixed_point'


def find_faults(root):
    sources = list(read_sources(root))
    includers = defaultdict(list)
    for source in sources:
        for _, name in source.includes:
            includers[name].append(source)
    for source in sources:
        for check in (check_floors(source, root), check_using(source), check_tables(source),
                      check_heavy(source, includers, root)):
            for line, text in check:
                yield f"{source.path.relative_to(root)}:{line}: {text}"


if __name__ == "__main__":
    faults = list(find_faults(Path(sys.argv[1] if len(sys.argv) > 1 else ".").resolve()))
    print("\n".join(faults))
    sys.exit(bool(faults))
