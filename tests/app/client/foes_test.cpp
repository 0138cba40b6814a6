/*
 * Brings the client into a fight and checks how foes act there, giving orders and reading state
 * through script snippets. The fixture leaves script globals behind, and meet spawns a foe and
 * stores it in the global foe, which Action() and After() read. A test then steps frames or waits
 * for a named action, and compares what follows. As there is one such global, a second meet turns
 * both helpers to the newer foe.
 */
#include "play.h"

namespace zarn {
namespace {

using Plexin::KeyCode;

// What foes ask of whoever meets them
class Foes : public testing::Test {
 protected:
  // The AI is stopped only for the monsters present at this point. A foe spawned later by meet
  // thinks for itself unless its test stops it.
  Foes() {
    play.Tap("Login", "Start");
    play.Enter("Menu/Fight");
    Play::Step(60);
    // Assigned without a declaration, these names stay visible to later Script calls. If no id is
    // given, meet takes the first config entry whose AiRes equals the mind, and a mind without an
    // entry throws at .Id. The foe appears 3 to the right of the hero.
    play.Script(
        "({GetFp2ForTS: point, GetFpForTS: fp} = CS.BattleUtils); mode = require('lib/fight').mode; hero = mode.hero;"
        "for (const {AI, ActorPosition} of mode.monsters) AI.StopAI();"
        "meet = (mind, id = CS.Xlsx.MonsterConfig.All.find(({AiRes}) => AiRes === mind).Id) => { foe = "
        "CS.BattleUtils.SpawnMonster(id,"
        " point(hero.Position.x + 3, 0.05), fp(-1), 1, null, null, null, 'stand', mind, true); }");
  }

  std::string Action() { return play.Script<std::string>("foe.ActionMgr.CurrentActionName"); }
  // Two waits are needed: the first ends when the action has begun, the second when it is over, so
  // the result is the action directly behind it. If the action is already running, the first wait
  // ends on its current run.
  std::string After(const std::string& action) {
    play.Until([&] { return Action() == action; });
    play.Until([&] { return Action() != action; });
    return Action();
  }

  Play play;
};

TEST_F(Foes, HeronsStrikeAtWhatMoves) {
  play.Script("meet('Heron')");
  EXPECT_EQ(After("watch"), "fish") << "he stood still";
  play.Until([&] { return Action() == "watch"; });
  // The key goes down well into a watch, so the hero first stands and then walks. Had the watch
  // ended within these 50 frames, After would wait for the next one.
  Play::Step(50);
  const auto keyboard = Plexin::Package::Instance()->keyboard();
  keyboard->SetButton(static_cast<int>(KeyCode::A), true);
  EXPECT_EQ(After("watch"), "stab");
  keyboard->SetButton(static_cast<int>(KeyCode::A), false);
}

// A crowd that strikes at once takes no more than one of them.
TEST_F(Foes, MothsHurtNobodyTogether) {
  // Heals the hero once, sets count moths swooping from the same spot and returns the health lost
  // after 90 frames. With their AI stopped, they make only the swoop ordered here.
  const auto lost = [&](int count) {
    play.Script("hero.Attr.SetHPToMax(); for (let left = " + std::to_string(count) +
                "; left > 0; left--) { meet('Moth'); foe.AI.StopAI(); foe.PositionFp = point(hero.Position.x + 2, 1.55);"
                "foe.TargetMgr.SetTarget(hero); foe.ActionMgr.ChangeAction('swoop'); }");
    Play::Step(90);
    return play.Script<float>("CS.BattleUtils.GetFloatForTS(hero.Attr.MaxHp) - CS.BattleUtils.GetFloatForTS(hero.Attr.HP)");
  };
  const float one = lost(1);
  // Without this, two rounds in which nobody hit would compare 0 with 0 and pass.
  EXPECT_GT(one, 0);
  EXPECT_EQ(lost(3), one);
}

// Five at once took half of a life before anybody had read where he was.
TEST_F(Foes, ToadsTakeTurns) {
  play.Script("for (let left = 5; left > 0; left--) meet('Toad')");
  int most = 0;
  for (int frame = 0; frame < 900; ++frame) {
    Play::Step();
    // The hero is healed in every frame so that he outlasts all 900, and the same script counts
    // who is spitting just now.
    const int count = play.Script<int>(
        "hero.Attr.SetHPToMax(); [...mode.battle.PlayerObjMgr.ActorList].filter(({ActionMgr}) => "
        "ActionMgr.CurrentActionName === 'spit').length");
    if (count > 0) ASSERT_GE(play.Script<int>("mode.battle.AccumulatedFightTime"), 4);
    most = std::max(most, count);
  }
  // Equality checks both sides: never three at once, but at some time two together.
  EXPECT_EQ(most, 2);
}

TEST_F(Foes, ToadsStumbleAfterTheirSecondHop) {
  play.Script("meet('Toad')");
  int hops = 0;
  // The variable before holds the action of the previous frame, so a hop lasting many frames
  // counts once, on the frame it starts. It begins empty, which lets the loop run at least once.
  for (std::string before; before != "falter"; before = Action()) {
    // Between hops the hero is put back to 1 left of the toad, so he stays in reach; during a hop
    // he is left where he is.
    play.Script(
        "hero.Attr.SetHPToMax(); if (foe.ActionMgr.CurrentActionName !== 'hop') hero.PositionFp = point(foe.Position.x - 1, "
        "0.05)");
    Play::Step();
    if (Action() == "hop" && before != "hop") ASSERT_LE(++hops, 2);
  }
  EXPECT_EQ(hops, 2);
}

// Else nothing would happen to who stays below a ledge.
TEST_F(Foes, MosslingsBiteNobodyBelowThemButComeDown) {
  // The foe starts 0.8 beside the hero and 1.8 above him.
  play.Script(
      "hero.PositionFp = point(4, 0.05); meet('Mossling', 900001); foe.TagMgr.AppendTag('thinks'); foe.PositionFp = "
      "point(4.8, 1.85)");
  for (int frame = 0; frame < 1200 && play.Script<float>("foe.Position.y") > 1; ++frame) {
    Play::Step();
    ASSERT_NE(Action(), "bite") << "in frame " << frame;
  }
  // Only a foe that came down and struck satisfies this wait; the loop above may also end by
  // running out of frames.
  play.Until([&] { return play.Script<bool>("hero.Attr.HP < hero.Attr.MaxHp"); });
}

// Whoever dashes before the blow comes meets it all the same, later in the night.
TEST_F(Foes, WhoAreWilyAimAnewAtWhoDashesTooSoon) {
  const auto keyboard = Plexin::Package::Instance()->keyboard();
  const struct {
    const char *mind, *id, *blow, *answer;
  } foes[] = {{"Stumper", "900002", "charge", "wheel"}, {"Moth", "900006", "swoop", "veer"}};
  for (const auto& [mind, id, blow, answer] : foes) {
    // Each foe is tried with and without the tag, and the comparison with isWily demands the
    // answer in one case and forbids it in the other.
    for (const bool isWily : {true, false}) {
      play.Script("hero.PositionFp = point(0, 0.05); meet('" + std::string(mind) + "', " + id +
                  "); foe.AI.StopAI(); foe.TargetMgr.SetTarget(hero);" + (isWily ? "foe.TagMgr.AppendTag('wily');" : "") +
                  "foe.ActionMgr.ChangeAction('" + blow + "')");
      // The dash starts 10 frames into the blow, and the action is read 12 frames later, in frame
      // 22.
      Play::Step(10);
      keyboard->SetButton(static_cast<int>(KeyCode::L), true);
      Play::Step(12);
      keyboard->SetButton(static_cast<int>(KeyCode::L), false);
      EXPECT_EQ(Action() == answer, isWily) << mind;
      // Has to happen before the next meet, which overwrites foe.
      play.Script("foe.DeactivateOnDeadEnd()");
      Play::Step(60);
    }
  }
}

TEST_F(Foes, LeechesGrowOnWhatTheyDrink) {
  play.Script("meet('Leech')");
  const auto size = [&] { return play.Script<float>("CS.BattleUtils.GetFloatForTS(foe.Scale)"); };
  const float small = size();
  EXPECT_EQ(After("attack2_get"), "attack2_end");
  EXPECT_GT(size(), small);
  // The comma heals the hero at each check and then yields the comparison, so he survives until
  // the leech has drunk enough.
  play.Until([&] { return play.Script("hero.Attr.SetHPToMax()"), Action() == "swell"; });
  EXPECT_GE(size(), 1);
}

// A quick hero would hold up whoever flinches, and never be struck himself.
TEST_F(Foes, WhoGuardAWayFlinchFromNoBlow) {
  const auto keyboard = Plexin::Package::Instance()->keyboard();
  for (const char* guard : {"KeeperAsleep", "Willow", "Captain", "Beacon"}) {
    // The hit count is stored before the key goes down, so the difference below belongs to this
    // guard alone.
    play.Script("meet('" + std::string(guard) +
                "'); foe.AI.StopAI(); foe.PositionFp = point(hero.Position.x + 1.2, 0.05); hits = hero.Statistics.HitTimes");
    keyboard->SetButton(static_cast<int>(KeyCode::J), true);
    for (int frame = 0; frame < 240; ++frame) {
      Play::Step();
      ASSERT_NE(Action(), "hurt") << guard << " in frame " << frame;
    }
    keyboard->SetButton(static_cast<int>(KeyCode::J), false);
    // At least five hits must have landed, else never flinching would prove nothing.
    EXPECT_GT(play.Script<int>("hero.Statistics.HitTimes - hits"), 4) << guard;
    // Moved out of the way, so that the next guard is the one struck.
    play.Script("foe.PositionFp = point(hero.Position.x + 9, 0.05)");
  }
}

// Else whoever strikes without a pause would never learn what they can do.
TEST_F(Foes, WhoAreStruckSlipAway) {
  const std::pair<const char*, const char*> foes[] = {{"Gloom", "sink"}, {"Weaver", "climb"}};
  for (const auto& [mind, answer] : foes) {
    // The hero is turned to the right, where the foe stands 1.2 away, and his attack is ordered
    // directly. The foe's AI keeps running, since the answer must come from it.
    play.Script("meet('" + std::string(mind) +
                "'); foe.PositionFp = point(hero.Position.x + 1.2, 0.05); hero.SetDirFp(fp(1)); "
                "hero.ActionMgr.ChangeAction('attack1')");
    play.Until([&] { return play.Script<bool>("foe.Attr.HP < foe.Attr.MaxHp"); });
    for (int frame = 0; frame < 40 && Action() != answer; ++frame) Play::Step();
    EXPECT_EQ(Action(), answer) << mind;
    play.Script("foe.DeactivateOnDeadEnd()");
    Play::Step(60);
  }
}

TEST_F(Foes, WhoAreBossesFightOtherwiseOnceTheyAreHalfBeaten) {
  const struct {
    const char *mind, *first, *pattern;
  } bosses[] = {{"Keeper", "rage", "leap"}, {"Captain", "vow", "moonLow"}, {"Beacon", "crack", "plunge"}};
  for (const auto& [mind, first, pattern] : bosses) {
    play.Script("meet('" + std::string(mind) + "', {Keeper: 900008, Captain: 900023, Beacon: 900022}." + mind + ")");
    for (int frame = 0; frame < 300; ++frame) {
      Play::Step();
      ASSERT_NE(Action(), first) << mind << " is still whole";
    }
    // 40 percent lies below the half: of 1000, 400 would be left.
    play.Script("foe.Attr.SetHP(fp(CS.BattleUtils.GetFloatForTS(foe.Attr.MaxHp) * 0.4))");
    // The order matters: the pattern is awaited only after the first action was seen, for the
    // Keeper rage and then leap.
    for (const std::string action : {first, pattern}) {
      play.Until([&] { return play.Script("hero.Attr.SetHPToMax()"), Action() == action; });
    }
    play.Script("foe.DeactivateOnDeadEnd()");
    Play::Step(60);
  }
}

TEST_F(Foes, WhoAreBossesLeaveThePictureAtItsHeight) {
  const auto height = [&] { return play.Script<float>("mode.battle.CameraDirector.transform.position.y"); };
  play.Script("for (const monster of mode.monsters) monster.PositionFp = point(hero.Position.x + 4, 0.05)");
  Play::Step(60);
  const float before = height();
  play.Script("mode.boss = mode.monsters[0]");
  Play::Step(120);
  EXPECT_NEAR(height(), before, 0.5);
}

TEST_F(Foes, WhoAreBossesLeaveThePictureToTheHeroOnceTheyAreGone) {
  // Horizontal distance between camera and hero, whichever side the camera is on.
  const auto farness = [&] {
    return play.Script<float>("Math.abs(mode.battle.CameraDirector.transform.position.x - hero.Position.x)");
  };
  play.Script(
      "hero.PositionFp = point(14, 0.05); for (const monster of mode.monsters) monster.PositionFp = point(17, 0.05)");
  play.Script("mode.boss = mode.monsters[0]");
  Play::Step(180);
  const float before = farness();
  play.Script("mode.boss = null; mode.showFighters(); mode.showFighters()");
  // Checked in each frame, because a swing away and back would not show at the end.
  for (int frame = 0; frame < 90; ++frame) {
    Play::Step();
    ASSERT_LT(farness(), before + 0.5f) << "in frame " << frame;
  }
}

}  // namespace
}  // namespace zarn
