#pragma once

#include <cstdint>

#include "engine/core/flags.h"

// Enumerations of buffs. Authored buffs hold these numbers.
namespace zarn {

// What happens when an actor has the buff already: to its strength and layers, and to its time
enum class BuffAddReplaceType : int32_t { AddStack = 0, Reject = 1, Replace = 3, CoExist = 4, ReplaceLessStr = 5 };
enum class BuffTimeOPOnReplace : int32_t { KeepTime = 0, AddTime = 1, KeepLonger = 2, RestartAsNewDur = 3 };
enum class BuffCoexistStrengthType : int32_t { SumStrength = 0, MaxStrength = 1, MinStrength = 2 };
enum class BuffCoexistTimeType : int32_t { Combine = 0, FixedDuration = 1 };

enum class BuffEffectPlayTime : int32_t { Start = 0, End = 1 };
enum class BuffUIWarningBarValueType : int32_t { None = 0, Stack = 1, Time = 2 };
enum class BuffEndOnChangeActionType : int32_t { EndInclude = 0, EndNotInclude = 1 };
enum class BuffDamageNumberShowMode : int32_t { Show = 0, Hide = 1 };
enum class ActorHideBodyType : int32_t { DontHide = 0, HideObject = 1, HideRenderer = 2 };

enum class BuffLogicType : int32_t;  // what an effect of a buff does: buff_logic_type.h
// When the buffs' manager has to ask an effect
enum class BuffLogicFlag : uint32_t {
  None = 0,
  AttrCalc = 1,
  BuffResistance = 2,
  BehitProc = 4,
  HitProc = 8,
  ScriptCall = 16,
  Shield = 32,
  Update = 64,
  DOT = 128,
  KillProc = 256,
  HpChangeProc = 512,
};
FLAGS(BuffLogicFlag)

}  // namespace zarn
