#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/ordered_map.h"

namespace zarn {

// Where something stands in its text, both from 1; columns count bytes. 0 for what was made in code.
struct JsonPosition {
  uint32_t line = 0;
  uint32_t column = 0;
};

// Text that is no JSON, or a value that is not what was asked for. The message begins with the position.
class JsonError : public FormatError {
 public:
  JsonError(const std::string& message, JsonPosition position);
  std::string_view Kind() const override { return "JsonError"; }

  const JsonPosition position;
  const std::string reason;  // the message without the position
};

// One JSON value. It keeps what others lose: the digits of numbers as they were written, the order of
// members, and the line of each key and value.
//
//   Json json = Json::Parse(text);
//   int version = json["header"]["version"].ToInt(1);       1 when any of it is missing or null
//   for (auto& [key, value] : json.Members()) …
//
//   Json reply = Json::Object({{"name", title}, {"sizes", Json::List({1, 2})}});
//   reply.Set("done", true);
//   std::string text = reply.Write();
//
// Copies share their members and elements, so they are cheap; a change never shows in another copy.
class Json {
 public:
  enum class Kind : uint8_t { Null, Bool, Number, Text, List, Object };
  using Elements = std::vector<Json>;
  using MemberMap = OrderedMap<std::string, Json>;

  Json() = default;
  Json(std::nullptr_t) {}
  Json(std::same_as<bool> auto value) : value(value) {}
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  Json(T number) : value(Digits{std::to_string(number)}) {}
  // What is no number becomes a text: "NaN", "Infinity", "-Infinity"; ToDouble reads them back.
  Json(double number);
  Json(float number);
  Json(std::string text) : value(std::move(text)) {}
  Json(std::string_view text) : value(std::string(text)) {}
  Json(const char* text) : value(std::string(text)) {}
  static Json Number(std::string digits);  // kept as written; throws JsonError when it is none
  static Json List(Elements elements = {});
  static Json Object(std::initializer_list<std::pair<std::string_view, Json>> members = {});

  // Lenient also takes what people write by hand: names without quotes, single quotes, comments, a comma
  // before a closing bracket, a member without a value, which is null, and a name that stands twice, of
  // which the last counts. Throws JsonError for everything else. Broken UTF-8 is repaired.
  enum class Mode : uint8_t { Strict, Lenient };
  static Json Parse(std::string_view text, Mode mode = Mode::Strict);

  // On one line; or with each member and element on a line of its own, indented by so many blanks.
  std::string Write() const;
  std::string Write(int indent) const;

  Kind GetKind() const { return static_cast<Kind>(value.index()); }
  bool IsNull() const { return GetKind() == Kind::Null; }
  bool IsBool() const { return GetKind() == Kind::Bool; }
  bool IsNumber() const { return GetKind() == Kind::Number; }
  bool IsInteger() const;  // a number written without point and exponent
  bool IsText() const { return GetKind() == Kind::Text; }
  bool IsList() const { return GetKind() == Kind::List; }
  bool IsObject() const { return GetKind() == Kind::Object; }

  // Numbers, texts and bools convert into each other where they mean the same; anything else throws JsonError.
  // With a default, null and so a missing value gives the default.
  bool ToBool() const;
  template <std::integral T> T To() const;
  int32_t ToInt() const { return To<int32_t>(); }
  int64_t ToLong() const { return To<int64_t>(); }
  uint64_t ToULong() const { return To<uint64_t>(); }
  double ToDouble() const;
  float ToFloat() const;
  const std::string& ToText() const;  // of a number its digits, of null the empty text
  bool ToBool(bool whenNull) const { return IsNull() ? whenNull : ToBool(); }
  int32_t ToInt(int32_t whenNull) const { return IsNull() ? whenNull : ToInt(); }
  int64_t ToLong(int64_t whenNull) const { return IsNull() ? whenNull : ToLong(); }
  double ToDouble(double whenNull) const { return IsNull() ? whenNull : ToDouble(); }
  float ToFloat(float whenNull) const { return IsNull() ? whenNull : ToFloat(); }
  std::string ToText(std::string_view whenNull) const { return IsNull() ? std::string(whenNull) : ToText(); }

  // Null is an object without members and a list without elements; for the others these throw JsonError.
  const MemberMap& Members() const;
  const Elements& Items() const;
  size_t Size() const;  // of an object or list
  // The member, or a null value when there is none.
  const Json& operator[](std::string_view key) const;
  const Json* Find(std::string_view key) const { return Members().Find(key); }
  bool Has(std::string_view key) const { return Find(key) != nullptr; }
  const Json& At(std::string_view key) const;  // throws JsonError when there is none
  // The element; throws IndexError.
  template <std::integral I> const Json& operator[](I index) const { return ItemAt(static_cast<size_t>(index)); }

  // These make an object or a list of null.
  void Set(std::string_view key, Json member);  // adds it at the end, or replaces it where it stands
  void Remove(std::string_view key);
  void Add(Json element);
  void SetAt(size_t index, Json element);

  JsonPosition Position() const { return position; }
  JsonPosition KeyPosition() const { return keyPosition; }  // of the name in front of it, for members
  // For a reader that finds this value wrong.
  [[noreturn]] void Fail(const std::string& message) const { throw JsonError(message, position); }

  // The same values; numbers by their digits, members in the same order.
  friend bool operator==(const Json& a, const Json& b);

 private:
  friend class JsonParser;
  friend class JsonWriter;

  struct Digits {
    std::string text;
    bool operator==(const Digits&) const = default;
  };
  // In the order of Kind.
  using Value =
      std::variant<std::monostate, bool, Digits, std::string, std::shared_ptr<Elements>, std::shared_ptr<MemberMap>>;

  explicit Json(Value value) : value(std::move(value)) {}

  [[noreturn]] void FailConversion(std::string_view wanted) const;
  const Json& ItemAt(size_t index) const;
  Elements& OwnElements();
  MemberMap& OwnMembers();

  Value value;
  JsonPosition position, keyPosition;
};

}  // namespace zarn
