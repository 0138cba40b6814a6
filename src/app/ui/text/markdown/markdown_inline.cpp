/*
 * Rewrites the inside of single lines: marked words, written links and bare addresses get tags.
 * The functions share one pattern: they look for places in the line's text, build the result
 * beside it, with `done` as the end of what is already copied, and replace the text when the
 * search is over. A line without a match stays as it is. LinkAddresses runs first, then
 * RenderMarkers, then RenderLinks, so the later ones also meet the tags of the earlier.
 */
#include <algorithm>

#include "app/ui/binding/ui_utility.h"
#include "app/ui/text/markdown/markdown_line.h"
#include "engine/core/format.h"
#include "engine/core/text.h"

// What stands within lines: marked words and links.
namespace zarn::Moxa::UI::Markdown {

namespace {

// What stands between two markers gets tags around it.
struct Marker {
  std::u32string_view open, close;
  std::u32string openTag, closeTag;
  char32_t ignored = 0;        // nothing but this isn't marked
  bool endsWithLine = false;
};

bool CanBeMarked(std::u32string_view content, const Marker& marker) {
  // Refusing content that starts with the marker's own character lets the search move on: in
  // "***a**" the content "*a" is refused, and one place later "a" becomes bold behind a plain
  // star. White space at either end keeps "2 * 3 * 4" as it is.
  if (content.empty() || content[0] == marker.open[0] || IsWhiteSpace(content.front()) || IsWhiteSpace(content.back()))
    return false;
  // Content of nothing but the marker's character and backslashes stays plain, such as an escaped
  // star between two bold markers.
  return marker.ignored == 0 || !std::ranges::all_of(content, [&](char32_t character) {
           return character == marker.ignored || character == MarkdownLine::escape;
         });
}

void RenderMarker(MarkdownLine& line, const Marker& marker) {
  // A view into the line, so line.text must not change until the result is moved in at the end.
  const std::u32string_view text = line.text;
  std::u32string result;
  size_t done = 0, start = 0, close = 0;
  while (start + marker.open.size() < text.size()) {
    start = line.Find(marker.open, start);
    if (start == npos) break;
    const size_t inner = start + marker.open.size();
    // A closing place found once serves until the search passes it, so refused openings don't
    // search the rest of the line again.
    if (close < inner) close = line.Find(marker.close, inner);
    // Only a marker that may end with the line can do without a closing one; its content then runs
    // to the end of the text.
    if (close == npos && !marker.endsWithLine) break;
    const size_t end = std::min(close, text.size());
    const std::u32string_view content = text.substr(inner, end - inner);
    if (!CanBeMarked(content, marker)) {
      ++start;
      continue;
    }
    result += text.substr(done, start - done);
    result += marker.openTag;
    result += content;
    result += marker.closeTag;
    done = start = close == npos ? end : end + marker.close.size();
  }
  if (done == 0) return;
  result += text.substr(done);
  line.text = std::move(result);
}

Marker MakeMonospace(const MonospaceSettings& settings) {
  // The spacing stands outside the font and overlay tags, on both sides, so the overlay doesn't
  // cover it.
  const std::string space = settings.AddSeparationSpacing ? Format("<space={0}em>", settings.SeparationSpacing) : "";
  std::string open = space, close;
  if (settings.UseCustomFont) {
    open += Format("<font=\"{0}\">", settings.FontAssetPathRelativeToResources);
    close += "</font>";
  }
  if (settings.DrawOverlay) {
    open += Format("<mark=#{0} padding=\"{1},{1},0,0\">", UIUtility::GetColor(settings.OverlayColor),
                   settings.OverlayPaddingPixels);
    close += "</mark>";
  }
  if (settings.ManuallySetCharacterSpacing) {
    open += Format("<mspace={0}em>", settings.CharacterSpacing);
    close += "</mspace>";
  }
  return {U"`", U"`", ToUtf32(open), ToUtf32(close + space), '`'};
}

// Characters that end the tag, or that later steps would take for markers, stand as codes in addresses.
std::u32string LinkTag(std::u32string_view address, Color color) {
  std::u32string safe;
  for (const char32_t character : address) {
    // A star becomes %2A and a backslash %5C, which RemoveEscapes would otherwise take out.
    if (std::u32string_view(U"\"<>*~^`[]\\").find(character) == npos) safe += character;
    else safe += ToUtf32(Format("%{0:X2}", static_cast<uint32_t>(character)));
  }
  return ToUtf32(Format("<color=#{0}><link=\"", UIUtility::GetColor(color))) + safe + U"\">";
}
constexpr std::u32string_view linkEnd = U"</link></color>";

size_t FindIgnoringCase(std::u32string_view text, std::u32string_view wanted, size_t from) {
  const auto isSame = [](char32_t a, char32_t b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; };
  const auto found = std::search(text.begin() + static_cast<std::ptrdiff_t>(std::min(from, text.size())), text.end(),
                                 wanted.begin(), wanted.end(), isSame);
  return found == text.end() ? npos : static_cast<size_t>(found - text.begin());
}

}  // namespace

void RenderMarkers(MarkdownLines& lines, const MarkdownRenderingSettings& settings) {
  std::vector<Marker> markers;
  // Bold goes before italics: "***a***" first becomes a bold "a" between single stars, which then
  // turn italic. The other way round, italics would take the inner stars of "**a**" and leave the
  // outer ones.
  if (settings.Bold.RenderBold) markers.push_back({U"**", U"**", U"<b>", U"</b>", '*'});
  if (settings.Italics.RenderItalics) markers.push_back({U"*", U"*", U"<i>", U"</i>", '*'});
  if (settings.Strikethrough.RenderStrikethrough) markers.push_back({U"~~", U"~~", U"<s>", U"</s>", '~'});
  if (settings.Superscript.RenderSuperscript) {
    // The form with brackets goes first, or the plain ^ would take "(of" as its content, up to the
    // first space.
    if (settings.Superscript.RenderChainSuperscript) markers.push_back({U"^(", U")", U"<sup>", U"</sup>"});
    // The space that ends the word is used up as the closing marker, so the closing tag brings it
    // back. In "x^2" the line's end closes it, and a space is added there too.
    markers.push_back({U"^", U" ", U"<sup>", U"</sup> ", '^', true});
  }
  if (settings.Monospace.RenderMonospace) markers.push_back(MakeMonospace(settings.Monospace));
  for (const Marker& marker : markers) {
    for (MarkdownLine& line : lines) {
      if (!line.isDropped) RenderMarker(line, marker);
    }
  }
}

// [label](address). The first that is broken ends the search, as if the rest of the line were plain.
void RenderLinks(MarkdownLine& line, const LinkSettings& settings) {
  const std::u32string_view text = line.text;
  std::u32string result;
  size_t done = 0;
  for (size_t open = line.Find(U"[", 0); open != npos; open = text.find('[', done)) {
    const size_t close = line.Find(U"]", open), start = close == npos ? npos : close + 1;
    // The first test also catches a missing closing bracket, as npos is greater than the size of a
    // text.
    if (start >= text.size() || text[start] != '(') break;
    const size_t end = line.Find(U")", start);
    // An address needs at least one character: in "[a](b)" start is 3 and end is 5, while "()"
    // gives a difference of 1.
    if (end == npos || end - start < 2) break;
    const std::u32string_view address = text.substr(start + 1, end - start - 1),
                              label = text.substr(open + 1, close - open - 1);
    result += text.substr(done, open - done);
    result += LinkTag(address, settings.LinkColor);
    result += label.empty() ? address : label;
    result += linkEnd;
    done = end + 1;
  }
  if (done == 0) return;
  result += text.substr(done);
  line.text = std::move(result);
}

void LinkAddresses(MarkdownLine& line, std::u32string_view scheme, const LinkSettings& settings) {
  const std::u32string_view text = line.text;
  std::u32string result;
  size_t done = 0;
  size_t start = FindIgnoringCase(text, scheme, 0);
  while (start != npos) {
    const size_t host = start + scheme.size();
    if (start > 0 && !IsBlankCharacter(text[start - 1])) {
      start = FindIgnoringCase(text, scheme, host);
      continue;
    }
    const auto stop = std::find_if(text.begin() + static_cast<std::ptrdiff_t>(host), text.end(), IsWhiteSpace);
    const auto end = static_cast<size_t>(stop - text.begin());
    const size_t dot = text.substr(0, end).find('.', host);
    if (end - host < 2 || dot == npos || dot + 1 == end) {
      start = FindIgnoringCase(text, scheme, end);
      continue;
    }
    const std::u32string_view address = text.substr(start, end - start);
    result += text.substr(done, start - done);
    result += LinkTag(address, settings.LinkColor);
    result += address;
    result += linkEnd;
    done = end;
    start = FindIgnoringCase(text, scheme, end);
  }
  if (done == 0) return;
  result += text.substr(done);
  line.text = std::move(result);
}

}  // namespace zarn::Moxa::UI::Markdown
