/*
 * Gives a pooled source its listener and voice limit, and moves it to its target, if any.
 */
#include "app/audio/sonatom_source_ex.h"

namespace zarn::Moxa::Sonavox {

void SonatomSourceEx::Init(Ptr<Listener> ear, bool isRawPlayer) {
  listener = ear;
  IsRawPlayer = isRawPlayer;
  voiceLimit = selfLimit;
}

void SonatomSourceEx::Follow() {
  if (Target) transform().SetPosition(Target->position());
}

}  // namespace zarn::Moxa::Sonavox
