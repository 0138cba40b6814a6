#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/scene/component.h"

namespace zarn {

// The components that get one kind of frame callback, in the order of its calls: by order number, then by
// creation. Components may come and go while it runs; those that come are called from the next run on.
template <auto callback> class CallbackList {
 public:
  void Add(Component& component) {
    const Entry entry{KeyOf(component), &component};
    // Switched off and on again: its place is still there.
    if (Entry* place = Find(entry.key)) {
      place->component = &component;
      return;
    }
    isAddedSorted = isAddedSorted && (added.empty() || added.back() < entry);
    added.push_back(entry);
  }

  void Remove(Component& component) {
    if (Entry* place = Find(KeyOf(component))) {
      place->component = nullptr;
      hasHoles = true;
    }
  }

  void Run() {
    TakeAdded();
    for (size_t i = 0; i < entries.size(); ++i) {
      if (Component* component = entries[i].component) component->Guarded([&] { (component->*callback)(); });
    }
  }

  bool HasAdded() const { return !added.empty(); }

 private:
  struct Entry {
    uint64_t key;
    Component* component;  // null once removed
    bool operator<(const Entry& other) const { return key < other.key; }
  };

  static uint64_t KeyOf(const Component& component) {
    const uint32_t order = static_cast<uint32_t>(component.Order()) ^ 0x80000000u;  // negative ones first
    return uint64_t{order} << 32 | static_cast<uint32_t>(component.InstanceId());
  }

  Entry* Find(uint64_t key) {
    if (Entry* found = FindSorted(entries, key)) return found;
    if (isAddedSorted) return FindSorted(added, key);
    auto found = std::find_if(added.begin(), added.end(), [&](const Entry& entry) { return entry.key == key; });
    return found != added.end() ? &*found : nullptr;
  }

  static Entry* FindSorted(std::vector<Entry>& list, uint64_t key) {
    auto found = std::lower_bound(list.begin(), list.end(), Entry{key, nullptr});
    return found != list.end() && found->key == key ? &*found : nullptr;
  }

  void TakeAdded() {
    if (!added.empty()) {
      if (!isAddedSorted) std::sort(added.begin(), added.end());
      // Merged from the back, which takes no memory.
      size_t old = entries.size(), next = added.size();
      entries.resize(old + next);
      for (size_t place = entries.size(); next > 0;) {
        const bool comesOld = old > 0 && added[next - 1] < entries[old - 1];
        entries[--place] = comesOld ? entries[--old] : added[--next];
      }
      added.clear();
      isAddedSorted = true;
    }
    if (hasHoles) std::erase_if(entries, [](const Entry& entry) { return entry.component == nullptr; });
    hasHoles = false;
  }

  std::vector<Entry> entries;  // sorted, and of one size while they are called
  std::vector<Entry> added;
  bool isAddedSorted = true;
  bool hasHoles = false;
};

}  // namespace zarn
