/*
 * Fixes the numbers by which a line of a level script says what it does. The number is the key
 * under which InstructionKinds keeps a row, and BLLInstruction_Factory looks it up to find the
 * implementation for a line. Since data stores the numbers, a name may change, but a number in use
 * has to keep its meaning. The values leave gaps and two of them carry two names each, so a new
 * entry needs its number written out and checked against the others.
 */
#pragma once

#include <cstdint>

namespace zarn {

// What the lines of level scripts do. Data keeps the numbers.
enum class BLLInstructionFunc : int32_t {
  None = 0, HoldLogic = 1, ChangeSceneBounds = 2, LevelResult = 3, ClearSceneBounds = 4,
  CameraTeleportToTarget = 5, JumpTo = 6, ChangeActorZ = 15, SpawnMonstersFromPool = 16,
  SpawnFixRegionPlayers = 17, SpawnFromMonsterStageConfig = 18, SceneSlowMotion = 19, SceneShowHideElement = 20,
  MapElementPlayAnimation = 21, MapElementPauseAnimation = 22, BindTarget = 23, ActorElementSwitch = 24,
  SetMapElementLogicalActive = 25, SpawnEffect = 27, RemoveEffect = 28, WaitPlayerInRegion = 31, SpawnBullet = 32,
  SetBossAndShowUI = 33, JoystickVibrate = 34, ClearBulletByCaster = 35, ScriptRepeat = 39, ScriptRun = 40,
  Comment = 41, Wait = 42, Log = 43, TriggerOpen = 44, TriggerClose = 45, TriggerChangeStatus = 46,
  TriggerSetRepeat = 47, ToggleInput = 48, DisableSelf = 49, InstructionListStop = 50,
  TriggerBatchChangeStatus = 51, PlayAudio = 60, PlayFuncCue = 61, StopBgm = 62, PlayCinema = 64,
  ControlMovie = 65, ChangeAudioSelector = 66, ChangeVolume = 67, CameraShake = 71, CameraCodeControl = 72,
  Teleport = 73, CameraReset = 74, HideBossUI = 75, VfxEffectPlayerStart = 76, VfxEffectPlayerStop = 77,
  PlayerAct = 101, Move = 102, MoveToTarget = 103, SetFace = 105, AddBuff = 106, RemoveBuff = 107,
  SetFaction = 108, PlayerAIMove = 109, PlayerSetPos = 110, KillSummoned = 111, KillPlayers = 112,
  PlayerStartAI = 113, PlayerStopAI = 114, AddMotionById = 115, SetStopFightTimeIncrease = 116,
  MessageAudioTip = 117, PlayerSpawnEffect = 118, PlayerRemoveEffect = 119, StartGuide = 201, UIFastTip = 202,
  BroadEvent = 203, StartSpecialCountDown = 204, UIWindowOperation = 205,
  // Shares 205 with UIWindowOperation, so both names reach one row: adding a row under each would
  // keep only the later one, and a switch can't have a case for both.
  SetUIWindowDisplayStatus = 205, AvatarCheckPoint = 206,
  MorveBubbleDlg = 207, MorveChangeItemNum = 208, MorveChangeScene = 209, SetHiddenUI = 210, MorveChangeSkin = 211,
  CheckBattleRunning = 301, CheckTriggerExecuteEnd = 302, CheckNPCGroupClear = 304, CheckEnterTriggerRegion = 305,
  CheckEnterBoundsRegion = 306, CheckPlayerValue = 307, CheckNPCGroupRemainNumber = 308,
  CheckStageTotalKillNumber = 309, CheckPlayersNumber = 310, CheckPlayerAction = 311,
  CheckTriggerRegionTimes = 312, CheckNPCTagHPRLoss = 313, CheckNPCGroupRangeAliveNumber = 314,
  CheckBattleWin = 315, CheckPlayerTotalHPR = 316, CheckPlayerBuff = 317, CheckMapElementAnimationName = 318,
  MobileVibrate = 319, CheckPlayerTrigger = 320, MorveCheckItemNum = 321, CheckCriteria = 322, If = 401,
  Then = 402, Else = 403, While = 404, Do = 405, End = 406, WaitForNPCGroupClearCheck = 501,
  WaitForNPCGroupRangeAliveNumber = 502, PlayAsideByName = 601, PlayAsideByNameRandom = 602,
  // WaitAsideStop repeats the 603 of PlayAsideByLevel. A line with 603 gets the same row,
  // whichever name was meant.
  PlayAsideByLevel = 603, WaitAsideStop = 603, TransmitToTargetPoint = 604, MonsterTransmitToTargetPoint = 605,
  AwaitInteractDown = 606, RecoverAside = 607, CheckActorDeadCount = 608,
};

}  // namespace zarn
