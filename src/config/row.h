#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/core/error.h"

namespace google::protobuf {
class Message;
}

namespace zarn::XlsxReader {

// One row of a plain table, or a message inside one. Rows never change and live as long as the process,
// so this is as cheap to copy as a pointer. Reading an empty one throws NullReferenceError.
class Row {
 public:
  Row() = default;
  explicit Row(const google::protobuf::Message& message) : message(&message) {}

  explicit operator bool() const { return message != nullptr; }
  const google::protobuf::Message& Message() const {
    if (message == nullptr) [[unlikely]]
      ThrowNullReference();
    return *message;
  }
  // The same row, not an equal one.
  bool operator==(const Row&) const = default;

 private:
  const google::protobuf::Message* message = nullptr;
};

// Walks whatever has a Count and an index operator.
template <class List> class ListIterator {
 public:
  using value_type = std::remove_cvref_t<decltype(std::declval<const List&>()[0])>;
  using difference_type = ptrdiff_t;

  ListIterator() = default;
  ListIterator(const List& list, int index) : list(&list), index(index) {}
  decltype(auto) operator*() const { return (*list)[index]; }
  ListIterator& operator++() {
    ++index;
    return *this;
  }
  ListIterator operator++(int) { return {*list, index++}; }
  bool operator==(const ListIterator&) const = default;

 private:
  const List* list = nullptr;
  int index = 0;
};

// A repeated field of a row. T is a number, an enumeration, std::string or a Row.
template <class T> class RowList {
  static constexpr bool isNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;
  // How messages keep their elements: numbers side by side, everything else behind pointers.
  using Stored = std::conditional_t<std::is_enum_v<T>, int, std::conditional_t<isNumber, T, void* const>>;

 public:
  RowList(const Stored* first, int count) : first(first), count(count) {}

  int Count() const { return count; }
  decltype(auto) operator[](int index) const {
    if (index < 0 || index >= count) [[unlikely]]
      ThrowIndex(index, count);
    if constexpr (isNumber) return static_cast<T>(first[index]);
    else if constexpr (std::is_same_v<T, std::string>) return *static_cast<const std::string*>(first[index]);
    else return T(*static_cast<const google::protobuf::Message*>(first[index]));
  }
  ListIterator<RowList> begin() const { return {*this, 0}; }
  ListIterator<RowList> end() const { return {*this, count}; }

 private:
  const Stored* first;
  int count;
};

}  // namespace zarn::XlsxReader
