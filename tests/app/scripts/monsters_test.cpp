/*
 * Runs functions of monster and bullet scripts by name and compares what each one did with a
 * written line. The tables go through ScriptBench::Check, which resets the battle before each
 * line, so a line doesn't build on the one above it. Two tests drive a script by hand through Do,
 * because what they look for shows only after a further frame, or in a velocity, which the bench
 * doesn't tell.
 */
#include "app/battle/actor/actor_resource_manager.h"
#include "engine/graph/behaviour_tree.h"
#include "script_bench.h"

namespace zarn {
namespace {

TEST(Monsters, ShootAndMove) {
  ScriptBench bench;
  // Has to be handed in before Check, which runs its lines at once.
  ActorResourceManager::Instance()->RecycleBevTree(MakeRef<Treelet::BehaviourTree>(), "AI351101");  // of grown slimes
  // "no hero" behind ToBoss3 means that the hero was no longer active after the call. The next
  // line gets a new one, so bench.hero can be another object after a table than before it.
  bench.Check(R"(
    ukboss.Fenshen -> new 352601 at -4.16,0.05; 352601: 3004 999 s; 352601: 3005 999 s; 352601: weak_boss_guide 9999 s x0.2
    ukbossm.RandomAddBuff -> hero: 3011_red 999 s
    drill_bossbullet1.RegisterFollow -> hero: tags CircleFollow
    drill_bossbullet1.StartFollow -> false
    arboss2.attack1 id:351701,x:1,isLocal:true -> new 351701 at 1,0.05; 351701: 10311 99999 s x0.5
    arboss2.ToBoss3 -> new 351701 at 0,0.05; no hero
    arbullet2.TeleportAboveCaster x1:1,x2:2 -> hero: at 1.0001,0.05
    arbullet201.BehitNewBullet bullet_id:3526 | by bullet -> false; new 3526 at 0.12,0.05
    slm.Hit_slm_attack2_get_loop | hit=40 -> hero: 1100 0.5 s x40 by hero; damage 40
    slm.Hit_slm_attack2_get_loop_s | hit=40 | foe+slm_draw_blood=5 -> foe: 1103 0.5 s x0.05 by hero; hero: tags BigSlm; hero: 1102 0.5 s x0.05 by hero; damage 40
    slm.Hit_add_motion | hit=40 -> foe: nogravity 0.3 s by hero; damage 40
    slm.SummonSlm -> new 3512 at 1,20; new 3512 at 2,20; new 3512 at 3,20
    zz_rainbow.GenerateTipEnd -> hero: zz_rainbow_aim 999 s; new 3551 at 0,33.05
    zz_blue.RandomDeadEffect -> new 3551 at 0,1.05
    rotate_hammer.CreateHammerAndRotate -> new 9065 at 0,1.05
    trap_electric.GenerateRightTrap -> new 901220 at 7.2,0.05
    tentacle.Attack -> nothing
    tentacle.ChangeAction_tentacle -> hero: does dead
    su.SanBuff_8405 | hero+84051=5,3 -> hero: 84051 5 s x3 by hero ending; hero: 84051_dam 1 s x3 by hero
  )");
}

TEST(Monsters, AnswerHits) {
  ScriptBench bench;
  // A leading false is what the function returned, not a failure. "as slash" has to follow
  // hurt=40, whose hit it names. The foe stands 2 away: threshold 1 gives false, while 2 gives
  // true, told as nothing, so the limit itself still counts as near.
  bench.Check(R"(
    destroy_002.FrontBehit damageReduction:0.5 | hurt=40 -> damage 20; blocked
    destroy_002.FrontBehit damageReduction:0.5,action:'attack1',cd:2 | hurt=40 -> false; hero: does attack1; damage 20; blocked
    destroy_002.FrontBehit | hurt=40 | foe+3006=5 -> damage 40
    destroy_002.FrontBehit checkDam:true | hurt=0 -> damage 0
    mi.SetCounterAttackTarget | hurt=40 -> damage 40
    mi.ChangeActionandVictimActionByGroundorAir action:'attack1' | hit=40 -> damage 40
    mi.BlockBehitAndChangeAction actionName:'attack1' | hurt=40 | as slash -> hero: does attack1; damage 40
    mi.BlockBehitAndChangeAction actionName:'attack1' | hurt=40 | as slash | foe+3006=5 -> damage 40
    mibullet1.MiCreate4D | target -> hero: mi_D_cd 999 s; new 50340102 at 0,0.05
    mi.IsEnemyTargetNear threshold:1 | target -> false
    mi.IsEnemyTargetNear threshold:2 | target -> nothing
    mi.mi_TeleportToTarget offsetx:1 | target -> nothing
  )");
}

// Its jewels have their turn later in the frame, and the call may come after all moves.
TEST(Monsters, TakeAlongWhatFliesAroundThem) {
  ScriptBench bench;
  Ptr<BulletObj> jewel, other;
  // The bullets are made inside the call because Do removes all earlier ones before it runs this.
  bench.Do("target", [&](const Any&) {
    for (Ptr<BulletObj>* bullet : {&jewel, &other}) {
      *bullet = bench.battle->BulletMgr->CreateBulletByParams(bench.hero, 5001, {0, 3}, {1, 0}, 1, "fly", {}, {});
    }
    // Only this one gets the tag. The other flies the same way and serves as the measure.
    jewel->TagMgr->SetTags({"yasakani"});
    // Held by the bench, so that the script outlives the lambda and is still there in the frame
    // below.
    bench.script = ActorJs_Factory::GetPool("mi", "")->Create();
    bench.script->Actor = bench.hero;
    bench.script->OnCreate();
    return bench.script->EventCall("mi_TeleportToTarget", "offsetx:0.5", {});
  });
  bench.Frame();
  // The foe stands at 2, and 2 - 0.5 = 1.5.
  EXPECT_EQ(bench.hero->PositionFp().x, Fp(3) / 2);
  // Both started at the same place and fly alike, so the difference is just the hero's step from 0
  // to 1.5.
  EXPECT_EQ(jewel->PositionFp().x - other->PositionFp().x, Fp(3) / 2);
}

TEST(Monsters, BringShadowsAndBroods) {
  ScriptBench bench;
  // A count of 2.5 brings three. IsTargetExist tells nothing where it finds the foe, who stands in
  // front of the hero, and false for Back.
  bench.Check(R"(
    leiji.CreateShadowPlayer_leiji x:2,atkaddr:0 -> new 353201 at 2,0.05; 353201: 2206 9999 s x9
    leiji.CreateShadowPlayer_leiji_symmetry buff_finalchapter:'3006' -> new 353201 at 0,0.05; 353201: 1301 9999 s x-0.5; 353201: 2206 9999 s x9; 353201: 3006 9999 s
    leiji.IsTargetExist -> nothing
    leiji.IsTargetExist scan_type:'Back' -> false
    leiji.IsTargetExist faction:'all',scan_type:'Front' -> nothing
    leiji.ScanTargetAndCreateBullet bullet_id:3526,x1:-5,x2:5,y1:-5,y2:5 -> new 3526 at 0,0.05
    leiji.ScanBulletsAndCreateBullet bullet_id:3526 | by bullet -> new 3526 at 0.12,0.05; 3526: leiji_link 99999 s x0.5 by hero; no 5001
    nanbullet.Split2 Aup:'fly',Adown:'fly' | by bullet -> new 35660101 at 0.12,0.17; new 35660101 at 0.12,0.05
    zz_elite.DragMonsterToSelf -> false
    zz_elite.BoomGenZz count:2.5 -> new 355102 at -0.9999,0.03; new 355102 at -0.7055,0.03; new 355102 at 0.4119,0.03
  )");
}

// They climb no higher than 4 above the ground, but don't sink into what has no ground.
TEST(Monsters, FlyingHeadsStayLowUnlessThereIsNoGround) {
  ScriptBench bench;
  // The foe is 9 higher each time, so a fall can't come from following it.
  const auto riseFrom = [&](Fp height) {
    bench.Do("", [&](const Any&) {
      bench.hero->SetPositionFp({0, height});
      bench.foe->SetPositionFp({0, height + 9});
      bench.hero->TargetMgr->SetTarget(bench.foe);
      // Starts from rest, so that the sign of the result comes from this DoFollow alone.
      bench.hero->ActorPosition->ForceSetCurrentPhysicsVelocity({});
      const Ref<ActorJs_base> script = ActorJs_Factory::GetPool("respawn_head", "")->Create();
      script->Actor = bench.hero;
      script->OnCreate();
      script->EventCall("DoFollow", "dt:1", {});
    });
    // No frame has run since DoFollow, so this is the velocity it left.
    return bench.hero->ActorPosition->CurPhysicsVelocity().y;
  };
  EXPECT_GT(riseFrom(1), 0);
  // 8 is above the limit of 4, so the head goes down although its target is at 17. At 30 the limit
  // no longer holds.
  EXPECT_LT(riseFrom(8), 0);
  EXPECT_GT(riseFrom(30), 0);
}

}  // namespace
}  // namespace zarn
