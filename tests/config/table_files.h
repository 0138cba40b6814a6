/*
 * Feeds the table loader from strings in memory and catches what is logged. A test puts the output
 * of TableOf into `files` under the name the loader asks for; tables are read through the bridge
 * that TableTest installs. The fixture removes tables, bridge and sink again, so tests don't
 * affect each other.
 */
#pragma once

#include <google/protobuf/message.h>
#include <gtest/gtest.h>

#include <map>
#include <string>
#include <vector>

#include "config/xlsx_loader_center.h"
#include "engine/core/log.h"

namespace zarn {

// Table files in memory.
class TableFiles : public XlsxReader::IXlsxLoaderBridge {
 public:
  TableFile GetBytes(std::string_view messageName) override {
    asked.emplace_back(messageName);
    auto file = files.find(std::string(messageName));
    if (file == files.end()) return {};
    return {file->second, nullptr};
  }

  std::map<std::string, std::string> files;
  std::vector<std::string> asked;
};

// Copies the integer in the machine's own byte order: on a little-endian one, 3 becomes 03 00 00
// 00.
inline std::string Length(int32_t length) { return {reinterpret_cast<const char*>(&length), 4}; }
inline std::string Record(const std::string& row) { return Length(static_cast<int32_t>(row.size())) + row; }
template <class... Messages> std::string TableOf(const Messages&... rows) {
  // The closing "" lets the fold work without rows, which gives an empty file.
  return (Record(rows.SerializeAsString()) + ... + "");
}

// Every test starts without tables; what is reported stands in `log`, as "Error: text".
class TableTest : public testing::Test {
 protected:
  TableTest() {
    Own<TableFiles> bridge = MakeOwn<TableFiles>();
    tables = bridge;
    XlsxReader::XlsxLoaderCenter::Initialize(std::move(bridge));
    oldSink = SetLogSink([this](LogLevel level, std::string_view, std::string_view message) {
      const char* names[] = {"Debug", "Info", "Warning", "Error"};
      log.push_back(names[static_cast<int>(level)] + (": " + std::string(message)));
    });
  }
  ~TableTest() override {
    XlsxReader::XlsxLoaderCenter::ForgetTables();
    XlsxReader::XlsxLoaderCenter::Initialize(nullptr);
    // The sink captures `this`, so it must be gone before the fixture is.
    SetLogSink(oldSink);
  }

  Ptr<TableFiles> tables;
  std::vector<std::string> log;

 private:
  LogSink oldSink;
};

}  // namespace zarn
