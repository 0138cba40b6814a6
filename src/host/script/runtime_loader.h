#pragma once

#include "engine/script/script_env.h"

namespace zarn::Js {

// Finds the scripts among the assets: each module is a text under "Data/Js", named like it but without
// the extension.
class RuntimeLoader : public Object, public IScriptLoader {
 public:
  static constexpr const char* JsRoot = "Data/Js";

  static std::string GetPath(const std::string& refPath);

  bool FileExists(const std::string& path) override;
  HIDDEN std::optional<std::string> ReadFile(const std::string& path, std::string& debugPath) override;
  bool IsESM(const std::string&) override { return false; }
};

}  // namespace zarn::Js
