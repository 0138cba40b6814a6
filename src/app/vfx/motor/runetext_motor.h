/*
 * Connects a text and its list of interpolators to the base class through two overrides; how they
 * run is up to ObjectTinter.
 */
#pragma once

#include "app/vfx/tinter/object_tinters.h"

namespace zarn {
class MeshText;
}

namespace zarn::Moxa::VFX {

// Animates a text.
class RunetextMotor : public ObjectTinter {
 public:
  Ptr<MeshText> m_target;
  InterpolatorList RunetextInterpolators;
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction();

 protected:
  Ptr<NamedObject> FindTarget() override;
  const InterpolatorList& Interpolators() const override { return RunetextInterpolators; }
};

}  // namespace zarn::Moxa::VFX
