/*
 * Gives scripts a native object to call, whose method adds one to a number.
 */
#pragma once

#include "engine/core/delegate.h"
#include "engine/core/pointers.h"

namespace zarn::Samples {

class Counter : public Object {
 public:
  double Next(double value) { return value + 1; }
  Delegate<double(double)> next;
};

}  // namespace zarn::Samples
