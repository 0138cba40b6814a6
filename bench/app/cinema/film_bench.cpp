#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/bench.h"
#include "app/cinema/cinema_manager.h"
#include "engine/anim/animation_frame.h"
#include "engine/anim/timeline/timeline_director.h"
#include "ratio.h"

// What the film of the fens costs beside the battle that it interrupts.

namespace zarn {
namespace {

void Compare() {
  const AnimationFrame animation;
  BattleBench battle;
  Moxa::Asset::AssetHelper::InstantiatePrefab("GamePlay/Logic/CameraRoot");
  const auto films = GameObject::Create("Films")->AddComponent<CustomTimeline::CinemaManager>();
  battle.Hero(0);
  battle.battle->CreateNpc(900002, "Brute", 6, Fp::Point05)->TagMgr->AppendTag("met");
  battle.battle->BattleStart();
  const auto second = [&](bool hasFilm) {
    return [&, hasFilm] {
      if (hasFilm) {
        films->LoadCinema("Meeting", true);
        films->InitCinemaControl("Meeting");
        films->InitCinemaDirector("Meeting");
        films->PlayCinema("Meeting");
      }
      battle.Frame(60);
      films->StopCinema("Meeting");
    };
  };
  second(true)();
  CompareRuns("a second of a film beside one of the battle", second(true), second(false), 1.5);
}

}  // namespace
}  // namespace zarn

int main() { zarn::Compare(); }
