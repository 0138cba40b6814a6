/*
 * Measures calls by name in two ways. First it runs calls that hardly do anything beside the
 * look-ups they need, and counts their heap allocations. Then it times a fight of 50 monsters with
 * ten calls for each in a frame and without them, and holds the median difference against a third
 * of a frame's budget.
 */
#include <algorithm>
#include <array>

#include "allocations.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/bench.h"
#include "app/battle/scripts/actor_js_base.h"
#include "ratio.h"

// What it costs that data calls functions by their names.

namespace zarn {
namespace {

struct Call {
  const std::string name, params;
};
// That do next to nothing themselves
const std::array<Call, 3> plain = {{{"IsPVP", "x1:0,x2:3.5"}, {"IsBossRush", ""}, {"IsOnlineMode", "tag:'bench'"}}};
// As actions ask and tell them in each frame
const std::array<Call, 10> usual = {{
    {"IsOnGround", ""},
    {"IsTargetDisXInX1X2", "x1:0,x2:3.5"},
    {"IsTargetYInY1Y2", "y1:-1,y2:2.5"},
    {"DistToTargetSmallerThan", "distX:2.25"},
    {"ChangeParamValue", "key:'count',delta:1"},
    {"SetTag", "tag:'bench'"},
    {"AppendTag", "tag:'more'"},
    {"RemoveTag", "tag:'more'"},
    {"IsPVP", ""},
    {"IsOnlineMode", ""},
}};

// A call beside the look-ups that it can't do without: the function, and its parameters.
void CompareCalls() {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.battle->BattleStart();
  bench.Frame(10);
  constexpr int rounds = 20000;
  // Gathers the results of the look-ups, so that they are used and a missing function is reported
  // at the end.
  bool isFound = true;
  const auto call = [&] {
    for (int i = 0; i < rounds; ++i) {
      for (const Call& one : plain) hero->ScriptMgr->CallWithParams(one.name, one.params);
    }
  };
  const auto lookUp = [&] {
    for (int i = 0; i < rounds; ++i) {
      for (const Call& one : plain) {
        // The script's own map may be null and goes first; the shared functions are asked only for
        // names it doesn't hold.
        const ActorJs_base& script = *hero->ScriptMgr->m_bindingObjectCs;
        if (script.SpecFuncMap != nullptr && script.SpecFuncMap->Find(one.name) != nullptr) continue;
        isFound &= ActorFuncsJs::AllFuncs().Find(one.name) != nullptr;
        isFound &= !ActorJs_base::CompileParams(one.params).IsNull();
      }
    }
  };
  // A first round, so that what is allocated only once isn't counted in the second.
  call();
  const size_t before = allocations;
  call();
  // A round makes 20,000 times 3 calls, so 120,000 allocations would print 2.00.
  std::printf("memory taken in a call %.2f times\n", static_cast<double>(allocations - before) / (rounds * plain.size()));
  CompareRuns("calls by name beside their look-ups", call, lookUp, 3);
  if (!isFound) std::printf("a function is missing\n");
  // Shows at most 500 characters, and through a format of its own, so percent signs in an error do
  // no harm.
  std::printf("%s", bench.TakeErrors().substr(0, 500).c_str());
}

// Of a frame in which 50 monsters fight, and each calls so many functions.
double FrameOfFight(size_t callCount) {
  constexpr int frames = 100, monsters = 50;
  BattleBench bench;
  bench.Hero(0);
  List<Ptr<PlayerObj>> crowd;
  for (int i = 0; i < monsters; ++i) {
    crowd.push_back(bench.battle->CreateNpc(900001, "Monster", Fp(8) / 10 * Fp(i - monsters / 2), 0));
  }
  bench.battle->BattleStart();
  const auto step = [&](int count) {
    for (; count > 0; --count) {
      for (const Ptr<PlayerObj>& monster : crowd) {
        BattleBench::Attack(monster, "bite");
        // Takes the first so many of the usual calls. The index isn't checked, so the count must
        // not exceed their ten; 0 gives the fight alone.
        for (size_t i = 0; i < callCount; ++i) monster->ScriptMgr->CallWithParams(usual[i].name, usual[i].params);
      }
      bench.battle->Update(PvpDefine::GetDeltaTime(1 / 60.0f));
    }
  };
  step(600);
  return Seconds([&] { step(frames); }) / frames;
}

void CompareFights() {
  std::array<double, 9> added;
  for (double& one : added) {
    const double plain = FrameOfFight(0);
    // A difference of two separate fights, so noise can even make it negative; the median of nine
    // evens that out.
    one = FrameOfFight(usual.size()) - plain;
  }
  std::sort(added.begin(), added.end());
  constexpr double budget = 1.0 / 60 / 40, limit = 1.0 / 3;  // 40 frames while one is shown
  // The budget is 1/2400 s, about 0.417 ms. An added 0.1 ms is 24 % of it, and the limit lies near
  // 0.139 ms.
  const double share = added[4] / budget;
  std::printf("10 calls for each of 50 in a frame add %.4f ms: %.0f %% of the budget, at most %.0f %%\n", added[4] * 1000,
              share * 100, limit * 100);
  CheckAim(share <= limit);
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::CompareCalls();
  zarn::CompareFights();
}
