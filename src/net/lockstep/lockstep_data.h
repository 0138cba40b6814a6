#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <memory>
#include <unordered_map>

#include "engine/core/marks.h"
#include "net/lockstep/ls_login_param.h"

namespace orvane::orvservice::fight {
class FrameInfo;
}

namespace zarn::LockstepModule {

using FramePtr = std::shared_ptr<const ::orvane::orvservice::fight::FrameInfo>;

// The frames of a room by their number, and which of them comes next. Nobody keeps those that were handed out: peers decide
// how large they are.
class LockstepData {
 public:
  Define::LsLoginParam LoginParam;  // of the last login; reconnecting uses it again
  int32_t connectTryFlag = 0;       // transports tried since a connection stood
  // No frame of this room can have a higher number. What claims one would never be caught up with.
  HIDDEN uint32_t maxFrameSeq = anyFrameSeq;

  void Reset();
  bool HasFrame(uint32_t frameSeq) const { return _frameDic.contains(frameSeq); }
  HIDDEN FramePtr PeekFrame(uint32_t frameSeq) const;
  uint32_t NowExecFrame() const { return _nowExecSeq; }
  uint32_t NowServerFrameSeq() const { return _nowServerSeq; }
  // The next that the server sends. It has told the number of one that hasn't come to whoever has just joined.
  uint32_t ComingFrame() const {
    return _nowServerSeq < _nowExecSeq || HasFrame(_nowServerSeq) ? _nowServerSeq + 1 : _nowServerSeq;
  }
  uint32_t CountMissed() const { return ComingFrame() - std::min(ComingFrame(), _nowExecSeq); }  // not handed out yet

  void SetMaxServerFrame(uint32_t frameSeq);
  HIDDEN void CheckAddFrame(FramePtr frame);  // the first copy stays
  HIDDEN FramePtr PopFrame();                 // null while the next one is missing
  void ForwardFrame(uint32_t endFrame);       // never jumps over a missing one
  void ForceForwardFrame(uint32_t frameSeq);

 private:
  static constexpr uint32_t anyFrameSeq = std::numeric_limits<int32_t>::max();

  std::unordered_map<uint32_t, FramePtr> _frameDic;
  uint32_t _nowExecSeq = 0, _nowServerSeq = 0;
};

}  // namespace zarn::LockstepModule
