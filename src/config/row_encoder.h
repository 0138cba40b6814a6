#pragma once

#include <string>

#include "engine/core/json.h"

namespace google::protobuf {
class Descriptor;
}

namespace zarn {

// How the numbers that a plain table has as float are stored.
enum class RealNumbers { AsFloat, AsRawFp };

// Encodes a row that is written as text. Throws a JsonError with the place of what is wrong.
std::string EncodeRow(const Json& row, const google::protobuf::Descriptor& type, RealNumbers realNumbers);

}  // namespace zarn
