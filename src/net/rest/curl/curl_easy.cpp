/*
 * Turns one request into an order for the multi and copies the reply back into its own fields.
 * MultiPerform resets what an earlier run left and registers with the multi, which calls MakeOrder
 * to copy the settings; later changes to them don't reach that order. At the end come TakeReply
 * and Complete, or Complete alone after an abort. Between an abort and its callback, isRunning is
 * still true while multi is already null.
 */
#include "net/rest/curl/curl_easy.h"

#include "engine/core/main_loop.h"
#include "engine/core/text.h"
#include "framework/native/game_files.h"
#include "net/rest/curl/curl_log.h"
#include "net/rest/curl/curl_multi.h"
#include "net/rest/curl/curl_result.h"
#include "net/rest/curl/curl_transfer.h"
#include "net/rest/secrets.h"
#include "net/rest/url.h"

namespace zarn::CurlBind {

CurlEasy::CurlEasy() : counts(std::make_shared<CurlCounts>()) {}
CurlEasy::~CurlEasy() = default;

std::optional<std::string> CurlEasy::GetResponseHeader(const std::string& key) const {
  const std::string* value = inHeader.Find(key);
  return value == nullptr ? std::nullopt : std::optional(*value);
}

OrderedMap<std::string, std::string> CurlEasy::GetAllResponseHeaders() const {
  OrderedMap<std::string, std::string> headers;
  for (const auto& [name, value] : inHeader) headers.insert_or_assign(name, value);
  return headers;
}

int64_t CurlEasy::recievedDataLength() const { return counts->received; }
int64_t CurlEasy::DownloadTotal() const { return counts->downloadTotal; }

void CurlEasy::MultiPerform(Ptr<CurlMulti> on) {
  if (isRunning) {
    CurlLog::LogError("Can't preform a running handle again!");
    return;
  }
  status = 0;
  message.clear();
  if (CurlLog::LogDebugFunction != CurlLog::Discard) CurlLog::LogDebug(CurlLog::DumpStart(*this) + "\n");
  // The transfer shares ownership of its counts, and an aborted one keeps the old object until the
  // pump drops it, so each run gets its own.
  counts = std::make_shared<CurlCounts>();
  toldCounts = {-1, -1};
  // AddEasy throws once the multi was aborted, so isRunning is set only after it and the handle
  // isn't left marked as running.
  on->AddEasy(*this);
  multi = on;
  isRunning = true;
}

CurlOrder CurlEasy::MakeOrder() const {
  CurlOrder order;
  order.url = Moxa::Network::EscapeUrl(uri);
  order.method = ToUpper(method);
  order.headers.insert_or_assign("Content-Type", contentType);
  if (!accept.empty()) order.headers.insert_or_assign("Accept", accept);
  if (!contentEncoding.empty()) order.headers.insert_or_assign("Content-Encoding", contentEncoding);
  if (!acceptEncoding.empty()) order.headers.insert_or_assign("Accept-Encoding", acceptEncoding);
  // These come last, so a header from SetHeader replaces a default of the same name, such as
  // Content-Type.
  for (const auto& [key, value] : userHeader) order.headers.insert_or_assign(key, value);
  order.body = outData;
  if (!outputPath.empty()) order.outputPath = Moxa::Native::FileToWrite(outputPath);
  order.authorityPath = s_capath;
  order.retries = maxRetryCount;
  order.timeout = timeout;
  order.connectTimeout = 4;
  order.lowSpeedLimit = 100;
  order.lowSpeedTimeout = 10;
  order.secureOnly = secureOnly;
  order.largestBody = largestBody;
  order.keepsSentHeaders = debug;
  order.tellsProgress = static_cast<bool>(progressCallback);
  return order;
}

void CurlEasy::TakeReply(CurlReply reply) {
  for (const std::string& warning : reply.warnings) CurlLog::LogWarning(warning);
  if (!reply.refused.empty()) {
    CurlLog::LogError(Moxa::Network::HideSecretsInUrl(reply.refused) + " isn't asked: its address must begin with https.");
  }
  if (!reply.url.empty()) uri = std::move(reply.url);
  status = reply.status;
  httpVersion = std::move(reply.httpVersion);
  message = std::move(reply.message);
  inHeader = std::move(reply.headers);
  outHeader = std::move(reply.sentHeaders);
  inData = std::move(reply.body);
  inDataLength = reply.announcedIn;
  outDataLength = reply.announcedOut;
  address = std::move(reply.address);
  totalTime = reply.seconds;
  retryCount = maxRetryCount - reply.retriesUsed;
  if (CurlLog::LogFunction != CurlLog::Discard) CurlLog::Log(CurlLog::Dump(*this));
}

void CurlEasy::Complete(int32_t result) {
  const Ref<CurlEasy> self(this);
  // With multi null, an Abort from within the callback does nothing. isRunning stays true until
  // the callback returns, so the same handle can't be started again from there.
  multi = nullptr;
  try {
    performCallback(result, self);
  } catch (...) {
    CurlLog::LogError("Unexpected exception: " + DescribeCurrentError());
  }
  performCallback = nullptr;
  isRunning = false;
}

void CurlEasy::TellProgress() {
  const std::pair<int64_t, int64_t> now{counts->downloaded, counts->uploaded};
  // toldCounts begins at -1 for both, so the first call in a run reports even 0 and 0; later ones
  // report only a change.
  if (!progressCallback || now == toldCounts) return;
  toldCounts = now;
  progressCallback(counts->downloadTotal, now.first, counts->uploadTotal, now.second, Ref(this));
}

void CurlEasy::Abort() {
  if (!isRunning || !multi) return;
  // RemoveEasy erases the multi's reference, which may be the last one. This one is taken first,
  // and the posted lambda carries it on until Complete has run.
  const Ref<CurlEasy> self(this);
  multi->RemoveEasy(*this);
  multi = nullptr;
  MainLoop::Post([self] { self->Complete(ABORTED_BY_CALLBACK); });
}

}  // namespace zarn::CurlBind
