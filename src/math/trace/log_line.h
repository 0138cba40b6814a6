#pragma once

#include <concepts>
#include <source_location>
#include <string>
#include <string_view>

namespace zarn::LogTrack {

// An object that names itself in the lines that it logs.
class ILogTag {
 public:
  virtual ~ILogTag() = default;
  virtual std::string LOG_TAG() const = 0;
};
using ILogFrameTag = ILogTag;

// A line, and the function that writes it, which is found by itself:
//
//   Debuger::Log("text");          Battle::Tick() text
//   Debuger::Log({*this, "text"});  the object's tag::Tick() text
struct LogLine {
  std::string_view text;
  std::source_location caller;
  std::string tag;

  template <std::convertible_to<std::string_view> T>
  LogLine(const T& text, std::source_location caller = std::source_location::current()) : text(text), caller(caller) {}
  LogLine(const ILogTag& object, std::string_view text = {}, std::source_location caller = std::source_location::current())
      : text(text), caller(caller), tag(object.LOG_TAG()) {}
  LogLine(std::string tag, std::string_view text, std::source_location caller = std::source_location::current())
      : text(text), caller(caller), tag(std::move(tag)) {}

  std::string CallerName() const;  // "Battle::Tick", "tag::Tick"; empty for scripts
};

}  // namespace zarn::LogTrack
