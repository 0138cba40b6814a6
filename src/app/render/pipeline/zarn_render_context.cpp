/*
 * Packs light directions into colors, and sorts the lists in which objects announce themselves to
 * the pipeline. Both sorted getters go through SortPending, which orders the context's own list
 * and hands out a view of it. ClearPerCameraData empties the lists that are filled anew for a
 * camera and leaves the others alone.
 */
#include "app/render/pipeline/zarn_render_context.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/render/pipeline/grab_pass.h"
#include "app/render/pipeline/scene_blur.h"

namespace zarn {

namespace {

constexpr float degree = std::numbers::pi_v<float> / 180;

// What has ended comes first. The numbers are asked once for each, and may run code of the game.
template <class T, class Number>
bool SortPending(std::vector<Ptr<T>>& pending, std::span<const Ptr<T>>& sorted, Number number) {
  // A view of the vector itself, so it shows the order that the sort below makes. Adding to the
  // list afterwards can leave it dangling.
  sorted = pending;
  if (pending.empty()) return false;
  // Null entries rank as (0, 0), before a live one with (1, -5), whatever its number. Equal ranks
  // keep the order in which they were announced.
  const auto rank = [&](const Ptr<T>& entry) { return entry ? std::pair(1, number(*entry)) : std::pair(0, 0); };
  std::stable_sort(pending.begin(), pending.end(), [&](const Ptr<T>& a, const Ptr<T>& b) { return rank(a) < rank(b); });
  return true;
}

}  // namespace

void ClearColors::SetLightDir(Vector2 direction) {
  // Maps -1 to 1 onto 0 to 1, as a color needs it: (0, -1) is stored as (0.5, 0). LightDir
  // reverses this.
  LightInfo.r = direction.x * 0.5f + 0.5f;
  LightInfo.g = direction.y * 0.5f + 0.5f;
}

void ClearColors::SetLightAngle(float degrees) { SetLightDir({std::sin(degrees * degree), std::cos(degrees * degree)}); }

float ClearColors::LightAngle() const {
  const Vector2 direction = LightDir();
  const float length = std::sqrt(direction.x * direction.x + direction.y * direction.y);
  // Against (0, -1), without a sign.
  const float angle = length < 1e-15f ? 0 : std::acos(std::clamp(-direction.y / length, -1.0f, 1.0f)) / degree;
  // The acos can't tell left from right, so the sign of x does: (1, 0) gives 180 - 90 = 90 and
  // (-1, 0) gives 270. An angle set as 0 comes back as 360, and a direction without length gives
  // 180.
  return (direction.x <= 0 ? angle : -angle) + 180;
}

Ref<ZarnRenderContext> ZarnRenderContext::Current() {
  if (!current) current = MakeRef<ZarnRenderContext>();
  return current;
}

void ZarnRenderContext::ClearPerCameraData() {
  PendingGrabPass.clear();
  ShadowedLights.clear();
}

bool ZarnRenderContext::GetSortedGrabPass(std::span<const Ptr<GrabPass>>& sorted) {
  return SortPending(PendingGrabPass, sorted, [](GrabPass& grab) { return grab.renderQueue(); });
}

bool ZarnRenderContext::GetSotrtedSceneBlur(std::span<const Ptr<SceneBlur>>& sorted) {
  return SortPending(PendingSceneBlur, sorted, [](SceneBlur& blur) { return int32_t{blur.GrabAfterSortingLayer}; });
}

}  // namespace zarn
