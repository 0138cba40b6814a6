"""Writes the Row classes, through which plain tables are read, and the loaders of these tables."""

import cpp
import loaders


def row_class(message):
    return "_".join(message.path) + "Row"


class Member:
    """Reading one field: result type, expression, and what the header must declare for it."""

    def __init__(self, schema, field):
        self.field, self.declarations, self.rows = field, [], []
        get = f"Data().{cpp.accessor(field)}()"
        entry = schema.map_parts(field)
        if entry:
            key, value = (self.element(schema, part) for part in entry)
            self.type, self.value = f"OrderedMap<{key}, {value}>", f"MapOf<{value}>({get})"
        elif field.is_repeated:
            element = self.element(schema, field)
            self.type, self.value = f"XlsxReader::RowList<{element}>", f"ListOf<{element}>({get})"
        elif field.is_message:
            self.type = self.element(schema, field)
            self.value = f"{self.type}({get})"
        else:
            self.type, self.value = self.element(schema, field), get
            if field.is_text:
                self.type = "const std::string&"

    def element(self, schema, field):
        if field.is_message:
            name = row_class(schema.target(field))
            self.rows.append(f"class {name};")
            return name
        if field.is_enum:
            self.declarations.append(cpp.declare("enum", cpp.enum_path(schema, field)))
            return cpp.enum_class(field)
        return "std::string" if field.is_text else cpp.NUMBERS[field.type]


class RowClass:
    def __init__(self, schema, message):
        self.message, self.name = message, row_class(message)
        self.members = [Member(schema, field) for field in message.fields]

    def declaration(self):
        lines = [f"class {self.name} : public XlsxReader::Row {{", " public:", "  using Row::Row;",
                 f"  const {cpp.message_class(self.message)}& Data() const;", ""]
        for member in self.members:
            if member.field.is_message and not member.field.is_repeated:
                lines.append(f"  bool Has{member.field.member}() const;")
            lines.append(f"  {member.type} {member.field.member}() const;")
        return lines + ["};", ""]

    def definition(self):
        data = cpp.message_class(self.message)
        lines = [f"const {data}& {self.name}::Data() const {{ return static_cast<const {data}&>(Message()); }}"]
        for member in self.members:
            field = member.field
            if field.is_message and not field.is_repeated:
                lines.append(f"bool {self.name}::Has{field.member}() const "
                             f"{{ return Data().has_{cpp.accessor(field)}(); }}")
            lines.append(f"{member.type} {self.name}::{field.member}() const {{ return {member.value}; }}")
        return lines + [""]


def row_messages(schema):
    """Every top-level message that a table can hold, tables included."""
    return [m for wave in schema.reached_from(schema.tables) for m in wave]


def write(schema, out, parts):
    files = {}
    for message in row_messages(schema):
        classes = [RowClass(schema, m) for m in message.with_nested() if not m.is_map_entry]
        members = [member for row in classes for member in row.members]
        declarations = [text for member in members for text in member.declarations]
        declarations += [cpp.declare("class", cpp.class_path(row.message)) for row in classes]
        body = ["namespace zarn {", ""]
        body += cpp.declared([text for member in members for text in member.rows])
        body += [line for row in classes for line in row.declaration()]
        definition = [line for row in classes for line in row.definition()]
        if message.is_table:
            table = loaders.Loader(message, message.key_fields, "Xlsx", message.name, row_class(message))
            body += table.declaration()
            definition += table.definition(cpp.message_class(message), message.name, "Pk：")
        includes = ["config/xlsx.h", "config/xlsx_loader.h"] if message.is_table else ["config/row.h"]
        out.write(f"config/xlsx/{cpp.file_name(message)}.h",
                  cpp.header(includes, declarations, body + ["}  // namespace zarn"]))
        files[message.full_name] = definition

    for number, part in enumerate(cpp.split(row_messages(schema), parts), 1):
        includes = sorted({m.file.name.replace(".proto", ".pb.h") for m in part})
        includes += ["config/row_fields.h", "config/table_schema.h", "config/xlsx_loader_center.h"]
        includes += sorted(f"config/xlsx/{cpp.file_name(m)}.h" for m in row_messages(schema))
        body = ["namespace zarn {", "", "using namespace XlsxReader;", ""]
        body += [line for m in part for line in files[m.full_name]]
        out.write(f"rows_{number}.cpp", cpp.source(includes, body + ["}  // namespace zarn"]))
