/*
 * Applies a clip's settings and actions to a group of cutscenes. Entering in either direction goes
 * through Begin, which copies the settings and then runs the enter action; leaving runs the exit
 * action through Do. Without a group nothing happens.
 */
#include "app/cinema/play_group_clip.h"

#include "engine/core/format.h"

namespace zarn::CustomTimeline {

std::string PlayGroupControlClip::info() const {
  return Format("Control Play Group\n'{0}'", playGroup ? playGroup->name() : "None");
}

void PlayGroupControlClip::Begin(bool rebuild) {
  if (!playGroup) return;
  // The settings are written before the action, so that a group started by it already has them,
  // and also when the action isn't Play.
  playGroup->SectionName = sectionName;
  playGroup->PositiveOrder = positiveOrder;
  playGroup->PickMode = pickMode;
  playGroup->OrderMode = orderMode;
  playGroup->PlayMode = playMode;
  playGroup->IntervalTime = intervalTime;
  playGroup->IntervalTimeChange = intervalTimeChange;
  playGroup->MinIntervalTime = minIntervalTime;
  Do(actionOnEnter, rebuild);
}

void PlayGroupControlClip::OnExit() { Do(actionOnExit, false); }

void PlayGroupControlClip::OnReverse() {
  // Going back out over the start only repeats a Stop; an exit action of Play or End is left out.
  if (actionOnExit == PlayGroupAction::Stop) Do(actionOnExit, false);
}

void PlayGroupControlClip::Do(PlayGroupAction action, bool rebuild) const {
  if (!playGroup) return;
  switch (action) {
    case PlayGroupAction::None: break;
    case PlayGroupAction::Play: playGroup->PrepareAndPlay(rebuild); break;
    case PlayGroupAction::Stop: playGroup->Stop(); break;
    case PlayGroupAction::End: playGroup->Complete(); break;
  }
}

}  // namespace zarn::CustomTimeline
