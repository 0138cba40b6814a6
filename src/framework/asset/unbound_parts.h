#pragma once

#include "engine/scene/game_object.h"

namespace zarn::Moxa::Asset {

// Says which parts a template doesn't bind, though its components would use them: often why something isn't seen. Each is
// told once, to whoever asks for reasons.
void TellUnboundParts(const GameObject& original);

}  // namespace zarn::Moxa::Asset
