/*
 * Works out how much one hit takes from its target. calcDamageType comes first and settles whether
 * the hit is resisted, critical or normal. calcPlayerDamage then clears the damage detail and,
 * unless no player is behind the hit or its element was resisted, has Amount fill it in. Amount
 * starts from attack times ratio, turns that into physical or elemental damage, scales it by the
 * attributes and buffs of both sides and finally lifts it to a minimum.
 */
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/hits/battle_damage.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "config/xlsx_fixed_point/battle_misc.h"
#include "config/xlsx_fixed_point/misc.h"
#include "config/xlsx_fixed_point/skill_attr.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// The attributes of one kind lie in a row in the order of EAttrElementType, so the element's
// number is the offset from begin. A value put in the middle of such a row would shift these
// lookups.
EAttrType OfElement(EAttrType begin, EAttrElementType element) {
  return static_cast<EAttrType>(static_cast<int32_t>(begin) + static_cast<int32_t>(element));
}

// A missing row or a number outside the enum becomes None, so callers may use the result as an
// index or offset.
EAttrElementType ElementOf(const Ref<SkillDamageFixedPointWrap>& row) {
  const auto element = row ? static_cast<EAttrElementType>(row->ElementType()) : EAttrElementType::None;
  return element >= EAttrElementType::None && element < EAttrElementType::Count ? element : EAttrElementType::None;
}

Fp FirstOf(const List<Fp>& values) { return values.empty() ? Fp() : values[0]; }

// What the amount is reckoned from.
class Amount {
 public:
  // detail is bound to the object that hit.DamageDetail holds now, so a fresh detail has to be in
  // place before this runs. The attributes are references too and are read live.
  Amount(ActorHitResult& hit, PlayerObj& player)
      : hit(hit),
        player(player),
        detail(*hit.DamageDetail),
        row(hit.SkillDamageConf),
        ownBuffs(player.BuffMgr->BuffAttr),
        own(player.Attr->FinalAttr),
        other(hit.Target->Attr->FinalAttr),
        toFaction(player.Attr->GetDamageToFaction(hit.Target->Faction)) {}

  // FindBase goes first because the choice below reads the calculation type and the element that
  // it stores. Only one of the two totals is filled here; the other stays as the reset left it.
  void Calculate() {
    FindBase();
    // Tested before the element, so a row that works by points ends up in ElementDamage even when
    // its element is None.
    if (detail.DamageCalcType == DamageCalcType::FixedPointDamage) {
      detail.DamageBase = 0;
      FindElementByPoints();
    } else if (detail.ElementType != EAttrElementType::None) {
      FindElementByRatio();
    } else {
      FindPhysical();
    }
    ScaleByAttributes();
    KeepMinimum();
  }

 private:
  // Of the attack. A row may take it from a skill that the player has learned.
  Fp FindRatio() {
    // Holds unless a skill or fixed points take over below. Without a row the hit deals the plain
    // attack, a ratio of 1.
    detail.DamageCalcType = DamageCalcType::ActorAtk;
    if (!row) return 1;
    const bool isArena = PvpDefine::IsPVPGameMode() && !row->DamageRatioPvp().empty();
    const Fp ratio = FirstOf(isArena ? row->DamageRatioPvp() : row->DamageRatio());
    const int32_t group = hit.SkillGroup();
    const auto groups = row->AttrSkillGroupCondition();
    // The first entry equal to the hit's group decides. If the player lacks that skill, the row's
    // own ratio is used, and the type stays SkillAttr even when that ratio is zero.
    for (int i = 0; i < groups.Count(); ++i) {
      if (groups[i] != group) continue;
      detail.DamageCalcType = DamageCalcType::SkillAttr;
      const Ref<PlayerSkill> skill =
          player.SkillMgr->FindSkillBySkillAttr(static_cast<int32_t>(row->AttrRoleId()), row->AttrDamageOrder());
      if (!skill || !skill->Attr) return ratio;
      return skill->Attr->Damage() * row->AttrDamageRate() * skill->Attr->TeacherDamageMul();
    }
    // A ratio of zero marks a row that works by points. Since the row is known to exist here,
    // FindElementByPoints can use it unchecked.
    if (ratio == Fp::Zero) detail.DamageCalcType = DamageCalcType::FixedPointDamage;
    return ratio;
  }

  // Bonuses within a pair add up, and the two pairs multiply: DamR 0.2 with BehitDamR 0.1, and
  // DamR2 0.5 with BehitDamR2 0, give 1.3 * 1.5 = 1.95. A group out of range changes nothing.
  Fp BuffsOfSkillGroup() const {
    const int32_t group = hit.SkillGroup();
    if (group < 0 || group >= PlayerBuffAttr::SkillGroupCount || !hit.Target->BuffMgr) return 1;
    const PlayerBuffAttrForSkc& attack = ownBuffs.SkAttr[static_cast<size_t>(group)];
    const PlayerBuffAttrForSkc& defence = hit.Target->BuffMgr->BuffAttr.SkAttr[static_cast<size_t>(group)];
    const Fp first = Fp::One + attack.DamR + defence.BehitDamR;
    return first * (Fp::One + attack.DamR2 + defence.BehitDamR2);
  }

  // An attack of 1000 with a ratio of 1.5 over 3 hits gives 500 per hit. A critical value of 2
  // against 0.5 on the target makes that 750, before the scales and the faction.
  void FindBase() {
    detail.ElementType = ElementOf(row);
    const Fp ratio = FindRatio();
    detail.AttackBase = own[EAttrType::AtkBase];
    detail.SkillDamageMul = row ? ratio / BattleDamage::HitTimesOf(*row) : Fp::One;
    detail.SkillBuffMul = row ? BuffsOfSkillGroup() : Fp::One;
    Fp base = detail.AttackBase * detail.SkillDamageMul * detail.SkillBuffMul;
    detail.CriMul = 1;
    if (hit.DamageType == ActorCriticalDamageType::Critical) {
      detail.CriMul = MathFp::max(0, own[EAttrType::CriValue] - other[EAttrType::AntiCriValue]);
      base = base * detail.CriMul;
    }
    detail.DamageScale = hit.IncomingDamageScale * hit.HitData->Victim->DamageMultiply;
    detail.DamageBase = base * detail.DamageScale * toFaction;
  }

  // Armour may take all of it, but heals nobody.
  void FindPhysical() {
    // A base of 500 with rates 0.2 against 0.1 and points 30 against 10 adds 50 + 20, so the total
    // is 570.
    const auto more = [&](EAttrType add, EAttrType reduce) { return Fp::FastSub(own[add], other[reduce]); };
    const Fp byRate = detail.DamageBase * more(EAttrType::PhysicalDamAddRate, EAttrType::PhysicalDamReduceRate);
    detail.PhysicalDamageAddByAttr = Fp::FastAdd(byRate, more(EAttrType::PhysicalDamAddPt, EAttrType::PhysicalDamReducePt));
    detail.PhsycalDamageTotal = MathFp::max(0, Fp::FastAdd(detail.DamageBase, detail.PhysicalDamageAddByAttr));
  }

  // Points come before ratios, so the ratios enlarge them too: 100 + 20 - 10 = 110, times 1.1 for
  // all elements is 121, times 1 + 0.2 - 0.1 for this one is 133.1. The result may be negative;
  // both callers cut it off at zero.
  Fp WithElementAttributes(Fp damage) const {
    const EAttrElementType element = detail.ElementType;
    damage = damage + own[OfElement(EAttrType::ElementDamAddPt1Begin, element)];
    damage = damage - other[OfElement(EAttrType::ElementDamReducePt1Begin, element)];
    damage = damage * (Fp::One + own[EAttrType::ElementDamAddRatioAll]);
    return damage * (Fp::One + own[OfElement(EAttrType::ElementDamAddRatioBegin, element)] -
                     other[OfElement(EAttrType::ElementDamReduceRatioBegin, element)]);
  }

  // The faction counts here once more.
  void FindElementByRatio() { detail.ElementDamage = MathFp::max(0, WithElementAttributes(detail.DamageBase) * toFaction); }

  // It grows with the attack that the player has gained since its creation.
  void FindElementByPoints() {
    // 300 points over 3 hits are 100, and an attack of 1500 that began at 1000 makes them 150. A
    // starting attack of one or less leaves them unscaled, which also avoids dividing by zero.
    Fp damage = FirstOf(row->DamagePoint()) / BattleDamage::HitTimesOf(*row);
    const Fp attackAtCreation = player.Attr->AttackBase();
    if (attackAtCreation > Fp::One) damage = damage * (own[EAttrType::AtkBase] / attackAtCreation);
    detail.ElementDamage = MathFp::max(0, WithElementAttributes(damage) * detail.DamageScale * toFaction);
  }

  // Each factor is held at zero or above, so two negative ones can't multiply into damage. Factors
  // of 1.4, 0.5 and 1 leave 0.7 of either total.
  void ScaleByAttributes() {
    detail.BuffAddDamRate =
        MathFp::max(0, Fp::One + own[EAttrType::FinalDamAddRate] + other[EAttrType::FinalDamAddRateVictim]);
    detail.BuffReduceDamRate = MathFp::max(0, Fp::One - other[EAttrType::FianlDamReduceRate]);
    if (hit.Target->BuffMgr) {
      detail.BuffAddDamByActorTag =
          ownBuffs.GetActorTagHitDamageRAdd(hit.Target) + hit.Target->BuffMgr->BuffAttr.GetActorTagBehitDamageRAdd(&player);
    }
    const Fp byTag = MathFp::max(0, Fp::One + detail.BuffAddDamByActorTag);
    const Fp scale = detail.BuffAddDamRate * detail.BuffReduceDamRate * byTag;
    detail.PhsycalDamageTotal = detail.PhsycalDamageTotal * scale;
    detail.ElementDamage = detail.ElementDamage * scale;
  }

  // A total of zero stays zero, so full absorption is respected. Otherwise, with a base of 500 and
  // a ratio of 0.1, a total of 20 is multiplied by 2.5 to reach 50.
  void KeepMinimum() {
    const Fp total = hit.DamageTotal();
    if (total <= Fp::Zero) return;
    // Shared by all hits and read from the table until it is not zero; later changes to the table
    // go unseen.
    static Fp ratio;
    if (ratio == Fp::Zero) {
      ratio = XlsxFixedPoint::Xlsx::MiscFixedPoint().First()->BattleMisc()->MinDamageByBaseDamageRatio();
    }
    const Fp least = detail.DamageBase * ratio;
    if (total < least) hit.MultiplyTotalDamageScaleBy(least / total);
  }

  ActorHitResult& hit;
  PlayerObj& player;
  ActorHitResultDamageDetail& detail;
  const Ref<SkillDamageFixedPointWrap> row;
  const PlayerBuffAttr& ownBuffs;
  const FinalActorAttr& own;
  const FinalActorAttr& other;
  const Fp toFaction;
};

// The target's chance to evade and the attacker's chance to miss add up. A random number is drawn
// only if the sum is above zero.
bool IsElementResisted(const ActorHitResult& hit, const PlayerObj& player) {
  const EAttrElementType element = ElementOf(hit.SkillDamageConf);
  if (element == EAttrElementType::None || !hit.Target->BuffMgr) return false;
  const auto index = static_cast<size_t>(element);
  const Fp chance =
      hit.Target->BuffMgr->BuffAttr.ElementBeHitMissProb[index] + player.BuffMgr->BuffAttr.ElementHitMissProb[index];
  return chance > Fp::Zero && BattleUtils::Random01() < chance;
}

}  // namespace

// A count of zero or less reads as one, which keeps the divisions by it defined.
Fp BattleDamage::HitTimesOf(SkillDamageFixedPointWrap& row) { return row.HitTimes() > Fp::Zero ? row.HitTimes() : Fp::One; }

// Without a player the type stays None, which later means neither damage nor a reaction.
// Resistance is drawn first, so a resisted hit is never critical.
void BattleDamage::calcDamageType(ActorHitResult& hit, Ptr<PlayerObj> player) {
  FSP_TRACK(58);
  hit.DamageType = ActorCriticalDamageType::None;
  if (!player) return;
  if (IsElementResisted(hit, *player)) {
    hit.DamageType = ActorCriticalDamageType::ElementResisted;
    return;
  }
  const Fp chance = player->Attr->FinalAttr[EAttrType::CriRate] - hit.Target->Attr->FinalAttr[EAttrType::AntiCriRate];
  const bool isCritical = BattleUtils::Random01() <= chance;
  hit.DamageType = isCritical ? ActorCriticalDamageType::Critical : ActorCriticalDamageType::Normal;
}

void BattleDamage::calcPlayerDamage(ActorHitResult& hit) {
  FSP_TRACK(60);
  // Records that remember an earlier hit may still share its detail.
  if (hit.DamageDetail->IsShared()) hit.DamageDetail = MakeRef<ActorHitResultDamageDetail>();
  else hit.DamageDetail->Reset();
  if (hit.DamageType == ActorCriticalDamageType::None) return;
  if (hit.DamageType == ActorCriticalDamageType::ElementResisted) {
    // The element is kept although there is no damage, so that the result still tells what was
    // resisted.
    hit.DamageDetail->ElementType = ElementOf(hit.SkillDamageConf);
    return;
  }
  // A bullet strikes with the attributes of its root caster. The return on None above keeps hits
  // without a player away from this dereference.
  const Ptr<ActorBase> attacker = hit.Attacker->AsBullet() ? hit.Attacker->RootCaster() : hit.Attacker;
  Amount(hit, *attacker->AsPlayer()).Calculate();
}

}  // namespace zarn
