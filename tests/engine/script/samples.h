#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/json.h"
#include "engine/core/marks.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "engine/scene/component.h"
#include "engine/script/script_object.h"

// Native classes for scripts to use.

namespace zarn::Moxa::Samples {

enum class Mode { Idle, Run = 5 };

struct Point {
  double x = 0, y = 0;
  double Length() const { return x + y; }
};

class Item : public Object {
 public:
  Item() { ++living; }
  explicit Item(std::string name, int count = 1) : Item() {
    this->name = std::move(name);
    this->count = count;
  }
  ~Item() override { --living; }

  std::string name = "item";
  int count = 1;
  Event<int> onUsed;

  void Use(int times) { onUsed.Raise(times); }
  virtual std::string Kind() const { return "item"; }

  static inline int living = 0;
};

class Breakable {
 public:
  virtual ~Breakable() = default;
  int cracks = 0;
  int Crack() { return ++cracks; }
};

class Sword : public Item, public Breakable {
 public:
  enum class Edge { Blunt, Sharp };
  Edge edge = Edge::Sharp;
  std::string Kind() const override { return "sword"; }
};

class Hero : public Object {
 public:
  static inline Event<std::string> onAnyBorn;
  static inline int born = 0;
  static constexpr int Max = 99;
  static int Double(int value) { return value * 2; }

  int level = 1;
  int64_t id = 0;
  uint64_t seed = 0;
  uint32_t color = 0;
  float size = 0.5f;
  Fp mana = 3;
  Mode mode = Mode::Idle;
  Point position;
  Ref<Item> item;
  std::vector<int> levels;
  std::vector<Ref<Item>> bag;
  OrderedMap<std::string, int> counts;
  std::map<int, std::string> titles;
  Bytes bytes;
  Json json;
  Any anything;
  Ref<ScriptObject> script;
  Delegate<double(double)> rule;
  Delegate<Any(std::string)> ask;
  Task<int> work;

  PROPERTY int Power() const { return power; }
  void SetPower(int value) { power = value; }

  std::string Take(int) { return "int"; }
  std::string Take(const std::string&) { return "text"; }
  std::string Take(const Item&) { return "item"; }
  std::string Take(const std::vector<int>&) { return "list"; }
  std::string Take(int, int) { return "two"; }
  int Heal(int amount, int times = 2) { return level += amount * times; }
  bool TryGet(const std::string& key, int& value, int64_t& large) const;
  bool FindPlace(Point& place) const;
  bool IsItem(const Type* type) const;
  int Add(int a, int b) { return a + b; }
  Any Echo(Any value) { return value; }
  double Sum(Bytes bytes) const;
  double Apply(double value) { return rule(value); }
  void Fail(std::string text) { throw InvalidOperationError(text); }
  Any Run(AnyFunction function) { return function({}); }
  Task<int> Rest() { return rest.GetTask(); }
  int& operator[](int index) { return levels.at(static_cast<size_t>(index)); }
  HIDDEN TaskSource<int> rest;

 private:
  int power = 0;
};

class Lamp : public Component {
 public:
  int lit = 0;
};

class ItemTools {
 public:
  EXTENSION static int Worth(const Item& item, int price) { return item.count * price; }
  static bool IsNull(Any value) {
    return value.IsNone() || (value.GetKind() == Any::Kind::Object && value.ToObject() == nullptr);
  }
};

}  // namespace zarn::Moxa::Samples
