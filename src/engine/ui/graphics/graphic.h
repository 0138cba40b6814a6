#pragma once

#include "engine/ui/canvas_item.h"
#include "engine/ui/graphics/mask.h"
#include "engine/ui/graphics/mesh_builder.h"

namespace zarn {

// A component beside a graphic that changes its mesh each time it was made.
struct IMeshModifier {
  virtual void ModifyMesh(MeshBuilder& mesh) = 0;
};

// Base of what a canvas shows. Its mesh is made when it is first drawn after a change.
//
// A kind of its own fills `PopulateMesh`, and calls SetVerticesDirty when that would give something else. The
// rectangle and the colour are taken care of. One that overrides OnWillRender calls it here too.
class Graphic : public CanvasItem {
 public:
  Graphic();
  static Ref<Material> DefaultMaterial();  // which all share that have no other

  PROPERTY Ref<Material> materialForRendering() const { return sharedMaterial(); }

  SAVED PROPERTY Color color() const { return ownColor; }
  void SetColor(Color color);

  PROPERTY virtual Ref<Texture> mainTexture() const { return nullptr; }  // null: white

  void SetVerticesDirty() { isDirty = true; }
  void SetMaterialDirty() { isTextureOld = true; }  // the texture is another one
  void SetAllDirty();

  PROPERTY Rect pixelAdjustedRect() const { return rectTransform().rect(); }

  HIDDEN virtual void PopulateMesh(MeshBuilder& mesh);  // by default the whole rectangle

  HIDDEN const Mesh* ShownMesh() const override { return mesh.vertexCount() > 0 ? &mesh : nullptr; }
  HIDDEN void Take(const CanvasSetting& setting, std::vector<CanvasItem*>& items) override;
  HIDDEN void OnWillRender() override;

 protected:
  void Refresh();  // makes what is old anew
  Mesh& OwnMesh() { return mesh; }

 private:
  void Rebuild();
  void RefreshTexture();

  Ptr<RectMask> mask;
  Color ownColor{1, 1, 1, 1};
  Mesh mesh;
  Rect meshRect;  // that it was made for
  bool isDirty = true;
  bool isTextureOld = true;
};

}  // namespace zarn
