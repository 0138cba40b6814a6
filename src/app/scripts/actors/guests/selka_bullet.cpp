#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsSelkaBullet(ScriptKinds&) {}

}  // namespace zarn
