/*
 * Runs routines on a clock that Tick moves on. Next takes a routine one step further and, unless
 * it has ended, puts it by what it yielded into the time heap, the frame heap or the list for the
 * next tick. Tick hands due routines back to Next. The yielded object itself holds the moment of
 * resumption, which orders the heaps.
 */
#include "framework/coroutine/coroutine_manager.h"

#include <algorithm>
#include <utility>

namespace zarn::Moxa::Modules::Coroutine {

namespace {

template <class T> const T& Same(const YieldInstruction& other) {
  const auto* same = dynamic_cast<const T*>(&other);
  if (same == nullptr) throw InvalidCastError("Waits of different kinds can't be compared.");
  return *same;
}

template <class T> bool RemoveFirst(std::vector<T>& list, const T& item) {
  const auto found = std::find(list.begin(), list.end(), item);
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

}  // namespace

int32_t WaitForSeconds::CompareTo(const YieldInstruction& other) const {
  const float difference = Time - Same<WaitForSeconds>(other).Time;
  // Only the sign is kept, since a difference of 0.4 would be 0 as an integer.
  return difference > 0 ? 1 : difference < 0 ? -1 : 0;
}
int32_t WaitForFrame::CompareTo(const YieldInstruction& other) const { return Frame - Same<WaitForFrame>(other).Frame; }

bool Coroutine::MoveNext() {
  const Ref<StepSequence> steps = _enumerator;  // a step may stop its own routine
  if (steps && steps->MoveNext() && !IsDone) return true;
  Stop();
  return false;
}

void Coroutine::Stop() {
  _enumerator = nullptr;
  IsDone = true;
}

Ref<YieldInstruction> Coroutine::GetYieldResult() const {
  const Any yielded = _enumerator ? _enumerator->Current() : Any();
  return yielded.GetKind() == Any::Kind::Object ? Ref<YieldInstruction>(Cast<YieldInstruction>(yielded.ToObject()))
                                                : nullptr;
}

template <class T> Ref<T> CoroutineManager::WaitOf(const Routine& routine) { return Ref<T>(Cast<T>(routine->waitsFor)); }

template <class T> float CoroutineManager::Compare(const Routine& a, const Routine& b) {
  return static_cast<float>(WaitOf<T>(a)->CompareTo(*WaitOf<T>(b)));
}

CoroutineManager::CoroutineManager() : _timeQueue(&Compare<WaitForSeconds>), _frameQueue(&Compare<WaitForFrame>) {}

Ref<Coroutine> CoroutineManager::StartCoroutine(Ref<StepSequence> steps) {
  const Routine routine = MakeRef<Coroutine>(std::move(steps));
  Next(routine);
  return routine;
}

void CoroutineManager::Next(const Routine& routine) {
  if (!routine->MoveNext()) return;
  routine->waitsFor = routine->GetYieldResult();
  if (const auto time = WaitOf<WaitForSeconds>(routine)) {
    // Turns the span into a moment: 2 seconds yielded at 10 become 12. This changes the yielded
    // object, so it must not be yielded again: at 12 it would become 24.
    time->Time += CurTime;
    _timeQueue.Push(routine);
  } else if (const auto frame = WaitOf<WaitForFrame>(routine)) {
    frame->Frame += CurFrame;
    _frameQueue.Push(routine);
  } else {
    _nullQueue.push_back(routine);
  }
}

bool CoroutineManager::StopCoroutine(Ref<Coroutine> routine) {
  if (routine->IsDone) return false;
  // A routine that Tick has just popped from a heap isn't found there, which gives false, but Stop
  // still ends it.
  const bool wasWaiting = WaitOf<WaitForFrame>(routine)     ? _frameQueue.Remove(routine)
                          : WaitOf<WaitForSeconds>(routine) ? _timeQueue.Remove(routine)
                                                            : RemoveFirst(_nullQueue, routine);
  routine->Stop();
  return wasWaiting;
}

void CoroutineManager::Tick(float deltaTime) {
  // The clock moves first, and both loops below look at the front again after each step: a
  // WaitForFrame(0) yielded inside them in frame 5 is due in frame 5 and resumes in the same tick.
  ++CurFrame;
  CurTime += deltaTime;
  while (!_timeQueue.Empty() && WaitOf<WaitForSeconds>(_timeQueue.Peek())->Time <= CurTime) Next(_timeQueue.Pop());
  while (!_frameQueue.Empty() && WaitOf<WaitForFrame>(_frameQueue.Peek())->Frame <= CurFrame) Next(_frameQueue.Pop());
  std::vector<Routine> due = std::exchange(_tempNullQueue, {});  // a routine may cause the next tick inside this one
  // A copy, so that routines queued during this pass wait for the next tick. One that is stopped
  // meanwhile is still in it, hence the check of IsDone.
  due = _nullQueue;
  for (const Routine& routine : due) {
    if (routine->IsDone) continue;
    Next(routine);
    // Removes the old entry, which lies before the one Next may have appended: [A, B] becomes [A,
    // B, A] and then [B, A].
    RemoveFirst(_nullQueue, routine);
  }
  _tempNullQueue = std::move(due);  // for its storage
}

}  // namespace zarn::Moxa::Modules::Coroutine
