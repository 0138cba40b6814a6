#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/text/glyph_atlas.h"

struct FT_FaceRec_;
struct hb_blob_t;
struct hb_font_t;

namespace zarn {

// A picture in the atlas for one character. All lengths are in units of the font size.
struct Glyph {
  float advance = 0;
  Rect place;   // around the pen; without a width there is nothing to see
  Rect texels;  // in the atlas
};

// One typeface of a font file.
class FontFace {
 public:
  // The face of that name, or the first one. Null when the file is no font.
  static std::shared_ptr<FontFace> Open(const std::string& path, std::string_view name);
  static std::shared_ptr<FontFace> Read(std::string_view file, std::string_view name);
  ~FontFace();
  FontFace(const FontFace&) = delete;
  FontFace& operator=(const FontFace&) = delete;

  bool Has(char32_t character) const;
  // One that the face lacks is drawn as a box.
  const Glyph& Find(char32_t character);
  // How much nearer than usual the second of two characters stands.
  float Kerning(char32_t first, char32_t second);

  float ascent = 0;   // above the baseline
  float descent = 0;  // below it
  float lineHeight = 0;

 private:
  struct Slot {
    Glyph glyph;
    uint32_t generation = 0;  // of the atlas; 0: not drawn yet
  };

  explicit FontFace(hb_blob_t* blob) : blob(blob) {}
  static std::shared_ptr<FontFace> Make(hb_blob_t* blob, std::string_view name);
  bool Load(std::string_view name);
  void Draw(char32_t character, Glyph& glyph);

  hb_blob_t* blob;  // the file
  FT_FaceRec_* face = nullptr;
  hb_font_t* shaping = nullptr;
  std::unordered_map<char32_t, Slot> glyphs;
  std::unordered_map<uint64_t, float> kernings;
};

}  // namespace zarn
