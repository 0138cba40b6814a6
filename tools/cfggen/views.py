"""Writes the views of the fixed-point mirrors and the loaders of their tables."""

import cpp
import loaders
import mirrors
from schema import F


def mirror_class(message):
    return "_".join(part + "FixedPoint" for part in message.path)


def view_class(message):
    return mirror_class(message) + "Wrap"


def is_fp(field):
    return field.type in (F.TYPE_FLOAT, F.TYPE_DOUBLE, F.TYPE_INT64)


class Member:
    """Reading and writing one field through the view `cls`."""

    def __init__(self, schema, cls, field):
        self.declarations, self.views, self.live, self.converted_name = [], [], None, None
        name, accessor = field.member, cpp.accessor(field)
        get, mutable = f"Message().{accessor}()", f"Message().mutable_{accessor}()"
        put = f"Message().set_{accessor}"
        entry = schema.map_parts(field)

        if entry and is_fp(entry[1]):
            self.converted(cls, name, f"OrderedMap<{self.element(schema, entry[0])}, Fp>",
                           f"FpConverter::ConvertFromDictionary({get})")
        elif entry:
            key, value = (self.element(schema, part) for part in entry)
            self.collection(cls, name, f"XlsxReader::LiveMap<{key}, {value}>", mutable)
        elif field.is_repeated and is_fp(field):
            self.converted(cls, name, "List<Fp>", f"FpConverter::ConvertFromList({get})")
        elif field.is_repeated:
            self.collection(cls, name, f"XlsxReader::LiveList<{self.element(schema, field)}>", mutable)
        elif field.is_message:
            view = self.element(schema, field)
            has = f"Message().has_{accessor}()"
            self.header = [f"  bool Has{name}() const;", f"  Ref<{view}> {name}() const;",
                           f"  void Set{name}(const Ref<{view}>& value);"]
            self.source = [
                f"bool {cls}::Has{name}() const {{ return {has}; }}",
                f"Ref<{view}> {cls}::{name}() const {{ return SubView<{view}>(data, {has} ? {mutable} : nullptr); }}",
                f"void {cls}::Set{name}(const Ref<{view}>& value) {{ {mutable}->CopyFrom(*value->data); }}"]
        else:
            kind = "Fp" if is_fp(field) else self.element(schema, field)
            result = "const std::string&" if field.is_text else kind
            read, written = (f"Fp::RawFp({get})", "FpConverter::ConvertBackToRaw(value)") if is_fp(field) else (get, "value")
            self.header = [f"  {result} {name}() const;", f"  void Set{name}({result} value);"]
            self.source = [f"{result} {cls}::{name}() const {{ return {read}; }}",
                           f"void {cls}::Set{name}({result} value) {{ {put}({written}); }}"]

    def converted(self, cls, name, kind, conversion):
        """A list or map of Fp, converted on the first read."""
        self.converted_name = name
        self.header = [f"  {kind}& {name}();", self.refusal(name, kind), f"  std::optional<{kind}> Cached_{name};"]
        self.source = [f"{kind}& {cls}::{name}() {{",
                       f"  if (!Cached_{name}) Cached_{name} = {conversion};",
                       f"  return *Cached_{name};", "}"]

    def collection(self, cls, name, kind, mutable):
        """The message's own list or map."""
        self.live = kind
        self.header = [f"  {kind} {name}() const;", self.refusal(name, kind)]
        self.source = [f"{kind} {cls}::{name}() const {{ return {{data, {mutable}}}; }}"]

    def refusal(self, name, kind):
        return f"  void Set{name}(const {kind}&) {{ XlsxReader::RefuseSetter(); }}"

    def element(self, schema, field):
        if field.is_message:
            name = view_class(schema.target(field))
            self.views.append(f"class {name};")
            return name
        if field.is_enum:
            self.declarations.append(cpp.declare("enum", cpp.enum_path(schema, field)))
            return cpp.enum_class(field)
        return "std::string" if field.is_text else cpp.NUMBERS[field.type]


class ViewClass:
    def __init__(self, schema, message):
        self.message, self.name = message, view_class(message)
        self.members = [Member(schema, self.name, field) for field in message.fields]

    def declaration(self):
        lines = [f"class {self.name} : public XlsxReader::RowView<::{mirror_class(self.message)}> {{", " public:",
                 "  using RowView::RowView;",
                 f"  static Ref<{self.name}> Create();", f"  Ref<{self.name}> Clone() const;", ""]
        return lines + [line for member in self.members for line in member.header] + ["};", ""]

    def definition(self):
        data = "::" + mirror_class(self.message)
        lines = [f"Ref<{self.name}> {self.name}::Create() {{ return MakeRef<{self.name}>(std::make_shared<{data}>()); }}",
                 f"Ref<{self.name}> {self.name}::Clone() const {{",
                 f"  return MakeRef<{self.name}>(std::make_shared<{data}>(Message()));", "}"]
        return lines + [line for member in self.members for line in member.source] + [""]


def write(schema, out, parts):
    messages = mirrors.mirrored_messages(schema)
    classes = {m.full_name: [ViewClass(schema, nested) for nested in m.with_nested() if not nested.is_map_entry] for m in messages}
    definitions = {m.full_name: write_header(out, m, classes[m.full_name]) for m in messages}
    headers = [f"config/xlsx_fixed_point/{cpp.file_name(m)}.h" for m in messages]
    common = ["XlsxFixedPoint.pb.h", "config/fp_converter.h", "config/live_fields_impl.h",
              "config/table_schema.h", "config/xlsx_loader_center.h"] + headers
    for number, part in enumerate(cpp.split(messages, parts), 1):
        body = ["namespace zarn {", "", "using namespace XlsxReader;", ""]
        body += [line for m in part for line in definitions[m.full_name]]
        out.write(f"views_{number}.cpp", cpp.source(common, body + ["}  // namespace zarn"]))
    views = [view for m in messages for view in classes[m.full_name]]
    write_types(out, headers, views)
    live = {member.live for view in views for member in view.members if member.live}
    body = ["namespace zarn {", ""] + [f"template class {kind};" for kind in sorted(live)]
    out.write("live_fields.cpp", cpp.source(common, body + ["", "}  // namespace zarn"]))


def write_header(out, message, classes):
    """The views of a message, and the loader where it is a table. Returns the lines that define them."""
    members = [member for view in classes for member in view.members]
    declarations = [text for member in members for text in member.declarations]
    declarations += [f"class {mirror_class(view.message)};" for view in classes]
    body = ["namespace zarn {", ""] + cpp.declared([text for member in members for text in member.views])
    body += [line for view in classes for line in view.declaration()]
    definition = [line for view in classes for line in view.definition()]
    includes = ["config/live_fields.h", "fixed/fp.h"]
    if message.has_mirror:
        table = loaders.Loader(message, message.key_fields, "XlsxFixedPoint::Xlsx", mirror_class(message),
                               view_class(message))
        body += table.declaration()
        definition += table.definition("::" + mirror_class(message), view_class(message), "PK：")
        includes = ["config/live_fields.h", "config/xlsx_fixed_point.h", "config/xlsx_loader.h", "fixed/fp.h"]
    out.write(f"config/xlsx_fixed_point/{cpp.file_name(message)}.h",
              cpp.header(includes, declarations, body + ["}  // namespace zarn"]))
    return definition


def write_types(out, headers, views):
    """By which scripts know the views."""
    body = ["namespace zarn::XlsxReader {", "", "void ExposeViews() {"]
    for view in views:
        lists = [f'{{"{name}", &ReadConverted<{view.name}, &{view.name}::{name}>}}'
                 for name in (member.converted_name for member in view.members) if name]
        body.append(f'  ExposeView(InfoOf<{view.name}>("{view.name}", {{{", ".join(lists)}}}));')
    body += ["}", "", "}  // namespace zarn::XlsxReader"]
    out.write("view_types.cpp", cpp.source(["XlsxFixedPoint.pb.h", "config/live_fields_impl.h", "config/view_type.h"]
                                           + headers, body))
