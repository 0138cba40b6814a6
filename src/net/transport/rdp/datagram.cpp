/*
 * Builds and parses the datagrams of the protocol. A sender gives DatagramWriter a header, appends
 * loads and ends with Seal, which adds the checksum. A receiver calls Open first, then parses the
 * header and the loads within the length that Open returned. The parsers answer malformed input
 * with 0.
 */
#include "net/transport/rdp/datagram.h"

#include <zlib.h>

#include <algorithm>

#include "net/transport/big_endian.h"
#include "net/transport/rdp/rdp_log.h"

namespace zarn::NetModule::RDP {

using Log::LogHelper;

namespace {

constexpr uint8_t protocolId = 0x43;
constexpr uint32_t protocolMask = 0x5a41524e;  // the same in every peer

}  // namespace

uint32_t Hash(std::span<const uint8_t> bytes, uint32_t previous) {
  return static_cast<uint32_t>(crc32(previous, bytes.data(), static_cast<uInt>(bytes.size())));
}

size_t Open(std::span<const uint8_t> datagram) {
  // The size test protects both the access to the first byte and the subtraction below. A Dial,
  // for example, is 2 header bytes and 4 of trailer, so Open returns 2 for its 6 bytes.
  if (datagram.size() < TrailerSize || datagram[0] != protocolId) return 0;
  const size_t size = datagram.size() - TrailerSize;
  return BigEndian::ToUInt32(datagram.subspan(size)) == (Hash(datagram.first(size)) ^ protocolMask) ? size : 0;
}

size_t PacketHeader::WriteTo(std::span<uint8_t> bytes) const {
  if (bytes.size() < 2) {
    LogHelper::ErrorF("write packet header err dataLen={0}", bytes.size());
    return 0;
  }
  Trace(RdpLog::PackTypeLog, "[PackType] Write PacketKind={0}, ack={1}, ackBit={2}", Kind, Ack, AckBits);
  bytes[0] = protocolId;
  bytes[1] = static_cast<uint8_t>(Kind);
  if (Kind != PacketKind::Ack) return 2;
  if (bytes.size() < 10) {
    LogHelper::ErrorF("write packet header err ack, dataLen={0}", bytes.size());
    return 0;
  }
  BigEndian::PutBytes(bytes.subspan(2), Ack);
  BigEndian::PutBytes(bytes.subspan(6), AckBits);
  return 10;
}

size_t PacketHeader::ReadFrom(std::span<const uint8_t> bytes) {
  if (bytes.size() < 2) {
    LogHelper::ErrorF("read packet header err dataLen={0}", bytes.size());
    return 0;
  }
  if (bytes[0] != protocolId) {
    LogHelper::ErrorF("read packet header err data ProtocolID={0}", bytes[0]);
    return 0;
  }
  // Any byte is accepted here, also one without a named kind; RdpStream compares with the kinds it
  // expects and ignores the rest.
  Kind = static_cast<PacketKind>(bytes[1]);
  const bool isAck = Kind == PacketKind::Ack;
  if (isAck && bytes.size() < 10) {
    LogHelper::ErrorF("read packet header err ack, dataLen={0}", bytes.size());
    return 0;
  }
  if (isAck) {
    Ack = BigEndian::ToUInt32(bytes.subspan(2));
    AckBits = BigEndian::ToUInt32(bytes.subspan(6));
  }
  Trace(RdpLog::PackTypeLog, "[PackType] Read PacketKind={0}, ack={1}, ackBit={2}", Kind, Ack, AckBits);
  return isAck ? 10 : 2;
}

size_t PacketLoad::WriteTo(std::span<uint8_t> bytes) const {
  const size_t size = LoadHeaderSize + Payload.size();
  if (bytes.size() < size) return 0;
  BigEndian::PutBytes(bytes, Seq);
  BigEndian::PutBytes(bytes.subspan(4), static_cast<uint16_t>(Payload.size()));
  bytes[6] = SubPacket;
  std::ranges::copy(Payload, bytes.begin() + LoadHeaderSize);
  Trace(RdpLog::PackLog, "[Pack] WriteTo size={0}, buffer.len={0}, Seq={1}", Payload.size(), Seq);
  return size;
}

size_t PacketLoad::ReadFrom(std::span<const uint8_t> bytes) {
  if (bytes.size() < LoadHeaderSize) return 0;
  const size_t size = BigEndian::ToUInt16(bytes.subspan(4));
  // Checked before a field is set, so a refused load leaves the object as it was. The second test
  // catches a size that claims more than arrived, such as 500 with 300 bytes left.
  if (size > MaxLoadSize || bytes.size() < LoadHeaderSize + size) return 0;
  Seq = BigEndian::ToUInt32(bytes);
  SubPacket = bytes[6] != 0;
  // Still a view into the caller's bytes, so it has to be used or copied before they are
  // overwritten.
  Payload = bytes.subspan(LoadHeaderSize, size);
  Trace(RdpLog::PackLog, "[Pack] ReadFrom size={0}, buffer.len={0}, Seq={1}", size, Seq);
  return LoadHeaderSize + size;
}

bool DatagramWriter::Append(const PacketLoad& load) {
  // Holds back the last 4 bytes for Seal. The largest load just fits: 2 + 7 + 1187 = 1196, and the
  // trailer makes 1200. A load that doesn't fit writes nothing and leaves size alone.
  const size_t added = load.WriteTo(std::span(bytes).first(MaxDatagramSize - TrailerSize).subspan(size));
  size += added;
  return added > 0;
}

std::span<const uint8_t> DatagramWriter::Seal() {
  // The trailer isn't added to size, so a later Append would overwrite it. The result points into
  // this writer and may not outlive it.
  BigEndian::PutBytes(std::span(bytes).subspan(size), Hash(std::span(bytes).first(size)) ^ protocolMask);
  return std::span(bytes).first(size + TrailerSize);
}

}  // namespace zarn::NetModule::RDP
