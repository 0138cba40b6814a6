/*
 * Checks the items an action carries along its time: scripts, buffs, motions, speeds, switches,
 * collisions, rays and states. The first tests ask the timing classes directly; the others mostly
 * author an action as JSON, start it on a Performer, let frames pass and read the actor's
 * managers. Some tests fill shared places such as the resource manager, the buff configurations or
 * the current battle, and empty them again at their end. Errors that a test provokes on purpose
 * are taken out of `world`.
 */
#include "app/battle/action/performer.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/hit_data_simulate.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

using Lines = std::vector<std::string>;

// ---- When

TEST(ActionTimingTest, EmissionsOfAWindow) {
  // `start`, `end` and `interval` describe the item, `from` and `to` the frame. `times` lists the
  // expected moments as time#index, each followed by a space.
  struct Case {
    Fp start, end, interval, from, to;
    std::string times;
  };
  const Fp tenth = Fp::Point1;
  // With an interval of 0.3 the fifth moment is 4 * 0.3 = 1.2, past the end at 1. The frame from
  // 0.95 to 1.3 still emits it because that frame begins inside the window; the one from 1.05
  // begins after the end and emits nothing.
  for (const Case& c : {
           Case{0, 0, -1, 0, tenth, "0#0 "},                        // at the first moment
           Case{0, 0, -1, tenth, tenth * 2, ""},                    // once only
           Case{0, 1, 0, 0, tenth, "0#0 "},                         // no interval: not repeated
           Case{0, 1, tenth * 3, 0, tenth * 4, "0#0 0.3#1 "},
           Case{0, 1, tenth * 3, tenth * 95 / 10, tenth * 13, "1.2#4 "},  // the window with the end counts whole
           Case{0, 1, tenth * 3, tenth * 105 / 10, tenth * 14, ""},
           Case{1, 2, tenth, 0, tenth * 9, ""},
       }) {
    ActionLogicTimeConfig config;
    config.Start = c.start, config.End = c.end, config.Interval = c.interval;
    EmissionSchedule schedule(config, {.StartTime = c.from, .EndTime = c.to});
    std::string times;
    for (ActionLogicTimeIntervalAndIndexPair moment; schedule.Next(moment);) {
      // One decimal place hides the small rounding of fixed-point tenths.
      times += Format("{0:0.#}#{1} ", static_cast<double>(moment.Time), moment.Index);
    }
    EXPECT_EQ(times, c.times) << c.interval.ToString() << " from " << c.from.ToString();
  }
}

TEST(ActionTimingTest, ItemsTellWhetherTheyAreDue) {
  ActionTurn once;
  EXPECT_TRUE(once.CheckActionTimeTriggerer(0, Fp::Point02));  // the first moment belongs to the first frame
  EXPECT_FALSE(once.CheckActionTimeTriggerer(Fp::Point001, Fp::Point02));
  // After the first moment a frame includes its end but not its start. Of two frames that meet at
  // 0.5 just the earlier one triggers, so nothing happens twice.
  once.SetTimeTrigger(Fp::Point5);
  EXPECT_TRUE(once.CheckActionTimeTriggerer(Fp::Point3, Fp::Point5));
  EXPECT_FALSE(once.CheckActionTimeTriggerer(Fp::Point5, Fp::Point5));

  ActionOverridePhysics range;
  range.TimeRange = {0, 1};
  EXPECT_TRUE(range.CheckActionTimeTriggerer(0));
  // A range without length doesn't contain even its own moment. The check for a whole frame finds
  // it nevertheless, as 0.2 lies between 0.1 and 0.3. A range that ends before it starts is not
  // found at all.
  range.TimeRange = {Fp::Point2, Fp::Point2};
  EXPECT_FALSE(range.CheckActionTimeTriggerer(Fp::Point2));
  EXPECT_TRUE(range.CheckActionTimeTiiggererWithContainingCheck(Fp::Point1, Fp::Point3));
  range.TimeRange = {Fp::Point5, Fp::Point3};
  EXPECT_FALSE(range.CheckActionTimeTiiggererWithContainingCheck(Fp::Point1, 1));
}

// Over frames of any length everything happens exactly once.
TEST_F(ActionTest, ItemsActOnceInWhateverFrames) {
  // Frame lengths in milliseconds. None but 20 divides the second evenly, so the moments fall at
  // varying places inside the frames.
  for (const int length : {3, 7, 20, 33, 90}) {
    Performer actor(R"({Name: "a", TotalDuration: 1, NextAction: "stand", ScriptCalls: [
      {TimeConfig: {Start: 0}, Call: {Function: "first"}},
      {TimeConfig: {Start: 0.4, End: 0.7, Interval: 0.1}, Call: {Function: "tick"}},
      {TimeConfig: {StartType: "Other", NonTimeType: "TimeEnd"}, Call: {Function: "last"}}]})");
    actor.Start("a");
    DeltaTimeAndScale time;
    // UpdateLogic is called directly, because the length of a frame is what varies here.
    time.SetRealTimeAndScale(Fp(length) / 1000, 1);
    while (actor.ActionMgr->CurrentActionName() == "a") actor.UpdateLogic(time);
    // Ticks are due at 0.4, 0.5 and 0.6, and perhaps at 0.7. That makes five or six calls with
    // `first` and `last`; in a list of six, index 4 is the fourth tick.
    Lines calls = actor.TakeCalls();
    // The last tick stands on the end of the range; frames that end there see it or don't.
    if (calls.size() == 6) calls.erase(calls.begin() + 4);
    EXPECT_EQ(calls, (Lines{"first", "tick", "tick", "tick", "last"})) << length;
  }
}

// ---- Data

TEST_F(ActionTest, ActionsAreReadWithTheirDefaults) {
  // An empty hit still gets its parts, such as the tick range, the victim's data and a hit box, so
  // code may use them without asking. A parameter takes either a plain value, like the 7 of
  // RoleId, or an object with `expr`, which is calculated: 1 + 2 gives 3.
  Performer actor(R"({Name: "a", HitDataList: [{}],
    AddRoles: [{DuplicateEx: {expr: "1 + 2"}, RoleId: 7, TagV: "x"}]})");
  const GameActionLogic& action = *actor.group->FindAction("a");
  EXPECT_EQ(action.TotalDuration, -1);
  const ActionHitData& hit = *action.HitDataList[0];
  EXPECT_EQ(hit.TickRange->HitInterval, -1);
  EXPECT_EQ(hit.Victim->DamageMultiply, 1);
  EXPECT_TRUE(hit.HitBox);
  AddRoleData& role = *action.AddRoles[0];
  EXPECT_EQ(role.DuplicateEx.Evaluate(), 3);
  EXPECT_EQ(role.RoleId.Evaluate(), 7);
  EXPECT_EQ(role.TagV.Evaluate(), "x");
  EXPECT_EQ(role.DamageScaleV.Evaluate(), 1);
  // Reading is strict: a field that doesn't exist is an error and not ignored, and so is an
  // unknown `$type` deep inside an item.
  EXPECT_THROW(Performer::ReadGroup(R"({Name: "a", Duration: 1})"), DataError);
  EXPECT_THROW(Performer::ReadGroup(R"({HitAudios: [{ConditionGroup: {Conditions: [{$type: "None"}]}}]})"), DataError);
}

TEST(ActionItemsTest, HitsOutsideActionsNeedOnlyWhatMatters) {
  DataReader reader("hits");
  const auto hits = reader.Create<HitDataSimulateAsset>(Json::Parse("{HitDatatList: [{Id: 'beam'}]}", Json::Mode::Lenient));
  // After loading, a hit that was given nothing but an Id has its victim's data with the neutral
  // factor 1.
  hits->OnLoaded();
  EXPECT_EQ(hits->HitDatatList[0]->Victim->DamageMultiply, Fp::One);
}

// The first rebuild numbers the hits in their order. Later ones keep those numbers unless they are
// forced with true, and then the new ones lie above both old ones. A clone begins at 0 instead of
// sharing the id of its source.
TEST_F(ActionTest, HitsHaveIdsOfTheirOwnOnlyOnce) {
  const auto group = Performer::ReadGroup(R"({Name: "a", HitDataList: [{}, {}]})");
  const Ptr<GameActionLogic> action = group->FindAction("a");
  action->RebuildCacheConfigAtLoading();
  const uint32_t first = action->HitDataList[0]->UniqueIdGen;
  action->RebuildCacheConfigAtLoading();
  EXPECT_EQ(action->HitDataList[0]->UniqueIdGen, first);
  EXPECT_EQ(action->HitDataList[1]->UniqueIdGen, first + 1);
  action->RebuildCacheConfigAtLoading(true);
  EXPECT_GT(action->HitDataList[0]->UniqueIdGen, first + 1);
  EXPECT_EQ(action->HitDataList[0]->Clone()->UniqueIdGen, 0u);
}

// Clone has to copy the nested objects too. Were a time, a motion or the victim's data shared, a
// change to the copy would reach the authored action and with it whoever else uses it.
TEST_F(ActionTest, CopiesHavePartsOfTheirOwn) {
  const auto group = Performer::ReadGroup(R"({Name: "a", AddRoles: [{ExtParams: [{Name: "x", Value: 1}]}],
    AddMotions: [{Motion: {DurationEx: 2}}], HitDataList: [{Victim: {RandomActions: ["b"]}, ExcludeTags: ["c"]}]})");
  const GameActionLogic& action = *group->FindAction("a");
  const Ref<AddRoleData> role = action.AddRoles[0], otherRole = role->Clone();
  otherRole->ExtParams[0]->Value.Set(2);
  otherRole->TimeConfig->Start = 3;
  EXPECT_EQ(role->ExtParams[0]->Value.Evaluate(), 1);
  EXPECT_EQ(role->TimeConfig->Start, 0);
  const Ref<ActionHitData> hit = action.HitDataList[0], otherHit = hit->Clone();
  otherHit->Victim->RandomActions.clear();
  // Still true: clearing the list of the copy hasn't touched this hit.
  EXPECT_TRUE(hit->HasPassiveAction());
  EXPECT_NE(otherHit->TickRange, hit->TickRange);
  EXPECT_NE(action.AddMotions[0]->Clone()->Motion, action.AddMotions[0]->Motion);
}

// Of two actions with one name the first is found.
TEST_F(ActionTest, NamesAreFoundOnce) {
  const auto group = Performer::ReadGroup(R"({Name: "a", TotalDuration: 1}, {Name: "a", TotalDuration: 2})");
  EXPECT_EQ(group->FindAction("a")->TotalDuration, 1);
  EXPECT_FALSE(group->FindAction("b"));
  // The lookup is remembered, including that there was no `b`. Whoever changes `_actions` or a
  // name must call ClearCache before the change shows.
  group->_actions[1]->Name = "b";
  EXPECT_FALSE(group->FindAction("b"));
  group->ClearCache();
  EXPECT_TRUE(group->FindAction("b"));
}

TEST_F(ActionTest, VariantsTakeTheActionsOfTheirSource) {
  const auto source = Performer::ReadGroup(R"({Name: "a"})"), variant = Performer::ReadGroup(R"({Name: "b"})");
  // The map belongs to a shared instance and is changed in place, so it has to be cleared at the
  // end of the test.
  auto& known = ActorResourceManager::Instance()->Retainer->ActionLogicGroupMap;
  known["source"] = source;
  known["variant"] = variant;
  const auto second = MakeRef<ActionLogicGroup>();
  // Makes a chain: `second` is a variant of `variant`, which is a variant of `source`. The lookup
  // follows it to its end and finds `a` there. The `b` in the middle is not found, since a
  // variant's own actions give way to those of its source.
  second->_varientOf = "variant";
  variant->_varientOf = "source";
  EXPECT_TRUE(second->FindAction("a"));
  EXPECT_FALSE(second->FindAction("b"));

  source->_varientOf = "variant";  // a circle: each is on its own
  // The group has already been resolved through `source`; without clearing, that earlier result
  // would hide the circle.
  variant->ClearCache();
  EXPECT_TRUE(variant->FindAction("b"));
  EXPECT_EQ(world.TakeErrors(), "Action groups are variants of each other: \n");
  known.clear();
}

// ---- What stops a frame

TEST_F(ActionTest, WhoRefusesStopsTheRest) {
  // The script `no` refuses, which ends the work on this frame: neither the next script nor the
  // tag change follows, although the latter is due at 0.005, within the first frame.
  Performer actor(R"({Name: "a", TotalDuration: 1,
    ScriptCalls: [{Call: {Function: "no"}}, {Call: {Function: "after"}}],
    ChangeActorTag: [{Time: 0.005, NewTag: "tagged"}]})");
  actor.Start("a");
  actor.Run(Performer::FrameTime);
  EXPECT_EQ(actor.TakeCalls(), Lines{"no"});
  EXPECT_EQ(actor.TagMgr->Count(), 0);
  // With the scripts skipped nobody refuses any more, and the same frame gets as far as the tag.
  actor.ActionMgr->SkipActionLogics = ActionMgrSkipLogicModule::ScriptCall;
  actor.Start("a");
  actor.Run(Performer::FrameTime);
  EXPECT_TRUE(actor.TagMgr->HasTag("tagged"));
}

// The switch is open from 0 to 1 and its tag is there from the beginning, yet ProtectTime holds it
// back until 0.3. At 0.2 the actor is still in `a`, at 0.4 it is in `b`, and the switch's script
// has run once.
TEST_F(ActionTest, SwitchesWaitForTheirTimeAndConditions) {
  Performer actor(R"({Name: "b", TotalDuration: 1}, {Name: "a", TotalDuration: 1, ProtectTime: 0.3, ActionSwitchs: [
    {TimeCheck: {Start: 0, End: 1}, NewActionEx: "b", ScriptCall: {Function: "tried"},
     ConditionGroup: {Conditions: [{$type: "ActionLogicCondition_ActorTag", Tags: ["ready"]}]}}]})");
  actor.Start("a");
  actor.TagMgr->AppendTag("ready");
  EXPECT_EQ(actor.Run(Fp::Point2), "a");
  EXPECT_EQ(actor.Run(Fp::Point2), "b");
  EXPECT_EQ(actor.TakeCalls(), Lines{"tried"});
  // The second round is well past the protected time, so just the missing tag can hold the switch
  // back.
  actor.TagMgr->Clear();
  actor.Start("a");
  EXPECT_EQ(actor.Run(Fp::Point5), "a");
}

// Authored actions rely on it: what begins with the action begins twice.
TEST_F(ActionTest, ABuffOfTheFirstMomentIsAddedTwice) {
  // The condition's script is called for each attempt to add the buff, so the number of calls
  // stands for the number of attempts. A time of 0 gives two, 0.01 gives one.
  for (const auto& [time, count] : {std::pair("0", 2), std::pair("0.01", 1)}) {
    Performer actor(std::string(R"({Name: "a", TotalDuration: 1, AddBuff: [{Buff: {Idx: "x"}, ConditionGroup: {
      Conditions: [{$type: "ActionLogicCondition_Script", Call: {Function: "buff"}}]}, Time: )") +
                    time + "}]}");
    actor.BuffMgr = MakeOwn<BuffMgr>(&actor);
    actor.Start("a");
    actor.Run(Fp::Point1);
    EXPECT_EQ(actor.TakeCalls().size(), static_cast<size_t>(count)) << time;
  }
  world.TakeErrors();  // there are no buffs here
}

TEST_F(ActionTest, BuffsAndMotionsMayEndWithTheirAction) {
  // The manager knows no buffs until it is given some, and an unknown one couldn't be added. The
  // configurations are shared, which is why they are cleared below.
  BuffConfigAsset buffs;
  buffs.BuffList.push_back(MakeRef<BuffConfig>());
  buffs.BuffList[0]->Idx = "aim";
  BuffConfigMgr::Instance()->TakeConfigs(buffs);
  // Buff and motion would last 9 while the action takes 0.2, so their own time can't be what ends
  // them. The items that remove them have to work both when `b` follows by itself and when it cuts
  // in at 0.1.
  for (const bool isInterrupted : {false, true}) {
    Performer actor(R"({Name: "a", TotalDuration: 0.2, NextAction: "b",
      AddBuff: [{Time: 0.01, Buff: {Idx: "aim", Duration: 9}}],
      RemoveBuff: [{TimeConfig: {StartType: "Other", NonTimeType: 6}, BuffName: "aim"}],
      AddMotions: [{Time: 0.01, Motion: {MotionType: "Linear", DurationEx: 9, CanInterrupt: false, Tag: "slide"}}],
      StopMotions: [{TimeConfig: {StartType: "Other", NonTimeType: 6}, MotionTag: "slide"}]},
      {Name: "b", TotalDuration: 1})");
    actor.BuffMgr = MakeOwn<BuffMgr>(&actor);
    actor.Start("a");
    actor.Run(Fp::Point1);
    EXPECT_TRUE(actor.BuffMgr->BuffExist("aim"));
    EXPECT_EQ(actor.MotionMgr->MotionList.Count(), 1);
    if (isInterrupted) actor.Start("b");
    else actor.Run(Fp::Point2);
    EXPECT_EQ(actor.ActionMgr->CurrentActionName(), "b");
    EXPECT_FALSE(actor.BuffMgr->BuffExist("aim"));
    EXPECT_TRUE(actor.MotionMgr->MotionList.empty());
  }
  BuffConfigMgr::ClearCache();
  world.TakeErrors();
}

// ---- Speeds

TEST_F(ActionTest, ActionsStartWithTheirSpeed) {
  Performer actor(R"(
    {Name: "leap", Flyin: "GNoDropEnd", TotalDuration: 1, StartSpeed: {Speed: [3, 8]}},
    {Name: "glide", Flyin: "GNoDropEnd", TotalDuration: 1, StartSpeed: {InheritSpeed: [1, 0]}},
    {Name: "halt", Flyin: "GNoDropEnd", TotalDuration: 1})");
  // Authored speeds point along the actor's face: facing left turns [3, 8] into (-3, 8).
  actor.SetDirFp(-1);
  actor.Start("leap");
  EXPECT_EQ(actor.ActorPosition->CurPhysicsVelocity(), Fp2(-3, 8));
  // Inherits the previous speed by axis, so this must follow `leap` directly: -3 * 1 and 8 * 0
  // give (-3, 0). An action that says nothing about its start speed begins at rest, as `halt`
  // shows. No frame runs in between, so neither gravity nor friction alters the numbers.
  actor.Start("glide");
  EXPECT_EQ(actor.ActorPosition->CurPhysicsVelocity(), Fp2(-3, 0));
  actor.Start("halt");
  EXPECT_EQ(actor.ActorPosition->CurPhysicsVelocity(), Fp2::zero);
}

// Facing left, the start speed along x is -4. Halved it is -2, and the added 1 counts along the
// face as -1, which makes -3. Both frictions are set to 0 so that the result is exact.
TEST_F(ActionTest, SpeedsChangeOnTheWay) {
  Performer actor(R"({Name: "a", Flyin: "NoGNoDropEnd", TotalDuration: 1, StartSpeed: {Speed: [4, 4]},
    OverridePhysics: [{TimeRange: {Start: 0, Finish: 1}, OverrideGroundFriction: 0, OverrideAirFriction: 0}],
    SpeedChanges: [{Time: 0.01, SpeedMultiply: [0.5, 0.25], SpeedAdd: [1, 1], SpeedAddType: "face"}]})");
  actor.SetDirFp(-1);
  actor.Start("a");
  actor.Run(Performer::FrameTime);
  EXPECT_EQ(actor.ActorPosition->CurPhysicsVelocity().x, -3);
}

// ---- Walls

TEST_F(ActionTest, RunningIntoAWallChangesTheAction) {
  // The wall is 1 wide around x = 3, so its near side is at 2.5. The actor is 1 wide as well and
  // stops with its middle at about 2.
  AddWall({3, 2}, {1, 4});
  Performer actor(R"({Name: "bump", TotalDuration: 1, InputDirControlsActorDir: false},
    {Name: "dash", TotalDuration: 2, InputDirSpeed: [2, 0],
    CollisionSwitchList: [{TimeRange: {Finish: 2}, HitWallOrGround: "HitWall", NewActionEx: "bump",
                           NewActionWithAutoFace: "ReverseFace"}]})");
  actor.Start("dash");
  actor.Push(1);
  EXPECT_EQ(actor.Run(1), "bump");
  // The stick still points to the right. The reversed face lasts because `bump` doesn't let the
  // input turn the actor.
  EXPECT_EQ(actor.DirFp(), -1);
  EXPECT_NEAR(static_cast<double>(actor.PositionFp().x), 2, 0.2);  // half its width from the wall
}

TEST_F(ActionTest, RaysFireOnAHitOrWithoutOne) {
  Performer actor(R"({Name: "edge", TotalDuration: 1}, {Name: "walk", TotalDuration: 9, InputDirSpeed: [1, 0],
    RaycastList: [{TimeRange: {Finish: 9}, EnableWhenNotHit: true, NewActionEx: "edge",
                   Raycast: {Offset: [1, 0.5], Dir: [0, -1], MaxDist: 1}}]})");
  // The ray starts 1 ahead and 0.5 above the actor and goes down by 1. Here it still meets the
  // ground and nothing happens; walking on brings it past the edge, where missing the ground is
  // what triggers the change.
  actor.SetPositionFp({98, Fp::Point05});
  actor.Start("walk");
  EXPECT_EQ(actor.Run(Fp::Point2), "walk");
  actor.Push(1);
  EXPECT_EQ(actor.Run(1), "edge");
}

TEST_F(ActionTest, ThrownActorsBounceUntilTheyAreTooSlow) {
  Performer actor(R"({Name: "lie", TotalDuration: 9}, {Name: "thrown", Flyin: "GNoDropEnd", TotalDuration: 9,
    StartSpeed: {Speed: [4, 12]}, OverridePhysics: [{TimeRange: {Finish: 9}, OverrideAirFriction: 0}],
    CollisionSwitchList: [{TimeRange: {Finish: 9}, HitWallOrGround: "HitGround", Bounce: true,
                           BounceGetVelocity: "LastFlyPhysicalSpeed", MinBounceNormalSpeed: 2,
                           BounceChangeAction: "OnBounceTooLow", NewActionEx: "lie"}]})");
  // The first landing is fast enough to throw the actor up again. At the second the speed is below
  // the minimum of 2, so the action changes to `lie` instead; that attempt is logged as a bounce
  // too.
  actor.Start("thrown");
  EXPECT_EQ(actor.Run(2), "lie");
  const auto isBounce = [](const ActorLog::Line& line) { return line.Content.starts_with("Bounce:"); };
  EXPECT_EQ(std::ranges::count_if(actor.Logger->Lines, isBounce), 2);  // the second is too low
}

// ---- Moves

TEST_F(ActionTest, InputMovesWhereItMay) {
  // The actor faces right, so pushing right means forward, which OnlyBack doesn't allow. Backwards
  // the scale applies: half of the usual 5 units in a second gives 2.5, and the face stays as it
  // was.
  Performer actor(R"({Name: "aim", InputDirControlsActorDir: false, TotalDuration: 9,
    FreeMoves: [{TimeRange: {Finish: 9}, Scale: [0.5, 0], MoveLimit: "OnlyBack"}]})");
  actor.Start("aim");
  actor.Push(1);
  actor.Run(1);
  EXPECT_EQ(actor.PositionFp().x, 0);
  actor.Push(-1);
  actor.Run(1);
  EXPECT_NEAR(static_cast<double>(actor.PositionFp().x), -2.5, 0.1);
  EXPECT_EQ(actor.DirFp(), 1);
}

TEST_F(ActionTest, OthersStandInTheWay) {
  // Actors find each other through the current battle, so one has to be set up with both in its
  // list.
  const auto battle = MakeRef<BattleBase>();
  battle->PlayerObjMgr = MakeOwn<PlayerObjMgr>(battle);
  BattleBase::Cur = battle;
  const auto other = MakeRef<Performer>("");
  const auto actor = MakeRef<Performer>(R"({Name: "walk", TotalDuration: 9, InputDirSpeed: [1, 0],
                                            OthersBlockMove: [{TimeRange: {Finish: 9}}]})");
  battle->PlayerObjMgr->ActorList = {other, actor};
  other->SetPositionFp({3, 0});
  actor->Start("walk");
  actor->Push(1);
  actor->Run(1);
  // Both actors are 1 wide, so their middles stay 1 apart: the walk ends near 2 instead of 5.
  EXPECT_NEAR(static_cast<double>(actor->PositionFp().x), 2, 0.2);
  // The current battle is shared state. It is emptied and reset so that later tests don't meet
  // these actors.
  battle->PlayerObjMgr->ActorList.clear();
  BattleBase::Cur = nullptr;
}

// The action would take 9, but its motion is over after 0.3. At that moment it is still current,
// and the next frames bring `stand`, with the full distance of -2 covered.
TEST_F(ActionTest, AnActionMayEndWithItsMotion) {
  Performer actor(R"({Name: "slide", TotalDuration: 9, AutoEndActionWhenMotionEnds: true,
    AddMotions: [{Motion: {MotionType: "Linear", DeltaX: -2, DurationEx: 0.3}}]})");
  actor.Start("slide");
  EXPECT_EQ(actor.Run(Fp::Point3), "slide");
  EXPECT_EQ(actor.Run(Fp::Point05), "stand");
  EXPECT_NEAR(static_cast<double>(actor.PositionFp().x), -2, 0.001);
}

// ---- States

TEST_F(ActionTest, PlatformsHoldOnlyForTheirAction) {
  Performer actor(R"(
    {Name: "guard", TotalDuration: 1, PlatMoveLimit: [{TimeRange: {Finish: 1}}],
     ScriptCalls: [{TimeConfig: {Start: 0.1}, Call: {Function: "go", Params: "leap"}}]},
    {Name: "leap", TotalDuration: 1})");
  // The script at 0.1 leaves `guard` in the middle of its work, while the limit's range would go
  // on until 1. The limit must go with its action and not wait for its range to end.
  actor.Run(Fp::Point1);
  actor.Start("guard");
  EXPECT_EQ(actor.Run(Fp::Point05), "guard");
  EXPECT_TRUE(actor.ActionMgr->Attr.PlatformMoveLimitConf);
  EXPECT_EQ(actor.Run(Fp::Point1), "leap");
  EXPECT_FALSE(actor.ActionMgr->Attr.PlatformMoveLimitConf);
}

TEST_F(ActionTest, StatesLastForTheFrame) {
  Performer actor(R"({Name: "a", TotalDuration: 1,
    Armors: [{TimeRange: {Finish: 0.5}, Armor: "Weak"}, {TimeRange: {Finish: 0.5}, Armor: "Strong"}],
    Invincibility: [{TimeRange: {Finish: 0.5}, InvincipalLvlEx: 3}],
    BehitBoxs: [{TimeRange: {Finish: 0.5}, Index: 4}, {TimeRange: {Finish: 0.5}, Index: 1}],
    SelfCollideBox: [{TimeRange: {Finish: 0.5}, Size: [2, 1]}],
    CDList: [{ID: "again", Duration: 3}]})");
  const ActionMgrAttr& state = actor.ActionMgr->Attr;
  // Where several items of one kind overlap, their effects come together in the actor's state: two
  // armours are active here and two boxes are named.
  actor.Start("a");
  actor.Run(Fp::Point1);
  EXPECT_EQ(state.Armor, 5);
  EXPECT_EQ(state.Invincipal, 3);
  EXPECT_TRUE(state.OverrideBehitBoxs[1]);
  EXPECT_EQ(actor.SceneCollideSize, Fp2(2, 1));
  EXPECT_GT(actor.ActionCountDown->GetCountDown("again"), Fp(2));
  // Now at 0.6, past the 0.5 where the ranges finish. Nothing switches the states off explicitly;
  // they lapse because no item sets them in this frame, and the collision size returns to 1 by 2.
  actor.Run(Fp::Point5);
  EXPECT_EQ(state.Armor, 0);
  EXPECT_FALSE(state.OverrideBehitBoxs[1]);
  EXPECT_EQ(actor.SceneCollideSize, Fp2(1, 2));
}

TEST_F(ActionTest, TargetsAreSetAndTurnedTo) {
  Performer other(""), actor(R"({Name: "a", TotalDuration: 1,
    SetTarget: [{TargetType: "SetToCaster", TargetKey: ""}], TurnList: [{Time: 0.03, TurnType: "ToTarget"}]})");
  other.Faction = 2;
  other.SetPositionFp({-3, 0});
  actor.SetCaster(&other);
  // The target is set before the turn, which comes at 0.03; the other way round there would be
  // nobody to turn to. The caster stands at -3, so the actor ends up facing left.
  actor.Start("a");
  actor.Run(Fp::Point1);
  EXPECT_EQ(actor.TargetMgr->GetDefaultTarget(), &other);
  EXPECT_EQ(actor.DirFp(), -1);
}

TEST_F(ActionTest, HitsAskTheScriptsOfTheStruck) {
  Performer actor(R"({Name: "a", TotalDuration: 1, BehitNotify: [
    {TimeRange: {Finish: 1}, HitResCalcStage: "PreCalc", ScriptCall: {Function: "no"}},
    {TimeRange: {Finish: 1}, HitResCalcStage: "PreCalc", ScriptCall: {Function: "parry"},
     ConditionGroup: {Conditions: [{$type: "ActionLogicCondition_Expression", Source: "HPR() == 1"}]}},
    {TimeRange: {Finish: 1}, HitResCalcStage: "PreCalc", ScriptCall: {Function: "late"}}]})");
  actor.Start("a");
  // The items are all meant for PreCalc, so another stage finds nobody to ask and gives false.
  EXPECT_FALSE(actor.ActionMgr->OnBattleDamageHitCalcStage(nullptr, PlayerHitResultCalcStage::PostHit));
  // The scripts are asked in their order until one agrees. `no` declines, `parry` passes its
  // condition at full hit points and agrees, and `late` is not asked any more.
  EXPECT_TRUE(actor.ActionMgr->OnBattleDamageHitCalcStage(nullptr, PlayerHitResultCalcStage::PreCalc));
  EXPECT_EQ(actor.TakeCalls(), (Lines{"no", "parry"}));
}

}  // namespace
}  // namespace zarn
