/*
 * Implements the sample methods that the binding tests call for out arguments, records, type
 * arguments and bytes.
 */
#include "engine/script/samples.h"

#include <numeric>

#include "engine/core/type.h"

namespace zarn::Moxa::Samples {

bool Hero::TryGet(const std::string& key, int& value, int64_t& large) const {
  value = static_cast<int>(key.size());
  large = int64_t{1} << 60;
  return !key.empty();
}

bool Hero::FindPlace(Point& place) const {
  place.x += 3;
  return true;
}

// Compares the exact type, so a class derived from Item yields false.
bool Hero::IsItem(const Type* type) const { return type == &TypeOf<Item>(); }

double Hero::Sum(Bytes bytes) const { return std::accumulate(bytes.begin(), bytes.end(), 0.0); }

}  // namespace zarn::Moxa::Samples
