/*
 * Checks single trigger functions against tables of expected outcomes. A row names the function,
 * then between bars the values of passives, a hit dealt or suffered and buffs already there; after
 * the arrow stands what must come of it, parted by semicolons. ScriptBench::Check compares such
 * rows, while Run serves where only errors, draws or the beginning of the text matter. Rows for
 * the same function often differ in one value, to show both sides of a condition.
 */
#include "script_bench.h"

namespace zarn {
namespace {

TEST(TriggerFuncs, ReactToHits) {
  ScriptBench bench;
  // The pair for tr1057 shows a condition on the first value: with 0.5 the hit grows from 40 to
  // 60, which is half as much again, and with 1 it stays 40. For tr1067 it is the other way round:
  // 1 gives the foe a buff and 0.5 does not. In tr1010 the values 2,3 come back as x2 and 3 s.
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
  )",
              ScriptBench::Kind::Trigger);
}

TEST(TriggerFuncs, GiveBuffsForOnesOwnState) {
  ScriptBench bench;
  // Of the three rows for tr1132 only the last value differs, and the buff comes with 1 but with
  // neither 2 nor 0. That row also shows that "false" does not mean nothing happened. tr1190 gives
  // its buff only when 1182 is there as well, so it depends on a second passive.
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
  )",
              ScriptBench::Kind::Trigger);
}

TEST(TriggerFuncs, ChangeDamage) {
  ScriptBench bench;
  // Some functions scale and others subtract. With 0.5, tr8203 makes 60 of 40 and tr7305 makes 20.
  // tr8320 takes 30 from 40 and leaves 10, but 50 from 40 leaves 0, not -10, and a hit of 0 stays
  // 0. tr8510 first gives the hero 85101; when the hero already has it, the hit rises to 60 and
  // the buff is ending.
  bench.Check(R"(
    tr4304 | 4304=0 | hit=40                       -> damage 0
    tr5612 | 5612=9,0.5 | hit=40                   -> damage 60
    tr7002 | 7002=1 | hit=40                       -> false; damage 40
    tr7206 | 7206=0.5,0 | hurt=40                  -> false; damage 20
    tr7301 | 7301=0.5,0 | hurt=40                  -> damage 20
    tr7301 | 7301=0.5,99 | hurt=40                 -> false; damage 40
    tr7304 | 7304=0.5 | hurt=40                    -> false; damage 40
    tr7305 | 7305=0.5 | hurt=40                    -> damage 20
    tr8203 | 8203=0.5 | hit=40                     -> damage 60
    tr8311 | 8311=0.5,0 | hurt=40                  -> damage 20; blocked
    tr8320 | 8320=30 | hurt=40                     -> false; damage 10
    tr8320 | 8320=50 | hurt=40                     -> false; damage 0
    tr8320 | 8320=30 | hurt=0                      -> false; damage 0
    tr8510 | 8510=0.5,3 | hit=40                   -> hero: 85101 3 s x0.5 by hero; damage 40
    tr8510 | 8510=0.5,3 | hit=40 | hero+85101=3    -> hero: 85101 3 s by hero ending; damage 60
  )",
              ScriptBench::Kind::Trigger);
}

TEST(TriggerFuncs, RewardHitsAndStates) {
  ScriptBench bench;
  // Here the second value often chooses the outcome. tr8318 gives 83181_count for 5 s with 1, but
  // 83181 for 6 s with 0, so each branch takes its own duration. tr5046 gives 50461 with 0 and
  // removes it with 1. tr5102 with 0.5 still gives its buff, only as x0, which is not the same as
  // giving none. tr5113 gives nothing for a hit of 0.5.
  bench.Check(R"(
    tr5113 | 5113=2 | hit=40                       -> false; hero: 51131 2 s by hero; damage 40
    tr5113 | 5113=2 | hit=0.5                      -> false; damage 0.5
    tr5046 | 5046=9,0,1                            -> hero: 50461 999 s x0 by hero
    tr5046 | 5046=9,1,1 | hero+50461=999           -> false; hero: no 50461
    tr5050 | 5050=1,2 | hit=40                     -> foe: 50501_hit_near 2 s by hero; damage 40
    tr5102 | 5102=3,1                              -> hero: 51021 999 s x3 by hero
    tr5102 | 5102=3,0.5                            -> hero: 51021 999 s x0 by hero
    tr7207 | 7207=2 | hit=40                       -> foe: 72071 0.05 s x2 by hero; damage 40
    tr8318 | 8318=2,1,5,6 | hit=40                 -> false; foe: 83181_count 5 s x2 by hero; damage 40
    tr8318 | 8318=2,0,5,6 | hit=40                 -> false; foe: 83181 6 s x2 by hero; damage 40
    tr8204 | 8204=2                                -> hero: 82041 999 s x0 by hero
  )",
              ScriptBench::Kind::Trigger);
}

TEST(TriggerFuncs, ReachOtherPassives) {
  ScriptBench bench;
  // tr5036 and tr5036old read the same passive differently: the old one answers false at 99 and
  // gives the buff at 100. The x7 in both stands in neither row's values. tr6439 gives its buff
  // only together with 6440.
  bench.Check(R"(
    tr5036 | 5036=2                                -> hero: 50361 2 s x7 by hero
    tr5036old | 5036=99                            -> false
    tr5036old | 5036=100                           -> hero: 50361 999 s x7 by hero
    tr5034 | 5034=2,3 | hurt=0                     -> false; damage 0
    tr6439 | 6439=1                                -> false
    tr6439 | 6439=1 | 6440=1                       -> hero: rc_3024_sp 9999 s by hero
    tr6523 | 6523=1 | hero+selka_shield=5,2,3      -> nothing
    tr8302 | 8302=1,0,3                            -> false
    tr8604 | 8604=1,0,3                            -> nothing
  )",
              ScriptBench::Kind::Trigger);
  // The outcome is left open here; only the absence of errors counts.
  bench.Run("tr90031 | 9003=1 | hit=40", ScriptBench::Kind::Trigger);
  EXPECT_EQ(bench.errors, "");
}

TEST(TriggerFuncs, AreBlessings) {
  ScriptBench bench;
  // A buff given with "hero+" or "foe+" is there before the function runs. So tr2143 can show that
  // it takes 21431 away, and tr2429 that it sets off 24291_boom on a foe who already has 24291,
  // where otherwise it gives 24291 for 3 s.
  bench.Check(R"(
    tr2143 | 2143=2,1 | hero+21431=9               -> false; hero: no 21431
    tr2167 | 2167=2 | hit=40                       -> foe: 21521 2 s by hero; damage 40
    tr2211 | 2211=0.5 | hit=40                     -> damage 40
    tr2227 | 2227=1 | hit=40                       -> false; damage 40
    tr2235 | 2235=2,1,0,1,0,2                      -> false
    tr2429 | 2429=2,3,9 | hit=40                   -> foe: 24291 3 s by hero; damage 40
    tr2429 | 2429=2,3,2 | hit=40 | foe+24291=9     -> foe: 24291_boom 1 s x2 by hero; damage 40
    tr2441 | 2441=2,3                              -> hero: 24411 3 s x2 by hero
    tr2463 | 2463=1                                -> nothing
    tr2801 | 2801=2 | hit=40                       -> hero: 2203 2 s by hero; damage 40
    tr2901 | 2901=1 | hit=40                       -> false; damage 40
    tr2902 | 2902=1 | hit=40                       -> damage 40
  )",
              ScriptBench::Kind::Trigger);
  // The two rows for tr3242 show its mark at work: the first hit puts 32421_target on the foe, and
  // a foe who still has it gets no further buffs. tr3434 lasts 1.1 s although 3 is among its
  // values, so that number is not the duration here.
  bench.Check(R"(
    tr3209 | 3209=2,2 | hit=40                     -> foe: 32091 0.05 s x-2 by hero; damage 40
    tr3215 | 3215=2,0.5                            -> hero: 32151 999 s x0 by hero
    tr3242 | 3242=1 | hit=40                       -> false; hero: 32421 0.05 s; foe: 32421_target 0.1 s; damage 40
    tr3242 | 3242=1 | hit=40 | foe+32421_target=9  -> damage 40
    tr3328 | 3328=1,1 | hit=40                     -> false; damage 40
    tr3355 | 3355=1 | hit=40                       -> foe: 33551_Stack 99 s by hero; damage 40
    tr3413 | 3413=1,0.25,1 | hero+34131=9          -> false; hero: no 34131
    tr3431 | 3431=1,3,10 | hit=40                  -> hero: 34311 3 s x0 by hero; damage 40
    tr3433 | 3433=2,3 | hit=40                     -> foe: 34331 3 s x2 by hero; damage 40
    tr3434 | 3434=2,3 | 9001=1 | hit=40            -> foe: 34341 1.1 s x2 by hero; damage 40
    tr3521 | 3521=2,1,1                            -> false; hero: 35211 9999 s x2 by hero
    tr3527 | 3527=2,1 | hurt=40                    -> foe: 35021 2 s by hero; damage 40
  )",
              ScriptBench::Kind::Trigger);
  // Three values are given, yet the function must draw exactly once; its text is not compared.
  bench.Run("tr2116 | 2116=1,9,9", ScriptBench::Kind::Trigger);
  EXPECT_EQ(bench.draws, 1);
}

TEST(TriggerFuncs, SendOutBullets) {
  ScriptBench bench;
  // The counterpart to the loop below: with 0 instead of 1, tr1105 sends nothing.
  bench.Check(R"(
    tr1105 | 1105=0                            -> false
    tr1178 | 1178=1                            -> nothing
  )",
              ScriptBench::Kind::Trigger);
  // All four are given the same passive, 1105, whatever their own number. Only the beginning of
  // the text is compared, so further digits and all that follows may change without failing the
  // test.
  for (const char* name : {"tr1105", "tr1113", "tr1072", "tr1099"}) {
    EXPECT_TRUE(bench.Run(std::string(name) + " | 1105=1,1,1", ScriptBench::Kind::Trigger).starts_with("new 80000")) << name;
  }
}

}  // namespace
}  // namespace zarn
