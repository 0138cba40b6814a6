/*
 * Builds a list of rows from the configured actions and lets a player rebind or delete the element
 * behind each place. Init first fills actionDataList, and UpdateActionElementMapList then reads
 * the bindings for those entries, counts shared elements and hands the result to the rows.
 * Pressing a place leads through Listen to a coroutine that runs inputMapper, whose callbacks
 * answer conflicts, store the new binding and end the listening. From then until EnableMaps,
 * listeningPlayer holds the player whose maps are off, and a second listening is refused. Deleting
 * and mapping both end with Remember and a rebuild of the rows.
 */
#include "app/ui/remapping/controller_mapper.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <unordered_map>

#include "app/input/controller_extension_store.h"
#include "app/input/controller_glyph_store.h"
#include "app/input/game_input_manager.h"
#include "app/ui/text/text_resolver_action.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/wait.h"
#include "engine/ui/layout/layout.h"
#include "framework/locale/localization_manager.h"
#include "framework/native/criteria.h"

namespace zarn::GamePlay::Controller {

using Plexin::AxisRange;
using Plexin::Binding;
using Plexin::ConflictAnswer;
using Plexin::ControllerMap;
using Plexin::ControllerType;

std::string ControllerMapper::Translate(const std::string& key) {
  const auto texts = Localization::LocalizationManager::Instance();
  return texts ? texts->GetString(key) : key;
}

// Without a localization manager the bare key is shown and the arguments are dropped; without a UI
// manager nothing is shown.
void ControllerMapper::ShowTips(const std::string& key, const AnyList& arguments, float seconds) {
  const auto texts = Localization::LocalizationManager::Instance();
  const auto windows = Moxa::UI::UIManager::Instance();
  if (windows) windows->ShowTips(texts ? texts->GetStringFormat(key, arguments) : key, seconds);
}

void ControllerMapper::SetPlayerSource(zarn::PlayerSource source) {
  if (playerSource == source) return;
  playerSource = source;
  OnPlayerSourceChanged();
}

Ref<Plexin::Player> ControllerMapper::Player() const {
  const auto input = GameInputManager::Instance();
  // For AnyPlayer the answer can change between two calls. That is why a listening keeps its own
  // listeningPlayer instead of asking here again when it ends.
  if (playerSource == zarn::PlayerSource::AnyPlayer) return input ? input->LastActivePlayer() : nullptr;
  return Inputs()->GetPlayer(static_cast<int32_t>(playerSource));
}

Ref<Plexin::Extensions::ControllerExtension> ControllerMapper::Extension() const {
  const auto input = GameInputManager::Instance();
  const auto player = Player();
  const auto controller = GetController();
  if (!input || !input->ControllerExtensionStore || !player || !controller) return nullptr;
  return input->ControllerExtensionStore->GetControllerExtension(player->id, controller->identity, true);
}

void ControllerMapper::Awake() {
  // An object may carry a Button, a ButtonAction or both, and each one found gets the handler.
  // isHeld matters only for the ButtonAction: a plain Button reacts to a click in either case.
  const auto bind = [this](const Ptr<GameObject>& object, bool isHeld, void (ControllerMapper::*handler)()) {
    if (!object) return;
    if (const auto button = object->GetComponent<Button>()) button->onClick.Add({this, handler});
    if (const auto action = object->GetComponent<ButtonAction>())
      (isHeld ? action->OnHold : action->OnClick).Add({this, handler});
  };
  bind(buttonRestore, true, &ControllerMapper::RestoreDefault);
  bind(buttonDelete, false, &ControllerMapper::DeleteActionElementMap);
  inputMapper->options.timeout = inputTimeout;
  inputMapper->isElementAllowed = {this, &ControllerMapper::CanTake};
  inputMapper->ConflictFound = {this, &ControllerMapper::OnInputConflictFound};
  inputMapper->InputMapped.Add({this, &ControllerMapper::OnInputMapped});
  inputMapper->Stopped.Add({this, &ControllerMapper::OnStopped});
}

// The package's events are added here and removed in OnDisable, so enabling again doesn't add them
// twice. The mapper's own handlers are added once, in Awake.
void ControllerMapper::OnEnable() {
  const auto package = Inputs();
  if (!package) return;
  package->ControllerConnected.Add({this, &ControllerMapper::OnControllerConnected});
  package->ControllerDisconnected.Add({this, &ControllerMapper::OnControllerDisconnected});
  Init();
}

void ControllerMapper::OnDisable() {
  const auto package = Inputs();
  if (!package) return;
  Uninit();
  inputMapper->Stop();
  // OnStopped starts EndListening only while the object is active, so the maps are given back here
  // directly. Otherwise closing during a listening could leave the player without controls.
  EnableMaps();
  package->ControllerConnected.Remove({this, &ControllerMapper::OnControllerConnected});
  package->ControllerDisconnected.Remove({this, &ControllerMapper::OnControllerDisconnected});
  if (const auto store = package->GetStore()) store->Save();
  if (const auto input = GameInputManager::Instance()) input->ForceActiveControllerChange(Player());
}

void ControllerMapper::Init() {
  if (controllerModal) controllerModal->Hide();
  // The order matters: the second call builds its rows in parallel to actionDataList, index by
  // index.
  UpdateActionDataList();
  UpdateActionElementMapList();
}

// Those that aren't in the list come first.
int32_t ControllerMapper::PlaceOf(const ActionData& action) const {
  // Both the id and the range must match, so the two ways of one axis action can stand at
  // different places. An entry found third gives 2, and a missing one gives -1, which sorts before
  // 0.
  const auto found = std::ranges::find_if(actionDisplayOrder, [&](const ActionEntry& entry) {
    return entry.actionId == action.action.id && entry.axisRange == action.axisRange;
  });
  return found == actionDisplayOrder.end() ? -1 : static_cast<int32_t>(found - actionDisplayOrder.begin());
}

void ControllerMapper::UpdateActionDataList() {
  actionDataList.clear();
  const auto extension = Extension();
  for (const Plexin::InputAction& action : Inputs()->config->actions) {
    if (action.categoryId != 0 || disabledActionList.Contains(action.id)) continue;
    for (const Ref<ActionData>& row : ActionData::List(action, extension)) actionDataList.push_back(row);
  }
  UpdateActionDataAvailability();
  // The sort must be stable: actions missing from the display order all get -1 and keep the order
  // of the config among themselves.
  std::ranges::stable_sort(actionDataList, {}, [this](const Ref<ActionData>& action) { return PlaceOf(*action); });
  // The entries were created anew, so the old selection would match no row when ShowRow compares
  // it.
  curActionData = nullptr;
  curElementData = {};
  ReserveRows();
}

// The first child is both the template and the first row. Rows are only added here, never removed;
// UpdateActionElementMapList hides those beyond the list.
void ControllerMapper::ReserveRows() {
  if (!actionRowList || actionRowList->childCount() == 0) return;
  const Ptr<GameObject> original = &actionRowList->GetChild(0)->gameObject();
  while (actionRowList->childCount() < actionDataList.Count()) Instantiate(original, actionRowList);
}

void ControllerMapper::AddElementData(const ActionData& action, const Ref<ControllerMap>& map, int32_t count,
                                      ElementDataList& list) {
  // Exactly count places are appended to what the list already holds. With 1 place present and a
  // count of 2, full is 3: a map with one fitting binding gives that binding and then one empty
  // place that still knows its map.
  const auto full = list.size() + static_cast<size_t>(count);
  // An action that isn't an axis is looked up with the full range, whatever range its row carries.
  const AxisRange way = action.action.type == Plexin::ElementType::Axis ? action.axisRange : AxisRange::Full;
  if (map) {
    for (const Binding& binding : map->bindings) {
      if (list.size() == full) return;
      if (binding.actionId == action.action.id && binding.ShowsIn(way)) list.push_back({map, binding.id, way});
    }
  }
  while (list.size() < full) list.push_back({map});
}

void ControllerMapper::MarkReserved(ElementDataList& elements) const {
  // A place without a map has nowhere to put a binding, so it counts as reserved. The first place
  // is then decided by reservedActions if it holds a binding, so further bindings of a reserved
  // action stay deletable.
  for (ElementData& data : elements) data.reserved = !data.controllerMap;
  if (elements.empty()) return;
  const Binding* first = elements[0].Binding();
  if (first) elements[0].reserved = reservedActions.Contains(first->actionId);
}

void ControllerMapper::UpdateActionElementMapList() {
  // Kept so that Update can notice when the player's maps have been replaced by others.
  shownMaps = Player() ? Player()->maps : List<Ref<ControllerMap>>();
  List<ElementDataList> rows;
  std::unordered_map<std::string, std::set<int32_t>> bindings;  // a whole axis is one, though it stands in two rows
  for (const Ref<ActionData>& action : actionDataList) {
    ElementDataList& elements = rows.emplace_back(GetElementDataList(*action));
    MarkReserved(elements);
    if (Excludes(action->action.id)) continue;
    // Ids are gathered per element in a first pass, since a count is known only after the last
    // row. If bindings 4 and 9 sit on one key, both places get a count of 2; a whole axis with id
    // 4 in two rows counts as 1.
    for (const ElementData& data : elements) {
      const std::string key = ElementKey(*action, data);
      if (!key.empty()) bindings[key].insert(data.bindingId);
    }
  }
  const ElementDataList* assist = nullptr;
  const auto extension = Extension();
  for (size_t i = 0; i < actionDataList.size(); ++i) {
    if (!Excludes(actionDataList[i]->action.id)) {
      for (ElementData& data : rows[i]) {
        const std::string key = ElementKey(*actionDataList[i], data);
        data.bindingsCount = key.empty() ? 0 : static_cast<int32_t>(bindings[key].size());
      }
    }
    const bool isAssist = extension && extension->comboMode && actionDataList[i]->action.id == extension->assistActionId;
    // The address stays valid because rows no longer grows at this point. The rows are shown in a
    // separate loop, as a combined row may stand before the assist row it needs.
    if (isAssist && assist == nullptr) assist = &rows[i];
  }
  for (size_t i = 0; i < actionDataList.size(); ++i) ShowRow(i, rows[i], assist);
  for (int i = actionDataList.Count(); actionRowList && i < actionRowList->childCount(); ++i)
    actionRowList->GetChild(i)->gameObject().SetActive(false);
}

void ControllerMapper::ShowRow(size_t index, const ElementDataList& elements, const ElementDataList* assist) {
  const Ref<ActionData> action = actionDataList[index];
  if (actionRowList && static_cast<int>(index) < actionRowList->childCount()) {
    const Ptr<Transform> child = actionRowList->GetChild(static_cast<int>(index));
    if (const auto row = child->GetComponent<ActionElementRemapRow>()) {
      // The callbacks stay with the row after this call. They therefore hold their own copies of
      // the action and the elements, and check that the mapper still exists before using it.
      const Ptr<ControllerMapper> self(this);
      row->SetData(
          *action, elements,
          [=](int32_t column) {
            if (self) self->HandleActionElementRemap(action, elements[static_cast<size_t>(column)]);
          },
          [=](int32_t column) {
            if (self) self->HandleActionElementSelected(action, elements[static_cast<size_t>(column)], column);
          });
      row->SetAssistData(action->combined ? assist : nullptr);
    }
    child->gameObject().SetActive(action->active);
  }
  // After a rebuild the selection is taken over from the fresh data, so that a later delete acts
  // on what the row shows now. The column is checked because the row may have fewer places than
  // before.
  if (action == curActionData && curElementColumn < elements.Count()) {
    HandleActionElementSelected(action, elements[static_cast<size_t>(curElementColumn)], curElementColumn);
  }
}

void ControllerMapper::HandleActionElementSelected(const Ref<ActionData>& action, const ElementData& data, int32_t column) {
  curActionData = action;
  curElementData = data;
  curElementColumn = column;
  const auto button = buttonDelete ? buttonDelete->GetComponent<ButtonAction>() : nullptr;
  if (button) button->SetInteractable(data.Binding() != nullptr && !data.reserved);
}

// An axis may do both ways of an action. Who changes one way keeps the other.
void ControllerMapper::KeepOtherHalf(ControllerMap& map, const Binding& binding, AxisRange range) const {
  if (binding.elementType != Plexin::ElementType::Axis || binding.axisRange != AxisRange::Full || range == AxisRange::Full)
    return;
  // Example: a full axis does both ways and the player changes the positive row. The negative half
  // is then created as a binding of its own, so that way keeps working.
  map.Create(HalfOf(map, binding, range == AxisRange::Negative ? AxisRange::Positive : AxisRange::Negative));
}

// Into the store's memory: whatever loads the player's data next finds it there.
void ControllerMapper::Remember(const ControllerMap& map) const {
  // The map is looked up by address among those the player holds now. One that has since been
  // replaced isn't found, and so can't overwrite the newer data in the store.
  for (const Ref<ControllerMap>& one : Player()->maps) {
    const auto store = Inputs()->GetStore();
    if (store && one.Get() == &map) store->SaveControllerMap(map.playerId, one);
  }
}

void ControllerMapper::DeleteActionElementMap() {
  const Binding* selected = curElementData.Binding();
  if (!curActionData || selected == nullptr || curElementData.reserved) return;
  // Copied before the erase, because KeepOtherHalf still needs its axis and range afterwards.
  const Binding binding = *selected;
  ControllerMap& map = *curElementData.controllerMap;
  map.Erase(binding.id);
  HideConflict();
  if (curActionData->action.type == Plexin::ElementType::Axis) KeepOtherHalf(map, binding, curActionData->axisRange);
  Remember(map);
  UpdateActionElementMapList();
}

// Listening

void ControllerMapper::Listen(const Ref<ActionData>& action, const ElementData& data) {
  // listeningPlayer stays set until EnableMaps, about half a second after the mapper stops, so
  // presses on the list in that time are ignored as well.
  if (listeningPlayer || !data.controllerMap) return;
  StartCoroutine(ListenFor(action, data));
}

// The parameters are taken by value because the coroutine goes on after Listen has returned;
// references could point to data that is gone by then.
Routine ControllerMapper::ListenFor(Ref<ActionData> action, ElementData data) {
  listeningPlayer = Player();
  listeningAction = action;
  listeningData = data;
  const Binding* present = data.Binding();
  // The old binding is copied before the mapper starts, since OnInputMapped needs it once the new
  // one has taken its place.
  replaced = present ? std::optional(*present) : std::nullopt;
  listeningPlayer->SetMapsEnabled(false);
  HideConflict();
  if (controllerModal) controllerModal->ShowMessage("");
  co_await WaitRealSeconds(0.1);
  if (!inputMapper->Start({action->action.id, data.controllerMap, action->axisRange, data.bindingId})) {
    // No listening has begun, so the end is started by hand; the maps were already turned off
    // above and must come back on.
    StartCoroutine(EndListening());  // the device was pulled out
    co_return;
  }
  const std::string device = Translate("ControllerType_" + EnumName(data.controllerMap->controllerType));
  while (inputMapper->status() == Plexin::Mapper::Status::Listening && inputMapper->timeRemaining() > 0) {
    const auto texts = Localization::LocalizationManager::Instance();
    // Rounded up, so 4.2 seconds left are shown as 5 and the countdown doesn't show 0 while there
    // is time left.
    const float seconds = std::ceil(inputMapper->timeRemaining());
    if (controllerModal && texts) controllerModal->ShowMessage(texts->GetStringFormat("PollInputTips", {seconds, device}));
    co_await WaitRealSeconds(0.2);
  }
  inputMapper->Stop();
}

void ControllerMapper::Update() {
  const Ref<Plexin::Player> player = Player();
  if (player &&
      player->maps != shownMaps) {  // loaded anew, since a device was plugged in: nobody reads the old ones any more
    // The listening is stopped first because it would write into a map the player no longer holds.
    // The rebuild then updates shownMaps, so this branch runs once per change.
    inputMapper->Stop();
    return UpdateActionElementMapList();
  }
  if (inputMapper->status() != Plexin::Mapper::Status::Listening) return;
  // CanTake refuses Escape as an element, so this press can only cancel and never becomes a
  // binding.
  if (Inputs()->keyboard()->GetButton(static_cast<int>(Plexin::KeyCode::Escape))) inputMapper->Stop();
}

void ControllerMapper::OnStopped() {
  if (gameObject().activeInHierarchy()) StartCoroutine(EndListening());
}

// What was pressed must be released before it means something again.
Routine ControllerMapper::EndListening() {
  // The modal goes after 0.1 seconds, but the controls come back only after 0.5 in total.
  co_await WaitRealSeconds(0.1);
  if (controllerModal) controllerModal->Hide();
  co_await WaitRealSeconds(0.4);
  EnableMaps();
}

void ControllerMapper::EnableMaps() {
  // Taking the player out makes a second call do nothing, which matters because both OnDisable and
  // a running EndListening may get here.
  const Ref<Plexin::Player> player = std::exchange(listeningPlayer, nullptr);
  if (!player) return;
  player->SetMapsEnabled(true);
  // This must follow the general call, which would otherwise turn the mouse maps back on under the
  // mobile UI.
  player->SetMapsEnabled(ControllerType::Mouse, !Moxa::Criteria::UseMobileUI);
}

void ControllerMapper::OnInputMapped(Binding) {
  const Ref<ControllerMap> map = listeningData.controllerMap;
  // Only an axis action has another way to keep. The half is added before Remember, so the store
  // gets the map with both bindings.
  if (replaced && listeningAction->action.type == Plexin::ElementType::Axis)
    KeepOtherHalf(*map, *replaced, listeningAction->axisRange);
  Remember(*map);
  UpdateActionElementMapList();
}

// The picture of the element that another binding has too, or the element's name.
std::string ControllerMapper::ElementText(const Binding& binding, const Binding& other) const {
  const auto input = GameInputManager::Instance();
  const auto glyphs = input ? input->ControllerGlyphStore : nullptr;
  Ref<IGlyphEntry> fallback;
  const auto entry = glyphs ? glyphs->GetGlyphEntry(listeningData.controllerMap->controller, other, fallback) : nullptr;
  return entry && entry->GetGlyph(other.axisRange) ? Moxa::UI::TextResolverAction::SpriteTag(entry->GetPath(other.axisRange))
                                                   : binding.elementName;
}

// Ignore leaves the bindings as they are, and Add lets the element serve several actions. With 3
// and 7 mutually exclusive, putting 3 on an element of 7 is ignored with a tip, while putting it
// on an element of 5 is added with a tip.
ConflictAnswer ControllerMapper::OnInputConflictFound(Binding binding, List<Binding> conflicts) {
  const auto rowOf = [&](int32_t actionId) {
    const auto found =
        std::ranges::find_if(actionDataList, [&](const auto& row) { return row->active && row->action.id == actionId; });
    return found == actionDataList.end() ? nullptr : *found;
  };
  // Conflicts with actions that have no active row are dropped, as the player couldn't see them.
  // This must come before nameOf is used, which relies on finding a row for each one left.
  std::erase_if(conflicts, [&](const Binding& other) { return !rowOf(other.actionId); });
  if (conflicts.empty()) return ConflictAnswer::Add;
  // The element already does this action, so a second binding would add nothing.
  const bool isDoneAlready =
      std::ranges::any_of(conflicts, [&](const Binding& other) { return other.actionId == binding.actionId; });
  if (isDoneAlready) return ConflictAnswer::Ignore;

  const auto nameOf = [&](const Binding& other) {
    const Plexin::InputAction& action = rowOf(other.actionId)->action;
    return Translate(action.descriptiveName.empty() ? action.name : action.descriptiveName);
  };
  const std::string own = Translate(listeningAction->name());
  if (Excludes(binding.actionId)) {
    const auto excluded = std::ranges::find_if(conflicts, [&](const Binding& other) { return Excludes(other.actionId); });
    if (excluded != conflicts.end()) {
      ShowTips("ExclusiveTips", {own, nameOf(*excluded)}, 2);
      return ConflictAnswer::Ignore;
    }
  }
  // Gives text such as "[Jump][Fire]", with the action being bound first.
  std::string actions = "[" + own + "]";
  for (const Binding& other : conflicts) actions += "[" + nameOf(other) + "]";
  ShowTips("ConflictTips", {ElementText(binding, conflicts[0]), actions}, 2);
  isConflictTold = true;
  return ConflictAnswer::Add;
}

// Whoever changes something else now has read it.
void ControllerMapper::HideConflict() {
  const auto windows = Moxa::UI::UIManager::Instance();
  // The empty tip is sent only if a conflict was told and not yet cleared, so tips from elsewhere
  // aren't wiped without cause.
  if (std::exchange(isConflictTold, false) && windows) windows->ShowTips("", 0);
}

void ControllerMapper::ShowMessage(const std::string& text, float seconds) {
  if (!controllerModal) return;
  controllerModal->ShowMessage(text);
  // A message stays for at least one second: 0.3 becomes 1, while 2.5 stays 2.5.
  StartCoroutine(HideLater(std::max(seconds, 1.0f)));
}

Routine ControllerMapper::HideLater(float seconds) {
  co_await WaitRealSeconds(seconds);
  controllerModal->Hide();
}

}  // namespace zarn::GamePlay::Controller
