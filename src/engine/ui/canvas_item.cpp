/*
 * Connects what is drawn on a canvas with the renderer. Arranging a canvas calls Take, which
 * stores the canvases, sorting and group values that Describe and the hit tests use later. Changes
 * that affect the arrangement mark the canvas, and colour fades run in one shared list that
 * AdvanceFades moves on.
 */
#include "engine/ui/canvas_item.h"

#include <algorithm>

#include "engine/core/frame_time.h"
#include "engine/gfx/camera.h"
#include "engine/scene/game_object.h"

namespace zarn {
namespace {

struct Fade {
  Ptr<CanvasItem> item;
  Color from, to;
  float duration = 0;
  bool ignoresTimeScale = true;
  float passed = 0;
};

std::vector<Fade>& Fades() {
  static std::vector<Fade> fades;
  return fades;
}

}  // namespace

RectTransform& CanvasItem::rectTransform() const { return *RectOf(*this); }
Ptr<Canvas> CanvasItem::canvas() const { return ownCanvas ? ownCanvas : GetComponentInParent<Canvas>(true); }
bool CanvasItem::isShown() const { return isOnShownCanvas && ownCanvas && isActiveAndEnabled(); }

void CanvasItem::CrossFadeColor(Color target, float duration, bool ignoreTimeScale) {
  // An item has one fade at most. The new one starts from the colour that the old one has reached.
  std::erase_if(Fades(), [&](const Fade& running) { return running.item == this; });
  if (duration > 0 && isActiveAndEnabled()) Fades().push_back({this, fade, target, duration, ignoreTimeScale});
  else fade = target;
}

void CanvasItem::CrossFadeAlpha(float alpha, float duration, bool ignoreTimeScale) {
  // Red, green and blue stay as they are now, so a colour fade under way stops there.
  CrossFadeColor(fade.WithAlpha(alpha), duration, ignoreTimeScale);
}

void CanvasItem::AdvanceFades() {
  std::erase_if(Fades(), [](Fade& running) {
    if (!running.item) return true;
    running.passed += running.ignoresTimeScale ? FrameTime::unscaledDeltaTime : FrameTime::deltaTime;
    // CrossFadeColor stores no fade without a duration above 0, so this doesn't divide by zero.
    running.item->fade = Color::Lerp(running.from, running.to, running.passed / running.duration);
    return running.passed >= running.duration;
  });
}

Renderer::Shape CanvasItem::Describe() const {
  if (!isShown()) return {};
  // A fade to 0.5 below a group of 0.5 is drawn with alpha 0.25.
  return {ShownMesh(), transform().localToWorldMatrix(), fade.WithAlpha(fade.a * groupAlpha)};
}

Bounds CanvasItem::LocalBounds() const {
  const Ptr<RectTransform> rect = RectOf(*this);
  if (!rect) return {};
  return {rect->rect().center(), rect->rect().size()};
}

Vector3 CanvasItem::SortPoint() const { return topCanvas ? topCanvas->transform().position() : Renderer::SortPoint(); }

bool CanvasItem::IsOverlay() const { return topCanvas && topCanvas->isOverlay(); }

void CanvasItem::Take(const CanvasSetting& setting, std::vector<CanvasItem*>& items) {
  ownCanvas = setting.canvas;
  topCanvas = setting.root;
  isOnShownCanvas = setting.isShown;
  sortingLayerID = setting.sortingLayerID;
  sortingOrder = setting.sortingOrder;
  sortingGroup = setting.root->InstanceId();
  groupAlpha = setting.alpha;
  areHitsTaken = setting.takesHits;
  // A disabled item still learns its canvas and values, but isn't listed for drawing and hits.
  if (enabled()) items.push_back(this);
}

void CanvasItem::MarkCanvas() {
  // Once arranged, the item knows its topmost canvas and needs no walk through its parents.
  if (topCanvas) topCanvas->MarkChanged();
  else Canvas::MarkChanged(*this);
}

void CanvasItem::OnEnable() {
  Renderer::OnEnable();
  MarkCanvas();
}

void CanvasItem::OnDisable() {
  Renderer::OnDisable();
  MarkCanvas();
}

void CanvasItem::OnParentChanged() {
  // The old canvas has to be marked while `topCanvas` still leads to it; the call at the end then
  // finds the new one.
  MarkCanvas();
  ownCanvas = topCanvas = nullptr;
  sortingGroup = hierarchyOrder = 0;
  Canvas::MarkChanged(*this);
}

}  // namespace zarn
