/*
 * Gives the base class the text to animate, and makes font size interpolators on request.
 */
#include "app/vfx/motor/runetext_motor.h"

#include "app/render/animation/text_interpolators.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Moxa::VFX {

Ptr<NamedObject> RunetextMotor::FindTarget() { return m_target; }
Ref<VFXInterpolator::InterpolatorBase> RunetextMotor::CustomAddFunction() {
  return MakeRef<VFXInterpolator::RunetextFontSizeInterpolator>();
}

}  // namespace zarn::Moxa::VFX
