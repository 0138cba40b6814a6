#include <gtest/gtest.h>

#include "engine/core/format.h"
#include "engine/picture.h"
#include "engine/ui/canvas.h"
#include "framework/animation2d/palette_animation.h"
#include "framework/animation2d/palette_texture_family.h"
#include "framework/extension/util.h"
#include "framework/gameplay/debug_object.h"
#include "framework/gameplay/math_ex.h"
#include "framework/utility/runtime_utility.h"
#include "framework/web_view/web_view_chrome.h"

namespace zarn::Moxa {
namespace {

using Utility::RuntimeUtilitly;

TEST(Sizes, AreReadable) {
  const struct {
    int64_t size;
    const char* binary;
    const char* decimal;
  } cases[] = {{0, "0 B", "0 Bytes"},
               {999, "999 B", "999 Bytes"},
               {1000, "1000 B", "1000 Bytes"},
               {1001, "1001 B", "1.001 KB"},
               {1536, "1.50 KB", "1.536 KB"},
               {-2048, "-2.00 KB", "unknown"},
               {3 << 20, "3.00 MB", "3.146 MB"},
               {1'000'000'000'000'000, "909.49 TB", "1000 TB"},
               {1'001'000'000'000'000, "910.40 TB", "<error>"},
               {INT64_MIN, "-8.00 EB", "unknown"}};
  for (const auto& [size, binary, decimal] : cases) {
    EXPECT_EQ(RuntimeUtilitly::ToHumanreadable(size), binary) << size;
    EXPECT_EQ(RuntimeUtilitly::SizeString(size), decimal) << size;
  }
  EXPECT_EQ(RuntimeUtilitly::PixelToUnit(100, "sd", 100), 2.5f);
  EXPECT_EQ(RuntimeUtilitly::PixelToUnit(100, "hd", 100), 1);
}

TEST(ScreenShot, LeavesOutWhatIsExcludedForOneFrame) {
  TraceBench bench;
  const auto box = GameObject::Create("Box");
  const auto canvas = box->AddComponent<Canvas>(),
             off = GameObject::Create("Off", &box->transform())->AddComponent<Canvas>();
  off->SetEnabled(false);
  int pictures = 0;
  RuntimeUtilitly::SreenShotParam param;
  param.callback = [&](Ref<RenderTexture> picture) {
    ++pictures;
    EXPECT_EQ(picture->width(), 480);
  };
  bool wasShown = true;
  const MainLoop::Hook look = MainLoop::AddHook(FramePhase::Render, -1, [&] { wasShown = canvas->enabled(); });
  RuntimeUtilitly::TakeScreenShot(param, false, {box});
  RuntimeUtilitly::TakeScreenShot(param);
  bench.Draw();
  EXPECT_EQ(pictures, 2);
  EXPECT_FALSE(wasShown);
  EXPECT_TRUE(canvas->enabled());
  EXPECT_FALSE(off->enabled()) << "it was off before";
  bench.Draw();
  EXPECT_EQ(pictures, 2);
  EXPECT_TRUE(wasShown);
}

class Pass : public PicturePass {
 public:
  void Render(CommandBuffer&, RenderTarget, RenderTarget, int width, int height) override {
    Bench::Note(Format("{0} x {1}", width, height));
  }
};

TEST(ScreenShot, GoesThroughAPass) {
  TraceBench bench;
  RuntimeUtilitly::SreenShotParam param;
  param.stack = GameObject::Create()->AddComponent<Pass>();
  RuntimeUtilitly::TakeScreenShot(param);
  bench.Draw();
  EXPECT_EQ(Bench::TakeNotes(), "480 x 270");
}

TEST(ScreenShot, NeedsSomethingThatDraws) { EXPECT_THROW(RuntimeUtilitly::TakeScreenShot({}), InvalidOperationError); }

TEST(Util, NumbersGoRound) {
  const struct {
    float number, max, min, result;
  } cases[] = {{370, 360, 0, 10}, {-30, 360, 0, 330}, {-360, 360, 0, 360}, {720, 360, 0, 0}, {5, 10, 3, 5}};
  for (const auto& [number, max, min, result] : cases) EXPECT_EQ(Util::LoopNumberClamp(number, max, min), result) << number;
  for (int32_t seed = -50; seed < 50; ++seed) {
    const int32_t drawn = Util::Random(seed, -3, 3);
    EXPECT_GE(drawn, -3);
    EXPECT_LT(drawn, 3);
    EXPECT_EQ(drawn, Util::Random(seed, -3, 3));
  }
  EXPECT_GE(Util::Random(1, INT32_MIN, INT32_MAX), INT32_MIN);
}

TEST(Util, FindsComponentsInTheOrderOfTheScene) {
  Bench bench;
  const auto first = GameObject::Create("First"), second = GameObject::Create("Second");
  const auto hidden = GameObject::Create("Name", &first->transform())->AddComponent<Canvas>();
  GameObject::Create("Name", &second->transform())->AddComponent<Canvas>();
  hidden->gameObject().SetActive(false);
  EXPECT_EQ(Util::FindInScene("Name", &TypeOf<Canvas>()), hidden);
  EXPECT_EQ(Util::FindInScene(&TypeOf<Canvas>()), hidden);
  EXPECT_FALSE(Util::FindInScene("Other", &TypeOf<Canvas>()));
}

TEST(MathEx, ComputesWithEdges) {
  using GamePlay::MathEx;
  const Vector4 bound = MathEx::Create2DBound({2, 3}, {4, 2});
  EXPECT_EQ(bound, Vector4(4, 2, 0, 4));
  EXPECT_EQ(MathEx::GetCenter(bound), Vector2(2, 3));
  EXPECT_EQ(MathEx::GetSize(bound), Vector2(4, 2));
  EXPECT_EQ(MathEx::Create2DBounds({0, 0}, {1, 2}), Vector4(2, 0, 0, 1));
  EXPECT_EQ(MathEx::Encapsulate(bound, {5, 3, 1, 2}), Vector4(5, 2, 0, 4));
  EXPECT_EQ(MathEx::WorldTolocal(bound, {1, 1}), Vector4(3, 1, -1, 3));
  EXPECT_EQ(MathEx::Cerate2DBounds(4, 2, 0, 4).extents, Vector3(2, 1, 0));
  Vector4 place, speed;
  for (int i = 0; i < 100; ++i) place = MathEx::Vector4SmothDamp(place, {1, -1, 0, 5}, speed, 0.1f, 0.02f);
  EXPECT_NEAR(place.y, -1, 0.001f);
  EXPECT_NEAR(place.w, 5, 0.001f);
}

TEST(DebugObject, ShowsAShapeWithItsName) {
  Bench bench;
  const auto object = GameObject::Create()->AddComponent<GamePlay::DebugObject>();
  const auto shape = GameObject::Create("Shape", &object->transform());
  object->m_render = shape->AddComponent<MeshRenderer>();
  object->m_meshFilter = shape->AddComponent<MeshFilter>();
  object->Sphere = MakeRef<Mesh>("Sphere");
  object->Init(MakeRef<Material>("Sprite"), "hit box");
  EXPECT_EQ(object->gameObject().name(), "hit box");
  object->UpdateCube({}, {1, 1, 1}, Quaternion::AroundZ(30));
  object->UpdateSphere({1, 2, 3}, {2, 2, 2});
  EXPECT_EQ(object->m_meshFilter->sharedMesh, object->Sphere);
  EXPECT_EQ(shape->transform().position(), Vector3(1, 2, 3));
  EXPECT_EQ(shape->transform().lossyScale(), Vector3(2, 2, 2));
  EXPECT_EQ(shape->transform().rotation(), Quaternion());
}

TEST(Palettes, FindTheFrameThatIsShown) {
  using Animation2DEditor::PaletteAnimation;
  const auto clip = MakeOwn<PaletteAnimation>();
  EXPECT_EQ(clip->FindFrameInfoIdx(0), -1);
  EXPECT_FALSE(clip->GetFrame(7).mesh);
  clip->Init({{nullptr, 1}, {nullptr, 2}, {nullptr, 3}}, {9, 19, 29}, {}, 1, 30);
  const struct {
    int32_t frame;
    uint16_t texture;
  } cases[] = {{0, 1}, {9, 1}, {10, 2}, {20, 3}, {29, 3}, {30, 1}, {-1, 3}, {-30, 1}};
  for (const auto& [frame, texture] : cases) EXPECT_EQ(clip->GetFrame(frame).textureIdx, texture) << frame;
  EXPECT_EQ(clip->Duration(), 0.5f);
  EXPECT_EQ(clip->FindFrameInfoIdx(99), 2);

  const auto family = MakeOwn<Animation2DEditor::PaletteTextureFamily>();
  family->textureRefs.resize(1);
  EXPECT_EQ((*family)[0], Texture2D::BlackTexture());
  family->WarmUpTextureGroup("none");
  Animation2DEditor::PaletteTextureFamily::GroupRange range("hat", 5);
  for (const int16_t index : {2, 9}) range.Encapsulate(index);
  EXPECT_EQ(range.From, 2);
  EXPECT_EQ(range.To, 9);
}

TEST(WebView, OpensPagesOfAccountsAndSupport) {
  Bench bench;
  using WebView::WebViewChrome;
  const auto before = std::exchange(WebViewChrome::openBrowser, [](const std::string& url) {
    Bench::Note(url);
    return true;
  });
  const auto manager = GameObject::Create()->AddComponent<WebView::WebViewManager>();
  manager->Init();
  manager->SetAccountWebUrl("https://a.example//");
  manager->SetGMUrl("https://b.example");
  manager->ShowAccount("page?x=1");
  manager->ShowGM("help");
  manager->Refresh();
  manager->Close();
  manager->Refresh();
  EXPECT_FALSE(manager->CanGoBack());
  EXPECT_EQ(Bench::TakeNotes(),
            "https://a.example/page?x=1&platform=android&channel=&gameversion=&app=quorvix_mobile https://b.example/help "
            "https://b.example/help");
  manager->OpenUrl("file:///etc/passwd");
  EXPECT_EQ(Bench::TakeNotes(), "");
  EXPECT_NE(bench.TakeErrors(), "");
  WebViewChrome::openBrowser = [](const std::string&) { return false; };
  manager->OpenUrl("https://hero:secret1@a.example/page?token=secret2#secret3");
  EXPECT_EQ(bench.TakeErrors(), "can't open https://a.example/page\n");
  WebViewChrome::openBrowser = before;
}

}  // namespace
}  // namespace zarn::Moxa
