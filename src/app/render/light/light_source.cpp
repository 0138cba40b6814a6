/*
 * Gives a shadow-casting light its point of view: a shadow map, a view-projection matrix and a
 * test for the casters it sees. Local2World places the eye, and both GetVPMatrix and InitPlane
 * start from it and use the same angles and depth range, so culling and drawing cover the same
 * volume. The matrix is cached until LateUpdate marks it as old, while Cull rebuilds the planes
 * whenever there are casters.
 */
#include "app/render/light/light_source.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/scene/game_object.h"

namespace zarn {

namespace {

// A Fov of 21 degrees becomes 10.5 degrees, about 0.183 radians.
constexpr float halfInRadians = std::numbers::pi_v<float> / 360;  // of a whole angle in degrees

// What is seen of the world along z: it lies between -1 and 50.
float NearOf(float z) { return std::max(0.01f, -1 - z); }
float FarOf(float z) { return 50 - z; }

Matrix4x4 Transposed(const Matrix4x4& matrix) {
  Matrix4x4 result;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) result.m[row][column] = matrix.m[column][row];
  }
  return result;
}

}  // namespace

void LightSource::Init(Ptr<ZarnShadowedLight> light) {
  ZarnLight = light;
  AllocateRT();
}

void LightSource::OnDestroy() {
  if (_shadowMap) _shadowMap->End();
  _shadowMap = nullptr;
}

Ref<RenderTexture> LightSource::AllocateRT() {
  if (!_shadowMap) {
    _shadowMap = MakeRef<RenderTexture>(MapSize, MapSize, 0, TextureFormat::R8);
    _shadowMap->SetName("ShadowMap");
  }
  return _shadowMap;
}

Matrix4x4 LightSource::Local2World() const {
  Matrix4x4 place = Matrix4x4::Trs(transform().position(), transform().rotation(), {1, 1, 1});
  // Column 2 is the object's Z axis, so the eye moves back along it: without rotation, an object
  // at z 0 with _zOffset 1 has its eye at z -1.
  for (int row = 0; row < 3; ++row) place.m[row][3] -= place.m[row][2] * _zOffset;
  return place;
}

const Matrix4x4& LightSource::GetVPMatrix() {
  // Changes to Fov or the transform after a first call show up once LateUpdate has run again.
  if (!isOld) return viewProjection;
  isOld = false;
  const Matrix4x4 place = Local2World();
  // An eye at z -10 gets 9 and 60, which without rotation spans the world from z -1 to 50.
  const float near = NearOf(place.m[2][3]), far = FarOf(place.m[2][3]);
  Matrix4x4 view = place.Inverse();
  for (float& part : view.m[2]) part = -part;  // it looks along its own Z axis
  Matrix4x4 projection;
  projection.m[0][0] = 1 / std::tan(Fov.x * halfInRadians);
  projection.m[1][1] = 1 / std::tan(Fov.y * halfInRadians);
  projection.m[2][2] = -(far + near) / (far - near);
  projection.m[2][3] = -2 * far * near / (far - near);
  // Makes the fourth coordinate the distance in front of the eye, as Z was turned round in the
  // view above.
  projection.m[3][2] = -1;
  projection.m[3][3] = 0;
  return viewProjection = projection * view;
}

void LightSource::InitPlane() {
  const Matrix4x4 place = Local2World();
  const Matrix4x4 toNormal = Transposed(place.Inverse());
  const Vector3 eye = place.Column(3);
  const auto through = [&](Vector3 local, Vector3 point) -> Plane {
    // The normals point into the volume, so a point is outside as soon as its value for one plane
    // is negative.
    const Vector3 normal = toNormal.MultiplyVector(local).Normalized();
    return {normal, -normal.Dot(point)};
  };
  const float x = Fov.x * halfInRadians, y = Fov.y * halfInRadians;
  planes[0] = through({std::cos(x), 0, std::sin(x)}, eye);
  planes[1] = through({-std::cos(x), 0, std::sin(x)}, eye);
  planes[2] = through({0, std::cos(y), std::sin(y)}, eye);
  planes[3] = through({0, -std::cos(y), std::sin(y)}, eye);
  planes[4] = through({0, 0, 1}, place.MultiplyPoint({0, 0, NearOf(eye.z)}));
  planes[5] = through({0, 0, -1}, place.MultiplyPoint({0, 0, FarOf(eye.z)}));
}

void LightSource::Cull(const std::vector<Ptr<Renderer>>& casters, std::vector<Ptr<Renderer>>& needRender) {
  if (casters.empty()) return;
  InitPlane();
  for (const Ptr<Renderer>& caster : casters) {
    if (!caster || !caster->isActiveAndEnabled()) continue;
    const Bounds bounds = caster->bounds();
    const Vector3 center = bounds.center + Vector3(ModelOffset);
    const Vector3 extents(bounds.extents.x * ModelScale.x, bounds.extents.y * ModelScale.y, bounds.extents.z);
    const auto isOutside = [&](const Plane& plane) {
      // Half the size of the box along the normal. With a reach of 2, a centre at -1.5 is kept
      // because the box still crosses the plane, and one at -3 is dropped.
      const float reach =
          std::abs(plane.normal.x) * extents.x + std::abs(plane.normal.y) * extents.y + std::abs(plane.normal.z) * extents.z;
      return plane.normal.Dot(center) + plane.distance < -reach;
    };
    if (std::ranges::none_of(planes, isOutside)) needRender.push_back(caster);
  }
}

}  // namespace zarn
