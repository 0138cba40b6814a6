/*
 * Gives the battle fixed numbers for attributes, elements, handed-out points and resistances, plus
 * a three-way switch. The numbers do the linking: an element's number is its offset inside each
 * per-element block of attributes, so those two enumerations have to change together. Values pass
 * to and from the tables by static_cast, which checks nothing, so a renumbered entry would
 * silently stand for another one.
 */
#pragma once

#include <cstdint>

// What actors are measured by. The numbers are those of the tables, whose own enumerations are global:
// static_cast leads from one to the other.
namespace zarn {

// Six blocks run per element, each from an entry ending in Begin, with attribute = Begin +
// EAttrElementType. For Ice (2) that gives ElementDamAddPt1Ice = 30 + 2 = 32 and
// ElementDamReduceRatioIce = 80 + 2 = 82. Numbers have gaps (24 and 100 are free, for instance).
// Max = 124 is one past the last attribute, so an array indexed by attribute needs Max slots, and
// a new entry at the end has to move it.
enum class EAttrType : int32_t {
  None = 0, MaxHp = 1, HpRateEq = 2, HpAddPt = 3, HpRateDyn = 4, Hp = 5, AtkBase = 6, AtkRateEq = 7, AtkAddPt = 8,
  AtkRateDyn = 9, MaxShield = 10, CriRate = 11, AntiCriRate = 12, CriValue = 13, AntiCriValue = 14, SkRate = 15,
  SkFlucMin = 16, SkFlucMax = 17, MaxMp = 18, MaxMpAdd2 = 19, Mp = 20, FinalDamAddRate = 21, FianlDamReduceRate = 22,
  FinalDamAddRateVictim = 23, PhysicalDamAddRate = 25, PhysicalDamReduceRate = 26, PhysicalDamAddPt = 27,
  PhysicalDamReducePt = 28, ElementDamAddRatioAll = 29, ElementDamAddPt1Begin = 30, ElementDamAddPt1Fire = 31,
  ElementDamAddPt1Ice = 32, ElementDamAddPt1Thunder = 33, ElementDamAddPt1Poison = 34, ElementDamAddPt1Dark = 35,
  ElementDamAddPt1Light = 36, ElementDamAddPt1Blade = 37, ElementDamAddPt1Chaos = 38, ElementDamReducePt1Begin = 40,
  ElementDamReducePt1Fire = 41, ElementDamReducePt1Ice = 42, ElementDamReducePt1Thunder = 43,
  ElementDamReducePt1Poison = 44, ElementDamReducePt1Dark = 45, ElementDamReducePt1Light = 46,
  ElementDamReducePt1Blade = 47, ElementDamReducePt1Chaos = 48, ElementDamAddPt2Begin = 50, ElementDamAddPt2Fire = 51,
  ElementDamAddPt2Ice = 52, ElementDamAddPt2Thunder = 53, ElementDamAddPt2Poison = 54, ElementDamAddPt2Dark = 55,
  ElementDamAddPt2Light = 56, ElementDamAddPt2Blade = 57, ElementDamAddPt2Chaos = 58, ElementDamReducePt2Begin = 60,
  ElementDamReducePt2Fire = 61, ElementDamReducePt2Ice = 62, ElementDamReducePt2Thunder = 63,
  ElementDamReducePt2Poison = 64, ElementDamReducePt2Dark = 65, ElementDamReducePt2Light = 66,
  ElementDamReducePt2Blade = 67, ElementDamReducePt2Chaos = 68, ElementDamAddRatioBegin = 70,
  ElementDamAddRatioFire = 71, ElementDamAddRatioIce = 72, ElementDamAddRatioThunder = 73,
  ElementDamAddRatioPoison = 74, ElementDamAddRatioDark = 75, ElementDamAddRatioLight = 76,
  ElementDamAddRatioBlade = 77, ElementDamAddRatioChaos = 78, ElementDamReduceRatioBegin = 80,
  ElementDamReduceRatioFire = 81, ElementDamReduceRatioIce = 82, ElementDamReduceRatioThunder = 83,
  ElementDamReduceRatioPoison = 84, ElementDamReduceRatioDark = 85, ElementDamReduceRatioLight = 86,
  ElementDamReduceRatioBlade = 87, ElementDamReduceRatioChaos = 88, San = 91, HealthFlaskCount = 92,
  HashrateDropAddRate = 93, TalentPointDropAddRate = 94, SanMax = 95, SanMin = 96, HealthFlaskUseCount = 97,
  HealthFlaskCountMax = 98, ExtraHealthFlaskCount = 99, ExtraHashrateAdd = 101, ExtraCoinAdd = 102,
  ExtraQualityPoint = 104, AttrDropAdd = 105, DungeonHpRecoveryAdd = 106, DungeonRoomFinishHpRecovery = 107,
  PreferedBlessQualityBonusWeight = 108, DungeonBossHpRecovery = 110, TeacherAttack1 = 111, TeacherAttack2 = 112,
  RebornMax = 113, RebornUsed = 114, RebornHpRate = 115, HpRateLock = 116, HpRateEq2 = 117, MaxMpAdd3 = 118,
  AutoSummonTentacle = 119, AutoSummonLight = 120, ExtraRebornMax = 121, HpRateLockTotal = 122,
  RcDisableAutoJumpDrop = 123, Max = 124,
};
// Count = 9 includes None, so an array of Count entries can be indexed by the element itself. One
// more element would take offset 9 of each attribute block, the last number free before the next
// Begin.
enum class EAttrElementType : int32_t {
  None = 0, Fire = 1, Ice = 2, Thunder = 3, Poison = 4, Dark = 5, Light = 6, Blade = 7, Chaos = 8, Count = 9,
};
// Points that are handed out; the rates are ten-thousandths.
enum class EAttrPointType : int32_t {
  // Each single rate is its point plus 4, as with Focus = 4 and FocusRate = 8. All and AllRate
  // don't follow this: there the rate comes first.
  None = 0, Power = 1, Physique = 2, Tenacity = 3, Focus = 4, PowerRate = 5, PhysiqueRate = 6, TenacityRate = 7,
  FocusRate = 8, AllRate = 9, All = 10,
};

// What an actor is proof against, or doesn't do.
enum class ActorAttrResistance : int32_t {
  // Plain numbers, not bits, so two of them can't be joined with |. Count = 30 is one past the
  // highest number and more than there are kinds, since 9 and 13 are unused.
  None = 0, NoHitFly = 1, NoHitBack = 2, NoHitTurn = 3, NoForceField = 4, FixPosition = 5, FixFace = 6,
  TargetIgnore = 7, NoDieCount = 8, NoUIHitNumber = 10, NoHPBar = 11, NoBuff = 12, NoSolidCollision = 14,
  NoPlatformCollision = 15, NoAutoKill = 16, NoDieEffect = 17, EnemyTargetIgnore = 18, NoInterCollision = 19,
  NoAutoDrop = 20, CanScanTargetIgnore = 21, AllowPushBackDead = 22, NoAirWallCollision = 23, NoBeGrab = 24,
  NoAudio = 25, NoAttack = 26, NoUIBar = 27, NoArmorFreezeAdd = 28, NoHealthFlask = 29, Count = 30,
};

// A switch that may leave things as they are.
enum class TriState : int32_t { None = 0, False = 1, True = 2 };

}  // namespace zarn
