/*
 * Defines three methods of Oddities; Give and Keep need Later to be complete here, since
 * oddities.h only declares it.
 */
#include "engine/core/types/oddities.h"

#include "engine/core/types/later.h"

namespace zarn::Moxa::Odd {

Later Oddities::Give(Later later) { return {later.value + 1}; }

const Later& Oddities::Keep(const Later& later, const std::vector<Later>& more) const {
  return more.empty() ? later : more[0];
}

int Oddities::Sum(std::span<const Any> numbers) const {
  int sum = 0;
  for (const Any& number : numbers) sum += number.ToInt();
  return sum;
}

}  // namespace zarn::Moxa::Odd
