/*
 * Pins the comparisons in script functions, triggers and buffs, mostly with pairs of rows that
 * differ in one number on either side of a limit. Check takes plain functions by default, and
 * Kind::Trigger or Kind::Buff for the handlers of these. A passive is written as its number with
 * its values, a buff as duration, value and layers. Turning a "less than" into "at most", or the
 * other way round, is what these rows are meant to show, so a changed row means a changed rule.
 */
#include "script_bench.h"

// What happens just before a limit, at it, and behind it.

namespace zarn {
namespace {

using Kind = ScriptBench::Kind;

TEST(Limits, OfDistancesAndCounts) {  // the foe is 2 away, at the same height
  ScriptBench bench;
  // Both ends are left out: with the foe at exactly 2, neither 1 to 2 nor 2 to 3 holds it. The
  // same goes for distY:0, which fails at a height difference of 0. In the last row no target is
  // given, and even a distance of 9 does not help.
  bench.Check(R"(
    IsTargetDisXInX1X2 x1:1.99,x2:2.01 | target   -> nothing
    IsTargetDisXInX1X2 x1:2,x2:3 | target         -> false
    IsTargetDisXInX1X2 x1:1,x2:2 | target         -> false
    IsTargetYInY1Y2 y1:-0.01,y2:0.01 | target     -> nothing
    IsTargetYInY1Y2 y1:0 | target                 -> false
    IsTargetInRange RangeX:2.01,RangeY:0.01 | target -> nothing
    IsTargetInRange RangeX:2,RangeY:1 | target    -> false
    DistToTargetSmallerThan distX:2.01 | target   -> nothing
    DistToTargetSmallerThan distX:2 | target      -> false
    DistToTargetSmallerThan distX:2.01,distY:0 | target -> false
    DistToTargetSmallerThan distX:9               -> false
  )");
  // At exactly 2 none of the four fires. 5025, 7301 and 8311 need the foe to be farther away than
  // their second value, so 1.99 works and 2 does not; 7302 is the opposite and needs it nearer, so
  // 2.01 works.
  bench.Check(R"(
    tr5025 | 5025=3,1.99 | hit=40                 -> foe: 50251_target 0.01 s x3 by hero; damage 40
    tr5025 | 5025=3,2 | hit=40                    -> false; damage 40
    tr7301 | 7301=0.5,1.99 | hurt=40              -> damage 20
    tr7301 | 7301=0.5,2 | hurt=40                 -> false; damage 40
    tr7302 | 7302=0.5,2 | hurt=40                 -> damage 40
    tr7302 | 7302=0.5,2.01 | hurt=40              -> damage 20
    tr8311 | 8311=0.5,1.99 | hurt=40              -> damage 20; blocked
    tr8311 | 8311=0.5,2 | hurt=40                 -> false; damage 40
  )",
              Kind::Trigger);
}

TEST(Limits, OfHeights) {
  ScriptBench bench;
  bench.Check(R"(
    IsOnGround | up=.29                           -> nothing
    IsOnGround | up=.31                           -> false
  )");
  // 9115 and 9116 split the same height between them: above it the first halves the damage, below
  // it the second does. A change to the height in one has to be made in the other to keep them
  // from overlapping.
  bench.Check(R"(
    tr5103 | 5103=.5 | up=.19 | hurt=40           -> false; damage 40
    tr5103 | 5103=.5 | up=.21 | hurt=40           -> damage 20
    tr8307 | 8307=2 | up=.24                      -> false
    tr8307 | 8307=2 | up=.26                      -> hero: 83071 0.05 s x2 by hero
    tr9115 | 9115=.5 | up=.24 | hurt=40           -> false; damage 40
    tr9115 | 9115=.5 | up=.26 | hurt=40           -> damage 20
    tr9116 | 9116=.5 | up=.24 | hurt=40           -> damage 20
    tr9116 | 9116=.5 | up=.26 | hurt=40           -> false; damage 40
  )",
              Kind::Trigger);
  bench.Check(R"(
    Repeat_24411 | hero+1102=8,2 | 2441=3,4,5 | up=2.49 -> new 800001 at 0,0; 800001: 24411_end 5 s x0 by hero; 800001: 3003_zudang 6 s by hero
    Repeat_24411 | hero+1102=8,2 | 2441=3,4,5 | up=2.51 -> nothing
  )",
              Kind::Buff);
}

TEST(Limits, OfDamage) {  // the hero has 100 hit points
  ScriptBench bench;
  // Shares are taken of the full 100 hit points, so 0.25 means 25. For 5114 a hit of exactly 25
  // counts, while 7206 wants more than that: 25 stays 25, but 26 is halved to 13. 4304 is a cap,
  // which turns 50 into 25 and leaves 24 alone. 9109 still answers a hit of 99 but not one of 100,
  // which would take the last hit point.
  bench.Check(R"(
    tr8320 | 8320=39.5 | hurt=40                  -> false; damage 0.5
    tr8320 | 8320=40 | hurt=40                    -> false; damage 0
    tr5113 | 5113=2 | hit=0.99                    -> false; damage 0.99
    tr5113 | 5113=2 | hit=1                       -> false; hero: 51131 2 s by hero; damage 1
    tr5114 | 5114=0.25,3 | hurt=24.9              -> false; damage 24.9
    tr5114 | 5114=0.25,3 | hurt=25                -> false; hero: 2203 3 s by hero; damage 25
    tr5117 | 5117=0.25,3 | hurt=25                -> false; hero: 2206 0.5 s by hero; hero: 5103 3 s by hero; hero: 51171 3 s by hero; damage 25
    tr5117 | 5117=0.25,3 | hurt=25 | hero+51171=5 -> false; damage 25
    tr4304 | 4304=0.25 | hurt=24                  -> damage 24
    tr4304 | 4304=0.25 | hurt=50                  -> damage 25
    tr7206 | 7206=0.5,0.25 | hurt=25              -> false; damage 25
    tr7206 | 7206=0.5,0.25 | hurt=26              -> false; damage 13
    tr9109 | 9109=2 | hurt=0.99                   -> false; damage 0.99
    tr9109 | 9109=2 | hurt=99                     -> hero: 91091 0.2 s x-1 by hero; damage 99
    tr9109 | 9109=2 | hurt=100                    -> false; damage 100
  )",
              Kind::Trigger);
  // Several of these ignore damage below 1, so 0.99 passes through and uses up nothing. End_85121
  // takes 99 of 100 hit points but does nothing when it would have to take all 100. For
  // BeHit_22271 the reduction grows with the layers up to the fourth value of 2419: one layer
  // takes off 0.25, while three would take off 0.75 and are held at 0.5.
  bench.Check(R"(
    Behit_80041 | hero+1102=8,5 | hurt=98.8       -> damage 98.8
    Behit_80041 | hero+1102=8,5 | hurt=98.91      -> hero: 1102 8 s x5 by hero ending; hero: 2209 1.6 s x9 by hero; hero: 3018_stopAI_always 2 s by hero; hero: 80041_hp 2 s x5 by hero; damage 98.91
    Behit_2204 | hero+1102=8,50 | hurt=1.01       -> damage 50
    Behit_51171 | hero+51171=5 | hurt=0.99        -> damage 0.99
    Behit_51171 | hero+51171=5 | hurt=1           -> hero: 2206 0.1 s by hero; hero: no 51171; damage 0
    End_85121 | hero+1102=8,99                    -> hero: -99 HP
    End_85121 | hero+1102=8,100                   -> nothing
    Behit_80351 | hero+1102=8,1,2 | hurt=0.99     -> damage 0.99
    Behit_80351 | hero+1102=8,1,2 | hurt=1        -> hero: 1102 8 s by hero; hero: 2001 0.1 s by hero; hero: 2301 0.1 s x9 by hero; damage 0
    Behit_86121 | hero+1102=8 | 8612=3 | hurt=0.99 -> damage 0.99
    Behit_86121 | hero+1102=8 | 8612=3 | hurt=1   -> hero: 1102 8 s by hero ending; hero: 2206 3 s by hero; damage 0
    BeHit_22271 | foe+1102=8,.25,1 | by foe | 2419=0,0,0,.5 | hit=100 | as icebullet_max_stack_boom -> damage 75
    BeHit_22271 | foe+1102=8,.25,3 | by foe | 2419=0,0,0,.5 | hit=100 | as icebullet_max_stack_boom -> damage 50
  )",
              Kind::Buff);
}

TEST(Limits, OfHitPoints) {
  ScriptBench bench;
  // 10651 counts whole steps of lost health: at .75 one quarter is gone and the value is 2, at .01
  // it is 0.99 / 0.25 = 3.96, so three steps and 6. 80011 and 91021 wait until a hit point would
  // remain: .24 needs more than .249. BeHit_91091 replaces the damage by all but one hit point,
  // whatever the hit was. End1124 adds its bonus, 10 + 5 = 15, below half, while End1126
  // multiplies, 10 * (1 + 1) = 20, above half.
  bench.Check(R"(
    Repeat_10051 | hero+1102=8,2 | hp=.5          -> nothing
    Repeat_10051 | hero+1102=8,2 | hp=.49         -> hero: 10051_add 1 s x2
    Repeat_10421 | hero+1102=8 | 1042=.25,2 | hp=.26 -> nothing
    Repeat_10421 | hero+1102=8 | 1042=.25,2 | hp=.25 -> hero: 10421_Self 3 s x2
    Repeat_10461 | hero+1102=8 | 1046=.5,2 | hp=.49 -> nothing
    Repeat_10461 | hero+1102=8 | 1046=.5,2 | hp=.5 -> hero: 10461_Self 3 s x2
    Repeat_10651 | hero+1102=8,2 | 1065=.25 | hp=.76 -> nothing
    Repeat_10651 | hero+1102=8,2 | 1065=.25 | hp=.75 -> hero: 10651_Self 3 s x2
    Repeat_10651 | hero+1102=8,2 | 1065=.25 | hp=.01 -> hero: 10651_Self 3 s x6
    Repeat_80011 | hero+1102=8,.24 | hp=.249      -> nothing
    Repeat_80011 | hero+1102=8,.24 | hp=.251      -> hero: 80011_losehp 0.9 s x0.24 by hero
    Repeat_91021 | hero+1102=8,.3 | hp=.309       -> nothing
    Repeat_91021 | hero+1102=8,.3 | hp=.32        -> hero: 91021_losehp 0.9 s x0.3 by hero
    BeHit_91091 | hero+1102=8 | hurt=250          -> damage 99
    BeHit_91091 | hero+1102=8 | hurt=40           -> damage 99
    BeHit_91091 | hero+1102=8 | hp=.5 | hurt=40   -> damage 49
    End_83191 | hero+1102=8,5 | 8319=0,0,0 -> new 1006 at 0,1.05
    End_83191 | hero+1102=8,5 | 8319=0,0,1 -> nothing
    Repeat_86111 | hero+1102=8 | 8611=2,.5 | hp=.5 -> nothing
    Repeat_86111 | hero+1102=8 | 8611=2,.5 | hp=.49 -> hero: 86111_addhp 0.9 s x2 by hero
    End1124 | foe+1124=8,10 | by foe | 2503=.5,5 | foe hp=.5 -> foe: 1125 1 s x10 by hero
    End1124 | foe+1124=8,10 | by foe | 2503=.5,5 | foe hp=.49 -> foe: 1125 1 s x15 by hero
    End1126 | foe+1126=8,10 | by foe | 3307=.5,1 | foe hp=.5 -> foe: 1126_dam 1 s x10 by hero
    End1126 | foe+1126=8,10 | by foe | 3307=.5,1 | foe hp=.51 -> foe: 1126_dam 1 s x20 by hero
    Reapet_2102 | foe+2102=8 | by foe | 2207=.5 | foe hp=.5 -> nothing
    Reapet_2102 | foe+2102=8 | by foe | 2207=.5 | foe hp=.49 -> foe: 1103 1 s x10 by hero
  )",
              Kind::Buff);
  // Being at exactly half counts for some and not for others: 1067, 5102, 5116, 5119, 7011, 8507,
  // 8058 and 8314 include it, while 1035, 5027, 7208 and 7209 do not. 5102 puts its buff on in
  // both rows, and only the value drops to 0 above half. 5116 and 5119 cap a hit of 30 at a
  // quarter of the full health, not of the current one, hence 25. 7011 also needs the foe to be
  // nearer than its third value, so 2 fails and 2.01 works.
  bench.Check(R"(
    tr1010 | 1010=2,3 | hit=40 | foe hp=.9998     -> false; damage 40
    tr1035 | 1035=.5,3 | hit=40 | foe hp=.5       -> false; damage 40
    tr1035 | 1035=.5,3 | hit=40 | foe hp=.51      -> hero: 10351 0.05 s x3; damage 40
    tr1067 | 1067=.5,2,3 | hurt=40 | hp=.51       -> false; damage 40
    tr1067 | 1067=.5,2,3 | hurt=40 | hp=.5        -> foe: 10001 3 s x2; damage 40
    tr1134 | 1134=.5,2 | hp=.5                    -> false
    tr5027 | 5027=.5 | hp=.5                      -> false
    tr5027 | 5027=.5 | hp=.49                     -> hero: 50271 1 s x7 by hero
    tr5102 | 5102=3,.5 | hp=.51                   -> hero: 51021 999 s x0 by hero
    tr5102 | 5102=3,.5 | hp=.5                    -> hero: 51021 999 s x3 by hero
    tr5116 | 5116=.5,.25 | hurt=30 | hp=.51       -> false; damage 30
    tr5116 | 5116=.5,.25 | hurt=30 | hp=.5        -> damage 25
    tr5119 | 5119=.5,.25 | hurt=30 | hp=.5        -> damage 25
    tr5119 | 5119=.5,.25 | hurt=30 | hp=.49       -> false; damage 30
    tr7011 | 7011=2,.5,2.01 | hit=1 | hp=.5       -> hero: 1102 0.5 s x2 by hero; damage 1
    tr7011 | 7011=2,.5,2 | hit=1 | hp=.5          -> damage 1
    tr7011 | 7011=2,.5,2.01 | hit=1 | hp=.51      -> false; damage 1
    tr7208 | 7208=2,.5 | hit=40 | foe hp=.5       -> false; damage 40
    tr7208 | 7208=2,.5 | hit=40 | foe hp=.49      -> foe: 72071 0.05 s x2 by hero; damage 40
    tr7209 | 7209=.5 | hit=40 | foe hp=.5         -> false; damage 40
    tr7209 | 7209=.5 | hit=40 | foe hp=.49        -> foe: 1103 0.05 s x0.5 by hero; damage 40
    tr8507 | 8507=.5 | hp=.49                     -> nothing
    tr8507 | 8507=.5 | hp=.5                      -> hero: 85071 0.5 s x50 by hero
    tr8058 | 8058=.5,.5 | hit=40 | hp=.49         -> damage 40
    tr8058 | 8058=.5,.5 | hit=40 | hp=.5          -> damage 60
    tr8201 | 8201=.5 | hp=.5                      -> false
    tr8201 | 8201=.5 | hp=.25                     -> hero: 82011 1 s x25 by hero
    tr8314 | 8314=.5,.5 | hit=40 | foe hp=.49     -> false; damage 40
    tr8314 | 8314=.5,.5 | hit=40 | foe hp=.5      -> damage 60
  )",
              Kind::Trigger);
}

TEST(Limits, OfShields) {
  ScriptBench bench;
  // 4108 wants a hit as large as the whole shield, so 39 against 40 gets no bonus. 4107 doubles
  // only the part that the shield takes: 50 of the hit use up a shield of 100, and of 80 the other
  // 30 count once, which makes 100 + 30 = 130.
  bench.Check(R"(
    tr4108 | 4108=.5 | hit=39 | foe shield=40     -> damage 39
    tr4108 | 4108=.5 | hit=40 | foe shield=40     -> damage 60
    tr4107 | 4107=1 | hit=49 | foe shield=100     -> damage 98
    tr4107 | 4107=1 | hit=50 | foe shield=100     -> damage 100
    tr4107 | 4107=1 | hit=80 | foe shield=100     -> damage 130
    tr1057 | 1057=.5,.5 | hit=49 | foe shield=50  -> false; damage 49
    tr1057 | 1057=.5,.5 | hit=80 | foe shield=50  -> false; damage 70
  )",
              Kind::Trigger);
  // 10531 compares the shield with half of the 100 hit points and needs more than that, so 50 is
  // not enough. For 10611 a shield of 1 will do.
  bench.Check(R"(
    Repeat_10531 | hero+1102=8,.5 | shield=50     -> nothing
    Repeat_10531 | hero+1102=8,.5 | shield=51     -> hero: 10531_Self 1 s
    Repeat_10611 | hero+1102=8,2 | shield=0       -> nothing
    Repeat_10611 | hero+1102=8,2 | shield=1       -> hero: 10611_Self 3 s x2
    Repeat_10711 | hero+1102=8,2 | shield=1       -> nothing
  )",
              Kind::Buff);
}

TEST(Limits, OfLayersAndStreaks) {
  ScriptBench bench;
  // The bench has to be told of this buff before the rows further down put it on the hero.
  bench.KnowBuff("85031");
  // Layers made from a ratio are rounded down, 5 * 0.5 giving 2, while counts of bullets are
  // rounded up, so 0.5 makes one and 1.5 makes two. The extra damage of Tr32681_BulletHit is 2
  // with the first layer, 4 with the fifth and 8 with the ninth, and the tenth adds no more.
  bench.Check(R"(
    CheckBuffStack buff:'1126',buff_stack:3 | hero+1126=5,1,2 -> nothing
    CheckBuffStack buff:'1126',buff_stack:3 | hero+1126=5,1,3 -> false
    BuffStackToBuffStack buff_A:'1118',buff_B:'1126',stack_ratio:0.5 | hero+1118=5,1,5 -> hero: 1118 5 s 5 layers by hero ending; hero: 1126 1 s 2 layers by hero
    Tr32681_BulletHit | by bullet | 3274=2 | hit=40 -> foe: 32741_HitStack 0.25 s x2 by hero; damage 42
    Tr32681_BulletHit | by bullet | 3274=2 | foe+32741_HitStack=.25,2,4 | hit=40 -> foe: 32741_HitStack 0.25 s x2 5 layers by hero; damage 44
    Tr32681_BulletHit | by bullet | 3274=2 | foe+32741_HitStack=.25,2,8 | hit=40 -> foe: 32741_HitStack 0.25 s x2 9 layers by hero; damage 48
    Tr32681_BulletHit | by bullet | 3274=2 | foe+32741_HitStack=.25,2,9 | hit=40 -> foe: 32741_HitStack 0.25 s x2 10 layers by hero; damage 48
    LightningShock Num:0                          -> nothing
    LightningShock Num:0.5                        -> new 800002 at 2,0.05
    TestDianQiu n:0                               -> nothing
    TestDianQiu n:1                               -> new 800002 at 0,0.05
    TestDianQiu n:1.5                             -> new 800002 at 0,0.05; new 800002 at 0,0.05
  )");
  // Kill_80571 ends its buff at 4 although the passive says 5, because the kill being handled is
  // one more. Start_85031 and Hit_85031 share the limit of 10: below it the first puts the buff
  // on, and from 10 on the second takes it off. BeHit_1402 holds three layers of 0.25 at max, so
  // 50 of 100 damage remain.
  bench.Check(R"(
    Start_51181 | hero+1102=8 | hero+51181=5,1,2 | 5118=0,4,3 -> nothing
    Start_51181 | hero+1102=8 | hero+51181=5,1,3 | 5118=0,4,3 -> hero: 2206 0.5 s by hero; hero: 5103 4 s by hero; hero: 51171 4 s by hero; hero: no 51181
    BeHit_1402 hitDataId:'blow',max:0.5 | foe+1102=8,.25,1 | by foe | hit=100 | as blow -> damage 75
    BeHit_1402 hitDataId:'blow',max:0.5 | foe+1102=8,.25,3 | by foe | hit=100 | as blow -> damage 50
    Start_70131 | hero+1102=8,2,2 | 7013=0,0,3,4  -> nothing
    Start_70131 | hero+1102=8,2,3 | 7013=0,0,3,4  -> hero: 70131_dam 4 s x2 by hero
    Kill_80571 | hero+1102=8 | 8057=0,5 | kills=3 -> nothing
    Kill_80571 | hero+1102=8 | 8057=0,5 | kills=4 -> hero: 1102 8 s by hero ending
    Start_85031 | hero+1102=8 | 8503=10,2 | combo=9 -> hero: 85031 999 s x2 by hero
    Start_85031 | hero+1102=8 | 8503=10,2 | combo=10 -> nothing
    Hit_85031 | hero+1102=8 | hero+85031=99 | 8503=10,2 | combo=9 -> nothing
    Hit_85031 | hero+1102=8 | hero+85031=99 | 8503=10,2 | combo=10 -> hero: no 85031
  )",
              Kind::Buff);
  // 5046 gives 2 for each hit of the combo, but not before the fourth and not above 9: 4 gives 8,
  // and 5 gives 9 instead of 10. 5039 fires at 3 kills for its third value of 3, while 8303 fires
  // at 2 for a 3, so they do not count the current kill alike.
  bench.Check(R"(
    tr1132 | 1132=1,3,2 | kills=4                 -> false; hero: 11321 999 s x2 by hero
    tr1132 | 1132=1,3,2 | kills=9                 -> false; hero: 11321 999 s x3 by hero
    tr5039 | 5039=2,4,3 | kills=2                 -> nothing
    tr5039 | 5039=2,4,3 | kills=3                 -> hero: 50391_skill 4 s x2 by hero
    tr5046 | 5046=9,4,2 | combo=3                 -> false
    tr5046 | 5046=9,4,2 | combo=4                 -> hero: 50461 999 s x8 by hero
    tr5046 | 5046=9,4,2 | combo=5                 -> hero: 50461 999 s x9 by hero
    tr8202 | 8202=.5,1 | hero+10111=9,1,2         -> hero: 82021 10 s by hero
    tr8202 | 8202=.5,1 | hero+10111=9,1,3         -> false
    tr8303 | 8303=2,3 | kills=1                   -> nothing
    tr8303 | 8303=2,3 | kills=2                   -> hero: 83031 999 s x2 by hero
  )",
              Kind::Trigger);
}

TEST(Limits, OfChances) {  // some include the draw itself, others don't
  ScriptBench bench;
  // In each pair the row with draw- has no effect of the trigger and the one with draw fires. 8506
  // brings health down to a quarter, hence -75. 8606 has the same aim: at .26 only 1 hit point is
  // taken, and at .25 none, but the buff 85061 still follows.
  bench.Check(R"(
    tr8301 | 8301=draw-,2                         -> false
    tr8301 | 8301=draw,2                          -> hero: 83011 0.05 s x2 by hero
    tr8010 | 8010=1,draw-                         -> false
    tr8010 | 8010=1,draw                          -> false; new 800002 at 0,0.05
    tr8506 | 8506=.25,draw-                       -> nothing
    tr8506 | 8506=.25,draw                        -> hero: -75 HP; hero: 85061 0.5 s by hero
    tr8606 | 8606=.25,1 | hp=.25                  -> hero: 85061 0.5 s by hero
    tr8606 | 8606=.25,1 | hp=.26                  -> hero: -1 HP; hero: 86061 0.5 s by hero
    tr8315 | 8315=draw-,3 | hit=40                -> false; damage 40
    tr8315 | 8315=draw,3 | hit=40                 -> false; foe: 2100 3 s by hero; damage 40
    tr2247 | 2247=draw-,3 | hit=40 | as ground_thorn -> false; damage 40
    tr2247 | 2247=draw,3 | hit=40 | as ground_thorn -> foe: 2101 3 s by hero; damage 40
    tr5121 | 5121=0,2,3,4 | hurt=40               -> foe: 2102_jn_start 3 s x4 by hero; damage 40
    tr5121 | 5121=1,2,3,4 | hurt=40               -> foe: 2102_jn_start 3 s x4 by hero; foe: 2107_start 2 s by hero; damage 40
  )",
              Kind::Trigger);
  bench.Check(R"(
    DudanDuye | 3325=0,0,2,3,draw-                -> nothing
    DudanDuye | 3325=0,0,2,3,draw                 -> new 800005 at 0,0.05; 800005: 33361 3 s by hero
  )");
}

TEST(Limits, OfDurations) {
  ScriptBench bench;
  // CheckPlayerTimeIn holds its limits against the tenths of a second: 2.3001 and 2.3999 both pass
  // as 3. IfBuffTimeRemain leaves out its maximum, so 5 - 3 = 2 fails and 1.99 passes, but
  // includes its lower limit, which acts as 1 when not given. A dur of 0 is used as it is, whereas
  // a durOverride of 0 leaves the dur of 2 in force.
  bench.Check(R"(
    IsOverTime time:2 | age=2                     -> false
    IsOverTime time:2 | age=2.01                  -> nothing
    CheckPlayerTimeIn min:3,max:3 | age=2.2999    -> false
    CheckPlayerTimeIn min:3,max:3 | age=2.3001    -> nothing
    CheckPlayerTimeIn min:3,max:3 | age=2.3999    -> nothing
    CheckPlayerTimeIn min:3,max:3 | age=2.4001    -> false
    IfBuffTimeRemain buff:'1126',timeRemain_max:2 | hero+1126=5 | ran=3 -> false
    IfBuffTimeRemain buff:'1126',timeRemain_max:2 | hero+1126=5 | ran=3.01 -> nothing
    IfBuffTimeRemain buff:'1126' | hero+1126=5 | ran=4 -> nothing
    IfBuffTimeRemain buff:'1126' | hero+1126=5 | ran=4.01 -> false
    BuffStackToBuffDur buff_A:'1118',buff_B:'1126',dur_stack:0.5 | hero+1118=5,1,4 -> hero: 1126 2 s by hero
    AddBuff buff:'1126',dur:0                     -> hero: 1126 0 s by hero
    AddBuff buff:'1126',dur:2,durOverride:0       -> hero: 1126 2 s by hero
  )");
  // Both 2203 handlers answer only a buff that ends early: after 7.5 of 8 s the remaining 0.5
  // becomes the value, and after the full 8 s nothing follows. End_33171 needs at least one layer
  // and gives 4 s for it and 2 s more for each further one, so 4, 6 and 8; five layers would make
  // 12 but stay at 8.
  bench.Check(R"(
    End_2203 | hero+1102=8 | ran=7.5              -> hero: teacherSkill_hb 5 s x0.5 by hero
    End_2203 | hero+1102=8 | ran=8                -> nothing
    End2203 | hero+1102=8 | ran=7.99              -> hero: 11781 5 s by hero
    End2203 | hero+1102=8 | ran=8                 -> nothing
    End_33171 | hero+1102=8,1,0 | 3317=0,1,4,9,2,.5 -> nothing
    End_33171 | hero+1102=8,1,1 | 3317=0,1,4,9,2,.5 -> hero: 33171_end 4 s by hero; new 800005 at 0,1.05
    End_33171 | hero+1102=8,1,2 | 3317=0,1,4,9,2,.5 -> hero: 33171_end 6 s by hero; new 800005 at 0,1.05
    End_33171 | hero+1102=8,1,3 | 3317=0,1,4,9,2,.5 -> hero: 33171_end 8 s by hero; new 800005 at 0,1.05
    End_33171 | hero+1102=8,1,5 | 3317=0,1,4,9,2,.5 -> hero: 33171_end 8 s by hero; new 800005 at 0,1.05
  )",
              Kind::Buff);
}

}  // namespace
}  // namespace zarn
