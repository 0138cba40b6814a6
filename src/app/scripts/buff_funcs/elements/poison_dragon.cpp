/*
 * Takes a victim of the poison spray through its stages: hits stack up and swell the cloud, the
 * full stack wraps it in a bubble, the bubble carries it up, and the burst deals the damage. That
 * damage travels along in parameters, from the spray bullet to the stack and from there to the
 * bubble. Smaller callbacks set tags and cooldowns, blow up a totem and clear a buff after a fall.
 */
#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/motions.h"
#include "app/vfx/vfx_effect_hub.h"

namespace zarn {
namespace {

constexpr const char* pushBack = "push_back";

// Ask this before changing to the push action, since some actors have no action group or no such
// action in it.
bool CanBePushed(const Ptr<ActorBase>& actor) {
  const Ptr<ActionLogicGroup> actions = actor->ActionMgr->ActionGroup();
  return actions && actions->FindAction(pushBack);
}

// The more hits, the larger the cloud around the victim.
void GrowSpray(const BuffCall& c) {
  const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr();
  const Ptr<VFXEffectHub> spray = effects ? effects->FindEffectByName("Benediction/Poison/venom_spray_001b") : nullptr;
  if (!spray || c.Stack() <= 1) return;
  // Grows from the body's scale to three times that: 3 of 6 stacks give 3 / 6 * 2 + 1 = 2. The
  // cast to Fp keeps the division from being cut to a whole number.
  const float size = static_cast<float>((Fp(c.Stack()) / c.buff->MaxStack() * 2 + 1) * BodyScale(c.actor));
  spray->transform().SetLocalScale({size, size, size});
}

void CountSprayHits(BuffCall& c) {
  // Each hit by a spray bullet overwrites the damage, so the bubble gets that of the latest one.
  // If none was noted, 100 is used below.
  if (const Ptr<BulletObj> spray = c.by ? c.by->AsBullet() : nullptr) c.own->Set("Damage", spray->DamageScale);
  GrowSpray(c);
  if (c.Stack() < c.buff->MaxStack()) return;
  const Fp damage = c.own->GetFp("Damage", 100);
  const bool isMonster = HasTag(c.actor, "Monster") && !HasTag(c.actor, "Boss");
  const char* wrap = isMonster ? "poison_bubble_wrap" : "poison_bubble_wrap_boss";
  const Ptr<Buff> bubble = AddBuff(c.actor, {wrap, isMonster ? 2 : 1, 1, c.root});
  // Without a bubble the stack is kept, so a later hit can try again.
  if (!bubble) return;
  bubble->ParamSet->Set("Damage", damage);
  // Last, because the damage was read from this stack's parameters. The count then starts over.
  RemoveBuff(c.actor, "poison_dragon_hit_stack");
}

// The bubble carries its victim up and away from the player.
void FloatAway(BuffCall& c) {
  if (!c.player || !CanBePushed(c.actor)) return;
  c.actor->ActionMgr->ChangeAction(pushBack);
  // Whoever resists being moved still plays the action but stays in place.
  if (c.actor->Attr->GetResistance(ActorAttrResistance::FixPosition)) return;
  // Must be read before the velocity is overwritten below, as the drift is built from it.
  const Fp speed = c.actor->ActorPosition->CurPhysicsVelocity().x, height = Height(c.actor);
  const Fp away = MathFp::sign(c.actor->PositionFp().x - c.root->PositionFp().x);
  const bool isInAir = height > Fp::One;
  c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity({0, isInAir ? -1 : 1});
  const Fp drift = speed * 3 * .2_fp + BattleUtils::RandomRange(-.25_fp, .25_fp);
  // Aims at about 6.5 above the ground, but rises by at least 1: height 0 gives 6.5, height 2
  // gives 4.5, height 6 gives 1.
  StartMotion(c.actor, {AddMotionType::Linear, {drift, MathFp::max(1, Fp(6) - height + Fp::Point5)}, c.Dur(), true});
  StartMotion(c.actor, {AddMotionType::Ease, {away * .25_fp, 0}, Fp::Point5, true});
  if (const Ptr<AddMotionData> sway = BattleUtils::GetPresetMotion("poison_bubble")) StartMotion(c.actor, *sway);
  if (isInAir) StartMotion(c.actor, {AddMotionType::Ease, {0, -1}, .25_fp});
}

void BurstBubble(BuffCall& c) {
  const bool isBoss = HasTag(c.actor, "Boss");
  // Twice the noted damage, and three times that for a boss: 100 becomes 200 or 600.
  const Fp damage = c.own->GetFp("Damage", 100) * 2 * (isBoss ? 3 : 1);
  BattleUtils::ForceHit(c.root, c.actor, "poison_bubble", 800005, "poisonDragon_bullet", damage, "");
  if (!isBoss && CanBePushed(c.actor)) c.actor->ActionMgr->ChangeAction(pushBack);
}

void SetCooldown(BuffCall& c) {
  const std::string action = c.p.GetS("action");
  const Fp cd = c.p.GetFp("cd");
  const bool isOwner = c.p.GetI("isCaster") == 1;
  if (!c.owner) return;
  // The cooldown goes to the actor unless isCaster is 1; then it goes to the owner, together with
  // the last skill.
  if (!isOwner) return c.actor->ActionCountDown->SetCountDown(action, cd);
  c.owner->ActionCountDown->SetCountDownWithLastSkill(action, cd, c.owner, c.owner->LastSkill());
}

// So many blows are enough for a totem: the last one makes it explode.
void GuardTotem(BuffCall& c) {
  // Set even when no bullet struck. It stays until the callback for the buff's removal takes it
  // off.
  AddTag(c.actor, "totem_hit_protect");
  const Ptr<BulletObj> striker = c.by ? c.by->AsBullet() : nullptr;
  if (striker) BattleUtils::ForceHit(striker, c.actor, "totem_explode", 800002, "lei6", striker->DamageScale, "");
}

}  // namespace

void AddElementsPoisonDragon(BuffFuncs& f) {
  f["OnPoisonDragonAdded"] = [](BuffCall&) {};
  f["CheckPoisonDragonHitStack"] = CountSprayHits;
  f["OnPoisonBubbleAdded"] = FloatAway;
  f["BubbleBreakDamage"] = BurstBubble;
  f["AppendTag"] = [](BuffCall& c) {
    if (const std::string tag = c.p.GetS("tag"); !tag.empty()) AddTag(c.actor, tag);
  };
  f["RemoveTag"] = [](BuffCall& c) {
    if (const std::string tag = c.p.GetS("tag"); !tag.empty()) c.actor->TagMgr->RemoveTag(tag);
  };
  f["SetActionCD"] = SetCooldown;
  f["OnTotemHitMaxAdded"] = GuardTotem;
  f["OnTotemHitMaxRemoved"] = [](BuffCall& c) { c.actor->TagMgr->RemoveTag("totem_hit_protect"); };
  f["CheckFallDistanceAndClear3003"] = [](BuffCall& c) {
    // Clears only after a fall of more than 3 below the giver: from 5 to 1 does, from 5 to 2
    // doesn't.
    if (c.by && c.actor->PositionFp().y - c.by->PositionFp().y < -3) RemoveBuff(c.actor, "3003");
  };
}

}  // namespace zarn
