#pragma once

#include <string>

#include "app/battle/camera/camera_params.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/gfx/texture.h"
#include "engine/scene/component.h"

namespace zarn {

// How a stage looks, and what it wants of the camera. It stands on what is seen of the stage. The last one that
// was updated holds for all shaders.
class MapData : public Component {
 public:
  static constexpr int32_t CurvePrecision = 64;

  std::string ResName;  // its style
  Ref<ClearColors> RoleClearColors = MakeRef<ClearColors>();  // where no light reaches: of fighters, and of the rest
  Ref<ClearColors> SceneClearColors = MakeRef<ClearColors>();
  AnimationCurve EmissionRemap{{{0, 0, 1, 1}, {1, 1, 1, 1}}};
  AnimationCurve WindX = AnimationCurve::Linear(0, 0.5f, 1, 0.5f), WindY = WindX;
  float WindGlobalStrength = 1, WindTimeScale = 1;
  Ref<Texture2D> SkyBoard;
  UNSAVED Ref<Texture2D> m_Texture, _windTex;
  bool EnableFog = false;
  Ref<Texture2D> FogTex;
  float FogIntensity = 10, FogOffset = 0;
  Color FogColor{0, 0, 0, 0};
  Ref<CameraExParam> CameraParam = MakeRef<CameraExParam>();
  UNSAVED int32_t m_instanceId = 0;

  void UpdateMapData();
  Ref<Texture2D> UpdateCurveTexture();
  void UpdateWindTexture();
  void ForceSetCameraMapParam();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override { UpdateMapData(); }
  HIDDEN void OnDestroy() override;
};

}  // namespace zarn
