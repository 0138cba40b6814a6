/*
 * Keeps the records of an actor's running effects and decides when each is stopped, released or
 * forgotten. Remember takes a record from a pool shared by all actors and puts it in the action or
 * the hit list; ForgetRecord gives it back. DoUpdate sweeps both lists and drops records whose
 * effect is gone or inactive, which is how those that StopEffect merely stops leave them. Records
 * hold replaced names, so lookups replace the wanted name first.
 */
#include <cmath>

#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/view/actor_effect_context.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/buff/ref_pool.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_fx_container.h"
#include "app/battle/core/battle_scene.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "math/support/pvp_define.h"

// What becomes of an actor's effects while they play.

namespace zarn {
namespace {

using ActionFX = ActorEffectMgr::ActionFX;

RefPool<ActionFX> effectRecords;

void ForgetRecord(List<Ref<ActionFX>>& list, int index) {
  // The copy keeps the record alive once the list has let go of it. Effect and configuration are
  // cleared so that a record in the pool points to nothing old.
  const Ref<ActionFX> record = list[index];
  list.RemoveAt(index);
  record->effect = nullptr;
  record->Conf = nullptr;
  effectRecords.Give(record);
}

// One with a lock keeps looking to its side, whichever way the actor turns; its size stays.
void LockDirection(const ActionFX& record, float facing) {
  const Ptr<VFXEffectHub> effect = record.FXObj();
  if (!effect || record.LockDir == 0) return;
  const Vector3 size = effect->transform().localScale();
  // A bound effect is mirrored along with the actor, so its own sign must undo that: LockDir 1
  // with facing -1 gives -1, and the two together look right again. An unbound one needs LockDir
  // alone.
  const float side = record.IsParentedAndBinding ? record.LockDir * facing : record.LockDir;
  // copysign sets the sign whatever it was before, so repeated calls don't flip the effect to and
  // fro.
  effect->transform().SetLocalScale({std::copysign(size.x, side), size.y, size.z});
}

}  // namespace

void ActorEffectMgr::Remember(List<Ref<ActionFX>>& list, const Ptr<VFXEffectHub>& effect, const std::string& name,
                              const Ref<EffectObjectData>& conf, bool isBound, float lockDir) const {
  const Ref<ActionFX> record = effectRecords.Take();
  record->effect = effect;
  record->Conf = conf;
  record->Name = name;
  record->IsParentedAndBinding = isBound;
  record->LockDir = lockDir;
  list.push_back(record);
  // The lock is applied at once, since the next chance is only when SetRotation is called.
  LockDirection(*record, Owner->Dir());
}

// Gives the index of the oldest match that still has an effect, or -1. The name is taken by value
// because the replacement changes it.
int ActorEffectMgr::FindRecord(const List<Ref<ActionFX>>& list, std::string name, Ptr<ActorBase> attacker) const {
  TryEffectReplace(name, attacker);
  for (int i = 0; i < list.Count(); ++i) {
    if (list[i]->Name == name && list[i]->FXObj()) return i;
  }
  return -1;
}

Ptr<VFXEffectHub> ActorEffectMgr::FindEffectByName(const std::string& name) const {
  const int index = FindRecord(m_actionEffectList, name);
  return index >= 0 ? m_actionEffectList[index]->FXObj() : nullptr;
}

const List<Ptr<VFXEffectHub>>& ActorEffectMgr::FindEffectsByName(const std::string& wanted) {
  // One list serves all actors, so a call on another actor's manager overwrites the result too.
  static List<Ptr<VFXEffectHub>> found;
  found.clear();
  std::string name = wanted;
  TryEffectReplace(name);
  for (const Ref<ActionFX>& record : m_actionEffectList) {
    if (record->Name == name && record->FXObj()) found.push_back(record->FXObj());
  }
  return found;
}

// ---- The end

void ActorEffectMgr::StopEffect(const std::string& wanted, bool immediate) {
  if (m_actionEffectList.empty() || !Service()) return;
  std::string name = wanted;
  TryEffectReplace(name);
  for (int i = m_actionEffectList.Count(); i-- > 0;) {
    // Checked anew each time, in case Stop has shortened the list.
    if (i >= m_actionEffectList.Count()) continue;
    const Ref<ActionFX> record = m_actionEffectList[i];
    // Either name counts, so an effect recorded under the unreplaced name is stopped as well.
    const Ptr<VFXEffectHub> effect = record->Name == name || record->Name == wanted ? record->FXObj() : nullptr;
    if (effect) effect->Stop(immediate);
  }
}

void ActorEffectMgr::StopActionEffects(bool isOtherAction) {
  if (m_actionEffectList.empty() || !Service()) return;
  for (int i = m_actionEffectList.Count(); i-- > 0;) {
    const Ref<ActionFX> record = m_actionEffectList[i];
    // When the same action starts again, isOtherAction is false: OnActionChange still ends the
    // effect, but OnDifferentActionChange lets it play on.
    const EffectKillMode mode = record->Conf ? record->Conf->KillMode : EffectKillMode::OnActorDestroy;
    const bool ends =
        mode == EffectKillMode::OnActionChange || (mode == EffectKillMode::OnDifferentActionChange && isOtherAction);
    if (!ends) continue;
    const Ptr<VFXEffectHub> effect = record->FXObj();
    ForgetRecord(m_actionEffectList, i);
    if (!effect) continue;
    effect->Stop();
    Service()->RecycleFromGroup(effect);
  }
}

// Those that nobody's end concerns play on without the actor.
void ActorEffectMgr::StopAll(bool immediate) {
  if (!Service()) return;
  for (List<Ref<ActionFX>>* list : {&m_actionEffectList, &m_hitEffectList}) {
    while (!list->empty()) {
      const Ref<ActionFX> record = list->front();
      const Ptr<VFXEffectHub> effect = record->FXObj();
      const bool isIgnored = record->Conf && record->Conf->KillMode == EffectKillMode::Ignore;
      // Forgetting comes before anything can skip the rest, so the list shrinks each time and the
      // loop ends.
      ForgetRecord(*list, 0);
      if (!effect) continue;
      if (immediate || !isIgnored) effect->Stop(immediate);
      Service()->UnbindEffect(effect);
      // Without a record DoUpdate no longer reaches the effect, which would otherwise keep the
      // actor's last time scale.
      effect->SetTimeScale(1);
    }
  }
}

void ActorEffectMgr::ForceStopDelayedDeactivateEffect() {
  // Goes through a copy, so the loop holds even if stopping changes the list.
  for (const Ref<ActionFX>& record : List<Ref<ActionFX>>(m_actionEffectList)) {
    const Ptr<VFXEffectHub> effect = record->FXObj();
    if (effect && effect->IsDelayDeactivateEnabled()) effect->Stop(true);
  }
}

void ActorEffectMgr::EffectUnbind(const std::string& name) {
  const int index = FindRecord(m_actionEffectList, name);
  if (index < 0) return;
  // Must be fetched first, as ForgetRecord clears it in the record.
  const Ptr<VFXEffectHub> effect = m_actionEffectList[index]->FXObj();
  ForgetRecord(m_actionEffectList, index);
  if (!BattleBase::Cur) return;
  const Ptr<BattleScene> scene = BattleBase::Cur->BattleScene;
  if (scene && scene->FXContainer) scene->FXContainer->RefEffect(effect);
}

// ---- Each frame

void ActorEffectMgr::DoUpdate(DeltaTimeAndScale time) {
  if ((m_actionEffectList.empty() && m_hitEffectList.empty()) || !Service()) return;
  const float timeScale = PvpDefine::GetFloatSafe(time.m_TimeScale);
  for (List<Ref<ActionFX>>* list : {&m_actionEffectList, &m_hitEffectList}) {
    // Backwards, so that removing a record doesn't shift those still to be visited.
    for (int i = list->Count(); i-- > 0;) {
      const Ptr<VFXEffectHub> effect = (*list)[i]->FXObj();
      if (effect && effect->gameObject().activeSelf()) {
        // Hit effects keep their own pace when the actor is slowed, and so do those marked
        // m_alwaysUpdate.
        const bool isScaled = list == &m_actionEffectList && !effect->m_alwaysUpdate && effect->isActiveAndEnabled();
        if (isScaled) effect->SetTimeScale(timeScale, false);
        continue;
      }
      if (effect) Service()->RecycleFromGroup(effect);
      ForgetRecord(*list, i);
    }
  }
}

void ActorEffectMgr::SetRotation(Fp parentDir, Fp degrees) {
  if (!EffectContext) return;
  EffectContext->transform().SetLocalEulerAngles({0, 0, PvpDefine::GetFloatSafe(degrees)});
  // Only action effects are turned back to their side here; a hit effect gets its side once, in
  // Remember.
  for (const Ref<ActionFX>& record : m_actionEffectList) LockDirection(*record, PvpDefine::GetFloatSafe(parentDir));
}

void ActorEffectMgr::RestartEffectTrails() {
  for (const Ref<ActionFX>& record : m_actionEffectList) {
    const Ptr<VFXEffectHub> effect = record->FXObj();
    if (effect && effect->gameObject().activeInHierarchy()) effect->RestartTrails();
  }
}

void ActorEffectMgr::RestartActiveParticles() {
  for (const Ref<ActionFX>& record : List<Ref<ActionFX>>(m_actionEffectList)) {
    if (const Ptr<VFXEffectHub> effect = record->FXObj()) effect->Reactivate();
  }
}

}  // namespace zarn
