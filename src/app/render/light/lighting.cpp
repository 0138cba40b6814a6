/*
 * Draws the lights into two sets of four maps, one set for roles and one for the scene.
 * DrawLightMap obtains the maps, sets each group's global values and hands the group to DrawGroup,
 * which draws either once per map or once into all four. Commands gather in renderBuffer, and
 * DrawLights executes them before its draw, so whatever a draw depends on has to be recorded ahead
 * of it. CreateLighting picks the variant from the settings.
 */
#include "app/render/light/lighting.h"

#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/shader_id.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "app/render/pipeline/zarn_render_pipeline.h"
#include "engine/core/number.h"

namespace zarn {

namespace {

// The order of light, bright, highlight and ambient has to match modes and the colours in
// DrawLightMap, as they are paired by index. The first map also gets a format of its own in
// Prepare.
const LightingBase::Group roleMaps{
    {PropertyToID("_LightMap"), PropertyToID("_BrightMap"), PropertyToID("_HighlightMap"), PropertyToID("_AmbientMap")},
    LightLayer::Role};
const LightingBase::Group sceneMaps{
    {PropertyToID("_SLightMap"), PropertyToID("_SBrightMap"), PropertyToID("_SHighlightMap"), PropertyToID("_SAmbientMap")},
    LightLayer::Scene};

const PropertyId shadowStrength = PropertyToID("_ShadowStrength");

constexpr const char* modes[] = {LightingBase::LightMap, LightingBase::BrightMap, LightingBase::HighLightMap,
                                 LightingBase::AmbientMap};

// One map after the other.
class NonMRTLighting final : public LightingBase {
 private:
  void DrawGroup(const Group& group, const Colors& colors, const CullResults& seen, RenderContext& context) override {
    for (size_t i = 0; i < group.maps.size(); ++i) {
      // Leaves this map bound as the target, which the draw below relies on.
      ClearMap(group.maps[i], colors[i]);
      SetLightMode(modes[i]);
      DrawLights(group, seen, context);
    }
  }
};

// All four at once.
class MRTLighting final : public LightingBase {
 public:
  // The base constructor has already turned the mode keywords off; this one then stays on for
  // every draw.
  MRTLighting() { SetLightMode(MRTLightMap); }

 private:
  void DrawGroup(const Group& group, const Colors& colors, const CullResults& seen, RenderContext& context) override {
    TargetSetup targets;
    for (size_t i = 0; i < group.maps.size(); ++i) {
      // Each map is cleared by itself because it has its own colour. Binding all of them has to
      // come after the loop, as ClearMap changes the target.
      ClearMap(group.maps[i], colors[i]);
      targets.colors.push_back({group.maps[i]});
    }
    targets.depth = {group.maps[0], LoadAction::DontCare, StoreAction::DontCare};
    renderBuffer.SetTargets(std::move(targets));
    DrawLights(group, seen, context);
  }
};

}  // namespace

std::unique_ptr<LightingBase> LightingBase::CreateLighting(const ZarnRenderAsset::Settings& settings) {
  // Callers have to expect null when lighting is off.
  if (!settings.Lighting) return nullptr;
  if (settings.MRTLighting() == MRTType::None) return std::make_unique<NonMRTLighting>();
  return std::make_unique<MRTLighting>();
}

LightingBase::LightingBase() {
  for (const char* mode : modes) Shader::DisableKeyword(mode);
  Shader::DisableKeyword(MRTLightMap);
}

ResolutionSize LightingBase::SizeOf(float width, float height, int32_t percent) {
  const auto side = [&](float pixels) {
    constexpr int32_t smallest = 32;
    // Rounds down to an even number of at least 32: at 50 percent, 1366 pixels give 682, while 50
    // pixels give 24 and are raised to 32.
    return std::max(TruncToInt32(static_cast<double>(pixels) * percent / 100) & ~1, smallest);
  };
  return {side(width), side(height)};
}

void LightingBase::Prepare(const ZarnRenderPipeline& pipeline, Device& device) {
  const auto choose = [&](TextureFormat wanted) { return device.Supports(wanted) ? wanted : TextureFormat::RGBA32; };
  const TextureFormat colors = choose(TextureFormat::RG11B10Float), directions = choose(TextureFormat::RGB10A2);
  const RectInt& viewport = pipeline.CurrentViewPort;
  const ResolutionSize size =
      SizeOf(static_cast<float>(viewport.width), static_cast<float>(viewport.height), pipeline.Settings->LightMapResolution);
  for (const Group* group : {&roleMaps, &sceneMaps}) {
    for (const PropertyId map : group->maps) {
      renderBuffer.GetTemporary(map, size.width, size.height, 0, FilterMode::Bilinear,
                                map == group->maps[0] ? directions : colors);
    }
  }
}

void LightingBase::DrawLightMap(const ZarnRenderPipeline& pipeline, const CullResults& seen, RenderContext& context) {
  Prepare(pipeline, context.GetDevice());
  const Ref<ZarnRenderContext> shared = ZarnRenderContext::Current();
  for (const auto& [group, begin] :
       {std::pair(&roleMaps, shared->RoleClearColors), {&sceneMaps, shared->SceneClearColors}}) {
    const Colors colors{begin->LightInfo, begin->Bright, begin->Highlight, begin->Ambient};
    // Recorded before DrawGroup so that this group's draws use its own emission and shadow
    // strength; the second group then replaces both.
    renderBuffer.SetGlobal(ShaderID::GlobalEmission, begin->Emission());
    // Shadows fall on the stage: fighters would stand in their own.
    renderBuffer.SetGlobal(shadowStrength, group == &sceneMaps ? 1.0f : 0.0f);
    DrawGroup(*group, colors, seen, context);
  }
  CommandBufferExtensions::Execute(renderBuffer, context);
}

void LightingBase::Disable(CommandBuffer& buffer) {
  for (const Group* group : {&roleMaps, &sceneMaps}) {
    // Goes into the caller's buffer, not renderBuffer, so the maps are replaced when the caller
    // executes it.
    for (const PropertyId map : group->maps) buffer.SetGlobal(map, Ref<Texture>());
  }
}

void LightingBase::ClearMap(PropertyId map, Color color) {
  // The old content needn't be loaded, as the clear replaces it.
  renderBuffer.SetTarget(map, LoadAction::DontCare);
  renderBuffer.Clear(false, true, color);
}

void LightingBase::SetLightMode(const char* keyword) {
  if (lastKeyword == keyword) return;
  // One mode keyword at most is on at a time; before the first call there is none to turn off.
  if (!lastKeyword.empty()) renderBuffer.SetKeyword(lastKeyword, false);
  renderBuffer.SetKeyword(keyword, true);
  lastKeyword = keyword;
}

void LightingBase::DrawLights(const Group& group, const CullResults& seen, RenderContext& context) {
  static const DrawSettings settings{.tags = {"LightMap"}, .sortFlags = SortByLayer | SortByState | SortByPriority};
  CommandBufferExtensions::Execute(renderBuffer, context);
  // The mask limits the draw to renderers in this group's layer, so the same culling results serve
  // both groups.
  context.Draw(seen, settings, {.queueMin = 2501, .rendererMask = group.layer});
}

}  // namespace zarn
