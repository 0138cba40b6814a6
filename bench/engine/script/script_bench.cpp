/*
 * Compares the script environment with the bare engine in three ways: scripts calling native code,
 * native code calling scripts, and starting up with many modules. Both sides get the same script
 * text wherever possible, so the difference is what the environment adds. Each side has its own
 * context.
 */
#include <JavaScriptCore/JavaScript.h>

#include <cstdlib>
#include <map>

#include "engine/core/format.h"
#include "engine/script/counter.h"
#include "engine/script/script_env.h"
#include "ratio.h"

// Our environment beside the bare engine.

namespace zarn {
namespace {

constexpr int calls = 300'000;

// The engine with nothing around it.
class BareEngine {
 public:
  BareEngine() : js(JSGlobalContextCreate(nullptr)) {}
  ~BareEngine() { JSGlobalContextRelease(js); }

  JSObjectRef Run(const std::string& text) {
    const JSStringRef script = JSStringCreateWithUTF8CString(text.c_str());
    JSValueRef error = nullptr;
    // Null for the object makes the global one serve as "this"; the 1 is the number of the first
    // line in error messages.
    const JSValueRef result = JSEvaluateScript(js, script, nullptr, nullptr, 1, &error);
    JSStringRelease(script);
    if (error != nullptr) std::abort();
    return const_cast<JSObjectRef>(result);
  }
  void AddFunction(const char* name, JSObjectCallAsFunctionCallback function) {
    const JSStringRef text = JSStringCreateWithUTF8CString(name);
    // The function gets the same name as the global property through which scripts reach it.
    JSObjectSetProperty(js, JSContextGetGlobalObject(js), text, JSObjectMakeFunctionWithCallback(js, text, function), 0,
                        nullptr);
    JSStringRelease(text);
  }
  JSValueRef Call(JSObjectRef function, double argument) {
    // The engine takes arguments as an array, and the address of one value serves as an array of
    // length 1.
    const JSValueRef value = JSValueMakeNumber(js, argument);
    return JSObjectCallAsFunction(js, function, nullptr, 1, &value, nullptr);
  }

  const JSGlobalContextRef js;
};

// A loader that keeps its files in memory, so no disk access gets into the times.
class Modules final : public IScriptLoader {
 public:
  Modules() {
    // Like real ones: some classes and tables each, and every one needs the one before it.
    for (int i = 0; i < count; ++i) {
      // The first module needs nothing. Asking for m99 therefore leads through m98 and so on down
      // to m0, and loads all hundred.
      std::string text = i > 0 ? Format("exports.before = require('m{0}');\n", i - 1) : "";
      for (int k = 0; k < 30; ++k) {
        // Doubled braces come out of Format as single ones. Each update(2) returns at the item 3,
        // the first above 2, so part5 becomes 3 * 5 = 15.
        text += Format(
            "class Part{0} {{\n  constructor(owner) {{ this.owner = owner; this.items = [1, 2, 3]; }}\n"
            "  update(time) {{ for (const item of this.items) if (item > time) return item * {0}; return 0; }}\n}}\n"
            "exports.part{0} = new Part{0}({{name: 'part', size: {0}}}).update(2);\n",
            k);
      }
      files[Format("m{0}", i)] = text;
    }
  }
  bool FileExists(const std::string& path) override { return files.contains(path); }
  // Throws for a path that isn't in the map, so FileExists has to be asked first.
  std::optional<std::string> ReadFile(const std::string& path, std::string&) override { return files.at(path); }
  // The texts use require and exports, so they must not be treated as ES modules.
  bool IsESM(const std::string&) override { return false; }

  static constexpr int count = 100;
  std::map<std::string, std::string> files;
};

void CompareCallsToNative() {
  // Evaluates to a function that holds the whole loop. One call from native code thus makes
  // 300,000 calls back, and the cost of entering the script hardly counts.
  constexpr const char* loop = "(() => {{ let sum = 0; for (let i = 0; i < {0}; i++) sum += {1}(i); return sum }})";
  ScriptEnv env(std::make_shared<Modules>());
  // Declared with var, so it is a global that the loop evaluated next can find.
  env.Eval("var counter = new CS.Samples.Counter()");
  const auto ours = env.Eval<AnyFunction>(Format(loop, calls, "counter.Next"));
  BareEngine bare;
  bare.AddFunction("next",
                   [](JSContextRef js, JSObjectRef, JSObjectRef, size_t, const JSValueRef arguments[], JSValueRef* error) {
                     // Does the same sum as Counter::Next, with the conversions from and to script
                     // values written out.
                     return JSValueMakeNumber(js, JSValueToNumber(js, arguments[0], error) + 1);
                   });
  const JSObjectRef theirs = bare.Run(Format(loop, calls, "next"));
  CompareRuns(
      "script calls native", [&] { ours({}); }, [&] { bare.Call(theirs, 0); }, 2.5);
}

void CompareCallsToScripts() {
  constexpr const char* function = "(x => x + 1)";
  ScriptEnv env(std::make_shared<Modules>());
  const auto ours = env.Eval<Delegate<double(double)>>(function);
  BareEngine bare;
  const JSObjectRef theirs = bare.Run(function);
  double sum = 0;
  CompareRuns(
      "native calls script",
      [&] {
        for (int i = 0; i < calls; ++i) sum += ours(i);
      },
      [&] {
        for (int i = 0; i < calls; ++i) sum += JSValueToNumber(bare.js, bare.Call(theirs, i), nullptr);
      },
      2.5);
  // Uses the sum, so that the calls can't be optimized away. As x + 1 is at least 1 for each i, it
  // is zero only if no call gave its result.
  if (sum == 0) std::abort();
}

void CompareStarts() {
  // Shared by all the runs, so making the texts isn't part of the start.
  const auto modules = std::make_shared<Modules>();
  const std::string last = Format("m{0}", Modules::count - 1);
  CompareRuns(
      "start with 100 modules",
      [&] {
        // A fresh environment for each run, since one that had the modules loaded already would
        // have nothing left to do.
        ScriptEnv env(modules);
        env.ExecuteModule(last);
      },
      [&] {
        BareEngine bare;
        // One object stands in for the exports of all the modules, and require merely returns it.
        // Nothing is loaded on demand, so the loop runs the modules itself, in order.
        bare.Run("var exports = {}, require = () => exports");
        // The function around each text gives its classes a scope of their own; Part0 declared
        // twice at the top level would be an error. It returns undefined, so the result of Run
        // goes unused.
        for (int i = 0; i < Modules::count; ++i) bare.Run("(() => {" + modules->files.at(Format("m{0}", i)) + "})()");
      },
      3);
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::CompareCallsToNative();
  zarn::CompareCallsToScripts();
  zarn::CompareStarts();
}
