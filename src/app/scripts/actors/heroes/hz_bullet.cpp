/*
 * Holds what the chain bullet does on its own: it redraws its link to the hero, starts the throw
 * while the summon key is held, explodes along its length, and hands over its target near the
 * hero. It works on the hero through the caster or root, changing that hero's action directly.
 * When a bullet with the tag hz_HaaD goes, it leaves the hero a short buff that the hanging
 * animation reacts to.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/scripts/actors/heroes/hz.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/timing.h"

namespace zarn {
namespace {

// This must stay the name that the hero's script links the chain with, because the running effect
// is found by it.
constexpr const char* chainEffect = "Role/Hzm/hz_chain_01";

void RelinkToHero(ActorCall& c) {
  const Ptr<ActorBase> hero = RootOf(c.actor);
  const auto chains = OwnBullets(hero, "", "hz_spchain");
  const Ptr<ActorEffectMgr> effects = hero && !chains.empty() ? chains.front()->EffectMgr() : nullptr;
  const Ptr<VFXEffectHub> effect = effects ? effects->FindEffectByName(chainEffect) : nullptr;
  if (!effect) return;
  // The effect that is already running gets new ends, and no second one is played. If it is gone,
  // nothing is drawn here.
  ActorFuncUtils::BindVFXLink_ChainStyle(effect, chains.front(), ActorBindPos::Center, {}, hero,
                                         ActorBindPos::BehitBoxCenter, {});
}

bool Throws(const Ptr<ActorBase>& hero) {
  const std::string action = hero->ActionMgr->CurrentActionName();
  return action == "SP_throw" || action == "SPAir_throw";
}

// When the key has been held ever since the bullet appeared.
bool ThrowIfHeld(const ActorCall& c) {
  const Ptr<ActorBase> hero = c.actor->Caster();
  const Ptr<InputCmdState> key = hero->Input->GetCmdStatus(InputCmd::Summon);
  // A bullet .3 old whose key was last unpressed .5 ago counts as held; if that was .1 ago, it
  // doesn't. The callers have to make sure that there is a caster.
  if (!key || hero->Input->GetTimeEllaps(key->LastUnpressTimeStamp) < c.actor->Time) return false;
  hero->ActionMgr->ChangeAction(hero->ActorPosition->IsOffGround ? "SPAir_throw" : "SP_throw");
  return true;
}

bool ExplodeAlongChain(ActorCall& c) {
  const Ptr<ActorBase> hero = c.actor->Caster();
  if (!hero) return true;
  const Fp2 from = c.actor->PositionFp(), to = Center(hero);
  // The hit box spans the whole chain from the bullet to the hero's centre, so foes between them
  // can be struck too.
  c.actor->AttackBoxMgr->SetCustomHitBoxByStartEndPos(0, "hz_spchainExplo", from, to, 1, .1_fp, true);
  HzChain::Flash(hero, "Role/Hzm/hz_chain_05", from, to - from, {{"smoke01", 20}, {"lizi01", 10}, {"sharp01", 40}});
  if (Throws(hero)) StopEffect(c.actor, chainEffect);
  return false;
}

// Its target is handed over: put before the hero, or let go with some of its speed.
bool EndNearHero(ActorCall& c) {
  const Ptr<ActorBase> hero = c.actor->Caster();
  const Fp share = c.p.GetFp("speedInherit", 1), near = c.p.GetFp("stopDist", 1);
  // Only the horizontal distance counts. True means that the bullet is still too far away or has
  // no caster, and goes on.
  if (!hero || MathFp::abs(c.actor->PositionFp().x - hero->PositionFp().x) >= near) return true;
  const std::string action = hero->ActionMgr->CurrentActionName();
  if (const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget()) {
    ActorPosition& place = *target->ActorPosition;
    if (action == "SP_throwS" || action == "SP_throwS0") {
      // Motions and speed are removed first, or a running drag could carry the target on from its
      // new place. AddMove takes a difference, hence the subtraction of the present position.
      target->MotionMgr->Clear();
      place.ForceSetCurrentPhysicsVelocity({});
      place.AddMove(hero->TransformPointToGlobal({1, 0}) - target->PositionFp());
    } else {
      // With a share of .5, a speed of (10, 0) becomes (5, 0).
      place.ForceSetCurrentPhysicsVelocity(place.CurPhysicsVelocity() * Fp2(share));
    }
  }
  c.actor->DeactivateOnDeadEnd();
  return false;
}

bool RemindHangingHero(ActorJs_base& script) {
  const Ptr<ActorBase> hero = RootOf(script.Actor);
  // WantedState ranks this buff highest, so the hanging hero's next Tick enters AttExit. The buff
  // needs to last only until then, as the state runs for its own time.
  if (HasTag(script.Actor, "hz_HaaD")) AddBuff(hero, {"skill_times5", .1_fp, 1, hero});
  return true;
}

}  // namespace

void AddHeroesHzBullet(ScriptKinds& k) {
  k["hzbullet"] = {.trace = {.gone = 4072}, .gone = {RemindHangingHero}};
  ActorFuncs& f = k["hzbullet"].functions;
  f["ChainGateDestroyRelink"] = RelinkToHero;
  f["CheckSPThrow"] = [](ActorCall& c) {
    if (c.actor->Caster() && c.actor->TargetMgr->GetDefaultTarget()) ThrowIfHeld(c);
  };
  f["spchainExplo"] = ExplodeAlongChain;
  f["CheckNearCasterDestroy"] = EndNearHero;
  f["CheckSPExplo"] = [](ActorCall& c) {
    // The hero throws at once and the chain explodes .2 later, through the function registered
    // below under this very name.
    if (c.actor->Caster() && ThrowIfHeld(c)) Later(c.actor, .2_fp, "CheckSPExploDelay");
  };
  f["CheckSPExploDelay"] = [](ActorCall& c) { c.actor->ActionMgr->ChangeAction("spchainExplo"); };
  f["spchainExploRecreateFx"] = [](ActorCall& c) {
    const Ptr<ActorBase> hero = c.actor->Caster();
    const std::string redrawn = std::string(chainEffect) + "a";
    // Both names are checked so that the chain is never drawn twice, and a throwing hero gets
    // none.
    if (!hero || Throws(hero) || EffectRuns(c.actor, chainEffect) || EffectRuns(c.actor, redrawn)) return;
    HzChain::Link(c.actor, redrawn, hero, ActorBindPos::BehitBoxCenter);
  };
}

}  // namespace zarn
