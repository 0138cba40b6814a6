#pragma once

#include <array>
#include <memory>

#include "engine/gfx/render_context.h"

namespace zarn {

// How the light maps are filled: one after the other, or all four of a group at once.
enum class MRTType : int32_t { None = 0, V1 = 1, V2 = 2 };

// Bits of Renderer::renderingLayerMask, besides the first.
struct HIDDEN LightLayer {
  static constexpr uint32_t Role = 1u << 30;   // lights fighters
  static constexpr uint32_t Scene = 1u << 31;  // lights the stage
};

// With what the maps of a group begin: direction and emission, brightness, highlight and ambient colour.
using LightMapColors = std::array<Color, 4>;

// What lights do to a picture, in eight small textures that lit shaders read: direction and emission, brightness,
// highlight and ambient colour, for fighters and for the stage.
class HIDDEN LightingBase {
 public:
  static constexpr const char* LightMap = "LIGHT_INFO";
  static constexpr const char* BrightMap = "BRIGHT_INFO";
  static constexpr const char* HighLightMap = "HIGH_LIGHT_INFO";
  static constexpr const char* AmbientMap = "AMBIENT_INFO";
  static constexpr const char* MRTLightMap = "MRT_LIGHT_MAP";

  // A viewport in pixels, and how large the maps are for it, in percent.
  struct Area {
    float width = 0, height = 0;
    int resolution = 50;
  };
  struct Group {
    std::array<PropertyId, 4> maps;
    uint32_t layer;
  };

  // Null when there are to be no lights.
  static std::unique_ptr<LightingBase> CreateLighting(bool hasLights, MRTType type, Device& device);
  virtual ~LightingBase() = default;

  void DrawLightMap(const Area& area, const CullResults& seen, RenderContext& context, const LightMapColors& role,
                    const LightMapColors& scene);
  static void Disable(CommandBuffer& buffer);  // for a camera without lights
  static std::pair<int, int> SizeOf(const Area& area);

 protected:
  explicit LightingBase(Device& device);
  virtual void DrawGroup(const Group& group, const LightMapColors& colors, const CullResults& seen,
                         RenderContext& context) = 0;

  void ClearMap(PropertyId map, Color color);
  void SetLightMode(const char* keyword);
  void DrawLights(const Group& group, const CullResults& seen, RenderContext& context);

  CommandBuffer renderBuffer{"Lighting"};

 private:
  void Prepare(const Area& area);

  TextureFormat format;           // of colours
  TextureFormat directionFormat;  // of the light-info maps
  std::string lastKeyword;
};

}  // namespace zarn
