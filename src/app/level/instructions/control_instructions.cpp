// Triggers, lists, input and the clock.
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/level_script/bll_trigger.h"
#include "app/battle/map/map_element.h"
#include "app/battle/player/player_obj.h"
#include "app/input/game_input_manager.h"
#include "app/level/instructions/level_instructions.h"
#include "app/level/instructions/line_tools.h"
#include "engine/core/format.h"
#include "host/script/js_manager.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// DoStart clears the sum and reads the limit once, then DoUpdate adds up the time that passes.
// Without the clearing, a second start of the same object would count on from the old sum and end
// too early.
class BLLInstruction_Wait : public BLLInstruction_Implement {
 public:
  BLLInstructionStatus DoStart() override {
    m_timeEllaps = {};
    m_waitSec = m_parent->GetParamFp("Sec");
    return BLLInstructionStatus::Running;
  }
  BLLInstructionStatus DoUpdate(Fp dt) override {
    m_timeEllaps += dt;
    // The test comes after dt is added. With Sec 1 and steps of 0.4 the sums 0.4 and 0.8 keep it
    // running and 1.2 ends it. Even with Sec 0 the wait lasts until the first update.
    return m_timeEllaps >= m_waitSec ? BLLInstructionStatus::Succ : BLLInstructionStatus::Running;
  }

 private:
  Fp m_waitSec, m_timeEllaps;
};

// 2 locks, other positive values unlock.
void ToggleInput(Line line) {
  const auto input = GameInputManager::Instance();
  if (!input) return;
  // Zero and negative values leave a lock as it is, so UI 2 with Actor 0 locks the UI and doesn't
  // touch the actor. Locking and unlocking use the same ScriptRequire flag.
  if (const int32_t ui = line.GetParamInt("UI"); ui > 0) input->SetUIActionLock(LockFlag::ScriptRequire, ui == 2);
  if (const int32_t actor = line.GetParamInt("Actor"); actor > 0)
    input->SetActorActionLock(LockFlag::ScriptRequire, actor == 2);
}

// ---- Triggers. Those of elements go before those of the container.

BLLTriggerStatus StatusIn(Line line) { return static_cast<BLLTriggerStatus>(line.GetParamInt("Status")); }

// An element that is found but carries no BLLTrigger also falls through to the container, which
// looks for the trigger by the same name. NeedRoot is asked just on that way, so an element with
// its own trigger logs no error when there is no container.
void ChangeTrigger(Line line) {
  const Ptr<MapElement> element = line.GetParamElement("Name");
  if (const auto trigger = element ? element->GetComponent<BLLTrigger>() : nullptr) {
    BLLContainer::ChangeStatus(*trigger, StatusIn(line));
  } else if (const Ptr<BLLContainer> root = NeedRoot(line)) {
    root->TriggerChangeStatus(line.GetParamString("Name"), StatusIn(line));
  }
}

// False means that the element is missing or that no triggers were found from it. Unlike
// ChangeTrigger, this doesn't fall back to the container.
bool ChangeTriggersBelow(Line line) {
  const Ptr<MapElement> element = line.GetParamElement("Name");
  if (!element) return false;
  const auto triggers = element->GetComponentsInChildren<BLLTrigger>();
  for (const Ptr<BLLTrigger>& trigger : triggers) {
    if (trigger) BLLContainer::ChangeStatus(*trigger, StatusIn(line));
  }
  return !triggers.empty();
}

// An unknown list gives false. A list without a trigger beside it still counts as stopped.
bool StopList(Line line) {
  const Ptr<BLLContainer> root = NeedRoot(line);
  const auto list = root ? root->FindInstructionCompByName(line.GetParamString("Name")) : nullptr;
  if (!list) return false;
  list->Abort();
  if (const auto trigger = list->GetComponent<BLLTrigger>()) trigger->DisableTrigger();
  return true;
}

bool AddMotion(Line line) {
  const auto presets = MotionDataPresetConfig::Instance();
  const Ptr<AddMotionData> motion = presets ? presets->Find(line.GetParamString("MotionID")) : nullptr;
  if (!motion) return false;
  bool isDone = false;
  for (const Ptr<ActorBase>& actor : line.GetParamPlayers("PlayerID")) {
    // Unlike ||, the |= evaluates its right side even when isDone is already true, so later actors
    // get the motion too. One created motion is enough for success.
    if (actor && actor->MotionMgr) isDone |= static_cast<bool>(actor->MotionMgr->CreateMotion(motion));
  }
  return isDone;
}

bool SetLogicalActive(Line line) {
  const auto elements = line.GetParamElements("Name");
  // The result tells whether the name matched something, not whether a state has changed.
  for (const Ptr<MapElement>& element : elements) element->LogicActiveState = line.GetParamFlag("Active");
  return !elements.empty();
}

void Teleport(Line line) {
  // Strings pass through Quoted so that an apostrophe in a name can't end the literal early. The
  // flag goes in bare, as true or false.
  const auto text = [&](const char* key) { return Quoted(line.GetParamString(key)); };
  BLLScriptManager::Call(
      &line, "BattleTeleport",
      Format("{{scene: {0}, stage: {1}, target: {2}, playerAction: {3}, resetOnGround: {4}}}", text("Scene"), text("Stage"),
             text("Target"), text("PlayerAction"), line.GetParamFlagUnless0("ResetOnGround") ? "true" : "false"));
}

}  // namespace

// Do ties a kind to a function, Add ties it to a class that keeps state between updates. The names
// given to Takes are the same keys that the code reads from the line, so a renamed parameter has
// to change in both places.
void AddControlInstructions(InstructionKinds& kinds) {
  using Kind = BLLInstructionFunc;
  using Is = InstructionKinds::Is;

  kinds.Add<BLLInstruction_Wait>(Kind::Wait).Takes({{"Sec", Is::Number}});
  kinds.Do(Kind::Log, [](Line) {}).TakesAll();
  kinds.Do(Kind::ToggleInput, ToggleInput).Takes({{"UI", Is::Whole}, {"Actor", Is::Whole}});

  kinds
      .Do(Kind::TriggerOpen,
          [](Line line) {
            if (const auto root = NeedRoot(line)) root->EnableTrigger(line.GetParamString("Name"));
          })
      .Takes({{"Name", Is::Trigger}});
  kinds
      .Do(Kind::TriggerClose,
          [](Line line) {
            if (const auto root = NeedRoot(line)) root->DisableTrigger(line.GetParamString("Name"));
          })
      .Takes({{"Name", Is::Trigger}});
  kinds.Do(Kind::TriggerChangeStatus, ChangeTrigger).Takes({{"Name", Is::Trigger}, {"Status", Is::Whole}});
  kinds.Do(Kind::TriggerBatchChangeStatus, ChangeTriggersBelow).Takes({"Name", {"Status", Is::Whole}});
  kinds
      .Do(Kind::TriggerSetRepeat,
          [](Line line) {
            const auto root = NeedRoot(line);
            if (root)
              root->TriggerSetRepeat(line.GetParamString("Name"), line.GetParamFlag("Enable"), line.GetParamFp("Time"));
          })
      .Takes({{"Name", Is::Trigger}, {"Enable", Is::Flag}, {"Time", Is::Number}});
  kinds.Do(Kind::InstructionListStop, StopList).Takes({{"Name", Is::List}});
  // Just 1 passes true to DisableHolder; 0, 2 and other numbers pass false.
  kinds
      .Do(Kind::DisableSelf,
          [](Line line) { line.Parent->DisableHolder(line.GetParamInt("StopRemainingInstructions") == 1); })
      .Takes({{"StopRemainingInstructions", Is::Whole}});

  kinds.Do(Kind::SetMapElementLogicalActive, SetLogicalActive).Takes({"Name", {"Active", Is::Flag}});
  kinds.Do(Kind::AddMotionById, AddMotion).Takes({"PlayerID", "MotionID"});
  kinds
      .Do(Kind::SetStopFightTimeIncrease,
          [](Line line) {
            // Online the flag stays untouched, and without a battle there is nothing to set.
            if (!PvpDefine::IsOnlineMode() && BattleBase::Cur) {
              BattleBase::Cur->StopFightTimeIncrease = line.GetParamFlagUnless0("Stopped");
            }
          })
      .Takes({{"Stopped", Is::Flag}});

  kinds
      .Do(Kind::BroadEvent,
          [](Line line) { JsManager::Broadcast(line.GetParamString("Event"), line.GetParamString("Value")); })
      .Takes({"Event", "Value"});
  kinds.Do(Kind::Teleport, Teleport).Takes({"Scene", "Stage", "Target", "PlayerAction", {"ResetOnGround", Is::Flag}});
  kinds
      .Do(Kind::AvatarCheckPoint,
          [](Line line) {
            BLLScriptManager::Call(&line, "SaveAvatarSpot", "{target: " + Quoted(line.GetParamString("Target")) + "}");
          })
      .Takes({"Target"});
}

}  // namespace zarn
