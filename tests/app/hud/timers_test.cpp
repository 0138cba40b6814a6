/*
 * Sets the time of a battle, or lets frames pass, and reads what clocks and countdowns write; a
 * hidden text reads as empty. Vibrations are caught by a runner that notes their duration and
 * strength instead of shaking anything. Frames run at 60 a second, and the counts of frames rest
 * on that.
 */
#include "app/battle/bench.h"
#include "app/battle/camera/camera_director.h"
#include "app/hud/battle_timers.h"
#include "app/input/game_input_manager.h"
#include "engine/ui/graphics/label.h"

namespace zarn {
namespace {

// A text of its own, and a timer that writes to it.
Ptr<GameObject> MakeTimer(const std::string& type, const std::string& settings) {
  return Bench::Make(
      R"({name: "Timer", transform: {$type: "RectTransform"}, components: [{$type: ")" + type + R"(", TextTime: "@Text", )" +
      settings + R"(}], children: [{name: "Text", transform: {$type: "RectTransform"}, components: [{$type: "Text"}]}]})");
}

std::string Shown(const Ptr<GameObject>& timer) {
  const Ptr<GameObject> text = &timer->transform().Find("Text")->gameObject();
  return text->activeSelf() ? text->GetComponent<Label>()->text() : "";
}

TEST(Clocks, ShowMinutesAndSeconds) {
  BattleBench battle;
  const auto clock = MakeTimer("BattleUITime", "Source: 'StageTime'");
  // Seconds are rounded with halves going to the even neighbour: 65.5 becomes 66, but 64.5 becomes
  // 64.
  for (const auto& [seconds, text] : {std::pair{65.5f, "01:06"}, {64.5f, "01:04"}, {-1.0f, "00:-01"}}) {
    BattleBase::Cur->SetFightTime(seconds);
    battle.Frame();
    EXPECT_EQ(Shown(clock), text);
  }
  // No frame passes after this, so the clock has to write its text anew while it is being enabled.
  clock->transform().Find("Text")->GetComponent<Label>()->SetText("99:99");
  clock->SetActive(false);
  clock->SetActive(true);
  EXPECT_EQ(Shown(clock), "00:-01") << "whoever sees it again sees no old time";
}

TEST(Clocks, CountTheLastSeconds) {
  BattleBench battle;
  battle.battle->BattleStart();
  const auto last = MakeTimer("BattleUITimeCountDown", "Panel: '@Text', TimeSource: 'StageTime', CountDownStart: 3");
  // The panel shows from 3 down to 1: 4.2 is too early and 0.2 is already over. 3.2 reads 3, so it
  // isn't rounded up.
  for (const auto& [seconds, text] : {std::pair{4.2f, ""}, {3.2f, "3"}, {1.2f, "1"}, {0.2f, ""}}) {
    battle.battle->SetFightTime(seconds);
    battle.Frame();
    EXPECT_EQ(Shown(last), text) << seconds;
  }

  const auto own = MakeTimer("BattleUISpecialTimeCountDown", "CountDownWarningTime: 1");
  const auto timer = own->GetComponent<BattleUISpecialTimeCountDown>();
  // The second round shows that a finished timer can start again. After 60 + 90 frames, 2.5 s of a
  // countdown of 2, it stays at 0 and doesn't go below.
  for (int time = 0; time < 2; ++time) {
    timer->StartCountDown(2);
    EXPECT_EQ(Shown(own), "2");
    battle.Frame(60);
    EXPECT_EQ(Shown(own), "1");
    battle.Frame(90);
    EXPECT_EQ(Shown(own), "0");
  }
}

// Where the hero is, in the middle of the picture, it is strongest.
TEST(Vibrations, ComeAgainAndAgainAndGetWeakerWithTheDistance) {
  struct Runner : Component, IVibrationRunner {
    using IVibrationRunner::Execute;
    Ref<JoystickVibrationPresets> Presets() const override { return nullptr; }
    void Execute(int32_t, Channel, Ref<Pattern> pattern, float attenuation) override {
      Bench::Note(Format("{0} x{1}", pattern->FinalDuration(), attenuation));
    }
  };
  BattleBench battle;
  battle.Hero(0);
  battle.Frame();
  const auto input = GameObject::Create("Input")->AddComponent<GameInputManager>();
  Runner runner;
  input->MobileVibrationRunner = Ptr<IVibrationRunner>(&runner, &runner);
  const auto pattern = [](int seconds) {
    return "{$type: 'JoystickVibrationConfig', vibration: {$type: 'Plexin.Extensions.JoystickVibrationSimple', duration: " +
           std::to_string(seconds) + "}}";
  };
  const auto quake =
      Bench::Make("{name: 'Quake', components: [{$type: 'JoystickVibrationComponent', VibrateOnEnable: " + pattern(1) +
                  ", EnableUpdate: true, UpdateInterval: 0.5, VibrateUpdate: " + pattern(2) + "}]}");
  EXPECT_EQ(Bench::TakeNotes(), "1 x1");
  // The interval is 0.5 s, or 30 frames: 29 are too few, two more are enough. The durations 1 and
  // 2 tell the first pattern from the repeated one.
  battle.Frame(29);
  EXPECT_EQ(Bench::TakeNotes(), "");
  battle.Frame(2);
  EXPECT_EQ(Bench::TakeNotes(), "2 x1");
  // 15 units from the camera's position leave half the strength.
  quake->transform().SetPosition(BattleBase::Cur->CameraDirector()->FinalPos() + Vector3(15, 0, 0));
  battle.Frame(31);
  EXPECT_EQ(Bench::TakeNotes(), "2 x0.5");
  // 60 frames would be enough for two more repeats.
  quake->GetComponent<JoystickVibrationComponent>()->EnableUpdate = false;
  battle.Frame(60);
  EXPECT_EQ(Bench::TakeNotes(), "");
}

}  // namespace
}  // namespace zarn
