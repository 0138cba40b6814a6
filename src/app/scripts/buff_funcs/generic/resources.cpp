/*
 * Sets resources and cooldowns, plays effects with their sound, and turns a hit's damage into dark
 * damage. The handlers keep no state of their own and take their values from the parameters or
 * from the buff's strength.
 */
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_time_control.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {

void AddGenericResources(BuffFuncs& f) {
  f["AddMPRelationStrength"] = [](BuffCall& c) {
    // Strength is scaled by 100 here: an "mp" of 2 at strength .5 changes MP by 100.
    c.actor->Attr->ChangeMPBy(c.p.GetFp("mp") * c.Str() * 100, c.p.GetI("chain"));
  };
  f["SetMP"] = [](BuffCall& c) { c.actor->Attr->SetMP(c.p.GetFp("mp"), c.p.GetI("chain")); };
  f["SetTriggerCD"] = [](BuffCall& c) {
    if (const TriggerRef trigger = Trigger(c.player, c.p.GetI("triggerid") / 10)) {
      trigger->SetCD(c.p.GetFp("hiLightCD"), c.p.GetFp("cd"));
    }
  };
  f("PlaySceneEffect", "effect $effect") = [](BuffCall& c) {
    std::string effect = c.p.GetS("effect");
    // The carrier may exchange the effect for another, so the name is a local copy.
    if (const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr()) effects->TryEffectReplace(effect);
    SceneEffect(effect, EffectPlace(c), EffectScale(c), 0, c.p.GetFp("lifeOverride"));
    c.actor->PlayAudio(c.p.GetS("audio"));
  };
  f("PlayEffect", "effect $effect") = [](BuffCall& c) {
    PlayEffect(c.actor, c.p.GetS("effect"), {.at = EffectPlace(c), .scale = EffectScale(c)});
    c.actor->PlayAudio(c.p.GetS("audio"));
  };
  f("PlayDodgeEff", "effect Common/energy_005a") = [](BuffCall& c) {
    constexpr const char* flash = "Common/energy_005a";
    // While the flash still runs, neither it nor the slow motion starts again.
    if (EffectRuns(c.actor, flash)) return;
    PlayEffect(c.actor, flash, {.at = Center(c.actor)});
    BattleBase::Cur->BattleTimeControl->SetSlowMotion(.3_fp, .1_fp, .1_fp, false);
  };
  f["ToDarkDamage"] = [](BuffCall& c) {
    if (!c.hit) return;
    ActorHitResultDamageDetail& damage = *c.hit->DamageDetail;
    // The total is taken before the physical part is cleared below, so that part still counts. A
    // total of 100 at strength .5 leaves 50 dark damage and no physical damage.
    damage.ElementDamage = c.hit->DamageTotal() * c.Str();
    damage.ElementType = EAttrElementType::Dark;
    damage.PhsycalDamageTotal = 0;
  };
}

}  // namespace zarn
