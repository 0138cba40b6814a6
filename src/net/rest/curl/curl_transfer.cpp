/*
 * Carries one HTTP request through libcurl with as many attempts as its order allows. The caller
 * runs Prepare, lets libcurl perform the handle, passes the result to EndAttempt and starts over
 * while that returns true. Meanwhile libcurl's callbacks fill the reply: ReadHeader the status and
 * headers, OnBody the body, in memory or in a temporary file. Redirects aren't left to libcurl:
 * FollowRedirect rewrites the stored order, and the next Prepare sends what it says then. Warnings
 * and the count of used retries pile up over the attempts.
 */
#include "net/rest/curl/curl_transfer.h"

#include <charconv>
#include <filesystem>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "net/rest/curl/curl_result.h"
#include "net/rest/secrets.h"
#include "net/rest/url.h"

namespace zarn::CurlBind {

using Moxa::Network::HideSecretsInUrl;
using Moxa::Network::IsThisMachine;
using Moxa::Network::Origin;

namespace {

constexpr int64_t largestInMemory = int64_t{64} << 20;

// In the same directory as the wanted file, so that the rename in CloseOutput can replace the old
// file in one step.
std::string TemporaryName(const std::string& path) { return path + "_tmp"; }

// T must be the very type libcurl writes for `what`, such as curl_off_t for the values ending in
// _T, since the variadic call doesn't convert. If libcurl can't tell, the zero value stays.
template <class T> T Info(CURL* handle, CURLINFO what) {
  T value{};
  curl_easy_getinfo(handle, what, &value);
  return value;
}
void DropSecrets(HeaderMap& headers) {
  HeaderMap kept;
  for (const auto& [name, value] : headers) {
    if (!Moxa::Network::IsSecretName(name)) kept.insert_or_assign(name, value);
  }
  headers = std::move(kept);
}

// Copies the text, since libcurl owns it and may free it with the next run or with the handle.
std::string InfoText(CURL* handle, CURLINFO what) {
  const char* text = Info<const char*>(handle, what);
  return text == nullptr ? "" : text;
}

}  // namespace

// In the last initializer `order` is the member, which is filled by then because it is declared
// before retriesLeft.
CurlTransfer::CurlTransfer(uint64_t id, CurlOrder wanted, std::shared_ptr<CurlCounts> counts, CURL* handle)
    : id(id), order(std::move(wanted)), counts(std::move(counts)), handle(handle), retriesLeft(order.retries) {}

// The handle goes first, as it may still point to the header list. A file that is still open is
// only a partial one and is deleted.
CurlTransfer::~CurlTransfer() {
  if (handle != nullptr) curl_easy_cleanup(handle);
  curl_slist_free_all(headerList);
  CloseOutput(false);
}

// The reset drops the options, which point into this object, but keeps the handle's open
// connections for the next user. The null left behind keeps the destructor from cleaning up a
// handle that was given away.
CURL* CurlTransfer::TakeHandle() {
  curl_easy_reset(handle);
  return std::exchange(handle, nullptr);
}

void CurlTransfer::Prepare() {
  reply.status = 0;
  reply.message.clear();
  reply.headers.clear();
  reply.sentHeaders.clear();
  reply.body.clear();
  counts->received = 0;

  curl_easy_setopt(handle, CURLOPT_PRIVATE, this);
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // a look-up that hangs would hold up all others
  curl_easy_setopt(handle, CURLOPT_URL, order.url.c_str());
  const Origin origin = Origin::Of(order.url);
  // With http left out, libcurl ends the attempt with CURLE_UNSUPPORTED_PROTOCOL, which EndAttempt
  // notes as a refused address.
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, order.secureOnly && !origin.IsPrivate() ? "https" : "http,https");
  if (IsThisMachine(origin.host)) curl_easy_setopt(handle, CURLOPT_NOPROXY, "*");  // it would leave the machine
  curl_easy_setopt(handle, CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_2TLS);
  // Rather shares a connection than opens another. Over plain HTTP it would wait for the first reply of all.
  curl_easy_setopt(handle, CURLOPT_PIPEWAIT, origin.scheme == "https" ? 1L : 0L);
  if (!order.authorityPath.empty()) curl_easy_setopt(handle, CURLOPT_CAINFO, order.authorityPath.c_str());
  SetMethodAndBody();
  SetHeaders();
  SetLimits();
  OpenOutput();
  curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, &OnHeader);
  curl_easy_setopt(handle, CURLOPT_HEADERDATA, this);
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &OnBody);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, this);
  if (order.tellsProgress) {
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, &OnProgress);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, this);
  }
  if (order.keepsSentHeaders) {
    // libcurl shows the headers it sends only to the debug callback, and calls that only when
    // verbose.
    curl_easy_setopt(handle, CURLOPT_VERBOSE, 1L);
    curl_easy_setopt(handle, CURLOPT_DEBUGFUNCTION, &OnDebug);
    curl_easy_setopt(handle, CURLOPT_DEBUGDATA, this);
  }
}

void CurlTransfer::SetMethodAndBody() {
  if (order.method == "HEAD") {
    curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
    return;
  }
  const bool announcesBody = !order.body.empty() || order.method == "POST" || order.method == "PUT";
  if (announcesBody) {
    // libcurl doesn't copy the body, so order.body must stay unchanged until the attempt is over.
    // An empty vector may have a null pointer, which would make libcurl ask a read callback for
    // the body; "" announces a length of 0 instead.
    curl_easy_setopt(handle, CURLOPT_POSTFIELDS, order.body.empty() ? "" : reinterpret_cast<const char*>(order.body.data()));
    curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(order.body.size()));
  }
  // Replaces the method word alone: with POSTFIELDS set, a PUT would otherwise go out as POST.
  curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, order.method.c_str());
}

void CurlTransfer::SetHeaders() {
  // Built anew for each attempt, since a redirect may have taken headers out of the order. libcurl
  // keeps only a pointer to the list, so it must last as long as the attempt.
  curl_slist_free_all(headerList);
  headerList = curl_slist_append(nullptr, "Expect:");  // no waiting for leave to send the body
  for (const auto& [name, value] : order.headers) {
    // A value of nothing needs the semicolon, or the header is left out. A line break would begin another header.
    std::string line = value.empty() ? name + ";" : name + ":" + value;
    std::erase_if(line, [](char c) { return c == '\r' || c == '\n'; });
    headerList = curl_slist_append(headerList, line.c_str());
  }
  curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headerList);
  // Without a word any coding would be welcome. Stores that only have a packed form send it all the same, and libcurl
  // unpacks it.
  if (order.headers.Find("Accept-Encoding") == nullptr) curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "identity");
}

void CurlTransfer::SetLimits() {
  curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, static_cast<long>(order.lowSpeedLimit));
  curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, static_cast<long>(order.lowSpeedTimeout));
  // In seconds, 0 for no limit. It holds for one attempt: a timeout of 30 with 2 retries allows 3
  // attempts of 30 seconds each.
  curl_easy_setopt(handle, CURLOPT_TIMEOUT, static_cast<long>(std::max(0, order.timeout)));
  curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, static_cast<long>(order.connectTimeout));
  curl_easy_setopt(handle, CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(order.largestBody));  // as announced
  curl_easy_setopt(handle, CURLOPT_MAX_SEND_SPEED_LARGE, static_cast<curl_off_t>(order.outSpeedLimit));
  curl_easy_setopt(handle, CURLOPT_MAX_RECV_SPEED_LARGE, static_cast<curl_off_t>(order.inSpeedLimit));
}

// Beside the file that is wanted, which stays as it is until a whole one can take its place.
void CurlTransfer::OpenOutput() {
  if (order.outputPath.empty()) return;
  CloseOutput(false);
  const std::string path = TemporaryName(order.outputPath);
  std::error_code ignored;  // opening tells
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
  output = std::fopen(path.c_str(), "wbe");
  // The attempt goes on without a file. OnBody then refuses the first piece, and EndAttempt
  // reports a write error even if the body was empty.
  if (output == nullptr) reply.warnings.push_back("Can't write " + path);
}

// True only when the new file has taken its place. Closing writes out what is still buffered, so a
// full disk may show only here; in that case the temporary file is removed and the old one stays.
bool CurlTransfer::CloseOutput(bool keep) {
  if (output == nullptr) return false;
  const bool isWhole = std::fclose(std::exchange(output, nullptr)) == 0;
  const std::string path = TemporaryName(order.outputPath);
  if (keep && isWhole && std::rename(path.c_str(), order.outputPath.c_str()) == 0) return true;
  std::remove(path.c_str());
  return false;
}

// Must run before the handle is reset, as the facts about the attempt are read from it.
bool CurlTransfer::EndAttempt(CURLcode result) {
  reply.result = result;
  reply.url = InfoText(handle, CURLINFO_EFFECTIVE_URL);
  reply.address = InfoText(handle, CURLINFO_PRIMARY_IP);
  reply.announcedIn = Info<curl_off_t>(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
  reply.announcedOut = Info<curl_off_t>(handle, CURLINFO_CONTENT_LENGTH_UPLOAD_T);
  reply.seconds = static_cast<double>(Info<curl_off_t>(handle, CURLINFO_TOTAL_TIME_T)) / 1e6;

  const bool isSuccess = result == CURLE_OK && reply.status >= 200 && reply.status < 300;
  // With an output path, the body of a 404 is thrown away and the result stays CURLE_OK, while a
  // 200 that couldn't be stored becomes a write error.
  if (!order.outputPath.empty() && !CloseOutput(isSuccess) && isSuccess) reply.result = CURLE_WRITE_ERROR;
  if (reply.result != CURLE_OK) {
    reply.warnings.push_back(
        Format("Failed to request: {0}, reason: {1}", HideSecretsInUrl(order.url), ResultName(reply.result)));
  }
  if (reply.result == CURLE_UNSUPPORTED_PROTOCOL) reply.refused = order.url;
  // A failed attempt is repeated unless its address was refused, which would only happen again. An
  // answer such as 503 is no failure here: FollowRedirect returns false for it, and the reply is
  // final.
  const bool wantsAnother = reply.result != CURLE_OK ? reply.refused.empty() : FollowRedirect();
  if (!wantsAnother || retriesLeft <= 0) return false;
  // Redirects and repeats share this count. With 2 retries, a failure and a redirect use it up,
  // and a further redirect is returned as the reply itself.
  --retriesLeft;
  ++reply.retriesUsed;
  return true;
}

bool CurlTransfer::FollowRedirect() {
  if (!order.followRedirect || reply.status < 300 || reply.status > 399) return false;
  std::string target = InfoText(handle, CURLINFO_REDIRECT_URL);
  const Origin from = Origin::Of(order.url), to = Origin::Of(target);
  if (to.scheme != "https" && to.scheme != "http") return false;
  // Nobody else sends what is private to a program on this machine.
  if (order.secureOnly && to.scheme == "http" && !(IsThisMachine(to.host) && IsThisMachine(from.host))) {
    reply.refused = target;
    return false;
  }
  // The headers leave the order for good, so they stay away even if a later redirect leads back to
  // the first server.
  if (to != from) {  // they were meant for the first server only
    DropSecrets(order.headers);
    target = Moxa::Network::WithoutUser(target);
  }
  constexpr int seeOther = 303, sendsAgain = 307;  // the latter and 308 ask for just that
  // The same host may see the body again, unless the way there falls from https to http.
  const bool mayKnow = to.host == from.host && (to.scheme == "https" || from.scheme == "http");
  const bool isOrder = !order.body.empty() || (order.method != "GET" && order.method != "HEAD");
  // A POST to host a that is sent on to host b ends here with 307 and returns that reply. With 302
  // it goes to b as a GET without a body, and with 307 to another path on a it is sent again in
  // full.
  if (isOrder && !mayKnow && reply.status >= sendsAgain) return false;
  if (isOrder && (!mayKnow || reply.status == seeOther)) ForgetBody();
  order.url = Moxa::Network::EscapeUrl(target);
  return true;
}

// What the request was to do is done, or not for others to do; what came of it can be read.
void CurlTransfer::ForgetBody() {
  order.body.clear();
  // It described the body that is gone.
  order.headers.erase("Content-Encoding");
  if (order.method != "HEAD") order.method = "GET";
}

// Each line comes on its own. A new status line begins the final reply after an interim one.
void CurlTransfer::ReadHeader(std::string_view line) {
  line = TrimEnd(line, "\r\n");
  if (line.empty()) isHeadOver = true;
  if (line.starts_with("HTTP/")) {
    isHeadOver = false;
    reply.headers.clear();
    // For "HTTP/1.1 200 OK" this is 8, and statusEnd below is 3 within "200 OK". Without a space
    // `find` gives npos, which `min` turns into the length, so that substr stays in range.
    const size_t statusStart = std::min(line.find(' '), line.size());
    reply.httpVersion = line.substr(0, statusStart);
    line = TrimStart(line.substr(statusStart));
    const size_t statusEnd = std::min(line.find(' '), line.size());
    std::from_chars(line.data(), line.data() + statusEnd, reply.status);
    reply.message = Trim(line.substr(statusEnd));
    return;
  }
  if (isHeadOver) return;  // a trailer may not replace what the body was read by
  const size_t colon = line.find(':');
  if (colon == std::string_view::npos) {
    reply.warnings.push_back("Invalid header: " + std::string(line));
  } else {
    // A name that comes again, in any letter case, replaces the earlier value.
    reply.headers.insert_or_assign(std::string(Trim(line.substr(0, colon))), std::string(Trim(line.substr(colon + 1))));
  }
}

void CurlTransfer::ReadSentHeaders(std::string_view lines) {
  // Dropping empty pieces matters below, where size() - 1 would wrap around for one.
  const auto all = Split(lines, "\r\n", EmptyPieces::Drop);
  for (size_t i = 1; i < all.size(); ++i) {  // behind the request line
    const size_t colon = std::min(all[i].find(':'), all[i].size() - 1);
    reply.sentHeaders.insert_or_assign(std::string(Trim(all[i].substr(0, colon))),
                                       std::string(Trim(all[i].substr(colon + 1))));
  }
}

// Any other count than the one received would make libcurl end the transfer.
size_t CurlTransfer::OnHeader(char* data, size_t size, size_t count, void* self) {
  static_cast<CurlTransfer*>(self)->ReadHeader({data, size * count});
  return size * count;
}

size_t CurlTransfer::OnBody(char* data, size_t size, size_t count, void* self) {
  auto& transfer = *static_cast<CurlTransfer*>(self);
  const size_t length = size * count;
  const CurlOrder& order = transfer.order;
  // The order's own limit goes first; without one, memory takes 64 MiB and a file has no limit.
  const int64_t most = order.largestBody > 0 ? order.largestBody : order.outputPath.empty() ? largestInMemory : INT64_MAX;
  // The subtraction can't overflow as a sum could. With a limit of 100 and 90 received, a piece of
  // 16 is more than the 10 left. The pieces come unpacked, so this also stops a small packed reply
  // that grows too large.
  if (static_cast<int64_t>(length) > most - transfer.counts->received) return 0;  // ends the attempt
  if (order.outputPath.empty()) {
    transfer.reply.body.insert(transfer.reply.body.end(), data, data + length);
  } else if (transfer.output == nullptr || std::fwrite(data, 1, length, transfer.output) != length) {
    return 0;  // ends the attempt
  }
  transfer.counts->received += static_cast<int64_t>(length);
  return length;
}

// Anything but 0 returned here would abort the transfer. The totals are 0 as long as libcurl
// doesn't know them.
int CurlTransfer::OnProgress(void* self, curl_off_t downloadTotal, curl_off_t downloaded, curl_off_t uploadTotal,
                             curl_off_t uploaded) {
  CurlCounts& counts = *static_cast<CurlTransfer*>(self)->counts;
  counts.downloadTotal = downloadTotal;
  counts.downloaded = downloaded;
  counts.uploadTotal = uploadTotal;
  counts.uploaded = uploaded;
  return 0;
}

int CurlTransfer::OnDebug(CURL*, curl_infotype kind, char* data, size_t size, void* self) {
  if (kind == CURLINFO_HEADER_OUT) static_cast<CurlTransfer*>(self)->ReadSentHeaders({data, size});
  return 0;
}

}  // namespace zarn::CurlBind
