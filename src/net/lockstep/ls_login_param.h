#pragma once

#include <cstdint>
#include <string>

namespace zarn::LockstepModule::Define {

// Transports of a login, as bits
enum class LsConnType : int32_t { Rdp = 1, Kcp = 2, Tcp = 4 };

// How to get into a room.
struct LsLoginParam {
  std::string RoomId, RoomToken, FighterId;
  int32_t ReconnectTimeMs = 0;     // between two tries after a loss; below 1: none
  int64_t ReconnectMaxTimeMs = 0;  // until they count as failed; below 1: never
  int32_t HeartTickTimeMs = 0, HeartTimeoutMs = 0;  // below 1: as the transport has them
  std::string TcpAddr, KcpAddr, RdpAddr;            // host:port
  LsConnType ConnType{};
  bool Reconnect = false;          // into a fight that this player had been lost from
  bool RelayIsPeer = false;        // it runs in a player's program, and its fight ends with that
  std::string UserData;            // what the others learn of this fighter, in rooms that ask for it
  int32_t CheckFrameDelayCount = 0, NetDelayValueMs = 0;  // see ConnectionParam

  const std::string& Address(LsConnType type) const;
  bool ArgsCheck() const { return ArgsCheck(ConnType); }
  bool ArgsCheck(LsConnType type) const;  // with this transport instead
};

}  // namespace zarn::LockstepModule::Define
