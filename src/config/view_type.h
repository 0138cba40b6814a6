#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <string_view>
#include <vector>

#include "config/row_view.h"
#include "engine/core/callables.h"

// The views of fixed-point rows in the type table. Their fields come from the descriptors of the rows, as those of
// messages do.

namespace zarn::XlsxReader {

// A list or map that the view has converted, and that may have changed since.
struct ConvertedField {
  std::string_view name;
  Any (*read)(const Field& field, void* view);
};

struct ViewInfo {
  std::string_view name;
  const google::protobuf::Descriptor* row;
  const Type** slot;
  const std::type_info* info;
  Type::Operations operations;
  Any (*show)(std::shared_ptr<google::protobuf::Message> row);      // a view of it
  std::shared_ptr<google::protobuf::Message> (*rowOf)(void* view);  // throws for an empty view
  Any (*read)(const Field& field, void* view);
  void (*write)(const Field& field, void* view, const Any& value);
  Any (*clone)(void* view, Arguments& arguments);
  std::vector<ConvertedField> converted;
};

void ExposeView(const ViewInfo& info);
bool IsView(const Type& type);
Any ViewToAny(const google::protobuf::Message& row);  // of a table, which keeps it
Any ReadViewField(const Field& field, const std::shared_ptr<google::protobuf::Message>& row);
void WriteViewField(const Field& field, google::protobuf::Message& row, const Any& value);

template <class V> std::shared_ptr<google::protobuf::Message> RowOf(void* view) {
  const auto& data = static_cast<V*>(view)->data;
  if (!data) ThrowNullReference();
  return data;
}

template <class V, auto member> Any ReadConverted(const Field&, void* view) {
  return ToAny((static_cast<V*>(view)->*member)());
}

template <class V> ViewInfo InfoOf(std::string_view name, std::vector<ConvertedField> converted) {
  using M = typename V::MessageType;
  return {.name = name,
          .row = M::descriptor(),
          .slot = &TypeSlot<V>::type,
          .info = &typeid(V),
          .operations = {.create = []() -> void* { return new V(std::make_shared<M>()); },
                         .toObject = [](void* self) -> Object* { return static_cast<V*>(self); },
                         .fromObject = [](Object* object) -> void* { return dynamic_cast<V*>(object); }},
          .show =
              [](std::shared_ptr<google::protobuf::Message> row) {
                return Any(Ref<Object>(MakeRef<V>(std::static_pointer_cast<M>(std::move(row)))));
              },
          .rowOf = &RowOf<V>,
          .read = [](const Field& field, void* view) { return ReadViewField(field, RowOf<V>(view)); },
          .write = [](const Field& field, void* view, const Any& value) { WriteViewField(field, *RowOf<V>(view), value); },
          .clone = [](void* view, Arguments&) { return Any(Ref<Object>(static_cast<V*>(view)->Clone())); },
          .converted = std::move(converted)};
}

// Puts all of them into the type table.
void ExposeViews();

}  // namespace zarn::XlsxReader
