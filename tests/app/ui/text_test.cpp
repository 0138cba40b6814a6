/*
 * Puts marked-up strings into a MeshText and checks what the player would get. Show runs a string
 * through UIExtensions::TextAuto and returns the stored text with its tags, while Characters reads
 * back the laid-out characters without them, so a test can compare the two. The Typing tests add
 * components that reveal or change the text over time and drive them frame by frame with the
 * bench. Locale, UseMobileUI and the time scale are global, so the fixture or the test itself has
 * to put them back.
 */
#include <random>
#include <set>

#include "app/ui/binding/ui_extensions.h"
#include "app/ui/binding/ui_utility.h"
#include "app/ui/text/text_effect.h"
#include "app/ui/text/text_number_change.h"
#include "app/ui/text/text_parts.h"
#include "app/ui/text/text_resolver_action.h"
#include "engine/core/text.h"
#include "engine/ui_bench.h"
#include "framework/locale/localization_manager.h"
#include "framework/native/criteria.h"
#include "host/settings/settings_manager.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

// A language whose phrases begin with 我.
struct Phrases : Localization::ILocaleSettings {
  std::optional<std::string> RawData() const override { return ""; }
  // UW4 scores the character right after a possible break, so 10 for 我 asks for a break before it,
  // and the other characters used here get no such push.
  std::optional<std::string> BudouDatabase() const override { return R"({"UW4": {"我": 10, "x": -9}})"; }
  std::string Language() const override { return "phrases"; }
};

// The members are built before the constructor's body runs, so the text already exists when the
// locale is set. No string goes through Show before that.
class Texts : public testing::Test {
 protected:
  Texts() { Localization::LocalizationManager::Initialize(MakeRef<Phrases>()); }
  // NameActionsAsThePlayerWants switches UseMobileUI off. Resetting it here means that no later
  // test inherits the change, even if an expectation failed.
  ~Texts() override {
    Localization::LocalizationManager::SetSettings(nullptr);
    Moxa::Criteria::UseMobileUI = true;
  }

  std::string Show(const std::string& content) {
    UIExtensions::TextAuto(text, content, true);
    return text->text();
  }
  // What is left of a text when its tags are read.
  std::string Characters() {
    std::string seen;
    for (const CharacterInfo& one : text->textInfo().characterInfo)
      AppendCharacter(seen, static_cast<char32_t>(one.character));
    return seen;
  }

  // Declared before the text, because the text's initializer calls MakeUI on it.
  UIBench bench;
  const Ptr<MeshText> text =
      bench.MakeUI(R"({transform: {$type: "RectTransform", sizeDelta: [600, 200]}, components: [{$type: "MeshText"}]})")
          ->GetComponent<MeshText>();
};

TEST_F(Texts, BreakBetweenPhrasesAndKeepTheirTags) {
  const std::string marked = Show("你好\uFFFD<b>我</b>是<i>他</i>");
  EXPECT_EQ(Characters(), "你好\u200B我是他\u200B") << marked;
  EXPECT_LT(marked.find("<b>"), marked.find("我"));
  EXPECT_LT(marked.find("<i>"), marked.find("他"));
  // Text that was already treated must pass through unchanged, or each refresh would add further
  // breaks.
  EXPECT_EQ(Show(marked), marked);
  text->SetEnableWordWrapping(false);
  EXPECT_EQ(Show("你好我"), "你好我");
}

TEST_F(Texts, ReadingsFitTheSizeThatTheTextFinds) {
  text->SetEnableAutoSizing(true);
  text->SetEnableWordWrapping(false);
  const std::string first = Show("<ruby=かんじ>漢</ruby>");
  EXPECT_EQ(first.find("ruby"), std::string::npos);
  // Auto-sizing may have changed the font size during the first call. The second must still place
  // the reading identically, so the result can't depend on the size left over from before.
  EXPECT_EQ(Show("<ruby=かんじ>漢</ruby>"), first);
}

TEST_F(Texts, NamesAreNoMarkup) {
  for (const char* name : {"<size=900>big", "</color><b>", "<action=Attack>", "<ruby=a>b</ruby>",
                           "<sprite=\"a\" name=\"b\"/>", "<<b>b>", "<"}) {
    // The colour tags and the "!" surround the name, so a name whose tags were still read would
    // lose characters or swallow what follows it.
    Show("<color=#FF0000>" + UIUtility::PlainText(name) + "</color>!");
    std::string seen = Characters();
    // Wrapping is still on here, so break marks may have been added. They are taken out before
    // comparing.
    EXPECT_EQ(Replace(seen, "\u200B", ""), std::string(name) + "!");
  }
}

// There is no expectation on the output: the test passes if no input crashes or hangs the parser
// and the layout. Pieces are cut off or nested wrongly on purpose, and "\xF0\x9F" is the start of
// a four-byte UTF-8 character without its end.
TEST_F(Texts, RandomTagsDoNoHarm) {
  // A fixed seed gives the same texts in each run, so a failure can be repeated.
  std::mt19937 random(1);
  const char* pieces[] = {"<",
                          ">",
                          "</",
                          "<b>",
                          "</b>",
                          "<size=",
                          "<size=1e30em>",
                          "<size=-5>",
                          "<color=#12",
                          "<link=\"a\">",
                          "</link>",
                          "<ruby=",
                          "<ruby=か>",
                          "</ruby>",
                          "<action=",
                          "<action=Attack>",
                          "<combo>",
                          "</combo>",
                          "<dynamic>",
                          "</dynamic>",
                          "<sprite=\"x\"/>",
                          "<nobr>",
                          "<indent=50%>",
                          "<width=0>",
                          "<line-height=0%>",
                          "<mspace=nan>",
                          "<style=a>",
                          "<space=-9em>",
                          "\n",
                          " ",
                          "漢字",
                          "x",
                          "\xF0\x9F",
                          "\uFFFD",
                          "\"",
                          "="};
  // RANDOM_TEXTS sets the number of texts for a longer or shorter run. A value that is no number
  // makes atoi return 0, and then nothing is tried.
  const char* count = std::getenv("RANDOM_TEXTS");
  for (int left = count != nullptr ? std::atoi(count) : 5000; left > 0; --left) {
    std::string content;
    // Between 0 and 15 pieces, so the empty text is among the cases.
    for (auto length = random() % 16; length > 0; --length) content += pieces[random() % std::size(pieces)];
    text->SetEnableAutoSizing(left % 8 == 0);
    Show(content);
  }
  bench.TakeErrors();  // of actions that don't exist
}

TEST_F(Texts, NameActionsAsThePlayerWants) {
  Moxa::Criteria::UseMobileUI = false;
  const auto settings = GameObject::Create("Settings")->AddComponent<SettingsManager>();
  settings->MiscSettings->SetActionDisplayType(ActionDisplayType::Text);
  text->SetEnableWordWrapping(false);
  const std::string open = "<color=#3AFDFFFF>", close = "</color>";
  EXPECT_EQ(Show("press <action=Attack>"), "press " + open + "<action=Attack>" + close);
  // The combo tags go, together with the spaces around "a", and neither the dynamic part nor the
  // action Dynamic leaves anything behind.
  EXPECT_EQ(Show("<combo> a </combo><dynamic>b</dynamic> <action=Summon><action=Dynamic>"),
            "a " + open + "<action=Summon>" + close);
  EXPECT_EQ(Show("<combo>a</combo>"), "<combo>a</combo>") << "there is no action in it";
  // A combo that spans a line break stays as it is, although the action after it is still
  // coloured.
  EXPECT_EQ(Show("<combo>a\n</combo><action=x>"), "<combo>a\n</combo>" + open + "<action=x>" + close);
}

// ---- Typing

class Typing : public Texts {
 protected:
  // The cap turns any large limit, such as one that hides nothing, into 99, so expectations can
  // compare small numbers.
  int Visible() const { return std::min(text->maxVisibleCharacters(), 99); }
  // Frames until it is over.
  int Type(const Ptr<TextEffect>& effect) {
    int frames = 0;
    // The limit of 1000 frames turns an effect that never ends into a failed expectation instead
    // of a hanging test.
    for (; !effect->Finish() && frames < 1000; ++frames) bench.Step();
    return frames;
  }
};

TEST_F(Typing, WaitsAtPunctuation) {
  text->SetEnableWordWrapping(false);
  const Ptr<TextEffect> effect = text->gameObject().AddComponent<TextEffect>();
  effect->TextComponent = text;
  effect->TyperPlay("abcde, fghijk... mnop");
  EXPECT_EQ(Visible(), 0);
  bench.Step();
  EXPECT_EQ(Visible(), 1);
  bench.Step(11);  // 0.2 s
  EXPECT_EQ(Visible(), 5);
  // The text has 21 characters, and the pauses at its marks add 8 units. With 3 more at the end
  // that is 32 units of 0.05 s, or 1.6 s.
  EXPECT_NEAR(effect->Typer->Duration, (4 * 2 + 21 + 3) * 0.05f, 1e-4f);
  // At 0.02 s a frame, 1.6 s is 80 frames, of which 12 were already stepped above.
  EXPECT_NEAR(Type(effect), 1.6 / 0.02 - 12, 3);
  EXPECT_GE(Visible(), 21);
  effect->TyperPlay("abcde fghijk mnop");
  bench.Step();
  EXPECT_NEAR(effect->Typer->Duration, (17 + 3) * 0.05f, 1e-4f) << "it waits where the text before had a mark";

  effect->TyperPlayAppointDuration("abcde, fghijk... mnop", 3);
  // Three seconds at 0.02 s a frame are 150 frames, whatever the pauses would have needed.
  EXPECT_NEAR(Type(effect), 150, 3);
  effect->TyperPlay();
  bench.Step(3);
  // An inactive object gets no more updates, so the effect must count as finished and show the
  // whole text, or whoever waits for it would wait forever.
  text->gameObject().SetActive(false);
  EXPECT_TRUE(effect->Finish());
  EXPECT_GE(Visible(), 21);
}

TEST_F(Typing, LongFramesShowSeveralCharacters) {
  text->SetEnableWordWrapping(false);
  const Ptr<TextEffect> effect = text->gameObject().AddComponent<TextEffect>();
  effect->TextComponent = text;
  effect->TyperPlay("abcdefghijkl");
  MainLoop::Step(0.25);
  MainLoop::Step(0.25);
  // At 0.05 s a character, a frame of 0.25 s covers five. One character for the first frame and
  // five for the second make 6, whereas one per frame would give 2.
  EXPECT_EQ(Visible(), 6);
}

TEST_F(Typing, GoesOnWhileTheGameStandsStill) {
  const Ptr<UIRunetextTypeWriter> writer = text->gameObject().AddComponent<UIRunetextTypeWriter>();
  writer->Target = text;
  text->SetEnableWordWrapping(false);
  writer->Play("0123456789", 2);
  FrameTime::timeScale = 0;
  bench.Step(50);
  // Ten characters in 2 s are five after 50 frames of 0.02 s, even with the time scale at 0.
  EXPECT_NEAR(text->typewriterPosition(), 5, 0.3);
  bench.Step(52);
  // The time scale is shared by the whole process, so it is put back as soon as the last step is
  // done.
  FrameTime::timeScale = 1;
  EXPECT_EQ(text->typewriterPosition(), 10);
  EXPECT_FALSE(writer->enabled());
}

TEST_F(Typing, NumbersRoll) {
  const Ptr<TextNumberChange> roll = text->gameObject().AddComponent<TextNumberChange>();
  roll->TextComponent = text;
  roll->KeepDecimalPlaces = 1;
  roll->Play(-1.25f, -1.25f, 1);
  // -1.25 lies exactly between -1.2 and -1.3 and is rounded away from zero.
  EXPECT_EQ(text->text(), "-1.3");
  roll->Play(0, 100, 1);
  EXPECT_EQ(text->text(), "0");
  std::set<std::string> seen;
  for (int i = 0; i < 27; ++i) {
    bench.Step();
    seen.insert(text->text());
  }
  // 27 frames are 0.54 s, which holds five changes after the "0". A tenth is five frames, but if
  // rounding delayed a change to the sixth and the remainder were dropped, only four would fit.
  EXPECT_EQ(seen.size(), 6u) << "0 and one each tenth of a second, with what is left over";
  bench.Step(40);
  EXPECT_EQ(text->text(), "100");
}

}  // namespace
}  // namespace zarn
