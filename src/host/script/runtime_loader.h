#pragma once

#include <vector>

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

// Stands for a loader of script sources from their folders. This client has none of these: it says so for each
// script that is asked of it, and `Create` gives the fallback.
class DevLoader : public Object, public IScriptLoader {
 public:
  static inline const std::vector<std::string> JsRoots{"Zarn_TS/output/", "Zarn_TS/JsLib/", "Zarn_TS/JsLibDev/"};

  HIDDEN static std::shared_ptr<IScriptLoader> Create(std::shared_ptr<IScriptLoader> fallback) { return fallback; }
  static std::string FixExtension(const std::string& req, const std::string& ext);  // for a name without one

  bool FileExists(const std::string& path) override;
  HIDDEN std::optional<std::string> ReadFile(const std::string& path, std::string& debugPath) override;
  bool IsESM(const std::string&) override { return false; }
};

}  // namespace zarn::Js
