/*
 * Holds what the kinds of actors have in common: the state of one life, the components, and the
 * methods that drive them. InitPubComponents puts the fields of ActorLifeState back to the values
 * written here, while those of ActorBase itself carry over unless a method resets them. Where a
 * new field is declared therefore decides whether it survives the pool. A frame enters through
 * UpdateAll; virtual methods let a kind replace a step, and several do nothing here. Picture and
 * sound hang on ActorModel, which may be null.
 */
#pragma once

#include <string>

#include "app/battle/actor/actor_settings.h"
#include "app/battle/values.h"
#include "engine/core/delegate.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"
#include "fixed/delta_time_and_scale.h"
#include "math/physics/raycast_hit2d_warp.h"
#include "math/support/param_set.h"

namespace zarn {

// What starts anew with each life of an actor. Actors are pooled; their components stay and are cleared.
struct ActorLifeState {
  Fp Time;  // lived, on the actor's own clock
  int32_t TickCount = 0;
  int32_t PhysicalDelay = 1;  // physics runs in one of so many frames
  std::string PlayerID;

  // In an arena: hiding, picking up, and lying near death
  bool WaitActor = false;
  // Zero means outside grass. Arena monsters find an actor in grass only if they have the same
  // number.
  int32_t GrassID = 0;
  bool IsVisibleGrass = true, IsVisibleHide = true;
  float LogicAlpha = 1, GrassAlpha = 1;
  bool NetActor = false, PVPActor = false, PVPExit = false;
  int32_t PVPTreasureBox = 0;
  bool PreMove = false, PreDir = false, PreRunAnim = false;  // foreseen, not yet confirmed
  bool IsPickState = false;
  int32_t PickType = 0;
  bool IsPickSend = false;
  int32_t UseItemID = 0;
  Ptr<PlayerObj> pickObj;
  Fp pickCurTime, pickTotalTime;
  Fp bePickTime;
  int32_t bePickId = 0, bePickCount = 0, bePickParentUid = 0, bePickContentId = 0;
  // The share of the revive time that this actor saves when it helps another: 0 leaves it whole,
  // 0.25 turns 4 seconds into 3.
  float ReviveInteractRate = 0;
  // 0.15, put together from two fixed-point constants.
  Fp ReviveHpPer = Fp::Point1 + Fp::Point05;
  // Above zero it slows the loss near death and lets the local player be offered its own revival.
  int32_t SelfReviveCount = 0;
  float OpenInteractRate = 0;
  bool nearDeath = false;
  // Counts up to the next loss and returns to 0 with it, so it does not tell how long the actor
  // has been down.
  Fp nearDeathTime;
  Ptr<InteractableObj> interactDeadObj;
  // Once set, SetNearDeath no longer changes anything, in either direction.
  bool realDead = false;
  int32_t netIndex = 0, netState = 0;

  // Change the first two through their setters, which also choose an action, stop effects or
  // switch the visual object.
  bool m_LogicActiveState = true, m_RenderActiveState = true, m_RenderActiveStateLocked = false;
  bool m_AudioActiveState = true;
};

// Everything that acts in a battle. It fights just as well without a model, that is without being seen.
class ActorBase : public Object, public ActorLifeState {
 public:
  static constexpr int32_t InvalidPlayback = -1;  // instead of a sound that plays

  std::string m_actionGroupID;
  Delegate<void(Ptr<ActorHitResult>)> OnInteract;
  Own<zarn::ActorSettings> ActorSettings;
  Ptr<VisualObject> SmoothObject;
  Ptr<zarn::ActorModel> ActorModel;
  // Lies outside ActorLifeState, so InitPubComponents does not put it back to Active. While it
  // says WaitDestroy, both DeactivateOnDeadEnd methods return at once.
  ActorActivity ActiveState = ActorActivity::Active;

  // Components. All but the first two are absent before the first life.
  Own<zarn::ActorDir> ActorDir;
  Own<ActorTagMgr> TagMgr;
  Own<ActorBehitBoxMgr> BehitBoxMgr;
  Own<ActorActionColliderMgr> ColliderBoxMgr;
  Own<zarn::ActorPosition> ActorPosition;
  Own<ActorMotionMgr> MotionMgr;
  Own<ActorAttrMgr> Attr;
  Own<ActorAttackBoxManager> AttackBoxMgr;
  Own<ActorScriptMgr> ScriptMgr;
  Own<ActorTiming> ActorTimingCtrl;
  Own<zarn::ActorDelayActions> ActorDelayActions;
  Own<ActorTargetMgr> TargetMgr;
  Own<zarn::ActorBlackList> ActorBlackList;
  Own<ActorCountDown> ActionCountDown;
  Own<zarn::ActorBehitHistory> ActorBehitHistory;
  Own<ActionFpValueHolder> FpValueHolder;
  Own<PlayerReplaceMgr> ReplaceMgr;
  Own<ActorBattleModuleManager> BattleModuleManager;
  Own<ActorLog> Logger;
  // Set by the kinds of actors; some have none.
  Own<IInput> Input;
  // UpdateLogic needs this one, so it must be set before the first frame outside a film.
  Own<zarn::ActionMgr> ActionMgr;
  // May be null in a frame, where updateTiming then uses default buff attributes, but
  // UpdateNearDeath needs it.
  Own<zarn::BuffMgr> BuffMgr;

  int32_t Faction = 0;  // an ActorFaction
  Ref<ParamSet> ExtParams;
  Fp2 SceneCollideSize, DefaultSceneCollideSize, DefaultBehitBoxSize;
  bool LimitAudioEvent = true;
  uint64_t PlayerIDForFS64 = 0;
  bool showPickProgress = false;
  List<Ref<DropBoxInfo>> DropAccumulated;
  int32_t UniqueId = 0;
  // The direct caster and the first in the chain. Clearing the caster leaves the root, and an
  // actor with a null root is its own root.
  Ptr<ActorBase> m_Caster, m_rootCaster;
  // Scales the model and the centre offset, not SceneCollideSize.
  Fp m_currentScale = Fp::One;
  Fp2 m_logicPosition;  // of the feet
  Fp m_RendererRotation;  // degrees
  // InitPubComponents does not touch it; ReleaseOnRecycle clears it, so that a reused actor does
  // not start at rest.
  bool CinemaControl = false;  // a film moves the actor, its logic rests

  ActorBase();
  ~ActorBase() override;

  // Null for actors of another kind.
  HIDDEN virtual Ptr<PlayerObj> AsPlayer() { return {}; }
  HIDDEN virtual Ptr<BulletObj> AsBullet() { return {}; }

  PROPERTY std::string ActionGroupID() const;
  void SetActionGroupID(const std::string& id) { m_actionGroupID = id; }
  PROPERTY std::string ActionScriptName() const;
  PROPERTY std::string ActorName() const;
  PROPERTY int32_t BaseID() const;
  PROPERTY Fp2 BornPosition() const;
  PROPERTY Ptr<ActorEffectMgr> EffectMgr() const;
  PROPERTY Ptr<ActorVisualBase> Renderer() const;
  PROPERTY Ptr<SonavoxAudioAssist> AudioAssist() const;
  PROPERTY Ptr<GameObject> gameObject() const;
  PROPERTY Ptr<ActorBase> Caster() const { return m_Caster; }
  void SetCaster(Ptr<ActorBase> caster);
  PROPERTY Ptr<ActorBase> RootCaster() const;
  // Sets the root alone. A later SetCaster with an actor replaces it, so call this one second.
  void SetRootCaster(Ptr<ActorBase> caster) { m_rootCaster = caster; }
  PROPERTY RectFp GlobalSceneColliderRect() const;
  PROPERTY Fp RendererRotation() const { return m_RendererRotation; }

  void ChangeSceneCollideSize(Fp2 size);
  void ChangeDefaultSceneCollideSize(Fp2 size);

  PROPERTY Fp DirFp() const;
  void SetDirFp(Fp dir);
  PROPERTY float Dir() const;
  void SetDir(float dir);
  void FixPreDir();
  void FixPreAnim();
  void refreshVisualTransformScale();
  void setVisualTransformScale(float dir);

  PROPERTY Fp2 PositionFp() const { return m_logicPosition; }
  void SetPositionFp(Fp2 position);
  PROPERTY Vector2 Position() const;
  void SetPosition(Vector2 position);
  void SetPostionVector3(Vector3 pos);
  void SetPositionTeleport(Vector2 pos);
  PROPERTY Fp Scale() const { return m_currentScale; }
  void SetScale(Fp scale);

  PROPERTY bool LogicActiveState() const { return m_LogicActiveState; }
  PROPERTY bool RenderActiveState() const { return m_RenderActiveState; }
  PROPERTY bool RenderActiveStateLocked() const { return m_RenderActiveStateLocked; }
  PROPERTY bool AudioActiveState() const { return m_AudioActiveState; }
  void SetRenderActiveLock(bool locked);
  void SetLogicAlpha(float val);
  void SetGrassAlpha(float val) { GrassAlpha = val; }

  int32_t PlayAudio(const std::string& audioCue);
  int32_t TsPlayAudio(int32_t cueId);

  // Call it at the start of a life, before the components are used. It also wipes the life state,
  // so PlayerID, GrassID and the like have to be set afterwards.
  void InitPubComponents();
  void initScript();
  void AutoSetCollisionLayerMaskByActorResistance();

  // UpdateLogic calls this once; a second call in the same frame would count another tick.
  void updateTiming(DeltaTimeAndScale dt);
  bool IsSkipPhysical() const;
  void SyncTransform();

  bool IsAirMove() const;
  void ChangeFaction(int32_t fac);
  void OnBuffUpdate(Ptr<Buff> bf);
  void OnBuffRemove(const std::string& idx);
  void BindGameObjectForServer(Ptr<GameObject> go);
  void DoDrawGizmos();

  void SetNearDeath(bool val);
  void UpdateNearDeath(Fp dt);
  float GetReviveInteractTime(Fp time) const;
  float GetOpenInteractTime(float time) const;

  bool EffectBaseReplace(std::string& effName);
  bool EffectSkinReplace(std::string& effName);

  virtual std::string ToString() const;
  virtual void UpdateAll(DeltaTimeAndScale dt);
  virtual void UpdateLogic(DeltaTimeAndScale dt);
  virtual void UpdateVisual(DeltaTimeAndScale delta);
  virtual void DeactivateOnDeadEnd();
  virtual void DeactivateOnDeadEndOnForce();
  virtual void ReleaseOnRecycle();
  virtual void ReleaseFinal();
  // Asked of the target, with the seeker as argument. The seeker must exist and have its Attr.
  virtual bool IsLockableTargetBy(Ptr<ActorBase> srcActor);
  virtual Fp DealDamage(ActorHpLoss hpLoss);
  virtual Fp DealDamageSimple(Ptr<ActorBase> Attacker, Fp HPDelta, EAttrElementType Element);
  virtual void ChangeSceneColliderSize(Fp2 size);
  // Hooks with an empty body do nothing unless a kind overrides them.
  virtual void NotifyBeHit(Ptr<ActorHitResult>) {}
  virtual void NotifyInteract(Ptr<ActorHitResult> hitResult);
  virtual void NotifyHitOther(Ptr<ActorHitResult>, int32_t) {}
  virtual void NotifyCasterDie(Ptr<ActorBase> caster);
  virtual void OnActionChangeEmpty(Ptr<GameActionLogic> actionLogic);
  virtual void OnActionChangeToDestroy();
  virtual void OnActionExit(Ptr<GameActionLogic> actionOld);
  virtual void OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur);
  virtual void OnNewActionStartUpdate(Ptr<GameActionLogic> actionLast, Ptr<GameActionLogic> actionCur);
  virtual void OnDirChanged(Fp oldDir, Fp newDir);
  virtual Fp GetArmorType();
  virtual bool IsAttackable();
  virtual int32_t GetInvincipalLevel();
  virtual void OnHPZero(bool, bool, Ptr<ActorBase>) {}
  // Default arguments of virtual methods come from the type the call is made through, so an
  // override should repeat the same ones.
  virtual Fp2 TransformPointToGlobal(Fp2 localPos, ActorGetDirectionType dirType = ActorGetDirectionType::Default);
  virtual Fp2 TransformPointToLocal(Fp2 globalPos);
  virtual Fp2 TransformDirToGlobal(Fp2 localDir, ActorGetDirectionType dirType = ActorGetDirectionType::Default);
  virtual Fp2 TransformDirToLocal(Fp2 localDir, ActorGetDirectionType dirType = ActorGetDirectionType::Default);
  virtual Fp2 GetGlobalPosByBindPosType(ActorBindPos bindPos);
  virtual void SetRendererRotation(Fp rot) NAMED("SetRendererRotation");
  virtual void BuffChangedPostRefresh() {}
  virtual void NotifyHitWallOrGround(RaycastHit2DWarp, Fp2) {}
  virtual bool OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage);
  virtual void OnBattleDamageHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {}
  virtual void SetLogicActive(bool active, bool stand);
  // True means that the state has changed, even if there is no model to show it. The same holds
  // for SetAudioActive.
  virtual bool SetRenderActive(bool active);
  virtual bool SetAudioActive(bool active);
  virtual void SetVisibleGrass(bool) {}
  virtual void SetVisibleHide(bool) {}
  virtual void OnMpChanged(Fp, int32_t) {}
  virtual void DebugDump(std::string&) {}
};

}  // namespace zarn
