/*
 * Implements the helpers for texts, colours, transforms and scene objects. The comparisons that
 * ignore case bring both texts to upper case through ToUpper and then compare UTF-16 units. The
 * setters for one coordinate read the present value, replace their part and write the whole vector
 * back. The helpers for objects change the scene directly and keep nothing between calls.
 */
#include "framework/extension/extension.h"

#include <wctype.h>

#include <algorithm>

namespace zarn::Moxa::Core {

namespace {

std::u16string ToUpper(std::string_view text) {
  // A fixed locale, made once and kept, so that the result doesn't depend on the language set for
  // the process.
  static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::u16string upper = ToUtf16(text);
  // Each unit maps to exactly one unit, so the length stays the same; a letter whose capital form
  // needs two letters isn't expanded.
  for (char16_t& unit : upper) unit = static_cast<char16_t>(towupper_l(unit, letters));
  return upper;
}

}  // namespace

bool Extension::EqualsIgnoreCase(const std::optional<std::string>& str, const std::optional<std::string>& target) {
  // Two absent texts are equal, but an absent one differs from an empty one. The texts are read
  // only when both are present.
  return str.has_value() == target.has_value() && (!str || ToUpper(*str) == ToUpper(*target));
}
bool Extension::ContainsIgnoreCase(std::string_view str, std::string_view target) {
  // An empty target is found in any text, as with the two methods below.
  return ToUpper(str).find(ToUpper(target)) != std::u16string::npos;
}
bool Extension::StartsWithIgnoreCase(std::string_view str, std::string_view target) {
  return ToUpper(str).starts_with(ToUpper(target));
}
bool Extension::EndsWithIgnoreCase(std::string_view str, std::string_view target) {
  return ToUpper(str).ends_with(ToUpper(target));
}

uint32_t Extension::CalculateHash(std::span<const char16_t> chars, int32_t lenth) {
  // A negative lenth counts as 0, so only the seed and the closing 0 are hashed.
  const size_t count = static_cast<size_t>(std::max(lenth, 0));
  if (count > chars.size()) ThrowIndex(lenth, chars.size());
  uint32_t state = FormatConstants::textHashSeed;
  for (const char16_t unit : chars.first(count)) state = AddToHash(state, unit);
  return AddToHash(state, 0);
}

int32_t Extension::ToInt(Color color) {
  // Clamping first keeps each part within its byte, or it would spill into its neighbour. The
  // fraction is dropped: 0.5 gives 127.5 and so 127.
  const auto part = [](float channel) { return static_cast<uint32_t>(std::clamp(channel, 0.0f, 1.0f) * 255); };
  // Opaque red is 0xFFFF0000, which is -65536 as a signed number; alpha from 128 up makes the
  // result negative.
  return static_cast<int32_t>(part(color.a) << 24 | part(color.r) << 16 | part(color.g) << 8 | part(color.b));
}

void Extension::SetDefault(Transform& transform) {
  transform.SetLocalPosition({});
  transform.SetLocalScale({1, 1, 1});
  transform.SetLocalRotation({});
}

void Extension::SetX(Transform& transform, float v) { SetXY(transform, v, transform.position().y); }
void Extension::SetY(Transform& transform, float v) { SetXY(transform, transform.position().x, v); }
void Extension::SetZ(Transform& transform, float v) { transform.SetPosition({transform.position().XY(), v}); }
void Extension::SetXY(Transform& transform, float x, float y) { transform.SetPosition({x, y, transform.position().z}); }

void Extension::SetLocalX(Transform& transform, float v) { SetLocalXY(transform, v, transform.localPosition().y); }
void Extension::SetLocalY(Transform& transform, float v) { SetLocalXY(transform, transform.localPosition().x, v); }
void Extension::SetLocalZ(Transform& transform, float v) { transform.SetLocalPosition({transform.localPosition().XY(), v}); }
void Extension::SetLocalXY(Transform& transform, float x, float y) {
  transform.SetLocalPosition({x, y, transform.localPosition().z});
}

void Extension::SetLocalScale(Transform& transform, float x, float y) {
  transform.SetLocalScale({x, y, transform.localScale().z});
}
void Extension::SetLocalScaleX(Transform& transform, float v) { SetLocalScale(transform, v, transform.localScale().y); }
void Extension::SetLocalScaleY(Transform& transform, float v) { SetLocalScale(transform, transform.localScale().x, v); }

bool Extension::IsParentOf(Transform& trans, Ptr<Transform> parent) {
  constexpr int levels = 99;
  Ptr<Transform> level = &trans;
  // Starts with trans itself, so 99 steps cover it and 98 levels above. A null parent gives false,
  // since the loop ends before it compares a null level.
  for (int i = 0; i < levels && level; ++i, level = level->parent()) {
    if (level == parent) return true;
  }
  return false;
}

Rect Extension::GetRectRelative(RectTransform& target, const Transform& reference) {
  const List<Vector3> corners = target.GetWorldCorners();
  Vector3 low = reference.InverseTransformPoint(corners[0]), high = low;
  // All corners count, because target may be turned against reference: a square of side 2 turned
  // by 45 degrees needs a rectangle of about 2.83 by 2.83.
  for (const Vector3& corner : corners) {
    const Vector3 local = reference.InverseTransformPoint(corner);
    low = {std::min(low.x, local.x), std::min(low.y, local.y)};
    high = {std::max(high.x, local.x), std::max(high.y, local.y)};
  }
  return {low.XY(), (high - low).XY()};
}

Bounds Extension::GetBounds(RectTransform& rectTransform) {
  const List<Vector3> corners = rectTransform.GetWorldCorners();
  // Corners 0 and 2 are opposite, so their midpoint is the centre and their difference the full
  // size.
  return {(corners[0] + corners[2]) * 0.5f, corners[2] - corners[0]};
}

void Extension::ClearChildren(GameObject& object, bool immediate) {
  Transform& parent = object.transform();
  // Runs backwards because each detached child shortens the list; the indices still to come stay
  // valid.
  for (int i = parent.childCount() - 1; i >= 0; --i) {
    const Ptr<Transform> child = parent.GetChild(i);
    // Detached before it is destroyed, so the parent no longer counts it, whichever way of
    // destroying is chosen.
    child->SetParent(nullptr, false);
    const Ptr<GameObject> target = &child->gameObject();
    if (immediate) NamedObject::DestroyImmediate(target);
    else NamedObject::Destroy(target);
  }
}

Ptr<Component> Extension::GetOrAddComponent(GameObject& object, const Type* kind) {
  const Ptr<Component> present = object.GetComponent(kind);
  return present ? present : object.AddComponent(kind);
}

Ptr<GameObject> Extension::AddChild(GameObject& parent, Ptr<GameObject> original, const std::string& name) {
  const Ptr<GameObject> child = NamedObject::Instantiate(original, &parent.transform());
  // An empty name leaves the one that Instantiate gave.
  if (child && !name.empty()) child->SetName(name);
  return child;
}

}  // namespace zarn::Moxa::Core
