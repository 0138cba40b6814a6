#include "app/battle/bench.h"
#include "ratio.h"

// What a frame of a battle's logic costs, with few monsters and with many.

namespace zarn {
namespace {

constexpr int frames = 100;

// For `frames` of them, once everybody has settled.
double SecondsOfBattle(int monsters) {
  BattleBench bench;
  bench.Hero(0);
  constexpr int width = 160;
  for (int i = 0; i < monsters; ++i) bench.Monster(Fp(width * i / monsters - width / 2));
  bench.battle->BattleStart();
  bench.Frame(30);
  const double seconds = Seconds([&] { bench.Frame(frames); });
  bench.TakeLog();
  bench.TakeErrors();
  return seconds;
}

void CompareCrowds() {
  std::array<double, 9> ratios, few;
  for (size_t i = 0; i < ratios.size(); ++i) {
    few[i] = SecondsOfBattle(50);
    ratios[i] = SecondsOfBattle(200) / few[i];
  }
  std::sort(ratios.begin(), ratios.end());
  std::sort(few.begin(), few.end());
  constexpr double limit = 5;
  const double frame = few[4] / frames, budget = 1.0 / 60 / 40;  // 40 frames while one is shown
  std::printf("200 monsters beside 50   %.2f, at most %.0f%s\n", ratios[4], limit, ratios[4] > limit ? ": TOO SLOW" : "");
  std::printf("a frame with 50 monsters %.3f ms: %.0f %% of the budget\n", frame * 1000, frame / budget * 100);
}

}  // namespace
}  // namespace zarn

int main() { zarn::CompareCrowds(); }
