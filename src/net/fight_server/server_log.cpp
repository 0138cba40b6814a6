/*
 * Caps the server's log by the second, with one limit for all callers, and keeps each entry to one
 * line.
 */
#include "net/fight_server/server_log.h"

#include <algorithm>

#include "engine/core/line_limit.h"
#include "net/transport/transport_clock.h"

namespace zarn::FightServer {

bool MayWriteLine() {
  static LineLimit limit(200);
  const auto [mayBeWritten, leftOut] = limit.Ask(NetModule::NowMillis() / 1000);
  if (leftOut > 0) NetModule::Log::LogHelper::WarnF("[FightSvr]: {0} lines more were left out", leftOut);
  return mayBeWritten;
}

std::string WithoutControls(std::string text) {
  // Without the cast, a signed char would put the bytes of UTF-8 letters below the space.
  std::ranges::replace_if(
      text, [](char c) { return static_cast<unsigned char>(c) < ' ' || c == '\x7f'; }, '?');
  return text;
}

}  // namespace zarn::FightServer
