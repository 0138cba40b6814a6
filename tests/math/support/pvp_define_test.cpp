/*
 * Tests the helpers around online battles, random picks, object comparison, digests, object trees
 * and plane geometry. An OnlineBattle on the stack stands for a running fight: the mode queries
 * answer by its flags until it is destroyed. Many helpers work through static hooks, so tests swap
 * in their own and put the old ones back, since a hook left behind would reach into later tests.
 * Effects that go out to scripts are observed as notes in the bench.
 */
#include <gtest/gtest.h>

#include <limits>

#include "config/messages.h"
#include "config/table_files.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/gfx/camera.h"
#include "engine/gfx/line_renderer.h"
#include "framework/data/data_binding.h"
#include "host/script/js_manager.h"
#include "math/online_battle.h"
#include "math/support/game_utility.h"
#include "math/support/math_utility.h"
#include "math/support/online_hooks.h"
#include "math/support/param_set.h"

namespace zarn {
namespace {

class PvpDefineTest : public testing::Test {
 protected:
  PvpDefineTest() {
    // Script events are turned into notes, the event's name followed by its text. The bench is a
    // member and so is ready before this body runs.
    const auto scripts = GameObject::Create("Scripts")->AddComponent<JsManager>();
    scripts->OnCsEvent.Add([](const std::string& event, const std::string& text) { Bench::Note(event + text); });
  }
  ~PvpDefineTest() {
    // Both are static and may point to locals of a test that has ended, so they are cleared here.
    onlineHooks = {};
    PvpDefine::PvpBossLogic = nullptr;
  }

  Bench bench;
};

TEST_F(PvpDefineTest, ModesFollowTheDriver) {
  EXPECT_FALSE(PvpDefine::IsOnlineMode());
  // Declared outside the block so that it outlives the battle that uses it.
  Object logic;
  {
    OnlineBattle battle;
    EXPECT_TRUE(PvpDefine::IsOnlineMode());
    EXPECT_FALSE(PvpDefine::IsOnlineBossMode());
    PvpDefine::PvpBossLogic = &logic;
    EXPECT_TRUE(PvpDefine::IsOnlineBossMode());
    battle.m_reconnect = true;
    EXPECT_TRUE(PvpDefine::IsPVPReconnect());
    // The end of the game overrides the other flags, even with the boss logic and the reconnect
    // still set.
    battle.m_isGameOver = true;
    EXPECT_FALSE(PvpDefine::IsOnlineMode() || PvpDefine::IsOnlineBossMode() || PvpDefine::IsPVPReconnect());
    battle.m_isGameOver = false;
  }
  EXPECT_FALSE(PvpDefine::IsOnlineMode()) << "the driver is gone";
}

TEST_F(PvpDefineTest, ShakesForTheLocalPlayer) {
  Object self, other;
  onlineHooks.getLocalPlayer = [&] { return Ptr<Object>(&self); };
  // Outside a battle it doesn't matter whose object asks; within one only the local player's
  // passes, until boss logic is set.
  EXPECT_TRUE(PvpDefine::EnableCameraShake(&other) && PvpDefine::EnableVibration(&other));
  OnlineBattle battle;
  EXPECT_TRUE(PvpDefine::EnableCameraShake(&self) && PvpDefine::EnableVibration(&self));
  EXPECT_FALSE(PvpDefine::EnableCameraShake(&other) || PvpDefine::EnableVibration(&other));
  PvpDefine::PvpBossLogic = &other;
  EXPECT_TRUE(PvpDefine::EnableCameraShake(&other));
  // During a reconnect even the local player gets no vibration.
  battle.m_reconnect = true;
  EXPECT_FALSE(PvpDefine::EnableVibration(&self));
}

TEST_F(PvpDefineTest, TellsScriptsUnlessItCatchesUp) {
  // Only the key and the first value are noted. ResetHooks at the end removes this handler.
  Moxa::Core::DataBinding::TriggerEvent = [](std::string key, AnyList values) { Bench::Note(key + values[0].ToText()); };
  PvpDefine::ShowKillTip("A", "\"B\"");
  // One call leaves two notes, the second with an extra "1", and quotes within a name are escaped
  // as in JSON.
  EXPECT_EQ(Bench::TakeNotes(), R"(ShowKillTip["A","\"B\""] PVP/CreateHistoryInfo["A","\"B\"","1"])");
  OnlineBattle battle;
  battle.m_reconnect = true;
  PvpDefine::ShowKillTip("A", "B");
  EXPECT_EQ(Bench::TakeNotes(), "");
  Moxa::Core::DataBinding::ResetHooks();
}

TEST_F(PvpDefineTest, LeavesAFightOnceNoStageChanges) {
  OnlineBattle battle;
  battle.m_changeScene = true;
  // While a stage change is pending, leaving has no effect. After EnterOnlineMode the same call
  // goes through.
  PvpDefine::ExitOnlineMode();
  EXPECT_EQ(Bench::TakeNotes(), "");
  PvpDefine::EnterOnlineMode();
  PvpDefine::ExitOnlineMode();
  EXPECT_EQ(Bench::TakeNotes(), "exit");
}

TEST_F(PvpDefineTest, CutsFloatsToWholeSteps) {
  constexpr float infinity = std::numeric_limits<float>::infinity();
  // The time is cut to ten-thousandths: 0.016666668 * 10000 is 166.67 and becomes 166, not 167.
  EXPECT_EQ(PvpDefine::GetDeltaTime(0.016666668f), Fp(166) / 10000);
  EXPECT_EQ(PvpDefine::GetDeltaTime(0.0333f), Fp(333) / 10000);
  EXPECT_EQ(PvpDefine::GetDeltaTime(std::numeric_limits<float>::quiet_NaN()), 0);
  EXPECT_EQ(PvpDefine::GetDeltaTime(infinity), Fp(INT32_MIN) / 10000);
  const auto object = GameObject::Create();
  // Positions are cut to thousandths towards zero: 1.23456 gives 1234, and -0.0005 gives -0.5 and
  // so 0, where rounding down would give -1.
  object->transform().SetPosition({1.23456f, -0.0005f});
  const Fp3 position = PvpDefine::GetFp3GlobalPositionFromTransform(object->transform());
  EXPECT_EQ(position, Fp3(Fp(1234) / Fp(1000), 0, 0));
}

TEST_F(PvpDefineTest, SeesWhatStandsInFrontOfTheCamera) {
  const auto camera = GameObject::Create()->AddComponent<Camera>();
  // The new camera looks along positive z. The second point lies behind it, and the third is 45
  // degrees above its axis, outside the view.
  EXPECT_TRUE(PvpDefine::IsPointInCameraView(*camera, {0, 0, 5}));
  EXPECT_FALSE(PvpDefine::IsPointInCameraView(*camera, {0, 0, -5}));
  EXPECT_FALSE(PvpDefine::IsPointInCameraView(*camera, {0, 5, 5}));
}

TEST_F(PvpDefineTest, WarnsOfFloatsInOnlineBattles) {
  int warnings = 0;
  const LogSink before =
      SetLogSink([&](LogLevel level, std::string_view, std::string_view) { warnings += level == LogLevel::Warning; });
  PvpDefine::ToRectFp({1, 2, 3, 4});
  EXPECT_EQ(warnings, 0);
  OnlineBattle battle;
  EXPECT_EQ(PvpDefine::ToRectFp({1, 2, 3, 4}), RectFp(1, 2, 3, 4));
  // A single call with four floats warns five times; the call before the battle gave none.
  EXPECT_EQ(warnings, 5);
  EXPECT_EQ(RectFp::ToRectFp({1, 2, 3, 4}), RectFp(1, 2, 3, 4));
  PvpDefine::GetFpSafe(1);
  SetLogSink(before);
}

TEST_F(TableTest, SkinsAreNamedByTheirTableOrTheirHero) {
  const auto skin = ProtoExtension::FromJson("ClientSkinConf", R"({"id": 7, "skinName": "red"})");
  const auto hero = ProtoExtension::FromJson("HeroConfigFixedPoint", R"({"id": 3, "skin": ["plain"]})");
  // The hero table is filed under a name with "Wrap" at its end, the skin table under its plain
  // type name.
  tables->files = {{"ClientSkinConf", TableOf(*skin)}, {"HeroConfigFixedPointWrap", TableOf(*hero)}};
  EXPECT_EQ(PvpDefine::GetSkinName(3, 7), "red");
  // A skin that the table lacks, or the id 0, falls back to the hero's first skin without a log
  // entry. Only an unknown hero gives an empty name.
  EXPECT_EQ(PvpDefine::GetSkinName(3, 8), "plain");
  EXPECT_EQ(PvpDefine::GetSkinName(3, 0), "plain");
  EXPECT_TRUE(log.empty());
  EXPECT_EQ(PvpDefine::GetSkinName(4, 8), "");
}

TEST(GameUtility, SeedsBattlesWithTheTimeButNeverWithZero) {
  // Static, so that the clock's lambda can read it without a capture while the loop changes it.
  static MachineClock::WallTime time;
  const auto clock = std::exchange(MachineClock::now, [] { return time; });
  std::vector<int32_t> seeds;
  const auto before = std::exchange(GameUtility::seedBattle, [&](int32_t seed) { seeds.push_back(seed); });
  // Clears the low 32 bits of the current ticks, so the loop alone decides them. The expected
  // seeds are those low bits, with 1 in place of 0.
  const int64_t round = (ToTicks(clock()) >> 32) << 32;
  for (const int64_t ticks : {5, 0}) {
    time = FromTicks(round + ticks);
    GameUtility::InitRandom();
  }
  EXPECT_EQ(seeds, (std::vector{5, 1}));
  GameUtility::seedBattle = before;
  MachineClock::now = clock;
}

TEST(GameUtility, PicksByWeight) {
  const auto pick = [](std::vector<int> weights, Fp draw) {
    std::vector<std::pair<int, int>> items;
    for (const int weight : weights) items.emplace_back(std::ssize(items), weight);
    return GameUtility::SingleRandom(
               items, [](const auto& item) { return Fp(item.second); }, draw)
        .first;
  };
  // The draw is scaled by the sum of the weights: 0.3 * 4 is 1.2, which passes the first weight of
  // 1 and ends in the second.
  EXPECT_EQ(pick({1, 2, 1}, 0), 0);
  EXPECT_EQ(pick({1, 2, 1}, Fp::Point3), 1);
  EXPECT_EQ(pick({1, 2, 1}, Fp::RawFp(UINT32_MAX)), 2);
  // A draw of 0 takes the first item even if its weight is 0; the smallest step above 0 already
  // skips it.
  EXPECT_EQ(pick({0, 5}, 0), 0);
  EXPECT_EQ(pick({0, 5}, Fp::RawFp(1)), 1);
}

TEST(GameUtility, ScriptsPickWithAGeneratorOfTheirs) {
  const AnyList items{1, 2, 1};
  const auto weight = [](Any item) { return Fp(item.ToInt()); };
  const auto pick = [&](double draw) { return GameUtility::SingleRandom(items, weight, [=] { return draw; }).ToInt(); };
  // Here the item itself comes back, not its index: the draw lands on the second entry, whose
  // value is 2.
  EXPECT_EQ(pick(0.3), 2);
  EXPECT_EQ(pick(0), 1);
  EXPECT_THROW(GameUtility::SingleRandom({}, weight), ArgumentError);
  // No target type gives no list at all, while a type that finds nobody gives an empty list.
  EXPECT_EQ(GameUtility::GetSpecialTargets(GameUtility::SpecialTargetType::None, ""), std::nullopt);
  EXPECT_TRUE(GameUtility::GetSpecialTargets(GameUtility::SpecialTargetType::Player, "")->empty());
}

TEST(GameUtility, ComparesWhatObjectsHold) {
  using GamePlay::ParamSet;
  const auto same = [](const Ref<ParamSet>& a, const Ref<ParamSet>& b, std::vector<std::string> ignored = {}) {
    return GameUtility::CompareProperties(a, b, &TypeOf<ParamSet>(), ignored);
  };
  const auto set = MakeRef<ParamSet>("a=1;b=2"), other = MakeRef<ParamSet>("a=1;b=3");
  EXPECT_TRUE(same(set, set->Clone()));
  EXPECT_FALSE(same(set, other));
  EXPECT_FALSE(same(set, MakeRef<ParamSet>("a=1")));
  // The sets differ only in ParamList, so ignoring that name makes them equal.
  EXPECT_TRUE(same(set, other, {"ParamList"}));
  EXPECT_FALSE(same(set, nullptr));
  EXPECT_TRUE(same(nullptr, nullptr));
  EXPECT_TRUE(GameUtility::CompareProperties(Fp2(1, 2), Fp2(1, 2), nullptr));
}

TEST(GameUtility, WritesDigests) {
  // The digest is the same, but a text gives plain lowercase digits and bytes give uppercase pairs
  // joined by dashes.
  EXPECT_EQ(GameUtility::GetMD5(std::string("abc")), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(GameUtility::GetMD5(Bytes{'a', 'b', 'c'}), "90-01-50-98-3C-D2-4F-B0-D6-96-3F-7D-28-E1-7F-72");
}

TEST(GameUtility, PutsWholeTreesOnALayer) {
  Bench bench;
  // The child is inactive on purpose: layer, sorting and visibility must reach it too.
  const auto top = Bench::Make("{children: [{name: 'off', active: false}]}");
  GameUtility::SetObjectLayer(top, LayerHelper::ObjectLayer::Wind, false);
  EXPECT_EQ(top->transform().GetChild(0)->gameObject().layer, 23);
  const auto line = top->transform().GetChild(0)->gameObject().AddComponent<LineRenderer>();
  GameUtility::SetSortingLayer(top, "NearActor", 3);
  EXPECT_EQ(line->sortingLayerID, -83467611);
  EXPECT_EQ(line->sortingOrder, 3);
  GameUtility::SetRenderVisible(top, false);
  EXPECT_FALSE(line->enabled());
  // Nothing is checked afterwards; the call just has to return when its first object is null.
  GameUtility::InitLocalPosition(nullptr, &top->transform());
}

TEST(MathUtility, HelpsInputAndPictures) {
  using Engine::Core::MathUtility;
  EXPECT_EQ(MathUtility::Remap(5, 0, 10, 100, 200), 150);
  // Half of pi turns counterclockwise, so (2, 1) becomes (-1, 2).
  EXPECT_EQ(MathUtility::Vector2Rotate({2, 1}, std::acos(-1.0f) / 2), Vector2(-1, 2));
  Vector2 v{0.5f, -0.6f};
  // Only the stronger axis survives, as a whole step. On a tie, as below, x wins, and the vector
  // passed in is changed as well.
  EXPECT_EQ(MathUtility::Digitize(v), Vector2(0, -1));
  v = {0.2f, 0.2f};
  EXPECT_EQ(MathUtility::Digitize(v, 0.1f, 0.3f), Vector2(1, 0));
  EXPECT_EQ(v, Vector2(1, 0));
  EXPECT_EQ(MathUtility::TriangleArea({0, 0}, {2, 0}, {0, 2}), 2);
  Vector2 at;
  // The points define endless lines: y = x and x + y = 4 meet at (2, 2), beyond both pairs of
  // points. The segment check therefore says no.
  EXPECT_TRUE(MathUtility::GetIntersection({0, 0}, {1, 1}, {4, 0}, {3, 1}, at));
  EXPECT_EQ(at, Vector2(2, 2));
  EXPECT_FALSE(MathUtility::CheckLineSegment2DIntersect({0, 0}, {1, 1}, {4, 0}, {3, 1})) << "they end before";
  // Parallel lines have no meeting point, and the output is reset to zero instead of keeping (2,
  // 2).
  EXPECT_FALSE(MathUtility::GetIntersection({0, 0}, {1, 1}, {1, 0}, {2, 1}, at));
  EXPECT_EQ(at, Vector2());
}

}  // namespace
}  // namespace zarn
