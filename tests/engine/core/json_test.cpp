/*
 * Tests the JSON reader and writer in both modes: strict, and lenient for texts written by hand.
 * Parse gives values that remember where they stood, the To functions convert them, and Write
 * makes text again. Many tests go round this circle and compare the ends. ErrorOf serves those
 * that expect a failure, and the last two use random input from fixed seeds, so that a failure can
 * be repeated.
 */
#include "engine/core/json.h"

#include <gmock/gmock.h>

#include <cmath>
#include <random>

using namespace zarn;
using testing::HasSubstr;

namespace {

constexpr Json::Mode lenient = Json::Mode::Lenient;

// If the text can be read after all, the result is returned instead of an error, so that the
// failing check shows what was read.
std::string ErrorOf(std::string_view text, Json::Mode mode = Json::Mode::Strict) {
  try {
    return "read as " + Json::Parse(text, mode).Write();
  } catch (const JsonError& error) {
    return error.what();
  }
}

TEST(Json, WritesWhatItRead) {
  // Numbers keep the digits they were written with, even those that no double could hold.
  for (const std::string_view text : {"null", "true", "-0.10", "1.50", "12345678901234567890.123456789012345678901", "1E+2",
                                      "\"\"", "[]", "{}", R"({"z":1,"a":[1,[2,{}]],"":null,"中":"😀\"\\\n\u0001"})"}) {
    EXPECT_EQ(Json::Parse(text).Write(), text);
  }
  // A byte order mark at the start is skipped.
  EXPECT_EQ(Json::Parse("\xEF\xBB\xBF [1 , 2]\r\n").Write(), "[1,2]");
}

TEST(Json, WritesIndented) {
  EXPECT_EQ(Json::Parse(R"({"a":[1,{}],"b":{"c":[]}})").Write(2), R"({
  "a": [
    1,
    {}
  ],
  "b": {
    "c": []
  }
})");
}

TEST(Json, ReadsEscapes) {
  EXPECT_EQ(Json::Parse(R"("\b\f\n\r\t\"\\\/\u4e2D\ud83d\ude00")").ToText(), "\b\f\n\r\t\"\\/中😀");
  // A high half followed by something else, a low half alone and a high half at the end each
  // become one replacement character; the A between them survives.
  EXPECT_EQ(Json::Parse(R"("\ud83d\u0041\ude00\ud83d")").ToText(), "\uFFFDA\uFFFD\uFFFD") << "halves of pairs";
}

TEST(Json, RepairsBrokenTexts) {
  EXPECT_EQ(Json::Parse("\"a\xFFz\"").ToText(), "a\uFFFDz");
  EXPECT_EQ(Json("a\xFFz").Write(), "\"a\uFFFDz\"");
}

TEST(Json, SaysWhatIsWrongAndWhere) {
  // An error points to the start of what can't be read, so "tru" is reported at its 't' in column
  // 8. A raw line break within quotes counts as a missing closing quote.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"", "line 1, column 1: a value expected, the text ends"},
      {"{\n  \"a\": tru\n}", "line 2, column 8: a value expected, found 't'"},
      {"{\"a\" 1}", "line 1, column 6: ':' expected, found '1'"},
      {"[1 2]", "line 1, column 4: ',' or ']' expected, found '2'"},
      {"[1,]", "line 1, column 4: a value expected, found ']'"},
      {"{a:1}", "line 1, column 2: a name expected, found 'a'"},
      {"['a']", "line 1, column 2: a value expected, found '''"},
      {"[1]\n中", "line 2, column 1: the end expected, found '中'"},
      {"\"a\n\"", "line 1, column 3: a closing quote expected"},
      {"\"\\x\"", "line 1, column 3: an escape expected"},
      {"\"\\u12\"", "line 1, column 4: four hexadecimal digits expected"},
      {"01", "a value expected"},
      {"1.", "a value expected"},
      {"[.5]", "a value expected"},
      {"[+1]", "a value expected"},
      {"{\"a\":1,\n\"a\":2}", "line 2, column 1: the name 'a' stands twice"},
  };
  for (const auto& [text, error] : cases) EXPECT_THAT(ErrorOf(text), HasSubstr(error));
  // Without a limit on depth, a text like this could exhaust the stack of a recursive reader.
  EXPECT_THAT(ErrorOf(std::string(100000, '[')), HasSubstr("nested too deeply"));
  EXPECT_THAT(ErrorOf("/* \n", lenient), HasSubstr("line 2, column 1: '*/' expected"));
}

TEST(Json, ReadsWhatPeopleWriteByHand) {
  // Lenient mode takes bare names, single quotes, comments and commas at the end. A missing value
  // is read as null, and of two equal names the last wins, where strict mode reports an error.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"{id:123, x:-0.250, 0:'a\"b', on : true}", R"({"id":123,"x":-0.250,"0":"a\"b","on":true})"},
      {"{dam:,ai:}", R"({"dam":null,"ai":null})"},
      {"{a:1,a:2,}", R"({"a":2})"},
      {"// one\n[1, /* two\n */ 2,] // end", "[1,2]"},
      {"{a:'it\\'s'}", R"({"a":"it's"})"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(Json::Parse(text, lenient).Write(), expected);
  // Being lenient has limits: bare words don't count as values, and a name still needs its colon.
  for (const std::string_view wrong : {"{a}", "{,}", "[,]", "{a:b}", "{a:1.5e}", "{:1}", "{a:'}"}) {
    EXPECT_THAT(ErrorOf(wrong, lenient), HasSubstr("expected")) << wrong;
  }
}

TEST(Json, KnowsWhereEachValueStood) {
  // The name and its value have positions of their own; here they stand on different lines.
  const Json json = Json::Parse("{\n  \"a\":\n    [1,\n     22]\n}");
  EXPECT_EQ(json["a"].KeyPosition().line, 2u);
  EXPECT_EQ(json["a"].KeyPosition().column, 3u);
  EXPECT_EQ(json["a"].Position().line, 3u);
  EXPECT_EQ(json["a"][1].Position().line, 4u);
  EXPECT_EQ(json["a"][1].Position().column, 6u);
}

TEST(Json, ConvertsOnlyWhatMeansTheSame) {
  const Json json = Json::Parse(R"({"i":7,"t":"7","r":2.5,"w":1e3,"big":18446744073709551615,"b":true,"n":null,"l":[]})");
  EXPECT_EQ(json["i"].ToInt(), 7);
  EXPECT_EQ(json["t"].ToInt(), 7);
  EXPECT_EQ(json["w"].ToInt(), 1000);
  EXPECT_EQ(json["r"].ToFloat(), 2.5f);
  EXPECT_EQ(json["r"].ToText(), "2.5");
  EXPECT_EQ(json["big"].ToULong(), 18446744073709551615u);
  EXPECT_TRUE(json["i"].ToBool());
  EXPECT_EQ(json["b"].ToText(), "True");
  EXPECT_EQ(json["n"].ToText(), "");
  EXPECT_EQ(json["n"].ToInt(5), 5);
  // A missing name gives an empty value that can be asked further, so a default works at any
  // depth. At throws instead, as the last check shows.
  EXPECT_EQ(json["none"]["deeper"].ToText("x"), "x");
  EXPECT_TRUE(json["i"].IsInteger());
  // 1e3 converts to 1000 but isn't written as an integer, and IsInteger goes by that.
  EXPECT_FALSE(json["w"].IsInteger());
  EXPECT_THROW(json["r"].ToInt(), JsonError);
  EXPECT_THROW(json["big"].ToLong(), JsonError);
  // The first two lie just one beyond the range of 64 bits. The third has a fraction, so it can't
  // be handled as plain digits, yet it must not slip through by rounding.
  for (const char* tooFar : {"9223372036854775808", "-9223372036854775809", "9223372036854775808.0", "1e19"}) {
    EXPECT_THROW(Json::Parse(tooFar).ToLong(), JsonError) << tooFar;
  }
  // The lowest value is exactly -2^63, which still fits.
  EXPECT_EQ(Json::Parse("-9223372036854775808.0").ToLong(), INT64_MIN);
  EXPECT_THROW(json["n"].ToInt(), JsonError);
  EXPECT_THROW(json["t"].ToBool(), JsonError);
  EXPECT_THROW(json["l"].ToText(), JsonError);
  EXPECT_THROW(json["t"]["a"], JsonError);
  EXPECT_THROW(json["l"][0], IndexError);
  EXPECT_THROW(json.At("none"), JsonError);
}

TEST(Json, MakesValuesInCode) {
  Json json = Json::Object({{"name", "x"}, {"list", Json::List({1, 2.0, 0.1f, false, nullptr})}});
  const Json before = json;
  json.Set("name", int64_t{1} << 60);
  // This is a copy: changing it leaves json as it is until Set puts it in under the new name.
  Json list = json["list"];
  list.SetAt(0, "first");
  list.Add(Json::Object());
  json.Set("new", list);
  json.Remove("list");
  EXPECT_EQ(json.Write(), R"({"name":1152921504606846976,"new":["first",2,0.1,false,null,{}]})");
  EXPECT_EQ(before.Write(), R"({"name":"x","list":[1,2,0.1,false,null]})") << "copies don't change each other";
  EXPECT_THROW(json.Add(1), JsonError);
  EXPECT_THROW(Json::Number("1,5"), JsonError);
}

TEST(Json, KeepsEveryDouble) {
  std::mt19937_64 random(3);
  for (int i = 0; i < 20000; ++i) {
    // Random bits cover the whole range of doubles, with tiny numbers, infinities and NaN. NaN
    // never equals itself, hence the extra check below.
    const double value = std::bit_cast<double>(random());
    const double back = Json::Parse(Json(value).Write()).ToDouble();
    ASSERT_TRUE(back == value || (std::isnan(value) && std::isnan(back))) << value;
  }
  EXPECT_EQ(Json(0.00002).Write(), "0.00002");
  EXPECT_EQ(Json(1e15).Write(), "1000000000000000");
  EXPECT_EQ(Json(-INFINITY).Write(), "\"-Infinity\"");
  EXPECT_EQ(Json(-INFINITY).ToDouble(), -INFINITY);
}

// Damaged texts either fail or read as something that can be written and read again.
TEST(Json, SurvivesDamage) {
  const std::string good = R"({"a":[1,-2.5e3,"x\u4e2d\n",{}],'b':{c:null,"d":true},/*e*/"f":[[[]]],"中":"😀"})";
  // Mostly characters with a meaning in JSON, as these do the most harm. The last two bytes are a
  // UTF-8 sequence cut short and a byte that UTF-8 never uses.
  const std::string_view alphabet = "{}[],:'\"\\/*u0e.-+tn \n\xE4\xFF";
  std::mt19937 random(11);
  int readable = 0;
  for (int i = 0; i < 10000; ++i) {
    std::string text = good;
    for (size_t change = 1 + random() % 3; change > 0; --change) {
      const size_t place = random() % text.size(), length = random() % 4;
      // Replaces up to three bytes by up to two copies of one character, so texts get shorter,
      // longer or just different.
      text.replace(place, length, random() % 3, alphabet[random() % alphabet.size()]);
    }
    // About one text in eight is also cut off at a random place.
    text.resize(random() % 8 == 0 ? random() % text.size() : text.size());
    try {
      const Json json = Json::Parse(text, lenient);
      // Read again in strict mode, since Write must give proper JSON even when the source was
      // lenient.
      ASSERT_EQ(Json::Parse(json.Write()), json) << text;
      ++readable;
    } catch (const JsonError&) {
    }
  }
  // Makes sure that enough damaged texts are still readable; otherwise the check above would
  // hardly run.
  EXPECT_GT(readable, 300);
}

}  // namespace
