/*
 * Keeps loads in a ring where the sequence number modulo 256 picks the slot. The sender stores
 * with Write and releases with Ack; the receiver stores with Set in order of arrival, takes out
 * with Read in order of number, and reports its state with GetAck. Both sides move first forward
 * as loads leave the front. The public methods of Queue take its mutex, while Store and Clear rely
 * on the caller holding it.
 */
#include "net/transport/rdp/packet_queue.h"

#include <algorithm>
#include <vector>

#include "engine/core/error.h"
#include "net/transport/rdp/rdp_log.h"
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
  // Load 256 shares a slot with load 0 and is refused until 0 is acknowledged. A load that is
  // already held under the same number counts as written and keeps its timestamp.
  if (Slot(load.Seq).known) return Holds(load.Seq);
  Store(load);
  Trace(RdpLog::QueueLog, "[Que] ({0}) Write queue load.Seq={1}", name, load.Seq);
  return true;
}

bool Queue::Clear(uint32_t seq, Window& window) {
  if (!Holds(seq)) return false;
  // Measured from the moment the load was stored; sending it again doesn't restart the clock.
  const int64_t roundTrip = NowMillis() - Slot(seq).timestamp;
  window.Append(roundTrip);
  Slot(seq).known = false;
  Trace(RdpLog::AckLog, "[ACK] ClearInternal Seq={0}, RTT={1}", seq, roundTrip);
  return true;
}

uint32_t Queue::Ack(uint32_t ack, uint32_t ackBits, Window& window) {
  std::lock_guard lock(mutex);
  Trace(RdpLog::AckLog, "[ACK] Recv ack={0}, ackBits={1}", ack, ackBits);
  // The subtraction is unsigned, so an older ack wraps to a huge distance: with first = 10, ack =
  // 8 gives 4,294,967,294.
  if (ack - first > Size) return 0;  // stale, or no acknowledgement of ours
  uint32_t released = 0;
  // Clear counts only loads still held, so one that an earlier ackBits released isn't counted
  // twice. With first = 5, ack = 7 and ackBits = 0b101, loads 5, 6, 8 and 10 go, while 7 and 9
  // stay.
  for (; After(ack, first); ++first) released += Clear(first, window);
  for (uint32_t bit = 0; bit < 32; ++bit) {
    if (ackBits >> bit & 1) released += Clear(ack + 1 + bit, window);
  }
  return released;
}

bool Queue::With(uint32_t seq, const Visit& visit) const {
  std::lock_guard lock(mutex);
  // The visitor runs under the mutex, which keeps the payload in place; calling this queue from
  // inside it would deadlock.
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
  // Also drops repeats of delivered loads, whose distance wraps around as in Ack.
  if (load.Seq - first > Size) {
    Trace(RdpLog::QueueLog, "[Que] ({0}) Set load err _seq={1}. load.Seq={2}, _size={3}", name, first, load.Seq, Size);
    return false;
  }
  const Packet& held = Slot(load.Seq);
  if (held.known) {
    Trace(RdpLog::QueueLog, "[Que] ({0}) Set load err _seq={1}. load.Seq={2}, packet.Known. packet.Seq={3}", name, first,
          load.Seq, held.seq);
    // With first = 4, load 260 may sit in the slot of 4. Replacing it is harmless, since GetAck
    // reports at most 32 loads past first and so never confirmed 260.
    if (load.Seq != first) return false;  // what is awaited next takes the place of a later load
  }
  Trace(RdpLog::QueueLog, "[Que] ({0}) Set {1}load ok _seq={2}. load.Seq={3}", name, held.known ? "Replace " : "", first,
        load.Seq);
  Store(load);
  return true;
}

std::optional<bool> Queue::Read(std::vector<uint8_t>& message) {
  std::lock_guard lock(mutex);
  Packet& slot = Slot(first);
  if (!Holds(first)) {
    if (slot.seq != 0) {
      Trace(RdpLog::QueueLog, "[Que] ({0}) Read queue err! _seq={1}, Known={2}, packet.seq={3}", name, first, slot.known,
            slot.seq);
    }
    return std::nullopt;
  }
  const PacketLoad load = slot.Load();
  Trace(RdpLog::QueueLog, "[Que] ({0}) Read queue _seq={1}, load.Seq={2}", name, first, load.Seq);
  message.insert(message.end(), load.Payload.begin(), load.Payload.end());
  slot.known = false;
  ++first;
  return load.SubPacket;
}

PacketHeader Queue::GetAck() const {
  std::lock_guard lock(mutex);
  PacketHeader header{.Kind = PacketKind::Ack, .Ack = first};
  for (uint32_t bit = 0; bit < 32; ++bit) {
    // With first = 7 and loads 8 and 10 held, Ack is 7 and AckBits is 0b101.
    if (Holds(first + 1 + bit)) header.AckBits |= 1u << bit;
  }
  return header;
}

}  // namespace zarn::NetModule::RDP
