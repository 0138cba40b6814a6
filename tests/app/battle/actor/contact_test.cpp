#include <gtest/gtest.h>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_hit_hooks.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_model.h"
#include "engine/scene/scene.h"
#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

class Fighter : public ActorBase {
 public:
  Fighter(ActorFaction side, Fp x) {
    Faction = static_cast<int32_t>(side);
    ActorModel = ActorResourceManager::Instance()->CreateActor(false)->GetComponent<zarn::ActorModel>();
    ActionMgr = MakeOwn<zarn::ActionMgr>(this);
    SceneCollideSize = DefaultBehitBoxSize = {1, 2};
    InitPubComponents();
    SetPositionFp({x, 0});
    BehitBoxMgr->Init();
  }
  ~Fighter() override {
    ReleaseOnRecycle();
    NamedObject::DestroyImmediate(&ActorModel->gameObject());
  }
};

class ContactTest : public testing::Test {
 protected:
  ContactTest() {
    PhysicsUtility::PhysicsType = 0;
    landed = 0;
    ActorHitHooks::Land = [](Ptr<ActorBase>, Ptr<ActorBase>, Ptr<HitBox>, Ptr<BehitBox>) { return ++landed > 0; };
    swing->Name = "swing";
    hit->TickRange = MakeRef<TimeRepeatOrRange>();
    hit->TickRange->Start = Fp::Point1;
    hit->TickRange->End = Fp::Point5;
    hit->HitBox = MakeRef<LogicBoxProto>();
    hit->HitBox->Max = {2, 2};
    swing->HitDataList.push_back(hit);
  }
  ~ContactTest() override { ActorHitHooks::Land = nullptr; }

  void Frame(Fp actionTime) {
    attacker.AttackBoxMgr->UpdateHitBoxs(swing, actionTime);
    victim.BehitBoxMgr->RefreshHitBoxs();
    Physics2D::Simulate(0.02f);
    victim.BehitBoxMgr->ProcBehitCollisionInFrame(Fp::Point01);
  }

  static inline int landed = 0;
  Ref<GameActionLogic> swing = MakeRef<GameActionLogic>();
  Ref<ActionHitData> hit = MakeRef<ActionHitData>();
  Fighter attacker{ActorFaction::Player, 0}, victim{ActorFaction::Monster, 1};
};

TEST_F(ContactTest, OneSwingHitsOnceWhileItsTimeLasts) {
  Frame(Fp::Point05);
  EXPECT_EQ(landed, 0);
  Frame(Fp::Point2);
  Frame(Fp::Point3);
  EXPECT_EQ(landed, 1);
  Frame(Fp(6) / 10);
  EXPECT_TRUE(attacker.AttackBoxMgr->ActionHitBoxs.empty());
}

TEST_F(ContactTest, RepeatedHitsLandInEveryInterval) {
  hit->TickRange->HitInterval = Fp::Point1;
  for (int i = 11; i <= 50; ++i) Frame(Fp(i) / 100);
  EXPECT_EQ(landed, 4);
}

TEST_F(ContactTest, SidesDirectionsAndTheDeadDecideWhoIsHit) {
  attacker.SetDirFp(-1);  // away from the victim
  Frame(Fp::Point2);
  EXPECT_EQ(landed, 0);
  attacker.AttackBoxMgr->Clear();
  attacker.SetDirFp(1);
  victim.Faction = attacker.Faction;
  Frame(Fp::Point2);
  EXPECT_EQ(landed, 0);
  attacker.AttackBoxMgr->Clear();
  victim.Faction = 2;
  victim.ReleaseOnRecycle();
  Physics2D::Simulate(0.02f);
  EXPECT_TRUE(victim.BehitBoxMgr->m_ListCollisionInCurFrame.empty());
}

TEST_F(ContactTest, AContactOfABoxThatServesSomebodyElseNowIsNone) {
  attacker.AttackBoxMgr->UpdateHitBoxs(swing, Fp::Point2);
  const Ptr<HitBox> box = attacker.AttackBoxMgr->ActionHitBoxs.front();
  victim.BehitBoxMgr->AddBehitCollision(box, victim.BehitBoxMgr->GetFirstBehitBox());
  attacker.AttackBoxMgr->Clear();
  attacker.AttackBoxMgr->UpdateHitBoxs(swing, Fp::Point2);
  ASSERT_EQ(attacker.AttackBoxMgr->ActionHitBoxs.front(), box);
  victim.BehitBoxMgr->ProcBehitCollisionInFrame(Fp::Point01);
  EXPECT_EQ(landed, 0);
}

TEST_F(ContactTest, ASecondLifeKeepsTheComponents) {
  const ActorMotionMgr* motions = victim.MotionMgr.Get();
  victim.Time = 5;
  victim.ActorPosition->ForceSetCurrentPhysicsVelocity({3, 3});
  victim.InitPubComponents();
  EXPECT_EQ(victim.MotionMgr.Get(), motions);
  EXPECT_EQ(victim.Time, 0);
  EXPECT_EQ(victim.ActorPosition->CurPhysicsVelocity(), Fp2());
}

class GroundTest : public ContactTest {
 protected:
  void AddBlock(Vector2 center, Vector2 size, LayerHelper::ObjectLayer layer = LayerHelper::ObjectLayer::Solid) {
    const Ptr<GameObject> block = GameObject::Create("Block");
    block->layer = static_cast<int>(layer);
    block->transform().SetPosition({center.x, center.y, 0});
    block->AddComponent<BoxCollider2D>()->SetSize(size);
    blocks.push_back(block);
  }
  ~GroundTest() override {
    for (const Ptr<GameObject>& block : blocks) NamedObject::DestroyImmediate(block);
  }
  void Walk(Fp speed, int frames) {
    ActorPosition& position = *attacker.ActorPosition;
    for (int i = 0; i < frames; ++i) {
      position.FrameStart(Fp::Point02);
      position.AddMove({speed * Fp::Point02, 0});
      position.Update(Fp::Point02);
      position.FrameEnd(Fp::Point02);
    }
  }
  double X() const { return static_cast<double>(attacker.PositionFp().x); }
  double Y() const { return static_cast<double>(attacker.PositionFp().y); }

  static constexpr double gap = 0.051;  // kept to the ground
  std::vector<Ptr<GameObject>> blocks;
};

TEST_F(GroundTest, ActorsFallStepUpAndStopAtWalls) {
  AddBlock({0, -1}, {40, 2});
  AddBlock({3, 0.1f}, {2, 0.2f});
  AddBlock({8, 2}, {2, 4});
  attacker.SetPositionFp({0, 3});
  attacker.ActorPosition->IsOffGround = true;
  Walk(0, 50);
  EXPECT_NEAR(Y(), 0, gap);
  EXPECT_FALSE(attacker.ActorPosition->IsOffGround);
  Walk(5, 30);
  EXPECT_NEAR(X(), 3, 0.05);
  EXPECT_NEAR(Y(), 0.2, gap);
  Walk(5, 100);
  EXPECT_NEAR(X(), 6.5, 0.05);
  EXPECT_NEAR(Y(), 0, gap);
}

TEST_F(GroundTest, PlatformsHoldFromAboveOnly) {
  AddBlock({0, -1}, {40, 2});
  AddBlock({0, 2.9f}, {4, 0.2f}, LayerHelper::ObjectLayer::Passable);
  attacker.ActorPosition->ForceSetCurrentPhysicsVelocity({0, 16});
  Walk(0, 10);
  EXPECT_GT(Y(), 1);
  Walk(0, 70);
  EXPECT_NEAR(Y(), 3, gap);
}

}  // namespace
}  // namespace zarn
