"""Checks how the sources hang together. Prints each fault with file and line.

- An include points down or stays on its floor, never up. Among the rooms of `app` it does the same.
- The USES of a room's CMakeLists.txt point down as well, and lead back to no room.
- No header holds `using namespace`.
- A heavy header is included by sources only, or by a header that never leaves its folder.
- Few sources see headers that change with every new kind of something.
- Only `config` includes protoc's classes of the tables, which have 200,000 lines: others read rows and views.
- Each library that is installed for the build stands with its licence in `LICENSES/README.md`.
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
    "main.cpp": 5, "by_hand": 5, "by_hand.cpp": 5,
}
# Of `app`, from bottom to top: each uses only those before it. Files of `app` itself stand above them all.
ROOMS = ("render", "audio", "vfx", "input", "cutscene", "ui", "root", "account", "worldgen", "battle", "ai", "hud",
         "cinema", "level", "scripts", "lockstep")
TOPS = ("src", "tests", "bench")
HEAVY = re.compile(r"\.pb\.h$|^JavaScriptCore/|^(GL|GLES\d*|EGL|SDL2?)/|^SDL\w*\.h$")
TABLES = re.compile(r"^(xlsx|xlsx_common|XlsxFixedPoint)\.pb\.h$")
MOST_SOURCES = {"app/battle/enums/buff_logic_type.h": 59}  # that see a header, directly or through others
INCLUDE = re.compile(r'^\s*#\s*include\s*["<]([^">]+)[">]')
USES = re.compile(r"\broom\s*\(.*?\bUSES\b([^)]*)", re.S)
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


def find_room(parts):
    """The room of `app` that holds a place, as its number and name; the last number for `app` itself."""
    if parts[0] != "app":
        return None
    name = parts[1] if len(parts) > 2 else ""
    return (ROOMS.index(name), f"app/{name}") if name in ROOMS else (len(ROOMS), "app")


def check_rooms(source, root):
    own = find_room(source.place.parts)
    if own is None:
        return
    is_test = not source.path.is_relative_to(root / "src")
    if not is_test and own[1] == "app" and len(source.place.parts) > 2:
        yield 1, f"{source.place.parent} is in no room yet: add it to the list in {Path(__file__).name}"
    for line, name in source.includes:
        used = find_room(name.split("/"))
        if used and used[0] > own[0] and not (is_test and used[1] == "app"):  # tests may start the program
            yield line, f'"{name}" is in {used[1]}, above {own[1]}: what stands below calls nothing above it'


def read_uses(root):
    """For each room of src the rooms that it names: {"app/battle": ["app/input", …]}."""
    uses = {}
    for path in sorted((root / "src").rglob("CMakeLists.txt")):
        if found := USES.search(re.sub(r"#.*", "", path.read_text())):
            names = re.split(r"\b(?:LIBS|SOURCES|TYPES|UNTYPED|TYPES_OF)\b", found[1])[0].split()
            uses[str(path.parent.relative_to(root / "src"))] = [name for name in names if not name.startswith("$")]
    return uses


def find_circle(uses):
    """Rooms of which each uses the next, the last being the first again; empty without such."""
    done = set()

    def walk(way):
        for name in uses.get(way[-1], []):
            if name in way:
                return way[way.index(name):] + [name]
            if name not in done and (circle := walk(way + [name])):
                return circle
        done.add(way[-1])
        return []

    return next((circle for room in uses if room not in done and (circle := walk([room]))), [])


def check_uses(root):
    uses = read_uses(root)
    if circle := find_circle(uses):
        yield circle[0], "rooms stand on themselves: " + " > ".join(circle)
    for room, names in uses.items():
        own = find_room([*room.split("/"), ""])
        for name in names:
            if FLOORS.get(name.split("/")[0], 0) > FLOORS.get(room.split("/")[0], 0):
                yield room, f"uses {name}, which is on a floor above"
            elif own and (used := find_room([*name.split("/"), ""])) and used[0] > own[0]:
                yield room, f"uses {name}, which stands above it"


def check_using(source):
    if source.is_header:
        for line in source.usings:
            yield line, "`using namespace` in a header reaches everybody who includes it"


def find_readers(header, includers):
    """Everybody in src/ who includes the header, directly or through others."""
    seen, waiting = set(), [header]
    while waiting:
        for source in includers[waiting.pop()]:
            if source.path not in seen and "src" in source.path.parts:
                seen.add(source.path)
                waiting.append(str(source.place))
    return seen


def check_readers(header, includers):
    if most := MOST_SOURCES.get(str(header.place)):
        count = sum(path.suffix != ".h" for path in find_readers(str(header.place), includers))
        if count > most:
            yield 1, f"{count} sources see this header, at most {most} may: include it where it is needed only"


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


def check_licences(root):
    packages, licences = root / "tools/packages.txt", root / "LICENSES/README.md"
    if packages.exists():
        for line, name in enumerate(packages.read_text().splitlines(), 1):
            if re.match("z?lib", name) and f"`{name}`" not in licences.read_text():
                yield line, f"{name} has no licence in {licences.relative_to(root)}"


def find_faults(root):
    sources = list(read_sources(root))
    includers = defaultdict(list)
    for source in sources:
        for _, name in source.includes:
            includers[name].append(source)
    for source in sources:
        for check in (check_floors(source, root), check_rooms(source, root), check_using(source), check_tables(source),
                      check_heavy(source, includers, root), check_readers(source, includers)):
            for line, text in check:
                yield f"{source.path.relative_to(root)}:{line}: {text}"
    for room, text in check_uses(root):
        yield f"src/{room}/CMakeLists.txt:1: {text}"
    for line, text in check_licences(root):
        yield f"tools/packages.txt:{line}: {text}"


if __name__ == "__main__":
    faults = list(find_faults(Path(sys.argv[1] if len(sys.argv) > 1 else ".").resolve()))
    print("\n".join(faults))
    sys.exit(bool(faults))
