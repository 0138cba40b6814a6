"""Finds sources of the client that lack an #include. The build joins the sources of a folder, so one can live on what
those before it include, until a new one changes who stands beside it."""

import hashlib
import json
import os
import re
import shlex
import subprocess
from concurrent.futures import ThreadPoolExecutor
from dataclasses import dataclass
from functools import cache
from pathlib import Path

INCLUDE = re.compile(r'^\s*#\s*include\s*["<]([^">]+)[">]', re.M)
# Read once for all sources that include them anyway, which halves the time. The first that fits counts.
SHARED = (
    ('engine/scene/component.h', 'engine/core/json.h'),
    ('engine/core/any.h',),
)


@dataclass
class Source:
    path: str
    includes: frozenset  # as the #includes name them, also through others
    compiler: tuple      # the command that checks it, up to the path
    folders: tuple       # where its headers lie

    def digest(self):
        """Of all that decides whether it compiles."""
        parts = [*self.compiler, self.path, digest_of(self.path)]
        parts += [digest_of(locate(name, self.folders)) for name in sorted(self.includes)]
        return hashlib.sha256('\n'.join(parts).encode()).hexdigest()


def find_sources(build):
    """Those that see headers of others. Each first one of a joined file has compiled without."""
    for entry in json.loads(Path(build, 'compile_commands.json').read_text()):
        if not re.search('/src/.*joined/', entry['file'].removeprefix(str(build))):
            continue
        compiler = checking(entry['command'])
        folders = tuple(a[2:] for a in compiler if a.startswith('-I') and not a.startswith('-I/usr/'))
        seen = frozenset()
        for name in INCLUDE.findall(Path(entry['file']).read_text()):
            path = locate(name, folders)
            includes = included_by(path, folders)
            if seen - includes:
                yield Source(path, includes, compiler, folders)
            seen |= includes


def find_faults(sources, kept):
    """The first errors of each source that doesn't compile alone. `kept` remembers those that did."""
    kept.mkdir(exist_ok=True)
    fresh = [(source, kept / source.digest()) for source in sources]
    fresh = [(source, stamp) for source, stamp in fresh if not stamp.exists()]
    shared = [(set(names), read_ahead(names, kept, [source for source, _ in fresh])) for names in SHARED]

    def check(job):
        source, stamp = job
        ahead = next((['-include-pch', file] for names, file in shared if file and names <= source.includes), [])
        errors = run([*source.compiler, *ahead, '-fsyntax-only', source.path])
        if not errors:
            stamp.touch()
        return errors

    with ThreadPoolExecutor(int(os.environ.get('JOBS', os.cpu_count()))) as pool:
        return [errors for errors in pool.map(check, fresh) if errors]


def read_ahead(names, kept, sources):
    users = [source for source in sources if source.includes.issuperset(names)]
    if len(users) < 5:
        return None
    header = kept / f'shared_{SHARED.index(names)}.h'
    header.write_text(''.join(f'#include "{name}"\n' for name in names))
    result = header.with_suffix('.pch')
    plain = [a for a in users[0].compiler if not a.startswith('-D')]
    errors = run([*plain, '-x', 'c++-header', str(header), '-o', str(result)])
    return None if errors else str(result)


def checking(command):
    """A compile command without its result, and without what would keep apart those who share headers."""
    words = shlex.split(command)
    words = words[next(i for i, word in enumerate(words) if 'clang++' in word):words.index('-o')]
    return tuple(word for word in words if not re.match('-[Og]|-fcolor|-fPI', word))


def run(command):
    done = subprocess.run(command, capture_output=True, text=True)
    if done.returncode == 0:
        return ''
    lines = done.stderr.splitlines()
    return '\n'.join([line for line in lines if ' error: ' in line][:3] or lines[:3] or [f'ended with {done.returncode}'])


@cache
def locate(name, folders):
    return next((path for folder in folders if os.path.exists(path := f'{folder}/{name}')), None)


@cache
def names_in(path):
    return INCLUDE.findall(Path(path).read_text())


@cache
def digest_of(path):
    return hashlib.sha256(Path(path).read_bytes()).hexdigest() if path else ''


@cache
def included_by(path, folders):
    found, open_names = set(), list(names_in(path))
    while open_names:
        name = open_names.pop()
        if name not in found:
            found.add(name)
            if header := locate(name, folders):
                open_names += names_in(header)
    return frozenset(found)
