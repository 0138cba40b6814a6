/*
 * Declares a small game model whose classes the tests reach by name through the type table. Hero
 * is the centre: it holds fields, properties, overloads, events and tasks, derives from a template
 * base and refers to items, records and other heroes. Sword adds several bases, one of them an
 * interface. The marks on members change what the table and the data writer show, so the tests
 * depend on the exact defaults, names and order of declaration here.
 */
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/delegate.h"
#include "engine/core/event.h"
#include "engine/core/json.h"
#include "engine/core/marks.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"
#include "engine/core/task.h"
#include "fixed/fp_vector.h"

// Classes with members of every kind, to try the type table on.

namespace zarn {

class Unknown;  // defined nowhere

// T must derive from Singleton<T>, since Self casts this down to T. Each T has an instance of its
// own.
template <class T> class Singleton : public Object {
 public:
  static Ptr<T> Instance() { return instance; }
  static void SetInstance(T* value) { instance = value; }
  std::string label = "single";
  T* Self() { return static_cast<T*>(this); }
  bool IsSame(const T& other) const { return &other == this; }

 private:
  static inline Ptr<T> instance;
};

namespace Moxa::Battle {

// The numbers have gaps, so a value can't serve as an index. NAMED replaces the name in text, and
// HIDDEN keeps Secret from being found by name.
enum class Mode : uint8_t { Idle, Run = 5, Default NAMED("default") = 7, Secret HIDDEN = 9 };

struct Point {
  float x = 0, y = 0;
};

struct Stats {
  int hp = 100;
  Fp speed = 1;
  std::vector<int> levels = {1, 2};
  bool operator==(const Stats&) const = default;
};

class Item : public Object {
 public:
  std::string name = "item";
  int count = 1;
};

// An interface: its objects are Objects, it is none.
class Breakable {
 public:
  virtual ~Breakable() = default;
  virtual int Strength() const = 0;
  int cracks = 0;
};

// Has a text form of its own.
struct Size {
  int width = 0, height = 0;
  void ReadJson(const Json& data);
  Json WriteJson() const;
};

struct Wear {
  int scratches = 2;
};

// The Item, Breakable and Wear parts lie at different addresses in one Sword, so a pointer must be
// converted to the right base before a member is reached through it.
class Sword : public Item, public Breakable, public Wear {
 public:
  int Strength() const override { return 7 - cracks; }
  Fp damage = 10;
  Mode mode = Mode::Run;
};

class Shape : public Object {
 public:
  virtual double Area() const = 0;
};

class Hero : public Singleton<Hero> {
 public:
  enum Rank { Low, High };
  struct Slot {
    int index = -1;
    Own<Item> item;
  };

  Hero() = default;
  explicit Hero(std::string name, int level = 1) : name(std::move(name)), level(level) {}

  std::string name;
  int level = 1;
  int64_t id = 0;
  uint64_t seed = 0;
  uint8_t small = 0;
  float size = 1.5f;
  double weight = 70;
  bool isAlive = true;
  Fp mana = 3;
  Fp2 position;
  Mode mode = Mode::Idle;
  Rank rank = Low;
  Stats stats;
  Point point;
  Size screen;
  Json extra;
  Any anything;
  std::vector<Stats> history;
  OrderedMap<std::string, Stats> byName;
  std::unordered_map<int, std::string> titles;
  std::map<Mode, int> perMode;
  std::optional<int> bonus;
  int corners[3] = {1, 2, 3};
  Own<Item> weapon;
  std::vector<Own<Item>> bag;
  std::vector<Slot> slots;
  Ref<Item> shared;
  Ptr<Hero> enemy;
  Delegate<int(std::string)> ask;
  Event<int, const Stats&> onHit;
  UNSAVED int frames = 0;
  // default is a keyword in C++, so the field can carry that name only through the mark.
  int defaultValue NAMED("default") = 4;
  HIDDEN int secret = 0;
  const int fixed = 8;
  static constexpr int Max = 99;
  static const int Min = 1;
  static inline int total = 0;
  Ptr<Unknown> unknown;
  std::thread worker;
  // A bit-field has no address, so no pointer to member can reach it.
  int flags : 3 = 0;

  PROPERTY int Power() const { return power; }
  // Stores twice the value: setting 4 makes Power 8, which tells a call of the setter from a plain
  // write.
  void SetPower(int value) { power = value * 2; }
  SAVED PROPERTY Mode Stance() const { return stance; }
  void SetStance(Mode value) { stance = value; }
  // The getter starts with a small letter, yet its setter is SetCharm.
  PROPERTY int charm() const { return power + 1; }
  void SetCharm(int value) { power = value - 1; }
  PROPERTY static int Count() { return total; }

  int Heal(int amount, int times = 2) { return level += amount * times; }
  std::string Heal(const std::string& potion) { return name + " drinks " + potion; }
  double Heal(Fp amount) const { return static_cast<double>(amount); }
  std::string Pick(const Item&) const { return "item"; }
  std::string Pick(const Sword&) const { return "sword"; }
  bool TryGet(const std::string& key, int& value, std::string& text) const;
  void Measure(float& width) const { width = size; }
  void Take(Stats value) { stats = value; }
  const Stats& GetStats() const { return stats; }
  int Break(Breakable& thing) const { return thing.Strength() - ++thing.cracks; }
  int CountItems(const std::vector<Ptr<Item>>& items) const;
  void Share(Ref<Item> item) { shared = item; }
  void Raise(int damage) { onHit.Raise(damage, stats); }
  // The task ends when restEnds gets its result; for 21 frames it then gives 42.
  Task<int> Rest(int frames) { return FollowRest(restEnds.GetTask(), frames); }
  // The coroutine writes to result after the wait, so the Hero must live until other has ended.
  Task<> Follow(Task<int> other) { result = co_await other; }
  void Meet(Unknown& other);
  void Lend(Own<Item> item);
  template <class T> void Visit(T visitor);
  static int Double(int value) { return value * 2; }
  int& operator[](int index) { return corners[index]; }
  HIDDEN void Forget() {}
  HIDDEN TaskSource<> restEnds;
  HIDDEN int result = 0;

 private:
  static Task<int> FollowRest(Task<> end, int frames) {
    co_await end;
    co_return frames * 2;
  }

  int power = 0;
  Mode stance = Mode::Idle;
};

class ItemTools {
 public:
  EXTENSION static int Worth(const Item& item, int price) { return item.count * price; }
};

class HIDDEN Cache {
 public:
  int size = 0;
};

}  // namespace Moxa::Battle
}  // namespace zarn
