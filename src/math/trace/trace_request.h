#pragma once

#include <optional>
#include <string>

namespace zarn {

// Sends a request and waits for the answer, for half a minute at most. The answer's body, or none when there was
// no answer or one that tells of a failure, which is logged.
std::optional<std::string> SendTraceRequest(const std::string& method, const std::string& url,
                                            const std::string& body);

}  // namespace zarn
