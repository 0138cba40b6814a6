#pragma once

#include "engine/assets/basic_assets.h"
#include "engine/gfx/sprite.h"
#include "engine/input/package.h"

// The pictures of keys, buttons and sticks.
namespace zarn {

// The picture of an element, and its name among the sprites that texts can hold: "Asset.Sprite".
class IGlyphEntry : public Object {
 public:
  virtual Ref<Sprite> GetGlyph(Plexin::AxisRange range) const = 0;
  virtual std::string GetPath(Plexin::AxisRange range) const = 0;
};

// Of a mouse or a joystick. An element id of -1 stands for all elements of its type that have no entry.
class ElementGlyphEntry : public IGlyphEntry {
 public:
  std::string elementIdentifierName;
  int32_t elementIdentifierId = 0;
  Plexin::ElementType elementType = Plexin::ElementType::Button;
  Ref<Sprite> glyph, glyphPos, glyphNeg;  // the last two for one way of an axis
  std::string path, pathPos, pathNeg;

  Ref<Sprite> GetGlyph(Plexin::AxisRange range) const override;
  std::string GetPath(Plexin::AxisRange range) const override;
};

// One with the same picture for all ranges.
class PlainGlyphEntry : public IGlyphEntry {
 public:
  Ref<Sprite> glyph;
  std::string path;

  Ref<Sprite> GetGlyph(Plexin::AxisRange) const override { return glyph; }
  std::string GetPath(Plexin::AxisRange) const override { return path; }
};
class KeyGlyphEntry : public PlainGlyphEntry {
 public:
  Plexin::KeyCode keyCode = Plexin::KeyCode::None;  // None: all keys that have no entry
};
class AxisGlyphEntry : public PlainGlyphEntry {
 public:
  int32_t action = 0;
};
class Axis2DGlyphEntry : public PlainGlyphEntry {
 public:
  int32_t actionX = 0, actionY = 0;
};

class KeyboardGlyphs : public DataAsset {
 public:
  List<Ref<KeyGlyphEntry>> glyphs;
  List<Ref<AxisGlyphEntry>> axisGlyphList;      // all keys of an axis in one picture
  List<Ref<Axis2DGlyphEntry>> axis2DGlyphList;  // those of two

  Ref<KeyGlyphEntry> GetGlyphEntry(Plexin::KeyCode key) const;
};

class MouseGlyphs : public DataAsset {
 public:
  List<Ref<ElementGlyphEntry>> glyphs;
};

class JoystickGlyphs : public DataAsset {
 public:
  Plexin::Guid joystick;  // the model
  List<Ref<ElementGlyphEntry>> glyphs;

  Ref<ElementGlyphEntry> GetGlyphEntry(const std::string& elementName) const;
  Ref<ElementGlyphEntry> GetGlyphEntry(int32_t elementId) const;
};

// How buttons that can be clicked look while a pointer is over them, and while they are held.
class InteractableGlyphConfig : public DataAsset {
 public:
  struct ConfigEntry {
    Ref<Sprite> glyph, hover, hold, holdFg, holdBg;
  };
  List<ConfigEntry> entries;

  HIDDEN const ConfigEntry* Find(const Ref<Sprite>& glyph) const;  // null: there is none
};

// A piece of what tells how to do something: a picture, or a text such as "+".
struct ElementDesc {
  Plexin::AxisRange axisRange = Plexin::AxisRange::Full;
  Ref<IGlyphEntry> glyphEntry;
  std::string name;

  HIDDEN Ref<Sprite> Glyph() const { return glyphEntry ? glyphEntry->GetGlyph(axisRange) : nullptr; }
};

class ControllerGlyphStore : public Component {
 public:
  Ref<KeyboardGlyphs> DefaultKeyboardGlyphs;
  Ref<MouseGlyphs> DefaultMouseGlyphs;
  Ref<JoystickGlyphs> DefaultJoystickGlyphs;     // by names of elements
  List<Ref<JoystickGlyphs>> JoystickGlyphsList;  // of models, by ids of elements
  Ref<zarn::InteractableGlyphConfig> InteractableGlyphConfig;

  // The entry of an element. Where that has none, or no picture for the binding's range, the fallback serves.
  Ref<IGlyphEntry> GetGlyphEntry(const Plexin::ControllerId& controller, const Plexin::Binding& binding,
                                 Ref<IGlyphEntry>& fallback) const;
  Ref<IGlyphEntry> GetGlyphEntry(const Plexin::Guid& joystick, int32_t elementId) const;
  Ref<IGlyphEntry> GetAxisGlyphEntry(int32_t actionId) const;
  Ref<IGlyphEntry> GetAxis2DGlyphEntry(int32_t actionX, int32_t actionY) const;
  HIDDEN Ref<Sprite> GetGlyph(const Plexin::ControllerId& controller,
                              const Plexin::Binding& binding) const;  // null: there is none

 private:
  Ref<JoystickGlyphs> FindJoystick(const Plexin::Guid& model) const;
};

}  // namespace zarn
