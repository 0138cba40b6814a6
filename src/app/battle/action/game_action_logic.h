/*
 * Holds an action as values that apply to the whole of it and lists of items held by Ref.
 * MakeMissingParts has to come before RebuildCacheConfigAtLoading, because the latter writes
 * through the entries of HitDataList and MuteSkills, and a hit made afterwards would get no id of
 * its own. The captions only read: they add up list sizes and look into StartSpeed.
 */
#pragma once

#include "app/battle/action/items/effect_items.h"
#include "app/battle/action/items/grab_items.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/action/items/spawn_items.h"
#include "app/battle/action/items/state_items.h"
#include "app/battle/action/items/switch_items.h"

namespace zarn {

// What an actor does at a time, and all that happens during it. Actors share these records, and only what is
// prepared at loading is ever written to them.
class GameActionLogic : public Object {
 public:
  bool Enable = true;
  std::string RoleName, Name, Animate;
  Fp AnimateDuration;
  // The type is written in full because the member of the same name hides it inside the class.
  zarn::ActionType ActionType = zarn::ActionType::None;
  ActionLogicDurationAutoType AutoDuration = ActionLogicDurationAutoType::AutoFromAnimation;
  Fp TotalDuration = -1;
  bool EnableAnimationTimeMap = false;
  AnimationCurve AnimationTimeMap;  // the animation's time by the action's
  Fp AnimationRotate;  // degrees
  FlyinType Flyin = FlyinType::None;

  // Where it leads
  std::string NextAction, DropAction, DropEndAction, DropEndHighAction, OnGroundAction, BeginFallAction, DeadAction;

  // Movement
  List<Ref<ActionTimeScaleRange>> TimeScales;
  // Made at once, since GroupTitleMove reads through it without a check; if data leaves it empty,
  // MakeMissingParts puts a default there.
  Ref<ActionStartSpeed> StartSpeed = MakeRef<ActionStartSpeed>();
  List<Ref<SpeedChangeData>> SpeedChanges;
  List<Ref<AddMotionDataWithTime>> AddMotions;
  List<Ref<StopMotionByTag>> StopMotions;
  bool AutoEndActionWhenMotionEnds = false;
  List<Ref<ActionOverridePhysics>> OverridePhysics;
  Fp2 InputDirSpeed;  // of the actor's move speed
  bool InputDirControlsActorDir = true;
  List<Ref<FreeMoveData>> FreeMoves;
  List<Ref<ActionPlatformMoveLimitConf>> PlatMoveLimit;
  ActionActorChangeFaceToMoveDirMode SyncMovementToDirType = ActionActorChangeFaceToMoveDirMode::None;

  // Changes to others
  Fp ProtectTime;
  List<Ref<ActionSwitchData>> ActionSwitchs;
  // Plain strings, so unlike the lists around it this one has no parts for MakeMissingParts to
  // fill in.
  List<std::string> Interrupt;
  List<Ref<ActionCountDownData>> CDList;
  List<Ref<ActionTurn>> TurnList;
  List<Ref<CollisionSwitchWithTime>> CollisionSwitchList;
  List<Ref<ActionRaycastWithTime>> RaycastList;

  // What is seen and felt
  List<Ref<EffectObjectData>> AddEffects;
  List<Ref<RemoveCustomDurationEffectData>> RemoveEffect;
  ActionLogicRotationType MotionControlEffectRot = ActionLogicRotationType::Dont;
  List<Ref<CameraShakeData>> CameraShake;
  List<Ref<ActorShakeBodyWithTime>> ShakeBody;
  List<Ref<ActorJoystickVibrateWithTime>> JoystickVibrate;
  List<Ref<ActorMobileVibrateWithTime>> MobileVibrate;
  bool AlphaGradientEnable = false;
  AlphaGradientKeys AlphaGradient;

  // Hits
  List<Ref<ActionHitData>> HitDataList;
  ActionLogicRotationType HitBoxRot = ActionLogicRotationType::Dont;
  int32_t ActionMaxHitCount = 9999;
  // The same kind of item as in AddEffects, but the captions count these among the hits.
  List<Ref<EffectObjectData>> HitEffects;
  List<Ref<ActionBehitBox>> BehitBoxs;
  ActionLogicHitEffectPosType HitEffPosType = ActionLogicHitEffectPosType::ByAttacker;
  ActionLogicHitEffectDirType HitEffDirType = ActionLogicHitEffectDirType::BindToTarget;
  List<Ref<SonavoxAudio>> HitAudios, Audios;

  // Everything else
  List<Ref<ActionGrabStart>> GrabStart;
  List<Ref<ActionGrabTimeRange>> GrabTimeRange;
  List<Ref<ActionGrabControlFrame>> GrabControlFrames;
  List<Ref<ActionGrabDamage>> GrabDamages;
  List<Ref<AddRoleData>> AddRoles;
  List<Ref<ActionScriptCallWithTickRange>> ScriptCalls;
  List<Ref<ActionForceField>> ForceFields;
  List<Ref<ActionInvinciple>> Invincibility;
  List<Ref<ActionArmor>> Armors;
  List<Ref<ActionAddBuff>> AddBuff;
  List<Ref<ActionRemoveBuff>> RemoveBuff;
  List<Ref<ActionAuroraWithTickRange>> Aurora;
  List<Ref<ActionBehitNotifyData>> BehitNotify;
  List<Ref<ActionSetTarget>> SetTarget;
  List<Ref<ActionBlockMove>> OthersBlockMove;
  // RebuildCacheConfigAtLoading parses each entry's MuteList into its MuteTime; a string that
  // can't be parsed is logged, and the other entries are still prepared.
  List<Ref<ActionSkillMute>> MuteSkills;
  List<Ref<ActionChangeActorTag>> ChangeActorTag;
  List<Ref<ActionValueCurve>> ValueCurve;
  List<Ref<ActionCollideBox>> CollideBoxs;
  List<Ref<ActionChangeSelfCollideBox>> SelfCollideBox;
  List<Ref<ActionInstructionMatch>> InstructionMatchs;
  List<Ref<ActorDisableMoveInputDir>> DisableMoveInputs;
  ActionBulletInheritMotionDirType BulletNextActionInheritDirType = ActionBulletInheritMotionDirType::Dont;

  // One flag for each half of RebuildCacheConfigAtLoading. Both start false, so the first call
  // does all the work.
  UNSAVED bool m_hitDataIdGenerated = false, m_muteSkillDataGenerated = false;

  // Empty when no range holds the time, so test the result before use.
  Ptr<ActionTimeScaleRange> GetTimeScaleByTime(Fp time) const;
  // A forced run gives the hits new values of UniqueIdGen, so ids that were kept from before no
  // longer match.
  void RebuildCacheConfigAtLoading(bool force = false);
  std::string ToString() const;
  Ref<GameActionLogic> Clone() const;  // always refused

  // Captions for authors
  PROPERTY std::string GroupTitleMove() const;
  PROPERTY std::string GroupTitleInput() const;
  PROPERTY std::string GroupTitleFX() const;
  PROPERTY std::string GroupTitleHit() const;
  PROPERTY std::string GroupTitleAudio() const;
  PROPERTY std::string GroupTitleGrab() const;
  PROPERTY std::string GroupTitleImportantLogic() const;
  PROPERTY std::string GroupTitleTrivial() const;
};

}  // namespace zarn
