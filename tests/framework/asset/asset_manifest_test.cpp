/*
 * Checks the manifest that lists assets, their dependencies and their GUIDs, in its text form and
 * as two kinds of records. A sample is read and turned into the other forms and back, and must
 * come out as the same text. The rest settles which name wins among doubled or differently spelled
 * ones, and that malformed input throws.
 */
#include "framework/asset/asset_manifest.h"

#include <gtest/gtest.h>

namespace zarn::Moxa::Asset {
namespace {

// Names come first and are then referred to by index from 0. In the second block "0" with the
// indented "1" says that icons depends on the font. In the third the indented line is a GUID of
// asset 0. Indented lines don't count in N.
constexpr const char* sample =
    "FastManifest V3\nN:3\nui/atlas/icons\nui/font/main\ndata/configjson/gameconstconfig\nN:3\n0\n 1\n1\n2\nN:1\n0\n"
    " 0123456789abcdef0123456789abcdef\n----\n";

TEST(AssetManifest, ReadsWhatItWrites) {
  const AssetManifest manifest(sample);
  EXPECT_EQ(manifest.ToString(), sample);
  EXPECT_EQ(*manifest.GetLowerCase("UI/Atlas/Icons"), "ui/atlas/icons");
  EXPECT_EQ(manifest.GetDependencies("ui/atlas/icons")->at(0), "ui/font/main");
  EXPECT_TRUE(manifest.GetDependencies("ui/font/main")->empty());
  EXPECT_EQ(*manifest.GetRefPath(Guid::Parse("0123456789abcdef0123456789abcdef")), "ui/atlas/icons");
  EXPECT_EQ(manifest.GetLowerCase("ui"), nullptr);
  std::string windows = sample;
  // The step of 2 passes the "\r\n" just written. A smaller one would find the same "\n" again and
  // never end.
  for (size_t at = 0; (at = windows.find('\n', at)) != std::string::npos; at += 2) windows.replace(at, 1, "\r\n");
  EXPECT_EQ(AssetManifest("\xEF\xBB\xBF" + windows).ToString(), sample);
}

TEST(AssetManifest, HasRecordsForTools) {
  const AssetManifestJson records = AssetManifest(sample).ToAssetManifestJson();
  EXPECT_EQ(AssetManifest(records).ToString(), sample);
  const ZippedManifestJson zipped(records);
  EXPECT_TRUE(zipped.IsValid());
  EXPECT_EQ(zipped.StringPack.size(), 3u);
  EXPECT_EQ(AssetManifest(zipped).ToString(), sample);

  AssetManifestJson doubled = records;
  // A GUID that comes twice keeps its first path, and language parts are dropped:
  // "ui/i18n/en/logo" becomes "ui/logo".
  doubled.GuidEntries.push_back({doubled.GuidEntries[0].Guids, "ui/i18n/en/other"});
  doubled.GuidEntries.push_back({{"ffffffffffffffffffffffffffffffff"}, "ui/i18n/en/logo"});
  const AssetManifest manifest(doubled);
  EXPECT_EQ(*manifest.GetRefPath(Guid::Parse("0123456789abcdef0123456789abcdef")), "ui/atlas/icons");
  EXPECT_EQ(*manifest.GetRefPath(Guid::Parse("ffffffffffffffffffffffffffffffff")), "ui/logo");
  EXPECT_EQ(ZippedManifestJson({{{"ui/a", {}}, {"UI/A", {}}}, {}}).StringPack.size(), 1u);
  const AssetManifestJson spelled =
      AssetManifest(AssetManifestJson{{{"a", {"UI/Font"}}, {"ui/font", {"A"}}}, {}}).ToAssetManifestJson();
  EXPECT_EQ(spelled.Entries[1].Asset, "UI/Font") << "as where it came first";
  EXPECT_EQ(spelled.Entries[1].Dependencies[0], "a");
  // Unlike a GUID, an asset may not be listed twice.
  doubled.Entries.push_back(doubled.Entries[0]);
  EXPECT_THROW(AssetManifest{doubled}, DuplicateKeyError);
}

TEST(AssetManifest, RefusesWhatIsMalformed) {
  const auto changed = [](std::string_view from, std::string_view to) {
    std::string text = sample;
    return text.replace(text.find(from), from.size(), to);
  };
  try {
    AssetManifest("FastManifest V2\nN:5\n");
    ADD_FAILURE();
  } catch (const FormatError& error) {
    EXPECT_STREQ(error.what(), "invalid input with FastManifest V2\nN:5...");
  }
  // With three names the indexes end at 2, so 3 is out of range. In the third change, "1" repeats
  // an entry.
  EXPECT_THROW(AssetManifest(changed("\n2\nN:1", "\n3\nN:1")), IndexError);
  EXPECT_THROW(AssetManifest(changed("\n2\nN:1", "\nx\nN:1")), FormatError);
  EXPECT_THROW(AssetManifest(changed("\n2\nN:1", "\n1\nN:1")), DuplicateKeyError);
  EXPECT_THROW(AssetManifest(changed("N:3\nui", "N:x\nui")), FormatError);
  // Begins right behind the first line, which is 16 characters long, and cuts the text at every
  // length until just the end mark and the line break before it are lacking.
  for (size_t size = 16; size + 5 < std::string_view(sample).size(); ++size) {
    EXPECT_THROW(AssetManifest(std::string_view(sample).substr(0, size)), Error) << size;
  }
}

}  // namespace
}  // namespace zarn::Moxa::Asset
