#pragma once

#include "app/vfx/vfx_effect_base.h"
#include "engine/gfx/renderer.h"

namespace zarn {
class ParticleSystem;
}

namespace zarn::Moxa::VFX {

// Particles come from the outline of the effect's target, as it looks right now.
class SyncSpriteToParticle : public VFXEffectLite {
 public:
  Ptr<ParticleSystem> m_particleSystem;
  bool m_followPosition = true;

  void Restart(Ptr<IEffectContext> context) override;
  void DoUpdate(bool late, float deltaTime) override;
  void Sync();

  HIDDEN void OnDisable() override;

 private:
  Ptr<Renderer> m_renderer;
  Ptr<MeshFilter> m_meshFilter;
};

}  // namespace zarn::Moxa::VFX
