/*
 * Builds a cached list of the materials that an object and its TinterTargets are drawn with. The
 * first validMaterials call looks up the components and fills the list, and later calls return it
 * until ResetValidMaterials empties it. An object with a RectTransform contributes its graphic's
 * material, any other object those of its renderer.
 */
#include "app/vfx/tinter/material_collector.h"

#include "app/render/pipeline/command_buffer_extensions.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/anim/particles/particle_system_renderer.h"
#include "engine/ui/graphics/graphic.h"
#include "engine/ui/rect_transform.h"

namespace zarn::Moxa::VFX {

void TinterTargets::GatherMaterails(bool instantiate, List<Ref<Material>>& materials) const {
  for (const Ptr<Renderer>& renderer : m_renderers) {
    if (!renderer) continue;
    for (const Ref<Material>& material : RendererExtensions::GetMats(*renderer, instantiate)) materials.push_back(material);
  }
}

void TinterTargets::GatherMeshRenderers(std::vector<ShownMesh>& meshes) const {
  for (const Ptr<Renderer>& renderer : m_renderers) {
    if (const auto shown = Cast<MeshRenderer>(renderer)) meshes.push_back({shown, shown->GetComponent<MeshFilter>()});
  }
}

void MaterialCollector::UpdateTargetsRef() {
  _graphic = GetComponent<Graphic>();
  _renderer = nullptr;
  for (const Ptr<Renderer>& renderer : GetComponents<Renderer>()) {
    // The first renderer that isn't a graphic is kept and later ones are ignored; the graphic is
    // reached through _graphic.
    if (!_renderer && !Cast<Graphic>(renderer)) _renderer = renderer;  // graphics are renderers too
  }
  _tinterTargets = GetComponent<TinterTargets>();
}

void MaterialCollector::InitMaterialCache(bool instantiate, bool canvasMode, bool force) {
  // While the cache holds, other values of instantiate or canvasMode have no effect; it takes
  // force or a reset for them to count.
  if (_materialsInited && !force) return;
  UpdateTargetsRef();
  _validMaterials.clear();
  if (_renderer && !canvasMode) {
    _validMaterials = RendererExtensions::GetMats(*_renderer, instantiate);
    // The second slot of particles is for trails. The tools put a material there even if there are none.
    const auto particles = Cast<ParticleSystemRenderer>(_renderer) ? GetComponent<ParticleSystem>() : nullptr;
    // All conditions must hold together, so a second material with any shader but Standard stays,
    // even with trails off.
    if (particles && !particles->trails.enabled && _validMaterials.Count() == 2 && _validMaterials[1] &&
        _validMaterials[1]->shader && _validMaterials[1]->shader->name() == "Standard") {
      _validMaterials.pop_back();
    }
  }
  if (_graphic && canvasMode) _validMaterials.push_back(RendererExtensions::GetMat(*_graphic, instantiate));
  if (_tinterTargets) _tinterTargets->GatherMaterails(instantiate, _validMaterials);
  // Nulls go only now because the trail test above relies on slot positions. Removed earlier, an
  // empty first slot would leave a count of 1, and the trail material would pass as the only one.
  std::erase_if(_validMaterials, [](const Ref<Material>& material) { return !material; });
  _materialsInited = true;
}

const List<Ref<Material>>& MaterialCollector::validMaterials() {
  const bool isOnCanvas = dynamic_cast<const RectTransform*>(&transform()) != nullptr;
  InitMaterialCache(instantiateMaterial, isOnCanvas, false);
  return _validMaterials;
}

void MaterialCollector::GetMaterials(List<Ref<Material>>& materials) {
  for (const Ref<Material>& material : validMaterials()) {
    if (material) materials.push_back(material);
  }
}

void MaterialCollector::ResetValidMaterials() {
  _validMaterials.clear();
  _materialsInited = false;
}

}  // namespace zarn::Moxa::VFX
