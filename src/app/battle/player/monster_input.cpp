/*
 * Holds MonsterInput's GetMoveDir, which leaves its direction argument untouched.
 */
#include "app/battle/player/monster_input.h"

#include "app/battle/not_built.h"

namespace zarn {

bool MonsterInput::GetMoveDir(Fp2&) const {
  NOT_BUILT("MonsterInput.GetMoveDir");
  return {};
}

}  // namespace zarn
