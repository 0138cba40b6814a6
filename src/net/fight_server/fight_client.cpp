/*
 * Sends a client's messages through its stream and sorts out repeated inputs. Without a stream,
 * sending does nothing. A failed write is logged and gives the stream up, so later messages are
 * dropped and the caller isn't told.
 */
#include "net/fight_server/fight_client.h"

#include <utility>

#include "LsApi.pb.h"
#include "engine/core/error.h"
#include "net/fight_server/server_log.h"
#include "net/transport/message_body.h"

namespace zarn::FightServer {

namespace fight = ::orvane::orvservice::fight;

bool FightClient::BindStream(std::shared_ptr<ClientStream> stream) {
  if (_stream) return false;
  _stream = std::move(stream);
  return true;
}

// Inputs that are sent again must not act twice, and nobody gets more room or answers by another connection.
void FightClient::TakeOver(FightClient& before) {
  InputSeq = before.InputSeq;
  inputBytesInFrame = before.inputBytesInFrame;
  inputBytes = before.inputBytes;
  answerBytesInFrame = before.answerBytesInFrame;
  // The old connection now counts as a stranger, so ClientSockets may drop it.
  before.isInRoom = false;
  isInRoom = true;
}

// Numbers must rise, but gaps are allowed: after 5, another 5 or a 3 is refused, 8 passes, and
// then 7 comes too late. 0 passes unchecked and leaves InputSeq alone.
bool FightClient::ValidInput(uint32_t seq) {
  if (seq == 0) return true;
  if (seq <= InputSeq) return false;
  InputSeq = seq;
  return true;
}

void FightClient::SendMsg(int32_t msgId, const google::protobuf::MessageLite& message) {
  if (_stream) SendPacked(NetModule::Pack(msgId, message));
}

void FightClient::SendPacked(std::span<const uint8_t> pack) {
  if (!_stream) return;
  try {
    _stream->Write(pack);
  } catch (const Error& e) {
    SvrWarn("send msg err:{0}", e.what());
    std::exchange(_stream, nullptr)->Close();
  }
}

void FightClient::SendError(fight::LsErr error) {
  if (error == fight::E_OK) return;
  fight::ReqError answer;
  answer.set_err(error);
  SendMsg(fight::MSG_OnError, answer);
}

void FightClient::Destroy() {
  if (const auto stream = std::exchange(_stream, nullptr)) stream->Close();
  Field = nullptr;
  isInRoom = false;
}

}  // namespace zarn::FightServer
