/*
 * Logs the file and the reason as an error, then raises Found with the file.
 */
#include "engine/core/damaged_files.h"

#include "engine/core/log.h"

namespace zarn {

void DamagedFiles::Report(const std::string& file, const std::string& reason) {
  Log(LogLevel::Error, "Files", file + " is damaged: " + reason);
  Found.Raise(file);
}

}  // namespace zarn
