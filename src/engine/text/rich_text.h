#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/gfx/sprite.h"
#include "engine/text/text_style.h"

namespace zarn {

// A length in a tag: "20", "1.5em", "50%".
struct TextMeasure {
  enum class Unit : uint8_t { Plain, Em, Percent };
  float value = 0;
  Unit unit = Unit::Plain;

  static std::optional<TextMeasure> Parse(std::string_view text);
  float In(float em, float whole) const {
    return unit == Unit::Plain ? value : unit == Unit::Em ? value * em : value * whole / 100;
  }
};

enum class TextAlign : uint8_t { Left, Center, Right };

// How characters look, as far as tags say it.
struct CharacterStyle {
  Ref<Font> font;
  float size = 36;
  std::optional<Color32> color;  // otherwise that of the text
  bool isBold = false, isItalic = false, isUnderlined = false, isStruck = false;
  bool isMarked = false;
  Color32 markColor;
  Vector4 markPadding;  // left, right, top, bottom
  enum class Case : uint8_t { AsWritten, Lower, Upper, SmallCapitals } letterCase = Case::AsWritten;
  float rise = 0;        // above the baseline
  float fixedAdvance = 0;  // of every character; 0: its own
  bool isUnbroken = false;
  int link = -1;
  // Of the line that begins with the character, or for the height, ends with it.
  std::optional<TextAlign> align;
  TextMeasure indent;
  std::optional<TextMeasure> width;
  std::optional<TextMeasure> lineHeight;
};

struct RichCharacter {
  char32_t code = 0;
  int style = 0;
  int position = 0;     // in the text, in bytes
  int sprite = -1;      // drawn instead
  float size = 0;       // of small capitals it is not that of the style
  float space = 0;      // an empty room instead of a character
};

struct RichLink {
  std::string id;
  int firstCharacter = 0;
  int endCharacter = 0;
};

// A text without its tags.
struct RichText {
  std::vector<RichCharacter> characters;
  std::vector<CharacterStyle> styles;
  std::vector<RichLink> links;
  std::vector<Ref<Sprite>> sprites;

  const CharacterStyle& StyleOf(const RichCharacter& character) const {
    return styles[static_cast<size_t>(character.style)];
  }
};

struct RichTextOptions {
  CharacterStyle base;
  bool hasTags = true;
  std::string_view styleName;  // of the whole text
  Ptr<Object> owner;           // that resources are loaded for
};

// Tags may be closed in any order. What is no known tag, or has a value that can't be read, is text.
void ReadRichText(std::string_view text, const RichTextOptions& options, RichText& result);

}  // namespace zarn
