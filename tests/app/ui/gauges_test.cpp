/*
 * Drives the gauges with ratios and numbers and reads the result from the images, rectangles and
 * mesh vertices they change. Each gauge is made from JSON in which "@Name" ties a member to an
 * object of the same tree, so names in the JSON and in the lookups must agree. The bars keep state
 * between calls: what a ratio shows depends on the ratios before it, and the steps within a test
 * can't be reordered.
 */
#include "app/ui/gauges/hp_bar.h"
#include "app/ui/gauges/status_bar_mobile.h"
#include "app/ui/gauges/ui_number_image.h"
#include "engine/anim/animation_frame.h"
#include "engine/core/format.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

const char* const filledParts = R"(
  {name: "Hp", transform: {$type: "RectTransform", sizeDelta: [200, 20]}, components: [{$type: "Image"}]},
  {name: "Shadow", transform: {$type: "RectTransform"}, components: [{$type: "Image"}]})";

// The name must exist below the root, since the result of Find is used unchecked.
Ptr<Image> PartOf(const Ptr<GameObject>& root, const char* name) {
  return root->transform().Find(name)->GetComponent<Image>();
}

TEST(HpBars, DropAtOnceAndGrowSlowly) {
  UIBench bench;
  const auto made = bench.MakeUI(std::string(R"({transform: {$type: "RectTransform"}, components: [
    {$type: "HpBar", Hp: "@Hp", Shadow: "@Shadow"}], children: [)") +
                                 filledParts + "]}");
  const auto bar = made->GetComponent<HpBar>();
  const auto hp = PartOf(made, "Hp"), shadow = PartOf(made, "Shadow");
  // Calls DoUpdate once after each step, because the bar moves by a fixed amount per call and the
  // expectations count those calls.
  const auto feed = [&](float ratio, int frames) {
    for (; frames > 0; --frames) bench.Step(), bar->DoUpdate(ratio);
  };
  feed(0.8f, 60);
  EXPECT_FLOAT_EQ(hp->fillAmount(), 0.8f);
  feed(0.5f, 1);
  EXPECT_FLOAT_EQ(hp->fillAmount(), 0.5f);
  // One call has already drained the shadow to about 0.797, hence the tolerance of 0.004.
  EXPECT_NEAR(shadow->fillAmount(), 0.8f, 0.004f);
  feed(0.5f, 50);
  // After 51 calls at 0.5 the shadow is at 0.8 - 51 * 0.003 = 0.647.
  EXPECT_NEAR(shadow->fillAmount(), 0.65f, 0.01f) << "it drains by 0.003 a frame";
  feed(0.9f, 5);
  // Growth is 2 per second, taken in steps of fixedDeltaTime, and the shadow of the earlier loss
  // goes as soon as the bar grows.
  EXPECT_NEAR(hp->fillAmount(), 0.5f + 5 * 2 * FrameTime::fixedDeltaTime, 0.01f);
  EXPECT_EQ(shadow->fillAmount(), 0);
  feed(0.9f, 30);
  EXPECT_FLOAT_EQ(hp->fillAmount(), 0.9f);

  // Somebody new neither gains nor loses what the last one had.
  bar->Begin(0.4f);
  // Without Begin, the fall from 0.9 to 0.4 would count as a loss and leave a shadow.
  feed(0.4f, 1);
  EXPECT_FLOAT_EQ(hp->fillAmount(), 0.4f);
  EXPECT_EQ(shadow->fillAmount(), 0);

  // Observers see the bar whatever the mode of the arena.
  bar->SetOBMode(false);
  EXPECT_TRUE(hp->gameObject().activeSelf());
  bar->SetPvpDisplayMode(1, false);
  EXPECT_FALSE(hp->gameObject().activeSelf());
  bar->SetOBMode(true);
  EXPECT_TRUE(hp->gameObject().activeSelf());
}

TEST(HpBars, ShakeAtEachLossOnly) {
  UIBench bench;
  const AnimationFrame animations;
  const auto made =
      bench.MakeUI(R"({name: "Bar", transform: {$type: "RectTransform"}, components: [{$type: "HpBar", HpAnimation: "@Bar"},
    {$type: "TweenAnimation", autoPlay: false, from: [0, 0, 0], to: [5, 0, 0], duration: 0.1}]})");
  // The tween doesn't play by itself and ends at x = 5, so once the steps are over x tells whether
  // the bar started it: 0 for the first full reading, 5 after the loss.
  const auto placeAfter = [&](float ratio) {
    made->GetComponent<HpBar>()->DoUpdate(ratio);
    bench.Step(10);
    return made->transform().localPosition().x;
  };
  EXPECT_EQ(placeAfter(1), 0);
  EXPECT_EQ(placeAfter(0.5f), 5);
}

TEST(StatusBars, FillBetweenTheEndsOfTheirPicture) {
  UIBench bench;
  const auto made = bench.MakeUI(R"({transform: {$type: "RectTransform"}, components: [
      {$type: "StatusBarMobile", StatusBar: "@Bar", StatusBarOverdraft: "@Debt", StatusBarLeftOffset: 10, StatusBarRightOffset: 30, TailEffectRoot: "@Tail",
       ShowInstantEffectWhen: 50}], children: [
    {name: "Bar", transform: {$type: "RectTransform", sizeDelta: [200, 20]}, components: [{$type: "Image"}]},
    {name: "Debt", transform: {$type: "RectTransform"}, components: [{$type: "Image"}]},
    {name: "Tail", transform: {$type: "RectTransform", sizeDelta: [180, 20]}}]})");
  const auto bar = made->GetComponent<StatusBarMobile>();
  const auto full = PartOf(made, "Bar"), debt = PartOf(made, "Debt");
  // The picture is 200 wide with margins of 10 and 30, so half full is (10 + 0.5 * 160) / 200 =
  // 0.45. The ends are exact: empty is 0 and not 10 / 200, full is 1 and not 170 / 200. Debt isn't
  // measured against the maximum, as -50 of 80 gives 0.5 and not 0.625. A maximum of 0 shows
  // nothing.
  const struct {
    float now, maximum, filled, overdrawn, tail;
  } cases[] = {{50, 100, 0.45f, 0, 90}, {0, 100, 0, 0, 0}, {150, 100, 1, 0, 180}, {-50, 80, 0, 0.5f, 90}, {5, 0, 0, 0, 0}};
  for (const auto& c : cases) {
    bar->SetFillAmount(c.now, c.maximum);
    EXPECT_FLOAT_EQ(full->fillAmount(), c.filled) << c.now;
    EXPECT_FLOAT_EQ(debt->fillAmount(), c.overdrawn) << c.now;
    // The second case shrinks the tail to 0 and the third expects 180 again, so its full width
    // can't be taken from the current rectangle.
    EXPECT_FLOAT_EQ(RectOf(*made->transform().Find("Tail"))->rect().width, c.tail) << c.now;
  }
  bar->Init(10.0f, 100.0f);
  bar->RefreshNum(-20.0f, 100.0f, 10.0f);
  EXPECT_FALSE(full->gameObject().activeSelf());
  EXPECT_TRUE(debt->gameObject().activeSelf());
}

TEST(SpBars, SpreadOverCells) {
  UIBench bench;
  std::string cells;
  for (const char* name : {"A", "B", "C"}) {
    cells +=
        std::string("{name: \"") + name +
        R"(", transform: {$type: "RectTransform"}, components: [{$type: "Image"}, {$type: "SpBarSingle", m_barImg: "@)" +
        name + "\"}]},";
  }
  // Drops the comma after the last cell.
  cells.pop_back();
  const auto made = bench.MakeUI(
      R"({transform: {$type: "RectTransform"}, components: [{$type: "SpBarViewerMobile", m_bars: ["@A", "@B", "@C"]}], children: [)" +
      cells + "]}");
  const auto shown = [&](int32_t percentage) {
    made->GetComponent<SpBarViewerMobile>()->SetPercentage(percentage);
    std::string fills;
    for (const char* name : {"A", "B", "C"})
      fills += std::to_string(std::lround(PartOf(made, name)->fillAmount() * 100)) + " ";
    return fills;
  };
  // The three cells share the percentage: 50% is 1.5 cells, and -10% counts by its size as 0.3 of
  // a cell. Sizes above 100 fill all three.
  EXPECT_EQ(shown(50), "100 50 0 ");
  EXPECT_EQ(shown(100), "100 100 100 ");
  EXPECT_EQ(shown(-120), "100 100 100 ");
  EXPECT_EQ(shown(-10), "30 0 0 ");
}

TEST(NumberImages, PlaceDigitsAroundTheMiddle) {
  UIBench bench;
  const auto number =
      bench
          .MakeUI(
              R"({transform: {$type: "RectTransform", sizeDelta: [10, 40]}, components: [{$type: "UINumberImage", SplitU: 5, SplitV: 2}]})")
          ->GetComponent<UINumberImage>();
  // Gives the x and the texture coordinates of the first vertex of each digit's quad; a quad has
  // four vertices.
  const auto corners = [&](const std::string& text, int32_t space) {
    number->CharSpace = space;
    number->SetText(text);
    Mesh mesh;
    MeshBuilder builder(mesh);
    number->PopulateMesh(builder);
    std::string found;
    for (int i = 0; i < mesh.vertexCount(); i += 4) {
      const Vertex vertex = builder.GetUIVertex(i);
      found += Format("{0} {1:F1},{2:F1} ", vertex.position.x, vertex.uv.x, vertex.uv.y);
    }
    return found;
  };
  EXPECT_EQ(corners("12", 0), "") << "without a sheet";
  number->SetTexture(MakeRef<Texture2D>(10, 4));
  // The sheet has 5 columns and 2 rows with the first row on top, so 1 starts at u = 1/5, v = 0.5,
  // and 7 is column 2 of the lower row. Digits are 64 wide and centred: two start at -64, and
  // three with gaps of 10 at -(3 * 64 + 2 * 10) / 2 = -106.
  EXPECT_EQ(corners("12", 0), "-64 0.2,0.5 0 0.4,0.5 ");
  EXPECT_EQ(corners("7", 0), "-32 0.4,0.0 ");
  EXPECT_EQ(corners("123", 10).substr(0, 4), "-106");
  number->SplitU = 0;
  EXPECT_EQ(corners("12", 0), "");
}

}  // namespace
}  // namespace zarn
