#pragma once

#include <optional>
#include <string>

namespace zarn::NetModule {

// Sends a request and waits for the answer, for half a minute at most: not for the main thread. The answer's body, or
// none when there was no answer or one that tells of a failure, which is logged.
std::optional<std::string> SendHttpRequest(const std::string& method, const std::string& url, const std::string& body,
                                           const std::string& contentType = "application/octet-stream");

// Posts a text to a chat room. A long one goes in several pieces, also when one of them fails.
void PostToChat(const std::string& webhook, const std::string& text);

}  // namespace zarn::NetModule
