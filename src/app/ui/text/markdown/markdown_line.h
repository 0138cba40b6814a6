#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/ui/text/characters.h"
#include "app/ui/text/markdown/markdown_settings.h"

namespace zarn::Moxa::UI::Markdown {

// A line of a text on its way from Markdown to tags.
struct MarkdownLine {
  static constexpr char32_t escape = '\\';  // what follows it means itself

  std::u32string text;
  bool isUnorderedItem = false, isOrderedItem = false, isHeader = false, isBlank = false;
  int32_t indent = 0;        // levels; 0: none
  int32_t itemNumber = -1;
  bool isDropped = false;    // no step looks at it any more

  bool IsItem() const { return isUnorderedItem || isOrderedItem; }
  bool IsPlain() const { return !IsItem() && !isHeader && !isBlank; }

  // The next place of `wanted` that isn't escaped; npos: none.
  size_t Find(std::u32string_view wanted, size_t from) const;
  void RemoveEscapes();
};
using MarkdownLines = std::vector<MarkdownLine>;

constexpr size_t npos = std::u32string::npos;
constexpr char32_t zeroWidthSpace = 0x200B;
constexpr bool IsBlankCharacter(char32_t character) { return IsWhiteSpace(character) || character == zeroWidthSpace; }

// The steps, in their order.
void LinkAddresses(MarkdownLine& line, std::u32string_view scheme, const LinkSettings& settings);
void MarkBlankLines(MarkdownLines& lines);
void FindUnorderedLists(MarkdownLines& lines);
void FindOrderedLists(MarkdownLines& lines);
void RenderMarkers(MarkdownLines& lines, const MarkdownRenderingSettings& settings);  // bold and the like
void RenderHeaders(MarkdownLines& lines, const HeaderSettings& settings);
void RenderLinks(MarkdownLine& line, const LinkSettings& settings);
void LayOut(MarkdownLines& lines, const ListSettings& settings);

}  // namespace zarn::Moxa::UI::Markdown
