/*
 * Checks values of the render code against written expectations: the quality level of a graphics
 * card, settings taken to JSON and back, sizes parsed from text, a light's angle, and the side
 * margins of wide screens. The first tests only call and compare. Those built on Margins put a
 * RenderManager into an object, set the screen by hand and step MainLoop where the manager has to
 * react. The screen and the list of resolutions are static, so a test has to set what it relies on
 * first.
 */
#include "app/render/pipeline/benchmarker.h"
#include "app/render/pipeline/render_manager.h"
#include "app/render/pipeline_bench.h"
#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "host/settings/settings_manager.h"

namespace zarn {
namespace {

// A name that is unknown or incomplete gives 0, as "Adreno (TM) 8" does. Case does not matter:
// "adreno (tm) 650" still gives 3.
TEST(GraphicsCards, AreRankedByName) {
  const struct {
    std::string_view name;
    int32_t level;
  } cases[] = {
      {"Adreno (TM) 730", 3},
      {"Adreno (TM) 725", 2},
      {"Adreno (TM) 710", 1},
      {"adreno (tm) 650", 3},
      {"Adreno (TM) 619", 2},
      {"Adreno (TM) 540", 2},
      {"Adreno (TM) 830", 3},
      {"Adreno (TM) 8", 0},
      {"Adreno", 0},
      {"Apple M1", 3},
      {"Apple A14 GPU", 2},
      {"Apple A12 GPU", 1},
      {"Apple A17 Pro GPU", 3},
      {"Apple B1", 0},
      {"Apple ", 0},
      {"Maleoon 910", 3},
      {"Maleoon 920", 0},
      {"Maleoon", 0},
      {"llvmpipe", 0},
      {"", 0},
  };
  for (const auto& [name, level] : cases) EXPECT_EQ(Benchmarker::LevelOf(name), level) << name;
  // A smaller rank is better: level 3 still holds at 69999, level 2 from 70000 to 104999, and
  // 105000 gives level 1. The first element spells out the pair so that the braces after it can
  // take its type.
  for (const auto& [rank, level] : {std::pair(69999, 3), {70000, 2}, {104999, 2}, {105000, 1}}) {
    EXPECT_EQ(Benchmarker::ToLevel(rank), level) << rank;
  }
}

TEST(GraphicSettings, OutliveAFile) {
  using Settings = ZarnRenderAsset::Settings;
  // The list is static, so entries left by another test would change how level 3 is read below.
  Settings::Resolutions.clear();
  Settings saved;
  saved.SetResolutionLevel(3);
  saved.SetMRTLighting(MRTType::V2);
  saved.MapLod = MapLOD::L2;
  saved.EffectLevel = VFXHubLOD::L1;
  saved.Resolution = {1920, 1080};
  saved.debug->TexelDensity = true;
  DataWriter writer;
  writer.writesNumbers = true;
  const Json data = Json::Parse(writer.Write(saved).Write(2));
  EXPECT_EQ(data["Resolution"].ToText(), "1920x1080");
  EXPECT_EQ(data["EffectLevel"].ToInt(), 1);
  EXPECT_EQ(data["ResolutionLevel"].ToInt(), 3);
  EXPECT_TRUE(data["debug"]["TexelDensity"].ToBool());
  EXPECT_FALSE(data.Has("ScreenResolution"));

  Settings read;
  DataReader reader("settings");
  reader.Fill(read, data);
  EXPECT_TRUE(reader.Problems().empty());
  EXPECT_EQ(FirstDifference(Dump(Any(Ref<Settings>(read.Clone()))), Dump(Any(Ref<Settings>(saved.Clone())))), "");
  EXPECT_EQ(read.ResolutionLevel(), 3);  // although nobody knew the levels yet
  Settings::Resolutions = {{100, 50}, {50, 25}};
  // With two entries the stored 3 reads as the last index, 1.
  EXPECT_EQ(read.ResolutionLevel(), 1);
  read.SetResolutionLevel(2);
  // -1 is not clamped to 0: the level still reads 1 afterwards.
  read.SetResolutionLevel(-1);
  EXPECT_EQ(read.ResolutionLevel(), 1);
  Settings::Resolutions.clear();
}

TEST(ResolutionSizes, AreReadFromText) {
  EXPECT_EQ(ResolutionSizeConverter::ConvertFrom("1280x720"), (ResolutionSize{1280, 720}));
  // Text without exactly two parts gives no value, while a part that is not a number throws.
  EXPECT_EQ(ResolutionSizeConverter::ConvertFrom("1280x720x2"), std::nullopt);
  EXPECT_EQ(ResolutionSizeConverter::ConvertFrom("1280"), std::nullopt);
  EXPECT_THROW(ResolutionSizeConverter::ConvertFrom("wide x 720"), FormatError);
}

TEST(LightColours, KeepTheirAngle) {
  ClearColors colors;
  // Angles are read back above 0 and up to 360, so 0 returns as 360 and -90 as 270.
  for (const auto& [written, read] : {std::pair(90.0f, 90.0f), {0, 360}, {200, 200}, {-90, 270}}) {
    colors.SetLightAngle(written);
    EXPECT_NEAR(colors.LightAngle(), read, 0.05f);
  }
}

class Margins : public testing::Test {
 protected:
  void SetScreen(int width, int height) {
    Screen::Display display;
    display.width = width;
    display.height = height;
    Screen::SetDisplay(display);
  }

  // Declared before manager, so it is built first and destroyed last.
  TraceBench bench;
  const Ptr<RenderManager> manager = GameObject::Create("RenderManager")->AddComponent<RenderManager>();
};

TEST_F(Margins, AreThereOnWideScreensOnly) {
  std::vector<int32_t> told;
  // -1 records that there is no layout. That differs from a layout with margin 0, which the last
  // call below leaves on a wide screen.
  manager->AddOnDeviceLayoutChanged([&](Ref<DeviceLayout> layout) { told.push_back(layout ? layout->marginLeft : -1); });
  SetScreen(1920, 1080);
  EXPECT_EQ(RenderManager::MaxMarginPortionX(), 0);
  manager->SetDeviceLayoutPortionX(1);
  EXPECT_FALSE(manager->DeviceLayout());
  SetScreen(2400, 1080);
  // The portion is held between 0 and 1: 1.5 counts as 1, and -0.2 further down as 0.
  manager->SetDeviceLayoutPortionX(1.5f);
  EXPECT_EQ(manager->DeviceLayout()->marginRight, 238);
  EXPECT_EQ(manager->DeviceLayoutPortionX(), 1);
  manager->SetDeviceLayoutPortionX(-0.2f);
  EXPECT_EQ(manager->DeviceLayoutPortionX(), 0);
  EXPECT_EQ(told, (std::vector<int32_t>{-1, -1, 238, 0}));
}

TEST_F(Margins, OutliveANarrowWindow) {
  const auto settings = GameObject::Create("Settings")->AddComponent<SettingsManager>();
  settings->MiscSettings->SetDeviceLayoutMarginPortionX(0.5f);
  SetScreen(1280, 1024);
  const Task<> started = manager->InitAsync();
  bench.TakeErrors();  // of its script: none runs here
  // Portion 0.5 gives 119 at a width of 2400, half of the 238 that portion 1 gives. At 1280 the
  // margin vanishes, but the stored 0.5 must stay, or the margin could not return at 2600.
  for (const auto& [width, margin] : {std::pair(2400, 119), {1280, 0}, {2600, 169}}) {
    SetScreen(width, 1080);
    // Nobody sets the portion again here; the manager picks up the new screen during the step.
    MainLoop::Step(0.1);
    EXPECT_EQ(manager->DeviceLayout() ? manager->DeviceLayout()->marginLeft : 0, margin) << width;
    EXPECT_EQ(settings->MiscSettings->DeviceLayoutMarginPortionX(), 0.5f) << width;
  }
}

TEST_F(Margins, TheClockOfShadersStartsAgain) {
  manager->SetRenderTimeScale(1);
  MainLoop::Step(0.1);
  const float before = manager->Tick();
  EXPECT_GT(before, 0);
  // One step of 0.1 s at this scale adds about 8388.6, enough to make the clock start again near
  // 0.
  manager->SetRenderTimeScale(8388.6f / 0.1f);
  MainLoop::Step(0.1);
  EXPECT_LT(manager->Tick(), 1);
  manager->ResetTime();
  EXPECT_EQ(manager->Tick(), 0);
}

}  // namespace
}  // namespace zarn
