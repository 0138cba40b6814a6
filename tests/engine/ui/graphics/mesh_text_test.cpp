#include "engine/ui/graphics/canvas_pictures.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn {
namespace {

// Two coloured squares with a hole, in one texture: "Icons.Red" and "Icons.Blue".
class IconResources {
 public:
  IconResources() {
    TextResources::load = [this](const std::string& path, const Type& wanted, Ptr<Object>) {
      if (wanted.Name() != "Sprite") return Any();
      for (const Ref<Sprite>& sprite : sprites) {
        if (path == "Icons." + sprite->name()) return Any(sprite.Get());
      }
      return Any();
    };
    Ref<Texture2D> texture = MakeRef<Texture2D>(32, 16);
    for (int y = 0; y < 16; ++y) {
      for (int x = 0; x < 32; ++x) {
        const bool isHole = x % 16 > 5 && x % 16 < 10 && y > 5 && y < 10;
        texture->SetPixel(x, y, isHole ? Color::Clear() : x < 16 ? Color{1, 0.2f, 0.2f} : Color{0.3f, 0.5f, 1});
      }
    }
    for (int i : {0, 1}) {
      sprites.push_back(MakeRef<Sprite>(texture));
      sprites.back()->SetName(i == 0 ? "Red" : "Blue");
      sprites.back()->rect = {static_cast<float>(16 * i), 0, 16, 16};
    }
  }
  ~IconResources() { TextResources::load = nullptr; }

 private:
  std::vector<Ref<Sprite>> sprites;
};

class MeshTexts : public testing::Test {
 protected:
  CanvasPictures bench;
  IconResources icons;

  Ptr<MeshText> Add(const std::string& text, const Rect& place, float size = 20) {
    Ptr<MeshText> made = bench.Add(R"({$type: "MeshText"})", place)->GetComponent<MeshText>();
    made->SetText(text);
    made->SetFontSize(size);
    return made;
  }
};

TEST_F(MeshTexts, Tags) {
  Add("<b>bold</b> <i>italic</i> <u>under</u> <s>struck</s> x<sup>2</sup> <color=#FF8800>orange</color> <#0F0>green</color>",
      {10, 235, 460, 30});
  Add("中文<b>粗体</b><i>斜体</i><u>下划线</u> <size=150%>大</size><size=0.6em>小</size> <mark=#3060C080 padding=\"3, 3, 0, 0\">标记 text</mark>",
      {10, 195, 460, 40});
  Add("icons <sprite=\"Icons\" name=\"Red\"/>and<voffset=0.3em><sprite=\"Icons\" name=\"Blue\"/></voffset> <smallcaps>Small Caps</smallcaps> "
      "<uppercase>upper é</uppercase>", {10, 165, 460, 30});
  // As lists are written.
  Add("<line-height=0%><width=20><align=right>•</width></align>\n</line-height><indent=30>first point that is long enough for two lines</indent>\n"
      "<line-height=0%><width=20><align=right>2.</width></align>\n</line-height><indent=30>第二点</indent>", {10, 60, 220, 100}, 16);
  Add("<align=center>centered</align>\n<align=right>right</align>\n<mspace=1em>mono</mspace> a<space=2em>b <unknown> 1 < 2", {250, 60, 220, 100}, 16);
  Ptr<MeshText> outlined = Add("Outline 描边", {10, 5, 150, 50}, 26);
  outlined->SetOutlineColor({0.8f, 0.1f, 0.1f});
  outlined->SetOutlineWidth(0.5f);
  Ptr<MeshText> shadowed = Add("Shadow 影", {170, 5, 150, 50}, 26);
  shadowed->SetUnderlayColor({0, 0, 0, 1});
  shadowed->SetUnderlayOffset({0.06f, -0.06f});
  shadowed->SetUnderlaySoftness(0.3f);
  Ptr<MeshText> typing = Add("Typewriter", {330, 5, 150, 50}, 26);
  typing->SetTypewriterOn(true);
  typing->SetTypewriterWidth(4);
  typing->SetTypewriterPosition(4);
  bench.ExpectPicture("tags");
}

}  // namespace
}  // namespace zarn
