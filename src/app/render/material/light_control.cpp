/*
 * Moves one hue, saturation and brightness on in each Update and colours all materials below from
 * them, each with its own shift in hue. Materials are looked for in Update until some are found.
 */
#include "app/render/material/light_control.h"

#include <cmath>

#include "engine/gfx/screen.h"
#include "engine/input/touches.h"

namespace zarn {

namespace {

// The floor keeps negative values in range too: -0.25 becomes 0.75.
float Wrapped(float value) { return value - std::floor(value); }

// It may be brighter than white.
Color FromHsv(float hue, float saturation, float value) {
  // With hue 0 the first channel gets distance 2, clamped to 1, and so the full value; the other
  // two get 0 and so value * (1 - saturation), which is red.
  const auto channel = [&](float place) {
    const float distance = std::abs(Wrapped(hue + place) * 6 - 3) - 1;
    return value * (1 + (std::clamp(distance, 0.0f, 1.0f) - 1) * saturation);
  };
  return {channel(1), channel(2.0f / 3), channel(1.0f / 3)};
}

float PaceAfter(float pace) {
  // A pace not listed on the left, such as the initial 0.01, leads to 0.5; touches then go 0.75,
  // 0.1, 0.5 and round again.
  constexpr std::pair<float, float> order[] = {{0.25f, 0.5f}, {0.5f, 0.75f}, {0.75f, 0.1f}, {1.0f, 0.25f}};
  for (const auto& [from, to] : order) {
    if (pace == from) return to;
  }
  return 0.5f;
}

}  // namespace

void LightControl::Start() { Screen::targetFrameRate = 60; }

bool LightControl::FindMaterials() {
  for (const Ptr<MeshRenderer>& renderer : GetComponentsInChildren<MeshRenderer>()) {
    if (const Ref<Material> material = renderer->material()) materials.push_back(material);
  }
  return !materials.empty();
}

void LightControl::Update() {
  const bool isTouched = Plexin::Touches::touchCount() > 0;
  if (isTouched && !wasTouched) dt = PaceAfter(dt);
  wasTouched = isTouched;
  if (materials.empty()) return static_cast<void>(FindMaterials());
  const auto n = static_cast<float>(materials.size());
  // Between the limits the direction stays, so each value swings to and fro and passes a limit by
  // at most about a step before it turns.
  VDir = V > 1.2f ? -1 : V < 0.2f ? 1 : VDir;
  SDir = S > 1 ? -1 : S < 0.5f ? 1 : SDir;
  H = std::fmod(dt / n + H, 1.0f);
  S += dt / n * SDir;
  V += dt / n * VDir;
  for (size_t i = 0; i < materials.size(); ++i) {
    // With stepFactor 1, four materials stand 0, 0.25, 0.5 and 0.75 of the circle ahead of H.
    const Color color = FromHsv(std::fmod(stepFactor * static_cast<float>(i) / n + H, 1.0f), S, V);
    for (const char* name : {"_AmbientColor", "_BrightColor", "_HighlightColor"}) materials[i]->SetColor(name, color);
  }
}

}  // namespace zarn
