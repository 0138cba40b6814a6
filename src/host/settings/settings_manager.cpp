/*
 * Loads the file first, so that the sections supplied next receive its values.
 */
#include "host/settings/settings_manager.h"

namespace zarn {

void SettingsManager::InitSingleton() {
  GameSettings->Load();
  GameSettings->SetMiscSettings(MiscSettings);
  GameSettings->SetCameraSettings(CameraSettings);
}

}  // namespace zarn
