/*
 * Brings up the game's windows at three display widths and in two languages, and checks the
 * geometry of what they show. Texts are measured by their estimated ink and other things by their
 * rectangles; both are converted to the space of the root canvas and clipped by the masks above
 * them. The resulting parts must lie within the canvas, and two of them may overlap only if one
 * belongs to the other. The tests differ in how they reach a window and in the long or crowded
 * content they give it first.
 */
#include <algorithm>

#include "app/client/play.h"
#include "engine/core/format.h"
#include "engine/gfx/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/controls/selectable.h"
#include "engine/ui/graphics/label.h"
#include "engine/ui/graphics/mask.h"

// Every window on narrow and wide screens, in both languages: no text is cut, and nothing stands over another.
namespace zarn {
namespace {

using Moxa::UI::UIManager;

// In units of the canvas or of the label. It forgives both small overlaps and small overhangs.
constexpr float slack = 2;

// Sizes stop at zero, so corners in the wrong order give an empty rectangle and not a negative
// one.
Rect Between(Vector2 low, Vector2 high) { return {low, {std::max(high.x - low.x, 0.0f), std::max(high.y - low.y, 0.0f)}}; }
// Rectangles that don't meet give no size: spans 0 to 10 and 15 to 20 have low 15 and high 10, so
// the width is 0.
Rect Common(const Rect& a, const Rect& b) {
  return Between({std::max(a.x, b.x), std::max(a.y, b.y)}, {std::min(a.xMax(), b.xMax()), std::min(a.yMax(), b.yMax())});
}
// An empty Rect isn't neutral here: it would stretch the result to the origin.
Rect Union(const Rect& a, const Rect& b) {
  return Between({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.xMax(), b.xMax()), std::max(a.yMax(), b.yMax())});
}
// Both sides must exceed the slack, so a common strip 100 wide and 2 high doesn't count.
bool IsOver(const Rect& a, const Rect& b) {
  const Rect common = Common(a, b);
  return common.width > slack && common.height > slack;
}
bool Holds(const Rect& room, const Rect& part) {
  return part.x >= room.x - slack && part.y >= room.y - slack && part.xMax() <= room.xMax() + slack &&
         part.yMax() <= room.yMax() + slack;
}

// The cast is unchecked: the component must sit on a RectTransform.
Rect RectOf(const Component& component) { return static_cast<const RectTransform&>(component.transform()).rect(); }

// Where its characters are: it may have more room, and lines may stand out a little above and below.
Rect InkOf(const Label& label) {
  const Rect room = RectOf(label);
  // The whole room is taken for the ink, so such a label can't fail the check for room, only those
  // for places.
  if (label.enableAutoSizing()) return room;
  // Wrapped text never counts as wider than its room, so too much of it shows in the height;
  // unwrapped text shows it in the width.
  const float width = label.enableWordWrapping() ? std::min(label.preferredWidth(), room.width) : label.preferredWidth();
  // With a font size of 20, a preferred height of 30 counts as 22.
  const float leading = label.fontSize() * 0.4f, height = std::max(label.preferredHeight() - leading, 0.0f);
  // Alignments count from the top left, three to a row, while y grows upwards: 5 gives column 2
  // and row 1, which is right and middle.
  const int column = static_cast<int>(label.alignment()) % 3, row = 2 - static_cast<int>(label.alignment()) / 3;
  // Ink larger than its room gets a negative offset: 120 centred in 100 starts 10 before the room
  // and ends 10 after it.
  return {room.x + (room.width - width) * static_cast<float>(column) / 2,
          room.y + (room.height - height) * static_cast<float>(row) / 2, width, height};
}

// The component is kept to tell who belongs to whom, the name for the messages.
struct Part {
  Ptr<Component> component;
  Rect place;  // in the canvas
  std::string name;

  bool BelongsTo(const Part& other) const { return component->transform().IsChildOf(&other.component->transform()); }
};

class WindowsFit : public testing::Test {
 protected:
  // The display belongs to Screen and not to the fixture, so the last size would otherwise stay
  // for the tests that follow.
  ~WindowsFit() override { Screen::SetDisplay({}); }

  // The root canvas and not the nearest one, so that parts under nested canvases are compared in
  // one space. The component must be under a canvas.
  static const RectTransform& CanvasOf(const Component& component) {
    return static_cast<const RectTransform&>(component.GetComponentInParent<Canvas>()->rootCanvas()->transform());
  }

  // As far as masks let one see it.
  static Rect PlaceOf(const Component& component, const Rect& rect) {
    const RectTransform& canvas = CanvasOf(component);
    const auto convert = [&](const Transform& from, const Rect& own) {
      const auto corner = [&](Vector2 point) { return canvas.InverseTransformPoint(from.TransformPoint(point)); };
      const Vector3 low = corner(own.min()), high = corner(own.max());
      // A mirrored transform swaps the corners; unsorted, they would make Between return an empty
      // place.
      return Between({std::min(low.x, high.x), std::min(low.y, high.y)}, {std::max(low.x, high.x), std::max(low.y, high.y)});
    };
    Rect place = convert(component.transform(), rect);
    // Starts at the parent, so a mask clips what is below it and not its own object. Each further
    // mask can only narrow the place.
    for (Ptr<Transform> above = component.transform().parent(); above; above = above->parent()) {
      if (const auto mask = above->GetComponent<RectMask>()) place = Common(place, convert(*above, RectOf(*mask)));
    }
    return place;
  }

  static void Add(std::vector<Part>& parts, const Ptr<Component>& component, const Rect& rect) {
    const Rect place = PlaceOf(*component, rect);
    // What masks hide entirely has no size and is left out, so lines scrolled out of a list
    // neither leave the screen nor cover anything.
    if (place.width > 0 && place.height > 0) parts.push_back({component, place, component->gameObject().Path()});
  }

  static void CheckPlaces(const std::vector<Part>& parts) {
    for (size_t i = 0; i < parts.size(); ++i) {
      const RectTransform& canvas = CanvasOf(*parts[i].component);
      EXPECT_TRUE(Holds(canvas.rect(), parts[i].place)) << parts[i].name << " leaves the screen";
      // Starting after i compares each pair once.
      for (size_t k = i + 1; k < parts.size(); ++k) {
        // A label may lie on its own button, but not on the button beside it.
        if (parts[i].BelongsTo(parts[k]) || parts[k].BelongsTo(parts[i])) continue;
        EXPECT_FALSE(IsOver(parts[i].place, parts[k].place)) << parts[i].name << " stands over " << parts[k].name;
      }
    }
  }

  // Texts and controls.
  static void Check(const std::string& window) {
    // The window must exist already; OnAllScreens waits for it before it calls the check.
    GameObject& root = UIManager::Instance()->FindWindow(window)->gameObject();
    std::vector<Part> parts;
    for (const Ptr<Selectable>& control : root.GetComponentsInChildren<Selectable>()) Add(parts, control, RectOf(*control));
    for (const Ptr<Label>& label : root.GetComponentsInChildren<Label>()) {
      // A label can be opaque itself and still be invisible through what it inherits, so the
      // product decides.
      if (!label->enabled() || label->text().empty() || label->alpha() * label->inheritedAlpha() <= 0) continue;
      // Compared in the label's own space and before masks apply, so texts scrolled out of view
      // are checked for room too.
      EXPECT_TRUE(Holds(RectOf(*label), InkOf(*label)))
          << label->gameObject().Path() << " has no room for \"" << label->text() << "\"";
      Add(parts, label, InkOf(*label));
    }
    // Without any parts CheckPlaces would have nothing to compare and would pass.
    EXPECT_FALSE(parts.empty());
    CheckPlaces(parts);
  }

  // Pictures too: each child of these objects is a block of its own.
  static void CheckBlocks(const std::vector<Ptr<Transform>>& parents) {
    // Blocks of all parents go into one list, so those of one window are also compared with those
    // of another. Graphics within the same child may overlap freely, as only their union counts.
    std::vector<Part> blocks;
    for (const Ptr<Transform>& parent : parents) {
      for (int i = 0; i < parent->childCount(); ++i) {
        const Ptr<Transform> child = parent->GetChild(i);
        Rect whole;
        for (const Ptr<Graphic>& graphic : child->GetComponentsInChildren<Graphic>()) {
          if (!graphic->enabled() || graphic->color().a * graphic->inheritedAlpha() <= 0) continue;
          const auto label = dynamic_cast<const Label*>(graphic.Get());
          const Rect place = PlaceOf(*graphic, label != nullptr ? InkOf(*label) : RectOf(*graphic));
          // An empty whole means nothing was found yet; the first place replaces it, since a union
          // with it would reach to the origin.
          if (place.width > 0 && place.height > 0) whole = whole == Rect() ? place : Union(whole, place);
        }
        // A child that shows nothing makes no block, and no blocks at all pass without complaint.
        if (whole != Rect()) blocks.push_back({child, whole, child->gameObject().Path()});
      }
    }
    CheckPlaces(blocks);
  }

  static void Frames(int count) {
    for (; count > 0; --count) MainLoop::Step(1.0 / 60);
  }

  // Runs the check six times, for two languages by three widths. The window only has to exist, not
  // to be on top. The last language and size stay set for the steps that follow.
  void OnAllScreens(const std::string& window, const std::function<void()>& check) {
    play.Until([&] { return UIManager::Instance() && UIManager::Instance()->FindWindow(window); });
    Frames(20);  // windows move while they open
    for (const char* language : {"enu", "chs"}) {
      // The setting alone isn't relied on: Init runs after it, before anything is measured.
      play.Script(Format(
          "CS.SettingsManager.Instance.MiscSettings.Language = '{0}'; CS.Moxa.Locale.LocaleInitializer.Instance.Init()",
          language));
      // The height stays the same, so only the shape changes: 4:3, 16:9 and 32:9.
      for (const auto& [width, height] : {std::pair(960, 720), std::pair(1280, 720), std::pair(2560, 720)}) {
        // Adds the window, language and size to each failure within the check, as the same names
        // come up in all six runs.
        SCOPED_TRACE(Format("{0}, {1}, {2} × {3}", window, language, width, height));
        Screen::SetDisplay({.width = width, .height = height});
        // The layout gets some frames to follow the new size before it is measured.
        Frames(4);
        check();
      }
    }
  }
  void CheckEverywhere(const std::string& window) {
    OnAllScreens(window, [&] { Check(window); });
  }
  // The tip is shown while the window is open, so those that display it are measured with it. The
  // window is recycled at the end, before the caller acquires the next.
  void Open(const std::string& window) {
    play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('" + window + "')");
    play.Script("CS.Moxa.UI.UIManager.Instance.ShowTips('Some of them tell this', 99)");
    CheckEverywhere(window);
    play.Script("CS.Moxa.UI.UIManager.Instance.RecycleWindow('" + window + "', true)");
  }

  // Writes to the active save, so WithLargeTexts can look at the heroes both before and after it.
  void OpenAllHeroes() {
    play.Script(
        "for (const [what, state] of [['ferry', 'told'], ['fens', 'lit'], ['storm', 'calmed']]) "
        "require('lib/saves').active().set(what, state)");
  }

  Play play;
};

TEST_F(WindowsFit, InTheLobby) {
  CheckEverywhere("Login");
  OpenAllHeroes();
  play.Tap("Login", "Start");
  CheckEverywhere("Lobby");
  for (const char* window : {"Settings", "Controls", "Together", "Lounge", "ControllerBinding", "Run", "TouchInputCustomize",
                             "Friends", "Account", "AccountAuthUI", "BindPhone", "ChangeBindPhone", "Identification",
                             "Message", "Waiting", "Rooms", "Book", "Help", "Update"}) {
    Open(window);
  }
  Open("Name");
}

TEST_F(WindowsFit, WhilePlayersMeet) {
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Together");
  play.Tap("Together", "Panel/Ask/Enter");
  // Sixteen wide letters fill the field while the refusals are measured beside it.
  play.Script(
      "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Keys/Field').GetComponent(CS.InputField).text = "
      "'MMMMWWWWMMMMWWWW'");
  for (const char* refusal : {"Join_NoHost", "Join_OtherVersion"}) {
    // The refusal is written straight into its label, so no other player has to refuse anything.
    play.Script(
        Format("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Keys/Refusal').GetComponent(CS.Label).text = "
               "require('lib/window').translate('{0}')",
               refusal));
    CheckEverywhere("Together");
  }
  play.Tap("Together", "Back");
  // Set before the lounge opens, so it is measured with a name of 30 wide letters.
  play.Script("CS.PvpDefine.preparedData.playerName = 'W'.repeat(30)");
  play.Tap("Together", "Panel/Ask/Open");
  CheckEverywhere("Lounge");
  // The first name has line breaks, the second is a list holding a long string and no string
  // itself. From both, plain must make one line of at most 22 bytes.
  for (const char* name : {"'W\\n'.repeat(30)", "['W'.repeat(200)]"}) {  // a peer may call himself anything
    play.Script("CS.PvpDefine.preparedData.playerName = require('lib/window').plain(" + std::string(name) + ")");
    EXPECT_LE(play.Script<std::string>("CS.PvpDefine.preparedData.playerName").size(), 22u) << name;
    EXPECT_EQ(play.Script<std::string>("CS.PvpDefine.preparedData.playerName").find('\n'), std::string::npos) << name;
  }
  play.TakeErrors();  // of ports that other programs have
}

TEST_F(WindowsFit, WithLargeTexts) {
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Settings");
  play.Tap("Settings", "Panel/TextSize/Choice");
  play.Tap("Settings", "Back");
  CheckEverywhere("Lobby");
  // Four steps show the heroes before OpenAllHeroes and four more after it.
  for (int hero = 0; hero < 8; ++hero) {  // first those who are closed, and then what each can do
    if (hero == 4) OpenAllHeroes();
    play.Tap("Lobby", "Hero/Next");
    CheckEverywhere("Lobby");
  }
  for (const char* window : {"Help", "Account"}) Open(window);
}

TEST_F(WindowsFit, WithLongQuestions) {
  play.Tap("Login", "Start");
  // Each text is filled with a long path without spaces, which is hard to wrap.
  for (const char* question :
       {"files.locked", "files.foreign", "files.damaged", "run.unknown", "run.descend.ask", "hero.103801.way"}) {
    play.Script(Format(
        "require('lib/dialog').ask(require('lib/window').fill('{0}', '/home/somebody/.local/share/zarn/shared/save.json'), "
        "'No')",
        question));
    CheckEverywhere("Message");
    // Answers the question, so the next one isn't asked while this one is open.
    play.Tap("Message", "Panel/Yes");
  }
}

TEST_F(WindowsFit, InEachListOfControls) {
  play.Tap("Login", "Start");
  const Ref<Plexin::Controller> pad = Play::ConnectPad();
  play.Tap("Lobby", "Menu/Settings");
  play.Tap("Settings", "Panel/Controls/Choice");
  play.Tap("Controls", "Panel/PadTab");
  Play::Press(pad, pad->FindElement("Back")->id);  // combines buttons: that has the most to show
  // Both ends and the middle of the list: masks leave out the lines beyond the view, so one
  // position would compare only some of them.
  for (const float place : {1.0f, 0.5f, 0.0f}) {
    UIManager::Instance()
        ->FindWindow("Controls")
        ->transform()
        .Find("Panel/List/Pad")
        ->GetComponent<ScrollView>()
        ->SetNormalizedPosition({0, place});
    CheckEverywhere("Controls");
  }
  CheckEverywhere("Instructions");
  play.Tap("Controls", "Panel/TouchTab");
  CheckEverywhere("Controls");
}

TEST_F(WindowsFit, InFights) {
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Fens");
  // Looks the window up at each call, so no reference is kept from one scene to the next.
  const auto rootOf = [](const char* window) -> Transform& {
    return UIManager::Instance()->FindWindow(window)->transform();
  };
  OnAllScreens("Fight", [&] {
    // Check finds cut texts, which CheckBlocks doesn't look for; CheckBlocks adds the pictures.
    Check("Fight");
    CheckBlocks({&rootOf("Fight")});
  });
  play.Script("require('lib/narrator').tell('Fens')");
  // A hidden text box would make no block, and the check after this would pass without having seen
  // it.
  play.Until([&] { return rootOf("AsideWindow").Find("BetweenBars/TextBox")->gameObject().activeInHierarchy(); });
  // The children of both go in together, so the narrator's box may not cover what the fight shows.
  OnAllScreens("AsideWindow", [&] { CheckBlocks({&rootOf("Fight"), rootOf("AsideWindow").Find("BetweenBars")}); });
  // The narrator stops first, so the touch controls are compared with the fight alone.
  play.Script("require('lib/narrator').stop(); require('lib/touch').set(true)");
  OnAllScreens("TouchInput", [&] { CheckBlocks({&rootOf("Fight"), rootOf("TouchInput").Find("Surface")}); });
  play.Script("require('lib/touch').set(false)");
  // Gives the windows opened next much to show: a tale that names an oil nine times, and in
  // mode.oils the three with the longest descriptions, longest first.
  play.Script(
      "mode = require('lib/fight').mode; require('lib/question').change(require('lib/events').ask(mode, 1)); oils = "
      "require('lib/oils');"
      "length = oil => oils.describe(oil, oils.before(oil)).text.length;"  // those with the most to tell
      "mode.tale = ['In your lamp: ' + 'Beacon oil 2, '.repeat(9)];"
      "require('lib/last_blow').hear.die(mode.hero, {IsMonster: true, BaseID: 900002, ActionMgr: {CurrentActionName: "
      "'charge'}});"
      "mode.oils = CS.Xlsx.BlessConf.All.map(({Id}) => CS.Xlsx.BlessQualityConf.Get(Id, 2)).sort((a, b) => length(b) - "
      "length(a)).slice(0, 3)");
  for (const char* window : {"Oils", "Tree", "Choice", "Pause", "Result"}) Open(window);

  // Two heroes and a boss have the most to show.
  play.Script(
      "CS.Plexin.Package.Instance().GetPlayer(1).isPlaying = true; require('lib/fight').place = 'lantern'; "
      "require('lib/flow').enter('SceneFight')");
  // The mode is fetched again at each poll, as the one from the earlier fight has been replaced;
  // waiting for both partner and boss keeps a half-filled fight from being measured.
  play.Until([&] { return play.Script<bool>("mode = require('lib/fight').mode; Boolean(mode.partner && mode.boss)"); });
  OnAllScreens("Fight", [&] { CheckBlocks({&rootOf("Fight")}); });
  play.Script("require('lib/flow').enter('ScenePlot')");
  CheckEverywhere("Plot");
}

}  // namespace
}  // namespace zarn
