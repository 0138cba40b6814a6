/*
 * Empties the seven replacement categories of an actor together, so that no swap outlives a Clear.
 */
#include "app/battle/player/player_replace_mgr.h"

namespace zarn {

void PlayerReplaceMgr::Clear() {
  ActionReplace.Clear();
  BulletIdReplace.Clear();
  BulletActionReplace.Clear();
  EffReplace.Clear();
  AudioReplace.Clear();
  HitDataReplace.Clear();
  AnimateReplace.Clear();
}

}  // namespace zarn
