#pragma once

#include <array>
#include <memory>

#include "app/render/pipeline/zarn_render_asset.h"

namespace zarn {

class ClearColors;
class ZarnRenderPipeline;

// Bits of Renderer::renderingLayerMask, besides the first.
struct HIDDEN LightLayer {
  static constexpr uint32_t Role = 1u << 30;   // lights fighters
  static constexpr uint32_t Scene = 1u << 31;  // lights the stage
};

// What lights do to a picture, in eight small textures that lit shaders read: direction and emission, brightness,
// highlight and ambient colour, for fighters and for the stage.
class HIDDEN LightingBase {
 public:
  static constexpr const char* LightMap = "LIGHT_INFO";
  static constexpr const char* BrightMap = "BRIGHT_INFO";
  static constexpr const char* HighLightMap = "HIGH_LIGHT_INFO";
  static constexpr const char* AmbientMap = "AMBIENT_INFO";
  static constexpr const char* MRTLightMap = "MRT_LIGHT_MAP";

  // The maps in the order of their modes above, and with what they begin.
  struct Group {
    std::array<PropertyId, 4> maps;
    uint32_t layer;
  };
  using Colors = std::array<Color, 4>;

  // Null when there are to be no lights.
  static std::unique_ptr<LightingBase> CreateLighting(const ZarnRenderAsset::Settings& settings);
  virtual ~LightingBase() = default;

  void DrawLightMap(const ZarnRenderPipeline& pipeline, const CullResults& seen, RenderContext& context);
  static void Disable(CommandBuffer& buffer);  // for a camera without lights
  static ResolutionSize SizeOf(float width, float height, int32_t percent);  // of a map for such a viewport

 protected:
  LightingBase();
  virtual void DrawGroup(const Group& group, const Colors& colors, const CullResults& seen, RenderContext& context) = 0;

  void ClearMap(PropertyId map, Color color);
  void SetLightMode(const char* keyword);
  void DrawLights(const Group& group, const CullResults& seen, RenderContext& context);

  CommandBuffer renderBuffer{"Lighting"};

 private:
  void Prepare(const ZarnRenderPipeline& pipeline, Device& device);

  std::string lastKeyword;
};

}  // namespace zarn
