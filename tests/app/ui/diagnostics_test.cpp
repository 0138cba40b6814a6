/*
 * Feeds samples by hand to the diagnostic widgets and to the statistics behind them, and compares
 * the figures that come out. The widgets are built from JSON on a UIBench, whose steps stand for
 * frames, while the average, list, chart and sampler are used directly. Within a test the calls
 * build on one another, so their order counts.
 */
#include "app/ui/diagnostics/debug_helpers.h"
#include "app/ui/diagnostics/frame_counter.h"
#include "app/ui/diagnostics/frame_time_capture.h"
#include "app/ui/diagnostics/memory_statistics.h"
#include "engine/ui/graphics/mesh_text.h"
#include "engine/ui_bench.h"

namespace zarn::Analysis {
namespace {

TEST(FrameTimes, TellTheSlowestFrames) {
  UIBench bench;
  const auto capture = bench.MakeUI(R"({components: [{$type: "FrameTimeCapture", MaxLowestFrames: 1000}]})")
                           ->GetComponent<FrameTimeCapture>();
  // Samples are milliseconds and results are frames per second: 1000 / 16 is 62.5 and 1000 / 100
  // is 10. Of 1000 samples 1% is ten and 0.1% is one, so a single slow frame shows only in the
  // second figure.
  struct {
    int slowFrames;
    float low01, low001;
  } const cases[] = {{0, 62.5f, 62.5f}, {1, 62.5f, 10}, {10, 10, 10}};
  for (const auto& [slowFrames, low01, low001] : cases) {
    // The capture is shared by the cases, so a full 1000 samples go in and the case before must no
    // longer count.
    for (int i = 0; i < 1000; ++i) capture->InsertLowest(i < slowFrames ? 100 : 16);
    float found01 = 0, found001 = 0;
    capture->GetLowest(found01, found001);
    EXPECT_EQ(found01, low01) << slowFrames;
    EXPECT_EQ(found001, low001) << slowFrames;
  }
}

TEST(FrameTimes, AreTakenByWhoHasNotWokenUp) {
  UIBench bench;
  const Ptr<GameObject> asleep = GameObject::Create("Asleep");
  asleep->SetActive(false);
  asleep->AddComponent<FrameTimeCapture>()->InsertLowest(16);
}

TEST(FrameTimes, ShowThePartsOfAFrame) {
  UIBench bench;
  const auto counter = bench.MakeUI(
      R"({transform: {$type: "RectTransform"}, components: [{$type: "MeshText"}, {$type: "FrameCounter", RefreshInterval: 3}]})");
  counter->GetComponent<FrameCounter>()->output = counter->GetComponent<MeshText>();
  bench.Step(3);
  EXPECT_EQ(counter->GetComponent<MeshText>()->text(), "");
  bench.Step(3);
  const std::string& text = counter->GetComponent<MeshText>()->text();
  EXPECT_NE(text.find(" FPS"), std::string::npos) << text;
  EXPECT_NE(text.find("\nUpdate: "), std::string::npos) << text;
}

TEST(Statistics, AverageTheLatestSamples) {
  MovingAverage average(3);
  EXPECT_EQ(average.GetAverage(), 0);
  // The 100 drops out of the window of three, and (1 + 1 + 2) / 3 comes out as 1.
  for (const int sample : {100, 1, 1, 2}) average.Sample(sample);
  EXPECT_EQ(average.GetAverage(), 1);
  SimpleList<int> list(2);
  // Two items from index 1 on fill the capacity of two, so the next Add throws instead of growing
  // the list.
  list.AddRange({1, 2, 3}, 1, 2);
  EXPECT_EQ(list.Items, (std::vector{2, 3}));
  EXPECT_THROW(list.Add(4), Error);
}

TEST(Statistics, DrawMemoryOverTime) {
  LineChart chart(4, 8, 1);
  const Color clear(0, 0, 0, 0), red(1, 0, 0, 1);
  const auto column = [&](int x) {
    std::string rows;
    for (int y = 0; y < 8; ++y) rows += chart.texture->GetPixel(x, y) == red ? '#' : '.';
    return rows;
  };
  chart.UpdateTexture({100}, clear, {red});
  // An update draws two columns: the way from the last value to the new one, then the new value
  // alone. Here 100 lies at row 4 and 50 at row 2, and two updates use up the four columns, which
  // brings CurX back to 0.
  EXPECT_EQ(column(0) + " " + column(1), "#####... ....#...") << "from the ground to the middle";
  chart.UpdateTexture({50}, clear, {red});
  EXPECT_EQ(column(2) + " " + column(3), "..###... ..#.....");
  EXPECT_EQ(chart.CurX(), 0);
  Sampler memory("Memory", {"System Used Memory", "Total Used Memory", "GC Used Memory"});
  const std::vector<int64_t>& used = memory.Sample();
  EXPECT_GT(used[0], 0);
  EXPECT_GT(used[1], 0);
  EXPECT_EQ(used[2], 0) << "nobody tells";
}

TEST(DebugAttributes, ShowOnlyWhatIsWanted) {
  UIBench bench;
  const auto attributes = bench.MakeUI(R"({components: [{$type: "DebugAttrs"}]})")->GetComponent<DebugAttrs>();
  attributes->ChangeAttr("MaxHp", 5);
  EXPECT_EQ(attributes->attrs["MaxHp"], 5);
  attributes->ChangeAttrDisplay("MaxHp", false);
  // A hidden attribute stays out of attrs even when its value changes.
  attributes->ChangeAttr("MaxHp", 6);
  EXPECT_EQ(attributes->attrs.size(), 0u);
  attributes->ChangeAttrDisplay("Nothing", true);
  EXPECT_EQ(attributes->attrs.size(), 0u);
}

}  // namespace
}  // namespace zarn::Analysis
