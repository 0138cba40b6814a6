/*
 * Finds the address for a transport and checks that a login has what it needs.
 */
#include "net/lockstep/ls_login_param.h"

namespace zarn::LockstepModule::Define {

const std::string& LsLoginParam::Address(LsConnType type) const {
  return type == LsConnType::Rdp ? RdpAddr : type == LsConnType::Kcp ? KcpAddr : TcpAddr;
}

bool LsLoginParam::ArgsCheck(LsConnType type) const {
  const bool isKnown = type == LsConnType::Rdp || type == LsConnType::Kcp || type == LsConnType::Tcp;
  // Only the known transports need an address; for other values the two ids decide.
  if (isKnown && Address(type).empty()) return false;
  return !FighterId.empty() && !RoomId.empty();
}

}  // namespace zarn::LockstepModule::Define
