#pragma once

#include "app/battle/action/conditions.h"

// What copies of items need: their parts are copied as well, those that are missing stay so.
namespace zarn {

template <class T> Ref<T> CopyOf(const Ref<T>& part) { return part ? part->Clone() : Ref<T>(); }

}  // namespace zarn
