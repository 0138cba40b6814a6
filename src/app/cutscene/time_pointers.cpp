/*
 * Turns a tree of timeline parts into start and end moments and moves the play head across them.
 * Pass first fires the moments that were crossed, by time when going forward and in reverse when
 * going back, and then updates the parts under way. The triggered flag of a moment keeps it from
 * firing twice in the same direction.
 */
#include "app/cutscene/time_pointers.h"

#include <algorithm>

#include "engine/core/error.h"
#include "engine/core/log.h"

namespace zarn::Vantor {

void StartTimePointer::TriggerForward(float currentTime, float) {
  if (triggered || target->startTime() > currentTime) return;
  // Set before the calls, so a part that throws in Enter is not entered again on the next step.
  triggered = true;
  target->Enter();
  target->Update(target->ToLocalTime(currentTime), 0);
}

void StartTimePointer::TriggerBackward(float currentTime, float previousTime) {
  // At time 0 or below, even a part that starts at 0 is reversed.
  if (!triggered || (currentTime > 0 && target->startTime() <= currentTime)) return;
  triggered = false;
  target->Update(0, target->ToLocalTime(previousTime));
  target->Reverse();
}

void StartTimePointer::Update(float currentTime, float previousTime) {
  if (currentTime <= 0) return;
  const float start = target->startTime();
  if (start <= currentTime && currentTime < target->endTime() && currentTime < target->root()->length()) {
    // When the part was moved, the previous time moves with it: a start shifted from 2 to 3 and a
    // previous time of 4 give 4 + 3 - 2 = 5, still 2 after the start.
    target->Update(target->ToLocalTime(currentTime), target->ToLocalTime(previousTime + start - lastTargetStartTime));
    lastTargetStartTime = start;
  }
  target->RootUpdated(currentTime, previousTime);
}

void EndTimePointer::TriggerForward(float currentTime, float previousTime) {
  if (triggered || target->endTime() > currentTime) return;
  triggered = true;
  // A large step can jump past the end, so the part is brought to its full length before Exit.
  target->Update(target->endTime() - target->startTime(), target->ToLocalTime(previousTime));
  target->Exit();
}

void EndTimePointer::TriggerBackward(float currentTime, float) {
  if (!triggered || target->endTime() <= currentTime) return;
  triggered = false;
  target->ReverseEnter();
  target->Update(target->ToLocalTime(currentTime), target->endTime() - target->startTime());
}

TimePointers::TimePointers(const List<Ref<IDirectable>>& groups) {
  for (size_t i = groups.size(); i-- > 0;) Add(groups[i]);
  // Stable, so at equal times the order from Add holds: a parent starts before its children and
  // ends after them.
  std::ranges::stable_sort(inOrder, {}, &IDirectableTimePointer::time);
}

void TimePointers::Add(const Ref<IDirectable>& directable) {
  // A part that is inactive or fails to initialize is left out together with everything below it.
  if (!directable || !directable->isActive() || !directable->Initialize()) return;
  inOrder.push_back(std::make_unique<StartTimePointer>(directable));
  const List<Ref<IDirectable>> children = directable->children();
  for (size_t i = children.size(); i-- > 0;) Add(children[i]);
  // A separate pointer that only gets Update calls, so the start time it remembers is the one that
  // counts there.
  forUpdates.push_back(std::make_unique<StartTimePointer>(directable));
  inOrder.push_back(std::make_unique<EndTimePointer>(directable));
}

void TimePointers::Pass(float currentTime, float previousTime) const {
  const auto tell = [&](const auto& pointer, auto call) {
    const Ptr<IDirector> director = pointer->target->root();
    if (!director) return;  // it was destroyed by one of its own parts
    // An error in one part is logged and the remaining parts still get their call.
    try {
      ((*pointer).*call)(currentTime, previousTime);
    } catch (...) {
      Log(LogLevel::Error, "Cutscene", DescribeCurrentError());
    }
  };
  if (currentTime > previousTime) {
    for (const auto& pointer : inOrder) tell(pointer, &IDirectableTimePointer::TriggerForward);
  } else if (currentTime < previousTime) {
    for (size_t i = inOrder.size(); i-- > 0;) tell(inOrder[i], &IDirectableTimePointer::TriggerBackward);
  }
  for (const auto& pointer : forUpdates) tell(pointer, &IDirectableTimePointer::Update);
}

}  // namespace zarn::Vantor
