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

// What an effect of a buff does
enum class BuffLogicType : int32_t {
  None = 0, HP = 1, HPRatio = 2, HPRatioCur = 3, HPMax = 4, HPMaxRatio = 5, HPSkillOT = 6, HPAttOT = 7, HPOT = 8,
  HPRatioOT = 9, PActSC = 10, AActSC = 11, MovSC = 12, MovSCRatio = 13, AttrChange = 14, Inv = 15, Armor = 16,
  ArmorLowBound = 17, Stun = 18, LockInputAttack = 19, LockInputMove = 20, ConstrainXZ = 21, ResistanceChange = 22,
  HurtFreezeRAdd = 23, HitBackXRAdd = 24, AI = 25, HPClamp = 26, HPRClamp = 27, MPGainRAdd = 28,
  BehitDamageClamp = 29, MPTimeRecoverRate = 30, BuffAddAtEnd = 31, HitFlySpeedR = 32, ElementWeakness = 33,
  ElementHitMissProb = 34, ElementDamageOT = 35, ElementDamageAppendAttacker = 36, ElementDamageAppendVictim = 37,
  ElementDamage = 38, ElementAttrChange = 39, ElementBeHitMissProb = 40, AddSkillGroupDamR = 41,
  AddSkillGroupCDR = 42, AddSkillGroupSkillSpeed = 43, AddSkillGroupCriR = 44, AddSkillGroupCriV = 45,
  AddSkillGroupBehitDamR = 46, AddSkillGroupDam2R = 47, AddSkillGroupBehitDam2R = 48, BuffResist = 51,
  BuffResistStr = 52, BuffResistTime = 53, BuffResistPassProb = 54, BuffAttackerResistPassProb = 55, ForceField = 60,
  ForceFieldRoleSize = 61, HideBody = 62, BindToTransform = 63, ActiveMoveDeltaRatio = 64, NoGravity = 65,
  GravityExtra = 66, PvpHide = 67, GravityOverride = 68, PauseAI = 69, StopAIBehit = 70, ShieldChange = 71,
  ShieldChangeRatio = 72, ShieldMaxChangeRatioByHPMax = 73, ShieldMaxChange = 74, ShieldChangeInceaseRatio = 75,
  Aurora = 81, ChangeSan = 85, ChangeSanOverTime = 86, ChangeSanRatio = 87, ScriptCallStart = 101,
  ScriptCallEnd = 102, ScriptCallRepeat = 103, ScriptCallOnBehit = 104, ScriptCallOnHit = 105,
  ScriptCallDelayed = 106, ScriptCallOnKill = 107, ScriptCallHpChange = 108, ReplaceAction = 121, ReplaceEffect = 122,
  ReplaceBulletId = 123, ReplaceAudio = 124, ReplaceHitData = 125, ReplaceBulletAction = 126,
  DelayCopyCasterActionAndPos = 131, FreeMove = 132, MPChangeOT = 141, MpDecR = 142, MPTimeRecoverRateAdd = 143,
  MpMaxAdd = 144, HitSimulateOnStart = 151, HitSimulateOnEnd = 152, SkeldaBindFollowTarget = 153,
  SkeldaForceUpdate = 154, ActorTagHitDamageRatio = 161, ActorTagBeHitDamageRatio = 162, AntiArmorLowBound = 163,
  SkeldaSubAnimation = 164, SkeldaCustomUpdate = 165, HealableHpRate = 166, HealableHpAddHpByHit = 167,
  BulletDamageScaleChange = 168, LockInputAttackUntilPress = 169, WindResist = 170, AutoDash = 171, FakeGround = 172,
  BlockMove = 173, HealableHpAddHpByHpMax = 174, HitDistAdaptModifyRate = 175,
};
// When the buffs' manager has to ask an effect
enum class BuffLogicFlag : uint32_t {
  None = 0, AttrCalc = 1, BuffResistance = 2, BehitProc = 4, HitProc = 8, ScriptCall = 16, Shield = 32, Update = 64,
  DOT = 128, KillProc = 256, HpChangeProc = 512,
};
FLAGS(BuffLogicFlag)

}  // namespace zarn
