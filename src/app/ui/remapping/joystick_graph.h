#pragma once

#include "app/input/controller_glyph_store.h"
#include "app/ui/remapping/action_rows.h"

// Drawings of joysticks, with what their buttons and sticks do.
namespace zarn::GamePlay::Controller {

// A label at an element: its picture, and its actions, one a line.
class JoystickElementGraph : public Component {
 public:
  Ptr<Image> glyph;
  Ptr<Label> actions;

  void UpdateGlyph(Ref<Sprite> sprite) const;
  void AddAction(const std::string& localizationKey) const;
  void ClearActions() const;
};

// Objects that are seen only while one of the labels below is.
class JoystickElementGraphGroup : public Component {
 public:
  List<Ptr<GameObject>> toggleGameObjectList;

  void UpdateVisibility() const;
};

// What an element does while the assist button is held.
class CombinedActionGraph : public Component {
 public:
  Ptr<Image> imageAssistGlyph, imageMainGlyph;
  Ptr<Label> textActionName;

  HIDDEN void SetData(const Ref<Plexin::Player>& player, const Ref<Plexin::Controller>& controller,
                      const List<Ref<ActionData>>& rows) const;
};

class JoystickGraph : public Component {
 public:
  struct ElementGraphEntry {
    std::string elementIdentifierName;
    int32_t elementIdentifierId = 0;
    Plexin::ElementType elementType = Plexin::ElementType::Button;
    Ptr<JoystickElementGraph> elementGraph, elementGraphPos, elementGraphNeg;  // the last two for the ways of an axis
  };
  Ref<JoystickGlyphs> joystickGlyphs;  // of the model
  List<ElementGraphEntry> elementGraphEntryList;
  Ptr<Transform> combinedActionList;  // its first child is the template

  PROPERTY Plexin::Guid Joystick() const { return joystickGlyphs ? joystickGlyphs->joystick : Plexin::Guid(); }
  void UpdateElementGlyphs() const;
  HIDDEN void UpdateElementActions(const Ref<Plexin::ControllerMap>& map, const List<Ref<ActionData>>& rows) const;

  HIDDEN void Start() override { UpdateElementGlyphs(); }

 private:
  bool AddAction(const Plexin::ControllerMap& map, const ActionData& row) const;
  void ShowCombined(const Plexin::ControllerMap& map, const List<Ref<ActionData>>& rows) const;
};

// Where the drawing of a model is found.
struct JoystickGraphEntry {
  std::string name;
  std::string guid;
  std::string graphPath;
};

// The drawing of whatever joystick is used. Without one for its model, that called `fallback` serves, if there is one.
class HIDDEN JoystickDrawing {
 public:
  void Show(const Ref<Plexin::ControllerMap>& map, const List<Ref<ActionData>>& rows,
            const List<JoystickGraphEntry>& entries, const Ptr<GameObject>& root, std::string_view fallback = {});

 private:
  void Load(const List<JoystickGraphEntry>& entries, const Ptr<GameObject>& root, std::string_view fallback);

  Ptr<JoystickGraph> graph;
  Plexin::Guid model;
};

}  // namespace zarn::GamePlay::Controller
