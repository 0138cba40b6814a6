#include "script_bench.h"

namespace zarn {
namespace {

TEST(TriggerFuncs, ReactToHits) {
  ScriptBench bench;
  bench.Check(R"(
    tr1010 | 1010=2,3 | hit=40                 -> foe: 10061 3 s x2; damage 40
    tr1035 | 1035=1,3 | hit=40                 -> false; damage 40
    tr1012 | 1012=2 | hit=40                   -> false; damage 40
    tr1308 | 1308=1,2,0.5 | hit=40             -> hero: 13081 2 s x20 by hero; damage 40
    tr1057 | 1057=0.5,0.5 | hit=40             -> damage 60
    tr1057 | 1057=1,0.5 | hit=40               -> false; damage 40
    tr1067 | 1067=1,2,3 | hurt=40              -> foe: 10001 3 s x2; damage 40
    tr1067 | 1067=0.5,2,3 | hurt=40            -> false; damage 40
    tr1037 | 1037=1 | hit=40                   -> false; damage 40
  )", ScriptBench::Kind::Trigger);
}

TEST(TriggerFuncs, GiveBuffsForOnesOwnState) {
  ScriptBench bench;
  bench.Check(R"(
    tr1075 | 1075=1                            -> false
    tr1111 | 1111=2                            -> false
    tr1134 | 1134=0.5,2                        -> hero: 10681_Self 1 s x2
    tr1190 | 1190=1,2                          -> nothing
    tr1190 | 1190=1,2 | 1182=1                 -> hero: 11901 0.1 s x2 by hero
    tr1258 | 1258=0.5,2,1,2,3                  -> hero: 12581 9999 s x-1 by hero; hero: 12581_damR 9999 s x3 by hero
    tr1258 | 1258=0.5,0.5,1,2,3 | 5331=0,0,1   -> hero: 12581 9999 s by hero; hero: 12581_damR 9999 s x1.5 by hero
    tr1132 | 1132=1,3,2                        -> false
    tr1132 | 1132=1,3,1                        -> false; hero: 11321 999 s by hero
    tr1132 | 1132=1,3,0                        -> false
  )", ScriptBench::Kind::Trigger);
}

TEST(TriggerFuncs, SendOutBullets) {
  ScriptBench bench;
  bench.Check(R"(
    tr1105 | 1105=0                            -> false
    tr1178 | 1178=1                            -> nothing
  )", ScriptBench::Kind::Trigger);
  for (const char* name : {"tr1105", "tr1113", "tr1072", "tr1099"}) {
    EXPECT_TRUE(bench.Run(std::string(name) + " | 1105=1,1,1", ScriptBench::Kind::Trigger).starts_with("new 80000")) << name;
  }
}

}  // namespace
}  // namespace zarn
