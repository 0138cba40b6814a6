/*
 * Builds a German locale in a temporary folder and makes it global; the destructor goes back to
 * the classic one and deletes the folder.
 */
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <locale>
#include <string>

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

namespace zarn {

// While it lives, the whole process writes one half as "0,5".
class GermanLocale {
 public:
  GermanLocale() {
    char name[] = "/tmp/locale-XXXXXX";
    folder = mkdtemp(name);
    const std::string command = "localedef -i de_DE -f UTF-8 " + folder + "/de_DE.UTF-8";
    EXPECT_EQ(std::system(command.c_str()), 0);
    setting = "LOCPATH=" + folder;
    // putenv keeps this pointer instead of a copy, so setting is a member and lives until unsetenv
    // removes the entry.
    putenv(setting.data());
#if __has_feature(address_sanitizer)
    const __lsan::ScopedDisabler libraryKeepsItsPaths;
#endif
    std::locale::global(std::locale("de_DE.UTF-8"));
  }
  ~GermanLocale() {
    std::locale::global(std::locale::classic());
    unsetenv("LOCPATH");
    std::filesystem::remove_all(folder);
  }

 private:
  std::string folder, setting;
};

}  // namespace zarn
