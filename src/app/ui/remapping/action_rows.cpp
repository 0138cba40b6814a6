/*
 * Turns input actions and their bindings into what a row of the controls list shows. An action is
 * split into rows by the ways of its axis, and a row passes each element to the slot of the same
 * column. The slot reduces the binding to the half that serves this way, then shows its glyph or
 * its name. Clicks and selections go back to the caller with the column's number.
 */
#include "app/ui/remapping/action_rows.h"

#include "app/input/controller_glyph_store.h"
#include "app/input/game_input_manager.h"
#include "app/ui/groups/selection_helpers.h"
#include "framework/locale/localization_manager.h"

namespace zarn::GamePlay::Controller {

using Plexin::AxisRange;

namespace {

std::string Translate(const std::string& key) {
  // Without a localization manager the key itself is shown.
  const auto texts = Localization::LocalizationManager::Instance();
  return texts ? texts->GetString(key) : key;
}

void Show(const Ptr<GameObject>& object, bool isShown) {
  if (object) object->SetActive(isShown);
}

// A picture, or the element's name where there is none.
void ShowElement(const Ptr<Image>& glyph, const Ptr<Label>& label, const ElementData* data) {
  const Plexin::Binding* binding = data ? data->Binding() : nullptr;
  if (glyph) glyph->gameObject().SetActive(binding != nullptr);
  if (label) label->gameObject().SetActive(binding != nullptr);
  if (binding == nullptr) return;
  const Plexin::Binding shown = HalfOf(*data->controllerMap, *binding, data->way);
  const auto input = GameInputManager::Instance();
  const auto glyphs = input ? input->ControllerGlyphStore : nullptr;
  // Stays null if the slot has no image, so that the label then shows the name.
  const Ref<Sprite> sprite = glyphs && glyph ? glyphs->GetGlyph(data->controllerMap->controller, shown) : nullptr;
  if (glyph) {
    // Switched off without a sprite, so that no empty image is drawn beside the name.
    glyph->SetEnabled(static_cast<bool>(sprite));
    glyph->SetSprite(sprite);
    if (sprite) glyph->SetNativeSize();
  }
  if (label) label->SetText(sprite ? "" : shown.elementName);
}

}  // namespace

std::string ActionData::name() const {
  const std::string& whole = action.descriptiveName.empty() ? action.name : action.descriptiveName;
  // Only half an axis gets a name of its own. If the action has none for that half, a sign is
  // added: "Move" becomes "Move+" or "Move-".
  if (action.type == Plexin::ElementType::Button || axisRange == AxisRange::Full) return whole;
  const bool isPositive = axisRange == AxisRange::Positive;
  const std::string& half = isPositive ? action.positiveDescriptiveName : action.negativeDescriptiveName;
  return half.empty() ? whole + (isPositive ? "+" : "-") : half;
}

zarn::List<Ref<ActionData>> ActionData::List(const Plexin::InputAction& action,
                                             const Ref<Plexin::Extensions::ControllerExtension>& extension) {
  zarn::List<Ref<ActionData>> rows;
  for (const AxisRange range : {AxisRange::Positive, AxisRange::Negative}) {
    const bool isAxis = action.type == Plexin::ElementType::Axis;
    // A button has a single row, which carries the positive range.
    if (!isAxis && range == AxisRange::Negative) break;
    const auto row = MakeRef<ActionData>();
    row->action = action;
    row->axisRange = range;
    row->combinable = !isAxis && extension && extension->IsCombinable(action.id);
    // The extension may be null; combinable is true only with one, so it must be tested first.
    row->combined = row->combinable && extension->GetCombined(action.id);
    rows.push_back(row);
  }
  return rows;
}

// Works on a copy, so the map keeps its full binding. The contribution is the action's way, the
// range is the half of the element that causes it. For the positive way of an inverted axis that
// is the negative half; invert is then cleared, since the choice of the half has already used it
// up.
Plexin::Binding HalfOf(const Plexin::ControllerMap& map, Plexin::Binding binding, AxisRange way) {
  if (way == AxisRange::Full || binding.elementType != Plexin::ElementType::Axis || binding.axisRange != AxisRange::Full)
    return binding;
  const bool isPositive = way == AxisRange::Positive;
  binding.axisContribution = isPositive ? Plexin::Pole::Positive : Plexin::Pole::Negative;
  binding.axisRange = isPositive != binding.invert ? AxisRange::Positive : AxisRange::Negative;
  binding.invert = false;
  const auto controller = Plexin::Package::Instance()->FindController(map.controller);
  const Plexin::Element* element = controller ? controller->FindElement(binding.elementId) : nullptr;
  // Keeps the name of the whole axis if the controller or its element can't be found.
  if (element) binding.elementName = element->NameOf(binding.axisRange);
  return binding;
}

void ElementSlot::SetData(const ElementData& data) const {
  ShowElement(glyph, label, &data);
  Show(locked, data.reserved);
  Show(warning, data.bindingsCount > 1);
  if (button) button->SetInteractable(!data.reserved);
}

// A slot without an assist part is left alone. With an assist but null data, the frame and the
// plus are shown and their contents hidden.
void ElementSlot::SetAssistData(bool hasAssist, const ElementData* data) const {
  if (!assist) return;
  Show(assist, hasAssist);
  Show(plus, hasAssist);
  if (hasAssist) ShowElement(assistGlyph, assistLabel, data);
}

void ActionElementRemapRow::SetData(const ActionData& action, const ElementDataList& elements, const Callback& onClick,
                                    const Callback& onSelect) {
  if (actionLabel) actionLabel->SetText(Translate(action.name()));
  for (int32_t i = 0; i < elementSlots.Count(); ++i) {
    const ElementSlot& slot = elementSlots[static_cast<size_t>(i)];
    const bool isUsed = i < elements.Count();
    if (slot.button) slot.button->gameObject().SetActive(isUsed);
    if (isUsed) slot.SetData(elements[static_cast<size_t>(i)]);
    if (!isUsed || !slot.button) continue;
    // A row can be filled again, so the old listeners go first; otherwise one click would also
    // call earlier callbacks.
    slot.button->onClick.Clear();
    // Captures copies of the callback and the column, as both must outlive this call.
    slot.button->onClick.Add([onClick, i] { onClick(i); });
    const auto selection = slot.button->gameObject().GetOrAddComponent<SelectionChangeHandler>();
    selection->OnSelectEvent.Clear();
    selection->OnSelectEvent.Add([onSelect, i] { onSelect(i); });
  }
}

void ActionElementRemapRow::SetAssistData(const ElementDataList* elements) {
  for (size_t i = 0; i < elementSlots.size(); ++i) {
    // Null hides the assist in all slots; a list that is too short only leaves the remaining ones
    // without contents.
    elementSlots[i].SetAssistData(elements != nullptr, elements && i < elements->size() ? &(*elements)[i] : nullptr);
  }
}

void ControllerModal::ShowMessage(const std::string& text) {
  gameObject().SetActive(true);
  if (textMessage) textMessage->SetText(text);
}

}  // namespace zarn::GamePlay::Controller
