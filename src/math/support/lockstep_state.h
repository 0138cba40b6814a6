#pragma once

#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"
#include "fixed/fp_math.h"

namespace zarn {

struct InputCommandData;

// The part of the lockstep driver that everything below the online modes looks at. The driver derives from it.
class LockstepState {
 public:
  virtual ~LockstepState() = default;
  virtual void Exit() = 0;  // leaves the fight
  virtual bool IsConnected() const { return false; }  // to a room, rather than playing alone
  HIDDEN virtual void SendInputCommand(const List<InputCommandData>&) {}

  // The one driver of the program. It says so itself.
  static inline Ptr<LockstepState> Current;

  bool m_running = false;
  bool m_isGameOver = false;   // for this client
  bool m_isReplay = false;
  bool m_reconnect = false;    // it catches up with a running fight
  bool m_changeScene = false;  // a stage change is under way
  bool m_changeEnter = false;  // and the new stage has been entered
  uint32_t loadEndFrame = 0;
  uint32_t m_logicFrame = 0;   // steps that the logic has made
  float m_fInterpolation = 1;  // how far the picture is between the last two
  uint64_t m_lastInputTimeMs = 0;
  bool m_shouldUpdateLastInputTime = false;  // it is still to be measured how long that command waited
  bool OpenHashCheck = true;
  Detmath::FixedPoint::Random m_random;  // the battle's generator while online
};

}  // namespace zarn
