/*
 * Publishes the look of a stage to the render context and to shader globals, and its camera wishes
 * to the camera manager. The emission and wind curves are baked into textures of one row, which
 * are found again by their global name. Enabling a stage publishes its look anew, so the stage
 * enabled last wins.
 */
#include "app/battle/map/map_data.h"

#include <algorithm>

#include "app/battle/camera/camera_param_mgr.h"
#include "engine/gfx/shader.h"

namespace zarn {
namespace {

// All stages write into the same texture.
Ref<Texture2D> SharedTexture(const char* name, int width, TextureFormat format, Ref<Texture2D>& made) {
  // The texture that shaders already know is used again; `made` is filled only when there was
  // none, or it was of another kind.
  const Ref<Texture> known = Shader::Globals().GetTexture(name);
  if (const Ptr<Texture2D> texture = Cast<Texture2D>(known)) return Ref<Texture2D>(texture);
  made = MakeRef<Texture2D>(width, 1, format);
  made->SetName(name);
  return made;
}

// The part is clamped and then cut, not rounded: 0.5 gives 127.
uint8_t ToByte(float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255); }

}  // namespace

void MapData::Awake() {
  UpdateMapData();
  ForceSetCameraMapParam();
}

void MapData::OnDestroy() {
  // The stored id is the one used in SetMapParam, so only this stage's entry is taken back.
  if (const auto camera = CameraParamMgr::Instance()) camera->UnsetMapParam(m_instanceId, CameraParam);
}

void MapData::ForceSetCameraMapParam() {
  if (m_instanceId == 0) m_instanceId = InstanceId();
  if (const auto camera = CameraParamMgr::Instance()) camera->SetMapParam(m_instanceId, CameraParam);
}

void MapData::UpdateMapData() {
  // Outside a loaded scene nothing may be published, or it would overwrite the look of the stage
  // that is shown.
  if (!gameObject().inLoadedScene()) return;
  const Ref<ZarnRenderContext> shared = ZarnRenderContext::Current();
  shared->RoleClearColors = RoleClearColors;
  shared->SceneClearColors = SceneClearColors;
  shared->SkyBoard = SkyBoard;
  if (EnableFog) Shader::EnableKeyword("_FOG");
  else Shader::DisableKeyword("_FOG");
  Shader::SetGlobalTexture("_EmissionCurve", UpdateCurveTexture());
  UpdateWindTexture();
  Shader::SetGlobalColor("_FogColor", FogColor);
  Shader::SetGlobalTexture("_FogTexture", FogTex);
  Shader::SetGlobalVector("_FogParam", {FogIntensity, FogOffset / 100, 0, 0});
}

Ref<Texture2D> MapData::UpdateCurveTexture() {
  const Ref<Texture2D> texture = SharedTexture("_EmissionCurve", CurvePrecision, TextureFormat::R8, m_Texture);
  for (int i = 0; i < CurvePrecision; ++i) {
    // Samples lie at i / 64, so the last one is at 63 / 64 and the curve's value at 1 is not
    // taken.
    texture->SetPixel(i, 0, {EmissionRemap.Evaluate(static_cast<float>(i) / CurvePrecision), 0, 0, 0});
  }
  return texture;
}

void MapData::UpdateWindTexture() {
  constexpr int width = 128;
  const Ref<Texture2D> texture = SharedTexture("_WindTex", width, TextureFormat::RG16, _windTex);
  texture->wrapMode = TextureWrapMode::Repeat;  // it has one row only
  // Two bytes for each texel, x before y: 256 bytes for 128 texels.
  Bytes pixels;
  for (int i = 0; i < width; ++i) {
    const float time = static_cast<float>(i) / width;
    pixels.push_back(ToByte(WindX.Evaluate(time)));
    pixels.push_back(ToByte(WindY.Evaluate(time)));
  }
  texture->LoadRawTextureData(pixels);
  Shader::SetGlobalTexture("_WindTex", texture);
  Shader::SetGlobalFloat("_WindGlobalStrength", WindGlobalStrength);
  Shader::SetGlobalFloat("_WindTimeScale", WindTimeScale);
}

}  // namespace zarn
