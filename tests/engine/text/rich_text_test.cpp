#include "engine/text/rich_text.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/core/format.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

RichText Read(std::string_view text, std::string_view style = {}) {
  RichTextOptions options;
  options.base.font = Font::Default();
  options.base.size = 20;
  options.styleName = style;
  RichText read;
  ReadRichText(text, options, read);
  return read;
}

std::string Characters(const RichText& text) {
  std::string characters;
  for (const RichCharacter& character : text.characters) AppendCharacter(characters, character.code);
  return characters;
}

TEST(RichText, TagsVanishAndEverythingElseStays) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"a<b>b</b>c", "abc"},
      {"<b><i>a</b>b</i>c", "abc"},  // closed in another order
      {"a</b></color></link></style>b", "ab"},
      {"1 < 2 > 0 <", "1 < 2 > 0 <"},
      {"<unknown>a</unknown>", "<unknown>a</unknown>"},
      {"<<b>a", "<a"},
      {"<b", "<b"},
      {"<>", "<>"},
      {"</>", "</>"},
      {"<color=nonsense>a</color>", "<color=nonsense>a"},
      {"<size=>a", "<size=>a"},
      {"<size=-3>a", "<size=-3>a"},
      {"<size=1e99>a", "<size=1e99>a"},
      {"<COLOR=red>a</Color>", "a"},
      {"<color=\"#FF0000\">a", "a"},
      {"<#00F>a", "a"},
      {"a<br>b<zwsp>c",
       "a\nb\xE2\x80\x8B"
       "c"},
      {"a\r\nb", "a\nb"},
      {"<sprite=\"Missing\" name=\"none\"/>a", "a"},
      {"<font=\"Missing\">a", "<font=\"Missing\">a"},
      {"<uppercase>aé я</uppercase><lowercase>ÀB Ж", "AÉ Яàb ж"},
      {"<style=missing>a", "<style=missing>a"},
      {"中<b>文</b>", "中文"},
  };
  for (auto& [text, characters] : cases) EXPECT_EQ(Characters(Read(text)), characters) << text;
}

// How the last character looks, as far as it differs from the others.
std::string LookOfLast(std::string_view text, std::string_view styleName = {}) {
  const RichText read = Read(text, styleName);
  const RichCharacter& last = read.characters.back();
  const CharacterStyle& style = read.StyleOf(last);
  std::string look;
  const auto add = [&](bool isSo, const std::string& word) {
    if (isSo) (look += look.empty() ? "" : " ") += word;
  };
  add(style.isBold, "bold");
  add(style.isItalic, "italic");
  add(style.isUnderlined, "underlined");
  add(style.isUnbroken, "unbroken");
  add(last.size != 20, Format("size {0}", last.size));
  add(style.rise != 0, Format("rise {0}", style.rise));
  add(style.color.has_value(),
      style.color ? Format("color {0} {1} {2} {3}", style.color->r, style.color->g, style.color->b, style.color->a) : "");
  add(style.fixedAdvance != 0, Format("wide {0}", style.fixedAdvance));
  add(style.isMarked, Format("marked {0}", style.markPadding.x));
  add(style.align.has_value(), Format("align {0}", static_cast<int>(style.align.value_or(TextAlign::Left))));
  add(style.link >= 0, Format("link {0}", style.link));
  return look;
}

TEST(RichText, Styles) {
  TextSettings::SetCurrent(MakeRef<TextSettings>());
  Ref<TextStyleSheet> sheet = MakeRef<TextStyleSheet>();
  sheet->styles = {{"Title", "<size=150%><b>"}, {"Loop", "<i><style=Loop>"}};
  TextSettings::Current()->defaultStyleSheet = sheet;
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"a", ""},
      {"<b><i>a", "bold italic"},
      {"<b><i>a</b>b", "italic"},
      {"<size=50%>a", "size 10"},
      {"<size=2em>a", "size 40"},
      {"<size=13px>a", "size 13"},
      {"<size=40><size=30>a</size>b", "size 40"},
      {"<color=red>a<color=#01020304>b", "color 1 2 3 4"},
      {"<color=red>a<color=#01020304>b</color>c", "color 255 0 0 255"},
      {"x<sup>2", "size 12 rise 8"},
      {"<voffset=0.5em>a", "rise 10"},
      {"<mspace=1.5em>a", "wide 30"},
      {"<mark=#FFFF0080 padding=\"5, 6, 7, 8\">a", "marked 5"},
      {"<align=right>a</align><align=center>b", "align 1"},
      {"<smallcaps>a", "size 16"},
      {"<nobr>a", "unbroken"},
      {"<link=one>a</link><link=two>b", "link 1"},
      {"<link=one>a<b>b", "bold link 0"},
      {"<style=Title>a", "bold size 30"},
      {"<style=Title><u>a</style>b", "underlined"},
      {"<style=Loop>a</style><u>b", "underlined"},
  };
  for (auto& [text, look] : cases) EXPECT_EQ(LookOfLast(text), look) << text;
  EXPECT_EQ(LookOfLast("a", "Title"), "bold size 30");
  sheet->UseStyles({{"Title", "<size=10>"}});
  EXPECT_EQ(LookOfLast("a", "Title"), "size 10");
  EXPECT_EQ(sheet->styles[0].openingDefinition, "<size=150%><b>");
  TextSettings::SetCurrent(nullptr);
}

TEST(RichText, Links) {
  const RichText text = Read("a<link=\"one\">bc</link>d<link=two>e<b>f</b>");
  ASSERT_EQ(text.links.size(), 2u);
  EXPECT_EQ(text.links[0].id, "one");
  EXPECT_EQ(text.links[0].firstCharacter, 1);
  EXPECT_EQ(text.links[0].endCharacter, 3);
  EXPECT_EQ(text.links[1].endCharacter, 6);  // never closed
}

TEST(RichText, AnyTextCanBeRead) {
  constexpr std::string_view pieces[] = {
      "<",    ">",     "/",        "=",       "\"",      " ",    "b",          "link", "style",
      "size", "color", "sprite",   "mark",    "padding", "1",    "%",          "em",   "中",
      "\xFF", "</",    "<link=a>", "</link>", "<b>",     "</b>", "<size=50%>", "\n",   "<align=left>",
      "#",    "name=", "'"};
  std::mt19937 random(7);
  for (int i = 0; i < 3000; ++i) {
    std::string text;
    for (unsigned j = random() % 20; j > 0; --j) text += pieces[random() % std::size(pieces)];
    const RichText read = Read(text);
    for (const RichLink& link : read.links) {
      ASSERT_LE(0, link.firstCharacter) << text;
      ASSERT_LE(link.firstCharacter, link.endCharacter) << text;
      ASSERT_LE(link.endCharacter, static_cast<int>(read.characters.size())) << text;
    }
  }
}

}  // namespace
}  // namespace zarn
