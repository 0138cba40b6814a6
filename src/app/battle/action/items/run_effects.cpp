/*
 * Plays the parts of an action that don't move anything: effects, shakes of camera and body,
 * vibration and the model's transparency. RunEffects is the main path and leads on to the camera
 * and vibration steps, while the removal of effects can also be run alone ahead of time. Each step
 * first makes sure that what it plays on exists, and gives up quietly if it doesn't.
 */
#include <cmath>

#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/input/vibration/patterns.h"
#include "math/support/pvp_define.h"

// Items that are only seen and felt.
namespace zarn {

void ActionLogicRunner::RunEffects(GameActionLogic& logic) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  const Ptr<ActorEffectMgr> effects = actor->EffectMgr();
  for (const Ref<EffectObjectData>& item : logic.AddEffects) {
    // Conditions are asked also where nobody sees the effect: scripts among them count.
    if (IsDue(*item) && Check(item->ConditionGroup).Passed && effects) effects->StartActionEffect(item);
  }
  // Removals come after additions, so one that is due in the same step is asked for last.
  for (const Ref<RemoveCustomDurationEffectData>& item : logic.RemoveEffect) {
    if (IsDue(*item) && Check(item->ConditionGroup).Passed && effects) effects->StopEffect(item->Name, false);
  }
  // Without an effect manager the shakes and vibrations below are left out too.
  if (!effects) return;
  RunCameraShakes(logic);
  if (const Ptr<ActorModel> model = actor->ActorModel) {
    for (const Ref<ActorShakeBodyWithTime>& item : logic.ShakeBody) {
      const ActorShakeBodyData& shake = item->Shake;
      if (IsDue(*item)) model->ShakeBody(shake.Delta.x, shake.Delta.y, shake.Duration);
    }
  }
  RunVibrations(logic);
}

// Only removals are run here, nothing is started. Unlike in RunEffects, no condition is asked when
// there is no effect manager.
void ActionLogicRunner::PrewarmEffectRemovals(GameActionLogic& logic) {
  const Ptr<ActorEffectMgr> effects = ActorBase()->EffectMgr();
  if (!effects) return;
  for (const Ref<RemoveCustomDurationEffectData>& item : logic.RemoveEffect) {
    if (IsDue(*item) && Check(item->ConditionGroup).Passed) effects->StopEffect(item->Name, false);
  }
}

void ActionLogicRunner::RunCameraShakes(GameActionLogic& logic) {
  const Ptr<CameraDirector> camera = BattleBase::Cur ? BattleBase::Cur->CameraDirector() : nullptr;
  if (logic.CameraShake.empty() || !camera) return;
  if (!PvpDefine::EnableCameraShake(ActorBase()->AsPlayer())) return;
  // Compared with the length of the shake, not with each axis: (0.0005, 0.0005) has a length of
  // about 0.0007 and is left out.
  static constexpr float LeastStrength = 0.001f;
  for (const Ref<CameraShakeData>& item : logic.CameraShake) {
    if (IsDue(*item) && std::hypot(item->ShakeStr.x, item->ShakeStr.y) > LeastStrength) camera->ShakeBy(*item);
  }
}

void ActionLogicRunner::RunVibrations(GameActionLogic& logic) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  // The input is needed for its player id, which says whose device vibrates.
  if (logic.JoystickVibrate.empty() || !actor->Input) return;
  if (!PvpDefine::EnableVibration(actor->AsPlayer())) return;
  for (const Ref<ActorJoystickVibrateWithTime>& item : logic.JoystickVibrate) {
    if (!IsDue(*item) || !item->Vibrate) continue;
    BattleUtils::Vibrate(actor->Input->PlayerId(), item->Vibrate, actor->Position());
  }
}

void ActionLogicRunner::RunModelAlpha(GameActionLogic& logic) {
  // The duration is divided by below, so it has to be above zero.
  if (!logic.AlphaGradientEnable || logic.TotalDuration <= Fp::Zero) return;
  // Measured at the end of the step: a step that ends at 0.5 in an action of 2 reads the gradient
  // at 0.25.
  const Fp part = m_currentTimeSt.EndTime / logic.TotalDuration;
  Owner->Attr.ModelAlpha = logic.AlphaGradient.Evaluate(PvpDefine::GetFloatSafe(part));
}

}  // namespace zarn
