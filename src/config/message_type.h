#pragma once

#include <memory>
#include <string_view>

#include "engine/core/any.h"

namespace google::protobuf {
class Message;
}

namespace zarn {

// Messages for scripts and others who know their fields by name only, as PropertyName tells them.

// A row of a table, or another message that lives as long as the program. It can only be read. A part that isn't there
// is none, but a section that `Misc` lacks reads as an empty one.
Any RowToAny(const google::protobuf::Message& row);

// A message that can be changed. A part that isn't there is none. Of a oneof `payload` there is also `PayloadCase`,
// the number of the field that is set or 0, and `ClearPayload`; none for any of its messages empties it, too.
Any MessageToAny(std::shared_ptr<google::protobuf::Message> message);

// An empty one, by the name of its type; none when nothing has the name.
Any CreateMessage(std::string_view typeName);

// The message in here; throws ConversionError when it is something else.
const google::protobuf::Message& MessageOf(const Any& value);
// The same, held; null for none.
std::shared_ptr<google::protobuf::Message> SharedMessageOf(const Any& value);

// Puts all messages and their enumerations into the type table, by their full names: a script then makes one with
// `new CS.STFesActor()`.
void ExposeMessages();

}  // namespace zarn
