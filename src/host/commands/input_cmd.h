#pragma once

#include <cstdint>

namespace zarn {

// What players tell their actors. The numbers stand in tables and on the wire.
enum class InputCmd : int32_t {
  None = 0,
  Attack = 1,
  Skill = 3,
  Ultra = 4,
  Summon = 5,
  Move = 15,
  CustomUse1 = 21,
  CustomUse2 = 22,
  SpecialAction1 = 31,
  SpecialAction2 = 32,
  PvPSummonerSkill = 41,
  PvPSummonerWrath = 42,
  Dash = 55,
  Dynamic = 61,
  Jump = 800,
};

}  // namespace zarn
