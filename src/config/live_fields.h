#pragma once

#include <memory>
#include <string>
#include <type_traits>

#include "config/row.h"
#include "config/row_view.h"
#include "engine/core/list.h"

// Lists and maps of a message as its view shows them: the message's own, so changes reach it. Elements
// that are messages are read through views of their own.

namespace google::protobuf {
template <class T> class RepeatedField;
template <class T> class RepeatedPtrField;
template <class K, class V> class Map;
}  // namespace google::protobuf

namespace zarn::XlsxReader {

namespace detail {

template <class T> constexpr bool isNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;
template <class T> constexpr bool isView = !isNumber<T> && !std::is_same_v<T, std::string>;

// What a message stores where a view shows a T.
template <class T> struct Stored {
  using Type = typename T::MessageType;
};
template <class T>
  requires isNumber<T>
struct Stored<T> {
  using Type = std::conditional_t<std::is_enum_v<T>, int, T>;
};
template <> struct Stored<std::string> {
  using Type = std::string;
};

template <class T> struct Shown {
  using Type = Ref<T>;
};
template <class T>
  requires isNumber<T>
struct Shown<T> {
  using Type = T;
};
template <> struct Shown<std::string> {
  using Type = const std::string&;
};

}  // namespace detail

template <class T> class LiveList {
  using Stored = typename detail::Stored<T>::Type;

 public:
  using Item = typename detail::Shown<T>::Type;
  using Field = std::conditional_t<detail::isNumber<T>, google::protobuf::RepeatedField<Stored>,
                                   google::protobuf::RepeatedPtrField<Stored>>;

  // `field` is a part of `message`, which it keeps alive.
  LiveList(const std::shared_ptr<void>& message, Field* field) : field(message, field) {}

  int Count() const;
  Item operator[](int index) const;
  void Clear();
  void Set(int index, const T& value)
    requires(!detail::isView<T>);
  void Add(const T& value)
    requires(!detail::isView<T>);
  // Appends an empty message and returns its view, to be filled.
  Item Add()
    requires detail::isView<T>;
  ListIterator<LiveList> begin() const { return {*this, 0}; }
  ListIterator<LiveList> end() const { return {*this, Count()}; }

 private:
  std::shared_ptr<Field> field;
};

// Keys are numbers or texts.
template <class K, class V> class LiveMap {
 public:
  using Item = typename detail::Shown<V>::Type;
  using Field = google::protobuf::Map<K, typename detail::Stored<V>::Type>;

  // `field` is a part of `message`, which it keeps alive.
  LiveMap(const std::shared_ptr<void>& message, Field* field) : field(message, field) {}

  int Count() const;
  bool ContainsKey(const K& key) const;
  Item operator[](const K& key) const;
  // Views may still read messages of the map, so only plain values can be taken out.
  void Remove(const K& key)
    requires(!detail::isView<V>);
  void Clear()
    requires(!detail::isView<V>);
  void Set(const K& key, const V& value)
    requires(!detail::isView<V>);
  // The view of the key's message, which is added empty when there is none.
  Item Add(const K& key)
    requires detail::isView<V>;
  // In ascending order: the message itself keeps none.
  List<K> Keys() const;

 private:
  std::shared_ptr<Field> field;
};

}  // namespace zarn::XlsxReader
