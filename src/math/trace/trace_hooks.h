#pragma once

#include <functional>
#include <optional>
#include <string>

namespace zarn {

// Sends a request and waits for the answer, but not for ever. The answer's body, or none when there was no
// answer or one that tells of a failure. The room of HTTP fills it; without it nothing is sent.
inline std::function<std::optional<std::string>(const std::string& method, const std::string& url,
                                                const std::string& body)>
    sendTraceRequest;

}  // namespace zarn
