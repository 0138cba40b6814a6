#include "app/battle/player/player_replace_mgr.h"

namespace zarn {

void PlayerReplaceMgr::Clear() {
  ActionReplace.clear();
  BulletIdReplace.clear();
  BulletActionReplace.clear();
  EffReplace.clear();
  AudioReplace.clear();
  HitDataReplace.clear();
  AnimateReplace.clear();
}

}  // namespace zarn
