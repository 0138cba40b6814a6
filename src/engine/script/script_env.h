#pragma once

#include <memory>
#include <optional>
#include <string>
#include <type_traits>

#include "engine/core/callables.h"
#include "engine/core/marks.h"
#include "engine/script/script_value.h"

namespace zarn {

// Where the texts of modules come from.
class HIDDEN IScriptLoader {
 public:
  virtual ~IScriptLoader() = default;
  virtual bool FileExists(const std::string& path) = 0;
  // Nothing when there is no such module. `debugPath` is the name that errors show.
  virtual std::optional<std::string> ReadFile(const std::string& path, std::string& debugPath) = 0;
  virtual bool IsESM(const std::string& path) = 0;
};

// An error that a script threw, with the lines it came through. A script that calls native code which lets
// it through gets its own error back.
class HIDDEN ScriptError : public Error {
 public:
  explicit ScriptError(std::string message, std::shared_ptr<const ScriptValue> thrown = nullptr)
      : Error(std::move(message)), thrown(std::move(thrown)) {}
  std::string_view Kind() const override { return "ScriptError"; }

  const std::shared_ptr<const ScriptValue> thrown;
};

struct HIDDEN ScriptLimits {
  double runSeconds = 10;      // a script that computes longer is stopped with an error
  double promiseSeconds = 30;  // promises that go on for longer without a pause end the program
};

// One JavaScript environment. Environments share nothing.
//
//   ScriptEnv env(loader);
//   env.ExecuteModule("init");
//   int points = env.Eval<int>("require('rules').points(3)");
//
// Modules are CommonJS: `require`, `module`, `exports`. Every native class of the type table is there by its
// full name: `new CS.Moxa.Battle.Item()`, `item.onUsed.add(listener)`; exposed_types.h shows more. Errors come
// out as ScriptError.
class ScriptEnv : public Object {
 public:
  HIDDEN explicit ScriptEnv(std::shared_ptr<IScriptLoader> loader, const ScriptLimits& limits = {});
  ~ScriptEnv() override;

  void ExecuteModule(const std::string& name);
  // Runs a text. What doesn't fit T gives an empty T.
  template <class T = void> HIDDEN T Eval(const std::string& text, const std::string& chunkName = "chunk") {
    const Any result = Evaluate(text, chunkName);
    if constexpr (!std::is_void_v<T>) {
      try {
        return FromAny<T>(result);
      } catch (const ConversionError&) {
        return T{};
      }
    }
  }

  void Tick();     // timers that are due; once a frame
  void Collect();  // frees what scripts no longer use
  // Everything of its scripts ends. InvalidOperationError while one of them is running; may be tried again.
  void Dispose();
  PROPERTY bool IsAlive() const;

 private:
  Any Evaluate(const std::string& text, const std::string& chunkName);

  const std::shared_ptr<ScriptContext> context;
};

}  // namespace zarn
