/*
 * Reads a language's string table and phrase model through AssetHelper, each from a path ending in
 * the language's name.
 */
#include "framework/locale/locale_settings.h"

#include "framework/asset/asset_manager.h"

namespace zarn::Moxa::Locale {

using Asset::AssetHelper;

std::optional<std::string> LocaleSettings::RawData() const {
  return AssetHelper::GetBytes("Data/Localization/localization_" + language).bytes;
}

std::optional<std::string> LocaleSettings::BudouDatabase() const {
  // The model may be missing: the manager then passes on an empty text, which loads nothing.
  return AssetHelper::GetBytes("Data/BudouXModel/" + language, Asset::AssetLogType::None).bytes;
}

}  // namespace zarn::Moxa::Locale
