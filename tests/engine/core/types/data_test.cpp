/*
 * Fills a Hero from JSON text with DataReader, writes it back with DataWriter and compares the
 * results. References to other objects go through callbacks: the fixture resolves names for the
 * reader, and the round trip gives the writer the same names. Wrong data doesn't stop the reading;
 * the problems pile up in the reader until ThrowProblems reports them in one error. The last tests
 * compare two objects through their dumps, whose first difference is named by its path.
 */
#include <gtest/gtest.h>

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "engine/core/types/heroes.h"

using namespace zarn;
using namespace zarn::Moxa::Battle;

namespace {

// The seed is the largest uint64_t, which a double can't hold exactly, so it checks that whole
// numbers aren't read through one.
constexpr const char* heroData = R"({
  "name": "Ada",
  "level": 3,
  "seed": 18446744073709551615,
  "mana": 0.1,
  "position": [1.5, -0.25],
  "mode": "Run",
  "rank": 1,
  "stats": {"hp": 5, "levels": [7]},
  "point": [0.5, 2],
  "screen": "3x4",
  "extra": {"any": ["thing", 1.50]},
  "anything": {"$type": "Stats", "hp": 2},
  "history": [{"hp": 1}, {}],
  "byName": {"z": {"hp": 1}, "a": {"hp": 2}},
  "titles": {"10": "ten", "-1": "minus"},
  "perMode": {"Run": 1, "7": 2},
  "bonus": 4,
  "corners": [9],
  "weapon": {"$type": "Sword", "damage": 2.5, "name": "Sting"},
  "bag": [{"count": 2}, {"$type": "Sword"}],
  "slots": [{"index": 3, "item": {"count": 8}}],
  "enemy": "@Grace",
  "shared": "Item/Ring",
  "Power": 4,
  "Stance": "Run"
})";

struct DataTest : testing::Test {
  DataReader reader{"hero.json"};
  Own<Hero> grace = MakeOwn<Hero>("Grace");
  Own<Item> ring = MakeOwn<Item>();
  Hero hero;

  DataTest() {
    // The reader strips the @ before it asks, so "@Grace" arrives as "Grace". An empty Any means
    // that nothing was found.
    reader.findObject = [this](std::string_view name, const Type& wanted) {
      return name == "Grace" && wanted.Name() == "Hero" ? Any(grace.Get()) : Any();
    };
    reader.findAsset = [this](std::string_view path, const Type&) { return path == "Item/Ring" ? Any(ring.Get()) : Any(); };
  }

  std::string Problems(const std::string& text) {
    reader.Fill(hero, Json::Parse(text, Json::Mode::Lenient));
    try {
      reader.ThrowProblems();
    } catch (const DataError& error) {
      return error.what();
    }
    return "";
  }
};

TEST_F(DataTest, EveryKindOfFieldIsRead) {
  ASSERT_EQ(Problems(heroData), "");
  EXPECT_EQ(hero.name, "Ada");
  EXPECT_EQ(hero.seed, 18446744073709551615u);
  // Fp counts in steps of 1/2^32: 0.1 * 2^32 is 429496729.6, and the fraction is cut off.
  EXPECT_EQ(hero.mana, Fp::RawFp(429496729));
  EXPECT_EQ(hero.position.y, Fp::RawFp(-1073741824));
  EXPECT_EQ(hero.mode, Mode::Run);
  EXPECT_EQ(hero.rank, Hero::High);
  EXPECT_EQ(hero.stats.hp, 5);
  EXPECT_EQ(hero.stats.speed, Fp(1));
  EXPECT_EQ(hero.stats.levels, std::vector<int>{7});
  EXPECT_EQ(hero.point.y, 2);
  EXPECT_EQ(hero.screen.height, 4);
  EXPECT_EQ(hero.extra.Write(), R"({"any":["thing",1.50]})");
  EXPECT_EQ(GetMember(hero.anything, "hp").ToInt(), 2);
  EXPECT_EQ(hero.history.at(1).hp, 100);
  EXPECT_EQ(hero.byName.EntryAt(0).first, "z");
  EXPECT_EQ(hero.titles.at(-1), "minus");
  EXPECT_EQ(hero.perMode.at(Mode::Default), 2);
  EXPECT_EQ(hero.bonus, 4);
  EXPECT_EQ(hero.corners[0], 9);
  // One number is given for three corners, so the other two keep their defaults.
  EXPECT_EQ(hero.corners[1], 2);
  EXPECT_EQ(Cast<Sword>(hero.weapon)->damage, Fp::RawFp(10737418240));
  EXPECT_EQ(hero.bag.at(0)->count, 2);
  EXPECT_TRUE(Cast<Sword>(hero.bag.at(1)));
  EXPECT_EQ(hero.slots.at(0).item->count, 8);
  EXPECT_EQ(hero.enemy, grace);
  EXPECT_EQ(hero.shared, ring);
  EXPECT_EQ(hero.Power(), 8);
  EXPECT_EQ(hero.Stance(), Mode::Run);
  EXPECT_EQ(hero.weight, 70);
}

TEST_F(DataTest, WhatIsWrittenReadsBackEqual) {
  ASSERT_EQ(Problems(heroData), "");
  hero.mana = Fp::RawFp(123456789012345);  // has no short digits
  DataWriter writer;
  // The names must be ones that findObject and findAsset of the fixture understand, or the copy
  // couldn't find grace and ring again.
  writer.nameObject = [&](const Object& object) {
    return &object == grace.Get() ? "@Grace" : &object == ring.Get() ? "Item/Ring" : "";
  };
  const Json written = writer.Write(hero);
  Hero copy;
  reader.Fill(copy, Json::Parse(written.Write()));
  reader.ThrowProblems();
  EXPECT_EQ(copy.mana, hero.mana);
  EXPECT_EQ(FirstDifference(writer.Write(copy), written), "");
  // The hero's power is 8 and the copy's is 0, since Power isn't written; the dumps are equal
  // because they leave it out.
  EXPECT_EQ(FirstDifference(Dump(&copy), Dump(&hero)), "");
  EXPECT_FALSE(written.Has("frames"));
  EXPECT_FALSE(written.Has("Power"));
  EXPECT_EQ(written["Stance"], Json("Run"));
  writer.writesNumbers = true;
  EXPECT_EQ(writer.Write(hero)["Stance"], Json(5));
}

TEST_F(DataTest, MistakesAreCollectedWithFileAndLine) {
  EXPECT_EQ(Problems(R"({
  "levle": 3,
  "mode": "Fly",
  "level": 1.5,
  "small": 256,
  "stats": {"hp": "many"},
  "weapon": {"$type": "Hero"},
  "bag": [{"$type": "Axe"}],
  "enemy": "@Nobody",
  "enemy2": 1,
  "worker": 1,
  "position": [1],
  "Power": "x",
  "fixed": 1, "screen": "wide",
  "name": "Ada"
})"),
            R"(hero.json:2: Moxa.Battle.Hero has no field levle
hero.json:3: text "Fly" can't become zarn::Moxa::Battle::Mode
hero.json:4: this must be a whole number
hero.json:5: long 256 doesn't fit into 8 bits
hero.json:6: an integer expected, found "many"
hero.json:7: Moxa.Battle.Hero is no Moxa.Battle.Item
hero.json:8: there is no type Axe
hero.json:9: there is no Moxa.Battle.Hero @Nobody
hero.json:10: Moxa.Battle.Hero has no field enemy2
hero.json:11: Moxa.Battle.Hero has no field worker
hero.json:12: a pair of numbers is missing
hero.json:13: an integer expected, found "x"
hero.json:14: Moxa.Battle.Hero.fixed can't be set
hero.json:14: a size like 3x4 is missing)");
  // The name stands after all the mistakes, so reading went on past each of them.
  EXPECT_EQ(hero.name, "Ada");
}

TEST_F(DataTest, AnExistingRecordKeepsWhatTheDataLacks) {
  Stats stats{.hp = 3, .speed = 7, .levels = {1, 2, 3}};
  reader.Fill(stats, Json::Parse(R"({"levels": [9]})"));
  // A list is replaced as a whole: {1, 2, 3} becomes {9}, not {9, 2, 3} as an array would.
  EXPECT_EQ(stats, (Stats{.hp = 3, .speed = 7, .levels = {9}}));
}

TEST_F(DataTest, ObjectsAreCreatedByTheirType) {
  Ref<Item> item = reader.Create<Item>(Json::Parse(R"({"$type": "Sword", "count": 3})"));
  EXPECT_EQ(item->count, 3);
  EXPECT_TRUE(Cast<Sword>(item));
  // Without $type neither the data nor the call says what to create, so nothing is returned and
  // the problem is noted instead of thrown.
  EXPECT_TRUE(reader.Create(Json::Parse(R"({"count": 3})")).IsNone());
  EXPECT_EQ(reader.Problems().at(0).ToString(), "hero.json:1: a $type is missing");
}

TEST_F(DataTest, TheFirstDifferenceIsNamed) {
  Hero other;
  EXPECT_EQ(FirstDifference(Dump(&hero), Dump(&other)), "");
  other.frames = 1;
  EXPECT_EQ(FirstDifference(Dump(&hero), Dump(&other)), "frames: 0 against 1");
  other.stats.levels = {1, 3};
  // frames still differs, but Hero declares stats before it, and the first difference in that
  // order is named.
  EXPECT_EQ(FirstDifference(Dump(&hero), Dump(&other)), "stats.levels[1]: 2 against 3");
  hero.weapon = MakeOwn<Item>();
  EXPECT_EQ(FirstDifference(Dump(&hero), Dump(&hero)), "");
}

TEST_F(DataTest, ADumpNamesReferencesAndEndsInCycles) {
  hero.enemy = grace.Get();
  // The two heroes now refer to each other. A Ptr is dumped as the name of its type, which ends
  // the cycle, while a Ref shows its fields.
  grace->enemy = &hero;
  hero.shared = Ref<Item>(ring);
  hero.bag.push_back(nullptr);
  const Json dump = Dump(&hero);
  EXPECT_EQ(dump["enemy"], Json("a Moxa.Battle.Hero"));
  EXPECT_EQ(dump["shared"]["count"], Json(1));
  EXPECT_EQ(dump["bag"], Json::List({nullptr}));
}

}  // namespace
