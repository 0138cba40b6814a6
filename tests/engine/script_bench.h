#pragma once

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/core/log.h"
#include "engine/script/script_env.h"

namespace zarn {

class MemoryLoader : public IScriptLoader {
 public:
  bool FileExists(const std::string& path) override { return files.contains(path); }
  std::optional<std::string> ReadFile(const std::string& path, std::string& debugPath) override {
    const auto found = files.find(path);
    if (found == files.end()) return std::nullopt;
    debugPath = "Data/" + path;
    return found->second;
  }
  bool IsESM(const std::string& path) override { return path.ends_with(".mjs"); }

  std::map<std::string, std::string> files;
};

// An environment whose modules are the texts of the test. Errors in the log fail the test, unless it takes them.
class ScriptTest : public testing::Test {
 protected:
  ScriptTest() {
    logBefore = SetLogSink([this](LogLevel level, std::string_view, std::string_view message) {
      (level == LogLevel::Error ? errors : log) += std::string(message) + "\n";
    });
  }
  ~ScriptTest() override {
    SetLogSink(std::move(logBefore));
    EXPECT_EQ(errors, "");
  }

  template <class T = void> T Eval(const std::string& text) { return env.Eval<T>(text, "test"); }
  std::string Text(const std::string& text) { return Eval<std::string>("String(" + text + ")"); }
  std::string ErrorOf(const std::string& text) {
    try {
      Eval(text);
    } catch (const Error& error) {
      return error.what();
    }
    return "no error";
  }
  std::string TakeErrors() { return std::exchange(errors, {}); }
  std::string TakeLog() { return std::exchange(log, {}); }

  std::shared_ptr<MemoryLoader> loader = std::make_shared<MemoryLoader>();
  ScriptEnv env{loader};

 private:
  std::string errors, log;
  LogSink logBefore;
};

}  // namespace zarn
