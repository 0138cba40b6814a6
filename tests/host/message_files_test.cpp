/*
 * Saves one protobuf message to a temporary file and loads it again, then repeats the load on a
 * cut file and the save on a path that is a directory.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/bench.h"
#include "framework/proto/pb_file_helper.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn::Moxa::Proto {
namespace {

TEST(MessageFiles, HoldOneMessage) {
  using orvane::zarn::world::UserSummary;
  Bench bench;
  const std::string folder = std::filesystem::temp_directory_path() / ("messages_test_" + std::to_string(getpid()));
  const std::string file = folder + "/user";
  EXPECT_FALSE(PBFileHelper::Load<UserSummary>(file));
  UserSummary user;
  user.set_userid("7");
  user.set_name("图标");
  PBFileHelper::Save(user, file);
  EXPECT_TRUE(AreEqual(*PBFileHelper::Load<UserSummary>(file), user));
  EXPECT_EQ(std::filesystem::file_size(file), user.ByteSizeLong());
  // Five bytes hold the id but not the name, whose two characters alone take six bytes in UTF-8.
  // The load logs an error and still returns what it could read.
  std::filesystem::resize_file(file, 5);
  EXPECT_EQ(PBFileHelper::Load<UserSummary>(file)->userid(), "7") << "what stood before the cut";
  EXPECT_NE(bench.TakeErrors(), "");
  EXPECT_THROW(PBFileHelper::Save(user, folder), IoError);
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace zarn::Moxa::Proto
