"""Writes where protoc's class of each message of the schema finds its entry in the type table."""

import pathlib
import subprocess
import sys

import cpp
from schema import Schema


def write(schema_folder, out):
    folder = pathlib.Path(schema_folder)
    files = sorted(str(path.relative_to(folder)) for path in folder.rglob("*.proto"))
    descriptors = out.folder / "messages.desc"
    done = subprocess.run(["protoc", f"-I{folder}", f"--descriptor_set_out={descriptors}", *files],
                          capture_output=True, text=True)
    if done.returncode != 0:
        sys.exit(done.stderr)
    messages = [m for top in Schema(descriptors).top_messages for m in top.with_nested() if not m.is_map_entry]
    body = cpp.declared([cpp.declare("class", cpp.class_path(m)) for m in messages])
    body += ["namespace zarn {", "", "std::span<const MessageSlot> MessageSlots() {",
             "  static const MessageSlot slots[] = {"]
    body += [f'      {{"{m.full_name}", &TypeSlot<{cpp.message_class(m)}>::type}},' for m in messages]
    body += ["  };", "  return slots;", "}", "", "}  // namespace zarn"]
    out.write("message_slots.cpp", cpp.source(["config/message_slots.h", "engine/core/type_slot.h"], body))
