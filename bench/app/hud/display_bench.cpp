/*
 * Steps the main loop of a whole play session and times it in three parts. The first draws through
 * a GlesDevice and compares frames after opening the fight window with frames after closing it.
 * The other two draw into a TraceDevice and hold the mean frame against 1/120 s: once with a crowd
 * and many effects, once at each lamp of the fens, where the costliest counts. Each part has its
 * own device, Graphics and Play, which are gone before the next part begins.
 */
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
  // Assigned without a declaration, so that windows stays global for the scripts of the two runs
  // below.
  play.Script(
      "windows = CS.Moxa.UI.UIManager.Instance; for (const monster of require('lib/fight').mode.monsters) "
      "monster.StopAI(true)");
  // Makes a run instead of doing one: the script is called once, then 60 frames follow, so opening
  // or closing the window is part of the run.
  const auto frames = [&](const char* before) {
    return [&play, before] {
      play.Script(before);
      for (int i = 0; i < 60; ++i) MainLoop::Step(1.0 / 60);
    };
  };
  // A first run with an empty script, outside the comparison.
  frames("")();
  CompareRuns("60 frames with the display beside none", frames("windows.AcquireWindow('Fight')"),
              frames("windows.RecycleWindow('Fight', true)"), 1.2);
}

// What frames take, in seconds, without what the graphics card would do
struct Frames {
  double mean = 0, slowest = 0;
};

// The preparation runs before the clock starts, so what it does isn't in the time, though what it
// leaves behind to be updated is.
Frames MeasureFrames(
    TraceDevice& device, const std::function<void()>& prepare = [] {}) {
  constexpr int count = 120, before = 60;
  Frames frames;
  // Starts at -60: the first 60 frames are stepped but not counted, then 0 to 119 are.
  for (int frame = -before; frame < count; ++frame) {
    prepare();
    const double seconds = Seconds([] { MainLoop::Step(1.0 / 60); });
    // Fetched outside the timing, and also in the frames that aren't counted.
    device.TakeLines();
    if (frame < 0) continue;
    frames.mean += seconds / count;
    frames.slowest = std::max(frames.slowest, seconds);
  }
  return frames;
}

void Tell(const char* what, const Frames& frames) {
  constexpr double limit = 1.0 / 120;
  std::printf("%-38s %5.2f ms, the slowest %.2f; at most %.2f\n", what, frames.mean * 1000, frames.slowest * 1000,
              limit * 1000);
  CheckAim(frames.mean <= limit);
}

// 50 who think and strike, 200 effects and the whole display.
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
  std::vector<Ptr<Moxa::VFX::VFXEffectHub>> effects(200);
  Moxa::VFX::EffectPlayParam param;
  param.name = "hit/slam";
  const auto playEffects = [&] {
    for (auto& effect : effects) {  // each begins anew when it has ended
      if (effect && effect->gameObject().activeSelf()) continue;
      // The slot's address gives its index, so the loop variable must stay a reference. Slot 0
      // goes to -5 and slot 199 to 4.95, in steps of 0.05.
      param.localPosition = {static_cast<float>(&effect - effects.data()) / 20 - 5, 1, 0};
      effect = Moxa::VFX::VFXManager::Instance()->PlayEffect(param);
    }
  };
  Tell("the fullest frame", MeasureFrames(*device, playEffects));
}

// The fens at their hottest, with a hero who can't fall: the room that takes most of all.
void MeasureFens() {
  const auto device = std::make_shared<TraceDevice>();
  Graphics pictures(device);
  Play play;
  play.Tap("Login", "Start");
  play.Script(
      "saves = require('lib/saves').active(); saves.set('fens', 'lit'); Math.random = () => 0.1;"
      "saves.set('heat', Object.fromEntries(require('lib/heat').kinds().map(({Id, MaxLevel}) => [Id, MaxLevel])))");
  play.Tap("Lobby", "Menu/Fens");
  play.Tap("Run", "Panel/Anew");
  // Waits for the hero as well as the window, because the next script reaches for him.
  play.Until([&] { return Play::TopWindow() == "Fight" && play.Script<bool>("Boolean(CS.BattleBase.Cur?.PlayerSelf)"); });
  play.Script(
      "mode = require('lib/fight').mode; mode.hasMetBrute = true; mode.offer = () => {}; lamps = [...mode.lamps.values()];"
      "mode.hero.BuffMgr.AddBuff('2209', 9999, 1, 1, null, null, 0, null)");
  Frames fullest;
  // The length is read once, while each turn shifts one lamp off the global array, so both run out
  // together.
  for (int lamps = play.Script<int>("lamps.length"); lamps > 0; --lamps) {
    play.Script(
        "place = lamps.shift().position; CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(place.x, place.y + 0.05))");
    // The uncounted frames come after the teleport and take up the arrival in the new place.
    const Frames frames = MeasureFrames(*device);
    if (frames.mean > fullest.mean) fullest = frames;
  }
  Tell("the fullest room of the fens", fullest);
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::Compare();
  zarn::MeasureFullest();
  zarn::MeasureFens();
}
