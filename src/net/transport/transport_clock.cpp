/*
 * Counts from the first call, whose moment is set once even when threads race for it.
 */
#include "net/transport/transport_clock.h"

#include <chrono>

namespace zarn::NetModule {

int64_t NowMillis() {
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace zarn::NetModule
