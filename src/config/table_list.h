#pragma once

#include <string_view>
#include <vector>

namespace google::protobuf {
class Message;
}

namespace zarn::XlsxReader {

struct TableInfo {
  const google::protobuf::Message& row;  // an empty one
  std::vector<std::string_view> keys;
  // The row of the fixed-point twin and the name of its file, when the table has one.
  const google::protobuf::Message* fixedPointRow;
  std::string_view fixedPointFile;
};

// By name.
const std::vector<TableInfo>& AllTables();

}  // namespace zarn::XlsxReader
