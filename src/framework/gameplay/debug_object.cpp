/*
 * Gives a debug shape its label, mesh and placement. The two shape updates choose a mesh and then
 * share UpdateTransform, which moves the whole object but scales and turns only the renderer's
 * transform.
 */
#include "framework/gameplay/debug_object.h"

namespace zarn::Moxa::GamePlay {

void DebugObject::SetText(const std::string& text) {
  if (m_text) m_text->SetText(text);
  SetName(text);
}

void DebugObject::Init(Ref<Material> material, const std::string& text) {
  m_render->SetSharedMaterial(std::move(material));
  SetText(text);
}

void DebugObject::UpdateSphere(Vector3 pos, Vector3 scale) {
  m_meshFilter->sharedMesh = Sphere;
  UpdateTransform(pos, scale, {});
}

void DebugObject::UpdateCube(Vector3 pos, Vector3 size, Quaternion rotation) {
  m_meshFilter->sharedMesh = Cube;
  UpdateTransform(pos, size, rotation);
}

void DebugObject::UpdateTransform(Vector3 pos, Vector3 scale, Quaternion rotation) {
  transform().SetPosition(pos);
  m_render->transform().SetLocalScale(scale);
  m_render->transform().SetRotation(rotation);
  // The label's box takes the shape's width and height: a scale of {2, 3, 4} makes it 2 by 3.
  if (m_text) m_text->rectTransform().SetSizeDelta(scale.XY());
}

}  // namespace zarn::Moxa::GamePlay
