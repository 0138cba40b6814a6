#pragma once

#include <string>
#include <string_view>

namespace zarn::Moxa::UI {

// Puts what `replace` makes of the inner text in the place of each `open`…`close` that stands in one line.
template <class F>
std::string ReplaceSpans(std::string_view text, std::string_view open, std::string_view close, F&& replace) {
  std::string result;
  size_t position = 0, end = 0;
  while (true) {
    const size_t start = text.find(open, position), inner = start + open.size();
    if (start == std::string_view::npos) break;
    if (end < inner) end = text.find(close, inner);
    if (end == std::string_view::npos) break;
    const size_t lineEnd = text.substr(0, end).find('\n', inner);
    if (lineEnd != std::string_view::npos) {  // nothing that begins in this line ends there
      result += text.substr(position, lineEnd - position);
      position = lineEnd;
      continue;
    }
    result += text.substr(position, start - position);
    result += replace(text.substr(inner, end - inner));
    position = end + close.size();
  }
  return result += text.substr(position);
}

}  // namespace zarn::Moxa::UI
