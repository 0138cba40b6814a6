#pragma once

#include <functional>

#include "engine/core/data_reader.h"

namespace zarn {

// Sees every object and record that is read from authored data, with the data itself. The packer looks there for mistakes
// that no type can know of.
struct DataWatch {
  static inline std::function<void(DataReader& reader, const Type& type, const Json& data)> onFilled;
};

}  // namespace zarn
