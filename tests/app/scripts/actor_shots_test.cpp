/*
 * Checks script functions that ask about targets, react to bullet hits, send bullets and summon
 * helpers. Most rows give a call, its starting state and the expected report, where "new" names a
 * created object and its place. The hero stands at 0 and the foe at 2, which explains most of the
 * positions. "by foe" or "by bullet" changes who runs the script, and 5001 is the bullet that does
 * so. Where the effect of repeated calls matters, a test makes them within a single Do.
 */
#include "script_bench.h"

namespace zarn {
namespace {

TEST(ActorFuncs, AskAndScan) {
  ScriptBench bench;
  // The foe is 2 away, so a range of 3 holds it and a range of 2 does not: the edge is excluded.
  // FarAwayFromPlayer puts the hero 3 from the foe, 2 - 3 = -1, and answers false without a
  // target.
  bench.Check(R"(
    IsTargetInRange RangeX:3,RangeY:1 | target                    -> nothing
    IsTargetInRange RangeX:2,RangeY:1 | target                    -> false
    IsTargetYInY1Y2 y1:0 | target                                 -> false
    IsSelf                                                        -> nothing
    IsSelf | by bullet                                            -> false
    NoTargetSwitch act:'attack1'                                  -> hero: does attack1
    NoTargetSwitch x1:0,x2:5,y1:-1,y2:1,act:'attack1'             -> nothing
    ScanPlayersAndReturn n:0                                      -> false
    FarAwayFromPlayer x:3                                         -> false
    FarAwayFromPlayer x:3 | target                                -> hero: at -1,0
    ScanTargetIfBeLook x:9,y:9,dist:5 | by foe                    -> nothing
  )");
}

TEST(ActorFuncs, HitWithBulletsOfPassives) {
  ScriptBench bench;
  // The numbers given to a passive supply the buff: 2286=0,0,0.5,3,2 yields 3 s, x0.5 and 2
  // layers, and a value of 2.7 counts as 2 layers. Without a hit the same call does nothing. Some
  // passives change the damage as well: 3258 with 0.1 turns 40 into 44, and 3274 with 10 turns it
  // into 50. The count of duye_dimian goes up by one, from 5 to 6 layers, and keeps its 9 s.
  bench.Check(R"(
    Tr11041_BulletHit | 1104=0,2 | by bullet | hit=40             -> foe: 2101 2 s by hero; damage 40
    Tr11041_BulletHit | 1104=0,2 | 2204=0,3 | by bullet | hit=40  -> foe: 2101 2 s 2 layers by hero; damage 40
    Tr22861_BulletHit | 2286=0,0,0.5,3,2 | by bullet | hit=40     -> foe: 2102 3 s x0.5 2 layers by hero; foe: 2102_cd 0.1 s by hero; damage 40
    Tr22861_BulletHit | 2286=0,0,0.5,3,2 | by bullet              -> nothing
    Tr33561_BulletHit | by bullet | hit=40                        -> foe: 33551 2147483648.0000(Inf) s x0 by hero; damage 40
    Tr22121_BulletHit | 2212=0,0.5,0,3,2.7,1 | by bullet | hit=40 -> foe: 2102 3 s x0.5 2 layers by hero; foe: 2102_cd 0.1 s by hero; damage 40
    Tr22121_BulletHit | 2212=0,0.5,0,3,2.7,1 | 2235=1 | by bullet | hit=40 -> foe: 2101 1 s by hero; damage 40
    Tr22151_BulletHit | 2215=1 | by bullet | hit=40               -> foe: 2102 3.5 s x0.08 by hero; foe: 2102_cd 0.1 s by hero; damage 40
    Tr21791_BulletHit | 2158=0,0,5 | foe+10001=9 | by bullet | hit=40 -> foe: no 10001; damage 40
    Tr21011_BulletHit | 2101=3,2 | by bullet | hit=40             -> foe: 10001 3 s x2; damage 40
    Tr24601_BulletHit | 3258=0.1,1,2 | by bullet | hit=40         -> 5001: 32581_count 1 s by hero; damage 44
    duye_dimian_BulletHit | 3335=0.1,5,3 | foe+30051_count=9,1,5 | by bullet | hit=40 -> foe: 30051 0.05 s x0 by hero; foe: 30051_count 9 s x0 6 layers by hero; damage 40
    Tr32431_BulletHit | 3252=1 | by bullet | hit=40               -> foe: 3027_noboss 0.3 s x0.75 by foe; damage 40
    Tr32681_BulletHit | 3274=10 | by bullet | hit=40              -> foe: 32741_HitStack 0.25 s x10 by hero; damage 50
    Tr35211_BulletHit | 3537=0,0.3,2,1 | by bullet | hit=40       -> hero: 35371 0.2 s by hero; foe: 35371 1 s by hero; new 800004 at 2,1.05; damage 40
    Teacher_jn_ice_sword | skill=4.5 | by bullet | hit=40         -> foe: 2107_start 4.5 s by hero; damage 40
    Teacher_jn_ice_sword | by bullet | hit=40                     -> foe: 2107_start 3 s by hero; damage 40
  )");
}

TEST(ActorFuncs, SendBullets) {
  ScriptBench bench;
  // Offsets follow the way the caster faces: the foe at 2 looks towards the hero, so pos_x:2 lands
  // at 0. Functions ending in _MustCreate send a bullet even if the scan finds no target, where
  // the plain ones send none. A fan of 2.5 makes three bullets, so here the fraction adds one.
  // skillAirRepeatBullet needs spacex, and GenerateCircleFollowBullet ignores a hit of only 0.5.
  // In the grid of randomBulletInRange both bullets lie 1 to either side of 0.12, and 2 below
  // 0.05.
  bench.Check(R"(
    CreateBullet bullet_id:800000,pos_x:2 | by foe                -> new 800000 at 0,0.05
    CreateBullet bullet_id:800000,targpos:1                       -> nothing
    CreateBullet bullet_id:800000,targpos:1,pos_x:1 | hit=40      -> new 800000 at 1,0.05; damage 40
    CreateBullet bullet_id:800000,trigger:21533                   -> nothing
    CreateBullet bullet_id:800000,trigger:21533 | 2153=4,2        -> new 800000 at 0,0.05
    CreateBullet bullet_id:800000,deltaH:0.8                      -> new 800000 at 0,0
    CreateBullet bullet_id:800000,pos_y:5,deltaH:0.8              -> nothing
    CreateBulletIfTriggerChange bullet_id:800000,trigger:21533    -> new 800000 at 0,0.05
    BulletFan bullet_id:800000,count:2.5,angle_interval:30        -> new 800000 at 0,0.05; new 800000 at 0,0.05; new 800000 at 0,0.05
    KillSelfAndCreateBullet bullet_id:800000,pos_x:1 | by bullet  -> new 800000 at 1,0.05; no 5001
    CreateBulletShootRootCasterTarget bullet_id:800000,cd:3 | target -> hero: mi_D_cd 3 s; new 800000 at 0,0.05
    CreateBulletAtMoveBound bullet_id:800000,front:true           -> new 800000 at 0,0.05
    ScanTargetAndCreateBullet bullet_id:800000,x:9,y:9            -> new 800000 at 2,0.05
    ScanTargetAndCreateBullet bullet_id:800000                    -> nothing
    ScanTargetAndCreateBullet_MustCreate bullet_id:800000,noPlayerPos_x:2 | by foe -> new 800000 at 0,0.05
    ScanTargetListAndCreateBullet bullet_id:800000,x:9,y:9,removebuff:'1126' | foe+1126=9 -> foe: no 1126; new 800000 at 2,0.05
    ScanTargetAndCreateBulletShoot bullet_id:800000               -> nothing
    ScanTargetAndCreateBulletShoot bullet_id:800000,x1:0,x2:9,y1:-1,y2:1,off_y:1 -> new 800000 at 0,1.05
    ScanTargetAndCreateBulletShoot_MustCreate bullet_id:800000    -> new 800000 at 0,0.05
    ScanTargetAndCreateBulletShoot_BackFirst bullet_id:800000,off_x:1 -> new 800000 at 1,0.05
    ScanTargetAndCreateBulletShoot_BackFirst bullet_id:800000,y_ignore:true | by foe -> new 800000 at 2,0.05
    randomBulletInRange bullet_id:800000,countx:2,county:1,xmin:-1,xmax:1,ymin:1,ymax:3 | by bullet -> new 800000 at 1.12,-1.95; new 800000 at -0.88,-1.95
    randomBulletInRange bullet_id:800000 | by bullet              -> error
    skillAirRepeatBullet bullet_id:800000,xmax:6,spacex:6 | by bullet -> new 800000 at 0.12,0.05
    skillAirRepeatBullet bullet_id:800000,xmax:6 | by bullet      -> nothing
    GenerateCircleFollowBullet | hit=40                           -> new 10380101 at 2,1.05; damage 40
    GenerateCircleFollowBullet | hit=0.5                          -> damage 0.5
    GenerateCircleFollowBullet_Morve3 offsetX:1 | by foe          -> new 3554 at 1,1.05
    DropendAndCreateBullet                                        -> new 10040101 at 0,0.05; new 10040101 at 0,0.05
    CreateXuanRen dam:1                                           -> new 800009 at 0,1.05
    Heidong_open | 3444=1                                         -> hero: 34351_big 999 s by hero
  )");
}

TEST(ActorFuncs, CountBulletsAndShotsInLine) {
  ScriptBench bench;
  // Repeats one call within a single Do, so the report covers the whole series and anything
  // remembered between the calls shows in it.
  const auto call = [&](const std::string& given, const std::string& name, const std::string& params, int times) {
    return bench.Do(given, [&](const Any&) {
      for (int i = 0; i < times; ++i) bench.caller->ScriptMgr->CallWithParams(name, params, {});
    });
  };
  // The third call finds two bullets already sent and adds none, because limit is 2.
  EXPECT_EQ(call("", "CreateBullet", "bullet_id:800000,limit:2", 3), "new 800000 at 0,0.05; new 800000 at 0,0.05");
  // Identical calls from one bullet land in different places, 6 apart as xmax says, so the
  // function keeps track of its earlier shots.
  EXPECT_EQ(call("by bullet", "skillAirRepeatBullet", "bullet_id:800000,xmax:6,spacex:3", 3),
            "new 800000 at 6.12,0.05; new 800000 at 0.12,0.05; new 800000 at 6.12,0.05");
}

TEST(ActorFuncs, SendWhatPassivesBring) {
  ScriptBench bench;
  // The second value given to 2286 or 2472 sets how many bullets come: 2286=1,1 sends one and
  // 2472=1,2 sends two, while 2286=1 without it sends three. CreateBullet_3321 replaces the
  // calling bullet with two others 0.5 apart, gives each the same four buffs and only then removes
  // 5001.
  bench.Check(R"(
    CreateBullet_2468 | 2468=1                                    -> new 800001 at -2,1.05
    CreateBullet_2286 | 2286=1,1                                  -> new 800003 at 0,1.05
    CreateBullet_2286 | 2286=1                                    -> new 800003 at 0,1.05; new 800003 at 0,1.05; new 800003 at 0,1.05
    CreateBullet_2472 | 2472=1,2                                  -> new 800001 at 0,0.05; new 800001 at 0,0.05
    CreateBullet_3321 | 3304=1,1 | by bullet                      -> new 800005 at 0.37,0.05; 800005: 33041 1.6 s by hero; 800005: 33041_count 1.6 s x0 by hero; 800005: 33211 999 s by hero; 800005: 33211_protect 0.3 s by hero; new 800005 at -0.13,0.05; 800005: 33041 1.6 s by hero; 800005: 33041_count 1.6 s x0 by hero; 800005: 33211 999 s by hero; 800005: 33211_protect 0.3 s by hero; no 5001
    AddBuffByTr3447 | 3447=0.1,2,3                                -> hero: 34471 1 s x0.1 by hero
    AddBuffByTr3447 | 3447=0.1,0,3                                -> hero: 34471 1 s x0 by hero
    AddBuffByTr3448 | 3448=1                                      -> foe: 34481 0.2 s x0.95 by hero
  )");
}

TEST(ActorFuncs, Summon) {
  ScriptBench bench;
  // Summoned by the foe at 2, an offset of 2 leads to 0, as with bullets. SummonNpc_ZzElite brings
  // nobody unless limit_num allows it. CreateIceRoleAndAction hands the hero's 1314 on to the new
  // 103501 with its factor of 2, but for 999 s instead of the 5 s given.
  bench.Check(R"(
    SummonNpc id:358001,new_pos_x:2,tag1:'x' | by foe             -> new 358001 at 0,0.05; 358001: 2209 1 s x9
    SummonNpc_ZzElite id:358001                                   -> nothing
    SummonNpc_ZzElite id:358001,limit_num:1                       -> new 358001 at 0,0.03; 358001: 2209 1 s x9
    SummonRespawnHead                                             -> new 358001 at 0,1.05
    EggsSummonZz num:2                                            -> new 398116 at 0.9659,0.0412; new 398116 at -0.9981,0.03
    CreateStuff id:358001,x:1                                     -> new 358001 at 1,0.05
    CreateIceRoleAndAction | hero+1314=5,2                        -> hero: 1112_mpSpeed 1.5834 s x0 by hero; new 103501 at 0,0.05; 103501: 1314 999 s x2 by hero; 103501: shadow_player_12411 7 s by hero
  )");
}

}  // namespace
}  // namespace zarn
