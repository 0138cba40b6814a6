/*
 * Checks how GameSettings keeps a player's sections on disk and gives them back. Load reads the
 * file of the current account; when an object with defaults is handed in later, saved values of
 * the same version are copied into it. Save also notices that the account has changed, so the
 * tests switch players by changing the account and calling Save. The fixture fills static hooks
 * and tables and clears them at its end.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "config/messages.h"
#include "config/table_files.h"
#include "engine/bench.h"
#include "framework/asset/asset_hooks.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"
#include "host/settings/settings_manager.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

class Settings : public testing::Test {
 protected:
  Settings() {
    Own<TableFiles> tables = MakeOwn<TableFiles>();
    tables->files = {{"LanguageSettings", ""}, {"i18n", ""}};
    XlsxReader::XlsxLoaderCenter::Initialize(std::move(tables));
    Moxa::Native::HostFolders::writable = folder;
    Moxa::Asset::getAccountId = [this] { return account; };
    GameObject::Create("Assets")->AddComponent<Moxa::Asset::AssetManager>();
  }
  ~Settings() override {
    // This hook captures the fixture, so it must not outlive it.
    Moxa::Asset::getAccountId = nullptr;
    XlsxReader::XlsxLoaderCenter::ForgetTables();
    XlsxReader::XlsxLoaderCenter::Initialize(nullptr);
    fs::remove_all(folder);
  }
  // Reads the file of the current account; a missing one gives an empty string.
  std::string File() const {
    std::ostringstream text;
    text << std::ifstream(folder / account / "Settings/GameSettings").rdbuf();
    return text.str();
  }
  static Ref<CameraSettings> Camera(uint32_t version, int32_t shakeLevel) {
    const auto camera = MakeRef<CameraSettings>();
    camera->version = version;
    camera->shakeLevel = shakeLevel;
    return camera;
  }

  Bench bench;
  const fs::path folder = fs::temp_directory_path() / ("settings_test_" + std::to_string(getpid()));
  std::string account = "7";
};

TEST_F(Settings, SavedOnesOfTheSameVersionReturn) {
  GameSettings first;
  EXPECT_FALSE(first.Load());
  first.SetCameraSettings(Camera(3, 1));
  first.SetMiscSettings(MakeRef<MiscSettings>());
  EXPECT_EQ(first.miscSettings->language, "enu");
  EXPECT_TRUE(first.miscSettings->AutoSummonLight());
  first.miscSettings->SetAutoSummonLight(false);
  first.cameraSettings->SetShakeStrength(0.35f);
  first.Save();
  // A section that nobody has set is written as null.
  EXPECT_THAT(File(), testing::AllOf(HasSubstr("\"shakeLevel\": 4"), HasSubstr("\"3526\": 0"),
                                     HasSubstr("\"audioSettings\": null"), testing::Not(HasSubstr("$type"))));

  GameSettings second;
  ASSERT_TRUE(second.Load());
  const Ref<CameraSettings> camera = Camera(3, 2);
  second.SetCameraSettings(camera);
  // Handing in the same object again must not take the values just loaded for its defaults:
  // RestoreField below still returns to 2, not 4.
  second.SetCameraSettings(camera);
  EXPECT_EQ(camera->shakeLevel, 4);
  camera->RestoreField("shakeLevel");
  EXPECT_EQ(camera->shakeLevel, 2);
  camera->MaxZLevel = 1;
  camera->Restore();
  EXPECT_EQ(camera->MaxZLevel, 9);
  camera->RestoreField("shake");
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("can't find field shake in class CameraSettings"));
  second.SetMiscSettings(MakeRef<MiscSettings>());
  EXPECT_FALSE(second.miscSettings->AutoSummonLight());
  EXPECT_THAT(second.IncompatibleSettingsList, ElementsAre());

  GameSettings newer;
  newer.Load();
  // Version 4 doesn't match the saved 3, so the section keeps its own values and is listed by
  // name.
  newer.SetCameraSettings(Camera(4, 2));
  EXPECT_EQ(newer.cameraSettings->shakeLevel, 2);
  EXPECT_THAT(newer.IncompatibleSettingsList, ElementsAre("CameraSettings"));
}

TEST_F(Settings, BelongToOnePlayer) {
  GameSettings settings;
  settings.Load();
  settings.SetCameraSettings(Camera(1, 1));
  settings.cameraSettings->shakeLevel = 5;
  settings.Save();
  const std::string saved = File();
  account = "8";
  // The first Save after the change of account must not carry the 5 over: it was already saved for
  // player 7, so player 8 gets the default of 1. Going back to 7 brings the 5 again.
  settings.Save();
  EXPECT_EQ(settings.cameraSettings->shakeLevel, 1) << "a new player begins with the defaults";
  settings.cameraSettings->shakeLevel = 3;
  settings.Save();
  account = "7";
  EXPECT_EQ(File(), saved);
  settings.Save();
  EXPECT_EQ(settings.cameraSettings->shakeLevel, 5);
  account = "";
  settings.Save();
  EXPECT_FALSE(settings.Load());
}

TEST_F(Settings, KeepWhatTheNewPlayerChanged) {
  GameSettings settings;
  settings.Load();
  settings.SetCameraSettings(Camera(1, 1));
  settings.Save();
  account = "8";
  // Unlike in the test above, this change is made after the switch and isn't saved yet, so it
  // counts as the new player's and is kept.
  settings.cameraSettings->shakeLevel = 3;
  settings.Save();
  EXPECT_EQ(settings.cameraSettings->shakeLevel, 3);
  EXPECT_THAT(File(), HasSubstr("\"shakeLevel\": 3"));
  const std::string saved = File();

  account = "";  // nobody has signed in yet
  GameSettings early;
  EXPECT_FALSE(early.Load());
  early.SetCameraSettings(Camera(1, 1));
  account = "8";
  // The section was set with its defaults while no account was known. This Save has to take player
  // 8's saved 3 instead of writing the defaults over it.
  early.Save();
  EXPECT_EQ(File(), saved);
  EXPECT_EQ(early.cameraSettings->shakeLevel, 3);
}

TEST_F(Settings, ThatCantBeReadAreNotWrittenOver) {
  GameSettings first;
  first.SetCameraSettings(Camera(1, 5));
  first.Save();
  const fs::path file = folder / "7/Settings/GameSettings";
  for (const char* name : {"GameSettings", "GameSettings.copy"}) {  // neither of the two can be read
    fs::remove(file.parent_path() / name);
    // A link to itself exists but can't be opened, which sets it apart from a missing file. The
    // later Save moves it aside under .damaged before it writes anew.
    fs::create_symlink(name, file.parent_path() / name);
  }
  GameSettings second;
  EXPECT_FALSE(second.Load()) << "the start goes on";
  second.SetCameraSettings(Camera(1, 2));
  second.Save();
  EXPECT_TRUE(fs::is_symlink(file.string() + ".damaged"));
  EXPECT_THAT(File(), HasSubstr("\"shakeLevel\": 2"));
}

// Its owner may come after the player has changed.
TEST_F(Settings, OfAnotherPlayerWaitForTheirOwner) {
  GameSettings first;
  first.SetCameraSettings(Camera(1, 5));
  first.Save();
  account = "8";
  GameSettings second;
  second.Load();
  second.Save();
  account = "7";
  // This brings in player 7's camera section while no camera object has been handed in. The switch
  // to 8 must not apply it, and coming back to 7 must still find it, so that the object set at the
  // end receives the 5.
  second.Save();
  account = "8";
  second.Save();
  EXPECT_FALSE(second.cameraSettings);
  account = "7";
  second.Save();
  second.SetCameraSettings(Camera(1, 2));
  EXPECT_EQ(second.cameraSettings->shakeLevel, 5);
}

TEST_F(Settings, SavedMapsTakeThePlaceOfDefaults) {
  const auto misc = [](const char* style) {
    const auto section = MakeRef<MiscSettings>();
    section->styleSettings[style] = 2;
    return section;
  };
  GameSettings first;
  first.SetMiscSettings(misc("chosen"));
  first.Save();
  GameSettings second;
  second.Load();
  second.SetMiscSettings(misc("default"));
  // The saved map replaces the default one; merging would leave two entries.
  EXPECT_EQ(second.miscSettings->styleSettings.size(), 1u);
  EXPECT_TRUE(second.miscSettings->styleSettings.Find("chosen"));
}

TEST_F(Settings, BrokenFilesCountAsNone) {
  fs::create_directories(folder / "7/Settings");
  std::ofstream(folder / "7/Settings/GameSettings") << "{oops";
  GameSettings settings;
  EXPECT_FALSE(settings.Load());
}

TEST_F(Settings, OfInputTellWhatTheyAre) {
  const auto hear = [](const char* name) {
    return [name](bool isOn) { Bench::Note(name + std::string(isOn ? "+" : "-")); };
  };
  const auto listen = [&](InputSettings& input) {
    input.OnShowHealthFlaskChanged.Add(hear("flask"));
    input.OnShowTouchWithControllerChanged.Add(hear("touch"));
    input.OnActorSpecializedDeadZoneChanged.Add(hear("zone"));
  };
  GameSettings first;
  first.SetInputSettings(MakeRef<InputSettings>());
  listen(*first.inputSettings);
  first.inputSettings->SetShowTouchWithController(true);
  // The setter tells its listeners even when the value stays the same.
  first.inputSettings->SetShowTouchWithController(true);
  first.inputSettings->SetCrouchByStick(false);
  EXPECT_EQ(Bench::TakeNotes(), "touch+ touch+");
  first.Save();
  EXPECT_THAT(File(), testing::Not(HasSubstr("Changed")));
  EXPECT_THAT(File(), testing::Not(HasSubstr("CrouchByStick")));

  GameSettings second;
  second.Load();
  const auto input = MakeRef<InputSettings>();
  // Listening starts before the section is handed in, since the values are announced at that
  // moment, including those that the first settings never changed.
  listen(*input);
  second.SetInputSettings(input);
  EXPECT_EQ(Bench::TakeNotes(), "flask- touch+ zone-");
  EXPECT_FALSE(input->CrouchByStick());
}

TEST(CameraSettings, ZoomDependsOnTheScreen) {
  CameraSettings camera;
  camera.breedFightZLevel = 7;
  camera.breedZLevelMobileAvailables = {{1, 2}};
  EXPECT_EQ(camera.BreedFightZLevel(), 2) << "without a battle's camera";
  // The aspect is static, so it is set back at the end to keep it from other tests. At 1.8 the
  // level is 1 instead of 2, and an index of 1 falls back to breedFightZLevel, the 7 set above.
  CameraSettings::battleCameraAspect = 1.8f;
  EXPECT_EQ(camera.BreedFightZLevel(), 1);
  camera.breedFightZLevelMobileIdx = 1;
  EXPECT_EQ(camera.BreedFightZLevel(), 7);
  CameraSettings::battleCameraAspect = -1;
}

TEST_F(Settings, VoicesTakeTheLanguageOfTheGameOnce) {
  using Moxa::Native::HostInfo;
  const std::string before = HostInfo::systemLanguage;
  const auto row = [](const std::string& language) {
    return ProtoExtension::FromJson("LanguageSettings", R"({"language": ")" + language + R"("})");
  };
  Own<TableFiles> tables = MakeOwn<TableFiles>();
  tables->files = {{"LanguageSettings", TableOf(*row("Japanese"), *row("ChineseSimplified"), *row("German"))}, {"i18n", ""}};
  // The fixture has already installed empty tables, so they are forgotten before the new rows come
  // in.
  XlsxReader::XlsxLoaderCenter::ForgetTables();
  XlsxReader::XlsxLoaderCenter::Initialize(std::move(tables));
  // German has a row and unknown has none, yet both end with the voice enu.
  for (const auto& [language, voice] :
       {std::pair("Japanese", "jpn"), {"ChineseSimplified", "chs"}, {"German", "enu"}, {"unknown", "enu"}}) {
    HostInfo::systemLanguage = language;
    const auto audio = MakeRef<Moxa::Sonavox::AudioSettings>();
    audio->VoiceList = {{"VOICE", "none"}};
    audio->VolumeList = {{"VOICE", 0}, {"SFX", 0.5f}};
    audio->NeedAutoDetect = true;
    GameSettings settings;
    // Detection happens here. It raises a voice volume of 0 to 1 and leaves SFX alone, and it
    // happens once, so the later Init respects the choice of none.
    settings.SetAudioSettings(audio);
    EXPECT_EQ(audio->GetVoice("VOICE"), voice) << language;
    EXPECT_EQ(audio->GetVolume("VOICE"), 1);
    EXPECT_EQ(audio->GetVolume("SFX"), 0.5f);
    audio->SetVoice("VOICE", "none");
    audio->Init();
    EXPECT_EQ(audio->GetVoice("VOICE"), "none") << "the player has chosen";
  }
  HostInfo::systemLanguage = before;
}

}  // namespace
}  // namespace zarn
