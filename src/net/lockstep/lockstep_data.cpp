/*
 * Holds a room's frames by number, with one counter for the next to hand out and one for the
 * highest that the server has named. Frames enter through `CheckAddFrame` and leave through
 * `PopFrame` or the two forward calls, which also move the first counter.
 */
#include "net/lockstep/lockstep_data.h"

#include "LsApi.pb.h"
#include "net/transport/log_helper.h"

namespace zarn::LockstepModule {

void LockstepData::Reset() {
  connectTryFlag = 0;
  _nowExecSeq = _nowServerSeq = 0;
  maxFrameSeq = anyFrameSeq;
  _frameDic.clear();
}

FramePtr LockstepData::PeekFrame(uint32_t frameSeq) const {
  const auto found = _frameDic.find(frameSeq);
  return found == _frameDic.end() ? nullptr : found->second;
}

void LockstepData::SetMaxServerFrame(uint32_t frameSeq) {
  if (frameSeq <= maxFrameSeq) _nowServerSeq = std::max(_nowServerSeq, frameSeq);
}

void LockstepData::CheckAddFrame(FramePtr frame) {
  const uint32_t frameSeq = frame->frame_seq();
  if (frameSeq > maxFrameSeq) return NetModule::Log::LogHelper::WarnF("frame {0} can't be in this room", frameSeq);
  SetMaxServerFrame(frameSeq);
  // A frame below the counter was handed out or skipped already; stored again, it would just lie
  // there.
  if (frameSeq >= _nowExecSeq) _frameDic.try_emplace(frameSeq, std::move(frame));
}

FramePtr LockstepData::PopFrame() {
  FramePtr frame = PeekFrame(_nowExecSeq);
  if (frame) _frameDic.erase(_nowExecSeq++);
  return frame;
}

void LockstepData::ForwardFrame(uint32_t endFrame) {
  while (_nowExecSeq <= endFrame && _frameDic.erase(_nowExecSeq) > 0) ++_nowExecSeq;
}

void LockstepData::ForceForwardFrame(uint32_t frameSeq) {
  _nowExecSeq = frameSeq;
  std::erase_if(_frameDic, [=](const auto& frame) { return frame.first < frameSeq; });
}

}  // namespace zarn::LockstepModule
