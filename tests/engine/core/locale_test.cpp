/*
 * Checks that formatting, parsing and JSON keep the decimal point while the C library writes a
 * decimal comma.
 */
#include <gtest/gtest.h>

#include <cstdio>

#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/number.h"
#include "engine/german_locale.h"

using namespace zarn;

namespace {

TEST(Locale, ChangesNoText) {
  const GermanLocale german;
  char text[8];
  // snprintf follows the C locale, so the comma here proves that the checks below test something.
  std::snprintf(text, sizeof text, "%.1f", 0.5);
  ASSERT_STREQ(text, "0,5") << "the locale is not in force";

  EXPECT_EQ(Format("{0} {0:F2} {0:N1} {0:0.0} {1:N0}", 1234.5, 1234567), "1234.5 1234.50 1,234.5 1234.5 1,234,567");
  EXPECT_EQ(ParseDouble("1.5"), 1.5);
  EXPECT_FALSE(ParseDouble("1,5"));
  EXPECT_EQ(Json(0.5).Write(), "0.5");
  EXPECT_EQ(Json::Parse("[1.5]")[0].ToDouble(), 1.5);
}

}  // namespace
