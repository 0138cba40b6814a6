/*
 * Tests how a Mapper listens for the next element pressed and writes it into a controller map as a
 * binding. Start() names the action and the map; each bench step then lets the mapper look at the
 * devices, until it has mapped something, runs out of time or loses its controller. Its events
 * leave notes, so a test reads what happened as one text, such as "K stopped".
 */
#include "engine/input/input_fixture.h"

namespace zarn::Plexin {
namespace {

class Mapping : public Inputs {
 protected:
  void SetUp() override {
    mapper.InputMapped.Add([](const Binding& binding) { Bench::Note(binding.elementName); });
    mapper.Stopped.Add([] { Bench::Note("stopped"); });
  }
  Ref<ControllerMap> Keys() const { return player->GetMap(package->keyboard(), 0, 0); }
  // Press and release get a step each, so the mapper sees the key go down and come up in separate
  // frames.
  std::string Tap(KeyCode key) {
    Press(key);
    bench.Step();
    Press(key, false);
    bench.Step();
    return Bench::TakeNotes();
  }

  Mapper mapper;
};

TEST_F(Mapping, TakesWhatIsPressedNext) {
  Press(KeyCode::Return);  // it opened the screen, and is still held
  bench.Step();
  const int old = Keys()->BindingsOf(Attack)[0].id;
  ASSERT_TRUE(mapper.Start({.actionId = Attack, .controllerMap = Keys(), .replacedBinding = old}));
  bench.Step(3);
  Press(KeyCode::Return, false);
  bench.Step();
  EXPECT_EQ(Bench::TakeNotes(), "");
  // Asked for each candidate even though it is set after Start(). The refused Escape does not end
  // the listening, so K is still taken.
  mapper.isElementAllowed = [](const Mapper::Candidate& one) { return one.keyCode != KeyCode::Escape; };
  EXPECT_EQ(Tap(KeyCode::Escape), "");
  EXPECT_EQ(Tap(KeyCode::K), "K stopped");
  EXPECT_EQ(Keys()->Find(old), nullptr);
  EXPECT_EQ(Keys()->BindingsOf(Attack)[0].keyCode, KeyCode::K);
  EXPECT_EQ(mapper.status(), Mapper::Status::Idle);
  EXPECT_EQ(Tap(KeyCode::L), "");
}

TEST_F(Mapping, AsksWhenAnElementIsInUse) {
  // The handler reads this by reference, so changing it changes the next answer. After Ignore the
  // mapper goes on listening; after Add, Space serves Jump and Attack, which then has J and Space.
  ConflictAnswer answer = ConflictAnswer::Ignore;
  mapper.ConflictFound = [&](const Binding& wanted, const List<Binding>& others) {
    EXPECT_EQ(wanted.actionId, Attack);
    EXPECT_EQ(others.Count(), 1);
    EXPECT_EQ(others[0].actionId, Jump);
    return answer;
  };
  mapper.Start({.actionId = Attack, .controllerMap = Keys()});
  EXPECT_EQ(Tap(KeyCode::Space), "");
  answer = ConflictAnswer::Add;
  EXPECT_EQ(Tap(KeyCode::Space), "Space stopped");
  EXPECT_EQ(Keys()->BindingsOf(Jump).Count(), 1);
  EXPECT_EQ(Keys()->BindingsOf(Attack).Count(), 2);
}

TEST_F(Mapping, KnowsTheHalvesOfAxes) {
  const auto pad = PlugIn();
  const auto map = player->GetMap(pad, 0, 0);
  mapper.Start({.actionId = MoveX, .controllerMap = map, .actionRange = AxisRange::Negative});
  // A push of 0.3 is too weak to be taken; the full push down on the next frame is.
  pad->SetAxis(3, 0.3f);
  bench.Step();
  pad->SetAxis(3, -1);
  bench.Step();
  EXPECT_EQ(Bench::TakeNotes(), "Right Stick Down stopped");
  bench.Step();
  EXPECT_EQ(player->GetAxis(MoveX), -1);
}

TEST_F(Mapping, EndsWithTheTimeAndWithItsController) {
  mapper.options.timeout = 0.5f;
  mapper.Start({.actionId = Attack, .controllerMap = Keys()});
  // A step is 0.02 s: 20 of them use 0.4 of the 0.5 s, and 6 more pass the end.
  bench.Step(20);
  EXPECT_NEAR(mapper.timeRemaining(), 0.1f, 0.01f);
  bench.Step(6);
  EXPECT_EQ(Bench::TakeNotes(), "stopped");
  const auto pad = PlugIn();
  const auto map = player->GetMap(pad, 0, 0);
  mapper.Start({.actionId = Attack, .controllerMap = map});
  package->Disconnect(pad);
  bench.Step();
  EXPECT_EQ(Bench::TakeNotes(), "stopped");
  EXPECT_FALSE(mapper.Start({.actionId = Attack, .controllerMap = map}));
}

}  // namespace
}  // namespace zarn::Plexin
