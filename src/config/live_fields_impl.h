/*
 * Gives the list and map templates of live_fields.h their bodies, which need the complete protobuf
 * types. Reads pass through Show, which hands out numbers by value, texts by reference and
 * messages as views; writes go straight into the message's own field. Views share ownership with
 * the field they came from, so a part can outlast the list or map object that showed it.
 */
#pragma once

#include <google/protobuf/repeated_field.h>

#include "config/live_fields.h"
#include "config/sorted_map.h"
#include "engine/core/access.h"

// What views need to read parts of their message. For the sources that know the messages.

namespace zarn::XlsxReader {

namespace detail {

// Shows an element; a view of it keeps the whole field alive.
template <class T, class Stored> typename Shown<T>::Type Show(const std::shared_ptr<void>& owner, Stored& element) {
  // The pointer counts as one more owner of the whole message but points at the element, which is
  // never freed on its own.
  if constexpr (isView<T>) return MakeRef<T>(std::shared_ptr<Stored>(owner, &element));
  else if constexpr (isNumber<T>) return static_cast<T>(element);
  else return element;
}

template <class Field> auto& At(Field& field, int index) {
  // Checked here because protobuf tests the index only in debug builds.
  if (index < 0 || index >= field.size()) ThrowIndex(index, field.size());
  return *field.Mutable(index);
}

}  // namespace detail

// The view of a message's part. An absent part reads as an empty one, which belongs to nobody.
template <class T> Ref<T> SubView(const std::shared_ptr<void>& message, typename T::MessageType* part) {
  using Part = typename T::MessageType;
  // What is written to the view of an absent part stays in that new message and doesn't reach
  // `message`.
  return MakeRef<T>(part ? std::shared_ptr<Part>(message, part) : std::make_shared<Part>());
}

template <class T> int LiveList<T>::Count() const { return field->size(); }
template <class T> typename LiveList<T>::Item LiveList<T>::operator[](int index) const {
  return detail::Show<T>(field, detail::At(*field, index));
}
template <class T> void LiveList<T>::Clear() { field->Clear(); }
template <class T> void LiveList<T>::Set(int index, const T& value)
  requires(!detail::isView<T>)
{
  detail::At(*field, index) = value;
}
template <class T> void LiveList<T>::Add(const T& value)
  requires(!detail::isView<T>)
{
  if constexpr (detail::isNumber<T>) field->Add(value);
  else field->Add(std::string(value));
}
template <class T> typename LiveList<T>::Item LiveList<T>::Add()
  requires detail::isView<T>
{
  // The list stores pointers to its messages, so this view stays valid when later additions make
  // the list grow.
  return detail::Show<T>(field, *field->Add());
}

template <class K, class V> int LiveMap<K, V>::Count() const { return static_cast<int>(field->size()); }
template <class K, class V> bool LiveMap<K, V>::ContainsKey(const K& key) const { return field->contains(key); }
template <class K, class V> typename LiveMap<K, V>::Item LiveMap<K, V>::operator[](const K& key) const {
  // Looked up with find, since the map's own operator[] would insert an empty entry for a missing
  // key.
  auto found = field->find(key);
  if (found == field->end()) ThrowKeyNotFound(KeyText(key));
  return detail::Show<V>(field, found->second);
}
template <class K, class V> void LiveMap<K, V>::Remove(const K& key)
  requires(!detail::isView<V>)
{
  field->erase(key);
}
template <class K, class V> void LiveMap<K, V>::Clear()
  requires(!detail::isView<V>)
{
  field->clear();
}
template <class K, class V> void LiveMap<K, V>::Set(const K& key, const V& value)
  requires(!detail::isView<V>)
{
  (*field)[key] = value;
}
template <class K, class V> typename LiveMap<K, V>::Item LiveMap<K, V>::Add(const K& key)
  requires detail::isView<V>
{
  // Here the insertion by operator[] is wanted; a key that is present keeps its message as it is.
  return detail::Show<V>(field, (*field)[key]);
}
template <class K, class V> List<K> LiveMap<K, V>::Keys() const { return SortedKeys(*field); }

}  // namespace zarn::XlsxReader
