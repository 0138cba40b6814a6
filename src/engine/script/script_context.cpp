/*
 * Runs one script environment: it creates the engine's context, loads modules, carries calls and
 * errors across the border between native code and scripts, and stops scripts that run too long.
 * Whatever runs a script holds an Entry, which counts the depth, tells the overseer and, when the
 * outermost one ends, does the work that had to wait: lifting the time limit, a postponed
 * disposal, deleting collected objects. `js` is null before Start and after Dispose, and that is
 * what IsAlive tells. ScriptValue and ScriptEnv share ownership of the context, so it can outlive
 * its scripts.
 */
#include "engine/script/script_context.h"

#include <signal.h>
#include <unistd.h>

#include <limits>

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log_gate.h"
#include "engine/script/living_scripts.h"
#include "engine/script/native_lambda.h"
#include "engine/script/prelude.h"

namespace zarn {
namespace {

constexpr const char* tag = "Js";

// By this signal the engine stops its own threads. One that somebody else sends would end the program.
void HearOnlyOwnSignals() {
  // Static because the filter has to be a plain function pointer and can't capture the handler it
  // passes signals on to.
  static struct sigaction engine;
  struct sigaction present;
  // Without a handler that takes a siginfo_t there is nothing to wrap, so the signal stays as it
  // is.
  if (sigaction(SIGUSR1, nullptr, &present) != 0 || (present.sa_flags & SA_SIGINFO) == 0) return;
  const auto filter = [](int signal, siginfo_t* sent, void* context) {
    // SI_TKILL together with this process's id means that a thread of the program sent the signal
    // to another one. A plain `kill` from outside arrives as SI_USER and is dropped.
    if (sent->si_code == SI_TKILL && sent->si_pid == getpid()) engine.sa_sigaction(signal, sent, context);
  };
  // A second environment finds the filter already installed. Storing it as `engine` would make it
  // call itself without end.
  if (present.sa_sigaction == +filter) return;
  engine = present;
  present.sa_sigaction = filter;
  sigaction(SIGUSR1, &present, nullptr);
}

}  // namespace

ScriptContext::ScriptContext(std::shared_ptr<IScriptLoader> loader, const ScriptLimits& limits)
    : types(*this), loader(std::move(loader)), limits(limits), overseer(limits, [this] {
        // The overseer repeats this call until the script has returned. Only the first one
        // shortens the limit, to 0.01 seconds; AfterScripts resets the flag for the next late
        // script.
        if (!isLate.exchange(true)) LimitTime(0.01);
      }) {
  ++LivingScripts::environments;
}

ScriptContext::~ScriptContext() {
  // An Entry shares ownership of the context, so none can be open here: `depth` is 0 and the
  // disposal happens at once.
  DisposeLater();
  --LivingScripts::environments;
}

// Separate from the constructor because Entry calls shared_from_this, which works only once a
// shared_ptr owns the context.
void ScriptContext::Start() {
  js = JSGlobalContextCreate(nullptr);
  // Needs the context to have been made first, since it wraps a handler that is already installed.
  HearOnlyOwnSignals();
  group = JSContextGetGroup(js);
  LimitTime(std::numeric_limits<double>::infinity());
  const Entry entry(*this);
  functionPrototype = RunText("Function.prototype", "prelude");
  types.Start();
  const auto setUp = const_cast<JSObjectRef>(RunText(scriptPrelude, "prelude"));
  const JSValueRef services = MakeServices();
  prelude = const_cast<JSObjectRef>(Call(setUp, {&services, 1}));
  // Only a native member refers to the helpers, which the collector can't see; without this they
  // could be collected.
  JSValueProtect(js, prelude);
  // The engine passes the promise first and the reason second, hence index 1.
  const JSObjectRef rejected = MakeLambda(*this, [this](const ScriptCall& call) {
    Log(LogLevel::Error, tag, "A promise failed, and nobody took notice: " + DescribeError(call.arguments[1]));
    return Undefined();
  });
  JSGlobalContextSetUnhandledRejectionCallback(js, rejected, nullptr);
}

// A second call does nothing. With scripts on the stack it throws, as the engine would return into
// a context that is gone; DisposeLater is for that case.
void ScriptContext::Dispose() {
  if (js == nullptr) return;
  if (depth > 0) throw InvalidOperationError("The script environment can't be disposed of while its scripts are running.");
  types.Clear();
  // `js` becomes null before the release begins, so a ScriptValue that is destroyed from then on
  // sees a dead environment and leaves the engine alone.
  JSGlobalContextRelease(std::exchange(js, nullptr));
  DeleteReleased();
}

void ScriptContext::DisposeLater() {
  if (depth > 0) isDisposalDue = true;
  else Dispose();
}

// Called by finalizers, possibly on another thread, so it only queues the object under the lock.
void ScriptContext::Release(NativeObject* object) {
  std::lock_guard lock(releasedMutex);
  released.emplace_back(object);
  releasedCount = released.size();
}

void ScriptContext::DeleteReleased(size_t atLeast) {
  // Looks at the counter without the lock to keep the usual case cheap; a count that is slightly
  // old only puts the deletion off. With 1000 as `atLeast`, 999 waiting objects stay where they
  // are.
  if (releasedCount.load(std::memory_order_relaxed) < atLeast) return;
  std::vector<std::unique_ptr<NativeObject>> objects;
  {
    std::lock_guard lock(releasedMutex);
    // The objects are moved out so that their destructors run without the mutex. One that leads to
    // Release would otherwise lock it twice.
    objects.swap(released);
    releasedCount = 0;
  }
  objects.clear();  // may free more, which is for the next time
}

void ScriptContext::Collect() {
  if (js == nullptr) return;
  // The collection finishes before it returns, so what its finalizers have queued can be deleted
  // right after.
  JSSynchronousGarbageCollectForDebugging(js);
  DeleteReleased();
}

// Deletes even a single waiting object, while calls into scripts do so only from `manyObjects` on.
void ScriptContext::Tick() {
  if (js == nullptr) return;
  types.ForgetEnded();
  DeleteReleased();
  const Entry entry(*this);
  Call(Helper("runTimers"), {});
}

// ---- Calls

ScriptContext::Entry::Entry(ScriptContext& context) : context(context.shared_from_this()) {
  // Checked before anything is counted: when a constructor throws, its destructor doesn't run, and
  // `depth` would stay too high.
  if (!context.IsAlive()) throw DisposedError("The script environment has been disposed of.");
  // The overseer reads odd counts as inside. An outermost Entry makes `calls` 1, a native function
  // called by the script makes `natives` 1, and an Entry within that makes it 2, which is even: a
  // script is running again. The destructors step through the same states backwards.
  if (context.depth++ == 0) context.overseer.StepCall();
  else context.overseer.StepNative();
}

ScriptContext::Entry::~Entry() {
  if (--context->depth > 0) {
    context->overseer.StepNative();
  } else {
    context->overseer.StepCall();
    context->AfterScripts();
  }
}

void ScriptContext::AfterScripts() {
  if (isLate.load(std::memory_order_relaxed)) {
    // Reset before the limit is lifted, so that StopScript lets scripts go on if the engine still
    // asks.
    isLate = false;
    LimitTime(std::numeric_limits<double>::infinity());
  }
  // The engine may still owe the stop of a script that a native function in between let off.
  for (int i = 0; !stoppedAt.empty() && i < 3; ++i) {
    JSValueRef error = nullptr;
    JSEvaluateScript(js, js::Text("for (let i = 0; i < 100; i++);"), nullptr, nullptr, 1, &error);
    // An error means that the owed stop has struck this harmless loop instead of the next script.
    // The first round without one shows that nothing is pending; until `stoppedAt` is empty, Check
    // throws after every call.
    if (error == nullptr) stoppedAt.clear();
  }
  // `depth` is 0 by now, so Dispose can't refuse.
  if (isDisposalDue) Dispose();
  else DeleteReleased(manyObjects);
}

// The limit holds for the whole context group; when it runs out, the engine asks StopScript
// whether to end the script.
void ScriptContext::LimitTime(double seconds) { JSContextGroupSetExecutionTimeLimit(group, seconds, StopScript, this); }

bool ScriptContext::StopScript(JSContextRef js, void* self) {
  if (!static_cast<ScriptContext*>(self)->isLate) return false;  // it has just come back
  const std::string place = js::Text(JSContextCreateBacktrace(js, 10)).ToString();
  // `stoppedAt` is also the flag that a script was stopped, so it must not stay empty when there
  // is no backtrace.
  static_cast<ScriptContext*>(self)->stoppedAt = place.empty() ? "an unknown place" : place;
  return true;
}

JSValueRef ScriptContext::Call(JSObjectRef function, std::span<const JSValueRef> arguments) {
  return Check([&](JSValueRef* error) {
    return JSObjectCallAsFunction(js, function, nullptr, arguments.size(), arguments.data(), error);
  });
}

JSObjectRef ScriptContext::Helper(const char* name) const { return const_cast<JSObjectRef>(js::Get(js, prelude, name)); }

// ---- Errors

std::string ScriptContext::DescribeError(JSValueRef error) const {
  std::string text = js::ToString(js, error);
  if (!JSValueIsObject(js, error)) return text;
  const auto object = const_cast<JSObjectRef>(error);
  const auto part = [&](const char* name) {
    const JSValueRef value = js::Get(js, object, name);
    return JSValueIsUndefined(js, value) ? std::string() : js::ToString(js, value);
  };
  const std::string place = part("sourceURL") + ":" + part("line"), stack = part("stack");
  // The stack lacks the place when the text itself can't be read.
  if (place != ":" && stack.find(place) == stack.npos) text += "\n" + place;
  return stack.empty() ? text : text + "\n" + stack;
}

void ScriptContext::Throw(JSValueRef error) {
  // Comes first because Check also calls this after a stop without any error, and `error` may then
  // be null.
  if (!stoppedAt.empty()) {
    throw ScriptError(Format("A script was stopped: it ran for more than {0} seconds.\n{1}", limits.runSeconds, stoppedAt));
  }
  const bool isObject = JSValueIsObject(js, error);
  // CurrentErrorToScript writes an error's Kind into `name`, so this comparison finds a
  // cancellation again after it has passed through scripts.
  if (isObject && js::ToString(js, js::Get(js, const_cast<JSObjectRef>(error), "name")) == CancelledError().Kind()) {
    throw CancelledError(js::ToString(js, js::Get(js, const_cast<JSObjectRef>(error), "message")));
  }
  // The thrown value is kept along with the text, so that CurrentErrorToScript can give scripts
  // the same object back.
  throw ScriptError(DescribeError(error), std::make_shared<const ScriptValue>(*this, error));
}

JSValueRef ScriptContext::CurrentErrorToScript() {
  if (!stoppedAt.empty()) return Undefined();  // it ends whatever it gets
  std::string kind = "Error", message = "unknown error";
  try {
    // Throws the exception being handled once more to sort it by type. It must be called from
    // within a catch block, as Guard does; elsewhere this would end the program.
    throw;
  } catch (const ScriptError& error) {
    // The original object goes back only to the living environment it came from. In another one it
    // would be foreign, so a new error is made from the message.
    if (error.thrown && error.thrown->IsAlive() && &error.thrown->Context() == this) return error.thrown->Get();
    message = error.what();
  } catch (const Error& error) {
    kind = error.Kind();
    message = error.what();
  } catch (const std::exception& error) {
    message = error.what();
  } catch (...) {
  }
  const JSValueRef text = TextToScript(message);
  const JSObjectRef error = JSObjectMakeError(js, 1, &text, nullptr);
  // Not enumerable, so loops over the error's properties don't come across it.
  js::Set(js, error, "name", TextToScript(kind), kJSPropertyAttributeDontEnum);
  return error;
}

// ---- Modules and texts

JSValueRef ScriptContext::RunText(const std::string& text, const std::string& source) {
  return Check([&](JSValueRef* error) { return JSEvaluateScript(js, js::Text(text), nullptr, js::Text(source), 1, error); });
}

void ScriptContext::ExecuteModule(const std::string& name) {
  const Entry entry(*this);
  const JSValueRef path = TextToScript(name);
  Call(Helper("load"), {&path, 1});
}

Any ScriptContext::Evaluate(const std::string& text, const std::string& chunkName) {
  const Entry entry(*this);
  // The Entry stays open until ToAny has converted the result, as that still works with values of
  // the engine.
  return ToAny(RunText(text, chunkName));
}

std::string ScriptContext::ReadModule(const std::string& path, std::string& debugPath) {
  std::optional<std::string> text = loader->ReadFile(path, debugPath);
  if (!text) throw IoError("There is no script module '" + path + "'.");
  // A loader that names no place for debugging gets the module's path, so errors can always say
  // where they come from.
  if (debugPath.empty()) debugPath = path;
  return *std::move(text);
}

JSValueRef ScriptContext::CompileModule(const std::string& path) {
  if (loader->IsESM(path)) throw IoError("'" + path + "' is no CommonJS module, and others can't be loaded.");
  std::string source;
  const std::string text = ReadModule(path, source);
  // The function's head shares a line with the start of the module, so line numbers in errors
  // match the file. The line break before the closing brace keeps a `//` comment at the module's
  // end from swallowing it.
  return RunText("(function (exports, require, module) {" + text + "\n})", source);
}

JSValueRef ScriptContext::ReadJsonModule(const std::string& path) {
  std::string source;
  const std::string text = ReadModule(path, source);
  try {
    return ToScript(Any(Json::Parse(text)));
  } catch (const JsonError& error) {
    // Adds the source's name, which the parser was never given.
    throw FormatError(source + ": " + error.what());
  }
}

JSObjectRef ScriptContext::MakeServices() {
  const JSObjectRef services = JSObjectMake(js, nullptr, nullptr);
  const auto add = [&](const char* name, auto&& function) { js::Set(js, services, name, MakeLambda(*this, function)); };
  const auto text = [this](const ScriptCall& call, size_t index) { return js::ToString(js, call.arguments[index]); };
  add("compile", [=, this](const ScriptCall& call) { return CompileModule(text(call, 0)); });
  add("readJson", [=, this](const ScriptCall& call) { return ReadJsonModule(text(call, 0)); });
  // In milliseconds, the unit of timer delays: a timer set with 500 is due when this number has
  // grown by 500.
  add("now", [this](const ScriptCall&) { return JSValueMakeNumber(js, FrameTime::RealTime() * 1000); });
  add("describe", [this](const ScriptCall& call) { return TextToScript(DescribeError(call.arguments[0])); });
  add("log", [=, this](const ScriptCall& call) {
    // The prelude's console sends 0 to 3, which are cast to LogLevel as they are, so the values of
    // that enum and the prelude have to agree.
    const double level = JSValueToNumber(js, call.arguments[0], nullptr);
    LogAlways(static_cast<LogLevel>(level), tag, text(call, 1));
    return Undefined();
  });
  add("logError", [this](const ScriptCall& call) {
    Log(LogLevel::Error, tag, DescribeError(call.arguments[0]));
    return Undefined();
  });
  return services;
}

// ---- Values in native hands

ScriptValue::ScriptValue(ScriptContext& context, const OpaqueJSValue* value)
    : context(context.shared_from_this()), value(value) {
  ++LivingScripts::values;
  // Keeps the collector from taking the value while only native code refers to it. Each
  // ScriptValue protects once and unprotects once.
  JSValueProtect(context.Js(), value);
}

ScriptValue::ScriptValue(const ScriptValue& other) : context(other.context), value(other.value) {
  ++LivingScripts::values;
  // A copy made after the disposal only carries the pointer along; there is no context left to
  // protect it in.
  if (IsAlive()) JSValueProtect(context->Js(), value);
}

ScriptValue::~ScriptValue() {
  --LivingScripts::values;
  // Skipped after Dispose, when the context that held the value has been released.
  if (IsAlive()) JSValueUnprotect(context->Js(), value);
}

bool ScriptValue::IsAlive() const { return context->IsAlive(); }

// ---- The environment as others see it

ScriptEnv::ScriptEnv(std::shared_ptr<IScriptLoader> loader, const ScriptLimits& limits)
    : context(std::make_shared<ScriptContext>(std::move(loader), limits)) {
  context->Start();
}

// Native code that a script called may destroy the ScriptEnv. The open Entry then keeps the
// context alive, and the disposal waits for the outermost call to return.
ScriptEnv::~ScriptEnv() { context->DisposeLater(); }

void ScriptEnv::ExecuteModule(const std::string& name) { context->ExecuteModule(name); }
Any ScriptEnv::Evaluate(const std::string& text, const std::string& chunkName) { return context->Evaluate(text, chunkName); }
void ScriptEnv::Tick() { context->Tick(); }
void ScriptEnv::Collect() { context->Collect(); }
void ScriptEnv::Dispose() { context->Dispose(); }
bool ScriptEnv::IsAlive() const { return context->IsAlive(); }

}  // namespace zarn
