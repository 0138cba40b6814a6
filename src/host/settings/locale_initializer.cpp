#include "host/settings/locale_initializer.h"

#include "framework/locale/locale_settings.h"
#include "host/settings/settings_manager.h"

namespace zarn::Moxa::Locale {

void LocaleInitializer::InitSingleton() {
  SingletonBehaviour::InitSingleton();
  Localization::LocalizationManager::Initialize(MakeRef<LocaleSettings>(SettingsManager::Instance()->MiscSettings->language));
}

}  // namespace zarn::Moxa::Locale
