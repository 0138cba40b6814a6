#pragma once

#include <string>

// Scripts name files, and they come by updates. Whatever takes a path from them asks here, so that a bad one reaches the
// game's own folders at most. Both give the path back, or throw an IoError that names it: for one that leads elsewhere, by
// ".." or a link, too.
namespace zarn::Moxa::Native {

std::string FileToRead(const std::string& path);
std::string FileToWrite(const std::string& path);  // or to delete; what was installed stays as it is
// The same for what the player has saved. He may have moved folders of it, and left links in their places.
std::string SavedFile(const std::string& path);

}  // namespace zarn::Moxa::Native
