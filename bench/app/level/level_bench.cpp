/*
 * Measures rooms and scripts apart. For rooms it generates a world, times the loading of its
 * models in one call, then puts the hero into the middle of one room after another and adds up
 * what their refreshes take. For scripts it times 40 frames of a fight with 200 instruction lines
 * and with none, nine times each, and compares the medians.
 */
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/world/world_mgr_random_room_gen.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/level/bench.h"
#include "explore_dungeon.pb.h"
#include "ratio.h"

// What levels cost: 40 frames with a crowd that thinks and a long script fit into one that is shown, and to wake a room
// costs little beside loading it.

namespace zarn {
namespace {

// Repeats the four lines in order until there are enough: 200 gives 50 of each, 0 gives an empty
// script.
std::vector<std::string> Script(size_t lines) {
  const std::vector<std::string> some{"CheckPlayerBuff ID=tag:first;Buff=burn;CheckHave=1",
                                      "SetFace ID=tag:first;Mode=GlobalRight", "Move ID=tag:first;Dir=0",
                                      "HoldLogic Hold=None"};
  std::vector<std::string> script;
  while (script.size() < lines) script.push_back(some[script.size() % some.size()]);
  return script;
}

// The seconds of 40 frames in which each runs the whole script.
double Fight(size_t lines) {
  LevelBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  for (int i = 0; i < 50; ++i) {
    const Ptr<PlayerObj> monster = bench.battle->CreateNpc(900001, "Monster", Fp(i - 25) / 2, 0);
    monster->StartAI("Mossling", false, true);
    monster->TargetMgr->SetTarget(hero);
    // Three of the four script lines look for this tag, and just one monster gets it.
    if (i == 0) monster->TagMgr->AppendTag("first");
  }
  const Ptr<BLLInstructionComp> script = bench.List("Bench", Script(lines));
  script->DoAwake(&bench.Script());
  bench.battle->BattleStart();
  const auto step = [&](int count) {
    for (; count > 0; --count) {
      // Started again before each update, as this is what makes every frame run the script anew.
      script->DoStart();
      script->DoUpdate(Fp::Zero);
      bench.battle->Update(PvpDefine::GetDeltaTime(1 / 60.0f));
    }
  };
  step(300);
  return Seconds([&] { step(40); });
}

void CompareScripts() {
  std::array<double, 9> with, without;
  // The two kinds take turns, so a machine that slows down over time burdens both alike.
  for (size_t i = 0; i < with.size(); ++i) without[i] = Fight(0), with[i] = Fight(200);
  std::sort(with.begin(), with.end());
  std::sort(without.begin(), without.end());
  const double shown = 1.0 / 60;
  std::printf("40 frames with 50 trees and 200 lines  %.2f ms: %.0f %% of a shown one\n", with[4] * 1000,
              with[4] / shown * 100);
  // The time already covers 40 frames, so it is compared with a shown one as it is.
  CheckAim(with[4] <= shown);
  std::printf("beside no lines                        %.2f\n", with[4] / without[4]);
}

void CompareRooms() {
  BattleBench bench;
  const auto context = MakeRef<BattleContextBase>();
  context->IsWorld = true;
  // The bench has set up its battle already, so it is left and initialised again with a context
  // marked as a world before the stage is entered.
  bench.battle->Exit();
  bench.battle->Init(context);
  bench.battle->EnterStage(context, nullptr);
  const auto made = WorldMgrRandomRoomGen::CreateWorldFromWorldGenResultAsset("Fens", MakeRef<WorldGenInputParams>(),
                                                                              bench.battle, "fens");
  WorldMgr& world = *bench.battle->WorldMgr;
  const double loading = Seconds([&] { world.InstantiateRoomModelsFromRoomStSave(made->RoomsStList); });
  WorldMgrUtils::ResetWorldMoveBounds();
  const Ptr<PlayerObj> hero = bench.battle->CreatePlayerSelf(103501, 5, 2, "stand", "", nullptr, true, "");
  double waking = 0;
  for (const Ptr<WorldRoomModelLogic>& room : world.Stages()) {
    const Vector2 center = room->GlobalRect().center();
    hero->SetPositionFp({Fp(center.x), Fp(center.y)});
    // Only the refresh is timed, not the move before it. The sum over all rooms is what must stay
    // within a tenth of loading: 200 ms of loading allow 20 ms for them together.
    waking += Seconds([&] { room->RefreshStatus(hero); });
  }
  std::printf("waking the rooms of the fens           %.3f of loading them, at most 0.10\n", waking / loading);
  CheckAim(waking <= loading / 10);
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::CompareRooms();
  zarn::CompareScripts();
}
