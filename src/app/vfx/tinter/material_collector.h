#pragma once

#include "engine/gfx/renderer.h"

namespace zarn {
class Graphic;
}

namespace zarn::Moxa::VFX {

// Further renderers that are tinted with the object.
class TinterTargets : public Component {
 public:
  List<Ptr<Renderer>> m_renderers;

  PROPERTY const List<Ptr<Renderer>>& Renderers() const { return m_renderers; }
  void GatherMaterails(bool instantiate, List<Ref<Material>>& materials) const;

  // What shows a mesh.
  struct HIDDEN ShownMesh {
    Ptr<MeshRenderer> renderer;
    Ptr<MeshFilter> filter;
  };
  HIDDEN void GatherMeshRenderers(std::vector<ShownMesh>& meshes) const;
};

// The materials that an object is drawn with: those of its renderer or graphic, and those of its TinterTargets.
class MaterialCollector : public Component {
 public:
  bool instantiateMaterial = true;  // copies of its own instead of those that it shares

  void UpdateTargetsRef();
  void InitMaterialCache(bool instantiate, bool canvasMode, bool force);
  PROPERTY const List<Ref<Material>>& validMaterials();
  PROPERTY int32_t MaterialsCount() { return validMaterials().Count(); }
  void GetMaterials(List<Ref<Material>>& materials);
  void ResetValidMaterials();

 private:
  Ptr<Renderer> _renderer;
  Ptr<Graphic> _graphic;
  Ptr<TinterTargets> _tinterTargets;
  List<Ref<Material>> _validMaterials;
  bool _materialsInited = false;
};

}  // namespace zarn::Moxa::VFX
