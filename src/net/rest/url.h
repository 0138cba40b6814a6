#pragma once

#include <string>
#include <string_view>

#include "engine/core/ordered_map.h"

// What requests need to know of addresses.
namespace zarn::Moxa::Network {

using QueryTable = OrderedMap<std::string, std::string>;

// The parts that decide who a request talks to, exactly as libcurl reads them. All in lower case; the port is that of the
// scheme when the address names none. All are empty for what is no address.
struct Origin {
  std::string scheme, host, port;

  static Origin Of(std::string_view url);
  bool operator==(const Origin&) const = default;
  std::string Authority() const;  // the host, with the port where it isn't the usual one
  // Nobody on the way can read what goes there: by TLS, or on this machine.
  bool IsPrivate() const;
};

// What goes there leaves no trace on any network.
bool IsThisMachine(std::string_view host);
// Without the name and the password that an address may hold.
std::string WithoutUser(std::string_view url);
// The path and the query, as a request names them.
std::string TargetOf(std::string_view url);

// As part of a query, so that no character of it changes the query.
std::string EscapeQueryPart(std::string_view text);
// "a=1&b=2", with everything escaped.
std::string ToQuery(const QueryTable& table);
// The address with characters escaped that none may hold, such as blanks and quotes.
std::string EscapeUrl(std::string_view url);
std::string Unescape(std::string_view text);

}  // namespace zarn::Moxa::Network
