/*
 * Checks the numbers an actor carries and the helpers that go along with it: attributes, facing,
 * casters, timing, hit history, countdowns, logs, scripts and modules. Fighter is a bare actor
 * that has only its attributes and notes the callbacks it gets; a test attaches further managers
 * where the code it exercises needs them. Most cases set a few values, make one change or pass
 * some time, and compare exactly, with a tolerance where fixed-point rounding shows. Script and
 * Module act on their owner from inside a callback, to check that lists may change while they are
 * being worked through.
 */
#include <gtest/gtest.h>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_delay_actions.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_js_factory.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/actor/modules/hang_modules.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/replace_category.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/scripts/actor_js_base.h"

namespace zarn {
namespace {

class Fighter : public ActorBase {
 public:
  Fighter() { Attr = MakeOwn<ActorAttrMgr>(this); }
  void OnMpChanged(Fp change, int32_t slot) override { mpChanges.push_back({change, slot}); }
  void OnDirChanged(Fp, Fp) override { ++turns; }
  // The comma applies the loss first and then returns the amount asked for, not what was left
  // after clamping.
  Fp DealDamage(ActorHpLoss loss) override { return Attr->ChangeHPBy(loss.HPDelta), loss.HPDelta; }

  // Final attributes come from the base set, and the cached ones from the final, so the three
  // steps go in this order. Current hit points are not set here; tests do that afterwards.
  void SetMaxHp(Fp hp) {
    Attr->OriAttr[EAttrType::MaxHp] = hp;
    Attr->FinalAttr.CaculateFinal(Attr->OriAttr);
    Attr->UpdateCachedAttr();
  }

  std::vector<std::pair<Fp, int32_t>> mpChanges;
  int turns = 0;
};

TEST(AttributesTest, HitPointsStayWithinTheirLimits) {
  Fighter fighter;
  ActorAttrMgr& attr = *fighter.Attr;
  attr.SetHP(5);
  EXPECT_EQ(attr.HPR(), Fp::Zero);  // nobody divides by no hit points at all

  fighter.SetMaxHp(100);
  attr.SetHP(150);
  EXPECT_EQ(attr.HP(), 100);
  EXPECT_TRUE(attr.IsHpMax());
  // The clamp narrows the range further: 150 would stop at the maximum of 100 but now stops at 50,
  // and -5 rises to 10.
  attr.HPClamp = {10, 50};
  attr.SetHP(150);
  EXPECT_EQ(attr.HP(), 50);
  attr.SetHP(-5);
  EXPECT_EQ(attr.HP(), 10);
}

TEST(AttributesTest, HitsThatWereRoundedDownBeatToo) {
  Fighter fighter;
  fighter.SetMaxHp(56);
  fighter.Attr->SetHPToMax();
  // 7/10 has no exact fixed-point value and is rounded down, so a hit is slightly less than 28 and
  // two hits leave a sliver of the 56. That remainder has to count as zero, or the fighter would
  // survive. The assertion below makes sure the rounding really occurs.
  const Fp hit = Fp(40) * (Fp(7) / Fp(10));
  ASSERT_LT(hit, 28);
  fighter.Attr->ChangeHPBy(-hit);
  fighter.Attr->ChangeHPBy(-hit);
  EXPECT_TRUE(fighter.Attr->IsHPZero());
}

TEST(AttributesTest, RatesAndPointsAddUpInTheirOrder) {
  FinalActorAttr attr;
  ActorAttrBaseSet base;
  base[EAttrType::MaxHp] = 100;
  base[EAttrType::HpRateEq2] = 1;
  base[EAttrType::HpAddPt] = 50;
  base[EAttrType::HpRateEq] = 1;
  base[EAttrType::HpRateLock] = Fp::Point5;
  attr.CaculateFinal(base);
  EXPECT_EQ(attr.HpMaxBeforeBattle, 200);
  // Points are added to the 200 before the lock rate raises the sum: (200 + 50) * 1.5 = 375.
  // Adding them last would give 350.
  EXPECT_EQ(attr[EAttrType::MaxHp], 375);
  EXPECT_THROW(attr[static_cast<EAttrType>(9999)], IndexError);
}

TEST(AttributesTest, ShieldsTellWhatTheyTook) {
  Fighter fighter;
  fighter.Attr->FinalAttr[EAttrType::MaxShield] = 40;
  fighter.Attr->SetShield(20);
  Fp change;
  // The second argument receives what was really changed: only 20 were there to take, and from 0
  // only 40 fit.
  fighter.Attr->ChangeShieldBy(-30, change);
  EXPECT_EQ(change, -20);
  fighter.Attr->ChangeShieldBy(100, change);
  EXPECT_EQ(change, 40);
  fighter.Attr->refitShieldOnMaxShieldChanged(0, 40, 0);  // one that was not there before is full
  EXPECT_EQ(fighter.Attr->Shield(), 40);
}

TEST(AttributesTest, MagicPointsBySlot) {
  Fighter fighter;
  ActorAttrMgr& attr = *fighter.Attr;
  attr.FinalAttr.MinMp = 5;
  attr.m_MaxMp[1] = 3;
  attr.SetMP(0, 1);
  // The minimum wins where it lies above the slot's maximum: 5, although the maximum is 3.
  EXPECT_EQ(attr.GetMP(1), 5);
  attr.m_MaxMp[2] = 10;
  attr.MpDecRate[2] = Fp::Point5;
  attr.SetMP(10, 2);
  // The slot's rate halves the loss, so -4 takes 2 from 10.
  attr.ChangeMPBy(-4, 2);
  EXPECT_EQ(attr.GetMP(2), 8);
  EXPECT_EQ(attr.GetMPMax(12), 100);
  attr.ChangeMPBy(-4, 12);
  // Setting points leaves no entry, only changing them does. Slot 12 was never set up; its change
  // of 0 is reported all the same.
  EXPECT_EQ(fighter.mpChanges, (std::vector<std::pair<Fp, int32_t>>{{-2, 2}, {0, 12}}));
}

TEST(AttributesTest, SanityIsReadInWholeNumbers) {
  Fighter fighter;
  fighter.Attr->SetSan(70);
  // The ratio is divided in whole numbers, so 70 of 100 gives 0 and only a full value gives 1.
  EXPECT_EQ(fighter.Attr->SanR(), Fp::Zero);
  fighter.Attr->SetSan(1000);
  EXPECT_EQ(fighter.Attr->San(), 100);
  EXPECT_EQ(fighter.Attr->SanR(), Fp::One);
}

TEST(ActorBaseTest, TurnsOnlyWhenItsDirectionChanges) {
  Fighter fighter;
  // Only the sign counts: 5 is the side the fighter already faces, so there is no turn. A
  // direction of 0 keeps the current one.
  fighter.SetDirFp(5);
  EXPECT_EQ(fighter.turns, 0);
  fighter.SetDirFp(-1);
  fighter.SetDirFp(0);
  EXPECT_EQ(fighter.turns, 1);
  EXPECT_EQ(fighter.DirFp(), -1);
  fighter.Attr->SetResistance(ActorAttrResistance::FixFace, true);
  fighter.SetDirFp(1);
  EXPECT_EQ(fighter.DirFp(), -1);

  fighter.SetPositionFp({10, 1});
  // Facing left mirrors x around the position: 10 - 2 = 8, while y is simply added: 1 + 3 = 4. The
  // way back has to undo both.
  EXPECT_EQ(fighter.TransformPointToGlobal({2, 3}), Fp2(8, 4));
  EXPECT_EQ(fighter.TransformPointToLocal({8, 4}), Fp2(2, 3));
}

TEST(AttributesTest, BuffsKeepThePartsOfHitPointsAndShield) {
  Fighter fighter;
  fighter.SetMaxHp(100);
  fighter.Attr->SetHP(50);
  PlayerBuffAttr buffs;
  buffs.HPMax = 100;
  buffs.ShieldMax = 40;
  // Hit points keep their share as the maximum goes from 100 to 200, so 50 becomes 100. A shield
  // whose maximum was 0 has no share to keep and starts full.
  fighter.Attr->RefreshWithBuffAttr(&buffs);
  EXPECT_EQ(fighter.Attr->HP(), 100);
  EXPECT_EQ(fighter.Attr->Shield(), 40);
  buffs.HPMax = 0;
  fighter.Attr->SetShield(20);
  buffs.ShieldMax = 80;
  // The maximum returns to 100 and half of it is 50 again. The shield goes from 20 of 40 to 40 of
  // 80.
  fighter.Attr->RefreshWithBuffAttr(&buffs);
  EXPECT_EQ(fighter.Attr->HP(), 50);
  EXPECT_EQ(fighter.Attr->Shield(), 40);
}

TEST(ActorBaseTest, InArenasFightersLieNearDeathFirst) {
  Fighter fighter;
  fighter.ActionMgr = MakeOwn<ActionMgr>(&fighter);
  fighter.BuffMgr = MakeOwn<BuffMgr>(&fighter);
  fighter.TargetMgr = MakeOwn<ActorTargetMgr>(&fighter);
  fighter.PVPActor = true;
  fighter.SetMaxHp(100);
  fighter.Attr->SetHP(5);
  // A blow that would kill leaves an arena fighter with 1 hit point and a separate pool, here 50,
  // which then drains.
  fighter.Attr->ChangeHPBy(-20);
  EXPECT_TRUE(fighter.nearDeath);
  EXPECT_EQ(fighter.Attr->HP(), 1);
  EXPECT_EQ(fighter.Attr->DeadHP(), 50);
  // The pool drains by whole seconds: half a second changes nothing, the second half takes 20. Two
  // more seconds use up the remaining 30, and the fighter is really dead.
  fighter.UpdateNearDeath(Fp::Point5);
  EXPECT_EQ(fighter.Attr->DeadHP(), 50);
  fighter.UpdateNearDeath(Fp::Point5);
  EXPECT_NEAR(static_cast<double>(fighter.Attr->DeadHP()), 30, 0.001);  // alone it goes fast
  for (int i = 0; i < 2; ++i) fighter.UpdateNearDeath(1);
  EXPECT_TRUE(fighter.realDead);
  EXPECT_FALSE(fighter.nearDeath);
  EXPECT_TRUE(fighter.Attr->IsHPZero());
}

TEST(ActorBaseTest, TheFirstCasterStaysWhenTheNearerOneDies) {
  Fighter hero, summoned, bullet;
  EXPECT_EQ(bullet.RootCaster(), &bullet);
  summoned.SetCaster(&hero);
  bullet.SetCaster(&summoned);
  // The nearer caster is forgotten, so the first one can no longer be found by going from caster
  // to caster; it has to be remembered separately.
  bullet.NotifyCasterDie(&summoned);
  EXPECT_FALSE(bullet.Caster());
  EXPECT_EQ(bullet.RootCaster(), &hero);
}

TEST(ActorTimingTest, AHitStopsBothClocksForAWhile) {
  Fighter fighter;
  fighter.ActionMgr = MakeOwn<ActionMgr>(&fighter);
  ActorTiming timing(&fighter);
  DeltaTimeAndScale frame;
  frame.SetRealTimeAndScale(Fp::Point1, 1);
  // The action stands still for 0.2 and the motion for 0.1. With frames of 0.1 that is two frames
  // and one, after which each clock gets the scale of 2 that was passed in.
  timing.SetHurtFreeze(Fp::Point2, Fp::Point1);
  std::vector<std::pair<Fp, Fp>> scales;
  for (int i = 0; i < 3; ++i) {
    timing.UpdateTiming(frame, 2, 0, 0, 0, 0);
    scales.emplace_back(timing.Output.ActionTime.TimeScale(), timing.Output.MotionTime.TimeScale());
  }
  EXPECT_EQ(scales, (std::vector<std::pair<Fp, Fp>>{{0, 0}, {0, 2}, {2, 2}}));

  fighter.ActionMgr->Time = 1;
  // The target is a point in the action's time, not a length: from 1 to 3 the next frame covers 2.
  timing.SetFastForwardTimeNextFrame(3);
  timing.UpdateTiming(frame, 1, 0, 0, 0, 0);
  EXPECT_NEAR(static_cast<double>(timing.Output.ActionTime.DeltaTime()), 2, 1e-6);
}

TEST(ActorBehitHistoryTest, HitsThatCountAsOneLandSoOften) {
  Fighter attacker, other;
  ActorBehitHistory history;
  // The last two arguments are how long the record lasts and how many hits it allows. The second
  // hit uses up the limit of 2, but only for the same attacker, action and id; after 1 second the
  // record has run out.
  history.AddBehitIdRec(&attacker, "slash", "h1", 1, 2);
  EXPECT_TRUE(history.CheckCanHit(&attacker, "slash", "h1"));
  history.AddBehitIdRec(&attacker, "slash", "h1", 1, 2);
  EXPECT_FALSE(history.CheckCanHit(&attacker, "slash", "h1"));
  EXPECT_TRUE(history.CheckCanHit(&attacker, "kick", "h1"));
  EXPECT_TRUE(history.CheckCanHit(&other, "slash", "h1"));
  history.DoUpdate(1);
  EXPECT_TRUE(history.CheckCanHit(&attacker, "slash", "h1"));
}

// ---- What goes along with an actor

TEST(ActorCountDownTest, NamedTimesRunOut) {
  Fighter fighter;
  // Setting a countdown writes a line to the log, which a bare Fighter does not have.
  fighter.Logger = MakeOwn<ActorLog>();
  ActorCountDown times(&fighter);
  times.SetCountDown("dash", 2);
  times.SetCountDown("none", 0);
  EXPECT_EQ(fighter.Logger->Lines[0].Content, "dash=2");
  times.DoUpdate(1);
  EXPECT_EQ(times.Count(), 1);
  EXPECT_EQ(times.GetCountDown("dash"), 1);
  EXPECT_EQ(times[0].ToString(), "cd [dash]=1.000");
  times.DoUpdate(1);
  // A countdown that has run out reads as 0, as a name without one does.
  EXPECT_EQ(times.GetCountDown("dash"), 0);
}

TEST(ActorLogTest, KeepsTheLastLines) {
  ActorLog log;
  for (int i = 0; i < 1201; ++i) log.Log("n", std::to_string(i));
  EXPECT_EQ(log.Lines.Count(), 1001);
  EXPECT_EQ(log.Lines[0].Content, "200");
  EXPECT_EQ(log.DumpToString({1}), "");
}

TEST(ReplaceCategoryTest, TheOldestPairCounts) {
  ReplaceCategory<std::string> names;
  names.AddItem("a", "b");
  names.AddItem("a", "c");
  names.AddItem("b", "d");
  // TryReplace changes the string it is given, so the lambda works on its own copy and returns
  // that. Replacement is a single step: "a" gives "b" and does not go on to "d".
  const auto replaced = [&](std::string name) { return names.TryReplace(name), name; };
  EXPECT_EQ(replaced("a"), "b");
  names.RemoveItem("a", "b");
  EXPECT_EQ(replaced("a"), "c");
  names.RemoveKey("a");
  EXPECT_EQ(replaced("a"), "a");
  EXPECT_EQ(replaced("b"), "d");
}

class Script : public ActorJs_base {
 public:
  bool EventCall(const std::string& name, const std::string&, const Any&) override {
    calls += name;
    // Clears the delayed calls while one of them is running.
    if (name == "reset") Actor->ActorDelayActions->Reset();
    return name != "refuse";
  }
  std::string calls;
};

TEST(ActorScriptTest, CallsReachTheActorsScript) {
  Fighter fighter;
  fighter.ActionMgr = MakeOwn<ActionMgr>(&fighter);
  fighter.initScript();
  ActorScriptMgr& scripts = *fighter.ScriptMgr;
  const auto idle = ActorJs_Factory::GetPool("nobody has one", "base");
  ASSERT_TRUE(scripts.BindingObjectCs());
  // The result has three values: 1 when the script agrees, 0 when it refuses, and -1 when no call
  // is made, as with an empty name or while the action manager skips script calls.
  EXPECT_EQ(scripts.CallWithParams("", ""), -1);
  const Ref<Script> script = MakeRef<Script>();
  script->Actor = &fighter;
  scripts.m_bindingObjectCs = script;
  EXPECT_EQ(scripts.CallWithParams("jump", ""), 1);
  EXPECT_EQ(scripts.CallWithParams("refuse", ""), 0);
  fighter.ActionMgr->SkipActionLogics = ActionMgrSkipLogicModule::ScriptCall;
  EXPECT_EQ(scripts.CallWithParams("jump", ""), -1);
  fighter.ActionMgr->SkipActionLogics = ActionMgrSkipLogicModule::None;

  // The later one first; what a call clears never runs.
  fighter.ActorDelayActions = MakeOwn<ActorDelayActions>(&fighter);
  script->calls.clear();
  // All three are due together and run from the last added to the first: "late", then "reset",
  // which removes "lost" before its turn.
  for (const char* name : {"lost", "reset", "late"}) fighter.ActorDelayActions->AddDelayCall(1, name, "");
  fighter.ActorDelayActions->UpdateDelayedFunction(1);
  EXPECT_EQ(script->calls, "latereset");

  const int before = idle->m_Pool.Count();
  // Releasing puts the bound script into the pool and takes its actor away. The pools outlive the
  // test, so they are cleared at the end.
  scripts.Release();
  EXPECT_EQ(idle->m_Pool.Count(), before + 1);
  EXPECT_FALSE(script->Actor);
  ActorJs_Factory::ClearAll();
}

class Module : public ActorBattleModuleBase {
 public:
  std::string ClassName() const override { return "Module"; }
  void Update(Fp) override {
    ++updates;
    // Takes this module out of the manager's list while that list is being updated.
    if (leaves) Owner->UnrefModule(Ref<ActorBattleModuleBase>(this));
  }
  void Release() override { ++releases; }
  int updates = 0, releases = 0;
  bool leaves = false;
};

TEST(ActorBattleModuleTest, ModulesMayLeaveWhileTheyWork) {
  Fighter fighter;
  ActorBattleModuleManager modules(&fighter);
  const Ref<Module> first = MakeRef<Module>(), second = MakeRef<Module>();
  for (const Ref<Module>& module : {first, second, second}) modules.RefModule(module);
  EXPECT_EQ(modules.FindModuleByName("Module"), first);
  first->leaves = true;
  modules.Update({});
  modules.Update({});
  // The first module leaves during its first update, and those after it must not be skipped: the
  // second is updated 2 * 2 = 4 times. Leaving does not call Release; Clear does, once for each
  // attachment.
  EXPECT_EQ(first->updates, 1);
  EXPECT_EQ(second->updates, 4);  // attached twice
  modules.Clear();
  EXPECT_EQ(first->releases, 0);
  EXPECT_EQ(second->releases, 2);
}

TEST(ActorBattleModuleTest, HoveringClosesAPartOfTheWay) {
  const auto part = [](Fp seconds) {
    return static_cast<double>(ActorBattleModule_HoverAtHeight::timeToApproachFactor(seconds, Fp::Point1));
  };
  EXPECT_EQ(part(0), 0);
  // For short times the part is close to time over duration, 0.005 / 0.1 = 0.05. Over a full
  // second that quotient would be 10, but the part stays below 1, so the way is not overshot.
  EXPECT_NEAR(part(Fp::Point005), 0.05, 1e-6);
  EXPECT_NEAR(part(1), 0.61258, 1e-4);
}

TEST(AttrUtilTest, RatesRaisePoints) {
  AttrUtil::PointMap map = AttrUtil::ToApMap({{EAttrPointType::Power, 60},
                                              {EAttrPointType::Power, 40},
                                              {EAttrPointType::PowerRate, 5000},
                                              {EAttrPointType::AllRate, 1000}});
  AttrUtil::AsFinal(map, 2000);
  // Equal types are summed first, 60 + 40 = 100. Rates count in ten-thousandths: 100 * (1 + 0.5 +
  // 0.1) = 160, and the 2000 passed in raises that by a fifth to 192.
  EXPECT_NEAR(map[EAttrPointType::Power], 192, 0.001);
  // Three types went in; AsFinal adds entries of its own to the map.
  EXPECT_EQ(map.size(), 6u);
  EXPECT_EQ(AttrUtil::GetRelateAttr(EAttrType::MaxHp), EAttrType::HpRateEq);
  EXPECT_EQ(AttrUtil::GetRelateAttr(EAttrType::Hp), EAttrType::None);
}

TEST(ActorUtilTest, AnglesAreExactAlongTheAxis) {
  EXPECT_EQ(ActorUtil::DeltaPos2Angle(Fp(-1), Fp(0)), 180);
  // No distance at all is treated like pointing left, so callers get 180 and not 0.
  EXPECT_EQ(ActorUtil::DeltaPos2Angle(Fp(0), Fp(0)), 180);
  EXPECT_EQ(ActorUtil::DeltaPos2Angle(Fp(1), Fp(0)), 0);
  EXPECT_NEAR(static_cast<double>(ActorUtil::DeltaPos2Angle(Fp(0), Fp(2))), 90, 0.001);
}

}  // namespace
}  // namespace zarn
