/*
 * Declares a breakable thing in two halves: the placement that sits in the scene with float
 * values, and the actor that fights with it. A fixed-point twin of the placement repeats the
 * numbers that decide a battle, and the actor prefers it online. Objects, flags and tags exist
 * only in the float half, so both phase lists have to agree in order.
 */
#pragma once

#include <string>

#include "app/battle/actor/actor_base.h"
#include "math/physics/transform_fixed.h"

namespace zarn {

// How a breakable thing looks from so many hit points down.
class SceneDestructableActorPhase : public Object {
 public:
  // The phase is entered at exactly this value as well as below it.
  float Hp = 0;
  Ptr<GameObject> PhaseObject;
  bool VfxFollowHitResult = false;

  SceneDestructableActorPhase() = default;
  SceneDestructableActorPhase(float hp, Ptr<GameObject> phaseObject) : Hp(hp), PhaseObject(phaseObject) {}
};

// What the scene holds of the thing; the actor takes it over in Init and switches its objects.
class SceneDestructableActorPlacement : public Component {
 public:
  float HP = 1;
  Vector2 ColliderSize{1, 1}, ColliderOffset;
  SceneDestructableActorKillType KillType = SceneDestructableActorKillType::Stand2Dead;
  // Each hit that counts then asks for one point, so 3 hit points take three of them.
  bool ForceOneDamage = false;
  // A lower limit set by the actor applies, so 0 still leaves a short pause.
  float EffectCD = 0;
  Ptr<Transform> SwitchChildrenRoot;
  std::string Tags;
  List<Ref<SceneDestructableActorPhase>> PhaseList;  // from the highest hit points to the lowest
  // Overwritten with the phase's own flag at each change of phase, so the value set here matters
  // for things without phases.
  bool VfxFollowHitResult = false;
  // Used by the Invincible kind: the first plays until an interaction, the second in answer to it.
  Ptr<GameObject> vfxConst, vfxOnHit;
  Ref<JoystickVibrationConfig> DieVibrate;

  HIDDEN void Awake() override;
};

// Both of them in fixed point, for online battles
class SceneDestructableActorPhaseFixed : public Object {
 public:
  // The object to show comes from the float phase with the same index.
  Fp Hp;
};

class SceneDestructableActorPlacementFixed : public BaseFixed {
 public:
  Fp HP = 1;
  Fp2 ColliderSize{1, 1}, ColliderOffset;
  Fp EffectCD;
  List<Ref<SceneDestructableActorPhaseFixed>> PhaseList;
};

// A crate, a barrel, a wall.
class SceneDestructableActor : public ActorBase {
 public:
  // Keys into ActionCountDown; they must differ, since both countdowns can run at the same time.
  static constexpr const char* m_effectPlayerName = "DestructableEffectPlayer";
  static constexpr const char* m_onPlayingName = "DestructableOnHitVFXPlaying";

  Ptr<SceneDestructableActorPlacement> SrcModel;
  Ptr<SceneDestructableActorPlacementFixed> SrcModelFixed;
  int32_t GroupID = 0;  // of the room
  // -1 until a first phase is entered; Init with phases sets it back.
  int32_t m_currentPhaseIndex = -1;
  List<Ptr<GameObject>> m_vfxsConst, m_vfxsOnHit;  // each plays an effect while it is active
  Fp m_durationVfxOnHit;
  bool m_vfxOnHitPlaying = false;

  void Init(Ptr<zarn::ActorSettings> settings, Ptr<SceneDestructableActorPlacement> placement);
  bool SearchAndChangePhase(Ptr<ActorHitResult> hitResult);
  bool ChangeVfxDir(Ptr<ActorHitResult> hitResult, const List<Ptr<GameObject>>& vfxs);
  void ActivateVfxs(const List<Ptr<GameObject>>& vfxs);
  void DeactivateVfxs(const List<Ptr<GameObject>>& vfxs);
  void setBehitBox();
  void setAudioAssist();

  std::string ToString() const override { return "SceneDestructableActor"; }
  void UpdateLogic(DeltaTimeAndScale dt) override;
  void UpdateVisual(DeltaTimeAndScale) override {}
  Fp DealDamage(ActorHpLoss hpLoss) override;
  void NotifyBeHit(Ptr<ActorHitResult> hitResult) override;
  void NotifyInteract(Ptr<ActorHitResult> hitResult) override;
  void OnHPZero(bool triggerDieLogic, bool triggerDieScript, Ptr<ActorBase> killer) override;
  void DebugDump(std::string&) override {}

 private:
  Ptr<SceneDestructableActorPlacementFixed> Twin() const;  // only online
  Fp PhaseHp(int32_t index) const;
  Fp Cooldown(Fp least) const;
  Fp2 SizeInScene() const;
  void StartPhases();
  void StartInvincible();
};

}  // namespace zarn
