/*
 * Loads the texts of the saved language at start, and turns to the default language when no
 * localization comes of that.
 */
#include "host/settings/locale_initializer.h"

#include "framework/locale/locale_settings.h"
#include "host/settings/settings_manager.h"

namespace zarn::Moxa::Locale {

using Localization::LocalizationManager;

void LocaleInitializer::InitSingleton() {
  SingletonBehaviour::InitSingleton();
  const Ref<MiscSettings> settings = SettingsManager::Instance()->MiscSettings;
  // The lambda captures by reference, so its second call reads the language that has been
  // replaced.
  const auto load = [&] { LocalizationManager::Initialize(MakeRef<LocaleSettings>(settings->language)); };
  load();
  if (LocalizationManager::Instance()) return;
  settings->language = MiscSettings::DefaultLanguage();  // the file named one that there is none of
  load();
}

}  // namespace zarn::Moxa::Locale
