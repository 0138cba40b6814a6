#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsSelkaLent(ScriptKinds&) {}

}  // namespace zarn
