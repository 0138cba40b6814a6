/*
 * Plays the game and checks what would be heard of it. `Sounds` follows the music through a whole
 * fight, and `Movies` the lines of the intro. `Hearing` has the engine hand its output to a
 * recorder, which keeps the samples, their number and the loudest value, while `Find` and `Cues`
 * look at the sounds that play at the moment. Its tests go into a place with `Enter`, which leaves
 * `fight` and `mode` as globals for their scripts, then cause something and step frames until it
 * can be heard.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>
#include <optional>
#include <set>
#include <sstream>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "app/audio/sonavox_audio_manager.h"
#include "app/client/play.h"
#include "engine/audio/low_pass.h"

namespace zarn {
namespace {

// Song and block with a blank between them, such as "bgm_fight calm". A song without a block keeps
// the blank at its end, hence "bgm_lobby " below.
constexpr const char* music = "CS.Moxa.Sonavox.SonavoxAudioManager.Instance.GetCurBgmInfo().join(' ')";
// Lacks its object: it is appended to a script that ends with "BuffMgr.".
constexpr const char* invincible = "AddBuff('2209', 9999, 1, 1, null, null, 0, null)";

TEST(Sounds, FollowTheFight) {
  Play play;
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Fight");
  play.Until([&] { return Play::TopWindow() == "Fight"; });
  // Or chance may end it before the boss.
  play.Script(std::string("require('lib/fight').mode.hero.BuffMgr.") + invincible);
  // The number that playing a sound returns is taken to rise with each one that begins, so the
  // difference of two answers tells how many began in between. Asking plays a sound itself.
  const auto begun = [&] {
    return play.Script<int>("CS.Moxa.Sonavox.SonavoxAudioManager.Instance.PlaySoundUI('sfx_ui_03')");
  };
  const int before = begun();
  std::string heard;
  // The music is read before the window is checked, so the last reading is taken with the result
  // already open and can still add the block for the victory.
  play.Until(
      [&] {
        play.Script("require('autoplay').attack()");
        const auto now = play.Script<std::string>(music);
        // Writes down changes only: calm, calm, fight becomes "bgm_fight calm, bgm_fight fight".
        if (!heard.ends_with(now)) heard += (heard.empty() ? "" : ", ") + now;
        return Play::TopWindow() == "Result";
      },
      3);
  EXPECT_THAT(heard, testing::StartsWith("bgm_fight calm, bgm_fight fight, "));
  EXPECT_THAT(heard, testing::HasSubstr("bgm_fight boss, "));
  EXPECT_THAT(heard, testing::EndsWith("bgm_fight won"));
  EXPECT_GT(begun() - before, 30) << "steps, swings, blows and warnings";
  play.Tap("Result", "Panel/Lobby");
  play.Until([&] { return play.Script<std::string>(music) == "bgm_lobby "; });
}

// What one would hear of a fight.
class Hearing : public testing::Test {
 protected:
  Hearing() {
    AudioEngine::record = [this](std::span<const float> stereo) {
      // Left and right take turns in the samples, so a frame is two of them.
      frames += stereo.size() / 2;
      for (float value : stereo) loudest = std::max(loudest, std::abs(value));
      heard.insert(heard.end(), stereo.begin(), stereo.end());
    };
    play.Tap("Login", "Start");
  }
  // The recorder writes into members that are destroyed before `play`, the first of them, so it
  // has to go while they all still exist.
  ~Hearing() override { AudioEngine::record = nullptr; }

  void Enter(const std::string& place) {
    play.Until([] { return Play::TopWindow() == "Lobby"; });
    play.Script("fight = require('lib/fight'); fight.place = '" + place + "'; require('lib/flow').enter('SceneFight')");
    // The window may be open before there is a hero, whom the next script needs.
    play.Until([&] { return Play::TopWindow() == "Fight" && play.Script<bool>("Boolean(CS.BattleBase.Cur?.PlayerSelf)"); });
    play.Script(std::string("mode = fight.mode; mode.hero.BuffMgr.") + invincible);
  }
  // Who talks makes all else softer.
  void EnterWithoutVoices(const std::string& place) {
    Enter(place);
    play.Script("CS.Moxa.Sonavox.SonavoxAudioManager.Instance.SetVolume('VOICE', 0)");
    Play::Step(40);
  }
  void Leave() { play.Script("require('lib/flow').enter('SceneLobby')"); }

  // Since the last question.
  float Loudest() { return std::exchange(loudest, 0.0f); }

  // Those that play now, as names; or the one that began last.
  static std::string Cues() {
    std::string cues;
    for (const AudioEngine::Sound& sound : AudioEngine::Instance()->Sounds()) cues += sound.cue + " ";
    return cues;
  }
  static std::optional<AudioEngine::Sound> Find(const std::string& cue) {
    const auto sounds = AudioEngine::Instance()->Sounds();
    // Searched from the end, so that of several sounds with this cue the latest is found.
    const auto found = std::ranges::find(sounds.rbegin(), sounds.rend(), cue, &AudioEngine::Sound::cue);
    return found == sounds.rend() ? std::nullopt : std::optional(*found);
  }
  // How loud the hero hears a step of his own, there.
  float StepAt(float x) {
    // The camera is moved along at once, and half a second passes before the step is played. If
    // the step isn't found, the answer is 0, which fails the comparison with a minimum.
    play.Script("mode.hero.PositionFp = CS.BattleUtils.GetFp2ForTS(" + std::to_string(x) + ", mode.hero.Position.y + 0.1);" +
                "mode.battle.CameraDirector.TeleportToTarget()");
    Play::Step(30);
    play.Script("mode.hero.PlayAudio('sfx_hero_step')");
    Play::Step();
    const auto step = Find("sfx_hero_step");
    return step ? std::max(step->left, step->right) : 0;
  }

  // How much of it phones let out, whose speakers have nothing below 400 Hz, in dB.
  double ThroughPhone(const std::string& cue) {
    // Records one second, so that cues are compared over the same time. Whatever else plays
    // meanwhile is measured too, so the caller has to silence the music first.
    heard.clear();
    play.Script("require('lib/sounds').play('" + cue + "')");
    Play::Step(60);
    const auto count = static_cast<int>(heard.size() / 2);
    // Only the left side is measured; the right one stays zero and is there because the filter
    // takes two channels.
    std::vector<float> left(heard.size() / 2), right = left;
    for (size_t i = 0; i < left.size(); ++i) left[i] = heard[2 * i];
    // Taking away what the low pass lets through leaves what lies above 400 Hz. Four rounds make
    // the cut steeper, each with a new filter that remembers nothing of the last one.
    for (int pass = 0; pass < 4; ++pass) {
      std::vector<float> low = left;
      LowPass().Process({low.data(), right.data()}, count, 400);
      std::ranges::transform(left, low, left.begin(), std::minus());
    }
    // The sum of squares starts at 1e-9, so silence gives -90 dB instead of the logarithm of zero.
    // Twice the energy is about 3 dB more.
    return 10 * std::log10(std::inner_product(left.begin(), left.end(), left.begin(), 1e-9));
  }

  Play play{AudioOutput::Recorder};
  size_t frames = 0;
  float loudest = 0;
  std::vector<float> heard;
};

TEST_F(Hearing, IsNeverHurt) {
  for (const char* place : {"fight", "fens", "stairwell", "landing", "lantern", "cellar"}) {
    Enter(place);
    frames = 0;
    // The engine's count goes on from place to place, so the difference is set against the frames
    // recorded since here.
    const int64_t before = AudioEngine::Instance()->FramesLimited();
    for (int frame = 0; frame < 400 && Play::TopWindow() == "Fight"; ++frame) {
      play.Script("require('autoplay').attack()");
      Play::Step();
    }
    // Reads the member itself, since `Loudest` would reset it before the next line asks for the
    // upper bound.
    EXPECT_GT(loudest, 0.05f) << place;
    EXPECT_LE(Loudest(), 1) << place;
    // Of 100000 frames, fewer than 5000 may have needed the limiter.
    EXPECT_LT(static_cast<double>(AudioEngine::Instance()->FramesLimited() - before), 0.05 * static_cast<double>(frames))
        << place;
    Leave();
  }
}

TEST_F(Hearing, NeedsNoLargeSpeakers) {
  play.Until([] { return Play::TopWindow() == "Lobby"; });
  play.Script("CS.Moxa.Sonavox.SonavoxAudioManager.Instance.SetVolume('BGM', 0)");
  Play::Step(120);
  // The light blow is the yardstick. The heavy one must have at least 1.26 times its energy on a
  // phone, and the heartbeat may have no less than about a sixth.
  const double light = ThroughPhone("sfx_hit_light");
  EXPECT_GT(ThroughPhone("sfx_hit_heavy"), light + 1);
  EXPECT_GT(ThroughPhone("sfx_hero_heart"), light - 8);
}

TEST_F(Hearing, GoesAlongWithTheHero) {
  EnterWithoutVoices("fens");
  // Both steps must be about equally loud, which fails if the listener stays behind while the hero
  // goes 32 units further.
  const float here = StepAt(8), far = StepAt(40);
  EXPECT_GT(here, 0.5f);
  EXPECT_NEAR(far, here, 0.1f);
}

// The picture shows 8 units to each side; whoever is about to strike from further away must be heard.
TEST_F(Hearing, TellsLeftFromRight) {
  EnterWithoutVoices("fight");
  play.Until([&] { return play.Script<bool>("mode.monsters.length > 0"); });
  // Where the listener is, not the hero: the ways below are counted from there.
  const float middle =
      play.Script<float>("CS.Moxa.Sonavox.SonavoxAudioManager.Instance.DefaultListener.transform.position.x");
  for (const float way : {-13.0f, -7.0f, 7.0f, 13.0f}) {
    play.Script("foe = mode.monsters[0]; foe.PositionFp = CS.BattleUtils.GetFp2ForTS(" + std::to_string(middle + way) +
                ", 0.1); foe.PlayAudio('sfx_warn')");
    Play::Step();
    const auto warning = Find("sfx_warn");
    ASSERT_TRUE(warning);
    // Multiplying by the way makes one check fit both sides. At -7, left 0.9 and right 0.4 give
    // 3.5, which is above 2.1; the nearer side must lead by more than 0.3.
    EXPECT_GT((warning->right - warning->left) * way, 0.3f * std::abs(way)) << way;
    EXPECT_GT(std::max(warning->left, warning->right), 0.7f) << way;
    Play::Step(30);
  }
}

TEST_F(Hearing, HasMatesBehindTheHero) {
  EnterWithoutVoices("fight");
  play.Until([&] { return play.Script<bool>("mode.monsters.length > 0"); });
  const auto loudness = [&] {
    // The foe stands where the hero is both times, so nothing but its faction changes between the
    // two measurements, and one side is enough to compare.
    play.Script("foe = mode.monsters[0]; foe.PositionFp = mode.hero.PositionFp; foe.PlayAudio('sfx_warn')");
    Play::Step();
    const float volume = Find("sfx_warn")->left;
    Play::Step(60);
    return volume;
  };
  const float before = loudness();
  play.Script("foe.Faction = mode.hero.Faction");
  EXPECT_LT(loudness(), 0.7f * before);
}

// Music is low for as long.
TEST_F(Hearing, EndsALineWithItsVoice) {
  Enter("fens");
  for (const char* category : {"BGM", "SFX"})
    play.Script(std::string("CS.Moxa.Sonavox.SonavoxAudioManager.Instance.SetVolume('") + category + "', 0)");
  play.Script("require('lib/narrator').tell('Fens')");
  int silent = 0;
  // Counts the quiet frames in a row and starts again at 0 with each louder one. When the voice
  // has ended, what remains is the silence at its end, which must be shorter than two thirds of a
  // second. Music and effects are off, as they would hide it.
  for (Play::Step(60); Find("ZarnDialogue_Fens_N_0001_0001"); Play::Step()) silent = Loudest() > 0.002f ? 0 : silent + 1;
  EXPECT_LT(silent, 40) << "frames";
}

// Others may fight on behind a window.
TEST_F(Hearing, IsToldAfterAWindowWhatCameUpBehindIt) {
  Enter("fens");
  // `value` throws when the line doesn't play at all, which fails the test.
  const auto told = [] { return Find("ZarnDialogue_Fens_N_0001_0001").value().milliseconds; };
  play.Script("require('lib/fight').hold(true); require('lib/narrator').tell('Fens')");
  Play::Step(120);
  // Two seconds have passed, but the held voice may have hardly begun. After the release below,
  // the same two seconds must bring it to about 2000 milliseconds.
  EXPECT_LT(told(), 100);
  const auto speak = [&](const std::string& language) {
    // Switches the language while the line is held, and reads the text from the window that is
    // already open, so it must be translated in place.
    play.Script("CS.SettingsManager.Instance.MiscSettings.Language = '" + language +
                "'; CS.Moxa.Locale.LocaleInitializer.Instance.Init()");
    return play.Script<std::string>("CS.Moxa.UI.UIManager.Instance.FindWindow('AsideWindow').text.text");
  };
  EXPECT_THAT(speak("chs"), testing::HasSubstr("塔里"));
  EXPECT_THAT(speak("enu"), testing::StartsWith("The lamps"));
  play.Script("require('lib/fight').hold(false)");
  Play::Step(120);
  EXPECT_NEAR(told(), 2000, 100);
}

TEST_F(Hearing, MissesNoLineBehindTheMap) {
  Enter("fens");
  const auto told = [] { return Find("ZarnDialogue_Fens_N_0001_0001").value().milliseconds; };
  play.Script("require('lib/narrator').tell('Fens')");
  Play::Press(KeyCode::M);
  Play::Step(60);
  const int64_t before = told();
  Play::Step(120);
  // The map is open for these two seconds, and the voice must not move by a millisecond. After the
  // second press of M it has to go on from there, not start again.
  EXPECT_EQ(told(), before);
  Play::Press(KeyCode::M);
  Play::Step(60);
  EXPECT_GT(told(), before + 500);
}

TEST_F(Hearing, NoticesEachKill) {
  Enter("fight");
  int kills = 0;
  // Wraps the mode's own `die` to count the calls and passes each on with the same `this`, so the
  // fight goes on as usual.
  play.Script(
      "CS.BattleListener; dead = 0; const die = mode.die; mode.die = function (one) { dead++; return die.call(this, one); "
      "}");
  for (int frame = 0; frame < 1800 && kills < 5; ++frame) {
    play.Script("require('autoplay').attack()");
    Play::Step();
    const int now = play.Script<int>("dead");
    // The cues are checked in the very frame in which the count has risen, because they list what
    // plays now and a short blow would soon be gone.
    if (now == kills) continue;
    kills = now;
    EXPECT_THAT(Cues(), testing::HasSubstr("sfx_hit_kill"));
    EXPECT_THAT(Cues(), testing::ContainsRegex("sfx_hit_(light|heavy|magic|fire|spark)")) << "the blow itself";
  }
  EXPECT_GE(kills, 5);
}

// A block that a song doesn't have would leave the music as it was.
TEST_F(Hearing, KnowsGuardiansByTheirMusic) {
  for (const char* place : {"fight", "lantern", "landing", "cellar"}) {
    Enter(place);
    std::set<std::string> moods;
    for (const char* guardian : {"353201", "900008", "900023"}) {  // weather, a machine, a captain
      play.Script(std::string("require('lib/foes').spawn(") + guardian + ", {x: mode.hero.Position.x + 3, y: 1}, -1, '')");
      // The guardian may not be there at once after `spawn`, and the next script has to find it.
      play.Until(
          [&] { return play.Script<bool>("mode.monsters.some(({BaseID}) => BaseID === " + std::string(guardian) + ")"); });
      play.Script("mode.boss = mode.monsters.find(({BaseID}) => BaseID === " + std::string(guardian) +
                  "); mode.followFight()");
      std::istringstream now(play.Script<std::string>(music));
      std::string song, block;
      // Splits the answer at its blank: "bgm_fight boss" gives the song and its block.
      now >> song >> block;
      const auto info = Moxa::Sonavox::SonavoxAudioManager::Instance()->GetCueInfo(song);
      EXPECT_TRUE(info && info->Blocks.Contains(block)) << song << " has no " << block;
      moods.insert(block);
    }
    // The set drops duplicates, so three moods mean that no two guardians share a block in this
    // place.
    EXPECT_EQ(moods.size(), 3u) << place;
    Leave();
  }
}

TEST_F(Hearing, FindsTheTuneInTheBook) {
  play.Tap("Lobby", "Book");
  play.Tap("Book", "Panel/Song");
  Play::Step(60);
  const auto tune = Find("bgm_tune");
  ASSERT_TRUE(tune);
  // At full volume on this side, while the lobby's own music has stopped.
  EXPECT_EQ(tune->left, 1);
  EXPECT_FALSE(Find("bgm_lobby"));
  // The tune must end by itself within three minutes of the game.
  play.Until([] { return !Find("bgm_tune"); }, 3);
  Play::Step(60);
  EXPECT_TRUE(Find("bgm_lobby")) << "the lobby isn't silent afterwards";
}

TEST_F(Hearing, EndsWithTheVolumesAndTheWindow) {
  Enter("fens");
  // Applies the script, lets the old sound fade and throws away its peak. Then it causes an effect
  // and a voice, of which not a single sample may differ from zero.
  const auto isSilentWith = [&](const std::string& script) {
    play.Script(script);
    Play::Step(25);  // it fades
    Loudest();
    play.Script("mode.hero.PlayAudio('sfx_hero_slam'); require('lib/narrator').tell('Fens')");
    Play::Step(30);
    return Loudest() == 0;
  };
  EXPECT_FALSE(isSilentWith(""));
  // Left open at the end: the caller adds the volume and the bracket.
  const std::string volumes =
      "for (const category of ['BGM', 'SFX', 'VOICE']) CS.Moxa.Sonavox.SonavoxAudioManager.Instance.SetVolume(category, ";
  EXPECT_TRUE(isSilentWith(volumes + "0)"));
  // The volumes have to be back before the pause is tried, or its silence would prove nothing.
  EXPECT_FALSE(isSilentWith(volumes + "1)"));
  Scene::NotifyAll(&Component::OnApplicationPause, true);
  EXPECT_TRUE(isSilentWith(""));
  Scene::NotifyAll(&Component::OnApplicationPause, false);
  EXPECT_FALSE(isSilentWith(""));
}

// What happens, by a key or a script, and how it is heard.
struct Moment {
  std::variant<const char*, Plexin::KeyCode> what;
  const char* cue;
};

TEST_F(Hearing, KnowsWhatHappens) {
  using Plexin::KeyCode;
  const auto expect = [&](const std::vector<Moment>& moments) {
    for (const auto& [what, cue] : moments) {
      if (const KeyCode* key = std::get_if<KeyCode>(&what)) Play::Press(*key);
      else play.Script(std::get<const char*>(what));
      // Looks before it steps, since the cue may play already, and gives up after a second.
      for (int frame = 0; frame < 60 && !Find(cue); ++frame) Play::Step();
      EXPECT_TRUE(Find(cue)) << cue;
    }
  };
  play.Tap("Lobby", "Menu/Settings");
  play.Until([] { return Play::TopWindow() == "Settings"; });
  EXPECT_TRUE(Find("sfx_window_settings"));
  Play::Step(30);  // before it listens to keys
  play.Script(
      "slide = line => CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find(`Panel/${line}/Volume`)"
      ".GetComponent(CS.Slider).value = 0.5");
  expect({{"slide('Sound')", "sfx_ui_slider"}, {"slide('Voices')", "vo_sample"}, {KeyCode::Escape, "sfx_ui_back"}});
  Enter("fight");
  // The order matters: K makes the hero jump, and the empty script after it does nothing but leave
  // time for the landing.
  expect({{"mode.heal(5)", "sfx_heal"},
          {"mode.beginWave(1, 3)", "sfx_wave"},
          {"mode.boss = mode.hero; mode.boss = null", "sfx_boss"},
          {KeyCode::J, "sfx_hero_swing"},
          {KeyCode::K, "sfx_hero_jump"},
          {"", "sfx_hero_land"},
          {KeyCode::U, "sfx_hero_flare"}});
  // U was used just before. Once the skill has more than 1 left to cool down, pressing the key
  // again must give the sound of a refusal.
  play.Until(
      [&] { return play.Script<bool>("mode.hero.SkillMgr.m_SkChains[CS.PlayerSkillGroup.Skill1].CoolDownRemain > 1"); });
  expect({{KeyCode::U, "sfx_hero_unready"},
          {"mode.hero.Statistics.DeltaActionPoint(1000)", "sfx_hero_ardour_3"},
          {"require('lib/narrator').tell('Fens')", "ZarnDialogue_Fens_N_0001_0001"},
          {KeyCode::Escape, "sfx_window_pause"},
          {KeyCode::Escape, "sfx_ui_back"}});
}

TEST(Movies, BeginTheGameWithTheirLines) {
  Play play;
  play.Until([] { return Play::TopWindow() == "Login"; });
  const auto movie = [&](const std::string& question) {
    return play.Script<bool>(
        "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Intro').GetComponent(CS.Moxa.Sonavox.SonavoxMovieAssistUI)"
        "." +
        question);
  };
  std::string lines;
  play.Until([&] {
    const auto now = play.Script<std::string>(
        "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Lines').GetComponent(CS.MeshText).text");
    // The text is empty at first, which writes the first bar. Later gaps between the lines add
    // nothing, because what was written already ends with a bar.
    if (!lines.ends_with(now + "|")) lines += now + "|";
    return movie("PlayEnd");
  });
  EXPECT_EQ(lines, "|One after another, the lamps went out.|Somebody has to go down.|");
  // One more frame after the end, before the picture of the movie has to be gone.
  MainLoop::Step(1.0 / 60);
  EXPECT_TRUE(movie("GetMaterial() === null")) << "the title is seen";
}

}  // namespace
}  // namespace zarn
