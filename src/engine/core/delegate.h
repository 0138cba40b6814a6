#pragma once

#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "engine/core/pointers.h"

namespace zarn {

// A callable that can be compared, so that a listener can be removed again.
//
//   Delegate<void(int)>(this, &Hud::OnHit)          equal to every other one made from the same two
//   Delegate<void(int)>(&Hud::CountHit)             the same, for a function without owner
//   Delegate<void(int)>(this, [](int damage) {…})   equal to its own copies; so is a lambda without owner
//
// The owner is held weakly: once its life has ended, a call does nothing and gives an empty result.
template <class Signature> class Delegate;

// What a delegate calls. Other kinds of callables (script functions) derive from it.
template <class R, class... A> class DelegateTarget {
 public:
  virtual ~DelegateTarget() = default;
  virtual R Call(A... arguments) const = 0;
  virtual bool IsAlive() const { return true; }
  virtual bool Equals(const DelegateTarget& other) const { return this == &other; }
};

namespace detail {

template <class T, class Method, class R, class... A> class MethodTarget final : public DelegateTarget<R, A...> {
 public:
  MethodTarget(Ptr<T> owner, Method method) : owner(owner), method(method) {}
  R Call(A... arguments) const override { return ((*owner).*method)(std::forward<A>(arguments)...); }
  bool IsAlive() const override { return static_cast<bool>(owner); }
  bool Equals(const DelegateTarget<R, A...>& other) const override {
    auto* same = dynamic_cast<const MethodTarget*>(&other);
    return same != nullptr && same->owner == owner && same->method == method;
  }

 private:
  Ptr<T> owner;
  Method method;
};

template <class F, class R, class... A> class FunctionTarget : public DelegateTarget<R, A...> {
 public:
  explicit FunctionTarget(F function) : function(std::move(function)) {}
  R Call(A... arguments) const override {
    if constexpr (std::is_void_v<R>) function(std::forward<A>(arguments)...);
    else return function(std::forward<A>(arguments)...);
  }
  bool Equals(const DelegateTarget<R, A...>& other) const override {
    if constexpr (!std::is_pointer_v<F>) return this == &other;
    else return typeid(other) == typeid(FunctionTarget) && static_cast<const FunctionTarget&>(other).function == function;
  }

 private:
  mutable F function;
};

template <class T, class F, class R, class... A> class OwnedFunctionTarget final : public FunctionTarget<F, R, A...> {
 public:
  OwnedFunctionTarget(Ptr<T> owner, F function) : FunctionTarget<F, R, A...>(std::move(function)), owner(owner) {}
  bool IsAlive() const override { return static_cast<bool>(owner); }
  bool Equals(const DelegateTarget<R, A...>& other) const override { return this == &other; }

 private:
  Ptr<T> owner;
};

}  // namespace detail

template <class R, class... A> class Delegate<R(A...)> {
 public:
  using Target = DelegateTarget<R, A...>;

  Delegate() = default;
  Delegate(std::nullptr_t) {}
  explicit Delegate(std::shared_ptr<const Target> target) : target(std::move(target)) {}

  template <class F>
    requires(!std::same_as<std::remove_cvref_t<F>, Delegate> && std::is_invocable_r_v<R, F&, A...>)
  Delegate(F&& function)
      : target(std::make_shared<detail::FunctionTarget<std::decay_t<F>, R, A...>>(std::forward<F>(function))) {}

  template <class T, class C>
    requires std::derived_from<T, C>
  Delegate(T* owner, R (C::*method)(A...))
      : target(std::make_shared<detail::MethodTarget<T, R (C::*)(A...), R, A...>>(owner, method)) {}
  template <class T, class C>
    requires std::derived_from<T, C>
  Delegate(T* owner, R (C::*method)(A...) const)
      : target(std::make_shared<detail::MethodTarget<T, R (C::*)(A...) const, R, A...>>(owner, method)) {}

  template <class T, class F>
    requires std::is_invocable_r_v<R, F&, A...>
  Delegate(T* owner, F&& function)
      : target(
            std::make_shared<detail::OwnedFunctionTarget<T, std::decay_t<F>, R, A...>>(owner, std::forward<F>(function))) {}

  // Whether a call reaches anybody.
  explicit operator bool() const { return target != nullptr && target->IsAlive(); }

  R operator()(A... arguments) const {
    if (!*this) {
      if constexpr (std::is_void_v<R>) return;
      else return R{};
    }
    std::shared_ptr<const Target> keep = target;  // the call may overwrite this very delegate
    return keep->Call(std::forward<A>(arguments)...);
  }

  const Target* Get() const { return target.get(); }

  bool operator==(const Delegate& other) const {
    return target == other.target || (target && other.target && target->Equals(*other.target));
  }

 private:
  std::shared_ptr<const Target> target;
};

}  // namespace zarn
