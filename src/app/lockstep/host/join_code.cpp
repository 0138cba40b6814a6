#include "app/lockstep/host/join_code.h"

#include "engine/core/text.h"
#include "net/fight_server/client_sockets.h"
#include "net/fight_server/fight_svr.h"

namespace zarn {

namespace {

// None that looks like another one. Their number is a prime, so that the sum below finds every single mistake.
constexpr std::string_view signs = "23456789ABCDEFGHJKMNPQRTUVWXY";
constexpr int length = 16, group = 4;

using Number = unsigned __int128;

constexpr uint64_t ports = FightServer::ClientSockets::PortsToTry;
constexpr int32_t firstPort = FightServer::FightSvr::tcpPortBegin;

// The sum of all signs, each times its place, must be 0. The first one is there for that, and the others hold the number.
uint64_t SumOf(Number number) {
  uint64_t sum = 0;
  for (uint64_t place = 2; place <= length; ++place, number /= signs.size())
    sum += place * static_cast<uint64_t>(number % signs.size());
  return sum % signs.size();
}

// Who reads a code doesn't know that one of the two is never there.
char Known(char sign) {
  sign = ToUpper(sign);
  return sign == 'S' ? '5' : sign == 'Z' ? '2' : sign;
}

}  // namespace

std::vector<NetModule::EndPoint> JoinCode::Places() const {
  constexpr uint64_t mostTaken = 8;
  const auto first = static_cast<uint64_t>(relay.port - firstPort);
  std::vector<NetModule::EndPoint> places;
  for (uint64_t next = first; next < first + mostTaken; ++next)  // as the host tries them
    places.push_back({relay.address, static_cast<uint16_t>(static_cast<uint64_t>(firstPort) + next % ports)});
  return places;
}

std::string JoinCode::ToText() const {
  Number number = (Number{key} * ports + static_cast<uint64_t>(relay.port - firstPort)) << 32 | relay.address;
  std::string text(1, signs[(signs.size() - SumOf(number)) % signs.size()]);
  for (int place = 1; place < length; ++place, number /= signs.size()) {
    if (place % group == 0) text += '-';
    text += signs[static_cast<size_t>(number % signs.size())];
  }
  return text;
}

std::optional<JoinCode> JoinCode::FromText(std::string_view text) {
  std::vector<size_t> values;
  for (const char sign : text) {
    if (sign == '-' || whiteSpace.find(sign) != whiteSpace.npos) continue;
    values.push_back(signs.find(Known(sign)));
    if (values.back() == signs.npos) return std::nullopt;
  }
  if (values.size() != length) return std::nullopt;
  Number number = 0;
  for (size_t place = length; --place > 0;) number = number * signs.size() + values[place];
  if ((values[0] + SumOf(number)) % signs.size() != 0) return std::nullopt;
  const auto address = static_cast<uint32_t>(number);
  number >>= 32;
  const auto port = static_cast<int32_t>(number % ports) + firstPort;
  number /= ports;
  if (number >= keys) return std::nullopt;
  return JoinCode{{address, static_cast<uint16_t>(port)}, static_cast<uint64_t>(number)};
}

}  // namespace zarn
