#pragma once

#include <functional>
#include <string>

#include "engine/core/any.h"
#include "engine/core/list.h"
#include "engine/text/font.h"

namespace zarn {

// A look with a name: the tags that it opens. They are closed together.
struct TextStyle {
  std::string name;
  std::string openingDefinition;
};

class TextStyleSheet : public NamedObject {
 public:
  List<TextStyle> styles;

  // Null when there is no style of that name.
  HIDDEN const TextStyle* Find(std::string_view name) const;
  // Look-ups answer from these instead, until there is another call; `styles` stays as it is. Texts that are
  // shown already have to be marked.
  void UseStyles(List<TextStyle> others) { replacements = std::move(others); }

 private:
  List<TextStyle> replacements;
};

// What all texts share.
class TextSettings : public NamedObject {
 public:
  Ref<Font> defaultFont;
  Ref<TextStyleSheet> defaultStyleSheet;

  static Ref<TextSettings> Current();  // never null
  static void SetCurrent(Ref<TextSettings> settings);
};

// Finds what texts name, a Font or a Sprite: "UI/Icons.Sword" for <sprite="UI/Icons" name="Sword"/>. `owner` is
// the text that wants it. Filled by whoever loads assets; otherwise those of open bundles are found.
struct TextResources {
  HIDDEN static inline std::function<Any(const std::string& path, const Type& wanted, Ptr<Object> owner)> load;
  HIDDEN static Any Find(const std::string& path, const Type& wanted, Ptr<Object> owner);
};

}  // namespace zarn
