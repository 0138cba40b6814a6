#pragma once

#include "app/render/animation/interpolator_set.h"
#include "engine/gfx/renderer.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::VFX {

// An afterimage: a copy of a mesh, which fades and moves by itself.
class TrailContext : public Object {
 public:
  using Interpolators = List<Ref<VFXInterpolator::InterpolatorBase>>;
  using Callback = Delegate<void(Ref<TrailContext>)>;

  Ptr<MeshRenderer> renderer;
  Ptr<MeshFilter> filter;
  VFXInterpolator::DualInterpolator DualSet;

  void Play(const Interpolators& material, const Interpolators& transform,
            const Callback& callback);  // when both have ended
  void Stop() { DualSet.Stop(); }
  void SetTimeScale(float timeScale) { DualSet.SetTimeScale(timeScale); }

 private:
  void Complete() { _callback(Ref<TrailContext>(this)); }

  Callback _callback;
  const Delegate<void()> _onComplete{this, &TrailContext::Complete};
};

// All afterimages of a scene.
class ActorTrailPool : public ShortTermSingleton<ActorTrailPool> {
 public:
  Ref<Material> m_material;   // each has a copy of it
  Ptr<GameObject> m_template;  // with a MeshRenderer and a MeshFilter

  // As the renderer looks right now, just behind it. Without a parent it stays where it is. Null when nothing is shown.
  HIDDEN Ref<TrailContext> Acquire(Ptr<MeshRenderer> tracked, Ptr<MeshFilter> trackedFilter, Ptr<Transform> parent);
  HIDDEN static void Recycle(const Ref<TrailContext>& context);
  HIDDEN void RecycleImpl(const Ref<TrailContext>& context);
  PROPERTY int32_t ActiveCount() const { return m_activeList.Count(); }

 private:
  Ref<TrailContext> TakeIdle();
  Ref<TrailContext> Make(const MeshRenderer& tracked);

  List<Ref<TrailContext>> m_activeList;
  List<Ref<TrailContext>> m_inactiveList;  // the last one is taken first
};

}  // namespace zarn::Moxa::VFX
