/*
 * Keeps the mesh and texture of a graphic up to date. Setters only mark what is old; OnWillRender
 * then renews it once, however many changes came before. A rebuild lets PopulateMesh fill the mesh
 * and hands it to the modifiers beside it.
 */
#include "engine/ui/graphics/graphic.h"

#include "engine/scene/game_object.h"
#include "engine/ui/role.h"

namespace zarn {

namespace {

const PropertyId mainTextureId = PropertyToID("_MainTex");

}  // namespace

// Whoever wants to change a material of this name takes a copy.
Ref<Material> Graphic::DefaultMaterial() {
  // Made at the first call and never freed, so it also outlasts graphics that are destroyed at
  // exit.
  static auto* material = [] {
    auto* made = new Ref<Material>(MakeRef<Material>("UI"));
    (*made)->SetName("Default UI Material");
    return made;
  }();
  return *material;
}

Graphic::Graphic() { sharedMaterials = {DefaultMaterial()}; }

void Graphic::SetColor(Color color) {
  if (color == ownColor) return;
  ownColor = color;
  SetVerticesDirty();
}

void Graphic::SetAllDirty() {
  SetVerticesDirty();
  SetMaterialDirty();
}

void Graphic::PopulateMesh(MeshBuilder& builder) { builder.AddQuad(pixelAdjustedRect(), {0, 0, 1, 1}, color()); }

void Graphic::Take(const CanvasSetting& setting, std::vector<CanvasItem*>& items) {
  mask = setting.mask;
  CanvasItem::Take(setting, items);
}

void Graphic::OnWillRender() {
  Refresh();
  // Comes after Refresh.
  RectMask::Apply(mask, Properties());
}

void Graphic::Refresh() {
  if (isTextureOld) RefreshTexture();
  const Ptr<RectTransform> rect = RectOf(*this);
  const Rect place = rect ? rect->rect() : Rect();
  // A changed rectangle needs no mark, as it is compared with the one the mesh was made for.
  if (!isDirty && place == meshRect) return;
  meshRect = place;
  Rebuild();
}

void Graphic::RefreshTexture() {
  isTextureOld = false;
  Ref<Texture> texture = mainTexture();
  if (texture) SetMaterialValue(mainTextureId, std::move(texture));
  else RemoveMaterialValue(mainTextureId);
}

void Graphic::Rebuild() {
  // Cleared first, so a mark set while the mesh is being filled leads to another rebuild.
  isDirty = false;
  mesh.Clear();
  Guarded([&] {
    MeshBuilder builder(mesh);
    PopulateMesh(builder);
    VisitComponents(SearchIn::Self, false, [&](Component& component) {
      auto* modifier = component.enabled() ? RoleOf<IMeshModifier>(component) : nullptr;
      if (modifier != nullptr) modifier->ModifyMesh(builder);
      return false;
    });
  });
  mesh.MarkChanged();
}

}  // namespace zarn
