/*
 * Names the battle's classes without defining them, so that headers can point to each other's
 * types without including each other. The enumerations come with their values, except
 * BuffLogicType, which buff.h only declares. Code that reaches into a class, as battle_damage.cpp
 * does, needs that class's own header besides. A class that moves to another namespace has to move
 * here too, or its name here would stand for a second class without a definition.
 */
#pragma once

#include "app/battle/enums/action.h"
#include "app/battle/enums/actor.h"
#include "app/battle/enums/attributes.h"
#include "app/battle/enums/buff.h"
#include "app/battle/enums/core.h"
#include "app/battle/enums/player.h"

namespace zarn::Moxa::VFX {
// Only VFXEffectHub gets a using declaration below; VFXManager has to be written with its
// namespace, as Moxa::VFX::VFXManager from inside zarn.
class VFXEffectHub;
class VFXManager;
}

// Every class of the battle, and every enumeration.
namespace zarn {

using Moxa::VFX::VFXEffectHub;

// Actors
class ActorBase;
class ActorActionCollider;
class ActorActionColliderMgr;
class ActorAttackBoxManager;
class ActorAttrBaseSet;
class ActorAttrMgr;
class ActorBehitBoxMgr;
class ActorBehitHistory;
class ActorBlackList;
class ActorCountDown;
class ActorCreateAttr;
class ActorDelayActions;
class ActorDir;
class ActorLog;
class ActorMotion;
class ActorMotionMgr;
class ActorPosition;
class ActorResourceManager;
class ActorScriptMgr;
class ActorSettings;
class ActorShaker;
class ActorTagMgr;
class ActorTiming;
class AttrSet;
class FinalActorAttr;
// The target's side of a hit. BattleDamage::ActorHitActor puts it in the hit's record next to the
// attacker's HitBox.
class BehitBox;
class BoxesManager2D;
class BulletMgr;
// Strikes on behalf of another actor: BattleDamage looks for the player behind it through
// RootCaster and may find none.
class BulletObj;
class DieEffectAsset;
class DieEffectConfig;
class DieEffectConfigMgr;
class GameCastingDebugManager;
// Its EffectiveHitCount is raised by BattleDamage for each hit that gets past the early refusals.
// A hit may also come without a box.
class HitBox;
class MotionDataPresetAsset;
class MotionDataPresetConfig;
class ResourceRetainer;
class ActorIdAttackActionNamesAsset;
class ActorDamageModifyAsset;

// What goes along with an actor
class ActorBattleModuleBase;
class ActorBattleModuleManager;
class ActorBattleModule_BulletKeepSnapToModel;
class ActorBattleModule_CircleFollow;
class ActorBattleModule_DynamicChainToCaster;
class ActorBattleModule_HoverAtHeight;
class ActorBattleModule_Laser;
class ActorBattleModule_ParabAim;
class ActorBattleModule_ReflectAim;
class ActorBattleModule_RopeHingeAndDynamicMove;
class ActorBattleModule_SineWaveCircleFollow;

// How an actor looks
class ActorEffectContext;
class ActorEffectMgr;
class ActorMaterialOverride;
class ActorModel;
class ActorVisualBase;
class ActorVisualSkelda;
class AvatarSkinColors;
class MaterialColors;
class PaletteFrameVisual;
class SkeletonGraphicLoader;

// Actions: state, groups and their items
class ActionMgr;
class ActionMgrAttr;
class ActionLogicRunner;
class ActionLogicGroup;
class ActionFloatValueHolder;
class ActionFpValueHolder;
class ActionPointCalculationSetting;
class ActionTypeSpecificProc_Base;
class FreeMoveData;
class GameActionLogic;
class ActionItemAtConfig;
class ActionLogicTimeConfig;
class ActionLogicTimeCheckRangeConfig;
class ActionTimedTriggerer;
class ActionTimedTriggererFloat;
class ActionTimeRangeTrigerer;
class TimeRepeatOrRange;
class ActionAddBuff;
class ActionArmor;
// The one name here declared with struct. Compilers accept a mismatch with the definition, but
// some warn, and Microsoft's name mangling tells class and struct apart, so the two should agree.
struct ActionAurora;
class ActionAuroraWithTickRange;
class ActionBehitBox;
class ActionBehitNotifyData;
class ActionBlockMove;
class ActionChangeActorTag;
class ActionChangeSelfCollideBox;
class ActionCollideBox;
class ActionCountDownData;
class ActionForceField;
class ActionGrabControlFrame;
class ActionGrabDamage;
class ActionGrabEnd;
class ActionGrabStart;
class ActionGrabTimeRange;
// Says what one hit does: data for the victim, script calls for the attacker, and rules for which
// events are raised. A player's replacements can swap it for other hit data by its Id.
class ActionHitData;
class ActionInstructionMatch;
class ActionInvinciple;
class ActionOverridePhysics;
class ActionPlatformMoveLimitConf;
class ActionRaycastConf;
class ActionRaycastWithTime;
class ActionRemoveBuff;
class ActionScriptCallWithTickRange;
class ActionSetTarget;
class ActionSkillMute;
class ActionStartSpeed;
class ActionSwitchData;
class ActionSwitchTo;
class ActionTimeScaleRange;
class ActionTurn;
class ActionValueCurve;
class AddMotionData;
class AddMotionDataWithId;
class AddMotionDataWithTime;
class AddRoleData;
class AddRoleExtParam;
// An entry of the victim's BuffList. Despite the name, its conditions are asked of the attacker.
class BuffAddConfigForVictim;
class CameraShakeData;
class ChangePosData;
class EffectObjectData;
class LogicBoxProto;
class VictimData;
class VictimDistanceAdapt;

// Conditions and expressions
class ActionLogicCondition;
// A null group counts as met in BattleDamage::IsMet, so data without conditions needs no empty
// group.
class ActionLogicConditionGroup;
class Expression;
class ExpValue;
class LibNodeFuncDesc;

// Players
class IInput;
class InputCmdState;
class MonsterInput;
class PlayerInput;
class PlayerInputSpecialKeyReplace;
class ReplicaInput;
// Covers monsters and summoned actors as well as heroes, as PlayerObjType shows, so AsPlayer()
// giving a result doesn't mean a hero.
class PlayerObj;
class PlayerObjForGUI;
class PlayerAIBase;
class PlayerAI_Treelet;
class PlayerCombo;
class PlayerComboKill;
class PlayerGrab;
class PlayerInstructionMatch;
class PlayerMpRevert;
class PlayerReplaceMgr;
class PlayerSkill;
class PlayerSkillChain;
class PlayerSkillChainCurSkill;
class PlayerSkillMgr;
class PlayerUIInfoBoard;
class ActionVirtualPointList;
class NpcControl;

// Triggers and targets
class PlayerBattleTriggerDetailCacheItem;
class PlayerTriggerBuff;
class PlayerTriggerConf;
class PlayerTriggerMgr;
class PlayerTriggerNode;
class MonsterEnvTrigger;
class MonsterEnvTriggerMgr;
class ActorTargetMgr;
class TargetScanParam;
class TargetScanParamRarelyUsed;
// As the target of a hit it raises action events but no buff events, whatever the hit data asks
// for.
class SceneDestructableActor;
class SceneDestructableActorPhase;
class SceneDestructableActorPlacement;

// Buffs
class Buff;
class BuffAddEffectConf;
class BuffConfig;
class BuffConfigAsset;
class BuffConfigMgr;
class BuffLogic;
class BuffLogicConf;
class BuffMgr;
class BuffTagAsset;
class GameTagNameGroup;
class IBuffLogicPool;
class PlayerBuffAttr;
class ForceField;
class ForceFieldFrame;
class ForceFieldMgr;
class HitDataSimulateAsset;
// Finds hit data by id. When it finds none for a replaced id, BattleDamage goes on with the
// original data.
class HitDataSimulateConfigMgr;

// The battle
class BattleBase;
class BattleContextBase;
class BattleBounds;
class BattleCounter;
class BattleFxContainer;
class BattleJsObject;
class BattleLevelMoveChecker;
class BattleManualUpdateTimeMgr;
class BattleNPCSpawnProcessMgr;
class BattlePlayerStatistics;
class BattlePreloadBatch;
class BattleProcessBase;
class BattleScene;
class BattleSpawnOccupyMgr;
class BattleStatistic;
class BattleStatisticsRec;
class BattleSyncTriggerPlacement;
class BattleTimeControl;
class BattleUIComboPanel;
class BattleUIRoot;
class ActorHitFreezeResult;
// The record of one hit, which BattleDamage recycles when the hit ends. A pointer kept longer may
// no longer describe that hit.
class ActorHitResult;
class ActorHitResultDamageDetail;
class IBattleNPCSpawnProcess;
class IUpdateByBattleTime;
class MonsterAttrConfCache;
class MonsterStartParams;
class PlayerObjMgr;
class PointAndMonsterConfig;
class RandomNpcSpawnGeneratingData;
class SceneAirWall;
class SceneDestructActorMgr;
class SimpleAnimationCurveFp;

// Its camera
class CameraBlendPoint;
class CameraBounds;
class CameraBoundsBase;
class CameraDirector;
class CameraFocusPoint;
class CameraFollowTarget;
class CameraManualControl;
class CameraParamMgr;
class CameraRegionParam;
class CameraRelativeEffect;
class CameraZLevelConf;
class ICameraPlace;
class MapCameraValueOverride;

// Scripts of actors
class ActorJs_base;
class ActorJsPoolForOneType;

// Neighbours
class BLLContainer;
class BattleUIPlayerStatus;
class Follow;
class DropBoxInfo;
class InteractableObj;
class InteractableObjMgr;
class JoystickVibrationConfig;
class MapMgr;
class MapMovableRangeData;
class SceneCarryPlatform;
class SpawnRegion;
class SpawnRegionMonsterItem;
class StageMapModel;
class VisualObject;
class WorldMgr;

// Sounds
class AudioEventLimiter;
namespace Moxa::Sonavox {
// Opened inside zarn, so this is zarn::Moxa::Sonavox, under the same Moxa as at the top.
// SonavoxAudioManager has no using declaration and needs its namespace.
class SonavoxAudioAssist;
class SonavoxAudioManager;
}
using Moxa::Sonavox::SonavoxAudioAssist;

// Rows of the tables
class BulletConfigFixedPointWrap;
class HeroConfigFixedPointWrap;
class MonsterAttrConfigFixedPointWrap;
class MonsterConfigFixedPointWrap;
// Used by BattleDamage just for a player's direct attack; a bullet brings its own start state.
class SkillActivateFixedPointWrap;
// May be null in a hit, which then gets no damage modifiers from it.
class SkillDamageFixedPointWrap;

}  // namespace zarn
