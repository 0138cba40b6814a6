#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <span>

#include "net/transport/rdp/datagram.h"

namespace zarn::NetModule::RDP {

// The last round-trip times.
class Window {
 public:
  void Append(int64_t roundTrip);
  // The largest round trip seen: what is unacknowledged for longer counts as lost.
  int64_t HistoryMin() const { return largest; }

 private:
  int64_t largest = 0;
};

// A ring of numbered loads, shared by the threads of a stream. On the sending side it starts at the oldest
// unacknowledged load, on the receiving side at the next one to deliver.
class Queue {
 public:
  static constexpr uint32_t Size = 256;

  explicit Queue(const char* name) : name(name) {}

  // Sending side.
  bool Write(const PacketLoad& load);  // false while the slot holds an older, unacknowledged load
  uint32_t Ack(uint32_t ack, uint32_t ackBits, Window& window);  // how many loads were released
  using Visit = std::function<bool(const PacketLoad&)>;
  // Shows the load with this number, if it is still held. The payload may be used during the call only.
  bool With(uint32_t seq, const Visit& visit) const;
  // Shows the loads that were queued at least `age` ms ago, oldest first, until one is refused.
  void WithOlderThan(int64_t age, const Visit& visit) const;

  // Receiving side.
  bool Set(const PacketLoad& load);
  // Appends the next load's payload; the result says whether more loads of the message follow. Nothing
  // when the next load hasn't arrived.
  std::optional<bool> Read(std::vector<uint8_t>& message);
  PacketHeader GetAck() const;

 private:
  struct Packet {
    bool known = false;
    bool subPacket = false;
    uint16_t size = 0;
    uint32_t seq = 0;
    int64_t timestamp = 0;
    std::array<uint8_t, MaxLoadSize> payload;

    PacketLoad Load() const { return {seq, subPacket, std::span(payload).first(size)}; }
  };

  Packet& Slot(uint32_t seq) const { return (*packets)[seq % Size]; }
  bool Holds(uint32_t seq) const { return Slot(seq).known && Slot(seq).seq == seq; }
  void Store(const PacketLoad& load);
  bool Clear(uint32_t seq, Window& window);

  const char* const name;  // for the log
  mutable std::mutex mutex;
  std::unique_ptr<std::array<Packet, Size>> packets = std::make_unique<std::array<Packet, Size>>();
  uint32_t first = 0;
};

}  // namespace zarn::NetModule::RDP
