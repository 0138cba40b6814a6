/*
 * Tests how a parameter text such as "a=1;b=2" is split, typed, converted, merged and written
 * back. A ParamSet holds a value as text until a getter converts it, and may then store the
 * converted value in place of the text, so the order of the getter calls is part of what is
 * tested. ParamSetForSerialize reads the same texts but leaves them as they are, and
 * ParamSetTypeHint supplies readable names for values. Failed conversions return the caller's
 * default and may report an error, which the tests collect through the bench.
 */
#include "math/support/param_set.h"

#include <gtest/gtest.h>

#include <limits>

#include "math/online_battle.h"
#include "math/physics/layer_helper.h"
#include "math/support/param_set_for_serialize.h"
#include "math/support/param_set_type_hint.h"

namespace zarn {
namespace {

using GamePlay::ParamSetForSerialize;
using GamePlay::ParamSetTypeHint;

class ParamSetTest : public testing::Test {
 protected:
  // GoogleTest builds a new fixture for each test, so errors don't carry over. TakeErrors also
  // empties the store: later checks see just what came after the last call.
  Bench bench;
};

TEST_F(ParamSetTest, ReadsTexts) {
  // Empty pieces, pieces without "=" and pieces with an empty key are dropped. The first "=" ends
  // the key, so "a=b=c" gives a the value "b=c". Line breaks separate like ";", spaces stay, and a
  // repeated key takes the last value but keeps its first place.
  const std::pair<const char*, const char*> cases[] = {
      {"a=1;;b=2", "a=1;b=2"},
      {"a;=1", ""},
      {"a=", "a="},
      {"a=b=c", "a=b=c"},
      {"", ""},
      {" a = 1", " a = 1"},
      {"a=1\r\nb=2\nc=3", "a=1;b=2;c=3"},
      {"a=1;b=2;a=3", "a=3;b=2"},
  };
  for (const auto& [text, same] : cases) {
    EXPECT_EQ(ParamSet(text).ToString(), same);
    EXPECT_EQ(ParamSetForSerialize(text).ToString(), same);
  }
  EXPECT_EQ(ParamSet(" a = 1").GetI(" a "), 1);
}

TEST_F(ParamSetTest, TheFirstWhoAsksDecidesOnTheKind) {
  ParamSet set("a=3;b=0.1;c=0.1;d=1.5F");
  // A successful read replaces the stored text with its result, and GetS turns it back into text.
  EXPECT_EQ(set.GetI("a"), 3);
  EXPECT_EQ(set.Get("a").GetKind(), Any::Kind::Int);
  EXPECT_EQ(set.GetS("a"), "3");
  EXPECT_EQ(set.Get("a").GetKind(), Any::Kind::Text);

  // Order matters here: b is read as Fp first and keeps that exact value, while c becomes a float
  // first, so its Fp carries the float's rounding of 0.1.
  EXPECT_EQ(set.GetFp("b"), Fp::Convert("0.1"));
  EXPECT_EQ(set.GetF("b"), 0.1f);
  EXPECT_EQ(set.Get("b").GetKind(), Any::Kind::Fp) << "an Fp stays";
  EXPECT_EQ(set.GetF("c"), 0.1f);
  EXPECT_EQ(set.GetFp("c"), Fp(0.1f)) << "now it comes from the float";
  EXPECT_EQ(set.GetF("d"), 1.5f);
  EXPECT_EQ(ParamSet("d=1.5F").GetFp("d"), Fp(1.5));

  ParamSet fixed("a=3");
  // With the switch off a read still converts but stores nothing. A clone starts with the switch
  // on again.
  fixed.AutoUpdateValueTypes = false;
  EXPECT_EQ(fixed.GetI("a"), 3);
  EXPECT_EQ(fixed.Get("a").GetKind(), Any::Kind::Text);
  EXPECT_TRUE(fixed.Clone()->AutoUpdateValueTypes);
}

TEST_F(ParamSetTest, ConvertsBetweenKinds) {
  ParamSet set;
  // None of the expected results is 77, so each of them shows that a conversion took place and not
  // the default.
  const auto asInt = [&](Any value) {
    set.Set("x", value);
    return set.GetI("x", 77);
  };
  const double infinity = std::numeric_limits<double>::infinity();
  EXPECT_EQ(asInt(3.99), 3);
  EXPECT_EQ(asInt(-3.99), -3);
  EXPECT_EQ(asInt(std::numeric_limits<double>::quiet_NaN()), 0);
  // Both infinities give the smallest int, whatever their sign, and NaN gives 0.
  EXPECT_EQ(asInt(infinity), INT32_MIN);
  EXPECT_EQ(asInt(-infinity), INT32_MIN);
  EXPECT_EQ(asInt(true), 1);
  // Fp rounds down, so -0.5 becomes -1, whereas the double -3.99 above is cut towards zero to -3.
  EXPECT_EQ(asInt(Fp(-0.5)), -1);
  EXPECT_EQ(asInt(nullptr), 0);
  EXPECT_EQ(asInt(int64_t{5}), 5);
  set.Set("x", true);
  EXPECT_EQ(set.GetS("x"), "True");
  EXPECT_EQ(set.GetI("missing", 9), 9);
  EXPECT_EQ(set.GetFp2("x"), Fp2());
}

TEST_F(ParamSetTest, WhatCantBeConvertedGivesTheDefault) {
  ParamSet set("a=1.5;b=true;c=x");
  // A failed read leaves the stored text alone, which the ToString check below relies on.
  EXPECT_EQ(set.GetI("a", 7), 7);
  EXPECT_EQ(set.GetI("b", 7), 7);
  EXPECT_EQ(set.GetF("c", 7), 7);
  EXPECT_EQ(set.GetFp("c", 7), 7);
  EXPECT_EQ(set.ToString(), "a=1.5;b=true;c=x");
  EXPECT_NE(bench.TakeErrors().find("Error fetching int value via key: a, original  Key: a || Val: 1.5  (text)"),
            std::string::npos);

  set.Set("v", Fp2(1, 2));
  EXPECT_EQ(set.GetFp2("v"), Fp2(1, 2));
  // Unlike the failed text reads above, this one overwrites the value: the pair is gone and 7 is
  // stored.
  EXPECT_EQ(set.GetFp("v", 7), 7);
  EXPECT_EQ(bench.TakeErrors(), "UnHandled Type: Fp2\n");
  EXPECT_EQ(set.Get("v").ToFp(), Fp(7)) << "and the default stays";
}

TEST_F(ParamSetTest, NumbersCanBeTakenInTheirWords) {
  using Union = ParamSet::Union;
  ParamSet set("text=5");
  set.Set("pair", Union(Fp2(1, -1)));
  set.Set("number", -3);
  EXPECT_EQ(set.GetFp2("pair"), Fp2(1, -1));
  EXPECT_EQ(set.GetUnion("pair"), Union(Fp2(1, -1)));
  EXPECT_EQ(set.GetUnion("pair").ToString(), "<1, -1>");
  EXPECT_EQ(set.GetUnion("number").Int(), -3);
  // As 32 bits -3 is 0xfffffffd; widening it with its sign would set the upper bits too.
  EXPECT_EQ(set.GetUnion("number")._raw0, 0xfffffffdu) << "the rest of the word is empty";
  EXPECT_EQ(set.GetUnion("text"), Union());
  EXPECT_EQ(set.GetUnion("missing").Type, ParamSet::ValueType::None);
  EXPECT_EQ(set.ParamList[0].ObjectVal().ToText(), "5");
  EXPECT_TRUE(set.ParamList[1].ObjectVal().IsNone());
  Union unknown;
  // 9 is no known kind, and boxing must throw instead of returning some value.
  unknown.Type = static_cast<ParamSet::ValueType>(9);
  EXPECT_THROW(unknown.Box(), NotImplementedError);
}

TEST_F(ParamSetTest, FloatsAreReported) {
  ParamSet set;
  set.SetObj("f", 0.5f);
  OnlineBattle battle;
  // The battle object alone switches the online mode on, so the first SetObj reports nothing. The
  // second reports but still stores its value.
  set.SetObj("f", 0.25f);
  EXPECT_EQ(bench.TakeErrors(), "Should not Set float value during Online mode.\n");
  EXPECT_EQ(set.Get("f").ToDouble(), 0.25);
}

TEST_F(ParamSetTest, TakesJson) {
  ParamSet set;
  const Json values = Json::Parse(R"({"i":3,"f":0.1,"s":"x","b":true,"o":{"z":1}})");
  for (const auto& [key, value] : values.Members()) set.Set(key, value);
  // 0.1 is stored as a float and printed with a double's digits, which shows the rounding.
  EXPECT_EQ(set.ToString(), R"(i=3;f=0.10000000149011612;s=x;b=True;o={"z":1})");
  // A whole number beyond 32 bits is refused, not cut.
  EXPECT_THROW(set.Set("i", Json(int64_t{1} << 40)), Error);
}

TEST_F(ParamSetTest, SetsOfSets) {
  const Ref<ParamSet> set = MakeRef<ParamSet>("a=1;b=x");
  set->Set("v", Fp2(1, 2));
  EXPECT_EQ(set->ToString(), "a=1;b=x;v=<1, 2>");
  EXPECT_EQ(ParamSet::FromObject(set).Get(), set.Get());
  EXPECT_EQ(ParamSet::FromObject("").Get(), nullptr);
  EXPECT_EQ(ParamSet::FromObject(5).Get(), nullptr);
  ParamSet other("b=0;c=1");
  // Keys that exist keep their place and take the new value, so b stays first; the others are
  // appended in the order of the source.
  other.MergeFrom(Ptr<ParamSet>(set.Get()));
  EXPECT_EQ(other.ToString(), "b=x;c=1;a=1;v=<1, 2>");
  other.CopyFromObject("z=1");
  EXPECT_EQ(other.ToString(), "z=1");
  other.CopyFromObject(5);
  EXPECT_EQ(other.ToString(), "");
}

TEST_F(ParamSetTest, Enumerations) {
  using Layer = LayerHelper::ObjectLayer;
  ParamSet set("a=Solid;b=11;c=Solid, Water;d=solid");
  // A text may hold a name, a number or a list of names whose values are joined by "or": 10 | 4 is
  // 14. Case counts, so "solid" throws.
  EXPECT_EQ(set.GetEnum("a", Layer::Default), Layer::Solid);
  EXPECT_EQ(set.GetEnum("b", Layer::Default), Layer::Passable);
  EXPECT_EQ(static_cast<int>(set.GetEnum("c", Layer::Default)), 10 | 4);
  EXPECT_EQ(set.GetEnum("z", Layer::Wind), Layer::Wind);
  EXPECT_THROW(set.GetEnum("d", Layer::Default), ArgumentError);
  EXPECT_THROW(set.GetEnum("a", nullptr, 0), ArgumentError) << "scripts may give no type";
  set.Set("e", 12.0);
  EXPECT_EQ(set.GetEnum("e", Layer::Default), Layer::GUIInput);
  EXPECT_EQ(set.Get("e").GetKind(), Any::Kind::Double);
}

TEST_F(ParamSetTest, AuthoredSetsReadTheirTextsEachTime) {
  const ParamSetForSerialize set("a=3;b=1.5F;c=1,234.5;d=(2);e=");
  EXPECT_EQ(set.GetI("a"), 3);
  // The suffix F is refused by GetF here, though ParamSet's GetF takes it; GetFp accepts it in
  // both.
  EXPECT_EQ(set.GetF("b", 7), 7);
  EXPECT_EQ(set.GetFp("b"), Fp(1.5));
  // Commas between digits are skipped, and parentheses make a number negative.
  EXPECT_EQ(set.GetF("c"), 1234.5f);
  EXPECT_EQ(set.GetF("d"), -2);
  EXPECT_EQ(set.GetFp("e", 7), 7);
  EXPECT_EQ(set.Get("z"), std::nullopt);
}

TEST_F(ParamSetTest, HintsTranslateSelections) {
  ParamSetTypeHint hint("Move");
  // The last text pairs shown names with stored values, and translation goes from value to name. A
  // value without a name comes back unchanged.
  hint.AddRequiredParam("speed", "", ParamSetTypeHint::DataType::SelectionOnly, "1", "", "Low=1;High=2")
      .AddOptionalParam("who", "", ParamSetTypeHint::DataType::ActorFind);
  EXPECT_EQ(hint.Find("speed")->TryTranslateValue("2"), "High");
  EXPECT_EQ(hint.Find("speed")->TryTranslateValue("3"), "3");
  EXPECT_EQ(hint.Find("who")->Key, "who");
  EXPECT_EQ(hint.Find("z"), nullptr);
  const std::string names = ParamSetTypeHint::RecommandEnumNames(&TypeOf<ParamSetTypeHint::DataType>());
  EXPECT_TRUE(names.starts_with("Int=Int;Float=Float;String=String;")) << names;
  EXPECT_EQ(ParamSetTypeHint::RecommandEnumNames(nullptr), "");
}

}  // namespace
}  // namespace zarn
