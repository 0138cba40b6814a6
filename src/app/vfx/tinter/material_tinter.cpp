/*
 * Lets several tinters on one object share its materials by priority. A MaterialTinterProxy gets a
 * tinter from the effect context and plays on it, and the tinter fills one interpolator set per
 * material. The object's RefuseMaterialTinter tracks the highest Priority and mutes the sets of
 * tinters below it. Only the first m_setCount sets are in use; the others are kept for later
 * plays.
 */
#include "app/vfx/tinter/material_tinter.h"

#include "app/render/animation/material_interpolators.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::VFX {

using VFXInterpolator::InterpolatorSet;

// ---- Priorities

void RefuseMaterialTinter::Awake() {
  for (const Ptr<MaterialTinter>& tinter : GetComponents<MaterialTinter>()) tinter->RefuseHelper = this;
}

void RefuseMaterialTinter::UpdatePriority() {
  int32_t highest = DefaultPriority;
  const std::vector<Ptr<MaterialTinter>> tinters = GetComponents<MaterialTinter>();
  // With a lower default, tinters at 5 and 8 give 8, and the first is muted. When the second
  // stops, its Priority of 0 leaves 5 as the highest, and the first is unmuted.
  for (const auto& tinter : tinters) highest = std::max(highest, tinter->Priority);
  if (highest == m_priority) return;
  m_priority = highest;
  for (const auto& tinter : tinters) tinter->UpdateRefuseStatus(highest);
}

void MaterialTinter::UpdateRefuseStatus(int32_t priority) {
  // The comparison is strict, so tinters of equal priority play side by side.
  const bool waits = Priority < priority;
  if (m_setCount == 0 || waits == m_refuseWait) return;
  ForSets([&](InterpolatorSet& set) { set.Mute = waits; });
  m_refuseWait = waits;
}

// ---- Tinters

template <class F> void MaterialTinter::ForSets(F&& call) const {
  for (size_t i = 0; i < m_setCount; ++i) {
    // Holding a reference keeps the set alive even if the call empties _interpolatorSets.
    const Ref<InterpolatorSet> set = _interpolatorSets[i];
    call(*set);
  }
}

void MaterialTinter::Awake() {
  MaterialCollector = gameObject().GetOrAddComponent<VFX::MaterialCollector>();
  RefuseHelper = GetComponent<RefuseMaterialTinter>();
}

const List<Ref<Material>>& MaterialTinter::validMaterials() {
  if (m_materialsInited) return m_validMaterials;
  m_validMaterials.clear();
  if (MaterialCollector) MaterialCollector->GetMaterials(m_validMaterials);
  // This goes last, so FirstMaterial returns it only when the collector supplies nothing.
  if (m_IsoShadredMaterial) m_validMaterials.push_back(m_IsoShadredMaterial);
  m_materialsInited = true;
  return m_validMaterials;
}

Ref<Material> MaterialTinter::FirstMaterial() {
  const List<Ref<Material>>& materials = validMaterials();
  return materials.empty() ? nullptr : materials[0];
}

void MaterialTinter::ResetValidMaterials() {
  m_validMaterials.clear();
  m_materialsInited = false;
  // The collector's cache has to go too, or the next validMaterials would copy the same old list
  // back.
  if (MaterialCollector) MaterialCollector->ResetValidMaterials();
}

void MaterialTinter::Restart(Ptr<IEffectContext>) { Play(MaterialInterpolators); }

bool MaterialTinter::Play(const InterpolatorList& interpolators, Ptr<MaterialTinterProxy> proxy) {
  const List<Ref<Material>>& materials = validMaterials();
  if (materials.empty()) return false;
  const int32_t wanted = proxy ? proxy->Priority : 0;
  // A tinter that holds 2 refuses 0 and 1 but is taken over by 2 or more. A play without a proxy
  // counts as 0, so it has to wait until Stop gives the priority back.
  if (wanted < Priority) return false;
  Priority = wanted;
  if (wanted > 0 && !RefuseHelper) RefuseHelper = gameObject().AddComponent<RefuseMaterialTinter>();
  const int32_t highest = RefuseHelper ? RefuseHelper->Priority() : RefuseMaterialTinter::DefaultPriority;
  if (highest < Priority) RefuseHelper->UpdatePriority();
  CreateSets(interpolators, materials);
  // The sets are ready, but another tinter outranks this one. The result is still true, so the
  // calling proxy becomes the one that drives this tinter.
  if (Priority < highest) return true;  // it doesn't start by itself later
  ForSets([&](InterpolatorSet& set) {
    set.Mute = false;
    set.SetTimeScale(m_timeScale);
    set.Restart();
  });
  m_refuseWait = false;
  return true;
}

void MaterialTinter::CreateSets(const InterpolatorList& interpolators, const List<Ref<Material>>& materials) {
  // The old sets are stopped while m_setCount still covers them; once it is zero, ForSets reaches
  // none.
  ForSets([](InterpolatorSet& set) { set.Stop(); });
  m_setCount = 0;
  if (interpolators.empty()) return;
  while (_interpolatorSets.size() < materials.size()) _interpolatorSets.push_back(MakeRef<InterpolatorSet>());
  // Going from 4 materials to 2 initialises sets 0 and 1 again, resets sets 2 and 3, and ends with
  // an m_setCount of 2.
  for (size_t i = 0; i < _interpolatorSets.size(); ++i) {
    if (i < materials.size()) _interpolatorSets[i]->Init(materials[i], interpolators);
    else _interpolatorSets[i]->Reset();
  }
  m_setCount = materials.size();
}

void MaterialTinter::Stop() {
  ForSets([](InterpolatorSet& set) { set.Stop(); });
  // This must precede UpdatePriority, or the stopped tinter would still count towards the highest
  // and keep others muted.
  Priority = 0;
  if (RefuseHelper) RefuseHelper->UpdatePriority();
}

void MaterialTinter::Pause(bool pause) {
  ForSets([&](InterpolatorSet& set) { set.Pause(pause); });
}
void MaterialTinter::UpdateTimeScale() {
  ForSets([&](InterpolatorSet& set) { set.SetTimeScale(m_timeScale); });
}

void MaterialTinter::CleanUp() {
  Stop();
  ResetValidMaterials();
}

void MaterialTinter::OnDestroy() {
  VFXEffectBase::OnDestroy();
  ResetValidMaterials();
  // The count goes together with the sets, because ForSets indexes by it.
  m_setCount = 0;
  _interpolatorSets.clear();
}

bool MaterialTinter::CheckInterpolatorSetsCacheValid(const List<Ref<Material>>& materials) const {
  if (materials.size() != m_setCount) return false;
  for (size_t i = 0; i < m_setCount; ++i) {
    // Set i belongs to material i, so the same materials in another order don't match.
    if (_interpolatorSets[i]->target() != materials[i].Get()) return false;
  }
  return true;
}

Ref<VFXInterpolator::InterpolatorBase> MaterialTinter::CustomAddFunction() {
  return MakeRef<VFXInterpolator::MaterialFloatInterpolator>();
}

// ---- Of an effect

bool MaterialTinterProxy::Drives() const {
  // Several proxies can share a tinter. Its user data names the one that played last, so an
  // earlier proxy can't stop or pause what another has started.
  return m_tinter && m_tinter->GetUserData<MaterialTinterProxy>() == Ptr<const MaterialTinterProxy>(this);
}

void MaterialTinterProxy::Restart(Ptr<IEffectContext> context) {
  if (context != m_prevPoint || !m_tinter) {
    // Stop acts on m_tinter, so the old tinter is released before the pointer moves to the new
    // one.
    if (m_tinter) Stop();
    m_prevPoint = context;
    m_tinter = context ? context->GetMaterialTinter(m_tag) : nullptr;
  }
  if (!m_tinter) return;
  m_tinter->SetTag(m_tag);
  if (!m_tinter->Play(MaterialInterpolators, this)) return;
  // The claim is made only after Play has accepted. A refused proxy that made it would take
  // control from the one that is playing.
  m_tinter->SetUserData(this);
  m_tinter->SetTimeScale(m_timeScale);
}

void MaterialTinterProxy::Stop() {
  if (Drives()) m_tinter->Stop();
}
void MaterialTinterProxy::Pause(bool pause) {
  if (Drives()) m_tinter->Pause(pause);
}
void MaterialTinterProxy::UpdateTimeScale() {
  if (Drives()) m_tinter->SetTimeScale(m_timeScale);
}

}  // namespace zarn::Moxa::VFX
