#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <set>
#include <sstream>

#include "config/script_table.h"
#include "engine/core/type.h"

// What scripts and authored data can't reach is written down beside the headers of each room, so that a
// gap is seen when it appears. ACCEPT=1 ./test type_table writes the lists anew.

namespace zarn {
namespace {

std::string Read(const std::string& path) {
  std::ostringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

TEST(SkippedMembers, AreThoseThatEachRoomLists) {
  XlsxReader::ExposeTables();  // as each program does when it starts
  std::set<std::string> rooms;
  for (const Type* type : AllTypes()) rooms.emplace(type->room);
  for (const std::string& room : rooms) {
    const std::string path = "src/" + room + "/skipped_members.txt";
    std::string found;
    for (const std::string& line : SkippedMembers(room)) found += line + "\n";
    if (std::getenv("ACCEPT") != nullptr) {
      if (found != Read(path)) std::ofstream(path) << found;
    } else {
      EXPECT_EQ(Read(path), found) << path << "; if the new list is right: ACCEPT=1 ./test type_table";
    }
  }
}

// Two classes of one name would hide each other from scripts and data.
TEST(TypeTable, FullNamesAreUnique) {
  std::set<std::string_view> names;
  for (const Type* type : AllTypes()) EXPECT_TRUE(names.insert(type->fullName).second) << type->fullName;
}

}  // namespace
}  // namespace zarn
