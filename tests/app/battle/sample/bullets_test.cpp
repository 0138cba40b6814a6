/*
 * Shoots bullets through the battle's BulletMgr and follows them from their first frame to their
 * reuse. Shoot makes one with fixed settings, so a test chooses only the sender, the direction and
 * the starting point; bench.Frame then lets them fly.
 */
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/bench.h"
#include "app/battle/player/actor_target_mgr.h"

namespace zarn {
namespace {

class BulletTest : public testing::Test {
 protected:
  Ptr<BulletObj> Shoot(Ptr<ActorBase> caster, Fp2 direction, Fp2 from = {0, 1}) {
    return bullets.CreateBulletByParams(caster, 5001, from, direction, 1, "fly", {}, {});
  }

  BattleBench bench;
  BulletMgr& bullets = *bench.battle->BulletMgr;
  Ptr<PlayerObj> hero = bench.Hero(0);
};

TEST_F(BulletTest, MovesInTheFrameThatMakesIt) {
  const Ptr<BulletObj> bullet = Shoot(hero, {-1, 0});
  // No frame has been run by the test: creation itself already moves the bullet by one tick.
  EXPECT_EQ(bullet->Time, Fp::Point01);
  EXPECT_LT(bullet->PositionFp().x, 0);
  EXPECT_EQ(bullet->DirFp(), -1);
  EXPECT_EQ(bullet->GetInvincipalLevel(), 9);
}

TEST_F(BulletTest, StraightUpStillFacesASide) {
  const Ptr<BulletObj> bullet = Shoot(hero, {0, 1});
  EXPECT_EQ(bullet->DirFp(), 1);
  EXPECT_GT(bullet->GetDir2().y, Fp::Point98);
}

TEST_F(BulletTest, ItsHitsAreThoseOfItsSenders) {
  const Ptr<PlayerObj> monster = bench.Monster(2);
  // The second bullet is sent by the first, yet the hero counts as its caster, and so as the
  // monster's attacker.
  const Ptr<BulletObj> first = Shoot(hero, {-1, 0}), second = Shoot(first, {1, 0}, {Fp(3) / 2, 1});
  EXPECT_EQ(second->Ssss.Caster, hero);
  EXPECT_EQ(second->RootCaster(), hero);
  bench.Frame(5);
  EXPECT_LT(monster->Attr->HP(), Fp(40));
  EXPECT_EQ(second->TargetMgr->GetLastHit(), monster);
  EXPECT_EQ(monster->TargetMgr->GetLastAttacker(), hero);
}

TEST_F(BulletTest, ObjectsAreUsedAgainWhenNobodyKnowsThem) {
  const Ptr<BulletObj> bullet = Shoot(hero, {1, 0});
  bench.Frame(40);
  EXPECT_TRUE(bullets.BulletList.empty());
  // Off the list, but held back for now. Only after the next frames is it free, and the next shot
  // gets the same object.
  EXPECT_EQ(bullets.m_DestroyedActorsWithRef.Count(), 1);
  bench.Frame(60);
  EXPECT_EQ(bullets.m_DestroyedActorsWithRef.Count(), 0);
  EXPECT_EQ(Shoot(hero, {1, 0}), bullet);
}

}  // namespace
}  // namespace zarn
