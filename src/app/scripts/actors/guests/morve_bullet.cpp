#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsMorveBullet(ScriptKinds&) {}

}  // namespace zarn
