/*
 * Replays recorded key presses against one boss on a battle bench and compares the battle's state,
 * as text, frame by frame between two runs that differ only in who watches. Recorded reads the
 * keys from a sample file, Play feeds them into a StormFight and collects the states, and
 * ExpectEqual finds the first frame that differs. With ACCEPT set, PlayAnew first searches for
 * fitting keys with seeded random play and the sample is rewritten. Such a comparison only works
 * while seeds and keys alone decide the state.
 */
#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <optional>
#include <random>
#include <sstream>

#include "app/battle/battle_effects.h"
#include "app/battle/battle_sounds.h"
#include "app/battle/bench.h"
#include "app/battle/core/battle_state.h"
#include "app/battle/player/player_input.h"
#include "math/online_battle.h"

// The fight against the storm, as somebody once played it.

namespace zarn {
namespace {

// The limit is 9000 frames. It ends the loops in Play and PlayAnew when neither side falls.
constexpr int storm = 353201, longest = 60 * 150;

// What a player did: frames and keys, "40> 52. 60a" for to the right, stop, a blow.
using Keys = std::map<int, char>;

struct Watcher {
  bool seesAndHears = false;
  size_t own = 0;  // whose device it is
};

class StormFight {
 public:
  StormFight(size_t heroCount, Watcher watcher) : watcher(watcher) {
    // Made only for more than one hero, with a fixed seed, so that both runs of a shared fight
    // start from the same random state.
    if (heroCount > 1) online.emplace().m_random.InitState(7);
    if (watcher.seesAndHears) sounds.emplace(), effects.emplace();
    const auto room = MakeRef<BattleContextBase>();
    room->Stage = "Lantern/Room";
    bench.battle->EnterStage(room, [] {});
    bench.battle->ClearCamAndPlayerBoundsRegion();
    for (size_t i = 0; i < heroCount; ++i) {
      bench.battle->PlayerSelf = nullptr;  // who is there stays
      heroes.push_back(bench.Hero(static_cast<int>(i) - 8));
    }
    // With no heroes, as when the sample is empty, at() throws here instead of starting a fight
    // that would count as lost at once.
    bench.battle->PlayerSelf = heroes.at(watcher.own);
    boss = bench.battle->CreateNpc(storm, "Monster,Boss", 6, Fp::Point05);
    boss->StartAI("Storm", false, true);
    bench.battle->BattleStart();
  }
  ~StormFight() {
    bench.TakeLog();
    bench.TakeErrors();
  }

  // If the boss and the last hero fall in the same frame, the fight is over and counts as lost.
  bool IsOver() const { return boss->Attr->IsHPZero() || IsLost(); }
  bool IsLost() const {
    return std::all_of(heroes.begin(), heroes.end(), [](const Ptr<PlayerObj>& hero) { return hero->Attr->IsHPZero(); });
  }

  // Keys that are not commands set the direction, and whatever is neither > nor < stops the hero.
  // A command is only pressed here; Step lets go of it later, so both must work on the same hero's
  // input.
  void Do(size_t hero, char key) {
    auto& input = dynamic_cast<PlayerInput&>(*heroes.at(hero)->Input);
    const auto command = commands.find(key);
    if (command == commands.end()) return input.ForceSetMoveDir({key == '>' ? 1 : key == '<' ? -1 : 0, 0});
    input.OnInputCmdChange(0, command->second, true, {});
    // A key pressed in frame 40 is released by Step in frame 43, before that frame runs.
    held.push_back({bench.frame + 3, hero, command->second});
  }

  std::string Step() {
    for (const Held& one : held) {
      if (one.until == bench.frame)
        dynamic_cast<PlayerInput&>(*heroes.at(one.hero)->Input).OnInputCmdChange(0, one.command, false, {});
    }
    std::erase_if(held, [&](const Held& one) { return one.until <= bench.frame; });
    // Done before each frame, so that actors which joined during the last one are hidden too.
    if (!watcher.seesAndHears) HideActors(*bench.battle);
    bench.Frame();
    return StateOf(*bench.battle);
  }

  // Declared before the other members, so it is destroyed after the heroes, sounds and effects
  // that live in its battle.
  BattleBench bench{7};
  std::vector<Ptr<PlayerObj>> heroes;
  Ptr<PlayerObj> boss;

 private:
  struct Held {
    int until;
    size_t hero;
    InputCmd command;
  };

  static inline const std::map<char, InputCmd> commands = {
      {'a', InputCmd::Attack}, {'s', InputCmd::Skill}, {'j', InputCmd::Jump}, {'d', InputCmd::Dash}};

  const Watcher watcher;
  std::optional<OnlineBattle> online;
  std::optional<BattleSounds> sounds;
  std::optional<BattleEffects> effects;
  std::vector<Held> held;
};

struct Result {
  std::vector<std::string> states;
  bool isWon;
};

Result Play(const std::vector<Keys>& played, Watcher watcher) {
  StormFight fight(played.size(), watcher);
  Result result;
  while (!fight.IsOver() && fight.bench.frame < longest) {
    // The keys of all heroes for this frame are given before the one Step that runs it.
    for (size_t hero = 0; hero < played.size(); ++hero) {
      if (const auto key = played[hero].find(fight.bench.frame); key != played[hero].end()) fight.Do(hero, key->second);
    }
    result.states.push_back(fight.Step());
  }
  EXPECT_TRUE(fight.IsOver());
  result.isWon = !fight.IsLost();
  return result;
}

// Somebody who goes where the storm is, strikes, and sometimes gets out of its way; or who hardly defends himself.
std::vector<Keys> PlayAnew(size_t heroCount, bool shouldWin) {
  // The first seed whose fight ends as wished supplies the keys. The standard fixes the numbers of
  // mt19937 but not those of the distributions, hence the plain remainders below.
  for (unsigned seed = 1; seed < 200; ++seed) {
    std::mt19937 chance(seed);
    std::vector<Keys> keys(heroCount);
    StormFight fight(heroCount, {});
    while (!fight.IsOver() && fight.bench.frame < longest) {
      for (size_t i = 0; i < heroCount && fight.bench.frame % 8 == 0; ++i) {
        const Fp way = fight.boss->PositionFp().x - fight.heroes[i]->PositionFp().x;
        const std::string action = fight.boss->ActionMgr->CurrentActionName();
        // When losing is wanted, 11 of 12 draws do nothing. Otherwise one blow in five is a skill.
        char key = !shouldWin && chance() % 12 != 0 ? '.' : chance() % 5 == 0 ? 's' : 'a';
        // Walking replaces the blow when the boss is more than 2 away: boss at 6 and hero at 1
        // give 5, so to the right.
        if (MathFp::abs(way) > Fp(2)) key = way > 0 ? '>' : '<';
        else if (keys[i].empty() || strchr("<>", keys[i].rbegin()->second) != nullptr) key = '.';
        // Comes last because getting out of the way outranks all else. Of three draws, two dash
        // and one jumps.
        if (shouldWin && (action == "gather" || action == "sweep") && chance() % 2 == 0) key = "djd"[chance() % 3];
        keys[i][fight.bench.frame] = key;
        fight.Do(i, key);
      }
      fight.Step();
    }
    // A fight cut off by the frame limit fits neither wish, so the next seed is tried.
    if (fight.IsOver() && fight.IsLost() != shouldWin) return keys;
  }
  ADD_FAILURE() << "nobody can " << (shouldWin ? "win" : "lose");
  return {};
}

// Each line is what one of the heroes did. After a change of the rules or the sample, ACCEPT=1 plays anew.
std::vector<Keys> Recorded(const std::string& name, size_t heroCount, bool shouldWin) {
  const std::string path = TEST_DATA "/storm_" + name + ".txt";
  if (std::getenv("ACCEPT") != nullptr) {
    // The block closes the file, which writes it out before it is read again below.
    std::ofstream file(path);
    for (const Keys& keys : PlayAnew(heroCount, shouldWin)) {
      for (const auto& [frame, key] : keys) file << frame << key << ' ';
      file << '\n';
    }
  }
  std::vector<Keys> played;
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) {
    Keys& keys = played.emplace_back();
    std::istringstream words(line);
    char key;
    // Reading the number stops at the key, so "40> 52." yields 40 with > and 52 with a dot.
    for (int frame; words >> frame >> key;) keys[frame] = key;
  }
  return played;
}

void ExpectEqual(const Result& one, const Result& other) {
  ASSERT_EQ(one.states.size(), other.states.size());
  for (size_t frame = 0; frame < one.states.size(); ++frame)
    ASSERT_EQ(one.states[frame], other.states[frame]) << "in frame " << frame;
}

TEST(Storm, IsBeatenOrBeatsWhetherSeenOrNot) {
  for (const bool isWon : {true, false}) {
    const std::vector<Keys> played = Recorded(isWon ? "won" : "lost", 1, isWon);
    const Result seen = Play(played, {.seesAndHears = true});
    EXPECT_EQ(seen.isWon, isWon);
    // The number is that of the storm constant and has to change along with it.
    const auto splits = [](const std::string& state) { return state.find("353201 split") != state.npos; };
    EXPECT_TRUE(!isWon || std::any_of(seen.states.begin(), seen.states.end(), splits))
        << "that's what it does when it is hurt";
    ExpectEqual(seen, Play(played, {}));
  }
}

TEST(Storm, DoesTheSameForBothWhoFightIt) {
  const std::vector<Keys> played = Recorded("together", 2, true);
  const Result first = Play(played, {.seesAndHears = true, .own = 0});
  EXPECT_TRUE(first.isWon);
  ExpectEqual(first, Play(played, {.seesAndHears = true, .own = 1}));
}

}  // namespace
}  // namespace zarn
