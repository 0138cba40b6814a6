#pragma once

#include <string>
#include <vector>

#include "app/ui/text/markdown/markdown_settings.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Moxa::UI::Markdown {

// Changes lines before anything else looks at them.
class ICustomTextPreProcessor : public Object {
 public:
  HIDDEN virtual void ProcessLine(std::string& line) = 0;
};

// Turns texts that people write into those with tags.
//
//   # Header   **bold** *italic* ~~struck~~ `code`   - item   1. item   [label](address)   https://address
struct Markdown {
  using PreProcessors = std::vector<Ref<ICustomTextPreProcessor>>;

  static std::string MarkdownToRichText(const std::string& source, const MarkdownRenderingSettings& settings = {},
                                        const PreProcessors& customTextPreProcessors = {});
  static void RenderToTextMesh(const std::string& markdownSource, Ptr<MeshText> textMesh,
                               const MarkdownRenderingSettings& settings = {},
                               const PreProcessors& customTextPreProcessors = {});
  static void UpdateTextMesh(Ptr<MeshText> textMesh);  // its links are up to date afterwards
};

// Shows a Markdown text.
class MarkdownRenderer : public Component {
 public:
  MarkdownRenderingSettings RenderSettings;

  SAVED PROPERTY const std::string& Source() const { return source; }
  void SetSource(const std::string& text);
  SAVED PROPERTY Ptr<MeshText> TextMesh() const { return textMesh ? textMesh : GetComponent<MeshText>(); }
  void SetTextMesh(Ptr<MeshText> text) { textMesh = text; }
  void RenderText();
  HIDDEN void Awake() override;

 private:
  std::string source;
  Ptr<MeshText> textMesh;
};

}  // namespace zarn::Moxa::UI::Markdown
