/*
 * Uses the classes of heroes.h and oddities.h by name, the way scripts would: it looks types up,
 * gets and sets members, calls methods and creates objects. Values travel as Any and are converted
 * to the type of the field or parameter on the way in; the tests then look at the C++ object
 * itself or read the value back. Failed lookups and conversions surface as errors, whose exact
 * texts are checked. Many expected numbers follow from defaults in those headers, so a change
 * there shows up here.
 */
#include "engine/core/type.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "engine/core/callables.h"
#include "engine/core/types/heroes.h"

using namespace zarn;
using namespace zarn::Moxa::Battle;
using testing::ElementsAre;

namespace {

// gtest builds a new fixture for each test, so hero starts each time at level 1. self refers to
// the same object, not a copy.
struct TypeTest : testing::Test {
  Own<Hero> hero = MakeOwn<Hero>("Ada");
  Any self = Any(hero.Get());

  // Joins the kind of the error and its message, or gives "none" if action returns. Exceptions
  // that don't derive from zarn::Error pass through and fail the test.
  std::string Error(auto&& action) {
    try {
      action();
    } catch (const zarn::Error& error) {
      return std::string(error.Kind()) + ": " + error.what();
    }
    return "none";
  }
};

TEST_F(TypeTest, TypesAreFoundByNameAndObject) {
  const Type& type = GetType("Moxa.Battle.Hero");
  EXPECT_EQ(FindType("Hero"), &type);
  EXPECT_EQ(TypeOf(*hero), &type);
  EXPECT_EQ(&TypeOf<Hero>(), &type);
  EXPECT_EQ(type.Name(), "Hero");
  EXPECT_EQ(type.Namespace(), "Moxa.Battle");
  EXPECT_EQ(GetType("Slot").fullName, "Moxa.Battle.Hero.Slot");
  EXPECT_EQ(FindType("Cache"), nullptr);
  EXPECT_TRUE(GetType("Sword").Is(GetType("Item")));
  EXPECT_FALSE(GetType("Item").Is(GetType("Sword")));
  EXPECT_EQ(Error([] { GetType("Villain"); }), "TypeError: there is no type Villain");
}

// A class that only this file knows counts as its nearest base in the table.
class Excalibur : public Sword {};

TEST_F(TypeTest, UnknownClassesCountAsTheirBase) {
  Excalibur sword;
  EXPECT_EQ(TypeOf(sword), &GetType("Sword"));
  EXPECT_EQ(GetMember(Any(&sword), "name").ToText(), "item");
}

TEST_F(TypeTest, ObjectsHaveTheFieldsOfRecordsThatTheyDeriveFrom) {
  Excalibur sword;
  // Wear has no virtual methods and is no Object, so its field has to be reached through the
  // Sword. scratches goes from 2 to 3.
  SetMember(Any(&sword), "scratches", GetMember(Any(&sword), "scratches").ToInt() + 1);
  EXPECT_EQ(sword.scratches, 3);
}

TEST_F(TypeTest, FieldsOfEveryKindKeepTheirValue) {
  Own<Item> item = MakeOwn<Item>();
  // Each value goes in through SetMember and must come back with the same description, though the
  // field's type may differ: mode takes 5 and gives 5 for Mode::Run.
  const std::pair<const char*, Any> cases[] = {
      {"name", "Grace"},
      {"level", 7},
      {"id", int64_t{1} << 60},
      {"small", 200},
      {"size", 0.25f},
      {"weight", 0.1},
      {"isAlive", false},
      {"mana", Fp(9)},
      {"position", Fp2{Fp(1), Fp(2)}},
      {"mode", 5},
      {"rank", 1},
      {"bonus", 3},
      {"anything", "x"},
      {"corners", AnyList{4, 5, 6}},
      {"shared", Any(Ref<Item>(item))},
      {"enemy", self},
      {"default", 8},
      {"label", "of the base"},
      {"total", 12},
  };
  for (const auto& [name, value] : cases) {
    SetMember(self, name, value);
    const Any result = GetMember(self, name);
    EXPECT_EQ(result.Describe(), value.Describe()) << name;
  }
  EXPECT_EQ(hero->id, int64_t{1} << 60);
  EXPECT_EQ(hero->mode, Mode::Run);
  EXPECT_EQ(hero->position.y, Fp(2));
  EXPECT_EQ(hero->shared, item);
  EXPECT_EQ(hero->enemy, hero);
  EXPECT_EQ(hero->label, "of the base");
  EXPECT_EQ(Hero::total, 12);
  SetMember(self, "mode", "default");
  EXPECT_EQ(hero->mode, Mode::Default);
}

TEST_F(TypeTest, RecordsAreCopied) {
  // GetMember gives a copy of a record, so setting hp in it doesn't touch the hero until the
  // record is stored back.
  Any stats = GetMember(self, "stats");
  SetMember(stats, "hp", 5);
  EXPECT_EQ(hero->stats.hp, 100);
  SetMember(self, "stats", stats);
  EXPECT_EQ(hero->stats.hp, 5);
  CallMember(self, "Take", {GetType("Stats").Create()});
  EXPECT_EQ(hero->stats.hp, 100);
}

TEST_F(TypeTest, MistakesSayWhatIsWrong) {
  // Besides wrong names and values, the list covers members that exist but can't be set: the const
  // fixed, the owning weapon, and Count, which has no setter.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"TypeError: Moxa.Battle.Hero has no field levle", [&] { SetMember(self, "levle", 1); }},
      {"ConversionError: text \"x\" is no number", [&] { SetMember(self, "level", "x"); }},
      {"ConversionError: int 300 doesn't fit into 8 bits", [&] { SetMember(self, "small", 300); }},
      {"ConversionError: text \"Fly\" can't become zarn::Moxa::Battle::Mode", [&] { SetMember(self, "mode", "Fly"); }},
      {"ConversionError: object Moxa.Battle.Hero can't become zarn::Ref<zarn::Moxa::Battle::Item>",
       [&] { SetMember(self, "shared", self); }},
      {"TypeError: fixed can only be read", [&] { SetMember(self, "fixed", 1); }},
      {"TypeError: weapon can only be read", [&] { SetMember(self, "weapon", nullptr); }},
      {"TypeError: Count can only be read", [&] { SetMember(self, "Count", 1); }},
      {"TypeError: Moxa.Battle.Hero has no Heal that takes (true)", [&] { CallMember(self, "Heal", {true}); }},
      {"TypeError: Moxa.Battle.Hero has no Forget that takes ()", [&] { CallMember(self, "Forget", {}); }},
      {"TypeError: level needs an object", [&] { GetMember(&GetType("Hero"), "level"); }},
      {"TypeError: Moxa.Battle.Shape can't be created by name", [&] { GetType("Shape").Create(); }},
  };
  for (const auto& [message, action] : cases) EXPECT_EQ(Error(action), message);
  // The hero is gone but self still refers to it; the access must end in an error instead of
  // reading freed memory.
  hero = nullptr;
  EXPECT_EQ(Error([&] { GetMember(self, "level"); }),
            "NullReferenceError: Object reference not set to an instance of an object");
}

TEST_F(TypeTest, CallsChooseTheBestOverload) {
  // From level 1, with the default times of 2: 1 + 3 * 2 = 7. Heal changes the level, so the next
  // call starts at 7 and gives 7 + 3 * 1 = 10.
  EXPECT_EQ(CallMember(self, "Heal", {3}).ToInt(), 7);
  EXPECT_EQ(CallMember(self, "Heal", {3.0, 1.0}).ToInt(), 10);  // as scripts call it
  EXPECT_EQ(CallMember(self, "Heal", {"wine"}).ToText(), "Ada drinks wine");
  EXPECT_EQ(CallMember(self, "Heal", {Fp(2)}).ToDouble(), 2.0);
  EXPECT_EQ(CallMember(self, "Heal", {2.5}).ToDouble(), 2.5);  // no whole number that loses the half
  Item item;
  Sword sword;
  EXPECT_EQ(CallMember(self, "Pick", {&item}).ToText(), "item");
  // Both overloads accept a Sword; the one for the nearer class wins.
  EXPECT_EQ(CallMember(self, "Pick", {&sword}).ToText(), "sword");
  EXPECT_EQ(CallMember(self, "CountItems", {AnyList{&item, nullptr, &sword}}).ToInt(), 2);
  EXPECT_EQ(CallMember(&GetType("Hero"), "Double", {21}).ToInt(), 42);
  EXPECT_EQ(CallMember(self, "[]", {1}).ToInt(), 2);
  CallMember(self, "[]=", {1, 9});
  EXPECT_EQ(hero->corners[1], 9);
}

TEST_F(TypeTest, ExtensionsAreMethodsOfTheirFirstArgument) {
  Sword sword;
  sword.count = 3;
  EXPECT_EQ(CallMember(&sword, "Worth", {5}).ToInt(), 15);
  EXPECT_EQ(CallMember(&GetType("ItemTools"), "Worth", {&sword, 5}).ToInt(), 15);
  // Worth takes an Item, so it counts for Sword, which derives from Item, but not for Hero.
  EXPECT_EQ(ExtensionsOf(GetType("Sword")).size(), 1u);
  EXPECT_EQ(ExtensionsOf(GetType("Hero")).size(), 0u);
}

TEST_F(TypeTest, InterfacesReachTheirObject) {
  Sword sword;
  SetMember(&sword, "cracks", 2);
  EXPECT_EQ(sword.cracks, 2);
  EXPECT_EQ(CallMember(self, "Break", {&sword}).ToInt(), 2);
  EXPECT_EQ(sword.cracks, 3);
  EXPECT_FALSE(GetType("Breakable").CanCreate());
}

TEST_F(TypeTest, MembersOfTemplateBasesWork) {
  const Any type = &GetType("Hero");
  // SetInstance and Instance are static and come from Singleton<Hero>, so the type stands in place
  // of an object.
  CallMember(type, "SetInstance", {self});
  EXPECT_EQ(CallMember(type, "Instance", {}).ToObject(), hero.Get());
  EXPECT_TRUE(CallMember(self, "IsSame", {self}).ToBool());
  EXPECT_EQ(CallMember(self, "Self", {}).ToObject(), hero.Get());
}

TEST_F(TypeTest, OutArgumentsReturnWithTheResult) {
  // The result comes first, then the arguments taken by plain reference in their order; the call
  // itself passes just the key.
  const AnyList found = CallMember(self, "TryGet", {"level"}).ToList();
  ASSERT_EQ(found.size(), 3u);
  EXPECT_TRUE(found[0].ToBool());
  EXPECT_EQ(found[1].ToInt(), 1);
  EXPECT_EQ(found[2].ToText(), "level!");
  EXPECT_EQ(CallMember(self, "Measure", {}).ToList().at(0).ToFloat(), 1.5f);
}

TEST_F(TypeTest, PropertiesLookLikeFields) {
  SetMember(self, "Power", 4);
  EXPECT_EQ(GetMember(self, "Power").ToInt(), 8);
  SetMember(self, "charm", 3);
  // SetCharm stores 3 - 1, and Power reads the same field.
  EXPECT_EQ(GetMember(self, "Power").ToInt(), 2);
  // total is static and outlives each fixture; another test leaves 12 in it, so it is set here
  // first.
  Hero::total = 3;
  EXPECT_EQ(GetMember(&GetType("Hero"), "Count").ToInt(), 3);
  EXPECT_EQ(GetMember(&GetType("Hero"), "Max").ToInt(), 99);
  EXPECT_EQ(GetMember(&GetType("Hero"), "Min").ToInt(), 1);
}

TEST_F(TypeTest, ObjectsAreMadeByName) {
  const Any made = GetType("Hero").Construct(AnyList{"Lin", 4});
  EXPECT_EQ(GetMember(made, "level").ToInt(), 4);
  EXPECT_TRUE(made.HoldsObject());
  EXPECT_EQ(GetMember(GetType("Hero").Construct(AnyList{"Bo"}), "level").ToInt(), 1);
  EXPECT_EQ(GetMember(GetType("Hero").Create(), "name").ToText(), "");
  EXPECT_EQ(GetMember(GetType("Point").Create(), "x").ToFloat(), 0.0f);
}

TEST_F(TypeTest, OnlySharedObjectsAreHeld) {
  Item onStack;
  // A Ref shares ownership, which an object on the stack can't grant, so the call is refused. One
  // made by Create can be shared.
  EXPECT_EQ(Error([&] { CallMember(self, "Share", {&onStack}); }),
            "ConversionError: object Moxa.Battle.Item isn't shared, so zarn::Ref<zarn::Moxa::Battle::Item> can't hold it");
  CallMember(self, "Share", {GetType("Item").Create()});
  EXPECT_EQ(hero->shared->count, 1);
}

TEST_F(TypeTest, EventsCallUntypedListeners) {
  std::vector<int> damages;
  AnyFunction listener = [&](std::span<const Any> given) {
    damages.push_back(given[0].ToInt() + GetMember(given[1], "hp").ToInt());
    return Any();
  };
  AddListener(self, "onHit", listener);
  // Added twice, the listener runs twice per event: 1 + 100 is noted two times. Each removal takes
  // away one entry, so 2 comes once as 102 and 3 not at all.
  AddListener(self, "onHit", listener);
  hero->Raise(1);
  RemoveListener(self, "onHit", listener);
  hero->Raise(2);
  RemoveListener(self, "onHit", listener);
  hero->Raise(3);
  EXPECT_THAT(damages, ElementsAre(101, 101, 102));
  EXPECT_EQ(Error([&] { AddListener(self, "level", listener); }), "TypeError: level is no event");
}

TEST_F(TypeTest, CallablesKeepTheirIdentity) {
  AnyFunction answer = [](std::span<const Any> given) { return Any(static_cast<int>(given[0].ToText().size())); };
  SetMember(self, "ask", answer);
  EXPECT_EQ(hero->ask("four"), 4);
  // The function comes back as itself, not wrapped in another one, so it compares equal.
  EXPECT_EQ(GetMember(self, "ask").ToFunction(), answer);
  hero->ask = [](std::string text) { return text == "x" ? 1 : 0; };
  EXPECT_EQ(GetMember(self, "ask").ToFunction()(AnyList{"x"}).ToInt(), 1);
}

TEST_F(TypeTest, FixedPointNumbersHaveMembers) {
  const Any half = Fp::RawFp(1ll << 31);
  EXPECT_EQ(GetMember(half, "value").ToLong(), 1ll << 31);
  EXPECT_EQ(CallMember(&GetType("Fp"), "Abs", {Fp(-3)}).ToFp(), Fp(3));
  EXPECT_EQ(GetMember(Fp2{Fp(1), Fp(2)}, "y").ToFp(), Fp(2));
  EXPECT_EQ(CallMember(half, "ToString", {}).ToText(), "0.5");
  EXPECT_EQ(GetType("Fp2").Construct(AnyList{Fp(1), 2}).ToFp2(), Fp2(1, 2)) << "calls take it like any other";
  EXPECT_EQ(GetType("Fp").Construct({}).ToFp(), Fp(0));
}

TEST_F(TypeTest, TasksPassOnTheirEnd) {
  const Task<Any> rest = CallMember(self, "Rest", {21}).ToTask();
  EXPECT_FALSE(rest.IsCompleted());
  // Completes the wait in FollowRest, which then returns 21 * 2.
  hero->restEnds.SetResult();
  EXPECT_EQ(rest.Result().ToInt(), 42);

  const Task<Any> followed = CallMember(self, "Follow", {FinishedTask(Any(7.0))}).ToTask();
  EXPECT_TRUE(followed.IsDone());
  EXPECT_EQ(hero->result, 7);
  // The text is converted when the awaited task's result is needed, so the failure is kept in the
  // returned task and thrown by Result, not by CallMember.
  const Task<Any> failed = CallMember(self, "Follow", {FinishedTask(Any("seven"))}).ToTask();
  EXPECT_EQ(Error([&] { failed.Result(); }), "ConversionError: text \"seven\" is no number");
}

TEST_F(TypeTest, EnumeratorsHaveNames) {
  EXPECT_EQ(EnumName(Mode::Run), "Run");
  EXPECT_EQ(EnumName(Mode::Default), "default");
  // A number without an enumerator is written as digits; a HIDDEN one can't be parsed by name.
  EXPECT_EQ(EnumName(static_cast<Mode>(77)), "77");
  EXPECT_EQ(ParseEnum<Mode>("Run"), Mode::Run);
  EXPECT_EQ(ParseEnum<Mode>("Secret"), std::nullopt);
  EXPECT_EQ(ParseEnum<Hero::Rank>("High"), Hero::High);
}

TEST_F(TypeTest, UnusualHeadersWork) {
  const Any odd = GetType("Oddities").Create();
  EXPECT_EQ(GetMember(GetMember(odd, "ParamSet"), "value").ToInt(), 1);
  EXPECT_EQ(GetMember(odd, "Declared").ToInt(), 4);
  EXPECT_EQ(GetMember(odd, "Size").ToInt(), 3);
  EXPECT_EQ(GetMember(odd, "Title").ToText(), "odd");
  EXPECT_EQ(CallMember(odd, "View", {"four"}).ToInt(), 4);
  EXPECT_EQ(CallMember(odd, "Sum", {AnyList{1, 2.0}}).ToInt(), 3);
  EXPECT_EQ(CallMember(odd, "SameType", {&GetType("Later")}).ToType(), &GetType("Later"));
  // The template bases aren't in the table, so the nearest base listed for Oddities is Object.
  EXPECT_EQ(CallMember(odd, "BaseType", {&GetType("Oddities")}).ToType(), &GetType("Object"));
  const Any later = GetType("Later").Create();
  EXPECT_EQ(GetMember(CallMember(odd, "Give", {later}), "value").ToInt(), 1);
  EXPECT_EQ(GetMember(CallMember(odd, "Keep", {later, AnyList{}}), "value").ToInt(), 0);
  CallMember(odd, "Add", {"a", GetMember(odd, "ParamSet")});
  EXPECT_EQ(GetMember(odd, "named").ToList().size(), 1u);
  EXPECT_EQ(CallMember(odd, "Out", {}).ToList().at(0).ToList().size(), 2u);
  CallMember(odd, "[]=", {"key", Fp(3)});
  EXPECT_EQ(CallMember(odd, "[]", {"key"}).ToFp(), Fp(3));
  SetMember(odd, "pair", AnyList{3, 4});
  EXPECT_EQ(GetMember(odd, "pair").ToList().at(1).ToInt(), 4);
  EXPECT_THROW(SetMember(odd, "pair", AnyList{3}), ConversionError);
  SetMember(odd, "Numbers", AnyList{5});
  EXPECT_EQ(GetMember(odd, "list").ToList().at(0).ToInt(), 5);
  CallMember(odd, "SetNumbers", {7, 8});
  EXPECT_EQ(GetMember(odd, "Numbers").ToList().size(), 2u);
}

TEST_F(TypeTest, SkippedMembersAreListed) {
  // Members that the table can't offer must match the file line by line, order included. A new
  // member of such a kind in these headers needs its line there.
  std::ifstream file(TEST_DATA "/skipped_members.txt");
  std::vector<std::string> expected;
  for (std::string line; std::getline(file, line);) expected.push_back(line);
  EXPECT_THAT(SkippedMembers("engine/core/types"), testing::ElementsAreArray(expected));
}

}  // namespace
