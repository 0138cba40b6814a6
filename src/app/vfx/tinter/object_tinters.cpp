/*
 * Binds an interpolator set to the target it finds and starts it, and makes the interpolators that
 * the camera and reflection elements return.
 */
#include "app/vfx/tinter/object_tinters.h"

#include "app/render/animation/object_interpolators.h"
#include "app/render/animation/reflection_interpolators.h"
#include "app/render/pipeline/render_manager.h"

namespace zarn::Moxa::VFX {

void ObjectTinter::Restart(Ptr<IEffectContext>) {
  // Looked up anew on each Restart, so a changed BattleCamera or m_target counts from the next
  // one.
  const Ptr<NamedObject> target = FindTarget();
  if (!target) return;
  interpolatorSet.Init(target, Interpolators());
  interpolatorSet.SetTimeScale(m_timeScale);
  interpolatorSet.Restart();
}

Ptr<NamedObject> CameraTinter::FindTarget() { return RenderManager::BattleCamera; }
Ref<VFXInterpolator::InterpolatorBase> CameraTinter::CustomAddFunction() {
  return MakeRef<VFXInterpolator::CameraFovInterpolator>();
}
Ref<VFXInterpolator::InterpolatorBase> ReflectionTinter::CustomAddFunction() {
  return MakeRef<VFXInterpolator::ReflectionFloatInterpolator>();
}

}  // namespace zarn::Moxa::VFX
