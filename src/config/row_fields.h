#pragma once

#include <google/protobuf/repeated_field.h>

#include "config/row.h"
#include "config/sorted_map.h"

// Turns the fields of protoc's classes into what the Row classes give. For their sources only.

namespace zarn::XlsxReader {

template <class T, class Element> RowList<T> ListOf(const google::protobuf::RepeatedField<Element>& field) {
  return {field.data(), field.size()};
}
template <class T, class Element> RowList<T> ListOf(const google::protobuf::RepeatedPtrField<Element>& field) {
  return {reinterpret_cast<void* const*>(const_cast<Element* const*>(field.data())), field.size()};
}

template <class V, class K, class Value> OrderedMap<K, V> MapOf(const google::protobuf::Map<K, Value>& field) {
  return SortedMap<V>(field, [](const Value& value) { return static_cast<V>(value); });
}

}  // namespace zarn::XlsxReader
