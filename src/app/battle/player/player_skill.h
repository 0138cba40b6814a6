#pragma once

#include <array>
#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

class SkillAttrFixedPointWrap;

// A row of the skill table in the hands of one player.
class PlayerSkill : public Object {
 public:
  static constexpr int32_t GroupCount = static_cast<int32_t>(PlayerSkillGroup::Count);

  Ptr<PlayerSkillChain> Owner;
  int32_t SkillId = 0;  // of a teacher's skill
  int32_t ActorId = 0;
  Ref<SkillActivateFixedPointWrap> SkillActivate;
  int32_t AttrOrder = 0;  // 0: nothing scales it
  Fp Level;
  Ref<SkillAttrFixedPointWrap> Attr;
  int32_t SourceTriggerId = 0;
  InputCmd Input = InputCmd::None;
  std::array<Fp, GroupCount> m_muteSkills;
  List<PlayerSkillMpSlotCache> MpLimitCaches;

  PlayerSkill() = default;
  PlayerSkill(const Ref<SkillActivateFixedPointWrap>& skillActivate, int32_t attrOrder, Fp level, Fp teacherDamMul);
  void RefreshAttr(Fp teacherDamMul);

  PROPERTY int32_t SkillType() const;
  PROPERTY bool IsStartingSkill() const;  // it follows no other
  Fp AttrValue(int32_t index) const;
  PROPERTY Fp AttrDamage() const;
  PROPERTY Fp AttrTeacherDamageMul() const;
  PROPERTY int32_t MuteCount() const { return GroupCount; }
  Fp GetMuteTime(int32_t i) const;
  PROPERTY bool MpLimitValid() const { return !MpLimitCaches.empty(); }
  PROPERTY Fp MpLimitCached() const;
  PROPERTY bool IsCostSp() const;
  std::string ToString() const;
  std::string GetJson() const;
};

// A skill that runs, or ran last.
class PlayerSkillChainCurSkill : public Object {
 public:
  Ref<PlayerSkill> Skill;
  Fp TimeEllaps;  // since it started

  void Reset() { Skill = nullptr, TimeEllaps = {}; }
  void StartSkill(const Ref<PlayerSkill>& skill) { Skill = skill, TimeEllaps = {}; }
  void Update(Fp dt);
  PROPERTY std::string Action() const;
  PROPERTY int32_t Order() const;  // -1 without a skill
  PROPERTY bool IsFixDurComplete() const;
  PROPERTY bool IsTimeOut() const;
};

}  // namespace zarn
