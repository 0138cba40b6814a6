#pragma once

#include <memory>
#include <string>

#include "config/messages.h"
#include "framework/debug/log_tool.h"
#include "framework/native/host_files.h"

namespace zarn::Moxa::Proto {

// Files that hold one message and nothing else.
struct PBFileHelper {
  // Null when there is no such file, or when it can't be read, which is logged.
  template <class T> static std::shared_ptr<T> Load(const std::string& path) {
    try {
      const std::optional<std::string> bytes = Native::IO::ReadAllBytes(path);
      return bytes ? ProtoExtension::FromData<T>(*bytes) : nullptr;
    } catch (const std::exception&) {
      Debug::LogTool::LogException("Asset", std::current_exception());
    }
    return nullptr;
  }
  static void Save(const google::protobuf::Message& message, const std::string& path) {
    Native::IO::WriteAllBytes(path, ProtoExtension::ByteString(message));
  }
};

}  // namespace zarn::Moxa::Proto
