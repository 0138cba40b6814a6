#pragma once

#include <string>

#include "engine/gfx/renderer.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Moxa::GamePlay {

// Shows a shape with a label where something is to be seen that has no look of its own. All with the same
// material have the same colour.
class DebugObject : public Component {
 public:
  Ptr<Renderer> m_render;  // its transform carries the shape's size and rotation
  Ptr<MeshText> m_text;    // may be missing
  Ptr<MeshFilter> m_meshFilter;
  bool fleeting = false;
  Ref<Mesh> Quad, Sphere, Cube;

  PROPERTY std::string Text() const { return m_text ? m_text->text() : ""; }
  void SetText(const std::string& text);  // also the object's name
  PROPERTY zarn::Color Color() const { return m_render->sharedMaterial()->GetColor("_TintColor"); }
  void SetColor(zarn::Color color) { m_render->sharedMaterial()->SetColor("_TintColor", color); }

  void Init(Ref<Material> material, const std::string& text);
  void UpdateSphere(Vector3 pos, Vector3 scale);
  void UpdateCube(Vector3 pos, Vector3 size, Quaternion rotation);
  void UpdateTransform(Vector3 pos, Vector3 scale, Quaternion rotation);
  void Reset() { UpdateTransform({}, {1, 1, 1}, {}); }
  void Release() {}
};

}  // namespace zarn::Moxa::GamePlay
