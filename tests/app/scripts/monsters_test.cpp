#include "script_bench.h"

namespace zarn {
namespace {

TEST(Monsters, SendBulletsOutOfTheGround) {
  ScriptBench bench;
  bench.Check(R"(
    lotus_green.SummonBullets                 -> ?
    lotus_green.SummonBulletsFix              -> ?
    rinko.SummonBullets num:5                 -> ?
    enemy.SummonBullets dam:2,act:'fly'       -> ?
    bigtree.BulletStoneRoll x:1               -> ?
  )");
}

TEST(Monsters, ShootAndMove) {
  ScriptBench bench;
  bench.Check(R"(
    ukboss2.FireBullets                       -> ?
    ukboss.Fenshen                            -> ?
    ukbossm.RandomAddBuff                     -> ?
    drill_bossbullet1.RegisterFollow          -> ?
    drill_bossbullet1.StartFollow             -> ?
    arboss2.attack1 id:351701,x:1,isLocal:true        -> ?
    arboss2.ToBoss3                           -> ?
    arbullet2.TeleportAboveCaster x1:1,x2:2   -> ?
    arbullet201.BehitNewBullet bullet_id:3526 | by bullet  -> ?
    slm.Hit_slm_attack2_get_loop | hit=40     -> ?
    slm.Hit_slm_attack2_get_loop_s | hit=40 | foe+slm_draw_blood=5  -> ?
    slm.Hit_add_motion | hit=40               -> ?
    slm.SummonSlm                             -> ?
    zz_rainbow.GenerateTipEnd                 -> ?
    zz_blue.RandomDeadEffect                  -> ?
    rotate_hammer.CreateHammerAndRotate       -> ?
    trap_electric.GenerateRightTrap           -> ?
    tentacle.Attack                           -> ?
    tentacle.ChangeAction_tentacle            -> ?
    su.SanBuff_8405 | hero+84051=5,3          -> ?
  )");
}

TEST(Monsters, AnswerHits) {
  ScriptBench bench;
  bench.Check(R"(
    destroy_002.FrontBehit damageReduction:0.5 | hurt=40      -> ?
    destroy_002.FrontBehit damageReduction:0.5,action:'attack1',cd:2 | hurt=40  -> ?
    destroy_002.FrontBehit | hurt=40 | foe+3006=5             -> ?
    destroy_002.FrontBehit checkDam:true | hurt=0             -> ?
    mi.SetCounterAttackTarget | hurt=40                       -> ?
    mi.ChangeActionandVictimActionByGroundorAir action:'attack1' | hit=40  -> ?
    mibullet1.MiCreate4D | target                             -> ?
    mi.IsEnemyTargetNear threshold:1 | target                 -> ?
    mi.IsEnemyTargetNear threshold:2 | target                 -> ?
    mi.mi_TeleportToTarget offsetx:1 | target                 -> ?
  )");
}

TEST(Monsters, Bosses) {
  ScriptBench bench;
  bench.Check(R"(
    leiji.CreateShadowPlayer_leiji x:2,atkaddr:0              -> ?
    leiji.CreateShadowPlayer_leiji_symmetry buff_finalchapter:'3006'  -> ?
    leiji.IsTargetExist                                       -> ?
    leiji.IsTargetExist scan_type:'Back'                      -> ?
    leiji.IsTargetExist faction:'all',scan_type:'Front'       -> ?
    leiji.ScanTargetAndCreateBullet bullet_id:3526,x1:-5,x2:5,y1:-5,y2:5   -> ?
    leiji.ScanBulletEarliestAndShan                           -> ?
    leiji.ScanBulletsAndCreateBullet bullet_id:3526 | by bullet  -> ?
    nanbullet.Split2 Aup:'fly',Adown:'fly' | by bullet        -> ?
    nanbullet.AUpCollide | by bullet                          -> ?
    nan_newbullet.LookAtTarget | by bullet                    -> ?
    zz_elite.RayCastAndDetermineStickTarget castLength:9      -> ?
    zz_elite.DragMonsterToSelf                                -> ?
    zz_elite.BoomGenZz count:2.5                              -> ?
    zz_elite.ScanAnyTargetAndPush ScanX:9,Duration:0.2        -> ?
    zz_elite.FallDownAttackWarn                               -> ?
  )");
}

}  // namespace
}  // namespace zarn
