#include "engine/text/font.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "engine/assets/asset_kind.h"
#include "engine/core/error.h"
#include "engine/text/font_face.h"

namespace zarn {
namespace {

TEST(Fonts, OthersStepIn) {
  const Ref<Font> latin = Font::FromFile("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
  const Ref<Font> all = Font::Default();
  if (!latin) GTEST_SKIP() << "needs a font without Chinese";
  EXPECT_TRUE(latin->HasCharacter('a'));
  EXPECT_FALSE(latin->HasCharacter(U'中'));
  EXPECT_FALSE(latin->HasCharacter(-1));
  EXPECT_EQ(&latin->FaceFor('a'), &latin->MainFace());
  EXPECT_EQ(&latin->FaceFor(U'中'), &all->MainFace());
  EXPECT_EQ(&latin->FaceFor(0x10FFFD), &latin->MainFace());  // nobody has it
  Ref<Font> lost = MakeRef<Font>();
  lost->file = "no such file.ttf";
  EXPECT_FALSE(lost->HasCharacter('a'));
  EXPECT_EQ(&lost->FaceFor('a'), &all->MainFace());
  lost->fallbacks = {latin, lost};
  EXPECT_EQ(&lost->FaceFor('a'), &latin->MainFace());
  EXPECT_EQ(&lost->FaceFor(0x10FFFD), &all->MainFace());
  lost->fallbacks.clear();  // it holds itself
  EXPECT_EQ(all->MainFace().Find(0x10FFFD).place.width, all->MainFace().Find(U'□').place.width) << "no crossed box";
}

TEST(Fonts, FilesAreFontsOrNot) {
  EXPECT_FALSE(Font::DeviceFonts().empty());
  EXPECT_FALSE(Font::FromFile("/etc/hostname"));
  EXPECT_FALSE(Font::FromFile("/no/such/file"));
  EXPECT_THROW(Font::Read("nonsense"), FormatError);
  EXPECT_THROW(Font::Read(""), FormatError);
  ASSERT_NE(AssetKind::OfFile("UI/Own.ttf"), nullptr);
  std::ostringstream file;
  file << std::ifstream(Font::DeviceFonts()[0], std::ios::binary).rdbuf();
  EXPECT_GT(Font::Read(file.view())->MainFace().ascent, 0);
}

// The head of a font tells how many units its glyphs have to a line.
TEST(Fonts, DrawNothingThatIsHugeByMistake) {
  std::ifstream file("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", std::ios::binary);
  if (!file) GTEST_SKIP() << "needs a font to damage";
  std::string bytes(std::istreambuf_iterator<char>(file), {});
  const size_t entry = bytes.find("head"), place = entry + 8;  // big-endian, as the units
  const auto byte = [&](size_t i) { return static_cast<size_t>(static_cast<uint8_t>(bytes[place + i])); };
  const size_t head = byte(0) << 24 | byte(1) << 16 | byte(2) << 8 | byte(3);
  bytes.replace(head + 18, 2, std::string("\0\x10", 2));
  const Own<Font> font = Font::Read(bytes);
  GlyphAtlas& atlas = GlyphAtlas::Get();
  atlas.StartFrame();
  const uint32_t generation = atlas.Generation();
  EXPECT_EQ(font->MainFace().Find('W').texels.width, 0);
  atlas.StartFrame();
  EXPECT_EQ(atlas.Generation(), generation) << "it takes the room of all others";
}

// A square whose edge runs through the middle of its outermost pixels.
TEST(DistanceFields, TellHowFarTheEdgeIs) {
  GrayPicture square{21, 21, std::vector<uint8_t>(441, 255)};
  for (int i = 0; i < 21; ++i) square.At(i, 0) = square.At(i, 20) = square.At(0, i) = square.At(20, i) = 128;
  const GrayPicture field = MakeDistanceField(square, 6);
  ASSERT_EQ(field.width, 23);
  ASSERT_EQ(field.height, 23);
  const auto distance = [&](int x, int y) { return (static_cast<float>(field.At(x, y)) / 255 - 0.5f) * 12; };
  constexpr float tolerance = 0.05f;
  EXPECT_NEAR(distance(6, 11), 0, tolerance);
  EXPECT_NEAR(distance(2, 11), -4, tolerance);
  EXPECT_NEAR(distance(8, 11), 2, tolerance);
  EXPECT_NEAR(distance(11, 11), 5, tolerance);
  EXPECT_NEAR(distance(3, 4), -std::hypot(3.0f, 2.0f), tolerance);
  EXPECT_EQ(field.At(0, 0), 0);
}

TEST(GlyphAtlases, GrowAndBeginAnewWhenTheyAreFull) {
  GlyphAtlas& atlas = GlyphAtlas::Get();
  FontFace& face = Font::Default()->MainFace();
  const Rect before = face.Find('a').texels;
  EXPECT_GT(before.width, 0);
  const GrayPicture large{500, 500, std::vector<uint8_t>(250000, 1)};
  const uint32_t generation = atlas.Generation();
  int count = 0;
  while (atlas.Add(large).width > 0) ++count;
  EXPECT_GE(count, 28);
  EXPECT_EQ(face.Find('a').texels, before);  // it keeps its place until the next frame
  EXPECT_EQ(face.Find('b').texels.width, 0);
  EXPECT_GT(face.Find('b').advance, 0);
  atlas.StartFrame();
  EXPECT_NE(atlas.Generation(), generation);
  EXPECT_GT(face.Find('b').texels.width, 0);
  EXPECT_GT(face.Find('a').texels.width, 0);
}

}  // namespace
}  // namespace zarn
