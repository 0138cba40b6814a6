/*
 * Carries whole messages over UDP by splitting them into numbered loads, repeating unacknowledged
 * ones and reassembling them on the other side. Write and the timer send under writeMutex, while
 * acknowledgements are handled only inside Read, so some thread has to keep reading or writers run
 * out of places in the queue. Read belongs to one thread, as it uses datagram, message and window
 * without a lock. Locks are taken in the order writeMutex, ackMutex, queue mutex.
 */
#include "net/transport/rdp/rdp_stream.h"

#include <algorithm>

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "net/transport/transport_clock.h"

namespace zarn::NetModule::RDP {

using namespace std::chrono_literals;

namespace {

void TraceBytes(const char* title, std::span<const uint8_t> bytes) {
  if (!RdpLog::BufLog) return;
  std::string text;
  for (const uint8_t byte : bytes) text += std::to_string(byte) + ",";
  Trace(true, "[Buf] {0} binLen={1}. data={2}", title, bytes.size(), text);
}

// The numbers of the loads in a datagram.
void TraceLoads(const char* title, std::span<const uint8_t> bytes) {
  if (!RdpLog::SeqLog) return;
  std::vector<std::string> numbers;
  PacketLoad load;
  // Also ends properly on sealed bytes: the 4 bytes of the trailer are fewer than a load header,
  // so ReadFrom returns 0.
  for (size_t at = 2; const size_t used = load.ReadFrom(bytes.subspan(at)); at += used)
    numbers.push_back(std::to_string(load.Seq));
  Trace(true, "[Seq] {0}: [{1}]", title, Join(numbers, ", "));
}

}  // namespace

// The comma operator finishes dialling before the other constructor runs, so no timer exists until
// the server has answered.
RdpStream::RdpStream(Socket& socket) : RdpStream(socket, (DialServer(socket), Dialled{})) {}

std::unique_ptr<RdpStream> RdpStream::Accept(Socket& socket) {
  return std::unique_ptr<RdpStream>(new RdpStream(socket, Dialled{}));
}

RdpStream::RdpStream(Socket& socket, Dialled) : socket(socket) {
  resendTimer = std::make_unique<PeriodicTimer>(10ms, 10ms, [this] {
    // Resend sets the flag itself, so after a resend by the timer the next tick only clears it.
    // Without waiting writers, resends therefore come on every second tick, about 20 ms apart.
    if (hasResent.exchange(false)) return;
    std::lock_guard lock(writeMutex);
    Resend();
  });
}

RdpStream::~RdpStream() { Close(); }

// Dials every 50 ms until the server answers.
void RdpStream::DialServer(Socket& socket) {
  std::vector<uint8_t> datagram(MaxDatagramSize);
  for (;;) {
    socket.Send(DatagramWriter({.Kind = PacketKind::Dial}).Seal());
    Trace(ConnectLog, "[Conn] send RDP dial buffer.");
    const auto nextDial = std::chrono::steady_clock::now() + 50ms;
    // Foreign datagrams and other kinds don't end the wait; when Receive yields nothing, the outer
    // loop dials again.
    while (const auto size = socket.Receive(datagram, nextDial)) {
      PacketHeader header;
      const size_t length = Open(std::span(datagram).first(*size));
      if (length == 0 || header.ReadFrom(std::span(datagram).first(length)) == 0) continue;
      Trace(ConnectLog, "[Conn] wait DialAck Read packetHeader PacketKind={0}.", header.Kind);
      if (header.Kind == PacketKind::DialAck) return;
    }
  }
}

void RdpStream::Close() {
  // Set before the timer is destroyed, because that joins its thread, which may be waiting for
  // writeMutex. A writer stuck in WaitForPlace gives up that mutex once it sees closed.
  closed = true;
  acknowledged.notify_all();
  resendTimer = nullptr;
}

void RdpStream::Write(std::span<const uint8_t> bytes) {
  std::lock_guard lock(writeMutex);
  try {
    // 3000 bytes become loads of 1187, 1187 and 626, and just the last has subPacket false. A
    // message of exactly 1187 bytes is a single load, and an empty one sends nothing.
    while (bytes.size() > MaxLoadSize) {
      WriteOne(bytes.first(MaxLoadSize), true);
      bytes = bytes.subspan(MaxLoadSize);
    }
    if (!bytes.empty()) WriteOne(bytes, false);
  } catch (const StoppedError&) {
    // Passed on as it is, so that callers can still recognise a stop; other errors keep only their
    // text below.
    throw;
  } catch (const Error& error) {
    throw Error(Format("RdpStream Write err:{0}", error.what()));
  }
}

void RdpStream::WriteOne(std::span<const uint8_t> payload, bool subPacket) {
  TraceBytes("writeOne.", payload);
  const PacketLoad load{nextSeq, subPacket, payload};
  WaitForPlace(load);
  DatagramWriter writer({.Kind = PacketKind::Data});
  writer.Append(load);
  bool hasRoom = true;
  // Load 10 takes 9, 8 and 7 along, skipping acknowledged ones, and stops at the first that
  // doesn't fit. The second bound keeps load 0 from asking for numbers before it.
  for (uint32_t back = 1; hasRoom && back <= RedundantNum && back <= nextSeq; ++back) {
    sending.With(nextSeq - back, [&](const PacketLoad& older) { return hasRoom = writer.Append(older); });
  }
  Send("Send Pack", writer);
  ++nextSeq;
}

// Puts the load into the queue as soon as its place there is free.
void RdpStream::WaitForPlace(const PacketLoad& load) {
  const int64_t start = NowMillis();
  // Held from the failed Write until the wait begins; ReceiveDatagram takes it before notifying,
  // so a release in between isn't missed.
  std::unique_lock lock(ackMutex);
  while (!closed && !sending.Write(load)) {
    if (socket.IsStopped()) throw StoppedError("The connection was stopped.");
    if (WriteTimeout >= 1 && start + WriteTimeout < NowMillis()) throw IoError("RDP Write Timeout");
    // The timer can't do this now, as the writer holds writeMutex.
    Resend();
    acknowledged.wait_for(lock, 10ms);
  }
  if (closed) throw DisposedError("RdpStream closed");
}

void RdpStream::Resend() {
  if (closed) return;
  hasResent = true;
  const PacketHeader header{.Kind = PacketKind::Data};
  DatagramWriter writer(header);
  try {
    sending.WithOlderThan(lossAge, [&](const PacketLoad& load) {
      // A full datagram goes out and the load opens the next one, where it always has room, so the
      // walk goes on to the end.
      if (writer.Append(load)) return true;
      Send("Flush Send Pack", writer);
      writer = DatagramWriter(header);
      return writer.Append(load);
    });
    if (writer.HasLoads()) Send("Flush Send Pack", writer);
  } catch (const Error& error) {
    // Swallowed because the loads stay queued for the next round, and an exception leaving the
    // timer's thread would end the program.
    Trace(SendErrLog, "Flush err={0}", error.what());
  }
}

void RdpStream::Send(const char* title, DatagramWriter& writer) {
  const std::span<const uint8_t> bytes = writer.Seal();
  TraceLoads(title, bytes);
  socket.Send(bytes);
}

// A lost one does no harm: the next says the same.
void RdpStream::SendAck() {
  const PacketHeader header = receiving.GetAck();
  try {
    socket.Send(DatagramWriter(header).Seal());
    Trace(AckLog, "[ACK] Send ack={0}, ackBits={1}", header.Ack, header.AckBits);
  } catch (const Error& error) {
    Trace(SendErrLog, "SendAck err={0}", error.what());
  }
}

size_t RdpStream::Read(std::span<uint8_t> buffer) {
  message.clear();
  for (bool hasNews = false;; hasNews = true) {
    if (closed) throw DisposedError("RdpStream closed");
    if (const std::optional<bool> more = receiving.Read(message)) {
      // The loads are joined in message first, so the caller's buffer is touched only once the
      // message is complete and known to fit.
      if (message.size() > buffer.size()) throw IoError("A message is larger than the receive buffer.");
      if (*more) continue;
      SendAck();
      std::ranges::copy(message, buffer.begin());
      return message.size();
    }
    if (hasNews) SendAck();  // tells the sender of the gap
    ReceiveDatagram();
  }
}

// Returns once a datagram has brought loads.
void RdpStream::ReceiveDatagram() {
  for (;;) {
    const size_t size = socket.Receive(datagram).value_or(0);
    const std::span<const uint8_t> bytes = std::span(datagram).first(Open(std::span(datagram).first(size)));
    TraceBytes("transfer data Read.", bytes);
    PacketHeader header;
    if (bytes.empty() || header.ReadFrom(bytes) == 0) continue;
    if (header.Kind == PacketKind::Ack) {
      if (sending.Ack(header.Ack, header.AckBits, window) > 0) {
        lossAge = window.HistoryMin();
        const std::lock_guard lock(ackMutex);  // whoever has found no place waits by now
        acknowledged.notify_all();
      }
    } else if (header.Kind == PacketKind::Data) {
      TraceLoads("Recv Pack", bytes);
      PacketLoad load;
      // Set copies the payload, so datagram can be reused. Its refusals need no handling: the
      // sender keeps a load until it is acknowledged.
      for (size_t at = 2; const size_t used = load.ReadFrom(bytes.subspan(at)); at += used) receiving.Set(load);
      // Returns even if every load was a repeat: Read then acknowledges again, which helps a
      // sender whose earlier acknowledgement got lost.
      return;
    }
  }
}

}  // namespace zarn::NetModule::RDP
