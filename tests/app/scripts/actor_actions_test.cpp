/*
 * Runs script functions for buffs, answers to hits and changes of action against a table of
 * expected results. In a row the call comes first, then the given state between bars, then after
 * the arrow what the bench reports. Hero and foe are the two actors; "hit" is damage dealt to the
 * foe and "hurt" damage to the hero.
 */
#include "script_bench.h"

namespace zarn {
namespace {

TEST(ActorFuncs, TakeAndPassOnBuffs) {
  ScriptBench bench;
  // A given buff lists seconds, factor and layers. Four layers at 0.5 s each make the 2 s of 1102,
  // and five layers at a ratio of 0.5 make 2.5, which counts as 2. The upper bound of the
  // remaining time is excluded: 1.5 passes a maximum of 2, but 2 does not.
  bench.Check(R"(
    RemoveBuff buff:'1126' | hero+1126=9                                   -> hero: no 1126
    RemoveBuff buff:'1126',target:'Self' | hero+1126=9                     -> nothing
    RemoveBuff buff:'1126',target:'hit_targ' | foe+1126=9 | hit=40         -> foe: no 1126; damage 40
    ScanTargetAndEndBuff x:9,y:9,buff:'1126' | foe+1126=9                  -> foe: 1126 9 s by hero ending
    ScanTargetAndEndBuff x:9,y:9,buff:'1126',faction:'ally' | foe+1126=9   -> nothing
    BuffStackToBuffDur buff_A:'1126',buff_B:'1102',dur_stack:0.5 | hero+1126=9,1,4   -> hero: 1102 2 s by hero
    BuffStackToBuffDur buff_A:'1126',buff_B:'1102',dur_stack:2 | hero+1126=9,1,4 | hero+1102=5 -> nothing
    BuffStackToBuffStack buff_A:'1126',buff_B:'1102',stack_ratio:0.5 | hero+1126=9,1,5 -> hero: 1102 1 s 2 layers by hero; hero: 1126 9 s 5 layers by hero ending
    CheckBuffStack buff:'1126',buff_stack:3 | hero+1126=9,1,3              -> false
    CheckBuffStack buff:'1126',buff_stack:3 | hero+1126=9,1,2              -> nothing
    IfBuffTimeRemain buff:'1126',timeRemain_min:0,timeRemain_max:2 | hero+1126=1.5   -> nothing
    IfBuffTimeRemain buff:'1126',timeRemain_min:0,timeRemain_max:2 | hero+1126=2     -> false
  )");
}

TEST(ActorFuncs, AnswerHits) {
  ScriptBench bench;
  // A reduction of 0.5 turns 40 into 20, unless the foe carries 3006. The extra hit takes a
  // quarter of 40, so 10 HP, and only if the box reaches the foe, which stands on the positive
  // side of the hero.
  bench.Check(R"(
    FrontBehit damageReduction:0.5 | hurt=40                               -> damage 20; blocked
    FrontBehit damageReduction:0.5 | hurt=40 | foe+3006=9                  -> damage 40
    FrontBehit action:'attack1',cd:2 | hurt=40                             -> false; hero: does attack1; damage 0; blocked
    BehitAddBuff_weak_boss | hurt=40                                       -> false; damage 40
    BeHitWhenAddHp | hurt=40                                               -> damage 40
    BeHitWhenAddHp | hurt=100                                              -> hero: 2103_ChangeActStop 1.6 s by hero; damage 100
    ExtraHitTargetByBox x1:0,x2:9,y1:-1,y2:1,damage:0.25 | hit=40          -> foe: -10 HP; damage 40
    ExtraHitTargetByBox x1:-9,x2:0,y1:-1,y2:1,damage:0.25 | hit=40         -> damage 40
    HitTargetChangeDirIfTrigger trigger:21531 | hit=40                     -> damage 40
  )");
}

TEST(ActorFuncs, ChangeActions) {
  ScriptBench bench;
  // The row with scriptcd shows an order: the cooldown is given even though the missing buff then
  // stops the action. A trigger such as 21531 needs 2153 among the given state.
  bench.Check(R"(
    ChangeAction action:'attack1'                                          -> false; hero: does attack1
    ChangeAction action:'attack1',trigger:21531                            -> nothing
    ChangeAction action:'attack1',trigger:21531 | 2153=2                   -> false; hero: does attack1
    ChangeAction action:'attack1',buff:'1126'                              -> nothing
    ChangeAction action:'attack1',scriptcd:1,buff:'1126'                   -> hero: scriptcd 1 s by hero
    ChangeAction action:'nothing'                                          -> nothing
    ScanTargetAndChangeAction x:9,y:9,act:'attack1'                        -> false; hero: does attack1
    ScanTargetAndChangeAction x:0.1,y:9,act:'attack1'                      -> nothing
    ScanNoTargetAndChangeAction x:0.1,y:9,act:'attack1'                    -> false; hero: does attack1
    CheckPlayerSelfNearAndChangeAction x:9,y:9,act:'attack1',isNear:false  -> nothing
    CheckPlayerSelfNearAndChangeAction x:9,y:9,act:'attack1'               -> false; hero: does attack1
  )");
  bench.Run("ChangeAction action:'attack1',prob:0.5");
  // A chance costs exactly one random draw, whether or not the action follows.
  EXPECT_EQ(bench.draws, 1);
}

}  // namespace
}  // namespace zarn
