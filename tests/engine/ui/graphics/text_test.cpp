/*
 * Checks the plain text component, once as a picture of different sizes, alignments and line
 * breaks, and once through a modifier that gets the mesh before it is shown. The modifier notes
 * each call, so the notes tell both how much it was given and how often the mesh was built.
 */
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
  Ptr<Text> wrapped =
      Add("Lines break between words, 中文则可以在任何两个字之间换行，但是标点不会出现在行首。", {10, 10, 200, 150}, 18);
  wrapped->SetColor({1, 0.8f, 0.3f});
  Ptr<Text> centered = Add("in the\nmiddle", {230, 10, 120, 150}, 24);
  centered->SetAlignment(Alignment::MiddleCenter);
  Ptr<Text> fitted = Add("as large as fits", {360, 10, 110, 150});
  fitted->SetEnableAutoSizing(true);
  fitted->SetAlignment(Alignment::LowerRight);
  Add("Big", {330, 180, 140, 90}, 70);
  bench.ExpectPicture("text");
}

// Moves every second character up.
class Wave : public Component, public IMeshModifier {
 public:
  HIDDEN void ModifyMesh(MeshBuilder& mesh) override {
    // The stream has six vertices for each quad, as two triangles, while the loop below counts
    // four.
    Bench::Note(std::to_string(mesh.GetUIVertexStream().size()));
    for (int i = 0; i < mesh.currentVertCount(); ++i) {
      Vertex vertex = mesh.GetUIVertex(i);
      // Four vertices belong to one character, so i = 4 to 7 is the second and moves up by 10.
      vertex.position.y += i / 4 % 2 == 0 ? 0.0f : 10.0f;
      mesh.SetUIVertex(vertex, i);
    }
    EXPECT_THROW(mesh.GetUIVertex(mesh.currentVertCount()), IndexError);
  }
};

TEST_F(Texts, ModifiersSeeAQuadForEachCharacter) {
  Ptr<Text> text = Add("a b\nc", {10, 10, 100, 100});
  text->gameObject().AddComponent<Wave>();
  bench.Step(3);
  // Five characters times six: the blank and the line break have quads as well.
  EXPECT_EQ(bench.TakeNotes(), "30");  // once, while nothing changes
  text->SetColor({1, 0, 0});
  bench.Step();
  text->rectTransform().SetPivot({0, 0});
  bench.Step();
  // A new colour and a new pivot each build the mesh once more.
  EXPECT_EQ(bench.TakeNotes(), "30 30");
}

}  // namespace
}  // namespace zarn
