#include <gtest/gtest.h>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_timing.h"

namespace zarn {
namespace {

class Fighter : public ActorBase {
 public:
  Fighter() { Attr = MakeOwn<ActorAttrMgr>(this); }
  void OnMpChanged(Fp change, int32_t slot) override { mpChanges.push_back({change, slot}); }
  void OnDirChanged(Fp, Fp) override { ++turns; }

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
  attr.HPClamp = {10, 50};
  attr.SetHP(150);
  EXPECT_EQ(attr.HP(), 50);
  attr.SetHP(-5);
  EXPECT_EQ(attr.HP(), 10);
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
  EXPECT_EQ(attr[EAttrType::MaxHp], 375);
  EXPECT_THROW(attr[static_cast<EAttrType>(9999)], IndexError);
}

TEST(AttributesTest, ShieldsTellWhatTheyTook) {
  Fighter fighter;
  fighter.Attr->FinalAttr[EAttrType::MaxShield] = 40;
  fighter.Attr->SetShield(20);
  Fp change;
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
  EXPECT_EQ(attr.GetMP(1), 5);
  attr.m_MaxMp[2] = 10;
  attr.MpDecRate[2] = Fp::Point5;
  attr.SetMP(10, 2);
  attr.ChangeMPBy(-4, 2);
  EXPECT_EQ(attr.GetMP(2), 8);
  EXPECT_EQ(attr.GetMPMax(12), 100);
  attr.ChangeMPBy(-4, 12);
  EXPECT_EQ(fighter.mpChanges, (std::vector<std::pair<Fp, int32_t>>{{-2, 2}, {0, 12}}));
}

TEST(AttributesTest, SanityIsReadInWholeNumbers) {
  Fighter fighter;
  fighter.Attr->SetSan(70);
  EXPECT_EQ(fighter.Attr->SanR(), Fp::Zero);
  fighter.Attr->SetSan(1000);
  EXPECT_EQ(fighter.Attr->San(), 100);
  EXPECT_EQ(fighter.Attr->SanR(), Fp::One);
}

TEST(ActorBaseTest, TurnsOnlyWhenItsDirectionChanges) {
  Fighter fighter;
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
  EXPECT_EQ(fighter.TransformPointToGlobal({2, 3}), Fp2(8, 4));
  EXPECT_EQ(fighter.TransformPointToLocal({8, 4}), Fp2(2, 3));
}

TEST(ActorBaseTest, TheFirstCasterStaysWhenTheNearerOneDies) {
  Fighter hero, summoned, bullet;
  EXPECT_EQ(bullet.RootCaster(), &bullet);
  summoned.SetCaster(&hero);
  bullet.SetCaster(&summoned);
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
  timing.SetHurtFreeze(Fp::Point2, Fp::Point1);
  std::vector<std::pair<Fp, Fp>> scales;
  for (int i = 0; i < 3; ++i) {
    timing.UpdateTiming(frame, 2, 0, 0, 0, 0);
    scales.emplace_back(timing.Output.ActionTime.TimeScale(), timing.Output.MotionTime.TimeScale());
  }
  EXPECT_EQ(scales, (std::vector<std::pair<Fp, Fp>>{{0, 0}, {0, 2}, {2, 2}}));

  fighter.ActionMgr->Time = 1;
  timing.SetFastForwardTimeNextFrame(3);
  timing.UpdateTiming(frame, 1, 0, 0, 0, 0);
  EXPECT_NEAR(static_cast<double>(timing.Output.ActionTime.DeltaTime()), 2, 1e-6);
}

TEST(ActorBehitHistoryTest, HitsThatCountAsOneLandSoOften) {
  Fighter attacker, other;
  ActorBehitHistory history;
  history.AddBehitIdRec(&attacker, "slash", "h1", 1, 2);
  EXPECT_TRUE(history.CheckCanHit(&attacker, "slash", "h1"));
  history.AddBehitIdRec(&attacker, "slash", "h1", 1, 2);
  EXPECT_FALSE(history.CheckCanHit(&attacker, "slash", "h1"));
  EXPECT_TRUE(history.CheckCanHit(&attacker, "kick", "h1"));
  EXPECT_TRUE(history.CheckCanHit(&other, "slash", "h1"));
  history.DoUpdate(1);
  EXPECT_TRUE(history.CheckCanHit(&attacker, "slash", "h1"));
}

}  // namespace
}  // namespace zarn
