"""Writes the list of all tables, for tools that work on any of them."""

import cpp
import views


def write(schema, out):
    includes = ["XlsxFixedPoint.pb.h", "config/table_list.h"]
    includes += sorted({m.file.name.replace(".proto", ".pb.h") for m in schema.tables})
    includes += sorted(f"config/xlsx/{cpp.file_name(m)}.h" for m in schema.tables)
    includes += sorted(f"config/xlsx_fixed_point/{cpp.file_name(m)}.h" for m in schema.tables if m.has_mirror)
    rows = []
    for message in sorted(schema.tables, key=lambda m: m.name):
        keys = ", ".join(f'"{key.name}"' for key in message.key_fields)
        twin = f"{message.name}FixedPoint"
        mirror = (f'&::{views.mirror_class(message)}::default_instance(), "{views.view_class(message)}", "{twin}", '
                  f"[]() -> XlsxLoaderBase& {{ return XlsxFixedPoint::Xlsx::{twin}(); }}"
                  if message.has_mirror else 'nullptr, "", "", nullptr')
        rows.append(f'      {{"{message.name}", {cpp.message_class(message)}::default_instance(), '
                    f"[]() -> XlsxLoaderBase& {{ return Xlsx::{message.name}(); }}, {{{keys}}}, {mirror}}},")
    body = ["namespace zarn::XlsxReader {", "", "const std::vector<TableInfo>& AllTables() {",
            "  static const std::vector<TableInfo> tables{"] + rows
    body += ["  };", "  return tables;", "}", "", "}  // namespace zarn::XlsxReader"]
    out.write("table_list.cpp", cpp.source(includes, body))
