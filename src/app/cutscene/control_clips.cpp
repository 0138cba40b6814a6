/*
 * Drives another cutscene from within a clip, either by sampling its timeline directly or by
 * starting a play group. ControlCutscene finds its target and inner range in init, which OnEnter
 * and the authoring methods call first; Show does nothing until there is a target. The match
 * methods fit the clip's length to whole rounds of that range.
 */
#include "app/cutscene/control_clips.h"

#include <algorithm>
#include <cmath>

namespace zarn::Vantor::ActionClips {

std::string ControlClip::info() const {
  return std::string("           ") + (isValid() ? "Play" : "<color=#FF0000FF>Error!</color>");
}

void ControlCutscene::init() {
  if (!actor()) return;
  m_target = actor()->GetOrAddComponent<Cutscene>();
  if (UseSection) InnerTimeRange = m_target->GetSectionStartEnd(Section);
  // A section or an author's range may reach beyond the other cutscene, so its end is cut to the
  // length there.
  InnerTimeRange.y = std::min(InnerTimeRange.y, m_target->length());
}

void ControlCutscene::Show(float time) const {
  if (m_target) m_target->Sample(time);
}

void ControlCutscene::OnEnter() {
  init();
  Show(InnerTimeRange.x);
}

void ControlCutscene::OnUpdate(float time, float) {
  if (!m_target) return;
  const auto [start, end] = InnerTimeRange;
  const float range = end - start, moved = m_target->playbackSpeed() * time;
  // Repeats the range: from 2 to 5 at speed 1, time 7 is two rounds of 3 and 1 more, which shows
  // 3. The clamp catches rounding at the edges, and an empty range holds its start.
  Show(range > 0 ? std::clamp(start + moved - range * std::floor(moved / range), start, end) : start);
}

float ControlCutscene::Round() const {
  const float speed = m_target ? m_target->playbackSpeed() : 0;
  return speed > 0 ? (InnerTimeRange.y - InnerTimeRange.x) / speed : 0;
}

void ControlCutscene::whole() {
  init();
  // Set after init, which may have put a section's range here.
  if (m_target) InnerTimeRange = {0, m_target->length()};
}

void ControlCutscene::matchOne() {
  init();
  if (Round() > 0) SetLength(Round());
}

void ControlCutscene::matchPre() {
  init();
  const float round = Round();
  if (round <= 0) return;
  // Looks for the next shorter fit: with a round of 3, a length of 7 becomes 6, and 6 becomes 3.
  // One round is the least.
  const float rounds = std::trunc(length() / round), fitting = (rounds * round < length() ? rounds : rounds - 1) * round;
  SetLength(fitting > 0 ? fitting : round);
}

void ControlCutscene::matchNext() {
  init();
  const float round = Round();
  if (round <= 0) return;
  const float rounds = std::trunc(length() / round);
  // Goes the other way: with a round of 3, both 6 and 7 become 9.
  SetLength((rounds * round > length() ? rounds : rounds + 1) * round);
}

void ControlCutsenceGroup::OnEnter() {
  if (!actor()) return;
  m_target = actor()->GetOrAddComponent<CutScenePlayGroup>();
  // The section has to be named before the play begins.
  m_target->SectionName = sectionName;
  m_target->PrepareAndPlay(true);
}

}  // namespace zarn::Vantor::ActionClips
