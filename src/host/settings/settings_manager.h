#pragma once

#include <string>
#include <vector>

#include "framework/core/singleton_behaviour.h"
#include "host/settings/settings_sections.h"

namespace zarn {

// All settings of a player. Each section is supplied by the part of the client that uses it, when that
// starts: its own object then has the saved values, if they are of the same version.
class GameSettings : public SettingsPersistence {
 public:
  Ref<Moxa::Sonavox::AudioSettings> audioSettings;
  Ref<zarn::InputSettings> inputSettings;
  Ref<Plexin::Extensions::VibrationSettings> mobileVibrationSettings;
  Ref<Plexin::Extensions::VibrationSettings> joystickVibrationSettings1P;
  Ref<Plexin::Extensions::VibrationSettings> joystickVibrationSettings2P;
  Ref<zarn::CameraSettings> cameraSettings;
  Ref<zarn::MiscSettings> miscSettings;
  Ref<zarn::NetworkSettings> networkSettings;
  Ref<zarn::TouchSettings> touchSettings;

  // Classes of the sections whose saved values were of another version, and are lost.
  UNSAVED std::vector<std::string> IncompatibleSettingsList;

  void SetAudioSettings(Ref<Moxa::Sonavox::AudioSettings> section) { Supply(audioSettings, section); }
  void SetInputSettings(Ref<zarn::InputSettings> section) { Supply(inputSettings, section); }
  void SetMobileVibrationSettings(Ref<Plexin::Extensions::VibrationSettings> section) {
    Supply(mobileVibrationSettings, section);
  }
  void SetJoystickVibrationSettings1P(Ref<Plexin::Extensions::VibrationSettings> section) {
    Supply(joystickVibrationSettings1P, section);
  }
  void SetJoystickVibrationSettings2P(Ref<Plexin::Extensions::VibrationSettings> section) {
    Supply(joystickVibrationSettings2P, section);
  }
  void SetCameraSettings(Ref<zarn::CameraSettings> section) { Supply(cameraSettings, section); }
  void SetMiscSettings(Ref<zarn::MiscSettings> section) { Supply(miscSettings, section); }
  void SetNetworkSettings(Ref<zarn::NetworkSettings> section) { Supply(networkSettings, section); }
  PROPERTY Ref<zarn::TouchSettings> TouchSettings() const { return touchSettings; }
  void SetTouchSettings(Ref<zarn::TouchSettings> section) { Supply(touchSettings, section); }

 private:
  template <class T> void Supply(Ref<T>& current, const Ref<T>& section) {
    if (section == current) return;
    if (section && !section->Update(current) && current) {
      IncompatibleSettingsList.emplace_back(TypeOf<T>().Name());
    }
    current = section;
  }
};

class SettingsManager : public Moxa::Core::SingletonBehaviour<SettingsManager> {
 public:
  Ref<zarn::GameSettings> GameSettings = MakeRef<zarn::GameSettings>();
  // With the defaults of the manager's template.
  Ref<zarn::MiscSettings> MiscSettings = MakeRef<zarn::MiscSettings>();
  Ref<zarn::CameraSettings> CameraSettings = MakeRef<zarn::CameraSettings>();

  void RestoreSettings() {}

  // Also while a window that changes them is open. A system may end who isn't seen without a word.
  HIDDEN void OnApplicationFocus(bool isFocused) override {
    if (!isFocused) GameSettings->Save();
  }
  HIDDEN void OnApplicationQuit() override { GameSettings->Save(); }

 protected:
  void InitSingleton() override;
};

}  // namespace zarn
