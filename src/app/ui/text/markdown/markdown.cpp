/*
 * Turns Markdown source into text with tags and puts it into a text mesh. The source is cut into
 * lines, and the steps run over them in a fixed order, marking lines, rewriting their text or
 * dropping them. What is left is joined again, with a line end behind each line. The component
 * renders its source on Awake and when it is set; a change of settings or mesh shows after the
 * next RenderText.
 */
#include "app/ui/text/markdown/markdown.h"

#include "app/ui/binding/ui_extensions.h"
#include "app/ui/text/markdown/markdown_line.h"
#include "engine/core/text.h"

namespace zarn::Moxa::UI::Markdown {

namespace {

// A line end at the very end begins no other line.
std::vector<std::string> SplitLines(std::string_view source) {
  // CR LF counts as one end, and an empty line between two ends is kept. An empty source gives no
  // lines.
  std::vector<std::string> lines;
  while (!source.empty()) {
    const size_t end = std::min(source.find_first_of("\r\n"), source.size());
    lines.emplace_back(source.substr(0, end));
    source.remove_prefix(end);
    source.remove_prefix(source.starts_with("\r\n") ? 2 : source.empty() ? 0 : 1);
  }
  return lines;
}

template <class F> void ForEachLine(MarkdownLines& lines, F&& step) {
  for (MarkdownLine& line : lines) {
    if (!line.isDropped) step(line);
  }
}

}  // namespace

std::string Markdown::MarkdownToRichText(const std::string& source, const MarkdownRenderingSettings& settings,
                                         const PreProcessors& customTextPreProcessors) {
  std::vector<std::string> texts = SplitLines(source);
  for (const Ref<ICustomTextPreProcessor>& preProcessor : customTextPreProcessors) {
    // One preprocessor is through with all lines before the next begins. A line end that it adds
    // doesn't make a new line for the steps below.
    for (std::string& text : texts) preProcessor->ProcessLine(text);
  }
  MarkdownLines lines;
  for (const std::string& text : texts) lines.push_back({.text = ToUtf32(text)});
  MarkBlankLines(lines);
  // Before RenderMarkers, so that a star in the address of a link tag is already a code by then.
  if (settings.Links.RenderAutoLinks) {
    ForEachLine(lines, [&](MarkdownLine& line) { LinkAddresses(line, U"http://", settings.Links); });
    ForEachLine(lines, [&](MarkdownLine& line) { LinkAddresses(line, U"https://", settings.Links); });
  }
  // Before RenderMarkers as well: the star of "* item" is gone when italics are looked for.
  if (settings.Lists.RenderUnorderedLists) FindUnorderedLists(lines);
  if (settings.Lists.RenderOrderedLists) FindOrderedLists(lines);
  RenderMarkers(lines, settings);
  RenderHeaders(lines, settings.Headers);
  if (settings.Links.RenderLinks)
    ForEachLine(lines, [&](MarkdownLine& line) { UI::Markdown::RenderLinks(line, settings.Links); });
  LayOut(lines, settings.Lists);
  std::string result;
  ForEachLine(lines, [&](MarkdownLine& line) {
    // Last, since Find in the steps above needs the backslashes to tell an escaped marker from a
    // real one.
    line.RemoveEscapes();
    result += ToUtf8(line.text) + '\n';
  });
  return result;
}

void Markdown::RenderToTextMesh(const std::string& markdownSource, Ptr<MeshText> textMesh,
                                const MarkdownRenderingSettings& settings, const PreProcessors& customTextPreProcessors) {
  UIExtensions::TextAuto(textMesh, MarkdownToRichText(markdownSource, settings, customTextPreProcessors));
  UpdateTextMesh(textMesh);
}

void Markdown::UpdateTextMesh(Ptr<MeshText> textMesh) {
  if (textMesh) textMesh->ForceMeshUpdate();
}

void MarkdownRenderer::SetSource(const std::string& text) {
  source = text;
  RenderText();
}

void MarkdownRenderer::Awake() {
  if (!source.empty()) RenderText();
}

void MarkdownRenderer::RenderText() { Markdown::RenderToTextMesh(source, TextMesh(), RenderSettings); }

}  // namespace zarn::Moxa::UI::Markdown
