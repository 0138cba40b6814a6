#pragma once

#include <concepts>
#include <cstddef>
#include <functional>
#include <type_traits>
#include <utility>

#include "engine/core/error.h"
#include "engine/core/object.h"

// The three pointers of the code base. All of them work as fields of types that are only declared.
//
//            owns             reads as null when
//   Own<T>   alone            empty
//   Ref<T>   shared, counted  empty, or its target's life has ended; `->` still reaches the storage
//   Ptr<T>   no               empty, or its target's life has ended
//
// `->` on nothing throws NullReferenceError. Only heap objects may be held by an Own or a Ref.

namespace zarn {

template <class T> class Ptr;
template <class T> class Ref;
template <class T> class Own;

namespace detail {

// The Object inside any target; interfaces that don't derive from Object are asked at run time.
template <class T> const Object* ObjectOf(T* target) {
  if constexpr (std::derived_from<T, Object>) {
    return target;
  } else {
    return dynamic_cast<const Object*>(target);
  }
}

template <class P> struct PointerTarget {};
template <class T> struct PointerTarget<Ptr<T>> {
  using Type = T;
};
template <class T> struct PointerTarget<Ref<T>> {
  using Type = T;
};
template <class T> struct PointerTarget<Own<T>> {
  using Type = T;
};
template <class T> struct PointerTarget<T*> {
  using Type = T;
};

template <class P>
concept SmartPointer = requires { typename PointerTarget<P>::Type; } && !std::is_pointer_v<P>;
template <class P>
concept AnyPointer = requires { typename PointerTarget<P>::Type; };

}  // namespace detail

template <class T> class Ptr {
 public:
  Ptr() = default;
  Ptr(std::nullptr_t) {}
  Ptr(T* t) {
    if (t == nullptr) return;
    target = t;
    life = detail::ObjectOf(t)->CurrentLife();
  }
  // For callers that know the object although T is only declared.
  Ptr(T* t, const Object* object) : target(t), life(object->CurrentLife()) {}
  template <class U>
    requires std::convertible_to<U*, T*>
  Ptr(const Ptr<U>& other) : target(other.target), life(other.life) {}

  explicit operator bool() const { return Object::IsAlive(life); }
  T* operator->() const {
    if (!*this) [[unlikely]]
      ThrowNullReference();
    return target;
  }
  T& operator*() const { return *operator->(); }
  // The bare pointer, or null. Only for the moment: never keep it.
  T* Get() const { return *this ? target : nullptr; }

 private:
  template <class> friend class Ptr;
  T* target = nullptr;
  Object::Life life;
};

template <class T> class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  explicit Ref(T* t) : target(t), object(t ? detail::ObjectOf(t) : nullptr) {
    if (object) object->Hold();
  }
  Ref(T* t, const Object* object) : target(t), object(object) { object->Hold(); }
  explicit Ref(const Ptr<T>& t) : Ref(t.Get()) {}
  Ref(const Ref& other) : target(other.target), object(other.object) {
    if (object) object->Hold();
  }
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(const Ref<U>& other) : target(other.target), object(other.object) {
    if (object) object->Hold();
  }
  Ref(Ref&& other) noexcept : target(std::exchange(other.target, nullptr)), object(std::exchange(other.object, nullptr)) {}
  Ref& operator=(Ref other) noexcept {
    std::swap(target, other.target);
    std::swap(object, other.object);
    return *this;
  }
  ~Ref() {
    if (object) object->Drop();
  }

  explicit operator bool() const { return object != nullptr && !object->Ended(); }
  T* operator->() const {
    if (target == nullptr) [[unlikely]]
      ThrowNullReference();
    return target;
  }
  T& operator*() const { return *operator->(); }
  T* Get() const { return *this ? target : nullptr; }
  template <class U>
    requires std::convertible_to<T*, U*>
  operator Ptr<U>() const {
    return Ptr<U>(Get());
  }

 private:
  template <class> friend class Ref;
  template <class> friend class Own;
  T* target = nullptr;
  const Object* object = nullptr;
};

// When it lets go, the object's life ends; a Ref that is still held finishes on the storage.
template <class T> class Own {
 public:
  Own() = default;
  Own(std::nullptr_t) {}
  explicit Own(T* t) : held(t) {}
  Own(T* t, const Object* object) : held(t, object) {}
  Own(Own&& other) noexcept = default;
  template <class U>
    requires std::convertible_to<U*, T*>
  Own(Own<U>&& other) noexcept : held(std::exchange(other.held, nullptr)) {}
  Own& operator=(Own other) noexcept {
    std::swap(held, other.held);
    return *this;
  }
  ~Own() {
    if (held) const_cast<Object*>(held.object)->End();
  }

  explicit operator bool() const { return static_cast<bool>(held); }
  T* operator->() const { return held.operator->(); }
  T& operator*() const { return *held; }
  T* Get() const { return held.Get(); }
  template <class U>
    requires std::convertible_to<T*, U*>
  operator Ptr<U>() const {
    return Ptr<U>(Get());
  }
  template <class U>
    requires std::convertible_to<T*, U*>
  operator Ref<U>() const {
    return Ref<U>(Get());
  }

 private:
  template <class> friend class Own;
  Ref<T> held;
};

template <class T, class... A> Own<T> MakeOwn(A&&... arguments) { return Own<T>(new T(std::forward<A>(arguments)...)); }
template <class T, class... A> Ref<T> MakeRef(A&&... arguments) { return Ref<T>(new T(std::forward<A>(arguments)...)); }

// Two pointers are equal when they lead to the same living object, or both to none.
template <detail::AnyPointer A, detail::AnyPointer B>
  requires(detail::SmartPointer<A> || detail::SmartPointer<B>)
bool operator==(const A& a, const B& b) {
  auto bare = [](const auto& pointer) {
    if constexpr (std::is_pointer_v<std::remove_cvref_t<decltype(pointer)>>) return pointer;
    else return pointer.Get();
  };
  return bare(a) == bare(b);
}
template <detail::SmartPointer P> bool operator==(const P& pointer, std::nullptr_t) { return !pointer; }

// A pointer to the same object as a derived type, or null.
template <class To, class From> Ptr<To> Cast(const From& pointer) {
  if constexpr (std::is_pointer_v<From>) return Ptr<To>(dynamic_cast<To*>(pointer));
  else return Ptr<To>(dynamic_cast<To*>(pointer.Get()));
}

}  // namespace zarn
