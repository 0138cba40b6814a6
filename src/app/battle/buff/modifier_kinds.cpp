// Effects on the damage of skills, on shields, and on hit points that can be healed back.
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/player_buff_attr.h"

namespace zarn {
namespace {

// The member to add to is a template argument, so one function serves all the kinds that work on
// skill groups.
template <Fp PlayerBuffAttrForSkc::*field> void AddToGroups(const BuffLogic& logic, PlayerBuffAttr& sum) {
  for (const std::string& name : logic.Conf->Names("groups")) {
    // Text that is no number counts as group 0, while numbers out of range are skipped: "2", "x"
    // and "-1" add to groups 2 and 0.
    const int32_t group = ParseInt(name).value_or(0);
    if (group < 0 || group >= PlayerBuffAttr::SkillGroupCount) continue;
    sum.SkAttr[static_cast<size_t>(group)].*field += logic.Value;
  }
}

// Appends an entry for each tag and does not merge, so two buffs for the same tag leave two
// entries.
template <auto field> void AddForTags(const BuffLogic& logic, PlayerBuffAttr& sum) {
  for (const std::string& tag : logic.Conf->Names("ActorTag")) (sum.*field).push_back({tag, logic.Value});
}

template <Fp PlayerBuffAttr::*field> void AddValue(const BuffLogic& logic, PlayerBuffAttr& sum) {
  sum.*field += logic.Value;
}

void LowerDamageClamp(const BuffLogic& logic, PlayerBuffAttr& sum) {
  Fp& clamp = sum.BehitDamageClampMax;
  // The lowest clamp wins, and zero stands for none yet: 300, 200 and 500 in turn leave 200.
  if (clamp == Fp::Zero || logic.Value < clamp) clamp = logic.Value;
}

// Both rates are replaced and not added, so the buff summed last decides. Value plays no part.
void SetHealableHp(const BuffLogic& logic, PlayerBuffAttr& sum) {
  sum.HealableHpFromDamageRate = logic.Conf->Number("FromDamage");
  sum.HealableHpDecHPRPerSec = logic.Conf->Number("DecHPRRate");
}

// Factors multiply: X 1.2 with a Value of 0.5 gives 0.6, and a second such buff 0.36. An axis
// without a parameter is still scaled by Value.
void ScaleHitDistance(const BuffLogic& logic, PlayerBuffAttr& sum) {
  sum.HitDistAdaptRatioMul.x *= logic.Conf->Number("X", 1) * logic.Value;
  sum.HitDistAdaptRatioMul.y *= logic.Conf->Number("Y", 1) * logic.Value;
}

}  // namespace

// The order in which buffs are summed matters for SetHealableHp, but not for the kinds that add,
// multiply or take the lowest of positive clamps.
void AddModifierKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  using Group = PlayerBuffAttrForSkc;
  using Attr = PlayerBuffAttr;

  kinds.AddSum(Type::AddSkillGroupDamR, AddToGroups<&Group::DamR>).Takes({"groups"});
  kinds.AddSum(Type::AddSkillGroupCDR, AddToGroups<&Group::CDR>).Takes({"groups"});
  kinds.AddSum(Type::AddSkillGroupSkillSpeed, AddToGroups<&Group::Speed>).Takes({"groups"});
  kinds.AddSum(Type::AddSkillGroupCriR, AddToGroups<&Group::CriR>).Takes({"groups"});
  kinds.AddSum(Type::AddSkillGroupCriV, AddToGroups<&Group::CriV>).Takes({"groups"});
  kinds.AddSum(Type::AddSkillGroupBehitDamR, AddToGroups<&Group::BehitDamR>).Takes({"groups"});
  kinds.AddSum(Type::AddSkillGroupDam2R, AddToGroups<&Group::DamR2>).Takes({"groups"});
  kinds.AddSum(Type::AddSkillGroupBehitDam2R, AddToGroups<&Group::BehitDamR2>).Takes({"groups"});
  kinds.AddSum(Type::ActorTagHitDamageRatio, AddForTags<&Attr::ActorTagHitDamageRatioList>).Takes({"ActorTag"});
  kinds.AddSum(Type::ActorTagBeHitDamageRatio, AddForTags<&Attr::ActorTagBeHitDamageRatioList>).Takes({"ActorTag"});
  kinds.AddSum(Type::BehitDamageClamp, LowerDamageClamp);
  kinds.AddSum(Type::ShieldChangeInceaseRatio, AddValue<&Attr::ShieldAddRatio>);
  kinds.AddSum(Type::HealableHpRate, SetHealableHp).Takes({"FromDamage", "DecHPRRate"});
  kinds.AddSum(Type::HealableHpAddHpByHit, AddValue<&Attr::HealableHpHealRateByTotalDamage>);
  kinds.AddSum(Type::HealableHpAddHpByHpMax, AddValue<&Attr::HealableHpHealRateByAttackerHpMax>);
  kinds.AddSum(Type::BulletDamageScaleChange, AddValue<&Attr::BulletDamageScaleRChange>);
  kinds.AddSum(Type::HitDistAdaptModifyRate, ScaleHitDistance).Takes({"X", "Y"});
}

}  // namespace zarn
