/*
 * Checks the bridge between the game and its host: messages and states that come in as text, files
 * that are read through it, and the publisher's library. Broadcasts are noted as name=json, which
 * lets a test compare both content and order. Answers to requests are queued and reach listeners
 * when the main loop steps, so tests look at the notes before and after a step. The library is a
 * table of functions that a test fills with its own.
 */
#include "framework/native/native_interface.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <functional>

#include "engine/bench.h"
#include "engine/core/main_loop.h"
#include "framework/native/host_files.h"
#include "framework/native/publisher_sdk.h"

namespace zarn::Moxa::Native {
namespace {

class NativeBridge : public testing::Test {
 protected:
  Bench bench;
  const std::string folder = std::filesystem::temp_directory_path() / ("native_test_" + std::to_string(getpid()));
  const Ptr<NativeInterface> bridge = GameObject::Create()->AddComponent<NativeInterface>();

  NativeBridge() {
    HostFolders::writable = folder;
    bridge->OnNativeBroadEvent.Add([](const std::string& name, const std::string& json) { Bench::Note(name + "=" + json); });
  }
  // The function table is shared by the whole process, so it is emptied here; otherwise the
  // functions of one test would answer in the next.
  ~NativeBridge() override {
    BiliAPI::sdk = {};
    zarn::Scene::Clear();
    MainLoop::Shutdown();
    std::filesystem::remove_all(folder);
  }
};

TEST_F(NativeBridge, PassesOnWhatTheSystemTells) {
  bridge->OnSinglePayload(R"({"__broadcastName": "sdk/x", "jsonString": "{}"})");
  // A message whose name is empty or absent is dropped quietly, while text that is no JSON throws.
  bridge->OnSinglePayload(R"({"__broadcastName": "", "jsonString": "{}"})");
  bridge->OnSinglePayload(R"({"jsonString": "{}"})");
  EXPECT_THROW(bridge->OnSinglePayload("none"), JsonError);
  EXPECT_EQ(Bench::TakeNotes(), "sdk/x={}");

  // The text is split at "_" into type and strength, and parts after the second are ignored. With
  // fewer than two parts nothing is taken over: "WIFI" alone gives None and 0.
  const struct {
    const char* info;
    const char* type;
    float strength;
  } cases[] = {{"WIFI_0.75", "WIFI", 0.75f}, {"", "None", 0}, {"4G_0.5_more", "4G", 0.5f}, {"WIFI", "None", 0}};
  for (const auto& [info, type, strength] : cases) {
    bridge->OnConnectionChange(info);
    EXPECT_EQ(bridge->ConnectType, type) << info;
    EXPECT_EQ(bridge->ConnectStrength, strength) << info;
  }
  bridge->OnPowerChange("0.25");
  // A number that cannot be read leaves the previous value, 0.25, in place.
  EXPECT_THROW(bridge->OnPowerChange("much"), FormatError);
  EXPECT_EQ(bridge->Power, 0.25f);
}

TEST_F(NativeBridge, ReadsFiles) {
  const std::string file = folder + "/a/b.txt";
  IO::WriteAllBytes(file, "abcdef");
  // A length of 0 means up to the end. A length that goes too far is cut, so 9 from offset 4 gives
  // "ef", and an offset behind the end gives an empty result, unlike a missing file, which gives
  // none.
  const auto read = [&](int32_t length, int32_t offset) {
    const auto bytes = NativeInterface::External_ReadBytes(file, length, offset);
    return std::string(bytes->begin(), bytes->end());
  };
  EXPECT_EQ(read(0, 0), "abcdef");
  EXPECT_EQ(read(2, 3), "de");
  EXPECT_EQ(read(9, 4), "ef");
  EXPECT_EQ(read(1, 9), "");
  EXPECT_FALSE(NativeInterface::External_ReadBytes(folder + "/none"));
  EXPECT_THAT(NativeInterface::External_ListFile(folder), testing::ElementsAre(file));
  EXPECT_EQ(NativeInterface::External_CalculateMd5(file), "e80b5017098950fc58aad83c8c14978e");
  EXPECT_EQ(NativeInterface::External_CalculateMd5(folder + "/none"), "");
  // Paths outside the game's folders are refused by an exception that names them, even where a
  // missing file would just give an empty answer.
  for (const auto& read : std::initializer_list<std::function<void()>>{
           [] { NativeInterface::External_ReadBytes("/etc/hostname"); },
           [] { NativeInterface::External_ListFile("/etc"); },
           [] { NativeInterface::External_DoesAssetExist("/etc/hostname"); },
           [] { NativeInterface::External_CalculateMd5("/etc/hostname"); },
           [&] { bridge->External_SaveToAlbum("/etc/hostname", "saved", "failed"); },
       }) {
    EXPECT_THAT(read, testing::ThrowsMessage<IoError>(testing::HasSubstr("/etc")));
  }
}

TEST_F(NativeBridge, PackagesCannotBePatchedHere) {
  // The failure is not reported during the call but at the next step, as a broadcast like any
  // other result.
  bridge->External_PatchDiffFile("old", "diff", "new");
  EXPECT_EQ(Bench::TakeNotes(), "");
  MainLoop::Step(0.1);
  EXPECT_EQ(Bench::TakeNotes(), R"(ApkDiff/PatchDone={"result":"not supported","error":1})");
}

TEST_F(NativeBridge, PublisherSdkIsIdleWithoutItsLibrary) {
  // With an empty function table the calls do nothing, return 0 and cause no broadcast.
  BiliAPI::Init();
  EXPECT_EQ(BiliAPI::Login(), 0);
  MainLoop::Step(0.1);
  EXPECT_EQ(Bench::TakeNotes(), "");
}

TEST_F(NativeBridge, PublisherSdkIsHeardOnTheMainThread) {
  // Answers twice from within the call. The uid is 2^53 + 1, which a double cannot hold, so it is
  // passed on as text; an answer without data keeps its exact spelling, down to the space.
  BiliAPI::sdk.SDKShowLoginPanel = [](const std::string&, bool, const PublisherSdk::Callback& answer) {
    answer(R"({"data": {"uid": 9007199254740993}})", 0);
    answer(R"({"code": 1})", 0);
    return 5;
  };
  // The quote in the version must arrive escaped. Of the two answers, the one that is no JSON is
  // dropped.
  BiliAPI::sdk.SDKOpenAntinddiction = [](const std::string& info, const PublisherSdk::Callback& answer) {
    EXPECT_EQ(info, R"({"server_id": "1","channel_id": "2","ver": "3\""})");
    answer("no json", 0);
    answer("{}", 0);
    return 0;
  };
  EXPECT_EQ(BiliAPI::Login(), 5);
  BiliAPI::OpenAntinddiction("1", "2", "3\"");
  // The library has answered by now, but listeners may hear of it only from the main loop.
  EXPECT_EQ(Bench::TakeNotes(), "");
  MainLoop::Step(0.1);
  EXPECT_EQ(Bench::TakeNotes(),
            R"(sdk/onLogin={"data":{"uid":"9007199254740993"}} sdk/onLogin={"code": 1} sdk/onAccountInvalid={})");
  BiliAPI::OnInit(R"({"code": 0})", 0);
  MainLoop::Step(0.1);
  EXPECT_FALSE(MainLoop::ExitCode());
  // A failed start of the library ends the program with its code, whereas code 0 above lets it run
  // on.
  BiliAPI::OnInit(R"({"code": -1})", 0);
  MainLoop::Step(0.1);
  EXPECT_EQ(MainLoop::ExitCode(), -1);
}

}  // namespace
}  // namespace zarn::Moxa::Native
