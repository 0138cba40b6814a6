/*
 * Turns game messages into frames on a byte stream and back, with a length before the frame only
 * in stream mode. ProtocolWriter gathers outgoing bytes, and in stream mode WritePack doesn't
 * flush, so the caller has to call Flush after the last pack; destroying the writer sends nothing.
 * There are no locks: a reader or writer serves one thread at a time, and calls of ReadPack on one
 * GameProtocol may not overlap, because they share receiveBuffer.
 */
#include "net/transport/protocol.h"

#include <array>
#include <string>

#include "engine/core/error.h"
#include "net/transport/big_endian.h"

namespace zarn::NetModule {

size_t ProtocolReader::Read(std::span<uint8_t> buffer) {
  if (dataMode) return stream.Read(buffer);
  for (size_t done = 0; done < buffer.size();) {
    const size_t got = stream.Read(buffer.subspan(done));
    if (got == 0) throw IoError("The connection was closed by the other side.");
    done += got;
  }
  return buffer.size();
}

ProtocolWriter::ProtocolWriter(ByteStream& stream, bool dataMode) : stream(stream), dataMode(dataMode) {
  buffer.reserve(bufferSize);
}

void ProtocolWriter::Write(uint32_t value) {
  std::array<uint8_t, 4> bytes;
  BigEndian::PutBytes(bytes, value);
  Write(bytes);
}

void ProtocolWriter::Write(std::span<const uint8_t> bytes) {
  // Flushing first keeps the byte order, also when a large span then bypasses the buffer. With
  // 65,530 bytes held, 10 more cause a flush and start a new batch; a span of exactly 65,536 is
  // still buffered.
  if (buffer.size() + bytes.size() > bufferSize) Flush();
  if (bytes.size() > bufferSize) stream.Write(bytes);
  else buffer.insert(buffer.end(), bytes.begin(), bytes.end());
}

void ProtocolWriter::Flush() {
  if (buffer.empty()) return;
  stream.Write(buffer);
  buffer.clear();
}

int32_t GameProtocol::WritePack(const GameNetPack& pack, ProtocolWriter& writer) {
  const int32_t size = pack.GetByteSize();
  std::vector<uint8_t> frame(static_cast<size_t>(size));
  BigEndian::PutBytes(frame, pack.msgID);
  std::copy(pack.body.begin(), pack.body.end(), frame.begin() + GameNetPack::Overhead);
  if (writer.IsDataMode()) {
    writer.Write(frame);
    writer.Flush();  // one write of the transport is one message
    return size;
  }
  writer.Write(static_cast<uint32_t>(size));
  writer.Write(frame);
  return size + GameNetPack::PackSizeLen;
}

int32_t GameProtocol::ReadPack(ProtocolReader& reader, GameNetPack& pack) {
  std::span<uint8_t> buffer(receiveBuffer.get(), MaxPacketSize);
  size_t size = 0;
  if (reader.IsDataMode()) {
    size = reader.Read(buffer);
  } else {
    reader.Read(buffer.first(GameNetPack::PackSizeLen));
    size = BigEndian::ToUInt32(buffer);
    // Has to precede first(size): the peer chose this number, and a larger one would reach past
    // receiveBuffer.
    if (size > MaxPacketSize) throw Error("bytesSize len=" + std::to_string(size) + " err");
    reader.Read(buffer.first(size));
  }
  if (size < GameNetPack::Overhead) throw Error("bytesSize len=" + std::to_string(size) + " err");
  pack.msgID = BigEndian::ToUInt16(buffer);
  pack.body.assign(buffer.begin() + GameNetPack::Overhead, buffer.begin() + static_cast<std::ptrdiff_t>(size));
  return static_cast<int32_t>(size) + (reader.IsDataMode() ? 0 : GameNetPack::PackSizeLen);
}

}  // namespace zarn::NetModule
