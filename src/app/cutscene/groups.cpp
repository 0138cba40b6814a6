/*
 * Saves and restores the actor of a group, and follows the sections of a cutscene. An ActorGroup
 * takes its snapshot on entry and uses it up when play goes back over the start; frames that are
 * only sampled anew touch neither. The searches by time return the first match in list order, so
 * sections must be sorted by _time.
 */
#include "app/cutscene/groups.h"

namespace zarn::Vantor {

std::string ActorGroup::name() const { return _name.empty() && _actor ? _actor->name() : _name; }

void ActorGroup::Enter() {
  if (!restoresActor || !_actor || root()->isReSampleFrame()) return;
  snapshot.emplace();
  snapshot->Store(_actor, true);
}

void ActorGroup::Reverse() {
  if (!snapshot || root()->isReSampleFrame()) return;
  snapshot->Restore();
  snapshot.reset();
}

bool Section::TryUpdateLoop() {
  // Without a limit the count stays as it is, and only BreakLoop ends the repetition. With
  // _loopCount 2 the answer is true twice, then false.
  if (_loopCount <= 0) return currentLoopIteration != INT32_MAX;
  if (currentLoopIteration >= _loopCount) return false;
  ++currentLoopIteration;
  return true;
}

Ref<Section> DirectorGroup::GetSectionByName(const std::string& name) const {
  for (const Ref<Section>& section : sections)
    if (section->_name == name) return section;
  return nullptr;
}

Ref<Section> DirectorGroup::GetSectionByUID(const std::string& UID) const {
  for (const Ref<Section>& section : sections)
    if (section->_UID == UID) return section;
  return nullptr;
}

Ref<Section> DirectorGroup::GetSectionBefore(float time) const {
  for (size_t i = sections.size(); i-- > 0;)
    if (sections[i]->_time < time) return sections[i];
  return nullptr;
}

Ref<Section> DirectorGroup::GetSectionAfter(float time) const {
  for (const Ref<Section>& section : sections)
    if (section->_time > time) return section;
  return nullptr;
}

void DirectorGroup::RootUpdated(float time, float previousTime) {
  if (root()->isReSampleFrame() || !OnSectionReached) return;
  // At speed 2 a step above 0.2 is a jump, and sections skipped by it are not reported.
  const bool isJump = time - previousTime > 0.1f * root()->playbackSpeed();
  // Goes through a copy, so that a listener may change the list.
  for (const Ref<Section>& section : List<Ref<Section>>(sections)) {
    const float start = section->_time;
    if (!isJump && previousTime < start && start <= time) OnSectionReached.Raise(section);
    if (start >= previousTime || start >= time) continue;
    // This start was already behind, so the section before it has been left and may loop afresh
    // next time.
    if (const Ref<Section> before = GetSectionBefore(start)) before->ResetLoops();
  }
}

}  // namespace zarn::Vantor
