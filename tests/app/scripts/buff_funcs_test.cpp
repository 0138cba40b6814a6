/*
 * Checks general buff functions, those of elements and talents, and those that guard their
 * carriers. The tables run one function per line on a calling buff written as
 * id=duration,strength,layers, and list the buffs, bullets and damage that must follow. The
 * KeptBuffs fixture covers functions whose result depends on earlier calls. It registers ids and
 * tags before adding buffs to the foe, then calls functions on one buff repeatedly and reads its
 * strength, time and parameters.
 */
#include "app/battle/buff/buff_tags.h"
#include "script_bench.h"

namespace zarn {
namespace {

using Kind = ScriptBench::Kind;

// The carrier's first buff is the one that calls.

TEST(BuffFuncs, GiveAndTakeBuffs) {
  ScriptBench bench;
  // Without a duration the new buff takes that of the caller, here 8 s, but neither its strength
  // nor its layers. v0 and v1 pick values of the passive: with 1042=4,6, dur:'v1' and str:'v0'
  // give 6 s and x4. Strengths multiply, so 3 on a caller of 2 gives x6. RemoveBuffIfNotAct looks
  // at act1 and act2 but not at act3, and AddBuffWhenHit without pl is an error.
  bench.Check(R"(
    AddBuff id:'1126' | hero+1102=8,2,3 -> hero: 1126 8 s by hero
    AddBuff id:'1126',duration:2,strength:3,stack:4,isSelfCaster:1 | by foe | foe+1102=8 -> foe: 1126 2 s x3 4 layers by foe
    AddBuff id:'1126',isCasterAddBuff:1 | by foe | foe+1102=8 -> hero: 1126 8 s by hero
    RemoveBuff | hero+1102=8 -> hero: no 1102
    RemoveBuff id:'1126' | hero+1102=8 | hero+1126=5 -> hero: no 1126
    RemoveBuffIfNotAct act1:'run' | hero+1102=8 -> hero: no 1102
    RemoveBuffIfNotAct act1:'run',act2:'stand' | hero+1102=8 -> nothing
    RemoveBuffIfNotAct act1:'run',act3:'stand' | hero+1102=8 -> hero: no 1102
    AddBuffIfTrigger trigger:10427,dur:'v1',str:'v0',id:'1126' | hero+1102=8 | 1042=4,6 -> hero: 1126 6 s x4 by hero
    AddBuffWhenHit pl:'Self',id:'1126',duration:2,strength:3 | hero+1102=8,2 | hurt=5 -> foe: 1126 2 s x6 by foe; damage 5
    AddBuffWhenHit pl:'Else',id:'1126',duration:2 | hero+1102=8,2 | hurt=5 -> damage 5
    AddBuffWhenHit pl:'Self' | hero+1102=8 -> error
    AddBuffWhenHitIfTrigger trigger:10421,dur:'v0',str:'v1',pl:'Target',id:'1126' | hero+1102=8 | 1042=4,6 | hit=5 -> foe: 1126 4 s x6 by hero; damage 5
    AddBuffRelationStrength id:'1126',strength:3 | hero+1102=8,2 -> hero: 1126 8 s x6
    AddBuffRelationStack id:'1126',stack_ratio:0.5 | hero+1102=8,2,3 -> hero: 1126 8 s
  )",
              Kind::Buff);
}

TEST(BuffFuncs, ActAndShoot) {
  ScriptBench bench;
  // The hero stands, so a check for 'stand' holds and one for 'run' does not. CreateBullet with a
  // trigger makes nothing while the hero lacks the passive. ToDarkDamage multiplies by its
  // strength: 50 x .5 = 25.
  bench.Check(R"(
    ChangeBuffWhenAction buff_check:'1126',act_check:'stand',buff_new:'1118',dur:3,str:2 | hero+1102=8 | hero+1126=5 -> hero: 1118 3 s x2 by hero
    ChangeBuffWhenAction buff_check:'1126',act_check:'stand',removeself:1 | hero+1102=8 | hero+1126=5 -> hero: no 1102
    ChangeBuffWhenAction buff_check:'1126',act_check:'run',buff_new:'1118' | hero+1102=8 | hero+1126=5 -> nothing
    CreateBullet bullet_id:800003,bullet_action:'fly',pos_x:1,pos_y:2,dir_x:1,tag:'mine' | hero+1102=8 -> new 800003 at 1,2.05
    CreateBullet bullet_id:800003,bullet_action:'fly',trigger:22353 | hero+1102=8 -> nothing
    ChangeAction action:'run',action_air:'jump' | hero+1102=8 -> hero: does run
    ToDarkDamage | hero+1102=8,.5 | hit=50 -> damage 25
    KillSelf | by foe | foe+1102=8 -> no foe
  )",
              Kind::Buff);
}

TEST(BuffFuncs, MeasureTheirCarriers) {
  ScriptBench bench;
  // Resistance of .2 works layer by layer: three layers leave 100 x .8 x .8 x .8 = 51.2. Nine
  // would leave about 13, but the damage stops at 40. It applies to the named actions and not to
  // others. Behit_2204 is a cap on one blow: 210 becomes 50, and 1 stays 1. Repeat_10391 turns
  // into its successor at 5 layers, not at 4.
  bench.Check(R"(
    Repeat_10051 | hero+1102=8,2 -> nothing
    Repeat_10391 | hero+10391=8,5,4 -> nothing
    Repeat_10391 | hero+10391=8,5,5 -> hero: 10391_Self 10 s; hero: no 10391
    Repeat_10461 | hero+1102=8 | 1046=1,3 -> hero: 10461_Self 3 s x3
    Repeat_10542 | hero+10542=8 | 1054=1,3 -> hero: 10542_Self 1 s x3; hero: no 10542
    Repeat_10711 | hero+1102=8,2 -> hero: 10611_Self 3 s x2
    BeHit_13181 | hero+1102=8,.2,3 | hurt=100 | as jn_skillB_hit -> damage 51.2
    BeHit_13181 | hero+1102=8,.2,9 | hurt=100 | as jn_skillB_hit -> damage 40
    BeHit_13181 | hero+1102=8,.2,3 | hurt=100 -> damage 100
    BeHit_damres act1:'a',act2:'b' | hero+1102=8,.2,3 | hurt=100 | as b -> damage 51.2
    Repeat_10651 | hero+1102=8,2 | 1065=.1 -> nothing
    Behit_13131 | hero+1102=8 | 5431=1 | hurt=100 -> hero: 1102 8 s by hero ending; hero: 13131_atk 5 s by hero; hero: 2001 0.5 s by hero; hero: 2301 0.5 s x9 by hero; hero: 3021 0.5 s by hero; damage 0; blocked
    Behit_13131 | hero+1102=8 | 5431=1 | foe+3006=5 | hurt=100 -> damage 100
    End2203 | hero+1102=8 | 1141=2,3 | 1143=4,5 | 2804=6 | 5021=7,8 -> hero: 11411 2 s x3 by hero; hero: 11431 4 s x5; hero: 11781 5 s by hero; hero: 50211 7 s x8 by hero; new 800002 at 2,0.05
    BeHit_22231_remove | hero+22231=8 | hurt=1 -> hero: 2206 0.5 s by hero; hero: no 22231; damage 1
    BeHit_22231_remove | hero+22231=8 | hurt=.5 -> damage 0.5
    Behit_2204 | hero+1102=8,50 | hurt=210 -> damage 50
    Behit_2204 | hero+1102=8,50 | hurt=1 -> damage 1
  )",
              Kind::Buff);
}

TEST(BuffFuncs, RunStatusesOfTheElements) {
  ScriptBench bench;
  // Here layers add up instead of multiplying: three of .2 leave 100 x (1 - .6) = 40, and the
  // fourth value of 2445 raises that to 50. Repeat_33651 gives .25 s a layer, so .75 s for three.
  // Repeat_2700 makes its bullet when an enemy is within the box: a width of 8 reaches the foe, a
  // width of 2 does not, and neither does a filter for allies.
  bench.Check(R"(
    Reapet_2102 | foe+2102=8,1,3 | by foe | 2216=2,3 -> foe: 2101 2 s by hero; foe: no 2102
    Reapet_2102 | foe+2102=8,1,2 | by foe | 2216=2,3 -> nothing
    End1124 | foe+1124=8,10,1 | by foe | 2504=0,5 -> foe: 1125 1 s x15 by hero
    End1124 | foe+1124=8,10,1 | by foe | 2505=0,5 -> foe: 1125 1 s x10 by hero
    Repeat_32361 | foe+1102=8 | by foe | 3236=1,2 -> foe: 32361 0.05 s x2 by hero
    Behit2101 | foe+2101=8 | by foe | 2235=0,0,0,0,4 | 2206=1 | 1144=.5 | hit=10 -> foe: 1122 1 s x7.5 by hero; damage 10
    Behit2101 | foe+2101=8 | by foe | 1144=.5 | hit=10 -> damage 10
    Behit_2102_kk | foe+2102=8 | by foe | 5831=2,3 | hit=10 | as a3upboom -> foe: 2102_kk_ot 2 s x3 by hero; damage 10
    BeHit_10001 | foe+10001=8,3 | by foe | 2133=2 | hit=10 | as lei6 -> foe: 10001_BeHitDamR 0.05 s x3 by hero; foe: 10001_BeHitSpeed 1 s x0.8 by hero; foe: 2100 2 s by hero; foe: no 10001; damage 10
    End_33601 | foe+33601=8,6 | by foe | 3360=1 -> foe: 33551 7.6667 s x0 by hero
    Repeat_24411 | hero+1102=8,2 | 2441=3,4,5 -> new 800001 at 0,0; 800001: 24411_end 5 s x0 by hero; 800001: 3003_zudang 6 s by hero
    End_32421 | hero+1102=8,1,7 | 3242=2,3,0,4,1 -> hero: 32421_CreateBullet 999 s x2 2 layers by hero
    End_32421 | hero+1102=8,1,7 | 3242=2,0,0,4,1 -> nothing
    BeHit_24451 | foe+1102=8,.2,3 | by foe | 2445=0,0,0,.5 | hit=100 | as hit_boom -> damage 50
    BeHit_24451 | foe+1102=8,.2,3 | by foe | hit=100 | as hit_boom -> damage 40
    Repeat_2700 sizex:8,sizey:4 | hero+1102=8 -> new 800004 at 0,0.8
    Repeat_2700 sizex:2,sizey:4 | hero+1102=8 -> nothing
    Repeat_2700 sizex:8,sizey:4,TargetFilter:'ally' | hero+1102=8 -> nothing
    Repeat_24121 | hero+1102=8 | 2412=0,2,3 -> new 800001 at 0,0.05; new 800001 at 0,0.05; new 800001 at 0,0.05
    Repeat_22131 | hero+1102=8,2 -> new 800003 at 0,0
    Repeat_22461 | foe+1102=8 | by foe -> new 800003 at 1.5,0; new 800003 at 2.5,0
    Repeat_33651 | foe+33651=8,3 | by foe | 3315=.25 -> foe: 33651_dam 0.75 s x3 by hero
    End_33551 | foe+33551=8,3 | by foe -> foe: 33551_dam 1 s x1040 by hero
  )",
              Kind::Buff);
}

TEST(BuffFuncs, GuardTheirCarriers) {
  ScriptBench bench;
  // Attackers with 3006 get through the block of 64011, and those with 3006_IgnoreDash through the
  // dodge. A dodge normally uses up its buff, but with 9114=1 the buff stays. Behit_80041 steps in
  // for a blow of 99999 and leaves one of 5 alone.
  bench.Check(R"(
    Repeat_80011 | hero+1102=8,.2 -> hero: 80011_losehp 0.9 s x0.2 by hero
    Repeat_80011 | hero+1102=8,1 -> nothing
    Behit_80041 | hero+1102=8,5 | hurt=99999 -> hero: 1102 8 s x5 by hero ending; hero: 2209 1.6 s x9 by hero; hero: 3018_stopAI_always 2 s by hero; hero: 80041_hp 2 s x5 by hero; damage 99999
    Behit_80041 | hero+1102=8,5 | hurt=5 -> damage 5
    Behit_dodge | hero+1102=8 | hurt=5 | as blow -> hero: 2207 8 s by hero; hero: no 1102; damage 0; missed
    Behit_dodge | hero+1102=8 | hurt=5 | foe+3006_IgnoreDash=3 | as blow -> damage 5
    Behit_dodge | hero+1102=8 | 9114=1 | hurt=5 | as blow -> damage 0; missed
    Behit_51171 | hero+1102=8 | hero+51171=5 | hurt=5 -> hero: 2206 0.1 s by hero; hero: no 51171; damage 0
    Behit_64011 | hero+1102=8 | 6401=0,2,3 | hurt=5 -> hero: 64011_atk 2 s x3 by hero; damage 0; blocked
    Behit_64011 | hero+1102=8 | 6401=0,2,3 | foe+3006=5 | hurt=5 -> damage 5
    Hit_weak_boss_guide | foe+1102=8,2 | by foe | hit=5 -> foe: 1102 8 s x2 by hero ending; foe: 2302_true 0.3 s by hero; foe: 3021 0.3 s by hero; foe: weak_boss 15 s by hero; damage 5
  )",
              Kind::Buff);
}

TEST(BuffFuncs, TurnLayersAndTalentsIntoOthers) {
  ScriptBench bench;
  // In 5113=0,4,3 the 3 is the number of layers needed and the 4 the seconds given, so two layers
  // do nothing. BehitRemoveStackAndChangeAction loses a layer per blow and changes the action when
  // the last one goes.
  bench.Check(R"(
    Start_51131 | hero+1102=8 | hero+51131=5,1,3 | 5113=0,4,3 -> hero: 2203 4 s by hero
    Start_51131 | hero+1102=8 | hero+51131=5,1,2 | 5113=0,4,3 -> nothing
    Start_50491 | hero+1102=8,3,2 -> hero: 50491_dam 8 s x1.5 by hero
    Behit_85121 | hero+1102=8,.1 | hurt=5 -> hero: 1102 8 s x0.1 by hero ending; hero: 85121_delayDam 999 s x10 by hero; damage 5
    End_85121 | hero+1102=8,20 -> hero: -20 HP
    BehitRemoveStackAndChangeAction NewAction:'run' | hero+1102=8,1,2 | hurt=5 -> hero: 1102 8 s by hero; damage 5
    BehitRemoveStackAndChangeAction NewAction:'run' | hero+1102=8,1,1 | hurt=5 -> hero: does run; hero: no 1102; damage 5
    Repeat_1204tkbullet2 | hero+1102=8,1,9 -> hero: 1102 8 s 8 layers by hero
    Repeat_1204tkbullet2 | hero+1102=8,1,8 -> hero: 1102 8 s 8 layers by hero ending
    Start_hz_HP_Aurora_Targ | foe+1102=8 | by foe | hero+hz_HP_Aurora=3,4 | 6620=0,2 -> hero: hz_HP_Aurora_Self_hp 0.5 s x4 by hero; hero: hz_HP_Aurora_Self_mp 0.5 s x2 by hero
    CreateShadowPlayer_tk | hero+1102=8 -> hero: tk_fenshenshuliang 8 s by hero; new 103501 at 0,0.05; 103501: shadow_player_tk 8 s by hero
  )",
              Kind::Buff);
}

// Buffs that keep something from one call to the next.
class KeptBuffs : public testing::Test {
 protected:
  ScriptBench bench;

  // The tag names must be known before Add turns a name into a mask.
  void SetUp() override { BuffTagAsset::SetTagGroup({"ice_jn", "poisondown"}); }
  // The tags are static and would otherwise stay behind for tests that run later in this process.
  void TearDown() override { BuffTagAsset::ClearCache(); }

  // The order counts: the id is made known first, because the next line writes into its
  // configuration, and the mask is written before the buff is added. The configuration belongs to
  // a shared manager, so the mask holds for the id and not just for this one buff. The foe carries
  // the buff and the hero is its caster.
  Ptr<Buff> Add(const char* id, Fp duration, Fp strength, const char* tag = "") {
    bench.KnowBuff(id);
    BuffConfigMgr::Instance()->m_BuffConfMap[id]->TagMask = Buff::TagMaskByTagName(tag);
    return bench.foe->BuffMgr->AddBuff(id, duration, strength, 1, bench.hero);
  }
  void Call(const Ptr<Buff>& buff, const char* function, const char* params = "") {
    BuffScriptMgr::CallWithParams(buff, function, MakeRef<ParamSet>(params), {});
    EXPECT_EQ(bench.TakeErrors(), "") << function;
  }
  Ptr<Buff> Find(const char* id) { return bench.foe->BuffMgr->Find(id); }
};

TEST_F(KeptBuffs, LongerIceTakesOverAndGoesOnAtTheSameTime) {
  const Ptr<Buff> start = Add("2107_start", 5, 1);
  // The ice that is already there has run for 1 of its 2 s when the longer one comes.
  Add("2107", 2, 1, "ice_jn")->TimeEllapsed = 1;
  Call(start, "Start_2107_start");
  // The length grows to 5 s while the second already spent still counts, which leaves 4 s and not
  // 5.
  EXPECT_EQ(Find("2107")->Duration(), 5);
  EXPECT_EQ(Find("2107")->TimeEllapsed, 1);
  EXPECT_FALSE(Find("3008_ice_jn_times"));
  // A shorter ice of 3 s must not cut the running one down.
  Call(Add("2107_start", 3, 1), "Start_2107_start");
  EXPECT_EQ(Find("2107")->Duration(), 5);
}

TEST_F(KeptBuffs, QuickerPoisonIsMeasuredByWhatItWasAtFirst) {
  bench.AddPassive(23161, {1});
  Add("weak", 9, 1, "poisondown");
  const Ptr<Buff> poison = Add("1119", 9, 10);
  for (int i = 0; i < 2; ++i) Call(poison, "Reapet_1119");
  // Two calls double 10 to 20 and not to 40, so the second call has to reckon from the first
  // strength and not from its own result.
  EXPECT_EQ(poison->Strength(), 20);
  EXPECT_EQ(poison->OverrideBuffLogicDamageInterval, Fp::Point5);
}

TEST_F(KeptBuffs, WayIsPaidWithTheNextStep) {
  bench.AddPassive(32261, {0, 0, 2, 1});  // two stretches at once, one payment
  const Ptr<Buff> buff = Add("3220", 99, 10);
  Call(buff, "Start_3220");
  // The foe moves 7 after the start has noted where it stood. Moving it earlier would count for
  // nothing.
  bench.foe->SetPositionFp(bench.foe->PositionFp() + Fp2{7, 0});
  Call(buff, "Reapet_3220", "move=2");
  // The first call merely gathers the way, and the payment comes with the next one, though the foe
  // hasn't moved again.
  EXPECT_FALSE(Find("32201_boom"));
  Call(buff, "Reapet_3220", "move=2");
  ASSERT_TRUE(Find("32201_boom"));
  // Two stretches at once make 2 x 10 = 20.
  EXPECT_EQ(Find("32201_boom")->Strength(), 20);
  // Of the 7, three stretches of 2 are used up and 1 is left for later.
  EXPECT_EQ(buff->ParamSet->GetFp("Sum"), 1);
  // The single payment allowed has been made, so the buff is brought to its end.
  EXPECT_LE(buff->TimeRemain(), Fp::Point01);
}

TEST_F(KeptBuffs, WayBeginsAnewWithItsBuff) {
  const Ptr<Buff> buff = Add("3220", 99, 10);
  Call(buff, "Start_3220");
  // Renews the buff without calling its start again. The calls that follow must not take an old or
  // missing starting point for a way that was covered.
  ASSERT_EQ(Add("3220", 99, 10), buff);
  for (int i = 0; i < 2; ++i) Call(buff, "Reapet_3220");
  EXPECT_FALSE(Find("32201_boom")) << "It stood still.";
}

TEST_F(KeptBuffs, HeroesRiseOnceMoreWhileTheyMay) {
  const Ptr<PlayerObj> hero = bench.hero;
  const Ptr<Buff> blessing = hero->BuffMgr->AddBuff("1102", 99, 1, 1, hero);
  // Calls the function with neither parameters nor context, and doesn't look at errors as Call
  // does.
  const auto strike = [&] { BuffScriptMgr::CallWithParams(blessing, "behit11361", {}, {}); };
  // Leaves exactly one rebirth whatever the hero begins with: if none remain, one is added.
  hero->Attr->SetExtraRebornCount(1 - hero->Attr->RebornRemain());
  strike();
  EXPECT_FALSE(hero->BuffMgr->Find("11362")) << "It is well.";
  // Health of 1 is low enough for the blessing to act, while the same strike at full health spent
  // nothing.
  hero->Attr->SetHP(1);
  strike();
  EXPECT_TRUE(hero->BuffMgr->Find("11362"));
  // The rebirth is used up and the blessing ends with it, so it can't act a second time.
  EXPECT_EQ(hero->Attr->RebornRemain(), 0);
  EXPECT_LE(blessing->TimeRemain(), Fp::Point01);
}

}  // namespace
}  // namespace zarn
