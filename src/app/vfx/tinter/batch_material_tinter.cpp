/*
 * Animates many materials at once, with one interpolator set for each. A BatchMaterialTinter
 * gathers the distinct materials of its tree once and plays on those. A proxy plays on the union
 * of all trees with its tag, which a shared map keeps until it is cleared or a tinter with that
 * tag awakes. Both go through PlayOn, which reuses their sets by index.
 */
#include "app/vfx/tinter/batch_material_tinter.h"

#include "app/render/animation/material_interpolators.h"
#include "app/render/pipeline/command_buffer_extensions.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::VFX {

namespace {

using VFXInterpolator::InterpolatorSet;
using MaterialSets = std::vector<Ref<InterpolatorSet>>;

// References to a list in here stay valid while other tags are added, since std::map doesn't move
// its elements, but not once that tag is erased or the map is cleared.
std::map<std::string, List<Ref<Material>>>& MaterialsByTag() {
  static std::map<std::string, List<Ref<Material>>> materials;
  return materials;
}

void AddDistinct(List<Ref<Material>>& materials, const List<Ref<Material>>& more) {
  for (const Ref<Material>& material : more) {
    if (material && !materials.Contains(material)) materials.push_back(material);
  }
}

// Sets that play on end first, so that what they should put back is put back.
void PlayOn(const List<Ref<Material>>& materials, const InterpolatorList& interpolators, float timeScale,
            MaterialSets& sets) {
  while (sets.size() < materials.size()) sets.push_back(MakeRef<InterpolatorSet>());
  // The vector doesn't shrink: after a play on 5 materials, one on 3 restarts sets 0 to 2 and
  // resets sets 3 and 4.
  for (size_t i = 0; i < sets.size(); ++i) {
    const Ref<InterpolatorSet> set = sets[i];
    if (i >= materials.size()) {
      set->Reset();
      continue;
    }
    set->Init(materials[i], interpolators);
    set->SetTimeScale(timeScale);
    set->Restart();
  }
}

}  // namespace

void BatchMaterialTinter::Awake() {
  AutoRegisterableVFXList::Awake();
  if (!m_target) m_target = &gameObject();
  // A union gathered earlier for this tag would lack this tree's materials, so it is dropped and
  // the next lookup gathers again.
  MaterialsByTag().erase(m_tag);
}

void BatchMaterialTinter::SetTag(const std::string& tag) {
  Unregister();
  m_tag = tag;
  Register();
}

const List<Ref<Material>>& BatchMaterialTinter::distinctMaterials() {
  // Without a target the flag stays false, so a later call can still gather. Once a tree has been
  // searched it isn't searched again, even if it had no materials.
  if (m_hasMaterials || !m_target) return m_distinctMaterials;
  m_hasMaterials = true;
  for (const Ptr<Renderer>& renderer : m_target->GetComponentsInChildren<Renderer>(true)) {
    AddDistinct(m_distinctMaterials, RendererExtensions::GetMats(*renderer, m_instanceMaterial));
  }
  return m_distinctMaterials;
}

void BatchMaterialTinter::Play(const InterpolatorList& interpolators) {
  // An empty argument, as from Restart, means the tinter's own list. The choice is kept because
  // Duration measures it and Stop compares against it.
  m_innerInterpolators = interpolators.empty() ? MaterialInterpolators : interpolators;
  PlayOn(distinctMaterials(), m_innerInterpolators, m_timeScale, m_interpolatorSets);
}

void BatchMaterialTinter::Stop(const InterpolatorList& interpolators) {
  // A caller whose list has been replaced by a later Play can't stop what plays now.
  if (interpolators != m_innerInterpolators) return;
  for (const auto& set : m_interpolatorSets) set->Stop();
}

void BatchMaterialTinter::Pause(bool pause) {
  for (const auto& set : m_interpolatorSets) set->Pause(pause);
}

void BatchMaterialTinter::Kill() {
  for (const auto& set : m_interpolatorSets) set->Stop();
  m_interpolatorSets.clear();
}

void BatchMaterialTinter::UpdateTimeScale() {
  for (const auto& set : m_interpolatorSets) set->SetTimeScale(m_timeScale);
}

const List<Ref<Material>>& BatchMaterialTinter::GetDistinctMaterials(const std::string& tag) {
  static const List<Ref<Material>> none;
  const auto known = MaterialsByTag().find(tag);
  if (known != MaterialsByTag().end()) return known->second;
  const List<Ptr<BatchMaterialTinter>>* tinters = Find(tag);
  // Nothing is cached in this case, so tinters that register later are still found.
  if (tinters == nullptr || tinters->empty()) return none;
  List<Ref<Material>>& materials = MaterialsByTag()[tag];
  for (const auto& tinter : *tinters) {
    // A material that two trees share is added once, so a single set animates it.
    if (tinter) AddDistinct(materials, tinter->distinctMaterials());
  }
  return materials;
}

void BatchMaterialTinter::ClearDistinctMaterials() { MaterialsByTag().clear(); }

void BatchMaterialTinter::InstantiateMaterials(Ptr<GameObject> root) {
  std::map<const Material*, Ref<Material>> copies;
  for (const Ptr<Renderer>& renderer : root->GetComponentsInChildren<Renderer>(true)) {
    for (Ref<Material>& material : renderer->sharedMaterials) {
      if (!material) continue;
      // The map is keyed by the old material, so slots that shared one go on sharing its copy:
      // slots with A, A and B end up with two copies, not three.
      Ref<Material>& copy = copies[material.Get()];
      if (!copy) copy = MakeRef<Material>(*material);
      material = copy;
    }
  }
}

Ref<VFXInterpolator::InterpolatorBase> BatchMaterialTinter::CustomAddFunction() {
  return MakeRef<VFXInterpolator::MaterialFloatInterpolator>();
}

void BatchMaterialTinterProxy::Restart(Ptr<IEffectContext>) {
  const List<Ref<Material>>& materials = BatchMaterialTinter::GetDistinctMaterials(m_tag);
  if (!materials.empty()) PlayOn(materials, MaterialInterpolators, m_timeScale, m_interpolatorSets);
}

void BatchMaterialTinterProxy::Stop() {
  for (const auto& set : m_interpolatorSets) set->Stop();
}
void BatchMaterialTinterProxy::Pause(bool pause) {
  for (const auto& set : m_interpolatorSets) set->Pause(pause);
}
void BatchMaterialTinterProxy::UpdateTimeScale() {
  for (const auto& set : m_interpolatorSets) set->SetTimeScale(m_timeScale);
}

}  // namespace zarn::Moxa::VFX
