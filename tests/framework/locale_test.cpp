/*
 * Checks a table of texts that is searched by the 32-bit hash of the key, and a parser that splits
 * a sentence into phrases for line breaks. The helpers build the table's raw bytes, and a settings
 * object hands them to the manager, which reads them on Initialize or Reload. Initialize also sets
 * the shared instance, and a failed load leaves the previous language in place. The parser is
 * tried alone with tiny models first, then through the manager.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/bench.h"
#include "framework/locale/localization_manager.h"

namespace zarn::Localization {
namespace {

using testing::ElementsAre;

std::string Number(uint32_t number) { return {reinterpret_cast<const char*>(&number), sizeof number}; }
// A record is the key's hash, the text's length in bytes and the text, so the header takes 8
// bytes.
std::string Record(const std::string& key, const std::string& text) {
  return Number(LocalizationManager::CalculateTagHash(key)) + Number(static_cast<uint32_t>(text.size())) + text;
}

// An absent table stands for data that could not be read; an absent model is allowed.
struct Texts : ILocaleSettings {
  Texts(std::string name, std::optional<std::string> table, std::optional<std::string> model = {})
      : name(std::move(name)), table(std::move(table)), model(std::move(model)) {}
  std::optional<std::string> RawData() const override { return table; }
  std::optional<std::string> BudouDatabase() const override { return model; }
  std::string Language() const override { return name; }

  std::string name;
  std::optional<std::string> table, model;
};

TEST(Localization, FallsBackToTheLanguageBefore) {
  Bench bench;
  // The second record for "a" has the same hash: it is reported, and the first text stays.
  LocalizationManager::Initialize(MakeRef<Texts>("enu", Record("a", "one {0}") + Record("a", "two") + Record("b", "")));
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("rare hash conflict"));
  // Run again after each failed load, to show that the instance still answers in English. An empty
  // text has a tag but does not count as existing, and an unknown key is returned as it is.
  const auto expectEnglish = [] {
    const auto texts = LocalizationManager::Instance();
    ASSERT_TRUE(texts);
    EXPECT_EQ(texts->Language(), "enu");
    EXPECT_EQ(texts->GetStringFormat("a", {7}), "one 7");
    EXPECT_EQ(texts->GetString("b"), "");
    EXPECT_EQ(texts->GetString("none"), "none");
    EXPECT_TRUE(texts->IsTagExist("b"));
    EXPECT_FALSE(texts->IsExist("b"));
  };
  expectEnglish();
  // No data, five bytes where a header needs eight, and a length far beyond the end.
  for (const std::optional<std::string>& broken :
       {std::optional<std::string>(), std::optional<std::string>("short"), std::optional(Number(1) + Number(UINT32_MAX))}) {
    LocalizationManager::Initialize(MakeRef<Texts>("chs", broken));
    EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("Go to fallback enu"));
    expectEnglish();
  }
}

TEST(Localization, FindsTextsByTheHashOfTheirKeys) {
  Bench bench;
  const std::string whole = Record("图标.😀", "图") + Record("empty", "");
  // Of the last text 4 bytes remain: one character of 3 bytes and the first byte of the next,
  // which becomes U+FFFD.
  LocalizationManager texts(MakeRef<Texts>("chs", whole + Record("cut", "图标").substr(0, 8 + 4)));  // inside a character
  ASSERT_TRUE(texts.Reload());
  EXPECT_EQ(texts.GetString("图标.😀"), "图");
  EXPECT_EQ(texts.GetString("cut"), "图\uFFFD");
  const uint32_t empty = LocalizationManager::CalculateTagHash("empty");
  const struct {
    uint32_t tag;
    std::optional<std::string> text;
    bool exists;
  } cases[] = {
      {LocalizationManager::CalculateTagHash("图标.😀"), "图", true}, {empty, std::to_string(empty), false}, {1, {}, false}};
  for (const auto& [tag, text, exists] : cases) {
    // Starts as the opposite of the expected answer, so the call must really set it.
    bool found = !text;
    EXPECT_EQ(texts.GetString(tag, found), text);
    EXPECT_EQ(found, text.has_value());
    EXPECT_EQ(texts.IsTagExist(tag), found);
    EXPECT_EQ(texts.IsExist(tag), exists);
  }
}

TEST(Localization, BreaksLinesBetweenPhrases) {
  BudouXParser parser;
  // Without a model there are no phrases at all, not even the whole text.
  EXPECT_THAT(parser.Parse("今天"), ElementsAre());
  // The weights add up to 7, and minus half of it is rounded down. Before the last character the
  // score is 4 - 4 = 0, and a break needs more than 0.
  parser.LoadModel(R"({"UW4": {"天": 3}, "BW2": {"天是": 4}, "TW4": {"是晴天": -1}, "UW9": {"x": 1}})");  // base -4
  EXPECT_THAT(parser.Parse("今"), ElementsAre("今"));
  EXPECT_THAT(parser.Parse("今天是"), ElementsAre("今天是"));
  parser.LoadModel(R"({"UW4": {"天": 3}, "BW2": {"天是": 2}})");  // base -3: exactly half breaks nothing
  EXPECT_THAT(parser.Parse("今天是"), ElementsAre("今天是"));
  // UW3 looks at the character before the gap and BW2 at both sides, so the last gap scores 3 + 2
  // - 3 = 2.
  parser.LoadModel(R"({"UW3": {"天": 3}, "BW2": {"天是": 2}})");
  EXPECT_THAT(parser.Parse("今天是"), ElementsAre("今天", "是"));

  parser.LoadModel(R"({"BW2": {"😀": 9}})");  // its two halves in UTF-16
  EXPECT_THAT(parser.Parse("a😀by"), ElementsAre("a😀by")) << "never inside a character";

  // Both digits score 9 - 5 = 4, but the gap between them is skipped.
  parser.LoadModel(R"({"UW4": {"2": 9}})");
  EXPECT_THAT(parser.Parse("造成22点"), ElementsAre("造成", "22点")) << "never inside a number";

  LocalizationManager texts(MakeRef<Texts>("chs", Record("a", "b"), R"({"UW3": {"天": 3}, "BW2": {"天是": 2}})"));
  ASSERT_TRUE(texts.Reload());
  // The last phrase is followed by a zero-width space as well.
  EXPECT_EQ(texts.BudouXlize("今天是"), "<nobr>今天</nobr>\u200B<nobr>是</nobr>\u200B");
  Bench bench;
  // A model of the wrong shape costs only the line breaks: the texts load, and the sentence comes
  // back unchanged.
  LocalizationManager damaged(MakeRef<Texts>("chs", Record("a", "b"), R"({"UW3": {"天": 3}, "BW2": 0})"));
  EXPECT_TRUE(damaged.Reload());
  EXPECT_EQ(damaged.BudouXlize("今天是"), "今天是");
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("phrases of chs"));
}

}  // namespace
}  // namespace zarn::Localization
