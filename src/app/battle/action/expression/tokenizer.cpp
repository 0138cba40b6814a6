/*
 * Cuts the text of an expression into tokens from left to right. One index walks the bytes: white
 * space is skipped, the next character picks the kind of token, and Take copies the piece and
 * moves the index past it. Positions come from that index, so they are read before it moves.
 */
#include "app/battle/action/expression/tokenizer.h"

#include <cctype>

#include "app/battle/action/expression/expression.h"
#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsNumberPart(char c) { return IsDigit(c) || c == '.'; }
// All characters beyond ASCII count as letters.
bool IsWordPart(char c) { return IsDigit(c) || std::isalpha(static_cast<unsigned char>(c)) || c == '_' || c < 0; }

class Tokenizer {
 public:
  explicit Tokenizer(std::string_view text) : text(text.substr(0, text.find('\0'))) {}

  std::vector<ExpressionToken> All() {
    std::vector<ExpressionToken> tokens;
    for (;;) {
      while (index < text.size() && std::isspace(static_cast<unsigned char>(text[index]))) ++index;
      if (index == text.size()) return tokens;
      ExpressionToken token = Next();
      if (token.TType == TokenType::None) return tokens;
      tokens.push_back(std::move(token));
    }
  }

 private:
  // The digit test stands before the stop, so 1.5 is one Number, while .5 is a Stop and then the
  // Number 5.
  ExpressionToken Next() {
    const char first = text[index];
    if (first == '"') return Text();
    if (first == '(' || first == ')') return Take(TokenType::Brancket, 1);
    if (first == ',') return Take(TokenType::Comma, 1);
    if (IsDigit(first)) return Take(TokenType::Number, LengthOf(IsNumberPart));
    if (first == '.') return Take(TokenType::Stop, 1);
    if (ParserContext::IsOpChar(first)) return Symbol();
    if (IsWordPart(first)) return Take(TokenType::Word, LengthOf(IsWordPart));
    return {};
  }

  ExpressionToken Text() {
    const size_t end = text.find('"', index + 1);
    if (end == text.npos) throw FormatError(Format("Quote mark not closed, starts at {0} ", Position()));
    // Past the quote first, so the position is that of the text inside: for "ab" at 0, end is 3,
    // two characters are taken from 1, and the index ends at 4.
    ++index;
    ExpressionToken token = Take(TokenType::StringValue, end - index);
    ++index;
    return token;
  }

  ExpressionToken Symbol() {
    // Two characters are tried before one, or a longer operator would be cut in half. At the end
    // of the text substr would give just one character, yet Take would move the index by two,
    // hence the length check.
    for (size_t length : {2, 1}) {
      if (index + length <= text.size() && IsOperator(text.substr(index, length))) return Take(TokenType::Operator, length);
    }
    throw FormatError(Format("Unknown token {0} at {1}", text.substr(index, 1), Position()));
  }

  static bool IsOperator(std::string_view symbol) {
    return ParserContext::FindOperator(LibFuncType::OP2, symbol) || ParserContext::FindOperator(LibFuncType::OP1, symbol) ||
           ParserContext::FindOperator(LibFuncType::OP3, symbol);
  }

  size_t LengthOf(bool (*belongs)(char)) const {
    size_t end = index;
    while (end < text.size() && belongs(text[end])) ++end;
    return end - index;
  }

  ExpressionToken Take(TokenType type, size_t length) {
    ExpressionToken token{type, std::string(text.substr(index, length)), Position()};
    index += length;
    return token;
  }

  // Counts anew from the start, since index is in bytes: after one Chinese character of three
  // UTF-8 bytes, index 3 is position 1.
  size_t Position() const { return Utf16Length(text.substr(0, index)); }

  const std::string_view text;
  size_t index = 0;
};

}  // namespace

std::vector<ExpressionToken> Tokenize(std::string_view text) { return Tokenizer(text).All(); }

}  // namespace zarn
