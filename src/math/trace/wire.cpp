/*
 * Writes and reads protocol-buffers fields without generated classes, and moves whole files. The
 * Put functions append to a string, so an inner message is built on its own and then put as text.
 * ReadMessage hands it back as text, for another ReadMessage to take apart.
 */
#include "math/trace/wire.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/wire_format_lite.h>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "framework/native/game_files.h"
#include "framework/native/host_files.h"
#include "math/trace/debuger.h"

namespace zarn::LogTrack {

using google::protobuf::internal::WireFormatLite;
using google::protobuf::io::CodedInputStream;
using google::protobuf::io::CodedOutputStream;

namespace {

// Seven bits go into each byte, so 64 bits need ten bytes at most. 300 becomes AC 02.
void PutVarint(std::string& message, uint64_t value) {
  uint8_t bytes[10];
  const uint8_t* end = CodedOutputStream::WriteVarint64ToArray(value, bytes);
  message.append(reinterpret_cast<const char*>(bytes), end - bytes);
}

}  // namespace

void PutNumber(std::string& message, uint32_t field, int64_t value) {
  PutVarint(message, WireFormatLite::MakeTag(field, WireFormatLite::WIRETYPE_VARINT));
  PutVarint(message, static_cast<uint64_t>(value));
}

// Field 2 with "ab" becomes 12 02 61 62: the tag 2 << 3 | 2, the length, the bytes.
void PutText(std::string& message, uint32_t field, std::string_view text) {
  PutVarint(message, WireFormatLite::MakeTag(field, WireFormatLite::WIRETYPE_LENGTH_DELIMITED));
  PutVarint(message, text.size());
  message += text;
}

// The text points to a string that lives for one call of take, so take has to copy what it keeps.
// Fields of other wire types are skipped, yet still shown, with 0 and no text.
void ReadMessage(std::string_view message,
                 const std::function<void(uint32_t field, int64_t number, std::string_view text)>& take) {
  CodedInputStream stream(reinterpret_cast<const uint8_t*>(message.data()), static_cast<int>(message.size()));
  // ReadTag gives 0 at the end, but also for a broken tag; the check after the loop tells them
  // apart.
  while (const uint32_t tag = stream.ReadTag()) {
    uint64_t number = 0;
    std::string text;
    bool isWhole;
    switch (WireFormatLite::GetTagWireType(tag)) {
      case WireFormatLite::WIRETYPE_VARINT: isWhole = stream.ReadVarint64(&number); break;
      case WireFormatLite::WIRETYPE_LENGTH_DELIMITED:
        // The length is compared before the cast, as one beyond the range of int would change its
        // value.
        isWhole =
            stream.ReadVarint64(&number) && number <= message.size() && stream.ReadString(&text, static_cast<int>(number));
        break;
      default: isWhole = WireFormatLite::SkipField(&stream, tag);
    }
    if (!isWhole) throw FormatError("A broken message");
    take(static_cast<uint32_t>(WireFormatLite::GetTagFieldNumber(tag)), static_cast<int64_t>(number), text);
  }
  if (!stream.ConsumedEntireMessage()) throw FormatError("A broken message");
}

bool SaveFile(const std::string& path, std::string_view bytes) {
  try {
    Moxa::Native::IO::WriteAllBytes(Moxa::Native::FileToWrite(path), bytes);
    return true;
  } catch (const std::exception& error) {
    Debuger::LogError(Format("文件写入失败：{0},{1}", path, error.what()));
    return false;
  }
}

std::optional<std::string> ReadFile(const std::string& path) {
  std::optional<std::string> bytes = Moxa::Native::IO::ReadAllBytes(Moxa::Native::FileToRead(path));
  if (!bytes) Debuger::LogError(Format("文件不存在:{0}", path));
  return bytes;
}

}  // namespace zarn::LogTrack
