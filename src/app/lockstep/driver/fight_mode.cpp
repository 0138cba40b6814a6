#include "app/lockstep/driver/fight_mode.h"

#include "math/support/pvp_define.h"

namespace zarn {

List<Ptr<FightMode>> FightMode::Running() {
  List<Ptr<FightMode>> running;
  for (const Ptr<Object>& mode : {PvpDefine::PvpGameLogic, PvpDefine::PvpBossLogic, PvpDefine::PvpBreedLogic}) {
    if (const Ptr<FightMode> found = Cast<FightMode>(mode)) running.push_back(found);
  }
  return running;
}

}  // namespace zarn
