#!/usr/bin/python3
"""Makes the sources that put the types of one room into the type table.

typegen.py ROOM SOURCE_FOLDER OUT_FOLDER PARTS DEPFILE HEADER… -- COMPILER_ARGUMENT…

Headers are named as in an #include. A source whose text stays the same is left alone, so that nothing is
compiled again for it.
"""

import os
import sys
import zlib

import reader
import writer


def write_if_changed(path, text):
    if os.path.exists(path):
        with open(path) as file:
            if file.read() == text:
                return
    with open(path, 'w') as file:
        file.write(text)


def main():
    split = sys.argv.index('--')
    room, root, out, parts, depfile, *headers = sys.argv[1:split]
    parts = int(parts)
    headers = reader.HeaderReader(root, headers, sys.argv[split + 1:])
    sources = [f'{out}/types_{part}.cpp' for part in range(parts)]
    groups = [[] for _ in sources]
    for type in headers.classes():
        groups[zlib.crc32(type.header.encode()) % parts].append(type)
    for path, types in zip(sources, groups):
        write_if_changed(path, writer.source(room, types))
    with open(depfile, 'w') as file:
        file.write(f'{sources[0]}: ' + ' '.join(headers.included()) + '\n')


main()
