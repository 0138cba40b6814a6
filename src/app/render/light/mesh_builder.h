#pragma once

#include "app/render/light/light_shapes.h"
#include "engine/gfx/material.h"
#include "engine/scene/component.h"

// Apart from the MeshBuilder of canvases.
namespace zarn::Light2D {

// The shape of a light, or of a decal: makes the mesh that the object's renderer draws.
class MeshBuilder : public Component {
 public:
  enum class LightType : int32_t { Parametric = 0, Freeform = 1, Sprite = 2, Point = 3 };
  enum class ShapeType : int32_t { Default = 0, Falloff = 1, Point = 2 };  // what the shader does
  enum class PointLightQuality : int32_t { Fast = 0, Accurate = 1 };

  LightType m_LightType = LightType::Parametric;
  int32_t m_ShapeLightParametricSides = 5;
  float m_ShapeLightParametricAngleOffset = 0;  // degrees
  float _innerRadius = 1;
  float _falloff = 0.5f;  // width of the ring around it in which the light ends
  Vector2 m_ShapeLightFalloffOffset;
  List<Vector2> m_ShapePath;  // of a free shape
  ExtrusionType FalloffType = ExtrusionType::A;
  Ref<Sprite> m_LightCookieSprite;
  float m_PointLightInnerAngle = 360;  // degrees
  float m_PointLightOuterAngle = 360;
  float m_PointLightDistance = 3;
  float m_FalloffIntensity = 0.5f;
  bool m_UseNormalMap = false;
  UNSAVED Ref<Mesh> m_Mesh;
  UNSAVED Bounds m_LocalBounds;

  PROPERTY float pointLightInnerAngle() const { return m_PointLightInnerAngle; }
  void SetPointLightInnerAngle(float angle) { m_PointLightInnerAngle = angle; }
  PROPERTY float pointLightOuterAngle() const { return m_PointLightOuterAngle; }
  void SetPointLightOuterAngle(float angle) { m_PointLightOuterAngle = angle; }
  PROPERTY float InnerRadius() const { return _innerRadius; }
  void SetInnerRadius(float radius) { _innerRadius = radius; }
  PROPERTY float OuterRadius() const { return _innerRadius + _falloff; }
  void SetOuterRadius(float radius) { _falloff = std::max(0.0f, radius - _innerRadius); }
  PROPERTY float Radius() const { return _innerRadius; }
  PROPERTY int32_t shapeLightParametricSides() const { return m_ShapeLightParametricSides; }
  PROPERTY float shapeLightParametricAngleOffset() const { return m_ShapeLightParametricAngleOffset; }
  PROPERTY float shapeLightFalloffSize() const { return _falloff; }
  PROPERTY Vector2 shapeLightFalloffOffset() const { return m_ShapeLightFalloffOffset; }
  PROPERTY const List<Vector2>& shapePath() const { return m_ShapePath; }
  PROPERTY LightType lightType() const { return m_LightType; }
  void SetLightType(LightType type) { m_LightType = type; }
  PROPERTY Ref<Sprite> lightCookieSprite() const { return m_LightCookieSprite; }
  PROPERTY float falloffIntensity() const { return m_FalloffIntensity; }
  PROPERTY bool useNormalMap() const { return m_UseNormalMap; }
  PROPERTY bool IsShapeLight() const { return m_LightType != LightType::Point; }

  // After a change: mesh and materials as the values say.
  void UpdateMesh();
  Ref<Mesh> GetMesh(bool forceUpdate = false);
  bool NotifyUpdateMat();  // false when there is neither a light nor a decal
  void UpdateMat(Ref<Material> material);
  List<Vector2> GetFalloffShape() const;

  struct Sphere {
    Vector3 center;
    float radius = 0;
  };
  Sphere GetBoundingSphere() const;

  // How a shader draws the shape. Objects without a builder have the default one.
  struct Shape {
    ShapeType type = ShapeType::Default;
    Vector4 values;
    bool operator==(const Shape& other) const;
  };
  HIDDEN static Shape GetShapeType(const SceneItem* item);
  static ShapeType GetShapeType(LightType type);

  HIDDEN void Start() override { UpdateMesh(); }
};

}  // namespace zarn::Light2D
