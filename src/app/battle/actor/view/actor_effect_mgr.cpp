/*
 * Turns a wish for an effect into one playing on the actor or left in the scene, or into null when
 * a check turns it down. StartEffect works from a bare name and world values, while
 * StartActionEffect and StartHitEffect read an EffectObjectData and share createVisualEffect. All
 * of them go through Play, which hands a single request to the VFXManager. On the way the name is
 * replaced, and what has started is kept by Remember in the action or the hit list, where the code
 * for running effects finds it.
 */
#include "app/battle/actor/view/actor_effect_mgr.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <unordered_map>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/view/actor_effect_context.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/buff/ref_pool.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_fx_container.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/guarded.h"
#include "app/battle/player/player_obj.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "engine/core/random.h"
#include "math/support/pvp_define.h"

// How effects start. What becomes of them stands in actor_effect_mgr_running.cpp.

namespace zarn {

using ESortingLayer = LayerHelper::ESortingLayer;
using Moxa::VFX::VFXManager;

// It is filled with a braced list in two places, so the order of the fields matters, and layer,
// isBound and facing must be given because they have no initializer.
struct ActorEffectMgr::Look {
  Vector3 position;  // in the space of the effect context
  float rotation = 0;
  Vector2 scale;
  ESortingLayer layer;
  bool isBound, isOrderedByItself = true;
  float facing;
};

namespace {

RefPool<EffectPlayParamEx> playRequests;
// All actors share it, so an effect played on one of them tells the others how long it lasts.
std::unordered_map<std::string, float> effectSeconds;  // how long each effect lasted when it was played last

float RandomBetween(Fp2 bounds) {
  // The bounds may come in either order, but the distribution needs the lower one first: (3, 1)
  // draws between 1 and 3, while (2, 2) gives 2 without using up a random number.
  const auto [from, to] = std::minmax({static_cast<float>(bounds.x), static_cast<float>(bounds.y)});
  return from == to ? from : std::uniform_real_distribution(from, to)(engineRandom);
}

// 0: it turns with the actor.
float LockedSide(ActorEffectDirType type, float facing) {
  switch (type) {
    case ActorEffectDirType::LockStartDir: return facing;
    case ActorEffectDirType::LockDirRight: return 1;
    case ActorEffectDirType::LockDirLeft: return -1;
    default: return 0;
  }
}

bool Has(ActorHitEffectCheck checks, ActorHitEffectCheck one) { return (checks & one) == one; }

// It may be an expression, which speaks of whoever hits.
std::string NameFor(EffectObjectData& conf, const Ptr<ActorBase>& attacker) {
  if (!attacker) return conf.NameEx.Evaluate();
  // The scope needs a name of its own: as a temporary it would end before the expression is
  // evaluated.
  const ActionContextScope context(attacker);
  return conf.NameEx.Evaluate();
}

// Those of mates may be shown with fewer details, or not at all.
bool IsHiddenAsMates(const VFXManager& effects, const std::string& name, VFXHubLOD& lod) {
  bool isHidden = false;
  effects.GetLODForTeammate(name, lod, isHidden);
  return isHidden;
}

}  // namespace

Ptr<VFXManager> ActorEffectMgr::Service() { return BattleBase::Cur ? BattleBase::Cur->VFXManager() : nullptr; }

ActorEffectMgr::ActorEffectMgr(Ptr<ActorBase> owner) : Owner(owner) {
  const Ptr<GameObject> body = owner ? owner->gameObject() : nullptr;
  // While there is no context, the Start methods return null.
  if (body) EffectContext = body->GetComponentInChildren<ActorEffectContext>(true);
}

// An actor with another root caster takes over the setting of that root. It is a copy, so a later
// change at the root needs another call.
void ActorEffectMgr::RefreshOwnerSettings() {
  const Ptr<ActorBase> root = Owner->RootCaster();
  if (root != Owner && root->EffectMgr()) UseTeamMateFxLod = root->EffectMgr()->UseTeamMateFxLod;
}

bool ActorEffectMgr::TryEffectReplace(std::string& name, Ptr<ActorBase> attacker) const {
  const Ptr<ActorBase> root = Owner->RootCaster();
  // The root caster is asked only when the owner itself replaced nothing.
  bool isReplaced = Owner->EffectBaseReplace(name) || (root != Owner && root->EffectBaseReplace(name));
  const Ptr<ActorBase> dressed = attacker ? attacker : Owner;
  const auto group = dressed->ActionMgr ? dressed->ActionMgr->ActionGroup() : nullptr;
  if (group && group->ALGType != ActionLogicGroupType::NotClassified) {
    // This runs even after a replacement above and starts from the name which that one left. With
    // an attacker, the skin is that of the attacker's root caster, not the owner's.
    isReplaced |= dressed->RootCaster()->EffectSkinReplace(name);
  }
  return isReplaced;
}

// ---- Whether it is worth it

bool ActorEffectMgr::checkSkipOutbounds(const std::string& name, Vector2 place) const {
  const Ptr<CameraDirector> camera = BattleBase::Cur ? BattleBase::Cur->CameraDirector() : nullptr;
  if (!DisableOutboundsFx || !camera) return false;
  const auto known = effectSeconds.find(name);
  // An effect whose lifetime isn't known yet is let through, so its first play teaches the
  // lifetime. Those of two seconds or more are let through as well, since they may still be
  // playing when the view gets there.
  if (known == effectSeconds.end() || known->second <= 0 || known->second >= s_OutBoundsFxDurationMax) return false;
  const Rect view = camera->GetCurrentViewportRange();
  // Each distance is negative inside the view and positive beyond an edge. With a view from x = 0
  // to 20, a place at x = 24 gives max(-24, 4) = 4, which exceeds the margin of 3 and skips the
  // effect; at x = 22 it gives 2, and the effect may start.
  const float dx = std::max(view.x - place.x, place.x - view.xMax());
  const float dy = std::max(view.y - place.y, place.y - view.yMax());
  return dx > s_OutBoundsFxMarginX || dy > s_OutBoundsFxMarginY;
}

void ActorEffectMgr::LearnLifetime(const std::string& name, const Ptr<VFXEffectHub>& effect) const {
  if (DisableOutboundsFx && effect) effectSeconds[name] = effect->LifeTime();
}

// Only the newest hit effect on this actor counts. When there is none, or its effect is already
// gone, the next may start at once.
bool ActorEffectMgr::checkHitFxCdForSingleTarget() const {
  const Ptr<VFXEffectHub> last = m_hitEffectList.empty() ? nullptr : m_hitEffectList.back()->FXObj();
  return !last || last->EffectPlayedTime() > VFXManager::HitEffectCd;
}

// Needs a current battle, so callers check Service first. In local coop the effect is shown for
// main heroes and for roots that aren't players; otherwise only for the player's own root caster.
bool ActorEffectMgr::IsForOthersOnly(const EffectObjectData& conf) const {
  if (!conf.HideEffectIfNotSelf) return false;
  const Ptr<ActorBase> root = Owner->RootCaster();
  if (!BattleBase::Cur->IsLocalCoopMode) return root != BattleBase::Cur->PlayerSelf;
  const Ptr<PlayerObj> player = root->AsPlayer();
  return player && player->PlayerObjType != PlayerObjType::MainHero;
}

// ---- Playing

Ptr<VFXEffectHub> ActorEffectMgr::Play(const std::string& name, const Look& look, VFXHubLOD lod) const {
  const Ref<EffectPlayParamEx> request = playRequests.Take();
  request->name = name;
  request->target = &EffectContext->transform();
  request->localPosition = look.position;
  request->localRotation = {0, 0, look.rotation};
  request->localScale = {look.scale.x, look.scale.y, look.scale.y};
  request->bind = look.isBound;
  // Only the sign of the facing is passed on, and 0 counts as right.
  request->face = look.facing < 0 ? -1 : 1;
  request->sortingLayer = look.layer;
  request->AutoOrder = look.isOrderedByItself;
  const Ptr<VFXEffectHub> effect = Service()->PlayEffect(*request, 1, 0, lod);
  // The request is back in the pool from here on and may be filled for another effect, so it
  // mustn't be used any more.
  playRequests.Give(request);
  return effect;
}

Ptr<VFXEffectHub> ActorEffectMgr::StartEffect(const std::string& wanted, Vector2 position, Vector2 scale, float rotation,
                                              int32_t layer, float lockDir, bool autoOrder, ActorHitEffectCheck check) {
  const auto effects = Service();
  const Ptr<ActorVisualBase> renderer = Owner->Renderer();
  if (wanted.empty() || !effects || !renderer || !EffectContext) return {};
  VFXHubLOD lod = VFXManager::byName;
  // The details for mates and the test for a hit effect go by the wanted name, before any
  // replacement.
  if (UseTeamMateFxLod && IsHiddenAsMates(*effects, wanted, lod)) return {};
  const bool isHit = VFXManager::IsHitEffect(wanted);
  if (isHit && Has(check, ActorHitEffectCheck::Cd) && !checkHitFxCdForSingleTarget()) return {};

  std::string name = wanted;
  TryEffectReplace(name);
  // A replacement may leave the name empty, which means that nothing is to play.
  if (name.empty() || checkSkipOutbounds(name, position)) return {};
  if (isHit && Has(check, ActorHitEffectCheck::GlobalCount) && !effects->CheckAllLimiterCount()) return {};
  if (isHit && Has(check, ActorHitEffectCheck::InGroupCount)) effects->MakeRoomInGroup(name);

  const Vector3 place = renderer->transform().InverseTransformPoint({position.x, position.y, 0});
  const Ptr<VFXEffectHub> effect =
      Play(name, {place, rotation, scale, static_cast<ESortingLayer>(layer), true, autoOrder, Owner->Dir()}, lod);
  // The record has no configuration, so StopActionEffects treats it as OnActorDestroy and a change
  // of action doesn't end it.
  if (effect) Remember(m_actionEffectList, effect, name, nullptr, true, lockDir);
  LearnLifetime(name, effect);
  return effect;
}

Ptr<VFXEffectHub> ActorEffectMgr::StartEffect(const std::string& name, Fp2 position, Fp2 scale, Fp rotation, int32_t layer,
                                              Fp lockDir, bool autoOrder, ActorHitEffectCheck check) {
  return StartEffect(name, PvpDefine::GetVec2Safe(position), PvpDefine::GetVec2Safe(scale),
                     PvpDefine::GetFloatSafe(rotation), layer, PvpDefine::GetFloatSafe(lockDir), autoOrder, check);
}

// Fills in plain defaults: full size, no rotation, the layer MidEffectFront and no locked side.
Ptr<VFXEffectHub> ActorEffectMgr::StartEffectSimple(const std::string& name, Vector2 position, ActorHitEffectCheck check) {
  return StartEffect(name, position, {1, 1}, 0, static_cast<int32_t>(ESortingLayer::MidEffectFront), 0, true, check);
}
Ptr<VFXEffectHub> ActorEffectMgr::StartEffectSimple(const std::string& name, Fp2 position, ActorHitEffectCheck check) {
  return StartEffectSimple(name, PvpDefine::GetVec2Safe(position), check);
}

Ptr<VFXEffectHub> ActorEffectMgr::StartEffectChangeZ(const std::string& name, Fp2 position, Fp2 scale, Fp rotation,
                                                     int32_t layer, Fp z, Fp lockDir) {
  // It asks for all hit checks, so a hit effect may be refused here that StartEffect with its
  // default check would start.
  const Ptr<VFXEffectHub> effect =
      StartEffect(name, position, scale, rotation, layer, lockDir, true, ActorHitEffectCheck::All);
  if (!effect) return {};
  // Only z is overwritten, once the effect has started; x and y stay where StartEffect put them.
  // The z is local to the effect's parent.
  const Vector3 place = effect->transform().localPosition();
  effect->transform().SetLocalPosition({place.x, place.y, PvpDefine::GetFloatSafe(z)});
  return effect;
}

Ptr<VFXEffectHub> ActorEffectMgr::StartActionEffect(Ref<EffectObjectData> conf) {
  // It stands outside the lambda, so each early return in there leaves null as the result.
  Ptr<VFXEffectHub> effect;
  Guarded([&] {
    std::string name = conf->NameEx.Evaluate();
    const auto effects = Service();
    // The order matters: IsForOthersOnly reads the current battle, and a Service that isn't null
    // proves that there is one.
    if (!effects || !EffectContext || IsForOthersOnly(*conf)) return;
    VFXHubLOD lod = VFXManager::byName;
    const bool isMates = UseTeamMateFxLod && conf->LodCheckType != ActorEffectLodCheckType::SkipLod;
    if (isMates && IsHiddenAsMates(*effects, name, lod)) return;
    // The offset is turned with the actor and grows with it: at m_currentScale 2 it reaches twice
    // as far from the bind position.
    const Fp2 offset = Owner->TransformDirToGlobal(conf->Position) * Owner->m_currentScale;
    const Vector2 place = PvpDefine::GetVec2Safe(Owner->GetGlobalPosByBindPosType(conf->BindPos) + offset);
    if (checkSkipOutbounds(name, place)) return;

    // FindEffectByName replaces the name itself, so it must get the name as configured. Replacing
    // it earlier would apply the replacement twice.
    if (conf->CheckExistingByName) effect = FindEffectByName(name);
    if (!effect) {
      const float facing = Owner->Dir();
      TryEffectReplace(name);
      effect = createVisualEffect(name, *conf, place, facing, conf->Layer, lod);
      // LockedSide takes the facing at the start, so with LockStartDir an effect begun while
      // facing left keeps -1 after the actor turns.
      if (effect) Remember(m_actionEffectList, effect, name, conf, conf->Binding, LockedSide(conf->BindDirType, facing));
    }
    LearnLifetime(name, effect);
  });
  return effect;
}

Ptr<VFXEffectHub> ActorEffectMgr::StartHitEffect(Ref<EffectObjectData> conf, Vector2 hitPos,
                                                 ActionLogicHitEffectDirType dirType, Fp attackFace,
                                                 Ptr<ActorBase> attacker) {
  Ptr<VFXEffectHub> effect;
  Guarded([&] {
    std::string name = NameFor(*conf, attacker);
    const auto effects = Service();
    if (!effects || !EffectContext || !checkHitFxCdForSingleTarget()) return;
    VFXHubLOD lod = VFXManager::byName;
    // Whether details are reduced is up to the attacker's root caster, not to the actor that is
    // hit.
    const Ptr<ActorEffectMgr> attackers = attacker ? attacker->RootCaster()->EffectMgr() : nullptr;
    if (attackers && attackers->UseTeamMateFxLod && IsHiddenAsMates(*effects, name, lod)) return;
    if (checkSkipOutbounds(name, hitPos) || !effects->CheckAllLimiterCount()) return;

    const int playing = conf->CheckExistingByName ? FindRecord(m_hitEffectList, name, attacker) : -1;
    if (playing >= 0) {
      // The running effect is given back as it is: it isn't moved to the new hit position, and it
      // gets no second record.
      effect = m_hitEffectList[playing]->FXObj();
    } else {
      const float facing = PvpDefine::GetFloatSafe(attackFace);
      TryEffectReplace(name, attacker);
      effects->MakeRoomInGroup(name);
      effect = createVisualEffect(name, *conf, hitPos, facing, ESortingLayer::MidActor, lod);
      if (!effect) return;
      // The lock holds the direction of the attack, not that of the actor hit; 0 leaves the effect
      // free to turn.
      const bool isLocked = dirType == ActionLogicHitEffectDirType::LockToAttackDir;
      Remember(m_hitEffectList, effect, name, nullptr, conf->Binding, isLocked ? facing : 0);
      // It is as large on giants as on others.
      const float scale = PvpDefine::GetFloatSafe(Owner->m_currentScale);
      // With m_currentScale 2 a local scale of 1.5 becomes 0.75. A scale of zero is skipped, as it
      // can't divide.
      if (scale != 0) effect->transform().SetLocalScale(effect->transform().localScale() / scale);
    }
    LearnLifetime(name, effect);
  });
  return effect;
}

Ptr<VFXEffectHub> ActorEffectMgr::createVisualEffect(const std::string& name, EffectObjectData& conf, Vector2 place,
                                                     float dir, ESortingLayer layer, VFXHubLOD lod) const {
  const Ptr<ActorModel> model = Owner->ActorModel;
  if (name.empty() || !model || (conf.HideEffectWhenNoVisible && !model->isActiveAndEnabled())) return {};
  if (conf.OnGround) place = PvpDefine::GetVec2Safe(BattleUtils::SnapToGroundSimple(PvpDefine::GetFp2Safe(place)));

  Vector2 scale{1, 1};  // what is bound has the actor's own
  // What isn't bound must bring the actor's size and side along. The absolute value drops a
  // mirroring that the transform already has, so dir alone decides: a lossy x of -1.5 with dir 1
  // gives 1.5, and with dir -1 gives -1.5.
  if (!conf.Binding || !model->Renderer) {
    const Vector3 actors = model->VisualTransform ? model->VisualTransform->lossyScale() : Vector3{1, 1, 1};
    scale = {std::abs(actors.x) * dir, actors.y};
  }
  // Zero on an axis means not configured and leaves that axis alone: (1, 1) with a configured (2,
  // 0) gives (2, 1), not a flat effect.
  if (conf.Scale.x != Fp::Zero) scale.x *= PvpDefine::GetFloatSafe(conf.Scale.x);
  if (conf.Scale.y != Fp::Zero) scale.y *= PvpDefine::GetFloatSafe(conf.Scale.y);
  // One draw serves both axes, so the proportions stay.
  scale = scale * RandomBetween(conf.RandomScale);
  const Vector3 position = EffectContext->transform().InverseTransformPoint({place.x, place.y, 0});

  if (VFXManager::IsHitEffect(name)) Service()->AddLimiter(name);
  const Ptr<VFXEffectHub> effect =
      Play(name, {position, RandomBetween(conf.Rotation), scale, layer, conf.Binding, true, dir}, lod);
  if (!effect) return {};
  // Zero or less keeps the effect's own lifetime.
  if (conf.OverrideFXLifeTime > Fp::Zero) effect->ChangeLifeTime(PvpDefine::GetFloatSafe(conf.OverrideFXLifeTime));
  // There is a current battle here, since Play can only have got an effect through Service. An
  // unbound effect moves to the scene's container so that it no longer follows the actor.
  const Ptr<BattleScene> scene = BattleBase::Cur->BattleScene;
  if (!conf.Binding && scene && scene->FXContainer) effect->transform().SetParent(&scene->FXContainer->transform());
  return effect;
}

}  // namespace zarn
