/*
 * Exercises the components that play, steer and display sound, inside a whole audio world built by
 * the SoundWorld fixture. A test that needs its own cue sheets writes them first, then calls
 * Start, makes components from JSON settings and alternates calls with Bench::Step, which moves
 * time on by 0.02 s. Results are read from the engine, the audio manager or the component itself.
 * Many effects show only after a step, so the step counts are part of what is tested. The Waves
 * fixtures render samples by hand, because loudness can't be told from a clock.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "app/audio/sonavox_audio_aisac.h"
#include "app/audio/sonavox_audio_wave_object.h"
#include "app/audio/sound_world.h"

namespace zarn::Moxa::Sonavox {
namespace {

// A paused sound doesn't run out by itself, so disabling has to end it. Otherwise its source would
// stay taken and its cue sheet in use.
TEST_F(SoundWorld, ADisabledComponentLeavesNoPausedSoundBehind) {
  Start();
  const Ptr<SonavoxAudioAssist> assist = MakeAssist();
  assist->PlaySound3D("long");
  const Ptr<SonatomSourceEx> source = assist->ThreeDSource;
  assist->PauseSoundAll(true);
  assist->SetEnabled(false);
  Bench::Step(3);
  EXPECT_EQ(Sounding(), 0);
  // Taken for 3D and lent again for 2D: the sources form one pool, whatever type is asked for.
  EXPECT_EQ(audio->GetSource(AudioSourceType::TwoD).Get(), source.Get());
  EXPECT_TRUE(audio->UnloadCueSheet("sfx"));
}

TEST_F(SoundWorld, ALoopEndsWithItsComponentAndTheRestPlaysOut) {
  Start();
  const Ptr<SonavoxAudioAssist> assist = MakeAssist();
  const PlaybackId loop = assist->PlaySound2D("hum_loop"), once = assist->PlaySound2D("long");
  // Whether a playback is cut off with its component is decided for each playback: a loop would go
  // on forever, while a single sound may finish.
  EXPECT_TRUE(assist->GetPlaybackInfo(loop)->StopRightNow);
  EXPECT_FALSE(assist->GetPlaybackInfo(once)->StopRightNow);
  GameObject::DestroyImmediate(&assist->gameObject());
  // Five steps are 0.1 s, well within the 0.4 s of "long", so the second sound can only be missing
  // if it was cut off.
  Bench::Step(5);
  EXPECT_FALSE(SonavoxAudioManager::IsAudioAlive(loop));
  EXPECT_TRUE(SonavoxAudioManager::IsAudioAlive(once));
}

TEST_F(SoundWorld, SoundsComeFromWhereTheirObjectIs) {
  Start();
  const Ptr<SonavoxAudioAssist> assist = MakeAssist();
  assist->transform().SetPosition({20, 1, 0});
  assist->PlaySound3D("long");
  const Ptr<SonatomSourceEx> source = assist->ThreeDSource;
  EXPECT_EQ(source->transform().position().x, 20) << "from the first sample on";
  // The source is moved by the component's update, so this needs a step, unlike the position at
  // the moment of playing.
  assist->transform().SetPosition({25, 1, 0});
  Bench::Step();
  EXPECT_EQ(source->transform().position().x, 25);
  assist->SetEnabled(false);
  assist->transform().SetPosition({0, 1, 0});
  Bench::Step();
  EXPECT_EQ(source->transform().position().x, 25) << "it plays out where it was";
}

TEST_F(SoundWorld, SoundLikeWhatTheirObjectIsMadeOf) {
  Author("Audio/project.json", R"({"Selectors": [{"Name": "body", "Labels": ["flesh", "wood"]}]})");
  Author("Audio/hits.cues.json", Sheet(R"({"id": 1, "name": "hit", "waves": ["short"],
                                           "variants": [{"selector": "body", "label": "wood", "volume": 0.25}]})"));
  Start();
  // The sheet has a variant for wood only. The label flesh finds none and plays at the full volume
  // of 1.
  for (const auto& [label, volume] : {std::pair("wood", 0.25f), {"flesh", 1.0f}}) {
    const Ptr<SonavoxAudioAssist> assist = MakeAssist(std::string(", Labels: ['") + label + "']");
    for (int round = 0; round < 2; ++round) {  // with another source
      assist->PlaySound2D("hit");
      // The label has to reach the new source too. If it were set only when the component is made,
      // the second round would play wood at 1.
      EXPECT_EQ(engine.Sounds().back().left, volume) << label;
      Bench::Step(8);
      assist->SetEnabled(false);
      assist->SetEnabled(true);
    }
  }
}

TEST_F(SoundWorld, ThePlayersEyeTurnsTheVolumeDown) {
  Start();
  const Ptr<SonavoxAudioAssist> assist = MakeAssist();
  assist->PlaySound2D("hum_loop");
  const auto volumeWhile = [&](void (Component::*told)(bool), bool value) {
    Scene::NotifyAll(told, value);
    // The volume glides to its new value. Twenty steps give it 0.4 s to settle, and the loop is
    // still sounding after all four changes.
    Bench::Step(20);
    return engine.Sounds().back().left;
  };
  EXPECT_NEAR(volumeWhile(&Component::OnApplicationFocus, false), 0.25f, 0.01f);
  EXPECT_EQ(volumeWhile(&Component::OnApplicationPause, true), 0);
  // The pause is over but the focus is still missing, so the volume returns to 0.25 and not to 1.
  // The two states are kept apart.
  EXPECT_NEAR(volumeWhile(&Component::OnApplicationPause, false), 0.25f, 0.01f);
  EXPECT_EQ(volumeWhile(&Component::OnApplicationFocus, true), 1);
}

TEST_F(SoundWorld, APlayAfterASeekBeginsAtTheStart) {
  Start();
  const Ptr<SonavoxAudioAssist> assist = MakeAssist();
  const PlaybackId late = assist->PlaySoundSeek(12, AudioSourceType::TwoD, 0.5f);
  // The 0.5 is a share of the length and not a time: half of 400 ms is 200 ms.
  EXPECT_EQ(engine.TimeMs(late), 200);
  // The start time must not stay behind on a source that is used again.
  EXPECT_EQ(engine.TimeMs(assist->PlaySound2D("long")), 0);
}

TEST_F(SoundWorld, StoppingSparesWhatIsKept) {
  Start();
  // The entry 'hum' spares the cue "hum_loop", so a part of the name is enough.
  const Ptr<SonavoxAudioAssist> assist =
      MakeAssist(R"(, StopKeepCues: ['hum'], ListAudio: [{CueName: 'long', Type: 'TwoD', LogicName: 'song'}])");
  // "song" is a LogicName and leads through ListAudio to the cue "long". The third sound is the
  // same cue played directly, and neither of them is kept.
  const PlaybackId kept = assist->PlaySound2D("hum_loop"), song = assist->PlaySound("song"),
                   same = assist->PlaySound3D("long");
  assist->StopSoundAll(false);
  EXPECT_TRUE(SonavoxAudioManager::IsAudioAlive(kept));
  EXPECT_FALSE(SonavoxAudioManager::IsAudioAlive(song) || SonavoxAudioManager::IsAudioAlive(same));
  // With true even the kept cues are stopped.
  assist->StopSoundAll(true);
  EXPECT_EQ(Sounding(), 0);
  // A name that is neither in the list nor a cue gives no playback, and neither does a known cue
  // with the type Func.
  EXPECT_EQ(assist->PlaySound("chorus"), invalidPlayback);
  EXPECT_EQ(assist->PlaySound("long", AudioSourceType::Func), invalidPlayback);
}

TEST_F(SoundWorld, PausingMeansOneSoundOnly) {
  Start();
  const Ptr<SonavoxAudioAssist> assist = MakeAssist();
  // Both sounds belong to one component and one type, so the pause has to go by playback id and
  // not by source.
  const PlaybackId one = assist->PlaySound3D("long"), other = assist->PlaySound3D("long");
  assist->PauseSound(true, one);
  EXPECT_TRUE(engine.IsPaused(one));
  EXPECT_FALSE(engine.IsPaused(other));
  assist->PauseSound(false, one);
  EXPECT_FALSE(engine.IsPaused(one));
}

TEST_F(SoundWorld, ALightComponentHoldsASourceOnlyWhileItSounds) {
  Start();
  const Ptr<SonavoxAudioAssist> assist = MakeAssist(", LightMode: true");
  assist->PlaySound3D("knock");
  Bench::Step(2);
  EXPECT_TRUE(assist->ThreeDSource);
  // Ten steps after the start the knock is over and its source is given back. The next play has to
  // fetch one again.
  Bench::Step(8);
  EXPECT_FALSE(assist->ThreeDSource);
  EXPECT_NE(assist->PlaySound3D("knock"), invalidPlayback);
}

TEST_F(SoundWorld, AnAnimationPlaysTheList) {
  Start();
  const Ptr<SonavoxAudioAssist> assist = MakeAssist(
      R"(, AnimationMode: true, PlayIndex: 1, ListAudio: [{CueName: 'knock', LogicName: 'a'}, {CueName: 'hum_loop', LogicName: 'b'}])");
  // In this mode the list waits for AnimationPlay, which the component looks at in its update.
  // PlayIndex counts from 0, so 1 means "hum_loop", which sounds until the flag is cleared.
  Bench::Step(2);
  EXPECT_EQ(Sounding(), 0);
  assist->AnimationPlay = true;
  Bench::Step(3);
  EXPECT_EQ(Sounding(), 1);
  assist->AnimationPlay = false;
  Bench::Step(3);
  EXPECT_EQ(Sounding(), 0);
}

TEST_F(SoundWorld, TheHigherPriorityWins) {
  Author("Audio/vo.cues.json", Sheet(R"({"id": 1, "name": "low", "waves": ["long"], "priority": 1},
                                              {"id": 2, "name": "high", "waves": ["long"], "priority": 5, "PreFirst": true})"));
  Start();
  const Ptr<SonavoxAudioAssist> assist = MakeAssist();
  const PlaybackId low = assist->PlaySound2D("low");
  EXPECT_TRUE(assist->checkPriority(*audio->GetCueInfo("low"))) << "of equals the last one wins";
  EXPECT_TRUE(assist->checkPriority(*audio->GetCueInfo("high")));
  Bench::Step(3);
  // Nothing else was played and "long" would last 20 steps, so the check itself has ended the
  // sound that lost.
  EXPECT_FALSE(SonavoxAudioManager::IsAudioAlive(low));
  assist->PlaySound2D("high");
  EXPECT_FALSE(assist->checkPriority(*audio->GetCueInfo("low")));
  // Both priorities are 5. PreFirst turns the rule for equals round, so the sound that is already
  // playing stays.
  EXPECT_FALSE(assist->checkPriority(*audio->GetCueInfo("high"))) << "the first one wins";
  EXPECT_TRUE(assist->checkPriority(*audio->GetCueInfo("knock")));
}

// ---- Controls by distance

TEST_F(SoundWorld, ControlsFollowTheDistanceInUnitsOfARange) {
  Start();
  const auto control =
      Bench::Make(R"({components: [{$type: 'SonavoxAisacControl', Aisac: 'Distance', DefVal: 0.25, ListRange: [[10, 5, 0]],
                                                     Targets: [{Type: 'BGMSource'}, {Type: 'None'}]}]})")
          ->GetComponent<SonavoxAisacControl>();
  // The target of type None is dropped, which leaves the music source.
  EXPECT_EQ(control->Targets.size(), 1u);
  Transform& ear = audio->DefaultListener->transform();
  // Each axis is divided by its range: 5/10 and 2.5/5 are both 0.5, and the root of 0.25 + 0.25 is
  // 0.707. The range 0 takes z out, so the -20 doesn't count.
  ear.SetPosition({5, 2.5f, -20});
  EXPECT_NEAR(control->getDistanceVal(), 0.707f, 1e-3f);
  ear.SetPosition({-5, 2.5f, 0});
  // The range of 10 reaches towards positive x only. Outside there is no distance but NaN, which
  // getAisacVal turns into DefVal.
  EXPECT_TRUE(std::isnan(control->getDistanceVal()));
  EXPECT_EQ(control->getAisacVal(control->getReferenceVal()), 0.25f);
  const Delegate<float()> later = [] { return 0.75f; };
  control->GetRefValue.add([] { return 0.5f; });
  control->GetRefValue.add(later);
  // Of several callbacks the one added last gives the value. It is kept in a variable so that the
  // same one can be removed.
  EXPECT_EQ(control->getReferenceVal(), 0.75f);
  control->GetRefValue.remove(later);
  EXPECT_EQ(control->getReferenceVal(), 0.5f);

  const auto map = [&](float zero, float one, float value) {
    control->ZeroRefVal = zero;
    control->OneRefVal = one;
    return control->getAisacVal(value);
  };
  // ZeroRefVal maps to 0 and OneRefVal to 1, also when they run backwards: (0.25 - 1) / (0 - 1) =
  // 0.75.
  EXPECT_FLOAT_EQ(map(1, 0, 0.25f), 0.75f);
  // Beyond the ends the result is DefVal and not the nearest end, which would be 0 here.
  EXPECT_FLOAT_EQ(map(1, 0, 1.5f), 0.25f);
  // Equal ends would divide by zero, so they give 0.
  EXPECT_FLOAT_EQ(map(2, 2, 2), 0);
}

TEST_F(SoundWorld, ControlsOfAQuarterHoldOnlyThere) {
  Start();
  const auto control =
      Bench::Make(R"({components: [{$type: 'SonavoxAudioAisac', Aisac: 'Distance', ZeroVal: 2, OneVal: 10, DefaultVal: 0.3,
                                                     Regions: ['RightTop'], Targets: [{Type: 'BGMSource'}]}]})")
          ->GetComponent<SonavoxAudioAisac>();
  // At 6 the value is (6 - 2) / (10 - 2) = 0.5. A distance of 12 is past OneVal and x = -6 is left
  // of the quarter, so both give the default. The last place is 10 away because z doesn't count,
  // and x = 0 still belongs to the right.
  for (const auto& [place, expected] :
       {std::pair(Vector3(6, 0, 0), 0.5f), {{12, 0, 0}, 0.3f}, {{-6, 1, 0}, 0.3f}, {{0, 10, 50}, 1.0f}}) {
    audio->DefaultListener->transform().SetPosition(place);
    Bench::Step();
    EXPECT_FLOAT_EQ(control->AisacVal, expected) << place.x;
  }
}

// ---- Waves

TEST_F(SoundWorld, AWaveIsReadBetweenItsSamples) {
  Start();
  const auto wave = GameObject::Create("Wave")->AddComponent<SonavoxAudioWave>();
  EXPECT_EQ(wave->GetData(0.5f), 0);
  wave->SetSource(MakeAssist());
  // A count of 0 is raised to 1. With a single sample there is no neighbour to blend with, and
  // reading between samples must still work.
  wave->SetNumberOfSample(0);
  EXPECT_EQ(wave->PCMData().size(), 1u) << "at least one";
  EXPECT_EQ(wave->GetData(0.5f), 0);

  const auto bars = GameObject::Create("Bars")->AddComponent<SonavoxAudioWaveObject>();
  EXPECT_FLOAT_EQ(bars->HeightAt(0, 1, 0.5f), 5);
  EXPECT_FLOAT_EQ(bars->HeightAt(0, 1, 0.004f), 0) << "too low to be seen";
}

// With samples, which the clock doesn't have.
class Waves : public SoundWorld {
 protected:
  // With manual output the engine makes samples only when Render is called.
  Waves() : SoundWorld(AudioOutput::Manual) {}
  // Each round renders 960 frames of two channels, which fill the 1920 floats, and then takes one
  // step. What a component changes in that step is heard in the next round.
  float Play(int frames) {  // how loud it was
    float loudest = 0;
    for (; frames > 0; --frames) {
      std::array<float, 1920> stereo{};
      engine.Render(stereo.data(), 960);
      loudest = std::max(loudest, *std::ranges::max_element(stereo));
      Bench::Step();
    }
    return loudest;
  }
};

class Winds : public Waves {
 protected:
  Winds() {
    // The loudness falls in a line from 1 at Distance 0 to nothing at Distance 1.
    Author(
        "Audio/wind.cues.json",
        Sheet(
            R"({"id": 1, "name": "wind", "waves": ["long"], "loop": true, "controls": [{"name": "Distance", "points": [[0, 1], [1, 0]]}]})"));
  }
};

TEST_F(Winds, AreStillFarAwayWhenTheirRoomIsShownAgain) {
  Start();
  const auto wind = Bench::Make(
      R"({components: [{$type: 'SonavoxAudioAssist', AutoPlay: true, ListAudio: [{CueName: 'wind', Type: 'TwoD'}]},
                                                 {$type: 'SonavoxAisacControl', Aisac: 'Distance', DefVal: 1, Targets: [{Type: 'Custom', Target: "@Wind"}]}],
                                    name: 'Wind'})");
  // The control holds Distance at 1, so the wind must be silent. It has to be set again each time
  // the object is shown, with no step in between as well as after one or two.
  for (int round = 0; round < 3; ++round) {
    Bench::Step(2);
    Play(2);  // falls silent
    EXPECT_LT(Play(10), 0.01f);
    wind->SetActive(false);
    Bench::Step(round);  // the same source, or another one
    wind->SetActive(true);
  }
}

TEST_F(Winds, AreHeardFromASourceThatWasFarAway) {
  Start();
  for (const bool isFar : {true, false}) {
    const Ptr<SonatomSourceEx> source = audio->GetSource(AudioSourceType::TwoD);
    if (isFar) audio->SetAisacControl(source, "Distance", 1);
    audio->PlaySound(source, "wind");
    EXPECT_EQ(Play(10) > 0.1f, !isFar);
    audio->StopSound(source);
    audio->ReturnSource(source);
    // A returned source is lent again only once it is silent, and this gives it the time.
    Play(2);
  }
  // Another source would have added a child. With a container the children wouldn't show this, so
  // the 0 lets the check fail.
  EXPECT_EQ(audio->ContainerSource ? 0 : audio->transform().childCount(), 4) << "both had the same one";
}

TEST_F(Waves, FallSlowlyAndHearNobodyElse) {
  Start();
  const Ptr<SonavoxAudioAssist> first = MakeAssist(), second = MakeAssist();
  first->PlaySound2D("hum_loop");
  const auto wave = GameObject::Create("Wave")->AddComponent<SonavoxAudioWave>();
  wave->AudioSourceType = AudioSourceType::TwoD;
  wave->SetSource(first);
  const auto loudest = [&] { return *std::ranges::max_element(wave->PCMData()); };
  Play(10);
  EXPECT_GT(loudest(), 0.2f);

  first->SetEnabled(false);
  Play(5);
  // The wave sinks by degrees after its sound has ended, so something is left after five rounds.
  EXPECT_GT(loudest(), 0);
  // This play gets the source that the first component gave up. The wave must follow its component
  // and not the source, or it would rise again.
  second->PlaySound2D("hum_loop");
  Play(60);
  EXPECT_LT(loudest(), 1e-3f) << "its source serves another component now";
}

}  // namespace
}  // namespace zarn::Moxa::Sonavox
