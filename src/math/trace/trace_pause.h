#pragma once

#include <utility>

#include "math/trace/fsp_debuger.h"

namespace zarn {

// While one lives, no call is traced: what only this client asks of its battle is no difference to the others.
class HIDDEN TracePause {
 public:
  TracePause() = default;
  ~TracePause() { FSPDebuger::EnableLogTrackInternal = wasOn; }
  TracePause(const TracePause&) = delete;
  TracePause& operator=(const TracePause&) = delete;

 private:
  const bool wasOn = std::exchange(FSPDebuger::EnableLogTrackInternal, false);
};

}  // namespace zarn
