#pragma once

#include <cstdint>
#include <span>

namespace zarn::NetModule {

// A two-way transport as the framing sees it. One thread reads, another writes.
// The reliable-datagram stream keeps message boundaries: each write is one message, each read returns one.
class ByteStream {
 public:
  virtual ~ByteStream() = default;

  // Blocks until there is something, and returns how much; 0 at the end of the stream. Throws IoError.
  virtual size_t Read(std::span<uint8_t> buffer) = 0;
  virtual void Write(std::span<const uint8_t> bytes) = 0;
  // Ends a blocked Read or Write of another thread.
  virtual void Close() = 0;
};

}  // namespace zarn::NetModule
