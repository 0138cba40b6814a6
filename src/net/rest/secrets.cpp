/*
 * Replaces secrets in addresses and JSON bodies by "***" but keeps the shape around them, so that
 * a log stays readable. A body is parsed and walked recursively, and the texts found in it get the
 * same masking as an address. Names decide first: a member or query part with a telling name loses
 * its value, whatever that is. A body that can't be parsed yields an empty text.
 */
#include "net/rest/secrets.h"

#include <algorithm>
#include <array>

#include "engine/core/json.h"
#include "engine/core/text.h"
#include "net/rest/url.h"

namespace zarn::Moxa::Network {

namespace {

constexpr std::string_view hidden = "***";
constexpr size_t longestBody = 65'536;

Json HideIn(const Json& value) {
  if (value.IsList()) {
    Json list = Json::List();
    for (const Json& item : value.Items()) list.Add(HideIn(item));
    return list;
  }
  if (value.IsText()) return HideSecretsInUrl(value.ToText());  // which leaves other texts as they are
  if (!value.IsObject()) return value;
  Json object = Json::Object();
  for (const auto& [name, member] : value.Members()) {
    // A secret member is replaced whole, so a list or object under such a name isn't searched any
    // further.
    object.Set(name, IsSecretName(name) ? Json(hidden) : HideIn(member));
  }
  return object;
}

}  // namespace

bool IsSecretName(std::string_view name) {
  static constexpr std::array parts = {"auth",  "token",  "cookie",   "secret",     "password", "passwd",
                                       "code",  "sign",   "ticket",   "credential", "session",  "phone",
                                       "email", "idcard", "deviceid", "devicehash", "guestid",  "key"};
  std::string plain = ToLower(name);
  std::erase_if(plain, [](char c) { return c == '_' || c == '-'; });
  // "number" has to be the whole name, so "page_number" stays visible. The parts match anywhere:
  // "X-Access-Token" becomes "xaccesstoken", which holds "token".
  return plain == "number" ||
         std::ranges::any_of(parts, [&](const char* part) { return plain.find(part) != std::string::npos; });
}

std::string HideSecretsInUrl(std::string_view url) {
  std::string shown(url.substr(0, url.find('?')));
  const size_t schemeEnd = shown.find("://");
  const size_t hostEnd = schemeEnd == std::string::npos ? 0 : shown.find('/', schemeEnd + 3);
  const size_t user = shown.rfind('@', hostEnd);
  if (schemeEnd != std::string::npos && user != std::string::npos && user > schemeEnd) {
    shown.replace(schemeEnd + 3, user - schemeEnd - 3, hidden);
  }
  const size_t queryStart = url.find('?');
  if (queryStart == std::string_view::npos) return shown;
  char separator = '?';
  for (const std::string_view part : Split(url.substr(queryStart + 1), "&")) {
    const std::string_view name = part.substr(0, part.find('='));
    // A value may itself hold an address with a query.
    const bool isSecret = IsSecretName(name) || Unescape(part).find_first_of("?&=%", name.size() + 1) != std::string::npos;
    shown += separator;
    if (isSecret) ((shown += name) += '=') += hidden;
    else shown += part;
    separator = '&';
  }
  return shown;
}

std::string HideSecretsInBody(std::string_view body) {
  if (body.size() > longestBody) return "";
  try {
    const Json read = Json::Parse(body);
    return read.IsObject() || read.IsList() ? HideIn(read).Write() : "";
  } catch (const JsonError&) {
    return "";
  }
}

}  // namespace zarn::Moxa::Network
