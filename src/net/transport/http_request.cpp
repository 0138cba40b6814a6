/*
 * Sends blocking HTTP requests through libcurl, and posts texts to a chat webhook as JSON on top
 * of that. Each request has its own handle, so calls share no state here.
 */
#include "net/transport/http_request.h"

#include <curl/curl.h>

#include <memory>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace zarn::NetModule {
namespace {

constexpr long secondsToConnect = 5, secondsInAll = 30;

// libcurl takes any return value other than the number of bytes it passed as a failure and ends
// the transfer.
size_t Append(const char* bytes, size_t, size_t count, void* answer) {
  static_cast<std::string*>(answer)->append(bytes, count);
  return count;
}

}  // namespace

std::optional<std::string> SendHttpRequest(const std::string& method, const std::string& url, const std::string& body,
                                           const std::string& contentType) {
  const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> request(curl_easy_init(), &curl_easy_cleanup);
  const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(
      curl_slist_append(nullptr, ("Content-Type: " + contentType).c_str()), &curl_slist_free_all);
  std::string answer;
  // The value goes through C varargs with the type it has here, so numbers must already be long or
  // curl_off_t, as the option demands.
  const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(request.get(), option, value); };
  set(CURLOPT_URL, url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  // Without a body no content type is sent either. libcurl doesn't copy the body, which has to
  // live until the request is done.
  if (!body.empty()) {
    set(CURLOPT_POSTFIELDS, body.data());
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
    set(CURLOPT_HTTPHEADER, headers.get());
  }
  set(CURLOPT_CUSTOMREQUEST, method.c_str());
  set(CURLOPT_CONNECTTIMEOUT, secondsToConnect);
  set(CURLOPT_TIMEOUT, secondsInAll);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_FAILONERROR, 1L);
  set(CURLOPT_WRITEFUNCTION, &Append);
  set(CURLOPT_WRITEDATA, &answer);
  const CURLcode result = curl_easy_perform(request.get());
  if (result == CURLE_OK) return answer;
  zarn::Log(LogLevel::Error, "Net", method + " " + url + ": " + curl_easy_strerror(result));
  return std::nullopt;
}

void PostToChat(const std::string& webhook, const std::string& text) {
  constexpr size_t longestPiece = 2048;
  // Lengths count UTF-16 units: a text of 5000 goes in pieces from 0, 2048 and 4096, and an empty
  // one sends nothing.
  for (size_t start = 0; start < Utf16Length(text); start += longestPiece) {
    const Json content = Json::Object({{"content", std::string(Utf16Part(text, start, longestPiece))}});
    SendHttpRequest("POST", webhook, Json::Object({{"msgtype", "text"}, {"text", content}}).Write(), "application/json");
  }
}

}  // namespace zarn::NetModule
