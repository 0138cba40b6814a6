#include "engine/ui/graphics/ui_mesh.h"

#include "engine/scene/game_object.h"

namespace zarn {

Ptr<Renderer> UIMesh::FindRenderer() const {
  for (const Ptr<Renderer>& renderer : GetComponents<Renderer>()) {
    if (!Cast<CanvasItem>(renderer)) return renderer;
  }
  return nullptr;
}

void UIMesh::Init() {
  m_filter = GetComponent<MeshFilter>();
  ResetMaterial();
  if (m_renderer) m_renderer->SetEnabled(false);
}

void UIMesh::ResetMaterial() {
  m_renderer = FindRenderer();
  if (m_renderer) sharedMaterials = m_renderer->sharedMaterials;
  SetMaterialDirty();
}

Ref<Texture> UIMesh::mainTexture() const {
  const Ref<Texture> texture = sharedMaterial() ? sharedMaterial()->mainTexture() : nullptr;
  return texture ? texture : Ref<Texture>(Texture2D::WhiteTexture());
}

void UIMesh::OnWillRender() {
  SetMaterialDirty();  // nobody tells when the material gets another texture
  Graphic::OnWillRender();
}

Bounds UIMesh::LocalBounds() const { return m_renderer ? m_renderer->LocalBounds() : Graphic::LocalBounds(); }

const Mesh* UIMesh::ShownMesh() const {
  // A renderer that moves its mesh shows it as it is in this frame.
  if (m_renderer && !Cast<MeshRenderer>(m_renderer)) return m_renderer->Describe().mesh;
  return m_filter ? m_filter->sharedMesh.Get() : nullptr;
}

}  // namespace zarn
