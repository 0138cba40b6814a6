"""Finds what C++ asks of scripts and content by name and nobody answers to. Prints each with file and line.

- Functions of scripts: `BLLScriptManager::Call(…, "SendWave", …)`, and `require('lib/x').name` in a text.
- Files of content, effects and modules of scripts among them: each text that begins like the path of one.
- Sounds, texts and tables.
- Buffs that functions of scripts give, where data names the function itself.
- Functions that the battle offers to scripts alone: somebody has to call them at their moment.
- Parts that a component expects its template to bind: its public pointers to objects of the scene. Those that its
  code finds by itself don't count.

What src/app/scripts shows and plays counts where this content leads to: its functions are named by data. Names that only a larger
game has stand in elsewhere.txt, each group below its reason.
"""

import fnmatch
import json
import re
import sys
from collections import Counter, defaultdict
from functools import cached_property
from pathlib import Path

TEXT = r'"(?:[^"\\\n]|\\.)*"'
ROOTS = ("", "Effect/", "Data/Js/")  # below content/, where a name may begin
TRANSLATORS = r"\b(?:Translate|Localized|GetString|GetStringFormat|ShowTips?|SetConfirmText)\("
SCENE = {"GameObject", "Component", "Transform"}
OFFERED = "src/app/scripts/runtime/battle_utils_js.h"


class Source:
    def __init__(self, path, root):
        self.path = path
        self.place = str(path.relative_to(root))
        blank = lambda found: found[0] if found[0][0] == '"' else re.sub(r"[^\n]", " ", found[0])
        self.text = re.sub(rf"{TEXT}|//[^\n]*|/\*.*?\*/|^\s*#include[^\n]*", blank, path.read_text(), flags=re.S | re.M)

    def line(self, position):
        return self.text.count("\n", 0, position) + 1


class Content:
    def __init__(self, root):
        self.folder = root / "content"
        files = [path for path in self.folder.rglob("*") if path.is_file()]
        self.paths = {str(path.relative_to(self.folder)).split(".")[0].lower(): path for path in files}
        below = [path.removeprefix(start) for start in map(str.lower, ROOTS) for path in self.paths if path.startswith(start)]
        self.begins = {path.split("/")[0] for path in below if "/" in path}

    def read(self, pattern):
        return [json.loads(path.read_text()) for path in sorted(self.folder.glob(pattern))]

    @cached_property
    def sounds(self):
        return {cue["name"] for file in self.read("Audio/*.cues.json") for cue in file["cues"]}

    @cached_property
    def buffs(self):
        return {buff["Idx"] for file in self.read("Actor/Buff/*.json") for buff in file.get("BuffList", ())}

    @cached_property
    def texts(self):
        return set().union(*self.read("Data/Localization/*.strings.json"))

    @cached_property
    def templates(self):
        """For each type of component the names that templates give it, with the first of them."""
        found = {}

        def walk(data, path):
            if isinstance(data, dict) and "$type" in data:
                found.setdefault(data["$type"].split(".")[-1], (set(), path))[0].update(data)
            for part in data.values() if isinstance(data, dict) else data if isinstance(data, list) else ():
                walk(part, path)
        for kind in ("template", "scene"):
            for path in sorted(self.folder.rglob(f"*.{kind}.json")):
                walk(json.loads(path.read_text()), path)
        return found

    @cached_property
    def called(self):
        """Functions and classes of actors that data names."""
        named = re.compile(r'"(?:function|func|opFunc|scriptCall|scriptType|logicRes)": *"(\w+)"', re.I)
        return {name for path in self.folder.rglob("*.json") for name in named.findall(path.read_text())}

    @cached_property
    def script(self):
        return "\n".join(path.read_text() for path in (self.folder / "Data/Js").rglob("*.js"))

    def has_path(self, name, is_begin):
        names = [start.lower() + name.lower() for start in ROOTS]
        if any(one.split(".")[0] in self.paths for one in names):
            return True
        begins = tuple(one if is_begin else one + "/" for one in names)
        return any(path.startswith(begins) for path in self.paths)

    def has_function(self, module, name):
        script = self.paths.get(f"data/js/{module}".lower())
        member = rf"^(?:  )?(?:exports\.|static |get |async |function )*{name}\b\s*[(:=,]|\{{{name}\b"
        return bool(script and re.search(member, script.read_text(), re.M))


def arguments(text, begin):
    """Of a call whose bracket opens before `begin`."""
    found, depth, start = [], 0, begin
    for token in re.finditer(rf"{TEXT}|[()\[\]{{}},]", text[begin:]):
        position = begin + token.start()
        if token[0] in (",", ")") and depth == 0:
            found.append((start, text[start:position]))
            start = position + 1
            if token[0] == ")":
                break
        depth += (token[0] in "([{") - (token[0] in ")]}") if len(token[0]) == 1 else 0
    return found


def find_functions(source):
    level = "GamePlay/Battle/BattleJsExternCall"
    for call in re.finditer(r"BLLScriptManager::Call(WithPlayer)?\(", source.text):
        start, argument = arguments(source.text, call.end())[0 if call[1] else 1]
        for name in re.findall(r'"(\w+)"', argument.split("?")[-1]):
            yield source.line(start), level, name
    for call in re.finditer(r"require\('([^']+)'\)(?:\.default)?\.(\w+)", source.text):
        yield source.line(call.start()), call[1], call[2]


def find_texts(source):
    """Each text with its line, and whether it is only the beginning of a name."""
    for found in re.finditer(rf"({TEXT})(\)?\s*\+)?", source.text):
        name = found[1][1:-1]
        whole = name.split("{")[0]
        yield source.line(found.start()), whole, bool(found[2]) or whole != name or name.endswith("/")


def find_blocks(sources):
    """The functions of src/app/scripts: (source, begin, end, names)."""
    named = r'(?:\["|\b(?:f|functions|Spawn)\(")(\w+)"'
    row = re.compile(rf'^(?:[A-Za-z].*|  [\w.]*{named}.*)', re.M)
    for source in sources:
        starts = [found.start() for found in row.finditer(source.text)] + [len(source.text)]
        for start, end in zip(starts, starts[1:]):
            head = source.text[start:end].split("\n")[0]
            names = re.findall(named, head)[-1:] or re.findall(r"ActorJs_(\w+)::", head)
            yield source, start, end, names or re.findall(r"(\w+)(?:\(| =|\{)", head)[:1]


def find_gifts(blocks, called):
    """Buffs that are given by functions that data names: (source, position, buff). Others may do so for passives that this
    game lacks."""
    for source, start, end, names in blocks:
        if called & set(names):
            for gift in re.finditer(r'\b(?:Give|GiveOwn|AddBuff|AddStatus)\([^;{]*\{"(\w+)"', source.text[start:end]):
                yield source, start + gift.start(1), gift[1]


def find_idle(blocks, called):
    """Lines of src/app/scripts to which no data leads: {place: [(first, last)]}."""
    bearers = defaultdict(list)
    for source, start, end, names in blocks:
        for name in names:
            bearers[name].append(source.text[start:end])
    reached, waiting = set(), called & set(bearers)
    while waiting:
        name = waiting.pop()
        reached.add(name)
        waiting |= {word for text in bearers[name] for word in re.findall(r"\w+", text)} & set(bearers) - reached
    idle = defaultdict(list)
    for source, start, end, names in blocks:
        if names and not reached & set(names):
            idle[source.place].append((source.line(start), source.line(end - 1)))
    return idle


def find_classes(sources):
    """Of all headers: {name: (bases, [(part, type, place, line)])}."""
    classes = {}
    for source in sources:
        if not source.place.endswith(".h"):
            continue
        for found in re.finditer(r"^ *(class|struct) (\w+)(?: final)?(?: : ([^{;]*))?\{", source.text, re.M):
            depth, is_public, parts = 1, found[1] == "struct", []
            for number, line in enumerate(source.text[found.end():].split("\n"), source.line(found.end())):
                if depth == 1 and (access := re.match(r" *(public|private|protected):", line)):
                    is_public = access[1] == "public"
                if depth == 1 and is_public and (field := re.match(r" *Ptr<([\w:]+)> ([\w, ]+);", line)):
                    parts += [(name, field[1].split("::")[-1], source.place, number) for name in field[2].split(", ")]
                depth += line.count("{") - line.count("}")
                if depth <= 0:
                    break
            bases = [base.split("::")[-1] for base in re.findall(r"public ([\w:]+)", found[3] or "")]
            classes.setdefault(found[2], (bases, parts))
    return classes


def lineage(name, classes):
    yield name
    for base in classes.get(name, ((), ()))[0]:
        if base != name:
            yield from lineage(base, classes)


def find_unbound(sources, content):
    classes = find_classes(sources)
    assigned = defaultdict(set)  # by folder
    for source in sources:
        assigned[source.path.parent].update(re.findall(r"\b(\w+) = ", source.text))
    for component, (bound, template) in content.templates.items():
        for name in lineage(component, classes):
            for part, kind, place, line in classes.get(name, ((), ()))[1]:
                is_found = part in bound or part in assigned[content.folder.parent / Path(place).parent]
                if place.startswith("src/app/") and not is_found and SCENE & set(lineage(kind, classes)):
                    where = template.relative_to(content.folder.parent)
                    yield place, line, f"{component}.{part}", f"{where} binds no {part} of {component}"


def find_uncalled(sources, content):
    header = next((source for source in sources if source.place == OFFERED), None)
    found = re.finditer(r"^  static [^;(]*?(\w+)\(", header.text if header else "", re.M)
    offers = {offer[1]: offer.start() for offer in found}
    named = re.compile(rf"\b({'|'.join(offers)})\(")
    calls = Counter(name for source in sources if offers and source.place.endswith(".cpp") for name in named.findall(source.text))
    scripted = set(re.findall(r"\w+", content.script))
    for name, position in offers.items():
        if name not in scripted and calls[name] < 2:  # one is its body
            yield OFFERED, header.line(position), name, f"nobody calls {name}"


def find_asks(root):
    """Whatever nobody answers to: (place, line, name, what is wrong)."""
    content = Content(root)
    sources = [Source(path, root) for path in sorted((root / "src").rglob("*")) if path.suffix in (".h", ".cpp")]
    blocks = list(find_blocks(source for source in sources if source.place.startswith("src/app/scripts/")))
    idle = find_idle(blocks, content.called)
    for source, position, buff in find_gifts(blocks, content.called):
        if buff not in content.buffs:
            yield source.place, source.line(position), buff, f"there is no buff {buff}"
    for source in sources:
        for line, module, name in find_functions(source):
            if not content.has_function(module, name):
                yield source.place, line, name, f"content/Data/Js/{module}.js has no function {name}"
        for call in re.finditer(TRANSLATORS + r'"([^"]+)"(\s*\+)?', source.text):
            if not any(text.startswith(call[1]) if call[2] else text == call[1] for text in content.texts):
                yield source.place, source.line(call.start()), call[1], f"no language has the text {call[1]}"
        for call in re.finditer(r"\bXlsx::(\w+?)(?:FixedPoint)?\(\)", source.text):
            if f"data/xlsx/{call[1]}".lower() not in content.paths:
                yield source.place, source.line(call.start()), call[1], f"there is no table {call[1]}"
        for line, name, is_begin in find_texts(source):
            if any(first <= line <= last for first, last in idle[source.place]):
                continue
            if re.match(r"(sfx|vo|bgm)_", name):
                if not any(sound.startswith(name) if is_begin else sound == name for sound in content.sounds):
                    yield source.place, line, name, f"there is no sound {name}"
            elif re.match(r"\w+/[\w/.]*$", name) and name.split("/")[0].lower() in content.begins:
                if not content.has_path(name, is_begin):
                    yield source.place, line, name, f"content has no {name}, nor an effect or script of that name"
    yield from find_unbound(sources, content)
    yield from find_uncalled(sources, content)


def read_elsewhere(path):
    """Names that only a larger game has, with their lines. They are indented; "Bar.Left,Right" are two."""
    for number, line in enumerate(path.read_text().splitlines(), 1):
        for name in line.split() if line.startswith(" ") else ():
            owner, *parts = re.split(r"[.,]", name) if "," in name else (name,)
            yield from ((number, f"{owner}.{part}") for part in parts) if parts else [(number, name)]


def find_faults(root, elsewhere=Path(__file__).with_name("elsewhere.txt")):
    listed, used = list(read_elsewhere(elsewhere)), set()
    for place, line, name, fault in find_asks(root):
        known = [entry for entry in listed if fnmatch.fnmatchcase(name, entry[1])]
        used.update(known)
        if not known:
            yield f"{place}:{line}: {fault}"
    for number, name in listed:
        if (number, name) not in used:
            yield f"{elsewhere.name}:{number}: {name} is there by now, or nobody asks for it"


if __name__ == "__main__":
    faults = list(find_faults(Path(sys.argv[1] if len(sys.argv) > 1 else ".").resolve()))
    print("\n".join(faults))
    sys.exit(bool(faults))
