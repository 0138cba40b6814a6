#pragma once

#include <cstdint>

#include "engine/core/flags.h"
#include "fixed/marks.h"

// Enumerations of players: heroes, monsters and whatever else acts on its own.
namespace zarn {

enum class PlayerObjType : int32_t { None = 0, MainHero = 1, Monster = 2, Summoned = 4 };
FLAGS(PlayerObjType)
enum class PlayerShowHPMode : int32_t { none = 0, auto_ NAMED("auto") = 1, always = 2 };
enum class BattleSkillBtnListAutoSwitchMethod : int32_t { None = 0, UltraReplaceSkill = 1, UltraSkillShow = 2 };

// Commands of online battles.

// Input
enum class VBtnSpecFlags : int32_t { None = 0, DragSucc = 1, DragResetSkill = 2 };
FLAGS(VBtnSpecFlags)
enum class InputCmdBlockSource : int32_t { None = 0, Buff = 1, Script = 2, All = 3 };
FLAGS(InputCmdBlockSource)
enum class EVFXType : int32_t { None = 0, Success = 1, Normal = 2, Fail = 3, Match = 4 };

// Skills. Groups are also the numbers of the MP slots.
enum class PlayerSkillGroup : int32_t {
  None = 0,
  Attack = 1,
  Skill1 = 2,
  Ultra = 3,
  AttackAir = 4,
  Dash = 5,
  DashAttack = 6,
  Jump = 7,
  LongAttack = 8,
  CustomUse1 = 9,
  CustomUse2 = 10,
  Summon = 11,
  Count = 12,
  All = 100,
};
// The tables have global twins of these two with the same numbers.
enum class SkillInputDirType : int32_t { Any = 0, Up = 1, Down = 2, Front = 3, Back = 4, NoDir = 5 };
enum class ESkillPotentialSlot : int32_t {
  None = 0,
  SkillSlot1 = 1,
  SkillSlot2 = 2,
  SkillSlot3 = 3,
  SkillSlot4 = 4,
  SkillSlot5 = 5,
  SkillSlot6 = 6,
  SkillSlot7 = 7,
  SkillSlot8 = 8,
  SkillSlot9 = 9,
  SkillSlot10 = 10,
};

// Triggers: what makes them fire
enum class PlayerBattleTriggerType : int32_t {
  None = 0,
  Start = 1,
  Kill = 2,
  StartStage = 3,
  EnterStageOK = 4,
  StageClear = 5,
  SelfDie = 13,
  TargetPassiveHitWall = 14,
  TargetPassiveHitGround = 15,
  OtherPlayerDie = 16,
  GainHashrate = 17,
  DropHashrate = 18,
  ActionEnter = 21,
  SkillEnter = 22,
  SkillExit = 23,
  Manual = 31,
  Always = 32,
  ShieldBreakBehit = 41,
  ShieldBreakHit = 42,
  // The number at the end is that of the stage of the hit.
  BoxHit_1 = 101,
  BoxHit_2 = 102,
  BoxHit_3 = 103,
  SkHit_1 = 106,
  SkHit_2 = 107,
  SkHit_3 = 108,
  MultiHit_3 = 111,
  Behit_1 = 116,
  Behit_2 = 117,
  Behit_3 = 118,
  SpacFlagHit_2 = 121,
  SpacFlagHit_3 = 122,
  SpacFlagBehit_2 = 126,
  SpacFlagBehit_3 = 127,
  IceBreak_1 = 131,
  SuccessDodge = 141,
  ShieldBehit = 142,
  HpChange = 143,
  HpChangeUp = 144,
  HpChangeDown = 145,
  GrabHit = 146,
  GrabSucc = 147,
  BeGrabSucc = 148,
  ComboEnds = 151,
};
enum class PlayerBattleTriggerUIShowType : int32_t { None = 0, CD = 1, CDLongerThan1 = 2, HideCD = 3 };
enum class PlayerTriggerEnableLimit : int32_t { NoLimit = 0, OnlyBattleRun = 1 };
enum class PlayerBattleTriggerBuffAddTarget : int32_t { Self = 0, Target = 1 };
enum class PlayerTriggerNodeSource : int32_t {  // who granted it
  None = 0,
  Persistant = 1,
  Potential = 2,
  Talent = 3,
  Bless = 4,
  Royale = 5,
  Cheat = 6,
  Equip = 7,
  San = 8,
  RoomBuff = 9,
  Plot = 10,
  Chip = 11,
  AttrToResDevice = 12,
  SpecicalRoom = 13,
};
// The tables have a global twin with the same numbers.
enum class EPlayerTriggerGroup : int32_t {
  None = 0,
  Attack = 1,
  Skill = 2,
  Dash = 3,
  TeacherSkill = 4,
  Summon = 5,
  Always = 11,
  Behit = 12,
};
enum class MonsterEnvTriggerSource : int32_t { None = 0, Trigger = 1, Buff = 2 };

// Targets
enum class ActorTargetFactionFilter : int32_t {
  allyAndSelf = 0,
  ally = 1,
  enemy = 2,
  all = 3,
  allExceptSelf = 4,
  self = 5,
  mainPlayer = 6,
};
enum class ActorTargetSort : int32_t { Default = 0, Nearest = 1, Random = 2, Farest = 3 };
enum class ActorTargetAreaCheck : int32_t { Origin = 0, CollisionCenter = 1, HitboxCenter = 2, HitboxFull = 3 };
enum class BattleTargetScanShape : int32_t { Rect = 0, Ellipse = 1 };

enum class SceneDestructableActorKillType : int32_t { Stand2Dead = 0, HideAll = 1, Invincible = 2 };

}  // namespace zarn
