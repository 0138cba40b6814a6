#pragma once

#include <google/protobuf/map.h>

#include <algorithm>

#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

// A message keeps its maps in an order that changes from run to run, so they are read by ascending key.

namespace zarn::XlsxReader {

template <class K, class Value> List<K> SortedKeys(const google::protobuf::Map<K, Value>& field) {
  List<K> keys;
  for (const auto& entry : field) keys.push_back(entry.first);
  std::sort(keys.begin(), keys.end());
  return keys;
}

// `show` turns a stored value into a V.
template <class V, class K, class Value, class Show>
OrderedMap<K, V> SortedMap(const google::protobuf::Map<K, Value>& field, Show show) {
  OrderedMap<K, V> map;
  for (const K& key : SortedKeys(field)) map.Add(key, show(field.at(key)));
  return map;
}

}  // namespace zarn::XlsxReader
