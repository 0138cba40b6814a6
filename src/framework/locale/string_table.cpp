#include <bit>

#include "engine/assets/asset_kind.h"
#include "engine/assets/basic_assets.h"
#include "framework/locale/localization_manager.h"

namespace zarn::Localization {

namespace {

void AppendNumber(std::string& out, uint32_t number) {
  static_assert(std::endian::native == std::endian::little);
  out.append(reinterpret_cast<const char*>(&number), sizeof number);
}

// {"menu.start": "Start", …} as the client reads it.
std::string PackStrings(AssetSource& source) {
  const Json texts = source.Data();
  std::string table;
  for (const auto& [key, text] : texts.Members()) {
    AppendNumber(table, LocalizationManager::CalculateTagHash(key));
    AppendNumber(table, static_cast<uint32_t>(text.ToText().size()));
    table += text.ToText();
  }
  return table;
}

const AssetKind stringTableKind(
    "Strings", {".strings.json"},
    [](AssetSource& source) { return Own<NamedObject>(new TextAsset(source.name, std::string(source.bytes))); },
    &PackStrings);

}  // namespace
}  // namespace zarn::Localization
