/*
 * Widgets that show the bindings of an input action. Callers hand one over through `SetAction`,
 * and each kind of visualizer keeps the action id or ids it needs. `UpdateElementDescList`, which
 * the concrete kinds supply, is the place where bindings become entries of `m_elementDescList`,
 * the state they share with the base class. The static list builders take player, controller and
 * ids as arguments, so they work without a widget. Position is handled apart from content: it is
 * renewed on every `LateUpdate`.
 */
#pragma once

#include "app/input/controller_glyph_store.h"
#include "app/ui/groups/input_action.h"
#include "engine/ui/controls/selectable.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/label.h"

namespace zarn::Moxa::VFX {
// A declaration is enough, as this header only holds a `Ptr` to it.
class VFXEffectPlayer;
}

namespace zarn {

// A binding, and whose it is.
struct ActionElementMap {
  // Kept beside the binding so that one list can hold bindings of more than one controller.
  Plexin::ControllerId controller;
  Plexin::Binding binding;
};

// Shows which key, button or stick does something, and what that is. It follows the controller that the player uses.
class InputVisualizer : public Component {
 public:
  using ElementDescList = List<ElementDesc>;
  using ActionElementMaps = List<ActionElementMap>;

  zarn::PlayerSource m_playerSource = zarn::PlayerSource::AnyPlayer;
  float baseIconScale = 0.8f;
  Ptr<Transform> m_elements;  // of one child for each element; the first one is the template
  Ptr<Label> m_textName;
  Ptr<Moxa::VFX::VFXEffectPlayer> FXHighLight;
  UNSAVED Ptr<Transform> WorldAnchor;  // followed on the screen
  UNSAVED Ptr<Transform> UIAnchor;     // laid over
  UNSAVED bool HighLight = false;

  PROPERTY zarn::PlayerSource PlayerSource() const { return m_playerSource; }
  // Stores the value and no more. What is on the screen does not change by this call itself.
  void SetPlayerSource(zarn::PlayerSource source) { m_playerSource = source; }
  PROPERTY std::string InputName() const;
  void SetInputName(const std::string& name) { m_inputName = name; }
  PROPERTY Ref<Plexin::Player> Player() const;
  PROPERTY Ref<Plexin::Controller> Controller() const;

  void Render();
  virtual void SetInteractable(bool interactable);
  // `source` is optional: the instruction bar passes the row's player for its fixed rows, and
  // nothing for floating and hold widgets.
  virtual void SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source = std::nullopt);
  // Empty because the base class keeps no action. The instruction bar calls it on each widget
  // before hiding it for later use, so a kind that holds on to an action must let go of it here.
  HIDDEN virtual void Forget() {}  // the action

  // What leads to these lists is the same for texts that name an action.
  static ActionElementMaps GetActionElementMaps(const Ref<Plexin::Player>& player, Ref<Plexin::Controller> controller,
                                                int32_t actionId);
  static void GetElementDescListForAxis(const ActionElementMaps& maps, ElementDescList& list);
  static void GetElementDescList(const ActionElementMaps& maps, ElementDescList& list);

  // Goes through the virtual `SetInteractable`, so a subclass's override runs as early as this.
  HIDDEN void Awake() override { SetInteractable(true); }
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 protected:
  // Pure virtual, since where the bindings come from differs: one action id for buttons, an id and
  // a range for an axis, two ids for a stick.
  virtual void UpdateElementDescList() = 0;
  virtual void UpdateVisual();

  ElementDescList m_elementDescList;
  std::string m_inputTag, m_inputName;
  bool m_interactable = true;

 private:
  // Asked again at every `LateUpdate`, because the anchors can move while the action and its
  // glyphs stay the same.
  void LateUpdate() override { UpdatePosition(); }
  void ShowElements();
  void ShowElement(const Ptr<Transform>& child, const ElementDesc& desc) const;
  void UpdatePosition();
  void OnControllerChanged(Ptr<Plexin::Player> player, Ptr<Plexin::Controller>);
  void OnStyleSettingsChanged() { UpdateVisual(); }
};

class ButtonVisualizer : public InputVisualizer {
 public:
  int32_t m_actionId = 0;
  Ptr<ButtonAction> m_target;  // shown from the start

  PROPERTY int32_t ActionId() const { return m_actionId; }
  void SetActionId(int32_t id) { m_actionId = id; }
  // Default arguments are chosen by the static type of the pointer, not by the override that runs.
  // Each override therefore repeats the same `std::nullopt`, or calls through base and derived
  // pointers would differ.
  void SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source = std::nullopt) override;

  // An action that counts while another button is held: that one, "+", its own.
  static void GetElementDescList(const Ref<Plexin::Player>& player, const Ref<Plexin::Controller>& controller,
                                 int32_t actionId, ElementDescList& list);

  HIDDEN void Start() override;

 protected:
  void UpdateElementDescList() override;
};

// A button that can be clicked too. While it is held a bar fills.
class ButtonVisualizerInteractable : public ButtonVisualizer,
                                     public IPointerDownHandler,
                                     public IPointerUpHandler,
                                     public IPointerEnterHandler,
                                     public IPointerExitHandler {
 public:
  Ptr<Image> m_holdBg, m_holdFg;

  void SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source = std::nullopt) override;
  void OnHold(bool isHeld);
  void OnHover(bool isOver);
  // Virtual so that the hold variant can tie its own visibility to the progress.
  virtual void OnProgress(float progress);

  HIDDEN void OnPointerDown(PointerEvent& event) override;
  HIDDEN void OnPointerUp(PointerEvent& event) override;
  HIDDEN void OnPointerEnter(PointerEvent&) override { OnHover(true); }
  HIDDEN void OnPointerExit(PointerEvent&) override { OnHover(false); }
  // Following nothing is how an action is let go; there is no separate call for it.
  HIDDEN void Forget() override { Follow(nullptr); }
  // Covers a widget that is destroyed without `Forget` having been called from outside.
  HIDDEN void OnDestroy() override { Forget(); }

 protected:
  void UpdateElementDescList() override;
  void UpdateVisual() override;

 private:
  // Null is a valid argument and means that no action is followed any more.
  void Follow(const Ptr<ButtonAction>& action);
  void ShowStatus();

  Ptr<ButtonAction> action;
  // Held and hovered are kept apart, since a pointer can leave while the button is still down.
  bool m_hold = false, m_hover = false;
};

// Is seen only while the button is held.
class ButtonHoldVisualizer : public ButtonVisualizerInteractable {
 public:
  void SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source = std::nullopt) override;
  void OnProgress(float progress) override;
};

class AxisVisualizer : public InputVisualizer {
 public:
  int32_t m_actionId = 0;
  bool m_useActionGlyph = true;  // one picture for all keys of the axis
  Plexin::AxisRange m_axisRange = Plexin::AxisRange::Full;

  PROPERTY int32_t ActionId() const { return m_actionId; }
  void SetActionId(int32_t id) { m_actionId = id; }
  void SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source = std::nullopt) override;
  // Range and glyph choice come in as arguments and not from the fields, so callers can ask for
  // one half of an axis without changing a widget.
  static void GetElementDescList(const Ref<Plexin::Player>& player, const Ref<Plexin::Controller>& controller,
                                 int32_t actionId, Plexin::AxisRange range, bool useActionGlyph, ElementDescList& list);

 protected:
  void UpdateElementDescList() override;
};

class Axis2DVisualizer : public InputVisualizer {
 public:
  int32_t m_xAxisActionId = 0, m_yAxisActionId = 0;
  bool m_useActionGlyph = true;

  PROPERTY int32_t XAxisActionId() const { return m_xAxisActionId; }
  void SetXAxisActionId(int32_t id) { m_xAxisActionId = id; }
  PROPERTY int32_t YAxisActionId() const { return m_yAxisActionId; }
  void SetYAxisActionId(int32_t id) { m_yAxisActionId = id; }
  void SetAction(const Ptr<InputAction>& action, std::optional<zarn::PlayerSource> source = std::nullopt) override;
  static void GetElementDescList(const Ref<Plexin::Player>& player, const Ref<Plexin::Controller>& controller,
                                 int32_t xActionId, int32_t yActionId, bool useActionGlyph, ElementDescList& list);

 protected:
  void UpdateElementDescList() override;
};

}  // namespace zarn
