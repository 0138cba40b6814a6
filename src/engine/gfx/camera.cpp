/*
 * Turns a camera's settings and its object's pose into matrices, pixel areas, converted points and
 * rays. Points go from the world to the viewport through worldToCameraMatrix and projectionMatrix,
 * and on to the screen through pixelRect; the way back undoes these steps. Matrices and areas are
 * computed anew in each call, so a changed field counts at once. OnEnable and OnDisable keep one
 * shared list, from which main and allCameras choose.
 */
#include "engine/gfx/camera.h"

#include <algorithm>

#include "engine/gfx/projection.h"
#include "engine/gfx/screen.h"
#include "engine/scene/game_object.h"

namespace zarn {

namespace {

std::vector<Camera*>& Enabled() {
  static std::vector<Camera*> cameras;
  return cameras;
}

// For a point in front of or behind nothing.
constexpr float nearlyZero = 1e-6f;

}  // namespace

void Camera::OnEnable() { Enabled().push_back(this); }
void Camera::OnDisable() { std::erase(Enabled(), this); }

// Of several tagged cameras the one enabled first wins; disabling and enabling it again puts it at
// the end of the list.
Ptr<Camera> Camera::main() {
  for (Camera* camera : Enabled())
    if (camera->gameObject().tag == "MainCamera") return camera;
  return nullptr;
}

std::vector<Ptr<Camera>> Camera::allCameras() {
  std::vector<Ptr<Camera>> cameras(Enabled().begin(), Enabled().end());
  // Stable, so cameras of equal depth keep the order in which they were enabled.
  std::stable_sort(cameras.begin(), cameras.end(), [](auto& a, auto& b) { return a->depth < b->depth; });
  return cameras;
}

Rect Camera::pixelRect() const {
  const Vector2 whole =
      targetTexture ? Vector2(static_cast<float>(targetTexture->width()), static_cast<float>(targetTexture->height()))
                    : Vector2(static_cast<float>(Screen::width()), static_cast<float>(Screen::height()));
  // What reaches over the edge is cut off. Whole pixels: neighbouring cameras leave no gap.
  const auto pixel = [](float part, float size) { return std::round(std::clamp(part, 0.0f, 1.0f) * size); };
  // Edges are rounded, not sizes: on a target 101 pixels wide, the halves 0 to 0.5 and 0.5 to 1
  // meet at pixel 51 and are 51 and 50 wide.
  const Vector2 from(pixel(rect.x, whole.x), pixel(rect.y, whole.y));
  return {from, Vector2(pixel(rect.xMax(), whole.x), pixel(rect.yMax(), whole.y)) - from};
}

float Camera::aspect() const {
  // 0 stands for not set.
  if (ownAspect > 0) return ownAspect;
  const Rect pixels = pixelRect();
  return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Matrix4x4 Camera::worldToCameraMatrix() const {
  // The object's scale is left out, so that view distances stay in world units.
  return Matrix4x4::Trs(transform().position(), transform().rotation(), {1, 1, 1}).Inverse();
}

Matrix4x4 Camera::projectionMatrix() const {
  if (hasOwnProjection) return ownProjection;
  if (orthographic) {
    // Size 5 with aspect 2 shows 20 by 10 units, from (-10, -5).
    const float height = std::max(orthographicSize, nearlyZero), width = height * aspect();
    return Orthographic({-width, -height, width * 2, height * 2}, nearClipPlane, farClipPlane);
  }
  return Perspective(fieldOfView, aspect(), nearClipPlane, farClipPlane);
}

void Camera::SetProjectionMatrix(const Matrix4x4& matrix) {
  ownProjection = matrix;
  hasOwnProjection = true;
}

Vector3 Camera::WorldToViewportPoint(Vector3 world) const {
  const Vector3 seen = worldToCameraMatrix().MultiplyPoint(world);
  const Vector4 clip = projectionMatrix() * Vector4(seen.x, seen.y, seen.z, 1);
  // Keeps the division finite for points in the camera's own plane. Larger negative values keep
  // their sign.
  const float w = std::abs(clip.w) > nearlyZero ? clip.w : nearlyZero;
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorldPoint(Vector3 point) const {
  const Matrix4x4 projection = projectionMatrix();
  // The clip depth that belongs to this distance.
  const Vector4 onAxis = projection * Vector4(0, 0, point.z, 1);
  // Multiplying by w undoes the division in WorldToViewportPoint, so the inverse matrix gets a
  // real clip position.
  const float w = std::abs(onAxis.w) > nearlyZero ? onAxis.w : nearlyZero;
  const Vector4 seen = GeneralInverse(projection) * Vector4((point.x * 2 - 1) * w, (point.y * 2 - 1) * w, onAxis.z, w);
  const Matrix4x4 toWorld = Matrix4x4::Trs(transform().position(), transform().rotation(), {1, 1, 1});
  return toWorld.MultiplyPoint({seen.x, seen.y, seen.z});
}

Vector3 Camera::ScreenToViewportPoint(Vector3 point) const {
  const Rect pixels = pixelRect();
  // At least 1, as an empty pixelRect would divide by zero.
  return {(point.x - pixels.x) / std::max(pixels.width, 1.0f), (point.y - pixels.y) / std::max(pixels.height, 1.0f),
          point.z};
}

Vector3 Camera::ViewportToScreenPoint(Vector3 point) const {
  const Rect pixels = pixelRect();
  return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Ray Camera::ViewportPointToRay(Vector3 point) const {
  // Two depths on the same viewport point give the direction under either projection; the z passed
  // in is ignored.
  const Vector3 from = ViewportToWorldPoint({point.x, point.y, nearClipPlane});
  const Vector3 to = ViewportToWorldPoint({point.x, point.y, nearClipPlane + 1});
  return {from, (to - from).Normalized()};
}

bool Camera::Sees(const Bounds& box) const { return Frustum(projectionMatrix() * worldToCameraMatrix()).Touches(box); }

}  // namespace zarn
