#pragma once

#include <cstdint>
#include <string>

namespace zarn::Moxa::Sonavox {

enum class CueSheetStatus : int32_t {
  None = 0,
  Loaded = 1,
  WaitUnload = 2,          // something of it still sounds
  WaitSwitchLanguage = 3,  // the same
};

struct CueSheetState {
  CueSheetStatus Status = CueSheetStatus::None;
  bool CodeForceHold = false;  // it is never unloaded
  std::string SwitchLanguage;  // that it is to be loaded in
  float IdleTime = 0;          // seconds since a cue of it last began
};

// When loaded cue sheets go.
struct CueSheetLifeCheck {
  float Interval = 5;         // all times in seconds
  float MaxIdleTime = 180;
  int32_t MaxLoadedCount = 64;
  int32_t ReachMaxReleaseCount = 10;
  float LastCheckPassTime = 0;

  bool NeedCheck();  // then the next one is due after another interval
};

}  // namespace zarn::Moxa::Sonavox
