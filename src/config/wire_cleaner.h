#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class Descriptor;
}

namespace zarn {

struct CleanedWire {
  std::string data;
  bool isWhole = true;  // false when something broken ended it early
};

// An encoded message without what its readers choke on: texts with broken UTF-8 are repaired, and single
// floats of -0 left out, which others read as unset. It ends before the first field that is broken.
CleanedWire CleanWire(std::string_view data, const google::protobuf::Descriptor& type);

}  // namespace zarn
