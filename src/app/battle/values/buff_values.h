#pragma once

#include <string>

#include "app/battle/values/core_values.h"
#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "math/support/param_set.h"

namespace zarn {

// A buff that authored data or a table adds.
struct BuffAddConfigFp {
  std::string Idx;
  Fp Duration = 1, Strength = 1;
  int32_t Stack = 1;
  std::string ParamSet;  // as a text

  BuffAddConfigFp Clone() const { return *this; }
};

// The same with floats, in settings of spawns.
struct BuffAddConfig {
  std::string Idx;
  float Duration = 1, Strength = 1;
  int32_t Stack = 1;
  std::string ParamSet;

  BuffAddConfig Clone() const { return *this; }
};

// What one add of a buff asks for.
struct BuffStartParam {
  std::string Idx;
  Fp Duration, StrengthInit;
  int32_t Stack = 0;
  Ptr<ActorBase> Caster;
  SkillStartSrcState Ssss;
  Ref<zarn::ParamSet> ParamSet;  // may be none

  BuffStartParam() = default;
  explicit BuffStartParam(const BuffAddConfigFp& conf);
  explicit BuffStartParam(const BuffAddConfig& conf);
  explicit BuffStartParam(const BuffAddConfigForVictim& conf);
  void ParseBriefString(const std::string& text);  // "id,duration,strength,stack"
  void SetZero() { Caster = nullptr, Ssss.SetZero(); }  // the rest stays
};

struct BuffLayerWithTime {
  Fp Duration, StartTime, Strength;

  BuffLayerWithTime() = default;
  BuffLayerWithTime(Fp startTime, Fp duration, Fp strength) : Duration(duration), StartTime(startTime), Strength(strength) {}
  PROPERTY Fp FinishTime() const { return Fp::FastAdd(StartTime, Duration); }
};

struct BuffStopCond {
  bool EndStateChanged = false, EndDifferentAction = false, EndBeHit = false;
  bool EndStatePassive = false, EndStateAttack = false, EndIdle = false;
  bool EndHit = false, EndOnDie = false, EndOnCasterDie = false, EndOnShieldBreak = false, EndOnStageEnd = false;
  BuffEndOnChangeActionType EndOnActionInclude = BuffEndOnChangeActionType::EndInclude;
  List<std::string> EndOnActionsList;
};

struct BuffUIDisplayConf {
  std::string Icon, TextFly, TextFlyIcon, HeadText;
  BuffUIWarningBarValueType WarningBarValueType = BuffUIWarningBarValueType::None;
  bool WarningFillInvert = false;
  Color WarningBarColor{0, 0, 0, 0};
};

// What buffs add to the skills of one group, on either side of a hit.
struct PlayerBuffAttrForSkc {
  Fp DamR, DamR2, CDR, Speed = 1, CriR, CriV, BehitDamR, BehitDamR2;

  void SetZero() { *this = {}; }
};

// How an actor resists buffs with one tag.
struct PlayerBuffResistance {
  uint64_t Mask = 0;
  bool Enable = false;     // the ratios count
  bool ResistAdd = false;  // there are none of these buffs at all
  Fp ResistStr = 1, ResistTime = 1, ResistPassProb = 1, AttackerResistPassProb = 1;

  void SetZero() { *this = {.Mask = Mask}; }
};

struct PlayerBuffBarStatus {
  Fp WarningBarV, WarningBarVMax;
  Color WarningBarColor{0, 0, 0, 0};

  void SetZero() { WarningBarV = WarningBarVMax = Fp::Zero; }
};

// Against actors with a tag.
struct ActorTagHitDamageRatio {
  std::string Tag;
  Fp DamageR;
};

}  // namespace zarn
