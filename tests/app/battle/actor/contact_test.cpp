/*
 * Lets two bare actors touch through the 2D physics and checks which contacts become hits, how
 * often, and where boxes, walls and ground put things. An attack passes through four stages: the
 * attacker's boxes are placed for the time of the action, the victim's boxes are refreshed, the
 * physics step reports overlaps, and the victim works through the contacts gathered. Attack boxes
 * come from a pool, so a box may already serve another attack when an old contact is looked at. A
 * second fixture adds solid blocks and moves an actor frame by frame.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_action_collider.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/bench.h"
#include "app/battle/buff/hit_data_simulate.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/player/actor_target_mgr.h"
#include "engine/scene/scene.h"
#include "math/physics/physics_utility.h"
#include "math/trace/fsp_debuger.h"
#include "math/trace/log_track_file.h"

namespace zarn {
namespace {

// An actor with just enough to hit and be hit: a model without assets, an action manager and the
// shared components, with a body 1 wide and 2 high. It owns its model's object, so the destructor
// first releases the components and then destroys that object.
class Boxer : public ActorBase {
 public:
  Boxer(ActorFaction side, Fp x) {
    Faction = static_cast<int32_t>(side);
    ActorModel = ActorResourceManager::Instance()->CreateActor(false)->GetComponent<zarn::ActorModel>();
    ActionMgr = MakeOwn<zarn::ActionMgr>(this);
    SceneCollideSize = DefaultBehitBoxSize = {1, 2};
    InitPubComponents();
    SetPositionFp({x, 0});
    BehitBoxMgr->Init();
  }
  ~Boxer() override {
    ReleaseOnRecycle();
    NamedObject::DestroyImmediate(&ActorModel->gameObject());
  }
};

class ContactTest : public testing::Test {
 protected:
  // The boxers are members, so they are built before this body runs and before Cur points to the
  // battle. The hit is live from 0.1 to 0.5 of the action's time, and the cases choose their times
  // around those limits.
  ContactTest() {
    PhysicsUtility::PhysicsType = 0;
    BattleBase::Cur = battle;
    battle->Statistics = MakeOwn<BattleStatistic>(battle);
    swing->Name = "swing";
    hit->TickRange = MakeRef<TimeRepeatOrRange>();
    hit->TickRange->Start = Fp::Point1;
    hit->TickRange->End = Fp::Point5;
    hit->HitBox = MakeRef<LogicBoxProto>();
    hit->HitBox->Max = {2, 2};
    hit->Victim = MakeRef<VictimData>();
    swing->HitDataList.push_back(hit);
  }
  // Cur is shared by the whole process, so it must not keep pointing to this battle when the next
  // test starts.
  ~ContactTest() override { BattleBase::Cur = nullptr; }

  // The order matters: both sides' boxes must stand in place before the physics step looks for
  // overlaps, and contacts can only be judged once that step has reported them. The action time is
  // given directly, so a case can visit moments in any order.
  void Frame(Fp actionTime) {
    attacker.AttackBoxMgr->UpdateHitBoxs(swing, actionTime);
    victim.BehitBoxMgr->RefreshHitBoxs();
    Physics2D::Simulate(0.02f);
    victim.BehitBoxMgr->ProcBehitCollisionInFrame(Fp::Point01);
  }

  int Landed() const { return attacker.ActorBehitHistory->HitCountInAction; }

  // Managers that actors have called for live as long as their scene. Without assets they would serve no other test.
  struct Stage {
    ~Stage() { Scene::Clear(); }
  };
  const Stage stage;  // first, so that it ends last
  Ref<BattleBase> battle = MakeRef<BattleBase>();
  Ref<GameActionLogic> swing = MakeRef<GameActionLogic>();
  Ref<ActionHitData> hit = MakeRef<ActionHitData>();
  const Ref<Boxer> attackerHeld = MakeRef<Boxer>(ActorFaction::Player, 0);  // hits hold both sides
  const Ref<Boxer> victimHeld = MakeRef<Boxer>(ActorFaction::Monster, 1);
  Boxer &attacker = *attackerHeld, &victim = *victimHeld;
};

TEST_F(ContactTest, OneSwingHitsOnceWhileItsTimeLasts) {
  // 0.05 lies before the start at 0.1, so there is no box yet. The frames at 0.2 and 0.3 share one
  // box, which hits the same victim once because no interval is set. At 0.6 the end at 0.5 has
  // passed and the box is gone.
  Frame(Fp::Point05);
  EXPECT_EQ(Landed(), 0);
  Frame(Fp::Point2);
  Frame(Fp::Point3);
  EXPECT_EQ(Landed(), 1);
  Frame(Fp(6) / 10);
  EXPECT_TRUE(attacker.AttackBoxMgr->ActionHitBoxs.empty());
}

TEST_F(ContactTest, RepeatedHitsLandInEveryInterval) {
  hit->TickRange->HitInterval = Fp::Point1;
  // The times run from 0.105 to 0.495 in steps of 0.01 and so never fall on a limit between
  // intervals. From 0.1 to 0.5 there are four intervals of 0.1, and each lands one hit.
  for (int i = 11; i <= 50; ++i) Frame(Fp(2 * i - 1) / 200);
  EXPECT_EQ(Landed(), 4);
}

TEST_F(ContactTest, SidesDirectionsAndTheDeadDecideWhoIsHit) {
  // Turning round mirrors the box to the attacker's other side, where the victim at 1 is out of
  // reach.
  attacker.SetDirFp(-1);  // away from the victim
  Frame(Fp::Point2);
  EXPECT_EQ(Landed(), 0);
  // Without this, the next frame would go on with the box of the previous check instead of
  // beginning a new attack.
  attacker.AttackBoxMgr->Clear();
  attacker.SetDirFp(1);
  victim.Faction = attacker.Faction;
  Frame(Fp::Point2);
  EXPECT_EQ(Landed(), 0);
  attacker.AttackBoxMgr->Clear();
  victim.Faction = 2;
  // The victim's destructor calls this again, so releasing has to bear being repeated.
  victim.ReleaseOnRecycle();
  Physics2D::Simulate(0.02f);
  EXPECT_TRUE(victim.BehitBoxMgr->m_ListCollisionInCurFrame.empty());
}

TEST_F(ContactTest, AContactOfABoxThatServesSomebodyElseNowIsNone) {
  attacker.AttackBoxMgr->UpdateHitBoxs(swing, Fp::Point2);
  const Ptr<HitBox> box = attacker.AttackBoxMgr->ActionHitBoxs.front();
  // The contact is noted by hand and left waiting, while the box it names goes back to the pool
  // and out again for a new attack.
  victim.BehitBoxMgr->AddBehitCollision(box, victim.BehitBoxMgr->GetFirstBehitBox());
  attacker.AttackBoxMgr->Clear();
  attacker.AttackBoxMgr->UpdateHitBoxs(swing, Fp::Point2);
  // The case means something only if the pool returns the very same box. The pointer in the old
  // contact is then still valid, and the contact has to be dropped all the same.
  ASSERT_EQ(attacker.AttackBoxMgr->ActionHitBoxs.front(), box);
  victim.BehitBoxMgr->ProcBehitCollisionInFrame(Fp::Point01);
  EXPECT_EQ(Landed(), 0);
}

TEST_F(ContactTest, ManyThingsKeepAHitFromLanding) {
  const std::string tag = "boss";
  // Each entry switches one obstacle on or off. The loop wants no hit while it is on and exactly
  // one once it is off, which shows that this obstacle alone was the cause.
  const std::vector<std::pair<const char*, std::function<void(bool)>>> cases = {
      {"the battle holds",
       [&](bool on) { battle->HoldLogic = on ? BattleHoldLogicLevel::FullManualControlled : BattleHoldLogicLevel::None; }},
      {"the attacker spares the victim",
       [&](bool on) {
         attacker.ActorBlackList->ClearAll();
         if (on) attacker.ActorBlackList->HitBlackList.push_back(&victim);
       }},
      {"a treasure box", [&](bool on) { victim.PVPTreasureBox = on; }},
      {"a tag that the hit leaves out",
       [&](bool on) {
         // The excluded tag stays on the hit in both states; what changes is whether the victim
         // carries it.
         hit->ExcludeTags = {tag};
         on ? victim.TagMgr->AppendTag(tag) : victim.TagMgr->RemoveTag(tag);
       }},
      {"only to be used", [&](bool on) { on ? victim.TagMgr->SetTag("InteractOnly") : victim.TagMgr->Clear(); }},
  };
  for (const auto& [name, set] : cases) {
    set(true);
    Frame(Fp::Point2);
    EXPECT_EQ(Landed(), 0) << name;
    attacker.AttackBoxMgr->Clear();
    Frame(Fp::Point2);  // the boxes part
    attacker.AttackBoxMgr->Clear();
    set(false);
    Frame(Fp::Point2);
    EXPECT_EQ(Landed(), 1) << name;
    attacker.AttackBoxMgr->Clear();
    // The count in the history would otherwise run on, and the next case would not start from 0.
    attacker.ActorBehitHistory->Clear();
  }
}

TEST_F(ContactTest, WhatIsOnlyToBeUsedHearsOfIt) {
  victim.TagMgr->SetTag("InteractOnly");
  int used = 0;
  // The comparison adds 1 only if the result names this attacker. One frame of contact must call
  // the handler exactly once.
  victim.OnInteract = [&](Ptr<ActorHitResult> result) { used += result->Attacker == &attacker; };
  Frame(Fp::Point2);
  EXPECT_EQ(used, 1);
}

TEST_F(ContactTest, AnActionLandsSoManyHits) {
  attacker.ActionMgr->CurrentAction = swing;
  // With this interval four hits would land, as in the case of repeated hits; the limit of the
  // action stops them at 2.
  swing->ActionMaxHitCount = 2;
  hit->TickRange->HitInterval = Fp::Point1;
  for (int i = 11; i <= 50; ++i) Frame(Fp(2 * i - 1) / 200);
  EXPECT_EQ(Landed(), 2);
  attacker.ActionMgr->CurrentAction = nullptr;
}

TEST_F(ContactTest, HitsWithOneIdLandSoOften) {
  hit->Id = "burn";
  // The four intervals all fall within the duration of 1, so only the first hit with this id
  // lands.
  hit->PreventHitBySameBoxIdDuration = 1;
  hit->TickRange->HitInterval = Fp::Point1;
  for (int i = 11; i <= 50; ++i) Frame(Fp(2 * i - 1) / 200);
  EXPECT_EQ(Landed(), 1);
  // The victim's history keeps the time for which an id is barred. Once 1 has passed there, a new
  // attack with the same id lands and the attacker's count rises to 2.
  victim.ActorBehitHistory->DoUpdate(1);
  attacker.AttackBoxMgr->Clear();
  Frame(Fp::Point2);
  EXPECT_EQ(Landed(), 2);
}

// The exchange sort that all clients share: of equal boxes the order may change.
TEST_F(ContactTest, TheBodyIsHitFirst) {
  attacker.AttackBoxMgr->UpdateHitBoxs(swing, Fp::Point2);
  const Ptr<HitBox> box = attacker.AttackBoxMgr->ActionHitBoxs.front();
  auto shape = MakeRef<ActionBehitBox>();
  shape->Box = hit->HitBox;
  // Both body boxes get the same shape, so nothing but their place in the list can decide between
  // them.
  victim.ActionMgr->Attr.OverrideBehitBoxs[0] = victim.ActionMgr->Attr.OverrideBehitBoxs[1] = shape;
  victim.BehitBoxMgr->RefreshHitBoxs();
  ASSERT_EQ(victim.BehitBoxMgr->BehitBoxList.Count(), 2);
  const auto& bodies = victim.BehitBoxMgr->BehitBoxList;
  // The contacts go in backwards, the second box before the first, so the order of arrival would
  // give the wrong answer.
  victim.BehitBoxMgr->AddBehitCollision(box, bodies[1]);
  victim.BehitBoxMgr->AddBehitCollision(box, bodies[0]);
  Ptr<BehitBox> touched;
  // A victim that is only to be used passes the result to OnInteract, which is how the case learns
  // which box was chosen.
  victim.TagMgr->SetTag("InteractOnly");
  victim.OnInteract = [&](Ptr<ActorHitResult> result) { touched = result->BehitBox; };
  victim.BehitBoxMgr->ProcBehitCollisionInFrame(Fp::Point01);
  EXPECT_EQ(touched, bodies[0]);
}

// ---- Where attacks are

TEST_F(ContactTest, BoxesTurnAsTheirActionWants) {
  hit->HitBox->Min = {1, 0};
  hit->HitBox->Max = {3, 2};  // its centre lies 2 ahead, 1 up
  // Updating again at the same time places the existing box anew, so each call shows the effect of
  // the rotation type just set.
  const auto centerOf = [&](ActionLogicRotationType rotation) {
    swing->HitBoxRot = rotation;
    attacker.AttackBoxMgr->UpdateHitBoxs(swing, Fp::Point2);
    return attacker.AttackBoxMgr->ActionHitBoxs.front()->CenterPos();
  };
  // Facing left mirrors the centre from (2, 1) to (-2, 1).
  attacker.SetDirFp(-1);
  EXPECT_EQ(centerOf(ActionLogicRotationType::Dont), Vector2(-2, 1));
  // Without a target there is no direction to aim in, so the box turns as it does for the actor's
  // own direction.
  EXPECT_EQ(centerOf(ActionLogicRotationType::ToTarget), centerOf(ActionLogicRotationType::ToDir));
  victim.SetPositionFp({0, 5});
  attacker.TargetMgr->m_DefaultTarget.Target = &victim;
  // Counting as left, the box is first mirrored to (-2, 1). Turning left into up is a quarter turn
  // clockwise, which takes (x, y) to (y, -x) and so gives (1, 2). Counted as right it would be
  // (-1, 2).
  EXPECT_EQ(centerOf(ActionLogicRotationType::ToTarget), Vector2(1, 2));  // straight up, which counts as left
  // The last movement went right, so the box lies at (2, 1) although the attacker still faces
  // left. Doubling the actor's scale then doubles the offset too.
  attacker.ActorPosition->m_RealVelocityByDeltaPos = {3, 0};
  EXPECT_EQ(centerOf(ActionLogicRotationType::ToDeltaPos), Vector2(2, 1));
  attacker.SetScale(2);
  EXPECT_EQ(centerOf(ActionLogicRotationType::ToDeltaPos), Vector2(4, 2));
}

TEST_F(ContactTest, ScriptsPlaceBoxesOfTheirOwn) {
  HitDataSimulateConfigMgr::Instance()->m_map["beam"] = hit;
  ActorAttackBoxManager& boxes = *attacker.AttackBoxMgr;
  // The last argument says whether a box may be made. With false and an empty slot nothing comes
  // back; with true the box is made, centred halfway between the two ends.
  EXPECT_FALSE(boxes.SetCustomHitBoxByStartEndPos(1, "beam", {0, 0}, {4, 0}, 1, 1, false));
  const Ptr<HitBox> beam = boxes.SetCustomHitBoxByStartEndPos(1, "beam", {0, 0}, {4, 0}, 1, 1, true);
  ASSERT_TRUE(beam);
  EXPECT_EQ(beam->CenterPos(), Vector2(2, 0));
  // False is enough this time: slot 1 already has a box, and the same one moves to the new centre.
  boxes.SetGlobalCustomHitBox(1, "beam", {5, 5}, {1, 1}, 0, 1, false);
  EXPECT_EQ(beam->CenterPos(), Vector2(5, 5));
  // A name without hit data gives no box and also empties the slot, so the earlier beam does not
  // linger there.
  EXPECT_FALSE(boxes.SetCustomHitBoxByStartEndPos(1, "missing", {0, 0}, {4, 0}, 1, 1, true));
  EXPECT_FALSE(boxes.CustomHitBoxs[1]);
  // The entry was put into a shared instance and would otherwise be found by later tests.
  HitDataSimulateConfigMgr::ClearCache();
}

TEST_F(ContactTest, ActionsSetUpWallsForAWhile) {
  ActionCollideBox wall;
  wall.Duration = 1;
  wall.Box = hit->HitBox;
  ActorActionColliderMgr& walls = *attacker.ColliderBoxMgr;
  const Ptr<ActorActionCollider> added = walls.AddBoxByConf(&wall);
  ASSERT_TRUE(added);
  EXPECT_FALSE(walls.AddBoxByConf(&wall));  // one of each tag
  // Two updates of 0.5 add up to the duration of 1. The wall still stands after the first and goes
  // as soon as the full time is reached.
  walls.UpdateBoxs(Fp::Point5);
  EXPECT_EQ(walls.BoxList.Count(), 1);
  walls.UpdateBoxs(Fp::Point5);
  EXPECT_TRUE(walls.BoxList.empty());
  // The collider's object is switched off rather than destroyed, so it can still be asked here.
  EXPECT_FALSE(added->gameObject().activeSelf());
}

TEST_F(ContactTest, ASecondLifeKeepsTheComponents) {
  const ActorMotionMgr* motions = victim.MotionMgr.Get();
  victim.Time = 5;
  victim.ActorPosition->ForceSetCurrentPhysicsVelocity({3, 3});
  // Actors are used again, so a second call must reset time and velocity without making new
  // managers. The bare pointer taken before shows that the same motion manager is still there.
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
  // This runs before the base fixture takes down its members, so the blocks go while the scene and
  // the actors still exist.
  ~GroundTest() override {
    for (const Ptr<GameObject>& block : blocks) NamedObject::DestroyImmediate(block);
  }
  // One pass is a whole movement frame of 0.02: the wanted move has to be added between FrameStart
  // and Update to count for that frame. Speed is per unit of time, so 5 over 30 frames asks for 5
  // * 0.02 * 30 = 3.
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
  // The ground's top lies at -1 + 1 = 0. The low block covers x from 2 to 4 with its top at 0.2,
  // and the wall begins at x = 7.
  AddBlock({0, -1}, {40, 2});
  AddBlock({3, 0.1f}, {2, 0.2f});
  AddBlock({8, 2}, {2, 4});
  attacker.SetPositionFp({0, 3});
  // The actor is placed in the air by hand, so it has to be told that it is falling; landing
  // clears the flag.
  attacker.ActorPosition->IsOffGround = true;
  Walk(0, 50);
  EXPECT_NEAR(Y(), 0, gap);
  EXPECT_FALSE(attacker.ActorPosition->IsOffGround);
  Walk(5, 30);
  EXPECT_NEAR(X(), 3, 0.05);
  EXPECT_NEAR(Y(), 0.2, gap);
  // This asks for 10 more, but the wall at 7 stops a body whose half width is 0.5 at x = 6.5, back
  // down on the ground.
  Walk(5, 100);
  EXPECT_NEAR(X(), 6.5, 0.05);
  EXPECT_NEAR(Y(), 0, gap);
}

TEST_F(GroundTest, PlatformsHoldFromAboveOnly) {
  AddBlock({0, -1}, {40, 2});
  // The platform's top is at 3 and its underside at 2.8, so the actor must pass through it on the
  // way up and be held on the way down.
  AddBlock({0, 2.9f}, {4, 0.2f}, LayerHelper::ObjectLayer::Passable);
  attacker.ActorPosition->ForceSetCurrentPhysicsVelocity({0, 16});
  Walk(0, 10);
  EXPECT_GT(Y(), 1);
  Walk(0, 70);
  EXPECT_NEAR(Y(), 3, gap);
}

TEST(BehitBoxes, AreMadeOnlyWhereSomeAreLacking) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  FSPDebuger::BeginTrack();
  FSPDebuger::EnterTrackFrame(1);
  hero->BehitBoxMgr->RefreshHitBoxs();
  // The refresh is logged under frame 1, the first entry of the file. Moving on to frame 2 first
  // keeps later entries apart from it.
  FSPDebuger::EnterTrackFrame(2);
  const auto frames = FSPDebuger::CreateTrackFile("").frames;
  // Tracking is switched by static flags, which would stay on for all tests that follow.
  FSPDebuger::TempLogTrack = FSPDebuger::EnableLogTrackInternal = false;
  std::set<int> calls;
  // The upper twelve bits of an item are the number of the call; the lower four are dropped so
  // that equal calls compare equal.
  for (const uint16_t item : frames.at(0).items) calls.insert(item >> 4);
  EXPECT_TRUE(calls.contains(200));  // looked at
  EXPECT_FALSE(calls.contains(197));
}

}  // namespace
}  // namespace zarn
