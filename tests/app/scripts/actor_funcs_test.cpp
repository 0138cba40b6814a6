/*
 * Checks the script functions that give buffs, each row naming a call, the state it starts from
 * and the buff that must appear, with its seconds, factor, layers and giver.
 */
#include "script_bench.h"

namespace zarn {
namespace {

TEST(ActorFuncs, GiveBuffs) {
  ScriptBench bench;
  bench.KnowBuff("1126");
  // Without a duration a buff lasts 1 s. The values 4,2 of 2153 become 4 s and x2, and durOverride
  // replaces only the time. Names like 'v1' count from zero: in 1,2.7,6 it is 2.7, cut to 2
  // layers.
  bench.Check(R"(
    AddBuff buff:'1126',dur:2.5                                  -> hero: 1126 2.5 s by hero
    AddBuff buff:'1126',trigger:21533 | 2153=4,2                 -> hero: 1126 4 s x2 by hero
    AddBuff buff:'1126',trigger:21533,durOverride:3 | 2153=4,2   -> hero: 1126 3 s x2 by hero
    AddBuff buff:'1126',trigger:21533                            -> nothing
    AddBuff buff:'1126',hit_target:true                          -> nothing
    AddBuff buff:'1126',hit_target:true | hit=40                 -> foe: 1126 1 s by hero; damage 40
    TargetAddBuff Buff:'1126',dur:2 | target                     -> foe: 1126 2 s x0 by hero
    AddHPBuffDelay num:0.5                                       -> hero: 1102 1 s x0.5
    ScanTargetAndAddBuff buff:'1126',sizex:8,sizey:8             -> foe: 1126 1 s
    ScanTargetNumAndCasterAddBuff buff:'1126',stack:2            -> hero: 1126 1 s 2 layers by hero
    AddBuff_teacher buff:'1126',durV:'v2',stackV:'v1' | skill=1,2.7,6 -> hero: 1126 6 s 2 layers by hero
    AddBuff_teacher buff:'1126',durV:'x2' | skill=1,2,3          -> hero: 1126 1 s by hero
    AddBuff buff:'1126',dur:'x'                                  -> error
  )");
}

}  // namespace
}  // namespace zarn
