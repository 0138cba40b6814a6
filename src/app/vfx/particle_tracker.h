#pragma once

#include "app/vfx/vfx_effect_base.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/scene/vectors.h"

namespace zarn {
class ParticleSystem;
}

namespace zarn::Moxa::VFX {

// Pulls the particles of its system towards a target, the more the older they are.
class ParticleTracker : public VFXEffectBase {
 public:
  Ptr<Transform> m_targetTransform;      // unless a collector with its tag is found
  Ptr<ParticleSystem> m_particleSystem;  // the object's own, when there is no other
  AnimationCurve m_curve;
  std::string m_tag;
  float m_delay = 0;
  Vector2 m_offset;

  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override { m_isWaiting = m_enabled = false; }

  HIDDEN void Update() override;

 private:
  void Pull();

  bool m_enabled = false;
  bool m_isWaiting = false;
  float m_eplased = 0;  // of the delay
};

}  // namespace zarn::Moxa::VFX
