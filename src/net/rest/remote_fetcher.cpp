#include "net/rest/remote_fetcher.h"

#include "engine/core/text.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/native/host_info.h"
#include "framework/text_hash.h"
#include "net/rest/curl/curl_multi_updater.h"
#include "net/rest/curl/curl_result.h"
#include "net/rest/rest_manager.h"
#include "net/rest/secrets.h"

namespace zarn::Moxa::Network {

using CurlBind::CurlEasy;
using Debug::LogTool;

namespace {

FetchResult Judge(int32_t result, int32_t status) {
  if (result == CurlBind::OK && status >= 200 && status <= 299) return FetchResult::Succeed;
  return status == 404 ? FetchResult::NotFound : FetchResult::Error;
}

}  // namespace

const char* ToText(FetchResult result) {
  static constexpr const char* names[] = {"Unknown", "Succeed", "NotFound", "Timeout", "Cancelled", "Error"};
  return names[static_cast<size_t>(result)];
}

std::optional<std::string> RemoteFetcher::Text() const {
  return data.empty() ? std::nullopt : std::optional(std::string(AsText(data)));
}
int64_t RemoteFetcher::TotalBytesToDownload() const { return m_easy ? m_easy->DownloadTotal() : 0; }
int64_t RemoteFetcher::DownloadedBytes() const { return m_easy ? m_easy->recievedDataLength() : 0; }

void RemoteFetcher::Reset() {
  OnDownloadProgress.Clear();
  m_timeout = 5;
  m_maxRetryCount = 2;
  m_continueWhenNotFound = true;
  m_outputPath.clear();
  m_largestBody = 0;
  m_secureOnly = m_isOwnServer = false;
  data.clear();
  isWorking = false;
}

void RemoteFetcher::CancelRequest() {
  if (const Ref<CurlEasy> easy = std::exchange(m_easy, nullptr)) {
    easy->performCallback = nullptr;
    easy->progressCallback = nullptr;
    easy->Abort();
  }
  if (const auto waiting = std::exchange(ended, std::nullopt)) waiting->TrySetCancelled();
}

Ref<CurlEasy> RemoteFetcher::MakeTransfer(const std::string& url, const QueryTable& query, const std::string& method,
                                          const std::vector<uint8_t>& body) {
  const auto easy = MakeRef<CurlEasy>();
  easy->uri = url;
  easy->method = method;
  easy->outData = body;
  easy->timeout = m_timeout;
  easy->maxRetryCount = m_maxRetryCount;
  easy->outputPath = m_outputPath;
  easy->secureOnly = m_secureOnly;
  easy->largestBody = m_largestBody;
  if (method == "POST") {
    for (const auto& [name, value] : query) easy->SetHeader(name, value);
  }
  const auto services = Rest::RestManager::Instance();
  const std::string& device = Native::HostInfo::deviceId;
  if (!device.empty() && (m_isOwnServer || (services && services->IsServiceAddress(url)))) {
    easy->SetHeader("DeviceId", device);
    easy->SetHeader("DeviceHash", std::to_string(static_cast<int32_t>(CalculateHash(device))));
  }
  if (const auto assets = Asset::AssetManagerBase::Instance()) easy->SetHeader("FullVersion", assets->FullVersion());
  easy->progressCallback = {
      this, [this](int64_t, int64_t, int64_t, int64_t, const Ref<CurlEasy>&) { OnDownloadProgress.Raise(this); }};
  return easy;
}

Task<FetchResult> RemoteFetcher::StartFetch(std::string url, Parameters parameters, std::string method,
                                            std::vector<uint8_t> body, bool wait) {
  return StartFetch(std::vector{std::move(url)}, std::move(parameters), std::move(method), std::move(body), wait);
}

Task<FetchResult> RemoteFetcher::StartFetch(std::vector<std::string> urls, Parameters parameters, std::string method,
                                            std::vector<uint8_t> body, bool) {
  const Ref<RemoteFetcher> self(this);
  CancelRequest();  // whoever waits for it ends here
  QueryTable query;
  for (const auto& [name, value] : parameters) query.insert_or_assign(name, value.ToString());
  isWorking = true;
  data.clear();
  FetchResult result = FetchResult::Unknown;
  const std::string queryText = method == "GET" && !query.empty() ? "?" + ToQuery(query) : "";
  for (const std::string& url : urls) {
    const std::string fullUrl = url + queryText;
    try {
      self->CancelRequest();
      const Ref<CurlEasy> easy = self->MakeTransfer(fullUrl, query, method, body);
      const TaskSource<int32_t> source;
      easy->performCallback = [source](int32_t code, const Ref<CurlEasy>&) { source.TrySetResult(code); };
      easy->MultiPerform(CurlBind::CurlMultiUpdater::Instance()->DefaultMulti());
      self->m_easy = easy;
      self->ended = source;
      const int32_t code = co_await source.GetTask();
      self->ended = std::nullopt;
      easy->progressCallback = nullptr;
      if (code == CurlBind::ABORTED_BY_CALLBACK) continue;  // all transfers were ended, not this one
      if (code == CurlBind::OPERATION_TIMEDOUT) {
        self->m_easy = nullptr;
        result = FetchResult::Timeout;
        continue;
      }
      self->OnDownloadProgress.Raise(self);
      result = Judge(code, easy->status);
      if (result == FetchResult::Succeed) {
        self->data = easy->inData;
        break;
      }
    } catch (const CancelledError&) {
      result = FetchResult::Cancelled;
      break;
    } catch (...) {
      LogTool::LogException("Http", std::current_exception());
      break;
    }
    if (result == FetchResult::NotFound && !self->m_continueWhenNotFound) break;
    if (result == FetchResult::Error) LogTool::LogError("Network", "Remote fetch failed: " + HideSecretsInUrl(fullUrl));
  }
  self->isWorking = false;
  co_return result;
}

}  // namespace zarn::Moxa::Network
