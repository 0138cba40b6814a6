/*
 * Moves four fades between 0 and 1 in each frame and turns them into volume factors and a cutoff
 * for the engine's categories.
 */
#include "app/audio/audio_levels.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/audio_engine.h"
#include "engine/core/frame_time.h"

namespace zarn::Moxa::Sonavox {

void AudioLevels::Fade::Go(bool on, float seconds, float back) {
  // Unscaled time lets the fades move while the game's time stands still. With back at 0.6, a
  // frame of 0.03 seconds lowers the value by 0.05.
  value = std::clamp(value + FrameTime::unscaledDeltaTime / (on ? seconds : -back), 0.0f, 1.0f);
}

void AudioLevels::Update() {
  constexpr float underTalk = 6, effectsUnderTalk = 5, inPause = 8, inBackground = 12;  // decibels
  constexpr float highest = 20000, behindPause = 800;             // hertz
  const auto engine = AudioEngine::Instance();
  if (!engine) return;
  talk.Go(engine->IsHeard("VOICE") || engine->IsHeard("SYS_VOICE"), 0.2f, 0.6f);  // not up and down between two lines
  pause.Go(FrameTime::timeScale == 0, 0.3f, 0.3f);
  away.Go(!isFocused, 0.3f, 0.3f);
  hidden.Go(isMinimized, 0.3f, 0.3f);

  // 6 decibels give a factor of about 0.5, and 0 gives 1, which changes nothing.
  const auto lowered = [](float decibels) { return std::pow(10.0f, -decibels / 20); };
  // The cutoff falls by ratio, not by difference: halfway it is 4000 hertz, as 20000 * 0.2 = 4000.
  const float cut = pause.value > 0 ? highest * std::pow(behindPause / highest, pause.value) : 0;
  engine->Subdue("BGM", lowered(underTalk * talk.value + inPause * pause.value), cut);
  engine->Subdue("SFX", lowered(effectsUnderTalk * talk.value));
  // Decibels alone would not reach silence, so the minimized fade multiplies the factor down to 0.
  engine->Subdue("MASTER_OUT", lowered(inBackground * away.value) * (1 - hidden.value));
  // Comparing with exactly 1 works because the clamp ends there.
  engine->SetSuspended(hidden.value == 1);
}

}  // namespace zarn::Moxa::Sonavox
