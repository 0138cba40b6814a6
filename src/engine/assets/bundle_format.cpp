/*
 * Turns a bundle's content into bytes and back. Write builds the body first, because the head in
 * front of it states the body's size and checksum. Read takes the size from SizeOf, compares the
 * checksum and only then parses the body, with a cursor that throws rather than pass the end of
 * its bytes.
 */
#include "engine/assets/bundle_format.h"

#include <zlib.h>

#include <cstring>

namespace zarn {

namespace {

constexpr std::string_view magic = "ZBN1";

uint32_t Checksum(std::string_view bytes) {
  return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

template <class T> void Put(std::string& out, T number) {
  // Lowest byte first, whatever the order of the machine: 0x0102 in two bytes becomes 02 01.
  for (size_t i = 0; i < sizeof number; ++i) out += static_cast<char>(number >> 8 * i);
}

void PutText(std::string& out, std::string_view text) {
  if (text.size() > UINT16_MAX) throw ArgumentError("a name in a bundle is too long");
  Put(out, static_cast<uint16_t>(text.size()));
  out += text;
}

class Cursor {
 public:
  explicit Cursor(std::string_view bytes) : rest(bytes) {}

  std::string_view Take(size_t size) {
    if (size > rest.size()) throw BundleError("a bundle ends too early");
    const std::string_view part = rest.substr(0, size);
    rest.remove_prefix(size);
    return part;
  }
  template <class T> T Number() {
    T number = 0;
    const std::string_view bytes = Take(sizeof number);
    // Going through uint8_t keeps a byte of 0x80 or more from being sign-extended over the higher
    // ones.
    for (size_t i = 0; i < sizeof number; ++i) number |= static_cast<T>(T{static_cast<uint8_t>(bytes[i])} << 8 * i);
    return number;
  }
  std::string Text() { return std::string(Take(Number<uint16_t>())); }

 private:
  std::string_view rest;
};

}  // namespace

std::string BundleContent::Write() const {
  std::string body;
  PutText(body, path);
  Put(body, static_cast<uint32_t>(entries.size()));
  for (const Entry& entry : entries) {
    PutText(body, entry.kind);
    PutText(body, entry.name);
    Put(body, static_cast<uint32_t>(entry.bytes.size()));
    body += entry.bytes;
  }
  std::string all(magic);
  Put(all, static_cast<uint32_t>(body.size()));
  Put(all, Checksum(body));
  return all + body;
}

size_t BundleContent::SizeOf(std::string_view begin) {
  Cursor cursor(begin);
  if (cursor.Take(magic.size()) != magic) throw BundleError("this is no bundle");
  // The first 8 bytes are enough to tell. A body of 100 bytes makes a bundle of 112.
  return headSize + cursor.Number<uint32_t>();
}

BundleContent BundleContent::Read(std::string_view bytes) {
  const size_t size = SizeOf(bytes);
  Cursor head(bytes.substr(magic.size() + sizeof(uint32_t)));
  const auto checksum = head.Number<uint32_t>();
  const std::string_view body = head.Take(size - headSize);
  if (Checksum(body) != checksum) throw BundleError("a bundle is damaged");

  Cursor cursor(body);
  BundleContent content;
  content.path = cursor.Text();
  for (auto count = cursor.Number<uint32_t>(); count > 0; --count) {
    // Braced initializers run from left to right, so the kind is read before the name, as Write
    // puts them.
    Entry entry{.kind = cursor.Text(), .name = cursor.Text(), .bytes = {}};
    entry.bytes = cursor.Take(cursor.Number<uint32_t>());
    content.entries.push_back(std::move(entry));
  }
  return content;
}

}  // namespace zarn
