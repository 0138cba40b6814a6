/*
 * Tests the containers that check their use: OrderedMap, List, and the functions At and Find for
 * standard containers. Wrong keys and indices have to throw the engine's own errors, while Find
 * answers with a null pointer. OrderedMap is also run against a plain vector of pairs and changed
 * in the middle of a loop.
 */
#include <gmock/gmock.h>

#include <array>
#include <map>
#include <random>
#include <unordered_map>

#include "engine/core/access.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

using namespace zarn;
using testing::ElementsAre;
using testing::Pair;

namespace {

TEST(OrderedMap, KeepsTheOrderOfInsertion) {
  OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
  // A new value for a known key keeps its place, whereas erasing "c" and adding it again moves it
  // to the end.
  map["a"] = 5;
  map["d"] = 6;
  map.erase("c");
  map["c"] = 7;
  EXPECT_THAT(map, ElementsAre(Pair("a", 5), Pair("b", 3), Pair("d", 6), Pair("c", 7)));
  EXPECT_EQ(map.at(std::string_view("d")), 6);
  EXPECT_EQ(map.Find("x"), nullptr);
  EXPECT_FALSE(map.try_emplace("a", 9).second);
  EXPECT_THROW(map.at("x"), KeyNotFoundError);
  EXPECT_THROW(map.Add("a", 1), DuplicateKeyError);
  EXPECT_THROW(map.EntryAt(4), IndexError);
}

TEST(OrderedMap, AgreesWithASlowOne) {
  std::mt19937 random(7);
  OrderedMap<int, int> map;
  std::vector<std::pair<int, int>> expected;
  const auto find = [&](int key) {
    return std::find_if(expected.begin(), expected.end(), [=](auto& e) { return e.first == key; });
  };
  for (int step = 0; step < 20000; ++step) {
    // Just 64 keys, so that both inserting and erasing often meet a key that is there. As
    // multiples of 1024 they agree in their low bits, which is hard on a table that picks its
    // slots by these.
    const int key = static_cast<int>(random() % 64) * 1024;
    if (const auto found = find(key); random() % 2 == 0) {
      if (found == expected.end()) expected.emplace_back(key, step);
      else found->second = step;
      map.insert_or_assign(key, step);
    } else {
      EXPECT_EQ(map.erase(key), found != expected.end() ? 1u : 0u);
      if (found != expected.end()) expected.erase(found);
    }
    ASSERT_EQ(map.contains(key), find(key) != expected.end());
  }
  EXPECT_TRUE(std::equal(map.begin(), map.end(), expected.begin(), expected.end(),
                         [](auto& a, auto& b) { return a.first == b.first && a.second == b.second; }));
  const OrderedMap<int, int> copy = map;
  EXPECT_EQ(copy, map);
  map.clear();
  EXPECT_EQ(copy.size(), expected.size());
}

TEST(OrderedMap, MayChangeWhileItIsWalked) {
  OrderedMap<int, int> map{{0, 0}};
  int* first = map.Find(0);
  int sum = 0;
  for (auto& [key, value] : map) {
    // Each entry adds the next until 100 is there, so the loop sums 0 to 100, which is 5050.
    if (key < 100) map[key + 1] = key + 1;
    sum += value;
  }
  EXPECT_EQ(sum, 5050) << "entries that are added are walked too";
  EXPECT_EQ(first, map.Find(0)) << "entries stay where they are";
  int seen = 0;
  // Each turn takes one of the 101 entries from the end. In the 51st turn 51 are left, so the
  // entry erased is the one the iterator stands on, and advancing from it must still reach the
  // end.
  for (auto it = map.begin(); it != map.end(); ++it, ++seen) map.erase(map.EntryAt(map.size() - 1).first);
  EXPECT_EQ(seen, 51);
}

TEST(OrderedMap, TakesOtherHashes) {
  OrderedMap<std::string, int, TextHashIgnoreCase, TextEqualIgnoreCase> map;
  for (int i = 0; i < 50; ++i) map["Key" + std::to_string(i)] = i;
  EXPECT_EQ(map.at("KEY30"), 30);
  map["kEY30"] = 99;
  EXPECT_EQ(map.size(), 50u);
}

TEST(List, ChecksEachAccess) {
  List<int> list{1, 2, 3};
  const int index = -1;
  EXPECT_THROW(list[index], IndexError);
  EXPECT_THROW(list[3], IndexError);
  EXPECT_THROW(list.RemoveAt(3), IndexError);
  EXPECT_TRUE(list.Remove(2));
  EXPECT_FALSE(list.Remove(2));
  EXPECT_THAT(list, ElementsAre(1, 3));
  list.clear();
  EXPECT_THROW(list.back(), IndexError);
  EXPECT_THROW(list.front(), IndexError);
  EXPECT_THROW(list.pop_back(), IndexError);
}

TEST(Access, ChecksStandardContainers) {
  std::unordered_map<std::string, int, TextHash, std::equal_to<>> map{{"a", 1}};
  At(map, std::string_view("a")) = 2;
  EXPECT_EQ(*Find(map, "a"), 2);
  EXPECT_EQ(Find(map, "b"), nullptr);
  EXPECT_THROW(At(map, "b"), KeyNotFoundError);
  const std::map<int, int> numbers{{-1, 5}};
  // In a map -1 is a key like others, not an index out of range.
  EXPECT_EQ(At(numbers, -1), 5);
  std::array<int, 2> array{3, 4};
  At(array, 1) = 5;
  EXPECT_EQ(array[1], 5);
  EXPECT_THROW(At(array, 2), IndexError);
}

}  // namespace
