#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "net/transport/byte_stream.h"
#include "net/transport/game_net_pack.h"

// Messages on a byte stream. In stream mode each one follows its length (4 bytes, big-endian, not counting
// itself); in data mode the transport keeps the boundaries and there is no length.
namespace zarn::NetModule {

class ProtocolReader {
 public:
  ProtocolReader(ByteStream& stream, bool dataMode) : stream(stream), dataMode(dataMode) {}

  bool IsDataMode() const { return dataMode; }
  // In stream mode fills the whole buffer or throws IoError; in data mode reads once.
  size_t Read(std::span<uint8_t> buffer);

 private:
  ByteStream& stream;
  const bool dataMode;
};

// Gathers small frames, so that a burst leaves in few writes.
class ProtocolWriter {
 public:
  ProtocolWriter(ByteStream& stream, bool dataMode);

  bool IsDataMode() const { return dataMode; }
  void Write(uint32_t value);
  void Write(std::span<const uint8_t> bytes);
  void Flush();

 private:
  static constexpr size_t bufferSize = 65'536;

  ByteStream& stream;
  const bool dataMode;
  std::vector<uint8_t> buffer;
};

class GameProtocol {
 public:
  static constexpr size_t MaxPacketSize = 4'194'304;

  // Both return the number of bytes on the wire.
  int32_t WritePack(const GameNetPack& pack, ProtocolWriter& writer);
  int32_t ReadPack(ProtocolReader& reader, GameNetPack& pack);

 private:
  // Left uninitialised: most connections only ever touch its first pages.
  std::unique_ptr<uint8_t[]> receiveBuffer{new uint8_t[MaxPacketSize]};
};

}  // namespace zarn::NetModule
