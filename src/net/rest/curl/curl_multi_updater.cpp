#include "net/rest/curl/curl_multi_updater.h"

#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/native/host_files.h"
#include "net/rest/curl/curl_easy.h"
#include "net/rest/curl/curl_log.h"

namespace zarn::CurlBind {

void CurlMultiUpdater::Awake() {
  defaultMulti = MakeRef<CurlMulti>();
  if (instance) CurlLog::LogError("Only one CurlMultiUpdater instance is allowed");
  else instance = this;
}

void CurlMultiUpdater::Start() {
  if (autoStart) ManualStart();
}

void CurlMultiUpdater::ManualStart() {
  if (started) return;
  started = true;
  defaultMulti->Pause(paused);
  if (multiThread) defaultMulti->Start(busyInterval, idleInterval);
}

void CurlMultiUpdater::Pause(bool value) {
  paused = value;
  defaultMulti->Pause(value);
}

void CurlMultiUpdater::Update() {
  if (started && !multiThread && !paused) defaultMulti->Perform();
}

void CurlMultiUpdater::Shutdown() {
  started = false;
  defaultMulti->Abort();
}

void CurlMultiUpdater::OnDestroy() {
  if (instance == this) instance = nullptr;
  Shutdown();
}

}  // namespace zarn::CurlBind

namespace zarn::Moxa::Network {

using CurlBind::CurlLog;

namespace {

// The certificates that the game brings along, as a file that libcurl can read. Without them those of the
// system count.
std::string AuthorityPath() {
  const std::string path = Native::IO::GetWritablePath() + "/cacert";
  if (Native::IO::Exists(path)) return path;
  const auto assets = Asset::AssetManagerBase::Instance();
  const auto bundle = assets ? assets->GetString("cacert", Asset::AssetLogType::None) : std::nullopt;
  if (!bundle || bundle->empty()) return "";
  Native::IO::WriteAllBytes(path, *bundle);
  CurlLog::Log("Finish write cacert file " + path);
  return path;
}

}  // namespace

void CurlManager::InitSingleton() {
  CurlLog::LogDebugFunction = CurlLog::LogFunction = CurlLog::LogWarningFunction = CurlLog::Discard;
  CurlLog::LogErrorFunction = [](const std::string& text) { Debug::LogTool::LogError("Http", text); };
  CurlBind::CurlEasy::s_capath = AuthorityPath();
  if (!m_curlMultiUpdater) m_curlMultiUpdater = gameObject().GetOrAddComponent<CurlBind::CurlMultiUpdater>();
  m_curlMultiUpdater->ManualStart();
}

void CurlManager::UninitSingleton() {
  if (m_curlMultiUpdater) m_curlMultiUpdater->Shutdown();
}

}  // namespace zarn::Moxa::Network
