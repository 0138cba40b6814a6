#include "host/settings/locale_initializer.h"

#include "framework/asset/asset_manager.h"
#include "framework/locale/localization_manager.h"
#include "host/settings/settings_manager.h"

namespace zarn::Moxa::Locale {

using Asset::AssetLogType;
using Asset::AssetManagerBase;

namespace {

class LocaleSettings : public Localization::ILocaleSettings {
 public:
  explicit LocaleSettings(std::string language) : language(std::move(language)) {}

  std::optional<std::string> RawData() const override {
    return AssetManagerBase::Instance()->GetBytes("Data/Localization/localization_" + language);
  }
  std::optional<std::string> BudouDatabase() const override {
    return AssetManagerBase::Instance()->GetBytes("Data/BudouXModel/" + language, AssetLogType::None);
  }
  std::string Language() const override { return language; }

 private:
  const std::string language;
};

}  // namespace

void LocaleInitializer::InitSingleton() {
  const std::string& language = SettingsManager::Instance()->MiscSettings->language;
  Localization::LocalizationManager::Initialize(MakeRef<LocaleSettings>(language));
}

}  // namespace zarn::Moxa::Locale
