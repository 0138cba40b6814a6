/*
 * Compares the rich text made from Markdown with the expected tags, then feeds the converter
 * random and very long input. Render uses the default settings, which leave superscripts as
 * written, so those get settings of their own. Items cuts a rendered text down to the marks of its
 * list items, so that numbering can be checked without the markup around it.
 */
#include "app/ui/text/markdown/markdown.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/core/text.h"

namespace zarn {
namespace {

using Converter = Moxa::UI::Markdown::Markdown;
using Moxa::UI::Markdown::MarkdownRenderingSettings;

const auto Render = [](const std::string& source) { return Converter::MarkdownToRichText(source); };

struct Case {
  const char* source;
  const char* text;
};

TEST(Markdown, WordsAndLinks) {
  const char* link = R"(<color=#1D7CEAFF><link="https://a.b">)";
  // A text that isn't empty ends in a line break even if its source doesn't, and \r\n becomes \n.
  // In the last case the quote and angle brackets of the address turn into %22, %3E and %3C, so
  // they can't close the tag early.
  const Case cases[] = {
      {"", ""},
      {"one\r\n\r\ntwo\n", "one\n\ntwo\n"},
      {"a **b** *c* ~~d~~", "a <b>b</b> <i>c</i> <s>d</s>\n"},
      {"***both***", "<i><b>both</b></i>\n"},
      {"* a * and *",
       "<line-height=0%><width=60><align=right>•</width></align>\n</line-height><indent=70>a * and *</indent>\n"},
      {"2 * 3 * 4, ****, *alone", "2 * 3 * 4, ****, *alone\n"},
      {R"(\*plain\* and \\)", "*plain* and \\\n"},
      {R"(**a \** b**)", "<b>a ** b</b>\n"},
      {"H^2 and ^(a b)", "H^2 and ^(a b)\n"},
      {"see https://a.b", "see {https://a.b</link></color>\n"},
      {"see (https://a.b) https://ab https://a", "see (https://a.b) https://ab https://a\n"},
      {"[label](https://a.b) [x", "{label</link></color> [x\n"},
      {"[](https://a.b)", "{https://a.b</link></color>\n"},
      {"[a] (b) [c](d)", "[a] (b) [c](d)\n"},
      {R"([a](b"><size=900>))", R"(<color=#1D7CEAFF><link="b%22%3E%3Csize=900%3E">a</link></color>)"
                                "\n"},
  };
  // Each "{" in the expected text is swapped for the tags that open the common link, so it can't
  // stand for a brace of its own.
  for (const Case& each : cases) EXPECT_EQ(Render(each.source), Replace(each.text, "{", link)) << each.source;
  EXPECT_EQ(Render("`x`"),
            "<space=0.3em><font=\"Noto/Noto Mono/NotoMono-Regular\"><mark=#0000003C padding=\"25,25,0,0\">x</font></mark>"
            "<space=0.3em>\n");
  MarkdownRenderingSettings raised;
  raised.Superscript.RenderSuperscript = true;
  EXPECT_EQ(Converter::MarkdownToRichText("H^2 O^(a b) x^2", raised), "H<sup>2</sup> O<sup>a b</sup> x<sup>2</sup> \n");
}

// The numbers and bullets of a text's items.
std::string Items(const std::string& source) {
  std::string items, text = Render(source);
  constexpr std::string_view before = "<align=right>", behind = "</width>";
  for (size_t place = text.find(before); place != std::string::npos; place = text.find(before, place + 1)) {
    const size_t start = place + before.size();
    items += text.substr(start, text.find(behind, start) - start);
  }
  return items;
}

TEST(Markdown, Lists) {
  // Repeated ones count on, but with other numbers among them they stay as written: 1, 5, 1. An
  // empty line begins a new list, and a mark without a space behind it makes no item.
  const Case cases[] = {
      {"1. a\n1. b\n1. c", "1.2.3."}, {"2. a\n1. b", "2.1."}, {"1. a\n5. b\n1. c", "1.5.1."}, {"1.a\n-b", ""},
      {"- a\n* b\n+ c", "•••"},       {"- 7. a", "7."},       {"1. a\n\n1. b", "1.1."},
  };
  for (const Case& each : cases) EXPECT_EQ(Items(each.source), each.text) << each.source;
  // Empty lines around a list give way to its own distance, and what follows an item is as far to the right.
  const std::string gap = "<size=0.5em>\u200B</size>";
  // The two spaces put the item one level in, so 60 and 70 become 120 and 130. The two empty lines
  // after it leave a single gap.
  EXPECT_EQ(Render("text\n\n  - a\nmore\n\n\nend"),
            "text\n" + gap +
                "\n<line-height=0%><width=120><align=right>•</width></align>\n</line-height><indent=130>a</indent>\n"
                "<indent=130>more</indent>\n" +
                gap + "\nend\n");
}

TEST(Markdown, Headers) {
  const std::string top = "<u><b><size=2em>Top</size></b></u>\n<size=0.45em>\u200B</size>\n";
  EXPECT_EQ(Render("# Top\n\n\ntext"), top + "text\n");
  EXPECT_EQ(Render("Top\n===\ntext"), top + "text\n");
  EXPECT_EQ(Render("### Third"), "<b><size=1.5em>Third</size></b>\n");
  // These stay as written: dashes with no line above them, five signs, and a sign without a space.
  EXPECT_EQ(Render("---\n##### five\n#none"), "---\n##### five\n#none\n");
}

TEST(Markdown, TakesAnything) {
  // The fixed seed gives the same 20,000 texts on every run, so a failure can be repeated. One of
  // the pieces is a byte that never occurs in valid UTF-8.
  std::mt19937 random(7);
  const char* pieces[] = {"*",  "**",  "~~", "^",  "^(", ")", "`",  "[", "](",          "#",   "# ",
                          "- ", "1. ", "\n", "\\", " ",  "x", "字", "=", "https://a.b", "\xFF"};
  MarkdownRenderingSettings all;
  all.Superscript.RenderSuperscript = true;
  for (int i = 0; i < 20000; ++i) {
    std::string text;
    for (auto count = random() % 30; count > 0; --count) text += pieces[random() % std::size(pieces)];
    Converter::MarkdownToRichText(text, all);
  }
  for (const char* piece : pieces) {
    std::string text;
    while (text.size() < 300000) text += piece;
    // No clock is read: a cost growing with the square of the 300,000 bytes would show only as a
    // test that takes very long.
    EXPECT_GE(Converter::MarkdownToRichText(text, all).size(), 1u) << piece;  // in no time
  }
}

}  // namespace
}  // namespace zarn
