#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/hash.h"
#include "engine/core/log.h"

namespace zarn::Moxa::Utility {

// Objects that are used again. The pool owns those that lie in it; who takes one owns it until its release.
template <class T> class ObjectPool {
 public:
  using Action = std::function<void(T&)>;
  explicit ObjectPool(Action onGet = {}, Action onRelease = {}) : onGet(std::move(onGet)), onRelease(std::move(onRelease)) {}
  ~ObjectPool() { Clear(); }
  ObjectPool(const ObjectPool&) = delete;

  T* Get() {
    T* element;
    if (stack.empty()) {
      element = new T;
      ++created;
    } else {
      element = stack.back();
      stack.pop_back();
    }
    if (onGet) onGet(*element);
    return element;
  }
  // A second release of the same element is logged and does nothing: two users would share it.
  void Release(T* element) {
    if (std::find(stack.begin(), stack.end(), element) != stack.end()) {
      Log(LogLevel::Error, "ObjectPool", "Trying to destroy object that is already released to pool.");
      return;
    }
    if (onRelease) onRelease(*element);
    stack.push_back(element);
  }
  void Clear() {
    for (T* element : stack) delete element;
    stack.clear();
  }

  int32_t countAll() const { return created; }
  int32_t countInactive() const { return static_cast<int32_t>(stack.size()); }
  int32_t countActive() const { return created - countInactive(); }

 private:
  std::vector<T*> stack;
  const Action onGet, onRelease;
  int32_t created = 0;
};

}  // namespace zarn::Moxa::Utility

namespace zarn::Moxa::Core {

// Gives each object a number of its own, from any thread; numbers are never used twice.
template <class T> class IncrementalIdPool {
 public:
  int64_t AddObject(T object) {
    std::lock_guard lock(mutex);
    if (lastId == INT64_MAX) throw OverflowError("there are no more ids");
    objects.emplace(++lastId, std::move(object));
    return lastId;
  }
  bool Remove(int64_t id, T& result) {
    std::lock_guard lock(mutex);
    const auto found = objects.find(id);
    result = found == objects.end() ? T() : std::move(found->second);
    if (found == objects.end()) return false;
    objects.erase(found);
    return true;
  }

 private:
  std::mutex mutex;
  int64_t lastId = 0;
  std::unordered_map<int64_t, T> objects;
};

// Keeps one copy of equal texts.
template <class Hash = TextHash, class Equal = std::equal_to<>> class StringDeduplication {
 public:
  std::shared_ptr<const std::string> Shared(std::string_view text) {
    const auto known = texts.find(text);
    if (known != texts.end()) {
      ++SharedCount;
      return known->second;
    }
    auto copy = std::make_shared<const std::string>(text);
    texts.emplace(*copy, copy);  // the key is a view of the copy
    return copy;
  }
  void Clear() {
    texts.clear();
    SharedCount = 0;
  }
  int32_t SharedCount = 0;

 private:
  std::unordered_map<std::string_view, std::shared_ptr<const std::string>, Hash, Equal> texts;
};

// Lists for the moment; they come back empty and keep their room.
template <class T> class ListPool {
 public:
  static std::vector<T>* Get() { return Pool().Get(); }
  static void Release(std::vector<T>* list) { Pool().Release(list); }

 private:
  static Utility::ObjectPool<std::vector<T>>& Pool() {
    static Utility::ObjectPool<std::vector<T>> pool({}, [](std::vector<T>& list) { list.clear(); });
    return pool;
  }
};

}  // namespace zarn::Moxa::Core
