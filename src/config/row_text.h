#pragma once

#include "engine/core/json.h"

namespace google::protobuf {
class Message;
}

namespace zarn {

// How the numbers that a plain table has as float are stored.
enum class RealNumbers { AsFloat, AsRawFp };

// Fills an empty row, or a message inside one, with what is written as text. Bytes are written as Base64. Throws a
// JsonError with the place of what is wrong.
void ReadRow(const Json& text, google::protobuf::Message& row, RealNumbers realNumbers);

}  // namespace zarn
