/*
 * Finds the bindings of an action on a controller and turns them into descriptions, each with a
 * glyph, a name or both. GetActionElementMaps collects the bindings, GetElementDescListForAxis
 * picks those that make up an axis, and InputVisualizer::GetElementDescList looks up their glyphs.
 * The three visualizers combine these steps for a button, an axis and a pair of axes. The two for
 * axes first try one picture for the whole action or stick, and take a list that is no longer
 * empty as the sign that they are done.
 */
#include <algorithm>

#include "app/input/controller_extension_store.h"
#include "app/input/game_input_manager.h"
#include "app/input/plexin_extensions.h"
#include "app/ui/groups/input_visualizer.h"

// From an action to the pictures of what does it.
namespace zarn {

using Plexin::AxisRange;
using Plexin::ControllerType;

namespace {

Ptr<ControllerGlyphStore> Glyphs() {
  const auto input = GameInputManager::Instance();
  return input ? input->ControllerGlyphStore : nullptr;
}

bool IsWholeAxis(const ActionElementMap& map) {
  return map.binding.elementType == Plexin::ElementType::Axis && map.binding.axisRange == AxisRange::Full;
}

bool HasKeys(const Ref<Plexin::Controller>& controller) {
  return controller && (controller->type() == ControllerType::Keyboard || controller->type() == ControllerType::Mouse);
}

void AddGlyph(const Ref<IGlyphEntry>& entry, InputVisualizer::ElementDescList& list) {
  // A missing entry leaves the list as it was, so callers can go on to their next choice.
  if (entry) list.push_back({AxisRange::Full, entry, ""});
}

}  // namespace

InputVisualizer::ActionElementMaps InputVisualizer::GetActionElementMaps(const Ref<Plexin::Player>& player,
                                                                         Ref<Plexin::Controller> controller,
                                                                         int32_t actionId) {
  ActionElementMaps maps;
  const auto package = Plexin::Package::Instance();
  if (!player || !package) return maps;
  if (!controller) controller = package->keyboard();
  const auto add = [&](const Ref<Plexin::Controller>& one) {
    const auto map = PlexinExtensions::GetControllerMap(player, one);
    if (!map) return;
    for (const Plexin::Binding& binding : map->BindingsOf(actionId)) maps.push_back({one->identity, binding});
  };
  // Keyboard and mouse count as one device: whichever was passed, the keyboard is asked first, and
  // the mouse only if the keyboard has nothing for this action.
  if (!HasKeys(controller)) {
    add(controller);
  } else {
    add(package->keyboard());
    if (maps.empty()) add(package->mouse());
  }
  return maps;
}

void InputVisualizer::GetElementDescList(const ActionElementMaps& maps, ElementDescList& list) {
  const auto glyphs = Glyphs();
  for (const ActionElementMap& map : maps) {
    ElementDesc desc{map.binding.axisRange, nullptr, ""};
    Ref<IGlyphEntry> fallback;
    if (glyphs) desc.glyphEntry = glyphs->GetGlyphEntry(map.controller, map.binding, fallback);
    // Without a glyph of its own an element shows its name, along with the fallback if the lookup
    // has set one. Without a glyph store only the name remains.
    if (!desc.glyphEntry) {
      desc.glyphEntry = fallback;
      desc.name = map.binding.elementName;
    }
    list.push_back(desc);
  }
}

// A whole axis, or else what does each way.
void InputVisualizer::GetElementDescListForAxis(const ActionElementMaps& maps, ElementDescList& list) {
  ActionElementMaps chosen;
  const auto whole = std::ranges::find_if(maps, IsWholeAxis);
  if (whole != maps.end()) {
    chosen.push_back(*whole);
  } else {
    // Only the first binding of each way is taken, the negative one in front: bindings that add
    // positive, negative, positive yield the second and then the first.
    for (const Plexin::Pole pole : {Plexin::Pole::Negative, Plexin::Pole::Positive}) {
      const auto found =
          std::ranges::find_if(maps, [&](const ActionElementMap& map) { return map.binding.axisContribution == pole; });
      if (found != maps.end()) chosen.push_back(*found);
    }
  }
  GetElementDescList(chosen, list);
}

void ButtonVisualizer::GetElementDescList(const Ref<Plexin::Player>& player, const Ref<Plexin::Controller>& controller,
                                          int32_t actionId, ElementDescList& list) {
  const auto input = GameInputManager::Instance();
  const auto extensions = input ? input->ControllerExtensionStore : nullptr;
  const auto addFirst = [&](int32_t id) {
    ActionElementMaps maps = GetActionElementMaps(player, controller, id);
    if (maps.empty()) return false;
    // A button shows one binding only, even if several trigger it.
    maps.resize(1);
    InputVisualizer::GetElementDescList(maps, list);
    return true;
  };
  // With a null controller there is no combination, although GetActionElementMaps then takes the
  // keyboard.
  const auto extension =
      player && controller && extensions ? extensions->GetControllerExtension(player->id, controller->identity) : nullptr;
  const bool isCombined = extension && extension->comboMode && extension->GetCombined(actionId);
  // The plus sign follows only if the assisting action has a binding, so it can't stand in front
  // alone. A full combination reads assist, "+", action.
  if (isCombined && addFirst(extension->assistActionId)) list.push_back({AxisRange::Full, nullptr, "+"});
  addFirst(actionId);
}

void AxisVisualizer::GetElementDescList(const Ref<Plexin::Player>& player, const Ref<Plexin::Controller>& controller,
                                        int32_t actionId, AxisRange range, bool useActionGlyph, ElementDescList& list) {
  if (useActionGlyph && HasKeys(controller) && Glyphs()) AddGlyph(Glyphs()->GetAxisGlyphEntry(actionId), list);
  // This also holds for entries that the caller left in the list, so it has to come in empty.
  if (!list.empty()) return;
  ActionElementMaps maps = GetActionElementMaps(player, controller, actionId);
  // Sorted out before the choice, so that a binding outside the range can't take the place of one
  // within it.
  std::erase_if(maps, [&](const ActionElementMap& map) { return !map.binding.ShowsIn(range); });
  GetElementDescListForAxis(maps, list);
  if (range == AxisRange::Full) return;
  // A whole axis brings its own full range along, but the caller asked for one half, which the
  // description has to show.
  for (ElementDesc& desc : list) desc.axisRange = range;
}

void Axis2DVisualizer::GetElementDescList(const Ref<Plexin::Player>& player, const Ref<Plexin::Controller>& controller,
                                          int32_t xActionId, int32_t yActionId, bool useActionGlyph, ElementDescList& list) {
  const auto glyphs = Glyphs();
  if (useActionGlyph && HasKeys(controller) && glyphs) AddGlyph(glyphs->GetAxis2DGlyphEntry(xActionId, yActionId), list);
  if (!list.empty()) return;
  const ActionElementMaps xMaps = GetActionElementMaps(player, controller, xActionId),
                          yMaps = GetActionElementMaps(player, controller, yActionId);
  // If both actions lie on whole axes of the same stick, one picture of the stick stands for both.
  // The axes must match in order: a stick with x and y exchanged is passed over.
  if (controller && controller->type() == ControllerType::Joystick && glyphs) {
    const auto x = std::ranges::find_if(xMaps, IsWholeAxis), y = std::ranges::find_if(yMaps, IsWholeAxis);
    if (x != xMaps.end() && y != yMaps.end()) {
      for (const Plexin::Stick2D& stick : controller->sticks) {
        if (stick.xElement != x->binding.elementId || stick.yElement != y->binding.elementId) continue;
        AddGlyph(glyphs->GetGlyphEntry(controller->identity.hardwareTypeGuid, stick.id), list);
        break;
      }
    }
  }
  // Otherwise the x action comes first, then the y action. With a key for each way, that makes
  // four entries: negative x, positive x, negative y, positive y.
  if (!list.empty()) return;
  GetElementDescListForAxis(xMaps, list);
  GetElementDescListForAxis(yMaps, list);
}

}  // namespace zarn
