/*
 * Reads JSON text into a tree of Json values, writes such a tree back, and converts single values
 * to C++ types. The parser descends by recursion with one cursor and tracks line and column for
 * its errors. Numbers stay as their digits until somebody asks for a type. Lists and objects sit
 * behind shared pointers, so copies share them until one is changed; the changing methods make
 * their own container first. Null reads as an empty text, list or object, while values of an
 * unfitting kind throw.
 */
#include "engine/core/json.h"

#include <charconv>
#include <cmath>

#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/core/text.h"

namespace zarn {

// ---- Reading

class JsonParser {
 public:
  JsonParser(std::string_view text, Json::Mode mode)
      : next(text.data()), end(text.data() + text.size()), lineStart(next), isLenient(mode == Json::Mode::Lenient) {
    // A byte order mark is no part of the first line, so columns count from behind it.
    if (TakeWord("\xEF\xBB\xBF")) lineStart = next;
  }

  Json ParseAll() {
    Json result;
    ParseValue(result, 0);
    SkipSpace();
    if (next != end) Fail("the end expected");
    return result;
  }

  // The length of the number at the start of the text; 0 when there is none.
  static size_t NumberLength(std::string_view text) {
    // A broken number gives 0 and not the length of its good beginning: "-12.5e3" gives 7, but
    // "012", "1." and "1e" give 0.
    size_t i = text.starts_with('-') ? 1 : 0;
    const auto skipDigits = [&] {
      const size_t first = i;
      while (i < text.size() && text[i] >= '0' && text[i] <= '9') ++i;
      return i - first;
    };
    const size_t whole = skipDigits();
    if (whole == 0 || (whole > 1 && text[i - whole] == '0')) return 0;
    if (i < text.size() && text[i] == '.') {
      ++i;
      if (skipDigits() == 0) return 0;
    }
    if (i < text.size() && (text[i] == 'e' || text[i] == 'E')) {
      ++i;
      if (i < text.size() && (text[i] == '+' || text[i] == '-')) ++i;
      if (skipDigits() == 0) return 0;
    }
    return i;
  }

 private:
  // Each level of nesting takes several calls on the stack, so this bounds the recursion: 500
  // lists inside each other pass, one more fails.
  static constexpr int deepest = 500;

  // Columns start at 1 and count bytes, not characters.
  JsonPosition Position() const { return {line, static_cast<uint32_t>(next - lineStart) + 1}; }
  [[noreturn]] void Fail(std::string_view problem) const {
    const std::string found = next == end ? "the text ends" : "found '" + std::string(Character()) + "'";
    throw JsonError(std::string(problem) + ", " + found, Position());
  }
  // The whole UTF-8 character at the cursor, so that a message doesn't quote half of one.
  std::string_view Character() const {
    const std::string_view rest(next, static_cast<size_t>(end - next));
    size_t length = 0;
    NextCharacter(rest, length);
    return rest.substr(0, length);
  }

  bool At(char c) const { return next != end && *next == c; }
  bool AtQuote() const { return At('"') || (isLenient && At('\'')); }
  bool Take(char c) {
    if (!At(c)) return false;
    ++next;
    return true;
  }
  // Moves only on a full match. It doesn't look behind the word: of "nullx" it takes "null", and
  // the caller then stumbles over the "x".
  bool TakeWord(std::string_view word) {
    if (!std::string_view(next, static_cast<size_t>(end - next)).starts_with(word)) return false;
    next += word.size();
    return true;
  }
  // To be called when the cursor is already behind the line break, as the new line starts at the
  // cursor.
  void NewLine() {
    ++line;
    lineStart = next;
  }

  void SkipSpace() {
    while (next != end) {
      if (*next == '\n') {
        ++next;
        NewLine();
      } else if (*next == ' ' || *next == '\t' || *next == '\r') {
        ++next;
      } else if (!isLenient || *next != '/' || !SkipComment()) {
        return;
      }
    }
  }
  // False, with the cursor unmoved, when the slash begins no comment. A line comment leaves its
  // line break to SkipSpace, which counts it; a block comment counts its own.
  bool SkipComment() {
    if (TakeWord("//")) {
      while (next != end && *next != '\n') ++next;
      return true;
    }
    if (!TakeWord("/*")) return false;
    while (!TakeWord("*/")) {
      if (next == end) Fail("'*/' expected");
      if (*next++ == '\n') NewLine();
    }
    return true;
  }

  // Expects a fresh Json: for null nothing is assigned. The position is taken behind the space, so
  // it points at the value itself.
  void ParseValue(Json& out, int depth) {
    SkipSpace();
    out.position = Position();
    if (At('{')) ParseObject(out, depth);
    else if (At('[')) ParseList(out, depth);
    else if (AtQuote()) out.value = ParseText();
    else ParsePlain(out);
  }

  void ParsePlain(Json& out) {
    const std::string_view rest(next, static_cast<size_t>(end - next));
    if (const size_t length = NumberLength(rest)) {
      // The digits are kept as written, so a long number loses nothing before it is converted.
      out.value = Json::Digits{std::string(rest.substr(0, length))};
      next += length;
    } else if (TakeWord("true")) {
      out.value = true;
    } else if (TakeWord("false")) {
      out.value = false;
    } else if (!TakeWord("null") && !(isLenient && TakeWord("undefined"))) {
      Fail("a value expected");
    }
  }

  // Steps over the opening bracket, once the depth is known to be allowed.
  void Enter(int depth) {
    if (depth >= deepest) Fail("nested too deeply");
    ++next;
  }

  // Behind an element: true when another one follows.
  bool MoreFollows(char close) {
    SkipSpace();
    if (Take(close)) return false;
    if (!Take(',')) Fail(close == '}' ? "',' or '}' expected" : "',' or ']' expected");
    // In strict mode a comma promises an element, so "[1,]" fails when the next value is parsed.
    // Lenient mode takes the bracket behind the comma as the end, and the list has one element.
    if (!isLenient) return true;
    SkipSpace();
    return !Take(close);
  }

  void ParseList(Json& out, int depth) {
    Enter(depth);
    auto elements = std::make_shared<Json::Elements>();
    SkipSpace();
    if (!Take(']')) {
      // The reference to the new element stays good during the call, since nested values fill
      // containers of their own.
      do ParseValue(elements->emplace_back(), depth + 1);
      while (MoreFollows(']'));
    }
    out.value = std::move(elements);
  }

  void ParseObject(Json& out, int depth) {
    Enter(depth);
    auto members = std::make_shared<Json::MemberMap>();
    SkipSpace();
    if (!Take('}')) {
      do ParseMember(*members, depth + 1);
      while (MoreFollows('}'));
    }
    out.value = std::move(members);
  }

  void ParseMember(Json::MemberMap& members, int depth) {
    SkipSpace();
    const JsonPosition position = Position();
    auto [member, isNew] = members.try_emplace(ParseKey());
    // Strict mode refuses a repeated name and points at its second place. In lenient mode the last
    // one wins: {"a":1,"a":2} gives 2.
    if (!isNew && !isLenient) throw JsonError("the name '" + member->first + "' stands twice", position);
    SkipSpace();
    if (!Take(':')) Fail("':' expected");
    SkipSpace();
    Json& value = member->second;
    // Without this, {"a":1,"a":null} would keep the 1, because parsing null assigns nothing.
    if (!isNew) value = Json();
    // Lenient mode reads a missing value, as in {a:,b:1}, as null.
    if (isLenient && (At(',') || At('}'))) value.position = Position();
    else ParseValue(value, depth);
    value.keyPosition = position;
  }

  // Names without quotes are for lenient mode and end at space, punctuation or a quote. In strict
  // mode the loop doesn't run, so anything but a quote fails here.
  std::string ParseKey() {
    if (AtQuote()) return ParseText();
    const char* start = next;
    while (isLenient && next != end && std::string_view(" \t\r\n:,{}[]'\"/").find(*next) == std::string_view::npos) ++next;
    if (next == start) Fail("a name expected");
    return std::string(start, next);
  }

  std::string ParseText() {
    // The text ends at the same kind of quote that opened it; in lenient mode the other kind is an
    // ordinary character inside.
    const char quote = *next++;
    std::string text;
    for (;;) {
      const char* start = next;
      while (next != end && *next != quote && *next != '\\' && static_cast<uint8_t>(*next) >= ' ') ++next;
      // Plain stretches are appended in one go; the loop stops for quotes, backslashes and control
      // characters.
      text.append(start, next);
      if (next == end) Fail("a closing quote expected");
      if (Take(quote)) return text;
      if (Take('\\')) {
        ParseEscape(text);
      } else if (isLenient) {
        // Only a raw control character is left here. Lenient mode keeps it, and a line break must
        // still be counted or later positions would be wrong.
        text += *next++;
        if (text.back() == '\n') NewLine();
      } else {
        Fail("a closing quote expected");
      }
    }
  }

  void ParseEscape(std::string& text) {
    if (next == end) Fail("a closing quote expected");
    const char c = *next;
    // Two strings in step: the letter at an index stands for the character at the same index, so
    // 'n' at 2 gives the line feed at 2. The cursor moves only once the letter is known, so an
    // error names the wrong one.
    static constexpr std::string_view letters = "bfnrt\"\\/", meanings = "\b\f\n\r\t\"\\/";
    const size_t letter = letters.find(c);
    if (c == 'u') {
      ++next;
      text += ToUtf8(ParseUnits());
    } else if (letter != letters.npos) {
      ++next;
      text += meanings[letter];
    } else if (isLenient && c == '\'') {
      ++next;
      text += c;
    } else {
      Fail("an escape expected");
    }
  }

  // One unit of UTF-16, or two that belong together.
  std::u16string ParseUnits() {
    std::u16string units(1, ParseUnit());
    if (units[0] >= 0xD800 && units[0] < 0xDC00 && TakeWord("\\u")) {
      const char* second = next;
      units += ParseUnit();
      if (units[1] < 0xDC00 || units[1] > 0xDFFF) {  // a character of its own
        next = second - 2;
        units.pop_back();
      }
    }
    return units;
  }
  char16_t ParseUnit() {
    uint16_t unit = 0;
    // The length is checked before four bytes are read. from_chars is content with fewer digits,
    // so its end must be compared too: "12G4" stops after two and fails.
    if (end - next < 4 || std::from_chars(next, next + 4, unit, 16).ptr != next + 4)
      Fail("four hexadecimal digits expected");
    next += 4;
    return unit;
  }

  // These point into the text given to the constructor, which must live as long as the parser.
  // Names, texts and digits are copied into the result.
  const char* next;
  const char* const end;
  const char* lineStart;
  uint32_t line = 1;
  const bool isLenient;
};

Json Json::Parse(std::string_view text, Mode mode) {
  if (IsValidUtf8(text)) return JsonParser(text, mode).ParseAll();
  // The repaired copy lives until the end of this statement, so it outlasts the parsing. Positions
  // then count in the copy.
  return JsonParser(RepairUtf8(std::string(text)), mode).ParseAll();
}

// ---- Writing

class JsonWriter {
 public:
  // A negative indent writes everything on one line; 0 still breaks lines.
  explicit JsonWriter(int indent) : indent(indent) {}

  void Write(const Json& json) {
    switch (json.GetKind()) {
      case Json::Kind::Null: out += "null"; break;
      case Json::Kind::Bool: out += std::get<bool>(json.value) ? "true" : "false"; break;
      // Numbers go out with the digits they hold: 1.50 stays 1.50.
      case Json::Kind::Number: out += json.ToText(); break;
      case Json::Kind::Text: WriteText(json.ToText()); break;
      case Json::Kind::List: WriteAll('[', ']', json.Items(), [this](const Json& element) { Write(element); }); break;
      case Json::Kind::Object:
        WriteAll('{', '}', json.Members(), [this](const auto& member) {
          WriteText(member.first);
          out += indent < 0 ? ":" : ": ";
          Write(member.second);
        });
        break;
    }
  }

  std::string out;

 private:
  // Commas go before every element but the first. An empty range leaves isFirst true and gets no
  // line break, so it becomes [] or {}.
  template <class Range, class WriteOne> void WriteAll(char open, char close, const Range& range, WriteOne writeOne) {
    out += open;
    ++depth;
    bool isFirst = true;
    for (const auto& element : range) {
      if (!isFirst) out += ',';
      NewLine();
      writeOne(element);
      isFirst = false;
    }
    --depth;
    if (!isFirst) NewLine();
    out += close;
  }
  void NewLine() {
    if (indent < 0) return;
    out += '\n';
    out.append(static_cast<size_t>(depth * indent), ' ');
  }

  void WriteText(std::string_view text) {
    if (!IsValidUtf8(text)) return WriteText(RepairUtf8(std::string(text)));
    out += '"';
    // Everything before this index is already in the output; stretches that need no escape are
    // copied whole.
    size_t written = 0;
    for (size_t i = 0; i < text.size(); ++i) {
      const char c = text[i];
      if (c != '"' && c != '\\' && static_cast<uint8_t>(c) >= ' ') continue;
      out += text.substr(written, i - written);
      written = i + 1;
      static constexpr std::string_view characters = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt";
      const size_t letter = characters.find(c);
      if (letter != characters.npos) (out += '\\') += letters[letter];
      else out += Format("\\u{0:x4}", static_cast<uint8_t>(c));
    }
    out += text.substr(written);
    out += '"';
  }

  const int indent;
  int depth = 0;
};

std::string Json::Write() const { return Write(-1); }
std::string Json::Write(int indent) const {
  JsonWriter writer(indent);
  writer.Write(*this);
  // A member isn't moved by a plain return; without std::move the text would be copied.
  return std::move(writer.out);
}

// ---- Values

static std::string DescribePosition(JsonPosition position) {
  // The parser counts lines from 1, so 0 stands for no position and adds nothing to the message.
  return position.line == 0 ? "" : Format("line {0}, column {1}: ", position.line, position.column);
}
JsonError::JsonError(const std::string& message, JsonPosition position)
    : FormatError(DescribePosition(position) + message), position(position), reason(message) {}

// One null for the whole run, so that operator[] can return a reference when nothing is found.
static const Json& NullJson() {
  static const Json null;
  return null;
}

// In plain decimals as long as that stays short; every reader of numbers takes those.
template <class F> static Json FromFloat(F number) {
  // JSON has no numbers for infinity and NaN, and Number would refuse them.
  if (!std::isfinite(number)) return Json(Format("{0}", number));
  const F size = std::abs(number);
  const bool isPlain = size == 0 || (size >= F(1e-7) && size < F(1e21));
  char text[64];
  const auto format = isPlain ? std::chars_format::fixed : std::chars_format::scientific;
  // Without a precision, to_chars gives the shortest digits that read back as the same F. So 0.1f
  // becomes 0.1, where widening to double first would give 0.10000000149011612.
  return Json::Number(std::string(text, std::to_chars(text, text + sizeof text, number, format).ptr));
}
Json::Json(double number) : Json(FromFloat(number)) {}
Json::Json(float number) : Json(FromFloat(number)) {}

Json Json::Number(std::string digits) {
  // The number must fill the whole text: "12a" has a length of 2 out of 3 and throws.
  if (JsonParser::NumberLength(digits) != digits.size()) throw JsonError("no number: '" + digits + "'", {});
  return Json(Value(Digits{std::move(digits)}));
}

Json Json::List(Elements elements) { return Json(Value(std::make_shared<Elements>(std::move(elements)))); }

Json Json::Object(std::initializer_list<std::pair<std::string_view, Json>> members) {
  auto map = std::make_shared<MemberMap>();
  // When a name is given twice, the later member replaces the earlier.
  for (const auto& [key, member] : members) map->insert_or_assign(key, member);
  return Json(Value(std::move(map)));
}

// Goes by the spelling: 1.0 and 1e3 are no integers here, though To accepts them.
bool Json::IsInteger() const { return IsNumber() && ToText().find_first_of(".eE") == std::string::npos; }

// Write asks ToText only for numbers and texts, so ToText can fail through here for lists and
// objects without going in circles.
void Json::FailConversion(std::string_view wanted) const {
  std::string found = Write();
  if (found.size() > 40) found = std::string(Utf16Part(found, 0, 40)) + "…";
  Fail(Format("{0} expected, found {1}", wanted, found));
}

// Any number but 0 is true. Texts count only as "true" or "false" in any case, so "1" fails, and
// so does null.
bool Json::ToBool() const {
  if (const bool* flag = std::get_if<bool>(&value)) return *flag;
  if (IsNumber()) return ToDouble() != 0;
  if (IsText() && EqualsIgnoreCase(ToText(), "true")) return true;
  if (IsText() && EqualsIgnoreCase(ToText(), "false")) return false;
  FailConversion("true or false");
}

template <std::integral T> T Json::To() const {
  if (IsBool()) return std::get<bool>(value);
  if (IsNumber() || IsText()) {
    // Tried first, since a double can't hold every integer of 64 bits.
    if (const std::optional<T> number = ParseNumber<T>(ToText())) return *number;
    // "1.0" and "1e3" are integers too. A double that is one too large looks like the largest integer.
    const bool mayBeReal = ToText().find_first_of(".eE") != std::string::npos;
    // 0.5 stands for failure: no integer equals it, so the comparison below fails.
    const double real = mayBeReal ? ParseDouble(ToText()).value_or(0.5) : 0.5;
    const T whole = Saturate<T>(real);
    // Saturate changes what doesn't fit: 300.0 becomes 127 for int8_t and differs. For int64_t,
    // 2^63 saturates to 2^63 - 1, which turns into 2^63 again as a double; only the second
    // condition refuses it.
    if (static_cast<double>(whole) == real && real < std::ldexp(1.0, std::numeric_limits<T>::digits)) return whole;
  }
  FailConversion("an integer" + std::string(IsNumber() ? Format(" of {0} bits", sizeof(T) * 8) : ""));
}
// The template's body is in this file, so other files can link only to the types listed here.
template int8_t Json::To() const;
template int16_t Json::To() const;
template int32_t Json::To() const;
template int64_t Json::To() const;
template uint8_t Json::To() const;
template uint16_t Json::To() const;
template uint32_t Json::To() const;
template uint64_t Json::To() const;

// Parses straight into F, so a float is rounded once and not by way of double. Booleans give 1 or
// 0; null, lists and objects give nothing, and the callers throw.
template <class F> static std::optional<F> ParseReal(const Json& json) {
  if (json.IsBool()) return json.ToBool();
  return json.IsNumber() || json.IsText() ? ParseNumber<F>(json.ToText()) : std::nullopt;
}
double Json::ToDouble() const {
  if (const auto number = ParseReal<double>(*this)) return *number;
  FailConversion("a number");
}
float Json::ToFloat() const {
  if (const auto number = ParseReal<float>(*this)) return *number;
  FailConversion("a number");
}

// The reference points into this value or to a constant, so it may not outlast a change of the
// value. Booleans read "True" and "False" here, unlike the lower case of Write.
const std::string& Json::ToText() const {
  static const std::string empty, yes = "True", no = "False";
  switch (GetKind()) {
    case Kind::Null: return empty;
    case Kind::Bool: return std::get<bool>(value) ? yes : no;
    case Kind::Number: return std::get<Digits>(value).text;
    case Kind::Text: return std::get<std::string>(value);
    default: FailConversion("a text");
  }
}

const Json::MemberMap& Json::Members() const {
  static const MemberMap none;
  if (IsNull()) return none;
  if (!IsObject()) FailConversion("an object");
  return *std::get<std::shared_ptr<MemberMap>>(value);
}
const Json::Elements& Json::Items() const {
  static const Elements none;
  if (IsNull()) return none;
  if (!IsList()) FailConversion("a list");
  return *std::get<std::shared_ptr<Elements>>(value);
}
size_t Json::Size() const { return IsObject() ? Members().size() : Items().size(); }

// A missing name gives null here, while At throws.
const Json& Json::operator[](std::string_view key) const {
  const Json* member = Find(key);
  return member == nullptr ? NullJson() : *member;
}
const Json& Json::At(std::string_view key) const {
  const Json* member = Find(key);
  if (member == nullptr) Fail("there is no '" + std::string(key) + "'");
  return *member;
}
// The qualifier is needed: the member At, which takes a name, hides the free function.
const Json& Json::ItemAt(size_t index) const { return zarn::At(Items(), index); }

// What another copy shares is copied before it is changed.
Json::MemberMap& Json::OwnMembers() {
  if (IsNull()) value = std::make_shared<MemberMap>();
  if (!IsObject()) FailConversion("an object");
  auto& members = std::get<std::shared_ptr<MemberMap>>(value);
  // The copy is one level deep: nested containers stay shared until they are changed themselves.
  // After b = a, b.Set leaves a as it was.
  if (members.use_count() > 1) members = std::make_shared<MemberMap>(*members);
  return *members;
}
Json::Elements& Json::OwnElements() {
  if (IsNull()) value = std::make_shared<Elements>();
  if (!IsList()) FailConversion("a list");
  auto& elements = std::get<std::shared_ptr<Elements>>(value);
  if (elements.use_count() > 1) elements = std::make_shared<Elements>(*elements);
  return *elements;
}

void Json::Set(std::string_view key, Json member) { OwnMembers().insert_or_assign(key, std::move(member)); }
// Goes through OwnMembers like Set, so a null becomes an empty object even here.
void Json::Remove(std::string_view key) { OwnMembers().erase(key); }
void Json::Add(Json element) { OwnElements().push_back(std::move(element)); }
void Json::SetAt(size_t index, Json element) { zarn::At(OwnElements(), index) = std::move(element); }

bool operator==(const Json& a, const Json& b) {
  if (a.GetKind() != b.GetKind()) return false;
  // Lists and objects are compared by content; the shared pointers in value would be equal only
  // for the same container. Positions don't count.
  if (a.IsList()) return a.Items() == b.Items();
  if (a.IsObject()) return a.Members() == b.Members();
  return a.value == b.value;
}

}  // namespace zarn
