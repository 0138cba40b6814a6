/*
 * Keeps the game's clocks and converts times between seconds, calendar fields and text. GameTime
 * and ServerTime each store a UTC time along with the uptime at which it was taken, so the two
 * must be set together. Named server clocks are made on demand and kept in a map, apart from the
 * default one. Most conversions rest on ParseTime, which reads dates, and SecondsOf, which counts
 * calendar fields as if they were UTC.
 */
#include "framework/time/clocks.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <ctime>
#include <optional>
#include <unordered_map>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "framework/time/moment.h"

namespace zarn::Moxa {

namespace {

using namespace std::chrono;

int64_t DeviceUtcMs() { return duration_cast<milliseconds>(MachineClock::now().time_since_epoch()).count(); }
system_clock::time_point At(int64_t seconds) { return system_clock::time_point(std::chrono::seconds(seconds)); }

std::unordered_map<std::string, Ref<ServerTime>>& ServerTimes() {
  static auto* times = new std::unordered_map<std::string, Ref<ServerTime>>;
  return *times;
}

sys_days DaysOf(const CalendarTime& time) {
  return year_month_day(year(time.year), month(static_cast<unsigned>(time.month)), day(static_cast<unsigned>(time.day)));
}
sys_seconds SecondsOf(const CalendarTime& time) {
  return DaysOf(time) + hours(time.hour) + minutes(time.minute) + std::chrono::seconds(time.second);
}

// `hasOffset` is true for "Z" too, with 0 minutes. It is false when the text names no zone, which
// the callers treat differently.
struct ParsedTime {
  CalendarTime time;
  bool hasOffset = true;
  int offsetMinutes = 0;
};

// "2024-03-05", with "T06:07[:08[.9]]" or a blank in its place, with "Z" or "+02:00" behind it.
std::optional<ParsedTime> ParseTime(std::string_view text) {
  ParsedTime parsed;
  text = Trim(text);
  // Takes exactly that many characters, or none and gives -1. For months, days and parts of the
  // clock, the range check at the end turns that -1 into a refusal.
  const auto number = [&](size_t digits) {
    const auto value = text.size() < digits ? std::nullopt : ParseInt(text.substr(0, digits));
    if (value) text.remove_prefix(digits);
    return value.value_or(-1);
  };
  const auto take = [&](std::string_view characters) {
    if (text.empty() || characters.find(text[0]) == std::string_view::npos) return false;
    text.remove_prefix(1);
    return true;
  };
  CalendarTime& time = parsed.time;
  time.year = number(4);
  // The separators needn't match: "2024/03-05" is read as well.
  if (!take("-/")) return std::nullopt;
  time.month = number(2);
  if (!take("-/")) return std::nullopt;
  time.day = number(2);
  if (take("T ")) {
    time.hour = number(2);
    if (!take(":")) return std::nullopt;
    time.minute = number(2);
    if (take(":")) time.second = number(2);
    // Fractions are skipped, so 08.9 seconds count as 8.
    if (take("."))
      while (take("0123456789")) {
      }
  }
  // The sign has to be looked at before `take` removes it.
  if (const bool isBehind = !text.empty() && text[0] == '-'; take("+-")) {
    // The minutes and their colon may be missing: "+02:00", "+0200" and "+02" all give 120, and
    // "-05:30" gives -330. A colon with nothing behind it is refused.
    const int offsetHours = number(2), offsetMinutes = take(":") || !text.empty() ? number(2) : 0;
    if (offsetHours < 0 || offsetMinutes < 0) return std::nullopt;
    parsed.offsetMinutes = (offsetHours * 60 + offsetMinutes) * (isBehind ? -1 : 1);
  } else {
    parsed.hasOffset = take("Zz");
  }
  const year_month_day date(year(time.year), month(static_cast<unsigned>(time.month)), day(static_cast<unsigned>(time.day)));
  // Leftover text spoils the whole. `date.ok()` knows the lengths of months, so 2024-02-29 passes
  // and 2023-02-29 doesn't.
  const bool isGood = text.empty() && date.ok() && time.hour >= 0 && time.hour < 24 && time.minute >= 0 &&
                      time.minute < 60 && time.second >= 0 && time.second < 60;
  return isGood ? std::optional(parsed) : std::nullopt;
}

}  // namespace

int32_t GameTime::captureFramerate() {
  // An interval such as 1/30 isn't exact as a float, so its inverse is rounded back to 30. Zero
  // stays zero in both directions, without a division.
  return captureDeltaTime() > 0 ? RoundHalfEven(1 / static_cast<double>(captureDeltaTime())) : 0;
}
void GameTime::SetCaptureFramerate(int32_t framesPerSecond) {
  SetCaptureDeltaTime(framesPerSecond > 0 ? 1 / static_cast<float>(framesPerSecond) : 0);
}

void GameTime::Initialize() {
  m_baseUtcMs = DeviceUtcMs();
  // Read right after the base, so that the pair describes one moment.
  m_syncPointMs = realtimeSinceStartupMs();
}

void GameTime::Reset() {
  FrameTime::timeScale = 1;
  FrameTime::maximumDeltaTime = 0.1f;
}

// Until a server's time arrives, the device's clock stands in.
ServerTime::ServerTime() { Synchronize(DeviceUtcMs()); }

void ServerTime::Synchronize(int64_t serverUtcMs) {
  m_baseUtcMs = serverUtcMs;
  m_syncPointMs = GameTime::realtimeSinceStartupMs();
}

Ref<ServerTime> ServerTime::Get(const std::string& name) {
  // Never freed, and outside the map, so Clear leaves the default clock and its synchronization
  // alone.
  static const Ref<ServerTime>& byDefault = *new Ref<ServerTime>(MakeRef<ServerTime>());
  if (name.empty()) return byDefault;
  // A new name first gets an empty Ref here, which the next line fills.
  Ref<ServerTime>& time = ServerTimes()[name];
  if (!time) time = MakeRef<ServerTime>();
  return time;
}

// Whoever still holds a clock keeps it, but the next Get of that name makes a new one that starts
// from device time.
void ServerTime::Clear() { ServerTimes().clear(); }

DateTime TimeUtility::GetLocalDateTime(int64_t seconds) { return {ToLocalTime(At(seconds)), false}; }
DateTime TimeUtility::GetUtcDateTime(int64_t seconds) { return {ToUtc(At(seconds)), true}; }

double TimeUtility::GetUtcMs(const DateTime& time) {
  // The fields count as they stand, without a look at `isUtc`. Half a second, 500000000
  // nanoseconds, adds 500.
  return static_cast<double>(SecondsOf(time).time_since_epoch().count()) * 1000 + time.nanosecond / 1e6;
}

int32_t TimeUtility::GetUtc(const DateTime& time) {
  // From January 2038 on, the seconds no longer fit into 32 bits, hence Saturate.
  if (time.isUtc) return Saturate<int32_t>(SecondsOf(time).time_since_epoch().count());
  std::tm fields{};
  // `tm` counts years from 1900 and months from 0: March 2024 is 124 and 2.
  fields.tm_year = time.year - 1900;
  fields.tm_mon = time.month - 1;
  fields.tm_mday = time.day;
  fields.tm_hour = time.hour;
  fields.tm_min = time.minute;
  fields.tm_sec = time.second;
  // With -1, mktime itself finds out whether daylight saving time applied.
  fields.tm_isdst = -1;
  return Saturate<int32_t>(static_cast<int64_t>(std::mktime(&fields)));
}

std::string TimeUtility::Format(const DateTime& time, const std::string& format) {
  // The format becomes part of a placeholder: "HH:mm" makes "{0:HH:mm}".
  return zarn::Format("{0:" + format + "}", static_cast<const CalendarTime&>(time));
}
std::string TimeUtility::Format(int32_t seconds, const std::string& format) {
  return zarn::Format("{0:" + format + "}", std::chrono::nanoseconds(std::chrono::seconds(seconds)));
}

std::string TimeUtility::FormatCultureTime(const std::string& timeStr, const std::string& culture,
                                           const std::string& format) {
  const auto isLetterOrDigit = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0; };
  // Only the form is checked: parts of 2 to 8 letters or digits, as in "en-US". The culture has no
  // effect on the result, and an empty one passes.
  for (std::string_view part : culture.empty() ? std::vector<std::string_view>() : Split(culture, "-")) {
    if (part.size() < 2 || part.size() > 8 || !std::ranges::all_of(part, isLetterOrDigit)) {
      throw ArgumentError("no culture: " + culture);
    }
  }
  const auto parsed = ParseTime(timeStr);
  if (!parsed) throw FormatError("no date: " + timeStr);
  // The fields are shown as written, without applying an offset from the text.
  return Format({parsed->time, false}, format);
}

int64_t TimeUtility::GetNextMonthUtc(int64_t seconds) {
  // `floor` puts times before 1970 on the right day too, where a cast would round towards zero.
  const auto days = floor<std::chrono::days>(sys_seconds(std::chrono::seconds(seconds)));
  const year_month_day date(days);
  const year_month next = year_month(date.year(), date.month()) + months(1);
  const day last = (next / std::chrono::last).day();
  // The day is limited to the length of the next month: 31 January 2024 leads to 29 February.
  // December leads into January of the following year.
  const sys_days moved(next / std::min(date.day(), last));
  // Whole days are added, so the time of day stays. In that example they are 29, or 2505600
  // seconds.
  return seconds + duration_cast<std::chrono::seconds>(moved - days).count();
}

int64_t TimeUtility::ConvertStringToStamp(const std::string& time) {
  const auto parsed = ParseTime(time);
  if (!parsed) {
    Log(LogLevel::Warning, "Time", "no date: " + time);
    return -1;
  }
  // Taking the offset off gives UTC: 06:07+02:00 is 04:07. A text without an offset counts as UTC
  // here, but as local time in ParseMoment.
  return SecondsOf(parsed->time).time_since_epoch().count() - parsed->offsetMinutes * 60;
}

std::optional<int64_t> ParseMoment(const std::string& time) {
  const auto parsed = ParseTime(time);
  if (!parsed) return std::nullopt;
  if (parsed->hasOffset) return SecondsOf(parsed->time).time_since_epoch().count() - parsed->offsetMinutes * 60;
  const CalendarTime& shown = parsed->time;
  // Without an offset, the device's time zone decides, including its daylight saving time.
  std::tm clock{.tm_sec = shown.second,
                .tm_min = shown.minute,
                .tm_hour = shown.hour,
                .tm_mday = shown.day,
                .tm_mon = shown.month - 1,
                .tm_year = shown.year - 1900,
                .tm_wday = 0,
                .tm_yday = 0,
                .tm_isdst = -1,
                .tm_gmtoff = 0,
                .tm_zone = nullptr};
  return std::mktime(&clock);
}

bool TimeUtility::IsSameDay(int64_t seconds) {
  // Both dates are local, so the day changes at the device's midnight.
  return DaysOf(GetLocalDateTime(seconds)) == DaysOf(ToLocalTime(MachineClock::now()));
}

bool TimeUtility::IsSameWeek(int64_t seconds) {
  // Goes back to the Monday of the week. The difference of weekdays wraps into 0 to 6, so Sunday,
  // 10 March 2024, goes back 6 days to 4 March.
  const auto monday = [](sys_days date) { return date - (weekday(date) - Monday); };
  return monday(DaysOf(GetLocalDateTime(seconds))) == monday(DaysOf(ToLocalTime(MachineClock::now())));
}

bool TimeUtility::IsSameMonth(int64_t seconds) {
  const CalendarTime then = GetLocalDateTime(seconds), now = ToLocalTime(MachineClock::now());
  // The year is compared too, or March would equal the March of another year.
  return then.year == now.year && then.month == now.month;
}

}  // namespace zarn::Moxa
