#include "net/rest/url.h"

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
      const auto byte = static_cast<unsigned char>(c);
      (escaped += '%') += {digits[byte >> 4], digits[byte & 15]};
    }
  }
  return escaped;
}

}  // namespace

Origin Origin::Of(std::string_view url) {
  const size_t schemeEnd = url.find("://");
  if (schemeEnd == std::string_view::npos) return {};
  Origin origin{.scheme = ToLower(url.substr(0, schemeEnd)), .host = {}, .port = {}};
  url.remove_prefix(schemeEnd + 3);
  url = url.substr(0, url.find_first_of("/?#\\"));
  if (const size_t user = url.rfind('@'); user != std::string_view::npos) url.remove_prefix(user + 1);
  const size_t colon = url.rfind(':');
  const bool hasPort = colon != std::string_view::npos && url.find(']', colon) == std::string_view::npos;
  origin.host = ToLower(url.substr(0, hasPort ? colon : url.size()));
  if (hasPort) origin.port = url.substr(colon + 1);
  if (origin.port.empty()) origin.port = origin.scheme == "https" || origin.scheme == "wss" ? "443" : "80";
  return origin;
}

bool IsThisMachine(std::string_view host) {
  const bool isNumbers = host.find_first_not_of("0123456789.") == std::string_view::npos;
  return host == "localhost" || host == "::1" || host == "[::1]" || (host.starts_with("127.") && isNumbers);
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

std::string EscapeUrl(std::string_view url) { return Escape(url, "-._~:/?#[]@!$&'()*+,;=%"); }

std::string Unescape(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    const auto byte = text[i] == '%' && text.size() - i > 2 ? FromHex(text.substr(i + 1, 2)) : std::nullopt;
    plain += byte ? static_cast<char>(byte->front()) : text[i];
    if (byte) i += 2;
  }
  return plain;
}

}  // namespace zarn::Moxa::Network
