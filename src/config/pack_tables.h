#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace zarn {

struct PackedTables {
  std::map<std::string, std::string> files;  // bytes by asset name, as "Data/Xlsx/HeroConfig"
  std::vector<std::string> errors;           // "file:line: what is wrong"; the files hold good only without any
};

// Makes the table files from rows written as text. HeroConfig.json in the folder holds the rows of that
// table, a list of objects with the schema's names; or a folder HeroConfig does, whose files are joined in
// the order of their names. A table without rows gets an empty file. A row with {"$like": KEY, …} is like one before it.
//
// The same rows make the fixed-point twin: it takes the digits as they are written, never a float's.
PackedTables PackTables(const std::filesystem::path& folder);

}  // namespace zarn
