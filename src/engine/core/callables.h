/*
 * Adapts delegates in both directions between a typed signature and a call with a span of Any, and
 * describes tasks, delegates and events to the converters through ValueTypeOf. TypedTarget turns
 * its arguments into Any values and converts the result back. UntypedTarget does the reverse with
 * an Arguments object, which also collects the out parameters. FollowTask does for tasks what the
 * targets do for calls: it returns a new task at once and converts the result when the first one
 * ends.
 */
#pragma once

#include <array>
#include <memory>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/converters.h"
#include "engine/core/event.h"
#include "engine/core/task.h"

// Typed callables from callables over any values, and back. Both keep their identity: what was made from
// the same script function is equal, and goes back to scripts as that function.

namespace zarn {

// The arguments of one call by name. References to plain values are out parameters: they live here during
// the call and return with its result.
class Arguments {
 public:
  // The span is kept, not copied, so the given values must outlive this object.
  explicit Arguments(std::span<const Any> given) : given(given) {}

  size_t Count() const { return given.size(); }

  // The return type keeps the reference that Out gives. Only Out copes with an index past the end;
  // for other parameters the caller must have checked Count() first.
  template <class A> decltype(auto) As(size_t index) {
    using T = std::remove_cvref_t<A>;
    if constexpr (isOut<A>) return Out<T>(index);
    else return FromAny<A>(given[index]);
  }

  Any Return();
  template <class R> Any Return(R&& result) { return AddOuts(ToAny(std::forward<R>(result))); }

  // So `int&` is an out parameter, while `int` and `const int&` are not.
  template <class A> static constexpr bool isOut = std::is_lvalue_reference_v<A> &&
                                                   !std::is_const_v<std::remove_reference_t<A>> &&
                                                   !detail::Generic<std::remove_cvref_t<A>>;

 private:
  struct OutValue {
    size_t index;
    const ValueType* type;
    std::shared_ptr<void> value;
  };

  template <class T> T& Out(size_t index) {
    auto value = std::make_shared<T>();
    // An argument that is missing or None, or a type that can't be set, leaves the value as T's
    // default.
    if (index < given.size() && !given[index].IsNone() && valueType<T>.set != nullptr) {
      valueType<T>.set(value.get(), given[index]);
    }
    // The value has its own allocation, so this reference stays good when the pointer moves into
    // the vector and when the vector grows for later parameters.
    T& result = *value;
    outs.push_back({index, &valueType<T>, std::move(value)});
    return result;
  }
  Any AddOuts(Any result);
  Any WithOuts(AnyList results);

  std::span<const Any> given;
  std::vector<OutValue> outs;
};

namespace detail {

// A typed delegate over a callable of any values.
template <class R, class... A> class TypedTarget final : public DelegateTarget<R, A...> {
 public:
  explicit TypedTarget(AnyFunction function) : function(std::move(function)) {}
  R Call(A... arguments) const override {
    // A named array, because the function sees only a span over it and the values must live until
    // the call is over.
    const std::array<Any, sizeof...(A)> given{ToAny(static_cast<A&&>(arguments))...};
    if constexpr (std::is_void_v<R>) function(given);
    else return FromAny<R>(function(given));
  }
  bool IsAlive() const override { return static_cast<bool>(function); }
  // Only a target of the same signature can be equal, and then the wrapped functions decide, not
  // the addresses of the targets.
  bool Equals(const DelegateTarget<R, A...>& other) const override {
    auto* same = dynamic_cast<const TypedTarget*>(&other);
    return same != nullptr && same->function == function;
  }

  const AnyFunction function;
};

// A callable of any values over a typed delegate.
template <class R, class... A> class UntypedTarget final : public DelegateTarget<Any, std::span<const Any>> {
 public:
  explicit UntypedTarget(Delegate<R(A...)> delegate) : delegate(std::move(delegate)) {}
  Any Call(std::span<const Any> given) const override {
    // Needed before the arguments are read, as As indexes without a check. Out parameters count
    // too, though None will do for them. Surplus arguments are ignored: three values for two
    // parameters pass the first two.
    if (given.size() < sizeof...(A)) throw ArgumentError("too few arguments for " + std::string(Spelling<R(A...)>()));
    Arguments arguments(given);
    return [&]<size_t... i>(std::index_sequence<i...>) {
      if constexpr (std::is_void_v<R>) {
        delegate(arguments.As<A>(i)...);
        return arguments.Return();
      } else {
        // The delegate has finished before Return runs, so the out values are read in their final
        // state.
        return arguments.Return(delegate(arguments.As<A>(i)...));
      }
    }(std::index_sequence_for<A...>());
  }
  bool IsAlive() const override { return static_cast<bool>(delegate); }
  bool Equals(const DelegateTarget<Any, std::span<const Any>>& other) const override {
    auto* same = dynamic_cast<const UntypedTarget*>(&other);
    return same != nullptr && same->delegate == delegate;
  }

 private:
  Delegate<R(A...)> delegate;
};

template <class R, class... A> Delegate<R(A...)> ToDelegate(const AnyFunction& function) {
  if (!function) return {};
  return Delegate<R(A...)>(std::make_shared<const TypedTarget<R, A...>>(function));
}

template <class R, class... A> AnyFunction ToAnyFunction(const Delegate<R(A...)>& delegate) {
  if (!delegate) return {};
  // Unwraps rather than wraps again, which keeps a function from gathering a layer with each trip.
  // It works only when the signature is exactly the same.
  if (auto* typed = dynamic_cast<const TypedTarget<R, A...>*>(delegate.Get())) return typed->function;
  return AnyFunction(std::make_shared<const UntypedTarget<R, A...>>(delegate));
}

// A task that ends like another one, with its result converted.
template <class To, class From, class Convert> Task<To> FollowTask(const Task<From>& task, Convert convert) {
  if (!task) return {};
  TaskSource<To> source;
  // The source is captured by value because the local one is gone when the task ends later.
  task.Then([source, convert](const Task<From>& ended) {
    if (ended.IsCancelled()) return source.SetCancelled();
    if (ended.IsFailed()) return source.SetError(ended.Error());
    // A result that can't be converted fails the new task, instead of throwing into whoever ended
    // the first one.
    try {
      convert(source, ended);
    } catch (...) {
      source.SetError(std::current_exception());
    }
  });
  return source.GetTask();
}

}  // namespace detail

template <class T> struct ValueTypeOf<Task<T>> {
  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Task, .name = detail::Spelling<Task<T>>(), .get = &Get, .set = &Set};
  }
  // An empty task gives an empty Task<Any>, which Any stores as None, and Set turns None back into
  // an empty task.
  static Any Get(const void* value) {
    return detail::FollowTask<Any>(*static_cast<const Task<T>*>(value), [](auto& source, const Task<T>& ended) {
      if constexpr (std::is_void_v<T>) source.SetResult();
      else source.SetResult(ToAny(ended.Result()));
    });
  }
  static void Set(void* value, const Any& from) {
    *static_cast<Task<T>*>(value) = detail::FollowTask<T>(from.ToTask(), [](auto& source, const Task<Any>& ended) {
      // A task without a result drops whatever value the other one ended with.
      if constexpr (std::is_void_v<T>) source.SetResult();
      else source.SetResult(FromAny<T>(ended.Result()));
    });
  }
};

template <class R, class... A> struct ValueTypeOf<Delegate<R(A...)>> {
  using D = Delegate<R(A...)>;
  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Function,
            .name = detail::Spelling<D>(),
            .get = [](const void* value) { return Any(detail::ToAnyFunction(*static_cast<const D*>(value))); },
            .set = [](void* value,
                      const Any& from) { *static_cast<D*>(value) = detail::ToDelegate<R, A...>(from.ToFunction()); }};
  }
};

template <> struct ValueTypeOf<AnyFunction> : detail::PlainType<AnyFunction, ValueType::Kind::Function, &Any::ToFunction> {};

template <class... A> struct ValueTypeOf<Event<A...>> {
  static constexpr ValueType::Listeners listeners{
      [](void* event, const AnyFunction& listener) {
        static_cast<Event<A...>*>(event)->Add(detail::ToDelegate<void, A...>(listener));
      },
      [](void* event, const AnyFunction& listener) {
        // This delegate is a new one, so the listener added earlier can be found only by comparing
        // functions.
        static_cast<Event<A...>*>(event)->Remove(detail::ToDelegate<void, A...>(listener));
      }};
  // An event has no get or set: it isn't converted as a value, only listened to.
  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Event, .name = detail::Spelling<Event<A...>>(), .listeners = &listeners};
  }
};

}  // namespace zarn
