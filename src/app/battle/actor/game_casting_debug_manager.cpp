/*
 * Draws rays and moving boxes as coloured markers that vanish after a short time. A debug call
 * first checks whether its kind is wanted, then Draw takes a marker from the idle pool or clones
 * the template, places it and starts its timer. Update counts the timers down and puts finished
 * markers back into the pool. Awake has to run before a marker is cloned, because the parent it
 * makes is dereferenced there.
 */
#include "app/battle/actor/game_casting_debug_manager.h"

#include <cmath>
#include <numbers>

#include "app/battle/actor/boxes_manager2d.h"
#include "engine/core/frame_time.h"
#include "engine/gfx/renderer.h"
#include "engine/ui/graphics/mesh_text.h"
#include "math/physics/layer_helper.h"

namespace zarn {
namespace {

using Mask = LayerHelper::LayerMaskEx;
using DrawType = ActorBox2D::DebugDrawObjectType;

constexpr float shownFor = 0.5f, rayHeight = 0.05f;
constexpr size_t mostIdle = 10000;
constexpr int32_t behitOrder = 999;

// The wanted kinds are bit flags, so several can be on at once. Without a living BoxesManager2D
// nothing is drawn.
bool IsWanted(DrawType type) {
  return BoxesManager2D::WeakInstance() &&
         (static_cast<int32_t>(ActorBox2D::DebugDrawType()) & static_cast<int32_t>(type)) != 0;
}

// Straight up and straight down both give 90, left and right both 0. That is enough for a
// rectangle, which covers the same area after half a turn. A direction of (1, 1) gives 45.
float AngleOf(Vector2 direction) {
  if (direction.x == 0) return 90;
  if (direction.y == 0) return 0;
  return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>;
}

std::string LayerNames(int32_t layerMask) {
  const std::pair<int32_t, const char*> names[] = {
      {Mask::HitBox, "HitBox"}, {Mask::BehitBox, "BeHitBox"}, {Mask::Default, "Default"}, {Mask::Passable, "Passable"},
      {Mask::Solid, "Solid"},   {Mask::AirWall, "AirWall"},   {Mask::Bounds, "Bounds"}};
  std::string text = "Layers:\n";
  for (const auto& [mask, name] : names) {
    if ((layerMask & mask) != 0) text.append(name).append("\n");
  }
  return text;
}

// The first match wins: a mask with both HitBox and BehitBox gets the HitBox colour. Bounds has
// its own colour as long as no ground layer is in the mask, and whatever remains, even an empty
// mask, falls through to the last one.
Color TintOf(int32_t layerMask) {
  const auto color = [](float r, float g, float b) { return Color(r / 255, g / 255, b / 255, 128 / 255.0f); };
  const int32_t ground = Mask::Default | Mask::Passable | Mask::Solid | Mask::AirWall;
  if ((layerMask & Mask::HitBox) != 0) return color(50, 175, 50);
  if ((layerMask & Mask::BehitBox) != 0) return color(175, 50, 50);
  if ((layerMask & ground) == 0 && (layerMask & Mask::Bounds) != 0) return color(150, 50, 150);
  return color(50, 50, 200);
}

}  // namespace

void GameCastingDebugManager::Awake() { parent = GameObject::Create("GameCastingDebugBoxParent"); }

void GameCastingDebugManager::DebugRayCast(Vector2 from, Vector2 direction, float maxDistance, int32_t layerMask,
                                           const List<Vector2>&) {
  if (IsWanted(DrawType::RayCast)) Draw(from, direction, maxDistance, rayHeight, layerMask);
}

void GameCastingDebugManager::DebugBoxCast(Vector2 from, Vector2 size, float, Vector2 direction, float distance,
                                           int32_t layerMask) {
  if (IsWanted(DrawType::BoxCast)) Draw(from, direction, distance, size.y, layerMask);
}

Ptr<GameObject> GameCastingDebugManager::TakeMarker() {
  // A pooled marker may have been destroyed in the meantime, so empty entries are thrown away
  // until a living one turns up.
  while (!idle.empty()) {
    const Ptr<GameObject> marker = idle.back();
    idle.pop_back();
    if (marker) return marker;
  }
  return markerTemplate ? NamedObject::Instantiate(markerTemplate, &parent->transform()) : nullptr;
}

void GameCastingDebugManager::Draw(Vector2 from, Vector2 direction, float distance, float height, int32_t layerMask) {
  const Ptr<GameObject> marker = TakeMarker();
  if (!marker) return;
  marker->SetActive(true);
  BoxTimerList.push_back({marker, shownFor});
  // Markers are placed by their middle and stretched to the full distance: from (0, 0) along (1,
  // 0) for 4 the middle is (2, 0). This counts on a direction of length 1.
  const Vector2 center = from + direction * (distance / 2);
  marker->transform().SetPosition({center.x, center.y, 0});
  marker->transform().SetLocalScale({distance, height, 1});
  marker->transform().SetRotation(Quaternion::AroundZ(AngleOf(direction)));
  // The search includes inactive objects, since an earlier use may have switched the label off.
  if (const Ptr<MeshText> label = marker->GetComponentInChildren<MeshText>(true)) {
    label->gameObject().SetActive(showLayerText);
    label->SetText(LayerNames(layerMask));
  }
  if (const Ptr<Renderer> renderer = marker->GetComponentInChildren<Renderer>()) {
    if (const Ref<Material> material = renderer->material()) material->SetColor("_TintColor", TintOf(layerMask));
    if ((layerMask & Mask::BehitBox) != 0) renderer->sortingOrder = behitOrder;
  }
}

void GameCastingDebugManager::Update() {
  // The predicate also does the clean-up: returning true drops the entry, after its object was
  // hidden and pooled. An object that is already gone is dropped without touching the pool.
  std::erase_if(BoxTimerList, [this](Marker& marker) {
    marker.TimeLeft -= FrameTime::deltaTime;
    if (marker.Object && marker.TimeLeft > 0) return false;
    if (!marker.Object) return true;
    marker.Object->SetActive(false);
    if (idle.size() < mostIdle) idle.push_back(marker.Object);
    else NamedObject::Destroy(marker.Object);
    return true;
  });
}

}  // namespace zarn
