#include "net/rest/rest_request.h"

#include "engine/core/data_writer.h"
#include "engine/core/format.h"
#include "engine/core/lz4.h"
#include "engine/core/text.h"
#include "framework/debug/log_tool.h"
#include "net/rest/curl/curl_log.h"
#include "net/rest/curl/curl_multi_updater.h"
#include "net/rest/curl/curl_result.h"
#include "net/rest/url.h"

namespace zarn::Moxa::Network::Rest {

using CurlBind::CurlEasy;
using Debug::LogTool;

namespace {

constexpr size_t largestReply = size_t{64} << 20;
constexpr int compressionLevel = 3;

std::vector<uint8_t> ToBytes(std::string_view text) { return {text.begin(), text.end()}; }

}  // namespace

const char* ContentType::Of(EContentType type) {
  switch (type) {
    case EContentType::Json: return Json;
    case EContentType::Wireformat: return Wireformat;
    case EContentType::Text: return Text;
  }
  throw ArgumentError("There is no such content type.");
}

std::optional<std::string> UnpackBody(const CurlEasy& easy) {
  if (easy.inData.empty()) return std::nullopt;
  const std::string_view body = AsText(easy.inData);
  const std::string encoding = ToLower(easy.GetResponseHeader(Header::ContentEncoding).value_or(""));
  if (encoding.empty() || encoding == ContentEncoding::Identity) return std::string(body);
  if (encoding != ContentEncoding::Lz4) return std::nullopt;  // nobody asked for it
  try {
    return DecompressLz4(body, largestReply);
  } catch (const FormatError&) {
    return std::nullopt;
  }
}

RestRequest::RestRequest(std::string url, Ref<Identity> identity, Ptr<IErrorHandler> errorHandler)
    : FrameCount(GameTime::frameCount()),
      m_identity(std::move(identity)),
      m_errorHandler(errorHandler),
      m_url(std::move(url)) {
  m_headers.Add(Header::MsgSeq, std::to_string(Seq++));
}

RestRequest::Self RestRequest::SetContentType(EContentType type) {
  m_contentType = type;
  return Self(this);
}
RestRequest::Self RestRequest::SetAccept(EContentType type) {
  m_accept = type;
  return Self(this);
}
RestRequest::Self RestRequest::AddHeader(const std::string& key, const std::string& value) {
  m_headers.insert_or_assign(key, value);
  return Self(this);
}
RestRequest::Self RestRequest::SetAllowCompress(bool allow) {
  m_AllowCompress = allow;
  return Self(this);
}
RestRequest::Self RestRequest::TimeOut(int32_t seconds) {
  m_timeOut = seconds;
  return Self(this);
}
RestRequest::Self RestRequest::MaxRetry(int32_t count) {
  m_maxRetryCount = count;
  return Self(this);
}
RestRequest::Self RestRequest::SetBackground(bool isBackground) {
  m_isBackground = isBackground;
  return Self(this);
}
RestRequest::Self RestRequest::SetErrorHandler(Ptr<IErrorHandler> handler) {
  m_errorHandler = handler;
  return Self(this);
}
RestRequest::Self RestRequest::SetIdentity(Ref<Identity> identity) {
  m_identity = std::move(identity);
  return Self(this);
}
RestRequest::Self RestRequest::SetSecureOnly() {
  m_isSecureOnly = true;
  return Self(this);
}
RestRequest::Self RestRequest::WithClientAuth() {
  m_authType = AuthType::Client;
  return Self(this);
}
RestRequest::Self RestRequest::WithBearerAuth() {
  m_authType = AuthType::Bearer;
  return Self(this);
}
RestRequest::Self RestRequest::WithTag(const std::string& tag) {
  m_tag = tag;
  return Self(this);
}
RestRequest::Self RestRequest::Filter(const std::string& key, const Any& value) {
  m_filterParams.insert_or_assign(key, value);
  return Self(this);
}
RestRequest::Self RestRequest::Query(const std::string& key, const Any& value) {
  m_extraQuery.insert_or_assign(key, value);
  return Self(this);
}
RestRequest::Self RestRequest::Page(int32_t number, int32_t size) {
  m_pageSize = size;
  return Page(number);
}
RestRequest::Self RestRequest::Page(int32_t number) {
  m_pageNumber = number;
  return Self(this);
}
RestRequest::Self RestRequest::SetPageSize(int32_t size) {
  m_pageSize = size;
  return Self(this);
}
RestRequest::Self RestRequest::SetHolder(Ptr<IRequestHolder> holder) {
  m_requestHolder = holder;
  return Self(this);
}
RestRequest::Self RestRequest::One(const std::string& id) {
  List(id);
  return Self(this);
}
void RestRequest::List(const std::string& path) { (m_url += '/') += Trim(path, "/"); }
void RestRequest::SetDecoder(Ref<CurlBind::CurlDecoder> decoder) { m_decoder = std::move(decoder); }

std::string RestRequest::UrlWithQuery() const {
  QueryTable query;
  if (m_pageNumber != -1) query["page"] = std::to_string(m_pageNumber);
  if (m_pageSize != -1) query["perPage"] = std::to_string(m_pageSize);
  if (!m_filterParams.empty()) {
    Json filter = Json::Object();
    for (const auto& [key, value] : m_filterParams) {
      filter.Set(key, value.IsLike(Any::Kind::Json) ? value.ToJson() : Dump(value));  // also what a script has made
    }
    query["filter"] = filter.Write();
  }
  QueryTable extra;
  for (const auto& [key, value] : m_extraQuery) extra[key] = value.ToString();
  const std::string text = ToQuery(query) + (query.empty() || extra.empty() ? "" : "&") + ToQuery(extra);
  return text.empty() ? m_url : m_url + "?" + text;
}

Ref<CurlEasy> RestRequest::MakeTransfer(const std::string& method, std::vector<uint8_t> body) const {
  const auto easy = MakeRef<CurlEasy>();
  easy->uri = UrlWithQuery();
  easy->method = method;
  easy->contentType = ContentType::Of(m_contentType);
  easy->accept = ContentType::Of(m_accept);
  easy->acceptEncoding = ContentEncoding::Lz4;
  const auto threshold = static_cast<size_t>(std::max(1, RestManager::Instance()->CompressionThreshold()));
  if (m_AllowCompress && body.size() >= threshold) {
    body = ToBytes(CompressLz4(AsText(body), compressionLevel));
    easy->contentEncoding = ContentEncoding::Lz4;
  }
  easy->outData = std::move(body);
  if (m_authType == AuthType::Bearer) easy->SetHeader(Header::Authorization, "Bearer " + m_identity->AccessToken);
  for (const auto& [key, value] : m_headers) easy->SetHeader(key, value);
  // A service of this machine may send a request on to where the token doesn't go along.
  const bool hasToken = m_authType != AuthType::None && !IsThisMachine(Origin::Of(m_url).host);
  easy->secureOnly = m_isSecureOnly || hasToken;
  easy->timeout = m_timeOut;
  easy->maxRetryCount = m_maxRetryCount;
  easy->debug = CurlBind::CurlLog::LogFunction != CurlBind::CurlLog::Discard;
  easy->decoder = m_decoder;
  return easy;
}

void RestRequest::Perform(const std::string& method, std::vector<uint8_t> body, SuccessCallback onSuccess,
                          FailureCallback onFailure) {
  const Self self(this);
  if (m_authType != AuthType::None && !HasToken()) {
    const auto error = RestErrorFactory::Create(401, "UNAUTHORIZED", m_tag, m_url, m_isBackground);
    onFailure(error);
    return;
  }
  const Ref<CurlEasy> easy = MakeTransfer(method, std::move(body));
  easy->performCallback = [self, tag = m_tag, onSuccess, onFailure](int32_t result, Ref<CurlEasy> ended) {
    self->Complete(result, std::move(ended), tag, onSuccess, onFailure);
  };
  easy->MultiPerform(CurlBind::CurlMultiUpdater::Instance()->DefaultMulti());
  if (m_requestHolder) m_requestHolder->AttachRequest(easy);
  m_startTime = GameTime::unscaledTime();
  RestManager::Instance()->RegisterRequest(self);
}

void RestRequest::Complete(int32_t result, Ref<CurlEasy> easy, std::optional<std::string> tag,
                           const SuccessCallback& onSuccess, const FailureCallback& onFailure) {
  const auto manager = RestManager::Instance();
  if (!manager) return;
  manager->UnregisterRequest(Self(this));
  if (m_requestHolder) m_requestHolder->DetachRequest(easy);
  if (result != CurlBind::OK) {
    LogTool::LogError("Rest", "Curl failed with result: " + CurlBind::ResultName(result));
    Fail(RestErrorFactory::Create(RestError::noReply, std::nullopt, tag, m_url, m_isBackground), onFailure);
  } else if (easy->status >= 300) {
    Fail(RestErrorFactory::Create(easy->status, UnpackBody(*easy), tag, m_url, m_isBackground), onFailure);
  } else {
    const auto response = MakeRef<RestResponse>();
    response->Status = easy->status;
    response->Tag = tag;
    response->Easy = easy;
    try {
      onSuccess(response);
    } catch (...) {
      LogTool::LogException("Rest", std::current_exception());
    }
  }
}

void RestRequest::Fail(const Ref<RestError>& error, const FailureCallback& onFailure) const {
  try {
    if (onFailure(error)) return;
  } catch (...) {
    LogTool::LogException("Rest", std::current_exception());
  }
  if (m_errorHandler) m_errorHandler->OnRestFailed(error);
}

Task<RestAsyncResult> RestRequest::PerformAsync(std::string method, std::vector<uint8_t> body, bool muteError) {
  // Nobody is told once the manager is gone; whoever waits then ends as cancelled.
  struct Outcome {
    TaskSource<RestAsyncResult> source;
    ~Outcome() { source.TrySetCancelled(); }
  };
  const auto outcome = std::make_shared<Outcome>();
  const Task<RestAsyncResult> task = outcome->source.GetTask();
  Perform(
      method, std::move(body),
      [outcome](Ref<RestResponse> response) {
        outcome->source.SetResult(RestAsyncResult{response, nullptr});
      },
      [outcome, muteError](Ref<RestError> error) {
        outcome->source.SetResult(RestAsyncResult{nullptr, error});
        return muteError;
      });
  return task;
}

}  // namespace zarn::Moxa::Network::Rest
