#pragma once

#include <cstdint>
#include <string>

namespace zarn::CurlBind {

// The results that our own code gives or asks for; the others are libcurl's.
enum CurlResult : int32_t { OK = 0, OPERATION_TIMEDOUT = 28, ABORTED_BY_CALLBACK = 42 };

// "OPERATION_TIMEDOUT"; the number for what libcurl has no name for.
std::string ResultName(int32_t result);

}  // namespace zarn::CurlBind
