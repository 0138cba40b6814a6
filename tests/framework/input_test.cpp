/*
 * Checks that reasons for locking input add up as bit flags, and that listeners hear the whole set
 * after each call, changed or not.
 */
#include "engine/bench.h"
#include "framework/input/input_manager.h"

namespace zarn::Moxa::Input {
namespace {

TEST(InputLock, CollectsReasons) {
  Bench bench;
  const auto manager = GameObject::Create()->AddComponent<InputManager>();
  manager->Init();
  manager->OnLockFlagsChanged.Add([](LockFlag flags) { Bench::Note(std::to_string(static_cast<int>(flags))); });
  manager->SetLockFlag(LockFlag::Cinema, true);
  manager->SetLockFlag(LockFlag::Cinema, true);
  manager->OnRestLoading(true);
  // A combined question needs every bit set, so asking for none is true.
  EXPECT_TRUE(manager->GetLockFlag(LockFlag::Cinema | LockFlag::NetworkLoading));
  EXPECT_FALSE(manager->GetLockFlag(LockFlag::Cinema | LockFlag::Dialog));
  EXPECT_TRUE(manager->GetLockFlag(LockFlag::None));
  manager->SetLockFlag(LockFlag::Cinema, false);
  EXPECT_TRUE(manager->Lock());
  manager->OnRestLoading(false);
  manager->OnRestLoading(false);
  EXPECT_FALSE(manager->Lock());
  // Cinema is 64 and loading 4: on, on again, 64 + 4 = 68, then 4 is left, then 0 twice.
  EXPECT_EQ(Bench::TakeNotes(), "64 64 68 4 0 0");
}

}  // namespace
}  // namespace zarn::Moxa::Input
