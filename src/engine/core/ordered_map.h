#pragma once

#include <algorithm>
#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/access.h"
#include "engine/core/hash.h"

namespace zarn {

// A map that is walked in the order in which its keys were added. For every map that somebody walks;
// std::unordered_map is for look-ups only.
//
//   for (auto& [key, value] : map) …     the map may change meanwhile: the walk goes by index
//   if (auto* value = map.Find(key)) …   no key is built: a std::string_view finds a std::string
//   map.at(key)                          throws KeyNotFoundError
//
// Entries stay where they are in memory until they are removed. A new value for an old key keeps its place.
template <class K, class V, class Hash = KeyHash<K>, class Equal = KeyEqual<K>> class OrderedMap {
 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<const K, V>;

  template <bool isConst> class Iterator;
  using iterator = Iterator<false>;
  using const_iterator = Iterator<true>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const value_type& entry : entries) try_emplace(entry.first, entry.second);
  }
  OrderedMap(const OrderedMap& other) : slots(other.slots), usedSlots(other.usedSlots) {
    entries.reserve(other.entries.size());
    for (const auto& entry : other.entries) entries.push_back(std::make_unique<value_type>(*entry));
  }
  OrderedMap(OrderedMap&& other) noexcept
      : entries(std::exchange(other.entries, {})),
        slots(std::exchange(other.slots, {})),
        usedSlots(std::exchange(other.usedSlots, 0)) {}
  OrderedMap& operator=(OrderedMap other) noexcept {
    entries.swap(other.entries);
    slots.swap(other.slots);
    std::swap(usedSlots, other.usedSlots);
    return *this;
  }

  size_t size() const { return entries.size(); }
  bool empty() const { return entries.empty(); }
  void clear() {
    OrderedMap old;
    old.entries.swap(entries);  // the map is empty before the first value is destroyed
    slots.clear();
    usedSlots = 0;
  }
  void reserve(size_t count) { entries.reserve(count); }

  iterator begin() { return {this, 0}; }
  iterator end() { return {this, npos}; }
  const_iterator begin() const { return {this, 0}; }
  const_iterator end() const { return {this, npos}; }

  // By position. Throws IndexError.
  value_type& EntryAt(size_t index) {
    if (index >= entries.size()) ThrowIndex(static_cast<long long>(index), entries.size());
    return *entries[index];
  }
  const value_type& EntryAt(size_t index) const { return const_cast<OrderedMap*>(this)->EntryAt(index); }

  template <class Q> V* Find(const Q& key) {
    const size_t index = IndexOf(key);
    return index == npos ? nullptr : &entries[index]->second;
  }
  template <class Q> const V* Find(const Q& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  template <class Q> bool contains(const Q& key) const { return IndexOf(key) != npos; }
  template <class Q> iterator find(const Q& key) { return {this, IndexOf(key)}; }
  template <class Q> const_iterator find(const Q& key) const { return {this, IndexOf(key)}; }

  template <class Q> V& at(const Q& key) {
    if (V* value = Find(key)) return *value;
    ThrowKeyNotFound(KeyText(key));
  }
  template <class Q> const V& at(const Q& key) const { return const_cast<OrderedMap*>(this)->at(key); }

  // Adds an empty value for a new key.
  template <class Q> V& operator[](Q&& key) { return try_emplace(std::forward<Q>(key)).first->second; }
  // Does nothing when the key is there.
  template <class Q, class... A> std::pair<iterator, bool> try_emplace(Q&& key, A&&... arguments) {
    const size_t found = IndexOf(key);
    if (found != npos) return {iterator(this, found), false};
    entries.push_back(std::make_unique<value_type>(std::piecewise_construct, std::forward_as_tuple(std::forward<Q>(key)),
                                                   std::forward_as_tuple(std::forward<A>(arguments)...)));
    IndexLast();
    return {iterator(this, entries.size() - 1), true};
  }
  template <class Q, class U> std::pair<iterator, bool> insert_or_assign(Q&& key, U&& value) {
    auto result = try_emplace(std::forward<Q>(key), std::forward<U>(value));
    if (!result.second) result.first->second = std::forward<U>(value);
    return result;
  }
  std::pair<iterator, bool> insert(value_type entry) { return try_emplace(entry.first, std::move(entry.second)); }
  // Throws DuplicateKeyError when the key is there.
  template <class Q, class... A> V& Add(Q&& key, A&&... arguments) {
    auto [entry, isNew] = try_emplace(std::forward<Q>(key), std::forward<A>(arguments)...);
    if (!isNew) ThrowDuplicateKey(KeyText(entry->first));
    return entry->second;
  }

  // The others keep their order. Takes time in proportion to the size.
  template <class Q>
    requires(!std::convertible_to<Q, const_iterator>)
  size_t erase(const Q& key) {
    const size_t index = IndexOf(key);
    if (index == npos) return 0;
    EraseAt(index);
    return 1;
  }
  iterator erase(const_iterator position) {
    EraseAt(position.index);
    return {this, position.index};
  }
  void EraseAt(size_t index) {
    if (index >= entries.size()) ThrowIndex(static_cast<long long>(index), entries.size());
    const std::unique_ptr<value_type> erased = std::move(entries[index]);  // destroyed when the map is whole again
    entries.erase(entries.begin() + static_cast<ptrdiff_t>(index));
    const uint32_t own = static_cast<uint32_t>(index + 1);
    for (uint32_t& slot : slots) {
      if (slot == own) slot = erasedSlot;
      else if (slot > own && slot != erasedSlot) --slot;
    }
  }

  // The same entries in the same order.
  friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
    if (a.size() != b.size()) return false;
    for (size_t i = 0; i < a.size(); ++i) {
      if (!(*a.entries[i] == *b.entries[i])) return false;
    }
    return true;
  }

 private:
  static constexpr size_t npos = SIZE_MAX;
  static constexpr size_t scanned = 8;  // so many entries are compared one by one
  static constexpr uint32_t erasedSlot = UINT32_MAX;

  template <class Q> size_t IndexOf(const Q& key) const;
  void IndexLast();
  void PutSlot(size_t index);

  std::vector<std::unique_ptr<value_type>> entries;
  // Positions + 1 by hash, 0 for free; open addressing, a power of two, at most half used. Empty for small maps.
  std::vector<uint32_t> slots;
  size_t usedSlots = 0;
};

// Holds a position, so that it survives every change of the map. Each position behind the last is the end.
template <class K, class V, class Hash, class Equal> template <bool isConst> class OrderedMap<K, V, Hash, Equal>::Iterator {
  using Map = std::conditional_t<isConst, const OrderedMap, OrderedMap>;

 public:
  using iterator_category = std::bidirectional_iterator_tag;
  using value_type = OrderedMap::value_type;
  using difference_type = ptrdiff_t;
  using reference = std::conditional_t<isConst, const value_type&, value_type&>;
  using pointer = std::conditional_t<isConst, const value_type*, value_type*>;

  Iterator() = default;
  Iterator(Map* map, size_t index) : map(map), index(index) {}
  operator Iterator<true>() const
    requires(!isConst)
  {
    return {map, index};
  }

  reference operator*() const { return map->EntryAt(index); }
  pointer operator->() const { return &map->EntryAt(index); }
  Iterator& operator++() {
    ++index;
    return *this;
  }
  Iterator operator++(int) { return std::exchange(*this, Iterator(map, index + 1)); }
  Iterator& operator--() {
    index = std::min(index, map->size()) - 1;
    return *this;
  }
  Iterator operator--(int) {
    Iterator old = *this;
    --*this;
    return old;
  }
  friend bool operator==(const Iterator& a, const Iterator& b) { return a.Place() == b.Place(); }

 private:
  friend class OrderedMap;
  size_t Place() const { return map == nullptr ? 0 : std::min(index, map->size()); }

  Map* map = nullptr;
  size_t index = 0;
};

template <class K, class V, class Hash, class Equal> template <class Q>
size_t OrderedMap<K, V, Hash, Equal>::IndexOf(const Q& key) const {
  if (slots.empty()) {
    for (size_t i = 0; i < entries.size(); ++i) {
      if (Equal()(entries[i]->first, key)) return i;
    }
    return npos;
  }
  const size_t mask = slots.size() - 1;
  for (size_t slot = MixHash(Hash()(key)) & mask; slots[slot] != 0; slot = (slot + 1) & mask) {
    if (slots[slot] != erasedSlot && Equal()(entries[slots[slot] - 1]->first, key)) return slots[slot] - 1;
  }
  return npos;
}

template <class K, class V, class Hash, class Equal> void OrderedMap<K, V, Hash, Equal>::IndexLast() {
  if (slots.empty() && entries.size() <= scanned) return;
  if ((usedSlots + 1) * 2 <= slots.size()) return PutSlot(entries.size() - 1);
  slots.assign(std::bit_ceil(entries.size() * 3), 0);
  usedSlots = 0;
  for (size_t i = 0; i < entries.size(); ++i) PutSlot(i);
}

template <class K, class V, class Hash, class Equal> void OrderedMap<K, V, Hash, Equal>::PutSlot(size_t index) {
  const size_t mask = slots.size() - 1;
  size_t slot = MixHash(Hash()(entries[index]->first)) & mask;
  while (slots[slot] != 0) slot = (slot + 1) & mask;
  slots[slot] = static_cast<uint32_t>(index + 1);
  ++usedSlots;
}

}  // namespace zarn
