#pragma once

#include "engine/core/pointers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// What `Clone` of authored records begins with: their parts are still shared. Scripts of a battle may call it.
template <class T> Ref<T> CopyItem(const T& item) {
  FSP_TRACK(2580);
  return MakeRef<T>(item);
}

}  // namespace zarn
