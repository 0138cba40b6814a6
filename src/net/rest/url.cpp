/*
 * Takes addresses apart, puts them together again, and escapes or unescapes their characters.
 * Origin::Of, WithoutUser and TargetOf share one path: the address is escaped, libcurl parses it,
 * and the parts are then asked for one by one. An address that libcurl refuses gives empty parts
 * instead of an error, so callers have to reckon with empty results.
 */
#include "net/rest/url.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <memory>

#include "engine/core/text.h"

namespace zarn::Moxa::Network {

namespace {

bool IsPlain(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); }

std::string Escape(std::string_view text, std::string_view allowed) {
  static constexpr char digits[] = "0123456789ABCDEF";
  std::string escaped;
  escaped.reserve(text.size());
  for (const char c : text) {
    if (IsPlain(c) || allowed.find(c) != std::string_view::npos) {
      escaped += c;
    } else {
      // Where char is signed, the byte 0xE9 would be negative and point outside the digits. As an
      // unsigned 233 it gives 14 and 9, hence "%E9".
      const auto byte = static_cast<unsigned char>(c);
      (escaped += '%') += {digits[byte >> 4], digits[byte & 15]};
    }
  }
  return escaped;
}

// An address taken apart by whoever will use it: a second opinion on it would let secrets go astray.
class UrlParts {
 public:
  explicit UrlParts(std::string_view url) : parts(curl_url(), &curl_url_cleanup) {
    // The flag admits schemes that libcurl can't transfer itself, since it only has to parse here.
    isValid = curl_url_set(parts.get(), CURLUPART_URL, EscapeUrl(url).c_str(), CURLU_NON_SUPPORT_SCHEME) == CURLUE_OK;
  }
  std::string Get(CURLUPart part) const {
    char* found = nullptr;
    if (!isValid || curl_url_get(parts.get(), part, &found, 0) != CURLUE_OK) return {};
    // The text belongs to libcurl's allocator, so it is copied first and then given back with
    // curl_free.
    std::string text(found);
    curl_free(found);
    return text;
  }
  void Remove(CURLUPart part) { curl_url_set(parts.get(), part, nullptr, 0); }

 private:
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts;
  bool isValid;
};

bool IsEncrypted(std::string_view scheme) { return scheme == "https" || scheme == "wss" || scheme == "tls"; }

std::string UsualPort(std::string_view scheme) { return IsEncrypted(scheme) ? "443" : "80"; }

}  // namespace

Origin Origin::Of(std::string_view url) {
  const UrlParts parts(url);
  Origin origin{ToLower(parts.Get(CURLUPART_SCHEME)), ToLower(parts.Get(CURLUPART_HOST)), parts.Get(CURLUPART_PORT)};
  if (origin.port.empty() && !origin.host.empty()) origin.port = UsualPort(origin.scheme);
  return origin;
}

std::string Origin::Authority() const { return port == UsualPort(scheme) ? host : host + ":" + port; }
bool Origin::IsPrivate() const { return IsEncrypted(scheme) || IsThisMachine(host); }

bool IsThisMachine(std::string_view host) {
  constexpr uint32_t loopback = 127;  // the first of the four numbers
  in_addr address;
  const bool isNumbers = inet_pton(AF_INET, std::string(host).c_str(), &address) == 1;
  return host == "localhost" || host == "::1" || host == "[::1]" || (isNumbers && ntohl(address.s_addr) >> 24 == loopback);
}

std::string WithoutUser(std::string_view url) {
  UrlParts parts(url);
  parts.Remove(CURLUPART_USER);
  parts.Remove(CURLUPART_PASSWORD);
  return parts.Get(CURLUPART_URL);
}

std::string TargetOf(std::string_view url) {
  const UrlParts parts(url);
  const std::string path = parts.Get(CURLUPART_PATH), query = parts.Get(CURLUPART_QUERY);
  return (path.empty() ? "/" : path) + (query.empty() ? "" : "?" + query);
}

std::string EscapeQueryPart(std::string_view text) { return Escape(text, "-._~"); }

std::string ToQuery(const QueryTable& table) {
  std::string query;
  for (const auto& [key, value] : table) {
    if (!query.empty()) query += '&';
    query += EscapeQueryPart(key) + "=" + EscapeQueryPart(value);
  }
  return query;
}

// '%' is allowed so that what is escaped already stays as it is: "%20" must not become "%2520".
std::string EscapeUrl(std::string_view url) { return Escape(url, "-._~:/?#[]@!$&'()*+,;=%"); }

std::string Unescape(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    // Two characters have to follow the '%', so "5%" and "5%2" are kept as they stand. Where
    // FromHex gives nothing, the '%' is kept as well.
    const auto byte = text[i] == '%' && text.size() - i > 2 ? FromHex(text.substr(i + 1, 2)) : std::nullopt;
    plain += byte ? static_cast<char>(byte->front()) : text[i];
    if (byte) i += 2;
  }
  return plain;
}

}  // namespace zarn::Moxa::Network
