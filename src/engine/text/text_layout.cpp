/*
 * Breaks a read text into lines and gives each character a pen position. Run measures all
 * characters first, then alternates between finding the end of a line and placing it, as each
 * baseline depends on the line above. The y axis points up from the top of the text, so baselines
 * are negative. Characters here have the same indices as those of the text.
 */
#include "engine/text/text_layout.h"

#include <algorithm>
#include <string_view>

namespace zarn {

namespace {

constexpr char32_t zeroWidthSpace = 0x200B;

bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || c == zeroWidthSpace; }

// Nothing to draw, and no room.
bool IsInvisible(char32_t c) {
  return c < ' ' || (c >= 0x200B && c <= 0x200F) || c == 0x2060 || c == 0xFEFF || (c >= 0xFE00 && c <= 0xFE0F);
}

// Of scripts that have no spaces between words.
bool BreaksAnywhere(char32_t c) {
  return (c >= 0x2E80 && c <= 0xA4CF) || (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF) || c >= 0x1F000;
}

bool MayNotBegin(char32_t c) {
  return std::u32string_view(
             U"!%),.:;?]}¢°’”†‡›»、。々〉》」』】〕〗〙〞〟・ー…‥！％），．：；？］｝～"
             U"ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ")
             .find(c) != std::u32string_view::npos;
}
bool MayNotEnd(char32_t c) {
  return std::u32string_view(U"$([{£¥‘“‹«〈《「『【〔〖〘〝＄（［｛￡￥").find(c) != std::u32string_view::npos;
}

bool CanBreakBetween(char32_t before, char32_t after) {
  // Spaces stay with the line they end: in "a  b" the only break is behind the second one, so no
  // line begins with a space.
  if (IsSpace(after)) return false;  // the line ends behind the last one
  if (IsSpace(before)) return true;
  // Setting bit 32 turns a capital into its small letter, so letters pass and digits don't:
  // "well-known" may break behind the hyphen, "-5" may not.
  if (before == '-') return BreaksAnywhere(after) || (after | 32) >= 'a';
  return (BreaksAnywhere(before) || BreaksAnywhere(after)) && !MayNotBegin(after) && !MayNotEnd(before);
}

}  // namespace

void TextLayout::Run(const RichText& newText, const TextLayoutOptions& newOptions) {
  // Only the address is kept, so the text must live as long as the layout uses it.
  text = &newText;
  options = newOptions;
  lines.clear();
  size = {};
  Measure();
  const int count = static_cast<int>(characters.size());
  float spare = 0;
  for (int first = 0; first < count;) {
    // Found once per paragraph and kept for its other lines, since the line count it was tested
    // with holds for the paragraph as a whole.
    if (first == 0 || text->characters[static_cast<size_t>(first - 1)].code == '\n') spare = SpareRoom(first);
    TextLine line{.first = first, .end = EndOfLine(first, spare)};
    PlaceLine(line);
    lines.push_back(line);
    first = line.end;
  }
  if (count > 0 && text->characters.back().code == '\n') {  // there is an empty line behind it
    TextLine line{.first = count, .end = count};
    PlaceLine(line);
    lines.push_back(line);
  }
  if (lines.empty()) return;
  // From the top at 0 down to the lowest descent: a last baseline of -70 and a descent of 10 make
  // 80.
  size.y = lines.back().descent - lines.back().baseline;
}

void TextLayout::Measure() {
  characters.assign(text->characters.size(), {});
  for (size_t i = 0; i < characters.size(); ++i) {
    const RichCharacter& character = text->characters[i];
    const CharacterStyle& style = text->StyleOf(character);
    PlacedCharacter& placed = characters[i];
    if (character.space != 0) {
      placed.advance = character.space;
    } else if (character.sprite >= 0) {
      const Rect pixels = text->sprites[static_cast<size_t>(character.sprite)]->PixelRect();
      // As tall as the font size, with the width in proportion: 64 by 32 pixels at size 36 are 72
      // wide.
      placed.advance = pixels.height > 0 ? character.size * pixels.width / pixels.height : 0;
    } else if (!IsInvisible(character.code)) {
      // Set only for characters that come from a font; AdvanceOf takes a missing face as a sign
      // that there is nothing to kern.
      placed.face = &style.font->FaceFor(character.code);
      placed.advance = placed.face->Find(character.code).advance * character.size;
    } else if (character.code == '\t') {
      placed.advance = 4 * character.size * style.font->MainFace().Find(' ').advance;
    }
    // Characters without any advance get no spacing either, so invisible ones leave no gap. A
    // fixed advance then replaces the sum, spacing included.
    if (placed.advance != 0) placed.advance += options.characterSpacing * character.size;
    if (style.fixedAdvance > 0 && placed.advance != 0) placed.advance = style.fixedAdvance;
  }
}

float TextLayout::RoomOf(const CharacterStyle& style) const {
  return style.width ? style.width->In(style.size, options.width)
                     : options.width - style.indent.In(style.size, options.width);
}

float TextLayout::AdvanceOf(int index, int first) const {
  const auto i = static_cast<size_t>(index);
  const PlacedCharacter& placed = characters[i];
  // Kerning is defined within one face and scales with one size, so it applies only if the next
  // character shares both.
  if (index + 1 >= static_cast<int>(characters.size()) || index < first || characters[i + 1].face != placed.face ||
      placed.face == nullptr) {
    return placed.advance;
  }
  const RichCharacter &character = text->characters[i], &next = text->characters[i + 1];
  if (text->StyleOf(character).fixedAdvance > 0 || character.size != next.size) return placed.advance;
  return placed.advance + placed.face->Kerning(character.code, next.code) * character.size;
}

// Of a paragraph that begins there.
int TextLayout::CountLines(int first, float spare) const {
  const int count = static_cast<int>(characters.size());
  int lines = 0;
  // Each round takes at least one character, and a paragraph has at least one line, even if it is
  // just the line feed.
  do {
    first = EndOfLine(first, spare);
    ++lines;
  } while (first < count && text->characters[static_cast<size_t>(first - 1)].code != '\n');
  return lines;
}

// How much narrower a centred paragraph may be without another line: so no word is left alone in its last one.
float TextLayout::SpareRoom(int first) const {
  const CharacterStyle& style = text->StyleOf(text->characters[static_cast<size_t>(first)]);
  if (!options.wraps || style.align.value_or(options.align) != TextAlign::Center) return 0;
  const int lines = CountLines(first, 0);
  if (lines < 2) return 0;
  float spare = 0;
  // A search by halves, down to a quarter of the font size. With a room of 400 and at most 130 to
  // spare at size 36: 100 fits, 150 doesn't, 125 does, 137.5 doesn't, so 125 is returned.
  for (float step = RoomOf(style) / 4; step > style.size / 4; step /= 2) {
    if (CountLines(first, spare + step) == lines) spare += step;
  }
  return spare;
}

// The first character behind the line.
int TextLayout::EndOfLine(int first, float spare) const {
  const std::vector<RichCharacter>& all = text->characters;
  const int count = static_cast<int>(all.size());
  const float room = RoomOf(text->StyleOf(all[static_cast<size_t>(first)])) - spare;
  constexpr float tolerance = 0.01f;  // a box of exactly the preferred width is wide enough
  int lastBreak = first;
  float x = 0;
  for (int i = first; i < count; ++i) {
    const RichCharacter& character = all[static_cast<size_t>(i)];
    if (character.code == '\n') return i + 1;
    const float end = x + characters[static_cast<size_t>(i)].advance;
    // Spaces may stick out at the end. The first character is taken even if it is too wide;
    // otherwise the line would be empty and Run would never get on.
    if (options.wraps && end > room + tolerance && !IsSpace(character.code) && i > first) {
      // A word that is wider than the whole line is cut in front of the character that no longer
      // fits.
      return lastBreak > first ? lastBreak : i;
    }
    x += AdvanceOf(i, first);
    if (i + 1 == count) break;
    const RichCharacter& next = all[static_cast<size_t>(i + 1)];
    // Both sides must be unbroken, so a line can still break at the edge of such a stretch.
    const bool isHeldTogether = text->StyleOf(character).isUnbroken && text->StyleOf(next).isUnbroken;
    if (!isHeldTogether && CanBreakBetween(character.code, next.code)) lastBreak = i + 1;
  }
  return count;
}

void TextLayout::PlaceLine(TextLine& line) {
  const size_t begin = static_cast<size_t>(line.first), end = static_cast<size_t>(line.end);
  const CharacterStyle& style = begin < end ? text->StyleOf(text->characters[begin]) : text->styles.back();
  const auto grow = [&](const CharacterStyle& of, float height) {
    const FontFace& face = of.font->MainFace();
    line.ascent = std::max(line.ascent, face.ascent * height);
    line.descent = std::max(line.descent, face.descent * height);
  };
  float x = 0;
  for (size_t i = begin; i < end; ++i) {
    characters[i].pen.x = x;
    x += AdvanceOf(static_cast<int>(i), line.first);
    // Trailing spaces are not counted, or they would push centred and right-aligned lines to the
    // left.
    if (!IsSpace(text->characters[i].code) && text->characters[i].code != '\n') line.width = x;
    grow(text->StyleOf(text->characters[i]), text->characters[i].size);
  }
  // Only the line behind a final line feed is empty; it gets its height from the last style of the
  // text.
  if (begin == end) grow(style, style.size);

  if (lines.empty()) {
    line.baseline = -line.ascent;
  } else {
    // The line being placed must not be in the list yet, since the last entry is taken for the one
    // above. Its height setting comes from the character that ends it: with a usual distance of
    // 40, 150% moves the baseline down by 60.
    const TextLine& above = lines.back();
    const CharacterStyle& last = text->StyleOf(text->characters[static_cast<size_t>(above.end - 1)]);
    const float usual = above.descent + line.ascent;
    line.baseline =
        above.baseline - (last.lineHeight ? last.lineHeight->In(last.size, usual) : usual) - options.lineSpacing * last.size;
  }
  const float free = RoomOf(style) - line.width, indent = style.indent.In(style.size, options.width);
  // Left, center and right are 0, 1 and 2, so none, half or all of the free room goes before the
  // line: of 100, center takes 50.
  line.left = indent + free * static_cast<float>(style.align.value_or(options.align)) / 2;
  size.x = std::max(size.x, indent + line.width);
  for (size_t i = begin; i < end; ++i) {
    characters[i].pen.x += line.left;
    characters[i].pen.y = line.baseline + text->StyleOf(text->characters[i]).rise;
  }
}

}  // namespace zarn
