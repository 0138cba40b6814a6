/*
 * Plays effects as children of one scene object, so that StopAll can find and stop them together.
 * Scene effects go through the effect manager of the current battle, and hit effects among them
 * are also held to its limits. The flash for a hurt player is separate: it runs one at a time.
 */
#include "app/battle/core/battle_fx_container.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/played_here.h"
#include "app/battle/player/player_obj.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"

namespace zarn {

using Moxa::VFX::VFXManager;

Ptr<VFXEffectHub> BattleFxContainer::StartSceneEffect(const std::string& res, Vector2 pos, Vector2 scale, float rotate,
                                                      float lifeTimeOverride) {
  const auto effects = BattleBase::Cur ? BattleBase::Cur->VFXManager() : nullptr;
  if (!effects) return {};
  const bool isHit = VFXManager::IsHitEffect(res);
  // The overall limit is asked before room is made in the group, so no running effect has to give
  // way to one that is not played.
  if (isHit && !effects->CheckAllLimiterCount()) return {};
  if (isHit) effects->MakeRoomInGroup(res);
  // The parameter object is reused for each effect, so a field left unset here would keep its
  // value from the effect before.
  m_HitFxParamEx.name = res;
  m_HitFxParamEx.target = &transform();
  m_HitFxParamEx.localPosition = {pos.x, pos.y, 0};
  m_HitFxParamEx.localRotation = {0, 0, rotate};
  m_HitFxParamEx.localScale = {scale.x, scale.y, 1};
  m_HitFxParamEx.bind = true;
  m_HitFxParamEx.sortingLayer = LayerHelper::ESortingLayer::MidEffectFront;
  m_HitFxParamEx.tag = "sceneEffect";
  const Ptr<VFXEffectHub> effect = effects->PlayEffect(m_HitFxParamEx);
  // An override of 0 or less leaves the effect its own life time.
  if (effect && lifeTimeOverride > 0) effect->ChangeLifeTime(lifeTimeOverride);
  if (isHit) effects->AddLimiter(res);
  return effect;
}

void BattleFxContainer::StopAll(bool immediate) {
  const auto effects = BattleBase::Cur ? BattleBase::Cur->VFXManager() : nullptr;
  // Without a manager the count is 0 and nothing happens. Walked from the end, since stopping an
  // effect may take it out of the children.
  for (int i = effects ? transform().childCount() : 0; i-- > 0;) {
    const auto effect = transform().GetChild(i)->GetComponent<VFXEffectHub>();
    if (!effect || !effect->gameObject().activeInHierarchy()) continue;
    effects->StopEffect(effect, immediate);
    // Its place in the group is given back too, or stopped effects would go on counting there.
    effects->RecycleFromGroup(effect);
  }
}

void BattleFxContainer::RefEffect(Ptr<VFXEffectHub> effect) {
  if (!effect) return;
  effect->transform().SetParent(&transform());
  // The target must change together with the parent, or the effect would still refer to its former
  // one.
  effect->Param()->target = &transform();
}

void BattleFxContainer::ShowSelfBehitFX(Ptr<BattleBase> owner) {
  if (owner && owner->PlayerSelf) Flash(owner->PlayerSelf->Position());
}

void BattleFxContainer::ShowHurt(ActorBase& actor) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  // Hurt actors that are not played on this machine show nothing.
  if (!battle || !battle->BattleScene || !battle->BattleScene->FXContainer || !IsPlayedHere(actor)) return;
  battle->BattleScene->FXContainer->Flash(actor.Position());
}

void BattleFxContainer::Flash(Vector2 place) {
  const auto effects = VFXManager::Instance();
  // While the last flash is still active a new one is dropped, so several hits in a row show a
  // single flash at the place of the first.
  if (!effects || (m_SelfPlayerBehitVFX && m_SelfPlayerBehitVFX->isActiveAndEnabled())) return;
  m_SelfPlayerBehitParam.name = "Hit/hit_622";
  m_SelfPlayerBehitParam.target = &transform();
  m_SelfPlayerBehitParam.localPosition = {place.x, place.y, 0};
  m_SelfPlayerBehitVFX = effects->PlayEffect(m_SelfPlayerBehitParam);
}

}  // namespace zarn
