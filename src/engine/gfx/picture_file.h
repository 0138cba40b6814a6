#pragma once

#include <cstdint>
#include <string_view>

namespace zarn {

// What a picture would need once it is decoded: a small file can claim to be huge. 0 when it is none.
int64_t CountPixels(std::string_view file);

}  // namespace zarn
