#pragma once

#include <google/protobuf/repeated_field.h>

#include "config/sorted_map.h"
#include "engine/core/error.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "fixed/fp.h"

namespace zarn {

// Between the raw 64-bit values that the fixed-point tables store and Fp. The bits stay as they are.
struct FpConverter {
  using RawList = google::protobuf::RepeatedField<int64_t>;
  template <class K> using RawMap = google::protobuf::Map<K, int64_t>;

  static constexpr const char* NotImplementedErrorMsg =
      "This setter should not be called, otherwise the inner data will be changed.";

  static List<Fp> ConvertFromList(const RawList& raw) {
    List<Fp> list;
    list.reserve(raw.size());
    for (int64_t value : raw) list.push_back(Fp::RawFp(value));
    return list;
  }
  // In ascending order of the keys; the message's own map has none that could be relied on.
  template <class K> static OrderedMap<K, Fp> ConvertFromDictionary(const RawMap<K>& raw) {
    return XlsxReader::SortedMap<Fp>(raw, [](int64_t value) { return Fp::RawFp(value); });
  }

  static int64_t ConvertBackToRaw(Fp value) { return value.value; }
  static RawList ConvertBackToRepeatedRaw(const List<Fp>& list) {
    RawList raw;
    for (Fp value : list) raw.Add(value.value);
    return raw;
  }
  template <class K> static RawMap<K> ConvertBackToRawDictionary(const OrderedMap<K, Fp>& map) {
    RawMap<K> raw;
    for (const auto& [key, value] : map) raw[key] = value.value;
    return raw;
  }

  // Collections can't be replaced.
  [[noreturn]] static void InputFpToRawRepeatedField(const List<Fp>&) {
    throw NotImplementedError("This setter should not be called.");
  }
  template <class K> [[noreturn]] static void InputFpToRawMapField(const OrderedMap<K, Fp>&) {
    throw NotImplementedError("This setter should not be called.");
  }
};

}  // namespace zarn
