/*
 * Drives the client through the fens, a mode of linked rooms with lamps to light, by scripts, taps
 * and key presses, and checks what scripts then report. The tests hand values on as script globals
 * such as battle, world, map and mode. These belong to one battle, so they are fetched again
 * whenever a test goes on in another. Frames pass as the test steps them, hence the waits before
 * most checks. Two tests also compare the battle's state frame by frame, one after going on from a
 * save and one while a KeyRecord plays recorded keys back.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <limits>
#include <set>
#include <utility>

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_state.h"
#include "app/client/play.h"
#include "engine/input/package.h"

namespace zarn {
namespace {

using Plexin::KeyCode;

// Keys by the battle's time at which they change.
class KeyRecord {
 public:
  // Keeps only the path and neither opens nor empties the file. Write appends, so a record needs a
  // path where nothing has been written yet.
  explicit KeyRecord(std::filesystem::path path) : path(std::move(path)) {}

  // Reads which of the listed keys are down and adds a line only if that differs from the line
  // before. With D held from 5000, J added at 5200 and both let go at 5300, the file holds "5000
  // =D", "5200 =DJ" and "5300 =".
  void Write(int64_t time) {
    std::string now;
    for (const auto& [name, key] : keys)
      if (Plexin::Package::Instance()->keyboard()->GetButton(static_cast<int>(key))) now += name;
    // The "=" keeps a second word on the line even when no key is down; without it, reading the
    // keys would swallow the time of the next line. It is no key's name, so Press passes over it.
    // The stream lives for this statement alone, so the line is in the file before Rewind opens
    // it.
    if (now != last) std::ofstream(path, std::ios::app) << time << " =" << now << "\n";
    last = now;
  }
  // Starts again at the first line and reads it ahead, since Play expects an entry to be waiting
  // in next and pressed. It has to come before the first Play.
  void Rewind() {
    file = std::ifstream(path);
    Next();
  }
  // Applies the entries that are due by this time, in their order, and leaves the first later one
  // waiting. With entries at 100 and 200, a call for 150 applies the first and keeps the second.
  // After the last entry reading fails, which ends the loop, and the keys stay as that entry left
  // them until Release.
  void Play(int64_t time) {
    for (; file && next <= time; Next()) Press(pressed);
  }
  // No names means that each listed key goes up. The keyboard is shared by the whole package, so
  // keys still held would outlast the record.
  void Release() { Press(""); }

 private:
  void Next() { file >> next >> pressed; }
  // Sets each listed key, not just those that changed: a key whose name is missing is let go. An
  // entry therefore stands for the whole keyboard and needs nothing from the one before it.
  static void Press(const std::string& names) {
    for (const auto& [name, key] : keys) {
      Plexin::Package::Instance()->keyboard()->SetButton(static_cast<int>(key), names.find(name) != names.npos);
    }
  }

  // Only these keys are recorded and played back, so a key that the bot learns to use must be
  // added here. Names are single characters, neither blank nor "=", because the file is read word
  // by word. Their order is also the order of names in a line, so the same keys give the same
  // text.
  static constexpr std::pair<char, KeyCode> keys[] = {{'A', KeyCode::A}, {'D', KeyCode::D}, {'J', KeyCode::J},
                                                      {'K', KeyCode::K}, {'L', KeyCode::L}, {'S', KeyCode::S}};
  std::filesystem::path path;
  std::ifstream file;
  // last is what Write saw most recently and starts empty, so nothing is written before the first
  // key goes down. pressed belongs to next: both are read but not yet applied.
  std::string last, pressed;
  int64_t next = 0;
};

// Each test gets its own Play, already past the login. The helpers pass names on to scripts:
// EnterRoom sets room, FindRoom sets found, LeaveOnlyTheFarthestLamp sets ways and far. The
// helpers below Enter read battle, world or mode, so Enter has to come first.
class Fens : public testing::Test {
 protected:
  Fens() {
    play.Tap("Login", "Start");
    play.Script("Math.random = () => 0.5");  // the same fens each time
  }

  // Fetches the globals that the other helpers read. A battle entered this way may lack a world,
  // as the question mark before MiniMap allows. The globals go on pointing to this battle after it
  // has ended, so tests that reach another one without Enter have to set them again.
  void Enter(const std::string& button) {
    play.Enter(button);
    play.Script(
        "battle = CS.BattleBase.Cur; world = battle.WorldMgr; map = world?.MiniMap; mode = require('lib/fight').mode");
  }
  // Takes the first dark room without a guard, in the order of the set. Once no such room is left,
  // find gives undefined and the script fails on its lamp.
  void EnterDarkRoom() { EnterRoom("[...mode.dark].find(id => !mode.isGuarded(id))"); }
  // The id is a piece of script, not a value: "found" reads what FindRoom has left, and "room"
  // enters the last room again. The hero is put just above the lamp's place, so the room must have
  // an entry in mode.lamps.
  void EnterRoom(const std::string& id) {
    play.Script("room = " + id +
                "; place = mode.lamps.get(room).position;"
                "CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(place.x, place.y + 0.05))");
    // These 90 frames are one and a half seconds, in which the game notices the hero and the room
    // can send its monsters.
    for (int frame = 0; frame < 90; ++frame) MainLoop::Step(1.0 / 60);
  }
  // Waits for the first monsters before it kills them, because KillAll reaches only those already
  // there. Lamps are then sorted by the length of the way from the first stage, longest first: 10,
  // 40 and 25 become 40, 25 and 10, and the one at 40 alone stays dark.
  void LeaveOnlyTheFarthestLamp() {
    play.Until([&] { return play.Script<int>("mode.monsters.length") > 0; });
    KillAll();
    play.Script(
        "ways = require('lib/passages'); farness = id => ways.length(world, world.Stages[0].RoomId, id);"
        "[far] = [...mode.lamps.keys()].sort((one, other) => farness(other) - farness(one)); mode.dark = new Set([far])");
  }
  // One of this kind
  void FindRoom(const std::string& kind) {
    // Keeps the id of the first such room in found. The world needs at least one room of the type,
    // or the script fails here.
    play.Script("found = world.GetRoomModelsByType(CS.EExploreDungeonRoomDetailType." + kind + ")[0].RoomId");
  }
  // Deals 999 damage to each monster in the list at this moment. Whoever comes later is untouched,
  // and an empty list is no error, so tests may call it again while they wait.
  void KillAll() {
    play.Script(
        "for (const monster of mode.monsters) CS.BattleUtils.ActorDirectDamage(mode.hero, monster, "
        "CS.BattleUtils.GetFpForTS(999), 0)");
  }
  float HeroX() { return play.Script<float>("battle.PlayerSelf.Position.x"); }

  Play play;
};

TEST_F(Fens, HaveAMapThatStopsTheFightAndLeadsToVisitedRooms) {
  Enter("Menu/Fens");
  play.Until([&] { return play.Script<int>("mode.monsters.length") > 0; });
  // Opening the map has two effects that are checked next, the stopped battle and the locked hero.
  // Both must be gone after the journey.
  play.Script("map.OpenMiniMap(true)");
  EXPECT_EQ(play.Script<float>("battle.TimeScale"), 0);
  EXPECT_TRUE(play.Script<bool>("CS.GameInputManager.Instance.ActorActionLock"));

  // A second touch on a mark goes there, once the room is known.
  play.Script(
      "mark = map.Markers[0]; room = mark.Owner.RoomModelLogic; map.OnRoomMarkerClick(mark); map.OnRoomMarkerClick(mark)");
  // Two clicks on the mark have not moved him, as the room doesn't count as visited yet. The mark
  // remains chosen, so a single click is enough below once Visited is set.
  EXPECT_LT(HeroX(), 24);
  play.Script("room.SaveData.Visited = 1; map.OnRoomMarkerClick(mark)");
  EXPECT_GT(HeroX(), 24);
  EXPECT_EQ(play.Script<float>("battle.TimeScale"), 1);
  EXPECT_FALSE(play.Script<bool>("CS.GameInputManager.Instance.ActorActionLock"));
  play.Until([&] { return play.Script<bool>("world.CurrentRoom?.RoomId === room.RoomId"); });
}

TEST_F(Fens, LetPlayersTravelToLampsThatBurnButOutOfNoFight) {
  Enter("Menu/Fens");
  LeaveOnlyTheFarthestLamp();
  // canGo is a function because the button's state is wanted anew at each stage of the test. The
  // listener for tips has to be there before the choice is answered, or the tip would be missed.
  play.Script(
      "mark = map.Markers[0]; id = mark.Owner.RoomId; mode.showLamp(id);"
      "world.GetRoomModelById(id).SaveData.Visited = 1; canGo = () => mark.GetComponent(CS.Button).enabled;"
      "tips = []; CS.Moxa.UI.UIManager.Instance.OnShowTips.add(text => tips.push(text))");
  play.Until([] { return Play::TopWindow() == "Choice"; });
  Play::Press(KeyCode::M);
  EXPECT_FALSE(play.Script<bool>("map.IsOpenMap")) << "he answers first";
  play.Tap("Choice", "Panel/Second");
  EXPECT_TRUE(play.Script<bool>("tips.includes(require('lib/window').translate('fens.travel'))")) << "he would rather walk";
  Play::Press(KeyCode::M);
  EXPECT_TRUE(play.Script<bool>("canGo() && !map.Markers[1].GetComponent(CS.Button).enabled"));
  // From here the keys alone choose the mark and make the journey; no mark is clicked.
  Play::Press(KeyCode::D);
  Play::Press(KeyCode::Return);
  EXPECT_GT(HeroX(), 24);
  // The same lamp is closed to him as soon as he has company, although the map itself still opens.
  play.Until([&] { return play.Script<bool>("mode.hasCompany()"); });
  Play::Press(KeyCode::M);
  EXPECT_TRUE(play.Script<bool>("map.IsOpenMap && !canGo()"));
}

TEST_F(Fens, LeadWhoeverHasLitALampToTheNextAndSendSomebodyAfterHim) {
  Enter("Menu/Fens");
  LeaveOnlyTheFarthestLamp();
  play.Until([&] { return play.Script<int>("mode.landmarks.length") > 0; });
  play.Tap("Choice", "Panel/First");
  // CurrentRoom is read in each pass, so the wait ends when the passages from the hero's present
  // room to far are shorter than 50. It needs ways and far from LeaveOnlyTheFarthestLamp.
  play.Until([&] { return play.Script<bool>("ways.length(world, world.CurrentRoom.RoomId, far) < 50"); });
  play.Script("CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(2.9, 2.05)); mode.wave = 2");
  play.Until([&] { return play.Script<bool>("mode.monsters.some(({GroupID}) => GroupID === 0)"); });
}

// Rooms sleep beyond 15 units; the widest picture shows more than twice as much.
TEST_F(Fens, AreSeenAsFarAsPicturesReach) {
  Enter("Menu/Fens");
  // stateAt tells of the room around a point whether it sleeps and whether its model is shown:
  // "true true" is a sleeping room that is still in the picture. A point outside all rooms makes
  // the script fail.
  play.Script(
      "stateAt = (x, y) => {"
      "  const room = [...world.Stages].find(({GlobalRect}) => GlobalRect.Contains(new CS.Vector2(x, y)));"
      "  return `${room.Status === CS.WorldRoomLogicStatus.Sleep} ${room.Model.Model.activeSelf}`;"
      "}");
  // The room whose left edge lies farthest to the right, so it is well out of the picture at the
  // start.
  play.Script("far = [...world.Stages].sort((one, other) => other.GlobalRect.x - one.GlobalRect.x)[0].GlobalRect");
  Play::Step(40);
  EXPECT_EQ(play.Script<std::string>("stateAt(40, 3)"), "true true");
  EXPECT_EQ(play.Script<std::string>("stateAt(far.x + 3, far.y + 3)"), "true false");
  // The hero now stands 20 units left of that room. This is beyond the 15 at which rooms sleep but
  // within the picture, so the room must sleep and be shown, while the one at the start is now
  // hidden.
  play.Script("CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(far.x - 20, far.y + 2.05))");
  Play::Step(40);
  EXPECT_EQ(play.Script<std::string>("stateAt(3, 3)"), "true false");
  EXPECT_EQ(play.Script<std::string>("stateAt(far.x + 3, far.y + 3)"), "true true");
}

TEST_F(Fens, EndAtWallsForWhoeverLooks) {
  Enter("Menu/Fens");
  // Puts the hero at a place, gives the camera 120 steps to come to rest and returns the x of the
  // picture's left and right edges, such as "0,32". The third number for ViewportToWorldPoint is
  // the distance from the camera to the plane at z = 0, where the rooms are measured.
  const auto edgesAt = [&](const std::string& place) {
    play.Script("mode.hero.PositionFp = CS.BattleUtils.GetFp2ForTS(" + place + ")");
    Play::Step(120);
    return play.Script<std::string>(
        "camera = battle.CameraDirector.MainCamera; [0, 1].map(side => Math.round(camera.ViewportToWorldPoint("
        "new CS.Vector3(side, 0.5, -camera.transform.position.z)).x)).join()");
  };
  // Walks along the bottom row from x = 0, taking the room that begins exactly where the last one
  // ended. Widths of 24 and 32 move end from 0 to 24 and then to 56, and the walk stops when no
  // room begins there. end remains as a global for the second place below.
  const int wall = play.Script<int>(
      "end = 0; while (next = [...world.Stages].find(({GlobalRect: {x, y}}) => x === end && y === 0)) end += "
      "next.GlobalRect.width; end");
  const std::string left = edgesAt("3, 2.1"), right = edgesAt("end - 4, 2.1");
  // The comma belongs to the check: without it, a wall at 56 would also accept an edge at 156.
  EXPECT_TRUE(left.starts_with("0,")) << left;
  EXPECT_TRUE(right.ends_with("," + std::to_string(wall))) << right << ": others go on there, but higher or lower";
}

TEST_F(Fens, GiveOilForEachLampAndBlowsUseIt) {
  Enter("Menu/Fens");
  EnterDarkRoom();
  KillAll();
  // The window has to be on top and time at a standstill before the tap, as the test is about a
  // tap that comes too early.
  play.Until([] { return Play::TopWindow() == "Oils"; });
  play.Until([&] { return play.Script<float>("CS.Moxa.GameTime.timeScale") == 0; });
  play.Script("require('autoplay').tap('Oils', 'Panel/First')");
  EXPECT_TRUE(
      play.Script<bool>("CS.Moxa.UI.UIManager.Instance.FindWindow('Oils').transform.Find('Panel/"
                        "First').GetComponent(CS.Button).state === CS.Selectable.State.Normal"))
      << "what takes nothing yet doesn't light up";
  const auto pad = Play::ConnectPad();
  // Blows and jumps go on from the keyboard and the pad alike, since either could press a button
  // in the window. None of them may close it.
  for (int blow = 0; blow < 12; ++blow) {
    Play::Press(KeyCode::J);
    Play::Press(pad, pad->FindElement("A")->id);
    Play::Step(4);
  }
  EXPECT_EQ(Play::TopWindow(), "Oils") << "whoever is still striking or jumping chooses nothing";
  play.Tap("Oils", "Panel/Second");
  play.Until([] { return Play::TopWindow() == "Fight"; });
  EXPECT_EQ(play.Script<float>("CS.Moxa.GameTime.timeScale"), 1);
  // One oil was chosen, so the hero carries one trigger that stems from it. Two would mean that an
  // early tap or key had counted as well.
  EXPECT_EQ(
      play.Script<int>("[...mode.hero.TriggerMgr.FindTriggersBySource(CS.PlayerTriggerNodeSource.Bless, true)].length"), 1);
  // Some oils are only found once the lamp holds what they grow out of.
  play.Script(
      "oils = require('lib/oils'); isOpen = id => oils.isOpen(mode.hero, id); pour = id => oils.pour(mode.hero, "
      "CS.Xlsx.BlessQualityConf.Get(id, 1))");
  // Of the four oils asked about, 2 and 5 open only 8 and 12. Pouring those two then opens 16, so
  // oils can depend on others that had to be opened themselves.
  EXPECT_EQ(play.Script<std::string>("pour(2); pour(5); [8, 12, 15, 16].filter(isOpen).join()"), "8,12");
  EXPECT_TRUE(play.Script<bool>("pour(8); pour(12); isOpen(16)"));
  // The same oil again is stronger, and is no longer offered once it is at its strongest.
  play.Script(
      "for (const {Id: id} of CS.Xlsx.BlessConf.All) for (let level = 1; level <= (id === 2 ? 2 : 3); level++)"
      "  oils.pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(id, level))");
  // Each oil is now at level 3 except oil 2, which stopped at 2. What is offered is therefore a
  // single oil at its next level.
  EXPECT_EQ(play.Script<std::string>("oils.offer(mode.hero).map(({Id, Quality}) => `${Id}/${Quality}`).join()"), "2/3");
}

TEST_F(Fens, GrowFromEasyToHard) {
  const auto meet = [&] { play.Until([&] { return play.Script<int>("mode.monsters.length") > 0; }); };
  // every is also true for an empty list, so this means something only after meet has seen a
  // monster.
  const auto areHard = [&] {
    return play.Script<bool>(
        "mode.monsters.every(({BuffMgr}) => BuffMgr.BuffExist('heated') && BuffMgr.BuffExist('hearty'))");
  };
  // Low, middle and high values replace the fixture's 0.5. They are set before Enter, so that the
  // whole run is drawn with them.
  for (const char* chance : {"0.1", "0.5", "0.9"}) {
    play.Reach("SceneLobby");
    play.Script(std::string("Math.random = () => ") + chance);
    Enter("Menu/Fens");
    meet();
    EXPECT_TRUE(play.Script<bool>("mode.monsters.every(({BaseID}) => BaseID === 900001)"))
        << chance << ": mosslings come first";
    EXPECT_FALSE(areHard());
    // The wave is moved before the kill, so that the next dark room already belongs to the last
    // wave. Of 9 waves this is number 8, as they count from 0.
    play.Script("mode.wave = mode.waveCount - 1");
    KillAll();
    EnterDarkRoom();
    meet();
    EXPECT_TRUE(areHard());
    play.Script("require('lib/flow').enter('SceneLobby')");
  }
}

TEST_F(Fens, HoldOthersForWhoeverComesBack) {
  // Sets keep each value once, so their sizes at the end tell how many different guards, first
  // rooms and first monsters came up over all runs.
  std::set<std::string> guards, starts, first;
  for (const char* beaten : {"900002: 1", "900002: 1, 900021: 1", "900002: 1, 900021: 1, 900023: 1"}) {
    for (const char* chance : {"0.1", "0.5", "0.9"}) {
      play.Reach("SceneLobby");
      // Replaces the whole book, so each run starts with exactly the beaten ones listed and
      // nothing from the run before.
      play.Script("require('lib/saves').active().set('book', {beaten: {" + std::string(beaten) +
                  "}, fights: [], oils: {}}); Math.random = () => " + chance);
      Enter("Menu/Fens");
      play.Until([&] { return play.Script<int>("mode.monsters.length") > 0; });
      first.insert(play.Script<std::string>("String(mode.monsters[0].BaseID)"));
      starts.insert(play.Script<std::string>("battle.WorldMgr.CurrentRoom.SaveData.ModelRes"));
      play.Script("require('lib/flow').enter('SceneLobby')");
    }
    // Math.random still gives 0.9 here in each round, so among the three guards it is the book
    // that differs and not the draw.
    Enter("Menu/Fens");
    FindRoom("BigBossJump");
    // Makes this the only dark lamp, and so the last, which is the one whose guard the test asks
    // about.
    play.Script("mode.dark = new Set([found])");
    EnterRoom("found");
    play.Until([&] { return play.Script<bool>("Boolean(mode.boss)"); });
    guards.insert(play.Script<std::string>("String(mode.boss.BaseID)"));
    EXPECT_EQ(play.Script<int>("mode.monsters.length"), 1) << "who is at rest fights nobody";
    play.Script("mode.boss.Attr.SetHP(CS.BattleUtils.GetFpForTS(5))");
    // The comma runs KillAll in each pass and hands only the answer of mode.isWon to Until.
    play.Until([&] { return KillAll(), play.Script<bool>("mode.isWon"); });  // he can't be hit while he wakes
    // Clears what is kept under 'fens', so that this round's win doesn't reach the next one, which
    // is to differ only in its book.
    play.Script("require('lib/saves').active().set('fens', undefined); require('lib/flow').enter('SceneLobby')");
  }
  EXPECT_EQ(guards.size(), 3u) << "of the last lamp";
  EXPECT_GT(starts.size(), 1u);
  EXPECT_GT(first.size(), 1u);
}

TEST_F(Fens, SendSomebodyElseWhereItIsDangerous) {
  Enter("Menu/Fens");
  play.Script("mode.hasMetBrute = true");  // else a film may hold the fight up
  // Counts only those whose group is the found room, so monsters that follow from elsewhere don't
  // matter. found is read at each call and follows FindRoom.
  const auto countFoes = [&] { return play.Script<int>("mode.monsters.filter(({GroupID}) => GroupID === found).length"); };
  for (const std::string kind : {"EliteJump", "BigBossJump"}) {
    FindRoom(kind);
    EnterRoom("found");
    KillAll();
    if (kind == "BigBossJump") {
      // Gives a guard 90 steps to appear too early. Only after the set of dark lamps has shrunk to
      // this one may the trial begin.
      Play::Step(90);
      EXPECT_EQ(countFoes(), 0) << "its lamp waits for the others";
      play.Script("mode.dark = new Set([found])");
    }
    play.Until([&] { return play.Script<bool>("mode.trials.done.has(found)"); });
    EXPECT_GT(countFoes(), 0) << kind;
    EXPECT_TRUE(play.Script<bool>("mode.dark.has(found)"));
    EXPECT_TRUE(kind == "EliteJump" || play.Script<bool>("Boolean(mode.boss)"));
    // Going back to the start must undo an unfinished trial: the wait below ends when it no longer
    // counts as done and its boss is gone.
    play.Script("CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(5, 2.05))");
    play.Until([&] { return !play.Script<bool>("mode.trials.done.has(found) || Boolean(mode.boss)"); });
  }
  // found is still the room of the last pass, and its lamp is the only dark one, so beating the
  // guard there wins the run.
  EnterRoom("found");
  play.Until([&] { return play.Script<bool>("Boolean(mode.boss)"); });
  // Counted before he is wounded, since those he calls are told apart only by the higher number.
  const int before = countFoes();
  play.Script("mode.boss.Attr.SetHP(CS.BattleUtils.GetFpForTS(5))");
  play.Until([&] { return countFoes() > before; });  // he calls others
  KillAll();
  play.Until([&] { return play.Script<bool>("mode.isWon"); });
}

TEST_F(Fens, AskWhoComesToWhatALampHasShown) {
  Enter("Menu/Fens");
  for (const std::string kind : {"GambleJump", "ShopJump"}) {
    FindRoom(kind);
    EnterRoom("found");
    KillAll();
    play.Until([&] { return play.Script<bool>("mode.signs.length > 0"); });
    if (kind == "GambleJump") play.Tap("Oils", "Panel/First");
    play.Until([] { return Play::TopWindow() == "Fight"; });
    // The sign must be in the save as soon as it stands there, with the same event, or going on
    // would ask something else.
    EXPECT_EQ(play.Script<int>("require('lib/runs').saved().signs[0].event"), play.Script<int>("mode.signs[0].event"));
    // Draws two more events from what the save says he has met. Neither may be the one before him,
    // which shows that it is noted before he answers.
    EXPECT_FALSE(
        play.Script<bool>("Array.from({length: 2}, () => "
                          "require('lib/events').draw(require('lib/runs').saved().met)).includes(mode.signs[0].event)"))
        << "the next one asks something else";
    // isChest is taken now because the answer removes the sign, and mode.signs[0] would then be
    // undefined.
    play.Script(
        "CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(mode.signs[0].x, mode.signs[0].y + 0.05));"
        "isChest = mode.signs[0].event === 3");
    play.Tap("Choice", "Panel/Third");
    EXPECT_EQ(play.Script<bool>("isChest"), kind == "ShopJump");
    EXPECT_EQ(play.Script<int>("mode.signs.length"), 0);
  }
}

TEST_F(Fens, WearWhoeverStaysInTheDark) {
  Enter("Menu/Fens");
  FindRoom("BigBossJump");
  EnterRoom("found");
  play.Until([&] { return play.Script<bool>("mode.nerves.left < 20"); }, 2);
  Play::Step(240);
  EXPECT_LT(play.Script<float>("CS.ZarnRenderContext.Current.SceneClearColors.Ambient.r"), 0.5f) << "he sees less";
  EXPECT_LT(play.Script<float>("CS.GameObject.Find('Sky').GetComponent(CS.SpriteRenderer).color.r"), 0.5f);
  // Lights the lamp he stands at, both in the set of dark ones and to the eye. From here on his
  // nerves have to recover.
  play.Script("mode.hero.Attr.SetHPToMax(); mode.dark.delete(found); mode.showLamp(found)");
  play.Until([&] { return play.Script<bool>("mode.nerves.left > 50"); }, 2);
  play.Script("mode.hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(40))");
  // The nerves got past 50 by the light, but even 1200 more steps must not carry them beyond 60,
  // nor lift his life above the 40 it was set to.
  Play::Step(20 * 60);
  EXPECT_LE(play.Script<int>("mode.nerves.left"), 60);
  EXPECT_LE(play.Script<float>("CS.BattleUtils.GetFloatForTS(mode.hero.Attr.HP)"), 40) << "life doesn't come back by itself";
}

TEST_F(Fens, LeaveSomethingToWhoeverHasLostThem) {
  Enter("Menu/Fens");
  EnterDarkRoom();
  KillAll();
  play.Tap("Oils", "Panel/First");
  // Taken before he falls, so that the end of the test can tell that exactly one thing was learnt.
  play.Script("lore = require('lib/lore'); known = lore.known().length");
  play.Script("mode.hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(1)); mode.hasMetBrute = true");
  EnterDarkRoom();
  // Makes an ordinary monster the boss, so that the result has somebody whose remaining life it
  // can tell. With 1 life left to the hero, the next blow ends the run.
  play.Script("mode.boss = mode.monsters[0]; mode.boss.Attr.SetHP(CS.BattleUtils.GetFpForTS(1))");
  play.Until([] { return Play::TopWindow() == "Result"; });
  // lines reads the label again at each call and splits it into its lines, so it also serves after
  // the language has changed while the window stays open.
  play.Script(
      "lines = part => CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find(`Panel/${part}`).GetComponent(CS.Label).text"
      ".split('\\n')");
  EXPECT_TRUE(play.Script<bool>("[reason, life, help] = lines('Reason'); reason.startsWith('Last blow: ')"));
  EXPECT_TRUE(play.Script<bool>("life.endsWith('% life left') && help.startsWith('<color=')")) << "what to do next time";
  for (const auto& [language, told] : {std::pair("chs", "灯里有："), {"enu", "In your lamp: "}}) {
    play.Script("CS.SettingsManager.Instance.MiscSettings.Language = '" + std::string(language) +
                "'; CS.Moxa.Locale.LocaleInitializer.Instance.Init()");
    EXPECT_THAT(play.Script<std::string>("lines('Deeds')[0]"), testing::StartsWith(told));
  }
  EXPECT_EQ(play.Script<int>("lore.known().length - known"), 1);
  EXPECT_LT(play.Script<float>("Math.abs(battle.CameraDirector.transform.position.x - mode.hero.Position.x)"), 20)
      << "he is in the picture";
}

// As often as there is oil left to pay with.
TEST_F(Fens, LetWhoeverFallsAtTheLastLampGoBackToIt) {
  Enter("Menu/Fens");
  // The hero gets oil 3 at level 1 and oil 1 at level 2, three levels in all. Lamps are then taken
  // out of the dark one by one, each with its wave, until the last remains.
  play.Script(
      "oils = require('lib/oils'); lore = require('lib/lore'); known = lore.known().length;"
      "[[3, 1], [1, 2]].forEach(([id, quality]) => oils.pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(id, quality)));"
      "while (mode.dark.size > 1) { mode.dark.delete([...mode.dark][0]); mode.wave++; }");
  // Each return costs one level, taken from the oil poured last: 3:1 1:2 becomes 3:1 1:1, then
  // 3:1, then nothing. That pays for three returns.
  for (const char* left : {"3:1 1:1", "3:1", ""}) {
    play.Script("CS.BattleUtils.ActorDirectDamage(mode.hero, mode.hero, CS.BattleUtils.GetFpForTS(999), 0)");
    play.Tap("Result", "Panel/Again");
    // mode is still the object of the lost battle, so the wait ends only when another has taken
    // its place and its hero exists. Scripts run before that would ask the old battle.
    play.Until(
        [&] { return play.Script<bool>("require('lib/fight').mode !== mode && Boolean(CS.BattleBase.Cur?.PlayerSelf)"); });
    play.Script("mode = require('lib/fight').mode");
    EXPECT_EQ(play.Script<std::string>("oils.pack(mode.hero).map(({Id, Quality}) => `${Id}:${Quality}`).join(' ')"), left);
    EXPECT_EQ(play.Script<int>("mode.dark.size"), 1);
    // He must begin in a room with no burning lamp closer to the last one. Lengths are measured
    // through the passages, and an equal distance is allowed.
    EXPECT_TRUE(play.Script<bool>(
        "[last] = mode.dark; world = mode.battle.WorldMgr; way = id => require('lib/passages').length(world, last, id);"
        "[...mode.lamps.keys()].every(id => id === last || way(id) >= way(world.CurrentRoom.RoomId))"))
        << "another burning lamp is nearer to it";
    EXPECT_TRUE(play.Script<bool>("mode.hero.Attr.IsHpMax"));
  }
  EXPECT_EQ(play.Script<int>("lore.known().length - known"), 1) << "nobody learns twice from a run";
  // The fourth fall finds no oil to pay with, so the run is over and nothing is saved to return
  // to.
  play.Script("CS.BattleUtils.ActorDirectDamage(mode.hero, mode.hero, CS.BattleUtils.GetFpForTS(999), 0)");
  play.Until([] { return Play::TopWindow() == "Result"; });
  EXPECT_FALSE(play.Script<bool>("Boolean(require('lib/runs').saved())"));
}

// He is weaker each time, so its guard is, too.
TEST_F(Fens, LeaveTheLastGuardHalfOfItsWounds) {
  Enter("Menu/Fens");
  // Two oils at level 3 leave enough to pay for each return in this test.
  play.Script("[1, 2].forEach(id => require('lib/oils').pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(id, 3)))");
  // Larger than any guard's life, so the first comparison below holds and the later ones compare
  // with the round before.
  float life = std::numeric_limits<float>::max();
  // The guard keeps half of the wounds he had. Left at 0.4 of his life he has lost 0.6, keeps 0.3
  // and starts at 0.7. In the second round he is left at 0.4 * 0.25 = 0.1, has lost 0.9, keeps
  // 0.45 and starts at 0.55.
  for (const double left : {1., .7, .55}) {
    FindRoom("BigBossJump");
    // Each return builds another world, so the room is looked up again and made the last lamp
    // again, at the last wave and with a hero at full life.
    play.Script("mode.dark = new Set([found]); mode.wave = mode.waveCount - 1; mode.hero.Attr.SetHPToMax()");
    EnterRoom("found");
    play.Until([&] { return play.Script<bool>("Boolean(mode.boss)"); });
    // The outer parentheses are needed, as a statement that begins with a brace would be read as a
    // block and not as an assignment.
    play.Script("({GetFloatForTS: number, GetFpForTS: fp} = CS.BattleUtils); guard = mode.boss.Attr");
    EXPECT_NEAR(play.Script<double>("number(guard.HP) / number(guard.MaxHp)"), left, .01);
    EXPECT_LT(play.Script<float>("number(guard.MaxHp)"), life) << "the hero has less oil";
    life = play.Script<float>("number(guard.MaxHp)");
    // mode.wound is set once the guard carries wounds from an earlier fight, which picks the
    // deeper cut for the second round.
    play.Script(
        "guard.SetHP(fp(0.4 * number(guard.MaxHp) * (mode.wound ? 0.25 : 1)));"
        "CS.BattleUtils.ActorDirectDamage(mode.hero, mode.hero, fp(999), 0)");
    play.Tap("Result", "Panel/Again");
    play.Until(
        [&] { return play.Script<bool>("require('lib/fight').mode !== mode && Boolean(CS.BattleBase.Cur?.PlayerSelf)"); });
    play.Script("battle = CS.BattleBase.Cur; world = battle.WorldMgr; mode = require('lib/fight').mode");
  }
}

TEST_F(Fens, AreWonWhenNothingLivesInThem) {
  Enter("Menu/Fens");
  // The limit of 20 lamps ends the loop if the run never gets over. isOver may be undefined until
  // then, hence the false in its place.
  for (int lit = 0; lit < 20 && !play.Script<bool>("mode.isOver ?? false"); ++lit) {
    EnterDarkRoom();
    KillAll();
    // The deaths need some frames to count before the next dark room is looked for.
    for (int frame = 0; frame < 10; ++frame) MainLoop::Step(1.0 / 60);
    // Drops the oils he was offered, so that no window holds up the next room.
    play.Script("mode.offers = []");
  }
  EXPECT_TRUE(play.Script<bool>("mode.isWon"));
  play.Until([] { return Play::TopWindow() == "Result"; });
  EXPECT_LT(
      play.Script<float>("Math.abs(battle.CameraDirector.transform.position.x - mode.lamps.get(mode.last).position.x)"), 1)
      << "the last lamp is seen";
  // With 2 life and a lasting buff on him he might still fall after the win, so 300 steps must
  // pass without it.
  play.Script("mode.hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(2)); require('lib/buffs').addBuff(mode.hero, 'nerves_4', 9)");
  Play::Step(300);
  EXPECT_FALSE(play.Script<bool>("mode.hero.Attr.IsHPZero")) << "nobody falls beside his victory";
  play.Tap("Result", "Panel/Lobby");
  play.Reach("SceneLobby");
  Enter("Menu/Fight");  // the same window, without the map
  EXPECT_FALSE(
      play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('MinimapWidget').gameObject.activeSelf"));
}

TEST_F(Fens, GoOnAsTheyWereLeft) {
  Enter("Menu/Fens");
  EnterDarkRoom();
  KillAll();
  play.Until([] { return Play::TopWindow() == "Oils"; });
  EXPECT_EQ(play.Script<std::string>("require('lib/runs').saved().offers.join()"), "oil")
      << "whoever's device dies now can choose later";
  play.Tap("Oils", "Panel/First");
  // Puts him into a state that differs from a fresh run, with 40 life and an oil, so that the
  // saves compared below have something to lose.
  play.Script(
      "mode.hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(40)); runs = require('lib/runs'); mode.hasMetBrute = true;"
      "mode.hero.PositionFp = CS.BattleUtils.GetFp2ForTS(...mode.refuge)");  // so that he sees no more when he goes on
  Play::Step(60);
  std::string left;
  const auto leave = [&] {
    play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
    play.Tap("Pause", "Panel/Leave");
    play.Reach("SceneLobby");
  };
  // Comes back by the menu as a player would: the lobby's button leads to a window that names the
  // hero and his oils, and only then to the fight.
  const auto goOn = [&] {
    play.Tap("Lobby", "Menu/Fens");
    play.Until([] { return Play::TopWindow() == "Run"; });
    EXPECT_EQ(play.Script<std::string>(
                  "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Heroes').GetComponent(CS.Label).text"),
              "Lamplighter   Oils: 1");
    play.Tap("Run", "Panel/GoOn");
    play.Until([] { return Play::TopWindow() == "Fight"; });
  };
  // Saving and going on must change nothing: the first save is kept in left, and those of the next
  // two rounds must match it to the letter.
  for (int time = 0; time < 3; ++time) {
    play.Until([] { return Play::TopWindow() == "Fight"; });
    leave();
    const auto saved = play.Script<std::string>("JSON.stringify(runs.saved())");
    if (time == 0) left = saved;
    EXPECT_EQ(saved, left);
    goOn();
    EXPECT_TRUE(play.Script<bool>("require('lib/fight').mode.hasMetBrute")) << "its film comes once";
  }

  // The same save is now played twice with the same steps, and the two lists hold the battle's
  // state after each of them.
  std::vector<std::string> later[2];
  for (std::vector<std::string>& states : later) {
    // Steps until the battle's clock reaches the given second, not for that many seconds more: 5
    // and then 12 leave at most 7 for the second call. Cur is read each time, because every goOn
    // brings another battle.
    const auto fight = [&](int seconds) {
      while (BattleBase::Cur->BattleTimeFp < seconds) {
        Play::Step();
        states.push_back(StateOf(*BattleBase::Cur));
      }
    };
    fight(5);
    play.Script(
        "battle = CS.BattleBase.Cur; world = battle.WorldMgr; mode = require('lib/fight').mode; "
        "mode.hero.Attr.SetHPToMax()");
    EnterDarkRoom();
    fight(12);
    // Makes sure that the compared frames hold a monster at all, since two empty rooms would also
    // be alike. If "at" were missing, the search would start past the end and fail as well.
    EXPECT_NE(states.back().find("9000", states.back().find("at")), std::string::npos)
        << states.back() << ": nobody is there";
    leave();
    // Leaving has just saved a later state, so the first save is put back to give the second pass
    // the same beginning.
    play.Script("require('lib/saves').active().set('run', " + left + ")");
    goOn();
  }
  // Has to come first and stop the test, as the loop uses one index for both lists.
  ASSERT_EQ(later[0].size(), later[1].size());
  for (size_t frame = 0; frame < later[0].size(); ++frame)
    ASSERT_EQ(later[0][frame], later[1][frame]) << "in frame " << frame;
}

TEST_F(Fens, GoOnWithoutWhatAnUpdateHasTakenAway) {
  Enter("Menu/Fens");
  play.Script("mode.save(); require('lib/flow').enter('SceneLobby')");
  play.Reach("SceneLobby");
  // Changes a copy of the save, made by way of JSON. It gets an unknown oil 999 beside the known
  // 1, heat 1 far too high, an unknown heat 99, and a model that doesn't exist for the last dark
  // room.
  play.Script(
      "saved = JSON.parse(JSON.stringify(require('lib/runs').saved())); saved.oils = [[999, 1], [1, 1]]; saved.heat = {1: "
      "99, 99: 1};"
      "saved.world.rooms.find(({RoomId}) => RoomId === saved.dark.at(-1)).ModelRes = 'Fens/Gone';"
      "require('lib/saves').active().set('run', saved)");
  play.Tap("Lobby", "Menu/Fens");
  play.Tap("Run", "Panel/GoOn");
  play.Until([] { return Play::TopWindow() == "Fight"; });
  play.Script("mode = require('lib/fight').mode");
  EXPECT_EQ(play.Script<int>("mode.wave"), 0);
  // Only the room without a model is gone; the other dark lamps are kept.
  EXPECT_EQ(play.Script<int>("mode.dark.size"), play.Script<int>("saved.dark.length") - 1);
  // Oil 1 is kept at its level, heat 1 is brought down from 99 to 2, heat 2, which the save
  // lacked, is 0, and the unknown heat is dropped.
  EXPECT_EQ(play.Script<std::string>("JSON.stringify([require('lib/oils').levelOf(mode.hero, 1), mode.heat.levels])"),
            R"([1,{"1":2,"2":0}])");
  Play::Step(120);
  // Compares the whole text, so the missing room is reported once and the dropped oil and heat
  // cause no error.
  EXPECT_EQ(play.TakeErrors(), "GamePlay: newRoomLogicGameObjectAndComponent: no model brief found for: Fens/Gone\n");
}

// They had one stage for each set of doors, a single sign, and no memory of what was offered.
TEST_F(Fens, GoOnAsAnOlderVersionHasLeftThem) {
  std::ifstream file(TEST_DATA "/old_run.json");
  const std::string record(std::istreambuf_iterator<char>(file), {});
  // change is a script that works on saved. The record is written out anew at each call, so
  // changes don't add up. The string it returns sums up wave, signs, place and oils of the run
  // that came of it.
  const auto goOn = [&](const std::string& change) {
    play.Script("saved = " + record + "; " + change + "; require('lib/saves').active().set('run', saved)");
    play.Tap("Lobby", "Menu/Fens");
    play.Tap("Run", "Panel/GoOn");
    play.Tap("Oils", "Panel/First");
    play.Until([] { return Play::TopWindow() == "Fight"; });
    play.Script("mode = require('lib/fight').mode");
    const auto state = play.Script<std::string>(
        "`${mode.wave} of ${mode.waveCount}, ${mode.signs.length} signs, at ${Math.round(mode.hero.Position.x)}, "
        "${require('lib/oils').pack(mode.hero).length} oils`");
    play.Script("mode.leave(); require('lib/flow').enter('SceneLobby')");
    play.Reach("SceneLobby");
    return state;
  };
  // The empty string changes nothing, so this is how the old record itself comes out, for
  // comparison with the others.
  EXPECT_EQ(goOn("''"), "1 of 9, 1 signs, at 44, 1 oils");
  // A missing model, a room far from its neighbours and an enormous budget each spoil the world.
  // Wave 0, no signs and a place at 5 show a new run, but the oil is still there.
  for (const char* change : {"find(({RoomId}) => RoomId === 4).ModelRes = 'Fens/Gone'", "at(-1).PositionX = 15000",
                             "at(-1).MonsterScoreBudget = 2e9"}) {
    EXPECT_THAT(goOn(std::string("saved.world.rooms.") + change),
                testing::MatchesRegex("0 of [0-9]+, 0 signs, at 5, 1 oils"))
        << change << ": others lie behind it, or no fens are like that, so he begins in new ones with what he has";
  }
  // Oversized lists are cut down and don't spoil the run: of 3000 signs 21 remain, and 3000 copies
  // of one oil don't make more than 2 oils in all.
  EXPECT_EQ(goOn("saved.oils = Array(3000).fill([5, 1]); saved.sign = undefined; "
                 "saved.signs = Array(3000).fill({event: 1, x: 5, y: 2})"),
            "1 of 9, 21 signs, at 44, 2 oils");
}

TEST_F(Fens, LeadToEachRoomAndBackWhateverTheSeed) {
  Enter("Menu/Fens");
  // explore lays out the fens for a seed, joins the boxes of all rooms, shifted to their places,
  // and tries each passage and birthplace on the ground below it. A place counts only if it can be
  // reached from the entrance and the entrance from it, so a pit without a way out is lost. Boxes
  // are kept by model name in stages, since making each model again for 500 seeds would take long.
  play.Script(R"(
    const {Grounds, boxesOf} = require('lib/grounds'), {TransPoint, BornPos} = CS.MapObjectType, stages = new Map(), lost = [];
    const boxesIn = name => {
      if (!stages.has(name)) stages.set(name, boxesOf(CS.Moxa.Asset.AssetHelper.InstantiatePrefab(`GamePlay/Map/Scenes/${name}`)));
      return stages.get(name);
    };
    const shift = ({left, right, bottom, top, isLedge}, x, y) => ({left: left + x, right: right + x, bottom: bottom + y, top: top + y, isLedge});
    const explore = seed => {
      CS.BattleUtils.InitBattleRandom(seed);
      const rooms = [...mode.layOut()].filter(({ModelRes}) => ModelRes.startsWith('Fens/'));
      const grounds = new Grounds(rooms.flatMap(({ModelRes, PositionX: x, PositionY: y}) => boxesIn(ModelRes).map(box => shift(box, x, y))));
      const entrance = grounds.below({x: 5, y: 2});
      for (const {ModelRes, PositionX: x, PositionY: y} of rooms) {
        const brief = CS.WorldMgrUtils.GetStageInfoModelByRes(ModelRes);
        const places = [TransPoint, BornPos].flatMap(type => [...brief.GetMapObjsByType(type)]).map(at => grounds.below({x: x + at.x, y: y + at.y}));
        const isReached = place => grounds.reachFrom(entrance).has(place) && grounds.reachFrom(place).has(entrance);
        if (!places.every(isReached)) lost.push(`${ModelRes} of ${seed}`);
      }
    };)");
  // One call for each: on a busy machine all of them together would take longer than a script may run.
  for (int seed = 1; seed <= 500; ++seed) play.Script("explore(" + std::to_string(seed) + ")");
  // Without many different models the empty list below would prove little.
  EXPECT_GT(play.Script<int>("stages.size"), 100);
  // At most nine names are shown, each with its seed, which is enough to repeat the case with
  // explore.
  EXPECT_EQ(play.Script<std::string>("lost.slice(0, 9).join()"), "");
}

TEST_F(Fens, CanBeWonWheneverSomebodyHasLeftThem) {
  play.Script("Math.random = () => 2e-6");  // with enough fights
  Enter("Menu/Fens");
  play.Until([&] { return play.Script<int>("mode.monsters.length") > 0; });
  KillAll();
  Play::Step();  // before he is elsewhere
  // A piece of script that is put in front of others: the monsters of the room that EnterRoom went
  // to last.
  const auto here = "mode.monsters.filter(({GroupID}) => GroupID === room)";
  // From three survivors down to none. slice leaves the first ones alone: with five foes and three
  // survivors, the last two die. The round with none leaves the moment the room is empty.
  for (int survivors = 3; survivors >= 0; --survivors) {
    // Offers are dropped so that no oils cover the pause, and he gets his life back, as the four
    // fights belong to one run.
    play.Script("mode.offers = []; mode.hero.Attr.SetHPToMax(); fights = world.GetRoomModelsByType(0)");
    EnterRoom("[...mode.dark].find(id => fights.some(({RoomId}) => RoomId === id))");
    play.Until([&] { return play.Script<int>(std::string(here) + ".length") > 0; });
    play.Script(
        std::string(here) + ".slice(" + std::to_string(survivors) +
        ").forEach(monster => CS.BattleUtils.ActorDirectDamage(mode.hero, monster, CS.BattleUtils.GetFpForTS(999), 0))");
    play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
    play.Tap("Pause", "Panel/Leave");
    play.Reach("SceneLobby");
    play.Tap("Lobby", "Menu/Fens");
    play.Tap("Run", "Panel/GoOn");
    play.Until([] { return Play::TopWindow() == "Fight"; });
    play.Script("battle = CS.BattleBase.Cur; world = battle.WorldMgr; mode = require('lib/fight').mode; mode.offers = []");
    // room is a global of the scripts, so it outlasts the battle and still names the same room in
    // the new one. No frame is stepped here between the last blow and the pause.
    ASSERT_TRUE(play.Script<bool>("mode.dark.has(room)")) << "who has gone with the last blow still finds the lamp dark";
    EnterRoom("room");
    // The dead stay dead and the survivors are there again. Where nobody is left, the visit alone
    // must light the lamp, as KillAll then has nothing to do.
    EXPECT_EQ(play.Script<int>(std::string(here) + ".length") > 0, survivors > 0);
    KillAll();
    Play::Step(10);
    EXPECT_FALSE(play.Script<bool>("mode.dark.has(room)")) << "of " << survivors;
  }
}

TEST_F(Fens, ShowNoResultToWhoeverHasLeft) {
  Enter("Menu/Fens");
  play.Script("CS.BattleUtils.ActorDirectDamage(mode.hero, mode.hero, CS.BattleUtils.GetFpForTS(999), 0)");
  // Leaves as soon as the run is over, before any wait for the result window. The 120 steps in the
  // lobby then give a late one time to show up.
  play.Until([&] { return play.Script<bool>("mode.isOver ?? false"); });
  play.Script("require('lib/flow').enter('SceneLobby')");
  play.Until([] { return Play::TopWindow() == "Lobby"; });
  Play::Step(120);
  EXPECT_EQ(Play::TopWindow(), "Lobby");
}

// From the first step to the last lamp.
TEST_F(Fens, ArePlayedAlikeFromARecord) {
  KeyRecord record(play.folder / "keys");
  std::vector<std::string> states[2];
  // The first pass lets the bot play and writes its keys down; the second plays them from the file
  // without the bot.
  for (const bool isAgain : {false, true}) {
    // The first pass leaves things behind in the save that would change the second, so both begin
    // without them.
    play.Script(
        "Math.random = () => 0.5; bot = require('autoplay'); for (const known of ['fens', 'lore', 'book', 'events']) "
        "require('lib/saves').active().set(known, undefined)");
    Enter("Menu/Fens");
    // Belongs to this pass only: the lobby ends the battle, and the next Enter makes another.
    BattleBase& battle = *BattleBase::Cur;
    play.Until([&] { return battle.BattleTimeFp > 5; });  // the first steps are taken while windows open
    play.Script("mode.hero.BuffMgr.AddBuff('2209', 9999, 1, 1, mode.hero, null, 0, null)");  // it doesn't dodge
    if (isAgain) record.Rewind();
    // last is the battle time of the state noted most recently, asked the one for which keys were
    // last chosen. Both keep frames in which the battle stands still from counting twice.
    for (int64_t last = 0, asked = 0; !play.Script<bool>("mode.isOver ?? false");) {
      for (const std::string asks : {"Oils", "Choice"}) {
        if (Play::TopWindow() == asks) play.Script("bot.tap('" + asks + "', 'Panel/Second')");
      }
      const int64_t time = battle.BattleTimeFp.value;
      // exchange notes this time and gives back the one before, so keys are chosen once for each
      // battle time. It runs only when the fight is on top, because of the order of the two
      // conditions.
      if (Play::TopWindow() == "Fight" && std::exchange(asked, time) != time) {  // other windows hear no keys
        if (isAgain) record.Play(time);
        else play.Script("bot.explore()");
      }
      MainLoop::Step(1.0 / 60);
      // Written after the step but under the time before it. The bot's keys were set ahead of this
      // step, and Play must set them ahead of the same one.
      if (!isAgain) record.Write(time);
      if (battle.BattleTimeFp.value == last) continue;
      last = battle.BattleTimeFp.value;
      states[isAgain].push_back(StateOf(battle));
      // Ends a run in which the bot is stuck, and shows the last state to tell where.
      ASSERT_LT(states[isAgain].size(), 30'000) << "nobody gets on: " << states[isAgain].back();
      // Compares at once and not at the end, so the first frame that differs is the one reported.
      if (isAgain) ASSERT_EQ(states[1].back(), states[0][states[1].size() - 1]) << "in frame " << states[1].size();
    }
    EXPECT_TRUE(play.Script<bool>("mode.isWon"));
    // Keys that the bot or the record still holds would otherwise be pressed in the lobby and in
    // the next pass.
    record.Release();
    play.Tap("Result", "Panel/Lobby");
    play.Reach("SceneLobby");
  }
  // The loop compares only as far as the second pass goes, so one that ends early is noticed here.
  EXPECT_EQ(states[0].size(), states[1].size());
}

TEST_F(Fens, HaveASpringAndChoicesAndASpiderThatDrags) {
  play.Script("Math.random = () => 0.1");  // they begin on even ground
  Enter("Menu/Fens");
  // comeTo puts him beside the spring at the given distance. With 40 life he needs it, so he would
  // be asked if he stopped there; he starts 3 units to its left and walks to 2 beyond it.
  play.Script(
      "comeTo = aside => { mode.hero.PositionFp = CS.BattleUtils.GetFp2ForTS(mode.springPlace.x + aside, mode.springPlace.y "
      "+ 0.05); };"
      "mode.hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(40)); comeTo(-3)");
  const auto walk = [](bool isHeld) {
    Plexin::Package::Instance()->keyboard()->SetButton(static_cast<int>(KeyCode::D), isHeld);
  };
  walk(true);
  play.Until([&] { return play.Script<bool>("mode.hero.Position.x > mode.springPlace.x + 2"); });
  walk(false);
  EXPECT_EQ(Play::TopWindow(), "Fight") << "nobody asks who only walks past";
  play.Script("comeTo(0)");
  play.Until([] { return Play::TopWindow() == "Choice"; });
  EXPECT_EQ(play.Script<float>("CS.Moxa.GameTime.timeScale"), 0);
  // The window is on top before it takes input, so the tap waits for its input group.
  play.Until([&] {
    return play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.GetComponent(CS.InputGroup).enabled");
  });  // keys choose too
  play.Tap("Choice", "Panel/First");
  play.Until([] { return Play::TopWindow() == "Fight"; });
  EXPECT_GT(play.Script<float>("CS.BattleUtils.GetFloatForTS(mode.hero.Attr.HP)"), 80);
  EXPECT_EQ(play.Script<int>("mode.spring.left"), 1);
  EXPECT_FALSE(play.Script<bool>("mode.spring.isNeeded(mode)")) << "most of it would be lost";
  play.Until([&] { return play.Script<bool>("mode.springMark?.gameObject.activeSelf ?? false"); });
  play.Script("mode.spring.left = 0");
  play.Until([&] { return !play.Script<bool>("mode.springMark.gameObject.activeSelf"); });

  // Events take something and give something; what the hero can't afford isn't open to him.
  play.Script(
      "nerves = mode.nerves; nerves.change(-100); draw = require('lib/events').ask(mode, 2); [first, second] = "
      "draw.choices");
  EXPECT_FALSE(play.Script<bool>("first.isOpen"));
  EXPECT_TRUE(play.Script<bool>("second.isOpen"));
  play.Script("nerves.change(60); require('lib/events').ask(mode, 2).choices[0].choose()");
  // What is left after the 100 taken, the 60 given back and the price of the first choice, which
  // was closed to him while he had no nerves for it.
  EXPECT_EQ(play.Script<int>("nerves.left"), 30);
  EXPECT_EQ(play.Script<int>("require('lib/oils').pack(mode.hero).length"), 1);
  play.Script("mode.hero.Attr.SetHPToMax()");
  EXPECT_EQ(play.Script<std::string>("require('lib/events').ask(mode, 3).choices[0].terms"), "Life +0")
      << "he has room for no more";
  // slice drops the first 13 letters of each text's name, so what remains is the number of the
  // choice. At full life only 6 and 7 have something to give.
  EXPECT_EQ(
      play.Script<std::string>(
          "offered = id => { const {ask, sort} = require('lib/events'); return sort(ask(mode, id).choices).map(({text}) "
          "=> text.slice(13)).join(); }; nerves.change(-20); offered(3)"),
      "6,7")
      << "nobody is offered what gives him nothing";
  play.Script("mode.hero.Attr.ChangeHPBy(CS.BattleUtils.GetFpForTS(-5))");
  // With 5 life missing, choice 5 gives something again, but so little that it is sorted behind
  // the others.
  EXPECT_EQ(play.Script<std::string>("offered(3)"), "6,7,5") << "or little first";
  play.Script("mode.hero.Attr.SetHPToMax()");

  // Its thread pulls the hero near. A dash tears it, and so does a blow before it bites.
  play.Script("CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(5, 2.05))");
  play.Until([&] { return play.Script<int>("mode.monsters.length") > 0; });
  KillAll();
  play.Script(
      "spider = CS.BattleUtils.SpawnMonster(900005, CS.BattleUtils.GetFp2ForTS(mode.hero.Position.x + 6, 2.05),"
      "                                     CS.BattleUtils.GetFpForTS(-1), 1, null, null, null, '', '', true)");
  // Waits for an action by its name, so the spider's own pace sets the time for each key.
  const auto acts = [&](const std::string& action) {
    play.Until([&] { return play.Script<std::string>("spider.ActionMgr.CurrentActionName") == action; });
  };
  const auto press = [](KeyCode key, bool isDown) {
    Plexin::Package::Instance()->keyboard()->SetButton(static_cast<int>(key), isDown);
  };
  const auto isHeld = [&] { return play.Script<bool>("mode.hero.BuffMgr.BuffExist('zz_web_limit_move')"); };
  acts("drag");
  // The spider stands 6 units to his right, so being dragged makes his x grow. His health is noted
  // now, to show at the end that neither the torn thread nor the stopped bite has cost him life.
  const float caughtAt = HeroX(), health = play.Script<float>("CS.BattleUtils.GetFloatForTS(mode.hero.Attr.HP)");
  EXPECT_TRUE(isHeld());
  play.Until([&] { return HeroX() > caughtAt + 2; });
  // The key stays down until the spider has answered, as a shorter press might fall between two
  // actions, and goes up again before the next is needed.
  press(KeyCode::L, true);
  acts("torn");
  press(KeyCode::L, false);
  play.Until([&] { return !isHeld(); });
  acts("bite");
  EXPECT_TRUE(isHeld());
  press(KeyCode::J, true);
  acts("hurt");
  press(KeyCode::J, false);
  play.Until([&] { return !isHeld(); });
  EXPECT_EQ(play.Script<float>("CS.BattleUtils.GetFloatForTS(mode.hero.Attr.HP)"), health);
}

TEST_F(Fens, AreHotterForWhoeverWantsIt) {
  play.Script("require('lib/saves').active().set('fens', 'lit')");
  play.Tap("Lobby", "Menu/Fens");
  // One tap on the first row and two on the second make up the hard night 3 that the record names
  // below; the last tap begins a new run.
  for (const char* tapped : {"Panel/First", "Panel/Second", "Panel/Second", "Panel/Anew"}) play.Tap("Run", tapped);
  play.Until([&] { return Play::TopWindow() == "Fight" && play.Script<bool>("Boolean(CS.BattleBase.Cur?.PlayerSelf)"); });
  play.Script("mode = require('lib/fight').mode");
  EXPECT_EQ(play.Script<int>("mode.events"), 2);
  // worth asks for the score anew at each call, while first keeps the one from the beginning.
  play.Script("worth = () => mode.battle.WorldMgr.ScoreLogic.BaseScore; first = worth()");
  EXPECT_GT(play.Script<int>("first"), 50);
  play.Until([&] { return play.Script<bool>("mode.monsters[0]?.BuffMgr.BuffExist('heated') ?? false"); });

  // Jumps to the middle of the run and has the rooms filled again, so that the score shows how
  // much the heat has grown since the first wave.
  play.Script("mode.wave = mode.waveCount / 2; mode.crowdRooms(mode.battle.WorldMgr)");
  EXPECT_GT(play.Script<int>("worth() - first"), 30) << "it comes into its heat once one has oils";

  // The hardest night that a hero has won is kept for him, with its coat, and no easier one takes its place.
  play.Script(
      "heat = require('lib/heat'); coats = require('lib/coats'); owned = () => require('lib/heroes').skins(103501)"
      ".filter(coat => coats.isOwn(103501, coat)).length");
  EXPECT_EQ(play.Script<int>("owned()"), 2);
  play.Script("mode.win()");
  EXPECT_EQ(play.Script<std::string>("String(mode.record)"), "Won: hard night 3 of 4\nNew coat: Moonlight");
  EXPECT_EQ(play.Script<int>("owned()"), 3);
  // Tells for each level whether it is a new best. The win has set it to 3, so 0 and 3 are refused
  // and 4 is taken.
  EXPECT_EQ(play.Script<std::string>("[0, 3, 4].map(level => heat.win(mode.hero, {level})).join()"), "false,false,true");
  // The best is kept for each hero apart: 4 for this one and 0 for one who hasn't won.
  EXPECT_EQ(play.Script<std::string>("[mode.hero.BaseID, 101401].map(heat.hardest).join()"), "4,0");
  // Chooses the hero first and then makes a new heat, whose level is the value of the whole
  // script.
  const auto nightAhead = [&](int hero) {
    return play.Script<int>("require('lib/heroes').choose(" + std::to_string(hero) + "), new heat.Heat().level");
  };
  EXPECT_EQ(nightAhead(102901), 0) << "nobody goes into another's night";
  // He is still set to night 3; the 4 above was only entered as won and doesn't change what he has
  // chosen.
  EXPECT_EQ(nightAhead(103501), 3);
}

TEST_F(Fens, LeadDownToTheStormWithTheOilsThatWereFound) {
  Enter("Menu/Fens");
  play.Script("oils = require('lib/oils'); oils.pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(3, 2))");
  // Each entry is what shows that the next place is ready: a map, a first wave twice, then the
  // boss. The win is triggered, so the fights themselves are left out.
  for (const char* next : {"mode.battle.MapMgr", "mode.wave > 0", "mode.wave > 0", "mode.boss"}) {
    play.Script("mode.battle.TriggerBattleWin()");
    play.Tap("Result", "Panel/Again");
    play.Until([] { return Play::TopWindow() == "Fight"; });
    play.Script("mode = require('lib/fight').mode");
    play.Until([&] { return play.Script<bool>(std::string("Boolean(") + next + ")"); });
    // At least 2, because the oil may have grown stronger on the way but must not be lost or
    // weakened.
    EXPECT_TRUE(play.Script<bool>("oils.pack(mode.hero).some(({Id, Quality}) => Id === 3 && Quality >= 2)"));
  }
  EXPECT_EQ(play.Script<int>("mode.boss.BaseID"), 353201);
  play.Script("mode.battle.TriggerBattleWin()");
  play.Tap("Result", "Panel/Again");
  play.Until(
      [&] { return Play::TopWindow() == "Fight" && play.Script<std::string>("require('lib/fight').place") == "cellar"; });
  // mode still points to the place before the cellar, so the present one is asked for directly.
  play.Script("require('lib/fight').mode.battle.TriggerBattleWin()");
  play.Until([] { return Play::TopWindow() == "Plot"; });  // it leads home
}

}  // namespace
}  // namespace zarn
