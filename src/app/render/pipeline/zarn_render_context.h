#pragma once

#include <span>
#include <vector>

#include "engine/core/event.h"
#include "engine/gfx/renderer.h"

namespace zarn {

class Camera;
class GrabPass;
class RenderContext;
class SceneBlur;
class UIPostProcess;
class ZarnShadowedLight;

// What light maps hold where no light reaches.
class ClearColors : public Object {
 public:
  Color LightInfo{0.5f, 0.5f, 0, 0};  // direction in red and green, emission of everything in blue
  Color Highlight{0, 0, 0, 1};
  Color Bright{0, 0, 0, 1};
  Color Ambient{0.5f, 0.5f, 0.5f, 1};

  PROPERTY Vector2 LightDir() const { return {LightInfo.r * 2 - 1, LightInfo.g * 2 - 1}; }
  void SetLightDir(Vector2 direction);
  PROPERTY float LightAngle() const;  // in degrees, above 0 and up to 360
  void SetLightAngle(float degrees);
  PROPERTY float Emission() const { return LightInfo.b; }
  void SetEmission(float emission) { LightInfo.b = emission; }
};

struct ShadowedLight {
  Ptr<ZarnShadowedLight> Light;
  Ptr<zarn::Renderer> Renderer;
};

// What objects tell the pipeline, and what it tells others.
class ZarnRenderContext : public Object {
 public:
  using Cameras = std::span<const Ptr<Camera>>;
  using RenderPipelineEvent = Event<RenderContext&, Cameras>;

  PROPERTY static Ref<ZarnRenderContext> Current();  // made when somebody first asks
  static void CleanUp() { current = nullptr; }

  // Around a frame whose first camera belongs to the game.
  HIDDEN RenderPipelineEvent BeforeCameraRender, AfterCameraRender, AfterSubmit;

  Ref<Texture> SkyBoard;  // the sky of the present map
  Ref<ClearColors> RoleClearColors = MakeRef<ClearColors>();
  Ref<ClearColors> SceneClearColors = MakeRef<ClearColors>();

  // These announce themselves for the camera that is about to draw.
  std::vector<zarn::ShadowedLight> ShadowedLights;
  std::vector<Ptr<GrabPass>> PendingGrabPass;
  // These are there for as long as they are enabled.
  std::vector<Ptr<UIPostProcess>> PendingUIPostProcess;
  std::vector<Ptr<SceneBlur>> PendingSceneBlur;

  void AppendGrabpass(Ptr<GrabPass> grabPass) { PendingGrabPass.push_back(std::move(grabPass)); }
  void ClearPerCameraData();
  // False when there is none. By queue, and by the layer after which they blur.
  HIDDEN bool GetSortedGrabPass(std::span<const Ptr<GrabPass>>& sorted);
  HIDDEN bool GetSotrtedSceneBlur(std::span<const Ptr<SceneBlur>>& sorted);

 private:
  static inline Ref<ZarnRenderContext> current;
};

}  // namespace zarn
