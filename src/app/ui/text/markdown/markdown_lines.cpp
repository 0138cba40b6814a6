/*
 * Decides what the lines of a text are, and gives lists and headers their layout. The steps work
 * through marks on the lines: blank ones are marked first, the list steps take off bullets and
 * numbers and set the indent, RenderHeaders makes headers, and LayOut puts items and the text
 * below them into tags. Unwanted lines are marked as dropped, not removed, so indices stay valid
 * while a step runs. Find and RemoveEscapes handle the backslash: the first passes over what it
 * protects, the second takes it out at the end.
 */
#include <algorithm>
#include <cmath>
#include <optional>

#include "app/ui/text/markdown/markdown_line.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/core/text.h"

// What a line is: part of a list, a header, or plain.
namespace zarn::Moxa::UI::Markdown {

namespace {

template <class... A> std::u32string Tags(std::string_view pattern, const A&... values) {
  return ToUtf32(Format(pattern, values...));
}

size_t FirstCharacter(const std::u32string& text) {
  // Gives the size of the text if it holds nothing but blanks, so callers have to compare before
  // they read there.
  return static_cast<size_t>(std::ranges::find_if_not(text, IsBlankCharacter) - text.begin());
}

void TrimStart(std::u32string& text) { text.erase(0, text.find_first_not_of(U" \t\u200B")); }

// Two blanks or a tab make a level.
int32_t CountLevels(const std::u32string& text) {
  int32_t levels = 0;
  // Three spaces are one level: the first two make a pair, and the third has no partner.
  for (size_t i = 0; i < text.size() && IsWhiteSpace(text[i]); ++i) {
    if (text[i] == '\t') {
      ++levels;
    } else if (i + 1 < text.size() && IsWhiteSpace(text[i + 1])) {
      ++levels;
      ++i;
    }
  }
  return levels;
}

// `take` reads an item, whose place in its list it is told, and leaves its content; false for what is none.
template <class F> void FindLists(MarkdownLines& lines, F&& take) {
  int32_t place = 0;
  for (MarkdownLine& line : lines) {
    // Counted before `take`, which cuts off the blanks in front.
    const int32_t levels = CountLevels(line.text);
    if (!line.isDropped && !line.isBlank && take(line, place)) {
      // One more than the levels, as 0 stands for no list: an item without blanks before it has
      // indent 1.
      line.indent = levels + 1;
      ++place;
    } else {
      // A line that is no item, a blank one too, ends the count, so the next item is the first of
      // a new list.
      place = 0;
    }
  }
}

void AddSpaceBefore(MarkdownLine& line, float height) {
  // The space is a line of its own within the same text, holding a zero width space at the wanted
  // size. Heights near 0 add none.
  if (std::abs(height) > 0.0001f) line.text = Tags("<size={0}em>\u200B</size>\n", height) + line.text;
}
void AddSpaceAfter(MarkdownLine& line, float height) {
  if (std::abs(height) > 0.0001f) line.text += Tags("\n<size={0}em>\u200B</size>", height);
}

void MakeHeader(MarkdownLine& line, const HeaderData& look) {
  line.isHeader = true;
  line.indent = 0;
  // Cutting off the pound signs leaves the spaces behind them, which go here.
  line.text.erase(0, line.text.find_first_not_of(U' '));
  const auto wrap = [&line](const char* tag) { line.text = Tags("<{0}>", tag) + line.text + Tags("</{0}>", tag); };
  line.text = Tags("<size={0}em>", look.Size) + line.text + U"</size>";
  if (look.Bold) wrap("b");
  if (look.Underline) wrap("u");
  if (look.Case == HeaderCase::Lowercase) wrap("lowercase");
  if (look.Case == HeaderCase::Smallcaps) wrap("smallcaps");
  if (look.Case == HeaderCase::Uppercase) wrap("uppercase");
  // Added after the tags are closed, so that size and underline don't reach into the space.
  AddSpaceAfter(line, look.VerticalSpacing);
}

bool IsOnly(const std::u32string& text, char32_t character) {
  return !text.empty() && text.find_first_not_of(character) == npos;
}

// Lists stand apart from what is around them, however many empty lines there were.
void CloseList(MarkdownLines& lines, size_t first, size_t last, float distance) {
  // A list that begins or ends the text gets no space on that side.
  if (first > 0) AddSpaceBefore(lines[first], distance);
  if (last + 1 < lines.size()) AddSpaceAfter(lines[last], distance);
  for (size_t i = first; i-- > 1 && lines[i].text.empty();) lines[i].isDropped = true;
  for (size_t i = last + 1; i < lines.size() && lines[i].text.empty(); ++i) lines[i].isDropped = true;
}

}  // namespace

size_t MarkdownLine::Find(std::u32string_view wanted, size_t from) const {
  for (size_t place = text.find(wanted, from); place != npos; place = text.find(wanted, place + wanted.size())) {
    // Backslashes in pairs escape each other: a star behind one is escaped, a star behind two
    // counts.
    size_t escapes = 0;
    while (escapes < place && text[place - escapes - 1] == escape) ++escapes;
    if (escapes % 2 == 0) return place;
  }
  return npos;
}

void MarkdownLine::RemoveEscapes() {
  size_t end = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    // Steps over the backslash and keeps what follows, so two become one. One at the very end is
    // dropped.
    if (text[i] == escape && ++i == text.size()) break;
    text[end++] = text[i];
  }
  text.resize(end);
}

void MarkBlankLines(MarkdownLines& lines) {
  // An empty line counts as well, since all_of is true where there are no characters.
  for (MarkdownLine& line : lines) line.isBlank = std::ranges::all_of(line.text, IsWhiteSpace);
}

void FindUnorderedLists(MarkdownLines& lines) {
  FindLists(lines, [](MarkdownLine& line, int32_t place) {
    const size_t marker = FirstCharacter(line.text);
    // The space behind the marker is required, so "**bold**" and "---" are no items. A line of
    // blanks alone fails the first test, before its marker is read.
    if (marker + 1 >= line.text.size() || line.text[marker + 1] != ' ' ||
        std::u32string_view(U"-*+").find(line.text[marker]) == npos) {
      return false;
    }
    line.isUnorderedItem = true;
    line.itemNumber = place + 1;
    line.text.erase(0, marker + 1);
    TrimStart(line.text);
    return true;
  });
}

void FindOrderedLists(MarkdownLines& lines) {
  bool isCounted = false;  // all items have the number 1
  FindLists(lines, [&isCounted](MarkdownLine& line, int32_t place) {
    const size_t dot = line.text.find('.'), first = FirstCharacter(line.text);
    // The first dot needs something before it and a space behind it: "3.5 apples" is no item.
    if (dot == npos || first >= dot || dot + 1 >= line.text.size() || line.text[dot + 1] != ' ') return false;
    const std::optional<int32_t> number = ParseInt(ToUtf8(std::u32string_view(line.text).substr(first, dot - first)));
    if (!number) return false;
    // Items numbered 1, 1, 1 are shown as 1, 2, 3. Another number ends this for the rest of the
    // list: 1, 1, 5, 1 gives 1, 2, 5, 1.
    isCounted = (place == 0 || isCounted) && *number == 1;
    line.isOrderedItem = true;
    line.itemNumber = isCounted ? place + 1 : *number;
    line.text.erase(0, dot + 1);
    TrimStart(line.text);
    return true;
  });
}

void RenderHeaders(MarkdownLines& lines, const HeaderSettings& settings) {
  const auto canBe = [&](const MarkdownLine& line, size_t level) {
    return !line.isDropped && level >= 1 && level <= settings.Levels.size();
  };
  bool isBehindHeader = false;
  for (size_t i = 0; i < lines.size(); ++i) {
    MarkdownLine& line = lines[i];
    if (line.isDropped) continue;
    // Empty lines right behind a header are dropped, so that its VerticalSpacing alone sets the
    // distance.
    if (isBehindHeader && line.text.empty()) {
      line.isDropped = true;
      continue;
    }
    isBehindHeader = false;
    const size_t pounds = std::min(line.text.find_first_not_of('#'), line.text.size());
    // The number of pound signs is the level. canBe refuses 0 and levels beyond the settings,
    // which keeps the index below in range.
    if (settings.RenderPoundSignHeaders && pounds < line.text.size() && line.text[pounds] == ' ' && canBe(line, pounds)) {
      line.text.erase(0, pounds);
      MakeHeader(line, settings.Levels[pounds - 1]);
      isBehindHeader = true;
    } else if (settings.RenderLineHeaders && i > 0) {
      // A line of = or - makes the line above it a header of level 1 or 2 and is dropped itself.
      // Level 0 stands for other lines, which canBe refuses.
      const size_t level = IsOnly(line.text, '=') ? 1 : IsOnly(line.text, '-') ? 2 : 0;
      if (!canBe(lines[i - 1], level)) continue;
      MakeHeader(lines[i - 1], settings.Levels[level - 1]);
      line.isDropped = true;
      isBehindHeader = true;
    }
  }
}

void LayOut(MarkdownLines& lines, const ListSettings& settings) {
  const auto indentOf = [&settings](int32_t levels) {
    return settings.BulletOffsetPixels * static_cast<float>(levels) + settings.ContentSeparationPixels;
  };
  std::optional<size_t> listStart;
  int32_t indent = 0;
  for (size_t i = 0; i < lines.size(); ++i) {
    MarkdownLine& line = lines[i];
    if (line.IsItem()) {
      const std::string bullet = line.isOrderedItem ? Format("{0}{1}", line.itemNumber, settings.OrderedListNumberSuffix)
                                                    : settings.UnorderedListBullet;
      // The line height of 0 keeps the bullet's line from taking room, so the content behind the
      // line break stands beside it. By default, at level 2 the bullet is set right within 120
      // pixels and the content starts at 60 * 2 + 10 = 130.
      line.text = Tags("<line-height=0%><width={0}><align=right>{1}</width></align>\n</line-height><indent={2}>",
                       settings.BulletOffsetPixels * static_cast<float>(line.indent), bullet, indentOf(line.indent)) +
                  line.text + U"</indent>";
      if (!listStart) listStart = i;
    } else if (!line.IsPlain()) {
      // A header or a blank line ends the list; the line before it may be plain text below the
      // last item. The items already have their tags here, so the space lands outside them.
      if (listStart) CloseList(lines, *listStart, i - 1, settings.VerticalOffset);
      listStart.reset();
    } else {
      // Takes the indent of the line before, so text below an item stays in its column. Blank
      // lines and headers have 0 and end this.
      line.indent = indent;
      TrimStart(line.text);
      if (indent > 0) line.text = Tags("<indent={0}>", indentOf(indent)) + line.text + U"</indent>";
    }
    indent = line.indent;
  }
  if (listStart) CloseList(lines, *listStart, lines.size() - 1, settings.VerticalOffset);
}

}  // namespace zarn::Moxa::UI::Markdown
