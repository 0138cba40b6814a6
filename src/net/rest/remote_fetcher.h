#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "engine/scene/component.h"
#include "net/rest/curl/curl_easy.h"
#include "net/rest/url.h"

namespace zarn::Moxa::Network {

enum class FetchResult : int32_t { Unknown = 0, Succeed = 1, NotFound = 2, Timeout = 3, Cancelled = 4, Error = 5 };

// "Succeed", "Timeout", …
const char* ToText(FetchResult result);

// Downloads one thing at a time, from the first of several addresses that has it.
class RemoteFetcher : public Component {
 public:
  Event<Ptr<RemoteFetcher>> OnDownloadProgress;
  int32_t m_timeout = 5;  // seconds for one attempt
  int32_t m_maxRetryCount = 2;
  bool m_continueWhenNotFound = true;
  std::string m_outputPath;    // a file to write to; none: `Data`
  int64_t m_largestBody = 0;   // in bytes; 0: no matter how large
  bool m_secureOnly = false;   // refuses plain HTTP, but to this machine
  bool m_isOwnServer = false;  // learns which device asks, as the known services do

  PROPERTY const std::vector<uint8_t>& Data() const { return data; }
  PROPERTY bool IsWorking() const { return isWorking; }
  PROPERTY Ref<CurlBind::CurlEasy> Easy() const { return m_easy; }
  PROPERTY std::optional<std::string> Text() const;  // nothing when there is no data
  PROPERTY int64_t TotalBytesToDownload() const;
  PROPERTY int64_t DownloadedBytes() const;

  void Reset();
  // The parameters become the query of a GET and headers of a POST. `wait` has no meaning.
  using Parameters = OrderedMap<std::string, Any>;
  Task<FetchResult> StartFetch(std::string url, Parameters parameters, std::string method, std::vector<uint8_t> body,
                               bool wait = true);
  Task<FetchResult> StartFetch(std::vector<std::string> urls, Parameters parameters, std::string method,
                               std::vector<uint8_t> body, bool wait = true);
  void CancelRequest();

  HIDDEN void OnDestroy() override { CancelRequest(); }

 private:
  Ref<CurlBind::CurlEasy> MakeTransfer(const std::string& url, const QueryTable& query, const std::string& method,
                                       const std::vector<uint8_t>& body);

  Ref<CurlBind::CurlEasy> m_easy;
  std::optional<TaskSource<int32_t>> ended;  // of the transfer that is waited for
  std::vector<uint8_t> data;
  bool isWorking = false;
};

}  // namespace zarn::Moxa::Network
