/*
 * Holds the attacker still for a moment when a hit lands, with the times that the hit itself
 * carries. Freeze does the work and also tells the handlers whether to go on. The variants pass
 * the freeze on to bullets, change how the attacker's effects update, or show a special hit on an
 * armoured foe.
 */
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/vfx/vfx_effect_hub.h"

namespace zarn {
namespace {

// True means that both the actor and the hit exist, so callers use it as their guard.
bool Freeze(const BuffCall& c, const Ptr<ActorBase>& actor) {
  if (!actor || !c.hit) return false;
  actor->ActorTimingCtrl->SetHurtFreeze(c.hit->HitFreeze->FreezeAttacker, c.hit->HitFreeze->FreezeAttackerMotion);
  return true;
}

bool IsArmored(const Ptr<PlayerObj>& actor) { return actor && actor->GetArmorType() >= Fp::One; }

void ShowArmorHit(const Ptr<PlayerObj>& foe) {
  const Fp given = foe->ExtParams ? foe->ExtParams->GetFp("CollideSizeOverride") : Fp::Zero;
  // A positive override goes before the height of the foe's collider. A size of 2.8 gives 2 at foe
  // scale 1, and 1 at foe scale 2.
  const Fp scale = (given > Fp::Zero ? given : foe->SceneCollideSize.y) / 1.4_fp / foe->Scale();
  PlayEffect(
      foe, "Hit/Common_hit_Ptk_001",
      {.at = Center(foe), .scale = {scale, scale}, .layer = static_cast<int32_t>(LayerHelper::ESortingLayer::Default)});
  foe->PlayAudio("sfx_role_unbreak_hit");
}

}  // namespace

void AddHeroesFreezes(BuffFuncs& f) {
  f["CasterFrezWhenHit"] = [](BuffCall& c) { Freeze(c, c.owner); };
  f["CasterFrezWhenHit_bl"] = [](BuffCall& c) {
    if (!Freeze(c, c.owner)) return;
    for (const auto& bullet : OwnBullets(c.owner, "blgrabbullet")) Freeze(c, bullet);
  };
  f("CasterFrezWhenHitArmorAndSetAlwaysUpdate", "effect Hit/Common_hit_Ptk_001") = [](BuffCall& c) {
    if (!Freeze(c, c.owner)) return;
    if (const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr()) {
      for (const auto& effect : effects->ActionEffectList()) {
        if (const Ptr<VFXEffectHub> hub = effect->FXObj()) hub->m_alwaysUpdate = false;
      }
    }
    if (IsArmored(c.foe)) ShowArmorHit(c.foe);
  };
  f["SetAlwaysUpdateWhenHitArmor"] = [](BuffCall& c) {
    if (!c.player || !c.hit) return;
    LetEffectsFreeze(c.actor);
    if (IsArmored(c.foe)) ActorUtil::MonsterArmorBehitFx(c.foe);
  };
  for (const char* name : {"EnableXYDrag", "DisableXYDrag"}) f[name] = [](BuffCall&) {};  // tables name them
}

}  // namespace zarn
