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
  for (int i = 0; i < loader.Count(); ++i) rows.push_back(RowToAny(loader.MessageAt(i)));
  return rows;
}

Any ScriptTable::operator[](int32_t index) const {
  const XlsxLoaderBase& loader = getLoader();
  if (index < 0) ThrowIndex(index, loader.Count());
  return index < loader.Count() ? RowToAny(loader.MessageAt(index)) : Any();
}

Any ScriptTable::Find(std::span<const Any* const> given, ErrType usualLevel) const {
  const XlsxLoaderBase& loader = getLoader();
  std::vector<KeyPart> parts;
  for (size_t i = 0; i < loader.KeyNames().size(); ++i) {
    const Any& part = *given[i];
    parts.push_back(part.IsLike(Any::Kind::Text) ? KeyPart(std::string_view(part.ToText())) : KeyPart(part.ToLong()));
  }
  const Any& level = *given[parts.size()];
  const int row = loader.FindRow(parts, level.IsNone() ? usualLevel : static_cast<ErrType>(level.ToInt()));
  return row < 0 ? Any() : RowToAny(loader.MessageAt(row));
}

Any ScriptTable::Get(const Any& key, const Any& second, const Any& third, const Any& fourth) const {
  return Find(std::array{&key, &second, &third, &fourth}, ErrType::Error);
}

AnyList ScriptTable::TryGet(const Any& key, const Any& second, const Any& third, const Any& fourth) const {
  const Any row = Find(std::array{&key, &second, &third, &fourth}, ErrType::Silent);
  return {!row.IsNone(), row};
}

void ExposeTables() {
  static std::vector<Ref<ScriptTable>> tables;
  static std::vector<Field> getters;
  if (!tables.empty()) return;
  for (const TableInfo& table : AllTables()) {
    getters.push_back({.name = table.name,
                       .type = &valueType<Any>,
                       .offset = tables.size(),
                       .getter = [](const Field& field, void*) { return Any(tables[field.offset]); },
                       .isStatic = true,
                       .isReadOnly = true,
                       .isSaved = false});
    tables.push_back(MakeRef<ScriptTable>(table.getLoader));
  }
  static const Type registry{.fullName = "Xlsx", .room = "config", .fields = getters};
  RegisterTypes(std::array{&registry});
  ExposeMessages();
  ExposeViews();
}

}  // namespace XlsxReader
}  // namespace zarn
