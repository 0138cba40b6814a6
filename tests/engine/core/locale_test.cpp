#include <gtest/gtest.h>

#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <locale>

#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/number.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

using namespace zarn;

namespace {

// While it lives, the whole process writes one half as "0,5".
class GermanLocale {
 public:
  GermanLocale() {
    char name[] = "/tmp/locale-XXXXXX";
    folder = mkdtemp(name);
    const std::string command = "localedef -i de_DE -f UTF-8 " + folder + "/de_DE.UTF-8";
    EXPECT_EQ(std::system(command.c_str()), 0);
    setting = "LOCPATH=" + folder;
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

TEST(Locale, ChangesNoText) {
  const GermanLocale german;
  char text[8];
  std::snprintf(text, sizeof text, "%.1f", 0.5);
  ASSERT_STREQ(text, "0,5") << "the locale is not in force";

  EXPECT_EQ(Format("{0} {0:F2} {0:N1} {0:0.0} {1:N0}", 1234.5, 1234567), "1234.5 1234.50 1,234.5 1234.5 1,234,567");
  EXPECT_EQ(ParseDouble("1.5"), 1.5);
  EXPECT_FALSE(ParseDouble("1,5"));
  EXPECT_EQ(Json(0.5).Write(), "0.5");
  EXPECT_EQ(Json::Parse("[1.5]")[0].ToDouble(), 1.5);
}

}  // namespace
