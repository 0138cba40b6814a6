/*
 * Fits topmost canvases to their picture and gathers what is drawn below them. Setters of mode,
 * camera, distance and scale fit at once; those of sorting only set a mark. A marked canvas is
 * arranged when Items or ArrangeAll next asks: a CanvasSetting goes down the tree, each part
 * changes it or takes it over, and the items come out in hierarchy order.
 */
#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/gfx/camera.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/sorting_layer.h"
#include "engine/scene/ancestry.h"
#include "engine/scene/game_object.h"
#include "engine/ui/canvas_item.h"
#include "engine/ui/canvas_scaler.h"
#include "engine/ui/role.h"

namespace zarn {
namespace {

// All that have been active, in the order of creation.
std::vector<Canvas*>& Awoken() {
  static std::vector<Canvas*> canvases;
  return canvases;
}

template <class F> void VisitParts(const GameObject& object, F&& visit) {
  object.VisitComponents(SearchIn::Self, true, [&](Component& component) {
    if (auto* part = RoleOf<CanvasPart>(component)) visit(*part);
    return false;
  });
}

// `setting` is a copy, so what an object changes reaches its children but not its siblings. All
// parts change it before one takes it; otherwise an item would miss a group that comes later among
// the components of its object. Parents are collected before their children.
void ArrangeBelow(const GameObject& object, CanvasSetting setting, std::vector<CanvasItem*>& items) {
  VisitParts(object, [&](CanvasPart& part) { part.Change(setting); });
  VisitParts(object, [&](CanvasPart& part) { part.Take(setting, items); });
  const Transform& transform = object.transform();
  const int count = transform.childCount();
  for (int i = 0; i < count; ++i) {
    const GameObject& child = transform.GetChild(i)->gameObject();
    if (child.activeSelf()) ArrangeBelow(child, setting, items);
  }
}

}  // namespace

void Canvas::SetMode(CanvasMode mode) {
  ownMode = mode;
  Fit();
}
void Canvas::SetWorldCamera(Ptr<Camera> worldCamera) {
  camera = worldCamera;
  Fit();
}
void Canvas::SetPlaneDistance(float planeDistance) {
  distance = planeDistance;
  Fit();
}
void Canvas::SetScaleFactor(float factor) {
  // Written as a negation so that NaN is refused too.
  if (!(factor > 0) || !std::isfinite(factor)) {
    throw ArgumentError("a canvas can't have the scale factor " + std::to_string(factor));
  }
  scale = factor;
  Fit();
}

void Canvas::SetOverrideSorting(bool own) {
  hasOwnSorting = own;
  MarkChanged(*this);
}
void Canvas::SetSortingLayerID(int id) {
  layerID = id;
  MarkChanged(*this);
}
void Canvas::SetSortingOrder(int newOrder) {
  order = newOrder;
  MarkChanged(*this);
}
int Canvas::sortingLayerValue() const { return SortingLayer::GetLayerValueFromID(layerID); }

Ptr<Canvas> Canvas::rootCanvas() const {
  // Stores the present version and compares the one from the last search, so the walk is repeated
  // only after Ancestry has changed. The visitor doesn't stop at a canvas, so the last one found
  // stays.
  if (std::exchange(topVersion, Ancestry::version) == Ancestry::version) return top;
  top = nullptr;
  VisitComponents(SearchIn::Parents, true, [&](Component& component) {
    if (auto* canvas = RoleOf<Canvas>(component)) top = canvas;
    return false;
  });
  return top;
}

bool Canvas::isOverlay() const {
  const Ptr<Canvas> top = rootCanvas();
  return top && top->ownMode != CanvasMode::World && !top->eventCamera();
}

Ptr<Camera> Canvas::eventCamera() const {
  const Ptr<Canvas> top = rootCanvas();
  if (!top || top->ownMode == CanvasMode::Overlay) return nullptr;
  // Camera mode answers even with null, which makes it an overlay; only a canvas in the world
  // falls back to the main camera.
  if (top->camera || top->ownMode == CanvasMode::Camera) return top->camera;
  return Camera::main();
}

Vector2 Canvas::pixelSize() const {
  const Ptr<Camera> seenBy = eventCamera();
  if (seenBy) return seenBy->pixelRect().size();
  return {static_cast<float>(Screen::width()), static_cast<float>(Screen::height())};
}

void Canvas::Fit() {
  const Ptr<RectTransform> rect = gameObject().activeInHierarchy() ? RectOf(*this) : nullptr;
  if (!rect || ownMode == CanvasMode::World || !isRootCanvas()) return;
  const Vector2 pixels = pixelSize();
  if (pixels.x <= 0 || pixels.y <= 0) return;

  Vector3 center(pixels / 2);
  Quaternion turn;
  float unit = scale;  // in the world
  if (camera && ownMode == CanvasMode::Camera) {
    const Transform& eye = camera->transform();
    turn = eye.rotation();
    center = eye.position() + turn * Vector3(0, 0, distance);
    // `fieldOfView` is in degrees, and pi / 360 turns it into half the angle in radians. With 60
    // degrees at distance 100 half the height is about 57.7, so at scale 1 and 1080 pixels a unit
    // is about 0.107 in the world.
    const float halfHeight = camera->orthographic
                                 ? camera->orthographicSize
                                 : distance * std::tan(camera->fieldOfView * std::numbers::pi_v<float> / 360);
    unit *= 2 * halfHeight / pixels.y;
  }
  if (!(unit > 0) || !std::isfinite(unit)) return;
  const Vector2 half(0.5f, 0.5f);
  rect->SetPivot(half);
  // At scale 2 a picture of 1920 x 1080 gives a rectangle of 960 x 540, which the local scale
  // below enlarges again.
  rect->SetPlace(half, half, rect->anchoredPosition(), pixels / scale);
  if (rect->localScale().x != unit) rect->SetLocalScale({unit, unit, unit});
  if (!(rect->rotation() == turn)) rect->SetRotation(turn);
  if (!(rect->position() == center)) rect->SetPosition(center);
}

std::vector<Ptr<Canvas>> Canvas::Roots() {
  std::vector<Ptr<Canvas>> roots;
  for (Canvas* canvas : Awoken()) {
    if (canvas->gameObject().activeInHierarchy() && canvas->isRootCanvas()) roots.push_back(canvas);
  }
  return roots;
}

// Marks every canvas on the way up, as it doesn't know which one is the topmost. A nested one
// keeps its mark until it is arranged itself.
void Canvas::MarkChanged(const SceneItem& item) {
  item.VisitComponents(SearchIn::Parents, true, [](Component& component) {
    if (auto* canvas = RoleOf<Canvas>(component)) canvas->isChanged = true;
    return false;
  });
}

void Canvas::FitAll() {
  for (const Ptr<Canvas>& canvas : Roots()) {
    if (!canvas) continue;
    if (const Ptr<CanvasScaler> scaler = canvas->GetComponent<CanvasScaler>()) scaler->Fit();
    // Needed after the scaler too, which does nothing when its factor stays: from 1920 x 1080 to
    // 2400 x 1080 the factor remains 1, but the rectangle has to grow.
    canvas->Fit();
  }
}

void Canvas::ArrangeAll() {
  for (const Ptr<Canvas>& canvas : Roots()) canvas->ArrangeItems();
}

const std::vector<Ptr<CanvasItem>>& Canvas::Items() {
  ArrangeItems();
  return items;
}

void Canvas::ArrangeItems() {
  if (!isChanged) return;
  // Cleared before the walk, so that a mark set during it counts for the next time.
  isChanged = false;
  std::vector<CanvasItem*> found;
  ArrangeBelow(gameObject(), {}, found);
  items.assign(found.begin(), found.end());
  for (size_t i = 0; i < found.size(); ++i) {
    found[i]->sortingGroup = InstanceId();
    // Counts from 1; an item that has left its canvas has 0.
    found[i]->hierarchyOrder = static_cast<int>(i) + 1;
  }
}

void Canvas::Change(CanvasSetting& setting) {
  // ArrangeItems starts with an empty setting, so the first canvas to see it is the root and
  // always gives its sorting. One further down does so only when it overrides.
  const bool isTop = setting.root == nullptr;
  if (isTop) setting.root = this;
  setting.canvas = this;
  setting.isShown = setting.isShown && enabled();
  if (isTop || hasOwnSorting) {
    setting.sortingLayerID = layerID;
    setting.sortingOrder = order;
  }
}

void Canvas::Awake() {
  Awoken().push_back(this);
  Fit();
}
void Canvas::OnEnable() { MarkChanged(*this); }
void Canvas::OnDisable() { MarkChanged(*this); }
void Canvas::OnDestroy() { std::erase(Awoken(), this); }
void Canvas::OnParentChanged() {
  isChanged = true;
  Fit();
}

}  // namespace zarn
