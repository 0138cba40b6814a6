/*
 * Leads the menus of the client with keys, pads, touches and taps, and looks at what is selected,
 * shown, lit or saved. Windows stand on a stack: tests wait until one is on top, then press
 * something, and read the selection from the input group or the texts through scripts. Ways
 * searches each window for controls that the arrows don't reach, and a plain test over the asset
 * folders finds windows it has not been told of. Some tests stop and start the game, to see what
 * has been kept.
 */
#include <algorithm>
#include <filesystem>
#include <set>

#include "app/client/play.h"
#include "app/input/game_input_manager.h"
#include "app/ui/groups/input_group.h"
#include "engine/audio/audio_engine.h"
#include "engine/core/text.h"
#include "engine/gfx/camera.h"
#include "engine/gfx/screen.h"
#include "engine/input/touches.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/events/event_system.h"
#include "engine/ui/graphics/image.h"

namespace zarn {
namespace {

using Plexin::KeyCode;

class Menus : public testing::Test {
 protected:
  // Waits for the window to be on top and runs one more frame, so that its input group can take
  // over. It opens nothing itself.
  void Open(const std::string& window) {
    play.Until([&] { return Play::TopWindow() == window; });
    MainLoop::Step(1.0 / 60);
  }
  static void Press(KeyCode key) { Play::Press(key); }
  // From its window on.
  static std::string Selected() {
    // Gives the path from the window down, such as "/Lobby/Menu/Story", by cutting off the path of
    // the stack that holds the windows. It is empty when nothing is selected or the current group
    // is of another kind. What is selected must lie in a window.
    const auto group = dynamic_cast<InputGroup*>(GameInputManager::Instance()->CurInputGroup().Get());
    const Ptr<Selectable> selected = group ? group->CurrentSelectable() : nullptr;
    if (!selected) return "";
    const Ptr<Transform> stack = selected->GetComponentInParent<Moxa::UI::UIWindowBase>()->transform().parent();
    return selected->gameObject().Path().substr(stack->gameObject().Path().size());
  }
  // On the page of the lobby.
  bool Tells(const std::string& what) {
    // The words go between single quotes in the script, so they can't hold an apostrophe.
    return play.Script<bool>(
        "CS.Moxa.UI.UIManager.Instance.FindWindow('Lobby').transform.Find('Page/"
        "Lore').GetComponent(CS.Label).text.includes('" +
        what + "')");
  }
  // As a new player, who is asked for his name.
  void OpenRoomForFriends() {
    // Uses Return, so that keys lead from the start. The second one presses what Together has
    // selected by itself, and the test is left at the question for the name.
    Open("Login");
    Press(KeyCode::Return);
    play.Tap("Lobby", "Menu/Together");
    Open("Together");
    Press(KeyCode::Return);
    Open("Name");
  }

  Play play;
};

TEST_F(Menus, AreWalkedThroughWithKeysAndPads) {
  Open("Login");
  // Nothing is marked before a key is used, yet Return starts the game.
  EXPECT_EQ(Selected(), "");
  Press(KeyCode::Return);
  Open("Lobby");
  EXPECT_EQ(Selected(), "/Lobby/Menu/Story") << "who uses keys must see where he is";
  const std::string settings = "/Lobby/Menu/Settings";
  // At most nine steps, so an entry that is missing fails the test instead of keeping it here for
  // good.
  for (int i = 0; i < 9 && Selected() != settings; ++i) Press(KeyCode::DownArrow);
  Press(KeyCode::Return);
  Open("Settings");
  EXPECT_EQ(Selected(), "/Settings/Panel/Language/Choice");
  // Arrows and letters must do the same: right and D go on to the other language, left and A come
  // back, so it ends as it began.
  for (const auto& [key, language] :
       {std::pair{KeyCode::RightArrow, "chs"}, {KeyCode::LeftArrow, "enu"}, {KeyCode::D, "chs"}, {KeyCode::A, "enu"}}) {
    Press(key);
    EXPECT_EQ(play.Script<std::string>("CS.SettingsManager.Instance.MiscSettings.Language"), language);
  }
  const auto goDownTo = [&](const std::string& place) {
    for (int i = 0; i < 9 && Selected() != place; ++i) Press(KeyCode::S);
  };
  goDownTo("/Settings/Panel/Music/Volume");
  Press(KeyCode::A);
  // One step to the left leaves the music at 0.9.
  EXPECT_FLOAT_EQ(play.Script<float>("CS.AudioEngine.Instance().CategoryVolume('BGM')"), 0.9f);
  const std::string touch = "/Settings/Panel/Touch/";
  goDownTo(touch + "Choice");
  Press(KeyCode::D);
  EXPECT_EQ(Selected(), touch + "Layout") << "it stands beside the other";
  Press(KeyCode::A);
  EXPECT_EQ(Selected(), touch + "Choice");
  Press(KeyCode::Escape);
  Open("Lobby");
  EXPECT_EQ(Selected(), settings);

  const auto pad = Play::ConnectPad();
  pad->SetAxis(1, -1);  // held: it goes on after a while, and once round
  // First away, then back: without this wait the next one would be over at once, as the selection
  // still stands on Settings.
  play.Until([&] { return Selected() != settings; });
  play.Until([&] { return Selected() == settings; });
  // The stick is let go before the D-pad is pressed, or the selection would go on by itself.
  pad->SetAxis(1, 0);
  MainLoop::Step(1.0 / 60);
  Play::Press(pad, pad->FindElement("D-Pad Down")->id);
  EXPECT_EQ(Selected(), "/Lobby/Menu/Quit");
  Play::Press(pad, pad->FindElement("A")->id);
  play.Until([] { return Play::IsOpen("Message"); });
  // The question gets a few frames before it is answered.
  Play::Step(10);
  Play::Press(pad, pad->FindElement("A")->id);
  play.Until([] { return MainLoop::ExitCode().has_value(); });
  EXPECT_EQ(MainLoop::ExitCode(), 0);
}

// From where the keys begin, the arrows lead to every control.
class Ways : public Menus {
 protected:
  void Check(const std::string& window);
};

// Finds all that the arrows can reach, beginning with what the window selects by itself, and then
// compares this with the controls that the window has. An ASSERT in here ends this check only, and
// the calling test goes on.
void Ways::Check(const std::string& window) {
  Open(window);
  for (int i = 0; i < 30; ++i) MainLoop::Step(1.0 / 60);
  const auto group = dynamic_cast<InputGroup*>(GameInputManager::Instance()->CurInputGroup().Get());
  ASSERT_TRUE(group) << window;
  // Serves as list and queue: what is newly found is added at the end, and the loop ends when
  // nothing new comes. It goes by index because adding may move the elements.
  std::vector<Ptr<Selectable>> reached{group->CurrentSelectable()};
  ASSERT_TRUE(reached[0]) << window << " has nothing for keys";
  for (size_t i = 0; i < reached.size(); ++i) {
    for (const KeyCode key : {KeyCode::UpArrow, KeyCode::DownArrow, KeyCode::LeftArrow, KeyCode::RightArrow}) {
      // Set anew before each key, since the key before may have led away.
      group->SetCurrentSelectable(reached[i], false, true);
      Press(key);
      const Ptr<Selectable> next = group->CurrentSelectable();
      // A key that leads nowhere or to something known needs no more steps.
      if (!next || std::ranges::count(reached, next)) continue;
      EXPECT_FALSE(next->GetComponentInParent<NavigationBlocker>())
          << "keys lead to " << next->gameObject().Path() << ", which is for pointers";
      reached.push_back(next);
    }
  }
  // The other direction: whatever can be used and isn't meant for pointers must have been found.
  for (const Ptr<Selectable>& control :
       Moxa::UI::UIManager::Instance()->TopWindow()->GetComponentsInChildren<Selectable>()) {
    const bool isForPointers = static_cast<bool>(control->GetComponentInParent<NavigationBlocker>());
    if (control->IsInteractable() && !isForPointers)
      EXPECT_TRUE(std::ranges::count(reached, control)) << "no keys lead to " << control->gameObject().Path();
  }
}

// A new window belongs to the first ones, unless it needs a fight, a service or a question.
const std::set<std::string> openAnywhere{"Settings", "Controls", "Together", "Lounge",   "Run",  "TouchInputCustomize",
                                         "Friends",  "Rooms",    "Book",     "Wardrobe", "Help", "Name"};
// These are not opened one by one below. The lobby is, but on its own, as the others are opened
// above it.
const std::set<std::string> others{
    "Account", "AccountAuthUI", "AsideWindow",    "BindPhone",    "ChangeBindPhone", "Choice",     "ControllerBinding",
    "Fight",   "Gathering",     "Identification", "Instructions", "Lobby",           "Login",      "Message",
    "Oils",    "Pause",         "Plot",           "Prompt",       "Result",          "TouchInput", "Tree",
    "Update",  "Waiting",       "Watching"};

TEST(Windows, AreKnownToThisTest) {
  std::set<std::string> known;
  for (const auto* names : {&openAnywhere, &others}) {
    // Folder names are compared in small letters.
    for (const std::string& name : *names) known.insert(ToLower(name));
  }
  for (const auto& entry : std::filesystem::recursive_directory_iterator(CONTENT "/AssetBundle/ui/prefab/window")) {
    // Files lie in a folder named after their window. A window in neither set fails here, until
    // somebody decides where it belongs.
    const std::string window = entry.path().parent_path().filename();
    if (entry.is_regular_file()) EXPECT_TRUE(known.contains(window)) << "do keys lead through " << window << "?";
  }
}

TEST_F(Ways, LeadToEachControl) {
  Open("Login");
  Press(KeyCode::Return);
  Check("Lobby");
  for (const std::string& window : openAnywhere) {
    // Opened above the lobby and removed again, so that no window is checked on top of the one
    // before.
    play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('" + window + "')");
    Check(window);
    play.Script("CS.Moxa.UI.UIManager.Instance.RecycleWindow('" + window + "', true)");
  }
  play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Together')");
  // The page where a code is entered belongs to the same window but has controls of its own, so it
  // gets a second check.
  play.Tap("Together", "Panel/Ask/Enter");
  Check("Together");
  play.Script("CS.Moxa.UI.UIManager.Instance.RecycleWindow('Together', true)");
  // Connected before the window opens, so that its list for pads has one to show.
  Play::ConnectPad();
  play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Controls')");
  for (const char* list : {"Panel/PadTab", "Panel/TouchTab"}) {
    play.Tap("Controls", list);
    Check("Controls");
  }
}

TEST_F(Menus, BeginWhereARunWaits) {
  Open("Login");
  // With a descent left unfinished, the selection starts at the stairwell and not at the story.
  play.Script(
      "require('lib/saves').active().set('ferry', 'told'); require('lib/saves').active().set('descent', {where: 'cellar', "
      "oils: []})");
  Press(KeyCode::Return);
  Open("Lobby");
  EXPECT_EQ(Selected(), "/Lobby/Menu/Stairwell");
}

TEST_F(Menus, LeadBackToWhereOneLeftThem) {
  Open("Login");
  Press(KeyCode::Return);
  Open("Lobby");
  // Two different entries lead right to the same book, so the way back can't follow from where
  // things stand; the menu must remember it. Each round begins one entry further down.
  for (const std::string place : {"/Lobby/Menu/Fens", "/Lobby/Menu/Stairwell"}) {
    Press(KeyCode::DownArrow);
    Press(KeyCode::RightArrow);
    EXPECT_EQ(Selected(), "/Lobby/Book");
    Press(KeyCode::LeftArrow);
    EXPECT_EQ(Selected(), place);
  }
}

TEST_F(Menus, AreLeftByBack) {
  play.Tap("Login", "Start");
  // The wait for the lobby at the start of a round shows that Escape has closed the window of the
  // round before.
  for (const std::string window : {"Settings", "Controls", "Together", "Lounge", "Run", "TouchInputCustomize", "Account",
                                   "Rooms", "Book", "Tree", "Wardrobe", "Help", "Name"}) {
    Open("Lobby");
    play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('" + window + "')");
    Open(window);
    Play::Step(20);
    Press(KeyCode::Escape);
  }
  play.Enter("Menu/Fight");
  play.Script("require('lib/fight').mode.hero.Attr.SetHP(0)");
  Open("Result");
  Play::Step(120);
  // The fight was lost; it is turned into a victory only now, before the result is left. Defining
  // the property also works where a plain assignment would not.
  play.Script("Object.defineProperty(require('lib/fight').mode, 'isWon', {value: true})");
  Press(KeyCode::Escape);
  Open("Lobby");
  // Looks for the pages anew each time, because they come and go.
  const auto isShown = [&] {
    return play.Script<bool>(
        "CS.Moxa.UI.UIManager.Instance.FindWindow('Lobby').transform.Find('Guide').GetComponentInChildren(CS."
        "GuideUIDescPages) !== null");
  };
  EXPECT_TRUE(isShown()) << "the first victory leads to the story";
  Play::Step(20);
  Press(KeyCode::F1);
  Open("Help");
  EXPECT_FALSE(isShown());
}

TEST_F(Menus, TakeTapsAndKeysWhileTheyOpen) {
  const auto windows = [] { return Moxa::UI::UIManager::Instance(); };
  // What a finger on the middle of this rectangle would hit: the uppermost object there, or null.
  const auto touched = [&](const RectTransform& rect) {
    const auto touch = MakeRef<PointerEvent>();
    touch->position = windows()->MainCamera()->WorldToScreenPoint(rect.TransformPoint(rect.rect().center())).XY();
    const auto hits = EventSystem::Current()->RaycastAll(*touch);
    return hits.empty() ? nullptr : hits[0].gameObject;
  };
  // Looks at each of the first 40 frames, since a window that is still moving or fading in could
  // cover its buttons or take no input for a moment.
  const auto check = [&](const std::string& window) {
    for (int frame = 0; frame < 40; ++frame) {
      ASSERT_TRUE(EventSystem::Current()->isOpen) << window << " in frame " << frame;
      for (const Ptr<Button>& button : windows()->TopWindow()->GetComponentsInChildren<Button>()) {
        // Buttons in a scroll view may lie outside its visible part, where no finger can meet
        // them.
        if (!button->IsInteractable() || button->GetComponentInParent<ScrollView>()) continue;
        const Ptr<GameObject> hit = touched(*RectOf(*button));
        // The hit may be a picture or a label inside the button, so children count too.
        ASSERT_TRUE(hit && hit->transform().IsChildOf(&button->transform()))
            << button->gameObject().Path() << " in frame " << frame;
      }
      Play::Step();
    }
  };
  play.Tap("Login", "Start");
  // Not Open, which would let a frame pass unchecked.
  play.Until([] { return Play::TopWindow() == "Lobby"; });
  check("Lobby");
  // From here on keys lead, so the windows below have something selected at once.
  Press(KeyCode::DownArrow);
  for (const std::string window : {"Settings", "Together", "Run", "Friends", "Book", "Wardrobe"}) {
    // Each window is opened twice, as keys and taps would disturb each other. The key comes after
    // a single frame and must move the selection already.
    for (const bool byKeys : {false, true}) {
      play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('" + window + "')");
      Play::Step();
      if (byKeys) {
        const std::string first = Selected();
        Press(KeyCode::DownArrow);
        EXPECT_NE(Selected(), first) << window;
      } else {
        check(window);
      }
      play.Script("CS.Moxa.UI.UIManager.Instance.RecycleWindow('" + window + "', true)");
      Play::Step(2);
    }
  }
}

TEST_F(Menus, TellNewPlayersWhatIsBehindEachButton) {
  Open("Login");
  Press(KeyCode::Return);
  Open("Lobby");
  EXPECT_TRUE(Tells("The drowned tower"));
  Press(KeyCode::DownArrow);
  EXPECT_TRUE(Tells("beat all foes around a lamp"));
  Press(KeyCode::RightArrow);
  // The book has no page of its own here, so the first one is back.
  EXPECT_TRUE(Tells("The drowned tower"));
  play.Script("require('lib/saves').active().set('fens', 'lit')");
  // Back into the menu and one entry down, so that the page is written anew after the save has
  // changed.
  Press(KeyCode::LeftArrow);
  Press(KeyCode::DownArrow);
  EXPECT_FALSE(Tells("past gates")) << "who has seen them reads what is left to do";
}

TEST_F(Menus, LeadToCoatsThatAreOutOfSight) {
  Open("Login");
  Press(KeyCode::Return);
  Open("Lobby");
  play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Wardrobe')");
  Open("Wardrobe");
  // Three rows down, with time for the list to scroll. The text of the selected card tells whether
  // the keys have gone along.
  for (int row = 0; row < 3; ++row) {
    Play::Step(20);
    Press(KeyCode::DownArrow);
  }
  EXPECT_EQ(play.Script<std::string>(
                "CS.Moxa.UI.UIManager.Instance.TopWindow.GetComponent(CS.InputGroup).CurrentSelectable.transform.Find("
                "'Card/Coat').GetComponent(CS.Label).text"),
            "Win hard night 4");
}

TEST_F(Menus, EndChineseLinesBetweenPhrases) {
  Open("Login");
  // Init is called after the language is set, so that the texts are loaded again.
  play.Script(
      "CS.SettingsManager.Instance.MiscSettings.Language = 'chs'; CS.Moxa.Locale.LocaleInitializer.Instance.Init();"
      "require('lib/dialog').ask(require('lib/window').translate('run.anew.ask'))");
  play.Until([] { return Play::IsOpen("Message"); });
  // The pattern allows no other tag between the opening one and the word, so the word lies within
  // a phrase that can't be broken.
  EXPECT_TRUE(play.Script<bool>(
      "/<nobr>[^<]*丢失/.test(CS.Moxa.UI.UIManager.Instance.FindWindow('Message').transform.Find('Panel/Text')"
      ".GetComponent(CS.Label).text)"));
}

TEST_F(Menus, ChooseNoWhereAYesLosesSomething) {
  Open("Login");
  Press(KeyCode::Return);
  Open("Lobby");
  // Three questions are asked at once and must be shown one after the other. Return takes what is
  // selected: No where something is lost, Yes otherwise.
  play.Script(
      "dialog = require('lib/dialog'); answers = [];"
      "for (const isLoss of [true, false, true]) dialog.ask('?', 'No', isLoss).then(answer => answers.push(answer))");
  for (int question = 1; question <= 3; ++question) {
    // Pressed too early, Return would go to the window below the question.
    play.Until([] { return Selected().starts_with("/Message"); });
    Press(KeyCode::Return);
    play.Until([&] { return play.Script<int>("answers.length") == question; });
  }
  EXPECT_EQ(play.Script<std::string>("answers.join()"), "false,true,false");
}

TEST_F(Menus, ExplainThemselves) {
  play.Tap("Login", "Start");
  // Ends with an open bracket; the words to look for and the closing one are added for each window
  // below.
  const std::string has =
      "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/"
      "Text').GetComponent(CS.Moxa.UI.Markdown.MarkdownRenderer).Source.includes(";
  for (const std::string window : {"Lobby", "Together"}) {
    if (window == "Together") play.Tap("Lobby", "Menu/Together");
    Open(window);
    Press(KeyCode::F1);
    Open("Help");
    EXPECT_TRUE(play.Script<bool>(has + (window == "Lobby" ? "'The fens')" : "'Boss rush')")));
    Press(KeyCode::Escape);
  }
}

// Whoever sees two of them presses the wrong one.
TEST_F(Menus, LightOneButtonWhichIsTheChosenOneOfKeys) {
  // Names all controls that look yellow: not transparent, and with a strong red once their own
  // colour and that of their fade are multiplied. If two are lit, both names are there and the
  // comparison fails.
  const auto lit = [] {
    std::string names;
    const auto group = dynamic_cast<InputGroup*>(GameInputManager::Instance()->CurInputGroup().Get());
    for (const Ptr<Selectable>& control : group->GetComponentsInChildren<Selectable>()) {
      const auto ground = control->GetComponent<Image>();
      if (ground && ground->color().a == 1 && ground->color().r * ground->fadeColor().r > 0.9f)
        names += control->gameObject().name() + " ";
    }
    return names;
  };
  // Written like the names in lit(), with a space at the end, so the two can be compared.
  const auto chosen = [] { return Selected().substr(Selected().rfind('/') + 1) + " "; };
  play.Tap("Login", "Start");
  for (const auto& [window, main] : {std::pair{"Lobby", "Story "}, {"Together", "Open "}}) {
    Open(window);
    Play::Step(30);
    EXPECT_EQ(lit(), main) << "to whoever points";
    for (int i = 0; i < 5; ++i) {
      Press(KeyCode::DownArrow);
      Play::Step(10);
      EXPECT_EQ(lit(), chosen());
    }
    // The window is a plain C string here, so it is made a std::string to compare the letters and
    // not the pointers.
    if (window == std::string("Lobby")) play.Tap("Lobby", "Menu/Together");
  }
  // A touch in the corner, where it should press nothing, gives the lead back to pointers. The
  // main button must be lit again, wherever the keys had been.
  Plexin::Touches::Press(1, {1, 1});
  Play::Step(2);
  Plexin::Touches::Release(1);
  Play::Step(10);
  EXPECT_EQ(lit(), "Open ") << "again";
}

// The yellow button looks chosen.
TEST_F(Menus, BeginWithTheRoomForFriends) {
  OpenRoomForFriends();
  // Whoever gives no name gets into the room all the same.
  Press(KeyCode::Escape);
  Open("Lounge");
  Press(KeyCode::Escape);
  play.Until([] { return Selected().starts_with("/Message"); });

  // The game stops while it still asks whether to leave, so the room has not been given up and
  // must be offered after the start.
  play.Stop();  // friends still have its code
  play.Start();
  Open("Login");
  play.Tap("Login", "Start");
  Open("Lobby");
  EXPECT_EQ(
      play.Script<std::string>(
          "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Menu/Together').GetComponentInChildren(CS.Label).text"),
      "Back to the room");
}

// Nobody can begin again until a friend is back, too.
TEST_F(Menus, LeadKeysFromOneMatchToTheNext) {
  OpenRoomForFriends();
  Press(KeyCode::Escape);
  Open("Lounge");
  // Puts a made-up room in place of the real one and opens the window again to show it. The friend
  // is the same object in the list of seats, so changing him later changes the room.
  play.Script(R"(
    lounge = require('lib/lounge'), windows = CS.Moxa.UI.UIManager.Instance, friend = {seat: 2, state: 'ESS_Away', name: 'Bo'};
    const state = {hasPart: false, isPlaying: false, scene: 'ScenePvp', own: 1, seats: [{seat: 1, state: 'ESS_Here', name: 'Ada'}, friend]};
    Object.defineProperty(lounge, 'state', {value: state});
    lounge.visit = async () => '';
    windows.RecycleWindow(windows.TopWindow.gameObject);
    windows.AcquireWindow('Lounge'))");
  // A second and a half, in which the window looks at the room again.
  Play::Step(90);
  // With the friend away nobody can begin, so the selection goes to the button that copies the
  // code.
  EXPECT_EQ(Selected(), "/Lounge/Panel/Copy");
  play.Script("friend.state = 'ESS_Here'");
  Play::Step(90);
  // No key was pressed: the selection moves to Begin by itself as soon as it can be used.
  EXPECT_EQ(Selected(), "/Lounge/Panel/Begin");
}

TEST_F(Menus, TellWhyOneWaitsForTheRoom) {
  play.Tap("Login", "Start");
  Open("Lobby");
  // Each visit to the room is refused, but the reason set by explain came first and says more.
  play.Script(R"(
    lounge = require('lib/lounge'), answer = 'Join_Closed';
    lounge.visit = async () => answer;
    require('lib/together').explain('together.lost');
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Lounge'))");
  Open("Lounge");
  const auto tells = [&](const char* reason) {
    return play.Script<std::string>(
                   "CS.Moxa.UI.UIManager.Instance.FindWindow('Lounge').transform.Find('Panel/"
                   "News').GetComponent(CS.Label).text")
               .find(reason) != std::string::npos;
  };
  Play::Step(600);
  // Later refusals must not write over the first reason.
  EXPECT_TRUE(tells("connection to the host is lost")) << "ten seconds later";
  // One visit that goes well ends the old story, so the refusal after it is told in its own words.
  play.Script("answer = ''");
  Play::Step(90);
  play.Script("answer = 'Join_Closed'");
  Play::Step(90);
  EXPECT_TRUE(tells("The room is closed")) << "it had been open again";
}

TEST_F(Menus, LetGuestsTellTheHostThatTheyAreReady) {
  play.Tap("Login", "Start");
  Open("Lobby");
  // The state is built anew whenever it is read, so changing own or calls changes the room. It
  // begins as seen by a guest in seat 2, who has called three times already.
  play.Script(R"(
    lounge = require('lib/lounge'), own = 2, calls = 3;
    const seats = () => [{seat: 1, state: 'ESS_Here', name: 'Cy', calls: 0}, {seat: 2, state: 'ESS_Here', name: 'Ada', calls}];
    const get = () => ({hasPart: false, isPlaying: false, scene: 'ScenePvp', own, leader: 1, seats: seats()});
    Object.defineProperties(lounge, {state: {get}, isHost: {get: () => own === 1}});
    lounge.visit = async () => '';
    lounge.callHost = () => { ++calls; };
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Lounge'))");
  Open("Lounge");
  play.Tap("Lounge", "Panel/Begin");
  // The same button that lets a host begin calls the host when a guest presses it: 3 becomes 4.
  EXPECT_EQ(play.Script<int>("calls"), 4);
  // Now the window belongs to the host. The four calls were there before he looked, so they are no
  // news; the fifth is.
  play.Script("own = 1");
  Play::Step(90);
  const auto isTold = [&] {
    return play.Script<bool>(
        "CS.Moxa.UI.UIManager.Instance.FindWindow('Lounge').GetComponentsInChildren(CS.Label).some(({text}) => text === "
        "'Ready to begin: Ada')");
  };
  EXPECT_FALSE(isTold()) << "only news";
  play.Script("++calls");
  Play::Step(90);
  EXPECT_TRUE(isTold());
}

// Keys lead past the list, and one must see in it where one is.
TEST_F(Menus, ShowInTheListOfTheBookWhichPageIsOpen) {
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Book");
  Open("Book");
  // Enough steps to come far down the list, where the open page would be out of sight unless the
  // list scrolls.
  for (int page = 0; page < 30; ++page) Press(KeyCode::RightArrow);
  Play::Step(30);
  // A label counts as seen if its place, reckoned in the space of the list, lies within the list's
  // own rectangle.
  play.Script(
      "panel = CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel'); list = panel.Find('List');"
      "open = panel.Find('Page/Value').GetComponent(CS.Label).text;"
      "isSeen = ({transform}) => list.rect.Contains(list.InverseTransformPoint(transform.position).XY())");
  EXPECT_TRUE(
      play.Script<bool>("list.GetComponentsInChildren(CS.Label).some(label => label.text === open && isSeen(label))"))
      << play.Script<std::string>("open");
}

TEST_F(Menus, TellWhatIsLeftOnceTheFensAreLit) {
  play.Tap("Login", "Start");
  Open("Lobby");
  EXPECT_TRUE(Tells("The drowned tower"));
  // Lays down what a player has done so far, notes a lost boss rush that ended in wave 2, and
  // enters the lobby again so that its page is written from all this.
  play.Script(
      "saves = require('lib/saves').active(); saves.set('fens', 'lit'); saves.set('nights', {103501: 2});"
      "saves.set('book', {beaten: {900021: 1}, fights: [], oils: {1: 1, 2: 1, 3: 2}});"
      "practice = require('lib/practice'); lost = {team: [{BaseID: 103501}], records: 'bossRecords', isWon: false, wave: 2};"
      "told = String(practice.record(lost)); require('lib/flow').enter('SceneLobby')");
  EXPECT_TRUE(play.Script<bool>("told.endsWith('boss 2') && told === practice.best(lost)")) << "also of the first defeat";
  play.Until([&] { return Play::TopWindow() == "Lobby" && Tells("What is left"); });
  for (const char* told : {"Lamplighter 3", "The captain", "boss 2", "1 of 20"}) EXPECT_TRUE(Tells(told)) << told;
  EXPECT_FALSE(Tells("The willow"));
  // Two victories in a row, of 65 and 50 seconds. The last answer must name the one before: 65
  // seconds are 1:05.
  EXPECT_EQ(
      play.Script<std::string>("[65, 50].map(seconds => String(practice.record({...lost, isWon: true, seconds}))).pop()"),
      "New best time! Before: 1:05");

  play.Tap("Lobby", "Book");
  Open("Book");
  // Oils 1 and 2 are saved as 1 and count as new, while oil 3 is saved as 2 and doesn't.
  EXPECT_EQ(play.Script<std::string>(
                "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Page/Value').GetComponent(CS.Label).text"),
            "New oils: 2");
  // Having opened the book is enough: neither of them is news after that.
  EXPECT_FALSE(play.Script<bool>("book = require('lib/book'); book.isNews(1) || book.isNews(2)"));
}

// By touch and by the keyboard
TEST_F(Menus, TakeCodesHoweverTheyAreTyped) {
  const std::string keys = "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Keys')";
  const auto typed = [&] { return play.Script<std::string>(keys + ".Find('Field').GetComponent(CS.InputField).text"); };
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Together");
  play.Tap("Together", "Panel/Ask/Enter");
  // The first four give 2AAB. The next adds a sign, 29 takes it away, and the last one writes a 3,
  // which begins a new group after a dash.
  for (const char* sign : {"0", "8", "8", "9", "28", "29", "1"})
    play.Tap("Together", std::string("Panel/Keys/Signs/Sign") + sign);
  EXPECT_EQ(typed(), "2AAB-3") << "the last but one takes a sign away";
  // Spaces, dashes and small letters are put in order, and what follows the sixteenth sign is
  // dropped.
  play.Script(keys + ".Find('Field').GetComponent(CS.InputField).text = ' k7mq 42xa-9bcdEFGH and more'");
  EXPECT_EQ(typed(), "K7MQ-42XA-9BCD-EFGH");
  // Signs are counted from 0, so this is the 2 of 42XA. Typing here replaces it and moves on,
  // which is why the 3 after it takes the place of the X.
  play.Tap("Together", "Panel/Keys/Field/Code/Sign5");
  play.Tap("Together", "Panel/Keys/Signs/Sign0");
  EXPECT_EQ(typed(), "K7MQ-42XA-9BCD-EFGH") << "a 2 is there already";
  play.Tap("Together", "Panel/Keys/Signs/Sign1");
  EXPECT_EQ(typed(), "K7MQ-423A-9BCD-EFGH") << "then the next one";
  play.Tap("Together", "Panel/Keys/Signs/Sign29");
  play.Tap("Together", "Panel/Keys/Signs/Sign29");
  play.Tap("Together", "Panel/Keys/Signs/Sign2");
  // The two deletions take the A and the 3. The code is no longer full, so the 4 is put in between
  // the 2 and the 9, and 15 signs are left.
  EXPECT_EQ(typed(), "K7MQ-4249-BCDE-FGH");
  play.Tap("Together", "Panel/Keys/Join");
  const std::string refusal = keys + ".Find('Refusal').GetComponent(CS.Label).text";
  play.Until([&] { return play.Script<std::string>(refusal).find("wrong") != std::string::npos; });
  play.Tap("Together", "Back");
  play.Tap("Together", "Back");
  play.Tap("Lobby", "Menu/Together");
  EXPECT_EQ(typed(), "") << "it leads nowhere";
  play.Tap("Together", "Back");
  // Pretends that a friend's room is known, so its code stands in the field beforehand.
  play.Script(
      "Object.defineProperty(require('lib/lounge'), 'friendsCode', {get: () => 'K7MQ42XA9BCDEFGH'});"
      "require('lib/lounge').isOpen = async () => false");
  play.Tap("Lobby", "Menu/Together");
  play.Tap("Together", "Panel/Ask/Enter");
  EXPECT_EQ(typed(), "K7MQ-42XA-9BCD-EFGH");
  play.Tap("Together", "Panel/Keys/Signs/Sign1");
  // Nobody has tapped into the code, so the first sign replaces all of it and not just one.
  EXPECT_EQ(typed(), "3") << "a new code begins";
  play.Tap("Together", "Back");
  play.Tap("Together", "Back");
  play.Tap("Lobby", "Menu/Together");
  // Shift writes nothing, but it tells the game that there is a keyboard.
  Press(KeyCode::LeftShift);  // whoever has a keyboard types at once
  // Clicked by a script and not tapped, so the key remains the last input that came from a device.
  play.Script(
      "CS.Moxa.UI.UIExtensions.ClickButton(CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Ask/Enter'))");
  Play::Step(10);
  EventSystem::Current()->EnterText("w");
  Play::Step(2);
  EXPECT_EQ(typed(), "W");
  // The fifteen signs fill the code up to its final H, the backspace takes the H away, and the J
  // goes in its place.
  EventSystem::Current()->EnterText("7MQ42XA9BCDEFGH\bJ");
  Play::Step(2);
  EXPECT_EQ(typed(), "W7MQ-42XA-9BCD-EFGJ") << "the last one is corrected";
  EXPECT_EQ(play.Script<std::string>(refusal), "");
  // Enter joins without the button, and the refusal shows that the code was really tried.
  EventSystem::Current()->EnterText("\n");
  play.Until([&] { return play.Script<std::string>(refusal).find("wrong") != std::string::npos; });
}

// By keyboards, pads and fingers
TEST_F(Menus, AskOnceForAName) {
  const auto type = [](const char* text) {
    EventSystem::Current()->EnterText(text);
    Play::Step(20);
  };
  // The name in the first seat, as others in the room would read it.
  const auto shown = [&] {
    return play.Script<std::string>(
        "CS.Moxa.UI.UIManager.Instance.FindWindow('Lounge').transform.Find('Panel/Seats/1/"
        "Name').GetComponent(CS.Label).text");
  };
  OpenRoomForFriends();
  // Between the name and Enter stand a sign that turns the direction of writing, a control
  // character and a space. None of them may become part of the name.
  type("Ada\u202E\u0007 \n");
  Open("Lounge");
  EXPECT_EQ(shown(), "Ada");
  play.Tap("Lounge", "Panel/Rename");
  // Ada loses two signs and becomes A; then come a space, a B and an o.
  for (const char* sign : {"29", "29", "28", "1", "14"}) play.Tap("Name", std::string("Panel/Signs/Sign") + sign);
  play.Tap("Name", "Panel/Done");
  Open("Lounge");
  EXPECT_EQ(shown(), "A Bo");
  play.Tap("Lounge", "Back");
  // The room is really left here. Opening another must go straight to the lounge with the saved
  // name, without the question.
  play.Tap("Message", "Panel/Yes");
  play.Tap("Lobby", "Menu/Together");
  play.Tap("Together", "Panel/Ask/Open");
  Open("Lounge");
  EXPECT_EQ(shown(), "A Bo");
}

TEST_F(Menus, LeadPadsFromACodeToJoining) {
  Open("Login");
  const auto pad = Play::ConnectPad();
  const auto press = [&](const char* button) { Play::Press(pad, pad->FindElement(button)->id); };
  press("A");
  Open("Lobby");
  play.Tap("Lobby", "Menu/Together");
  play.Tap("Together", "Panel/Ask/Enter");
  press("D-Pad Down");
  const std::string key = Selected();
  EXPECT_TRUE(key.starts_with("/Together/Panel/Keys/Signs/")) << key;
  // Fifteen signs leave the code one short, so the selection must stay on its key. The sixteenth
  // completes it and leads on to Join.
  for (int i = 0; i < 15; ++i) press("A");
  EXPECT_EQ(Selected(), key);
  press("A");
  EXPECT_EQ(Selected(), "/Together/Panel/Keys/Join");
}

TEST_F(Menus, HaveMusicThatGoesOnAndASoundForEachClick) {
  Open("Login");
  for (int i = 0; i < 600; ++i) MainLoop::Step(1.0 / 60);
  EXPECT_EQ(AudioEngine::Instance()->PlayingCount(), 1) << "ten seconds of a tune of four";
  play.Tap("Login", "Start");
  // The music and the sound of the click that was just made.
  EXPECT_EQ(AudioEngine::Instance()->PlayingCount(), 2);
  play.Reach("SceneLobby");
}

TEST_F(Menus, KeepTheirTipsFromTheFight) {
  play.Tap("Login", "Start");
  play.Enter("Menu/Fight");
  const auto isTold = [&](const std::string& place) {
    return play.Script<bool>("CS.Moxa.UI.UIManager.Instance." + place + ".gameObject.activeSelf");
  };
  // Opened above the fight, whose window has a tip of its own. Only the upper one may speak.
  play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Controls')");
  play.Tap("Controls", "Panel/Restore");
  EXPECT_TRUE(isTold("TopWindow.transform.Find('Panel/Tip')"));
  EXPECT_FALSE(isTold("FindWindow('Fight').transform.Find('Tip')"));
}

TEST_F(Menus, RememberChangedKeys) {
  const auto wait = [](int frames) {
    for (; frames > 0; --frames) MainLoop::Step(1.0 / 60);
  };
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Settings");
  play.Tap("Settings", "Panel/Controls/Choice");
  Open("Controls");
  wait(20);
  // The first slot in the row of the attack, found by its place in the list.
  const char* const attack =
      "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/List/Keys/KeysPage/Rows').GetChild(4).Find('Slot1')";
  // Selected directly, as the way there with keys is not what is tested.
  play.Script(std::string("CS.GameInputManager.Instance.CurInputGroup.SetCurrentSelectable(") + attack +
              ".GetComponent(CS.Selectable), false, true)");
  const auto isWarned = [&] {
    return play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Tip').gameObject.activeSelf");
  };
  for (const KeyCode key : {KeyCode::K, KeyCode::P}) {
    // Return makes the slot listen, and the next key is taken as the new one. The waits keep the
    // two presses apart.
    Press(KeyCode::Return);
    wait(20);
    Press(key);
    wait(40);
    EXPECT_EQ(isWarned(), key == KeyCode::K) << "only that one jumps, too";
  }
  // P was chosen last, so it must attack after a new start.
  play.Stop();
  play.Start();
  Open("Login");
  // Held down and not pressed through the helper, which would let go of it before the player's
  // button is read.
  Plexin::Package::Instance()->keyboard()->SetButton(static_cast<int>(KeyCode::P), true);
  MainLoop::Step(1.0 / 60);
  EXPECT_TRUE(Plexin::Package::Instance()->GetPlayer(0)->GetButton("Attack"));
}

TEST_F(Menus, RememberTheScreenAndTheVolumes) {
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Settings");
  play.Tap("Settings", "Panel/FullScreen/Choice");
  play.Script(
      "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Sound/Volume').GetComponent(CS.Slider).value = 0.25");
  play.Tap("Settings", "Back");
  EXPECT_TRUE(Screen::fullScreen());
  play.Stop();
  // Puts the display back while the game is stopped, so a full screen afterwards can only come
  // from what was saved.
  Screen::SetDisplay({});
  play.Start();
  Open("Login");
  EXPECT_TRUE(Screen::fullScreen());
  EXPECT_EQ(play.Script<float>("CS.AudioEngine.Instance().CategoryVolume('SFX')"), 0.25f);
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Settings");
  Open("Settings");
  // The slider must show the saved volume too, not just the engine have it.
  EXPECT_EQ(
      play.Script<float>(
          "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Sound/Volume').GetComponent(CS.Slider).value"),
      0.25f);
  play.Tap("Settings", "Panel/FullScreen/Choice");
  EXPECT_FALSE(Screen::fullScreen());
  play.Tap("Settings", "Panel/Mute/Choice");
  // Stopped without going back from the settings first, so the mute must have been saved without
  // waiting for them to close.
  play.Stop();
  play.Start();
  Open("Login");
  EXPECT_EQ(play.Script<float>("CS.AudioEngine.Instance().CategoryVolume('MASTER_OUT')"), 0)
      << "also when the game is closed while they are open";
}

}  // namespace
}  // namespace zarn
