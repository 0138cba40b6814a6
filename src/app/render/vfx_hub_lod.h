#pragma once

#include <cstdint>

namespace zarn {

// How much of an effect is shown.
enum class VFXHubLOD : int32_t { L0 = 0, L1 = 1, L2 = 2, L3 = 3, Max = 999 };

}  // namespace zarn
