/*
 * Plays one cinema nine times in a running battle and holds the median cost of a frame against a
 * tenth of 1/60 s. Each round loads, prepares and starts the cinema before the clock runs and
 * stops it afterwards, so only 60 battle frames are timed.
 */
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/bench.h"
#include "app/cinema/cinema_manager.h"
#include "engine/anim/animation_frame.h"
#include "engine/anim/timeline/timeline_director.h"
#include "ratio.h"

// What the film of the fens costs while it plays.

namespace zarn {
namespace {

void PlayFilm() {
  const AnimationFrame animation;
  BattleBench battle;
  Moxa::Asset::AssetHelper::InstantiatePrefab("GamePlay/Logic/CameraRoot");
  const auto films = GameObject::Create("Films")->AddComponent<CustomTimeline::CinemaManager>();
  battle.Hero(0);
  battle.battle->CreateNpc(900002, "Brute", 6, Fp::Point05)->TagMgr->AppendTag("met");
  battle.battle->BattleStart();
  constexpr double budget = 1.0 / 60;
  std::array<double, 9> seconds;
  for (double& each : seconds) {
    films->LoadCinema("Meeting", true);
    films->InitCinemaControl("Meeting");
    films->InitCinemaDirector("Meeting");
    films->PlayCinema("Meeting");
    each = Seconds([&] { battle.Frame(60); });
    films->StopCinema("Meeting");
  }
  std::sort(seconds.begin(), seconds.end());
  // The median round divided by its 60 frames: 0.06 s give 1 ms, which is 6 % of the budget.
  const double frame = seconds[4] / 60;
  std::printf("a frame of a film %.3f ms: %.1f %% of the budget, at most 10\n", frame * 1000, frame / budget * 100);
  CheckAim(frame <= budget * 0.1);
}

}  // namespace
}  // namespace zarn

int main() { zarn::PlayFilm(); }
