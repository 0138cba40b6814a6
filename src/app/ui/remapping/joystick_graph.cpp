/*
 * Draws a picture of a joystick with the names of the bound actions beside its elements.
 * JoystickDrawing keeps one prefab instance for the current model, replaces it when the model
 * changes and hands it the controller map and action rows. JoystickGraph then clears its labels
 * and sends each active row either to the label of its element or, for combined actions in combo
 * mode, to a separate list. Glyphs are set by a separate call, UpdateElementGlyphs().
 */
#include "app/ui/remapping/joystick_graph.h"

#include <algorithm>

#include "app/input/game_input_manager.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/groups/input_visualizer.h"
#include "framework/asset/asset_manager.h"
#include "framework/locale/localization_manager.h"
#include "framework/utility/runtime_utility.h"

namespace zarn::GamePlay::Controller {
namespace {

std::string TextOf(const std::string& key) {
  const auto texts = Localization::LocalizationManager::Instance();
  // Without a localization manager the key itself is shown.
  return texts ? texts->GetString(key) : key;
}

void SetPicture(const Ptr<Image>& image, const Ref<Sprite>& sprite) {
  if (!image) return;
  image->SetSprite(sprite);
  // An image without a sprite is disabled as well, and enabled again once it gets one.
  image->SetEnabled(static_cast<bool>(sprite));
}

// The map itself names its player and controller, so the graph needs no other source for the combo
// mode flag.
Ref<Plexin::Extensions::ControllerExtension> ExtensionOf(const Plexin::ControllerMap& map) {
  const auto input = GameInputManager::Instance();
  return input && input->ControllerExtensionStore
             ? input->ControllerExtensionStore->GetControllerExtension(map.playerId, map.controller)
             : nullptr;
}

}  // namespace

void JoystickElementGraph::UpdateGlyph(Ref<Sprite> sprite) const { SetPicture(glyph, sprite); }

void JoystickElementGraph::AddAction(const std::string& localizationKey) const {
  // Names pile up one per line: "Jump" followed by "Dodge" gives two lines. ClearActions()
  // therefore has to run before a fresh round.
  if (actions) actions->SetText((actions->text().empty() ? "" : actions->text() + "\n") + TextOf(localizationKey));
}

void JoystickElementGraph::ClearActions() const {
  if (actions) actions->SetText("");
}

void JoystickElementGraphGroup::UpdateVisibility() const {
  const auto labels = GetComponentsInChildren<JoystickElementGraph>(true);
  // Tests each label's own flag, not whether its parents are active. Otherwise a label inside an
  // object that this group has hidden could not bring it back.
  const bool isAnySeen = std::ranges::any_of(labels, [](const auto& label) { return label->gameObject().activeSelf(); });
  for (const Ptr<GameObject>& object : toggleGameObjectList)
    if (object) object->SetActive(isAnySeen);
}

// Needs at least one row. All rows share an element, so the glyphs are taken from the first one
// and the names are joined, as in "Jump/Dodge".
void CombinedActionGraph::SetData(const Ref<Plexin::Player>& player, const Ref<Plexin::Controller>& controller,
                                  const List<Ref<ActionData>>& rows) const {
  List<ElementDesc> pieces;
  ButtonVisualizer::GetElementDescList(player, controller, rows[0]->action.id, pieces);
  // Any other number of pieces means the combination can't be shown in full, so both images are
  // cleared.
  const bool isWhole = pieces.Count() == 3;  // assist button, "+", its own
  SetPicture(imageAssistGlyph, isWhole ? pieces[0].Glyph() : nullptr);
  SetPicture(imageMainGlyph, isWhole ? pieces[2].Glyph() : nullptr);
  std::string names;
  for (const Ref<ActionData>& row : rows) names += (names.empty() ? "" : "/") + TextOf(row->name());
  if (textActionName) textActionName->SetText(names);
}

void JoystickGraph::UpdateElementGlyphs() const {
  if (!joystickGlyphs) return;
  const auto show = [](const Ptr<JoystickElementGraph>& label, const Ref<Sprite>& sprite) {
    if (label) label->UpdateGlyph(sprite);
  };
  for (const ElementGraphEntry& entry : elementGraphEntryList) {
    const Ref<ElementGlyphEntry> glyphs = joystickGlyphs->GetGlyphEntry(entry.elementIdentifierId);
    if (entry.elementType == Plexin::ElementType::Button) {
      // A button has one label and takes the glyph of the positive range. Other elements have up
      // to three: whole, positive half and negative half. A missing glyph entry clears the
      // pictures.
      show(entry.elementGraph, glyphs ? glyphs->GetGlyph(Plexin::AxisRange::Positive) : nullptr);
    } else {
      show(entry.elementGraph, glyphs ? glyphs->glyph : nullptr);
      show(entry.elementGraphPos, glyphs ? glyphs->glyphPos : nullptr);
      show(entry.elementGraphNeg, glyphs ? glyphs->glyphNeg : nullptr);
    }
  }
}

// Labels are emptied and hidden first, so an element that lost its action shows nothing. Without a
// map the drawing stays as it was.
void JoystickGraph::UpdateElementActions(const Ref<Plexin::ControllerMap>& map, const List<Ref<ActionData>>& rows) const {
  if (!map) return;
  for (const ElementGraphEntry& entry : elementGraphEntryList) {
    for (const auto& label : {entry.elementGraph, entry.elementGraphPos, entry.elementGraphNeg}) {
      if (!label) continue;
      label->ClearActions();
      label->gameObject().SetActive(false);
    }
  }
  const auto extension = ExtensionOf(*map);
  List<Ref<ActionData>> combined;
  for (const Ref<ActionData>& row : rows) {
    if (!row->active) continue;
    // The combined flag counts only while combo mode is on; otherwise the row is shown at its
    // element like any other.
    if (extension && extension->comboMode && row->combined) combined.push_back(row);
    else AddAction(*map, *row);
  }
  // Has to follow the loop above, as the groups look at which labels it switched on.
  for (const auto& group : GetComponentsInChildren<JoystickElementGraphGroup>(true)) group->UpdateVisibility();
  ShowCombined(*map, combined);
}

// Writes a row's name at its bound element and returns whether a label was found. A button action
// uses its first binding, while an axis action uses the one whose pole fits the row's direction.
bool JoystickGraph::AddAction(const Plexin::ControllerMap& map, const ActionData& row) const {
  const List<Plexin::Binding> bindings = map.BindingsOf(row.action.id);
  const bool isAxis = row.action.type == Plexin::ElementType::Axis;
  const auto binding = std::ranges::find_if(bindings, [&](const auto& candidate) {
    return !isAxis ||
           (candidate.axisContribution == Plexin::Pole::Positive) == (row.axisRange == Plexin::AxisRange::Positive);
  });
  if (binding == bindings.end()) return false;
  const auto entry = std::ranges::find(elementGraphEntryList, binding->elementId, &ElementGraphEntry::elementIdentifierId);
  if (entry == elementGraphEntryList.end()) return false;
  Ptr<JoystickElementGraph> label = entry->elementGraph;
  // The label depends on the bound element, not on the action's type. A binding to the negative
  // half of axis 3 goes to elementGraphNeg of entry 3; a full-range binding gets no label.
  if (binding->elementType == Plexin::ElementType::Axis) {
    const bool isFull = binding->axisRange == Plexin::AxisRange::Full;
    label = isFull                                              ? nullptr
            : binding->axisRange == Plexin::AxisRange::Positive ? entry->elementGraphPos
                                                                : entry->elementGraphNeg;
  }
  if (!label) return false;
  label->AddAction(row.name());
  label->gameObject().SetActive(true);
  return true;
}

void JoystickGraph::ShowCombined(const Plexin::ControllerMap& map, const List<Ref<ActionData>>& rows) const {
  // The first child serves as the template for further ones, so the list needs at least one.
  if (!combinedActionList || combinedActionList->childCount() == 0) return;
  OrderedMap<int32_t, List<Ref<ActionData>>> byElement;
  for (const Ref<ActionData>& row : rows) {
    const List<Plexin::Binding> bindings = map.BindingsOf(row->action.id);
    // Groups button actions by the element of their first binding. If A and B are on element 6 and
    // C is on element 7, two lines appear: "A/B" and "C".
    if (row->action.type == Plexin::ElementType::Button && !bindings.empty())
      byElement[bindings[0].elementId].push_back(row);
  }
  const auto package = Plexin::Package::Instance();
  const Ref<Plexin::Player> player = package ? package->GetPlayer(map.playerId) : nullptr;
  const Ref<Plexin::Controller> controller = package ? package->FindController(map.controller) : nullptr;
  Moxa::UI::UIExtensions::ReserveChildren(combinedActionList, &combinedActionList->GetChild(0)->gameObject(),
                                          static_cast<int32_t>(byElement.size()));
  int i = 0;
  for (const auto& [element, actions] : byElement) {
    // Children are matched to groups by position, so the counter advances even if a child lacks
    // the component.
    if (const auto shown = combinedActionList->GetChild(i++)->GetComponent<CombinedActionGraph>())
      shown->SetData(player, controller, actions);
  }
}

void JoystickDrawing::Show(const Ref<Plexin::ControllerMap>& map, const List<Ref<ActionData>>& rows,
                           const List<JoystickGraphEntry>& entries, const Ptr<GameObject>& root, std::string_view fallback) {
  // A drawing goes when there is no map or the model differs. The same model keeps its instance,
  // and only its labels are refreshed. The pointer is cleared before the object is destroyed.
  if (graph && (!map || model != map->controller.hardwareTypeGuid))
    NamedObject::DestroyImmediate(&std::exchange(graph, nullptr)->gameObject());
  if (!map) return;
  // Load() searches by model, so this is set first.
  model = map->controller.hardwareTypeGuid;
  if (!graph && root) Load(entries, root, fallback);
  if (graph) graph->UpdateElementActions(map, rows);
}

void JoystickDrawing::Load(const List<JoystickGraphEntry>& entries, const Ptr<GameObject>& root, std::string_view fallback) {
  // The model's GUID is compared as text, so an entry must spell it just as ToString() does. The
  // fallback name is tried only if no GUID matches and the name isn't empty; if that fails too, no
  // drawing is made.
  auto entry = std::ranges::find(entries, model.ToString(), &JoystickGraphEntry::guid);
  if (entry == entries.end() && !fallback.empty()) entry = std::ranges::find(entries, fallback, &JoystickGraphEntry::name);
  const Ptr<GameObject> made =
      entry != entries.end() ? Moxa::Asset::AssetHelper::InstantiatePrefab(entry->graphPath, root) : nullptr;
  if (!made) return;
  Moxa::Utility::RuntimeUtilitly::SetParent(&made->transform(), &root->transform());
  graph = made->GetComponent<JoystickGraph>();
}

}  // namespace zarn::GamePlay::Controller
