/*
 * Attaches behaviour modules to the actors of a test battle and drives them by hand: snapping to a
 * body, following, ropes, lasers, aiming curves and chains. A module is registered with its actor,
 * started, and then updated with chosen time steps, so each outcome can be worked out from the
 * numbers given. The last cases need no module: rules that raise damage by the circumstances of a
 * hit, and positions that are computed from a reference actor. Configurations put into shared
 * instances are cleared again at the end of the cases that use them.
 */
#include "app/battle/actor/modules/follow_modules.h"

#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_damage_modify.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/modules/aim_modules.h"
#include "app/battle/actor/modules/hang_modules.h"
#include "app/battle/actor/modules/laser_module.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/battle_effects.h"
#include "app/battle/bench.h"
#include "app/battle/buff/hit_data_simulate.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_fx_container.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_combo.h"
#include "app/render/line/line_renderer2d_ex.h"

namespace zarn {
namespace {

// A hero at 0 and a monster at 3, on the sample's ground.
class Companions : public testing::Test {
 protected:
  // The actor's module manager is given the same object that the caller gets back, so a case can
  // inspect and update the module that is really attached.
  template <class M> Ref<M> Attach(const Ptr<ActorBase>& actor) {
    const auto module = MakeRef<M>();
    actor->BattleModuleManager->RefModule(module);
    return module;
  }
  static double X(const Ptr<ActorBase>& actor) { return static_cast<double>(actor->PositionFp().x); }
  static double Y(const Ptr<ActorBase>& actor) { return static_cast<double>(actor->PositionFp().y); }

  BattleBench bench;
  Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(3);
};

TEST_F(Companions, StickToTheBodyThatTheyHit) {
  const Ptr<BulletObj> arrow = bench.battle->BulletMgr->CreateBulletByParams(hero, 5001, {0, 1}, {1, 0}, 1, "fly", {}, {});
  arrow->TargetMgr->SetTarget(monster);
  Fp2 center, size;
  monster->BehitBoxMgr->GetFirstBehitBox()->GetCenterAndSize(center, size);
  // The arrow sits a quarter of the body's width to the right of its centre while the monster
  // faces right; this offset is what the module remembers on starting.
  arrow->SetPositionFp(center + Fp2(size.x / 4, 0));
  const auto snap = Attach<ActorBattleModule_BulletKeepSnapToModel>(arrow);
  monster->SetDirFp(1);
  snap->StartWithCurrentStatus(monster);
  ASSERT_TRUE(snap->Enable);
  // Turning the body mirrors the offset, so the arrow lands a quarter of the width to the left,
  // and its own direction flips as well.
  monster->SetDirFp(-1);
  snap->Update(Fp::Point01);  // it turns with the body
  EXPECT_NEAR(X(arrow), static_cast<double>(center.x - size.x / 4), 0.01);
  EXPECT_LT(arrow->GetDir2().x, Fp::Zero);
}

TEST_F(Companions, CircleBesideTheirCaster) {
  // The module circles the caster, so the monster has to name the hero as its caster before it
  // starts to follow.
  monster->SetCaster(hero);
  const auto circle = Attach<ActorBattleModule_CircleFollow>(monster);
  circle->Init(0, 2, 1, 1, -2, 0, 0);
  circle->StartFollow();
  hero->Time = 0;
  // Sixty updates of 0.1 give the monster 6 units of time to get from 3 to its place at -1. On
  // arrival the module notes it in the actor's parameters.
  for (int i = 0; i < 60; ++i) circle->Update(Fp::Point1);  // the clock stands, so does the goal
  EXPECT_NEAR(X(monster), -1, 0.05);
  EXPECT_EQ(monster->ExtParams->GetI("follow_arrived"), 1);
}

TEST_F(Companions, SwingOnRopes) {
  const auto rope = Attach<ActorBattleModule_RopeHingeAndDynamicMove>(hero);
  const Fp2 center = hero->GetGlobalPosByBindPosType(ActorBindPos::Center);
  monster->SetPositionFp(center + Fp2(0, 3));
  // The anchor hangs 3 above the hero's centre while the rope is 2 long, so it is overstretched by
  // 1 from the outset.
  rope->Start(monster, 2);
  ActorPosition& position = *hero->ActorPosition;
  position.ForceSetCurrentPhysicsVelocity({1, -5});
  // Emptied so that what is read after the update is the rope's own correction and no earlier
  // move.
  position.m_deltaMoveAccumulatedInCurFrame = {};
  rope->Update(Fp::Point01);
  EXPECT_EQ(position.UnAppliedAccumulatedMoveInCurFrame(), Fp2(0, 1));  // back to its length
  // Only the speed along the rope is taken away. The sideways 1 lies across it and must survive,
  // or the hero could not swing.
  EXPECT_GT(position.CurPhysicsVelocity().y, -1);                       // it falls no further
  EXPECT_EQ(position.CurPhysicsVelocity().x, 1);
  // With no distance there is no direction to pull in. The update has to cope with that, and the
  // sideways speed shows that nothing was spoilt.
  monster->SetPositionFp(center);  // on the anchor itself
  rope->Update(Fp::Point01);
  EXPECT_EQ(position.CurPhysicsVelocity().x, 1);
  // The rope must not hold on to an actor that is about to be destroyed, so it switches itself
  // off.
  monster->ActiveState = ActorActivity::WaitDestroy;
  rope->Update(Fp::Point01);
  EXPECT_FALSE(rope->Enable);
}

TEST_F(Companions, LasersHitAgainAtEachInterval) {
  const auto hit = MakeRef<ActionHitData>();
  hit->HitBox = MakeRef<LogicBoxProto>();
  hit->Victim = MakeRef<VictimData>();
  HitDataSimulateConfigMgr::Instance()->m_map["beam"] = hit;
  const auto laser = Attach<ActorBattleModule_Laser>(hero);
  // Hits on solid ground and air walls are off, so the beam reaches its full length of 5 and its
  // end does not depend on the scene.
  const auto params = MakeRef<ParamSet>("LaserHitData=beam;LaserMaxLen=5;LaserHitSolid=0;LaserHitAirwall=0;FireStart=0,1");
  laser->ParseParamSet(params);
  EXPECT_EQ(laser->FireStartOffset, Fp2(0, 1));
  laser->FireOnce(hero, {0, 1}, {5, 1});
  ASSERT_TRUE(laser->m_hitBox);
  // The number is kept rather than the box, because the box itself may be used again; a larger id
  // marks a new attack.
  const int32_t first = laser->m_hitBox->UniqueId;
  laser->FireOnce(hero, {0, 1}, {5, 1});
  EXPECT_GT(laser->m_hitBox->UniqueId, first);  // a new one has hit nobody yet

  laser->Start();  // the action has no curves: it only warns
  laser->Update(Fp::Point5);
  EXPECT_TRUE(laser->HasLaserEnd);
  // The hero stands at 0 and the beam is 5 long with nothing to stop it, so it ends at x = 5.
  EXPECT_NEAR(static_cast<double>(laser->LaserEnd.x), 5, 0.01);
  // The laser belongs to the action it was started in, and the next update after a change ends it.
  hero->ActionMgr->ChangeAction("attack1");
  laser->Update(Fp::Point5);
  EXPECT_FALSE(laser->IsAutoPlaying());
  HitDataSimulateConfigMgr::ClearCache();
}

TEST_F(Companions, LasersTakeAllTheirEffectsAlong) {
  BattleEffects effects;
  for (const char* name : {"beam", "glow"}) {
    effects.Add(name, "{components: [{$type: 'VFXEffectHub', m_isRoot: true}]}");
  }
  bench.battle->BattleScene->FXContainer = GameObject::Create("FX")->AddComponent<BattleFxContainer>();
  const auto laser = Attach<ActorBattleModule_Laser>(hero);
  laser->ParseParamSet(
      MakeRef<ParamSet>("LaserAttack=beam;LaserEndNonHitPoint=glow;LaserHitSolid=0;LaserHitAirwall=0;BindEffectToActor=1"));
  const auto attacks = MakeRef<ActionValueCurve>();
  attacks->Key = laser->WarnOrAttackValueKey;
  // The curve has the value 2 from time 0 to 9, so the laser is attacking at whatever moment the
  // update looks. It has to be in the action before Start.
  attacks->CurveFp = AnimationCurveFp(AnimationCurveFp::KeyList{{0, 2}, {9, 2}});
  hero->ActionMgr->CurrentAction->ValueCurve.push_back(attacks);
  laser->Start();
  laser->Update(1);
  // Both are fetched before Stop, since the case has to look at them afterwards.
  const Ptr<VFXEffectHub> beam = laser->m_VFXLineAttack, glow = laser->m_VFXNonHitPoint;
  ASSERT_TRUE(beam && glow);
  laser->Stop();
  EXPECT_TRUE(beam->IsDelayDeactivateEnabled());
  EXPECT_TRUE(glow->IsDelayDeactivateEnabled());
}

TEST_F(Companions, ThrowsAreShownBefore) {
  BattleEffects effects;
  effects.Add("Common/parab_warning",
              "{components: [{$type: 'VFXEffectHub', m_isRoot: true, m_duration: 1}], "
              "children: [{name: 'target'}, {name: 'curve', components: [{$type: 'LineRenderer'}]}]}");
  const auto aim = Attach<ActorBattleModule_ParabAim>(hero);
  // With nothing to collide with, the curve runs to its end and the number of points depends on
  // the samples alone.
  aim->CollisionFilterUp = aim->CollisionFilterDown = CollisionFilter::None;
  // Five samples give five points. A single sample cannot form a curve and gives none, but the
  // target mark must still appear at x = 4.
  for (const auto& [samples, points] : {std::pair(5, 5), std::pair(1, 0)}) {
    aim->SampleCount = samples;
    aim->Start({0, 1}, {4, 0}, {0, 2});
    ASSERT_TRUE(aim->m_VFXWarn);
    EXPECT_EQ(aim->m_SamplePos.Count(), points);
    EXPECT_NEAR(aim->m_VFXWarn->transform().Find("target")->position().x, 4, 0.01f);
  }
}

TEST_F(Companions, ChainsGrowAndSag) {
  // The gap of 3.6 is exactly three links of 1.2, which makes four points counting both ends.
  monster->SetPositionFp(hero->PositionFp() + Fp2(Fp(36) / 10, 0));
  for (const Ptr<ActorBase> actor : {Ptr<ActorBase>(hero), Ptr<ActorBase>(monster)}) {
    // The models are moved by hand to a height of 5, unlike the logical positions, and the
    // expected heights follow the models.
    actor->ActorModel->transform().SetPosition({static_cast<float>(actor->PositionFp().x), 5, 0});
  }
  const auto chain = Attach<ActorBattleModule_DynamicChainToCaster>(monster);
  chain->Start(hero, "", 0, 0, 0, 0);
  chain->VfxLine = GameObject::Create("Line")->AddComponent<LineRenderer2DEx>();
  chain->Update(0);
  ASSERT_EQ(chain->Segs.Count(), 4);  // links of 1.2
  const auto hangsAt = [&](size_t i, float x) {
    EXPECT_NEAR(chain->Segs[i].DestPosByHang.x, x, 0.01f);
    EXPECT_NEAR(chain->Segs[i].DestPosByHang.y, 4.9f, 0.01f);
  };
  // The inner points lie at 1.2 and 2.4 along the way and hang 0.1 below the ends at 5.
  hangsAt(1, 1.2f);
  hangsAt(2, 2.4f);
  EXPECT_EQ(chain->VfxLine->Positions.Count(), 4);
}

// ---- Damage that depends on who hits whom

TEST_F(Companions, RulesMakeHitsHarder) {
  const Ref<ActorHitResult> hit = ActorHitResult::New();
  hit->Reset();
  hit->Attacker = hero;
  hit->Target = monster;
  // The blow travels to the right and the monster also looks right, so it is struck from behind;
  // turning it to -1 makes the same blow a frontal one.
  hit->AttackFace = 1;
  monster->SetDirFp(1);  // it looks away
  const auto rules = MakeRef<ActorDamageModifyById>();
  rules->Id = "rules";
  ActorDamageModifyConfig::s_Instance = MakeRef<ActorDamageModifyConfig>();
  // The map holds the same object that the cases change, so new rules take effect without another
  // entry.
  ActorDamageModifyConfig::s_Instance->m_map["rules"] = rules;
  using enum ActorDamageModifyCondition;
  // Puts a single rule in place and works out the hit again. The rule adds its value of 2 only if
  // the condition holds, so the result tells whether it did.
  const auto applies = [&](ActorDamageModifyCondition condition, ValueRange range = {}, List<std::string> matches = {}) {
    const auto item = MakeRef<ActorDamageModifyItem>();
    item->Condition = condition;
    item->ConditionV = range;
    item->ConditionMatches = matches;
    item->ModMethod = ActorDamageModifyMethod::Mul_Critical;
    item->ModValue = 2;
    rules->Mods = {item};
    ActorDamageModifyCalc::CalcDamageModifyResult(hit, "rules");
    return hit->DamageModifyResult.DamageAddR == 2;
  };
  EXPECT_TRUE(applies(None));
  // The monster is unhurt, so its share of health is 1: it fits the range from 1 to 1 but not the
  // one up to 0.5. Its distance of 3 lies between 2 and 4.
  EXPECT_TRUE(applies(TargHpr, {1, 1}));
  EXPECT_FALSE(applies(TargHpr, {0, Fp::Point5}));
  EXPECT_TRUE(applies(TargDis, {2, 4}));
  EXPECT_TRUE(applies(Back));
  EXPECT_FALSE(applies(Front));
  monster->SetDirFp(-1);
  EXPECT_FALSE(applies(Back));
  EXPECT_TRUE(applies(Front));
  EXPECT_FALSE(applies(TargBuff, {}, {"nothing"}));
  EXPECT_FALSE(applies(SameTimeHitNum));
  EXPECT_FALSE(applies(HealableHp));
  ActorDamageModifyCalc::CalcDamageModifyResult(hit, "missing");
  EXPECT_EQ(hit->DamageModifyResult.DamageAddR, 0);
  // The result came from New and goes back for reuse, so nothing may read it after this.
  hit->Recycle();
  ActorDamageModifyConfig::ClearCache();
}

// ---- Places

TEST_F(Companions, PlacesCountFromTheirReference) {
  ChangePosData data;
  data.OffsetX = 1;
  hero->SetDirFp(-1);
  // The offset of 1 counts along the facing, and a hero who looks left gets a place 1 to his left.
  EXPECT_EQ(ActorUtil::ActorCalculateChangePosByConfig(hero, &data), hero->PositionFp() - Fp2(1, 0));
  data.RefCenter = ChangePosRefCenter::Target;
  EXPECT_EQ(ActorUtil::ActorCalculateChangePosByConfig(hero, &data), Fp2());  // nobody is there
  hero->TargetMgr->SetTarget(monster);
  // In global terms the facing no longer matters: the same offset now leads to the right of the
  // target.
  data.RefOffsetType = ChangePosOffsetRef::Global;
  EXPECT_EQ(ActorUtil::ActorCalculateChangePosByConfig(hero, &data), monster->PositionFp() + Fp2(1, 0));
  data.UseGroundHeight = true;
  data.GroundHeightMaxScan = 100;
  data.GroundHeight = 2;
  monster->SetPositionFp({3, 5});
  // The monster is 5 up, but its height is not used: the ground below is searched within 100, and
  // 2 is added to the 0.05 that actors keep above it.
  EXPECT_NEAR(static_cast<double>(ActorUtil::ActorCalculateChangePosByConfig(hero, &data).y), 2.05, 0.01);

  Fp value;
  EXPECT_TRUE(ActorUtil::GetPlayerValue(hero, PlayerValueType::TargetDistX, value));
  EXPECT_EQ(value, MathFp::abs(monster->PositionFp().x - hero->PositionFp().x));
  // Without a target there is no distance, and the return value says so; callers must check it
  // before they use the number.
  hero->TargetMgr->ClearAll();
  EXPECT_FALSE(ActorUtil::GetPlayerValue(hero, PlayerValueType::TargetDistX, value));
}

}  // namespace
}  // namespace zarn
