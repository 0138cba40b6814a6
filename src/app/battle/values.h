#pragma once

// Records that classes of the battle hold by value.
#include "app/battle/values/action_values.h"
#include "app/battle/values/actor_values.h"
#include "app/battle/values/buff_values.h"
#include "app/battle/values/core_values.h"
#include "app/battle/values/player_values.h"
