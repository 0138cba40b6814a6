/*
 * Reads and writes the sixteen bytes of a Guid as hexadecimal text.
 */
#include "engine/input/guid.h"

#include <algorithm>

#include "engine/core/text.h"

namespace zarn::Plexin {

Guid Guid::Parse(std::string_view text) {
  std::string digits(text);
  std::erase(digits, '-');
  Guid guid;
  const auto bytes = FromHex(digits);
  if (bytes && bytes->size() == guid.bytes.size()) std::ranges::copy(*bytes, guid.bytes.begin());
  return guid;
}

std::string Guid::ToString() const {
  std::string text = ToHex(bytes);
  // From the back, so that a hyphen doesn't shift the places still to come.
  for (size_t place : {20, 16, 12, 8}) text.insert(place, "-");
  return text;
}

}  // namespace zarn::Plexin
