#pragma once

#include "math/support/pvp_define.h"

namespace zarn {

// While one lives, the battle keeps no record of what is asked of it: displays ask as often as they like.
class TracePause {
 public:
  TracePause() {
    if (count++ == 0) PvpDefine::CloseLogTrack();
  }
  ~TracePause() {
    if (--count == 0) PvpDefine::OpenLogTrack();
  }
  TracePause(const TracePause&) = delete;
  TracePause& operator=(const TracePause&) = delete;

 private:
  static inline int count = 0;
};

}  // namespace zarn
