/*
 * Asks a relay for a seat over a TCP connection of its own: it sends one request, reads the size
 * of the answer, then the answer, and decodes that by its message number. Connecting and reading
 * share one deadline, so `patience` covers them together.
 */
#include "net/lockstep/seat_request.h"

#include "LsApi.pb.h"
#include "net/transport/message_body.h"

namespace zarn::LockstepModule {

using NetModule::GameNetPack;
namespace fight = ::orvane::orvservice::fight;

namespace {

// Returns exactly `count` bytes or throws, as one receive may bring fewer: 4 bytes can come as 1
// and 3. A result of 0 means that the relay has closed the connection.
std::vector<uint8_t> ReadBytes(NetModule::Socket& socket, size_t count, NetModule::Socket::Deadline deadline) {
  std::vector<uint8_t> bytes(count);
  for (size_t done = 0; done < count;) {
    const auto got = socket.Receive(std::span(bytes).subspan(done), deadline);
    if (got.value_or(0) == 0) throw IoError(got ? "The relay has hung up." : "The relay doesn't answer.");
    done += *got;
  }
  return bytes;
}

}  // namespace

fight::LsErr AskForSeat(const NetModule::EndPoint& relay, const fight::SeatReq& request, std::chrono::milliseconds patience,
                        fight::SeatRsp& answer) {
  constexpr uint32_t largestAnswer = 4096;
  const auto deadline = std::chrono::steady_clock::now() + patience;
  NetModule::Socket socket(NetModule::Socket::Kind::Tcp);
  socket.Connect(relay, deadline);
  socket.Send(NetModule::Pack(fight::MSG_TakeSeat, request));
  const uint32_t size = NetModule::BigEndian::ToUInt32(ReadBytes(socket, GameNetPack::PackSizeLen, deadline));
  // Tested before the buffer is allocated, since the relay names the size. Below the overhead,
  // `subspan` would start past the end.
  if (size < GameNetPack::Overhead || size > largestAnswer) throw FormatError("This is no relay.");
  const std::vector<uint8_t> pack = ReadBytes(socket, size, deadline);
  const auto body = std::span(pack).subspan(GameNetPack::Overhead);
  switch (NetModule::BigEndian::ToUInt16(pack)) {
    case fight::MSG_TakeSeat: answer = NetModule::ReadBody<fight::SeatRsp>(body); return fight::E_OK;
    case fight::MSG_OnError: return NetModule::ReadBody<fight::ReqError>(body).err();
    default: throw FormatError("This is no relay.");
  }
}

}  // namespace zarn::LockstepModule
