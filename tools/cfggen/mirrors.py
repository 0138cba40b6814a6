"""Writes XlsxFixedPoint.proto: the rows that battles read, with every float as the raw value of an Fp."""

from schema import F

IMPORTS = [
    "battle_boss_rush.proto", "common_struct.proto", "dungeon.proto", "google/protobuf/any.proto",
    "google/protobuf/descriptor.proto", "google/protobuf/source_context.proto", "google/protobuf/type.proto",
    "options.proto", "resource.proto", "typedef_client.proto", "typedef.proto", "xlsx_common.proto", "xlsx.proto",
]

# These were renamed after the file's order was fixed and keep their places in it.
SORTED_AS = {"GrimholdMisc": "ContractMisc_", "SelkaMisc": "HeatMisc_"}

SCALARS = {
    F.TYPE_INT32: "int32", F.TYPE_UINT32: "uint32", F.TYPE_INT64: "int64", F.TYPE_UINT64: "uint64", F.TYPE_BOOL: "bool",
    F.TYPE_STRING: "string", F.TYPE_BYTES: "bytes", F.TYPE_FLOAT: "int64", F.TYPE_DOUBLE: "int64",
}


def mirror_name(message):
    return ".".join(part + "FixedPoint" for part in message.path)


def mirrored_messages(schema):
    """Top-level messages that have a mirror, in the order of the file."""
    waves = schema.reached_from([m for m in schema.tables if m.has_mirror])
    return [m for wave in waves for m in sorted(wave, key=lambda m: SORTED_AS.get(m.name, m.name))]


def type_text(schema, field):
    if field.is_message:
        return "." + mirror_name(schema.target(field))
    if field.is_enum:
        return "." + field.type_name
    return SCALARS[field.type]


def field_text(schema, field):
    entry = schema.map_parts(field)
    if entry:
        key, value = (type_text(schema, part) for part in entry)
        kind = f"map<{key}, {value}>"
    else:
        kind = ("repeated " if field.is_repeated else "") + type_text(schema, field)
    return f"{kind} {field.name} = {field.proto.number};"


def message_text(schema, message, indent=""):
    lines = [f"{indent}message {message.name}FixedPoint {{"]
    lines += [f"{indent}  {field_text(schema, field)}" for field in message.fields]
    for nested in sorted(message.nested, key=lambda m: m.name):
        lines += message_text(schema, nested, indent + "  ")
    return lines + [indent + "}"]


def proto_text(schema):
    lines = ['syntax = "proto3";'] + [f'import "{name}";' for name in IMPORTS]
    for message in mirrored_messages(schema):
        lines += message_text(schema, message)
    return "\n".join(lines) + "\n"
