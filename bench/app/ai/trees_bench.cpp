/*
 * Runs the same fight nine times with an AI tree and nine times without, by turns, and judges the
 * medians. Each run builds its own battle, takes 300 updates to settle and then measures the next
 * 100, in seconds and in heap allocations.
 */
#include <algorithm>
#include <array>

#include "allocations.h"
#include "app/battle/bench.h"
#include "app/battle/player/actor_target_mgr.h"
#include "ratio.h"

// What a frame of a battle costs in which 50 monsters think: 40 of them must fit into one that is shown.

namespace zarn {
namespace {

constexpr int frames = 100, monsters = 50;

struct Cost {
  double seconds;
  size_t allocations;
};

Cost Fight(const char* tree) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  List<Ptr<PlayerObj>> crowd;
  for (int i = 0; i < monsters; ++i) {
    // Half a unit apart around zero: the first gets -12.5, the last 12.
    const Ptr<PlayerObj> monster = bench.battle->CreateNpc(900001, "Monster", Fp(i - monsters / 2) / 2, 0);
    if (tree != nullptr) monster->StartAI(tree, false, true);
    monster->TargetMgr->SetTarget(hero);
    crowd.push_back(monster);
  }
  bench.battle->BattleStart();
  const auto step = [&](int count) {
    for (; count > 0; --count) bench.battle->Update(PvpDefine::GetDeltaTime(1 / 60.0f));
  };
  step(300);
  // Read after the settling, so that what the start allocates isn't counted.
  const size_t before = allocations;
  const double seconds = Seconds([&] { step(frames); });
  return {seconds, allocations - before};
}

void CompareTrees() {
  std::array<double, 9> with, without;
  size_t taken = 0;
  for (size_t i = 0; i < with.size(); ++i) {
    without[i] = Fight(nullptr).seconds;
    const Cost cost = Fight("Mossling");
    with[i] = cost.seconds;
    taken = cost.allocations;
  }
  std::sort(with.begin(), with.end());
  std::sort(without.begin(), without.end());
  // The fifth of nine sorted runs is the median, which one slow run can't move. It holds 100
  // frames, so 50 ms there make 20 ms for 40 frames.
  const double shown = 1.0 / 60, all = with[4] / frames * 40;
  std::printf("40 frames with %d trees   %.2f ms: %.0f %% of a shown one\n", monsters, all * 1000, all / shown * 100);
  CheckAim(all <= shown);
  std::printf("beside monsters without  %.2f\n", with[4] / without[4]);
  std::printf("memory taken in a frame  %.2f times\n", static_cast<double>(taken) / frames);
}

}  // namespace
}  // namespace zarn

int main() { zarn::CompareTrees(); }
