#pragma once

#include "app/render/pipeline/zarn_render_asset.h"
#include "engine/core/event.h"
#include "engine/gfx/camera.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

class PostProcessStack;

enum class EBloomOverride : int32_t { None = 0, QuickBloom = 1, BloomV2 = 2 };

// Margins that keep the interface clear of a screen's edges, in pixels.
class DeviceLayout : public Object {
 public:
  std::string model;
  int32_t marginLeft = 0;
  int32_t marginRight = 0;
  int32_t marginTop = 0;
  int32_t marginBottom = 0;
};

class RenderManager : public Moxa::Core::SingletonBehaviour<RenderManager>, public Moxa::Core::IAsyncInitSingleton {
 public:
  using DeviceLayoutChangedDelegate = Delegate<void(Ref<zarn::DeviceLayout>)>;  // told null on screens that are not wide

  // Written by the battle and by the interface; both may be missing.
  UNSAVED static inline Ptr<Camera> BattleCamera;
  UNSAVED static inline Ptr<Camera> UICamera;
  UNSAVED static inline bool IsPortrait = false;
  // The quality has changed.
  static inline Event<> OnSettingsApplied;

  UNSAVED bool IsMaleoonGPU = false;
  Event<ResolutionSize> OnScreenResolutionChange;
  Event<float> OnScreenAspectRatioChange;
  Event<Rect> OnBattleCameraViewportChange;
  Event<float> OnBattleCameraAspectRatioChange;
  Event<Rect> OnUICameraViewportChange;
  Event<float> OnUICameraAspectRatioChange;
  bool EnablePartialPP = false;
  bool EnableSceneReflect = false;
  bool EnableShadowCaster = true;
  Ptr<PostProcessStack> GlobalPP;
  Ptr<GameObject> AntiAliasing;

  Task<> InitAsync() override;

  PROPERTY static Ptr<ZarnRenderPipeline> Pipeline();
  PROPERTY float Tick() const { return m_renderTimeElapse; }  // seconds, for shaders
  PROPERTY float RenderTimeScale() const { return m_renderTimeScale; }
  void SetRenderTimeScale(float scale) { m_renderTimeScale = scale; }
  void ResetTime() { m_renderTimeElapse = 0; }
  PROPERTY static float ScreenAspectRatio();

  PROPERTY static float MaxMarginPortionX();  // the largest side margin, as a part of the width
  PROPERTY Ref<zarn::DeviceLayout> DeviceLayout() const;
  void SetDeviceLayout(Ref<zarn::DeviceLayout> layout);
  PROPERTY float DeviceLayoutPortionX();  // 0 to 1 of the largest margin
  void SetDeviceLayoutPortionX(float portion);
  // A new subscriber is told at once.
  void AddOnDeviceLayoutChanged(DeviceLayoutChangedDelegate handler);
  void RemoveOnDeviceLayoutChanged(const DeviceLayoutChangedDelegate& handler);
  static Ref<zarn::DeviceLayout> GetDeviceLayoutByPortionX(float portion);
  static Ref<zarn::DeviceLayout> GetDeviceLayoutFromCache();
  static Ref<zarn::DeviceLayout> GetDeviceLayout();
  static Ref<zarn::DeviceLayout> TryGetDeviceLayoutDefault();
  static std::string GetDeviceMode();

  void ApplySettings(Ref<ZarnRenderAsset::Settings> settings);
  void UpdateBloomSettings(Ref<ZarnRenderAsset::Settings> settings);
  void SetBloomMode(bool isV2) { SetBloomOverride(isV2 ? EBloomOverride::BloomV2 : EBloomOverride::QuickBloom); }
  void SetBloomMode(EBloomOverride mode) { SetBloomOverride(mode); }
  void EnabelGlobalPP(bool enabled);
  void EnableAntiAliasing(bool enabled);
  static bool IsInHalfRateShading();  // whether the device shades neighbouring pixels together

 protected:
  void Update() override;

 private:
  // What is watched of a camera, and who is told.
  struct Viewport {
    Rect known;
    void Check(const Ptr<Camera>& camera, Event<Rect>& changed, Event<float>& aspectChanged);
  };

  void SetBloomOverride(EBloomOverride mode);
  void CheckScreen();

  Ref<zarn::DeviceLayout> m_deviceLayout;
  Event<Ref<zarn::DeviceLayout>> m_onDeviceLayoutChanged;
  float m_prevLayoutPortionX = 0;
  float m_renderTimeElapse = 0;
  float m_renderTimeScale = 1;
  ResolutionSize m_prevResolution;
  Viewport battleViewport, uiViewport;
  EBloomOverride _bloomOverride = EBloomOverride::QuickBloom;
};

}  // namespace zarn
