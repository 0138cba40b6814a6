#pragma once

#include <optional>
#include <string>

namespace zarn {

// All that another device needs to take a seat in a match, as a line of text.
struct JoinCode {
  std::string address, room, token, seat;
  std::string scene;             // in which it is played
  std::string program, content;  // of the host: only equal ones stay in step

  static JoinCode OfThisProgram();  // with the last two
  std::string ToText() const;
  static std::optional<JoinCode> FromText(std::string_view text);
};

}  // namespace zarn
