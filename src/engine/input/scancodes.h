#pragma once

#include "engine/input/key_code.h"

namespace zarn::Plexin {

// The key at a place of the keyboard, whatever its letter is in the user's language. None for keys that no game uses.
KeyCode KeyOfScancode(int scancode);

}  // namespace zarn::Plexin
