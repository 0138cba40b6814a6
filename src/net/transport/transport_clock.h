#pragma once

#include <cstdint>

namespace zarn::NetModule {

// Whole milliseconds on the transport's monotonic clock, from any thread.
int64_t NowMillis();

}  // namespace zarn::NetModule
