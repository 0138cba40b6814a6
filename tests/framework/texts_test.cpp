#include <gtest/gtest.h>

#include "engine/bench.h"
#include "engine/core/format.h"
#include "engine/german_locale.h"
#include "framework/debug/log_tool.h"
#include "framework/locale/localization_manager.h"
#include "framework/native/native_interface.h"
#include "framework/utility/runtime_utility.h"

namespace zarn::Moxa {
namespace {

TEST(Texts, StayAsTheyAreWhereCommasStandBeforeDecimals) {
  const GermanLocale german;
  Bench bench;
  using Utility::RuntimeUtilitly;
  EXPECT_EQ(Format("{0} {1:F2} {2:N1} {3:0.00}", 1234.5, 1234.5f, 1234.5, 0.125), "1234.5 1234.50 1,234.5 0.13");
  EXPECT_EQ(RuntimeUtilitly::ToHumanreadable(1536) + RuntimeUtilitly::SizeString(1536), "1.50 KB1.536 KB");
  EXPECT_EQ(Debug::LogTool::ProcessLog(Debug::LogLevel::Error, "UI", Format("{0}", 0.5)).substr(9), "|Error|UI] 0.5");
  EXPECT_EQ(Json::Parse("[0.5, 1e3]")[0].ToFloat(), 0.5f);
  EXPECT_EQ(Json(0.5).Write(), "0.5");
  const auto bridge = GameObject::Create()->AddComponent<Native::NativeInterface>();
  bridge->OnPowerChange("0.25");
  bridge->OnConnectionChange("WIFI_0.75");
  EXPECT_EQ(bridge->Power + bridge->ConnectStrength, 1);
}

}  // namespace
}  // namespace zarn::Moxa
