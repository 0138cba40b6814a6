"""Writes the loaders of tables and the two registries that hand them out."""

import cpp
from schema import F


class Loader:
    """The loader of one table, nested in its registry. `reader` is what its rows are read through."""

    def __init__(self, message, keys, registry, table, reader):
        self.keys, self.registry, self.getter, self.reader = keys, registry, table, reader
        self.is_view = registry != "Xlsx"
        self.item = f"Ref<{reader}>" if self.is_view else reader
        self.name = loader_class(message, table)

    def key_type(self, field):
        """Enumerations are looked up by their number."""
        if field.is_text:
            return "std::string_view"
        return "int32_t" if field.is_enum else cpp.NUMBERS[field.type]

    @property
    def parameters(self):
        return "".join(f"{cpp.enum_class(key) if key.is_enum else self.key_type(key)} {key.name}, " for key in self.keys)

    def declaration(self):
        lines = [f"class {self.registry}::{self.name} final : public XlsxReader::XlsxLoader<{self.reader}> {{", " public:",
                 f"  {self.name}();", f"  ~{self.name}() override;"]
        if self.keys:
            lines += [f"  {self.item} Get({self.parameters}XlsxReader::ErrType eType = XlsxReader::ErrType::Error) const;",
                      f"  bool TryGet({self.parameters}{self.item}& data, "
                      "XlsxReader::ErrType eType = XlsxReader::ErrType::Silent) const;"]
        return lines + ["};", ""]

    def definition(self, row, target, key_mark):
        scope = f"{self.registry}::{self.name}"
        schema = [f'.targetType = "{target}"', f".emptyRow = {row}::default_instance()"]
        lines = []
        if self.keys:
            types = ", ".join(self.key_type(key) for key in self.keys)
            names = ", ".join(key.name for key in self.keys)
            values = ", ".join(f"data.{cpp.accessor(key)}()" for key in self.keys)
            lines += [f"static std::unique_ptr<KeyIndex> Index{self.getter}(const std::vector<Message*>& rows) {{",
                      f"  return std::make_unique<KeyIndexOf<{types}>>(rows, [](const Message& row) -> std::tuple<{types}> {{",
                      f"    auto& data = static_cast<const {row}&>(row);", f"    return {{{values}}};", "  });", "}"]
            schema += [f'.keyMark = "{key_mark}"', f'.keyNames = "{names}"', f".makeIndex = Index{self.getter}"]
        if self.is_view:
            schema.append(f".makeView = MakeView<{self.reader}>")
        lines += [f"static const TableSchema schemaOf{self.getter}{{{', '.join(schema)}}};",
                  f"{scope}::{self.name}() : XlsxLoader(schemaOf{self.getter}) {{}}",
                  f"{scope}::~{self.name}() = default;",
                  f"{scope}& {self.registry}::{self.getter}() {{ return XlsxLoaderCenter::GetXlsx<{self.name}>(); }}"]
        if self.keys:
            arguments = "".join(f", {key.name}" for key in self.keys)
            lines += [f"{self.item} {scope}::Get({self.parameters}ErrType eType) const {{",
                      f"  return Find<{types}>(eType{arguments});", "}",
                      f"bool {scope}::TryGet({self.parameters}{self.item}& data, ErrType eType) const {{",
                      f"  data = Get({arguments[2:]}, eType);", "  return static_cast<bool>(data);", "}"]
        return lines + [""]


def loader_class(message, table):
    package = "".join(part.capitalize() + "_" for part in message.file.package.split(".") if part)
    return f"XlsxLoader_{package}{table}"


def write_registry(out, name, namespace, comment, tables):
    """`tables` holds a pair for each table: its message and the name of its getter."""
    loaders = sorted((table, loader_class(message, table)) for message, table in tables)
    body = [f"namespace {namespace} {{", "", comment, "class Xlsx {", " public:"]
    body += [f"  class {loader};" for _, loader in loaders] + [""]
    body += [f"  static {loader}& {table}();" for table, loader in loaders]
    out.write(f"config/{name}.h", cpp.header([], [], body + ["};", "", f"}}  // namespace {namespace}"]))
