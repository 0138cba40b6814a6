#pragma once

#include <string>

#include "engine/text/text_layout.h"
#include "engine/ui/graphics/graphic.h"
#include "engine/ui/layout/layout_group.h"

namespace zarn {

// Base of the texts: where their characters stand.
class Label : public Graphic, public ILayoutElement {
 public:
  SAVED PROPERTY const std::string& text() const { return ownText; }
  void SetText(std::string text) { Write(ownText, std::move(text)); }
  SAVED PROPERTY Ref<Font> font() const { return ownFont; }  // null: that of the text settings
  void SetFont(Ref<Font> font);
  // While it sizes itself this is the size that it has found.
  SAVED PROPERTY float fontSize() const;
  void SetFontSize(float size);
  SAVED PROPERTY Alignment alignment() const { return ownAlignment; }
  void SetAlignment(Alignment alignment) { Write(ownAlignment, alignment); }
  SAVED PROPERTY bool enableWordWrapping() const { return wraps; }
  void SetEnableWordWrapping(bool wrap) { Write(wraps, wrap); }
  SAVED PROPERTY bool richText() const { return hasTags; }
  void SetRichText(bool rich) { Write(hasTags, rich); }
  // In parts of the font size, in addition to what is usual.
  SAVED PROPERTY float characterSpacing() const { return spaceBetweenCharacters; }
  void SetCharacterSpacing(float spacing) { Write(spaceBetweenCharacters, spacing); }
  SAVED PROPERTY float lineSpacing() const { return spaceBetweenLines; }
  void SetLineSpacing(float spacing) { Write(spaceBetweenLines, spacing); }

  // Takes the largest size between the two with which everything fits into the rectangle.
  SAVED PROPERTY bool enableAutoSizing() const { return sizesItself; }
  void SetEnableAutoSizing(bool autoSize) { Write(sizesItself, autoSize); }
  SAVED PROPERTY float fontSizeMin() const { return smallest; }
  void SetFontSizeMin(float size) { Write(smallest, size); }
  SAVED PROPERTY float fontSizeMax() const { return largest; }
  void SetFontSizeMax(float size) { Write(largest, size); }

  PROPERTY float alpha() const { return color().a; }
  void SetAlpha(float alpha) { SetColor(color().WithAlpha(alpha)); }

  PROPERTY float preferredWidth() const;   // in one line, but for those that the text itself begins
  PROPERTY float preferredHeight() const;  // with the width that it has
  Vector2 GetPreferredValues(const std::string& text, float width) const;  // of another text

  // A style, a font or a sprite that it names has changed.
  void SetLayoutDirty();

  HIDDEN float MinSize(int) const override { return 0; }
  HIDDEN float PreferredSize(int axis) const override { return axis == 0 ? preferredWidth() : preferredHeight(); }
  HIDDEN Bounds LocalBounds() const override;  // also of what stands out of its rectangle
  HIDDEN void OnWillRender() override;

 protected:
  Label();

  virtual std::string_view StyleName() const { return {}; }

  template <class T> void Write(T& field, T value) {
    if (field == value) return;
    field = std::move(value);
    SetLayoutDirty();
  }

  // The characters as they stand right now.
  const RichText& Characters() const;
  const TextLayout& Places() const;
  Vector2 UpperLeft() const;  // where the layout begins, around the pivot

  Color ColorOf(const CharacterStyle& style) const;
  // The four corners of a character's glyph; without a size when there is nothing to see.
  void AddGlyph(MeshBuilder& mesh, size_t index, Vector2 origin) const;

 private:
  struct Box {
    Vector2 size;
    bool wraps;
    bool operator==(const Box&) const = default;
  };
  Box CurrentBox() const;
  void Arrange() const;
  void ArrangeWith(float size, const Box& box) const;
  void FindSize(const Box& box) const;
  void Read(const std::string& text, float size, RichText& result) const;
  Vector2 Measure(const std::string& text, float width, bool wrap) const;

  std::string ownText;
  Ref<Font> ownFont;
  float ownFontSize = 36;
  Alignment ownAlignment = Alignment::UpperLeft;
  bool wraps = true;
  bool hasTags = true;
  float spaceBetweenCharacters = 0;
  float spaceBetweenLines = 0;
  bool sizesItself = false;
  float smallest = 10, largest = 72;

  // Made on demand.
  mutable bool isArranged = false;
  mutable Box arrangedFor;
  mutable float foundSize = 0;
  mutable RichText characters;
  mutable TextLayout places;
  mutable float ownPreferredWidth = -1;
  mutable Vector2 ownPreferredHeight{-1, -1};  // for a width
  uint32_t glyphGeneration = 0;
};

// A plain text. Its mesh has a quad for each character, also for blanks and line ends.
class Text : public Label {
 public:
  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;
};

}  // namespace zarn
