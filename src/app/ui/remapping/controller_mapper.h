#pragma once

#include "app/ui/groups/input_action.h"
#include "app/ui/remapping/action_rows.h"
#include "engine/core/routine.h"
#include "engine/input/mapper.h"

namespace zarn::GamePlay::Controller {

// A line of the list's order.
struct ActionEntry {
  std::string actionName;  // for authors
  int32_t actionId = 0;
  Plexin::AxisRange axisRange = Plexin::AxisRange::Positive;
};

// Lists what players can do, and what does it on one of their devices. Who presses a place of the list is asked for the
// element that shall do it from now on.
class ControllerMapper : public Component {
 public:
  zarn::PlayerSource playerSource = zarn::PlayerSource::Player1;
  float inputTimeout = 5;                 // seconds to press something
  Ptr<Transform> actionRowList;           // its first child is the template
  Ptr<GameObject> buttonRestore, buttonDelete;  // of a held and of a clicked ButtonAction, or buttons; may be missing
  Ptr<ControllerModal> controllerModal;
  List<int32_t> reservedActions;          // keep their first binding
  List<int32_t> mutuallyExclusiveActions; // can't share an element with each other, and may share it with all others
  List<ActionEntry> actionDisplayOrder;
  List<int32_t> disabledActionList;       // aren't listed

  PROPERTY zarn::PlayerSource PlayerSource() const { return playerSource; }
  void SetPlayerSource(zarn::PlayerSource source);
  PROPERTY Ref<Plexin::Player> Player() const;
  PROPERTY Ref<Plexin::Extensions::ControllerExtension> Extension() const;  // null: the device has none
  virtual Ref<Plexin::Controller> GetController() const = 0;
  virtual void RestoreDefault() = 0;
  void DeleteActionElementMap();  // the selected one

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 protected:
  static Ptr<Plexin::Package> Inputs() { return Plexin::Package::Instance(); }

  virtual void Init();
  virtual void Uninit() {}
  virtual void UpdateActionDataAvailability() {}
  virtual ElementDataList GetElementDataList(const ActionData& action) const = 0;
  // Two with the same one are on the same element; empty: on none.
  virtual std::string ElementKey(const ActionData& action, const ElementData& data) const = 0;
  virtual bool IsElementAllowed(Plexin::Mapper::Candidate candidate) const = 0;
  virtual void HandleActionElementRemap(const Ref<ActionData>& action, const ElementData& data) { Listen(action, data); }
  virtual void HandleActionElementSelected(const Ref<ActionData>& action, const ElementData& data, int32_t column);
  virtual void OnInputMapped(Plexin::Binding binding);
  virtual void OnControllerConnected(Plexin::ControllerArgs) {}
  virtual void OnControllerDisconnected(Plexin::ControllerArgs) {}
  virtual void OnPlayerSourceChanged() {}

  // Places for the first bindings that a map has for the action, and empty ones for the rest.
  static void AddElementData(const ActionData& action, const Ref<Plexin::ControllerMap>& map, int32_t count,
                             ElementDataList& list);
  void UpdateActionDataList();
  virtual void UpdateActionElementMapList();
  void Listen(const Ref<ActionData>& action, const ElementData& data);
  void ShowMessage(const std::string& text, float seconds);
  static void ShowTips(const std::string& key, const AnyList& arguments, float seconds);
  static std::string Translate(const std::string& key);

  List<Ref<ActionData>> actionDataList;
  Ref<ActionData> curActionData;
  ElementData curElementData;
  int32_t curElementColumn = 0;

 private:
  void Update() override;
  bool Excludes(int32_t actionId) const { return mutuallyExclusiveActions.Contains(actionId); }
  // Escape ends the listening.
  bool CanTake(Plexin::Mapper::Candidate candidate) const {
    return candidate.keyCode != Plexin::KeyCode::Escape && IsElementAllowed(candidate);
  }
  int32_t PlaceOf(const ActionData& action) const;
  void ReserveRows();
  void MarkReserved(ElementDataList& elements) const;
  void ShowRow(size_t index, const ElementDataList& elements, const ElementDataList* assist);
  Routine ListenFor(Ref<ActionData> action, ElementData data);
  Routine EndListening();
  Routine HideLater(float seconds);
  void OnStopped();
  std::string ElementText(const Plexin::Binding& binding, const Plexin::Binding& other) const;
  Plexin::ConflictAnswer OnInputConflictFound(Plexin::Binding binding, List<Plexin::Binding> conflicts);
  void HideConflict();
  void KeepOtherHalf(Plexin::ControllerMap& map, const Plexin::Binding& binding, Plexin::AxisRange range) const;
  void Remember(const Plexin::ControllerMap& map) const;
  void EnableMaps();

  Ref<Plexin::Mapper> inputMapper = MakeRef<Plexin::Mapper>();
  List<Ref<Plexin::ControllerMap>> shownMaps;  // of the player
  Ref<Plexin::Player> listeningPlayer;  // whose controls do nothing meanwhile
  Ref<ActionData> listeningAction;
  ElementData listeningData;
  std::optional<Plexin::Binding> replaced;
  bool isConflictTold = false;
};

}  // namespace zarn::GamePlay::Controller
