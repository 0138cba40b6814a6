/*
 * Exercises the audio manager as a whole: lending sources, muting, loading and releasing cue
 * sheets, keeping the music going and applying the player's settings. Start takes more JSON
 * settings for the manager, and the fixtures CueSheets and Music write their content in their
 * constructors, before Start reads it. Releases, language changes and restarts of music are
 * carried out in later steps, so tests compare the state right after a call with the state some
 * steps on. The lengths of the sounds, 0.1 s for "short" and 0.4 s for "long", decide how many
 * steps are needed.
 */
#include "app/audio/audio_event_limiter.h"
#include "app/audio/sound_world.h"

namespace zarn::Moxa::Sonavox {
namespace {

// ---- Playing

TEST_F(SoundWorld, AMissingCueNamesItselfOnce) {
  Start();
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(audio->PlaySoundUI("growl"), invalidPlayback);
    EXPECT_EQ(MakeAssist()->PlaySound3D("growl"), invalidPlayback);
  }
  // Four attempts by two routes leave a single message, so the manager remembers which names it
  // has reported.
  EXPECT_EQ(bench.TakeErrors(), "there is no cue growl\n");
  EXPECT_NE(audio->PlaySoundUI("knock"), invalidPlayback);
  EXPECT_EQ(audio->TsPlaySoundUI(99), invalidPlayback);
}

TEST_F(SoundWorld, NamesWithoutSoundPlayNothingAndAreNoError) {
  // A virtual cue is a known name without sound. The result is the same as for a missing cue, but
  // no error belongs to it.
  Author("Audio/project.json", R"({"VirtualCues": [{"Name": "silent", "Num": 5}]})");
  Start();
  EXPECT_EQ(audio->PlaySoundUI("silent"), invalidPlayback);
  EXPECT_EQ(MakeAssist()->PlaySound2D("silent"), invalidPlayback);
}

TEST_F(SoundWorld, MutedNothingNewBeginsAndTheRestGoesOn) {
  Start();
  const PlaybackId sound = audio->PlaySoundUI("long");
  // The result may be a string or a number, and 0 means mute. An object without a result, or JSON
  // that is no object, means not mute. The cases build on each other: those that expect false
  // follow a muted state, so that the change can be seen.
  for (const auto& [report, isMute] : {std::pair(R"({"result": "0"})", true),
                                       {"no report", true},
                                       {R"({"result": "1"})", false},
                                       {R"({"result": 0})", true},
                                       {"{}", false},
                                       {R"({"result": "0"})", true},
                                       {"[]", false}}) {
    audio->OnNativeVolumeChange(report);
    EXPECT_EQ(audio->DeviceMute, isMute) << report;
  }
  // The last report has cleared DeviceMute, so the script's own mute is tested alone here.
  audio->ScriptMute = true;
  EXPECT_EQ(audio->PlaySoundUI("knock"), invalidPlayback);
  EXPECT_EQ(audio->PlaySoundBgm("hum_loop", ""), invalidPlayback);
  EXPECT_TRUE(SonavoxAudioManager::IsAudioAlive(sound));
}

TEST_F(SoundWorld, ASourceIsLentAgainOnceItIsSilent) {
  Start();
  const Ptr<SonatomSourceEx> first = audio->GetSource(AudioSourceType::TwoD);
  audio->PlaySound(first, "knock");
  audio->ReturnSource(first);
  Bench::Step();
  const Ptr<SonatomSourceEx> second = audio->GetSource(AudioSourceType::TwoD);
  // The first source was returned while its knock was still sounding, so it can't be lent yet.
  EXPECT_NE(second.Get(), first.Get());
  Bench::Step(8);
  const Ptr<SonatomSourceEx> third = audio->GetSource(AudioSourceType::ThreeD);
  EXPECT_EQ(third.Get(), first.Get());
  // It was used for 2D before, so lending has to set it up afresh for the type that is asked for.
  EXPECT_TRUE(third->is3D && third->listener && third->enabled());
}

// ---- Cue sheets

class CueSheets : public SoundWorld {
 protected:
  CueSheets() {
    for (const std::string name : {"a", "b", "c", "d"}) {
      // Every sheet holds one cue named after it, so playing "cue_c" also shows that the manager
      // finds and loads the sheet for a cue.
      Author("Audio/" + name + ".cues.json", Sheet(R"({"id": 1, "name": "cue_)" + name + R"(", "waves": ["short"]})"));
    }
  }
  // Gives the letters of the loaded sheets, in the order of the alphabet whatever order they were
  // loaded in. The sheet name that IsCueSheetAlive fills in isn't needed.
  std::string Loaded() const {
    std::string names, sheet;
    for (const std::string name : {"a", "b", "c", "d"}) names += audio->IsCueSheetAlive("cue_" + name, sheet) ? name : "";
    return names;
  }
};

TEST_F(CueSheets, ANewcomerSurvivesTheReleaseThatItCauses) {
  Start(R"(, DefaultCueSheets: ["a"], CSLifeCheck: {MaxLoadedCount: 3, ReachMaxReleaseCount: 10})");
  audio->LoadCueSheet("b");
  Bench::Step();
  // The third sheet reaches the limit, and up to 10 may then be released. "a" is a default sheet
  // and "c" is just being asked for, so only "b" goes.
  EXPECT_NE(audio->PlaySoundUI("cue_c"), invalidPlayback);
  EXPECT_EQ(Loaded(), "ac");
}

TEST_F(CueSheets, WhatSoundsIsNotCutOff) {
  Start();
  const PlaybackId sound = audio->PlaySoundUI("cue_a");
  audio->UnloadAllCueSheet();
  // Unloading is put off while a cue of the sheet sounds. Eight steps are 0.16 s, more than the
  // 0.1 s of the cue, and then the sheet goes by itself.
  EXPECT_EQ(Loaded(), "a");
  EXPECT_TRUE(SonavoxAudioManager::IsAudioAlive(sound));
  Bench::Step(8);
  EXPECT_EQ(Loaded(), "");

  audio->PlaySoundUI("cue_b");
  EXPECT_FALSE(audio->UnloadCueSheet("b"));
  // Loading the sheet while its release is pending takes the release back.
  EXPECT_TRUE(audio->LoadCueSheet("b")) << "it is wanted again";
  Bench::Step(8);
  EXPECT_EQ(Loaded(), "b");
}

TEST_F(CueSheets, GoWhenNobodyWantsThemForLong) {
  Start(R"(, DefaultCueSheets: ["a"], CSLifeCheck: {Interval: 0.1, MaxIdleTime: 1})");
  for (const char* name : {"b", "c", "d"}) audio->LoadCueSheet(name);
  audio->SetCueSheetHold("b", true);
  audio->PlaySoundBgm("cue_c", "");
  // After 0.9 s no sheet has been idle for the full second. After 1.2 s "d" has, while "a" is a
  // default, "b" is held and "c" belongs to the current music.
  Bench::Step(45);
  EXPECT_EQ(Loaded(), "abcd");
  Bench::Step(15);
  EXPECT_EQ(Loaded(), "abc");
  audio->UnloadAllCueSheet();
  EXPECT_EQ(Loaded(), "abc");
  audio->SetCueSheetHold("b", false);
  // The end of the hold releases nothing by itself. It only lets the next unloading take "b".
  audio->UnloadAllCueSheet();
  EXPECT_EQ(Loaded(), "ac");
}

TEST_F(CueSheets, GoWithTheirMusicOnly) {
  Author("Audio/a.cues.json",
         Sheet(R"({"id": 1, "name": "cue_a", "waves": ["short"]}, {"id": 2, "name": "other", "waves": ["long"]})"));
  Start();
  audio->PlaySoundBgm("cue_a", "");
  const PlaybackId music = audio->PlaySoundBgm("other", "");
  Bench::Step(3);
  // The first cue has made way for another one of the same sheet. Its end must not take along the
  // sheet that the new music plays from.
  EXPECT_EQ(Loaded(), "a");
  EXPECT_TRUE(SonavoxAudioManager::IsAudioAlive(music));
  audio->PlaySoundBgm("cue_b", "");
  Bench::Step(3);
  EXPECT_EQ(Loaded(), "b");
}

TEST_F(CueSheets, ChangeTheirLanguageWhenTheyAreSilent) {
  Author("Audio/project.json", R"({"Categories": [{"Name": "VOICE", "CueSheets": ["voice"]}]})");
  Author("Audio/voice.enu.cues.json", Sheet(R"({"id": 1, "name": "hello", "waves": ["short"]})"));
  Author("Audio/voice.jpn.cues.json", Sheet(R"({"id": 1, "name": "hello", "waves": ["long"]})"));
  Start(R"(, AudioSettings: {VoiceList: [{Category: 'VOICE', Language: 'enu'}]})");
  // The two languages differ in length, 0.1 s and 0.4 s, so the duration tells which file is
  // loaded.
  EXPECT_FLOAT_EQ(audio->GetCueDuration("hello"), 0.1f);
  const PlaybackId sound = audio->PlaySoundUI("hello");
  audio->SetCategoryLanguage("VOICE", "jpn");
  EXPECT_TRUE(SonavoxAudioManager::IsAudioAlive(sound));
  EXPECT_EQ(audio->PlaySoundUI("hello"), invalidPlayback) << "the old language is about to go";
  // The change waits for the old sound to end, which takes 0.1 s. Until then new plays of the
  // category are refused.
  Bench::Step(8);
  EXPECT_FLOAT_EQ(audio->GetCueDuration("hello"), 0.4f);
  EXPECT_NE(audio->PlaySoundUI("hello"), invalidPlayback);
  Bench::Step(10);
  // A further 0.2 s on only the longer Japanese sound can still be playing.
  EXPECT_EQ(Sounding(), 1);
  EXPECT_EQ(audio->GetCategoryLanguage("VOICE"), "jpn");
}

// ---- Music

class Music : public SoundWorld {
 protected:
  Music() {
    // "song" ends after 0.4 s and "march" loops. "fight" has two looping blocks within one wave,
    // and "hush" has no wave but stops what belongs to BGM.
    Author("Audio/bgm.cues.json", Sheet(R"(
        {"id": 1, "name": "song", "waves": ["long"]}, {"id": 2, "name": "march", "waves": ["long"], "loop": true},
        {"id": 3, "name": "fight", "waves": ["long"],
         "blocks": [{"name": "calm", "to": 100, "loop": true}, {"name": "battle", "from": 100, "to": 300, "loop": true}]},
        {"id": 4, "name": "hush", "stops": ["BGM"]})"));
  }
  // A cue without blocks leaves nothing after the slash, as in "song/".
  std::string Current() const {
    const auto [cue, block] = audio->GetCurBgmInfo();
    return cue + "/" + block;
  }
};

TEST_F(Music, BeginsAgainWithoutASoundCard) {
  Start();
  const PlaybackId first = audio->PlaySoundBgm("song", "");
  Bench::Step(15);
  EXPECT_NEAR(audio->GetCurBgmPassTime(), 0.3, 0.03);
  EXPECT_TRUE(SonavoxAudioManager::IsAudioAlive(first));
  audio->ScriptMute = true;  // keeps no music from going on
  // A hundred steps are 2 s, about five times the length of "song". The passed time has to fall
  // back at each new beginning, and old and new must not overlap. The bound of 0.45 is the length
  // and a little room.
  for (int i = 0; i < 100; ++i) {
    Bench::Step();
    EXPECT_LE(Sounding(), 1);
    EXPECT_LT(audio->GetCurBgmPassTime(), 0.45f);
  }
  EXPECT_FALSE(SonavoxAudioManager::IsAudioAlive(first));
}

TEST_F(Music, GoesFromBlockToBlockWithoutABreak) {
  Start();
  const PlaybackId music = audio->PlaySoundBgm("fight", "battle");
  EXPECT_EQ(audio->PlaySoundBgm("fight", "battle"), music);
  // Another block of the running cue is a jump within the same playback, so the id stays.
  // "ContinueBgm" names no cue and returns what is playing.
  EXPECT_EQ(audio->PlaySoundBgm("fight", "calm"), music);
  EXPECT_EQ(audio->PlaySoundBgm("ContinueBgm", ""), music);
  EXPECT_EQ(Current(), "fight/calm");
  // 0.8 s is twice the length of the wave, so the music is alive only because its block loops.
  Bench::Step(40);
  EXPECT_EQ(Sounding(), 1);
  EXPECT_TRUE(SonavoxAudioManager::IsAudioAlive(music));
}

TEST_F(Music, GoesBackAndForth) {
  Start();
  audio->PlaySoundBgm("song", "");
  audio->PlaySoundBgm("march", "");
  audio->RevertBgm();
  EXPECT_EQ(Current(), "song/");
  // Reverting swaps the current music with the one before it, so a second call undoes the first.
  audio->RevertBgm();
  EXPECT_EQ(Current(), "march/");
  EXPECT_EQ(audio->PlaySoundBgm("NoBgm", ""), invalidPlayback);
  EXPECT_EQ(Current(), "NoBgm/");
  Bench::Step(3);
  EXPECT_EQ(Sounding(), 0);
  // "NoBgm" counts as music in this exchange, and going back from it brings "march" again.
  audio->RevertBgm();
  EXPECT_EQ(Current(), "march/");
  audio->PlayFuncCue("hush");
  EXPECT_EQ(Current(), "NoBgm/");
  EXPECT_EQ(audio->PlaySound(audio->BgmControl->Source, "song"), audio->PlaySoundBgm("ContinueBgm", ""));
  // A cue played straight on the music's source counts as the current music as well.
  EXPECT_EQ(Current(), "song/");
}

TEST(SoundLimits, KeepWhatManyDoAtOnceFromSoundingTwice) {
  AudioEventLimiter limiter;
  for (int time = 0; time < 2; ++time) {
    EXPECT_TRUE(limiter.Check("blow"));
    limiter.RecordPlayed("blow");
    // After 0.03 s the name is still blocked, after 0.06 s it is free, which the first check of
    // the second round shows. Other names aren't held up.
    limiter.Update(0.03f);
    EXPECT_FALSE(limiter.Check("blow"));
    EXPECT_TRUE(limiter.Check("step"));
    limiter.Update(0.03f);
  }
}

// ---- What the player chose

TEST_F(SoundWorld, VolumesAreKeptBetweenNothingAndAll) {
  Start(R"(, AudioSettings: {VolumeList: [{Category: 'SFX', Volume: 0.5}]})");
  EXPECT_EQ(engine.CategoryVolume("SFX"), 0.5f);
  audio->SetVolume("SFX", 1.5f);
  // SetVolume passes the 1.5 on as it is. GetVolume limits it to 1 and corrects the engine too, so
  // the engine must be asked before it.
  EXPECT_EQ(engine.CategoryVolume("SFX"), 1.5f);
  EXPECT_EQ(audio->GetVolume("SFX"), 1);
  EXPECT_EQ(engine.CategoryVolume("SFX"), 1) << "they drifted apart";
  EXPECT_EQ(audio->GetVolume("BGM"), 0) << "it has no entry";
  EXPECT_EQ(engine.CategoryVolume("BGM"), 1);
}

TEST_F(SoundWorld, AnotherPlayerHearsTheirOwnVolume) {
  Start(R"(, AudioSettings: {VolumeList: [{Category: 'SFX', Volume: 0.5}]})");
  const auto theirs = MakeRef<AudioSettings>();
  theirs->VolumeList = {{"SFX", 0.25f}};
  audio->AudioSettings->Update(theirs);
  EXPECT_EQ(engine.CategoryVolume("SFX"), 0.25f);
  // The other player's list was only laid over the own one, which is still there to return to.
  audio->RestoreAudioSettings();
  EXPECT_EQ(engine.CategoryVolume("SFX"), 0.5f);
}

TEST_F(SoundWorld, PresetsSetMuchAtOnce) {
  Author("Audio/project.json", R"({"Selectors": [{"Name": "voice_type", "Labels": ["on", "off"]}]})");
  Start(
      R"(, AudioSettings: {VolumeList: [{Category: 'VOICE'}, {Category: 'SFX'}], VoiceList: [{Category: 'VOICE', Language: 'enu'}]})");
  // A table is one flat list, cut into rows as wide as Names. In VolumeControl a row has three
  // cells, so 'english' means VOICE 1 and SFX -1. The object is a child of the manager's, and its
  // name is what SetVoiceSetting is given.
  Bench::Make(R"({name: 'Voices', components: [{$type: 'SimpleConfig', ListSet: [
      {SetName: 'Base', SetType: 'Table', Names: ['ID'], Datas: ['off', 'english', 'japanese']},
      {SetName: 'VolumeControl', SetType: 'Table', Names: ['ID', 'VOICE', 'SFX'], Datas: ['off', "0", "", 'english', "1", "-1", 'japanese', "1", "-1"]},
      {SetName: 'VoiceControl', SetType: 'Table', Names: ['ID', 'VOICE'], Datas: ['off', "", 'english', 'enu', 'japanese', 'jpn']},
      {SetName: 'SelectorControl', SetType: 'Table', Names: ['ID', 'voice_type'], Datas: ['off', 'off', 'english', 'on', 'japanese', 'on']}]}]})",
              &audio->transform());
  // The presets 'english' and 'japanese' differ only in the language of VOICE, so reading the
  // option back has to take that into account.
  for (const std::string option : {"japanese", "off", "english"}) {
    audio->SetVoiceSetting("Voices", option);
    EXPECT_EQ(audio->GetVoiceSettingStr("Voices"), option);
  }
  EXPECT_EQ(audio->GetDefaultSelectorLabel("voice_type"), "on");
  audio->SetVoiceSetting("Voices", "klingon");
  // The 1 is the place of 'english', counted from 0, the preset set last in the loop.
  EXPECT_EQ(audio->GetVoiceSetting("Voices"), 1) << "an unknown preset changes nothing";
  // An empty cell and -1 aren't taken as a volume of 0.
  EXPECT_EQ(audio->GetVolume("SFX"), 1);
  // A name without such tables gives 0, which is also the place of the first preset.
  EXPECT_EQ(audio->GetVoiceSetting("Nothing"), 0);
}

}  // namespace
}  // namespace zarn::Moxa::Sonavox
