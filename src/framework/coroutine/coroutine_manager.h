#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/marks.h"
#include "framework/coroutine/priority_queue.h"

// Routines on a clock that their owner moves on, which therefore can be slower than the game's or stand still.
namespace zarn::Moxa::Modules::Coroutine {

enum class YieldType : int32_t { Time = 0, Frame = 1 };

// What a routine yields to be resumed later than in the next tick. While it waits, the manager keeps the
// moment of its resumption in here.
class YieldInstruction : public Object {
 public:
  const Coroutine::YieldType YieldType;
  virtual int32_t CompareTo(const YieldInstruction& other) const = 0;  // InvalidCastError for another kind

 protected:
  explicit YieldInstruction(Coroutine::YieldType type) : YieldType(type) {}
};

class WaitForSeconds : public YieldInstruction {
 public:
  explicit WaitForSeconds(float time)
      : YieldInstruction(YieldType::Time), Time(time < 0 ? std::numeric_limits<float>::denorm_min() : time) {}
  float Time;
  int32_t CompareTo(const YieldInstruction& other) const override;
};

class WaitForFrame : public YieldInstruction {
 public:
  explicit WaitForFrame(int32_t frame) : YieldInstruction(YieldType::Frame), Frame(frame < 0 ? 0 : frame) {}
  int32_t Frame;
  int32_t CompareTo(const YieldInstruction& other) const override;
};

// The code of a routine, step by step.
class StepSequence : public Object {
 public:
  virtual bool MoveNext() = 0;      // runs up to the next yield; false at the end
  virtual Any Current() const = 0;  // what was yielded last
};

class Coroutine : public Object {
 public:
  HIDDEN explicit Coroutine(Ref<StepSequence> steps) : _enumerator(std::move(steps)) {}

  bool IsDone = false;

  bool MoveNext();
  void Stop();
  Ref<YieldInstruction> GetYieldResult() const;  // null for anything else

 private:
  friend class CoroutineManager;

  Ref<StepSequence> _enumerator;
  Ref<YieldInstruction> waitsFor;  // its place in a queue, which it keeps when it is stopped
};

class CoroutineManager : public Object {
 public:
  CoroutineManager();

  float CurTime = 0;  // in seconds
  int32_t CurFrame = 0;

  HIDDEN Ref<Coroutine> StartCoroutine(Ref<StepSequence> steps);  // its first step runs inside the call
  // Whether it was waiting; one that runs right now ends too.
  bool StopCoroutine(Ref<Coroutine> routine);
  // Errors of routines come out of here; the others have their turn in the next tick.
  void Tick(float deltaTime);

 private:
  using Routine = Ref<Coroutine>;
  template <class T> static Ref<T> WaitOf(const Routine& routine);
  template <class T> static float Compare(const Routine& a, const Routine& b);
  void Next(const Routine& routine);

  PriorityQueue<Routine> _timeQueue, _frameQueue;
  std::vector<Routine> _nullQueue;  // for the next tick
  std::vector<Routine> _tempNullQueue;
};

}  // namespace zarn::Moxa::Modules::Coroutine
