/*
 * Builds the descriptors of the type table from C++ types, mostly at compile time. The consteval
 * functions fill plain structures with addresses and function pointers, and leave a pointer null
 * or set a flag where a type can't do something; the run-time code in type.cpp relies on that.
 * Inside the lambdas a void pointer is cast straight to the class, so it must be the address as
 * exactly that class. Slots are passed on by address, since their contents arrive only with
 * registration.
 */
#pragma once

#include <array>
#include <type_traits>

#include "engine/core/callables.h"
#include "engine/core/pair_type.h"

// What the generated sources of the type table are made of. Nobody else needs it.

namespace zarn::entry {

template <class A> consteval Parameter MakeParameter() {
  using T = std::remove_cvref_t<A>;
  // Such a reference is described as a pointer and is not an out parameter, as isOut keeps its
  // default.
  if constexpr (std::is_lvalue_reference_v<A> && detail::Generic<T>) return {&valueType<T*>};
  else return {&valueType<T>, Arguments::isOut<A>};
}

// Methods with the same parameter list share one array. It has static storage, so a Method's span
// can point to it for good.
template <class... A> inline constexpr std::array<Parameter, sizeof...(A)> parameters{MakeParameter<A>()...};

template <class R> consteval const ValueType* Result() {
  if constexpr (std::is_void_v<R>) return nullptr;
  else return MakeParameter<R>().type;
}

// `F` is the field's type as the class declares it.
template <class F> consteval Field InstanceField(std::string_view name, size_t offset, bool isSaved) {
  const ValueType* type = &valueType<F>;
  const bool isReadOnly = std::is_const_v<F> || type->set == nullptr;
  // Delegates, tasks and bytes are never saved, and neither is what can't be set again: a `const
  // int` has isSaved false even when the caller asks for true.
  const bool isData =
      type->kind != ValueType::Kind::Function && type->kind != ValueType::Kind::Task && type->kind != ValueType::Kind::Bytes;
  return {
      .name = name, .type = type, .offset = offset, .isReadOnly = isReadOnly, .isSaved = isSaved && isData && !isReadOnly};
}

template <class F> consteval Field StaticField(std::string_view name, F* address) {
  const ValueType* type = &valueType<F>;
  return {.name = name,
          .type = type,
          .address = const_cast<std::remove_cv_t<F>*>(address),
          .isStatic = true,
          .isReadOnly = std::is_const_v<F> || type->set == nullptr,
          .isSaved = false};
}

// Without a setter the property is read-only, so Field::Set throws before it could call null. Here
// isSaved is taken as given.
template <class R> consteval Field Property(std::string_view name, Any (*getter)(const Field&, void*),
                                            void (*setter)(const Field&, void*, const Any&), bool isStatic, bool isSaved) {
  return {.name = name,
          .type = Result<R>(),
          .getter = getter,
          .setter = setter,
          .isStatic = isStatic,
          .isReadOnly = setter == nullptr,
          .isSaved = isSaved};
}

template <class C, class B> constexpr Base DerivedFrom() {
  return {&TypeSlot<B>::type, [](void* self) -> void* { return static_cast<B*>(static_cast<C*>(self)); }};
}

// Takes over the new object. For a record the slot must already be filled, because its deleter is
// read from there.
template <class C> Any Constructed(C* created) {
  if constexpr (std::derived_from<C, Object>) return Any(Ref<Object>(created));
  else return AnyRecord{std::shared_ptr<void>(created, TypeSlot<C>::type->operations.destroy), TypeSlot<C>::type};
}

// Having a virtual function is enough to count as Object, also without deriving from zarn's
// Object.
template <class C> consteval Type::Kind KindOf() {
  if (std::is_enum_v<C>) return Type::Kind::Enum;
  return std::is_polymorphic_v<C> ? Type::Kind::Object : Type::Kind::Record;
}

template <class C, bool isCopyable> consteval Type::Operations OperationsOf() {
  Type::Operations operations;
  // Type::Create puts objects into a Ref<Object>, so a polymorphic class that isn't an Object gets
  // no create.
  if constexpr (std::default_initializable<C> && (!std::is_polymorphic_v<C> || std::derived_from<C, Object>)) {
    operations.create = []() -> void* { return new C(); };
  }
  if constexpr (requires(C& self, const Json& data) { self.ReadJson(data); }) {
    operations.read = [](void* self, const Json& data) { static_cast<C*>(self)->ReadJson(data); };
  }
  // The result must be Json by value; a WriteJson that returns a reference or isn't const is not
  // picked up.
  if constexpr (requires(const C& self) {
                  { self.WriteJson() } -> std::same_as<Json>;
                }) {
    operations.write = [](const void* self, Json& data) { data = static_cast<const C*>(self)->WriteJson(); };
  }
  if constexpr (std::is_polymorphic_v<C>) {
    operations.toObject = [](void* self) { return const_cast<Object*>(detail::ObjectOf(static_cast<C*>(self))); };
    // Gives null for an object of another class, which TypeOf uses as its test.
    operations.fromObject = [](Object* object) -> void* { return dynamic_cast<C*>(object); };
  } else {
    if constexpr (std::destructible<C>) operations.destroy = [](void* record) { delete static_cast<C*>(record); };
    // The traits alone don't settle it: a class with a vector of std::unique_ptr passes them, yet
    // its copy doesn't compile. With isCopyable false that code is never instantiated.
    if constexpr (isCopyable && std::copy_constructible<C>) {
      operations.copy = [](const void* from) -> void* { return new C(*static_cast<const C*>(from)); };
    }
    if constexpr (isCopyable && std::is_copy_assignable_v<C>) {
      operations.assign = [](void* to, const void* from) { *static_cast<C*>(to) = *static_cast<const C*>(from); };
    }
  }
  return operations;
}

}  // namespace zarn::entry
