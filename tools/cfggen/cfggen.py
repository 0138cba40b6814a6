#!/usr/bin/python3
"""Generates the code of the configuration tables from the schema:

  XlsxFixedPoint.proto     the mirrors of the rows that battles read, and protoc's classes for them
  config/xlsx/             a Row class for each message that a table holds, and the tables' loaders
  config/xlsx_fixed_point/ the same for the mirrors: views that give numbers as Fp
  config/xlsx*.h           the two registries
  table_list.cpp           all tables, for the packer
  message_slots.cpp        where the classes of all messages find their types

Usage: cfggen.py SCHEMA_FOLDER OUTPUT_FOLDER ROW_SOURCES VIEW_SOURCES
"""

import pathlib
import subprocess
import sys
import tempfile

import loaders
import messages
import mirrors
import rows
import tables
import views
from schema import Schema

TABLES = ["xlsx.proto", "xlsx_common.proto", "orvane/zarn/client/client.proto"]


class Output:
    """Writes only what has changed, so that nothing else is compiled again, and removes what is left over."""

    def __init__(self, folder):
        self.folder, self.written = pathlib.Path(folder), set()

    def write(self, name, text):
        path = self.folder / name
        self.written.add(path)
        if not path.exists() or path.read_text() != text:
            path.parent.mkdir(parents=True, exist_ok=True)
            path.write_text(text)

    def remove_others(self, pattern):
        for path in self.folder.glob(pattern):
            if path not in self.written:
                path.unlink()


def run(*command):
    done = subprocess.run(command, capture_output=True, text=True)
    if done.returncode != 0:
        sys.exit(done.stderr)  # otherwise protoc only tells of imports that are there for the file's order


def main(schema_folder, folder, row_sources, view_sources):
    out = Output(folder)
    descriptors = out.folder / "tables.desc"
    out.folder.mkdir(parents=True, exist_ok=True)
    run("protoc", f"-I{schema_folder}", "--include_imports", f"--descriptor_set_out={descriptors}", *TABLES)
    schema = Schema(descriptors)

    out.write("XlsxFixedPoint.proto", mirrors.proto_text(schema))
    with tempfile.TemporaryDirectory() as fresh:
        run("protoc", f"-I{schema_folder}", f"-I{folder}", f"--cpp_out={fresh}", "XlsxFixedPoint.proto")
        for path in pathlib.Path(fresh).iterdir():
            out.write(path.name, path.read_text())

    rows.write(schema, out, int(row_sources))
    views.write(schema, out, int(view_sources))
    loaders.write_registry(out, "xlsx", "zarn", "// The configuration tables, one getter each.",
                           [(m, m.name) for m in schema.tables])
    loaders.write_registry(out, "xlsx_fixed_point", "zarn::XlsxFixedPoint",
                           "// The tables whose numbers battles compute with.",
                           [(m, mirrors.mirror_name(m)) for m in schema.tables if m.has_mirror])
    tables.write(schema, out)
    messages.write(schema_folder, out)
    out.remove_others("config/*/*.h")


if __name__ == "__main__":
    main(*sys.argv[1:])
