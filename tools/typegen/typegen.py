#!/usr/bin/python3
"""Makes the sources that put the types of one room into the type table.

Headers are named as in an #include. A source whose text stays the same is left alone, so that nothing is
compiled again for it.
"""

import argparse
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
    parser = argparse.ArgumentParser(usage='%(prog)s OPTIONS -- COMPILER_ARGUMENT…')
    parser.add_argument('--room', required=True)
    parser.add_argument('--depfile', required=True)
    parser.add_argument('--headers', nargs='+', required=True)
    parser.add_argument('--sources', nargs='+', required=True, help='written here, the types spread over them')
    options = parser.parse_args(sys.argv[1:split])

    headers = reader.HeaderReader(options.headers, [a for a in sys.argv[split + 1:] if a])
    groups = [[] for _ in options.sources]
    for type in headers.classes():
        groups[zlib.crc32(type.header.encode()) % len(groups)].append(type)
    for path, types in zip(options.sources, groups):
        write_if_changed(path, writer.source(options.room, types))
    with open(options.depfile, 'w') as file:
        file.write(f'{options.sources[0]}: ' + ' '.join(headers.included()) + '\n')


main()
