"""C++ names and types of the schema, and the frame of a generated file."""

from schema import F, snake

NUMBERS = {
    F.TYPE_INT32: "int32_t", F.TYPE_UINT32: "uint32_t", F.TYPE_INT64: "int64_t", F.TYPE_UINT64: "uint64_t",
    F.TYPE_BOOL: "bool", F.TYPE_FLOAT: "float", F.TYPE_DOUBLE: "double",
}

KEYWORDS = set(
    "and asm auto bool break case catch char class const continue default delete do double else enum explicit export "
    "extern false float for friend goto if inline int long mutable namespace new not operator or private protected "
    "public register return short signed sizeof static struct switch template this throw true try typedef typename "
    "union unsigned using virtual void volatile while xor".split())


def accessor(field):
    """The name that protoc's classes give a field."""
    name = field.name.lower()
    return name + "_" if name in KEYWORDS else name


def class_path(message):
    """Package and class name of protoc's class."""
    return message.file.package.replace(".", "::"), "_".join(message.path)


def message_class(message):
    package, name = class_path(message)
    return f"::{package}::{name}" if package else f"::{name}"


def enum_class(field):
    return "::" + field.type_name.replace(".", "::")


def enum_path(schema, field):
    return schema.enum_packages[field.type_name].replace(".", "::"), field.type_name.split(".")[-1]


def declare(kind, path):
    """Declares `class X;` or `enum X : int;` in the package it stands in."""
    package, name = path
    text = f"enum {name} : int;" if kind == "enum" else f"class {name};"
    return f"namespace {package} {{ {text} }}" if package else text


def file_name(message):
    return snake(message.top.name)


def declared(names):
    return sorted(set(names)) + [""] if names else []


NOTICE = "// Written by tools/cfggen from the schema."


def header(includes, declarations, body):
    text = "\n".join(body)
    lines = [NOTICE, "#pragma once", ""]
    if "std::optional<" in text:
        lines += ["#include <optional>", ""]
    if "OrderedMap<" in text:
        includes = includes + ["engine/core/ordered_map.h"]
    lines += [f'#include "{name}"' for name in sorted(includes)] + [""]
    lines += declared(declarations)
    return "\n".join(lines) + "\n" + text + "\n"


def source(includes, body):
    return "\n".join([NOTICE, ""] + [f'#include "{name}"' for name in includes] + [""] + body) + "\n"


def split(messages, count):
    """Deals messages out to source files of about equal size, those of one schema file side by side."""
    messages = sorted(messages, key=lambda m: m.file.name)
    weight = lambda message: sum(3 + len(m.fields) for m in message.with_nested())
    total, sum_before, parts = sum(map(weight, messages)), 0, [[] for _ in range(count)]
    for message in messages:
        parts[sum_before * count // total].append(message)
        sum_before += weight(message)
    return parts
