/*
 * Lets a std::pair cross between native code, Any values and Json by handing each half to the
 * ValueType of its own type. Get and Set do so directly, Read and Write through the shared helpers
 * ReadPair and WritePair.
 */
#pragma once

#include <utility>

#include "engine/core/converters.h"

namespace zarn {

namespace detail {
// Each half comes as its value type and an untyped address, so one plain function serves every
// kind of pair. The two must belong together, as nothing here checks it.
void ReadPair(DataReader& reader, const Json& data, std::pair<const ValueType*, void*> first,
              std::pair<const ValueType*, void*> second);
Json WritePair(DataWriter& writer, std::pair<const ValueType*, const void*> first,
               std::pair<const ValueType*, const void*> second);
}  // namespace detail

// A pair crosses as a list of two.
template <class A, class B> struct ValueTypeOf<std::pair<A, B>> {
  using P = std::pair<A, B>;
  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::List,
            .name = detail::Spelling<P>(),
            .get = &Get,
            .set = &Set,
            .read = &Read,
            .write = &Write};
  }
  static Any Get(const void* value) {
    const P& pair = *static_cast<const P*>(value);
    return AnyList{valueType<A>.get(&pair.first), valueType<B>.get(&pair.second)};
  }
  static void Set(void* value, const Any& from) {
    const AnyList& both = from.ToList();
    // Checked before either half is written, so a list of the wrong length leaves the pair as it
    // was.
    if (both.size() != 2) throw ConversionError("a pair needs two values");
    P& pair = *static_cast<P*>(value);
    valueType<A>.set(&pair.first, both[0]);
    valueType<B>.set(&pair.second, both[1]);
  }
  static void Read(void* value, const Json& data, DataReader& reader) {
    P& pair = *static_cast<P*>(value);
    detail::ReadPair(reader, data, {&valueType<A>, &pair.first}, {&valueType<B>, &pair.second});
  }
  static Json Write(const void* value, DataWriter& writer) {
    const P& pair = *static_cast<const P*>(value);
    return detail::WritePair(writer, {&valueType<A>, &pair.first}, {&valueType<B>, &pair.second});
  }
};

}  // namespace zarn
