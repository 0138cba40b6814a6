/*
 * Maps script paths to text assets and reads them through the asset manager; without a manager
 * they count as missing. Existence check and reading share GetPath, so both look for the same
 * asset. DevLoader finds nothing and logs each request.
 */
#include "host/script/runtime_loader.h"

#include "engine/core/log.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn::Js {

using Moxa::Asset::AssetLogType;
using Moxa::Asset::AssetManagerBase;

namespace {

// With its dot; a dot at the end begins none.
std::string_view ExtensionOf(std::string_view path) {
  const size_t dot = path.rfind('.');
  const size_t slash = path.find_last_of("/\\");
  // A dot counts only after the last slash: "a.b/c" has no extension, "a/b.c" has ".c".
  const bool isOne = dot != path.npos && dot + 1 < path.size() && (slash == path.npos || dot > slash);
  return isOne ? path.substr(dot) : std::string_view();
}

}  // namespace

std::string RuntimeLoader::GetPath(const std::string& refPath) {
  std::string path = std::string(JsRoot) + "/" + refPath;
  // "ui/menu.mjs" becomes "Data/Js/ui/menu"; only the last extension goes, so "a.b.js" ends in
  // "a.b".
  path.resize(path.size() - ExtensionOf(path).size());
  return path;
}

bool RuntimeLoader::FileExists(const std::string& path) {
  const auto assets = AssetManagerBase::Instance();
  // Existence is tested by loading the asset; the log type None keeps a miss quiet, where ReadFile
  // asks for a warning.
  return assets && assets->LoadAsset<TextAsset>(GetPath(path), nullptr, nullptr, AssetLogType::None);
}

std::optional<std::string> RuntimeLoader::ReadFile(const std::string& path, std::string& debugPath) {
  debugPath.clear();
  const auto assets = AssetManagerBase::Instance();
  if (!assets) return std::nullopt;
  const std::string assetPath = GetPath(path);
  std::optional<std::string> text = assets->GetString(assetPath, AssetLogType::Warning);
  // Puts back the extension that GetPath cut, so "menu.js" has the debug path "Data/Js/menu.js".
  if (text) debugPath = assetPath + std::string(ExtensionOf(path));
  return text;
}

std::string DevLoader::FixExtension(const std::string& req, const std::string& ext) {
  // The search starts at index 1 to pass over a leading dot: "./menu" with ".js" gives
  // "./menu.js".
  return req.find('.', 1) == req.npos ? req + ext : req;
}

bool DevLoader::FileExists(const std::string& path) {
  Log(LogLevel::Warning, "Js", "not found" + path);
  return false;
}

std::optional<std::string> DevLoader::ReadFile(const std::string& path, std::string& debugPath) {
  debugPath.clear();
  FileExists(path);
  Moxa::Debug::LogTool::LogError("Js", "Javascript File Not Found: " + path);
  return std::nullopt;
}

}  // namespace zarn::Js
