#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "net/transport/game_net_pack.h"

namespace google::protobuf {
class MessageLite;
}
namespace orvane::orvservice::fight {
enum LsErr : int;
}

namespace zarn::FightServer {

class FightField;
class Lounge;

// Where the messages for a client go. It never waits for the client.
class ClientStream {
 public:
  virtual ~ClientStream() = default;
  virtual void Write(std::span<const uint8_t> bytes) = 0;  // throws IoError once the client can't be reached
  virtual void Close() = 0;                                // once all that was written has left
};

// A connection, and the fighter that logged in over it. A fighter that never did has one without stream. But for the
// stream, only the thread of the rooms uses it.
class FightClient {
 public:
  enum class EStatus : int32_t { None = 0, Offline = 1, Joined = 2, Loading = 3, Ready = 4, Started = 5 };

  explicit FightClient(int32_t connId = 0, uint32_t address = 0) : ConnId(connId), Address(address) {}

  int32_t ConnId;
  const uint32_t Address;  // from where it has connected
  int64_t HeardAt = 0;     // server clock
  std::string FighterId;
  std::shared_ptr<FightField> Field;
  EStatus Status = EStatus::None;
  int32_t LoadingProg = 0;       // in percent
  uint32_t IdxInFieldInfo = 0;
  int32_t ReconnectCount = 0;
  uint32_t InputSeq = 0;         // the last one that was accepted
  int32_t inputBytesInFrame = 0, answerBytesInFrame = 0;  // since the last one
  int64_t inputBytes = 0;                                  // in all frames
  std::optional<std::pair<int32_t, int32_t>> laterSync;    // frames that it has asked for, and gets after the coming one
  int32_t failures = 0;                                    // messages that were in vain, as long as it has no room
  std::atomic<bool> isInRoom = false;                      // for the thread of the sockets
  std::atomic<int32_t> waitingBytes = 0;                   // of a stranger

  bool BindStream(std::shared_ptr<ClientStream> stream);  // false when there is one
  void TakeOver(FightClient& before);                     // the same fighter comes over this connection now
  bool IsConnected() const { return _stream != nullptr; }
  bool ValidInput(uint32_t seq);  // 0 is always valid, others must rise
  void SendMsg(int32_t msgId, const google::protobuf::MessageLite& message);
  void SendPacked(std::span<const uint8_t> pack);  // the same for many
  void SendError(::orvane::orvservice::fight::LsErr error);  // unless it is none
  void Destroy();

 private:
  std::shared_ptr<ClientStream> _stream;
};

using ClientPtr = std::shared_ptr<FightClient>;

// A notice in place of a message
struct FightEvent {
  bool Disconnect = false;  // the client can't be heard any more
  std::string FieldId;
  bool StopField = false;   // the room of this id is to stop
  std::shared_ptr<Lounge> Closed;
};

// What waits for the thread of the rooms.
struct FightMsg {
  NetModule::GameNetPack pack;
  ClientPtr client;                   // none for a room that is to stop
  std::shared_ptr<FightEvent> Event;  // none for a message

  int32_t GetByteSize() const { return pack.GetByteSize(); }
};

}  // namespace zarn::FightServer
