/*
 * Registers callbacks that change the damage of the current hit, upwards in AddStrength and
 * downwards in AddResistance. Most of them test the place, health or tags of the fighters and then
 * call ScaleDamage with one plus or one minus c.v(0). They work on the shared c.hit in place, so a
 * value that depends on the old damage has to be read before scaling. A few also spend MP, use up
 * a buff or pass part of the damage to a partner.
 */
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_util.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

Fp DistanceX(const Ptr<ActorBase>& one, const Ptr<ActorBase>& other) {
  return MathFp::abs(one->PositionFp().x - other->PositionFp().x);
}

bool StandsAtWall(const Ptr<ActorBase>& actor) {
  const int32_t walls = ActorDefine::CollisionFilterToLayerMask(CollisionFilter::Solid | CollisionFilter::AirWall);
  // Air walls count as well as solid ones.
  return ActorUtil::GetWallDistance(actor, Fp::Point3, Fp::Point2, walls, true, true, true) < .29_fp;
}

// ---- More damage

void AddStrength(TriggerFuncs& f) {
  f["tr7001"] = [](TriggerCall& c) {
    const Fp face = c.target->DirFp();
    // The attacker stands on the side the target faces, and strikes against that facing. A target
    // at x = 2 facing 1 and an attacker at x = 5 striking towards -1 give 3 and -1, so the hit is
    // scaled.
    return (c.attacker->PositionFp().x - c.target->PositionFp().x) * face > Fp::Zero &&
           c.hit->AttackFace * face < Fp::Zero && ScaleDamage(c.hit, Fp::One + c.v(0));
  };
  f["tr7002"] = [](TriggerCall& c) { return StrikesFromBehind(c) && ScaleDamage(c.hit, Fp::One + c.v(0)); };
  f["tr7010"] = [](TriggerCall& c) {
    if (!c.foe) return false;
    // A hit away from a wall, or one that does not hurt, ends with true and unchanged damage.
    return !(StandsAtWall(c.foe) && Hurts(c.hit)) || ScaleDamage(c.hit, Fp::One + c.v(0));
  };
  for (const auto& [name, tag] : {std::pair{"tr7309", "Boss"}, {"tr7310", "Monster"}}) {
    f[name] = [tag](TriggerCall& c) { return HasTag(c.foe, tag) && ScaleDamage(c.hit, Fp::One + c.v(0)); };
  }
  f["tr8027"] = [](TriggerCall& c) { return ScaleDamage(c.hit, Fp::One + c.v(0)); };
  // Below c.v(1) the hit stays as it is; from c.v(1) up it grows.
  f["tr8058"] = [](TriggerCall& c) { return c.player->Attr->HPR() < c.v(1) || ScaleDamage(c.hit, Fp::One + c.v(0)); };
  f["tr8314"] = [](TriggerCall& c) {
    return c.target && c.target->Attr->HPR() >= c.v(1) && ScaleDamage(c.hit, Fp::One + c.v(0));
  };
  f["tr8203"] = [](TriggerCall& c) {
    if (!c.foe || c.foe->Attr->HPR() != Fp::One) return false;
    const Fp shield = c.foe->Attr->Shield(), damage = c.hit->DamageTotal(), factor = Fp::One + c.v(0);
    if (shield <= Fp::Zero) return ScaleDamage(c.hit, factor);
    if (damage >= shield && damage > Fp::Zero) ScaleDamage(c.hit, ((damage - shield) / factor + shield) / damage);
    return false;
  };
  f["tr8501"] = [](TriggerCall& c) {
    const Fp damage = c.hit->DamageTotal();
    // Adds a flat share of maximum health, written as a factor: 50 damage plus 0.01 of 1000 is 60,
    // a factor of 1.2. Testing Hurts first keeps hits that fail it away from the division.
    return !Hurts(c.hit) || ScaleDamage(c.hit, (damage + c.v(0) * c.player->Attr->MaxHpBaseOri()) / damage);
  };
  f("tr8505", "effect Common/buff_Mp_01") = [](TriggerCall& c) {
    const Fp mp = c.player->Attr->GetMP(2), price = c.v(0);
    if (c.hit->ComboNum < 1) return false;
    // Having exactly the price is too little. With a price of 10, a slot at 10 cuts the hit to a
    // tenth, while a slot at 11 pays, keeps 1 and leaves the damage whole.
    if (mp <= price) return ScaleDamage(c.hit, Fp::Point1);
    c.player->Attr->SetMP(mp - price, 2);
    PlayEffect(c.player, "Common/buff_Mp_01", {.lockDir = 1});
    return true;
  };
  f("tr8510", "buff 85101, effect Common/buff_Hp_01") = [](TriggerCall& c) {
    // Works in two steps: a call without the buff only gives it, and the next call while it lasts
    // strengthens the hit and uses it up.
    const Ptr<Buff> charge = FindBuff(c.player, "85101");
    if (!charge) return Give(c.player, {"85101", c.v(1), c.v(0), c.player});
    c.hit->MultiplyTotalDamageScaleBy(Fp::One + c.v(0));
    PlayEffect(c.player, "Common/buff_Hp_01", {.lockDir = 1});
    return EndSoon(charge);
  };
}

// ---- Less damage

bool ShareWithPartner(TriggerCall& c) {
  const Ptr<PlayerObj> partner = BattleUtilsJs::GetOtherPlayerObj(c.player);
  if (!partner || !Hurts(c.hit)) return false;
  // Taken before the hit is scaled: of 100 damage with c.v(0) = 0.3 the partner's buff gets 30 and
  // 70 stay with the owner.
  const Fp share = c.hit->DamageTotal() * c.v(0);
  ScaleDamage(c.hit, Fp::One - c.v(0));
  return Give(partner, {"83211", Fp::Point1, share, AsPlayer(RootOf(c.attacker))});
}

bool BlockFromAfar(TriggerCall& c) {
  if (c.hit->BeHitType == BattleActorBehitType::NotHit) return true;
  const Fp2 away = MathFp::abs(RootOf(c.attacker)->PositionFp() - c.player->PositionFp());
  // Near means inside a box half as high as it is wide. With c.v(1) = 4 an offset of 3 and 1 is
  // near, while 3 and 2.5 is far and gets blocked.
  if (away.x <= c.v(1) && away.y <= c.v(1) / 2) return false;
  c.hit->BeHitType = BattleActorBehitType::Block;
  // Clears the reaction the hit had chosen, as the hit is now a block.
  c.hit->DestActionName.clear();
  return ScaleDamage(c.hit, Fp::One - c.v(0));
}

void AddResistance(TriggerFuncs& f) {
  for (const char* name : {"tr7005", "tr7302"}) {
    f[name] = [](TriggerCall& c) {
      return !(Hurts(c.hit) && DistanceX(RootOf(c.attacker), c.player) < c.v(1)) || ScaleDamage(c.hit, Fp::One - c.v(0));
    };
  }
  f["tr7206"] = [](TriggerCall& c) {
    // Compares the share of maximum health this hit takes: 30 of 100 passes a limit of 0.2. The
    // rest is started by hand, since the result is false in either case.
    if (c.hit->DamageTotal() / c.player->Attr->MaxHp() <= c.v(1)) return false;
    ScaleDamage(c.hit, Fp::One - c.v(0));
    c.Rest(c.v(2));
    return false;
  };
  f["tr7301"] = [](TriggerCall& c) {
    return DistanceX(c.player, c.attacker) > c.v(1) && ScaleDamage(c.hit, Fp::One - c.v(0));
  };
  for (const auto& [name, tag] : {std::pair{"tr7303", "Trap"}, {"tr7304", "Boss"}, {"tr7305", "Monster"}}) {
    f[name] = ResistTag(tag);
  }
  for (const auto& [name, isHigh] :
       {std::pair{"tr8306", true}, {"tr9115", true}, {"tr9116", false}, {"tr9117", true}, {"tr9118", false}}) {
    f[name] = [isHigh](TriggerCall& c) {
      const Fp height = Height(c.player), limit = .25_fp;
      // Both comparisons are strict, so a height of exactly 0.25 satisfies neither kind.
      return (isHigh ? height > limit : height < limit) && ScaleDamage(c.hit, Fp::One - c.v(0));
    };
  }
  f["tr8610"] = CapByHealth;
  f["tr8311"] = BlockFromAfar;
  f["tr8320"] = [](TriggerCall& c) {
    const Fp damage = c.hit->DamageTotal();
    // The factor comes to (damage - c.v(0)) / damage, a flat reduction: 50 damage less 10 is
    // scaled by 0.8. Zero damage must stay out because of the division.
    if (damage > Fp::Zero) ScaleDamage(c.hit, Fp::One - (Fp::One - (damage - c.v(0)) / damage));
    return false;
  };
  f["tr8321"] = ShareWithPartner;
}

}  // namespace

void AddDamageFactors(TriggerFuncs& f) {
  AddStrength(f);
  AddResistance(f);
}

}  // namespace zarn
