#pragma once

#include "app/vfx/tinter/object_tinters.h"

namespace zarn::Moxa::VFX {

// Lets an effect fade what stands on a canvas: an object, an open window, or the whole interface.
class CanvasGroupTinter : public ObjectTinter {
 public:
  Ptr<GameObject> Target;
  std::string WindowName;  // when there is no target; empty: all windows
  InterpolatorList CanvasInterpolators;
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction();

 protected:
  Ptr<NamedObject> FindTarget() override;
  const InterpolatorList& Interpolators() const override { return CanvasInterpolators; }
};

}  // namespace zarn::Moxa::VFX
