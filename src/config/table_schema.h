#pragma once

#include <google/protobuf/message.h>

#include <array>
#include <bit>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "config/xlsx_loader.h"
#include "engine/core/error.h"
#include "engine/core/format.h"

// What a loader knows of its table, and how rows are found by key. For the sources of the loaders only.

namespace zarn::XlsxReader {

using google::protobuf::Message;

// Row numbers by key. A key has one to three parts, each a 32-bit number or a text; looking one up
// builds no string.
template <class... Parts> class KeyIndexOf final : public KeyIndex {
 public:
  KeyIndexOf(const std::vector<Message*>& rows, std::tuple<Parts...> (*keyOfRow)(const Message&))
      : slots(std::bit_ceil(rows.size() * 2 + 2)), shift(64 - std::countr_zero(slots.size())) {
    for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
      std::tuple<Parts...> key = keyOfRow(*rows[i]);
      Slot& slot = slots[SlotOf(key)];
      if (slot.row >= 0) throw DuplicateKeyError(Format("rows {0} and {1} have the same key", slot.row, i));
      slot = {StoredKey(key), i};
    }
  }

  // -1 when there is no such row.
  int Find(const Parts&... key) const { return slots[SlotOf(std::tuple<const Parts&...>(key...))].row; }

  int FindParts(std::span<const KeyPart> key) const override {
    if (key.size() != sizeof...(Parts)) throw ArgumentError("the key has another number of parts");
    return [&]<size_t... i>(std::index_sequence<i...>) {
      return Find(Convert<Parts>(key[i])...);
    }(std::index_sequence_for<Parts...>());
  }

 private:
  template <class Part> static Part Convert(const KeyPart& part) {
    using Given = std::conditional_t<std::is_same_v<Part, std::string_view>, std::string_view, int64_t>;
    if (const Given* given = std::get_if<Given>(&part)) return static_cast<Part>(*given);
    throw ArgumentError("a text in place of a number in the key, or the other way round");
  }

  template <class Part> using Stored = std::conditional_t<std::is_same_v<Part, std::string_view>, std::string, Part>;
  using StoredKey = std::tuple<Stored<Parts>...>;
  struct Slot {
    StoredKey key;
    int row = -1;
  };

  // Where the key is, or would be.
  template <class Key> size_t SlotOf(const Key& key) const {
    uint64_t hash = 0;
    std::apply([&](const auto&... part) { ((hash = ((hash ^ hash >> 32) + HashOf(part)) * 0x9E3779B97F4A7C15), ...); }, key);
    size_t at = hash >> shift;  // the upper bits: there numbers in a row spread evenly
    while (slots[at].row >= 0 && slots[at].key != key) at = (at + 1) & (slots.size() - 1);
    return at;
  }
  static uint64_t HashOf(std::string_view text) { return std::hash<std::string_view>()(text); }
  static uint64_t HashOf(uint32_t number) { return number; }

  std::vector<Slot> slots;  // a power of two, at most half of them taken
  int shift;
};

struct TableSchema {
  std::string_view targetType;
  const Message& emptyRow;
  // Of tables with keys: what stands before the key's names when a row is missing; the names, separated
  // by ", "; and the index of such rows.
  std::string_view keyMark = {}, keyNames = {};
  std::unique_ptr<KeyIndex> (*makeIndex)(const std::vector<Message*>&) = nullptr;
  // Of fixed-point tables.
  Ref<Object> (*makeView)(const std::shared_ptr<void>& memory, Message& row) = nullptr;
};

template <class View> Ref<Object> MakeView(const std::shared_ptr<void>& memory, Message& row) {
  using Data = typename View::MessageType;
  return MakeRef<View>(std::shared_ptr<Data>(memory, static_cast<Data*>(&row)));
}

template <class... Parts> int XlsxLoaderBase::FindIndex(ErrType eType, Parts... key) const {
  // A table that never loaded has no index.
  int row = content.index ? static_cast<const KeyIndexOf<Parts...>&>(*content.index).Find(key...) : -1;
  if (row < 0 && static_cast<int>(eType) > 0) ReportMiss(std::array<KeyPart, sizeof...(Parts)>{key...}, eType);
  return row;
}

}  // namespace zarn::XlsxReader
