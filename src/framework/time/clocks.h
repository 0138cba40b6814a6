#pragma once

#include <cstdint>
#include <string>

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"

namespace zarn::Moxa {

// The frame's clock, and the time of day as it goes on from the program's start: setting the device's
// clock doesn't move it.
class GameTime {
 public:
  PROPERTY static float time() { return static_cast<float>(FrameTime::time); }
  PROPERTY static float timeSinceLevelLoad() { return static_cast<float>(FrameTime::time - levelLoad); }
  PROPERTY static float deltaTime() { return FrameTime::deltaTime; }
  PROPERTY static float fixedTime() { return static_cast<float>(FrameTime::fixedTime); }
  PROPERTY static float unscaledTime() { return static_cast<float>(FrameTime::unscaledTime); }
  PROPERTY static float fixedUnscaledTime() { return static_cast<float>(FrameTime::fixedUnscaledTime); }
  PROPERTY static float unscaledDeltaTime() { return FrameTime::unscaledDeltaTime; }
  PROPERTY static float fixedUnscaledDeltaTime() { return FrameTime::fixedDeltaTime; }
  PROPERTY static float smoothDeltaTime() { return FrameTime::smoothDeltaTime; }
  PROPERTY static float fixedDeltaTime() { return FrameTime::fixedDeltaTime; }
  static void SetFixedDeltaTime(float seconds) { FrameTime::fixedDeltaTime = seconds; }
  PROPERTY static float maximumDeltaTime() { return FrameTime::maximumDeltaTime; }
  static void SetMaximumDeltaTime(float seconds) { FrameTime::maximumDeltaTime = seconds; }
  PROPERTY static float maximumParticleDeltaTime() { return FrameTime::maximumParticleDeltaTime; }
  static void SetMaximumParticleDeltaTime(float seconds) { FrameTime::maximumParticleDeltaTime = seconds; }
  // For films: each frame counts as this long. 0: as long as it takes.
  PROPERTY static float captureDeltaTime() { return FrameTime::captureDeltaTime; }
  static void SetCaptureDeltaTime(float seconds) { FrameTime::captureDeltaTime = seconds; }
  PROPERTY static int32_t captureFramerate();
  static void SetCaptureFramerate(int32_t framesPerSecond);
  PROPERTY static float timeScale() { return FrameTime::timeScale; }
  static void SetTimeScale(float scale) { FrameTime::timeScale = scale; }
  PROPERTY static int32_t frameCount() { return FrameTime::frameCount; }
  PROPERTY static int32_t renderedFrameCount() { return FrameTime::renderedFrameCount; }
  PROPERTY static float realtimeSinceStartup() { return static_cast<float>(FrameTime::RealTime()); }
  // Grows coarser the longer the program runs: to 2 ms after four hours.
  PROPERTY static int64_t realtimeSinceStartupMs() { return static_cast<int64_t>(realtimeSinceStartup() * 1000.0f); }
  PROPERTY static bool inFixedTimeStep() { return FrameTime::isInFixedStep; }

  static void Initialize();  // takes the device's clock
  static void Reset();
  PROPERTY static int64_t utcMs() { return m_baseUtcMs + realtimeSinceStartupMs() - m_syncPointMs; }
  PROPERTY static int64_t utc() { return utcMs() / 1000; }
  HIDDEN static void NoteLevelLoad() { levelLoad = FrameTime::time; }

 private:
  static inline int64_t m_baseUtcMs = 0, m_syncPointMs = 0;
  static inline double levelLoad = 0;
};

// What a server's clock shows, reckoned from the last time it told.
class ServerTime : public Object {
 public:
  ServerTime();  // like the device's

  static Ref<ServerTime> Get(const std::string& name);  // the default one for no name
  static void Clear();

  void Synchronize(int64_t serverUtcMs);
  PROPERTY int64_t utcMs() const { return m_baseUtcMs + GameTime::realtimeSinceStartupMs() - m_syncPointMs; }
  PROPERTY int64_t utc() const { return utcMs() / 1000; }

 private:
  int64_t m_baseUtcMs, m_syncPointMs;
};

// What the calendar and the clock show here, or those of UTC.
struct DateTime : CalendarTime {
  bool isUtc = false;
};

// Unix seconds and the calendar.
class TimeUtility {
 public:
  static constexpr int32_t MaxTime = INT32_MAX;
  static constexpr int32_t Week = 604800, DAY = 86400, Hour = 3600, Minute = 60, Second = 1;

  static DateTime GetLocalDateTime(int64_t seconds);
  static DateTime GetUtcDateTime(int64_t seconds);
  static double GetUtcMs(const DateTime& time);  // as if its fields were UTC
  static int32_t GetUtc(const DateTime& time);
  static std::string Format(const DateTime& time, const std::string& format);
  static std::string Format(int32_t seconds, const std::string& format);  // a duration
  // Texts like "2024-03-05 06:07:08". The culture, as "en-US", would only change names of months, which no
  // pattern has; ArgumentError when it can be none.
  static std::string FormatCultureTime(const std::string& timeStr, const std::string& culture, const std::string& format);
  static int64_t GetNextMonthUtc(int64_t seconds);  // the day is cut to the length of that month
  static int64_t ConvertStringToStamp(const std::string& time);  // -1 for what is no date
  static bool IsSameDay(int64_t seconds);
  static bool IsSameWeek(int64_t seconds);  // Monday to Sunday
  static bool IsSameMonth(int64_t seconds);
};

}  // namespace zarn::Moxa
