#pragma once

#include <ogg/ogg.h>

#include <numeric>
#include <string>

namespace zarn {

// Pages that were changed get their checksums anew, as if they had been made so. What follows one that says to be longer
// than the file stays as it is.
inline std::string WithChecksums(std::string ogg) {
  constexpr size_t fixedHead = 27;
  for (size_t at = 0; at + fixedHead <= ogg.size();) {
    auto* const start = reinterpret_cast<uint8_t*>(&ogg[at]);
    const size_t head = fixedHead + start[fixedHead - 1];
    if (at + head > ogg.size()) break;
    const size_t body = std::accumulate(start + fixedHead, start + head, size_t{0});
    if (at + head + body > ogg.size()) break;
    ogg_page page{start, static_cast<long>(head), start + head, static_cast<long>(body)};
    ogg_page_checksum_set(&page);
    at += head + body;
  }
  return ogg;
}

}  // namespace zarn
