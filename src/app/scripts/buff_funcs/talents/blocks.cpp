/*
 * Handles blocked and weakened hits, the attack buffs earned by blocking, and a few rules for
 * balls, shared health and lightning. A hit is changed in place: damage is scaled through
 * ScaleDamage, down to zero for a full block. Block runs in a fixed order, first BlockBlow, then
 * the rewards, then the end of its buff, and stops at once if the blow couldn't be blocked. The
 * attack buffs live only as long as the hero keeps the matching action.
 */
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// One that strikes through everything.
bool IsUnstoppable(const Ptr<ActorBase>& attacker) { return static_cast<bool>(FindBuff(attacker, "3006")); }

bool BlockBlow(BuffCall& c) {
  const Ptr<PlayerObj> player = c.owner;
  // All three refusals come before the hit is touched, so an unblocked blow lands with its full
  // effect.
  if (!player || IsUnstoppable(c.hit->Attacker)) return false;
  const TriggerRef block = Trigger(player, 5431);
  if (!block) return false;
  c.hit->BeHitType = BattleActorBehitType::Block;
  ScaleDamage(c.hit, 0);
  // Freeze, sounds and the usual hit effect are taken away too, and the block shows its own effect
  // in their place.
  c.hit->HitFreeze->FreezeVictimGround = c.hit->HitFreeze->FreezeVictimFlying = 0;
  c.hit->HitAudios.clear();
  c.hit->HitEffEnable = false;
  PlayEffect(player, "Role/Jn/jn_hit_010", {.at = Ahead(player, {1.5_fp, 1})});
  return true;
}

void GiveForBlock(BuffCall& c) {
  const std::string other = c.own ? c.own->GetS("changebuff") : std::string();
  // A named buff replaces the whole set of rewards below; its duration and strength are 1 unless
  // given.
  if (!other.empty()) {
    AddBuff(c.owner, {other, c.own->GetFp("dur", 1), c.own->GetFp("str", 1), c.owner});
    return;
  }
  AddBuff(c.owner, {"13131_atk", 5, 1, c.owner});
  AddBuff(c.owner, {"2001", .5_fp, 1, c.owner});
  AddBuff(c.owner, {"2301", .5_fp, 9, c.owner});
  AddBuff(c.owner, {"3021", .5_fp, 1, c.owner});
}

void Block(BuffCall& c) {
  if (!BlockBlow(c)) return;
  GiveForBlock(c);
  if (HasAll(c.owner, {5421, 5432})) SpBall(c.owner, HitCenter(c.owner), .05_fp);
  // Set to 0 with the block and back to 1 when "13131_atk" ends.
  ParamsOf(c.owner).Set("Limit_Times", 0);
  EndSoon(c.buff);
}

// Its action has a name like "act_".
bool ActsAs(const BuffCall& c, const Ptr<ActorBase>& actor) {
  // The text may stand anywhere in the action's name, and an empty one matches every action.
  return ActionOf(actor).find(c.p.GetS("act_")) != std::string::npos;
}

// Each layer lets its share through, but all of them no less than two fifths.
void Resist(const BuffCall& c) { ScaleDamage(c.hit, MathFp::max(MathFp::pow(Fp::One - c.Str(), c.Stack()), .4_fp)); }

// The one with more hit points comes down to the other.
void LowerTo(const Ptr<ActorBase>& actor, Fp from, Fp to) {
  // Read before the hit points change, so the number appears above the actor as it stood.
  const Fp2 top = At(actor, ActorBindPos::Top);
  actor->Attr->SetHP(to);
  BattleUtils::ShowDamageNumber(static_cast<float>(from - to), static_cast<float>(top.x), static_cast<float>(top.y));
  // Setting hit points to zero isn't left to speak for itself; the death is reported here.
  if (to <= Fp::Zero) actor->OnHPZero(true, true, nullptr);
}

void ShareHealth(BuffCall& c) {
  const Fp own = c.actor->Attr->HP();
  const Scan around{.range = Box(100, 100), .faction = ActorTargetFactionFilter::ally, .filter = FilterOf(c)};
  const auto& allies = ScanAll(c.actor, around);
  // Without allies in range the actor gets "1103" at strength 10, in the name of the first main
  // player.
  if (allies.empty()) AddBuff(c.actor, {"1103", .5_fp, 10, BattleBase::Cur->GetFirstNetMainPlayer()});
  for (const auto& ally : allies) {
    if (!AsPlayer(ally)) return;
    if (!HasTag(ally, "ukboss")) continue;
    const Fp other = ally->Attr->HP();
    if (own == other) return;
    // With 300 of its own against 500, the ally drops to 300 and a 200 is shown above it. Nobody
    // gains hit points.
    if (own < other) LowerTo(ally, other, own);
    else LowerTo(c.actor, own, other);
  }
}

void WarnOfLightning(BuffCall& c) {
  if (!c.player) return;
  if (const Ptr<ActorBase> enemy = ScanOne(c.actor, {Box(100, 100)})) {
    const Ptr<BulletObj> warning = Shoot(enemy, {800002, "lei6longwarning", c.actor->PositionFp(), {1, 0}, c.Str()});
    if (warning) warning->TagMgr->SetTag("noDestroy");
  } else if (const TriggerRef passive = Trigger(c.player, 8032)) {
    // With no enemy in the box nothing is shot, and the passive's cooldown is set instead.
    passive->SetCD(0, 1);
  }
}

}  // namespace

void AddTalentsBlocks(BuffFuncs& f) {
  f["Hit_12201"] = [](BuffCall& c) {
    if (HasTag(c.target, "Stuff")) return;
    if (!IsHit(c.hit, "mabullet_h", "mabullet_h2", "mabullet_h3", "mabullet_h_replace")) return;
    const TriggerRef passive = Trigger(c.owner, 6107);
    // The third bullet pays the trigger's value 3, the others value 2. The kill callback below
    // pays value 1 and leaves the third bullet out.
    if (passive) SpBall(c.owner, Center(c.target), passive.v(IsHit(c.hit, "mabullet_h3") ? 3 : 2));
  };
  f["Kill_12201"] = [](BuffCall& c) {
    if (!c.dead || HasTag(c.dead, "Stuff")) return;
    if (!IsHit(c.dead->LastBehitResult, "mabullet_h", "mabullet_h2", "mabullet_h_replace")) return;
    if (const TriggerRef passive = Trigger(c.owner, 6107)) SpBall(c.owner, Center(c.dead), passive.v(1));
  };
  f["Hit_12921"] = [](BuffCall& c) {
    if (!c.player || !c.foe || HasTag(c.foe, "Stuff") || !Hurts(c.hit)) return;
    if (c.actor->ActionCountDown->GetCountDown("mpcd") > Fp::Zero) return;
    const Fp cd = c.p.GetFp("cd");
    MpBall(c.player, Center(c.foe), c.Str());
    // Read by the test above, so balls come at most once per "cd" for this actor.
    c.actor->ActionCountDown->SetCountDown("mpcd", cd);
  };
  f["Behit_13031"] = [](BuffCall& c) {
    if (IsUnstoppable(c.hit->Attacker)) return;
    const TriggerRef passive = Trigger(c.owner, 1303);
    if (!passive) return;
    const Fp dur = passive.v(1), str = passive.v(2);
    ScaleDamage(c.hit, 0);
    AddBuff(c.actor, {"13031_atk", dur, str, c.owner});
    // One hit uses up the guard; a hit from an unstoppable attacker leaves it on.
    EndSoon(c.buff);
  };
  f["Repeat_13031"] = [](BuffCall& c) {
    if (!c.owner) return;
    // With trigger 6114 the attack buff is given again on every repeat, as long as the pose is
    // held.
    if (const TriggerRef passive = Trigger(c.owner, 6114)) {
      AddBuff(c.actor, {"13031_atk", passive.v(1), passive.v(2), c.owner});
    }
    if (!IsIn(c.owner, "Holdpose", "HoldposeLoop")) EndSoon(c.buff);
  };
  f["Hit_13031_atk"] = [](BuffCall& c) {
    // Layers add up: a strength of 0.1 with three layers gives 1.3 times the damage.
    if (c.hit && ActsAs(c, c.attacker)) ScaleDamage(c.hit, Fp::One + c.Str() * c.Stack());
  };
  f["Repeat_13031_atk"] = [](BuffCall& c) {
    if (!ActsAs(c, RootOf(c.actor))) EndSoon(c.buff);
  };
  f("Behit_13131", "buff 13131_atk, effect Role/Jn/jn_hit_010") = Block;
  f["End_13131_atk"] = [](BuffCall& c) { ParamsOf(RootOf(c.actor)).Set("Limit_Times", 1); };
  // For this and the next callback, a strength of 0.2 lets 0.8 * 0.8 * 0.8 = 0.512 through at
  // three layers. Five would give about 0.33, so the floor of 0.4 holds.
  f["BeHit_13181"] = [](BuffCall& c) {
    if (IsHit(c.hit, "jn_skillB_hit", "rm_22Db", "rm_624DD", "rc_lightning")) Resist(c);
  };
  f["BeHit_damres"] = [](BuffCall& c) {
    // A hit without an id can't be looked up in the list and keeps its full damage.
    if (const std::string id = HitId(c.hit); !id.empty() && IsListed(c.p, id)) Resist(c);
  };
  f["Repeat_13191"] = [](BuffCall& c) {
    if (!c.root) return;
    const bool isBetter = static_cast<bool>(Trigger(c.root, 5418));
    const std::string action = isBetter ? "s3hitEX" : "s3hit";
    BattleUtils::ForceHit(c.root, c.actor, "jn_" + action, 10020101, action, 1, "skill3");
  };
  f["Repeat_3005"] = ShareHealth;
  f("Repeat_3007", "bullet 800002") = WarnOfLightning;
}

}  // namespace zarn
