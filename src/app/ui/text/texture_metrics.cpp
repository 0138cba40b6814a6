/*
 * Finds sizes through a map keyed by lower-cased paths, which the first lookup fills from the
 * list.
 */
#include "app/ui/text/texture_metrics.h"

#include "engine/core/text.h"

namespace zarn::Moxa::UI {

std::optional<TextureMetricsEntry> TextureMetrics::GetTextureMetrics(const std::string& path) const {
  if (_lookup.empty()) {
    // Of paths that differ only in case, the last entry wins.
    for (const TextureMetricsEntry& entry : _entries) _lookup[ToLower(entry.path)] = entry;
  }
  const auto found = _lookup.find(ToLower(path));
  return found == _lookup.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace zarn::Moxa::UI
