/*
 * Keeps a list of multis going and ties them to the game's lifecycle. ManualStart starts each
 * multi's thread, or leaves it to Update to run one pass per frame when multiThread is off; multis
 * added later are started at once if the updater already is. CurlManager sets the log sinks and
 * the certificate path first, then finds or makes the updater and starts it.
 */
#include "net/rest/curl/curl_multi_updater.h"

#include <algorithm>
#include <filesystem>

#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/native/host_files.h"
#include "net/rest/curl/curl_easy.h"
#include "net/rest/curl/curl_log.h"

namespace zarn::CurlBind {

void CurlMultiUpdater::Awake() {
  defaultMulti = MakeRef<CurlMulti>();
  AddMulti(defaultMulti);
  // A second instance only logs this; it still has its own default multi, but Instance keeps
  // returning the first.
  if (instance) CurlLog::LogError("Only one CurlMultiUpdater instance is allowed");
  else instance = this;
}

void CurlMultiUpdater::Start() {
  if (autoStart) ManualStart();
}

void CurlMultiUpdater::ManualStart() {
  if (started) return;
  started = true;
  ForEach([this](CurlMulti& multi) { StartMulti(multi); });
}

void CurlMultiUpdater::StartMulti(CurlMulti& multi) {
  // Pausing comes before starting, so a thread that begins in a paused updater doesn't run a pass
  // first.
  multi.Pause(paused);
  if (multiThread) multi.Start(busyInterval, idleInterval);
}

void CurlMultiUpdater::AddMulti(Ptr<CurlMulti> multi) {
  if (!multi || std::ranges::find(multis, multi) != multis.end()) return;
  multis.push_back(multi);
  if (started) StartMulti(*multi);
}

void CurlMultiUpdater::RemoveMulti(Ptr<CurlMulti> multi) {
  if (std::erase(multis, multi) > 0 && multi) multi->Pause(true);
}

void CurlMultiUpdater::Pause(bool value) {
  paused = value;
  ForEach([value](CurlMulti& multi) { multi.Pause(value); });
}

void CurlMultiUpdater::Update() {
  if (started && !multiThread && !paused) ForEach([](CurlMulti& multi) { multi.Perform(); });
}

void CurlMultiUpdater::Shutdown() {
  started = false;
  ForEach([](CurlMulti& multi) { multi.Abort(); });
}

void CurlMultiUpdater::OnDestroy() {
  if (instance == this) instance = nullptr;
  // After UninitSingleton this is a second call; Abort then finds no transfers and a null pump.
  Shutdown();
}

}  // namespace zarn::CurlBind

namespace zarn::Moxa::Network {

using CurlBind::CurlLog;

namespace {

bool Holds(const std::string& path, const std::string& text) {
  try {
    // Comparing first spares a write at each start when the file is already the same.
    return Native::IO::ReadAllBytes(path) == text;
  } catch (const IoError&) {  // then it is written anew
    return false;
  }
}

// The certificates that the game brings along, as a file that libcurl can read; an update may bring newer ones. Without
// them those of the system count, whatever an earlier update has left.
std::string AuthorityPath() {
  const std::string path = Native::IO::GetWritablePath() + "/cacert";
  const auto assets = Asset::AssetManagerBase::Instance();
  const std::string bundle = assets ? assets->GetString("cacert", Asset::AssetLogType::None).value_or("") : "";
  try {
    if (bundle.empty()) {
      std::filesystem::remove(path);
      return "";
    }
    if (!Holds(path, bundle)) {
      Native::IO::WriteAllBytes(path, bundle);
      CurlLog::Log("Finish write cacert file " + path);
    }
    return path;
  } catch (const std::exception& error) {
    CurlLog::LogError(error.what());
    return "";
  }
}

}  // namespace

void CurlManager::InitSingleton() {
  // These are set before AuthorityPath runs, so its note about the written file is discarded while
  // its errors reach LogTool.
  CurlLog::LogDebugFunction = CurlLog::LogFunction = CurlLog::LogWarningFunction = CurlLog::Discard;
  CurlLog::LogErrorFunction = [](const std::string& text) { Debug::LogTool::LogError("Http", text); };
  // MakeOrder copies this path into each order, so it has to be set before the first transfer
  // begins.
  CurlBind::CurlEasy::s_capath = AuthorityPath();
  if (!m_curlMultiUpdater) m_curlMultiUpdater = gameObject().GetOrAddComponent<CurlBind::CurlMultiUpdater>();
  m_curlMultiUpdater->ManualStart();
}

void CurlManager::UninitSingleton() {
  if (m_curlMultiUpdater) m_curlMultiUpdater->Shutdown();
}

}  // namespace zarn::Moxa::Network
