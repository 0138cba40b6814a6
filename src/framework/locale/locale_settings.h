/*
 * Holds a language name and fetches the data for it anew at each call. After SetLanguage the next
 * read uses the new name, while a manager that has loaded its table keeps those texts until it
 * reloads.
 */
#pragma once

#include <string>

#include "framework/locale/localization_manager.h"

namespace zarn::Moxa::Locale {

// A language whose texts lie in the bundles.
class LocaleSettings : public Localization::ILocaleSettings {
 public:
  explicit LocaleSettings(std::string language = "chs") : language(std::move(language)) {}

  HIDDEN std::optional<std::string> RawData() const override;
  HIDDEN std::optional<std::string> BudouDatabase() const override;
  PROPERTY std::string Language() const override { return language; }
  void SetLanguage(std::string value) { language = std::move(value); }

 private:
  std::string language;
};

}  // namespace zarn::Moxa::Locale
