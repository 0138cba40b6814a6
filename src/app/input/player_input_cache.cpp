/*
 * Gives each action and command of one player a resting entry at the start, and tells how long a
 * command has been held.
 */
#include "app/input/player_input_cache.h"

#include "framework/time/clocks.h"

namespace zarn {

// Both times are unscaled: pressed at 12.0 and read at 12.5 gives 0.5, even in slow motion.
float PlayerInputCache::CmdState::HoldTime() const { return IsDown ? Moxa::GameTime::unscaledTime() - PressTime : 0; }

// PressTime keeps its old value, which HoldTime ignores once IsDown is false.
void PlayerInputCache::CmdState::Reset() {
  IsDown = false;
  Dir = {};
}

PlayerInputCache::PlayerInputCache(int32_t playerId, const List<int32_t>& buttonActionIds,
                                   const List<int32_t>& axisActionIds)
    : PlayerId(playerId) {
  for (const int32_t id : buttonActionIds) ButtonStateMap[id] = false;
  for (const int32_t id : axisActionIds) AxisValueMap[id] = 0;
  using enum InputCmd;
  for (const InputCmd command : {Attack, Move, Skill, Summon, Dash, Jump, CustomUse1, CustomUse2, PvPSummonerSkill,
                                 PvPSummonerWrath, SpecialAction1, SpecialAction2, Dynamic}) {
    CmdStateMap[command] = {};
  }
}

}  // namespace zarn
