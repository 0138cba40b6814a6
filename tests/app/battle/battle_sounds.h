#pragma once

#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_manager.h"
#include "engine/audio/audio_engine.h"
#include "engine/core/main_loop.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

// The sounds of the sample, for a battle that has begun. They take their time, but nobody hears them.
class BattleSounds {
 public:
  BattleSounds() {
    const Task<> start = audio->InitAsync();
    while (!start.IsCompleted()) MainLoop::Step(1 / 60.0);
    start.Result();
    engine.apart = 0;  // also those that come close together begin
  }

  // That began since the engine was made: they are counted through.
  int Begun() const { return static_cast<int>(audio->PlaySoundUI("sfx_ui_03")) - 1; }

  AudioEngine engine{AudioOutput::Clock};
  const Ptr<Moxa::Sonavox::SonavoxAudioManager> audio =
      Moxa::Asset::AssetHelper::InstantiatePrefab("Singleton/SonavoxAudioManager")
          ->GetComponent<Moxa::Sonavox::SonavoxAudioManager>();
};

}  // namespace zarn
