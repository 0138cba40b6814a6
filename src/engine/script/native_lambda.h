/*
 * Turns a callable that takes a ScriptCall into a function that scripts can call. MakeFunction
 * hands the object that holds it to the engine, so the callable lives until the script's function
 * has been collected and the object behind it deleted.
 */
#pragma once

#include <memory>
#include <type_traits>
#include <utility>

#include "engine/script/native_object.h"

namespace zarn {

template <class F> class NativeLambda final : public NativeFunction {
 public:
  NativeLambda(ScriptContext& context, F function) : NativeFunction(context), function(std::move(function)) {}
  JSValueRef Call(const ScriptCall& call) override { return function(call); }

 private:
  F function;
};

// A script's function that calls `function(const ScriptCall&)`.
template <class F> JSObjectRef MakeLambda(ScriptContext& context, F&& function) {
  // Because of std::decay_t the object holds a value of its own even when an lvalue is passed, so
  // the caller's variable may go out of scope.
  return MakeFunction(std::make_unique<NativeLambda<std::decay_t<F>>>(context, std::forward<F>(function)));
}

}  // namespace zarn
