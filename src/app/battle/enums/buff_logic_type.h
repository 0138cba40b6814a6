/*
 * Numbers the kinds of effect a buff can have. The header buff.h declares the same enumeration
 * without its list, so code that only stores or passes a kind gets by with that, while code that
 * names one includes this header. Both declarations have to keep int32_t as the underlying type,
 * or they no longer compile together.
 */
#pragma once

#include <cstdint>

namespace zarn {

// What an effect of a buff does
enum class BuffLogicType : int32_t {
  // Related kinds sit together, with free numbers between some groups (49 and 50, 56 to 59, 76 to
  // 80). A new kind can take one of these, whereas shifting existing numbers would change what
  // authored buffs do.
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
  // ScriptCallStart and ScriptCallEnd aren't the bounds of a range: six more script calls follow
  // them, up to ScriptCallHpChange = 108. A check from Start to End would catch only 101 and 102.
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

}  // namespace zarn
