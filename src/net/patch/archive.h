#pragma once

#include <string>

namespace zarn::Moxa::Asset {

// Unpacks a zip archive into an empty folder. Throws IoError when it can't be read or there is no room for it, and for
// entries that are links or would land elsewhere. For worker threads.
void UnpackArchive(const std::string& archive, const std::string& folder);

}  // namespace zarn::Moxa::Asset
