/*
 * Finds the picture for a binding in the lists that belong to its kind of controller. GetGlyph
 * asks GetGlyphEntry for an entry and a fallback, and takes the fallback's picture when the entry
 * gives none. For joysticks the list of the model is searched by element id, then the default list
 * by element name. Where several entries match, the first in list order is taken.
 */
#include "app/input/controller_glyph_store.h"

#include <algorithm>

namespace zarn {

using Plexin::AxisRange;
using Plexin::Binding;
using Plexin::ControllerType;

namespace {

template <class T, class F> Ref<T> FirstEntry(const List<Ref<T>>& entries, const F& isWanted) {
  // Null entries are skipped before the predicate runs, so the predicates can use their argument
  // without a check of their own.
  const auto found = std::ranges::find_if(entries, [&](const Ref<T>& one) { return one && isWanted(*one); });
  return found == entries.end() ? nullptr : *found;
}

Ref<ElementGlyphEntry> FallbackFor(const List<Ref<ElementGlyphEntry>>& entries, const Binding& binding) {
  // The type has to match too, so a button never gets the general picture of an axis.
  return FirstEntry(
      entries, [&](const auto& one) { return one.elementIdentifierId == -1 && one.elementType == binding.elementType; });
}

Ref<ElementGlyphEntry> EntryOf(const List<Ref<ElementGlyphEntry>>& entries, int32_t element) {
  return FirstEntry(entries, [&](const auto& one) { return one.elementIdentifierId == element; });
}

}  // namespace

Ref<Sprite> ElementGlyphEntry::GetGlyph(AxisRange range) const {
  // A picture for one way is optional: with only glyph set, Positive and Negative both end at
  // glyph, which may itself be null.
  if (range == AxisRange::Positive && glyphPos) return glyphPos;
  if (range == AxisRange::Negative && glyphNeg) return glyphNeg;
  return glyph;
}

std::string ElementGlyphEntry::GetPath(AxisRange range) const {
  if (range == AxisRange::Positive && !pathPos.empty()) return pathPos;
  if (range == AxisRange::Negative && !pathNeg.empty()) return pathNeg;
  return path;
}

Ref<KeyGlyphEntry> KeyboardGlyphs::GetGlyphEntry(Plexin::KeyCode key) const {
  return FirstEntry(glyphs, [&](const KeyGlyphEntry& one) { return one.keyCode == key; });
}

Ref<ElementGlyphEntry> JoystickGlyphs::GetGlyphEntry(const std::string& elementName) const {
  return FirstEntry(glyphs, [&](const auto& one) { return one.elementIdentifierName == elementName; });
}
Ref<ElementGlyphEntry> JoystickGlyphs::GetGlyphEntry(int32_t elementId) const { return EntryOf(glyphs, elementId); }

const InteractableGlyphConfig::ConfigEntry* InteractableGlyphConfig::Find(const Ref<Sprite>& glyph) const {
  // A null glyph is refused here, or it would match an entry whose own glyph is unset. The result
  // points into the list and holds only as long as the list isn't changed.
  const auto found = std::ranges::find_if(entries, [&](const ConfigEntry& one) { return glyph && one.glyph == glyph; });
  return found == entries.end() ? nullptr : &*found;
}

Ref<JoystickGlyphs> ControllerGlyphStore::FindJoystick(const Plexin::Guid& model) const {
  return FirstEntry(JoystickGlyphsList, [&](const JoystickGlyphs& one) { return one.joystick == model; });
}

Ref<IGlyphEntry> ControllerGlyphStore::GetGlyphEntry(const Plexin::ControllerId& controller, const Binding& binding,
                                                     Ref<IGlyphEntry>& fallback) const {
  // Cleared first, so that a value left over from the caller can't pass for a fallback of this
  // binding.
  fallback = nullptr;
  Ref<IGlyphEntry> entry;
  if (controller.controllerType == ControllerType::Keyboard && DefaultKeyboardGlyphs) {
    entry = DefaultKeyboardGlyphs->GetGlyphEntry(binding.keyCode);
    // The entry for KeyCode::None stands for the keys without one, so it is only looked up after
    // the key itself wasn't found.
    if (!entry) fallback = DefaultKeyboardGlyphs->GetGlyphEntry(Plexin::KeyCode::None);
  } else if (controller.controllerType == ControllerType::Mouse && DefaultMouseGlyphs) {
    entry = EntryOf(DefaultMouseGlyphs->glyphs, binding.elementId);
    if (!entry) fallback = FallbackFor(DefaultMouseGlyphs->glyphs, binding);
  } else if (controller.controllerType == ControllerType::Joystick) {
    if (const auto model = FindJoystick(controller.hardwareTypeGuid)) {
      // An entry of the model ends the search even if it holds no picture; the default list is for
      // elements that the model doesn't list.
      if ((entry = model->GetGlyphEntry(binding.elementId))) return entry;
      fallback = FallbackFor(model->glyphs, binding);
    }
    // The caller still gets the model's fallback here, though the entry is null.
    if (!DefaultJoystickGlyphs) return nullptr;
    entry = DefaultJoystickGlyphs->GetGlyphEntry(binding.elementName);
    if (!entry) fallback = FallbackFor(DefaultJoystickGlyphs->glyphs, binding);
  }
  return entry;
}

Ref<IGlyphEntry> ControllerGlyphStore::GetGlyphEntry(const Plexin::Guid& joystick, int32_t elementId) const {
  const auto model = FindJoystick(joystick);
  // Without a binding there is no element name, so the default list is searched by id as well.
  // There is no fallback for the type in this overload.
  if (const auto entry = model ? model->GetGlyphEntry(elementId) : nullptr) return entry;
  return DefaultJoystickGlyphs ? DefaultJoystickGlyphs->GetGlyphEntry(elementId) : nullptr;
}

Ref<IGlyphEntry> ControllerGlyphStore::GetAxisGlyphEntry(int32_t actionId) const {
  if (!DefaultKeyboardGlyphs) return nullptr;
  return FirstEntry(DefaultKeyboardGlyphs->axisGlyphList, [&](const AxisGlyphEntry& one) { return one.action == actionId; });
}

Ref<IGlyphEntry> ControllerGlyphStore::GetAxis2DGlyphEntry(int32_t actionX, int32_t actionY) const {
  if (!DefaultKeyboardGlyphs) return nullptr;
  return FirstEntry(DefaultKeyboardGlyphs->axis2DGlyphList,
                    [&](const Axis2DGlyphEntry& one) { return one.actionX == actionX && one.actionY == actionY; });
}

Ref<Sprite> ControllerGlyphStore::GetGlyph(const Plexin::ControllerId& controller, const Binding& binding) const {
  Ref<IGlyphEntry> fallback;
  const Ref<IGlyphEntry> entry = GetGlyphEntry(controller, binding, fallback);
  Ref<Sprite> glyph = entry ? entry->GetGlyph(binding.axisRange) : nullptr;
  // This covers both cases: no entry at all, and an entry without a picture for this range.
  if (!glyph && fallback) glyph = fallback->GetGlyph(binding.axisRange);
  return glyph;
}

}  // namespace zarn
