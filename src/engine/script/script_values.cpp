/*
 * Turns script values into Any and back. ToAny copies primitives and hands back the native value
 * behind a wrapped object, while other objects stay in the engine and cross as a ScriptObject,
 * which As converts to a list, bytes, JSON, a task or a function only when asked. ToScript goes
 * the other way, guided by an optional ValueType, and returns functions and objects of this
 * environment as themselves. Code that native callers may reach from outside a script, such as
 * ScriptFunction::Call, As and the continuation in TaskToScript, holds a ScriptContext::Entry
 * while it uses the engine.
 */
#include <algorithm>
#include <cstring>

#include "engine/core/frame_time.h"
#include "engine/script/native_lambda.h"
#include "engine/script/script_context.h"
#include "engine/script/script_function.h"
#include "engine/script/script_object.h"

// How values cross between scripts and native code.

namespace zarn {
namespace {

// A native callable in the hands of scripts.
class NativeCallable final : public NativeFunction {
 public:
  NativeCallable(ScriptContext& context, AnyFunction function) : NativeFunction(context), function(std::move(function)) {}
  // Unwrapping gives the original function, so a callable that goes to a script and comes back
  // isn't wrapped twice.
  Any ToAny() const override { return function; }
  JSValueRef Call(const ScriptCall& call) override { return context.ToScript(function(context.ToAnys(call.arguments))); }

 private:
  const AnyFunction function;
};

// The conversion keeps only the low 64 bits, so the result is compared with the original, once as
// signed and once as unsigned. 2^64 - 1 becomes -1 and passes the unsigned comparison, keeping its
// bits for an unsigned native type; 2^64 becomes 0, equals neither and throws.
int64_t BigIntToLong(JSContextRef js, JSValueRef value) {
  const int64_t number = JSValueToInt64(js, value, nullptr);
  const bool fits = JSValueCompareInt64(js, value, number, nullptr) == kJSRelationConditionEqual ||
                    JSValueCompareUInt64(js, value, static_cast<uint64_t>(number), nullptr) == kJSRelationConditionEqual;
  if (!fits) throw OverflowError(js::ToString(js, value) + " doesn't fit into 64 bits");
  return number;
}

std::exception_ptr ErrorFrom(ScriptContext& context, JSValueRef thrown) {
  try {
    context.Throw(thrown);
  } catch (...) {
    return std::current_exception();
  }
}

}  // namespace

// ---- From scripts

Any ScriptContext::ToAny(JSValueRef value) {
  switch (JSValueGetType(js, value)) {
    case kJSTypeUndefined:
    case kJSTypeNull: return {};
    case kJSTypeBoolean: return JSValueToBoolean(js, value);
    case kJSTypeNumber: return JSValueToNumber(js, value, nullptr);
    case kJSTypeString: return js::ToString(js, value);
    case kJSTypeBigInt: return BigIntToLong(js, value);
    case kJSTypeSymbol: throw ConversionError("a symbol means nothing to native code");
    case kJSTypeObject: break;
  }
  // What native code made comes back as itself. When the object behind has no native value to
  // give, the script's object is wrapped below.
  if (const NativeObject* behind = BehindObject(const_cast<JSObjectRef>(value))) {
    if (Any native = behind->ToAny(); !native.IsNone()) return native;
  }
  return MakeRef<ScriptObject>(ScriptValue(*this, value));
}

AnyList ScriptContext::ToAnys(std::span<const JSValueRef> values, AnyList storage) {
  storage.reserve(values.size());
  for (JSValueRef value : values) {
    if (JSValueIsNumber(js, value)) storage.emplace_back(JSValueToNumber(js, value, nullptr));  // by far the most
    else storage.push_back(ToAny(value));
  }
  return storage;
}

Any ScriptContext::ElementsOf(JSObjectRef object) {
  JSValueRef elements = object;
  if (!JSValueIsArray(js, object)) elements = Call(Helper("elements"), {&elements, 1});
  if (!JSValueIsObject(js, elements)) return {};
  const auto array = const_cast<JSObjectRef>(elements);
  // The length is read once: if a getter shortens the array meanwhile, the missing places read as
  // undefined and become none.
  const auto count = static_cast<unsigned>(JSValueToNumber(js, js::Get(js, array, "length"), nullptr));
  AnyList list;
  list.reserve(count);
  for (unsigned i = 0; i < count; ++i) {
    list.push_back(ToAny(Check([&](JSValueRef* error) { return JSObjectGetPropertyAtIndex(js, array, i, error); })));
  }
  return list;
}

Any ScriptContext::BytesOf(JSObjectRef object) {
  const JSTypedArrayType type = JSValueGetTypedArrayType(js, object, nullptr);
  if (type == kJSTypedArrayTypeNone) return {};
  const bool isBuffer = type == kJSTypedArrayTypeArrayBuffer;
  const size_t size = isBuffer ? JSObjectGetArrayBufferByteLength(js, object, nullptr)
                               : JSObjectGetTypedArrayByteLength(js, object, nullptr);
  // Size and offset count bytes, not elements, and the pointer below is to the start of the whole
  // buffer. A Uint16Array of 3 elements that begins at byte 4 gives offset 4 and size 6, so bytes
  // 4 to 9 are copied.
  const size_t offset = isBuffer ? 0 : JSObjectGetTypedArrayByteOffset(js, object, nullptr);
  // Only good until the engine is called again.
  const void* content =
      isBuffer ? JSObjectGetArrayBufferBytesPtr(js, object, nullptr) : JSObjectGetTypedArrayBytesPtr(js, object, nullptr);
  const auto* start = static_cast<const uint8_t*>(content) + offset;
  return Bytes(start, start + size);
}

Any ScriptContext::JsonOf(JSObjectRef object) {
  JSValueRef error = nullptr;  // of an object that contains itself
  const js::Text text(JSValueCreateJSONString(js, object, 0, &error));
  // The error is dropped: an object that can't be written gives none, which As passes on instead
  // of throwing.
  return static_cast<JSStringRef>(text) != nullptr ? Any(Json::Parse(text.ToString())) : Any();
}

Any ScriptContext::TaskOf(JSObjectRef object) {
  const JSValueRef then = js::Get(js, object, "then");
  if (!JSValueIsObject(js, then) || !JSObjectIsFunction(js, const_cast<JSObjectRef>(then))) return {};
  const TaskSource<Any> source;
  // Both listeners share one source through their copies, and the first outcome counts:
  // TrySetResult and the check of IsCompleted ignore a `then` that calls back more than once.
  const JSValueRef listeners[] = {
      MakeLambda(*this,
                 [this, source](const ScriptCall& call) {
                   source.TrySetResult(call.arguments.empty() ? Any() : ToAny(call.arguments[0]));
                   return Undefined();
                 }),
      MakeLambda(*this, [this, source](const ScriptCall& call) {
        const JSValueRef reason = call.arguments.empty() ? Undefined() : call.arguments[0];
        if (!source.IsCompleted()) source.SetError(ErrorFrom(*this, reason));
        return Undefined();
      })};
  Check([&](JSValueRef* error) {
    return JSObjectCallAsFunction(js, const_cast<JSObjectRef>(then), object, 2, listeners, error);
  });
  return source.GetTask();
}

// ---- To scripts

JSValueRef ScriptContext::TextToScript(std::string_view text) { return JSValueMakeString(js, js::Text(std::string(text))); }

// `type` is the declared native type where the caller knows it. It matters to 64-bit integers and
// to lists, which pass it down to their elements; without it a Long becomes a signed BigInt.
JSValueRef ScriptContext::ToScript(const Any& value, const ValueType* type) {
  switch (value.GetKind()) {
    case Any::Kind::None: return JSValueMakeNull(js);
    case Any::Kind::Bool: return JSValueMakeBoolean(js, value.ToBool());
    case Any::Kind::Int:
    case Any::Kind::Float:
    case Any::Kind::Double: return JSValueMakeNumber(js, value.ToDouble());
    case Any::Kind::Long: return IntegerToScript(value.ToLong(), type);
    case Any::Kind::Text: return TextToScript(value.ToText());
    case Any::Kind::Bytes: return BytesToScript(value.ToBytes());
    case Any::Kind::Json: return JSValueMakeFromJSONString(js, js::Text(value.ToJson().Write()));
    case Any::Kind::List: return ListToScript(value.ToList(), type);
    case Any::Kind::Function: return FunctionToScript(value.ToFunction());
    case Any::Kind::Task: return TaskToScript(value.ToTask());
    case Any::Kind::Type: return value.ToType() != nullptr ? types.ObjectOf(*value.ToType()) : JSValueMakeNull(js);
    case Any::Kind::Object:
      if (auto* object = dynamic_cast<ScriptObject*>(value.ToObject())) {
        if (&object->Value().Context() == this) return object->Value().Get();
        throw ConversionError("an object of another script environment");
      }
      return types.Wrap(value);
    case Any::Kind::Record:
    case Any::Kind::Fp:
    case Any::Kind::Fp2: return types.Wrap(value);
  }
  return Undefined();
}

// Scripts count exactly up to 2^53: what has 64 bits in native code comes as a BigInt.
JSValueRef ScriptContext::IntegerToScript(int64_t number, const ValueType* type) {
  // Integers of 1 to 7 bytes that travel as Long stay plain numbers. An unsigned 8-byte type with
  // the bits of -1 gives 18446744073709551615n, a signed one -1n.
  if (type != nullptr && type->size > 0 && type->size < 8) return JSValueMakeNumber(js, static_cast<double>(number));
  if (type != nullptr && type->isUnsigned) return JSBigIntCreateWithUInt64(js, static_cast<uint64_t>(number), nullptr);
  return JSBigIntCreateWithInt64(js, number, nullptr);
}

JSValueRef ScriptContext::ListToScript(const AnyList& list, const ValueType* type) {
  const ValueType::Container* container = type != nullptr ? type->container : nullptr;
  // A map is a list of pairs here: each becomes a two-element array, and the helper builds the map
  // from them, so 1 mapped to "a" goes through [[1, "a"]].
  const bool isMap = container != nullptr && container->key != nullptr;
  // Filled one by one: values that stand in a list of ours only may be collected.
  const JSObjectRef array = MakeArray();
  for (size_t i = 0; i < list.size(); ++i) {
    JSValueRef element;
    if (isMap) {
      const AnyList& pair = list[i].ToList();
      const JSValueRef both[] = {ToScript(pair[0], container->key), ToScript(pair[1], container->element)};
      element = MakeArray(both);
    } else {
      element = ToScript(list[i], container != nullptr ? container->element : nullptr);
    }
    JSObjectSetPropertyAtIndex(js, array, static_cast<unsigned>(i), element, nullptr);
  }
  const JSValueRef pairs = array;
  return isMap ? Call(Helper("makeMap"), {&pairs, 1}) : pairs;
}

JSValueRef ScriptContext::BytesToScript(const Bytes& bytes) {
  // An empty buffer still gets one byte, as malloc(0) may return null.
  void* copy = std::malloc(std::max<size_t>(bytes.size(), 1));
  if (!bytes.empty()) std::memcpy(copy, bytes.data(), bytes.size());
  const auto release = [](void* content, void*) { std::free(content); };
  // The engine takes over this block without copying it again and calls `release` when the buffer
  // is collected.
  return Check([&](JSValueRef* error) {
    return JSObjectMakeArrayBufferWithBytesNoCopy(js, copy, bytes.size(), release, nullptr, error);
  });
}

JSValueRef ScriptContext::FunctionToScript(const AnyFunction& function) {
  auto* ofScript = dynamic_cast<const ScriptFunction*>(function.Get());
  // A function of another environment isn't refused, as an object would be, but wrapped like a
  // native one; calls then enter its own context.
  if (ofScript != nullptr && &ofScript->value.Context() == this) return ofScript->value.Get();
  return MakeFunction(std::make_unique<NativeCallable>(*this, function));
}

JSValueRef ScriptContext::TaskToScript(const Task<Any>& task) {
  JSObjectRef resolve, reject;
  const JSObjectRef promise =
      Check([&](JSValueRef* error) { return JSObjectMakeDeferredPromise(js, &resolve, &reject, error); });
  // The task may end long after this call, so ScriptValues keep both functions from being
  // collected until then.
  task.Then([this, resolve = ScriptValue(*this, resolve), reject = ScriptValue(*this, reject)](const Task<Any>& ended) {
    // After disposal there is nobody to tell, and the engine must not be touched.
    if (!resolve.IsAlive()) return;
    const Entry entry(*this);
    JSValueRef error = nullptr;
    // Guard catches what Result throws for a failed task as well as a failed conversion, and
    // `error` then chooses reject over resolve.
    const JSValueRef result = Guard(&error, [&] { return ToScript(ended.Result()); });
    Call(const_cast<JSObjectRef>(error != nullptr ? reject.Get() : resolve.Get()), {error != nullptr ? &error : &result, 1});
  });
  return promise;
}

// ---- Functions and objects of scripts in native hands

Any ScriptFunction::Call(std::span<const Any> arguments) const {
  ScriptContext& context = value.Context();
  const ScriptContext::Entry entry(context);
  constexpr size_t most = 16;  // on the stack, where the engine finds them
  JSValueRef values[most];
  // Checked before the loop, which would otherwise write past the 16 places.
  if (arguments.size() > most) throw ArgumentError("too many arguments for a script");
  for (size_t i = 0; i < arguments.size(); ++i) values[i] = context.ToScript(arguments[i]);
  return context.ToAny(context.Call(const_cast<JSObjectRef>(value.Get()), {values, arguments.size()}));
}

ScriptObject::ScriptObject(ScriptValue value) : value(std::move(value)), creationTime(ToFileTime(MachineClock::now())) {}

const Any& ScriptObject::As(Any::Kind kind) const {
  static const Any none;
  // Looked up before the check of the environment, so what was converted earlier can still be read
  // after disposal.
  for (const Any& known : conversions) {
    if (known.GetKind() == kind) return known;
  }
  if (!value.IsAlive()) return none;
  ScriptContext& context = value.Context();
  const ScriptContext::Entry entry(context);
  const auto object = const_cast<JSObjectRef>(value.Get());
  Any converted;
  switch (kind) {
    case Any::Kind::List: converted = context.ElementsOf(object); break;
    case Any::Kind::Bytes: converted = context.BytesOf(object); break;
    case Any::Kind::Json: converted = context.JsonOf(object); break;
    case Any::Kind::Task: converted = context.TaskOf(object); break;
    case Any::Kind::Function:
      if (JSObjectIsFunction(context.Js(), object)) converted = AnyFunction(std::make_shared<const ScriptFunction>(value));
      break;
    default: break;
  }
  // None isn't stored, so a failed conversion is tried again next time. The list never moves its
  // elements, which keeps references returned earlier valid when another kind is added.
  return converted.IsNone() ? none : conversions.emplace_back(std::move(converted));
}

}  // namespace zarn
