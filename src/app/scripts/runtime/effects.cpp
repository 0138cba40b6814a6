/*
 * Starts, finds and stops visual effects by name, on an actor or in the scene, and creates the
 * balls that restore a player's values. Actor effects go through the actor's effect manager, scene
 * effects through the current battle. Where there is no actor, manager, name or scene to work
 * with, the functions that start effects give none instead of failing, so callers test the result
 * before they use it.
 */
#include "app/scripts/runtime/effects.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/vfx/vfx_effect_hub.h"

namespace zarn {

Ptr<VFXEffectHub> PlayEffect(const Ptr<ActorBase>& actor, const std::string& name, const EffectLook& look) {
  // An empty name is a normal case: data that names no effect ends here.
  const Ptr<ActorEffectMgr> effects = actor && !name.empty() ? actor->EffectMgr() : nullptr;
  if (!effects) return {};
  return effects->StartEffect(name, look.at ? *look.at : actor->PositionFp(), look.scale, look.rotation, look.layer,
                              look.lockDir, look.autoOrder, look.check);
}

Ptr<VFXEffectHub> SceneEffect(const std::string& name, Fp2 at, Fp2 scale, Fp rotation, Fp lifetime) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (name.empty() || !battle || !battle->BattleScene) return {};
  return battle->BattleScene->StartSceneEffect(name, at, scale, rotation, lifetime);
}

void PlayEffectTowards(const Ptr<ActorBase>& actor, const std::string& name, const EffectLook& look,
                       const Ptr<ActorBase>& to) {
  const Ptr<VFXEffectHub> effect = PlayEffect(actor, name, look);
  const Ptr<ActorBase> end = to ? to : actor;
  // The effect is tested first: without an actor there is none, and `end` may then be none as
  // well.
  if (effect && end->ActorModel) ActorUtil::BindSubParticleTracker(effect, &end->ActorModel->transform());
}

// True even when there was nothing to stop, so that it can stand in a chain of conditions.
bool StopEffect(const Ptr<ActorBase>& actor, const std::string& name, bool immediate) {
  if (const Ptr<ActorEffectMgr> effects = actor ? actor->EffectMgr() : nullptr) effects->StopEffect(name, immediate);
  return true;
}

bool EffectRuns(const Ptr<ActorBase>& actor, const std::string& name) {
  const Ptr<ActorEffectMgr> effects = actor ? actor->EffectMgr() : nullptr;
  return effects && effects->FindEffectByName(name);
}

// Goes through the effects that the current action lists, and looks each one up by its evaluated
// name among those of the actor. One that isn't running yet isn't found, and keeps its setting.
// The actor itself must exist.
void LetEffectsFreeze(const Ptr<ActorBase>& actor) {
  const Ptr<GameActionLogic> action = actor->ActionMgr->CurrentAction;
  const Ptr<ActorEffectMgr> effects = actor->EffectMgr();
  if (!action || !effects) return;
  for (const Ref<EffectObjectData>& data : action->AddEffects) {
    const Ptr<VFXEffectHub> effect = effects->FindEffectByName(data->NameEx.Evaluate());
    if (effect) effect->m_alwaysUpdate = false;
  }
}

// Without a player no ball is made, and the result is still true.
bool MpBall(const Ptr<PlayerObj>& player, Fp2 at, Fp amount) {
  if (player) BattleUtils::CreateMPBall(player, at, amount);
  return true;
}
bool SpBall(const Ptr<PlayerObj>& player, Fp2 at, Fp amount) {
  if (player) BattleUtils::CreateSPBall(player, at, amount);
  return true;
}
// With a player the result is that of CreateHPBall; without one it is true.
bool HpBall(const Ptr<PlayerObj>& player, Fp2 at, Fp amount) {
  return !player || ActorFuncUtils::CreateHPBall(player, at, amount);
}

}  // namespace zarn
