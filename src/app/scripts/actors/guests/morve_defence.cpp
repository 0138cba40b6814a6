/*
 * Decides what happens when the hero is hit while guarding, countering or dodging, and turns enemy
 * bullets round. React is the centre: it reads the parameters, judges direction and piercing
 * buffs, then lets Dodge cancel the hit, Strike answer it, or both, and finally softens what is
 * left. These functions all edit the same hit object in place, so their order matters.
 * RewardCounter is a separate script call that pays out for a well-timed block.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actors/guests/morve_tools.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/hits.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

// The attacker's buff counts only while the one who is hit lacks the matching resistance.
bool IsPiercedBy(const ActorCall& c, const std::string& buff, const std::string& resistance) {
  return FindBuff(c.attacker, buff) && !FindBuff(c.actor, resistance);
}

bool ComesFromFront(const ActorCall& c) {
  const Fp dir = c.actor->DirFp();
  // Either test is enough: the attack faces against the hero, or the attacker stands no further
  // back than half a unit behind him. With the hero at x 10 facing right, an attacker at 9.6 gives
  // 10 - 0.5 - 9.6 = -0.1 and counts as in front; one at 9.4 gives 0.1 and does not, unless the
  // first test holds.
  return c.hit->AttackFace * dir <= Fp::Zero ||
         (c.actor->PositionFp().x - Fp::Point5 * dir - c.attacker->PositionFp().x) * dir <= Fp::Zero;
}

// ---- Dodging

// Some talents dodge only what strikes the second box, and then nobody marvels.
bool DodgesQuietly(const ActorCall& c) { return static_cast<bool>(Trigger(c.player, 9114)); }

// Only box 0 can be pierced by the attacker's buff or left out by the quiet talent. A hit on
// another box is evaded in either case.
bool Evades(const ActorCall& c) {
  const int box = c.hit->BehitBoxIndex();
  if (box == 0 && IsPiercedBy(c, "3006_IgnoreDash", "3006_ResIgnoreDash")) return false;
  return !DodgesQuietly(c) || box != 0;
}

void Dodge(const ActorCall& c, Fp less) {
  // The hit is cancelled for quiet dodges as well; they only skip the slow motion and the
  // SuccessDodge event.
  CancelHit(c.hit, less);
  if (DodgesQuietly(c)) return;
  ActorFuncUtils::ShowSlow(c.player);
  c.player->TriggerMgr->NotifyEvent(PlayerBattleTriggerType::SuccessDodge, "", c.obj, AsPlayer(RootOf(c.attacker)));
}

// ---- Striking back

struct Counter {
  Fp freeze, damage, bulletDamage, bulletSpeed, invincible;
  std::string effect, sound;
  BuffGrant buff;
  bool repels;

  // Everything is read up front with defaults, so a script names only what differs. The stack is
  // parsed from text and falls back to 1 if that is no number. An empty buff id means that Strike
  // grants no buff.
  explicit Counter(const ActorCall& c)
      : freeze(c.p.GetFp("ctFreezeTime", Fp::Point1)),
        damage(c.p.GetFp("ctDmgRatio", 1)),
        bulletDamage(c.p.GetFp("ctBulletDmgRatio", 1)),
        bulletSpeed(c.p.GetFp("ctBulletSpeed", 6)),
        invincible(c.p.GetFp("ctInvDur", Fp::Point3)),
        effect(c.p.GetS("ctEffect")),
        sound(c.p.GetS("ctSound")),
        buff{c.p.GetS("ctAddBuffSelf"), c.p.GetFp("ctAddBuffSelfDur", Fp::Point5), c.p.GetFp("ctAddBuffSelfStr", 1), c.actor,
             static_cast<int>(ParseLong(c.p.GetS("ctAddBuffSelfStack")).value_or(1))},
        repels(c.p.GetB("ctRepelBox")) {}
};

// What was thrown at the hero flies back, and looks as before.
void Return(const ActorCall& c, const Ptr<BulletObj>& thrown, Fp damage, Fp speed) {
  // Where ReturnBoomerang deals with the bullet, no new one is shot and the old one is not
  // destroyed here.
  if (ReturnBoomerang(thrown)) return;
  const Ptr<PlayerObj> thrower = AsPlayer(RootOf(thrown));
  // If the thrower is no player, there is nobody to aim at and the shot goes the way the hero
  // faces.
  const Fp2 way = thrower ? MathFp::normalizesafe(Center(thrower) - Center(c.actor)) : Fp2{c.actor->DirFp(), 0};
  if (const Ptr<BulletObj> sent = Shoot(c.actor, {morveBullet, "CounterBullet", Center(c.attacker), way, damage})) {
    const Ptr<ActorEffectMgr> look = thrown->EffectMgr(), effects = sent->EffectMgr();
    if (look && effects) {
      // Walks a copy of the list, so that changes to the original cannot upset the loop. Only
      // effects that are parented and bound are carried over.
      for (const auto& effect : List<Ref<ActorEffectMgr::ActionFX>>(look->ActionEffectList())) {
        if (effect->IsParentedAndBinding) effects->StartActionEffect(effect->Conf);
      }
    }
    sent->ActorPosition->ForceSetCurrentPhysicsVelocity(way * Fp2{speed, speed});
  }
  // Comes last, since the old bullet's effects are read above. It is destroyed even when no new
  // one could be shot.
  thrown->OnActionChangeToDestroy();
}

void ReturnThrown(const ActorCall& c, Fp damage, Fp speed) {
  const Ptr<BulletObj> striking = c.attacker->AsBullet();
  // The bullet that struck is handled first, wherever it is; the scan then picks up other thrown
  // ones close by.
  if (striking && HasTag(striking, "Throw")) Return(c, striking, damage, speed);
  Scan near;
  near.range.SetCenterRadius(Fp::Point5, 0, Fp::Point5, 1);
  near.filter.ReqPlTag = "Throw";
  for (const auto& thrown : ScanBullets(c.actor, near)) Return(c, thrown, damage, speed);
}

void Strike(const ActorCall& c, const Counter& counter, Fp taken, bool hasDodged, bool isMirrored) {
  const Ptr<PlayerObj> enemy = AsPlayer(RootOf(c.attacker));
  c.hit->BeHitType = BattleActorBehitType::Block;
  // After a dodge, the freeze times and hit effect are left as they are. Otherwise all six times
  // take the one counter value.
  if (!hasDodged) {
    ActorHitFreezeResult& freeze = *c.hit->HitFreeze;
    for (Fp* time : {&freeze.FreezeVictimGround, &freeze.FreezeVictimGroundMotion, &freeze.FreezeVictimFlying,
                     &freeze.FreezeVictimFlyingMotion, &freeze.FreezeAttacker, &freeze.FreezeAttackerMotion}) {
      *time = counter.freeze;
    }
    c.hit->HitEffEnable = false;
  }
  PlayEffect(c.actor, counter.effect, {.scale = {isMirrored ? -1 : 1, 1}});
  if (!counter.sound.empty()) c.actor->PlayAudio(counter.sound);
  // The answer is a share of the damage the hit carried on arrival: 200 taken with a ctDmgRatio of
  // 1.5 strikes back for 300. A hit without damage brings no such blow, but the buffs, the effect
  // and the returned bullets still follow.
  if (enemy && taken > Fp::Zero) {
    BattleUtils::ForceHit(c.actor, enemy, "morve_counter", 103801, "script_counter", taken * counter.damage, "");
  }
  if (!counter.buff.id.empty()) AddBuff(c.actor, counter.buff);
  AddBuff(c.actor, {"2206", counter.invincible, 9, c.actor});
  ReturnThrown(c, taken * counter.bulletDamage, counter.bulletSpeed);
  if (counter.repels)
    Shoot(c.actor, {morveBullet, "CounterSuccAtkBox", At(c.actor, ActorBindPos::Origin), {c.actor->DirFp(), 0}});
  if (const TriggerRef reward = Trigger(c.player, 6825)) {
    const Fp mp = reward.v(1), hp = reward.v(0);
    MpBall(c.player, Center(c.actor), mp);
    HpBall(c.player, Center(c.actor), hp);
  }
}

// ---- One function for all: what the hero does about a hit depends on its parameters

void React(ActorCall& c) {
  // Clamped to 0..1 because one minus this value later scales the damage, which must not turn
  // negative or grow.
  const Fp less = MathFp::clamp(c.p.GetFp("dmgReduce", 1), 0, 1);
  const bool turns = c.p.GetB("turnFace"), onlyFront = c.p.GetB("checkOnlyFront"), ignoresDead = c.p.GetB("ignoreDeadBuff");
  const bool isDefense = c.p.GetB("isDefense"), isCounter = c.p.GetB("isCounter"), isDodge = c.p.GetB("isDodge");
  const bool standsDash = c.p.GetB("resIgnoreDash", true);
  const Counter counter(c);
  if (!c.player) return;
  // Has to be read before Dodge or ScaleDamage touches the hit, as Strike works out its answer
  // from the full damage.
  const Fp taken = c.hit->DamageTotal();
  const bool isFront = ComesFromFront(c);
  const bool isAllowed = !IsPiercedBy(c, "3006", "3006_Res") && (ignoresDead || !FindBuff(c.actor, "morve_dead_buff"));
  const bool guards = (isDefense || isCounter) && isAllowed && (!onlyFront || isFront);
  const bool evades = isDodge && Evades(c), standsAll = HasAll(c.player, {6800, 6828, 6832, 6825, 6826});
  // A failed dodge leaves the hit wholly untouched here, even for a guard, when the script
  // switches off resIgnoreDash and the hero lacks some of the listed talents.
  if (isDodge && !evades && !standsDash && !standsAll) return;
  if (evades) Dodge(c, less);
  else if (c.hit->BehitBoxIndex() == 0) c.hit->BeHitType = BattleActorBehitType::NormalHit;
  if (!guards) return;
  if (isCounter) Strike(c, counter, taken, evades, !turns && !isFront);
  // With dmgReduce 0.7 the hero takes 0.3 of the damage; the default of 1 leaves none. The lines
  // below take away the forced action and the push.
  ScaleDamage(c.hit, Fp::One - less);
  c.hit->DestPassiveActionEnable = false;
  c.hit->DestActionType = ActionType::None;
  c.hit->DestActionName.clear();
  c.hit->TargetSpeed = {};
  c.hit->TargetHitTurnFace = turns ? -c.hit->AttackFace : Fp::Zero;
}

void RewardCounter(ActorCall& c) {
  // Pays at most once per half second. The countdown starts only when a reward is given, so a
  // block that comes too late does not use it up.
  if (c.actor->ActionCountDown->GetCountDown("CounterSuccess") > Fp::Zero) return;
  const Ptr<Buff> window = FindBuff(c.root, "2206_morve_blocking");
  // Only the first 0.3 of the blocking buff counts: a call at 0.2 is rewarded, one at 0.3 is not.
  if (!window || window->TimeEllapsed >= Fp::Point3) return;
  if (HasAll(c.root, {6812, 6829})) FlashOfMorve(c);
  c.actor->ActionCountDown->SetCountDown("CounterSuccess", Fp::Point5);
  c.actor->Attr->ChangeMPBy(100, 2);
}

// ---- Enemy bullets turn round

void TurnDeadBalls(ActorCall& c) {
  Scan near{CentredBox(c.p)};
  near.filter.ReqPlTag = "Throw";
  const Fp2 speed{c.p.GetFp("speedx", 1) * c.actor->DirFp(), c.p.GetFp("speedy", 1)};
  for (const auto& ball : ScanBullets(c.actor, near)) {
    // The action name need only contain deadball here, whereas Reflect wants an exact match.
    if (!HasTag(ball, "CanGrabByBL") || ball->ActionMgr->CurrentActionName().find("deadball") == std::string::npos) continue;
    ball->ChangeFaction(static_cast<int32_t>(ActorFaction::Player));
    ball->ActorPosition->ForceSetCurrentPhysicsVelocity(speed);
  }
}

void Reflect(ActorCall& c) {
  const std::string action = c.p.GetS("actname");
  for (const auto& bullet : ScanBullets(c.actor, {CornerBox(c.p)})) {
    if (bullet->ActionMgr->CurrentActionName() != action) continue;
    // The bullet takes the side of whoever reflects it, not a fixed one as in TurnDeadBalls. Only
    // the horizontal part of its way is reversed.
    bullet->ChangeFaction(c.actor->Faction);
    const Fp2 way = bullet->GetDir2();
    bullet->ChangeDir2({-way.x, way.y});
  }
}

}  // namespace

void AddGuestsMorveDefence(ScriptKinds& k) {
  ActorFuncs& f = k["morve"].functions;
  f("BehitDefenseOrCounterOrDodge",
    "buff 2206, bullet 10380101, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2, effect "
    "Common/energy_005a") = React;
  f["ReboundDeadBall"] = TurnDeadBalls;
  f["CounterSuccess"] = RewardCounter;
  f["BulletRebounce_morve"] = Reflect;
}

}  // namespace zarn
