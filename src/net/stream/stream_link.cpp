/*
 * Lets libcurl open a TCP or TLS connection, then moves raw bytes over it without blocking.
 * Connect is polled until it returns true, and Send and Receive need that first. Failed connects
 * and transfers are thrown as IoError with libcurl's text.
 */
#include "net/stream/stream_link.h"

#include <curl/curl.h>

#include "net/rest/curl/curl_easy.h"
#include "net/rest/curl/curl_multi.h"

namespace zarn::Moxa::Network::Connection {

namespace {

[[noreturn]] void Fail(CURLcode result) { throw IoError(curl_easy_strerror(result)); }

}  // namespace

// libcurl only connects, with its names, proxies and certificates; the bytes are ours.
StreamLink::StreamLink(const std::string& host, const std::string& port, bool isSecure) {
  CurlBind::CurlMulti::Initialize();
  multi = curl_multi_init();
  easy = curl_easy_init();
  if (multi == nullptr || easy == nullptr) throw Error("libcurl gives no handle");
  const std::string url = (isSecure ? "https://" : "http://") + host + ":" + port;
  curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
  curl_easy_setopt(easy, CURLOPT_CONNECT_ONLY, 1L);
  // A proxy must pass the bytes through as they are, not read them as HTTP requests.
  curl_easy_setopt(easy, CURLOPT_HTTPPROXYTUNNEL, 1L);
  curl_easy_setopt(easy, CURLOPT_SSL_ENABLE_ALPN, 0L);
  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);
  const std::string& authorities = CurlBind::CurlEasy::s_capath;
  if (!authorities.empty()) curl_easy_setopt(easy, CURLOPT_CAINFO, authorities.c_str());
  curl_multi_add_handle(multi, easy);
}

StreamLink::~StreamLink() {
  // libcurl wants the easy handle out of the multi handle before either is cleaned up.
  curl_multi_remove_handle(multi, easy);
  curl_easy_cleanup(easy);
  curl_multi_cleanup(multi);
}

bool StreamLink::Connect() {
  int running = 0, left = 0;
  // The message about the finished connect is read only once, so without this later calls would
  // find none and return false.
  if (isConnected) return true;
  curl_multi_perform(multi, &running);
  const CURLMsg* message = curl_multi_info_read(multi, &left);
  if (message == nullptr || message->msg != CURLMSG_DONE) return false;
  if (message->data.result != CURLE_OK) Fail(message->data.result);
  return isConnected = true;
}

std::optional<size_t> StreamLink::Receive(std::span<uint8_t> buffer) {
  size_t got = 0;
  const CURLcode result = curl_easy_recv(easy, buffer.data(), buffer.size(), &got);
  // Nothing has come yet, unlike 0 bytes, which mean that the other side has closed.
  if (result == CURLE_AGAIN) return std::nullopt;
  if (result != CURLE_OK) Fail(result);
  return got;
}

size_t StreamLink::Send(std::span<const uint8_t> bytes) {
  size_t sent = 0;
  const CURLcode result = curl_easy_send(easy, bytes.data(), bytes.size(), &sent);
  if (result != CURLE_OK && result != CURLE_AGAIN) Fail(result);
  // May be less than was given, or 0 when the socket takes no more for now: if 1000 of 4000 bytes
  // went, the caller has 3000 left to send.
  return sent;
}

}  // namespace zarn::Moxa::Network::Connection
