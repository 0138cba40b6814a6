/*
 * Lets scripts read the config tables and make, parse and store messages by the name of their
 * type. ScriptMessages hands the work to ProtoExtension and converts between messages and Any. A
 * ScriptTable holds two functions, one that gives the loader and one that shows a row as an Any,
 * so plain and fixed-point tables share the same code. ExposeTables makes these tables and
 * registers them as static, read-only fields, whose getters find their table by index.
 */
#include "config/script_table.h"

#include <google/protobuf/descriptor.h>

#include <array>

#include "config/message_type.h"
#include "config/messages.h"
#include "config/table_list.h"
#include "config/view_type.h"
#include "config/xlsx_loader.h"
#include "engine/core/converters.h"

namespace zarn {

std::string ScriptDescriptor::Name() const { return type.name(); }
std::string ScriptDescriptor::FullName() const { return type.full_name(); }

std::string ScriptFormatter::Format(const Any& message) const { return ScriptMessages::ToJson(message); }
Any ScriptParser::Parse(const std::string& json, Ref<ScriptDescriptor> type) const {
  // The descriptor serves for its name alone, by which the type is looked up again.
  return ScriptMessages::FromJson(type->FullName(), json);
}

Any ScriptMessages::CreateByName(const std::string& typeName) { return CreateMessage(typeName); }
Any ScriptMessages::FromJson(const std::string& typeName, const std::string& json) {
  return MessageToAny(ProtoExtension::FromJson(typeName, json));
}
Any ScriptMessages::FromData(const std::string& typeName, const Bytes& data) {
  return MessageToAny(ProtoExtension::FromData(typeName, {reinterpret_cast<const char*>(data.data()), data.size()}));
}
std::string ScriptMessages::ToJson(const Any& message) { return ProtoExtension::ToJson(MessageOf(message)); }
Bytes ScriptMessages::ByteString(const Any& message) {
  const std::string bytes = ProtoExtension::ByteString(MessageOf(message));
  return {bytes.begin(), bytes.end()};
}
Ref<ScriptDescriptor> ScriptMessages::GetDescriptor(const std::string& typeName) {
  const google::protobuf::Descriptor* const type = ProtoExtension::GetTypeByName(typeName);
  return type ? MakeRef<ScriptDescriptor>(*type) : nullptr;
}

namespace XlsxReader {

int32_t ScriptTable::Count() const { return getLoader().Count(); }

AnyList ScriptTable::All() const {
  const XlsxLoaderBase& loader = getLoader();
  AnyList rows;
  for (int i = 0; i < loader.Count(); ++i) rows.push_back(showRow(loader.MessageAt(i)));
  return rows;
}

Any ScriptTable::operator[](int32_t index) const {
  const XlsxLoaderBase& loader = getLoader();
  // With three rows, -1 throws while 3 gives null.
  if (index < 0) ThrowIndex(index, loader.Count());
  return index < loader.Count() ? showRow(loader.MessageAt(index)) : Any();
}

Any ScriptTable::Find(std::span<const Any* const> given, ErrType usualLevel) const {
  const XlsxLoaderBase& loader = getLoader();
  std::vector<KeyPart> parts;
  // The number of key names tells where the key ends in given. With two names given[0] and
  // given[1] are the key, given[2] is the level and given[3] is not read.
  for (size_t i = 0; i < loader.KeyNames().size(); ++i) {
    const Any& part = *given[i];
    // The kind the script gave is kept, because the index throws an ArgumentError for a text in
    // place of a number or the reverse.
    parts.push_back(part.IsLike(Any::Kind::Text) ? KeyPart(std::string_view(part.ToText())) : KeyPart(part.ToLong()));
  }
  const Any& level = *given[parts.size()];
  const int row = loader.FindRow(parts, level.IsNone() ? usualLevel : static_cast<ErrType>(level.ToInt()));
  return row < 0 ? Any() : showRow(loader.MessageAt(row));
}

Any ScriptTable::Get(const Any& key, const Any& second, const Any& third, const Any& fourth) const {
  return Find(std::array{&key, &second, &third, &fourth}, ErrType::Error);
}

AnyList ScriptTable::TryGet(const Any& key, const Any& second, const Any& third, const Any& fourth) const {
  const Any row = Find(std::array{&key, &second, &third, &fourth}, ErrType::Silent);
  return {!row.IsNone(), row};
}

void ExposeTables() {
  // Static because the getters and the registered types use them after this function has returned.
  static std::vector<Ref<ScriptTable>> tables;
  static std::vector<Field> plain, fixedPoint;
  // A second call would add the tables and register the types again.
  if (!tables.empty()) return;
  const auto add = [](std::vector<Field>& registry, std::string_view name, Ref<ScriptTable> table) {
    // The offset is no place in an object here but the index in tables that the push_back below
    // fills, so it has to be read before that. Both registries share tables: a first table with a
    // twin takes 0 and 1, the next one 2.
    registry.push_back({.name = name,
                        .type = &valueType<Any>,
                        .offset = tables.size(),
                        .getter = [](const Field& field, void*) { return Any(tables[field.offset]); },
                        .isStatic = true,
                        .isReadOnly = true,
                        .isSaved = false});
    tables.push_back(std::move(table));
  };
  for (const TableInfo& table : AllTables()) {
    add(plain, table.name, MakeRef<ScriptTable>(table.getLoader, &RowToAny));
    if (table.fixedPointRow == nullptr) continue;
    add(fixedPoint, table.fixedPointName, MakeRef<ScriptTable>(table.getFixedPointLoader, &ViewToAny));
  }
  // Stands behind the loop, so that the types are made from the complete lists of fields.
  static const Type registries[] = {{.fullName = "Xlsx", .room = "config", .fields = plain},
                                    {.fullName = "XlsxFixedPoint.Xlsx", .room = "config", .fields = fixedPoint}};
  RegisterTypes(std::array{&registries[0], &registries[1]});
  ExposeMessages();
  ExposeViews();
}

}  // namespace XlsxReader
}  // namespace zarn
