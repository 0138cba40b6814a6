#pragma once

#include <cstdint>
#include <string>

#include "engine/core/delegate.h"
#include "engine/core/marks.h"
#include "engine/core/ordered_map.h"

namespace zarn::CurlBind {

class CurlEasy;

// Where the transfers' own log goes. Each level has a sink; without one its lines go to the engine's log. All
// are written on the main thread, and none holds a secret.
class CurlLog {
 public:
  using Sink = Delegate<void(const std::string&)>;

  static Sink LogDebugFunction, LogFunction, LogWarningFunction, LogErrorFunction;
  static const Sink Discard;  // as a sink, it also saves the work of making the text

  static void LogDebug(const std::string& text);
  static void Log(const std::string& text);
  static void LogWarning(const std::string& text);
  static void LogError(const std::string& text);
  static bool Assert(bool condition, const std::string& text);

  HIDDEN static std::string DumpStart(const CurlEasy& easy);
  // What was sent and what came back, after a transfer has ended.
  HIDDEN static std::string Dump(const CurlEasy& easy);
};

// Keeps the logged reply bodies for tools that show them, once somebody switches it on.
class CurlPackCache {
 public:
  static inline bool s_Enable = false;
  static inline int32_t s_KeyGen = 0;
  static inline OrderedMap<std::string, std::string> ContentCache;

  static std::string GenKey();  // empty while it is off
  static void PutCache(const std::string& key, const std::string& text);
};

}  // namespace zarn::CurlBind
