/*
 * Turns a text with tags into plain characters that each point to a style. Walk goes through the
 * text and hands tags to Apply, which finds the action in a table, lets it change a copy of the
 * current style and appends that copy to the result. Closing a tag removes it from the list of
 * open ones and builds the style anew from those that remain. Named styles are read by the same
 * Walk, as if their tags stood in the text.
 */
#include "engine/text/rich_text.h"

#include <algorithm>
#include <array>

#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "engine/gfx/html_color.h"

namespace zarn {

std::optional<TextMeasure> TextMeasure::Parse(std::string_view text) {
  TextMeasure measure;
  if (text.ends_with("em")) {
    measure.unit = Unit::Em;
    text.remove_suffix(2);
  } else if (text.ends_with('%')) {
    measure.unit = Unit::Percent;
    text.remove_suffix(1);
  } else if (text.ends_with("px")) {
    text.remove_suffix(2);
  }
  const std::optional<float> value = ParseFloat(text);
  // Infinity and NaN are refused here, since they would spread through all positions of the
  // layout.
  if (!value || !std::isfinite(*value)) return std::nullopt;
  measure.value = *value;
  return measure;
}

namespace {

// <name=value attribute="…"/>
struct Tag {
  std::string name;
  std::string value;
  std::vector<std::pair<std::string, std::string>> attributes;
  bool isClosing = false;

  // The view points into this tag, so it must not outlive it. Of two equal keys the first one
  // counts, and a missing key reads as empty.
  std::string_view Attribute(std::string_view wanted) const {
    for (auto& [key, text] : attributes)
      if (key == wanted) return text;
    return {};
  }
};

// Reads a value that may stand in quotes.
std::string TakeValue(std::string_view& text) {
  const char quote = !text.empty() && (text[0] == '"' || text[0] == '\'') ? text[0] : '\0';
  if (quote != '\0') text.remove_prefix(1);
  // Without a closing quote, or a space after an unquoted value, find gives npos, and min makes
  // that the rest of the text.
  const size_t end = std::min(quote != '\0' ? text.find(quote) : text.find(' '), text.size());
  std::string value(text.substr(0, end));
  text.remove_prefix(std::min(end + (quote != '\0' ? 1 : 0), text.size()));
  return value;
}

// What stands between < and >.
Tag ReadTag(std::string_view text) {
  Tag tag;
  if (text.starts_with('/')) {
    tag.isClosing = true;
    text.remove_prefix(1);
  }
  // Taken off before the name is read, so that "br/" is found as "br".
  if (text.ends_with('/')) text.remove_suffix(1);
  const size_t nameEnd = std::min(text.find_first_of("= "), text.size());
  // Names and keys are lowered for the comparison with the table; values keep their case, as link
  // ids and resource paths need it.
  tag.name = ToLower(text.substr(0, nameEnd));
  text.remove_prefix(nameEnd);
  if (text.starts_with('=')) {
    text.remove_prefix(1);
    tag.value = TakeValue(text);
  }
  while (!(text = TrimStart(text)).empty()) {
    // A rest without an equals sign is ignored. Every other round takes at least that sign away,
    // so the loop ends.
    const size_t equals = text.find('=');
    if (equals == std::string_view::npos) break;
    std::string key = ToLower(Trim(text.substr(0, equals)));
    text.remove_prefix(equals + 1);
    tag.attributes.emplace_back(std::move(key), TakeValue(text));
  }
  return tag;
}

constexpr bool IsEven(char32_t character) { return character % 2 == 0; }

// Covers ASCII, Latin-1, the first part of Latin Extended-A, Greek and Cyrillic; others come back
// unchanged. From 0x100 on capitals are even and their small letters follow, so 0x101 becomes
// 0x100. Left out are the division sign 0xF7, the final sigma 0x3C2 and the dotless i 0x131, for
// which the rule of their range doesn't hold.
char32_t ToUpperCase(char32_t c) {
  if (c < 0x80) return c >= 'a' && c <= 'z' ? c - 32 : c;
  if ((c >= 0xE0 && c <= 0xFE && c != 0xF7) || (c >= 0x3B1 && c <= 0x3C9 && c != 0x3C2) || (c >= 0x430 && c <= 0x44F))
    return c - 32;
  if (c >= 0x450 && c <= 0x45F) return c - 80;
  if (c >= 0x100 && c <= 0x137 && !IsEven(c) && c != 0x131) return c - 1;
  return c;
}

char32_t ToLowerCase(char32_t c) {
  if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
  // 0xD7 is the multiplication sign, which has no small form.
  if ((c >= 0xC0 && c <= 0xDE && c != 0xD7) || (c >= 0x391 && c <= 0x3A9) || (c >= 0x410 && c <= 0x42F)) return c + 32;
  if (c >= 0x400 && c <= 0x40F) return c + 80;
  if (c >= 0x100 && c <= 0x137 && IsEven(c) && c != 0x130) return c + 1;
  return c;
}

class Reader {
 public:
  Reader(const RichTextOptions& options, RichText& result) : options(options), result(result) {
    result.characters.clear();
    // Style 0 is the base, so there is a last style to copy from even before the first tag.
    result.styles.assign(1, options.base);
    result.links.clear();
    result.sprites.clear();
  }

  void Read(std::string_view text) {
    // Opened before the text is walked, so that its tags apply from the first character on.
    if (!options.styleName.empty()) OpenStyle(options.styleName);
    Walk(text);
    for (RichLink& link : result.links) {
      if (link.endCharacter < 0) link.endCharacter = Count();  // never closed
    }
  }

 private:
  // Changes the style, or adds something; false when the value makes no sense.
  using Action = bool (Reader::*)(const Tag& tag, CharacterStyle& style);
  // One row of the table. The action gets a copy of the current style, which Apply drops if it
  // returns false.
  struct Kind {
    std::string_view name;
    Action action;
    bool isSingle = false;  // there is nothing to close
  };
  static const Kind kinds[];
  static const size_t kindCount;

  struct OpenTag {
    Kind kind;
    Tag tag;
    int style;  // that opened it; 0: the text itself
  };

  int Count() const { return static_cast<int>(result.characters.size()); }

  void Walk(std::string_view text) {
    for (size_t at = 0; at < text.size();) {
      // Stands still while a definition is inserted, so characters from it carry the position of
      // the tag that brought them in.
      if (isNested == 0) position = static_cast<int>(at);
      if (options.hasTags && text[at] == '<') {
        // Looks for either bracket: in "a < b <i>" the first one meets another "<" before any ">",
        // so it is text and the tag behind it still works.
        const size_t end = text.find_first_of("<>", at + 1);
        if (end != std::string_view::npos && text[end] == '>' && Apply(ReadTag(text.substr(at + 1, end - at - 1)))) {
          at = end + 1;
          continue;
        }
      }
      const char32_t character = NextCharacter(text, at);
      if (character != '\r') Add({.code = character});
    }
  }

  // Tags that something else stands for.
  void Insert(std::string_view text) {
    constexpr int deepest = 8;  // styles may name each other
    if (isNested == deepest) return;
    ++isNested;
    Walk(text);
    --isNested;
  }

  void Add(RichCharacter character) {
    const CharacterStyle& style = result.styles.back();
    // Styles are only appended and never changed afterwards, so the index stays right for
    // characters that were added earlier.
    character.style = static_cast<int>(result.styles.size()) - 1;
    character.position = position;
    character.size = style.size;
    using Case = CharacterStyle::Case;
    if (style.letterCase == Case::Lower) {
      character.code = ToLowerCase(character.code);
    } else if (style.letterCase != Case::AsWritten) {
      const char32_t capital = ToUpperCase(character.code);
      // Only letters that were changed shrink, at size 36 to 28.8; digits and real capitals keep
      // the full size.
      if (style.letterCase == Case::SmallCapitals && capital != character.code) character.size *= 0.8f;
      character.code = capital;
    }
    result.characters.push_back(character);
  }

  bool Apply(const Tag& tag) {
    if (tag.name.starts_with('#') && !tag.isClosing) {  // <#FF0000>
      // Passed on as a color tag, so it is closed by the closing color tag.
      return Apply({"color", tag.name, {}, false});
    }
    const auto kind = std::find_if(kinds, kinds + kindCount, [&](const Kind& one) { return one.name == tag.name; });
    if (kind == kinds + kindCount) return false;
    if (tag.isClosing) {
      Close(tag.name);
      return true;
    }
    CharacterStyle style = result.styles.back();
    if (!(this->*kind->action)(tag, style)) return false;
    // Its work is done inside the action, so the copied style is dropped. As it never gets into
    // the open list, closing another tag can't add its characters a second time.
    if (kind->isSingle) return true;
    open.push_back({*kind, tag, styleNumber});
    result.styles.push_back(std::move(style));
    return true;
  }

  // Whether or not there is something to close, the tag itself is never seen.
  void Close(std::string_view name) {
    if (name == "style") {
      if (openStyles.empty()) return;
      // All tags that the style brought in carry its number and go at once, wherever they are in
      // the list.
      std::erase_if(open, [&](const OpenTag& tag) { return tag.style == openStyles.back(); });
      openStyles.pop_back();
    } else {
      const auto last = std::find_if(open.rbegin(), open.rend(), [&](const OpenTag& tag) { return tag.kind.name == name; });
      if (last == open.rend()) return;
      // Needs the style that still holds the link's index, so it comes before the new style is
      // appended.
      if (name == "link") EndLink();
      open.erase(std::next(last).base());
    }
    // Others that were opened later go on: the style is what all of them make together.
    CharacterStyle style = options.base;
    isReplaying = true;
    for (const OpenTag& tag : open) (this->*tag.kind.action)(tag.tag, style);
    isReplaying = false;
    result.styles.push_back(std::move(style));
  }

  void EndLink() {
    const int link = result.styles.back().link;
    if (link >= 0) result.links[static_cast<size_t>(link)].endCharacter = Count();
  }

  // What it opens is closed together. False when there is no such style.
  bool OpenStyle(std::string_view name) {
    const Ref<TextStyleSheet>& sheet = TextSettings::Current()->defaultStyleSheet;
    const TextStyle* style = sheet ? sheet->Find(name) : nullptr;
    if (style == nullptr) return false;
    // A style named within another one's definition shares the outer number, so one closing tag
    // ends both. Numbers start at 1, since 0 marks tags of the text itself.
    const bool isOutermost = styleNumber == 0;
    if (isOutermost) openStyles.push_back(styleNumber = ++styleCount);
    Insert(style->openingDefinition);
    if (isOutermost) styleNumber = 0;
    return true;
  }

  // ---- What the tags do

  template <auto member> bool Set(const Tag&, CharacterStyle& style) {
    style.*member = true;
    return true;
  }
  template <CharacterStyle::Case letterCase> bool SetCase(const Tag&, CharacterStyle& style) {
    style.letterCase = letterCase;
    return true;
  }
  bool SetSize(const Tag& tag, CharacterStyle& style) {
    const std::optional<TextMeasure> size = TextMeasure::Parse(tag.value);
    if (!size || size->value < 0) return false;
    // Measured against the base and not the current size, so nested sizes don't multiply: with a
    // base of 36, 50% is 18 even inside of a larger size.
    style.size = size->In(options.base.size, options.base.size);
    return true;
  }
  bool SetColor(const Tag& tag, CharacterStyle& style) {
    const std::optional<Color> color = ParseHtmlColor(tag.value);
    if (color) style.color = *color;
    return color.has_value();
  }
  template <int sign> bool SetSmall(const Tag&, CharacterStyle& style) {
    // The rise is taken from the size before it shrinks. At size 40, sup lifts by 16 and leaves
    // 24; another sup inside lifts by 9.6 more and leaves 14.4.
    style.rise += static_cast<float>(sign) * style.size * (sign > 0 ? 0.4f : 0.15f);
    style.size *= 0.6f;
    return true;
  }
  bool SetRise(const Tag& tag, CharacterStyle& style) {
    const std::optional<TextMeasure> rise = TextMeasure::Parse(tag.value);
    // Replaces the rise that was there, unlike sup and sub, which add to it.
    if (rise) style.rise = rise->In(style.size, style.size);
    return rise.has_value();
  }
  bool SetFixedAdvance(const Tag& tag, CharacterStyle& style) {
    const std::optional<TextMeasure> width = TextMeasure::Parse(tag.value);
    if (width) style.fixedAdvance = width->In(style.size, style.size);
    return width.has_value();
  }
  bool SetFont(const Tag& tag, CharacterStyle& style) {
    if (tag.value == "default") {
      style.font = options.base.font;
      return true;
    }
    const Ref<Font> font(TextResources::Find(tag.value, TypeOf<Font>(), options.owner).ToObject<Font>());
    if (font) style.font = font;
    return static_cast<bool>(font);
  }
  bool SetMark(const Tag& tag, CharacterStyle& style) {
    const std::optional<Color> color = ParseHtmlColor(tag.value.empty() ? "#FFFF0040" : tag.value);
    if (!color) return false;
    style.isMarked = true;
    style.markColor = *color;
    const std::vector<std::string_view> parts = Split(tag.Attribute("padding"), ",");
    std::array<float, 4> padding{};
    // Numbers that are missing or can't be read count as 0, and those after the fourth are
    // ignored: "4,2" pads left by 4 and right by 2.
    for (size_t i = 0; i < std::min(parts.size(), padding.size()); ++i) padding[i] = ParseFloat(Trim(parts[i])).value_or(0);
    style.markPadding = {padding[0], padding[1], padding[2], padding[3]};
    return true;
  }
  bool SetAlign(const Tag& tag, CharacterStyle& style) {
    constexpr std::string_view names[] = {"left", "center", "right"};
    const auto name = std::find(std::begin(names), std::end(names), ToLower(tag.value));
    if (name == std::end(names)) return false;
    // The place in the list is the value of the enum, so both must keep the same order.
    style.align = static_cast<TextAlign>(name - std::begin(names));
    return true;
  }
  template <auto member> bool SetMeasure(const Tag& tag, CharacterStyle& style) {
    const std::optional<TextMeasure> measure = TextMeasure::Parse(tag.value);
    // Kept with its unit, because a percentage may refer to the width of the box, which only the
    // layout knows.
    if (measure) style.*member = *measure;
    return measure.has_value();
  }
  bool SetLink(const Tag& tag, CharacterStyle& style) {
    // While styles are rebuilt the link already exists. Adding it again would split it in two, so
    // its index is looked up.
    if (isReplaying) {
      style.link = LinkOf(tag);
      return true;
    }
    style.link = static_cast<int>(result.links.size());
    // An end of -1 marks the link as open, for LinkOf and for the end of Read.
    result.links.push_back({tag.value, Count(), -1});
    return true;
  }
  int LinkOf(const Tag& tag) const {  // the last open one
    for (size_t i = result.links.size(); i-- > 0;) {
      if (result.links[i].endCharacter < 0 && result.links[i].id == tag.value) return static_cast<int>(i);
    }
    return -1;
  }
  bool SetStyle(const Tag& tag, CharacterStyle&) { return OpenStyle(tag.value); }

  template <char32_t character> bool AddCharacter(const Tag&, CharacterStyle&) {
    Add({.code = character});
    return true;
  }
  bool AddSpace(const Tag& tag, CharacterStyle& style) {
    const std::optional<TextMeasure> space = TextMeasure::Parse(tag.value);
    // The code is a zero width space, which the layout takes for a space, so a line may break
    // behind it.
    if (space) Add({.code = 0x200B, .space = space->In(style.size, style.size)});
    return space.has_value();
  }
  bool AddSprite(const Tag& tag, CharacterStyle&) {
    const std::string name(tag.Attribute("name"));
    // The dot stands only between two parts: "icons" and "coin" make "icons.coin", while either
    // one alone is used as it is.
    const std::string path = tag.value + (tag.value.empty() || name.empty() ? "" : ".") + name;
    const Ref<Sprite> sprite(TextResources::Find(path, TypeOf<Sprite>(), options.owner).ToObject<Sprite>());
    if (!sprite) return true;  // nothing to see, but no text either
    // The index is that of the sprite pushed next, so nothing may be pushed in between.
    Add({.code = 0xFFFC, .sprite = static_cast<int>(result.sprites.size())});
    result.sprites.push_back(sprite);
    return true;
  }

  const RichTextOptions& options;
  RichText& result;
  std::vector<OpenTag> open;
  std::vector<int> openStyles;
  int styleCount = 0;
  int styleNumber = 0;  // of the one whose definition is being read
  int position = 0;
  int isNested = 0;
  bool isReplaying = false;
};

using Case = CharacterStyle::Case;
// Names are in lower case, as ReadTag delivers them. Actions that add characters have to be marked
// as single, or they would run again whenever another tag is closed.
const Reader::Kind Reader::kinds[] = {
    {"b", &Reader::Set<&CharacterStyle::isBold>},
    {"i", &Reader::Set<&CharacterStyle::isItalic>},
    {"u", &Reader::Set<&CharacterStyle::isUnderlined>},
    {"s", &Reader::Set<&CharacterStyle::isStruck>},
    {"sup", &Reader::SetSmall<1>},
    {"sub", &Reader::SetSmall<-1>},
    {"size", &Reader::SetSize},
    {"color", &Reader::SetColor},
    {"voffset", &Reader::SetRise},
    {"mspace", &Reader::SetFixedAdvance},
    {"font", &Reader::SetFont},
    {"mark", &Reader::SetMark},
    {"nobr", &Reader::Set<&CharacterStyle::isUnbroken>},
    {"link", &Reader::SetLink},
    {"style", &Reader::SetStyle, true},
    {"align", &Reader::SetAlign},
    {"indent", &Reader::SetMeasure<&CharacterStyle::indent>},
    {"width", &Reader::SetMeasure<&CharacterStyle::width>},
    {"line-height", &Reader::SetMeasure<&CharacterStyle::lineHeight>},
    {"lowercase", &Reader::SetCase<Case::Lower>},
    {"uppercase", &Reader::SetCase<Case::Upper>},
    {"smallcaps", &Reader::SetCase<Case::SmallCapitals>},
    {"br", &Reader::AddCharacter<'\n'>, true},
    {"zwsp", &Reader::AddCharacter<0x200B>, true},
    {"space", &Reader::AddSpace, true},
    {"sprite", &Reader::AddSprite, true},
};
// Defined behind the table, where the number of its rows is known.
const size_t Reader::kindCount = std::size(Reader::kinds);

}  // namespace

void ReadRichText(std::string_view text, const RichTextOptions& options, RichText& result) {
  Reader(options, result).Read(text);
}

}  // namespace zarn
