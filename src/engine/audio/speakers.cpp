/*
 * Opens the default SDL audio device and lets it pull stereo floats from a Mixer. SDL runs the
 * callback on a thread of its own from the moment the device is unpaused until it is closed, so
 * the mixer must outlive the Speakers.
 */
#include "engine/audio/speakers.h"

#include <SDL2/SDL.h>

#include "engine/audio/mixer.h"
#include "engine/core/error.h"

namespace zarn {

Speakers::Speakers(Mixer& mixer) {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) throw IoError(std::string("no sound: ") + SDL_GetError());
  SDL_AudioSpec wanted{};
  wanted.freq = framesPerSecond;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 1024;
  wanted.userdata = &mixer;
  wanted.callback = [](void* target, Uint8* stream, int size) {
    // SDL counts bytes and Render counts frames of two floats: 8192 bytes are 1024 frames.
    static_cast<Mixer*>(target)->Render(reinterpret_cast<float*>(stream), size / static_cast<int>(2 * sizeof(float)));
  };
  // The 0 before the last argument allows no changes, so SDL converts for the device and the
  // callback can rely on the format above.
  device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (device == 0) {
    // Copied before the subsystem is closed, as later SDL calls may replace the text.
    const std::string reason = SDL_GetError();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    throw IoError("no sound: " + reason);
  }
  SDL_PauseAudioDevice(device, 0);
}

Speakers::~Speakers() {
  SDL_CloseAudioDevice(device);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}  // namespace zarn
