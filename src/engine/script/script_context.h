#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/core/type.h"
#include "engine/script/exposed_types.h"
#include "engine/script/native_object.h"
#include "engine/script/overseer.h"
#include "engine/script/script_env.h"

namespace zarn {

// What one environment is made of. It outlives its scripts as long as native code keeps values of them.
class ScriptContext : public std::enable_shared_from_this<ScriptContext> {
 public:
  ScriptContext(std::shared_ptr<IScriptLoader> loader, const ScriptLimits& limits);
  ~ScriptContext();
  void Start();
  void Dispose();       // InvalidOperationError while a script is running
  void DisposeLater();  // at once, or when the running script has returned
  bool IsAlive() const { return js != nullptr; }

  void ExecuteModule(const std::string& name);
  Any Evaluate(const std::string& text, const std::string& chunkName);
  void Tick();
  void Collect();

  JSGlobalContextRef Js() const { return js; }
  JSContextGroupRef Group() const { return group; }
  JSValueRef FunctionPrototype() const { return functionPrototype; }

  // ---- Calls

  // Stands around everything that may run a script, up to the last use of the result.
  class Entry {
   public:
    explicit Entry(ScriptContext& context);
    ~Entry();
    Entry(const Entry&) = delete;

   private:
    const std::shared_ptr<ScriptContext> context;
  };

  // Calls a function of the engine that takes the place for an error last; throws that error. Once a script
  // was stopped, the engine does nothing properly until the outermost call has returned.
  template <class F> auto Check(F&& call) {
    JSValueRef error = nullptr;
    auto result = call(&error);
    if (error != nullptr || !stoppedAt.empty()) [[unlikely]]
      Throw(error);
    return result;
  }
  JSObjectRef MakeArray(std::span<const JSValueRef> elements = {}) {
    return Check([&](JSValueRef* error) { return JSObjectMakeArray(js, elements.size(), elements.data(), error); });
  }
  // Within an Entry.
  JSValueRef Call(JSObjectRef function, std::span<const JSValueRef> arguments);

  // Runs native code that a script called: an error that leaves it becomes the script's.
  template <class F> auto Guard(JSValueRef* error, F&& code) -> decltype(code()) {
    const NativeStep step(*this);
    try {
      return code();
    } catch (...) {
      *error = CurrentErrorToScript();
      return nullptr;
    }
  }
  [[noreturn]] void Throw(JSValueRef error);
  JSValueRef CurrentErrorToScript();  // the one that is being handled
  std::string DescribeError(JSValueRef error) const;  // with the lines it came through

  // ---- Values

  Any ToAny(JSValueRef value);
  AnyList ToAnys(std::span<const JSValueRef> values, AnyList storage = {});
  // `type` is the C++ type that the value came from, where it is known.
  JSValueRef ToScript(const Any& value, const ValueType* type = nullptr);
  JSValueRef TextToScript(std::string_view text);
  JSValueRef Undefined() const { return JSValueMakeUndefined(js); }

  // The elements of an array, a typed array, a map or a plain object; none for anything else.
  Any ElementsOf(JSObjectRef object);
  Any BytesOf(JSObjectRef object);
  Any JsonOf(JSObjectRef object);
  Any TaskOf(JSObjectRef object);  // of a promise

  ExposedTypes types;

  // A function of the prelude.
  JSObjectRef Helper(const char* name) const;

  // From any thread.
  void Release(NativeObject* object);

 private:
  struct NativeStep {
    explicit NativeStep(ScriptContext& context) : overseer(context.overseer) {
      overseer.StepNative();
      context.DeleteReleased(manyObjects);
    }
    ~NativeStep() { overseer.StepNative(); }
    Overseer& overseer;
  };

  static constexpr size_t manyObjects = 1000;

  void LimitTime(double seconds);
  static bool StopScript(JSContextRef js, void* self);
  void AfterScripts();
  void DeleteReleased(size_t atLeast = 1);

  JSObjectRef MakeServices();
  JSValueRef RunText(const std::string& text, const std::string& source);
  std::string ReadModule(const std::string& path, std::string& debugPath);
  JSValueRef CompileModule(const std::string& path);
  JSValueRef ReadJsonModule(const std::string& path);

  JSValueRef IntegerToScript(int64_t number, const ValueType* type);
  JSValueRef ListToScript(const AnyList& list, const ValueType* type);
  JSValueRef BytesToScript(const Bytes& bytes);
  JSValueRef FunctionToScript(const AnyFunction& function);
  JSValueRef TaskToScript(const Task<Any>& task);

  const std::shared_ptr<IScriptLoader> loader;
  const ScriptLimits limits;
  JSContextGroupRef group = nullptr;
  std::atomic<bool> isLate = false;
  Overseer overseer;
  JSGlobalContextRef js = nullptr;
  JSObjectRef prelude = nullptr;  // the functions that it returns
  JSValueRef functionPrototype = nullptr;
  int depth = 0;  // native calls into scripts that are on the stack
  bool isDisposalDue = false;
  std::string stoppedAt;  // where the engine stopped a script that ran for too long

  std::atomic<size_t> releasedCount = 0;
  std::mutex releasedMutex;
  std::vector<std::unique_ptr<NativeObject>> released;
};

}  // namespace zarn
