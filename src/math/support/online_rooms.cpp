/*
 * Gives the local player's id as text and empties the online records field by field, so a newly
 * added field keeps its old value unless Clear names it.
 */
#include "math/support/online_rooms.h"

#include "math/support/pvp_define.h"

namespace zarn {

std::string PvpRoomInfo::GetPlayerID() { return std::to_string(PvpDefine::playerID()); }

void PvpRoomInfo::Clear() {
  randomSeed = 0;
  roomID.clear();
  tcpAddr.clear();
  kcpAddr.clear();
  rdpAddr.clear();
  seat = 0;
  reconnect = false;
  playerList.clear();
}

void PvpWaitRoomInfo::Clear() {
  playerID.clear();
  playerList.clear();
}

void PvpPreparedDataCS::Clear() {
  heroId = skinId = summonerSkillId = 0;
  potentialBoxList.clear();
  playerUid.clear();
  playerName.clear();
  extraInfo.clear();
}

}  // namespace zarn
