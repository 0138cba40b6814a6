/*
 * Makes bullets through the manager of a test battle and checks where they start, which way they
 * face, whose side they are on and when they end. Bullets end in two steps: first they are marked
 * as waiting to be destroyed, and a later validation or frame takes them out of the lookup. The
 * remaining cases need no battle of their own making: tag lists, the names of skinned effects, and
 * the resource manager, whose retainer and material pool are shared by everyone who asks its
 * single instance.
 */
#include "app/battle/actor/bullet_obj.h"

#include "app/battle/action/items/spawn_items.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/battle_sounds.h"
#include "app/battle/bench.h"
#include "app/battle/core/battle_define.h"
#include "engine/gfx/material.h"

namespace zarn {
namespace {

class Bullets : public testing::Test {
 protected:
  // The text becomes the bullet's own ParamSet, so a case can change one setting, such as
  // NoStageClear, and leave the rest of the shot alike.
  Ptr<BulletObj> Shoot(const std::string& params = {}) {
    return bullets.CreateBulletByParams(hero, 5001, {0, 1}, {1, 0}, 1, "fly", {}, MakeRef<ParamSet>(params));
  }

  BattleBench bench;
  BulletMgr& bullets = *bench.battle->BulletMgr;
  Ptr<PlayerObj> hero = bench.Hero(0);
};

TEST_F(Bullets, FollowTheDataOfTheirAction) {
  const auto data = MakeRef<AddRoleData>();
  data->Position = MakeRef<ChangePosData>();
  data->Position->OffsetX = 2;
  EXPECT_FALSE(bullets.CreateBulletFromConf(hero, data));  // it names none
  data->RoleId = 5001;
  data->StartActionEx.emplace_back().Set("fly");
  data->DirAngleV = 90;
  data->TagV.Set("spark");
  data->DontHitSelf = true;
  // Every call changes the shared data and makes one more bullet from it, so each faction is read
  // from a fresh bullet.
  const auto factionAfter = [&](AddRoleFactionChange change) {
    data->RemoveFaction = change;
    return bullets.CreateBulletFromConf(hero, data)->Faction;
  };
  // The offset counts along the hero's facing: 2 ahead of a hero at 0 who looks left is about -2.
  hero->SetDirFp(-1);
  const Ptr<BulletObj> bullet = bullets.CreateBulletFromConf(hero, data);
  EXPECT_NEAR(static_cast<double>(bullet->PositionFp().x), -2, 0.2);
  // An angle of 90 points the bullet straight up, so nearly its whole direction lies in y.
  EXPECT_GT(bullet->GetDir2().y, Fp::Point98);
  EXPECT_TRUE(bullet->ActorBlackList->HitBlackList.Contains(hero));
  EXPECT_EQ(bullet->ActorSettings->RenderLayer, hero->ActorSettings->RenderLayer);  // its row names no layer
  // This count has to come before the faction checks, since their bullets carry the same tag and
  // would raise it.
  EXPECT_EQ(bullets.GetBulletsByCasterAndActionGroupAndTag(hero, "", "spark").Count(), 1);
  EXPECT_EQ(factionAfter(AddRoleFactionChange::Default), hero->Faction);
  EXPECT_EQ(factionAfter(AddRoleFactionChange::Invert), static_cast<int32_t>(ActorFaction::Monster));
  EXPECT_EQ(factionAfter(AddRoleFactionChange::Neutral), static_cast<int32_t>(ActorFaction::None));
}

TEST_F(Bullets, FaceRightWithoutADirection) {
  // A zero direction has no angle to turn by. The local axes then match the global ones, and (1,
  // 2) comes back unchanged.
  const Ptr<BulletObj> bullet = bullets.CreateBulletByParams(hero, 5001, {0, 1}, {0, 0}, 1, "fly", {}, {});
  EXPECT_EQ(bullet->TransformDirToGlobal({1, 2}), Fp2(1, 2));
}

TEST_F(Bullets, AreHeardLikeTheirCaster) {
  const BattleSounds sounds;
  sounds.audio->LoadCueSheet("battle");
  const auto begunByOne = [&] {
    const int before = sounds.Begun();
    bullets.CreateBulletByParams(hero, 353211, {5, 0}, {1, 0}, 1, "strike", {}, {});
    bench.Frame(2);
    return sounds.Begun() - before - 1;  // without the one that counted them
  };
  // The switch sits on the caster, not on the bullet, and takes effect for bullets made
  // afterwards.
  hero->SetAudioActive(false);
  EXPECT_EQ(begunByOne(), 0);
  hero->SetAudioActive(true);
  EXPECT_EQ(begunByOne(), 1);
}

TEST_F(Bullets, SomeOutlastTheStage) {
  // Only the parameter tells the two shots apart; without it a bullet goes with the stage.
  const Ptr<BulletObj> lasting = Shoot("NoStageClear=0"), other = Shoot();
  bullets.OnSceneClear();
  EXPECT_EQ(lasting->ActiveState, ActorActivity::Active);
  EXPECT_EQ(other->ActiveState, ActorActivity::WaitDestroy);
  EXPECT_EQ(bullets.FindByUniqueId(other->UniqueId), other);  // until the next frame
  // Validation is what drops bullets marked as waiting; until it runs, they can still be found by
  // id.
  bullets.ValidateBullets(0);
  EXPECT_FALSE(bullets.FindByUniqueId(other->UniqueId));
  // This reaches the bullet that the scene clear had spared, so its parameter guards against that
  // clear alone.
  bullets.RemoveAllBullets(false);
  EXPECT_EQ(lasting->ActiveState, ActorActivity::WaitDestroy);
}

TEST_F(Bullets, EndWithoutAnAction) {
  const Ptr<BulletObj> bullet = bullets.CreateBulletByParams(hero, 353211, {0, 1}, {1, 0}, 1, "missing", {}, {});
  EXPECT_EQ(bullet->ActiveState, ActorActivity::Active) << "whoever made it still gives it buffs and tags";
  bench.Frame(2);
  EXPECT_FALSE(bullets.FindByUniqueId(bullet->UniqueId));
}

TEST(ActorTags, AreAskedForInGroups) {
  ActorTagMgr tags;
  // SetTags keeps the second b, AppendTag skips an a that is already there, and RemoveTag takes a
  // single b: a, b, b stays as it is and then becomes a, b.
  tags.SetTags({"a", "b", "b"});
  tags.AppendTag("a");
  tags.RemoveTag("b");
  EXPECT_EQ(tags.m_Tags, (List<std::string>{"a", "b"}));
  EXPECT_TRUE(tags.HasAllTags("a", "b"));
  EXPECT_FALSE(tags.HasAllTags("a", ""));
  EXPECT_FALSE(tags.HasAllTags("a", "b", "c"));
  EXPECT_TRUE(tags.HasAnyTags("c", "", "", "b"));
  EXPECT_FALSE(tags.HasAnyTags("c", "d"));
}

// ---- What they are made of

TEST_F(Bullets, NamesOfEffectsLeadToTheirSkin) {
  // The skin goes in as a folder before the last part of the name. A name without a folder has no
  // place for it and stays as it was.
  EXPECT_EQ(ActorResourceManager::GetReplacedEffectName("hit/fire_01", "/autumn"), "hit/autumn/fire_01");
  EXPECT_EQ(ActorResourceManager::GetReplacedEffectName("fire_01", "/autumn"), "fire_01");
}

TEST_F(Bullets, OneRetainerHoldsAllAssets) {
  ActorResourceManager& resources = *ActorResourceManager::Instance();
  const Ref<ResourceRetainer> first = resources.Retainer, second = MakeRef<ResourceRetainer>();
  // Setting the retainer that is already held must not release it; only a different one does.
  resources.SetRetainer(first);
  EXPECT_FALSE(first->Released);
  resources.SetRetainer(second);
  EXPECT_TRUE(first->Released);
  // A released retainer is refused for good, and the refusal leaves the current one in place.
  EXPECT_THROW(resources.SetRetainer(first), InvalidOperationError);
  EXPECT_EQ(resources.Retainer, second);

  const auto source = MakeRef<Material>(Ref<Shader>());
  const Ref<Material> material = resources.CreateSkeldaMaterial(source);
  resources.ReleaseSkeldaMaterial(material);
  // The released material is handed out again for the same source. It is then in use, so the next
  // request has to get another one.
  EXPECT_EQ(resources.CreateSkeldaMaterial(source), material);
  EXPECT_NE(resources.CreateSkeldaMaterial(source), material);
}

}  // namespace
}  // namespace zarn
