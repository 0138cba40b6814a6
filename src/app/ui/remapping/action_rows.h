#pragma once

#include "app/input/controller_extension.h"
#include "engine/input/package.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/label.h"

// The lines of a list of controls.
namespace zarn::GamePlay::Controller {

// An action, or one way of an axis.
class ActionData : public Object {
 public:
  Plexin::InputAction action;
  Plexin::AxisRange axisRange = Plexin::AxisRange::Positive;
  bool combinable = false;  // may stand on the same button as another one, and count while the assist button is held
  bool combined = false;
  bool active = true;       // shown

  PROPERTY std::string name() const;  // the key of its text

  // Two for each axis. Without an extension nothing is combinable.
  HIDDEN static List<Ref<ActionData>> List(const Plexin::InputAction& action,
                                           const Ref<Plexin::Extensions::ControllerExtension>& extension);
};

// What does an action: the place of a binding, which may be empty.
struct ElementData {
  Ref<Plexin::ControllerMap> controllerMap;  // null: the player has no such device
  int32_t bindingId = 0;                     // 0: an empty place
  Plexin::AxisRange way = Plexin::AxisRange::Full;  // of the action; full: all of it
  bool reserved = false;                     // can't be changed
  int32_t bindingsCount = 0;                 // actions that have the same element

  HIDDEN const Plexin::Binding* Binding() const { return controllerMap ? controllerMap->Find(bindingId) : nullptr; }
};
using ElementDataList = List<ElementData>;

// What one way of an action has of a binding that does both ways; any other binding as it is.
Plexin::Binding HalfOf(const Plexin::ControllerMap& map, Plexin::Binding binding, Plexin::AxisRange way);

// Shows one place.
struct ElementSlot {
  Ptr<GameObject> assist;  // of an action that counts while another button is held
  Ptr<Image> assistGlyph;
  Ptr<Label> assistLabel;
  Ptr<GameObject> plus;
  Ptr<Button> button;
  Ptr<GameObject> locked, warning;  // may be missing
  Ptr<Image> glyph;
  Ptr<Label> label;  // instead of a missing picture

  HIDDEN void SetData(const ElementData& data) const;
  HIDDEN void SetAssistData(bool hasAssist, const ElementData* data) const;
};

class ActionElementRemapRow : public Component {
 public:
  // Gets the column.
  using Callback = std::function<void(int32_t)>;

  Ptr<Label> actionLabel;
  List<ElementSlot> elementSlots;

  HIDDEN void SetData(const ActionData& action, const ElementDataList& elements, const Callback& onClick,
                      const Callback& onSelect);
  // The button that must be held too; null when there is none.
  HIDDEN void SetAssistData(const ElementDataList* elements);
};

// Tells what to do, before everything else.
class ControllerModal : public Component {
 public:
  Ptr<Label> textMessage;

  void ShowMessage(const std::string& text);
  void Hide() { gameObject().SetActive(false); }
};

}  // namespace zarn::GamePlay::Controller
