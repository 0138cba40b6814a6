#include "app/render/light/lighting.h"

#include <cmath>

#include "engine/core/number.h"

namespace zarn {

namespace {

const LightingBase::Group role{
    {PropertyToID("_LightMap"), PropertyToID("_BrightMap"), PropertyToID("_HighlightMap"), PropertyToID("_AmbientMap")},
    LightLayer::Role};
const LightingBase::Group scene{
    {PropertyToID("_SLightMap"), PropertyToID("_SBrightMap"), PropertyToID("_SHighlightMap"), PropertyToID("_SAmbientMap")},
    LightLayer::Scene};

constexpr const char* modes[] = {LightingBase::LightMap, LightingBase::BrightMap, LightingBase::HighLightMap,
                                 LightingBase::AmbientMap};

// One map after the other.
class NonMRTLighting final : public LightingBase {
 public:
  explicit NonMRTLighting(Device& device) : LightingBase(device) {}

 private:
  void DrawGroup(const Group& group, const LightMapColors& colors, const CullResults& seen,
                 RenderContext& context) override {
    for (size_t i = 0; i < group.maps.size(); ++i) {
      ClearMap(group.maps[i], colors[i]);
      SetLightMode(modes[i]);
      DrawLights(group, seen, context);
    }
  }
};

// All four at once.
class MRTLighting final : public LightingBase {
 public:
  explicit MRTLighting(Device& device) : LightingBase(device) { SetLightMode(MRTLightMap); }

 private:
  void DrawGroup(const Group& group, const LightMapColors& colors, const CullResults& seen,
                 RenderContext& context) override {
    TargetSetup targets;
    for (size_t i = 0; i < group.maps.size(); ++i) {
      ClearMap(group.maps[i], colors[i]);
      targets.colors.push_back({group.maps[i]});
    }
    targets.depth = {group.maps[0], LoadAction::DontCare, StoreAction::DontCare};
    renderBuffer.SetTargets(std::move(targets));
    DrawLights(group, seen, context);
  }
};

}  // namespace

std::unique_ptr<LightingBase> LightingBase::CreateLighting(bool hasLights, MRTType type, Device& device) {
  if (!hasLights) return nullptr;
  if (type == MRTType::None) return std::make_unique<NonMRTLighting>(device);
  return std::make_unique<MRTLighting>(device);
}

LightingBase::LightingBase(Device& device) {
  const auto choose = [&](TextureFormat wanted) { return device.Supports(wanted) ? wanted : TextureFormat::RGBA32; };
  format = choose(TextureFormat::RG11B10Float);
  directionFormat = choose(TextureFormat::RGB10A2);
  for (const char* mode : modes) Shader::DisableKeyword(mode);
  Shader::DisableKeyword(MRTLightMap);
}

std::pair<int, int> LightingBase::SizeOf(const Area& area) {
  const auto side = [&](float pixels) {
    constexpr int smallest = 32;
    return std::max(TruncToInt32(static_cast<double>(pixels) * area.resolution / 100) & ~1, smallest);
  };
  return {side(area.width), side(area.height)};
}

void LightingBase::Prepare(const Area& area) {
  const auto [width, height] = SizeOf(area);
  for (const Group* group : {&role, &scene}) {
    for (const PropertyId map : group->maps) {
      const bool isDirection = map == group->maps[0];
      renderBuffer.GetTemporary(map, width, height, 0, FilterMode::Bilinear, isDirection ? directionFormat : format);
    }
  }
}

void LightingBase::DrawLightMap(const Area& area, const CullResults& seen, RenderContext& context,
                                const LightMapColors& roleColors, const LightMapColors& sceneColors) {
  Prepare(area);
  static const PropertyId emission = PropertyToID("_GlobalEmission");
  for (const auto& [group, colors] : {std::pair(&role, &roleColors), std::pair(&scene, &sceneColors)}) {
    renderBuffer.SetGlobal(emission, colors->front().b);
    DrawGroup(*group, *colors, seen, context);
  }
  context.Execute(renderBuffer);
  renderBuffer.Reset();
}

void LightingBase::Disable(CommandBuffer& buffer) {
  for (const Group* group : {&role, &scene}) {
    for (const PropertyId map : group->maps) buffer.SetGlobal(map, Ref<Texture>());
  }
}

void LightingBase::ClearMap(PropertyId map, Color color) {
  renderBuffer.SetTarget(map, LoadAction::DontCare);
  renderBuffer.Clear(false, true, color);
}

void LightingBase::SetLightMode(const char* keyword) {
  if (lastKeyword == keyword) return;
  if (!lastKeyword.empty()) renderBuffer.SetKeyword(lastKeyword, false);
  renderBuffer.SetKeyword(keyword, true);
  lastKeyword = keyword;
}

void LightingBase::DrawLights(const Group& group, const CullResults& seen, RenderContext& context) {
  static const DrawSettings settings{.tags = {"LightMap"}, .sortFlags = SortByLayer | SortByState | SortByPriority};
  context.Execute(renderBuffer);
  renderBuffer.Reset();
  context.Draw(seen, settings, {.queueMin = 2501, .rendererMask = group.layer});
}

}  // namespace zarn
