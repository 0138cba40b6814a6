/*
 * Tells from an actor's type, its root caster and the mode of the current battle whether it is a
 * played hero, and whether it is played at this device.
 */
#include "app/battle/core/played_here.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"

namespace zarn {

bool IsMainHero(const PlayerObj& player) {
  // An original hero is its own root caster.
  return player.PlayerObjType == PlayerObjType::MainHero && player.RootCaster() == &player;
}

bool IsPlayedHere(ActorBase& actor) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  const Ptr<PlayerObj> player = actor.AsPlayer();
  if (!battle || !player) return false;
  return battle->IsLocalCoopMode ? IsMainHero(*player) : battle->PlayerSelf == player;
}

}  // namespace zarn
