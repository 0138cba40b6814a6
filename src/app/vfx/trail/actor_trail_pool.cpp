/*
 * Hands out copies of a mesh as it looks at the moment and takes them back for reuse. Acquire
 * prefers an idle context and makes a new one only when there is none, then overwrites its
 * material, mesh, sorting and place. Contexts move between the active and the inactive list, and
 * one whose renderer has been destroyed is dropped.
 */
#include "app/vfx/trail/actor_trail_pool.h"

#include "framework/debug/log_tool.h"

namespace zarn::Moxa::VFX {

void TrailContext::Play(const Interpolators& material, const Interpolators& transform, const Callback& callback) {
  DualSet.Stop();
  _callback = callback;
  // The shared material is the context's own copy from Make, so animating it doesn't touch other
  // afterimages.
  DualSet.Play(renderer->sharedMaterial().Get(), material, &renderer->transform(), transform, _onComplete);
}

Ref<TrailContext> ActorTrailPool::TakeIdle() {
  while (!m_inactiveList.empty()) {
    const Ref<TrailContext> context = m_inactiveList.back();
    m_inactiveList.pop_back();
    if (!context->renderer || !context->filter) continue;  // destroyed with what it moved with
    context->renderer->gameObject().SetActive(true);
    return context;
  }
  return nullptr;
}

Ref<TrailContext> ActorTrailPool::Make(const MeshRenderer& tracked) {
  if (!m_template || !m_material) return nullptr;
  const Ptr<GameObject> made = Instantiate(m_template, &transform());
  made->SetActive(true);
  made->layer = tracked.gameObject().layer;
  const auto context = MakeRef<TrailContext>();
  context->renderer = made->GetComponent<MeshRenderer>();
  context->filter = made->GetComponent<MeshFilter>();
  if (!context->renderer || !context->filter) {
    Destroy(made);
    return nullptr;
  }
  context->renderer->SetSharedMaterial(MakeRef<Material>(*m_material));
  return context;
}

Ref<TrailContext> ActorTrailPool::Acquire(Ptr<MeshRenderer> tracked, Ptr<MeshFilter> trackedFilter, Ptr<Transform> parent) {
  tracked->Notify(&Component::OnWillRender);  // figures choose their textures by the frame that they show
  const Ref<Material> look = tracked->sharedMaterial();
  // Checked before TakeIdle, so that no idle context is taken out of its list for nothing.
  if (!look || !trackedFilter->sharedMesh) return nullptr;
  Ref<TrailContext> context = TakeIdle();
  if (!context) context = Make(*tracked);
  if (!context) return nullptr;

  MeshRenderer& copy = *context->renderer;
  Material& material = *copy.sharedMaterial();
  material.CopyPropertiesFrom(*look);
  material.TakeValues(tracked->Properties());  // so that the afterimage can change them
  context->filter->sharedMesh = trackedFilter->sharedMesh;
  copy.sortingLayerID = tracked->sortingLayerID;
  copy.sortingOrder = tracked->sortingOrder - 1;
  const Transform& place = tracked->transform();
  copy.transform().SetParent(parent ? parent : Ptr<Transform>(&transform()));
  copy.transform().SetPosition(place.position());
  copy.transform().SetRotation(place.rotation());
  // A tracked scale of 2 under a parent of 3 gives a lossy scale of 6. A bound copy inherits that
  // and needs 1; a free one gets the 6 itself.
  copy.transform().SetLocalScale(parent == Ptr<const Transform>(&place) ? Vector3(1, 1, 1) : place.lossyScale());
  m_activeList.push_back(context);
  return context;
}

void ActorTrailPool::Recycle(const Ref<TrailContext>& context) {
  // When there is no pool, the object is just hidden.
  if (const auto pool = WeakInstance()) pool->RecycleImpl(context);
  if (context->renderer) context->renderer->gameObject().SetActive(false);
}

void ActorTrailPool::RecycleImpl(const Ref<TrailContext>& context) {
  // Only an active context gets past this, so recycling it twice can't list it as idle twice.
  if (!m_activeList.Remove(context)) {
    Debug::LogTool::LogError("ActorTrail", "Remove TrailContext failed.");
    return;
  }
  if (context->renderer) m_inactiveList.push_back(context);
}

}  // namespace zarn::Moxa::VFX
