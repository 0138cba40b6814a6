/*
 * Gathers rare but legal declarations that the type table has to cope with: types that are only
 * declared, a field named like its type, an anonymous union, a variadic method, deleted copies and
 * overloaded setters. Oddities gets its items, Size and named entries from NamedPool and Pool. Its
 * methods have small, predictable results, so a test can tell which one was called.
 */
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/delegate.h"
#include "engine/core/event.h"
#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"
#include "engine/core/type.h"

// What headers may hold besides the usual. The generated sources must compile and link with all of it.

#define EMPTY_TEXT ""

class GlobalRow;

namespace zarn::Moxa::Odd {

struct Later;
struct ParamSet {
  int value = 1;
};

template <class T, int count> class Pool : public Object {
 public:
  static constexpr int Size = count;
  T items[count];
  Ref<Object> shared;
  Delegate<void(T&)> each;
  T& At(int index) { return items[index]; }
  std::vector<T> All() const { return {items, items + count}; }
};

template <class T> class NamedPool : public Pool<T, 3> {
 public:
  OrderedMap<std::string, T> named;
  // try_emplace leaves an entry alone if the name is taken, so the first item stays.
  void Add(const std::string& name, const T& item) { named.try_emplace(name, item); }
  bool Has(const std::optional<T>& item) const { return item.has_value(); }
};

class HasNoDefault {
 public:
  explicit HasNoDefault(int value) : value(value) {}
  int value;
};

// A vector may hold its own class while that class is still incomplete. HasNoDefault can't be made
// without a value, so code that grows readOnly needs a value for each new element.
struct Recursive {
  std::vector<Recursive> children;
  std::vector<Own<Object>> owned;
  std::vector<HasNoDefault> readOnly;
  std::optional<HasNoDefault> maybe;
};

class Oddities final : public NamedPool<ParamSet> {
  struct Private {};

 public:
  // With both defaults this also serves as the constructor without arguments.
  explicit Oddities(std::string text = EMPTY_TEXT, std::vector<int> list = {1, 2}) : text(text), list(list) {}
  explicit Oddities(Private) {}
  Oddities(const Oddities&) = delete;

  Odd::ParamSet ParamSet;  // named like its type
  std::string text;
  std::vector<int> list;
  const std::vector<int> constant = {1};
  std::vector<bool> bits;
  std::vector<std::vector<Ptr<Later>>> nested;
  int grid[2][3] = {};
  std::set<std::string> names;
  std::pair<int, int> pair;
  std::function<void()> callback;
  std::unique_ptr<int> unique;
  Private hidden;
  char16_t wide = u'a';
  const char* raw = "raw";
  void* address = nullptr;
  union {
    int asInt;
    float asFloat;
  };
  Event<> nothing;
  Event<Oddities&, const Later&, int&> much;
  Delegate<Own<Object>(Later&)> maker;
  std::shared_ptr<const GlobalRow> row;
  static const int Declared = 4;  // has no address
  static constexpr std::string_view Title = "odd";
  static inline const Fp Tiny = 1;
  static inline thread_local int perThread = 0;

  auto Deduced() { return list.size(); }
  int Value() const { return 1; }
  int Value() { return 2; }
  void Move(std::string&& value) { text = std::move(value); }
  int View(std::string_view value = "abc", const char* other = nullptr) { return int(value.size()) + (other ? 1 : 0); }
  Later Give(Later later);
  const Later& Keep(const Later& later, const std::vector<Later>& more) const;
  int First(int values[]) { return values[0]; }
  int Sum(std::span<const Any> numbers) const;
  // Both arguments are filled through their references; the comma just joins the two assignments.
  void Out(List<int>& found, Ptr<Object>& self) { found = {1, 2}, self = this; }
  const GlobalRow* Row(const GlobalRow& other) { return &other; }
  const Type* SameType(const Type* type) { return type; }
  // A type without bases is returned itself. Otherwise the slot of the first base is dereferenced
  // twice to reach its Type.
  const Type& BaseType(const Type& type) { return type.bases.empty() ? type : **type.bases[0].slot; }
  AnyFunction SameFunction(AnyFunction function) { return function; }
  void Format(const char* format, ...) { text = format; }
  std::vector<int>& Inner() { return list; }
  // The key is ignored: each key reaches the same fp.
  Fp& operator[](std::string_view) { return fp; }
  Oddities& operator=(int) { return *this; }
  explicit operator int() const { return 0; }
  PROPERTY const std::vector<int>& Numbers() const { return list; }
  void SetNumbers(const std::vector<int>& numbers) { list = numbers; }
  // A property has one value, so setting Numbers uses the overload above; this one is for direct
  // calls with two numbers.
  void SetNumbers(int first, int second) { list = {first, second}; }

 private:
  Fp fp;
};

}  // namespace zarn::Moxa::Odd
