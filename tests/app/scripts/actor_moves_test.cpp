/*
 * Checks script functions that start skills, test resources and move actors, mostly as rows of
 * call, given state and result. Random draws and the motion of a thrown foe do not fit such rows,
 * so they are measured by direct calls on a bench.
 */
#include "app/scripts/runtime/buffs.h"
#include "script_bench.h"

namespace zarn {
namespace {

TEST(ActorFuncs, StartSkillsAndGiveResources) {
  ScriptBench bench;
  // A carried buff blocks the skill, but with buff_stack:2 a single layer is not enough to block.
  // In IfHaveAllTrigger a trigger of 0 counts as present.
  bench.Check(R"(
    ChangeSkill action:'attack1'                             -> false; hero: does attack1
    ChangeSkill action:'attack1',buff:'1126' | hero+1126=9   -> nothing
    ChangeSkill action:'attack1',buff:'1126',buff_stack:2 | hero+1126=9   -> false; hero: does attack1
    ChangeSkill action:'attack1',mpcheck:999                 -> nothing
    SkillGroupCheck fromSkillGroup:1,skillGroup:1,skillAction:'attack1'   -> nothing
    AddMPBall mp:5,trigger:21531                             -> nothing
    HasEnoughAp num:1                                        -> false
    CheckTriggerCD triggerid:21531                           -> false
    CheckTriggerCD triggerid:21531 | 2153=1                  -> nothing
    IfHaveAllTrigger trigger1:21531,trigger2:0 | 2153=1      -> nothing
    IfHaveAllTrigger trigger1:21531,trigger2:21541 | 2153=1  -> false
    UseHealthFlaskSucc                                       -> false
    AddComboNum num:3                                        -> error
  )");
}

TEST(ActorFuncs, MoveActors) {
  ScriptBench bench;
  // Away from the origin, so that "at 3,0" shows an omitted Y becoming 0 instead of staying 1.
  bench.hero->SetPositionFp({1, 1});
  // The time of a motion is distance over speed, 3 / 6 = 0.5 s, also for a negative distance. With
  // neither speed nor duration nothing happens.
  bench.Check(R"(
    SetPos X:3                                               -> hero: at 3,0
    AddMotion Distance:3,NoGravity:1                         -> nothing
    AddMotion Distance:3,Speed:6,NoGravity:1                 -> hero: nogravity 0.5 s by hero
    AddMotion Distance:-3,Speed:6,NoGravity:1                -> hero: nogravity 0.5 s by hero
    AddMotionIfFlyMonster Duration:1 | hit=40                -> false; damage 40
    AddMotionIfFlyMonster Duration:1                         -> error
    MoveToTargetPosIfTooFar globalX:50,globalY:1             -> hero: 3010_delete 1 s
    TeleportToMapElement name:'nowhere'                      -> error
    FlyingThunderGodActiveHit dur:1                          -> nothing
    StopMotionConvertToPhysicalVelocity                      -> nothing
  )");
  bench.Run("AddVelocity x:5,randX:1");
  EXPECT_EQ(bench.draws, 1);
  bench.Run("AddVelocity x:5");
  // The count of draws begins again with each Run, and without randX none is needed.
  EXPECT_EQ(bench.draws, 0);
}

TEST(ActorFuncs, PushFlyersLikeTheLastThrown) {
  // Tags the foe as a flyer, calls the function on the hero's scripts with a hit, and returns how
  // far the foe then moves along x. The start is read after the call, so only the motion of the
  // following frames counts.
  const auto fly = [](ScriptBench& bench, const std::string& function, const std::string& params) {
    bench.Do("hit=40 | target", [&](const Any& hit) {
      AddTag(bench.foe, "Fly");
      return bench.hero->ScriptMgr->CallWithParams(function, "Type:'ParabFree',Duration:1" + params, hit) == 1;
    });
    const Fp from = bench.foe->PositionFp().x;
    bench.Frame(5);
    return bench.foe->PositionFp().x - from;
  };
  Fp thrown;
  {
    ScriptBench bench;
    thrown = fly(bench, "AddMotionIfFlyMonster", ",Speed_x:6");
    EXPECT_NE(thrown, Fp::Zero);
    // No speed is passed here, so the one from the call before must be reused for the distances to
    // be equal.
    EXPECT_EQ(fly(bench, "AddMotionIfTargetIsFlyMonster", ""), thrown);
  }
  // The inner block has destroyed the first bench by now, so a remembered throw would have to come
  // from state outside it.
  ScriptBench next;
  EXPECT_EQ(fly(next, "AddMotionIfTargetIsFlyMonster", ""), Fp::Zero) << "each battle begins anew";
}

}  // namespace
}  // namespace zarn
