/*
 * Draws images in their different types and compares whole pictures, or single pixels where a
 * colour can be worked out by hand. Most images share one small sprite whose corners, sides and
 * middle look different, so that a wrongly stretched, cut or repeated part shows up at once. The
 * fixture makes that sprite anew for each test, and its Add puts it on an image of the wanted
 * type.
 */
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/canvas_pictures.h"

namespace zarn {
namespace {

// 16 × 16 pixels: four corners of 4 pixels in different colours, sides in grey, a chequered middle.
Ref<Sprite> MakeFrame() {
  Ref<Texture2D> texture = MakeRef<Texture2D>(16, 16);
  // Without smoothing the 16 pixels keep hard edges when they are enlarged.
  texture->filterMode = FilterMode::Point;
  // The index is 1 for a high x plus 2 for a high y: pixel (13, 2) gets corners[1], green, and
  // (13, 13) gets corners[3], yellow.
  const Color corners[] = {{1, 0, 0}, {0, 1, 0}, {0, 0.4f, 1}, {1, 1, 0}};
  for (int y = 0; y < 16; ++y) {
    for (int x = 0; x < 16; ++x) {
      const bool isSide = x < 4 || x > 11, isEnd = y < 4 || y > 11;
      // Halving both coordinates first makes squares of 2 × 2 pixels: (4, 4) gives 4 and is light,
      // (6, 4) gives 5 and is darker.
      const float light = (x / 2 + y / 2) % 2 == 0 ? 0.9f : 0.7f;
      texture->SetPixel(x, y,
                        isSide && isEnd   ? corners[(x > 11 ? 1 : 0) + (y > 11 ? 2 : 0)]
                        : isSide || isEnd ? Color{0.4f, 0.4f, 0.4f}
                                          : Color{light, light, light});
    }
  }
  Ref<Sprite> sprite = MakeRef<Sprite>(texture);
  // As wide as the coloured corners, so that slicing cuts exactly between them and the sides.
  sprite->border = {4, 4, 4, 4};
  return sprite;
}

class Images : public testing::Test {
 protected:
  CanvasPictures bench;
  const Ref<Sprite> frame = MakeFrame();

  Ptr<Image> Add(const Rect& place, Image::Type type = Image::Type::Simple) {
    Ptr<Image> image = bench.Add(R"({$type: "Image"})", place)->GetComponent<Image>();
    image->SetSprite(frame);
    image->SetType(type);
    return image;
  }
};

TEST_F(Images, StretchedSlicedAndTiled) {
  Add({10, 170, 140, 90});
  Add({160, 170, 150, 90})->SetPreserveAspect(true);
  Add({320, 170, 150, 90}, Image::Type::Sliced);
  Add({10, 100, 140, 60}, Image::Type::Tiled);
  Ptr<Image> hollow = Add({160, 100, 150, 60}, Image::Type::Sliced);
  hollow->SetFillCenter(false);
  hollow->SetPixelsPerUnitMultiplier(0.25f);
  Add({320, 100, 5, 60}, Image::Type::Sliced);  // no room for whole borders
  Add({340, 100, 60, 60})->SetColor({1, 0.5f, 0.5f, 0.5f});
  Add({420, 100, 60, 60})->SetNativeSize();
  // This one goes past the fixture's Add and so has no sprite, just its colour.
  bench.Add(R"({$type: "Image", color: [0.2, 0.8, 0.3, 1]})", {10, 10, 140, 80});
  Ptr<RawImage> raw =
      bench.Add(R"({$type: "RawImage", uvRect: [0, 0, 0.5, 1]})", {160, 10, 80, 80})->GetComponent<RawImage>();
  raw->SetTexture(frame->texture);
  bench.ExpectPicture("images");
}

TEST_F(Images, Filled) {
  using Method = Image::FillMethod;
  // The amounts include 0 and 1, where nothing and everything is to be filled.
  const struct {
    Method method;
    Alignment origin;
    float amount;
    bool isClockwise;
  } cases[] = {
      {Method::Horizontal, Alignment::MiddleLeft, 0.3f, true},  {Method::Horizontal, Alignment::MiddleRight, 0.3f, true},
      {Method::Vertical, Alignment::LowerCenter, 0.6f, true},   {Method::Vertical, Alignment::UpperCenter, 0.6f, true},
      {Method::Radial90, Alignment::LowerLeft, 0.4f, true},     {Method::Radial90, Alignment::UpperRight, 0.7f, false},
      {Method::Radial180, Alignment::LowerCenter, 0.3f, true},  {Method::Radial180, Alignment::MiddleRight, 0.8f, false},
      {Method::Radial360, Alignment::UpperCenter, 0.1f, true},  {Method::Radial360, Alignment::UpperCenter, 0.4f, false},
      {Method::Radial360, Alignment::LowerCenter, 0.85f, true}, {Method::Radial360, Alignment::UpperCenter, 1, true},
      {Method::Radial360, Alignment::UpperCenter, 0, true},     {Method::Radial90, Alignment::LowerRight, 1, true},
  };
  // Seven in a row, the second row 120 lower. Number 9 is in column 2 of that row, at x = 8 + 2 *
  // 67 = 142 and y = 20. The division must stay one of integers, or the rows would slant.
  for (int i = 0; i < static_cast<int>(std::size(cases)); ++i) {
    Ptr<Image> image =
        Add({static_cast<float>(8 + i % 7 * 67), static_cast<float>(140 - i / 7 * 120), 60, 100}, Image::Type::Filled);
    image->SetFillMethod(cases[i].method);
    image->SetFillOrigin(cases[i].origin);
    image->SetFillClockwise(cases[i].isClockwise);
    image->SetFillAmount(cases[i].amount);
  }
  bench.ExpectPicture("filled");
}

TEST_F(Images, GrayAndTinted) {
  const auto add = [&](float x) {
    Ptr<Graphic> graphic = bench.Add(R"({$type: "Image", color: [1, 0, 0, 1]})", {x, 0, 100, 100})->GetComponent<Graphic>();
    graphic->material()->EnableKeyword("_ENABLEGRAYSCALE_ON");
    graphic->material()->SetFloat("_GrayscaleLerp", 1);
    return graphic;
  };
  add(0);
  add(100)->material()->SetColor("_TintColor", {0, 1, 0});
  bench.Draw();
  // Pure red becomes a grey of 76, about 0.3 of 255. It stays untinted although the other image
  // has a tint, so the two don't share a material.
  EXPECT_EQ(bench.PixelAt(50, 50), Color32(76, 76, 76));
  // The tint comes after the grey. The other way round, red times green would be black.
  EXPECT_EQ(bench.PixelAt(150, 50), Color32(0, 76, 0));
}

}  // namespace
}  // namespace zarn
