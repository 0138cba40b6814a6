/*
 * Declares two modules that preview a path for an actor, one for a throw in an arc and one for a
 * shot that bounces. Both derive from ActorBattleModuleBase, so the actor's module manager can
 * drive them through its virtual calls, while Start and Stop are called directly. Their settings
 * are public fields with defaults, and each class keeps its own warning effect, its points and one
 * layer mask per collision filter.
 */
#pragma once

#include "app/battle/actor/modules/battle_module.h"
#include "app/vfx/playing_effect.h"
#include "engine/scene/vectors.h"

namespace zarn {

// Shows the arc of a throw before it is done.
class ActorBattleModule_ParabAim : public ActorBattleModuleBase {
 public:
  std::string WarningFXRes = "Common/parab_warning";
  int32_t SampleCount = 20;
  int32_t BulletId = 0;
  Fp DamageScale = 1;
  std::string StartAction = "born";
  Fp ParabFlyTime = 1;
  CollisionFilter CollisionFilterUp = CollisionFilter::Solid | CollisionFilter::Platform | CollisionFilter::AirWall;
  // Members are initialised in the order of declaration, so CollisionFilterUp must stand before
  // this line. The copy is made once: a later change of CollisionFilterUp doesn't reach it.
  CollisionFilter CollisionFilterDown = CollisionFilterUp;
  Ref<EffectObjectData> m_warningFXData;
  Ref<AddMotionData> m_AddMotionData;
  HIDDEN PlayingEffect m_VFXWarn;
  List<Vector3> m_SamplePos;
  Fp2 m_GlobalStart;
  int32_t m_layerMaskUp = 0, m_layerMaskDown = 0;

  ActorBattleModule_ParabAim();
  std::string ClassName() const override { return "ActorBattleModule_ParabAim"; }
  void Start(Fp2 start, Fp2 delta, Fp2 midOffset);
  void Stop();
  Ptr<BulletObj> CreateBulletAndAddMotion();
  void Release() override;

 private:
  void moveFXSubPoses();
};

// Shows the way of a shot that bounces.
class ActorBattleModule_ReflectAim : public ActorBattleModuleBase {
 public:
  std::string WarningFXRes = "Common/reflect_aim_warning";
  Ref<EffectObjectData> m_warningFXData;
  CollisionFilter CollisionFilterDown = CollisionFilter::Solid | CollisionFilter::Platform | CollisionFilter::AirWall;
  // Here the filter for down is declared first and copied, the reverse of the class above.
  CollisionFilter CollisionFilterUp = CollisionFilterDown;
  int32_t MaxSegment = 3;
  Fp MaxDistance = 999;
  int32_t VfxLayer = 1911069543;
  HIDDEN PlayingEffect m_VFXWarn;
  List<Fp2> m_hitList;
  List<Vector3> m_CurvePoses;
  int32_t m_layerMaskDown = 0, m_layerMaskUp = 0;

  ActorBattleModule_ReflectAim();
  std::string ClassName() const override { return "ActorBattleModule_ReflectAim"; }
  void Start(Fp2 start, Fp angle, bool checkExisting);
  void Stop();
  void Release() override;

 private:
  void aimFX(Fp2 start, Fp angle);
};

}  // namespace zarn
