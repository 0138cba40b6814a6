/*
 * Turns the characters of one font face into pictures in the shared glyph atlas and tells how far
 * apart they stand. FreeType and HarfBuzz read the same file bytes: the first measures and
 * renders, the second shapes pairs for kerning. Find renders a character only when its cached
 * picture is of another atlas generation. Lengths are divided by the em, so callers multiply them
 * by the font size.
 */
#include "engine/text/font_face.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include <harfbuzz/hb-ot.h>
#include <harfbuzz/hb.h>

#include <algorithm>
#include <array>

namespace zarn {

namespace {

// Made on the first call and shared by all faces. If FreeType can't start it stays null, and then
// no face opens and Load returns false.
FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    return FT_Init_FreeType(&made) == 0 ? made : nullptr;
  }();
  return library;
}

// The whole advance of a few characters, in units of the font's own grid.
int Shape(hb_font_t* font, std::initializer_list<char32_t> characters) {
  hb_buffer_t* buffer = hb_buffer_create();
  for (char32_t character : characters) hb_buffer_add(buffer, character, 0);
  hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
  hb_buffer_guess_segment_properties(buffer);
  // A ligature would put one glyph in place of two letters, and its width would pass for kerning.
  const hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
  hb_shape(font, buffer, &noLigatures, 1);
  unsigned count = 0;
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
  int advance = 0;
  for (unsigned i = 0; i < count; ++i) advance += positions[i].x_advance;
  hb_buffer_destroy(buffer);
  return advance;
}

// Only alphabets have pairs that stand nearer; all others are spared the search.
bool HasPairs(char32_t character) { return character > ' ' && character < 0x530; }

}  // namespace

std::shared_ptr<FontFace> FontFace::Open(const std::string& path, std::string_view name) {
  return Make(hb_blob_create_from_file_or_fail(path.c_str()), name);
}

std::shared_ptr<FontFace> FontFace::Read(std::string_view file, std::string_view name) {
  return Make(hb_blob_create(file.data(), static_cast<unsigned>(file.size()), HB_MEMORY_MODE_DUPLICATE, nullptr, nullptr),
              name);
}

std::shared_ptr<FontFace> FontFace::Make(hb_blob_t* blob, std::string_view name) {
  if (blob == nullptr) return nullptr;
  // From here on the font owns the blob, so a failed Load frees it through the destructor.
  std::shared_ptr<FontFace> font(new FontFace(blob));
  return font->Load(name) ? font : nullptr;
}

FontFace::~FontFace() {
  if (shaping != nullptr) hb_font_destroy(shaping);
  // FreeType reads the blob's memory as long as the face lives, so the blob has to go last.
  if (face != nullptr) FT_Done_Face(face);
  hb_blob_destroy(blob);
}

bool FontFace::Load(std::string_view name) {
  unsigned size = 0;
  const auto* data = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(blob, &size));
  // The real count is known only once a face is open; 1 lets the first round run. A name that is
  // not found leaves the index at 0.
  FT_Long index = 0, count = 1;
  for (FT_Long i = 0; i < count; ++i) {
    FT_Face found = nullptr;
    if (FT_New_Memory_Face(Library(), data, static_cast<FT_Long>(size), i, &found) != 0) return false;
    count = found->num_faces;
    const bool isWanted = found->family_name != nullptr && name == found->family_name;
    if (isWanted) index = i;
    FT_Done_Face(found);
    if (isWanted || name.empty()) break;
  }
  if (FT_New_Memory_Face(Library(), data, static_cast<FT_Long>(size), index, &face) != 0) return false;
  if (!FT_IS_SCALABLE(face) || face->units_per_EM == 0) return false;
  // At 40 texels to the em this renders 80 pixels, twice as fine as the field made from it.
  FT_Set_Pixel_Sizes(face, 0, 2 * GlyphAtlas::emTexels);
  const auto em = static_cast<float>(face->units_per_EM);
  ascent = static_cast<float>(face->ascender) / em;
  descent = static_cast<float>(-face->descender) / em;
  lineHeight = static_cast<float>(face->height) / em;

  hb_face_t* shapes = hb_face_create(blob, static_cast<unsigned>(index));
  shaping = hb_font_create(shapes);
  hb_face_destroy(shapes);
  return true;
}

bool FontFace::Has(char32_t character) const { return FT_Get_Char_Index(face, character) != 0; }

const Glyph& FontFace::Find(char32_t character) {
  Slot& slot = glyphs[character];
  const uint32_t generation = GlyphAtlas::Get().Generation();
  // The atlas counts from 1, so a new slot never matches. A glyph that could not be drawn is kept
  // as well, and tried again only after the atlas was cleared.
  if (slot.generation != generation) {
    slot.generation = generation;
    slot.glyph = {};
    Draw(character, slot.glyph);
  }
  return slot.glyph;
}

void FontFace::Draw(char32_t character, Glyph& glyph) {
  FT_UInt index = FT_Get_Char_Index(face, character);
  if (index == 0) index = FT_Get_Char_Index(face, U'□');  // its own sign for what it lacks is often crossed out
  FT_Fixed advance = 0;
  // Set before any early return: a space has no bitmap but still needs its advance.
  if (FT_Get_Advance(face, index, FT_LOAD_NO_SCALE, &advance) == 0) {
    glyph.advance = static_cast<float>(advance) / static_cast<float>(face->units_per_EM);
  }
  if (FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return;
  // A damaged font may ask for any size, which would take seconds and all room of the atlas.
  constexpr FT_Pos largest = 32 * 2 * GlyphAtlas::emTexels * 64;  // in 64ths of a pixel
  if (std::max(face->glyph->metrics.width, face->glyph->metrics.height) > largest) return;
  if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return;
  const FT_Bitmap& bitmap = face->glyph->bitmap;
  GrayPicture shape{static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows), {}};
  if (shape.width == 0 || shape.height == 0) return;
  // FreeType's bitmap begins with the top row, the picture with the bottom one.
  for (int y = shape.height - 1; y >= 0; --y) {
    const uint8_t* row = bitmap.buffer + y * bitmap.pitch;
    shape.pixels.insert(shape.pixels.end(), row, row + shape.width);
  }
  constexpr auto em = static_cast<float>(GlyphAtlas::emTexels);
  const GrayPicture field = MakeDistanceField(shape, GlyphAtlas::range);
  glyph.texels = GlyphAtlas::Get().Add(field);
  if (glyph.texels.width <= 0) return;
  const Vector2 corner(static_cast<float>(face->glyph->bitmap_left),
                       static_cast<float>(face->glyph->bitmap_top - shape.height));
  constexpr float margin = GlyphAtlas::range + 0.25f;  // see MakeDistanceField
  // Pixels are halved to texels, then the field's margin is taken off: a bitmap_left of 8 gives 4
  // - 6.25 = -2.25 texels, which is -0.05625 em.
  glyph.place = {(corner / 2 - Vector2(margin, margin)) / em, glyph.texels.size() / em};
}

float FontFace::Kerning(char32_t first, char32_t second) {
  if (!HasPairs(first) || !HasPairs(second)) return 0;
  const auto [place, isNew] = kernings.try_emplace(uint64_t{first} << 32 | second);
  if (isNew) {
    // What the pair takes beyond its single characters: 1150 - 600 - 620 = -70 units, or -0.07 in
    // an em of 1000. Zero is cached too, so a pair is shaped once.
    const int difference = Shape(shaping, {first, second}) - Shape(shaping, {first}) - Shape(shaping, {second});
    place->second = static_cast<float>(difference) / static_cast<float>(face->units_per_EM);
  }
  return place->second;
}

}  // namespace zarn
