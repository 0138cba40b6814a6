#pragma once

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/hits.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {

constexpr int selkaBullet = 10370101;
constexpr const char *executionMark = "selka_excution_ok", *executionCount = "selka_excution_count";

// Two talents raise most of what the hero gains, the second one on top of the first.
inline Fp Graded(const Ptr<PlayerObj>& hero, Fp usual, Fp more, Fp most) {
  if (!Trigger(hero, 6522)) return usual;
  return Trigger(hero, 6529) ? most : more;
}
inline void GainMp(const Ptr<PlayerObj>& hero, Fp strength) { AddBuff(hero, {"selka_mpadd", Fp::Point5, strength, hero}); }

// An execution strikes harder one after the other, and with some talents also further.
Fp ExecutionDamage(const Ptr<PlayerObj>& hero);
Ptr<BulletObj> Execute(const Ptr<PlayerObj>& hero, const Ptr<PlayerObj>& target, Fp dir, Fp damage);
void UseUp(const Ptr<Buff>& mark);  // it ends in a moment

// A lantern strikes whoever was hit, not again for a while.
void StrikeWithLantern(const Ptr<PlayerObj>& hero, const Ptr<PlayerObj>& target);

// Where a copy appears that a bullet calls: on the ground when that is near.
struct Landing {
  Fp2 place;
  const char* action;

  Landing(const Ptr<ActorBase>& bullet, const char* onGround, const char* inAir);
};

}  // namespace zarn
