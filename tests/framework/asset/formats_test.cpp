/*
 * Pins hashes, ids and file encodings to fixed values, and tries the file helpers on real files.
 * The second test builds on its own steps: it makes one folder, copies it in two ways and then
 * uses the folder itself as a wrong target.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/core/log.h"
#include "engine/core/lz4.h"
#include "engine/core/text.h"
#include "framework/asset/asset_manifest.h"
#include "framework/asset/io_util.h"
#include "framework/asset/keyed_file.h"
#include "framework/native/host_files.h"
#include "framework/text_hash.h"

namespace zarn::Moxa::Asset {
namespace {

// Files of players and bundles of earlier releases depend on these: what is expected here must never change.
TEST(Formats, StayReadable) {
  EXPECT_EQ(CalculateHash(""), 0x50C5D1Fu);
  EXPECT_EQ(CalculateHash("图标/sword"), 0xFD24AB1Cu);
  EXPECT_EQ(Guid::OfPath("UI/Icons").ToString(), "8fca10de21500b7a0e272cfd5e9c6aa3");
  const auto hex = [](const std::string& bytes) { return ToHex(std::vector<uint8_t>(bytes.begin(), bytes.end())); };
  EXPECT_EQ(hex(KeyedFile::EncodeBytes("do re mi", CalculateHash("note"))), "4d6f7861632ba10021a11f6e");

  const std::string text = "do re mi do re mi do re mi do re mi";
  // A stream kept as bytes has to unpack to the text. Of what CompressLz4 makes, just the first
  // four bytes are compared, so its packing may change as long as old streams stay readable.
  const std::vector<uint8_t> packed =
      *FromHex("04224d186c40230000000000000061130000009f646f207265206d6920090002507265206d6900000000a4da53cf");
  EXPECT_EQ(DecompressLz4(std::string(packed.begin(), packed.end())), text);
  EXPECT_EQ(hex(CompressLz4(text)).substr(0, 8), "04224d18");
}

TEST(IOUtil, KnowsFiles) {
  using Core::IOUtil;
  const std::string folder = "/dev/shm/io_test_" + std::to_string(getpid()), file = IOUtil::FilePathCombine(folder, "empty");
  Native::HostFolders::writable = "/dev/shm";
  EXPECT_FALSE(IOUtil::CalculateFileChecksum(file));
  // Nothing has made the folder yet, so this call has to create it along with the file.
  Native::IO::WriteAllBytes(file, "");
  EXPECT_EQ(ToHex(*IOUtil::CalculateFileChecksum(file)), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_TRUE(IOUtil::FileExists(file) && !IOUtil::FileExists(folder) && IOUtil::FolderExists(folder));
  Native::HostFolders::package = folder;
  EXPECT_TRUE(IOUtil::IsInternalStreamingPath(file));
  EXPECT_FALSE(IOUtil::IsInternalStreamingPath("/elsewhere"));

  Native::IO::WriteAllBytes(folder + "/deep/er/file", "x");
  const std::string copy = folder + "_copy";
  // With false the files directly in the folder are copied and its subfolders are left out:
  // "empty" arrives, "deep" does not. The copy after it goes into a target that already holds
  // "empty" and has to accept that.
  Native::IO::CopyDirectory(folder, copy, false);
  EXPECT_TRUE(IOUtil::FileExists(copy + "/empty") && !IOUtil::FolderExists(copy + "/deep"));
  Native::IO::CopyDirectory(folder, copy);
  EXPECT_EQ(Native::IO::ReadAllBytes(copy + "/deep/er/file"), "x");
  EXPECT_THROW(Native::IO::CopyDirectory(folder + "/none", copy), IoError);

  // A folder is no place for a file.
  std::string log;
  const LogSink before = SetLogSink(
      [&](LogLevel, std::string_view tag, std::string_view text) { log += std::string(tag) + ": " + std::string(text); });
  // The failed write is reported in the log and does not throw. The earlier sink is put back right
  // after it, because this one refers to a local string.
  KeyedFile::WriteString(folder, "x", 1);
  SetLogSink(before);
  EXPECT_EQ(log, "IO: IoError: " + folder + " is a directory.");
  EXPECT_FALSE(KeyedFile::ReadString(folder, 1));
  for (const std::string& old : {folder, copy}) std::filesystem::remove_all(old);
}

}  // namespace
}  // namespace zarn::Moxa::Asset
