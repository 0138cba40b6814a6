/*
 * Registers script functions that change what the player sees and feels: drawing order, scale,
 * model animation, slow motion, vibration and a boss camera effect. Most are short lambdas that
 * pass script parameters straight on to the view or to the battle's time control. DrawOn and
 * VibrateByName hold the null checks for their handlers.
 */
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/player/i_input.h"
#include "app/input/game_input_manager.h"
#include "app/input/vibration/vibration_runner.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/effects.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// Does nothing when the actor or its view is missing, so handlers can pass c.player unchecked.
void DrawOn(LayerHelper::ESortingLayer layer, const Ptr<ActorBase>& actor, int order) {
  const Ptr<ActorVisualBase> view = actor ? actor->Renderer() : nullptr;
  if (view) view->SetSortingOrder(static_cast<int32_t>(layer), order);
}

void VibrateByName(ActorCall& c) {
  const std::string preset = c.p.GetS("name");
  const auto input = GameInputManager::Instance();
  // Platforms or moments without a vibration runner end here, as do players who have vibration
  // turned off.
  if (!input || !input->MobileVibrationRunner || !PvpDefine::EnableVibration(c.player)) return;
  input->MobileVibrationRunner->Execute(c.actor->Input->PlayerId(), IVibrationRunner::Channel::Default, preset, 1);
}

}  // namespace

void AddFeedback(ActorFuncs& f) {
  using enum LayerHelper::ESortingLayer;
  f["ResetScale"] = [](ActorCall& c) { c.actor->SetScale(c.p.GetFp("scale", 1)); };
  // This one moves c.player, whereas the two below move the calling actor.
  f["ChangeSortingOrder"] = [](ActorCall& c) { DrawOn(FarScene, c.player, c.p.GetI("order")); };
  f["ChangeSortingOrder_MidActor"] = [](ActorCall& c) { DrawOn(MidActor, c.actor, c.p.GetI("order")); };
  f["ChangeSortingOrder_NearScene"] = [](ActorCall& c) { DrawOn(NearScene, c.actor, c.p.GetI("order")); };
  f["SetModelAnimation"] = [](ActorCall& c) {
    const std::string animation = c.p.GetS("Anim");
    const bool isLoop = c.p.GetI("Loop") != 0;
    if (const auto view = c.actor->Renderer()) view->SetCurrentAnimation(animation, isLoop);
  };
  f["ChangeTimeScale"] = [](ActorCall& c) {
    // Both scales default to 1, so a script that names one end alone eases to or from normal
    // speed.
    BattleBase::Cur->BattleTimeControl->SetSlowMotion(c.p.GetFp("duration"), c.p.GetFp("startTimeScale", 1),
                                                      c.p.GetFp("endTimeScale", 1), c.p.GetB("ignoreSetting"));
  };
  f["HandleVibrate"] = VibrateByName;
  f["CameraFocusBoss"] = [](ActorCall& c) { PlayEffect(c.actor, "Common/CameraBossShow"); };
}

}  // namespace zarn
