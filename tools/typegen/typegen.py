#!/usr/bin/python3
"""Makes the sources that put the types of one room into the type table.

Headers are named as in an #include. A source whose text stays the same is left alone, so that nothing is
compiled again for it.
"""

import argparse
import os
import sys

import reader
import writer


def write_if_changed(path, text):
    if os.path.exists(path):
        with open(path) as file:
            if file.read() == text:
                return
    with open(path, 'w') as file:
        file.write(text)


def parts(classes, count):
    """As many parts of equal weight. Neighbours stay together: they need the same headers and the same conversions."""
    classes = sorted(classes, key=lambda type: type.header)
    weights = [4 + len(c.fields) + 2 * len(c.methods) for c in classes]
    total = sum(weights)
    result = [[] for _ in range(count)]
    before = 0
    for type, weight in zip(classes, weights):
        result[before * count // total].append(type)
        before += weight
    return result


def main():
    split = sys.argv.index('--')
    parser = argparse.ArgumentParser(usage='%(prog)s OPTIONS -- COMPILER_ARGUMENT…')
    parser.add_argument('--room', required=True)
    parser.add_argument('--depfile', required=True)
    parser.add_argument('--headers', nargs='+', required=True)
    parser.add_argument('--sources', nargs='+', required=True, help='written here, the types spread over them')
    options = parser.parse_args(sys.argv[1:split])

    headers = reader.HeaderReader(options.headers, [a for a in sys.argv[split + 1:] if a])
    for path, types in zip(options.sources, parts(headers.classes(), len(options.sources))):
        write_if_changed(path, writer.source(options.room, types))
    with open(options.depfile, 'w') as file:
        file.write(f'{options.sources[0]}: ' + ' '.join(headers.included()) + '\n')


main()
