/*
 * Checks breakable scenery on a battle bench, from its placement in the scene to its end. Each
 * test places a crate, and the scene manager makes an actor from that placement; damage then goes
 * to the actor, while its looks and visibility are read back from the crate. Several tests also
 * take the actor out of the manager's list and bring it back. The crate's settings must be in
 * place before the actor is made, except where a test changes them later on purpose.
 */
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/bench.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/map/fixed_twins.h"
#include "app/battle/map/scene_destruct_actor_mgr.h"
#include "app/battle/player/scene/scene_destructable_actor.h"
#include "math/online_battle.h"

namespace zarn {
namespace {

using KillType = SceneDestructableActorKillType;

class Destructibles : public testing::Test {
 protected:
  // Runs before the members are destroyed, so the bench still stands while the crate leaves the
  // scene. A test that placed nothing has a null crate.
  ~Destructibles() override {
    if (crate) GameObject::DestroyImmediate(&crate->gameObject());
  }

  // With a look for each number of hit points.
  Ptr<SceneDestructableActor> Place(KillType type, float hp, const std::vector<float>& phases = {}) {
    const Ptr<GameObject> object = GameObject::Create("Crate");
    object->transform().SetPosition({1, 0.5f, 0});
    crate = object->AddComponent<SceneDestructableActorPlacement>();
    crate->KillType = type;
    crate->HP = hp;
    for (const float phase : phases) {
      const Ptr<GameObject> look = GameObject::Create("Look", &object->transform());
      // Looks start hidden, so a 1 from Looks() can only come from the actor.
      look->SetActive(false);
      crate->PhaseList.push_back(MakeRef<SceneDestructableActorPhase>(phase, look));
    }
    return Cast<SceneDestructableActor>(bench.battle->SceneDestructActorMgr->CreateSceneDestructActor(crate));
  }
  // Which looks are shown, as digits.
  std::string Looks() const {
    std::string shown;
    for (const auto& phase : crate->PhaseList) shown += phase->PhaseObject->activeSelf() ? '1' : '0';
    return shown;
  }
  // Takes damage as a positive number and returns the change in hit points, which is negative, or
  // 0 if nothing was lost. The loss comes first and the report of the hit second, as two separate
  // calls.
  static Fp Hit(SceneDestructableActor& actor, Fp damage) {
    const Fp lost = actor.DealDamage({.HPDelta = -damage});
    const auto hit = MakeRef<ActorHitResult>();
    hit->AttackFace = 1;
    actor.NotifyBeHit(hit);
    return lost;
  }

  BattleBench bench;
  Ptr<SceneDestructableActorPlacement> crate;
};

TEST_F(Destructibles, ChangeTheirLookWithTheirHitPoints) {
  const Ptr<SceneDestructableActor> actor = Place(KillType::Stand2Dead, 100, {100, 60, 20, 0});
  EXPECT_TRUE(actor->TagMgr->HasTag("Destruct"));
  EXPECT_EQ(Looks(), "1000");
  // 100 - 90 leaves 10. That is below the marks 60 and 20 but above 0, so the third look is due
  // and the second is skipped.
  EXPECT_EQ(Hit(*actor, 90), -90);
  EXPECT_EQ(Looks(), "0010") << "past one";
  EXPECT_EQ(Hit(*actor, 90), 0) << "it is still changing";

  // A step of one second ends the change of look; until then damage is refused.
  DeltaTimeAndScale second;
  second.SetRealTimeAndScale(1, Fp::One);
  actor->UpdateLogic(second);
  // Only 10 points were left, so a blow of 90 reports a loss of 10.
  EXPECT_EQ(Hit(*actor, 90), -10);
  EXPECT_EQ(Looks(), "0001");
}

TEST_F(Destructibles, SomeCountHits) {
  const Ptr<SceneDestructableActor> actor = Place(KillType::HideAll, 3);
  // Set after the actor was made, so it must be read at the time of the hit: 500 counts as 1.
  crate->ForceOneDamage = true;
  EXPECT_EQ(Hit(*actor, 500), -1);
  EXPECT_EQ(actor->Attr->HP(), 2);
  // Called directly, although 2 hit points are left; the end doesn't depend on the count here.
  actor->OnHPZero(true, true, {});
  EXPECT_FALSE(crate->gameObject().activeSelf());
  bench.battle->SceneDestructActorMgr->ValidatePlayers();
  EXPECT_FALSE(bench.battle->SceneDestructActorMgr->FindByUniqueId(actor->UniqueId));

  bench.battle->SceneDestructActorMgr->Restore();
  EXPECT_TRUE(crate->gameObject().activeSelf());
  // Restore brings back the same object under its old id, with full hit points, rather than a new
  // actor.
  EXPECT_EQ(bench.battle->SceneDestructActorMgr->FindByUniqueId(actor->UniqueId), actor);
  EXPECT_EQ(actor->Attr->HP(), 3);
}

TEST_F(Destructibles, StandInTheirRoomWhenItIsVisitedAgain) {
  constexpr int32_t room = 7;
  const Ref<SceneDestructableActor> actor(Place(KillType::HideAll, 3));
  const Ptr<BehitBox> box = actor->BehitBoxMgr->GetFirstBehitBox();
  SceneDestructActorMgr& all = *bench.battle->SceneDestructActorMgr;
  // Plays leaving a room and entering it again. The actor must be gone from the list in between,
  // and it is made anew only if the crate is still visible, which is how broken ones stay away.
  const auto visitAgain = [&] {
    actor->GroupID = room;
    all.DestroyDestructActorByGroupId(room);
    EXPECT_FALSE(all.ActorList.Contains(actor));
    if (crate->gameObject().activeInHierarchy()) all.CreateSceneDestructActor(crate);
    return all.ActorList.Contains(actor);
  };
  Hit(*actor, 2);
  EXPECT_TRUE(visitAgain());
  // The hit left 1 of 3 points; the second visit starts from 3 again.
  EXPECT_EQ(actor->Attr->HP(), 3);
  EXPECT_TRUE(box->gameObject().activeInHierarchy());
  actor->OnHPZero(true, true, {});
  EXPECT_FALSE(visitAgain()) << "it is broken";
}

TEST_F(Destructibles, SomeOnlyAnswer) {
  const Ptr<SceneDestructableActor> actor = Place(KillType::Invincible, 5);
  EXPECT_TRUE(actor->TagMgr->HasTag("InteractOnly"));
  EXPECT_EQ(Hit(*actor, 500), 0);
}

TEST_F(Destructibles, CountInFixedPointOnline) {
  const Ptr<SceneDestructableActor> actor = Place(KillType::Stand2Dead, 10, {10, 4});
  AddFixedTwins(crate->gameObject());
  // The plain values are spoilt after their fixed twins were added. Restore in an online battle
  // must give 10 hit points and a size of 1 by 1, which only the twins still hold.
  crate->HP = 99;
  crate->ColliderSize = {};
  crate->PhaseList[1]->Hp = 0;
  const OnlineBattle online;
  bench.battle->SceneDestructActorMgr->Restore();
  EXPECT_EQ(actor->Attr->HP(), 10);
  EXPECT_EQ(actor->SceneCollideSize, Fp2(1, 1));
  // 10 - 6 leaves 4, which just reaches the twin's mark of 4. With the spoilt mark of 0 the first
  // look would have stayed.
  Hit(*actor, 6);
  EXPECT_EQ(Looks(), "01");
}

TEST_F(Destructibles, AHeroBreaksThem) {
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.battle->BattleStart();
  const Ref<SceneDestructableActor> actor(Place(KillType::HideAll, 10));
  // The hero keeps attacking until the actor waits for its removal, so the whole path from blow to
  // end is used, not a direct call.
  bench.Until([&] { return actor->ActiveState == ActorActivity::WaitDestroy; }, [&] { bench.Attack(hero); });
  EXPECT_FALSE(crate->gameObject().activeSelf());
}

}  // namespace
}  // namespace zarn
