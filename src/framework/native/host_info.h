#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/marks.h"

namespace zarn::Moxa::Native {

// What the program knows of itself and its machine.
struct HIDDEN HostInfo {
  static inline std::string appVersion = "1.0.0";
  static inline int32_t publisher = 1001;  // see NativeInterface
  static inline std::vector<std::string> arguments;  // of the program
  static inline std::string deviceModel;
  static inline std::string systemLanguage = "English";  // of the device, by its English name: "ChineseSimplified"
  static inline std::string deviceId;  // the same at every start; says nothing about the machine to others

  // After HostFolders are set. Systems without a file for their id get one of ours.
  static void ReadDevice(const std::string& machineIdFile = "/etc/machine-id");
};

}  // namespace zarn::Moxa::Native
