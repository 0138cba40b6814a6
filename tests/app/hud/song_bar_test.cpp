/*
 * Builds a song bar with a slider, a button and a stick, and steps the main loop to see when the
 * song runs. The button's tag names what a press would do next, so tag and slider are read
 * together as one text.
 */
#include "app/battle/battle_sounds.h"
#include "app/battle/bench.h"
#include "app/ui/groups/input_action.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/widgets/shell_helpers.h"
#include "engine/ui/controls/slider.h"

namespace zarn {
namespace {

TEST(SongBars, PlayFromWhereTheStickHasLeftThem) {
  BattleBench bench;
  const BattleSounds sounds;
  const auto panel = GameObject::Create("Panel");
  panel->AddComponent<InputGroupRoot>();
  panel->AddComponent<InputGroup>();
  const auto object = GameObject::Create("Song", &panel->transform());
  const auto slider = object->AddComponent<Slider>();
  // The object sleeps while its fields are filled in, so the bar finds them all set when it wakes.
  object->SetActive(false);
  const auto bar = object->AddComponent<AudioProgressBar>();
  bar->AudioAssist = object->AddComponent<SonavoxAudioAssist>();
  bar->ToggleBtn = GameObject::Create("Button", &panel->transform())->AddComponent<ButtonAction>();
  bar->SeekAxis = GameObject::Create("Stick", &panel->transform())->AddComponent<AxisAction>();
  bar->CombinedId = 2004;  // "bgm_tune"
  object->SetActive(true);
  const auto step = [](int frames) {
    for (int i = 0; i < frames; ++i) MainLoop::Step(0.05);
  };
  const auto state = [&] {
    step(2);
    const float before = slider->value();
    step(4);
    return bar->ToggleBtn->InputTag() + (slider->value() > before ? " runs" : " rests");
  };

  bar->TsPlay(2004);
  EXPECT_EQ(state(), "Audio_Play rests") << "until somebody wants to hear it";
  // Toggle returns whether the song rests afterwards: false here, since it now runs.
  EXPECT_FALSE(bar->Toggle());
  EXPECT_EQ(state(), "Audio_Pause runs");
  EXPECT_TRUE(bar->Toggle());
  EXPECT_EQ(state(), "Audio_Play rests");

  bar->SeekAxis->OnChange.Raise(0.005f);
  EXPECT_EQ(state(), "Audio_Play rests");
  // The push of 0.005 before changed nothing. A full push held for 60 steps of 0.05 is 3 s of
  // seeking, after which the song goes on by itself.
  bar->SeekAxis->OnChange.Raise(1);
  step(60);
  bar->SeekAxis->OnChange.Raise(0);
  const float sought = slider->value();
  EXPECT_GT(sought, 0.25f);
  step(12);
  EXPECT_EQ(state(), "Audio_Pause runs");
  EXPECT_NEAR(slider->value(), sought, 0.1f);
  bar->Stop();
  step(1);
  EXPECT_EQ(slider->value(), 0);
  GameObject::DestroyImmediate(panel);
}

}  // namespace
}  // namespace zarn
