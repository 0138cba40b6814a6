#pragma once

#include <vector>

#include "engine/text/font_face.h"
#include "engine/text/rich_text.h"

namespace zarn {

struct PlacedCharacter {
  Vector2 pen;         // on the baseline; the text begins at 0, 0 and goes on to the right and below
  float advance = 0;
  FontFace* face = nullptr;  // null for what no font draws
};

struct TextLine {
  int first = 0, end = 0;  // characters
  float left = 0, width = 0;
  float baseline = 0;
  float ascent = 0, descent = 0;
};

struct TextLayoutOptions {
  float width = 0;  // of the box
  bool wraps = true;
  TextAlign align = TextAlign::Left;
  // In units of the font size, in addition to what is usual.
  float characterSpacing = 0;
  float lineSpacing = 0;
};

// Lines break between words, and between the characters of Chinese and Japanese where their rules allow it.
// What has no such place breaks where it must. Lines that are centred are about as long as each other.
class TextLayout {
 public:
  // Keeps its memory from one text to the next.
  void Run(const RichText& text, const TextLayoutOptions& options);

  std::vector<PlacedCharacter> characters;
  std::vector<TextLine> lines;
  Vector2 size;  // without the rest of the box

 private:
  int EndOfLine(int first, float spare = 0) const;
  int CountLines(int first, float spare) const;
  float SpareRoom(int first) const;
  void Measure();
  void PlaceLine(TextLine& line);
  float RoomOf(const CharacterStyle& style) const;
  float AdvanceOf(int index, int first) const;

  const RichText* text = nullptr;
  TextLayoutOptions options;
};

}  // namespace zarn
