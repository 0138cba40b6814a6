/*
 * Keeps a list of named numbers that is searched from the front by key. Set overwrites a key's
 * value in place or appends it, so keys stay unique and in the order of their first use. Reads by
 * key are traced just like changes, so an additional Get shows up in the trace.
 */
#pragma once

#include <string>

#include "engine/core/format.h"
#include "engine/core/list.h"
#include "engine/core/object.h"
#include "fixed/fp.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// Numbers that actions and scripts keep with an actor, by name.
template <class T> class NamedValues : public Object {
 public:
  struct ValueItem {
    std::string Key;
    T Value{};
  };

  PROPERTY int32_t Count() const { return m_list.Count(); }
  void Clear() {
    FSP_TRACK(2577);
    m_list.clear();
  }
  void Set(const std::string& key, T value) {
    FSP_TRACK(2576, value);
    for (ValueItem& item : m_list) {
      if (item.Key == key) {
        item.Value = value;
        return;
      }
    }
    m_list.push_back({key, value});
  }
  bool HasKey(const std::string& key) const {
    FSP_TRACK(2575);
    return Find(key) != nullptr;
  }
  // A missing key gives nullDefault; HasKey tells that apart from a stored value that happens to
  // be the same.
  T Get(const std::string& key, T nullDefault = {}) const {
    FSP_TRACK(2574, nullDefault);
    const ValueItem* item = Find(key);
    return item ? item->Value : nullDefault;
  }
  // After setting a, b and a again, a still comes first, with its new value. Nothing separates the
  // entries.
  std::string ToString() const {
    FSP_TRACK(445);
    std::string text;
    for (const ValueItem& item : m_list) text += Format("[{0}]={1}", item.Key, item.Value);
    return text;
  }

 protected:
  List<ValueItem> m_list;

 private:
  const ValueItem* Find(const std::string& key) const {
    for (const ValueItem& item : m_list) {
      if (item.Key == key) return &item;
    }
    return nullptr;
  }
};

class ActionFpValueHolder : public NamedValues<Fp> {
 public:
  // The index must be from 0 to Count() - 1; a negative one would turn into a huge size_t.
  const ValueItem& operator[](int32_t index) const { return m_list[static_cast<size_t>(index)]; }
  void DebugDump(std::string&) {}
};

class ActionFloatValueHolder : public NamedValues<float> {
 public:
  const ValueItem& operator[](int32_t index) const { return m_list[static_cast<size_t>(index)]; }
};

}  // namespace zarn
