/*
 * Publishes updates on a local web peer and checks that the client fetches, installs and uses
 * them. MakeArchive packs one asset into a bundle and a zip, Publish uploads the zips with a list
 * that describes them, and the reset makes the game look for updates again. The tests then follow
 * the log and the top window to the next login, and read a text or a table value there. Damaged
 * archives and a host that cannot be reached must not keep the game from its login.
 */
#include <gmock/gmock.h>
#include <zip.h>

#include "app/battle/spawn/monster_attr_conf_cache.h"
#include "app/client/play.h"
#include "config/table_files.h"
#include "config/xlsx_fixed_point/monster_attr_config.h"
#include "engine/assets/bundle_format.h"
#include "engine/core/text.h"
#include "framework/locale/localization_manager.h"
#include "framework/patch/checksums.h"
#include "net/rest/rest_manager.h"
#include "net/rest/rest_request.h"
#include "net/web_peer.h"

namespace zarn {
namespace {

class Updates : public testing::Test {
 protected:
  void Upload(const std::string& path, const std::string& content) {
    const auto rest = Moxa::Network::Rest::RestManager::Instance();
    rest->GetService("upload")->Url = peer.Url("/files/" + path + "?x=");
    const std::vector<uint8_t> bytes(content.begin(), content.end());
    // The content goes up uncompressed, as the very bytes the list describes. Until keeps the
    // client going while the transfer runs.
    const auto transfer = rest->ResourceAt("upload", "")->SetAllowCompress(false)->PerformAsync("PUT", bytes);
    play.Until([&] { return transfer.IsCompleted(); });
  }
  // Offers these archives and begins the game anew.
  void Publish(const std::vector<std::string>& archives) {
    Json entries = Json::List();
    for (const std::string& bytes : archives) {
      // The name comes from the number of entries so far: "/0.zip", then "/1.zip".
      const std::string name = "/" + std::to_string(entries.Size()) + ".zip", file = play.folder / "archive";
      // The checksum is taken from a file, so the bytes are written to one first. Length and
      // checksum fit even bytes that are no zip, so such an entry only fails when it is unpacked.
      Moxa::Native::IO::WriteAllBytes(file, bytes);
      Upload("good" + name, bytes);
      entries.Add(Json::Object({{"url", name},
                                {"length", bytes.size()},
                                {"version", 2},
                                {"checksum", static_cast<int32_t>(Moxa::Asset::Crc32OfFile(file))}}));
    }
    const Json server = Json::Object({{"cdn", peer.Url("/files/good")}, {"weight", 1}});
    const Json patch = Json::Object({{"normal", entries}, {"cdn", Json::Object({{"cdnWeight", Json::List({server})}})}});
    const Json data = Json::Object({{"patch", patch}});
    // The list goes up after the archives it names, and the game is reset last, so it finds
    // everything in place.
    Upload("service/patch/", Json::Object({{"message", Json::Object({{"data", data}})}}).Write());
    play.Script("require('lib/files').game().set('UpdateHost', '" + peer.Url("/files/service//") + "')");
    play.Script("CS.GameGlobal.Instance.ResetGame()");
  }
  // An archive with one bundle: the English texts, of which one is new.
  std::string MakeArchive() {
    const std::string text = "Welcome back", key = "login.start";
    // Gives the four bytes of a number as they lie in memory. The table is the hash of the key,
    // the length and the text: 4 + 4 + 12 = 20 bytes for "Welcome back".
    const auto number = [](uint32_t value) { return std::string(reinterpret_cast<const char*>(&value), sizeof value); };
    const std::string table =
        number(Localization::LocalizationManager::CalculateTagHash(key)) + number(static_cast<uint32_t>(text.size())) + text;
    return MakeArchive("data/localization/localization_enu", {"Strings", "localization_enu", table});
  }
  std::string MakeArchive(const std::string& path, const BundleContent::Entry& asset) {
    const std::string bundle = BundleContent{path, {asset}}.Write();
    const std::string file = std::filesystem::temp_directory_path() / ("update_" + std::to_string(getpid()) + ".zip");
    // ZIP_CREATE opens a file that is already there, so a leftover would bring its old entries
    // along. The process id keeps test processes that run side by side apart.
    std::filesystem::remove(file);
    zip_t* archive = zip_open(file.c_str(), ZIP_CREATE, nullptr);
    // libzip does not copy this buffer and reads it only in zip_close, so bundle must live until
    // then.
    zip_file_add(archive, ("AssetBundle/" + path + ".ab").c_str(),
                 zip_source_buffer(archive, bundle.data(), bundle.size(), 0), 0);
    EXPECT_EQ(zip_close(archive), 0);
    const std::string bytes = Moxa::Native::IO::ReadAllBytes(file).value();
    std::filesystem::remove(file);
    return bytes;
  }
  std::string StartText() {
    // Reads the label from whatever window is on top, so the login must be there before the call.
    return play.Script<std::string>(
        "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Start/Label').GetComponent(CS.Text).text");
  }
  void WaitForLogin() {
    play.Until([] { return Play::TopWindow() == "Login"; });
  }

  WebPeer& peer = WebPeer::Get();
  Play play;
};

TEST_F(Updates, BringNewContentBeforeTheLogin) {
  WaitForLogin();
  EXPECT_EQ(StartText(), "Start");
  Publish({MakeArchive()});
  play.Until([] { return Play::TopWindow() == "Update"; });
  play.Until([&] { return play.log.find("Patch/UnzipProgress 1") != play.log.npos; });
  // After unpacking, the windows go away before the login comes. Waiting for none first makes sure
  // that the login seen next is a new one.
  play.Until([] { return Play::TopWindow().empty(); });
  WaitForLogin();
  EXPECT_EQ(StartText(), "Welcome back");

  // Nothing is expected to answer at this host, so the fetch fails and the game must go on to the
  // login.
  play.Script("require('lib/files').game().set('UpdateHost', 'http://127.0.0.1:1/')");
  play.Script("CS.GameGlobal.Instance.ResetGame()");
  play.Until([&] { return play.log.find("The game goes on without updates") != play.log.npos; });
  EXPECT_THAT(play.TakeErrors(), testing::HasSubstr("Remote fetch failed"));
  WaitForLogin();
}

// The old texts are in memory, the new ones on the disk.
TEST_F(Updates, BeginTheGameAnewWhenOnlyAPartCanBeInstalled) {
  WaitForLogin();
  // The second entry is listed correctly but cannot be unpacked. The first is installed by then,
  // so the game starts again and shows its text.
  Publish({MakeArchive(), "no archive"});
  play.Until([&] { return play.log.find("Only a part of the update is installed") != play.log.npos; });
  play.Until([&] { return play.log.find("The game goes on without updates") != play.log.npos; });
  WaitForLogin();
  EXPECT_EQ(StartText(), "Welcome back");
  EXPECT_THAT(play.TakeErrors(), testing::HasSubstr("UnzipPatches item failed"));
}

// Foes are as strong as the new table says, although the old one was in use.
TEST_F(Updates, ReplaceTablesThatWereRead) {
  WaitForLogin();
  const auto& foes = XlsxFixedPoint::Xlsx::MonsterAttrConfigFixedPoint();
  const auto foe = foes[0];
  // Asks the cache afresh at each call. The first call, before the update, makes sure that the old
  // value has been read.
  const auto life = [&] { return MonsterAttrConfCache::Instance()->GetMonsterAttr(foe->Id(), foe->Level())->Hp(); };
  const Fp before = life();
  // Doubled only while the table is written out, then set back. The running game keeps the old
  // value, so the double can only come from the update.
  foe->SetHp(before * Fp(2));
  const std::string name = "MonsterAttrConfigFixedPointWrap", table = TableOf(foes.MessageAt(0));
  foe->SetHp(before);
  // The path of the bundle is in lower case, while the asset in it keeps the spelling of its name.
  Publish({MakeArchive("data/xlsxfixed/" + ToLower(name), {"Text", name, table})});
  play.Until([] { return Play::TopWindow() == "Update"; });
  WaitForLogin();
  EXPECT_EQ(life(), before * Fp(2));
}

}  // namespace
}  // namespace zarn
