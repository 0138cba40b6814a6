/*
 * Checks value helpers that need no script: configuration cells looked up by name, the choice of a
 * platform's preset, input commands that report changes, and text written into a buffer of fixed
 * size.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

#include "engine/bench.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "host/analysis/mutable_string.h"
#include "host/commands/command_manager.h"
#include "host/values/config_data_manager.h"

namespace zarn {
namespace {

using testing::ElementsAre;

TEST(SimpleConfig, FindsCells) {
  Bench bench;
  // The table's four names make rows of four cells: the first row is sword, 1, x, 9 and the second
  // bow, 2, an empty cell, 8.
  const auto object = Bench::Make(R"({components: [{$type: "SimpleConfig", ListSet: [
    {SetName: "List", SetType: "List", Datas: ["a", "b"]},
    {SetName: "Map", Names: ["hp", "tint"], Datas: ["70", "#f00"]},
    {SetName: "Table", SetType: "Table", Names: ["Key", "Item1", "Item2", "Item4"],
     Datas: ["sword", "1", "x", "9", "bow", "2", "", "8"]}]}]})");
  const auto config = object->GetComponent<SimpleConfig>();
  EXPECT_EQ(config->GetStr("1"), "b");
  EXPECT_EQ(config->GetInt("hp"), 70);
  EXPECT_EQ(config->GetInt("Map", "hp"), 70);
  // A missing name gives -1 as a number, as does the empty cell read further down.
  EXPECT_EQ(config->GetInt("mp"), -1);
  EXPECT_EQ(config->GetColor("tint"), Color(1, 0, 0));
  EXPECT_EQ(config->GetStr("Item1", "bow"), "2");
  EXPECT_EQ(config->GetStr("bow", "Item1"), "2");
  EXPECT_EQ(config->GetStr("Table", "Item4", "sword"), "9");
  EXPECT_EQ(config->GetRowIndex("Table", "Item1", "2"), 1);
  // The list counts up from Item1 and stops at the missing Item3, so Item4 is left out, though the
  // column count below includes it.
  EXPECT_THAT(config->GetRowList("Table", 0, "Item"), ElementsAre("1", "x"));
  EXPECT_EQ(config->GetColArrayCount("Table", "Item"), 3);
  EXPECT_EQ(config->GetCellInt("Table", 1, "Item2"), -1);
  EXPECT_EQ(config->RowCount("Map"), 0);
}

TEST(PlatformCriteria, FallsBackToAndroid) {
  using Moxa::Platform;
  PlatformCriteria criteria;
  EXPECT_FALSE(criteria.Preset());
  criteria.entries = {{Platform::Unknown, false}, {Platform::Windows, false}};
  EXPECT_EQ(criteria.Preset()->Platform, Platform::Unknown);
  // Android wins even as the last entry; without it the Unknown entry was taken.
  criteria.entries.push_back({Platform::Android, true});
  EXPECT_EQ(criteria.Preset()->Platform, Platform::Android);
}

TEST(CommandManager, TellsOfChangesOnly) {
  Bench bench;
  const auto manager = GameObject::Create()->AddComponent<CommandManager>();
  manager->Init();
  manager->InputPressStateChanged.Add([](InputCmd command, bool pressed, Vector2) {
    Bench::Note((pressed ? "+" : "-") + std::to_string(static_cast<int>(command)));
  });
  manager->InputDirChanged.Add([](InputCmd, Vector2 direction) { Bench::Note(Format("{0}", direction.x)); });
  for (int i = 0; i < 2; ++i) manager->ResolveInput(InputCmd::Attack, true, {});
  // 1.000001 is close enough to 1 to count as no change, so three calls give two directions.
  for (const float x : {1.0f, 1.000001f, 0.7f}) manager->ResolveInput(InputCmd::Move, true, {x, 0});
  EXPECT_EQ(Bench::TakeNotes(), "+1 +15 1 0.7");
  manager->ResetInput();
  // The direction from before the reset is not announced again.
  manager->ResolveInput(InputCmd::Move, true, {0.7f, 0});
  EXPECT_EQ(Bench::TakeNotes(), "-1 -15 0");
  EXPECT_THROW(manager->ResolveInput(InputCmd::Dynamic, true, {}), KeyNotFoundError);
  manager->Toggle(false);
  EXPECT_EQ(Bench::TakeNotes(), "-1 -15 0");
  manager->ResolveInput(InputCmd::Attack, false, {});
  EXPECT_EQ(Bench::TakeNotes(), "");
}

TEST(MutableString, WritesNumbersInPlace) {
  using Analysis::MutableString;
  MutableString text(64);
  const auto show = [&](auto... arguments) {
    text.Append(arguments...);
    // The raw buffer can be longer than the text, so only the written part is taken.
    const std::u16string written = text.CurrentRaw().substr(0, static_cast<size_t>(text.Length()));
    text.SetLength(0);
    return ToUtf8(written);
  };
  EXPECT_EQ(show(7, 3), "007");
  // The sign stands outside the padded width of three.
  EXPECT_EQ(show(-7, 3, u' '), "-  7");
  EXPECT_EQ(show(std::numeric_limits<int64_t>::min()), "-9223372036854775808");
  // Rounding may carry into the whole part, as 0.999 gives 1.00. Halves go away from zero, and
  // 12.3456 asked for five decimals still gets two.
  const struct {
    float value;
    int32_t decimals, pad;
    const char* text;
  } floats[] = {{3.14159f, 2, 0, "3.14"},  {0.999f, 2, 0, "1.00"},
                {5.5f, 2, 2, "05.50"},     {-1.5f, 1, 0, "-1.5"},
                {2.5f, 0, 0, "3"},         {-2.5f, 0, 0, "-3"},
                {12.3456f, 5, 0, "12.35"}, {std::numeric_limits<float>::infinity(), 2, 0, "+∞"}};
  for (const auto& c : floats) EXPECT_EQ(show(c.value, c.decimals, c.pad), c.text);

  MutableString small(4, true);
  EXPECT_EQ(small.Finalize(), u"");
  // After "ab" two places are left, so "cde" is dropped whole and not cut, and Finalize gives the
  // full capacity with zeros at the end. Without the second argument an overflow throws.
  small.Append("ab").Append("cde");
  EXPECT_EQ(small.Finalize(), std::u16string(u"ab\0\0", 4));
  MutableString strict(4);
  EXPECT_THROW(strict.Append("abcde"), ArgumentOutOfRangeError);
  EXPECT_THROW(MutableString(1), ArgumentError);
}

}  // namespace
}  // namespace zarn
