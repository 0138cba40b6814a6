/*
 * Derives each rectangle and position from anchors, pivot, offset and the parent's rectangle. A
 * write goes through Recompute, which walks down the tree with Compute, gathers the rectangles
 * whose size changed and tells their components only once the walk is done. A position written
 * directly goes the other way, into the anchored position. The remaining methods read the results,
 * for corners, bounds and hits by points of the screen.
 */
#include "engine/ui/rect_transform.h"

#include <cmath>

#include "engine/core/log.h"
#include "engine/gfx/camera.h"
#include "engine/scene/game_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/role.h"

namespace zarn {
namespace {

// Code that is told of a new size may write that very size. This often, then it would never end.
constexpr int mostTellings = 4;

bool IsFinite(Vector2 value) { return std::isfinite(value.x) && std::isfinite(value.y); }

bool IsSame(Vector2 a, Vector2 b) { return a.x == b.x && a.y == b.y; }

}  // namespace

Ptr<RectTransform> RectOf(const SceneItem& item) { return RoleOf<RectTransform>(item.transform()); }

void RectTransform::LogRefused() const {
  Log(LogLevel::Warning, "UI", "a value that is no number is refused at " + gameObject().Path());
}

void RectTransform::Write(Vector2& field, Vector2 value) {
  if (!IsFinite(value)) return LogRefused();
  // An equal value ends here, so code that writes the same size again while being told of it
  // starts no new round.
  if (IsSame(field, value)) return;
  field = value;
  Recompute();
}

void RectTransform::SetPlace(Vector2 anchorMin, Vector2 anchorMax, Vector2 anchoredPosition, Vector2 sizeDelta) {
  // Comparing first spares the finite checks for places that stay. A NaN equals nothing, not even
  // itself, so it still gets to the refusal below.
  if (IsSame(anchorMin, ownAnchorMin) && IsSame(anchorMax, ownAnchorMax) && IsSame(anchoredPosition, anchored) &&
      IsSame(sizeDelta, ownSizeDelta)) {
    return;
  }
  if (!(IsFinite(anchorMin) && IsFinite(anchorMax) && IsFinite(sizeDelta) && IsFinite(anchoredPosition)))
    return LogRefused();
  ownAnchorMin = anchorMin;
  ownAnchorMax = anchorMax;
  ownSizeDelta = sizeDelta;
  anchored = anchoredPosition;
  Recompute();
}

void RectTransform::SetAnchoredPosition3D(Vector3 position) {
  Place({localPosition().XY(), position.z});
  SetAnchoredPosition(position.XY());
}

void RectTransform::SetOffsetMin(Vector2 offset) {
  // Moving the lower edge from -50 to -70 at size 100 and pivot 0.5 is a growth of 20: the size
  // becomes 120 and the pivot moves by -10, so the upper edge stays at -10 + 60 = 50.
  const Vector2 growth = offsetMin() - offset;
  SetPlace(ownAnchorMin, ownAnchorMax, anchored - growth * (Vector2(1, 1) - ownPivot), ownSizeDelta + growth);
}

void RectTransform::SetOffsetMax(Vector2 offset) {
  const Vector2 growth = offset - offsetMax();
  // The pivot follows by its own part of the growth, which keeps the lower corner in place.
  SetPlace(ownAnchorMin, ownAnchorMax, anchored + growth * ownPivot, ownSizeDelta + growth);
}

void RectTransform::SetSize(int axis, float size) {
  Vector2 delta = ownSizeDelta;
  // Takes off what the anchors already span: in a parent of 400, anchors at 0.25 and 0.75 span
  // 200, so a size of 150 needs a delta of -50.
  Along(delta, axis) = size - Along(Outer().size(), axis) * Along(ownAnchorMax - ownAnchorMin, axis);
  SetSizeDelta(delta);
}

RectTransform* RectTransform::RectAbove() const {
  const Ptr<Transform> above = parent();
  return above ? RoleOf<RectTransform>(*above) : nullptr;
}
Ptr<RectTransform> RectTransform::parentRect() const { return RectAbove(); }

Rect RectTransform::Outer() const {
  const RectTransform* above = RectAbove();
  return above != nullptr ? above->own : Rect();
}

Vector2 RectTransform::AnchorPlace(const Rect& outer) const {
  // The pivot also picks the point between the anchors: an outer edge at -50, size 100, anchors
  // 0.2 and 0.6 and pivot 0.25 give -50 + 100 * 0.3 = -20.
  return outer.min() + outer.size() * (ownAnchorMin + (ownAnchorMax - ownAnchorMin) * ownPivot);
}

void RectTransform::Recompute() {
  Changed changed;
  Compute(Outer(), false, changed);
  Tell(changed);
}

void RectTransform::Compute(const Rect& outer, bool all, Changed& changed) {
  const Vector2 size = outer.size() * (ownAnchorMax - ownAnchorMin) + ownSizeDelta;
  const Vector2 place = AnchorPlace(outer) + anchored;
  if (!IsSame(place, localPosition().XY())) Place({place, localPosition().z});

  const Rect before = own;
  own = {-(ownPivot * size), size};
  // A new pivot alone shifts the rectangle without a new size, so nobody is told, yet the children
  // are still computed below.
  if (!IsSame(before.size(), own.size())) changed.push_back(this);
  // Children depend on nothing here but this rectangle, so an equal one ends the walk, unless
  // `all` asks for rectangles that may never have been computed against their parents.
  if (!all && own == before) return;
  const int count = childCount();
  for (int i = 0; i < count; ++i) {
    // A plain transform ends the walk on its branch, as rectangles below it have an outer
    // rectangle without size.
    if (auto* child = RoleOf<RectTransform>(*GetChild(i))) child->Compute(own, all, changed);
  }
}

void RectTransform::Tell(const Changed& changed) {
  for (RectTransform* rect : changed) {
    // Components told earlier in this loop may have ended or switched off objects further on in
    // the list.
    if (!rect->Ended() && rect->gameObject().activeInHierarchy()) rect->TellSizeChanged();
  }
}

void RectTransform::TellSizeChanged() {
  // A component that writes a new size while being told leads back here with the count raised.
  // When four tellings are running, the next is dropped with an error; the size itself stays
  // written.
  if (tellings == mostTellings) {
    Log(LogLevel::Error, "UI", "the size of " + gameObject().Path() + " changes again whenever somebody is told");
    return;
  }
  ++tellings;
  std::vector<Component*> components;  // some may come or go meanwhile
  VisitComponents(SearchIn::Self, true, [&](Component& component) {
    if (&component != this) components.push_back(&component);
    return false;
  });
  for (Component* component : components) {
    // Asked at its turn, since a component told before may have disabled this one.
    if (component->isActiveAndEnabled()) component->Guarded([&] { component->OnSizeChanged(); });
  }
  --tellings;
}

void RectTransform::OnPositionWritten() {
  const Vector2 position = localPosition().XY();
  // Solves the sum in Compute for the offset, so that the next computation gives the same
  // position. A position that is not finite is replaced by the one from the last good offset.
  if (IsFinite(position)) anchored = position - AnchorPlace(Outer());
  else Recompute();
}

void RectTransform::OnParentSet() {
  Changed changed;
  // Everything below is computed, even if this rectangle comes out the same under its new parent.
  Compute(Outer(), true, changed);
  Tell(changed);
}

// Objects that are read from data were computed one by one, without those around them.
void RectTransform::Awake() {
  // Only the topmost rectangle starts the walk, which reaches the rectangles joined to it below.
  if (RectAbove() == nullptr) OnParentSet();
}

void RectTransform::OnEnable() { Layout::OnChildToggled(*this); }
void RectTransform::OnDisable() { Layout::OnChildToggled(*this); }
void RectTransform::OnChildrenChanged() { Canvas::MarkChanged(*this); }

List<Vector3> RectTransform::GetLocalCorners() const {
  return {{own.x, own.y}, {own.x, own.yMax()}, {own.xMax(), own.yMax()}, {own.xMax(), own.y}};
}

List<Vector3> RectTransform::GetWorldCorners() const {
  List<Vector3> corners = GetLocalCorners();
  for (Vector3& corner : corners) corner = TransformPoint(corner);
  return corners;
}

Bounds RectTransform::GetBoundsIn(const Transform& space) const {
  const Matrix4x4 toSpace = space.worldToLocalMatrix();
  // Begins at one of the real corners; an empty box at the origin would draw the origin into the
  // result.
  Bounds bounds(toSpace.MultiplyPoint(GetWorldCorners()[0]), {});
  for (const Ptr<RectTransform>& rect : GetComponentsInChildren<RectTransform>(true)) {
    for (Vector3 corner : rect->GetWorldCorners()) bounds.Encapsulate(toSpace.MultiplyPoint(corner));
  }
  return bounds;
}

Ray RectTransform::ScreenRay(Vector2 point, Ptr<Camera> camera) {
  constexpr float beforeEverything = -10000;
  // Without a camera the ray runs straight along z, from far in front, so that planes at a greater
  // z are met.
  return camera ? camera->ScreenPointToRay(point) : Ray{{point, beforeEverything}, {0, 0, 1}};
}

std::optional<Vector2> RectTransform::FindHit(const Ray& ray) const {
  const Matrix4x4& world = localToWorldMatrix();
  const Vector3 right = world.Column(0), up = world.Column(1), origin = world.Column(3);
  // Its length holds the scale of both axes, so a rectangle scaled to nothing on one of them has a
  // normal of zero.
  const Vector3 normal = right.Cross(up);
  const float area = normal.SqrMagnitude(), slope = normal.Dot(ray.direction);
  constexpr float edgeOn = 1e-10f;
  // Compares squares to leave out a root, and refuses planes seen nearly edge on. Written as a
  // negation, it also catches a zero normal and NaN, before the division by slope.
  if (!(slope * slope > area * edgeOn)) return std::nullopt;
  const float way = normal.Dot(origin - ray.origin) / slope;
  // A negative way lies behind the start of the ray.
  if (!(way >= 0)) return std::nullopt;
  const Vector3 hit = ray.GetPoint(way) - origin;
  // Splits the hit into parts of right and up, which also takes out scale and skew: with right (2,
  // 0, 0), up (0, 2, 0) and hit (6, 4, 0), the result is 48 / 16 = 3 and 32 / 16 = 2.
  return Vector2(hit.Cross(up).Dot(normal) / area, right.Cross(hit).Dot(normal) / area);
}

std::optional<Vector2> RectTransform::ScreenToLocal(Vector2 point, Ptr<Camera> camera) const {
  return FindHit(ScreenRay(point, camera));
}

std::optional<Vector3> RectTransform::ScreenToWorld(Vector2 point, Ptr<Camera> camera) const {
  const std::optional<Vector2> local = ScreenToLocal(point, camera);
  if (!local) return std::nullopt;
  return TransformPoint(*local);
}

bool RectTransform::ContainsScreenPoint(Vector2 point, Ptr<Camera> camera) const {
  const std::optional<Vector2> local = ScreenToLocal(point, camera);
  // A hit may lie anywhere in the plane, so the rectangle itself still has to be asked.
  return local && own.Contains(*local);
}

}  // namespace zarn
