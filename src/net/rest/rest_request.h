#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "net/rest/curl/curl_easy.h"
#include "net/rest/identity.h"
#include "net/rest/rest_error.h"
#include "net/rest/rest_manager.h"

namespace zarn::Moxa::Network::Rest {

struct ContentType {
  static constexpr const char* Wireformat = "application/wireformat";
  static constexpr const char* Json = "application/json";
  static constexpr const char* Text = "application/text";
  static const char* Of(EContentType type);
};

struct ContentEncoding {
  static constexpr const char* Lz4 = "lz4";
  HIDDEN static constexpr const char* Identity = "identity";  // as it is
};

struct Header {
  static constexpr const char* MsgSeq = "msgseq";
  static constexpr const char* Authorization = "Authorization";
  static constexpr const char* Accept = "Accept";
  static constexpr const char* AcceptEncoding = "Accept-Encoding";
  static constexpr const char* ContentType = "Content-Type";
  static constexpr const char* ContentEncoding = "Content-Encoding";
};

struct Method {
  static constexpr const char* GET = "GET";
  static constexpr const char* POST = "POST";
  static constexpr const char* PUT = "PUT";
  static constexpr const char* PATCH = "PATCH";
  static constexpr const char* DELETE = "DELETE";
};

class RestResponse : public Object {
 public:
  int32_t Status = 0;
  std::optional<std::string> Tag;
  Ref<CurlBind::CurlEasy> Easy;  // with the body and the headers
};

// One of the two is set.
struct RestAsyncResult {
  Ref<RestResponse> Response;
  Ref<RestError> Error;
};

// What a request's life is tied to.
class IRequestHolder {
 public:
  virtual ~IRequestHolder() = default;
  virtual void AttachRequest(Ref<CurlBind::CurlEasy> easy) = 0;
  virtual void DetachRequest(Ref<CurlBind::CurlEasy> easy) = 0;
};

// The body of a reply as the service wrote it, unpacked where it was packed. Nothing when it is empty,
// damaged, larger than any honest one, or packed as nobody asked for.
std::optional<std::string> UnpackBody(const CurlBind::CurlEasy& easy);

// One call of a service. It is put together step by step and then sent; each attempt to send it carries the
// same "msgseq", by which the service knows repeats.
class RestRequest : public Object {
 public:
  enum class AuthType : int32_t { None = 0, Client = 1, Bearer = 2 };
  using Self = Ref<RestRequest>;
  using SuccessCallback = Delegate<void(Ref<RestResponse>)>;
  using FailureCallback = Delegate<bool(Ref<RestError>)>;  // true: handled, nobody else needs to know

  RestRequest(std::string url, Ref<Identity> identity, Ptr<IErrorHandler> errorHandler);

  Self SetContentType(EContentType type);
  Self SetAccept(EContentType type);
  Self AddHeader(const std::string& key, const std::string& value);
  Self SetAllowCompress(bool allow);
  Self TimeOut(int32_t seconds);
  Self MaxRetry(int32_t count);
  Self SetBackground(bool isBackground);  // the player doesn't wait for it
  Self SetErrorHandler(Ptr<IErrorHandler> handler);
  Self SetIdentity(Ref<Identity> identity);
  Self SetSecureOnly();  // what it holds, or brings, is nobody else's business: no plain HTTP, but to this machine
  Self WithClientAuth();
  Self WithBearerAuth();
  Self WithTag(const std::string& tag);
  Self Filter(const std::string& key, const Any& value);
  Self Query(const std::string& key, const Any& value);
  Self Page(int32_t number, int32_t size);
  Self Page(int32_t number);
  Self SetPageSize(int32_t size);
  Self SetHolder(Ptr<IRequestHolder> holder);
  Self One(const std::string& id);
  void List(const std::string& path);
  void SetDecoder(Ref<CurlBind::CurlDecoder> decoder);

  // Exactly one of the callbacks is called, later and on the main thread; at once when the token is missing.
  void Perform(const std::string& method, std::vector<uint8_t> body, SuccessCallback onSuccess, FailureCallback onFailure);
  // A muted error doesn't reach the handler of all errors.
  Task<RestAsyncResult> PerformAsync(std::string method, std::vector<uint8_t> body, bool muteError = false);

  PROPERTY EContentType ContentType() const { return m_contentType; }
  PROPERTY EContentType Accept() const { return m_accept; }
  PROPERTY float StartTime() const { return m_startTime; }
  PROPERTY bool IsBackground() const { return m_isBackground; }
  HIDDEN bool HasToken() const { return m_identity && m_identity->IsTokenValid(); }
  int32_t FrameCount;

 private:
  std::string UrlWithQuery() const;
  Ref<CurlBind::CurlEasy> MakeTransfer(const std::string& method, std::vector<uint8_t> body) const;
  void Complete(int32_t result, Ref<CurlBind::CurlEasy> easy, std::optional<std::string> tag,
                const SuccessCallback& onSuccess, const FailureCallback& onFailure);
  void Fail(const Ref<RestError>& error, const FailureCallback& onFailure) const;

  static inline int32_t Seq = 0;

  int32_t m_maxRetryCount = 5, m_timeOut = 5;
  int32_t m_pageNumber = -1, m_pageSize = -1;
  std::optional<std::string> m_tag;
  bool m_isBackground = false, m_AllowCompress = true, m_isSecureOnly = false;
  OrderedMap<std::string, Any> m_filterParams, m_extraQuery;
  float m_startTime = 0;
  AuthType m_authType = AuthType::None;
  EContentType m_contentType = EContentType::Wireformat, m_accept = EContentType::Wireformat;
  Ref<Identity> m_identity;
  OrderedMap<std::string, std::string> m_headers;
  Ptr<IErrorHandler> m_errorHandler;
  Ptr<IRequestHolder> m_requestHolder;
  Ref<CurlBind::CurlDecoder> m_decoder;
  std::string m_url;
};

}  // namespace zarn::Moxa::Network::Rest
