"""The messages and enumerations of a descriptor set, as the generators need them."""

import re

from google.protobuf import descriptor_pb2

# Field and message options of the tables, by number. The client's own schema has a second set.
XLSX = (30004, 130004)
XLSX_FIXED_POINT = (30007,)
PK = (40001, 140001)

F = descriptor_pb2.FieldDescriptorProto


def option_numbers(options):
    """Numbers of the custom options that are set. Python doesn't know these extensions, so it keeps
    them as encoded fields: each is a tag, then a number or a length and that many bytes."""
    data, at, numbers = options.SerializeToString(), 0, set()

    def varint():
        nonlocal at
        value = shift = 0
        while True:
            byte = data[at]
            at += 1
            value |= (byte & 127) << shift
            shift += 7
            if byte < 128:
                return value

    while at < len(data):
        tag = varint()
        value = varint()
        if tag & 7 == 2:
            at += value
        if value or tag & 7 == 2:
            numbers.add(tag >> 3)
    return numbers


def pascal(name):
    """`action_cd` is ActionCd, `bornPosition_x` BornPositionX, `i18n_text` I18NText."""
    return re.sub(r"(^|_|(?<=\d))([a-z])", lambda m: m[2].upper(), name).replace("_", "")


def snake(name):
    name = re.sub(r"([a-z0-9])([A-Z])", r"\1_\2", name)
    return re.sub(r"([A-Z])([A-Z][a-z])", r"\1_\2", name).lower()


class Message:
    def __init__(self, proto, file, parent=None):
        self.proto, self.file, self.parent = proto, file, parent
        self.name = proto.name
        scope = parent.full_name if parent else file.package
        self.full_name = f"{scope}.{proto.name}" if scope else proto.name
        self.nested = [Message(nested, file, self) for nested in proto.nested_type]
        self.is_map_entry = proto.options.map_entry
        options = option_numbers(proto.options)
        self.is_table = bool(options & set(XLSX))
        self.has_mirror = bool(options & set(XLSX_FIXED_POINT))
        self.fields = [Field(field, self) for field in proto.field]

    @property
    def top(self):
        return self.parent.top if self.parent else self

    @property
    def path(self):
        """Names from the outermost message inwards."""
        return (self.parent.path if self.parent else []) + [self.name]

    @property
    def key_fields(self):
        return [field for field in self.fields if field.is_key]

    def with_nested(self):
        yield self
        for nested in self.nested:
            yield from nested.with_nested()


class Field:
    def __init__(self, proto, owner):
        self.proto, self.owner = proto, owner
        self.name, self.type = proto.name, proto.type
        self.is_key = bool(option_numbers(proto.options) & set(PK))
        self.is_repeated = proto.label == F.LABEL_REPEATED
        self.is_message = proto.type == F.TYPE_MESSAGE
        self.is_enum = proto.type == F.TYPE_ENUM
        self.is_text = proto.type in (F.TYPE_STRING, F.TYPE_BYTES)
        self.type_name = proto.type_name.lstrip(".")
        self.member = pascal(proto.name)


class Schema:
    def __init__(self, path):
        with open(path, "rb") as file:
            files = descriptor_pb2.FileDescriptorSet.FromString(file.read()).file
        self.top_messages = [Message(message, file, None) for file in files for message in file.message_type]
        self.messages = {m.full_name: m for top in self.top_messages for m in top.with_nested()}
        self.enum_packages = {}
        for file in files:
            for enum in file.enum_type:
                name = f"{file.package}.{enum.name}" if file.package else enum.name
                self.enum_packages[name] = file.package
        self.tables = [m for m in self.top_messages if m.is_table]

    def target(self, field):
        """The message that a field holds."""
        return self.messages[field.type_name]

    def map_parts(self, field):
        """The key and value field of a map, or nothing."""
        if field.is_message and self.target(field).is_map_entry:
            return self.target(field).fields
        return None

    def reached_from(self, start):
        """The top-level messages that hold the start ones or are held by them, in waves."""
        waves, seen = [list(start)], set(m.full_name for m in start)
        while waves[-1]:
            wave = []
            for message in waves[-1]:
                for inner in message.with_nested():
                    for field in inner.fields:
                        if field.is_message and self.target(field).top.full_name not in seen:
                            seen.add(self.target(field).top.full_name)
                            wave.append(self.target(field).top)
            waves.append(wave)
        return waves[:-1]
