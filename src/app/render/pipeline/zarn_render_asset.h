#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/render/map_lod.h"
#include "app/render/resolution_size.h"
#include "app/render/vfx_hub_lod.h"
#include "engine/gfx/material.h"
#include "engine/gfx/pipeline_asset.h"
#include "engine/gfx/render_context.h"

namespace zarn {

class ZarnRenderPipeline;

// How light maps are drawn: one by one, or all at once in one of two ways.
enum class MRTType : int32_t { None = 0, V1 = 1, V2 = 2 };
enum class FullScreenMode : int32_t { ExclusiveFullScreen = 0, FullScreenWindow = 1, MaximizedWindow = 2, Windowed = 3 };

// What the game is drawn with, and the quality that this device and its player have chosen.
class ZarnRenderAsset : public PipelineAsset {
 public:
  struct RefreshRate {
    int32_t numerator = 60;
    int32_t denominator = 1;
    bool operator==(const RefreshRate&) const = default;
  };

  class DebugSettings : public Object {
   public:
    bool TexelDensity = false;
    float CameraNearClipOverride = 0;
  };

  class Settings : public Object {
   public:
    Ref<DebugSettings> debug = MakeRef<DebugSettings>();
    std::string Name = "High";
    int32_t PerformanceLevel = 0;  // of the device: 1 to 3
    bool LockPCMaxFrameRate = false;
    int32_t PCMaxFrameRate = 60;
    int32_t Bloom = 1;
    bool DynamicBatching = true;
    bool Instancing = true;
    bool ActorBilinear = false;
    bool UseGrabPass = false;
    bool SrpBatch = true;
    bool PreZPass = true;
    bool VSync = true;
    FullScreenMode FullScreen = FullScreenMode::ExclusiveFullScreen;
    bool ScenePostProcessing = true;
    int32_t Brightness = 50, Saturation = 50, Contrast = 50, Gamma = 50;
    VFXHubLOD EffectLevel = VFXHubLOD::Max;
    VFXHubLOD RoleEffectLevel = VFXHubLOD::Max;
    VFXHubLOD HitEffectLevel = VFXHubLOD::Max;
    VFXHubLOD BenedictionEffectLevel = VFXHubLOD::Max;
    VFXHubLOD PveTeammateEffectLevel = VFXHubLOD::Max;  // Max: as they are
    int32_t PveTeammateEffectHide = 0;                  // 1: teammates' effects are hidden
    MapLOD MapLod = MapLOD::L0;
    zarn::MapPlatform MapPlatform = zarn::MapPlatform::None;
    int32_t Criteria = SortTransparent;
    UNSAVED ResolutionSize ScreenResolution;
    ResolutionSize Resolution{1280, 720};
    std::vector<ResolutionSize> WindowResolutions;
    int32_t TargetFpsLevel = 1;  // 31, 75 or 145 frames a second
    bool Lighting = true;
    int32_t LightMapResolution = 50;  // percent of the picture

    static inline std::vector<ResolutionSize> Resolutions;  // one for each level, once they are known
    static inline std::vector<RefreshRate> AvaliableRefreshRates;
    static inline ResolutionSize MaxRenderSize;

    void Init(Ptr<ZarnRenderAsset> renderAsset);
    void ApplyVsyncAndFrameRate();
    SAVED PROPERTY int32_t ResolutionLevel() const;
    void SetResolutionLevel(int32_t level);
    SAVED PROPERTY MRTType MRTLighting() const { return m_MRTLighting; }
    void SetMRTLighting(MRTType type);
    PROPERTY static double MaxRefreshRate();
    ResolutionSize GetRenderSizeMobile() const;
    HIDDEN ResolutionSize GetPcRenderSize(Vector2& screenScale, Vector2& screenOffset) const;
    // How much of a screen a picture fills whose width is at least and at most so many times its height.
    HIDDEN static ResolutionSize StrictResolution(ResolutionSize size, float maxRatio, float minRatio, Vector2& screenScale,
                                                  Vector2& screenOffset);
    Ref<Settings> Clone() const;

   private:
    static void ReadDisplay(const ZarnRenderAsset& renderAsset);

    int32_t m_resolutionLevel = 1;
    MRTType m_MRTLighting = MRTType::V1;
  };

  static constexpr bool IsEditor = false;
  static constexpr bool BackBufferAsFinal = true;

  Ref<Material> ClearMRT;
  std::vector<float> ResolutionTiers;  // parts of the largest size, one for each level
  int32_t MaxScreenWidth = 2560;
  Ref<Settings> settings = MakeRef<Settings>();

  PROPERTY static Ptr<ZarnRenderAsset> Current();  // null when another pipeline draws
  PROPERTY static int32_t MobileLevel();
  PROPERTY static std::string renderPipelineShaderTag() { return "UniversalPipeline"; }
  PROPERTY Ptr<ZarnRenderPipeline> Pipeline() const;
  PROPERTY std::optional<std::string> SettingsFilePath() const;  // none without a player

  HIDDEN Ref<zarn::Pipeline> CreatePipeline() override;
  Ref<Settings> LoadSettings();
  bool Apply(Ref<Settings> settings);  // saves them, and begins a new pipeline
  void Save();
  void Load();
  float GetRenderScale(int32_t level) const;
  static ResolutionSize GetMobileResolution(int32_t level);
  static int32_t GetPerformanceLevel();
  static void PrintResolutions();
  static ResolutionSize GetMainGameViewSize();

 private:
  Ref<ZarnRenderPipeline> m_pipeline;
  static inline Ref<Settings> _cachedSettings;  // from Apply to the next pipeline
};

}  // namespace zarn
