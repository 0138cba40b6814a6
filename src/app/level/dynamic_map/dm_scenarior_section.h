#pragma once

#include <string>

#include "app/level/dynamic_map/package_items.h"
#include "engine/scene/game_object.h"

namespace zarn {

class Animator;
class BLLTrigger;
class TriggerRegion;

enum class DMScenariorSectionState : int32_t { None = 0, Idle = 1, Triggered = 2, Closed = 3 };
enum class ControlTriggerRegionOP : int32_t { Idle = 0, ForceTriggerOnce = 1 };

struct CheckItemStep {
  DMScenariorSectionState DestState = DMScenariorSectionState::None;
  List<CheckItem> Items;
  ConditionCombine Combine = ConditionCombine::AllTrue;
};

// What becomes of a thing in each state.
struct Control_AnimatorState {
  bool Active = false;
  std::string StateName;
};
struct Control_Animator {
  Ptr<zarn::Animator> Animator;
  Control_AnimatorState Idle, Triggered, Closed;
};
struct Control_TriggerRegionState {
  bool Active = false;
  ControlTriggerRegionOP OP = ControlTriggerRegionOP::Idle;
};
struct Control_TriggerRegion {
  Ptr<TriggerRegion> TrRegion;
  Control_TriggerRegionState Idle, Triggered, Closed;
};
struct Control_GameObject {
  Ptr<GameObject> Target;
  bool Active_Idle = false, Active_Triggered = false, Active_Closed = false;
};
struct Control_BLLTriggerState {
  bool Active = false;
  bool ForceReplay = false;
};
struct Control_BLLTrigger {
  Ptr<BLLTrigger> Target;
  Control_BLLTriggerState Idle, Triggered, Closed;
};

// A part of the level whose state depends on what the player has: the first step that holds decides.
class DMScenariorSection : public Component {
 public:
  List<CheckItemStep> CheckItemSteps;
  List<Control_Animator> Animators;
  List<Control_TriggerRegion> TriggerRegions;
  List<Control_GameObject> GameObjets;
  List<Control_BLLTrigger> BLLTriggers;
  UNSAVED std::string DebugOut;  // the state it took last

  void DoUpdate();
  void Refresh();
  void AutoGenerateList() {}

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void changeState_imp(DMScenariorSectionState state);

  bool m_ShouldRefresh = false;
};

// The sections that are there at the moment.
class DMScenariorSectionMgr : public Object {
 public:
  List<Ptr<DMScenariorSection>> ScenariorSectionList;

  void Register(Ptr<DMScenariorSection> section) { ScenariorSectionList.push_back(section); }
  void UnRegister(Ptr<DMScenariorSection> section) { ScenariorSectionList.Remove(section); }
  void RefreshAll() { ForEach(&DMScenariorSection::Refresh); }
  void DoUpdate() { ForEach(&DMScenariorSection::DoUpdate); }

 private:
  void ForEach(void (DMScenariorSection::*step)());  // they may switch each other on and off
};

}  // namespace zarn
