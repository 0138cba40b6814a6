/*
 * Registers script functions that adjust how a hit pauses the actors and which hit effect is
 * shown. Freeze times live in the hit's HitFreeze, which ChangeFreeze edits and the two bullet
 * handlers copy onto the caller's own bullets. The armour handlers ignore those times and use
 * script values instead, based on the last hit of the current action. Others turn off or move the
 * hit effect, or erase entries from the hit history.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/vfx/vfx_effect_hub.h"

namespace zarn {
namespace {

void ChangeFreeze(ActorCall& c) {
  struct Part {
    const char* name;
    Fp ActorHitFreezeResult::*time;
  };
  // Pairs each script parameter with the field it sets. The array of times takes its size from
  // this table, so a new pair needs no other change.
  constexpr Part parts[] = {
      {"FVG", &ActorHitFreezeResult::FreezeVictimGround}, {"FVGM", &ActorHitFreezeResult::FreezeVictimGroundMotion},
      {"FVF", &ActorHitFreezeResult::FreezeVictimFlying}, {"FVFM", &ActorHitFreezeResult::FreezeVictimFlyingMotion},
      {"FA", &ActorHitFreezeResult::FreezeAttacker},      {"FAM", &ActorHitFreezeResult::FreezeAttackerMotion}};
  std::array<Fp, std::size(parts)> times;
  for (size_t i = 0; i < times.size(); ++i) times[i] = c.p.GetFp(parts[i].name);
  for (size_t i = 0; c.hit && i < times.size(); ++i) {
    // Zero leaves the field as it was, so a script cannot clear a freeze time this way.
    if (times[i] != Fp::Zero) (*c.hit->HitFreeze).*parts[i].time = times[i];
  }
}

// On a blow against armour, whoever struck it stops for a while.
void FreezeOnArmor(const ActorCall& c, const Ptr<ActorHitResult>& last, std::initializer_list<Ptr<ActorBase>> frozen) {
  const Fp action = c.p.GetFp("frezAttacker", 2), motion = c.p.GetFp("frezAttackerMotion", 2);
  if (!last) return;
  // Runs for any recorded hit, before the armour is looked at.
  LetEffectsFreeze(c.actor);
  const Ptr<PlayerObj> foe = AsPlayer(last->Target);
  // An armour type below 1 counts as no armour, and then nobody is stopped.
  if (!foe || foe->GetArmorType() < Fp::One) return;
  for (const auto& actor : frozen) actor->ActorTimingCtrl->SetHurtFreeze(action, motion);
  ActorUtil::MonsterArmorBehitFx(foe);
}

void MoveEffectToBody(ActorCall& c) {
  const Ptr<EffectObjectData> data = c.hit->HitEff.HitEffConf;
  if (!data) return;
  // Turns off the hit's own effect, since the same one is played at the body's hit centre below
  // and would otherwise show twice.
  c.hit->HitEffEnable = false;
  const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr();
  std::string name = data->NameEx.ToString();
  if (!effects) return;
  // The name is a local copy that the replacement may change before it is played.
  effects->TryEffectReplace(name, c.attacker);
  PlayEffect(c.actor, name, {HitCenter(c.actor)});
}

void ForgetHits(ActorCall& c) {
  const std::string id = c.p.GetS("id");
  if (id.empty()) return;
  for (const auto& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    // Actors on the caller's own side keep their record of the id.
    if (actor && actor->Faction != c.actor->Faction) actor->ActorBehitHistory->DeleteById(id);
  }
}

}  // namespace

void AddHitStops(ActorFuncs& f) {
  f["ChangeFreeze"] = ChangeFreeze;
  f["BehitBulletFreeze"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("bullet_action");
    if (!c.hit) return;
    const ActorHitFreezeResult& freeze = *c.hit->HitFreeze;
    for (const auto& bullet : OwnBullets(c.actor)) {
      // Limits the freeze to bullets in the named action, and gives them the times of a victim on
      // the ground.
      if (bullet->ActionMgr->CurrentActionName() != action) continue;
      bullet->ActorTimingCtrl->SetHurtFreeze(freeze.FreezeVictimGround, freeze.FreezeVictimGroundMotion);
    }
  };
  f["HitBulletFreeze"] = [](ActorCall& c) {
    const std::string tag = c.p.GetS("BulletTag"), group = c.p.GetS("BulletLogic"),
                      except = c.p.GetS("ExcludeTag", "NoFreeze");
    if (!c.hit) return;
    const ActorHitFreezeResult& freeze = *c.hit->HitFreeze;
    for (const auto& bullet : OwnBullets(c.actor, group, tag)) {
      // Bullets with the excluded tag, NoFreeze by default, keep moving. The rest pause for the
      // attacker's times, unlike in the handler above.
      if (!HasTag(bullet, except))
        bullet->ActorTimingCtrl->SetHurtFreeze(freeze.FreezeAttacker, freeze.FreezeAttackerMotion);
    }
  };
  f["FrezAttackerAndSetAlwaysUpdateWhenHitArmor"] = [](ActorCall& c) {
    if (c.player) FreezeOnArmor(c, c.player->LastHitResultInCurAction, {c.actor});
  };
  f["FrezCasterAndSetAlwaysUpdateWhenHitArmor"] = [](ActorCall& c) {
    const Ptr<BulletObj> bullet = c.actor->AsBullet();
    // Here the hero and the bullet both stop, where the handler above stops the calling actor
    // alone.
    if (bullet && c.root) FreezeOnArmor(c, bullet->LastHitResultInCurAction, {c.root, c.actor});
  };
  f["ChangeBehitEffectPos"] = MoveEffectToBody;
  for (const char* name : {"DisableHitEffect", "Behit_DisableHitEffect"}) {
    f[name] = [](ActorCall& c) {
      // Touches the flag only when the hit has an effect configured.
      if (c.hit && c.hit->HitEff.HitEffConf) c.hit->HitEffEnable = false;
    };
  }
  f["DeleteHitHistoryById"] = ForgetHits;
}

}  // namespace zarn
