#pragma once

#include <array>
#include <cstdint>
#include <span>

// The wire format of the reliable-datagram protocol, all integers big-endian:
//
//   1  protocol id, 'C'
//   1  PacketKind
//   4  Ack, 4  AckBits          only in an Ack
//   …  loads, back to back      only in Data: 4 sequence, 2 size, 1 "more of this message follow", payload
//   4  CRC-32 of all before it, combined with the protocol mask
namespace zarn::NetModule::RDP {

enum class PacketKind : uint8_t { Data = 0, Ack = 1, Dial = 2, DialAck = 3 };

inline constexpr size_t MaxDatagramSize = 1200;
inline constexpr size_t TrailerSize = 4;
inline constexpr size_t LoadHeaderSize = 7;
inline constexpr size_t MaxLoadSize = MaxDatagramSize - 2 - LoadHeaderSize - TrailerSize;

struct PacketHeader {
  PacketKind Kind = PacketKind::Data;
  uint32_t Ack = 0;      // the next sequence number that the receiver waits for
  uint32_t AckBits = 0;  // bit i: the load with sequence Ack + 1 + i has arrived

  // Both return the number of bytes used, or 0 after logging why it isn't possible.
  size_t WriteTo(std::span<uint8_t> bytes) const;
  size_t ReadFrom(std::span<const uint8_t> bytes);
};

// A numbered piece of a message. The payload belongs to somebody else.
struct PacketLoad {
  uint32_t Seq = 0;
  bool SubPacket = false;  // more loads of the same message follow
  std::span<const uint8_t> Payload;

  // 0 when there is no room, or when the bytes are no whole load.
  size_t WriteTo(std::span<uint8_t> bytes) const;
  size_t ReadFrom(std::span<const uint8_t> bytes);
};

// Whether seq1 lies after seq2 in wrap-around order.
inline bool After(uint32_t seq1, uint32_t seq2) { return static_cast<int32_t>(seq2 - seq1) < 0; }

uint32_t Hash(std::span<const uint8_t> bytes, uint32_t previous = 0);

// The length without the trailer, or 0 when the datagram is not one of ours or was damaged.
size_t Open(std::span<const uint8_t> datagram);

// A datagram that is being put together.
class DatagramWriter {
 public:
  explicit DatagramWriter(const PacketHeader& header) : size(header.WriteTo(bytes)) {}

  // False when it would grow past the largest datagram.
  bool Append(const PacketLoad& load);
  bool HasLoads() const { return size > 2; }
  std::span<const uint8_t> Seal();

 private:
  std::array<uint8_t, MaxDatagramSize> bytes;
  size_t size;
};

}  // namespace zarn::NetModule::RDP
