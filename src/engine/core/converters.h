/*
 * Builds, at compile time, a constant ValueType for each C++ type: its kind, its spelling and
 * type-erased functions that read it into an Any or write it from one. The ValueTypeOf
 * specializations choose the description, and valueType<T> is how the rest of the code reaches it.
 * Pointers, records and containers pass their own description to the helpers declared in detail,
 * so the templates stay thin. ToAny and FromAny are the typed way in: they use the same
 * descriptions, but treat generic classes themselves, because there it matters whether a reference
 * or a value is passed.
 */
#pragma once

#include <array>
#include <concepts>
#include <deque>
#include <list>
#include <map>
#include <optional>
#include <set>
#include <type_traits>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/json.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/core/type.h"

// How each C++ type becomes an Any and back. Generated sources include this; others rarely need it.
//
// Nothing here asks whether the target of a pointer or reference is complete: two sources could answer
// differently. What must be known about a class stands in its Type, found through its TypeSlot.
// A ValueTypeOf for a type of your own must be seen wherever that type is declared.

namespace zarn {

// Declared ahead of its definition because valueType and the templates in detail name it before
// the specializations appear.
template <class T> struct ValueTypeOf;
// const and volatile are dropped first, so a const field and a plain one share one description.
template <class T> inline constexpr ValueType valueType = ValueTypeOf<std::remove_cv_t<T>>::Make();

namespace detail {

// The compiler writes T into this text, behind a prefix whose length is the same for every T.
template <class T> consteval std::string_view Signature() { return __PRETTY_FUNCTION__; }
// Measures that prefix with a known type. The search runs from the end, so an "int" earlier in the
// text can't be taken for the argument.
inline constexpr size_t spellingStart = Signature<int>().rfind("int");
template <class T> consteval std::string_view Spelling() {
  std::string_view text = Signature<T>();
  // The last character is the closing bracket of the signature. For "[T = int]" with int at
  // position p the text has p + 4 characters, so p + 4 - p - 1 = 3 are kept.
  return text.substr(spellingStart, text.size() - spellingStart - 1);
}

// A class without a ValueTypeOf of its own: it crosses as an object or record.
template <class T>
concept Generic = std::is_class_v<T> && requires { typename ValueTypeOf<T>::IsGeneric; };

// An address travels as void*, which can't be made from a pointer to const. The constness is lost
// here, so a const Foo* and a Foo* give the same kind of address.
template <class T> void* Erase(T* pointer) { return const_cast<std::remove_cv_t<T>*>(pointer); }

// A `Get` or `Set` that names its own valueType is a function: a lambda would be compiled too early.

// The working halves, written once for all types. `type` describes the C++ type that is converted.
struct Target {
  void* address = nullptr;   // as the class behind the C++ type; null for none
  Object* object = nullptr;  // null for records and messages
};
Target FindTarget(const ValueType& type, const Any& from);
Target FindHeldTarget(const ValueType& type, const Any& from);  // throws when nobody holds the object
void* NeedTarget(const ValueType& type, const Any& from);       // throws NullReferenceError for none
Any ReferenceToAny(const ValueType& type, void* address);       // weak; a copy of a record
Any HoldToAny(const ValueType& type, void* address);
void AssignRecord(const ValueType& type, void* to, const Any& from);
// `bits` is the width of the integer that will receive the result: an int16_t passes 16.
int64_t ToInteger(const Any& from, int bits);
// The number comes back as int64_t whatever the size of the enum; the caller casts it to the enum.
int64_t ToEnumerator(const ValueType& type, const Any& from);
Any ContainerToAny(const ValueType& type, const void* container);
void ContainerFromAny(const ValueType& type, void* container, const Any& from);
[[noreturn]] void ThrowUnsupported(const ValueType& type);

// A type that Any holds as it is.
template <class T, ValueType::Kind kind, auto from> struct PlainType {
  static consteval ValueType Make() {
    // `from` is a pointer to a member function of Any, so the uses of this template differ just in
    // type, kind and that one conversion.
    return {.kind = kind,
            .name = Spelling<T>(),
            .get = [](const void* value) { return Any(*static_cast<const T*>(value)); },
            .set = [](void* value, const Any& any) { *static_cast<T*>(value) = (any.*from)(); }};
  }
};

// P is the pointer as the field declares it, T the class it points to, which may be const.
template <class P, class T, ValueType::Kind kind> struct PointerType {
  static consteval ValueType Make() {
    // The slot is looked up without const, so pointers to const and to plain objects lead to the
    // same Type.
    return {.kind = kind, .name = Spelling<P>(), .slot = &TypeSlot<std::remove_cv_t<T>>::type, .get = &Get, .set = &Set};
  }
  // The kind decides about ownership: a Pointer becomes a weak reference, while Shared and Owned
  // go through HoldToAny.
  static Any Get(const void* value) {
    const P& pointer = *static_cast<const P*>(value);
    // A raw pointer needs a branch of its own, since it has no Get() to call.
    if constexpr (std::is_pointer_v<P>) return ReferenceToAny(valueType<P>, Erase(pointer));
    else if constexpr (kind == ValueType::Kind::Pointer) return ReferenceToAny(valueType<P>, Erase(pointer.Get()));
    else return HoldToAny(valueType<P>, Erase(pointer.Get()));
  }
  // Shared and Owned pointers take just a target that somebody already holds, and FindHeldTarget
  // throws otherwise. This happens before the assignment, so the old pointer stays in place when
  // it throws.
  static void Set(void* value, const Any& from) {
    Target target = kind == ValueType::Kind::Pointer ? FindTarget(valueType<P>, from) : FindHeldTarget(valueType<P>, from);
    T* address = static_cast<T*>(target.address);
    P& pointer = *static_cast<P*>(value);
    // A raw pointer takes the address alone, null included. The pointer classes take null by
    // assignment and otherwise need both the address as T and the Object.
    if constexpr (std::is_pointer_v<P>) pointer = address;
    else if (address == nullptr) pointer = nullptr;
    else pointer = P(address, target.object);
  }
};

// Joins a container's description to its Operations, which know how to fill and visit it. Without
// canAssign `set` is null, and FromAny then throws for that type.
template <class C, ValueType::Kind kind, class Operations> struct ContainerType {
  static consteval ValueType Make() {
    return {.kind = kind,
            .name = Spelling<C>(),
            .get = &Get,
            .set = Operations::canAssign ? &Set : nullptr,
            .container = &Operations::container};
  }
  // Passes the container on without its C++ type; the description carries the functions for
  // walking it.
  static Any Get(const void* value) { return ContainerToAny(valueType<C>, value); }
  static void Set(void* value, const Any& from) { ContainerFromAny(valueType<C>, value, from); }
};

// `canAssign` is false for elements without a default constructor: such containers can only be read.
template <class Operations> consteval auto AssignOf() -> void (*)(void*, size_t, const ValueType::Fill&) {
  // Naming Assign would compile its body, which creates elements by default and so fails for types
  // that can't be. The discarded branch prevents this.
  if constexpr (Operations::canAssign) return &Operations::Assign;
  else return nullptr;
}

// Serves sequences and sets alike: L is the container, E its element.
template <class L, class E, bool isOrdered> struct ListOperations {
  static constexpr bool canAssign = std::default_initializable<E>;
  static void Assign(void* value, size_t count, const ValueType::Fill& fill) {
    L& list = *static_cast<L*>(value);
    // The old content goes first, so when a `fill` throws, the list holds the elements added
    // before it and none of the old ones.
    list.clear();
    for (size_t i = 0; i < count; ++i) {
      // Each element is filled outside the container and then moved in, because the elements of a
      // set can't be changed once they are stored.
      E element{};
      fill(nullptr, &element);
      // Sets have no push_back and use insert, which drops duplicates: filling a std::set<int>
      // with 3, 5, 3 leaves two elements although count was 3.
      if constexpr (requires { list.push_back(std::move(element)); }) list.push_back(std::move(element));
      else list.insert(std::move(element));
    }
  }
  // The first argument of a visit is the key; lists have none and pass null.
  static void Walk(const void* value, const ValueType::Visit& visit) {
    for (const E& element : *static_cast<const L*>(value)) visit(nullptr, &element);
  }
  static constexpr ValueType::Container container{nullptr, &valueType<E>, AssignOf<ListOperations>(), &Walk, isOrdered};
};

// An array keeps its length; elements that the data lacks keep their values.
template <class A, class E> struct ArrayOperations {
  // True even when E has no default constructor, since the elements exist already and are filled
  // in place.
  static constexpr bool canAssign = true;
  static void Assign(void* value, size_t count, const ValueType::Fill& fill) {
    A& array = *static_cast<A*>(value);
    // Checked before the first write: four elements for a std::array<int, 3> throw and leave the
    // array as it was.
    if (count > std::size(array)) throw ConversionError("too many elements for " + std::string(valueType<A>.name));
    for (size_t i = 0; i < count; ++i) fill(nullptr, &array[i]);
  }
  static void Walk(const void* value, const ValueType::Visit& visit) {
    for (const E& element : *static_cast<const A*>(value)) visit(nullptr, &element);
  }
  static constexpr ValueType::Container container{nullptr, &valueType<E>, &Assign, &Walk, true};
};

template <class M, class K, class V, bool isOrdered> struct MapOperations {
  // Assign creates an empty key and an empty element for every entry, so both need a default
  // constructor.
  static constexpr bool canAssign = std::default_initializable<K> && std::default_initializable<V>;
  static void Assign(void* value, size_t count, const ValueType::Fill& fill) {
    M& map = *static_cast<M*>(value);
    map.clear();
    for (size_t i = 0; i < count; ++i) {
      K key{};
      V element{};
      // Key and element are filled together before the map is touched, since the key must be
      // complete to find its place.
      fill(&key, &element);
      // Assigning through the key lets a later entry win: "a" = 1 followed by "a" = 2 leaves a
      // std::map with one entry, 2.
      map[std::move(key)] = std::move(element);
    }
  }
  static void Walk(const void* value, const ValueType::Visit& visit) {
    for (const auto& [key, element] : *static_cast<const M*>(value)) visit(&key, &element);
  }
  static constexpr ValueType::Container container{&valueType<K>, &valueType<V>, AssignOf<MapOperations>(), &Walk, isOrdered};
};

// Treats an optional as a container of no or one element, so it fits the same interface as the
// lists.
template <class O, class V> struct OptionalOperations {
  static constexpr bool canAssign = std::default_initializable<V>;
  static void Assign(void* value, size_t count, const ValueType::Fill& fill) {
    O& optional = *static_cast<O*>(value);
    optional.reset();
    // The value is created first and filled in place. When `fill` throws, the optional therefore
    // holds a value that may be half filled. A count of 0 leaves it empty.
    if (count > 0) fill(nullptr, &optional.emplace());
  }
  static void Walk(const void* value, const ValueType::Visit& visit) {
    const O& optional = *static_cast<const O*>(value);
    // An empty optional makes no visit at all.
    if (optional) visit(nullptr, &*optional);
  }
  static constexpr ValueType::Container container{nullptr, &valueType<V>, AssignOf<OptionalOperations>(), &Walk, true};
};

}  // namespace detail

// Classes by value; and everything that has no conversion.
template <class T> struct ValueTypeOf {
  using IsGeneric = void;
  static consteval ValueType Make() {
    // Types that no specialization covers get a name and no functions. They still compile, and the
    // name is there for the error when somebody converts one.
    if constexpr (!std::is_class_v<T>) {
      return {.name = detail::Spelling<T>()};
    } else {
      return {.kind = ValueType::Kind::Record,
              .name = detail::Spelling<T>(),
              .slot = &TypeSlot<T>::type,
              .get = &Get,
              .set = &Set};
    }
  }
  // The cast is needed because ReferenceToAny takes a plain void*; its signature has no const
  // form.
  static Any Get(const void* value) { return detail::ReferenceToAny(valueType<T>, const_cast<void*>(value)); }
  static void Set(void* value, const Any& from) { detail::AssignRecord(valueType<T>, value, from); }
};

template <> struct ValueTypeOf<bool> : detail::PlainType<bool, ValueType::Kind::Bool, &Any::ToBool> {};
template <> struct ValueTypeOf<float> : detail::PlainType<float, ValueType::Kind::Float, &Any::ToFloat> {};
template <> struct ValueTypeOf<double> : detail::PlainType<double, ValueType::Kind::Double, &Any::ToDouble> {};
template <> struct ValueTypeOf<std::string> : detail::PlainType<std::string, ValueType::Kind::Text, &Any::ToText> {};
template <> struct ValueTypeOf<Fp> : detail::PlainType<Fp, ValueType::Kind::Fp, &Any::ToFp> {};
template <> struct ValueTypeOf<Fp2> : detail::PlainType<Fp2, ValueType::Kind::Fp2, &Any::ToFp2> {};
template <> struct ValueTypeOf<Bytes> : detail::PlainType<Bytes, ValueType::Kind::Bytes, &Any::ToBytes> {};
template <> struct ValueTypeOf<Json> : detail::PlainType<Json, ValueType::Kind::Json, &Any::ToJson> {};
// Needed beside the general pointer case: Type is a class itself, and a pointer to it would
// otherwise be described as a pointer to an object.
template <> struct ValueTypeOf<const Type*> : detail::PlainType<const Type*, ValueType::Kind::Type, &Any::ToType> {};
template <> struct ValueTypeOf<Type> {  // by reference only
  // Get passes on the address of the Type and makes no copy. There is no `set`; FromAny has a
  // branch of its own for Type.
  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Type, .name = "zarn::Type", .get = [](const void* value) {
              return Any(static_cast<const Type*>(value));
            }};
  }
};
// An Any is copied as it is, so it never ends up wrapped in a second one.
template <> struct ValueTypeOf<Any> {
  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Any,
            .name = "zarn::Any",
            .get = [](const void* value) { return *static_cast<const Any*>(value); },
            .set = [](void* value, const Any& from) { *static_cast<Any*>(value) = from; }};
  }
};
// Declared without a body on purpose of the lookup: using one before its definition is seen fails
// to compile, where it would otherwise pass for a generic class.
template <class R, class... A> struct ValueTypeOf<Delegate<R(A...)>>;  // these are in callables.h
template <class... A> struct ValueTypeOf<Event<A...>>;
template <class T> struct ValueTypeOf<Task<T>>;

// bool is integral too, but its full specialization above is preferred.
template <std::integral T> struct ValueTypeOf<T> {
  static consteval ValueType Make() {
    // Int is for what fits in 32 signed bits: int8_t, uint16_t and int32_t. A uint32_t has four
    // bytes but isn't int32_t, so it becomes Long, which has room for 4294967295.
    return {.kind = sizeof(T) < 4 || std::same_as<T, int32_t> ? ValueType::Kind::Int : ValueType::Kind::Long,
            .name = detail::Spelling<T>(),
            .get = [](const void* value) { return Any(*static_cast<const T*>(value)); },
            .set = [](void* value,
                      const Any& from) { *static_cast<T*>(value) = static_cast<T>(detail::ToInteger(from, sizeof(T) * 8)); },
            .isUnsigned = std::is_unsigned_v<T>,
            .size = sizeof(T)};
  }
};

template <class T>
  requires std::is_enum_v<T>
struct ValueTypeOf<T> {
  using Number = std::conditional_t<(sizeof(T) > 4), int64_t, int32_t>;
  static consteval ValueType Make() {
    return {
        .kind = ValueType::Kind::Enum, .name = detail::Spelling<T>(), .slot = &TypeSlot<T>::type, .get = &Get, .set = &Set};
  }
  // An enumerator crosses as its number: int32_t for enums of up to four bytes, int64_t for larger
  // ones.
  static Any Get(const void* value) { return Any(static_cast<Number>(*static_cast<const T*>(value))); }
  static void Set(void* value, const Any& from) {
    *static_cast<T*>(value) = static_cast<T>(detail::ToEnumerator(valueType<T>, from));
  }
};

// Texts and lists that somebody else keeps: fields of these types can only be read.
template <> struct ValueTypeOf<std::string_view> {
  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Text, .name = "std::string_view", .get = [](const void* value) {
              return Any(*static_cast<const std::string_view*>(value));
            }};
  }
};
template <> struct ValueTypeOf<const char*> {
  static consteval ValueType Make() {
    // A null pointer becomes an empty Any, since no text can be read from it.
    return {.kind = ValueType::Kind::Text, .name = "const char *", .get = [](const void* value) {
              const char* text = *static_cast<const char* const*>(value);
              return text == nullptr ? Any() : Any(text);
            }};
  }
};

template <> struct ValueTypeOf<std::span<const Any>> {
  static consteval ValueType Make() {
    // The elements are copied into a list of their own, so the result doesn't depend on the array
    // behind the span.
    return {.kind = ValueType::Kind::List, .name = "std::span<const zarn::Any>", .get = [](const void* value) {
              const auto& list = *static_cast<const std::span<const Any>*>(value);
              return Any(AnyList(list.begin(), list.end()));
            }};
  }
};

// Limited to classes: an int* falls through to the general case and has no conversion.
template <class T>
  requires std::is_class_v<T>
struct ValueTypeOf<T*> : detail::PointerType<T*, T, ValueType::Kind::Pointer> {};
template <class T> struct ValueTypeOf<Ptr<T>> : detail::PointerType<Ptr<T>, T, ValueType::Kind::Pointer> {};
// The kind Shared, like Owned below, makes PointerType hold the object and not merely refer to it.
template <class T> struct ValueTypeOf<Ref<T>> : detail::PointerType<Ref<T>, T, ValueType::Kind::Shared> {};
template <class T> struct ValueTypeOf<Own<T>> : detail::PointerType<Own<T>, T, ValueType::Kind::Owned> {};

// Kept apart from PointerType because the ownership lies in the shared_ptr itself and must be
// carried along with the address.
template <class T> struct ValueTypeOf<std::shared_ptr<T>> {
  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Shared,
            .name = detail::Spelling<std::shared_ptr<T>>(),
            .slot = &TypeSlot<std::remove_cv_t<T>>::type,
            .get = &Get,
            .set = &Set};
  }
  static Any Get(const void* value) {
    const auto& shared = *static_cast<const std::shared_ptr<T>*>(value);
    if (!shared) return {};
    // The new shared_ptr takes part in the same ownership but stores the address without type or
    // const, so the object lives as long as the Any does.
    return AnyRecord{std::shared_ptr<void>(shared, detail::Erase(shared.get())), TypeSlot<std::remove_cv_t<T>>::type};
  }
  static void Set(void* value, const Any& from) {
    // Gives the address as T, which may differ from the address of the whole record when T is one
    // of its bases.
    void* address = detail::FindTarget(valueType<std::shared_ptr<T>>, from).address;
    auto& shared = *static_cast<std::shared_ptr<T>*>(value);
    // None clears the pointer. Otherwise the result shares ownership of the record held by `from`
    // while pointing at its T part.
    if (address == nullptr) shared = nullptr;
    else shared = std::shared_ptr<T>(from.ToRecord().value, static_cast<T*>(address));
  }
};

// Matches a template with its default allocator and comparison. A std::set with a comparison of
// its own isn't covered and counts as a generic class.
#define ZARN_LIST(Template, isOrdered) \
  template <class E> struct ValueTypeOf<Template<E>> \
      : detail::ContainerType<Template<E>, ValueType::Kind::List, detail::ListOperations<Template<E>, E, isOrdered>> {}
ZARN_LIST(List, true);
ZARN_LIST(std::vector, true);
ZARN_LIST(std::deque, true);
ZARN_LIST(std::list, true);
ZARN_LIST(std::set, true);
// Not ordered: the sequence of a walk follows from the hashes and may differ between equal sets.
ZARN_LIST(std::unordered_set, false);
#undef ZARN_LIST

// The same limits as for lists: custom comparisons, hashes and allocators aren't matched.
#define ZARN_MAP(Template, isOrdered) \
  template <class K, class V> struct ValueTypeOf<Template<K, V>> \
      : detail::ContainerType<Template<K, V>, ValueType::Kind::Map, \
                              detail::MapOperations<Template<K, V>, K, V, isOrdered>> {}
ZARN_MAP(std::map, true);
ZARN_MAP(std::unordered_map, false);
ZARN_MAP(OrderedMap, true);
#undef ZARN_MAP

template <class E, size_t count> struct ValueTypeOf<std::array<E, count>>
    : detail::ContainerType<std::array<E, count>, ValueType::Kind::List, detail::ArrayOperations<std::array<E, count>, E>> {
};
// Built-in arrays can share ArrayOperations with std::array, as std::size, indexing and range
// loops work on both.
template <class E, size_t count> struct ValueTypeOf<E[count]>
    : detail::ContainerType<E[count], ValueType::Kind::List, detail::ArrayOperations<E[count], E>> {};
template <class V> struct ValueTypeOf<std::optional<V>>
    : detail::ContainerType<std::optional<V>, ValueType::Kind::Optional, detail::OptionalOperations<std::optional<V>, V>> {};

// What `FromAny<A>` gives for a parameter of type A: classes and texts by reference stay references.
template <class A, class T = std::remove_cvref_t<A>> using Passed = std::conditional_t<
    std::is_lvalue_reference_v<A> && (detail::Generic<T> || std::same_as<T, std::string> || std::same_as<T, Type>), A, T>;

// Passed decides the result: a const std::string& stays a reference, while a const
// std::vector<int>& gives a new vector that the caller owns.
template <class A> Passed<A> FromAny(const Any& from) {
  using T = std::remove_cvref_t<A>;
  if constexpr (detail::Generic<T>) {
    // NeedTarget throws for none, so there is an object to dereference. A parameter by value gets
    // a copy of it here.
    return *static_cast<T*>(detail::NeedTarget(valueType<T*>, from));
  } else if constexpr (std::same_as<T, std::string> || std::same_as<T, std::string_view>) {
    return from.ToText();
  } else if constexpr (std::same_as<T, Type>) {
    // A reference can't be null, so an Any without a Type must throw before the next line.
    if (from.ToType() == nullptr) ThrowNullReference();
    return *from.ToType();
  } else if constexpr (std::same_as<T, std::span<const Any>>) {
    return from.ToList();
  } else if constexpr (std::same_as<T, const char*>) {
    return from.ToText().c_str();
  } else {
    // An unsupported parameter type throws when the call happens; the program around it still
    // compiles.
    if constexpr (valueType<T>.set == nullptr) detail::ThrowUnsupported(valueType<T>);
    // Starts from a default value, which matters where `set` leaves parts alone: a std::array<int,
    // 3> given two elements ends with 0.
    T value{};
    if constexpr (valueType<T>.set != nullptr) valueType<T>.set(&value, from);
    return value;
  }
}

// R is an lvalue reference when the caller passes a named object, and a plain type for a
// temporary. Generic classes depend on this difference.
template <class R> Any ToAny(R&& value) {
  using T = std::remove_cvref_t<R>;
  if constexpr (!detail::Generic<T>) {
    if constexpr (valueType<T>.get == nullptr) detail::ThrowUnsupported(valueType<T>);
    else return valueType<T>.get(&value);
  } else if constexpr (std::is_lvalue_reference_v<R>) {
    // std::addressof finds the real address even if the class overloads the & operator.
    return detail::ReferenceToAny(valueType<T*>, detail::Erase(std::addressof(value)));
  } else if constexpr (std::derived_from<T, Object>) {
    // A temporary would die with the call, so it is moved to the heap and held by a Ref from the
    // start.
    return Any(Ref<Object>(new T(std::move(value))));
  } else {
    // Records have no Object base to be held by, so a shared_ptr owns the moved copy. Its deleter
    // casts back to T, so the right destructor runs.
    return AnyRecord{std::shared_ptr<void>(new T(std::move(value)), [](void* record) { delete static_cast<T*>(record); }),
                     TypeSlot<T>::type};
  }
}

}  // namespace zarn
