#include "engine/text/text_layout.h"

#include <gtest/gtest.h>

#include "engine/core/text.h"

namespace zarn {
namespace {

// Chinese characters are exactly as wide as the font size, here 10.
TextLayout Place(std::string_view text, TextLayoutOptions options, RichText& read) {
  RichTextOptions look;
  look.base.font = Font::Default();
  look.base.size = 10;
  ReadRichText(text, look, read);
  TextLayout layout;
  layout.Run(read, options);
  return layout;
}

std::string Lines(std::string_view text, float width, TextAlign align = TextAlign::Left) {
  RichText read;
  const TextLayout layout = Place(text, {.width = width, .align = align}, read);
  std::string lines;
  for (const TextLine& line : layout.lines) {
    if (&line != &layout.lines.front()) lines += '|';
    for (int i = line.first; i < line.end; ++i) AppendCharacter(lines, read.characters[static_cast<size_t>(i)].code);
  }
  return Replace(Replace(lines, "\n", "↵"), "\xE2\x80\x8B", "·");
}

TEST(TextLayout, LinesBreakWhereTheyMay) {
  const struct {
    std::string_view text;
    float width;
    std::string_view lines;
  } cases[] = {
      {"", 50, ""},
      {"中文排版", 40, "中文排版"},
      {"中文排版", 39, "中文排|版"},
      {"中文，排版", 20, "中|文，|排版"},         // a comma begins no line
      {"中「文」排", 20, "中|「文|」排"},         // brackets only where nothing else is left
      {"中文 排版", 25, "中文 |排版"},            // blanks stand out
      {"one two three", 45, "one two |three"},
      {"incomprehensible", 40, "incompr|ehensibl|e"},  // no place to break
      {"a\nb\n", 50, "a↵|b↵|"},
      {"\n\n", 50, "↵|↵|"},
      {"<nobr>中文</nobr><nobr>排版</nobr>", 30, "中文排|版"},
      {"<nobr>中文</nobr><zwsp><nobr>排版</nobr>", 30, "中文·|排版"},
      {"well-known", 36, "well-|known"},
      {"中<indent=20>文排版", 30, "中文排|版"},
      {"<width=20>中文排版", 100, "中文|排版"},
      {"中文", 0, "中|文"},
  };
  for (const auto& one : cases) EXPECT_EQ(Lines(one.text, one.width), one.lines) << one.text << " in " << one.width;
}

TEST(TextLayout, CentredLinesAreAboutAsLongAsEachOther) {
  EXPECT_EQ(Lines("中文排版中", 40), "中文排版|中");
  EXPECT_EQ(Lines("中文排版中", 40, TextAlign::Center), "中文排|版中");
  EXPECT_EQ(Lines("中文\n中文排版中", 40, TextAlign::Center), "中文↵|中文排|版中");
  EXPECT_EQ(Lines("中文排版", 40, TextAlign::Center), "中文排版");
}

TEST(TextLayout, PlacesAndSize) {
  RichText read;
  TextLayout layout = Place("中文\n排", {.width = 100, .align = TextAlign::Right}, read);
  const FontFace& face = Font::Default()->MainFace();
  const float height = 10 * (face.ascent + face.descent);
  EXPECT_EQ(layout.size, Vector2(20, 2 * height));
  EXPECT_EQ(layout.characters[0].pen, Vector2(80, -10 * face.ascent));
  EXPECT_EQ(layout.characters[3].pen, Vector2(90, -10 * face.ascent - height));

  layout = Place("中文", {.width = 100, .wraps = false, .align = TextAlign::Center, .characterSpacing = 0.5f}, read);
  EXPECT_FLOAT_EQ(layout.characters[1].pen.x - layout.characters[0].pen.x, 15);
  // A line without height: the next one is written over it.
  layout = Place("<line-height=0%>a\n</line-height>b", {.width = 100}, read);
  EXPECT_EQ(layout.lines[0].baseline, layout.lines[1].baseline);
  layout = Place("<size=20>大</size>小\n小", {.width = 100}, read);
  EXPECT_FLOAT_EQ(layout.lines[0].baseline, -20 * face.ascent);
  EXPECT_FLOAT_EQ(layout.lines[1].baseline, -20 * (face.ascent + face.descent) - 10 * face.ascent);
}

TEST(TextLayout, LettersStandNearerInPairs) {
  FontFace& face = Font::Default()->MainFace();
  EXPECT_LT(face.Kerning('A', 'V'), -0.01f);
  EXPECT_EQ(face.Kerning(U'中', U'文'), 0);
}

}  // namespace
}  // namespace zarn
