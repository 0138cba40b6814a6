/*
 * Arranges a text on demand and turns its characters into quads. A change to a text field only
 * clears the cached arrangement; the next call that needs characters or places reads the tags and
 * runs the layout again for the rectangle as it is then. The caches are mutable, so const getters
 * can do this work. Preferred sizes are mostly measured with a separate layout, which leaves the
 * shown one alone.
 */
#include "engine/ui/graphics/label.h"

#include <algorithm>
#include <cmath>

namespace zarn {

namespace {

constexpr float boldWeight = 0.12f;  // as the shader measures it
constexpr float slope = 0.2f;        // of italic characters

// Made at the first call and then shared by the labels. It is held through a pointer that is never
// deleted, so no destructor runs for it at exit.
Ref<Material> TextMaterial() {
  static auto* material = [] {
    auto* made = new Ref<Material>(MakeRef<Material>("Text"));
    (*made)->SetName(Graphic::DefaultMaterial()->name());
    return made;
  }();
  return *material;
}

}  // namespace

Label::Label() { sharedMaterials = {TextMaterial()}; }

void Label::SetFont(Ref<Font> font) {
  if (font == ownFont) return;
  ownFont = std::move(font);
  SetLayoutDirty();
}

float Label::fontSize() const {
  if (!sizesItself) return ownFontSize;
  Arrange();
  return foundSize;
}

void Label::SetFontSize(float size) {
  if (!std::isfinite(size) || size < 0) throw ArgumentError("a text can't have the size " + std::to_string(size));
  Write(ownFontSize, size);
}

// -1 marks a preferred size as not measured yet. Writing a field that affects the layout without
// coming through here would leave old places and sizes in use.
void Label::SetLayoutDirty() {
  isArranged = false;
  ownPreferredWidth = -1;
  ownPreferredHeight = {-1, -1};
  SetVerticesDirty();
  if (const Ptr<RectTransform> rect = RectOf(*this)) Layout::MarkForRebuild(*rect);
}

Label::Box Label::CurrentBox() const {
  const Ptr<RectTransform> rect = RectOf(*this);
  if (!rect) return {{}, false};
  return {rect->rect().size(), wraps};
}

void Label::Read(const std::string& text, float size, RichText& result) const {
  RichTextOptions options;
  const Ref<Font> standard = TextSettings::Current()->defaultFont;
  options.base.font = ownFont ? ownFont : standard ? standard : Font::Default();
  options.base.size = size;
  options.hasTags = hasTags;
  options.styleName = StyleName();
  options.owner = const_cast<Label*>(this);
  ReadRichText(text, options, result);
}

void Label::ArrangeWith(float size, const Box& box) const {
  foundSize = size;
  Read(ownText, size, characters);
  // Alignment counts row by row, three to a row: the remainder is the column, and UpperLeft()
  // takes the row by dividing. A value of 7 means column 1 and row 2.
  places.Run(characters, {.width = box.size.x,
                          .wraps = box.wraps,
                          .align = static_cast<TextAlign>(static_cast<int>(ownAlignment) % 3),
                          .characterSpacing = spaceBetweenCharacters,
                          .lineSpacing = spaceBetweenLines});
}

void Label::Arrange() const {
  Box box = CurrentBox();
  // With the height left out of the comparison, a rectangle that only grows taller keeps its
  // arrangement.
  if (!sizesItself) box.size.y = 0;  // any height will do
  if (isArranged && box == arrangedFor) return;
  isArranged = true;
  arrangedFor = box;
  if (sizesItself) FindSize(box);
  else ArrangeWith(ownFontSize, box);
}

// Halves the range until it is at most 0.5 wide. From 10 to 72 it tries 72, then 41, and so on,
// each time with a whole layout. The smallest size is taken even if the text doesn't fit with it.
void Label::FindSize(const Box& box) const {
  const auto fits = [&](float size) {
    ArrangeWith(size, box);
    constexpr float tolerance = 0.01f;
    return places.size.x <= box.size.x + tolerance && places.size.y <= box.size.y + tolerance;
  };
  float low = smallest, high = std::max(smallest, largest);
  if (fits(high)) return;
  while (high - low > 0.5f) {
    const float middle = (low + high) / 2;
    (fits(middle) ? low : high) = middle;
  }
  // The last try may have been too large, and characters and places would still belong to it.
  if (foundSize != low) ArrangeWith(low, box);
}

const RichText& Label::Characters() const {
  Arrange();
  return characters;
}

const TextLayout& Label::Places() const {
  Arrange();
  return places;
}

// The free height is split by row: none above for the upper row, half for the middle, all for the
// lower. A text 40 high in a rectangle of 100 starts 30 below the top in the middle row. A text
// that is too high makes it negative and stands out evenly above and below there.
Vector2 Label::UpperLeft() const {
  const Ptr<RectTransform> transform = RectOf(*this);
  const Rect rect = transform ? transform->rect() : Rect();
  const float free = rect.height - Places().size.y;
  return {rect.x, rect.yMax() - free * static_cast<float>(static_cast<int>(ownAlignment) / 3) / 2};
}

// Uses the set font size, also while the label sizes itself.
Vector2 Label::Measure(const std::string& text, float width, bool wrap) const {
  RichText read;
  Read(text, ownFontSize, read);
  TextLayout layout;
  layout.Run(read,
             {.width = width, .wraps = wrap, .characterSpacing = spaceBetweenCharacters, .lineSpacing = spaceBetweenLines});
  return layout.size;
}

float Label::preferredWidth() const {
  if (ownPreferredWidth < 0) ownPreferredWidth = Measure(ownText, 0, false).x;
  return ownPreferredWidth;
}

float Label::preferredHeight() const {
  if (!sizesItself) return Places().size.y;  // as it will be shown
  const Box box = CurrentBox();
  // x holds the width for which y was measured, so another width measures again. Wrapping needs no
  // check, as changing it clears both.
  if (ownPreferredHeight.y < 0 || ownPreferredHeight.x != box.size.x) {
    ownPreferredHeight = {box.size.x, Measure(ownText, box.size.x, box.wraps).y};
  }
  return ownPreferredHeight.y;
}

Vector2 Label::GetPreferredValues(const std::string& text, float width) const { return Measure(text, width, wraps); }

Bounds Label::LocalBounds() const {
  Bounds box = Graphic::LocalBounds();
  if (ownText.empty()) return box;
  const Vector2 origin = UpperLeft();
  for (const TextLine& line : Places().lines) {
    box.Encapsulate(origin + Vector2(line.left, line.baseline - line.descent));
    box.Encapsulate(origin + Vector2(line.left + line.width, line.baseline + line.ascent));
  }
  return box;
}

void Label::OnWillRender() {
  const uint32_t generation = GlyphAtlas::Get().Generation();
  // The mesh holds texel places from the atlas, so it has to be rebuilt when the atlas changes its
  // generation, although the layout stays valid.
  if (generation != glyphGeneration) SetVerticesDirty();
  glyphGeneration = generation;
  Graphic::OnWillRender();
}

Color Label::ColorOf(const CharacterStyle& style) const {
  if (!style.color) return color();
  const Color own = *style.color;
  // Alphas multiply, so fading the label also fades passages with their own colour: 0.5 and 0.5
  // give 0.25.
  return own.WithAlpha(own.a * color().a);
}

void Label::AddGlyph(MeshBuilder& mesh, size_t index, Vector2 origin) const {
  const RichCharacter& character = characters.characters[index];
  const PlacedCharacter& placed = places.characters[index];
  const CharacterStyle& style = characters.StyleOf(character);
  const Glyph none, &glyph = placed.face != nullptr ? placed.face->Find(character.code) : none;
  const Vector2 pen = origin + placed.pen;
  const Vector2 low = glyph.place.min() * character.size, high = glyph.place.max() * character.size;
  // Shifts each corner by its height above the baseline: 10 up moves 2 to the right, and what is
  // below moves left.
  const float lean = style.isItalic ? slope : 0;
  const Rect& texels = glyph.texels;
  mesh.AddQuad({pen + Vector2(low.x + low.y * lean, low.y), pen + Vector2(low.x + high.y * lean, high.y),
                pen + Vector2(high.x + high.y * lean, high.y), pen + Vector2(high.x + low.y * lean, low.y)},
               {texels.min(), {texels.x, texels.yMax()}, texels.max(), {texels.xMax(), texels.y}}, ColorOf(style));
  const size_t first = static_cast<size_t>(mesh.currentVertCount()) - 4;
  for (size_t corner = 0; corner < 4; ++corner) {
    Vector4& uv = mesh.Target().Vertices()[first + corner].uv;
    uv.z = style.isBold ? boldWeight : 0;
    // The first two corners are the left ones, so w runs from 5 to 6 across character 5.
    uv.w = static_cast<float>(index) + (corner < 2 ? 0.0f : 1.0f);
  }
}

void Text::PopulateMesh(MeshBuilder& mesh) {
  const size_t count = Characters().characters.size();
  const Vector2 origin = UpperLeft();
  for (size_t i = 0; i < count; ++i) AddGlyph(mesh, i, origin);
}

}  // namespace zarn
