#pragma once

#include <cstdint>
#include <string>

namespace zarn {

struct Type;

// Where a class or enumeration finds its entry in the type table. Works for what is only declared: the
// slot is filled by the source that knows the definition, and stays null for types that are in no table.
template <class T> struct TypeSlot {
  static inline const Type* type = nullptr;
};

// The text of an enumerator, or the number when it has none.
std::string EnumName(const Type& type, int64_t value);

}  // namespace zarn
