#pragma once

#include <array>
#include <vector>

#include "engine/gfx/renderer.h"

namespace zarn {

class ZarnShadowedLight;

// What a light sees along its Z axis: whoever casts a shadow is drawn from here.
class LightSource : public Component {
 public:
  static constexpr int MapSize = 128;

  Vector2 Fov{21, 21};        // whole angles in degrees
  float _zOffset = 1;         // so far behind the object it stands
  Vector2 ModelScale{1, 1};   // of the casters around their middles, for their shadows only
  Vector2 ModelOffset;
  UNSAVED Ptr<ZarnShadowedLight> ZarnLight;

  PROPERTY float ZOffset() const { return -_zOffset; }
  void SetZOffset(float offset) { _zOffset = -offset; }

  void Init(Ptr<ZarnShadowedLight> light);
  PROPERTY Ref<RenderTexture> ShadowMap() { return AllocateRT(); }
  Ref<RenderTexture> AllocateRT();
  HIDDEN Matrix4x4 Local2World() const;
  HIDDEN Vector4 GetPreTransform() const { return {ModelScale.x, ModelScale.y, ModelOffset.x, ModelOffset.y}; }
  HIDDEN const Matrix4x4& GetVPMatrix();
  // Those of the casters that it sees are added.
  HIDDEN void Cull(const std::vector<Ptr<zarn::Renderer>>& casters, std::vector<Ptr<zarn::Renderer>>& needRender);

  HIDDEN void Start() override { AllocateRT(); }
  HIDDEN void OnDestroy() override;

 private:
  struct Plane {
    Vector3 normal;
    float distance = 0;
  };
  void LateUpdate() override { isOld = true; }
  void InitPlane();

  Ref<RenderTexture> _shadowMap;
  std::array<Plane, 6> planes;
  Matrix4x4 viewProjection;
  bool isOld = true;
};

}  // namespace zarn
