#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// The little of the protocol-buffers encoding that traces need.
namespace zarn::LogTrack {

void PutNumber(std::string& message, uint32_t field, int64_t value);
void PutText(std::string& message, uint32_t field, std::string_view text);

// Shows each field of a message: a number, or a text or inner message. Throws FormatError for a broken one.
void ReadMessage(std::string_view message,
                 const std::function<void(uint32_t field, int64_t number, std::string_view text)>& take);

// Whole files. Failures are logged.
bool SaveFile(const std::string& path, std::string_view bytes);
std::optional<std::string> ReadFile(const std::string& path);

}  // namespace zarn::LogTrack
