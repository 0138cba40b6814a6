#pragma once

#include <string_view>
#include <vector>

namespace google::protobuf {
class Message;
}

namespace zarn::XlsxReader {

class XlsxLoaderBase;

struct TableInfo {
  std::string_view name;
  const google::protobuf::Message& row;  // an empty one
  XlsxLoaderBase& (*getLoader)();
  std::vector<std::string_view> keys;
  // The row of the fixed-point twin, the name of its file, its own name and its loader, when the table has one.
  const google::protobuf::Message* fixedPointRow;
  std::string_view fixedPointFile, fixedPointName;
  XlsxLoaderBase& (*getFixedPointLoader)();
};

// By name.
const std::vector<TableInfo>& AllTables();

}  // namespace zarn::XlsxReader
