#pragma once

#include <string>

#include "app/battle/values/core_values.h"

namespace zarn {

struct TimeRange {
  Fp Start, Finish;

  bool IsTimeInside(Fp time) const { return Start < time && time <= Finish; }
  TimeRange Clone() const { return *this; }
};

// The part of an action's time that is being worked on.
struct ActionLogicCurrentTime {
  ActionLogicCurrentTimeType TimeType = ActionLogicCurrentTimeType::Starting;
  Fp StartTime, EndTime;

  void SetZero() { *this = {}; }
  bool Contains(Fp time) const;  // what is due at 0 counts as due at 0.001
};

struct ActionLogicTimeIntervalAndIndexPair {
  Fp Time;
  int32_t Index = 0;
};

struct ActionLogicExpression {
  std::string Source;
  UNSAVED Ref<zarn::Expression> Parsed;  // shared by all equal texts, made when first used

  ExpValue Evaluate();
};

// Numbers and texts of actions are constants or expressions. `Evaluate` needs a current actor. In data a constant
// stands as it is, and an expression as {"expr": "1 + Index"}.
struct ActionLogicParamFloat {
  bool UseExpression = false;
  Fp ConstValue;
  ActionLogicExpression Expression;

  ActionLogicParamFloat() = default;
  ActionLogicParamFloat(Fp v) : ConstValue(v) {}
  ActionLogicParamFloat(int v) : ConstValue(v) {}
  void Set(Fp v) { UseExpression = false, ConstValue = v; }
  Fp Evaluate();
  std::string ToString() const;
  HIDDEN void ReadJson(const Json& data);
};

struct ActionLogicParamInt {
  bool UseExpression = false;
  int32_t ConstValue = 0;
  ActionLogicExpression Expression;

  ActionLogicParamInt() = default;
  ActionLogicParamInt(int32_t v) : ConstValue(v) {}
  void Set(int32_t v) { UseExpression = false, ConstValue = v; }
  int32_t Evaluate();
  std::string ToString() const;
  HIDDEN void ReadJson(const Json& data);
};

struct ActionLogicParamString {
  bool UseExpression = false;
  std::string ConstValue;
  ActionLogicExpression Expression;

  ActionLogicParamString() = default;
  explicit ActionLogicParamString(const std::string& v) : ConstValue(v) {}
  void Set(const std::string& v) { UseExpression = false, ConstValue = v; }
  std::string Evaluate();
  std::string ToString() const;
  HIDDEN void ReadJson(const Json& data);
};

struct ActionLogicConditionCheckResult {
  bool Passed = false;
  Fp InputDirOverride;  // to which side the tested input points; 0 when no test says so
};

// What an action is changed to.
struct ActionChangeParams {
  std::string Name;
  Fp2 StartVelocity;
  Fp StartingTime;

  void SetZero() { *this = {}; }
};

// How long a hit stops both sides: their actions, and their motions
struct FreezeData_N {
  Fp FreezeVictimGround, FreezeVictimGroundMotion;
  Fp FreezeVictimFlying, FreezeVictimFlyingMotion;
  Fp FreezeAttacker, FreezeAttackerMotion;

  FreezeData_N Clone() const { return *this; }
  void CopyFrom(const FreezeData_N& other);
  void Reset();
};

struct ActionScriptCall {
  std::string Function, Params;

  ActionScriptCall Clone() const { return *this; }
};

struct ActorHitDataScriptCall {
  Ref<ActionLogicConditionGroup> ConditionGroup;
  PlayerHitResultCalcStage CalcStage = PlayerHitResultCalcStage::None;
  ActionScriptCall FuncCall;

  ActorHitDataScriptCall Clone() const;
};

}  // namespace zarn
