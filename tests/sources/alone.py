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
    'app/scripts/runtime/calls.h', 'framework/asset/asset_manager.h', 'app/battle/actor/actor_base.h',
    'engine/assets/basic_assets.h', 'engine/scene/transform.h', 'engine/core/any.h',
)


@dataclass
class Source:
    path: str
    includes: frozenset  # as the #includes name them, also through others
    compiler: tuple      # the command that checks it, up to the path
    folders: tuple       # where its headers lie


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


def find_faults(sources, folder):
    """The first errors of each source that doesn't compile alone. What did is in the cache of all checkouts."""
    folder.mkdir(exist_ok=True)
    sources = list(sources)
    with ThreadPoolExecutor(int(os.environ.get('JOBS', os.cpu_count()))) as pool:
        ahead = dict(zip(SHARED, pool.map(lambda name: read_ahead(name, folder, sources), SHARED)))

        def check(source):
            file = next((file for name, file in ahead.items() if file and name in source.includes), None)
            return run(['ccache', *source.compiler, *(['-include-pch', file] if file else []), '-fsyntax-only', source.path])

        return [errors for errors in pool.map(check, sources) if errors]


def read_ahead(name, folder, sources):
    user = next((source for source in sources if name in source.includes), None)
    if not user:
        return None
    result = folder / f'{SHARED.index(name)}.pch'
    plain = [a for a in user.compiler if not a.startswith('-D')]
    header = locate(name, user.folders)
    if run([*plain, '-x', 'c++-header', header, '-o', str(result)]):
        return None
    read = sorted({name, *included_by(header, user.folders)})
    digests = [digest_of(locate(each, user.folders)) for each in read]
    Path(f'{result}.sum').write_text(hashlib.sha256('\n'.join(digests).encode()).hexdigest())
    return str(result)


def checking(command):
    """A compile command without its result, and without what would keep apart those who share headers."""
    words = shlex.split(command)
    words = words[next(i for i, word in enumerate(words) if 'clang++' in word):words.index('-o')]
    return tuple(word for word in words if not re.match('-[Og]|-fcolor|-fPI|-ffile-prefix', word))


def run(command):
    checkout = Path(__file__).resolve().parents[2]
    # Headers that were read ahead count by their sum, which is the same in all checkouts.
    settings = {'CCACHE_BASEDIR': str(checkout), 'CCACHE_NOHASHDIR': '1', 'CCACHE_PCH_EXTSUM': '1',
                'CCACHE_SLOPPINESS': 'pch_defines,time_macros'}
    done = subprocess.run(command, capture_output=True, text=True, env=os.environ | settings)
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
