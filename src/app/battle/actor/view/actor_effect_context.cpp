/*
 * Finds or adds the tinters and trails that effects use on an actor, looked up by tag. Parts
 * already on the renderer are collected once, on first need, and added ones join the same lists,
 * which OnDestroy empties as it ends each part.
 */
#include "app/battle/actor/view/actor_effect_context.h"

#include "app/vfx/tinter/material_tinter.h"
#include "app/vfx/trail/actor_trail.h"
#include "engine/gfx/renderer.h"

namespace zarn {

using Moxa::VFX::ActorTrail;
using Moxa::VFX::MaterialTinter;

void ActorEffectContext::FindParts() {
  // Outside an actor context nothing is collected, so there GetOrAddTrail knows only the trails
  // that it added itself.
  if (std::exchange(areFound, true) || !m_isActorContext) return;
  m_tinters = m_meshRenderer->GetComponents<MaterialTinter>();
  m_trails = m_meshRenderer->GetComponents<ActorTrail>();
}

template <class T> Ptr<T> ActorEffectContext::GetOrAddComponent(List<Ptr<T>>& known, const std::string& tag) {
  for (const Ptr<T>& part : known) {
    if (part && part->Tag() == tag) return part;
  }
  const Ptr<T> added = m_meshRenderer->gameObject().template AddComponent<T>();
  added->SetTag(tag);
  known.push_back(added);
  return added;
}

Ptr<MaterialTinter> ActorEffectContext::GetMaterialTinter(const std::string& tag) {
  if (!m_meshRenderer || !m_isActorContext) return {};
  FindParts();
  return GetOrAddComponent(m_tinters, tag);
}

Ptr<ActorTrail> ActorEffectContext::GetTrail(const std::string& tag) {
  if (!m_meshRenderer || !m_isActorContext) return {};
  // An empty tag means the default trail; without one, it is looked up like other tags.
  return tag.empty() && m_defaultTrail ? m_defaultTrail : GetOrAddTrail(tag);
}

Ptr<ActorTrail> ActorEffectContext::GetOrAddTrail(const std::string& tag) {
  if (!m_meshRenderer) return {};
  FindParts();
  return GetOrAddComponent(m_trails, tag);
}

void ActorEffectContext::OnDestroy() {
  for (const auto& tinter : std::exchange(m_tinters, {})) {
    if (tinter) tinter->CleanUp();
  }
  for (const auto& trail : std::exchange(m_trails, {})) {
    if (trail) trail->Stop();
  }
}

}  // namespace zarn
