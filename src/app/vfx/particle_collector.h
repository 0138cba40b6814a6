#pragma once

#include "app/vfx/auto_registerable_vfx.h"
#include "engine/scene/vectors.h"

namespace zarn::Moxa::VFX {

// Where the particles of trackers with the same tag fly to.
class ParticleCollector : public AutoRegisterableVFX<ParticleCollector> {
 public:
  std::string m_tag;
  Vector2 m_offset;

  PROPERTY std::string Tag() const override { return m_tag; }
  void SetTag(const std::string& tag) override;
  static Ptr<ParticleCollector> GetCollectorTransform(const std::string& tag) { return Find(tag); }

  HIDDEN void Awake() override {}  // it counts while it is enabled
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override { Unregister(); }
};

}  // namespace zarn::Moxa::VFX
