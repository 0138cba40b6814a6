#include "framework/native/native_interface.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/json.h"
#include "engine/core/main_loop.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "framework/native/game_files.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"
#include "framework/native/publisher_sdk.h"
#include "framework/patch/checksums.h"
#include "framework/text_hash.h"

namespace zarn::Moxa::Native {

namespace fs = std::filesystem;

namespace {

float ReadNumber(std::string_view text) {
  const std::optional<float> number = ParseFloat(text);
  if (!number) throw FormatError("no number: " + std::string(text));
  return *number;
}

std::string ReadText(const fs::path& file) {
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  return std::string(Trim(text.view()));
}

// The best link, as the system of a phone tells it: "WIFI_0.8"; empty without any.
std::string ReadConnection() {
  std::error_code ignored;
  std::string found;
  for (const fs::directory_entry& link : fs::directory_iterator("/sys/class/net", ignored)) {
    if (link.path().filename() == "lo" || ReadText(link.path() / "operstate") != "up") continue;
    if (!fs::exists(link.path() / "wireless", ignored)) return "ETHERNET_1";
    constexpr float best = 70;  // of the link's quality, the second number behind the name
    const std::string all = ReadText("/proc/net/wireless"), name = link.path().filename().string() + ":";
    const size_t start = all.find(name);
    const auto numbers = Split(all.substr(start == all.npos ? all.size() : start + name.size()), " ", EmptyPieces::Drop);
    const std::optional<float> quality = numbers.size() > 1 ? ParseFloat(TrimEnd(numbers[1], ".")) : std::nullopt;
    found = "WIFI_" + Format("{0:F2}", std::clamp(quality.value_or(best) / best, 0.0f, 1.0f));
  }
  return found;
}

std::string PicturesFolder() {
  const char* home = std::getenv("HOME");
  return std::string(home == nullptr ? "." : home) + "/Pictures/zarn";
}

}  // namespace

void NativeInterface::InitSingleton() {
  SingletonBehaviour::InitSingleton();
  BiliAPI::Init();
}

void NativeInterface::Update() {
  constexpr double pause = 10;
  if (FrameTime::realtimeSinceStartup < nextLook) return;
  nextLook = FrameTime::realtimeSinceStartup + pause;
  const auto look = MainLoop::RunOnWorker([] { return std::pair(External_CheckPower(), ReadConnection()); });
  look.Then([self = Ptr<NativeInterface>(this)](const Task<std::pair<float, std::string>>& look) {
    if (!self || !look.IsDone()) return;
    const auto& [power, connection] = look.Result();
    self->Power = power;
    self->OnConnectionChange(connection);
  });
}

void NativeInterface::BroadcastNativeEvent(const std::string& name, const std::string& json) {
  if (!name.empty()) OnNativeBroadEvent.Raise(name, json);
}

void NativeInterface::BroadcastLater(std::string name, std::string json) {
  MainLoop::Post([self = Ptr<NativeInterface>(this), name = std::move(name), json = std::move(json)] {
    if (self) self->BroadcastNativeEvent(name, json);
  });
}

int32_t NativeInterface::Publisher() {
  if (m_publisher < 0) m_publisher = External_GetPublisher();
  return m_publisher;
}

void NativeInterface::OnSinglePayload(const std::string& jsonString) {
  const Json payload = Json::Parse(jsonString);
  BroadcastNativeEvent(payload["__broadcastName"].ToText(), payload["jsonString"].ToText());
}

void NativeInterface::OnPowerChange(const std::string& floatValue) { Power = ReadNumber(floatValue); }

void NativeInterface::OnConnectionChange(const std::string& info) {
  const std::vector<std::string_view> parts = Split(info, "_");
  const bool isConnected = parts.size() > 1;
  ConnectType = isConnected ? parts[0] : "None";
  ConnectStrength = isConnected ? ReadNumber(parts[1]) : 0;
}

std::string NativeInterface::External_SecureDataPath() { return IO::GetWritablePath(); }
std::string NativeInterface::External_ExternalAssetPath() { return HostFolders::persistent; }
std::string NativeInterface::External_ShareFilesDir() { return HostFolders::persistent; }
std::string NativeInterface::External_GetSourcePath() { return HostFolders::package; }
bool NativeInterface::External_DoesAssetExist(const std::string& assetPath) { return IO::Exists(FileToRead(assetPath)); }

bool NativeInterface::External_DoesFolderExist(const std::string& path) {
  std::error_code ignored;
  return fs::is_directory(FileToRead(path), ignored);
}

std::optional<Bytes> NativeInterface::External_ReadBytes(const std::string& assetPath, int32_t length, int32_t offset) {
  const std::optional<std::string> content = IO::ReadAllBytes(FileToRead(assetPath));
  if (!content) return std::nullopt;
  const size_t start = std::min(content->size(), static_cast<size_t>(std::max(offset, 0)));
  const size_t rest = content->size() - start;
  const size_t count = length > 0 ? std::min(rest, static_cast<size_t>(length)) : rest;
  const auto first = content->begin() + static_cast<ptrdiff_t>(start);
  return Bytes(first, first + static_cast<ptrdiff_t>(count));
}

std::string NativeInterface::External_FilePathCombine(const std::string& path, const std::string& path2) {
  return fs::path(path) / path2;
}

std::vector<std::string> NativeInterface::External_ListFile(const std::string& root) {
  std::vector<std::string> files;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(FileToRead(root))) {
    if (entry.is_regular_file()) files.push_back(entry.path());
  }
  std::sort(files.begin(), files.end());
  return files;
}

int32_t NativeInterface::External_GetAssetHash(const std::string& path) {
  return static_cast<int32_t>(Asset::Crc32OfFile(FileToRead(path)));
}
std::string NativeInterface::External_CalculateMd5(const std::string& path) { return Asset::Md5OfFile(FileToRead(path)); }

int64_t NativeInterface::External_getAvailableStorage() {
  std::error_code error;
  const fs::space_info space = fs::space(IO::GetWritablePath(), error);
  return error ? 0 : Saturate<int64_t>(space.available);
}

int32_t NativeInterface::External_GetPublisher() { return HostInfo::publisher; }
std::string NativeInterface::External_GetAppVersion() { return HostInfo::appVersion; }
std::string NativeInterface::External_GetModel() { return HostInfo::deviceModel; }

// "en_GB.UTF-8"
std::string NativeInterface::External_GetLocaleCountryCode() {
  const char* set = std::getenv("LANG");
  const std::string_view language = set == nullptr ? "" : set;
  const size_t country = language.find('_');
  return country == language.npos ? "" : std::string(language.substr(country + 1, 2));
}

double NativeInterface::External_GetPerformanceScore() { return std::thread::hardware_concurrency(); }

int64_t NativeInterface::External_GetDeviceMemory() { return int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE); }

float NativeInterface::External_CheckPower() {
  std::error_code ignored;
  for (const fs::directory_entry& supply : fs::directory_iterator("/sys/class/power_supply", ignored)) {
    const auto percent = IO::ReadAllBytes(supply.path() / "capacity");
    if (const auto number = ParseFloat(Trim(percent.value_or("")))) return *number / 100;
  }
  return 1;
}

std::string NativeInterface::External_CheckSignal() { return Instance() ? Instance()->ConnectType : "None"; }

void NativeInterface::External_SaveToAlbum(const std::string& imageUrl, const std::string& successEvent,
                                           const std::string& failureEvent) {
  const std::string picture = FileToRead(imageUrl), folder = PicturesFolder();
  std::error_code error;
  fs::create_directories(folder, error);
  if (!error) fs::copy_file(picture, folder / fs::path(picture).filename(), fs::copy_options::overwrite_existing, error);
  BroadcastLater(error ? failureEvent : successEvent, "{}");
}

int32_t NativeInterface::External_PatchDiffFile(const std::string&, const std::string&, const std::string&) {
  BroadcastLater("ApkDiff/PatchDone", Json::Object({{"result", "not supported"}, {"error", 1}}).Write());
  return 0;
}

}  // namespace zarn::Moxa::Native
