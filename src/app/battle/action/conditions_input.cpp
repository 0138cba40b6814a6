/*
 * Checks the two conditions that read an actor's input: the state of one command, and the
 * direction of movement. The command check goes through its cases in a fixed order: zero HP, no
 * command wanted or no input, movement, locks by buffs, and last the key state with its times.
 * Both checks write Passed, and the command check also passes on the direction in which the last
 * press began.
 */
#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/conditions.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/i_input.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

// Stun and LockInputAttack block whichever command is asked about, LockInputCmd just those it
// contains. Without a buff manager nothing is locked. Move is answered before this is called, so
// these locks do not affect it.
bool IsLocked(const ActorBase& actor, InputCmd command) {
  if (!actor.BuffMgr) return false;
  const PlayerBuffAttr& buffs = actor.BuffMgr->BuffAttr;
  return buffs.Stun || buffs.LockInputAttack || buffs.LockInputCmd.Contains(command);
}

}  // namespace

void ActionLogicCondition_Input::ActorCheck(ActionLogicRunner& runner, ActorBase& actor,
                                            ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2501, Ptr<ActorBase>(&actor));
  if (actor.Attr->IsHPZero()) return;
  // With no command wanted the condition passes, even for an actor without input. Otherwise this
  // writes false, which the early returns below rely on.
  result.Passed = InputKey == InputCmd::None;
  if (result.Passed || !actor.Input) return;
  IInput& input = *actor.Input;
  if (InputKey == InputCmd::Move) {
    // The larger component decides, so movement along one axis is enough.
    result.Passed = MathFp::maxabscomponent(input.GetMoveDirSimple()) > Fp::Point003;
    return;
  }
  if (IsLocked(actor, InputKey)) return;

  const Ptr<InputCmdState> state = input.GetCmdStatus(InputKey);
  const bool isPressing = state && state->Pressing;
  // This and sinceRelease dereference state, so each use below must stay behind a test that state
  // is there.
  const auto sincePress = [&] { return input.GetTimeEllaps(state->LastPressTimeStamp); };
  const auto sinceRelease = [&] { return input.GetTimeEllaps(state->LastUnpressTimeStamp); };
  // A command must not slip through between two frames.
  const ActionLogicCurrentTime frame = runner.CurrentTimeSt();
  // The window is never shorter than the frame. With a sticky time of 0.1, a frame from 2.0 to 2.2
  // widens it to 0.2 plus the small margin, while a frame of 0.03 leaves it at 0.1. Pressed and
  // NotPressed use it; the other modes do not.
  const Fp recent = MathFp::max(InputStickyTime, frame.EndTime - frame.StartTime + Fp::Point0001);
  switch (InputKeyMode) {
    case ActionSwitchInputKeyMode::Pressed: result.Passed = state && sincePress() <= recent; break;
    // A command without a state passes. With one, the last release must lie within the window;
    // NotPressing is the mode that ignores times.
    case ActionSwitchInputKeyMode::NotPressed: result.Passed = !state || sinceRelease() <= recent; break;
    case ActionSwitchInputKeyMode::Pressing: result.Passed = isPressing; break;
    case ActionSwitchInputKeyMode::NotPressing: result.Passed = !isPressing; break;
    case ActionSwitchInputKeyMode::LongPressing:
      // With the default times a hold of 0.5 passes, while 0.05 is too short and 0.9 too long.
      result.Passed = isPressing && InputStickyTime <= sincePress() && sincePress() <= InputStickyTimeEnd;
      break;
    case ActionSwitchInputKeyMode::UnPressed:
      result.Passed = state && !isPressing && sinceRelease() <= InputStickyTime;
      break;
    default: result.Passed = true;
  }
  // Handed over whether or not the test passed.
  if (state) result.InputDirOverride = state->LastStartPressingDir.x;
}

void ActionLogicCondition_InputDir::ActorCheck(ActionLogicRunner&, ActorBase& actor,
                                               ActionLogicConditionCheckResult& result) {
  FSP_TRACK(2500, Ptr<ActorBase>(&actor));
  static constexpr Fp Least = Fp::OneEMinus6;
  result.Passed = false;
  if (!actor.Input) return;
  const Fp2 direction = actor.Input->GetMoveDirSimple();
  // Positive when the actor moves the way it faces: x = -1 with a facing of -1 gives 1, which is
  // ahead.
  const Fp ahead = direction.x * actor.DirFp();
  result.Passed = (CheckLR && MathFp::abs(direction.x) >= Least) || (CheckDown && direction.y < -Least) ||
                  (CheckUp && direction.y > Least) || (CheckFront && ahead >= Least) || (CheckBack && ahead < -Least);
}

}  // namespace zarn
