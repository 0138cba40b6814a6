#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/battle/enums/action.h"

namespace zarn {

struct ExpressionToken {
  TokenType TType = TokenType::None;
  std::string Content;        // of a text, what stands between its quotes
  size_t SourcePosition = 0;  // in UTF-16 units
};

// A character that begins no token ends the text without a word. FormatError for what can't be read.
std::vector<ExpressionToken> Tokenize(std::string_view text);

}  // namespace zarn
