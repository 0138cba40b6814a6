/*
 * Builds the mesh of a rich text with sprites, marks and lines, and records where each character
 * ended up. PopulateMesh() first fills the tables from the layout, then gives each sprite a
 * material and with it a submesh, and only then adds quads, marked areas before the characters
 * that stand on them. The tables point into that mesh by vertex index, so both must come from the
 * same run. Without a canvas above it, the text describes itself for drawing in the world.
 */
#include "engine/ui/graphics/mesh_text.h"

#include <algorithm>

#include "engine/core/text.h"

namespace zarn {

namespace {

constexpr float lineWidth = 0.05f;  // below and through characters, in parts of the font size

bool IsPartOfWord(char32_t c) {
  // Setting bit 32 turns capitals into small letters: 'A', 65, becomes 97.
  if (c < 0x80) return (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z');
  // Beyond ASCII everything outside these ranges belongs to a word, so Chinese characters in a row
  // count as a single one.
  const bool isPunctuation = c < 0xAA || (c >= 0x2000 && c <= 0x206F) || (c >= 0x3000 && c <= 0x303F) ||
                             (c >= 0xFF00 && c <= 0xFF0F) || c == 0xFF1A || c == 0xFF1B || c == 0xFF1F || c == 0xFFFC;
  return !isPunctuation;
}

}  // namespace

Color MeshText::GetColor(std::string_view property) const {
  const PropertyId id = PropertyToID(property);
  return MaterialValues(id).GetColor(id);
}

float MeshText::GetFloat(std::string_view property) const {
  const PropertyId id = PropertyToID(property);
  return MaterialValues(id).GetFloat(id);
}

void MeshText::Set(std::string_view property, Vector4 value) {
  if (!(GetColor(property).ToVector() == value)) SetMaterialValue(PropertyToID(property), value);
}

void MeshText::Set(std::string_view property, float value) {
  if (GetFloat(property) != value) SetMaterialValue(PropertyToID(property), value);
}

Vector2 MeshText::underlayOffset() const {
  const Color offset = GetColor("_UnderlayOffset");
  return {offset.r, offset.g};
}

// The count doesn't affect where characters stand, so only the mesh is rebuilt and the layout is
// kept.
void MeshText::SetMaxVisibleCharacters(int count) {
  if (count == mostVisible) return;
  mostVisible = count;
  SetVerticesDirty();
}

const TextInfo& MeshText::textInfo() {
  Refresh();
  return info;
}

// Writes into the finished mesh without a rebuild, so the next PopulateMesh() replaces it. Only
// the four vertices of the glyph or sprite change; lines and marks keep their alpha.
void MeshText::SetCharacterAlpha(int character, int alpha) {
  if (character < 0 || character >= info.characterCount || !info.characterInfo[static_cast<size_t>(character)].isVisible)
    return;
  std::vector<Vertex>& vertices = OwnMesh().Vertices();
  const auto first = static_cast<size_t>(info.characterInfo[static_cast<size_t>(character)].vertexIndex);
  // The mesh may hold fewer vertices than the table refers to.
  if (first + 4 > vertices.size()) return;
  for (size_t i = first; i < first + 4; ++i) vertices[i].color.a = static_cast<uint8_t>(std::clamp(alpha, 0, 255));
  OwnMesh().MarkChanged();
}

// Tests the box of each character, from the descent to the ascent of its line, so a link that
// wraps isn't hit in the gaps beside it. The first link that fits wins, and -1 means none.
int MeshText::FindIntersectingLink(Vector2 screenPoint, Ptr<Camera> camera) {
  const std::optional<Vector2> point = rectTransform().ScreenToLocal(screenPoint, camera);
  if (!point) return -1;
  Refresh();
  for (int link = 0; link < info.linkCount; ++link) {
    const LinkInfo& range = info.linkInfo[static_cast<size_t>(link)];
    for (int i = range.firstCharacterIndex; i < range.firstCharacterIndex + range.characterCount; ++i) {
      const CharacterInfo& character = info.characterInfo[static_cast<size_t>(i)];
      if (point->x >= character.bottomLeft.x && point->x <= character.topRight.x && point->y >= character.bottomLeft.y &&
          point->y <= character.topRight.y) {
        return link;
      }
    }
  }
  return -1;
}

// ---- Information

void MeshText::FindInfo() {
  const RichText& text = Characters();
  const TextLayout& places = Places();
  const Vector2 origin = UpperLeft();
  info.characterCount = static_cast<int>(text.characters.size());
  info.lineCount = static_cast<int>(places.lines.size());
  // Starting from blank entries also clears isVisible and the vertex index of the last mesh, which
  // characters beyond the visible count don't get again.
  info.characterInfo.assign(text.characters.size(), {});
  for (int number = 0; number < info.lineCount; ++number) {
    const TextLine& line = places.lines[static_cast<size_t>(number)];
    for (int i = line.first; i < line.end; ++i) {
      const auto at = static_cast<size_t>(i);
      const PlacedCharacter& placed = places.characters[at];
      const float left = origin.x + placed.pen.x, baseline = origin.y + line.baseline;
      info.characterInfo[at] = {.character = static_cast<int>(text.characters[at].code),
                                .index = text.characters[at].position,
                                .lineNumber = number,
                                .bottomLeft = {left, baseline - line.descent},
                                .topRight = {left + placed.advance, baseline + line.ascent}};
    }
  }
  info.linkInfo.clear();
  for (const RichLink& link : text.links) {
    LinkInfo one{.linkID = link.id,
                 .firstCharacterIndex = link.firstCharacter,
                 .characterCount = link.endCharacter - link.firstCharacter};
    for (int i = link.firstCharacter; i < link.endCharacter; ++i) {
      AppendCharacter(one.linkText, text.characters[static_cast<size_t>(i)].code);
    }
    info.linkInfo.push_back(std::move(one));
  }
  info.linkCount = info.linkInfo.Count();
  FindWords();
}

void MeshText::FindWords() {
  info.wordInfo.clear();
  bool isInWord = false;
  for (int i = 0; i < info.characterCount; ++i) {
    const auto code = [&](int index) {
      return static_cast<char32_t>(info.characterInfo[static_cast<size_t>(index)].character);
    };
    // An apostrophe joins only between two parts of a word: "don't" is one word of five
    // characters, while the one at the end of "dogs'" is left out.
    const bool isApostrophe =
        (code(i) == '\'' || code(i) == 0x2019) && isInWord && i + 1 < info.characterCount && IsPartOfWord(code(i + 1));
    const bool belongs = isApostrophe || IsPartOfWord(code(i));
    if (belongs && !isInWord) info.wordInfo.push_back({.firstCharacterIndex = i});
    if (belongs) ++info.wordInfo.back().characterCount;
    isInWord = belongs;
  }
  info.wordCount = info.wordInfo.Count();
}

// ---- The mesh

void MeshText::FindSpriteMaterials() {
  // Slot 0 is the material of the text itself, and each texture gets one further slot, which is
  // also its submesh. Sprites with the textures A, B, A get the slots 1, 2, 1.
  const std::vector<Ref<Sprite>>& sprites = Characters().sprites;
  spriteSlots.clear();
  // With no sprites now but materials left from earlier ones, it goes on, so that those are
  // dropped.
  if (sprites.empty() && sharedMaterials.size() <= 1) return;
  List<Ref<Material>> before = std::move(sharedMaterials);
  sharedMaterials = {before.empty() ? nullptr : before[0]};
  for (const Ref<Sprite>& sprite : sprites) {
    const auto hasTexture = [&](const Ref<Material>& material) {
      return material && material->mainTexture() == sprite->texture;
    };
    auto slot = std::find_if(sharedMaterials.begin() + 1, sharedMaterials.end(), hasTexture);
    if (slot == sharedMaterials.end()) {
      // Materials from the last run are used again when the texture matches, so they aren't made
      // anew with each mesh. The minimum keeps the start within an empty list.
      const auto old = std::find_if(before.begin() + std::min<ptrdiff_t>(1, before.Count()), before.end(), hasTexture);
      if (old == before.end()) {
        sharedMaterials.push_back(MakeRef<Material>(*DefaultMaterial()));
        sharedMaterials.back()->SetMainTexture(sprite->texture);
      } else {
        sharedMaterials.push_back(*old);
      }
      // Adding to the list can invalidate the iterator, so it is taken anew.
      slot = sharedMaterials.end() - 1;
    }
    spriteSlots.push_back(static_cast<int>(slot - sharedMaterials.begin()));
  }
}

void MeshText::PopulateMesh(MeshBuilder& mesh) {
  FindInfo();
  FindSpriteMaterials();
  // Must come after the materials are found and before quads are added, as sprites write into the
  // submesh of their slot.
  mesh.Target().SetSubMeshCount(std::max(1, sharedMaterials.Count()));
  const RichText& text = Characters();
  const Vector2 origin = UpperLeft();
  // A negative count shows nothing, and one beyond the end shows everything.
  const auto visible = static_cast<size_t>(std::clamp(mostVisible, 0, info.characterCount));
  AddMarks(mesh, visible, origin);
  for (size_t i = 0; i < visible; ++i) {
    const RichCharacter& character = text.characters[i];
    const FontFace* face = Places().characters[i].face;
    CharacterInfo& known = info.characterInfo[i];
    known.vertexIndex = mesh.currentVertCount();
    if (character.sprite >= 0) {
      known.materialIndex = spriteSlots[static_cast<size_t>(character.sprite)];
      AddSprite(mesh, i, origin);
    } else if (face != nullptr && character.code != ' ') {
      AddGlyph(mesh, i, origin);
    }
    // Decided before the lines are added, so an underlined blank still counts as invisible.
    known.isVisible = mesh.currentVertCount() > known.vertexIndex;
    if (text.StyleOf(character).isUnderlined) AddLine(mesh, i, origin, -0.15f);
    if (text.StyleOf(character).isStruck) AddLine(mesh, i, origin, 0.28f);
  }
}

void MeshText::AddSprite(MeshBuilder& mesh, size_t index, Vector2 origin) {
  const RichCharacter& character = Characters().characters[index];
  const PlacedCharacter& placed = Places().characters[index];
  const Sprite& sprite = *Characters().sprites[static_cast<size_t>(character.sprite)];
  constexpr float belowBaseline = 0.12f;  // as Chinese characters stand
  // At size 50 the sprite reaches from 6 below the baseline to 44 above it. White keeps its own
  // colours, while the alpha of the text still fades it.
  mesh.AddQuad({origin + placed.pen - Vector2(0, belowBaseline * character.size), {placed.advance, character.size}},
               sprite.uvRect(), Color(1, 1, 1, color().a), info.characterInfo[index].materialIndex);
}

void MeshText::AddArea(MeshBuilder& mesh, const Rect& place, Color color, size_t first, size_t end) {
  // All corners share one texel point of the glyph atlas, so the area can be drawn with the text's
  // material in submesh 0. Its w runs from `first` to `end`, as it does across the glyphs.
  mesh.AddQuad(place, {GlyphAtlas::Get().SolidPoint(), {}}, color);
  const size_t corners = static_cast<size_t>(mesh.currentVertCount()) - 4;
  for (size_t i = 0; i < 4; ++i) mesh.Target().Vertices()[corners + i].uv.w = static_cast<float>(i < 2 ? first : end);
}

void MeshText::AddLine(MeshBuilder& mesh, size_t index, Vector2 origin, float height) {
  const PlacedCharacter& placed = Places().characters[index];
  const CharacterStyle& look = Characters().StyleOf(Characters().characters[index]);
  if (placed.advance <= 0) return;
  // The line is centred on `height`: at size 100 an underline at -0.15 starts 17.5 below the
  // baseline and is 5 thick.
  const Vector2 start = origin + placed.pen + Vector2(0, (height - lineWidth / 2) * look.size);
  AddArea(mesh, {start, {placed.advance, lineWidth * look.size}}, ColorOf(look), index, index + 1);
}

// One area for neighbours with the same mark, so that they don't overlap.
void MeshText::AddMarks(MeshBuilder& mesh, size_t visible, Vector2 origin) {
  const RichText& text = Characters();
  // Each round takes one run of characters. It ends at another colour, an unmarked character, a
  // new line or the last visible character, so the area grows as more are shown.
  for (size_t first = 0, end = 0; first < visible; first = end) {
    const CharacterStyle& look = text.StyleOf(text.characters[first]);
    end = first + 1;
    if (!look.isMarked) continue;
    const auto belongs = [&](size_t i) {
      const CharacterStyle& other = text.StyleOf(text.characters[i]);
      return other.isMarked && other.markColor == look.markColor &&
             info.characterInfo[i].lineNumber == info.characterInfo[first].lineNumber;
    };
    while (end < visible && belongs(end)) ++end;
    const PlacedCharacter &from = Places().characters[first], &to = Places().characters[end - 1];
    const FontFace& face = look.font->MainFace();
    const Vector4& padding = look.markPadding;
    // The padding is left, right, top, bottom. Height and baseline come from the first character
    // of the run, even if later ones are larger.
    const Vector2 low(from.pen.x - padding.x, from.pen.y - face.descent * look.size - padding.w);
    const Vector2 high(to.pen.x + to.advance + padding.y, from.pen.y + face.ascent * look.size + padding.z);
    const Color color = look.markColor;
    AddArea(mesh, {origin + low, high - low}, color.WithAlpha(color.a * this->color().a), first, end);
  }
}

// ---- In the world

void MeshText::Take(const CanvasSetting& setting, std::vector<CanvasItem*>& items) {
  // Being taken by a canvas settles the question without a search through the parents.
  isInWorld = false;
  Label::Take(setting, items);
}

void MeshText::OnParentChanged() {
  isInWorld.reset();
  Label::OnParentChanged();
}

Renderer::Shape MeshText::Describe() const {
  // Unset means not known yet. The search runs once and its answer is kept until the parent
  // changes or a canvas takes the text.
  if (!isInWorld) isInWorld = !GetComponentInParent<Canvas>(true);
  if (!*isInWorld) return Label::Describe();
  return {ShownMesh(), transform().localToWorldMatrix(), fadeColor()};
}

}  // namespace zarn
