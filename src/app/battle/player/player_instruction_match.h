#pragma once

#include <string>
#include <vector>

#include "app/battle/values.h"
#include "app/vfx/playing_effect.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/scene/component.h"

namespace zarn {

class ActionInstructionMatchConfigFixedPointWrap;
class PlayerUIInstructionMatch;

// Reads directions as letters and finds the special move that they spell: a left, d right, s down, w up.
class PlayerInstructionMatch : public Object {
 public:
  struct DelayScriptsHandle {
    Fp Delay;
    std::string Function, Params;
  };

  Ptr<PlayerObj> m_owner;
  HIDDEN OrderedMap<int32_t, Ref<ActionInstructionMatchConfigFixedPointWrap>> m_id2Config;
  OrderedMap<std::string, int32_t> m_instruction2Id;  // as written and mirrored
  bool m_instructionReading = false;
  std::string m_inputInstructions;
  int32_t m_matchedId = -1;
  std::string m_failedAction;
  Ptr<PlayerUIInstructionMatch> m_matchUi;
  Fp2 m_cacheDir;
  List<std::string> m_fitInstructions;
  int32_t m_firstFitIndex = 0, m_currentFitIndex = 0;
  List<DelayScriptsHandle> m_delayScriptHandles;
  Ptr<PlayerTriggerNode> m_countDownTrgCached;
  HIDDEN int32_t m_countDownTrgGeneration = 0;  // nodes are used again: another one's cooldown isn't the move's
  Ptr<ActionInstructionMatch> CurInstructionMatch;

  explicit PlayerInstructionMatch(Ptr<PlayerObj> owner) : m_owner(owner) {}
  PROPERTY Ptr<PlayerObj> Owner() const { return m_owner; }
  // True when it has changed the action.
  bool InstructionMatchUpdate(Ptr<GameActionLogic> action, Ptr<ActionInstructionMatch> match, Fp frameTime);
  void InstructionRead(InputCmd cmd, Fp2 dir);
  void Init() {}
  void DoUpdate(Fp) {}
  void Clear();
  void Release();

 private:
  void Listen(bool on);
  bool IsCoolingDown() const;
  void RunDelayedScripts(Fp frameTime);
  void BeginMatching(const ActionInstructionMatch& match);
  void MatchLetters();
  bool KeepFitting(char letter, size_t place);  // true when one is complete
  bool EndMatching();
  bool ChangeAction();  // to the move that was spelt, or to the one for none
  void Perform(ActionInstructionMatchConfigFixedPointWrap& conf);
};

// The letters above the hero. Letter i stands on marker i modulo their number.
class PlayerUIInstructionMatch : public Component {
 public:
  struct VFXNode {
    Ptr<GameObject> Node;
    HIDDEN PlayingEffect effect;
    char VfxDirSuffix = 0;
    EVFXType VFXType = EVFXType::None;

    PROPERTY Ptr<VFXEffectHub> VfxHub() const { return effect; }
  };

  UNSAVED int32_t m_currentIndex = -1, m_lastFailIndex = -1;
  UNSAVED List<VFXNode> m_vfxNodes;
  UNSAVED int32_t m_matchStart = -2, m_matchEnd = -2;
  int32_t InstructionCount = 8;

  HIDDEN void Awake() override;
  void ResetUI();
  void AddInstruciton(char letter, bool success, int32_t successLength);
  void RematchInstcution(int32_t length);
  void DoMatchFail(char letter);
  void SaveSuccessfulMatch(int32_t length);

 private:
  VFXNode& MarkerOf(int32_t index);
  void SetVFXState(int32_t index, EVFXType type, char letter);  // letter 0: the one that it shows
};

}  // namespace zarn
