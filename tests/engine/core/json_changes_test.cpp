/*
 * Tests WithChanges, which applies a JSON object of changes to another JSON value and returns the
 * result.
 */
#include "engine/core/json_changes.h"

#include <gtest/gtest.h>

using namespace zarn;

namespace {

TEST(JsonChanges, ChangeWhatTheyName) {
  const Json moth = Json::Parse(
      R"({"speed":2,"home":"lamp","moves":[{"Name":"fly","time":1},{"Name":"bite","at":[1,2]}],"size":{"x":1,"y":2}})");
  struct Case {
    std::string_view changes, result;
  };
  // Null removes a member and an unknown name adds one. Entries of a list are named by their
  // "Name" or their index, and "$more" appends. A list given as the change replaces the old one
  // whole.
  const Case cases[] = {
      {R"({"speed":3,"home":null,"age":5})",
       R"({"speed":3,"moves":[{"Name":"fly","time":1},{"Name":"bite","at":[1,2]}],"size":{"x":1,"y":2},"age":5})"},
      {R"({"moves":{"bite":{"at":{"0":7}},"fly":null,"$more":[{"Name":"rest"}]}})",
       R"({"speed":2,"home":"lamp","moves":[{"Name":"bite","at":[7,2]},{"Name":"rest"}],"size":{"x":1,"y":2}})"},
      {R"({"moves":[],"size":{"y":5}})", R"({"speed":2,"home":"lamp","moves":[],"size":{"x":1,"y":5}})"},
  };
  for (const Case& one : cases) EXPECT_EQ(WithChanges(moth, Json::Parse(one.changes)).Write(), one.result);
  try {
    // "byte" matches no entry, and the error must point to its line.
    WithChanges(moth, Json::Parse("{\"moves\":\n{\"byte\": {}}}"));
    FAIL();
  } catch (const JsonError& error) {
    EXPECT_EQ(error.reason, "there is no byte to change");
    EXPECT_EQ(error.position.line, 2u);
  }
}

}  // namespace
