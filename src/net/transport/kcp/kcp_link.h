#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <span>
#include <vector>

namespace zarn::NetModule::Kcp {

// One end of a KCP link in stream mode: bytes in, bytes out, whatever the network loses, doubles or
// reorders. It neither reads a clock nor touches a socket; its owner calls it from one thread at a time.
//
// The settings are fixed: no-delay mode, an update interval of 10 ms, fast resend after 2 duplicate
// acknowledgements, no congestion window, a retransmission time-out of at least 30 ms, 256 segments each
// way, datagrams of at most 1,200 bytes, acknowledgements and sends flushed at once.
class KcpLink {
 public:
  using Output = std::function<void(std::span<const uint8_t> datagram)>;

  KcpLink(uint32_t conversation, Output output) : conversation(conversation), output(std::move(output)) {}

  void Send(std::span<const uint8_t> bytes, uint32_t now);
  size_t Receive(std::span<uint8_t> buffer);  // 0 when nothing is there
  void Input(std::span<const uint8_t> datagram, uint32_t now);  // nothing happens when it isn't the other side's
  void Update(uint32_t now);  // retransmissions and window probes; every 10 ms

 private:
  enum class Command : uint8_t { Push = 81, Ack = 82, AskWindow = 83, TellWindow = 84 };

  struct Segment {
    Command command = Command::Push;
    uint32_t timestamp = 0;
    uint32_t number = 0;
    std::vector<uint8_t> data;

    uint32_t timeout = 0;
    uint32_t skipped = 0;  // later segments that were acknowledged before this one
    uint32_t sends = 0;
  };

  // The other side repeats when that very copy of the segment had left.
  struct Acknowledgement {
    uint32_t number = 0, timestamp = 0;
  };

  bool IsOwn(std::span<const uint8_t> datagram) const;
  void Flush(uint32_t now);
  void Append(const Segment& segment);
  void SendDatagram();
  void SendNewAndLost(uint32_t now);
  void ProbeWindow(uint32_t now);
  void MeasureRoundTrip(int32_t roundTrip);
  void CountSkipped(const Acknowledgement& newest);
  void TakeAcknowledged(uint32_t nextExpected);
  void TakeData(uint32_t number, std::span<const uint8_t> data);
  void TakeOrdered();
  uint16_t FreeWindow() const;

  const uint32_t conversation;
  const Output output;

  std::deque<Segment> waiting;   // not sent yet: no room in the window
  std::deque<Segment> inFlight;  // by number
  uint32_t nextNumber = 0;
  uint32_t firstUnacknowledged = 0;
  uint32_t remoteWindow = 128;

  std::deque<Segment> early;     // received ahead of a gap, by number
  std::deque<std::vector<uint8_t>> ready;
  size_t readOfFirst = 0;
  uint32_t nextExpected = 0;
  std::vector<Acknowledgement> acknowledgements;  // to be sent

  int32_t smoothedRoundTrip = 0;
  int32_t roundTripVariation = 0;
  uint32_t timeout = 200;
  uint32_t probeAt = 0;
  uint32_t probeWait = 0;
  bool asksWindow = false;
  bool tellsWindow = false;

  std::vector<uint8_t> datagram;
};

}  // namespace zarn::NetModule::Kcp
