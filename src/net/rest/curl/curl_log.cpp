/*
 * Routes log lines to replaceable sinks and renders a finished transfer as text. Each line goes
 * through Write, which falls back to the engine's log when the sink is null. Dump builds on
 * DumpStart and adds headers and bodies only when debug is set. With CurlPackCache switched on,
 * the logged reply body is also kept under a key that the log text links to.
 */
#include "net/rest/curl/curl_log.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/rest/curl/curl_easy.h"
#include "net/rest/secrets.h"

namespace zarn::CurlBind {

using namespace Moxa::Network;

CurlLog::Sink CurlLog::LogDebugFunction, CurlLog::LogFunction, CurlLog::LogWarningFunction, CurlLog::LogErrorFunction;
// It is an empty function and not null, since a null sink means the engine's log. CurlEasy
// compares sinks with it before building a dump.
const CurlLog::Sink CurlLog::Discard = [](const std::string&) {};

namespace {

void Write(const CurlLog::Sink& sink, LogLevel level, const std::string& text) {
  if (sink) sink(text);
  else zarn::Log(level, "Http", text);
}

std::string DumpHeaders(std::string_view title, const auto& headers) {
  std::string text = Format("-- {0} --\n", title);
  for (const auto& [key, value] : headers) text += "[" + key + "] " + (IsSecretName(key) ? "***" : value) + "\n";
  return text;
}

std::string DumpBody(const std::vector<uint8_t>& body, const std::string& decoded) {
  // Masking comes after decoding, so it works on the text that is really logged. Without a
  // decoder, or when it returns nothing, the raw bytes are used.
  return HideSecretsInBody(decoded.empty() ? AsText(body) : decoded);
}

}  // namespace

void CurlLog::LogDebug(const std::string& text) { Write(LogDebugFunction, LogLevel::Debug, text); }
void CurlLog::Log(const std::string& text) { Write(LogFunction, LogLevel::Info, text); }
void CurlLog::LogWarning(const std::string& text) { Write(LogWarningFunction, LogLevel::Warning, text); }
void CurlLog::LogError(const std::string& text) { Write(LogErrorFunction, LogLevel::Error, text); }

bool CurlLog::Assert(bool condition, const std::string& text) {
  if (!condition) LogError(text);
  return condition;
}

std::string CurlLog::DumpStart(const CurlEasy& easy) {
  return Format("[{0}] {1}({2})", ToUpper(easy.method), HideSecretsInUrl(easy.uri), easy.address);
}

std::string CurlLog::Dump(const CurlEasy& easy) {
  std::string text = DumpStart(easy);
  // retryCount is what was left: of 5 allowed with 3 left, this prints 2. A totalTime of 0.25
  // prints as 250 ms.
  text += Format("[{0} {1} {2}] [↑{3}({4}) | ↓{5}({6}) | {7:F0} ms] | retry {8}\n", easy.httpVersion, easy.status,
                 easy.message, easy.outDataLength, easy.outData.size(), easy.inDataLength, easy.recievedDataLength(),
                 easy.totalTime * 1000, std::max(0, easy.maxRetryCount - easy.retryCount));
  if (!easy.debug) return text;
  CurlDecoder* decoder = easy.decoder.Get();
  text += DumpHeaders("Request Headers", easy.SentHeaders());
  if (!easy.outData.empty()) {
    text += Format("-- Request Body -- [ {0} ]\n", easy.outData.size());
    text += DumpBody(easy.outData, decoder == nullptr ? "" : decoder->DecodeOutData(easy)) + "\n";
  }
  text += DumpHeaders("Response Headers", easy.GetAllResponseHeaders());
  if (!easy.inData.empty()) {
    const std::string body = DumpBody(easy.inData, decoder == nullptr ? "" : decoder->DecodeInData(easy));
    // While the cache is off the key is empty, so no link is printed and PutCache ignores the
    // call.
    const std::string key = CurlPackCache::GenKey();
    const std::string link = key.empty() ? "" : "<a CurlPackCacheKey=\"" + key + "\">View</a>";
    CurlPackCache::PutCache(key, body);
    text += Format("-- Response Body -- [ {0} ] {1}\n{2}\n", easy.inData.size(), link, body);
  }
  return text;
}

std::string CurlPackCache::GenKey() { return s_Enable ? std::to_string(s_KeyGen++) : ""; }
void CurlPackCache::PutCache(const std::string& key, const std::string& text) {
  if (s_Enable) ContentCache.insert_or_assign(key, text);
}

}  // namespace zarn::CurlBind
