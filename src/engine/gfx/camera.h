#pragma once

#include "engine/gfx/color.h"
#include "engine/gfx/texture.h"
#include "engine/scene/component.h"

namespace zarn {

struct Ray {
  Vector3 origin;
  Vector3 direction;  // of length 1
  Vector3 GetPoint(float distance) const { return origin + direction * distance; }
};

enum class CameraClearFlags { Color = 2, Depth = 3, Nothing = 4 };

// What counts as the distance of something that is seen through others: straight to it, or along the camera's view
// only. Default: what fits to the projection.
enum class TransparencySortMode { Default, Perspective, Orthographic };
// Whether what can't be seen through is drawn from the front to the back, which saves pixels.
enum class OpaqueSortMode { Default, FrontToBack, NoDistanceSort };

// Looks along its Z axis. Screen points count pixels of the whole target from the lower left, viewport points
// go from 0 to 1 within the camera's own part of it; their z is the distance from the camera in units.
class Camera : public Component {
 public:
  int cullingMask = -1;     // of object layers
  Rect rect{0, 0, 1, 1};    // its part of the target
  float depth = 0;          // lower ones draw first
  CameraClearFlags clearFlags = CameraClearFlags::Color;
  Color backgroundColor{0, 0, 0, 0};
  bool orthographic = false;
  float orthographicSize = 5;  // half the height of what it sees
  float fieldOfView = 60;      // vertical, in degrees
  float nearClipPlane = 0.3f;
  float farClipPlane = 1000;
  Ref<RenderTexture> targetTexture;  // none: the screen
  TransparencySortMode transparencySortMode = TransparencySortMode::Orthographic;
  OpaqueSortMode opaqueSortMode = OpaqueSortMode::Default;

  // Of its part of the target, unless it was set.
  PROPERTY float aspect() const;
  void SetAspect(float aspect) { ownAspect = aspect; }
  void ResetAspect() { ownAspect = 0; }
  PROPERTY Rect pixelRect() const;
  PROPERTY int pixelWidth() const { return static_cast<int>(pixelRect().width); }
  PROPERTY int pixelHeight() const { return static_cast<int>(pixelRect().height); }

  PROPERTY Matrix4x4 worldToCameraMatrix() const;
  // To clip space; computed from the values above, unless it was set.
  PROPERTY Matrix4x4 projectionMatrix() const;
  void SetProjectionMatrix(const Matrix4x4& matrix);
  void ResetProjectionMatrix() { hasOwnProjection = false; }

  Vector3 WorldToViewportPoint(Vector3 world) const;
  Vector3 WorldToScreenPoint(Vector3 world) const { return ViewportToScreenPoint(WorldToViewportPoint(world)); }
  Vector3 ViewportToWorldPoint(Vector3 point) const;
  Vector3 ScreenToWorldPoint(Vector3 point) const { return ViewportToWorldPoint(ScreenToViewportPoint(point)); }
  Vector3 ScreenToViewportPoint(Vector3 point) const;
  Vector3 ViewportToScreenPoint(Vector3 point) const;
  Ray ViewportPointToRay(Vector3 point) const;  // begins at the near plane
  Ray ScreenPointToRay(Vector3 point) const { return ViewportPointToRay(ScreenToViewportPoint(point)); }

  HIDDEN bool Sees(const Bounds& box) const;

  // The enabled one whose object has the tag "MainCamera"; null without one.
  static Ptr<Camera> main();
  // The enabled ones in the order of drawing.
  static std::vector<Ptr<Camera>> allCameras();

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  float ownAspect = 0;
  Matrix4x4 ownProjection;
  bool hasOwnProjection = false;
};

}  // namespace zarn
