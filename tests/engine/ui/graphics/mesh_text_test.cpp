/*
 * Checks the text that is drawn as a mesh: its tags, the information about its characters, its
 * links, sizes and visibility. What tags look like is compared as pictures, while counts, widths
 * and alphas are worked out from the text and the font size, for which a Chinese character is as
 * wide as the font size. The icons within texts come from a loader that is set for as long as a
 * test's fixture lives.
 */
#include "engine/ui/graphics/mesh_text.h"
#include "engine/ui/graphics/canvas_pictures.h"
#include "engine/ui/graphics/ruby.h"

namespace zarn {
namespace {

// Two coloured squares with a hole, in one texture: "Icons.Red" and "Icons.Blue".
class IconResources {
 public:
  IconResources() {
    // The loader is shared by the texts, not handed to each. It answers with an empty Any for
    // other types and unknown names, and builds the path to compare from the sprite's name, as in
    // "Icons.Red".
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
        // Pixels 6 to 9 both ways, counted within each square of 16: a hole of 4 × 4 in the
        // middle.
        const bool isHole = x % 16 > 5 && x % 16 < 10 && y > 5 && y < 10;
        texture->SetPixel(x, y, isHole ? Color::Clear() : x < 16 ? Color{1, 0.2f, 0.2f} : Color{0.3f, 0.5f, 1});
      }
    }
    for (int i : {0, 1}) {
      sprites.push_back(MakeRef<Sprite>(texture));
      sprites.back()->SetName(i == 0 ? "Red" : "Blue");
      // Both sprites share the texture, and the rectangle picks the half: x from 0 for Red and
      // from 16 for Blue.
      sprites.back()->rect = {static_cast<float>(16 * i), 0, 16, 16};
    }
  }
  // The loader captures this object and must not outlive it.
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
  Add("中文<b>粗体</b><i>斜体</i><u>下划线</u> <size=150%>大</size><size=0.6em>小</size> <mark=#3060C080 padding=\"3, 3, 0, "
      "0\">标记 text</mark>",
      {10, 195, 460, 40});
  Add("icons <sprite=\"Icons\" name=\"Red\"/>and<voffset=0.3em><sprite=\"Icons\" name=\"Blue\"/></voffset> <smallcaps>Small "
      "Caps</smallcaps> "
      "<uppercase>upper é</uppercase>",
      {10, 165, 460, 30});
  // As lists are written.
  Add("<line-height=0%><width=20><align=right>•</width></align>\n</line-height><indent=30>first point that is long enough "
      "for two lines</indent>\n"
      "<line-height=0%><width=20><align=right>2.</width></align>\n</line-height><indent=30>第二点</indent>",
      {10, 60, 220, 100}, 16);
  // An unknown tag and a lone "<" are part of the text too, as neither may upset what stands
  // around it.
  Add("<align=center>centered</align>\n<align=right>right</align>\n<mspace=1em>mono</mspace> a<space=2em>b <unknown> 1 < 2",
      {250, 60, 220, 100}, 16);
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

TEST_F(MeshTexts, Information) {
  // Tags don't count as characters, but the blank, the line break and the icon do: "Don't" is 0 to
  // 4, the blank 5, "panic" 6 to 10, the comma 11, the break 12, the Chinese characters 13 and 14,
  // a blank 15 and the icon 16.
  const TextInfo& info = Add("Don't <b>panic</b>,\n中文 <sprite=\"Icons\" name=\"Red\"/>", {0, 0, 400, 100})->textInfo();
  EXPECT_EQ(info.characterCount, 17);
  EXPECT_EQ(info.wordCount, 3);
  EXPECT_EQ(info.lineCount, 2);
  EXPECT_EQ(info.wordInfo[0].characterCount, 5);
  EXPECT_EQ(info.wordInfo[1].firstCharacterIndex, 6);
  EXPECT_EQ(info.characterInfo[6].character, 'p');
  // The index counts in the source, tags included: six characters and "<b>" come before the p.
  EXPECT_EQ(info.characterInfo[6].index, 9);
  EXPECT_EQ(info.characterInfo[13].lineNumber, 1);
  EXPECT_FALSE(info.characterInfo[5].isVisible);  // a blank
  // Four vertices for each of the five letters before it; the blank takes none.
  EXPECT_EQ(info.characterInfo[6].vertexIndex, 5 * 4);
  EXPECT_EQ(info.characterInfo[6].materialIndex, 0);
  // The icon has another texture than the letters and so another material.
  EXPECT_EQ(info.characterInfo[16].materialIndex, 1);
}

TEST_F(MeshTexts, LinksAreHitWhereTheyAreSeen) {
  // At size 20 the characters of the first line begin at x = 100, 120, 140 and 160, so the first
  // link spans 120 to 160. The empty link can't be hit but still counts, which gives the last one
  // index 2. That one is never closed and lasts to the end of the text.
  Ptr<MeshText> text = Add("前<link=first>中文</link>后<link=none></link>\n<link=\"second\">排", {100, 100, 200, 100}, 20);
  const float line = Font::Default()->MainFace().lineHeight * 20;
  const auto linkAt = [&](float x, float y) { return text->FindIntersectingLink({x, y}, nullptr); };
  bench.Step();
  EXPECT_EQ(linkAt(110, 190), -1);
  EXPECT_EQ(linkAt(130, 190), 0);
  EXPECT_EQ(linkAt(155, 190), 0);
  EXPECT_EQ(linkAt(170, 190), -1);
  EXPECT_EQ(linkAt(110, 190 - line), 2);
  EXPECT_EQ(text->textInfo().linkInfo[0].linkID, "first");
  EXPECT_EQ(text->textInfo().linkInfo[0].linkText, "中文");
  EXPECT_EQ(text->textInfo().linkInfo[1].characterCount, 0);
  text->SetText("");
  EXPECT_EQ(linkAt(130, 190), -1);
  EXPECT_EQ(text->textInfo().linkCount, 0);
}

TEST_F(MeshTexts, Sizes) {
  Ptr<MeshText> text = Add("中文排版", {0, 0, 50, 100}, 20);
  const float line = Font::Default()->MainFace().ascent * 20 + Font::Default()->MainFace().descent * 20;
  // The width without wrapping, four characters of 20, although the box has just 50.
  EXPECT_FLOAT_EQ(text->preferredWidth(), 80);
  // Two characters fit into 50, so there are two lines. At a width of 90 all four fit into one.
  EXPECT_FLOAT_EQ(text->preferredHeight(), 2 * line);
  text->rectTransform().SetSize(0, 90);
  EXPECT_FLOAT_EQ(text->preferredHeight(), line);
  text->rectTransform().SetSize(0, 50);
  text->SetEnableWordWrapping(false);
  EXPECT_FLOAT_EQ(text->preferredHeight(), line);
  // Switching off wrapping doesn't touch breaks that are written in the text.
  EXPECT_FLOAT_EQ(text->GetPreferredValues("中\n文", 50).y, 2 * line);

  text->SetEnableAutoSizing(true);
  EXPECT_NEAR(text->fontSize(), 12.5f, 0.5f);  // four characters in 50 units
  text->SetText("中");
  // A single character may fill the width of 50; the height of 100 leaves room for it.
  EXPECT_NEAR(text->fontSize(), 50, 0.5f);
  text->SetFontSizeMax(30);
  EXPECT_EQ(text->fontSize(), 30);
  text->SetText(std::string(300, 'w'));
  EXPECT_EQ(text->fontSize(), 10);  // the least, though it doesn't fit
  EXPECT_THROW(text->SetFontSize(-1), ArgumentError);
}

TEST_F(MeshTexts, GiveTheirSizeToTheLayout) {
  Ptr<GameObject> object = bench.Add(R"({$type: "MeshText", text: "中文", fontSize: 20},
    {$type: "ContentSizeFitter", horizontalFit: true, verticalFit: true})",
                                     {0, 0, 10, 10});
  bench.Step();
  EXPECT_EQ(RectOf(*object)->rect().width, 40);
  // The new text alone must make the fitter measure again: the longer line has four characters of
  // 20.
  object->GetComponent<MeshText>()->SetText("中文排版\n中");
  bench.Step();
  EXPECT_EQ(RectOf(*object)->rect().width, 80);
  EXPECT_GT(RectOf(*object)->rect().height, 50);
}

TEST_F(MeshTexts, AppearBitByBit) {
  Ptr<MeshText> text = Add("中 文字", {0, 0, 200, 50});
  // The blank counts as one of the three, so the last character is hidden but remains in the
  // information.
  text->SetMaxVisibleCharacters(3);
  const TextInfo& info = text->textInfo();
  EXPECT_EQ(info.characterCount, 4);
  EXPECT_TRUE(info.characterInfo[2].isVisible);
  EXPECT_FALSE(info.characterInfo[3].isVisible);
  const auto alphaOf = [&](int character) {
    return text->ShownMesh()
        ->Vertices()[static_cast<size_t>(info.characterInfo[static_cast<size_t>(character)].vertexIndex)]
        .color.a;
  };
  text->SetCharacterAlpha(2, 100);
  // Outside the text, a blank and a hidden character: each must be ignored and not write to the
  // vertices of another.
  for (int character : {-1, 1, 3, 4}) text->SetCharacterAlpha(character, 0);  // nothing to see there
  EXPECT_EQ(alphaOf(0), 255);
  EXPECT_EQ(alphaOf(2), 100);
  text->SetAlpha(0.5f);
  text->ForceMeshUpdate();
  // A rebuilt mesh forgets the alpha of single characters: half of 255 is 128, no longer 100.
  EXPECT_EQ(alphaOf(2), 128);
}

TEST_F(MeshTexts, StandInTheWorld) {
  Ptr<GameObject> object = GameObject::Create("Sign");
  object->transform().SetLocalScale({0.03f, 0.03f, 0.03f});
  object->transform().SetPosition({-7, 1, 0});
  // There is no canvas above it and no rectangle to wrap in.
  Ptr<MeshText> text = object->AddComponent<MeshText>();
  text->SetText("中文 without a rectangle");
  text->SetAlignment(Alignment::UpperLeft);
  bench.ExpectPicture("world_text");
}

TEST_F(MeshTexts, ReadingsStandAboveCharacters) {
  Ptr<MeshText> text = Add("", {20, 100, 440, 100}, 40);
  // The empty text is made first because the replacement takes the text component, with its size
  // of 40, as an argument. The first reading is 3 * 0.5 = 1.5 characters wide and fits above its
  // two characters. The second is 5 * 0.5 = 2.5 and widens the single one below it, which makes
  // 7.5 characters or 300 units.
  text->SetText(ReplaceRubyTags(*text, "前<ruby=かんじ>漢字</ruby>中<ruby=\"こころざし\">志</ruby>後"));
  // Tags that are not complete come back unchanged.
  EXPECT_EQ(ReplaceRubyTags(*text, "<ruby=a>b <ruby c</ruby"), "<ruby=a>b <ruby c</ruby");
  // Three characters and two of half their size, which are wider than the one below them.
  EXPECT_NEAR(text->preferredWidth(), 40 * (1 + 2 + 1 + 2.5f + 1), 0.1f);
  bench.ExpectPicture("ruby");
}

}  // namespace
}  // namespace zarn
