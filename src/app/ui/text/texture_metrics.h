#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn::Moxa::UI {

struct TextureMetricsEntry {
  std::string path;
  int32_t width = 0, height = 0;  // in pixels
};

// How large textures are, without loading them.
class TextureMetrics : public DataAsset {
 public:
  List<TextureMetricsEntry> _entries;

  // By its path in any case. What is added after the first question isn't found.
  std::optional<TextureMetricsEntry> GetTextureMetrics(const std::string& path) const;

 private:
  mutable std::unordered_map<std::string, TextureMetricsEntry> _lookup;
};

}  // namespace zarn::Moxa::UI
