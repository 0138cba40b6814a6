/*
 * Binds a row of the skill table to one player and answers questions about it. The constructor
 * parses the row's command, mute list and MP slots once, so that later checks needn't read text
 * again; then RefreshAttr fetches the numbers for the level and puts the teacher's multiplier on
 * them. PlayerSkillChainCurSkill keeps the clock of a started skill, which advances through Update
 * and is compared with the durations in the row.
 */
#include "app/battle/player/player_skill.h"

#include <algorithm>

#include "app/battle/core/battle_parse_result_cache.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/input/input_cmd_enum_helper.h"
#include "config/live_fields_impl.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_attr.h"
#include "config/xlsx_fixed_point/skill_mp_slot.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

constexpr int32_t spSlot = 3;

}  // namespace

PlayerSkill::PlayerSkill(const Ref<SkillActivateFixedPointWrap>& skillActivate, int32_t attrOrder, Fp level,
                         Fp teacherDamMul)
    : ActorId(static_cast<int32_t>(skillActivate->ActorId())),
      SkillActivate(skillActivate),
      AttrOrder(attrOrder),
      Level(level) {
  if (!skillActivate->Input().empty()) InputCmdEnumHelper::TryParse(skillActivate->Input(), Input);
  if (!skillActivate->Mutelist().empty()) {
    BattleParseResultCache::ParseMuteListString(skillActivate->Mutelist(), m_muteSkills);
  }
  for (const Ref<SkillMpSlotFixedPointWrap>& mp : skillActivate->Mps()) {
    // Without a limit the cache holds the lowest Fp, which no amount of MP can fall below.
    const Fp limit = mp->Limit().empty() ? Fp::MinValue : Fp::Convert(mp->Limit());
    MpLimitCaches.push_back({mp->Slot(), limit, mp->MpChange(), mp->MpChangeLowerbound()});
  }
  RefreshAttr(teacherDamMul);
}

void PlayerSkill::RefreshAttr(Fp teacherDamMul) {
  if (AttrOrder == 0) {
    Attr = nullptr;
    return;
  }
  const Ref<SkillAttrFixedPointWrap> row =
      PlayerSkillUtility::GetSkillAttrLerp(SkillActivate->ActorId(), SkillActivate->Group(), AttrOrder, Level);
  // When no row is found, the Attr of an earlier call stays in use.
  if (!row) return;
  // A clone takes the multiplier, so the row that the look-up returned isn't changed for others
  // who may hold it.
  Attr = row->Clone();
  Attr->Value() = row->Value();  // between two levels they stand nowhere else
  Attr->SetTeacherDamageMul(teacherDamMul);
}

int32_t PlayerSkill::SkillType() const { return SkillActivate->Group(); }
bool PlayerSkill::IsStartingSkill() const { return SkillActivate->PreSkillOrder().Count() == 0; }

Fp PlayerSkill::AttrValue(int32_t index) const {
  // Attributes that don't exist, for want of an Attr or by an index outside the list, count as
  // zero.
  const bool exists = Attr && index >= 0 && index < Attr->Value().Count();
  return exists ? Attr->Value()[static_cast<size_t>(index)] : Fp();
}

Fp PlayerSkill::AttrDamage() const { return Attr ? Attr->Damage() : Fp(); }
Fp PlayerSkill::AttrTeacherDamageMul() const { return Attr ? Attr->TeacherDamageMul() : Fp(); }

Fp PlayerSkill::GetMuteTime(int32_t i) const {
  return i >= 0 && i < GroupCount ? m_muteSkills[static_cast<size_t>(i)] : Fp();
}

Fp PlayerSkill::MpLimitCached() const { return MpLimitCaches.empty() ? Fp::MinValue : MpLimitCaches[0].MpLimit; }

bool PlayerSkill::IsCostSp() const {
  return std::ranges::any_of(MpLimitCaches, [](const PlayerSkillMpSlotCache& mp) { return mp.Slot == spSlot; });
}

std::string PlayerSkill::ToString() const {
  std::vector<std::string> orders;
  for (const int32_t order : SkillActivate->PreSkillOrder()) orders.push_back(std::to_string(order));
  return Format("PlayerSkill:Group={0}, action={1}, preOrder={2}", static_cast<PlayerSkillGroup>(SkillType()),
                SkillActivate->Action(), "[ " + Join(orders, ", ") + " ]");
}

std::string PlayerSkill::GetJson() const {
  return Json::Object({{"SkillId", SkillId},
                       {"ActorId", ActorId},
                       {"Level", Level.ToString()},
                       {"SkillGroup", SkillType()},
                       {"SourceTrigger", SourceTriggerId}})
      .Write();
}

void PlayerSkillChainCurSkill::Update(Fp dt) {
  if (Skill) TimeEllaps = Fp::FastAdd(TimeEllaps, dt);
}
std::string PlayerSkillChainCurSkill::Action() const { return Skill ? Skill->SkillActivate->Action() : std::string(); }
int32_t PlayerSkillChainCurSkill::Order() const { return Skill ? Skill->SkillActivate->Order() : -1; }
// No skill counts as complete, which lets the chain start one, while IsTimeOut is false without a
// skill. With ActdurStrict 0.5 and Timeout 1.2, a skill gives way from 0.5 on, and counts as
// current until 1.2 is reached.
bool PlayerSkillChainCurSkill::IsFixDurComplete() const {
  return !Skill || TimeEllaps >= Skill->SkillActivate->ActdurStrict();
}
bool PlayerSkillChainCurSkill::IsTimeOut() const { return Skill && TimeEllaps >= Skill->SkillActivate->Timeout(); }

}  // namespace zarn
