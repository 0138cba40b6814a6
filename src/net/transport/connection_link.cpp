/*
 * Does the work behind a Connection on threads of its own. The connect thread builds the socket's
 * stream, reader and writer; StartMessages then joins it and starts one thread that sends, one
 * that receives, and a timer for heartbeats. Sender and timer share the writer under writerMutex,
 * while the receiver has the reader to itself. A worker that fails doesn't close anything: it
 * records the error, which the owner finds at its next Update, and Stop then ends and joins the
 * threads.
 */
#include "net/transport/connection_link.h"

#include "NetModule.pb.h"
#include "net/transport/kcp/kcp_stream.h"
#include "net/transport/log_helper.h"
#include "net/transport/message_body.h"
#include "net/transport/rdp/rdp_stream.h"
#include "net/transport/thread_priority.h"
#include "net/transport/transport_clock.h"

namespace zarn::NetModule {

using Log::LogHelper;

namespace {

constexpr size_t mostNoted =
    1 << 20;  // pings and frames: more than the longest fight has, but not all that a server may send

// A socket as a plain stream of bytes. It takes what has come in large pieces, since most messages are small.
class SocketStream : public ByteStream {
 public:
  explicit SocketStream(Socket& socket) : socket(socket) {}
  size_t Read(std::span<uint8_t> buffer) override {
    // The received block is refilled only when unread, which points into it, is used up. If 100
    // bytes came together, reads of 4 and 96 cost one Receive. A buffer at least as large as the
    // block is filled directly, but not before the leftovers are gone, or bytes would change their
    // order. No bytes from the socket gives 0, the end of the stream.
    if (unread.empty()) {
      if (buffer.size() >= received.size()) return socket.Receive(buffer).value_or(0);
      unread = std::span(received).first(socket.Receive(received).value_or(0));
    }
    const size_t count = std::min(buffer.size(), unread.size());
    std::copy_n(unread.begin(), count, buffer.begin());
    unread = unread.subspan(count);
    return count;
  }
  void Write(std::span<const uint8_t> bytes) override { socket.Send(bytes); }
  void Close() override { socket.Stop(); }

 private:
  Socket& socket;
  std::vector<uint8_t> received = std::vector<uint8_t>(65'536);
  std::span<const uint8_t> unread;
};

// The stream borrows the socket, so it must be destroyed first, as Stop does.
std::unique_ptr<ByteStream> MakeStream(ConnectionType type, Socket& socket) {
  switch (type) {
    case ConnectionType::Rdp: return std::make_unique<RDP::RdpStream>(socket);
    case ConnectionType::Kcp: return std::make_unique<Kcp::KcpStream>(socket);
    case ConnectionType::Tcp: socket.SetNoDelay(); return std::make_unique<SocketStream>(socket);
    case ConnectionType::Undefined: break;
  }
  throw ArgumentError("UnKnown ConnectionType");
}

}  // namespace

void Connection::Link::StartConnecting() {
  connectStart = NetModule::NowMillis();
  try {
    socket = std::make_unique<Socket>(param.connType == ConnectionType::Tcp ? Socket::Kind::Tcp : Socket::Kind::Udp);
    connectThread = std::thread([this] { RunConnect(); });
  } catch (...) {  // the system has no more of them; the owner learns of it as of any other failure
    NoteConnectFailure();
  }
}

void Connection::Link::NoteConnectFailure() {
  const std::string text = DescribeCurrentError();
  LogHelper::WarnF(stopping ? "RunConnect ThreadAbort err={0}" : "RunConnect err={0}", text);
  Record(ConnectionError::ConnectFailed, text);
  // Comes last: an owner that saw the end without the error would take the failure for a success.
  connectEnded = true;
}

void Connection::Link::RunConnect() {
  try {
    socket->Connect(param.RemoteEndPoint);
    stream = MakeStream(param.connType, *socket);
    const bool dataMode = param.connType == ConnectionType::Rdp;
    reader.emplace(*stream, dataMode);
    writer.emplace(*stream, dataMode);
    // Set when reader and writer stand, since the threads of StartMessages use them at once.
    connectEnded = true;
  } catch (const RefusedError&) {
    wasRefused = true;
    NoteConnectFailure();
  } catch (...) {
    NoteConnectFailure();
  }
}

void Connection::Link::StartMessages() {
  connectThread.join();
  // Before the timer starts, so that TickHeart counts the silence from here.
  lastSeen = NetModule::NowMillis();
  if (param.EnableDefaultHeartBeat) {
    const std::chrono::milliseconds period(std::max(1, param.HeartTickTime));
    heart = std::make_unique<PeriodicTimer>(period, period, [this] { TickHeart(); });
  }
  receiveThread = std::thread([this] { RunReceive(); });
  sendThread = std::thread([this] { RunSend(); });
}

void Connection::Link::Stop() {
  // Runs once, and on no worker, which would have to join itself. Stopping the socket ends a
  // blocked connect; stream may be touched only after that join, because RunConnect sets it.
  // Closing the stream and interrupting the queues wakes the sender and receiver, so that their
  // joins can finish, and what they use is released after that.
  if (stopping.exchange(true)) return;
  if (socket) socket->Stop();
  if (connectThread.joinable()) connectThread.join();
  if (stream) stream->Close();
  sendQueue.Interrupt();
  receiveQueue.Interrupt();
  heart = nullptr;
  if (sendThread.joinable()) sendThread.join();
  if (receiveThread.joinable()) receiveThread.join();
  sendQueue.Dispose();
  receiveQueue.Dispose();
  stream = nullptr;
  socket = nullptr;
}

void Connection::Link::Record(ConnectionError newError, std::string newException) {
  std::lock_guard lock(errorMutex);
  error = newError;
  exception = std::move(newException);
}

std::optional<ConnectionError> Connection::Link::RecordedError() const {
  std::lock_guard lock(errorMutex);
  return error;
}

std::string Connection::Link::RecordedException() const {
  std::lock_guard lock(errorMutex);
  return exception;
}

// Called inside a catch block of a worker.
void Connection::Link::RecordFailure(Side side) {
  const bool isSend = side == Side::Send;
  try {
    throw;
  } catch (const StoppedError& e) {
    Record(isSend ? ConnectionError::SendThreadAbort : ConnectionError::RecvThreadAbort, e.what());
  } catch (const ThreadInterruptedError& e) {
    Record(isSend ? ConnectionError::SendThreadInterrupted : ConnectionError::RecvThreadInterrupted, e.what());
  } catch (const IoError& e) {
    Record(isSend ? ConnectionError::SendBroken : ConnectionError::RecvBroken, e.what());
  } catch (...) {
    // Once Stop has begun, other errors are taken as its consequence and not recorded.
    if (stopping) return;
    const std::string text = DescribeCurrentError();
    if (isSend) LogHelper::WarnF("RunSend err={0}", text);
    else LogHelper::WarnF("RunReceive, err={0}", text);
    Record(ConnectionError::WorkThreadException, text);
  }
}

void Connection::Link::RunSend() {
  RaisePriority();
  try {
    while (!stopping) {
      GameNetPack pack = sendQueue.Pop();
      // Takes all that is queued before flushing: three waiting packs make three writes and one
      // flush. The lock is taken for each pack anew, so a heartbeat can get in between.
      do {
        std::lock_guard lock(writerMutex);
        statistics.OnSend(marshaler.WritePack(pack, *writer));
      } while (sendQueue.TryPop(pack));
      if (!param.AutoFlush) continue;
      std::lock_guard lock(writerMutex);
      writer->Flush();
    }
  } catch (...) {
    RecordFailure(Side::Send);
  }
}

void Connection::Link::RunReceive() {
  RaisePriority();
  try {
    while (!stopping) {
      GameNetPack pack;
      const int32_t size = marshaler.ReadPack(*reader, pack);
      if (pack.msgID == param.SvrFrameMsgID) NoteFrame();
      // With the default heartbeat on, its messages stay in here; frame messages are noted and
      // still go to the owner.
      if (param.EnableDefaultHeartBeat && pack.msgID == param.HeartMsgID) ReadHeart(pack);
      else receiveQueue.Push(std::move(pack));
      statistics.OnReceive(size);
      lastSeen = NetModule::NowMillis();
    }
  } catch (...) {
    RecordFailure(Side::Receive);
  }
}

void Connection::Link::TickHeart() {
  if (stopping || RecordedError()) return;
  const int64_t now = NetModule::NowMillis();
  const int64_t silence = now - lastSeen;
  if (HeartDebugLog) {
    LogHelper::InfoF("Will WriteHeart nowMs={0}, LastSeen={1}, heartTimeDiff={2}", now, lastSeen.load(), silence);
  }
  if (silence > param.HeartTickTimeout) {
    LogHelper::InfoF("heartTimeout! nowMs={0}, LastSeen={1}, heartTimeDiff={2}", now, lastSeen.load(), silence);
    // Any message ends the silence, not just a heartbeat, as RunReceive sets lastSeen for each.
    Record(ConnectionError::HeartTimeout, "no message for " + std::to_string(silence) + " ms");
  } else if (param.LazyHeartbeat) {
    if (silence > param.HeartTickTime) WriteHeart();
  } else if (!heartUnanswered.exchange(true)) {
    WriteHeart();
  } else {
    roundTrip = -1;
  }
}

void Connection::Link::WriteHeart() {
  try {
    std::unique_lock lock(writerMutex, std::defer_lock);
    // Tries about once a millisecond instead of blocking, so a sender stuck in a write can't hold
    // the timer for good.
    for (int waited = 0; !lock.try_lock(); ++waited) {
      if (waited >= param.HeartTickTime) {  // nothing gets through; the next tick sees whether the server is silent too
        // No beat went out, so no answer would clear the flag, and the following ticks would send
        // nothing.
        heartUnanswered = false;
        return;
      }
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ::Heartbeat beat;
    // Taken once the lock is held, and the beat bypasses the send queue, so neither wait counts as
    // round trip.
    beat.set_timestamp_ms(NetModule::NowMillis());
    marshaler.WritePack({static_cast<uint16_t>(param.HeartMsgID), ToBody(beat)}, *writer);
    if (param.AutoFlush) writer->Flush();
    if (HeartDebugLog) LogHelper::InfoF("WriteHeart once! Now={0}", beat.timestamp_ms());
  } catch (...) {
    if (stopping) return;
    const std::string text = DescribeCurrentError();
    LogHelper::ErrorF("WriteHeart err={0}", text);
    Record(ConnectionError::SendBroken, text);
  }
}

void Connection::Link::ReadHeart(const GameNetPack& pack) {
  const auto beat = ReadBody<::Heartbeat>(pack.body);
  const int64_t now = NetModule::NowMillis();
  // Relies on the server returning the timestamp as it was sent: 5,000 read at 5,045 gives 45 ms.
  roundTrip = now - beat.timestamp_ms();
  heartUnanswered = false;
  if (HeartDebugLog) LogHelper::InfoF("Recv HeartOnce! NowMs={0}, RTT={1}", now, roundTrip.load());
  std::lock_guard lock(listMutex);
  if (pings.size() < mostNoted) pings.push_back(static_cast<int32_t>(roundTrip.load()));
}

void Connection::Link::NoteFrame() {
  const int64_t now = NetModule::NowMillis();
  const auto gap = static_cast<int32_t>(lastFrame == 0 ? 0 : now - lastFrame);
  lastFrame = now;
  std::lock_guard lock(listMutex);
  if (frames.size() < mostNoted) frames.push_back({static_cast<int32_t>(frames.size()), gap});
  // IsDelayed reads frames, so it needs the lock held here.
  if (param.CheckFrameDelayCount >= 1 && param.NetDelayValueMs >= 1) isDelayed = IsDelayed();
  frameGap = gap;
}

bool Connection::Link::IsDelayed() const {
  int64_t sum = 0;
  int32_t count = 0;
  // Goes from the newest gap back and skips zeros, such as the first frame's. With a count of 3
  // and a limit of 50, the gaps 40, 0, 70 and 55 sum to 165, and 165 / 3 = 55 is delayed. The
  // division rounds down, so a sum of 152 gives 50 and isn't.
  for (size_t i = frames.size(); i-- > 0 && count < param.CheckFrameDelayCount;) {
    if (frames[i].TimeMsDelay == 0) continue;
    sum += frames[i].TimeMsDelay;
    ++count;
  }
  return count > 0 && sum / count > param.NetDelayValueMs;
}

}  // namespace zarn::NetModule
