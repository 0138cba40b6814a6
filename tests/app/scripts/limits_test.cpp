#include "script_bench.h"

// What happens just before a limit, at it, and behind it.

namespace zarn {
namespace {

TEST(Limits, OfDistancesAndCounts) {  // the foe is 2 away, at the same height
  ScriptBench bench;
  bench.Check(R"(
    IsTargetDisXInX1X2 x1:1.99,x2:2.01 | target   -> nothing
    IsTargetDisXInX1X2 x1:2,x2:3 | target         -> false
    IsTargetDisXInX1X2 x1:1,x2:2 | target         -> false
    IsTargetYInY1Y2 y1:-0.01,y2:0.01 | target     -> nothing
    IsTargetYInY1Y2 y1:0 | target                 -> false
    DistToTargetSmallerThan distX:2.01 | target   -> nothing
    DistToTargetSmallerThan distX:2 | target      -> false
    DistToTargetSmallerThan distX:2.01,distY:0 | target -> false
    DistToTargetSmallerThan distX:9               -> false
  )");
}

TEST(Limits, OfAmountsAndChances) {
  ScriptBench bench;
  bench.Check(R"(
    tr8320 | 8320=39.5 | hurt=40                  -> false; damage 0.5
    tr8320 | 8320=40 | hurt=40                    -> false; damage 0
    tr8010 | 8010=1,0                             -> false
    tr8010 | 8010=1,1                             -> false; new 800002 at 0,0.05
    tr1067 | 1067=1,2,3 | hurt=40                 -> foe: 10001 3 s x2; damage 40
    tr1067 | 1067=0,2,3 | hurt=40                 -> false; damage 40
    tr1067 | 1067=1,0,0 | hurt=40                 -> foe: 10001 0 s x0; damage 40
  )", ScriptBench::Kind::Trigger);
}

}  // namespace
}  // namespace zarn
