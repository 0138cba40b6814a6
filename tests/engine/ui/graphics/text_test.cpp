#include "engine/ui/graphics/canvas_pictures.h"
#include "engine/ui/graphics/label.h"

namespace zarn {
namespace {

class Texts : public testing::Test {
 protected:
  CanvasPictures bench;

  Ptr<Text> Add(const std::string& text, const Rect& place, float size = 20) {
    Ptr<Text> made = bench.Add(R"({$type: "Text"})", place)->GetComponent<Text>();
    made->SetText(text);
    made->SetFontSize(size);
    return made;
  }
};

TEST_F(Texts, Plain) {
  Add("Hello, world! AVATAR 12345", {10, 230, 300, 30});
  Add("你好，世界！中文排版测试", {10, 195, 300, 30});
  Add("small text: 小号文字 The quick brown fox jumps over the lazy dog", {10, 170, 460, 20}, 12);
  Ptr<Text> wrapped = Add("Lines break between words, 中文则可以在任何两个字之间换行，但是标点不会出现在行首。", {10, 10, 200, 150}, 18);
  wrapped->SetColor({1, 0.8f, 0.3f});
  Ptr<Text> centered = Add("in the\nmiddle", {230, 10, 120, 150}, 24);
  centered->SetAlignment(Alignment::MiddleCenter);
  Ptr<Text> fitted = Add("as large as fits", {360, 10, 110, 150});
  fitted->SetEnableAutoSizing(true);
  fitted->SetAlignment(Alignment::LowerRight);
  Add("Big", {330, 180, 140, 90}, 70);
  bench.ExpectPicture("text");
}

}  // namespace
}  // namespace zarn
