/*
 * Plays the client through typed command lines and checks what is printed, which errors arise and
 * what the pictures look like. A HandPlay takes the commands, one by one through Do or as a
 * numbered stream through Play, and writes its answers to the stream it was given, while the Play
 * object stands for the running client with its log, errors and folder. The tests declare the
 * stream first, then the HandPlay, then the Play, so they are destroyed in the opposite order and
 * the client goes first.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

#include "app/client/play.h"
#include "by_hand/hand_play.h"
#include "engine/gfx/gles_device.h"

namespace zarn {
namespace {

using testing::HasSubstr;

// A player's whole evening: what is printed on the way shows how it went.
std::string PlayFile(const std::string& name) {
  std::ostringstream out;
  HandPlay hand(out);
  const Play play;
  std::ifstream lines(std::string(TEST_DATA) + "/" + name);
  hand.Play(lines, name);
  return out.str();
}

TEST(HandPlay, WinsAFightAndDoesSoAgain) {
  const std::string first = PlayFile("fight.txt");
  EXPECT_THAT(first, HasSubstr("Result\n"));
  EXPECT_THAT(first, HasSubstr("won\n"));
  EXPECT_THAT(first, testing::EndsWith("SceneLobby\n"));
  // The second evening runs in the same process, so anything the first one left behind, or any
  // chance in the fight, would change the printed text.
  EXPECT_EQ(PlayFile("fight.txt"), first);
}

TEST(Client, ShowsALampWhileItStarts) {
  Graphics graphics(std::make_shared<GlesDevice>());
  const Play play;
  for (int frame = 0; frame < 3; ++frame) MainLoop::Step(1.0 / 60);
  const std::vector<Color32> pixels = graphics.GetDevice().ReadPixels(graphics.Picture());
  // One warm pixel is enough. White does not count, because its blue of 255 is not below 150.
  EXPECT_TRUE(std::ranges::any_of(pixels, [](Color32 pixel) { return pixel.r > 200 && pixel.b < 150; }));
}

double AspectOf(const std::string& file) {
  std::ifstream picture(file, std::ios::binary);
  // A PNG starts with 8 bytes of signature, then 4 of chunk length and 4 of chunk type; the width
  // and height follow at byte 16, each as 4 bytes with the highest first. The bytes 0, 0, 5, 0
  // give 5 * 256 = 1280. If the file can't be read, get() yields -1, both numbers become -1 and
  // the ratio 1 fits neither expectation below.
  picture.seekg(16);
  const auto number = [&] {
    int value = 0;
    for (int i = 0; i < 4; ++i) value = value << 8 | picture.get();
    return value;
  };
  // The width needs its own statement, since the order of two calls within one division is not
  // fixed. As a double it also avoids an integer division.
  const double width = number();
  return width / number();
}

// The first frame of a fight gives the screen another size, and so does whoever plays.
TEST(HandPlay, TakesWholePicturesWhenTheScreenChanges) {
  std::ostringstream out;
  HandPlay hand(out);
  const Play play;
  for (const char* line : {"wait window Login", "tap Start", "wait window Lobby", "tap Menu/Fight", "wait window Fight"})
    hand.Do(line);
  const std::string file = play.folder / "fight.png";
  hand.Do("picture " + file);
  EXPECT_NEAR(AspectOf(file), 16.0 / 9, 0.01);
  hand.Do("size 1600 720");
  hand.Do("picture " + file);
  EXPECT_NEAR(AspectOf(file), 20.0 / 9, 0.01);
  hand.Do("size 1280 720");
  EXPECT_THROW(hand.Do("size 0 720"), ArgumentError);
}

TEST(HandPlay, BringsAboutWhatTakesLong) {
  std::ostringstream out;
  HandPlay hand(out);
  const Play play;
  for (const char* line : {"room Fens/Pools", "oil 3 2", "foe 900012 -2", "wait 10", "battle",
                           "run require('lib/oils').levelOf(require('lib/fight').mode.hero, 3)",
                           "run const {mode} = require('lib/fight'); mode.battle.WorldMgr.CurrentRoom.name", "press ESC",
                           "wait window Pause"}) {
    hand.Do(line);
  }
  EXPECT_THAT(out.str(), HasSubstr("Monster_900012 at "));
  // The 2 is the level that "oil 3 2" gave, and the room name is the one from the first command. A
  // run prints the value of its last expression, so the two answers stand on lines of their own.
  EXPECT_THAT(out.str(), HasSubstr("\n2\nFens/Pools"));
  EXPECT_THROW(hand.Do("oil 3 4"), ScriptError);
  EXPECT_THROW(hand.Do("foe 1"), ScriptError);
}

TEST(HandPlay, HearsWhatIsWrong) {
  std::ostringstream out;
  HandPlay hand(out);
  Play play;
  for (const char* line : {"wait window Login", "run CS.Moxa.UI.UIManager.Instance.AcquireWindow('Loggin')"}) hand.Do(line);
  // The script itself gets null for an unknown window and goes on; the complaint reaches the
  // client's errors and not the printed output.
  EXPECT_EQ(play.TakeErrors(), "UI: There is no window Loggin\n");
  EXPECT_EQ(out.str(), "null\n");
}

TEST(HandPlay, HearsWhyABlowDoesNothing) {
  std::ostringstream out;
  HandPlay hand(out);
  const Play play;
  // frames has to exist before the wait, because ++ on an undeclared name is a ReferenceError. The
  // comma makes each look at the condition attack first and count afterwards, so the wait ends at
  // the 301st look.
  for (const char* line :
       {"wait window Login", "tap Start", "wait window Lobby", "tap Menu/Fight", "wait window Fight",
        "run for (const monster of require('lib/fight').mode.monsters) monster.BuffMgr.BuffAttr.Invincipal = 1",
        "run CS.Moxa.Debug.Reasons.AreTold = true", "run globalThis.frames = 0",
        "wait until (require('autoplay').attack(), ++frames > 300)", "run CS.Moxa.Debug.Reasons.AreTold = false"}) {
    hand.Do(line);
  }
  EXPECT_THAT(play.log, HasSubstr("nothing from 103501: it is invincible"));
}

TEST(HandPlay, KnowsKeysByWhatTheScreenCallsThem) {
  std::ostringstream out;
  HandPlay hand(out);
  const Play play;
  for (const char* line :
       {"wait window Login", "hold ENTER", "wait 3", "release ENTER", "wait window Lobby", "hold ESC", "help"})
    hand.Do(line);
  EXPECT_THAT(out.str(), HasSubstr("a PLACE is"));
}

TEST(HandPlay, NamesTheLineThatCantBeDone) {
  std::ostringstream out;
  HandPlay hand(out);
  const Play play;
  // The cases share one client and run in order. The last one expects the login scene to be still
  // there, so a new case before it must not leave that scene. Empty lines and remarks count as
  // lines, which is why jump is found at play:3.
  const struct {
    const char *lines, *error;
  } cases[] = {
      {"# hello\n\njump", "play:3: there is no command jump"},
      {"wait window Login\ntap Strat", "play:2: Strat is in no window"},
      {"hold Any Key", "play:1: there is no Any Key, but "},
      {"lift Start", "play:1: no finger was put down there"},
      {"run nobody", "play:1: ReferenceError"},
      {"wait for it", "play:1: wait for what?"},
      {"picture /nowhere/a.png", "play:1: can't write /nowhere/a.png"},
      {"wait window Loby", "play:1: a minute has passed without window Loby, and there is\nSceneLogin\nLogin\n"},
  };
  for (const auto& c : cases) {
    std::istringstream lines(c.lines);
    try {
      hand.Play(lines, "play");
      // Reached only if no error was thrown; without it a case that succeeds by mistake would go
      // unnoticed.
      ADD_FAILURE() << c.lines;
    } catch (const Error& error) {
      EXPECT_THAT(error.what(), HasSubstr(c.error));
    }
  }
}

}  // namespace
}  // namespace zarn
