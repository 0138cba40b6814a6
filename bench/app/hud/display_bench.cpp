#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/client/play.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "engine/gfx/gles_device.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/trace_device.h"
#include "ratio.h"

// What the display of a fight adds to a frame in which nothing happens, picture included; and what the fullest frame costs.

namespace zarn {
namespace {

void Compare() {
  Graphics pictures(std::make_shared<GlesDevice>());
  Play play;
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Fight");
  play.Until([] { return Play::TopWindow() == "Fight"; });
  play.Script(
      "windows = CS.Moxa.UI.UIManager.Instance; for (const monster of require('lib/fight').mode.monsters) "
      "monster.StopAI(true)");
  const auto frames = [&](const char* before) {
    return [&play, before] {
      play.Script(before);
      for (int i = 0; i < 60; ++i) MainLoop::Step(1.0 / 60);
    };
  };
  frames("")();
  CompareRuns("60 frames with the display beside none", frames("windows.AcquireWindow('Fight')"),
              frames("windows.RecycleWindow('Fight', true)"), 1.2);
}

// 50 who think and strike, 200 effects and the whole display. What the graphics card would do is left out.
void MeasureFullest() {
  const auto device = std::make_shared<TraceDevice>();
  Graphics pictures(device);
  Play play;
  play.Tap("Login", "Start");
  play.Enter("Menu/Fight");
  const Ptr<BattleBase> battle = BattleBase::Cur;
  for (int i = 0; i < 50; ++i) {
    const Ptr<PlayerObj> monster = battle->CreateNpc(900001, "Monster", Fp(i - 25) / 4, Fp::Point05);
    monster->StartAI("Mossling", false, true);
    monster->TargetMgr->SetTarget(battle->PlayerSelf);
  }
  play.Script("require('lib/fight').mode.hero.BuffMgr.AddBuff('2209', 9999, 1, 1, null, null, 0, null)");
  constexpr int shown = 120;
  std::vector<Ptr<Moxa::VFX::VFXEffectHub>> effects(200);
  Moxa::VFX::EffectPlayParam param;
  param.name = "hit/slam";
  double slowest = 0, all = 0;
  for (int frame = 0; frame < shown + 60; ++frame) {
    for (auto& effect : effects) {  // each begins anew when it has ended
      if (effect && effect->gameObject().activeSelf()) continue;
      param.localPosition = {static_cast<float>(&effect - effects.data()) / 20 - 5, 1, 0};
      effect = Moxa::VFX::VFXManager::Instance()->PlayEffect(param);
    }
    const double seconds = Seconds([] { MainLoop::Step(1.0 / 60); });
    device->TakeLines();
    if (frame < 60) continue;
    all += seconds;
    slowest = std::max(slowest, seconds);
  }
  constexpr double limit = 1.0 / 120;
  std::printf("the fullest frame %27.2f ms, the slowest %.2f; at most %.2f%s\n", all / shown * 1000, slowest * 1000,
              limit * 1000, Judge(all / shown <= limit));
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::Compare();
  zarn::MeasureFullest();
}
