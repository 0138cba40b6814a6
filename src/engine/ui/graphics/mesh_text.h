#pragma once

#include "engine/ui/graphics/label.h"

namespace zarn {

struct CharacterInfo {
  int character = 0;      // its code point
  int index = 0;          // where it stands in the text with its tags, in bytes
  int lineNumber = 0;
  bool isVisible = false;
  int materialIndex = 0;  // above 0 for sprites
  int vertexIndex = 0;    // the first of its four
  Vector2 bottomLeft, topRight;  // around the pivot: its advance, and the height of its line
};

struct WordInfo {
  int firstCharacterIndex = 0;
  int characterCount = 0;
};

struct LinkInfo {
  std::string linkID;
  std::string linkText;
  int firstCharacterIndex = 0;
  int characterCount = 0;
};

// What a text consists of once its tags are read.
struct TextInfo {
  int characterCount = 0;
  int wordCount = 0;
  int lineCount = 0;
  int linkCount = 0;
  List<CharacterInfo> characterInfo;
  List<WordInfo> wordInfo;
  List<LinkInfo> linkInfo;
};

// A text with everything that tags can do: sprites, links, lines and marks, styles; with outline, shadow and
// glow, and ways to let it appear bit by bit. Without a canvas above it, it stands in the world.
class MeshText : public Label {
 public:
  SAVED PROPERTY const std::string& textStyle() const { return style; }  // a name in the style sheet
  void SetTextStyle(std::string name) { Write(style, std::move(name)); }

  SAVED PROPERTY int maxVisibleCharacters() const { return mostVisible; }
  void SetMaxVisibleCharacters(int count);

  // Brings mesh and information up to date here and now.
  void ForceMeshUpdate() { Refresh(); }
  PROPERTY const TextInfo& textInfo();

  // Of the mesh as it is: the next change of the text undoes it.
  void SetCharacterAlpha(int character, int alpha);  // 0 to 255; nothing for what isn't there

  // The link under a point of the screen; -1: none.
  int FindIntersectingLink(Vector2 screenPoint, Ptr<Camera> camera);

  // Of this text alone; otherwise its material decides. Widths are parts of the widest that is possible.
  SAVED PROPERTY Color faceColor() const { return GetColor("_FaceColor"); }  // multiplied; may exceed 1
  void SetFaceColor(Color color) { Set("_FaceColor", color.ToVector()); }
  SAVED PROPERTY Color outlineColor() const { return GetColor("_OutlineColor"); }
  void SetOutlineColor(Color color) { Set("_OutlineColor", color.ToVector()); }
  SAVED PROPERTY float outlineWidth() const { return GetFloat("_OutlineWidth"); }
  void SetOutlineWidth(float width) { Set("_OutlineWidth", width); }
  SAVED PROPERTY Color underlayColor() const { return GetColor("_UnderlayColor"); }
  void SetUnderlayColor(Color color) { Set("_UnderlayColor", color.ToVector()); }
  SAVED PROPERTY Vector2 underlayOffset() const;  // in parts of the font size
  void SetUnderlayOffset(Vector2 offset) { Set("_UnderlayOffset", Vector4(offset.x, offset.y, 0, 0)); }
  SAVED PROPERTY float underlayDilate() const { return GetFloat("_UnderlayDilate"); }
  void SetUnderlayDilate(float dilate) { Set("_UnderlayDilate", dilate); }
  SAVED PROPERTY float underlaySoftness() const { return GetFloat("_UnderlaySoftness"); }
  void SetUnderlaySoftness(float softness) { Set("_UnderlaySoftness", softness); }

  // An edge that moves over the text, in characters: those behind it are seen, and within its width they fade in.
  PROPERTY bool typewriterOn() const { return GetFloat("_TypewriterOn") > 0; }
  void SetTypewriterOn(bool on) { Set("_TypewriterOn", on ? 1.0f : 0.0f); }
  PROPERTY float typewriterPosition() const { return GetFloat("_TypewriterPosition"); }
  void SetTypewriterPosition(float position) { Set("_TypewriterPosition", position); }
  PROPERTY float typewriterWidth() const { return GetFloat("_TypewriterWidth"); }
  void SetTypewriterWidth(float characters) { Set("_TypewriterWidth", characters); }

  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;
  HIDDEN Shape Describe() const override;
  HIDDEN void Take(const CanvasSetting& setting, std::vector<CanvasItem*>& items) override;
  HIDDEN void OnParentChanged() override;

 private:
  std::string_view StyleName() const override { return style; }

  Color GetColor(std::string_view property) const;
  float GetFloat(std::string_view property) const;
  // What the material says already is left to it.
  void Set(std::string_view property, Vector4 value);
  void Set(std::string_view property, float value);

  void FindInfo();
  void FindWords();
  void FindSpriteMaterials();
  void AddSprite(MeshBuilder& mesh, size_t index, Vector2 origin);
  void AddMarks(MeshBuilder& mesh, size_t visible, Vector2 origin);
  // A line below or through a character.
  void AddLine(MeshBuilder& mesh, size_t index, Vector2 origin, float height);
  // An area that appears together with characters.
  static void AddArea(MeshBuilder& mesh, const Rect& place, Color color, size_t first, size_t end);

  std::string style;
  int mostVisible = 99999;
  TextInfo info;
  std::vector<int> spriteSlots;  // the material of each sprite
  mutable std::optional<bool> isInWorld;  // once it is known
};

}  // namespace zarn
