/*
 * Checks how a player's commands are remembered, blocked and replaced, and how held ones end when
 * a device goes away. The first group of tests feeds events straight into the input and moves the
 * player's clock by hand, so time stamps are exact and no battle is needed. The second group
 * drives pads, keys and window focus through the input managers, and reads the result from the
 * same command states.
 */
#include <gtest/gtest.h>

#include "app/battle/player/player_input.h"
#include "app/battle/player/player_obj.h"
#include "app/input/manager_fixture.h"

namespace zarn {
namespace {

// The player comes before the input, which is built with its address; members are made in this
// order.
class PlayerInputTest : public testing::Test {
 protected:
  void Press(InputCmd command, Fp2 dir = {}) { input.OnInputCmdChange(0, command, true, dir); }
  void Lift(InputCmd command) { input.OnInputCmdChange(0, command, false, {}); }

  PlayerObj player;
  PlayerInput input{&player, 0};
};

TEST_F(PlayerInputTest, CommandsAreRemembered) {
  EXPECT_FALSE(input.GetCmdStatus(InputCmd::Attack));
  player.Time = 2;
  Press(InputCmd::Attack, {1, 0});
  player.Time = 3;
  Lift(InputCmd::Attack);
  // The first argument is the player's index. This input was made for 0, so a press for 1 must
  // leave no trace.
  input.OnInputCmdChange(1, InputCmd::Jump, true, {});

  const Ptr<InputCmdState> attack = input.GetCmdStatus(InputCmd::Attack);
  ASSERT_TRUE(attack);
  EXPECT_FALSE(attack->Pressing);
  EXPECT_EQ(attack->LastPressTimeStamp, 2);
  EXPECT_EQ(attack->LastUnpressTimeStamp, 3);
  EXPECT_EQ(attack->LastStartPressingDir, Fp2(1, 0));
  EXPECT_FALSE(input.GetCmdStatus(InputCmd::Jump)) << "of another player";
}

TEST_F(PlayerInputTest, TheHistoryKeepsTheNewerHalf) {
  // Presses at times 0 to 64 without a release in between. The 65th entry makes the list drop its
  // 32 oldest, and 65 - 32 = 33 remain.
  for (int i = 0; i < 65; ++i) {
    player.Time = i;
    Press(InputCmd::Attack);
  }
  EXPECT_EQ(input.m_histList.size(), 33u);
  std::array<InputCmdHistory, 4> history;
  // Entries come newest first, and the span includes its border: at time 64 a span of 2 gives 64,
  // 63 and 62.
  ASSERT_EQ(input.GetCmdHistory(2, history), 3);
  EXPECT_EQ(history[0].LastPressTimeStamp, 64);
  EXPECT_EQ(history[2].LastPressTimeStamp, 62);
  // A search without a result answers with an entry whose command is None.
  EXPECT_EQ(input.GetLastestCmdHistory(false, 99).Cmd, InputCmd::None);
}

TEST_F(PlayerInputTest, BlockedCommandsStartNothing) {
  // Blocks are kept for each source, so a command is free again only when the last source has let
  // go.
  input.AddInputCmdBlock(InputCmd::Attack, static_cast<InputCmdBlockSource>(1));
  input.AddInputCmdBlock(InputCmd::Attack, static_cast<InputCmdBlockSource>(2));
  Press(InputCmd::Attack);
  EXPECT_FALSE(input.GetCmdStatus(InputCmd::Attack));
  input.RemoveInputCmdBlock(InputCmd::Attack, static_cast<InputCmdBlockSource>(1));
  EXPECT_TRUE(input.IsInputCmdBlock(InputCmd::Attack)) << "another source still does it";
  input.RemoveInputCmdBlock(InputCmd::Attack, static_cast<InputCmdBlockSource>(2));
  // A new press is needed, because the one made during the block left no state behind.
  Press(InputCmd::Attack);
  EXPECT_TRUE(input.GetCmdStatus(InputCmd::Attack));
}

TEST_F(PlayerInputTest, ADirectionHeldDuringABlockCountsAfterIt) {
  const auto source = static_cast<InputCmdBlockSource>(1);
  input.AddInputCmdBlock(InputCmd::Move, source);
  // During a block the new direction is stored but the old one stays in force. It takes over when
  // the block is removed, without another event: first from (0,0) to (1,0), then from (1,0) to
  // (-1,0).
  input.OnInputDirChange(0, InputCmd::Move, {1, 0});  // before any step
  EXPECT_EQ(input.GetMoveDirSimple(), Fp2());
  input.RemoveInputCmdBlock(InputCmd::Move, source);
  EXPECT_EQ(input.GetMoveDirSimple(), Fp2(1, 0));
  input.AddInputCmdBlock(InputCmd::Move, source);
  input.OnInputDirChange(0, InputCmd::Move, {-1, 0});
  EXPECT_EQ(input.GetMoveDirSimple(), Fp2(1, 0));
  input.RemoveInputCmdBlock(InputCmd::Move, source);
  EXPECT_EQ(input.GetMoveDirSimple(), Fp2(-1, 0));
  input.ForceSetMoveDir({0, 1});
  EXPECT_EQ(input.GetMoveDirSimple(), Fp2(0, 1));
}

TEST_F(PlayerInputTest, OneKeyStandsForSeveral) {
  auto replace = MakeRef<PlayerInputSpecialKeyReplace>();
  replace->SpecialCmd = InputCmd::CustomUse1;
  // The second value is a delay: Jump counts at once, Attack half a second after the key.
  replace->DestCmds = {{InputCmd::Jump, 0}, {InputCmd::Attack, Fp::Point5}};
  input.SpecialKeyReplaces.push_back(replace);

  player.Time = 10;
  Press(InputCmd::CustomUse1);
  EXPECT_EQ(input.GetCmdStatus(InputCmd::Jump)->LastPressTimeStamp, 10);
  EXPECT_FALSE(input.GetCmdStatus(InputCmd::Attack)) << "not yet";
  // At 10.6 the delayed press is running. Its stamp is 10.5, when it was due, not when somebody
  // asked. Nothing is updated in between, so the state follows from the player's clock at the time
  // of the call.
  player.Time += Fp::Point5 + Fp::Point1;
  const Ptr<InputCmdState> attack = input.GetCmdStatus(InputCmd::Attack);
  ASSERT_TRUE(attack);
  EXPECT_TRUE(attack->Pressing);
  EXPECT_EQ(attack->LastPressTimeStamp, 10 + Fp::Point5);
  player.Time = 11;
  EXPECT_FALSE(input.GetCmdStatus(InputCmd::Attack)) << "no longer";
}

// ---- Devices that go away

class HeldAttack : public InputManagers {
 protected:
  HeldAttack() { input.Init(); }
  // False both when there is no state and when the state says released.
  bool IsPressing() {
    const Ptr<InputCmdState> attack = input.GetCmdStatus(InputCmd::Attack);
    return attack && attack->Pressing;
  }

  PlayerObj player;
  PlayerInput input{&player, 0};
};

TEST_F(HeldAttack, EndsWhenItsPadIsPulledOut) {
  const auto pad = PlugIn();
  Set(pad, "B", true);
  pad->SetAxis(0, 1);
  EXPECT_EQ(Frame(), "Move(1,0) Attack+");
  EXPECT_TRUE(IsPressing());
  package->Disconnect(pad);
  // Pulling the pad must send a release and a centred stick, or the hero would go on walking and
  // attacking.
  EXPECT_EQ(Frame(), "Move(0,0) Attack-");
  EXPECT_FALSE(IsPressing());
  EXPECT_EQ(input.GetMoveDirSimple(), Fp2());
  package->Connect(pad);  // still held
  Frame(2);
  Set(pad, "B", false);
  Frame(2);
  EXPECT_FALSE(IsPressing());
}

TEST_F(HeldAttack, EndsWhenTheWindowLosesFocus) {
  Push(Plexin::KeyCode::J);
  EXPECT_TRUE(IsPressing());
  manager->OnApplicationFocus(false);
  // Checked without a frame in between: the loss of focus itself has to release the key.
  EXPECT_FALSE(IsPressing());
  Frame(3);
  manager->OnApplicationFocus(true);
  Frame(3);
  EXPECT_FALSE(IsPressing()) << "it must be pressed again";
  // The key was down all along, so a release has to come before the next press can count.
  Push(Plexin::KeyCode::J, false);
  Push(Plexin::KeyCode::J);
  EXPECT_TRUE(IsPressing());
}

}  // namespace
}  // namespace zarn
