#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/core/object.h"

namespace zarn {

// Keeps a cue from starting again within a moment.
class AudioEventLimiter : public Object {
 public:
  struct TimeLimitByName {
    std::string Name;
    float Time = 0;  // of the counter, from which the cue is free
  };

  List<TimeLimitByName> Limits;
  int32_t m_timeEllapsedMs = 0;

  void Update(float dt);
  bool Check(const std::string& cue) const;
  void RecordPlayed(const std::string& cue);
};

}  // namespace zarn
