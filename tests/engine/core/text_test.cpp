/*
 * Checks the text helpers: splitting, replacing, comparing without case, repairing UTF-8, and hex
 * and Base64. Text is held as UTF-8, while the Utf16 functions count lengths and positions in
 * 16-bit units. Decoders give an empty result for malformed input.
 */
#include "engine/core/text.h"

#include <gmock/gmock.h>

using namespace zarn;
using testing::ElementsAre;

namespace {

TEST(Text, SplitsTrimsAndJoins) {
  EXPECT_THAT(Split("a,,b,", ","), ElementsAre("a", "", "b", ""));
  EXPECT_THAT(Split("a,,b,", ",", EmptyPieces::Drop), ElementsAre("a", "b"));
  EXPECT_THAT(Split("a=>b=>c", "=>"), ElementsAre("a", "b", "c"));
  // Empty text still gives one empty piece, and an empty separator leaves the text whole.
  EXPECT_THAT(Split("", ","), ElementsAre(""));
  EXPECT_THAT(Split("abc", ""), ElementsAre("abc"));
  EXPECT_THAT(SplitAny("a;b,c", ",;"), ElementsAre("a", "b", "c"));
  EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
  EXPECT_EQ(Trim("   "), "");
  EXPECT_EQ(TrimStart("//a/", "/"), "a/");
  EXPECT_EQ(TrimEnd("//a/", "/"), "//a");
  EXPECT_EQ(Join(std::vector<std::string>{"a", "", "b"}, ", "), "a, , b");
  EXPECT_EQ(Replace("a.b.c", ".", "::"), "a::b::c");
  // Replaced text is not searched again: the first two letters become "a" and the third stays,
  // which gives "aa" and not "a".
  EXPECT_EQ(Replace("aaa", "aa", "a"), "aa");
  EXPECT_EQ(Replace("abc", "", "x"), "abc");
}

TEST(Text, ComparesWithoutCase) {
  EXPECT_TRUE(EqualsIgnoreCase("Actor/HERO.prefab", "actor/hero.Prefab"));
  EXPECT_FALSE(EqualsIgnoreCase("[", "{")) << "32 apart, but no letters";
  EXPECT_LT(CompareIgnoreCase("abc", "ABD"), 0);
  EXPECT_GT(CompareIgnoreCase("abc", "AB"), 0);
  EXPECT_TRUE(StartsWithIgnoreCase("HTTPS://x", "https:"));
  EXPECT_TRUE(EndsWithIgnoreCase("a.AB", ".ab"));
  EXPECT_FALSE(EndsWithIgnoreCase("b", "ab"));
}

TEST(Text, RepairsBrokenUtf8) {
  // Each broken byte gets its own U+FFFD, so the cut E4 B8 turns into two of them.
  const struct {
    std::string_view text, repaired;
  } cases[] = {
      {"plain", "plain"},
      {"\xE4\xB8\xAD\xF0\x9F\x98\x80", "中😀"},
      {"a\xE4\xB8", "a\uFFFD\uFFFD"},              // cut inside a character
      {"\x80z", "\uFFFDz"},                        // a continuation without its lead
      {"\xC0\xAF", "\uFFFD\uFFFD"},                // a longer form than needed
      {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},      // half a surrogate pair
      {"\xF5\x80\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(RepairUtf8(std::string(c.text)), c.repaired);
    EXPECT_EQ(IsValidUtf8(c.text), c.text == c.repaired);
  }
}

TEST(Text, CountsAndCutsInUtf16Units) {
  constexpr std::string_view text = "a中😀b";
  // The emoji takes two units and the other three characters one each, which makes 5.
  EXPECT_EQ(Utf16Length(text), 5u);
  EXPECT_EQ(ToUtf16(text), u"a中😀b");
  EXPECT_EQ(ToUtf8(u"a中😀b"), text);
  EXPECT_EQ(ToUtf8(std::u16string{u'a', 0xD83D}), "a\uFFFD");
  EXPECT_EQ(ToUtf8(ToUtf32(text)), text);
  EXPECT_EQ(Utf16Part(text, 0, 2), "a中");
  // Units 2 and 3 are the emoji, so a part that ends after unit 2 leaves it out, and one that
  // starts at unit 3 begins with "b".
  EXPECT_EQ(Utf16Part(text, 0, 3), "a中") << "no half of a pair";
  EXPECT_EQ(Utf16Part(text, 0, 4), "a中😀");
  EXPECT_EQ(Utf16Part(text, 1, 1), "中");
  EXPECT_EQ(Utf16Part(text, 3), "b") << "no half of a pair";
  EXPECT_EQ(Utf16Part(text, 9, 3), "");
  EXPECT_EQ(Utf16Part(text, 2, 0), "");
}

TEST(Text, WritesBytesAsHexAndBase64) {
  // One, two and three bytes cover both lengths of padding and none; the last case needs the
  // digits + and /.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF\xFE", "+//+"}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(ToBase64(AsBytes(bytes)), text);
    EXPECT_EQ(AsText(FromBase64(text).value()), bytes);
    EXPECT_EQ(AsText(FromHex(ToHex(AsBytes(bytes))).value()), bytes);
  }
  EXPECT_EQ(ToHex(AsBytes("\x0A\xFF")), "0aff");
  // Refused are short padding, padding without enough data, a digit of the URL alphabet, and data
  // after the padding.
  for (const std::string_view wrong : {"Zg=", "Z===", "====", "Z-==", "Zg==Zg=="}) EXPECT_FALSE(FromBase64(wrong)) << wrong;
  for (const std::string_view wrong : {"0", "0g", "+1"}) EXPECT_FALSE(FromHex(wrong)) << wrong;
}

}  // namespace
