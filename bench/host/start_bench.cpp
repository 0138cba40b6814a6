/*
 * Times a full start and end of the script host against JavaScriptCore alone evaluating the same
 * script texts. A loader hands the host its modules and remembers each text. One start before the
 * timing fills that list, from which the scripts for the bare engine are made.
 */
#include <JavaScriptCore/JavaScript.h>

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <vector>

#include "host/script/js_manager.h"
#include "ratio.h"

// The start of the script host with the game's own scripts, beside the bare engine with the same texts.

namespace zarn {
namespace {

class Sources final : public IScriptLoader {
 public:
  // A file that can't be opened reads as empty text, so missing and empty files both count as
  // absent.
  bool FileExists(const std::string& path) override { return !Read(path).empty(); }
  std::optional<std::string> ReadFile(const std::string& path, std::string&) override {
    texts.push_back(Read(path));
    return texts.back();
  }
  bool IsESM(const std::string&) override { return false; }

  std::vector<std::string> texts;  // of all modules that were read

 private:
  static std::string Read(const std::string& path) {
    const std::string file = "content/Data/Js/" + path;
    std::ostringstream text;
    // A path ending in .mjs is taken as it is, others get .js added: ui/main becomes
    // content/Data/Js/ui/main.js.
    text << std::ifstream(path.ends_with(".mjs") ? file : file + ".js").rdbuf();
    return text.str();
  }
};

void Start(const std::shared_ptr<Sources>& sources) {
  const auto bridge = MakeRef<Js::JsBridgeEx>();
  bridge->Init(sources, JsManager::GetMacros());
  bridge->Dispose();
}

// Whatever the scripts ask of the game they get there.
constexpr const char* anything =
    "var any = new Proxy(function () {}, {get: () => any, apply: () => any}), CS = any, require = any";

void StartBareEngine(const std::vector<std::string>& texts) {
  const JSGlobalContextRef js = JSGlobalContextCreate(nullptr);
  for (const std::string& text : texts) {
    const JSStringRef script = JSStringCreateWithUTF8CString(text.c_str());
    // A null result means that the script threw, and a broken run must not pass as a fast one.
    if (JSEvaluateScript(js, script, nullptr, nullptr, 1, nullptr) == nullptr) std::abort();
    JSStringRelease(script);
  }
  JSGlobalContextRelease(js);
}

void CompareStarts() {
  const auto sources = std::make_shared<Sources>();
  Start(sources);
  std::vector<std::string> bare{anything};
  // The function gives each module its own scope, exports and module. The line break keeps a
  // comment at the end of the text from swallowing the closing brace.
  for (const std::string& text : sources->texts) bare.push_back("((exports, module) => {" + text + "\n})({}, {})");
  CompareRuns(
      "start of the script host", [&] { Start(sources); }, [&] { StartBareEngine(bare); }, 3);
}

}  // namespace
}  // namespace zarn

int main() { zarn::CompareStarts(); }
