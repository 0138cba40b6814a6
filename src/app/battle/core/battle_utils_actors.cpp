/*
 * Carries out the helpers that act on single actors and bullets. The two ball functions differ
 * only in a table and share CreateBall, which shows an effect and sends a bullet that carries a
 * buff to the player. EmitAurora gives a buff to whatever a target scan finds, and
 * BulletSnapToSurface turns a bullet by the surface next to it. The last two put an interactable
 * object on an actor and take it away. Balls and scans need a current battle.
 */
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/target_scan.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// What flies to the player, and what it brings. The first amount that is reached decides on the effect.
struct Ball {
  // Must run from the largest amount to the smallest, as the search stops at the first match; with
  // the smallest first, no other could be chosen.
  std::pair<Fp, const char*> effects[4];
  const char* buff;
};

// An amount of 0.07 is below 0.3 and 0.1 but reaches 0.05, so the third effect is shown. Below
// 0.01 there is no effect, yet the bullet still flies and brings its amount.
void CreateBall(const Ball& ball, Ptr<PlayerObj> player, Fp2 pos, Fp amount, Fp rotate) {
  constexpr int32_t bulletId = 1006, sortingLayer = -1165139381;
  // Only the effect depends on this; the bullet below is created either way, so what the player
  // gains does not change with the display.
  if (!BattleDefine::MOBILE_VFX() && player->EffectMgr()) {
    for (const auto& [least, name] : ball.effects) {
      if (amount < least) continue;
      const Ptr<VFXEffectHub> effect =
          player->EffectMgr()->StartEffect(name, pos, Fp2::one, rotate, sortingLayer, 0, true, ActorHitEffectCheck::All);
      if (effect) ActorUtil::BindSubParticleTracker(effect, &player->ActorModel->transform());
      // Leaves the search even if the effect could not be started, so a smaller one never takes
      // its place.
      break;
    }
  }
  const Ptr<BulletObj> bullet = BattleBase::Cur->BulletMgr->CreateBulletByParams(player, bulletId, pos, {player->DirFp(), 0},
                                                                                 0, "fly", nullptr, nullptr);
  if (!bullet) return;
  // The player is both the one who fires the bullet and its target.
  bullet->TargetMgr->SetTarget(player);
  // The bullet may come without parameters, and the three entries below need a set to go into.
  if (!bullet->ExtParams) bullet->ExtParams = MakeRef<ParamSet>();
  bullet->ExtParams->Set("buff", ball.buff);
  bullet->ExtParams->Set("dur", Fp::Point1);
  bullet->ExtParams->Set("str", amount);
}

}  // namespace

void BattleUtils::CreateMPBall(Ptr<PlayerObj> player, Fp2 pos, Fp mp, Fp rotate) {
  FSP_TRACK(426, pos, mp, rotate);
  static const Ball ball{{{Fp::Point3, "Common/buff_643"},
                          {Fp::Point1, "Common/buff_643_2"},
                          {Fp::Point05, "Common/buff_643_1"},
                          {Fp::Point01, "Common/buff_643_3"}},
                         "1112"};
  CreateBall(ball, player, pos, mp, rotate);
}

void BattleUtils::CreateSPBall(Ptr<PlayerObj> player, Fp2 pos, Fp mp, Fp rotate) {
  FSP_TRACK(427, pos, mp, rotate);
  static const Ball ball{{{Fp::Point3, "Common/buff_657"},
                          {Fp::Point1, "Common/buff_657_2"},
                          {Fp::Point05, "Common/buff_657_1"},
                          {Fp::Point01, "Common/buff_657_3"}},
                         "1112_chain3"};
  CreateBall(ball, player, pos, mp, rotate);
}

void BattleUtils::EmitAurora(Ptr<TargetScanParam> targScan, const BuffStartParam& buffParam) {
  FSP_TRACK(2581);
  const List<Ref<ActorBase>>& actors = BattleBase::Cur->PlayerObjMgr->ActorList;
  // The scan takes a list of Ptr while the manager holds Ref. As a copy, it also keeps the loop
  // below off ActorList while buffs are added.
  const List<Ptr<ActorBase>> candidates(actors.begin(), actors.end());
  for (const Ptr<ActorBase>& actor : BattleTargetScanUtil::ScanTargetList(*targScan, candidates)) {
    if (actor && actor->BuffMgr) actor->BuffMgr->AddBuff(buffParam);
  }
}

Ptr<AddMotionData> BattleUtils::GetPresetMotion(const std::string& id) {
  return MotionDataPresetConfig::Instance()->Find(id);
}

void BattleUtils::BulletSnapToSurface(Ptr<BulletObj> bullet, Fp extraDistance, Fp angle, int32_t layerMask, bool snapDown,
                                      bool snapSide) {
  FSP_TRACK(428, extraDistance, angle, layerMask, snapDown, snapSide);
  if (!bullet) return;
  const auto turnTo = [&](Fp2 dir, Fp distance) {
    const RaycastHit2DWarp hit = RayCastGround(bullet->PositionFp(), dir, distance, layerMask, false);
    // The new direction is the normal of the surface turned by angle, so an angle of 0 points the
    // bullet straight away from the surface.
    if (hit) bullet->ChangeDir2(ActorUtil::Angle2DeltaPos(ActorUtil::DeltaPos2Angle(hit.normal.x, hit.normal.y) + angle));
    return static_cast<bool>(hit);
  };
  // The ground comes first: once it is hit, the sides are not tried.
  if (snapDown && turnTo({0, -1}, extraDistance)) return;
  // The ray starts at the bullet's position, so half its width is added to reach past its edge:
  // 0.3 with a width of 0.4 gives 0.5.
  const Fp aside = extraDistance + bullet->SceneCollideSize.x * Fp::Point5;
  // The left is tried only when nothing is found on the right.
  if (snapSide && !turnTo({1, 0}, aside)) turnTo({-1, 0}, aside);
}

Ptr<InteractableObj> BattleUtils::AddInteractObjOnActorBase(Ptr<ActorBase> actor, const std::string& interactObjName,
                                                            const std::string& nameTag) {
  RemoveInteractObjOnActorBase(actor);
  const Ptr<GameObject> object = GameObject::Create(interactObjName, &actor->gameObject()->transform());
  const Ptr<InteractableObj> interactable = object->AddComponent<InteractableObj>();
  if (!nameTag.empty()) interactable->NameTag = nameTag;
  interactable->DestroyOnDisable = true;
  return interactable;
}

void BattleUtils::RemoveInteractObjOnActorBase(Ptr<ActorBase> actor) {
  const Ptr<InteractableObj> present = actor->gameObject()->GetComponentInChildren<InteractableObj>();
  // Destroys the whole object that carries the component. AddInteractObjOnActorBase gives it a
  // child object of its own, so the actor remains.
  if (present) GameObject::Destroy(&present->gameObject());
}

}  // namespace zarn
