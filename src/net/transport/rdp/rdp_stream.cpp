#include "net/transport/rdp/rdp_stream.h"

#include <algorithm>

#include "engine/core/error.h"
#include "net/transport/log_helper.h"
#include "net/transport/transport_clock.h"

namespace zarn::NetModule::RDP {

using Log::LogHelper;
using namespace std::chrono_literals;

RdpStream::RdpStream(Socket& socket) : RdpStream(socket, (DialServer(socket), Dialled{})) {}

std::unique_ptr<RdpStream> RdpStream::Accept(Socket& socket) {
  return std::unique_ptr<RdpStream>(new RdpStream(socket, Dialled{}));
}

RdpStream::RdpStream(Socket& socket, Dialled) : socket(socket) {
  resendTimer = std::make_unique<PeriodicTimer>(10ms, 20ms, [this] {
    try {
      Resend();
    } catch (const Error&) {
      // The reading thread meets the same error and reports it.
    }
  });
}

RdpStream::~RdpStream() { Close(); }

// Dials every 50 ms until the server answers.
void RdpStream::DialServer(Socket& socket) {
  std::vector<uint8_t> datagram(MaxDatagramSize);
  for (;;) {
    socket.Send(DatagramWriter({.Kind = PacketKind::Dial}).Seal());
    const auto nextDial = std::chrono::steady_clock::now() + 50ms;
    while (const auto size = socket.Receive(datagram, nextDial)) {
      PacketHeader header;
      const size_t length = Open(std::span(datagram).first(*size));
      if (length > 0 && header.ReadFrom(std::span(datagram).first(length)) > 0 && header.Kind == PacketKind::DialAck) {
        return;
      }
    }
  }
}

void RdpStream::Close() {
  closed = true;
  acknowledged.notify_all();
  resendTimer = nullptr;
}

void RdpStream::Write(std::span<const uint8_t> bytes) {
  std::lock_guard lock(writeMutex);
  while (bytes.size() > MaxLoadSize) {
    WriteOne(bytes.first(MaxLoadSize), true);
    bytes = bytes.subspan(MaxLoadSize);
  }
  if (!bytes.empty()) WriteOne(bytes, false);
}

void RdpStream::WriteOne(std::span<const uint8_t> payload, bool subPacket) {
  const PacketLoad load{nextSeq, subPacket, payload};
  const int64_t start = NowMillis();
  while (!closed && !sending.Write(load)) {
    if (socket.IsStopped()) throw StoppedError("The connection was stopped.");
    if (WriteTimeout >= 1 && start + WriteTimeout < NowMillis()) throw IoError("RDP Write Timeout");
    std::unique_lock lock(ackMutex);
    acknowledged.wait_for(lock, 10ms);
  }
  if (closed) throw DisposedError("RdpStream closed");

  DatagramWriter writer({.Kind = PacketKind::Data});
  writer.Append(load);
  for (uint32_t back = 1; back <= RedundantNum && back <= nextSeq; ++back) {
    if (!sending.With(nextSeq - back, [&](const PacketLoad& older) { return writer.Append(older); })) break;
  }
  socket.Send(writer.Seal());
  ++nextSeq;
}

void RdpStream::Resend() {
  if (closed) return;
  const PacketHeader header{.Kind = PacketKind::Data};
  DatagramWriter writer(header);
  sending.WithOlderThan(lossAge, [&](const PacketLoad& load) {
    if (writer.Append(load)) return true;
    socket.Send(writer.Seal());
    writer = DatagramWriter(header);
    return writer.Append(load);
  });
  if (writer.HasLoads()) socket.Send(writer.Seal());
}

void RdpStream::SendAck() { socket.Send(DatagramWriter(receiving.GetAck()).Seal()); }

size_t RdpStream::Read(std::span<uint8_t> buffer) {
  message.clear();
  for (bool hasNews = false;; hasNews = true) {
    if (closed) throw DisposedError("RdpStream closed");
    if (const std::optional<bool> more = receiving.Read(message)) {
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
    PacketHeader header;
    if (bytes.empty() || header.ReadFrom(bytes) == 0) continue;
    if (header.Kind == PacketKind::Ack) {
      if (sending.Ack(header.Ack, header.AckBits, window) > 0) {
        lossAge = window.HistoryMin();
        acknowledged.notify_all();
      }
    } else if (header.Kind == PacketKind::Data) {
      PacketLoad load;
      for (size_t at = 2; const size_t used = load.ReadFrom(bytes.subspan(at)); at += used) receiving.Set(load);
      return;
    }
  }
}

}  // namespace zarn::NetModule::RDP
