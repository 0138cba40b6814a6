/*
 * Offers static helpers for game code and scripts, covering texts and hashes, colours, transforms,
 * components, lists and enums. None of them needs an instance, and Extension has no fields. Short
 * forwards and templates are defined in place, while the longer work on texts and the scene is
 * only declared. Those marked EXTENSION take the object they act on as their first parameter.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/number.h"
#include "engine/core/type.h"
#include "engine/gfx/color.h"
#include "engine/scene/game_object.h"
#include "engine/ui/rect_transform.h"
#include "framework/text_hash.h"

namespace zarn::Moxa::Core {

// Short forms that game code and scripts use all the time.
struct Extension {
  // Texts. Ignoring case is the same in every language.
  static bool StartsWithOrdinal(std::string_view str, std::string_view target) { return str.starts_with(target); }
  static bool EndsWithOrdinal(std::string_view str, std::string_view target) { return str.ends_with(target); }
  // Takes optional texts, so callers needn't check for absence first; the other comparisons need
  // real texts.
  static bool EqualsIgnoreCase(const std::optional<std::string>& str, const std::optional<std::string>& target);
  static bool ContainsIgnoreCase(std::string_view str, std::string_view target);
  static bool StartsWithIgnoreCase(std::string_view str, std::string_view target);
  static bool EndsWithIgnoreCase(std::string_view str, std::string_view target);

  static uint32_t CalculateHash(std::string_view str) { return Moxa::CalculateHash(str); }
  HIDDEN static uint32_t CalculateHash(std::span<const char16_t> chars, int32_t lenth);  // IndexError beyond the end
  static uint32_t CalculateHashIgnoreSlash(std::string_view str) { return Moxa::CalculateHash(str, false); }

  static int32_t ToInt(Color color);  // alpha, red, green, blue, from the highest byte

  EXTENSION static void SetDefault(Transform& transform);  // at its parent, as large as that
  // The setters from here to SetXY work on the world position. Each writes the whole position, so
  // SetXY changes two coordinates with one write where SetX and SetY would make two.
  EXTENSION static void SetX(Transform& transform, float v);
  EXTENSION static void SetY(Transform& transform, float v);
  EXTENSION static void SetZ(Transform& transform, float v);
  EXTENSION static void SetXY(Transform& transform, float x, float y);
  // These do the same with the position relative to the parent.
  EXTENSION static void SetLocalX(Transform& transform, float v);
  EXTENSION static void SetLocalY(Transform& transform, float v);
  EXTENSION static void SetLocalZ(Transform& transform, float v);
  EXTENSION static void SetLocalXY(Transform& transform, float x, float y);
  // Leaves the scale along z as it is, and so do the two below.
  EXTENSION static void SetLocalScale(Transform& transform, float x, float y);
  EXTENSION static void SetLocalScaleX(Transform& transform, float v);
  EXTENSION static void SetLocalScaleY(Transform& transform, float v);
  // The first argument is the lower object and the second the possible ancestor, the reverse of
  // how the name reads.
  EXTENSION static bool IsParentOf(Transform& trans, Ptr<Transform> parent);  // or the same; up to 98 levels above

  // The smallest upright rectangle around target, in the coordinates of reference.
  EXTENSION static Rect GetRectRelative(RectTransform& target, const Transform& reference);
  EXTENSION static Bounds GetBounds(RectTransform& rectTransform);  // in the world

  EXTENSION static void ClearChildren(GameObject& object, bool immediate = false);
  // Returns the present component if there is one, so repeated calls don't add more of that kind.
  EXTENSION static Ptr<Component> GetOrAddComponent(GameObject& object, const Type* kind);
  EXTENSION static bool IsActiveAndEnabled(Component& behaviour) { return behaviour.isActiveAndEnabled(); }
  EXTENSION static Ptr<GameObject> AddChild(GameObject& parent, Ptr<GameObject> original, const std::string& name = {});

  template <class T> static Ptr<T> GetOrAddComponent(const Ptr<Component>& component) {
    // Works on the object that holds the component; null in gives null out.
    return component ? component->gameObject().GetOrAddComponent<T>() : nullptr;
  }
  // Of the objects above this one.
  template <class T> static Ptr<T> GetFirstComponentInParent(const GameObject& object) {
    // The search begins at the parent, so a T on the object itself is passed over. An object
    // without a parent gives null.
    const Ptr<Transform> above = object.transform().parent();
    return above ? above->GetComponentInParent<T>(true) : nullptr;
  }
  template <class T> static void RemoveComponent(const SceneItem& item) {
    // Removes the one component that GetComponent finds, at once; when there is none, nothing
    // happens.
    if (const Ptr<T> component = item.GetComponent<T>()) NamedObject::DestroyImmediate(component);
  }

  template <class T> static void AddRangeNoAlloc(std::vector<T>& list, const std::vector<T>& items) {
    // The count is taken before the list grows, or appending a list to itself would never end; {1,
    // 2} becomes {1, 2, 1, 2}.
    const size_t count = items.size();  // it may be the same list
    // With the room reserved, push_back doesn't move the elements while items[i] still refers into
    // the same list.
    list.reserve(list.size() + count);
    for (size_t i = 0; i < count; ++i) list.push_back(items[i]);
  }
  template <class T> static T GetOrDefault(const std::vector<T>& array, int32_t index) {
    // The check for a negative index comes before the cast, which would turn -1 into a huge
    // number. Outside the list the result is a value-initialised T, such as 0 or null.
    return index >= 0 && static_cast<size_t>(index) < array.size() ? array[static_cast<size_t>(index)] : T();
  }
  HIDDEN static bool IsArrayOrList(const ValueType& type) { return type.kind == ValueType::Kind::List; }
  HIDDEN static const ValueType* GetArrayOrListElementType(const ValueType& type) {  // null when it is none
    // The result points into the type's own description, so the caller doesn't own it.
    return IsArrayOrList(type) ? type.container->element : nullptr;
  }
  // A member by its name in any case, or by its number.
  template <class E> static E ToEnum(std::string_view value, E defaultValue) {
    // Names go first, and the first member that matches wins.
    for (const Enumerator& member : TypeOf<E>().enumerators) {
      if (zarn::EqualsIgnoreCase(member.name, Trim(value))) return static_cast<E>(member.value);
    }
    const std::optional<int64_t> number = ParseLong(value);
    // The number isn't checked against the members, so 7 is returned as E even when no member has
    // it. The default serves only text that is neither a name nor a number.
    return number ? static_cast<E>(*number) : defaultValue;
  }
};

}  // namespace zarn::Moxa::Core
