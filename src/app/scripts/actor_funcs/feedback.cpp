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

void VibrateByName(ActorCall& c) {
  const std::string preset = c.p.GetS("name");
  const auto input = GameInputManager::Instance();
  if (!input || !input->MobileVibrationRunner || !PvpDefine::EnableVibration(c.player)) return;
  input->MobileVibrationRunner->Execute(c.actor->Input->PlayerId(), IVibrationRunner::Channel::Default, preset, 1);
}

}  // namespace

void AddFeedback(ActorFuncs& f) {
  using enum LayerHelper::ESortingLayer;
  f["ResetScale"] = [](ActorCall& c) { c.actor->SetScale(c.p.GetFp("scale", 1)); };
  for (const auto& [name, layer] : {std::pair{"ChangeSortingOrder", FarScene},
                                    {"ChangeSortingOrder_MidActor", MidActor},
                                    {"ChangeSortingOrder_NearScene", NearScene}}) {
    f[name] = [layer](ActorCall& c) {
      const int order = c.p.GetI("order");
      if (const auto view = c.actor->Renderer()) view->SetSortingOrder(static_cast<int32_t>(layer), order);
    };
  }
  f["SetModelAnimation"] = [](ActorCall& c) {
    const std::string animation = c.p.GetS("Anim");
    const bool isLoop = c.p.GetI("Loop") != 0;
    if (const auto view = c.actor->Renderer()) view->SetCurrentAnimation(animation, isLoop);
  };
  f["ChangeTimeScale"] = [](ActorCall& c) {
    BattleBase::Cur->BattleTimeControl->SetSlowMotion(c.p.GetFp("duration"), c.p.GetFp("startTimeScale", 1),
                                                      c.p.GetFp("endTimeScale", 1), c.p.GetB("ignoreSetting"));
  };
  f["HandleVibrate"] = VibrateByName;
  f["CameraFocusBoss"] = [](ActorCall& c) { PlayEffect(c.actor, "Common/CameraBossShow"); };
}

}  // namespace zarn
