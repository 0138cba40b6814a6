/*
 * Plays one scripted battle of 600 frames several times over and demands the same state text in
 * every frame. PlayOnce feeds the tables of presses and turns into the hero's input and gathers
 * one StateOf per frame. The test then varies what must not matter: whether the actors are seen,
 * whether sounds and effects are there, which locale is set. A sample of the frames is also held
 * against a stored file.
 */
#include <fstream>
#include <optional>
#include <sstream>

#include "app/battle/battle_effects.h"
#include "app/battle/battle_sounds.h"
#include "app/battle/bench.h"
#include "app/battle/core/battle_state.h"
#include "app/battle/player/player_input.h"
#include "engine/german_locale.h"

// The same commands lead to the same battle, bit for bit, whatever machine, build or language it is played with.

namespace zarn {
namespace {

struct Press {
  int frame;
  InputCmd command;
  bool isDown;
};
// PlayOnce scans the whole table in each frame, so the order of the rows matters only among
// presses of the same frame.
constexpr Press presses[] = {
    {40, InputCmd::Attack, true},   {43, InputCmd::Attack, false},  {60, InputCmd::Attack, true},
    {63, InputCmd::Attack, false},  {100, InputCmd::Skill, true},   {102, InputCmd::Skill, false},
    {150, InputCmd::Jump, true},    {152, InputCmd::Jump, false},   {165, InputCmd::Attack, true},
    {168, InputCmd::Attack, false}, {230, InputCmd::Dash, true},    {233, InputCmd::Dash, false},
    {260, InputCmd::Attack, true},  {300, InputCmd::Attack, false}, {340, InputCmd::Attack, true},
    {344, InputCmd::Attack, false}, {360, InputCmd::Attack, true},  {364, InputCmd::Attack, false},
    {420, InputCmd::Skill, true},   {421, InputCmd::Skill, false},
};
// A direction is set only in its own frame, so a walk needs a later row with 0 to end it: {5, 1}
// is ended by {38, 0}.
constexpr struct {
  int frame;
  int x;
} turns[] = {{5, 1}, {38, 0}, {180, -1}, {220, 0}, {235, 1}, {280, 0}, {320, -1}, {338, 0}, {470, 1}, {500, 0}};
constexpr int frames = 600;

std::vector<std::string> PlayOnce(bool isSeen, bool hasSoundAndEffects = false) {
  BattleBench bench(7);
  // Nothing below drives these two. They take part by existing while the frames run, and the
  // counts at the end prove that they did.
  const std::optional<BattleSounds> sounds = hasSoundAndEffects ? std::make_optional<BattleSounds>() : std::nullopt;
  const std::optional<BattleEffects> effects = hasSoundAndEffects ? std::make_optional<BattleEffects>() : std::nullopt;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.Monster(3);
  bench.Monster(-2);
  bench.battle->CreateNpc(900002, "Brute", 5, Fp::Point05);
  bench.battle->BattleStart();
  auto& input = dynamic_cast<PlayerInput&>(*hero->Input);
  std::vector<std::string> states;
  for (int frame = 0; frame < frames; ++frame) {
    for (const Press& press : presses) {
      if (press.frame == frame) input.OnInputCmdChange(0, press.command, press.isDown, {});
    }
    for (const auto& turn : turns) {
      if (turn.frame == frame) input.ForceSetMoveDir({turn.x, 0});
    }
    if (!isSeen) HideActors(*bench.battle);
    bench.Frame();
    states.push_back(StateOf(*bench.battle));
  }
  bench.TakeLog();
  // Without these lower bounds a play in which no sound or effect began would pass the comparison
  // as well.
  if (sounds) EXPECT_GT(sounds->Begun(), 20);
  if (effects) EXPECT_GT(effects->Taken(), 5);
  return states;
}

void ExpectEqual(const std::vector<std::string>& states, const std::vector<std::string>& others) {
  for (int frame = 0; frame < frames; ++frame) {
    const auto i = static_cast<size_t>(frame);
    // Stops at the first frame that differs, as the later ones would mostly differ because of it.
    // ASSERT leaves only this function, so the test goes on to its next comparison.
    ASSERT_EQ(states[i], others[i]) << "in frame " << frame;
  }
}

TEST(RepeatedPlay, IsTheSameBitForBit) {
  const std::vector<std::string> states = PlayOnce(true);
  ExpectEqual(states, PlayOnce(true));
  ExpectEqual(states, PlayOnce(false));
  ExpectEqual(states, PlayOnce(true, true));
  {
    const GermanLocale german;
    ExpectEqual(states, PlayOnce(true));
  }

  // Other builds compare themselves with the file. After a change of the rules or the sample, ACCEPT=1 writes it anew.
  std::string found;
  // Takes frames 29, 59 and so on up to 599, which makes 20 samples.
  for (size_t frame = 29; frame < states.size(); frame += 30)
    found += "frame " + std::to_string(frame) + "\n" + states[frame];
  constexpr const char* path = TEST_DATA "/repeated_play.txt";
  // The temporary stream is closed at the end of this statement, so the text is on disk before it
  // is read back below.
  if (std::getenv("ACCEPT") != nullptr) std::ofstream(path) << found;
  std::ostringstream known;
  // If the file can't be opened, nothing is copied and the comparison fails against an empty text.
  known << std::ifstream(path).rdbuf();
  EXPECT_EQ(found, known.str()) << "if the new play is right: ACCEPT=1 ./test app/battle/sample";
}

}  // namespace
}  // namespace zarn
