/*
 * Checks how force fields become moves of the actors that the battle lists. Each case creates a
 * field before the caster, updates the manager and compares the move gathered by the one actor. A
 * field acts once and is taken back at the next frame's beginning, so all cases can share a
 * manager.
 */
#include "app/battle/buff/force_field.h"

#include "app/battle/action/items/state_items.h"
#include "app/battle/action/performer.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"

namespace zarn {
namespace {

using Dir = ActorForceFieldDirType;

// A field of a caster at (10, 0), from 1 to 3 before it, and an actor of 1 by 2.
TEST_F(ActionTest, FieldsPushWhoStandsInThem) {
  const auto battle = MakeRef<BattleBase>();
  battle->PlayerObjMgr = MakeOwn<PlayerObjMgr>(battle);
  ForceFieldMgr fields(battle);
  const auto caster = MakeRef<Performer>(""), actor = MakeRef<Performer>("");
  caster->SetPositionFp({10, 0});
  battle->PlayerObjMgr->ActorList = {actor};

  const Fp half = Fp::Point5;
  // For the edge case the field covers 11 to 13 and the actor at 12 begins at 11.5. However strong
  // the push, it moves 13 - 11.5 + 0.01 = 1.51, just clear of the field.
  const struct {
    const char* what;
    Fp face, x;
    Dir dir;
    Fp strength;
    Fp2 push;
  } cases[] = {
      {"the way the caster faces", 1, 12, Dir::direction, half, {half, 0}},
      {"mirrored", -1, 8, Dir::direction, half, {-half, 0}},
      {"behind the caster", -1, 12, Dir::direction, half, {}},
      {"no further than its edge", 1, 12, Dir::direction, 100, {Fp(13) - Fp(23) / 2 + Fp::Point01, 0}},
      {"to its middle", 1, 11, Dir::attract, half, {half, half}},
      {"too weak", 1, 12, Dir::direction, Fp::Point01, {}},
      {"a caster without parameters", 1, 12, Dir::paramSet, half, {}},
  };
  for (const auto& c : cases) {
    const auto conf = MakeRef<ActionForceField>();
    conf->Area->Min = {1, 0}, conf->Area->Max = {3, 2};
    conf->Dir = c.dir;
    conf->Strength = conf->StrengthY = c.strength;
    caster->SetDirFp(c.face);
    // Starts a new frame, so that moves of the case before are not counted.
    actor->ActorPosition->FrameStart(1);
    actor->SetPositionFp({c.x, 0});
    fields.CreateForceField(conf, caster, nullptr);
    fields.OnUpdate(1);
    EXPECT_EQ(actor->ActorPosition->UnAppliedAccumulatedMoveInCurFrame(), c.push) << c.what;
    fields.OnUpdate(1);  // done once
    EXPECT_EQ(actor->ActorPosition->UnAppliedAccumulatedMoveInCurFrame(), c.push) << c.what;
    fields.OnFrameBegin();
  }
  EXPECT_TRUE(fields.FFList.empty());
  // Seven fields were created one after the other, yet a single object lies in the store.
  EXPECT_EQ(fields.m_FFRecycle.Count(), 1) << "used again and again";
  battle->PlayerObjMgr->ActorList.clear();
}

}  // namespace
}  // namespace zarn
