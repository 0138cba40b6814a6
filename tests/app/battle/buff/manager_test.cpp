/*
 * Checks the buff manager as a whole: which adds an actor refuses, how resistances, queues and
 * stacks work, which events end a buff, and how damage over time behaves when its victim dies.
 * Many cases aim at work done in the middle of other work, such as a buff added during an update
 * or a death caused by another death, and at pooled records that must start afresh. The last cases
 * follow changes of hit points to the numbers shown on screen.
 */
#include "buff_bench.h"

#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/overhead/damage_num_ui.h"
#include "engine/core/format.h"
#include "framework/native/criteria.h"

namespace zarn {
namespace {

TEST_F(BuffTest, ActorsRefuseWhatCannotReachThem) {
  Configure(R"({Idx: plain, Tags: fire}, {Idx: strong, AllowAddToInvincipal: 5, MaxArmorLevelFp: 3})");
  // Random numbers are on here, with a fixed seed, so that a draw shows as a changed state. Each
  // refusal below must come before the draw and leave the state as it was.
  BattleUtils::USE_RANDOM = true;
  BattleUtils::InitBattleRandom(7);
  const uint32_t start = BattleUtils::s_random.state;

  Fighter fighter;
  EXPECT_FALSE(Add(fighter, "unknown"));
  fighter.invincipal = 3;
  EXPECT_FALSE(Add(fighter, "plain"));
  fighter.armor = 4;
  // This buff may reach actors up to invincibility 5, so the 3 does not stop it. It fails on
  // armor, 4 against a maximum of 3.
  EXPECT_FALSE(Add(fighter, "strong"));
  fighter.armor = fighter.invincipal = 0;
  // Entry 0 belongs to fire, the tag of the plain buff. Invincibility and armor were reset just
  // before, so nothing else can refuse it.
  fighter.BuffMgr->BuffAttr.BuffResistance[0].ResistAdd = true;
  EXPECT_FALSE(Add(fighter, "plain"));
  fighter.Attr->SetResistance(ActorAttrResistance::NoBuff, true);
  EXPECT_FALSE(Add(fighter, "strong"));
  EXPECT_EQ(BattleUtils::s_random.state, start) << "only what gets so far draws a number";

  Fighter other;
  EXPECT_TRUE(Add(other, "plain"));
  EXPECT_NE(BattleUtils::s_random.state, start);
  EXPECT_EQ(fighter.Logger->Lines.back().Content, "Add buff strong get ActorAttrResistance.NoBuff: ");
}

TEST_F(BuffTest, ResistancesWeakenAndShorten) {
  Configure("{Idx: burn, Tags: 'fire,poison'}");
  Fighter fighter, caster;
  List<PlayerBuffResistance>& resistances = fighter.BuffMgr->BuffAttr.BuffResistance;
  // The entries follow the order of the tags, 0 for fire and 2 for poison. Both halve the
  // strength, 8 to 2, but only fire shortens the time, 8 to 4.
  resistances[0].Enable = resistances[2].Enable = true;
  resistances[0].ResistStr = resistances[2].ResistStr = Fp::Point5;
  resistances[0].ResistTime = Fp::Point5;
  const Ptr<Buff> buff = Add(fighter, "burn", 8, 8, 1, &caster);
  EXPECT_EQ(buff->Strength(), 2);
  EXPECT_EQ(buff->Duration(), 4);
}

TEST_F(BuffTest, WaitingAddsRunInTheNextUpdateWithThoseTheyBring) {
  Configure("{Idx: one}, {Idx: two}, {Idx: three}");
  struct Greedy : Fighter {
    void BuffChangedPostRefresh() override {
      BuffStartParam param;
      param.Idx = "three", param.Duration = 5;
      // True only after the first queued buff is on and before the second is. The third is thus
      // queued while the queue is being worked off, lands behind the second and must still be
      // added in the same update.
      if (BuffMgr->BuffExist("one") && !BuffMgr->BuffExist("two")) BuffMgr->AddBuffQueued(param);
    }
  } fighter;
  for (const char* idx : {"one", "two"}) {
    BuffStartParam param;
    param.Idx = idx, param.Duration = 5;
    fighter.BuffMgr->AddBuffQueued(param);
  }
  EXPECT_EQ(fighter.BuffMgr->Count(), 0);
  Run(fighter, Fp::Point1);
  EXPECT_EQ(fighter.BuffMgr->Count(), 3);
  EXPECT_EQ(fighter.BuffMgr->At(2)->Idx(), "three");
}

TEST_F(BuffTest, WhatOneWasGivenIsNothingToTheNext) {
  Configure("{Idx: stack, AddReplaceType: AddStack, MaxStack: 2}");
  Fighter fighter;
  const auto addThree = [&](const Ref<ParamSet>& parameters) {
    BuffStartParam param;
    param.Idx = "stack", param.Duration = 5, param.StrengthInit = 1, param.Stack = 1, param.ParamSet = parameters;
    for (int i = 0; i < 3; ++i) fighter.BuffMgr->AddBuff(param);
    const int32_t stack = fighter.BuffMgr->Find("stack")->Stack();
    fighter.BuffMgr->Remove("stack");
    Run(fighter, Fp::Point1);  // gives it back, to be used again
    return stack;
  };
  const auto more = MakeRef<ParamSet>();
  more->Set("OverrideMaxStack", 3);
  // The larger limit goes first on purpose. If the reused buff remembered its override, the second
  // round would reach 3 instead of the configured 2.
  EXPECT_EQ(addThree(more), 3);
  EXPECT_EQ(addThree(nullptr), 2);
}

TEST_F(BuffTest, WhatTheBuffsAddUpToFollowsThemAtOnce) {
  Configure(R"(
    {Idx: slow, Tags: ice, LogicArray: [{Type: MovSCRatio, ValueConstFp: -0.25}]},
    {Idx: slow2, Tags: 'ice,fire', LogicArray: [{Type: MovSCRatio, ValueConstFp: -0.25}]},
    {Idx: wall, LogicArray: [{Type: Armor, ValueConstFp: 1}]})");
  Fighter fighter;
  for (const char* idx : {"slow", "slow2", "wall"}) Add(fighter, idx)->Source = "Trigger12";
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.MoveSpeedRatio, Fp::Point5);
  // One common tag is enough, so slow2 goes although it is fire as well. The attributes are right
  // without an update in between.
  fighter.BuffMgr->RemoveByTagMask(Buff::TagMaskByTagName("ice"));
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.MoveSpeedRatio, 1);
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.ArmorAdd, 1);
  fighter.BuffMgr->RemoveBySource("");
  EXPECT_TRUE(fighter.BuffMgr->BuffExist("wall"));
  fighter.BuffMgr->RemoveBySource("Trigger12");
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.ArmorAdd, 0);
}

TEST_F(BuffTest, HeadTextAndBarShowTheFirstBuffs) {
  Configure(R"(
    {Idx: a, DisplayConf: {HeadText: A}}, {Idx: b, DisplayConf: {HeadText: B}},
    {Idx: c, DisplayConf: {HeadText: C}}, {Idx: d, DisplayConf: {HeadText: D}},
    {Idx: bar, MaxStack: 5, DisplayConf: {WarningBarValueType: Stack, WarningFillInvert: true}})");
  Fighter fighter;
  for (const char* idx : {"a", "b", "c", "d"}) Add(fighter, idx);
  // Only the first three texts fit, in the order in which the buffs were added.
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.HeadText, "A\nB\nC");
  Add(fighter, "bar", 5, 1, 3);
  Run(fighter, Fp::Point1);
  // The inverted bar shows 10000 - 3, with the stack taken as it is and not measured against the
  // MaxStack of 5.
  EXPECT_EQ(fighter.BuffMgr->BarStatus.WarningBarV, 9997);
  EXPECT_EQ(fighter.BuffMgr->BarStatus.WarningBarVMax, 10000);
}

TEST_F(BuffTest, BuffsEndWithWhatTheyHangOn) {
  Configure(R"(
    {Idx: change, StopCond: {EndStateChanged: true}}, {Idx: other, StopCond: {EndDifferentAction: true}},
    {Idx: attack, StopCond: {EndStateAttack: true}}, {Idx: listed, StopCond: {EndOnActionsList: [run]}},
    {Idx: unlisted, StopCond: {EndOnActionInclude: EndNotInclude, EndOnActionsList: [run]}},
    {Idx: behit, StopCond: {EndBeHit: true}}, {Idx: hit, StopCond: {EndHit: true}},
    {Idx: shield, StopCond: {EndOnShieldBreak: true}}, {Idx: stage, StopCond: {EndOnStageEnd: true}})");
  GameActionLogic run, slash;
  run.Name = "run", run.ActionType = ActionType::Run;
  slash.Name = "slash", slash.ActionType = ActionType::Attack;
  ActorHitResult blocked;
  blocked.BeHitType = BattleActorBehitType::Block;

  struct Case {
    std::function<void(BuffMgr&)> event;
    std::vector<const char*> ended;
  };
  using Stage = PlayerHitResultCalcStage;
  // A change from run to run counts as a state change and as entering a listed action, but not as
  // a different action. Slash is an attack and not in the list, so it ends "unlisted" and spares
  // "listed". Being hit ends a buff as early as PreCalc, whereas hitting does so at PostHit and
  // not at CalcDone. A blocked hit counts in both directions.
  const Case cases[] = {
      {[&](BuffMgr& mgr) { mgr.OnActionChanged(&run, &run); }, {"change", "listed"}},
      {[&](BuffMgr& mgr) { mgr.OnActionChanged(&run, &slash); }, {"change", "other", "attack", "unlisted"}},
      {[&](BuffMgr& mgr) { mgr.NotifyBehitCalcStage(&blocked, Stage::PreCalc); }, {"behit"}},
      {[&](BuffMgr& mgr) { mgr.NotifyHitCalcStage(&blocked, Stage::CalcDone); }, {}},
      {[&](BuffMgr& mgr) { mgr.NotifyHitCalcStage(&blocked, Stage::PostHit); }, {"hit"}},
      {[&](BuffMgr& mgr) { mgr.NotifyShieldBreak(); }, {"shield"}},
      {[&](BuffMgr& mgr) { mgr.NotifyFinishStage(); }, {"stage"}},
  };
  const char* all[] = {"change", "other", "attack", "listed", "unlisted", "behit", "hit", "shield", "stage"};
  for (size_t i = 0; i < std::size(cases); ++i) {
    SCOPED_TRACE(i);
    // A fresh actor with all nine buffs for each case, so that buffs which should survive are
    // checked as well.
    Fighter fighter;
    for (const char* idx : all) Add(fighter, idx);
    cases[i].event(*fighter.BuffMgr);
    std::vector<const char*> ended;
    for (const char* idx : all) {
      if (!fighter.BuffMgr->BuffExist(idx)) ended.push_back(idx);
    }
    EXPECT_EQ(ended, cases[i].ended);
  }
}

// ---- Hit points

constexpr const char* burn = R"(
  {Idx: burn, AddReplaceType: Replace, StopCond: {EndOnDie: true},
   LogicArray: [{Type: HPOT, ValueConstFp: -10, OverTimeUpdateIntervalFp: 1}]})";

TEST_F(BuffTest, DamageOverTimeComesInWholeIntervals) {
  Configure(burn);
  Fighter fighter;
  Add(fighter, "burn", 3);
  // 96 frames of 1/32 make exactly 3 seconds, as 1/32 has no rounding error in binary. The buff
  // has dealt three times 10 and is still there; the frame after ends it with a fourth.
  Run(fighter, Fp::One / 32, 96);
  EXPECT_EQ(fighter.Attr->HP(), 970);
  Run(fighter, Fp::One / 32);  // one more at the end
  EXPECT_EQ(fighter.Attr->HP(), 960);
  EXPECT_EQ(fighter.BuffMgr->Count(), 0);

  Add(fighter, "burn", 9);
  // A long frame deals a single tick: 2.5 seconds cost 10, not 20. The interval left over is made
  // up for in the next frame, short as it is.
  Run(fighter, Fp::Two + Fp::Point5);
  EXPECT_EQ(fighter.Attr->HP(), 950);
  Run(fighter, Fp::Point1);
  EXPECT_EQ(fighter.Attr->HP(), 940);
}

TEST_F(BuffTest, ABurnThatKillsDoesNotGoOnInTheNextOne) {
  Configure(burn);
  Fighter victim;
  Hero killer;
  victim.Attr->SetHP(5);
  Add(victim, "burn", 9, 1, 1, &killer);
  // Who has killed burns for it, maybe with the very same record.
  victim.onDeath = [&] { Add(killer, "burn", 9); };
  Run(victim, 1);
  EXPECT_EQ(victim.killer, &killer);
  EXPECT_EQ(victim.BuffMgr->Count(), 0);
  // The victim's update is still running when the killer gets its burn. If both share a record,
  // the time of that update must not be added to the new buff.
  EXPECT_EQ(killer.BuffMgr->Find("burn")->TimeEllapsed, 0);
  // Just short of the interval of 1, so nothing may happen yet; the next 0.001 takes it over.
  Run(killer, Fp::Point99999);
  EXPECT_TRUE(killer.losses.empty());
  Run(killer, Fp::Point001);
  EXPECT_EQ(killer.losses.Count(), 1);
}

TEST_F(BuffTest, ADeathInsideADeathIsSeenThrough) {
  Configure(std::string(burn) + ", {Idx: curse, StopCond: {EndOnDie: true}}");
  Fighter first, second;
  for (Fighter* fighter : {&first, &second}) {
    fighter->Attr->SetHP(5);
    Add(*fighter, "burn");
    Add(*fighter, "curse");
  }
  // The second actor is updated and dies while the first is still removing its own buffs, so both
  // removals are open at once and must not disturb each other.
  first.onDeath = [&] { Run(second, 1); };
  Run(first, 1);
  EXPECT_EQ(first.BuffMgr->Count(), 0);
  EXPECT_EQ(second.BuffMgr->Count(), 0);
}

TEST_F(BuffTest, FastForwardDealsWhatIsLeft) {
  Configure(burn);
  Fighter fighter;
  Add(fighter, "burn", 4);
  Run(fighter, 1);
  fighter.BuffMgr->FastForwardAndTerminate(fighter.BuffMgr->Find("burn"));
  // The terms are the second already run, the three seconds left, and the extra tick at the end.
  EXPECT_EQ(fighter.Attr->HP(), 1000 - 10 - 30 - 10);
  // With an interval of 0 no number of ticks would use up the time, so the call has to come back
  // all the same.
  Configure("{Idx: endless, LogicArray: [{Type: HPOT, ValueConstFp: -10, OverTimeUpdateIntervalFp: 0}]}");
  fighter.BuffMgr->FastForwardAndTerminate(Add(fighter, "endless"));
  EXPECT_FALSE(fighter.BuffMgr->BuffExist("endless"));
}

TEST_F(BuffTest, InvincibleOnesKeepTheirHitPoints) {
  Configure(burn);
  Fighter fighter;
  Add(fighter, "burn");
  // Set after the add, since a buff that does not allow for invincibility would be refused at this
  // level.
  fighter.invincipal = 3;
  Run(fighter, 1);
  EXPECT_TRUE(fighter.losses.empty());
}

struct Numbers : DamageNumUICatogory {
  Ptr<DamageNumUI> ShowNumber(float value, float, float, float, bool, int32_t, EAttrElementType) override {
    // All four categories write into one text, each under the name of its object, which also keeps
    // the order of the numbers.
    shown += Format("{0}:{1} ", name(), value);
    return {};
  }
  static inline std::string shown;
};

TEST_F(BuffTest, ChangesOfHitPointsAreShownAsNumbers) {
  Numbers::shown.clear();
  const auto numbers = GameObject::Create("Numbers")->AddComponent<DamageNumUIRoot>();
  numbers->Normal = GameObject::Create("Normal")->AddComponent<Numbers>();
  numbers->Critical = GameObject::Create("Critical")->AddComponent<Numbers>();
  numbers->BeHit = GameObject::Create("BeHit")->AddComponent<Numbers>();
  numbers->Heal = GameObject::Create("Heal")->AddComponent<Numbers>();
  Fighter monster;
  monster.BehitBoxMgr = MakeOwn<ActorBehitBoxMgr>(&monster);
  Hero hero;
  hero.PlayerObjType = PlayerObjType::MainHero;
  const auto show = [](ActorBase& actor, float change, bool critical = false) {
    actor.BuffMgr->ShowHPChangeOnNumberUI(change, EAttrElementType::Fire, critical);
  };
  // Losses are shown without their sign. The -1 that follows leaves no number, and a critical hit
  // on the main hero goes to BeHit, not to Critical.
  show(monster, -1.5f);
  show(monster, -1);
  show(monster, -20, true);
  show(hero, -20, true);
  show(monster, 5);  // phones have no room for it
  Moxa::Criteria::MobileOptimize = false;
  show(monster, 5);
  monster.Attr->SetResistance(ActorAttrResistance::NoUIHitNumber, true);
  show(monster, 5);
  EXPECT_EQ(Numbers::shown, "Normal:1.5 Critical:20 BeHit:20 Heal:5 ");
  // The switch is global and has to be put back for other tests; a failed EXPECT does not skip
  // this line.
  Moxa::Criteria::MobileOptimize = true;
}

TEST_F(BuffTest, WithoutTagsThereAreNoResistances) {
  // Has to happen before the fighter is made, so that its manager finds no tags.
  BuffTagAsset::ClearCache();
  Fighter fighter;
  EXPECT_TRUE(fighter.BuffMgr->BuffAttr.BuffResistance.empty());
}

}  // namespace
}  // namespace zarn
