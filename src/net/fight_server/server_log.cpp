#include "net/fight_server/server_log.h"

#include <algorithm>
#include <mutex>

#include "net/transport/transport_clock.h"

namespace zarn::FightServer {

bool MayWriteLine() {
  constexpr int mostLines = 200;  // in a second
  static std::mutex mutex;
  static int64_t second = 0;
  static int lines = 0;
  const std::lock_guard lock(mutex);
  if (const int64_t now = NetModule::NowMillis() / 1000; now != second) {
    if (lines > mostLines) NetModule::Log::LogHelper::WarnF("[FightSvr]: {0} lines more were left out", lines - mostLines);
    second = now;
    lines = 0;
  }
  return ++lines <= mostLines;
}

std::string WithoutControls(std::string text) {
  std::ranges::replace_if(
      text, [](char c) { return static_cast<unsigned char>(c) < ' ' || c == '\x7f'; }, '?');
  return text;
}

}  // namespace zarn::FightServer
