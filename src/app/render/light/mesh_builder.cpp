/*
 * Turns the numbers that describe a light's shape into a mesh and into the shader values that go
 * with it. UpdateMesh runs the whole path: GetMesh refills the mesh and stores its bounds, the
 * light or decal on the same object renews its materials, and UpdateMat writes the shape into
 * them. Changing a field does none of this by itself. GetBoundingSphere reads the stored bounds,
 * so except for point lights the mesh has to be made first.
 */
#include "app/render/light/mesh_builder.h"

#include <cmath>

#include "app/render/light/zarn_light.h"
#include "app/render/material/material_components.h"
#include "engine/scene/game_object.h"

namespace zarn::Light2D {

void MeshBuilder::UpdateMesh() {
  const Ref<Mesh> mesh = GetMesh(true);
  if (const Ptr<MeshFilter> filter = GetComponent<MeshFilter>()) filter->sharedMesh = mesh;
  // Comes before the loop because a ZarnLight replaces the renderer's sharedMaterials here, and
  // the loop must reach the new ones. UpdateMat skips empty slots.
  NotifyUpdateMat();
  if (const Ptr<MeshRenderer> renderer = GetComponent<MeshRenderer>()) {
    for (const Ref<Material>& material : renderer->sharedMaterials) UpdateMat(material);
  }
}

// Without forceUpdate an existing mesh is returned as it is, even if the values have changed
// since. A rebuild refills the same Mesh object, so whoever holds it gets the new shape.
Ref<Mesh> MeshBuilder::GetMesh(bool forceUpdate) {
  if (m_Mesh && !forceUpdate) return m_Mesh;
  if (!m_Mesh) m_Mesh = MakeRef<Mesh>("Light");
  switch (m_LightType) {
    case LightType::Parametric:
      m_LocalBounds = LightUtility::GenerateParametricMesh(m_Mesh, _innerRadius, _falloff, m_ShapeLightFalloffOffset,
                                                           m_ShapeLightParametricAngleOffset, m_ShapeLightParametricSides);
      break;
    case LightType::Freeform:
      m_LocalBounds = LightUtility::GenerateShapeMesh(m_Mesh, m_ShapePath, _falloff, m_ShapeLightFalloffOffset, FalloffType);
      break;
    case LightType::Sprite:
      m_Mesh->Clear();
      m_LocalBounds = LightUtility::GenerateSpriteMesh(m_Mesh, m_LightCookieSprite);
      break;
    case LightType::Point:
      m_LocalBounds = LightUtility::GenerateFanMesh(m_Mesh, OuterRadius(), m_PointLightOuterAngle);
      break;
  }
  return m_Mesh;
}

// A decal takes precedence: with both on the object, the light is not told.
bool MeshBuilder::NotifyUpdateMat() {
  if (const Ptr<UnlitObject> decal = GetComponent<UnlitObject>()) {
    decal->UpdateMat();
    return true;
  }
  const Ptr<ZarnLight> light = GetComponent<ZarnLight>();
  if (light) light->UpdateMat();
  return static_cast<bool>(light);
}

void MeshBuilder::UpdateMat(Ref<Material> material) {
  if (!material) return;
  // Both branches are needed, as a material keeps its keyword when the light changes its type.
  if (m_LightType == LightType::Point) material->EnableKeyword("_POINT_LIGHT");
  else material->DisableKeyword("_POINT_LIGHT");
  material->SetInt("_ShapeType", static_cast<int>(GetShapeType(m_LightType)));
  // The default of 0.5 gives exp(0.5) - 1, about 0.65.
  material->SetFloat("_FalloffIntensity", std::exp(m_FalloffIntensity * 0.5f + 0.25f) - 1);
  if (GetShapeType(m_LightType) == ShapeType::Falloff) {
    material->SetVector("_FalloffOffset", {m_ShapeLightFalloffOffset.x, m_ShapeLightFalloffOffset.y, 0, 0});
  } else if (m_LightType == LightType::Point) {
    // Keeps the division finite for an angle of 0. Inner 45 and outer 90 degrees give 0.5 and
    // 0.25.
    const float angle = std::max(m_PointLightOuterAngle, 0.01f);
    material->SetFloat("_InnerAngle", m_PointLightInnerAngle / angle);
    material->SetFloat("_OutterAngle", m_PointLightOuterAngle / 360);
    // 1 / (1 - r / (r + falloff)); without a falloff it ends at once.
    material->SetFloat("_InnerRange", OuterRadius() / std::max(_falloff, 1e-4f));
  }
}

List<Vector2> MeshBuilder::GetFalloffShape() const {
  List<Vector2> shape = m_ShapePath;
  const List<Vector2> directions = LightUtility::GetFalloffShape(m_ShapePath, FalloffType);
  for (size_t i = 0; i < shape.size(); ++i) shape[i] += directions[i] * _falloff;
  return shape;
}

MeshBuilder::Sphere MeshBuilder::GetBoundingSphere() const {
  if (m_LightType == LightType::Point) return {transform().position(), _innerRadius};
  const Vector3 offset = m_ShapeLightFalloffOffset;
  // Picks, for each axis, the outer one of the corner and the corner moved by the falloff offset,
  // so that the box holds both. With x from -1 to 1 and an offset of 0.5 it spans -1 to 1.5.
  const auto furthest = [&](Vector3 corner, auto pick) {
    const Vector3 moved = corner + offset;
    return transform().TransformPoint({pick(corner.x, moved.x), pick(corner.y, moved.y), pick(corner.z, moved.z)});
  };
  const Vector3 max = furthest(m_LocalBounds.max(), [](float a, float b) { return std::max(a, b); });
  const Vector3 min = furthest(m_LocalBounds.min(), [](float a, float b) { return std::min(a, b); });
  const Vector3 center = (min + max) / 2;
  return {center, (max - center).Magnitude()};
}

bool MeshBuilder::Shape::operator==(const Shape& other) const {
  const Vector4 &a = values, &b = other.values;
  return type == other.type && a.x == b.x && a.y == b.y && a.z == b.z && a.w == b.w;
}

MeshBuilder::Shape MeshBuilder::GetShapeType(const SceneItem* item) {
  const Ptr<MeshBuilder> builder = item != nullptr ? item->GetComponent<MeshBuilder>() : nullptr;
  if (!builder) return {};
  const ShapeType type = GetShapeType(builder->m_LightType);
  const float intensity = builder->m_FalloffIntensity;
  if (type == ShapeType::Falloff) {
    return {type, {intensity, builder->m_ShapeLightFalloffOffset.x, builder->m_ShapeLightFalloffOffset.y, 0}};
  }
  if (type != ShapeType::Point) return {};
  // Radius 1 and falloff 0.5 give 2. Without a falloff the ratio is 0, which avoids dividing by
  // zero.
  return {type,
          {intensity, builder->m_PointLightInnerAngle, builder->m_PointLightOuterAngle,
           builder->_falloff > 0 ? builder->_innerRadius / builder->_falloff : 0}};
}

MeshBuilder::ShapeType MeshBuilder::GetShapeType(LightType type) {
  switch (type) {
    case LightType::Parametric:
    case LightType::Freeform: return ShapeType::Falloff;
    case LightType::Point: return ShapeType::Point;
    default: return ShapeType::Default;
  }
}

}  // namespace zarn::Light2D
