#pragma once

#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::Locale {

// Loads the texts of the player's language; again at each `Init`, after the player chose another.
class LocaleInitializer : public Core::SingletonBehaviour<LocaleInitializer> {
 protected:
  void InitSingleton() override;
};

}  // namespace zarn::Moxa::Locale
