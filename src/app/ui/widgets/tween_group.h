#pragma once

#include <string>

#include "engine/anim/tween/tween_animation.h"
#include "engine/core/ordered_map.h"

namespace zarn::Moxa::UI {

// Plays the tweens below it by the names of their groups, one after the other. An empty list of names means all groups.
class TweenGroup : public Component {
 public:
  enum class Operation : int32_t { Restart = 0, Rewind = 1, TogglePause = 2, Complete = 3, Pause = 4, Play = 5 };
  struct TweenConfig {
    std::string id;        // that of its tweens
    float startDelay = 0;  // seconds
    float childDelay = 0;  // more for each tween that stands before
    UNSAVED Delegate<void()> onFinished;
  };

  List<std::string> m_playOnStart, m_playOnActive;
  List<TweenConfig> m_groups;

  void Play(const List<std::string>& ids) { Do(ids, Operation::Restart); }
  void PlayContinue(const List<std::string>& ids) { Do(ids, Operation::Play); }
  void TogglePause(const List<std::string>& ids) { Do(ids, Operation::TogglePause); }
  void Pause(const List<std::string>& ids) { Do(ids, Operation::Pause); }
  void Complete(const List<std::string>& ids) { Do(ids, Operation::Complete); }
  void Rewind(const List<std::string>& ids) { Do(ids, Operation::Rewind); }
  void SetSequence(const std::string& id, float startDelay, float childDelay);
  void PlayNew(const std::string& id, float startDelay, float childDelay);
  float GetGroupDelay(const std::string& id) const;  // -1 when there is no such group
  void SetOnCompleteAction(const std::string& id, Delegate<void()> onComplete);

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  void OnDestroy() override;  // ends all of them without completing them

 private:
  void Init();
  void InitSequence(const TweenConfig& config);
  void Do(const List<std::string>& ids, Operation operation);
  static void DoOne(TweenSequence& sequence, Operation operation);

  OrderedMap<std::string, Ref<TweenSequence>> m_sequenceMap;
  bool m_isInited = false;
};

}  // namespace zarn::Moxa::UI
