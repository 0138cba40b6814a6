#include <optional>

#include "allocations.h"
#include "app/battle/battle_effects.h"
#include "app/battle/battle_sounds.h"
#include "app/battle/bench.h"
#include "ratio.h"

// What a frame of a battle's logic costs, with few monsters and with many, and whether it takes memory.

namespace zarn {
namespace {

constexpr int frames = 100;

struct Cost {
  double seconds;
  size_t allocations;
};

// Of `frames` in which everybody strikes again and again, few as near each other as many.
Cost Fight(int monsters) {
  BattleBench bench;
  bench.Hero(0);
  List<Ptr<PlayerObj>> crowd;
  const Fp distance = Fp(8) / 10;  // from one to the next
  for (int i = 0; i < monsters; ++i) {
    crowd.push_back(bench.battle->CreateNpc(900001, "Monster", distance * Fp(i - monsters / 2), 0));
  }
  bench.battle->BattleStart();
  const auto step = [&](int count) {
    for (; count > 0; --count) {
      for (const Ptr<PlayerObj>& monster : crowd) BattleBench::Attack(monster, "bite");
      bench.battle->Update(PvpDefine::GetDeltaTime(1 / 60.0f));
    }
  };
  step(900);
  const size_t before = allocations;
  const double seconds = Seconds([&] { step(frames); });
  return {seconds, allocations - before};
}

void CompareCrowds() {
  std::array<double, 9> ratios, few;
  size_t taken = 0;
  for (size_t i = 0; i < ratios.size(); ++i) {
    few[i] = Fight(50).seconds;
    const Cost many = Fight(200);
    ratios[i] = many.seconds / few[i];
    taken = many.allocations;
  }
  std::sort(ratios.begin(), ratios.end());
  std::sort(few.begin(), few.end());
  constexpr double limit = 5;
  const double frame = few[4] / frames, budget = 1.0 / 60 / 40;  // 40 frames while one is shown
  std::printf("200 monsters beside 50   %.2f, at most %.0f\n", ratios[4], limit);
  CheckAim(ratios[4] <= limit);
  std::printf("a frame with 50 monsters %.3f ms: %.0f %% of the budget\n", frame * 1000, frame / budget * 100);
  std::printf("memory taken in a frame  %.2f times\n", static_cast<double>(taken) / frames);
}

// The whole frame of a fight between ten, with what is played for it or without.
void CompareEffects() {
  const auto fight = [](bool isSeenAndHeard) {
    BattleBench bench;
    const std::optional<BattleSounds> sounds = isSeenAndHeard ? std::make_optional<BattleSounds>() : std::nullopt;
    const std::optional<BattleEffects> effects = isSeenAndHeard ? std::make_optional<BattleEffects>() : std::nullopt;
    List<Ptr<PlayerObj>> crowd{bench.Hero(0)};
    for (int i = 1; i < 10; ++i) crowd.push_back(bench.battle->CreateNpc(900001, "Monster", Fp(i) / 2, 0));
    bench.battle->BattleStart();
    const auto step = [&](int count) {
      for (; count > 0; --count) {
        for (const Ptr<PlayerObj>& one : crowd) {
          one->Attr->SetHPToMax();  // it goes on
          BattleBench::Attack(one, one == crowd[0] ? "attack1" : "bite");
        }
        bench.Frame();
      }
    };
    step(60);
    return Seconds([&] { step(frames); });
  };
  std::array<double, 9> ratios;
  for (double& ratio : ratios) {
    const double plain = fight(false);
    ratio = fight(true) / plain;
  }
  std::sort(ratios.begin(), ratios.end());
  constexpr double limit = 2;
  std::printf("a frame with effects and sounds beside one without %.2f, at most %.0f\n", ratios[4], limit);
  CheckAim(ratios[4] <= limit);
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::CompareCrowds();
  zarn::CompareEffects();
}
