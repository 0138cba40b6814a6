#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"
#include "engine/scene/transform.h"
#include "fixed/fp_vector.h"
#include "fixed/rect_fp.h"

namespace zarn {

struct ValueRange {
  Fp Min, Max;  // in any order

  constexpr ValueRange() = default;
  constexpr explicit ValueRange(Fp value) : Min(value), Max(value) {}
  constexpr ValueRange(Fp min, Fp max) : Min(min), Max(max) {}

  PROPERTY Fp Center() const { return Fp::FastMul(Fp::FastAdd(Min, Max), Fp::Point5); }
  PROPERTY Fp Size() const { return Fp::FastSub(Max, Min); }
  bool Contains(Fp value) const { return Min <= value && value <= Max; }
  bool CheckOverlap(const ValueRange& other) const { return !(Max < other.Min || Min > other.Max); }
  std::string ToString() const { return "[" + Min.ToString() + "," + Max.ToString() + "]"; }
};

// A change of hit points; a loss is negative.
struct ActorHpLoss {
  Ptr<ActorBase> Attacker;
  PlayerHPChangeReason Reason = PlayerHPChangeReason::Hit;
  Fp HPDelta;
  EAttrElementType Element = EAttrElementType::None;

  void Reset() { *this = {.Reason = PlayerHPChangeReason::Other}; }
  ActorHpLoss Clone() const { return *this; }
  std::string ToString() const { return "ActorHpLoss: " + HPDelta.ToString(); }
};

// The cast of a skill that something comes from: a hit, a bullet, a buff.
struct SkillStartSrcState {
  Ptr<PlayerObj> Caster;
  std::string CasterAction;
  Ref<SkillActivateFixedPointWrap> SkillActivate;
  int32_t SkillSessionId = 0;
  Ptr<PlayerTriggerNode> TriggerNode;

  void SetZero() { *this = {}; }
  static SkillStartSrcState CreateFromPlayer(Ptr<PlayerObj> player, const Ref<SkillActivateFixedPointWrap>& skillActivate);
};

struct ActorDamageModResult {
  ActorDamageModifyMethod Method = ActorDamageModifyMethod::None;
  Fp DamageAddR;

  void Reset();
};

struct PlayerHitResultEffectParams {
  Ref<EffectObjectData> HitEffConf;  // none: no effect
  Vector2 HitPos;
  Ptr<Transform> HitBind;
  ActionLogicHitEffectDirType DirType = ActionLogicHitEffectDirType::BindToTarget;

  void Reset() { *this = {.HitPos = HitPos}; }
  PlayerHitResultEffectParams Clone() const { return *this; }
};

// Where a monster was put, so that no other comes there for a while.
struct BattleSpawnOccupy {
  RectFp Rect;
  Fp TimeExpire;  // on the clock of the fight
};

}  // namespace zarn
