/*
 * Lets one actor hit another and checks lost hit points, reaction, pushing, freezing and random
 * draws. Hits go through BattleDamage::ActorHitActor with shared hit data, which a test changes
 * before it calls Hit. To look into a hit while it is computed, At stores a function that the
 * registered script function TestHook runs at the chosen stage. Damage follows from the hero's
 * attack of 20 unless a skill price, armour or tags change it.
 */
#include "app/battle/action/conditions.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/hits/battle_damage.h"
#include "app/battle/scripts/actor_js_base.h"
#include "config/xlsx_fixed_point/skill_damage.h"

namespace zarn {
namespace {

using Stage = PlayerHitResultCalcStage;

// The hero, with 20 of attack, hits a monster that has 40 hit points.
class Hits : public testing::Test {
 protected:
  Hits() {
    data->Victim = MakeRef<VictimData>();
    data->Victim->Action = "hurt";
    // Registered once per test, but it looks up the static hook at each call, so At can exchange
    // the behaviour without registering again.
    ActorFuncsJs::AllFuncs()["TestHook"] = [](ActorJs_base&, const Json&, const Any& hit) {
      hook(*Cast<ActorHitResult>(hit.ToObject()));
      return true;
    };
  }
  // The table of functions outlives the fixture, so the entry must go with it.
  ~Hits() override { ActorFuncsJs::AllFuncs().erase("TestHook"); }

  // Replaces the whole list of calls, so the data holds one hook at a time. The action runs during
  // Hit and not here, so what it captures by reference must live until then.
  void At(Stage stage, std::function<void(ActorHitResult&)> act) {
    hook = std::move(act);
    data->AttackerCalls = {{.CalcStage = stage, .FuncCall = {.Function = "TestHook"}}};
  }
  bool Hit(const Ref<SkillDamageFixedPointWrap>& price = {}) {
    return BattleDamage::ActorHitActor(hero, monster, data, nullptr, nullptr, nullptr, price, 1);
  }
  // Counts from the full 40 hit points. Tests that begin with fewer compare HP directly.
  Fp Lost() const { return Fp(40) - monster->Attr->HP(); }
  std::string Reaction() const { return monster->ActionMgr->CurrentActionName(); }

  static inline std::function<void(ActorHitResult&)> hook;
  BattleBench bench;
  Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(1);
  Ref<ActionHitData> data = MakeRef<ActionHitData>();
};

TEST_F(Hits, HurtAndMakeTheTargetReact) {
  EXPECT_TRUE(Hit());
  EXPECT_EQ(Lost(), Fp(20));
  EXPECT_EQ(Reaction(), "hurt");
  // An actor can't hit itself, even with data that works on others.
  EXPECT_FALSE(BattleDamage::ActorHitActor(hero, hero, data, nullptr, nullptr, nullptr, {}, 1));
}

TEST_F(Hits, StopAtInvincibleTargets) {
  monster->BuffMgr->BuffAttr.Invincipal = 1;
  EXPECT_FALSE(Hit());
  data->InvincipalBreak = 1;
  EXPECT_TRUE(Hit());
}

TEST_F(Hits, CanBeTurnedIntoNothingByScripts) {
  int stages = 0;
  At(Stage::CalcDone, [&](ActorHitResult& hit) {
    ++stages;
    hit.BeHitType = BattleActorBehitType::NotHit;
  });
  EXPECT_FALSE(Hit());
  EXPECT_EQ(Lost(), Fp::Zero);
  // The hook ran, so the hit got as far as this stage and was dropped because of the changed type.
  EXPECT_EQ(stages, 1);
}

// Expressions know an actor although no actor's logic runs meanwhile.
TEST_F(Hits, AskTheirConditionsOfTheAttacker) {
  int calls = 0;
  At(Stage::CalcDone, [&](ActorHitResult&) { ++calls; });
  const auto isSharp = MakeRef<ActionLogicCondition_Expression>();
  isSharp->SetSource("HasTag(\"sharp\")");
  data->AttackerCalls[0].ConditionGroup = MakeRef<ActionLogicConditionGroup>();
  data->AttackerCalls[0].ConditionGroup->Conditions = {isSharp};
  EXPECT_TRUE(Hit());
  hero->TagMgr->AppendTag("sharp");
  EXPECT_TRUE(Hit());
  // Both hits land, but the condition guards only the call: the first finds no tag and skips the
  // hook, the second runs it.
  EXPECT_EQ(calls, 1);
}

TEST_F(Hits, KnowWhichOneOfARowTheyAre) {
  std::string row;
  // Appends the number of each hit, so two hits in a row give "12".
  At(Stage::CalcDone, [&](ActorHitResult& hit) { row += std::to_string(hit.ComboNum); });
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(Hit());
  EXPECT_EQ(row, "12");
}

TEST_F(Hits, HurtButMoveNobodyWhenBlocked) {
  At(Stage::CalcDone, [](ActorHitResult& hit) { hit.BeHitType = BattleActorBehitType::Block; });
  EXPECT_TRUE(Hit());
  EXPECT_EQ(Lost(), Fp(20));
  EXPECT_NE(Reaction(), "hurt");
}

TEST_F(Hits, MayStartFurtherHits) {
  // Copied before At adds the hook. Otherwise the inner hit would run the hook again and start
  // hits without end.
  const auto second = MakeRef<ActionHitData>(*data);
  At(Stage::CalcDone, [&](ActorHitResult& outer) {
    const Fp before = outer.DamageTotal();
    EXPECT_TRUE(BattleDamage::ActorHitActor(hero, monster, second, nullptr, nullptr, nullptr, {}, Fp::Point5));
    EXPECT_EQ(outer.DamageTotal(), before);
  });
  EXPECT_TRUE(Hit());
  // The outer hit takes 20 and the inner one, at a ratio of one half, another 10.
  EXPECT_EQ(Lost(), Fp(30));
}

TEST_F(Hits, KillWithTheDeadActionUnlessTheDeadMayFly) {
  monster->Attr->SetHP(1);
  EXPECT_TRUE(Hit());
  EXPECT_EQ(Reaction(), "dead");
}

TEST_F(Hits, DrawOnceWhenResisted) {
  const auto price = SkillDamageFixedPointWrap::Create();
  price->SetHitTimes(1);
  price->DamageRatio().push_back(1);
  price->SetElementType(static_cast<::EAttrElementType>(EAttrElementType::Fire));
  monster->BuffMgr->BuffAttr.ElementBeHitMissProb[1] = 1;
  data->Victim->Action.clear();
  BattleUtils::InitBattleRandom(5);
  EXPECT_TRUE(Hit(price));
  EXPECT_EQ(Lost(), Fp::Zero);
  // The state after the hit must equal the state after the same seed and a single Random01, which
  // shows that a resisted hit uses up exactly one draw. More or fewer draws would shift all random
  // results that follow.
  const uint32_t after = BattleUtils::s_random.state;
  BattleUtils::InitBattleRandom(5);
  BattleUtils::Random01();
  EXPECT_EQ(BattleUtils::s_random.state, after);
}

TEST_F(Hits, CostWhatTheirSkillSays) {
  const auto price = SkillDamageFixedPointWrap::Create();
  price->SetHitTimes(2);
  price->DamageRatio().push_back(3);
  Hit(price);
  // The ratio is spread over the hit times: 20 * 3 / 2 = 30.
  EXPECT_EQ(Lost(), Fp(30));

  monster->Attr->SetHPToMax();
  price->DamageRatio()[0] = 0;
  price->DamagePoint().push_back(14);
  Hit(price);
  // Fixed points are divided too: 14 / 2 = 7, and the ratio of 0 leaves nothing of the attack.
  EXPECT_EQ(Lost(), Fp(7));

  monster->Attr->SetHPToMax();
  price->SetHitTimes(0);  // left out of the table
  Hit(price);
  // Zero hit times count as one, so there is no division by zero and the full 14 are lost.
  EXPECT_EQ(Lost(), Fp(14));
}

TEST_F(Hits, HealNobodyWhoseArmourIsStronger) {
  monster->Attr->SetHP(10);
  // The reduction of 25 exceeds the attack of 20. The difference of -5 must not be added to the
  // hit points, though the hit still counts as landed.
  monster->Attr->FinalAttr[EAttrType::PhysicalDamReducePt] = 25;
  EXPECT_TRUE(Hit());
  EXPECT_EQ(monster->Attr->HP(), Fp(10));

  monster->Attr->FinalAttr[EAttrType::PhysicalDamReducePt] = 0;
  hero->TagMgr->AppendTag("soft");
  monster->TagMgr->AppendTag("hard");
  // Two reductions of 0.8 add up to -1.6, which would make the damage factor negative. The hit
  // points must stay at 10 here too.
  hero->BuffMgr->BuffAttr.ActorTagHitDamageRatioList.push_back({"hard", -Fp(8) / 10});
  monster->BuffMgr->BuffAttr.ActorTagBeHitDamageRatioList.push_back({"soft", -Fp(8) / 10});
  EXPECT_TRUE(Hit());
  EXPECT_EQ(monster->Attr->HP(), Fp(10));
}

TEST_F(Hits, FreezeHeroesOnTheGroundForAMomentOnly) {
  data->HitFreezeN.FreezeVictimGround = data->HitFreezeN.FreezeVictimFlying = Fp::Point5;
  const auto freeze = [&] {
    // Resets the timing first, so that the duration read below comes from this hit and not from
    // the one before.
    hero->ActorTimingCtrl->Reset();
    BattleDamage::ActorHitActor(monster, hero, data, nullptr, nullptr, nullptr, {}, 0);
    return hero->ActorTimingCtrl->HurtFreezeDuration;
  };
  bench.Frame(5);
  // The data asks for 0.5 in both cases, but a hero on the ground is held for 0.3 at most. Off the
  // ground he gets the full 0.5.
  EXPECT_EQ(freeze(), Fp::Point3);
  hero->ActorPosition->IsOffGround = true;
  EXPECT_EQ(freeze(), Fp::Point5);
}

TEST_F(Hits, PushTargetsAwayFromTheAttack) {
  data->Victim->Speed = {3, 4};
  // These checks run inside the hit below, after the hero has turned to -1. That is why the speed
  // of 3 is expected as -3.
  At(Stage::CalcDone, [&](ActorHitResult& hit) {
    EXPECT_EQ(hit.TargetBePushSpeed, Fp2(-3, 4));
    EXPECT_EQ(hit.TargetSpeed, Fp2(-3, 0));  // it stays on its feet
  });
  hero->SetDirFp(-1);
  EXPECT_TRUE(Hit());
}

TEST_F(Hits, ReportUnknownPricesOfForcedOnes) {
  BattleUtils::ForceHit(hero, monster, "any", 7, "nothing", 1, "");
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("ForceHit cant get skdam:7,nothing"));
}

TEST_F(Hits, MayOnlyTakeHitPoints) {
  BattleUtils::ActorDirectDamage(hero, monster, 5, EAttrElementType::None);
  EXPECT_EQ(Lost(), Fp(5));
  EXPECT_NE(Reaction(), "hurt");
}

}  // namespace
}  // namespace zarn
