#include "app/cutscene/cutscene.h"

namespace zarn::Vantor {

void Cutscene::Play(float, float, WrapMode, Delegate<void()>, PlayingDirection) {}
void Cutscene::ForcePlay() {}
void Cutscene::Pause() { _isPaused = true; }
void Cutscene::Resume() { _isPaused = false; }
void Cutscene::Stop(StopMode) {}
void Cutscene::SkipAll() {}
void Cutscene::Rewind() {}
void Cutscene::RewindNoUndo() {}
void Cutscene::BreakCutsceneLoop() {}
void Cutscene::Sample(float) {}

}  // namespace zarn::Vantor
