/*
 * Builds one paused tween sequence for each configured group and steers the sequences by group id.
 * Init builds them once, from Awake or from an earlier Restart or Play; the public calls go
 * through Do, which picks sequences from m_sequenceMap and hands each to DoOne. SetSequence
 * changes a group's delays and rebuilds its sequence, so a reference to the old one must not be
 * kept.
 */
#include "app/ui/widgets/tween_group.h"

#include <algorithm>

namespace zarn::Moxa::UI {

void TweenGroup::Awake() {
  Init();
  if (!m_playOnStart.empty()) PlayContinue(m_playOnStart);
}

void TweenGroup::OnEnable() {
  // Restarts on each enabling, whereas m_playOnStart is played once, from Awake.
  if (!m_playOnActive.empty()) Play(m_playOnActive);
}

void TweenGroup::OnDestroy() {
  for (const auto& [id, sequence] : m_sequenceMap) {
    if (sequence) sequence->Kill();
  }
  m_sequenceMap.clear();
}

void TweenGroup::Init() {
  if (std::exchange(m_isInited, true)) return;
  // Each config is passed as a copy, which stays valid even if m_groups changes during the build.
  for (size_t i = 0; i < m_groups.size(); ++i) InitSequence(TweenConfig(m_groups[i]));
}

void TweenGroup::InitSequence(const TweenConfig& config) {
  // The old sequence is ended before its entry is replaced, or it could play on beside the new
  // one.
  if (const auto before = m_sequenceMap.find(config.id); before != m_sequenceMap.end() && before->second)
    before->second->Kill();
  const Ref<TweenSequence> sequence = Tweens::Sequence();
  sequence->SetTarget(this);
  sequence->onComplete = config.onFinished;
  const std::vector<Ptr<TweenAnimation>> members = GetComponentsInChildren<TweenAnimation>(true);
  for (size_t i = 0; i < members.size(); ++i) {
    if (members[i]->id != config.id) continue;
    // A tween belongs to one sequence only, so each gets its own.
    const Ref<Tween> tween = members[i]->CreateTween();
    if (tween->loops < 0) tween->loops = INT32_MAX;
    // i counts all the animations below, those of other groups too: with ids a, b, a and a
    // childDelay of 0.1, group a starts its tweens at 0 and 0.2.
    sequence->Insert(config.childDelay * static_cast<float>(i), tween);
  }
  // Comes after the inserts, to push them all back: a startDelay of 0.5 turns 0 and 0.2 into 0.5
  // and 0.7.
  sequence->PrependInterval(config.startDelay);
  // Kept after its end, so that it can be restarted.
  sequence->isKept = true;
  sequence->ignoresTimeScale = true;
  sequence->Pause();
  m_sequenceMap[config.id] = sequence;
}

void TweenGroup::DoOne(TweenSequence& sequence, Operation operation) {
  switch (operation) {
    case Operation::Restart: return sequence.Restart();
    case Operation::Rewind: return sequence.Rewind();
    case Operation::TogglePause: return sequence.TogglePause();
    case Operation::Complete: return sequence.Complete();
    case Operation::Pause: return sequence.Pause();
    case Operation::Play: return sequence.Play();
  }
}

void TweenGroup::Do(const List<std::string>& ids, Operation operation) {
  // The other operations build nothing and act only on sequences that are there already.
  if (operation == Operation::Restart || operation == Operation::Play) Init();
  std::vector<Ref<TweenSequence>> chosen;  // a listener may change the groups
  for (const auto& [id, sequence] : m_sequenceMap) {
    if (sequence && (ids.empty() || ids.Contains(id))) chosen.push_back(sequence);
  }
  for (const Ref<TweenSequence>& sequence : chosen) {
    if (sequence) DoOne(*sequence, operation);
  }
}

void TweenGroup::SetSequence(const std::string& id, float startDelay, float childDelay) {
  auto group = std::find_if(m_groups.begin(), m_groups.end(), [&](const TweenConfig& config) { return config.id == id; });
  if (group == m_groups.end()) {
    m_groups.push_back({id, startDelay, childDelay, nullptr});
    return InitSequence(TweenConfig(m_groups.back()));
  }
  // With equal delays the sequence stays as it is, and animations added below since then are not
  // picked up.
  if (group->startDelay == startDelay && group->childDelay == childDelay) return;
  group->startDelay = startDelay;
  group->childDelay = childDelay;
  InitSequence(TweenConfig(*group));
}

void TweenGroup::PlayNew(const std::string& id, float startDelay, float childDelay) {
  SetSequence(id, startDelay, childDelay);
  Play({id});
}

float TweenGroup::GetGroupDelay(const std::string& id) const {
  for (const TweenConfig& group : m_groups) {
    if (group.id == id) return group.startDelay;
  }
  return -1;
}

// Reaches only the sequence that exists now: a rebuild takes onFinished from the config again, so
// set the action after SetSequence.
void TweenGroup::SetOnCompleteAction(const std::string& id, Delegate<void()> onComplete) {
  const auto found = m_sequenceMap.find(id);
  if (found != m_sequenceMap.end() && found->second) found->second->onComplete = std::move(onComplete);
}

}  // namespace zarn::Moxa::UI
