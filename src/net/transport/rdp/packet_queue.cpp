#include "net/transport/rdp/packet_queue.h"

#include <algorithm>
#include <vector>

#include "engine/core/error.h"
#include "net/transport/transport_clock.h"

namespace zarn::NetModule::RDP {

void Window::Append(int64_t roundTrip) {
  if (roundTrip < 0) throw ArgumentOutOfRangeError("negative RTT");
  largest = std::max(largest, roundTrip);
}

void Queue::Store(const PacketLoad& load) {
  Packet& slot = Slot(load.Seq);
  slot.known = true;
  slot.subPacket = load.SubPacket;
  slot.seq = load.Seq;
  slot.size = static_cast<uint16_t>(load.Payload.size());
  slot.timestamp = NowMillis();
  std::ranges::copy(load.Payload, slot.payload.begin());
}

bool Queue::Write(const PacketLoad& load) {
  std::lock_guard lock(mutex);
  if (Slot(load.Seq).known) return Holds(load.Seq);
  Store(load);
  return true;
}

bool Queue::Clear(uint32_t seq, Window& window) {
  if (!Holds(seq)) return false;
  window.Append(NowMillis() - Slot(seq).timestamp);
  Slot(seq).known = false;
  return true;
}

uint32_t Queue::Ack(uint32_t ack, uint32_t ackBits, Window& window) {
  std::lock_guard lock(mutex);
  if (ack - first > Size) return 0;  // stale, or no acknowledgement of ours
  uint32_t released = 0;
  for (; first != ack; ++first) released += Clear(first, window);
  for (uint32_t bit = 0; bit < 32; ++bit) {
    if (ackBits >> bit & 1) released += Clear(ack + 1 + bit, window);
  }
  return released;
}

bool Queue::With(uint32_t seq, const Visit& visit) const {
  std::lock_guard lock(mutex);
  return Holds(seq) && visit(Slot(seq).Load());
}

void Queue::WithOlderThan(int64_t age, const Visit& visit) const {
  std::lock_guard lock(mutex);
  const int64_t latest = NowMillis() - age;
  for (uint32_t seq = first; seq != first + Size; ++seq) {
    if (Holds(seq) && Slot(seq).timestamp <= latest && !visit(Slot(seq).Load())) return;
  }
}

bool Queue::Set(const PacketLoad& load) {
  std::lock_guard lock(mutex);
  if (load.Seq - first > Size) return false;
  if (Slot(load.Seq).known && load.Seq != first) return false;
  Store(load);
  return true;
}

std::optional<bool> Queue::Read(std::vector<uint8_t>& message) {
  std::lock_guard lock(mutex);
  if (!Holds(first)) return std::nullopt;
  Packet& slot = Slot(first);
  const PacketLoad load = slot.Load();
  message.insert(message.end(), load.Payload.begin(), load.Payload.end());
  slot.known = false;
  ++first;
  return load.SubPacket;
}

PacketHeader Queue::GetAck() const {
  std::lock_guard lock(mutex);
  PacketHeader header{.Kind = PacketKind::Ack, .Ack = first};
  for (uint32_t bit = 0; bit < 32; ++bit) {
    if (Holds(first + 1 + bit)) header.AckBits |= 1u << bit;
  }
  return header;
}

}  // namespace zarn::NetModule::RDP
